// Model files of other programs, read and written by the solver library.
#pragma once

#include <string>

#include "engine/core/state.h"

enum MODELFILEKIND { FILE_MPS = 1, FILE_MPI, FILE_LP };

// Reads a file and makes it the model text. 0 done; otherwise a message has been raised and the old text is
// still there: 1 no library model, 3 the file is not valid, 4 it can't be opened, 2, 5 and 6 as MODELTOTEXT
// answers.
[[nodiscard]] int LOADMPFILE(ENGINESTATE& state, const std::string& name, int kind);

// The commands that read one: asks for its name.
void READMODELFILECMD(ENGINESTATE& state, int kind);

// Writes the generated model: an MPS or MPI file, and of a stochastic model four files, of which the one that
// is named lists the others. What goes wrong has been reported.
void WRITEMODELFILE(ENGINESTATE& state, const std::string& name, int kind);
// Whether a file can be written; if not, that has been reported.
[[nodiscard]] bool CANWRITEMODELFILE(ENGINESTATE& state, const std::string& name);
