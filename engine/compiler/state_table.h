// The grammar of the modelling language: the states of the compiler, and for each the tokens that may come
// next and the states that they lead to.
#pragma once

#include <algorithm>

#include "engine/compiler/reader.h"
#include "engine/compiler/token_table.h"

enum COMPILERSTATE : short {
  ST_NONE = 0,
#define STATE(number, constant, action, kind) ST_##constant = number,
#include "engine/compiler/state_table.inc"
#undef STATE
};
inline constexpr int NCOMPILERSTATES = std::max({
#define STATE(number, constant, action, kind) number,
#include "engine/compiler/state_table.inc"
#undef STATE
});

enum class STATEKIND {
  PLAIN,
  OPENSROW,   // its token opens a row or a statement of CALC, and so is preceded by BEGROW
  MEMBERNEXT, // members of sets may be named next, which may begin with a digit
};

// The tokens that a state admits, in the form that the scanner takes.
const CANDIDATES& TOKENSOFSTATE(int compilerstate);
