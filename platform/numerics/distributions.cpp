/*
 * Computes densities, distribution functions and inverses of continuous and discrete
 * distributions. DISTRIBUTION tests the code, the kind and the arguments against PARAMETERTABLE
 * and then calls COMPUTE, which relies on those tests. Continuous cases go to Boost through
 * CONTINUOUS or to a formula or integral written here; discrete ones leave the switch and end in
 * DISCRETE, or in DISCRETEINVERSE, which searches the distribution function that DISCRETE gives.
 * Not-a-number stands for an undefined result on the whole way, and infinities are cut to
 * NUMERICINF only at the very end.
 */
#include "platform/numerics/distributions.h"
#include "platform/numerics/discrete_sums.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/rounding.h"
#include <algorithm>
#include <boost/math/distributions.hpp>
#include <boost/math/quadrature/gauss_kronrod.hpp>
#include <boost/math/special_functions/expint.hpp>
#include <limits>

namespace {

using namespace boost::math::policies;
// Errors come back as not-a-number or infinity; nothing throws.
using QUIET =
    policy<domain_error<ignore_error>, pole_error<ignore_error>, overflow_error<ignore_error>,
           underflow_error<ignore_error>, denorm_error<ignore_error>, evaluation_error<ignore_error>,
           rounding_error<ignore_error>, indeterminate_result_error<ignore_error>>;

constexpr double UNDEFINED = std::numeric_limits<double>::quiet_NaN();
constexpr double INFINITE = std::numeric_limits<double>::infinity();

// The two COUNT ranges also tell COMPUTE which parameters to round down to whole numbers. POSITIVE
// does not, so a negative binomial may have 2.5 successes.
enum RANGE { ANY, POSITIVE, COUNT, COUNTFROMONE, SHARE, SHAREABOVE0, SHAREINSIDE, EXPONENT };

struct PARAMETERS {
  int distribution, count;
  RANGE range[3];
};

// The ranges stand in the order in which COMPUTE reads the parameters. A code without a row here
// counts as no distribution at all.
constexpr PARAMETERS PARAMETERTABLE[] = {
    {DIST_BINOMIAL, 2, {COUNT, SHARE}},
    {DIST_NEGATIVEBINOMIAL, 2, {POSITIVE, SHAREINSIDE}},
    {DIST_GEOMETRIC, 1, {SHAREABOVE0}},
    {DIST_POISSON, 1, {POSITIVE}},
    {DIST_LOGARITHMIC, 1, {SHAREINSIDE}},
    {DIST_HYPERGEOMETRIC, 3, {COUNTFROMONE, COUNT, COUNTFROMONE}},
    {DIST_BETA, 2, {POSITIVE, POSITIVE}},
    {DIST_CAUCHY, 2, {ANY, POSITIVE}},
    {DIST_CHISQUARE, 1, {POSITIVE}},
    {DIST_EXPONENTIAL, 1, {POSITIVE}},
    {DIST_F, 2, {POSITIVE, POSITIVE}},
    {DIST_GAMMA, 2, {POSITIVE, POSITIVE}},
    {DIST_GUMBEL, 2, {ANY, POSITIVE}},
    {DIST_LAPLACE, 2, {ANY, POSITIVE}},
    {DIST_LOGNORMAL, 2, {ANY, POSITIVE}},
    {DIST_LOGISTIC, 2, {ANY, POSITIVE}},
    {DIST_NORMAL, 2, {ANY, POSITIVE}},
    {DIST_PARETO, 2, {POSITIVE, POSITIVE}},
    {DIST_STUDENT, 1, {POSITIVE}},
    {DIST_TRIANGULAR, 3, {ANY, ANY, ANY}},
    {DIST_UNIFORM, 2, {ANY, ANY}},
    {DIST_WEIBULL, 2, {POSITIVE, POSITIVE}},
    {DIST_BETABINOMIAL, 3, {COUNT, POSITIVE, POSITIVE}},
    {DIST_STABLE, 1, {EXPONENT}},
};

const PARAMETERS* FINDPARAMETERS(int distribution) {
  for (auto& row : PARAMETERTABLE)
    if (row.distribution == distribution) return &row;
  return nullptr;
}

bool INRANGE(RANGE range, double x) {
  switch (range) {
  // False for not-a-number alone; infinities pass.
  case ANY: return x == x;
  case POSITIVE: return x > 0;
  case COUNT: return COUNTED(x) >= 0;
  case COUNTFROMONE: return COUNTED(x) >= 1;
  case SHARE: return x >= 0 && x <= 1;
  case SHAREABOVE0: return x > 0 && x <= 1;
  case SHAREINSIDE: return x > 0 && x < 1;
  case EXPONENT: return x > 0 && x <= 2;
  }
  return false;
}

// Inverse of a distribution of positive numbers, for where the library's own search gives up.
template <typename DIST>
double BISECT(const DIST& dist, double p) {
  // Doubling finds a bracket first: for a result of 5, high goes 1, 2, 4, 8 and the search starts
  // between 4 and 8. From then on the function is below p at low and not below it at high.
  double low = 0, high = 1;
  while (high < NUMERICINF && cdf(dist, high) < p) low = high, high *= 2;
  // The width is measured against high, so small results keep their digits too. While low is still
  // 0 only the count ends the loop, and 1100 halvings are enough to pass from 1 below the smallest
  // double.
  for (int i = 0; i < 1100 && high - low > 1e-15 * high; ++i) {
    double middle = (low + high) / 2;
    (cdf(dist, middle) < p ? low : high) = middle;
  }
  return high;
}

template <typename DIST>
double CONTINUOUS(const DIST& dist, int kind, double x) {
  if (kind == DIST_INVERSE) {
    try {
      return quantile(dist, x);
    } catch (const std::exception&) { // beta and F, in spite of the policy
      return BISECT(dist, x);
    }
  }
  // Outside the range Boost would report an error, which the policy turns into not-a-number. The
  // answer there is known: density 0, and a distribution function of 0 below and 1 above.
  auto [low, high] = range(dist); // support() leaves out ends that count
  if (x < low) return 0;
  if (x > high) return kind == DIST_DENSITY ? 0 : 1;
  return kind == DIST_DENSITY ? pdf(dist, x) : cdf(dist, x);
}

double UNIFORM(double low, double high, int kind, double x) {
  if (kind == DIST_INVERSE) return low + x * (high - low);
  // With low equal to high the density at that point is 1 / 0, an infinity that DISTRIBUTION cuts
  // to NUMERICINF.
  if (kind == DIST_DENSITY) return x < low || x > high ? 0 : 1 / (high - low);
  // The upper end is tested first, so that with low equal to high the function jumps to 1 at that
  // point and 0 / 0 is never formed.
  return x >= high ? 1 : x <= low ? 0 : (x - low) / (high - low);
}

double PARETO(double scale, double shape, int kind, double x) {
  if (kind == DIST_INVERSE) return scale * std::exp(-std::log1p(-x) / shape);
  if (x < scale) return 0;
  // For scale 1, shape 2 and x = 2 this is 2 * log(0.5), a probability of 0.25 above x: the
  // distribution function is 0.75 and the density 2 / 2 * 0.25 = 0.25. Going through expm1 keeps
  // the digits just above the scale, where the result is near 0.
  double logabove = shape * std::log(scale / x); // of the probability above x
  return kind == DIST_DENSITY ? shape / x * std::exp(logabove) : -std::expm1(logabove);
}

double TRIANGULAR(double low, double high, double mode, int kind, double x) {
  double width = high - low, left = mode - low, right = high - mode;
  if (kind == DIST_INVERSE) {
    if (width == 0) return low;
    // The share left / width lies below the mode. With low 0, high 10 and mode 4 that is 0.4, so a
    // probability of 0.1 takes the first branch and gives sqrt(0.1 * 10 * 4) = 2.
    return x <= left / width ? low + std::sqrt(x * width * left) : high - std::sqrt((1 - x) * width * right);
  }
  if (kind == DIST_DENSITY) {
    if (x < low || x > high) return 0;
    // The mode has its own case because it may be the upper end: right is then 0 and the last
    // branch would divide 0 by 0.
    return x == mode  ? 2 / width
           : x < mode ? 2 * (x - low) / (width * left)
                      : 2 * (high - x) / (width * right);
  }
  // Tested before the lower end, so that a triangle without width gives 1 at its only point.
  if (x >= high) return 1;
  if (x <= low) return 0;
  return x < mode ? (x - low) * (x - low) / (width * left) : 1 - (high - x) * (high - x) / (width * right);
}

// Symmetric stable with scale 1 by integrating over an angle. The integrand is a function of a quantity u
// that runs monotonically with the angle, and peaks or falls where u is 1: the range is split there.
double STABLE(double alpha, int kind, double x) {
  if (kind == DIST_INVERSE) {
    if (x == 0.5) return 0;
    if (x == 0 || x == 1) return x == 0 ? -INFINITE : INFINITE;
    // The search runs in the lower tail, whose small values STABLE gives without subtracting from
    // 1, and the sign is put back at the end: 0.9 looks for the point with 0.1 below it and
    // returns its mirror image.
    double tail = std::min(x, 1 - x), low = 0, high = 1;
    while (high < 1e300 && STABLE(alpha, DIST_CUMULATIVE, -high) > tail) low = high, high *= 2;
    for (int i = 0; i < 200 && high - low > 1e-15 * high; ++i) {
      double middle = (low + high) / 2;
      (STABLE(alpha, DIST_CUMULATIVE, -middle) > tail ? low : high) = middle;
    }
    return x < 0.5 ? -high : high;
  }
  // Exponent 1 has to leave here, because the exponent below divides by alpha - 1. Exponent 2 is a
  // normal distribution with variance 2.
  if (alpha == 1) return CONTINUOUS(boost::math::cauchy_distribution<double, QUIET>(0, 1), kind, x);
  if (alpha == 2)
    return CONTINUOUS(boost::math::normal_distribution<double, QUIET>(0, std::sqrt(2.0)), kind, x);
  constexpr double PI = 3.141592653589793;
  double size = std::fabs(x);
  // Near 0 the logarithm of the size would run away, so the value at 0 is taken. For alpha = 1.5
  // the density is tgamma(1.6667) / PI, about 0.287.
  if (size < 1e-10) return kind == DIST_DENSITY ? std::tgamma(1 + 1 / alpha) / PI : 0.5;

  // The angle is the arc tangent of e^s, which keeps the integrand smooth up to both ends.
  double exponent = alpha / (alpha - 1), logpower = exponent * std::log(size);
  // The logarithm of u, since the powers in u itself would overflow. The cosine of the angle is 1
  // / sqrt(1 + e^2s), which gives logcos without forming the angle.
  auto logu = [=](double s) {
    double logcos = -0.5 * std::log1p(std::exp(2 * s)), angle, sine, cosine;
    if (s < 0) {
      angle = std::atan(std::exp(s));
      sine = std::sin(alpha * angle), cosine = std::cos((alpha - 1) * angle);
    } else { // the same by what is missing to a right angle, which keeps its digits
      angle = std::atan(std::exp(-s));
      sine = std::sin((1 - alpha / 2) * PI + alpha * angle);
      cosine = std::sin((1 - alpha / 2) * PI + (alpha - 1) * angle);
    }
    return logpower + exponent * (logcos - std::log(sine)) + std::log(cosine) - logcos;
  };
  auto integrand = [&](double s) {
    double l = logu(s), value = (kind == DIST_DENSITY ? std::exp(l - std::exp(l)) : std::exp(-std::exp(l)));
    // 1 / (2 cosh s) is the derivative of the angle by s. It fades at both ends, and a value that
    // is not finite counts as 0.
    return std::isfinite(value) ? value / (2 * std::cosh(s)) : 0.0;
  };
  // Beyond 40 the angle is within about e^-40, or 4e-18, of its end, so nothing that counts is cut
  // off.
  constexpr double END = 40;
  double low = -END, high = END;
  // Finds the s where log u is 0. For alpha below 1 u grows with s, above 1 it falls, hence the
  // comparison of the two conditions. If u never passes 1, the split ends up at an end of the
  // range.
  for (int i = 0; i < 50; ++i) {
    double middle = (low + high) / 2;
    ((logu(middle) < 0) == (alpha < 1) ? low : high) = middle;
  }
  using RULE = boost::math::quadrature::gauss_kronrod<double, 31, QUIET>;
  double split = low, area = 0;
  // Pieces that shrink towards the split catch a peak however narrow it is.
  for (double from : {-END, END})
    for (int piece = 0; piece < 16; ++piece) {
      // Each piece takes two thirds of what is left: with the split at 0, from goes 40, 13.3, 4.4
      // and so on. The last piece runs right up to the split, so no gap remains.
      double to = piece == 15 ? split : split + (from - split) / 3;
      area += std::fabs(RULE::integrate(integrand, std::min(from, to), std::max(from, to), 2, 1e-8));
      from = to;
    }
  if (kind == DIST_DENSITY) return alpha / (PI * std::fabs(alpha - 1) * size) * area;
  // For alpha below 1 the area belongs to the part between 0 and the size of x, above 1 to the
  // part beyond it. Either way tail is what lies beyond on one side, and symmetry gives the rest.
  double tail = alpha < 1 ? 0.5 - area / PI : area / PI;
  return x < 0 ? tail : 1 - tail;
}

// Sum of p^k / k from k = first on.
double LOGARITHMICTAIL(double p, double first) {
  double rate = -std::log(p), sum = 0;
  for (; first < 40; ++first) sum += std::exp(-rate * first) / first;
  // From here Euler's and Maclaurin's formula is exact to the last digits.
  double f = std::exp(-rate * first) / first, r = 1 / first;
  // The first and third derivatives of e^(-rate k) / k, divided by the function itself and with
  // the sign turned. The integral from first on is the exponential integral, and these are the
  // corrections to it.
  double slope = rate + r,
         third = rate * rate * rate + 3 * rate * rate * r + 6 * rate * r * r + 6 * r * r * r;
  return sum + boost::math::expint(1, rate * first, QUIET()) + f * (0.5 + slope / 12 - third / 720);
}

// What lies up to k, and the next density.
auto HYPERGEOMETRICSUM(const double* p, double k) {
  // A sample larger than the sound part must hold some defectives: of 10 with 7 defective, a
  // sample of 5 holds at least 5 - 3 = 2. Starting there keeps the ratio's denominator above 0.
  // The sum begins near the mean, here 3.5, where the terms are greatest.
  const double population = p[0], defective = p[1], sample = p[2], sound = population - defective;
  return SUMTERMS(
      std::max(0.0, sample - sound), std::min(sample, defective), sample * defective / population, k,
      [=](double i) { return (defective - i) * (sample - i) / ((i + 1) * (sound - sample + i + 1)); });
}

// Density and distribution function at a whole number.
double DISCRETE(int distribution, const double* p, bool density, double k) {
  auto value = [&](const auto& dist) { return density ? pdf(dist, k) : cdf(dist, k); };
  // So wide, the normal distribution says the same, and the library's series do not end.
  constexpr double WIDE = 1e10;
  auto normally = [&](double mean, double spread) {
    return cdf(boost::math::normal_distribution<double, QUIET>(mean, spread), k);
  };
  switch (distribution) {
  case DIST_BINOMIAL:
    // More successes than trials lie outside what Boost accepts, so the answer is given here.
    if (k > p[0]) return density ? 0 : 1;
    if (const double spread = std::sqrt(p[0] * p[1] * (1 - p[1])); spread > WIDE && !density)
      return normally(p[0] * p[1], spread);
    return value(boost::math::binomial_distribution<double, QUIET>(p[0], p[1]));
  case DIST_NEGATIVEBINOMIAL:
    if (const double mean = p[0] / p[1] * (1 - p[1]), spread = std::sqrt(mean / p[1]);
        p[0] > WIDE * WIDE && std::isfinite(spread) && !density)
      return normally(mean, spread);
    return value(boost::math::negative_binomial_distribution<double, QUIET>(p[0], p[1]));
  case DIST_GEOMETRIC:
    if (p[0] == 1) return density ? k == 0 : 1;
    return value(boost::math::geometric_distribution<double, QUIET>(p[0]));
  case DIST_POISSON: return value(boost::math::poisson_distribution<double, QUIET>(p[0]));
  case DIST_LOGARITHMIC: {
    // The sum of p^k / k over all k from 1, which scales the terms to probabilities. For p = 0.5
    // it is 0.693, so the density at 1 is 0.5 / 0.693 = 0.721.
    double total = -std::log1p(-p[0]);
    if (k < 1) return 0;
    return density ? std::pow(p[0], k) / (k * total) : 1 - LOGARITHMICTAIL(p[0], k + 1) / total;
  }
  case DIST_HYPERGEOMETRIC: {
    // The sum gives the term after its point in next, so a density is asked for one lower: for k =
    // 5 the point is 4 and next belongs to 5.
    const auto sum = HYPERGEOMETRICSUM(p, density ? k - 1 : k);
    return density ? sum.next : sum.below;
  }
  case DIST_BETABINOMIAL: {
    double trials = p[0], a = p[1], b = p[2];
    // SUMTERMS drops terms by their size against the first one, so it has to start near the
    // greatest. With both shapes above 1 that lies inside: 10 trials with shapes 3 and 2 give
    // 6.67. Otherwise it is at the end with the smaller shape's weight, 0 for a < b.
    double mode = a > 1 && b > 1 ? trials * (a - 1) / (a + b - 2) : a < b ? 0 : trials;
    auto sum = SUMTERMS(0, trials, mode, density ? k - 1 : k,
                        [=](double i) { return (trials - i) * (i + a) / ((i + 1) * (trials - i - 1 + b)); });
    return density ? sum.next : sum.below;
  }
  }
  return UNDEFINED;
}

// Next to where a hypergeometric distribution function reaches p, if it is wide: then each of its values is
// the sum of a hundred million terms, and the search may need few of them.
double HYPERGEOMETRICGUESS(const double* parameter, double p) {
  const double population = std::max(parameter[0], 1.0), share = parameter[1] / population,
               sample = parameter[2];
  const double rest = (population - sample) / std::max(population - 1, 1.0);
  const double mean = sample * share, spread = std::sqrt(mean * (1 - share) * rest);
  constexpr double FARTHEST = 11.7; // where SUMTERMS ends
  const double z = std::max(-FARTHEST, quantile(boost::math::normal_distribution<double, QUIET>(), p));
  // The last part corrects for skewness. With population 1000, 100 defective, a sample of 100 and
  // p = 0.975, the mean is 10, the spread 2.85 and z 1.96: 10 + 5.58 + 0.30 rounds to 16.
  return std::round(mean + z * spread + (1 - 2 * share) * (1 - 2 * sample / population) * (z * z - 1) / 6);
}

// The least whole number at which the distribution function reaches p.
double DISCRETEINVERSE(int distribution, const double* parameter, double p) {
  double least = 0, greatest = INFINITE;
  if (distribution == DIST_LOGARITHMIC) least = 1;
  if (distribution == DIST_BINOMIAL || distribution == DIST_BETABINOMIAL) greatest = parameter[0];
  if (distribution == DIST_HYPERGEOMETRIC) {
    least = std::max(0.0, parameter[1] + parameter[2] - parameter[0]);
    greatest = std::min(parameter[1], parameter[2]);
  }
  // Rounding lets the distribution function reach 1 before its true end, so a search would stop
  // too early.
  if (p == 1) return greatest;
  // A probability that the distribution function gave must lead back to its number.
  const double target = p * (1 - 1e-13);
  auto reaches = [&](double k) { return DISCRETE(distribution, parameter, false, k) >= target; };
  // Low stays at a number that does not reach the target, and least - 1 is one, as nothing lies
  // below least. High is to become one that does.
  double low = least - 1, high = least;
  if (distribution == DIST_HYPERGEOMETRIC && p > 0) {
    high = std::clamp(HYPERGEOMETRICGUESS(parameter, p), least, greatest);
    constexpr double FAR = 1e-6; // there it may miss by thousands, which Newton's method mends in a few steps
    double last = 2 * (greatest - least);
    while (std::min(p, 1 - p) < FAR) {
      const auto sum = HYPERGEOMETRICSUM(parameter, high);
      // Newton's step on the logarithm of the distribution function, with the next density as its
      // slope. The logarithm is much straighter in a far tail than the function itself.
      const double way = std::round(std::log(target / sum.below) * sum.below / sum.next);
      // Each step must be at most half the last one, so the loop ends. Written as a negation, the
      // test also stops on not-a-number.
      if (!(std::fabs(way) >= 1 && std::fabs(way) <= last / 2)) break;
      last = std::fabs(way);
      high = std::clamp(high + way, least, greatest);
    }
  }
  // Steps down from the guess in doubling strides: for a guess of 100 and a result of 93 it tries
  // 99, 97, 93 and 85, and leaves the bracket 85 to 93. A guess that is too low makes low its
  // neighbour at once, and the next loop climbs.
  for (double step = 1; high > least && low < least; step *= 2) {
    const double before = std::max(least, high - step);
    (reaches(before) ? high : low) = before;
  }
  for (double step = 1; !reaches(high); step *= 2) {
    low = high, high += step;
    if (high > 1e300) return INFINITE;
  }
  while (high - low > 1) {
    double middle = std::floor((low + high) / 2);
    if (middle == low || middle == high) break; // far out not every whole number has a form of its own
    (reaches(middle) ? high : low) = middle;
  }
  return std::min(high, greatest);
}

double COMPUTE(int distribution, int kind, const double* p, double x) {
  using namespace boost::math;
  constexpr double MOST = 1e10;
  switch (distribution) {
  case DIST_BETA: {
    // Beyond this the library's series do not end; the mean is kept, and the spread is next to nothing.
    double shrink = std::min(1.0, MOST / std::max(p[0], p[1]));
    return CONTINUOUS(beta_distribution<double, QUIET>(p[0] * shrink, p[1] * shrink), kind, x);
  }
  case DIST_CAUCHY: return CONTINUOUS(cauchy_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_CHISQUARE: return CONTINUOUS(chi_squared_distribution<double, QUIET>(p[0]), kind, x);
  case DIST_EXPONENTIAL: return CONTINUOUS(exponential_distribution<double, QUIET>(p[0]), kind, x);
  case DIST_F:
    return CONTINUOUS(fisher_f_distribution<double, QUIET>(std::min(p[0], MOST), std::min(p[1], MOST)), kind,
                      x);
  case DIST_GAMMA:
    // At 0 the library says 0 for every shape; Weibull's density begins as this one does.
    if (kind == DIST_DENSITY && x == 0) return COMPUTE(DIST_WEIBULL, kind, p, x);
    // Boost takes the shape first, the parameters here have the scale first; Weibull below is
    // turned round in the same way.
    return CONTINUOUS(gamma_distribution<double, QUIET>(p[1], p[0]), kind, x);
  case DIST_GUMBEL: return CONTINUOUS(extreme_value_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_LAPLACE: return CONTINUOUS(laplace_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_LOGNORMAL: return CONTINUOUS(lognormal_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_LOGISTIC: return CONTINUOUS(logistic_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_NORMAL: return CONTINUOUS(normal_distribution<double, QUIET>(p[0], p[1]), kind, x);
  case DIST_PARETO: return PARETO(p[0], p[1], kind, x);
  case DIST_STUDENT: return CONTINUOUS(students_t_distribution<double, QUIET>(p[0]), kind, x);
  case DIST_WEIBULL: return CONTINUOUS(weibull_distribution<double, QUIET>(p[1], p[0]), kind, x);
  case DIST_TRIANGULAR: return TRIANGULAR(p[0], p[1], p[2], kind, x);
  case DIST_UNIFORM: return UNIFORM(p[0], p[1], kind, x);
  case DIST_STABLE: return STABLE(p[0], kind, x);
  }
  // Discrete: counts are whole numbers.
  const PARAMETERS& row = *FINDPARAMETERS(distribution);
  double parameter[3] = {};
  for (int i = 0; i < row.count; ++i) {
    const bool count = row.range[i] == COUNT || row.range[i] == COUNTFROMONE;
    parameter[i] = count ? std::floor(COUNTED(p[i])) : p[i];
  }
  // BADDISTARGUMENT tests each of these numbers alone, so a sample or a defective part larger than
  // the population shows up only here.
  if (distribution == DIST_HYPERGEOMETRIC && std::max(parameter[1], parameter[2]) > parameter[0])
    return UNDEFINED;
  // These sum over every count.
  if (distribution == DIST_BETABINOMIAL && parameter[0] > 1e7) return UNDEFINED;
  if (kind == DIST_INVERSE) return DISCRETEINVERSE(distribution, parameter, x);
  double value = COUNTED(x), whole = std::floor(value);
  // Between whole numbers the density is 0, while the distribution function keeps the value of the
  // whole number below.
  if (whole < 0 || (kind == DIST_DENSITY && value != whole)) return 0;
  return DISCRETE(distribution, parameter, kind == DIST_DENSITY, whole);
}

} // namespace

int DISTPARAMCOUNT(int distribution) {
  auto* row = FINDPARAMETERS(distribution);
  return row ? row->count : -1;
}

int BADDISTARGUMENT(int distribution, int kind, const double* argument, unsigned known) {
  auto* row = FINDPARAMETERS(distribution);
  if (!row) return 0;
  auto is_known = [=](int i) { return (known >> i & 1) != 0; };
  if (kind == DIST_INVERSE && is_known(row->count) && !INRANGE(SHARE, argument[row->count]))
    return row->count;
  for (int i = 0; i < row->count; ++i)
    if (is_known(i) && !INRANGE(row->range[i], argument[i])) return i;
  // Relations come after the single ranges and blame the later argument: low 5 with high 3 returns
  // 1, the place of high. Equal ends are allowed.
  if (distribution == DIST_UNIFORM || distribution == DIST_TRIANGULAR)
    if (is_known(0) && is_known(1) && argument[0] > argument[1]) return 1;
  if (distribution == DIST_TRIANGULAR && is_known(2))
    if ((is_known(0) && argument[2] < argument[0]) || (is_known(1) && argument[2] > argument[1])) return 2;
  return -1;
}

double DISTRIBUTION(int distribution, int kind, const double* parameter, double x) {
  int count = DISTPARAMCOUNT(distribution);
  if (count < 0 || kind < DIST_DENSITY || kind > DIST_INVERSE || std::isnan(x)) return UNDEFINED;
  // The mask covers the parameters alone, 3 for two of them, since x is not in this array; the
  // next line tests it instead.
  if (BADDISTARGUMENT(distribution, kind, parameter, (1u << count) - 1) >= 0) return UNDEFINED;
  if (kind == DIST_INVERSE && !INRANGE(SHARE, x)) return UNDEFINED;
  double value = COMPUTE(distribution, kind, parameter, x);
  return std::isnan(value) ? value : std::clamp(value, -NUMERICINF, NUMERICINF);
}
