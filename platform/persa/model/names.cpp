// Names of rows and columns, and of the parts that model files name besides.
#include "platform/persa/model/registry.h"

#include <cstring>

using namespace persa;

namespace persa {

// There are names for all columns or for none; without them the count is from 1, so column 0 is
// C1.
std::string columnName(const PROBLEM& problem, int column) {
  const std::vector<std::string>& names = problem.names.column;
  return names.empty() ? "C" + std::to_string(column + 1) : names[column];
}

std::string rowName(const PROBLEM& problem, int row) {
  const std::vector<std::string>& names = problem.names.row;
  return names.empty() ? "R" + std::to_string(row + 1) : names[row];
}

} // namespace persa

namespace {

void copyName(const std::string& name, char* to) {
  // copy writes at most MAXNAME characters and returns how many, which is where the NUL goes. Room
  // for any name is thus MAXNAME + 1 bytes.
  if (to) to[name.copy(to, MAXNAME)] = 0;
}

// Copies names into one text after the other, and a pointer to each.
template <class NAME>
void copyNames(int count, NAME name, char** pointers, char* text) {
  // Without text the pointers would have nothing to point to, so they stay unset too.
  if (!text) return;
  for (int i = 0; i < count; ++i) {
    std::string one = name(i);
    if (pointers) pointers[i] = text;
    copyName(one, text);
    // The names "ab" and "c" start at 0 and 3 and take 5 bytes with their NULs.
    text += one.size() + 1;
  }
}

} // namespace

int QSloadNameData(int handle, const char* title, const char* objective, const char* rhs, const char* range,
                   const char* bound, char* const* row, char* const* column, char* const*) {
  return changing(handle, [&](MODEL& model) -> int {
    // Works on a copy, so that a null found in the middle of an array leaves the model's names as
    // they were.
    NAMES names = model.problem.names;
    auto take = [](std::string& name, const char* from) {
      // Null keeps the old text; a longer one is cut at MAXNAME.
      if (from) name.assign(from, strnlen(from, MAXNAME));
    };
    take(names.title, title);
    take(names.objective, objective);
    take(names.rhs, rhs);
    take(names.range, range);
    take(names.bound, bound);
    auto takeAll = [&](std::vector<std::string>& to, char* const* from, int count) {
      if (!from) return true;
      to.assign(count, "");
      for (int i = 0; i < count; ++i) {
        // An array may be missing as a whole, but none of its entries may.
        if (!from[i]) return false;
        take(to[i], from[i]);
      }
      return true;
    };
    if (!takeAll(names.row, row, model.problem.rows()) ||
        !takeAll(names.column, column, model.problem.columns()))
      return ERR_VALUE;
    model.problem.names = std::move(names);
    return 0;
  });
}

int QSsetRemark(int handle, const char* text) {
  return changing(handle, [&](MODEL& model) {
    // Here null clears the text, unlike in QSloadNameData.
    model.problem.names.remark = text ? text : "";
    return 0;
  });
}

int QSgetNameData(int handle, char* title, char* objective, char* rhs, char* range, char* bound, char** row,
                  char* rowText, char** column, char* columnText) {
  return reading(handle, [&](MODEL& model) {
    const PROBLEM& problem = model.problem;
    copyName(problem.names.title, title);
    copyName(problem.names.objective, objective);
    copyName(problem.names.rhs, rhs);
    copyName(problem.names.range, range);
    copyName(problem.names.bound, bound);
    // Goes through rowName, so that a model without names fills the text too, with R1, R2 and so
    // on.
    copyNames(
        problem.rows(), [&](int i) { return rowName(problem, i); }, row, rowText);
    copyNames(
        problem.columns(), [&](int j) { return columnName(problem, j); }, column, columnText);
    return 0;
  });
}

int QSgetVariableNamej(int handle, int column, char* name) {
  return reading(handle, [&](MODEL& model) -> int {
    // Columns count from 0 here, though made-up names count from 1.
    if (column < 0 || column >= model.problem.columns()) return ERR_INDEX;
    copyName(columnName(model.problem, column), name);
    return 0;
  });
}

int QSgetConstraintNamei(int handle, int row, char* name) {
  return reading(handle, [&](MODEL& model) -> int {
    // Checked here because rowName takes the index as it is.
    if (row < 0 || row >= model.problem.rows()) return ERR_INDEX;
    copyName(rowName(model.problem, row), name);
    return 0;
  });
}
