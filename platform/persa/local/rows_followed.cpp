// Points that miss rows by little are moved to where the rows hold.
#include "platform/persa/local/nonlinear_program.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace persa {

// Whether the row is missed by no more than these digits of its terms.
bool PROGRAM::holds(int row, const std::vector<double>& x, double digits) {
  constexpr double NOTHING = 1e-100; // what is left of exponentials, which a column of 0 can't follow
  const ROWVALUE value = evaluator.measured(row, x.data());
  return missed(problem.rowType[row], value.value) <= std::max(digits * value.size, NOTHING);
}

bool PROGRAM::followRows(std::vector<double>& x, int fixed, double digits) {
  constexpr int ROUNDS = 20;
  constexpr double LASTBITS = 1e-15; // of a column: where a root ends they may be more than a row's digits
  for (int j = 0; j < problem.columns(); ++j) x[j] = within(j, x[j]);
  bool hasMoved = false;
  auto hold = [&](int row) {
    auto slopes = evaluator.slopesOf(row, x);
    if (!slopes) return false;
    std::erase_if(*slopes, [&](const MATRIX::ENTRY& slope) {
      return slope.index == fixed || problem.isInteger(slope.index);
    });
    double all = 0;
    for (auto [j, slope] : *slopes) all += slope * (slope * x[j] * x[j]);
    const double step = evaluator.value(row, x.data()) / all;
    for (auto [j, slope] : *slopes) {
      const double change = step * (slope * x[j] * x[j]);
      hasMoved |= !(std::abs(change) <= LASTBITS * std::abs(x[j]));
      x[j] = within(j, x[j] - change);
    }
    return all > 0;
  };
  for (int round = 0; round < ROUNDS; ++round) {
    hasMoved = false;
    for (int row : rows)
      if (!holds(row, x, digits) && !hold(row)) return false;
    if (!hasMoved) return true;
  }
  return false;
}

namespace {

// The shortest solution of linear equations, by conjugate gradients.
std::vector<double> shortest(const MATRIX& lines, std::vector<double> left, int columns) {
  constexpr int MOST = 500;
  constexpr double DONE = 1e-24; // squared
  std::vector<double> found(columns), way(columns);
  auto squared = [](const std::vector<double>& all) {
    return std::inner_product(all.begin(), all.end(), all.begin(), 0.0);
  };
  const double all = squared(left);
  double before = HUGE_VAL;
  for (int turn = 0; turn < MOST; ++turn) {
    const double size = squared(left);
    if (!(size > DONE * all)) break;
    for (double& each : way) each *= size / before;
    for (int i = 0; i < lines.lines(); ++i)
      for (auto [column, value] : lines.line(i)) way[column] += value * left[i];
    const double step = size / squared(way);
    if (!std::isfinite(step)) break;
    for (int j = 0; j < columns; ++j) found[j] += step * way[j];
    for (int i = 0; i < lines.lines(); ++i)
      for (auto [column, value] : lines.line(i)) left[i] -= step * value * way[column];
    before = size;
  }
  return found;
}

} // namespace

bool PROGRAM::followAllRows(std::vector<double>& x, double digits) {
  constexpr int ROUNDS = 20;
  const int columns = problem.columns();
  std::vector<char> stays(columns); // as a whole number, or at a bound that has stopped it
  for (int j = 0; j < columns; ++j) {
    x[j] = within(j, x[j]);
    stays[j] = problem.isInteger(j);
  }
  for (int round = 0; round < ROUNDS; ++round) {
    if (std::ranges::all_of(rows, [&](int row) { return holds(row, x, digits); })) return true;
    MATRIX lines; // each of length 1, in units of the columns' sizes
    std::vector<double> left;
    for (int row : rows) {
      const double value = evaluator.value(row, x.data());
      const char type = problem.rowType[row];
      if (type != 'E' && (type == 'L' ? value : -value) < -tolerance()) continue; // it has room
      const auto slopes = evaluator.slopesOf(row, x);
      if (!slopes) return false;
      double length = 0;
      for (auto [j, slope] : *slopes)
        if (!stays[j]) length = std::hypot(length, slope * x[j]);
      if (length == 0) continue;
      for (auto [j, slope] : *slopes)
        if (!stays[j]) lines.add(j, slope * x[j] / length);
      lines.closeLine();
      left.push_back(-value / length);
    }
    const std::vector<double> step = shortest(lines, std::move(left), columns);
    for (int j = 0; j < columns; ++j) {
      const double next = x[j] + step[j] * x[j];
      if (!std::isfinite(next)) return false;
      x[j] = within(j, next);
      stays[j] |= x[j] != next;
    }
  }
  return false;
}

void PROGRAM::dropUnnoticed(std::vector<double>& x) {
  std::vector<double> noticed(x.size(), INFINITE);
  for (int row : rows) {
    const double size = evaluator.measured(row, x.data()).size;
    if (const auto slopes = evaluator.slopesOf(row, x))
      for (auto [j, slope] : *slopes) noticed[j] = std::min(noticed[j], ROUNDING * size / std::abs(slope));
  }
  for (int j = 0; j < problem.columns(); ++j)
    if (noticed[j] < INFINITE && std::abs(x[j]) < noticed[j]) x[j] = within(j, 0);
}

} // namespace persa
