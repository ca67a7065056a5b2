// Quadratic and nonlinear problems: which search takes them.
//
// The road of a problem. What stands in quotes is a model in tests/models that gets a worse answer without
// that stage; each can be left out for a test (model/shortcuts.h).
//   1. Matrices have a solver of their own (semidefinite/), and so have the sums of squares of most fits
//      (least_squares.h).
//   2. Choices of the smaller or greater value become MIN and MAX (lists/choices.h): "two depots, of which
//      the nearer one counts". Logarithms of products become sums (lists/logarithms.h): "a likelihood whose
//      power leaves". Rows of a single column become its bounds (lists/row_bounds.h), and where a function
//      ends, its column gets one: "roots that end at the optimum".
//   3. Data far from 0 count from their middle (lists/origins.cpp): "growth over calendar years", "the
//      smallest circle around places". Columns that only name a part of the objective go into it
//      (lists/definitions.cpp): "the decay of a charge".
//   4. Numbers far from 1 get other units (units.cpp): those of the best point that a few searches from
//      points of all sizes lead to, or beside whole numbers a search that leaves these open: "a machine that
//      is replaced in time". Once more those of the one that was found, if it misses tiny rows or is far
//      larger than the units: "a product that is", "a power and its factor".
//   5. ABS, MAX and MIN become rows (lists/kinks.cpp), where that says less only in the hope that the answer
//      solves the problem as it was written: "a project plan".
//   6. With whole numbers, or if a proof is asked for: boxes and local searches by turns (global_solver.cpp),
//      where neighbours of the best whole numbers count, too: "signs of which neighbours agree". Convex
//      problems are solved as linear ones that lie ever closer: "power stations that are switched on and
//      off", or branched over local searches, if that is quicker: "a convex row over many variables". Where
//      no proof comes to an end, some of the best whole numbers are free by turns (local/surroundings.h).
//   7. IF, logic and whole parts are searched as they are, and proven with new columns in their place
//      (lists/conditions.cpp): "conditions that hold at one value only".
//   8. All others: local searches (multistart.cpp), one, or several if none succeeds. Then some columns are
//      left out by turns: "many charges, of which one is enough". Small problems get a short proof from
//      there, which also finds better points: "a form that isn't convex".
//   9. Beside steps no slope tells of better points: a look at both sides (leaveSteps).
// At the end, what the point leaves of rows and bounds is measured in the problem as it was written, and so
// are prices that slopes leave open (open_prices.h). There the claim is judged, too (settleClaim).
//
// A local search (local/local_search.cpp) is a run of Ipopt and what it leaves to do: a way back from where
// rounding errors decide (leaveNoise: "two differences that may be equal"), a way down where functions bend
// (walkOn: "output that follows its targets slowly"), more runs in the point's own units (refine), the last
// digits (polish), and doubts about poles. By how much two points may differ and be as good stands in
// local/nonlinear_program.h.
#include "platform/persa/global/global_search.h"
#include "platform/persa/lists/choices.h"
#include "platform/persa/lists/conditions.h"
#include "platform/persa/lists/definitions.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/kinks.h"
#include "platform/persa/lists/logarithms.h"
#include "platform/persa/lists/origins.h"
#include "platform/persa/lists/row_bounds.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/semidefinite/semidefinite.h"
#include "platform/persa/solving/least_squares.h"
#include "platform/persa/solving/multistart.h"
#include "platform/persa/solving/open_prices.h"
#include "platform/persa/solving/units.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace persa {

namespace {

// What the result's point leaves of rows, bounds and whole numbers in the problem as it was written.
void measureLeft(PROGRAM& program, RESULT& result) {
  const PROBLEM& problem = program.problem;
  const std::vector<double>& x = result.x;
  if (int(x.size()) != problem.columns()) return;
  result.infeasibility = result.integerInfeasibility = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    result.infeasibility += beyondBounds(problem.lower[j], problem.upper[j], x[j]);
    if (problem.isInteger(j)) result.integerInfeasibility += std::abs(x[j] - std::round(x[j]));
  }
  result.slack.resize(problem.rows());
  for (int i = 0; i < problem.rows(); ++i) {
    double& slack = result.slack[i] = 0.0 - program.evaluator.value(i, x.data());
    result.infeasibility += missed(problem.rowType[i], -slack);
    if (result.hasDuals && result.dual[i] != 0 && std::abs(slack) <= program.tolerance()) slack = 0;
  }
  if (std::isnan(result.infeasibility)) result.infeasibility = INFINITE;
}

// The last word about what is called the global optimum, whatever road led there: its bound has to agree with
// the value that the problem has at the point as it was written, and that value has to be known as closely.
void settleClaim(PROGRAM& program, RESULT& result) {
  if (!result.hasPoint) return;
  if (const double value = program.objective(result.x.data()); std::isfinite(value)) result.objective = value;
  if (result.status != STATUS_OPTIMAL) return;
  const double gap = gapOfClaim(program.model, result.objective);
  const double missing = result.hasBound ? std::abs(result.objective - result.bound) : 0;
  if (!(std::max(missing, program.lastBitsOf(result.x)) <= 1.01 * gap)) result.status = STATUS_LOCALOPT;
}

// Where any size will do, a search may end anywhere. Far out digits are lost, and the values look absurd: a
// point of ordinary size that is as good takes the place of such a one, and any where nobody knows how good
// that is, or whether it solves its rows.
void comeBack(MODEL& model, const PROBLEM& problem, RESULT& result) {
  constexpr double FAR = 1e6, ORDINARY = 1e4;
  constexpr double MUCH = 1e6; // effort for it
  auto isFar = [&](int j) { return !problem.isInteger(j) && std::abs(result.x[j]) > FAR; };
  if (!result.hasPoint || result.status == STATUS_UNBOUNDED || model.stopCode) return;
  LOCALSEARCH search(model, problem);
  PROGRAM& program = search.program;
  const double before = program.objective(result.x.data());
  const bool isBlurred =
      program.isBlurred(result.x) || program.lastBitsOf(result.x) > gapOfClaim(model, before);
  if (!isBlurred && std::ranges::none_of(std::views::iota(0, problem.columns()), isFar)) return;
  program.mostEffort = model.effort + MUCH;
  program.startFrom(result.x);
  for (int j = 0; j < problem.columns(); ++j) {
    if (program.lower[j] >= program.upper[j]) continue;
    program.lower[j] = std::max(program.lower[j], std::min(-ORDINARY, program.upper[j]));
    program.upper[j] = std::min(program.upper[j], std::max(ORDINARY, program.lower[j]));
    program.start[j] = program.within(j, isFar(j) ? USUALSTART : result.x[j]);
  }
  SEARCHRESULT found = search.search();
  const double loss = problem.sense * (found.objective - before);
  if (found.x.empty() || !search.isFeasible(found) || model.stopCode ||
      !(isBlurred || loss <= SAME * std::max(1.0, std::abs(before)))) {
    if (isBlurred && result.status == STATUS_OPTIMAL) result.status = STATUS_LOCALOPT;
    return;
  }
  search.settleDuals(found);
  result.x = found.x;
  result.objective = found.objective;
  result.hasDuals = found.hasDuals;
  result.dual = found.dual;
  if (found.hasDuals) result.reducedCost = search.reducedCosts(found);
}

// Cuts a result down to the problem's columns and rows, behind which stand those that kinks or conditions
// were written with. False: it says nothing about the problem.
[[nodiscard]] bool restoreExtended(PROGRAM& program, RESULT& result) {
  forgetHelpers(program.problem, result);
  if (!result.hasPoint) return result.status == STATUS_INFEASIBLE;
  const double claimed = std::exchange(result.objective, program.objective(result.x.data()));
  return program.confirms(result.x, claimed);
}

// When time is up, a point that was refused is none.
void refusePoint(RESULT& result) {
  if (!result.hasPoint) return;
  result = RESULT();
  result.status = STATUS_UNKNOWN;
}

// Without kinks, if that says the same, or with `mayHope` if it turns out to. `solver` takes the one problem
// or the other.
template <class SOLVER>
[[nodiscard]] int solveSmooth(MODEL& model, const PROBLEM& problem, RESULT& result, bool mayHope,
                              SOLVER solver) {
  for (bool hopeful : {true, false}) {
    if (hopeful && !(mayHope && isTaken(SHORTCUT::HOPEFULKINKS))) continue;
    const std::optional<PROBLEM> smooth = withoutKinks(model, problem, hopeful);
    if (!smooth) break;
    RESULT found;
    int error = smooth->kind() != LINEAR ? solver(*smooth, found)
                : smooth->hasIntegers()  ? solveLinearInteger(model, *smooth, found)
                                         : solveLinear(model, *smooth, 0, found);
    PROGRAM program(model, problem);
    const bool isTrue = restoreExtended(program, found);
    if (isTrue || (!hopeful && !found.hasPoint) || error) {
      if (!isTrue && error) refusePoint(found);
      result = std::move(found);
      return error;
    }
  }
  return solver(problem, result);
}

// Hands points that the solver reports back to the caller as those of the whole problem.
class RESTOREDPOINTS {
public:
  RESTOREDPOINTS(MODEL& model, int columns, REWRITTEN& rewritten)
      : report(model.global ? model.newGlobalSolution : model.newMipSolution),
        data(model.global ? model.globalData : model.mipData), columns(columns), rewritten(rewritten),
        given(report), givenData(data) {
    if (!given) return;
    data = this;
    report = [](int handle, void* self, double objective, const double* x) {
      return static_cast<RESTOREDPOINTS*>(self)->pass(handle, objective, x);
    };
  }
  ~RESTOREDPOINTS() {
    report = given;
    data = givenData;
  }
  RESTOREDPOINTS(const RESTOREDPOINTS&) = delete;

private:
  int pass(int handle, double objective, const double* x) {
    std::vector<double> point(x, x + columns);
    rewritten.restore(point, objective);
    return given(handle, givenData, objective, point.data());
  }

  QSnewSolution& report;
  void*& data;
  const int columns;
  REWRITTEN& rewritten;
  const QSnewSolution given;
  void* const givenData;
};

template <class SOLVER>
[[nodiscard]] int solveRewritten(MODEL& model, const PROBLEM& problem, REWRITTEN& rewritten, RESULT& result,
                                 SOLVER solver) {
  if (!rewritten.problem && rewritten.start.empty()) return solver(problem, result);
  const double unit = model.progress.objectiveUnit;
  const std::vector<double> start = model.start;
  if (!rewritten.start.empty()) model.start = rewritten.start;
  model.progress.objectiveUnit *= rewritten.objectiveUnit;
  int error = 0;
  {
    RESTOREDPOINTS points(model, problem.columns(), rewritten);
    error = solver(rewritten.problem ? *rewritten.problem : problem, result);
  }
  model.start = start;
  model.progress.objectiveUnit = unit;
  if (result.status == STATUS_NUMERR) { // who knows in which row?
    result = RESULT();
    return solver(problem, result);
  }
  rewritten.restore(result);
  return error;
}

// Beside a step no slope tells of better points: looks for them on both sides of every column, near and far.
void leaveSteps(PROGRAM& program, RESULT& result) {
  constexpr int MOST = 1000;
  const PROBLEM& problem = program.problem;
  double value = problem.sense * result.objective;
  auto isBetter = [&](const std::vector<double>& x) {
    const double next = problem.sense * program.objective(x.data());
    if (!(next < value - LASTDIGITS * std::max(1.0, std::abs(value)))) return false;
    if (!(program.violation(x.data()) <= program.tolerance())) return false;
    value = next;
    return true;
  };
  auto move = [&] {
    for (double distance : {1.0, 0.5, 0.1, 1e-2, 1e-3, 1e-4, 1e-5, 1e-6, 2e-7})
      for (int j = 0; j < problem.columns(); ++j)
        for (double side : {1, -1}) {
          if (problem.isInteger(j) && distance < 1) continue;
          std::vector<double> x = result.x;
          const double size = problem.isInteger(j) ? 1 : std::max(1.0, std::abs(x[j]));
          x[j] = std::clamp(x[j] + side * distance * size, problem.lower[j], problem.upper[j]);
          if (!program.followRows(x, j) || !isBetter(x)) continue;
          result.x = std::move(x);
          return true;
        }
    return false;
  };
  int moves = 0;
  while (moves < MOST && !mustStop(program.model, 0) && move()) ++moves;
  if (moves == 0) return;
  result.objective = problem.sense * value;
  result.hasDuals = false; // they were those of another place
}

// Whether what was found later says no less about the problem than what was found before.
bool isAsGood(PROGRAM& program, const RESULT& later, const RESULT& before) {
  if (!before.hasPoint) return true;
  return later.hasPoint && program.costAt(later.x) - program.costAt(before.x) <=
                               LASTDIGITS * std::max(1.0, std::abs(before.objective));
}

// Whether rows, however large their terms are, are missed by no more than a row may be or by last digits.
bool holdsToLastDigits(PROGRAM& program, const std::vector<double>& x) {
  constexpr double LAST = 1e-12;
  return std::ranges::all_of(program.rows, [&](int row) {
    const ROWVALUE value = program.evaluator.measured(row, x.data());
    return missed(program.problem.rowType[row], value) <= std::max(program.allowed(), LAST * value.size);
  });
}

// In units of its own, and again in those of the point that was found until that solves all rows in their own
// digits. Where numbers are far from 1 a search may also have been lost, or have taken a small gain for none.
template <class SOLVER>
[[nodiscard]] int solveInUnits(MODEL& model, const PROBLEM& problem, RESULT& result, SOLVER solver) {
  constexpr int MANY = 1000, MOST = 5; // columns, rounds
  constexpr double SMALL = 1e-3, LEFTOVER = 1e-10;
  LOCALSEARCH search(model, problem);
  PROGRAM& program = search.program;
  UNITS units(program, problem.hasIntegers() ? searchWithoutIntegers(search) : searchAllSizes(search));
  int error = solveRewritten(model, problem, units, result, solver);
  // Where large terms cancel out, as dates in a delay, their unit leaves no digits of the objective.
  const bool isSmallRest = std::abs(result.objective) < SMALL * units.objectiveUnit;
  if (units.problem && problem.hasIntegers() && !error && result.hasPoint &&
      (isSmallRest || !holdsToLastDigits(program, result.x))) {
    RESULT next;
    error = solver(problem, next);
    if (error && !isAsGood(program, next, result)) { // the better point stays, but not what was said of it
      result.status = STATUS_FEASIBLE;
      result.hasBound = next.hasBound;
      result.bound = next.bound;
    } else {
      result = std::move(next);
    }
  }
  if (problem.columns() > MANY) return error;
  const int most = isTaken(SHORTCUT::POINTUNITS) ? MOST : 0;
  for (int round = 0; round < most && !error && int(result.x.size()) == problem.columns(); ++round) {
    const bool isMissed = result.hasPoint && !missedRows(program, result.x).empty();
    const bool isLost = round == 0 && (!result.hasPoint || result.status == STATUS_FEASIBLE);
    const bool isSmall = round == 0 && !units.problem && result.hasPoint &&
                         program.evaluator.measured(-1, result.x.data()).size < SMALL;
    const bool isFar =
        round == 0 && result.hasPoint && result.status == STATUS_LOCALOPT && !units.fit(result.x);
    if (result.status == STATUS_UNBOUNDED || !(isMissed || isLost || isSmall || isFar)) break;
    UNITS asked(program, result.x);
    // Where a search was stuck in a valley, its point alone tells of units.
    const bool isStuck = isLost && result.hasPoint;
    const bool isUseful = isStuck           ? asked.isOdd()
                          : isLost || isFar ? asked.isAskedFor()
                                            : asked.objectiveUnit < SMALL;
    if (!isMissed && !isUseful) break;
    RESULT next;
    error = solveRewritten(model, problem, asked, next, solver);
    // Only a row of data that add up to 0, but for rounding errors, is missed by so little everywhere.
    if (!next.hasPoint && (!isMissed || program.violation(result.x.data()) <= LEFTOVER)) break;
    if (error && result.hasPoint) break; // what was interrupted replaces nothing that was finished
    if (!isMissed && !isAsGood(program, next, result)) break;
    // In odd units rounding errors may lead on for ever.
    if (isStuck && next.status == STATUS_UNBOUNDED) break;
    if (isFar && next.status != STATUS_OPTIMAL &&
        (next.status != STATUS_LOCALOPT || isAsGood(program, result, next)))
      break;
    result = std::move(next);
  }
  constexpr int FEW = 50;
  if (isTaken(SHORTCUT::JUMPS) && !error && result.status == STATUS_LOCALOPT &&
      program.evaluator.hasBranches() && problem.columns() <= FEW && !program.evaluator.isOpaque())
    leaveSteps(program, result);
  // In the user's units a pole may be seen that was next to nothing in others, and steps may lead on for
  // ever.
  if (!error && result.hasPoint && result.status == STATUS_LOCALOPT && program.hasNoEnd(result.x)) {
    result.status = STATUS_UNBOUNDED;
    result.hasBound = false;
  }
  return error;
}

// Without columns that only name a part of the objective.
template <class SOLVER>
[[nodiscard]] int solveDefined(MODEL& model, const PROBLEM& problem, RESULT& result, SOLVER solver) {
  DEFINITIONS definitions(model, problem);
  return solveRewritten(model, problem, definitions, result, [&](const PROBLEM& defined, RESULT& found) {
    return solveInUnits(model, defined, found, solver);
  });
}

// Within the functions' domains, and with data that count from their middle unless that leads to numbers that
// there are none of.
template <class SOLVER>
[[nodiscard]] int solvePrepared(MODEL& model, const PROBLEM& whole, RESULT& result, SOLVER solver) {
  const std::optional<PROBLEM> within = isTaken(SHORTCUT::DOMAINS) ? withinDomains(whole) : std::nullopt;
  const PROBLEM& problem = within ? *within : whole;
  auto solve = [&](const PROBLEM& moved, RESULT& found) { return solveDefined(model, moved, found, solver); };
  ORIGINS origins(model, problem);
  const int error = solveRewritten(model, problem, origins, result, solve);
  if (error || !origins.problem || !result.hasPoint) return error;
  if (PROGRAM(model, problem).confirms(result.x, result.objective)) return 0;
  result = RESULT();
  return solve(problem, result);
}

// Proves what is asked for; all else is searched first, and proven or bettered if that takes little.
void searchAndProve(MODEL& model, const PROBLEM& problem, RESULT& result) {
  constexpr double LITTLE = SECOND;
  constexpr int FEW = 300; // steps of a search, which that has to be enough for
  if ((wantsProof(model) || problem.hasIntegers()) && prove(model, problem, nullptr, ENDLESS, result)) return;
  CONDITIONS written;
  const CONDITIONS* conditions = replaceConditions(model, problem, written) ? &written : nullptr;
  PROGRAM program(model, problem);
  auto proveOpen = [&](double effort, RESULT& found) {
    return prove(model, problem, conditions, effort, found) &&
           (!conditions || restoreExtended(program, found));
  };
  if (conditions && wantsProof(model) && !conditions->isHard && proveOpen(ENDLESS, result)) return;
  result = RESULT();
  MULTISTART(model, problem, result, wantsProof(model)).run();
  auto isOpen = [](const RESULT& found) {
    return found.status == STATUS_LOCALOPT || found.status == STATUS_LOCALINFEAS ||
           found.status == STATUS_FEASIBLE;
  };
  // Conditions may guard functions that have no value where searches begin. A large problem is only worth a
  // proof where nothing else has led to a point.
  const bool isWorthwhile = conditions && (wantsProof(model) || !result.hasPoint)
                                ? isOpen(result) || result.status == STATUS_NUMERR
                                : isOpen(result) && problem.columns() <= SMALLPROOF;
  if (!isWorthwhile || model.stopCode || !isTaken(SHORTCUT::LATEPROOF)) return;
  if (FEW * program.effortOfStep() > LITTLE) return;
  const std::vector<double> start = model.start;
  if (result.hasPoint) model.start = result.x;
  RESULT proof;
  const bool isUseful = proveOpen(LITTLE, proof) && isAsGood(program, proof, result);
  model.start = start;
  if (!isUseful) return;
  if (result.status == STATUS_LOCALOPT && isOpen(proof)) proof.status = STATUS_LOCALOPT;
  proof.steps = result.steps; // the searches, as the caller knows them
  proof.bestStart = result.bestStart;
  result = std::move(proof);
}

// Sums of squares, also where columns name the deviations or their sum.
[[nodiscard]] bool solveFit(PROGRAM& program, RESULT& result) {
  if (solveLeastSquares(program, result)) return true;
  if (program.problem.kind() != QUADRATIC || program.problem.hasIntegers()) return false;
  DEFINITIONS definitions(program.model, program.problem, true);
  if (!definitions.problem || !definitions.problem->squares) return false;
  PROGRAM defined(program.model, *definitions.problem);
  if (!solveLeastSquares(defined, result)) return false;
  definitions.restore(result);
  return true;
}

} // namespace

int solveNonlinear(MODEL& model, const PROBLEM& given, RESULT& result) {
  if (int error; solveSemidefinite(model, given, result, error)) return error;
  const std::optional<PROBLEM> chosen = withExtremes(model, given);
  const PROBLEM& extreme = chosen ? *chosen : given;
  const std::optional<PROBLEM> summed = withSumsOfLogarithms(model, extreme);
  const PROBLEM& whole = summed ? *summed : extreme;
  PROGRAM program(model, whole);
  if (solveFit(program, result)) {
    measureLeft(program, result);
    return 0;
  }
  if (wantsProof(model) && program.evaluator.isOpaque()) return ERR_NOTGLOBAL;
  const bool isProof = wantsProof(model) || whole.hasIntegers();
  ROWBOUNDS bounds(whole);
  const int error = solveRewritten(model, whole, bounds, result, [&](const PROBLEM& bounded, RESULT& within) {
    return solvePrepared(model, bounded, within, [&](const PROBLEM& problem, RESULT& all) {
      return solveSmooth(model, problem, all, !isProof, [&](const PROBLEM& smooth, RESULT& found) {
        searchAndProve(model, smooth, found);
        return model.stopCode;
      });
    });
  });
  comeBack(model, whole, result);
  measureLeft(program, result);
  settleClaim(program, result);
  if (!error) measureOpenPrices(model, whole, result);
  return error;
}

} // namespace persa
