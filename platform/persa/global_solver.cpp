// Proofs of nonlinear problems: local searches find the points, boxes show that there are none better.
#include "platform/persa/global_search.h"
#include "platform/persa/multistart.h"

#include <climits>

namespace persa {

namespace {

// Points go from the searches to the tree through onBetter; at the end the tree's best goes back
// into searches.best, from which the result is written.
class PROVER {
public:
  PROVER(MODEL& model, const PROBLEM& problem, RESULT& result, SIMPLEPROBLEM simple, int starts)
      : model(model), problem(problem), result(result), searches(model, problem, result, starts, true),
        tree(model, searches.local, std::move(simple)) {}

  // Boxes and local searches take turns: small models are proven before many searches would have ended.
  void run() {
    // Boxes are counted anew each turn: 30, then 100 more. The last turn ends when the heap is
    // empty or a stop comes.
    constexpr struct {
      int searches, boxes;
    } TURNS[] = {{1, 30}, {3, 100}, {10, 300}, {30, 1000}, {INT_MAX, INT_MAX}};
    searches.local.program.isExact = true;
    searches.onBetter = [&](const SEARCHRESULT& found) { tree.offer(found); };
    for (auto [upTo, boxes] : TURNS) {
      // With integers the tree's own local searches, which fix them first, have to find the
      // points.
      if (!searches.isInteger) {
        if (!searches.search(upTo)) return;
        // Boxes have nothing to add when a local optimum is a global one or there is no least
        // value.
        if (searches.isConvex || searches.best.outcome == OUT_UNBOUNDED) return searches.conclude();
      }
      if (model.stopCode || tree.run(boxes)) break;
    }
    conclude();
  }

private:
  void conclude() {
    if (!tree.best.x.empty()) {
      settle();
      searches.conclude();
      // searches.conclude() must have set the objective. In a maximum, a tree bound of -10 and an
      // objective of 9.5 give 10; min keeps the bound from falling behind an objective that
      // settle() improved.
      result.bound = problem.sense * std::min(tree.bound(), problem.sense * result.objective);
      result.hasBound = tree.bound() > -ENDLESS;
      result.status = tree.isProven() ? STATUS_OPTIMAL : model.stopCode ? STATUS_FEASIBLE : STATUS_LOCALOPT;
    } else {
      // Infeasible only if each box was closed as empty. An empty heap with unsettled boxes isn't
      // enough.
      result.status = tree.isProven()  ? STATUS_INFEASIBLE
                      : model.stopCode ? STATUS_UNKNOWN
                                       : STATUS_LOCALINFEAS;
    }
    result.steps = tree.steps;
    result.open = tree.open();
    result.simplexIterations = tree.simplexIterations();
  }

  // One more search, for the last digits and the duals: also when the time is up, for a moment.
  void settle() {
    PROGRAM& program = searches.local.program;
    // A stop that is still set could end this search at once, so it is lifted and put back below,
    // where conclude() needs it for the status.
    const int stopCode = std::exchange(model.stopCode, 0);
    const QScallback callback = std::exchange(model.callback, stopCode ? nullptr : model.callback);
    const CLOCK::time_point deadline = model.deadline;
    if (stopCode) model.deadline = CLOCK::now() + std::chrono::milliseconds(300);
    program.start = tree.best.x;
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.isInteger(j)) program.lower[j] = program.upper[j] = tree.best.x[j];
    SEARCHRESULT settled = searches.local.search();
    program.lower.assign(problem.lower.begin(), problem.lower.end());
    program.upper.assign(problem.upper.begin(), problem.upper.end());
    // With a best value of 1000 the settled point may be worse by 1e-4.
    const bool isAsGood = settled.outcome == OUT_SOLVED && searches.local.isFeasible(settled) &&
                          problem.sense * (settled.objective - tree.best.objective) <=
                              1e-7 * std::max(1.0, std::abs(tree.bestValue));
    // This may empty tree.best, but bound() and isProven() use bestValue, which stays.
    searches.best = std::move(isAsGood ? settled : tree.best);
    searches.best.outcome = OUT_SOLVED;
    model.stopCode = stopCode;
    model.callback = callback;
    model.deadline = deadline;
  }

  MODEL& model;
  const PROBLEM& problem;
  RESULT& result;
  // Must be declared before the tree, which is built with a reference to searches.local.
  MULTISTART searches;
  GLOBALSEARCH tree;
};

} // namespace

int prove(MODEL& model, const PROBLEM& problem, RESULT& result) {
  constexpr int LEAST = 10;
  const int starts = std::max(LEAST, model.parameters.whole(PAR_STARTS));
  // Without simple terms there are no boxes, and local searches alone give the result.
  if (std::optional<SIMPLEPROBLEM> simple = withSimpleTerms(problem, model.parameters.whole(PAR_BOXTERMS)))
    PROVER(model, problem, result, std::move(*simple), starts).run();
  else
    MULTISTART(model, problem, result, starts, true).run();
  return model.stopCode;
}

} // namespace persa
