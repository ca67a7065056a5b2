#include "engine/interchange/generated_names.h"

#include <algorithm>
#include <unordered_set>

#include "engine/core/name_tables.h"
#include "engine/interchange/valid_names.h"
#include "engine/messages/display_names.h"

int COLUMNVARIABLE(WORKSPACE& work, const ENGINESTATE& state, int column) {
  const GENERATEDSTATE& gen = state.gen;
  return column < gen.NEXPVARS ? ints(work, state, state.vars.HFIXVARS)[gen.NFIXED + column + 1]
                               : state.vars.NUMVAR + column + 1 - gen.NEXPVARS;
}

int ROWNUMBER(WORKSPACE& work, const ENGINESTATE& state, int constraint) {
  int position = state.gen.NFIXED + constraint - state.gen.NDUMMY + 1 + (state.rows.OBJROW > 0);
  return position <= state.rows.NUMCON ? ints(work, state, state.rows.HROWPERM)[position] : position;
}

GENERATEDNAMES::GENERATEDNAMES(WORKSPACE& work, const ENGINESTATE& state) {
  constexpr int DISPLAYLENGTH = 800, PUNCTUATION = 12; // the latter may stand around a name in an output line
  const size_t longest = std::min(NAMEWIDTH, state.options.LINLEN - PUNCTUATION);
  const GENERATEDSTATE& gen = state.gen;
  std::unordered_set<std::string_view> taken;
  auto add = [&](std::vector<std::string>& names, const std::string& display, const char* kind) {
    std::string name = MAKEVALIDNAME(display);
    if (name.size() > longest || taken.count(name)) name = kind + std::to_string(names.size() + 1);
    while (taken.count(name)) name += '_';
    taken.insert(names.emplace_back(std::move(name)));
  };
  columns.reserve(gen.NVARS);
  for (int j = 0; j < gen.NVARS - gen.NDUMMY; j++)
    add(columns, VARNAME(work, state, COLUMNVARIABLE(work, state, j), DISPLAYLENGTH), "_C");
  rows.reserve(gen.NROWS);
  for (int i = -1; i < gen.NROWS - 1; i++) {
    if (i < 0 ? state.rows.OBJROW == 0 : i < gen.NDUMMY)
      rows.emplace_back();
    else
      add(rows, ROWNAME(work, state, i < 0 ? state.rows.OBJROW : ROWNUMBER(work, state, i), DISPLAYLENGTH),
          "_R");
  }
}
