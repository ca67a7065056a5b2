// What callers ask about the scenarios of a stochastic model.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using namespace persa;

namespace {

// For functions about one scenario.
template <class BODY>
int readingScenario(int handle, int scenario, BODY body) {
  // The tree is checked before the number, since without one there is no count to compare with.
  // The body can therefore use the scenario as an index into the last level of the tree.
  return reading(handle, [&](MODEL& model) -> int {
    const STOCHASTIC& data = model.stochastic;
    if (!data.hasTree()) return ERR_NORESULT;
    if (scenario < 0 || scenario >= data.tree.scenarios()) return ERR_INDEX;
    return body(model, data);
  });
}

// The values that a solve found for the columns or rows of one scenario. Prices are those in that scenario,
// not weighted by its probability.
[[nodiscard]] int getSolution(int handle, int scenario, bool RESULT::*present,
                              std::vector<double> RESULT::*part, COPIES STOCHASTIC::*copies, bool isPrice,
                              double* to) {
  // Both member pointers must belong together: present says whether part was filled by the solve,
  // and copies must be the columns for a part by column and the rows for a part by row.
  return readingScenario(handle, scenario, [&](MODEL&, const STOCHASTIC& data) -> int {
    const RESULT* solution = data.found.solution.get();
    if (!solution || !(solution->*present)) return ERR_NORESULT;
    // The path holds, for each level of the tree, the node that this scenario passes through.
    // Scenarios that share a node share its copy of a column or row, and so get the same value
    // there.
    const std::vector<int> path = data.tree.path(scenario);
    const COPIES& places = data.*copies;
    // A null array skips the copying, but the checks above have been made by then, so the caller
    // still learns whether there is a solution.
    for (size_t i = 0; to && i < places.level.size(); ++i) {
      const int level = places.level[i];
      // In the model of all scenarios a price carries the probability of its node. Dividing takes
      // that out: a price of 0.5 at a node with probability 0.25 is 2 within the scenario. Values
      // that aren't prices are divided by 1.
      const double probability = isPrice ? data.tree.level[level].probability[path[level]] : 1;
      // A node with probability 0 has no price of its own, so it gets 0 instead of a division by
      // zero.
      to[i] = probability > 0 ? (solution->*part)[places.at(int(i), path)] / probability : 0;
    }
    return 0;
  });
}

// The numbers of the counts in STOCHASTIC::size. Callers ask for those of models with one stage by other
// numbers.
constexpr struct {
  // The order matters: entry i of this table names entry i of STOCHASTIC::size.
  int item, singleStage;
} SIZEITEMS[] = {{ITEM_EQCOLUMNS, 13313},     {ITEM_EQROWS, 13312},        {ITEM_EQINTEGERS, 13320},
                 {ITEM_EQBINARIES, 13321},    {ITEM_EQNLROWS, 13327},      {ITEM_EQNLOBJECTIVE, 13318},
                 {ITEM_EQNONZEROS, 13326},    {ITEM_EQOBJNONZEROS, 13314}, {ITEM_EQNLCOLUMNS, 13319},
                 {ITEM_EQQUADCOLUMNS, 13328}, {ITEM_EQNLNONZEROS, 13323},  {ITEM_EQNLOBJNONZEROS, 13324},
                 {ITEM_EQQUADNONZEROS, 13325}};

} // namespace

// The item decides what value must point to: an int for those answered through count, a double for
// those through real. A wrong type at the caller can't be noticed here.
int QSgetStocInfo(int handle, int item, int, void* value) {
  return reading(handle, [&](MODEL& model) -> int {
    const STOCHASTIC& data = model.stochastic;
    const SCENARIOSOLUTIONS& found = data.found;
    auto count = [&](int number) {
      give(static_cast<int*>(value), number);
      return 0;
    };
    auto real = [&](double number) {
      give(static_cast<double*>(value), number);
      return 0;
    };
    // These items need a solution, even if only to say that the number itself is NONE.
    auto solved = [&](double number) { return found.solution ? real(number) : int(ERR_NORESULT); };
    const double expected =
        found.solution && found.solution->hasPoint ? found.solution->objective : found.NONE;
    // The difference is taken without its sign, so it is the same for minimising and maximising:
    // an expected value of 100 and another of 110 or of 90 both give 10. If the other number
    // wasn't found, NONE is passed on instead of a difference with it.
    auto distance = [&](double other) {
      return solved(other == found.NONE ? found.NONE : std::abs(other - expected));
    };
    // These come before the switch because each has two numbers. The sizes are empty until they
    // have been counted, which gives an error and not zeros.
    for (size_t i = 0; i < std::size(SIZEITEMS); ++i)
      if (item == SIZEITEMS[i].item || item == SIZEITEMS[i].singleStage)
        return data.size.empty() ? int(ERR_NORESULT) : count(data.size[i]);
    switch (item) {
    case ITEM_PARAMETERS: return count(data.parameters());
    case ITEM_CHANCESETS: return count(int(data.chanceSets.size()));
    // The number of scenarios is given as a double, unlike the other counts.
    case ITEM_SCENARIOS: return data.hasTree() ? real(data.tree.scenarios()) : int(ERR_NORESULT);
    case ITEM_STOCSTATUS: return count(model.result.status);
    case ITEM_EV: return solved(expected);
    case ITEM_WS: return solved(found.waitAndSee);
    case ITEM_EVPI: return distance(found.waitAndSee);
    case ITEM_EM: return solved(found.meanPolicy);
    case ITEM_EVMU: return distance(found.meanPolicy);
    case ITEM_STOCINFEASIBILITY: return solved(model.result.infeasibility);
    case ITEM_INFEASIBLESCENARIO:
      return found.infeasible == found.UNKNOWN ? int(ERR_NORESULT) : count(found.infeasible);
    }
    return ERR_ITEM;
  });
}

int QSgetStocCCPInfo(int handle, int item, int scenario, int set, void* value) {
  return readingScenario(handle, scenario, [&](MODEL&, const STOCHASTIC& data) -> int {
    if (set < 0 || set >= int(data.chanceSets.size())) return ERR_INDEX;
    if (data.found.violation.empty()) return ERR_NORESULT;
    // The violations lie set after set, with one for each scenario: with 10 scenarios, set 2 in
    // scenario 3 is at 2 * 10 + 3 = 23.
    const double violation = data.found.violation[size_t(set) * data.tree.scenarios() + scenario];
    if (item == ITEM_CHANCEFAILS)
      give(static_cast<int*>(value), int(violation > 0));
    else if (item == ITEM_INFEASIBILITY)
      give(static_cast<double*>(value), violation);
    else
      return ERR_ITEM;
    return 0;
  });
}

int QSgetStocParOutcomes(int handle, int scenario, double* outcome, double* probability) {
  return readingScenario(handle, scenario, [&](MODEL&, const STOCHASTIC& data) {
    if (outcome) data.tree.readOutcomes(data.tree.path(scenario), outcome);
    // In the last level each scenario has its own node, so the scenario's number is also the
    // node's and the probability there is that of the whole path.
    give(probability, data.tree.level.back().probability[scenario]);
    return 0;
  });
}

int QSgetScenarioPrimalSolution(int handle, int scenario, double* x, double* objective) {
  // This also checks that there is a solution and that the scenario exists, even if x is null, so
  // the objectives below are read only after a solve that found a point.
  if (int error =
          getSolution(handle, scenario, &RESULT::hasPoint, &RESULT::x, &STOCHASTIC::columns, false, x))
    return error;
  return readingScenario(handle, scenario, [&](MODEL&, const STOCHASTIC& data) {
    give(objective, data.found.objective[scenario]);
    return 0;
  });
}
int QSgetScenarioDualSolution(int handle, int scenario, double* dual) {
  // Duals are prices, so they are divided by the probability of their node.
  return getSolution(handle, scenario, &RESULT::hasDuals, &RESULT::dual, &STOCHASTIC::rows, true, dual);
}
int QSgetScenarioReducedCost(int handle, int scenario, double* reducedCost) {
  // Reduced costs go by column, but are prices like the duals and are divided in the same way.
  return getSolution(handle, scenario, &RESULT::hasDuals, &RESULT::reducedCost, &STOCHASTIC::columns, true,
                     reducedCost);
}

int QSwriteScenarioSolutionFile(int handle, int scenario, const char* file) {
  return readingScenario(handle, scenario, [&](MODEL& model, const STOCHASTIC&) {
    std::vector<double> x(model.problem.columns());
    // This enters reading again for the same handle while the outer call is still in it, so
    // reading must allow that. An error returns before the file is touched.
    if (int error = QSgetScenarioPrimalSolution(handle, scenario, x.data(), nullptr)) return error;
    std::string text;
    for (size_t j = 0; j < x.size(); ++j) {
      text += columnName(model.problem, int(j)) + ' ';
      appendNumber(text, x[j]);
      text += '\n';
    }
    return writeFile(file, text);
  });
}

// Elements that have another number with other outcomes.
int QSgetRandomElements(int handle, int* count, int* row, int* column) {
  // The random elements are found by trial: the model is built once with invented outcomes and
  // compared, number by number, with the core. Row -1 stands for the objective and column -1 for
  // the right-hand side; both together are the constant.
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& core = model.problem;
    OUTCOMEWRITER writer(model);
    // The outcomes are 2.1, 2.47, 2.84 and so on: all different and not round, so that they are
    // unlikely to equal a number of the core, which would hide an element.
    for (int k = 0; k < core.parameters; ++k) writer.outcomes()[k] = 2.1 + 0.37 * k;
    PROBLEM other;
    if (int error = readScenario(model, writer, other)) return error;
    int found = 0;
    // Elements are counted even without arrays, so a caller can ask for the count first and then
    // pass arrays of that length.
    auto compare = [&](int i, int j, double one, double another) {
      if (one == another) return;
      if (row) row[found] = i;
      if (column) column[found] = j;
      ++found;
    };
    compare(-1, -1, core.constant, other.constant);
    for (int j = 0; j < core.columns(); ++j) compare(-1, j, core.cost[j], other.cost[j]);
    // One row of the other model, spread out by column. It is all zero between rows, so an element
    // that the other model lacks compares as 0.
    std::vector<double> value(core.columns());
    for (int i = 0; i < core.rows(); ++i) {
      const MATRIX &here = core.byRow, &there = other.byRow;
      for (int k = there.begin[i]; k < there.begin[i + 1]; ++k) value[there.index[k]] = there.value[k];
      for (int k = here.begin[i]; k < here.begin[i + 1]; ++k)
        compare(i, here.index[k], here.value[k], value[here.index[k]]);
      // Only the places that this row filled are cleared, which costs less than clearing all
      // columns for each row.
      for (int k = there.begin[i]; k < there.begin[i + 1]; ++k) value[there.index[k]] = 0;
      compare(i, -1, core.rhs[i], other.rhs[i]);
    }
    give(count, found);
    return 0;
  });
}
