#include "platform/persa/solving/least_squares.h"

#include "platform/persa/model/squares.h"

#include <algorithm>
#include <cmath>

extern "C" void dgelsy_(const int* lines, const int* columns, const int* sides, double* matrix,
                        const int* stride, double* side, const int* sideStride, int* pivot,
                        const double* least, int* rank, double* room, const int* roomSize, int* failed);

namespace persa {

namespace {

// Looks for the least sum, wherever it is. The columns count in units that make them equally long.
class FIT {
public:
  FIT(const PROBLEM& problem, const TRIANGLE& triangle)
      : problem(problem), squares(*problem.squares), triangle(triangle), size(triangle.size()), unit(size),
        costs(size) {
    for (int k = 0; k < size; ++k) {
      const double length = triangle.length(k);
      unit[k] = length > 0 ? 1 / length : 1;
    }
  }

  // Empty: there is none, or it can't be told.
  std::vector<double> run() {
    if (!takeCosts()) return {};
    std::vector<double> best;
    double least = INFINITE;
    // Where columns nearly say the same, it depends on the data how much of the difference is noise.
    for (const double noise : {1e-13, 1e-15, 1e-17}) {
      std::vector<double> side(size);
      for (int k = 0; k < size; ++k) side[k] = -triangle.at(k, size) - costs[k];
      const int rank = solve(false, side, noise);
      std::vector<double> x = pointOf(side);
      double value = measured(x);
      while (rank == size && correct(x, value)) {
      }
      if (value < least * (1 - BETTER)) {
        least = value;
        best = std::move(x);
      }
      if (rank == size) break;
    }
    return best;
  }

  // Whether the point is as good as the triangle says that the best one is. A long polynomial over dates may
  // want more digits than there are.
  bool isLeast(const std::vector<double>& x) const {
    constexpr double CLOSE = 1e-5;
    double least = triangle.at(size, size) * triangle.at(size, size) + problem.sense * squares.rest;
    for (int k = 0; k < size; ++k) least -= costs[k] * (costs[k] + 2 * triangle.at(k, size));
    const std::vector<double> nothing(problem.columns());
    const double here = squares.measured(x.data()).size, there = squares.measured(nothing.data()).size;
    return std::abs(measured(x) - least) <= CLOSE * here + 10 * ROUNDING * std::sqrt(here * there) + SAME;
  }

  double measured(const std::vector<double>& x) const {
    return problem.sense * squares.measured(x.data()).value;
  }

private:
  static constexpr double BETTER = 1e-6;

  // Linear terms move the point where all squares are least. False: they lead on for ever, as far as digits
  // tell.
  bool takeCosts() {
    constexpr double EXACT = 1e-10;
    if (squares.linear.empty()) return true;
    std::vector<double> side(size);
    for (auto [column, value] : squares.linear) {
      const auto place = std::ranges::lower_bound(triangle.columns, column);
      if (place == triangle.columns.end() || *place != column) return false;
      side[place - triangle.columns.begin()] = problem.sense * value / 2;
    }
    double most = 0;
    for (int k = 0; k < size; ++k) most = std::max(most, std::abs(side[k] *= unit[k]));
    costs = side;
    solve(true, costs, EXACT);
    for (int k = 0; k < size; ++k) {
      double sum = -side[k];
      for (int line = 0; line <= k; ++line) sum += unit[k] * triangle.at(line, k) * costs[line];
      if (!(std::abs(sum) <= EXACT * most)) return false;
    }
    return true;
  }

  // Solves the triangle, or the turned one, for the side as far as that can be done, with the shortest of the
  // solutions. Answers the rank.
  int solve(bool isTurned, std::vector<double>& side, double noise) const {
    std::vector<double> matrix(size_t(size) * size), room(size_t(size) * 64 + 64);
    for (int k = 0; k < size; ++k)
      for (int line = 0; line <= k; ++line)
        matrix[isTurned ? size_t(size) * line + k : size_t(size) * k + line] = unit[k] * triangle.at(line, k);
    std::vector<int> pivot(size);
    const int one = 1, roomSize = int(room.size());
    int rank = 0, failed = 0;
    dgelsy_(&size, &size, &one, matrix.data(), &size, side.data(), &size, pivot.data(), &noise, &rank,
            room.data(), &roomSize, &failed);
    return rank;
  }

  std::vector<double> pointOf(const std::vector<double>& side) const {
    std::vector<double> x(problem.columns());
    for (int k = 0; k < size; ++k) x[triangle.columns[k]] = unit[k] * side[k];
    return x;
  }

  // One step of Newton's method, with slopes that have more digits than the point.
  bool correct(std::vector<double>& x, double& value) const {
    std::vector<long double> slope(problem.columns());
    for (auto [column, cost] : squares.linear) slope[column] += problem.sense * cost / 2;
    for (int i = 0; i < squares.count(); ++i) {
      const long double outer = std::abs(squares.factor[i]) * squares.squared(i, x.data());
      for (auto [column, factor] : squares.terms.line(i)) slope[column] += outer * factor;
    }
    std::vector<double> step(size);
    for (int k = 0; k < size; ++k) {
      long double sum = -slope[triangle.columns[k]];
      for (int line = 0; line < k; ++line) sum -= (long double)triangle.at(line, k) * step[line];
      step[k] = double(sum / triangle.at(k, k));
    }
    for (int k = size - 1; k >= 0; --k) {
      long double sum = step[k];
      for (int j = k + 1; j < size; ++j) sum -= (long double)triangle.at(k, j) * step[j];
      step[k] = double(sum / triangle.at(k, k));
    }
    std::vector<double> next = x;
    for (int k = 0; k < size; ++k) next[triangle.columns[k]] += step[k];
    const double nextValue = measured(next);
    if (!(nextValue < value)) return false;
    const bool isWorthwhile = nextValue < value * (1 - 1e-9);
    x = std::move(next);
    value = nextValue;
    return isWorthwhile;
  }

  const PROBLEM& problem;
  const SQUARES& squares;
  const TRIANGLE& triangle;
  const int size;
  std::vector<double> unit, costs;
};

// Whether a point solves all bounds and rows in their own digits. Who misses some by as little as the model
// allows may have gained much by it.
bool isWithin(PROGRAM& program, const std::vector<double>& x) {
  const PROBLEM& problem = program.problem;
  for (int j = 0; j < problem.columns(); ++j)
    if (x[j] != program.within(j, x[j]) || (problem.isInteger(j) && x[j] != std::round(x[j]))) return false;
  return std::ranges::all_of(program.rows, [&](int row) {
    return missed(problem.rowType[row], program.evaluator.measured(row, x.data())) <= 0;
  });
}

} // namespace

bool solveLeastSquares(PROGRAM& program, RESULT& result) {
  const PROBLEM& problem = program.problem;
  if (!problem.squares || !problem.squares->bendUpward(problem.sense)) return false;
  const std::optional<TRIANGLE> triangle = triangleOf(program.model, *problem.squares, problem.columns());
  if (!triangle) return false;
  FIT fit(problem, *triangle);
  const std::vector<double> free = fit.run();
  if (free.empty()) return false;
  RESULT found;
  found.x = free;
  measurePoint(problem, found); // without noise
  for (int j = 0; j < problem.columns(); ++j) found.x[j] = program.within(j, found.x[j]);
  const double least = fit.measured(free), nothing = fit.measured(std::vector<double>(problem.columns()));
  const double most = least + SAME * std::abs(least) + ROUNDING * ROUNDING * std::abs(nothing);
  if (!isWithin(program, found.x) || fit.measured(found.x) > most) {
    if (!isWithin(program, free)) return false;
    found.x = free;
  }
  result.x = std::move(found.x);
  result.objective = program.objective(result.x.data());
  result.hasPoint = result.hasDuals = true;
  result.hasBound = fit.isLeast(result.x);
  result.bound = result.objective;
  result.status = result.hasBound ? STATUS_OPTIMAL : STATUS_LOCALOPT;
  result.dual.assign(problem.rows(), 0);
  result.reducedCost.assign(problem.columns(), 0);
  reportSolution(program.model, result.objective, result.x.data());
  return true;
}

} // namespace persa
