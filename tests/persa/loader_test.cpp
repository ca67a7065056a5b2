/*
 * Checks what the loader makes of formulas, how it reports malformed ones, how long handles stay
 * valid, and the date functions. Formulas are loaded into a three-column model, and the tests read
 * back how the loader sorted their terms into linear, quadratic and nonlinear parts. A failed load
 * leaves an error code and an error row to ask for, and no model that can be solved. The handle
 * test depends on its order of creating and deleting, while the date test needs no model.
 */
#include "tests/persa/small_model.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace persa;

namespace {

using INTS = std::vector<int>;
using DOUBLES = std::vector<double>;
const FORMULA x = column(0), y = column(1), z = column(2);

// Takes the words as they are and adds no numbers, so a list can be malformed in ways the
// operators would not produce.
FORMULA words(INTS code) {
  FORMULA result;
  result.code = std::move(code);
  return result;
}

} // namespace

TEST(Loader, FindsOutWhatARowIs) {
  struct {
    const char* name;
    FORMULA row;
    INTS linear; // columns with a plain coefficient
    DOUBLES coefficients;
    INTS nonlinear;   // columns that enter in another way
    // A square is reported with twice its coefficient, a mixed product with its own: x^2 gives 2,
    // x * y gives 1 and (3z)^2 gives 18.
    DOUBLES products; // first, second, value of each
    // The row is compared with 0, so a constant moves over with its sign turned: 1.25y + 6 <= 0
    // has -6 here. In the rows with a logarithm or a third power it stays in the nonlinear part,
    // and this is 0 even with the -5 present.
    double rhs;
  } cases[] = {
      {"factors and divisors", 3 * (2 * x - y / 4) - 6 * (x - 1) + 2 * y, {1}, {1.25}, {}, {}, -6},
      {"condition without columns",
       call(SC_IF, {call(SC_GTHAN, {3, 2}), 2 * x + 1, call(SC_EXP, {y})}),
       {0},
       {2},
       {},
       {},
       -1},
      {"functions of numbers", call(SC_SQRT, {16}) * x - call(SC_MAX, {1, 7, 3}), {0}, {4}, {}, {}, 7},
      {"powers and products",
       call(SC_POWER, {x, 2}) + (x + 1) * (y - 2) + call(SC_SQR, {3 * z}),
       {0, 1},
       {-2, 1},
       {},
       {0, 0, 2, 0, 1, 1, 2, 2, 18},
       2},
      {"products that cancel out", x * y - y * x + z, {2}, {1}, {}, {}, 0},
      {"a function beside linear terms", call(SC_LN, {x}) + x + 2 * y - 5, {1}, {2}, {0}, {}, 0},
      {"a third power", x * x * x + y, {1}, {1}, {0}, {}, 0},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    LOADED model;
    // The formula is the whole left side of a <= row. The objective is 0, so the entries read back
    // come from this row alone.
    ASSERT_EQ(model.load({1, "CCC", {1, 1, 1}, {9, 9, 9}, 0, {{'L', c.row}}}), 0);
    INTS begin(4), row(9), nonlinearBegin(4), linear, nonlinear, first(9), second(9);
    DOUBLES value(9), product(9), coefficients, products;
    double rhs;
    int quadratics;
    ASSERT_EQ(QSgetLPData(model, nullptr, nullptr, nullptr, &rhs, nullptr, begin.data(), nullptr,
                          value.data(), row.data(), nullptr, nullptr),
              0);
    ASSERT_EQ(QSgetNLPData(model, nonlinearBegin.data(), nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                           nullptr),
              0);
    ASSERT_EQ(QSgetQCDatai(model, 0, &quadratics, first.data(), second.data(), product.data()), 0);
    for (int j = 0; j < 3; ++j) {
      for (int k = begin[j]; k < begin[j + 1]; ++k) {
        linear.push_back(j);
        coefficients.push_back(value[k]);
      }
      // A column that enters a nonlinear function is listed here and not as linear, even if it
      // also has a plain term, as x has in ln(x) + x.
      if (nonlinearBegin[j + 1] > nonlinearBegin[j]) nonlinear.push_back(j);
    }
    for (int k = 0; k < quadratics; ++k)
      products.insert(products.end(), {double(first[k]), double(second[k]), product[k]});
    EXPECT_EQ(linear, c.linear);
    EXPECT_EQ(coefficients, c.coefficients);
    EXPECT_EQ(nonlinear, c.nonlinear);
    EXPECT_EQ(products, c.products);
    EXPECT_EQ(rhs, c.rhs);
  }
}

TEST(Loader, CountsQuadraticRowsBesideOthersAsNonlinear) {
  LOADED model;
  ASSERT_EQ(model.load({1, "CCC", {1, 1, 1}, {9, 9, 9}, x * x + z, {x * y + z <= 4, call(SC_SIN, {z}) >= 0}}),
            0);
  int linear, quadratic, rowNonlinear, objectiveNonlinear;
  ASSERT_EQ(QSgetDimensions(model, nullptr, nullptr, nullptr, &linear, &quadratic, nullptr, &rowNonlinear,
                            &objectiveNonlinear, nullptr, nullptr, nullptr),
            0);
  // The sine makes the model nonlinear, so the products are no longer counted as quadratic. The
  // three entries are x and y in the first row and z in the second; the one linear entry is z in
  // the first row, and the objective adds x on its own.
  EXPECT_EQ((INTS{linear, quadratic, rowNonlinear, objectiveNonlinear}), (INTS{1, 0, 3, 1}));
}

TEST(Loader, RefusesWhatIsNoList) {
  // A name for the empty list, so that the table below can hold a formula with no words at all.
  const FORMULA none = words({});
  struct {
    const char* name;
    FORMULA row;
    int error;
  } cases[] = {
      {"empty", none, ERR_LIST},
      {"unknown opcode", words({SC_PUSHVAR, 0, 999}), ERR_LIST},
      {"opcode that is never sent", words({SC_PUSHVAR, 0, SC_PERCENT}), ERR_LIST},
      {"no such column", words({SC_PUSHVAR, 3}), ERR_LIST},
      {"no such number", words({SC_PUSHNUM, 77}), ERR_LIST},
      {"operand cut off", words({SC_PUSHVAR}), ERR_LIST},
      {"too few values", words({SC_PUSHVAR, 0, SC_PLUS}), ERR_LIST},
      {"too many values", words({SC_PUSHVAR, 0, SC_PUSHVAR, 1}), ERR_LIST},
      {"impossible count", words({SC_PUSHVAR, 0, SC_MAX, 1 << 30}), ERR_LIST},
      {"negative count", words({SC_PUSHVAR, 0, SC_MIN, -1}), ERR_LIST},
      {"division by 0", x / 0, ERR_NOVALUE},
      {"logarithm of 0", x + call(SC_LN, {0}), ERR_NOVALUE},
      {"not a number", x + NAN, ERR_VALUE},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    LOADED model;
    // A valid row stands before the bad one, so that an error row of 1 shows that the loader
    // really found the place.
    EXPECT_EQ(model.load({1, "CCC", {1, 1, 1}, {9, 9, 9}, x, {y <= 4, {'L', c.row}}}), c.error);
    int row, status;
    ASSERT_EQ(QSgetErrorRowIndex(model, &row), 0);
    // A number that is not a number is reported with -2 in place of a row, while errors in a list
    // or its evaluation name the row.
    EXPECT_EQ(row, c.error == ERR_VALUE ? -2 : 1);
    // After a failed load there is nothing to solve, and optimizing must say so instead of using
    // the row that was read well.
    EXPECT_EQ(QSoptimize(model, 0, &status), ERR_NORESULT);
  }
  LOADED model;
  // Loading row by row accepts linear rows; a product of two columns is turned away with its own
  // error.
  EXPECT_EQ(model.loadRowWise({1, "CCC", {1, 1, 1}, {9, 9, 9}, x, {x * y <= 4}}), ERR_NOTLINEAR);
}

TEST(Handles, GoStaleWithTheirObjects) {
  int error, environment = QScreateEnvProdCode(0, &error), other = QScreateEnvProdCode(0, &error);
  // The copy in kept outlives the deletion below, which sets just the variable it is given to 0.
  int model = QScreateModel(environment, &error), kept = model;
  ASSERT_EQ(QSsetEnvIntParameter(environment, PAR_ITERLIMIT, 7), 0);
  // A model takes over the parameters its environment has when it is created, so the limit must be
  // set before this line.
  int later = QScreateModel(environment, &error), value = 0;
  ASSERT_EQ(QSgetModelIntParameter(later, PAR_ITERLIMIT, &value), 0);
  EXPECT_EQ(value, 7);
  EXPECT_EQ(QSdeleteModel(&model), 0);
  EXPECT_EQ(model, 0);
  EXPECT_EQ(QSgetSolutionStatus(kept, &value), ERR_HANDLE);
  // The new model may take the place of the deleted one, yet the old handle must not lead to it.
  int reused = QScreateModel(other, &error);
  EXPECT_EQ(QSgetSolutionStatus(kept, &value), ERR_HANDLE);
  EXPECT_EQ(QSdeleteEnv(&environment), 0);
  // Deleting an environment ends its models too, while reused lives on because it belongs to the
  // other one.
  EXPECT_EQ(QSgetSolutionStatus(later, &value), ERR_HANDLE);
  EXPECT_EQ(QSgetSolutionStatus(reused, &value), 0);
  EXPECT_EQ(value, STATUS_NOTLOADED);
  EXPECT_EQ(QSgetSolutionStatus(other, &value), ERR_HANDLE); // an environment is no model
  // A parameter must be set through the function for its type. With the right function, a negative
  // tolerance fails for its value instead.
  EXPECT_EQ(QSsetModelIntParameter(reused, PAR_FEASTOL, 1), ERR_PARAMETER);
  EXPECT_EQ(QSsetModelDouParameter(reused, PAR_FEASTOL, -1), ERR_VALUE);
  EXPECT_EQ(QSsetModelIntParameter(reused, 1, 1), ERR_PARAMETER);
  EXPECT_EQ(QSdeleteEnv(&other), 0);
}

TEST(Dates, AddUpAcrossLeapYears) {
  double seconds;
  ASSERT_EQ(QSdateDiffSecs(2000, 2, 28, 12, 0, 0, 2000, 3, 1, 0, 0, 1.5, &seconds), 0);
  // Half of 28 February and the whole of the 29th make 1.5 days, and the seconds come on top. The
  // sum, 129601.5, is exact in a double, so no tolerance is needed.
  EXPECT_EQ(seconds, 1.5 * 86400 + 1.5);
  // 1900 was no leap year, so its 29 February is refused, not carried over to March.
  EXPECT_EQ(QSdateDiffSecs(1900, 2, 29, 0, 0, 0, 2000, 3, 1, 0, 0, 0, &seconds), ERR_VALUE);
  int year, month, day, hour, minute, weekday;
  double second;
  ASSERT_EQ(QSdateYmdhms(1.5 * 86400 + 1.5, 2000, 2, 28, 12, 0, 0, &year, &month, &day, &hour, &minute,
                         &second, &weekday),
            0);
  // Weekdays count from Monday as 0: 1 March 2000 was a Wednesday, hence 2.
  EXPECT_EQ((INTS{year, month, day, hour, minute, weekday}), (INTS{2000, 3, 1, 0, 0, 2}));
  EXPECT_EQ(second, 1.5);
  // A negative difference borrows through minute, hour, day, month and year at once.
  ASSERT_EQ(QSdateYmdhms(-1, 2000, 1, 1, 0, 0, 0, &year, &month, &day, &hour, &minute, &second, &weekday), 0);
  EXPECT_EQ((INTS{year, month, day, hour, minute, weekday}), (INTS{1999, 12, 31, 23, 59, 4}));
  EXPECT_TRUE(QSdateIsLeapYear(2000) && QSdateIsLeapYear(2024) && !QSdateIsLeapYear(1900));
}
