// The generated model's columns and constraints, as the solver library counts them, in terms of the engine.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

// Names of columns and constraints in a form that compiles, all different: X( A) becomes X_A, unless a
// variable of that name comes first or the name would be too long to be read back; then a number takes its
// place.
class GENERATEDNAMES {
public:
  GENERATEDNAMES(WORKSPACE& work, const ENGINESTATE& state);
  const std::string& column(int j) const { return columns[j]; }
  const std::string& constraint(int i) const { return rows[i + 1]; } // -1: the objective

private:
  std::vector<std::string> columns, rows;
};
