// Names for the columns and rows of a model that the solver library holds, as its text needs them: valid in
// the modelling language and all different. A name that is valid already stays as it is.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/numbering.h"

struct MODELNAMES {
  std::vector<std::string> columns, rows; // the objective is the first row; an empty name: no label
  std::vector<std::string> randoms;       // random variables of the generated model
  int changedcolumns = 0, changedrows = 0;

  const std::string& column(int j) const { return columns[j]; }
  const std::string& random(int r) const { return randoms[r]; }
  const std::string& constraint(int i) const { return rows[i + 1]; } // or OBJECTIVE
};

// X( 1, B) becomes X_1_B.
std::string MAKEVALIDNAME(std::string_view name);

// Names of the generated model.
MODELNAMES GENERATEDNAMES(const ENGINESTATE& state);
// Names that the library's model has from a file, from LOADNAMES or from a model that it was derived from.
// With the option RCMPSN they are numbers: C01, R01.
MODELNAMES LIBRARYNAMES(const ENGINESTATE& state, int columns, int constraints);
