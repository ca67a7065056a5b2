#include "platform/persa/linear/improvement.h"
#include "platform/persa/linear/rounding_cuts.h"

#include <CbcEventHandler.hpp>
#include <CbcHeuristicDiveCoefficient.hpp>
#include <CbcModel.hpp>
#include <CglProbing.hpp>
#include <OsiPresolve.hpp>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>
#include <queue>
#include <tuple>

namespace persa {

namespace {

// Ends the search of a part that takes long.
class LIMITER : public CbcEventHandler {
public:
  LIMITER(const MODEL& model, double limit) : model(&model), limit(limit) {}
  CbcEventHandler* clone() const override { return new LIMITER(*this); }
  CbcAction event(CbcEvent) override { return model->stopCode || model->effort > limit ? stop : noAction; }

private:
  const MODEL* model;
  double limit;
};

} // namespace

IMPROVEMENT::IMPROVEMENT(CbcModel& tree, MODEL& model, const PLANS& plans)
    : CbcHeuristic(tree), model(model), plans(plans), begun(model.effort) {}

// Without a plan there is one attempt to find one. The root's cuts, which gain most at first, keep their
// share.
bool IMPROVEMENT::shouldHeurRun(int where) {
  constexpr int AFTERROOT = 2, PLACES = 7;
  constexpr double LITTLE = SECOND, WITHCUTS = 0.6, MOST = 0.8;
  isRootDone |= (where & PLACES) >= AFTERROOT;
  const double sofar = model.effort - begun;
  if (model_->parentModel() || sofar < LITTLE) return false; // most proofs are there before
  if (plan.x.empty() && !model_->bestSolution()) return !hasLooked;
  return fruitless <= std::min(share() * sofar, 0.5 * SECOND + 0.1 * sofar) &&
         total <= (isRootDone ? MOST : WITHCUTS) * sofar;
}

// Of the effort, for rounds without a gain. Where the bound is near, the proof may be, too.
double IMPROVEMENT::share() const {
  const double value = std::min(plan.value, model_->getMinimizationObjValue()),
               bound = model_->getBestPossibleObjValue();
  const double gap = std::abs(value - bound) / std::max({1e-9, std::abs(value), std::abs(bound)});
  return std::min(0.05 + 0.5 * gap, 0.4);
}

int IMPROVEMENT::solution(double& value, double* x) {
  constexpr double PATIENCE = 2 * SECOND; // after a gain
  const double start = model.effort, most = std::max(0.5 * SECOND, 0.2 * (start - begun));
  if (model_->bestSolution() && model_->getMinimizationObjValue() < plan.value)
    plan = {{model_->bestSolution(), model_->bestSolution() + model_->getNumCols()},
            model_->getMinimizationObjValue()};
  if (plan.x.empty()) plan = firstPlan();
  hasLooked = true;
  if (plan.x.empty()) return 0;
  plans.tell(plan.value, plan.x);
  double latest = model.effort; // gain
  fruitless += latest - start;
  while (model.effort < std::min(latest + PATIENCE, start + most) && !mustStop(model, 0)) {
    const double before = model.effort;
    if (improveOnce()) {
      plans.tell(plan.value, plan.x);
      latest = model.effort;
      fruitless = 0;
    } else {
      fruitless += model.effort - before;
    }
  }
  total += model.effort - start;
  if (plan.value >= value) return 0;
  value = plan.value;
  std::copy(plan.x.begin(), plan.x.end(), x);
  return 1;
}

// One round, which tells its kind how many integers to free in the next one.
bool IMPROVEMENT::improveOnce() {
  KIND& kind = nextKind();
  const double value = plan.value, begin = model.effort,
               limit = std::max(patience, std::min(0.02 * (begin - begun), 0.5 * SECOND));
  const OUTCOME outcome = improve(kind, begin + limit);
  const double spent = model.effort - begin;
  constexpr double MEMORY = 0.9, LEAST = 5;
  kind.spent = MEMORY * kind.spent + spent;
  kind.gained = MEMORY * kind.gained + value - plan.value;
  if (outcome == SEARCHED)
    kind.size = std::min((spent < 0.1 * limit ? 1.4 : 1.1) * kind.size,
                         std::max(30.0, 0.6 * model_->numberIntegers()));
  if (outcome == UNFINISHED && kind.size <= LEAST)
    patience = std::min(2 * patience, 5 * SECOND); // it may have seen next to nothing
  if (outcome == UNFINISHED) kind.size = std::max(0.8 * kind.size, LEAST);
  return outcome == GAIN;
}

// One that is known, or the relaxation's integers: rounded, or else with no fraction lost.
IMPROVEMENT::PLAN IMPROVEMENT::firstPlan() const {
  if (!plans.known.empty())
    if (PLAN known = completed(plans.known); !known.x.empty()) return known;
  const double* relaxed = model_->solver()->getColSolution();
  std::vector<double> nearest, above;
  for (int j = 0; j < model_->getNumCols(); ++j) {
    nearest.push_back(std::round(relaxed[j]));
    above.push_back(std::ceil(relaxed[j] - 1e-6));
  }
  PLAN rounded = completed(nearest);
  return rounded.x.empty() ? completed(above) : rounded;
}

// The rest as good as it can be with these integers.
IMPROVEMENT::PLAN IMPROVEMENT::completed(const std::vector<double>& x) const {
  std::unique_ptr<OsiSolverInterface> fixed(whole().clone());
  listenTo(*dynamic_cast<OsiClpSolverInterface&>(*fixed).getModelPtr(), model, COUNTING);
  for (int j = 0; j < fixed->getNumCols(); ++j)
    if (isInteger(j)) {
      const double value = std::clamp(x[j], fixed->getColLower()[j], fixed->getColUpper()[j]);
      fixed->setColBounds(j, value, value);
    }
  fixed->setDblParam(OsiDualObjectiveLimit, COIN_DBL_MAX); // a plan that is known is no better than itself
  fixed->resolve();
  if (!fixed->isProvenOptimal()) return {};
  const double* found = fixed->getColSolution();
  return {{found, found + fixed->getNumCols()}, fixed->getObjValue()};
}

const OsiClpSolverInterface& IMPROVEMENT::whole() const {
  return dynamic_cast<const OsiClpSolverInterface&>(*model_->continuousSolver());
}

// Not the columns that only happen to be whole: fixed, they leave no way to a better plan.
bool IMPROVEMENT::isInteger(int column) const {
  return whole().isInteger(column) && !whole().isOptionalInteger(column);
}

// Mostly the kind that has gained most for its effort lately; but each has its turn. Only plans that consist
// of few things chosen from many are changed by leaving all others open.
IMPROVEMENT::KIND& IMPROVEMENT::nextKind() {
  constexpr unsigned TURN = 3;
  int integers = 0, used = 0;
  for (size_t j = 0; j < plan.x.size(); ++j) {
    if (!isInteger(int(j))) continue;
    ++integers;
    used += std::abs(plan.x[j]) > 0.5;
  }
  const int count = 4 * used < integers ? 3 : 2;
  if (++rounds % TURN == 0) return kinds[rounds / TURN % count];
  return *std::max_element(kinds, kinds + count,
                           [](const KIND& a, const KIND& b) { return a.rate() < b.rate(); });
}

// The columns of a row that matter most to the plan.
std::vector<int> IMPROVEMENT::closest(int row) const {
  constexpr size_t FEW = 8;
  const CoinPackedMatrix& rows = *whole().getMatrixByRow();
  const int* first = rows.getIndices() + rows.getVectorStarts()[row];
  std::vector<int> columns(first, first + rows.getVectorLengths()[row]);
  if (columns.size() <= FEW) return columns;
  const double* price = whole().getReducedCost();
  auto distance = [&](int j) { return std::abs(plan.x[j]) > 1e-6 ? -1 : std::abs(price[j]); };
  std::nth_element(columns.begin(), columns.begin() + FEW, columns.end(),
                   [&](int a, int b) { return distance(a) < distance(b); });
  columns.resize(FEW);
  return columns;
}

// How far each row is from its limits; rounding errors say nothing.
std::vector<double> IMPROVEMENT::slacks() const {
  std::vector<double> slack(whole().getNumRows());
  whole().getMatrixByCol()->times(plan.x.data(), slack.data());
  for (size_t i = 0; i < slack.size(); ++i)
    slack[i] =
        std::max(1e-6, std::min(slack[i] - whole().getRowLower()[i], whole().getRowUpper()[i] - slack[i]));
  return slack;
}

// The rows of a column, first those that bind soonest when it moves.
std::vector<int> IMPROVEMENT::rowsOf(int column, const std::vector<double>& slack) {
  const CoinPackedMatrix& matrix = *whole().getMatrixByCol();
  std::vector<std::tuple<double, unsigned, int>> order;
  for (CoinBigIndex k = matrix.getVectorFirst(column); k < matrix.getVectorLast(column); ++k) {
    const int i = matrix.getIndices()[k];
    order.push_back({slack[i] / std::abs(matrix.getElements()[k]), unsigned(random()), i});
  }
  std::sort(order.begin(), order.end());
  std::vector<int> rows;
  for (const auto& [distance, dice, i] : order) rows.push_back(i);
  return rows;
}

// Integers that hang together, through rows and across continuous columns. In every other round all that are
// around one continuous column come first, so that it can move far: a job to another place of a schedule.
std::vector<bool> IMPROVEMENT::chooseFree(const KIND& kind) {
  const int columns = whole().getNumCols();
  const std::vector<double> slack = slacks();
  std::vector<bool> isFree(columns), isDone(columns + slack.size()); // the rows stand behind the columns
  std::vector<int> integers, others;
  for (int j = 0; j < columns; ++j) (isInteger(j) ? integers : others).push_back(j);
  if (integers.empty()) return isFree;
  const bool isStar = random() % 2 && !others.empty();
  const std::vector<int>& starts = isStar ? others : integers;
  const int wanted = int(std::min(kind.size, double(integers.size())));
  for (int found = 0, tries = 0; found < wanted && tries < 2 * wanted; ++tries) {
    using PLACE = std::tuple<int, double, int>; // legs and length of the way there, and a column or row
    std::priority_queue<PLACE, std::vector<PLACE>, std::greater<PLACE>> next;
    next.push({0, 0, starts[random() % starts.size()]});
    while (!next.empty() && found < wanted) {
      auto [legs, length, place] = next.top();
      next.pop();
      if (isDone[place]) continue;
      isDone[place] = true;
      if (place >= columns) {
        for (int j : closest(place - columns)) next.push({legs, length, j});
        continue;
      }
      if (isInteger(place)) {
        isFree[place] = true;
        found += kind.neighbourhood != WITHZEROS || std::abs(plan.x[place]) > 0.5;
      }
      for (int i : rowsOf(place, slack))
        next.push({legs + isStar, length += 2.0 * double(random()) / double(random.max()), columns + i});
    }
  }
  return isFree;
}

// Integers of which the relaxation thinks otherwise than the plan, or isn't sure.
std::vector<bool> IMPROVEMENT::chooseDoubted(const KIND& kind) {
  const double* relaxed = model_->solver()->getColSolution();
  std::vector<std::pair<double, int>> order;
  for (int j = 0; j < whole().getNumCols(); ++j) {
    if (!isInteger(j)) continue;
    const double doubt = std::abs(relaxed[j] - plan.x[j]) + std::abs(relaxed[j] - std::round(relaxed[j]));
    const double dice = double(random()) / double(random.max());
    order.push_back({doubt < 1e-6 ? dice - 1 : doubt + dice, j});
  }
  const size_t wanted = std::min(size_t(kind.size), order.size());
  std::partial_sort(order.begin(), order.begin() + long(wanted), order.end(), std::greater<>());
  std::vector<bool> isFree(whole().getNumCols());
  for (size_t k = 0; k < wanted; ++k) isFree[order[k].second] = true;
  return isFree;
}

IMPROVEMENT::OUTCOME IMPROVEMENT::improve(const KIND& kind, double limit) {
  const OsiClpSolverInterface& all = whole();
  const std::vector<bool> isFree = kind.neighbourhood == RELAXED ? chooseDoubted(kind) : chooseFree(kind);
  CLPSOLVER part;
  part.messageHandler()->setLogLevel(0);
  part.loadProblem(*all.getMatrixByCol(), all.getColLower(), all.getColUpper(), all.getObjCoefficients(),
                   all.getRowLower(), all.getRowUpper());
  double offset;
  all.getDblParam(OsiObjOffset, offset);
  part.setDblParam(OsiObjOffset, offset);
  listenTo(*part.getModelPtr(), model, COUNTING, limit);
  double farthest = 1; // that a continuous column goes; this shows the presolve which rows are switched off
  for (int j = 0; j < all.getNumCols(); ++j)
    if (!isInteger(j)) farthest = std::max(farthest, std::ceil(std::abs(plan.x[j])));
  for (int j = 0; j < all.getNumCols(); ++j) {
    const double x = std::round(plan.x[j]);
    if (all.isInteger(j)) part.setInteger(j);
    if (!isInteger(j))
      part.setColBounds(j, std::max(all.getColLower()[j], -farthest),
                        std::min(all.getColUpper()[j], farthest));
    else if (!isFree[j] && (kind.neighbourhood != WITHZEROS || x != 0))
      part.setColBounds(j, x, x);
  }
  model.effort += 1e-7 * SECOND * all.getNumElements(); // this, too, takes a while

  OsiPresolve presolve;
  std::unique_ptr<OsiSolverInterface> small(presolve.presolvedModel(part, 1e-8, true, 5));
  if (!small) return SEARCHED;
  small->messageHandler()->setLogLevel(0);
  const OUTCOME outcome =
      search(*small, limit,
             plan.value - std::max(model_->getCutoffIncrement(), 1e-7 * std::max(1.0, std::abs(plan.value))));
  if (outcome != GAIN) return outcome;
  presolve.postsolve(true);
  const double *x = part.getColSolution(), *cost = all.getObjCoefficients();
  const double value = std::inner_product(x, x + all.getNumCols(), cost, -offset);
  if (value >= plan.value) return UNFINISHED;
  plan = {{x, x + all.getNumCols()}, value};
  return GAIN;
}

// Leaves the best point of the part in it.
IMPROVEMENT::OUTCOME IMPROVEMENT::search(OsiSolverInterface& part, double limit, double cutoff) {
  constexpr int NODES = 100, STRONG = 5, PASSES = 5, ATROOT = -99;
  CbcModel tree(part);
  padTiny(tree);
  tree.setLogLevel(0);
  tree.solver()->messageHandler()->setLogLevel(0);
  LIMITER limiter(model, limit);
  tree.passInEventHandler(&limiter);
  tree.setCutoff(cutoff);
  tree.setMaximumNodes(NODES);
  tree.setNumberStrong(STRONG);
  hurry(tree, true);
  ROUNDINGCUTS cuts(false);
  tree.addCutGenerator(&cuts, ATROOT);
  CglProbing probing;
  tree.addCutGenerator(&probing, ATROOT);
  tree.setMaximumCutPassesAtRoot(PASSES);
  CbcHeuristicDiveCoefficient dive(tree);
  tree.addHeuristic(&dive);
  CbcRounding rounding(tree);
  tree.addHeuristic(&rounding);
  tree.branchAndBound();
  if (!tree.bestSolution() || tree.getMinimizationObjValue() > cutoff)
    return tree.status() == 0 && model.effort <= limit ? SEARCHED : UNFINISHED;
  for (int j = 0; j < part.getNumCols(); ++j)
    if (part.isInteger(j))
      part.setColBounds(j, std::round(tree.bestSolution()[j]), std::round(tree.bestSolution()[j]));
  listenTo(*dynamic_cast<OsiClpSolverInterface&>(part).getModelPtr(), model, PATIENTLY);
  part.initialSolve();
  return part.isProvenOptimal() ? GAIN : UNFINISHED;
}

} // namespace persa
