/*
 * Answers a request for any topic with the same modal message.
 */
#include "gui/shell/help.h"

#include <QMessageBox>

#include "gui/shell/main_window.h"

void showHelp(const QString&) {
  QMessageBox::information(&mainWindow(), "TALMO", "The manual is not installed.");
}
