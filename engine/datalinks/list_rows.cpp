/*
 * Turns the objects of a statement into a table of cells, and such a table into lines of text.
 * KINDS splits an object's kind into a family, which tells what elements it runs over, and a
 * column, which tells what is shown of them. SELECTLISTROWS resolves and checks the objects one
 * after another, and fills cells only when all have passed. HASANSWERS resolves them the same way
 * to tell beforehand whether there are values to show.
 */
#include "engine/datalinks/list_rows.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <numeric>

#include "engine/core/bounds.h"
#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/executors/model_queries.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {

enum FAMILY { SCALARS, ATTRIBUTE, ROWS, MEMBERS, LITERAL };
// The order matters: HASANSWERS takes what comes after RANGEDOWN as known without a solve.
enum COLUMN { VALUE, DUAL, RANGEUP, RANGEDOWN, LOWER, UPPER, CLASS, TYPE, SENSE, INDICES, LABEL };

struct KIND {
  int kind;
  FAMILY family;
  COLUMN column;
};
// A kind that has no row here cannot be resolved, and SELECTLISTROWS answers LIST_NONAME for it.
constexpr KIND KINDS[] = {
    {ITEM_SCALAR, SCALARS, VALUE},
    {ITEM_SCALAR + 1, SCALARS, DUAL},
    {ITEM_SCALAR + 2, SCALARS, RANGEUP},
    {ITEM_SCALAR + 3, SCALARS, RANGEDOWN},
    {ITEM_LOWER, SCALARS, LOWER},
    {ITEM_UPPER, SCALARS, UPPER},
    {ITEM_CLASS, SCALARS, CLASS},
    {ITEM_TYPE, SCALARS, TYPE},
    {ITEM_LABEL, SCALARS, LABEL},
    {ITEM_ATTR, ATTRIBUTE, VALUE},
    {ITEM_ATTR + 1, ATTRIBUTE, DUAL},
    {ITEM_ATTR + 2, ATTRIBUTE, RANGEUP},
    {ITEM_ATTR + 3, ATTRIBUTE, RANGEDOWN},
    {ITEM_ATTRLOWER, ATTRIBUTE, LOWER},
    {ITEM_ATTRUPPER, ATTRIBUTE, UPPER},
    {ITEM_ATTRCLASS, ATTRIBUTE, CLASS},
    {ITEM_ATTRTYPE, ATTRIBUTE, TYPE},
    {ITEM_ATTRLABEL, ATTRIBUTE, LABEL},
    {ITEM_ROW, ROWS, VALUE},
    {ITEM_ROW + 1, ROWS, DUAL},
    {ITEM_ROW + 2, ROWS, RANGEUP},
    {ITEM_ROW + 3, ROWS, RANGEDOWN},
    {ITEM_ROWINDICES, ROWS, INDICES},
    {ITEM_ROWSENSE, ROWS, SENSE},
    {ITEM_ROWCLASS, ROWS, CLASS},
    {ITEM_ROWLABEL, ROWS, LABEL},
    {ITEM_SET, MEMBERS, VALUE},
    {ITEM_TEXT, LITERAL, VALUE},
};

const KIND* findKind(int kind) {
  auto found =
      std::find_if(std::begin(KINDS), std::end(KINDS), [&](const KIND& k) { return k.kind == kind; });
  return found == std::end(KINDS) ? nullptr : found;
}

// One object of the list.
struct SOURCE {
  const KIND* kind;
  std::string name;
  int rows = 0; // 0: as many as the others have
  int columns = 1;
  std::vector<int> elements; // variables or rows
};

// Variables and rows count from 1, so 3 gives 1, 2, 3.
std::vector<int> upTo(int count) {
  std::vector<int> numbers(count);
  std::iota(numbers.begin(), numbers.end(), 1);
  return numbers;
}

// The sets and members that a row was generated for: the sets first.
VIEW<int> frameOf(const ENGINESTATE& state, int row, int& first, int& indices) {
  auto starts = ints(state, state.rows.HROWFRAMESTART);
  // The first half of a row's entries are sets, the second half their members. Starts of 10 and 14
  // give two indices, with sets at 10 and 11 and members at 12 and 13.
  first = starts[row];
  indices = (starts[row + 1] - first) / 2;
  return ints(state, state.rows.HROWFRAMES);
}

// False only for a kind that is not in KINDS. An object without elements still resolves, with 0
// rows.
[[nodiscard]] bool resolve(const ENGINESTATE& state, const LISTITEM& item, SOURCE& source) {
  source.kind = findKind(item.kind);
  if (!source.kind) return false;
  source.name = OBJECTNAME(state, item);
  const SETSTATE& sets = state.sets;
  switch (source.kind->family) {
  case SCALARS:
    // The number 0 asks for all scalar variables.
    source.elements = item.number == 0 ? upTo(state.vars.NSCALARVARS) : std::vector<int>{item.number};
    break;
  case ATTRIBUTE: source.elements = ATTRIBUTEELEMENTS(state, item.number); break;
  case ROWS:
    // A single item's number is that of the row itself; otherwise it is that of a constraint, or 0
    // for all rows.
    source.elements = item.single        ? std::vector<int>{item.number}
                      : item.number == 0 ? upTo(state.rows.NUMCON)
                                         : CONSTRAINTROWS(state, item.number);
    // The first row tells how many columns the indices take; without rows it stays at one.
    if (source.kind->column == INDICES && !source.elements.empty()) {
      int first;
      frameOf(state, source.elements[0], first, source.columns);
    }
    break;
  case MEMBERS:
    source.rows = ints(state, sets.SETMEMBERCOUNT)[item.number];
    source.columns = OBJECTRANGELEN(state, item.number);
    // no
    return true;
  case LITERAL: return true;
  }
  source.rows = int(source.elements.size());
  return true;
}

int missing(const ENGINESTATE& state, const SOURCE& source) {
  const COLUMN column = source.kind->column;
  // The options are checked before the elements, as they rule out a whole column at once.
  if (column == DUAL && state.options.DUALCO < 1) return LIST_NODUALS;
  if (column != RANGEUP && column != RANGEDOWN) return LIST_DONE;
  // Ranges need the highest of the settings used here, DUALCO 2, and a model without integer
  // variables.
  if (state.options.DUALCO != 2 || state.gen.NINTVARS > 0) return LIST_NORANGES;
  if (source.kind->family != ROWS) return LIST_DONE;
  // A single row that belongs to no constraint spoils the whole column, as it has no range to
  // show.
  const ROWORDER rows(state);
  const bool substituted = std::any_of(source.elements.begin(), source.elements.end(),
                                       [&](int row) { return rows.constraint(row) == NOCONSTRAINT; });
  return substituted ? LIST_SUBSTITUTED : LIST_DONE;
}

// What was not found by a solver is no rounding error, however small it is.
CELL valueOf(const ENGINESTATE& state, int variable, bool found) {
  double value = found ? READVALUE(state, variable) : SHOWNVALUE(state, variable);
  // Data are left as they were given; other values may be rounded to zero.
  if (ints(state, state.vars.VARSTATE)[variable] != VS_DATA) ZEROTOL(state, value);
  // A value that is not there becomes an empty cell, not a number.
  return std::isnan(value) ? CELL() : CELL(value);
}

CELL cellOf(const ENGINESTATE& state, int element, const KIND& kind, bool found) {
  const bool row = kind.family == ROWS;
  // Values of variables end here, so the VALUE case below is reached by rows only.
  if (!row && kind.column == VALUE) return valueOf(state, element, found);
  double first = 0, second = 0;
  switch (kind.column) {
  case VALUE:
  case DUAL:
    // One call gives two results, and the column decides which of them is shown.
    row ? GETVARVALUE(state, element, 1, first, second) : GETVARBOUNDS(state, element, 1, first, second);
    return kind.column == VALUE ? first : second;
  case RANGEUP:
  case RANGEDOWN:
    row ? GETROWATTRVALUE(state, element, 1, first, second)
        : GETVARATTRVALUE(state, element, 1, first, second);
    return kind.column == RANGEUP ? first : second;
  case LOWER: return VARBOUNDS(state, element).lower;
  case UPPER: return VARBOUNDS(state, element).upper;
  case TYPE: return std::string(VARIABLETYPE(state, element));
  case SENSE: return std::string(ROWSENSE(state, element));
  case CLASS: return std::string((row ? ROWCLASS : VARIABLECLASS)(state, element));
  // Only labels come this far, since SELECTLISTROWS sends indices to nameCells.
  default: return row ? ROWNAME(state, element) : VARNAME(state, element);
  }
}

// The names of a set's member or of a row's indices, a cell each.
void nameCells(const ENGINESTATE& state, const LISTITEM& item, const SOURCE& source, int row, CELL* cell) {
  if (source.kind->family == ROWS) {
    int first, indices;
    // The row counts from 0 within the source, whose elements hold the number of the row in the
    // model.
    auto frame = frameOf(state, source.elements[row], first, indices);
    for (int k = 0; k < indices; ++k)
      cell[k] = GETMEMBERNAME(state, frame[first + k], frame[first + indices + k]);
    return;
  }
  // The tuple is filled from index 1, hence the extra place and the k + 1 below.
  int tuple[MAXSETDIM + 1];
  const int dimension = MEMBERTUPLE(state, item.number, row + 1, tuple);
  // Without a tuple the member has one name, found by its number, which counts from 1.
  if (dimension < 1) cell[0] = GETMEMBERNAME(state, item.number, row + 1);
  auto primitive = ints(state, state.sets.PRIMPARENTS);
  const int start = ints(state, state.sets.SETPARSTART)[item.number];
  for (int k = 0; k < dimension; ++k) cell[k] = GETMEMBERNAME(state, primitive[start + k], tuple[k + 1]);
}

} // namespace

std::string OBJECTNAME(const ENGINESTATE& state, const LISTITEM& item) {
  const SETSTATE& sets = state.sets;
  const KIND* kind = findKind(item.kind);
  // A single row goes by its number, whatever its kind.
  if (item.single) return std::to_string(item.number);
  // Kinds that are not in KINDS are treated as literals, so that the item's own text is given.
  switch (kind ? kind->family : LITERAL) {
  case SCALARS: return GETNAME(state, sets.SCALARNAMES, item.number);
  case ATTRIBUTE: return GETNAME(state, sets.ATTRNAMES, item.number);
  case ROWS: return GETNAME(state, sets.ROWNAMES, item.number);
  case MEMBERS: return GETNAME(state, sets.SETNAMES, item.number);
  default: return item.text;
  }
}

bool HASANSWERS(const ENGINESTATE& state, const std::vector<LISTITEM>& items, bool whole) {
  return std::all_of(items.begin(), items.end(), [&](const LISTITEM& item) {
    SOURCE source;
    // Results of the solve and unknown kinds hold nothing up here; SELECTLISTROWS reports the
    // unknown ones.
    if (item.kind < 0 || !resolve(state, item, source)) return true;
    const FAMILY family = source.kind->family;
    if (family == MEMBERS || family == LITERAL || source.kind->column > RANGEDOWN) return true;
    // Rows, duals and ranges come from a solution as a whole, so their elements need not be looked
    // at.
    if (family == ROWS || source.kind->column != VALUE) return HASSOLUTION(state);
    int values = 0, found = 0, lost = 0; // found or lost by a solve
    for (int variable : source.elements) {
      const bool hasvalue = !std::isnan(READVALUE(state, variable));
      values += hasvalue;
      // Variables from this state on count among the values, but neither as found nor as lost.
      if (ints(state, state.vars.VARSTATE)[variable] >= VS_ASK) continue;
      found += hasvalue;
      lost += !hasvalue && chars(state, state.vars.VARANSWER)[variable] != ANSWER_NONE;
    }
    // With two data values and three lost ones there is no answer, as nothing was found; one value
    // found beside them is enough. `whole` asks for all five.
    const int elements = int(source.elements.size());
    // Data among the elements don't make up for what a solve has to find.
    return elements == 0 || (whole ? values == elements : values > 0 && (lost == 0 || found > 0));
  });
}

LISTTABLE RESULTTABLE(std::vector<CELL> cells, int columns) {
  // Only full rows count, and a width of 0 gives none instead of a division by zero.
  const int rows = columns > 0 ? int(cells.size()) / columns : 0;
  return {rows, columns, std::move(cells)};
}

int SELECTLISTROWS(ENGINESTATE& state, const std::vector<LISTITEM>& items, LISTTABLE& table, bool found) {
  table = {};
  // A negative kind stands for a result of the solve. It makes a table of one cell, and further
  // items are not looked at.
  if (!items.empty() && items[0].kind < 0) {
    table = RESULTTABLE({PROGRESSVALUE(state, items[0].kind)}, 1);
    return LIST_DONE;
  }
  std::vector<SOURCE> sources(items.size());
  const SOURCE* first = nullptr;
  for (size_t i = 0; i < items.size(); ++i) {
    SOURCE& source = sources[i];
    if (!resolve(state, items[i], source)) return LIST_NONAME;
    if (int status = missing(state, source)) return status;
    table.columns += source.columns;
    // A literal has no length of its own and is repeated in each row.
    if (source.kind->family == LITERAL) continue;
    if (first && first->rows != source.rows) {
      // `first` moves along with each object, so the message names the last two compared: lengths
      // 3, 3 and 4 name the second and the third.
      state.errors.MSGBUF = first->name + "   " + source.name + "   ";
      return LIST_LENGTHS;
    }
    first = &source;
  }
  // Literals alone make a single row.
  table.rows = first ? first->rows : 1;
  table.cells.resize(size_t(table.rows) * table.columns);

  int column = 0;
  // The step adds the width of the object just done and only then moves on to the next.
  for (size_t i = 0; i < items.size(); column += sources[i++].columns) {
    const KIND& kind = *sources[i].kind;
    for (int r = 0; r < table.rows; ++r) {
      // Cells lie row by row, so the columns of one object in a row are neighbours, as nameCells
      // needs.
      CELL* cell = &table.cells[size_t(r) * table.columns + column];
      if (kind.family == LITERAL)
        *cell = items[i].text;
      else if (kind.family == MEMBERS || kind.column == INDICES)
        nameCells(state, items[i], sources[i], r, cell);
      else
        *cell = cellOf(state, sources[i].elements[r], kind, found);
    }
  }
  return LIST_DONE;
}

double PROGRESSVALUE(const ENGINESTATE& state, int code) {
  switch (code) {
  case -1: return VALUETYPECLASS(state.solution.SOLSTATUS);
  case -2: return state.progress.ITERATIONS;
  case -3: return CLOCKGETRUNTIME(state);
  // Each code besides -1, -2 and -3 gives the bound.
  default: return state.solution.OBJBOUND;
  }
}

namespace {

std::string exactField(double value) {
  value = std::clamp(value, -ENGINEINF, ENGINEINF);
  char digits[MAXFIELDWIDTH];
  // Adding 0.0 turns a negative zero into a plain one, so that no "-0" is printed. to_chars writes
  // the shortest digits that read back as the same number.
  return FLUSHRIGHT({digits, std::to_chars(digits, std::end(digits), value + 0.0).ptr}, MAXFIELDWIDTH);
}

std::string shownField(const ENGINESTATE& state, double value) {
  std::string number = FORMATVALUEFIELD(state, value, MAXFIELDWIDTH, false);
  // An exponent of zero is left out, and four blanks in front keep the width, so that the numbers
  // stay aligned on the right.
  return number.ends_with("E+00") ? "    " + number.substr(0, number.size() - 4) : number;
}

} // namespace

std::vector<std::string> LISTLINES(const ENGINESTATE& state, const LISTTABLE& table, bool exact) {
  // Only texts set a width here; numbers and empty cells take MAXFIELDWIDTH.
  std::vector<size_t> width(table.columns, 0);
  for (int r = 0; r < table.rows; ++r)
    for (int c = 0; c < table.columns; ++c) width[c] = std::max(width[c], table.at(r, c).text.size());
  std::vector<std::string> lines(table.rows);
  for (int r = 0; r < table.rows; ++r) {
    std::string& line = lines[r];
    for (int c = 0; c < table.columns; ++c) {
      const CELL& cell = table.at(r, c);
      if (c > 0) line += ' ';
      if (cell.kind == CELL::TEXT) {
        line += cell.text + std::string(width[c] - cell.text.size(), ' ');
      } else if (cell.kind == CELL::EMPTY) {
        line += std::string(MAXFIELDWIDTH, ' ');
      } else {
        line += exact ? exactField(cell.number) : shownField(state, cell.number);
      }
    }
    // In a line of blanks the search gives npos, and adding 1 wraps it to 0, so the whole line is
    // erased.
    line.erase(line.find_last_not_of(' ') + 1);
  }
  return lines;
}
