// Every statement may stand first and last in every block.
#include <gtest/gtest.h>

#include "engine/compiler/state_table.h"
#include "engine/compiler/token_table.h"
#include "tests/compiler/words.h"

namespace {

// Compiles texts in a CALC section, or among the constraints.
class COMPILED {
public:
  // Compiles the common beginning alone, to learn how many instructions it makes. As each later
  // text has the same beginning, its own instructions start at that count.
  explicit COMPILED(bool calc) : calc_(calc) {
    engine_.state.solution.LOOKING = true; // charts may be named
    EXPECT_EQ(compile(engine_, before_), 0);
    start_ = engine_.state.program.NUMINS;
  }

  // The words, empty when the text is refused.
  std::string operator()(const std::string& text) {
    // A nonzero result of compile is a refusal. Both kinds of text start with the declarations
    // again, so one engine serves many texts.
    return compile(engine_, before_ + (calc_ ? "CALC: " + text + " ENDCALC" : text)) ? ""
                                                                                     : words(engine_, start_);
  }

private:
  // Declares names of many kinds: sets, attributes, a submodel, a procedure, a row and the plain
  // variables N and K. The argument lists below draw on them, so removing one can leave a
  // statement without a form that suits it.
  const std::string before_ = "SETS: PROD/ A, B, C/: X, Y; STEP( PROD, PROD)/ A B/; ENDSETS "
                              "DATA: X = 1 2 3; ENDDATA SUBMODEL U: N = 1; ENDSUBMODEL "
                              "PROCEDURE P: N = 2; ENDPROCEDURE [ROW] N >= K; ";
  const bool calc_;
  Engine engine_;
  int start_ = 0;
};

// Compares a statement alone with the same one in the blocks that begin so.
void compareBlocks(COMPILED& compiled, const std::string& statement, const std::vector<std::string>& heads) {
  const std::string alone = compiled(statement + ";");
  // An index gets its number from the loops around it, so PUSHX 1 alone can become PUSHX 2 within
  // a @FOR. Such statements are just required to compile.
  const bool loops = alone.find("SETUP") != std::string::npos; // their indices have other places in a block
  // The three ends put the statement last without a semicolon, last with one, and before another
  // statement.
  for (const std::string& head : heads)
    for (const char* end : {");", ";);", "; K = 1);"}) {
      // The words alone must occur here unbroken, since a block may add instructions around a
      // statement but not alter it.
      const std::string inside = compiled(head + statement + end);
      EXPECT_NE(inside, "") << head << statement << end;
      EXPECT_TRUE(loops || inside.find(alone) != std::string::npos) << head << statement << end;
    }
}

// The beginnings of blocks, with each of these conditions in the place of "%".
std::vector<std::string> headsOf(const std::vector<std::string>& blocks,
                                 const std::vector<std::string>& conditions) {
  // One head has no condition; the others pair each block with each condition. Four blocks and
  // nine conditions make 37 heads, and with three ends 111 texts for one statement.
  std::vector<std::string> heads = {"@FOR( PROD: "};
  for (const std::string& condition : conditions)
    for (std::string block : blocks) heads.push_back(block.replace(block.find('%'), 1, condition));
  return heads;
}

// The statements that begin with a token, among many that might.
std::vector<std::string> statementsOf(int token, COMPILED& compiled) {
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
  // A link needs something assigned to it, so its arguments are tried with each output; other
  // tokens get a single empty one.
  const bool link = TOKENTABLE[token].kind == TC_LINK;
  const std::vector<std::string> outputs = {
      " = X",         " = 'A'",        " = N, X",       " = @DUAL( X)",
      " = @STATUS()", " = @TABLE( X)", " = @WRITE( N)", " = @WRITEFOR( PROD: X)"};
  for (const char* arguments :
       {"N", "'A'", "", "U", "'A', N", "'A', 'B', 'C'", "'A', 'B', 'C', X", "'A', 'B', 'C', X, Y",
        "'A', 'B', 'C', X, Y, X", "'A', 'B', 'C', P, N, 1, 2, N", "'A', 'B', 'C', P, N, 1, 2, K, 1, 2, N"}) {
    for (const std::string& output : link ? outputs : std::vector<std::string>{""}) {
      // Adds just the closing parenthesis, as the token's text is expected to bring the opening
      // one.
      const std::string statement = text + " " + arguments + ")" + output;
      if (!compiled(statement + ";").empty()) statements.push_back(statement);
    }
    // Stops at the first argument list that suits, with all the outputs that went with it, which
    // keeps the number of texts down.
    if (!statements.empty()) break;
  }
  return statements;
}

TEST(Blocks, TakeEveryStatementOfCalc) {
  COMPILED compiled(true);
  const auto heads = headsOf({"@IFC( %: ", "@WHILE( %: ", "@FOR( PROD | %: ", "@IFC( %: N = 1; @ELSE "},
                             {"N", "( N)", "X( 1) #EQ# 1", "@ABS( N) #GT# K", "1 #LT# N", "@SIZE( PROD)",
                              "N #LT# 2 #AND# K", "@IN( STEP, N, K)", "@INDEX( PROD, A) #EQ# N"});
  // The beginnings come from the compiler's own table, in classes and in rows of literals. A token
  // added there is tested without a change here, or fails for want of arguments.
  std::vector<CANDIDATE> beginnings = TOKENSOFSTATE(ST_CALC).classes;
  for (const auto& row : TOKENSOFSTATE(ST_CALC).literals)
    beginnings.insert(beginnings.end(), row.begin(), row.end());
  for (const CANDIDATE& beginning : beginnings) {
    const int token = beginning.token;
    if (token == TK_SEMICOLON || token == TK_ENDCALC || token == TK_BRACKET) continue;
    const std::vector<std::string> statements = statementsOf(token, compiled);
    EXPECT_FALSE(statements.empty()) << "no arguments in this test that suit " << TOKENTABLE[token].text;
    for (const std::string& statement : statements) compareBlocks(compiled, statement, heads);
  }
}

TEST(Blocks, TakeEveryStatementOfAModel) {
  COMPILED compiled(false);
  const auto heads = headsOf({"@FOR( PROD | %: ", "@FOR( PROD: @FOR( PROD | %: K = 2); "},
                             {"N", "( N)", "X( 1) #EQ# 1", "@ABS( N) #GT# K", "@IN( STEP, N, K)"});
  // Constraints that begin with an expression have no keyword to find them by, so they are listed;
  // the declarations are added from the token table.
  std::vector<std::string> statements = {"N >= 3", "X( 1) + N <= K", "3 >= N", "@SUM( PROD: X) <= 3",
                                         "( N) = 2"};
  for (int token = 1; token <= NTOKENS; ++token) {
    if (TOKENTABLE[token].kind != TC_DECLARATION) continue;
    // Remembers the count, to see that this token has added at least one statement. Unlike
    // statementsOf, the loop keeps all argument lists that compile.
    const size_t before = statements.size();
    for (const char* arguments : {"N", "1, N", "'A', N", "1, N, 3", "'A', 1, N", "'A', 'B', 0.5",
                                  "1, 2, 3, N", "ROW, 1", "'A', ROW", "1, ROW"})
      if (const std::string call = std::string(TOKENTABLE[token].text) + arguments + ")";
          !compiled(call + ";").empty())
        statements.push_back(call);
    EXPECT_GT(statements.size(), before) << "no arguments in this test that suit " << TOKENTABLE[token].text;
  }
  for (const std::string& statement : statements) compareBlocks(compiled, statement, heads);
}

} // namespace
