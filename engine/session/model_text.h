// The model text that the engine holds: lines 1 to NLINES, their characters one behind another in a block of
// the work area, without line ends.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/state.h"

// Lines outside the work area, where they are put together before they become the model text.
struct TEXTLINES {
  std::string characters;
  std::vector<int> starts = {0}; // of each line, and the end of the last one
  int count() const { return int(starts.size()) - 1; }
  void add(std::string_view line) {
    characters += line;
    starts.push_back(int(characters.size()));
  }
  std::string_view line(int k) const {
    return std::string_view(characters).substr(starts[k - 1], starts[k] - starts[k - 1]);
  }
};

// Makes a text that comes from no file the model text. A text equal to the one held changes nothing, so what
// was compiled stays. Lines end with a carriage return, a line feed or both.
[[nodiscard]] bool LOADMODEL(ENGINESTATE& state, std::string_view text);
bool SAMEMODELTEXT(const ENGINESTATE& state, std::string_view text);

std::string MODELLINE(const ENGINESTATE& state, int line);
// Appends a line with CR and LF to `buffer`; nothing of a hidden model and outside 1 to NLINES.
void GTLINE(const ENGINESTATE& state, int line, std::string& buffer);
// Copies all characters of the model text; without a text, or when memory is short, length is 0 and the
// copy's block is released.
void COPYTEXTLIST(ENGINESTATE& state, BLOCK<char>& copy, int& length);
void SHOWMODEL(ENGINESTATE& state); // it is hidden no longer
// Whether there is a model text; if not, `report` raises the message.
[[nodiscard]] bool CHKMODELTEXT(ENGINESTATE& state, bool report);

// Reads model text from the command input up to the line END, as a new model or behind the lines held.
// `thisline`: the command line itself is the one line to add.
void MODELENTRY(ENGINESTATE& state, bool extend, bool lpsyntax, bool thisline);
// Reads lines up to END, which plain LP syntax keeps. false: there were more than the work area can hold;
// they have been read all the same, as what follows are commands again.
[[nodiscard]] bool READMODELLINES(ENGINESTATE& state, TEXTLINES& lines, bool keepsend);
void DELETELINES(ENGINESTATE& state, int first, int last);

TEXTLINES SPLITLINES(std::string_view text);
TEXTLINES MODELLINES(const ENGINESTATE& state);
// false: no room, and the text held before is still there.
[[nodiscard]] bool SETMODELLINES(ENGINESTATE& state, const TEXTLINES& lines);
// Makes the lines a new model's text: what belongs to the old one goes. false: reported, and the text held
// before is still there.
[[nodiscard]] bool STOREMODELTEXT(ENGINESTATE& state, const TEXTLINES& lines);
// The whole text, each line with CR and LF; nothing of a hidden model.
std::string GETMODEL(const ENGINESTATE& state);
int64_t GETMODELSIZE(const ENGINESTATE& state); // enough for it and a NUL
// Whether a line is the word that ends a model, and whether the text held begins with the one that opens it.
bool ISENDWORD(std::string_view line); // with or without a comment behind it
// Where in a line the END stands that ends a model, also behind another statement; npos: nowhere.
std::size_t FINDEND(std::string_view line);
// A model with more lines before its END, if it has one.
TEXTLINES EXTENDED(const TEXTLINES& model, const TEXTLINES& more);
bool BEGINSMODEL(const ENGINESTATE& state);
