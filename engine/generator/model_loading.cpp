/*
 * Completes the solver library's model in two stages that share state.gen and state.scalar.
 * LOADINSTRUCTIONS hands over the scalarised instructions with starting values. LOADEXTRAS then
 * adds priorities, row properties, sets and semicontinuous ranges to the same gen.QSMODEL, and
 * reads counts back to decide the model class. The order inside LOADEXTRAS matters, since later
 * steps correct numbers that earlier ones have set. Both pass a failure on as false.
 */
#include "engine/generator/model_loading.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/numbering.h"
#include "engine/core/threads.h"
#include "engine/executors/user_function.h"
#include "engine/generator/read_back.h"
#include "engine/generator/solver_hints.h"
#include "engine/generator/stochastic_loading.h"
#include "engine/generator/storage.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/trace.h"
#include "platform/numerics/parallel.h"

namespace {

bool fail(ENGINESTATE& state, int message) {
  ERRMSH(state, message);
  return false;
}

// The library's value of @USER.
int userCalc(int, int count, const double* arguments, void* state, double* result) {
  *result = USERPROMPT(*static_cast<ENGINESTATE*>(state), count, arguments);
  // Answers 1 for a result that is not a number and 0 for any other.
  return std::isnan(*result);
}

// A model without sets passes at once. Otherwise PREPSOSSETS has to run before the views are
// taken, because they look into the blocks that it prepares.
[[nodiscard]] bool loadSets(ENGINESTATE& state) {
  VARIABLESTATE& vars = state.vars;
  if (vars.NSOSSETS < 1) return true;
  if (const FAILURE failure = PREPSOSSETS(state)) return fail(state, failure);
  auto type = chars(state, vars.SOSTYPECHAR);
  auto cardinality = ints(state, vars.SOSCARD), begin = ints(state, vars.SOSBEGIN);
  auto column = ints(state, vars.SOSMEMBERCOL);
  // The outcome is kept in a variable so that the three blocks are released whether or not the
  // library took the sets.
  bool failed = LIBFAILED(state, "QSloadSetsData",
                          QSloadSETSData(state.gen.QSMODEL, vars.NSOSSETS, type.begin(), cardinality.begin(),
                                         begin.begin(), column.begin()));
  RLSBLK(state, vars.SOSTYPECHAR);
  RLSBLK(state, vars.SOSMEMBERCOL);
  RLSBLK(state, vars.SOSBEGIN);
  return failed ? fail(state, MSG_LIBRARY) : true;
}

// The model's class, by what is nonlinear and how many of its columns are integer. Chance constraints bring
// integer columns of their own.
int modelClass(const GENERATEDSTATE& gen, bool chance) {
  // With 12 columns, 2 of them dummies, and no integers, the counts passed are 0 and 10. With
  // `chance` they are 1 and 11, so that such a model does not pass as continuous.
  return CLASSBYCOUNTS(gen.NQNZ > 0, gen.NNLNZ > 0, gen.NINTVARS + chance, gen.NVARS - gen.NDUMMY + chance);
}

// The calls are chained, so the first one that fails ends the reading before any count in
// state.gen changes. The counts are assigned, not added to, which makes a repeated call harmless
// to them.
[[nodiscard]] bool readCounts(ENGINESTATE& state) {
  GENERATEDSTATE& gen = state.gen;
  int model = gen.QSMODEL;
  LIBDIMENSIONS size;
  int entries = 0, integers = 0, binaries = 0, objective = 0, rows = 0, quadraticrows = 0, variables = 0,
      quadraticvariables = 0;
  if (LIBFAILED(state, "QSgetDimensions", QSGETDIMENSIONS_F(model, size)) ||
      LIBFAILED(state, "QSgetInfoI", QSgetInfo(model, persa::ITEM_NONZEROS, &entries)) ||
      LIBFAILED(state, "QSgetObjectiveNZCount", QSgetObjectiveNZCount(model, objective)) ||
      LIBFAILED(state, "QSgetInfoI", QSgetInfo(model, persa::ITEM_INTEGERS, &integers)) ||
      LIBFAILED(state, "QSgetInfoI", QSgetInfo(model, persa::ITEM_BINARIES, &binaries)) ||
      LIBFAILED(state, "QSgetNLPConstraintCount", QSgetNLPConstraintCount(model, rows)) ||
      LIBFAILED(state, "QSgetQCExpressionCount", QSgetQCRowCount(model, quadraticrows)) ||
      LIBFAILED(state, "QSgetNLPVarCount", QSgetNLPVarCount(model, variables)) ||
      LIBFAILED(state, "QSgetQCVarCount", QSgetQCVarCount(model, quadraticvariables)))
    return fail(state, MSG_LIBRARY);
  gen.NQNZ = size.quadratic;
  // The library's rows leave out the objective, the engine's include it.
  gen.NROWS = size.rows + 1;
  gen.NVARS = size.columns;
  // NQNZ is part of NNLNZ, so a quadratic model also has a positive nonlinear count. modelClass
  // gets both conditions and can still tell the two cases apart.
  gen.NNLNZ = size.nonlinearrows + size.nonlinearobjective + gen.NQNZ;
  gen.NNZ = entries + objective + gen.NQNZ;
  // Members of sets count as integer columns here. Semicontinuous ones are added later by
  // loadSemicontinuous.
  gen.NINTVARS = integers + binaries + state.vars.NSOSMEMBERS;
  // The objective adds one row at most, however many nonlinear entries it has: 5 entries there and
  // 3 nonlinear constraints give 4.
  gen.NNONLIN = (state.rows.OBJROW != 0 && size.nonlinearobjective > 0) + rows + quadraticrows;
  gen.NNLVARS = variables + quadraticvariables;
  gen.MODELCLASS = modelClass(gen, state.stoch.SPMODE == 0);
  if (state.vars.NPOSD > 0 && GETMODELCLASS(state) != 0) return fail(state, MSG_LIBRARY);
  // One place more than the digits, but at least 8: the count 12345 gives 8, 12345678 gives 9.
  auto width = [](int count) { return std::max<int>(8, int(std::to_string(count).size()) + 1); };
  gen.GENCOLWIDTH = width(gen.NVARS);
  gen.GENROWWIDTH = width(gen.NROWS + 1);
  return true;
}

// Hands over the ranges of those variables that have a column, and checks the value of the others
// here, since the library does not get them. It must follow readCounts, whose integer count it
// raises.
[[nodiscard]] bool loadSemicontinuous(ENGINESTATE& state) {
  VARIABLESTATE& vars = state.vars;
  if (vars.NSEMICONT < 1) return true;
  auto variable = ints(state, vars.HSEMIVARS);
  const COLUMNORDER columns(state);
  auto low = reals(state, vars.HSEMILB), high = reals(state, vars.HSEMIUB);
  auto value = reals(state, vars.VARPOINT);
  int count = 0;
  for (int k = 1; k <= vars.NSEMICONT; ++k) {
    // The lists are packed in place. `count` never passes k, so no entry is overwritten before it
    // has been read: if the second of three has no column, the third moves to place 2.
    if (int column = columns.column(variable[k]); columns.holds(column)) {
      ++count;
      variable[count] = column;
      low[count] = low[k];
      high[count] = high[k];
      continue;
    }
    // A variable without a column must already have a value that its range permits: 0, or one
    // between the bounds. With the range 5 to 10, the values 0 and 7 pass and 3 is reported
    // together with both bounds.
    double x = value[variable[k]];
    if (x == 0 || (x >= low[k] && x <= high[k])) continue;
    state.errors.ERRARG[1] = variable[k];
    state.errors.ERRVALUE[1] = x;
    state.errors.ERRVALUE[2] = low[k];
    state.errors.ERRVALUE[3] = high[k];
    return fail(state, MSG_FIXEDSEMICONTINUOUS);
  }
  // With nothing left to load, the library is not called and 0 stands for success. The blocks are
  // released in either case, before the code is looked at.
  int code = count == 0
                 ? 0
                 : QSloadSemiContData(state.gen.QSMODEL, count, variable.begin(), low.begin(), high.begin());
  RLSBLK(state, vars.HSEMIVARS);
  RLSBLK(state, vars.HSEMILB);
  RLSBLK(state, vars.HSEMIUB);
  vars.NSEMICONT = count;
  // Each such column counts as integer, so the class worked out from the earlier count has to be
  // decided again.
  state.gen.NINTVARS += count;
  state.gen.MODELCLASS = modelClass(state.gen, state.stoch.SPMODE == 0);
  if (!LIBFAILED(state, "QSloadSemicontData", code)) return true;
  return fail(state, code == persa::ERR_SEMITWICE    ? MSG_SEMICTWICE
                     : code == persa::ERR_SEMIBOUNDS ? MSG_SEMICBOUNDS
                                                     : MSG_LIBRARY);
}
} // namespace

bool LOADINSTRUCTIONS(ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  const SCALARSTATE& store = state.scalar;
  int columns = gen.NEXPVARS;
  // The list has one place more than there are expanded variables. That last place starts from 0
  // and follows the columns that take their values from VARPOINT.
  LARGELIST<double> start(columns + 1);
  const COLUMNORDER order(state);
  auto value = reals(state, state.vars.VARPOINT);
  start[columns] = 0;
  // Each stretch writes only its own places of `start` and just reads the rest, so the threads
  // need no lock.
  RUNSTRETCHES(GETNUMTHREADS(state), columns, [&](int first, int last) {
    for (int j = first; j < last; ++j) start[j] = value[order.variable(j)];
  });

  QSBPOST(state, 100, " Generating nonzero matrix ...");
  double begin = CLOCKSECONDS();
  // The library keeps the address of `state` for userCalc, which casts it back. The state must
  // therefore stay where it is for as long as the library can call.
  int code = QSsetUsercalc(gen.QSMODEL, userCalc, &state);
  if (LIBFAILED(state, "QSsetUsercalc", code)) return fail(state, MSG_LIBRARY);
  code = QSloadNLPCode(
      gen.QSMODEL, int(store.ROWTYPECHAR.size()), 1, columns + gen.NDUMMY, store.NSCALARCONST,
      &store.OBJSENSE, store.ROWTYPECHAR.data(), store.VARTYPECHAR.data(), store.SCALARINS.data(),
      store.NSCALARINS, nullptr, store.SCALARCONST.data(), start.data(), &store.OBJINSSTART, &store.OBJINSLEN,
      store.ROWINSSTART.data(), store.ROWINSLEN.data(), store.COLLOWER.data(), store.COLUPPER.data());
  TRACE(state, 1, "Time to generate matrix = ", CLOCKSECONDS() - begin);
  // The latch is set only if it is still 0, so a reason for stopping that was recorded earlier is
  // kept.
  if (code == persa::ERR_STOPPED) {
    int none = 0;
    state.progress.INTLATCH.compare_exchange_strong(none, STOP_USER);
    return fail(state, MSG_INTERRUPT);
  }
  // Tested before the library's code, so that an interruption is not reported as a library failure
  // as well.
  if (INTERRUPTED(state)) return false;
  if (!LIBFAILED(state, "QSLoadNLPCode", code)) return true;
  if (code != persa::ERR_NOVALUE) return fail(state, MSG_LIBRARY);
  // Where a row has no value, the library gives its own row index, which ROWORDER turns into the
  // engine's number for the message.
  int row = 0;
  if (LIBFAILED(state, "QSgetRowIndexNumericError", QSgetErrorRowIndex(gen.QSMODEL, &row)))
    return fail(state, MSG_LIBRARY);
  state.errors.ERRARG[1] = ROWORDER(state).row(row);
  state.errors.ERRSEEN = false; // the row's name says where
  return fail(state, MSG_ROWARITHMETIC);
}

// Sets come before the counts, and the counts before GETSOLVERMODEL, which replaces NNZ by the
// number of entries it really stores. The semicontinuous ranges come last because they correct
// NINTVARS and the class.
bool LOADEXTRAS(ENGINESTATE& state) {
  GENERATEDSTATE& gen = state.gen;
  if (const FAILURE failure = LOADPRIORITIES(state)) return fail(state, failure);
  if (state.scalar.NROWPROPS > 0) {
    TRACE(state, 1, " NUMBER OF CONVEX ROWS: ", state.scalar.NROWPROPS);
    if (LIBFAILED(state, "QSsetConstraintProperty", SETROWPROPERTIES(state))) return fail(state, MSG_LIBRARY);
  }
  if (!loadSets(state) || !readCounts(state) || !LOADUNCERTAINTY(state)) return false;
  if (state.stoch.SPMODE == 0) gen.MODELCLASS = modelClass(gen, true);
  // The library has the lists now. Only the formulas of stochastic models are still shown from them.
  if (state.stoch.SPMODE < 0) RLSSCALAR(state);
  if (const FAILURE failure = GETSOLVERMODEL(state)) return fail(state, failure);
  return loadSemicontinuous(state);
}
