/*
 * Solutions are kept as vectors outside the workspace, in the order in which they were stored, and
 * copied back into the engine's arrays on demand. The functions for the solutions window read the
 * same store, so their entry i belongs to solution i + 1 of RESTOREMULTISOL. The list of names is
 * independent of the store and reads the generated model.
 */
#include "engine/solver/multiple_solutions.h"

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"
#include "engine/solver/solution_arrays.h"

namespace {

std::vector<double> copyOf(const ENGINESTATE& state, BLOCK<double> block, int count) {
  double* first = reals(state, block).begin();
  return {first, first + count};
}

// An empty vector still asks for one element, so the block is never sized to zero. The answer is
// false when the block can't be sized.
[[nodiscard]] bool restore(ENGINESTATE& state, BLOCK<double>& block, const std::vector<double>& values) {
  if (!SIZEBLK(state, block, std::max<int64_t>(values.size(), 1))) return false;
  std::copy(values.begin(), values.end(), reals(state, block).begin());
  return true;
}

} // namespace

void STOREMULTISOL(ENGINESTATE& state) {
  const SOLUTIONSTATE& now = state.solution;
  // Row arrays hold one entry more than NUMCON: with 5 constraints, six slacks and six duals are
  // copied.
  int variables = state.vars.NUMVAR, rows = state.rows.NUMCON + 1;
  STOREDSOLUTION solution;
  solution.status = now.SOLSTATUS;
  solution.duals = now.DUALSVALID;
  solution.steps = state.progress.EXTSTEPS;
  solution.iterations = state.progress.ITERATIONS;
  solution.objective = now.OBJVALUE;
  solution.bound = now.OBJBOUND;
  solution.infeasibility = now.INFEASVALUE;
  solution.value = copyOf(state, state.vars.VARPOINT, variables);
  solution.redcost = copyOf(state, state.vars.VARREDCOST, variables);
  solution.slack = copyOf(state, now.ROWSLACKVAL, rows);
  solution.dual = copyOf(state, now.ROWDUAL, rows);
  state.solution.MULTISOLSTORE.push_back(std::move(solution));
}

int RESTOREMULTISOL(ENGINESTATE& state, int k) {
  // Solutions count from 1: with three stored, 1 to 3 are valid, while 0 and 4 answer 2.
  if (k < 1 || k > int(state.solution.MULTISOLSTORE.size())) return 2;
  const STOREDSOLUTION& stored = state.solution.MULTISOLSTORE[k - 1];
  SOLUTIONSTATE& now = state.solution;
  // Status and figures follow only when all four arrays are in place, so a lack of memory does not
  // mark the solution as valid.
  if (!restore(state, state.vars.VARPOINT, stored.value) ||
      !restore(state, state.vars.VARREDCOST, stored.redcost) ||
      !restore(state, now.ROWSLACKVAL, stored.slack) || !restore(state, now.ROWDUAL, stored.dual))
    return 1;
  now.SOLSTATUS = stored.status;
  now.SOLVALID = true;
  now.DUALSVALID = stored.duals;
  state.progress.ITERATIONS = stored.iterations;
  state.progress.EXTSTEPS = stored.steps;
  // The progress figures are set along with the solution's, so that both show the same solution.
  now.OBJVALUE = state.progress.PROGOBJ = stored.objective;
  now.OBJBOUND = state.progress.PROGBOUND = stored.bound;
  now.INFEASVALUE = state.progress.PROGINFEAS = stored.infeasibility;
  NOTEANSWERS(state);
  return 0;
}

// Names follow the order of the generated model, which the two order objects translate into the
// engine's numbers. The row list begins with the objective and leaves out the rows at the end:
// with NROWS 10, NPOSD 1 and NPOSDROWS 2 it stops before row 6.
std::vector<std::string> GETNOPT(ENGINESTATE& state, int mode) {
  const GENERATEDSTATE& gen = state.gen;
  const int width = state.options.LINLEN;
  const COLUMNORDER columns(state);
  const ROWORDER rows(state);
  std::vector<std::string> names;
  if (mode == 1)
    for (int j = 0; j < gen.NVARS; ++j) names.push_back(VARNAME(state, columns.variable(j), width));
  else
    for (int i = OBJECTIVE; i < gen.NROWS - 1 - state.vars.NPOSD - gen.NPOSDROWS; ++i)
      names.push_back(ROWNAME(state, rows.row(i), width));
  // Blanks inside a name go too, so the result may differ from what the reports print.
  for (std::string& name : names) std::erase(name, ' ');
  return names;
}

std::vector<double> GETMULTIMIPOBJVALS(const ENGINESTATE& state) {
  std::vector<double> values;
  for (const STOREDSOLUTION& solution : state.solution.MULTISOLSTORE) values.push_back(solution.objective);
  return values;
}

// The list is emptied first, so it is empty when the name is unknown or is not a scalar.
bool GETMULTIMIPTRADEOFFS(ENGINESTATE& state, std::string_view name, std::vector<double>& values) {
  int variable;
  values.clear();
  if (FINDNAMEINDEX(state, name, variable) != NAME_SCALAR) return false;
  // The index found counts from 1, the stored values from 0.
  for (const STOREDSOLUTION& solution : state.solution.MULTISOLSTORE)
    values.push_back(solution.value[variable - 1]);
  return true;
}
