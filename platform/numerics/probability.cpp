/*
 * Computes distribution functions of the normal, binomial, Poisson and hypergeometric laws, Erlang
 * and finite-source queueing formulas, the logarithm of the gamma function and several inverse
 * distributions. A typical public function first answers arguments outside its domain with
 * not-a-number, then settles extreme or very large cases directly. What remains goes to the
 * helpers in the unnamed namespace, which work on whole counts through DISTRIBUTION, SUMTERMS or
 * ERLANGSUM. For a fractional count the results at its two whole neighbours are joined by a
 * straight line. The functions hold no state of their own, so they can be called in any order.
 */
#include "platform/numerics/probability.h"
#include "platform/numerics/discrete_sums.h"
#include "platform/numerics/distributions.h"
#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr double UNDEFINED = std::numeric_limits<double>::quiet_NaN();
constexpr double INVSQRT2PI = 0.3989422803;
// From here on a sum over single counts gives way to the normal distribution.
constexpr double MANY = 1073741824;

double DENSITY(double x) {
  return INVSQRT2PI * std::exp(-x * x / 2);
}

double BETWEEN(double fraction, double below, double above) {
  return below + fraction * (above - below);
}

double DISCRETEDIST(int distribution, const double* parameter, double x) {
  double whole = std::floor(x), cumulative = DISTRIBUTION(distribution, DIST_CUMULATIVE, parameter, whole);
  if (whole == x) return cumulative;
  // The step from one whole number to the next is the density at the upper one, so x = 2.25 gives
  // the cumulative value at 2 plus a quarter of the density at 3.
  return cumulative + (x - whole) * DISTRIBUTION(distribution, DIST_DENSITY, parameter, whole + 1);
}

// Sum of the terms of the loss formula for a whole number of servers, divided by the last of them: the
// reciprocal of the loss. Running down from the last term, nothing is lost however large the numbers are.
double ERLANGSUM(double load, double servers) {
  double sum = 1, term = 1;
  // Each term is the one before times k / load. Load 2 with 2 servers gives 1 + 1 + 0.5 = 2.5, a
  // loss of 0.4. The loop ends early once terms no longer matter or the sum overflows; the
  // reciprocal is then 0.
  for (double k = servers; k > 0 && term > 1e-17 * sum && std::isfinite(sum); --k) sum += term *= k / load;
  return sum;
}

double BINOMIALDIST(double p, double trials, double x) {
  if (x < 0) return 0;
  if (trials <= x) return 1;
  // The distribution takes the trials first, unlike the arguments here. As x is below the whole
  // number of trials, the next count that DISCRETEDIST may ask for is still a possible one.
  const double parameter[] = {trials, p};
  return DISCRETEDIST(DIST_BINOMIAL, parameter, x);
}

double HYPERGEOMETRICDIST(double population, double successes, double sample, double x) {
  if (x < 0) return 0;
  if (x >= sample || x >= successes) return 1;
  double others = population - successes;
  DISCRETESUM sum =
      SUMTERMS(std::max(0.0, std::ceil(sample - others)), std::min(sample, std::ceil(successes)),
               sample * successes / population, x, [=](double k) {
                 // Ratio of the term at k + 1 to that at k. With population 10, 4 successes and a
                 // sample of 3, the step from 0 to 1 is 4 * 3 / (1 * 4) = 3. The lower limit of
                 // the sum keeps the divisor positive.
                 return (successes - k) * (sample - k) / ((k + 1) * (others - sample + k + 1));
               });
  return std::min(1.0, sum.below + (x - std::floor(x)) * sum.next);
}

// Customers waiting or in service when whole numbers of servers and customers share the load.
double FINITESOURCE(double load, double servers, double customers) {
  double rate = load / customers;
  double free = customers * rate / (1 + rate); // the greatest term, when it lies below the servers
  double start = free < servers ? free : customers - servers / rate;
  return SUMTERMS(0, customers, start, 0,
                  [=](double k) { return (customers - k) * rate / std::min(k + 1, servers); })
      .expected;
}

} // namespace

double PSNEVAL(double x) {
  double t = std::min(std::fabs(x), 8.0), k = 1 / (1 + 0.2316419 * t);
  double tail = DENSITY(t) * k *
                (0.31938153 + k * (-0.356563782 + k * (1.781477937 + k * (-1.821255978 + k * 1.330274429))));
  // Rounding in the polynomial must not push the upper half below 0.5, or the two halves would
  // cross at 0.
  double upper = std::max(1 - tail, 0.5);
  return x >= 0 ? upper : 1 - upper;
}

double PSLEVAL(double x) {
  return DENSITY(x) - x * (1 - PSNEVAL(x));
}

double NORMSDENSITY(double x) {
  return DENSITY(std::min(std::fabs(x), 8.0));
}

double PBNEVAL(double p, double n, double x) {
  // The conditions are negated as a whole so that a not-a-number argument, which fails every
  // comparison, is turned away too.
  if (!(p >= 0 && p <= 1 && n >= 0) || std::isnan(x)) return UNDEFINED;
  double mean = n * p, variance = (1 - p) * mean;
  if (variance > 0 && mean + 5 * std::sqrt(variance) > MANY) return PSNEVAL((x - mean) / std::sqrt(variance));
  double trials = std::floor(n), below = BINOMIALDIST(p, trials, x);
  return trials == n ? below : BETWEEN(n - trials, below, BINOMIALDIST(p, trials + 1, x));
}

double PELEVAL(double load, double servers) {
  if (!(load >= 0 && servers >= 0)) return UNDEFINED;
  if (load == 0) return 0;
  if (servers > 6 || load >= 2 * MANY) {
    double z = (servers - load) / std::sqrt(load);
    if (z >= 6) return 0;
    if (servers >= 2 * MANY || load >= 2 * MANY) {
      double below = PSNEVAL(z);
      return below <= 1e-14
                 ? 1
                 : std::min(1.0, std::exp(-z * z / 2) / (2.5066282749176025 * std::sqrt(load) * below));
    }
  }
  double whole = std::floor(servers), below = 1 / ERLANGSUM(load, whole);
  // The loss with one more server follows from the loss below without a second sum: for load 2,
  // going from 2 to 3 servers gives 0.8 / (3 + 0.8), about 0.21.
  return BETWEEN(servers - whole, below, load * below / (whole + 1 + load * below));
}

double PEBEVAL(double load, double servers) {
  if (!(load >= 0 && servers >= 0)) return UNDEFINED;
  // With no capacity to spare the queue grows without end, so everyone waits. Leaving here also
  // keeps the divisor servers - load positive further down.
  if (servers <= load) return 1;
  if (load == 0) return 0;
  double z = (servers - load) / std::sqrt(load);
  if (servers > 6 && z >= 6) return 0;
  if (servers >= 2 * MANY) return 1 / (1 + z * PSNEVAL(z) / DENSITY(z));
  double whole = std::floor(servers), waiting = load / (servers - load);
  // Load 1 with 2 servers: waiting is 1 and the sum is 5, so (1 + 1) / (5 + 1) = 1/3.
  return (whole + 1 - servers + waiting) / (ERLANGSUM(load, whole) + waiting);
}

double PPSEVAL(double mean, double x) {
  if (!(mean >= 0) || std::isnan(x)) return UNDEFINED;
  if (x < 0) return 0;
  if (mean == 0) return 1;
  double z = (x - mean) / std::sqrt(mean);
  // A small mean has too long a tail for this shortcut: with mean 0.01, x = 1 lies 9.9 deviations
  // out, yet the distribution there is about 0.99995.
  if (z >= 6 && mean > 6) return 1;
  if (z <= -5) return 0;
  if (mean + 6 * std::sqrt(mean) > MANY) return PSNEVAL(z);
  return DISCRETEDIST(DIST_POISSON, &mean, x);
}

double PPLEVAL(double mean, double x) {
  if (!(mean >= 0) || std::isnan(x)) return UNDEFINED;
  if (x < 0) return mean - x;
  if (mean == 0) return 0;
  double z = (x - mean) / std::sqrt(mean);
  if (z >= 6 && mean > 6) return 0;
  if (z <= -5) return mean - x;
  if (mean + 6 * std::sqrt(mean) > MANY) return std::sqrt(mean) * std::max(0.0, PSLEVAL(z));
  // The mean of the excess over x, from the probabilities of floor(x) or more and of more than floor(x).
  double whole = std::floor(x);
  double more = 1 - DISTRIBUTION(DIST_POISSON, DIST_CUMULATIVE, &mean, whole);
  double atleast = more + DISTRIBUTION(DIST_POISSON, DIST_DENSITY, &mean, whole);
  // For a Poisson count, the mean restricted to counts above floor(x) equals the mean times the
  // probability of floor(x) or more. Mean 1 and x = 1 give 0.632 - 0.264 = 0.368.
  return std::max(0.0, mean * atleast - x * more);
}

double PFSEVAL(double load, double servers, double customers) {
  if (!(servers >= 1 && customers >= 0 && load >= 0)) return UNDEFINED;
  if (load == 0 || customers == 0) return 0;
  double busy = load / (load / customers + 1); // when nobody waits
  if (customers <= servers) return busy;
  // The balance when all servers are occupied: load 10, 4 servers and 20 customers give 0.6 * 20 =
  // 12, for the other 8 then bring just the work that 4 servers can do.
  busy = std::max(busy, (1 - servers / load) * customers);
  if (busy + 4 * std::sqrt(busy) <= servers || servers > 32700 ||
      (busy > servers + 25 && (1 / servers - 1 / customers) * load > 15))
    return busy;
  // Beyond this the source is as good as infinite, and the sum would not end.
  if (customers > 1e12 && load >= servers) return busy;
  customers = std::min(customers, 1e12);
  double c = std::floor(servers), n = std::floor(customers);
  double morecustomers = customers > 32700 ? 0 : customers - n;
  auto at = [&](double some) {
    double below = FINITESOURCE(load, some, n);
    return morecustomers == 0 ? below : BETWEEN(morecustomers, below, FINITESOURCE(load, some, n + 1));
  };
  return servers == c ? at(c) : BETWEEN(servers - c, at(c), at(c + 1));
}

double LGMEVAL(double x) {
  if (!(x > 8e-8)) return UNDEFINED;
  double z = std::min(x, 1e31), product = 1;
  // The series needs a large argument, so z is raised to at least 7 and the factors passed are
  // divided out again. For x = 5 the product is 5 * 6 = 30, and 720 / 30 = 24.
  for (; z < 7; ++z) product *= z;
  double w = 1 / (z * z);
  double series =
      0.083333333333333 - w * (0.002777777777778 - w * (0.000793650793651 - w * 0.000595238095238));
  return (z - 0.5) * std::log(z) + 0.918938533204673 - z - std::log(product) + series / z;
}

double PHGEVAL(double population, double successes, double sample, double x) {
  if (!(sample >= 0 && successes >= 0 && population >= sample && population >= successes) || std::isnan(x))
    return UNDEFINED;
  double whole = std::floor(sample), below = HYPERGEOMETRICDIST(population, successes, whole, x);
  if (whole == sample) return below;
  return BETWEEN(sample - whole, below, HYPERGEOMETRICDIST(population, successes, whole + 1, x));
}

// Rational approximation of Odeh and Evans.
double NORMSINVERSE(double p) {
  if (!(p >= 0 && p <= 1)) return UNDEFINED;
  // Only the smaller tail is approximated; the sign at the end tells p from 1 - p.
  double tail = p > 0.5 ? 1 - p : p, z = 8;
  if (tail > 1e-18) {
    double y = std::sqrt(std::log(1 / (tail * tail)));
    double above = -0.322232431088 +
                   y * (-1.0 + y * (-0.342242088547 + y * (-0.0204231210245 + y * -4.53642210148e-05)));
    double below = 0.099348462606 +
                   y * (0.588581570495 + y * (0.531103462366 + y * (0.10353775285 + y * 0.0038560700634)));
    z = y + above / below;
  }
  return p < 0.5 ? -z : z;
}

double NORMINVERSE(double p, double mean, double deviation) {
  return deviation >= 0 ? mean + deviation * NORMSINVERSE(p) : UNDEFINED;
}

double TRIAINVERSE(double p, double low, double mode, double high) {
  if (!(p >= 0 && p <= 1 && low <= mode && mode <= high)) return UNDEFINED;
  if (low == high) return high;
  // The part left of the mode holds the share (mode - low) / (high - low). For 0, 2 and 10 that is
  // 0.2, so p = 0.05 falls there and gives sqrt(0.05 * 10 * 2) = 1.
  if (p <= (mode - low) / (high - low)) return low + std::sqrt(p * (high - low) * (mode - low));
  return high - std::sqrt((1 - p) * (high - low) * (high - mode));
}

double EXPOINVERSE(double p, double mean) {
  if (!(p >= 0 && p <= 1 && mean >= 0)) return UNDEFINED;
  // The logarithm of 0 would make the answer infinite, so p = 1 yields about 25.3 times the mean.
  return -mean * std::log(p == 1 ? 1e-11 : 1 - p);
}

double UNIFINVERSE(double p, double low, double high) {
  return p >= 0 && p <= 1 && low <= high ? low + (high - low) * p : UNDEFINED;
}
