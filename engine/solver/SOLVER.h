// The one entry of every run: solve, generate, display, export, transform. Brings the compiled and generated
// model up to date, then does what the mode asks.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

// The modes that are not for programs around the engine.
enum SOLVERMODE {
  RUN_EXPORTMPS = 3,      // SMPS
  RUN_GENERATEONLY = 5,   // the same; fixed variables may break their bounds
  RUN_EXPORTMPI = 7,      // SMPI, SLPF
  RUN_SUBSOLVE = 8,       // @SOLVE
  RUN_SUBDISPLAY = 9,     // @GEN
  RUN_SUBPICTURE = 10,    // @PIC
  RUN_SUBEXPORTMPI = 11,  // @SMPI
  RUN_NOCOMPILE = 13,     // generation of the compiled model
  RUN_SUBDETEQ = 15,      // @GENXDET
  RUN_SUBDUAL = 17,       // @GENDUAL
  RUN_SUBEXPORTMPS = 18,  // @SMPS
  RUN_SCENARIO = 19,      // SCENE
  RUN_SUBSCENARIO = 20,   // @GENSCENE
  RUN_SUBSTATISTICS = 21, // @STATS
  RUN_SUBDEBUG = 28       // @DEBUG
};

struct RUNREQUEST {
  int mode = RUN_SOLVE;
  std::vector<int> submodels = {}; // for the modes that work on submodels; none: the whole model
  std::string file = {};           // that an export writes
  int scenario = 0;                // that is shown
  int blocks = 4;                  // wanted in a picture
  bool replaces = false;           // a derived model takes the place of the text
  bool outline = false;            // build the object view anew at the end
  bool asks = true;                // for values that the text leaves open
  bool clock = true;               // the run's time begins now
};

// Whether the model can be shown or exported without being generated anew.
bool STANDSGENERATED(ENGINESTATE& state);

// The answer is whether the model could be generated.
[[nodiscard]] bool SOLVER(ENGINESTATE& state, const RUNREQUEST& request);

// The whole summary and solution report of the solution held, however terse the output is set.
void ENDRUN(ENGINESTATE& state);
