#include "platform/persa/lists/definitions.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace persa {

namespace {

constexpr size_t MOSTGROWTH = 5; // of the lists

} // namespace

DEFINITIONS::DEFINITIONS(MODEL& model, const PROBLEM& whole, bool isFit)
    : whole(whole), isFit(isFit), place(whole.columns(), -1), entries(whole.columns()), defines(whole.rows()),
      cost(whole.cost.begin(), whole.cost.end()), isBent(whole.columns()), isKinked(whole.columns()),
      lower(whole.lower), upper(whole.upper) {
  if (!isTaken(SHORTCUT::DEFINITIONS) || whole.parameters || whole.kind() == LINEAR || !find()) return;
  problem = written(model);
  if (problem) evaluator.emplace(model, whole);
}

// Calls body(column, isLinear) for each entry of a row, or of the objective, -1. A column may have several.
template <class BODY>
void DEFINITIONS::eachColumn(int row, BODY body) const {
  if (row < 0) {
    for (int j = 0; j < whole.columns(); ++j)
      if (whole.cost[j] != 0) body(j, true);
    for (int j : whole.objectiveNonlinear) body(j, false);
  } else {
    const MATRIX &linear = whole.byRow, &nonlinear = whole.nonlinear;
    for (int k = linear.begin[row]; k < linear.begin[row + 1]; ++k) body(linear.index[k], true);
    if (whole.rowKind[row] == NONLINEAR)
      for (int k = nonlinear.begin[row]; k < nonlinear.begin[row + 1]; ++k) body(nonlinear.index[k], false);
  }
  for (const QUADTERM& term : std::ranges::equal_range(whole.quadratics, row, {}, &QUADTERM::row)) {
    body(term.first, false);
    body(term.second, false);
  }
}

// Beyond a kink a definition's price is another one; in a branch of IF it need not even have a value.
bool DEFINITIONS::hasKinks(int row) const {
  const ROWKIND kind = row < 0 ? whole.objectiveKind : whole.rowKind[row];
  return kind == NONLINEAR && hasAny(whole.lists, row + 1, {SC_ABS, SC_MAX, SC_MIN, SC_IF});
}

// From the objective on: where a definition has gone into it, so have the columns that it consists of. False:
// none would help.
bool DEFINITIONS::find() {
  for (int i = 0; i < whole.rows(); ++i) eachColumn(i, [&](int j, bool) { ++entries[j]; });
  std::vector<int> open;
  const bool bends = hasKinks(-1);
  eachColumn(-1, [&](int j, bool isLinear) {
    isBent[j] |= !isLinear;
    isKinked[j] |= !isLinear && bends;
    open.push_back(j);
  });
  bool helps = false;
  for (size_t next = 0; next < open.size();
       ++next) { // in this order a fit's deviations come before its curve
    const int column = open[next];
    DEFINITION definition;
    if (place[column] >= 0 || !isDefined(column, definition)) continue;
    helps |= isFit || whole.rowKind[definition.row] != LINEAR;
    takeIn(definition, open);
  }
  return helps;
}

void DEFINITIONS::takeIn(const DEFINITION& definition, std::vector<int>& open) {
  const int column = definition.column, row = definition.row;
  place[column] = int(definitions.size());
  definitions.push_back(definition);
  defines[row] = true;
  const bool bends = hasKinks(row);
  eachColumn(row, [&](int j, bool isLinear) {
    if (definition.rest == 'N') --entries[j]; // else the row stays, and holds them
    isBent[j] |= !isLinear || isBent[column];
    isKinked[j] |= isKinked[column] || (!isLinear && bends);
    open.push_back(j);
  });
  const MATRIX& rows = whole.byRow;
  const double price = cost[column] / definition.factor;
  for (int k = rows.begin[row]; k < rows.begin[row + 1]; ++k) cost[rows.index[k]] -= price * rows.value[k];
}

// Whether a single row is left that has the column, and says what it is.
bool DEFINITIONS::isDefined(int column, DEFINITION& definition) {
  if (entries[column] != 1 || whole.isInteger(column)) return false;
  const MATRIX& columns = whole.byColumn;
  for (int k = columns.begin[column]; k < columns.begin[column + 1]; ++k)
    if (!defines[columns.index[k]]) {
      definition = {column, columns.index[k], columns.value[k], 'N', 0};
      return canStandFor(column, definition);
    }
  return false;
}

bool DEFINITIONS::canStandFor(int column, DEFINITION& definition) {
  constexpr int FEW = 8; // columns in a function of a sum; with more, everything would depend on everything
  const char type = whole.rowType[definition.row];
  // What the objective presses against the row lies on it.
  const double pressure = isBent[column] ? 0 : whole.sense * cost[column] * definition.factor;
  if (!(type == 'E' || (type == 'G' && pressure > 0) || (type == 'L' && pressure < 0))) return false;
  if (isKinked[column]) return false;
  int columns = 0;
  if (isBent[column]) eachColumn(definition.row, [&](int, bool) { ++columns; });
  if (columns > FEW && !isFit) return false;
  const double low = whole.lower[column], high = whole.upper[column];
  if (low <= -INFINITE && high >= INFINITE) return true;
  const INTERVAL range = rangeOf(definition);
  const bool isHeldBelow = low > -INFINITE && !(range.low >= low),
             isHeldAbove = high < INFINITE && !(range.high <= high);
  if (!isHeldBelow && !isHeldAbove) return true;
  if (isHeldBelow == isHeldAbove || type != 'E') return false;
  definition.fixedAt = isHeldBelow ? low : high;
  definition.rest = isHeldBelow == (definition.factor > 0) ? 'L' : 'G';
  return true;
}

// What the column can be at all, whatever its own bounds are.
INTERVAL DEFINITIONS::rangeOf(const DEFINITION& definition) {
  const int column = definition.column, row = definition.row;
  const double low = std::exchange(lower[column], 0), high = std::exchange(upper[column], 0);
  INTERVAL rest = -whole.rhs[row];
  if (whole.rowKind[row] == LINEAR) {
    for (int k = whole.byRow.begin[row]; k < whole.byRow.begin[row + 1]; ++k) {
      const int j = whole.byRow.index[k];
      rest = rest + whole.byRow.value[k] * INTERVAL{lower[j], upper[j]};
    }
  } else {
    rest = rangesOf(readTree(whole.lists, row + 1), whole.lists.number, lower, upper).back();
  }
  lower[column] = low;
  upper[column] = high;
  return rest / -definition.factor;
}

std::optional<PROBLEM> DEFINITIONS::written(MODEL& model) const {
  LISTS lists = wholeLists(whole);
  const size_t most = MOSTGROWTH * lists.code.size();
  PROBLEM columns = columnsOf(whole);
  std::vector<char> rowType = whole.rowType;
  auto writeAs = [&](int list, auto body) {
    const int begin = int(lists.code.size());
    body();
    lists.begin[list] = begin;
    lists.length[list] = int(lists.code.size()) - begin;
  };
  bool isShort = true;
  const LISTS old = lists;
  writeAs(0, [&] { isShort = write(old, 0, -1, lists, most, false); });
  for (const DEFINITION& definition : definitions) {
    const auto& [column, row, factor, rest, fixedAt] = definition;
    writeAs(row + 1, [&] {
      if (rest == 'N')
        pushNumber(lists, 0);
      else
        isShort = isShort && write(old, row + 1, column, lists, most, true);
    });
    rowType[row] = rest;
    columns.lower[column] = columns.upper[column] = fixedAt;
  }
  if (!isShort) return {};
  return problemOf(model, std::move(columns), rowType, lists);
}

// Appends an old list with definitions in place of their columns. Its own column counts as 0 in the
// objective, else as the bound that it holds. False: the lists get too long, since columns stand in them
// several times.
bool DEFINITIONS::write(const LISTS& old, int list, int own, LISTS& lists, size_t most, bool isRest) const {
  struct OPENLIST { // chains of definitions may be as long as the model
    int at, end, own;
  };
  std::vector<OPENLIST> open;
  auto begin = [&](int list, int own) {
    open.push_back({old.begin[list], old.begin[list] + old.length[list], own});
  };
  begin(list, own);
  while (lists.code.size() < most) {
    OPENLIST& current = open.back();
    if (current.at == current.end) {
      const int column = current.own;
      open.pop_back();
      if (open.empty()) return true;
      pushNumber(lists, -1 / definitions[place[column]].factor);
      lists.code.push_back(SC_MULTIPLY);
      continue;
    }
    const int opcode = old.code[current.at++];
    const int operand = HASOPERAND(opcode) ? old.code[current.at++] : 0;
    if (opcode != SC_PUSHVAR || place[operand] < 0) {
      lists.code.push_back(opcode);
      if (HASOPERAND(opcode)) lists.code.push_back(operand);
    } else if (operand == current.own) {
      pushNumber(lists, isRest && open.size() == 1 ? definitions[place[own]].fixedAt : 0);
    } else {
      begin(definitions[place[operand]].row + 1, operand);
    }
  }
  return false;
}

void DEFINITIONS::restore(std::vector<double>& x, double& objective) {
  for (const auto& [column, row, factor, rest, fixedAt] : std::views::reverse(definitions)) {
    x[column] = 0;
    const double value = -evaluator->value(row, x.data()) / factor;
    if (std::isfinite(value)) x[column] = std::clamp(value + 0.0, whole.lower[column], whole.upper[column]);
  }
  objective = evaluator->value(-1, x.data());
}

void DEFINITIONS::restore(RESULT& result) {
  if (!result.x.empty()) restore(result.x, result.objective);
  if (!result.hasDuals) return;
  // A row's price is what the objective changes by with the column that it defines.
  std::vector<double> cost(whole.columns());
  auto add = [&](int row, double factor) {
    if (const auto slopes = evaluator->slopesOf(row, result.x))
      for (auto [column, slope] : *slopes) cost[column] += factor * slope;
  };
  add(-1, 1);
  for (const auto& [column, row, factor, rest, fixedAt] : definitions) {
    const double held = result.dual[row]; // by the column's own bound
    result.reducedCost[column] = 0.0 - held * factor;
    result.dual[row] = cost[column] / factor + held;
    add(row, -result.dual[row]);
  }
}

} // namespace persa
