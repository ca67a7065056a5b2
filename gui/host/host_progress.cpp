// Host functions for progress and interrupts. They come often, so none of them waits for the windows.
#include "engine/hostcalls/hostcalls.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"
#include "gui/shell/status_bar.h"

namespace {

QString shown(std::string_view text) {
  text = text.substr(0, text.find('\0'));
  return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

// Does something with the main window, as soon as there is time.
void post(std::function<void()> work) {
  Session::postToWindows([work = std::move(work)] {
    if (hasMainWindow()) work();
  });
}

std::optional<ProgressSteps>
    progress; // of the bar that is shown; only the thread that has the engine uses it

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
    busy++;
  else if (busy > 0)
    busy--;
}

void WINDOZ() {} // the windows have a thread of their own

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

// The status window and the solve buttons.
void STATUPD(void*, int, int) {}
void NWATSUPC(void*, int[16], double[16]) {}
void GETGENERATESTATUS(int counts[7]) {
  std::fill_n(counts, 7, 0);
}
void CLRSTS(int) {}
void CLRSTAT(int) {}
void NULLNAME() {}
void STSMEM(int, int) {}
void SHOWSTATUSWINDOW(int) {}
void UPDATESOLVEBUTTONS(int) {}
void NEWOUTLINESREADY() {}
