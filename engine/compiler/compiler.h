// The compiler of the modelling language: a state machine over the tokens of the model text that fills the
// tables of sets, attributes and variables and writes instruction words in postfix order.
//
// COMPILE goes through the whole text. It calls COMPILER for one unit after the other: a statement of the
// model section, or a whole SETS, DATA, INIT or CALC section or procedure. COMPILER reads a token that its
// state admits, goes to the state that the token leads to, and runs that state's action.
#pragma once

#include <algorithm>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/compiler/reader.h"
#include "engine/compiler/section_records.h"
#include "engine/compiler/state_table.h"
#include "engine/core/codes.h"
#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// An entry of the operator stack. An open function takes two: below, the counter of its arguments, on top its
// token. @IN( and @INSERT( have the number of their set below the counter.
enum OPERATORKIND { OPK_TOKEN = 0, OPK_SET = 1, OPK_ATTRIBUTE = 2, OPK_ROW = 3, OPK_WHOLE = 4 };
struct OPERATORENTRY {
  int code;
  OPERATORKIND kind;
  int line = 0; // of an operator
};

// An open set loop or @WHILE(.
struct OPENLOOP {
  int set = 0;              // it runs over this one; 0 for @WHILE(
  int headset = 0;          // as written in the head; another one when the loop was split
  int position = 0;         // of its GETNEXT's operand, or of its condition for @WHILE(
  int nindices = 0;         // index variables in scope before it
  int nslots = 0;           // index slots before it
  int nreused = 0;          // index names of it that were in scope already
  int splitlevels = 1;      // loops that its head opened, on the last of them
  bool open = true;         // its ":" is still to come
  bool conditioned = false; // "|" was read
  int skip = 0;             // position of a jump that passes over the condition, 0 = none
  int exit = 0;             // position of the jump out of a @WHILE(
  int parendepth = 0;       // when it was opened
  std::vector<int> breaks;  // positions of @BREAK jumps
};

// An open @IFC(.
struct OPENIF {
  int phase = 1; // 1 condition, 2 statements, 3 statements behind @ELSE
  int patch = 0; // position of the jump still to fill
  int parendepth = 0;
};

// The @INDEX( being read: its arguments are names and texts, so there is only one at a time.
struct OPENINDEXFN {
  int set = 0; // 0: a member of any primitive set
  int dimension = 1;
  int nparts = 0;
};

// An output statement: a link, "=", and what is written through it.
struct OUTPUTSTATEMENT {
  std::vector<std::string> arguments; // of the link; in CALC they are expressions
  int opcode = 0;                     // of the link, in CALC, until it is written
  std::vector<int> objects, items;    // what is written, and its codes ITEM_...
  int modifier = 0;                   // of the next name: 1 @DUAL, 2 @RANGEU, 3 @RANGED
  int start = 0;                      // NUMINS before it
  int tableset = 0, tableplace = 0;   // @TABLE: a set and the place of its attribute, 0 = the set itself
  std::vector<int> tableorder;        // the indices named, by their places
  int tableacross = -1;               // how many of them go across
};

// The working record of one COMPILER call; the actions share it and nothing of it outlives the call.
struct COMPILERREC {
  // The token read, and what it holds. An action may set another state to go on from.
  COMPILERSTATE STATE = ST_STATEMENT, OLDSTATE = ST_STATEMENT;
  TOKENCODE TOKEN = TK_NONE, LASTTOKEN = TK_NONE;
  SCANNED scanned;

  int NERR = 0;      // message that the caller raises, or MSG_REPORTED
  bool DONE = false; // the unit is complete

  bool INCALC = false; // in a CALC section or procedure
  bool INDATA = false;
  bool ININIT = false;
  bool INSETS = false;
  bool SUBMODEL = false; // in a submodel
  int PROC = 0;          // procedure, 0 = CALC section
  bool SAFE = true;      // the expression may run on any thread

  std::vector<OPERATORENTRY> OPSTACK;
  std::vector<OPENLOOP> SETSTACK;
  std::vector<OPENIF> IFSTACK;
  std::vector<int> BRANCHES; // of each open @IF( the jump past the argument that is being read
  OPENINDEXFN INDEXFN;
  TOKENCODE COMMAND = TK_NONE; // @SOLVE( and its kin, while their names are read
  std::vector<int> NAMELIST;   // submodels or attributes of a command
  int PARENDEPTH = 0;          // open parentheses
  int OPENHEADS = 0;           // loop heads waiting for ":"
  int NARGS = 0;               // arguments of the group just closed
  int NSLOTS = 0;              // index slots handed out
  int RELKIND = ROW_NOREL;     // row kind so far
  int NTARGETS = 0;            // assignment targets, -1 = none
  int TARGET = 0;              // the last one when it is a whole attribute
  bool CANSUBSCR = false;      // "(" may follow
  bool STARTED = false;        // the statement has written its first words
  int LASTWORD = -1024;        // last opcode written
  int STARTINS = 0;            // NUMINS at the start of the call

  const DATALINK* OUTLINK = nullptr; // of an output statement
  int NLINKARGS = 0;                 // its arguments
  OUTPUTSTATEMENT OUTPUT;

  SETDECLARATION SETDECL; // of a SETS section
  DATASTATEMENT DATASTMT; // of a DATA or INIT section
};

// Compiles one unit from the given state on; the answer is 0 or a message. `section`: it was a CALC section
// (`proc` 0) or procedure `proc`. `safe`: it may run on any thread.
FAILURE COMPILER(ENGINESTATE& state, int& compilerstate, int& errpos, bool& section, int& proc,
                 bool& submodel, bool& safe);

// Compiles the model text. False when it failed, which has been reported.
[[nodiscard]] bool COMPILE(ENGINESTATE& state);

// What the actions of the states share.

using ACTION = void(ENGINESTATE& state, COMPILERREC& rec);

// Ends the call with a message, 0 for none; the first one counts.
inline void fail(COMPILERREC& rec, int message) {
  if (rec.NERR == 0) rec.NERR = message;
}

// Appends an instruction: an opcode, which becomes LASTWORD unless it is a mark, and its operands.
void writeInstruction(ENGINESTATE& state, COMPILERREC& rec, int opcode,
                      std::initializer_list<int> operands = {});
void writeInstruction(ENGINESTATE& state, COMPILERREC& rec, int opcode, std::span<const int> operands);
void writeNumber(ENGINESTATE& state, COMPILERREC& rec, double value);
void writeText(ENGINESTATE& state, COMPILERREC& rec, std::string_view text);
void writeLineMark(ENGINESTATE& state, COMPILERREC& rec);

// Drops what was written behind `start` when it is nothing but marks.
void dropLooseMarks(ENGINESTATE& state, int start);

// Writes out the pending operators down to the innermost open function or reference.
void reduceOperators(ENGINESTATE& state, COMPILERREC& rec);

// The token of the innermost open function, TK_NONE when there is none.
int openFunction(const COMPILERREC& rec);

// Ends the row or assignment that has been read, if there is one: moves its right side to the left and writes
// its kind.
void completeStatement(ENGINESTATE& state, COMPILERREC& rec);

// In CALC: the same if the text goes on with the ")" of the block around it.
bool endBeforeClose(ENGINESTATE& state, COMPILERREC& rec);

// Ends the call when nothing is left open.
ACTION endUnit;

// Makes room in a block that grows element by element; false: no memory.
template <class T>
[[nodiscard]] bool makeRoom(ENGINESTATE& state, BLOCK<T>& block, int64_t needed) {
  int64_t size = elements(state, block).size();
  return size >= needed || SIZEBLK(state, block, std::max<int64_t>({2 * size, needed, 16}));
}

// Enters the name of a constraint whose indices, those of the loops around it, run over these sets: its
// number, 0 without memory.
[[nodiscard]] int newRowName(ENGINESTATE& state, std::string_view name, INDEXSETS sets);

INDEXSETS indexSets(const ENGINESTATE& state, int set);

// Notes that the submodel being compiled uses a set, or the main model outside submodels. False: no memory.
[[nodiscard]] bool MARKSETUSED(ENGINESTATE& state, int set, bool submodel);
