// The user's options, and what else is set for the solver library.
#pragma once

#include <vector>

#include "engine/core/records.h"

inline constexpr int NOPTIONS = 0
#define WHOLE(...) +1
#define REAL(...) +1
#define NONE(...) +1
#include "engine/core/options.inc"
    ;

// The options, each under its own name: `int ITRSLW = 5;` and so on.
struct USEROPTIONS {
#define WHOLE(NAME, INITIAL, ...) int NAME = INITIAL;
#define REAL(NAME, INITIAL, ...) double NAME = INITIAL;
#define NONE(NAME, INITIAL, ...) double NAME = INITIAL; // IHURDLE tells whether it counts
#include "engine/core/options.inc"
  int IHURDLE = 0; // 0: the option HURDLE is NONE
};

struct OPTIONSTATE : USEROPTIONS {
  USEROPTIONS GENERATED;           // as they were at the last generation
  int MULTISTARTS = 0;             // multistart value handed to the library
  std::vector<APIPARAM> APIPARAMS; // custom library parameters: id, type, value
  bool PARFILESEEN = false;        // the note that PERSA.PAR is read has been shown
};
