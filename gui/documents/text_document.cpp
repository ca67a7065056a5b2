/*
 * Builds windows around an editor and takes them from creation to closing. The constructor passes
 * the editor's signals on as changed(). Saving runs from save() or saveAs() into saveTo(), and
 * mayClose() takes the same path, so a cancelled dialog keeps the window open. The free functions
 * find the text or model in front on the desk, or create windows and show them there.
 */
#include "gui/documents/text_document.h"

#include <QFileInfo>
#include <QMenu>
#include <QMessageBox>
#include <QShortcut>
#include <QSplitter>
#include <QVBoxLayout>

#include "engine/core/option_state.h"
#include "gui/basics/desk.h"
#include "gui/documents/file_dialogs.h"
#include "gui/documents/model_file.h"
#include "gui/documents/printing.h"
#include "gui/editor/editor.h"
#include "gui/session/session.h"

namespace {

// Reports and commands are not coloured.
Syntax syntaxOf(int kind) {
  if (kind == WINDOW_PERSAMODEL) return Syntax::LP;
  if (kind == WINDOW_SCRIPT) return Syntax::SCRIPT;
  bool written = isModelKind(kind) || kind == WINDOW_DATA;
  return written ? Syntax::MODEL : Syntax::NONE;
}

} // namespace

// The layout and the splitter make their widgets children of the document, which deletes them with
// itself.
TextDocument::TextDocument(int kind) : Document(kind), panes_(new QSplitter), editor_(new Editor) {
  editor_->setSyntax(syntaxOf(kind));
  panes_->addWidget(editor_);
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins(0, 0, 0, 0);
  layout->addWidget(panes_);
  setFocusProxy(editor_);
  connect(editor_, &Editor::textChanged, this, &Document::changed);
  connect(editor_, &Editor::selectionChanged, this, &Document::changed);
  connect(editor_, &Editor::cursorPositionChanged, this, &Document::changed);
  connect(editor_, &Editor::modificationChanged, this, &Document::changed);
  editor_->setContextMenuPolicy(Qt::CustomContextMenu);
  connect(editor_, &Editor::customContextMenuRequested, this, &TextDocument::showMenu);
  // Works only while the editor itself has the focus. changed() is sent by hand, as the switch
  // does not touch the text.
  auto* insert = new QShortcut(Qt::Key_Insert, editor_, nullptr, nullptr, Qt::WidgetShortcut);
  connect(insert, &QShortcut::activated, this, [this] {
    editor_->setOverwriteMode(!editor_->overwriteMode());
    Q_EMIT changed();
  });
}

void TextDocument::setKind(int kind) {
  editor_->setSyntax(syntaxOf(kind));
  Document::setKind(kind);
}

bool TextDocument::save() {
  return path.isEmpty() ? saveAs() : saveTo(path);
}

bool TextDocument::saveAs() {
  QString proposal = path.isEmpty() ? modelName : path;
  QString file = askFileToSave("File Save As ...", saveFilters(kind()), proposal);
  if (file.isEmpty()) return false;
  // A newly chosen file asks about lost formats again; further saves to the same path do not
  // repeat the question.
  plainAgreed_ = false;
  return saveTo(file);
}

bool TextDocument::saveTo(const QString& file) {
  // Only .tm4 counts as WINDOW_MODEL here: a model with fonts of its own asks when it goes to
  // a.tmt, but not when it goes to a.tm4.
  bool losesFormats =
      isModelKind(kind()) && kindOfFile(file) != WINDOW_MODEL && hasOwnFormats(*editor_->document());
  if (losesFormats && !plainAgreed_) {
    plainAgreed_ =
        QMessageBox::warning(this, "Text Format Warning", "Fonts and colours are not kept in a text file.",
                             QMessageBox::Save | QMessageBox::Cancel) == QMessageBox::Save;
    if (!plainAgreed_) return false;
  }
  return saveFile(*this, file);
}

// Reports of a run never ask; what has a file of its own does.
bool TextDocument::mayClose() {
  // A solution report closes silently while it has no path, and asks about changes once it has
  // one.
  bool asks = kind() != WINDOW_COMMANDS && (windowKind(kind()).asksToSave || !path.isEmpty());
  const bool lost = !path.isEmpty() && !QFileInfo::exists(path); // the window holds the only copy
  if (!asks || !(lost || editor_->document()->isModified())) return true;
  desk().bringToFront(this);
  const QString name = path.isEmpty() ? windowTitle() : path,
                question = lost ? name + " is gone.\nSave it again?" : "Save changes to " + name + '?';
  switch (QMessageBox::question(this, "TALMO", question,
                                QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes)) {
  // False when the user cancels the file dialog or the format warning, so the window stays.
  case QMessageBox::Yes: return save();
  case QMessageBox::No: return true;
  default: return false;
  }
}

void TextDocument::print(QPrinter& printer) {
  printText(*editor_->document(), printer, syntaxOf(kind()));
}

void TextDocument::showMenu(const QPoint& place) {
  // addAction() takes no ownership, so the desk's actions survive this menu.
  QMenu menu;
  for (Command command : {Command::Cut, Command::Copy, Command::Paste, Command::SelectAll})
    menu.addAction(desk().action(command));
  menu.addSeparator();
  menu.addAction(desk().action(Command::CloseAllExceptThis));
  menu.exec(editor_->mapToGlobal(place));
}

TextDocument* topText() {
  // Null also when no window is open, as the cast passes null through.
  return qobject_cast<TextDocument*>(desk().top());
}

TextDocument* topModel() {
  TextDocument* document = topText();
  return document && isModelKind(document->kind()) ? document : nullptr;
}

TextDocument* modelInSight() {
  const Document* front = desk().top();
  // A report or chart leads to its source; without one the result is null. The cast asks only for
  // a text window, not for a model kind.
  return !front || topModel() ? topModel() : qobject_cast<TextDocument*>(front->source.data());
}

int modelKind() {
  // Indexed by FILFMT: 1 gives WINDOW_MODEL. Values outside 0 to 2 take the nearest end, so 7
  // gives WINDOW_PERSAMODEL.
  constexpr int KINDS[] = {WINDOW_TEXTMODEL, WINDOW_MODEL, WINDOW_PERSAMODEL};
  return KINDS[std::clamp(session().options().FILFMT, 0, 2)];
}

TextDocument* newModel() {
  return newDocument(modelKind());
}

TextDocument* newDocument(int kind) {
  auto* document = new TextDocument(kind);
  QList<Document*> others = desk().documents();
  auto taken = [&](const QString& name) {
    return std::any_of(others.begin(), others.end(),
                       [&](Document* other) { return other->modelName == name; });
  };
  // Climbs until the name is free: with TALMO1 and TALMO3 as the only windows it tries 3, then
  // takes 4. Gaps below are not filled.
  int number = int(others.size()) + 1; // counts its own window
  while (taken("TALMO" + QString::number(number))) ++number;
  document->modelName = "TALMO" + QString::number(number);
  desk().show(document);
  return document;
}

TextDocument* showReport(int kind, const QString& modelName, const std::string& text, Document* source) {
  // Tabs count as text here. Callers must be ready for null.
  if (text.find_first_not_of(" \r\n") == text.npos) return nullptr;
  auto* document = new TextDocument(kind);
  document->modelName = modelName;
  document->source = source;
  // The text is read as UTF-8.
  document->editor().setPlainText(QString::fromStdString(text));
  desk().show(document);
  return document;
}
