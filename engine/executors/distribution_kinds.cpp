/*
 * Ties each distribution to the opcode that declares it and to its name in reports, and tests the
 * parameters of a declaration. Both lookups search one constant table by a different column and
 * return a pointer into it, or null. BADPARAMETER applies a few rules of its own before it asks
 * the numerics library.
 */
#include "engine/executors/distribution_kinds.h"

#include <algorithm>
#include <cmath>

#include "engine/executors/opcodes.h"
#include "platform/numerics/distributions.h"

namespace {
// The order of rows is free, but a code or opcode may occur once only, as the search stops at the
// first match.
constexpr DISTRIBUTIONROW TABLE[] = {
    {DIST_NORMAL, OP_SPDSTNRM, "NORMAL"},          {DIST_UNIFORM, OP_SPDSTUNIF, "UNIFORM"},
    {DIST_TRIANGULAR, OP_SPDSTTRIA, "TRIANG"},     {DIST_BINOMIAL, OP_SPDSTBINO, "BINOMIAL"},
    {DIST_POISSON, OP_SPDSTPOIS, "POISSON"},       {DIST_CHISQUARE, OP_SPDSTCHIS, "CHI-SQ"},
    {DIST_EXPONENTIAL, OP_SPDSTEXPO, "EXPO"},      {DIST_F, OP_SPDSTFDIST, "F-DIST"},
    {DIST_GEOMETRIC, OP_SPDSTGEOM, "GEOM"},        {DIST_HYPERGEOMETRIC, OP_SPDSTHYPRGEO, "HYPGEOM"},
    {DIST_STUDENT, OP_SPDSTSTUDT, "STU-T"},        {DIST_NEGATIVEBINOMIAL, OP_SPDSTNEGBINO, "NEGBINOM"},
    {DIST_LOGARITHMIC, OP_SPDSTLOGR, "LOGARITH"},  {DIST_BETA, OP_SPDSTBETA, "BETA"},
    {DIST_CAUCHY, OP_SPDSTCAUCHY, "CAUCHY"},       {DIST_GAMMA, OP_SPDSTGAMMA, "GAMMA"},
    {DIST_GUMBEL, OP_SPDSTGUMBEL, "GUMBEL"},       {DIST_LAPLACE, OP_SPDSTLAPLACE, "LAPLACE"},
    {DIST_LOGNORMAL, OP_SPDSTLOGNORM, "LOGNORM"},  {DIST_LOGISTIC, OP_SPDSTLOGIST, "LOGISTIC"},
    {DIST_PARETO, OP_SPDSTPARETO, "PARETO"},       {DIST_WEIBULL, OP_SPDSTWEIBUL, "WEIBULL"},
    {DIST_BETABINOMIAL, OP_SPDSTBTBN, "BETA-BIN"}, {DIST_STABLE, OP_SPDSTSMST, "SYM STBL"},
};

const DISTRIBUTIONROW* find(int DISTRIBUTIONROW::*column, int value) {
  auto row = std::find_if(std::begin(TABLE), std::end(TABLE),
                          [=](const DISTRIBUTIONROW& one) { return one.*column == value; });
  return row == std::end(TABLE) ? nullptr : row;
}

// Allows for rounding errors: 3.0000005 is a count, 2.9 isn't, nor is anything below 0.
bool isCount(double value) {
  return value >= 0 && std::fabs(value - std::round(value)) <= 1e-6;
}
} // namespace

std::string DISTRIBUTIONROW::function() const {
  return FINDOPCODE(opcode)->token;
}

const DISTRIBUTIONROW* FINDDISTRIBUTION(int distribution) {
  return find(&DISTRIBUTIONROW::distribution, distribution);
}

const DISTRIBUTIONROW* DISTRIBUTIONBYOPCODE(int opcode) {
  return find(&DISTRIBUTIONROW::opcode, opcode);
}

int BADPARAMETER(int distribution, const double* p) {
  constexpr double LEASTEXPONENT = 0.2; // below it the stable distribution can't be computed
  switch (distribution) {
  case DIST_NORMAL:
    // Accepted here, before the library's own test gets to see the 0.
    if (p[1] == 0) return -1; // always the mean
    break;
  case DIST_STABLE:
    if (p[0] < LEASTEXPONENT) return 0;
    break;
  case DIST_BINOMIAL:
  case DIST_BETABINOMIAL:
    if (!isCount(p[0])) return 0;
    break;
  case DIST_HYPERGEOMETRIC:
    // The first parameter limits the other two: 10, 4, 12 returns 2, the place of the 12.
    for (int i = 0; i < 3; ++i)
      if (!isCount(p[i]) || p[i] > p[0]) return i;
    break;
  }
  // The mask has one bit per parameter, so two parameters give binary 11: all are to be tested.
  return BADDISTARGUMENT(distribution, DIST_DENSITY, p, (1u << DISTPARAMCOUNT(distribution)) - 1);
}
