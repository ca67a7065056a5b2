// The command processor: reads command lines, finds their words in CMDTABLE and runs them until QUIT.
#pragma once

#include <string>

#include "engine/core/state.h"

void COMMND(WORKSPACE& work, ENGINESTATE& state, void* context);

// Mode 1 stores user id and password for databases, any other mode hands them out.
void DBUSER(ENGINESTATE& state, int mode, std::string& user, std::string& password);
