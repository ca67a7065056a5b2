#include "gui/documents/command_window.h"

#include <QScrollBar>
#include <QTextBlock>

#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

namespace {

QString prompt; // the last one that the engine has shown

bool isPrompt(const QString& text) {
  return text.size() <= 2 && !text.contains('\n');
}

// Text goes to the end, but not into a line that the user is typing: menu commands may print meanwhile.
void insert(QTextDocument* document, QString text) {
  QTextCursor place(document);
  place.movePosition(QTextCursor::End);
  if (!prompt.isEmpty() && !isPrompt(text) && place.block().text().startsWith(prompt)) {
    place.movePosition(QTextCursor::StartOfBlock);
    if (!text.endsWith('\n')) text += '\n';
  }
  place.insertText(text);
}

TextDocument* create(const QString& text) {
  auto* document = new TextDocument(WINDOW_COMMANDS);
  document->editor().setUndoRedoEnabled(false);
  document->editor().setPlainText(text);
  document->editor().moveCursor(QTextCursor::End);
  mainWindow().show(document);
  return document;
}

// The last lines of a text, so many at most.
QString lastLines(const QString& text, int count) {
  qsizetype start = text.size();
  while (count-- >= 0 && start > 0) start = text.lastIndexOf('\n', start - 1);
  return start > 0 ? text.mid(start + 1) : text;
}

void trim(Editor& editor) {
  OPTIONSTATE options = session().facts().options;
  int lines = editor.blockCount();
  if (lines <= options.WNLINE) return;
  QTextCursor old(editor.document());
  old.movePosition(QTextCursor::NextBlock, QTextCursor::KeepAnchor,
                   lines - std::min(options.WNTRIM, options.WNLINE));
  old.removeSelectedText();
}

} // namespace

TextDocument* findCommandWindow() {
  for (Document* document : mainWindow().documents())
    if (document->kind() == WINDOW_COMMANDS) return qobject_cast<TextDocument*>(document);
  return nullptr;
}

TextDocument* openCommandWindow() {
  TextDocument* window = findCommandWindow();
  if (!window) return create(prompt);
  mainWindow().bringToFront(window);
  return window;
}

QString lastCommandLine() {
  if (!hasMainWindow()) return "";
  TextDocument* window = findCommandWindow();
  return window ? window->editor().document()->lastBlock().text() : "";
}

void appendToCommandWindow(const QString& text) {
  if (!hasMainWindow()) return;
  TextDocument* window = findCommandWindow();
  if (isPrompt(text)) prompt = text;
  if (isPrompt(text) && (!window || lastCommandLine().startsWith(text))) return;
  QString shown = lastLines(text, session().facts().options.WNLINE);
  if (!window) {
    create(shown);
    return;
  }
  Editor& editor = window->editor();
  insert(editor.document(), shown);
  trim(editor);
  editor.document()->setModified(false);
  editor.moveCursor(QTextCursor::End);
  editor.verticalScrollBar()->setValue(editor.verticalScrollBar()->maximum());
}
