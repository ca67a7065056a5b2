/*
 * Delivers command lines and takes them apart. READCMDLINE first uses what is left on the current
 * line; otherwise readLine fetches a new one from the host or from the script on top of TAKESTACK.
 * The new line is kept as typed in ORIGLINE, and for commands the working copy is put in capitals;
 * both share their positions, which count from 1. A length of 0 stands for no answer. The scanners
 * below move CMDPOS along the line, and READPASSWORD goes round READCMDLINE, so a password is
 * neither echoed nor kept.
 */
#include "engine/session/input.h"

#include <algorithm>

#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/core/text_scanners.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"

namespace {

// READ_AGAIN: a script has ended and the one that called it goes on. READ_NOTHING: the outermost
// script or the host's input has ended.
enum READRESULT { READ_LINE, READ_AGAIN, READ_NOTHING };

// Moves `pos` to the word behind the one that it stands on; false when there is none.
bool nextWord(std::string_view line, int& pos, int len) {
  // From position 1 of "SET A" the first loop stops at the blank, 4, and the second at 5. Starting
  // on a blank skips the first loop. Without a further word `pos` stays unchanged.
  int next = std::max(pos, 1);
  while (next <= len && line[next - 1] != ' ') ++next;
  while (next <= len && line[next - 1] == ' ') ++next;
  if (next > len) return false;
  pos = next;
  return true;
}

bool isShortPrompt(std::string_view prompt) {
  return prompt.size() <= 2;
}

void showPrompt(std::string_view prompt) {
  PRINTB();
  if (!isShortPrompt(prompt))
    TEXTOUTF(prompt, true, true);
  else if (FIRSTNONBLANK(READCL()) == ' ') // else the window's last line shows it already
    TEXTOUTF(prompt, false, true);
}

// The window program hands over the whole last line of its command window, with the prompt in it.
void stripPrompt(std::string& line, std::string_view prompt) {
  std::size_t first = line.find_first_not_of(' ');
  if (first == line.npos || line[first] != prompt.front()) return;
  // Takes away the prompt's character and one blank behind it: ": LOOK ALL" becomes "LOOK ALL".
  // Further blanks are left to the caller.
  line.erase(first, first + 1 < line.size() && line[first + 1] == ' ' ? 2 : 1);
}

[[nodiscard]] READRESULT readFromHost(ENGINESTATE& state, std::string_view prompt, std::string& line,
                                      bool command) {
  IOSTATE& io = state.io;
  // Once ended, the input stays so for every later read, until UNDOMEMTAKE resets the flag.
  if (io.INPUTENDED) return READ_NOTHING;
  // Input from UNIT_MEMORY goes through the same event loop, but without a prompt or dialog.
  if (io.INUNIT == io.TERMUNIT) {
    if ((io.DLGPROMPT & 1) && !io.STABILITYFLAG) {
      line = GETRSPC(state.host.GUICONTEXT, prompt, false);
      return READ_LINE;
    }
    showPrompt(prompt);
  }
  EVENTLOOP(state.host.GUICONTEXT, line, io.INPUTENDED);
  if (io.INPUTENDED) return READ_NOTHING;
  if (isShortPrompt(prompt) && (command || state.host.GUISESSION)) stripPrompt(line, prompt);
  return READ_LINE;
}

void endScript(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  CLOSEINPUT(state, io.TAKESTACK[io.TAKEDEPTH]);
  --io.TAKEDEPTH;
  io.INUNIT = io.TAKEDEPTH >= 1 ? io.TAKESTACK[io.TAKEDEPTH] : io.TERMUNIT;
}

[[nodiscard]] READRESULT readFromScript(ENGINESTATE& state, std::string& line) {
  IOSTATE& io = state.io;
  if (FGETSC(state, io.INUNIT, line)) return READ_LINE;
  // No line and no end of file is a read error. It is reported, with the path taken while the file
  // is still open, and the script ends as usual.
  if (!FEOFC(state, io.INUNIT)) {
    state.errors.MSGBUF = io.OPENFILELIST[io.INUNIT - 1].path;
    ERRMSH(state, MSG_FILENOTREAD);
  }
  endScript(state);
  // Decided after the pop. The end of the outermost script gives an empty line instead of waiting
  // at the terminal, so a question that it left open counts as unanswered.
  return io.TAKEDEPTH >= 1 ? READ_AGAIN : READ_NOTHING;
}

[[nodiscard]] READRESULT readLine(ENGINESTATE& state, std::string_view prompt, std::string& line,
                                  bool command) {
  bool host = state.io.INUNIT == state.io.TERMUNIT || state.io.INUNIT == UNIT_MEMORY;
  READRESULT result = host ? readFromHost(state, prompt, line, command) : readFromScript(state, line);
  if (result != READ_LINE) line.clear();
  return result;
}

bool begins(std::string_view text, std::string_view with) {
  return text.substr(0, with.size()) == with;
}

void echo(ENGINESTATE& state, std::string_view prompt, std::string line, bool command) {
  constexpr int ECHOED = 198;
  if (!state.io.BATCHMODE && state.options.ECHOIN < 1) return;
  // The password is cut off before anything is written.
  if (command) line = WITHOUTSECRET(line);
  // A line that still begins with the prompt's character doesn't get the prompt a second time.
  if (isShortPrompt(prompt) && FIRSTNONBLANK(line) != prompt.front())
    line = std::string(prompt) + line.substr(0, ECHOED);
  WRITELINE(state, state.io.OUTFILE, line);
}

void clearCommand(IOSTATE& io) {
  io.CMDLEN = 0;
  io.CMDPOS = 1;
}

} // namespace

std::string WITHOUTSECRET(std::string line) {
  // Leading prompt characters don't belong to the command word.
  std::size_t start = std::min(line.find_first_not_of(" :?"), line.size());
  std::size_t end = std::min(line.find(' ', start), line.size());
  std::string word = line.substr(start, end - start);
  UPCASELINE(word);
  // Compared both ways, so abbreviations and longer words count too: ": hide abc" becomes ":
  // hide", and even "H x" is cut to "H".
  for (std::string_view secret : {"HIDE", "DBPWD"})
    if (begins(word, secret) || begins(secret, word)) return line.substr(0, end);
  return line;
}

void READCMDLINE(ENGINESTATE& state, std::string_view prompt, std::string& line, int& pos, int& len,
                 bool command) {
  IOSTATE& io = state.io;
  len = std::min(len, int(line.size()));
  // What follows on the line answers the next question unasked: "APISET 5 INT 3" serves three
  // prompts in turn. A comment there is no answer to a command prompt, so a new line is read.
  if (nextWord(line, pos, len) && !(command && line[pos - 1] == io.COMMENTCHAR)) return;

  for (;;) {
    pos = 1;
    len = 0;
    std::string text;
    READRESULT result = readLine(state, prompt, text, command);
    if (result == READ_AGAIN) continue;
    // Tabs, and whatever else a file that is no text may hold.
    std::replace_if(
        text.begin(), text.end(), [](unsigned char c) { return c < ' ' || c == 127; }, ' ');
    // For a line of blanks find_last_not_of gives npos, and npos + 1 is 0, so nothing is left of
    // it.
    text.resize(text.find_last_not_of(' ') + 1);
    io.ORIGLINE = line = text;
    len = int(text.size());
    if (len == 0) return;
    // Before the capitals, so the echo shows what was typed.
    echo(state, prompt, text, command);
    if (command) UPCASELINE(line);
    pos = int(line.find_first_not_of(' ')) + 1;
    // A line that is nothing but a comment is passed over and the next one read.
    if (!command || line[pos - 1] != io.COMMENTCHAR) return;
  }
}

void NEXTCMDLINE(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int next = io.CMDPOS;
  char c = NEXTNONBLANK(io.CMDLINE, next, io.CMDLEN);
  // Another command stands on the same line; it is used before a new line is read.
  if (c != ' ' && c != io.COMMENTCHAR) {
    io.CMDPOS = next;
    return;
  }
  // Without this READCMDLINE would go on with the old line.
  io.CMDLEN = 0;
  READCMDLINE(state, io.CURPROMPT, io.CMDLINE, io.CMDPOS, io.CMDLEN, true);
  // The end of all input acts as a QUIT command, since an empty line alone would have the caller
  // ask for ever.
  if (io.INPUTENDED && io.CMDLEN == 0) {
    io.ORIGLINE = io.CMDLINE = "QUIT";
    io.CMDLEN = 4;
    io.CMDPOS = 1;
  }
}

void PROMPTREAD(ENGINESTATE& state, std::string_view prompt) {
  IOSTATE& io = state.io;
  READCMDLINE(state, prompt, io.CMDLINE, io.CMDPOS, io.CMDLEN, true);
  LIMITCMDLINE(state);
}

void LIMITCMDLINE(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.CMDLEN < io.LINEWIDTH - 1) return;
  io.CMDLEN = int(io.CMDLINE.find_last_not_of(' ', io.LINEWIDTH - 1)) + 1;
  // Both copies are cut to the same length, so their positions still agree.
  io.CMDLINE.resize(io.CMDLEN);
  io.ORIGLINE.resize(io.CMDLEN);
  state.errors.ERRTEXT = io.ORIGLINE.substr(0, 40);
  ERRMSH(state, MSG_LONGINPUTLINE);
}

bool CANASKAGAIN(const ENGINESTATE& state) {
  // A script would deliver its next command as the answer.
  if (state.io.INUNIT != state.io.TERMUNIT) return false;
  return state.host.HOSTMODE != HOST_CONSOLE || state.host.ATTENDED || state.host.GUISESSION;
}

std::string READPASSWORD(ENGINESTATE& state, std::string_view prompt) {
  IOSTATE& io = state.io;
  std::string answer;
  // A copy, so that the search doesn't move CMDPOS.
  int pos = io.CMDPOS;
  if (nextWord(io.CMDLINE, pos, io.CMDLEN)) {
    // From ORIGLINE, because CMDLINE has lost the password's case.
    answer = io.ORIGLINE.substr(pos - 1, io.CMDLEN - pos + 1);
  } else if (io.INUNIT == io.TERMUNIT) {
    PRINTB();
    answer = GETRSPC(state.host.GUICONTEXT, prompt, true);
  } else {
    // An ended script hands over to the one below it, whose next line is then the password.
    while (readLine(state, prompt, answer, false) == READ_AGAIN) {
    }
  }
  // Both copies go, so no later reader finds the password on the line.
  io.CMDLINE.clear();
  io.ORIGLINE.clear();
  clearCommand(io);
  return std::string(trimmed(answer));
}

void TAKE(ENGINESTATE& state, std::string_view name) {
  IOSTATE& io = state.io;
  if (io.TAKEDEPTH >= io.TAKEMAX) return ERRMSH(state, MSG_TAKETOODEEP);
  if (int unit = FOPENC(state, name, FILE_READ)) {
    io.TAKESTACK[++io.TAKEDEPTH] = io.INUNIT = unit;
  } else {
    state.errors.MSGBUF = name;
    ERRMSH(state, MSG_NOFILE);
  }
  // Also after a failure: the rest of the line is dropped either way.
  clearCommand(io);
}

bool DOMEMTAKE(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.TAKEDEPTH >= io.TAKEMAX) {
    ERRMSH(state, MSG_TAKETOODEEP);
    return false;
  }
  // UNIT_MEMORY has no file behind it, so UNDOMEMTAKE pops it without closing anything.
  io.TAKESTACK[++io.TAKEDEPTH] = io.INUNIT = UNIT_MEMORY;
  clearCommand(io);
  return true;
}

void UNDOMEMTAKE(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.TAKEDEPTH < 1) return;
  --io.TAKEDEPTH;
  io.INUNIT = io.TAKEDEPTH >= 1 ? io.TAKESTACK[io.TAKEDEPTH] : io.TERMUNIT;
  // The end of the input in memory isn't the end of the session; left set, it would make
  // NEXTCMDLINE return QUIT.
  io.INPUTENDED = false;
  clearCommand(io);
}

char FIRSTNONBLANK(std::string_view text) {
  std::size_t first = text.find_first_not_of(' ');
  if (first == text.npos) return ' ';
  char c = text[first];
  // Terminators and line ends count as blank, so a text that holds nothing else before them is
  // taken for empty.
  return c == TEXTTERMINATOR || c == '\r' || c == '\n' ? ' ' : c;
}

char NEXTNONBLANK(std::string_view text, int& pos, int end) {
  end = std::min(end, int(text.size()));
  // `pos` is the position before the first one looked at. In "AB C" with pos 2 and end 4 it stops
  // at 4 with 'C'; when only blanks follow, it ends at end + 1.
  pos = std::max(pos, 0);
  while (++pos <= end)
    if (text[pos - 1] != ' ') return text[pos - 1];
  pos = end + 1;
  return ' ';
}

char NEXTNONBLANK(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  // Steps back so that the character at CMDPOS itself is looked at.
  --io.CMDPOS;
  return NEXTNONBLANK(io.CMDLINE, io.CMDPOS, io.CMDLEN);
}

bool GETCMDNUMBER(ENGINESTATE& state, double& value) {
  IOSTATE& io = state.io;
  int pos = std::max(io.CMDPOS, 1) - 1;
  // Exponents count here, whatever syntax the model is written in.
  if (SCANREAL(io.CMDLINE, pos, io.CMDLEN, true, ENGINEINF, value) != 0) return false;
  io.CMDPOS = pos + 1;
  return true;
}

double GETCMDSIGN(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int pos = std::max(io.CMDPOS, 1) - 1;
  char c = NEXTNONBLANK(io.CMDLINE, pos, io.CMDLEN);
  // 0 tells that there was no sign, and CMDPOS stays; 1 and -1 leave it behind the sign.
  if (c != '+' && c != '-') return 0;
  io.CMDPOS = pos + 1;
  return c == '+' ? 1 : -1;
}

int READLINENUMBER(ENGINESTATE& state) {
  int before = state.io.CMDPOS;
  double value;
  // The range is tested before the conversion, so int(value) is reached only with a value that
  // fits. 2.5 and numbers above NLINES give 0.
  if (GETCMDNUMBER(state, value) && value >= 1 && value <= state.text.NLINES && value == int(value)) {
    ++state.io.CMDPOS;
    return int(value);
  }
  state.io.CMDPOS = before;
  return 0;
}

void READLINERANGE(ENGINESTATE& state, int& first, int& last) {
  IOSTATE& io = state.io;
  first = last = 0;
  for (;;) {
    READCMDLINE(state, "Row?", io.CMDLINE, io.CMDPOS, io.CMDLEN, true);
    if (io.CMDLEN == 0) return;
    if (begins(std::string_view(io.CMDLINE).substr(io.CMDPOS - 1), "ALL")) {
      io.CMDPOS += 3;
      first = 1;
      last = state.text.NLINES;
      return;
    }
    // One number stands for a range of one row; a second one, if it follows, replaces `last`.
    first = last = READLINENUMBER(state);
    int pos = io.CMDPOS - 1;
    char next = NEXTNONBLANK(io.CMDLINE, pos, io.CMDLEN); // ALTER's texts may follow
    if (next == ',') {
      io.CMDPOS = pos + 1;
      next = NEXTNONBLANK(io.CMDLINE, pos, io.CMDLEN);
    }
    if (first > 0 && next >= '0' && next <= '9') last = READLINENUMBER(state);
    // A refused first number is 0, and "5 3" fails as 3 < 5; both lead to the message.
    if (first > 0 && last >= first) return;
    ERRMSH(state, MSG_LINENUMBERS);
    // Clearing CMDLEN forces a new line, and first and last return as 0, meaning no range, if
    // nobody can be asked again.
    first = last = io.CMDLEN = 0;
    if (!CANASKAGAIN(state)) return;
  }
}
