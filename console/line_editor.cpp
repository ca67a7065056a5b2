/*
 * Reads a line at a time with libedit, keeping one editor and its history from the first line on,
 * and offers this as a LINESOURCE. The prompt callback and the Ctrl-C key reach next() through the
 * variables below, so one line has to be finished before another is begun.
 */
#include "console/line_editor.h"

#include <histedit.h>
#include <termios.h>
#include <unistd.h>

#include <clocale>
#include <cstdio>

#include "engine/session/input.h"

namespace {

std::string shown;    // the prompt
bool dropped = false; // by Ctrl-C
EditLine* editor = nullptr;
History* past = nullptr;

unsigned char dropLine(EditLine*, int) {
  dropped = true;
  std::fputs("^C\n", stdout);
  return CC_NEWLINE;
}

void begin() {
  constexpr int REMEMBERED = 1000;
  std::setlocale(LC_CTYPE, "");
  editor = el_init("talmo", stdin, stdout, stderr);
  past = history_init();
  HistEvent event;
  history(past, &event, H_SETSIZE, REMEMBERED);
  history(past, &event, H_SETUNIQUE, 1);
  el_set(
      editor, EL_PROMPT, +[](EditLine*) { return shown.data(); });
  el_set(editor, EL_EDITOR, "emacs");
  el_set(editor, EL_HIST, history, past);
  // With isig left on, the terminal would turn Ctrl-C into a signal and drop-line would not get
  // the key.
  el_set(editor, EL_SETTY, "-d", "-isig", nullptr);
  el_set(editor, EL_ADDFN, "drop-line", "Begin anew", dropLine);
  el_set(editor, EL_BIND, "^C", "drop-line", nullptr);
}

// ECHO is off while a password is typed; the editor would show it, so such a line is left to the
// plain reader.
bool takes() {
  termios terminal;
  return isatty(STDOUT_FILENO) && tcgetattr(STDIN_FILENO, &terminal) == 0 && (terminal.c_lflag & ECHO);
}

bool next(const std::string& prompt, std::string& line) {
  if (!editor) begin();
  shown = prompt;
  int count = 0;
  const char* text = el_gets(editor, &count);
  line.assign(text ? text : "", text ? count : 0);
  const bool ended = !text && !dropped; // dropping an empty line leaves no text either
  if (ended) std::fputc('\n', stdout);
  while (line.ends_with('\n') || line.ends_with('\r')) line.pop_back();
  if (dropped) line.clear();
  dropped = false;
  HistEvent event;
  // Blank lines are not remembered, and the history gets what WITHOUTSECRET() leaves of the line.
  if (const std::string kept = WITHOUTSECRET(line); kept.find_first_not_of(' ') != kept.npos)
    history(past, &event, H_ENTER, kept.c_str());
  return !ended;
}

} // namespace

const LINESOURCE LINEEDITOR = {takes, next};
