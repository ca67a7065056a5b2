/*
 * Prepares the stage data of a stochastic model and passes it to the solver library; a model with
 * negative SPMODE is left alone. LOADUNCERTAINTY first marks what is already known, then joins
 * stages where chance constraints allow it, has the result checked if asked, and runs LOADER.
 * LOADER's steps return a message number, and the first that isn't 0 ends the loading and is
 * reported in one place. The stage arrays in the state are shared by these steps: they are sent to
 * the library and then overwritten with what it found.
 */
#include "engine/generator/stochastic_loading.h"

#include <algorithm>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/executors/distribution_kinds.h"
#include "engine/generator/stochastic_checks.h"
#include "engine/generator/stochastic_listing.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/persa_adapters.h"

namespace {

// Keeps a reference to the state, so it must not outlive it. The steps build their own COLUMNORDER
// and ROWORDER to translate between the engine's numbers and the library's.
class LOADER {
public:
  LOADER(ENGINESTATE& state) : state(state), model(state.gen.QSMODEL) {}

  FAILURE load() {
    FAILURE message = stages();
    // The order matters: foundStages reads back what stages has loaded, and distributions and
    // correlations refer to the random variables that parameters has loaded. Once a message is
    // set, the remaining steps are skipped.
    for (auto step : {&LOADER::names, &LOADER::parameters, &LOADER::foundStages, &LOADER::distributions,
                      &LOADER::correlations, &LOADER::chanceSets, &LOADER::samples})
      if (message == 0) message = (this->*step)();
    return message;
  }

private:
  FAILURE check(const char* function, int code) {
    return LIBFAILED(state, function, code) ? int{MSG_LIBRARY} : 0;
  }

  FAILURE stages() {
    // A stage of HUGECOUNT stands for one that the model doesn't give; it is passed as -1. Entries
    // that the loops below don't reach keep -1 as well.
    constexpr int TOFIND = -1;
    auto stageOf = [](int stage) { return stage == HUGECOUNT ? TOFIND : stage; };
    const COLUMNORDER columns(state);
    const ROWORDER rows(state);
    std::vector<int> column(state.gen.NVARS, TOFIND), row(state.gen.NROWS, TOFIND);
    for (int j = 0; j < columns.count(); ++j)
      column[j] = stageOf(ints(state, state.vars.VARSTAGE)[columns.variable(j)]);
    for (int i = rows.begin(); i < rows.end(); ++i)
      row[i] = stageOf(ints(state, state.rows.ROWSTAGE)[rows.row(i)]);
    // Stages count from 0 to SPMODE, so SPMODE 2 makes 3 stages.
    FAILURE message = check("QSsetNumStages", QSsetNumStages(model, state.stoch.SPMODE + 1));
    if (message == 0) message = check("QSloadVariableStages", QSloadVariableStages(model, column.data()));
    if (message == 0) message = check("QSloadConstraintStages", QSloadConstraintStages(model, row.data()));
    return message;
  }

  FAILURE names() { return LOADNAMES(state, 0); }

  FAILURE parameters() {
    const COLUMNORDER columns(state);
    std::vector<int> stage;
    std::vector<double> value;
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r) {
      // A random variable keeps its stage as a negative number, -stage - 1, which tells it from an
      // ordinary variable even at stage 0: -1 is stage 0 and -3 is stage 2.
      stage.push_back(-ints(state, state.vars.VARSTAGE)[columns.random(r)] - 1);
      value.push_back(reals(state, state.vars.VARPOINT)[columns.random(r)]);
    }
    // This extra entry keeps both arrays from being empty when there are no random variables.
    stage.push_back(-1);
    value.push_back(0);
    const int code = QSloadStocParData(model, stage.data(), value.data());
    // An empty stage gets a message of its own; other codes go the usual way through check.
    if (code != persa::ERR_STAGEEMPTY) return check("QSloadStocParData", code);
    state.errors.ERRARG[1] = -1;
    return MSG_NORECOURSE;
  }

  // The library finds the stages that the model leaves out.
  FAILURE foundStages() {
    // One element more than needed, so that data() points to storage even for a model without
    // columns.
    std::vector<int> column(state.gen.NVARS + 1), row(state.gen.NROWS + 1);
    FAILURE message = check("QSgetVariableStages", QSgetVariableStages(model, column.data()));
    if (message == 0) message = check("QSgetConstraintStages", QSgetConstraintStages(model, row.data()));
    if (message != 0) return message;
    const COLUMNORDER columns(state);
    const ROWORDER rows(state);
    auto variableStage = ints(state, state.vars.VARSTAGE), rowstage = ints(state, state.rows.ROWSTAGE);
    // Random variables are numbered behind these columns, so they keep their negative stages,
    // which table still needs.
    for (int j = 0; j < columns.count(); ++j) variableStage[columns.variable(j)] = column[j];
    const int last = state.stoch.SPMODE;
    std::vector<char> used(last + 1);
    // Stores the stage and marks it as used in one go. The stage serves as an index here, so it
    // must lie from 0 to last.
    for (int i = rows.begin(); i < rows.end(); ++i) used[rowstage[rows.row(i)] = row[i]] = 1;
    // The objective belongs to the last stage; setting this doesn't mark that stage as used.
    if (state.rows.OBJROW != 0) rowstage[state.rows.OBJROW] = last;
    // Stage 0 may be without constraints. The first later stage that has none is named in the
    // message.
    for (int stage = 1; stage <= last; ++stage) {
      if (used[stage]) continue;
      state.errors.ERRARG[1] = stage;
      return MSG_NOCONSTRAINT;
    }
    return 0;
  }

  // Position of a random variable among the random ones, from 0. With 5 ordinary columns, column 7
  // is parameter 2.
  int parameter(const COLUMNORDER& columns, int variable) {
    return columns.column(variable) - columns.count();
  }

  FAILURE distributions() {
    const COLUMNORDER columns(state);
    for (const SPINSTANCE& instance : state.stoch.SPINSTANCES) {
      // Distributions are numbered from 1 in the instances, but stored from 0.
      const SPDISTRIBUTION& follows = state.stoch.SPDISTS[instance.distribution - 1];
      std::vector<int> parameters;
      for (int variable : instance.variables) parameters.push_back(parameter(columns, variable));
      FAILURE message;
      // Tables may cover several variables together; a distribution of another kind is passed for
      // the instance's first variable alone.
      if (follows.kind == DIST_TABLE || follows.kind == DIST_ATTRIBUTES)
        message = table(follows, instance.variables[0], parameters);
      else
        message = check("QSaddContinuousIndep",
                        QSaddParamDistIndep(model, -1, -1, parameters[0], follows.kind,
                                            int(follows.numbers.size()), follows.numbers.data(), 0));
      if (message != 0) return message;
    }
    return 0;
  }

  // Passes a table as outcomes that each set all variables of the instance at once. The stage is
  // taken from the first variable, so the others are expected to share it.
  FAILURE table(const SPDISTRIBUTION& follows, int variable, const std::vector<int>& parameters) {
    OUTCOMES outcomes;
    const bool known = READOUTCOMES(state, follows, outcomes);
    const int stage = -ints(state, state.vars.VARSTAGE)[variable] - 1;
    const int count = int(outcomes.probability.size()), width = int(parameters.size());
    std::vector<int> begin, all;
    for (int outcome = 0; outcome < count; ++outcome) {
      // Every outcome names the same parameters again. With 2 parameters and 3 outcomes the blocks
      // begin at 0, 2 and 4.
      begin.push_back(outcome * width);
      all.insert(all.end(), parameters.begin(), parameters.end());
    }
    all.push_back(-1);
    // An unreadable table, or one whose width differs from the number of variables, is reported as
    // a value error without calling the library.
    return check("QSaddDiscreteBlocks",
                 !known || width != follows.width
                     ? int{persa::ERR_VALUE}
                     : QSaddDiscreteBlocks(model, stage, count, outcomes.probability.data(), begin.data(),
                                           nullptr, nullptr, all.data(), outcomes.value.data(), 0));
  }

  FAILURE correlations() {
    const STOCHASTICSTATE& stoch = state.stoch;
    if (stoch.SPCORRLIST.empty()) return 0;
    const COLUMNORDER columns(state);
    std::vector<int> first, second;
    std::vector<double> value;
    for (const SPCORRELATION& correlation : stoch.SPCORRLIST) {
      first.push_back(parameter(columns, correlation.first));
      second.push_back(parameter(columns, correlation.second));
      value.push_back(correlation.value);
    }
    // Correlations go as triplets of two parameter positions and a value. A failure here gives
    // MSG_CORRELATIONS instead of the general library message.
    const int code = QSloadCorrelationMatrix(model, state.gen.NRANDPARAMS, stoch.SPCORRMETHOD,
                                             int(value.size()), first.data(), second.data(), value.data());
    return LIBFAILED(state, "QSloadCorrelationMatrix", code) ? int{MSG_CORRELATIONS} : 0;
  }

  FAILURE chanceSets() {
    const ROWORDER rows(state);
    for (const CHANCESET& set : state.stoch.CCPSETS) {
      std::vector<int> constraints;
      // The set holds the engine's row numbers; the library wants its own constraint numbers.
      for (int row : set.rows) constraints.push_back(rows.constraint(row));
      const int code = QSaddChanceConstraint(model, set.sense, int(constraints.size()), constraints.data(),
                                             set.probability, set.weight);
      if (FAILURE message = check("QSaddChanceConstraint", code)) return message;
    }
    return 0;
  }

  FAILURE samples() {
    // One entry for each stage from 0 to SPMODE and a closing -1. With SPMODE 2 and 50 samples for
    // stage 2 this gives 0, 0, 50, -1. A given stage must not exceed SPMODE, since it is used as
    // an index.
    std::vector<int> size(state.stoch.SPMODE + 2, 0); // the standard one
    for (auto [stage, given] : state.stoch.SPSAMPSIZES) size[stage] = given;
    size.back() = -1;
    const int code = QSloadSampleSizes(model, size.data());
    // That no sampling is needed isn't an error, so loading goes on.
    if (code == persa::ERR_NOSAMPLING) return 0;
    return code == persa::ERR_FEWSAMPLES ? FAILURE(MSG_FEWSAMPLES) : check("QSloadSampleSizes", code);
  }

  ENGINESTATE& state;
  const int model;
};

// What generation has fixed, and data, are known from the beginning.
void markKnown(ENGINESTATE& state) {
  auto kind = ints(state, state.vars.VARSTATE), stage = ints(state, state.vars.VARSTAGE);
  auto given = ints(state, state.vars.VARSTAGESET);
  for (int variable = 1; variable <= state.vars.NUMVAR; ++variable)
    if (kind[variable] >= VS_FIXED) {
      // Marking the stage as given too makes it count as stated by the model rather than left to
      // find.
      stage[variable] = 0;
      given[variable] = 1;
    }
  auto rowstage = ints(state, state.rows.ROWSTAGE), rowgiven = ints(state, state.rows.ROWSTAGESET);
  auto rowat = ints(state, state.rows.HROWPERM), random = ints(state, state.rows.HROWCHANCE);
  // The fixed rows are the first NFIXED in HROWPERM. They also lose their chance mark.
  for (int k = 1; k <= state.gen.NFIXED; ++k) {
    rowstage[rowat[k]] = random[rowat[k]] = 0;
    rowgiven[rowat[k]] = 1;
  }
}

// Chance constraints are written with random variables of stage 1 when nothing else is decided there; then
// everything is decided before them, in a single stage.
void joinStages(ENGINESTATE& state) {
  STOCHASTICSTATE& stoch = state.stoch;
  if (stoch.SPMODE != 1 || stoch.CCPSETS.empty()) return;
  auto stage = ints(state, state.vars.VARSTAGE), rowstage = ints(state, state.rows.ROWSTAGE);
  // begin() is element 1, so these ranges cover the variables and rows from 1 on. One ordinary
  // variable or row at stage 1 is enough to keep both stages.
  if (std::count(stage.begin(), stage.begin() + state.vars.NUMVAR, 1) > 0 ||
      std::count(rowstage.begin(), rowstage.begin() + state.rows.NUMCON, 1) > 0)
    return;
  // Adding 1 to a negative stage moves a random variable one stage earlier: -2, stage 1, becomes
  // -1, stage 0. Ordinary variables stay as they are.
  for (int variable = 1; variable <= state.vars.NUMVAR; ++variable) stage[variable] += stage[variable] < 0;
  stoch.SPMODE = 0;
  // The sample size given for stage 1 moves with the random variables to stage 0, which is now the
  // last stage.
  if (auto size = stoch.SPSAMPSIZES.extract(1)) {
    size.key() = 0;
    stoch.SPSAMPSIZES.insert(std::move(size));
  }
}
} // namespace

bool LOADUNCERTAINTY(ENGINESTATE& state) {
  if (state.stoch.SPMODE < 0) return true;
  markKnown(state);
  // Printed before joinStages, so the trace shows the stages as the model has them.
  PRINTSPDATA(state);
  joinStages(state);
  // A model can't have more stages than variables: then the checks find one that is empty.
  const bool checked = state.options.SPERRC >= 1 || state.stoch.SPMODE > state.vars.NUMVAR;
  if (checked && !SPCHECK(state)) return false;
  if (const FAILURE message = LOADER(state).load()) {
    ERRMSH(state, message);
    return false;
  }
  // This has to follow the loading, because foundStages has only then filled in the stages that
  // the library found.
  PRINTSPSTAGES(state);
  return true;
}
