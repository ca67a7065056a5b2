#include "engine/generator/variable_assignment.h"

#include <algorithm>
#include <climits>

#include "engine/generator/row_solving.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/interrupts.h"

bool ISENTRYFLAGGED(WORKSPACE& work, const ENGINESTATE& state, int variable) {
  return (state.vars.NNOSUBST > 0 && chars(work, state, state.vars.HNOSUBST)[variable] == 1) ||
         (state.vars.NPOSD > 0 && state.vars.HPOSDVAR &&
          chars(work, state, state.vars.HPOSDVAR)[variable] == 1);
}

// A maximum matching by depth-first search for augmenting paths. Each equality first takes a free variable of
// its own; when it has none, a chain of others changes theirs.
int TRNREC(WORKSPACE& work, ENGINESTATE& state, const std::vector<int>& rows, std::vector<int>& assigned,
           bool& refused) {
  int equalities = static_cast<int>(rows.size()) - 1;
  int variables = state.vars.NUMVAR;
  assigned.assign(variables + 1, 0);
  refused = false;
  // With the global solver or several starts only a linear substitution leaves the model as it was.
  bool onlylinear = state.options.SUBOUT == 3 ||
                    (state.options.SUBOUT == 2 && (state.options.GLOBAL >= 1 || state.options.MULTIS >= 2));
  auto eligible = [&](int variable, int position) {
    if (ints(work, state, state.vars.VARSTATE)[variable] == VS_FIXED) return false;
    if (state.stoch.SPMODE >= 0 && ints(work, state, state.vars.VARSTAGE)[variable] < 0) return false;
    if (ISENTRYFLAGGED(work, state, variable)) return false;
    if (!onlylinear) return true;
    int dependence = SYMXEC(work, state, rows[position], variable);
    refused |= dependence == UNCLASSIFIED;
    return dependence <= SOLVABLEMIXED;
  };
  std::vector<int> first(equalities + 1), count(equalities + 1);
  for (int p = 1; p <= equalities; p++) {
    first[p] = ints(work, state, state.rows.HROWVARSTART)[rows[p]];
    count[p] = ints(work, state, state.rows.HEQNVARS)[rows[p]];
  }
  auto entry = [&](int place) { return ints(work, state, state.rows.HROWVARS)[place]; };

  constexpr int DEADEND = INT_MAX;         // no path from this variable can ever succeed
  std::vector<int> visited(variables + 1); // by variable: the last search that reached it
  std::vector<int> looked(equalities + 1),
      tried(equalities + 1);       // entries looked at: for a free variable, in this search
  std::vector<int> chain, reached; // positions from the one that wants a variable; variables
  int pairs = 0, limit = std::min(equalities, variables);
  for (int wanting = 1; wanting <= equalities && pairs < limit; wanting++) {
    if (wanting % 256 == 1) {
      WINDOZ();
      if (POLLINTERRUPT(state) != 0) {
        std::fill(assigned.begin(), assigned.end(), 0);
        return 0;
      }
    }
    reached.clear();
    chain.assign(1, wanting);
    tried[wanting] = 0;
    while (!chain.empty()) {
      int position = chain.back(), found = 0;
      while (found == 0 && looked[position] < count[position]) {
        int variable = entry(first[position] + looked[position]++);
        if (assigned[variable] == 0 && eligible(variable, position)) found = variable;
      }
      if (found != 0) { // each on the chain gives its variable to the one before it
        for (std::size_t k = chain.size(); k-- > 0;) {
          assigned[found] = chain[k];
          if (k > 0) found = entry(first[chain[k - 1]] + tried[chain[k - 1]] - 1);
        }
        pairs++;
        break;
      }
      int next = 0;
      while (next == 0 && tried[position] < count[position]) {
        int variable = entry(first[position] + tried[position]++);
        if (visited[variable] >= wanting || assigned[variable] == 0 || !eligible(variable, position))
          continue;
        visited[variable] = wanting;
        reached.push_back(variable);
        next = assigned[variable];
      }
      if (next != 0) {
        chain.push_back(next);
        tried[next] = 0;
      } else {
        chain.pop_back();
      }
    }
    if (chain.empty())
      for (int variable : reached) visited[variable] = DEADEND;
  }
  return pairs;
}
