/*
 * Checks and converts cells that come from outside before the engine uses them. Names pass through
 * TAKENAMECELL, singly or for a whole table in TAKEGAPPEDSET; numbers are checked as cells by
 * TAKEOUTSIDENUMBERS or parsed from text by READNUMBER.
 */
#include "engine/datalinks/outside_cells.h"

#include <algorithm>
#include <charconv>

#include "engine/core/name_checks.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

bool ISBLANKCELL(const CELL& cell) {
  return cell.kind == CELL::EMPTY ||
         (cell.kind == CELL::TEXT && cell.text.find_first_not_of(' ') == cell.text.npos);
}

// ERRTEXT gets the spelling from before the changes, for the message. A text cell gives up its
// text even if the name turns out invalid.
FAILURE TAKENAMECELL(ENGINESTATE& state, CELL& cell) {
  std::string name = cell.kind == CELL::NUMBER ? FMTDBL16G(cell.number) : std::move(cell.text);
  state.errors.ERRTEXT = name;
  name.erase(name.find_last_not_of(' ') + 1);
  NORMALIZENAME(name, false);
  if (name.find_first_not_of('_') == name.npos) return MSG_INVALIDNAME;
  cell = std::move(name);
  return 0;
}

// The cell is a copy because TAKENAMECELL changes it; ERRTEXT is overwritten here, too.
bool ISNAMECELL(ENGINESTATE& state, CELL cell, const CELL& name) {
  return (cell.kind == CELL::NUMBER || cell.kind == CELL::TEXT) && TAKENAMECELL(state, cell) == 0 &&
         cell == name;
}

FAILURE TAKEGAPPEDSET(ENGINESTATE& state, LISTTABLE& table, std::vector<int>& rows) {
  std::vector<CELL> names;
  for (auto row = table.cells.begin(); row != table.cells.end(); row += table.columns) {
    const auto blanks = std::count_if(row, row + table.columns, ISBLANKCELL);
    if (blanks == table.columns) continue;
    if (blanks > 0) return MSG_BLANKMEMBER;
    // Counted in the table as it came: if the second of 4 rows is blank, `rows` gets 0, 2, 3.
    rows.push_back(int((row - table.cells.begin()) / table.columns));
    for (auto cell = row; cell != row + table.columns; ++cell) {
      if (int message = TAKENAMECELL(state, *cell)) return message;
      names.push_back(std::move(*cell));
    }
  }
  table.cells = std::move(names);
  table.rows = int(table.cells.size()) / table.columns;
  return 0;
}

// Nothing but blanks leaves an empty list, which is accepted.
bool TAKEOUTSIDENUMBERS(std::vector<CELL>& cells) {
  while (!cells.empty() && ISBLANKCELL(cells.back())) cells.pop_back();
  return std::all_of(cells.begin(), cells.end(), [](const CELL& cell) { return cell.kind == CELL::NUMBER; });
}

// The text must have at least one character. The whole of it has to be the number: "12 kg" fails,
// and so does "nan", which no comparison accepts.
bool READNUMBER(std::string_view text, double& value) {
  if (text[0] == '+') text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error == std::errc::result_out_of_range) {
    value = text[0] == '-' ? -ENGINEINF : ENGINEINF;
    return true;
  }
  return error == std::errc() && end == text.data() + text.size() && std::abs(value) <= ENGINEINF;
}
