#include "gui/documents/command_window.h"

#include <QKeyEvent>
#include <QScrollBar>
#include <QTextBlock>

#include "engine/session/input.h"
#include "gui/basics/desk.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/session/session.h"

namespace {

QString prompt;          // the last one that the engine has shown
bool lastIsTyped = true; // the last line holds nothing of the engine's but a prompt

bool isPrompt(const QString& text) {
  return text.size() <= 2 && !text.contains('\n');
}

// Text goes to the end, but not into a line that the user is typing: menu commands may print meanwhile, and
// one may type the next command before the prompt for it comes.
void insert(QTextDocument* document, QString text) {
  QTextCursor place(document);
  place.movePosition(QTextCursor::End);
  if (lastIsTyped) {
    const QString typed = place.block().text();
    place.movePosition(QTextCursor::StartOfBlock);
    if (!isPrompt(text) && !text.endsWith('\n') && !typed.isEmpty()) text += '\n';
    if (isPrompt(text) && !prompt.isEmpty() && typed.startsWith(prompt))
      place.movePosition(QTextCursor::NextCharacter, QTextCursor::KeepAnchor,
                         static_cast<int>(prompt.size()));
  }
  place.insertText(text);
  lastIsTyped = isPrompt(text) || text.endsWith('\n');
}

void replaceLine(const QTextBlock& line, const QString& text) {
  QTextCursor place(line);
  place.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
  place.insertText(text);
}

// Enter hands over the whole line of the caret, with its prompt. An older line is repeated at the end first,
// so that answers stand below their command. Passwords don't stay.
void enterLine(Editor& editor) {
  if (!session().takesLine()) return;
  const bool isCommand = session().isFree(); // else a line of a model
  QString line = editor.textCursor().block().text();
  const QTextBlock last = editor.document()->lastBlock();
  if (editor.textCursor().block() != last && !line.startsWith(prompt)) line = prompt + line;
  const std::string given = line.toStdString();
  replaceLine(last, (isCommand ? QString::fromStdString(WITHOUTSECRET(given)) : line) + '\n');
  editor.moveCursor(QTextCursor::End);
  editor.document()->setModified(false);
  session().giveLine(given);
}

class EnterKey : public QObject {
public:
  explicit EnterKey(Editor& editor) : QObject(&editor), editor_(editor) { editor.installEventFilter(this); }

protected:
  bool eventFilter(QObject*, QEvent* event) override {
    const auto* press = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
    if (!press || (press->key() != Qt::Key_Return && press->key() != Qt::Key_Enter)) return false;
    enterLine(editor_);
    return true;
  }

private:
  Editor& editor_;
};

TextDocument* create(const QString& text) {
  lastIsTyped = isPrompt(text) || text.endsWith('\n');
  auto* document = new TextDocument(WINDOW_COMMANDS);
  document->editor().setUndoRedoEnabled(false);
  document->editor().setPlainText(text);
  document->editor().moveCursor(QTextCursor::End);
  new EnterKey(document->editor());
  desk().show(document);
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
  for (Document* document : desk().documents())
    if (document->kind() == WINDOW_COMMANDS) return qobject_cast<TextDocument*>(document);
  return nullptr;
}

TextDocument* openCommandWindow() {
  TextDocument* window = findCommandWindow();
  if (!window) return create(prompt);
  desk().bringToFront(window);
  return window;
}

QString lastCommandLine() {
  if (!hasDesk()) return "";
  TextDocument* window = findCommandWindow();
  return window ? window->editor().document()->lastBlock().text() : "";
}

QString promptedLine() {
  QString line = lastCommandLine();
  return line.startsWith(prompt) ? line : "";
}

void appendToCommandWindow(const QString& text) {
  TextDocument* window = findCommandWindow();
  if (isPrompt(text) && (!window || lastCommandLine().startsWith(text))) {
    prompt = text;
    return;
  }
  QString shown = lastLines(text, session().facts().options.WNLINE);
  if (!window) {
    create(shown);
    return;
  }
  Editor& editor = window->editor();
  insert(editor.document(), shown);
  if (isPrompt(text)) prompt = text;
  trim(editor);
  editor.document()->setModified(false);
  editor.moveCursor(QTextCursor::End);
  editor.verticalScrollBar()->setValue(editor.verticalScrollBar()->maximum());
}
