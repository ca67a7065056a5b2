/*
 * Looks up, checks, stores and shows the user's options, steered by the rows of OPTIONTABLE: a
 * row's kind says which half of an OPTIONVALUE counts, and its member pointer where the value
 * lives in state.options. SET first settles the option, by number or name, then reads a value and
 * passes it to SETOPTIONBYNAME, which tests it once more because it can also be called without the
 * command line. STOREOPTION tests nothing, so values from outside have to take the way through
 * SETOPTIONBYNAME.
 */
#include "engine/session/options.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

constexpr int NAMELENGTH = 6;
const std::string_view DEFAULTWORD = "DEFAUL";

// Cuts or pads to exactly six characters, so TERSEOUT finds TERSEO, while TERS becomes TERS with
// two blanks and doesn't match it: names can't be abbreviated further.
std::string sixCharacters(std::string_view text) {
  std::string name(text.substr(0, NAMELENGTH));
  name.resize(NAMELENGTH, ' ');
  return name;
}

double upperLimit(const OPTION& option) {
  if (option.upper != NO_LIMIT) return option.upper;
  return option.kind == OPTION_INTEGER ? HUGECOUNT : ENGINEINF;
}

bool withinLimits(const OPTION& option, double value) {
  return value >= option.lower && value <= upperLimit(option);
}

void refuseValue(ENGINESTATE& state, int option) {
  state.errors.ERRARG[1] = option;
  ERRMSH(state, MSG_OPTIONVALUE);
  WRITEBLANKLINES(state, state.io.OUTFILE, 1);
}

// The half that the kind doesn't use is zero, as in OPTIONVALUEOF, so that OPTMARK can compare
// both halves at once. The hurdle starts unset.
OPTIONVALUE initialValue(const OPTION& option) {
  if (option.kind == OPTION_INTEGER) return {int(option.initial), 0};
  return {0, option.kind == OPTION_REAL ? option.initial : 0};
}

// Asks for the option that SET is to change. 0: the command is over.
int askOption(ENGINESTATE& state, bool& valuefollows) {
  IOSTATE& io = state.io;
  for (bool again = true; again; again = CANASKAGAIN(state), io.CMDLEN = 0) {
    PROMPTREAD(state, "Parameter?");
    if (io.CMDLEN < 1) {
      ERRMSH(state, MSG_DISREGARDED);
      return 0;
    }
    valuefollows = false;
    double number;
    if (GETCMDNUMBER(state, number)) {
      // The bound comes before the cast, as 1E20 would overflow an int. Comparing with the number
      // as typed then refuses 2.5, which is cut to 2, as well as anything above HUGECOUNT.
      int option = int(std::min<double>(number, HUGECOUNT));
      if (option == number && option >= 1 && option <= NOPTIONS) return option;
      state.errors.ERRARG[1] = option;
      state.errors.ERRARG[2] = NOPTIONS;
      ERRMSH(state, MSG_OPTIONINDEX);
      continue;
    }
    std::string name =
        sixCharacters(std::string_view(io.CMDLINE).substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1));
    io.CMDPOS += NAMELENGTH;
    if (name == DEFAULTWORD) {
      DEFAULTOPTIONS(state);
      WRITEAPART(state, io.OUTFILE, " Default parameter values restored.");
      return 0;
    }
    if (int option = FINDOPTION(state, name)) {
      // The value may stand right behind the name: SET TERSEO1.
      valuefollows = io.CMDPOS <= io.CMDLEN && io.CMDLINE[io.CMDPOS - 1] != ' ';
      return option;
    }
    state.errors.ERRTEXT = name;
    ERRMSH(state, MSG_OPTIONNAME);
  }
  return 0;
}

void showValue(ENGINESTATE& state, int option) {
  const OPTION& row = OPTIONTABLE[option];
  const std::string current = " Current value for parameter " + std::string(row.name) + " is: ";
  const std::string initial = "        Default value for parameter is: ";
  const int unit = state.io.OUTFILE;
  const OPTIONVALUE value = OPTIONVALUEOF(state.options, option);
  if (row.kind == OPTION_INTEGER) {
    WRITELINE(state, unit, RUNTOGETHER(current, value.whole));
    WRITELINE(state, unit, RUNTOGETHER(initial, int(row.initial)));
  } else if (row.kind == OPTION_REAL) {
    WRITELINE(state, unit, RUNTOGETHER(current, value.real));
    WRITELINE(state, unit, RUNTOGETHER(initial, row.initial));
  } else {
    WRITELINE(state, unit, value.whole ? RUNTOGETHER(current, value.real) : RUNTOGETHER(current, "NONE"));
    WRITELINE(state, unit, RUNTOGETHER(initial, "NONE"));
  }
  WRITEBLANKLINES(state, unit, 1);
}

// "NONE", blanks between its letters allowed.
bool saysNone(ENGINESTATE& state) {
  std::string word;
  int pos = state.io.CMDPOS - 1;
  while (word.size() < 4 && pos < state.io.CMDLEN)
    word += NEXTNONBLANK(state.io.CMDLINE, pos, state.io.CMDLEN);
  return word == "NONE";
}

// Reads the new value from the command line; false when it is none that the option can take.
[[nodiscard]] bool readValue(ENGINESTATE& state, const OPTION& option, OPTIONVALUE& value) {
  double sign = GETCMDSIGN(state) < 0 ? -1 : 1;
  double number;
  if (!GETCMDNUMBER(state, number)) {
    value = {0, 0};
    return option.kind == OPTION_HURDLE && saysNone(state);
  }
  // A comma is no decimal point, and nobody who writes 1,000 means 1.
  const size_t behind = state.io.CMDPOS - 1;
  if (behind < state.io.CMDLINE.size() && int(behind) < state.io.CMDLEN)
    if (const unsigned char next = state.io.CMDLINE[behind]; std::isalnum(next) || next == ',' || next == '.')
      return false;
  // Sizes beyond ENGINEINF are capped, not refused. The limits of a real or integer option are
  // tested afterwards; the hurdle has none.
  number = sign * std::min(number, ENGINEINF);
  if (option.kind == OPTION_HURDLE) {
    value = {1, number};
    return true;
  }
  if (!withinLimits(option, number)) return false;
  // The range test has to come before the cast to int, which is undefined for numbers that don't
  // fit. For an integer option 2.5 becomes 2, differs from the number and is refused.
  value = {option.kind == OPTION_INTEGER ? int(number) : 0, number};
  return option.kind == OPTION_REAL || value.whole == number;
}

// A real field ends four columns after a number without an exponent; "NONE" stands above those digits.
std::string changedValues(const OPTION& option, const OPTIONVALUE& before, const OPTIONVALUE& after) {
  auto field = [](const OPTIONVALUE& value) { return FMTGENERAL(value.real, 14, 6); };
  if (option.kind == OPTION_INTEGER) return FMTFIXED(before.whole, 14) + FMTFIXED(after.whole, 14);
  if (option.kind == OPTION_REAL) return "       " + field(before) + field(after);
  // The literals keep the columns: 14 blanks, NONE and 4 blanks make 22, as do 8 blanks and a
  // field of 14. The NONE on the right ends in column 10 of its field, where digits end before
  // their four blanks.
  if (before.whole == 0) return "              NONE    " + (after.whole ? field(after) : "      NONE");
  return "        " + field(before) + (after.whole ? field(after) : "      NONE");
}

void showChange(ENGINESTATE& state, const OPTION& option, const OPTIONVALUE& before,
                const OPTIONVALUE& after) {
  WRITEBLANKLINES(state, state.io.OUTFILE, 1);
  WRITELINE(state, state.io.OUTFILE, "   Parameter        Old Value     New Value");
  WRITELINE(state, state.io.OUTFILE,
            "    " + std::string(option.name) + changedValues(option, before, after));
  if (option.field.whole == &USEROPTIONS::MXMEMB) {
    WRITEBLANKLINES(state, state.io.OUTFILE, 1);
    WRITELINE(state, state.io.OUTFILE, " It counts from the next start on, when FREEZE has saved it.");
  }
  WRITEBLANKLINES(state, state.io.OUTFILE, 1);
}

} // namespace

// `option` must be 1 to NOPTIONS, since row 0 has no field to point to. The hurdle's flag stands
// apart in IHURDLE, a single one, so the table can hold one option of that kind.
OPTIONVALUE OPTIONVALUEOF(const USEROPTIONS& options, int option) {
  const OPTION& row = OPTIONTABLE[option];
  if (row.kind == OPTION_INTEGER) return {options.*row.field.whole, 0};
  return {row.kind == OPTION_HURDLE ? options.IHURDLE : 0, options.*row.field.real};
}

void STOREOPTION(USEROPTIONS& options, int option, OPTIONVALUE value) {
  const OPTION& row = OPTIONTABLE[option];
  if (row.kind == OPTION_INTEGER)
    options.*row.field.whole = value.whole;
  else
    options.*row.field.real = value.real;
  if (row.kind == OPTION_HURDLE) options.IHURDLE = value.whole;
}

// Assigns only the USEROPTIONS part; whatever else state.options holds stays. The values are the
// struct's own defaults, not the table's `initial`, so both have to agree if OPTMARK is to show
// blanks afterwards.
void DEFAULTOPTIONS(ENGINESTATE& state) {
  static_cast<USEROPTIONS&>(state.options) = {};
}

int FINDOPTION(const ENGINESTATE&, std::string_view name) {
  std::string six = sixCharacters(name);
  for (int k = 1; k <= NOPTIONS; ++k)
    if (six == OPTIONTABLE[k].name) return k;
  return 0;
}

void RESETOPTION(ENGINESTATE& state, int option) {
  if (option >= 1 && option <= NOPTIONS)
    STOREOPTION(state.options, option, initialValue(OPTIONTABLE[option]));
}

int SETOPTIONBYNAME(ENGINESTATE& state, std::string_view name, int i, double r) {
  if (name.substr(0, NAMELENGTH) == DEFAULTWORD) {
    DEFAULTOPTIONS(state);
    return OPTION_DONE;
  }
  int option = FINDOPTION(state, name);
  state.errors.ERRARG[1] = option;
  if (option == 0) {
    state.errors.ERRTEXT = sixCharacters(name);
    ERRMSH(state, MSG_OPTIONNAME);
    return OPTION_UNKNOWN;
  }
  const OPTION& row = OPTIONTABLE[option];
  // Only the argument that the kind uses is tested. For the hurdle that is the flag, while its
  // value `r` may be anything.
  bool fits =
      row.kind == OPTION_HURDLE ? i == 0 || i == 1 : withinLimits(row, row.kind == OPTION_INTEGER ? i : r);
  if (!fits) {
    refuseValue(state, option);
    return OPTION_REFUSED;
  }
  STOREOPTION(state.options, option, {i, r});
  // These two act on the host at once, so storing the value isn't enough. For rows of other kinds
  // `whole` is null and equals neither.
  if (row.field.whole == &USEROPTIONS::STAWIN) SHOWSTATUSWINDOW(i);
  if (row.field.whole == &USEROPTIONS::STABAR) DISPLAYSTATUSBAR(i);
  return OPTION_DONE;
}

char OPTMARK(const USEROPTIONS& options, int option) {
  const OPTIONVALUE value = OPTIONVALUEOF(options, option), initial = initialValue(OPTIONTABLE[option]);
  // An unset hurdle can still carry a number, say after a call with flag 0 and value 5, so only
  // the flag decides.
  const bool same = OPTIONTABLE[option].kind == OPTION_HURDLE ? value.whole == 0 : value == initial;
  return same ? ' ' : '*';
}

void DOSET(ENGINESTATE& state) {
  bool valuefollows;
  int option = askOption(state, valuefollows);
  if (option == 0) return;
  const OPTION& row = OPTIONTABLE[option];
  OPTIONVALUE before = OPTIONVALUEOF(state.options, option), after;
  // An empty answer shows the value and changes nothing. A refused one clears the line and is
  // asked for again where CANASKAGAIN allows it; `valuefollows` spares only the first prompt.
  for (;; state.io.CMDLEN = 0) {
    if (!valuefollows) PROMPTREAD(state, "New value?");
    valuefollows = false;
    if (state.io.CMDLEN < 1) {
      showValue(state, option);
      return;
    }
    if (readValue(state, row, after)) break;
    refuseValue(state, option);
    if (!CANASKAGAIN(state)) return;
  }
  if (SETOPTIONBYNAME(state, row.name, after.whole, after.real) != OPTION_DONE) {
    ERRMSH(state, MSG_DISREGARDED);
    return;
  }
  showChange(state, row, before, after);
}
