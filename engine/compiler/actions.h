// Actions of the compiler's states, which run when a state is entered, and what they share.
#pragma once

#include "engine/compiler/compiler.h"

#define STATE(number, constant, action, kind) ACTION action;
#include "engine/compiler/state_table.inc"
#undef STATE

// Whether the place is one for a statement, not one within an expression or a condition.
bool standsAlone(const COMPILERREC& rec);

// A function begins: what the statement begins with is no list of targets.
void endTargets(COMPILERREC& rec);

// Completes the function or subscripted name that ")" has closed, or the block or set loop.
void completeFunction(ENGINESTATE& state, COMPILERREC& rec, OPERATORENTRY opener);
void completeLoop(ENGINESTATE& state, COMPILERREC& rec, int token);

// Begins the next argument of an @IF with OP_THEN or OP_ELSE; 0 ends the last one.
void markBranch(ENGINESTATE& state, COMPILERREC& rec, int opcode = 0);

// The link whose token has been read; fails when the program around the engine has no such link.
const DATALINK* linkOf(const ENGINESTATE& state, COMPILERREC& rec);
// Whether it takes the results of @WRITE and @WRITEFOR, and so many columns of them.
void checkResultsLink(COMPILERREC& rec);
void checkResultColumns(COMPILERREC& rec);
// In CALC: writes the link with the items read so far.
ACTION writeOutputLink;
