#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

namespace {

struct MATRIXDATA {
  double constant;
  std::vector<double> cost, rhs, coef;
  std::vector<int> begin, row;
  auto operator<=>(const MATRIXDATA&) const = default;

  MATRIXDATA(int model, int columns, int rows)
      : cost(columns), rhs(rows), coef(20), begin(columns + 1), row(20) {
    int sense;
    std::string type(rows, ' ');
    QSgetLPData(model, &sense, &constant, cost.data(), rhs.data(), type.data(), begin.data(), nullptr,
                coef.data(), row.data(), nullptr, nullptr);
  }
};

// Lists of linear rows are not kept but written anew: they must mean the same.
TEST(InstructionLists, ComeBackSoThatTheyCanBeLoaded) {
  FORMULA x = column(0), y = column(1), z = column(2);
  SMALLMODEL model{-1, "CIB", {0, 0, 0}, {10, 5, 1}, 3 * x - y + 7, {}};
  model.rows = {2 * x + 3 * y - x <= 4, x * y + z >= 1, FORMULA(2) <= 3, call(SC_EXP, {x}) - 2 * z == 5};
  LOADED first, second;
  ASSERT_EQ(first.load(model), 0);

  int words, numbers, sense;
  QSgetInfo(first, persa::ITEM_WORDS, &words);
  QSgetInfo(first, persa::ITEM_NUMBERS, &numbers);
  std::string rowType(4, ' '), columnType(3, ' ');
  std::vector<int> code(words), begin(5), length(5);
  std::vector<double> number(numbers), lower(3), upper(3);
  ASSERT_EQ(QSgetInstruct(first, &sense, rowType.data(), columnType.data(), words, numbers, nullptr,
                          code.data(), number.data(), begin.data(), length.data(), lower.data(),
                          upper.data()),
            0);
  EXPECT_EQ(rowType, "LGLE");
  ASSERT_EQ(QSloadNLPCode(second, 4, 1, 3, numbers, &sense, rowType.data(), columnType.data(), code.data(),
                          words, nullptr, number.data(), nullptr, begin.data(), length.data(), &begin[1],
                          &length[1], lower.data(), upper.data()),
            0);
  EXPECT_EQ(MATRIXDATA(first, 3, 4), MATRIXDATA(second, 3, 4));
  for (int item : {persa::ITEM_WORDS, persa::ITEM_NONZEROS, persa::ITEM_CLASS}) {
    int a, b;
    QSgetInfo(first, item, &a);
    QSgetInfo(second, item, &b);
    EXPECT_EQ(a, b) << item;
  }
}

} // namespace
