#include "engine/solver/debugger.h"

#include "engine/compiler/compiler.h"
#include "engine/core/kept.h"
#include "engine/core/model_arrays.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/generator/generation.h"
#include "engine/generator/solver_hints.h"
#include "engine/generator/solver_parameters.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/fault_report.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/model_text.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/release.h"
#include "engine/session/solver_callbacks.h"
#include "engine/solver/solve_routine.h"

namespace {

constexpr int TOLD = -1; // in place of a message: there is none, or the user has it

class DEBUGGER {
public:
  DEBUGGER(ENGINESTATE& state, const std::vector<int>& submodels) : state(state), submodels(submodels) {}

  void run(bool wholemodel) {
    KEPT substitution(state.options.SUBOUT, state.options.SUBOUT);
    KEPT linearisation(state.options.LNRISE, 1); // the rows are shown as they were written
    int message = generate(wholemodel) ? explain() : int{MSG_UNDEFINEDSOLUTION};
    if (message == TOLD && missesFixedVariables()) message = explainWithEquations();
    if (message != TOLD) return ERRMSH(state, message);
    if (fault.found()) FAULTREPORT(state, fault);
  }

private:
  [[nodiscard]] bool regenerate(int substitution) {
    state.options.SUBOUT = substitution;
    return GENMODEL(state, int(submodels.size()), submodels.data());
  }

  // Without integers, too.
  bool isLinear() const { return state.gen.MODELCLASS == MODEL_LINEAR && state.stoch.SPMODE < 0; }

  [[nodiscard]] bool generate(bool wholemodel) {
    const int substitution = state.options.SUBOUT;
    int& solves = state.solution.OWNSOLVES;
    solves = wholemodel ? 0 : solves + 1;
    bool done = !wholemodel || COMPILE(state);
    // What is loaded after a program that solves by itself is the last submodel of it.
    ownsolves = wholemodel && solves > 0;
    if (done && !ownsolves) {
      // An equation that generation can't solve is a row like others for the search.
      KEPT awaited(state.errors.AWAITED, substitution > 0 ? int{MSG_NOROOT} : -1);
      done = regenerate(substitution) || (substitution > 0 && state.errors.AWAITED == -1 && regenerate(0));
      // The rows that fix variables belong to the explanation, too.
      if (done && state.options.SUBOUT > 0 && state.gen.NFIXED > 0 && isLinear())
        done = regenerate(0) && (isLinear() || regenerate(substitution));
    }
    if (!done && wholemodel) { // else the program goes on that has called for it
      RLSCOMPANDGEN(state);
      (void)RLSGENMODEL(state); // the next compilation tells
    }
    return done;
  }

  // A row may be broken by a variable that another row had fixed before the solver saw the model.
  bool missesFixedVariables() {
    if (fault.unbounded || ownsolves || stopped || state.options.SUBOUT < 1) return false;
    const ROWORDER rows(state);
    auto fixed = ints(state, state.rows.HROWVARSTART);
    for (int constraint : fault.constraints) {
      const int row = rows.row(constraint); // the library has rows of its own behind the model's
      if (row <= state.rows.NUMCON && fixed[row + 1] > fixed[row]) return true;
    }
    return false;
  }

  [[nodiscard]] int explainWithEquations() {
    const int substitution = state.options.SUBOUT;
    if (!regenerate(0)) return TOLD;
    if (explain() == TOLD && (fault.found() || stopped)) return TOLD;
    return regenerate(substitution) ? explain() : int{TOLD};
  }

  // Solves without a word, then looks for the fault. Answers why there is none to be shown.
  [[nodiscard]] int explain() {
    fault = {};
    if (state.gen.NROWS == 0 && state.gen.NVARS == 0) return MSG_NOFAULT;
    if (state.gen.QSMODEL == 0) return MSG_UNDEFINEDSOLUTION;
    // Without its objective an infeasible linear model shows sooner what it is.
    if (isLinear()) {
      RESETSOLVERSTATUS(state);
      if (!search()) return MSG_LIBRARY;
      if (fault.found() || stopped) return shown();
    }
    {
      KEPT quiet(state.options.TERSEO, 3);
      KEPT alone(state.options.LCORES, 1);
      SOLVEIT(state);
    }
    if (const int latch = state.progress.INTLATCH) return STOPMESSAGE(latch); // the solve was silent
    const int status = state.solution.SOLSTATUS;
    fault.unbounded = status == QS_UNBOUNDED;
    if (status == QS_INFORUNB) return MSG_NOSOLUTION; // which of them nobody knows
    if (!fault.unbounded && status != QS_INFEASIBLE && status != QS_LOCALINFEAS) return MSG_NOFAULT;
    if (state.stoch.SPMODE >= 0) return MSG_STOCHASTICDEBUG;
    if (!search()) return MSG_LIBRARY;
    return fault.found() || stopped ? shown() : int{MSG_FEASIBLE};
  }

  // False: the library has failed.
  [[nodiscard]] bool search() {
    state.solution.SOLVERKIND = KIND_DEBUG;
    SETSTOCPARAMS(state, 1);
    if (state.io.TRACELEVEL > 1 &&
        LIBFAILED(state, "QSwriteModelParameter", QSwriteModelParameter(state.gen.QSMODEL, "TALMO.PAR")))
      return false;
    QSBPOST(state, 1, " Debugging ...");
    LIBSURE("QSsetCallback", QSsetCallback(state.gen.QSMODEL, PROGRESSCALLBACK, &state));
    const bool done = fault.unbounded ? searchUnbounded() : searchInfeasible();
    LIBSURE("QSsetCallback", QSsetCallback(state.gen.QSMODEL, nullptr, nullptr));
    QSBREMV();
    SETPANE0LOCK2(state, "");
    return done;
  }

  int shown() {
    GETSOLVERRESULTS(state);
    UPDATESTATUSWINDOW(state, true);
    if (stopped) ERRMSH(state, MSG_DEBUGINTERRUPTED);
    return TOLD;
  }

  // A search that was stopped has something to show all the same.
  [[nodiscard]] bool searched(const char* function, int code) {
    stopped = code == persa::ERR_ITERLIMIT || code == persa::ERR_TIMELIMIT || code == persa::ERR_STOPPED;
    if (stopped) SETSTATUSCLASS(state, code);
    return stopped || !LIBFAILED(state, function, code);
  }

  [[nodiscard]] bool searchInfeasible() {
    const int model = state.gen.QSMODEL;
    if (!searched("QSfindIIS", QSfindIIS(model, state.options.DBGLVL))) return false;
    int constraints = 0, bounds = 0;
    if (LIBFAILED(state, "QSgetIIS",
                  QSgetIIS(model, &fault.sufficientconstraints, &constraints, nullptr,
                           &fault.sufficientcolumns, &bounds, nullptr, nullptr)))
      return false;
    fault.constraints.resize(constraints);
    fault.columns.resize(bounds);
    fault.sides.resize(bounds);
    return !LIBFAILED(state, "QSgetIIS",
                      QSgetIIS(model, nullptr, nullptr, fault.constraints.data(), nullptr, nullptr,
                               fault.columns.data(), fault.sides.data()));
  }

  [[nodiscard]] bool searchUnbounded() {
    const int model = state.gen.QSMODEL;
    if (!searched("QSfindIUS", QSfindIUS(model, state.options.DBGLVL))) return false;
    int columns = 0;
    if (LIBFAILED(state, "QSgetIUS", QSgetIUS(model, &fault.sufficientcolumns, &columns, nullptr)))
      return false;
    fault.columns.resize(columns);
    return !LIBFAILED(state, "QSgetIUS", QSgetIUS(model, nullptr, nullptr, fault.columns.data()));
  }

  ENGINESTATE& state;
  const std::vector<int>& submodels;
  MODELFAULT fault;
  bool ownsolves = false, stopped = false;
};

} // namespace

void DODEBUG(ENGINESTATE& state, bool wholemodel, const std::vector<int>& submodels) {
  DEBUGGER(state, submodels).run(wholemodel);
}
