/*
 * Solves a model with random parameters through the library's stochastic solver and keeps the
 * solution of each scenario. SOLVESTOCHASTIC chooses the method, checks the number of scenarios
 * and runs the solver, if need be a second time. STORESCENARIOSOLUTIONS comes later, when
 * SOLSTATUS has been set, and uses the NSCENARIOS that the first one stored. It replaces
 * READSOLUTION for such models, so it also decides on SOLVALID and DUALSVALID.
 */
#include "engine/solver/stochastic_solve.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <new>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/executors/scenario_store.h"
#include "engine/generator/solver_parameters.h"
#include "engine/generator/stochastic_checks.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/model_status.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/solver/concurrent_solve.h"

namespace {

// A count that the library can't give is 0, so the sums in readSize simply go without it.
int count(int model, int item) {
  int value = 0;
  return QSgetStocInfo(model, item, 0, &value) == 0 ? value : 0;
}

// Which solver works on the equivalent.
void chooseMethod(ENGINESTATE& state) {
  // SOLVEL has a say only for a continuous linear model. Global and multistart solves pass their
  // own number, and all other kinds pass 0.
  const int kind = state.solution.SOLVERKIND;
  const bool linear = state.gen.NNONLIN == 0;
  const int method = kind == KIND_GLOBAL                 ? 7
                     : kind == KIND_MULTI                ? 6
                     : kind == KIND_CONTINUOUS && linear ? state.options.SOLVEL
                                                         : 0;
  int flag = 0;
  CHKAPIERR(state, QSsetModelIntParameter(state.gen.QSMODEL, persa::PAR_STOCSOLVER, method), flag);
}

// The counts of the equivalent, as the core model's are taken: the objective is a constraint too.
void readSize(ENGINESTATE& state) {
  using namespace persa;
  STOCHASTICSTATE& stoch = state.stoch;
  // Each dummy is taken off once as a column, once as a row and once as a nonzero: 12 columns with
  // 2 dummies count as 10.
  const int model = state.gen.QSMODEL, added = state.gen.NDUMMY;
  stoch.DETEQNVARS = count(model, ITEM_EQCOLUMNS) - added;
  stoch.DETEQNCONS = count(model, ITEM_EQROWS) + (state.rows.OBJROW != 0) - added;
  stoch.DETEQNINTVARS = count(model, ITEM_EQINTEGERS) + count(model, ITEM_EQBINARIES);
  stoch.DETEQNNLVARS = count(model, ITEM_EQNLCOLUMNS) + count(model, ITEM_EQQUADCOLUMNS);
  stoch.DETEQNNLCONS = count(model, ITEM_EQNLROWS) + count(model, ITEM_EQNLOBJECTIVE);
  stoch.DETEQNNZ = count(model, ITEM_EQNONZEROS) + count(model, ITEM_EQOBJNONZEROS) - added;
  const int quadratic = count(model, ITEM_EQQUADNONZEROS);
  stoch.DETEQNNLNZ = count(model, ITEM_EQNLNONZEROS) + count(model, ITEM_EQNLOBJNONZEROS) + quadratic;
  // Otherwise the class found earlier stays.
  if (stoch.DETEQNVARS > 0 && state.vars.NPOSD == 0)
    state.gen.MODELCLASS =
        CLASSBYCOUNTS(quadratic > 0, stoch.DETEQNNLNZ > 0, stoch.DETEQNINTVARS, stoch.DETEQNVARS);
}

void readMeasures(ENGINESTATE& state) {
  using namespace persa;
  STOCHASTICSTATE& stoch = state.stoch;
  // A measure that is refused, infinite or not a number becomes -ENGINEINF. The negated comparison
  // is what catches NaN, for which every comparison is false.
  for (auto [item, measure] :
       {std::pair(ITEM_EV, &stoch.SPEV), std::pair(ITEM_WS, &stoch.SPWS), std::pair(ITEM_EVPI, &stoch.SPEVPI),
        std::pair(ITEM_EM, &stoch.SPEM), std::pair(ITEM_EVMU, &stoch.SPEVMU)})
    if (QSgetStocInfo(state.gen.QSMODEL, item, 0, measure) != 0 || !(std::fabs(*measure) < LIBINF))
      *measure = -ENGINEINF;
  int infeasible;
  const bool known = QSgetStocInfo(state.gen.QSMODEL, ITEM_INFEASIBLESCENARIO, 0, &infeasible) == 0;
  // The library counts scenarios from 0, the engine from 1; -1 says that the library gave no
  // answer.
  stoch.INFEASSCEN = known ? infeasible + 1 : -1;
}

// Who gives an outcome the chance 0 may leave a single scenario, to compare with.
bool hasImpossibleOutcome(const ENGINESTATE& state) {
  return std::any_of(state.stoch.SPDISTS.begin(), state.stoch.SPDISTS.end(), [&](const SPDISTRIBUTION& one) {
    OUTCOMES outcomes;
    (void)READOUTCOMES(state, one, outcomes); // it was loaded, so it is whole
    return outcomes.possible() < int(outcomes.probability.size());
  });
}

// Returns a scenario even when parts of it are lacking. `missing` adds up 1 for the outcomes, 2
// for the values and 4 for the duals, so 3 means that only the duals, if asked for, can be there.
SCENARIO readScenario(ENGINESTATE& state, int number) {
  const int model = state.gen.QSMODEL, columns = state.gen.NEXPVARS, random = state.gen.NRANDPARAMS;
  const bool maximise = MAXIMISES(state);
  SCENARIO scenario;
  std::vector<double> outcome(random + 1);
  scenario.value.resize(state.gen.NVARS + 1);
  if (QSgetStocParOutcomes(model, number, outcome.data(), &scenario.probability) != 0) {
    scenario.probability = -1;
    scenario.missing += 1;
  }
  if (QSgetScenarioPrimalSolution(model, number, scenario.value.data(), &scenario.objective) != 0)
    scenario.missing += 2;
  // Cutting the values to the model's own columns puts the outcomes right behind them: with 3
  // columns and 2 parameters they are at 3 and 4.
  scenario.value.resize(columns);
  scenario.value.insert(scenario.value.end(), outcome.begin(), outcome.begin() + random);
  // Here the duals are not asked for, so they stay empty without a 4 in `missing`.
  if (state.options.DUALCO < 1 || state.stoch.SPMODE == 0 || state.gen.NINTVARS > 0) return scenario;
  scenario.dual.resize(state.gen.NROWS);
  scenario.redcost.resize(state.gen.NVARS + 1);
  if (QSgetScenarioDualSolution(model, number, scenario.dual.data()) != 0 ||
      QSgetScenarioReducedCost(model, number, scenario.redcost.data()) != 0) {
    scenario.missing += 4;
    scenario.dual.clear();
    scenario.redcost.clear();
  }
  // The minimum matters after a failure: a plain resize would fill the cleared vector with zeros
  // again.
  scenario.redcost.resize(std::min<std::size_t>(scenario.redcost.size(), columns));
  // The same signs as in READSOLUTION.
  if (maximise)
    for (double& one : scenario.redcost) one = -one;
  else if (state.rows.OBJROW != 0)
    for (double& one : scenario.dual) one = -one;
  return scenario;
}
} // namespace

// Multiplies the possible outcomes of each instance that has a table. Sampled instances count once
// per stage, not one by one: a table of 3 outcomes and two sampled instances in a stage of size 4
// give 3 * 4 = 12. `drawn` tells whether anything is sampled.
double SCENARIOSOFALL(const ENGINESTATE& state, bool& drawn) {
  const STOCHASTICSTATE& stoch = state.stoch;
  double all = 1;
  std::map<int, int> size; // of the sample, by stage
  for (const SPINSTANCE& instance : stoch.SPINSTANCES) {
    OUTCOMES outcomes;
    (void)READOUTCOMES(state, stoch.SPDISTS[instance.distribution - 1],
                       outcomes); // it was loaded, so it is whole
    if (outcomes.possible() > 0) {
      all *= outcomes.possible();
    } else {
      // VARSTAGE holds the stage of a random parameter as a negative number: -3 stands for stage
      // 2. The first variable speaks for the whole instance.
      const int stage = -ints(state, state.vars.VARSTAGE)[instance.variables[0]] - 1;
      const auto given = stoch.SPSAMPSIZES.find(stage);
      size[stage] = given == stoch.SPSAMPSIZES.end() ? state.options.SPSMSZ : given->second;
    }
  }
  for (auto [stage, points] : size) all *= points;
  drawn = !size.empty();
  return all;
}

// Gives the library's code, or SOLVEREFUSED when the message is already out and the caller has
// nothing to add. `function` is set before anything can fail, for the caller's report.
int SOLVESTOCHASTIC(ENGINESTATE& state, const char*& function) {
  const int model = state.gen.QSMODEL;
  function = "QSsolveSP";
  chooseMethod(state);
  double scenarios = 0;
  // An unknown number counts as 0 and so falls under the test for too few.
  if (QSgetStocInfo(model, persa::ITEM_SCENARIOS, 0, &scenarios) != 0) scenarios = 0;
  state.stoch.NSCENARIOS = int(scenarios);
  if (scenarios < 2 && !hasImpossibleOutcome(state)) {
    ERRMSH(state, MSG_FEWSCENARIOS);
    return SOLVEREFUSED;
  }
  // Tables have given way to the limit, but the sizes of samples are the user's.
  bool drawn;
  // Only `drawn` is wanted here; the number to compare is the library's own.
  SCENARIOSOFALL(state, drawn);
  // Just a message: the solve goes on. A negative SPMAXS sets no limit.
  if (drawn && state.options.SPMAXS >= 0 && scenarios > state.options.SPMAXS) {
    state.errors.ERRARG[1] = state.stoch.NSCENARIOS;
    state.errors.ERRARG[2] = state.options.SPMAXS;
    ERRMSH(state, MSG_MANYSCENARIOS);
  }
  int status, code = QSsolveSP(model, &status);
  // A scenario may be unbounded by itself though the model is not.
  int measured = 0;
  // Worth a second run only if the expected values were really being computed in the first.
  if (code == 0 && status == persa::STATUS_UNBOUNDED && state.stoch.SPMODE > 0 && state.options.SPEXPV >= 1 &&
      QSgetModelIntParameter(model, persa::PAR_EXPECTEDVALUES, &measured) == 0 && measured >= 1) {
    SETPANE0LOCK2(state, "Re-solving due to unbounded Wait-and-See solution...");
    WRITELINE(state, state.io.DIVERTFILE, "* Model was re-solved due to unbounded Wait-and-See solution. *");
    LIBSURE("QSsetModelIntParameter", QSsetModelIntParameter(model, persa::PAR_EXPECTEDVALUES, 0));
    code = QSsolveSP(model, &status);
    // Put back whatever the second run gave, so that the setting is the same for the next solve.
    LIBSURE("QSsetModelIntParameter", QSsetModelIntParameter(model, persa::PAR_EXPECTEDVALUES, measured));
  }
  return code;
}

// Sizes and measures are read whatever the status; scenarios only for a solved model, and the
// store is emptied first so that none of an earlier solve remain.
void STORESCENARIOSOLUTIONS(ENGINESTATE& state) {
  STOCHASTICSTATE& stoch = state.stoch;
  SOLUTIONSTATE& solution = state.solution;
  readSize(state);
  readMeasures(state);
  stoch.SCENARIOSTORE.clear();
  if (!ISSOLVED(solution.SOLSTATUS)) return;
  try {
    for (int s = 0; s < stoch.NSCENARIOS; ++s) stoch.SCENARIOSTORE.push_back(readScenario(state, s));
  } catch (const std::bad_alloc&) {
    // Part of the scenarios would pass for all of them, so none are kept.
    stoch.SCENARIOSTORE = {};
    return ERRMSH(state, MSG_NOMEMORY);
  }
  const SCENARIO& first = stoch.SCENARIOSTORE.front();
  // The first scenario speaks for all. Only its values matter here: `missing` 5 still leaves the
  // solution valid, 3 doesn't.
  solution.SOLVALID = (first.missing & 2) == 0;
  solution.DUALSVALID = !first.dual.empty();
  if (!GETSCENARIOOUTCOMES(state, 1)) {
    ERRMSH(state, MSG_ARITHMETIC);
    // Takes back what was just granted, even though the library delivered the values.
    solution.SOLVALID = false;
  }
}
