// Host functions that ask or tell the user something, and wait for the answer.
#include <QMessageBox>

#include "engine/hostcalls/hostcalls.h"
#include "gui/basics/desk.h"
#include "gui/dialogs/prompts.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/runs/model_run.h"
#include "gui/session/output.h"
#include "gui/session/session.h"

namespace {

QWidget* owner() {
  return hasDesk() ? &desk() : nullptr;
}

// The window whose model the engine speaks of; null when a command or a script has given it.
TextDocument* modelAtWork() {
  return hasDesk() ? runningModel() : nullptr;
}

// The view need not end in a zero byte, so its length is handed over as well.
QString shown(std::string_view text) {
  return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

} // namespace

void MORE(void*) {
  if (output().isCapturing()) return;
  Session::onWindows([] { askToGoOn("TALMO", "", "...&More..."); });
}

std::string GETRSPC(void*, std::string_view prompt, bool secret) {
  QString answer;
  // A cancelled question and an empty answer both come back as an empty string.
  Session::onWindows([&] { answer = askText(shown(prompt), secret).value_or(""); });
  return answer.toStdString();
}

void GETRTIC(std::string_view name, int mode, double& value, bool& cancelled) {
  std::optional<double> answer;
  Session::onWindows([&] {
    answer = askNumber(mode == 2 ? "Please input an initial value for:" : "Please input a value for:",
                       shown(name));
  });
  // A typed 0 gives value 0 with cancelled false, a dismissed question gives 0 with cancelled
  // true: the flag tells them apart, not the number.
  value = answer.value_or(0);
  cancelled = !answer;
}

// The result is turned round: true means that the user doesn't want to go on. Output is flushed
// first, so that what led to the warning is written before the question appears.
bool WARN(std::string_view text) {
  PRINTB();
  bool goOn = false;
  Session::onWindows([&] { goOn = askToGoOn("Talmo Warning", shown(text), "OK", "&Cancel"); });
  return !goOn;
}

int PAWS(ENGINESTATE&, std::string_view text) {
  PRINTB();
  QString reason = shown(text);
  if (reason.isEmpty())
    reason = "Talmo has encountered a pause command.  Please press the Resume button to proceed.";
  bool goOn = false;
  Session::onWindows([&] { goOn = askToGoOn("Talmo Pause", reason, "&Resume", "&Interrupt"); });
  // Turned round as in WARN: going on gives 0, interrupting gives 1.
  return !goOn;
}

bool MARKASPERSAMODEL(ENGINESTATE&) {
  bool yes = false;
  Session::onWindows([&] {
    yes = QMessageBox::question(
              owner(), "TALMO",
              "The model appears to be using Persa syntax (as opposed to default Talmo syntax).\n"
              "Do you wish to process it using the PERSA compiler?") == QMessageBox::Yes;
    TextDocument* model = modelAtWork();
    // The window keeps the new kind, and later runs of it take their syntax from that. Without a
    // window the answer still goes to the caller.
    if (yes && model) model->setKind(WINDOW_PERSAMODEL);
  });
  return yes;
}

void SIGBOXF(void*, std::string_view text) {
  Session::onWindows([&] { askToGoOn("TALMO", shown(text), "OK"); });
}

int QV() {
  return 0;
}

void GOTOLF(int line) {
  // Posted without waiting, so line is captured by value: this function may have returned when the
  // caret moves. The model is looked up at that moment, and without one nothing happens.
  Session::postToWindows([line] {
    TextDocument* model = modelAtWork();
    if (model) model->editor().goToLine(line);
  });
}
