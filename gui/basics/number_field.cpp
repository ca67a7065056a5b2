/*
 * Gives the spin box nearly the whole range of int and keeps the real bounds beside it, so that
 * isValid() can refuse a number that was typed.
 */
#include "gui/basics/number_field.h"

#include <limits>

NumberField::NumberField(int least, int greatest, int value, const QString& complaint)
    : least_(least), greatest_(greatest), complaint_(complaint) {
  constexpr int MOST = std::numeric_limits<int>::max();
  setRange(-MOST, MOST);
  setValue(std::clamp(value, least, greatest));
  selectAll();
}

void NumberField::setLeast(int least) {
  least_ = least;
  if (value() < least && least <= greatest_) setValue(least);
}

QString NumberField::complaint() const {
  return complaint_.isEmpty() ? QString("Input a number from %1 to %2.").arg(least_).arg(greatest_)
                              : complaint_;
}

void NumberField::fixup(QString& text) const {
  // With a least_ of 1 an empty field becomes 0, which isValid() refuses.
  if (text.trimmed().isEmpty()) text = QString::number(least_ - 1);
}
