/*
 * Translates the engine's options into the solver library's parameters, for the model, its
 * environment or both. Each setter passes its return code to one check, which reports the first
 * refusal and lets the remaining parameters be set all the same. Some settings depend on the
 * generated model, such as its class and its counts of nonlinear and integer variables, so those
 * must be known by then. The results for starts and linearisation are also written back to the
 * state. Limits of time and steps are set apart from the rest, so that they can be renewed for the
 * debugger.
 */
#include "engine/generator/solver_parameters.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/threads.h"
#include "engine/messages/errmsh.h"
#include "engine/session/persa_adapters.h"

// Only a positive code counts, and only while flag is 0. Setting flag to -1 keeps a series of
// calls to one message, whatever fails after it.
void CHKAPIERR(ENGINESTATE& state, int code, int& flag) {
  if (code <= 0 || flag != 0) return;
  state.errors.ERRARG[1] = code;
  ERRMSH(state, MSG_LIBRARY);
  flag = -1;
}

namespace {
// Sets parameters one after another and reports the first one that is refused.
class PARAMETERS {
public:
  PARAMETERS(ENGINESTATE& state) : state_(state) {}

  // The type of the value picks the library's call: int goes to the integer setter, double to the
  // one for real numbers. Changing an argument's type therefore changes the call that is made.
  void model(int id, int value) { check(QSsetModelIntParameter(state_.gen.QSMODEL, id, value)); }
  void model(int id, double value) { check(QSsetModelDouParameter(state_.gen.QSMODEL, id, value)); }
  void environment(int id, int value) { check(QSsetEnvIntParameter(state_.gen.QSENV, id, value)); }
  void environment(int id, double value) { check(QSsetEnvDouParameter(state_.gen.QSENV, id, value)); }
  void stochastic(int id, int value) { check(QSsetModelStocIntParameter(state_.gen.QSMODEL, id, value)); }
  void stochastic(int id, double value) { check(QSsetModelStocDouParameter(state_.gen.QSMODEL, id, value)); }
  template <class T>
  void both(int id, T value) { // models made from the environment later start with the same
    environment(id, value);
    model(id, value);
  }

private:
  void check(int code) { CHKAPIERR(state_, code, flag_); }
  ENGINESTATE& state_;
  // Lives as long as the object, so a refusal in SETSTOCPARAMS, which makes its own, is counted
  // apart from those in SETSOLVERPARAMS.
  int flag_ = 0;
};

int multiStarts(const ENGINESTATE& state) {
  const OPTIONSTATE& option = state.options;
  if (state.gen.NNLVARS <= 0) return 1;
  // An explicit MULTIS goes before the choice by size. Without one, and with NSLPSV 0, 5 rows and
  // 7 variables make 12 and get 5 starts; one more variable brings that down to 1.
  if (option.MULTIS != 0) return option.MULTIS;
  if (option.NSLPSV != 0) return 0;
  return state.gen.NROWS + state.gen.NVARS > 12 ? 1 : 5;
}

int libraryThreads(const ENGINESTATE& state) {
  int threads = GETNUMTHREADS(state), mode = state.options.MTMODE;
  bool continuous = state.gen.NINTVARS <= 0 && state.gen.NNLVARS <= 0;
  if (continuous && state.options.LCORES >= 2) return 1; // the engine runs several linear solvers itself
  // Mode 0 means one thread for every model, mode 2 only for linear ones. Otherwise the library
  // gets as many as the engine has.
  return mode == 0 || (mode == 2 && state.gen.MODELCLASS == MODEL_LINEAR) ? 1 : threads;
}

int cutMask(const OPTIONSTATE& option) {
  using namespace persa;
  // Each option multiplies its constant, so 0 leaves a kind out and 1 adds it. CUT_RESERVED is in
  // the sum whatever the options say.
  return CUT_RESERVED + CUT_CLIQUES * option.GUBCTS + CUT_FLOWS * option.FLWCTS + CUT_LIFTED * option.LFTCTS +
         CUT_LOCATIONS * option.PLOCTS + CUT_DISAGGREGATED * option.DISCTS + CUT_KNAPSACKS * option.KNPCTS +
         CUT_LATTICES * option.LATCTS + CUT_GOMORY * option.GOMCTS + CUT_ROUNDED * option.COFCTS +
         CUT_DIVISORS * option.GCDCTS + CUT_OBJECTIVE * option.OBJCTS + CUT_BASES * option.BASCTS;
}
} // namespace

void SETSOLVERPARAMS(ENGINESTATE& state) {
  using namespace persa;
  const OPTIONSTATE& option = state.options;
  const GENERATEDSTATE& gen = state.gen;
  state.errors.MSGBUF = "QSsetParameter";
  PARAMETERS set(state);

  // Tolerances and limits
  set.both(PAR_FEASTOL, option.FLFTOL);
  set.both(PAR_OPTTOL, option.LOPTOL);
  set.both(PAR_NLPFEASTOL, option.FNFTOL);
  set.both(PAR_NLPOPTTOL, option.NOPTOL);
  set.both(PAR_INTTOL, option.ABSINT);
  set.both(PAR_RELINTTOL, option.RELINT);
  set.both(PAR_ABSGAP, option.IPTOLA);
  set.both(PAR_RELGAP, option.IPTOLR);
  set.both(PAR_GOPOPTTOL, option.GLBOPT);
  set.both(PAR_GOPBOXTOL, option.GLBDLT);
  SETSTOCPARAMS(state, 0);

  // Linear models
  set.both(PAR_SCALING, option.SCALEM);
  set.both(PAR_PRESOLVE, option.REDUCE == 0 ? 0 : 126);
  set.both(PAR_PRIMALPRICING, option.PRIMPR == 1 ? 1 : option.PRIMPR == 2 ? 0 : -1);
  set.both(PAR_DUALPRICING, option.DUALPR >= 1 && option.DUALPR <= 4 ? option.DUALPR - 1 : -1);
  set.both(PAR_REFACTOR, option.REFRAQ == 0 ? 200 : option.REFRAQ);
  set.both(PAR_CROSSOVER, option.BCROSS);
  set.model(PAR_DECOMPOSE, option.DECOMP == 1 ? 2 : 1);
  auto method = [](int choice) { return choice >= 1 && choice <= 3 ? choice : 0; };
  set.both(PAR_IISMETHOD, method(option.DBGCLD));
  set.both(PAR_IUSMETHOD, method(option.DBGWRM));

  // Integer models
  bool quadratic = isQuadratic(gen.MODELCLASS);
  int cuts = cutMask(option);
  if (option.IHURDLE == 0)
    set.model(PAR_USEHURDLE, 0);
  else
    set.model(PAR_HURDLE, option.HURDLE);
  set.both(PAR_HEURISTICS, option.HEURIS);
  set.both(PAR_NODECHOICE, option.NODESL >= 1 && option.NODESL <= 6 ? option.NODESL : 4);
  // Level 2 gives 64 - 2 = 62, level 3 gives 126 and level 6 gives 1022, the same as level 0.
  // Level 1 gives 0.
  set.both(PAR_PROBING, option.PRBLVL == 0 ? 1022 : option.PRBLVL == 1 ? 0 : (1 << (option.PRBLVL + 4)) - 2);
  set.both(PAR_CUTNODES, option.CUTAPP == 2 ? 10 : option.CUTAPP);
  set.both(PAR_BRANCHING, option.BRANDR);
  set.both(PAR_BINARIESFIRST, option.BRANPR == 0 ? 0 : 4);
  set.both(PAR_STRONGBRANCH, option.STRONG);
  set.both(PAR_WARMMETHOD, quadratic ? 3 : option.REOPTB);
  set.both(PAR_COLDMETHOD, option.REOPTX);
  set.both(PAR_ROOTCUTPASSES, option.MAXCTP);
  set.model(PAR_TREECUTPASSES, option.MAXCTR);
  set.both(PAR_ROOTCUTS, cuts);
  // Takes out just what cutMask put in for BASCTS, so the sum stays right when that option is 0.
  set.both(PAR_TREECUTS, cuts - CUT_BASES * option.BASCTS);
  set.both(PAR_BIGM, option.BIGMVL);
  set.both(PAR_BLOCKMETHOD, option.BNPBLK == -1 ? 4 : option.BNPBLK == 1 ? 5 : option.BNPHEU);

  // Nonlinear models
  constexpr int DIFFERENCES[] = {2, 2, 1, 0, 0}, DERIVATIVES[] = {0, 0, 0, 3, 1};
  // The clamp keeps the index within both tables. DERCMP 3, for example, sets 0 for the
  // differences and 3 for the derivatives.
  int derivatives = std::clamp(option.DERCMP, 0, 4);
  // Has to come before PAR_STARTS is set: option refers to this same object and reads the new
  // number there.
  state.options.MULTISTARTS = multiStarts(state);
  set.both(PAR_USEGLOBAL, option.GLOBAL);
  set.both(PAR_DIFFERENCES, DIFFERENCES[derivatives]);
  set.both(PAR_DERIVATIVES, DERIVATIVES[derivatives]);
  set.both(PAR_STARTS, option.MULTISTARTS);
  set.model(PAR_QUADRATICS, option.USEQPR);
  state.gen.LINEARISATION = option.GLOBAL == 1 || state.stoch.SPMODE > 0 ? 1 : option.LNRISE;
  // With SHOWSROWS set, a LINEARISATION of 3 leaves this false and the library gets 1 instead of
  // 3. Values up to 1 are passed as they are.
  state.gen.LINEARISED = !state.solution.SHOWSROWS && state.gen.LINEARISATION > 1;
  set.model(PAR_LINEARISE,
            state.gen.LINEARISED ? state.gen.LINEARISATION : std::min(state.gen.LINEARISATION, 1));
  set.model(PAR_LINEARBIGM, option.LNBIGM);
  set.model(PAR_LINEARDELTA, option.LNDLTA);
  set.both(PAR_NLPSOLVER, option.NSLPSV == 0 ? 9 : 8);
  constexpr int BOXTERMS[] = {0, 2, 6, 18};
  set.both(PAR_BOXBOUND, option.GLBVBD);
  set.both(PAR_BOXBOUNDUSE, option.GLBUBD);
  set.both(PAR_BOXSPLITTING, option.GLBBRN);
  set.both(PAR_BOXORDER, option.GLBBXS);
  set.both(PAR_BOXTERMS, BOXTERMS[std::clamp(option.GLBREF, 0, 3)]);

  // Stochastic models
  if (state.stoch.SPMODE >= 0) {
    set.stochastic(PAR_SAMPLESIZE, option.SPSMSZ);
    set.stochastic(PAR_SAMPLECONTINUOUS, option.SPSCON);
    set.stochastic(PAR_SAMPLESEED, option.SPSEED);
    set.stochastic(PAR_STOCMETHOD, option.SPMTHD - 1);
    set.stochastic(PAR_EXPECTEDVALUES, option.SPEXPV);
    set.stochastic(PAR_MAXSCENARIOS, option.SPMAXS);
  }
  set.stochastic(PAR_STOCBIGM, option.SPBIGM);
  set.both(PAR_THREADS, libraryThreads(state));

  // The library only keeps these, and writes them into parameter files.
  bool reproducible = option.REPROD > 0;
  // With REPROD above 0, TIM2RL and, further down, HUMNTM are ignored and 0 is passed for them.
  set.both(PAR_RELGAPTIME, reproducible ? 0 : option.TIM2RL);
  set.both(5409, GETNUMTHREADS(state) != 1 && option.MTMODE != 2 ? 1 : 0);
  set.both(2550, 1);
  set.model(1034, 0);
  set.both(5317, option.CUTAPP == 2 ? 5 : 0);
  set.both(2509, option.NSTEEP);
  set.both(2508, option.NCRASH);
  set.both(2510, option.NSLPDR);
  set.both(2511, option.SELCON);
  set.both(5311, option.RCTLIM);
  set.model(5334, reproducible ? 0 : option.HUMNTM);
  set.both(2524, option.LCRASH);
  set.both(1256, 1 - option.BCROSS);
  set.both(2526, option.SECORD);
  if (state.io.TRACELEVEL > 0) set.model(6619, 7);
  if (state.stoch.SPMODE >= 0) set.stochastic(6632, option.SPMTHD == 2 || option.SPMTHD == 4 ? 1 : 0);
  set.both(1049, option.MTMODE);
  set.model(5369, reproducible ? 2 : option.HEUCUT);
  set.both(5383, reproducible ? 0.0 : -1.0);
  set.model(5397, reproducible ? 2 : 0);
  set.both(2545, reproducible ? 400 : -1);
}

void SETSTOCPARAMS(ENGINESTATE& state, int mode) {
  using namespace persa;
  constexpr int NONE = -1;
  bool debugging = (mode & 1) != 0;
  int steps = state.options.ITRLIM != 0 ? state.options.ITRLIM : NONE;
  int seconds = NONE;
  // Time already used is taken off: with a limit of 60 and 45.7 seconds gone, 15 are left. The
  // floor of 1 matters once the limit is used up, as the difference could otherwise come to -1,
  // which is NONE.
  if (state.options.TIMLIM > 0) seconds = std::max(1, state.options.TIMLIM - int(CLOCKGETRUNTIME(state)));
  // For the debugger the ordinary limits are lifted, and the user's go to the IIS parameters at
  // the end instead.
  int solvesteps = debugging ? NONE : steps, solveseconds = debugging ? NONE : seconds;

  PARAMETERS set(state);
  set.model(PAR_ITERLIMIT, solvesteps);
  set.model(PAR_MIPITERLIMIT, double(solvesteps));
  // No limit is HUGECOUNT here and not -1, and the debugger's mode doesn't lift a given one.
  set.model(3166, steps == NONE ? HUGECOUNT : steps);
  set.model(PAR_NLPITERLIMIT, solvesteps);
  set.stochastic(PAR_STOCITERLIMIT, solvesteps);
  set.both(PAR_MIPTIMELIMIT, solveseconds);
  set.both(PAR_TIMELIMIT, solveseconds);
  set.both(PAR_GOPTIMELIMIT, solveseconds);
  set.stochastic(PAR_STOCTIMELIMIT, double(solveseconds));
  if (!debugging) return;
  constexpr int LONGENOUGH = 30; // seconds for an explanation, unless the user wants others
  set.model(PAR_IISITERLIMIT, double(steps));
  set.environment(PAR_IISTIMELIMIT, seconds == NONE ? LONGENOUGH : seconds);
}
