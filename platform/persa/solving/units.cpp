#include "platform/persa/solving/units.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/global/simple_terms.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/lists/scaled_lists.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/solving/data_starts.h"

#include <array>

namespace persa {

namespace {

constexpr double SMALL = 1e-3, LARGE = 1e4; // beyond these, numbers want other units
constexpr double NOTHING = 1e-13;           // beside data, only rounding errors are so small

constexpr int FEWITERATIONS = 50; // more only find digits that sizes don't need, at bends above all

bool isFar(double number) {
  const double size = std::abs(number);
  return size != 0 && size < INFINITE && (size < SMALL || size > LARGE);
}

bool hasFarData(const PROBLEM& problem) {
  return std::ranges::any_of(problem.lists.number, isFar) ||
         std::ranges::any_of(problem.byRow.value, isFar) || std::ranges::any_of(problem.rhs, isFar);
}

// Where all goes round, sizes mean nothing.
bool hasWaves(const PROBLEM& problem) {
  return hasAny(problem.lists, 0, WAVES);
}

// Whether data say that sizes may be far from 1.
bool hasOddNumbers(const PROBLEM& problem) {
  const int* word = problem.lists.code.data() + problem.lists.begin[0];
  for (const int* end = word + problem.lists.length[0]; word < end; word += HASOPERAND(*word) ? 2 : 1)
    if (*word == SC_PUSHNUM && isFar(problem.lists.number[word[1]])) return true;
  return false;
}

// Columns of the objective whose sizes are worth a search: few, and neither data nor bounds say that they are
// near 1.
std::vector<int> columnsOfAnySize(PROGRAM& program) {
  constexpr size_t FEW = 6;
  constexpr int LONGEST = 50000; // words of the objective
  const PROBLEM& problem = program.problem;
  const auto all = program.evaluator.columns(-1);
  std::vector<int> columns(all.begin(), all.end());
  std::erase_if(columns,
                [&](int j) { return problem.lower[j] >= problem.upper[j] || hasStart(program.model, j); });
  const bool isBounded = std::ranges::all_of(columns, [&](int j) {
    return std::max(std::abs(problem.lower[j]), std::abs(problem.upper[j])) <= LARGE;
  });
  const bool isSearched = isTaken(SHORTCUT::UNITS) && problem.objectiveKind == NONLINEAR &&
                          columns.size() <= FEW && problem.lists.length[0] <= LONGEST &&
                          !problem.hasIntegers() && !program.evaluator.isOpaque() &&
                          !program.evaluator.hasBranches() && !hasWaves(problem) &&
                          (hasOddNumbers(problem) || !(isBounded || isConvexWhereFeasible(program)));
  if (!isSearched) columns.clear();
  return columns;
}

// Rows have to hold in their own digits: next to 0 the little that they may be missed by is worth any amount.
double costAt(PROGRAM& program, const std::vector<double>& x, double least = INFINITE) {
  if (!(program.problem.sense * program.objective(x.data()) < least)) return INFINITE;
  const double cost = program.costAt(x);
  const bool holds =
      program.violation(x.data()) <= program.allowed() && std::ranges::all_of(program.rows, [&](int row) {
        const ROWVALUE value = program.evaluator.measured(row, x.data());
        return missed(program.problem.rowType[row], value.value) <= program.allowed() * value.size;
      });
  return std::isnan(cost) || !holds ? INFINITE : cost;
}

// Columns in which the objective is a parabola wherever the others are, as what a fit's curve is multiplied
// by. Their best value can be told, however large the data are.
class PARABOLAS {
public:
  PARABOLAS(PROGRAM& program, const std::vector<int>& columns) : program(program) {
    constexpr double FARTHEST = 1e15, NOTICED = 1e-3, SAMECURVE = 1e-9;
    for (int j : columns) {
      std::vector<double> x = program.start;
      for (double step = 1; step < FARTHEST; step *= 10) {
        const std::array<double, 4> cost = costsAt(x, {j, step});
        const double size = std::abs(cost[0]) + std::abs(cost[1]) + std::abs(cost[2]) + std::abs(cost[3]);
        if (!std::isfinite(size)) break;
        if (std::abs(cost[1] - cost[0]) <= NOTICED * size) continue;
        if (std::abs(cost[3] - 3 * cost[2] + 3 * cost[1] - cost[0]) <= SAMECURVE * size)
          found.push_back({j, step});
        break;
      }
    }
  }

  // Moves them to where they are best, given the others.
  void settle(std::vector<double>& x) {
    const int rounds = found.size() > 1 ? 2 : 1;
    for (int round = 0; round < rounds; ++round)
      for (const STEP& step : found) {
        const std::array<double, 4> cost = costsAt(x, step);
        const double bend = cost[2] - 2 * cost[1] + cost[0], slope = cost[1] - cost[0] - bend / 2;
        const double best = program.within(step.column, 0) - step.size * slope / bend;
        if (bend > 0 && std::abs(best) < INFINITE) x[step.column] = program.within(step.column, best);
      }
  }

private:
  struct STEP {
    int column;
    double size; // that the objective notices
  };

  std::array<double, 4> costsAt(std::vector<double> x, STEP step) {
    std::array<double, 4> cost;
    const double begin = program.within(step.column, 0);
    for (int i = 0; i < 4; ++i) {
      x[step.column] = begin + i * step.size;
      cost[i] = program.problem.sense * program.objective(x.data());
    }
    return cost;
  }

  PROGRAM& program;
  std::vector<STEP> found;
};

// The best of many points, with sizes over so many powers of ten to both sides of 1. Each differs from the
// best one before it in some columns.
std::vector<double> drawn(PROGRAM& program, const std::vector<int>& columns, PARABOLAS& parabolas,
                          double powers, int& seed) {
  constexpr int DRAWS = 200;
  std::vector<double> best = program.start;
  double least = costAt(program, best);
  for (int i = 0; i < DRAWS; ++i) {
    std::vector<double> x = best;
    for (int j : columns) {
      if (UNIFRAND(seed) < 0.5) continue;
      const double side = UNIFRAND(seed) < 0.5 ? -1 : 1;
      const double size = side * std::pow(10, powers * (2 * UNIFRAND(seed) - 1));
      x[j] = program.within(j, program.within(j, size) == size ? size : -size);
    }
    parabolas.settle(x);
    const double cost = costAt(program, x, least);
    if (!(cost < least)) continue;
    least = cost;
    best = std::move(x);
  }
  return best;
}

} // namespace

std::vector<double> searchAllSizes(LOCALSEARCH& local) {
  constexpr int SEARCHES = 10;
  constexpr double POWERS = 10;
  PROGRAM& program = local.program;
  const std::vector<int> columns = columnsOfAnySize(program);
  if (columns.empty()) return {};
  const KEPTBOUNDS kept(program);
  program.lower.assign(program.lowest.begin(), program.lowest.end());
  program.upper.assign(program.highest.begin(), program.highest.end());
  program.start.clear();
  for (int j = 0; j < program.problem.columns(); ++j)
    program.start.push_back(
        program.within(j, hasStart(program.model, j) ? program.model.start[j] : USUALSTART));
  int seed = 7919;
  const std::vector<double> amongData = startAmongData(program, program.start, seed);
  if (!amongData.empty() && isBlindAt(program, program.start)) program.start = amongData;
  SEARCHRESULT best;
  best.x = program.start;
  double least = costAt(program, best.x);
  PARABOLAS parabolas(program, columns);
  for (int search = amongData.empty(); search <= SEARCHES && !mustStop(program.model, 0); ++search) {
    SEARCHRESULT from;
    if (search % 3 == 0) from.x = startAmongData(program, program.start, seed + search);
    if (from.x.empty()) from.x = drawn(program, columns, parabolas, std::min(POWERS, 2.0 * search), seed);
    if (costAt(program, from.x) >= INFINITE || program.hasNoEnd(from.x)) return program.start;
    const int most = std::exchange(program.mostIterations, FEWITERATIONS);
    SEARCHRESULT found = searchContinuous(program, &from);
    program.mostIterations = most;
    for (SEARCHRESULT* point : {&from, &found}) { // rounding errors may have drawn the search away
      const double cost = point->x.empty() ? INFINITE : costAt(program, point->x);
      if (!(cost < least)) continue;
      least = cost;
      best = std::move(*point);
    }
  }
  local.measure(best);
  local.tidyPoint(best); // next to a bound its distance is no size
  return best.x;
}

// Next to 0 a column may have any size, as far as the objective is concerned: then the least is meant that it
// would notice. 0: it does.
static double noticedSize(PROGRAM& program, std::vector<double> x, int column) {
  constexpr double LEAST = 1e-10, MUCH = 1e-3, FARTHEST = 1e15; // the first ones beside all terms
  double size = std::abs(x[column]);
  if (size >= SMALL) return 0;
  const ROWVALUE value = program.evaluator.measured(-1, x.data());
  auto change = [&](double to) {
    x[column] = program.within(column, to);
    return std::abs(program.evaluator.measured(-1, x.data()).value - value.value) / value.size;
  };
  if (!(change(0) <= LEAST)) return 0;
  while (size < FARTHEST && change(size) <= MUCH) size *= 10;
  return size < FARTHEST ? size : 1;
}

// Searches are lost among trillions, where no row holds to the digits that they ask for. What linear rows
// leave of the columns tells their sizes, too. Empty: there are other rows.
static std::vector<double> farthestPoint(PROGRAM& program) {
  const PROBLEM& problem = program.problem;
  if (std::ranges::any_of(problem.rowKind, [](ROWKIND kind) { return kind != LINEAR; })) return {};
  std::vector<double> x(problem.columns(), 1);
  for (int j = 0; j < problem.columns(); ++j)
    for (double bound : {program.lowest[j], program.highest[j]})
      if (std::abs(bound) < INFINITE && std::abs(bound) > std::abs(x[j])) x[j] = bound;
  return x;
}

std::vector<double> searchWithoutIntegers(LOCALSEARCH& local) {
  constexpr int MANY = 1000; // columns
  PROGRAM& program = local.program;
  const int columns = program.problem.columns();
  if (!isTaken(SHORTCUT::UNITS) || columns > MANY || !hasFarData(program.problem)) return {};
  std::vector<double> start(columns, USUALSTART);
  for (int j = 0; j < columns; ++j)
    if (hasStart(program.model, j)) start[j] = program.model.start[j];
  const KEPTBOUNDS kept(program);
  const int most = std::exchange(program.mostIterations, FEWITERATIONS);
  SEARCHRESULT found;
  for (const bool holdsIntegers : {false, true}) { // where functions jump between them, it's easier with some
    program.startFrom(start, holdsIntegers);
    found = local.search(true);
    if (local.isFeasible(found)) break;
  }
  program.mostIterations = most;
  if (!local.isFeasible(found)) found.x = farthestPoint(program);
  if (found.x.empty()) return {};
  // Parts of whole numbers may be next to nothing, and all that depends on them.
  for (int j = 0; j < columns; ++j)
    if (std::abs(found.x[j]) < 1) found.x[j] = program.within(j, std::copysign(1, found.x[j]));
  return UNITS(program, found.x).isAskedFor() ? found.x : std::vector<double>();
}

UNITS::UNITS(PROGRAM& program, const std::vector<double>& point)
    : whole(program.problem), unit(whole.columns(), 1) {
  if (point.empty()) return;
  EVALUATOR& evaluator = program.evaluator;
  // By how much a column changes some row by all that it consists of: the size of one that is next to 0.
  std::vector<double> size(whole.columns(), INFINITE);
  for (int row : program.rows) {
    const double terms = evaluator.measured(row, point.data()).size;
    const auto slopes = evaluator.slopesOf(row, point);
    if (terms == 0 || !slopes) continue;
    for (auto [column, slope] : *slopes) size[column] = std::min(size[column], terms / std::abs(slope));
  }
  for (int j : evaluator.columns(-1)) size[j] = point[j] == 0 ? size[j] : noticedSize(program, point, j);
  start = point;
  for (int j = 0; j < whole.columns(); ++j) {
    if (size[j] >= INFINITE) size[j] = 0;
    if (size[j] > std::abs(point[j])) start[j] = std::clamp(size[j], whole.lower[j], whole.upper[j]);
  }
  moveFromZero(program, point);
  for (int j = 0; j < whole.columns(); ++j)
    if (!whole.isInteger(j)) unit[j] = unitOf(std::max(size[j], std::abs(start[j])));
  problem = written(program.model);
  if (!problem || !isOdd()) { // best as it stands
    problem.reset();
    unit.assign(unit.size(), 1);
    rowUnit.clear();
    objectiveUnit = 1;
  }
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
  // What a row asks for is no rounding error, however small.
  const std::vector<double> nothing(x.size());
  auto hasConstant = [&](int row) { return program.evaluator.measured(row, nothing.data()).size > 0; };
  std::vector<int> rows;
  for (int row : program.rows) {
    if (program.evaluator.columns(row).empty()) continue; // no units can mend it
    const ROWVALUE value = program.evaluator.measured(row, x.data());
    const double miss = missed(problem.rowType[row], value.value);
    auto isMuchOf = [&](double size) { return size < 1 && miss > program.allowed() * size; };
    if ((value.size > NOTHING || hasConstant(row)) && isMuchOf(value.size) &&
        (problem.rowKind[row] == LINEAR || isMuchOf(lists.sizeOf(row + 1))))
      rows.push_back(row);
  }
  return rows;
}

std::optional<PROBLEM> UNITS::written(MODEL& model) {
  constexpr double FAR = 1e20; // a bound stays one
  for (int j = 0; j < whole.columns(); ++j)
    for (double bound : {std::abs(whole.lower[j]), std::abs(whole.upper[j])})
      if (bound < INFINITE && bound > FAR * unit[j]) unit[j] = unitOf(bound / FAR);
  const LISTS lists = wholeLists(whole);
  SCALEDLISTS scaled(lists, unit, start);
  objectiveUnit = scaled.add(INFINITE);
  // Large rows may miss no more, but for those of whole numbers that are so large that proofs would go by the
  // last digits.
  auto mostOf = [&](int row) {
    return whole.hasIntegers() ? std::max(1.0, unitOf(scaled.sizeOf(row + 1) / LARGE)) : 1;
  };
  for (int i = 0; i < whole.rows(); ++i) rowUnit.push_back(scaled.add(mostOf(i)));
  PROBLEM columns = columnsOf(whole);
  for (int j = 0; j < whole.columns(); ++j)
    for (double* bound : {&columns.lower[j], &columns.upper[j]})
      if (std::abs(*bound) < INFINITE) *bound = std::clamp(*bound / unit[j], -INFINITE, INFINITE);
  return problemOf(model, std::move(columns), whole.rowType, scaled.result);
}

bool UNITS::isAskedFor() const {
  return isOdd() && hasFarData(whole);
}

bool UNITS::fit(const std::vector<double>& x) const {
  return std::ranges::equal(x, unit, [](double value, double one) { return std::abs(value) <= LARGE * one; });
}

bool UNITS::isOdd() const {
  auto isTiny = [](double size) { return size < SMALL; };
  return std::ranges::any_of(unit, isFar) || std::ranges::any_of(rowUnit, isTiny) || isTiny(objectiveUnit);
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
  for (size_t j = 0; j < std::min(unit.size(), result.reducedCost.size()); ++j)
    result.reducedCost[j] *= objectiveUnit / unit[j];
}

} // namespace persa
