#include "engine/solver/SOLVER.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/compiler/model_stages.h"
#include "engine/compiler/reader.h"
#include "engine/core/bounds.h"
#include "engine/core/clock.h"
#include "engine/core/fault.h"
#include "engine/core/files.h"
#include "engine/core/kept.h"
#include "engine/core/model_arrays.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/datalinks/database_link.h"
#include "engine/datalinks/workbook_link.h"
#include "engine/executors/named_objects.h"
#include "engine/generator/generation.h"
#include "engine/generator/matrix_order.h"
#include "engine/generator/storage.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/derived_models.h"
#include "engine/interchange/formulation_report.h"
#include "engine/interchange/model_files.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/block_picture.h"
#include "engine/reports/fixed_variable_report.h"
#include "engine/reports/model_statistics.h"
#include "engine/reports/object_view.h"
#include "engine/reports/output_operations.h"
#include "engine/reports/solution_report.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/model_text.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/session/release.h"
#include "engine/session/solver_log.h"
#include "engine/solver/debugger.h"
#include "engine/solver/model_aside.h"
#include "engine/solver/multiple_solutions.h"
#include "engine/solver/result_summary.h"
#include "engine/solver/solution_arrays.h"
#include "engine/solver/solve_routine.h"

namespace {

// Both texts go: the next run has to begin anew, CALC sections included.
void forgetTexts(ENGINESTATE& state) {
  RLSBLK(state, state.text.COMPTEXT);
  RLSBLK(state, state.text.GENTEXT);
  state.text.COMPTEXTLEN = state.text.GENTEXTLEN = 0;
}

// The outermost run: what it borrows or changes is put back on every way out.
class WHOLERUN {
public:
  WHOLERUN(ENGINESTATE& state, bool looking, bool asks)
      : state_(state), clock_(state.host), options_(state.options), parameters_(state.options.APIPARAMS) {
    state.solution.LOOKING = looking;
    state.solution.ASKSNOTHING = !asks;
    state.errors.ONCEMSGCOUNT = 0;
    CLEARSOLVEINTERRUPT(state);
    STATUPD(state.host.GUICONTEXT, STATUS_RUN, 0);
    SETINTBUTTON(1);
    BEGINSOLVERLOG(state);
  }
  ~WHOLERUN() {
    static_cast<USEROPTIONS&>(state_.options) = options_;
    if (state_.options.APIPARAMS != parameters_) forgetTexts(state_); // CALC has to set them again
    state_.options.APIPARAMS = parameters_;

    STATUPD(state_.host.GUICONTEXT, STATUS_RUN, 1);
    SETINTBUTTON(0);
    state_.errors.ONCEMSGCOUNT = 0;
    CLOCKSTOP(state_);
    if (state_.solution.LOOKING) static_cast<RUNCLOCK&>(state_.host) = clock_; // that of the solution
    state_.solution.LOOKING = state_.solution.ASKSNOTHING = false;
    ENDSOLVERLOG(state_);
    const bool closed = CLOSEOPENFILES(state_, 0);
    CLOSEDBLINK(state_);
    if (CLOSEWORKBOOKS(state_) && closed) return;
    state_.solution.WITHHELD = true;
    ERRMSH(state_, MSG_NOTWRITTEN);
  }
  WHOLERUN(const WHOLERUN&) = delete;

private:
  ENGINESTATE& state_;
  const RUNCLOCK clock_;
  const USEROPTIONS options_;
  const std::vector<APIPARAM> parameters_;
};

// The whole solution report, unless there is nothing to report or the user wants no text.
void reportSolution(ENGINESTATE& state) {
  int status = state.solution.SOLSTATUS;
  if (status == QS_NUMERR || status == QS_NONE || status == QS_INFORUNB || state.options.TERSEO != 0) return;
  CLOCKSTOP(state);
  // The summary has said already why an infeasible or unbounded model has no solution.
  bool explained = status == QS_INFEASIBLE || status == QS_LOCALINFEAS || status == QS_UNBOUNDED;
  OUTSOL(state, true, "", "", explained ? QUIET : OFRUN);
}

void solveAndReport(ENGINESTATE& state) {
  SOLVEIT(state);
  if (state.solution.LOOKING) return; // only the values count
  RESULTSUMMARY(state);
  RUNOUTPUTOPS(state);
  reportSolution(state);
}

// One @SOLVE may take TATSLV seconds, but no more than the whole run has left. Unless KILLSC says otherwise,
// the program goes on behind a solve that came to a limit of its own.
void solveSubmodels(ENGINESTATE& state, const RUNREQUEST&) {
  OPTIONSTATE& options = state.options;
  const int whole = options.TIMLIM;
  if (options.TATSLV > 0) {
    const int end = int(std::min(HUGECOUNT + 0.0, std::round(CLOCKGETRUNTIME(state)) + options.TATSLV));
    if (whole <= 0 || end < whole) options.TIMLIM = end;
  }
  solveAndReport(state);
  CLOCKCLEAREND(state); // the report has stopped it
  options.TIMLIM = whole;
  const int latch = state.progress.INTLATCH;
  if (options.KILLSC == 0 && (latch == STOP_ITER || (latch == STOP_TIME && !TIMELIMITREACHED(state))))
    CLEARSOLVEINTERRUPT(state);
}

// Several solutions can be found when every integer variable is 0 or 1 and nothing is nonlinear.
bool wantsKBest(const ENGINESTATE& state) {
  return state.options.KBESTS >= 2 && state.stoch.SPMODE < 0 && state.gen.NNLVARS <= 0 &&
         state.gen.NQNZ <= 0 && state.scalar.NSCALARBIN > 0 &&
         state.scalar.NSCALARBIN == state.scalar.NSCALARINT;
}

void findKBest(ENGINESTATE& state) {
  SOLUTIONSTATE& solution = state.solution;
  bool objective = state.rows.OBJROW != 0;
  int unit = state.io.DIVERTFILE;
  auto usable = [&] {
    return solution.SOLSTATUS == QS_OPTIMAL || (solution.SOLSTATUS == QS_FEASIBLE && !objective);
  };

  state.options.DUALCO = 0;
  SOLVEIT(state);
  while (solution.NEXTBEST < state.options.KBESTS && usable()) {
    RESULTSUMMARY(state);
    PRINTB();
    ++solution.NEXTBEST;
    // The window program lets its user look at each later.
    if (!state.host.GUISESSION || state.io.TRACELEVEL > 0) reportSolution(state);
    SETPANE0LOCK2(state, " Solving for next best " + std::to_string(solution.NEXTBEST) + "...");
    STOREMULTISOL(state);
    CLOCKCLEAREND(state); // the report has stopped it
    if (solution.NEXTBEST < state.options.KBESTS) SOLVEIT(state);
  }
  if (solution.NEXTBEST == 0) {
    RESULTSUMMARY(state);
    return RUNOUTPUTOPS(state);
  }
  const char* cause = nullptr;
  if (solution.NEXTBEST >= state.options.KBESTS)
    cause = "Solution limit reached.";
  else if (objective && solution.SOLSTATUS != QS_OPTIMAL)
    cause = "Solution not globally optimal.";
  else if (!objective && solution.SOLSTATUS != QS_OPTIMAL)
    cause = "No feasible solution found.";
  if (RESTOREMULTISOL(state, 1) != 0) ERRMSH(state, MSG_NOMEMORY);
  RUNOUTPUTOPS(state);
  if (state.options.TERSEO <= 1) {
    if (cause) WRITELINE(state, unit, std::string(" K-Best termination cause: ") + cause);
    WRITEBLANKLINES(state, unit, 1);
    PRINTB();
  }
  SELECTMULTIMIPSOLUTION(state);
  RLSBLK(state, state.text.GENTEXT); // the library's model holds the rows that forbade the others
}

// With FORCEB every variable that generation fixed must respect its bounds and its type.
[[nodiscard]] bool fixedValuesAllowed(ENGINESTATE& state) {
  if (state.options.FORCEB <= 0) return true;
  auto integer = ints(state, state.vars.VARINTFLAG);
  auto value = reals(state, state.vars.VARPOINT);
  const COLUMNORDER columns(state);
  for (int variable = 1; variable <= state.vars.NUMVAR; ++variable) {
    const int column = columns.column(variable);
    if (columns.holds(column)) continue;
    const double x = value[variable];
    const auto [low, high] = VARBOUNDS(state, variable);
    // Data may be negative, unless the model says otherwise.
    const bool free = column >= 0 && low == 0 && high == ENGINEINF;
    bool outside = !free && (x < low - state.options.FLFTOL || x > high + state.options.FLFTOL);
    bool fraction = integer[variable] == 1 && std::fabs(x - std::round(x)) > state.options.ABSINT;
    if (!outside && !fraction) continue;
    state.errors.ERRARG[1] = variable;
    state.errors.ERRVALUE[1] = x;
    state.errors.ERRVALUE[2] = low;
    state.errors.ERRVALUE[3] = high;
    ERRMSH(state, outside ? MSG_OUTOFBOUNDS : MSG_NOTINTEGRAL);
    return false;
  }
  return true;
}

void solveModel(ENGINESTATE& state, const RUNREQUEST&) {
  state.solution.MULTISOLSTORE.clear();
  if (wantsKBest(state))
    findKBest(state);
  else
    solveAndReport(state);
}

template <bool NONLINEAR>
void display(ENGINESTATE& state, const RUNREQUEST&) {
  if (state.gen.NROWS > 0 || state.gen.NVARS > 0)
    FORMULATIONREPORT(state, NONLINEAR);
  else if (!NONLINEAR)
    ERRMSH(state, EMPTYMESSAGE(state));
}

void statistics(ENGINESTATE& state, const RUNREQUEST&) {
  MODELSTATS(state);
}

template <int KIND>
void writeFile(ENGINESTATE& state, const RUNREQUEST& request) {
  WRITEMODELFILE(state, request.file, KIND);
}

void dual(ENGINESTATE& state, const RUNREQUEST& request) {
  DUALMODEL(state, request.replaces);
}

void equivalent(ENGINESTATE& state, const RUNREQUEST& request) {
  DETEQMODEL(state, request.replaces);
}

void scenario(ENGINESTATE& state, const RUNREQUEST& request) {
  SCENARIOMODEL(state, request.scenario, request.replaces);
}

void vectorised(ENGINESTATE& state, const RUNREQUEST&) {
  if (!VECTORIZEDMODEL(state)) ERRMSH(state, MSG_DISREGARDED);
}

void fixedVariables(ENGINESTATE& state, const RUNREQUEST&) {
  FIXEDVARREPORT(state);
}

template <int ORDER>
void picture(ENGINESTATE& state, const RUNREQUEST& request) {
  BLOCKPICTURE(state, ORDER, request.blocks);
}

template <bool WHOLE>
void debug(ENGINESTATE& state, const RUNREQUEST& request) {
  DODEBUG(state, WHOLE, request.submodels);
}

void nothing(ENGINESTATE&, const RUNREQUEST&) {}

// What a mode generates and then does. A new kind of run is a row here and a function.
enum {
  PLAIN = 0,
  SUBMODELS = 1,
  GENERATES = 2,          // the action itself
  REVEALS = 4,            // refused while the model is hidden
  SHOWSROWS = 8 | REVEALS // which are not linearised
};
struct RUN {
  int mode;
  int flags;
  void (*act)(ENGINESTATE& state, const RUNREQUEST& request);
};
const RUN RUNTABLE[] = {
    {RUN_SOLVE, PLAIN, solveModel},
    {RUN_DISPLAY, SHOWSROWS, display<false>},
    {RUN_GENERATE, PLAIN, nothing},
    {RUN_EXPORTMPS, SHOWSROWS, writeFile<FILE_MPS>},
    {RUN_STATISTICS, REVEALS, statistics},
    {RUN_GENERATEONLY, PLAIN, nothing},
    {RUN_PICTURE, SHOWSROWS, picture<0>},
    {RUN_EXPORTMPI, SHOWSROWS, writeFile<FILE_MPI>},
    {RUN_SUBSOLVE, SUBMODELS, solveSubmodels},
    {RUN_SUBDISPLAY, SUBMODELS | SHOWSROWS, display<false>},
    {RUN_SUBPICTURE, SUBMODELS | SHOWSROWS, picture<0>},
    {RUN_SUBEXPORTMPI, SUBMODELS | SHOWSROWS, writeFile<FILE_MPI>},
    {RUN_DUAL, SHOWSROWS, dual},
    {RUN_NOCOMPILE, PLAIN, nothing},
    {RUN_VECTORISED, SHOWSROWS, vectorised},
    {RUN_SUBDETEQ, SUBMODELS | SHOWSROWS, equivalent},
    {RUN_DETEQ, SHOWSROWS, equivalent},
    {RUN_SUBDUAL, SUBMODELS | SHOWSROWS, dual},
    {RUN_SUBEXPORTMPS, SUBMODELS | SHOWSROWS, writeFile<FILE_MPS>},
    {RUN_SCENARIO, SHOWSROWS, scenario},
    {RUN_SUBSCENARIO, SUBMODELS | SHOWSROWS, scenario},
    {RUN_SUBSTATISTICS, SUBMODELS | REVEALS, statistics},
    {RUN_NONLINEARROWS, SHOWSROWS, display<true>},
    {RUN_TRIANGULARPICTURE, SHOWSROWS, picture<ORDER_TRIANGULAR>},
    {RUN_BLOCKPICTURE, SHOWSROWS, picture<ORDER_BLOCKS>},
    {RUN_FIXEDVARIABLES, SHOWSROWS, fixedVariables},
    {RUN_DEBUG, GENERATES, debug<true>},
    {RUN_SUBDEBUG, GENERATES, debug<false>},
};

const RUN* findRun(int mode) {
  for (const RUN& run : RUNTABLE)
    if (run.mode == mode) return &run;
  return nullptr;
}

// A submodel's run begins with its generation: the model's own statements act while it is compiled.
[[nodiscard]] bool runSubmodels(ENGINESTATE& state, const RUN& run, const RUNREQUEST& request) {
  const bool solves = run.mode == RUN_SUBSOLVE;
  (solves ? state.solution.OWNSOLVES : state.solution.OWNDISPLAYS)++;
  const KEPT submodels(state.solution.SUBMODELS, request.submodels);
  if (solves) NOTESOLVE(state);
  if (!GENMODEL(state, int(request.submodels.size()), request.submodels.data())) {
    if (solves) LOSEANSWERS(state);
    const int reason = state.errors.LASTERROR;
    if (solves && (reason == MSG_NOROOT || reason == MSG_CONFLICTINGBOUNDS)) // as a solver would have found
      state.solution.SOLSTATUS = QS_INFEASIBLE;
    return false;
  }
  run.act(state, request);
  return true;
}

// An outline of another model is worse than none.
void showOutline(ENGINESTATE& state, bool wanted) {
  state.output.OBJVWENTRIES.clear();
  if (!wanted) return;
  BUILDOUTLINE(state);
  if (!state.reader.SYNTAXMODE) NEWOUTLINESREADY();
}

[[nodiscard]] bool runModel(ENGINESTATE& state, const RUN& run, const RUNREQUEST& request) {
  SOLUTIONSTATE& solution = state.solution;
  const int terse = state.options.TERSEO;
  bool skipped = false;
  solution.OWNSOLVES = solution.OWNDISPLAYS = solution.ANSWERS = 0;
  solution.WITHHELD = solution.BROKENOFF = false;
  const bool generated = POSTCOMPILESTAGE(state, 0, nullptr, run.mode == RUN_NOCOMPILE, skipped);
  if (!skipped) showOutline(state, generated && request.outline);
  if (!generated) {
    solution.SOLSTATUS = QS_NONE; // whatever CALC has solved before
    if (!solution.LOOKING) RUNCHANGEDOUTPUTS(state, true);
    RLSCOMPANDGEN(state);
    (void)RLSGENMODEL(state); // the next compilation tells
    return false;
  }
  if (state.options.LOWMEM > 0 && run.mode != RUN_DISPLAY && run.mode != RUN_NONLINEARROWS) RLSSCALAR(state);
  if (solution.OWNSOLVES > 0 && !solution.LOOKING) {
    // The model has solved by itself, and what is loaded now belongs to its last submodel.
    RUNCHANGEDOUTPUTS(state, false);
    forgetTexts(state);
    return true;
  }
  if (solution.LOOKING) state.options.TERSEO = terse; // CALC has nothing to say about the report
  if (run.mode != RUN_GENERATEONLY && fixedValuesAllowed(state)) run.act(state, request);
  return true;
}

// Whoever only shows or exports a model that has been solved finds its solution again afterwards.
std::unique_ptr<MODELASIDE> putAside(ENGINESTATE& state, const RUN& kind) {
  if (state.solution.SOLVEDEPTH > 1)
    return kind.mode == RUN_SUBSOLVE || !state.solution.SOLVALID ? nullptr : PUTSUBMODELASIDE(state);
  if (!state.solution.LOOKING || !HOLDSSOLUTION(state)) return nullptr;
  return !(kind.flags & GENERATES) && STANDSGENERATED(state) ? nullptr : PUTMODELASIDE(state);
}

[[nodiscard]] bool perform(ENGINESTATE& state, const RUN& kind, const RUNREQUEST& request) {
  OPTIONSTATE& options = state.options;
  const bool aswritten = (kind.flags & SHOWSROWS) == SHOWSROWS && state.io.TRACELEVEL == 0;
  const KEPT showing(state.solution.SHOWSROWS, aswritten);
  if (state.solution.SOLVEDEPTH == 1) {
    if (state.solution.LOOKING) options.MREGEN = std::min(options.MREGEN, 1);
    if (!state.solution.LOOKING && state.program.RANQUIETLY) forgetTexts(state);
  }
  const std::unique_ptr<MODELASIDE> aside = putAside(state, kind);
  if (kind.flags & SUBMODELS) return runSubmodels(state, kind, request);
  if (!(kind.flags & GENERATES)) return runModel(state, kind, request);
  kind.act(state, request);
  RLSBLK(state, state.text.GENTEXT); // it was generated in a way of its own
  return true;
}

} // namespace

// Option MREGEN may ask for a new generation before every solve, as data outside the model may have changed.
// Whoever only looks at the model can do without.
bool STANDSGENERATED(ENGINESTATE& state) {
  const KEPT regeneration(state.options.MREGEN, std::min(state.options.MREGEN, 1));
  return !NEEDTOGENERATE(state);
}

bool SOLVER(ENGINESTATE& state, const RUNREQUEST& request) {
  const RUN* kind = findRun(request.mode);
  if (!kind) throw ENGINEFAULT("SOLVER mode");
  // A model can run commands on itself, and ALTER can write them into any hidden one.
  if ((kind->flags & REVEALS) && state.text.MODELHIDDEN > 0) {
    ERRMSH(state, MSG_HIDDEN);
    return false;
  }
  if (!REPACKVARARRAYS(state, 0)) {
    ERRMSH(state, MSG_NOMEMORY);
    return false;
  }
  for (int submodel : request.submodels)
    if (submodel < 1 || submodel > state.program.SUBMODELCOUNT) throw ENGINEFAULT("SOLVER submodel");

  SOLUTIONSTATE& solution = state.solution;
  std::optional<WHOLERUN> whole;
  if (solution.SOLVEDEPTH == 0) whole.emplace(state, kind->mode != RUN_SOLVE, request.asks);
  if (request.clock)
    CLOCKSTART(state);
  else
    CLOCKCLEAREND(state);
  const KEPT nested(solution.SOLVEDEPTH, solution.SOLVEDEPTH + 1);
  solution.NEXTBEST = 0;
  if (!CHKMODELTEXT(state, true)) return false;
  CLRSTS(0);

  const bool done = perform(state, *kind, request);
  SLIDEVECTORS(state);
  STSMEM(-state.memory.MEMFREE, state.memory.MEMTOTAL);
  DISPLAYSTATUSBAR(state.options.STABAR);
  STATUPD(state.host.GUICONTEXT, -STATUS_MODELCLASS, state.gen.MODELCLASS);
  return done;
}

void ENDRUN(ENGINESTATE& state) {
  int terse = state.options.TERSEO;
  state.options.TERSEO = 0;
  RESULTSUMMARY(state);
  reportSolution(state);
  RUNOUTPUTOPS(state);
  PRINTB();
  state.options.TERSEO = terse;
}
