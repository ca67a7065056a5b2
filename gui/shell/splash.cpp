/*
 * Paints a greeting in the window's own colours and shows it as a frameless label. showSplash
 * keeps no pointer to that label, which closes and deletes itself. Its filter on the application
 * waits for a key or click, its timer for the time to run out.
 */
#include "gui/shell/splash.h"

#include <QApplication>
#include <QLabel>
#include <QPainter>
#include <QScreen>
#include <QTimer>

namespace {

QPixmap greeting(const QWidget& window) {
  QFont large = window.font();
  large.setPointSizeF(large.pointSizeF() * 3);
  large.setBold(true);
  QFontMetrics metrics(large);
  QSize size(metrics.horizontalAdvance("TALMO 15.0") * 2, metrics.height() * 4);

  // The picture has the screen's real pixels; with the ratio set, the painter still counts in the
  // window's units.
  QPixmap picture(size * window.devicePixelRatioF());
  picture.setDevicePixelRatio(window.devicePixelRatioF());
  picture.fill(window.palette().highlight().color());
  QPainter painter(&picture);
  painter.setPen(window.palette().highlightedText().color());
  QRect upper(0, size.height() / 4, size.width(), metrics.height());
  painter.setFont(large);
  painter.drawText(upper, Qt::AlignCenter, "TALMO 15.0");
  painter.setFont(window.font());
  painter.drawText(upper.translated(0, metrics.height()), Qt::AlignCenter, "Optimisation modelling");
  return picture;
}

// No QSplashScreen: that of newer versions of Qt holds the program up for a second.
class Splash : public QLabel {
public:
  explicit Splash(QWidget& window) : QLabel(&window, Qt::SplashScreen | Qt::FramelessWindowHint) {
    constexpr int MILLISECONDS = 1000;
    setPixmap(greeting(window));
    // The size comes first, since the centre is taken from rect().
    resize(sizeHint());
    move(window.screen()->geometry().center() - rect().center());
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_ShowWithoutActivating);
    qApp->installEventFilter(this);
    QTimer::singleShot(MILLISECONDS, this, &QWidget::close);
    show();
  }

protected:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress) close();
    return false; // the key or click does its work all the same
  }
};

} // namespace

void showSplash(QWidget& window) {
  new Splash(window);
}
