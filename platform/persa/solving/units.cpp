#include "platform/persa/solving/units.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/lists/scaled_lists.h"
#include "platform/persa/solving/multistart.h"

namespace persa {

namespace {

constexpr double FARTHEST = 1e15;           // where searches begin
constexpr double SMALL = 1e-3, LARGE = 1e4; // beyond these, numbers want other units
constexpr double NOTHING = 1e-13;           // beside data, only rounding errors are so small

// Finds a point where the objective's columns have the sizes that they need: draws many of all sizes, and
// goes on from the best ones in steps that are a share of each column, whatever its size is.
class SIZESEARCH {
public:
  SIZESEARCH(MODEL& model, const PROBLEM& problem, const std::vector<int>& columns)
      : point(problem.columns(), USUALSTART), model(model), problem(problem), program(model, problem),
        columns(columns) {
    for (int j = 0; j < problem.columns(); ++j) {
      if (isGiven(j)) point[j] = model.start[j];
      point[j] = std::clamp(point[j], problem.lower[j], std::max(problem.lower[j], problem.upper[j]));
    }
    std::erase_if(this->columns, [&](int j) { return isGiven(j); });
  }

  void run() {
    constexpr double WORK = 2e7; // words read, some hundredths of a second
    constexpr size_t BEST = 100;
    const int draws = int(std::clamp(WORK / problem.lists.length[0], 100.0, 5000.0));
    std::vector<CANDIDATE> all{{valueAt(point), point}};
    if (!columns.empty())
      for (int i = 0; i < draws && !mustStop(model, 0); ++i) all.push_back(drawn(i));
    const size_t kept = std::min({BEST, all.size(), size_t(draws / 10)});
    std::partial_sort(all.begin(), all.begin() + kept, all.end(),
                      [&](const CANDIDATE& a, const CANDIDATE& b) { return costOf(a) < costOf(b); });
    all.resize(kept);
    double least = costOf({valueAt(point), point});
    for (CANDIDATE& candidate : all) {
      if (!columns.empty()) goOn(candidate);
      if (!(costOf(candidate) < least)) continue;
      least = costOf(candidate);
      point = candidate.x;
    }
  }

  // Where an objective may have no end, a search for sizes may have found the way there.
  bool isLost() {
    constexpr double FAR = 1e20;
    return !program.hasEnd() && std::ranges::any_of(columns, [&](int j) {
      const double size = std::abs(point[j]);
      return size > FAR || size < 1 / FAR;
    });
  }

  // How large a column's numbers are. Next to 0 that is told by what it takes to change something. Out of
  // sight it may be anything.
  double sizeOf(int column) {
    constexpr double VAST = 1e25, MUCH = 1e-2; // MUCH: of the objective's terms
    double& x = point[column];
    double size = std::abs(x);
    if (!(size < VAST)) {
      x = std::clamp(USUALSTART, problem.lower[column], problem.upper[column]);
      return 1;
    }
    const double here = valueAt(point), much = MUCH * sizeOfObjective();
    auto isMuch = [&](double distance) {
      std::vector<double> aside = point;
      aside[column] = std::min(x + distance, problem.upper[column]);
      return std::abs(valueAt(aside) - here) > much;
    };
    for (size = std::max(size, 1 / VAST); size < 1 && !isMuch(size);) size *= 10;
    return std::min(size, std::max(1.0, std::abs(x)));
  }
  double sizeOfObjective() { return program.evaluator.measured(-1, point.data()).size; }

  std::vector<double> point;

private:
  struct CANDIDATE {
    double value;
    std::vector<double> x;
  };

  // A wave is as high far out as nearby: each power of ten on the way has to be worth a little.
  double costOf(const CANDIDATE& candidate) const {
    constexpr double SHARE = 0.01;
    double powers = 0;
    for (int j : columns)
      if (candidate.x[j] != 0) powers = std::max(powers, std::abs(std::log10(std::abs(candidate.x[j]))));
    return candidate.value + SHARE * powers * std::abs(candidate.value);
  }

  bool isGiven(int j) const {
    return j < int(model.start.size()) && !std::isnan(model.start[j]) && model.start[j] != USUALSTART;
  }

  // Of points that solve the rows.
  double valueAt(const std::vector<double>& x) {
    const double value = problem.sense * program.objective(x.data());
    return std::isnan(value) || !(program.violation(x.data()) <= program.allowed()) ? INFINITE : value;
  }

  // The columns' sizes go through all powers of ten in strides that leave no part out. One column settles
  // after the others.
  CANDIDATE drawn(int number) {
    const double stride = strideFor(int(columns.size()) + 1);
    CANDIDATE drawn{0, point};
    double part = 1;
    const double sides = std::fmod(number * stride, 1) * double(1 << columns.size());
    for (size_t i = 0; i < columns.size(); ++i) {
      const int j = columns[i];
      part *= stride;
      const double size = std::pow(FARTHEST, 2 * std::fmod(0.5 + number * part * stride, 1) - 1);
      const bool isBelow = problem.upper[j] <= 0 || (problem.lower[j] < 0 && (int(sides) >> i) % 2);
      drawn.x[j] = std::clamp(isBelow ? -size : size, problem.lower[j], problem.upper[j]);
    }
    drawn.value = valueAt(drawn.x);
    CANDIDATE settled = drawn;
    settle(settled.x, columns[number % columns.size()]);
    settled.value = valueAt(settled.x);
    return settled.value < drawn.value ? settled : drawn;
  }

  // The root of x ^ ( n + 1) = x + 1 has powers that fill n dimensions evenly.
  static double strideFor(int n) {
    double x = 2;
    for (int i = 0; i < 50; ++i) x = std::pow(1 + x, 1.0 / (n + 1));
    return 1 / x;
  }

  // Moves the column to the end of the parabola through three points: the best place in a sum of squares that
  // are linear in it.
  void settle(std::vector<double>& x, int column) {
    double size = 1;
    for (int round = 0; round < 2 && size > 0; ++round) {
      double value[3];
      for (int i = 0; i < 3; ++i) {
        x[column] = i * size;
        value[i] = valueAt(x);
      }
      const double bend = value[2] - 2 * value[1] + value[0], slope = value[1] - value[0] - bend / 2;
      const double end = -size * slope / bend;
      x[column] = std::clamp(bend > 0 && std::isfinite(end) ? end : size, problem.lower[column],
                             problem.upper[column]);
      size = std::abs(x[column]);
    }
  }

  // Newton's method for the logarithms of the columns' sizes.
  void goOn(CANDIDATE& from) {
    constexpr int STEPS = 20;
    constexpr double MOST = 10, LITTLE = 1e-3; // of a logarithm; of the value
    const size_t n = columns.size();
    double damping = 1e-3;
    std::vector<double> slope, bend;
    for (int step = 0; step < STEPS && damping < 1e8 && derive(from.x, slope, bend);) {
      std::vector<double> change = solved(slope, bend, damping);
      CANDIDATE next = from;
      bool isPossible = change.size() == n;
      for (size_t i = 0; i < n && isPossible; ++i) {
        const int j = columns[i];
        isPossible = std::isfinite(change[i]);
        next.x[j] = std::clamp(from.x[j] * std::exp(std::clamp(change[i], -MOST, MOST)), problem.lower[j],
                               problem.upper[j]);
      }
      next.value = isPossible ? valueAt(next.x) : INFINITE;
      if (!(next.value < from.value)) {
        damping *= 10;
        continue;
      }
      const bool isLittle = from.value - next.value < LITTLE * std::abs(from.value);
      from = std::move(next);
      damping /= 10;
      ++step;
      if (isLittle && damping < 1e-3) return;
    }
  }

  // By the logarithms of the columns' sizes.
  bool derive(const std::vector<double>& x, std::vector<double>& slope, std::vector<double>& bend) {
    EVALUATOR& evaluator = program.evaluator;
    const size_t n = columns.size();
    if (!evaluator.hasHessian()) return false;
    std::vector<double> all(problem.columns()), second(evaluator.hessianRow.size()), none(problem.rows());
    if (!evaluator.gradient(-1, x.data(), all.data()) ||
        !evaluator.hessian(x.data(), 1, none.data(), second.data()))
      return false;
    std::vector<int> place(problem.columns(), -1);
    for (size_t i = 0; i < n; ++i) place[columns[i]] = int(i);
    slope.assign(n, 0);
    bend.assign(n * n, 0);
    const std::span<const int> entries = evaluator.columns(-1);
    for (size_t k = 0; k < entries.size(); ++k)
      if (const int i = place[entries[k]]; i >= 0) {
        slope[i] = problem.sense * all[k] * x[entries[k]];
        bend[i * n + i] = slope[i];
      }
    for (size_t k = 0; k < second.size(); ++k) {
      const int a = evaluator.hessianRow[k], b = evaluator.hessianColumn[k], i = place[a], j = place[b];
      if (i < 0 || j < 0) continue;
      const double value = problem.sense * second[k] * x[a] * x[b];
      bend[i * n + j] += value;
      if (i != j) bend[j * n + i] += value;
    }
    return true;
  }

  // The step to the bottom of what the derivatives say, with more on the diagonal. Empty: there is none.
  static std::vector<double> solved(const std::vector<double>& slope, std::vector<double> bend,
                                    double damping) {
    const size_t n = slope.size();
    double largest = 0;
    for (size_t i = 0; i < n; ++i) largest = std::max(largest, std::abs(bend[i * n + i]));
    std::vector<double> step(n);
    for (size_t i = 0; i < n; ++i) {
      bend[i * n + i] += damping * (std::abs(bend[i * n + i]) + 1e-6 * largest);
      step[i] = -slope[i];
    }
    for (size_t k = 0; k < n; ++k) {
      if (!(bend[k * n + k] > 0)) return {}; // not a valley
      for (size_t i = k + 1; i < n; ++i) {
        const double factor = bend[i * n + k] / bend[k * n + k];
        for (size_t j = k; j < n; ++j) bend[i * n + j] -= factor * bend[k * n + j];
        step[i] -= factor * step[k];
      }
    }
    for (size_t k = n; k-- > 0;) {
      for (size_t j = k + 1; j < n; ++j) step[k] -= bend[k * n + j] * step[j];
      step[k] /= bend[k * n + k];
    }
    return step;
  }

  MODEL& model;
  const PROBLEM& problem;
  PROGRAM program;
  std::vector<int> columns; // without those that the caller has given a start
};

} // namespace

UNITS::UNITS(MODEL& model, const PROBLEM& whole) : whole(whole), unit(whole.columns(), 1) {
  constexpr size_t FEW = 6;
  if (whole.objectiveKind != NONLINEAR || whole.hasIntegers()) return;
  std::vector<int> columns = whole.objectiveNonlinear;
  for (int j = 0; j < whole.columns(); ++j)
    if (whole.cost[j] != 0) columns.push_back(j);
  std::erase_if(columns, [&](int j) { return whole.lower[j] >= whole.upper[j]; });
  if (columns.empty() || columns.size() > FEW) return;

  SIZESEARCH search(model, whole, columns);
  search.run();
  if (search.isLost()) return;
  std::vector<double> size(whole.columns(), 1);
  for (int j : columns) size[j] = search.sizeOf(j);
  start = search.point;
  const bool isOdd = search.sizeOfObjective() < SMALL ||
                     std::ranges::any_of(size, [](double s) { return s < SMALL || s > LARGE; });
  if (!isOdd) return;
  std::ranges::transform(size, unit.begin(), unitOf);
  problem = written(model);
  for (size_t j = 0; j < unit.size(); ++j) start[j] /= unit[j];
}

UNITS::UNITS(MODEL& model, const PROBLEM& whole, const std::vector<double>& point)
    : whole(whole), unit(whole.columns(), 1) {
  PROGRAM program(model, whole);
  EVALUATOR& evaluator = program.evaluator;
  // By how much a column changes some row by all that it consists of: the size of one that is next to 0.
  std::vector<double> slope(whole.columns()), size(whole.columns(), INFINITE);
  for (int row : program.rows) {
    const double terms = evaluator.measured(row, point.data()).size;
    if (terms == 0 || !evaluator.gradient(row, point.data(), slope.data())) continue;
    const std::span<const int> columns = evaluator.columns(row);
    for (size_t k = 0; k < columns.size(); ++k)
      size[columns[k]] = std::min(size[columns[k]], terms / std::abs(slope[k]));
  }
  for (int j : evaluator.columns(-1)) size[j] = point[j] == 0 ? size[j] : 0;
  start = point;
  for (int j = 0; j < whole.columns(); ++j) {
    if (size[j] >= INFINITE) size[j] = 0;
    if (size[j] > std::abs(point[j])) start[j] = std::clamp(size[j], whole.lower[j], whole.upper[j]);
  }
  moveFromZero(program, point);
  for (int j = 0; j < whole.columns(); ++j)
    if (!whole.isInteger(j)) unit[j] = unitOf(std::max(size[j], std::abs(start[j])));
  problem = written(model);
  for (int j = 0; j < whole.columns(); ++j)
    start[j] = (start[j] == 0 ? 0 : point[j] == 0 ? start[j] : point[j]) / unit[j];
}

// Columns at 0 that no slope tells of, as factors of each other, get the size at which missed rows notice
// them.
void UNITS::moveFromZero(PROGRAM& program, const std::vector<double>& point) {
  constexpr double MUCH = 10;
  std::vector<int> columns;
  for (int j = 0; j < whole.columns(); ++j)
    if (start[j] == 0 && !whole.isInteger(j)) columns.push_back(j);
  const std::vector<int> missed = missedRows(program, point);
  auto isNoticed = [&](int row) {
    return program.evaluator.measured(row, start.data()).size >
           MUCH * program.evaluator.measured(row, point.data()).size;
  };
  for (double size = 1; size > NOTHING; size /= 10) {
    for (int j : columns) start[j] = std::clamp(size, whole.lower[j], whole.upper[j]);
    if (std::ranges::none_of(missed, isNoticed)) return;
  }
}

std::vector<int> missedRows(PROGRAM& program, const std::vector<double>& x) {
  const PROBLEM& problem = program.problem;
  std::vector<double> sizes(x.size());
  std::ranges::transform(x, sizes.begin(), [](double value) { return std::abs(value); });
  SCALEDLISTS lists(problem.lists, sizes, x);
  std::vector<int> rows;
  for (int row : program.rows) {
    const ROWVALUE value = program.evaluator.measured(row, x.data());
    const double miss = missed(problem.rowType[row], value.value);
    auto isMuchOf = [&](double size) { return size < 1 && miss > program.allowed() * size; };
    if (value.size > NOTHING && isMuchOf(value.size) &&
        (problem.rowKind[row] == LINEAR || isMuchOf(lists.sizeOf(row + 1))))
      rows.push_back(row);
  }
  return rows;
}

std::optional<PROBLEM> UNITS::written(MODEL& model) {
  const LISTS lists = wholeLists(whole);
  SCALEDLISTS scaled(lists, unit, start);
  objectiveUnit = scaled.add(INFINITE);
  for (int i = 0; i < whole.rows(); ++i) rowUnit.push_back(scaled.add(1)); // large rows may miss no more
  PROBLEM columns = columnsOf(whole);
  for (int j = 0; j < whole.columns(); ++j)
    for (double* bound : {&columns.lower[j], &columns.upper[j]})
      if (std::abs(*bound) < INFINITE) *bound = std::clamp(*bound / unit[j], -INFINITE, INFINITE);
  return problemOf(model, std::move(columns), whole.rowType, scaled.result);
}

bool UNITS::isOdd() const {
  return std::ranges::any_of(unit, [](double u) { return u < SMALL || u > LARGE; });
}

void UNITS::restore(std::vector<double>& x, double& objective) {
  for (size_t j = 0; j < unit.size(); ++j) x[j] *= unit[j];
  objective *= objectiveUnit;
}

void UNITS::restore(RESULT& result) {
  if (!result.x.empty()) restore(result.x, result.objective);
  result.bound *= objectiveUnit;
  for (size_t i = 0; i < std::min(rowUnit.size(), result.dual.size()); ++i)
    result.dual[i] *= objectiveUnit / rowUnit[i];
  if (!rowUnit.empty()) result.infeasibility = 0;
  for (size_t i = 0; i < std::min(rowUnit.size(), result.slack.size()); ++i) {
    result.slack[i] *= rowUnit[i];
    result.infeasibility += missed(whole.rowType[i], -result.slack[i]);
  }
  for (size_t j = 0; j < std::min(unit.size(), result.reducedCost.size()); ++j)
    result.reducedCost[j] *= objectiveUnit / unit[j];
}

} // namespace persa
