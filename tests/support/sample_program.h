// A small compiled model as the compiler leaves it, for tests of what runs its code:
//
//   SETS:
//    PROD/ A, B, C/: PRICE, CAP, X;
//    STEP( PROD, PROD) | &2 #EQ# &1 + 1;
//   ENDSETS
//   DATA:
//    PRICE, CAP = 3 5  2 0  4 6;
//   ENDDATA
//   [PROFIT] MAX = @SUM( PROD( I): PRICE( I) * X( I));
//   N = @SIZE( PROD) - 1;
//   @FOR( PROD( I) | CAP( I) #GT# 0: [LIM] X( I) <= CAP( I));
//   @FOR( STEP( I, J): [BAL] X( I) + 2 >= X( J));
//   @SUM( PROD( I) | I #LE# N: X( I)) = 3 * N;
//   @BND( 0, X( 2), 3);
//
// N is variable 1; PRICE, CAP and X of A are 2, 3 and 4, of B 5 to 7, of C 8 to 10.
#pragma once

#include <algorithm>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "engine/core/MEM.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/tuple_positions.h"
#include "tests/support/engine.h"
#include "tests/support/opcode_names.h"

// Instruction words from text: opcodes by name, numbers, a real in braces as {2.5}, a text in quotes as
// 'abc'. "top:" names the place of the next word, and "@top" is the distance of a jump to it.
inline std::vector<int> codewords(const std::string& text) {
  std::vector<int> words;
  std::map<std::string, int> labels;
  std::vector<std::pair<size_t, std::string>> jumps;
  std::istringstream in(text);
  for (std::string word; in >> word;) {
    if (word.back() == ':') {
      labels[word.substr(0, word.size() - 1)] = int(words.size());
    } else if (word[0] == '@') {
      jumps.emplace_back(words.size(), word.substr(1));
      words.push_back(0);
    } else if (word[0] == '{') {
      words.resize(words.size() + 2);
      PACKDBL(std::stod(word.substr(1)), &words[words.size() - 2]);
    } else if (word[0] == '\'') {
      const std::string characters = word.substr(1, word.size() - 2);
      const size_t place = words.size() + 1;
      words.push_back(int(characters.size()));
      words.resize(place + (characters.size() + 3) / 4);
      std::memcpy(&words[place], characters.data(), characters.size());
    } else if (auto opcode = OPCODENAMES.find(word); opcode != OPCODENAMES.end()) {
      words.push_back(opcode->second);
    } else {
      words.push_back(std::stoi(word));
    }
  }
  for (auto& [place, label] : jumps) words[place] = labels.at(label) - int(place);
  return words;
}

struct SampleProgram : Engine {
  explicit SampleProgram(int64_t words = 1 << 20) : Engine(words) {
    SETSTATE& sets = state.sets;
    PROGRAMSTATE& program = state.program;
    need(GROWOBJECTARRAYS(state));
    for (const char* name : {"PROD", "STEP"}) need(INSERTNAME(state, sets.SETNAMES, sets.NSETS, name));
    for (const char* name : {"PRICE", "CAP", "X"}) need(INSERTNAME(state, sets.ATTRNAMES, sets.NATTRS, name));
    for (const char* name : {"A", "B", "C"})
      need(INSERTNAME(state, sets.MEMBERNAMES, sets.NMEMBERNAMES, name));
    for (const char* name : {"PROFIT", "LIM", "BAL"})
      need(INSERTNAME(state, sets.ROWNAMES, sets.NROWNAMES, name));
    put(sets.ROWNAMEDIM, {0, 1, 2});
    put(sets.ATTRSET, {1, 1, 1});
    put(sets.SETPARSTART, {1, 1, 3});
    put(sets.PRIMPARENTS, {1, 1});
    put(sets.SETDIRSTART, {1, 1, 3});
    put(sets.DIRPARENTS, {1, 1});
    put(sets.SETATTRSTART, {1, 4, 4});
    put(sets.SETFIRSTMEMBER, {1, 0});
    put(sets.SETMEMBERCOUNT, {3, 0});
    put(sets.SETKIND, {SET_OPEN, SET_STORED});
    put(sets.SETDEFINED, {1, 1});
    for (std::vector<int> tuple : {std::vector{1, 2}, {2, 3}})
      need(SET_HASH_ADD_MEMBER(state, 2, tuple.data()) == 0);

    need(INSERTNAME(state, sets.SCALARNAMES, state.vars.NSCALARVARS, "N"));
    need(GROWVARARRAYS(state, 10));
    put(sets.SETVARSTART, {2, 0});
    state.vars.NTOPVARS = 9;
    state.vars.NUMVAR = 10;
    const double data[][2] = {{3, 5}, {2, 0}, {4, 6}};
    for (int member = 0; member < 3; ++member)
      for (int k = 0; k < 2; ++k) setdata(2 + 3 * member + k, data[member][k]);

    load({"BEGROW ROWNAME 1 LINEMARK 8 PUSHZ 1 SETUP 1 GETNEXT 21 LINEMARK 8 BEGSUBSCR PUSHX 1 ENDSUBSCR "
          "PUSHS 1 1 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MUL ADD GOTO -21 POPSET CLOSE 44 ENDROW 2",
          "BEGROW LINEMARK 9 PUSHV 1 SIZE 1 PUSHN {1} SUB SUB ENDROW 0",
          "BEGFOR LINEMARK 10 SETUP 1 GETNEXT 42 LINEMARK 10 BEGCND BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 "
          "PUSHN {0} CMPGT ENDCND IFGOTO -18 BEGROW ROWNAME 2 LINEMARK 10 BEGSUBSCR PUSHX 1 ENDSUBSCR "
          "PUSHS 3 1 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 SUB ENDROW 1 GOTO -42 POPSET ENDFOR",
          "BEGFOR LINEMARK 11 SETUP 2 GETNEXT 31 LINEMARK 11 BEGROW ROWNAME 3 LINEMARK 11 BEGSUBSCR PUSHX "
          "1 ENDSUBSCR PUSHS 3 1 PUSHN {2} ADD BEGSUBSCR PUSHX 2 ENDSUBSCR PUSHS 3 1 SUB ENDROW -1 GOTO "
          "-31 POPSET ENDFOR",
          "BEGROW LINEMARK 12 PUSHZ 1 SETUP 1 GETNEXT 22 LINEMARK 12 BEGCND PUSHX 1 PUSHV 1 CMPLE ENDCND "
          "IFGOTO -12 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 ADD GOTO -22 POPSET CLOSE 44 PUSHN {3} PUSHV "
          "1 MUL SUB ENDROW 0",
          "BEGROW LINEMARK 13 PUSHN {0} BEGSUBSCR PUSHN {2} ENDSUBSCR PUSHS 3 1 PUSHN {3} BND ENDROW 3"});
    put(program.EXPRSAFE, {1, 1, 1, 1, 1, 0});
  }

  // Replaces the program by these expressions.
  void load(const std::vector<std::string>& expressions) {
    std::vector<int> code, start = {1};
    for (const std::string& expression : expressions) {
      const std::vector<int> words = codewords(expression);
      code.insert(code.end(), words.begin(), words.end());
      start.push_back(int(code.size()) + 1);
    }
    put(state.program.INSTRLIST, code);
    put(state.program.EXPRSTART, start);
    state.program.NUMINS = int(code.size());
    state.program.NUMEXP = int(expressions.size());
  }

  void setdata(int variable, double value) {
    reals(state, state.vars.VARPOINT)[variable] = value;
    ints(state, state.vars.VARSTATE)[variable] = VS_DATA;
    ints(state, state.vars.VARLEVEL)[variable] = 0;
  }

  void put(BLOCK<int>& block, const std::vector<int>& values) {
    if (elements(state, block).size() < int64_t(values.size())) need(SIZEBLK(state, block, values.size()));
    std::copy(values.begin(), values.end(), ints(state, block).begin());
  }
};
