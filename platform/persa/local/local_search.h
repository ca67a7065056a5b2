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
  // What the objective changes by with each column, at the price of the duals.
  std::vector<double> slopes(const SEARCHRESULT& found);
  // What each column's cost would have to fall by.
  std::vector<double> reducedCosts(const SEARCHRESULT& found);
  // Fixed integers leave some duals open, and an interior point method ends anywhere between them; a point
  // may have none at all. Takes those that simplex would find.
  void settleDuals(SEARCHRESULT& found);

  PROGRAM program;
  std::vector<bool> isUsed; // by column: stands in some row

  // Objective and violation of the point found.x.
  void measure(SEARCHRESULT& found);

private:
  std::vector<double> slopes(const SEARCHRESULT& found, std::vector<double>& scale);
  void tidyPoint(SEARCHRESULT& found);
  void settleBounds(SEARCHRESULT& found);
  void returnTo(SEARCHRESULT& start, SEARCHRESULT& found);
  void walkOn(SEARCHRESULT& found);
  bool takeStep(PROBLEM& linear, const std::vector<double>& reach, SEARCHRESULT& found);

  MODEL& model;
  const PROBLEM& problem;
};

// Branch and bound over local searches, from program.start, after so many steps at most. Only points better
// than `cutoff` count, unless it is not-a-number.
SEARCHRESULT branchAndBound(LOCALSEARCH& search, bool isConvex, double cutoff, int mostSteps = INT_MAX);

} // namespace persa
