// What the commands do. One without a row is greyed. The document in front may do it in its own way
// (Document::perform).
#pragma once

#include <functional>
#include <map>

#include "gui/basics/commands.h"

extern const std::map<Command, std::function<void()>> ACTIONS;
