// The commands of the program, one row each. Menus, toolbar, keys and tips are made from them, in this order.
#pragma once

#include <QKeySequence>

#include <vector>

enum class Command {
  // File
  New,
  Open,
  Save,
  SaveAs,
  Close,
  Import,
  ExportMps,
  ExportMpi,
  TakeCommands,
  LogOutput,
  DatabaseUser,
  Print,
  PrintPreview,
  Exit,
  // Edit
  Undo,
  Redo,
  Cut,
  Copy,
  Paste,
  SelectAll,
  Find,
  FindNext,
  Replace,
  GoToLine,
  MatchParenthesis,
  PasteFunction,
  SelectFont,
  // TALMO
  Solve,
  Interrupt,
  Solution,
  Range,
  Look,
  DisplayModel, // X11 has a Display
  Generate,
  NonlinearRows,
  Dual,
  DeterministicEquivalent,
  Scenario,
  Picture,
  Statistics,
  Debug,
  Browser,
  Options,
  // Window and Help
  CommandWindow,
  StatusWindow,
  SendToBack,
  Tile,
  CloseAll,
  CloseAllExceptThis,
  Manual,
  HelpCommands,
  About
};

// Whether a command can be picked now, and whether it has a check mark.
struct CommandState {
  bool enabled = true, checked = false;
};

// A key by its name, or what the desktop uses for such a command. Plain desktops have no key for some.
struct Keys {
  const char* text = "";
  QKeySequence::StandardKey standard = QKeySequence::UnknownKey;
  Keys() = default;
  Keys(const char* name) : text(name) {}
  Keys(QKeySequence::StandardKey key, const char* otherwise = "") : text(otherwise), standard(key) {}
  QKeySequence sequence() const;
};

struct CommandRow {
  Command command;
  const char* menu; // "TALMO|Generate"; "" for commands that stand in no menu
  const char* text;
  Keys keys;
  const char* icon;        // a file of gui/icons; with one the command stands in the toolbar
  const char* tip;         // shown in the status bar
  bool opensGroup = false; // a line stands before it in the menu
  bool checkable = false;
};

extern const std::vector<CommandRow> COMMANDS;
