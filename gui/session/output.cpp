/*
 * Gathers the engine's text in a buffer and hands it on in larger pieces. flush() gives it to the
 * newest capture or, when that takes none, to the log and the command window. Captures form a
 * stack, and beginning or ending one flushes first, so that text lands where it belonged when it
 * was written. The buffer and the captures are used without a lock by the thread that has the
 * engine; mutex_ guards the log and the queue for the command window, which both threads reach.
 */
#include "gui/session/output.h"

#include <utility>

#include "engine/core/option_state.h"
#include "gui/basics/desk.h"
#include "gui/session/session.h"

Output& output() {
  return session().output();
}

void Output::append(std::string_view text, bool newline, bool direct) {
  constexpr std::size_t FULL = 64000;
  // The flush keeps earlier text ahead of the prompt, which itself passes by captures and the log.
  if (direct) {
    flush();
    return toCommandWindow(newline ? std::string(text) + '\n' : std::string(text));
  }
  buffer_ += text;
  if (newline) buffer_ += '\n';
  if (buffer_.size() > FULL) flush();
}

// The newest capture alone decides: a report with OROUTE other than 0 takes no text, even when a
// plain capture lies beneath it.
bool Output::isCapturing() const {
  return !captures_.empty() && (!captures_.back().isReport || session().state().options.OROUTE == 0);
}

void Output::flush() {
  if (buffer_.empty()) return;
  std::string text = std::exchange(buffer_, "");
  if (isCapturing()) {
    captures_.back().text += text;
    return;
  }
  if (toLog(text)) toCommandWindow(text);
}

void Output::beginCapture() {
  flush();
  captures_.emplace_back();
}

void Output::beginReport() {
  beginCapture();
  captures_.back().isReport = true;
}

std::string Output::endCapture() {
  if (captures_.empty()) return "";
  flush();
  std::string text = std::move(captures_.back().text);
  captures_.pop_back();
  return text;
}

void Output::beginError() {
  beginCapture();
  captures_.back().isError = true;
}

bool Output::hasError() const {
  return !captures_.empty() && captures_.back().isError;
}

void Output::endError() {
  if (hasError()) endCapture();
}

std::string Output::errorText() {
  flush();
  return hasError() ? captures_.back().text : "";
}

// One call shows all that has come until it runs. A prompt stays apart: the window has to know it.
void Output::toCommandWindow(std::string_view text) {
  if (text.empty()) return;
  std::lock_guard lock(mutex_);
  // A queue that is not empty means that a call is already posted. Whole lines are joined: "a\n",
  // "b\n" and "? " make the two parts "a\nb\n" and "? ". Parts are never empty, so back() is
  // valid.
  const bool posted = !waiting_.empty(), isPrompt = text.back() != '\n';
  if (posted && !isPrompt && waiting_.back().back() == '\n')
    waiting_.back() += text;
  else
    waiting_.emplace_back(text);
  if (posted) return;
  Session::postToWindows([this] {
    std::unique_lock guard(mutex_);
    const std::vector<std::string> all = std::exchange(waiting_, {});
    // Unlocked before the signals, as a receiver that used the log would lock the same mutex
    // again.
    guard.unlock();
    for (const std::string& part : all) Q_EMIT session().printed(QString::fromStdString(part));
  });
}

bool Output::openLog(const QString& path, bool append, bool echo) {
  std::lock_guard lock(mutex_);
  log_.close();
  log_.setFileName(path);
  echo_ = echo;
  return log_.open(append ? QFile::Append : QFile::WriteOnly);
}

void Output::closeLog() {
  std::lock_guard lock(mutex_);
  log_.close();
}

bool Output::hasLog() const {
  std::lock_guard lock(mutex_);
  return log_.isOpen();
}

bool Output::toLog(std::string_view text) {
  std::lock_guard lock(mutex_);
  if (!log_.isOpen()) return true;
  qint64 size = static_cast<qint64>(text.size());
  // Flushed each time, so that a failed write shows at once. The log is then closed, and later
  // text goes to the command window whatever echo_ says.
  if (log_.write(text.data(), size) == size && log_.flush()) return echo_;
  log_.close(); // one message, not one a line
  Session::postToWindows([] { desk().showError(ERROR_LOGWRITING); });
  return true;
}

void Output::logLine(std::string_view line) {
  toLog(std::string(line) + '\n');
}
