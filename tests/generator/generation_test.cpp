// The small program of tests/support/sample_program.h on its way to the solver library.
#include "engine/core/numbering.h"
#include "engine/generator/generation.h"

#include <gtest/gtest.h>

#include "engine/scalarisation/TALMOF05.h"
#include "engine/session/environment.h"
#include "engine/session/persa_adapters.h"
#include "tests/support/sample_program.h"

namespace {

struct Generator : SampleProgram {
  Generator() {
    CREATEPERSA(state);
    state.vars.NVARCAP = state.vars.NUMVAR;
    SIZEBLK(work, state, state.program.SUBMODELSETS, 1);
    BLOCK<int> used;
    put(used, {1, 2});
    handles(work, state, state.program.SUBMODELSETS)[1] = used;
    put(state.program.SUBMODELSETN, {2});
  }
  ~Generator() { QSdeleteEnv(&state.gen.QSENV); }

  bool generate() { return GENMODEL(work, state, 0, nullptr); }
  // A linear model's lists do not outlive its generation.
  bool scalarise() { return generate() && SCALARIZEMODEL_P(work, state) == 0; }
  template <class T>
  std::string list(BLOCK<T> block, int count) {
    auto values = elements(work, state, block);
    return list(values.begin(), values.begin() + count);
  }
  template <class LIST>
  static std::string list(const LIST& values) {
    return list(values.data(), values.data() + values.size());
  }
  template <class T>
  static std::string list(const T* first, const T* last) {
    std::ostringstream text;
    for (const T* value = first; value != last; value++) text << (value == first ? "" : " ") << *value;
    return text.str();
  }
};

TEST(Generation, NumbersRowsAndVariables) {
  Generator model;
  ASSERT_TRUE(model.generate());
  const ROWSTATE& rows = model.state.rows;
  const VARIABLESTATE& vars = model.state.vars;
  const GENERATEDSTATE& gen = model.state.gen;
  EXPECT_EQ(rows.NUMCON, 7);
  EXPECT_EQ(rows.OBJROW, 1);
  EXPECT_EQ(gen.NFIXED, 1);
  EXPECT_EQ(gen.NEXPVARS, 3);
  EXPECT_EQ(gen.NPARAMS, 6);
  EXPECT_EQ(gen.NDUMMY, 0);
  EXPECT_EQ(model.list(rows.NRTYPE, 7), "2 0 1 1 -1 -1 0");
  EXPECT_EQ(model.list(rows.HROWCODE, 7), "4 37 78 78 113 113 140");
  EXPECT_EQ(model.list(rows.ROWNAMENO, 7), "1 0 2 2 3 3 0");
  EXPECT_EQ(model.list(rows.HEQNVARS, 7), "0 1 0 0 0 0 3");
  EXPECT_EQ(model.list(rows.HROWFRAMES, 12), "1 1 1 3 1 1 1 2 1 1 2 3");
  EXPECT_EQ(model.list(rows.HROWFRAMESTART, 8), "1 1 1 3 5 9 13 13");
  EXPECT_EQ(model.list(rows.HROWPERM, 7), "2 1 3 4 5 6 7");
  EXPECT_EQ(model.list(rows.HROWPOS, 7), "2 1 3 4 5 6 7");
  EXPECT_EQ(model.list(rows.HROWVARS, 2), "1 1");
  EXPECT_EQ(model.list(rows.HROWVARSTART, 8), "1 1 2 2 2 2 2 3");
  EXPECT_EQ(model.list(vars.HFIXVARS, 10), "1 4 7 10 9 8 6 5 3 2");
  EXPECT_EQ(model.list(vars.HVARPOS, 10), "1 10 9 2 8 7 3 6 5 4");

  const ROWORDER order(model.work, model.state);
  std::vector<int> constraint, row;
  for (int i = 1; i <= 7; i++) constraint.push_back(order.constraint(i));
  for (int i = OBJECTIVE; i < order.end(); i++) row.push_back(order.row(i));
  EXPECT_EQ(model.list(constraint), "-1 -2 0 1 2 3 4");
  EXPECT_EQ(model.list(row), "1 3 4 5 6 7");
}

TEST(Generation, WritesScalarLists) {
  Generator model;
  for (int threads : {1, 3, 8}) {
    model.state.options.NTHRDS = threads;
    ASSERT_TRUE(model.scalarise());
    const SCALARSTATE& store = model.state.scalar;
    EXPECT_EQ(
        model.list(store.SCALARINS),
        "1070 -101 1062 0 1062 1 1063 0 1003 1001 1062 2 1063 1 1003 1001 1062 3 1063 2 1003 1001 1070 -200 "
        "1070 -101 1063 0 1062 4 1002 "
        "1070 -101 1063 2 1062 5 1002 "
        "1070 -101 1063 0 1062 6 1001 1063 1 1002 "
        "1070 -101 1063 1 1062 7 1001 1063 2 1002 "
        "1070 -101 1062 8 1063 0 1001 1063 1 1001 1070 -200 1062 9 1062 10 1003 1002");
    EXPECT_EQ(model.list(store.SCALARCONST), "0 3 2 4 5 6 2 2 0 3 2");
    EXPECT_EQ(store.OBJSENSE, -1);
    EXPECT_EQ(store.OBJINSSTART, 0);
    EXPECT_EQ(store.OBJINSLEN, 24);
    EXPECT_EQ(model.list(store.ROWINSSTART), "24 31 38 48 58");
    EXPECT_EQ(model.list(store.ROWINSLEN), "7 7 10 10 18");
    EXPECT_EQ(model.list(store.ROWTYPECHAR), "L L G G E");
    EXPECT_EQ(model.list(store.VARTYPECHAR), "C C C C");
    EXPECT_EQ(model.list(store.COLLOWER), "0 0 0 0");
    EXPECT_EQ(model.list(store.COLUPPER), "1e+307 3 1e+307 1e+307");
  }
}

TEST(Generation, ReadsTheMatrixBack) {
  Generator model;
  for (int linear : {0, 1}) {
    model.state.options.LINEAR = linear;
    ASSERT_TRUE(model.generate());
    const GENERATEDSTATE& gen = model.state.gen;
    EXPECT_EQ(gen.NROWS, 6);
    EXPECT_EQ(gen.NVARS, 3);
    EXPECT_EQ(gen.NNZ, 11);
    EXPECT_EQ(gen.MODELCLASS, 1);
    EXPECT_EQ(model.list(gen.RBCOLSTART, 4), "1 5 9 12");
    EXPECT_EQ(model.list(gen.RBROW, 11), "1 2 4 6 1 4 5 6 1 3 5");
    EXPECT_EQ(model.list(gen.RBCOEF, 11), "-3 1 1 1 -2 -1 1 1 -4 1 -1");
    EXPECT_EQ(model.list(gen.RBRHS, 6), "0 5 6 -2 -2 6");
    EXPECT_EQ(model.list(gen.RBROWTYPE, 6), "-1 1 1 -1 -1 0");
    EXPECT_EQ(model.list(gen.RBOBJ, 3), "3 2 4");
  }
}

// The objective's list, without the words that open it.
TEST(Scalariser, TranslatesExpressions) {
  // N is column 0, X( A), X( B) and X( C) are 1 to 3; k stands for a number.
  const std::pair<const char*, const char*> cases[] = {
      {"PUSHN {5}", "1062 k"},
      {"PUSHINF NEGATE SETUP 1 GETNEXT 13 LINEMARK 8 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MAX GOTO -13 "
       "POPSET CLOSE 69",
       "1063 1 1063 2 1063 3 1058 3"}, // @MAX
      {"PUSHINF SETUP 1 GETNEXT 11 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MIN GOTO -11 POPSET",
       "1063 1 1063 2 1063 3 1057 3"},
      {"PUSHZ 1 SETUP 2 GETNEXT 11 BEGSUBSCR PUSHX 2 ENDSUBSCR PUSHS 3 1 ADD GOTO -11 POPSET",
       "1062 k 1063 2 1001 1063 3 1001"},
      {"PUSHV 1 PUSHN {2} POWFN", "1063 0 1062 k 1005 1070 -201"}, // @POW
      {"PUSHV 1 PUSHN {2} POW NEGATE", "1063 0 1062 k 1005 1017"},
      {"PUSHN {1} PUSHV 1 SMAX 2", "1062 k 1063 0 1058 2"}, // @SMAX
      {"BEGSUBSCR PUSHN {1} PUSHN {1} ADD ENDSUBSCR PUSHS 3 1 EXP", "1063 2 1030"},
      {"BEGSUBSCR PUSHN {1} ENDSUBSCR PUSHS 1 1 PUSHV 1 MUL", "1062 k 1063 0 1003"},
      {"BEGSUBSCR PUSHSTR 'B' INDEX 1 ENDSUBSCR PUSHS 3 1", "1063 2"},                       // @INDEX
      {"BEGSUBSCR PUSHSTR 'A' IN 1 PUSHSTR 'X' IN 1 NOT ADD ENDSUBSCR PUSHS 3 1", "1063 2"}, // @IN
  };
  for (auto& [code, expected] : cases) {
    Generator model;
    model.load({std::string("BEGROW LINEMARK 8 ") + code + " ENDROW -2"});
    model.put(model.state.program.EXPRSAFE, {1});
    ASSERT_TRUE(model.scalarise()) << code;
    const SCALARSTATE& store = model.state.scalar;
    std::string words;
    for (int i = store.OBJINSSTART + 2; i < store.OBJINSSTART + store.OBJINSLEN; i++) {
      bool number = i > store.OBJINSSTART + 2 && store.SCALARINS[i - 1] == 1062;
      words += (words.empty() ? "" : " ") + (number ? "k" : std::to_string(store.SCALARINS[i]));
    }
    EXPECT_EQ(words, expected) << code;
  }
}

} // namespace
