/*
 * Brings the solution of the loaded model from the solver library into the engine's arrays and
 * marks which variables have a value. READSOLUTION lets fetch ask for everything first, then
 * translates column and row positions into the engine's numbers and turns signs to suit the
 * direction of the objective. computeFixedDuals builds on the prices already stored there, so it
 * has to follow the copying. The marks are a separate step that relies on the state the solve has
 * left.
 */
#include "engine/solver/solution_arrays.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/bounds.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/executors/named_objects.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/interrupts.h"
#include "engine/session/persa_adapters.h"
#include "engine/solver/row_derivatives.h"

namespace {

// Rows and columns of the library's model, asked for together.
struct LIBSOLUTION {
  std::vector<double> value, redcost, slack, dual;
};

// Sets SOLVALID and DUALSVALID from the library's answers. The vectors have their full length even
// when a call fails, so the caller can copy without asking.
LIBSOLUTION fetch(ENGINESTATE& state) {
  int model = state.gen.QSMODEL;
  SOLUTIONSTATE& solution = state.solution;
  LIBDIMENSIONS size;
  LIBSURE("QSgetDimensions", QSGETDIMENSIONS_F(model, size));
  const int columns = size.columns, rows = size.rows;
  LIBSOLUTION lib;
  lib.value.resize(columns);
  lib.redcost.resize(columns);
  lib.slack.resize(rows);
  lib.dual.resize(rows);

  bool integer = state.gen.NINTVARS > 0;
  solution.SOLVALID = integer ? QSgetMIPSolution(model, nullptr, lib.value.data()) == 0 &&
                                    QSgetMIPSlacks(model, lib.slack.data()) == 0
                              : QSgetPrimalSolution(model, lib.value.data()) == 0 &&
                                    QSgetSlacks(model, lib.slack.data()) == 0;
  solution.DUALSVALID = false;
  // With integer variables the prices take another solver run, hence the message; without a valid
  // solution nothing is asked.
  if (state.options.DUALCO >= 1 && solution.SOLVALID) {
    if (integer) {
      SETPANE0LOCK2(state, "Running dual solver...");
      int status;
      solution.DUALSVALID =
          QSgetDualMIPsolution(model, nullptr, lib.dual.data(), lib.redcost.data(), nullptr, &status) == 0;
    } else {
      solution.DUALSVALID =
          QSgetReducedCosts(model, lib.redcost.data()) == 0 && QSgetDualSolution(model, lib.dual.data()) == 0;
    }
  }
  // One failed call discards both vectors, so prices and reduced costs are either both the
  // library's or both zero.
  if (!solution.DUALSVALID) {
    lib.redcost.assign(columns, 0);
    lib.dual.assign(rows, 0);
  }
  return lib;
}

// Dual prices of the rows that fixed a variable, which the solver never saw: what the objective and the other
// rows lose or gain through that variable, carried back from the last fixed row to the first.
void computeFixedDuals(ENGINESTATE& state, bool maximise) {
  ROWSTATE& rows = state.rows;
  int fixed = state.gen.NFIXED;
  // owed[p] gathers what the other rows charge to the variable fixed at place p; places count from
  // 1.
  std::vector<double> owed(fixed + 1, 0);
  ROWDERIVATIVES derivatives(state);
  const auto start = ints(state, rows.HROWVARSTART), place = ints(state, state.vars.HVARPOS);

  // Charges a row's price to the fixed variables in it, but for the one that it fixes itself.
  auto charge = [&](double dual, int own) {
    for (auto [variable, derivative] : derivatives.terms)
      if (variable != own && place[variable] <= fixed) owed[place[variable]] -= derivative * dual;
  };

  int status = state.solution.SOLSTATUS;
  bool infeasible = status == QS_INFEASIBLE || status == QS_LOCALINFEAS;
  QSBPOST(state, rows.NUMCON, " Computing duals, step 1...");
  bool done = true;
  // The first `fixed` entries of HROWPERM are the rows that fix a variable; the others start the
  // charging.
  for (int q = fixed + 1; q <= rows.NUMCON && done; ++q) {
    int row = ints(state, rows.HROWPERM)[q];
    // The objective gets its weight here because its entry in ROWDUAL is written only after this
    // function, and with the opposite sign.
    double dual = row != rows.OBJROW ? reals(state, state.solution.ROWDUAL)[row]
                  : infeasible       ? 0
                  : maximise         ? -1
                                     : 1;
    if (dual != 0 && start[row + 1] > start[row]) {
      done = derivatives.find(row);
      charge(dual, 0);
    }
    QSBUPDT(q - fixed);
    if (done && q % 100 == 0) done = !INTERRUPTED(state);
  }
  QSBREMV();
  QSBPOST(state, fixed, " Computing duals, step 2...");
  // Backward, because a row may use variables that earlier rows fixed, and their debts must be
  // complete before their turn. Say row 2 computes B - 3 * A and fixes B, with owed[2] = 6: its
  // price is 6 / 1 = 6, and A is charged -(-3) * 6 = 18, which row 1 then divides by its own
  // slope.
  for (int p = fixed; p >= 1 && done; --p) {
    int row = ints(state, rows.HROWPERM)[p], own = ints(state, state.vars.HFIXVARS)[p];
    double dual = 0;
    if (owed[p] != 0) {
      done = derivatives.find(row);
      double slope = 0;
      for (auto [variable, derivative] : derivatives.terms) slope += variable == own ? derivative : 0;
      // A row that doesn't respond to its own variable here has no finite price, and nothing is
      // passed on from it.
      dual = slope == 0 ? ENGINEINF : owed[p] / slope;
      if (slope != 0) charge(dual, own);
    }
    reals(state, state.solution.ROWDUAL)[row] = dual;
    QSBUPDT(fixed - p + 1);
    if (done && p % 100 == 0) done = !INTERRUPTED(state);
  }
  QSBREMV();
  // After an interrupt or a row that can't be computed the prices are incomplete, so none of them
  // count.
  if (!done) state.solution.DUALSVALID = false;
}

} // namespace

bool READSOLUTION(ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  SOLUTIONSTATE& solution = state.solution;
  LIBSOLUTION lib = fetch(state);

  int nrows = std::max(state.rows.NUMCON, gen.NFIXED + gen.NROWS) + 1 + state.vars.NPOSD;
  // fetch may have set both flags already; without room for the row arrays they must be taken
  // back.
  if (!SIZEBLK(state, solution.ROWSLACKVAL, nrows) || !SIZEBLK(state, solution.ROWDUAL, nrows)) {
    solution.SOLVALID = solution.DUALSVALID = false;
    ERRMSH(state, MSG_NOMEMORY);
    return false;
  }
  const bool maximise = MAXIMISES(state);

  const COLUMNORDER order(state);
  auto value = reals(state, state.vars.VARPOINT), redcost = reals(state, state.vars.VARREDCOST);
  int columns = std::min<int>(gen.NEXPVARS, lib.value.size());
  const USEDCOLUMNS used(state);
  for (int j = 0; j < columns; ++j) {
    // A column that isn't used keeps its earlier value here.
    if (!used.holds(j)) continue;
    const int variable = order.variable(j);
    value[variable] = lib.value[j];
    redcost[variable] = maximise ? -lib.redcost[j] : lib.redcost[j];
  }

  const ROWORDER rows(state);
  auto slack = reals(state, solution.ROWSLACKVAL), dual = reals(state, solution.ROWDUAL);
  // Rows that the library never saw, such as the fixed ones, would otherwise show numbers of an
  // earlier solve.
  for (int row = 1; row <= nrows; ++row) slack[row] = dual[row] = 0;
  const int objective = state.rows.OBJROW, last = std::min<int>(rows.end(), lib.slack.size());
  if (objective != 0) slack[objective] = solution.OBJVALUE;
  for (int i = rows.begin(); i < last; ++i) {
    int row = rows.row(i);
    slack[row] = lib.slack[i];
    // Opposite to the reduced costs: these turn when maximising, the prices when minimising.
    // Without an objective the prices stay as they come.
    dual[row] = objective != 0 && !maximise ? -lib.dual[i] : lib.dual[i];
  }

  // With DUALCO 3 the other rows have prices, but those that fixed variables stay at 0.
  int duals = state.options.DUALCO;
  if (solution.DUALSVALID && objective != 0 && gen.NFIXED > 0 && duals != 0 && duals != 3)
    computeFixedDuals(state, maximise);
  if (objective != 0) reals(state, solution.ROWDUAL)[objective] = maximise ? 1 : -1;
  return true;
}

// Works in two passes: first the variables of this model, then the named ones that still have
// neither a found nor a lost value. Those of kind VS_ASK and above keep their marks in both.
void NOTEANSWERS(ENGINESTATE& state) {
  const bool solved = HASSOLUTION(state);
  auto answer = chars(state, state.vars.VARANSWER);
  auto kind = ints(state, state.vars.VARSTATE), integer = ints(state, state.vars.VARINTFLAG);
  auto point = reals(state, state.vars.VARPOINT);
  auto least = reals(state, state.vars.VARLOWER), most = reals(state, state.vars.VARUPPER);
  const GENERATEDSTATE& gen = state.gen;
  auto variable = ints(state, state.vars.HFIXVARS);
  const USEDCOLUMNS used(state);
  auto declared = chars(state, state.vars.HPOSDVAR);
  auto redcost = reals(state, state.vars.VARREDCOST);
  for (int k = 1; k <= gen.NFIXED + gen.NEXPVARS + gen.NRANDPARAMS; ++k) {
    const int v = variable[k];
    if (kind[v] >= VS_ASK) continue;
    // Columns count from 0 behind the fixed variables: with NFIXED 2, k = 3 is column 0.
    if (used.holds(k - gen.NFIXED - 1))
      answer[v] = solved ? ANSWER_FOUND : ANSWER_LOST;
    else if (solved && declared[v] == 2) // this model may not allow what an earlier one has found
      answer[v] = ANSWER_UNUSED, redcost[v] = 0;
  }
  NAMEDVARIABLES(state, [&](int variable) {
    if (kind[variable] >= VS_ASK || answer[variable] == ANSWER_FOUND || answer[variable] == ANSWER_LOST)
      return;
    // A found value from an earlier model was skipped above and stays. The others get an idle
    // value within this solve only if it succeeded; after a failure their point is left alone.
    answer[variable] = solved ? ANSWER_UNUSED : ANSWER_MISSED;
    if (!solved) return;
    point[variable] = IDLEVALUE(STOREDBOUNDS(least[variable], most[variable]), integer[variable]);
  });
  state.solution.ANSWERS += solved;
}

// A value that was found before becomes lost, and a lost one stays lost; the rest count as missed.
void LOSEANSWERS(ENGINESTATE& state) {
  auto answer = chars(state, state.vars.VARANSWER);
  NAMEDVARIABLES(state, [&](int variable) {
    answer[variable] =
        answer[variable] == ANSWER_FOUND || answer[variable] == ANSWER_LOST ? ANSWER_LOST : ANSWER_MISSED;
  });
}
