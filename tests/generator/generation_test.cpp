// The small program of tests/support/sample_program.h on its way to the solver library.
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/generator/generation.h"

#include <gtest/gtest.h>

#include "engine/scalarisation/TALMOF05.h"
#include "engine/session/environment.h"
#include "engine/session/persa_adapters.h"
#include "platform/numerics/scalar_opcodes.h"
#include "tests/support/sample_program.h"

namespace {

// Adds to the sample program what a generation needs besides the code: the solver environment and
// the list of sets that the submodel uses. The list holds 1 and 2, and its count of 2 has to agree
// with it.
struct Generator : SampleProgram {
  Generator() {
    need(CREATEPERSA(state));
    state.vars.NVARCAP = state.vars.NUMVAR;
    need(SIZEBLK(state, state.program.SUBMODELSETS, 1));
    BLOCK<int> used;
    put(used, {1, 2});
    handles(state, state.program.SUBMODELSETS)[1] = used;
    put(state.program.SUBMODELSETN, {2});
  }
  // Gives back the environment that the constructor made. Standing in the destructor, it also runs
  // when an ASSERT leaves a test early.
  ~Generator() { EXPECT_EQ(QSdeleteEnv(&state.gen.QSENV), 0); }

  bool generate() { return GENMODEL(state, 0, nullptr); }
  // A linear model's lists do not outlive its generation.
  bool scalarise() { return generate() && SCALARIZEMODEL_P(state) == 0; }

  // A scalar list in words. Numbers stand for themselves, V2 for column 2.
  std::string listing(int start, int length) const {
    const SCALARSTATE& store = state.scalar;
    const std::map<int, std::string> marks = {
        {MARK_START, "START"}, {MARK_PARENS, "()"}, {MARK_POWFN, "AS-FUNCTION"}};
    std::ostringstream text;
    for (int i = start; i < start + length; ++i) {
      // An operand takes the cell behind its opcode, so the index moves on a second time here, and
      // a list's length counts cells and not words. For a number the operand is an index into
      // SCALARCONST, for a variable it is the column.
      const int opcode = store.SCALARINS[i], operand = HASOPERAND(opcode) ? store.SCALARINS[++i] : 0;
      text << (text.tellp() > 0 ? " " : "");
      if (opcode == SC_PUSHNUM)
        text << store.SCALARCONST[operand];
      else if (opcode == SC_PUSHVAR)
        text << 'V' << operand;
      else if (opcode == SC_MARK)
        text << marks.at(operand);
      else
        text << SCALARNAME(opcode) << (HASOPERAND(opcode) ? " " + std::to_string(operand) : "");
    }
    return text.str();
  }

  // The objective and the constraints as one reads them.
  std::string matrix() {
    const GENERATEDSTATE& gen = state.gen;
    const auto start = ints(state, gen.RBCOLSTART), row = ints(state, gen.RBROW);
    const auto type = ints(state, gen.RBROWTYPE);
    const auto coefficient = reals(state, gen.RBCOEF), limit = reals(state, gen.RBRHS);
    // The matrix is held by columns, so it is spread into full rows first, where a missing entry
    // reads as 0. Rows count from 1, which leaves slot 0 empty.
    std::vector<std::vector<double>> rows(gen.NROWS + 1, std::vector<double>(gen.NVARS));
    for (int column = 1; column <= gen.NVARS; ++column)
      for (int i = start[column]; i < start[column + 1]; ++i) rows[row[i]][column - 1] = coefficient[i];
    std::ostringstream text;
    text << (type[1] < 0 ? "MAX" : "MIN");
    for (double value : elements(state, gen.RBOBJ)) text << ' ' << value;
    // Row 1 is the objective, whose coefficients are printed from RBOBJ above, so the constraints
    // begin at 2.
    for (int i = 2; i <= gen.NROWS; ++i) {
      text << '\n';
      for (double value : rows[i]) text << value << ' ';
      text << (type[i] < 0 ? ">= " : type[i] > 0 ? "<= " : "= ") << limit[i];
    }
    return text.str();
  }
};

TEST(Generation, NumbersRowsAndVariables) {
  Generator model;
  ASSERT_TRUE(model.generate());
  const COLUMNORDER columns(model.state);
  ASSERT_EQ(columns.count(), 3); // X of A, B and C; the second row fixes N
  // The variables of a member lie three apart and X is the third of them after N, which gives the
  // variables 4, 7 and 10.
  for (int column : {0, 1, 2}) EXPECT_EQ(columns.variable(column), 4 + 3 * column);
  // N is fixed, so it has no column and the answer is negative.
  EXPECT_LT(columns.column(1), 0);

  const ROWORDER rows(model.state);
  EXPECT_EQ(rows.row(OBJECTIVE), 1);
  EXPECT_EQ(rows.constraint(2), NOCONSTRAINT);
  ASSERT_EQ(rows.end(), 5);
  // Row 1 is the objective and row 2 the one that fixes N, so constraint 0 is row 3 and constraint
  // 4 is row 7.
  for (int constraint : {0, 1, 2, 3, 4}) {
    EXPECT_EQ(rows.row(constraint), constraint + 3);
    EXPECT_EQ(rows.constraint(constraint + 3), constraint);
  }
}

TEST(Generation, WritesScalarLists) {
  Generator model;
  // The same model is generated anew for each number of threads, so the lists must neither depend
  // on how the work is shared out nor grow from one round to the next.
  for (int threads : {1, 3, 8}) {
    model.state.options.NTHRDS = threads;
    ASSERT_TRUE(model.scalarise());
    const SCALARSTATE& store = model.state.scalar;
    EXPECT_EQ(store.OBJSENSE, -1);
    EXPECT_EQ(model.listing(store.OBJINSSTART, store.OBJINSLEN),
              "START 0 3 V0 MULTIPLY PLUS 2 V1 MULTIPLY PLUS 4 V2 MULTIPLY PLUS ()");
    // Rows keep the shape of their expression, without gathering terms. In the last one the fixed
    // N stands as the number 2, so its right part is 3 * 2.
    const std::pair<char, const char*> rows[] = {{'L', "START V0 5 MINUS"},
                                                 {'L', "START V2 6 MINUS"},
                                                 {'G', "START V0 2 PLUS V1 MINUS"},
                                                 {'G', "START V1 2 PLUS V2 MINUS"},
                                                 {'E', "START 0 V0 PLUS V1 PLUS () 3 2 MULTIPLY MINUS"}};
    ASSERT_EQ(store.ROWINSSTART.size(), std::size(rows));
    for (std::size_t row = 0; row < std::size(rows); ++row) {
      EXPECT_EQ(store.ROWTYPECHAR[row], rows[row].first);
      EXPECT_EQ(model.listing(store.ROWINSSTART[row], store.ROWINSLEN[row]), rows[row].second);
    }
    // There is one entry more here than the three columns that belong to variables.
    EXPECT_EQ(std::string(store.VARTYPECHAR.begin(), store.VARTYPECHAR.end()), "CCCC");
    EXPECT_EQ(store.COLLOWER, LARGELIST<double>(4, 0));
    EXPECT_EQ(store.COLUPPER, (LARGELIST<double>{1e307, 3, 1e307, 1e307})); // @BND
  }
}

TEST(Generation, ReadsTheMatrixBack) {
  Generator model;
  // The option must not change the result for a model that is linear anyway.
  for (int linear : {0, 1}) {
    model.state.options.LINEAR = linear;
    ASSERT_TRUE(model.generate());
    EXPECT_EQ(model.state.gen.MODELCLASS, 1);
    // The 11 are three coefficients of the objective and 1 + 1 + 2 + 2 + 2 of the constraints.
    EXPECT_EQ(model.state.gen.NNZ, 11);
    // Constants have moved to the right: X( A) + 2 - X( B) >= 0 is read back as 1 -1 0 >= -2, and
    // 3 * 2 has become 6.
    EXPECT_EQ(model.matrix(), "MAX 3 2 4\n"
                              "1 0 0 <= 5\n"
                              "0 0 1 <= 6\n"
                              "1 -1 0 >= -2\n"
                              "0 1 -1 >= -2\n"
                              "1 1 0 = 6");
  }
}

// The objective's list, without the mark that opens it.
TEST(Scalariser, TranslatesExpressions) {
  // N is column 0, X( A), X( B) and X( C) are 1 to 3.
  const std::pair<const char*, const char*> cases[] = {
      {"PUSHN {5}", "5"},
      {"PUSHINF NEGATE SETUP 1 GETNEXT 13 LINEMARK 8 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MAX GOTO -13 "
       "POPSET CLOSE 69",
       "V1 V2 V3 MAX 3"}, // @MAX
      {"PUSHINF SETUP 1 GETNEXT 11 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MIN GOTO -11 POPSET",
       "V1 V2 V3 MIN 3"},
      {"PUSHZ 1 SETUP 2 GETNEXT 11 BEGSUBSCR PUSHX 2 ENDSUBSCR PUSHS 3 1 ADD GOTO -11 POPSET",
       "0 V2 PLUS V3 PLUS"},
      {"PUSHV 1 PUSHN {2} POWFN", "V0 2 POWER AS-FUNCTION"}, // @POW
      {"PUSHV 1 PUSHN {2} POW NEGATE", "V0 2 POWER NEGATE"},
      {"PUSHN {1} PUSHV 1 SMAX 2", "1 V0 MAX 2"}, // @SMAX
      {"BEGSUBSCR PUSHN {1} PUSHN {1} ADD ENDSUBSCR PUSHS 3 1 EXP", "V2 EXP"},
      {"BEGSUBSCR PUSHN {1} ENDSUBSCR PUSHS 1 1 PUSHV 1 MUL", "3 V0 MULTIPLY"},
      {"BEGSUBSCR PUSHSTR 'B' INDEX 1 ENDSUBSCR PUSHS 3 1", "V2"},                       // @INDEX
      {"BEGSUBSCR PUSHSTR 'A' IN 1 PUSHSTR 'X' IN 1 NOT ADD ENDSUBSCR PUSHS 3 1", "V2"}, // @IN
  };
  for (auto& [code, expected] : cases) {
    Generator model;
    // Loading replaces the sample's statements, and with them the row that fixed N. That is why N
    // is a column here and X( A) moves from column 0 to 1.
    model.load({std::string("BEGROW LINEMARK 8 ") + code + " ENDROW -2"});
    model.put(model.state.program.EXPRSAFE, {1});
    ASSERT_TRUE(model.scalarise()) << code;
    // The opening mark takes two cells, its opcode and its operand, and both are passed over.
    const SCALARSTATE& store = model.state.scalar;
    EXPECT_EQ(model.listing(store.OBJINSSTART + 2, store.OBJINSLEN - 2), expected) << code;
  }
}

} // namespace
