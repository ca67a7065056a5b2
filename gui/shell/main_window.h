// The main window: documents in windows of their own, menus, toolbar and status bar.
#pragma once

#include <QMainWindow>
#include <QMap>

#include "gui/basics/commands.h"
#include "gui/dialogs/error_window.h"

class Document;
class DocumentArea;
class StatusBar;
class TextDocument;
struct Situation;
class QToolBar;

class MainWindow : public QMainWindow {
  Q_OBJECT
public:
  MainWindow();
  ~MainWindow() override;

  using QMainWindow::show;
  Document* show(Document* document); // opens it in a window and gives it the focus
  Document* open(int kind);           // a new, empty window; null when the kind is no text
  void bringToFront(Document* document);
  Document* top() const;              // null: no window
  QList<Document*> documents() const; // the one in front first
  TextDocument* topText() const;      // null unless a text is in front
  TextDocument* topModel() const;     // null unless a model is in front

  void closeAll(const Document* exception = nullptr); // up to the first one that stays open
  QList<QDialog*> tools() const; // open windows beside the documents: solver status, search

  void showError(WindowError code, const QString& argument = {}); // goes on at once
  DocumentArea& area() const { return *area_; }
  StatusBar& bar() const { return *bar_; }
  void lockPane(const QString& text); // in the status bar, until it is unlocked
  void unlockPane(const QString& text = {});
  void setSolving(bool solving);
  void showBars(); // toolbar and status bar, as the options say

  Situation situation() const;
  CommandState state(Command command) const;
  void perform(Command command);
  QAction* action(Command command) const { return actions_[command]; }
  void updateCommands(); // enabled or greyed, as things stand now

  bool exitProgram(); // asks to save, then ends the engine's session, which closes the window; false: refused

protected:
  bool event(QEvent* event) override;
  void closeEvent(QCloseEvent* event) override;
  void dragEnterEvent(QDragEnterEvent* event) override;
  void dropEvent(QDropEvent* event) override;

private:
  CommandState state(Command command, const Situation& now) const;
  bool mayCloseAll();
  void sessionEnded();

  DocumentArea* area_;
  StatusBar* bar_;
  QToolBar* toolBar_;
  QMap<Command, QAction*> actions_;
  bool exiting_ = false, ended_ = false, solving_ = false;
};

MainWindow& mainWindow();
bool hasMainWindow();
