#include "platform/persa/global/narrowing.h"

#include "platform/persa/model/shortcuts.h"

#include <set>

namespace persa {

namespace {

// Of each part's range.
template <class PARTS, class RANGE>
RANGESUM sumOf(const PARTS& parts, RANGE range) {
  RANGESUM sum;
  for (const auto& part : parts) sum.add(range(part));
  return sum;
}

class NARROWER {
public:
  NARROWER(const SIMPLEPROBLEM& simple, BOUNDS& bounds) : simple(simple), bounds(bounds) {}

  // False: some column has no value left.
  bool pass(double cutoff) {
    gained = false;
    if (cutoff < ENDLESS) throughLine(simple.objective(), {-ENDLESS, cutoff - simple.constant});
    for (int i = 0; i < simple.rows.lines() && !isEmpty; ++i)
      throughLine(simple.rows.line(i), {simple.rowLower[i], simple.rowUpper[i]});
    for (size_t i = 0; i < simple.terms.size() && !isEmpty; ++i) throughTerm(simple.terms[i]);
    return !isEmpty;
  }

  bool gained = false; // some column by a good part of its range

private:
  void take(int column, INTERVAL found) {
    const INTERVAL before = bounds.of(column);
    isEmpty |= !bounds.cut(column, found, simple.isInteger[column]);
    const INTERVAL now = bounds.of(column);
    gained |= (now.width() < 0.95 * before.width() && before.width() > 1e-7) ||
              std::isfinite(now.low) > std::isfinite(before.low) ||
              std::isfinite(now.high) > std::isfinite(before.high);
  }

  // The sum of value * column is within the limits.
  template <class LINE>
  void throughLine(const LINE& line, INTERVAL limits) {
    auto part = [&](const MATRIX::ENTRY& entry) { return entry.value * bounds.of(entry.index); };
    const RANGESUM sum = sumOf(line, part);
    for (const MATRIX::ENTRY& entry : line) {
      if (entry.value == 0 || isEmpty) continue;
      const INTERVAL own = part(entry), left = limits - sum.without(own);
      if (left.low > own.low || left.high < own.high) take(entry.index, left / entry.value);
    }
  }

  // With room for what rounding does to a result.
  void takeResult(int column, INTERVAL found) {
    constexpr double ROOM = 1e-9, LEAST = 1e-14;
    if (found.low == 0 && found.high == 0) // exactly, or nobody would see that it can't divide
      take(column, found);
    else if (!std::isnan(found.low) && !std::isnan(found.high))
      take(column, widened(found, ROOM) + INTERVAL{-LEAST, LEAST});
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
    const RANGESUM sum = sumOf(part.form, of);
    takeResult(result, sum.all());
    for (const FORMENTRY& entry : part.form) {
      if (entry.first != entry.second || isEmpty) continue;
      const INTERVAL left = bounds.of(result) - sum.without(of(entry));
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
      isEmpty |= bounds.isFixed(term.b) && bounds.lower[term.b] == 0;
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
  for (int i = 0; i < rows.lines(); ++i)
    for (int sign : {1, -1}) { // sign * sum <= 0
      if ((sign > 0 ? simple.rowUpper[i] : simple.rowLower[i]) != 0) continue;
      int by = -1, switched = 0;
      const int begin = rows.begin[i], end = rows.begin[i + 1];
      for (int k = begin; k < end; ++k) {
        const int j = rows.index[k];
        if (sign * rows.value[k] > 0)
          switched += simple.bounds.lower[j] >= 0;
        else if (simple.isBinary(j))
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

void shrinkSwitches(SIMPLEPROBLEM& simple, double cutoff) {
  constexpr int PASSES = 10;
  constexpr double NOTHING = 1e-6; // of the other terms: less than this has lost its own digits
  // Some of these bounds may come from rows that will say less.
  if (simple.isEmpty || !narrow(simple, simple.bounds, cutoff, PASSES)) return;
  MATRIX& rows = simple.rows;
  for (int i = 0; i < rows.lines(); ++i) {
    const bool isUpper = simple.rowUpper[i] < ENDLESS;
    if (isUpper == (simple.rowLower[i] > -ENDLESS)) continue;
    const double sign = isUpper ? 1 : -1; // sign * sum <= sign * end
    double& end = isUpper ? simple.rowUpper[i] : simple.rowLower[i];
    auto part = [&](const MATRIX::ENTRY& entry) {
      return sign * entry.value * simple.bounds.of(entry.index);
    };
    RANGESUM sum = sumOf(rows.line(i), part);
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      if (!simple.isBinary(rows.index[k])) continue;
      // What the others may come to with the column at 0 and at 1 need be no more than what they can.
      const double most = sum.without(part({rows.index[k], rows.value[k]})).high;
      const double size = sum.size() - std::abs(rows.value[k]);
      double off = sign * end, on = off - sign * rows.value[k];
      if ((off > most) == (on > most)) continue;
      off = std::min(off, most);
      on = std::min(on, most);
      if (std::abs(off - on) <= NOTHING * size) off = on = most;
      rows.value[k] = sign * (off - on);
      end = sign * off;
      sum = sumOf(rows.line(i), part);
    }
  }
}

} // namespace persa
