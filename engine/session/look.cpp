/*
 * Writes a range of model lines to the output unit and finds the place of a name in the text. The
 * listing clamps its range to the text and writes nothing for a hidden model; with SYNTAXMODE set,
 * heading and numbers are left out. The search for a name looks at the given line first and then
 * goes back.
 */
#include "engine/session/look.h"

#include <algorithm>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "engine/session/model_text.h"
#include "engine/session/output.h"

std::string LINENUMBER(int line, int last, int indent) {
  // The logarithm is rounded, so the number may get one place more than it needs: 31 gives width
  // 2, but 32 gives 3. `last` must be at least 1.
  const int width = std::max(0, int(std::lround(std::log10(last)))) + 1;
  return std::string(std::max(indent, 0), ' ') + FMTFIXED(line, width) + "]";
}

namespace {

// Whether the first word behind all comments is "MODEL:".
bool hasTitle(const ENGINESTATE& state) {
  bool comment = false;
  std::string word;
  for (int k = 1; k <= state.text.NLINES && word.size() < 6; ++k)
    for (const char c : MODELLINE(state, k)) {
      // The order of these tests keeps both the '!' and the ';' that ends a comment out of the
      // word.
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
    --last; // nothing stands behind the last line end

  std::string line;
  for (int k = first; k <= last; ++k) {
    line.clear();
    if (numbers && !lpsyntax) line = LINENUMBER(k, last, indent);
    line += MODELLINE(state, k);
    if (!cut && int(line.size()) >= state.options.LINLEN) {
      state.errors.ERRARG[1] = k;
      return ERRMSH(state, MSG_LONGLINE);
    }
    WRITELINE(state, unit, line);
  }
}

TEXTMARK PLACEOFNAME(const ENGINESTATE& state, int line, std::string_view name) {
  // The name must come in upper case, since only the text is converted.
  name = name.substr(0, name.find('('));
  auto isInName = [](const std::string& text, std::size_t at) {
    return at < text.size() && (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_');
  };
  for (const int first = std::max(1, line - 2); line >= first && !name.empty(); --line) {
    std::string text = MODELLINE(state, line), upper = text;
    UPCASELINE(upper);
    std::size_t place = upper.npos;
    for (std::size_t at = upper.find(name); at != upper.npos; at = upper.find(name, at + 1)) {
      // At place 0, at - 1 wraps to the largest number, which isInName answers with false.
      if (isInName(upper, at - 1) || isInName(upper, at + name.size())) continue;
      // The first whole name is kept in case each one on the line has '=' behind it. In "X = X +
      // 1" the second X wins, at 4.
      place = std::min(place, at);
      const std::size_t behind = upper.find_first_not_of(' ', at + name.size());
      if (behind != upper.npos && upper[behind] == '=') continue; // it only gets a value there
      place = at;
      break;
    }
    if (place != upper.npos) return {line, std::move(text), int(place)};
  }
  return {};
}
