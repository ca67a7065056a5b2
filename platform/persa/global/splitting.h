// Which column of a box to split, and where.
#pragma once

#include "platform/persa/global/relaxation.h"
#include "platform/persa/local/branch_prices.h"

namespace persa {

struct SPLIT {
  int column = -1;          // none: nothing is left that a split could mend
  double low = 0, high = 0; // the upper end of the lower part, the lower end of the upper one
  // What each part's bound is expected to rise by, for each unit of the column's price there.
  double hopeBelow = 0, hopeAbove = 0;
  bool isFraction = false; // of a column that has to be whole
};

class SPLITTER {
public:
  // All must outlive the splitter. `strategy` is one of the values of PAR_BOXSPLITTING.
  SPLITTER(const SIMPLEPROBLEM& simple, const BOUNDS& root, int strategy, double narrowest);

  // After the relaxation has been solved for the box. No bound above `enough` matters.
  SPLIT choose(const BOUNDS& box, RELAXATION& relaxation, double enough);
  // Of the integers that aren't settled the one with most values, though x is whole.
  SPLIT chooseWhole(const BOUNDS& box, const std::vector<double>& x) const;
  // What the bound of one of the parts has risen by.
  void learn(const SPLIT& split, bool isAbove, double gain);

private:
  SPLIT chooseFraction(const BOUNDS& box, RELAXATION& relaxation, double enough);
  std::vector<double> scores(const BOUNDS& box, const RELAXATION& relaxation, bool isPriced) const;
  double point(INTERVAL range, double x) const;
  SPLIT at(int column, INTERVAL range, double x) const;

  const SIMPLEPROBLEM& simple;
  const BOUNDS& root;
  const int strategy;
  const double narrowest;
  BRANCHPRICES fractions, ranges; // for each unit of hope
};

} // namespace persa
