// The window that shows errors of the engine and of the program.
#pragma once

#include <QDialog>

#include "gui/basics/desk.h"

class ErrorWindow : public QDialog {
  Q_OBJECT
public:
  // `runs`: a solver is at work, which the user may want to stop.
  ErrorWindow(int code, const QString& text, bool runs, QWidget* parent);
  // For one that comes at once: a message that waits to be read, or the main window. Of two messages that lie
  // on each other, neither would get the keys.
  static QWidget* owner();

private:
  void copy() const;
  void interrupt();

  int code_;
  QString text_;
};

void showErrorWindow(int code, const QString& text, bool runs = false); // waits for the user's answer

// Of an error of the windows.
QString guiErrorText(WindowError code, const QString& argument);
