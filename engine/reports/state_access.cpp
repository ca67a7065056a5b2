#include "engine/reports/state_access.h"

#include "callable/talmo_numbers.h"
#include "engine/core/MEM.h"
#include "engine/session/syntax_mode.h"

namespace {

constexpr int WORDSPERSTEP = 1 << 30; // memory in use is told in two numbers

int64_t wordsInUse(const ENGINESTATE& state) {
  return static_cast<int64_t>(state.memory.MEMTOTAL) - state.memory.MEMFREE;
}

int charactersOfText(WORKSPACE& work, const ENGINESTATE& state) {
  const int lines = state.text.NLINES;
  return lines < 1 ? 0 : ints(work, state, state.text.LINESTART)[lines + 1] - 1;
}

// The first word of a block in the work area, from 1; 0: there is no block.
int placeOf(WORKSPACE& work, const ENGINESTATE& state, int handle) {
  return handle > 0 ? static_cast<int>(GETBLKADDR(work, state, handle).first - work.words) + 1 : 0;
}

int senseOfObjective(WORKSPACE& work, const ENGINESTATE& state) {
  return state.rows.OBJROW == 0 ? 0 : ints(work, state, state.rows.NRTYPE)[state.rows.OBJROW] / 2;
}

struct ITEM {
  int code;
  int& (*whole)(ENGINESTATE&) = nullptr;
  double& (*real)(ENGINESTATE&) = nullptr;
  int (*computed)(WORKSPACE&, ENGINESTATE&) = nullptr; // in place of a field: read only
};

// clang-format off
#define WHOLE(CODE, FIELD) {CODE, [](ENGINESTATE& state) -> int& { return state.FIELD; }}
#define REAL(CODE, FIELD) {CODE, nullptr, [](ENGINESTATE& state) -> double& { return state.FIELD; }}
#define READ(CODE, VALUE) \
  {CODE, nullptr, nullptr, []([[maybe_unused]] WORKSPACE& work, [[maybe_unused]] ENGINESTATE& state) { return static_cast<int>(VALUE); }}
const ITEM ITEMS[] = {
    WHOLE(LINK_TERSEO, options.TERSEO),
    REAL(LINK_IPTOLR, options.IPTOLR),
    WHOLE(LINK_HASHURDLE, options.IHURDLE),
    REAL(LINK_HURDLE, options.HURDLE),
    READ(LINK_LINES, state.text.NLINES),
    READ(LINK_CONSTRAINTS, state.rows.NUMCON),
    READ(LINK_VARIABLES, state.vars.NUMVAR),
    READ(LINK_INTEGERS, state.gen.NINTVARS),
    READ(LINK_WORDSUSED, wordsInUse(state) % WORDSPERSTEP),
    READ(LINK_WORDS, state.memory.MEMTOTAL),
    READ(LINK_TERMINAL, state.io.TERMUNIT),
    READ(LINK_INPUT, state.io.INUNIT),
    WHOLE(LINK_LINLEN, options.LINLEN),
    REAL(LINK_ILFTOL, options.ILFTOL),
    REAL(LINK_FLFTOL, options.FLFTOL),
    REAL(LINK_INFTOL, options.INFTOL),
    REAL(LINK_FNFTOL, options.FNFTOL),
    READ(LINK_LINESTARTS, placeOf(work, state, state.text.LINESTART.handle)),
    READ(LINK_CHARACTERS, placeOf(work, state, state.text.HCHARS.handle)),
    REAL(LINK_RELINT, options.RELINT),
    WHOLE(LINK_LENPAG, options.LENPAG),
    READ(LINK_STATUS, state.solution.SOLSTATUS),
    READ(LINK_HIDDEN, state.text.MODELHIDDEN),
    READ(LINK_OBJECTIVE, state.rows.OBJROW),
    READ(LINK_GENERATEDVARIABLES, state.gen.NEXPVARS),
    WHOLE(LINK_TRACELEVEL, io.TRACELEVEL),
    READ(LINK_TEXTLENGTH, charactersOfText(work, state)),
    READ(LINK_SCALARS, state.vars.NSCALARVARS),
    READ(LINK_ATTRIBUTES, state.sets.NATTRS),
    READ(LINK_CONSTRAINTNAMES, state.sets.NROWNAMES),
    WHOLE(LINK_OROUTE, options.OROUTE),
    WHOLE(LINK_STAWIN, options.STAWIN),
    WHOLE(LINK_WNLINE, options.WNLINE),
    WHOLE(LINK_WNTRIM, options.WNTRIM),
    WHOLE(LINK_ITRLIM, options.ITRLIM),
    WHOLE(LINK_TIMLIM, options.TIMLIM),
    READ(LINK_NLCONSTRAINTS, state.gen.NNONLIN),
    WHOLE(LINK_ERRDLG, options.ERRDLG),
    READ(LINK_DIVERTED, state.io.DIVERTFILE),
    READ(LINK_OUTPUT, state.io.OUTFILE),
    READ(LINK_FIXED, state.gen.NFIXED),
    READ(LINK_COEFFICIENTS, state.gen.RBCOEF.handle),
    READ(LINK_ROWNUMBERS, state.gen.RBROW.handle),
    READ(LINK_COLUMNSTARTS, state.gen.RBCOLSTART.handle),
    WHOLE(LINK_SCLRLM, options.SCLRLM),
    READ(61, 0),
    WHOLE(LINK_SCLRDL, options.SCLRDL),
    WHOLE(LINK_PRNCLR, options.PRNCLR),
    REAL(LINK_CUTOFF, options.CUTOFF),
    READ(LINK_SENSE, senseOfObjective(work, state)),
    WHOLE(LINK_MXMEMB, options.MXMEMB),
    READ(LINK_COLUMNS, state.gen.NVARS),
    READ(LINK_ROWS, state.gen.NROWS),
    READ(LINK_GLOBALSEARCH, state.gen.NNONLIN > 0 && state.options.GLOBAL > 0),
    READ(LINK_TEXTBOOKFORM, state.reader.SYNTAXMODE),
    WHOLE(LINK_LNRISE, options.LNRISE),
    READ(LINK_MEGABYTES, state.memory.MEMTOTAL / 1048576 * sizeof(int32_t)),
    READ(LINK_LINEWIDTH, state.io.LINEWIDTH),
    READ(LINK_SETS, state.sets.NSETS),
    WHOLE(LINK_MREGEN, options.MREGEN),
    READ(LINK_ANSWERS, state.solution.NEXTBEST),
    READ(LINK_WORDSUSEDHIGH, wordsInUse(state) / WORDSPERSTEP),
    WHOLE(LINK_SILENCE, io.OUTSUPPRESS),
    READ(LINK_TITLELENGTH, state.text.TITLELEN),
    READ(LINK_SOLVEDEPTH, state.solution.SOLVEDEPTH),
    READ(LINK_SEMIDEFINITE, state.vars.NPOSD),
    READ(LINK_STABILITY, state.io.STABILITYFLAG),
};
#undef WHOLE
#undef REAL
#undef READ
// clang-format on

} // namespace

int LINKTOTALM(WORKSPACE& work, ENGINESTATE& state, int direction, int code, double& real, int& whole) {
  const bool store = direction == 1;
  if (code == LINK_TEXTBOOKFORM && store) return SETSYNTAXMODE(state, whole != 0), 0;
  if (code == LINK_STABILITY && store) return state.io.STABILITYFLAG = whole != 0, 0;
  // A trace shows the code of the model, and so does its text.
  if (code == LINK_TRACELEVEL && store && state.text.MODELHIDDEN > 0) return 0;
  if ((code == LINK_TEXTLENGTH && direction != 0) || (code == LINK_SENSE && store)) return 0; // only read
  for (const ITEM& item : ITEMS) {
    if (item.code != code) continue;
    if (item.computed)
      whole = item.computed(work, state);
    else if (item.whole)
      store ? item.whole(state) = whole : whole = item.whole(state);
    else
      store ? item.real(state) = real : real = item.real(state);
    return 0;
  }
  if (direction == 0) real = whole = -1;
  return 0;
}
