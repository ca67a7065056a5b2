// The engine's fixed codes: kinds, states, tags, statuses and markers that several subsystems share.
// Opcodes stand in engine/executors/opcodes.h, message numbers with their texts.
#pragma once

#include "engine/core/talmo_numbers.h" // codes that programs around the engine know, too

// Set kind (SETKIND): test < 0.
inline constexpr int SET_STORED = 0; // tuples in SETMEMBERS: listed, conditioned, or over such a parent
inline constexpr int SET_OPEN = -1;  // primitive set, or derived set not yet resolved
inline constexpr int SET_ALL = -3;   // resolved: all combinations of the parents, nothing stored

// Name kind (FINDNAMEINDEX): searched in the order 1 3 4 5 2 6 to 11. These are the ones that only the engine
// asks for.
inline constexpr int NAME_INDEX = 3;    // index variable in scope
inline constexpr int NAME_SUBMODEL = 6; // submodel
inline constexpr int NAME_SOSSET = 7;   // SOS or cardinality set
inline constexpr int NAME_DIST = 8;     // distribution
inline constexpr int NAME_ASSIGN = 9;   // distribution bound to a variable
inline constexpr int NAME_CHANCE = 10;  // chance-constraint set
inline constexpr int NAME_PROC = 11;    // procedure

// Tag of a value-stack entry: AUX1 holds the number, AUX2 the number of a stored error it depends on.
inline constexpr int TAG_NUMBER = -16000; // number
inline constexpr int TAG_TEXT = -16001;   // text
inline constexpr int TAG_ROW = -16002;    // one row
inline constexpr int TAG_VAR = -16003;    // one variable
inline constexpr int TAG_UNFIXED =
    -16004;                             // number that depends on an unfixed variable; never in a section run
inline constexpr int TAG_ATTR = -16005; // whole attribute
inline constexpr int TAG_SET = -16006;  // whole set
inline constexpr int TAG_ROWNAME = -16007;  // whole named constraint
inline constexpr int TAG_SUBMODEL = -16008; // submodel
inline constexpr int TAG_OMITTED = -16009;  // omitted argument
inline constexpr int TAG_PROC = -16010;     // procedure
inline constexpr int TAG_ERROR = -100;      // no value: error or missing element

// Variable state (VARSTATE): below 4: unknown; 4 or more: a constant.
inline constexpr int VS_OPEN = 0; // decision variable
inline constexpr int VS_FREE = 1; // the same, declared free
inline constexpr int VS_FIXED =
    4; // fixed by the analyser; reset to 0, and VARLEVEL with it, at each generation
inline constexpr int VS_ASK = 5;  // "?" in DATA, asked for
inline constexpr int VS_DATA = 6; // given by DATA or CALC

// Whether a variable that is no data has a value (VARANSWER): from ANSWER_UNUSED on.
enum ANSWER : char {
  ANSWER_NONE,   // nothing has given it one
  ANSWER_LOST,   // the last solve that has it has found no solution
  ANSWER_MISSED, // likewise, where it can be done without
  ANSWER_UNUSED, // 0, or the bound next to it: the solves that name it can do without it
  ANSWER_FOUND
};
constexpr bool ISANSWER(char answer) {
  return answer >= ANSWER_UNUSED;
}

// Why a name has no value, in place of an expression's number in message 63.
inline constexpr int VALUE_UNGIVEN = -1;  // nothing has given it one
inline constexpr int VALUE_UNSOLVED = -2; // a solve has found no solution

// Row kind (NRTYPE, ENDROW): objective sense = kind / 2.
inline constexpr int ROW_LE = 1;      // <=
inline constexpr int ROW_EQ = 0;      // =
inline constexpr int ROW_GE = -1;     // >=
inline constexpr int ROW_MAX = 2;     // MAX=
inline constexpr int ROW_MIN = -2;    // MIN=
inline constexpr int ROW_DECL = 3;    // declaration, no row
inline constexpr int ROW_STMT = 4;    // other statement, no row
inline constexpr int ROW_NOREL = -16; // no relation read yet

// Solution status (SOLSTATUS): QS_... The library's 2 and 7 are folded into 1, 13 and 14 into 12.

// Host (HOSTMODE), and what it can do.
inline constexpr int HOST_PROGRAM = 11; // program that calls the engine
inline constexpr int HOST_CONSOLE = 12; // command-line program; TALMO sets it
inline constexpr int HOST_GUI = 13;     // window program; INIT sets it
constexpr bool showsProgress(int host) {
  return host == HOST_GUI || host == 14;
}
constexpr bool asksInDialogs(int host) {
  return host == 7 || host == 8 || showsProgress(host);
}
constexpr bool hasLinks(int host) { // @OLE and @ODBC
  return host >= 11 && host <= 14;
}
constexpr bool hasPointers(int host) { // @POINTER
  return host >= 7 && host <= 14;
}

// Stop reason (INTLATCH): the first wins.
inline constexpr int STOP_USER = 1; // message 73
inline constexpr int STOP_TIME = 2; // message 90
inline constexpr int STOP_ITER = 3; // message 109

// Kind of an SPDISTRIBUTION; any other number is the code of a distribution with parameters.
inline constexpr int DIST_ATTRIBUTES = 0; // outcomes in attributes: @SPDISTTABLE
inline constexpr int DIST_TABLE = 1;      // outcomes declared one by one: @SPTABLESHAPE

// Class of the generated model (MODELCLASS): one more when all columns are integer, two more when some are.
inline constexpr int MODEL_LINEAR = 1;
inline constexpr int MODEL_QUADRATIC = 4;
inline constexpr int MODEL_NONLINEAR = 7;
inline constexpr const char* MODELCLASSNAMES[] = {"",    "LP",    "PILP",  "MILP", "QP",     "PIQP",  "MIQP",
                                                  "NLP", "PINLP", "MINLP", "CONE", "PICONE", "MICONE"};
constexpr bool isQuadratic(int modelClass) {
  return modelClass >= MODEL_QUADRATIC && modelClass < MODEL_NONLINEAR;
}

// Unit: other units are numbers of open files.
inline constexpr int UNIT_MEMORY = -32000; // command text in memory

// Output item: add 1 for @DUAL, 2 for @RANGEU, 3 for @RANGED.
inline constexpr int ITEM_SCALAR = 0; // scalar variable
inline constexpr int ITEM_ATTR = 4;   // attribute
inline constexpr int ITEM_ROW = 8;    // named constraint
inline constexpr int ITEM_SET = 12;   // set
inline constexpr int ITEM_TEXT = 13;  // text
inline constexpr int ITEM_TABLE = -5; // a number of the layout of @TABLE

// Markers.
inline constexpr int HUGECOUNT = 2147483640; // no value, no limit; largest integer accepted; -HUGECOUNT:
                                             // index slot before its first member
inline constexpr double VARUNSET = 1.2345678806304932; // where no solver has been yet
inline constexpr double LIBINF = 1e30;       // from here on a bound or range of the library is infinite
inline constexpr char TEXTTERMINATOR = '\0'; // ends a text
inline constexpr char LINEMARK = '\0';       // opens and closes a line marker in INPUTBUF
inline constexpr int MARKERLENGTH = 6;       // between them is the line's number
inline constexpr int LONGESTTEXT = 800;      // of a line, a text operand and a name that is shown
