// Whether a quadratic problem is convex.
#include "platform/persa/model/convexity.h"

#include "platform/persa/model/model.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace persa {

// Cholesky's factorisation with the largest diagonal element first. When that element has vanished, so must
// have all the rest.
bool isSemidefinite(std::vector<double>& matrix, int size, double rounding) {
  double largest = 0;
  for (double value : matrix) largest = std::max(largest, std::abs(value));
  double zero = rounding * size * largest;
  std::vector<int> order(size);
  std::iota(order.begin(), order.end(), 0);
  auto at = [&](int i, int j) -> double& { return matrix[size_t(order[i]) * size + order[j]]; };
  for (int k = 0; k < size; ++k) {
    int best = k;
    for (int i = k; i < size; ++i)
      if (at(i, i) > at(best, best)) best = i;
    if (at(best, best) <= zero) {
      for (int i = k; i < size; ++i)
        for (int j = k; j < size; ++j)
          if (std::abs(at(i, j)) > zero) return false;
      return true;
    }
    std::swap(order[k], order[best]);
    double pivot = at(k, k);
    for (int i = k + 1; i < size; ++i) {
      double factor = at(i, k) / pivot;
      if (factor != 0)
        for (int j = k + 1; j < size; ++j) at(i, j) -= factor * at(k, j);
    }
  }
  return true;
}

namespace {

// Above this many columns that hang together the test would take longer than the solve.
constexpr int MAXSIZE = 1500;

// The terms [begin, end) as a matrix times sign, split into columns that hang together.
bool isConvexForm(const QUADTERM* begin, const QUADTERM* end, int sign) {
  std::vector<int> columns;
  for (const QUADTERM* term = begin; term != end; ++term) {
    columns.push_back(term->first);
    columns.push_back(term->second);
  }
  std::sort(columns.begin(), columns.end());
  columns.erase(std::unique(columns.begin(), columns.end()), columns.end());
  auto place = [&](int column) {
    return int(std::lower_bound(columns.begin(), columns.end(), column) - columns.begin());
  };

  std::vector<int> parent(columns.size());
  std::iota(parent.begin(), parent.end(), 0);
  auto root = [&](int i) {
    while (parent[i] != i) i = parent[i] = parent[parent[i]];
    return i;
  };
  std::vector<double> diagonal(columns.size());
  for (const QUADTERM* term = begin; term != end; ++term) {
    parent[root(place(term->first))] = root(place(term->second));
    if (term->first == term->second) diagonal[place(term->first)] = sign * term->value;
  }
  if (std::any_of(diagonal.begin(), diagonal.end(), [](double value) { return value < 0; })) return false;

  std::vector<int> group(columns.size()), position(columns.size()), size(columns.size());
  for (size_t i = 0; i < columns.size(); ++i) position[i] = size[group[i] = root(int(i))]++;
  if (*std::max_element(size.begin(), size.end()) > MAXSIZE) return false;
  std::vector<std::vector<double>> matrix(columns.size());
  for (const QUADTERM* term = begin; term != end; ++term) {
    int i = place(term->first), j = place(term->second), n = size[group[i]];
    std::vector<double>& part = matrix[group[i]];
    part.resize(size_t(n) * n);
    part[size_t(position[i]) * n + position[j]] = part[size_t(position[j]) * n + position[i]] =
        sign * term->value;
  }
  for (size_t i = 0; i < columns.size(); ++i)
    if (!matrix[i].empty() && !isSemidefinite(matrix[i], size[i])) return false;
  return true;
}

} // namespace

bool isConvex(const PROBLEM& problem) {
  if (problem.kind() == NONLINEAR) return false;
  const std::vector<QUADTERM>& terms = problem.quadratics;
  for (size_t begin = 0, end; begin < terms.size(); begin = end) {
    int row = terms[begin].row;
    for (end = begin; end < terms.size() && terms[end].row == row;) ++end;
    if (row >= 0 && problem.rowType[row] == 'N') continue;
    if (row >= 0 && problem.rowType[row] == 'E') return false;
    int sign = row < 0 ? problem.sense : problem.rowType[row] == 'L' ? 1 : -1;
    if (!isConvexForm(&terms[begin], &terms[begin] + (end - begin), sign)) return false;
  }
  return true;
}

} // namespace persa
