// Runs of the engine on the text of a window.
#include <QDir>
#include <QFileInfo>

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

// Hands the window's text to the engine. Files that the model names are looked for beside its own.
Session::Work loadingOf(const TextDocument& model) {
  return [text = model.editor().toPlainText().toStdString(), persaSyntax = model.kind() == WINDOW_PERSAMODEL,
          path = model.path](auto& work, auto& state) {
    if (!path.isEmpty()) QDir::setCurrent(QFileInfo(path).path());
    SETSYNTAXMODE(state, persaSyntax);
    LOADMODEL(work, state, text);
  };
}

} // namespace

bool TextDocument::run(int mode) {
  if (!isModelKind(kind())) return false;
  std::string report;
  working = true;
  bool done = session().run([&, load = loadingOf(*this)](WORKSPACE& work, ENGINESTATE& state) {
    load(work, state);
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
  bool generated = false;
  working = true;
  bool done = session().run([&, load = loadingOf(*this)](WORKSPACE& work, ENGINESTATE& state) {
    load(work, state);
    generated = SOLVER(work, state, {.mode = RUN_GENERATEONLY});
  });
  working = false;
  if (!done) mainWindow().showError(1003);
  return done && generated;
}
