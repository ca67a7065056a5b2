#include "engine/compiler/model_stages.h"

#include "engine/compiler/compiler.h"
#include "engine/generator/generation.h"
#include "engine/generator/generation_options.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

namespace {

// Whether a model built from `copy` no longer fits the text, the options or data outside.
bool isOutOfDate(WORKSPACE& work, ENGINESTATE& state, BLOCK<char> copy, int length) {
  if (state.options.MREGEN > 1 || !copy || GENOPTSCHANGED(state) || state.options.LOWMEM > 0) return true;
  if (modelText(work, state) != std::string_view(chars(work, state, copy).begin(), length)) return true;
  return state.options.MREGEN == 1 && state.program.NEXTREFS > 0;
}

// Whether there is anything to solve besides the submodels.
bool hasMainModel(WORKSPACE& work, ENGINESTATE& state) {
  int expressions = state.program.NUMEXP;
  for (int s = 1; s <= state.program.SUBMODELCOUNT; s++) {
    auto range = ints(work, state, state.program.SUBMODELRANGES);
    expressions -= range[2 * s] - range[2 * s - 1] + 1;
  }
  return expressions > 0;
}

} // namespace

bool NEEDTOGENERATE(WORKSPACE& work, ENGINESTATE& state) {
  return isOutOfDate(work, state, state.text.GENTEXT, state.text.GENTEXTLEN);
}

bool NEEDTOCOMPILE(WORKSPACE& work, ENGINESTATE& state) {
  return isOutOfDate(work, state, state.text.COMPTEXT, state.text.COMPTEXTLEN);
}

bool POSTCOMPILESTAGE(WORKSPACE& work, ENGINESTATE& state, int nsub, const int list[], bool nocompile,
                      bool& skipped) {
  skipped = false;
  if (CHKMODELTEXT(work, state, true) != 0) return true;
  bool traced = state.io.TRACELEVEL >= 2;
  if (!NEEDTOGENERATE(work, state)) {
    if (traced) WRITELINE(state, state.io.DIVERTFILE, " MODELS COMPARE ... SKIPPING MODEL GENERATION...");
    return skipped = true;
  }
  if (traced) WRITELINE(state, state.io.DIVERTFILE, " BEGIN MODEL GENERATION...");
  // What was compiled under other options is compiled again.
  if (GENOPTSCHANGED(state)) RLSBLK(state, state.text.COMPTEXT);
  RLSBLK(state, state.text.GENTEXT);
  SAVEGENOPTS(work, state);
  if (!nocompile && !COMPILE(work, state)) return false;
  if (state.solution.OWNDISPLAYS > 0 && !hasMainModel(work, state)) state.solution.OWNSOLVES++;
  return state.solution.OWNSOLVES > 0 || GENMODEL(work, state, nsub, list);
}
