/*
 * Keeps the model's title in a block of the state and prints it. STORETITLE and GETTITLE share
 * HTITLE and TITLELEN; the length alone marks the end of the text, and 0 means no title.
 * PRINTTITLE cuts its line to LINLEN, either as a report line or through TITLESTATEMENT.
 */
#include "engine/session/title.h"

#include <algorithm>

#include "engine/core/option_state.h"
#include "engine/core/text_scanners.h"
#include "engine/session/output.h"

bool STORETITLE(ENGINESTATE& state, std::string_view text) {
  TEXTSTATE& held = state.text;
  if (!text.empty() && !SIZEBLK(state, held.HTITLE, int64_t(text.size()))) return false;
  if (text.empty()) RLSBLK(state, held.HTITLE);
  held.TITLELEN = int(text.size());
  if (!text.empty()) std::copy(text.begin(), text.end(), chars(state, held.HTITLE).begin());
  return true;
}

std::string GETTITLE(const ENGINESTATE& state) {
  if (state.text.TITLELEN < 1) return {};
  return std::string(chars(state, state.text.HTITLE).begin(), state.text.TITLELEN);
}

std::string TITLESTATEMENT(std::string title, std::size_t longest) {
  std::string_view quote;
  if (title.find_first_of(",;)!") != title.npos || title[0] == '\'' || title[0] == '"') {
    quote = title.find('\'') == title.npos ? "'" : "\"";
    // Double quotes inside would end the text early: Bob's "A", x becomes "Bob's 'A', x".
    if (quote == "\"") std::replace(title.begin(), title.end(), '"', '\'');
  }
  // Only the title is cut, so the closing quote and semicolon survive: of 80 characters, 7 and two
  // quotes leave 71. The subtraction is unsigned, so longest must not be below others.
  const std::size_t others = std::string_view("TITLE ;").size() + 2 * quote.size();
  title = FIRSTCHARACTERS(title, longest - others);
  std::string statement = "TITLE ";
  ((statement += quote) += title) += quote;
  return statement += ';';
}

void PRINTTITLE(ENGINESTATE& state, int unit, int mode) {
  const std::string title = GETTITLE(state);
  if (title.empty()) return;
  const std::size_t width = state.options.LINLEN;
  WRITELINE(state, unit,
            mode == TITLE_STATEMENT ? TITLESTATEMENT(title, width)
                                    : std::string(FIRSTCHARACTERS(" Model Title: " + title, width)));
}
