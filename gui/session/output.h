// Where the engine's text goes: to the newest capture, else to the log file, else to the command window.
#pragma once

#include <QFile>

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

class Output {
public:
  // For the thread that has the engine. Captures nest: a run puts them around its calls, to show the text in
  // a window of its own.
  void append(std::string_view text, bool newline, bool direct); // direct: a prompt, for the command window
  void flush();
  void beginCapture();
  void beginReport(); // the same, unless the option OROUTE sends reports to the command window
  std::string endCapture();
  bool isCapturing() const;

  // An error's text is captured whatever else goes on, for the error window.
  void beginError();
  void endError(); // drops it; nothing when none was begun
  bool hasError() const;
  std::string errorText();

  // For the windows' thread: a log file takes the text in place of the command window, or beside it.
  [[nodiscard]] bool openLog(const QString& path, bool append, bool echo); // false: not opened
  void closeLog();
  bool hasLog() const;
  void logLine(std::string_view line); // a command that was typed

private:
  struct Capture {
    std::string text;
    bool isError = false, isReport = false;
  };
  void toCommandWindow(std::string_view text);
  bool toLog(std::string_view text); // true: the command window shows the text, too

  std::string buffer_;
  std::vector<Capture> captures_;

  mutable std::mutex mutex_;         // for what follows
  std::vector<std::string> waiting_; // for the command window
  QFile log_;
  bool echo_ = false;
};

Output& output();
