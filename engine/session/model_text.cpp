/*
 * Keeps the model text in two blocks of the engine's memory, one with the characters without line
 * ends and one with the start of each line. Changes are made on a TEXTLINES copy, which
 * SETMODELLINES then puts in place as a whole. Text comes in as one string, as ready lines, or
 * line by line from the input up to its END.
 */
#include "engine/session/model_text.h"

#include <algorithm>

#include "engine/core/files.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"
#include "engine/session/syntax_mode.h"

namespace {

// A line may begin with the number that LOOK printed in front of it.
std::string_view withoutNumber(std::string_view line) {
  // " 12] X = 1;" becomes " X = 1;", and "12]" an empty line. Without a digit, or with something
  // other than ']' right behind the digits, the line stays as it is.
  std::size_t digits = std::min(line.find_first_not_of(' '), line.size());
  std::size_t bracket = line.find_first_not_of("0123456789", digits);
  if (bracket == line.npos || bracket == digits || line[bracket] != ']') return line;
  line.remove_prefix(bracket + 1);
  return trimmed(line).empty() ? std::string_view() : line;
}

// Neither the old model nor a part of the new one may be solved in its place.
void refuseText(ENGINESTATE& state) {
  RLSCOMPANDGEN(state);
  (void)SETMODELLINES(state, {}); // no lines always fit
  SHOWMODEL(state);
  ERRMSH(state, MSG_NOMEMORY);
}

// A text that has just taken the place of another.
void adopt(ENGINESTATE& state, bool lpsyntax) {
  SHOWMODEL(state);
  SETSYNTAXMODE(state, lpsyntax);
  NULLNAME();
}

} // namespace

bool ISENDWORD(std::string_view line) {
  // Blanks don't count, not even within the word: "E N D" and "end ! done" are taken, "ENDING" and
  // "END;" are not.
  std::string_view rest = "END";
  for (const char c : line) {
    if (c == ' ') continue;
    if (rest.empty()) return c == '!';
    if (UPCASECHAR(c) != rest.front()) return false;
    rest.remove_prefix(1);
  }
  return rest.empty();
}

std::size_t FINDEND(std::string_view line) {
  // The word may begin the line or follow a semicolon. "X=1; END" gives 4, so the blank in front
  // of the word belongs to the END part; npos means that there is none.
  for (std::size_t start = 0;; ++start) {
    if (ISENDWORD(line.substr(start))) return start;
    start = line.find(';', start);
    if (start == line.npos) return start;
  }
}

TEXTLINES EXTENDED(const TEXTLINES& model, const TEXTLINES& more) {
  TEXTLINES lines;
  bool done = false;
  auto extend = [&] {
    for (int k = 1; k <= more.count(); ++k) lines.add(more.line(k));
    done = true;
  };
  for (int k = 1; k <= model.count(); ++k) {
    std::string_view line = model.line(k);
    // Only the first END takes the new lines. A line "X=1; END" is split into "X=1;", the new
    // lines and " END"; without an END they go to the bottom.
    if (const std::size_t end = done ? line.npos : FINDEND(line); end != line.npos) {
      if (end > 0) lines.add(line.substr(0, end));
      extend();
      line.remove_prefix(end);
    }
    lines.add(line);
  }
  if (!done) extend();
  return lines;
}

TEXTLINES SPLITLINES(std::string_view given) {
  TEXTLINES lines;
  if (given.empty()) return lines;
  std::string text(given.substr(0, given.find(TEXTTERMINATOR)));
  MENDBLANKS(text);
  lines.characters.reserve(text.size());
  std::size_t end;
  for (std::size_t start = 0;; start = end) {
    // A run of carriage returns, with or without a line feed behind it, is one line end. A line
    // end at the very end of the text gives an empty last line, so "A" with a line feed makes two
    // lines.
    end = std::min(text.find_first_of("\r\n", start), text.size());
    lines.add(std::string_view(text).substr(start, end - start));
    if (end == text.size()) break;
    while (end < text.size() && text[end] == '\r') ++end;
    if (end < text.size() && text[end] == '\n') ++end;
  }
  std::replace(lines.characters.begin(), lines.characters.end(), '\t', ' ');
  return lines;
}

bool BEGINSMODEL(const ENGINESTATE& state) {
  std::string line(trimmed(MODELLINE(state, 1)));
  UPCASELINE(line);
  return line.starts_with("MODEL:");
}

TEXTLINES MODELLINES(const ENGINESTATE& state) {
  TEXTLINES lines;
  if (state.text.NLINES < 1) return lines;
  // LINESTART counts from 1 and leaves entry 0 unused; the entry behind the last line tells where
  // the text ends. For "AB" and "C" it holds 1, 3, 4, while TEXTLINES has 0, 2, 3.
  auto starts = ints(state, state.text.LINESTART);
  auto characters = chars(state, state.text.HCHARS);
  lines.characters.assign(characters.begin(), starts[state.text.NLINES + 1] - 1);
  lines.starts.resize(state.text.NLINES + 1);
  for (int k = 0; k <= state.text.NLINES; ++k) lines.starts[k] = starts[k + 1] - 1;
  return lines;
}

bool SETMODELLINES(ENGINESTATE& state, const TEXTLINES& lines) {
  BLOCK<int> starts;
  BLOCK<char> characters;
  const int64_t size = int64_t(lines.characters.size());
  // Both blocks are made before the old ones are given up, so a failure leaves the old text in
  // place. Lines that are all empty have no characters but still get a block of 1.
  if (lines.count() > 0 && (size >= HUGECOUNT || !SIZEBLK(state, characters, std::max<int64_t>(size, 1)) ||
                            !SIZEBLK(state, starts, lines.count() + 2))) {
    RLSBLK(state, characters);
    return false;
  }
  RLSBLK(state, state.text.HCHARS);
  RLSBLK(state, state.text.LINESTART);
  state.text.HCHARS = characters;
  state.text.LINESTART = starts;
  state.text.NLINES = lines.count();
  if (lines.count() == 0) return true;
  std::copy(lines.characters.begin(), lines.characters.end(), chars(state, characters).begin());
  auto start = ints(state, starts);
  for (int k = 0; k <= lines.count(); ++k) start[k + 1] = lines.starts[k] + 1;
  return true;
}

bool SAMEMODELTEXT(const ENGINESTATE& state, std::string_view text) {
  TEXTLINES held = MODELLINES(state), given = SPLITLINES(text);
  return held.starts == given.starts && held.characters == given.characters;
}

bool LOADMODEL(ENGINESTATE& state, std::string_view text) {
  state.text.FOLDER.clear();
  // The same text again returns before SHOWMODEL, so a hidden model stays hidden and keeps its
  // password.
  if (state.text.NLINES >= 1 && SAMEMODELTEXT(state, text)) return true;
  if (!SETMODELLINES(state, SPLITLINES(text))) {
    refuseText(state);
    return false;
  }
  SHOWMODEL(state);
  return true;
}

// A line number out of range gives an empty string. MODELHIDDEN is not looked at here; GTLINE and
// LOOK2 test it themselves.
std::string MODELLINE(const ENGINESTATE& state, int line) {
  if (line < 1 || line > state.text.NLINES) return {};
  auto starts = ints(state, state.text.LINESTART);
  return std::string(chars(state, state.text.HCHARS).begin() + starts[line] - 1,
                     starts[line + 1] - starts[line]);
}

void GTLINE(const ENGINESTATE& state, int line, std::string& buffer) {
  if (line < 1 || line > state.text.NLINES || state.text.MODELHIDDEN > 0) return;
  buffer += MODELLINE(state, line) + "\r\n";
}

void COPYTEXTLIST(ENGINESTATE& state, BLOCK<char>& copy, int& length) {
  length = state.text.NLINES < 1 ? 0 : ints(state, state.text.LINESTART)[state.text.NLINES + 1] - 1;
  if (length < 1 || !SIZEBLK(state, copy, length)) {
    length = 0;
    RLSBLK(state, copy);
    return;
  }
  std::copy_n(chars(state, state.text.HCHARS).begin(), length, chars(state, copy).begin());
}

bool CHKMODELTEXT(ENGINESTATE& state, bool report) {
  const bool held = state.text.NLINES >= 1;
  if (!held && report) ERRMSH(state, MSG_NOMODEL);
  return held;
}

void SHOWMODEL(ENGINESTATE& state) {
  state.text.MODELHIDDEN = 0;
  state.text.HIDEPWD.clear();
}

bool READMODELLINES(ENGINESTATE& state, TEXTLINES& lines, bool keepsend) {
  const std::size_t most = std::size_t(std::max(state.memory.MEMTOTAL, 1)) * sizeof(int32_t);
  bool fits = true;
  for (;;) {
    std::string line;
    int pos = 0, len = 0;
    READCMDLINE(state, state.io.ASKPROMPT, line, pos, len, false);
    if (state.io.INPUTENDED && len == 0) {
      WRITELINE(state, state.io.OUTFILE, " The input ended before the END of the model.");
      break;
    }
    // With `keepsend` the END must have a line to itself and is stored with the text; otherwise it
    // may follow a semicolon and is left out.
    const std::size_t end = keepsend ? (ISENDWORD(line) ? 0 : line.npos) : FINDEND(line);
    if (end == 0 && !keepsend) break;
    // Past the limit the lines are still read up to the END, but dropped; else the rest of the
    // model would be taken for commands.
    fits = fits && lines.characters.size() + lines.starts.size() * sizeof(int) < most;
    if (fits) lines.add(end == 0 ? trimmed(line) : withoutNumber(std::string_view(line).substr(0, end)));
    if (end != line.npos) break;
  }
  state.io.CMDLEN = 0;
  return fits;
}

void MODELENTRY(ENGINESTATE& state, bool extend, bool lpsyntax, bool thisline) {
  IOSTATE& io = state.io;
  if (extend && state.text.MODELHIDDEN > 0) return ERRMSH(state, MSG_DISREGARDED);
  // A new text replaces the old one. More lines for a text in lpsyntax go behind its last line;
  // otherwise EXTENDED puts them in front of its END.
  const bool isnew = !extend || state.text.NLINES < 1;
  TEXTLINES lines;
  if (!isnew && lpsyntax) lines = MODELLINES(state); // goes on behind its END
  bool ended = thisline;
  // The command line itself is the first line of the text, taken from its beginning and as typed.
  // With `thisline` it is the only one, and nothing more is read.
  if (thisline || (!extend && io.CMDLEN >= io.CMDPOS)) {
    const std::string_view first = std::string_view(io.ORIGLINE).substr(0, io.CMDLEN);
    const std::size_t end = lpsyntax ? first.npos : FINDEND(first);
    lines.add(first.substr(0, end));
    ended |= end != first.npos;
  }

  const std::string folder = FOLDEROFUNIT(state, io.INUNIT);
  const bool fits = ended || READMODELLINES(state, lines, lpsyntax && isnew);
  io.CMDLEN = 0;
  if (!isnew && !lpsyntax) lines = EXTENDED(MODELLINES(state), lines);

  if (isnew) {
    RLSCOMPANDGEN(state);
    state.text.FOLDER = folder;
  }
  if (!fits || !SETMODELLINES(state, lines)) return refuseText(state);
  adopt(state, lpsyntax);
}

bool STOREMODELTEXT(ENGINESTATE& state, const TEXTLINES& lines) {
  RLSCOMPANDGEN(state);
  state.text.FOLDER.clear();
  if (!SETMODELLINES(state, lines)) {
    ERRMSH(state, MSG_NOMEMORY);
    return false;
  }
  adopt(state, false);
  return true;
}

std::string GETMODEL(const ENGINESTATE& state) {
  std::string text;
  for (int k = 1; k <= state.text.NLINES; ++k) GTLINE(state, k, text);
  return text;
}

// Room for what GETMODEL gives, two characters more for each line, and one character besides.
// Three empty lines need 0 + 2 * 3 + 1 = 7, where the first figure has only 3 + 2 = 5; one line of
// 10 characters needs 13 and gets 23.
int64_t GETMODELSIZE(const ENGINESTATE& state) {
  const int64_t lines = state.text.MODELHIDDEN > 0 ? 0 : state.text.NLINES;
  const int64_t size = lines < 1 ? 0 : ints(state, state.text.LINESTART)[lines + 1] - 1;
  // Programs may count on the first figure; many empty lines need the second.
  return std::max(lines + 2 * (size + 1), size + 2 * lines + 1);
}

void DELETELINES(ENGINESTATE& state, int first, int last) {
  first = std::max(first, 1);
  last = std::min(last, state.text.NLINES);
  if (last < first) return;
  TEXTLINES held = MODELLINES(state), kept;
  for (int k = 1; k <= held.count(); ++k)
    if (k < first || k > last) kept.add(held.line(k));
  if (!SETMODELLINES(state, kept)) return ERRMSH(state, MSG_NOMEMORY);
  // With the last line gone, the hidden state and its password go too.
  if (state.text.NLINES == 0) SHOWMODEL(state);
}
