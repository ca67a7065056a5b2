// Reading a loaded model back.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/semidefinite/semidefinite.h"

#include <algorithm>
#include <cstring>

using namespace persa;

namespace {

template <class LIST>
void copyLengths(const LIST& begin, int* length) {
  for (size_t i = 0; length && i + 1 < begin.size(); ++i) length[i] = begin[i + 1] - begin[i];
}

int modelClass(const PROBLEM& problem) {
  bool integers = problem.hasIntegers(), isLinearElse;
  if (!integers && countMatrices(problem, isLinearElse) && isLinearElse) return CLASS_CONVEXQP;
  switch (problem.kind()) {
  case LINEAR: return integers ? CLASS_MILP : CLASS_LP;
  case NONLINEAR: return integers ? CLASS_MINLP : CLASS_NLP;
  default: break;
  }
  if (isConvex(problem)) return integers ? CLASS_CONVEXMIQP : CLASS_CONVEXQP;
  return integers ? CLASS_MIQP : CLASS_QP;
}

// The answer to an item goes to an int or a double, whichever the item has.
[[nodiscard]] int infoItem(const MODEL& model, int item, void* value) {
  const PROBLEM& problem = model.problem;
  const RESULT& result = model.result;
  const PROGRESS& progress = model.progress;
  auto count = [&](double number) {
    if (value) *static_cast<int*>(value) = int(std::min(number, double(INT32_MAX)));
    return 0;
  };
  auto real = [&](double number) {
    if (value) *static_cast<double*>(value) = number;
    return 0;
  };
  auto columnsOfType = [&](char type) {
    return double(std::count(problem.columnType.begin(), problem.columnType.end(), type));
  };
  switch (item) {
  case ITEM_ROWS: return count(problem.rows());
  case ITEM_COLUMNS: return count(problem.columns());
  case ITEM_NONZEROS: return count(double(problem.byRow.nonzeros()) + problem.nonlinear.nonzeros());
  case ITEM_INTEGERS: return count(columnsOfType('I'));
  case ITEM_BINARIES: return count(columnsOfType('B'));
  case ITEM_QUADRATICS: return count(double(problem.quadratics.size()));
  case ITEM_CONES: return count(0);
  case ITEM_SEMIDEFINITES: {
    bool isLinearElse;
    return count(countMatrices(problem, isLinearElse));
  }
  case ITEM_NUMBERS: return count(double(wholeLists(problem).number.size()));
  case ITEM_WORDS: return count(double(wholeLists(problem).code.size()));
  case ITEM_CLASS: return count(modelClass(problem));
  case ITEM_OBJECTIVE:
  case ITEM_MIPOBJECTIVE:
  case ITEM_GOPOBJECTIVE: return real(result.objective);
  case ITEM_INFEASIBILITY:
  case ITEM_MIPINFEASIBILITY: return real(result.infeasibility);
  case ITEM_INTINFEASIBILITY: return real(result.integerInfeasibility);
  case ITEM_STATUS:
  case ITEM_MIPSTATUS: return count(result.status);
  case ITEM_BARRIERITERS: return count(result.barrierIterations);
  case ITEM_SIMPLEXITERS: return count(result.simplexIterations);
  case ITEM_BESTSTART: return count(result.bestStart);
  case ITEM_METHOD: return count(result.method);
  case ITEM_IISOPEN: return count(model.conflictOpen);
  case ITEM_IISDONE: return count(model.conflictDone);
  case ITEM_NOWINFEASIBILITY: return real(progress.infeasibility);
  case ITEM_NOWOBJECTIVE: return real(progress.inOwnUnits(progress.objective));
  case ITEM_NOWBEST: return real(progress.inOwnUnits(progress.best));
  case ITEM_NOWITERATIONS: return count(progress.iterations);
  case ITEM_NOWBOUND: return real(progress.inOwnUnits(progress.bound));
  case ITEM_NOWSTATUS: return count(progress.status);
  case ITEM_NOWSTEPS: return count(progress.steps);
  case ITEM_NOWOPEN: return count(progress.open);
  }
  return ERR_ITEM;
}

} // namespace

int QSgetInfo(int handle, int item, void* value) {
  return reading(handle, [&](MODEL& model) {
    int error = infoItem(model, item, value);
    return error == ERR_ITEM ? QSgetStocInfo(handle, item, 0, value) : error;
  });
}
int QSgetCallbackInfo(int handle, int, int item, void* value) {
  return QSgetInfo(handle, item, value);
}
int QSgetQuickbackInfo(int handle, int, int item, void* value) {
  return QSgetInfo(handle, item, value);
}

int QSgetDimensions(int handle, int* columns, int* rows, int* cones, int* linearNz, int* quadraticNz,
                    int* coneNz, int* nonlinearRowNz, int* nonlinearObjNz, int* columnNameLength,
                    int* rowNameLength, int* coneNameLength) {
  return reading(handle, [&](MODEL& model) {
    const PROBLEM& problem = model.problem;
    give(columns, problem.columns());
    give(rows, problem.rows());
    give(linearNz, problem.byRow.nonzeros());
    give(quadraticNz, int(problem.quadratics.size()));
    give(nonlinearRowNz, problem.nonlinear.nonzeros());
    give(nonlinearObjNz, int(problem.objectiveNonlinear.size()));
    for (int* none : {cones, coneNz, coneNameLength}) give(none, 0);
    auto length = [](int count, auto name) {
      size_t total = 0;
      for (int i = 0; i < count; ++i) total += name(i).size() + 1;
      return int(total);
    };
    if (columnNameLength)
      *columnNameLength = length(problem.columns(), [&](int j) { return columnName(problem, j); });
    if (rowNameLength) *rowNameLength = length(problem.rows(), [&](int i) { return rowName(problem, i); });
    return 0;
  });
}

int QSgetLPData(int handle, int* sense, double* constant, double* cost, double* rhs, char* rowType,
                int* colBegin, int* colLength, double* coef, int* coefRow, double* lower, double* upper) {
  return reading(handle, [&](MODEL& model) {
    const PROBLEM& problem = model.problem;
    give(sense, problem.sense);
    give(constant, problem.constant);
    const int threads = model.parameters.whole(PAR_THREADS);
    copyOut(problem.cost, cost, threads);
    copyOut(problem.rhs, rhs);
    copyOut(problem.rowType, rowType);
    copyOut(problem.byColumn.begin, colBegin);
    copyLengths(problem.byColumn.begin, colLength);
    copyOut(problem.byColumn.value, coef, threads);
    copyOut(problem.byColumn.index, coefRow, threads);
    copyOut(problem.lower, lower, threads);
    copyOut(problem.upper, upper, threads);
    return 0;
  });
}

int QSgetNLPData(int handle, int* colBegin, int* colLength, double* coef, int* coefRow, int* objCount,
                 int* objColumn, double* objCoef, char* rowNonlinear) {
  return reading(handle, [&](MODEL& model) {
    const PROBLEM& problem = model.problem;
    if (colBegin || colLength || coef || coefRow) {
      MATRIX byColumn = transposed(problem.nonlinear, problem.columns());
      copyOut(byColumn.begin, colBegin);
      copyLengths(byColumn.begin, colLength);
      copyOut(byColumn.value, coef);
      copyOut(byColumn.index, coefRow);
    }
    for (int i = 0; rowNonlinear && i < problem.rows(); ++i)
      rowNonlinear[i] = problem.rowKind[i] == NONLINEAR;
    return QSgetNLPObjectiveData(handle, objCount, objColumn, objCoef);
  });
}

int QSgetNLPObjectiveData(int handle, int* count, int* column, double* coef) {
  return reading(handle, [&](MODEL& model) {
    const std::vector<int>& columns = model.problem.objectiveNonlinear;
    give(count, int(columns.size()));
    copyOut(columns, column);
    if (coef) std::fill_n(coef, columns.size(), 1.0);
    return 0;
  });
}

int QSgetQCData(int handle, int* row, int* first, int* second, double* value) {
  return reading(handle, [&](MODEL& model) {
    size_t i = 0;
    for (const QUADTERM& term : model.problem.quadratics) {
      if (row) row[i] = term.row;
      if (first) first[i] = term.first;
      if (second) second[i] = term.second;
      if (value) value[i] = term.value;
      ++i;
    }
    return 0;
  });
}

int QSgetQCDatai(int handle, int row, int* count, int* first, int* second, double* value) {
  return reading(handle, [&](MODEL& model) -> int {
    if (row < -1 || row >= model.problem.rows()) return ERR_INDEX;
    int found = 0;
    for (const QUADTERM& term : model.problem.quadratics) {
      if (term.row != row) continue;
      if (first) first[found] = term.first;
      if (second) second[found] = term.second;
      if (value) value[found] = term.value;
      ++found;
    }
    give(count, found);
    return 0;
  });
}

int QSgetVarType(int handle, char* type) {
  return reading(handle, [&](MODEL& model) {
    copyOut(model.problem.columnType, type);
    return 0;
  });
}

int QSgetConstraintDatai(int handle, int row, char* type, char* nonlinear, double* rhs) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    if (row < 0 || row >= problem.rows()) return ERR_INDEX;
    give(type, problem.rowType[row]);
    give(nonlinear, char(problem.rowKind[row] == NONLINEAR));
    give(rhs, problem.rhs[row]);
    return 0;
  });
}

int QSgetLPConstraintDatai(int handle, int row, char* type, double* rhs, int* count, int* column,
                           double* coef) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    if (row < 0 || row >= problem.rows()) return ERR_INDEX;
    give(type, problem.rowType[row]);
    give(rhs, problem.rhs[row]);
    int begin = problem.byRow.begin[row], end = problem.byRow.begin[row + 1];
    give(count, end - begin);
    if (column) std::copy(problem.byRow.index.data() + begin, problem.byRow.index.data() + end, column);
    if (coef) std::copy(problem.byRow.value.data() + begin, problem.byRow.value.data() + end, coef);
    return 0;
  });
}

int QSgetInstruct(int handle, int* sense, char* rowType, char* colType, int codeLength, int numbers,
                  int* colIndex, int* code, double* number, int* begin, int* length, double* lower,
                  double* upper) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    const LISTS lists = wholeLists(problem);
    if ((code && codeLength < int(lists.code.size())) || (number && numbers < int(lists.number.size())))
      return ERR_VALUE;
    give(sense, problem.sense);
    copyOut(problem.rowType, rowType);
    copyOut(problem.columnType, colType);
    for (int j = 0; colIndex && j < problem.columns(); ++j) colIndex[j] = j;
    copyOut(lists.code, code);
    copyOut(lists.number, number);
    copyOut(lists.begin, begin);
    copyOut(lists.length, length);
    copyOut(problem.lower, lower);
    copyOut(problem.upper, upper);
    return 0;
  });
}

int QSgetConstraintProperty(int handle, int row, int* property) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    if (row < 0 || row >= problem.rows()) return ERR_INDEX;
    give(property, problem.rowProperty.empty() ? 0 : problem.rowProperty[row]);
    return 0;
  });
}

// There are no cones.
int QSgetConeDatai(int handle, int, char*, int*, int*) {
  return reading(handle, [](MODEL&) { return int(ERR_INDEX); });
}
int QSgetConeNamei(int handle, int, char*) {
  return reading(handle, [](MODEL&) { return int(ERR_INDEX); });
}

int QSgetSemiContData(int handle, int* count, int* column, double* lower, double* upper) {
  return reading(handle, [&](MODEL& model) {
    const std::vector<SEMICONTINUOUS>& all = model.problem.semicontinuous;
    give(count, int(all.size()));
    for (size_t i = 0; i < all.size(); ++i) {
      if (column) column[i] = all[i].column;
      if (lower) lower[i] = all[i].lower;
      if (upper) upper[i] = all[i].upper;
    }
    return 0;
  });
}

int QSgetSETSData(int handle, int* sets, int* members, char* type, int* cardinality, int* length, int* begin,
                  int* column) {
  return reading(handle, [&](MODEL& model) {
    const SETS& all = model.problem.sets;
    give(sets, all.count());
    give(members, int(all.column.size()));
    copyOut(all.kind, type);
    copyOut(all.cardinality, cardinality);
    copyLengths(all.begin, length);
    if (begin) std::copy_n(all.begin.begin(), all.count(), begin);
    copyOut(all.column, column);
    return 0;
  });
}
