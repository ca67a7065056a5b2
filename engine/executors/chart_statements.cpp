// The chart statements of CALC sections, as the machine runs them.
#include <algorithm>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/executors/charts.h"
#include "engine/executors/machine.h"
#include "engine/executors/text_formats.h"
#include "engine/hostcalls/hostcalls.h"

namespace {

bool isNone(const std::string& text) {
  return text.empty() || ISNONE(text);
}

} // namespace

// @CHARTBAR and its like, @CHARTPCURVE and its like.
void MACHINE::chart(int opcode, int count) {
  std::vector<CHARTARGUMENT> arguments;
  for (int k = SP - count + 1; k <= SP; ++k) {
    ISPLOT(opcode) && !ISPLOTLIMIT(opcode, k - SP + count - 1) ? refer(k) : use(k);
    arguments.push_back({TAG[k], VAL[k], AUX1[k], TAG[k] == TAG_TEXT ? text(k) : ""});
  }
  PRINTB();
  const int status = (ISPLOT(opcode) ? PLOTFUNCTION : BUILDCHART)(state, opcode, arguments);
  refresh();
  if (status != 0) stopWith(status);
  SP -= count;
}

// @CHART( names, type, heading, legend, labels, bins), all of which may be left out: the host makes a chart
// of the solution, as from its own dialog.
void MACHINE::solutionChart(int count) {
  const int first = SP - count + 1;
  PRINTB();
  for (int k = first; k <= SP; ++k) k == first ? refer(k) : use(k);
  auto given = [&](int i) { return i < count && TAG[first + i] != TAG_OMITTED; };
  auto word = [&](int i) { // an argument that must be a text
    if (TAG[first + i] != TAG_TEXT) stop(MSG_CHARTARGUMENT);
    return text(first + i);
  };
  std::string names = "*";
  if (given(0)) {
    const int object = AUX1[first];
    switch (TAG[first]) {
    case TAG_TEXT: names = text(first); break;
    case TAG_ATTR: names = GETNAME(state, state.sets.ATTRNAMES, object); break;
    case TAG_ROWNAME: names = GETNAME(state, state.sets.ROWNAMES, object); break;
    case TAG_VAR: names = GETNAME(state, state.sets.SCALARNAMES, object); break;
    default: stop(MSG_CHARTARGUMENT);
    }
  }
  const std::string type = given(1) ? word(1) : "", heading = given(2) ? word(2) : "";
  // Texts of one's own, the members of a set, or none at all.
  struct LABELS {
    int mode = 0;
    std::string names;
  } labels[2];
  for (int i : {3, 4})
    if (given(i)) {
      LABELS& chosen = labels[i - 3];
      if (TAG[first + i] == TAG_SET)
        chosen = {2, GETNAME(state, state.sets.SETNAMES, AUX1[first + i])};
      else if (std::string own = word(i); isNone(own))
        chosen.mode = 1;
      else
        chosen = {3, own};
    }
  if (given(5) && TAG[first + 5] != TAG_NUMBER && TAG[first + 5] != TAG_VAR) stop(MSG_CHARTARGUMENT);
  const int bins = given(5) ? int(std::clamp<double>(VAL[first + 5], 0, HUGECOUNT)) : state.options.NUMBIN;

  void* request = nullptr;
  if (!CHARTCREATE(state, request)) stop(MSG_CHARTFAILED);
  const bool known = !given(1) || CHARTTYPE(request, type);
  const bool shown = known && CHARTTEMPLATESTRING(request, names) &&
                     (!given(2) || CHARTHEADER(request, isNone(heading) ? "" : heading)) &&
                     (!given(3) || CHARTLEGEND(request, labels[0].mode, labels[0].names)) &&
                     (!given(4) || CHARTAXISLABELS(request, labels[1].mode, labels[1].names)) &&
                     CHARTHISTOBINS(request, bins) && CHARTDISPLAY(request);
  CHARTDELETE(request);
  refresh();
  if (!known) stop(MSG_CHARTTYPE);
  if (!shown) stop(MSG_CHARTFAILED);
  SP -= count;
}
