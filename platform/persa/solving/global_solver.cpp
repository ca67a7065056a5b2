// Proofs of nonlinear problems: local searches find the points, boxes show that there are none better.
#include "platform/persa/global/global_search.h"
#include "platform/persa/global/pools.h"
#include "platform/persa/lists/conditions.h"
#include "platform/persa/local/alternation.h"
#include "platform/persa/local/neighbours.h"
#include "platform/persa/local/surroundings.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/solving/multistart.h"

#include <climits>

namespace persa {

namespace {

// When time is up, what is left to do gets a moment of its own.
class MOMENT {
public:
  explicit MOMENT(MODEL& model)
      : model(model), stopCode(std::exchange(model.stopCode, 0)), callback(model.callback),
        deadline(model.deadline) {
    if (!stopCode) return;
    model.callback = nullptr;
    model.deadline = CLOCK::now() + std::chrono::milliseconds(300);
  }
  ~MOMENT() {
    if (!stopCode) return;
    model.stopCode = stopCode;
    model.callback = callback;
    model.deadline = deadline;
  }
  MOMENT(const MOMENT&) = delete;

private:
  MODEL& model;
  const int stopCode;
  const QScallback callback;
  const CLOCK::time_point deadline;
};

class PROVER {
public:
  using CHECK = std::function<bool(const SEARCHRESULT&)>;

  // `written`: what the simple terms stand for. `effort`: that it may take.
  PROVER(MODEL& model, MULTISTART& searches, const PROBLEM& written, SIMPLEPROBLEM terms, double effort,
         CHECK isTrue)
      : model(model), problem(searches.problem), result(searches.result), written(written),
        mostEffort(model.effort + effort), isTrue(std::move(isTrue)), searches(searches),
        program(searches.local.program), asked(program), neighbours(searches.local) {
    take(std::move(terms));
  }

  void run() {
    program.isExact = true;
    program.mostEffort = mostEffort;
    if (!chooseUnits() || !search() || !searchFarther()) return;
    // What misses its rows by as little as the model allows may still count as a solution.
    program.isExact = false;
    const bool isLeftOut =
        tree->best.x.empty() ? searches.local.isFeasible(searches.best) : searches.isInteger && !coversBest();
    if (tree->isProven() && isLeftOut) {
      for (int i = 0; i < simple.rows.lines(); ++i) {
        if (simple.isSum[i]) continue;
        simple.rowLower[i] -= program.allowed();
        simple.rowUpper[i] += program.allowed();
      }
      if (!search()) return;
    }
    conclude();
  }

private:
  // Whether boxes could have the whole numbers of the best point: not if it misses a row by what points may.
  // The tree's own problem leaves out what is no better than that point.
  bool coversBest() {
    constexpr int ROUNDS = 30;
    BOUNDS box = simple.bounds;
    for (int j = 0; j < simple.originals; ++j)
      if (simple.isInteger[j]) box.lower[j] = box.upper[j] = std::round(tree->best.x[j]);
    if (!narrow(simple, box, ENDLESS, ROUNDS)) return false;
    RELAXATION relaxation(model, simple);
    relaxation.setBox(box);
    return relaxation.solve() != PROOF_INFEASIBLE;
  }

  // That nothing lies within limits that nobody has asked for proves nothing: amounts may be larger. False:
  // the result is there already.
  bool searchFarther() {
    constexpr double FAR = 1e18;
    const double limit = model.parameters[PAR_BOXBOUND];
    if (!tree->best.x.empty() || !tree->isProven() || limit != PARAMETERS()[PAR_BOXBOUND] ||
        tree->isNothingBeyond())
      return true;
    model.parameters.put(PAR_BOXBOUND, FAR);
    const bool isOpen = search();
    model.parameters.put(PAR_BOXBOUND, limit);
    return isOpen;
  }

  static constexpr int FEWITERATIONS = 300; // for a search that is only to find a better point

  // Searches, too, keep qualities to where they can be.
  void take(SIMPLEPROBLEM terms) {
    simple = std::move(terms);
    if (!isTaken(SHORTCUT::QUALITIES)) return;
    for (int j : limitQualities(simple)) {
      program.lower[j] = simple.bounds.lower[j] * simple.unit[j];
      program.upper[j] = simple.bounds.upper[j] * simple.unit[j];
    }
  }

  // The first local search tells how large the columns are. False: the result is there already.
  bool chooseUnits() {
    if (!searches.search(0)) return false;
    if (!searches.isInteger) {
      searches.onBetter = [](const SEARCHRESULT&) {}; // boxes will be offered it
      const int mostIterations = std::exchange(program.mostIterations, FEWITERATIONS);
      const bool isOpen = searches.search(1);
      program.mostIterations = mostIterations;
      if (!isOpen) return false;
    }
    constexpr int ROUNDS = 10;
    BOUNDS box = simple.bounds;
    if (!simple.isEmpty && narrow(simple, box, ENDLESS, ROUNDS))
      (void)takeUnits(unitsFor(simple, box, searches.best.x, model.parameters[PAR_BOXBOUND]));
    return true;
  }

  // False: the problem stays as it is. What cancels in the user's units may leave something in others that
  // proofs don't know.
  bool takeUnits(std::vector<double> units) {
    if (!isTaken(SHORTCUT::BOXUNITS) || units == simple.unit) return false;
    std::optional<SIMPLEPROBLEM> inUnits =
        withSimpleTerms(written, model.parameters.whole(PAR_BOXTERMS), std::move(units));
    if (inUnits) take(std::move(*inUnits));
    return inUnits.has_value();
  }

  // Limits may be far beyond all that is worth its cost, as a billion that means none. Where the first boxes
  // were no proof and columns turn out to be tiny in units from there, boxes begin anew in others. Without
  // any point yet, they are on their way to one.
  bool beginAnew() {
    constexpr double TINY = 1.0 / 16, NOTHING = 1e-9;
    if (std::exchange(isSized, true) || !searches.isInteger || tree->best.x.empty() || tree->steps == 0 ||
        tree->isProven() || model.stopCode)
      return false;
    const BOUNDS& box = tree->firstBox();
    std::vector<double> units = unitsFor(simple, box, {}, model.parameters[PAR_BOXBOUND]);
    for (int j = 0; j < simple.originals; ++j) // rounding errors have no size
      if (box.of(j).width() <= NOTHING) units[j] = simple.unit[j];
    auto isTiny = [&](int j) { return units[j] <= TINY * simple.unit[j]; };
    if (std::ranges::none_of(std::views::iota(0, simple.originals), isTiny) || !takeUnits(std::move(units)))
      return false;
    const int steps = tree->steps;
    const SEARCHRESULT best = tree->best;
    plantTree();
    tree->steps = steps;
    tree->offer(best);
    return true;
  }

  void plantTree() {
    tree.emplace(model, searches.local, simple);
    tree->isTrue = isTrue;
    tree->mostEffort = mostEffort;
    branches = {};
    begun = model.effort;
  }

  // Boxes and local searches take turns: small models are proven before many searches would have ended.
  // False: the result is there already.
  bool search() {
    constexpr struct {
      int searches, boxes;
    } TURNS[] = {{1, 30}, {3, 100}, {10, 300}, {30, 1000}, {INT_MAX, 1000}};
    constexpr int LATER = 3;     // what is proven sooner needs no better point
    constexpr int STEPS = 20;    // to neighbours, for each box
    constexpr int FEWSTEPS = 20; // of branches, when no box has led to whole numbers yet
    const int mostIterations = std::exchange(program.mostIterations, FEWITERATIONS);
    plantTree();
    if (!searches.best.x.empty()) tree->offer(searches.best);
    searches.onBetter = [&](const SEARCHRESULT& found) { tree->offer(found); };
    if (searches.isInteger && tree->best.x.empty()) {
      searches.setStart();
      tree->searchFrom(program.start);
      // Where the objective has no end, searches for less lead to nowhere.
      program.hasGoal = false;
      if (tree->best.x.empty()) tree->searchFrom(program.start);
      program.hasGoal = true;
    }
    for (auto [upTo, boxes] : TURNS) {
      if (searches.isInteger) {
        if (upTo == LATER && !searches.isConvex && isTaken(SHORTCUT::ALTERNATION)) alternate();
        if (upTo == INT_MAX && tree->best.x.empty()) searchBranches(FEWSTEPS);
      } else {
        if (!searches.search(upTo)) return false;
        const OUTCOME outcome = searches.best.outcome;
        const bool isFailure = outcome == OUT_FAILED || outcome == OUT_NOVALUE;
        if ((searches.isConvexForm && !isFailure) || outcome == OUT_UNBOUNDED) {
          searches.conclude();
          return false;
        }
      }
      improve(STEPS * boxes);
      auto isDone = [&] {
        return !runBoxes(boxes) || tree->solveLinearly() || (!searches.isConvexForm && branch());
      };
      const bool wasDone = isDone();
      if (beginAnew() ? isDone() : wasDone) break;
    }
    while (tree->open() > 0 && runBoxes(1000) && !branch()) {
    }
    if (searches.isInteger && tree->open() == 0 && !tree->isProven() && !model.stopCode)
      searchBranches(FEWSTEPS);
    if (mostEffort == ENDLESS) program.mostIterations = mostIterations;
    return true;
  }

  // With whole numbers no local search tells that, but their neighbours lead far out. Boxes would come to no
  // end either.
  bool goesOnForever() const {
    return searches.isInteger && !tree->best.x.empty() && program.hasNoEnd(tree->best.x);
  }

  // Each open box takes a step at least. Half of the effort tells whether the other half is enough for that.
  bool canEnd() const {
    const double spent = model.effort - begun, left = mostEffort - model.effort;
    return spent < left || tree->open() * spent <= tree->steps * left;
  }

  // Who hasn't asked for a proof shall not wait for it as long as it may take.
  bool isWorthwhile() const {
    constexpr double MUCH = 3e7, PATIENCE = 1e8; // of all columns: some seconds
    constexpr int MANYSTEPS = 50'000;
    constexpr int ENOUGHSTEPS = 500; // for a first bound
    if (model.stopCode || tree->isTired() || !canEnd() || goesOnForever()) return false;
    if (wantsProof(model)) return true;
    if (tree->best.x.empty()) return tree->work() < MUCH;
    if (tree->bound() <= -ENDLESS && tree->steps > ENOUGHSTEPS) return false;
    if (program.closesInForever()) return tree->steps < MANYSTEPS;
    if (searches.isConvex) return true;
    const double work = tree->work() / patience;
    return work < MUCH && work * simple.columns() < PATIENCE;
  }

  // False: nothing is left to search, or worth it.
  bool runBoxes(int most) {
    constexpr int FEW = 30;
    for (; most > 0 && isWorthwhile(); most -= FEW)
      if (tree->run(std::min(most, FEW))) return false;
    return isWorthwhile();
  }

  // Until several turns have ended at the best point, and as often as the caller wants.
  void alternate() {
    constexpr int MOST = 100, ENOUGH = 5;
    constexpr double MUCH = 1e7;
    const double most = model.effort + MUCH;
    ALTERNATION alternation(model, problem, searches.local);
    int seed = 1, asGood = 0;
    const int starts = model.parameters.whole(PAR_STARTS);
    auto isDue = [&](int i) { return i < starts || (i < MOST && asGood < ENOUGH && model.effort < most); };
    for (int i = 0; isDue(i) && !model.stopCode; ++i) {
      searches.setStart();
      const SEARCHRESULT found = alternation.run(seed);
      if (found.x.empty()) continue;
      if (!tree->best.x.empty() && !searches.local.isAsGood(tree->best, found, LASTDIGITS)) asGood = 0;
      tree->offer(found);
      asGood += !tree->best.x.empty() && searches.local.isAsGood(found, tree->best, LASTDIGITS);
    }
  }

  // The best point's neighbours, and where the other columns can follow them. What the search leaves can't be
  // bettered by a single unit.
  void improve(int patience) {
    constexpr int FEW = 20; // where others may always be better still
    if (!searches.isInteger || tree->best.x.empty() || tree->isProven()) return;
    const MOMENT moment(model);
    int rounds = program.closesInForever() ? FEW : INT_MAX;
    for (SEARCHRESULT next = tree->best;
         rounds-- > 0 && !goesOnForever() && neighbours.improve(next, patience); next = tree->best) {
      const double before = tree->bestValue;
      tree->offer(next);
      tree->searchFrom(simple.evaluated(tree->best.x));
      if (!(tree->bestValue < before)) break;
    }
  }

  // Branches over local searches, so many at most, for better points than the best one.
  SEARCHRESULT searchBranches(int mostSteps) {
    searches.setStart();
    const double cutoff = tree->best.x.empty() ? NAN : tree->best.objective;
    SEARCHRESULT found = branchAndBound(searches.local, searches.isConvex, cutoff, mostSteps);
    program.iterationsBefore += found.iterations;
    if (!found.x.empty()) tree->offer(found);
    return found;
  }

  // Boxes may stop short of whole numbers that a few branches find, where other columns have to follow them.
  void lookOn() {
    constexpr double MOST = 100, LITTLE = 5e5; // steps; effort, if each took one of Ipopt
    constexpr double SHARE = 0.5 / 30; // half of the effort so far, as a search takes some 30 of these
    const bool isMixed = searches.isInteger && std::ranges::count(problem.columnType, 'C') > 0;
    if (!isMixed || searches.isConvex || tree->best.x.empty() || tree->isProven() || model.stopCode) return;
    const double most = std::max(LITTLE, SHARE * (model.effort - begun));
    const int steps = int(std::min(MOST, most / program.effortOfStep()));
    const double before = tree->bestValue, spent = model.effort - begun;
    searchBranches(steps);
    searchAround(spent);
    if (tree->bestValue < before) tree->run(steps); // that may be the proof
  }

  // As long as that gains something, for no more than the effort so far.
  void searchAround(double spent) {
    constexpr int MANY = 1000; // turns, should they cost next to nothing
    const double most = model.effort + spent, patience = std::min(0.15 * spent, 1.5 * SECOND);
    if (!isTaken(SHORTCUT::NEIGHBOURS)) return;
    SURROUNDINGS surroundings(searches.local);
    double gained = model.effort;
    auto isDue = [&] { return model.effort < std::min(most, gained + patience) && !model.stopCode; };
    for (int turn = 0; turn < MANY && isDue(); ++turn) {
      const SEARCHRESULT found = surroundings.branch(tree->best);
      program.iterationsBefore += found.iterations;
      if (found.x.empty()) continue;
      const double before = tree->bestValue;
      tree->offer(found);
      if (tree->bestValue < before) gained = model.effort;
    }
  }

  // Where a convex problem has long products, boxes say little of it. Branches get a share of the time, and a
  // large one while they know more. They begin anew each time, so next time has to be worth it. True: they
  // are the proof.
  bool branch() {
    constexpr double FIRST = 10, FASTER = 2; // steps, times as many
    constexpr double LARGE = 3, SMALL = 0.3; // next to the effort for all else
    if (!searches.isInteger || !searches.isConvex || branches.areDone || model.stopCode ||
        program.closesInForever() || !isTaken(SHORTCUT::BRANCHING))
      return false;
    const double share = branches.bound > tree->bound() ? LARGE : SMALL;
    const double left = share * (model.effort - begun - branches.effort) - branches.effort;
    const double steps = branches.last == 0 ? FIRST : std::min(1e9, left / branches.effort * branches.steps);
    if (steps < FASTER * branches.last) return false;
    const double before = model.effort;
    const SEARCHRESULT found = searchBranches(int(steps));
    branches.effort += model.effort - before;
    branches.steps += found.steps;
    branches.last = steps;
    branches.areDone = found.steps < int(steps);
    branches.bound = found.hasBound ? problem.sense * found.bound : -ENDLESS;
    if (model.stopCode || !branches.areDone || !found.isExact || tree->best.x.empty()) return false;
    tree->endAt(found.hasBound ? std::min(problem.sense * found.bound, tree->bestValue) : tree->bestValue);
    return true;
  }

  void conclude() {
    constexpr int MANYSTEPS = 20000;
    program.mostEffort = ENDLESS;
    lookOn();
    improve(MANYSTEPS);
    const bool isProven = tree->isProven() && tree->isNothingBeyond();
    if (!tree->best.x.empty()) {
      settle();
      program.lower = asked.lower;
      program.upper = asked.upper;
      searches.fill();
      result.bound = problem.sense * std::min(tree->bound(), problem.sense * result.objective);
      result.hasBound = tree->bound() > -ENDLESS && tree->isWithinLimits();
      const OUTCOME outcome = searches.best.outcome;
      result.status = isProven                                  ? STATUS_OPTIMAL
                      : model.stopCode || outcome == OUT_FAILED ? STATUS_FEASIBLE
                                                                : STATUS_LOCALOPT;
      if ((!isProven || std::abs(result.objective) > HUGEVALUE) &&
          (outcome == OUT_UNBOUNDED || program.hasNoEnd(result.x))) {
        result.status = STATUS_UNBOUNDED;
        result.hasBound = false;
      }
    } else {
      searches.fill();
      result.hasPoint = result.hasDuals = false;
      result.status = isProven ? STATUS_INFEASIBLE : model.stopCode ? STATUS_UNKNOWN : STATUS_LOCALINFEAS;
    }
    result.steps = tree->steps;
    result.open = tree->open();
    result.simplexIterations = tree->simplexIterations();
  }

  // One more search, for the last digits and the duals: also when the time is up, for a moment.
  void settle() {
    const MOMENT moment(model);
    program.isExact = true;
    const KEPTBOUNDS kept(program);
    program.startFrom(tree->best.x);
    SEARCHRESULT settled = searches.local.search();
    const bool isAsGood = settled.outcome == OUT_SOLVED && searches.local.isFeasible(settled) &&
                          (!isTrue || isTrue(settled)) &&
                          searches.local.isAsGood(settled, tree->best, LASTDIGITS);
    const bool hasNoEnd = settled.outcome == OUT_UNBOUNDED && !tree->isProven();
    searches.best = std::move(isAsGood || hasNoEnd ? settled : tree->best);
    program.isExact = false;
  }

  MODEL& model;
  const PROBLEM& problem;
  RESULT& result;
  const PROBLEM& written;
  SIMPLEPROBLEM simple;
  const double mostEffort; // of the model
  const CHECK isTrue;
  MULTISTART& searches;
  PROGRAM& program;
  const KEPTBOUNDS asked; // those that have prices
  NEIGHBOURS neighbours;
  std::optional<GLOBALSEARCH> tree;
  struct {
    double effort = 0, steps = 0, last = 0; // of all, of the last time
    double bound = -ENDLESS;
    bool areDone = false; // to the end: more steps would lead nowhere else
  } branches;
  bool isSized = false; // the units are settled
  double begun = 0;     // the model's effort when boxes did
  // With whole numbers, what other problems get as starts: for better points, not for a first one.
  const double patience = std::max(1, model.parameters.whole(PAR_STARTS));
};

} // namespace

bool prove(MODEL& model, const PROBLEM& problem, const CONDITIONS* conditions, double effort,
           RESULT& result) {
  const PROBLEM& written = conditions ? conditions->closed : problem;
  // A fit to many data has few columns, and yet each step takes long.
  const size_t mostTerms = conditions || effort == ENDLESS ? MOSTTERMS : 300;
  std::optional<SIMPLEPROBLEM> simple =
      withSimpleTerms(written, model.parameters.whole(PAR_BOXTERMS), {}, mostTerms);
  if (!simple) return false;
  // Rounding errors at the border of a condition may take a point to its other side.
  PROGRAM original(model, problem);
  auto isTrue = [&](const SEARCHRESULT& found) {
    return !conditions || original.confirms(found.x, found.objective);
  };
  MULTISTART searches(model, conditions ? conditions->strict : problem, result, true);
  PROVER(model, searches, written, std::move(*simple), effort, isTrue).run();
  return true;
}

} // namespace persa
