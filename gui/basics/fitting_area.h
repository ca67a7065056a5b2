// Dialogs on small screens: what doesn't fit scrolls, and the buttons below stay in reach.
#pragma once

#include <QScrollArea>

class QDialog;

class FittingArea : public QScrollArea {
public:
  explicit FittingArea(QWidget* content);
  QSize sizeHint() const override { return widget()->sizeHint(); }
};

void fitToScreen(QDialog& dialog); // once it holds everything
