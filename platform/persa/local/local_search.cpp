#include "platform/persa/local/local_search.h"

#include "platform/persa/local/bundle.h"
#include "platform/persa/local/polish.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

constexpr double EXACT = 1e-12; // rows missed by less hold

LOCALSEARCH::LOCALSEARCH(MODEL& model, const PROBLEM& problem)
    : program(model, problem), isUsed(problem.columns()), model(model), problem(problem) {
  for (int i = -1; i < problem.rows(); ++i)
    for (int column : program.evaluator.columns(i)) isUsed[column] = true;
}

SEARCHRESULT LOCALSEARCH::search(bool quick) {
  const KEPTBOUNDS kept(program);
  SEARCHRESULT start;
  start.x = program.start;
  measure(start);
  // Ipopt would pay for a way off the bounds of columns that mean nothing.
  for (int j = 0; j < problem.columns(); ++j)
    if (!isUsed[j]) program.lower[j] = program.upper[j] = program.start[j] = program.within(j, 0);
  SEARCHRESULT found = searchContinuous(program);
  if (found.x.empty()) {
    found.violation = INFINITE;
    return found;
  }
  for (int j = 0; j < problem.columns(); ++j)
    if (!isUsed[j]) found.x[j] = program.within(j, 0);
  measure(found);
  if (found.outcome == OUT_UNBOUNDED) return found;
  if (!quick) leaveNoise(start, found);
  const bool isAtBend = found.outcome == OUT_FAILED && isFeasible(found) && program.evaluator.hasBends();
  if (isAtBend) walkOn(found);
  if (!quick && found.pull.empty() && !(isAtBend && program.evaluator.hasBranches())) refine(start, found);
  // A long first step may end in another valley, worse than where the search began.
  const bool isWorse = !isFeasible(found) || (start.violation <= std::max(found.violation, SAME) &&
                                              !isAsGood(found, start, LASTDIGITS));
  if (found.outcome != OUT_UNBOUNDED && isFeasible(start) && isWorse) {
    start.iterations = found.iterations;
    found = start;
  }
  if (found.outcome == OUT_SOLVED) {
    tidyPoint(found);
    polish(found);
  }
  if (found.outcome == OUT_SOLVED && !isFeasible(found)) found.outcome = OUT_FAILED;
  std::vector<double> held;
  if (!quick && isFeasible(found) && !isFounded(found, &held)) {
    found.outcome = OUT_FAILED;
    found.violation = INFINITE;
    found.hasDuals = false;
    if (!held.empty()) {
      found.x = std::move(held);
      measure(found);
    }
  }
  return found;
}

// Whether the problem has solutions where that can be told, so that those far out may be some, too.
bool LOCALSEARCH::isSolvedNearby() {
  if (solvedNearby) return *solvedNearby;
  const KEPTBOUNDS kept(program);
  const std::vector<double> start = std::exchange(program.start, {});
  for (int j = 0; j < problem.columns(); ++j) {
    program.lower[j] = std::max(problem.lower[j], std::min(-PROGRAM::NEARBY, problem.upper[j]));
    program.upper[j] = std::min(problem.upper[j], std::max(PROGRAM::NEARBY, problem.lower[j]));
    program.start.push_back(program.within(j, USUALSTART));
  }
  const SEARCHRESULT found = searchContinuous(program);
  program.start = start;
  solvedNearby = !found.x.empty() && program.violation(found.x.data()) <= program.allowed();
  return *solvedNearby;
}

// Where A is next to B, nothing is left of the digits of ( A - B) / LOG( A / B), and a search takes rounding
// errors for gains. It begins anew, and columns that lead there go only as far as digits tell of a gain.
void LOCALSEARCH::leaveNoise(const SEARCHRESULT& start, SEARCHRESULT& found) {
  constexpr int ROUNDS = 3;
  constexpr double CLOSEST = 1e-16; // of the way
  constexpr double MUCH = 3e6;      // effort for a round
  auto isBlurred = [&] {
    return isFeasible(found) && !model.stopCode &&
           program.lastBitsOf(found.x) > LASTDIGITS * std::max(1.0, std::abs(found.objective));
  };
  for (int round = 0; round < ROUNDS && isBlurred(); ++round) {
    SEARCHRESULT clear = found;
    double least = program.costAt(found.x);
    const double most = model.effort + MUCH;
    for (int j : program.evaluator.columns(-1)) {
      const double way = start.x[j] - found.x[j];
      if (problem.isInteger(j) || way == 0 || model.effort > most) continue;
      for (double share = 1; share > CLOSEST; share /= 10) {
        std::vector<double> x = clear.x;
        x[j] = found.x[j] + share * way;
        const double cost = program.costAt(x);
        if (!(cost < least)) continue;
        least = cost;
        clear.x = std::move(x);
      }
      if (clear.x[j] != found.x[j]) (way > 0 ? program.lower : program.upper)[j] = clear.x[j];
    }
    if (clear.x == found.x) break;
    program.start = clear.x;
    clear.outcome = OUT_FAILED;
    clear.hasDuals = false;
    measure(clear);
    SEARCHRESULT next = searchContinuous(program);
    const double iterations = found.iterations + next.iterations;
    if (!next.x.empty()) measure(next);
    for (SEARCHRESULT* better : {&clear, &next})
      if (!better->x.empty() && isFeasible(*better) && program.costAt(better->x) < program.costAt(found.x))
        found = std::move(*better);
    found.iterations = iterations;
  }
  program.start = start.x;
}

// Judges the point in its own units, and searches on from there while that gains something.
void LOCALSEARCH::refine(const SEARCHRESULT& start, SEARCHRESULT& found) {
  constexpr int MOST = 4;
  constexpr double SETTLED = 1e-8, OPEN = 1e-3; // of the objective's terms
  if (!isTaken(SHORTCUT::REFINING)) return;
  auto isSettled = [&] { return isPrecise(found) && leftToGain(found) <= SETTLED * sizeOfObjective(found); };
  for (int run = 0; run < MOST && !isSettled(); ++run) {
    const bool isLost = run == 0 && found.outcome == OUT_INFEASIBLE;
    SEARCHRESULT next = searchContinuous(program, isLost ? &start : &found);
    found.iterations += next.iterations;
    if (next.x.empty() || model.stopCode) break;
    measure(next);
    if (next.outcome == OUT_FAILED && isFeasible(next) && program.evaluator.hasBends()) walkOn(next);
    if (next.outcome == OUT_UNBOUNDED) {
      found = std::move(next);
      return;
    }
    const bool wasFeasible = isFeasible(found);
    const double gain = problem.sense * (found.objective - next.objective) / sizeOfObjective(found);
    if (!isFeasible(next) || (wasFeasible && !isAsGood(next, found))) break;
    next.iterations = found.iterations;
    found = std::move(next);
    if (wasFeasible && gain <= SAME) break;
  }
  if (!isFeasible(found) || model.stopCode) return;
  const double gain = leftToGain(found), size = sizeOfObjective(found);
  if (gain <= SETTLED * size) found.outcome = OUT_SOLVED;
  // In units in which all is steep, no slope seems to be one. Around an optimum of 0 squares leave next to
  // nothing, and slopes that are more.
  if (gain > std::max(OPEN * size, LASTDIGITS) && found.hasDuals && found.outcome == OUT_SOLVED)
    found.outcome = OUT_FAILED;
}

// Whether the rows hold in their own digits, too: a search ends where all of them are missed by next to
// nothing, which is much where the terms themselves are small.
bool LOCALSEARCH::isPrecise(const SEARCHRESULT& found) {
  return std::ranges::all_of(program.rows, [&](int row) {
    const ROWVALUE value = program.evaluator.measured(row, found.x.data());
    return !(missed(problem.rowType[row], value.value) > LASTDIGITS * value.size);
  });
}

// Of a line's terms, or of 1: a change that isn't due to how little a row was missed by.
constexpr double MUCHCHANGE = 1e-5;

bool LOCALSEARCH::isFounded(const SEARCHRESULT& found, std::vector<double>* exact) {
  const std::vector<int> steep = steepRows(found);
  std::vector<double> held = found.x;
  auto isSame = [&](int row) {
    const ROWVALUE before = program.evaluator.measured(row, found.x.data());
    return std::abs(program.evaluator.value(row, held.data()) - before.value) <=
           MUCHCHANGE * std::max(1.0, before.size);
  };
  if (steep.empty()) return true;
  auto isBlurred = [&](int row) {
    return row >= 0 && program.lastBitsOf(found.x, row) >
                           MUCHCHANGE * std::max(1.0, program.evaluator.measured(row, found.x.data()).size);
  };
  if (std::ranges::any_of(steep, isBlurred)) return false;
  if (!program.followRows(held) && !program.followAllRows(held = found.x)) return false;
  // The last digits of other terms may still be worth any amount.
  if (std::vector<double> exact = held; program.followAllRows(exact, ROUNDING)) held = std::move(exact);
  program.dropUnnoticed(held);
  if (isSame(-1) && std::ranges::all_of(steep, isSame)) return true;
  if (exact) *exact = std::move(held);
  return false;
}

// Where the distance that rows may be missed by matters; -1: the objective.
std::vector<int> LOCALSEARCH::steepRows(const SEARCHRESULT& found) {
  std::vector<int> steep;
  for (int row = -1; row < problem.rows(); ++row) {
    if (program.evaluator.isLinear(row)) continue;
    const double most =
        MUCHCHANGE * std::max(1.0, program.evaluator.measured(row, found.x.data()).size) / program.allowed();
    auto isSteep = [&](const MATRIX::ENTRY& slope) { return std::abs(slope.value) > most; };
    const auto slopes = program.evaluator.slopesOf(row, found.x);
    if (slopes && std::ranges::any_of(*slopes, isSteep)) steep.push_back(row);
  }
  return steep;
}

// A price of which only rounding errors can be the reason.
constexpr double BEYOND = 1e12;

bool LOCALSEARCH::isAsGood(const SEARCHRESULT& next, const SEARCHRESULT& found, double margin) {
  constexpr double ROUGHLY = 10; // prices change on the way
  double gained = 0;
  for (int row : program.rows)
    if (next.hasDuals && std::abs(next.dual[row]) < BEYOND)
      gained += std::abs(next.dual[row]) *
                missed(problem.rowType[row], program.evaluator.value(row, found.x.data()));
  return program.costAt(next.x) - program.costAt(found.x) <=
         margin * sizeOfObjective(found) + ROUGHLY * gained;
}

double LOCALSEARCH::leftToGain(const SEARCHRESULT& found, double least) {
  if (!isFeasible(found) || !found.hasDuals) return INFINITE;
  if (!found.pull.empty()) return 0;
  const std::vector<ROWVALUE> slope = slopes(found);
  double gain = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    const double pull = problem.sense * slope[j].value;
    const double room = pull > 0 ? found.x[j] - program.lower[j] : program.upper[j] - found.x[j];
    gain += std::abs(pull) * std::min(room, std::max(least, std::abs(found.x[j])));
  }
  return gain;
}

double LOCALSEARCH::mostToGain(const SEARCHRESULT& found) {
  double gain = leftToGain(found, 1);
  if (gain >= INFINITE || !found.pull.empty()) return gain;
  // Rows that say the same again may have huge prices, of which only rounding errors are left.
  const std::vector<ROWVALUE> slope = slopes(found);
  for (int j = 0; j < problem.columns(); ++j)
    gain += ROUNDING * slope[j].size * std::min(program.upper[j] - program.lower[j], std::abs(found.x[j]));
  for (int row : program.rows)
    gain += std::abs(found.dual[row] * program.evaluator.value(row, found.x.data()));
  return gain;
}

void LOCALSEARCH::measure(SEARCHRESULT& found) {
  found.violation = program.violation(found.x.data());
  found.objective = program.objective(found.x.data());
  if (std::isnan(found.violation) || !std::isfinite(found.objective)) found.violation = INFINITE;
  if (!program.isBlurred(found.x) || isSolvedNearby()) return;
  found.violation = INFINITE;
  found.outcome = OUT_INFEASIBLE;
}

// The point moved onto the bounds and whole numbers that it is next to.
SEARCHRESULT LOCALSEARCH::movedOnto(const SEARCHRESULT& found, bool isZeroMeant) {
  SEARCHRESULT moved = found;
  for (int j = 0; j < problem.columns(); ++j) {
    double& x = moved.x[j];
    for (double target : {program.lower[j], program.upper[j], std::round(x)})
      if ((isZeroMeant || target != 0) && std::abs(x - target) <= 1e-7 * std::max(1.0, std::abs(target))) {
        x = target + 0.0;
        break;
      }
  }
  measure(moved);
  return moved;
}

// An interior point method ends next to the bounds it means: moves the point onto them, and next to nothing
// to zero, where the problem does not mind. In small units a value next to nothing is one.
void LOCALSEARCH::tidyPoint(SEARCHRESULT& found) {
  if (!isFeasible(found)) return;
  const bool wasPrecise = isPrecise(found);
  auto isKept = [&](const SEARCHRESULT& tidy) {
    return tidy.violation <= std::max(found.violation, program.tolerance()) &&
           (!wasPrecise || isPrecise(tidy)) &&
           problem.sense * (tidy.objective - found.objective) <= LASTDIGITS * sizeOfObjective(found);
  };
  for (const bool isZeroMeant : {true, false})
    if (SEARCHRESULT tidy = movedOnto(found, isZeroMeant); isKept(tidy)) {
      found = std::move(tidy);
      return;
    }
}

void LOCALSEARCH::polish(SEARCHRESULT& found) {
  if (!isFeasible(found) || !found.pull.empty() || !isTaken(SHORTCUT::POLISH)) return;
  std::optional<SEARCHRESULT> exact = POLISH(*this, found).run();
  if (!exact || exact->violation > std::max(found.violation, EXACT) || !isAsGood(*exact, found)) return;
  found = std::move(*exact);
  tidyPoint(found); // what rounding errors have left of whole numbers
}

bool LOCALSEARCH::isPricedRight(const SEARCHRESULT& found) {
  constexpr double NEAR = 1e-6;
  const std::vector<double> cost = reducedCosts(found);
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.isInteger(j)) continue;
    const double pull = problem.sense * cost[j];
    if ((pull > NEAR && found.x[j] > program.lower[j] + NEAR) ||
        (pull < -NEAR && found.x[j] < program.upper[j] - NEAR))
      return false;
  }
  return true;
}

// Where functions bend or jump an interior point method comes to no end. Goes on from its best point.
void LOCALSEARCH::walkOn(SEARCHRESULT& found) {
  const SEARCHRESULT before = found;
  if (!BUNDLE(model, problem, *this).descend(found)) return;
  bool isAtInfinity = false;
  for (size_t j = 0; j < found.pull.size(); ++j)
    isAtInfinity |= found.pull[j] != 0 && std::abs(found.x[j]) >= INFINITE;
  found.outcome = isAtInfinity ? OUT_UNBOUNDED : OUT_SOLVED;
  if (isAtInfinity && !program.hasNoEnd(found.x)) found = before; // rounding errors alone let it get there
}

std::vector<ROWVALUE> LOCALSEARCH::slopes(const SEARCHRESULT& found) {
  std::vector<ROWVALUE> cost(problem.columns());
  for (int i = -1; i < problem.rows(); ++i) {
    const double factor = i < 0 ? 1 : -found.dual[i];
    if (factor == 0) continue;
    if (const auto slopes = program.evaluator.slopesOf(i, found.x))
      for (auto [column, slope] : *slopes) cost[column].add(factor * slope);
  }
  return cost;
}

// What each column's cost would have to fall by, from the derivatives at the point. What rounding has left of
// a zero becomes one.
std::vector<double> LOCALSEARCH::reducedCosts(const SEARCHRESULT& found) {
  if (!found.pull.empty()) return found.pull;
  std::vector<double> cost(problem.columns());
  const std::vector<ROWVALUE> slope = slopes(found);
  for (int j = 0; j < problem.columns(); ++j) {
    const double room = std::min(found.x[j] - program.lower[j], program.upper[j] - found.x[j]);
    if (std::abs(slope[j].value) > (room > 1e-6 ? 1e-4 : 1e-8) * std::max(1.0, slope[j].size))
      cost[j] = slope[j].value;
  }
  return cost;
}

void LOCALSEARCH::settleDuals(SEARCHRESULT& found) {
  constexpr int MOST = 2;
  const KEPTBOUNDS kept(program);
  program.startFrom(found.x);
  SEARCHRESULT settled = found;
  for (int i = 0; i < MOST && touch(settled); ++i) {
    if (!isPricedRight(settled)) continue;
    found = std::move(settled);
    break;
  }
}

// Takes the prices of the linear problem that touches at the point. Where many bounds hold together it also
// has the corner that the search has only come close to. False: it has none.
bool LOCALSEARCH::touch(SEARCHRESULT& found) {
  constexpr double NEAR = 1e-6, REACH = 1e-3; // how far columns may move, next to their size
  std::optional<PROBLEM> linear = program.evaluator.linearised(found.x);
  if (!linear) return false;
  const std::vector<double>& x = found.x;
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowType[i] != 'E' && std::abs(program.evaluator.value(i, x.data())) > NEAR)
      linear->rowType[i] = 'N';
  for (int j = 0; j < problem.columns(); ++j) {
    const double most = REACH * std::max(1.0, std::abs(x[j]));
    linear->lower[j] = std::max(program.lower[j], x[j] - most);
    linear->upper[j] = std::min(program.upper[j], x[j] + most);
  }
  RESULT touching;
  (void)solveLinear(model, *linear, 0, touching);
  if (touching.status != STATUS_OPTIMAL) return false;
  found.dual = touching.dual;
  found.hasDuals = true;
  found.pull.clear();
  SEARCHRESULT corner = found;
  for (int j = 0; j < problem.columns(); ++j) corner.x[j] = program.within(j, touching.x[j]);
  measure(corner);
  polish(corner);
  if (corner.violation <= std::max(found.violation, EXACT) && isAsGood(corner, found))
    found = std::move(corner);
  return true;
}

} // namespace persa
