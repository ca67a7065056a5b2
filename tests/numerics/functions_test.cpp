/*
 * Compares numeric functions and distributions with independently found values, and checks their
 * domains, rounding, speed and declared traits. The tests driven by tables reach a function by
 * name through CALL, which picks the routine for statements or the one for searches. Two
 * distribution tests call the platform's functions directly, and the traits test walks the scalar
 * codes and asks the search routines alone.
 */
#include "platform/numerics/distributions.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include <algorithm>
#include <cmath>
#include <ctime>
#include <gtest/gtest.h>
#include <limits>
#include <string>
#include <vector>

namespace {

// Stands for a result outside the domain. NaN equals nothing, itself included, so a case that
// expects it has to be tested with isnan.
constexpr double UNDEFINED = std::numeric_limits<double>::quiet_NaN();

// A row with -1 arguments takes any number of them. A wrong count is reported but does not stop
// the call, so the routine still runs with what was given.
double CALL(const std::string& name, const std::vector<double>& arguments, bool search = false) {
  auto* row = FUNCTIONBYNAME(name);
  EXPECT_TRUE(row->arguments == -1 || row->arguments == int(arguments.size())) << name;
  return (search ? row->search : row->routine)(arguments.data(), int(arguments.size()));
}

// The name is a stem: PNORM stands for PNORMPDF, PNORMCDF and PNORMINV. The parameters come before
// x in the call, and one case serves all three kinds.
struct DISTCASE {
  const char* name;
  std::vector<double> parameters;
  double x, density, cumulative;
};

// Expected values: densities written out and integrated or summed with 30 digits; the stable ones by
// inverting their characteristic function.
const DISTCASE DISTCASES[] = {
    {"PBETA", {2, 3.5}, 0.3, 1.9370771264330184, 0.4117025023425648},
    {"PCACY", {1, 2}, 2.5, 0.10185916357881301, 0.7048327646991335},
    {"PCHIS", {5}, 6.25, 0.09129323173733613, 0.7173527034059328},
    {"PEXPO", {3}, 0.5, 0.6693904804452895, 0.7768698398515702},
    {"PFDST", {4, 7}, 1.5, 0.2562397501548387, 0.7003757418824373},
    {"PGAMM", {2, 3.25}, 5.5, 0.12210828323645431, 0.4583650050791644},
    {"PGMBL", {1, 2}, 2.5, 0.14726615762017733, 0.6235249162568004},
    {"PLAPL", {1, 2}, 2.5, 0.11809163818525367, 0.7638167236294926},
    {"PLGST", {1, 2}, 2.5, 0.10894749688090702, 0.679178699175393},
    {"PLOGN", {0.5, 0.75}, 2.5, 0.18239331801754707, 0.710571243111728},
    {"PNORM", {1, 2}, 2.5, 0.15056871607740221, 0.7733726476231318},
    {"PPRTO", {2, 3}, 2.5, 0.6144, 0.488},
    {"PSTUT", {4}, 1.25, 0.16443951457540906, 0.8602801783167684},
    {"PTRIA", {1, 5, 2}, 1.5, 0.25, 0.0625},
    {"PTRIA", {1, 5, 2}, 3, 0.3333333333333333, 0.6666666666666666},
    {"PUNIF", {2, 10}, 4, 0.125, 0.25},
    {"PWEIB", {2, 1.5}, 2.5, 0.20728662477388352, 0.7527962752955224},
    {"PSMST", {0.5}, 0.25, 0.29564544568174755, 0.6128803349998252},
    {"PSMST", {0.5}, 3, 0.023799193000393282, 0.8164545081514663},
    {"PSMST", {1.25}, 0.25, 0.2868272566489467, 0.5733056733335469},
    {"PSMST", {1.25}, 3, 0.03227453291930018, 0.9256336874586105},
    {"PSMST", {1.25}, 40, 8.372129618317744e-05, 0.9973355166816168},
    {"PSMST", {1.9}, 0.25, 0.27782984130348126, 0.5702272529035451},
    {"PSMST", {1.9}, 3, 0.029941757147406035, 0.9770759724446376},
    {"PSMST", {1.9}, 40, 2.074142645157208e-06, 0.9999565250511596},
    {"PBINO", {20, 0.25}, 4, 0.18968545486586663, 0.41484150253018015},
    {"PNEGB", {3, 0.25}, 6, 0.0778656005859375, 0.399322509765625},
    {"PGEOM", {0.25}, 2, 0.140625, 0.578125},
    {"PPOIS", {4.5}, 3, 0.16871788492455503, 0.34229595583459105},
    {"PLOGR", {0.75}, 3, 0.10143949506250524, 0.845329125520877},
    {"PLOGR", {0.75}, 60, 3.8341499737146136e-10, 0.9999999989187646},
    {"PHYPG", {50, 12, 10}, 2, 0.31420785327116973, 0.5506571973994743},
    {"PBTBN", {15, 2.5, 1.5}, 8, 0.08141573052853346, 0.3871606541797519},
};

TEST(Distributions, MatchIndependentValues) {
  for (auto& c : DISTCASES) {
    SCOPED_TRACE(c.name);
    std::string name = c.name;
    // The point, or the share for INV, goes last: PBINO with {20, 0.25} and 4 becomes PBINOPDF(20,
    // 0.25, 4). The copy keeps the shared case as it is.
    auto at = [&](const char* kind, double x) {
      auto arguments = c.parameters;
      arguments.push_back(x);
      return CALL(name + kind, arguments);
    };
    // The tolerances are relative, which works because no expected value in the table is 0 or
    // negative.
    EXPECT_NEAR(at("PDF", c.x), c.density, 1e-11 * c.density);
    EXPECT_NEAR(at("CDF", c.x), c.cumulative, 1e-12 * c.cumulative);
    EXPECT_NEAR(at("INV", c.cumulative), c.x, 1e-9 * c.x);
    if (std::string("PBINO PNEGB PGEOM PPOIS PLOGR PHYPG PBTBN").find(name) != std::string::npos) {
      EXPECT_EQ(at("INV", at("CDF", c.x)), c.x);
      // The inverse gives the least x whose cumulative value reaches the share. For PBINO the
      // share 0.4148 gives 4, and a tenth of the density more, 0.4338, is already past it and
      // gives 5.
      EXPECT_EQ(at("INV", c.cumulative + c.density / 10), c.x + 1);
      EXPECT_EQ(at("CDF", c.x + 0.5), at("CDF", c.x));
      EXPECT_EQ(at("PDF", c.x + 0.5), 0);
    }
  }
}

// An expected 0 leaves no room at all, as the tolerance is multiplied by it; a NaN asks for an
// undefined result.
struct FUNCTIONCASE {
  const char* name;
  std::vector<double> arguments;
  double expected;
  double tolerance = 1e-12; // relative
};

// For -2.5, FLOOR goes towards zero to -2, INT goes down to -3, and ROUND takes the half away from
// zero to -3. MOD of 9.9999999 by 5 counts as 10 by 5 and gives 0, while by 0.4 the number is kept
// and 0.3999999 remains. MULTINV takes the shares before the values: 0.7 is past the first share
// of 0.5, so the second value, 20, comes out.
const FUNCTIONCASE FUNCTIONCASES[] = {
    // The classic functions are approximations or run straight between whole numbers.
    {"PSN", {1.25}, 0.8943502263331448, 1e-07},
    {"PSL", {0.5}, 0.19779655740130603, 1e-06},
    {"PBN", {0.25, 20, 4}, 0.41484150253018015},
    {"PBN", {0.25, 20, 4.5}, 0.5160070784586424},
    {"PBN", {0.25, 20.5, 4}, 0.3911308206719468},
    {"PEL", {5, 8}, 0.07004785220956704},
    {"PEL", {2, 2.5}, 0.30526315789473685},
    {"PEL", {300, 290}, 0.06730379518525033},
    {"PEB", {5, 8}, 0.1672665066617566},
    {"PEB", {290, 300}, 0.4493598466425404},
    {"PPS", {4.5, 3}, 0.34229595583459105},
    {"PPS", {4.5, 3.5}, 0.4371997661046533},
    {"PPL", {4.5, 3}, 1.745786548408611},
    {"PPL", {4.5, 3.5}, 1.4169345263259066},
    {"PFS", {3, 2, 10}, 3.9008479493373285},
    {"PFS", {40, 25, 120}, 45.0696920548201},
    {"PFS", {3, 2.5, 10}, 3.312269826070697},
    {"PTD", {4, 1.25}, 0.8602801783167684},
    {"LGM", {0.5}, 0.5723649429247001, 1e-10},
    {"LGM", {12.5}, 18.734347511936445, 1e-12},
    {"PHG", {50, 12, 10, 2}, 0.5506571973994743},
    {"PHG", {50, 12, 10, 2.5}, 0.6858003600967515},
    {"NORMSINV", {0.975}, 1.9599639845400538, 1e-07},
    {"NORMINV", {0.2, 10, 2}, 8.316757532854172, 1e-07},
    {"NORMSDENS", {0.5}, 0.35206532676429947, 1e-09},
    {"PEL", {5, 25}, 0},
    {"PEB", {5, 5}, 1},
    {"PEB", {-1, 5}, UNDEFINED},
    {"PPL", {4, -1}, 5},
    {"PFS", {3, 10, 8}, 24.0 / 11},
    {"PHG", {50, 12, 10, 10}, 1},
    {"PHG", {50, 12, 60, 1}, UNDEFINED},
    {"LGM", {0}, UNDEFINED},
    {"NORMSINV", {1}, 8},
    {"NORMSINV", {1.5}, UNDEFINED},
    {"NORMINV", {0.5, 3, -1}, UNDEFINED},
    {"TRIAINV", {0.25, 1, 2, 5}, 2},
    {"TRIAINV", {0.5, 1, 5, 2}, UNDEFINED},
    {"EXPOINV", {0.5, 3}, 2.0794415416798357},
    {"EXPOINV", {0.5, -3}, UNDEFINED},
    {"UNIFINV", {0.25, 2, 10}, 4},
    {"MULTINV", {0.7, 0.5, 0.5, 10, 20}, 20},
    {"MULTINV", {0, 0.5, 0.5, 10, 20}, 10},
    {"MULTINV", {0.7, 0.5, 1.5, 10, 20}, UNDEFINED},
    {"PNORMINV", {0, 1, 1}, NUMERICINF},
    {"PPOISINV", {1e20, 0.5}, 1e20, 1e-6},
    {"PNORMINV", {0, 1, 1.5}, UNDEFINED},
    {"PBETACDF", {0, 1, 0.5}, UNDEFINED},
    // Densities where their range begins or ends.
    {"PEXPOPDF", {2, 0}, 2},
    {"PWEIBPDF", {4, 1, 0}, 0.25},
    {"PGAMMPDF", {4, 1, 0}, 0.25},
    {"PGAMMPDF", {4, 2, 0}, 0},
    {"PGAMMPDF", {4, 0.5, 0}, NUMERICINF},
    {"PBETAPDF", {3, 1, 1}, 3},
    // Elementary functions and their domains.
    {"DIV", {7, 0.5}, 14},
    {"DIV", {1, 0}, UNDEFINED},
    {"DIV", {0, 0}, UNDEFINED},
    {"DIV", {1e300, 1e-10}, UNDEFINED},
    {"POW", {-2, 3}, -8},
    {"POW", {-2, 2}, 4},
    {"POW", {-8, 1.0 / 3}, UNDEFINED},
    {"POW", {0, 2}, 0},
    {"POW", {0, 0}, UNDEFINED},
    {"POW", {10, 1000}, UNDEFINED},
    {"POW", {10, -1000}, 0},
    {"LOG", {1e-31}, UNDEFINED},
    {"LOG", {1e-30}, -69.07755278982137},
    {"EXP", {706.9}, UNDEFINED},
    {"EXP", {-706.9}, 0},
    {"SQRT", {-1}, UNDEFINED},
    {"WRAP", {0, 5}, 5},
    {"WRAP", {7, 5}, 2},
    {"WRAP", {-1, 5}, 4},
    {"WRAP", {3, 0}, UNDEFINED},
    {"MOD", {-7, 3}, -1},
    {"MOD", {7, 0}, UNDEFINED},
    {"SMAX", {1, 3, 2}, 3},
    {"IF", {-0.5, 1, 2}, 1},
    {"RAND", {0}, 0.3459575981833041},
    {"FPA", {0, 10}, 10},
    {"FPA", {0.1, 2}, 1 / 1.1 + 1 / 1.21},
    {"FPL", {0.1, 1}, 1 / 1.1},
    {"FPL", {-0.1, 5}, UNDEFINED},
    {"ATAN2", {1, 0}, 1.5707963267948966},
    {"ATAN2", {0, 0}, UNDEFINED},
    {"ASIN", {2}, UNDEFINED},
    {"ACOSH", {1}, 0},
    {"ATANH", {1}, UNDEFINED},
    {"LOGB", {8, 2}, 3},
    {"LOGB", {8, 1}, UNDEFINED},
    // Whole parts and rounding.
    {"FLOOR", {-2.5}, -2},
    {"FLOOR", {2.9999999999999996}, 3},
    {"FLOOR", {123456789012345}, 123456789012345},
    {"INT", {-2.5}, -3},
    {"INT", {-3}, -3},
    {"INT", {-3.0000000000000004}, -3},
    {"ROUND", {1.005, 2}, 1.01},
    {"ROUND", {100000.005, 2}, 100000.01},
    {"ROUND", {-2.5, 0}, -3},
    {"ROUND", {1250, -2}, 1300},
    {"ROUND", {1234.5, -2}, 1200},
    {"ROUNDUP", {1.001, 2}, 1.01},
    {"ROUNDUP", {1000.1, 1}, 1000.1},
    {"ROUNDUP", {100.5, -2}, 200},
    {"ROUNDUP", {0.65, -1}, 10},
    {"ROUNDUP", {-300, -2}, -300},
    {"ROUNDUP", {3.14159, 1.9999999}, 3.15},
    {"ROUNDDOWN", {-1.999, 2}, -1.99},
    {"ROUNDDOWN", {1.25, 1.99999999995}, 1.25},
    {"ROUNDDOWN", {12345.678, 10}, 12345.678},
    {"ROUNDDOWN", {1000000, 8}, 1000000},
    // Searches hold counts within a tolerance.
    {"MOD", {9.9999999, 5}, 0},
    {"MOD", {0.29 * 100, 29}, 0},
    {"MOD", {9.9999999, 0.4}, 0.3999999},
    {"WRAP", {12.9999999, 12}, 1},
    {"PBINOPDF", {9.9999999, 0.3, 2.0000001}, 0.2334744405},
    {"PBINOCDF", {10.0000001, 0.3, 1.9999999}, 0.3827827864},
    {"PHYPGCDF", {9.9999999, 2.9999999, 3, 0.9999999}, 0.81666666666666667},
    {"PPOISPDF", {3, 0.9999999}, 0.14936120510359183},
    {"PBTBNPDF", {-0.0000001, 2, 3, 0}, 1},
};

TEST(Functions, MatchIndependentValuesAndDomains) {
  for (auto& c : FUNCTIONCASES) {
    std::string text = c.name;
    for (double a : c.arguments) text += " " + std::to_string(a);
    double value = CALL(c.name, c.arguments);
    if (std::isnan(c.expected))
      EXPECT_TRUE(std::isnan(value)) << text << " gives " << value;
    else
      EXPECT_NEAR(value, c.expected, c.tolerance * std::fabs(c.expected)) << text;
  }
}

// Where a statement fails, a search learns that it has gone too far. With a least number in place of 0, the
// logarithm of A * @EXP( -A * X) would grow with A for ever.
TEST(Functions, ExponentialLeadsSearchesBack) {
  // The search routine gives an infinity here, where the statement's routine is undefined at 706.9
  // already, as the table above has it.
  EXPECT_EQ(CALL("EXP", {800}, true), HUGE_VAL);
  EXPECT_EQ(CALL("EXP", {-800}, true), 0);
}

// Rounded values must print as the decimal number that a user would write.
TEST(Functions, RoundingGivesTheNearestDecimalNumber) {
  // The 0.003 has to be dropped again: 0.013 gives 0.01. The comparison is exact, as cents / 100.0
  // is the double nearest to the decimal number. Steps of 7 go through all last digits, up to
  // 1999.98.
  for (int cents = 1; cents < 200000; cents += 7)
    ASSERT_EQ(CALL("ROUND", {cents / 100.0 + 0.003, 2}), cents / 100.0);
}

// Each value of this distribution function takes its time, which nothing can stop.
TEST(Distributions, AreInvertedInFewSteps) {
  // The mean is 5e12 * 5e12 / 1e13 = 2.5e12, so the point asked for lies near the middle, where
  // the share changes fast enough to find x again to within 1.
  const double huge[] = {1e13, 5e12, 5e12};
  const std::clock_t begin = std::clock();
  const double share = DISTRIBUTION(DIST_HYPERGEOMETRIC, DIST_CUMULATIVE, huge, 2.4999998e12);
  const std::clock_t between = std::clock();
  EXPECT_NEAR(DISTRIBUTION(DIST_HYPERGEOMETRIC, DIST_INVERSE, huge, share), 2.4999998e12, 1);
  const double certain[] = {13, 13, 13};
  // With 13 drawn out of 13 that all count, 13 is the sole possible outcome, however small the
  // share.
  EXPECT_EQ(DISTRIBUTION(DIST_HYPERGEOMETRIC, DIST_INVERSE, certain, 1e-9), 13);
  const double trials[] = {1e300, 0.5};
  // Both points are the middle of their distribution: half of 1e300 trials, and as many failures
  // as successes at a chance of 0.5. Adding up single terms would never end.
  EXPECT_DOUBLE_EQ(DISTRIBUTION(DIST_BINOMIAL, DIST_CUMULATIVE, trials, 5e299), 0.5);
  EXPECT_DOUBLE_EQ(DISTRIBUTION(DIST_NEGATIVEBINOMIAL, DIST_CUMULATIVE, trials, 1e300), 0.5);
  // Four calls have to fit in the time of fifteen like the first, whatever the speed of the
  // machine. Halving a range of 5e12 numbers down to one would take about 42 values for the first
  // inverse alone.
  EXPECT_LT(std::clock() - between, 15 * (between - begin));
}

// The result is the index of the argument at fault, counted from 0, or -1 for none. The triangular
// distribution takes low, high, mode and then x or the share.
TEST(Distributions, NameTheArgumentOutsideItsRange) {
  const double low_above_high[] = {5, 1, 2, 0.5}, fine[] = {1, 5, 2, 0.5}, no_share[] = {1, 5, 2, 1.5};
  EXPECT_EQ(BADDISTARGUMENT(DIST_TRIANGULAR, DIST_CUMULATIVE, fine), -1);
  EXPECT_EQ(BADDISTARGUMENT(DIST_TRIANGULAR, DIST_CUMULATIVE, low_above_high), 1);
  // A cleared bit leaves its argument out. Without the low end of 5, the high end of 1 is no
  // longer at fault, but the mode of 2 above it is.
  EXPECT_EQ(BADDISTARGUMENT(DIST_TRIANGULAR, DIST_CUMULATIVE, low_above_high, 0b1110), 2);
  EXPECT_EQ(BADDISTARGUMENT(DIST_TRIANGULAR, DIST_INVERSE, no_share), 3);
  EXPECT_EQ(BADDISTARGUMENT(DIST_TRIANGULAR, DIST_INVERSE, no_share, 0b0111), -1);
}

} // namespace

// At many arguments: a trait too many would make solvers leave out what counts.
TEST(Functions, HaveTheirTraits) {
  const std::vector<double> numbers{-7.3, -2, -1, -0.4, 0, 0.26, 1, 1.7, 2, 5};
  // NaN is not whole, as it equals nothing, but an infinity is.
  auto isWhole = [](double value) { return value == std::round(value); };
  for (int scalar = 1; scalar <= SC_LAST; ++scalar) {
    const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(scalar);
    if (!function || !function->traits || scalar == SC_RAND || scalar == SC_MULTINV) continue;
    SCOPED_TRACE(function->name);
    const int count = function->arguments < 0 ? 3 : function->arguments;
    // The number is read as digits in base 10, the count of test numbers, lowest digit first: 123
    // picks numbers[3], numbers[2] and numbers[1]. Three arguments make 1000 combinations.
    for (int number = 0; number < std::pow(numbers.size(), count); ++number) {
      std::vector<double> x;
      for (int i = 0, rest = number; i < count; ++i, rest /= int(numbers.size()))
        x.push_back(numbers[rest % numbers.size()]);
      auto valueAt = [&](double distance) {
        std::vector<double> near = x;
        near[0] += distance;
        return function->search(near.data(), count);
      };
      // Works one way: a trait that is claimed and broken fails, while one that would hold but is
      // not claimed passes.
      auto expect = [&](unsigned trait, bool holds) { EXPECT_TRUE(holds || !(function->traits & trait)); };
      const double value = valueAt(0);
      expect(HASVALUES, std::isfinite(value));
      expect(WHOLE, isWhole(value));
      expect(KEEPSWHOLE, isWhole(value) || !std::ranges::all_of(x, isWhole));
      expect(CHOOSES, std::ranges::count(x, value) > 0);
      // Compares two points just beside x and not x itself, since a step may lie right at x. A
      // function that slopes there gives two different values.
      expect(STEPS, valueAt(3.3e-6) == valueAt(3.4e-6));
    }
  }
}
