/*
 * Lets the content of a dialog scroll and keeps the dialog within its screen.
 */
#include "gui/basics/fitting_area.h"

#include <QDialog>
#include <QScreen>
#include <QStyle>

FittingArea::FittingArea(QWidget* content) {
  setFrameShape(NoFrame);
  setWidgetResizable(true);
  setFocusPolicy(Qt::NoFocus);
  setWidget(content);
}

void fitToScreen(QDialog& dialog) {
  const int title = dialog.style()->pixelMetric(QStyle::PM_TitleBarHeight);
  const QSize room = dialog.screen()->availableSize() - QSize(0, 2 * title);
  QSize wanted = dialog.sizeHint();
  // A vertical bar takes its width from the content, which would then have to scroll sideways too.
  if (wanted.height() > room.height()) // room for the bar that scrolls
    wanted += QSize(dialog.style()->pixelMetric(QStyle::PM_ScrollBarExtent), 0);
  dialog.resize(wanted.boundedTo(room));
}
