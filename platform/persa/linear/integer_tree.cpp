/*
 * Turns a bare CbcModel into a configured search: setUpTree adds cut generators, then heuristics
 * if the parameters want them, then the branching rules, and ends with the speed options of hurry,
 * which can also be called on its own. The relaxation must be solved before, since its column
 * values and objective decide how firmly rounding cuts are kept and how small a gain still counts.
 * Generators, heuristics and node comparisons are built as locals; Cbc clones them, so each must
 * be fully set before it is handed over.
 */
#include "platform/persa/linear/integer_tree.h"

#include "platform/persa/linear/cbc_model.h"
#include "platform/persa/linear/cover_cuts.h"
#include "platform/persa/linear/improvement.h"
#include "platform/persa/linear/rounding_cuts.h"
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
#include <CglProbing.hpp>
#include <CglTwomir.hpp>
#include <ClpFactorization.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// A branch moves an integer by one. Where thousands of points are equally good, only cuts bring an end.
bool hasLongWays(const OsiSolverInterface& problem) {
  // Judged by where the relaxation stands, not by the bounds: an integer that may reach 1e6 but
  // stands at 3 doesn't count, one at -1000 does.
  constexpr double LONG = 1000;
  for (int j = 0; j < problem.getNumCols(); ++j)
    if (problem.isInteger(j) && std::abs(problem.getColSolution()[j]) >= LONG) return true;
  return false;
}

void addCuts(CbcModel& tree, const PARAMETERS& parameters) {
  constexpr int NEVER = -100, ATROOT = -99, IFUSEFUL = -98, ALWAYS = 1;
  // 0 confines cuts to the root, 1 asks for them at every node, and any other value leaves it to
  // Cbc whether they go on below the root.
  const int nodes = parameters.whole(PAR_CUTNODES), usual = nodes == 0   ? ATROOT
                                                            : nodes == 1 ? ALWAYS
                                                                         : IFUSEFUL;
  const int kept = hasLongWays(*tree.solver()) ? CUT_ROUNDED : 0; // Gomory cuts would lose optimal points
  // A bit missing from the root's set switches its cuts off altogether, even if the tree's set has
  // it; one missing from the tree's set alone confines them to the root. With PAR_CUTNODES at 2
  // and long ways ahead, rounding cuts get 1 instead of -98, so Cbc can't drop them.
  auto add = [&](CglCutGenerator& generator, int bit) {
    const int often = !(parameters.whole(PAR_ROOTCUTS) & bit)   ? NEVER
                      : !(parameters.whole(PAR_TREECUTS) & bit) ? ATROOT
                      : usual == IFUSEFUL && kept & bit         ? ALWAYS
                                                                : usual;
    if (often != NEVER) tree.addCutGenerator(&generator, often);
  };
  CglProbing probing;
  probing.setUsingObjective(canProbeObjective(*tree.solver()));
  probing.setMaxPass(1);
  probing.setMaxPassRoot(1);
  probing.setMaxProbe(123);
  probing.setMaxProbeRoot(123);
  probing.setMaxLook(10);
  probing.setMaxLookRoot(20);
  probing.setMaxElements(200);
  probing.setMaxElementsRoot(300);
  constexpr int STRONGERROWS = 2, DISAGGREGATION = 1;
  probing.setRowCuts(parameters.whole(PAR_ROOTCUTS) & CUT_DISAGGREGATED ? STRONGERROWS + DISAGGREGATION
                                                                        : STRONGERROWS);
  // Probing bypasses add: PAR_PROBING alone switches it, and PAR_TREECUTS can't confine it to the
  // root.
  if (parameters.whole(PAR_PROBING)) tree.addCutGenerator(&probing, usual);
  CglGomory gomory;
  gomory.setLimitAtRoot(tree.getNumCols() > 5000 ? 2000 : 1000);
  gomory.setAwayAtRoot(0.005);
  add(gomory, CUT_GOMORY);
  COVERCUTS knapsack;
  add(knapsack, CUT_KNAPSACKS);
  CglClique clique;
  clique.setStarCliqueReport(false);
  clique.setRowCliqueReport(false);
  clique.setMinViolation(0.1);
  add(clique, CUT_CLIQUES);
  ROUNDINGCUTS ofRows(false), ofSums(true);
  add(ofRows, CUT_ROUNDED);
  add(ofSums, CUT_ROUNDED);
  CglFlowCover flow;
  add(flow, CUT_FLOWS);
  CglTwomir twoStep;
  twoStep.setMaxElements(250);
  twoStep.setAway(0.01);
  // Shares its bit with the Gomory cuts, so neither can be switched alone.
  add(twoStep, CUT_GOMORY);

  // The usual 2 passes in the tree stand for Cbc's usual 4.
  const int columns = tree.getNumCols(), rootPasses = parameters.whole(PAR_ROOTCUTPASSES),
            treePasses = parameters.whole(PAR_TREECUTPASSES);
  // Only 0 to 49 are taken literally; -1 or 50 falls back to the number of columns. The minus in
  // -100 makes Cbc go on with its passes even when they gain little.
  tree.setMaximumCutPassesAtRoot(rootPasses >= 0 && rootPasses < 50 ? rootPasses
                                 : columns < 500                    ? -100
                                 : columns < 5000                   ? 100
                                                                    : 50);
  // 0 to 4 are doubled, so 3 gives 6; a negative number, or one from 5 up, gives 10.
  tree.setMaximumCutPasses(treePasses >= 0 && treePasses < 5 ? 2 * treePasses : 10);
  // The root's cuts go on while a pass still gains a little.
  tree.setMinimumDrop(std::min(0.05, 1e-5 * std::abs(tree.solver()->getObjValue()) + 1e-5));
}

void addHeuristics(CbcModel& tree, MODEL& model, const PLANS& plans) {
  // Where one runs, and at which of these places it does so behind another one that has just found a plan.
  constexpr int BEFORECUTS = 1, AFTERROOT = 4, ATNODES = 8, DURINGCUTS = 16, ANYWHERE = 31, BEHINDGAIN = 256;
  constexpr int EVERYWHERE = 3, ANYOBJECTS = 10; // when the pump runs
  constexpr int LARGE = 5000;
  auto add = [&](CbcHeuristic& heuristic, const char* name) {
    heuristic.setHeuristicName(name);
    tree.addHeuristic(&heuristic);
  };
  // The pump also searches what it has left of a problem, which ends the process where next to nothing is.
  constexpr int TINY = 50;
  if (canRound(*tree.solver()) && tree.getNumCols() > TINY) {
    CbcHeuristicFPump pump(tree);
    pump.setWhen(EVERYWHERE + ANYOBJECTS);
    pump.setFeasibilityPumpOptions(40);
    pump.setFractionSmall(0.5);
    pump.setMaximumPasses(30);
    pump.setMaximumRetries(tree.getNumCols() < LARGE ? 6 : 1); // from where each takes seconds
    pump.setAccumulate(1);
    add(pump, "feasibility pump");
  }
  // The pump's condition without its limit on size: a problem of 50 columns can get rounding, but
  // no pump.
  if (canRound(*tree.solver())) {
    CbcRounding rounding(tree);
    add(rounding, "rounding");
  }
  if (canCover(*tree.solver())) {
    CbcHeuristicGreedyCover cover(tree);
    cover.setWhereFrom(BEFORECUTS);
    add(cover, "greedy cover");
  }
  CbcHeuristicGreedyEquality equality(tree);
  equality.setWhereFrom(BEFORECUTS);
  add(equality, "greedy equality");
  CbcHeuristicDiveCoefficient dive(tree);
  dive.setDecayFactor(1);
  // The low bits are the places themselves, the same bits times 256 those behind a gain. That
  // makes 29 + 256 * 17 = 4381: behind a gain, diving runs before and during the cuts, but not at
  // nodes.
  dive.setWhereFrom(BEFORECUTS + AFTERROOT + ATNODES + DURINGCUTS + BEHINDGAIN * (BEFORECUTS + DURINGCUTS));
  add(dive, "diving");
  CbcHeuristicRINS neighbourhood(tree);
  neighbourhood.setFractionSmall(0.5);
  neighbourhood.setDecayFactor(5);
  neighbourhood.setWhereFrom(BEFORECUTS + ATNODES + BEHINDGAIN * ANYWHERE);
  neighbourhood.setShallowDepth(0);
  add(neighbourhood, "neighbourhood");
  IMPROVEMENT improvement(tree, model, plans);
  add(improvement, "improvement");
}

void setBranching(CbcModel& tree, const PARAMETERS& parameters) {
  // The usual level of strong branching, 10, stands for Cbc's usual 5 columns.
  tree.setNumberStrong((parameters.whole(PAR_STRONGBRANCH) + 1) / 2);
  const int columns = tree.getNumCols();
  // Until a column has been branched on this often, Cbc doesn't rely on its pseudo-costs alone. So
  // up to 50 columns strong branching goes on almost throughout, and from 301 on it ends early.
  tree.setNumberBeforeTrust(columns <= 50 ? 1000 : columns <= 100 ? 100 : columns <= 300 ? 50 : 10);
  // 0 keeps Cbc's own choice, 1 takes the upper branch first, any other value the lower.
  if (int direction = parameters.whole(PAR_BRANCHING)) tree.setPreferredWay(direction == 1 ? 1 : -1);
  if (parameters.whole(PAR_NODECHOICE) == 1) {
    CbcCompareDepth depthFirst;
    tree.setNodeComparison(depthFirst);
  } else if (parameters.whole(PAR_NODECHOICE) == 3) {
    CbcCompareObjective bestBound;
    tree.setNodeComparison(bestBound);
  }
}

} // namespace

void hurry(CbcModel& tree, bool isPart) {
  // Throws std::bad_cast if the tree's solver isn't Clp's.
  auto& solver = dynamic_cast<OsiClpSolverInterface&>(*tree.solver());
  solver.setupForRepeatedUse();
  constexpr unsigned FASTER = 1 + 32 + 1024;
  // Must follow setupForRepeatedUse, which sets these options anew and would wipe the added bits.
  solver.setSpecialOptions(solver.specialOptions() | FASTER);
  solver.getModelPtr()->factorization()->setGoDenseThreshold(40);
  // A part gets this at any size; otherwise 200 rows with 299 columns do, and with 300 they don't.
  if (isPart || tree.getNumRows() + tree.getNumCols() < 500) {
    constexpr int ENDCUTSSOONER = 8192; // at the root, when they gain little
    tree.setFastNodeDepth(-12);
    tree.setMoreSpecialOptions(tree.moreSpecialOptions() | ENDCUTSSOONER);
  }
  // The last one lets small parts of the tree be searched at once.
  constexpr int USEBASIS = 2, TRYREDUCED = 512, WHOLEBOUNDS = 65536;
  tree.setSpecialOptions(tree.specialOptions() | USEBASIS | TRYREDUCED | WHOLEBOUNDS);
}

void setUpTree(CbcModel& tree, MODEL& model, const PLANS& plans) {
  const PARAMETERS& parameters = model.parameters;
  addCuts(tree, parameters);
  if (parameters.whole(PAR_HEURISTICS)) addHeuristics(tree, model, plans);
  setBranching(tree, parameters);
  hurry(tree, false);
}

} // namespace persa
