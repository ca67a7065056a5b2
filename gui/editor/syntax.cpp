/*
 * Splits a line into the spans that are coloured, and tells how the next line begins. Place is all
 * that is remembered between lines: beginningOf() gives the first one, and spansOf() reads and
 * replaces it, so lines must be passed in order.
 */
#include "gui/editor/syntax.h"

#include <cctype>
#include <set>
#include <string>
#include <string_view>

#include "engine/compiler/token_table.h"
#include "engine/session/model_text.h"

namespace {

// The words of the modelling language, without the punctuation that belongs to its tokens.
const std::set<std::string> KEYWORDS = [] {
  std::set<std::string> words{"@FILE"}; // the reader's own
  for (const TOKEN& token : TOKENTABLE) {
    // Only what stands before the first bracket, equals sign, colon or blank is kept, so "@SUM("
    // would give "@SUM".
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

// As the engine sees it. What is left of a comment from above doesn't count.
bool endsModel(QStringView line, bool inComment) {
  // Within a comment the search starts at its ";", so "old; END" is judged as "; END". Without one
  // the whole line is comment and can't end the model.
  const qsizetype start = inComment ? line.indexOf(';') : 0;
  if (start < 0) return false;
  const std::string code = line.sliced(start).toString().replace('\t', ' ').toStdString();
  return FINDEND(code) != std::string::npos;
}

} // namespace

bool isKeyword(QStringView word) {
  return KEYWORDS.contains(word.toString().toUpper().toStdString());
}

Place beginningOf(Syntax syntax) {
  return syntax == Syntax::SCRIPT ? Place::COMMANDS : Place::CODE;
}

std::vector<Span> spansOf(QStringView line, Syntax syntax, Place& place) {
  std::vector<Span> spans;
  const qsizetype size = line.size();
  if (syntax == Syntax::NONE) return spans;
  if (place == Place::BEHIND) return {{0, size, Span::COMMENT}};
  // Changed before the line is read, so that the line with "MODEL:" already counts as part of the
  // model.
  if (place == Place::COMMANDS && line.trimmed().startsWith(u"MODEL:", Qt::CaseInsensitive))
    place = Place::CODE;
  const bool wholeLines = syntax == Syntax::LP || place == Place::COMMANDS;
  const bool ends = !wholeLines && endsModel(line, place == Place::COMMENT);
  bool inComment = place == Place::COMMENT;
  for (qsizetype i = 0, start = 0; i < size; start = i) {
    const QChar first = line[i];
    if (inComment || first == '!') {
      // For "! a; x" the ";" is at 3, so the span has length 4 and reading goes on at 4. With no
      // ";" it takes the rest of the line.
      const qsizetype end = wholeLines ? -1 : line.indexOf(';', i);
      inComment = end < 0;
      i = inComment ? size : end + 1;
      spans.push_back({start, i - start, Span::COMMENT});
    } else if (first == '\'' || first == '"') {
      // A quoted text without its closing mark ends with the line and is not carried into the
      // next.
      const qsizetype end = line.indexOf(first, i + 1);
      i = end < 0 ? size : end + 1;
      spans.push_back({start, i - start, Span::QUOTED});
    } else if (first == '@' || continuesWord(first)) {
      // The whole word is taken before it is looked up, so a keyword inside a longer name isn't
      // coloured.
      for (i++; i < size && continuesWord(line[i]);) ++i;
      if (isKeyword(line.sliced(start, i - start))) spans.push_back({start, i - start, Span::KEYWORD});
    } else {
      ++i;
    }
  }
  // In whole-line syntaxes `place` stays as it is, since their comments never reach the next line.
  if (ends)
    place = syntax == Syntax::SCRIPT ? Place::COMMANDS : Place::BEHIND;
  else if (!wholeLines)
    place = inComment ? Place::COMMENT : Place::CODE;
  return spans;
}
