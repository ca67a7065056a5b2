#include "engine/datalinks/list_rows.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/core/solution_values.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"
#include "engine/session/value_fields.h"

namespace {

enum MEASURE { VALUE, DUAL, RANGEUP, RANGEDOWN };

// One object of the list: its elements, and what a column of them shows.
struct SOURCE {
  std::string name;
  int rows = 0; // 0: as many as the others have
  int columns = 1;
};

std::vector<int> rowsOf(WORKSPACE& work, const ENGINESTATE& state, int constraint) {
  auto names = ints(work, state, state.rows.ROWNAMENO);
  std::vector<int> rows;
  for (int row = 1; row <= state.rows.NUMCON; row++)
    if (names[row] == constraint) rows.push_back(row);
  return rows;
}

double measure(WORKSPACE& work, const ENGINESTATE& state, int element, bool row, int what) {
  double first, second;
  if (what >= RANGEUP)
    row ? GETROWATTRVALUE(work, state, element, 1, first, second)
        : GETVARATTRVALUE(work, state, element, 1, first, second);
  else
    row ? GETVARVALUE(work, state, element, 1, first, second)
        : GETVARBOUNDS(work, state, element, 1, first, second);
  return what == VALUE || what == RANGEUP ? first : second;
}

int missing(const ENGINESTATE& state, int what) {
  if (what == DUAL && state.options.DUALCO < 1) return LIST_NODUALS;
  if (what >= RANGEUP && (state.options.DUALCO != 2 || state.gen.NINTVARS > 0)) return LIST_NORANGES;
  return LIST_DONE;
}

} // namespace

std::string OBJECTNAME(WORKSPACE& work, const ENGINESTATE& state, const LISTITEM& item) {
  const SETSTATE& sets = state.sets;
  if (item.kind == ITEM_TEXT) return item.text;
  return GETNAME(work, state,
                 item.kind == ITEM_SET    ? sets.SETNAMES
                 : item.kind >= ITEM_ROW  ? sets.ROWNAMES
                 : item.kind >= ITEM_ATTR ? sets.ATTRNAMES
                                          : sets.SCALARNAMES,
                 item.number);
}

LISTTABLE RESULTTABLE(std::vector<CELL> cells, int columns) {
  const int rows = columns > 0 ? static_cast<int>(cells.size()) / columns : 0;
  return {rows, columns, std::move(cells)};
}

int SELECTLISTROWS(WORKSPACE& work, ENGINESTATE& state, const std::vector<LISTITEM>& items,
                   LISTTABLE& table) {
  table = {};
  if (!items.empty() && items[0].kind < 0) {
    table = RESULTTABLE({PROGRESSVALUE(state, items[0].kind)}, 1);
    return LIST_DONE;
  }
  std::vector<SOURCE> sources;
  std::vector<std::vector<int>> elements(items.size()); // variables or rows
  const SOURCE* first = nullptr;
  sources.reserve(items.size());
  for (size_t i = 0; i < items.size(); i++) {
    const LISTITEM& item = items[i];
    SOURCE source;
    source.name = OBJECTNAME(work, state, item);
    if (item.kind < ITEM_SET)
      if (int status = missing(state, item.kind % 4)) return status;
    if (item.kind < ITEM_ATTR) {
      elements[i] = {item.number};
    } else if (item.kind < ITEM_ROW) {
      int set = ints(work, state, state.sets.ATTRSET)[item.number];
      auto attributes = ints(work, state, state.sets.SETATTRSTART);
      int stride = attributes[set + 1] - attributes[set],
          base = ints(work, state, state.sets.SETVARSTART)[set];
      for (int member = 0; member < ints(work, state, state.sets.SETMEMBERCOUNT)[set]; member++)
        elements[i].push_back(base + member * stride + item.number - attributes[set]);
    } else if (item.kind < ITEM_SET) {
      elements[i] = rowsOf(work, state, item.number);
    } else if (item.kind == ITEM_SET) {
      source.rows = ints(work, state, state.sets.SETMEMBERCOUNT)[item.number];
      source.columns = OBJECTRANGELEN(work, state, item.number);
    } else if (item.kind != ITEM_TEXT) {
      return LIST_NONAME;
    }
    if (item.kind < ITEM_SET) source.rows = static_cast<int>(elements[i].size());
    table.columns += source.columns;
    sources.push_back(source);
    if (item.kind == ITEM_TEXT) continue;
    if (first && first->rows != source.rows) {
      state.errors.MSGBUF = first->name + "   " + source.name + "   ";
      return LIST_LENGTHS;
    }
    first = &sources.back();
  }
  table.rows = first ? first->rows : 1;
  table.cells.resize(static_cast<size_t>(table.rows) * table.columns);

  int column = 0;
  for (size_t i = 0; i < items.size(); column += sources[i++].columns) {
    const LISTITEM& item = items[i];
    auto primitive = ints(work, state, state.sets.PRIMPARENTS),
         starts = ints(work, state, state.sets.SETPARSTART);
    for (int r = 0; r < table.rows; r++) {
      CELL* cell = &table.cells[static_cast<size_t>(r) * table.columns + column];
      if (item.kind == ITEM_TEXT) {
        *cell = item.text;
      } else if (item.kind == ITEM_SET) {
        int tuple[MAXSETDIM + 1];
        int dimension = MEMBERTUPLE(work, state, item.number, r + 1, tuple);
        if (dimension < 1) cell[0] = GETMEMBERNAME(work, state, item.number, r + 1);
        for (int k = 0; k < dimension; k++)
          cell[k] = GETMEMBERNAME(work, state, primitive[starts[item.number] + k], tuple[k + 1]);
      } else {
        *cell = measure(work, state, elements[i][r], item.kind >= ITEM_ROW, item.kind % 4);
      }
    }
  }
  return LIST_DONE;
}

double PROGRESSVALUE(const ENGINESTATE& state, int code) {
  switch (code) {
  case -1: return VALUETYPECLASS(state.solution.SOLSTATUS);
  case -2: return state.progress.ITERATIONS;
  case -3: return CLOCKGETRUNTIME(state);
  default: return state.solution.OBJBOUND;
  }
}

std::vector<std::string> LISTLINES(const ENGINESTATE& state, const LISTTABLE& table) {
  std::vector<size_t> width(table.columns, 0);
  for (int r = 0; r < table.rows; r++)
    for (int c = 0; c < table.columns; c++) width[c] = std::max(width[c], table.at(r, c).text.size());
  std::vector<std::string> lines(table.rows);
  for (int r = 0; r < table.rows; r++) {
    std::string& line = lines[r];
    for (int c = 0; c < table.columns; c++) {
      const CELL& cell = table.at(r, c);
      if (c > 0) line += ' ';
      if (cell.kind == CELL::TEXT) {
        line += cell.text + std::string(width[c] - cell.text.size(), ' ');
      } else {
        std::string number = FORMATVALUEFIELD(state, cell.number, MAXFIELDWIDTH, false);
        if (number.ends_with("E+00")) number = "    " + number.substr(0, number.size() - 4);
        line += number;
      }
    }
    line.erase(line.find_last_not_of(' ') + 1);
  }
  return lines;
}
