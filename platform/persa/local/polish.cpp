#include "platform/persa/local/polish.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

constexpr size_t MANY = 200; // columns and rows: with more, a step takes longer than its digits are worth

} // namespace

POLISH::POLISH(LOCALSEARCH& search, SEARCHRESULT found)
    : search(search), program(search.program), problem(program.problem), point(std::move(found)) {}

// What is nearer to its end than to having no price there, holds.
void POLISH::choose(bool takesClose) {
  constexpr double NEAR = 1e-3, CLOSE = 1e-5;
  const double worth = std::max(program.evaluator.measured(-1, point.x.data()).size, 1e-300);
  const std::vector<double> cost = search.reducedCosts(point);
  auto holds = [&](double distance, double price, double size) {
    return distance <= NEAR * size && distance / size <= price * size / worth;
  };
  for (int j = 0; j < problem.columns(); ++j) {
    const double size = std::max(1.0, std::abs(point.x[j])), pull = problem.sense * cost[j];
    double& x = point.x[j];
    auto isAt = [&](double distance, double price) {
      return (takesClose && distance <= CLOSE * size) || holds(distance, price, size);
    };
    if (program.lower[j] >= program.upper[j]) continue;
    if (isAt(x - program.lower[j], pull))
      x = program.lower[j];
    else if (isAt(program.upper[j] - x, -pull))
      x = program.upper[j];
    else if (search.isUsed[j])
      free.push_back(j);
  }
  for (int row : program.rows) {
    const ROWVALUE value = program.evaluator.measured(row, point.x.data());
    const double size = std::max(1.0, value.size);
    if (problem.rowType[row] == 'E' || holds(std::abs(value.value), std::abs(point.dual[row]), size))
      held.push_back(row);
    else
      point.dual[row] = 0;
  }
}

// Solves the linear equations, the right side last. What they leave open is 0.
std::vector<double> POLISH::solved(std::vector<std::vector<double>> lines) const {
  constexpr double NOTHING = 1e-11;
  constexpr int PASSES = 4;
  const size_t count = lines.size();
  // Lines and columns in units in which their largest numbers are about 1.
  std::vector<double> unit(count, 1);
  for (int pass = 0; pass < PASSES; ++pass)
    for (size_t k = 0; k < count; ++k) {
      double most = 0;
      for (size_t c = 0; c < count; ++c)
        most = std::max({most, std::abs(lines[k][c]), std::abs(lines[c][k])});
      if (most == 0) continue;
      const double factor = 1 / std::sqrt(most);
      unit[k] *= factor;
      for (double& value : lines[k]) value *= factor;
      for (size_t c = 0; c < count; ++c) lines[c][k] *= factor;
    }
  std::vector<int> lineOf(count, -1);
  std::vector<char> isTaken(count);
  for (size_t k = 0; k < count; ++k) {
    int pivot = -1;
    for (size_t i = 0; i < count; ++i)
      if (!isTaken[i] && (pivot < 0 || std::abs(lines[i][k]) > std::abs(lines[pivot][k]))) pivot = int(i);
    if (std::abs(lines[pivot][k]) <= NOTHING) continue;
    isTaken[pivot] = true;
    lineOf[k] = pivot;
    for (size_t i = 0; i < count; ++i) {
      if (int(i) == pivot || lines[i][k] == 0) continue;
      const double factor = lines[i][k] / lines[pivot][k];
      for (size_t c = k; c <= count; ++c) lines[i][c] -= factor * lines[pivot][c];
    }
  }
  std::vector<double> result(count);
  for (size_t k = 0; k < count; ++k)
    if (lineOf[k] >= 0) result[k] = unit[k] * lines[lineOf[k]][count] / lines[lineOf[k]][k];
  return result;
}

// One step for the free columns and the prices of the rows that hold. A column that comes to a bound stays
// there. False: something has no value.
bool POLISH::step() {
  EVALUATOR& evaluator = program.evaluator;
  const size_t columns = free.size(), count = columns + held.size();
  std::vector<int> place(problem.columns(), -1);
  for (size_t k = 0; k < columns; ++k) place[free[k]] = int(k);
  std::vector<std::vector<double>> lines(count, std::vector<double>(count + 1));

  std::vector<double> second(evaluator.hessianRow.size()), factor(problem.rows());
  for (int row : held) factor[row] = -point.dual[row];
  if (!evaluator.hessian(point.x.data(), 1, factor.data(), second.data())) return false;
  for (size_t k = 0; k < second.size(); ++k) {
    const int a = place[evaluator.hessianRow[k]], b = place[evaluator.hessianColumn[k]];
    if (a < 0 || b < 0) continue;
    lines[a][b] += second[k];
    if (a != b) lines[b][a] += second[k];
  }
  const std::vector<double> slope = search.slopes(point);
  for (size_t k = 0; k < columns; ++k) lines[k][count] = -slope[free[k]];
  std::vector<double> derivative(problem.columns());
  for (size_t i = 0; i < held.size(); ++i) {
    if (!evaluator.gradient(held[i], point.x.data(), derivative.data())) return false;
    const std::span<const int> entries = evaluator.columns(held[i]);
    for (size_t k = 0; k < entries.size(); ++k)
      if (const int at = place[entries[k]]; at >= 0) {
        lines[at][columns + i] = -derivative[k];
        lines[columns + i][at] = derivative[k];
      }
    lines[columns + i][count] = -evaluator.value(held[i], point.x.data());
  }

  const std::vector<double> change = solved(std::move(lines));
  moved = 0;
  std::vector<int> left;
  for (size_t k = 0; k < columns; ++k) {
    const int j = free[k];
    double& x = point.x[j];
    moved = std::max(moved, std::abs(change[k]) / std::max(1.0, std::abs(x)));
    x = std::clamp(x + change[k], program.lower[j], program.upper[j]);
    if (x > program.lower[j] && x < program.upper[j]) left.push_back(j);
  }
  for (size_t i = 0; i < held.size(); ++i) point.dual[held[i]] += change[columns + i];
  free = std::move(left);
  return std::isfinite(moved);
}

std::optional<SEARCHRESULT> POLISH::run(bool takesClose) {
  constexpr int MOST = 8;
  constexpr double FAR = 1e-2, EXACT = 1e-15;
  if (!program.hasHessian() || !point.hasDuals || problem.columns() + program.rows.size() > MANY) return {};
  choose(takesClose);
  for (int i = 0; i < MOST; ++i) {
    if (!step() || moved > FAR) return {};
    if (moved <= EXACT) break;
  }
  search.measure(point);
  return std::move(point);
}

} // namespace persa
