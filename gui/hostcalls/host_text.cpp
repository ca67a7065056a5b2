// Host functions for text and lines.
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/input.h"
#include "gui/dialogs/error_window.h"
#include "gui/documents/command_window.h"
#include "gui/session/output.h"
#include "gui/session/session.h"

void PRINTB() {
  output().flush();
}

void TEXTOUTF(std::string_view text, bool newline, bool direct) {
  output().append(text, newline, direct);
}

// Ending doesn't look at ERRDLG, so a record that was begun is closed even if the option has been
// turned off since. With ERRDLG at 0 none is begun here, and EBOX returns early when there is no
// error text.
void RECORD(ENGINESTATE& state, int mode) {
  if (mode == 0)
    output().endError();
  else if (state.options.ERRDLG)
    output().beginError();
}

void EBOX(int error) {
  if (!output().hasError()) return;
  QString text = QString::fromStdString(output().errorText());
  // Solves of a model's own statements go on after the message.
  const bool runs = session().state().solution.SOLVEDEPTH > 1 && !session().interrupted;
  Session::onWindows([&] { showErrorWindow(error, text, runs); });
}

void EVENTLOOP(void*, std::string& line, bool& quit) {
  const Session::Wait end = session().waitForLine(line);
  // A dropped command leaves by exception, so quit stays as it was and nothing is logged. The
  // question is only posted, since waiting for its answer would hold up the throw.
  if (end == Session::DROPPED) {
    Session::postToWindows(dropQuestion);
    throw COMMANDDROPPED();
  }
  quit = end == Session::QUIT;
  const bool isCommand = session().busy <= 0; // else a line of a model
  if (!line.empty()) output().logLine(isCommand ? WITHOUTSECRET(line) : line);
}

std::string READCL() {
  QString line;
  Session::onWindows([&] { line = promptedLine(); });
  return line.toStdString();
}
