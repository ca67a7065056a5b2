// The desk on which all windows lie: what any of them may ask of the main window, which knows them all.
#pragma once

#include <QMainWindow>

#include <functional>

#include "gui/basics/commands.h"

class Document;

// Errors of the windows; those of the engine have lower numbers.
enum WindowError {
  ERROR_UNKNOWN = 0,
  ERROR_NOPARENTHESIS = 1001,
  ERROR_BUSY = 1003,
  ERROR_LOGWRITING = 1004,
  ERROR_LOGOPENING = 1005,
  ERROR_OPENING = 1006, // with the file's name
  ERROR_NOMEMORY = 1007,
  ERROR_GRAPHICS = 1011,
  ERROR_SAVING = 1016 // with the reason, where it is known
};

class Desk : public QMainWindow {
public:
  Desk();
  ~Desk() override;

  using QMainWindow::close;
  using QMainWindow::show;
  virtual Document* show(Document* document) = 0; // opens it in a window and gives it the focus
  virtual bool close(Document* document) = 0;     // false: it stays open
  virtual void bringToFront(Document* document) = 0;
  virtual QList<Document*> documents() const = 0; // the one in front first
  virtual Document* top() const = 0;              // that one; null: no window, or all are minimised

  virtual void showError(WindowError code, const QString& argument = {}) = 0; // goes on at once
  virtual void lockPane(const QString& text) = 0; // in the status bar, until it is unlocked
  virtual void unlockPane(const QString& text = {}) = 0;
  virtual void showDuring(const QString& text, const std::function<void()>& work) = 0; // there as well
  virtual void showBars() = 0; // toolbar and status bar, as the options say

  virtual QAction* action(Command command) const = 0;
  virtual void updateCommands() = 0; // enabled or greyed, as things stand now
};

Desk& desk();
bool hasDesk(); // not at the very start and end of the program
