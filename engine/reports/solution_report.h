// The standard listing of a solution: a table of variables, then one of rows.
#pragma once

#include <string_view>

#include "engine/core/state.h"

// `all` false lists only variables that are not zero and rows without slack. The pattern's words choose
// names, each with one * at the most; empty or "*" means all. With a heading the columns stand without names.
// QUIET says nothing about a missing or outdated solution. That of a run which is still going on belongs to
// what the run has read, whoever may have written into its files since.
enum REPORTMESSAGES { QUIET, OFRUN, OFSOLUTION };
void OUTSOL(ENGINESTATE& state, bool all, std::string_view heading, std::string_view pattern,
            REPORTMESSAGES messages);

// Whether the solution held belongs to the model text as it is now.
bool TSTOPT(ENGINESTATE& state);
