// Input lines: commands, answers and model text, from the program's window or terminal or from the command
// scripts that are being read. The current line is state.io.CMDLINE (upper case), state.io.ORIGLINE as typed;
// CMDPOS stands on the first character of the word that is read next, CMDLEN on the last non-blank one.
#pragma once

#include <string>
#include <string_view>

struct ENGINESTATE;

// The next word on the line if one follows the current word, else a new line. `command`: comment lines are
// passed over and the line is put into upper case. A line read afresh wants len = 0. When the program has no
// more lines, state.io.INPUTENDED is set and every answer is empty; the next command is QUIT.
void READCMDLINE(ENGINESTATE& state, std::string_view prompt, std::string& line, int& pos, int& len,
                 bool command);
void NEXTCMDLINE(ENGINESTATE& state);                         // the next command, into CMDLINE
void PROMPTREAD(ENGINESTATE& state, std::string_view prompt); // an answer, into CMDLINE
void LIMITCMDLINE(
    ENGINESTATE& state); // cuts one that is too long, and says so; lines of a model may have any length
// Whether somebody is there who can mend a refused answer; else the next line is the next command.
bool CANASKAGAIN(const ENGINESTATE& state);
// A password: typed behind the command or asked for; it is never echoed, logged or left in the line.
std::string READPASSWORD(ENGINESTATE& state, std::string_view prompt);
// A command line, with or without its prompt, as it may be shown or logged: a password behind its command is
// left out.
std::string WITHOUTSECRET(std::string line);

// Command scripts.
void TAKE(ENGINESTATE& state, std::string_view name);
// For programs around the engine; nothing here calls them.
[[nodiscard]] bool
DOMEMTAKE(ENGINESTATE& state); // commands come from the program's memory; false: too many scripts
void UNDOMEMTAKE(ENGINESTATE& state);

// The first non-blank character, a blank when there is none.
char FIRSTNONBLANK(std::string_view text);
// The same from position pos + 1 to end; pos comes back as its position, end + 1 when there is none.
char NEXTNONBLANK(std::string_view text, int& pos, int end);
char NEXTNONBLANK(ENGINESTATE& state); // on the command line from CMDPOS, which moves to it

// Arguments on the command line.
[[nodiscard]] bool GETCMDNUMBER(ENGINESTATE& state, double& value); // if read, CMDPOS stands behind it
double GETCMDSIGN(ENGINESTATE& state);                              // 1, -1, or 0 without a sign
int READLINENUMBER(ENGINESTATE& state);                             // a line of the model, 0: none
void READLINERANGE(ENGINESTATE& state, int& first, int& last); // asks until it has one; 0, 0: empty answer
