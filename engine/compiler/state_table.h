// The grammar of the modelling language: for each state of the compiler the tokens that may come next and the
// states that they lead to. A state bears the name of the token or construct that has just been read.
#pragma once

#include "engine/compiler/reader.h"
#include "engine/compiler/token_table.h"

enum COMPILERSTATE : short {
  ST_NONE = 0,
  ST_STATEMENT = 1,  // ";", the end of a statement
  ST_SIGN = 2,       // sign or #NOT# before an operand
  ST_OPERAND = 3,    // number, name or text
  ST_OPERATOR = 4,   // operator between two operands
  ST_OBJECTIVE = 5,  // MAX= or MIN=
  ST_RELATION = 6,   // <=, = or >=
  ST_CALL = 7,       // "(" or a function
  ST_LOOP = 8,       // @SUM( and its kin
  ST_LOOPSET = 9,    // the set that a loop runs over
  ST_INDEXOPEN = 10, // "(" of its index list
  ST_INDEXNAME = 11, // an index
  ST_INDEXCOMMA = 12,
  ST_INDEXCLOSE = 13,
  ST_COLON = 14,     // ":" behind a loop head or a condition
  ST_END = 15,       // END
  ST_SUBSCRIPT = 16, // "(" behind a name
  ST_COMMA = 17,     // "," between arguments
  ST_CLOSE = 18,     // ")"
  ST_FOR = 19,       // @FOR(
  ST_CONDITION = 20, // "|" in a loop head
  ST_ROWOPEN = 21,   // "[" of a row's name
  ST_ROWNAME = 22,
  ST_ROWCLOSE = 23,
  ST_SIZE = 24,     // @SIZE(
  ST_DATA = 25,     // DATA: or INIT:
  ST_TARGET = 26,   // a name that gets values
  ST_ENDDATA = 27,  // ENDDATA or ENDINIT
  ST_VALUES = 28,   // "=" before values
  ST_VALUE = 30,    // a number among them
  ST_VALUEASK = 31, // "?"
  ST_VALUECOMMA = 32,
  ST_TITLE = 33,      // TITLE
  ST_ENDVALUES = 34,  // ";"
  ST_SETS = 35,       // SETS:
  ST_SET = 36,        // the name of a new set
  ST_PARENTOPEN = 37, // "(" of its parents
  ST_PARENT = 38,
  ST_PARENTCOMMA = 39,
  ST_PARENTCLOSE = 40,
  ST_ATTRIBUTES = 41, // ":" before its attributes
  ST_ATTRIBUTE = 42,
  ST_ATTRIBUTECOMMA = 43,
  ST_ENDSET = 44,  // ";" behind a set
  ST_MEMBERS = 45, // "/" before the members of a primitive set
  ST_MEMBER = 46,
  ST_MEMBERCOMMA = 47,
  ST_TUPLES = 49, // "/" before the members of a derived set
  ST_TUPLE = 50,  // a part of one
  ST_TUPLECOMMA = 51,
  ST_ENDMEMBERS = 52,   // "/" behind members
  ST_ENDSETS = 55,      // ENDSETS
  ST_SETCONDITION = 56, // "|" in a set declaration
  ST_POSITION = 57,     // "&"
  ST_VALUESIGN = 58,    // sign of a value
  ST_INSET = 59,        // @IN( or @INSERT(
  ST_TITLETEXT = 60,    // the title
  ST_WARN = 61,         // @WARN(
  ST_MEMBERLINK = 62,   // link that gives a set's members
  ST_OUTLINK = 63,      // link that an output statement begins with
  ST_OUTARGUMENT = 64,
  ST_OUTCOMMA = 65,
  ST_OUTCLOSE = 66,
  ST_ENDOUTPUT = 67, // ";" behind an output statement
  ST_ITEMS = 68,     // "=" before what it writes
  ST_ITEM = 69,      // a name among that
  ST_ITEMCOMMA = 70,
  ST_MODIFIER = 71, // @DUAL( and its kin before a name
  ST_INLINK = 72,   // link that gives values
  ST_INARGUMENT = 73,
  ST_INCOMMA = 74,
  ST_INCLOSE = 75,
  ST_TARGETCOMMA = 76,
  ST_MODIFIERCLOSE = 78,
  ST_STATUSITEM = 79,   // @STATUS() and its kin as an output
  ST_INDEXFN = 80,      // @INDEX(
  ST_INDEXFNFIRST = 81, // its set or member
  ST_INDEXFNCOMMA = 82,
  ST_INDEXFNNAME = 83, // a part of a member
  ST_VALUENAME = 85,   // a member among values
  ST_TEXTITEM = 86,    // a text as an output
  ST_MEMBERRANGE = 87, // ".." between members
  ST_MEMBERLAST = 88,
  ST_QRAND = 89, // @QRAND(
  ST_QRANDCLOSE = 90,
  ST_QRANDSEED = 91,  // a number
  ST_QRANDNAME = 92,  // a variable
  ST_INPUTDONE = 94,  // a link or @QRAND has given the values
  ST_ENDINPUT = 95,   // the ";" behind it
  ST_VALUERANGE = 96, // ".." between members as values
  ST_VALUELAST = 97,
  ST_CALC = 99,     // CALC:
  ST_ENDCALC = 100, // ENDCALC
  ST_TABLE = 101,   // @TABLE(
  ST_TABLENAME = 102,
  ST_TABLECOMMA = 103,
  ST_TABLENUMBER = 104,
  ST_COMMAND = 105,     // @SOLVE( and its kin
  ST_ELSE = 106,        // @ELSE
  ST_COMMANDNAME = 108, // a submodel
  ST_COMMANDCLOSE = 109,
  ST_SUBMODEL = 110,    // SUBMODEL
  ST_ENDSUBMODEL = 111, // ENDSUBMODEL
  ST_SUBMODELNAME = 112,
  ST_WHILE = 113,   // @WHILE(
  ST_SETTING = 116, // @SET( and its kin, charts
  ST_EXPORT = 117,  // @SMPS( and @SMPI(
  ST_TEXT = 118,    // a quoted text as an operand
  ST_BREAK = 122,   // @BREAK
  ST_COMMANDCOMMA = 123,
  ST_IFC = 125,   // @IFC(
  ST_BEGIN = 126, // the start of the model text
  ST_MODEL = 127, // MODEL
  ST_MODELNAME = 128,
  ST_MODELCOLON = 129,
  ST_RANK = 130, // @RANK(
  ST_RANKNAME = 131,
  ST_RANKCOMMA = 132,
  ST_RANKCLOSE = 133,
  ST_CALCINLINK = 134,  // link behind "=" in CALC
  ST_CALCOUTLINK = 135, // link that a CALC statement begins with
  ST_POINTERSET = 136,  // @POINTER( that gives a set's members
  ST_POINTERNUMBER = 137,
  ST_POINTERCLOSE = 138,
  ST_GENSCENE = 139,     // @GENSCENE(
  ST_SPDISTTABLE = 140,  // @SPDISTTABLE(
  ST_OMITCOMMA = 141,    // "," behind an argument left out
  ST_OMITCLOSE = 142,    // ")" behind one
  ST_PROCEDURE = 143,    // PROCEDURE
  ST_ENDPROCEDURE = 144, // ENDPROCEDURE
  ST_PROCNAME = 145,
  ST_POSD = 146, // @POSD(
  ST_POSDNAME = 147,
  ST_POSDCLOSE = 148,
  ST_ENDPOSD = 149, // the ";" behind it
};
inline constexpr int NCOMPILERSTATES = 149;

// The tokens that a state admits, in the form that the scanner takes.
const CANDIDATES& TOKENSOFSTATE(int compilerstate);
