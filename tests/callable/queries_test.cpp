// What windows, charts and embedding programs ask of a solved model.
#include <gtest/gtest.h>

#include <cmath>

#include "callable/talmo.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/datalinks/list_rows.h"
#include "engine/executors/model_queries.h"
#include "engine/reports/list_tables.h"
#include "engine/reports/object_view.h"
#include "engine/reports/state_access.h"
#include "engine/session/model_text.h"
#include "engine/solver/SOLVER.h"
#include "tests/support/engine.h"

namespace {

// Loads and solves a model on construction, so that a test can ask for results at once. The check
// is an EXPECT because ASSERT macros return from their function, which a constructor doesn't
// allow.
struct Solved : Engine {
  explicit Solved(std::string_view model) {
    state.options.TERSEO = 2;
    need(LOADMODEL(state, model));
    EXPECT_TRUE(SOLVER(state, {.outline = true}));
  }
};

// The optimum that the checks rely on: X( A) = 10 at its limit, X( B) = 5 from what TOT leaves.
// LIM( A) and TOT therefore have no slack, LIM( B) has 5.
constexpr const char* LOOPS = "SETS: P /A B/: C, X; ENDSETS DATA: C = 5 3; ENDDATA MAX = @SUM( P: C*X);\n"
                              "@FOR( P( I): [LIM] X( I) <= 10); [TOT] @SUM( P: X) <= 15;";

TEST(Queries, GiveRowsAndElementsToPrograms) {
  Solved model(LOOPS);
  WORKSPACE* work = &model.work;
  ENGINESTATE* state = &model.state;
  int number, count, length = 3, all = 0, nonzero = 1, room = 100;
  char names[100];
  double values[4];
  EXPECT_EQ(GETROWLENGTH(work, state, "LIM", &length, &number), 2);
  EXPECT_EQ(GETROWNAMES(work, state, &number, names, &room, &all, &count), 0);
  // Each name ends with a zero byte, so two names of 7 characters take 16 bytes. room goes in as
  // the space there is and comes back as the space used.
  EXPECT_EQ(std::string(names, room), std::string("LIM( A)\0LIM( B)\0", 16));
  EXPECT_EQ(GETROWNAMES(work, state, &number, names, &room, &nonzero, &count), 0);
  // Only rows with slack are wanted now, which drops LIM( A).
  EXPECT_EQ(std::string(names, room), std::string("LIM( B)\0", 8));
  EXPECT_EQ(GETROWVALUES(work, state, &number, &nonzero, &count, values), 0);
  EXPECT_EQ(count, 1);
  EXPECT_DOUBLE_EQ(values[0], 5);
  // Nine bytes hold one name but not both; the call fails and room tells the 16 bytes needed.
  room = 9;
  EXPECT_EQ(GETROWNAMES(work, state, &number, names, &room, &all, &count), 2);
  EXPECT_EQ(room, 16);

  length = 1;
  EXPECT_EQ(GETATTRLENGTH(work, state, "X", &length, &number), 2);
  EXPECT_EQ(GETATTRVALUES(work, state, &number, &all, &count, values), 0);
  EXPECT_DOUBLE_EQ(values[0], 10);
  EXPECT_DOUBLE_EQ(values[1], 5);
  // P is a set and no attribute, so there is no length to give.
  EXPECT_EQ(GETATTRLENGTH(work, state, "P", &length, &number), 0);

  length = 1;
  const int set = GETATTRSET(work, state, "X", &length);
  room = 100;
  GETSETNAME(work, state, &set, names, &room);
  EXPECT_EQ(std::string(names, room), "P");
  room = 100;
  EXPECT_EQ(GETSETMEMBERS(work, state, &set, names, &room), 0);
  EXPECT_EQ(std::string(names, room), std::string("A\0B\0", 4));
  room = 3;
  EXPECT_EQ(GETSETMEMBERS(work, state, &set, names, &room), 2);
  // Both members with their zero bytes take 4 bytes, one more than offered.
  EXPECT_EQ(room, 4);
  EXPECT_EQ(GETVARPRIMAL(work, state, "X", &length, values), 0);
  EXPECT_DOUBLE_EQ(values[1], 5);
  EXPECT_EQ(GETVARPRIMAL(work, state, "P", &length, values), 1);

  // From a constraint's name to the row that the other calls know.
  int rows[2], capacity = 2;
  length = 3;
  double slack, dual;
  // One row bears this name, though there is room for two; its number then serves GETVARVALUE and
  // ROWNAME.
  EXPECT_EQ(GETNUMBERS(work, state, "TOT", &length, &capacity, rows), 1);
  GETVARVALUE(work, state, rows, &slack, &dual);
  // One more unit in TOT can only go to X( B), which earns 3, as X( A) is at its limit.
  EXPECT_DOUBLE_EQ(dual, 3);
  // A negative room must come back as 0 rather than be taken for a size.
  room = -1;
  ROWNAME(work, state, rows, names, &room);
  EXPECT_EQ(room, 0);
}

TEST(Queries, HaveNoNumberForWhatIsMissing) {
  // The limits on X contradict each other, so it has no value, while Y has its value from the
  // data. SOLVER still has to return true for such a model, as Solved expects it.
  Solved model("MIN = X; X >= 3; X <= 2; DATA: Y = 7; ENDDATA");
  for (const char* name : {"X", "Y"}) {
    int length = 1, capacity = 1, number = 0;
    // value starts as 0, so a NaN can only come from the call.
    double value = 0, redcost;
    GETNUMBERS(&model.work, &model.state, name, &length, &capacity, &number);
    GETVARBOUNDS(&model.work, &model.state, &number, &value, &redcost);
    EXPECT_EQ(std::isnan(value), *name == 'X') << value;
  }
}

TEST(Queries, OutlineAndCounts) {
  Solved model("TITLE SHOP; MAX = 20*X + 30*Y; [LIMX] X <= 60; [LIMY] Y <= 50; X + 2*Y <= 120;");
  std::string view;
  for (const OBJVIEWENTRY& entry : model.state.output.OBJVWENTRIES)
    view += std::to_string(entry.kind) + ' ' + std::to_string(entry.level) + ' ' + entry.name + '\n';
  // The objective and the last constraint have no names; they stand under a heading of their own
  // by their row numbers, 1 and 4.
  EXPECT_EQ(view, "0 0 MODEL SHOP:\n17 1 ROWS:\n12 2 LIMX\n12 2 LIMY\n13 2 <UNNAMED ROWS>\n12 3 1\n12 3 4\n"
                  "16 1 SCALARS:\n10 2 X\n10 2 Y\n");
  int kind, level, room = 100;
  // Entries count from 1, so the count is also the number of the last one.
  const int last = GETOBJVWCOUNT(&model.work, &model.state), beyond = last + 1;
  EXPECT_EQ(last, 10);
  char name[100];
  GETOBJVWOBJ(&model.state, &last, &kind, &level, name, &room);
  EXPECT_EQ(std::string(name, room), "Y");
  GETOBJVWOBJ(&model.state, &beyond, &kind, &level, name, &room);
  // A kind of -1 tells that there is no such entry.
  EXPECT_EQ(kind, -1);
  // Pairs of a code and the count expected for it; -1 marks a code that the call must reject,
  // returning true and storing -1.
  const std::pair<int, int> items[] = {{25, 1}, {27, 1}, {31, 2}, {33, 2}, {65, 1}, {68, 4}, {9, -1}};
  for (auto [code, wanted] : items) {
    int whole = 0;
    double real = 0;
    EXPECT_EQ(LINKTOTALM(model.state, 0, code, real, whole), wanted < 0) << code;
    EXPECT_EQ(whole, wanted) << code;
  }
}

// Puts a table into one line, the headings first and "| " before each row, so that a case can give
// it as a single string.
std::string text(const LISTTABLE& table, const std::vector<std::string>& headings) {
  std::string all;
  for (const std::string& heading : headings) all += heading + ' ';
  for (int r = 0; r < table.rows; ++r)
    for (int c = 0; c < table.columns; ++c) {
      const CELL& cell = table.at(r, c);
      char number[32];
      std::snprintf(number, sizeof number, "%g", cell.number);
      all += (c == 0 ? "| " : "") + (cell.kind == CELL::NUMBER ? std::string(number) : cell.text) + ' ';
    }
  return all;
}

TEST(Queries, TablesOfObjects) {
  // The condition keeps only the pair ( A, B) of the four, so X has one element, which earns C( B)
  // = 3.
  Solved model("SETS: P /A B/: C; L( P, P)| &1 #LT# &2: X; ENDSETS DATA: C = 5 3; ENDDATA\n"
               "MAX = @SUM( L( I, J): C( J) * X( I, J)) + Z - Z^2; [TOP] @SUM( L: X) + Z <= 4;\n"
               "Z <= 1; @GIN( X( 1, 2)); @BND( 0, Z, 9);");
  model.state.options.DUALCO = 0; // no column for what was not computed
  const struct {
    int report;
    const char *label, *table;
  } cases[] = {
      {REPORT_SET, "L( P, P)", "P P | A B "},
      {REPORT_SETATTRIBUTES, "P", "P C | A 5 | B 3 "},
      {REPORT_ATTRIBUTEALL, "X", "VARIABLE PRIMAL LOWER UPPER TYPE CLASS | X( A, B) 4 0 1e+307 I L "},
      {REPORT_ROW, "TOP", "ROW SLACK | TOP 0 "},
      {REPORT_ROW, "3", "ROW SLACK | 3 1 "},
      {REPORT_SCALARALL, "Z", "VARIABLE PRIMAL LOWER UPPER TYPE CLASS | Z 0 0 9 C N "},
  };
  for (const auto& c : cases) {
    LISTTABLE table;
    std::vector<std::string> headings;
    EXPECT_TRUE(BUILDLISTTABLE(model.state, c.report, c.label, table, headings));
    EXPECT_EQ(text(table, headings), c.table);
  }
  // L is the second set declared, after P, and its members are named by pairs.
  EXPECT_EQ(MEMBERNAMES(model.state, 2), std::vector<std::string>{"( A, B)"});
}

} // namespace
