// The field of an option in which one types: a number, or a word that stands for one.
#pragma once

#include <QAbstractSpinBox>

#include "gui/options/option_rows.h"

// "Off=0|2=2" as words with their values.
struct OptionWord {
  QString word;
  double value;
};
std::vector<OptionWord> wordsOf(const OptionRow& row);

class OptionEntry : public QAbstractSpinBox {
  Q_OBJECT
public:
  explicit OptionEntry(const OptionRow& row);
  void setValue(double value, bool none); // none: of HURDLE
  // What was typed. None: the word, which is 0.
  double value(bool& isNone, bool& isBad) const;
  bool isValid() const; // as the page checks it, before it is applied

  void stepBy(int steps) override;
  QSize sizeHint() const override;

protected:
  StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }
  QValidator::State validate(QString&, int&) const override { return QValidator::Acceptable; }

private:
  QString shown(double value) const;

  const OptionRow& row_;
  const int option_;
  const std::vector<OptionWord> words_;
};
