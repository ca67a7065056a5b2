#include "gui/shell/window_commands.h"

#include "gui/documents/command_window.h"
#include "gui/documents/text_document.h"
#include "gui/shell/help.h"
#include "gui/shell/main_window.h"

CommandState windowCommandState(Command command) {
  switch (command) {
  case Command::New:
  case Command::Exit:
  case Command::CommandWindow:
  case Command::HelpCommands: return {true};
  default: return {false};
  }
}

void performWindowCommand(Command command) {
  switch (command) {
  case Command::New: newModel(); break;
  case Command::Exit: mainWindow().exitProgram(); break;
  case Command::CommandWindow: openCommandWindow(); break;
  case Command::HelpCommands: showHelp(""); break;
  default: break;
  }
}
