// Ordinary models made from a stochastic one: its deterministic equivalent, and the models of single
// scenarios.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>

using namespace persa;

namespace persa {

// Registers an empty model in the environment of the given one, with its parameters, callbacks and
// user data but none of its problem. It exists under a handle from then on, so the destructor has
// to remove it unless the handle has been given away.
DERIVEDMODEL::DERIVEDMODEL(const MODEL& model) {
  auto made = std::make_unique<MODEL>();
  made->parameters = model.parameters;
  made->callback = model.callback;
  made->callbackData = model.callbackData;
  made->userFunction = model.userFunction;
  made->userData = model.userData;
  handle = addModel(model.environment, std::move(made));
  if (!handle) throw std::bad_alloc();
}
DERIVEDMODEL::~DERIVEDMODEL() {
  if (handle) removeModel(handle);
}
MODEL& DERIVEDMODEL::operator*() const {
  return *findModel(handle);
}

} // namespace persa

namespace {

// Names copies after what they are copies of, with the number of the first scenario through their node
// behind: from 1, and as long in all names.
void nameCopies(const MODEL& model, PROBLEM& equivalent) {
  const STOCHASTIC& data = model.stochastic;
  const SCENARIOTREE& tree = data.tree;
  // The highest number sets the width: with 12 scenarios, the third gives "_SN03". Long names lose
  // their own end, never this one, so copies of a name stay distinct.
  const size_t digits = std::to_string(tree.scenarios()).size();
  auto named = [&](std::string name, int scenario) {
    const std::string number = std::to_string(scenario + 1);
    const std::string end = "_SN" + std::string(digits - number.size(), '0') + number;
    return name.substr(0, MAXNAME - end.size()) + end;
  };
  std::vector<std::vector<int>> first(tree.level.size()); // scenario through each node
  // From the leaves, which are the scenarios themselves, up to the root. Nodes run downwards, so
  // the child with the lowest number writes last and its scenario stays with the parent.
  for (size_t l = tree.level.size(); l-- > 0;) {
    first[l].resize(tree.level[l].nodes());
    for (int node = tree.level[l].nodes(); node-- > 0;) {
      if (l + 1 == tree.level.size()) first[l][node] = node;
      if (l > 0) first[l - 1].resize(tree.level[l - 1].nodes());
      if (l > 0) first[l - 1][tree.level[l].parent[node]] = first[l][node];
    }
  }
  auto nameAll = [&](const COPIES& copies, int all, auto name, const char* others,
                     std::vector<std::string>& to) {
    to.resize(all);
    for (size_t i = 0; i < copies.level.size(); ++i) {
      const int l = copies.level[i];
      for (size_t node = 0; node < first[l].size(); ++node)
        to[copies.first[l] + node * copies.width[l] + copies.place[i]] = named(name(int(i)), first[l][node]);
    }
    // What lies behind the copies has no counterpart in the stochastic model and is numbered from
    // 1, as in "CHANCE1".
    for (int i = copies.count(tree); i < all; ++i)
      to[i] = others + std::to_string(i - copies.count(tree) + 1);
  };
  NAMES& names = equivalent.names;
  names = model.problem.names;
  nameAll(
      data.columns, equivalent.columns(), [&](int j) { return columnName(model.problem, j); }, "FAILS",
      names.column);
  nameAll(
      data.rows, equivalent.rows(), [&](int i) { return rowName(model.problem, i); }, "CHANCE", names.row);
}

// Makes a model beside a stochastic one; 0 when that fails.
template <class MAKE>
[[nodiscard]] int derive(int handle, int* error, MAKE make) {
  int made = 0;
  const int failed = changing(handle, [&](MODEL& model) -> int {
    if (!model.stochastic.stages) return ERR_NOTNOW;
    if (int code = needTree(model)) return code;
    // Any return before release() lets the destructor remove the new model, so a failure leaves no
    // handle behind.
    DERIVEDMODEL derived(model);
    {
      // The block ends both WORKING objects before the status is set and the handle released.
      WORKING working(model, -1), too(*derived, -1);
      if (int code = make(model, *derived)) return code;
    }
    (*derived).result.status = STATUS_LOADED;
    made = derived.release();
    return 0;
  });
  if (error) *error = failed;
  return made;
}

} // namespace

int QSgetDeteqModel(int handle, int, int* error) {
  return derive(handle, error, [](MODEL& model, MODEL& equivalent) {
    CHANCEROWS chance;
    // Names come second, since they are laid out by the numbers of columns and rows that the
    // equivalent has got.
    if (int code = buildEquivalent(model, equivalent, chance)) return code;
    nameCopies(model, equivalent.problem);
    return 0;
  });
}

int QSgetDeteqModelPtr(int handle, int type, int* error) {
  return QSgetDeteqModel(handle, type, error);
}

int QSgetScenarioModel(int handle, int scenario, int* error) {
  return derive(handle, error, [&](MODEL& model, MODEL& alone) -> int {
    const SCENARIOTREE& tree = model.stochastic.tree;
    // Scenarios count from 0 here but from 1 in the names of copies. The check can rely on the
    // tree, which derive has grown if there was none.
    if (scenario < 0 || scenario >= tree.scenarios()) return ERR_INDEX;
    OUTCOMEWRITER writer(model);
    // The path from the root to this leaf gives one node per level; together their outcomes set
    // the parameters with which the problem is read.
    tree.readOutcomes(tree.path(scenario), writer.outcomes());
    if (int code = readScenario(model, writer, alone.problem)) return code;
    alone.problem.names = model.problem.names;
    alone.start = model.start;
    return 0;
  });
}
