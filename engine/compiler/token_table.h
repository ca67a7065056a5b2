// The vocabulary of the modelling language: every token with its text and what the compiler must know of it.
#pragma once

#include <array>

enum TOKENCODE : short {
  TK_NONE = 0,
#define TOKEN(number, constant, text, kind, flags) TK_##constant = number,
#include "engine/compiler/token_table.inc"
#undef TOKEN
};
inline constexpr int NTOKENS = [] {
  int count = 0;
#define TOKEN(number, constant, text, kind, flags) ++count;
#include "engine/compiler/token_table.inc"
#undef TOKEN
  return count;
}();

// Tokens of a class may stand at the same places: the grammar names single tokens and classes.
enum TOKENCLASS : short {
  TC_SINGLE = 1000, // like no other
  TC_OPERATOR,      // between two operands
  TC_RELATION,      // between two sides of a row
  TC_LOOP,          // computes over the members of a set
  TC_FUNCTION,      // gives a number
  TC_RESULT,        // gives a number that a run has left
  TC_TEXT,          // gives a text
  TC_DECLARATION,   // tells of variables, rows or distributions
  TC_ACTION,        // statement of CALC sections, as are the next four
  TC_SETTING,
  TC_CHART,
  TC_COMMAND, // runs the model or submodels
  TC_EXPORT,  // writes a stochastic model
  TC_LINK,    // workbook, database, text file or host memory
};

enum TOKENFLAG {
  OUTSIDE = 0,      // may not stand in the model section
  INMODEL = 1,      // may
  THREADSAFE = 2,   // an expression that holds it may run on any thread
  DATEFUNCTION = 4, // is computed while the model is generated
  HASCOLON = 8,     // opens a group whose head ends with ":"
  ANYWHERE = INMODEL | THREADSAFE,
};

// A text of "!" and a digit is a class of input: !1 a number, !2 a name, !3 a text with or without quotes,
// !4 a quoted text, !5 an integer. A blank at the end of a text stands for at least one blank, or the end of
// the model text.
inline constexpr int NO_OPCODE = -1000;
inline constexpr int ANY_COUNT = -1;
struct TOKEN {
  const char* text;
  TOKENCLASS kind;
  int flags;
  int TOKENOPCODE; // instruction that an operator or a function becomes: the one that names its text
  int ARGCOUNT;    // arguments of a function: what that instruction takes from the stack
};
extern const std::array<TOKEN, NTOKENS + 1> TOKENTABLE;
