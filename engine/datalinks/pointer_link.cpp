// @POINTER: memory of the program that embeds the engine, by a number that both sides have agreed on.
#include <algorithm>
#include <cmath>

#include "engine/core/member_ranges.h"
#include "engine/core/name_checks.h"
#include "engine/core/text_scanners.h"
#include "engine/datalinks/link.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/messages/numbers.h"

namespace {

// Told here: the compiler knows only the place in the text.
FAILURE refuse(ENGINESTATE& state, int pointer) {
  state.errors.ERRARG[1] = pointer;
  ERRMSH(state, MSG_POINTERINDEX);
  return MSG_REPORTED;
}

FAILURE readNames(ENGINESTATE& state, int pointer, std::vector<CELL>& cells) {
  std::vector<std::string> names;
  if (GETPTRNAMES(state.host.GUICONTEXT, pointer, names)) return refuse(state, pointer);
  if (names.size() == 3 && names[1] == "..") {
    // Copies, since the list that holds them is cleared before the range is expanded into it.
    // "A1", "..", "A3" stand for three names.
    const std::string first = names[0], last = names[2];
    if (RANGESIZE(first, last) < 0) return MSG_IMPLICITSET;
    names.clear();
    (void)RANGEEXPAND(first, last, [&](std::string_view name) { return names.emplace_back(name), 0; });
  }
  for (std::string& name : names) {
    // Set for each name before its check, so that a message shows the one that failed.
    state.errors.ERRTEXT = name;
    if (!TAKEOUTSIDENAME(name)) return MSG_INVALIDNAME;
    cells.emplace_back(std::move(name));
  }
  return 0;
}

} // namespace

// The number is written out anew, as a whole one.
FAILURE COMPLETEPOINTER(ENGINESTATE& state, LINKCALL& call) {
  if (call.arguments.size() != 1) return MSG_POINTERARGUMENTS;
  std::string& number = call.arguments[0];
  int position = 0, length = int(number.size());
  double value;
  if (TXT2NM(state, number, position, length, value) == 1 || position != length ||
      std::fabs(value - std::round(value)) > 1e-6 || value > HUGECOUNT)
    return MSG_POINTERARGUMENTS;
  number = std::to_string(std::lround(value));
  return 0;
}

// Names arrive as one set and can't share a pointer with other objects. Numbers for all objects
// arrive in one table, call.entries of them, so that count must be known before the host is asked.
FAILURE READPOINTER(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables) {
  const int pointer = std::stoi(call.arguments[0]);
  std::vector<CELL>& cells = tables.emplace_back().cells;
  if (call.objects[0].kind == ITEM_SET)
    return call.objects.size() > 1 ? MSG_SECONDPOINTERSET : readNames(state, pointer, cells);
  // HUGECOUNT stands for a number of entries that isn't known; no buffer can be sized by it.
  if (call.entries == HUGECOUNT) return MSG_NULLSET;
  std::vector<double> values(call.entries);
  if (GETPTRVALS(state.host.GUICONTEXT, pointer, call.entries, values.data()) ||
      std::any_of(values.begin(), values.end(), [](double value) { return std::isnan(value); }))
    return refuse(state, pointer); // a missing number would count as one in conditions and sums
  cells.assign(values.begin(), values.end());
  return 0;
}

// All tables are strung together, cell by cell, and go to the host in one call, as names or as
// numbers. A cell that isn't text counts as a number, so a mixture would lose its order and is
// refused before the host gets anything.
FAILURE WRITEPOINTER(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables) {
  const int pointer = std::stoi(call.arguments[0]);
  std::vector<double> values;
  std::vector<std::string> names;
  for (const LISTTABLE& table : tables)
    for (const CELL& cell : table.cells)
      cell.kind == CELL::TEXT ? names.push_back(cell.text) : values.push_back(cell.number);
  if (!names.empty() && !values.empty()) return MSG_MIXEDPOINTER;

  // Set before the call; on refusal the message number is returned instead of being reported here
  // as in refuse().
  state.errors.ERRARG[1] = pointer;
  void* context = state.host.GUICONTEXT;
  const bool refused = names.empty() ? PUTPTRVALS(context, pointer, int(values.size()), values.data())
                                     : PUTPTRSET(context, pointer, names);
  return refused ? MSG_POINTERINDEX : 0;
}
