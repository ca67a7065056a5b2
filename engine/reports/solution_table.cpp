#include "engine/reports/solution_table.h"

#include <algorithm>

#include "engine/hostcalls/hostcalls.h"
#include "engine/reports/name_patterns.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

bool SHOWSDUALS(const ENGINESTATE& state) {
  return state.rows.OBJROW != 0 && state.options.DUALCO >= 1 && state.solution.DUALSVALID;
}

int NAMECOLUMN(const ENGINESTATE& state, bool duals) {
  const int precision = state.options.PRECIS;
  return state.options.LINLEN - (duals ? 2 * precision + 32 : precision + 19);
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
  const int precision = state_.options.PRECIS;
  std::string text = FLUSHRIGHT(heading_.name, width_) +
                     std::string(std::max(precision + heading_.gap, 1), ' ') + heading_.value;
  if (heading_.dual) text += std::string(std::max(precision + heading_.dualgap, 0), ' ') + heading_.dual;
  writeSection();
  WRITEBLANKLINES(state_, state_.io.DIVERTFILE, 1);
  write(text);
  headed_ = true;
}

bool SOLUTIONTABLE::line(const std::string& name, double value, double dual, bool printed) {
  if (!WRITEWORDS(pattern_, name)) return true;
  RECVAR(scenario_ == 0 ? name : name + '[' + std::to_string(scenario_) + ']', value, dual);
  if (!printed) return true;
  if (!headed_) writeHeading();
  std::string text = FLUSHRIGHT(name, width_) + SOLUTIONCELL(state_, value);
  if (heading_.dual) text += SOLUTIONCELL(state_, dual);
  write(text);
  if (++count_ % 100 != 0) return true;
  QSBUPDT(count_);
  int stop = 0;
  USERINTERRUPT(state_.host.GUICONTEXT, stop);
  return stop == 0;
}
