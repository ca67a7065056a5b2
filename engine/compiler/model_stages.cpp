#include "engine/compiler/model_stages.h"

#include "engine/compiler/reader.h"
#include "engine/session/generation_options.h"

namespace {

// Whether a model built from `copy` no longer fits the text, the options or data outside.
bool isOutOfDate(WORKSPACE& work, ENGINESTATE& state, BLOCK<char> copy, int length) {
  if (state.options.MREGEN > 1 || !copy || GENOPTSCHANGED(state) || state.options.LOWMEM > 0) return true;
  if (modelText(work, state) != std::string_view(chars(work, state, copy).begin(), length)) return true;
  return state.options.MREGEN == 1 && state.program.NEXTREFS > 0;
}

} // namespace

bool NEEDTOGENERATE(WORKSPACE& work, ENGINESTATE& state) {
  return isOutOfDate(work, state, state.text.GENTEXT, state.text.GENTEXTLEN);
}

bool NEEDTOCOMPILE(WORKSPACE& work, ENGINESTATE& state) {
  return isOutOfDate(work, state, state.text.COMPTEXT, state.text.COMPTEXTLEN);
}
