/*
 * Compiles short model texts and compares the sets, members, values and message numbers that
 * result. Members come from the declarations or, for sets declared without them, from data that
 * names or implies them. Texts to be refused are compared by message number. The data tests share
 * the declarations in SETS, so the members there decide how many values fit.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/compiler/set_checks.h"
#include "engine/executors/tuple_positions.h"
#include "tests/sets/model.h"

namespace {

// Entry 0 is skipped, as the tables count from 1.
std::string listOf(Model& model, BLOCK<int> block, int count) {
  std::string text;
  for (int i = 1; i <= count; ++i) text += (i > 1 ? " " : "") + std::to_string(ints(model.state, block)[i]);
  return text;
}

TEST(SetSections, FillTheTablesOfAModel) {
  // The filter keeps pairs whose second member follows the first, at positions 1 2 and 2 3. Two
  // attributes on the left take values in turns, so PRICE gets 3 2 4 and CAP gets 5 0 6.
  Model m("SETS:\n PROD/ A, B, C/: PRICE, CAP, X;\n STEP( PROD, PROD) | &2 #EQ# &1 + 1;\nENDSETS\n"
          "DATA:\n PRICE, CAP = 3 5  2 0  4 6;\nENDDATA\n");
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("PROD") + "; " + m.members("STEP"), "A B C; (A,B) (B,C)");
  EXPECT_EQ(m.values("PRICE") + "; " + m.values("CAP") + "; " + m.values("X"), "3 2 4; 5 0 6; - - -");
  EXPECT_EQ(m.status("CAP", 3), VS_DATA);
  EXPECT_EQ(m.status("X", 3), VS_OPEN);
  EXPECT_TRUE(CHECKSPARSESETS(m.state));
}

TEST(SetSections, TakeMembersAsNamesRangesAndTuples) {
  struct {
    // &1, &2 and &3 count the single indices of a tuple through nested sets, so E(D, S) with D
    // over S and S has three. Where D is C A, the tuples of E follow that order; A has no smaller
    // partner, which leaves (C,A) and (C,B).
    const char *declarations, *set, *members;
  } cases[] = {{"S/A B C/;", "S", "A B C"},
               {"S/1..5/;", "S", "1 2 3 4 5"},
               {"S/JAN..DEC/;", "S", "JAN FEB MAR APR MAY JUN JUL AUG SEP OCT NOV DEC"},
               {"S/mon..fri/;", "S", "MON TUE WED THU FRI"},
               {"S/A1..A9/;", "S", "A1 A2 A3 A4 A5 A6 A7 A8 A9"},
               {"S/A, 3D, B/;", "S", "A 3D B"},
               {"S/A B/; T/X Y/; D(S, T);", "D", "(A,X) (A,Y) (B,X) (B,Y)"},
               {"S/A B/; T/X Y/; D(S, T)/A Y, B X/;", "D", "(A,Y) (B,X)"},
               {"S/A B C/; D(S)/C A/; E(D, S)| &1 #GT# &2;", "E", "(C,A) (C,B)"},
               {"S/A B/; D(S, S); E(D, S)/A B A/; F(E)| &3 #LT# &2;", "F", "(A,B,A)"},
               {"S/A B/; D(S, S) / /;", "D", ""}};
  for (auto& c : cases) {
    Model m("SETS: " + std::string(c.declarations) + " ENDSETS");
    ASSERT_EQ(m.message, 0) << c.declarations;
    EXPECT_EQ(m.members(c.set), c.members) << c.declarations;
  }
}

TEST(SetSections, RefuseWhatIsNoDeclaration) {
  // Some cases are close to valid ones: A B A does not divide into pairs, A A names a member
  // twice, and C belongs to S but not to the members listed for D.
  struct {
    const char* declarations;
    int message;
  } cases[] = {{"S/A B/; S/C/;", 37},
               {"S/A B/: X, S;", 37},
               {"D(S);", 24},
               {"S/A B/; D(S, S)/A B A/;", 40},
               {"S/A B/; T/C/; D(S, T)/A B/;", 39},
               {"S/A B/; D(S)/A A/;", 315},
               {"S/A B C/; D(S)/A B/; E(D, S)/C A/;", 159},
               {"S/A..Z9/;", 190},
               {"S/1..99999999999999999/;", 51},
               {"S/A/: X = 3;", 11}};
  for (auto& c : cases) {
    Model m("SETS: " + std::string(c.declarations) + " ENDSETS");
    EXPECT_EQ(m.message, c.message) << c.declarations;
  }
  // Sections compile in turn, so the filter can use values given before it. Only B has X above 1,
  // and Y therefore takes a single value.
  Model late("SETS: S/A B/: X; ENDSETS DATA: X = 1 2; ENDDATA SETS: D(S)| X(&1) #GT# 1: Y; ENDSETS DATA: Y = "
             "7; ENDDATA");
  EXPECT_EQ(late.message, 0);
  EXPECT_EQ(late.members("D"), "B");
  EXPECT_EQ(late.value("Y"), 7);
}

TEST(SetSections, LeaveEmptySetsOpenForData) {
  // S gets its members only in the data. E, declared without a list, then takes them over, while
  // the empty list of D is final.
  Model m("SETS: S; D(S, S)/ /; E(S): X; ENDSETS DATA: S = A B; X = 1 2; ENDDATA");
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("D") + "; " + m.members("E"), "; A B");
}

TEST(SetSections, CountAllCombinationsWithoutListingThem) {
  // D has 3000 * 1000 = 3,000,000 members, more than the 1,048,576 words asked for here, so it has
  // to be kept as a rule and not as a list.
  Model m("SETS: S/1..3000/; T/1..1000/; D(S, T); E(D, S)| &1 #GT# 2999 ; ENDSETS", 1 << 20);
  ASSERT_EQ(m.message, -1); // 9,000,000,000 combinations for E
  int d = m.set("D");
  EXPECT_EQ(ints(m.state, m.state.sets.SETMEMBERCOUNT)[d], 3000000);
  EXPECT_EQ(ints(m.state, m.state.sets.SETKIND)[d], SET_ALL);
  // Entry 0 is unused, and the indices are rounded to 3000 and 1000. The position is then 2999 *
  // 1000 + 1000 = 3,000,000.
  double indices[] = {0, 2999.9, 999.6};
  EXPECT_EQ(TUPLETOPOSITION(m.state, 0, d, indices, 2), 3000000);
  EXPECT_EQ(SETMEMBERNAME(m.state, d, 3000000), "(3000,1000)");
}

// S and T have fixed members and D has their six pairs. E has none, and so neither has N, until
// data names or implies them.
const char* const SETS = "SETS: S/A B C/: X, Y; T/P Q/: Z; E: U, V; D(S, T): W; N(S, E): M; ENDSETS ";

TEST(DataSections, GiveValues) {
  // A single value fills the whole attribute, and a place left empty between commas stays without
  // a value. Four values for U alone create four members of E. K is declared nowhere and becomes a
  // scalar.
  struct {
    const char *statements, *attribute, *values;
  } cases[] = {{"X = 1 2 3;", "X", "1 2 3"},
               {"X, Y = 1 2, 3 4  5, 6;", "Y", "2 4 6"},
               {"X Y = 1 2 3 4 5 6;", "X", "1 3 5"},
               {"X = 7;", "X", "7 7 7"},
               {"X = -1, +2 -.5E1;", "X", "-1 2 -5"},
               {"X = 1, , 3;", "X", "1 - 3"},
               {"X = , 2, ;", "X", "- 2 -"},
               {"W = 1 2 3 4 5 6;", "W", "1 2 3 4 5 6"},
               {"E = RED GREEN;", "U", "- -"},
               {"E = 4..7; U = 1 2 3 4;", "U", "1 2 3 4"},
               {"E, U = RED 5 GREEN 6;", "U", "5 6"},
               {"E, U = RED .5 GREEN .25;", "U", "0.5 0.25"},
               {"E, U, V = RED 5 1 GREEN 6 2;", "V", "1 2"},
               {"U = 9 8 7 6;", "U", "9 8 7 6"},
               {"M = 1 2 3 4 5 6;", "M", "1 2 3 4 5 6"},
               {"K = 3; X = 1 2 3;", "X", "1 2 3"}};
  for (auto& c : cases) {
    Model m(SETS + std::string("DATA: ") + c.statements + " ENDDATA");
    ASSERT_EQ(m.message, 0) << c.statements;
    EXPECT_EQ(m.values(c.attribute), c.values) << c.statements;
  }
}

TEST(DataSections, DefineMembersOfDerivedSets) {
  // An entry here is two names for D followed by a value for W.
  Model m("SETS: S/A B C/; D(S, S): W; ENDSETS DATA: D, W = A B 1  C A 2; ENDDATA");
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("D"), "(A,B) (C,A)");
  EXPECT_EQ(m.values("W"), "1 2");
  double indices[] = {0, 3, 1};
  // With 1 in place of 0 the call gives the variable of the first attribute. Indices 3 and 1 are C
  // and A, the second tuple of D.
  EXPECT_EQ(TUPLETOPOSITION(m.state, 1, m.set("D"), indices, 2), m.variable("W", 2));
}

TEST(DataSections, KeepTheFormOfCodes) {
  // Members are kept as text and not as numbers: 007 and 7 are two members, and 1e2 finds 1E2
  // without turning into 100.
  Model m("SETS: C/01067 1E2/; D(C, C): W; E: U; ENDSETS DATA: D, W = 01067 1e2 3; E, U = 007 1 7 2 0 -3; "
          "ENDDATA");
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("D"), "(01067,1E2)");
  EXPECT_EQ(m.members("E"), "007 7 0");
  EXPECT_EQ(m.values("U"), "1 2 -3");
}

TEST(DataSections, NumberTheMembersThatValuesImply) {
  // The two values of U make members 1 and 2 of E, so N has 3 * 2 = 6 pairs by the time M is read.
  Model m(SETS + std::string("DATA: U = 9 8; M = 1 2 3 4 5 6; ENDDATA"));
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.members("E"), "1 2");
  EXPECT_EQ(m.members("N"), "(A,1) (A,2) (B,1) (B,2) (C,1) (C,2)");
}

TEST(DataSections, NumberMembersThroughAnyNumberOfSets) {
  std::string sets = "SETS: S0; ";
  // T stands 100001 links away from S0, the only set that is not derived, and the three values of
  // X have to create members all the way back.
  const int last = 100000;
  for (int i = 1; i <= last; ++i) sets += "S" + std::to_string(i) + "( S" + std::to_string(i - 1) + "); ";
  Model m(sets + "T( S" + std::to_string(last) + "): X; ENDSETS DATA: X = 4 5 6; ENDDATA", 1 << 26);
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.values("X"), "4 5 6");
}

TEST(DataSections, RefuseWhatDoesNotFit) {
  // X takes three values or one, so 2 and 4 are refused. M runs over S and the open E, and 4
  // values do not divide by the three members of S. D = A A fails because A is no member of T.
  struct {
    const char* statements;
    int message;
  } cases[] = {{"X = 1 2; ", 29},
               {"X = 1 2 3 4;", 29},
               {"X = 1 2 3; X = 3 4 5;", 214},
               {"X = 1; X = 3 4 5;", 214},
               {"X, X = 1 2 3 4 5 6;", 214},
               {"X = 1 A 3;", 11},
               {"X, Z = 1 2 3 4 5 6;", 16},
               {"S = A B;", 154},
               {"E, U = RED 1 GREEN;", 156},
               {"E = RED ?;", 169},
               {"E = RED, , BLUE;", 169},
               {"E = 1.5;", 158},
               {"M = 1 2 3 4;", 278},
               {"D = A P A;", 156},
               {"D = A A;", 39},
               {"D = A P A P;", 315},
               {"E = @QRAND( 3);", 186},
               {"X, Y = @QRAND( 3);", 187},
               {"X = @QRAND( J);", 189},
               {"U = @QRAND( 3);", 124},
               {"X = @TEXT( 'no such file');", 55},
               {"X = @POINTER( 'A');", 144},
               {"X = @OLE( 'no such file');", 48}};
  for (auto& c : cases) {
    Model m(SETS + std::string("DATA: ") + c.statements + " ENDDATA");
    EXPECT_EQ(m.message, c.message) << c.statements;
  }
  // Starting values may not define members.
  EXPECT_EQ(Model(SETS + std::string("INIT: E = RED; ENDINIT")).message, 153);
}

TEST(DataSections, SpreadRandomNumbersOverTheUnitSquare) {
  const std::string sets = "SETS: S/1..50/; T/A B/; D(S, T): X, Y; L(S)/1 2/: Z; ENDSETS ";
  Model m(sets + "DATA: K = 11; X = @QRAND( 11); Y = @QRAND( K); ENDDATA");
  ASSERT_EQ(m.message, 0);
  // The argument is 11 both times, once written out and once through K, so the two sequences must
  // agree.
  EXPECT_EQ(m.values("X"), m.values("Y"));
  int cells[7][7] = {}; // 49 strata hold 49 of the 50 points
  // Members of D run through T first, so X at i and i + 1 belongs to one member of S and makes one
  // point. The cell index stays below 7 only if the values are below 1.
  for (int i = 1; i <= 99; i += 2) ++cells[int(m.value("X", i) * 7)][int(m.value("X", i + 1) * 7)];
  for (auto& row : cells)
    for (int points : row) EXPECT_GE(points, 1);
  EXPECT_EQ(Model(sets + "DATA: Z = @QRAND( 1); ENDDATA").message, 188);
}

TEST(DataSections, KeepQuestionsForTheUserWhereverTheVariablesMove) {
  Model m(SETS + std::string("DATA: X = 1 ? 3; K = ?; ENDDATA INIT: Y = ?; X = 5; ENDINIT"));
  ASSERT_EQ(m.message, 0);
  EXPECT_EQ(m.status("X", 2), VS_ASK);
  EXPECT_EQ(m.values("X"), "1 1e+307 3"); // starting values leave data alone
  // The two are member B of X and the scalar K. The single question mark for Y counts once for
  // each of its three members.
  EXPECT_EQ(m.state.vars.NDATAPROMPTS, 2);
  EXPECT_EQ(m.state.vars.NINITPROMPTS, 3);
  std::string names;
  for (int i = 0; i < 300; ++i) names += "Q" + std::to_string(i) + " ";
  // Unlike the members of an attribute, 300 scalars do not share one value.
  m.add("DATA: " + names + "= 5; ENDDATA");
  EXPECT_EQ(m.message, 29);
  m.add("DATA: " + names + "= " + names.replace(0, names.size(), std::string(600, ' ')) + "; ENDDATA");
  // The list holds variable numbers, which may change as scalars are added. Looking X and K up
  // again now shows whether it followed.
  EXPECT_EQ(listOf(m, m.state.vars.DATAPROMPTS, 2),
            std::to_string(m.variable("X", 2)) + " " + std::to_string(m.variable("K")));
}

} // namespace
