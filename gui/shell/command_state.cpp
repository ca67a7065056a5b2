/*
 * Decides from a Situation alone whether a command is enabled and, for a few commands, whether it
 * is marked as on. It keeps no state, so the answer is as current as the Situation passed in.
 * Commands with the same condition share a case.
 */
#include "gui/shell/command_state.h"

#include "gui/documents/window_kinds.h"

using enum Command;

CommandState commandState(Command command, const Situation& now) {
  bool model = isModelKind(now.kind);
  // Text alone is not enough: these commands need the engine, so they are off while it is busy.
  bool canRun = model && now.hasText && now.free;
  switch (command) {
  case New:
  case Open:
  case Import:
  case TakeCommands:
  case DatabaseUser:
  case Exit:
  case Options:
  case CommandWindow:
  case Manual:
  case HelpCommands:
  case About: return {true};

  case LogOutput: return {true, now.log};
  case StatusWindow: return {true, now.statusWindow};

  case Close: return {now.kind >= 0};
  case SendToBack:
  case Tile: return {now.windows > 1};
  case CloseAllExceptThis: return {now.kind >= 0 && now.windows > 1};
  case CloseAll: return {now.windows > 0 || now.tools};

  case Save:
  case SaveAs:
  case Paste:
  case PasteFunction:
  case Print:
  case PrintPreview: return {now.isText};

  case Find:
  case FindNext:
  case Replace:
  case SelectAll:
  case GoToLine:
  case MatchParenthesis: return {now.isText && now.hasText};

  case Undo: return {now.undo};
  case Redo: return {now.redo};
  case Cut:
  case Copy:
  case SelectFont: return {now.selection};

  // Unlike canRun this does not ask for a free engine, and it stays enabled during a solve, when
  // it is also marked.
  case Solve: return {now.solving || (model && now.hasText) || now.ofModel, now.solving};
  case Interrupt: return {now.solving};
  case Solution:
  case Range: return {model && now.free && now.solved};

  case Browser: return {now.kind == WINDOW_MODEL || now.kind == WINDOW_TEXTMODEL, now.outline};

  case ExportMps:
  case ExportMpi:
  case Look:
  case DisplayModel:
  case Generate:
  case NonlinearRows:
  case Dual:
  case DeterministicEquivalent:
  case Scenario:
  case Picture:
  case Statistics:
  case Debug: return {canRun};
  }
  // Reached by a command that has no case above, which is then disabled.
  return {false};
}
