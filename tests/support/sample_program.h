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

// Instruction words from text: numbers, a real in braces as {2.5}, a text in quotes as 'abc'. "top:" names
// the place of the next word, and "@top" is the distance of a jump to it.
inline std::vector<int> codewords(const std::string& text) {
  std::vector<int> words;
  std::map<std::string, int> labels;
  std::vector<std::pair<size_t, std::string>> jumps;
  std::istringstream in(text);
  for (std::string word; in >> word;) {
    if (word.back() == ':') {
      labels[word.substr(0, word.size() - 1)] = static_cast<int>(words.size());
    } else if (word[0] == '@') {
      jumps.emplace_back(words.size(), word.substr(1));
      words.push_back(0);
    } else if (word[0] == '{') {
      words.resize(words.size() + 2);
      PACKDBL(std::stod(word.substr(1)), &words[words.size() - 2]);
    } else if (word[0] == '\'') {
      const std::string characters = word.substr(1, word.size() - 2);
      const size_t place = words.size() + 1;
      words.push_back(static_cast<int>(characters.size()));
      words.resize(place + (characters.size() + 3) / 4);
      std::memcpy(&words[place], characters.data(), characters.size());
    } else {
      words.push_back(std::stoi(word));
    }
  }
  for (auto& [place, label] : jumps) words[place] = labels.at(label) - static_cast<int>(place);
  return words;
}

struct SampleProgram : Engine {
  explicit SampleProgram(int64_t words = 1 << 20) : Engine(words) {
    SETSTATE& sets = state.sets;
    PROGRAMSTATE& program = state.program;
    GROWOBJECTARRAYS(work, state);
    for (const char* name : {"PROD", "STEP"}) INSERTNAME(work, state, sets.SETNAMES, sets.NSETS, name);
    for (const char* name : {"PRICE", "CAP", "X"}) INSERTNAME(work, state, sets.ATTRNAMES, sets.NATTRS, name);
    for (const char* name : {"A", "B", "C"})
      INSERTNAME(work, state, sets.MEMBERNAMES, sets.NMEMBERNAMES, name);
    for (const char* name : {"PROFIT", "LIM", "BAL"})
      INSERTNAME(work, state, sets.ROWNAMES, sets.NROWNAMES, name);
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
      SET_HASH_ADD_MEMBER(work, state, 2, tuple.data());

    INSERTNAME(work, state, sets.SCALARNAMES, state.vars.NSCALARVARS, "N");
    GROWVARARRAYS(work, state, 10);
    put(sets.SETVARSTART, {2, 0});
    state.vars.NTOPVARS = 9;
    state.vars.NUMVAR = 10;
    const double data[][2] = {{3, 5}, {2, 0}, {4, 6}};
    for (int member = 0; member < 3; member++)
      for (int k = 0; k < 2; k++) setdata(2 + 3 * member + k, data[member][k]);

    load({"-1 -7 1 -16 8 5 1 6 1 7 21 -16 8 -59 4 1 -58 3 1 1 -59 4 1 -58 3 3 1 33 31 8 -21 10 -15 44 0 2",
          "-1 -16 9 2 1 161 1 1 {1} 32 32 0 0",
          "-3 -16 10 6 1 7 42 -16 10 -5 -59 4 1 -58 3 2 1 1 {0} 41 -4 9 -18 -1 -7 2 -16 10 "
          "-59 4 1 -58 3 3 1 -59 4 1 -58 3 2 1 32 0 1 8 -42 10 -2",
          "-3 -16 11 6 2 7 31 -16 11 -1 -7 3 -16 11 -59 4 1 -58 3 3 1 1 {2} 31 -59 4 2 -58 3 3 1 32 0 -1 "
          "8 -31 10 -2",
          "-1 -16 12 5 1 6 1 7 22 -16 12 -5 4 1 2 1 38 -4 9 -12 -59 4 1 -58 3 3 1 31 8 -22 10 -15 44 "
          "1 {3} 2 1 33 32 0 0",
          "-1 -16 13 1 {0} -59 1 {2} -58 3 3 1 1 {3} -8 0 3"});
    put(program.EXPRSAFE, {1, 1, 1, 1, 1, 0});
  }

  // Replaces the program by these expressions.
  void load(const std::vector<std::string>& expressions) {
    std::vector<int> code, start = {1};
    for (const std::string& expression : expressions) {
      const std::vector<int> words = codewords(expression);
      code.insert(code.end(), words.begin(), words.end());
      start.push_back(static_cast<int>(code.size()) + 1);
    }
    put(state.program.INSTRLIST, code);
    put(state.program.EXPRSTART, start);
    state.program.NUMINS = static_cast<int>(code.size());
    state.program.NUMEXP = static_cast<int>(expressions.size());
  }

  void setdata(int variable, double value) {
    reals(work, state, state.vars.VARVALUE)[variable] = value;
    ints(work, state, state.vars.VARSTATE)[variable] = VS_DATA;
    ints(work, state, state.vars.VARLEVEL)[variable] = 0;
  }

  void put(BLOCK<int>& block, const std::vector<int>& values) {
    if (elements(work, state, block).size() < static_cast<int64_t>(values.size()))
      SIZEBLK(work, state, block, values.size());
    std::copy(values.begin(), values.end(), ints(work, state, block).begin());
  }
};
