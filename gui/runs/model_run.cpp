// Runs of the engine on the text of a window.
#include "engine/session/model_text.h"
#include "engine/session/syntax_mode.h"
#include "engine/solver/SOLVER.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/host/output.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

namespace {

int reportKind(int mode) {
  switch (mode) {
  case RUN_SOLVE: return WINDOW_SOLUTION;
  case RUN_STATISTICS: return WINDOW_STATISTICS;
  case RUN_DUAL: return WINDOW_DUAL;
  case RUN_DETEQ: return WINDOW_DETEQ;
  case RUN_SCENARIO: return WINDOW_SCENARIO;
  case RUN_NONLINEARROWS: return WINDOW_NONLINEARROWS;
  default: return WINDOW_GENERATED;
  }
}

} // namespace

bool TextDocument::run(int mode) {
  if (!isModelKind(kind())) return false;
  std::string text = editor().toPlainText().toStdString(), report;
  bool persaSyntax = kind() == WINDOW_PERSAMODEL;
  working = true;
  bool done = session().run([&](WORKSPACE& work, ENGINESTATE& state) {
    SETSYNTAXMODE(state, persaSyntax);
    LOADMODEL(work, state, text);
    output().beginCapture();
    SOLVER(work, state, {.mode = mode, .scenario = 1});
    report = output().endCapture();
  });
  working = false;
  if (!done) {
    mainWindow().showError(1003);
    return false;
  }
  showReport(reportKind(mode), modelName, report);
  return true;
}

bool TextDocument::generate() {
  std::string text = editor().toPlainText().toStdString();
  bool generated = false;
  working = true;
  bool done = session().run([&](WORKSPACE& work, ENGINESTATE& state) {
    SETSYNTAXMODE(state, kind() == WINDOW_PERSAMODEL);
    LOADMODEL(work, state, text);
    generated = SOLVER(work, state, {.mode = RUN_GENERATEONLY});
  });
  working = false;
  if (!done) mainWindow().showError(1003);
  return done && generated;
}
