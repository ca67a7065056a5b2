/*
 * Counts that the library does not give directly are worked out here from its raw lists, along
 * with a reader for names and two searches that fetch their lists at once. The counting functions
 * follow one path: set the count to 0, ask for the sizes, fetch arrays of that size, then count
 * marks or changes. An error code ends them before the count is set.
 */
#include "engine/solver/persa_adapters.h"

#include <algorithm>

namespace {
// The constructor makes the call, so code has to be looked at before the sizes are used. Fields
// that are not asked for stay 0.
struct DIMENSIONS {
  int columns = 0, rows = 0, linear = 0, quadratic = 0, cones = 0, nonlinearrows = 0, nonlinearobjective = 0;
  int columnnames = 0, rownames = 0;
  int code;

  explicit DIMENSIONS(int model, bool names = false) { // the length of all names takes the library some time
    code = QSGETDIMENSIONS_F(model, &columns, &rows, &linear, &quadratic, &cones, &nonlinearrows,
                             &nonlinearobjective, names ? &columnnames : nullptr, names ? &rownames : nullptr,
                             nullptr);
  }
};

int countmarks(const std::vector<char>& marks) {
  return static_cast<int>(std::count_if(marks.begin(), marks.end(), [](char mark) { return mark != 0; }));
}
} // namespace

int QSgetNLPConstraintCount(int model, int& count) {
  count = 0;
  DIMENSIONS size(model);
  // A model without nonlinear terms answers 0 here and spares the second call.
  if (size.code != 0 || size.nonlinearrows + size.nonlinearobjective == 0) return size.code;
  // The extra entry keeps the array from being empty; it stays 0 and is not counted.
  std::vector<char> nonlinear(size.rows + 1);
  int code =
      QSgetNLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nonlinear.data());
  if (code == 0) count = countmarks(nonlinear);
  return code;
}

// A variable can occur in nonlinear rows, in the objective or in both, so marks are set instead of
// adding up two counts. With column lengths 2, 0, 1 and column 0 listed for the objective, columns
// 0 and 2 are marked and the count is 2.
int QSgetNLPVarCount(int model, int& count) {
  count = 0;
  DIMENSIONS size(model);
  if (size.code != 0 || size.nonlinearrows + size.nonlinearobjective == 0) return size.code;
  std::vector<int> length(size.columns + 1), column(size.columns + 1);
  int listed = 0;
  int code =
      QSgetNLPData(model, nullptr, length.data(), nullptr, nullptr, &listed, column.data(), nullptr, nullptr);
  if (code != 0) return code;
  std::vector<char> marks(size.columns + 1);
  for (int i = 0; i < listed; i++) marks[column[i]] = 1;
  for (int j = 0; j < size.columns; j++)
    if (length[j] != 0) marks[j] = 1;
  count = countmarks(marks);
  return 0;
}

// Both variables of each term are marked, so a square marks one and repeats do no harm: the terms
// 0*1, 1*1 and 2*1 give 3.
int QSgetQCVarCount(int model, int& count) {
  count = 0;
  int terms = 0, columns = 0;
  if (int code = QSGETINFO_F(model, persa::ITEM_QUADRATICS, &terms); code != 0 || terms == 0) return code;
  if (int code = QSGETINFO_F(model, persa::ITEM_COLUMNS, &columns)) return code;
  std::vector<int> first(terms), second(terms);
  if (int code = QSgetQCData(model, nullptr, first.data(), second.data(), nullptr)) return code;
  std::vector<char> marks(columns);
  for (int i = 0; i < terms; i++) marks[first[i]] = marks[second[i]] = 1;
  count = countmarks(marks);
  return 0;
}

// Counts the places where the row number changes, which is right only while the terms of a row
// stand together: rows 0, 0, 2, 2, 5 give 3.
int QSgetQCRowCount(int model, int& count) {
  count = 0;
  int terms = 0;
  if (int code = QSGETINFO_F(model, persa::ITEM_QUADRATICS, &terms); code != 0 || terms == 0) return code;
  std::vector<int> row(terms);
  if (int code = QSgetQCData(model, row.data(), nullptr, nullptr, nullptr)) return code;
  for (int i = 0; i < terms; i++) count += i == 0 || row[i] != row[i - 1]; // they come row by row
  return 0;
}

int QSgetObjectiveNZCount(int model, int& count) {
  count = 0;
  DIMENSIONS size(model);
  if (size.code != 0) return size.code;
  std::vector<double> cost(size.columns + 1);
  std::vector<int> column(size.columns + 1);
  int listed = 0, sense;
  double constant;
  if (int code = QSGETLPDATA_F2(model, &sense, &constant, cost.data())) return code;
  if (int code = QSgetNLPObjectiveData(model, &listed, column.data(), nullptr)) return code;
  // A nonlinear variable may have no linear cost, so its entry is made non-zero: costs 0, 5, 0
  // with columns 0 and 1 listed give 2.
  for (int i = 0; i < listed; i++) cost[column[i]] = 1;
  count = static_cast<int>(std::count_if(cost.begin(), cost.end(), [](double c) { return c != 0; }));
  return 0;
}

// Adds up the sizes of the sets, so a row that belongs to two sets counts twice.
int QSgetCCPRowCount(int model, int& count) {
  constexpr int CHANCESETS = 13299;
  count = 0;
  int sets = 0;
  if (int code = QSGETINFO_F(model, CHANCESETS, &sets)) return code;
  for (int set = 0; set < sets; set++) {
    int rows = 0;
    if (int code = QSgetChanceConstraint(model, set, nullptr, &rows, nullptr, nullptr, nullptr)) return code;
    count += rows;
  }
  return 0;
}

// The names are changed only when both library calls have succeeded.
int QSGETNAMEDATA_F(int model, NAMEDATA& names) {
  DIMENSIONS size(model, true);
  if (size.code != 0) return size.code;
  // Each of the five single names has to fit into 256 characters with its closing zero.
  char text[5][256] = {};
  // The pointers lead into the two text buffers, which end with this function; that is why the
  // names are copied into strings. The extra last entry of each table is left out there.
  std::vector<char*> row(size.rows + 1), column(size.columns + 1);
  std::vector<char> rowtext(size.rownames + 1), columntext(size.columnnames + 1);
  int code = QSgetNameData(model, text[0], text[1], text[2], text[3], text[4], row.data(), rowtext.data(),
                           column.data(), columntext.data());
  if (code != 0) return code;
  names.title = text[0];
  names.objective = text[1];
  names.rhs = text[2];
  names.range = text[3];
  names.bound = text[4];
  names.rows.assign(row.begin(), row.end() - 1);
  names.columns.assign(column.begin(), column.end() - 1);
  return 0;
}

int QSFINDANDGETIIS_F(int model, int* sufficientRows, int* rows, int* row, int* sufficientBounds, int* bounds,
                      int* column, int* kind, int level) {
  int code = QSfindIIS(model, level);
  // A search cut short by a limit or a stop still goes on to fetch its lists, and the answer is
  // then the code of that second call.
  bool partial = code == persa::ERR_ITERLIMIT || code == persa::ERR_TIMELIMIT || code == persa::ERR_STOPPED;
  if (code > 0 && !partial) return code;
  return QSgetIIS(model, sufficientRows, rows, row, sufficientBounds, bounds, column, kind);
}

int QSFINDANDGETIUS_F(int model, int* sufficient, int* count, int* column, int level) {
  if (int code = QSfindIUS(model, level)) return code;
  return QSgetIUS(model, sufficient, count, column);
}
