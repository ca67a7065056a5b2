// The main window: documents in windows of their own, menus, toolbar and status bar.
#pragma once

#include <QElapsedTimer>
#include <QMap>
#include <QPointer>

#include <optional>

#include "gui/basics/desk.h"

class Document;
class DocumentArea;
class StatusBar;
struct Situation;
class QToolBar;

class MainWindow : public Desk {
  Q_OBJECT
public:
  MainWindow();
  ~MainWindow() override;

  using Desk::close;
  using Desk::show;
  Document* show(Document* document) override;
  bool close(Document* document) override;
  void bringToFront(Document* document) override;
  QList<Document*> documents() const override;
  Document* top() const override;
  Document* open(int kind);                           // a new, empty window; null when the kind is no text
  void closeAll(const Document* exception = nullptr); // up to the first one that stays open
  QList<QDialog*> tools() const; // open windows beside the documents: solver status, search

  void showError(WindowError code, const QString& argument = {}) override;
  DocumentArea& area() const { return *area_; }
  StatusBar& bar() const { return *bar_; }
  void lockPane(const QString& text) override;
  void unlockPane(const QString& text = {}) override;
  void showDuring(const QString& text, const std::function<void()>& work) override;
  void showBars() override;
  void setSolving(bool solving);

  Situation situation() const;
  CommandState state(Command command) const;
  void perform(Command command);
  QAction* action(Command command) const override { return actions_[command]; }
  void updateCommands() override;

  bool exitProgram(); // asks to save, then ends the engine's session, which closes the window; false: refused

protected:
  bool event(QEvent* event) override;
  void closeEvent(QCloseEvent* event) override;
  void dragEnterEvent(QDragEnterEvent* event) override;
  void dropEvent(QDropEvent* event) override;

private:
  CommandState state(Command command, const Situation& now) const;
  bool isPressedTwice(Command command) const;
  bool mayCloseAll();
  void nameFront(); // in the title
  void showButtons();
  void sessionEnded();

  DocumentArea* area_;
  StatusBar* bar_;
  QToolBar* toolBar_;
  QPointer<QDialog> error_; // the last one that waits to be read
  QMap<Command, QAction*> actions_;
  std::optional<Command> atWork_; // the last command that has begun and not ended
  QElapsedTimer sinceBegin_;
  bool exiting_ = false, ended_ = false, solving_ = false;
};

MainWindow& mainWindow();
