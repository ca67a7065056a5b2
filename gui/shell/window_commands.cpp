/*
 * Fills the table that says what to do for a command. The small functions before it make rows out
 * of editor methods, run modes and functions that take a model. The document or model is looked up
 * when the command is carried out, not when the table is built.
 */
#include "gui/shell/window_commands.h"

#include "engine/solver/SOLVER.h"
#include "gui/basics/help.h"
#include "gui/dialogs/search.h"
#include "gui/dialogs/select_font.h"
#include "gui/documents/command_window.h"
#include "gui/documents/file_commands.h"
#include "gui/documents/printing.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/options/option_sheet.h"
#include "gui/runs/model_run.h"
#include "gui/runs/status_window.h"
#include "gui/session/session.h"
#include "gui/shell/command_state.h"
#include "gui/shell/dialogs.h"
#include "gui/shell/document_area.h"
#include "gui/shell/main_window.h"
#include "gui/views/matrix_picture.h"
#include "gui/views/outline.h"

using enum Command;

namespace {

// Keeps a pointer to a method and applies it to the text in front at the time of the call. There
// must be one by then, as topText() is dereferenced at once.
std::function<void()> onText(void (Editor::*action)()) {
  return [action] { (topText()->editor().*action)(); };
}

void matchParenthesis() {
  if (!topText()->editor().matchParenthesis()) mainWindow().showError(ERROR_NOPARENTHESIS);
}

// Keeps the mode and finds the model at the call: onModel(RUN_DUAL) runs whichever model is on top
// then.
std::function<void()> onModel(int mode) {
  return [mode] { runModel(*topModel(), mode); };
}

std::function<void()> withModel(void (*action)(TextDocument&)) {
  return [action] { action(*topModel()); };
}

// One command for two jobs: during a run it asks about interrupting and starts nothing. Otherwise
// it takes modelInSight(), not topModel() as the rows made by onModel do.
void solveOrInterrupt() {
  if (mainWindow().situation().solving) return askInterrupt();
  runModel(*modelInSight(), RUN_SOLVE);
}

// They look at what the engine knows; whether it is free, they find out themselves.
std::function<void()> onEngine(void (*action)()) {
  return [action] {
    (void)session().beFree();
    action();
  };
}

} // namespace

// Built as the program loads, before startProgram has made the session and the window; hence the
// lambdas, which put calls such as mainWindow() off until the command is given. A command that has
// nothing to do here but must not be greyed needs an empty function, as PasteFunction has.
const std::map<Command, std::function<void()>> ACTIONS = {
    {New, newModel},
    {Open, openModel},
    {Save, [] { (void)topText()->save(); }}, // it tells why it can't
    {SaveAs, [] { (void)topText()->saveAs(); }},
    {Close, [] { mainWindow().close(mainWindow().top()); }},
    {Import, importModel},
    {ExportMps, [] { exportModel(*topModel(), RUN_EXPORTMPS); }},
    {ExportMpi, [] { exportModel(*topModel(), RUN_EXPORTMPI); }},
    {TakeCommands, takeCommands},
    {LogOutput, toggleLog},
    {DatabaseUser, onEngine(askDatabaseUser)},
    {Print, [] { printDocument(*mainWindow().top()); }},
    {Options, onEngine(askOptions)},
    {Picture, withModel(showMatrixPicture)},
    {Browser, withModel(toggleOutline)},
    {PrintPreview, [] { previewDocument(*mainWindow().top()); }},
    {Exit, [] { mainWindow().exitProgram(); }},

    {Undo, onText(&Editor::undo)},
    {Redo, onText(&Editor::redo)},
    {Cut, onText(&Editor::cut)},
    {Copy, onText(&Editor::copy)},
    {Paste, onText(&Editor::paste)},
    {SelectAll, onText(&Editor::selectAll)},
    {Find, [] { openSearch(SEARCH_FIND); }},
    {FindNext, findNext},
    {Replace, [] { openSearch(SEARCH_REPLACE); }},
    {GoToLine, askLine},
    {MatchParenthesis, matchParenthesis},
    {PasteFunction, [] {}}, // it has a menu of its own
    {SelectFont, [] { selectFont(topText()->editor()); }},

    {Solve, solveOrInterrupt},
    {Interrupt, askInterrupt},
    {Solution, withModel(askSolution)},
    {Range, withModel(showRange)},
    {Look, withModel(askLook)},
    {DisplayModel, onModel(RUN_DISPLAY)},
    {Generate, onModel(RUN_GENERATEONLY)},
    {NonlinearRows, onModel(RUN_NONLINEARROWS)},
    {Dual, onModel(RUN_DUAL)},
    {DeterministicEquivalent, onModel(RUN_DETEQ)},
    {Scenario, withModel(askScenario)},
    {Debug, onModel(RUN_DEBUG)},
    {Statistics, onModel(RUN_STATISTICS)},

    {CommandWindow, openCommandWindow},
    {StatusWindow, [] { showStatusWindow(!isStatusWindowVisible()); }},
    {SendToBack, [] { mainWindow().area().sendToBack(); }},
    {Tile, askTile},
    {CloseAll, [] { mainWindow().closeAll(); }},
    {CloseAllExceptThis, [] { mainWindow().closeAll(mainWindow().top()); }},
    {Manual, [] { showHelp(""); }},
    {HelpCommands, [] { showHelp("Commands"); }},
    {About, showAbout},
};
