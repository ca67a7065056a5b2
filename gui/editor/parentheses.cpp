/*
 * Finds the partner of a parenthesis by reading the text from its start and keeping a stack of
 * those still open. spansOf() tells code from comments and quoted texts, and `next` carries its
 * state from line to line, so no block can be left out.
 */
#include "gui/editor/parentheses.h"

#include <QTextBlock>

namespace {

struct Parenthesis {
  int position;
  int place; // 0: code; else the number of the comment or quoted text
};

} // namespace

int partnerOf(const QTextDocument& text, int position, Syntax syntax) {
  const QChar here = text.characterAt(position);
  if (here != '(' && here != ')') return -1;
  std::vector<Parenthesis> open; // the innermost ones last
  Place next = beginningOf(syntax);
  int places = 0;
  for (QTextBlock block = text.begin(); block.isValid(); block = block.next()) {
    const QString line = block.text();
    // Taken before spansOf() changes `next`. A comment that goes on from the line above keeps its
    // number, so a pair in it may span lines.
    const bool goesOn = next == Place::COMMENT || next == Place::BEHIND;
    const std::vector<Span> spans = spansOf(line, syntax, next);
    auto span = spans.begin();
    for (int i = 0; i < line.size(); ++i) {
      while (span != spans.end() && span->start + span->length <= i) ++span;
      const bool inside = span != spans.end() && span->start <= i && span->kind != Span::KEYWORD;
      if (inside && span->start == i && !(i == 0 && goesOn)) ++places;
      if (line[i] != '(' && line[i] != ')') continue;
      const int now = block.position() + i, place = inside ? places : 0;
      // What is left of comments that have ended belongs to nothing.
      while (!open.empty() && open.back().place != 0 && open.back().place != place) open.pop_back();
      if (line[i] == '(') {
        open.push_back({now, place});
        continue;
      }
      // In "(a !(b; )" the last one first drops the "(" of the comment, then finds the one at 0. A
      // ")" in a comment never closes one in code.
      const int other = open.empty() || open.back().place != place ? -1 : open.back().position;
      if (now == position) return other;
      if (other == position) return now;
      if (other >= 0) open.pop_back();
    }
  }
  return -1;
}
