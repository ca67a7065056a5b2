/*
 * Answers what value, dual price or range a variable or row has, reading the solution arrays in
 * the state and changing nothing there. Values pass from READVALUE, which gives NAN where there is
 * none, through SHOWNVALUE to GETVARBOUNDS; both range queries translate a number into a place in
 * the solver's arrays and leave the rest to one helper. Arrays that have not been allocated read
 * as zeros.
 */
#include "engine/core/solution_values.h"

#include <algorithm>
#include <cmath>

#include "engine/core/bounds.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"

void ZEROTOL(const ENGINESTATE& state, double& value) {
  // The limit itself counts as zero. NAN fails the comparison, so a missing value stays missing.
  if (std::fabs(value) <= state.options.CUTOFF) value = 0;
}

double READVALUE(const ENGINESTATE& state, int variable) {
  const int kind = ints(state, state.vars.VARSTATE)[variable];
  const double point = reals(state, state.vars.VARPOINT)[variable];
  const bool given = kind == VS_ASK
                         ? std::fabs(point) < ENGINEINF // else nobody has typed it yet
                         : kind == VS_DATA || ISANSWER(chars(state, state.vars.VARANSWER)[variable]);
  return given ? point : NAN;
}

double SHOWNVALUE(const ENGINESTATE& state, int variable) {
  const double value = READVALUE(state, variable);
  const char answer = chars(state, state.vars.VARANSWER)[variable];
  // Only a variable below VS_ASK whose answer is not ANSWER_NONE goes on to a substitute; missing
  // data stays NAN even when no solution is held.
  if (!std::isnan(value) || HASSOLUTION(state) || answer == ANSWER_NONE ||
      ints(state, state.vars.VARSTATE)[variable] >= VS_ASK)
    return value;
  return answer == ANSWER_MISSED
             ? IDLEVALUE(VARBOUNDS(state, variable), ints(state, state.vars.VARINTFLAG)[variable])
             : reals(state, state.vars.VARPOINT)[variable];
}

void GETVARBOUNDS(const ENGINESTATE& state, int variable, int flags, double& value, double& redcost) {
  value = SHOWNVALUE(state, variable);
  const bool duals = state.options.DUALCO > 0 && state.vars.VARREDCOST;
  redcost = duals ? reals(state, state.vars.VARREDCOST)[variable] : 0;
  if (flags & 1) {
    ZEROTOL(state, value);
    ZEROTOL(state, redcost);
  }
}

void GETVARVALUE(const ENGINESTATE& state, int row, int mode, double& slack, double& dual) {
  slack = state.solution.ROWSLACKVAL ? reals(state, state.solution.ROWSLACKVAL)[row] : 0;
  const bool duals = state.options.DUALCO > 0 && state.solution.ROWDUAL;
  dual = duals ? reals(state, state.solution.ROWDUAL)[row] : 0;
  if (mode & 1) {
    ZEROTOL(state, slack);
    ZEROTOL(state, dual);
  }
  const int type = ints(state, state.rows.NRTYPE)[row];
  // The test for 0 keeps a negative zero out of the reports, also after the rounding above.
  if (type == ROW_GE && slack != 0) slack = -slack;
  // An equality shows its deviation as negative on either side: 3 and -3 both give -3.
  if (type == ROW_EQ && slack != 0) slack = -std::fabs(slack);
}

namespace {
// What is no column or constraint of the generated model may change without end.
int range(const ENGINESTATE& state, int place, int first, int count, BLOCK<double> up, BLOCK<double> down,
          int flags, double& increase, double& decrease) {
  increase = decrease = 0;
  if (!up && !down) return 0; // nothing has been solved with ranges yet
  // Checked before the arrays are read, as the place may lie outside them.
  if (place < first || place > count) {
    increase = decrease = LIBINF;
    return 2;
  }
  if (up) increase = reals(state, up)[place];
  if (down) decrease = reals(state, down)[place];
  if (flags & 1) {
    ZEROTOL(state, increase);
    ZEROTOL(state, decrease);
  }
  return 0;
}
} // namespace

int GETVARATTRVALUE(const ENGINESTATE& state, int variable, int flags, double& increase, double& decrease) {
  const int column = COLUMNORDER(state).column(variable) + 1;
  // A placeholder column stands last, so with 5 explicit variables and 6 columns only places 1 to
  // 5 count.
  const int columns = std::min(state.gen.NVARS, state.gen.NEXPVARS);
  return range(state, column, 1, columns, state.solution.HOBJINC, state.solution.HOBJDEC, flags, increase,
               decrease);
}

int GETROWATTRVALUE(const ENGINESTATE& state, int row, int flags, double& increase, double& decrease) {
  // Constraints begin at place 2: constraint 0 is looked up there, and -1 would give 1, which is
  // refused with infinite ranges.
  const int place = ROWORDER(state).constraint(row) + 2;
  return range(state, place, 2, state.gen.NROWS, state.solution.HRHSINC, state.solution.HRHSDEC, flags,
               increase, decrease);
}

bool ISSOLVED(int status) {
  return status == QS_OPTIMAL || status == QS_LOCALOPT || status == QS_FEASIBLE || status == QS_CUTOFF;
}

double OBJECTIVEVALUE(const ENGINESTATE& state) {
  // SPMODE is -1 for an ordinary model.
  return state.rows.OBJROW == 0 ? 0 : state.stoch.SPMODE < 0 ? state.solution.OBJVALUE : state.stoch.SPEV;
}

bool HASSOLUTION(const ENGINESTATE& state) {
  return state.solution.SOLVALID && ISSOLVED(state.solution.SOLSTATUS);
}

int VALUETYPECLASS(int status) {
  switch (status) {
  case QS_OPTIMAL: return 0;
  case QS_INFEASIBLE: return 1;
  case QS_UNBOUNDED: return 2;
  case QS_FEASIBLE: return 4;
  case QS_INFORUNB: return 5;
  case QS_LOCALOPT: return 6;
  case QS_LOCALINFEAS: return 7;
  case QS_CUTOFF: return 8;
  case QS_NUMERR: return 9;
  // Any other status shares class 3.
  default: return 3;
  }
}
