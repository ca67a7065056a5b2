// How low expressions can get over the points that some rows admit.
#pragma once

#include "platform/persa/linear/clp_model.h"

namespace persa {

class REACH {
public:
  // Rows of type N admit everything.
  REACH(MODEL& model, PROBLEM certain);

  // Adds a row: a sum of terms is at most so much.
  void limit(const LARGELIST<double>& coefficient, double sign, double most);

  // The columns, with what the rows leave of their bounds.
  const PROBLEM& columns() const { return box; }

  // The least value of factor x a linear row without its constant; -INFINITE where there is no end, INFINITE
  // where no point is left.
  double least(const MATRIX& rows, int row, double factor);
  // The same for sense x objective of a problem over these columns, or something below that.
  double least(const PROBLEM& objective) const;

private:
  PROBLEM box;
  bool isEmpty = false;
  ClpSimplex clp;
};

} // namespace persa
