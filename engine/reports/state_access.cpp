/*
 * Lets a caller read numbers of the engine state by code, and set some of them. LINKTOTALM turns
 * away a few forbidden requests, then looks through OPTIONITEMS, then through ITEMS. Options go by
 * name through the option table and its own checks, while the other items carry small functions
 * that read or store directly. A result of 0 means done and 1 means refused or unknown.
 */
#include "engine/reports/state_access.h"

#include "engine/core/MEM.h"
#include "engine/core/option_state.h"
#include "engine/core/talmo_numbers.h"
#include "engine/session/options.h"
#include "engine/session/syntax_mode.h"

namespace {

// The number in use is high * 2^30 + low, so that each part fits an int: 1,500,000,000 words are
// told as high 1 and low 426,258,176.
constexpr int WORDSPERSTEP = 1 << 30; // memory in use is told in two numbers

int64_t wordsInUse(const ENGINESTATE& state) {
  // The widening comes before the subtraction, so the difference is taken in 64 bits.
  return int64_t(state.memory.MEMTOTAL) - state.memory.MEMFREE;
}

int charactersOfText(const ENGINESTATE& state) {
  const int lines = state.text.NLINES;
  // The entry after the last line tells where the next one would start, counting from 1. Lines of
  // 5 and 7 characters start at 1 and 6, the next at 13, which makes 12 characters.
  return lines < 1 ? 0 : ints(state, state.text.LINESTART)[lines + 1] - 1;
}

// The first word of a block in the work area, from 1; 0: there is no block.
int placeOf(const ENGINESTATE& state, int handle) {
  return handle > 0 ? int(GETBLKADDR(state, handle).first - state.memory.WORKBASE->words) + 1 : 0;
}

int senseOfObjective(const ENGINESTATE& state) {
  // The integer division rounds towards 0, so types 2 and 3 both give 1. Without an objective the
  // answer is 0, too.
  return state.rows.OBJROW == 0 ? 0 : ints(state, state.rows.NRTYPE)[state.rows.OBJROW] / 2;
}

struct OPTIONITEM {
  int code;
  const char* name;
};
struct ITEM {
  int code;
  int (*read)(ENGINESTATE&);
  void (*store)(ENGINESTATE&, int) = nullptr; // null: read only
};

// clang-format off
#define OPTION(NAME) {LINK_##NAME, #NAME}
// The macro makes the code and the name from one word, so the word must also be a name that
// FINDOPTION knows.
const OPTIONITEM OPTIONITEMS[] = {
    OPTION(TERSEO), OPTION(IPTOLR), OPTION(HURDLE), OPTION(LINLEN), OPTION(ILFTOL), OPTION(FLFTOL),
    OPTION(INFTOL), OPTION(FNFTOL), OPTION(RELINT), OPTION(LENPAG), OPTION(OROUTE), OPTION(STAWIN),
    OPTION(WNLINE), OPTION(WNTRIM), OPTION(ITRLIM), OPTION(TIMLIM), OPTION(ERRDLG), OPTION(SCLRLM),
    OPTION(SCLRDL), OPTION(PRNCLR), OPTION(CUTOFF), OPTION(MXMEMB), OPTION(LNRISE), OPTION(MREGEN),
};
#undef OPTION

// The lambdas capture nothing, which lets them stand as plain function pointers in the table. An
// entry with a constant doesn't use state, hence the attribute.
#define READ(VALUE) \
  []([[maybe_unused]] ENGINESTATE& state) { return int(VALUE); }
// ACTION is pasted into the lambda and gets the caller's number under the name whole.
#define STORE(ACTION) [](ENGINESTATE& state, int whole) { ACTION; }
// An entry without STORE can only be read. Most flags turn any number but 0 into 1 as they are
// stored, while the trace level and LINK_SILENCE take the number as it comes.
const ITEM ITEMS[] = {
    {LINK_HASHURDLE, READ(state.options.IHURDLE), STORE(state.options.IHURDLE = whole != 0)},
    {LINK_LINES, READ(state.text.NLINES)},
    {LINK_CONSTRAINTS, READ(state.rows.NUMCON)},
    {LINK_VARIABLES, READ(state.vars.NUMVAR)},
    {LINK_INTEGERS, READ(state.gen.NINTVARS)},
    {LINK_WORDSUSED, READ(wordsInUse(state) % WORDSPERSTEP)},
    {LINK_WORDS, READ(state.memory.MEMTOTAL)},
    {LINK_TERMINAL, READ(state.io.TERMUNIT)},
    {LINK_INPUT, READ(state.io.INUNIT)},
    {LINK_LINESTARTS, READ(placeOf(state, state.text.LINESTART.handle))},
    {LINK_CHARACTERS, READ(placeOf(state, state.text.HCHARS.handle))},
    {LINK_STATUS, READ(state.solution.SOLSTATUS)},
    {LINK_HIDDEN, READ(state.text.MODELHIDDEN)},
    {LINK_OBJECTIVE, READ(state.rows.OBJROW)},
    {LINK_GENERATEDVARIABLES, READ(state.gen.NEXPVARS)},
    {LINK_TEXTLENGTH, READ(charactersOfText(state))},
    {LINK_SCALARS, READ(state.vars.NSCALARVARS)},
    {LINK_ATTRIBUTES, READ(state.sets.NATTRS)},
    {LINK_CONSTRAINTNAMES, READ(state.sets.NROWNAMES)},
    {LINK_NLCONSTRAINTS, READ(state.gen.NNONLIN)},
    {LINK_DIVERTED, READ(state.io.DIVERTFILE)},
    {LINK_OUTPUT, READ(state.io.OUTFILE)},
    {LINK_FIXED, READ(state.gen.NFIXED)},
    {LINK_COEFFICIENTS, READ(state.gen.RBCOEF.handle)},
    {LINK_ROWNUMBERS, READ(state.gen.RBROW.handle)},
    {LINK_COLUMNSTARTS, READ(state.gen.RBCOLSTART.handle)},
    {61, READ(0)},
    {LINK_SENSE, READ(senseOfObjective(state))},
    {LINK_COLUMNS, READ(state.gen.NVARS)},
    {LINK_ROWS, READ(state.gen.NROWS)},
    {LINK_GLOBALSEARCH, READ(state.gen.NNONLIN > 0 && state.options.GLOBAL > 0)},
    {LINK_TEXTBOOKFORM, READ(state.reader.SYNTAXMODE), STORE(SETSYNTAXMODE(state, whole != 0))},
    {LINK_MEGABYTES, READ(state.memory.MEMTOTAL / 1048576 * sizeof(int32_t))},
    {LINK_LINEWIDTH, READ(state.io.LINEWIDTH)},
    {LINK_SETS, READ(state.sets.NSETS)},
    {LINK_ANSWERS, READ(state.solution.NEXTBEST)},
    {LINK_WORDSUSEDHIGH, READ(wordsInUse(state) / WORDSPERSTEP)},
    {LINK_TITLELENGTH, READ(state.text.TITLELEN)},
    {LINK_SOLVEDEPTH, READ(state.solution.SOLVEDEPTH)},
    {LINK_SEMIDEFINITE, READ(state.vars.NPOSD)},
    {LINK_STABILITY, READ(state.io.STABILITYFLAG), STORE(state.io.STABILITYFLAG = whole != 0)},
    {LINK_TRACELEVEL, READ(state.io.TRACELEVEL), STORE(state.io.TRACELEVEL = whole)},
    {LINK_SILENCE, READ(state.io.OUTSUPPRESS), STORE(state.io.OUTSUPPRESS = whole)},
};
#undef READ
#undef STORE
// clang-format on

// What an option can't take is refused with a message.
[[nodiscard]] int linkOption(ENGINESTATE& state, bool store, const char* name, double& real, int& whole) {
  // The result of FINDOPTION is used as an index without a test, so this works only for names that
  // are in the option table.
  const OPTIONFIELD& field = OPTIONTABLE[FINDOPTION(state, name)].field;
  // An option without a whole field gets the present IHURDLE in place of the caller's number. Any
  // outcome but OPTION_DONE becomes 1.
  if (store)
    return SETOPTIONBYNAME(state, name, field.whole ? whole : state.options.IHURDLE, real) != OPTION_DONE;
  // Only the fields that the option has are written; the other argument keeps what the caller put
  // there.
  if (field.whole) whole = state.options.*field.whole;
  if (field.real) real = state.options.*field.real;
  return 0;
}

} // namespace

int LINKTOTALM(ENGINESTATE& state, int direction, int code, double& real, int& whole) {
  const bool store = direction == 1;
  // A trace shows the code of the model, and so does its text.
  if (code == LINK_TRACELEVEL && store && state.text.MODELHIDDEN > 0) return 1;
  // The text length answers to direction 0 alone, while the sense refuses only direction 1 and can
  // be read with any other.
  if ((code == LINK_TEXTLENGTH && direction != 0) || (code == LINK_SENSE && store)) return 1; // only read
  for (const OPTIONITEM& item : OPTIONITEMS)
    if (item.code == code) return linkOption(state, store, item.name, real, whole);
  for (const ITEM& item : ITEMS) {
    if (item.code != code) continue;
    if (store && item.store) return item.store(state, whole), 0;
    // Storing into a read-only item also ends up here: whole receives the present value and the
    // result is 1. A read returns 0.
    whole = item.read(state);
    return store;
  }
  // An unknown code gives -1 for both numbers on a read with direction 0; otherwise the arguments
  // stay as they were.
  if (direction == 0) real = whole = -1;
  return 1;
}
