// How dialogs read what was typed into a field: numbers with a decimal point, or the word "None".
#pragma once

#include <QString>

bool IsNoneText(const QString& text);
// 0 for None and for an empty text, -1 for what is no number.
int ParseIntOrNone(const QString& text, bool& isNone, bool& isBad);
double ParseDoubleOrNone(const QString& text, bool& isNone, bool& isBad); // within 1e200
// Whether a number differs from the one stored by more than its last digits.
bool IsValueChanged(double value, double stored);
