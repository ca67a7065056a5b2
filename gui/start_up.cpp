#include "gui/start_up.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QMessageBox>

#include <clocale>
#include <memory>

#include "gui/documents/model_file.h"
#include "gui/documents/text_document.h"
#include "gui/host/output.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

namespace {
std::unique_ptr<Session> theSession;
std::unique_ptr<MainWindow> theWindow;
} // namespace

Arguments readArguments(const QStringList& arguments) {
  Arguments result;
  QString* name = nullptr; // of a flag that stood alone
  QString file;
  auto take = [&](QString& place, const QString& text) {
    place = text;
    if (&place == &file) result.files << text;
    name = nullptr;
  };
  for (const QString& argument : arguments) {
    if (name) {
      take(*name, argument);
      continue;
    }
    bool flag = argument.startsWith('/') || argument.startsWith('-');
    QChar letter = flag ? argument.mid(1, 1).toUpper().append(' ')[0] : ' ';
    QString* place = letter == 'O'   ? &file
                     : letter == 'L' ? &result.log
                     : letter == 'T' ? &result.script
                                     : nullptr;
    if (!place || QFileInfo(argument).isFile()) {
      if (!flag || QFileInfo(argument).isFile()) result.files << argument;
      continue;
    }
    QString rest = argument.mid(2).trimmed();
    if (rest.isEmpty())
      name = place;
    else
      take(*place, rest);
  }
  return result;
}

bool startProgram(const QStringList& list) {
  // The window system has switched to the user's locale; numbers have a decimal point all the same.
  std::setlocale(LC_NUMERIC, "C");
  Arguments arguments = readArguments(list);
  theSession = std::make_unique<Session>(QCoreApplication::applicationDirPath().toStdString(),
                                         QDir::currentPath().toStdString());
  if (!session().hasMemory()) {
    QMessageBox::critical(
        nullptr, "TALMO",
        "Unable to initialize the Talmo application (6). Please contact PERSA Systems technical "
        "support.");
    return false;
  }
  theWindow = std::make_unique<MainWindow>();
  theWindow->resize(1000, 700);
  theWindow->show();
  for (const QString& file : arguments.files) openFile(file);
  if (!arguments.log.isEmpty() && !output().openLog(arguments.log, false, false)) theWindow->showError(1005);
  if (!arguments.script.isEmpty()) session().takeScript(arguments.script.toStdString());
  if (QFileInfo::exists("AUTOTM.DAT")) session().takeScript("AUTOTM.DAT");
  bool plain = arguments.files.isEmpty() && arguments.log.isEmpty() && arguments.script.isEmpty();
  if (plain) newModel();
  session().start();
  return true;
}

void endProgram() {
  theWindow.reset();
  theSession.reset();
  output().closeLog();
}
