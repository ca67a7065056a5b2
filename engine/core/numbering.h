// What the solver library's numbers stand for. Generation puts the model's variables and rows in order:
//
//   variables (HFIXVARS)   fixed ones | columns | random ones | data
//   rows (HROWPERM)        those that fix a variable | the objective | constraints
//
// Among the data stand the variables that a solve in CALC doesn't name. The library counts columns, random
// variables and constraints from 0 and sees nothing of what is fixed or data. A model without columns or
// without constraints gets a placeholder of each (NDUMMY): the first constraint and the last column. What is
// read back (RB...) and the ranges count from 1, with the objective before the constraints: column j stands
// at j + 1, constraint i at i + 2.
//
// These classes hold views: make them afresh after every call that can allocate.
#pragma once

#include "engine/core/state.h"

inline constexpr int OBJECTIVE = -1, NOCONSTRAINT = -2; // in place of a constraint's number

// How many constraints the model has itself, without the placeholder.
inline int OWNCONSTRAINTS(const ENGINESTATE& state) {
  return state.rows.NUMCON - state.gen.NFIXED - (state.rows.OBJROW != 0);
}

class COLUMNORDER {
public:
  COLUMNORDER(const ENGINESTATE& state)
      : at_(ints(state, state.vars.HFIXVARS)), place_(ints(state, state.vars.HVARPOS)),
        first_(state.gen.NFIXED + 1), count_(state.gen.NEXPVARS), added_(state.vars.NUMVAR + 1 - count_) {}

  int count() const { return count_; } // columns that stand for a variable
  bool holds(int column) const { return column >= 0 && column < count_; }
  // Columns that the library has added belong to numbers behind the last variable.
  int variable(int column) const { return column < count_ ? at_[first_ + column] : added_ + column; }
  int random(int parameter) const { return at_[first_ + count_ + parameter]; }
  // Below 0 for a fixed variable, count() or more for a random variable or data.
  int column(int variable) const { return variable <= place_.size() ? place_[variable] - first_ : -1; }

private:
  VIEW<int> at_, place_;
  int first_, count_, added_;
};

// Which columns the solved model uses: those in its matrix, and variables of semidefinite matrices. The
// solver's number for another one means nothing, and what an earlier solve has found stays.
class USEDCOLUMNS {
public:
  USEDCOLUMNS(const ENGINESTATE& state)
      : first_(state.gen.NFIXED + 1), count_(state.gen.NEXPVARS), entries_(ints(state, state.gen.RBCOLSTART)),
        at_(ints(state, state.vars.HFIXVARS)), matrices_(chars(state, state.vars.HPOSDVAR)),
        hasmatrices_(state.vars.NPOSD > 0) {}

  // Also whatever is no column: a fixed or random variable.
  bool holds(int column) const {
    return column < 0 || column >= count_ || column + 2 > entries_.size() ||
           entries_[column + 2] > entries_[column + 1] ||
           (hasmatrices_ && matrices_[at_[first_ + column]] == 1);
  }

private:
  int first_, count_;
  VIEW<int> entries_, at_;
  VIEW<char> matrices_;
  bool hasmatrices_;
};

class ROWORDER {
public:
  ROWORDER(const ENGINESTATE& state)
      : at_(ints(state, state.rows.HROWPERM)), place_(ints(state, state.rows.HROWPOS)),
        objective_(state.rows.OBJROW), rows_(state.rows.NUMCON), begin_(state.gen.NDUMMY),
        first_(state.gen.NFIXED + (objective_ != 0) + 1), end_(begin_ + OWNCONSTRAINTS(state)) {}

  // The model's own constraints, without the placeholder and what the library has added.
  int begin() const { return begin_; }
  int end() const { return end_; }
  // 0 for the placeholder and the objective of a model that has none; constraints that the library has added
  // belong to numbers behind the last row.
  int row(int constraint) const {
    if (constraint < begin_) return constraint == OBJECTIVE ? objective_ : 0;
    int position = first_ + constraint - begin_;
    return position <= rows_ ? at_[position] : position;
  }
  int constraint(int row) const {
    if (row == objective_) return OBJECTIVE;
    int position = row <= place_.size() ? place_[row] : 0;
    return position < first_ ? NOCONSTRAINT : position - first_ + begin_;
  }

private:
  VIEW<int> at_, place_;
  int objective_, rows_, begin_, first_, end_;
};

// The sense of the objective; without one the library minimises 0.
inline bool MAXIMISES(const ENGINESTATE& state) {
  return state.rows.OBJROW != 0 && ints(state, state.rows.NRTYPE)[state.rows.OBJROW] == ROW_MAX;
}
