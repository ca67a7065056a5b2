// Problems with integers as Cbc and its cuts take them. Like Clp they end the process over some of them and
// answer others wrongly. What is done about it stands here and in clp_model, as it is told there.
#pragma once

#include "platform/persa/linear/clp_model.h"

#include <CglPreProcess.hpp>
#include <OsiClpSolverInterface.hpp>

class CbcModel;

namespace persa {

// Clp as Cbc calls it.
class CLPSOLVER : public OsiClpSolverInterface {
public:
  OsiSolverInterface* clone(bool = true) const override { return new CLPSOLVER(*this); }
  void initialSolve() override;
  void resolve() override;
};

// Loads the problem, at first without its integers. Once it is solved, the search may begin.
void loadCbc(CLPSOLVER& solver, const PROBLEM& problem, MODEL& model);
void allowBranches(CLPSOLVER& relaxation, const PROBLEM& problem, MODEL& model);

// Gives free integers limits around the relaxation's point, or takes them away again. False: there are none.
bool limitFree(CLPSOLVER& relaxation, const PROBLEM& problem, bool wanted);
bool isAtLimits(const CLPSOLVER& relaxation, const PROBLEM& problem, const std::vector<double>& x);

// What the search works on: the whole problem, or what Cbc's preprocessing has left of it.
class REDUCTION {
public:
  REDUCTION(MODEL& model, const PROBLEM& original, const CLPSOLVER& relaxation)
      : model(model), original(original), whole(relaxation) {}

  // False: there is no feasible point, or the work was stopped.
  bool preprocess();

  OsiSolverInterface& problem() { return reduced ? *reduced : whole; }
  int originalColumn(int column) const { return reduced ? columns[column] : column; }
  // Whether a column is one of the model's integers. Others are whole by themselves.
  bool needsBranches(int column) const;
  // Tells the search which columns need no branches to be whole, and the sets that the preprocessing has
  // found.
  void describe(CbcModel& tree);
  // A point of the reduced problem as one of the whole.
  std::vector<double> restored(const double* point);

private:
  void correctConstant();

  MODEL& model;
  const PROBLEM& original;
  CLPSOLVER whole;
  std::vector<double> relaxed; // its optimum
  CglPreProcess process;
  OsiSolverInterface* reduced = nullptr; // owned by `process`
  std::vector<int> columns;              // the original one of each
};

// By how much an integer may differ from a whole number.
double integerTolerance(const CLPSOLVER& relaxation, const PROBLEM& problem, const PARAMETERS& parameters);

// Lets the search try branches in problems of any size.
void padTiny(CbcModel& tree);

// What the search may use: reasoning about the objective, rounding, and greedy covers.
bool canProbeObjective(const OsiSolverInterface& problem);
bool canRound(const OsiSolverInterface& problem);
bool canCover(const OsiSolverInterface& problem);

} // namespace persa
