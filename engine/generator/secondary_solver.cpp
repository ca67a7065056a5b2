#include <algorithm>
#include <cmath>

#include "engine/executors/tuple_positions.h"
#include "engine/executors/variable_bounds.h"
#include "engine/generator/root_finder.h"
#include "engine/generator/row_solving.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

constexpr double ROOTTOL = 1e-12f, DISTINCT = 1e-11, SHIFT = 0.01f, SECONDFACTOR = 1.1f, MARGIN = 1e-5;
constexpr int MAXSTEPS = 120;

// Whole numbers as far as an integer variable can go.
double clamp(double x) {
  return std::clamp<double>(x, -HUGECOUNT, HUGECOUNT);
}

class SEARCH {
public:
  SEARCH(WORKSPACE& work, ENGINESTATE& state, int row, int variable, int& domainerrors)
      : work(work), state(state), row(row), variable(variable), domainerrors(domainerrors),
        integer(ints(work, state, state.vars.VARINTFLAG)[variable] == 1) {
    const BOUNDS bounds = VARBOUNDS(work, state, variable);
    lower = bounds.lower;
    upper = bounds.upper;
    if (integer) {
      lower = std::ceil(clamp(lower));
      upper = std::floor(clamp(upper));
    }
  }

  int solve() {
    trace(" IN SECSLV, ROW, VAR, DTEMP:", value());
    double start = value();
    int result = lower > upper ? 1 : findRoot(start) ? checkRoot() : 1;
    // The probes around the root have moved the variable.
    if (lower <= upper) value() = root.x;
    reals(work, state, state.solution.ROWSLACKVAL)[row] = root.f;
    trace(" EXIT SECSLV, NOSOLN, X, F(X):", result, root.x, root.f);
    return result;
  }

private:
  double& value() { return reals(work, state, state.vars.VARVALUE)[variable]; }
  bool inside(double x) const { return lower <= x && x <= upper; }

  bool evaluate(double x, double& f) {
    value() = x;
    f = 0;
    int status = EVALSTOREDCODE(work, state, row, f);
    if (status == MSG_ARITHMETIC) domainerrors++;
    return status == 0;
  }

  bool isRoot(double x, double f) {
    root = {x, f, 0, 0};
    return std::fabs(f) <= ROOTTOL;
  }

  bool findRoot(double start) {
    ROOTFINDER finder;
    ROOTFINDER::POINT &first = finder.newest, &second = finder.reference;
    first.x = std::min(std::max(integer ? std::round(clamp(start)) : start, lower), upper);
    if (evaluate(first.x, first.f)) {
      if (isRoot(first.x, first.f)) return true;
      first.sign = first.f >= 0 ? 1 : -1;
    }

    // A variable that stands alone on one side is what the rest of the row makes at 0.
    double atZero, f;
    if (evaluate(0, atZero)) {
      double guess = -atZero;
      if (std::fabs(guess - first.x) <= DISTINCT) guess += SHIFT;
      if (evaluate(guess, f) && inside(guess) && isRoot(guess, f)) return true;
    }

    second.x = SECONDFACTOR * first.x + SHIFT;
    if (std::fabs(second.x - first.x) <= DISTINCT) second.x = first.x + SHIFT;
    if (evaluate(second.x, second.f) && inside(second.x))
      second.sign = second.f >= 0 ? 1 : -1;
    else
      second.g = second.f;

    double nearest = NAN;
    for (int step = 1; step <= MAXSTEPS; step++) {
      bool found = finder.step();
      bool computed = evaluate(first.x, first.f);
      first.sign = 0;
      if (!computed)
        first.g = first.x - 1;
      else if (first.x < lower - state.options.FLFTOL)
        first.g = std::min(lower + MARGIN / step, upper) - first.x;
      else if (first.x > upper + state.options.FLFTOL)
        first.g = first.x - std::max(upper - MARGIN / step, lower);
      else {
        first.g = 0;
        first.sign = first.f >= 0 ? 1 : -1;
      }
      root = first;
      trace(" AFTER ROOTER, I, X, F( X), ISFZ:", step, first.x, first.f, found ? 0 : 1);
      // Rounding can keep the row from ever being 0: the search then comes back to the point nearest to it.
      found |= first.sign != 0 && std::fabs(first.f) <= ROOTTOL && first.x == nearest;
      if (found) return true;
      if (first.sign != 0 && std::fabs(first.f) <= ROOTTOL) nearest = first.x;
    }
    return takeAround(start); // behind a pole, or where the row is flat
  }

  // A whole number that solves the row as well as the root next to it is meant, and compares as equal.
  void preferWhole() {
    double whole = std::round(root.x), f;
    if (whole != root.x && std::fabs(whole - root.x) <= ROOTTOL * std::fabs(whole) && evaluate(whole, f) &&
        std::fabs(f) <= std::fabs(root.f))
      root = {whole, f, 0, 0};
  }

  // A root that fits the variable: 0, or -1 when there is another one.
  int checkRoot() {
    preferWhole();
    if (integer && std::fabs(std::round(clamp(root.x)) - root.x) > ROOTTOL && !takeAround(root.x)) return 1;
    double step = integer ? 1.0 : 0.1;
    double probes[] = {1.1 * root.x, root.x / 1.1, root.x + step, root.x - step};
    bool ratios = !integer && std::fabs(root.x) > ROOTTOL;
    ROOTFINDER::POINT other;
    for (int i = ratios ? 0 : 2; i < 4; i++) {
      double x = std::max(lower, std::min(probes[i], upper)), f;
      if (std::fabs(x - root.x) > ROOTTOL && evaluate(x, f))
        return std::fabs(f) <= ROOTTOL || (!isStraight(x, f) && findAround(root.x, other)) ? -1 : 0;
    }
    return 0;
  }

  // Whether the row runs in a straight line through the root, the given point and one far away on either
  // side.
  bool isStraight(double x, double f) {
    constexpr double FAR = 97.3;
    return std::ranges::all_of(std::initializer_list<double>{-FAR, FAR}, [&](double far) {
      double found, expected = root.f + far * (f - root.f);
      return evaluate(root.x + far * (x - root.x), found) &&
             std::fabs(found - expected) <= 1e-6 * std::fabs(expected);
    });
  }

  // Looks ever farther away on both sides of a point for a root that the variable may take.
  bool findAround(double center, ROOTFINDER::POINT& found) {
    const double size = std::max(1.0, std::fabs(center));
    for (double side : {1.0, -1.0}) {
      ROOTFINDER::POINT last{center, 0, 0, 0}; // without a sign: none
      bool atBound = false;
      for (double reach = integer ? 1 : 1e-3 * size; !atBound && reach < 1e6 * size; reach *= 1.25) {
        found = {center + side * (integer ? std::round(reach) : reach), 0, 0, 0};
        atBound = !inside(found.x);
        found.x = std::max(lower, std::min(found.x, upper));
        if (std::fabs(found.x - center) <= ROOTTOL || found.x == last.x) continue;
        if (evaluate(found.x, found.f)) {
          if (std::fabs(found.f) <= ROOTTOL) return true;
          found.sign = found.f >= 0 ? 1 : -1;
        }
        std::swap(found, last);
        if (found.sign * last.sign < 0 && narrow(found, last)) return true;
      }
    }
    return false;
  }

  bool takeAround(double center) {
    ROOTFINDER::POINT found;
    if (!findAround(std::max(lower, std::min(integer ? std::round(clamp(center)) : center, upper)), found))
      return false;
    root = found;
    return true;
  }

  // Makes the first of two points with different signs the root between them. False: there is a jump or a
  // pole instead.
  bool narrow(ROOTFINDER::POINT& found, ROOTFINDER::POINT end) {
    ROOTFINDER::POINT begin = found;
    const double small = std::max(ROOTTOL, 1e-9 * std::min(std::fabs(begin.f), std::fabs(end.f)));
    for (;;) {
      ROOTFINDER::POINT middle;
      middle.x = begin.x + (end.x - begin.x) / 2;
      if (integer) middle.x = std::round(middle.x);
      if (middle.x == begin.x || middle.x == end.x) break;
      if (!evaluate(middle.x, middle.f)) return false;
      if (std::fabs(middle.f) < std::fabs(found.f)) found = middle;
      if (middle.f == 0) break;
      ((middle.f < 0) == (begin.f < 0) ? begin : end) = middle;
    }
    return std::fabs(found.f) <= (integer ? ROOTTOL : small);
  }

  template <class... VALUES>
  void trace(const char* text, VALUES... values) {
    if (state.io.TRACELEVEL < 3) return;
    WRITELINE(state, state.io.DIVERTFILE,
              RUNTOGETHER(text, "   ", ROWNAME(work, state, row, 60), "   ",
                          VARNAME(work, state, variable, 60), values...));
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  const int row, variable;
  int& domainerrors;
  const bool integer;
  double lower, upper;
  ROOTFINDER::POINT root;
};

} // namespace

int SECSLV(WORKSPACE& work, ENGINESTATE& state, int row, int variable, int& domainerrors) {
  domainerrors = 0;
  return SEARCH(work, state, row, variable, domainerrors).solve();
}
