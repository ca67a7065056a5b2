/*
 * Prints the command words of CMDTABLE by category, either as one list or as a menu that asks for
 * a category until the answer is not one of them. Words are gathered into lines that fit the width
 * in LINLEN.
 */
#include "engine/commands/command_table.h"
#include "engine/core/option_state.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

const char* const CATEGORYNAMES[NCATEGORIES + 1] = {
    "",         "Information",     "Input", "Display",           "File Output",
    "Solution", "Problem Editing", "Quit",  "System Parameters", "Miscellaneous"};

void listCategory(ENGINESTATE& state, int unit, int category) {
  constexpr int COLUMN = 8, INDENT = 6;
  const int room = state.options.LINLEN - INDENT;
  std::string line;
  auto flush = [&] {
    if (!line.empty()) WRITELINE(state, unit, std::string(INDENT, ' ') + line);
    line.clear();
  };
  for (int k = 1; k <= NCOMMANDS; ++k) {
    if (CMDTABLE[k].category != category) continue;
    // With LINLEN at 80 there is room for 74 characters: nine words of one column each take 72,
    // and the tenth begins a new line.
    if (int(line.size()) + COLUMN > room) flush();
    const std::string word = CMDTABLE[k].word;
    // A word that fills its column exactly gets eight more blanks, so that it doesn't touch the
    // next one.
    line += word + std::string(COLUMN - word.size() % COLUMN, ' ');
  }
  flush();
}

} // namespace

void LISTCOMMANDS(ENGINESTATE& state, int unit, bool menu) {
  IOSTATE& io = state.io;
  io.LINECOUNT = 2;
  WRITELINE(state, unit, " TALMO commands by category.  For information on a specific command, type:");
  WRITELINE(state, unit, " 'HELP command-name'.");
  for (int k = 1; k <= NCATEGORIES; ++k) {
    WRITELINE(state, unit, " " + FMTFIXED(k, 3) + ") " + CATEGORYNAMES[k]);
    if (!menu) listCategory(state, unit, k);
  }
  while (menu) {
    WRITELINE(state, unit, " Which category is of interest (1 to" + FMTFIXED(NCATEGORIES, 3) + ")?");
    io.LINECOUNT = io.CMDLEN = 0;
    PROMPTREAD(state, io.ASKPROMPT);
    double number;
    // A fraction passes and is cut off: 1.5 shows category 1.
    if (io.CMDLEN < 1 || !GETCMDNUMBER(state, number) || number < 1 || number >= NCATEGORIES + 1) return;
    WRITELINE(state, unit, " The commands in this category are:");
    listCategory(state, unit, int(number));
  }
}
