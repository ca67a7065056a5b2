/*
 * Prints size figures of the generated model in two separate reports. For the first,
 * PRINTMODELSTATS has GETSOLVERMODEL fetch the matrix if it is not there yet, countModel goes
 * through it once by columns, and the lines go to the unit in state.io.DIVERTFILE. MODELSTATS gets
 * there through MODELSTATSENTRY, which points that field at the wanted unit and then puts the old
 * one back. LINEARIZATIONREPORT does without countModel: it takes its counts from GETSOLVERDIMS
 * and the stochastic state, and from GETMODELSIZECOUNTS what is left of the generated sizes once
 * the model's own parts are taken off.
 */
#include "engine/reports/model_statistics.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/generator/read_back.h"
#include "engine/generator/storage.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "platform/numerics/formatted.h"

namespace {

// A smallest or largest of 0 means that nothing has been measured yet, which works because zeros
// are not measured. The objective's entries are counted apart from those of the constraints.
struct STATISTICS {
  int objectiveNonzeros = 0, nonzeros = 0, ones = 0; // ones: constraint coefficients of 1 or -1
  double smallest = 0, largest = 0;
  int less = 0, equal = 0, greater = 0;
  int gubs = 0;          // <= rows whose coefficients are all 1
  int singleColumns = 0; // columns in one constraint only
};

// The matrix must have been fetched before. Rows and columns count from 1, row 1 is the objective,
// and column j has the entries start[j] to start[j + 1] - 1.
STATISTICS countModel(const ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  STATISTICS found;
  auto start = ints(state, gen.RBCOLSTART), row = ints(state, gen.RBROW);
  auto type = ints(state, gen.RBROWTYPE);
  auto coef = reals(state, gen.RBCOEF);
  std::vector<char> unit(gen.NROWS + 1, true);
  auto measure = [&found](double value) {
    if (value == 0) return;
    value = std::fabs(value);
    if (found.smallest == 0 || value < found.smallest) found.smallest = value;
    found.largest = std::max(found.largest, value);
  };
  // The last NDUMMY columns are left out, in step with the number of variables that
  // PRINTMODELSTATS prints.
  for (int j = 1; j <= gen.NVARS - gen.NDUMMY; ++j) {
    int inRows = 0;
    for (int k = start[j]; k < start[j + 1]; ++k) {
      measure(coef[k]);
      // A row number may carry a sign, which has to go before the number is compared or used as an
      // index.
      int i = std::abs(row[k]);
      if (i == 1) {
        ++found.objectiveNonzeros;
        continue;
      }
      ++inRows;
      ++found.nonzeros;
      if (std::fabs(coef[k]) == 1) ++found.ones;
      // A -1 counts among the ones but spoils the row: x + y - z <= 4 adds three to ones and is no
      // GUB. The bound on i keeps a row number above NROWS from writing past the end of unit.
      if (i <= gen.NROWS && coef[k] != 1) unit[i] = false;
    }
    if (inRows == 1) ++found.singleColumns;
  }
  // Skips the objective and the NDUMMY rows after it: with NDUMMY 2 the tally starts at row 4.
  for (int i = 2 + gen.NDUMMY; i <= gen.NROWS; ++i) {
    (type[i] > 0 ? found.less : type[i] < 0 ? found.greater : found.equal)++;
    if (type[i] > 0 && unit[i]) ++found.gubs;
  }
  return found;
}

} // namespace

void PRINTMODELSTATS(ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  if (!gen.RBCOLSTART)
    if (const FAILURE failure = GETSOLVERMODEL(state)) return ERRMSH(state, failure);
  STATISTICS found = countModel(state);
  bool objective = state.rows.OBJROW != 0, linear = gen.NNONLIN == 0 && gen.NNLVARS == 0;
  // Row 1 counts only if there is an objective: with NROWS 5 and NDUMMY 0 there are 5 rows with
  // one and 4 without.
  int rows = gen.NROWS - gen.NDUMMY - !objective, variables = gen.NVARS - gen.NDUMMY;
  int all = found.nonzeros + found.objectiveNonzeros;
  const char* sense = !objective ? "N/A" : MAXIMISES(state) ? "MAX" : "MIN";
  // The objective's entries are in the density too: 6 nonzeros in 3 rows by 4 variables make 0.5.
  // The product is formed as a double so that large sizes do not overflow an int, and a model
  // without cells gets 0.
  double cells = double(rows) * variables, density = cells > 0 ? all / cells : 0;

  auto line = [&state](const char* format, auto... values) {
    WRITELINE(state, state.io.DIVERTFILE, FORMATTED(format, values...));
  };
  if (linear) {
    WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
    line("  Rows=%8d Vars=%8d  ( all are linear)", rows, variables);
    line("  Integer vars=%8d Binary vars=%8d", gen.NINTVARS, state.scalar.NSCALARBIN);
    line("  Nonzeros=%9d Const nonz=%9d(%9d are +- 1) Density=%6.3f", all, found.nonzeros, found.ones,
         density);
  } else {
    // A nonlinear objective is among the NNONLIN rows and is taken off for the constraints: 3 such
    // rows with the objective are 2 constraints.
    bool nonlinearObjective = objective && ints(state, gen.RBROWNL)[1] != 0;
    line("  Rows=%8d Vars=%8d", rows, variables);
    line("  Integer vars=%8d Binary vars=%8d", gen.NINTVARS, state.scalar.NSCALARBIN);
    line("  Nonl rows=%8d Nonl vars=%8d Nonl constraints=%8d", gen.NNONLIN, gen.NNLVARS,
         gen.NNONLIN - nonlinearObjective);
    line("  Nonzeros=%9d Constraint nonz=%9d Density=%5.3f", all, found.nonzeros, density);
  }
  line("  Smallest and largest elements in abs value=%14.6E%14.6E", found.smallest, found.largest);
  if (linear) {
    line("  No. < :%8d No. =:%8d No. > :%8d Obj= %s, GUBs <=%8d", found.less, found.equal, found.greater,
         sense, found.gubs);
    line("  Single cols=%8d", found.singleColumns);
  } else {
    line("  No. < :%8d No. =:%8d No. > :%8d, Obj= %s Single cols=%8d", found.less, found.equal, found.greater,
         sense, found.singleColumns);
  }
  if (state.vars.NPOSD >= 1) line("  No. posd= %8d", state.vars.NPOSD);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  PRINTB();
}

void GETMODELSIZECOUNTS(const ENGINESTATE& state, int& rows, int& variables, int& integers) {
  const GENERATEDSTATE& gen = state.gen;
  // Zeroed first, so that a stochastic model or one not generated comes back with nothing added.
  rows = variables = integers = 0;
  if (state.stoch.SPMODE >= 0 || (gen.NROWS == 0 && gen.NVARS == 0)) return;
  // The 1 is the objective row: NROWS 12 with 8 own constraints and nothing else to take off
  // leaves 3.
  rows = gen.NROWS - 1 - OWNCONSTRAINTS(state) - gen.NDUMMY - state.vars.NPOSD - gen.NPOSDROWS;
  variables = gen.NVARS - (gen.NEXPVARS + gen.NDUMMY);
  integers = gen.NINTVARS - state.scalar.NSCALARINT - state.vars.NSOSMEMBERS - state.vars.NSEMICONT;
}

int MODELSTATSENTRY(ENGINESTATE& state, int unit) {
  if (state.gen.NROWS < 1 && state.gen.NVARS < 1) return 1;
  const int before = state.io.DIVERTFILE;
  // PRINTMODELSTATS writes to DIVERTFILE, so unit stands in for it during the call. Without the
  // restoring below, later output would go to unit as well.
  state.io.DIVERTFILE = unit;
  PRINTMODELSTATS(state);
  state.io.DIVERTFILE = before;
  return 0;
}

void MODELSTATS(ENGINESTATE& state) {
  if (MODELSTATSENTRY(state, state.io.DIVERTFILE) != 0) ERRMSH(state, MSG_NOTSOLVED);
}

void LINEARIZATIONREPORT(ENGINESTATE& state, int unit) {
  if (state.options.TERSEO > 0) return;
  SOLVERDIMS size = GETSOLVERDIMS(state);
  // Negative for an ordinary model, 0 for chance constraints, 1 for a single stage, above that the
  // number of stages.
  int stages = state.stoch.SPMODE;
  bool stochastic = stages >= 0;
  auto line = [&](const std::string& text) { WRITELINE(state, unit, text); };
  auto blank = [&] { WRITEBLANKLINES(state, unit, 1); };

  if (stochastic)
    line("  Stochastic Model Class:" + std::string(stages == 0   ? "             CHANCE-CONSTRAINED"
                                                   : stages == 1 ? "        SINGLE-STAGE STOCHASTIC"
                                                                 : "         MULTI-STAGE STOCHASTIC"));
  std::string name = state.gen.MODELCLASS == 0 ? ". . ." : MODELCLASSNAMES[state.gen.MODELCLASS];
  if (state.vars.NPOSD > 0) name += "/POSD";
  std::string label = stochastic ? "  Deteq Model Class:" : "  Model Class:";
  // Fills the line up to 56 characters: a label of 14 and a name of 2 get 40 blanks between them.
  // Label and name must not exceed 56 together, since the difference is unsigned.
  line(label + std::string(56 - label.size() - name.size(), ' ') + name);
  blank();

  if (stochastic) {
    auto total = [&](const char* text, int count) { line(text + FMTFIXED(count, 14)); };
    total("  Total scenarios/leaf nodes:             ", state.stoch.NSCENARIOS);
    total("  Total random variables:                 ", state.gen.NRANDPARAMS);
    if (stages > 0) total("  Total stages:                           ", stages);
    blank();
    line(std::string(37, ' ') + "Core" + std::string(10, ' ') + "Deteq");
  }
  // An ordinary model's counts end below the class, a stochastic one has those of its equivalent beside them.
  auto count = [&](const char* text, int core, int equivalent) {
    // The texts are 26 characters long, so two fields of 15 end at column 56 just as one of 30
    // does, in line with the class above.
    line(stochastic ? text + FMTFIXED(core, 15) + FMTFIXED(equivalent, 15) : text + FMTFIXED(core, 30));
  };
  const STOCHASTICSTATE& stoch = state.stoch;
  count("  Total variables:        ", size.variables, stoch.DETEQNVARS);
  count("  Nonlinear variables:    ", size.nonlinearvariables, stoch.DETEQNNLVARS);
  count("  Integer variables:      ", size.integers, stoch.DETEQNINTVARS);
  blank();
  count("  Total constraints:      ", size.constraints, stoch.DETEQNCONS);
  count("  Nonlinear constraints:  ", size.nonlinearconstraints, stoch.DETEQNNLCONS);
  // The equivalent repeats these constraints for each scenario: 2 of them with 10 scenarios make
  // 20.
  if (size.posd > 0) count("  POSD constraints:       ", size.posd, size.posd * stoch.NSCENARIOS);
  blank();
  count("  Total nonzeros:         ", size.nonzeros, stoch.DETEQNNZ);
  count("  Nonlinear nonzeros:     ", size.nonlinearnonzeros, stoch.DETEQNNLNZ);
  blank();

  if (state.options.TERSEO == 0 && state.options.LNRISE != 1) {
    int rows, variables, integers;
    GETMODELSIZECOUNTS(state, rows, variables, integers);
    // The counts are all zero for a stochastic model, which therefore gets no heading here.
    if (rows + variables + integers > 0) {
      line(" Linearization components added:");
      if (rows > 0) line("     Constraints:           " + FMTFIXED(rows, 12));
      if (variables > 0) line("     Variables:             " + FMTFIXED(variables, 12));
      if (integers > 0) line("     Integers:              " + FMTFIXED(integers, 12));
      blank();
    }
  }
  blank();
}
