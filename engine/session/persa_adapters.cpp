/*
 * Counts the nonlinear and quadratic parts of a model through the library's QS calls and returns
 * their code, 0 meaning success. Each count is set to 0 first, so it stays 0 when a call fails.
 * Where a column may turn up several times, it is marked in an array and the marks are counted, so
 * it counts once.
 */
#include "engine/session/persa_adapters.h"

#include <algorithm>
#include <vector>

int QSGETDIMENSIONS_F(int model, LIBDIMENSIONS& size) {
  return QSgetDimensions(model, &size.columns, &size.rows, nullptr, &size.linear, &size.quadratic, nullptr,
                         &size.nonlinearrows, &size.nonlinearobjective, nullptr, nullptr, nullptr);
}

namespace {
int countMarks(const std::vector<char>& marks) {
  return int(std::count_if(marks.begin(), marks.end(), [](char mark) { return mark != 0; }));
}
} // namespace

int QSgetNLPConstraintCount(int model, int& count) {
  count = 0;
  LIBDIMENSIONS size;
  int code = QSGETDIMENSIONS_F(model, size);
  if (code != 0 || size.nonlinearrows + size.nonlinearobjective == 0) return code;
  // The extra element keeps data() from being null in a model without rows, as null leaves an
  // array out. It stays 0 and isn't counted.
  std::vector<char> nonlinear(size.rows + 1);
  code = QSgetNLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nonlinear.data());
  if (code == 0) count = countMarks(nonlinear);
  return code;
}

int QSgetNLPVarCount(int model, int& count) {
  count = 0;
  LIBDIMENSIONS size;
  int code = QSGETDIMENSIONS_F(model, size);
  if (code != 0 || size.nonlinearrows + size.nonlinearobjective == 0) return code;
  std::vector<int> length(size.columns + 1), column(size.columns + 1);
  int listed = 0;
  code =
      QSgetNLPData(model, nullptr, length.data(), nullptr, nullptr, &listed, column.data(), nullptr, nullptr);
  if (code != 0) return code;
  std::vector<char> marks(size.columns + 1);
  // Columns come from the objective's list and from the column lengths: with 2 and 5 listed and
  // lengths in 2 and 3, the count is 3.
  for (int i = 0; i < listed; ++i) marks[column[i]] = 1;
  for (int j = 0; j < size.columns; ++j)
    if (length[j] != 0) marks[j] = 1;
  count = countMarks(marks);
  return 0;
}

int QSgetQCVarCount(int model, int& count) {
  count = 0;
  int terms = 0, columns = 0;
  if (int code = QSgetInfo(model, persa::ITEM_QUADRATICS, &terms); code != 0 || terms == 0) return code;
  if (int code = QSgetInfo(model, persa::ITEM_COLUMNS, &columns)) return code;
  std::vector<int> first(terms), second(terms);
  if (int code = QSgetQCData(model, nullptr, first.data(), second.data(), nullptr)) return code;
  std::vector<char> marks(columns);
  // The square of a column names it twice: terms (0,0) and (0,3) give 2.
  for (int i = 0; i < terms; ++i) marks[first[i]] = marks[second[i]] = 1;
  count = countMarks(marks);
  return 0;
}

int QSgetQCRowCount(int model, int& count) {
  count = 0;
  int terms = 0;
  if (int code = QSgetInfo(model, persa::ITEM_QUADRATICS, &terms); code != 0 || terms == 0) return code;
  std::vector<int> row(terms);
  if (int code = QSgetQCData(model, row.data(), nullptr, nullptr, nullptr)) return code;
  // A row counts where it differs from the one before: 4, 4, 7 give 2.
  for (int i = 0; i < terms; ++i) count += i == 0 || row[i] != row[i - 1]; // they come row by row
  return 0;
}

int QSgetObjectiveNZCount(int model, int& count) {
  count = 0;
  LIBDIMENSIONS size;
  if (int code = QSGETDIMENSIONS_F(model, size)) return code;
  LARGELIST<double> cost(size.columns); // all are written
  std::vector<int> column(size.nonlinearobjective);
  int listed = 0;
  if (int code = QSgetLPData(model, nullptr, nullptr, cost.data(), nullptr, nullptr, nullptr, nullptr,
                             nullptr, nullptr, nullptr, nullptr))
    return code;
  if (int code = QSgetNLPObjectiveData(model, &listed, column.data(), nullptr)) return code;
  // Marked after the linear costs are read, which would overwrite the marks. Costs 3, 0, 0 with
  // columns 0 and 2 listed give 2.
  for (int i = 0; i < listed; ++i) cost[column[i]] = 1;
  count = int(std::count_if(cost.begin(), cost.end(), [](double c) { return c != 0; }));
  return 0;
}
