// Whether an objective goes on without end, far out or next to a pole.
#include "platform/persa/local/nonlinear_program.h"

#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/squares.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

namespace persa {

// Sums of squares and the like can't go on for ever, however far out they seem to, nor can whole numbers
// within bounds.
bool PROGRAM::hasEnd() {
  if (!knownEnd) {
    const std::span<const int> columns = evaluator.columns(-1);
    knownEnd = std::ranges::all_of(columns, [&](int j) {
      return problem.isInteger(j) && lowest[j] > -INFINITE && highest[j] < INFINITE;
    });
    if (!*knownEnd && problem.objectiveKind != LINEAR) {
      const INTERVAL all =
          rangesOf(readTree(problem.lists, 0), problem.lists.number, problem.lower, problem.upper).back();
      knownEnd = std::isfinite(problem.sense > 0 ? all.low : all.high);
    }
  }
  return *knownEnd;
}

// As they do where there are fewer squares than columns.
bool PROGRAM::closesInForever() const {
  const std::span<const int> columns = evaluator.columns(-1);
  return problem.squares && problem.squares->count() < int(columns.size()) &&
         std::ranges::any_of(columns, [&](int j) {
           return problem.isInteger(j) && (lowest[j] <= -INFINITE || highest[j] >= INFINITE);
         });
}

bool PROGRAM::isBlurred(const std::vector<double>& x) {
  constexpr double SHARE = 0.1;
  if (std::ranges::none_of(x, [](double each) { return std::abs(each) > NEARBY; })) return false;
  const std::vector<double> nothing(problem.columns()), ones(problem.columns(), 1);
  return std::ranges::any_of(rows, [&](int row) {
    ROWVALUE near = evaluator.measured(row, nothing.data());
    if (!std::isfinite(near.value)) near = evaluator.measured(row, ones.data());
    const double asked = near.value != 0 ? std::abs(near.value) : near.size;
    const ROWVALUE there = evaluator.measured(row, x.data());
    const double rounding = ROUNDING * there.size;
    const bool hasRoom = problem.rowType[row] == 'L'   ? there.value < -rounding
                         : problem.rowType[row] == 'G' ? there.value > rounding
                                                       : false;
    return asked > 0 && rounding > SHARE * asked && !hasRoom;
  });
}

// A way that goes on for ever passes places where the rows tell what they ask for: whether there is one
// between 0 and the point.
bool PROGRAM::comesFromNearby(const std::vector<double>& x) {
  constexpr double DIGITS = 10 * ROUNDING;
  auto sizeOf = [](const std::vector<double>& at) {
    double most = 0;
    for (double each : at) most = std::max(most, std::abs(each));
    return most;
  };
  const double size = NEARBY / 10, share = size / sizeOf(x);
  std::vector<double> start = x;
  for (double& each : start)
    if (std::abs(each) > 1) each = std::copysign(std::max(1.0, std::abs(each) * share), each);
  std::vector<double> nearby = start;
  auto isThere = [&] {
    return violation(nearby.data()) <= allowed() && sizeOf(nearby) > size / 2 && !isBlurred(nearby);
  };
  return (followRows(nearby, -1, DIGITS) && isThere()) ||
         (followAllRows(nearby = start, DIGITS) && isThere());
}

// Whether gains that get smaller, one with each power of ten, have a sum in the end: as those of 1 / n^2 do,
// but not those of 1 / n. By how much they fall tells the power of n, wherever that began.
static bool addUpToLittle(std::span<const double> gains) {
  constexpr double CONSTANT = 0.999, HARMONIC = 0.9;
  const auto last = gains.last(3);
  if (last[1] > CONSTANT * last[0] || last[2] > CONSTANT * last[1]) return false;
  return last[1] / (last[1] - last[2]) - last[0] / (last[0] - last[1]) < HARMONIC;
}

bool PROGRAM::improvesForever(std::vector<double> x) {
  constexpr double FAR = 1e3, FARTHEST = 1e20;
  constexpr int LEAST = 3;
  // The little by which the search oversteps a bound, or stays away from it or from 0, can look like a gain
  // far out. But a factor of what has no end may have to be as small.
  bool isNextToPlaces = true;
  auto kept = [&](int j, double value) {
    const double low = std::max(lower[j], lowest[j]), high = std::max(low, std::min(upper[j], highest[j]));
    for (double place : {low, high, 0.0})
      if (isNextToPlaces && std::abs(value - place) <= LASTDIGITS * std::max(1.0, std::abs(place)))
        return std::clamp(place, low, high);
    return std::clamp(value, low, high);
  };
  auto isKept = [&] {
    std::vector<double> next(x.size());
    for (int j = 0; j < problem.columns(); ++j) next[j] = kept(j, x[j]);
    if (!(violation(next.data()) <= allowed())) return false;
    x = std::move(next);
    return true;
  };
  if (!isKept()) {
    isNextToPlaces = false;
    if (!isKept()) return false;
  }
  double size = 1;
  for (double each : x) size = std::max(size, std::abs(each));
  if (isConvexForm) return size >= FAR && hasRay();
  if (hasEnd() || (isBlurred(x) && !comesFromNearby(x))) return false;
  // Far out the little that a row may be missed by is worth any amount: as a factor of what has no end.
  if (!followRows(x)) return false;
  const double value = problem.sense * objective(x.data());
  if (std::min(size, -value) > FARTHEST) return true;
  const auto slopes = evaluator.slopesOf(-1, x);
  if (!slopes || slopes->empty()) return false;
  // Of those that the objective minds: others may go anywhere.
  auto farthestOf = [&](const std::vector<double>& at) {
    double most = 0;
    for (auto [column, slope] : *slopes)
      if (slope != 0) most = std::max(most, std::abs(at[column]));
    return most;
  };
  auto goesOn = [&](auto goesAlong) {
    std::vector<double> farther = x;
    double last = value;
    std::vector<double> gains;
    for (int i = 0; i < LEAST || size * std::pow(10, i) < FARTHEST; ++i) {
      const double before = farthestOf(farther);
      for (int j = 0; j < problem.columns(); ++j)
        if (goesAlong(j)) farther[j] = kept(j, 10 * farther[j]);
      // The others may have to follow, but not to bring it back.
      if (!(violation(farther.data()) <= allowed()) &&
          !(followRows(farther, -1, ROUNDING) && violation(farther.data()) <= allowed() &&
            farthestOf(farther) > 2 * before))
        return false;
      const ROWVALUE there = evaluator.measured(-1, farther.data());
      const double next = problem.sense * there.value, rounding = ROUNDING * there.size;
      if (next == -HUGE_VAL) return true;
      if (i >= LEAST && rounding > std::abs(last)) return true; // as far as digits tell
      if (!(last - next > std::max(rounding, 1e-4 * std::max(1.0, std::abs(last))))) return false;
      gains.push_back(last - next);
      last = next;
    }
    return !addUpToLittle(gains);
  };
  // All that aren't next to nothing may have to go on together, or only the one that brings most.
  const double least = std::min(FAR, size / FAR);
  if (goesOn([&](int j) { return std::abs(x[j]) >= least; })) return true;
  const auto best = std::ranges::min_element(
      *slopes, {}, [&](const MATRIX::ENTRY& slope) { return problem.sense * slope.value * x[slope.index]; });
  return goesOn([&](int j) { return j == best->index; });
}

// Lines of terms that are all 0 in the directions in which no row bends, nor the objective. All are convex
// forms.
static MATRIX bendsOf(MODEL& model, const PROBLEM& problem) {
  // Multiplied out, squares may have no more of a bend than rounding errors.
  MATRIX bends = problem.squares ? levelDirections(model, *problem.squares, problem.columns()) : MATRIX();
  std::map<std::pair<int, int>, std::vector<MATRIX::ENTRY>> slopes; // by row and column
  for (const auto& [row, first, second, value] : problem.quadratics) {
    if (row < 0 ? problem.squares != nullptr : problem.rowType[row] == 'N') continue;
    slopes[{row, first}].push_back({second, value});
    if (first != second) slopes[{row, second}].push_back({first, value});
  }
  for (const auto& [place, slope] : slopes) {
    bends.add(slope);
    bends.closeLine();
  }
  return bends;
}

// Whether a convex form falls for ever within rows that are convex, too: in a direction that none of these
// ends, and in which none of them bends.
bool PROGRAM::hasRay() {
  constexpr double GAIN = 1e-7, NOTHING = 1e-11; // of a step of 1; what the linear solver leaves
  if (knownRay) return *knownRay;
  PROBLEM directions = columnsOf(problem);
  directions.columnType.assign(problem.columns(), 'C');
  for (int j = 0; j < problem.columns(); ++j) {
    directions.lower[j] = problem.lower[j] > -INFINITE ? 0 : -1;
    directions.upper[j] = problem.upper[j] < INFINITE ? 0 : 1;
  }
  std::vector<double> unit(problem.columns(),
                           1); // of a step: those that the form bends by as much count alike
  for (const auto& [row, first, second, value] : problem.quadratics)
    if (first == second) unit[first] = 1 / std::sqrt(std::abs(value));
  // A line's largest coefficient becomes 1, or small ones that are in the way would be overlooked.
  auto scaled = [&](const auto& terms) {
    std::vector<MATRIX::ENTRY> line;
    double largest = 0;
    for (auto [column, value] : terms) {
      line.push_back({column, value * unit[column]});
      largest = std::max(largest, std::abs(line.back().value));
    }
    for (MATRIX::ENTRY& entry : line) entry.value /= largest;
    return line;
  };
  auto addRow = [&](char type, const auto& terms) {
    directions.byRow.add(scaled(terms));
    directions.closeRow(type, 0);
  };
  for (int row : rows) addRow(problem.rowType[row], problem.byRow.line(row));
  const MATRIX bends = bendsOf(model, problem);
  for (int i = 0; i < bends.lines(); ++i) addRow('E', bends.line(i));
  std::vector<MATRIX::ENTRY> costs;
  if (problem.squares)
    costs = problem.squares->linear;
  else
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.cost[j] != 0) costs.push_back({j, problem.cost[j]});
  directions.cost.assign(problem.columns(), 0);
  for (auto [column, cost] : scaled(costs)) directions.cost[column] = cost;
  directions.byColumn = transposed(directions.byRow, problem.columns());
  RESULT ray;
  (void)solveLinear(model, directions, 0, ray);
  knownRay =
      ray.status == STATUS_OPTIMAL && -problem.sense * ray.objective > GAIN && ray.infeasibility <= NOTHING;
  return *knownRay;
}

bool PROGRAM::fallsIntoPole(const std::vector<double>& x) {
  constexpr double STEEP = 1e6;
  const double value = objective(x.data());
  const auto slopes = evaluator.slopesOf(-1, x);
  return std::isfinite(value) && slopes && std::ranges::any_of(*slopes, [&](const MATRIX::ENTRY& entry) {
           const auto [column, slope] = entry;
           return !problem.isInteger(column) && std::abs(slope) > STEEP * std::max(1.0, std::abs(value)) &&
                  !hasEnd() && hasPole(x, column, problem.sense * slope > 0 ? -1 : 1);
         });
}

// Whether the objective has no end where the column goes on to this side. It has no value from some distance
// on, and falls faster and faster, or by the same for each power of ten that is left of the way.
bool PROGRAM::hasPole(std::vector<double> x, int column, double side) {
  constexpr double SHARE = 0.99, LEAST = 0.5;
  constexpr double CLOSEST = 1e-15; // that digits can tell
  constexpr int HALVINGS = 60, STEPS = 3;
  if (!followRows(x)) return false;
  auto valueAt = [&](double distance) {
    std::vector<double> moved = x;
    double& to = moved[column];
    to += side * distance;
    const bool isWithin = to >= lower[column] && to <= upper[column];
    return isWithin && followRows(moved, column) ? costAt(moved) : NAN; // rounding errors are no pole
  };
  const double before = valueAt(0);
  double near = 0, far = std::max(1.0, std::abs(x[column]));
  for (int i = 0; i < HALVINGS; ++i) {
    const double middle = (near + far) / 2;
    (valueAt(middle) < before ? near : far) = middle;
  }
  double last = before, lastGain = 0, left = far;
  for (int step = 0; step < STEPS; ++step) {
    left *= 1 - SHARE;
    if (step > 0 && left < CLOSEST * std::abs(x[column])) return true;
    const double value = valueAt(far - left), gain = last - value;
    if (!(gain > LEAST * std::max(1.0, lastGain))) return false;
    last = value;
    lastGain = gain;
  }
  return true;
}

} // namespace persa
