// Local searches from many points; the best of them counts.
#pragma once

#include "platform/numerics/interval.h"
#include "platform/persa/global/simple_terms.h"
#include "platform/persa/local/local_search.h"

#include <functional>

namespace persa {

// Who hasn't asked for a proof gets one where it takes little: with so many columns at most.
inline constexpr int SMALLPROOF = 120;

class MULTISTART {
public:
  // For a proof (isGlobal) the searches go on until several have ended at the best point, if that takes
  // little time.
  MULTISTART(MODEL& model, const PROBLEM& problem, RESULT& result, bool isGlobal)
      : problem(problem), result(result), local(model, problem), isInteger(problem.hasIntegers()),
        isConvexForm(persa::isConvex(problem)),
        isConvex(isConvexForm || isConvexWhereFeasible(local.program)), model(model), program(local.program),
        tellsInfeasible(isConvexForm && (isInteger || !program.hasLinearRows())),
        starts(std::max(wantsProof(model) ? 10 : 1, model.parameters.whole(PAR_STARTS))), isGlobal(isGlobal) {
    program.isConvexForm = isConvexForm;
  }

  // All searches, and the result of the best.
  void run();

  // Goes on until so many searches have been made, if so many are worthwhile. False: the result is there
  // already.
  bool search(int upTo);
  // Where the next search begins: program.start.
  void setStart();
  // Fills the result from the best point: all, or all but what it proves.
  void conclude();
  void fill();

  const PROBLEM& problem;
  RESULT& result;
  LOCALSEARCH local;
  const bool isInteger;
  const bool isConvexForm; // quadratic
  const bool isConvex;
  SEARCHRESULT best;
  std::function<void(const SEARCHRESULT&)> onBetter; // in place of the model's callback

private:
  bool tryPoints(bool isOpen);
  bool isWorthwhile() const;
  SEARCHRESULT searchNearby();
  void searchFeasible(SEARCHRESULT& found);
  void mirror();
  void followEquations();
  void draw(int& seed, double powers);
  void take(SEARCHRESULT found);
  bool isBetter(const SEARCHRESULT& a, const SEARCHRESULT& b) const;
  void leaveCharges();
  void improveWhole();
  bool linearPartInfeasible();
  int rowWithoutValue(const double* x, bool isFixed);
  void settlePrices();
  bool isPricedAsOptimum();

  MODEL& model;
  PROGRAM& program;
  const bool tellsInfeasible; // a search does; of linear rows a linear solver knows better
  const int starts;
  const bool isGlobal;
  const double begun = model.effort;
  double spent = 0;             // effort of the searches, without that of boxes between them
  double effortOfFirst = 0;     // good point
  std::vector<INTERVAL> ranges; // by column, once they are needed
  int number = 0;               // of the next search
  bool haveBest = false, succeeded = false;
  bool haveAll = false; // there are no other points than those that were tried
  int asGood = 0;       // searches that ended as well as the best one
};

} // namespace persa
