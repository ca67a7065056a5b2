/*
 * Sharpens a point that a search has left by Newton steps on its optimality conditions. First it
 * decides which columns sit on a bound and which rows hold as equations; then each step solves one
 * linear system for the remaining columns and the duals of those rows together. The steps share
 * the point, the list of free columns, which only shrinks, and the size of the last move, which
 * tells the loop when to stop or give up. The result is handed back only if no step failed or went
 * far.
 */
#include "platform/persa/local/polish.h"

#include "platform/persa/local/equations.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

constexpr size_t MANY = 200; // columns and rows: with more, a step takes longer than its digits are worth

using LINE = std::vector<MATRIX::ENTRY>;

// Solves the linear equations. What they leave open is 0.
std::vector<double> solved(std::vector<LINE> lines, const std::vector<double>& end) {
  constexpr double NOTHING = 1e-11;
  constexpr int PASSES = 4;
  // Lines and columns in units in which their largest numbers are about 1.
  std::vector<double> unit(end.size(), 1);
  // One unit serves both line k and column k, so a symmetric matrix stays symmetric. The square
  // root shares the scaling between the two: a lone diagonal entry of 1e4 gets the unit 0.01 and
  // becomes 1.
  for (int pass = 0; pass < PASSES; ++pass) {
    std::vector<double> most(end.size());
    for (size_t k = 0; k < end.size(); ++k)
      for (auto [column, value] : lines[k])
        for (size_t i : {k, size_t(column)})
          most[i] = std::max(most[i], std::abs(unit[k] * value * unit[column]));
    // A line and column without entries keep their unit, which avoids a division by 0.
    for (size_t k = 0; k < end.size(); ++k)
      if (most[k] > 0) unit[k] /= std::sqrt(most[k]);
  }
  EQUATIONS equations(int(end.size()), NOTHING);
  for (size_t k = 0; k < end.size(); ++k) {
    for (auto& [column, value] : lines[k]) value *= unit[k] * unit[column];
    equations.add(lines[k], {unit[k] * end[k], 0});
  }
  std::vector<double> result = equations.solution();
  // The equations were solved for the unknowns divided by their units, so these are multiplied
  // back in.
  for (size_t k = 0; k < end.size(); ++k) result[k] *= unit[k];
  return result;
}

} // namespace

// Works on its own point, so the caller's is untouched when run() gives up. run() moves the point
// out at the end, which leaves the object good for one run.
POLISH::POLISH(LOCALSEARCH& search, SEARCHRESULT found)
    : search(search), program(search.program), problem(program.problem), point(std::move(found)) {}

// What is nearer to its end than to having no price there, holds, and so do bounds that are close.
void POLISH::choose() {
  constexpr double NEAR = 1e-3, CLOSE = 1e-5;
  const double worth = std::max(program.evaluator.measured(-1, point.x.data()).size, 1e-300);
  const std::vector<double> cost = search.reducedCosts(point);
  // Compares distance and price, both as shares. With size 1 and worth 100, a distance of 0.0004
  // holds at a price of 5, as 0.0004 <= 0.05, but not at 0.01, where the limit is 0.0001. A price
  // of the wrong sign fails for any positive distance.
  auto holds = [&](double distance, double price, double size) {
    return distance <= NEAR * size && distance / size <= price * size / worth;
  };
  for (int j = 0; j < problem.columns(); ++j) {
    const double size = std::max(1.0, std::abs(point.x[j])), pull = problem.sense * cost[j];
    double& x = point.x[j];
    auto isAt = [&](double distance, double price) {
      return distance <= CLOSE * size || holds(distance, price, size);
    };
    // Fixed columns never become free, so step() leaves them out of its equations.
    if (program.lower[j] >= program.upper[j]) continue;
    if (isAt(x - program.lower[j], pull))
      x = program.lower[j];
    else if (isAt(program.upper[j] - x, -pull))
      x = program.upper[j];
    else if (search.isUsed[j])
      free.push_back(j);
  }
  // Measured after the columns have been put on their bounds, so that the choice fits the moved
  // point.
  for (int row : program.rows) {
    const ROWVALUE value = program.evaluator.measured(row, point.x.data());
    const double size = std::max(1.0, value.size);
    if (problem.rowType[row] == 'E' || holds(std::abs(value.value), std::abs(point.dual[row]), size))
      held.push_back(row);
    else
      point.dual[row] = 0;
  }
}

// One step for the free columns and the prices of the rows that hold. A column that comes to a bound stays
// there. False: something has no value.
bool POLISH::step() {
  EVALUATOR& evaluator = program.evaluator;
  const size_t columns = free.size(), count = columns + held.size();
  std::vector<int> place(problem.columns(), -1);
  for (size_t k = 0; k < columns; ++k) place[free[k]] = int(k);
  std::vector<LINE> lines(count);
  std::vector<double> end(count);

  std::vector<double> second(evaluator.hessianRow.size()), factor(problem.rows());
  // Negative because the duals count against the objective: its slope less dual times row slope is
  // to become 0.
  for (int row : held) factor[row] = -point.dual[row];
  if (!evaluator.hessian(point.x.data(), 1, factor.data(), second.data())) return false;
  for (size_t k = 0; k < second.size(); ++k) {
    const int a = place[evaluator.hessianRow[k]], b = place[evaluator.hessianColumn[k]];
    if (a < 0 || b < 0) continue;
    lines[a].push_back({b, second[k]});
    // Each pair of columns is expected once, so it is mirrored here; a diagonal entry must not be
    // added twice.
    if (a != b) lines[b].push_back({a, second[k]});
  }
  const std::vector<ROWVALUE> slope = search.slopes(point);
  for (size_t k = 0; k < columns; ++k) end[k] = -slope[free[k]].value;
  for (size_t i = 0; i < held.size(); ++i) {
    const auto derivatives = evaluator.slopesOf(held[i], point.x);
    if (!derivatives) return false;
    for (auto [column, derivative] : *derivatives)
      if (const int at = place[column]; at >= 0) {
        lines[at].push_back({int(columns + i), -derivative});
        lines[columns + i].push_back({at, derivative});
      }
    // Asks the row's linear form to reach 0 at the end of the step.
    end[columns + i] = -evaluator.value(held[i], point.x.data());
  }

  const std::vector<double> change = solved(std::move(lines), end);
  moved = 0;
  std::vector<int> left;
  for (size_t k = 0; k < columns; ++k) {
    const int j = free[k];
    double& x = point.x[j];
    // Taken before clamping, so a step that a bound cuts short still counts in full. A change of
    // 0.02 at x = 50 counts as 0.0004.
    moved = std::max(moved, std::abs(change[k]) / std::max(1.0, std::abs(x)));
    x = std::clamp(x + change[k], program.lower[j], program.upper[j]);
    if (x > program.lower[j] && x < program.upper[j]) left.push_back(j);
  }
  for (size_t i = 0; i < held.size(); ++i) point.dual[held[i]] += change[columns + i];
  free = std::move(left);
  return std::isfinite(moved);
}

std::optional<SEARCHRESULT> POLISH::run() {
  constexpr int MOST = 8;
  constexpr double FAR = 1e-2, EXACT = 1e-15;
  if (!program.hasHessian() || !point.hasDuals || problem.columns() + program.rows.size() > MANY) return {};
  choose();
  for (int i = 0; i < MOST; ++i) {
    // A long step means that the start was not close enough for Newton's method, or that the
    // choice of bounds and rows was wrong.
    if (!step() || moved > FAR) return {};
    if (moved <= EXACT) break;
  }
  // Rows that were not held played no part in the steps, so violation has to be taken anew over
  // all of them.
  search.measure(point);
  return std::move(point);
}

} // namespace persa
