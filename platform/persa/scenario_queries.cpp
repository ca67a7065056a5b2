// What callers ask about the scenarios of a stochastic model.
#include "platform/persa/registry.h"
#include "platform/persa/scenarios.h"

using namespace persa;

// The item decides what `value` must point to: an int for the counts of parameters and chance
// sets, but a double for the number of scenarios.
int QSgetStocInfo(int handle, int item, int, void* value) {
  return reading(handle, [&](MODEL& model) -> int {
    const STOCHASTIC& data = model.stochastic;
    auto count = [&](int number) {
      give(static_cast<int*>(value), number);
      return 0;
    };
    auto real = [&](double number) {
      give(static_cast<double*>(value), number);
      return 0;
    };
    switch (item) {
    case ITEM_PARAMETERS: return count(data.parameters());
    case ITEM_CHANCESETS: return count(int(data.chanceSets.size()));
    // Without a tree nothing is written to `value`.
    case ITEM_SCENARIOS: return data.hasTree() ? real(data.tree.scenarios()) : int(ERR_NORESULT);
    }
    return ERR_ITEM;
  });
}

int QSgetStocParOutcomes(int handle, int scenario, double* outcome, double* probability) {
  return reading(handle, [&](MODEL& model) -> int {
    const SCENARIOTREE& tree = model.stochastic.tree;
    if (!model.stochastic.hasTree()) return ERR_NORESULT;
    // Scenarios count from 0, so with 8 of them 7 is the last.
    if (scenario < 0 || scenario >= tree.scenarios()) return ERR_INDEX;
    if (outcome) tree.readOutcomes(tree.path(scenario), outcome);
    // The last level is indexed by the scenario itself, so no path is needed here.
    give(probability, tree.level.back().probability[scenario]);
    return 0;
  });
}
