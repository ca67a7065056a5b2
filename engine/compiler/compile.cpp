// The way through a whole model text: compiles one unit after the other, files the expressions, runs CALC
// sections at once, and resolves all sets at the end.
#include <algorithm>

#include "engine/compiler/compiler.h"
#include "engine/compiler/lp_syntax.h"
#include "engine/compiler/model_stages.h"
#include "engine/compiler/set_checks.h"
#include "engine/core/clock.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/code_listing.h"
#include "engine/executors/named_objects.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_listing.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/data_prompts.h"
#include "engine/session/diversion.h"
#include "engine/session/environment.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"
#include "engine/session/release.h"
#include "engine/session/syntax_mode.h"
#include "engine/session/trace.h"

namespace {

// The progress bar and the error view of a compilation, closed however it ends.
struct COMPILATION {
  // The range is one longer than the text, so even an empty text gives the bar a length of 1.
  COMPILATION(ENGINESTATE& s, int length) : state(s) {
    QSBPOST(state, length + 1, " Compiling model ...");
    CLRSTAT(1);
  }
  // Runs on each return from COMPILE after the bar was opened, so no failure path there has to
  // remove the bar or clear the two error flags itself.
  ~COMPILATION() {
    QSBREMV();
    state.errors.ERRPOSKNOWN = state.errors.ERRSEEN = false;
  }
  ENGINESTATE& state;
};

// Answers false so that a bool function can report and fail in one return; functions that answer a
// RUNEND put it before a comma instead.
bool raise(ENGINESTATE& state, int message) {
  ERRMSH(state, message);
  return false;
}

// Leaves the code where it is in INSTRLIST and records only its bounds. EXPRSTART has one entry
// more than there are expressions: the start of the next one is the end of this one. If the first
// expression fills words 1 to 12, starts[1] is 1 and starts[2] becomes 13.
[[nodiscard]] bool fileExpression(ENGINESTATE& state, int start, bool safe) {
  PROGRAMSTATE& program = state.program;
  int number = program.NUMEXP + 1;
  if (!makeRoom(state, program.EXPRSTART, number + 1) || !makeRoom(state, program.EXPRSAFE, number))
    return raise(state, MSG_NOMEMORY);
  auto starts = ints(state, program.EXPRSTART);
  starts[number] = start;
  starts[number + 1] = program.NUMINS + 1;
  ints(state, program.EXPRSAFE)[number] = safe;
  // The count goes up last, so running out of memory above leaves the old number of expressions in
  // force.
  program.NUMEXP = number;
  TRACE(state, 1, "HAVE A NEW EXPRESSION, NUMEXP=", number);
  if (!state.reader.SYNTAXMODE)
    TRACE(state, 1, safe ? "EXPRESSION IS THREAD SAFE" : "EXPRESSION IS *NOT* THREAD SAFE");
  return true;
}

// Keeps the code of the procedure that was compiled last, from `start` on.
[[nodiscard]] bool fileProcedure(ENGINESTATE& state, int start, int procedure) {
  // Moves the words from INSTRLIST to HSECTIONCODE. With start 41, NUMINS 60 and SECTCODELEN 100,
  // the 20 words go to 101 to 120, the bounds become 101 and 121, and NUMINS falls back to 40. An
  // empty procedure has length 0 and gets two equal bounds, so it still has a valid entry.
  PROGRAMSTATE& program = state.program;
  int length = program.NUMINS - start + 1;
  if (!makeRoom(state, program.HSECTIONCODE, program.SECTCODELEN + length) ||
      !makeRoom(state, program.SECTSTART, procedure + 1))
    return raise(state, MSG_NOMEMORY);
  auto code = ints(state, program.INSTRLIST), sections = ints(state, program.HSECTIONCODE);
  auto starts = ints(state, program.SECTSTART);
  starts[procedure] = program.SECTCODELEN + 1;
  for (int i = start; i <= program.NUMINS; ++i) sections[++program.SECTCODELEN] = code[i];
  starts[procedure + 1] = program.SECTCODELEN + 1;
  program.NUMINS = start - 1;
  return true;
}

// Gives back what the tables have grown beyond their need.
void shrinkTables(ENGINESTATE& state) {
  // The capacity only goes down here, and not below 1000 unless it was smaller already: 4000 words
  // with 1500 in use become 1500, with 200 in use 1000.
  PROGRAMSTATE& program = state.program;
  program.INSTRCAP = std::min(program.INSTRCAP, std::max(program.NUMINS, 1000));
  SHRINKBLK(state, program.INSTRLIST, program.INSTRCAP);
  // The extra entry is the end of the last expression and must survive the cut.
  SHRINKBLK(state, program.EXPRSTART, program.NUMEXP + 1);
  if (program.NUMEXP > 0) SHRINKBLK(state, program.EXPRSAFE, program.NUMEXP);
}

// The two bad ends differ in COMPILE: RUN_FAILED makes it answer false, while after RUN_STOPPED
// keepSolution decides.
enum RUNEND { RUN_DONE, RUN_FAILED, RUN_STOPPED };

// Runs the CALC section at the end of the code and takes it off. A section may stop the whole run: the model
// text ends there.
[[nodiscard]] RUNEND runSection(ENGINESTATE& state, int start, int errpos) {
  // Remembered so that only the diversions opened by the section itself are reverted afterwards,
  // not those that were open before it.
  int diverted = state.io.DIVDEPTH;
  if (state.io.TRACELEVEL >= 1) {
    DUMPDERIVEDSETS(state);
    WRITELINE(state, state.io.DIVERTFILE, " CALC/PROC SECTION I-LIST:");
    LISTCODE(state, state.program.INSTRLIST, start, state.program.NUMINS);
    WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  }
  state.errors.ERRPOSKNOWN = false;
  if (!PROMPTVALUES(state, PROMPT_DATA)) return RUN_FAILED;
  state.errors.ERRSEEN = true;
  int status = XECUTEPROC(state, start, state.program.NUMINS);
  // Only an interrupt counts as a stop. The value is fixed before the repacking below, which
  // returns it as well when memory runs out.
  RUNEND stopped = status == MSG_INTERRUPT ? RUN_STOPPED : RUN_FAILED;
  // Pending sets and open diversions are dealt with whatever the status is, before any message
  // about the run is raised.
  if (state.sets.NPENDING > 0 && !REPACKVARARRAYS(state, 0)) return raise(state, MSG_NOMEMORY), stopped;
  while (state.io.DIVDEPTH > diverted) DORVRT(state);
  PRINTB();
  // The message for this status is out already, so a second one must not follow.
  if (status == MSG_REPORTED) return stopped;
  if (status != 0) {
    if (status == MSG_CALCASSIGNMENT) state.errors.ERRARG[1] = errpos;
    COMPILEERRMSG(state, status);
    return stopped;
  }
  // The words have done their work, and the next unit overwrites them. After a failure they stay,
  // as no further unit is compiled.
  state.program.NUMINS = start - 1;
  state.errors.ERRPOSKNOWN = true;
  state.errors.ERRSEEN = false;
  return RUN_DONE;
}

// After a section has stopped the run, what it solved last stands if it holds anything; but the rest of the
// section might have found something better.
[[nodiscard]] bool keepSolution(ENGINESTATE& state) {
  // A reference, so the downgrade from optimal to feasible is written into the solution itself
  // and, in the same statement, into the progress record.
  int& status = state.solution.SOLSTATUS;
  if (status == QS_OPTIMAL || status == QS_LOCALOPT) status = state.progress.PROGSTATUS = QS_FEASIBLE;
  return status != QS_NUMERR && status != QS_NONE && (state.gen.NVARS >= 1 || state.gen.NROWS >= 1);
}

// Traces count the compiler's messages from the first of them.
int traced(int message) {
  // MSG_SYNTAX becomes 1 and the message after it 2; zero and negative values pass unchanged.
  return message > 0 ? message - MSG_SYNTAX + 1 : message;
}

void countVariables(ENGINESTATE& state) {
  state.vars.NUMVAR = state.vars.NSCALARVARS + state.vars.NTOPVARS;
}

// Where the text goes on: the next character that is no blank.
TEXTMARK nextPlace(ENGINESTATE& state) {
  // The blanks are skipped on a copy of BUFFPTR, not on the reader's own position.
  PEEKCHARACTER(state);
  int position = state.reader.BUFFPTR;
  GETKX2(state, ' ', state.reader.INPUTBUF, position, state.reader.BUFFEND, -1);
  return PLACEOF(state, position);
}

// The compiler state and the submodel flag live here because COMPILER's own record ends with each
// call. The code of a unit lies from `start` to NUMINS and is then filed as an expression, moved
// away as a procedure, or run and dropped.
[[nodiscard]] RUNEND compileText(ENGINESTATE& state) {
  PROGRAMSTATE& program = state.program;
  int compilerstate = state.reader.SYNTAXMODE ? int{ST_STATEMENT} : int{ST_BEGIN};
  bool submodel = false;
  state.errors.ERRPOSKNOWN = true;
  do {
    TRACE(state, 2, "BEGIN COMPILATION AT BUFFPTR, NUMINS:", state.reader.BUFFPTR, program.NUMINS);
    // Must be taken before COMPILER reads on, since afterwards the reader stands behind the
    // statement.
    if (!program.SOLVED.empty()) program.STATEMENT = nextPlace(state);
    int start = program.NUMINS + 1, errpos = 0, proc = 0;
    bool section = false, safe = true;
    int status = state.reader.SYNTAXMODE
                     ? COMPILELP(state, compilerstate, errpos)
                     : COMPILER(state, compilerstate, errpos, section, proc, submodel, safe);
    countVariables(state);
    TRACE(state, 2, "BACK FROM COMPILER, NERR, NUMINS, VARS=", traced(status), program.NUMINS,
          state.vars.NUMVAR);
    QSBUPDT(state.reader.TEXTPOS);
    STATUPD(state.host.GUICONTEXT, STATUS_VARIABLES, state.vars.NUMVAR);
    // An interrupt seen between units is a failure, not a stop, so no earlier solution is kept for
    // it.
    if (INTERRUPTED(state)) return RUN_FAILED;
    if (status != 0) {
      state.errors.ERRARG[1] = errpos;
      state.errors.ERRLINE = state.reader.CURLINE;
      if (status != MSG_REPORTED) COMPILEERRMSG(state, status);
      (void)RLSGENMODEL(state); // the next compilation tells
      return RUN_FAILED;
    }
    // In this loop `continue` goes to the test at the bottom, so the end of the text is still
    // noticed after a unit without code.
    if (program.NUMINS < start && proc == 0) continue; // an empty procedure can be called all the same
    // Has to come while the section's words are still in the list; filing or running it takes them
    // off.
    if (section) NOTEASSIGNED(state, start);
    if (!section) {
      if (!fileExpression(state, start, safe)) return RUN_FAILED;
      if (!submodel) NOTELATE(state, LATESTATEMENT::WHOLE);
    } else if (proc > 0) {
      if (!fileProcedure(state, start, proc)) return RUN_FAILED;
    } else if (RUNEND end = runSection(state, start, errpos); end != RUN_DONE) {
      return end;
    }
  } while (compilerstate != ST_END && !textEnded(state));
  TRACE(state, 2, "COMPILATION COMPLETE...");
  // The flag is carried from unit to unit, so it is still set here if the text ended inside a
  // submodel.
  if (submodel) return raise(state, MSG_OPENSUBMODEL), RUN_FAILED;
  if (!program.LATE.empty()) return raise(state, MSG_LATE), RUN_FAILED;
  return RUN_DONE;
}

[[nodiscard]] bool resolveSets(ENGINESTATE& state) {
  for (int set = 1; set <= state.sets.NSETS; ++set) {
    if (state.io.TRACELEVEL >= 2)
      TRACE(state, 2, "ALLOCATE SET: ", set, GETNAME(state, state.sets.SETNAMES, set));
    // Here true means failure, the reverse of the bool functions in this namespace.
    if (RESOLVEOBJECT(state, set)) return false;
    TRACE(state, 2, "NUMBER OF VARS: ", state.vars.NSCALARVARS + state.vars.NTOPVARS);
  }
  countVariables(state);
  TRACE(state, 2, "FINAL VAR COUNT, SC, VC, TTL: ", state.vars.NSCALARVARS, state.vars.NTOPVARS,
        state.vars.NUMVAR);
  // Without generated columns the count of variables is shown; otherwise the columns less the
  // dummies, so 12 with 2 dummies give 10.
  int columns = state.gen.NVARS < 1 ? state.vars.NUMVAR : state.gen.NVARS - state.gen.NDUMMY;
  STATUPD(state.host.GUICONTEXT, -STATUS_VARIABLES, columns);
  return !INTERRUPTED(state);
}

} // namespace

bool COMPILE(ENGINESTATE& state) {
  if (!CHKMODELTEXT(state, true)) {
    RLSBLK(state, state.text.COMPTEXT);
    state.text.COMPTEXTLEN = 0;
    return true;
  }
  if (!NEEDTOCOMPILE(state)) return true;

  // Needs its name: an unnamed object would be destroyed at the end of this line and close the bar
  // at once.
  COMPILATION compilation(state, int(modelText(state).size()));
  if (INTERRUPTED(state)) return false;
  if (!RLSGENMODEL(state)) return raise(state, MSG_NOMEMORY);
  if (const FAILURE failure = NEWSOLVERMODEL(state)) return raise(state, failure);
  RESETREADER(state);
  state.text.READTEXT = modelTextHash(state);
  state.text.SOURCES.clear();
  state.text.TITLELEN = 0;
  if (!makeRoom(state, state.program.EXPRSTART, 1)) return raise(state, MSG_NOMEMORY);
  // The first expression starts at word 1. fileExpression writes only later entries anew, so this
  // one also serves a model without expressions.
  ints(state, state.program.EXPRSTART)[1] = 1;
  // Must be settled before compileText, which picks its first state and its compiler by
  // SYNTAXMODE.
  if (!state.reader.SYNTAXMODE && MAYBELPTEXT(state)) {
    const CLOCKHELD held(state);
    if (MARKASPERSAMODEL(state)) SETSYNTAXMODE(state, 1);
  }

  RUNEND end = compileText(state);
  state.solution.BROKENOFF = end != RUN_DONE;
  // A stopped run can succeed here, but then the sets are not resolved, the tables not shrunk and
  // the text not copied.
  if (end != RUN_DONE) return end == RUN_STOPPED && keepSolution(state);
  if (state.reader.NUMWARNCOUNT > 0) ERRMSH(state, MSG_TRUNCATED);
  if (!resolveSets(state)) return false;
  shrinkTables(state);
  if (!CHECKSPARSESETS(state)) return false;
  // Comes last, so only a compilation that passed all the steps above records its text as
  // compiled.
  COPYTEXTLIST(state, state.text.COMPTEXT, state.text.COMPTEXTLEN);
  return true;
}
