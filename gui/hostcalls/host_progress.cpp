// Host functions for progress and interrupts. They come often, so none of them waits for the windows.
#include <algorithm>

#include "engine/core/codes.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "gui/runs/status_window.h"
#include "gui/session/session.h"
#include "gui/session/solver_figures.h"
#include "gui/shell/main_window.h"
#include "gui/shell/status_bar.h"

namespace {

QString shown(std::string_view text) {
  text = text.substr(0, text.find('\0'));
  return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

// Does something with the main window, as soon as there is time.
void post(std::function<void()> work) {
  Session::postToWindows([work = std::move(work)] {
    if (hasDesk()) work();
  });
}

// Of the bar that is shown; only the thread that has the engine uses it.
std::optional<ProgressSteps> progress;

} // namespace

void USERINTERRUPT(void*, int& flag) {
  flag = session().interrupted;
}

void SETFEINTFLAG(int flag) {
  session().interrupted = flag != 0;
}

void SETTALMOSTABILITYFLAG(int flag) {
  std::atomic<int>& busy = session().busy;
  if (flag == 0)
    ++busy;
  else if (busy > 0)
    --busy;
}

void WINDOZ(void*) {} // the windows have a thread of their own

void SETPANE0LOCK2(ENGINESTATE&, std::string_view text) {
  post([text = shown(text)] { mainWindow().lockPane(text); });
}

void SETPANE0UNLOCK(std::string_view text) {
  post([text = shown(text)] { mainWindow().unlockPane(text); });
}

// The steps are counted here, so that only some forty of them reach the windows.
void QSBPOST(ENGINESTATE&, int maximum, std::string_view caption) {
  if (progress) return;
  progress = ProgressSteps(maximum);
  post([range = progress->range(), text = shown(caption)] {
    mainWindow().bar().beginProgress(range);
    mainWindow().lockPane(text);
  });
}

void QSBUPDT(int position) {
  int place = progress ? progress->move(position) : -1;
  if (place >= 0) post([place] { mainWindow().bar().moveProgress(place); });
}

void QSBREMV() {
  if (!progress) return;
  progress.reset();
  post([] {
    mainWindow().bar().endProgress();
    mainWindow().unlockPane();
  });
}

void DISPLAYSTATUSBAR(int flag) {
  post([flag] { mainWindow().bar().setVisible(flag != 0); });
}

void SETINTBUTTON(int flag) {
  post([flag] { mainWindow().setSolving(flag != 0); });
}

// The status window.
void STATUPD(void*, int item, int value) {
  if (item == STATUS_RUN) return tellFigures(true, [value](SolverFigures& now) { now.solving = value == 0; });
  const int kind = std::abs(item);
  if (kind < SolverFigures::ITEMS)
    tellFigures(item < 0, [kind, value](SolverFigures& now) { now.counts[kind] = value; });
}

void NWATSUPC(void*, int figures[16], double values[16]) {
  figures[NOW_STOP] = session().interrupted;
  if (figures[NOW_HOLD] >= 1) return;
  tellFigures(figures[NOW_ENDED] != 0, [&](SolverFigures& now) {
    now.progress = {.status = figures[NOW_STATUS],
                    .solver = figures[NOW_SOLVER],
                    .iterations = figures[NOW_ITERATIONS],
                    .steps = figures[NOW_STEPS],
                    .active = figures[NOW_OPEN],
                    .infeasibility = values[NOW_INFEASIBILITY],
                    .objective = values[NOW_OBJECTIVE],
                    .best = values[NOW_BEST],
                    .bound = values[NOW_BOUND]};
    if (figures[NOW_SOLVER] == 0 || figures[NOW_SOLVER] == KIND_CONTINUOUS) { // it has no steps and no bounds
      now.progress.steps = now.progress.active = -1;
      now.progress.best = now.progress.bound = SolverFigures::NOVALUE;
    }
    now.counts[STATUS_NONZEROS] = figures[NOW_NONZEROS];
    now.counts[STATUS_NLNONZEROS] = figures[NOW_NLNONZEROS];
    now.counts[STATUS_NLCONSTRAINTS] = figures[NOW_NLCONSTRAINTS];
    now.counts[STATUS_NLVARIABLES] = figures[NOW_NLVARIABLES];
    now.counts[STATUS_MODELCLASS] = figures[NOW_MODELCLASS];
  });
}

void GETGENERATESTATUS(int counts[7]) {
  std::copy_n(solverFigures().counts + STATUS_VARIABLES, 7, counts);
}

void CLRSTAT(int flag) {
  tellFigures(true, [flag](SolverFigures& now) {
    now.progress = {};
    now.counts[STATUS_MODELCLASS] = 0;
    if (flag != 0) std::fill(std::begin(now.counts), std::end(now.counts), 0);
  });
}

void CLRSTS(int flag) {
  CLRSTAT(flag);
  if (session().state().options.STAWIN == 1 && hasDesk()) post(showStatusOfLongRun);
}

void NULLNAME() {
  tellFigures(true, [](SolverFigures& now) { now.model.clear(); });
}

void STSMEM(int free, int) {
  tellFigures(free <= 0, [](SolverFigures&) {}); // the memory is always told
}

void SHOWSTATUSWINDOW(int flag) {
  if (hasDesk()) // not when the configuration is read
    post([flag] { showStatusWindow(flag != 0); });
}

void UPDATESOLVEBUTTONS(int) {} // SETINTBUTTON does
void NEWOUTLINESREADY() {}      // the run that asked for an outline takes it
