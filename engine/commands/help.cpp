/*
 * Prints the help of one command, or the general text when no command is given. PRINTHELP turns
 * the number into the word of CMDTABLE; findTopic looks that word up among the fixed texts, while
 * SET goes to setHelp, which builds its list from the current option values. The texts pass
 * through writeLines, which hands them to WRITELINE one line at a time. Blank lines around a topic
 * come from PRINTHELP and not from the topic texts.
 */
#include "engine/commands/help.h"

#include <algorithm>
#include <string_view>

#include "engine/commands/command_table.h"
#include "engine/commands/help_texts.h"
#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/session/api_parameters.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {

void writeLines(ENGINESTATE& state, int unit, std::string_view text) {
  // Runs once more when `start` equals the size, so a text that ends in a line break gives a blank
  // last line: "a\n" writes "a" and "". An empty text gives one blank line.
  for (std::size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find('\n', start), text.size());
    WRITELINE(state, unit, text.substr(start, end - start));
  }
}

// Takes the options as a parameter because PRINTHELP involves the line width in `state` while the
// help is printed; the list must show the settings from before that.
void setHelp(ENGINESTATE& state, int unit, const USEROPTIONS& options) {
  writeLines(state, unit, SETHELPHEAD);
  bool changed = false;
  for (int k = 1; k <= NOPTIONS; ++k) {
    const OPTION& option = OPTIONTABLE[k];
    const char mark = OPTMARK(options, k);
    // Comes before the test for a help text, so a changed option that is not listed still brings
    // up the note below the list.
    changed = changed || mark != ' ';
    if (!*option.help) continue;
    const OPTIONVALUE value = OPTIONVALUEOF(options, k);
    const bool none = option.kind == OPTION_HURDLE && value.whole == 0;
    const std::string shown = option.kind == OPTION_INTEGER ? std::to_string(value.whole)
                              : none                        ? "NONE"
                                                            : FORMATTED("%.6g", value.real);
    // The widths belong to the heading at the end of SETHELPHEAD: the number ends in column 6, the
    // name starts in 10, the value ends in 29 and the description starts in 33, all from 0, for
    // names of six characters.
    WRITELINE(state, unit,
              FORMATTED("%c%6d   %s%14s   %s", mark, k, option.name, shown.c_str(), option.help));
  }
  if (changed) {
    WRITEBLANKLINES(state, unit, 1);
    WRITELINE(state, unit, " (*) Tolerance not at default setting.");
  }
  writeLines(state, unit, SETHELPTAIL);
}

// An entry may serve several commands, with their words parted by a blank. Whole words are
// compared, so the argument must be the table's word and not an abbreviation. The first entry that
// matches is the one used.
const HELPTOPIC* findTopic(std::string_view word) {
  for (int i = 0; i < NHELPTOPICS; ++i)
    for (std::string_view words = HELPTOPICS[i].words; !words.empty();) {
      const size_t end = std::min(words.find(' '), words.size());
      if (words.substr(0, end) == word) return &HELPTOPICS[i];
      // Removing more than the view holds is undefined, so the last word needs the limit. "RVRT
      // REV" loses 5 characters after the first word and 3, not 4, after the second.
      words.remove_prefix(std::min(end + 1, words.size()));
    }
  return nullptr;
}

} // namespace

void PRINTHELP(ENGINESTATE& state, int topic, int unit) {
  constexpr int WIDEST = 160;
  // FINDCOMMAND can give -1 for an ambiguous word; it must not become an index, so it reads slot
  // 0. Both 0 and -1 then lead to the general text.
  const std::string_view word = CMDTABLE[std::max(topic, 0)].word;
  // Must stay a copy, and stay above the next line, which is given LINLEN: otherwise the SET list
  // could show the width used for help instead of the user's own.
  const USEROPTIONS options = state.options;
  const KEPT width(state.options.LINLEN, WIDEST);
  if (topic < 1) {
    writeLines(state, unit, GENERALHELP);
  } else {
    WRITEBLANKLINES(state, unit, 1);
    // SET has no entry in HELPTOPICS, so without this branch it would be reported as having no
    // help.
    if (word == "SET") {
      setHelp(state, unit, options);
    } else if (const HELPTOPIC* found = findTopic(word)) {
      writeLines(state, unit, found->text);
    } else {
      WRITEBLANKLINES(state, unit, 1);
      WRITELINE(state, unit, " No help available on this command");
    }
    // Comes in addition to the topic's fixed text, which the lookup above has already printed.
    if (word == "APISET") {
      WRITEBLANKLINES(state, unit, 1);
      LISTAPIPARAMS(state);
      WRITEBLANKLINES(state, unit, 1);
    }
  }
  WRITEBLANKLINES(state, unit, 1);
}
