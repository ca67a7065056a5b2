// The main window: documents in windows of their own, menus and status bar.
#pragma once

#include <QMainWindow>
#include <QMap>

#include "gui/shell/commands.h"

class Document;
class TextDocument;
class QMdiArea;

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
  TextDocument* topModel() const;     // null unless a model is in front

  void showError(int code, const QString& argument = {}); // 1001 to 1016; goes on at once
  void lockPane(const QString& text);                     // in the status bar, until it is unlocked
  void unlockPane(const QString& text = {});

  CommandState state(Command command) const;
  void perform(Command command);
  QAction* action(Command command) const { return actions_[command]; }
  void updateCommands(); // enabled or greyed, as things stand now

  bool exitProgram(); // asks to save, then ends the engine's session, which closes the window; false: refused

protected:
  void closeEvent(QCloseEvent* event) override;

private:
  void makeMenus();
  bool mayCloseAll();
  void sessionEnded();

  QMdiArea* area_;
  QMap<Command, QAction*> actions_;
  bool exiting_ = false, ended_ = false, paneLocked_ = false;
};

MainWindow& mainWindow();
bool hasMainWindow();
