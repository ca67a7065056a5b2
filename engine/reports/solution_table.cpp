#include "engine/reports/solution_table.h"

#include <algorithm>

#include "engine/core/solution_values.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/reports/name_patterns.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

const TABLEKIND VARIABLETABLE{"Variable", {"Value", 0}, {"Reduced Cost", 0},
                              VARNAME,    GETVARBOUNDS, TABLEKIND::NONZERO},
    ROWTABLE{"Row", {"Slack or Surplus", 4}, {"Dual Price", 0}, ROWNAME, GETVARVALUE, TABLEKIND::BINDING},
    RANDOMTABLE{"Random Variable", {"Value", 0}, {nullptr, 0}, VARNAME, GETVARBOUNDS, TABLEKIND::ALL},
    SCENARIOROWTABLE{"Row", {"Value", 0}, {"Dual Price", 0}, ROWNAME, GETVARVALUE, TABLEKIND::BINDING};

bool SHOWSDUALS(const ENGINESTATE& state) {
  return state.rows.OBJROW != 0 && state.options.DUALCO >= 1 && state.solution.DUALSVALID;
}

int NAMECOLUMN(const ENGINESTATE& state, bool duals) {
  constexpr int MARGIN = 6;
  return state.options.LINLEN - MARGIN - (duals ? 2 : 1) * SOLUTIONCELLWIDTH(state);
}

void SOLUTIONTABLE::write(const std::string& text) {
  WRITELINE(state_, state_.io.DIVERTFILE, ' ' + text);
}

void SOLUTIONTABLE::writeSection() {
  if (section_.empty()) return;
  WRITEBLANKLINES(state_, state_.io.DIVERTFILE, 1);
  write(' ' + section_);
  write(' ' + std::string(section_.size(), '-'));
  section_.clear();
}

void SOLUTIONTABLE::writeHeading() {
  constexpr int EXPONENT = 4; // the end of a cell, mostly blank
  std::string text = FLUSHRIGHT(kind_->heading, width_);
  int end = width_ - EXPONENT;
  auto add = [&](const TABLEKIND::COLUMN& column) {
    end += SOLUTIONCELLWIDTH(state_);
    const std::string heading = column.heading;
    text +=
        BLANKS(std::max(end + column.further - static_cast<int>(text.size() + heading.size()), 1)) + heading;
  };
  add(kind_->value);
  if (showsduals_) add(kind_->dual);
  writeSection();
  WRITEBLANKLINES(state_, state_.io.DIVERTFILE, 1);
  write(text);
  headed_ = true;
}

bool SOLUTIONTABLE::line(int number, bool printed) {
  double value, dual;
  kind_->values(work_, state_, number, 1, value, dual);
  if (!all_ &&
      (kind_->nonz == TABLEKIND::NONZERO ? value == 0 : kind_->nonz == TABLEKIND::BINDING && value != 0))
    return true;
  const std::string name = kind_->name(work_, state_, number, WHOLENAME);
  if (!WRITEWORDS(pattern_, name)) return true;
  RECVAR(scenario_ == 0 ? name : name + '[' + std::to_string(scenario_) + ']', value, dual);
  if (!printed) return true;
  if (!headed_) writeHeading();
  std::string text = FLUSHRIGHT(FITNAME(name, width_), width_) + SOLUTIONCELL(state_, value);
  if (showsduals_) text += SOLUTIONCELL(state_, dual);
  write(text);
  if (++count_ % 100 != 0) return true;
  QSBUPDT(count_);
  int stop = 0;
  USERINTERRUPT(state_.host.GUICONTEXT, stop);
  return stop == 0;
}
