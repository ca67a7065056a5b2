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

QString prompt;    // the last one that the engine has shown
QTextCursor typed; // at the start of the user's lines, which end the text
bool afterPart;    // the engine has begun that line itself, with more than a prompt
int waitingLines;  // of the user's, handed over as soon as the engine takes one
bool isOffered;    // the next of them is about to be

bool isPrompt(const QString& text) {
  return text.size() <= 2 && !text.contains('\n');
}

void beginTyping(const QTextBlock& line) {
  typed = QTextCursor(line);
  typed.setKeepPositionOnInsert(true);
}

// Text goes before the lines that the user is typing: menu commands may print meanwhile, and one may type the
// next command before the prompt for it comes.
void insert(QTextDocument* document, QString text) {
  QTextCursor place(document);
  if (afterPart) {
    place.movePosition(QTextCursor::End);
  } else {
    place = QTextCursor(typed.block());
    const QString line = typed.block().text();
    if (!isPrompt(text) && !text.endsWith('\n') && !line.isEmpty()) text += '\n';
    if (isPrompt(text) && !prompt.isEmpty() && line.startsWith(prompt))
      place.movePosition(QTextCursor::NextCharacter, QTextCursor::KeepAnchor,
                         static_cast<int>(prompt.size()));
  }
  place.insertText(text);
  beginTyping(place.block());
  afterPart = !isPrompt(text) && !text.endsWith('\n');
}

void replaceLine(const QTextBlock& line, const QString& text) {
  QTextCursor place(line);
  place.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
  place.insertText(text);
}

// Passwords don't stay.
void giveLine(QTextDocument& text) {
  if (waitingLines == 0 || typed.isNull() || !session().takesLine()) return;
  waitingLines--;
  const QTextBlock line = typed.block();
  const std::string given = line.text().toStdString();
  const bool isCommand = session().isFree(); // else a line of a model
  if (isCommand) replaceLine(line, QString::fromStdString(WITHOUTSECRET(given)));
  beginTyping(line.next());
  text.setModified(false);
  session().giveLine(given);
}

// When the engine waits, its prompt is on the way: what is queued now comes after it.
void offerLine(TextDocument* window) {
  if (isOffered || waitingLines == 0 || !session().takesLine()) return;
  isOffered = true;
  auto give = [window] {
    isOffered = false;
    giveLine(*window->editor().document());
  };
  QMetaObject::invokeMethod(window, give, Qt::QueuedConnection);
}

// Enter hands over the lines that were typed or pasted, with their prompt: the engine takes one after the
// other, and the answers stand between them. An older line is repeated at the end first.
void enterLines(Editor& editor) {
  if (!session().takesLine()) return;
  const QTextBlock first = typed.block(), caret = editor.textCursor().block();
  QTextCursor end(first);
  end.movePosition(QTextCursor::End, caret < first ? QTextCursor::KeepAnchor : QTextCursor::MoveAnchor);
  if (caret < first) end.insertText(caret.text().startsWith(prompt) ? caret.text() : prompt + caret.text());
  if (end.block() == typed.block() || !end.block().text().isEmpty()) end.insertText("\n");
  editor.moveCursor(QTextCursor::End);
  afterPart = false;
  waitingLines = end.blockNumber() - typed.blockNumber();
  giveLine(*editor.document());
}

class EnterKey : public QObject {
public:
  explicit EnterKey(Editor& editor) : QObject(&editor), editor_(editor) { editor.installEventFilter(this); }

protected:
  bool eventFilter(QObject*, QEvent* event) override {
    const auto* press = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
    if (!press || (press->key() != Qt::Key_Return && press->key() != Qt::Key_Enter)) return false;
    enterLines(editor_);
    return true;
  }

private:
  Editor& editor_;
};

TextDocument* create(const QString& text) {
  auto* document = new TextDocument(WINDOW_COMMANDS);
  document->editor().setUndoRedoEnabled(false);
  document->editor().setPlainText(text);
  document->editor().moveCursor(QTextCursor::End);
  beginTyping(document->editor().document()->lastBlock());
  afterPart = !isPrompt(text) && !text.endsWith('\n');
  waitingLines = 0;
  isOffered = false;
  new EnterKey(document->editor());
  QObject::connect(&session(), &Session::freeChanged, document, [document] { offerLine(document); });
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

QString typedLine() {
  return hasDesk() && findCommandWindow() ? typed.block().text() : "";
}

QString promptedLine() {
  QString line = typedLine();
  return line.startsWith(prompt) ? line : "";
}

void appendToCommandWindow(const QString& text) {
  TextDocument* window = findCommandWindow();
  if (isPrompt(text) && (!window || typedLine().startsWith(text))) {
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
