// What the command-line program adds to its front end, beyond the engine's calls.
#pragma once

#include <string>

// Ctrl-C stops the engine's work instead of the program. Where nothing unsaved can be lost, a second one ends
// the program when the work doesn't stop.
void LISTENTOINTERRUPTS(bool mayend = true);

// Commands come from a file instead of standard input, which stays for questions to whoever sits there.
[[nodiscard]] bool READSCRIPT(const std::string& path);

// Where lines come from while somebody types at the terminal; without one, from standard input as they are.
struct LINESOURCE {
  bool (*takes)();                                       // now
  bool (*next)(const std::string& prompt, std::string&); // false: the input has ended
};
extern const LINESOURCE* EDITOR;
