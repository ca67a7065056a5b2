// The desktop program.
#include <QApplication>

#include "gui/start_up.h"

int main(int count, char** arguments) {
  QApplication application(count, arguments);
  application.setApplicationName("talmo15");
  application.setOrganizationName("talmo");
  bool started = startProgram(application.arguments().mid(1));
  int code = started ? application.exec() : 1;
  endProgram();
  return code;
}
