#include "gui/editor/editor.h"

#include <QFontDatabase>
#include <QMimeData>
#include <QTextBlock>

Editor::Editor() {
  setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
  setLineWrapMode(NoWrap);
}

int Editor::lineOfCaret() const {
  return textCursor().blockNumber() + 1;
}

void Editor::goToLine(int line) {
  int last = document()->blockCount();
  setTextCursor(QTextCursor(document()->findBlockByNumber(std::clamp(line, 1, last) - 1)));
  centerCursor();
}

bool Editor::canInsertFromMimeData(const QMimeData* source) const {
  return !source->hasUrls() && QPlainTextEdit::canInsertFromMimeData(source);
}
