// The compiler of the modelling language: a state machine over the tokens of the model text that fills the
// tables of sets, attributes and variables and writes instruction words in postfix order.
//
// COMPILE goes through the whole text. It calls COMPILER for one unit after the other: a statement of the
// model section, or a whole SETS, DATA, INIT or CALC section or procedure. COMPILER reads a token that its
// state admits, goes to the state that the token leads to, and runs that state's action.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/compiler/section_records.h"
#include "engine/compiler/state_table.h"
#include "engine/core/codes.h"
#include "engine/core/state.h"

// An entry of the operator stack. An open function takes two: below, the counter of its arguments, on top its
// token. @IN( and @INSERT( have the number of their set below the counter.
enum OPERATORKIND { OPK_TOKEN = 0, OPK_SET = 1, OPK_ATTRIBUTE = 2, OPK_ROW = 3, OPK_WHOLE = 4 };
struct OPERATORENTRY {
  int code;
  OPERATORKIND kind;
};

// An open set loop or @WHILE(.
struct OPENLOOP {
  int set = 0;        // it runs over this one; 0 for @WHILE(
  int headset = 0;    // as written; another one when the loop was split
  int position = 0;   // of the jump word to patch at its end: behind GETNEXT, or the condition of @WHILE(
  bool open = true;   // its ":" is still to come
  int parendepth = 0; // when it was opened
  int nindices = 0;   // index variables that it brought into scope
  int nreused = 0;    // index names of it that were in scope already
  bool conditioned = false;
  int skip = 0;            // position of a jump over the condition, 0 = none
  int exit = 0;            // position of the jump out of a @WHILE(
  int splitlevels = 0;     // loops opened by the same head, on the innermost of them
  std::vector<int> breaks; // positions of @BREAK jumps
};

// An open @IFC(.
struct OPENIF {
  int phase = 1; // 1 condition, 2 statements, 3 statements behind @ELSE
  int patch = 0; // position of the jump word still to fill
  int parendepth = 0;
};

// The working record of one COMPILER call; the actions share it and nothing of it outlives the call.
struct COMPILERREC {
  // The token read, and what it holds.
  COMPILERSTATE STATE = ST_STATEMENT, OLDSTATE = ST_STATEMENT; // an action may set STATE
  TOKENCODE TOKEN = TK_NONE, LASTTOKEN = TK_NONE;
  double VALUE = 0; // of a number
  std::string TEXT; // of a name, in upper case, or of a text

  int NERR = 0;      // error code; message NERR + 10 is raised
  int ERRPOS = 0;    // place of the error in INPUTBUF
  bool DONE = false; // the unit is complete

  int MODE = 0;
  bool INCALC = false; // in a CALC section or procedure
  bool INDATA = false;
  bool ININIT = false;
  bool INSETS = false;
  bool SUBMODEL = false; // in a submodel
  int PROC = 0;          // procedure number, 0 = CALC section
  bool SAFE = true;      // the expression may run on any thread

  std::vector<OPERATORENTRY> OPSTACK;
  std::vector<OPENLOOP> SETSTACK;
  std::vector<OPENIF> IFSTACK;
  int PARENDEPTH = 0;      // open parentheses
  int OPENHEADS = 0;       // loop heads waiting for ":"
  int NARGS = 0;           // arguments of the group just closed
  int NSLOTS = 0;          // index slots handed out
  int RELKIND = ROW_NOREL; // row kind so far
  int NTARGETS = 0;        // assignment targets, -1 = none
  bool CANSUBSCR = false;  // "(" may follow
  bool STARTED = false;    // the statement's BEGROW has been written
  int LASTWORD = -1024;    // last opcode written
  int STARTINS = 0;        // NUMINS at the start of the call
  int OUTLINK = 0;         // kind of the statement's output link
  int NLINKARGS = 0;       // its arguments

  SETDECLARATION SETDECL; // of a SETS section
  DATASTATEMENT DATASTMT; // of a DATA or INIT section
};

// Compiles one unit from the given state on; the answer is an error code.
int COMPILER(WORKSPACE& work, ENGINESTATE& state, int& compilerstate, int& errpos, bool& section, int& proc,
             bool& submodel, int mode, bool& safe);

// Compiles the model text. True when it succeeded; errors have been reported.
bool COMPILE(WORKSPACE& work, ENGINESTATE& state, int mode);

// What the actions of the states are made of.

using ACTION = void (*)(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);

// Ends the call with an error code.
inline void fail(COMPILERREC& rec, int code) {
  rec.NERR = code;
}

// Appends instruction words: an opcode, which becomes LASTWORD, and its operands.
void writeInstruction(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, int opcode,
                      std::initializer_list<int> operands = {});

// Writes out the pending operators down to the innermost open function or reference.
void reduceOperators(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);

// Marks a set as used by the submodel being compiled, or by the main model; false: no memory.
bool MARKSETUSED(WORKSPACE& work, ENGINESTATE& state, int set, bool submodel);
