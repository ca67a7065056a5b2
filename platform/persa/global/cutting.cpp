#include "platform/persa/global/cutting.h"

#include "platform/persa/model/like_terms.h"
#include "platform/persa/model/shortcuts.h"

namespace persa {

namespace {

// At two corners ( p, q) of a box side * ( x - p) * ( y - q) >= 0 everywhere in it: a plane on one side of
// the product x * y, in which side * the product is at least `height` at a given point.
struct PLANE {
  double p = 0, q = 0, height = -ENDLESS; // there may be none
};

PLANE closestPlane(INTERVAL a, INTERVAL b, int side, double x, double y) {
  PLANE closest;
  for (bool isFirst : {true, false}) {
    const double p = isFirst ? a.low : a.high, q = isFirst == (side > 0) ? b.low : b.high;
    const double height = side * (q * x + p * y - p * q);
    if (std::isfinite(p) && std::isfinite(q) && height > closest.height) closest = {p, q, height};
  }
  return closest;
}

class CUTTER {
public:
  CUTTER(const SIMPLEPROBLEM& simple, const BOUNDS& box, const std::vector<double>& at, double least,
         double worth, RELAXATION& relaxation)
      : simple(simple), box(box), at(at), least(least), worth(worth), relaxation(relaxation) {
    if (!(worth > 0) || relaxation.reducedCost.empty()) return;
    price.resize(simple.terms.size());
    for (size_t i = 0; i < price.size(); ++i)
      price[i] = std::abs(relaxation.reducedCost[simple.terms[i].result]);
    for (size_t i = 0; i < relaxation.cutDual.size(); ++i)
      if (relaxation.cuts[i].term >= 0) price[relaxation.cuts[i].term] += std::abs(relaxation.cutDual[i]);
  }

  int run() {
    const size_t before = relaxation.cuts.size();
    for (size_t i = 0; i < simple.terms.size(); ++i) {
      const TERM& term = simple.terms[i];
      for (int side : {1, -1}) {
        if (!term.isSimple() || !simple.isNeeded(term.result, side)) continue;
        if (term.kind == TERM_CURVE)
          cutCurve(int(i), side);
        else if (term.kind == TERM_PRODUCT)
          cutProduct(int(i), side, term.result, term.a, term.b);
        else
          cutQuotient(int(i), side);
      }
    }
    for (const CONVEXPART& part : simple.parts)
      if (part.isNeeded) cutPart(part);
    return int(relaxation.cuts.size() - before);
  }

private:
  // By how much the point misses a cut.
  double missOf(const CUT& cut) const {
    double miss = cut.low;
    for (auto [column, value] : cut.sum) miss -= value * at[column];
    return miss;
  }
  void take(CUT cut) {
    double size = 1;
    for (auto [column, value] : cut.sum) size = std::max(size, std::abs(value));
    if (!std::isfinite(least) || missOf(cut) > least * size) relaxation.add(std::move(cut));
  }

  // How far a 0/1 column is on.
  double shareOf(int by) const {
    constexpr double LEAST = 1e-3;
    return by < 0 ? 1 : std::clamp(at[by], LEAST, 1.0);
  }
  // The 0/1 column that switches off all columns of a form, or -1.
  int switchOf(const std::vector<FORMENTRY>& form) const {
    const int by = simple.switches[form[0].first];
    auto isSame = [&](const FORMENTRY& entry) {
      return simple.switches[entry.first] == by && simple.switches[entry.second] == by;
    };
    return std::ranges::all_of(form, isSame) ? by : -1;
  }

  // Lets a cut that touches where a 0/1 column is on go through the function's value at 0 where it is off.
  static void follow(CUT& cut, int by, double off) {
    if (by < 0) return;
    cut.sum.push_back({by, off - cut.low});
    cut.low = off;
  }

  void cutCurve(int number, int side) {
    const TERM& term = simple.terms[number];
    const INTERVAL range = box.of(term.a);
    const bool isTangent = side * term.curve.bend(range) > 0;
    const double off = term.curve.value(0);
    const int by = isTangent && range.low <= 0 && std::isfinite(off) ? simple.switches[term.a] : -1;
    const bool isWhole = isTaken(SHORTCUT::WHOLELINES) && simple.isInteger[term.a];
    CUT cut;
    auto touch = [&](double point) {
      STRAIGHT line;
      if (!term.curve.line(range, std::clamp(point, range.low, range.high), side, isWhole, line))
        return false;
      cut = {{{term.result, double(side)}, {term.a, -side * line.slope}}, side * line.constant, number};
      follow(cut, by, side * off);
      return true;
    };
    const double point = at[term.a] / shareOf(by);
    if (!touch(point)) return;
    // Far out a tangent is too steep to be of use: one closer to 0 says something, at least.
    for (double share = 0.1; isTangent && share > 1e-9 && !RELAXATION::isUsable(cut); share /= 10)
      if (!touch(share * point)) return;
    if (!price.empty() && isTangent && !(missOf(cut) * price[number] > worth)) return;
    take(std::move(cut));
  }

  // whole = a * b: of the two planes on each side the one that is closer at the point.
  void cutProduct(int number, int side, int whole, int a, int b) {
    const INTERVAL x = box.of(a), y = box.of(b);
    if (a != b && (x.low == x.high || y.low == y.high)) { // a multiple of the other factor
      const int other = x.low == x.high ? b : a;
      return take({{{whole, double(side)}, {other, -side * (other == b ? x.low : y.low)}}, 0, number});
    }
    const auto [p, q, height] = closestPlane(x, y, side, at[a], at[b]);
    if (height == -ENDLESS) return;
    const double low = -side * p * q - ROUNDINGERROR * std::abs(p * q);
    CUT cut{{{whole, double(side)}, {a, -side * q}, {b, -side * p}}, low, number};
    if (a == b) merge(cut);
    take(std::move(cut));
  }

  // result = a / b, that is a = result * b. Which side of `a` holds the result depends on the sign of b.
  void cutQuotient(int number, int side) {
    const TERM& term = simple.terms[number];
    if (const int sign = box.of(term.b).sign(); sign != 0)
      cutProduct(number, -side * sign, term.a, term.result, term.b);
  }

  // The value of side * part where the columns are as `x` tells, and its slopes there.
  template <class X>
  static double touch(const CONVEXPART& part, X x, std::vector<MATRIX::ENTRY>& slopes) {
    constexpr double TINYNORM = 1e-150; // next to it any slope up to 1 will do
    double value = 0;
    if (part.kind == CONVEXPART::PART_QUADRATIC) {
      for (const auto& [factor, first, second] : part.form) {
        const double f = part.side * factor;
        value += f * x(first) * x(second);
        slopes.push_back({first, f * x(second)});
        slopes.push_back({second, f * x(first)});
      }
      return value;
    }
    if (part.kind == CONVEXPART::PART_POWERS) {
      value = part.side;
      for (const FORMENTRY& entry : part.form) value *= std::pow(x(entry.first), entry.factor);
      for (const FORMENTRY& entry : part.form)
        slopes.push_back({entry.first, value * entry.factor / x(entry.first)});
      return value;
    }
    std::vector<double> of;
    for (size_t i = 0; i < part.form.size(); ++i)
      of.push_back(part.form[i].factor * x(part.form[i].first) + part.shift[i]);
    auto slope = [&](size_t i, double by) {
      slopes.push_back({part.form[i].first, by * part.form[i].factor});
    };
    if (part.kind == CONVEXPART::PART_ENTROPY) {
      const double ratio = of[0] / of[1];
      slope(0, std::log(ratio) + 1);
      slope(1, -ratio);
      return of[0] * std::log(ratio);
    }
    if (part.kind == CONVEXPART::PART_NORM) {
      for (double a : of) value = std::hypot(value, a);
      for (size_t i = 0; i < of.size(); ++i) slope(i, of[i] / std::max(value, TINYNORM));
      return value;
    }
    const double most = std::ranges::max(of); // next to its power, none can be too large
    for (double a : of) value += std::exp(a - most);
    value = most + std::log(value);
    for (size_t i = 0; i < of.size(); ++i) slope(i, std::exp(of[i] - value));
    return value;
  }

  // The plane that touches a part at the point, or next to the edge where slopes may have no end.
  void cutPart(const CONVEXPART& part) {
    const int by = part.kind == CONVEXPART::PART_QUADRATIC ? switchOf(part.form) : -1;
    const double on = shareOf(by);
    const double aside = part.kind == CONVEXPART::PART_POWERS    ? 1e-3
                         : part.kind == CONVEXPART::PART_ENTROPY ? 1e-9
                                                                 : 0;
    auto x = [&](int column) {
      const INTERVAL range = box.of(column);
      const double least = aside * std::min(1.0, range.width());
      return std::clamp(at[column] / on, range.low + least, range.high - least);
    };
    CUT cut;
    cut.low = touch(part, x, cut.sum);
    double size = std::abs(cut.low);
    for (auto& [column, slope] : cut.sum) {
      cut.low -= slope * x(column);
      size += std::abs(slope * x(column));
      slope = -slope;
    }
    cut.low -= ROUNDINGERROR * size;
    for (auto [column, factor] : part.sum) cut.sum.push_back({column, part.side * factor});
    follow(cut, by, 0);
    merge(cut);
    take(std::move(cut));
  }

  // A column may stand in several entries of a form.
  static void merge(CUT& cut) { addUpAlike(cut.sum, &MATRIX::ENTRY::index, &MATRIX::ENTRY::value); }

  const SIMPLEPROBLEM& simple;
  const BOUNDS& box;
  const std::vector<double>& at;
  const double least, worth;
  RELAXATION& relaxation;
  std::vector<double> price; // by term, of a unit of its result; empty: all cuts are worth it
};

} // namespace

int addCuts(const SIMPLEPROBLEM& simple, const BOUNDS& box, const std::vector<double>& at, double least,
            double worth, RELAXATION& relaxation) {
  return CUTTER(simple, box, at, least, worth, relaxation).run();
}

double gapOf(const SIMPLEPROBLEM& simple, const TERM& term, INTERVAL a, INTERVAL b,
             const std::vector<double>& at) {
  constexpr double MOST = 1e10;
  auto productGap = [](INTERVAL a, INTERVAL b, int side, double x, double y) {
    return a.low == a.high || b.low == b.high ? 0 : side * x * y - closestPlane(a, b, side, x, y).height;
  };
  double sum = 0;
  for (int side : {1, -1}) {
    if (!simple.isNeeded(term.result, side)) continue;
    double gap = 0;
    if (term.kind == TERM_PRODUCT) {
      gap = productGap(a, b, side, at[term.a], at[term.b]);
    } else if (term.kind == TERM_QUOTIENT) {
      const INTERVAL result = a / b; // in units of the dividend, which are those of its cuts
      const int sign = b.sign();
      gap = sign ? productGap(result, b, -side * sign, at[term.a] / at[term.b], at[term.b]) : MOST;
    } else if (side * term.curve.bend(a) <= 0) {
      STRAIGHT line;
      const double x = at[term.a];
      gap = term.curve.line(a, x, side, false, line)
                ? side * (term.curve.value(x) - line.slope * x - line.constant)
                : MOST;
    }
    sum += std::isnan(gap) ? MOST : std::clamp(gap, 0.0, MOST);
  }
  return sum;
}

} // namespace persa
