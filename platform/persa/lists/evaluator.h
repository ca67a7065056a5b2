// Values and derivatives of a problem's objective and rows at a point, for solvers that search.
//
// A row is taken apart into its linear terms, its quadratic terms and the parts that are neither. Each part
// depends on few columns, so its second derivatives are a small dense block.
#pragma once

#include "platform/persa/model/model.h"
#include "platform/persa/model/row_check.h"

#include <array>
#include <optional>
#include <span>

namespace persa {

class EVALUATOR {
public:
  // Both must outlive the evaluator. The model is asked for the user's function.
  EVALUATOR(MODEL& model, const PROBLEM& problem);

  // Row -1 is the objective. A row's value is what its relation compares with 0. Not-a-number: no value
  // there.
  double value(int row, const double* x) { return measured(row, x).value; }
  ROWVALUE measured(int row, const double* x);

  // The columns that a row depends on, ascending, and the derivatives by them. False: no value there.
  std::span<const int> columns(int row) const;
  bool gradient(int row, const double* x, double* derivative);
  bool isLinear(int row) const;
  // Some row depends on a user's or random function, of which nothing is known but its values.
  bool isOpaque() const { return opaque; }
  bool hasBranches() const { return branches; }

  // Second derivatives of objectiveFactor x objective + sum of factor[i] x row i: the lower triangle, entry k
  // at (hessianRow[k], hessianColumn[k]). There are none when they would be too many, or when a user's
  // function takes part.
  bool hasHessian() const { return secondOrder; }
  std::vector<int> hessianRow, hessianColumn;
  bool hessian(const double* x, double objectiveFactor, const double* factor, double* entry);

  // The linear problem that touches this one at x; integers count as continuous. None where a slope is too
  // steep for a linear solver.
  std::optional<PROBLEM> linearised(const std::vector<double>& x);

private:
  static constexpr int LANES = 8;
  typedef double TOGETHER __attribute__((vector_size(LANES * sizeof(double))));
  struct NODE {
    short opcode;
    bool chooses;    // its value is one of its arguments
    bool isStraight; // its second derivatives are all 0
    int count;
    int argument; // column; or place of the first argument in `arguments`
    int second;   // place of the second derivatives
    double number;
  };
  // factor x the value of the last of some nodes. Argument numbers count from the part's first node; a column
  // is its place among the part's own columns.
  struct PART {
    double factor;
    int firstNode, nodes, firstArgument, firstColumn, columns;
    size_t firstPair;
    int together; // where the values of it and the next parts are, if they are computed at once; else -1
  };
  struct LINEARTERM {
    int column, place;
    double factor;
  };
  struct PRODUCT {
    int first, second, firstPlace, secondPlace;
    size_t pair;
    double value;
  };
  struct ROW {
    double constant;
    int linear, product, part, column; // first of each; the next row's end them
  };

  void readList(int list);
  void splitList(ROW& row);
  void addPart(int root, double factor);
  void closeRow(const ROW& row);
  void findPairs();
  const ROW& at(int row) const { return rows[row + 1]; }
  const ROW& after(int row) const { return rows[row + 2]; }

  double evaluate(const PART& part, const double* x);
  double userSlope(int argument, double value);
  void sweepBack(const PART& part, bool withSecond);
  template <int WIDTH>
  void sweepSecond(const PART& part, int first);
  int chosen(const PART& part, const NODE& node) const;
  double applied(const NODE& node);

  // LANES parts at once, from the given one on, that differ only in their columns and numbers, as the terms
  // of a sum over a set do. No derivatives (false) where some are infinite: single parts know what to do
  // then.
  void findAlike(const ROW& begin, const ROW& end);
  bool areAlike(const PART& a, const PART& b) const;
  const TOGETHER& evaluateAlike(const PART* part, const double* x);
  bool sweepBackAlike(const PART& part, bool withSecond);
  void deriveAlike(const PART& part, int place, bool withSecond);
  bool sweepSecondAlike(const PART& part);

  MODEL& model;
  const PROBLEM& problem;
  std::vector<ROW> rows;
  std::vector<LINEARTERM> linearTerms;
  std::vector<PRODUCT> products;
  std::vector<PART> parts;
  std::vector<int> rowColumns;              // by row
  std::vector<int> partColumns, partPlaces; // by part: the column, and its place in the row
  std::vector<size_t> pairPlaces;           // by part: where each second derivative goes
  std::vector<NODE> nodes;
  std::vector<int> arguments;
  bool secondOrder = true, opaque = false, branches = false;

  // The list being read: nodes with absolute numbers, and where each one's subtree begins.
  std::vector<NODE> listNodes;
  std::vector<int> listArguments, listBegin, stack;
  std::vector<int> placeInRow; // of each column, in the row being closed; -1: not in it

  // Of each part the point where it was computed last, and the values of its nodes there: a solver asks for a
  // value and for derivatives at the same point.
  std::vector<double> lastPoint, nodeValues;
  bool keepsValues = false;
  // One part at one point, by node or by argument.
  double* values = nullptr; // of its nodes
  std::vector<double> adjoints, slopes, curvatures;
  // How these change with several columns at once.
  using LANE = std::array<double, LANES>;
  template <int WIDTH>
  static void add(LANE& sum, double factor, const LANE& change);
  std::vector<LANE> tangents, adjointTangents, partRows;
  // Of parts computed at once: the values of all nodes, which stay from point to point, and what the arrays
  // above hold of a single part.
  std::vector<TOGETHER> allValues, allAdjoints, allSlopes, allCurvatures, allTangents, allAdjointTangents;
  std::vector<TOGETHER> allFirst, allSecond; // the result, by column and by pair of columns
  std::vector<double> operands;              // of one node: the arguments' values
  std::vector<char> isVariable;              // of these
  std::vector<double> given;                 // to the user's function
  std::vector<char> reached;                 // what the value depends on, not the branches left out
  std::vector<double> partGradient;
};

} // namespace persa
