// Functions of one column, as far as a search for global optima has to know them: their range, what a range
// of values says about the column, and straight lines that lie below or above them.
#pragma once

#include "platform/numerics/interval.h"

namespace persa {

// slope * x + constant
struct STRAIGHT {
  double slope, constant;
};

enum CURVEKIND : char {
  CURVE_POWER, // t^exponent
  CURVE_EXP,
  CURVE_LN,
  CURVE_SIN,
  CURVE_ATAN,
  CURVE_TANH,
  CURVE_ABS,
  CURVE_XLNX, // t ln t
  // The normal distribution and its linear loss. Searches reckon with approximations: all that is said about
  // them leaves room for that.
  CURVE_NORMAL,
  CURVE_LOSS
};

// f( scale * x + shift)
struct CURVE {
  CURVEKIND kind = CURVE_POWER;
  double exponent = 1;
  double scale = 1, shift = 0;

  double value(double x) const;
  double slope(double x) const;
  // Where the function has values.
  INTERVAL domain() const;
  // All values over x. Empty: there are none.
  INTERVAL range(INTERVAL x) const;
  // The part of x, or a little more, where the value can lie in `values`. Empty: nowhere.
  INTERVAL whereIn(INTERVAL values, INTERVAL x) const;
  // Whether it changes over x by no more than what its values may be wrong by.
  bool isBlurred(INTERVAL x) const;
  // Over x: 1 convex, -1 concave, 0 neither.
  int bend(INTERVAL x) const;
  // Over x: 1 rising, -1 falling, 0 neither.
  int direction(INTERVAL x) const;
  // A line that lies nowhere in x above the function (side 1) or below it (side -1), and at the point `at` as
  // close to it as such a line can. Of a column that is whole only whole numbers count. False: there is none.
  [[nodiscard]] bool line(INTERVAL x, double at, int side, bool isWhole, STRAIGHT& found) const;
};

} // namespace persa
