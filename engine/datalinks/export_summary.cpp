/*
 * Collects the lines of a report in the order of the calls and prints them only at the end, so an
 * export that fails before then prints none.
 */
#include "engine/datalinks/export_summary.h"

#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/session/output.h"

namespace {

std::string labelled(std::string_view label, size_t width) {
  std::string line = "  " + std::string(label) + ":";
  // The extra character keeps a blank behind a label that fills the width; "Columns Specified"
  // takes 20 characters and is padded to 28.
  line.resize(std::max(line.size() + 1, width), ' ');
  return line;
}

} // namespace

EXPORTSUMMARY::EXPORTSUMMARY(std::string_view method)
    : lines_{"  Export Summary Report", "  ---------------------"} {
  text("Transfer Method", std::string(method) + " BASED");
}

void EXPORTSUMMARY::text(std::string_view label, std::string_view value) {
  // Cuts long values at 200 characters.
  lines_.push_back(labelled(label, 25) + std::string(value.substr(0, 200)));
}

void EXPORTSUMMARY::count(std::string_view label, int64_t value) {
  lines_.push_back(labelled(label, 28) + FMTFIXED(value, 7));
}

void EXPORTSUMMARY::name(std::string_view name) {
  lines_.push_back("      " + std::string(name));
}

void EXPORTSUMMARY::write(ENGINESTATE& state) const {
  if (state.options.TERSEO != 0) return;
  for (const std::string& line : lines_) WRITELINE(state, state.io.DIVERTFILE, line);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
}
