// Dialogs on small screens: what doesn't fit scrolls, and the buttons below stay in reach.
#pragma once

#include <QScrollArea>

class QDialog;

class FittingArea : public QScrollArea {
public:
  explicit FittingArea(QWidget* content);
  // On scaled screens, windows may become a pixel smaller than they ask for.
  QSize sizeHint() const override { return widget()->sizeHint() + QSize(1, 1); }
};

void fitToScreen(QDialog& dialog); // once it holds everything
