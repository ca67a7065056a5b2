#include "gui/runs/model_run.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QMessageBox>
#include <QScopeGuard>
#include <QSplitter>

#include "engine/commands/hurdle_and_range.h"
#include "engine/compiler/model_stages.h"
#include "engine/core/files.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/diversion.h"
#include "engine/session/hidden_model.h"
#include "engine/session/model_text.h"
#include "engine/session/syntax_mode.h"
#include "engine/solver/SOLVER.h"
#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/command_window.h"
#include "gui/documents/file_dialogs.h"
#include "gui/editor/editor.h"
#include "gui/session/output.h"
#include "gui/session/solver_figures.h"

namespace {

TextDocument* running = nullptr;

int reportKind(int mode) {
  switch (mode) {
  case RUN_SOLVE: return WINDOW_SOLUTION;
  case RUN_STATISTICS: return WINDOW_STATISTICS;
  case RUN_DEBUG: return WINDOW_DEBUG;
  case RUN_DUAL: return WINDOW_DUAL;
  case RUN_DETEQ: return WINDOW_DETEQ;
  case RUN_SCENARIO: return WINDOW_SCENARIO;
  case RUN_NONLINEARROWS: return WINDOW_NONLINEARROWS;
  default: return WINDOW_GENERATED;
  }
}

// Gives the engine the text of a window for some work. Files that the model names are looked for beside its
// own, or where the program was started, and what it tells goes to windows. Commands find both as they left
// them.
Session::Work within(const TextDocument& model, const Session::Work& work) {
  const QString start = QString::fromStdString(session().startFolder()),
                folder = model.path.isEmpty() ? start : QFileInfo(model.path).path();
  return [=, text = model.editor().toPlainText().toStdString(),
          persaSyntax = model.kind() == WINDOW_PERSAMODEL](ENGINESTATE& state) {
    const SHOWNOUTPUT shown(state.io);
    const auto back = qScopeGuard([&start] { QDir::setCurrent(start); });
    QDir::setCurrent(folder);
    if (!TAKEHIDDENMODEL(state, text)) {
      SETSYNTAXMODE(state, persaSyntax);
      (void)LOADMODEL(state, text);
    }
    state.text.FOLDER = folder.toStdString();
    if (state.text.NLINES > 0) work(state); // else it was refused
  };
}

// Keeps what is written while it lives, also when the work breaks off.
class Captured {
public:
  explicit Captured(std::string& text) : text_(text) { output().beginReport(); }
  ~Captured() { text_ = output().endCapture(); }
  Captured(const Captured&) = delete;

private:
  std::string& text_;
};

// Notices when somebody writes on in a model while it is solved.
class Writing {
public:
  explicit Writing(const Editor& editor) {
    watch_ = QObject::connect(editor.document(), &QTextDocument::contentsChange,
                              [this](int, int removed, int added) {
                                if (removed != added) last_.start(); // not only coloured
                              });
  }
  ~Writing() { QObject::disconnect(watch_); }
  Writing(const Writing&) = delete;
  bool now() const {
    constexpr int MOMENT = 1500;
    return last_.isValid() && last_.elapsed() < MOMENT;
  }

private:
  QMetaObject::Connection watch_;
  QElapsedTimer last_;
};

// Models read files, not the windows where somebody may be changing them.
void tellUnsaved(const std::vector<SOURCEFILE>& files) {
  QStringList unsaved;
  for (Document* document : desk().documents()) {
    auto* text = qobject_cast<TextDocument*>(document);
    if (!text || text->path.isEmpty() || !text->editor().document()->isModified()) continue;
    const std::string path = FULLPATHC(text->path.toStdString());
    if (std::any_of(files.begin(), files.end(), [&](const SOURCEFILE& file) { return file.path == path; }))
      unsaved << QFileInfo(text->path).fileName();
  }
  if (unsaved.isEmpty()) return;
  QMessageBox::warning(&desk(), "TALMO",
                       "The model has read " + unsaved.join(", ") +
                           " as last saved,\nwithout the changes that its window shows.");
}

} // namespace

bool worksElsewhere(const Document* front, const Document* model) {
  return front && model && front != model && front->source != model && front->kind() != WINDOW_CHART;
}

bool holdsSolutionOf(const Document* document) {
  const auto* model = qobject_cast<const TextDocument*>(document);
  const Facts facts = session().facts();
  return model && facts.solved && model->solvedModel == facts.solvedModel;
}

bool runOn(TextDocument& model, const Session::Work& work) {
  const KEPT marked(model.working, true); // when this run is refused, an earlier one may still go on
  const KEPT known(running, &model);
  const bool done = session().run(within(model, [&, name = model.modelName](auto& state) {
    tellFigures(false, [&name](SolverFigures& now) { now.model = name; });
    work(state);
  }));
  if (!done) desk().showError(ERROR_BUSY);
  return done;
}

TextDocument* runningModel() {
  return running;
}

bool runOn(TextDocument* model, const Session::Work& work) {
  if (model) return runOn(*model, work);
  const bool done = session().run(work);
  if (!done) desk().showError(ERROR_BUSY);
  return done;
}

bool askOn(const TextDocument& model, const Session::Work& work) {
  return session().ask(within(model, work));
}

void reportOn(TextDocument& model, int kind, const Session::Work& work) {
  std::string report;
  bool failed = false, told = false; // a message may be an answer or a remark
  bool printed = false;              // into the command window, as option OROUTE asks
  const QObject watch;
  QObject::connect(&session(), &Session::printed, &watch, [&printed] { printed = true; });
  const Writing writing(model.editor());
  const bool done = runOn(model, [&](ENGINESTATE& state) {
    const Captured captured(report);
    state.errors.LASTERROR = 0;
    state.errors.FAILED = false;
    work(state);
    told = state.errors.LASTERROR != 0;
    failed = state.errors.FAILED;
  });
  if (!done) return;
  // Charts that the model drew were asked for: the report, which always comes, stands behind them, unless it
  // tells of an error. It also stands behind a window where somebody writes: the keys are meant for that one.
  Document* front = desk().top();
  const bool busy = worksElsewhere(front, &model) || (front == &model && writing.now());
  const TextDocument* shown = showReport(kind, model.modelName, report, &model);
  if (busy || (!failed && front && front->kind() == WINDOW_CHART))
    desk().bringToFront(front);
  else if (told && !shown && front != &model)
    desk().bringToFront(&model); // the caret stands at the mistake
  if (busy && shown) desk().unlockPane(shown->windowTitle() + " is ready.");
  if (!busy && printed && session().options().OROUTE != 0 && findCommandWindow()) openCommandWindow();
}

void runModel(TextDocument& model, int mode, const QString& file) {
  if (!isModelKind(model.kind())) return;
  std::vector<OBJVIEWENTRY> entries;
  std::vector<SOURCEFILE> files;
  size_t solvedModel = 0; // until the report is shown, the engine may have solved another one
  const std::string text = model.editor().toPlainText().toStdString();
  const RUNREQUEST request = {.mode = mode,
                              .file = file.toStdString(),
                              .scenario = model.choices.scenario,
                              .outline = model.panes().count() > 1};
  bool done = false;
  reportOn(model, reportKind(mode), [&](ENGINESTATE& state) {
    done = true;
    SETPANE0LOCK2(state, mode == RUN_SOLVE ? "Initiating solver..." : "Initiating model generator...");
    // A model that stands generated is shown at once; nobody needs to see how it gets on.
    const bool atonce = mode != RUN_SOLVE && mode != RUN_DEBUG && STANDSGENERATED(state);
    const KEPT window(state.options.STAWIN, atonce ? 0 : state.options.STAWIN);
    (void)SOLVER(state, request); // its report tells
    solvedModel = SOLVEDMODEL(state);
    entries = state.output.OBJVWENTRIES;
    files = state.text.SOURCES;
  });
  if (done && mode == RUN_SOLVE) model.solvedModel = solvedModel;
  if (mode == RUN_NONLINEARROWS && session().facts().rows > 0 && desk().top() == &model) // no report came
    desk().unlockPane("All rows of the model are linear.");
  constexpr int NOREPORTS = 2; // a script may have left it so
  if (done && mode == RUN_SOLVE && session().options().TERSEO >= NOREPORTS && desk().top() == &model)
    desk().unlockPane("The solver is done. Option TERSEO keeps its report back.");
  if (!entries.empty()) Q_EMIT model.outlined(entries, text);
  tellUnsaved(files);
}

bool generate(ENGINESTATE& state) {
  SETPANE0LOCK2(state, "Initiating model generator...");
  return SOLVER(state, {.mode = RUN_GENERATEONLY});
}

void exportModel(TextDocument& model, int mode) {
  const QString type = mode == RUN_EXPORTMPS ? "MPS" : "MPI";
  const QString filter = type + " Files (*." + type.toLower() + ')';
  const QString file = askFileToSave("Export " + type + " File...", {filter}, model.modelName);
  if (file.isEmpty()) return;
  keepFolderOf(file);
  runModel(model, mode, file);
}

void showRange(TextDocument& model) {
  reportOn(model, WINDOW_RANGE, DORANGE);
}
