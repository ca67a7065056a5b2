#include "platform/persa/solving/size_search.h"

#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/solving/multistart.h"

extern "C" void dposv_(const char* half, const int* size, const int* columns, double* matrix,
                       const int* stride, double* solution, const int* length, int* failed);

namespace persa {

namespace {

constexpr double FARTHEST = 1e15; // where searches begin

// The root of x ^ ( n + 1) = x + 1 has powers that fill n dimensions evenly.
double strideFor(int n) {
  double x = 2;
  for (int i = 0; i < 50; ++i) x = std::pow(1 + x, 1.0 / (n + 1));
  return 1 / x;
}

// The step to the bottom of what the derivatives say, with more on the diagonal. Empty: there is none.
std::vector<double> solved(const std::vector<double>& slope, std::vector<double> bend, double damping) {
  const int n = int(slope.size()), one = 1;
  double largest = 0;
  for (int i = 0; i < n; ++i) largest = std::max(largest, std::abs(bend[i * n + i]));
  std::vector<double> step(n);
  for (int i = 0; i < n; ++i) {
    bend[i * n + i] += damping * (std::abs(bend[i * n + i]) + 1e-6 * largest);
    step[i] = -slope[i];
  }
  int failed = !beginAlgebra();
  if (!failed) dposv_("L", &n, &one, bend.data(), &n, step.data(), &n, &failed);
  if (failed) step.clear(); // not a valley
  return step;
}

} // namespace

SIZESEARCH::SIZESEARCH(MODEL& model, const PROBLEM& problem, const std::vector<int>& columns)
    : point(problem.columns(), USUALSTART), model(model), problem(problem), program(model, problem),
      columns(columns) {
  for (int j = 0; j < problem.columns(); ++j) {
    if (isGiven(j)) point[j] = model.start[j];
    point[j] = inRange(j, point[j]);
  }
  std::erase_if(this->columns, [&](int j) { return isGiven(j); });
  stride = strideFor(int(this->columns.size()) + 1);
}

void SIZESEARCH::run() {
  constexpr double WORK = 5e6; // words read, some hundredths of a second
  constexpr int MOST = 5000, FEWEST = 100, BEST = 100, ENOUGH = 5;
  constexpr double CLOSE = 1e-3;
  const int draws = int(std::min<double>(WORK / problem.lists.length[0], MOST));
  if (columns.empty() || draws < FEWEST || program.evaluator.isOpaque()) return;
  std::vector<CANDIDATE> all;
  for (int i = 0; i < draws && !mustStop(model, 0); ++i) all.push_back(drawn(i));
  auto isBetter = [&](const CANDIDATE& a, const CANDIDATE& b) { return costOf(a) < costOf(b); };
  const size_t kept = std::min<size_t>(all.size(), std::min(BEST, draws / 10));
  std::partial_sort(all.begin(), all.begin() + kept, all.end(), isBetter);
  all.resize(kept);
  all.push_back({valueAt(point), point});
  double least = costOf(all.back());
  int asGood = 0; // that ended next to the best one
  for (CANDIDATE& candidate : all) {
    goOn(candidate);
    const double gain = least - costOf(candidate);
    asGood = gain > CLOSE * std::abs(least) ? 0 : asGood + (gain > -CLOSE * std::abs(least));
    if (gain > 0) {
      least = costOf(candidate);
      point = candidate.x;
    }
    if (asGood == ENOUGH) return;
  }
}

// A wave is as high far out as nearby: each power of ten on the way has to be worth a little.
double SIZESEARCH::costOf(const CANDIDATE& candidate) const {
  constexpr double SHARE = 0.01;
  double powers = 0;
  for (int j : columns)
    if (candidate.x[j] != 0) powers = std::max(powers, std::abs(std::log10(std::abs(candidate.x[j]))));
  return candidate.value + SHARE * powers * std::abs(candidate.value);
}

bool SIZESEARCH::isLost() {
  constexpr double FAR = 1e20;
  const bool isFar = std::ranges::any_of(columns, [&](int j) {
    const double size = std::abs(point[j]);
    return size > FAR || size < 1 / FAR;
  });
  return isFar && !program.hasEnd();
}

double SIZESEARCH::sizeOf(int column) {
  constexpr double VAST = 1e25, MUCH = 1e-2; // MUCH: of the objective's terms
  double& x = point[column];
  double size = std::abs(x);
  if (!(size < VAST)) {
    x = inRange(column, USUALSTART);
    return 1;
  }
  // Without the column something has to be left beside which it can be small.
  std::vector<double> without = point;
  without[column] = 0;
  const double rest = program.evaluator.measured(-1, without.data()).size;
  if (rest == 0) return std::max(1.0, size);
  const double here = program.objective(point.data()),
               much = MUCH * (std::isfinite(rest) ? rest : sizeOfObjective());
  auto isMuch = [&](double distance) {
    std::vector<double> aside = point;
    aside[column] = std::min(x + distance, program.highest[column]);
    return !(std::abs(program.objective(aside.data()) - here) <= much);
  };
  for (size = std::max(size, 1 / VAST); size < 1 && !isMuch(size);) size *= 10;
  return std::min(size, std::max(1.0, std::abs(x)));
}

bool SIZESEARCH::isGiven(int j) const {
  return j < int(model.start.size()) && !std::isnan(model.start[j]) && model.start[j] != USUALSTART;
}

double SIZESEARCH::valueAt(const std::vector<double>& x) {
  const double value = problem.sense * program.objective(x.data());
  return std::isnan(value) || !(program.violation(x.data()) <= program.allowed()) ? INFINITE : value;
}

// The columns' sizes go through all powers of ten in strides that leave no part out. One column settles
// after the others.
SIZESEARCH::CANDIDATE SIZESEARCH::drawn(int number) {
  CANDIDATE drawn{0, point};
  double part = 1;
  const double sides = std::fmod(number * stride, 1) * double(1 << columns.size());
  for (size_t i = 0; i < columns.size(); ++i) {
    const int j = columns[i];
    part *= stride;
    const double size = std::pow(FARTHEST, 2 * std::fmod(0.5 + number * part * stride, 1) - 1);
    const bool isBelow = program.highest[j] <= 0 || (program.lowest[j] < 0 && (int(sides) >> i) % 2);
    drawn.x[j] = inRange(j, isBelow ? -size : size);
  }
  drawn.value = valueAt(drawn.x);
  CANDIDATE settled = drawn;
  settle(settled.x, columns[number % columns.size()]);
  settled.value = valueAt(settled.x);
  return settled.value < drawn.value ? settled : drawn;
}

// Moves the column to the end of the parabola through three points: the best place in a sum of squares that
// are linear in it.
void SIZESEARCH::settle(std::vector<double>& x, int column) {
  double size = 1;
  for (int round = 0; round < 2 && size > 0; ++round) {
    double value[3];
    for (int i = 0; i < 3; ++i) {
      x[column] = i * size;
      value[i] = valueAt(x);
    }
    const double bend = value[2] - 2 * value[1] + value[0], slope = value[1] - value[0] - bend / 2;
    const double end = -size * slope / bend;
    x[column] = inRange(column, bend > 0 && std::isfinite(end) ? end : size);
    size = std::abs(x[column]);
  }
}

// Newton's method for the logarithms of the columns' sizes.
void SIZESEARCH::goOn(CANDIDATE& from) {
  constexpr int STEPS = 20;
  constexpr double MOST = 10, LITTLE = 1e-3; // of a logarithm; of the value
  const size_t n = columns.size();
  double damping = 1e-3;
  std::vector<double> slope, bend;
  bool isDerived = false;
  for (int step = 0; step < STEPS && damping < 1e8;) {
    if (!isDerived && !derive(from.x, slope, bend)) return;
    isDerived = true;
    std::vector<double> change = solved(slope, bend, damping);
    CANDIDATE next = from;
    bool isPossible = change.size() == n;
    for (size_t i = 0; i < n && isPossible; ++i) {
      const int j = columns[i];
      isPossible = std::isfinite(change[i]);
      next.x[j] = inRange(j, from.x[j] * std::exp(std::clamp(change[i], -MOST, MOST)));
    }
    next.value = isPossible ? valueAt(next.x) : INFINITE;
    if (!(next.value < from.value)) {
      damping *= 10;
      continue;
    }
    const bool isLittle = from.value - next.value < LITTLE * std::abs(from.value);
    from = std::move(next);
    isDerived = false;
    damping /= 10;
    ++step;
    if (isLittle && damping < 1e-3) return;
  }
}

// By the logarithms of the columns' sizes.
bool SIZESEARCH::derive(const std::vector<double>& x, std::vector<double>& slope, std::vector<double>& bend) {
  EVALUATOR& evaluator = program.evaluator;
  const size_t n = columns.size();
  if (!evaluator.hasHessian()) return false;
  std::vector<double> second(evaluator.hessianRow.size()), none(problem.rows());
  const auto first = evaluator.slopesOf(-1, x);
  if (!first || !evaluator.hessian(x.data(), 1, none.data(), second.data())) return false;
  std::vector<int> place(problem.columns(), -1);
  for (size_t i = 0; i < n; ++i) place[columns[i]] = int(i);
  slope.assign(n, 0);
  bend.assign(n * n, 0);
  for (auto [column, derivative] : *first)
    if (const int i = place[column]; i >= 0)
      bend[i * n + i] = slope[i] = problem.sense * derivative * x[column];
  for (size_t k = 0; k < second.size(); ++k) {
    const int a = evaluator.hessianRow[k], b = evaluator.hessianColumn[k], i = place[a], j = place[b];
    if (i < 0 || j < 0) continue;
    const double value = problem.sense * second[k] * x[a] * x[b];
    bend[i * n + j] += value;
    if (i != j) bend[j * n + i] += value;
  }
  return true;
}

} // namespace persa
