// The dual of a linear program.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"

using namespace persa;

namespace {

// Each row gives a column, whose value is the row's dual price, and each column a row. A column between two
// finite bounds gives a further column, for the price of its upper bound.
PROBLEM dualOf(const PROBLEM& primal) {
  TABLEBUILDER builder;
  PROBLEM& dual = builder.problem;
  const int sense = primal.sense;
  dual.sense = -sense;
  dual.constant = primal.constant;
  dual.names.title = primal.names.title;
  auto addColumn = [&](std::string name, int sign, double cost) {
    int column;
    while ((column = builder.addColumn(name, false)) < 0) name += "_";
    // A price's sign: 1 not negative, -1 not positive, 0 free
    if (sign <= 0) dual.lower[column] = -INFINITE;
    if (sign < 0) dual.upper[column] = 0;
    dual.cost[column] = cost;
    return column;
  };
  for (int i = 0; i < primal.rows(); ++i) {
    char type = primal.rowType[i];
    int column = addColumn(rowName(primal, i), type == 'G' ? sense : type == 'L' ? -sense : 0, primal.rhs[i]);
    if (type == 'N') dual.lower[column] = dual.upper[column] = dual.cost[column] = 0;
  }
  for (int j = 0; j < primal.columns(); ++j) {
    double lower = primal.lower[j], upper = primal.upper[j], cost = primal.cost[j];
    if (cost == 0 && primal.byColumn.begin[j] == primal.byColumn.begin[j + 1]) continue; // would say 0 <= 0
    bool hasLower = lower > -INFINITE, hasUpper = upper < INFINITE;
    // Counted from a bound, the column only goes one way.
    double origin = hasLower ? lower : hasUpper ? upper : 0;
    int way = hasLower ? sense : hasUpper ? -sense : 0;
    std::string name = columnName(primal, j);
    int row;
    while ((row = builder.addRow(name, way > 0 ? 'L' : way < 0 ? 'G' : 'E')) < 0) name += "_";
    dual.rhs[row] = cost;
    dual.constant += cost * origin;
    for (int k = primal.byColumn.begin[j]; k < primal.byColumn.begin[j + 1]; ++k) {
      int i = primal.byColumn.index[k];
      builder.addEntry(row, i, primal.byColumn.value[k]);
      if (primal.rowType[i] != 'N') dual.cost[i] -= primal.byColumn.value[k] * origin;
    }
    if (hasLower && hasUpper)
      builder.addEntry(row, addColumn(columnName(primal, j) + "_UB", -sense, upper - lower), 1);
  }
  return builder.finish();
}

} // namespace

int QSgetDualModel(int handle, int dualHandle) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    if (problem.kind() != LINEAR || problem.parameters || problem.hasIntegers() || problem.sets.count() ||
        !problem.semicontinuous.empty())
      return ERR_NOTLINEAR;
    return changing(dualHandle, [&](MODEL& dual) -> int {
      if (&dual == &model) return ERR_HANDLE;
      takeProblem(dual, dualOf(problem));
      return 0;
    });
  });
}
