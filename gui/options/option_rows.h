// What the options sheet shows: a row for each option, in the order of pages and boxes. Ranges, defaults and
// help texts come from the engine's own table.
#pragma once

#include <vector>

enum OptionControl { CHECKBOX, DROPLIST, RADIO, FIELD, SPINFIELD };

struct OptionRow {
  const char *page, *box, *label, *option;
  OptionControl control;
  // "Off=0|2=2": of a list, a radio button or a field, words and their values. The first word of a value is
  // shown, any of them may be typed.
  const char* words = "";
  int check = 0;          // place in the order in which a page's fields are checked
  const char* needs = ""; // only of use while this option has
  int least = 0;          // this value at least
};

extern const std::vector<OptionRow> OPTIONROWS;
