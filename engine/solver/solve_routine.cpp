#include "engine/solver/solve_routine.h"

#include <algorithm>
#include <string>

#include "engine/compiler/reader.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/generator/solver_hints.h"
#include "engine/generator/solver_parameters.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/api_parameters.h"
#include "engine/session/data_prompts.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/solver_callbacks.h"
#include "engine/solver/concurrent_solve.h"
#include "engine/solver/scaling_check.h"
#include "engine/solver/solution_arrays.h"
#include "engine/solver/stochastic_solve.h"

namespace {

void reportFailure(ENGINESTATE& state, std::string_view function, int code) {
  NOTELIBFAILURE(state, function, code);
  ERRMSH(state, MSG_LIBRARY);
}

// The kind of solver for the model's shape and the options.
int chooseSolver(ENGINESTATE& state) {
  const OPTIONSTATE& options = state.options;
  const bool stochastic = state.stoch.SPMODE >= 0;
  // Chance constraints need integer variables.
  bool integer = state.gen.NINTVARS > 0 || state.stoch.SPMODE == 0, nonlinear = state.gen.NNONLIN > 0;
  if (nonlinear && options.GLOBAL >= 1) return KIND_GLOBAL;
  if (nonlinear && options.MULTIS >= 2) {
    if (options.NSLPSV != 1) return integer ? KIND_INTEGER : KIND_MULTI;
    ERRMSH(state, MSG_MULTISTARTOFF);
  }
  if (integer) return options.BNPBLK != 0 && !nonlinear && !stochastic ? KIND_BNP : KIND_INTEGER;
  // Small nonlinear models are solved from several starting points, unless they are quadratic or
  // semidefinite.
  bool small = state.gen.NVARS < 6 && state.gen.NQNZ == 0 && state.vars.NPOSD == 0;
  return nonlinear && options.MULTIS == 0 && small ? KIND_MULTI : KIND_CONTINUOUS;
}

// Copies of the model for a look from outside.
void writeDebugFiles(ENGINESTATE& state) {
  int model = state.gen.QSMODEL;
  auto written = [&](const char* function, int code) {
    if (code != 0 && code != persa::ERR_FORMAT) reportFailure(state, function, code);
  };
  if (state.io.TRACELEVEL >= 1) {
    written("QSwriteMPSFile", QSwriteMPSFile(model, "TALMO.MPS", 1));
    written("QSwritePERSAFile", QSwritePERSAFile(model, "TALMO.PTX"));
    written("QSwriteMPIFile", QSwriteMPIFile(model, "TALMO.MPI"));
    written("QSwriteModelParameter", QSwriteModelParameter(model, "TALMO.PAR"));
    if (state.stoch.SPMODE >= 0)
      written("QSwriteSMPIFile", QSwriteSMPIFile(model, "SPMPS.CORE", "SPMPS.TIME", "SPMPS.STOC"));
  }
  if (state.host.PARAMFILEON)
    written("QSwriteModelParameter", QSwriteModelParameter(model, state.host.PARAMFILENAME.c_str()));
}

[[nodiscard]] bool loadHints(ENGINESTATE& state) {
  FAILURE failure;
  if (state.solution.SOLVERKIND == KIND_BNP && state.options.BNPBLK == -1) failure = LOADNAMES(state, 0);
  if (state.solution.SOLVERKIND == KIND_BNP && state.options.BNPBLK == 1) failure = LOADBLOCKSTRUCTURE(state);
  if (failure != 0) {
    ERRMSH(state, failure);
    return false;
  }
  if (!PROMPTVALUES(state, PROMPT_START)) return false;
  SETSOLVERPARAMS(state);
  READAPIPARAMS(state, false); // what is refused was told when the model was generated
  LOADSTARTPOINT(state);
  return true;
}

// Runs the library's solver that fits the model and names the function for a report.
[[nodiscard]] int dispatch(ENGINESTATE& state, const char*& function) {
  int model = state.gen.QSMODEL, kind = state.solution.SOLVERKIND, status;
  state.solution.CONVEXFLAG = false;
  if (state.options.XSOLVE >= 1) return function = "QSNOSOLVE", 0;
  if (state.stoch.SPMODE >= 0) return SOLVESTOCHASTIC(state, function);
  if (state.solution.NEXTBEST > 0)
    return function = "QSgetNextBestMIPSol", QSgetNextBestMIPSol(model, &status);
  if (kind == KIND_GLOBAL) return function = "QSsolveGOP", QSsolveGOP(model, &status);
  if (isQuadratic(state.gen.MODELCLASS)) return function = "QSoptimizeQP", QSoptimizeQP(model, &status);
  if (kind == KIND_BNP)
    return function = "QSsolveMIPBNP", QSsolveMipBnp(model, state.options.BNPBLK, nullptr, &status);
  if (state.gen.NINTVARS > 0) return function = "QSsolveMIP", QSsolveMIP(model, &status);
  function = "QSoptimize";
  if (state.options.LCORES >= 2 && state.gen.NNONLIN == 0) return CONCURRENTSOLVE(state);
  return QSoptimize(model, state.gen.NNONLIN > 0 ? 0 : state.options.SOLVEL, &status);
}

// Solves, reports what went wrong, and tells whether there is a result to read.
[[nodiscard]] bool solve(ENGINESTATE& state) {
  const char* function = "";
  int code = dispatch(state, function);
  if (code == SOLVEREFUSED) return false;

  SETSTATUSCLASS(state, code);
  int latch = POLLINTERRUPT(state);
  if (latch != 0) {
    ERRMSH(state, STOPMESSAGE(latch));
  } else if (code == persa::ERR_NOTCONVEX || code == persa::ERR_NOTGLOBAL) {
    ERRMSH(state, code == persa::ERR_NOTCONVEX ? MSG_NOTCONVEX : MSG_GLOBALUNSUPPORTED);
    return false;
  } else if (code != 0) {
    reportFailure(state, function, code);
    // What was found before memory ran out stays.
    if (code != persa::ERR_MEMORY || GETMODELSTATUS(state) != 0) return false;
    if (state.solution.SOLSTATUS != QS_FEASIBLE) {
      state.solution.SOLSTATUS = state.progress.PROGSTATUS = QS_NONE; // not that there is none
      return false;
    }
  }
  if ((code = GETMODELCLASS(state)) != 0) {
    ERRMSH(state, MSG_LIBRARY);
    return false;
  }
  if (state.solution.SOLVERKIND == KIND_BNP && state.options.BNPBLK > 1) {
    int blocks;
    if (QSgetBlockStructure(state.gen.QSMODEL, &blocks, nullptr, nullptr, nullptr) != 0 || blocks < 2) {
      state.errors.ERRARG[1] = state.options.BNPBLK;
      ERRMSH(state, MSG_NOBLOCKS);
    }
  }
  return true;
}

void readBack(ENGINESTATE& state) {
  GETSOLVERRESULTS(state);
  SOLUTIONSTATE& solution = state.solution;
  if (state.stoch.SPMODE >= 0)
    STORESCENARIOSOLUTIONS(state);
  else if (!READSOLUTION(state))
    return;
  if (state.gen.NINTVARS == 0 && state.options.DUALCO == 2 && ISSOLVED(solution.SOLSTATUS) &&
      state.stoch.SPMODE < 0)
    if (const FAILURE failure = GETRANGES(state)) ERRMSH(state, failure);
  // The text that the solution belongs to, so that a later report can tell when it is out of date.
  state.text.SAVEDTEXT = modelTextHash(state);
}

void solveLoadedModel(ENGINESTATE& state) {
  SOLUTIONSTATE& solution = state.solution;
  solution.SOLVERKIND = chooseSolver(state);
  CLRSTAT(0);
  if (INTERRUPTED(state)) return;
  const bool equivalent = state.stoch.SPMODE >= 0 && showsProgress(state.host.HOSTMODE);
  QSBPOST(state, 1, equivalent ? " Generating deterministic equivalent ..." : " Solving ...");
  if (!loadHints(state)) return;
  CHECKSCALING(state);
  writeDebugFiles(state);
  int model = state.gen.QSMODEL;
  int code = QSsetCallback(model, PROGRESSCALLBACK, &state);
  if (code == 0) code = QSsetMIPCallback(model, STORENEWSOLUTION, &state);
  if (code == 0) code = QSsetGOPCallback(model, STORENEWSOLUTION, &state);
  if (code != 0) {
    reportFailure(state, "QSsetCallback", code);
    return;
  }
  bool result = solve(state);
  if (result) {
    const int latch = state.progress.INTLATCH;
    {
      const AFTERSOLVE reading(state);
      readBack(state);
    }
    // Whoever was stopped can't tell that there is no solution, or that it can't be computed.
    if (latch != 0 && (solution.SOLSTATUS == QS_LOCALINFEAS || solution.SOLSTATUS == QS_NUMERR))
      solution.SOLSTATUS = state.progress.PROGSTATUS = QS_NONE;
  }
  LIBSURE("QSsetCallback",
          QSsetCallback(state.gen.QSMODEL, nullptr, nullptr)); // it may be another one by now
}

} // namespace

void SOLVEIT(ENGINESTATE& state) {
  SOLUTIONSTATE& solution = state.solution;
  RESETSOLVERSTATUS(state);
  state.progress.SOLVESTOP = false;
  solution.SOLVALID = solution.DUALSVALID = false;
  solution.SOLSTATUS = QS_NONE;
  if (state.gen.NVARS == 0 && state.gen.NROWS == 0) {
    if (state.stoch.SPMODE >= 1) return; // there is nothing to decide before or after
    // Everything is fixed: the model is its own solution.
    solution.SOLVALID = solution.DUALSVALID = true;
    solution.SOLVERKIND = KIND_CONTINUOUS;
    state.progress.EXTSTEPS = 0;
    state.text.SAVEDTEXT = modelTextHash(state);
    CLRSTS(1);
    GETSOLVERRESULTS(state);
    UPDATESTATUSWINDOW(state, true);
    NOTEANSWERS(state);
    return;
  }
  solveLoadedModel(state);
  UPDATESTATUSWINDOW(state, true);
  NOTEANSWERS(state);
  SETPANE0LOCK2(state, "");
  QSBREMV();
  STSMEM(-state.memory.MEMFREE, state.memory.MEMTOTAL);
}
