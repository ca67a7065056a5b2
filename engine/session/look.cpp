#include "engine/session/look.h"

#include <algorithm>
#include <cmath>

#include "engine/messages/errmsh.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

std::string LINENUMBER(int line, int last, int indent) {
  const int width = std::max(0, static_cast<int>(std::lround(std::log10(last)))) + 1;
  return std::string(std::max(indent, 0), ' ') + FMTFIXED(line, width) + "]";
}

void LOOK2(WORKSPACE& work, ENGINESTATE& state, int first, int last, bool title, bool cut, bool numbers,
           int indent) {
  first = std::max(first, 1);
  last = std::min(last, state.text.NLINES);
  if (first > last || state.text.MODELHIDDEN > 0) return;
  const int unit = state.io.DIVERTFILE;
  const bool lpsyntax = state.reader.SYNTAXMODE;
  if (title && !lpsyntax && !BEGINSMODEL(work, state)) WRITELINE(state, unit, " MODEL:");

  std::string line;
  for (int k = first; k <= last; k++) {
    line.clear();
    if (numbers && !lpsyntax) line = LINENUMBER(k, last, indent);
    line += MODELLINE(work, state, k);
    if (!cut && static_cast<int>(line.size()) >= state.options.LINLEN) {
      state.errors.ERRARG[1] = k;
      return ERRMSH(work, state, MSG_LONGLINE);
    }
    WRITELINE(state, unit, line);
  }
}
