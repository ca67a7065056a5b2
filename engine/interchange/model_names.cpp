/*
 * Makes labels that the modelling language accepts and that differ across columns, random
 * variables and rows together. GENERATEDNAMES collects them from the engine's numbering and
 * LIBRARYNAMES from the library's model; both pass their lists through `different`. There one
 * DIFFERENTNAMES object first lets valid names claim their place and then alters the rest, adding
 * a number where a name is taken. Empty names pass through, as they mean that there is no label.
 */
#include "engine/interchange/model_names.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/name_checks.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/text_scanners.h"
#include "engine/messages/display_names.h"
#include "engine/session/persa_adapters.h"

std::string MAKEVALIDNAME(std::string_view name) {
  if (name.ends_with(')')) name.remove_suffix(1);
  std::string valid;
  // X( 1, B) is X(1,B when it gets to NORMALIZENAME. The test looks at the name as it came in, so
  // of several blanks in a row behind a bracket or comma just the first is dropped here.
  for (std::size_t i = 0; i < name.size(); i++)
    if (i == 0 || name[i] != ' ' || (name[i - 1] != '(' && name[i - 1] != ',')) valid += name[i];
  NORMALIZENAME(valid, true);
  return valid;
}

namespace {
constexpr int LONGEST = 255; // name in the library

// Written like the names of this system's own models: x, 12 and X(1,2) are easy to know again in X, _12,
// X_1_2. The names that LOADNAMES gives to what a model doesn't have stand in no text.
bool isFamiliar(std::string_view name) {
  if (name.starts_with("<Dummy_")) return true;
  return name.size() <= NAMEWIDTH && std::all_of(name.begin(), name.end(), [](char c) {
           const char capital = UPCASECHAR(c);
           return (capital >= 'A' && capital <= 'Z') || (c >= '0' && c <= '9') || std::strchr("_(,)", c);
         });
}

// Call `keep` for every list before `change` for any: the taken names are shared, and a changed
// name must not grab one that is valid elsewhere. `change` needs the `kept` that was filled for
// the same list.
class DIFFERENTNAMES {
public:
  explicit DIFFERENTNAMES(std::size_t longest) : longest_(longest) {}

  // Valid names keep their place, in all lists, before any other takes one.
  void keep(const std::vector<std::string>& names, std::vector<char>& kept) {
    kept.resize(names.size());
    // `take` stands last in the condition because it records the name; one that is too long or not
    // valid must not occupy a place. Of two equal valid names the second isn't kept and gets a
    // number later.
    for (std::size_t i = 0; i < names.size(); i++)
      kept[i] = names[i].size() <= longest_ && MAKEVALIDNAME(names[i]) == names[i] && take(names[i]);
  }

  int change(std::vector<std::string>& names, const std::vector<char>& kept) {
    int changed = 0;
    for (std::size_t i = 0; i < names.size(); i++) {
      if (kept[i] || names[i].empty()) continue;
      const std::string name = std::move(names[i]), valid = MAKEVALIDNAME(name);
      names[i] = different(valid.substr(0, longest_));
      // Counts names that a user may not know again: those that were cut or numbered, and those
      // that were unfamiliar to begin with. X(1,2) turned into X_1_2 doesn't count.
      changed += names[i] != valid || !isFamiliar(name);
    }
    return changed;
  }

private:
  // Empty names are never recorded, so any number of rows can go without a label.
  bool take(const std::string& name) { return name.empty() || taken_.insert(name).second; }

  std::string different(const std::string& name) {
    if (take(name)) return name;
    // A reference into the table, so the next equal name goes on from the last number. The count
    // starts at 1 and is raised before use: A, A_2, A_3.
    int& number = numbers_.try_emplace(name, 1).first->second;
    std::string other;
    do {
      const std::string ending = '_' + std::to_string(++number);
      // The name gives way to the ending: with a limit of 8, CAPACITY becomes CAPACI_2. Such a
      // name can be taken as well, hence the loop.
      other = name.substr(0, longest_ - ending.size()) + ending;
    } while (!take(other));
    return other;
  }

  const std::size_t longest_;
  std::unordered_set<std::string> taken_;
  std::unordered_map<std::string, int> numbers_; // the last one behind each name that came again
};

MODELNAMES different(MODELNAMES names, int longest) {
  DIFFERENTNAMES all(longest);
  std::vector<char> columnkept, randomkept, rowkept;
  all.keep(names.columns, columnkept); // first: a row may not bear a column's name
  all.keep(names.randoms, randomkept);
  all.keep(names.rows, rowkept);
  names.changedcolumns = all.change(names.columns, columnkept);
  all.change(names.randoms, randomkept);
  names.changedrows = all.change(names.rows, rowkept);
  return names;
}
} // namespace

MODELNAMES GENERATEDNAMES(const ENGINESTATE& state) {
  const COLUMNORDER columns(state);
  const ROWORDER rows(state);
  MODELNAMES names;
  for (int j = 0; j < state.gen.NVARS - state.gen.NDUMMY; j++)
    names.columns.push_back(VARNAME(state, columns.variable(j), LONGESTTEXT));
  for (int r = 0; r < state.gen.NRANDPARAMS; r++)
    names.randoms.push_back(VARNAME(state, columns.random(r), LONGESTTEXT));
  // Starting at OBJECTIVE puts the objective in the first place, which the shift by one in
  // MODELNAMES::constraint relies on.
  for (int i = OBJECTIVE; i < state.gen.NROWS - 1; i++)
    names.rows.push_back(ROWNAME(state, rows.row(i), LONGESTTEXT));
  constexpr int PUNCTUATION = 12; // may stand around a name in an output line
  return different(std::move(names), std::min(NAMEWIDTH, state.options.LINLEN - PUNCTUATION));
}

MODELNAMES LIBRARYNAMES(const ENGINESTATE& state, int columns, int constraints) {
  const bool numbers = state.options.RCMPSN != 0;
  const int model = state.gen.QSMODEL;
  MODELNAMES names;
  auto add = [&](std::vector<std::string>& list, const char* letter, int count, auto get) {
    // Room for the letter and the digits of the highest number: 12 columns give a width of 3, as
    // in C01.
    const int width = static_cast<int>(std::to_string(count).size()) + 1;
    for (int i = 0; i < count; i++) {
      char name[LONGEST + 1] = "";
      if (!numbers) LIBSURE("name", get(model, i, name));
      // A column can't do without a name in the text, so it gets its number; a nameless row stays
      // without a label.
      const bool nameless = !*name && &list == &names.columns;
      list.push_back(numbers || nameless ? COPYNAMETEXT(letter, width, i + 1) : name);
    }
  };
  char objective[LONGEST + 1] = "";
  LIBSURE("QSgetNameData", QSgetNameData(model, nullptr, objective, nullptr, nullptr, nullptr, nullptr,
                                         nullptr, nullptr, nullptr));
  // Has to come before the constraints are added, as the objective is the first row.
  names.rows.push_back(numbers ? "ROBJ" : objective);
  add(names.columns, "C", columns, QSgetVariableNamej);
  add(names.rows, "R", constraints, QSgetConstraintNamei);
  return different(std::move(names), NAMEWIDTH);
}
