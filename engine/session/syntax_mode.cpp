#include "engine/session/syntax_mode.h"

#include "engine/core/option_state.h"
#include "engine/core/state.h"

void SETSYNTAXMODE(ENGINESTATE& state, bool lpsyntax) {
  state.reader.SYNTAXMODE = lpsyntax;
  if (!lpsyntax || state.reader.LPSYNTAXSEEN) return;
  // Who writes in plain LP syntax expects reports and ranges, until they set the options otherwise.
  state.reader.LPSYNTAXSEEN = true;
  state.options.TERSEO = 0;
  state.options.DUALCO = 2;
}
