#include "platform/persa/local/neighbours.h"

#include "platform/numerics/random_numbers.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>

namespace persa {

NEIGHBOURS::NEIGHBOURS(LOCALSEARCH& search)
    : search(search), program(search.program), problem(program.problem), unit(problem.columns(), 1),
      rows(problem.columns()), price(problem.rows(), 1), miss(problem.rows()), staysUntil(problem.columns()) {
  for (int j = 0; j < problem.columns(); ++j) {
    const double range = program.upper[j] - program.lower[j];
    if (!problem.isInteger(j)) unit[j] = range;
    if (search.isUsed[j] && range > 0 && unit[j] < INFINITE) columns.push_back(j);
  }
  for (int row : program.rows)
    for (int j : program.evaluator.columns(row)) rows[j].push_back(row);
}

// By how much the point misses a row; not-a-number: the row has no value there.
double NEIGHBOURS::missOf(int row) {
  const double left = missed(problem.rowType[row], program.evaluator.measured(row, x.data()));
  return left <= program.tolerance() ? 0 : left;
}

// The move that gains most, or loses least: by the objective, and by the prices of missed rows. A column that
// has moved stays for some steps, unless that would be the best point of all.
NEIGHBOURS::MOVE NEIGHBOURS::bestMove(int step) {
  MOVE best;
  const auto open = std::ranges::count_if(program.rows, [&](int row) { return miss[row] > 0; });
  for (int j : columns)
    for (double by : {unit[j], -unit[j]}) {
      const double before = x[j];
      if (before + by < program.lower[j] || before + by > program.upper[j]) continue;
      x[j] += by;
      const double value = problem.sense * program.objective(x.data());
      double change = value - objective;
      auto left = open;
      for (int row : rows[j]) {
        const double next = missOf(row);
        left += (next > 0) - (miss[row] > 0);
        change += price[row] * (next - miss[row]);
      }
      x[j] = before;
      if (left == 0 && value < goal) return {j, by, change};
      if (staysUntil[j] <= step && change < best.change) best = {j, by, change};
    }
  return best;
}

// Moves whole numbers of a wide range, one or two at a time, by steps that double as long as they gain:
// single steps would never come to the best of millions.
bool NEIGHBOURS::leap(SEARCHRESULT& found) {
  constexpr double WIDE = 1000, MUCH = 3e6;
  constexpr size_t FEW = 30;
  std::vector<int> wide;
  for (int j : columns)
    if (problem.isInteger(j) && program.upper[j] - program.lower[j] > WIDE) wide.push_back(j);
  if (wide.empty() || wide.size() > FEW) return false;
  const double before = problem.sense * found.objective, most = program.model.effort + MUCH;
  double least = before;
  auto isBetter = [&](int a, double by, int b, double other) {
    x = found.x;
    x[a] += by;
    if (b != a) x[b] += other;
    const double value = problem.sense * program.objective(x.data());
    if (!(value < least - SAME * std::max(1.0, std::abs(least)))) return false;
    if (!(program.violation(x.data()) <= program.tolerance())) return false;
    least = value;
    found.x = x;
    return true;
  };
  for (double step = 1; step >= 1 && program.model.effort < most && !mustStop(program.model, 0);) {
    bool gains = false;
    for (int a : wide)
      for (int b : wide)
        for (double by : {step, -step}) gains |= isBetter(a, by, b, -by);
    step *= gains ? 2 : 0.5;
  }
  search.measure(found);
  return least < before;
}

bool NEIGHBOURS::improve(SEARCHRESULT& found, int patience) {
  constexpr double MUCH = 2e8; // terms, some tenths of a second
  constexpr int FAR = 100;     // gains: many more may be a way without an end
  constexpr int AWAY = 300;    // steps without a gain, before another way begins at the best point
  constexpr double DEARER = 1.03, CHEAPER = 0.9;
  constexpr int SHORT = 2, LONG = 22; // stays
  if (columns.empty() || !isTaken(SHORTCUT::NEIGHBOURS) || !search.isFeasible(found)) return false;
  SEARCHRESULT next = found;
  for (int j : columns)
    if (problem.isInteger(j)) next.x[j] = std::round(next.x[j]);
  search.measure(next);
  if (!search.isFeasible(next)) return false;
  const bool hasLeapt = leap(next);
  known = next.x;
  double least = problem.sense * next.objective;
  std::ranges::fill(staysUntil, 0);
  const int count = int(columns.size());
  const double terms = double(program.evaluator.columns(-1).size() + program.evaluator.hessianRow.size());
  const double most = MUCH / count / (1 + terms);
  int gains = 0;
  for (int step = 0, last = 0; step - last < patience && step < most && gains < FAR + count; ++step) {
    if (mustStop(program.model, 0)) break;
    if ((step - last) % AWAY == 0) {
      x = known;
      objective = least;
      goal = least - SAME * std::max(1.0, std::abs(least));
      for (int row : program.rows) miss[row] = missOf(row);
    }
    const MOVE move = bestMove(step);
    if (move.column < 0) continue;
    x[move.column] += move.by;
    std::ranges::rotate(columns, std::ranges::find(columns, move.column)); // equal gains take turns
    staysUntil[move.column] = step + SHORT + int(UNIFRAND(seed) * (LONG - SHORT));
    objective = problem.sense * program.objective(x.data());
    for (int row : rows[move.column]) miss[row] = missOf(row);
    bool holds = true;
    for (int row : program.rows)
      if (miss[row] > 0) price[row] *= DEARER, holds = false;
    if (!holds) continue;
    for (double& each : price) each *= CHEAPER;
    if (objective > goal) continue;
    least = objective;
    known = x;
    last = step + 1; // another way begins here
    ++gains;
  }
  if (gains == 0 && !hasLeapt) return false;
  next.x = known;
  search.measure(next);
  next.hasDuals = false;
  next.pull.clear();
  found = std::move(next);
  return true;
}

} // namespace persa
