// The numeric functions of the modelling language: one row for each, which whoever runs compiled code or
// scalar instruction lists looks up, so that a function gives the same value wherever it is computed.
#pragma once

#include <string_view>

// The engine's infinity and its logarithm.
inline constexpr double NUMERICINF = 1e307;
inline constexpr double NUMERICLOGINF = 706.893623549172;

// Computes a function of the values argument[0] to argument[count - 1], in source order. Not-a-number is the
// answer outside the function's domain; no routine throws or keeps state.
using NUMERICROUTINE = double (*)(const double* argument, int count);

// What solvers have to know of a function besides its value, one bit each. 0 is always safe.
enum FUNCTIONTRAIT : unsigned {
  HASVALUES = 1,  // for all arguments
  WHOLE = 2,      // it has only whole values
  KEEPSWHOLE = 4, // of whole arguments
  STEPS = 8,      // it changes by jumps alone
  JUMPS = 16,     // it may jump, and change between jumps
  CHOOSES = 32,   // its value is that of one argument; the others don't matter then
  WAVES = 64,     // it goes up and down for ever
};

struct NUMERICFUNCTION {
  std::string_view name;           // OP_... in compiled code
  int arguments;                   // -1: counted by the word behind the opcode
  int scalar;                      // in scalar instruction lists (SC_...); 0 = none
  unsigned traits;                 // of FUNCTIONTRAIT
  NUMERICROUTINE routine;          // for statements that compute
  NUMERICROUTINE search = nullptr; // for searches of a root or an optimum, which go on where a statement
                                   // fails: densities next to 0 have logarithms, too
  int distribution = 0; // code of the distribution whose parameters are checked (distributions.h); 0 = none
  int kind = 0;         // DIST_DENSITY, DIST_CUMULATIVE or DIST_INVERSE
};

// The row of a name or an opcode, null when it is no numeric function. Operators count as functions. Some
// scalar opcodes serve two functions (Poisson, hypergeometric): then the row is the one that is continuous
// between whole numbers.
const NUMERICFUNCTION* FUNCTIONBYNAME(std::string_view name);
const NUMERICFUNCTION* FUNCTIONBYSCALAR(int scalar);

// Whether a function has one of these traits; one that is no numeric function has none.
inline bool HASTRAIT(int scalar, unsigned traits) {
  const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(scalar);
  return function && function->traits & traits;
}

// Evaluators may compute the commonest themselves, but must agree with these.
double DIVIDE(double a, double b); // not-a-number where the quotient leaves the range
double POWER(double a, double b);  // negative bases take whole exponents; results too small are 0
