#include "platform/persa/global/global_search.h"

#include "platform/persa/global/cutting.h"
#include "platform/persa/global/pools.h"
#include "platform/persa/local/alternation.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>

namespace persa {

namespace {

constexpr int ROOTROUNDS = 30, ROUNDS = 6; // of narrowing

// The share of its range that the column has lost that has lost most.
double greatestLoss(const BOUNDS& before, const BOUNDS& after) {
  constexpr double NARROW = 1e-6; // too little to matter
  double most = 0;
  for (size_t j = 0; j < before.lower.size(); ++j) {
    const double old = before.of(int(j)).width(), now = after.of(int(j)).width();
    if (old > NARROW) most = std::max(most, std::isfinite(old) ? 1 - now / old : double(std::isfinite(now)));
  }
  return most;
}

std::vector<double> into(const BOUNDS& bounds, std::vector<double> x) {
  for (size_t j = 0; j < x.size(); ++j)
    x[j] = std::clamp(std::isfinite(x[j]) ? x[j] : 0, bounds.lower[j], bounds.upper[j]);
  return x;
}

std::vector<double> middleOf(const BOUNDS& bounds) {
  std::vector<double> middle(bounds.lower.size());
  for (size_t j = 0; j < middle.size(); ++j)
    if (std::isfinite(bounds.of(int(j)).width())) middle[j] = (bounds.lower[j] + bounds.upper[j]) / 2;
  return into(bounds, middle);
}

SIMPLEPROBLEM prepared(SIMPLEPROBLEM simple) {
  if (isTaken(SHORTCUT::POOLROWS)) addImpliedRows(simple);
  findSwitches(simple);
  return simple;
}

} // namespace

GLOBALSEARCH::GLOBALSEARCH(MODEL& model, LOCALSEARCH& local, SIMPLEPROBLEM problem)
    : model(model), local(local), simple(prepared(std::move(problem))), relaxation(model, simple),
      splitter(simple, root, model.parameters.whole(PAR_BOXSPLITTING),
               std::max(1e-12, model.parameters[PAR_GOPBOXTOL])),
      isDeepestFirst(model.parameters.whole(PAR_BOXORDER) == 0) {
  if (model.parameters.whole(PAR_USEHURDLE) && local.program.problem.hasIntegers())
    hurdle = local.program.problem.sense * model.parameters[PAR_HURDLE];
}

// What a better point has to reach. A short search can afford more digits than were asked for.
double GLOBALSEARCH::cutoff() const {
  constexpr int SHORT = 200;
  return std::min(bestValue - (steps < SHORT ? 0.01 : 1) * allowedGap(), hurdle);
}

// Digits are those of the objective's terms; the gap that the user asks for is one of its value, and what is
// claimed in the end can't rest on more.
double GLOBALSEARCH::allowedGap() const {
  constexpr double LITTLE = 1e-6;
  if (bestValue == ENDLESS) return 0;
  const double size = std::abs(bestValue);
  const double asked = model.global
                           ? model.parameters[PAR_GOPOPTTOL] * size
                           : std::max(gapAskedFor(model, bestValue), LITTLE * std::max(size, bestTerms));
  return std::min(std::max(asked, bestNoise), gapOfClaim(model, bestValue));
}

// What can't be told from the objective's value at a point: rounding errors next to its terms and columns,
// and what a curve rises by on both sides within the last digits of a search.
double GLOBALSEARCH::noiseAt(const std::vector<double>& x) const {
  constexpr double LEAST = 1e-3, MOST = 1e5, GOLDEN = 0.6180339887498949;
  EVALUATOR& evaluator = local.program.evaluator;
  const ROWVALUE here = evaluator.measured(-1, x.data());
  auto change = [&](double distance) {
    std::vector<double> near = x;
    for (size_t j = 0; j < x.size(); ++j)
      if (!simple.isInteger[j])
        near[j] += distance * std::clamp(std::abs(x[j]), LEAST, MOST) *
                   (2 * std::fmod(GOLDEN * double(j + 1), 1) - 1);
    return evaluator.value(-1, near.data()) - here.value;
  };
  const double above = change(LASTDIGITS), below = change(-LASTDIGITS);
  double noise = SAME * here.size;
  if (std::isfinite(above + below))
    noise = std::max({noise, std::abs(above + below), 10 * SAME / LASTDIGITS * std::abs(above - below) / 2});
  return noise;
}

// By how much relaxations may miss the objective at a point, however small the box: cuts come as close as the
// linear solver's tolerances, and ranges as rounding errors let them.
double GLOBALSEARCH::blurAt(const std::vector<double>& all) const {
  constexpr double CLOSE = 2 * LINEARTOLERANCE, SMALLEST = 1e-13;
  double blur = CLOSE * std::abs(simple.constant);
  for (int j = 0; j < simple.columns(); ++j)
    blur += std::abs(simple.cost[j]) * (CLOSE * std::abs(all[j]) + SMALLEST);
  return blur;
}

double GLOBALSEARCH::bound() const {
  if (!hasStarted) return -ENDLESS;
  return std::min({bestValue, leastClosed, openBounds.empty() ? ENDLESS : *openBounds.begin()});
}

void GLOBALSEARCH::offer(SEARCHRESULT found) {
  const PROBLEM& problem = local.program.problem;
  auto isWorse = [&] {
    return !(problem.sense * found.objective < std::min(bestValue, hurdle)) || !local.isFeasible(found);
  };
  if (isWorse()) return;
  bool wasWhole = true;
  for (int j = 0; j < simple.originals; ++j) {
    if (!problem.isInteger(j)) continue;
    const double whole = std::round(found.x[j]) + 0.0;
    if (std::abs(found.x[j] - whole) > 1e-9) return;
    wasWhole &= found.x[j] == whole;
    found.x[j] = whole;
  }
  // Next to a whole number a function may have a value that it doesn't have there.
  if (!wasWhole) local.measure(found);
  if (!wasWhole && isWorse()) return;
  const double cost = local.program.costAt(found.x);
  if (!(cost < bestCost)) return;
  if ((isTrue && !isTrue(found)) || !local.isFounded(found)) return;
  best = found;
  bestCost = cost;
  bestValue = problem.sense * found.objective;
  bestTerms = local.program.evaluator.measured(-1, found.x.data()).size;
  bestAll = simple.evaluated(found.x);
  bestNoise = std::max(noiseAt(found.x), blurAt(bestAll));
  isBestBlurred = local.program.lastBitsOf(found.x) > gapOfClaim(model, bestValue);
  reportSolution(model, found.objective, found.x.data());
}

bool GLOBALSEARCH::run(int most) {
  if (!hasStarted) start();
  for (int i = 0; i < most && !boxes.empty() && !isTired() && !mustEnd(); ++i) {
    BOX box = pop();
    if (box.bound >= cutoff())
      close(box.bound);
    else
      process(std::move(box));
  }
  return boxes.empty();
}

// The first box has all there is, as far as rows and terms don't say better at once.
void GLOBALSEARCH::start() {
  hasStarted = true;
  if (isTaken(SHORTCUT::SWITCHES)) {
    shrinkSwitches(simple, cutoff());
    relaxation.create();
  }
  root = simple.bounds;
  for (int j = 0; j < simple.columns(); ++j)
    if (simple.isInteger[j]) simple.isEmpty |= !root.cut(j, {}, true);
  if (simple.isEmpty || !narrow(simple, root, cutoff(), ROOTROUNDS)) return close(cutoff());
  limit();
  if (!narrow(simple, root, cutoff(), ROOTROUNDS)) return close(cutoff());
  simple.bounds = root;
  isConvex = simple.markNeeds();
  BOX all;
  all.bounds = root;
  push(std::move(all));
}

// Only so far do columns count that nothing else holds back.
void GLOBALSEARCH::limit() {
  unlimited = root;
  const int use = model.parameters.whole(PAR_BOXBOUNDUSE);
  for (int j = 0; j < simple.originals; ++j) {
    const double most = model.parameters[PAR_BOXBOUND] / simple.unit[j];
    double &low = root.lower[j], &high = root.upper[j];
    const INTERVAL before = root.of(j);
    if (use == 1 || (use == 2 && low == -ENDLESS)) low = std::min(std::max(low, -most), high);
    if (use == 1 || (use == 2 && high == ENDLESS)) high = std::max(std::min(high, most), low);
    if (low != before.low || high != before.high) limited.push_back(j);
  }
}

// A point beyond the limits, or at one, is no optimum that the boxes could prove: the way may go on.
bool GLOBALSEARCH::isWithinLimits() const {
  const double most = 0.999 * model.parameters[PAR_BOXBOUND];
  return best.x.empty() ||
         std::all_of(limited.begin(), limited.end(), [&](int j) { return std::abs(best.x[j]) < most; });
}

// Whether the column can always be at its limit instead of beyond it: it is in no term, costs no less there,
// and no row minds, wherever the others are.
bool GLOBALSEARCH::canReturn(int column, int side) const {
  if (simple.isInteger[column] || side * simple.cost[column] < 0) return false;
  bool isInTerm = false;
  for (const TERM& term : simple.terms) {
    isInTerm |= term.result == column;
    term.eachColumn([&](int j) { isInTerm |= j == column; });
  }
  if (isInTerm) return false;
  const double limit = side * model.parameters[PAR_BOXBOUND] / simple.unit[column];
  for (int i = 0; i < simple.rows.lines(); ++i) {
    INTERVAL sum = 0;
    bool isInRow = false;
    for (auto [j, value] : simple.rows.line(i)) {
      isInRow |= j == column;
      sum = sum + value * (j == column ? INTERVAL(limit) : unlimited.of(j));
    }
    if (isInRow && !(sum.low >= simple.rowLower[i] && sum.high <= simple.rowUpper[i])) return false;
  }
  return true;
}

// What the limits have cut off lies in shells around them, ever larger ones up to where numbers count as
// infinite. Each has a box for every side where a column has none of its own: there that one has gone
// farthest.
bool GLOBALSEARCH::isNothingBeyond() {
  constexpr double STEP = 100;
  auto limitOf = [&](int j) { return model.parameters[PAR_BOXBOUND] / simple.unit[j]; };
  auto isDone = [&](int column, int side, double size) {
    BOX box;
    box.depth = 1;
    box.bounds = unlimited;
    bool isLeft = true;
    for (int j : limited) {
      const double far = STEP * size * limitOf(j);
      isLeft &= box.bounds.cut(j, {-far, far}, simple.isInteger[j]);
    }
    const double near = size * limitOf(column);
    isLeft &= box.bounds.cut(column, side > 0 ? INTERVAL{near, ENDLESS} : INTERVAL{-ENDLESS, -near},
                             simple.isInteger[column]);
    if (!isLeft || !narrow(simple, box.bounds, cutoff(), ROOTROUNDS)) return true;
    relaxation.begin({});
    return !relax(box) && !model.stopCode;
  };
  for (double size = 1; size * model.parameters[PAR_BOXBOUND] < INFINITE; size *= STEP)
    for (int j : limited)
      for (int side : {-1, 1})
        if (mustStop(model, 0) || !(canReturn(j, side) || isDone(j, side, size))) return false;
  return true;
}

bool GLOBALSEARCH::isProven() const {
  const double gap = best.x.empty() ? 0 : gapOfClaim(model, bestValue);
  return hasStarted && boxes.empty() && leastClosed >= bestValue - gap && isWithinLimits() && !isBestBlurred;
}

bool GLOBALSEARCH::solveLinearly() {
  constexpr double FIRST = 2e4, SHARE = 0.1; // in simplex iterations; of all work
  constexpr double ITERATION = 300;          // effort
  double left = std::max(FIRST, SHARE * (work() - linearWork)) - linearWork;
  if (!isConvex || boxes.empty() || left < SHARE * FIRST || !isTaken(SHORTCUT::LINEARLY)) return false;
  MODEL apart; // whose points are none of the problem's
  apart.parameters = model.parameters;
  apart.began = model.began;
  apart.deadline = model.deadline;
  apart.callbackData = &model;
  apart.callback = [](int, int, void* outer) -> int { return mustStop(*static_cast<MODEL*>(outer), 0); };
  BOX all;
  all.bounds = root;
  relaxation.begin({planes, {}});
  bool isLeft = relax(all, searchFrom(middleOf(root), &root));
  while (isLeft && left > 0 && !model.stopCode) {
    apart.parameters.put(PAR_USEHURDLE, cutoff() < INFINITE);
    apart.parameters.put(PAR_HURDLE, std::min(cutoff(), INFINITE));
    apart.parameters.put(PAR_MIPITERLIMIT, left);
    RESULT found;
    (void)solveLinearInteger(apart, relaxation.withIntegers(), found);
    const double used = std::max<double>(found.simplexIterations, apart.effort / ITERATION);
    left -= used;
    linearWork += used;
    model.effort += std::exchange(apart.effort, 0);
    const bool isSolved =
        !apart.stopCode && (found.status == STATUS_OPTIMAL || found.status == STATUS_INFEASIBLE);
    if (isSolved) isLeft = found.status == STATUS_OPTIMAL && found.bound < cutoff();
    if (!isLeft || !found.hasPoint || model.stopCode) break;
    // Where it had to end early, whole numbers that it has found may be good ones all the same.
    const size_t before = relaxation.cuts.size();
    for (const std::vector<double>& at : {found.x, searchFrom(found.x)})
      if (!at.empty()) addCuts(simple, root, at, -ENDLESS, 0, relaxation);
    if (!isSolved || relaxation.cuts.size() == before) break; // if no cut is new, digits tell no more
  }
  planes = relaxation.cuts;
  if (!isLeft) endAt(cutoff());
  return !isLeft;
}

void GLOBALSEARCH::endAt(double bound) {
  hasStarted = true;
  boxes.clear();
  openBounds.clear();
  leastClosed = bound;
}

bool GLOBALSEARCH::mustEnd() {
  PROGRESS& progress = model.progress;
  progress.steps = steps;
  progress.open = open();
  progress.iterations = relaxation.iterations + local.program.iterationsBefore;
  if (std::isfinite(bound())) progress.bound = local.program.problem.sense * bound();
  return mustStopSearch(model);
}

// For a heap: whether the other box comes first.
bool GLOBALSEARCH::isLater(const BOX& a, const BOX& b) const {
  return isDeepestFirst && a.depth != b.depth ? a.depth < b.depth : a.bound > b.bound;
}

// In bytes, about. Both parts of a box share where they start.
double GLOBALSEARCH::sizeOf(const BOX& box) const {
  constexpr double SHARE = 0.5, PLACES = 200; // what it takes to find them again
  double start = 0;
  if (box.start)
    for (const CUT& cut : box.start->cuts)
      start += sizeof(CUT) + sizeof(MATRIX::ENTRY) * (cut.sum.size() + 1);
  return sizeof(BOX) + PLACES + 3 * sizeof(double) * simple.columns() + SHARE * start;
}

void GLOBALSEARCH::push(BOX box) {
  constexpr double MOST = 4e8;
  auto later = [&](const BOX& a, const BOX& b) { return isLater(a, b); };
  openBounds.insert(box.bound);
  openSize += sizeOf(box);
  boxes.push_back(std::move(box));
  if (!isDeepestFirst && openSize > MOST) {
    // They would fill the memory in time; from the deepest on, there will soon be no more of them.
    isDeepestFirst = true;
    std::make_heap(boxes.begin(), boxes.end(), later);
  } else {
    std::push_heap(boxes.begin(), boxes.end(), later);
  }
}

GLOBALSEARCH::BOX GLOBALSEARCH::pop() {
  std::pop_heap(boxes.begin(), boxes.end(), [&](const BOX& a, const BOX& b) { return isLater(a, b); });
  BOX box = std::move(boxes.back());
  boxes.pop_back();
  openSize -= sizeOf(box);
  openBounds.erase(openBounds.find(box.bound));
  return box;
}

void GLOBALSEARCH::process(BOX box) {
  constexpr int REPEATS = 3;
  constexpr double MUCH = 0.3, EFFORT = 1000; // apart from the simplex method's
  ++steps;
  model.effort += EFFORT + simple.columns();
  if (!narrow(simple, box.bounds, cutoff(), ROUNDS)) return close(cutoff());
  relaxation.begin(box.start ? *box.start : WARMSTART());
  const double before = box.bound;
  for (int repeat = 0; repeat < REPEATS; ++repeat) {
    const bool isLeft = box.depth == 0 ? relax(box, bestAll) : relax(box);
    if (repeat == 0) splitter.learn(box.split, box.isAbove, std::min(box.bound, cutoff()) - before);
    if (!isLeft) return close(std::max(box.bound, cutoff()));
    if (model.stopCode) return push(std::move(box));
    findPoints(box, repeat == 0);
    if (box.bound >= cutoff()) return close(box.bound);
    const BOUNDS old = box.bounds;
    if (isTaken(SHORTCUT::COSTS) && !narrowByCosts(box)) return close(cutoff());
    if (greatestLoss(old, box.bounds) < MUCH) break;
  }
  if (box.depth == 0) {
    if (isTaken(SHORTCUT::SHRINKING) && !shrink(box)) return close(cutoff());
    root = box.bounds;
  }
  split(std::move(box));
}

// What its bound may still rise by, as far as that can be known.
double GLOBALSEARCH::gapOf(const BOX& box) const {
  return std::min(bestValue - box.bound, std::max(1.0, std::abs(box.bound)));
}

// Solves the box's relaxation, with more cuts as long as they help, and some where a good point is known.
// False: there is nothing in the box, or nothing better.
bool GLOBALSEARCH::relax(BOX& box, const std::vector<double>& known) {
  constexpr int FIRSTCUTS = 40, CUTS = 4;
  constexpr double WORTH = 0.1;     // of the gap
  constexpr size_t MANYTERMS = 100; // with fewer, every cut is cheap
  const bool isFirst = box.depth == 0;
  auto add = [&](const std::vector<double>& at, double least) {
    const double worth =
        isFirst || simple.terms.size() < MANYTERMS ? 0 : WORTH * gapOf(box) / simple.terms.size();
    return addCuts(simple, box.bounds, at, least, worth, relaxation);
  };
  relaxation.setBox(box.bounds);
  add(box.x.empty() ? middleOf(box.bounds) : into(box.bounds, box.x), -ENDLESS);
  if (!known.empty()) add(into(box.bounds, known), -ENDLESS);
  for (int round = 0;; ++round) {
    const PROOF proof = relaxation.solve();
    box.x = relaxation.x;
    if (proof == PROOF_INFEASIBLE) return false;
    if (model.stopCode) return true;
    const double before = box.bound;
    box.bound = std::max(box.bound, relaxation.bound);
    if (box.bound >= cutoff()) return false;
    if (proof == PROOF_NONE || round == (isFirst ? FIRSTCUTS : CUTS)) return true;
    if (round > 0 && !(box.bound - before > WORTH * gapOf(box))) return true;
    if (add(relaxation.x, LINEARTOLERANCE) == 0) return true;
  }
}

// What a column may move by costs no more than there is room for. False: nothing is left.
bool GLOBALSEARCH::narrowByCosts(BOX& box) {
  const double room = cutoff() - relaxation.bound;
  for (int j = 0; j < simple.columns() && std::isfinite(room); ++j) {
    const double cost = relaxation.reducedCost[j],
                 reach = room / std::abs(cost) * (1 + LINEARTOLERANCE) + LINEARTOLERANCE;
    const auto [low, high] = box.bounds.of(j);
    if (std::abs(cost) < LINEARTOLERANCE || !(reach < high - low)) continue;
    const INTERVAL left = cost > 0 ? INTERVAL{-ENDLESS, low + reach} : INTERVAL{high - reach, ENDLESS};
    if (!box.bounds.cut(j, left, simple.isInteger[j])) return false;
  }
  return narrow(simple, box.bounds, cutoff(), ROUNDS);
}

// Once, at the root: how far each column of a term can go at all while the objective is better than the best
// one. False: nowhere.
bool GLOBALSEARCH::shrink(BOX& box) {
  constexpr int PASSES = 3;
  constexpr double MUCH = 0.1, MOSTWORK = 20'000;
  std::vector<char> isArgument(simple.columns()), isBent(simple.columns());
  for (const TERM& term : simple.terms) {
    if (!simple.needs[term.result]) continue;
    const bool isHeldSquare = term.kind == TERM_CURVE && term.curve.kind == CURVE_POWER &&
                              term.curve.exponent == 2 && simple.needs[term.result] == FROMBELOW;
    term.eachColumn([&](int j) { isArgument[j] = true, isBent[j] |= !isHeldSquare; });
  }
  // Planes that touch a square are as close in a wide range as in a narrow one: one of a sum gains nothing if
  // all of the sum's columns are shrunk for others.
  for (const TERM& term : simple.terms) {
    if (term.kind != TERM_SUM || isBent[term.result]) continue;
    auto isShrunk = [&](const MATRIX::ENTRY& entry) {
      return entry.index == term.result || isArgument[entry.index];
    };
    if (std::ranges::all_of(simple.rows.line(term.a), isShrunk)) isArgument[term.result] = false;
  }
  const double work = relaxation.iterations + MOSTWORK;
  relaxation.begin({});
  for (int pass = 0; pass < PASSES && relaxation.iterations < work && !isTired(); ++pass) {
    if (!relax(box, bestAll)) return false;
    if (std::isfinite(cutoff())) {
      CUT better;
      better.low = simple.constant - cutoff();
      for (int j = 0; j < simple.columns(); ++j)
        if (simple.cost[j] != 0) better.sum.push_back({j, -simple.cost[j]});
      relaxation.add(std::move(better));
    }
    const BOUNDS old = box.bounds;
    for (int j = 0; j < simple.columns(); ++j)
      if (isArgument[j] && !isTired() && !shrinkColumn(box, j)) return false;
    if (model.stopCode) return true;
    if (!narrow(simple, box.bounds, cutoff(), ROOTROUNDS)) return false;
    if (greatestLoss(old, box.bounds) < MUCH) break;
  }
  relaxation.begin({});
  return relax(box, bestAll);
}

bool GLOBALSEARCH::shrinkColumn(BOX& box, int column) {
  constexpr double NARROW = 1e-6;
  if (box.bounds.of(column).width() < NARROW) return true;
  std::vector<double> cost(simple.columns());
  for (int side : {1, -1}) {
    if (mustStop(model, 0)) return true;
    cost[column] = side;
    const PROOF proof = relaxation.solve(cost, 0);
    if (proof == PROOF_INFEASIBLE) return false;
    if (proof == PROOF_NONE || !std::isfinite(relaxation.bound)) continue;
    const double found = relaxation.bound - LINEARTOLERANCE * std::max(1.0, relaxation.boundSize);
    const INTERVAL left = side > 0 ? INTERVAL{found, ENDLESS} : INTERVAL{-ENDLESS, -found};
    if (!box.bounds.cut(column, left, simple.isInteger[column])) return false;
  }
  return true;
}

// The relaxation's own point may be a corner that no local search finds. Others are worth a search.
void GLOBALSEARCH::findPoints(const BOX& box, bool mayTakeLong) {
  constexpr double SHARE = 0.1;
  std::vector<double> x = box.x;
  for (int j = 0; j < simple.originals; ++j)
    if (simple.isInteger[j]) x[j] = std::round(x[j]);
  SEARCHRESULT point;
  point.x = simple.inUsersUnits(x);
  for (int j = 0; j < simple.originals; ++j) // relaxations may overstep bounds by next to nothing
    point.x[j] = local.program.within(j, point.x[j]);
  local.measure(point);
  if (local.program.problem.sense * point.objective < bestValue && local.isFeasible(point))
    offer(point);
  else if (isTaken(SHORTCUT::BOXSEARCHES) &&
           (box.depth == 0 || (mayTakeLong && localWork < SHARE * relaxation.iterations)))
    searchFrom(x);
}

// From the first columns of x, with the integers there; or within a box, where these are columns like others.
// Returns where it ended, with all columns.
std::vector<double> GLOBALSEARCH::searchFrom(const std::vector<double>& x, const BOUNDS* box) {
  constexpr double DEAR = 50; // an iteration of a local search next to one of the simplex method
  PROGRAM& program = local.program;
  const KEPTBOUNDS kept(program);
  for (int j = 0; j < simple.originals && box; ++j) {
    program.lower[j] = program.within(j, box->lower[j] * simple.unit[j]);
    program.upper[j] = program.within(j, box->upper[j] * simple.unit[j]);
  }
  program.startFrom(simple.inUsersUnits(x), !box);
  const SEARCHRESULT found = local.search(true);
  program.iterationsBefore += found.iterations;
  localWork += DEAR * found.iterations;
  ++localSearches;
  if (found.x.empty()) return {};
  offer(found);
  return simple.evaluated(found.x);
}

// For a box that is convex but for its integers. A local search solves it without them, and the planes that
// touch there are the proof; where its last digits are wrong, so are those next to it on the way to the
// relaxation's point. False: the box is done with.
bool GLOBALSEARCH::solveConvex(BOX& box) {
  constexpr double WORTH = 0.01, NEXT = 0.1; // of the gap, of the way
  const std::vector<double> solved = searchFrom(box.x, &box.bounds);
  std::vector<double> near = solved;
  double rise;
  do {
    const double before = box.bound;
    if (!relax(box, near)) return close(std::max(box.bound, cutoff())), false;
    if (model.stopCode) return push(std::move(box)), false;
    rise = box.bound - before;
    for (size_t j = 0; j < near.size(); ++j) near[j] = solved[j] + NEXT * (box.x[j] - solved[j]);
  } while (rise > WORTH * gapOf(box));
  findPoints(box, true);
  return true;
}

void GLOBALSEARCH::split(BOX box) {
  if (model.stopCode) return push(std::move(box));
  box.split = splitter.choose(box.bounds, relaxation, cutoff());
  if (box.split.column < 0) {
    if (!solveConvex(box)) return;
    box.split = splitter.choose(box.bounds, relaxation, cutoff());
    if (box.split.column < 0) box.split = splitter.chooseWhole(box.bounds, relaxation.x);
    // In a box that is next to a point, the ends of the columns alone say nearly all.
    if (box.split.column < 0)
      return close(std::max(box.bound, std::min(simple.leastIn(box.bounds), cutoff())));
  }
  box.start = std::make_shared<const WARMSTART>(relaxation.finish());
  ++box.depth;
  BOX below = box, above = box;
  below.bounds.upper[box.split.column] = box.split.low;
  above.bounds.lower[box.split.column] = box.split.high;
  below.isAbove = false;
  above.isAbove = true;
  push(std::move(below));
  push(std::move(above));
  if (isDue(box)) dive(std::move(box));
}

// Whether it is time to look for whole numbers: at first often, later the more seldom the more has been
// tried.
bool GLOBALSEARCH::isDue(const BOX& box) const {
  constexpr double SHARE = 0.1, SHAREFORFIRST = 0.5;
  return box.split.isFraction &&
         (box.depth == 1 || diveWork < (best.x.empty() ? SHAREFORFIRST : SHARE) * relaxation.iterations);
}

// Fixes the column that is closest to a whole number, solves the relaxation again, and so on until all are
// whole. The relaxation is another one afterwards.
void GLOBALSEARCH::dive(BOX box) {
  const double before = relaxation.iterations;
  relaxation.begin(*box.start);
  bool isLeft = true;
  while (isLeft && !model.stopCode) {
    const int j = closestToWhole(local.program.problem, box.x);
    if (j < 0) {
      findPoints(box, false);
      searchFrom(box.x);
      break;
    }
    const BOX open = box;
    const double nearest = std::round(open.x[j]), next = nearest + (nearest < open.x[j] ? 1 : -1);
    for (double value : {nearest, next}) {
      box = open;
      box.bounds.lower[j] = box.bounds.upper[j] = value;
      isLeft = narrow(simple, box.bounds, cutoff(), ROUNDS) && relax(box);
      if (isLeft || model.stopCode) break;
    }
  }
  diveWork += relaxation.iterations - before;
}

} // namespace persa
