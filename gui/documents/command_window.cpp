#include "gui/documents/command_window.h"

#include <QKeyEvent>
#include <QScrollBar>
#include <QTextBlock>

#include "engine/core/option_state.h"
#include "engine/session/input.h"
#include "gui/basics/desk.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/session/session.h"

namespace {

QString prompt;    // the last one that the engine has shown
QTextCursor typed; // where the user's text begins, which ends the window's
bool afterPrompt;  // the prompt stands before it, and not something else that the engine has written there
int waitingLines;  // of the user's, handed over as soon as the engine takes one
bool isOffered;    // the next of them is about to be

bool isPrompt(const QString& text) {
  return text.size() <= 2 && !text.contains('\n');
}

void beginTyping(const QTextCursor& place) {
  typed = place;
  typed.setKeepPositionOnInsert(true); // not its anchor, which stays unused
}

QTextCursor beforeTyped() {
  QTextCursor place(typed.document());
  place.setPosition(typed.position());
  return place;
}

bool isPrompted() {
  return afterPrompt && typed.block().text().left(typed.positionInBlock()).endsWith(prompt);
}

QTextCursor beforePrompt(QTextCursor::MoveMode mode) {
  QTextCursor place = beforeTyped();
  if (isPrompted()) place.setPosition(place.position() - int(prompt.size()), mode);
  return place;
}

// Text goes before the prompt and what the user is typing: menu commands may print meanwhile, and one may
// type the next command before the prompt for it comes.
void insert(QString text) {
  if (isPrompt(text) || !isPrompted()) {
    QTextCursor place = beforePrompt(QTextCursor::KeepAnchor);
    place.insertText(text);
    beginTyping(place);
    afterPrompt = isPrompt(text);
  } else {
    beforePrompt(QTextCursor::MoveAnchor).insertText(text.endsWith('\n') ? text : text + '\n');
  }
}

// Passwords don't stay.
void giveLine(QTextDocument& text) {
  if (waitingLines == 0 || typed.isNull() || !session().takesLine()) return;
  --waitingLines;
  QTextCursor line = beforePrompt(QTextCursor::MoveAnchor);
  line.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
  QString given = line.selectedText();
  if (session().isFree()) {                                                // else it is a line of a model
    if (given.startsWith(prompt + prompt)) given.remove(0, prompt.size()); // copied from above
    line.insertText(QString::fromStdString(WITHOUTSECRET(given.toStdString())));
  }
  beginTyping(QTextCursor(line.block().next()));
  afterPrompt = false;
  text.setModified(false);
  (void)session().giveLine(given.toStdString()); // it takes one: see above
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

// Enter hands over the lines that were typed or pasted: the engine takes one after the other, as soon as it
// waits for one, and the answers stand between them. An older line is repeated at the end first.
void enterLines(TextDocument* window) {
  Editor& editor = window->editor();
  const QTextBlock caret = editor.textCursor().block();
  const bool again = caret < typed.block();
  QTextCursor end = beforeTyped();
  end.movePosition(QTextCursor::NextBlock, QTextCursor::MoveAnchor, waitingLines);
  end.movePosition(QTextCursor::End, again ? QTextCursor::KeepAnchor : QTextCursor::MoveAnchor);
  if (again) end.insertText(caret.text().mid(caret.text().startsWith(prompt) ? prompt.size() : 0));
  if (end.block() == typed.block() || !end.block().text().isEmpty()) end.insertText("\n");
  editor.moveCursor(QTextCursor::End);
  waitingLines = end.blockNumber() - typed.blockNumber();
  offerLine(window);
}

class EnterKey : public QObject {
public:
  explicit EnterKey(TextDocument* window) : QObject(window), window_(window) {
    window->editor().installEventFilter(this);
  }

protected:
  bool eventFilter(QObject*, QEvent* event) override {
    const auto* press = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
    if (!press || (press->key() != Qt::Key_Return && press->key() != Qt::Key_Enter)) return false;
    enterLines(window_);
    return true;
  }

private:
  TextDocument* window_;
};

TextDocument* create(const QString& text) {
  auto* document = new TextDocument(WINDOW_COMMANDS);
  document->editor().setUndoRedoEnabled(false);
  document->editor().setPlainText(text);
  document->editor().moveCursor(QTextCursor::End);
  beginTyping(document->editor().textCursor());
  afterPrompt = isPrompt(text);
  waitingLines = 0;
  isOffered = false;
  new EnterKey(document);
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
  OPTIONSTATE options = session().options();
  const int lines = typed.blockNumber() + 1; // what the user has pasted below is still wanted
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
  return hasDesk() && findCommandWindow() && isPrompted() ? typedLine() : "";
}

void dropQuestion() {
  const TextDocument* window = findCommandWindow();
  if (!window) return;
  waitingLines = 0;
  afterPrompt = false; // what is told now stands behind it
  insert("\n  Command disregarded.\n");
}

void appendToCommandWindow(const QString& text) {
  TextDocument* window = findCommandWindow();
  const bool stands = window && isPrompted() && prompt == text;
  if (isPrompt(text) && (!window || stands)) {
    prompt = text;
    return;
  }
  const QString shown = lastLines(text, session().options().WNLINE);
  if (!window) {
    create(shown);
    return;
  }
  Editor& editor = window->editor();
  insert(shown);
  if (isPrompt(text)) prompt = text;
  trim(editor);
  editor.document()->setModified(false);
  editor.moveCursor(QTextCursor::End);
  editor.verticalScrollBar()->setValue(editor.verticalScrollBar()->maximum());
}
