// The distributions with parameters that the random variables of a stochastic model can follow.
#pragma once

#include <string>

struct DISTRIBUTIONROW {
  int distribution; // DISTRIBUTIONCODE of platform/numerics, the kind of an SPDISTRIBUTION
  int opcode;       // that declares it
  const char* name; // in reports

  std::string function() const; // that declares it, with its "("
};

// null: there is none.
const DISTRIBUTIONROW* FINDDISTRIBUTION(int distribution);
const DISTRIBUTIONROW* DISTRIBUTIONBYOPCODE(int opcode);

// The first parameter that a declaration may not have, from 0, or -1.
int BADPARAMETER(int distribution, const double* parameter);
