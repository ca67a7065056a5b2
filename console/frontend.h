// What a program on the terminal may ask of the front end beyond the engine's calls.
#pragma once

#include <string>

void LISTENTOINTERRUPTS(); // Ctrl-C stops the engine's work instead of the program

// Where lines come from while somebody types at the terminal; without one, from standard input as they are.
struct LINESOURCE {
  bool (*takes)();            // now
  bool (*next)(std::string&); // false: the input has ended
};
extern const LINESOURCE* EDITOR;
