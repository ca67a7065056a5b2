#include "engine/executors/XECUTES_P.h"

#include <gtest/gtest.h>

#include "tests/support/sample_program.h"

namespace {

// What a model run has found, a row after another: type, code start, name; frame; variables.
std::string rowsof(const RUNREC& run) {
  std::string text;
  size_t frame = 0, variable = 0;
  for (const FOUNDROW& row : run.ROWS) {
    text += (text.empty() ? "" : " | ") + std::to_string(row.NRTYPE) + " " + std::to_string(row.HROWCODE) +
            " " + std::to_string(row.ROWNAMENO) + ";";
    for (; frame < size_t(row.frameend); frame++) text += " " + std::to_string(run.FRAMES[frame]);
    text += ";";
    for (; variable < size_t(row.varsend); variable++) text += " " + std::to_string(run.ROWVARS[variable]);
  }
  return text + (run.UNFINISHED ? " unfinished" : "");
}

struct Machine : SampleProgram {
  RUNREC expression(int number, int pass) {
    auto start = ints(work, state, state.program.EXPRSTART);
    return XECUTES_P(work, state, start[number], start[number + 1] - 1, false, pass);
  }
  // Runs a CALC section of one statement, and gives the value of N.
  double calc(const std::string& words, int status = 0) {
    load({words});
    setdata(1, -1);
    EXPECT_EQ(XECUTEPROC(work, state, 1, state.program.NUMINS), status) << words;
    return reals(work, state, state.vars.VARVALUE)[1];
  }
};

TEST(ModelRun, FindsTheRowsOfEachPass) {
  Machine machine;
  const std::pair<int, const char*> cases[] = {
      {1, "2 4 1;; 4 7 10"},
      {2, "0 37 0;; 1"},
      {3, "1 78 2; 1 1; 4 | 1 78 2; 1 3; 10"},
      {4, "-1 113 3; 1 1 1 2; 4 7 | -1 113 3; 1 1 2 3; 7 10"},
      {5, " unfinished"},
      {6, ""},
  };
  for (auto& [number, rows] : cases) {
    const RUNREC run = machine.expression(number, 1);
    EXPECT_EQ(run.STATUS, 0);
    EXPECT_EQ(rowsof(run), rows);
    EXPECT_EQ(run.OBJLOCAL, number == 1);
  }
  EXPECT_EQ(reals(machine.work, machine.state, machine.state.vars.VARUPPER)[7], 3);

  // The first pass has fixed N.
  reals(machine.work, machine.state, machine.state.vars.VARVALUE)[1] = 2;
  ints(machine.work, machine.state, machine.state.vars.VARSTATE)[1] = VS_FIXED;
  ints(machine.work, machine.state, machine.state.vars.VARLEVEL)[1] = 1;
  EXPECT_EQ(rowsof(machine.expression(5, 2)), "0 140 0;; 4 7 1");
  EXPECT_EQ(rowsof(machine.expression(5, 3)), "");
}

TEST(SectionRun, Computes) {
  Machine machine;
  const std::pair<const char*, double> cases[] = {
      {"1 {2} 1 {3} 35 1 {2} 35", 64}, // 2^3^2
      {"1 {2} 21 1 {2} 35", 4},        // -2^2
      {"161 1", 3},
      {"5 1 6 1 top: 7 @end -5 -59 4 1 -58 3 2 1 1 {0} 37 -4 9 @top -59 4 1 -58 3 2 1 31 8 @top end: 10", 11},
      {"11 21 6 1 top: 7 @end -16 1 -59 4 1 -58 3 2 1 44 8 @top end: 10 -15 69", 6},
      {"1 {0} 1 {5} 74", 5},            // @WRAP
      {"1 {-2.5} 72", -2},              // @FLOOR
      {"1 {-7} 1 {3} 84", -1},          // @MOD
      {"1 {-2} 1 {3} 82", -8},          // @POW
      {"1 {1.005} 1 {2} 297", 1.01},    // @ROUND
      {"1 {0} 77", 0.3459575981833041}, // @RAND
      {"1 {3} 1 {1} 1 {2} 75 3", 3},    // @SMAX
      {"1 {1} 1 {2} 79 2", 1},          // @IN( STEP, 1, 2)
      {"1 {2} 1 {1} 79 2", 0},          //
      {"13 'c' 95 1", 3},               // @INDEX( PROD, 'c')
      {"13 'c' 13 'C' 79 2", 0},        //
      {"1 {12.5} 90", 4},               // @STRLEN
      {"1 {12.5} 13 '8.3f' 89 90", 8},  // @FORMAT
      {"1 {2024} 1 {2} 1 {29} 1 {0} 1 {0} 1 {0} 280 283", 29},
  };
  for (auto& [words, value] : cases)
    EXPECT_DOUBLE_EQ(machine.calc(std::string("-1 2 1 ") + words + " 32 0 0"), value) << words;
}

TEST(SectionRun, RaisesAnErrorOnlyWhereItsValueIsUsed) {
  Machine machine;
  EXPECT_EQ(machine.calc("-1 -16 5 2 1 2 1 1 {-1} 36 1 {7} 1 {1} 1 {0} 34 80 32 0 0"), 7);
  EXPECT_EQ(machine.calc("-1 -16 5 2 1 2 1 1 {9} 36 1 {7} 1 {1} 1 {0} 34 80 32 0 0", 5), -1);
  EXPECT_EQ(machine.state.errors.ERRLINE, 5);
  machine.calc("-1 2 1 -59 1 {4} -58 3 2 1 32 0 0", 2); // CAP( 4)
  EXPECT_EQ(machine.state.errors.ERRARG[1], 1);
  EXPECT_EQ(machine.state.errors.ERRARG[2], 2);
  machine.calc("-1 2 1 13 'a' 1 {1} 31 32 0 0", 4);
  machine.calc("-1 2 1 1 {-1} 1 {0} 1 {1} 225 32 0 0", 86); // @PNORMCDF
  machine.calc("-1 -59 1 {1} -58 3 3 1 -8 0 3", 18);        // @BND in CALC
}

TEST(SectionRun, LoopsAndBranches) {
  Machine machine;
  // @WHILE( N #LT# 5: N = N + 1)
  EXPECT_EQ(machine.calc("top: -5 2 1 1 {5} 40 -4 9 @end -1 -16 1 2 1 2 1 1 {1} 31 32 0 0 8 @top end:"), 5);
  // @IFC( N #GT# 1: N = 0; @ELSE N = 1)
  EXPECT_EQ(
      machine.calc(
          "-5 2 1 1 {1} 41 -4 9 @else -1 -16 1 2 1 1 {0} 32 0 0 8 @end else: -1 -16 1 2 1 1 {1} 32 0 0 end:"),
      1);
  // Members that a loop over a set of pairs does not visit, when an outer index is used again.
  EXPECT_EQ(machine.calc("-3 6 1 outer: 7 @done -1 2 1 2 1 5 1 6 2 top: 7 @end -5 4 1 4 2 36 -4 9 @top 4 3 "
                         "31 8 @top end: 10 31 32 0 0 8 @outer done: 10 -2"),
            4);
}

TEST(ModelRun, DeclaresVariables) {
  struct {
    const char* words;
    int status;
    double lower, upper; // of X( A)
  } cases[] = {
      {"-1 1 {-5} 2 4 1 {5} -8 0 3 -1 1 {0} 2 4 1 {10} -8 0 3", 0, 0, 5},
      {"-1 2 4 -10 0 3 -1 2 4 1 {3} -14 0 3", 0, -1e307, 3},
      {"-1 1 {0} 2 4 2 3 -8 0 3", 0, 0, 5}, // a bound from data
      {"-1 1 {0} 2 4 2 7 -8 0 3", 0, 0, 1e307}, // waits for the bound's value
      {"-1 1 {5} 2 4 1 {1} -8 0 3", 12, 0, 1e307},
      {"-1 1 {0} 2 4 1 {2e307} -8 0 3", 11, 0, 1e307},
      {"-1 2 4 -11 0 3", 0, 0, 1},
      {"-1 13 's' 2 4 -20 0 3 -1 13 'S' 2 7 -19 0 3", 36, 0, 1e307},
      {"-1 13 'S' 1 {2.5} -22 0 3", 8, 0, 1e307},
      {"-1 13 'S' 1 {2} -22 0 3 -1 13 'S' 1 {2} -22 0 3", 8, 0, 1e307},
  };
  for (auto& c : cases) {
    Machine machine;
    machine.load({c.words});
    EXPECT_EQ(machine.expression(1, 1).STATUS, c.status) << c.words;
    EXPECT_EQ(reals(machine.work, machine.state, machine.state.vars.VARLOWER)[4], c.lower) << c.words;
    EXPECT_EQ(reals(machine.work, machine.state, machine.state.vars.VARUPPER)[4], c.upper) << c.words;
  }
}

} // namespace
