// A linear problem around one with simple terms: its optimum is never worse than that one's. Lines and planes
// hold the columns of terms near where they belong; the more of them, the closer the bound.
#pragma once

#include "platform/persa/global/narrowing.h"

#include "platform/persa/model/model.h"

#include <memory>

class ClpSimplex;

namespace persa {

// The linear solver's: bounds and cuts can't be told from others that are closer than that.
inline constexpr double LINEARTOLERANCE = 1e-9;

// sum of value * column >= low
struct CUT {
  std::vector<MATRIX::ENTRY> sum;
  double low = 0;
  int term = -1; // that it belongs to, in SIMPLEPROBLEM::terms; -1: a convex part
};

// Where a solve may begin: the cuts that held back the one before, and its basis.
struct WARMSTART {
  std::vector<CUT> cuts;
  std::vector<unsigned char> basis; // Clp's status of each column, each row and each cut
};

enum PROOF {
  PROOF_BOUND,      // a point and a bound, which may be -ENDLESS
  PROOF_INFEASIBLE, // no point in the box
  PROOF_NONE        // the linear solver has failed
};

class RELAXATION {
public:
  RELAXATION(MODEL& model, const SIMPLEPROBLEM& simple);
  ~RELAXATION();
  // Begins anew with the problem's rows as they are now.
  void create();

  // Where the columns may be from now on. Cuts made for a larger box stay right.
  void setBox(const BOUNDS& bounds);
  void add(CUT cut);
  // Whether the linear solver has the digits for such a cut.
  static bool isUsable(const CUT& cut);
  // Leaves only the cuts of an earlier solve.
  void begin(const WARMSTART& start);
  WARMSTART finish() const;

  // Minimises the problem's own objective, or another one.
  PROOF solve() { return solve(simple.cost, simple.constant); }
  PROOF solve(const std::vector<double>& cost, double constant);

  // The same linear problem, with its whole numbers.
  PROBLEM withIntegers() const;

  // The bound with a column elsewhere, after few steps; only the prices of the last solve are gone then.
  // Above `enough` it doesn't matter by how much.
  double boundWith(int column, INTERVAL range, double enough);

  std::vector<double> x;
  double bound = -ENDLESS;         // no point of the box has a lower objective
  double boundSize = 0;            // of the numbers that it was added up from
  std::vector<double> reducedCost; // behind that bound
  std::vector<CUT> cuts;
  std::vector<double> cutDual;
  double iterations = 0; // of the simplex method so far

private:
  void replace();
  void load();
  PROOF run(const std::vector<double>& cost, double constant);
  PROOF giveUp();
  void takePoint(const ClpSimplex& solved);
  PROOF solveElastic(const std::vector<double>& cost, double constant);
  double provenBound(const std::vector<double>& cost, const double* dual, double constant);

  MODEL& model;
  const SIMPLEPROBLEM& simple;
  std::unique_ptr<ClpSimplex> clp;
  BOUNDS box;
  bool hasSteepRows = false;
  int loaded = 0; // cuts that Clp has already
};

} // namespace persa
