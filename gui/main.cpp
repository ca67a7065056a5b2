// The desktop program.
#include <cstdio>
#include <cstdlib>

#include <QApplication>

#include "gui/start_up.h"

namespace {

// Qt itself would advise to install the program again, and abort.
void tellMissingScreen(QtMsgType type, const QMessageLogContext&, const QString&) {
  // Lesser messages are swallowed while this handler is in place. _Exit leaves at once, before Qt
  // gets to abort, and runs no destructors.
  if (type != QtFatalMsg) return;
  std::fputs("talmo15 finds no screen for its windows; on a terminal, talmo solves models.\n", stderr);
  std::_Exit(1);
}

} // namespace

int main(int count, char** arguments) {
  // The handler covers just the constructor of QApplication, where a missing screen shows itself;
  // then the former one returns.
  const QtMessageHandler usual = qInstallMessageHandler(tellMissingScreen);
  QApplication application(count, arguments);
  qInstallMessageHandler(usual);
  application.setApplicationName("talmo15");
  application.setOrganizationName("talmo");
  bool started = startProgram(application.arguments().mid(1));
  int code = started ? application.exec() : 1;
  endProgram();
  return code;
}
