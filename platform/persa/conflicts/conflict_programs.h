// The programs by which a search finds out why a model has no solution.
#pragma once

#include "platform/persa/linear/clp_model.h"

#include <memory>

namespace persa {

// A model that is faulty: it has no point, or its objective no end. Its members can be taken out and put
// back.
class FAULTPROGRAM {
public:
  enum ANSWER { SOUND, FAULTY, UNKNOWN };

  FAULTPROGRAM(MODEL& model, int members) : isIn(members, true), model(model) {}
  virtual ~FAULTPROGRAM() = default;

  // Solves it with the members that are in. Of a faulty one `proof` then names members that are faulty by
  // themselves.
  virtual ANSWER answer() = 0;
  std::vector<int> proof;

  void takeOut(int member) { set(member, false); }
  void putBack(int member) { set(member, true); }
  void keepOnly(const std::vector<int>& members); // in ascending order

  // Members of which none can go: found fast, but there may be far fewer. Empty: it has no fast way.
  virtual std::vector<int> oneConflict() { return {}; }

  // Makes the next solve start from where the program was when it was told to remember.
  virtual void remember() {}
  virtual void goBack() {}

protected:
  virtual void change(int member) = 0; // it went in or out
  virtual void narrow() {}             // only what is in now will ever be
  // Runs Clp; false: it has not found an optimum.
  enum START { FROMNOTHING, FROMBASIS, FROMPOINT, FROMSLACKS };
  [[nodiscard]] bool run(ClpSimplex& clp, START start = FROMBASIS);

  std::vector<bool> isIn;
  MODEL& model;

private:
  void set(int member, bool in) {
    isIn[member] = in;
    change(member);
  }
};

// What may make a problem infeasible. Members 0 on are the rows, then come the finite bounds.
struct MEMBERS {
  explicit MEMBERS(const PROBLEM& problem);
  int size() const { return rows + int(bounds.size()); }

  int rows;
  std::vector<CONFLICT::BOUND> bounds;
  std::vector<int> lower, upper; // the members that a column's bounds are, -1 for none
};

// Linear rows and bounds that cannot hold together: every row may be missed at a price, and where some have
// to be, the prices tell why.
class ELASTICPROGRAM : public FAULTPROGRAM {
public:
  ELASTICPROGRAM(MODEL& model, const PROBLEM& problem, const MEMBERS& members);
  ANSWER answer() override;
  std::vector<int> oneConflict() override;
  void startFrom(const std::vector<unsigned char>& basis);                      // of the problem
  double missing() const { return isSolved ? clp.objectiveValue() : INFINITE; } // by all rows together
  void remember() override;
  void goBack() override;

private:
  void change(int member) override;
  void narrow() override;
  void build();
  bool isImpossible();
  double readProof();
  bool isConfirmed() const;
  std::vector<int> missedRows() const;
  void missOnly(int row);
  void setPrice(int row, double price);

  const PROBLEM& problem;
  const MEMBERS& members;
  std::vector<int> rowMember, column;     // what the program's rows and first columns are in the problem
  std::vector<int> rowPlace, columnPlace; // and the other way round, -1 for none
  MATRIX matrix;                          // of these columns by row, each row's longest coefficient being 1
  std::vector<int> firstWay;              // of each row: the first column by which it may be missed
  ClpSimplex clp;
  bool isNew = true;     // it has no basis yet
  bool isSolved = false; // and faulty, as it is now

  struct {
    std::vector<unsigned char> basis;
    std::vector<double> column, row;
  } kept;
};

// Columns of a linear problem that can grow for ever and better the objective all the way: its points are the
// directions in which the problem's may go, cut off at length 1.
class RAYPROGRAM : public FAULTPROGRAM {
public:
  RAYPROGRAM(MODEL& model, const PROBLEM& problem);
  ANSWER answer() override;

private:
  void change(int column) override;

  LARGELIST<double> lower, upper;
  ClpSimplex clp;
};

} // namespace persa
