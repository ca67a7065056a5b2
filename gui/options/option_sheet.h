// The dialog with all options of the engine.
#pragma once

#include <QDialog>

#include "gui/options/option_page.h"

class QListWidget;
class QPushButton;
class QStackedWidget;

class OptionSheet : public QDialog {
  Q_OBJECT
public:
  OptionSheet();
  const std::vector<OptionPage*>& pages() const { return pages_; }

private:
  [[nodiscard]] bool apply(); // false: a value is invalid, or the engine is busy
  [[nodiscard]] bool save();
  void showDefaults();
  void finish(); // OK
  void updateButtons();

  std::vector<OptionPage*> pages_;
  QListWidget* list_;
  QStackedWidget* stack_;
  QPushButton *apply_, *save_, *default_;
  OptionValues applied_, saved_;
};

void askOptions(); // busy: says so
