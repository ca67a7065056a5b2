#include "engine/session/title.h"

#include <algorithm>

#include "engine/session/output.h"

int STORETITLE(WORKSPACE& work, ENGINESTATE& state, std::string_view text) {
  TEXTSTATE& held = state.text;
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
  std::string label = " Model Title: ", end;
  if (mode == TITLE_STATEMENT) {
    label = "TITLE ";
    end = ";";
    // It came in quotes if the compiler would not read it to its end without them.
    if (title.find_first_of(",;)!") != title.npos || title[0] == '\'' || title[0] == '"') {
      const char quote = title.find('\'') == title.npos ? '\'' : '"';
      label += quote;
      end = quote + end;
    }
  }
  title.resize(std::min<std::size_t>(title.size(), state.options.LINLEN - label.size() - end.size()));
  WRITELINE(state, unit, label + title + end);
}
