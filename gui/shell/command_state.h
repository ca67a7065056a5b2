// When a command can be picked, and when it has a check mark.
#pragma once

#include "gui/basics/commands.h"

// How things stand.
struct Situation {
  int windows = 0;
  int kind = -1;          // of the window in front
  bool isText = false;    // it holds text, not a picture or a chart
  bool hasText = false;   // at least one character
  bool ofModel = false;   // it tells of a model that is open, too
  bool selection = false; // part of the text is selected
  bool undo = false, redo = false;
  bool outline = false;      // it shows its outline
  bool tools = false;        // the status window or windows to search in are open
  bool statusWindow = false; // among them the status window
  bool free = true;          // the engine waits for a command
  bool solving = false;
  bool solved = false; // it holds a solution
  bool log = false;    // output goes into a file
};

CommandState commandState(Command command, const Situation& now);
