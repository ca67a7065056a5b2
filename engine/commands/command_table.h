// CMDTABLE: the command words, in the order in which an abbreviation is matched, and what each of them does.
#pragma once

#include "engine/core/state.h"

enum COMMANDCATEGORY {
  UNLISTED,
  INFORMATION,
  INPUT,
  DISPLAY,
  FILEOUTPUT,
  SOLUTION,
  EDITING,
  QUITTING,
  SETTINGS,
  OTHER,
  NCATEGORIES = OTHER
};
// Runs while the model is hidden; needs model text; its line begins a model.
enum COMMANDFLAG { WHENHIDDEN = 1, NEEDSMODEL = 2, BEGINSTEXT = 4 };

struct COMMAND {
  const char* word = "";
  COMMANDCATEGORY category = UNLISTED;
  int flags = 0;
  void (*run)(ENGINESTATE& state) = nullptr; // HELP and QUIT are the command loop's own
};

extern const COMMAND CMDTABLE[]; // from 1 to NCOMMANDS; some slots are unused
extern const int NCOMMANDS;

enum { CMD_UNKNOWN = 0, CMD_AMBIGUOUS = -1 };
// The command that the word at CMDPOS names. `whole`: the input begins with the whole table word, else it is
// an abbreviation.
int FINDCOMMAND(const ENGINESTATE& state, bool& whole);

// Lists the commands by category; `menu` asks which category.
void LISTCOMMANDS(ENGINESTATE& state, int unit, bool menu);
