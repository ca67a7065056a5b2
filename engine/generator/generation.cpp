/*
 * Turns a compiled model into one that is loaded in the solver library. POSTCOMPILESTAGE decides
 * whether the text has to be compiled and generated at all; GENMODEL runs one GENERATION. That
 * clears what the last one left, resolves the sets and resets the variables, has STRUCK_P analyse
 * the rows, and passes its status to finish, which trims the row storage and loads the model. All
 * steps work on the one ENGINESTATE and build on what the step before has left there, so their
 * order matters.
 */
#include "engine/generator/generation.h"

#include <algorithm>
#include <cmath>

#include "engine/compiler/compiler.h"
#include "engine/compiler/model_stages.h"
#include "engine/core/clock.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/threads.h"
#include "engine/executors/code_listing.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_listing.h"
#include "engine/generator/ZNEWFILE_P.h"
#include "engine/generator/fixed_variables.h"
#include "engine/generator/model_loading.h"
#include "engine/generator/name_clash.h"
#include "engine/generator/solver_parameters.h"
#include "engine/generator/storage.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/TALMOF05.h"
#include "engine/scalarisation/linear_program.h"
#include "engine/scalarisation/scalar_dump.h"
#include "engine/scalarisation/semidefinite_rows.h"
#include "engine/session/api_parameters.h"
#include "engine/session/data_prompts.h"
#include "engine/session/environment.h"
#include "engine/session/generation_options.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/solver_callbacks.h"
#include "engine/session/trace.h"
#include "platform/numerics/parallel.h"

namespace {

class GENERATION {
public:
  GENERATION(ENGINESTATE& state) : state(state) {}
  ~GENERATION() { // however it ends
    QSBREMV();
    WINDOZ(state.host.GUICONTEXT);
    state.progress.INTLATCH = 0;
    state.errors.ERRSEEN = false;
  }

  [[nodiscard]] bool run(int nsub, const int list[]) {
    // STRUCK_P runs only if prepare has succeeded, and its status is judged in finish.
    return prepare(nsub, list) && finish(STRUCK_P(state, nsub, list));
  }

private:
  // Always false, so that a step can report and give up in one statement.
  bool fail(int message) {
    ERRMSH(state, message);
    return false;
  }
  [[nodiscard]] bool prepare(int nsub, const int list[]);
  [[nodiscard]] bool newModel();
  void listMatrices(int nsub, const int list[]);
  [[nodiscard]] bool resolveSets(int nsub, const int list[]);
  [[nodiscard]] bool resetVariables();
  [[nodiscard]] bool finish(int status);
  [[nodiscard]] bool analysed(int status);
  bool shrink();
  void keepFixedEntries();
  [[nodiscard]] bool load();

  ENGINESTATE& state;
};

bool GENERATION::prepare(int nsub, const int list[]) {
  state.solution.SOLSTATUS = QS_NONE;
  state.errors.ERRLINE = 0; // not that of an earlier message
  if (INTERRUPTED(state)) return false;
  RLSGENERATED(state);
  listMatrices(nsub, list);
  // The sets have to be resolved before the variables are reset and the matrices marked: MARKPOSD
  // reads their member counts and first variables.
  if (!newModel() || !resolveSets(nsub, list)) return false;
  SLIDEVECTORS(state);
  if (!resetVariables() || !MARKPOSD(state)) return fail(MSG_NOMEMORY);
  // Ends the generation without a message from here.
  if (!PROMPTVALUES(state, PROMPT_DATA)) return false;
  if (state.io.TRACELEVEL >= 1) {
    DUMPDERIVEDSETS(state);
    LISTSUBMODEL(state);
    WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  }
  TRACE(state, 2, "  SET HASH COLLISIONS=", state.sets.SETHASHSTATS[1],
        "   TOTAL LOOKUPS=", state.sets.SETHASHSTATS[2], "   SET REHASHSES=", state.sets.SETHASHSTATS[3]);
  if (state.options.CHKDUP == 1) {
    TRACE(state, 2, "CHECK FOR DUPE NAMES...");
    CHKDUPNAMES(state);
  }
  TRACE(state, 2, "CALL STRUCTURAL ANALYZER...");
  return true;
}

bool GENERATION::newModel() {
  if (state.options.CLRAPI >= 1) {
    if (!CREATEPERSA(state)) return fail(MSG_LIBRARY);
    if (state.options.TERSEO <= 0) WRITELINE(state, state.io.DIVERTFILE, " API environment cleared.");
  }
  const FAILURE failure = NEWSOLVERMODEL(state);
  return failure == 0 || fail(failure);
}

void GENERATION::listMatrices(int nsub, const int list[]) {
  // The list is only appended to, so it has to be empty before. With the pairs (7, 0) and (9, 2),
  // a generation without submodels takes attribute 7, one of submodel 2 takes 9.
  for (auto [attribute, submodel] : state.program.POSDMATRICES)
    if (nsub > 0 ? std::count(list, list + nsub, submodel) > 0 : submodel == 0)
      state.vars.HPOSDLIST.push_back(attribute);
  state.vars.NPOSD = int(state.vars.HPOSDLIST.size());
}

bool GENERATION::resolveSets(int nsub, const int list[]) {
  // The whole model has variables that nothing names, too.
  for (int set = 1; set <= state.sets.NSETS && nsub == 0; ++set)
    if (OBJECTDIM(state, set) == 0 && RESOLVEOBJECT(state, set) != 0) return false;
  for (int k = 0; k <= nsub; ++k) {
    // Entry 1 belongs to the statements outside submodels, entry s + 1 to submodel s. A list with
    // submodel 3 alone thus visits the entries 1 and 4: the outer statements are included each
    // time.
    int entry = k == 0 ? 1 : list[k - 1] + 1;
    int count = state.program.SUBMODELSETN ? ints(state, state.program.SUBMODELSETN)[entry] : 0;
    for (int i = 1; i <= count; ++i) {
      int set = ints(state, handles(state, state.program.SUBMODELSETS)[entry])[i];
      if (set < 1) continue;
      if (state.io.TRACELEVEL >= 2)
        TRACE(state, 2, "FOR SUBM: ", k,
              " ALLOCATING SET IN GENERATOR: ", GETNAME(state, state.sets.SETNAMES, set));
      if (RESOLVEOBJECT(state, set) != 0) return false;
    }
  }
  return true;
}

// Whatever the last generation has found out about the variables is forgotten.
bool GENERATION::resetVariables() {
  VARIABLESTATE& vars = state.vars;
  int count = vars.NUMVAR;
  if (!SIZEBLK(state, vars.HFIXVARS, std::max(1, count)) || !SIZEBLK(state, vars.HVARPOS, std::max(1, count)))
    return false;
  auto kind = ints(state, vars.VARSTATE), level = ints(state, vars.VARLEVEL);
  auto integer = ints(state, vars.VARINTFLAG);
  auto lower = reals(state, vars.VARLOWER), upper = reals(state, vars.VARUPPER);
  // The lower bound starts at 0 either way; the option shows only in the sign of the upper one.
  // Whoever reads these bounds before declarations change them has to expect -ENGINEINF there.
  double bound = state.options.NONNEG == 1 ? ENGINEINF : -ENGINEINF;
  // A stretch counts from 0 and excludes its end: 0 to 100 covers the variables 1 to 100. Each
  // thread writes only entries of its own variables, so no lock is needed.
  RUNSTRETCHES(GETNUMTHREADS(state), count, [&](int first, int last) {
    for (int v = first + 1; v <= last; ++v) {
      // Only what a generation has fixed is opened again; other kinds stay as they are.
      if (kind[v] == VS_FIXED) {
        kind[v] = VS_OPEN;
        level[v] = HUGECOUNT;
      }
      integer[v] = 0;
      lower[v] = 0;
      upper[v] = bound;
    }
  });
  return true;
}

bool GENERATION::analysed(int status) {
  TRACE(state, 2, "BACK FROM STRUCTURAL ANALYZER, NERR:", status);
  TRACE(state, 2, "FIXED VARIABLE COUNT:", state.gen.NFIXED);
  // The status is 0 for success, negative for a failure with its message already out, and positive
  // for a message still to be given.
  if (status <= 0) return status == 0; // below 0 the reason has been reported
  state.errors.ERRSEEN = true;
  ERRMSH(state, status);
  // FIXVARIABLES sets this argument to 1 when the row was undefined, not merely without a root.
  if (status == MSG_NOROOT && state.errors.ERRARG[3] > 0) ERRMSH(state, MSG_ROWARITHMETIC);
  return false;
}

bool GENERATION::shrink() {
  TRACE(state, 2, "FREEING UP UNUSED CONSTRAINT SPACE...");
  ROWSTATE& rows = state.rows;
  if (!SIZEROWARRAYS(state, rows.NUMCON + 1)) return false;
  // One more than there are rows: start[NUMCON + 1] ends the list of the last row, and
  // keepFixedEntries still reads and writes it.
  rows.ROWCAP = rows.NUMCON + 1;
  if (rows.HROWFRAMES && !SIZEBLK(state, rows.HROWFRAMES, rows.NFRAMEWORDS + 1)) return false;
  rows.FRAMECAP = rows.NFRAMEWORDS + 1;
  return true;
}

// From now on a row lists only the variables that were fixed: the others stand in the library's matrix.
void GENERATION::keepFixedEntries() {
  TRACE(state, 2, "SEPARATING EXP & FIXED COL LISTS...");
  ROWSTATE& rows = state.rows;
  if (rows.NUMCON == 0) return;
  // Packs the lists in place, so the final numbering must stand: a position up to NFIXED means
  // fixed. If row 1 has the entries 1 to 3 with one fixed and row 2 the entries 4 and 5 with none,
  // the starts 1, 4, 6 become 1, 2, 2. HEQNVARS keeps the old lengths and no longer matches the
  // lists.
  auto start = ints(state, rows.HROWVARSTART), list = ints(state, rows.HROWVARS);
  auto position = ints(state, state.vars.HVARPOS), variableat = ints(state, state.vars.HFIXVARS);
  auto redcost = reals(state, state.vars.VARREDCOST);
  int kept = 0, fixed = state.gen.NFIXED;
  for (int row = 1, first = 1; row <= rows.NUMCON; ++row) {
    // Read before the next round overwrites it; `first` carries the old start over for the same
    // reason.
    int end = start[row + 1];
    start[row] = kept + 1;
    for (int i = first; i < end && fixed > 0; ++i)
      if (position[list[i]] <= fixed) list[++kept] = list[i];
    first = end;
  }
  start[rows.NUMCON + 1] = kept + 1;
  for (int k = 1; k <= fixed; ++k) redcost[variableat[k]] = 0;
  rows.NROWVARWORDS = kept;
  // One word more than is kept, so the block is not empty even when no row lists a fixed variable.
  rows.ROWVARCAP = kept + 1;
  SHRINKBLK(state, rows.HROWVARS, kept + 1);
}

bool GENERATION::load() {
  GENERATEDSTATE& gen = state.gen;
  SETSOLVERPARAMS(state);
  READAPIPARAMS(state);
  if (LIBFAILED(state, "QSsetCallback", QSsetCallback(gen.QSMODEL, LOADPROGRESSCALLBACK, &state)))
    return fail(MSG_LIBRARY);
  WINDOZ(state.host.GUICONTEXT);
  // No open variable, no row besides those that gave values and no matrix: nothing is left to
  // translate, and LOADEXTRAS is not called either.
  if (gen.NEXPVARS < 1 && state.rows.NUMCON - gen.NFIXED < 1 && state.vars.NPOSD < 1) { // all is known
    gen.MODELCLASS = MODEL_LINEAR;
    return true;
  }
  if (state.stoch.SPMODE >= 0 && state.options.LINEAR >= 1) return fail(MSG_ASSUMEDLINEAR);
  // Stays set on the failing returns below; the destructor clears it then.
  state.errors.ERRSEEN = true;
  double start = CLOCKSECONDS();
  // A semidefinite matrix overrules the LINEAR option and sends the model through the scalariser.
  const bool linear = state.options.LINEAR >= 1 && state.vars.NPOSD == 0;
  int status = linear ? GENLP(state) : SCALARIZEMODEL_P(state, state.rows.NREFERENCES);
  if (status > 0) return fail(status);
  // Needed on both ways, and on the scalar one before the instructions are loaded.
  if (EXPANDPOSD(state) != EXPAND_DONE) return fail(MSG_POSDUSE);
  if (!linear) {
    if (state.io.TRACELEVEL >= 1) {
      TRACE(state, 1, "BACK FROM SCALARIZEMODEL, NERR=", status);
      TRACE(state, 1, "TIME TO SCALARIZE: ", CLOCKSECONDS() - start);
      DUMPSCALARMODEL(state);
    }
    if (!LOADINSTRUCTIONS(state)) return false;
  }
  state.errors.ERRSEEN = false;
  return LOADEXTRAS(state);
}

bool GENERATION::finish(int status) {
  if (!analysed(status)) return false;
  state.progress.INTLATCH = 0;
  if (!shrink()) return fail(MSG_NOMEMORY);
  // From here on the lists are incomplete, so nothing that needs all variables of a row may
  // follow.
  keepFixedEntries();
  MARKDISCRETE(state);
  // Preliminary figures from the engine's own counts; those of the library replace them once the
  // model is loaded.
  STATUPD(state.host.GUICONTEXT, -STATUS_VARIABLES, state.gen.NEXPVARS);
  STATUPD(state.host.GUICONTEXT, -STATUS_CONSTRAINTS, state.rows.NUMCON - state.gen.NFIXED);
  if (INTERRUPTED(state)) return false;
  GENERATEDSTATE& gen = state.gen;
  TRACE(state, 2, "FINAL EXPLICIT VAR COUNT:", gen.NEXPVARS);
  TRACE(state, 2, "FINAL EXPLICIT ROW COUNT:", state.rows.NUMCON - gen.NFIXED);
  TRACE(state, 2, "CALL MATRIX GENERATOR...");
  if (!load()) return false;
  // Copied only after the load, so a generation that fails before this leaves no text here as
  // generated.
  COPYTEXTLIST(state, state.text.GENTEXT, state.text.GENTEXTLEN);

  SOLVERDIMS size = GETSOLVERDIMS(state);
  const std::pair<int, int> figures[] = {{STATUS_VARIABLES, size.variables},
                                         {STATUS_CONSTRAINTS, size.constraints},
                                         {STATUS_NONZEROS, size.nonzeros},
                                         {STATUS_INTEGERS, size.integers},
                                         {STATUS_NLNONZEROS, size.nonlinearnonzeros},
                                         {STATUS_NLCONSTRAINTS, size.nonlinearconstraints},
                                         {STATUS_NLVARIABLES, size.nonlinearvariables},
                                         {STATUS_MODELCLASS, gen.MODELCLASS}};
  for (auto [item, figure] : figures) STATUPD(state.host.GUICONTEXT, -item, figure);
  if (INTERRUPTED(state)) return false;
  // Only a message: the generation still counts as successful.
  if (state.options.LNRISE >= 2 && state.stoch.SPMODE >= 0) ERRMSH(state, MSG_STOCHASTICLINEARIZATION);
  return true;
}

// Whether there is anything to solve besides the submodels.
bool hasMainModel(ENGINESTATE& state) {
  // The ranges stand in pairs, first and last expression, both included. Of 10 expressions,
  // submodels over 3 to 5 and 8 to 10 leave 10 - 3 - 3 = 4, so there is a main model.
  int expressions = state.program.NUMEXP;
  for (int s = 1; s <= state.program.SUBMODELCOUNT; ++s) {
    auto range = ints(state, state.program.SUBMODELRANGES);
    expressions -= range[2 * s] - range[2 * s - 1] + 1;
  }
  return expressions > 0;
}
} // namespace

bool GENMODEL(ENGINESTATE& state, int nsub, const int list[]) {
  return GENERATION(state).run(nsub, list);
}

bool POSTCOMPILESTAGE(ENGINESTATE& state, int nsub, const int list[], bool nocompile, bool& skipped) {
  skipped = false;
  // Without a model text the answer is true although nothing was generated, and `skipped` stays
  // false.
  if (!CHKMODELTEXT(state, true)) return true;
  bool traced = state.io.TRACELEVEL >= 2;
  if (!NEEDTOGENERATE(state)) {
    if (traced) WRITELINE(state, state.io.DIVERTFILE, " MODELS COMPARE ... SKIPPING MODEL GENERATION...");
    return skipped = true;
  }
  if (traced) WRITELINE(state, state.io.DIVERTFILE, " BEGIN MODEL GENERATION...");
  // What was compiled under other options is compiled again.
  if (GENOPTSCHANGED(state)) RLSBLK(state, state.text.COMPTEXT);
  RLSBLK(state, state.text.GENTEXT);
  // Has to follow GENOPTSCHANGED, which would otherwise compare the options with themselves.
  SAVEGENOPTS(state);
  if (!nocompile && !COMPILE(state)) return false;
  // A program that solves by itself is done, unless somebody wants to see the model besides its submodels.
  SOLUTIONSTATE& solution = state.solution;
  // Asked after COMPILE, so that it counts the program that was just compiled.
  const bool main = hasMainModel(state);
  if (solution.OWNDISPLAYS > 0 && !main) ++solution.OWNSOLVES;
  // With solves of its own, a program goes on to GENMODEL only if LOOKING is set and it has a main
  // model. Without them it is generated in any case.
  if (solution.OWNSOLVES > 0 && (!solution.LOOKING || !main)) return true;
  return GENMODEL(state, nsub, list);
}
