#include "platform/persa/linear/whole_limits.h"

#include "platform/persa/linear/column_steps.h"
#include "platform/persa/model/row_check.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// A row as a sum that is at most `limit`, or equal to it, and that only its integers change: its continuous
// columns are where they leave most room.
struct SUM {
  struct TERM {
    double step, count; // what the sum grows by, and how often
  };
  double least = 0, limit = 0;
  double size = 0, largest = 0; // of all terms together, and of one step
  std::vector<TERM> terms;
  bool isPure = true, isBounded = true, isExact = true;

  SUM(const PROBLEM& problem, int row, double sign) : limit(sign * problem.rhs[row]) {
    auto isWhole = [](double value) { return value == std::round(value); };
    size = std::abs(limit);
    for (auto [j, value] : problem.byRow.line(row)) {
      const double end = sign * value > 0 ? problem.lower[j] : problem.upper[j];
      isBounded &= std::abs(end) < INFINITE && (!problem.isInteger(j) || isWhole(end));
      isPure &= problem.isInteger(j);
      if (!isBounded) continue;
      size += std::abs(value) + std::abs(value * end);
      if (problem.isInteger(j)) {
        least += sign * value * end;
        terms.push_back({std::abs(value), problem.upper[j] - problem.lower[j]});
        largest = std::max(largest, std::abs(value));
        isExact &= isWhole(value);
      } else {
        limit -= sign * value * end;
      }
    }
    isExact &= isWhole(limit);
  }
};

// The values that a sum reaches, up to `most`. Empty: too many.
std::vector<double> reached(const SUM& sum, double most, double& work) {
  constexpr size_t MANY = 1000, ALIKE = 20; // how often one may be reached
  const double noise = ROUNDING * sum.size;
  std::vector<double> values{sum.least};
  for (auto [step, count] : sum.terms) {
    if (std::min(count, (most - sum.least) / step) > MANY) return {};
    for (size_t i = 0, before = values.size(); i < before && values.size() <= ALIKE * MANY; ++i)
      for (double k = 1; k <= count && values[i] + k * step <= most; ++k)
        values.push_back(values[i] + k * step);
    work += double(values.size());
    if (values.size() > ALIKE * MANY) return {};
    std::sort(values.begin(), values.end());
    const auto isSame = [&](double a, double b) { return a - b <= noise; }; // the last stands for all
    values.erase(values.begin(), std::unique(values.rbegin(), values.rend(), isSame).base());
    if (values.size() > MANY) return {};
  }
  return values;
}

// What continuous columns are, where a bound or a row says so; else not-a-number.
std::vector<double> givenAmounts(const PROBLEM& problem) {
  std::vector<double> given(problem.columns(), NAN);
  for (int j = 0; j < problem.columns(); ++j)
    if (!problem.isInteger(j) && problem.lower[j] == problem.upper[j]) given[j] = problem.lower[j];
  for (int i = 0; i < problem.rows(); ++i) {
    const int first = problem.byRow.begin[i];
    if (problem.rowType[i] != 'E' || problem.byRow.begin[i + 1] != first + 1) continue;
    const int column = problem.byRow.index[first];
    if (!problem.isInteger(column)) given[column] = problem.rhs[i] / problem.byRow.value[first];
  }
  return given;
}

class FINDER {
public:
  FINDER(const PROBLEM& problem, double tolerance)
      : problem(problem), tolerance(tolerance), given(givenAmounts(problem)) {}

  WHOLELIMITS run() {
    constexpr double MUCH = 3e6, EFFORT = 0.5; // for each of them
    for (int i = 0; i < problem.rows() && result.areMet && work < MUCH; ++i) {
      const char type = problem.rowType[i];
      if (type == 'N' || std::abs(problem.rhs[i]) >= INFINITE) continue;
      result.areMet = type != 'E' || !isOutOfStep(i);
      if (!result.areMet) break;
      if (type != 'G') look(i, 1);
      if (type == 'G' || (type == 'E' && !isPure)) look(i, -1);
    }
    result.effort = EFFORT * work;
    return std::move(result);
  }

private:
  // Whether an equation asks for something between the steps in which whole numbers go, such as an odd sum of
  // even ones. A search would try them all.
  bool isOutOfStep(int row) const {
    double step = 0, largest = 0, limit = problem.rhs[row], size = std::abs(limit);
    for (auto [j, value] : problem.byRow.line(row)) {
      if (problem.isInteger(j)) {
        step = commonDivisor(step, std::abs(value));
        largest = std::max(largest, std::abs(value));
      } else {
        if (std::isnan(given[j])) return false;
        limit -= value * given[j];
        size += std::abs(value * given[j]);
      }
    }
    if (step <= tolerance) return false;
    step = largest / std::round(largest / step); // without the rounding errors of the way there
    for (auto [j, value] : problem.byRow.line(row))
      if (problem.isInteger(j) && !isMultiple(value, step)) return false;
    return std::abs(std::remainder(limit, step)) > tolerance + ROUNDING * size;
  }

  void look(int row, double sign) {
    constexpr double LITTLE = 1e-5, LITTLEOFSIZE = 1e-6;
    const SUM sum(problem, row, sign);
    isPure = sum.isPure;
    if (!sum.isBounded || sum.isExact || sum.terms.empty()) return;
    const double little = LITTLE + LITTLEOFSIZE * sum.largest, noise = ROUNDING * sum.size;
    const std::vector<double> values = reached(sum, sum.limit + little, work);
    if (values.empty()) return;
    const bool isEquation = isPure && problem.rowType[row] == 'E';
    const double leeway = tolerance + noise;
    const auto missed = std::upper_bound(values.begin(), values.end(), sum.limit + leeway),
               met =
                   isEquation ? std::lower_bound(values.begin(), missed, sum.limit - leeway) : values.begin();
    result.areMet = met != missed;
    if (!result.areMet || (isEquation && missed - met > 1)) return;
    const double last = *(missed - 1);
    const bool isMissed = missed != values.end(),
               isNearlyMet = isPure && last != sum.limit && std::abs(last - sum.limit) <= little;
    if (!isMissed && !isNearlyMet) return;
    result.found.push_back({row, isEquation ? 'E' : sign > 0 ? 'L' : 'G', sign * last});
    result.areClose |= isMissed && *missed - last <= little;
  }

  const PROBLEM& problem;
  double tolerance, work = 0;
  const std::vector<double> given; // amounts of continuous columns
  bool isPure = true;              // the latest row
  WHOLELIMITS result;
};

} // namespace

WHOLELIMITS wholeLimits(const PROBLEM& problem, double tolerance) {
  return FINDER(problem, tolerance).run();
}

PROBLEM withLimits(PROBLEM problem, const std::vector<WHOLELIMIT>& limits) {
  for (auto [row, type, end] : limits) {
    std::vector<MATRIX::ENTRY> integers;
    for (const MATRIX::ENTRY entry : problem.byRow.line(row))
      if (problem.isInteger(entry.index)) integers.push_back(entry);
    if (int(integers.size()) == problem.byRow.begin[row + 1] - problem.byRow.begin[row]) {
      problem.rhs[row] = end;
    } else {
      problem.byRow.add(integers);
      problem.closeRow(type, end);
    }
  }
  problem.byColumn = transposed(problem.byRow, problem.columns());
  return problem;
}

} // namespace persa
