/*
 * Splits a quadratic form into groups of entries that share no column, by joining each entry's two
 * columns in a union-find forest, and tests convexity by whether the form's symmetric matrix is
 * semidefinite.
 */
#include "platform/persa/global/quadratic_forms.h"

#include "platform/persa/model/convexity.h"

#include <map>

namespace persa {

std::vector<std::vector<int>> connected(const std::vector<FORMENTRY>& form) {
  std::map<int, int> parent;
  auto root = [&](int column) {
    parent.try_emplace(column, column);
    while (parent[column] != column) column = parent[column] = parent[parent[column]];
    return column;
  };
  for (const FORMENTRY& entry : form) {
    const int a = root(entry.first), b = root(entry.second);
    parent[a] = b;
  }
  std::map<int, std::vector<int>> groups;
  // Needs a second loop, since a column's root may change until the last entry has been joined.
  for (size_t i = 0; i < form.size(); ++i) groups[root(form[i].first)].push_back(int(i));
  std::vector<std::vector<int>> result;
  for (auto& [column, group] : groups) result.push_back(std::move(group));
  return result;
}

bool isConvex(const std::vector<FORMENTRY>& form, int side) {
  constexpr int MOSTCOLUMNS = 300;
  constexpr double ROUNDING = 1e-13; // a proof can't forgive more
  std::map<int, int> place;
  for (const FORMENTRY& entry : form) {
    place.try_emplace(entry.first, int(place.size()));
    place.try_emplace(entry.second, int(place.size()));
  }
  const int size = int(place.size());
  if (size > MOSTCOLUMNS) return false;
  std::vector<double> matrix(size_t(size) * size);
  for (const auto& [factor, first, second] : form) {
    const int i = place[first], j = place[second];
    // A mixed product goes half to either side of the diagonal: 3 * x * y gives 1.5 twice. Values
    // are assigned, not added, so a pair of columns may occur only once in a form.
    matrix[size_t(i) * size + j] = matrix[size_t(j) * size + i] = side * factor * (i == j ? 1 : 0.5);
  }
  return isSemidefinite(matrix, size, ROUNDING);
}

} // namespace persa
