#include "platform/persa/global/splitting.h"

#include "platform/persa/global/cutting.h"
#include "platform/persa/persa9.h"

namespace persa {

SPLITTER::SPLITTER(const SIMPLEPROBLEM& simple, const BOUNDS& root, int strategy, double narrowest)
    : simple(simple), root(root), strategy(strategy), narrowest(narrowest), fractions(simple.columns()),
      ranges(simple.columns()) {}

void SPLITTER::learn(const SPLIT& split, bool isAbove, double gain) {
  constexpr double MOST = 2; // a hope in units of the objective is seldom exceeded
  const double hope = isAbove ? split.hopeAbove : split.hopeBelow;
  if (split.column < 0 || !(hope > 0) || !std::isfinite(gain)) return;
  (split.isFraction ? fractions : ranges)
      .learn(split.column, isAbove, std::clamp(gain / hope, 0.0, split.isFraction ? ENDLESS : MOST));
}

SPLIT SPLITTER::choose(const BOUNDS& box, RELAXATION& relaxation, double enough) {
  const std::vector<double>& x = relaxation.x;
  SPLIT best = chooseFraction(box, relaxation, enough);
  if (best.column >= 0) return best;
  constexpr double LITTLE = 0.01;
  std::vector<double> score = scores(box, relaxation, strategy != 4);
  // Where prices promise next to nothing of what is missing, one column would be cut ever finer. What holds
  // the bound down are terms that have no price yet.
  const double missing = enough - relaxation.bound;
  if (strategy == 5 && std::isfinite(missing) && std::ranges::max(score) < LITTLE * missing)
    score = scores(box, relaxation, false);
  double most = 0;
  for (int j = 0; j < simple.columns(); ++j) {
    const INTERVAL range = box.of(j);
    if (!(score[j] > 0) || range.width() <= narrowest) continue;
    const double worth = strategy == 5 ? score[j] * ranges.of(j) : score[j];
    if (worth <= most) continue;
    most = worth;
    best = at(j, range, x[j]);
    best.hopeBelow = best.hopeAbove = score[j];
  }
  if (best.column >= 0) return best;
  // Nothing seems to be amiss: the widest column that a term depends on, if that can tell its parts apart.
  for (const TERM& term : simple.terms) {
    if (term.kind == TERM_CURVE && term.curve.isBlurred(box.of(term.a))) continue;
    term.eachColumn([&](int j) {
      const INTERVAL range = box.of(j);
      const double width = range.width() / std::max(1.0, std::abs(x[j]));
      if (range.width() <= narrowest || width <= most) return;
      most = width;
      best = at(j, range, x[j]);
    });
  }
  return best;
}

SPLIT SPLITTER::chooseWhole(const BOUNDS& box, const std::vector<double>& x) const {
  int widest = -1;
  for (int j = 0; j < simple.originals; ++j)
    if (simple.isInteger[j] && box.of(j).width() > (widest < 0 ? 0 : box.of(widest).width())) widest = j;
  return widest < 0 ? SPLIT() : at(widest, box.of(widest), x[widest]);
}

// The column between whole numbers whose parts are expected to cost most. Where little is known of a column's
// price, it is tried out.
SPLIT SPLITTER::chooseFraction(const BOUNDS& box, RELAXATION& relaxation, double enough) {
  // Next to a large coefficient even a tiny part matters: it counts when there is nothing else.
  constexpr double WHOLE = 1e-6, TINY = 1e-11;
  constexpr int MOSTTRIALS = 8, KNOWN = 2;
  std::vector<std::pair<double, SPLIT>> candidates;
  for (double least : {WHOLE, TINY}) {
    if (!candidates.empty()) break;
    for (int j = 0; j < simple.originals; ++j) {
      if (!simple.isInteger[j]) continue;
      const double x = relaxation.x[j], floor = std::floor(x), part = x - floor;
      if (std::min(part, 1 - part) <= least) continue;
      candidates.push_back(
          {fractions.of(j) * std::sqrt(part * (1 - part)), {j, floor, floor + 1, part, 1 - part, true}});
    }
  }
  if (candidates.empty()) return {};
  std::stable_sort(candidates.begin(), candidates.end(),
                   [](const auto& a, const auto& b) { return a.first > b.first; });
  int trials = 0;
  for (auto& [worth, split] : candidates) {
    const int j = split.column;
    if (fractions.isKnown(j, KNOWN) || trials == MOSTTRIALS) continue;
    ++trials;
    const INTERVAL range = box.of(j);
    const double below = relaxation.boundWith(j, {range.low, split.low}, enough) - relaxation.bound;
    const double above = relaxation.boundWith(j, {split.high, range.high}, enough) - relaxation.bound;
    learn(split, false, below);
    learn(split, true, above);
    worth = fractions.of(j) * std::sqrt(split.hopeBelow * split.hopeAbove);
  }
  return std::max_element(candidates.begin(), candidates.end(),
                          [](const auto& a, const auto& b) { return a.first < b.first; })
      ->second;
}

// The point, or the place next to it that isn't close to an end.
static double inside(INTERVAL range, double x) {
  constexpr double LEAST = 0.15;
  const double margin = LEAST * range.width();
  return std::clamp(x, range.low + margin, range.high - margin);
}

// What a split of each column is worth: for its terms, in units of the objective, what their gap shrinks by
// where the relaxation's point is. That is where the range is thought to end: a product's gap may stay as it
// is when the cut lies a little beyond, and the next split brings all the more.
std::vector<double> SPLITTER::scores(const BOUNDS& box, const RELAXATION& relaxation, bool isPriced) const {
  const std::vector<double>& x = relaxation.x;
  std::vector<double> price(simple.terms.size()), score(simple.columns());
  for (size_t i = 0; i < relaxation.cuts.size(); ++i)
    if (relaxation.cuts[i].term >= 0) price[relaxation.cuts[i].term] += std::abs(relaxation.cutDual[i]);
  auto part = [&](int column) {
    INTERVAL range = box.of(column);
    const double end = std::isfinite(range.width()) ? inside(range, x[column]) : point(range, x[column]);
    (x[column] < end ? range.high : range.low) = end;
    return range;
  };
  for (size_t i = 0; i < simple.terms.size(); ++i) {
    const TERM& term = simple.terms[i];
    if (!term.isSimple() || !simple.needs[term.result]) continue;
    const INTERVAL a = box.of(term.a), b = term.b < 0 ? a : box.of(term.b);
    const double gap = gapOf(simple, term, a, b, x);
    if (!(gap > 0)) continue;
    const double worth = isPriced ? price[i] + 1e-6 : 1;
    score[term.a] += worth * (gap - gapOf(simple, term, part(term.a), b, x));
    if (term.b >= 0 && term.b != term.a)
      score[term.b] += worth * (gap - gapOf(simple, term, a, part(term.b), x));
  }
  if (strategy >= 4) return score;
  for (int j = 0; j < simple.columns(); ++j) {
    if (score[j] <= 0) continue;
    const INTERVAL range = box.of(j);
    const double width = std::min(range.width(), 1e20);
    const double size = strategy == 0   ? 1
                        : strategy == 1 ? std::max(1.0, std::abs(x[j]))
                                        : std::clamp(root.of(j).width(), 1e-9, 1e20);
    score[j] = (strategy == 3 ? std::min(x[j] - range.low, range.high - x[j]) + 1e-3 * width : width) / size;
  }
  return score;
}

// Next to the relaxation's point, but not next to an end. Without an end, twice as far from the other one.
double SPLITTER::point(INTERVAL range, double x) const {
  constexpr double NEAR = 0.7;
  if (!std::isfinite(range.low) && !std::isfinite(range.high)) return x;
  if (!std::isfinite(range.low))
    return std::min(2 * x - range.high, range.high - std::max(1.0, std::abs(range.high)));
  if (!std::isfinite(range.high))
    return std::max(2 * x - range.low, range.low + std::max(1.0, std::abs(range.low)));
  return inside(range, NEAR * x + (1 - NEAR) * (range.low + range.high) / 2);
}

SPLIT SPLITTER::at(int column, INTERVAL range, double x) const {
  SPLIT split;
  split.column = column;
  split.low = split.high = point(range, x);
  if (simple.isInteger[column]) {
    split.low = std::clamp(std::floor(split.low), roundedUp(range.low), roundedDown(range.high) - 1);
    split.high = split.low + 1;
  }
  return split;
}

} // namespace persa
