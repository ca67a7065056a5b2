#include "gui/shell/main_window.h"

#include <QCloseEvent>
#include <QCoreApplication>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QStatusBar>

#include "engine/core/model_arrays.h"
#include "gui/documents/text_document.h"
#include "gui/host/session.h"
#include "gui/questions/error_window.h"
#include "gui/shell/window_commands.h"

namespace {
MainWindow* theMainWindow = nullptr;
}

MainWindow& mainWindow() {
  return *theMainWindow;
}

bool hasMainWindow() {
  return theMainWindow != nullptr;
}

MainWindow::MainWindow() : area_(new QMdiArea) {
  theMainWindow = this;
  setWindowTitle("TALMO");
  area_->setBackground(palette().window().color().darker(130));
  setCentralWidget(area_);
  makeMenus();
  statusBar();
  connect(area_, &QMdiArea::subWindowActivated, this, &MainWindow::updateCommands);
  connect(&session(), &Session::freeChanged, this, &MainWindow::updateCommands);
  connect(&session(), &Session::ended, this, &MainWindow::sessionEnded);
  updateCommands();
}

MainWindow::~MainWindow() {
  disconnect(area_, nullptr, this, nullptr);
  theMainWindow = nullptr;
}

void MainWindow::makeMenus() {
  QMap<QString, QMenu*> menus;
  auto menu = [&](const QString& path) {
    QMenu* parent = nullptr;
    QString whole;
    for (const QString& name : path.split('|')) {
      whole += '|' + name;
      QMenu*& entry = menus[whole];
      if (!entry) {
        entry = parent ? parent->addMenu(name) : menuBar()->addMenu('&' + name);
        connect(entry, &QMenu::aboutToShow, this, &MainWindow::updateCommands);
      }
      parent = entry;
    }
    return parent;
  };
  for (const CommandRow& row : COMMANDS) {
    auto* action = new QAction(row.text, this);
    action->setShortcut(row.keys.sequence());
    action->setStatusTip(row.tip);
    action->setCheckable(row.checkable);
    connect(action, &QAction::triggered, this, [this, &row] { perform(row.command); });
    actions_[row.command] = action;
    if (!*row.menu) continue;
    QMenu* there = menu(row.menu);
    if (row.opensGroup) there->addSeparator();
    there->addAction(action);
  }
}

Document* MainWindow::show(Document* document) {
  QMdiSubWindow* window = area_->addSubWindow(document);
  connect(document, &Document::changed, this, &MainWindow::updateCommands);
  connect(document, &Document::titleChanged, this, &MainWindow::updateCommands);
  document->updateTitle();
  if (area_->subWindowList().size() == 1)
    window->showMaximized();
  else
    window->show();
  document->setFocus();
  return document;
}

Document* MainWindow::open(int kind) {
  if (kind == WINDOW_GRAPH || kind == WINDOW_PICTURE || kind == WINDOW_GRID || kind == WINDOW_CHART)
    return nullptr;
  return show(new TextDocument(kind));
}

void MainWindow::bringToFront(Document* document) {
  for (QMdiSubWindow* window : area_->subWindowList())
    if (window->widget() == document) area_->setActiveSubWindow(window);
  document->setFocus();
}

QList<Document*> MainWindow::documents() const {
  QList<Document*> list;
  for (QMdiSubWindow* window : area_->subWindowList(QMdiArea::StackingOrder))
    if (auto* document = qobject_cast<Document*>(window->widget())) list.prepend(document);
  return list;
}

Document* MainWindow::top() const {
  QList<Document*> list = documents();
  return list.isEmpty() ? nullptr : list.first();
}

TextDocument* MainWindow::topModel() const {
  auto* document = qobject_cast<TextDocument*>(top());
  return document && isModelKind(document->kind()) ? document : nullptr;
}

void MainWindow::showError(int code, const QString& argument) {
  (new ErrorWindow(code, guiErrorText(code, argument), this))->open();
}

void MainWindow::lockPane(const QString& text) {
  paneLocked_ = true;
  statusBar()->showMessage(text);
}

void MainWindow::unlockPane(const QString& text) {
  paneLocked_ = false;
  statusBar()->showMessage(text);
}

void MainWindow::updateCommands() {
  for (auto [command, action] : actions_.asKeyValueRange()) {
    CommandState now = state(command);
    action->setEnabled(now.enabled);
    action->setChecked(now.checked);
  }
}

CommandState MainWindow::state(Command command) const {
  if (const Document* document = top())
    if (std::optional<CommandState> own = document->state(command)) return *own;
  return windowCommandState(command);
}

void MainWindow::perform(Command command) {
  Document* document = top();
  if (!document || !document->perform(command)) performWindowCommand(command);
  updateCommands();
}

bool MainWindow::mayCloseAll() {
  for (Document* document : documents())
    if (!document->mayClose()) return false;
  return true;
}

bool MainWindow::exitProgram() {
  if (exiting_) return true;
  if (!session().isFree()) {
    showError(1003);
    return false;
  }
  if (!mayCloseAll()) return false;
  exiting_ = session().ask([](WORKSPACE& work, ENGINESTATE& state) { RLSCOMPANDGEN(work, state); });
  if (exiting_) session().quit();
  return exiting_;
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
