/*
 * Checks that a model survives the way through the library's instruction lists. Models are loaded,
 * read back as matrix and as lists, and compared member by member, first between a model and one
 * loaded from its lists, then between loads with different numbers of threads. The last test
 * writes its lists directly, without formulas, to make them large.
 */
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

namespace {

struct MATRIXDATA {
  double constant;
  std::vector<double> cost, rhs, coef;
  std::vector<int> begin, row;
  // Brings a memberwise == with it, which is what the tests use. Numbers are compared exactly,
  // without a tolerance.
  auto operator<=>(const MATRIXDATA&) const = default;

  // The entries must be counted first, since coef and row are sized by that count before the
  // library fills them. Sense and row types are fetched into locals and take no part in
  // comparisons.
  MATRIXDATA(int model, int columns, int rows) : cost(columns), rhs(rows), begin(columns + 1) {
    int sense, entries;
    EXPECT_EQ(QSgetInfo(model, persa::ITEM_NONZEROS, &entries), 0);
    coef.resize(entries);
    row.resize(entries);
    std::string type(rows, ' ');
    EXPECT_EQ(QSgetLPData(model, &sense, &constant, cost.data(), rhs.data(), type.data(), begin.data(),
                          nullptr, coef.data(), row.data(), nullptr, nullptr),
              0);
  }
};

// A model's instruction lists as the library gives them out.
struct LISTDATA {
  int words, numbers, sense;
  std::string rowType, columnType;
  std::vector<int> code, begin, length;
  std::vector<double> number, lower, upper;
  auto operator<=>(const LISTDATA&) const = default;

  // begin and length have one element more than there are rows: element 0 belongs to the
  // objective, element i + 1 to row i.
  LISTDATA(int model, int columns, int rows)
      : rowType(rows, ' '), columnType(columns, ' '), begin(rows + 1), length(rows + 1), lower(columns),
        upper(columns) {
    EXPECT_EQ(QSgetInfo(model, persa::ITEM_WORDS, &words), 0);
    EXPECT_EQ(QSgetInfo(model, persa::ITEM_NUMBERS, &numbers), 0);
    code.resize(words);
    number.resize(numbers);
    EXPECT_EQ(QSgetInstruct(model, &sense, rowType.data(), columnType.data(), words, numbers, nullptr,
                            code.data(), number.data(), begin.data(), length.data(), lower.data(),
                            upper.data()),
              0);
  }
};

// Lists of linear rows are not kept but written anew: they must mean the same.
TEST(InstructionLists, ComeBackSoThatTheyCanBeLoaded) {
  FORMULA x = column(0), y = column(1), z = column(2);
  SMALLMODEL model{-1, "CIB", {0, 0, 0}, {10, 5, 1}, 3 * x - y + 7, {}};
  // One row repeats a column (2x - x), one has a product, one has no column at all, and one mixes
  // a function with a linear term.
  model.rows = {2 * x + 3 * y - x <= 4, x * y + z >= 1, FORMULA(2) <= 3, call(SC_EXP, {x}) - 2 * z == 5};
  LOADED first, second;
  ASSERT_EQ(first.load(model), 0);

  LISTDATA lists(first, 3, 4);
  EXPECT_EQ(lists.rowType, "LGLE");
  ASSERT_EQ(QSloadNLPCode(second, 4, 1, 3, lists.numbers, &lists.sense, lists.rowType.data(),
                          lists.columnType.data(), lists.code.data(), lists.words, nullptr,
                          lists.number.data(), nullptr, &lists.begin[0], &lists.length[0], &lists.begin[1],
                          &lists.length[1], lists.lower.data(), lists.upper.data()),
            0);
  EXPECT_EQ(MATRIXDATA(first, 3, 4), MATRIXDATA(second, 3, 4));
  // Equal word counts show that writing the lists out a second time doesn't change their length.
  for (int item : {persa::ITEM_WORDS, persa::ITEM_NONZEROS, persa::ITEM_CLASS}) {
    int a, b;
    EXPECT_EQ(QSgetInfo(first, item, &a), 0);
    EXPECT_EQ(QSgetInfo(second, item, &b), 0);
    EXPECT_EQ(a, b) << item;
  }
}

// Depends on nothing but its arguments, so the result can't differ with the thread that asks for
// it.
int userSum(int, int count, const double* argument, void*, double* result) {
  *result = 0;
  for (int i = 0; i < count; ++i) *result += argument[i];
  return 0;
}

// Large models are read by several threads: that must not show.
TEST(InstructionLists, AreReadAlikeByAnyNumberOfThreads) {
  constexpr int ROWS = 8000;
  FORMULA x = column(0), y = column(1), z = column(2);
  SMALLMODEL model{1, "CCC", {0, 0, 0}, {10, 5, 1}, x * y, {}};
  for (int i = 0; i < ROWS; ++i) {
    // z occurs twice and has to be merged. In every third row y cancels out as well: for i = 2 the
    // linear part is 2z + 2x - y + 3z + 3z + y = 8z + 2x.
    FORMULA linear = i * z + 2 * x - y + 3 * z;
    model.rows.push_back(i % 3 == 0   ? linear <= i
                         : i % 3 == 1 ? linear + x * y >= i
                                      : linear + 3 * z + y == call(SC_EXP, {x}) + i);
  }
  // Threads and the user's function must be set before the load, because the load reads the lists
  // and evaluates constant calls.
  auto load = [&](int threads, LOADED& loaded) {
    EXPECT_EQ(QSsetModelIntParameter(loaded, persa::PAR_THREADS, threads), 0);
    EXPECT_EQ(QSsetUsercalc(loaded, userSum, nullptr), 0);
    return loaded.load(model);
  };
  // Reads the model by reference, so the second call sees the changed row 7000.
  auto expectSame = [&] {
    LOADED one, four;
    ASSERT_EQ(load(1, one), 0);
    ASSERT_EQ(load(4, four), 0);
    EXPECT_EQ(LISTDATA(one, 3, ROWS), LISTDATA(four, 3, ROWS));
    EXPECT_EQ(MATRIXDATA(one, 3, ROWS), MATRIXDATA(four, 3, ROWS));
  };
  expectSame();
  model.rows[7000] = call(SC_USER, {1, 2}) * x <= 3; // its value is asked for once, on the calling thread
  expectSame();

  // Two rows fail, in places that different threads may read. The first in order must be reported,
  // whichever is met first.
  for (int row : {3000, 5000}) model.rows[row] = x / 0 <= 1;
  LOADED failing;
  EXPECT_EQ(load(4, failing), persa::ERR_NOVALUE);
  int row;
  EXPECT_EQ(QSgetErrorRowIndex(failing, &row), 0);
  EXPECT_EQ(row, 3000);
}

// A long objective and a large matrix are shared out among the threads too.
TEST(InstructionLists, OfAWideModelAreReadAlikeByAnyNumberOfThreads) {
  constexpr int COLUMNS = 60000, ROWS = COLUMNS / 2;
  std::vector<int> code, begin, length;
  std::vector<double> number;
  // Starts a list with the constant 3, so that each later term can simply end in SC_PLUS.
  auto open = [&] {
    begin.push_back(int(code.size()));
    code.insert(code.end(), {SC_MARK, MARK_START, SC_PUSHNUM, int(number.size())});
    number.push_back(3);
  };
  auto add = [&](double coefficient, int j) {
    code.insert(code.end(), {SC_PUSHNUM, int(number.size()), SC_PUSHVAR, j, SC_MULTIPLY, SC_PLUS});
    number.push_back(coefficient);
  };
  auto close = [&] { length.push_back(int(code.size()) - begin.back()); };
  open();
  for (int j = 0; j < COLUMNS; ++j) {
    // Happens once, at j = 44999: the extra -1 turns its cost of 44999 % 7 = 3 into 2.
    if (j % 45000 == 44999) code.insert(code.end(), {SC_PUSHVAR, j, SC_MINUS}); // not like the others
    add(j % 7, j);
  }
  // Column 5 comes again at the far end of the objective: 5 + 2 = 7 must be added up across the
  // shares of the threads.
  add(2, 5);
  close();
  for (int i = 0; i < ROWS; ++i) {
    open();
    for (int j = 2 * i; j < 2 * i + 3 && j < COLUMNS; ++j) add(i + j, j);
    // The middle condition works as an if: only rows whose number ends in 000, 001 or 002 get
    // these 120 further entries, some of them in columns they already have.
    for (int j = i % 1000; i % 1000 < 3 && j < COLUMNS; j += 500) add(i - j, j);
    close();
  }
  const std::string rowType(ROWS, 'L'), columnType(COLUMNS, 'C');
  const std::vector<double> lower(COLUMNS), upper(COLUMNS, 9);
  auto matrix = [&](int threads) {
    LOADED model;
    EXPECT_EQ(QSsetModelIntParameter(model, persa::PAR_THREADS, threads), 0);
    int sense = 1;
    EXPECT_EQ(QSloadNLPCode(model, ROWS, 1, COLUMNS, int(number.size()), &sense, rowType.data(),
                            columnType.data(), code.data(), int(code.size()), nullptr, number.data(), nullptr,
                            &begin[0], &length[0], &begin[1], &length[1], lower.data(), upper.data()),
              0);
    return MATRIXDATA(model, COLUMNS, ROWS);
  };
  const MATRIXDATA one = matrix(1);
  EXPECT_EQ(one.cost[5], 7);
  EXPECT_EQ(one.cost[44999], 44999 % 7 - 1);
  for (int threads : {-1, 4}) EXPECT_TRUE(one == matrix(threads)) << threads;
}

} // namespace
