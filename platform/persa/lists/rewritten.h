// A problem written in another way that is easier to solve, and the way back.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

class REWRITTEN {
public:
  virtual ~REWRITTEN() = default;

  // None where the problem is best as it stands.
  std::optional<PROBLEM> problem;
  std::vector<double> start; // where searches begin; empty: where the model says
  double objectiveUnit = 1;

  // Takes a point of the new problem back to the old one.
  virtual void restore(std::vector<double>& x, double& objective) = 0;
  // The same for all that a solve has found, but for what can be measured at the point.
  virtual void restore(RESULT& result) = 0;
};

} // namespace persa
