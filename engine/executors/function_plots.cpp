// Plots of functions that the model defines by a PROCEDURE.
#include "engine/core/solution_values.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/chart_order.h"
#include "engine/executors/charts.h"
#include "engine/executors/held_variables.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/text_formats.h"
#include "engine/messages/numbers.h"

namespace {

// One variable and the interval it runs over, both ends included. For a curve the y range stays
// all zeros and its variable is never put.
struct RANGE {
  int variable;
  double low, high;
};

// Runs the procedure over the grid; `points` gets the x values, the y values and those of each result.
FAILURE PLOTGRID(ENGINESTATE& state, bool solid, int procedure, RANGE x, RANGE y,
                 const std::vector<int>& results, std::vector<std::vector<double>>& points) {
  // A curve is one row of 1000 points, a solid plot a grid of 50 by 50. Dividing by one less than
  // the count puts the last point on the upper limit: 50 points from 0 to 98 have step 2. The
  // single row of a curve would divide by 0, so its y step is set to 0.
  const int across = solid ? 50 : 1000, up = solid ? 50 : 1;
  const double stepx = (x.high - x.low) / (across - 1), stepy = solid ? (y.high - y.low) / (up - 1) : 0;
  HELDVARIABLES held(state);
  points.resize(results.size() + 2);
  for (int j = 0; j < up; ++j)
    for (int i = 0; i < across; ++i) {
      points[0].push_back(x.low + i * stepx);
      points[1].push_back(y.low + j * stepy);
      // Both variables are put again at each point, y too although it changes only by row, since
      // the procedure may have overwritten them.
      if (solid) held.put(y.variable, points[1].back());
      held.put(x.variable, points[0].back());
      if (int status = XECUTESECTION(state, procedure)) return status;
      for (std::size_t k = 0; k < results.size(); ++k) points[k + 2].push_back(READVALUE(state, results[k]));
    }
  return 0;
}

} // namespace

bool ISPLOT(int opcode) {
  return opcode == OP_CHARTPCURVE || opcode == OP_CHARTPCONTOU || opcode == OP_CHARTPSURFAC;
}

bool ISPLOTLIMIT(int opcode, int argument) {
  // Counted from the procedure: 0 is the procedure, 1 is x, 2 and 3 are its limits; a solid plot
  // adds y at 4 and its limits at 5 and 6. In a curve, argument 5 gives 2.
  const int behind = argument - (opcode == OP_CHARTPCURVE ? 3 : 4); // the titles
  return behind == 2 || behind == 3 || (opcode != OP_CHARTPCURVE && (behind == 5 || behind == 6));
}

FAILURE PLOTFUNCTION(ENGINESTATE& state, int opcode, const std::vector<CHARTARGUMENT>& arguments) {
  const bool solid = opcode != OP_CHARTPCURVE;
  const std::size_t titles = solid ? 4 : 3, count = arguments.size();
  // A curve takes 3 titles, 4 arguments for procedure and x, and one or more pairs of legend and
  // result: 9, 11, 13 and so on. A solid plot has one title and a y range more, and exactly one
  // pair, hence 13.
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
  for (std::size_t i = 0; i < titles; ++i)
    if (!isText(i)) return MSG_CHARTARGUMENT;
  if (arguments[0].tag == TAG_TEXT) order.title = ISNONE(arguments[0].text) ? "" : arguments[0].text;
  for (std::size_t i = 1; i < titles; ++i)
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

  std::vector<int> results;
  for (std::size_t i = next; i < count; i += 2) {
    results.push_back(arguments[i + 1].number);
    order.legends.push_back(arguments[i].text);
  }
  std::vector<std::vector<double>> points;
  if (int status = PLOTGRID(state, solid, arguments[titles].number, x, y, results, points)) return status;
  // Columns 0 and 1 hold x and y, so results start at 2. Each result becomes a series with its own
  // copy of the coordinates, and its boundary lies 2 or 3 columns after the last one.
  for (std::size_t k = 2; k < points.size(); ++k) {
    order.add(points[0]);
    if (solid) order.add(points[1]);
    order.add(points[k]);
    order.boundaries.push_back(order.boundaries.back() + (solid ? 3 : 2));
  }
  return SHOWCHART(order) ? 0 : int{MSG_CHARTFAILED};
}
