/*
 * Decides from the text, the options and the outside files whether earlier work can be kept, and
 * guesses which language a text is in. The questions about compiling and generating share
 * isOutOfDate, each with its own copy of the text. The questions about the model read last compare
 * hashes instead.
 */
#include "engine/compiler/model_stages.h"

#include "engine/compiler/reader.h"
#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/session/generation_options.h"
#include "engine/session/model_text.h"

namespace {

// Whether a model built from `copy` no longer fits the text, the options or data outside.
bool isOutOfDate(ENGINESTATE& state, BLOCK<char> copy, int length) {
  if (state.program.UNASKED && !state.solution.ASKSNOTHING) return true;
  // A missing copy has to be ruled out here, before the next line reads its characters.
  if (state.options.MREGEN > 1 || !copy || GENOPTSCHANGED(state) || state.options.LOWMEM > 0) return true;
  if (modelText(state) != std::string_view(chars(state, copy).begin(), length)) return true;
  if (SOURCESMOVED(state)) return true;
  // MREGEN 1 is stricter than 0: unchanged text is still out of date when NEXTREFS is above 0 or a
  // source was written.
  return state.options.MREGEN == 1 && (state.program.NEXTREFS > 0 || SOURCESWRITTEN(state));
}

} // namespace

bool MAYBELPTEXT(ENGINESTATE& state) {
  std::string_view text = modelText(state);
  int end = int(text.size()), position = 0;
  char quote = '\0';
  auto next = [&] {
    return UPCASECHAR(GETKX3(state, state.io.COMMENTCHAR, quote, text, position, end, false));
  };
  char first = next();
  // Blanks are skipped by next(), so a blank here means that the text ran out.
  if (first == ' ') return end > 3;
  int start = position - 1;
  // The word and the character behind it must exist, as text[start + 3] is read below.
  if (end < start + 4) return false;
  std::string word(text.substr(start, 3));
  UPCASELINE(word);
  char behind = text[start + 3];
  if ((word != "MAX" && word != "MIN") || isNameCharacter(behind)) return false;
  position = start + 3;
  // "MAX = 3 * X;" is turned down, "MAX 3 X" is accepted.
  return next() != '=';
}

bool ISLPTEXT(ENGINESTATE& state) {
  if (!state.reader.SYNTAXMODE && !MAYBELPTEXT(state)) return false;
  const TEXTLINES lines = MODELLINES(state);
  for (int k = 1; k <= lines.count(); ++k) // there a comment ends with its line
    if (lines.line(k).substr(0, lines.line(k).find('!')).find(';') != std::string_view::npos) return false;
  return lines.count() > 0;
}

bool NEEDTOGENERATE(ENGINESTATE& state) {
  if (state.gen.LINEARISATION > 1 && state.gen.LINEARISED == state.solution.SHOWSROWS) return true;
  return isOutOfDate(state, state.text.GENTEXT, state.text.GENTEXTLEN);
}

bool ISREADMODEL(const ENGINESTATE& state) {
  return modelTextHash(state) == state.text.READTEXT && !SOURCESMOVED(state) && !SOURCESWRITTEN(state);
}

bool HOLDSSOLUTION(const ENGINESTATE& state) {
  return state.solution.SOLVALID && state.text.SAVEDTEXT == state.text.READTEXT && ISREADMODEL(state);
}

size_t SOLVEDMODEL(const ENGINESTATE& state) {
  constexpr size_t FACTOR = 1000003; // so that the order counts
  if (!state.solution.SOLVALID) return 0;
  size_t mark = state.text.SAVEDTEXT;
  // With sources a and b the mark is (m * FACTOR + a) * FACTOR + b, which wraps around on
  // overflow, being unsigned.
  for (const SOURCEFILE& source : state.text.SOURCES)
    mark = mark * FACTOR + std::hash<std::string>()(source.path);
  return mark;
}

bool NEEDTOCOMPILE(ENGINESTATE& state) {
  return isOutOfDate(state, state.text.COMPTEXT, state.text.COMPTEXTLEN);
}
