/*
 * Searches boxes of column ranges, least bound first, until none can hold a point better than the
 * best one. start() makes the first box; run() takes boxes from the heap, and process() narrows
 * each, bounds it by a relaxation, tries points from it and closes or splits it. Points from these
 * tries and from callers pass through offer(), and a better one lowers cutoff(), which lets more
 * boxes be closed. A closed box leaves its bound in leftOver, on which bound() and isProven()
 * rest. Values inside are those of a minimum; sense turns them back for reports.
 */
#include "platform/persa/global_search.h"

#include <algorithm>

namespace persa {

namespace {

constexpr double TINYMISS = 1e-9;

} // namespace

GLOBALSEARCH::GLOBALSEARCH(MODEL& model, LOCALSEARCH& local, SIMPLEPROBLEM problem)
    : model(model), local(local), simple(std::move(problem)), relaxation(model, simple) {}

// What a better point has to reach. A short search can afford more digits than were asked for.
double GLOBALSEARCH::cutoff() const {
  // With a tolerance of 1e-6 and a best value of 50 the cutoff is 50 - 5e-7 while steps is below
  // 200, then 50 - 5e-5. It falls with more steps and better points, so boxes closed under an
  // earlier cutoff still count in isProven().
  constexpr int SHORT = 200;
  const double gap = model.parameters[PAR_GOPOPTTOL] * (steps < SHORT ? 0.01 : 1);
  return bestValue == ENDLESS ? ENDLESS : bestValue - gap * std::max(1.0, std::abs(bestValue));
}

// isLater keeps the least bound at the front of the heap, so three numbers cover all open and
// closed boxes. A box inside process() is in none of them: this has to be asked between boxes.
double GLOBALSEARCH::bound() const {
  if (!hasStarted) return -ENDLESS;
  return std::min({bestValue, leftOver, heap.empty() ? ENDLESS : heap.front().bound});
}

void GLOBALSEARCH::offer(const SEARCHRESULT& found) {
  PROGRAM& program = local.program;
  const int sense = program.problem.sense;
  // Written as a negation, the comparison also turns away an objective that is not a number.
  if (!(sense * found.objective < bestValue) || !local.isFeasible(found)) return;
  for (int j = 0; j < simple.originals; ++j)
    if (program.problem.isInteger(j) && std::abs(found.x[j] - std::round(found.x[j])) > 1e-9) return;
  best = found;
  bestValue = sense * found.objective;
  bestAll = simple.evaluated(found.x);
  model.progress.best = model.progress.objective = found.objective;
  model.progress.infeasibility = 0;
  model.progress.status = STATUS_FEASIBLE;
  if (!model.stopCode) reportSolution(model, found.objective, found.x.data());
}

bool GLOBALSEARCH::run(int boxes) {
  if (!hasStarted) start();
  // mustEnd() is asked before a box is taken out, so that a stop leaves it in the heap.
  for (int i = 0; i < boxes && !heap.empty() && !mustEnd(); ++i) {
    std::pop_heap(heap.begin(), heap.end(), isLater);
    BOX box = std::move(heap.back());
    heap.pop_back();
    // The cutoff may have fallen since this box was pushed.
    if (box.bound >= cutoff())
      close(box.bound);
    else
      process(std::move(box));
  }
  return heap.empty();
}

// The first box has all there is, as far as rows and terms don't say better at once.
void GLOBALSEARCH::start() {
  constexpr int ROUNDS = 30;
  hasStarted = true;
  root = {simple.lower, simple.upper};
  const double limit = model.parameters[PAR_BOXBOUND];
  for (int j = 0; j < simple.originals; ++j) {
    // What is proven holds within this limit. min and max keep a range from turning round when its
    // other end lies beyond the limit already.
    if (root.lower[j] == -ENDLESS) root.lower[j] = std::min(-limit, root.upper[j]);
    if (root.upper[j] == ENDLESS) root.upper[j] = std::max(limit, root.lower[j]);
  }
  // Without a point cutoff() is ENDLESS, and closing an empty box leaves leftOver as it was. So
  // isProven() without a point means that there is no solution.
  if (simple.isEmpty || !narrow(simple, root, cutoff(), ROUNDS)) return close(cutoff());
  simple.lower = root.lower;
  simple.upper = root.upper;
  // The needs depend on the bounds, so they are marked after these have been narrowed.
  simple.markNeeds();
  push({-ENDLESS, 0, root, {}});
}

bool GLOBALSEARCH::mustEnd() {
  PROGRESS& progress = model.progress;
  const int sense = local.program.problem.sense;
  progress.steps = steps;
  progress.open = open();
  progress.iterations = relaxation.iterations + local.program.iterationsBefore;
  if (std::isfinite(bound())) progress.bound = sense * bound();
  return mustStop(model, 0);
}

void GLOBALSEARCH::push(BOX box) {
  heap.push_back(std::move(box));
  std::push_heap(heap.begin(), heap.end(), isLater);
}

void GLOBALSEARCH::process(BOX box) {
  ++steps;
  if (!narrow(simple, box.bounds, cutoff(), 6)) return close(cutoff());
  for (int repeat = 0; repeat < 3; ++repeat) {
    // An empty box may still carry a low bound, as 3 with a cutoff of 10: it is closed with 10, or
    // it would hold the final bound down for nothing.
    if (!relax(box)) return close(std::max(box.bound, cutoff()));
    if (model.stopCode) break;
    findPoints(box, repeat == 0);
    // findPoints() may have lowered the cutoff below this box's bound. It also comes before
    // narrowByCosts() because a lower cutoff leaves less room there.
    if (box.bound >= cutoff()) return close(box.bound);
    const BOUNDS before = box.bounds;
    if (!narrowByCosts(box)) return close(cutoff());
    double most = 0;
    for (int j = 0; j < simple.columns(); ++j) {
      const double width = before.of(j).width();
      // The greatest share of its width that a column has lost. From 10 to 6 it is 0.4, enough for
      // another round; from 10 to 8 it is 0.2, and the box is split. Endless widths count as no
      // gain.
      if (width > 1e-6)
        most = std::max(most, std::isfinite(width) ? 1 - box.bounds.of(j).width() / width : 0);
    }
    if (most < 0.3) break;
  }
  split(std::move(box));
}

// Solves the box's relaxation, with more cuts as long as they help. False: there is nothing in the box.
bool GLOBALSEARCH::relax(BOX& box) {
  relaxation.dropCuts();
  relaxation.setBox(box.bounds);
  auto inside = [&](std::vector<double> x) {
    for (int j = 0; j < simple.columns(); ++j) {
      const INTERVAL range = box.bounds.of(j);
      x[j] = std::isfinite(x[j]) ? std::clamp(x[j], range.low, range.high)
                                 : std::clamp(0.0, range.low, range.high);
    }
    return x;
  };
  // These cuts come before the first solve, at points known from the parent or the last round and
  // from the best solution. There is no miss to measure yet, hence -ENDLESS.
  if (!box.x.empty()) addCuts(simple, root, box.bounds, inside(box.x), -ENDLESS, relaxation);
  if (!bestAll.empty()) addCuts(simple, root, box.bounds, inside(bestAll), -ENDLESS, relaxation);
  // Only the box from start() comes without a point, as split() hands x on to both parts.
  if (box.x.empty()) {
    std::vector<double> middle(simple.columns());
    for (int j = 0; j < simple.columns(); ++j) {
      const INTERVAL range = box.bounds.of(j);
      middle[j] = std::isfinite(range.width()) ? (range.low + range.high) / 2 : 0;
    }
    addCuts(simple, root, box.bounds, inside(middle), -ENDLESS, relaxation);
  }
  const int rounds = box.depth == 0 ? 40 : 4;
  for (int round = 0;; ++round) {
    const PROOF proof = relaxation.solve();
    box.x = relaxation.x;
    if (proof == PROOF_INFEASIBLE) return false;
    // A stopped solve leaves the bound as it was, and the box goes back to the heap through
    // process() and split().
    if (model.stopCode) return true;
    const double before = box.bound;
    // The parent's bound holds in each part too, so a relaxation with fewer cuts must not lower
    // it.
    box.bound = std::max(box.bound, relaxation.bound);
    if (box.bound >= cutoff()) return false;
    if (proof == PROOF_NONE || round == rounds) break;
    // From the third solve on, a round has to gain a thousandth of the smaller of the gap and the
    // bound's size. With a best value of 100 and a bound of 40 that is 0.04.
    if (round > 1 && !(box.bound - before >
                       1e-3 * std::max(1e-3, std::min(std::abs(bestValue - box.bound), std::abs(box.bound)))))
      break;
    if (addCuts(simple, root, box.bounds, relaxation.x, TINYMISS, relaxation) == 0) break;
  }
  return true;
}

// What a column may move by costs no more than there is room for. False: nothing is left.
bool GLOBALSEARCH::narrowByCosts(BOX& box) {
  const double room = cutoff() - relaxation.bound;
  if (std::isfinite(room))
    for (int j = 0; j < simple.columns(); ++j) {
      const double cost = relaxation.reducedCost[j];
      double &low = box.bounds.lower[j], &high = box.bounds.upper[j];
      // A column at one end of its range raises the bound by at least its reduced cost per unit
      // that it moves away. With a cutoff of 10, a bound of 4 and a cost of 2, it can move by 3: a
      // range of 0 to 8 becomes 0 to 3, or 5 to 8 if the cost is -2. This needs the box that was
      // solved last, unchanged.
      const double reach = room / std::abs(cost) * (1 + 1e-9) + 1e-9;
      if (std::abs(cost) < 1e-9 || !(reach < high - low)) continue;
      if (cost > 0)
        high = simple.isInteger[j] ? roundedDown(low + reach) : low + reach;
      else
        low = simple.isInteger[j] ? roundedUp(high - reach) : high - reach;
    }
  return narrow(simple, box.bounds, cutoff(), 6);
}

// The relaxation's own point, which may be a corner that no local search finds; then what a search makes of
// it.
void GLOBALSEARCH::findPoints(const BOX& box, bool mayTakeLong) {
  SEARCHRESULT point;
  point.x.assign(box.x.begin(), box.x.begin() + simple.originals);
  for (int j = 0; j < simple.originals; ++j)
    if (simple.isInteger[j]) point.x[j] = std::round(point.x[j]);
  local.measure(point);
  offer(point);
  // Local iterations count tenfold in localWork: after 1000 simplex iterations a search may start
  // while fewer than 20 local ones have been spent.
  if (mayTakeLong && (box.depth == 0 || localWork < 0.2 * relaxation.iterations)) searchFrom(point.x);
}

void GLOBALSEARCH::searchFrom(const std::vector<double>& x) {
  PROGRAM& program = local.program;
  // The program is shared with the caller's own searches, so its bounds must be put back after the
  // integers have been fixed.
  const std::vector<double> lower = program.lower, upper = program.upper;
  program.start = x;
  for (int j = 0; j < simple.originals; ++j) {
    if (simple.isInteger[j]) program.lower[j] = program.upper[j] = x[j];
    program.start[j] = std::clamp(x[j], program.lower[j], std::max(program.lower[j], program.upper[j]));
  }
  const SEARCHRESULT found = local.search(true);
  program.lower = lower;
  program.upper = upper;
  program.iterationsBefore += found.iterations;
  localWork += 10 * found.iterations;
  if (!found.x.empty()) offer(found);
}

int GLOBALSEARCH::chooseColumn(const BOX& box) const {
  int best = -1;
  double most = 0;
  for (int j = 0; j < simple.originals; ++j) {
    if (!simple.isInteger[j]) continue;
    // Distance from the nearest whole number: 2.5 is taken before 3.9.
    const double part = std::abs(box.x[j] - std::round(box.x[j]));
    if (part > std::max(most, 1e-6)) most = part, best = j;
  }
  if (best >= 0) return best;

  std::vector<double> price(simple.terms.size()), score(simple.columns());
  for (size_t i = 0; i < relaxation.cuts.size(); ++i)
    if (relaxation.cuts[i].term >= 0 && i < relaxation.cutDual.size())
      price[relaxation.cuts[i].term] += std::abs(relaxation.cutDual[i]);
  for (size_t i = 0; i < simple.terms.size(); ++i) {
    const TERM& term = simple.terms[i];
    // A term's miss counts by the duals of its cuts, that is, by how much it holds the bound down.
    // The small addend keeps terms without a price in play.
    const double amount = missOf(simple, term, box.x) * (price[i] + 1e-6);
    if (!(amount > 0)) continue;
    score[term.a] += amount;
    if (term.b >= 0 && term.b != term.a) score[term.b] += amount;
  }
  const double narrowest = std::max(1e-12, model.parameters[PAR_GOPBOXTOL]);
  for (int pass = 0; pass < 2 && best < 0; ++pass) {
    most = 0;
    for (int j = 0; j < simple.columns(); ++j) {
      const INTERVAL range = box.bounds.of(j);
      double amount = score[j];
      if (pass) { // nothing is missed: the widest column that matters
        bool matters = j < simple.originals && local.isUsed[j];
        amount = matters ? std::min(range.width(), 1e20) : 0;
      }
      if (!(amount > 0) || range.width() <= narrowest) continue;
      if (std::isfinite(range.width()))
        amount *= 0.1 + std::min(box.x[j] - range.low, range.high - box.x[j]) / range.width();
      if (amount > most) most = amount, best = j;
    }
  }
  return best;
}

double GLOBALSEARCH::splitPoint(const BOX& box, int column) const {
  const INTERVAL range = box.bounds.of(column);
  const double x = box.x[column];
  if (!std::isfinite(range.low) && !std::isfinite(range.high)) return x;
  // At least max(1, |end|) from the only end: from 3 upwards, x = 3 gives 6 and x = 50 stays 50.
  if (!std::isfinite(range.low)) return std::min(x, range.high - std::max(1.0, std::abs(range.high)));
  if (!std::isfinite(range.high)) return std::max(x, range.low + std::max(1.0, std::abs(range.low)));
  const double width = range.width(), margin = 0.15 * width;
  // A best point well inside becomes an end of both parts. Otherwise the cut leans to the middle:
  // in 0 to 10, x = 4 gives 2.8 + 1.5 = 4.3.
  if (!bestAll.empty() && bestAll[column] > range.low + margin && bestAll[column] < range.high - margin)
    return bestAll[column];
  return std::clamp(0.7 * x + 0.3 * (range.low + range.high) / 2, range.low + margin, range.high - margin);
}

void GLOBALSEARCH::split(BOX box) {
  if (model.stopCode) {
    push(std::move(box));
    return;
  }
  const int column = chooseColumn(box);
  // Nothing can be split, but the box isn't settled: its bound, below the cutoff, keeps isProven()
  // false.
  if (column < 0) return close(box.bound);
  double point = splitPoint(box, column);
  const bool isInteger = simple.isInteger[column];
  if (isInteger) {
    const double x = box.x[column];
    const bool isFraction = std::abs(x - std::round(x)) > 1e-6;
    // Between 0 and 5, x = 2.6 gives the parts 0 to 2 and 3 to 5, and x is in neither. The clamp
    // leaves each part at least one whole number.
    point = std::clamp(std::floor(isFraction ? x : point), std::ceil(box.bounds.lower[column] - 1e-6),
                       box.bounds.upper[column] - 1);
  }
  BOX other = box;
  ++box.depth;
  ++other.depth;
  box.bounds.upper[column] = point;
  other.bounds.lower[column] = isInteger ? point + 1 : point;
  push(std::move(box));
  push(std::move(other));
}

} // namespace persa
