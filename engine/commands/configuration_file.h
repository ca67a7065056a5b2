// The configuration file TALMO.CNF, which keeps the options that differ from their defaults, and the exchange
// of the whole option table with the program around the engine.
#pragma once

#include <string>
#include <string_view>

struct ENGINESTATE;

// Reads the first file found: TALMO_15_CNF_FILE, in TALMO_15_HOME, in `second`, in `first`.
void GETCONFIG(ENGINESTATE& state, std::string_view first, std::string_view second, bool& found, bool& error);
[[nodiscard]] bool PUTCONFIG(ENGINESTATE& state, std::string_view first,
                             std::string_view second); // false: not written
std::string GETCFGLOC(const ENGINESTATE& state);       // a blank when there is none

// For programs around the engine; nothing here calls them. Arrays are numbered from 1, one element an option.
void RETTOLS(ENGINESTATE& state, int& count, int kind[], double real[], double realinitial[],
             double reallower[], double realupper[], int whole[], int wholeinitial[], int wholelower[],
             int wholeupper[]);
void RECTOLS(ENGINESTATE& state, int count, const double real[], const int whole[]);
