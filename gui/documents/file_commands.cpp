/*
 * Each command asks for a file first and ends without a message when the answer is empty. What is
 * chosen then goes to the model files, the session or the output.
 */
#include "gui/documents/file_commands.h"

#include <QFileInfo>

#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/file_dialogs.h"
#include "gui/documents/model_file.h"
#include "gui/documents/text_document.h"
#include "gui/documents/window_kinds.h"
#include "gui/session/output.h"
#include "gui/session/session.h"

void openModel() {
  QString file = askModelToOpen();
  if (!file.isEmpty()) openFile(file);
}

void importModel() {
  QString file = askFileToOpen("Import", importFilters());
  if (!file.isEmpty()) importFile(file, QFileInfo(file).suffix().toLower());
}

void takeCommands() {
  QString file = askFileToOpen("Take Commands", {saveFilters(WINDOW_SCRIPT).first(), "All Files (*)"});
  if (file.isEmpty()) return;
  keepFolderOf(file);
  TextDocument* open = findOpen(file); // somebody may be writing it
  // The script is handed over by its path, not as the window's text, so changes must be saved
  // first; a refusal there cancels the command.
  if (open && !open->mayClose()) return;
  if (!session().takeScript(file.toStdString())) desk().showError(ERROR_BUSY);
}

void toggleLog() {
  if (output().hasLog()) return output().closeLog();
  LogFile log = askLogFile();
  if (log.path.isEmpty()) return;
  keepFolderOf(log.path);
  if (!output().openLog(log.path, log.append, log.echo)) desk().showError(ERROR_LOGOPENING);
}
