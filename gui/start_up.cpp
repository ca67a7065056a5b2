#include "gui/start_up.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QMessageBox>

#include <clocale>
#include <utility>

#include "engine/commands/startup.h"
#include "engine/core/option_state.h"
#include "engine/messages/errmsh.h"
#include "gui/basics/plain_labels.h"
#include "gui/basics/settings.h"
#include "gui/documents/model_file.h"
#include "gui/documents/text_document.h"
#include "gui/session/output.h"
#include "gui/session/session.h"
#include "gui/shell/main_window.h"
#include "gui/shell/splash.h"

namespace {

// Deleted by endProgram only: when the display is lost, the process ends in the middle of everything.
Session* theSession = nullptr;
MainWindow* theWindow = nullptr;

// With a file talmo.trc beside the program, the steps of its start are written to talmo.log there: the last
// one tells how far it came. Who reads these logs expects all the numbers, also those of steps without
// counterpart here.
class Trace {
public:
  Trace() : file_(QCoreApplication::applicationDirPath() + "/talmo.log") {
    if (QFileInfo::exists(QCoreApplication::applicationDirPath() + "/talmo.trc"))
      file_.open(QFile::WriteOnly);
  }
  void done(std::initializer_list<int> steps) {
    if (!file_.isOpen()) return;
    for (int step : steps) file_.write(QByteArray::number(step) + '\n');
    file_.flush();
  }

private:
  QFile file_;
};

// An absolute path of a file that may be missing begins like a flag, too.
bool isFile(const QString& argument) {
  QFileInfo info(argument);
  return info.isFile() || (argument.startsWith('/') && !info.dir().isRoot() && info.dir().exists());
}

} // namespace

Arguments readArguments(const QStringList& arguments) {
  Arguments result;
  QChar waiting; // the flag whose name comes with the next argument: shells split "/O model.tmt"
  auto take = [&](QChar flag, const QString& name) {
    if (flag == 'L')
      result.log = name;
    else if (flag == 'T')
      result.script = name;
    else
      result.files << name;
    waiting = QChar();
  };
  for (const QString& argument : arguments) {
    bool flag = argument.startsWith('/') || argument.startsWith('-');
    QChar letter = flag && argument.size() > 1 ? argument[1].toUpper() : QChar();
    QString name = argument.mid(2).remove('"').trimmed();
    if (!waiting.isNull())
      take(waiting, argument);
    else if (!flag || isFile(argument))
      take('O', argument);
    else if (letter != 'O' && letter != 'L' && letter != 'T')
      continue; // none of ours
    else if (name.isEmpty())
      waiting = letter;
    else
      take(letter, name);
  }
  return result;
}

bool startProgram(const QStringList& list) {
  ANCHORENVIRONMENT();
  // The window system has switched to the user's locale, in which C might write 1,50. Models have a point.
  std::setlocale(LC_NUMERIC, "C");
  showPlainLabels();
  const QString program = QCoreApplication::applicationDirPath();
  QDir::setSearchPaths("manual", {program + "/manual", program + "/" DOCUMENTS "/manual"});
  Trace trace;
  trace.done({100, 142, 250, 120, 175, 120, 150});
  theSession =
      new Session(QCoreApplication::applicationDirPath().toStdString(), QDir::currentPath().toStdString());
  trace.done({160, 170, 180});
  if (!session().hasMemory()) {
    QMessageBox::critical(
        nullptr, "TALMO",
        "Unable to initialize the Talmo application (6). Please contact PERSA Systems technical "
        "support.");
    return false;
  }
  trace.done({207, 260, 270, 280, 290, 300, 310, 320, 330, 340, 348, 344, 350, 360, 370});

  theWindow = new MainWindow;
  trace.done({380, 390, 400, 402});
  Arguments arguments = readArguments(list);
  trace.done({420, 430, 440, 442});
  restoreWindow(*theWindow);
  trace.done({540, 542, 490});
  if (arguments.script.isEmpty() && session().options().SPLASH) showSplash(*theWindow);

  // Nothing is at work yet: the engine takes all of this.
  if (!session().isConfigured()) (void)session().ask([](auto& state) { ERRMSH(state, MSG_CONFIGURATION); });
  for (const QString& file : arguments.files) openFile(file);
  trace.done({500});
  if (!arguments.log.isEmpty() && !output().openLog(arguments.log, false, false))
    theWindow->showError(ERROR_LOGOPENING);
  trace.done({520});
  if (!arguments.script.isEmpty()) (void)session().takeScript(arguments.script.toStdString());
  // Before that script; but who opens a stranger's model beside it doesn't want it run.
  if (arguments.files.isEmpty() && QFileInfo::exists("AUTOTM.DAT")) (void)session().takeScript("AUTOTM.DAT");
  trace.done({550});
  if (arguments.files.isEmpty() && arguments.log.isEmpty() && arguments.script.isEmpty()) newModel();
  trace.done({580});
  session().start();
  trace.done({600});
  return true;
}

void endProgram() {
  if (theWindow) keepWindow(*theWindow);
  delete std::exchange(theWindow, nullptr);
  delete std::exchange(theSession, nullptr);
}
