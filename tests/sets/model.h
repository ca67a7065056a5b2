// Compiles model texts unit by unit and reads the tables that come of it.
#pragma once

#include <string>

#include "engine/compiler/compiler.h"
#include "engine/core/name_tables.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/session/model_text.h"
#include "tests/support/engine.h"

// An engine with a model text compiled into it. The constructor prepares the tables and compiles;
// the readers below then look into the tables, where sets and members count from 1.
struct Model : Engine {
  explicit Model(const std::string& text, int64_t words = 1 << 22) : Engine(words) {
    need(SIZEBLK(state, state.program.SUBMODELSETS, 1));
    need(SIZEBLK(state, state.program.SUBMODELSETN, 1));
    BLOCK<int> uses;
    need(SIZEBLK(state, uses, 1));
    // Entry 1 gets its own list and a count of 0 before the compiler runs.
    handles(state, state.program.SUBMODELSETS)[1] = uses;
    ints(state, state.program.SUBMODELSETN)[1] = 0;
    add(text);
  }

  // May be called again on the same model: later text sees the sets and values of earlier text.
  // Compilation stops at the first nonzero message, and sets are resolved only if there was none.
  void add(const std::string& text) {
    need(LOADMODEL(state, text));
    RESETREADER(state);
    int compilerstate = ST_STATEMENT, errpos = 0, proc = 0;
    bool section = false, submodel = false, safe = true;
    do {
      message = COMPILER(state, compilerstate, errpos, section, proc, submodel, safe);
    } while (message == 0 && compilerstate != ST_END && !textEnded(state));
    for (int set = 1; set <= state.sets.NSETS && message == 0; ++set) message = RESOLVEOBJECT(state, set);
  }

  int set(const std::string& name) { return LOOKUPNAME(state, state.sets.SETNAMES, name); }

  std::string members(const std::string& name) {
    std::string text;
    for (int m = 1, s = set(name); m <= ints(state, state.sets.SETMEMBERCOUNT)[s]; ++m)
      text += (m > 1 ? " " : "") + SETMEMBERNAME(state, s, m);
    return text;
  }

  int variable(const std::string& name, int member = 1) {
    int number;
    // A scalar has just one variable, so member is ignored for it.
    if (FINDNAMEINDEX(state, name, number) == NAME_SCALAR) return number;
    int s = ints(state, state.sets.ATTRSET)[number];
    // MEMBERVARIABLE takes the place of the attribute within its own set, counted from 1: if the
    // set's attributes start at 4, number 6 is the third.
    return MEMBERVARIABLE(state, s, member, number - ints(state, state.sets.SETATTRSTART)[s] + 1);
  }
  double value(const std::string& name, int member = 1) {
    return reals(state, state.vars.VARPOINT)[variable(name, member)];
  }
  int status(const std::string& name, int member = 1) {
    return ints(state, state.vars.VARSTATE)[variable(name, member)];
  }
  // All values of an attribute; "-" where there is none.
  std::string values(const std::string& name) {
    int number;
    EXPECT_EQ(FINDNAMEINDEX(state, name, number), NAME_ATTR);
    std::string text;
    int s = ints(state, state.sets.ATTRSET)[number], n = ints(state, state.sets.SETMEMBERCOUNT)[s];
    for (int m = 1; m <= n; ++m) {
      char number[32];
      // %g keeps six digits and drops trailing zeros, so expected texts say 5 and not 5.0.
      std::snprintf(number, sizeof number, "%g", value(name, m));
      text += (m > 1 ? " " : "") + std::string(value(name, m) == VARUNSET ? "-" : number);
    }
    return text;
  }

  // Message of the last add, 0 if it went through. This initializer runs before the constructor
  // body, so it does not wipe out what add stores there.
  int message = 0;
};
