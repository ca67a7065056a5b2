// What a search needs to know about a problem's points.
#include "platform/persa/local/nonlinear_program.h"

#include "platform/persa/lists/extension.h"

#include <algorithm>
#include <cmath>

namespace persa {

PROGRAM::PROGRAM(MODEL& model, const PROBLEM& problem)
    : model(model), problem(problem), shared(EVALUATOR::shared(model, problem)), evaluator(*shared),
      lower(problem.lower.begin(), problem.lower.end()), upper(problem.upper.begin(), problem.upper.end()),
      lowest(problem.lower), highest(problem.upper) {
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowType[i] != 'N') {
      rows.push_back(i);
      jacobianSize += int(evaluator.columns(i).size());
    }
  // Tightens lowest and highest alone. lower and upper keep the stated bounds, which violation()
  // measures against.
  impliedBounds(problem, lowest, highest);
}

// Held integers change lower and upper for good, so a caller that needs the old bounds again has
// to keep them, as KEPTBOUNDS does.
void PROGRAM::startFrom(const std::vector<double>& x, bool holdsIntegers) {
  start = x;
  for (int j = 0; j < problem.columns(); ++j) {
    if (holdsIntegers && problem.isInteger(j)) {
      const double low = std::ceil(lower[j]), high = std::max(low, std::floor(upper[j]));
      // Within 0.5 and 3.7, 3.9 rounds to 4 and is clamped to 3. Adding 0.0 turns a negative zero
      // into a plain one.
      lower[j] = upper[j] = std::clamp(std::round(x[j]) + 0.0, low, high);
    }
    start[j] = within(j, x[j]);
  }
}

bool PROGRAM::gradient(int row, const double* x, double* derivative) {
  if (!evaluator.gradient(row, x, derivative)) return false;
  // Linear rows keep the evaluator's derivatives, as differences would only add rounding.
  if (!usesDifferences() || evaluator.isLinear(row)) return true;
  constexpr int CENTRAL = 3;
  const bool isCentral = model.parameters.whole(PAR_DERIVATIVES) == CENTRAL;
  const double here = evaluator.value(row, x);
  std::vector<double> near(x, x + problem.columns());
  for (int j : evaluator.columns(row)) {
    // Steps grow with the column: at x = 200 a central one is 0.0012, a one-sided one 3e-6.
    const double step = (isCentral ? 6e-6 : 1.5e-8) * std::max(1.0, std::abs(x[j]));
    near[j] = x[j] + step;
    const double above = evaluator.value(row, near.data());
    near[j] = x[j] - step;
    const double slope =
        isCentral ? (above - evaluator.value(row, near.data())) / (2 * step) : (above - here) / step;
    near[j] = x[j];
    // Otherwise the evaluator's derivative stays in its place.
    if (std::isfinite(slope)) *derivative = slope; // not at the edge of where the row has values
    ++derivative;
  }
  return true;
}

double PROGRAM::violation(const double* x) {
  double worst = 0;
  for (int j = 0; j < problem.columns(); ++j) worst = std::max(worst, beyondBounds(lower[j], upper[j], x[j]));
  for (int i : rows) {
    const double miss = missed(problem.rowType[i], evaluator.measured(i, x));
    // Returned at once, since std::max would drop a not-a-number and the point could pass for
    // feasible.
    if (std::isnan(miss)) return miss;
    worst = std::max(worst, miss);
  }
  return worst;
}

double PROGRAM::lastBitsOf(const std::vector<double>& x, int row) {
  constexpr double BITS = 4e-16;
  double most = 0;
  int seed = 7919;
  // Signs alternate by column in patterns 0 and 1, by pairs of columns in 2 and 3; the second of
  // each two is the reverse of the first. Whole numbers stay exact.
  for (int pattern = 0; pattern < 4; ++pattern) {
    std::vector<double> near = x;
    for (size_t j = 0; j < x.size(); ++j)
      if (!problem.isInteger(int(j))) near[j] *= 1 + ((j >> (pattern / 2) ^ pattern) & 1 ? BITS : -BITS);
    const double change = std::abs(evaluator.shaken(row, x.data(), near.data(), seed));
    if (std::isfinite(change)) most = std::max(most, change);
  }
  return most;
}

} // namespace persa
