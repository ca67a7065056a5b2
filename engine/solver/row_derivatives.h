// How much a row's value changes with each of its variables.
#pragma once

#include "engine/scalarisation/row_scalariser.h"

class ROWDERIVATIVES {
public:
  ROWDERIVATIVES(ENGINESTATE& state) : state(state), scalariser(state) { scalariser.KEEPSVARIABLES = true; }

  struct TERM {
    int variable;
    double derivative;
  };
  // At the variables' current values, also for those that generation has fixed. A variable comes as often as
  // the row names it: its terms add up. False: the row can't be computed there.
  [[nodiscard]] bool find(int row);
  std::vector<TERM> terms; // of the last row

private:
  // A value of the row's list, computed from others.
  struct VALUE {
    int opcode, variable;
    int first, count; // in `arguments`
    double value, derivative;
  };

  [[nodiscard]] bool compute();
  double call(int opcode, const double* x, int count);
  double slope(const VALUE& value, int argument);

  ENGINESTATE& state;
  ROWSCALARISER scalariser;
  SCALARLISTS lists;
  std::vector<VALUE> values;
  std::vector<int> arguments, stack; // numbers of values
  std::vector<double> x;
};
