/*
 * Turns the numbers of variables and rows into the names that users read. VARNAME tries scalars
 * first, then the attributes of sets through elementOf and elementName, and last the columns made
 * by generation, which lie above NUMVAR. ROWNAME does the same for rows, with the indices taken
 * from the row's stored frames. Both only read the state, and numbers of sets, members and rows
 * count from 1 throughout.
 */
#include "engine/messages/display_names.h"

#include <algorithm>
#include <functional>

#include "engine/core/name_tables.h"
#include "engine/core/state.h"
#include "engine/session/output.h"

namespace {

// MEMBERTUPLE refuses sets with more indices, which keeps it within the tuple array that
// elementName has on its stack.
constexpr int MAXINDICES = 48;

std::string memberName(const ENGINESTATE& state, int set, int member) {
  return GETNAME(state, state.sets.MEMBERNAMES, ints(state, state.sets.SETFIRSTMEMBER)[set] + member - 1);
}

// member counts from 1, place from 0 within the attributes of the set.
struct ELEMENT {
  int set = 0; // 0: the variable is no element of an attribute
  int member = 0, place = 0;
};

// Members that have come late have their variables apart, those of the last one first.
ELEMENT elementOf(const ENGINESTATE& state, int variable) {
  const SETSTATE& sets = state.sets;
  auto first = ints(state, sets.SETVARSTART);
  auto members = ints(state, sets.SETMEMBERCOUNT);
  auto attribute = ints(state, sets.SETATTRSTART);
  // Each member owns width consecutive variables, one for each attribute. With first 11 and width
  // 2, variable 14 has offset 3 and so is place 1 of member 2.
  for (int set = 1; set <= sets.NSETS; ++set) {
    const int width = attribute[set + 1] - attribute[set];
    int count = members[set];
    // The block holds the number of late members at [1] and from [2] on the first variable of
    // each, descending. SETMEMBERCOUNT includes them, so they are taken off count. With 3 early
    // members, late starts 90 and 80 and width 2, variable 81 finds 80 at index 1: member 5, place
    // 1.
    if (BLOCK<int> late = sets.NPENDING > 0 ? handles(state, sets.PENDINGMEMBERS)[set] : BLOCK<int>()) {
      auto variables = ints(state, late);
      const int *begin = &variables[2], *end = begin + variables[1];
      count -= variables[1];
      const int* found = std::lower_bound(begin, end, variable, std::greater<>());
      if (found != end && variable < *found + width)
        return {set, count + int(found - begin) + 1, variable - *found};
    }
    // 64 bits keep count * width from overflowing. A set without attributes fails the range test,
    // so the division by width is not reached.
    const int64_t offset = int64_t{variable} - first[set];
    if (offset >= 0 && offset < int64_t{count} * width)
      return {set, int(offset / width) + 1, int(offset % width)};
  }
  return {};
}

std::string elementName(const ENGINESTATE& state, const ELEMENT& element) {
  const SETSTATE& sets = state.sets;
  const auto [set, member, place] = element;
  std::string name = GETNAME(state, sets.ATTRNAMES, ints(state, sets.SETATTRSTART)[set] + place) + "( ";
  int tuple[MAXINDICES + 1];
  int dimension = MEMBERTUPLE(state, set, member, tuple);
  // A set without parents has no tuple, and its member stands in the parentheses itself.
  if (dimension < 1) return name + memberName(state, set, member) + ")";
  int start = ints(state, sets.SETPARSTART)[set];
  for (int i = 1; i <= dimension; ++i) {
    int parent = ints(state, sets.PRIMPARENTS)[start + i - 1];
    if (i > 1) name += ", ";
    name += memberName(state, parent, tuple[i]);
  }
  return name + ")";
}

std::string rowInstance(const ENGINESTATE& state, int row, int number) {
  std::string name = GETNAME(state, state.sets.ROWNAMES, number);
  auto starts = ints(state, state.rows.HROWFRAMESTART);
  auto frames = ints(state, state.rows.HROWFRAMES);
  // A row's frames hold the sets of its indices in the first half and the members in the second:
  // with start 10 and the next row at 14, sets are at 10 and 11, members at 12 and 13.
  int start = starts[row], indices = (starts[row + 1] - start) / 2;
  if (indices < 1) return name;
  for (int i = 0; i < indices; ++i)
    name += (i == 0 ? "( " : ", ") + memberName(state, frames[start + i], frames[start + indices + i]);
  return name + ")";
}

} // namespace

// A number below 1, or one up to NUMVAR that belongs to no scalar or set, gives an empty name.
std::string VARNAME(const ENGINESTATE& state, int variable, int max) {
  std::string name;
  if (variable < 1)
    return name;
  else if (variable <= state.vars.NSCALARVARS)
    name = GETNAME(state, state.sets.SCALARNAMES, variable);
  else if (const ELEMENT element = elementOf(state, variable); element.set > 0)
    name = elementName(state, element);
  else if (variable > state.vars.NUMVAR)
    name = COPYNAMETEXT("_C", state.gen.GENCOLWIDTH, variable - state.vars.NUMVAR);
  return name.substr(0, std::max(max, 0));
}

// Letters are taken one at a time from whichever word is longest then, so long words shrink
// evenly. COST( WAREHOUSENORTH1) has 22 characters; for width 16 its long word goes from 15 to 9
// and the result is COST( WA..ORTH1).
std::string FITNAME(const std::string& name, int width) {
  constexpr std::string_view BETWEEN = " (,)", CUT = "..";
  constexpr size_t SHORTEST = 6;
  int excess = int(name.size()) - width;
  if (excess <= 0) return name;
  struct WORD {
    size_t begin, length, room;
  };
  std::vector<WORD> words;
  for (size_t at = 0; (at = name.find_first_not_of(BETWEEN, at)) != name.npos;) {
    const size_t end = std::min(name.find_first_of(BETWEEN, at), name.size());
    words.push_back({at, end - at, end - at});
    at = end;
  }
  for (; excess > 0; --excess) {
    const auto longest =
        std::max_element(words.begin(), words.end(), [](auto& a, auto& b) { return a.room < b.room; });
    // No word can give more, so the shortening is dropped and the plain name is cut at the end.
    // Since room never sinks below 6 in a shortened word, taking off the two dots below cannot
    // wrap around.
    if (longest->room <= SHORTEST) return name.substr(0, std::max(width, 0));
    --longest->room;
  }
  std::string text;
  size_t done = 0;
  for (const auto& [begin, length, room] : words) {
    text.append(name, done, begin - done);
    done = begin + length;
    if (room == length) {
      text.append(name, begin, length);
      continue;
    }
    // A third of the letters kept come from the front, the rest from the end: room 9 keeps 7, of
    // which 2 are in front.
    const size_t kept = room - CUT.size(), head = kept / 3;
    text.append(name, begin, head).append(CUT).append(name, done - (kept - head), kept - head);
  }
  return text.append(name, done);
}

// A row without a name is called by its number; those above NUMCON get _R and a padded number.
std::string ROWNAME(const ENGINESTATE& state, int row, int max) {
  std::string name;
  if (row < 1)
    return name;
  else if (row > state.rows.NUMCON)
    name = COPYNAMETEXT("_R", state.gen.GENROWWIDTH, row - state.rows.NUMCON);
  else if (int number = ints(state, state.rows.ROWNAMENO)[row]; number >= 1)
    name = rowInstance(state, row, number);
  else
    name = std::to_string(row);
  return name.substr(0, std::max(max, 0));
}

int OBJECTDIM(const ENGINESTATE& state, int set) {
  if (set < 1 || set > state.sets.NSETS) return -1;
  auto start = ints(state, state.sets.SETPARSTART);
  return start[set + 1] - start[set];
}

// Fills tuple[1] to tuple[dimension], so the array needs one entry more than there are indices.
int MEMBERTUPLE(const ENGINESTATE& state, int set, int member, int tuple[]) {
  int dimension = OBJECTDIM(state, set);
  if (dimension < 1 || dimension > MAXINDICES) return -1;
  const SETSTATE& sets = state.sets;
  if (ints(state, sets.SETKIND)[set] >= 0) {
    auto stored = ints(state, handles(state, sets.SETMEMBERS)[set]);
    // Stored tuples lie one behind the other from position 1: with two indices, member 3 is at 5
    // and 6.
    for (int i = 1; i <= dimension; ++i) tuple[i] = stored[int64_t(dimension) * (member - 1) + i];
    return dimension;
  }
  // All combinations, the last index running fastest.
  int start = ints(state, sets.SETPARSTART)[set];
  auto parents = ints(state, sets.PRIMPARENTS);
  auto sizes = ints(state, sets.SETMEMBERCOUNT);
  // Works like the digits of a number. With parent sizes 2 and 3, member 5 leaves rest 4: the last
  // index is 4 % 3 + 1 = 2, and the first, from rest 1, is 2 as well.
  int rest = member - 1;
  for (int i = dimension; i >= 1; --i) {
    // An empty parent set counts as size 1, or the remainder would divide by zero.
    int size = std::max(sizes[parents[start + i - 1]], 1);
    tuple[i] = rest % size + 1;
    rest /= size;
  }
  return dimension;
}

// COPYNAMETEXT("_C", 6, 42) gives _C0042. A number too long for the width is written in full.
std::string COPYNAMETEXT(std::string_view prefix, int width, int number) {
  std::string digits = FMTINT(number);
  int zeros = width - int(prefix.size() + digits.size());
  return std::string(prefix) + std::string(std::max(0, zeros), '0') + digits;
}
