// Text output, line by line: to the program's window or terminal, or into the file that it is diverted to.
// Almost every writer passes state.io.DIVERTFILE as the unit.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/files.h"

struct ENGINESTATE;

void WRITELINE(ENGINESTATE& state, int unit, std::string_view text);
// `endline` false leaves the line open and keeps its trailing blanks.
void WRITELINEMODE(ENGINESTATE& state, int unit, std::string_view text, bool endline);
void WRITEBLANKLINES(ENGINESTATE& state, int unit, int count);
void WRITEAPART(ENGINESTATE& state, int unit, std::string_view text); // a line between blank ones
void CLOSEOUTPUT(ENGINESTATE& state, int& unit); // a file that was written; reports what could not be

// Diverts all output into a new file, for the program around the engine. false: not opened, or already so.
[[nodiscard]] bool DVRTOUT(ENGINESTATE& state, std::string_view name);
void RVRTOUT(ENGINESTATE& state);

// Asks for a file name, unless one follows the command. Empty: none was given.
std::string ASKFILENAME(ENGINESTATE& state);
// The same, and opens the file; 0: not opened, and reported.
[[nodiscard]] int FILEPROMPT(ENGINESTATE& state, FILEMODE mode);

std::string FLUSHRIGHT(std::string text, int width); // the text at the right end of a field
std::string BLANKS(int count);                       // none below 1

// Numbers as text.
std::string FMTINT(int value); // digits without a sign
// "%.16g", but what was typed with up to 15 digits stays as it was: 0.07 has 16 that end in 1.
std::string FMTDBL16G(double value);
std::string FMTFIXED(int64_t value, int width); // right-justified in a field
// So many significant digits, right-justified: plain from 0.1 up to the power of ten that the digits reach,
// with blanks where an exponent would stand, else with an exponent.
std::string FMTGENERAL(double value, int width, int digits, int exponentdigits = 2);

// A run-together line: a blank, then texts as they are, integers 12 wide and reals 24 wide.
//   WRITELINE(state, unit, RUNTOGETHER(" Minimum and maximum values for width are:", 64, 800));
inline void APPENDPIECE(std::string& line, std::string_view piece) {
  line += piece;
}
inline void APPENDPIECE(std::string& line, int piece) {
  line += FMTFIXED(piece, 12);
}
inline void APPENDPIECE(std::string& line, double piece) {
  line += FMTGENERAL(piece, 24, 15, 3);
}
template <class... PIECES>
std::string RUNTOGETHER(const PIECES&... pieces) {
  std::string line = " ";
  (APPENDPIECE(line, pieces), ...);
  return line;
}
