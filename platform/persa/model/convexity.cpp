/*
 * Decides whether quadratic forms are convex, and finds the squares that would make them so or
 * that they can spare. A form is multiplied by side, 1 or -1, so that the question is always
 * whether a symmetric matrix is semidefinite. PLACES gives its columns numbers from 0;
 * SPARSEMATRIX then scales and eliminates them, and hands what has become dense to LAPACK. The
 * other methods work on dense matrices from the start. An answer of false means that there is no
 * proof, not that the form surely bends the wrong way.
 */
#include "platform/persa/model/convexity.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/model/groups.h"
#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/model/squares.h"

#include <algorithm>
#include <cmath>
#include <set>

// LAPACK counts by columns, so its lower half "L" is the upper half of these matrices by rows:
// entry i * size + j with j >= i. failed is 0 after success.
extern "C" void dpotrf_(const char* half, const int* size, double* matrix, const int* stride, int* failed);
extern "C" void dpotri_(const char* half, const int* size, double* matrix, const int* stride, int* failed);
extern "C" void dposv_(const char* half, const int* size, const int* sides, double* matrix, const int* stride,
                       double* side, const int* sideStride, int* failed);
extern "C" void dsyev_(const char* vectors, const char* half, const int* size, double* matrix,
                       const int* stride, double* eigenvalue, double* room, const int* roomSize, int* failed);

namespace persa {

namespace {

constexpr double ROUNDING = 1e-13; // a proof can't forgive more

// The columns of a form, numbered from 0.
class PLACES {
public:
  explicit PLACES(const std::vector<FORMENTRY>& form) {
    for (const FORMENTRY& entry : form)
      if (columns.empty() || columns.back() != entry.second) columns.push_back(entry.second);
    tidy();
    std::vector<int> others; // few, where many columns stand beside each other
    // The lookup needs sorted columns, so those that are missing wait in others until the loop is
    // over.
    for (const FORMENTRY& entry : form)
      if (const size_t place = (*this)[entry.first]; place == size() || columns[place] != entry.first)
        others.push_back(entry.first);
    columns.insert(columns.end(), others.begin(), others.end());
    tidy();
  }
  int operator[](int column) const {
    // With columns 4, 5, 6, column 5 is found at 1 directly. With 4, 6, 7, column 7 would be at 3,
    // which is outside, and the search finds 2. A column below the first wraps round to a huge
    // number and is searched for too.
    const size_t likely = column - columns[0]; // if none is missing
    if (likely < size() && columns[likely] == column) return int(likely);
    return int(std::lower_bound(columns.begin(), columns.end(), column) - columns.begin());
  }
  size_t size() const { return columns.size(); }

  std::vector<int> columns;

private:
  void tidy() {
    std::sort(columns.begin(), columns.end());
    columns.erase(std::unique(columns.begin(), columns.end()), columns.end());
  }
};

// A symmetric matrix with few entries, and what is left of it while its columns are eliminated.
class SPARSEMATRIX {
public:
  explicit SPARSEMATRIX(size_t size) : diagonal(size), rows(size) {}

  // Each column gets the unit in which its own square counts 1: a small coefficient matters as much as a
  // large one. False: a column without a square of its own stands beside others.
  bool scale() {
    std::vector<double> unit(rows.size());
    for (size_t i = 0; i < rows.size(); ++i) {
      // A column with neither a square nor neighbours passes. Its unit is 0, but nothing is
      // divided by that, as the rows hold both halves of the matrix.
      if (diagonal[i] < 0 || (diagonal[i] == 0 && !rows[i].empty())) return false;
      unit[i] = std::sqrt(diagonal[i]);
      diagonal[i] = 1;
    }
    for (size_t i = 0; i < rows.size(); ++i) {
      // 4x² + 6xy + 9y² has 3 beside the diagonal and units 2 and 3, so that 0.5 is left.
      for (auto& [column, value] : rows[i]) value /= unit[i] * unit[column];
      // eliminate merges two rows and relies on this order, which it keeps.
      std::sort(rows[i].begin(), rows[i].end());
    }
    return true;
  }

  // Cholesky's factorisation, the columns with the fewest entries first. With a little more on the diagonal
  // it succeeds where rounding errors alone make an eigenvalue negative.
  bool isSemidefinite() {
    for (double& value : diagonal) value += ROUNDING * double(rows.size());
    std::set<std::pair<size_t, int>> open;
    for (size_t i = 0; i < rows.size(); ++i) open.insert({rows[i].size(), int(i)});
    while (!open.empty()) {
      const auto [entries, k] = *open.begin();
      // Once a row with the fewest entries fills more than half of what is open, as 2 of 3 columns
      // do, sparse steps no longer pay.
      if (2 * entries > open.size()) return isRestSemidefinite(open);
      open.erase(open.begin());
      // Written so that NaN fails too.
      if (!(diagonal[k] > 0)) return false;
      for (auto [i, value] : rows[k]) {
        // The set is ordered by the row's length, so the old key must go before eliminate changes
        // that length.
        open.erase({rows[i].size(), i});
        eliminate(k, i, value / diagonal[k]);
        open.insert({rows[i].size(), i});
      }
    }
    return true;
  }

  std::vector<double> diagonal;
  std::vector<std::vector<std::pair<int, double>>> rows; // without the diagonal

private:
  // Row i less factor times row k.
  void eliminate(int k, int i, double factor) {
    std::vector<std::pair<int, double>> left;
    left.reserve(rows[i].size() + rows[k].size());
    auto more = rows[k].begin(), end = rows[k].end();
    // Entries that only row k has become new ones of row i. The one at i itself belongs to the
    // diagonal: with 1 there, 0.5 beside it and a factor of 0.5, 0.75 is left.
    auto takeUpTo = [&](int column) {
      for (; more != end && more->first < column; ++more)
        if (more->first == i)
          diagonal[i] -= factor * more->second;
        else
          left.push_back({more->first, -factor * more->second});
    };
    for (auto [column, value] : rows[i]) {
      takeUpTo(column);
      if (more != end && more->first == column) value -= factor * more++->second;
      // Column k disappears here, so that the rows still open name only open columns.
      if (column != k) left.push_back({column, value});
    }
    takeUpTo(int(rows.size()));
    rows[i] = std::move(left);
  }

  bool isRestSemidefinite(const std::set<std::pair<size_t, int>>& open) const {
    constexpr size_t MOST = 5000; // columns; the solve would take far longer
    if (open.size() > MOST) return false;
    std::vector<int> place(rows.size());
    int size = 0;
    for (auto [entries, i] : open) place[i] = size++;
    std::vector<double> matrix(size_t(size) * size);
    for (auto [entries, i] : open) {
      double* row = &matrix[size_t(place[i]) * size];
      row[place[i]] = diagonal[i];
      for (auto [column, value] : rows[i]) row[place[column]] = value;
    }
    // No rounding is allowed for again, as the diagonal got its share before the elimination.
    return persa::isSemidefinite(matrix, size, 0);
  }
};

} // namespace

bool isSemidefinite(std::vector<double>& matrix, int size, double rounding) {
  double largest = 0;
  for (double value : matrix) largest = std::max(largest, std::abs(value));
  // A zero matrix is semidefinite, but the addition below would be 0 as well and the factorisation
  // would fail at its first pivot.
  if (largest == 0) return true;
  for (int i = 0; i < size; ++i) matrix[size_t(i) * size + i] += rounding * size * largest;
  if (!beginAlgebra()) throw std::bad_alloc();
  int failed = 0;
  dpotrf_("L", &size, matrix.data(), &size, &failed);
  return failed == 0;
}

std::vector<std::vector<int>> connected(const std::vector<FORMENTRY>& form) {
  const PLACES place(form);
  GROUPS together(int(place.size()));
  for (const FORMENTRY& entry : form) together.join(place[entry.first], place[entry.second]);
  std::vector<int> group(place.size(), -1);
  std::vector<std::vector<int>> groups;
  for (size_t i = 0; i < form.size(); ++i) {
    // Joined columns share a group, so the first column of an entry is enough to find it. Entries
    // x0x1, x2² and x1x3 give the lists {0, 2} and {1}.
    int& number = group[together.of(place[form[i].first])];
    if (number < 0) number = int(groups.size()), groups.emplace_back();
    groups[number].push_back(int(i));
  }
  return groups;
}

bool isConvex(const std::vector<FORMENTRY>& form, int side) {
  const PLACES place(form);
  SPARSEMATRIX matrix(place.size());
  for (const auto& [factor, first, second] : form) {
    const int i = place[first], j = place[second];
    if (i == j) {
      // This sets and doesn't add: a form has each square once.
      matrix.diagonal[i] = side * factor;
    } else if (factor != 0) {
      // A product's factor is split between both halves. One with factor 0 is left out, or scale
      // would demand squares for its columns.
      matrix.rows[i].push_back({j, side * factor / 2});
      matrix.rows[j].push_back({i, side * factor / 2});
    }
  }
  return matrix.scale() && matrix.isSemidefinite();
}

// Of side * the form, for the linear algebra.
static std::vector<double> matrixOf(const std::vector<FORMENTRY>& form, int side, const PLACES& place) {
  const size_t size = place.size();
  std::vector<double> matrix(size * size);
  for (const auto& [factor, first, second] : form) {
    const int i = place[first], j = place[second];
    // For a square both lines meet the same entry, which gets the whole factor.
    matrix[i * size + j] += side * factor / 2;
    matrix[j * size + i] += side * factor / 2;
  }
  if (!beginAlgebra()) throw std::bad_alloc();
  return matrix;
}

std::vector<BEND> wrongBends(const std::vector<FORMENTRY>& form, int side) {
  constexpr double MORE = 1e-9;      // than needed, so that rounding errors can't make the rest bend
  constexpr double ROUNDING = 1e-12; // of a direction of length 1
  const PLACES place(form);
  const int size = int(place.size()), room = 10 * size;
  std::vector<double> matrix = matrixOf(form, side, place), eigenvalue(size), space(room);
  int failed = 0;
  dsyev_("V", "L", &size, matrix.data(), &size, eigenvalue.data(), space.data(), &room, &failed);
  std::vector<BEND> bends;
  if (failed) return bends;
  const double most = std::max(std::abs(eigenvalue[0]), std::abs(eigenvalue[size - 1]));
  // The eigenvalues rise, so the wrong ones come first, and row k of the matrix is now the
  // direction of eigenvalue k. For xy they are -0.5 and 0.5; adding about 0.5 times the square of
  // (x - y)/√2 leaves (x + y)²/4. If nothing is wrong, the list is empty.
  for (int k = 0; k < size && eigenvalue[k] < -MORE * most; ++k) {
    BEND bend{-eigenvalue[k] + MORE * most, {}};
    for (int i = 0; i < size; ++i)
      if (std::abs(matrix[k * size + i]) > ROUNDING)
        bend.sum.push_back({place.columns[i], matrix[k * size + i]});
    bends.push_back(std::move(bend));
  }
  return bends;
}

// Raises what is taken from the diagonal to the greatest sum that leaves the rest positive definite: by
// Newton's steps to points ever closer to that edge, from one that is within it.
static void takeMost(const std::vector<double>& matrix, int size, std::vector<double>& taken) {
  constexpr double CLOSEST = 1e-3, CLOSER = 0.2, SHORTEST = 1e-3;
  constexpr int STEPS = 4, ONE = 1;
  std::vector<double> inverse, curve(matrix.size()), step(size), next(size);
  int failed = 0;
  auto isWithin = [&](const std::vector<double>& point) {
    // A success leaves the Cholesky factor of this point in inverse, from which dpotri makes the
    // next step's inverse. So the last point tested must be the one that is taken.
    inverse = matrix;
    for (int i = 0; i < size; ++i) inverse[size_t(i) * size + i] -= point[i];
    dpotrf_("L", &size, inverse.data(), &size, &failed);
    return !failed && std::ranges::all_of(point, [](double each) { return each > 0; });
  };
  if (!isWithin(taken)) return;
  // The sum gets a logarithmic barrier, weighted by distance, that keeps the point inside. The
  // weights are 1, 0.2, 0.04, 0.008 and 0.0016, with up to four steps each.
  for (double distance = 1; distance > CLOSEST; distance *= CLOSER)
    for (int k = 0; k < STEPS; ++k) {
      dpotri_("L", &size, inverse.data(), &size, &failed);
      for (int i = 0; i < size; ++i) {
        for (int j = i; j < size; ++j)
          curve[size_t(i) * size + j] = distance * std::pow(inverse[size_t(i) * size + j], 2);
        // The slope of sum and barrier; curve is the barrier's second derivative with its sign
        // turned. Solving with both gives Newton's step.
        step[i] = 1 - distance * (inverse[size_t(i) * size + i] - 1 / taken[i]);
        curve[size_t(i) * size + i] += distance / (taken[i] * taken[i]);
      }
      if (!failed) dposv_("L", &size, &ONE, curve.data(), &size, step.data(), &size, &failed);
      if (failed) return;
      double length = 2;
      do {
        // Halves the step until it stays inside. If even 1/512 of it doesn't, the last good point
        // remains in taken.
        if ((length /= 2) < SHORTEST) return;
        for (int i = 0; i < size; ++i) next[i] = taken[i] + length * step[i];
      } while (!isWithin(next));
      taken = next;
    }
}

std::vector<double> squaresToSpare(const std::vector<FORMENTRY>& form, int side) {
  constexpr size_t MOST = 500, FEW = 200; // columns
  constexpr double LEAST = 0.001, INSIDE = 0.9;
  std::vector<double> spared(form.size());
  const PLACES place(form);
  const int size = int(place.size());
  std::vector<double> matrix = place.size() <= MOST ? matrixOf(form, side, place) : std::vector<double>();
  std::vector<double> inverse = matrix;
  int failed = matrix.empty();
  if (!failed) dpotrf_("L", &size, inverse.data(), &size, &failed);
  if (!failed) dpotri_("L", &size, inverse.data(), &size, &failed);
  // Forms that are too large or not positive definite spare nothing, and all entries stay 0.
  if (failed) return spared;
  // The inverse tells what each could spare alone. `part`: how much of that they do together.
  auto alone = [&](int i) { return 1 / inverse[size_t(i) * size + i]; };
  std::vector<double> part(size, 1);
  auto less = [&](double share) {
    std::vector<FORMENTRY> rest = form;
    for (size_t k = 0; k < form.size(); ++k) {
      const int i = place[form[k].first];
      // Has the sign of the form's own factor, so that it can be subtracted from it directly.
      // Products get 0.
      spared[k] = form[k].first == form[k].second ? share * side * part[i] * alone(i) : 0;
      rest[k].factor -= spared[k];
    }
    return rest;
  };
  auto greatestShare = [&] {
    double share = 0;
    // Convexity at one share implies it at smaller ones, so halving works. For 2x² + 2xy + 2y²
    // each square could spare 1.5 alone; together they reach a share of about 0.666, so almost 1
    // each.
    for (double step = 0.5; step > LEAST; step /= 2)
      if (isConvex(less(share + step), side)) share += step;
    return share;
  };
  double share = greatestShare();
  if (place.size() <= FEW && share > 0) {
    // In units of what each column spares alone, part can be taken from the diagonal as it is.
    // takeMost needs a start strictly inside, hence a little less than the share found.
    for (int i = 0; i < size; ++i)
      for (int j = 0; j < size; ++j) matrix[size_t(i) * size + j] /= std::sqrt(alone(i) * alone(j));
    std::ranges::fill(part, INSIDE * share);
    takeMost(matrix, size, part);
    // The parts now differ by column, and isConvex has the last word on how much of them can go.
    share = greatestShare();
  }
  // Called for what it writes to spared: the last trial in greatestShare may have been one that
  // failed.
  less(share);
  return spared;
}

// Whether a row's coefficients may be random, so that nothing is known of them yet.
static bool isRandom(const PROBLEM& problem, int row) {
  if (!problem.parameters) return false;
  // List 0 is the objective's, which has row -1 here.
  const int* word = problem.lists.code.data() + problem.lists.begin[row + 1];
  const int* end = word + problem.lists.length[row + 1];
  // An operand is skipped with its opcode, so that a number equal to SC_PUSHRNDV isn't taken for
  // one.
  for (; word < end; word += HASOPERAND(*word) ? 2 : 1)
    if (*word == SC_PUSHRNDV) return true;
  return false;
}

bool isConvex(const PROBLEM& problem) {
  if (problem.kind() == NONLINEAR) return false;
  const std::vector<QUADTERM>& terms = problem.quadratics;
  for (size_t begin = 0, end; begin < terms.size(); begin = end) {
    const int row = terms[begin].row;
    std::vector<FORMENTRY> form;
    // One run of terms is one form, so the terms of a row must stand together.
    for (end = begin; end < terms.size() && terms[end].row == row; ++end) {
      const auto [_, first, second, value] = terms[end];
      // A square's value is twice its factor: 3x² is stored as 6.
      form.push_back({first == second ? value / 2 : value, first, second});
    }
    if (row >= 0 && problem.rowType[row] == 'N') continue;
    if (row < 0 && problem.squares && problem.squares->bendUpward(problem.sense)) continue;
    // An equation with a quadratic form would have to bend neither way, so it counts as not convex
    // at once.
    if ((row >= 0 && problem.rowType[row] == 'E') || isRandom(problem, row)) return false;
    // An L row must bend as a minimised objective does, a G row the other way.
    if (!isConvex(form, row < 0 ? problem.sense : problem.rowType[row] == 'L' ? 1 : -1)) return false;
  }
  return true;
}

} // namespace persa
