// Values and derivatives of a problem's objective and rows at a point, for solvers that search.
//
// A row is taken apart into its linear terms, its quadratic terms and the parts that are neither. Each part
// depends on few columns, so its second derivatives are a small dense block.
#pragma once

#include "platform/persa/model/model.h"
#include "platform/persa/model/row_check.h"

#include <array>
#include <new>
#include <optional>
#include <span>
#include <unordered_map>

namespace persa {

// Memory for vectors that some machines only take from places that are multiples of their size.
template <class VECTOR>
struct VECTORMEMORY {
  using value_type = VECTOR;
  static constexpr std::align_val_t PLACE{sizeof(VECTOR)};
  VECTOR* allocate(size_t count) {
    return static_cast<VECTOR*>(::operator new(count * sizeof(VECTOR), PLACE));
  }
  void deallocate(VECTOR* memory, size_t) { ::operator delete(memory, PLACE); }
  bool operator==(const VECTORMEMORY&) const { return true; }
};

class EVALUATOR {
public:
  // Both must outlive the evaluator. The model is asked for the user's function.
  EVALUATOR(MODEL& model, const PROBLEM& problem);
  // The one that somebody has of the same problem already, or else a new one.
  static std::shared_ptr<EVALUATOR> shared(MODEL& model, const PROBLEM& problem);

  // Row -1 is the objective. A row's value is what its relation compares with 0. Not-a-number: no value
  // there.
  double value(int row, const double* x) { return measured(row, x).value; }
  ROWVALUE measured(int row, const double* x);
  // What the value changes by at a point next to x where each step on the way to it is off by its last bits,
  // this way or that. Conditions stay as they are.
  double shaken(int row, const double* x, const double* near, int& seed);

  // The columns that a row depends on, ascending, and the derivatives by them. False: no value there.
  std::span<const int> columns(int row) const;
  [[nodiscard]] bool gradient(int row, const double* x, double* derivative);
  // The same, each column with its derivative.
  std::optional<std::vector<MATRIX::ENTRY>> slopesOf(int row, const std::vector<double>& x);
  bool isLinear(int row) const;
  // Some row depends on a user's or random function, of which nothing is known but its values.
  bool isOpaque() const { return opaque; }
  bool hasBranches() const { return branches; }
  // Whether slopes may change all of a sudden, as those of distances do at their end.
  bool hasBends() const { return bends; }
  // Of values and derivatives at one point.
  double effortOfPoint() const;
  std::optional<bool> isConvex; // the problem, where it is feasible, but for its integers: once that is known

  // Second derivatives of objectiveFactor x objective + sum of factor[i] x row i: the lower triangle, entry k
  // at (hessianRow[k], hessianColumn[k]). There are none when they would be too many, or when a user's
  // function takes part.
  bool hasHessian() const { return secondOrder; }
  std::vector<int> hessianRow, hessianColumn;
  [[nodiscard]] bool hessian(const double* x, double objectiveFactor, const double* factor, double* entry);

  // The linear problem that touches this one at x; integers count as continuous. None where a slope is too
  // steep for a linear solver.
  std::optional<PROBLEM> linearised(const std::vector<double>& x);

private:
  using COLUMNBITS = unsigned long long; // a bit for each column of a part
  static constexpr int LANES = 8;
  typedef double TOGETHER __attribute__((vector_size(LANES * sizeof(double))));
  using VECTORS = std::vector<TOGETHER, VECTORMEMORY<TOGETHER>>;
  struct NODE {
    short opcode;
    bool chooses;    // its value is one of its arguments
    bool isStraight; // its second derivatives are all 0
    int count;
    int argument;  // place of a column or number; or of the first argument in `arguments`
    int second;    // place of the second derivatives
    double number; // while a list is read
    bool operator==(const NODE&) const = default;
  };
  // What parts have in common that differ only in their columns and numbers, as the terms of a sum over a set
  // do. Argument numbers count from the first node.
  struct FORMULA {
    int firstNode, nodes, firstArgument, columns;
    bool isFit;  // for several parts at once
    int lastSet; // of the last part that has it
  };
  // The columns of a part, and where each pair of them has its second derivative. Parts of a row may share
  // it.
  struct COLUMNSET {
    int firstColumn, columns, firstPair;
  };
  // factor x the value of a formula's last node.
  struct PART {
    double factor;
    int formula, set, firstNumber;
    int firstValue; // where its values are kept; 0: nowhere
    int together;   // where the values of it and the next parts are, if they are computed at once; else -1
  };
  struct LINEARTERM {
    int column, place;
    double factor;
  };
  struct PRODUCT {
    int first, second; // columns, as places in the row
    int pair;
    double value;
  };
  struct ROW {
    double constant;
    int linear, product, part, column; // first of each; the next row's end them
  };

  void readList(int list);
  void splitList(ROW& row);
  void addPart(int root, double factor);
  int formulaOf(int begin, int root, std::span<const int> columns);
  void addUpLinear(const ROW& row);
  void closeRow(const ROW& row);
  void useSquares();
  void makeRoom();
  void findPairs();
  // What is computed counts as effort: each row, and each term or word of its list; derivatives some times.
  void count(int row, double times) { model.effort += times * (ROWEFFORT + WORDEFFORT * length[row + 1]); }
  static constexpr double ROWEFFORT = 0.3, WORDEFFORT = 0.01, SLOPES = 2, SECONDS = 5;
  const ROW& at(int row) const { return rows[row + 1]; }
  const ROW& after(int row) const { return rows[row + 2]; }
  std::span<const int> columnsOf(const COLUMNSET& set) const {
    return {partColumns.data() + set.firstColumn, size_t(set.columns)};
  }

  double evaluate(const PART& part, const double* x);
  double userSlope(int argument, double value);
  void sweepBack(const PART& part, bool withSecond);
  template <int WIDTH>
  void sweepSecond(const PART& part, int first);
  int chosen(const PART& part, const NODE& node) const;
  double applied(const NODE& node);

  // The same for LANES parts at once, from this one on to the last that can be taken so. They answer which is
  // next. There are no derivatives where some are infinite: single parts know what to do then.
  int measureAlike(int part, int end, const double* x, ROWVALUE& sum);
  int deriveAlike(int part, int end, const double* x, double* derivative);
  int bendAlike(int part, int end, const double* x, double factor, double* entry);
  TOGETHER* valuesAlike(const PART& part) {
    return allValues.data() + part.together + 1 + formulas[part.formula].columns;
  }
  const TOGETHER& evaluateAlike(const PART* part, const double* x);
  void deriveNode(const PART& part, int place, bool withSecond);
  [[nodiscard]] bool sweepBackAlike(const PART& part, bool withSecond);
  [[nodiscard]] bool sweepSecondAlike(const PART& part);
  void addUp(const PART* part, const VECTORS& value, int count, double factor, const std::vector<int>& places,
             int COLUMNSET::*first, double* sum) const;

  MODEL& model;
  const PROBLEM& problem;
  const SQUARES* squares = nullptr; // what the objective's value and slopes come from; null: its terms
  std::vector<double> squareSlopes; // by column
  std::vector<ROW> rows;
  std::vector<double> length; // of each row's terms and lists, the objective first
  std::vector<LINEARTERM> linearTerms;
  std::vector<PRODUCT> products;
  std::vector<FORMULA> formulas;
  std::vector<PART> parts;
  std::vector<int> rowColumns; // by row
  std::vector<COLUMNSET> sets;
  std::vector<int> partColumns, partPlaces; // by set: the column, and its place in the row
  std::vector<int> pairPlaces;              // by set: where each second derivative goes
  std::vector<double> numbers;              // by part
  std::vector<NODE> nodes;                  // by formula
  std::vector<int> arguments;
  bool secondOrder = true, opaque = false, branches = false, bends = false;

  // The list being read: nodes with absolute numbers, and where each one's subtree begins.
  std::vector<NODE> listNodes;
  std::vector<int> listArguments, listBegin, stack;
  std::vector<int> placeInRow;                // of each column, in the row being closed; -1: not in it
  std::unordered_multimap<size_t, int> known; // formulas by a number made of all that is in them

  // Of each part its columns where it was computed last, and the values of its nodes there: a solver asks for
  // a value and for derivatives at the same point. What isn't kept takes turns at the beginning.
  std::vector<double> keptValues;
  // One part at one point, by node or by argument.
  double* values = nullptr; // of its nodes
  std::vector<double> adjoints, slopes, curvatures;
  // How these change with several columns at once.
  using LANE = std::array<double, LANES>;
  template <int WIDTH>
  static void add(LANE& sum, double factor, const LANE& change);
  std::vector<LANE> tangents, adjointTangents, partRows;
  // Of parts computed at once: their factors, and what is kept of each; and what the arrays above hold of a
  // single part, the tangents by node and column.
  VECTORS allValues, allAdjoints, allSlopes, allCurvatures, allTangents;
  VECTORS allFirst, allSecond;  // the result, by column and by pair of columns
  std::vector<double> operands; // of one node: the arguments' values
  std::vector<char> isVariable; // of these
  std::vector<double> given;    // to the user's function
  std::vector<char> reached;    // what the value depends on, not the branches left out
  std::vector<COLUMNBITS> uses; // by node, of parts computed at once
  std::vector<double> partGradient;
};

} // namespace persa
