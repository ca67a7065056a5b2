#include "gui/shell/main_window.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDialog>
#include <QDir>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QMimeData>
#include <QSplitter>
#include <QToolBar>
#include <QWindow>

#include "engine/core/kept.h"
#include "engine/core/model_arrays.h"
#include "engine/core/option_state.h"
#include "gui/dialogs/error_window.h"
#include "gui/documents/command_window.h"
#include "gui/documents/model_file.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/runs/model_run.h"
#include "gui/runs/status_window.h"
#include "gui/session/output.h"
#include "gui/session/session.h"
#include "gui/shell/command_state.h"
#include "gui/shell/document_area.h"
#include "gui/shell/menus.h"
#include "gui/shell/status_bar.h"
#include "gui/shell/window_commands.h"

namespace {

// Whether only a number tells two windows apart. Models have their files.
bool isAlike(const Document& one, const Document& other) {
  return !windowKind(one.kind()).asksToSave && one.kind() == other.kind() &&
         one.modelName == other.modelName && one.subject == other.subject;
}

// The titles of models that only their folders tell apart name these, and so do those of their reports.
void nameFolders(const QList<Document*>& documents) {
  for (Document* document : documents) {
    const Document& model = document->source ? *document->source : *document;
    if (model.path.isEmpty()) continue; // or closed: its reports keep their titles
    const bool isShared = std::any_of(documents.begin(), documents.end(), [&](const Document* other) {
      return other != &model && !other->path.isEmpty() && other->modelName == model.modelName &&
             other->kind() == model.kind();
    });
    const QString folder = isShared ? QFileInfo(model.path).dir().dirName() : "";
    if (std::exchange(document->folder, folder) != folder) document->updateTitle();
  }
}

} // namespace

MainWindow& mainWindow() {
  return static_cast<MainWindow&>(desk());
}

MainWindow::MainWindow() : area_(new DocumentArea), bar_(new StatusBar) {
  setWindowTitle("TALMO");
  QApplication::setWindowIcon(QIcon(":/icons/talmo.svg"));
  setAcceptDrops(true);
  setContextMenuPolicy(Qt::NoContextMenu); // options show and hide the bars
  setCentralWidget(area_);
  setStatusBar(bar_);
  actions_ = makeActions(*this);
  makeMenus(*this);
  toolBar_ = makeToolBar(*this);
  connect(area_, &QMdiArea::subWindowActivated, this, &MainWindow::updateCommands);
  connect(&session(), &Session::freeChanged, this, &MainWindow::showBars);
  connect(&session(), &Session::freeChanged, this, &MainWindow::updateCommands);
  connect(&session(), &Session::freeChanged, this, [this] {
    if (session().isFree()) unlockPane(); // what the engine did last is over
  });
  // Models and commands write files, too. Queued, as the run has still to show what it did.
  connect(&session(), &Session::freeChanged, this, readChangedFiles, Qt::QueuedConnection);
  connect(&session(), &Session::printed, this, appendToCommandWindow);
  connect(&session(), &Session::ended, this, &MainWindow::sessionEnded);
  showBars();
  updateCommands();
}

MainWindow::~MainWindow() {
  disconnect(area_, nullptr, this, nullptr);
}

void MainWindow::showBars() {
  OPTIONSTATE options = session().options();
  toolBar_->setVisible(options.TOOLBR);
  bar_->setVisible(options.STABAR);
}

Document* MainWindow::show(Document* document) {
  connect(document, &Document::changed, this, &MainWindow::updateCommands);
  connect(document, &Document::titleChanged, this, &MainWindow::updateCommands);
  for (const Document* other : documents())
    if (isAlike(*document, *other)) document->number = std::max(document->number, other->number + 1);
  document->updateTitle();
  area_->add(document);
  nameFolders(documents());
  document->setFocus();
  return document;
}

Document* MainWindow::open(int kind) {
  if (kind == WINDOW_GRAPH || kind == WINDOW_PICTURE || kind == WINDOW_GRID || kind == WINDOW_CHART)
    return nullptr;
  return show(new TextDocument(kind));
}

bool MainWindow::close(Document* document) {
  return area_->close(document);
}

void MainWindow::bringToFront(Document* document) {
  area_->bringToFront(document);
}

QList<Document*> MainWindow::documents() const {
  return area_->documents();
}

Document* MainWindow::top() const {
  return area_->top();
}

QList<QDialog*> MainWindow::tools() const {
  QList<QDialog*> list;
  for (auto* dialog : findChildren<QDialog*>(Qt::FindDirectChildrenOnly))
    if (dialog->isVisible() && !dialog->isModal()) list << dialog;
  return list;
}

void MainWindow::closeAll(const Document* exception) {
  for (QDialog* tool : tools()) tool->close();
  for (;;) {
    QList<Document*> list = documents();
    auto next = std::find_if(list.begin(), list.end(), [&](Document* each) { return each != exception; });
    if (next == list.end() || !area_->close(*next)) return;
  }
}

void MainWindow::showError(WindowError code, const QString& argument) {
  // One after the other: of two that lie on each other, neither would get the keys.
  auto* next =
      new ErrorWindow(code, guiErrorText(code, argument), false, error_ ? this : ErrorWindow::owner());
  if (error_)
    connect(error_, &QDialog::finished, next, &QDialog::open);
  else
    next->open();
  error_ = next;
  connect(next, &QDialog::finished, this, [this, next] {
    if (error_ == next) error_ = nullptr; // it isn't deleted at once
  });
}

void MainWindow::lockPane(const QString& text) {
  bar_->lockText(text);
}

void MainWindow::unlockPane(const QString& text) {
  bar_->unlockText(text);
}

void MainWindow::showDuring(const QString& text, const std::function<void()>& work) {
  bar_->showDuring(text, work);
}

void MainWindow::setSolving(bool solving) {
  solving_ = solving;
  updateCommands();
}

Situation MainWindow::situation() const {
  Situation now;
  now.windows = int(documents().size());
  if (top()) now.kind = top()->kind();
  now.ofModel = !topModel() && modelInSight();
  if (const TextDocument* text = topText()) {
    const Editor& editor = text->editor();
    now.isText = true;
    now.hasText = !editor.isEmpty();
    now.selection = editor.textCursor().hasSelection();
    now.undo = editor.document()->isUndoAvailable();
    now.redo = editor.document()->isRedoAvailable();
    now.outline = text->panes().count() > 1 && text->panes().widget(1)->isVisible();
  }
  now.tools = !tools().isEmpty();
  now.statusWindow = isStatusWindowVisible();
  now.free = session().canBeFree();
  now.solving = solving_;
  now.solved = holdsSolutionOf(top());
  now.log = output().hasLog();
  return now;
}

void MainWindow::updateCommands() {
  Situation now = situation();
  for (auto [command, action] : actions_.asKeyValueRange()) {
    CommandState each = state(command, now);
    action->setEnabled(each.enabled);
    action->setChecked(each.checked);
  }
  bar_->showState(top(), solving_);
  nameFront();
  showButtons();
}

CommandState MainWindow::state(Command command) const {
  return state(command, situation());
}

CommandState MainWindow::state(Command command, const Situation& now) const {
  if (const Document* document = top())
    if (std::optional<CommandState> own = document->state(command)) return *own;
  CommandState general = commandState(command, now);
  general.enabled = general.enabled && ACTIONS.count(command);
  return general;
}

// Whoever presses a key twice wants the command once, and doesn't ask the run that it has just begun.
bool MainWindow::isPressedTwice(Command command) const {
  return atWork_ == command && sinceBegin_.elapsed() < QApplication::doubleClickInterval();
}

void MainWindow::perform(Command command) {
  if (isPressedTwice(command)) return;
  const KEPT atWork(atWork_, std::optional(command));
  sinceBegin_.start();
  readChangedFiles();            // programs in the background write, too
  if (!state(command).enabled) { // things have changed since the menu was shown
    if (!session().isFree()) showError(ERROR_BUSY);
    return;
  }
  Document* document = top();
  auto action = ACTIONS.find(command);
  if ((!document || !document->perform(command)) && action != ACTIONS.end()) action->second();
  updateCommands();
}

bool MainWindow::mayCloseAll() {
  for (Document* document : documents())
    if (!document->mayClose()) return false;
  return true;
}

bool MainWindow::exitProgram() {
  if (exiting_) return true;
  if (session().canBeFree() && !mayCloseAll()) return false;
  if (!session().beFree()) {
    showError(ERROR_BUSY);
    return false;
  }
  exiting_ = true;
  setEnabled(false); // nobody would ask about what is typed now
  (void)session().ask([](ENGINESTATE& state) { RLSCOMPANDGEN(state); }); // the end releases all
  session().quit();
  return true;
}

// The engine has read QUIT: from exitProgram, or because somebody typed it or a script holds it.
void MainWindow::sessionEnded() {
  if (!exiting_ && !mayCloseAll()) return session().start();
  ended_ = true;
  close();
  QCoreApplication::quit();
}

void MainWindow::closeEvent(QCloseEvent* event) {
  event->setAccepted(ended_);
  if (!ended_) exitProgram();
}

// Qt names the document that fills the window, also when others lie in front of it. It answers each title set
// in the usual way with its own.
void MainWindow::nameFront() {
  if (windowHandle()) windowHandle()->setTitle(top() ? "TALMO - [" + top()->windowTitle() + ']' : "TALMO");
}

// Beside the menus Qt shows the buttons of that document, too: they are for nobody who has another one in
// front. Its icon would push the menus to and fro.
void MainWindow::showButtons() {
  if (QWidget* icon = menuBar()->cornerWidget(Qt::TopLeftCorner)) icon->hide();
  if (QWidget* buttons = menuBar()->cornerWidget(Qt::TopRightCorner))
    buttons->setVisible(top() && top()->parentWidget()->isMaximized());
}

bool MainWindow::event(QEvent* event) {
  if (event->type() == QEvent::WindowTitleChange) {
    QMainWindow::event(event);
    nameFront();
    return true;
  }
  if (event->type() == QEvent::WindowActivate) readChangedFiles(); // another program was in front
  if (event->type() != QEvent::StatusTip) return QMainWindow::event(event);
  bar_->showTip(static_cast<QStatusTipEvent*>(event)->tip());
  return true;
}

void MainWindow::dragEnterEvent(QDragEnterEvent* event) {
  const bool isAsked = QApplication::activeModalWidget(); // perhaps about the window that would make room
  if (event->mimeData()->hasUrls() && !isAsked) event->acceptProposedAction();
}

void MainWindow::dropEvent(QDropEvent* event) {
  for (const QUrl& url : event->mimeData()->urls())
    openFile(url.isLocalFile() ? url.toLocalFile() : url.toString());
}
