// Better plans while a search is far from its end: most integers stay as they are in the best plan, a few
// that hang together are free, and what is left is a small problem; again and again.
#pragma once

#include "platform/persa/linear/cbc_model.h"

#include <CbcHeuristic.hpp>

#include <random>

namespace persa {

class IMPROVEMENT : public CbcHeuristic {
public:
  IMPROVEMENT(CbcModel& tree, MODEL& model);
  CbcHeuristic* clone() const override { return new IMPROVEMENT(*this); }
  void resetModel(CbcModel* tree) override { setModel(tree); }

  // All is measured in effort, not in seconds, so that a search goes the same way on every day.
  bool shouldHeurRun(int where) override;
  int solution(double& value, double* x) override;

private:
  struct PLAN {
    std::vector<double> x;
    double value;
  };
  // What stays fixed: all integers but the freed ones, or only those of them that aren't 0.
  struct KIND {
    bool leavesZeros;
    double size = 10; // integers to free
    double spent = 0;
    int gains = 0;
    double price() const { return spent / (1 + gains); }
  };
  enum OUTCOME { GAIN, SEARCHED, UNFINISHED };

  double share() const;
  KIND& cheapestKind(const PLAN& plan);
  std::vector<double> slacks(const PLAN& plan) const;
  std::vector<int> rowsOf(int column, const std::vector<double>& slack);
  std::vector<bool> chooseFree(const PLAN& plan, const KIND& kind);
  std::vector<int> closest(int row, const PLAN& plan) const;
  OUTCOME improve(PLAN& plan, const KIND& kind, double limit);
  OUTCOME search(OsiSolverInterface& part, double limit, double cutoff);
  bool isInteger(int column) const;
  const OsiClpSolverInterface& whole() const;

  MODEL& model;
  double begun;         // the model's effort before the search
  double fruitless = 0; // effort; a gain makes up for it
  double total = 0;
  KIND kinds[2] = {{false}, {true}};
  std::mt19937 random;
};

} // namespace persa
