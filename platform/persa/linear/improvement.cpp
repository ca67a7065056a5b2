#include "platform/persa/linear/improvement.h"

#include <CbcEventHandler.hpp>
#include <CbcHeuristicDiveCoefficient.hpp>
#include <CbcModel.hpp>
#include <CglMixedIntegerRounding2.hpp>
#include <OsiPresolve.hpp>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>
#include <queue>
#include <tuple>

namespace persa {

namespace {

constexpr double SECOND = 1e7; // about the effort that a usual machine makes in one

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

IMPROVEMENT::IMPROVEMENT(CbcModel& tree, MODEL& model)
    : CbcHeuristic(tree), model(model), begun(model.effort) {}

bool IMPROVEMENT::shouldHeurRun(int where) {
  constexpr int AFTERROOT = 2, PLACES = 7;
  if ((where & PLACES) < AFTERROOT || model_->parentModel() || !model_->bestSolution()) return false;
  const double sofar = model.effort - begun; // most proofs are there before a better plan would help
  return sofar > 3 * SECOND && fruitless <= share() * sofar && total <= 10 * share() * sofar;
}

// Of the effort, for rounds without a gain. Where the bound is near, the proof may be, too, and little is
// left to gain.
double IMPROVEMENT::share() const {
  const double value = model_->getMinimizationObjValue(), bound = model_->getBestPossibleObjValue();
  const double gap = std::abs(value - bound) / std::max({1e-9, std::abs(value), std::abs(bound)});
  return std::min(0.02 + 0.2 * gap, 0.08);
}

int IMPROVEMENT::solution(double& value, double* x) {
  const double start = model.effort;
  PLAN plan{{model_->bestSolution(), model_->bestSolution() + model_->getNumCols()},
            model_->getMinimizationObjValue()};
  const double before = plan.value;
  const double patience = std::min(0.5 * SECOND, share() * (start - begun));
  while (model.effort - start < patience && !mustStop(model, 0)) {
    KIND& kind = cheapestKind(plan);
    const double effort = model.effort, limit = std::clamp(0.05 * (effort - begun), 0.1 * SECOND, 5 * SECOND);
    const OUTCOME outcome = improve(plan, kind, effort + limit);
    const double spent = model.effort - effort;
    kind.spent += spent;
    kind.gains += outcome == GAIN;
    if (outcome == SEARCHED)
      kind.size = std::min((spent < 0.1 * limit ? 1.4 : 1.1) * kind.size,
                           std::max(30.0, 0.6 * model_->numberIntegers()));
    if (outcome == UNFINISHED) kind.size = std::max(0.8 * kind.size, 5.0);
  }
  total += model.effort - start;
  fruitless += model.effort - start;
  if (plan.value >= before) return 0;
  fruitless = 0;
  if (plan.value >= value) return 0;
  value = plan.value;
  std::copy(plan.x.begin(), plan.x.end(), x);
  return 1;
}

const OsiClpSolverInterface& IMPROVEMENT::whole() const {
  return dynamic_cast<const OsiClpSolverInterface&>(*model_->continuousSolver());
}

// Not the columns that only happen to be whole: fixed, they leave no way to a better plan.
bool IMPROVEMENT::isInteger(int column) const {
  return whole().isInteger(column) && !whole().isOptionalInteger(column);
}

// Plans that consist of few things chosen from many are better changed by leaving all others open.
IMPROVEMENT::KIND& IMPROVEMENT::cheapestKind(const PLAN& plan) {
  int integers = 0, used = 0;
  for (size_t j = 0; j < plan.x.size(); ++j) {
    if (!isInteger(int(j))) continue;
    ++integers;
    used += std::abs(plan.x[j]) > 0.5;
  }
  return 4 * used < integers && kinds[1].price() < kinds[0].price() ? kinds[1] : kinds[0];
}

// The columns of a row that matter most to the plan.
std::vector<int> IMPROVEMENT::closest(int row, const PLAN& plan) const {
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
std::vector<double> IMPROVEMENT::slacks(const PLAN& plan) const {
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
std::vector<bool> IMPROVEMENT::chooseFree(const PLAN& plan, const KIND& kind) {
  const int columns = whole().getNumCols();
  const std::vector<double> slack = slacks(plan);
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
        for (int j : closest(place - columns, plan)) next.push({legs, length, j});
        continue;
      }
      if (isInteger(place)) {
        isFree[place] = true;
        found += !kind.leavesZeros || std::abs(plan.x[place]) > 0.5;
      }
      for (int i : rowsOf(place, slack))
        next.push({legs + isStar, length += 2.0 * double(random()) / double(random.max()), columns + i});
    }
  }
  return isFree;
}

IMPROVEMENT::OUTCOME IMPROVEMENT::improve(PLAN& plan, const KIND& kind, double limit) {
  const OsiClpSolverInterface& all = whole();
  const std::vector<bool> isFree = chooseFree(plan, kind);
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
    else if (!isFree[j] && (!kind.leavesZeros || x != 0))
      part.setColBounds(j, x, x);
  }
  model.effort += 20.0 * all.getNumElements(); // this, too, takes a while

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
  CglMixedIntegerRounding2 cuts;
  tree.addCutGenerator(&cuts, ATROOT);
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
