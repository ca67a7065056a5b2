/*
 * Turns the model's text and the files it includes into one buffered stream and cuts tokens from
 * it. FILBUF tops up INPUTBUF through copyPlainText and CHARREADER, which replace comments with
 * blanks, insert line markers and turn to readInclude after an @FILE( request. SCANTOKEN skips
 * blanks and markers and takes the first candidate that matches. The position lives in the shared
 * READERSTATE from call to call, so RESETREADER has to run before another text is read. A failed
 * read is kept in FAILURE until SCANTOKEN passes it on.
 */
#include "engine/compiler/reader.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

constexpr int MAXINCLUDES = 256;
constexpr int MAXPATH = 512;

// The number always fills four characters between two marks, so scanners can step over a marker by
// its fixed length without looking for its end.
void appendMarker(std::string& text, int line) {
  text += LINEMARK;
  text += INTTOCHR4(line);
  text += LINEMARK;
}

// Takes the file name of an @FILE( request, whose "FILE(" ends at `position`, and opens the file, or goes on
// with it where it was suspended. The answer is 0 or a message.
FAILURE openInclude(ENGINESTATE& state, std::string_view text, int& position) {
  READERSTATE& reader = state.reader;
  int end = static_cast<int>(text.size());
  int start = position;
  while (start < end && text[start] == ' ') start++;
  // A name without quotes is treated as one closed by ")", so a single search finds the end of
  // either kind.
  char quote = start < end && (text[start] == '\'' || text[start] == '"') ? text[start++] : ')';
  size_t close = text.find(quote, start);
  std::string name(text.substr(start, std::min(close, text.size()) - start));
  if (quote == ')') name.erase(name.find_last_not_of(' ') + 1);
  // Stored before the checks, so that a message about a bad name can show it, cut to MAXPATH.
  state.errors.MSGBUF = name.substr(0, MAXPATH);
  if (close == text.npos || name.size() > MAXPATH) return MSG_FILENAME;
  if (quote != ')') {
    close = text.find_first_not_of(' ', close + 1);
    if (close == text.npos || text[close] != ')') return MSG_FILENAME;
  }
  name = SOURCEOFMODEL(state, name);
  std::string path = FULLPATHC(name);
  // Files are compared by full path, so a suspended file is found again and neither opened twice
  // nor counted twice.
  auto known = std::find_if(reader.INCLUDEFILES.begin(), reader.INCLUDEFILES.end(),
                            [&](const INCLUDEFILE& file) { return file.path == path; });
  if (known == reader.INCLUDEFILES.end()) {
    if (reader.INCLUDEFILES.size() >= MAXINCLUDES) return MSG_MANYFILES;
    int unit = FOPENC(state, name, FILE_READ);
    if (!unit) return MSG_FILENOTOPENED;
    reader.INCLUDEFILES.push_back({path, unit, {}});
    known = reader.INCLUDEFILES.end() - 1;
  }
  // INCLUDE counts from 1, because 0 means that the model's own text is being read.
  reader.INCLUDE = static_cast<int>(known - reader.INCLUDEFILES.begin()) + 1;
  // A suspended file goes on behind its SUSPENDCHAR. For a new file the rest is empty, which makes
  // readInclude fetch the first line.
  reader.INCLUDELINE = std::exchange(known->rest, {});
  reader.INCLUDEPOS = 0;
  position = static_cast<int>(close) + 1;
  return 0;
}

// Whether a quote begins a text. It doesn't when nothing in its line closes it, or in a title without quotes
// around it, which ends at its ";".
bool opensText(std::string_view line, size_t quote) {
  // The apostrophe in DON'T opens nothing if it is the only one in its line.
  if (line.find(line[quote], quote + 1) == line.npos) return false;
  std::string before(line.substr(0, quote));
  // Only the statement that holds the quote counts, and of it the part before any earlier quote,
  // "(" or "=".
  before.erase(0, before.rfind(';') + 1); // npos + 1 is 0
  before.resize(std::min(before.find_first_of("'\"(="), before.size()));
  UPCASELINE(before);
  constexpr std::string_view WORD = "TITLE ";
  const size_t title = before.find(WORD);
  // In "TITLE Bob's and Ann's plan;" there is a word between TITLE and the quote, so no text
  // opens; in "TITLE 'Plan';" there are only blanks and one does. SUBTITLE is not the word, as a
  // name character stands before it.
  return title == before.npos || (title > 0 && isNameCharacter(before[title - 1])) ||
         before.find_first_not_of(' ', title + WORD.size()) == before.npos;
}

// Appends the next character of the include file, with a blank before it for the blanks, comments and line
// ends that it skipped.
FAILURE readInclude(ENGINESTATE& state) {
  // No line markers are written here, so CURLINE stays at a line of the model while an included
  // file is read.
  READERSTATE& reader = state.reader;
  INCLUDEFILE& file = reader.INCLUDEFILES[reader.INCLUDE - 1];
  bool gap = false, comment = false;
  for (;;) {
    // A loop, since a line may be empty. A quote still open is dropped at the line's end, but a
    // comment goes on into the next line.
    while (reader.INCLUDEPOS >= static_cast<int>(reader.INCLUDELINE.size())) {
      gap = true;
      reader.INCLUDEPOS = 0;
      reader.QUOTESTATE = '\0';
      if (!FGETSC(state, file.unit, reader.INCLUDELINE)) {
        bool whole = FEOFC(state, file.unit);
        // The path must be copied before the erase below, which ends the life of `file`.
        if (!whole) state.errors.MSGBUF = file.path;
        CLOSEINPUT(state, file.unit);
        // Once read to its end the file is forgotten, so another request for the same path starts
        // it from the top.
        reader.INCLUDEFILES.erase(reader.INCLUDEFILES.begin() + reader.INCLUDE - 1);
        reader.INCLUDE = 0;
        reader.INCLUDELINE.clear();
        reader.INPUTBUF += ' ';
        return whole ? 0 : int{MSG_FILENOTREAD};
      }
      reader.INCLUDELINE.resize(std::min(reader.INCLUDELINE.find('\0'), reader.INCLUDELINE.size()));
    }
    char c = reader.INCLUDELINE[reader.INCLUDEPOS++];
    // Within quotes the comment and suspend characters are plain text; only a tab is changed.
    if (reader.QUOTESTATE) {
      if (c == reader.QUOTESTATE) reader.QUOTESTATE = '\0';
      reader.INPUTBUF += c == '\t' ? ' ' : c;
      return 0;
    }
    if (comment) {
      // The ";" that ends a comment is swallowed with it, and the gap leaves one blank in its
      // place.
      comment = c != ';';
    } else if (c == ' ' || c == '\t') {
      gap = true;
    } else if (c == state.io.COMMENTCHAR) {
      gap = comment = true;
    } else if (c == reader.SUSPENDCHAR) {
      // The unit stays open and the rest of the line is kept for the next @FILE( request with this
      // path.
      file.rest = reader.INCLUDELINE.substr(reader.INCLUDEPOS);
      reader.INCLUDE = 0;
      reader.INCLUDELINE.clear();
      reader.INPUTBUF += ' ';
      return 0;
    } else {
      if ((c == '\'' || c == '"') && opensText(reader.INCLUDELINE, reader.INCLUDEPOS - 1))
        reader.QUOTESTATE = c;
      if (gap) reader.INPUTBUF += ' ';
      reader.INPUTBUF += c;
      return 0;
    }
  }
}

// Appends the next character of the stream to INPUTBUF, with what belongs before it: a line marker, or the
// blank that stands for a comment.
FAILURE CHARREADER(ENGINESTATE& state, std::string_view text, bool& ended) {
  READERSTATE& reader = state.reader;
  if (reader.INCLUDE) return readInclude(state);
  if (reader.TEXTPOS >= static_cast<int>(text.size())) return ended = true, 0;

  auto linestart = ints(state, state.text.LINESTART);
  int end = static_cast<int>(text.size());
  int before = std::clamp(reader.TEXTPOS, 0, end);
  const bool quoted = reader.QUOTESTATE;
  char c = GETKX3(state, state.io.COMMENTCHAR, reader.QUOTESTATE, text, reader.TEXTPOS, end, true);
  // More than one character was passed, so a comment was skipped. Without the blank, the words on
  // both sides of it would run together.
  bool gap = reader.TEXTPOS > before + 1;
  // In plain LP syntax a comment ends with its line.
  while (reader.SYNTAXMODE && c == state.io.COMMENTCHAR && reader.TEXTPOS <= end) {
    // The line is searched for from READERLINE on, because the skipping may already have gone
    // beyond it.
    int line = std::max(reader.READERLINE, 1);
    while (linestart[line + 1] <= reader.TEXTPOS) line++;
    reader.TEXTPOS = linestart[line + 1] - 1;
    c = GETKX3(state, state.io.COMMENTCHAR, reader.QUOTESTATE, text, reader.TEXTPOS, end, true);
    gap = true;
  }
  if (reader.TEXTPOS >= linestart[reader.READERLINE + 1]) {
    while (reader.READERLINE <= state.text.NLINES && linestart[reader.READERLINE + 1] <= reader.TEXTPOS)
      if (++reader.READERLINE > state.text.NLINES) return ended = true, 0;
    appendMarker(reader.INPUTBUF, reader.READERLINE);
    gap = true;
  }
  if (gap) reader.INPUTBUF += ' ';
  if (reader.QUOTESTATE && !quoted) {
    // GETKX3 opens a text at any quote; here, with the line's bounds known, that is undone for a
    // mere apostrophe.
    const int first = linestart[reader.READERLINE] - 1;
    if (!opensText(text.substr(first, linestart[reader.READERLINE + 1] - 1 - first),
                   reader.TEXTPOS - 1 - first))
      reader.QUOTESTATE = '\0';
  }

  if (c == '@' && reader.QUOTESTATE == '\0') {
    // Works on a copy of the position: if the letters don't spell FILE(, nothing is consumed and
    // "@" is stored like any character. Blanks between the letters and either case are accepted.
    int position = reader.TEXTPOS, matched = 0;
    while (matched < 5 && position < end) {
      char next = UPCASECHAR(text[position++]);
      if (next == ' ') continue;
      if (next != "FILE("[matched]) break;
      matched++;
    }
    if (matched == 5) {
      int status = openInclude(state, text, position);
      if (status == 0) reader.TEXTPOS = position;
      return status;
    }
  }
  reader.INPUTBUF += c;
  return 0;
}

// Copies characters that stand for themselves, up to the last but one of the line.
void copyPlainText(ENGINESTATE& state, std::string_view text) {
  READERSTATE& reader = state.reader;
  if (reader.INCLUDE || reader.READERLINE < 1 || reader.READERLINE > state.text.NLINES) return;
  int end = ints(state, state.text.LINESTART)[reader.READERLINE + 1] - 1;
  // The limit matches the one in FILBUF, which leaves room for what one call of CHARREADER can
  // add.
  end = std::min(end, reader.TEXTPOS + reader.BUFFCAP - 8 - static_cast<int>(reader.INPUTBUF.size()));
  int position = reader.TEXTPOS;
  while (position < end) {
    char c = text[position];
    // These characters may begin a comment, a text or a file request, so CHARREADER has to see
    // them.
    if (c == state.io.COMMENTCHAR || c == '\'' || c == '"' || c == '@') break;
    position++;
  }
  if (position > reader.TEXTPOS)
    reader.INPUTBUF.append(text.substr(reader.TEXTPOS, position - reader.TEXTPOS));
  reader.TEXTPOS = std::max(reader.TEXTPOS, position);
}

bool textUsedUp(const ENGINESTATE& state) {
  // After a failure the text does not count as used up, so that the failure is reported and not an
  // ordinary end.
  return !state.reader.INCLUDE && !state.reader.FAILURE &&
         state.reader.TEXTPOS >= static_cast<int>(modelText(state).size());
}

// Keeps the longest text operand, and what follows it, within reach.
void refill(ENGINESTATE& state) {
  const READERSTATE& reader = state.reader;
  if (reader.BUFFEND - reader.BUFFPTR <= state.io.LINEWIDTH + 9 && !textUsedUp(state)) FILBUF(state);
}

// Whether the characters behind the start spell a token's text. Blanks between them do not count; a "*" at
// the text's end takes the rest of the word.
[[nodiscard]] bool scanLiteral(ENGINESTATE& state, const char* text) {
  READERSTATE& reader = state.reader;
  const std::string& buffer = reader.INPUTBUF;
  const char* last = text;
  for (; *text; last = text++) {
    if (*text == ' ') { // at least one blank, which stays
      // The blank is looked at but not taken, and it ends the comparison: in a token's text it can
      // only stand last.
      char next = reader.BUFFPTR < reader.BUFFEND ? buffer[reader.BUFFPTR] : ' ';
      return next == ' ' || next == LINEMARK;
    }
    // Behind a name character "*" stands for the rest of the word; elsewhere it is the character
    // itself.
    if (*text == '*' && isNameCharacter(*last)) {
      while (reader.BUFFPTR < reader.BUFFEND && isNameCharacter(buffer[reader.BUFFPTR])) reader.BUFFPTR++;
      return true;
    }
    char c = reader.BUFFPTR < reader.BUFFEND ? buffer[reader.BUFFPTR] : LINEMARK;
    if (c == ' ' || c == LINEMARK)
      c = GETKX2(state, ' ', buffer, reader.BUFFPTR, reader.BUFFEND);
    else
      reader.BUFFPTR++;
    if (UPCASECHAR(c) != *text) return false;
  }
  // A word ends where the name ends that it could be the beginning of.
  char next = reader.BUFFPTR < reader.BUFFEND ? buffer[reader.BUFFPTR] : ' ';
  // "MAX" is not found at the start of MAXIMUM, but "<" may be followed by anything.
  return !isNameCharacter(*last) || !isNameCharacter(next);
}

std::string_view scanName(ENGINESTATE& state) {
  READERSTATE& reader = state.reader;
  // The result is a view into INPUTBUF and has to be copied before the buffer is filled again.
  int start = reader.BUFFPTR;
  if (start >= reader.BUFFEND || !isNameCharacter(reader.INPUTBUF[start])) return {};
  if (isDigit(reader.INPUTBUF[start]) && !reader.DIGITNAMES) return {};
  while (reader.BUFFPTR < reader.BUFFEND && isNameCharacter(reader.INPUTBUF[reader.BUFFPTR]))
    reader.BUFFPTR++;
  return std::string_view(reader.INPUTBUF).substr(start, reader.BUFFPTR - start);
}

// Where names may begin with a digit, 1990A is one, but 1E5 is a number.
bool isMemberName(const READERSTATE& reader) {
  if (!reader.DIGITNAMES) return false;
  auto at = [&](int i) { return i < reader.BUFFEND ? reader.INPUTBUF[i] : ' '; };
  int end = reader.BUFFPTR;
  while (isDigit(at(end))) end++;
  if (UPCASECHAR(at(end)) == 'E') {
    // In 1E+5 the digit behind the sign makes it a number. In 1EAST no digit follows the E, so it
    // is a name, and plain 12 is none because nothing but digits is there.
    int exponent = end + (at(end + 1) == '+' || at(end + 1) == '-' ? 2 : 1);
    if (isDigit(at(exponent))) return false;
  }
  return end > reader.BUFFPTR && isNameCharacter(at(end));
}

[[nodiscard]] bool scanText(ENGINESTATE& state, bool quoted, std::string& result) {
  READERSTATE& reader = state.reader;
  std::string_view buffer(reader.INPUTBUF);
  size_t start = reader.BUFFPTR, end;
  char quote = buffer[start];
  if (quote == '\'' || quote == '"') {
    end = buffer.find(quote, ++start);
    // When no closing quote exists the position is meaningless; tryCandidate puts it back after
    // the false answer.
    reader.BUFFPTR = static_cast<int>(end) + 1;
  } else {
    if (quoted) return false;
    end = buffer.find_first_of(");,", start);
    reader.BUFFPTR = static_cast<int>(end);
  }
  if (end == buffer.npos) return false;
  std::string_view text = buffer.substr(start, end - start);
  if (text.size() > static_cast<size_t>(state.io.LINEWIDTH) || text.find(LINEMARK) != text.npos) return false;
  // The position equals `end` only for a text without quotes, so blanks at the end of a quoted
  // text are kept.
  if (reader.BUFFPTR == static_cast<int>(end)) text = text.substr(0, text.find_last_not_of(' ') + 1);
  result = text;
  return true;
}

[[nodiscard]] bool scanClass(ENGINESTATE& state, char kind, SCANNED& token) {
  READERSTATE& reader = state.reader;
  switch (kind) {
  case '2': {
    std::string_view name = scanName(state);
    token.text.assign(name);
    UPCASELINE(token.text);
    return !name.empty();
  }
  case '3':
  case '4': return scanText(state, kind == '4', token.text);
  case '5': return TXT2INT(reader.INPUTBUF, reader.BUFFPTR, reader.BUFFEND, token.integer) == 0;
  default: {
    if (isMemberName(reader)) return false;
    int result = TXT2NM(state, reader.INPUTBUF, reader.BUFFPTR, reader.BUFFEND, token.real);
    // An answer of 2 still gives a number but is counted as a warning; 1 means that there is none.
    if (result == 2) reader.NUMWARNCOUNT++;
    return result != 1;
  }
  }
}

[[nodiscard]] bool tryCandidate(ENGINESTATE& state, const CANDIDATE& candidate, int start, int line,
                                SCANNED& token) {
  const char* text = candidate.text;
  bool found =
      text[0] == '!' && isDigit(text[1]) ? scanClass(state, text[1], token) : scanLiteral(state, text);
  if (found) {
    token.found = &candidate;
  } else {
    // A failed scan may have passed markers, so the line has to go back along with the position.
    state.reader.BUFFPTR = start;
    state.reader.CURLINE = line;
  }
  return found;
}

} // namespace

void CANDIDATES::add(const CANDIDATE& candidate) {
  // The first match wins, so narrow classes go first: integer, number, quoted text, name, and last
  // the text without quotes, which takes nearly anything.
  auto rank = [](const CANDIDATE& c) { return std::string_view("51423").find(c.text[1]); };
  // "DATA:" goes before "DATA ", which would match "DATA :" as well.
  auto length = [](const CANDIDATE& c) {
    size_t n = std::strlen(c.text);
    // "DATA:" counts 10 and "DATA " 9, while a shorter "DATA" counts 8.
    return 2 * n - (c.text[n - 1] == ' ');
  };
  if (candidate.text[0] == '!' && isDigit(candidate.text[1])) {
    auto place = std::find_if(classes.begin(), classes.end(),
                              [&](const CANDIDATE& other) { return rank(other) > rank(candidate); });
    classes.insert(place, candidate);
  } else {
    // SCANTOKEN looks rows up by the upper-case first character, so a literal has to be given in
    // upper case.
    auto& row = literals[static_cast<int>(candidate.text[0])];
    auto place = std::find_if(row.begin(), row.end(),
                              [&](const CANDIDATE& other) { return length(other) < length(candidate); });
    row.insert(place, candidate);
  }
}

void SCANTOKEN(ENGINESTATE& state, const CANDIDATES& candidates, SCANNED& token) {
  READERSTATE& reader = state.reader;
  token.found = nullptr;
  token.ended = false;
  char first;
  for (;;) {
    refill(state);
    // Looked at before any candidate is tried; a failure ends the call with `found` null.
    token.status = reader.FAILURE;
    if (token.status > 0) {
      state.errors.MSGBUF = reader.FAILEDFILE;
      return;
    }
    first = GETKX2(state, ' ', reader.INPUTBUF, reader.BUFFPTR, reader.BUFFEND);
    if (first != ' ') break;
    if (textUsedUp(state)) {
      token.ended = true;
      return;
    }
  }
  // TOKENSTART counts from 1, while BUFFPTR steps back onto the token's first character, where
  // each candidate starts.
  reader.TOKENSTART = reader.BUFFPTR--;
  int start = reader.BUFFPTR, line = reader.CURLINE;
  // Literals go before classes, so a keyword is not taken for a name. Characters from 128 on have
  // no row.
  if (static_cast<unsigned char>(first) < 128)
    for (const CANDIDATE& candidate : candidates.literals[static_cast<int>(UPCASECHAR(first))])
      if (tryCandidate(state, candidate, start, line, token)) return;
  for (const CANDIDATE& candidate : candidates.classes)
    if (tryCandidate(state, candidate, start, line, token)) return;
}

bool SCANPLAINNUMBER(ENGINESTATE& state, double& value) {
  constexpr double POWERS[] = {1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                               1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
  READERSTATE& reader = state.reader;
  const char *buffer = reader.INPUTBUF.data(), *end = buffer + reader.BUFFEND;
  int position = reader.BUFFPTR, line = reader.CURLINE;
  char first = GETKX2(state, ' ', reader.INPUTBUF, position, reader.BUFFEND);
  int64_t digits = 0;
  const char *next = buffer + position - 1, *point = nullptr, *start = next;
  // At most 15 characters are taken, so `digits` stays below 1e15, which a double holds exactly.
  for (; isDigit(first) && next < end && next < start + 15; next++) {
    if (isDigit(*next))
      digits = 10 * digits + (*next - '0');
    else if (*next == '.' && !point)
      point = next;
    else
      break;
  }
  // A blank or marker must follow; 3X, 1E5 or a longer number are left to the full scan.
  bool plain = next > start && next < end && (*next == ' ' || *next == LINEMARK);
  // Both are exact, so the quotient is the nearest number.
  value = plain ? static_cast<double>(digits) / POWERS[point ? next - point - 1 : 0] : 0;
  if (!plain || value > ENGINEINF) {
    reader.CURLINE = line;
    return false;
  }
  reader.TOKENSTART = position;
  reader.BUFFPTR = static_cast<int>(next - buffer);
  return true;
}

std::string_view TYPEDTOKEN(const READERSTATE& reader) {
  const int start = reader.TOKENSTART - 1;
  return std::string_view(reader.INPUTBUF).substr(start, reader.BUFFPTR - start);
}

std::string SCANNAMETOKEN(ENGINESTATE& state) {
  if (PEEKCHARACTER(state) == ' ') return {};
  GETKX2(state, ' ', state.reader.INPUTBUF, state.reader.BUFFPTR, state.reader.BUFFEND);
  state.reader.BUFFPTR--;
  std::string name(scanName(state));
  UPCASELINE(name);
  return name;
}

std::string SCANTOKENTEXT(ENGINESTATE& state) {
  static const CANDIDATES text = [] {
    CANDIDATES only;
    only.add({"!3", 1, 0});
    return only;
  }();
  SCANNED token;
  SCANTOKEN(state, text, token);
  return token.found ? token.text : std::string();
}

char GETKX2(ENGINESTATE& state, char comment, std::string_view text, int& position, int end, int line) {
  if (position < 0) position = 0;
  while (position < end) {
    char c = text[position++];
    // Blanks are tested first, so a caller that passes ' ' as the comment character switches
    // comments off.
    if (c == ' ') continue;
    if (c == LINEMARK) {
      // A negative `line` is for looking ahead: the marker is skipped without changing CURLINE.
      if (line >= 0) state.reader.CURLINE = CHR4TOINT(text.substr(position, 4));
      position += MARKERLENGTH - 1;
    } else if (c == comment) {
      size_t close = text.substr(0, end).find(';', position);
      if (close == text.npos) break;
      position = static_cast<int>(close) + 1;
    } else {
      return c;
    }
  }
  // One past the end tells a caller that nothing was found; a character found in the last place
  // leaves `end`.
  position = end + 1;
  return ' ';
}

void readAhead(ENGINESTATE& state) {
  const READERSTATE& reader = state.reader;
  if (reader.BUFFEND - reader.BUFFPTR < reader.BUFFCAP / 2 && !textUsedUp(state)) FILBUF(state);
}

char PEEKCHARACTER(ENGINESTATE& state) {
  refill(state);
  int position = state.reader.BUFFPTR;
  return GETKX2(state, ' ', state.reader.INPUTBUF, position, state.reader.BUFFEND, -1);
}

char NEXTCHARACTER(ENGINESTATE& state) {
  refill(state);
  return GETKX2(state, ' ', state.reader.INPUTBUF, state.reader.BUFFPTR, state.reader.BUFFEND);
}

char GETKX3(ENGINESTATE& state, char comment, char& quote, std::string_view text, int& position, int end,
            bool stopatblank) {
  position = std::clamp(position, 0, end);
  while (position < end) {
    char c = text[position++];
    if (c == ' ') {
      // In plain LP syntax the comment character is returned, and CHARREADER skips to the end of
      // the line itself.
      if (stopatblank) return c;
    } else if (c == comment && !quote && !state.reader.SYNTAXMODE) {
      size_t close = text.substr(0, end).find(';', position);
      if (close == text.npos) break;
      position = static_cast<int>(close) + 1;
    } else {
      if (quote == c)
        quote = '\0';
      else if (!quote && (c == '\'' || c == '"'))
        quote = c;
      return c;
    }
  }
  position = end + 1;
  return ' ';
}

char GETINPUTCHAR(ENGINESTATE& state, std::string_view text, int& position, int end, int line) {
  position = std::clamp(position, 0, end) + 1;
  // The end of the text looks like the end of a line.
  if (position > end) return LINEMARK;
  char c = text[position - 1];
  if (c == LINEMARK) {
    if (line >= 0) state.reader.CURLINE = CHR4TOINT(text.substr(position, 4));
    position += MARKERLENGTH - 1;
  }
  return c;
}

void FILBUF(ENGINESTATE& state) {
  READERSTATE& reader = state.reader;
  // What has been read of the current line stays, so that a message can show the line.
  int consumed = std::min(reader.BUFFPTR, reader.BUFFEND);
  size_t mark = consumed > 0 ? reader.INPUTBUF.rfind(LINEMARK, consumed - 1) : std::string::npos;
  int start = mark == std::string::npos ? 0 : static_cast<int>(mark) + 1;
  // Text already read is kept for at most LINEWIDTH characters, so a long line cannot fill the
  // buffer.
  start = std::max(start, consumed - state.io.LINEWIDTH);
  std::string rest = reader.INPUTBUF.substr(start);
  reader.INPUTBUF.clear();
  reader.INPUTBUF.reserve(reader.BUFFCAP);
  appendMarker(reader.INPUTBUF, reader.CURLINE);
  reader.INPUTBUF += rest;
  // If 40 characters are consumed and the kept part starts at 26, the new marker of 6 takes the
  // place of those 26: everything moves by -20 and BUFFPTR becomes 20.
  int moved = consumed > 0 ? MARKERLENGTH - start : 0;
  reader.BUFFPTR = consumed > 0 ? consumed + moved : 0;
  reader.TOKENSTART = std::max(0, reader.TOKENSTART + moved);
  std::string_view text = modelText(state);
  bool ended = false;
  // One call of CHARREADER may add a marker of 6, a blank and a character, hence the 8.
  while (reader.FAILURE == 0 && !ended && static_cast<int>(reader.INPUTBUF.size()) < reader.BUFFCAP - 8) {
    copyPlainText(state, text);
    reader.FAILURE = CHARREADER(state, text, ended);
    // Copied at once, because MSGBUF may hold something else by the time SCANTOKEN reports the
    // failure.
    if (reader.FAILURE != 0) reader.FAILEDFILE = state.errors.MSGBUF;
  }
  reader.BUFFEND = static_cast<int>(reader.INPUTBUF.size());
}

std::string_view modelText(const ENGINESTATE& state) {
  if (state.text.NLINES < 1) return {};
  // The entry behind the last line is one past the text's end, counted from 1.
  int length = ints(state, state.text.LINESTART)[state.text.NLINES + 1] - 1;
  return {chars(state, state.text.HCHARS).begin(), static_cast<size_t>(length)};
}

size_t modelTextHash(const ENGINESTATE& state) {
  return std::hash<std::string_view>()(modelText(state));
}

bool textEnded(ENGINESTATE& state) {
  while (PEEKCHARACTER(state) == ' ') {
    if (textUsedUp(state)) return true;
    if (state.reader.FAILURE) return false; // the next token tells
    // Only blanks are left in the buffer, so they are marked as read and the next look fetches
    // more.
    state.reader.BUFFPTR = state.reader.BUFFEND;
  }
  return false;
}

void RESETREADER(ENGINESTATE& state) {
  READERSTATE& reader = state.reader;
  // Suspended files are still open, and their units would be lost once the list is cleared.
  for (INCLUDEFILE& file : reader.INCLUDEFILES) CLOSEINPUT(state, file.unit);
  reader.INCLUDEFILES.clear();
  reader.INCLUDE = reader.FAILURE = 0;
  reader.INCLUDELINE.clear();
  reader.INPUTBUF.clear();
  reader.BUFFPTR = reader.BUFFEND = reader.TEXTPOS = reader.READERLINE = 0;
  reader.CURLINE = 1;
  reader.QUOTESTATE = '\0';
  reader.NUMWARNCOUNT = 0;
  reader.DIGITNAMES = false;
}
