// One page of the options sheet, built from its rows.
#pragma once

#include <QKeySequence>
#include <QWidget>

#include <functional>

#include "gui/options/option_rows.h"
#include "gui/options/option_values.h"

class QGridLayout;
class QGroupBox;
class OptionEntry;

class OptionPage : public QWidget {
  Q_OBJECT
public:
  explicit OptionPage(const char* name);
  const QString name;

  void show(const OptionValues& values); // in the controls
  void read(OptionValues& values) const; // what the controls say, as it would be applied
  bool differs(const OptionValues& values) const;
  OptionEntry* invalidEntry() const; // the first in the order of checks; null: none

Q_SIGNALS:
  void changed();

private:
  struct Control {
    const OptionRow& row;
    int option;
    QWidget* widget;
    QWidget* label;
  };
  void addBox(const std::vector<const OptionRow*>& rows, QWidget* parent);
  QWidget* makeControl(const OptionRow& row);
  void enableControls();

  QString withOwnKey(QString caption);
  static void paleIfUnused(QWidget& widget, int option);

  std::vector<Control> controls_;
  QList<QKeySequence> keys_; // that are taken
  bool filling_ = false;
};
