#include "engine/session/look.h"

#include <algorithm>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

std::string LINENUMBER(int line, int last, int indent) {
  const int width = std::max(0, static_cast<int>(std::lround(std::log10(last)))) + 1;
  return std::string(std::max(indent, 0), ' ') + FMTFIXED(line, width) + "]";
}

namespace {

// Whether the first word behind all comments is "MODEL:".
bool hasTitle(const ENGINESTATE& state) {
  bool comment = false;
  std::string word;
  for (int k = 1; k <= state.text.NLINES && word.size() < 6; k++)
    for (const char c : MODELLINE(state, k)) {
      if (c == '!') comment = true;
      if (!comment && c != ' ') word += UPCASECHAR(c);
      if (c == ';') comment = false;
    }
  return word.starts_with("MODEL:");
}

} // namespace

void LOOK2(ENGINESTATE& state, int first, int last, bool title, bool cut, bool numbers, int indent) {
  first = std::max(first, 1);
  last = std::min(last, state.text.NLINES);
  if (first > last || state.text.MODELHIDDEN > 0) return;
  const int unit = state.io.DIVERTFILE;
  const bool lpsyntax = state.reader.SYNTAXMODE;
  if (title && !lpsyntax && !hasTitle(state)) WRITELINE(state, unit, " MODEL:");
  if (last == state.text.NLINES && last > first && MODELLINE(state, last).empty())
    last--; // nothing stands behind the last line end

  std::string line;
  for (int k = first; k <= last; k++) {
    line.clear();
    if (numbers && !lpsyntax) line = LINENUMBER(k, last, indent);
    line += MODELLINE(state, k);
    if (!cut && static_cast<int>(line.size()) >= state.options.LINLEN) {
      state.errors.ERRARG[1] = k;
      return ERRMSH(state, MSG_LONGLINE);
    }
    WRITELINE(state, unit, line);
  }
}
