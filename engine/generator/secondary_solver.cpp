#include <algorithm>
#include <cmath>

#include "engine/core/option_state.h"
#include "engine/executors/tuple_positions.h"
#include "engine/generator/row_solving.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"
#include "platform/numerics/interval.h"

namespace {
using persa::halfway;

constexpr double ROUNDING = 1e-12; // what computing a value may change it by, beside its size

class SEARCH {
public:
  SEARCH(ENGINESTATE& state, int row, int variable)
      : state(state), row(row), variable(variable), bounds(VARBOUNDS(state, variable)), start(value()) {}

  ROOT solve() {
    const ROOT result = search();
    value() = result == ROOT::FOUND ? root.x : start;
    if (result == ROOT::FOUND) reals(state, state.solution.ROWSLACKVAL)[row] = root.f;
    if (state.io.TRACELEVEL >= 3)
      WRITELINE(state, state.io.DIVERTFILE,
                RUNTOGETHER(" EXIT SECSLV, ROW, VAR, NOSOLN, X, F(X):   ", ROWNAME(state, row, 60), "   ",
                            VARNAME(state, variable, 60), int(result), root.x, root.f));
    return result;
  }

private:
  struct POINT {
    double x = 0, f = 0;
  };

  double& value() { return reals(state, state.vars.VARPOINT)[variable]; }
  double inside(double x) const { return std::clamp(x, bounds.lower, bounds.upper); }

  [[nodiscard]] bool evaluate(double x, double& f) {
    value() = x;
    const bool done = EVALSTOREDCODE(state, row, f);
    if (!done) f = INFINITY;
    return done;
  }

  ROOT search() {
    const auto [slope, steep] = SYMXEC(state, row, bounds);
    const bool straight = slope.low == slope.high && std::isfinite(slope.low);
    // With the global solver or several starts only a linear substitution leaves the model as it was.
    const bool onlystraight =
        state.options.SUBOUT == 3 ||
        (state.options.SUBOUT == 2 && (state.options.GLOBAL >= 1 || state.options.MULTIS >= 2));
    if (!(slope.low >= 0 || slope.high <= 0) || (straight ? slope.low == 0 : onlystraight)) return ROOT::OPEN;
    if (!findValue()) return straight ? ROOT::UNDEFINED : ROOT::OPEN;
    const bool found = straight ? followLine(slope.low) : cross(slope.low >= 0);
    if (!found && std::fabs(root.f) > state.options.FLFTOL) {
      value() = root.x;
      const bool isUnsure = HOLDSNEARBY(state, row, variable) || (!straight && losesDigits(slope.low >= 0));
      return isUnsure ? ROOT::OPEN : ROOT::NONE;
    }
    if (!straight && ((!found && std::fabs(root.f) > ROUNDING) || isFlat(steep))) return ROOT::OPEN;
    return ints(state, state.vars.VARINTFLAG)[variable] == 1 ? takeWhole() : preferWhole();
  }

  // Any point where the row has a value.
  [[nodiscard]] bool findValue() {
    for (double x : {inside(0), inside(start), bounds.lower, bounds.upper})
      if (evaluate(root.x = x, root.f)) return true;
    return false;
  }

  // A variable that stands alone on one side gets just what the rest comes to.
  [[nodiscard]] bool followLine(double slope) {
    for (int step = 0; step < 3 && root.f != 0; ++step) {
      const double wanted = root.x - root.f / slope;
      POINT next{inside(wanted)};
      const bool better = evaluate(next.x, next.f) && std::fabs(next.f) < std::fabs(root.f);
      if (better) root = next;
      if (next.x != wanted) return false; // the bound may do
      if (!better) return std::isfinite(next.f);
    }
    return true;
  }

  // Halves the numbers between the bounds, as they are stored, until two neighbours stand on either side of
  // 0: some sixty steps from anywhere. What has no value lies on one side of what has.
  [[nodiscard]] bool cross(bool rising) {
    const double known = root.x;
    bool sides[2] = {root.f >= 0, root.f < 0};
    auto isBefore = [&](double x) {
      double f;
      if (!evaluate(x, f)) return x < known;
      if (std::fabs(f) < std::fabs(root.f)) root = {x, f};
      sides[f < 0] = true;
      return (f < 0) == rising;
    };
    double low = bounds.lower, high = bounds.upper;
    isBefore(low);
    isBefore(high);
    for (double x = halfway(low, high); x != low && x != high; x = halfway(low, high))
      (isBefore(x) ? low : high) = x;
    return sides[0] && sides[1];
  }

  // Whether the row doesn't seem to go on rising, or falling, to a bound that is far out: what is left there
  // of its digits tells nothing about roots.
  bool losesDigits(bool rising) {
    constexpr double FAR = 1e12, STEP = 1e3;
    for (double bound : {bounds.lower, bounds.upper}) {
      double end, f;
      if (std::fabs(bound) < FAR || !evaluate(bound, end)) continue;
      for (double size = 1; size < std::fabs(bound); size *= STEP)
        if (evaluate(inside(std::copysign(size, bound)), f) && ((bound > 0) == rising ? f > end : f < end))
          return true;
    }
    return false;
  }

  // Whether the row holds beside the root as well, as far as can be computed: @TANH( X) = 1. If not, it holds
  // nowhere else, as its value only rises or only falls.
  bool isFlat(bool steep) {
    const double step = (steep ? 1e-2 : 1e-6) * std::max(1.0, std::fabs(root.x));
    double f;
    for (double x : {inside(root.x - step), inside(root.x + step)})
      if (x != root.x && evaluate(x, f) && std::fabs(f) <= ROUNDING) return true;
    return false;
  }

  // A whole number that solves the row as well as the root next to it is meant, and compares as equal.
  ROOT preferWhole() {
    const double whole = std::round(root.x);
    double f;
    if (whole != root.x && std::fabs(whole - root.x) <= ROUNDING * std::fabs(whole) &&
        whole == inside(whole) && evaluate(whole, f) && std::fabs(f) <= std::fabs(root.f))
      root = {whole, f};
    return ROOT::FOUND;
  }

  ROOT takeWhole() {
    const double whole = std::round(root.x), size = std::max(1.0, std::fabs(whole));
    if (std::fabs(whole - root.x) > std::max(state.options.ABSINT, ROUNDING * size)) return ROOT::NONE;
    double f;
    if (whole != inside(whole) || !evaluate(whole, f) || std::fabs(f) > state.options.FLFTOL * size)
      return ROOT::OPEN;
    root = {whole, f};
    return ROOT::FOUND;
  }

  ENGINESTATE& state;
  const int row, variable;
  const BOUNDS bounds;
  const double start;
  POINT root; // or what comes nearest to it
};

} // namespace

ROOT SECSLV(ENGINESTATE& state, int row, int variable) {
  return SEARCH(state, row, variable).solve();
}

bool HOLDSNEARBY(ENGINESTATE& state, int row, int variable) {
  constexpr double LASTDIGITS = 1e-9;
  auto value = [&]() -> double& { return reals(state, state.vars.VARPOINT)[variable]; };
  const double x = value(), step = LASTDIGITS * std::max(1.0, std::fabs(x));
  double here, f;
  if (!EVALSTOREDCODE(state, row, here)) return false;
  bool holds = false;
  for (double near : {x - step, x + step}) {
    value() = near;
    holds |= EVALSTOREDCODE(state, row, f) && (f < 0) != (here < 0);
  }
  value() = x;
  return holds;
}
