/*
 * Keeps option settings in a small text file between sessions and hands the whole option table to
 * a surrounding program and back. GETCONFIG and PUTCONFIG walk the same list of places from
 * candidates and remember the chosen one in state.io.CFGPATH, so that a later write goes back to
 * the file that was read. Reading passes each line through readOption to SETOPTIONBYNAME; writing
 * makes a line with optionLine for each option that OPTMARK marks as changed. Both sides depend on
 * the fixed column where the value begins. Options that a file does not name keep the value they
 * already have.
 */
#include "engine/commands/configuration_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "engine/core/files.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/core/text_scanners.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {

constexpr std::string_view FILENAME = "TALMO.CNF";
constexpr std::string_view HEADER = "! TALMO Custom Configuration Data:";
// A line is a name in columns 0 to 5, "=" in column 6 and the value from column 7. optionLine pads
// nothing, so this fits only names of exactly six characters in OPTIONTABLE.
constexpr std::size_t VALUECOLUMN = 7; // from 0, behind the name and "="

// The folder ends at its first NUL, if it has one. An empty folder gives the bare file name, hence
// the current folder; "/a" gives "/a/TALMO.CNF", and a folder that already ends in a slash or
// backslash gets no second one.
std::string inFolder(std::string_view folder) {
  folder = folder.substr(0, folder.find('\0'));
  std::string path(folder);
  if (!path.empty() && path.back() != '/' && path.back() != '\\') path += '/';
  return path + std::string(FILENAME);
}

// getenv returns null for an unset variable, from which no string may be built. Unset and empty
// variables are the same to the caller.
std::string environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// The places of the file, in the order in which they are tried.
std::vector<std::string> candidates(std::string_view first, std::string_view second) {
  std::vector<std::string> paths;
  std::string file = environment("TALMO_15_CNF_FILE"), home = environment("TALMO_15_HOME");
  // This variable names the file itself, so it is taken as it is; the other places are folders.
  if (!file.empty()) paths.push_back(file);
  if (!home.empty()) paths.push_back(inFolder(home));
  paths.push_back(inFolder(second));
  // Equal folders are tried once. The list has at least the entry for `second`.
  if (first != second) paths.push_back(inFolder(first));
  return paths;
}

// The sign is handled here and SCANREAL gets only what follows it. In "  -2.5 " the sign is at 2,
// the scan starts at 3 and gives 2.5, only blanks are left, and the value becomes -2.5. Other text
// behind the number makes the whole value invalid.
[[nodiscard]] bool readNumber(std::string_view text, double& value) {
  int pos = 0, end = int(text.size());
  // Blank text gives npos, which becomes the size here, so that the tests below do not index past
  // the end.
  std::size_t first = std::min(text.find_first_not_of(' '), text.size());
  bool negative = first < text.size() && text[first] == '-';
  if (first < text.size() && (text[first] == '-' || text[first] == '+')) pos = int(first) + 1;
  if (SCANREAL(text, pos, end, true, HUGE_VAL, value) != 0) return false;
  if (text.find_first_not_of(' ', pos) != text.npos) return false;
  if (negative) value = -value;
  return true;
}

// false: the line holds an option's name, but no value that it takes.
[[nodiscard]] bool readOption(ENGINESTATE& state, const std::string& line) {
  int option = FINDOPTION(state, std::string_view(line).substr(0, VALUECOLUMN - 1));
  // A line that names no option is passed over without an error, so a remark does not spoil the
  // file.
  if (option == 0) return true;
  // substr throws when it starts behind the end, so a line that is too short gets an empty value
  // and fails in the next test.
  std::string_view text = line.size() > VALUECOLUMN ? std::string_view(line).substr(VALUECOLUMN) : "";
  if (text.find_first_not_of(' ') == text.npos) return false;

  OPTIONKIND kind = OPTIONTABLE[option].kind;
  double value = 0;
  // Only a hurdle may be without a number. It then keeps value 0 and gets whole = 0 below, the
  // state that setHelp shows as NONE.
  bool none = kind == OPTION_HURDLE && text.find("NONE") != text.npos;
  if (!none && !readNumber(text, value)) return false;
  // Must come before the conversion to int, which is undefined for a value out of range. 3 passes,
  // 2.5 does not.
  if (kind == OPTION_INTEGER && (value != std::trunc(value) || std::abs(value) > HUGECOUNT)) return false;
  // For the kinds that hold a real, this is just a flag: 1 with a number, 0 for NONE.
  int whole = kind == OPTION_INTEGER ? int(value) : !none;
  return SETOPTIONBYNAME(state, OPTIONTABLE[option].name, whole, value) == OPTION_DONE;
}

// `found` tells that the file exists, even when it can't be opened; then `error` is set as well. A
// bad line sets `error` but does not end the reading, so the good lines before and after it still
// take effect.
void READCFGFILE(ENGINESTATE& state, const std::string& path, bool& found, bool& error) {
  error = false;
  found = FILEEXISTS(path);
  if (!found) return;
  int unit = FOPENC(state, path, FILE_READ);
  if (unit == 0) {
    error = true;
    return;
  }
  std::string line;
  while (FGETSC(state, unit, line))
    if (!readOption(state, line)) error = true;
  // The loop also ends when a read fails. Only the end of the file counts as success, and it must
  // be asked for while the unit is open.
  if (!FEOFC(state, unit)) error = true;
  CLOSEINPUT(state, unit);
}

std::string optionLine(const ENGINESTATE& state, int i) {
  const OPTION& option = OPTIONTABLE[i];
  std::string name = std::string(option.name) + "=";
  if (option.kind == OPTION_INTEGER)
    return name + "  " + std::to_string(OPTIONVALUEOF(state.options, i).whole);
  const double exact = OPTIONVALUEOF(state.options, i).real;
  const std::string brief = FORMATTED("%16.8G", exact);
  // Eight digits are kept when they read back as the same number, otherwise 17 are written, which
  // are enough for any double. 0.1 stays 0.1, but a third would come back as 0.33333333 and is
  // written as 0.33333333333333331. from_chars does not skip blanks, so it starts behind the
  // padding of the 16 columns.
  double read = 0;
  std::from_chars(brief.data() + brief.find_first_not_of(' '), brief.data() + brief.size(), read);
  return name + (read == exact ? brief : FORMATTED("%16.17G", exact));
}

[[nodiscard]] bool WRITECFGFILE(ENGINESTATE& state, const std::string& path) {
  int unit = FOPENC(state, path, FILE_REPLACE);
  if (unit == 0) return false;
  FPUTLINE(state, unit, HEADER);
  for (int i = 1; i <= NOPTIONS; ++i)
    if (OPTMARK(state.options, i) != ' ') FPUTLINE(state, unit, optionLine(state, i));
  // The outcome of the close is the outcome of the whole write.
  return FCLOSEC(state, unit);
}

} // namespace

// Ends at the first file that is read without an error; a faulty one does not stop the search, and
// what it has set stays until a later file sets it again. When no file is good, `found` speaks of
// the last place tried and `error` of all of them: a faulty file followed by missing ones gives
// found = false and error = true.
void GETCONFIG(ENGINESTATE& state, std::string_view first, std::string_view second, bool& found,
               bool& error) {
  error = false;
  for (const std::string& path : candidates(first, second)) {
    bool failed;
    state.io.CFGPATH = path;
    READCFGFILE(state, path, found, failed);
    error = error || failed; // also when the next file is good
    if (found && !failed) return;
  }
  // Without a good file no place is remembered, so PUTCONFIG will look for one itself.
  state.io.CFGPATH.clear();
}

bool PUTCONFIG(ENGINESTATE& state, std::string_view first, std::string_view second) {
  std::string& current = state.io.CFGPATH;
  // Once a place is known it is the only one written; a failure there does not lead to another
  // folder.
  if (!current.empty()) return WRITECFGFILE(state, current);
  for (const std::string& path : candidates(first, second)) {
    if (!WRITECFGFILE(state, path)) continue;
    // Remembered only after a successful write, so a failed attempt leaves the search open for the
    // next call.
    current = path;
    return true;
  }
  return false;
}

std::string GETCFGLOC(const ENGINESTATE& state) {
  return state.io.CFGPATH.empty() ? " " : state.io.CFGPATH;
}

// Elements 1 to NOPTIONS are filled and element 0 is left alone, so each array needs room for
// NOPTIONS + 1. `count` is only an output. The initial value and limits of an option stand in the
// arrays of its own kind; those of the other kind get 0 and NO_LIMIT. The current value is given
// in both forms.
void RETTOLS(ENGINESTATE& state, int& count, int kind[], double real[], double realinitial[],
             double reallower[], double realupper[], int whole[], int wholeinitial[], int wholelower[],
             int wholeupper[]) {
  count = NOPTIONS;
  for (int i = 1; i <= NOPTIONS; ++i) {
    const OPTION& option = OPTIONTABLE[i];
    bool integer = option.kind == OPTION_INTEGER;
    kind[i] = option.kind;
    real[i] = OPTIONVALUEOF(state.options, i).real;
    realinitial[i] = integer ? 0 : option.initial;
    reallower[i] = integer ? NO_LIMIT : option.lower;
    realupper[i] = integer ? NO_LIMIT : option.upper;
    whole[i] = OPTIONVALUEOF(state.options, i).whole;
    wholeinitial[i] = integer ? int(option.initial) : 0;
    wholelower[i] = integer ? int(option.lower) : int(NO_LIMIT);
    wholeupper[i] = integer ? int(option.upper) : int(NO_LIMIT);
  }
}

// Takes the pairs as RETTOLS gave them and stores them directly, not through SETOPTIONBYNAME as
// readOption does. Elements beyond NOPTIONS are ignored, and with a smaller `count` the remaining
// options stay as they are.
void RECTOLS(ENGINESTATE& state, int count, const double real[], const int whole[]) {
  for (int i = 1; i <= std::min(count, NOPTIONS); ++i) STOREOPTION(state.options, i, {whole[i], real[i]});
}
