/*
 * Runs short instruction lists through the model run and the CALC section run, and compares the
 * rows, values, bounds and errors they leave. The model tests take expressions through XECUTES_P
 * and turn the found rows into text or look at the variable arrays. The section tests load their
 * own words, run XECUTEPROC over them and read variable 1, which is N. Results stay in the engine
 * state, so a later run on the same machine starts from what an earlier one left there.
 */
#include "engine/executors/XECUTES_P.h"

#include <gtest/gtest.h>

#include "engine/messages/numbers.h"
#include "tests/support/sample_program.h"

namespace {

// What a model run has found, a row after another: type, code start, name; frame; variables.
std::string rowsof(const RUNREC& run) {
  std::string text;
  // Both counters run on from row to row, because a row holds just the ends of its frame and
  // variable lists. A row's lists begin where those of the row before it stopped.
  size_t frame = 0, variable = 0;
  for (const FOUNDROW& row : run.ROWS) {
    text += (text.empty() ? "" : " | ") + std::to_string(row.NRTYPE) + " " + std::to_string(row.HROWCODE) +
            " " + std::to_string(row.ROWNAMENO) + ";";
    for (; frame < size_t(row.frameend); ++frame) text += " " + std::to_string(run.FRAMES[frame]);
    text += ";";
    for (; variable < size_t(row.varsend); ++variable) text += " " + std::to_string(run.ROWVARS[variable]);
  }
  return text + (run.UNFINISHED ? " unfinished" : "");
}

struct Machine : SampleProgram {
  // An expression's code ends one word before the start of the next, so EXPRSTART must have an
  // entry behind the last expression too. The default FINISHED holds no earlier run, and so
  // nothing is left out.
  RUNREC expression(int number, const FINISHED& finished = {}) {
    auto start = ints(state, state.program.EXPRSTART);
    return XECUTES_P(state, start[number], start[number + 1] - 1, false, finished);
  }
  // Runs a CALC section of one statement, and gives the value of N.
  double calc(const std::string& words, int status = 0) {
    load({words});
    // N starts at -1, a value the rows have to change. A statement that fails before it assigns is
    // then seen by N still being -1, and the loops below count from there.
    setdata(1, -1);
    EXPECT_EQ(XECUTEPROC(state, 1, state.program.NUMINS), status) << words;
    return reals(state, state.vars.VARPOINT)[1];
  }
};

TEST(ModelRun, FindsTheRowsOfEachPass) {
  Machine machine;
  // Read "1 78 2; 1 1; 4" as a row of type 1 whose code starts at 78, with name 2, the frame 1 1
  // and variable 4. Expression 3 gives two such rows, for members 1 and 3. Expression 5 finds
  // nothing yet and is marked unfinished, while expression 6 is done without giving a row.
  const std::pair<int, const char*> cases[] = {
      {1, "2 4 1;; 4 7 10"},
      {2, "0 37 0;; 1"},
      {3, "1 78 2; 1 1; 4 | 1 78 2; 1 3; 10"},
      {4, "-1 113 3; 1 1 1 2; 4 7 | -1 113 3; 1 1 2 3; 7 10"},
      {5, " unfinished"},
      {6, ""},
  };
  for (auto& [number, rows] : cases) {
    const RUNREC run = machine.expression(number);
    EXPECT_EQ(run.STATUS, 0);
    EXPECT_EQ(rowsof(run), rows);
    EXPECT_EQ(run.OBJLOCAL, number == 1);
  }
  // Variable 7 is X( B). Its bound of 3 has to be read from the variable arrays, as the row texts
  // show no bounds.
  EXPECT_EQ(reals(machine.state, machine.state.vars.VARUPPER)[7], 3);

  // The first pass has fixed N.
  reals(machine.state, machine.state.vars.VARPOINT)[1] = 2;
  // The state and the level are set by hand together with the value 2, in place of the pass that
  // would fix N. Expression 5 can then be finished and gives its row.
  ints(machine.state, machine.state.vars.VARSTATE)[1] = VS_FIXED;
  ints(machine.state, machine.state.vars.VARLEVEL)[1] = 1;
  const RUNREC run = machine.expression(5);
  EXPECT_EQ(rowsof(run), "0 140 0;; 4 7 1");
  FINISHED finished;
  // Once the run is among the finished ones, the same expression must not give its row a second
  // time.
  finished.add(run);
  EXPECT_EQ(rowsof(machine.expression(5, finished)), "");
}

TEST(SectionRun, Computes) {
  Machine machine;
  // The words leave a value that stands for the right side of N = value. POW goes from left to
  // right, so 2^3^2 is 8^2 = 64, and the minus sign binds first in -2^2. The sum 11 is 5 + 6. MOD
  // keeps the sign of -7. ROUND must give 1.01 although the double next to 1.005 lies a little
  // below it. Text finds members without regard to case, and STRLEN counts characters, so the two
  // letters beyond ASCII count once each.
  const std::pair<const char*, double> cases[] = {
      {"PUSHN {2} PUSHN {3} POW PUSHN {2} POW", 64}, // 2^3^2
      {"PUSHN {2} NEGATE PUSHN {2} POW", 4},         // -2^2
      {"SIZE 1", 3},
      {"PUSHZ 1 SETUP 1 top: GETNEXT @end BEGCND BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 PUSHN {0} CMPNE "
       "ENDCND IFGOTO @top BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 ADD GOTO @top end: POPSET",
       11},
      {"PUSHINF NEGATE SETUP 1 top: GETNEXT @end LINEMARK 1 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 MAX "
       "GOTO @top end: POPSET CLOSE 69",
       6},
      {"PUSHN {0} PUSHN {5} WRAP", 5},                  // @WRAP
      {"PUSHN {-2.5} FLOOR", -2},                       // @FLOOR
      {"PUSHN {-7} PUSHN {3} MOD", -1},                 // @MOD
      {"PUSHN {-2} PUSHN {3} POWFN", -8},               // @POW
      {"PUSHN {1.005} PUSHN {2} ROUND", 1.01},          // @ROUND
      {"PUSHN {0} RAND", 0.3459575981833041},           // @RAND
      {"PUSHN {3} PUSHN {1} PUSHN {2} SMAX 3", 3},      // @SMAX
      {"PUSHN {1} PUSHN {2} IN 2", 1},                  // @IN( STEP, 1, 2)
      {"PUSHN {2} PUSHN {1} IN 2", 0},                  //
      {"PUSHSTR 'c' INDEX 1", 3},                       // @INDEX( PROD, 'c')
      {"PUSHSTR 'c' PUSHSTR 'C' IN 2", 0},              //
      {"PUSHN {12.5} STRLEN", 4},                       // @STRLEN
      {"PUSHSTR 'Gr\u00FC\u00DFe' STRLEN", 5},          //
      {"PUSHN {12.5} PUSHSTR '8.3f' FORMAT STRLEN", 8}, // @FORMAT
      {"PUSHN {2024} PUSHN {2} PUSHN {29} PUSHN {0} PUSHN {0} PUSHN {0} YMD2STM STM2DAY", 29},
  };
  // The row says N - value = 0, and the run solves it by storing the value in N. The comparison
  // allows for a few units in the last place, as the row goes through floating point.
  for (auto& [words, value] : cases)
    EXPECT_DOUBLE_EQ(machine.calc(std::string("BEGROW PUSHV 1 ") + words + " SUB ENDROW 0"), value) << words;
}

TEST(SectionRun, RaisesAnErrorOnlyWhereItsValueIsUsed) {
  Machine machine;
  // N is -1, so the choice takes 7 and drops 1 / 0. The error has to travel with its value until
  // the choice is made, for both branches are computed before IF.
  EXPECT_EQ(machine.calc("BEGROW LINEMARK 5 PUSHV 1 PUSHV 1 PUSHN {-1} CMPEQ PUSHN {7} PUSHN {1} PUSHN "
                         "{0} DIV IF SUB ENDROW 0"),
            7);
  // Here N is not 9, so the choice takes the failed division. The run stops with the error, N
  // keeps its -1, and the line comes from the LINEMARK.
  EXPECT_EQ(machine.calc("BEGROW LINEMARK 5 PUSHV 1 PUSHV 1 PUSHN {9} CMPEQ PUSHN {7} PUSHN {1} PUSHN {0} "
                         "DIV IF SUB ENDROW 0",
                         MSG_ARITHMETIC),
            -1);
  EXPECT_EQ(machine.state.errors.ERRLINE, 5);
  // PROD has three members, so index 4 lies behind the last one and CAP has no such element.
  machine.calc("BEGROW PUSHV 1 BEGSUBSCR PUSHN {4} ENDSUBSCR PUSHS 2 1 SUB ENDROW 0",
               MSG_ATTRIBUTESUBSCRIPT); // CAP( 4)
  EXPECT_EQ(machine.state.errors.ERRARG[1], 1);
  EXPECT_EQ(machine.state.errors.ERRARG[2], 2);
  machine.calc("BEGROW PUSHV 1 PUSHSTR 'a' PUSHN {1} ADD SUB ENDROW 0", MSG_TEXTARITHMETIC);
  machine.calc("BEGROW PUSHV 1 PUSHN {-1} PUSHN {0} PUSHN {1} PNORMCDF SUB ENDROW 0",
               MSG_DISTRIBUTIONPARAMETER); // @PNORMCDF
  machine.calc("BEGROW BEGSUBSCR PUSHN {1} ENDSUBSCR PUSHS 3 1 BND ENDROW 3",
               MSG_CALCASSIGNMENT); // @BND in CALC
}

TEST(SectionRun, LoopsAndBranches) {
  // IFGOTO jumps when the condition does not hold. The first loop therefore adds 1 to N from -1
  // until N #LT# 5 fails at 5, and in the branch -1 is not above 1, so the @ELSE part sets N to 1.
  Machine machine;
  // @WHILE( N #LT# 5: N = N + 1)
  EXPECT_EQ(machine.calc("top: BEGCND PUSHV 1 PUSHN {5} CMPLT ENDCND IFGOTO @end BEGROW LINEMARK 1 PUSHV "
                         "1 PUSHV 1 PUSHN {1} ADD SUB ENDROW 0 GOTO @top end:"),
            5);
  // @IFC( N #GT# 1: N = 0; @ELSE N = 1)
  EXPECT_EQ(machine.calc(
                "BEGCND PUSHV 1 PUSHN {1} CMPGT ENDCND IFGOTO @else BEGROW LINEMARK 1 PUSHV 1 PUSHN {0} SUB "
                "ENDROW 0 GOTO @end else: BEGROW LINEMARK 1 PUSHV 1 PUSHN {1} SUB ENDROW 0 end:"),
            1);
  // Members that a loop over a set of pairs does not visit, when an outer index is used again.
  EXPECT_EQ(machine.calc("BEGFOR SETUP 1 outer: GETNEXT @done BEGROW PUSHV 1 PUSHV 1 PUSHZ 1 SETUP 2 top: "
                         "GETNEXT @end BEGCND PUSHX 1 PUSHX 2 CMPEQ ENDCND IFGOTO @top PUSHX 3 ADD GOTO "
                         "@top end: POPSET ADD SUB ENDROW 0 GOTO @outer done: POPSET ENDFOR"),
            4);
}

// Bounds on the same variable are cut with those already there: -5 to 5 and then 0 to 10 leave 0
// to 5. A refused bound changes neither limit, so 0 and 1e307 remain. Labels are compared without
// regard to case, which makes 's' and 'S' one set with two kinds.
TEST(ModelRun, DeclaresVariables) {
  struct {
    const char* words;
    int status;
    double lower, upper; // of X( A)
  } cases[] = {
      {"BEGROW PUSHN {-5} PUSHV 4 PUSHN {5} BND ENDROW 3 BEGROW PUSHN {0} PUSHV 4 PUSHN {10} BND ENDROW 3", 0,
       0, 5},
      {"BEGROW PUSHV 4 FREE ENDROW 3 BEGROW PUSHV 4 PUSHN {3} SUBND ENDROW 3", 0, -1e307, 3},
      {"BEGROW PUSHN {0} PUSHV 4 PUSHV 3 BND ENDROW 3", 0, 0, 5},     // a bound from data
      {"BEGROW PUSHN {0} PUSHV 4 PUSHV 7 BND ENDROW 3", 0, 0, 1e307}, // waits for the bound's value
      {"BEGROW PUSHN {5} PUSHV 4 PUSHN {1} BND ENDROW 3", MSG_CONFLICTINGBOUNDS, 0, 1e307},
      {"BEGROW PUSHN {0} PUSHV 4 PUSHN {2e307} BND ENDROW 3", MSG_HUGEBOUND, 0, 1e307},
      {"BEGROW PUSHV 4 BIN ENDROW 3", 0, 0, 1},
      {"BEGROW PUSHSTR 's' PUSHV 4 SOS2 ENDROW 3 BEGROW PUSHSTR 'S' PUSHV 7 SOS1 ENDROW 3", MSG_MIXEDLABEL, 0,
       1e307},
      {"BEGROW PUSHSTR 'S' PUSHN {2.5} CARD ENDROW 3", MSG_DOMAINUSE, 0, 1e307},
      {"BEGROW PUSHSTR 'S' PUSHN {2} CARD ENDROW 3 BEGROW PUSHSTR 'S' PUSHN {2} CARD ENDROW 3", MSG_DOMAINUSE,
       0, 1e307},
  };
  for (auto& c : cases) {
    // A new machine for each case, since bounds and labels would otherwise stay in the state and
    // be combined with those of the next case.
    Machine machine;
    machine.load({c.words});
    EXPECT_EQ(machine.expression(1).STATUS, c.status) << c.words;
    EXPECT_EQ(reals(machine.state, machine.state.vars.VARLOWER)[4], c.lower) << c.words;
    EXPECT_EQ(reals(machine.state, machine.state.vars.VARUPPER)[4], c.upper) << c.words;
  }
}

} // namespace
