// Lines typed at a terminal: arrow keys move and call back earlier lines. Scripts, pipes and passwords pass
// by.
#pragma once

#include "console/frontend.h"

extern const LINESOURCE LINEEDITOR;
