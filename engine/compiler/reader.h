// Reads the model text for the compilers: CHARREADER turns it into a stream of characters without comments
// and with the text of include files, FILBUF packs the stream into INPUTBUF, and the scanners take tokens
// from there.
//
// A change of line travels inside the text as a marker of six bytes: LINEMARK, the line number in four bytes,
// low byte first, LINEMARK. Whoever reads the buffer takes CURLINE from it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/codes.h"
#include "engine/core/state.h"

inline bool isNameCharacter(char c) {
  return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_';
}

// What may stand at a place of the text, ready for the scanner: of the literal texts only those that begin
// with the character read are tried, the longest first; behind them the classes of input, the most special
// first.
struct CANDIDATE {
  const char* text;
  int token;
  int next; // state that it leads to
};
struct CANDIDATES {
  std::vector<CANDIDATE> literals[128]; // by first character, in upper case
  std::vector<CANDIDATE> classes;
  void add(const CANDIDATE& candidate);
};

// A token read from the buffer.
struct SCANNED {
  const CANDIDATE* found = nullptr; // null: none fits, or the text has ended
  bool ended = false;               // nothing is left but blanks
  int status = 0;                   // message of an include file that failed; its name stands in MSGBUF

  double real = 0;  // value of a number
  int integer = 0;  // value of an integer
  std::string text; // a name in upper case, or a text
};
void SCANTOKEN(ENGINESTATE& state, const CANDIDATES& candidates, SCANNED& token);

// Takes the next token if it is a number of up to 15 digits, without an exponent, in front of a blank, and
// stands in the buffer already: a short way through long lists of data.
[[nodiscard]] bool SCANPLAINNUMBER(ENGINESTATE& state, double& value);

// The last token as it was typed. It stands in the buffer until that moves on.
std::string_view TYPEDTOKEN(const READERSTATE& reader);

// The next name or text of the buffer, "" when there is none.
std::string SCANNAMETOKEN(ENGINESTATE& state);
std::string SCANTOKENTEXT(ENGINESTATE& state);

// The next character that is no blank and stands in no comment; blank when the text is exhausted. A blank as
// the comment character reads comments too. A line below 0 leaves CURLINE alone.
char GETKX2(ENGINESTATE& state, char comment, std::string_view text, int& position, int end, int line = 0);

// The same over INPUTBUF, refilled when it runs short: NEXTCHARACTER reads it, PEEKCHARACTER leaves it there.
char NEXTCHARACTER(ENGINESTATE& state);
char PEEKCHARACTER(ENGINESTATE& state);

// The next character, blanks left out unless `stopatblank`; follows quotes, inside which nothing is a
// comment.
char GETKX3(ENGINESTATE& state, char comment, char& quote, std::string_view text, int& position, int end,
            bool stopatblank);

// The next character as it stands; LINEMARK for a line marker and at the end of the text.
char GETINPUTCHAR(ENGINESTATE& state, std::string_view text, int& position, int end, int line = 0);

// Refills INPUTBUF, up to an include file that fails; SCANTOKEN hands that out.
void FILBUF(ENGINESTATE& state);

// Fills the buffer, so that a look at the next few tokens does not move it.
void readAhead(ENGINESTATE& state);

// All characters of the model text, without line ends. Valid until the next allocation.
std::string_view modelText(const ENGINESTATE& state);
size_t modelTextHash(const ENGINESTATE& state); // tells whether it has changed
// Whether nothing is left but blanks and comments.
bool textEnded(ENGINESTATE& state);

// Forgets whatever was read, so that the next token is the first of the model text.
void RESETREADER(ENGINESTATE& state);
