// A local optimum of a problem within bounds, as exact as its digits are read.
#pragma once

#include "platform/persa/local/nonlinear_program.h"

#include <climits>

namespace persa {

class LOCALSEARCH {
public:
  LOCALSEARCH(MODEL& model, const PROBLEM& problem);

  // From program.start within program.lower and upper; integers count as continuous. A quick search may leave
  // columns next to the bounds that they belong to.
  SEARCHRESULT search(bool quick = false);

  // Whether the point solves the problem's rows and bounds.
  bool isFeasible(const SEARCHRESULT& found) const { return found.violation <= program.allowed(); }
  // Whether the point's objective and rows are about the same where its rows hold exactly. Next to a pole the
  // little that a point may miss them by can be worth any amount. `held`: gets the place where they do, if
  // that is worth something else.
  bool isFounded(const SEARCHRESULT& found, std::vector<double>* held = nullptr);
  // Whether a point's objective is no worse than another's, but for what that one gained by missing its rows.
  bool isAsGood(const SEARCHRESULT& next, const SEARCHRESULT& found, double margin = SAME);
  // What the columns could gain, as far as slopes tell, by moving as far as they have come, and by `least` at
  // least.
  double leftToGain(const SEARCHRESULT& found, double least = 0);
  // The same for a convex problem, whose optimum can't be better than its prices say: where no column could
  // gain by going on, and no row without room has a price.
  double mostToGain(const SEARCHRESULT& found);
  // What each column's cost would have to fall by.
  std::vector<double> reducedCosts(const SEARCHRESULT& found);
  // What the objective changes by with each column, if the rows follow at the price of their duals.
  std::vector<ROWVALUE> slopes(const SEARCHRESULT& found);
  // Whether no column's reduced cost says that it should leave its place.
  bool isPricedRight(const SEARCHRESULT& found);
  // Fixed integers leave some duals open, and an interior point method ends anywhere between them; a point
  // may have none at all. Takes those that simplex would find.
  void settleDuals(SEARCHRESULT& found);
  // Moves a point onto the bounds, whole numbers and zeros that it is next to, where the problem doesn't
  // mind.
  void tidyPoint(SEARCHRESULT& found);

  PROGRAM program;
  std::vector<bool> isUsed; // by column: stands in some row

  // Objective and violation of the point found.x.
  void measure(SEARCHRESULT& found);

private:
  bool isPrecise(const SEARCHRESULT& found);
  std::vector<int> steepRows(const SEARCHRESULT& found);
  bool isSolvedNearby();
  void leaveNoise(const SEARCHRESULT& start, SEARCHRESULT& found);
  void refine(const SEARCHRESULT& start, SEARCHRESULT& found);
  double sizeOfObjective(const SEARCHRESULT& found) {
    return program.evaluator.measured(-1, found.x.data()).size;
  }
  SEARCHRESULT movedOnto(const SEARCHRESULT& found, bool isZeroMeant);
  void polish(SEARCHRESULT& found);
  bool touch(SEARCHRESULT& found);
  void walkOn(SEARCHRESULT& found);

  MODEL& model;
  const PROBLEM& problem;
  std::optional<bool> solvedNearby; // once that was asked
};

// Branch and bound over local searches, from program.start, after so many steps at most. Only points better
// than `cutoff` count, unless it is not-a-number.
SEARCHRESULT branchAndBound(LOCALSEARCH& search, bool isConvex, double cutoff, int mostSteps = INT_MAX);

} // namespace persa
