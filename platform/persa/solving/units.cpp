#include "platform/persa/solving/units.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/lists/scaled_lists.h"
#include "platform/persa/solving/multistart.h"

namespace persa {

namespace {

constexpr double FARTHEST = 1e20;

// Whether data say that sizes may be far from 1.
bool hasOddNumbers(const LISTS& lists, int list) {
  constexpr double SMALL = 1e-2, LARGE = 1e3;
  const int* word = lists.code.data() + lists.begin[list];
  for (const int* end = word + lists.length[list]; word < end; word += HASOPERAND(*word) ? 2 : 1) {
    const double size = *word == SC_PUSHNUM ? std::abs(lists.number[word[1]]) : 1;
    if (size != 0 && (size < SMALL || size > LARGE)) return true;
  }
  return false;
}

// Finds a point where the objective's columns have the sizes that they need: tries all powers of ten, for two
// columns at once, while a third one settles.
class SIZESEARCH {
public:
  SIZESEARCH(MODEL& model, const PROBLEM& problem, std::vector<int> columns)
      : point(problem.columns(), USUALSTART), model(model), problem(problem), program(model, problem),
        columns(std::move(columns)) {
    for (int j = 0; j < problem.columns(); ++j) {
      if (isGiven(j)) point[j] = model.start[j];
      point[j] = std::clamp(point[j], problem.lower[j], std::max(problem.lower[j], problem.upper[j]));
    }
  }

  void run() {
    constexpr int MOST = 4;
    constexpr double COARSE = 3, FINE = 1.1;
    if (program.violation(point.data()) <= program.allowed()) least = valueAt(point);
    auto powers = [&](int j) { return powersOfTen(j); };
    for (int round = 0; round < MOST && tryAll(powers) && columns.size() > 3;) ++round;
    for (double factor = COARSE; factor > FINE; factor = std::sqrt(factor)) {
      auto around = [&](int j) {
        return std::vector<double>{point[j] / factor, point[j], point[j] * factor};
      };
      tryAll(around);
      tryAll(around);
    }
  }

  std::vector<double> point;

private:
  bool isGiven(int j) const {
    return j < int(model.start.size()) && !std::isnan(model.start[j]) && model.start[j] != USUALSTART;
  }

  double valueAt(const std::vector<double>& x) {
    work += problem.lists.length[0];
    const double value = problem.sense * program.objective(x.data());
    return std::isnan(value) ? INFINITE : value;
  }

  std::vector<double> powersOfTen(int j) const {
    std::vector<double> all{point[j]};
    for (double size = 1 / FARTHEST; size <= FARTHEST; size *= 10)
      for (double value : {size, -size})
        if (value >= problem.lower[j] && value <= problem.upper[j]) all.push_back(value);
    return all;
  }

  // Every column in turn is the one that settles; a single one can't. False: nothing is much better.
  template <class VALUES>
  bool tryAll(VALUES values) {
    constexpr double MUCH = 0.01;
    const double before = least;
    for (int settling : columns)
      for (size_t i = 0; i < columns.size(); ++i)
        for (size_t k = i; k < columns.size(); ++k)
          if (columns.size() == 1 || (columns[i] != settling && columns[k] != settling))
            tryValues(columns[i], values(columns[i]), columns[k], values(columns[k]), settling);
    return least < before - MUCH * std::abs(before);
  }

  void tryValues(int first, const std::vector<double>& firsts, int second, const std::vector<double>& seconds,
                 int settling) {
    constexpr double MOSTWORK = 5e7; // words read, some tenths of a second
    for (double one : firsts)
      for (double two : first == second ? std::vector<double>{one} : seconds) {
        if (work > MOSTWORK || mustStop(model, 0)) return;
        std::vector<double> x = point;
        if (!isGiven(first)) x[first] = one;
        if (!isGiven(second)) x[second] = two;
        if (settling != first && !isGiven(settling)) settle(x, settling);
        const double value = valueAt(x);
        if (!(value < least) || !(program.violation(x.data()) <= program.allowed())) continue;
        least = value;
        point = std::move(x);
      }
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

  MODEL& model;
  const PROBLEM& problem;
  PROGRAM program;
  const std::vector<int> columns;
  double least = INFINITE, work = 0;
};

} // namespace

UNITS::UNITS(MODEL& model, const PROBLEM& whole) : unit(whole.columns(), 1) {
  constexpr size_t FEW = 6;
  if (whole.objectiveKind != NONLINEAR || whole.hasIntegers() || !hasOddNumbers(whole.lists, 0)) return;
  std::vector<int> columns = whole.objectiveNonlinear;
  for (int j = 0; j < whole.columns(); ++j)
    if (whole.cost[j] != 0) columns.push_back(j);
  std::erase_if(columns, [&](int j) { return whole.lower[j] >= whole.upper[j]; });
  if (columns.empty() || columns.size() > FEW) return;

  SIZESEARCH search(model, whole, columns);
  search.run();
  start = search.point;
  for (int j : columns) {
    const double size = std::abs(start[j]);
    if (size < 10 / FARTHEST || size > FARTHEST / 10) // it may be anything
      start[j] = std::clamp(USUALSTART, whole.lower[j], whole.upper[j]);
    else
      unit[j] = unitOf(size);
  }
  problem = written(model, whole);
  for (size_t j = 0; j < unit.size(); ++j) start[j] /= unit[j];
}

std::optional<PROBLEM> UNITS::written(MODEL& model, const PROBLEM& whole) {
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

UNITS::UNITS(MODEL& model, const PROBLEM& whole, const std::vector<double>& x) : unit(whole.columns(), 1) {
  EVALUATOR evaluator(model, whole);
  // By how much a column changes some row by all that it consists of: the size of one that is next to 0.
  std::vector<double> slope(whole.columns()), least(whole.columns(), INFINITE);
  for (int i = 0; i < whole.rows(); ++i) {
    const double size = evaluator.measured(i, x.data()).size;
    if (whole.rowType[i] == 'N' || size == 0 || !evaluator.gradient(i, x.data(), slope.data())) continue;
    const std::span<const int> columns = evaluator.columns(i);
    for (size_t k = 0; k < columns.size(); ++k)
      least[columns[k]] = std::min(least[columns[k]], size / std::abs(slope[k]));
  }
  start = x;
  for (size_t j = 0; j < unit.size(); ++j)
    unit[j] = unitOf(std::max(std::abs(x[j]), least[j] < INFINITE ? least[j] : 0));
  problem = written(model, whole);
  for (size_t j = 0; j < unit.size(); ++j) start[j] /= unit[j];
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
  for (size_t i = 0; i < std::min(rowUnit.size(), result.slack.size()); ++i) result.slack[i] *= rowUnit[i];
  for (size_t j = 0; j < std::min(unit.size(), result.reducedCost.size()); ++j)
    result.reducedCost[j] *= objectiveUnit / unit[j];
}

} // namespace persa
