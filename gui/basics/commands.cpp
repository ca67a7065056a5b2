/*
 * Holds the table from which menus, toolbar, keys and tips are made, and turns the keys of a row
 * into a key sequence. A row keeps only a standard key and a text; `Keys::sequence` picks between
 * them when it is called, since what the desktop uses is known only once the application runs. The
 * rows stand in the order of the enum `Command`, and a new command needs a place in both. The
 * table is filled while the program starts, so static objects of other files must not read it in
 * their constructors.
 */
#include "gui/basics/commands.h"

using enum Command;
using Key = QKeySequence;

namespace {
// Names for the last two members of a row, `opensGroup` and `checkable`. Both are plain `true`, so
// the place decides and not the name: CHECK written alone behind the tip would draw a line in the
// menu and give no check mark. Hence `false, CHECK` for Solve, which has a check mark but no line,
// and `LINE, CHECK` for Browser, which has both. Rows that leave them out get false for both from
// the defaults in CommandRow.
constexpr bool LINE = true, CHECK = true;
}

// clang-format off
const std::vector<CommandRow> COMMANDS = {
  {New,           "File",        "&New",                   Key::New,     "new",  "Opens a new, empty window"},
  {Open,          "File",        "&Open...",               Key::Open,    "open", "Opens a file"},
  {Save,          "File",        "&Save",                  Key::Save,    "save", "Saves the window's text"},
  {SaveAs,        "File",        "Save &As...",            {Key::SaveAs, "Ctrl+Shift+S"}, "", "Saves the window's text under another name"},
  {Close,         "File",        "&Close",                 Key::Close,   "",     "Closes the window"},
  {Import,        "File",        "&Import...",             {},           "",     "Reads a model from an MPS, MPI or LP file", LINE},
  {ExportMps,     "File|&Export","M&PS Format...",         {},           "",     "Writes the model as an MPS file"},
  {ExportMpi,     "File|&Export","MP&I Format...",         {},           "",     "Writes the model as an MPI file"},
  {TakeCommands,  "File",        "&Take Commands...",      {},           "",     "Runs a command script", LINE},
  {LogOutput,     "File",        "&Log Output...",         {},           "",     "Sends output to a log file", false, CHECK},
  {DatabaseUser,  "File",        "&Database User Info...", {},           "",     "Sets user and password for databases"},
  {Print,         "File",        "&Print...",              Key::Print,   "print", "Prints the window", LINE},
  {PrintPreview,  "File",        "Print Pre&view...",      {},           "",     "Shows the pages as they would be printed"},
  {Exit,          "File",        "E&xit",                  {Key::Quit, "Ctrl+Q"}, "", "Ends the program", LINE},

  {Undo,          "Edit",        "&Undo",                  Key::Undo,    "undo", "Takes back the last change"},
  {Redo,          "Edit",        "&Redo",                  Key::Redo,    "redo", "Makes the change again"},
  {Cut,           "Edit",        "Cu&t",                   Key::Cut,     "cut",  "Moves the selection to the clipboard", LINE},
  {Copy,          "Edit",        "&Copy",                  Key::Copy,    "copy", "Copies the selection to the clipboard"},
  {Paste,         "Edit",        "&Paste",                 Key::Paste,   "paste", "Inserts what the clipboard holds"},
  {SelectAll,     "Edit",        "Select &All",            Key::SelectAll, "",   "Selects the whole text"},
  {Find,          "Edit",        "&Find...",               Key::Find,    "find", "Looks for a text", LINE},
  {FindNext,      "Edit",        "Find &Next",             "F3",         "",     "Looks for the same text again"},
  {Replace,       "Edit",        "R&eplace...",            {Key::Replace, "Ctrl+H"}, "", "Replaces a text by another"},
  {GoToLine,      "Edit",        "&Go To Line...",         "Ctrl+G",     "",     "Moves the caret to a line"},
  {MatchParenthesis, "Edit",     "&Match Parenthesis",     "Ctrl+M",     "",     "Finds the other parenthesis of a pair"},
  {PasteFunction, "Edit",        "Paste Funct&ion",        {},           "",     "Inserts a function of the modelling language", LINE},
  {SelectFont,    "Edit",        "&Select Font...",        {},           "",     "Changes the font of the selection"},

  {Solve,         "TALMO",       "&Solve",                 "F5",         "solve", "Solves the model", false, CHECK},
  {Interrupt,     "TALMO",       "&Interrupt",             {},           "interrupt", "Stops the solver; the best solution so far is kept"},
  {Solution,      "TALMO",       "S&olution...",           "F6",         "solution", "Reports or charts the solution"},
  {Range,         "TALMO",       "&Range",                 "F7",         "",     "Shows how far coefficients may change"},
  {Look,          "TALMO",       "&Look...",               "F8",         "",     "Lists the model with line numbers"},
  {DisplayModel,  "TALMO|&Generate", "&Display Model",     {},           "",     "Generates the model and shows its rows", LINE},
  {Generate,      "TALMO|&Generate", "D&on't Display Model", {},         "",     "Generates the model"},
  {NonlinearRows, "TALMO|&Generate", "Display &Nonlinear Rows", {},      "",     "Shows the nonlinear rows of the model"},
  {Dual,          "TALMO|&Generate", "D&ual Model",        {},           "",     "Shows the dual of a linear model"},
  {DeterministicEquivalent, "TALMO|&Generate", "Deterministic &Equivalent", {}, "", "Shows a stochastic model as one ordinary model"},
  {Scenario,      "TALMO|&Generate", "&Scenario...",       {},           "",     "Shows one scenario of a stochastic model"},
  {Picture,       "TALMO",       "&Picture",               {},           "",     "Shows the matrix of the model as a picture"},
  {Statistics,    "TALMO",       "&Model Statistics",      {},           "",     "Counts what the model is made of"},
  {Debug,         "TALMO",       "&Debug",                 {},           "",     "Finds out why a model is infeasible or unbounded"},
  {Browser,       "TALMO",       "&Browser",               {},           "browser", "Shows the outline of the model", LINE, CHECK},
  {Options,       "TALMO",       "Op&tions...",            "Ctrl+I",     "options", "Changes options"},

  {CommandWindow, "Window",      "&Command Window",        {},           "",     "Opens the window for typed commands"},
  {StatusWindow,  "Window",      "&Status Window",         {},           "",     "Shows how the solver gets on", false, CHECK},
  {SendToBack,    "Window",      "Send To &Back",          "Ctrl+Tab",   "",     "Brings the next window to the front", LINE},
  {Tile,          "Window",      "&Tile...",               {},           "",     "Places the windows side by side"},
  {CloseAll,      "Window",      "Close &All",             {},           "",     "Closes all windows"},
  {CloseAllExceptThis, "",       "Close All &Except This", {},           "",     "Closes all other windows"},

  {Manual,        "Help",        "&Manual",                Key::HelpContents, "", "Opens the manual"},
  {HelpCommands,  "Help",        "&Commands",              {},           "",     "Opens the manual at the commands"},
  {About,         "Help",        "&About",                 {},           "",     "Tells the version"},
};
// clang-format on

QKeySequence Keys::sequence() const {
  // For a row with only a text, such as "F5", `standard` is UnknownKey, which gives an empty
  // sequence, so the text decides. Where the desktop has several keys for a standard command, this
  // constructor takes just the first of them; the others don't work for the command unless the
  // caller adds them.
  const QKeySequence usual(standard);
  // The desktop's key goes before the text: Exit has Ctrl+Q only where the desktop names no key
  // for Quit. A row such as New has no text to fall back on, and one with {} has neither, so the
  // result can be empty, which means no shortcut. The text is read in Qt's portable form, so
  // "Ctrl" and the key names must stay English whatever the language of the desktop.
  return usual.isEmpty() ? QKeySequence::fromString(text) : usual;
}
