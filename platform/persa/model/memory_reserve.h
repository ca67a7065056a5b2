// Room for a solver to end in order when memory runs out: its libraries don't survive an exception.
#pragma once

#include "platform/persa/model/model.h"

#include <memory>

namespace persa {

// Sets memory aside for as long as it lives; throws where there is not even so much. When `new` finds none on
// this thread, the reserve is given to it and model.stopCode becomes ERR_MEMORY, so that the work ends soon.
class MEMORYRESERVE {
public:
  explicit MEMORYRESERVE(MODEL& model);
  ~MEMORYRESERVE();
  MEMORYRESERVE(const MEMORYRESERVE&) = delete;

  // False: it was needed already.
  bool release();

private:
  MODEL& model;
  std::unique_ptr<char[]> memory;
  MEMORYRESERVE* outer; // of a solve whose callback started this one
};

// Before the linear algebra under the solvers is used. It takes much memory once and for all, and asks for it
// for ever when there is none; so this asks first. False: there is none.
bool beginAlgebra();

} // namespace persa
