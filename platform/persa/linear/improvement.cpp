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
  return sofar > 3 * SECOND && fruitless <= 0.08 * sofar && total <= 0.8 * sofar;
}

int IMPROVEMENT::solution(double& value, double* x) {
  const double start = model.effort;
  PLAN plan{{model_->bestSolution(), model_->bestSolution() + model_->getNumCols()},
            model_->getMinimizationObjValue()};
  const double before = plan.value;
  while (model.effort - start < 0.5 * SECOND && !mustStop(model, 0)) {
    KIND& kind = cheapestKind(plan);
    const double effort = model.effort;
    const OUTCOME outcome = improve(plan, kind);
    kind.spent += model.effort - effort;
    kind.gains += outcome == GAIN;
    if (outcome == SEARCHED)
      kind.size = std::min(1.3 * kind.size, std::max(30.0, 0.6 * model_->numberIntegers()));
    if (outcome == UNFINISHED) kind.size = std::max(0.8 * kind.size, 5.0);
  }
  total += model.effort - start;
  fruitless += model.effort - start;
  if (plan.value >= before) return 0;
  fruitless /= 2;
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

// A random integer and its neighbours, through rows and across continuous columns.
std::vector<bool> IMPROVEMENT::chooseFree(const PLAN& plan, const KIND& kind) {
  const CoinPackedMatrix& matrix = *whole().getMatrixByCol();
  const int columns = whole().getNumCols();
  std::vector<bool> isFree(columns), isSeen(columns), isDone(whole().getNumRows());
  std::vector<int> integers, queue;
  for (int j = 0; j < columns; ++j)
    if (isInteger(j)) integers.push_back(j);
  if (integers.empty()) return isFree;
  auto see = [&](int j) {
    if (!isSeen[j]) queue.push_back(j);
    isSeen[j] = true;
  };
  const int wanted = int(std::min(kind.size, double(integers.size())));
  for (int found = 0, tries = 0; found < wanted && tries < 2 * wanted; ++tries) {
    see(integers[random() % integers.size()]);
    for (size_t next = 0; next < queue.size() && found < wanted; ++next) {
      const int j = queue[next];
      if (isInteger(j)) {
        isFree[j] = true;
        found += !kind.leavesZeros || std::abs(plan.x[j]) > 0.5;
      }
      const int* first = matrix.getIndices() + matrix.getVectorStarts()[j];
      std::vector<int> rows(first, first + matrix.getVectorLengths()[j]);
      std::shuffle(rows.begin(), rows.end(), random);
      for (int i : rows) {
        if (isDone[i]) continue;
        isDone[i] = true;
        for (int neighbour : closest(i, plan)) see(neighbour);
      }
    }
    queue.clear();
  }
  return isFree;
}

IMPROVEMENT::OUTCOME IMPROVEMENT::improve(PLAN& plan, const KIND& kind) {
  const OsiClpSolverInterface& all = whole();
  const std::vector<bool> isFree = chooseFree(plan, kind);
  const double limit = model.effort + std::clamp(0.05 * (model.effort - begun), 0.1 * SECOND, 5 * SECOND);
  CLPSOLVER part;
  part.messageHandler()->setLogLevel(0);
  part.loadProblem(*all.getMatrixByCol(), all.getColLower(), all.getColUpper(), all.getObjCoefficients(),
                   all.getRowLower(), all.getRowUpper());
  double offset;
  all.getDblParam(OsiObjOffset, offset);
  part.setDblParam(OsiObjOffset, offset);
  listenTo(*part.getModelPtr(), model, COUNTING, limit);
  for (int j = 0; j < all.getNumCols(); ++j) {
    if (!all.isInteger(j)) continue;
    part.setInteger(j);
    const double x = std::round(plan.x[j]);
    if (isInteger(j) && !isFree[j] && (!kind.leavesZeros || x != 0)) part.setColBounds(j, x, x);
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
