/*
 * Raises numbered messages. ERRMSH first records the error in state.errors, then decides whether
 * anything is said at all, and writes to the console and, if output is diverted, a second time to
 * that unit. For each unit writeMessage fetches the catalogue entry, has MESSAGELINES fill in the
 * arguments, and adds the view of the place and a hint. The arguments in state.errors are read
 * while writing, so they must stay as the caller set them until ERRMSH returns.
 */
#include "engine/messages/errmsh.h"

#include <algorithm>
#include <iterator>

#include "engine/core/clock.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/core/text_scanners.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/catalogue.h"
#include "engine/messages/message_text.h"
#include "engine/messages/syntax_hint.h"
#include "engine/session/look.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"

namespace {

constexpr const char* GENERICMESSAGE = "  An unexpected error occurred.  Please contact PERSA.\n"
                                       "  Systems Technical Support.";

// The binary search needs MESSAGES ascending by number. Numbers above MSG_SERIOUS share its entry,
// and a number that has no entry gets the generic text without a view.
MESSAGE findMessage(int number) {
  const MESSAGE* end = MESSAGES + NMESSAGES;
  const MESSAGE* found = std::lower_bound(MESSAGES, end, std::min<int>(number, MSG_SERIOUS),
                                          [](const MESSAGE& message, int n) { return message.number < n; });
  if (found != end && found->number == std::min<int>(number, MSG_SERIOUS)) return *found;
  return {number, NOVIEW, GENERICMESSAGE};
}

// Why work stopped is told once, however many levels notice it.
bool isSilent(ENGINESTATE& state, int error) {
  if (error != MSG_INTERRUPT && error != MSG_TIMELIMIT && error != MSG_ITERATIONLIMIT &&
      error != MSG_INTERNAL)
    return false;
  // One counter serves all four: once a time limit has been told, an interrupt that follows is
  // silent too.
  return ++state.errors.ONCEMSGCOUNT >= 2;
}

// These tell what a model's answer is, or something about it; after all others what was asked for isn't done.
bool isError(int message) {
  // Any number not listed here sets FAILED, so a new message that is a mere remark has to be
  // added.
  constexpr int REMARKS[] = {MSG_INFEASIBLE,       MSG_LOCALLYINFEASIBLE,
                             MSG_UNBOUNDED,        MSG_NOSOLUTION,
                             MSG_TIMELIMIT,        MSG_ITERATIONLIMIT,
                             MSG_POORLYSCALED,     MSG_TRUNCATED,
                             MSG_NAMECLASH,        MSG_OUTDATED,
                             MSG_NODUALS,          MSG_LINEARIZATIONOFF,
                             MSG_MULTISTARTOFF,    MSG_PATCHED,
                             MSG_DUALSFAILED,      MSG_STOCHASTICLINEARIZATION,
                             MSG_MANYSCENARIOS,    MSG_NOROOT,
                             MSG_CONFLICTINGBOUNDS};
  return std::find(std::begin(REMARKS), std::end(REMARKS), message) == std::end(REMARKS);
}

void showModelLine(ENGINESTATE& state, int unit) {
  int line = state.errors.ERRLINE;
  // ERRLINE means something only while ERRSEEN is set, and a hidden model must not show its lines.
  // The blank line at the end is written in either case.
  if (state.text.MODELHIDDEN <= 0 && state.errors.ERRSEEN && line >= 1 && line <= state.text.NLINES) {
    WRITEBLANKLINES(state, unit, 1);
    WRITELINE(state, unit, "  The error occurred on or near the following line:");
    {
      // The width and the diversion to unit are meant for the listing by LOOK2 alone, hence the
      // inner block.
      KEPT width(state.options.LINLEN, 70);
      KEPT there(state.io.DIVERTFILE, unit);
      LOOK2(state, line, line, false, true, true, 0);
    }
    GOTOLF(line);
  }
  WRITEBLANKLINES(state, unit, 1);
}

// The line with a mark below the place, without what stands far from it.
void showPlace(ENGINESTATE& state, int unit, const TEXTMARK& place) {
  // Up to 25 characters remain on either side of the mark. With 100 characters and column 60,
  // start becomes 35 and end 85; with column 10, start stays 0 and only the end moves, to 35.
  constexpr int REACH = 25;
  if (state.text.MODELHIDDEN > 0 || place.line == 0) return;
  int start = 0, end = static_cast<int>(place.text.size()) - 1;
  if (end - start > 2 * REACH) start = std::max(start, place.column - REACH);
  if (end - start > 2 * REACH) end = std::min(end, place.column + REACH);

  std::string prefix = " " + FMTFIXED(place.line, 6) + "] ";
  WRITELINE(state, unit, prefix + place.text.substr(start, end - start + 1));
  // column counts from 0, so prefix plus column less the part cut off in front is the number of
  // blanks before the mark.
  WRITELINE(state, unit, std::string(prefix.size() + place.column - start, ' ') + "^");
  GOTOLF(place.line);
}

void showNamePlace(ENGINESTATE& state, int unit) {
  const bool named = state.errors.ERRARG[1] < 0 && state.errors.ERRSEEN; // else an expression, or no line
  const TEXTMARK place = named ? PLACEOFNAME(state, state.errors.ERRLINE, state.errors.ERRTEXT) : TEXTMARK{};
  // Where the name is not found in the line, the whole line is shown instead.
  if (place.line == 0) return showModelLine(state, unit);
  WRITEBLANKLINES(state, unit, 1);
  showPlace(state, unit, place);
}

void showLibraryText(ENGINESTATE& state, int unit) {
  if (state.errors.ERRARG[1] < 1) return;
  char text[1000] = "";
  // If the library has no words for the code, the message stands without them.
  if (QSgetErrorMessage(state.gen.QSENV, state.errors.ERRARG[1], text) != 0) return;
  KEPT width(state.options.LINLEN, 200);
  WRITELINE(state, unit, std::string("  ") + text);
}

void showView(ENGINESTATE& state, int unit, MESSAGEVIEW view) {
  // What a run has found lies in a line that is known, but at no place in the scanner's buffer.
  const bool placed = view == PLACE || view == PLACEATONCE;
  if (placed && state.errors.ERRSEEN && !state.errors.ERRPOSKNOWN) view = MODELLINE;
  switch (view) {
  case NOVIEW: break;
  case MODELLINE: showModelLine(state, unit); break;
  case NAMEPLACE: showNamePlace(state, unit); break;
  case LATEPLACE:
    WRITEBLANKLINES(state, unit, 1);
    // Messages with this view need at least one entry in LATE.
    showPlace(state, unit, state.program.LATE.front().place);
    break;
  case LIBRARYTEXT: showLibraryText(state, unit); break;
  case PLACE:
    // SHOWERRPOS writes nothing when the position is unknown, and then the blank line would stand
    // alone.
    if (state.errors.ERRPOSKNOWN) WRITEBLANKLINES(state, unit, 1);
    [[fallthrough]];
  case PLACEATONCE: SHOWERRPOS(state, unit, state.errors.ERRARG[1]); break;
  }
}

// What a line has no room for goes on in the next one.
void writeWhole(ENGINESTATE& state, int unit, std::string line) {
  // The indent is at most 10 and the width at least 40, so continuation lines always have room for
  // text.
  const std::size_t width = std::max(state.options.LINLEN, 40),
                    indent = std::min<std::size_t>(line.find_first_not_of(' '), 10);
  while (line.size() > width) {
    std::size_t end = line.rfind(' ', width);
    // A blank within the indent is no place to break: the continuation gets the same indent again,
    // and the line would never become shorter. Such a line is split hard at the width.
    if (end == line.npos || end <= indent) end = width;
    WRITELINE(state, unit, line.substr(0, end));
    // The blank at the break is dropped; a hard break loses no character.
    line = std::string(indent, ' ') + line.substr(line[end] == ' ' ? end + 1 : end);
  }
  WRITELINE(state, unit, line);
}

// What to do about it, where that can be said in a line.
std::string hintFor(const ENGINESTATE& state, int error) {
  constexpr int MUCH = 500;
  switch (error) {
  case MSG_SYNTAX:
    // Without a known place there is nothing to judge, and a hint could give away a hidden model.
    if (!state.errors.ERRPOSKNOWN || state.text.MODELHIDDEN > 0) return "";
    return SYNTAXHINT(state, PLACEOF(state, state.errors.ERRARG[1]));
  case MSG_NOMEMORY:
  case MSG_COMPILERMEMORY:
  case MSG_SETMEMORY:
  case MSG_GENERATIONSPACE:
    // Suggests four times the present limit but no less than 500: 100 gives 500, 200 gives 800.
    return "For more memory type SET MXMEMB " + std::to_string(std::max(MUCH, 4 * state.options.MXMEMB)) +
           " and FREEZE, then start the program again.";
  default: return "";
  }
}

void writeMessage(ENGINESTATE& state, int unit, int error) {
  MESSAGE message = findMessage(error);
  for (const std::string& line : MESSAGELINES(state, message.text)) writeWhole(state, unit, line);
  showView(state, unit, message.view);
  if (const std::string hint = hintFor(state, error); !hint.empty()) writeWhole(state, unit, "  " + hint);
  WRITEBLANKLINES(state, unit, 1);
  PRINTB();
}

} // namespace

void ERRMSH(ENGINESTATE& state, int error) {
  if (error == MSG_OUTOFMEMORY) error = MSG_NOMEMORY;
  // Recorded before the test below, so that a caller who awaited the error still finds its number
  // here.
  state.errors.LASTERROR = error;
  // An awaited error is swallowed once: it neither prints nor sets FAILED, and AWAITED goes back
  // to -1 so that a second one is told.
  if (error == state.errors.AWAITED) {
    state.errors.AWAITED = -1;
    return;
  }
  // FAILED is set before the silent return, so terse output does not hide a failure from the
  // state. A later remark does not clear it.
  state.errors.FAILED = state.errors.FAILED || isError(error);
  if (state.options.TERSEO >= 3 || isSilent(state, error)) return;
  KEPT speaking(state.io.OUTSUPPRESS, 0);
  KEPT stable(state.io.STABILITYFLAG, false);

  int console = state.io.OUTFILE;
  WRITEERRTEXT(state, console, error);
  PRINTB();
  RECORD(state, 1);
  writeMessage(state, console, error);
  {
    const CLOCKHELD held(state);
    EBOX(error);
  }
  RECORD(state, 0);
  PRINTB();

  int diverted = state.io.DIVERTFILE;
  // Without this test a run whose output is not diverted would print the message twice.
  if (diverted == console) return;
  WRITEERRTEXT(state, diverted, error);
  writeMessage(state, diverted, error);
}

void COMPILEERRMSG(ENGINESTATE& state, int error) {
  // ERRSEEN holds for this one message only; it is what lets showModelLine and showNamePlace use
  // ERRLINE.
  state.errors.ERRSEEN = true;
  ERRMSH(state, error);
  state.errors.ERRSEEN = false;
}

void WRITEERRTEXT(ENGINESTATE& state, int unit, int error) {
  // A program with windows shows the number in its error window.
  if (unit == state.io.OUTFILE && state.options.ERRDLG && state.host.GUISESSION) return;
  WRITEAPART(state, unit, " [Error Code:" + FMTFIXED(error, 5) + "]");
}

TEXTMARK PLACEOF(const ENGINESTATE& state, int position) {
  const READERSTATE& reader = state.reader;
  int length = std::min(reader.BUFFEND, static_cast<int>(reader.INPUTBUF.size()));
  if (position < 1 || position > length) return {};

  // The line of the text that the position lies in: what stands between two line markers.
  int line = reader.CURLINE, start = 1, end = length;
  for (int i = 1; i <= length; i++) {
    if (reader.INPUTBUF[i - 1] != LINEMARK) continue;
    if (i > position) {
      end = i - 1;
      break;
    }
    // A marker cut off by the end of the buffer has no full number to read.
    if (i + MARKERLENGTH - 1 > length) break;
    line = CHR4TOINT(std::string_view(reader.INPUTBUF).substr(i, 4));
    // Steps over the rest of the marker, so that a byte of the line number that equals LINEMARK is
    // not taken for another marker.
    i += MARKERLENGTH - 1;
    start = i + 1;
  }
  // A position inside a marker lies before start and is moved to column 0 of the line that
  // follows.
  return {line, reader.INPUTBUF.substr(start - 1, end - start + 1), std::max(0, position - start)};
}

void SHOWERRPOS(ENGINESTATE& state, int unit, int position) {
  if (state.errors.ERRPOSKNOWN) showPlace(state, unit, PLACEOF(state, position));
}
