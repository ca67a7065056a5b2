#include "platform/persa/lists/definitions.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace persa {

namespace {

constexpr size_t MOSTGROWTH = 5; // of the lists

void pushNumber(LISTS& lists, double value) {
  lists.code.insert(lists.code.end(), {SC_PUSHNUM, int(lists.number.size())});
  lists.number.push_back(value);
}

} // namespace

DEFINITIONS::DEFINITIONS(MODEL& model, const PROBLEM& problem)
    : model(model), problem(problem), place(problem.columns(), -1), entries(problem.columns()),
      defines(problem.rows()), cost(problem.cost.begin(), problem.cost.end()), isBent(problem.columns()),
      lower(problem.lower), upper(problem.upper) {
  if (problem.parameters == 0 && problem.kind() != LINEAR) find();
}

// Calls body(column, isLinear) for each entry of a row, or of the objective, -1. A column may have several.
template <class BODY>
void DEFINITIONS::eachColumn(int row, BODY body) const {
  if (row < 0) {
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.cost[j] != 0) body(j, true);
    for (int j : problem.objectiveNonlinear) body(j, false);
  } else {
    const MATRIX &linear = problem.byRow, &nonlinear = problem.nonlinear;
    for (int k = linear.begin[row]; k < linear.begin[row + 1]; ++k) body(linear.index[k], true);
    if (problem.rowKind[row] == NONLINEAR)
      for (int k = nonlinear.begin[row]; k < nonlinear.begin[row + 1]; ++k) body(nonlinear.index[k], false);
  }
  for (const QUADTERM& term : std::ranges::equal_range(problem.quadratics, row, {}, &QUADTERM::row)) {
    body(term.first, false);
    body(term.second, false);
  }
}

// From the objective on: where a definition has gone into it, so have the columns that it consists of.
void DEFINITIONS::find() {
  for (int i = 0; i < problem.rows(); ++i) eachColumn(i, [&](int j, bool) { ++entries[j]; });
  std::vector<int> open;
  eachColumn(-1, [&](int j, bool isLinear) {
    isBent[j] |= !isLinear;
    open.push_back(j);
  });
  bool helps = false;
  while (!open.empty()) {
    const int column = open.back();
    open.pop_back();
    DEFINITION definition;
    if (place[column] >= 0 || !isDefined(column, definition)) continue;
    const int row = definition.row;
    place[column] = int(definitions.size());
    definitions.push_back(definition);
    defines[row] = true;
    helps |= problem.rowKind[row] != LINEAR;
    eachColumn(row, [&](int j, bool isLinear) {
      --entries[j];
      isBent[j] |= !isLinear || isBent[column];
      open.push_back(j);
    });
    const MATRIX& rows = problem.byRow;
    const double price = cost[column] / definition.factor;
    for (int k = rows.begin[row]; k < rows.begin[row + 1]; ++k) cost[rows.index[k]] -= price * rows.value[k];
  }
  if (helps) evaluator.emplace(model, problem);
}

// Whether a single row is left that has the column, and says what it is.
bool DEFINITIONS::isDefined(int column, DEFINITION& definition) {
  if (entries[column] != 1 || problem.isInteger(column)) return false;
  const MATRIX& columns = problem.byColumn;
  for (int k = columns.begin[column]; k < columns.begin[column + 1]; ++k)
    if (!defines[columns.index[k]]) {
      definition = {column, columns.index[k], columns.value[k]};
      return canStandFor(column, definition);
    }
  return false;
}

bool DEFINITIONS::canStandFor(int column, const DEFINITION& definition) {
  constexpr int FEW = 8; // columns in a function of a sum; with more, everything would depend on everything
  const char type = problem.rowType[definition.row];
  // What the objective presses against the row lies on it.
  const double pressure = isBent[column] ? 0 : problem.sense * cost[column] * definition.factor;
  if (!(type == 'E' || (type == 'G' && pressure > 0) || (type == 'L' && pressure < 0))) return false;
  int columns = 0;
  if (isBent[column]) eachColumn(definition.row, [&](int, bool) { ++columns; });
  if (columns > FEW) return false;
  const double lower = problem.lower[column], upper = problem.upper[column];
  if (lower <= -INFINITE && upper >= INFINITE) return true;
  const INTERVAL range = rangeOf(definition);
  return (lower <= -INFINITE || range.low >= lower) && (upper >= INFINITE || range.high <= upper);
}

// What the column can be at all, whatever its own bounds are.
INTERVAL DEFINITIONS::rangeOf(const DEFINITION& definition) {
  const auto [column, row, factor] = definition;
  const double low = std::exchange(lower[column], 0), high = std::exchange(upper[column], 0);
  INTERVAL rest{-problem.rhs[row], -problem.rhs[row]};
  if (problem.rowKind[row] == LINEAR) {
    for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k) {
      const int j = problem.byRow.index[k];
      const double value = problem.byRow.value[k];
      const INTERVAL part = INTERVAL{value, value} * INTERVAL{lower[j], upper[j]};
      rest = {rest.low + part.low, rest.high + part.high};
    }
  } else {
    rest = rangesOf(readTree(problem.lists, row + 1), problem.lists.number, lower, upper).back();
  }
  lower[column] = low;
  upper[column] = high;
  return rest * INTERVAL{-1 / factor, -1 / factor};
}

std::optional<PROBLEM> DEFINITIONS::written() {
  if (!evaluator) return {};
  LISTS lists = wholeLists(problem);
  const size_t words = lists.code.size();
  auto writeAs = [&](int list, auto body) {
    const int begin = int(lists.code.size());
    body();
    lists.begin[list] = begin;
    lists.length[list] = int(lists.code.size()) - begin;
  };
  bool isShort = true;
  writeAs(0, [&] { isShort = write(0, -1, lists, MOSTGROWTH * words); });
  if (!isShort) return {};
  for (const DEFINITION& definition : definitions) writeAs(definition.row + 1, [&] { pushNumber(lists, 0); });

  PROBLEM columns;
  columns.sense = problem.sense;
  columns.columnType = problem.columnType;
  columns.lower = problem.lower;
  columns.upper = problem.upper;
  columns.priority = problem.priority;
  for (const DEFINITION& definition : definitions)
    columns.lower[definition.column] = columns.upper[definition.column] = 0;
  ROWREADER reader(model, std::move(columns));
  reader.readFrom(lists.code.data(), lists.number.data(), int(lists.number.size()));
  if (reader.addObjective(lists.begin[0], lists.length[0])) return {};
  for (int i = 0; i < problem.rows(); ++i)
    if (reader.addRow(defines[i] ? 'N' : problem.rowType[i], lists.begin[i + 1], lists.length[i + 1]))
      return {};
  return reader.finish();
}

// Appends a list with definitions in place of their columns. Its own column counts as 0. False: it gets too
// long, since columns stand in it several times.
bool DEFINITIONS::write(int list, int own, LISTS& lists, size_t most) const {
  const int end = lists.begin[list] + lists.length[list];
  for (int at = lists.begin[list]; at < end && lists.code.size() < most; ++at) {
    const int opcode = lists.code[at];
    const int operand = HASOPERAND(opcode) ? lists.code[++at] : 0;
    if (opcode != SC_PUSHVAR || place[operand] < 0) {
      lists.code.push_back(opcode);
      if (HASOPERAND(opcode)) lists.code.push_back(operand);
    } else if (operand == own) {
      pushNumber(lists, 0);
    } else {
      const DEFINITION& definition = definitions[place[operand]];
      if (!write(definition.row + 1, operand, lists, most)) return false;
      pushNumber(lists, -1 / definition.factor);
      lists.code.push_back(SC_MULTIPLY);
    }
  }
  return lists.code.size() < most;
}

void DEFINITIONS::complete(std::vector<double>& x) {
  for (const auto& [column, row, factor] : std::views::reverse(definitions)) {
    x[column] = 0;
    const double value = -evaluator->value(row, x.data()) / factor;
    if (std::isfinite(value))
      x[column] = std::clamp(value + 0.0, problem.lower[column], problem.upper[column]);
  }
}

void DEFINITIONS::complete(RESULT& result) {
  if (!result.x.empty()) complete(result.x);
  if (!result.hasPoint) return;
  result.objective = evaluator->value(-1, result.x.data());
  if (!result.hasDuals) return;
  // A row's price is what the objective changes by with the column that it defines.
  std::vector<double> cost(problem.columns()), slope(problem.columns());
  auto add = [&](int row, double factor) {
    if (!evaluator->gradient(row, result.x.data(), slope.data())) return;
    const std::span<const int> columns = evaluator->columns(row);
    for (size_t k = 0; k < columns.size(); ++k) cost[columns[k]] += factor * slope[k];
  };
  add(-1, 1);
  for (const auto& [column, row, factor] : definitions) {
    result.dual[row] = cost[column] / factor;
    add(row, -result.dual[row]);
  }
}

} // namespace persa
