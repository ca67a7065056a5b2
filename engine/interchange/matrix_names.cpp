#include "engine/interchange/matrix_names.h"

#include <algorithm>

#include "engine/interchange/generated_names.h"
#include "engine/messages/display_names.h"

std::vector<std::string> GETNOPT(WORKSPACE& work, const ENGINESTATE& state, bool columns) {
  const GENERATEDSTATE& gen = state.gen;
  std::vector<std::string> names;
  auto add = [&](std::string name) {
    std::erase(name, ' ');
    names.push_back(std::move(name));
  };
  if (columns) {
    for (int j = 0; j < gen.NVARS - gen.NDUMMY; j++)
      add(VARNAME(work, state, COLUMNVARIABLE(work, state, j), state.options.LINLEN));
    return names;
  }
  add(ROWNAME(work, state, state.rows.OBJROW, state.options.LINLEN));
  for (int i = gen.NDUMMY; i < gen.NROWS - 1 - state.vars.NPOSD - gen.NPOSDROWS; i++)
    add(ROWNAME(work, state, ROWNUMBER(work, state, i), state.options.LINLEN));
  return names;
}
