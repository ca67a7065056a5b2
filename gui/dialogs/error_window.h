// The window that shows errors of the engine and of the program.
#pragma once

#include <QDialog>

class ErrorWindow : public QDialog {
  Q_OBJECT
public:
  // `runs`: a solver is at work, which the user may want to stop.
  ErrorWindow(int code, const QString& text, bool runs, QWidget* parent);

private:
  void copy() const;
  void interrupt();

  int code_;
  QString text_;
};

void showErrorWindow(int code, const QString& text, bool runs = false); // waits for the user's answer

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
QString guiErrorText(WindowError code, const QString& argument);
