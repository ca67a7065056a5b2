// The model text that the engine holds: lines 1 to NLINES, their characters one behind another in a block of
// the work area, without line ends.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// Makes a text the model text. A text equal to the one held changes nothing, so what was compiled stays.
// Lines end with a carriage return, a line feed or both.
void LOADMODEL(WORKSPACE& work, ENGINESTATE& state, std::string_view text);
bool SAMEMODELTEXT(WORKSPACE& work, const ENGINESTATE& state, std::string_view text);

std::string MODELLINE(WORKSPACE& work, const ENGINESTATE& state, int line);
// Appends a line with CR and LF to `buffer`; nothing of a hidden model and outside 1 to NLINES.
void GTLINE(WORKSPACE& work, const ENGINESTATE& state, int line, std::string& buffer);
// Copies all characters of the model text; without a text, or when memory is short, length is 0 and the
// copy's block is released.
void COPYTEXTLIST(WORKSPACE& work, ENGINESTATE& state, BLOCK<char>& copy, int& length);
// 0 when there is a model text, else -1, after message 5 when `report` is set.
int CHKMODELTEXT(WORKSPACE& work, ENGINESTATE& state, bool report);

void DELETELINES(WORKSPACE& work, ENGINESTATE& state, int first, int last);
// Puts a text in the place of a line; false when there is no room, and nothing has changed.
bool REPLACELINE(WORKSPACE& work, ENGINESTATE& state, int line, std::string_view text);
