/*
 * Carries option values between the engine's state and the sheet, all as double, so that pages can
 * change and compare them without the engine. Options count from 1 as in OPTIONTABLE, so place 0
 * stays unused. Whether a hurdle counts travels apart from its number.
 */
#include "gui/options/option_values.h"

#include <cstring>

#include "engine/core/fault.h"
#include "engine/session/options.h"
#include "gui/basics/entries.h"

OptionValues::OptionValues(const OPTIONSTATE& options) : hurdle(options.IHURDLE != 0) {
  for (int i = 1; i <= NOPTIONS; ++i) {
    const OPTIONVALUE value = OPTIONVALUEOF(options, i);
    values_[i] = isWhole(i) ? value.whole : value.real;
  }
}

std::vector<double> OptionValues::defaults() {
  std::vector<double> values(NOPTIONS + 1);
  for (int i = 1; i <= NOPTIONS; ++i) values[i] = OPTIONTABLE[i].initial;
  return values;
}

// Hands over both forms: a whole option of 2 goes as 2 and 2.0, a real one of 0.5 as 0 and 0.5.
void OptionValues::store(ENGINESTATE& state) const {
  for (int i = 1; i <= NOPTIONS; ++i)
    STOREOPTION(state.options, i, {isWhole(i) ? int(values_[i]) : 0, values_[i]});
  state.options.IHURDLE = hurdle;
}

int OptionValues::find(const char* name) {
  for (int i = 1; i <= NOPTIONS; ++i)
    if (std::strcmp(OPTIONTABLE[i].name, name) == 0) return i;
  throw ENGINEFAULT("no such option");
}

bool OptionValues::isWhole(int option) {
  return OPTIONTABLE[option].kind == OPTION_INTEGER;
}

bool OptionValues::differ(int option, double a, double b) {
  return isWhole(option) ? a != b : IsValueChanged(a, b);
}
