/*
 * Carries out the commands BIP and RANGE on the session's options and solution. BIP reads a number
 * or NONE from the command line, prompting for it, and stores it in HURDLE and IHURDLE. RANGE
 * passes a chain of conditions before RANGEREPORT prints; where one fails, a message takes the
 * report's place.
 */
#include "engine/commands/hurdle_and_range.h"

#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/range_report.h"
#include "engine/reports/solution_report.h"
#include "engine/session/input.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

void DOBIP(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  PROMPTREAD(state, "BIP Value?");
  // CMDPOS counts from 1 and CMDLEN is the last position: with 3 and 6 this is substr(2, 4),
  // characters 3 to 6. It is taken before the sign is read, so NONE is compared with the whole
  // answer.
  const std::string_view answer =
      io.CMDLEN < 1 ? "" : std::string_view(io.CMDLINE).substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1);
  double sign = GETCMDSIGN(state) < 0 ? -1 : 1, value;
  if (answer == "NONE") {
    // Only the flag is cleared; HURDLE keeps its old number, which therefore means nothing while
    // IHURDLE is 0.
    state.options.IHURDLE = 0;
    WRITELINE(state, io.OUTFILE, " Bound on integer solution: NONE");
  } else if (!answer.empty() && GETCMDNUMBER(state, value)) {
    state.options.HURDLE = sign * value;
    state.options.IHURDLE = 1;
    WRITELINE(state, io.OUTFILE, " Bound on integer solution:" + FMTGENERAL(state.options.HURDLE, 20, 8));
  } else {
    ERRMSH(state, MSG_DISREGARDED);
    // Drops the rest of the line; the bound that was in force stays.
    io.CMDLEN = 0;
    return;
  }
  WRITEBLANKLINES(state, io.OUTFILE, 1);
}

void DORANGE(ENGINESTATE& state) {
  constexpr int WITHRANGES = 2;
  if (!CHKMODELTEXT(state, true)) return;
  const bool solved = state.solution.SOLVALID || state.solution.DUALSVALID;
  // The first condition that holds picks the message, so a missing solution is reported before
  // integer variables, quadratic terms or the DUALCO setting. Valid duals alone count as solved.
  const int refusal = !solved                              ? MSG_UNDEFINEDSOLUTION
                      : state.gen.NINTVARS > 0             ? MSG_INTEGERRANGES
                      : state.gen.NQNZ > 0                 ? MSG_QUADRATICRANGES
                      : state.options.DUALCO != WITHRANGES ? MSG_RANGESOFF
                                                           : 0;
  if (refusal) return ERRMSH(state, refusal);
  // An outdated solution only earns a message; the report is still printed.
  if (!TSTOPT(state)) ERRMSH(state, MSG_OUTDATED);
  RANGEREPORT(state);
}
