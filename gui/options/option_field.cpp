#include "gui/options/option_field.h"

#include <QLineEdit>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "engine/session/option_table.h"
#include "gui/basics/entries.h"
#include "gui/options/option_values.h"

namespace {

// In six digits if they say it all, else in as many as it takes to read the same number back: who looks at an
// option doesn't change it.
QString whole(double value) {
  constexpr int USUAL = 6, MOST = 17;
  int digits = USUAL;
  QString text = QString::number(value, 'g', digits);
  while (text.toDouble() != value && digits < MOST) text = QString::number(value, 'g', ++digits);
  return text;
}

} // namespace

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
  return OptionValues::isWhole(option_) ? QString::number(int(value)) : whole(value);
}

void OptionEntry::setValue(double value, bool none) {
  lineEdit()->setText(none ? "None" : shown(value));
  lineEdit()->setCursorPosition(0); // a long number shows its beginning
}

double OptionEntry::value(bool& isNone, bool& isBad) const {
  QString text = lineEdit()->text();
  isNone = isBad = false;
  const bool threads = std::strcmp(row_.option, "NTHRDS") == 0; // "maximum" is one of its words
  if (threads && text.trimmed().isEmpty()) return isBad = true, 0;
  bool isNumber;
  text.toDouble(&isNumber);
  if (threads && !isNumber) text = text.trimmed().left(3);
  if (IsNoneText(text)) text = "None"; // also when it is cut short
  for (const OptionWord& word : words_)
    if (text.trimmed().compare(word.word, Qt::CaseInsensitive) == 0) return word.value;
  return OptionValues::isWhole(option_) ? ParseIntOrNone(text, isNone, isBad)
                                        : ParseDoubleOrNone(text, isNone, isBad);
}

// "None" only where it is one of the row's words: the least value would be the opposite of what was meant.
bool OptionEntry::isValid() const {
  bool isNone, isBad;
  const double typed = value(isNone, isBad);
  if (isBad) return false;
  if (row_.check == 0) return true;
  if (std::any_of(words_.begin(), words_.end(), [&](const OptionWord& word) { return word.value == typed; }))
    return true;
  const OPTION& option = OPTIONTABLE[option_];
  if (option.kind == OPTION_HURDLE) return true;
  return !isNone && (option.upper == NO_LIMIT || typed <= option.upper) && typed >= option.lower;
}

void OptionEntry::stepBy(int steps) {
  bool isNone, isBad;
  const double typed = value(isNone, isBad);
  if (isBad) return;
  const OPTION& option = OPTIONTABLE[option_];
  double next = std::max(typed + steps, option.lower); // hurdles have no buttons
  next = std::min(next, option.upper == NO_LIMIT ? std::numeric_limits<int>::max() : option.upper);
  if (next != typed) setValue(next, false);
  selectAll();
}

QSize OptionEntry::sizeHint() const {
  return {fontMetrics().horizontalAdvance("Solver Decides") + 46, QAbstractSpinBox::sizeHint().height()};
}
