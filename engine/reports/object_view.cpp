/*
 * Fills state.output.OBJVWENTRIES with the model's outline as a flat list, from the top down. An
 * entry carries its level, and what belongs below it follows it directly, so the order of the
 * calls to add is what makes the tree.
 */
#include "engine/reports/object_view.h"

#include "engine/core/name_tables.h"
#include "engine/session/title.h"

namespace {

std::string setLabel(const ENGINESTATE& state, int set) {
  constexpr std::size_t LONGEST = 254;
  std::string label = GETNAME(state, state.sets.SETNAMES, set);
  auto starts = ints(state, state.sets.SETDIRSTART), parents = ints(state, state.sets.DIRPARENTS);
  for (int i = starts[set]; i < starts[set + 1]; ++i) {
    const std::string parent = GETNAME(state, state.sets.SETNAMES, parents[i]);
    // Stops before a parent that would bring the label to 254 characters, counting 2 for the
    // separator: 250 and a parent of 3 make 255. The label then ends without a closing
    // parenthesis.
    if (label.size() + parent.size() + 2 >= LONGEST) return label;
    label += (i == starts[set] ? "( " : ", ") + parent;
  }
  return starts[set] < starts[set + 1] ? label + ")" : label;
}

} // namespace

void BUILDOUTLINE(ENGINESTATE& state) {
  const SETSTATE& sets = state.sets;
  std::vector<OBJVIEWENTRY>& view = state.output.OBJVWENTRIES;
  view.clear();
  auto add = [&](int kind, int level, std::string name) { view.push_back({kind, level, std::move(name)}); };

  const std::string title = GETTITLE(state);
  add(VIEW_MODEL, 0, title.empty() ? "MODEL:" : "MODEL " + title + ":");
  if (sets.NSETS > 0) add(VIEW_SETS, 1, "SETS:");
  for (int set = 1; set <= sets.NSETS; ++set) {
    add(VIEW_SET, 2, setLabel(state, set));
    auto attributes = ints(state, sets.SETATTRSTART);
    for (int attribute = attributes[set]; attribute < attributes[set + 1]; ++attribute)
      add(VIEW_ATTRIBUTE, 3, GETNAME(state, sets.ATTRNAMES, attribute));
  }

  add(VIEW_ROWS, 1, "ROWS:");
  for (int row = 1; row <= sets.NROWNAMES; ++row) add(VIEW_ROW, 2, GETNAME(state, sets.ROWNAMES, row));
  bool unnamed = false;
  for (int row = 1; row <= state.rows.NUMCON; ++row) {
    // A name number of 0 marks a row without a name. It is listed by its position, and the heading
    // goes in once, before the first such row.
    if (ints(state, state.rows.ROWNAMENO)[row] != 0) continue;
    if (!unnamed) add(VIEW_UNNAMEDROWS, 2, "<UNNAMED ROWS>");
    unnamed = true;
    add(VIEW_ROW, 3, std::to_string(row));
  }

  if (state.vars.NSCALARVARS > 0) add(VIEW_SCALARS, 1, "SCALARS:");
  for (int scalar = 1; scalar <= state.vars.NSCALARVARS; ++scalar)
    add(VIEW_SCALAR, 2, GETNAME(state, sets.SCALARNAMES, scalar));
}
