/*
 * Builds the names once, in the constructor, by walking the library's columns and rows in order
 * and looking up the engine's name for each.
 */
#include "engine/interchange/generated_names.h"

#include <algorithm>
#include <unordered_set>

#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/interchange/valid_names.h"
#include "engine/messages/display_names.h"

GENERATEDNAMES::GENERATEDNAMES(WORKSPACE& work, const ENGINESTATE& state) {
  constexpr int DISPLAYLENGTH = 800, PUNCTUATION = 12; // the latter may stand around a name in an output line
  const size_t longest = std::min(NAMEWIDTH, state.options.LINLEN - PUNCTUATION);
  const GENERATEDSTATE& gen = state.gen;
  // Holds views of the strings in columns and rows, so both vectors must reserve their full size
  // first: a reallocation would move short names and leave the views dangling.
  std::unordered_set<std::string_view> taken;
  auto add = [&](std::vector<std::string>& names, const std::string& display, const char* kind) {
    std::string name = MAKEVALIDNAME(display);
    // The number is the place in the list, from 1: a third column whose name is taken becomes _C3,
    // or _C3_ if that is taken too.
    if (name.size() > longest || taken.count(name)) name = kind + std::to_string(names.size() + 1);
    while (taken.count(name)) name += '_';
    taken.insert(names.emplace_back(std::move(name)));
  };
  const COLUMNORDER columnorder(work, state);
  const ROWORDER roworder(work, state);
  columns.reserve(gen.NVARS);
  for (int j = 0; j < gen.NVARS - gen.NDUMMY; j++)
    add(columns, VARNAME(work, state, columnorder.variable(j), DISPLAYLENGTH), "_C");
  rows.reserve(gen.NROWS);
  for (int i = OBJECTIVE; i < gen.NROWS - 1; i++) {
    // A place without an engine row still gets an empty name, which keeps rows[i + 1] right for
    // the constraints after it.
    if (int row = roworder.row(i); row != 0)
      add(rows, ROWNAME(work, state, row, DISPLAYLENGTH), "_R");
    else
      rows.emplace_back();
  }
}
