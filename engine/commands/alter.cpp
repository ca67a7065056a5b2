/*
 * Carries out ALTER: it reads a line range and two quoted strings, builds a changed copy of the
 * model's lines and puts that copy in place of the model in a single step. Then it shows the
 * changed lines. When a line can't take its change, the changes before it stay and a message
 * follows.
 */
#include "engine/commands/alter.h"

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/look.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

namespace {

// Reads 'old'new' with either quote; the strings are taken as typed. false: not of that form.
[[nodiscard]] bool readStrings(const IOSTATE& io, std::string& before, std::string& after) {
  // CMDPOS counts from 1, places in the string from 0. If the line is 'AB'CD' and CMDPOS is 1, the
  // quotes are at 0, 3 and 6, which gives AB and CD.
  const std::string line = io.ORIGLINE.substr(0, io.CMDLEN);
  const std::size_t first = io.CMDPOS - 1;
  if (first >= line.size() || (line[first] != '\'' && line[first] != '"')) return false;
  const std::size_t second = line.find(line[first], first + 1);
  if (second == line.npos) return false;
  const std::size_t third = line.find(line[first], second + 1);
  if (third == line.npos) return false;
  before = line.substr(first + 1, second - first - 1);
  after = line.substr(second + 1, third - second - 1);
  // An empty old string would be found at the same place again and again, and altered() would not
  // end.
  return !before.empty();
}

// Replaces every occurrence, whatever the case of its letters; what was put in is not searched again.
std::string altered(std::string_view line, std::string_view before, std::string_view after) {
  // Places found in the upper-case copy are used in the line itself, so both must have the same
  // length.
  std::string upper(line), wanted(before), result;
  UPCASELINE(upper);
  UPCASELINE(wanted);
  std::size_t from = 0;
  for (std::size_t at; (at = upper.find(wanted, from)) != upper.npos; from = at + wanted.size()) {
    result += line.substr(from, at - from);
    result += after;
  }
  result += line.substr(from);
  return result;
}

} // namespace

void ALTER(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int first, last;
  READLINERANGE(state, first, last);
  if (first < 1) return ERRMSH(state, MSG_DISREGARDED);
  last = std::min(last, state.text.NLINES);
  if (last < first) return;

  // The strings may follow the range directly.
  const int read = std::clamp(io.CMDPOS - 1, 0, io.CMDLEN);
  // In ALT 1'A'B' with CMDPOS at 6, five characters are blanked and CMDPOS goes to 5, the blank
  // before the quote. readStrings() doesn't notice, as it reads ORIGLINE.
  std::fill_n(io.CMDLINE.begin(), read, ' ');
  io.CMDPOS = std::max(read, 1);
  PROMPTREAD(state, "'Old string'New string'?");
  std::string before, after;
  if (io.CMDLEN < 1 || !readStrings(io, before, after)) {
    io.CMDLEN = 0;
    return ERRMSH(state, MSG_DISREGARDED);
  }
  io.CMDLEN = 0;

  TEXTLINES held = MODELLINES(state), changed;
  std::vector<int> echo;
  bool complete = true;
  for (int k = 1; k <= held.count(); ++k) {
    std::string_view line = held.line(k);
    if (complete && k >= first && k <= last) {
      std::string text = altered(line, before, after);
      if (text != line) {
        // A changed line may be neither empty nor longer than LINEWIDTH. The first that would be
        // is kept as it was, and the lines behind it are copied unsearched.
        complete = !text.empty() && int(text.size()) <= io.LINEWIDTH;
        if (complete) {
          changed.add(text);
          echo.push_back(k);
          continue;
        }
      }
    }
    changed.add(line);
  }
  if (!echo.empty() && !SETMODELLINES(state, changed)) {
    complete = false;
    echo.clear();
  }
  if (state.text.MODELHIDDEN > 0) echo.clear();
  if (!echo.empty()) WRITEBLANKLINES(state, io.DIVERTFILE, 1);
  for (int k : echo) LOOK2(state, k, k, false, true, true, 0);
  if (!complete) return ERRMSH(state, MSG_ALTERINCOMPLETE);
  if (!echo.empty()) WRITEBLANKLINES(state, io.DIVERTFILE, 1);
}
