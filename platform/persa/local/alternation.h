// Good whole numbers soon, where they choose among parts of a nonlinear problem, as which depot serves a
// town: the whole numbers that are best beside the other columns' values, the values that are best beside
// these whole numbers, and so on by turns.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

// The integer column that is closest to a whole number without being one, or -1.
int closestToWhole(const PROBLEM& problem, const std::vector<double>& x);

class ALTERNATION {
public:
  ALTERNATION(MODEL& model, const PROBLEM& problem, LOCALSEARCH& search)
      : model(model), problem(problem), search(search) {}

  // From whole numbers that the linear rows allow, others for each seed, until nothing gets better.
  SEARCHRESULT run(int& seed);

private:
  bool draw(int& seed, std::vector<double>& x);
  bool chooseWhole(const std::vector<double>& at, std::vector<double>& x);
  bool makeWhole(PROBLEM& linear, std::vector<double>& x);
  SEARCHRESULT settle(const std::vector<double>& x);

  MODEL& model;
  const PROBLEM& problem;
  LOCALSEARCH& search;
  int runs = 0;
  std::vector<std::vector<double>> points; // so far
};

} // namespace persa
