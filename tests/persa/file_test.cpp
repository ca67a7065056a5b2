/*
 * Tests reading and writing models as MPS, algebraic LP, MPI and PERSA files, and building the
 * dual of a model. Texts and written files go through one temporary place, and described() turns a
 * loaded model into text, so that two models, or a model and an expected listing, compare as
 * strings. Where the meaning counts more than the listing, the model is solved and its optimum
 * compared. Faulty files must name the line at fault and leave the model that was loaded before as
 * it was.
 */
#include "tests/persa/small_model.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

using namespace persa;

namespace {

constexpr double INF = 1e30;
const FORMULA x = column(0), y = column(1), z = column(2);

// A file in a folder of its own, gone at the end.
class FILEPLACE {
public:
  // The process id keeps test programs that run at the same time apart. Within one process only
  // one such place may live at a time: a second would share the folder, and the first to go would
  // delete it for both.
  FILEPLACE() : folder(std::filesystem::temp_directory_path() / ("persa" + std::to_string(getpid()))) {
    std::filesystem::create_directory(folder);
    // Only the name is set here. The file does not exist until something writes it, which the test
    // for a missing file relies on.
    name = folder / "model";
  }
  ~FILEPLACE() { std::filesystem::remove_all(folder); }
  // Replaces what the file held. The stream is a temporary, closed at the end of its statement, so
  // the text is on disk before the path is returned and the call can stand as an argument of a
  // reader. The pointer is good as long as this object lives.
  const char* write(const std::string& text) {
    std::ofstream(name) << text;
    return name.c_str();
  }
  std::string read() const {
    std::stringstream text;
    text << std::ifstream(name).rdbuf();
    return text.str();
  }
  std::filesystem::path folder;
  std::string name;
};

// All that a model says, in one text.
std::string described(int model) {
  // Asks for the counts first, sizes the arrays by them and then fetches the contents. Numbers are
  // printed with the stream's six digits, so 0.1234567890123456 shows as 0.123457 and smaller
  // differences between two models go unnoticed.
  std::ostringstream text;
  int columns, rows, nonzeros, quadratics, sense, sets, members, semis;
  EXPECT_EQ(QSgetDimensions(model, &columns, &rows, nullptr, &nonzeros, &quadratics, nullptr, nullptr,
                            nullptr, nullptr, nullptr, nullptr),
            0);
  std::vector<double> cost(columns), rhs(rows), value(nonzeros), lower(columns), upper(columns);
  // One more than the columns, because the entries of column j run from begin[j] up to begin[j +
  // 1], also for the last one.
  std::vector<int> begin(columns + 1), row(nonzeros), qRow(quadratics), first(quadratics), second(quadratics);
  std::vector<double> qValue(quadratics);
  std::string rowType(rows, ' '), columnType(columns, ' ');
  double constant;
  EXPECT_EQ(QSgetLPData(model, &sense, &constant, cost.data(), rhs.data(), rowType.data(), begin.data(),
                        nullptr, value.data(), row.data(), lower.data(), upper.data()),
            0);
  EXPECT_EQ(QSgetVarType(model, columnType.data()), 0);
  EXPECT_EQ(QSgetQCData(model, qRow.data(), first.data(), second.data(), qValue.data()), 0);
  // Names have up to 255 characters, and one more is needed for the closing zero.
  char name[256];
  text << (sense < 0 ? "max " : "min ") << constant << "\n";
  for (int j = 0; j < columns; ++j) {
    EXPECT_EQ(QSgetVariableNamej(model, j, name), 0);
    text << name << " " << columnType[j] << " " << cost[j] << " [" << lower[j] << "," << upper[j] << "]";
    for (int k = begin[j]; k < begin[j + 1]; ++k) text << " " << row[k] << ":" << value[k];
    text << "\n";
  }
  for (int i = 0; i < rows; ++i) {
    EXPECT_EQ(QSgetConstraintNamei(model, i, name), 0);
    text << name << " " << rowType[i] << " " << rhs[i] << "\n";
  }
  // Row -1 stands for the objective.
  for (int k = 0; k < quadratics; ++k)
    text << "q " << qRow[k] << " " << first[k] << " " << second[k] << " " << qValue[k] << "\n";
  EXPECT_EQ(QSgetSETSData(model, &sets, &members, nullptr, nullptr, nullptr, nullptr, nullptr), 0);
  EXPECT_EQ(QSgetSemiContData(model, &semis, nullptr, nullptr, nullptr), 0);
  std::vector<int> member(members), length(sets), semi(semis);
  std::vector<double> semiLower(semis), semiUpper(semis);
  std::vector<char> kind(sets);
  EXPECT_EQ(
      QSgetSETSData(model, nullptr, nullptr, kind.data(), nullptr, length.data(), nullptr, member.data()), 0);
  EXPECT_EQ(QSgetSemiContData(model, nullptr, semi.data(), semiLower.data(), semiUpper.data()), 0);
  for (int s = 0; s < sets; ++s) text << "set " << int(kind[s]) << " " << length[s] << "\n";
  // The members of all sets follow each other on one line; the lengths printed before tell them
  // apart. Lengths 2 and 3 with members 0 1 1 2 3 mean the sets 0 1 and 1 2 3.
  for (int j : member) text << " " << j;
  for (int s = 0; s < semis; ++s)
    text << "semi " << semi[s] << " " << semiLower[s] << " " << semiUpper[s] << "\n";
  return text.str();
}

// Binds the free format, so that this reader fits into the same tables as those that take only a
// model and a file.
int readMps(int model, const char* file) {
  return QSreadMPSFile(model, file, 0);
}

// A model with everything that the formats can hold.
void fill(int model) {
  const char *rows[] = {"LOW", "HIGH", "EVEN"}, *columns[] = {"X", "Y", "Z", "S1", "V"};
  EXPECT_EQ(QSloadNameData(model, "A plan", "COST", nullptr, nullptr, nullptr, const_cast<char**>(rows),
                           const_cast<char**>(columns), nullptr),
            0);
}
// Each column has another kind of bounds: only a lower one, a negative lower one on an integer,
// binary, free, and fixed at 2.5. The rows cover the three senses, and the objective has a
// constant, which formats without a place for it must carry in some other way.
const SMALLMODEL MIXED = {-1,
                          "CIBCC",
                          {0, -3, 0, -INF, 2.5},
                          {INF, 7, 1, INF, 2.5},
                          1.1 * x - 2 * y + 1e-3 * z + 4,
                          {x + y >= 1, 0.1 * x + column(3) + column(4) <= 1e9, y - 3 * z == -2}};

} // namespace

TEST(Files, ReadBackWhatTheyWrote) {
  struct {
    const char* name;
    // Lambdas that capture nothing turn into plain function pointers, so the flag for free or
    // fixed MPS can be bound here and all formats share one loop.
    int (*write)(int, const char*);
    int (*read)(int, const char*);
    bool holdsQuadratics;
  } formats[] = {
      {"free MPS", [](int m, const char* f) { return QSwriteMPSFile(m, f, 0); },
       [](int m, const char* f) { return QSreadMPSFile(m, f, 0); }, true},
      {"fixed MPS", [](int m, const char* f) { return QSwriteMPSFile(m, f, 1); },
       [](int m, const char* f) { return QSreadMPSFile(m, f, 1); }, true},
      {"MPI", QSwriteMPIFile, QSreadMPIFile, true},
  };
  for (auto& format : formats)
    for (bool isQuadratic : {false, true}) {
      SCOPED_TRACE(format.name);
      SMALLMODEL mixed = MIXED;
      // Squares and products go into both the objective and a row, as the two are kept under
      // different row numbers.
      if (isQuadratic) {
        mixed.objective = mixed.objective - x * x + 3 * x * y;
        mixed.rows[1] = 2 * x * x + x * z + y <= 20;
      }
      LOADED written, read;
      ASSERT_EQ(written.load(mixed), 0);
      fill(written);
      const char kinds[] = {SET_SOS1, SET_SOS2};
      // The first set takes members 0 up to 2 of the list and the second 2 up to 5, so column 1
      // belongs to both.
      const int begin[] = {0, 2, 5}, members[] = {0, 1, 1, 2, 3}, semi = 0, none[] = {0, 0};
      const double lower = 1.5, upper = 40;
      ASSERT_EQ(QSloadSETSData(written, 2, kinds, none, begin, members), 0);
      ASSERT_EQ(QSloadSemiContData(written, 1, &semi, &lower, &upper), 0);
      FILEPLACE place;
      ASSERT_EQ(format.write(written, place.name.c_str()), 0);
      ASSERT_EQ(format.read(read, place.name.c_str()), 0) << place.read();
      std::string expected = described(written), found = described(read);
      // X is described first and its lower bound is 0, so the first "[0," is where its bounds
      // begin. Seven characters from there are taken over from what was read; all the rest must
      // still match.
      if (format.name != std::string("MPI")) // the semicontinuous column's own bounds have no place in it
        expected.replace(expected.find("[0,"), 7, found.substr(found.find("[0,"), 7));
      EXPECT_EQ(found, expected) << place.read();
      char title[256];
      EXPECT_EQ(
          QSgetNameData(read, title, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr),
          0);
      EXPECT_STREQ(title, "A plan");
      LOADED again; // by way of the lists, which hold everything
      ASSERT_EQ(QSwriteMPIFile(read, place.name.c_str()), 0);
      ASSERT_EQ(QSreadMPIFile(again, place.name.c_str()), 0) << place.read();
      // Compares with what the first reading gave, so a difference here comes from the MPI step
      // and not from the format under test.
      EXPECT_EQ(described(again), found) << place.read();
    }
}

TEST(Files, MpiHoldsNonlinearModelsMpsDoesNot) {
  LOADED written, read;
  ASSERT_EQ(written.load({1, "CC", {0, 0}, {9, 9}, call(SC_EXP, {x}) - y, {x + y >= 1}}), 0);
  FILEPLACE place;
  EXPECT_EQ(QSwriteMPSFile(written, place.name.c_str(), 0), ERR_FORMAT);
  // A model that the format cannot hold is refused without leaving an empty or half-written file
  // behind.
  EXPECT_FALSE(std::filesystem::exists(place.name));
  ASSERT_EQ(QSwriteMPIFile(written, place.name.c_str()), 0);
  ASSERT_EQ(QSreadMPIFile(read, place.name.c_str()), 0);
  int status;
  ASSERT_EQ(QSoptimize(read, 0, &status), 0);
  double point[2];
  ASSERT_EQ(QSgetPrimalSolution(read, point), 0);
  // exp(x) is least at x = 0 and -y at y = 9, so the optimum lies in a corner, which the row x + y
  // >= 1 does not cut off.
  expectNear({0, 9}, {point[0], point[1]}, 1e-5, "column");
}

// A range adds a second row with the same coefficients and "_R" after its name. LIM 1 has 4 and a
// range of 2.5, so the new row asks for at least 1.5. EQ has 7 and a range of -3, which goes
// downwards: at most 7 and at least 4.
TEST(Files, TakeFixedMpsWithRangesAndAllBounds) {
  FILEPLACE place;
  place.write(R"(* a comment
NAME          SMALL PLAN
ROWS
 N  COST
 L  LIM 1
 G  MYROW
 E  EQ
 N  EXTRA
COLUMNS
    FIRST     COST               1.0   LIM 1              1.0
    FIRST     EXTRA              5.0
    MARKER                 'MARKER'                 'INTORG'
    SECOND    COST               2.0   MYROW              1.0
    MARKER                 'MARKER'                 'INTEND'
    THIRD     EQ                -1.0   LIM 1              3.0
    FOURTH    EQ                 1.0
RHS
    RHS       LIM 1              4.0   MYROW              1.0
    RHS       EQ                 7.0   COST             -10.0
RANGES
    RNG       LIM 1              2.5   EQ                -3.0
BOUNDS
 UP BND       FIRST              4.0
 MI BND       THIRD
 UP BND       THIRD              1.0
 UP BND       SECOND             1.0
 FR BND       FOURTH
ENDATA
)");
  LOADED model;
  int line = 0;
  char text[256] = "";
  // What is streamed into an assertion is evaluated only if it fails, so the comma expression
  // fetches the message just then and prints it.
  ASSERT_EQ(QSreadMPSFile(model, place.name.c_str(), 1), 0)
      << ((void)QSgetFileError(model, &line, text), text);
  // The right-hand side of the objective counts with its sign turned, so -10 becomes the constant
  // 10. The second free row, EXTRA, is dropped with its coefficients. SECOND stands between the
  // integer markers and has bounds 0 and 1, which makes it binary.
  EXPECT_EQ(described(model), R"(min 10
FIRST C 1 [0,4] 0:1 3:1
SECOND B 2 [0,1] 1:1
THIRD C 0 [-1e+30,1] 0:3 2:-1 3:3 4:-1
FOURTH C 0 [-1e+30,1e+30] 2:1 4:1
LIM 1 L 4
MYROW G 1
EQ L 7
LIM 1_R G 1.5
EQ_R G 4
)");
}

// Without a set's name, with a range ahead of the right-hand side, and lines that make sense as words only.
TEST(Files, TakeMpsNamesWithBlanksByTheirPlace) {
  FILEPLACE place;
  place.write(R"(NAME          BLANKS
ROWS
 N  COST
 L  DEDO3 1
 G  DEDO3 12
COLUMNS
    A  1      COST               1.0   DEDO3 1            2.0
    A  1      DEDO3 12           3.0
    A  12     DEDO3 1   0.1234567890123456
    B DEDO3 1 4
    B         COST 5
RANGES
              DEDO3 1            1.5
RHS
    RHS       DEDO3 1            4.0   DEDO3 12           1.0
BOUNDS
 UP BND       A  12              7.0
 BV BND       B
ENDATA
)");
  LOADED model, again;
  int line = 0;
  char text[256] = "";
  EXPECT_EQ(QSreadMPSFile(model, place.name.c_str(), 0), ERR_FILE); // the line of B is neither
  EXPECT_EQ(QSgetFileError(model, &line, text), 0);
  // Lines count from 1 with NAME as the first. In "B DEDO3 1 4" the words do not stand at the
  // places for fields, and read as words they give no row that exists.
  EXPECT_EQ(line, 10);
  std::string whole = place.read();
  // Moves the row's name and the number to their places, where the blank inside "DEDO3 1" no
  // longer matters. The 15 characters replaced are just the faulty text; the other lines stay as
  // they are.
  place.write(whole.replace(whole.find("    B DEDO3 1 4"), 15, "    B         DEDO3 1   4"));
  ASSERT_EQ(QSreadMPSFile(model, place.name.c_str(), 0), 0)
      << ((void)QSgetFileError(model, &line, text), text);
  // The range of 1.5 came before the right-hand side of 4 but still gives 4 - 1.5 = 2.5, so it has
  // to be applied once both are known.
  const char* expected = R"(min 0
A  1 C 1 [0,1e+30] 0:2 1:3 2:2
A  12 C 0 [0,7] 0:0.123457 2:0.123457
B B 5 [0,1] 0:4 2:4
DEDO3 1 L 4
DEDO3 12 G 1
DEDO3 1_R G 2.5
)";
  EXPECT_EQ(described(model), expected);
  ASSERT_EQ(QSwriteMPIFile(model, place.name.c_str()), 0);
  ASSERT_EQ(QSreadMPIFile(again, place.name.c_str()), 0);
  // Names with blanks must survive the MPI format as well.
  EXPECT_EQ(described(again), expected);
}

TEST(Files, HoldLargeModels) {
  constexpr int COLUMNS = 20000;
  std::string text = "NAME\nROWS\n N COST\n", bounds;
  for (int i = 0; i < COLUMNS / 2; ++i) text += " L ROW" + std::to_string(i) + "\n";
  text += "COLUMNS\n";
  for (int j = 0; j < COLUMNS; ++j) {
    std::string name = " COLUMN" + std::to_string(j);
    // Columns 2 k and 2 k + 1 share row k, and each line gives two entries, the cost and the
    // coefficient.
    text += name + " COST " + std::to_string(j % 7) + " ROW" + std::to_string(j / 2) + " 0.1\n";
    bounds += " UP BND" + name + " " + std::to_string(j) + "\n";
  }
  LOADED model, read;
  FILEPLACE place;
  ASSERT_EQ(QSreadMPSFile(model, place.write(text + "RHS\nBOUNDS\n" + bounds + "ENDATA\n"), 0), 0);
  std::string expected = described(model);
  ASSERT_EQ(QSwriteMPSFile(model, place.name.c_str(), 0), 0);
  ASSERT_EQ(QSreadMPSFile(read, place.name.c_str(), 0), 0);
  // Compared by hand, because EXPECT_EQ would print and compare line by line two texts of some
  // thirty thousand lines.
  EXPECT_TRUE(described(read) == expected);
  ASSERT_EQ(QSwriteMPIFile(model, place.name.c_str()), 0);
  // Reads into a model that is already filled, so the new contents must replace the old ones
  // completely.
  ASSERT_EQ(QSreadMPIFile(read, place.name.c_str()), 0);
  EXPECT_TRUE(described(read) == expected);
}

// A row with two different sides becomes two rows, here R2 and R2_R, and one with equal sides
// becomes a single equation. Rows without a name are called after their position, with the added
// rows counted: the last one is the sixth and so R6. A slash between letters is part of a name, as
// in a/b.
TEST(Files, TakeAlgebraicLpFiles) {
  FILEPLACE place;
  place.write(R"(\ a plan
Maximize
 obj: 2 x + 3y - 1.5 z + [ x ^ 2 + 4 x * y ] / 2 + 7
Subject To
 c1: x + y <= 10
 -2 <= x - z <= 8
 c3: 3 >= z
 last: x + 2 y + 3 z = 12
 5 <= x + a/b <= 5
Bounds
 0 <= x <= 4
 -1 <= y <= 6
 z free
General
 y
End
)");
  LOADED model;
  ASSERT_EQ(QSreadLPFile(model, place.name.c_str()), 0);
  // The brackets halved give x * x / 2 + 2 x * y. Quadratic entries are kept as those of a
  // symmetric matrix with a factor of one half before it, so the square shows as 1 and the
  // product, listed once for both orders, as 2.
  EXPECT_EQ(described(model), R"(max 7
x C 2 [0,4] 0:1 1:1 2:1 4:1 5:1
y I 3 [-1,6] 0:1 4:2
z C -1.5 [-1e+30,1e+30] 1:-1 2:-1 3:1 4:3
a/b C 0 [0,1e+30] 5:1
c1 L 10
R2 G -2
R2_R L 8
c3 L 3
last E 12
R6 E 5
q -1 0 0 1
q -1 0 1 2
)");
}

TEST(Files, NameTheLineThatIsWrong) {
  // One character more than a name may have.
  const std::string LONG(256, 'A');
  struct {
    int (*read)(int, const char*);
    std::string text;
    // The line where reading cannot go on, counted from 1. An expression may run over a line end,
    // so "x + y <=" is still fine and the fault shows on the next line at the second "<=". A text
    // that just stops is blamed on its last line.
    int line;
  } cases[] = {
      {readMps, "NAME\nROWS\n N C\n L R\nCOLUMNS\n X R 1\n X Q 2\nENDATA\n", 7},
      {readMps, "NAME\nROWS\n N C\nCOLUMNS\n X C one\nENDATA\n", 5},
      {readMps, "NAME\nROWS\n N C\n", 3},
      {QSreadLPFile, "min\n x + y\nst\n x + y <= \n <= 3\nend\n", 5},
      {QSreadLPFile, "max x st\n x <= 3\nbounds\n x < y\nend", 4},
      {QSreadLPFile, "max x st\n c: x <= 3\n c: x <= 4\nend", 3},
      {QSreadLPFile, "max x st\n c: x <= 3 + y\n d: x <= 4\nend", 2},
      {QSreadLPFile, "max x st\n x <= 3\nsos\n s1: x:1\nend", 4}, // of which kind?
      {QSreadLPFile, "max x st\n x <= 3\nsos\n s1: s2: S1:: x:1\nend", 4},
      {QSreadMPIFile, "PERSA-MPI 1\nSENSE 1\nCOLUMNTYPES CC\nLOWER 0 zero\nEND\n", 4},
      {QSreadMPIFile, "PERSA-MPI 2\nEND\n", 1},
      {readMps, "NAME\nROWS\n N " + LONG + "\n", 3},
      {readMps, "NAME\nROWS\n N C\n L " + LONG + "\n", 4},
      {readMps, "NAME\nROWS\n N C\nCOLUMNS\n " + LONG + " C 1\n", 5},
      {readMps, "NAME\nROWS\n N C\n L R\nCOLUMNS\n X R 1\nRHS\n " + LONG + " R 1\n", 8},
      {QSreadLPFile, "min\n " + LONG + "\nst\nend\n", 2},
      {QSreadMPIFile, "PERSA-MPI 1\nCOLUMNTYPES C\nCOLUMNNAMES " + LONG + "\nEND\n", 3},
      {QSreadModelParameter, "1030 100\n1030 1 2\n", 2},
      {QSreadModelParameter, "1254 -1\n", 1},
  };
  FILEPLACE place;
  // One model serves all cases, so the comparison at the end covers each failed reading.
  LOADED model;
  ASSERT_EQ(model.load(MIXED), 0);
  std::string before = described(model);
  // Nothing has been written to the place yet, so this must come before the loop.
  EXPECT_EQ(QSreadMPSFile(model, place.name.c_str(), 0), ERR_NOFILE);
  for (auto& c : cases) {
    SCOPED_TRACE(c.text);
    EXPECT_EQ(c.read(model, place.write(c.text)), ERR_FILE);
    int line;
    ASSERT_EQ(QSgetFileError(model, &line, nullptr), 0);
    EXPECT_EQ(line, c.line);
  }
  EXPECT_EQ(described(model), before);
}

// Optima that other programs find for these texts.
TEST(Files, MeanWhatTheyMeanElsewhere) {
  // Larger than the optima below by far, it marks the cases that have no solution.
  constexpr double NONE = INF; // infeasible
  // The first text maximizes X + 2 Y with X + 4 Y <= 10, written as a minimum, so X = 10 gives
  // -10. In the second one the columns are integers without bounds, which MPS readers take as 0 to
  // 1: X = Y = 1 gives -3, and only the PL bound lets X grow to 10.
  const std::string
      capacity = "NAME\nROWS\n N COST\n L CAP\nCOLUMNS\n X COST -1 CAP 1\n Y COST -2 CAP 4\nRHS\n"
                 " RHS1 CAP 10\n",
      whole = "NAME\nROWS\n N COST\n L CAP\nCOLUMNS\n M 'MARKER' 'INTORG'\n X COST -1 CAP 1\n"
              " Y COST -2 CAP 3\n M 'MARKER' 'INTEND'\nRHS\n RHS CAP 10\n",
      lp = "max\n obj: x + y + z\nsubject to\n c: x + y + z <= 9\nbounds\n x <= 3\n y <= 3\n z <= 1\n";
  // Of several sets of right-hand sides, ranges or bounds only the first counts: with B1 alone X
  // is 3 and Y is 7 / 4, which gives -6.5. A negative upper bound in MPS frees the lower side if
  // no lower bound is given, whereas in LP files the lower bound stays 0 and the model is
  // infeasible. In the last case the weights, not the order in the text, make x and y no
  // neighbours, so 3 + 1 = 4 is the best.
  const struct {
    int (*read)(int, const char*);
    std::string text;
    double optimum;
  } cases[] = {
      {readMps, capacity + "ENDATA", -10},
      {readMps, capacity + " RHS2 CAP 99\nENDATA", -10},
      {readMps, capacity + " RHS1 CAP inf\nBOUNDS\n UP B1 X 3\n UP B1 Y 4\nENDATA", -11},
      {readMps, capacity + "RANGES\n R1 CAP 2\n R1 COST 5\nENDATA", -10},
      {readMps, capacity + "BOUNDS\n UP B1 X 3\n UP B2 X 2\n FX B2 Y 0\nENDATA", -6.5},
      {readMps, capacity + "BOUNDS\n UP B1 X -2\n UP B1 Y 1\nENDATA", 0}, // no lower one is given
      {readMps, capacity + "BOUNDS\n LO B1 X 0\n UP B1 X -2\nENDATA", NONE},
      {readMps, capacity + "BOUNDS\n UP B1 X 3 $ another\n FX B1 Y 0   $one\nENDATA", -3},
      {readMps, whole + "ENDATA", -3},
      {readMps, whole + "BOUNDS\n PL BND X\nENDATA", -10},
      {readMps,
       "NAME\nOBJNAME\n B\nROWS\n N A\n N B\n G R\nCOLUMNS\n X A 5 B 3\n X R 1\nRHS\n RHS R 2\nENDATA", 6},
      {readMps, "NAME\nROWS\n N C\n G R\nCOLUMNS\n X C -1 R 1\nRHS\n RHS R 9\nRANGES\n A R 5\n B R 2\nENDATA",
       -14},
      {QSreadLPFile, "min\n x + y\nst\n 5 <= x + y <= 3\nend", NONE},
      {QSreadLPFile, "min\n x + y\nst\n 5 >= x + y >= 3\nend", 3},
      {QSreadLPFile, "max\n x\nst\n x + y >= -20\n y <= 1\nbounds\n x <= -5\nend", NONE},
      {QSreadLPFile, "min\n x + y\nst\n x + y >= 2\n 1 <= y <= 8\n R1: x <= 5\n R2_R: y >= 1.5\nend", 2},
      {QSreadLPFile, "min\n x[1] + 2 x[2,3] + [ x[1]^2 + a ^ 2]/2\nst\n x[1] + x[2,3] + a >= 2\nend", 1.75},
      {QSreadLPFile, "max\n x + 2 y\nst\n 2 x + 2 y <= 7\nBounds x <= 1\nGeneral x y\nEnd", 6},
      {QSreadLPFile, "max\n x + 2 y\nst\n 2 x + 2 y <= 7\nBinary x y\nEnd", 3},
      {QSreadLPFile, "min\n x\nst\n x + bin >= 2\n bin <= 1\nbounds -3 <= free <= 1\nend", 1},
      {QSreadLPFile, "min\n x + 3 st + such\nst\n st + such >= 2\nend", 2},
      {QSreadLPFile, lp + "sos\n s1: S1:: x:1 y:2\nend", 4},
      {QSreadLPFile, lp + "sos2\n s1: x:1 y:3 z:2\n s2:: x:1 y:2\nend", 4},
  };
  FILEPLACE place;
  for (auto& one : cases) {
    SCOPED_TRACE(one.text);
    LOADED model;
    int line = 0, status;
    ASSERT_EQ(one.read(model, place.write(one.text)), 0)
        << ((void)QSgetFileError(model, &line, nullptr), line);
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    // Stays as it is for infeasible models. If the objective cannot be fetched for another one,
    // the value is far from the expected optimum and the check fails.
    double objective = NONE;
    if (status != STATUS_INFEASIBLE) (void)QSgetInfo(model, ITEM_OBJECTIVE, &objective);
    EXPECT_NEAR(objective, one.optimum, 1e-5);
  }
}

// Also those of the second rows that ranges get.
TEST(Files, HoldNamesOfUpTo255Characters) {
  // The added row of a range needs a shorter base to make room for its ending: 240 characters and
  // "_R". The twin already has just that name, so a clash is certain.
  const std::string row(255, 'R'), twin = row.substr(0, 240) + "_R";
  FILEPLACE place;
  place.write("NAME\nROWS\n N C\n L " + row + "\n L " + twin + "\nCOLUMNS\n X " + row + " 1\nRANGES\n RNG " +
              row + " 2\nENDATA\n");
  LOADED model;
  ASSERT_EQ(readMps(model, place.name.c_str()), 0);
  char name[256];
  ASSERT_EQ(QSgetConstraintNamei(model, 0, name), 0);
  EXPECT_EQ(name, row);
  // Added rows come after those of the file, so the range's row has index 2 behind the two that
  // were named.
  ASSERT_EQ(QSgetConstraintNamei(model, 2, name), 0);
  // The clash is settled by a number at the end.
  EXPECT_EQ(name, twin + "_2");
}

TEST(Files, PlainAlgebraNamesRowsAndDeclaresBounds) {
  LOADED model;
  ASSERT_EQ(model.load(MIXED), 0);
  // None of the row names can be written as it is: one has blanks and brackets, one is a keyword
  // and one begins with a digit. The first two columns differ only by a blank and would both
  // become X_A, so the second gets another underscore.
  const char *rows[] = {"BAL( A, B)", "END", "7"}, *columns[] = {"X( A)", "X(A)", "Z", "W", "V"};
  ASSERT_EQ(QSloadNameData(model, "", nullptr, nullptr, nullptr, nullptr, const_cast<char**>(rows),
                           const_cast<char**>(columns), nullptr),
            0);
  FILEPLACE place;
  ASSERT_EQ(QSwritePERSAFile(model, place.name.c_str()), 0);
  // The format has no constant in the objective, so 4 is the cost of an extra column that its two
  // bounds fix at 1. Columns from 0 upwards need no declaration, which is why X_A has none.
  EXPECT_EQ(place.read(), R"(MAX + 1.1 X_A - 2 X_A_ + 0.001 Z + 4 CONSTANT
SUBJECT TO
BAL_A_B) + X_A + X_A_ >= 1
END_) + 0.1 X_A + W + V <= 1e+09
_7) + X_A_ - 3 Z = -2
END
SLB CONSTANT 1
SUB CONSTANT 1
GIN X_A_
SLB X_A_ -3
SUB X_A_ 7
INT Z
FREE W
SLB V 2.5
SUB V 2.5
)");

  // What is only bounded has to be named before.
  place.write("NAME\nROWS\n N C\n G R\nCOLUMNS\n X R 1\n Y C 0\nRHS\n RHS R 2\nBOUNDS\n UP B Y 4\nENDATA\n");
  LOADED bounded;
  ASSERT_EQ(readMps(bounded, place.name.c_str()), 0);
  ASSERT_EQ(QSwritePERSAFile(bounded, place.name.c_str()), 0);
  // Y is in no row and costs nothing, so the term 0 Y is there just to name it. X needs none, as
  // it is named by the row.
  EXPECT_EQ(place.read(), "MIN + 0 Y\nSUBJECT TO\nR) + X >= 2\nEND\nSUB Y 4\n");
}

// Solves a model and its dual separately. In the first case x = 2 and y = 6 give 36 + 2 = 38, and
// the prices 0, 1.5 and 1 give 12 * 1.5 + 18 = 36 plus the same constant. The second case has an
// equation, bounds other than zero and a column without a lower one.
TEST(DualModel, HasTheSameOptimumAndTheDualsAsItsPoint) {
  const SMALLMODEL cases[] = {
      {-1, "CC", {0, 0}, {INF, INF}, 3 * x + 5 * y + 2, {x <= 4, 2 * y <= 12, 3 * x + 2 * y <= 18}},
      {1, "CCC", {1, -INF, -2}, {INF, 6, 5}, 2 * x - 3 * y + z, {x + y + z >= 3, x - y == 1.5, x + z <= 9}},
  };
  for (const SMALLMODEL& primal : cases) {
    LOADED model, dual;
    ASSERT_EQ(model.load(primal), 0);
    ASSERT_EQ(QSgetDualModel(model, dual), 0);
    ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
    ASSERT_EQ(QSoptimize(dual, 0, nullptr), 0);
    double best, bestDual;
    int columns;
    ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &best), 0);
    ASSERT_EQ(QSgetInfo(dual, ITEM_OBJECTIVE, &bestDual), 0);
    // The number of columns is asked for and not taken from the rows, so the array fits whatever
    // the dual needs for bounds.
    ASSERT_EQ(QSgetInfo(dual, ITEM_COLUMNS, &columns), 0);
    EXPECT_NEAR(best, bestDual, 1e-7);
    std::vector<double> price(primal.rows.size()), point(columns);
    ASSERT_EQ(QSgetDualSolution(model, price.data()), 0);
    ASSERT_EQ(QSgetPrimalSolution(dual, point.data()), 0);
    expectNear(price, point, 1e-7, "row");
    char name[256];
    ASSERT_EQ(QSgetVariableNamej(dual, 1, name), 0);
    // The dual's columns are named after the rows that they price, so column 1 is called after the
    // second row.
    EXPECT_STREQ(name, "R2");
  }
}
