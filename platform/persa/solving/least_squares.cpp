#include "platform/persa/solving/least_squares.h"

#include "platform/persa/model/squares.h"
#include "platform/persa/solving/closest_point.h"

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
        costs(size), heldBack(size) {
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
    // Where columns nearly say the same, the difference may be noise: then it gains no more than the last
    // digits make of it.
    for (const double noise : {1e-13, 1e-15, 1e-17}) {
      std::vector<double> side(size);
      for (int k = 0; k < size; ++k) side[k] = -triangle.at(k, size) - costs[k];
      const int rank = solve(false, side, noise);
      std::vector<double> x = pointOf(side);
      double value = measured(x);
      while (rank == size && correct(x, value)) {
      }
      const bool isBetter = value < least - BETTER * std::abs(least);
      isOpen |= isBetter && !best.empty() && least - value > SAME;
      if (isBetter && (best.empty() || least - value > blurAt(x))) {
        least = value;
        best = std::move(x);
        isWhole = rank == size;
      }
      if (rank == size) break;
    }
    return best;
  }

  // What the last digits of data and point may make of the sum.
  double blurAt(const std::vector<double>& x) const {
    double sum = 0;
    for (int i = 0; i < squares.count(); ++i) {
      double size = std::abs(squares.constant[i]);
      for (auto [column, value] : squares.terms.line(i)) size += std::abs(value * x[column]);
      sum += std::abs(squares.factor[i]) * size * size;
    }
    return sum * std::numeric_limits<double>::epsilon() * std::numeric_limits<double>::epsilon();
  }

  // Whether no point is better. A long polynomial over dates may want more digits than there are.
  bool isLeast(const std::vector<double>& x) const {
    constexpr double CLOSE = 1e-5;
    if (!isWhole) return !isOpen;
    double left = 0; // to gain, as slopes tell
    for (double part : solvedTurned(pullAt(x))) left += part * part;
    return left <= CLOSE * squares.measured(x.data()).size + SAME;
  }

  // From the free least point to the one that linear rows and bounds leave, with their prices. False: it
  // can't be told so.
  bool hold(const PROGRAM& program, std::vector<double>& x, RESULT& result) {
    constexpr double MOST = 1e9; // steps before the first one
    constexpr int CORRECTIONS = 2;
    if (!isWhole || isOpen || problem.hasIntegers() || !program.hasLinearRows()) return false;
    std::vector<LIMIT> limits = limitsOf(program);
    if (double(limits.size()) * size * size > MOST) return false;
    std::vector<CLOSESTPOINT::CONDITION> conditions;
    for (LIMIT& limit : limits) {
      std::vector<double> slope(size);
      for (auto [column, value] : limit.terms) slope[placeOf(column)] = limit.side * value;
      slope = solvedTurned(std::move(slope));
      for (double part : slope) limit.length = std::hypot(limit.length, part);
      if (!(limit.length > 0)) return false;
      for (double& part : slope) part /= limit.length;
      const bool isEquation = limit.row >= 0 && problem.rowType[limit.row] == 'E';
      conditions.push_back({std::move(slope), limit.missedAt(x), isEquation});
    }
    CLOSESTPOINT closest(size, conditions);
    if (!closest.find()) return false;
    auto move = [&](const std::vector<double>& way) {
      const std::vector<double> step = solved(way);
      for (int k = 0; k < size; ++k) x[triangle.columns[k]] += step[k];
    };
    move(closest.point);
    for (int i = 0; i < CORRECTIONS; ++i) {
      std::vector<double> missed;
      for (int held : closest.held) missed.push_back(limits[held].missedAt(x));
      move(closest.wayFor(missed));
    }
    for (int held : closest.held) {
      const LIMIT& limit = limits[held];
      const double push = limit.side * closest.force[held] / limit.length;
      for (auto [column, value] : limit.terms) heldBack[placeOf(column)] += push * value;
      (limit.row < 0 ? result.reducedCost[limit.column] : result.dual[limit.row]) = 2 * problem.sense * push;
      if (limit.row < 0) x[limit.column] = limit.end;
    }
    return true;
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
      const int place = placeOf(column);
      if (place < 0) return false;
      side[place] = problem.sense * value / 2;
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

  // Half of what the sum would fall by with each column, beyond what limits hold back.
  std::vector<double> pullAt(const std::vector<double>& x) const {
    std::vector<long double> slope(problem.columns());
    for (auto [column, cost] : squares.linear) slope[column] += problem.sense * cost / 2;
    for (int i = 0; i < squares.count(); ++i) {
      const long double outer = std::abs(squares.factor[i]) * squares.squared(i, x.data());
      for (auto [column, factor] : squares.terms.line(i)) slope[column] += outer * factor;
    }
    std::vector<double> pull(size);
    for (int k = 0; k < size; ++k) pull[k] = double(heldBack[k] - slope[triangle.columns[k]]);
    return pull;
  }

  // One step of Newton's method, with slopes that have more digits than the point.
  [[nodiscard]] bool correct(std::vector<double>& x, double& value) const {
    const std::vector<double> step = solved(solvedTurned(pullAt(x)));
    std::vector<double> next = x;
    for (int k = 0; k < size; ++k) next[triangle.columns[k]] += step[k];
    const double nextValue = measured(next);
    if (!(nextValue < value)) return false;
    const bool isWorthwhile = nextValue < value - SAME * std::abs(value);
    x = std::move(next);
    value = nextValue;
    return isWorthwhile;
  }

  int placeOf(int column) const {
    const auto place = std::ranges::lower_bound(triangle.columns, column);
    return place == triangle.columns.end() || *place != column ? -1 : int(place - triangle.columns.begin());
  }

  // The side that the triangle makes of the result, and the same for the turned triangle.
  std::vector<double> solved(std::vector<double> side) const {
    for (int k = size - 1; k >= 0; --k) {
      long double sum = side[k];
      for (int j = k + 1; j < size; ++j) sum -= static_cast<long double>(triangle.at(k, j)) * side[j];
      side[k] = double(sum / triangle.at(k, k));
    }
    return side;
  }
  std::vector<double> solvedTurned(std::vector<double> side) const {
    for (int k = 0; k < size; ++k) {
      long double sum = side[k];
      for (int line = 0; line < k; ++line) sum -= static_cast<long double>(triangle.at(line, k)) * side[line];
      side[k] = double(sum / triangle.at(k, k));
    }
    return side;
  }

  // A row or bound: side * terms >= side * end.
  struct LIMIT {
    int row, column; // -1: it is the other one
    double side, end;
    std::vector<MATRIX::ENTRY> terms;
    double length = 0; // of its slope, where the squares are as steep in all directions

    // By how much a point misses it, in these units.
    double missedAt(const std::vector<double>& x) const {
      long double sum = end;
      for (auto [j, value] : terms) sum -= static_cast<long double>(value) * x[j];
      return double(side * sum) / length;
    }
  };

  // Those of the squares' columns alone. What others ask for is looked at when there is a point.
  std::vector<LIMIT> limitsOf(const PROGRAM& program) const {
    std::vector<LIMIT> limits;
    for (int j : triangle.columns) {
      if (program.lower[j] > -INFINITE) limits.push_back({-1, j, 1, program.lower[j], {{j, 1}}});
      if (program.upper[j] < INFINITE) limits.push_back({-1, j, -1, program.upper[j], {{j, 1}}});
    }
    for (int row : program.rows) {
      const auto line = problem.byRow.line(row);
      if (!line.empty() &&
          std::ranges::all_of(line, [&](const MATRIX::ENTRY& term) { return placeOf(term.index) >= 0; }))
        limits.push_back({row,
                          -1,
                          problem.rowType[row] == 'L' ? -1.0 : 1.0,
                          problem.rhs[row],
                          {line.begin(), line.end()}});
    }
    return limits;
  }

  const PROBLEM& problem;
  const SQUARES& squares;
  const TRIANGLE& triangle;
  const int size;
  std::vector<double> unit, costs;
  bool isWhole = false; // the columns say different things, so that one point is better than all others
  bool isOpen = false;  // digits don't tell whether they do
  std::vector<double> heldBack;
};

// Whether a point solves all bounds and rows in their own digits. Who misses some by as little as the model
// allows may have gained much by it.
bool isWithin(PROGRAM& program, const std::vector<double>& x) {
  constexpr double DIGITS = 1e-12;
  const PROBLEM& problem = program.problem;
  for (int j = 0; j < problem.columns(); ++j)
    if (x[j] != program.within(j, x[j]) || (problem.isInteger(j) && x[j] != std::round(x[j]))) return false;
  return std::ranges::all_of(program.rows, [&](int row) {
    const ROWVALUE value = program.evaluator.measured(row, x.data());
    return missed(problem.rowType[row], value.value) <= std::min(DIGITS * value.size, program.tolerance());
  });
}

} // namespace

bool solveLeastSquares(PROGRAM& program, RESULT& result) {
  const PROBLEM& problem = program.problem;
  if (!problem.squares || !problem.squares->bendUpward(problem.sense)) return false;
  const std::optional<TRIANGLE> triangle = triangleOf(program.model, *problem.squares, problem.columns());
  if (!triangle) return false;
  FIT fit(problem, *triangle);
  std::vector<double> x = fit.run();
  if (x.empty()) return false;
  RESULT found;
  found.dual.assign(problem.rows(), 0);
  found.reducedCost.assign(problem.columns(), 0);
  // Rounding errors may be all that is between the point and a bound or a whole number.
  auto tidied = [&] {
    RESULT tidy;
    tidy.x = x;
    measurePoint(problem, tidy);
    for (int j = 0; j < problem.columns(); ++j) tidy.x[j] = program.within(j, tidy.x[j]);
    const double least = fit.measured(x), nothing = fit.measured(std::vector<double>(problem.columns()));
    const double most = least + SAME * std::abs(least) + ROUNDING * ROUNDING * std::abs(nothing);
    return fit.measured(tidy.x) <= most && isWithin(program, tidy.x) ? tidy.x : x;
  };
  found.x = tidied();
  if (!isWithin(program, found.x)) {
    if (!fit.hold(program, x, found)) return false;
    found.x = tidied();
    if (!isWithin(program, found.x)) return false;
  }
  found.objective = program.objective(found.x.data());
  found.hasPoint = found.hasDuals = true;
  found.hasBound = fit.isLeast(found.x);
  found.bound = found.objective;
  found.status = found.hasBound ? STATUS_OPTIMAL : STATUS_LOCALOPT;
  result = std::move(found);
  reportSolution(program.model, result.objective, result.x.data());
  return true;
}

} // namespace persa
