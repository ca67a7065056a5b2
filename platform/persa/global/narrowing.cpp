#include "platform/persa/global/narrowing.h"

#include "platform/persa/model/shortcuts.h"

#include <set>

namespace persa {

double roundedUp(double bound) {
  constexpr double LITTLE = 1e-6, ROUNDING = 1e-15; // the second next to the bound
  const double whole = std::ceil(bound - std::max(LITTLE, ROUNDING * std::abs(bound)));
  return std::isfinite(bound) ? whole : bound;
}
double roundedDown(double bound) {
  return -roundedUp(-bound);
}

bool BOUNDS::cut(int column, INTERVAL to, bool isInteger) {
  if (isInteger) to = {roundedUp(to.low), roundedDown(to.high)};
  return cutDown(lower[column], upper[column], to);
}

namespace {

class NARROWER {
public:
  NARROWER(const SIMPLEPROBLEM& simple, BOUNDS& bounds) : simple(simple), bounds(bounds) {}

  // False: some column has no value left.
  bool pass(double cutoff) {
    gained = false;
    if (cutoff < ENDLESS) {
      const int* all = nullptr;
      throughLine(all, simple.cost.data(), simple.columns(), -ENDLESS, cutoff - simple.constant);
    }
    const MATRIX& rows = simple.rows;
    for (int i = 0; i < rows.lines() && !isEmpty; ++i)
      throughLine(rows.index.data() + rows.begin[i], rows.value.data() + rows.begin[i],
                  rows.begin[i + 1] - rows.begin[i], simple.rowLower[i], simple.rowUpper[i]);
    for (size_t i = 0; i < simple.terms.size() && !isEmpty; ++i) throughTerm(simple.terms[i]);
    return !isEmpty;
  }

  bool gained = false; // some column by a good part of its range

private:
  static constexpr double ROUNDING = 1e-13; // next to a sum's terms

  // Room for what rounding does to a result.
  static double below(double x) { return std::isfinite(x) ? x - 1e-9 * std::abs(x) - 1e-14 : x; }
  static double above(double x) { return std::isfinite(x) ? x + 1e-9 * std::abs(x) + 1e-14 : x; }

  void take(int column, INTERVAL found) {
    const INTERVAL before = bounds.of(column);
    isEmpty |= !bounds.cut(column, found, simple.isInteger[column]);
    const INTERVAL now = bounds.of(column);
    gained |= (now.width() < 0.95 * before.width() && before.width() > 1e-7) ||
              std::isfinite(now.low) > std::isfinite(before.low) ||
              std::isfinite(now.high) > std::isfinite(before.high);
  }

  // low <= sum of value * column <= high; without `index` of all columns
  void throughLine(const int* index, const double* value, int count, double low, double high) {
    INTERVAL sum = 0;
    int openBelow = 0, openAbove = 0;
    double sizeBelow = 0, sizeAbove = 0; // of the numbers in each sum
    auto part = [&](int k) {
      const INTERVAL range = bounds.of(index ? index[k] : k);
      return value[k] > 0 ? INTERVAL{value[k] * range.low, value[k] * range.high}
                          : INTERVAL{value[k] * range.high, value[k] * range.low};
    };
    for (int k = 0; k < count; ++k) {
      if (value[k] == 0) continue;
      const INTERVAL p = part(k);
      if (std::isfinite(p.low))
        sum.low += p.low, sizeBelow += std::abs(p.low);
      else
        ++openBelow;
      if (std::isfinite(p.high))
        sum.high += p.high, sizeAbove += std::abs(p.high);
      else
        ++openAbove;
    }
    const double error = ROUNDING * (sizeBelow + sizeAbove);
    if (sizeAbove > 0) low -= error; // a sum of zeros has none
    if (sizeBelow > 0) high += error;
    if ((openBelow > 1 || high == ENDLESS) && (openAbove > 1 || low == -ENDLESS)) return;
    for (int k = 0; k < count && !isEmpty; ++k) {
      if (value[k] == 0) continue;
      const INTERVAL p = part(k);
      // What the others leave for this one.
      INTERVAL left;
      if (openBelow == 0)
        left.high = high - (sum.low - p.low);
      else if (openBelow == 1 && !std::isfinite(p.low))
        left.high = high - sum.low;
      if (openAbove == 0)
        left.low = low - (sum.high - p.high);
      else if (openAbove == 1 && !std::isfinite(p.high))
        left.low = low - sum.high;
      if (left.low <= p.low && left.high >= p.high) continue;
      take(index ? index[k] : k, value[k] > 0 ? INTERVAL{left.low / value[k], left.high / value[k]}
                                              : INTERVAL{left.high / value[k], left.low / value[k]});
    }
  }

  void takeResult(int column, INTERVAL found) {
    if (found.low == 0 && found.high == 0) // exactly, or nobody would see that it can't divide
      take(column, found);
    else if (!std::isnan(found.low) && !std::isnan(found.high))
      take(column, {below(found.low), above(found.high)});
  }

  // whole = a * b
  void throughProduct(int whole, int a, int b) {
    if (a == b) return;
    takeResult(whole, bounds.of(a) * bounds.of(b));
    throughFactor(whole, a, b);
    throughFactor(whole, b, a);
  }

  // Narrows a by whole / b.
  void throughFactor(int whole, int a, int b) {
    const INTERVAL w = bounds.of(whole), other = bounds.of(b);
    if (w.contains(0) && other.contains(0)) return;
    if (other.low < 0 && other.high > 0) {
      // Either side of 0 gives a range that begins at some distance from it.
      const INTERVAL left = w / INTERVAL{other.low, 0}, right = w / INTERVAL{0, other.high};
      const INTERVAL &lower = left.low < right.low ? left : right,
                     &upper = left.low < right.low ? right : left;
      INTERVAL range = bounds.of(a);
      if (range.low > lower.high) range.low = std::max(range.low, upper.low);
      if (range.high < upper.low) range.high = std::min(range.high, lower.high);
      takeResult(a, range);
      return;
    }
    takeResult(a, w / other);
  }

  // result = sum of factor * first * second: what the others leave for a square narrows its column.
  void throughForm(int result, const CONVEXPART& part) {
    auto of = [&](const FORMENTRY& entry) {
      return rangeOfEntry(entry, bounds.of(entry.first), bounds.of(entry.second));
    };
    INTERVAL sum = 0;
    double size = 0;
    for (const FORMENTRY& entry : part.form) {
      const INTERVAL term = of(entry);
      sum = sum + term;
      for (double end : {term.low, term.high})
        if (std::isfinite(end)) size += std::abs(end);
    }
    const double error = ROUNDING * size;
    takeResult(result, sum + INTERVAL{-error, error});
    for (const FORMENTRY& entry : part.form) {
      if (entry.first != entry.second || isEmpty) continue;
      const INTERVAL term = of(entry), whole = bounds.of(result);
      INTERVAL left;
      if (std::isfinite(sum.high)) left.low = whole.low - (sum.high - term.high) - error;
      if (std::isfinite(sum.low)) left.high = whole.high - (sum.low - term.low) + error;
      if (left.isEmpty()) continue; // rounding errors: the result's own range will tell
      const INTERVAL where = CURVE{CURVE_POWER, 2}.whereIn(left / entry.factor, bounds.of(entry.first));
      if (!where.isEmpty()) takeResult(entry.first, where);
    }
  }

  void throughTerm(const TERM& term) {
    switch (term.kind) {
    case TERM_SUM: return; // its row has done it
    case TERM_PRODUCT: throughProduct(term.result, term.a, term.b); return;
    case TERM_QUOTIENT:
      isEmpty |= bounds.lower[term.b] == 0 && bounds.upper[term.b] == 0;
      throughProduct(term.a, term.result, term.b);
      return;
    case TERM_SHARE: throughProduct(term.a, term.result, term.b); return;
    case TERM_FORM: throughForm(term.result, simple.parts[term.a]); return;
    case TERM_CURVE:
      const INTERVAL values = term.curve.range(bounds.of(term.a));
      // As the logarithm of 0. Other columns may be next to it, by what rows may be missed by.
      isEmpty |= simple.isInteger[term.a] && (values.low == ENDLESS || values.high == -ENDLESS);
      takeResult(term.result, values);
      if (!isEmpty) {
        const INTERVAL where = term.curve.whereIn(bounds.of(term.result), bounds.of(term.a));
        if (where.isEmpty())
          isEmpty = true;
        else
          takeResult(term.a, where);
      }
    }
  }

  const SIMPLEPROBLEM& simple;
  BOUNDS& bounds;
  bool isEmpty = false;
};

} // namespace

bool narrow(const SIMPLEPROBLEM& simple, BOUNDS& bounds, double cutoff, int rounds) {
  NARROWER narrower(simple, bounds);
  for (int round = 0; round < rounds; ++round) {
    if (!narrower.pass(cutoff)) return false;
    if (!narrower.gained || !isTaken(SHORTCUT::NARROWING)) break;
  }
  return true;
}

void findSwitches(SIMPLEPROBLEM& simple) {
  const MATRIX& rows = simple.rows;
  simple.switches.assign(simple.columns(), -1);
  if (!isTaken(SHORTCUT::SWITCHES)) return;
  auto isSwitch = [&](int j) { return simple.isInteger[j] && simple.lower[j] == 0 && simple.upper[j] == 1; };
  for (int i = 0; i < rows.lines(); ++i)
    for (int sign : {1, -1}) { // sign * sum <= 0
      if ((sign > 0 ? simple.rowUpper[i] : simple.rowLower[i]) != 0) continue;
      int by = -1, switched = 0;
      const int begin = rows.begin[i], end = rows.begin[i + 1];
      for (int k = begin; k < end; ++k) {
        const int j = rows.index[k];
        if (sign * rows.value[k] > 0)
          switched += simple.lower[j] >= 0;
        else if (isSwitch(j))
          by = j;
      }
      for (int k = begin; k < end && by >= 0 && switched + 1 == end - begin; ++k)
        if (rows.index[k] != by) simple.switches[rows.index[k]] = by;
    }
  for (const TERM& term : simple.terms) {
    if (term.kind != TERM_SUM || simple.rowLower[term.a] != 0) continue;
    std::set<int> by;
    for (auto [j, factor] : rows.line(term.a))
      if (j != term.result) by.insert(simple.switches[j]);
    if (by.size() == 1) simple.switches[term.result] = *by.begin();
  }
}

void shrinkSwitches(SIMPLEPROBLEM& simple) {
  constexpr int PASSES = 10;
  constexpr double NOTHING = 1e-6; // of the row's terms: less than this has lost its own digits
  BOUNDS bounds{simple.lower, simple.upper};
  if (simple.isEmpty || !narrow(simple, bounds, ENDLESS, PASSES)) return;
  MATRIX& rows = simple.rows;
  for (int i = 0; i < rows.lines(); ++i) {
    const bool isUpper = simple.rowUpper[i] < ENDLESS;
    if (isUpper == (simple.rowLower[i] > -ENDLESS)) continue;
    const int sign = isUpper ? 1 : -1; // sign * sum <= limit
    double& end = isUpper ? simple.rowUpper[i] : simple.rowLower[i];
    double most = 0, size = 0;
    auto highest = [&](int k) {
      const INTERVAL range = bounds.of(rows.index[k]);
      return rows.value[k] * (sign * rows.value[k] > 0 ? range.high : range.low) * sign;
    };
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      most += highest(k);
      size += std::abs(highest(k));
    }
    if (!std::isfinite(size)) continue;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const int j = rows.index[k];
      if (!simple.isInteger[j] || bounds.lower[j] != 0 || bounds.upper[j] != 1) continue;
      const double limit = sign * end, own = sign * rows.value[k];
      const double others = most - std::max(0.0, own) + 1e-9 * size; // at the most
      if (own < 0 && others < limit - own && others > limit) {
        rows.value[k] = sign * (limit - others);
      } else if (own > 0 && others < limit && others > limit - own) {
        const double left = own - (limit - others);
        rows.value[k] = left > NOTHING * size ? sign * left : 0;
        end = sign * others;
        most = others + sign * rows.value[k];
      }
    }
  }
  // Some of these bounds may have come from rows that say less now.
  simple.lower = bounds.lower;
  simple.upper = bounds.upper;
}

} // namespace persa
