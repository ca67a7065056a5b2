// Better plans while a search is far from its end: most integers stay as they are in the best plan, a few
// that hang together are free, and what is left is a small problem; again and again.
#pragma once

#include "platform/persa/linear/cbc_model.h"
#include "platform/persa/linear/integer_tree.h"

#include <CbcHeuristic.hpp>

#include <random>
#include <vector>

namespace persa {

class IMPROVEMENT : public CbcHeuristic {
public:
  IMPROVEMENT(CbcModel& tree, MODEL& model, const PLANS& plans);
  CbcHeuristic* clone() const override { return new IMPROVEMENT(*this); }
  void resetModel(CbcModel* tree) override { setModel(tree); }

  // All is measured in effort, not in seconds, so that a search goes the same way on every day.
  bool shouldHeurRun(int where) override;
  int solution(double& value, double* x) override;

private:
  struct PLAN {
    std::vector<double> x; // empty: none
    double value = INFINITE;
  };
  // Which integers are free: some that hang together, and perhaps all that are 0; or those of which the
  // relaxation thinks otherwise.
  enum NEIGHBOURHOOD { TOGETHER, WITHZEROS, RELAXED };
  struct KIND {
    NEIGHBOURHOOD neighbourhood;
    double size = 10;             // integers to free
    double spent = 0, gained = 0; // lately
    double rate() const { return spent > 0 ? gained / spent : 0; }
  };
  enum OUTCOME { GAIN, SEARCHED, UNFINISHED };

  double share() const;
  bool improveOnce();
  KIND& nextKind();
  std::vector<double> slacks() const;
  std::vector<int> rowsOf(int column, const std::vector<double>& slack);
  std::vector<bool> chooseFree(const KIND& kind);
  std::vector<int> closest(int row) const;
  std::vector<bool> chooseDoubted(const KIND& kind);
  PLAN firstPlan() const;
  PLAN completed(const std::vector<double>& x) const;
  OUTCOME improve(const KIND& kind, double limit);
  OUTCOME search(OsiSolverInterface& part, double limit, double cutoff);
  bool isInteger(int column) const;
  const OsiClpSolverInterface& whole() const;

  MODEL& model;
  PLANS plans;
  double begun;         // the model's effort before the search
  double fruitless = 0; // effort; a gain makes up for it
  double total = 0;
  KIND kinds[3] = {{TOGETHER}, {RELAXED}, {WITHZEROS}};
  PLAN plan; // the best
  unsigned rounds = 0;
  double patience = 0.1 * SECOND; // effort that a round may take at least
  bool isRootDone = false, hasLooked = false;
  std::mt19937 random;
};

} // namespace persa
