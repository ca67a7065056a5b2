/*
 * Keeps the table of numeric functions that can be looked up by name or by scalar opcode, and
 * defines several of the routines in it. ROWS is the written table, FUNCTIONS a copy with the
 * search routines filled in, and PLACES leads from an opcode to a row; all three share the same
 * row numbers. Every routine takes its arguments as an array with a count and answers not-a-number
 * where it has no value. The lookups return pointers into FUNCTIONS, so they must not be called
 * while globals of other files are still being set up.
 */
#include "platform/numerics/functions.h"
#include "platform/numerics/distributions.h"
#include "platform/numerics/probability.h"
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/rounding.h"
#include "platform/numerics/scalar_opcodes.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <memory>
#include <new>

namespace {

constexpr double UNDEFINED = std::numeric_limits<double>::quiet_NaN();
// Arguments this close to 0 count as it where a function has no value there.
constexpr double TINY = 1e-30;

// Turns a function of single numbers into a routine.
template <auto F>
double CALL(const double* a, int) {
  // Chosen by how many numbers F accepts, starting from one. The count passed in is ignored, so
  // the row in the table has to state the right one.
  if constexpr (requires { F(0.0); })
    return F(a[0]);
  else if constexpr (requires { F(0.0, 0.0); })
    return F(a[0], a[1]);
  else if constexpr (requires { F(0.0, 0.0, 0.0); })
    return F(a[0], a[1], a[2]);
  else
    return F(a[0], a[1], a[2], a[3]);
}

template <int CODE, int KIND>
double DIST(const double* a, int count) {
  // The parameters come first and x last, so a row counts one more than the distribution has
  // parameters: the normal distribution has 2, its rows say 3.
  return DISTRIBUTION(CODE, KIND, a, a[count - 1]);
}

double GREATEST(const double* a, int count) {
  // Needs at least one value, as an empty range has no element to return.
  return *std::max_element(a, a + count);
}
double LEAST(const double* a, int count) {
  return *std::min_element(a, a + count);
}

// Of a symmetric matrix whose lower triangle stands row by row: bisection over whether the matrix less a
// value has a Cholesky factor.
double LEASTEIGENVALUE(const double* a, int count) {
  // Solves size * (size + 1) / 2 = count: 6 values give (7 - 1) / 2 = 3 rows. A count of 5 also
  // comes out as 3, and the next line rejects it because 3 rows need 6.
  const int size = int((std::sqrt(8.0 * count + 1) - 1) / 2 + 0.5);
  if (size < 1 || size * (size + 1) / 2 != count) return UNDEFINED;
  // The greatest sum of absolute values in a row bounds every eigenvalue. Only the lower triangle
  // is stored, so the larger index picks the row: element (0, 2) is read as (2, 0), at place 3.
  // For the matrix with 2, 1, 2 stored, the reach is 3 and the search runs from -3 to 3 towards
  // the eigenvalue 1.
  double reach = 0; // no eigenvalue is farther from 0
  for (int i = 0; i < size; ++i) {
    double sum = 0;
    for (int j = 0; j < size; ++j)
      sum += std::fabs(a[std::max(i, j) * (std::max(i, j) + 1) / 2 + std::min(i, j)]);
    reach = std::max(reach, sum);
  }
  if (!(reach < NUMERICINF)) return UNDEFINED;
  // Without memory the result is undefined; no exception leaves the routine.
  std::unique_ptr<double[]> pivots(new (std::nothrow) double[count]);
  if (!pivots) return UNDEFINED;
  // Whether all eigenvalues are above the value: then the matrix less it has a Cholesky factor.
  auto isBelowAll = [&](double value) {
    double* row = pivots.get();
    // Row i has i + 1 elements, so the pointer moves by the length of the row just done: rows
    // start at 0, 1, 3, 6. The factor has the same layout as the matrix, which is why one offset
    // serves both.
    for (int i = 0; i < size; row += ++i) {
      const double* other = pivots.get();
      for (int j = 0; j <= i; other += ++j) {
        double rest = a[row - pivots.get() + j] - (i == j ? value : 0);
        // Takes off what the columns already done explain. What is left on the diagonal must be
        // above 0 to have a root, and the first that is not ends the test.
        for (int k = 0; k < j; ++k) rest -= row[k] * other[k];
        if (i > j)
          row[j] = rest / other[j];
        else if (rest > 0)
          row[j] = std::sqrt(rest);
        else
          return false;
      }
    }
    return true;
  };
  // The least eigenvalue stays between low and high throughout. A matrix of zeros has reach 0,
  // skips the loop and gives 0.
  double low = -reach, high = reach;
  for (int step = 0; step < 60 && high - low > 1e-15 * reach; ++step) {
    const double middle = low + (high - low) / 2;
    (isBelowAll(middle) ? low : high) = middle;
  }
  return low + (high - low) / 2;
}

// The value whose probability makes the sum reach a[0]: first the probabilities, then as many values.
double DISCRETEVALUE(const double* a, int count) {
  // After a[0] come the probabilities and then the values. With 0.5, then 0.2, 0.5, 0.3, then 10,
  // 20, 30 there are 3 outcomes; the sum passes 0.5 at the second, and a[3 + 2] is 20.
  int outcomes = (count - 1) / 2;
  if (!(a[0] >= 0 && a[0] <= 1) || outcomes < 1) return UNDEFINED;
  double sum = 0;
  int j = 1;
  for (;; ++j) {
    // A probability of 0 takes the first value without looking at any probability.
    if (a[0] <= 0) break;
    if (!(a[j] >= 0 && a[j] <= 1)) return UNDEFINED;
    sum += a[j];
    // The last outcome is taken even if the sum falls short, as rounding may leave it just below
    // 1. Probabilities after the chosen one are not tested.
    if (sum >= a[0] || j == outcomes) break;
  }
  return a[outcomes + j];
}

double EXPONENTIAL(double x) {
  // Too large a result is undefined, while too small a one is simply 0. The row for EXP gives the
  // plain exponential as its search routine, without these limits.
  return x >= NUMERICLOGINF ? UNDEFINED : x <= -NUMERICLOGINF ? 0 : std::exp(x);
}

// Of whole units, x is a count.
double REMAINDER(double x, double unit) {
  if (std::fabs(unit) < TINY) return UNDEFINED;
  double whole = COUNTED(unit);
  // The result has the sign of x, as fmod gives it: -7 by 3 is -1, which WRAP has to allow for. A
  // unit that COUNTED takes for 0 goes to the second branch, because fmod by 0 has no value.
  return whole != 0 && whole == std::trunc(whole) ? std::fmod(COUNTED(x), whole) : std::fmod(x, unit);
}

double WRAP(double index, double limit) {
  if (!(limit >= TINY)) return UNDEFINED;
  // Counts from 1, so the index is moved to 0 and back. With limit 5, index 6 gives 1, and index 0
  // gives -1 + 1 = 0, which the next line lifts to 5.
  double wrapped = REMAINDER(index - 1, limit) + 1;
  return wrapped < 1 ? wrapped + limit : wrapped;
}

double ANNUITY(double rate, double periods) {
  if (!(rate >= 0 && periods >= 0)) return UNDEFINED;
  // What payments of 1 at the end of each period are worth now: rate 0.1 over 2 periods gives
  // 0.909 + 0.826 = 1.736. Subtracting the power from 1 directly would lose the digits at small
  // rates, and at rate 0 the formula would be 0 / 0.
  return rate == 0 ? periods : -std::expm1(-periods * std::log1p(rate)) / rate;
}

// A function of one, two or three numbers written in place.
#define F(EXPRESSION) [](const double* x, int) -> double { return EXPRESSION; }
// clang-format off
#define DISTRIBUTIONROWS(NAME, COUNT, CODE, SCPDF, SCINV, SCCDF)                            \
  {#NAME "PDF", COUNT, SCPDF, 0, DIST<CODE, DIST_DENSITY>, nullptr, CODE, DIST_DENSITY},    \
  {#NAME "INV", COUNT, SCINV, 0, DIST<CODE, DIST_INVERSE>, nullptr, CODE, DIST_INVERSE},    \
  {#NAME "CDF", COUNT, SCCDF, 0, DIST<CODE, DIST_CUMULATIVE>, nullptr, CODE, DIST_CUMULATIVE}
// clang-format on

// search is left out where it is the routine itself. Of two rows with the same scalar opcode the first
// counts.
constexpr NUMERICFUNCTION ROWS[] = {
    {"NEGATE", 1, SC_NEGATE, HASVALUES | KEEPSWHOLE, F(-x[0])},
    {"NOT", 1, SC_NOT, HASVALUES | WHOLE | STEPS, F(x[0] == 0)},
    {"ADD", 2, SC_PLUS, HASVALUES | KEEPSWHOLE, F(x[0] + x[1])},
    {"SUB", 2, SC_MINUS, HASVALUES | KEEPSWHOLE, F(x[0] - x[1])},
    {"MUL", 2, SC_MULTIPLY, HASVALUES | KEEPSWHOLE, F(x[0] * x[1])},
    {"DIV", 2, SC_DIVIDE, 0, CALL<DIVIDE>},
    {"POW", 2, SC_POWER, 0, CALL<POWER>},
    {"CMPEQ", 2, SC_EQUAL, HASVALUES | WHOLE | STEPS, F(x[0] == x[1])},
    {"CMPNE", 2, SC_NOTEQUAL, HASVALUES | WHOLE | STEPS, F(x[0] != x[1])},
    {"CMPLE", 2, SC_LTOREQ, HASVALUES | WHOLE | STEPS, F(x[0] <= x[1])},
    {"CMPGE", 2, SC_GTOREQ, HASVALUES | WHOLE | STEPS, F(x[0] >= x[1])},
    {"CMPLT", 2, SC_LTHAN, HASVALUES | WHOLE | STEPS, F(x[0] < x[1])},
    {"CMPGT", 2, SC_GTHAN, HASVALUES | WHOLE | STEPS, F(x[0] > x[1])},
    {"AND", 2, SC_AND, HASVALUES | WHOLE | STEPS, F(x[0] != 0 && x[1] != 0)},
    {"OR", 2, SC_OR, HASVALUES | WHOLE | STEPS, F(x[0] != 0 || x[1] != 0)},
    {"MAX", 2, 0, HASVALUES | KEEPSWHOLE | CHOOSES, GREATEST},
    {"MIN", 2, 0, HASVALUES | KEEPSWHOLE | CHOOSES, LEAST},
    {"ABS", 1, SC_ABS, HASVALUES | KEEPSWHOLE, F(std::fabs(x[0]))},
    {"SIN", 1, SC_SIN, HASVALUES | WAVES, F(std::sin(x[0]))},
    {"COS", 1, SC_COS, HASVALUES | WAVES, F(std::cos(x[0]))},
    {"TAN", 1, SC_TAN, WAVES, F(std::tan(x[0]))},
    {"LOG", 1, SC_LN, 0, F(x[0] < TINY ? UNDEFINED : std::log(x[0])),
     F(x[0] > 0 ? std::log(x[0]) : UNDEFINED)},
    {"EXP", 1, SC_EXP, HASVALUES, CALL<EXPONENTIAL>, F(std::exp(x[0]))},
    {"FPA", 2, SC_FPA, 0, CALL<ANNUITY>},
    {"FPL", 2, SC_FPL, 0, F(x[0] >= 0 && x[1] >= 0 ? std::pow(1 + x[0], -x[1]) : UNDEFINED)},
    {"PSN", 1, SC_PSN, HASVALUES, CALL<PSNEVAL>},
    {"PSL", 1, SC_PSL, HASVALUES, CALL<PSLEVAL>},
    {"PBN", 3, SC_EP_PBN, 0, CALL<PBNEVAL>},
    {"PEL", 2, SC_PEL, 0, CALL<PELEVAL>},
    {"PEB", 2, SC_PEB, 0, CALL<PEBEVAL>},
    {"PPS", 2, SC_PPS, 0, CALL<PPSEVAL>},
    {"PPL", 2, SC_PPL, 0, CALL<PPLEVAL>},
    {"PFS", 3, SC_PFS, 0, CALL<PFSEVAL>},
    {"PTD", 2, SC_PTD, 0, DIST<DIST_STUDENT, DIST_CUMULATIVE>, nullptr, DIST_STUDENT, DIST_CUMULATIVE},
    {"PCX", 2, SC_PCX, 0, DIST<DIST_CHISQUARE, DIST_CUMULATIVE>, nullptr, DIST_CHISQUARE, DIST_CUMULATIVE},
    {"PFD", 3, SC_PFD, 0, DIST<DIST_F, DIST_CUMULATIVE>, nullptr, DIST_F, DIST_CUMULATIVE},
    {"LGM", 1, SC_LGM, 0, CALL<LGMEVAL>},
    {"SIGN", 1, SC_SIGN, HASVALUES | WHOLE | STEPS, F((x[0] > 0) - (x[0] < 0))},
    {"FLOOR", 1, SC_FLOOR, HASVALUES | WHOLE | STEPS, CALL<TOLINT>},
    {"PHG", 4, SC_PHG, 0, CALL<PHGEVAL>},
    {"WRAP", 2, SC_WRAP, JUMPS | WAVES, CALL<WRAP>},
    {"SMAX", -1, SC_MAX, HASVALUES | KEEPSWHOLE | CHOOSES, GREATEST},
    {"SMIN", -1, SC_MIN, HASVALUES | KEEPSWHOLE | CHOOSES, LEAST},
    {"RAND", 1, SC_RAND, STEPS, CALL<RANDNEXT>},
    {"EP_POSD", -1, SC_EP_POSD, 0, LEASTEIGENVALUE},
    {"IF", 3, SC_IF, HASVALUES | KEEPSWHOLE | CHOOSES | JUMPS, F(x[0]<0 || x[0]> 0 ? x[1] : x[2])},
    {"SQRT", 1, SC_SQRT, 0, F(std::sqrt(x[0]))},
    {"POWFN", 2, SC_POWER, 0, CALL<POWER>},
    {"SQR", 1, SC_SQR, HASVALUES | KEEPSWHOLE, F(x[0] * x[0])},
    {"MOD", 2, SC_MOD, JUMPS | WAVES, CALL<REMAINDER>},
    {"NORMSINV", 1, SC_NORMSINV, 0, CALL<NORMSINVERSE>},
    {"LOG10", 1, SC_LOG10, 0, F(x[0] < TINY ? UNDEFINED : std::log10(x[0])),
     F(x[0] > 0 ? std::log10(x[0]) : UNDEFINED)},
    {"PI", 0, SC_PI, 0, [](const double*, int) { return 3.141592653589793; }},
    {"ATAN2", 2, SC_ATAN2, 0, F(x[0] == 0 && x[1] == 0 ? UNDEFINED : std::atan2(x[0], x[1]))},
    {"ATAN", 1, SC_ATAN, HASVALUES, F(std::atan(x[0]))},
    {"ASIN", 1, SC_ASIN, 0, F(std::asin(x[0]))},
    {"ACOS", 1, SC_ACOS, 0, F(std::acos(x[0]))},
    {"NORMSDENS", 1, SC_NORMSDENS, HASVALUES, CALL<NORMSDENSITY>},
    {"NORMINV", 3, SC_NORMINV, 0, CALL<NORMINVERSE>},
    {"TRIAINV", 4, SC_TRIAINV, 0, CALL<TRIAINVERSE>},
    {"EXPOINV", 2, SC_EXPOINV, 0, CALL<EXPOINVERSE>},
    {"UNIFINV", 3, SC_UNIFINV, 0, CALL<UNIFINVERSE>},
    {"MULTINV", -1, SC_MULTINV, CHOOSES, DISCRETEVALUE},
    {"SINH", 1, SC_SINH, HASVALUES, F(std::sinh(x[0]))},
    {"COSH", 1, SC_COSH, HASVALUES, F(std::cosh(x[0]))},
    {"TANH", 1, SC_TANH, HASVALUES, F(std::tanh(x[0]))},
    {"ASINH", 1, SC_ASINH, HASVALUES, F(std::asinh(x[0]))},
    {"ACOSH", 1, SC_ACOSH, 0, F(std::acosh(x[0]))},
    {"ATANH", 1, SC_ATANH, 0, F(std::fabs(x[0]) < 1 ? std::atanh(x[0]) : UNDEFINED)},
    {"LOGB", 2, SC_LOGB, 0,
     F(x[0] > 0 && x[1] > 0 && x[1] != 1 ? std::log(x[0]) / std::log(x[1]) : UNDEFINED)},
    DISTRIBUTIONROWS(PBETA, 3, DIST_BETA, SC_EP_BTDENS, SC_EP_PBTINV, SC_EP_PBT),
    DISTRIBUTIONROWS(PCACY, 3, DIST_CAUCHY, SC_EP_CCDENS, SC_EP_PCCINV, SC_EP_PCC),
    DISTRIBUTIONROWS(PCHIS, 2, DIST_CHISQUARE, SC_EP_CXDENS, SC_EP_PCXINV, SC_PCX),
    DISTRIBUTIONROWS(PEXPO, 2, DIST_EXPONENTIAL, SC_EP_EXPDENS, SC_EP_EXPNINV, SC_EP_EXPN),
    DISTRIBUTIONROWS(PFDST, 3, DIST_F, SC_EP_FDENS, SC_EP_PFDINV, SC_PFD),
    DISTRIBUTIONROWS(PGAMM, 3, DIST_GAMMA, SC_EP_GADENS, SC_EP_PGAINV, SC_EP_PGA),
    DISTRIBUTIONROWS(PGMBL, 3, DIST_GUMBEL, SC_EP_GUDENS, SC_EP_PGUINV, SC_EP_PGU),
    DISTRIBUTIONROWS(PLAPL, 3, DIST_LAPLACE, SC_EP_LADENS, SC_EP_PLAINV, SC_EP_PLA),
    DISTRIBUTIONROWS(PLGST, 3, DIST_LOGISTIC, SC_EP_LGTDENS, SC_EP_LGTINV, SC_EP_LGT),
    DISTRIBUTIONROWS(PLOGN, 3, DIST_LOGNORMAL, SC_EP_LGNMDENS, SC_EP_LGNMINV, SC_EP_LGNM),
    DISTRIBUTIONROWS(PNORM, 3, DIST_NORMAL, SC_EP_NRMDENS, SC_EP_NRMINV, SC_EP_NRM),
    DISTRIBUTIONROWS(PPRTO, 3, DIST_PARETO, SC_EP_PTDENS, SC_EP_PPTINV, SC_EP_PPT),
    DISTRIBUTIONROWS(PSTUT, 2, DIST_STUDENT, SC_EP_TDENS, SC_EP_PTDINV, SC_PTD),
    DISTRIBUTIONROWS(PTRIA, 4, DIST_TRIANGULAR, SC_EP_TRIADENS, SC_EP_TRIANINV, SC_EP_TRIAN),
    DISTRIBUTIONROWS(PUNIF, 3, DIST_UNIFORM, SC_EP_UNIFDENS, SC_EP_UNIFMINV, SC_EP_UNIFM),
    DISTRIBUTIONROWS(PWEIB, 3, DIST_WEIBULL, SC_EP_WBDENS, SC_EP_PWBINV, SC_EP_PWB),
    DISTRIBUTIONROWS(PBINO, 3, DIST_BINOMIAL, SC_EP_BNDENS, SC_EP_PBNINV, SC_PBN),
    DISTRIBUTIONROWS(PGEOM, 2, DIST_GEOMETRIC, SC_EP_GEDENS, SC_EP_PGEINV, SC_EP_PGE),
    DISTRIBUTIONROWS(PHYPG, 4, DIST_HYPERGEOMETRIC, SC_EP_HGDENS, SC_EP_PHGINV, SC_EP_PHG),
    DISTRIBUTIONROWS(PLOGR, 2, DIST_LOGARITHMIC, SC_EP_LGDENS, SC_EP_PLGINV, SC_EP_PLG),
    DISTRIBUTIONROWS(PNEGB, 3, DIST_NEGATIVEBINOMIAL, SC_EP_NGBNDENS, SC_EP_NGBNINV, SC_EP_NGBN),
    DISTRIBUTIONROWS(PPOIS, 2, DIST_POISSON, SC_EP_PSDENS, SC_EP_PPSINV, SC_EP_PPS),
    DISTRIBUTIONROWS(PBTBN, 4, DIST_BETABINOMIAL, SC_EP_BBDENS, SC_EP_PBBINV, SC_EP_PBB),
    DISTRIBUTIONROWS(PSMST, 2, DIST_STABLE, SC_EP_PSSDENS, SC_EP_SSINV, SC_EP_PSS),
    {"INT", 1, SC_INT, HASVALUES | WHOLE | STEPS, CALL<TOLFLOOR>},
    {"ROUND", 2, SC_EP_ROUND, HASVALUES | STEPS, CALL<ROUNDDIGITS>},
    {"ROUNDUP", 2, SC_EP_ROUNDUP, HASVALUES | STEPS, CALL<ROUNDUPDIGITS>},
    {"ROUNDDOWN", 2, SC_EP_ROUNDDOWN, HASVALUES | STEPS, CALL<ROUNDDOWNDIGITS>},
};

// Not constexpr: with the sanitizers the compiler cannot compare a function's address with null.
const auto FUNCTIONS = [] {
  // ROWS is constant, so the missing search routines are filled in on a copy. Its order must stay
  // that of ROWS, because both lookups use places found there.
  auto rows = std::to_array(ROWS);
  for (auto& row : rows)
    if (!row.search) row.search = row.routine;
  return rows;
}();

// Place in FUNCTIONS of each scalar opcode, -1 = none.
constexpr auto PLACES = [] {
  std::array<short, SC_LAST - SC_NOOP + 1> places{};
  places.fill(-1);
  // Runs backwards so that an earlier row overwrites a later one: POW and POWFN share SC_POWER,
  // and POW stays. Rows whose opcode is not above SC_NOOP get no place and are found by name only.
  for (int i = int(std::size(ROWS)) - 1; i >= 0; --i)
    if (ROWS[i].scalar > SC_NOOP) places[ROWS[i].scalar - SC_NOOP] = short(i);
  return places;
}();

} // namespace

const NUMERICFUNCTION* FUNCTIONBYNAME(std::string_view name) {
  // An exact comparison, letter case included; an unknown name gives null.
  for (std::size_t i = 0; i < std::size(ROWS); ++i)
    if (ROWS[i].name == name) return &FUNCTIONS[i];
  return nullptr;
}

const NUMERICFUNCTION* FUNCTIONBYSCALAR(int scalar) {
  // The range is tested before the opcode is used as an index, so any number may be passed.
  int place = scalar >= SC_NOOP && scalar <= SC_LAST ? PLACES[scalar - SC_NOOP] : -1;
  return place < 0 ? nullptr : &FUNCTIONS[place];
}

double DIVIDE(double a, double b) {
  // A quotient beyond NUMERICINF is undefined, and so is any other number divided by 0, since its
  // size is above 0. The product cannot overflow, because it is formed only for b below 1 in size;
  // a larger b cannot make the quotient greater than a.
  if (std::fabs(b) < 1 && std::fabs(a) > std::fabs(b) * NUMERICINF) return UNDEFINED;
  return a / b; // not-a-number by itself for 0 / 0
}

double POWER(double a, double b) {
  // 0 to the power 0 is undefined here, although std::pow would give 1.
  if (a == 0) return b > 0 ? 0 : UNDEFINED;
  // For a negative base this is 0 with an even exponent, 1 with an odd one and something else if
  // the exponent is not whole. So -2 to the power 3 is computed as 8 and gets its sign back at the
  // end, while -2 to the power 0.5 is undefined.
  double size = std::fabs(a), rest = a < 0 ? std::fabs(std::fmod(b, 2)) : 0;
  if (rest != 0 && rest != 1) return UNDEFINED;
  const double power = b == 2 ? size * size : std::pow(size, b);
  // An exponent of at most 1 in size takes the result no farther from 1 than a or 1 / a is, so
  // only greater ones are held to the limits. Too large is undefined, too small becomes 0.
  if (std::fabs(b) > 1 && power > NUMERICINF) return UNDEFINED;
  if (std::fabs(b) > 1 && power < 1 / NUMERICINF) return 0;
  return rest == 1 ? -power : power;
}
