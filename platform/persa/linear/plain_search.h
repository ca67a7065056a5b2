// Branch and bound by Clp alone. It is slow, and right also where small coefficients next to the tolerances
// lead Cbc astray.
#pragma once

#include "platform/persa/linear/clp_model.h"

#include <functional>

namespace persa {

class PLAINSEARCH {
public:
  // `relaxation` is a minimum, `integers` are its whole columns. What differs from a whole number by less
  // than the tolerance is tried as one.
  PLAINSEARCH(MODEL& model, const ClpSimplex& relaxation, std::vector<int> integers, double tolerance);

  // The value of a point with its integers rounded, INFINITE where there is none.
  std::function<double(const double* x)> tryPoint;
  double cutoff = INFINITE; // of what is looked for
  double iterations = 0;
  bool isSure = true; // nothing contradicts what was found so far

  // Whether it came to its end: then tryPoint was given the best point.
  bool run(double mostIterations);

private:
  struct STEP {
    size_t depth;
    int column;
    double lower, upper;
  };

  void enter(const STEP& step);
  bool solve();
  bool isHopeless(double value) const;
  int mostBroken(double least) const;
  void branch(int column);
  void setApart(int column);

  MODEL& model;
  ClpSimplex clp;
  const std::vector<int> integers;
  const double tolerance;
  std::vector<STEP> open, path; // path: with the bounds as they were before
};

} // namespace persa
