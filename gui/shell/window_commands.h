// The commands that belong to no single document.
#pragma once

#include "gui/shell/commands.h"

CommandState windowCommandState(Command command);
void performWindowCommand(Command command);
