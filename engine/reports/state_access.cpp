#include "engine/reports/state_access.h"

#include "engine/core/MEM.h"
#include "engine/session/syntax_mode.h"

namespace {

constexpr int WORDSPERSTEP = 1 << 30; // memory in use is told in two numbers

// Items that are no plain fields when they are stored.
enum { TRACELEVEL = 29, TEXTLENGTH = 30, OBJECTIVESENSE = 65, LPSYNTAX = 72, STABILITY = 87 };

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
    WHOLE(1, options.TERSEO),
    REAL(2, options.IPTOLR),
    WHOLE(3, options.IHURDLE),
    REAL(4, options.HURDLE),
    READ(5, state.text.NLINES),
    READ(6, state.rows.NUMCON),
    READ(7, state.vars.NUMVAR),
    READ(8, state.gen.NINTVARS),
    READ(10, wordsInUse(state) % WORDSPERSTEP),
    READ(11, state.memory.MEMTOTAL),
    READ(14, state.io.TERMUNIT),
    READ(15, state.io.INUNIT),
    WHOLE(16, options.LINLEN),
    REAL(17, options.ILFTOL),
    REAL(18, options.FLFTOL),
    REAL(19, options.INFTOL),
    REAL(20, options.FNFTOL),
    READ(21, placeOf(work, state, state.text.LINESTART.handle)),
    READ(22, placeOf(work, state, state.text.HCHARS.handle)),
    REAL(23, options.RELINT),
    WHOLE(24, options.LENPAG),
    READ(25, state.solution.SOLSTATUS),
    READ(26, state.text.MODELHIDDEN),
    READ(27, state.rows.OBJROW),
    READ(28, state.gen.NEXPVARS),
    WHOLE(TRACELEVEL, io.TRACELEVEL),
    READ(TEXTLENGTH, charactersOfText(work, state)),
    READ(31, state.vars.NSCALARVARS),
    READ(32, state.sets.NATTRS),
    READ(33, state.sets.NROWNAMES),
    WHOLE(34, options.OROUTE),
    WHOLE(35, options.STAWIN),
    WHOLE(36, options.WNLINE),
    WHOLE(37, options.WNTRIM),
    WHOLE(38, options.ITRLIM),
    WHOLE(39, options.TIMLIM),
    READ(40, state.gen.NNONLIN),
    WHOLE(41, options.ERRDLG),
    READ(42, state.io.DIVERTFILE),
    READ(43, state.io.OUTFILE),
    READ(51, state.gen.NFIXED),
    READ(52, state.gen.RBCOEF.handle),
    READ(53, state.gen.RBROW.handle),
    READ(54, state.gen.RBCOLSTART.handle),
    WHOLE(60, options.SCLRLM),
    READ(61, 0),
    WHOLE(62, options.SCLRDL),
    WHOLE(63, options.PRNCLR),
    REAL(64, options.CUTOFF),
    READ(OBJECTIVESENSE, senseOfObjective(work, state)),
    WHOLE(66, options.MXMEMB),
    READ(67, state.gen.NVARS),
    READ(68, state.gen.NROWS),
    READ(69, state.gen.NNONLIN > 0 && state.options.GLOBAL > 0),
    READ(LPSYNTAX, state.reader.SYNTAXMODE),
    WHOLE(73, options.LNRISE),
    READ(75, state.memory.MEMTOTAL / 1048576 * sizeof(int32_t)),
    READ(76, state.io.LINEWIDTH),
    READ(77, state.sets.NSETS),
    WHOLE(78, options.MREGEN),
    READ(79, state.solution.NEXTBEST),
    READ(80, wordsInUse(state) / WORDSPERSTEP),
    WHOLE(81, io.OUTSUPPRESS),
    READ(83, state.text.TITLELEN),
    READ(85, state.solution.SOLVEDEPTH),
    READ(86, state.vars.NPOSD),
    READ(STABILITY, state.io.STABILITYFLAG),
};
#undef WHOLE
#undef REAL
#undef READ
// clang-format on

} // namespace

int LINKTOTALM(WORKSPACE& work, ENGINESTATE& state, int direction, int code, double& real, int& whole) {
  const bool store = direction == 1;
  if (code == LPSYNTAX && store) return SETSYNTAXMODE(state, whole != 0), 0;
  if (code == STABILITY && store) return state.io.STABILITYFLAG = whole != 0, 0;
  // A trace shows the code of the model, and so does its text.
  if (code == TRACELEVEL && store && state.text.MODELHIDDEN > 0) return 0;
  if ((code == TEXTLENGTH && direction != 0) || (code == OBJECTIVESENSE && store)) return 0; // only read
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
