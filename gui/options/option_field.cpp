#include "gui/options/option_field.h"

#include <QLineEdit>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/session/option_table.h"
#include "gui/basics/entries.h"
#include "gui/options/option_values.h"

std::vector<OptionWord> wordsOf(const OptionRow& row) {
  std::vector<OptionWord> words;
  for (const QString& part : QString(row.words).split('|', Qt::SkipEmptyParts)) {
    const qsizetype equal = part.lastIndexOf('=');
    if (equal > 0) words.push_back({part.left(equal), part.mid(equal + 1).toDouble()});
  }
  return words;
}

OptionEntry::OptionEntry(const OptionRow& row)
    : row_(row), option_(OptionValues::find(row.option)), words_(wordsOf(row)) {
  if (row.control == FIELD) setButtonSymbols(NoButtons);
  connect(lineEdit(), &QLineEdit::textChanged, this, &OptionEntry::editingFinished);
}

QString OptionEntry::shown(double value) const {
  for (const OptionWord& word : words_)
    if (word.value == value) return word.word;
  return OptionValues::isWhole(option_) ? QString::number(static_cast<int>(value))
                                        : QString::number(value, 'g', 6);
}

void OptionEntry::setValue(double value, bool none) {
  lineEdit()->setText(none ? "None" : shown(value));
}

double OptionEntry::value(bool& isNone, bool& isBad) const {
  QString text = lineEdit()->text();
  isNone = isBad = false;
  const bool threads = std::strcmp(row_.option, "NTHRDS") == 0; // "maximum" is one of its words
  if (threads && text.trimmed().isEmpty()) isBad = true;
  bool isNumber;
  text.toDouble(&isNumber);
  if (threads && !isNumber) text = text.trimmed().left(3);
  for (const OptionWord& word : words_)
    if (text.trimmed().compare(word.word, Qt::CaseInsensitive) == 0) return word.value;
  return OptionValues::isWhole(option_) ? ParseIntOrNone(text, isNone, isBad)
                                        : ParseDoubleOrNone(text, isNone, isBad);
}

// A least value of 1 is no limit here: what lies below becomes that value when it is applied.
bool OptionEntry::isValid() const {
  bool isNone, isBad;
  const double typed = value(isNone, isBad);
  if (isBad) return false;
  if (isNone || row_.check == 0) return true;
  if (std::any_of(words_.begin(), words_.end(), [&](const OptionWord& word) { return word.value == typed; }))
    return true;
  const OPTION& option = OPTIONTABLE[option_];
  if (option.kind == OPTION_HURDLE) return true;
  return (option.upper == NO_LIMIT || typed <= option.upper) && (option.lower == 1 || typed >= option.lower);
}

void OptionEntry::stepBy(int steps) {
  bool isNone, isBad;
  const double typed = value(isNone, isBad);
  if (isBad) return;
  const OPTION& option = OPTIONTABLE[option_];
  double next = std::max(typed + steps, option.lower); // hurdles have no buttons
  if (option.upper != NO_LIMIT) next = std::min(next, option.upper);
  if (next != typed) setValue(next, false);
  selectAll();
}

QSize OptionEntry::sizeHint() const {
  return {fontMetrics().horizontalAdvance("Solver Decides") + 46, QAbstractSpinBox::sizeHint().height()};
}
