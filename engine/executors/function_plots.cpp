// Plots of functions that the model defines by a PROCEDURE.
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/chart_order.h"
#include "engine/executors/charts.h"
#include "engine/executors/held_variable.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/text_formats.h"
#include "engine/messages/numbers.h"

namespace {

struct RANGE {
  int variable;
  double low, high;
};

// Runs the procedure over the grid; the x, y and z values of its points are added to `points`.
int PLOTGRID(WORKSPACE& work, ENGINESTATE& state, bool solid, int procedure, RANGE x, RANGE y, int result,
             std::vector<double> points[3]) {
  const int across = solid ? 50 : 1000, up = solid ? 50 : 1;
  const double stepx = (x.high - x.low) / (across - 1), stepy = solid ? (y.high - y.low) / (up - 1) : 0;
  HELDVARIABLE xheld(work, state, x.variable), yheld(work, state, solid ? y.variable : x.variable),
      resultheld(work, state, result);
  for (int j = 0; j < up; j++)
    for (int i = 0; i < across; i++) {
      const double valuex = x.low + i * stepx, valuey = y.low + j * stepy;
      if (solid) yheld.put(valuey);
      xheld.put(valuex);
      if (int status = XECUTESECTION(work, state, procedure)) return status;
      points[0].push_back(valuex);
      if (solid) points[1].push_back(valuey);
      points[2].push_back(reals(work, state, state.vars.VARVALUE)[result]);
    }
  return 0;
}

} // namespace

bool ISPLOT(int opcode) {
  return opcode == OP_CHARTPCURVE || opcode == OP_CHARTPCONTOU || opcode == OP_CHARTPSURFAC;
}

int PLOTFUNCTION(WORKSPACE& work, ENGINESTATE& state, int opcode,
                 const std::vector<CHARTARGUMENT>& arguments) {
  const bool solid = opcode != OP_CHARTPCURVE;
  const std::size_t titles = solid ? 4 : 3, count = arguments.size();
  if (solid ? count != 13 : count < 9 || (count - 7) % 2 != 0) return MSG_CHARTARGUMENT;
  CHARTORDER order;
  order.word = opcode == OP_CHARTPCURVE ? "CURVE" : opcode == OP_CHARTPCONTOU ? "CONTOUR" : "SURFACE";

  auto isText = [&](std::size_t i) {
    return arguments[i].tag == TAG_TEXT || arguments[i].tag == TAG_OMITTED;
  };
  auto isNumber = [&](std::size_t i) {
    return arguments[i].tag == TAG_NUMBER || arguments[i].tag == TAG_VAR;
  };
  auto isVariable = [&](std::size_t i) { return arguments[i].tag == TAG_VAR; };
  std::string* axes[] = {&order.xtitle, &order.ytitle, &order.ztitle};
  const char* defaults[] = {"X", "Y", "Z"};
  for (std::size_t i = 0; i < titles; i++)
    if (!isText(i)) return MSG_CHARTARGUMENT;
  if (arguments[0].tag == TAG_TEXT) order.title = ISNONE(arguments[0].text) ? "" : arguments[0].text;
  for (std::size_t i = 1; i < titles; i++)
    *axes[i - 1] = arguments[i].tag == TAG_TEXT ? arguments[i].text : defaults[i - 1];

  std::size_t next = titles + 4;
  if (arguments[titles].tag != TAG_PROC || !isVariable(titles + 1) || !isNumber(titles + 2) ||
      !isNumber(titles + 3))
    return MSG_CHARTARGUMENT;
  const RANGE x = {arguments[titles + 1].number, arguments[titles + 2].value, arguments[titles + 3].value};
  RANGE y = {};
  if (solid) {
    if (!isVariable(next) || !isNumber(next + 1) || !isNumber(next + 2)) return MSG_CHARTARGUMENT;
    y = {arguments[next].number, arguments[next + 1].value, arguments[next + 2].value};
    next += 3;
  }
  for (std::size_t i = next; i < count; i += 2)
    if (!isText(i) || !isVariable(i + 1)) return MSG_CHARTARGUMENT;

  for (; next < count; next += 2) {
    std::vector<double> points[3];
    if (int status =
            PLOTGRID(work, state, solid, arguments[titles].number, x, y, arguments[next + 1].number, points))
      return status;
    for (const std::vector<double>& values : points)
      if (!values.empty()) order.add(values);
    order.boundaries.push_back(order.boundaries.back() + (solid ? 3 : 2));
    order.legends.push_back(arguments[next].text);
  }
  return SHOWCHART(order) ? 0 : int{MSG_CHARTFAILED};
}
