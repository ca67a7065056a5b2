#include "gui/editor/syntax.h"

#include <cctype>
#include <set>
#include <string>
#include <string_view>

#include "engine/compiler/token_table.h"

namespace {

// The words of the modelling language, without the punctuation that belongs to its tokens.
const std::set<std::string> KEYWORDS = [] {
  std::set<std::string> words{"@FILE"}; // the reader's own
  for (const TOKEN& token : TOKENTABLE) {
    const std::string_view text = token.text;
    if (text.starts_with('@') || std::isalpha(token.text[0]))
      words.emplace(text.substr(0, text.find_first_of("(=: ")));
  }
  for (const char* unavailable : {"@SPDISTSTPA", "@SPDISTWLCX", "@SYSTEM"}) words.erase(unavailable);
  return words;
}();

bool continuesWord(QChar c) {
  return c.isLetterOrNumber() || c == '_';
}

} // namespace

bool isKeyword(QStringView word) {
  return KEYWORDS.contains(word.toString().toUpper().toStdString());
}

std::vector<Span> spansOf(QStringView line, Syntax syntax, bool& inComment) {
  std::vector<Span> spans;
  const qsizetype size = line.size();
  if (syntax == Syntax::NONE) return spans;
  for (qsizetype i = 0, start = 0; i < size; start = i) {
    const QChar first = line[i];
    if (inComment || first == '!') {
      const qsizetype end = syntax == Syntax::LP ? -1 : line.indexOf(';', i);
      inComment = end < 0;
      i = inComment ? size : end + 1;
      spans.push_back({start, i - start, Span::COMMENT});
    } else if (first == '\'' || first == '"') {
      const qsizetype end = line.indexOf(first, i + 1);
      i = end < 0 ? size : end + 1;
      spans.push_back({start, i - start, Span::QUOTED});
    } else if (first == '@' || continuesWord(first)) {
      for (i++; i < size && continuesWord(line[i]);) i++;
      if (isKeyword(line.sliced(start, i - start))) spans.push_back({start, i - start, Span::KEYWORD});
    } else {
      i++;
    }
  }
  if (syntax != Syntax::MODEL) inComment = false;
  return spans;
}
