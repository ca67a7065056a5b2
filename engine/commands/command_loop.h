// The command processor: reads command lines, finds their words in CMDTABLE and runs them until QUIT.
#pragma once

#include <functional>
#include <string>

#include "engine/core/state.h"

// Runs until QUIT, or until an error ends it in batch mode: then the answer is false.
[[nodiscard]] bool COMMND(ENGINESTATE& state, void* context);

// Runs a command, or what a menu asks for in its place. Nothing that goes wrong there may end the session: it
// becomes a message.
void RUNGUARDED(ENGINESTATE& state, const std::function<void(ENGINESTATE&)>& command);

// Mode 1 stores user id and password for databases, any other mode hands them out.
void DBUSER(ENGINESTATE& state, int mode, std::string& user, std::string& password);
