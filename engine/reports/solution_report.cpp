#include "engine/reports/solution_report.h"

#include <algorithm>
#include <string>

#include "engine/core/solution_values.h"
#include "engine/generator/storage.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/name_patterns.h"
#include "engine/reports/variable_order.h"
#include "engine/session/output.h"
#include "engine/session/title.h"
#include "engine/session/value_fields.h"

namespace {

std::string flushRight(std::string text, int width) {
  if (static_cast<int>(text.size()) < width) text.insert(0, width - text.size(), ' ');
  return text;
}

class REPORT {
public:
  REPORT(WORKSPACE& work, ENGINESTATE& state, bool all, std::string_view pattern, bool duals)
      : work(work), state(state), all(all), pattern(pattern), duals(duals), width(nameWidth(state, duals)) {}

  static int nameWidth(const ENGINESTATE& state, bool duals) {
    int precision = state.options.PRECIS;
    return state.options.LINLEN - (duals ? 2 * precision + 32 : precision + 19);
  }

  bool variables() {
    return FOREACHVARIABLE(work, state, [this](int variable) {
      double value, redcost;
      GETVARBOUNDS(work, state, variable, 1, value, redcost);
      if (value == 0 && !all) return true;
      return item(VARNAME(work, state, variable, width), value, redcost, "Variable", 4, "Value", 1,
                  "Reduced Cost");
    });
  }

  bool rows() {
    headed = false;
    for (int row = 1; row <= state.rows.NUMCON; row++) {
      double slack, dual;
      GETVARVALUE(work, state, row, 1, slack, dual);
      if (slack != 0 && !all) continue;
      if (!item(ROWNAME(work, state, row, width), slack, dual, "Row", -3, "Slack or Surplus", -1,
                "Dual Price"))
        return false;
    }
    return true;
  }

private:
  void line(const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, ' ' + text); }

  // A line of a table; its heading comes before the first. False: the user wants no more. The gaps are the
  // blanks beyond PRECIS between the headings.
  bool item(const std::string& name, double value, double dual, const char* nameHeading, int gap,
            const char* valueHeading, int dualGap, const char* dualHeading) {
    if (!WRITEWORDS(pattern, name)) return true;
    if (!headed) {
      int precision = state.options.PRECIS;
      std::string heading =
          flushRight(nameHeading, width) + std::string(std::max(precision + gap, 1), ' ') + valueHeading;
      if (duals) heading += std::string(std::max(precision + dualGap, 0), ' ') + dualHeading;
      WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
      line(heading);
      headed = true;
    }
    RECVAR(name, value, dual);
    std::string text = flushRight(name, width) + SOLUTIONCELL(state, value);
    if (duals) text += SOLUTIONCELL(state, dual);
    line(text);
    if (++printed % 100 != 0) return true;
    QSBUPDT(printed);
    int stop = 0;
    USERINTERRUPT(state.host.GUICONTEXT, stop);
    return stop == 0;
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  const bool all;
  const std::string_view pattern;
  const bool duals;
  const int width;
  bool headed = false;
  int printed = 0;
};

// A word may hold one * only.
bool validPattern(std::string_view pattern) {
  bool star = false;
  for (char c : pattern) {
    if (c == '*' && star) return false;
    star = c == '*' || (star && c != ' ');
  }
  return true;
}

void report(WORKSPACE& work, ENGINESTATE& state, bool all, std::string_view heading, std::string_view pattern,
            bool messages) {
  int unit = state.io.DIVERTFILE;
  if (pattern == "*") pattern = {};
  if (pattern.empty()) LINEARIZATIONREPORT(work, state, unit);
  if (!validPattern(pattern)) {
    ERRMSH(work, state, 328);
    return;
  }
  bool wanted = state.options.DUALCO >= 1;
  bool duals = state.rows.OBJROW != 0 && wanted && state.solution.DUALSVALID;
  if (REPORT::nameWidth(state, duals) < 1) {
    ERRMSH(work, state, 239);
    return;
  }
  if (!state.solution.SOLVALID) {
    if (messages) ERRMSH(work, state, 193);
    return;
  }
  if (wanted && !state.solution.DUALSVALID && messages) ERRMSH(work, state, 196);
  if (messages) {
    if (!TSTOPT(work, state))
      ERRMSH(work, state, 92);
    else if (state.rows.NNONUNIQUE >= 1)
      ERRMSH(work, state, 66);
  }
  bool progress = showsProgress(state.host.HOSTMODE);
  if (progress) QSBPOST(state, state.vars.NUMVAR + state.rows.NUMCON, " Building solution report ...");
  if (!heading.empty()) {
    WRITELINE(state, unit, ' ' + std::string(heading));
  } else if (state.text.NLINES >= 1) {
    WRITEBLANKLINES(state, unit, 1);
    PRINTTITLE(work, state, unit, TITLE_REPORT);
  }
  SLIDEVECTORS(work, state);

  REPORT tables(work, state, all, pattern, duals);
  if (tables.variables() && tables.rows()) {
    WRITEBLANKLINES(state, unit, 1);
    PRINTB();
  } else {
    WRITEBLANKLINES(state, unit, 1);
    WRITELINE(state, unit, "<...truncated...>");
    WRITEBLANKLINES(state, unit, 1);
    ERRMSH(work, state, 73);
  }
  if (progress) QSBREMV();
}

} // namespace

void OUTSOL(WORKSPACE& work, ENGINESTATE& state, bool all, std::string_view heading, std::string_view pattern,
            bool messages, bool) {
  // An interrupt that ended the solve does not end the report of what it has found.
  int latch = state.progress.INTLATCH.exchange(0);
  report(work, state, all, heading, pattern, messages);
  state.progress.INTLATCH = latch;
}

bool TSTOPT(WORKSPACE& work, ENGINESTATE& state) {
  int status = state.solution.SOLSTATUS;
  bool lasting = status == QS_OPTIMAL || status == QS_LOCALOPT || status == QS_CUTOFF ||
                 (status == QS_FEASIBLE && state.rows.OBJROW == 0);
  if (!state.solution.SOLVALID || !lasting) return false;
  const int lines = state.text.NLINES;
  const bool isBlank = lines > 0 && ints(work, state, state.text.LINESTART)[lines + 1] == 1;
  return isBlank ? state.text.SAVEDTEXTLEN == 0
                 : SAMEBYTEARRAYS(work, state, state.text.SAVEDTEXT, state.text.SAVEDTEXTLEN);
}

bool SAMEBYTEARRAYS(WORKSPACE& work, const ENGINESTATE& state, BLOCK<char> copy, int length) {
  if (!copy || length == 0 || state.text.NLINES == 0) return false;
  if (ints(work, state, state.text.LINESTART)[state.text.NLINES + 1] - 1 != length) return false;
  const char* text = chars(work, state, state.text.HCHARS).begin();
  return std::equal(text, text + length, chars(work, state, copy).begin());
}
