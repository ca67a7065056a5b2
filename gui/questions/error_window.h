// The window that shows errors of the engine and of the program.
#pragma once

#include <QDialog>

class ErrorWindow : public QDialog {
  Q_OBJECT
public:
  ErrorWindow(int code, const QString& text, QWidget* parent);
};

void showErrorWindow(int code, const QString& text); // waits for the user's answer
QString guiErrorText(int code, const QString& argument);
