/*
 * Turns the outcome of a solve into the text report and, where the outcome is a failure, into an
 * error message. RESULTSUMMARY first maps the solver status to a headline and raises the message,
 * then calls the small writers above it in the order their lines appear on the page. It picks
 * writers by status, while most of them test for themselves whether the model, the options and the
 * stored values give them something to say. They share the engine state, send their text to
 * DIVERTFILE, and take -ENGINEINF in a solution value as the mark for "no value".
 */
#include "engine/solver/result_summary.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/core/clock.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/value_fields.h"
#include "engine/solver/stochastic_solve.h"
#include "platform/numerics/formatted.h"

namespace {

constexpr int VALUEWIDTH = 28;

void line(ENGINESTATE& state, const std::string& text) {
  WRITELINE(state, state.io.DIVERTFILE, text);
}

// A label of the summary is 31 columns wide with the blank before it.
void valueLine(ENGINESTATE& state, const char* label, double value) {
  line(state, RUNTOGETHER(label, FORMATVALUEFIELD(state, value, VALUEWIDTH, true)));
}

// Gates the bound line, the step line and the tolerance note, which mean nothing for kinds outside
// these three.
bool usesBranches(int kind) {
  return kind == KIND_GLOBAL || kind == KIND_INTEGER || kind == KIND_BNP;
}

void writeBoundLine(ENGINESTATE& state) {
  double bound = state.solution.OBJBOUND;
  if (state.rows.OBJROW >= 1 && usesBranches(state.solution.SOLVERKIND) && bound != -ENGINEINF)
    valueLine(state, " Objective bound:              ", bound);
}

void writeInfeasLine(ENGINESTATE& state) {
  if (state.solution.INFEASVALUE != -ENGINEINF)
    valueLine(state, " Infeasibilities:              ", state.solution.INFEASVALUE);
}

void writeStepLines(ENGINESTATE& state) {
  int kind = state.solution.SOLVERKIND, steps = state.progress.EXTSTEPS, best = state.solution.MSBESTSTEP;
  // Zero steps are still printed; a negative count suppresses the line.
  if ((usesBranches(kind) || kind == KIND_MULTI) && steps >= 0)
    line(state, "  Extended solver steps:              " + FMTFIXED(steps, 18));
  // This label is three columns longer than its neighbours, so the number gets 15 columns instead
  // of 18 and ends in the same column: 41 + 15 = 38 + 18 = 56.
  if (kind == KIND_MULTI && best > 0)
    line(state, "  Best multistart solution found at step:" + FMTFIXED(best, 15));
  line(state, "  Total solver iterations:            " + FMTFIXED(state.progress.ITERATIONS, 18));
}

void writeRuntimeLine(ENGINESTATE& state) {
  line(state, FORMATTED("  Elapsed runtime seconds:    %26.2f", CLOCKGETRUNTIME(state)));
}

// An integer or global solve may have stopped at a gap that is worth a word.
void writeToleranceNote(ENGINESTATE& state) {
  constexpr double UNREMARKABLE = 1e-5;
  int kind = state.solution.SOLVERKIND;
  const OPTIONSTATE& options = state.options;
  // A global solve is judged by GLBOPT alone. For the other kinds a relative tolerance must exceed
  // 1e-5, but any positive absolute tolerance counts.
  bool tolerant = kind == KIND_GLOBAL ? options.GLBOPT > UNREMARKABLE
                                      : options.IPTOLR > UNREMARKABLE || options.IPTOLA > 0;
  double value = state.solution.OBJVALUE, bound = state.solution.OBJBOUND;
  if (state.rows.OBJROW == 0 || !usesBranches(kind) || !tolerant || bound == -ENGINEINF) return;
  // The gap is measured against the smaller magnitude. Value 100 with bound 99.9 gives 0.1 >
  // 0.000999, so the note appears. If either one is zero the right side is zero, and any
  // difference brings the note.
  if (std::fabs(value - bound) > UNREMARKABLE * std::fmin(std::fabs(value), std::fabs(bound)))
    line(state, "* Relative optimality tolerance in effect. Better solutions may exist. *");
}

void writeModelRemarks(ENGINESTATE& state) {
  if (isQuadratic(state.gen.MODELCLASS) && state.solution.CONVEXFLAG)
    line(state, RUNTOGETHER(state.vars.NPOSD > 0 ? " Model is convex SDP." : " Model is convex quadratic"));
  if (state.gen.NROWS == 0 && state.gen.NVARS == 0) return; // the library has another model
  int blocks;                                               // the linking block counts
  // The count is read only when the call returned 0. One is taken off for the linking block: 3
  // blocks are reported as 2, while 2 leave a single one, which is printed only for
  // branch-and-price.
  bool known = QSgetBlockStructure(state.gen.QSMODEL, &blocks, nullptr, nullptr, nullptr) == 0;
  if (state.solution.SOLVERKIND == KIND_BNP)
    line(state, known ? RUNTOGETHER(" Number of branch-and-price blocks:        ", blocks - 1)
                      : RUNTOGETHER(" Number of branch-and-price blocks:                 ???"));
  else if (known && blocks - 1 >= 2)
    line(state, RUNTOGETHER(" Number of decomposition blocks:           ", blocks - 1));
}

// Where a stochastic model has no feasible solution.
void writeScenarioLine(ENGINESTATE& state) {
  // A positive value is a scenario index, zero means the non-anticipativity constraints, and a
  // negative value prints nothing.
  const int scenario = state.stoch.INFEASSCEN;
  if (state.stoch.SPMODE < 1) return;
  if (scenario > 0) line(state, "  Infeasible scenario index:          " + FMTFIXED(scenario, 18));
  if (scenario == 0) line(state, "  Infeasibilities found in non-anticipativity constraints.");
}

// Where the tables make more scenarios than there are, a sample stands for them.
void writeSampleNote(ENGINESTATE& state) {
  const STOCHASTICSTATE& stoch = state.stoch;
  if (stoch.SPMODE < 0) return;
  bool drawn;
  const double all = SCENARIOSOFALL(state, drawn);
  if (all <= stoch.NSCENARIOS) return;
  line(state, FORMATTED("* Solved for a sample of %d of %.6G scenarios. *", stoch.NSCENARIOS, all));
}

// What it is worth to know the outcomes before, and what it costs to plan with their means.
void writeExpectedValues(ENGINESTATE& state) {
  const STOCHASTICSTATE& stoch = state.stoch;
  if (stoch.SPMODE < 1 || state.options.SPEXPV < 1) return;
  // On a narrow page the gap between label and number shrinks, then the indent: no number is cut.
  constexpr int LABELWIDTH = 45;
  // The number field takes what the label leaves, within PRECIS + 7 and 28, so PRECIS must not
  // exceed 21 for the clamp to be valid. With PRECIS 7, a line length of 80 gives width 28 and
  // excess 0; a length of 56 leaves 11, raised to 14, and the excess of 3 is cut from the leading
  // blanks.
  const int width = std::clamp(state.options.LINLEN - LABELWIDTH, state.options.PRECIS + 7, VALUEWIDTH),
            excess = std::max(0, LABELWIDTH + width - state.options.LINLEN);
  auto measure = [&](const char* label, double value) {
    // NaN and infinities as well as the -ENGINEINF mark become N/A, set to the same width to keep
    // the column aligned.
    const bool known = std::isfinite(value) && value != -ENGINEINF;
    line(state,
         RUNTOGETHER(label, known ? FORMATVALUEFIELD(state, value, width, true) : FLUSHRIGHT("N/A", width))
             .substr(excess));
  };
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  line(state, RUNTOGETHER(" Expected value of: "));
  measure("    Objective (EV):                         ", stoch.SPEV);
  measure("    Wait-and-see model's objective (WS):    ", stoch.SPWS);
  measure("    Perfect information (EVPI = |EV - WS|): ", stoch.SPEVPI);
  // The two figures based on the mean outcome are printed for mode 1 only.
  if (stoch.SPMODE > 1) return;
  measure("    Policy based on mean outcome (EM):      ", stoch.SPEM);
  measure("    Modeling uncertainty (EVMU = |EM - EV|):", stoch.SPEVMU);
}

// The library names the constraint, or -1 for the objective. Without one several formulas together have no
// value where it looked; a model without formulas can't come to that, so the solver itself has failed.
void reportNumericError(ENGINESTATE& state) {
  int constraint;
  // The order of the tests matters: constraint holds an answer only after the call has returned 0.
  const bool isKnown = QSgetErrorRowIndex(state.gen.QSMODEL, &constraint) == 0 && constraint >= -1;
  if (!isKnown && state.gen.NNONLIN == 0) return ERRMSH(state, MSG_INTERNAL);
  // The arguments must be in place before ERRMSH is called. Row 0 stands for an unknown place.
  state.errors.ERRARG[1] = isKnown ? ROWORDER(state).row(constraint) : 0;
  state.errors.ERRARG[2] = 0;
  ERRMSH(state, MSG_ARITHMETIC);
}

} // namespace

void RESULTSUMMARY(ENGINESTATE& state) {
  // Level 3 and above silences even the error messages, level 2 keeps the messages but drops the
  // report, and level 1 or less gives both.
  if (state.options.TERSEO >= 3) return;
  bool full = state.options.TERSEO <= 1;
  const bool hasHurdle = state.options.IHURDLE != 0 && state.gen.NINTVARS > 0;
  int status = state.solution.SOLSTATUS;
  // From here on the changed status counts, so such a solve gets the hurdle headline and may get
  // the scenario line too.
  if (status == QS_LOCALINFEAS && hasHurdle) status = QS_INFEASIBLE; // as far as anybody knows
  const char* headline = nullptr;
  switch (status) {
  case QS_OPTIMAL: headline = "  Global optimal solution found."; break;
  case QS_LOCALOPT: headline = "  Local optimal solution found."; break;
  case QS_FEASIBLE:
  case QS_CUTOFF: headline = "  Feasible solution found."; break;
  case QS_INFEASIBLE:
    state.errors.ERRARG[1] = hasHurdle;
    ERRMSH(state, MSG_INFEASIBLE);
    headline =
        hasHurdle ? "  No feasible solution better than the hurdle found." : "  No feasible solution found.";
    break;
  case QS_LOCALINFEAS:
    ERRMSH(state, MSG_LOCALLYINFEASIBLE);
    headline = "  Solution is locally infeasible";
    // With output diverted, the headline goes to the regular output file as well as to the report
    // below.
    if (full && state.io.OUTFILE != state.io.DIVERTFILE) WRITELINE(state, state.io.OUTFILE, headline);
    break;
  case QS_UNBOUNDED:
    ERRMSH(state, MSG_UNBOUNDED);
    headline = "  Model is unbounded";
    break;
  // This case and the next leave the headline null, yet go on to the notes and remarks at the end.
  case QS_NUMERR: reportNumericError(state); break;
  case QS_INFORUNB: ERRMSH(state, MSG_NOSOLUTION); break;
  // An unexpected status ends here, without any report even at full verbosity.
  default: ERRMSH(state, MSG_NOSOLUTION); return;
  }
  // This test has to follow the switch, or level 2 would lose the error messages.
  if (!full) return;

  const bool solved = ISSOLVED(status);
  if (headline) line(state, headline);
  if (solved) {
    if (state.rows.OBJROW >= 1) valueLine(state, " Objective value:              ", OBJECTIVEVALUE(state));
    writeBoundLine(state);
  }
  if (status == QS_INFEASIBLE) writeScenarioLine(state);
  if (solved || status == QS_INFEASIBLE || status == QS_LOCALINFEAS) {
    writeInfeasLine(state);
    writeStepLines(state);
    writeRuntimeLine(state);
  }
  if (status == QS_OPTIMAL || status == QS_LOCALOPT) writeToleranceNote(state);
  // The remaining writers run whatever the status, since they describe the model and its scenarios
  // and check their own conditions.
  writeSampleNote(state);
  writeModelRemarks(state);
  writeExpectedValues(state);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
}
