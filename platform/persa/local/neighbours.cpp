#include "platform/persa/local/neighbours.h"

#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>

namespace persa {

NEIGHBOURS::NEIGHBOURS(LOCALSEARCH& search)
    : search(search), program(search.program), problem(program.problem), rows(problem.columns()) {
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j) && search.isUsed[j] && program.lower[j] < program.upper[j]) whole.push_back(j);
  for (int row : program.rows)
    for (int j : program.evaluator.columns(row)) rows[j].push_back(row);
}

bool NEIGHBOURS::holds(const std::vector<double>& x, int column) const {
  return column < 0 || std::ranges::all_of(rows[column], [&](int row) {
           return missed(problem.rowType[row], program.evaluator.measured(row, x.data())) <=
                  program.tolerance();
         });
}

// Moves one column or two, if that is better.
bool NEIGHBOURS::move(SEARCHRESULT& found, int column, double by, int other, double otherBy) {
  std::vector<double>& x = found.x;
  auto isWithin = [&](int j, double value) { return value >= program.lower[j] && value <= program.upper[j]; };
  if (work <= 0 || !isWithin(column, x[column] + by) || (other >= 0 && !isWithin(other, x[other] + otherBy)))
    return false;
  work -= 1 + double(program.evaluator.columns(-1).size());
  x[column] += by;
  if (other >= 0) x[other] += otherBy;
  const ROWVALUE value = program.evaluator.measured(-1, x.data());
  if (problem.sense * (found.objective - value.value) > SAME * value.size && holds(x, column) &&
      holds(x, other)) {
    found.objective = value.value;
    return true;
  }
  x[column] -= by;
  if (other >= 0) x[other] -= otherBy;
  return false;
}

bool NEIGHBOURS::descend(SEARCHRESULT& found) {
  constexpr double MUCH = 1e8;
  constexpr int FAR = 100; // gains: many more are a way without an end
  if (whole.empty() || !isTaken(SHORTCUT::NEIGHBOURS) || !search.isFeasible(found)) return false;
  SEARCHRESULT next = found;
  for (int j : whole) next.x[j] = std::round(next.x[j]);
  search.measure(next);
  if (!search.isFeasible(next)) return false;
  const int count = int(whole.size());
  work = MUCH;
  int gains = 0;
  // Around until nothing has been better since the last gain.
  for (int i = 0, idle = 0; idle < count && gains < FAR + count && !mustStop(program.model, 0);
       i = (i + 1) % count, ++idle) {
    const int column = whole[i];
    for (double by : {1, -1}) {
      bool gained = move(next, column, by, -1, 0);
      for (double far = 2 * by; gained && move(next, column, far, -1, 0);) far *= 2;
      for (int k = 0; k < count && !gained; ++k)
        if (k != i) gained = move(next, column, by, whole[k], -by);
      if (gained) idle = -1, ++gains;
    }
  }
  if (gains == 0 || gains >= FAR + count) return false;
  search.measure(next);
  next.hasDuals = false;
  next.pull.clear();
  found = std::move(next);
  return true;
}

} // namespace persa
