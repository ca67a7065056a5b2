/*
 * Sends text line by line to the terminal or to an open file, and builds the padded texts and
 * numbers that such lines consist of. A write to the terminal passes the tests for Ctrl-C and for
 * a full page, while a file gets its text without them; the captured copy is taken before either.
 * Diverting sets OUTFILE and DIVERTFILE together, and reverting turns them back to TERMUNIT before
 * the file is closed. LISTED counts terminal lines on a console and is -1 once a listing was cut
 * off.
 */
#include "engine/session/output.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/core/text_scanners.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/arguments.h"
#include "engine/session/diversion.h"
#include "engine/session/input.h"
#include "platform/numerics/formatted.h"

namespace {

// Ctrl-C ends a listing, whatever writes it: the rest is dropped, but for messages.
bool endsByInterrupt(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int stop = 0;
  USERINTERRUPT(state.host.GUICONTEXT, stop);
  if (!stop) return false;
  TEXTOUTF("\n<...truncated...>", true, false);
  io.LISTED = 0; // a second Ctrl-C doesn't cut the message
  ERRMSH(state, MSG_INTERRUPT);
  state.progress.INTLATCH = STOP_USER;
  io.LISTED = -1;
  return true;
}

// A few lines are no listing; while they come, Ctrl-C stops a solve, whose report is wanted.
bool hasEnded(ENGINESTATE& state) {
  constexpr int FEWLINES = 25;
  IOSTATE& io = state.io;
  // Once the listing is cut off, lines pass only while text is being captured. Before that the
  // host is asked from the 25th line on; in another host mode nothing is counted.
  if (io.LISTED < 0) return !io.CAPTUREFLAG;
  return state.host.HOSTMODE == HOST_CONSOLE && ++io.LISTED >= FEWLINES && endsByInterrupt(state);
}

// Waits at the end of a page; true: the listing ends there.
bool endsAtPage(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  const int page = state.options.LENPAG;
  if (page == 0 || io.LINECOUNT < page || io.OUTFILE != io.DIVERTFILE || io.BATCHMODE) return false;
  PRINTB();
  {
    const CLOCKHELD held(state);
    MORE(state.host.GUICONTEXT);
  }
  io.LINECOUNT = 0;
  return state.host.HOSTMODE == HOST_CONSOLE && endsByInterrupt(state);
}

// Keeps the text of an error for the program around the engine (RECORD).
void capture(IOSTATE& io, std::string_view text, bool endline) {
  constexpr std::size_t CAPTURESIZE = 4096;
  std::string& buffer = io.CAPTUREBUF;
  // Keeps the buffer below 4096: with 4090 held, 3 of 10 characters fit, and CR and LF bring it to
  // 4095. The inner minimum then makes the room 0, where the unsigned subtraction would wrap.
  std::size_t room = CAPTURESIZE - 3 - std::min(CAPTURESIZE - 3, buffer.size());
  buffer += text.substr(0, room);
  if (endline && buffer.size() + 2 < CAPTURESIZE) buffer += "\r\n";
}

// Once a file, because the message goes there, too.
void tellFailure(ENGINESTATE& state, int unit) {
  auto& files = state.io.OPENFILELIST;
  // The mark is set before the message is written, which ends the recursion when that write fails
  // on the same file.
  if (unit >= 1 && unit <= int(files.size()) && std::exchange(files[unit - 1].told, true)) return;
  ERRMSH(state, MSG_NOTWRITTEN);
}

void writeToFile(ENGINESTATE& state, int unit, std::string_view text, bool endline) {
  if (!(endline ? FPUTLINE(state, unit, text) : FPUTTEXT(state, unit, text))) tellFailure(state, unit);
}

} // namespace

void WRITELINE(ENGINESTATE& state, int unit, std::string_view text) {
  WRITELINEMODE(state, unit, text, true);
}

void WRITELINEMODE(ENGINESTATE& state, int unit, std::string_view text, bool endline) {
  IOSTATE& io = state.io;
  if (io.OUTSUPPRESS >= 1) return;
  text = FIRSTCHARACTERS(text, std::max(state.options.LINLEN, 0));
  if (endline) text = text.substr(0, text.find_last_not_of(' ') + 1);

  if (io.CAPTUREFLAG) capture(io, text, endline);
  if (unit != io.TERMUNIT) return writeToFile(state, unit, text, endline);
  if (hasEnded(state)) return;
  if (unit == io.OUTFILE) {
    if (endline && endsAtPage(state)) return;
    ++io.LINECOUNT;
  }
  TEXTOUTF(text, endline, false);
}

void WRITEBLANKLINES(ENGINESTATE& state, int unit, int count) {
  for (int i = 0; i < count; ++i) WRITELINE(state, unit, "");
}

void WRITEAPART(ENGINESTATE& state, int unit, std::string_view text) {
  WRITELINE(state, unit, "");
  WRITELINE(state, unit, text);
  WRITELINE(state, unit, "");
}

void CLOSEOUTPUT(ENGINESTATE& state, int& unit) {
  const auto& files = state.io.OPENFILELIST;
  // Read before the close, so that a file whose failed write was reported isn't reported a second
  // time.
  const bool told = unit >= 1 && unit <= int(files.size()) && files[unit - 1].told;
  if (!FCLOSEC(state, unit) && !told) ERRMSH(state, MSG_NOTWRITTEN);
}

bool DVRTOUT(ENGINESTATE& state, std::string_view name) {
  IOSTATE& io = state.io;
  if (io.OUTFILE == io.DIVERTFILE && io.OUTFILE != io.TERMUNIT) return false;
  int unit = FOPENC(state, name.substr(0, name.find('\0')), FILE_WRITE);
  if (unit == 0) return false;
  io.DIVERTFILE = io.OUTFILE = unit;
  return true;
}

void RVRTOUT(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int unit = io.OUTFILE;
  if (unit == io.TERMUNIT) return;
  // Saved diversions that name this file are turned to the terminal, so that no level still holds
  // the closed unit. OUTFILE changes before the close, so a message about it doesn't go to that
  // file.
  for (int i = 1; i <= io.DIVDEPTH; ++i)
    if (io.DIVSAVED[i] == unit) io.DIVSAVED[i] = io.TERMUNIT;
  if (io.DIVERTFILE == unit) io.DIVERTFILE = io.TERMUNIT;
  io.OUTFILE = io.TERMUNIT;
  CLOSEOUTPUT(state, unit);
}

std::string ASKFILENAME(ENGINESTATE& state) {
  SKIPCMDTOKEN(state);
  PROMPTREAD(state, "File name?");
  return state.io.CMDLEN < 1 ? "" : GETCMDFILE(state);
}

int FILEPROMPT(ENGINESTATE& state, FILEMODE mode) {
  const std::string name = ASKFILENAME(state);
  if (name.empty()) return 0;
  // A file that output is being diverted to isn't opened for writing again; it is reported like
  // one that can't be opened. Reading it is allowed.
  int unit = mode != FILE_READ && DIVERTUNIT(state.io, name) != 0 ? 0 : FOPENC(state, name, mode);
  if (unit == 0) {
    state.errors.MSGBUF = name;
    if (mode == FILE_READ && HOLDSZERO(state.errors.MSGBUF))
      state.errors.MSGBUF += ", which is no text file (the desktop program can save its models as text, too)";
    ERRMSH(state, MSG_NOFILE);
  }
  return unit;
}

std::string FLUSHRIGHT(std::string text, int width) {
  if (int(text.size()) < width) text.insert(0, width - text.size(), ' ');
  return text;
}

std::string BLANKS(int count) {
  return std::string(std::max(count, 0), ' ');
}

std::string FMTINT(int value) {
  return std::to_string(std::abs(int64_t(value)));
}

std::string FMTDBL16G(double value) {
  if (value == 0) return "0";
  char text[40];
  auto write = [&](int digits) {
    return std::to_chars(text, std::end(text), value, std::chars_format::general, digits).ptr;
  };
  char* end = write(15);
  double read = 0;
  // 1/3 doesn't come back from 15 digits and gets 16. From 1E15 on, 15 digits would bring an
  // exponent, 1e+15, where 16 still give 1000000000000000.
  if (std::abs(value) >= 1e15 || std::from_chars(text, end, read).ec != std::errc() || read != value)
    end = write(16);
  return std::string(text, end);
}

std::string FMTFIXED(int64_t value, int width) {
  return FLUSHRIGHT(std::to_string(value), width);
}

std::string FMTGENERAL(double value, int width, int digits, int exponentdigits) {
  double magnitude = std::abs(value);
  std::string text;
  if (!std::isfinite(value)) {
    text = std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
  } else {
    text = FORMATTED("%.*E", digits - 1, value == 0 ? 0 : value);
    // The power is read from the rounded text, not from the value: with 6 digits, 999999.7 becomes
    // 1.00000E+06 and keeps the exponent, while 1234.5 has power 3 and is written with 2 decimals
    // as 1234.50, then four blanks.
    std::size_t exponent = text.find('E') + 2;
    int power = std::atoi(text.c_str() + exponent - 1);
    if (magnitude == 0 || (power >= -1 && power < digits)) {
      text = FORMATTED("%.*f", digits - 1 - power, value == 0 ? 0 : value);
      text.append(exponentdigits + 2, ' ');
    } else {
      std::size_t given = text.size() - exponent;
      if (given < std::size_t(exponentdigits)) text.insert(exponent, exponentdigits - given, '0');
    }
  }
  return FLUSHRIGHT(std::move(text), width);
}
