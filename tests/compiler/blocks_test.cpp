// Every statement of CALC may stand first and last in every block.
#include <gtest/gtest.h>

#include "engine/compiler/state_table.h"
#include "engine/compiler/token_table.h"
#include "tests/compiler/words.h"

namespace {

class CALCSECTION {
public:
  CALCSECTION() {
    engine_.state.solution.LOOKING = true; // charts may be named
    EXPECT_EQ(compile(engine_, before_), 0);
    start_ = engine_.state.program.NUMINS;
  }

  // What a text compiles to, empty when it is refused.
  std::string operator()(const std::string& text) {
    return compile(engine_, before_ + "CALC: " + text + " ENDCALC") ? "" : words(engine_, start_);
  }

private:
  const std::string before_ = "SETS: PROD/ A, B, C/: X, Y; STEP( PROD, PROD)/ A B/; ENDSETS "
                              "DATA: X = 1 2 3; ENDDATA SUBMODEL U: N = 1; ENDSUBMODEL "
                              "PROCEDURE P: N = 2; ENDPROCEDURE ";
  Engine engine_;
  int start_ = 0;
};

// The statements that begin with a token, among many that might.
std::vector<std::string> statementsOf(int token, CALCSECTION& compiled) {
  const std::string text = TOKENTABLE[token].text;
  switch (token) {
  case TK_NAME:
    return {"N = 3",
            "X( 1) = 3",
            "P",
            "X = @RANK( Y)",
            "X = @TEXT( 'F')",
            "X, N = @OLE( 'F')",
            "Y = @ODBC( 'F', 'T', 'C')"};
  case TK_IFC: return {"@IFC( N: K = 1)", "@IFC( N: K = 1; @ELSE K = 2)"};
  case TK_WHILE: return {"@WHILE( N: N = 0)"};
  case TK_FOR: return {"@FOR( PROD: N = 1)"};
  case TK_WRITEFOR: return {"@WRITEFOR( PROD: 'A')"};
  case TK_INSERT: return {"@INSERT( STEP, N, 2)", "@INSERT( STEP, N, N)"};
  }
  std::vector<std::string> statements;
  const bool link = TOKENTABLE[token].kind == TC_LINK;
  const std::vector<std::string> outputs = {
      " = X",         " = 'A'",        " = N, X",       " = @DUAL( X)",
      " = @STATUS()", " = @TABLE( X)", " = @WRITE( N)", " = @WRITEFOR( PROD: X)"};
  for (const char* arguments :
       {"N", "'A'", "", "U", "'A', N", "'A', 'B', 'C'", "'A', 'B', 'C', X", "'A', 'B', 'C', X, Y",
        "'A', 'B', 'C', X, Y, X", "'A', 'B', 'C', P, N, 1, 2, N", "'A', 'B', 'C', P, N, 1, 2, K, 1, 2, N"}) {
    for (const std::string& output : link ? outputs : std::vector<std::string>{""}) {
      const std::string statement = text + " " + arguments + ")" + output;
      if (!compiled(statement + ";").empty()) statements.push_back(statement);
    }
    if (!statements.empty()) break;
  }
  return statements;
}

TEST(Blocks, TakeEveryStatement) {
  CALCSECTION compiled;
  std::vector<std::string> heads = {"@FOR( PROD: "};
  for (std::string condition : {"N", "( N)", "X( 1) #EQ# 1", "@ABS( N) #GT# K", "1 #LT# N", "@SIZE( PROD)",
                                "N #LT# 2 #AND# K", "@IN( STEP, N, K)", "@INDEX( PROD, A) #EQ# N"})
    for (std::string block : {"@IFC( %: ", "@WHILE( %: ", "@FOR( PROD | %: ", "@IFC( %: N = 1; @ELSE "})
      heads.push_back(block.replace(block.find('%'), 1, condition));

  std::vector<CANDIDATE> beginnings = TOKENSOFSTATE(ST_CALC).classes;
  for (const auto& row : TOKENSOFSTATE(ST_CALC).literals)
    beginnings.insert(beginnings.end(), row.begin(), row.end());
  for (const CANDIDATE& beginning : beginnings) {
    const int token = beginning.token;
    if (token == TK_SEMICOLON || token == TK_ENDCALC || token == TK_BRACKET) continue;
    const std::vector<std::string> statements = statementsOf(token, compiled);
    EXPECT_FALSE(statements.empty()) << "no arguments in this test that suit " << TOKENTABLE[token].text;
    for (const std::string& statement : statements) {
      const std::string alone = compiled(statement + ";");
      const bool loops =
          alone.find("SETUP") != std::string::npos; // their indices have other places in a block
      for (const std::string& head : heads)
        for (const char* end : {");", ";);", "; K = 1);"}) {
          const std::string inside = compiled(head + statement + end);
          EXPECT_NE(inside, "") << head << statement << end;
          EXPECT_TRUE(loops || inside.find(alone) != std::string::npos) << head << statement << end;
        }
    }
  }
}

} // namespace
