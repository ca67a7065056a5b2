/*
 * Lists what each column or row of the generated model is called, in the order that COLUMNORDER or
 * ROWORDER gives, with the blanks taken out.
 */
#include "engine/interchange/matrix_names.h"

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"

std::vector<std::string> GETNOPT(const ENGINESTATE& state, bool columns) {
  std::vector<std::string> names;
  auto add = [&](std::string name) {
    std::erase(name, ' ');
    names.push_back(std::move(name));
  };
  const int longest = state.options.LINLEN;
  if (columns) {
    const COLUMNORDER order(state);
    for (int j = 0; j < state.gen.NVARS - state.gen.NDUMMY; ++j)
      add(VARNAME(state, order.variable(j), longest));
  } else {
    const ROWORDER order(state);
    // The objective goes in ahead of the loop, so constraint names begin at the second place.
    add(ROWNAME(state, order.row(OBJECTIVE), longest));
    for (int i = order.begin(); i < order.end(); ++i) add(ROWNAME(state, order.row(i), longest));
  }
  return names;
}
