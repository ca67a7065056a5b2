// Probability distributions: density, distribution function and inverse of each.
#pragma once

enum DISTRIBUTIONCODE {
  DIST_BINOMIAL = 701,         // trials, probability
  DIST_NEGATIVEBINOMIAL = 704, // successes, probability; counts the failures
  DIST_GEOMETRIC = 705,        // probability; counts the failures
  DIST_POISSON = 706,          // mean
  DIST_LOGARITHMIC = 707,      // probability
  DIST_HYPERGEOMETRIC = 708,   // population, defectives in it, sample size
  DIST_BETA = 801,             // two shapes
  DIST_CAUCHY = 802,           // location, scale
  DIST_CHISQUARE = 803,        // degrees of freedom
  DIST_EXPONENTIAL = 804,      // rate
  DIST_F = 805,                // degrees of freedom, above and below
  DIST_GAMMA = 806,            // scale, shape
  DIST_GUMBEL = 807,           // location, scale
  DIST_LAPLACE = 808,          // location, scale
  DIST_LOGNORMAL = 809,        // mean and deviation of the logarithm
  DIST_LOGISTIC = 810,         // location, scale
  DIST_NORMAL = 811,           // mean, deviation
  DIST_PARETO = 812,           // scale, shape
  DIST_STUDENT = 814,          // degrees of freedom
  DIST_TRIANGULAR = 815,       // low, high, mode
  DIST_UNIFORM = 816,          // low, high
  DIST_WEIBULL = 817,          // scale, shape
  DIST_BETABINOMIAL = 819,     // trials, two shapes
  DIST_STABLE = 820,           // symmetric stable: exponent
};

enum DISTRIBUTIONKIND { DIST_DENSITY = 1, DIST_CUMULATIVE = 2, DIST_INVERSE = 3 };

// Number of parameters, -1 when there is no such distribution.
int DISTPARAMCOUNT(int distribution);

// Whether the parameters are a place and a scale: only the distance from the place counts, in units of the
// scale.
inline bool HASPLACE(int distribution) {
  return distribution == DIST_CAUCHY || distribution == DIST_GUMBEL || distribution == DIST_LAPLACE ||
         distribution == DIST_LOGISTIC || distribution == DIST_NORMAL;
}

// The density (discrete: the probability), the distribution function or the inverse at x. Not-a-number when a
// parameter or, for the inverse, x is outside its range.
double DISTRIBUTION(int distribution, int kind, const double* parameter, double x);

// The first argument outside its range, from 0, or -1. The arguments are the parameters and then x; bit i of
// known says whether argument i has a value yet, and only those that do are tested.
int BADDISTARGUMENT(int distribution, int kind, const double* argument, unsigned known = ~0u);
