/*
 * Picks a sentence of advice for the character at which reading stopped, by trying a few patterns
 * on the text around it. The first pattern that fits wins, so their order counts, and an empty
 * answer means that none did. With SYNTAXMODE set only the earlier lines are searched for an END.
 * The last pattern needs more than the marked line: it scans the whole model text up to there to
 * learn where comments end.
 */
#include "engine/messages/syntax_hint.h"

#include <cctype>
#include <string_view>

#include "engine/core/blocks.h"
#include "engine/core/state.h"
#include "engine/session/model_text.h"

namespace {

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}

bool isWord(char c) {
  return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

std::string_view trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(' ');
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

// Walks back to the start of the last word and judges by its first character: 2.5 and .5 count as
// numbers, X2 doesn't.
bool endsWithNumber(std::string_view text) {
  const size_t size = text.size();
  size_t first = size;
  while (first > 0 && (isWord(text[first - 1]) || text[first - 1] == '.')) --first;
  return first < size && (isDigit(text[first]) || text[first] == '.');
}

// Whether the statement begins in this line, right behind a comment: `! In tons; the price rises;`
bool followsComment(const ENGINESTATE& state, int line, std::string_view statement) {
  // Beyond these bounds LINESTART would be read outside the lines it describes, as the next line's
  // start is needed too.
  if (state.reader.INCLUDE || line < 1 || line > state.text.NLINES) return false;
  const auto starts = ints(state, state.text.LINESTART);
  const std::string_view text(chars(state, state.text.HCHARS).begin(), starts[line + 1] - 1);
  const size_t first = starts[line] - 1;
  char open = '\0'; // the quote or comment that the place lies in
  // The scan begins at the top of the text because a comment or quote may have been opened many
  // lines earlier. A ; inside a quote ends nothing.
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (open == '\0') {
      if (c == state.io.COMMENTCHAR || c == '\'' || c == '"') open = c;
    } else if (open == state.io.COMMENTCHAR ? c == ';' : c == open) {
      const bool comment = open == state.io.COMMENTCHAR;
      open = '\0';
      // The comment may begin anywhere, but its ; has to stand in this very line with the
      // statement next behind it.
      if (comment && i >= first && trimmed(text.substr(i + 1)).starts_with(statement)) return true;
    }
  }
  return false;
}

} // namespace

std::string SYNTAXHINT(const ENGINESTATE& state, const TEXTMARK& place) {
  const std::string_view text = place.text;
  const size_t column = place.column;
  if (place.line == 0 || column >= text.size()) return "";
  if (state.reader.SYNTAXMODE) {
    for (int line = 1; line < place.line; ++line)
      if (ISENDWORD(MODELLINE(state, line)))
        return "Behind END stand only INT, GIN, FREE, SLB and SUB. Commands belong in a script.";
    return "";
  }

  const std::string_view before = trimmed(text.substr(0, column));
  const char marked = text[column], next = column + 1 < text.size() ? text[column + 1] : ' ';
  if (static_cast<unsigned char>(marked) >= 0x80)
    return "Expected: a letter from A to Z, a digit, _ or an operator such as <=";
  if (before.ends_with('=') && (marked == '<' || marked == '>' || marked == '='))
    return "Expected: <=, >= or =";
  // In X(-1 the text before the mark ends in X( and so fits; in 2 + (-1 a blank stands before the
  // bracket, and a sign is no slip there.
  if (marked == '-' && before.size() > 1 && before.back() == '(' && isWord(before[before.size() - 2]))
    return "Expected: an index, as in 5 - I, which doesn't begin with a sign";
  // 1,000 stops at the comma with a digit behind it, and 3 X stops at the X.
  if (endsWithNumber(before)) {
    if (marked == ',' && isDigit(next)) return "Expected: a number such as 1000 or 2.5, without a comma";
    if (isWord(marked) || marked == '(' || marked == '@') return "Expected: an operator, as in 3 * X, or a ;";
  }

  const size_t end = text.substr(0, column).rfind(';');
  const std::string_view statement = text.substr(end == text.npos ? 0 : end + 1);
  // From the start of the statement up to and including the marked character. Both views lie in
  // the same text, so the distance of their pointers is a length.
  const std::string_view read = statement.substr(0, text.data() + column + 1 - statement.data());
  const bool prose = read.find_first_of("=<>*/+(:") == read.npos;
  if (prose && followsComment(state, place.line, trimmed(read)))
    return "A comment ends at its first ; and a statement was expected behind it.";
  return "";
}
