// Clp asks nobody while it makes a problem smaller, which takes seconds where there are a million rows. As
// long as one of these lives, its steps on this thread do nothing once the model must stop.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

class STOPPABLEPRESOLVE {
public:
  explicit STOPPABLEPRESOLVE(MODEL& model);
  ~STOPPABLEPRESOLVE();
  STOPPABLEPRESOLVE(const STOPPABLEPRESOLVE&) = delete;

private:
  MODEL* const before;
};

} // namespace persa
