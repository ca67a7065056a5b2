/*
 * Brings text into an editor as plain lines and shows which parentheses belong together. Pasted
 * text and input methods pass through plainLines(), while keys that would bring in special
 * characters are caught one by one. Syntax and colours go on to the Colouring object; a move of
 * the caret or a new palette makes showPair() mark the pair again.
 */
#include "gui/editor/editor.h"

#include <QFontDatabase>
#include <QMimeData>
#include <QTextBlock>

#include "gui/editor/colouring.h"
#include "gui/editor/parentheses.h"

namespace {

struct Pair {
  int here, there; // -1: none
};

// The parenthesis behind the caret counts first, then the one before it.
Pair pairAt(const QTextDocument& text, int caret, Syntax syntax) {
  // A caret stands between characters: at 5 this tries character 5, then 4. At 0 the second try is
  // -1, which is skipped without a search.
  for (int here : {caret, caret - 1}) {
    const int there = here < 0 ? -1 : partnerOf(text, here, syntax);
    if (there >= 0) return {here, there};
  }
  return {-1, -1};
}

} // namespace

QString plainLines(QString text) {
  // "\r\n" must go before the single '\r', or "a\r\nb" would get an empty line in the middle.
  return text.remove(QChar::Null)
      .replace("\r\n", "\n")
      .replace('\r', '\n')
      .replace(QChar::LineSeparator, '\n')
      .replace(QChar::ParagraphSeparator, '\n')
      .replace(QChar::Nbsp, ' ');
}

Editor::Editor() : colouring_(new Colouring(document())) {
  setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
  // Measures the font set just above, so the order matters.
  setTabStopDistance(8 * QFontMetricsF(font()).horizontalAdvance(' ')); // not in whole pixels
  setLineWrapMode(NoWrap);
  colouring_->setColours(syntaxColours(palette()));
  connect(this, &Editor::cursorPositionChanged, this, &Editor::showPair);
}

void Editor::setSyntax(Syntax syntax) {
  syntax_ = syntax;
  colouring_->setSyntax(syntax);
}

int Editor::lineOfCaret() const {
  return textCursor().blockNumber() + 1;
}

void Editor::goToLine(int line) {
  int last = document()->blockCount();
  setTextCursor(QTextCursor(document()->findBlockByNumber(std::clamp(line, 1, last) - 1)));
  centerCursor();
}

bool Editor::matchParenthesis() {
  const Pair pair = pairAt(*document(), textCursor().position(), syntax_);
  if (pair.there < 0) return false;
  QTextCursor caret = textCursor();
  // The caret lands before the partner, which pairAt() tries first, so a second call leads back to
  // the first parenthesis.
  caret.setPosition(pair.there);
  setTextCursor(caret);
  return true;
}

void Editor::showPair() {
  QList<QTextEdit::ExtraSelection> marks;
  // Without a pair the list stays empty, and setting it takes away the old marks.
  const Pair pair = colouring_->isOn() ? pairAt(*document(), textCursor().position(), syntax_) : Pair{-1, -1};
  for (int place : {pair.here, pair.there}) {
    if (place < 0) continue;
    QTextEdit::ExtraSelection mark;
    mark.cursor = QTextCursor(document());
    mark.cursor.setPosition(place);
    mark.cursor.setPosition(place + 1, QTextCursor::KeepAnchor);
    mark.format.setForeground(syntaxColours(palette()).parenthesis);
    mark.format.setFontWeight(QFont::Bold);
    marks << mark;
  }
  setExtraSelections(marks);
}

void Editor::changeEvent(QEvent* event) {
  QPlainTextEdit::changeEvent(event);
  if (event->type() != QEvent::PaletteChange) return;
  colouring_->setColours(syntaxColours(palette()));
  showPair();
}

// Shift is often still down from the capitals before, when Return is pressed.
void Editor::keyPressEvent(QKeyEvent* event) {
  // The base class would put a line separator into the line for this key; "\n" begins a real new
  // line.
  if (event->matches(QKeySequence::InsertLineSeparator))
    insertPlainText("\n");
  else if (event->text() == QChar(QChar::Nbsp))
    insertPlainText(" ");
  else if ((event->modifiers() & ~Qt::ShiftModifier) == Qt::AltModifier && event->text() > " ")
    event->ignore(); // the key of a menu that doesn't exist
  else
    QPlainTextEdit::keyPressEvent(event);
}

void Editor::inputMethodEvent(QInputMethodEvent* event) {
  // Start and length are handed on because they default to 0, and the text to be replaced would
  // then stay.
  event->setCommitString(plainLines(event->commitString()), event->replacementStart(),
                         event->replacementLength());
  QPlainTextEdit::inputMethodEvent(event);
}

void Editor::insertFromMimeData(const QMimeData* source) {
  if (!source->hasText()) return;
  insertPlainText(plainLines(source->text()));
  ensureCursorVisible();
}

bool Editor::canInsertFromMimeData(const QMimeData* source) const {
  return !source->hasUrls() && QPlainTextEdit::canInsertFromMimeData(source);
}
