/*
 * Keeps the model's title as characters in a block of the work area, with its length in TITLELEN,
 * and prints it as a report line or as a statement. Length 0 means no title, and the block is
 * released then.
 */
#include "engine/commands/title.h"

#include <algorithm>

#include "engine/commands/output.h"

int STORETITLE(WORKSPACE& work, ENGINESTATE& state, std::string_view text) {
  TEXTSTATE& held = state.text;
  // The block is sized before TITLELEN changes, so a failure leaves the old length standing.
  if (!text.empty() && !SIZEBLK(work, state, held.HTITLE, static_cast<int64_t>(text.size()))) return MEM_FULL;
  if (text.empty()) RLSBLK(state, held.HTITLE);
  held.TITLELEN = static_cast<int>(text.size());
  if (!text.empty()) std::copy(text.begin(), text.end(), chars(work, state, held.HTITLE).begin());
  return MEM_DONE;
}

std::string GETTITLE(WORKSPACE& work, const ENGINESTATE& state) {
  if (state.text.TITLELEN < 1) return {};
  return std::string(chars(work, state, state.text.HTITLE).begin(), state.text.TITLELEN);
}

void PRINTTITLE(WORKSPACE& work, ENGINESTATE& state, int unit, int mode) {
  std::string title = GETTITLE(work, state);
  if (title.empty()) return;
  const std::string_view label = mode == TITLE_STATEMENT ? "TITLE " : " Model Title: ";
  const std::string_view end = mode == TITLE_STATEMENT ? ";" : "";
  // Cuts the title so that the line fits LINLEN. At 80, a report leaves 80 - 14 = 66 characters
  // and a statement 80 - 6 - 1 = 73, which keeps room for the semicolon.
  title.resize(std::min<std::size_t>(title.size(), state.options.LINLEN - label.size() - end.size()));
  WRITELINE(state, unit, std::string(label) + title + std::string(end));
}
