/*
 * Takes arguments off the command line, starting at CMDPOS, which counts from 1. The line exists
 * twice with the same positions: CMDLINE in capitals and ORIGLINE as typed. A place found in one
 * is therefore used in the other, and names and quoted texts keep their case.
 */
#include "engine/session/arguments.h"

#include <algorithm>
#include <string_view>

#include "engine/core/text_scanners.h"
#include "engine/session/input.h"

namespace {

std::string_view argument(const std::string& line, const IOSTATE& io) {
  // CMDPOS counts from 1 but is used here as an offset from 0, which skips the blank it stands on:
  // "SET A B" with CMDPOS 4 gives "A B".
  return io.CMDPOS < io.CMDLEN ? std::string_view(line).substr(io.CMDPOS, io.CMDLEN - io.CMDPOS)
                               : std::string_view();
}

} // namespace

void SKIPCMDTOKEN(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.CMDPOS < 1) io.CMDPOS = 1;
  while (io.CMDPOS <= io.CMDLEN && io.CMDLINE[io.CMDPOS - 1] != ' ') ++io.CMDPOS;
}

std::string GETCMDFILE(const ENGINESTATE& state) {
  const IOSTATE& io = state.io;
  if (io.CMDLEN < io.CMDPOS || io.CMDPOS < 1) return {};
  std::string name = io.ORIGLINE.substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1);
  name = name.substr(0, name.find(std::string(" ") + io.COMMENTCHAR));
  return std::string(trimmed(name));
}

std::string GETCMDREST(ENGINESTATE& state) {
  SKIPCMDTOKEN(state);
  std::string rest;
  int depth = 0;
  char previous = '\0';
  for (char c : argument(state.io.CMDLINE, state.io)) {
    if (c == state.io.COMMENTCHAR) break;
    if (c == '(') ++depth;
    if (c == ')' && depth > 0) --depth;
    // A blank stays only outside parentheses and not behind another one: "SUM( A, B)  C" becomes
    // "SUM(A,B) C".
    if (c != ' ' || (depth == 0 && previous != ' ')) rest += c;
    previous = c;
  }
  return rest;
}

std::string GETCMDQUOTED(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  const int before = io.CMDPOS;
  SKIPCMDTOKEN(state);
  int open = io.CMDPOS;
  char quote = NEXTNONBLANK(io.CMDLINE, open, io.CMDLEN);
  if (quote == '\'' || quote == '"') {
    // `open` is the quote's position from 1, and so the offset from 0 of the character behind it,
    // where the search begins.
    std::size_t close = io.ORIGLINE.find(quote, open);
    if (close != std::string::npos) {
      io.CMDPOS = int(close) + 1;
      // What follows at once is an argument of its own.
      if (close + 1 < io.CMDLINE.size() && io.CMDLINE[close + 1] != ' ') io.CMDLINE[close] = ' ';
      return io.ORIGLINE.substr(open, close - open);
    }
  }
  io.CMDPOS = before;
  return {};
}
