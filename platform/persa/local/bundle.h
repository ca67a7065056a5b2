// The way down where functions bend, as distances do at their end: one touching plane says too little there.
// Each point that a step leads to without a gain adds its own planes, until they leave no way down.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

class BUNDLE {
public:
  BUNDLE(MODEL& model, const PROBLEM& problem, LOCALSEARCH& search)
      : model(model), problem(problem), search(search), program(search.program) {}

  // Goes on from a feasible point as long as that gains something. True: it has come to a local optimum.
  bool descend(SEARCHRESULT& found);

private:
  bool step(SEARCHRESULT& found, double reach, int most);
  void takePrices(const RESULT& lowest, SEARCHRESULT& found) const;
  void begin(const SEARCHRESULT& found, double reach);
  bool touch(const SEARCHRESULT& found, const std::vector<double>& x, double reach);

  MODEL& model;
  const PROBLEM& problem;
  LOCALSEARCH& search;
  PROGRAM& program;
  double size = 1; // of the point
  double mostEffort = 0;
  PROBLEM planes;          // of steps in units of the reach; the last column is the objective's
  std::vector<int> origin; // by row of the planes: the problem's; -1 the objective
};

} // namespace persa
