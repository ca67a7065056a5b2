/*
 * Looks for a better point near the best one by a short branch and bound over a few integer
 * columns, while the others stay where startFrom puts them. How many are free follows from earlier
 * turns: count grows after a failure that came quickly and shrinks after one that used up its
 * steps. The counter and the seed go on from call to call, so that the same point leads to other
 * choices next time.
 */
#include "platform/persa/local/surroundings.h"

#include "platform/numerics/random_numbers.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace persa {

SURROUNDINGS::SURROUNDINGS(LOCALSEARCH& search)
    : search(search), program(search.program), problem(program.problem), rows(problem.columns()) {
  constexpr size_t FIRST = 8;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j) && search.isUsed[j] && program.lower[j] < program.upper[j]) whole.push_back(j);
  for (int row : program.rows)
    for (int j : program.evaluator.columns(row)) rows[j].push_back(row);
  count = double(std::min(FIRST, whole.size()));
}

SEARCHRESULT SURROUNDINGS::branch(const SEARCHRESULT& best) {
  constexpr int STEPS = 20, ELSEWHERE = 3;
  constexpr double MORE = 1.3, LESS = 0.8;
  const KEPTBOUNDS kept(program);
  program.startFrom(best.x);
  const std::vector<int> free = chooseFree();
  // kept still has the bounds from before startFrom, and only the chosen columns get them back.
  for (int j : free) {
    program.lower[j] = kept.lower[j];
    program.upper[j] = kept.upper[j];
  }
  if (++turns % ELSEWHERE == 0 || free.size() == whole.size()) leaveStart();
  SEARCHRESULT found = branchAndBound(search, false, best.objective, STEPS);
  // From 8, a failure in fewer than 20 steps gives 10.4, so that 10 columns are free next; one
  // that took all 20 gives 6.4, so 6. The fraction stays in count, or a count of 1 could never
  // grow.
  if (found.x.empty())
    count = std::max(1.0, std::min(count * (found.steps < STEPS ? MORE : LESS), double(whole.size())));
  return found;
}

// Any columns, or every other time such as hang together by rows, so that they can change places.
std::vector<int> SURROUNDINGS::chooseFree() {
  auto shuffle = [&](std::vector<int>& list) {
    for (size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[size_t(UNIFRAND(seed) * double(i))]);
  };
  std::vector<int> chosen = whole;
  shuffle(chosen);
  if (turns % 2 == 0 && !chosen.empty()) {
    std::vector<int> place(problem.columns(), INT_MAX), reached{chosen[0]};
    std::vector<bool> isDone(problem.rows());
    place[chosen[0]] = 0;
    for (size_t next = 0; next < reached.size(); ++next) {
      std::vector<int>& around = rows[reached[next]];
      shuffle(around);
      for (int row : around) {
        if (isDone[row]) continue;
        isDone[row] = true;
        for (int j : program.evaluator.columns(row)) {
          if (place[j] < INT_MAX) continue;
          place[j] = int(reached.size());
          reached.push_back(j);
        }
      }
    }
    // Columns that no chain of rows reaches still have INT_MAX and come last, in shuffled order
    // because the sort is stable.
    std::ranges::stable_sort(chosen, {}, [&](int j) { return place[j]; });
  }
  chosen.resize(std::min(size_t(count), chosen.size()));
  return chosen;
}

// The other columns may be at an optimum that is none beside other whole numbers.
void SURROUNDINGS::leaveStart() {
  const double way = UNIFRAND(seed);
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.isInteger(j)) continue;
    double& x = program.start[j];
    const double reach = std::max(1.0, std::abs(x));
    const double low = std::max(program.lowest[j], x - reach), high = std::min(program.highest[j], x + reach);
    // With x at 4, distant bounds, way 0.5 and a second draw of 0.75, the goal is 6 and x becomes
    // 5.
    x = program.within(j, x + way * (low + UNIFRAND(seed) * (high - low) - x));
  }
}

} // namespace persa
