#include "platform/persa/linear/integer_tree.h"

#include "platform/persa/persa9.h"

#include <CbcCompareDepth.hpp>
#include <CbcCompareObjective.hpp>
#include <CbcCutGenerator.hpp>
#include <CbcHeuristicDiveCoefficient.hpp>
#include <CbcHeuristicFPump.hpp>
#include <CbcHeuristicGreedy.hpp>
#include <CbcHeuristicRINS.hpp>
#include <CbcModel.hpp>
#include <CglClique.hpp>
#include <CglFlowCover.hpp>
#include <CglGomory.hpp>
#include <CglKnapsackCover.hpp>
#include <CglMixedIntegerRounding2.hpp>
#include <CglProbing.hpp>
#include <CglTwomir.hpp>
#include <ClpFactorization.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

bool hasOnlyBinaries(const OsiSolverInterface& problem) {
  for (int j = 0; j < problem.getNumCols(); ++j)
    if (problem.isInteger(j) && (problem.getColLower()[j] < 0 || problem.getColUpper()[j] > 1)) return false;
  return true;
}

// Whether all coefficients and limits of rows are whole numbers.
bool hasWholeRows(const OsiSolverInterface& problem) {
  auto areWhole = [](const double* value, int count) {
    return std::all_of(value, value + count, [](double one) { return one == std::floor(one); });
  };
  const CoinPackedMatrix& matrix = *problem.getMatrixByCol();
  return areWhole(problem.getRowLower(), problem.getNumRows()) &&
         areWhole(problem.getRowUpper(), problem.getNumRows()) &&
         areWhole(matrix.getElements(), int(matrix.getNumElements()));
}

void addCuts(CbcModel& tree, const PARAMETERS& parameters) {
  constexpr int NEVER = -100, ATROOT = -99, IFUSEFUL = -98, ALWAYS = 1;
  const int nodes = parameters.whole(PAR_CUTNODES), usual = nodes == 0   ? ATROOT
                                                            : nodes == 1 ? ALWAYS
                                                                         : IFUSEFUL;
  auto add = [&](CglCutGenerator& generator, int bit) {
    const int often = !(parameters.whole(PAR_ROOTCUTS) & bit)   ? NEVER
                      : !(parameters.whole(PAR_TREECUTS) & bit) ? ATROOT
                                                                : usual;
    if (often != NEVER) tree.addCutGenerator(&generator, often);
  };
  CglProbing probing;
  // With the objective as a row it cuts off optimal points where integers are not just 0 or 1.
  probing.setUsingObjective(hasOnlyBinaries(*tree.solver()));
  probing.setMaxPass(1);
  probing.setMaxPassRoot(1);
  probing.setMaxProbe(123);
  probing.setMaxProbeRoot(123);
  probing.setMaxLook(10);
  probing.setMaxLookRoot(20);
  probing.setMaxElements(200);
  probing.setMaxElementsRoot(300);
  constexpr int STRONGERROWS = 2, DISAGGREGATION = 1;
  probing.setRowCuts(parameters.whole(PAR_ROOTCUTS) & 32 ? STRONGERROWS + DISAGGREGATION : STRONGERROWS);
  if (parameters.whole(PAR_PROBING)) tree.addCutGenerator(&probing, usual);
  CglGomory gomory;
  gomory.setLimitAtRoot(tree.getNumCols() > 5000 ? 2000 : 1000);
  gomory.setAwayAtRoot(0.005);
  add(gomory, 256);
  CglKnapsackCover knapsack;
  add(knapsack, 64);
  CglClique clique;
  clique.setStarCliqueReport(false);
  clique.setRowCliqueReport(false);
  clique.setMinViolation(0.1);
  add(clique, 2);
  CglMixedIntegerRounding2 rounding;
  rounding.setDoPreproc(1);
  add(rounding, 512);
  CglFlowCover flow;
  add(flow, 4);
  CglTwomir twoStep;
  twoStep.setMaxElements(250);
  twoStep.setAway(0.01);
  add(twoStep, 256);

  // The usual 2 passes in the tree stand for Cbc's usual 4.
  const int columns = tree.getNumCols(), rootPasses = parameters.whole(PAR_ROOTCUTPASSES),
            treePasses = parameters.whole(PAR_TREECUTPASSES);
  tree.setMaximumCutPassesAtRoot(rootPasses >= 0 && rootPasses < 50 ? rootPasses
                                 : columns < 500                    ? -100
                                 : columns < 5000                   ? 100
                                                                    : 50);
  tree.setMaximumCutPasses(treePasses >= 0 && treePasses < 5 ? 2 * treePasses : 10);
  // The root's cuts go on while a pass still gains a little.
  tree.setMinimumDrop(std::min(0.05, 1e-5 * std::abs(tree.solver()->getObjValue()) + 1e-5));
}

// Cbc's rounding, which the feasibility pump calls as well, moves an integer by one at a time for as long as
// it pays, and can't be stopped.
bool hasLongWay(const OsiSolverInterface& solver) {
  constexpr double LONG = 1e6;
  for (int j = 0; j < solver.getNumCols(); ++j) {
    const double cost = solver.getObjCoefficients()[j] * solver.getObjSense();
    if (!solver.isInteger(j) || cost == 0) continue;
    if (cost < 0 ? solver.getColUpper()[j] > LONG : solver.getColLower()[j] < -LONG) return true;
  }
  return false;
}

void addHeuristics(CbcModel& tree) {
  auto add = [&](CbcHeuristic& heuristic, const char* name) {
    heuristic.setHeuristicName(name);
    tree.addHeuristic(&heuristic);
  };
  if (!hasLongWay(*tree.solver())) {
    CbcHeuristicFPump pump(tree);
    pump.setWhen(13);
    pump.setFeasibilityPumpOptions(40);
    pump.setFractionSmall(0.5);
    pump.setMaximumPasses(30);
    pump.setMaximumRetries(6);
    pump.setAccumulate(1);
    add(pump, "feasibility pump");
    CbcRounding rounding(tree);
    add(rounding, "rounding");
  }
  // It ends the process when rounding errors are left of a row that it has covered.
  if (hasWholeRows(*tree.solver())) {
    CbcHeuristicGreedyCover cover(tree);
    cover.setWhereFrom(1);
    add(cover, "greedy cover");
  }
  CbcHeuristicGreedyEquality equality(tree);
  equality.setWhereFrom(1);
  add(equality, "greedy equality");
  CbcHeuristicDiveCoefficient dive(tree);
  dive.setDecayFactor(1);
  dive.setWhereFrom(4605);
  add(dive, "diving");
  CbcHeuristicRINS neighbourhood(tree);
  neighbourhood.setFractionSmall(0.5);
  neighbourhood.setDecayFactor(5);
  neighbourhood.setWhereFrom(65289);
  neighbourhood.setShallowDepth(0);
  add(neighbourhood, "neighbourhood");
}

void setBranching(CbcModel& tree, const PARAMETERS& parameters) {
  // The usual level of strong branching, 10, stands for Cbc's usual 5 columns.
  tree.setNumberStrong((parameters.whole(PAR_STRONGBRANCH) + 1) / 2);
  const int columns = tree.getNumCols();
  tree.setNumberBeforeTrust(columns <= 50 ? 1000 : columns <= 100 ? 100 : columns <= 300 ? 50 : 10);
  if (int direction = parameters.whole(PAR_BRANCHING)) tree.setPreferredWay(direction == 1 ? 1 : -1);
  if (parameters.whole(PAR_NODECHOICE) == 1) {
    CbcCompareDepth depthFirst;
    tree.setNodeComparison(depthFirst);
  } else if (parameters.whole(PAR_NODECHOICE) == 3) {
    CbcCompareObjective bestBound;
    tree.setNodeComparison(bestBound);
  }
}

void hurry(CbcModel& tree) {
  auto& solver = dynamic_cast<OsiClpSolverInterface&>(*tree.solver());
  solver.setupForRepeatedUse();
  constexpr unsigned FASTER = 1 + 32 + 1024;
  solver.setSpecialOptions(solver.specialOptions() | FASTER);
  solver.getModelPtr()->factorization()->setGoDenseThreshold(40);
  if (tree.getNumRows() + tree.getNumCols() < 500) {
    constexpr int ENDCUTSSOONER = 8192; // at the root, when they gain little
    tree.setFastNodeDepth(-12);
    tree.setMoreSpecialOptions(tree.moreSpecialOptions() | ENDCUTSSOONER);
  }
  // The last one lets small parts of the tree be searched at once.
  constexpr int USEBASIS = 2, TRYREDUCED = 512, WHOLEBOUNDS = 65536;
  tree.setSpecialOptions(tree.specialOptions() | USEBASIS | TRYREDUCED | WHOLEBOUNDS);
}

} // namespace

void setUpTree(CbcModel& tree, const PARAMETERS& parameters) {
  addCuts(tree, parameters);
  if (parameters.whole(PAR_HEURISTICS)) addHeuristics(tree);
  setBranching(tree, parameters);
  hurry(tree);
}

} // namespace persa
