/*
 * Splits a linear problem into blocks that share no row, has the given solver take them in turn,
 * and lays their results together. Columns are grouped through the rows they stand in; each group
 * becomes a problem of its own, whose answers go back to their places in the whole. While the
 * blocks are solved, the model's starting points and its report of new solutions are replaced, and
 * they are put back afterwards. Statuses are joined by the worst, bounds by their sum.
 */
#include "platform/persa/linear/decomposition.h"

#include "platform/persa/model/groups.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

namespace {

BLOCKS findIndependent(const PROBLEM& problem) {
  const int columns = problem.columns(), rows = problem.rows();
  const MATRIX& matrix = problem.byRow;
  GROUPS groups(columns);
  // Joining neighbours in a row is enough to bring all its columns into one group.
  for (int i = 0; i < rows; ++i)
    for (int k = matrix.begin[i] + 1; k < matrix.begin[i + 1]; ++k)
      groups.join(matrix.index[k], matrix.index[k - 1]);
  // What stands in no row goes with the first block.
  BLOCKS blocks;
  blocks.row.assign(rows, 1);
  blocks.column.assign(columns, 1);
  std::vector<int> number(columns);
  for (int j = 0; j < columns; ++j) {
    if (problem.byColumn.begin[j] == problem.byColumn.begin[j + 1]) continue;
    // Blocks count from 1, as 0 means that the group has no number yet. With rows over columns {0,
    // 2} and {1, 3}, the columns get 1, 2, 1, 2 and `count` ends at 3, one more than there are
    // blocks.
    int& block = number[groups.of(j)];
    if (!block) block = blocks.count++;
    blocks.column[j] = block;
  }
  for (int i = 0; i < rows; ++i)
    if (matrix.begin[i] < matrix.begin[i + 1]) blocks.row[i] = blocks.column[matrix.index[matrix.begin[i]]];
  return blocks;
}

struct PIECE {
  std::vector<int> columns, rows; // of the whole
};

// `place` gives each column's position within its own piece; one vector serves all pieces, since a
// column is in just one. The constant is left out, because solveByBlocks adds it to the bound
// once.
PROBLEM cutOut(const PROBLEM& whole, const PIECE& piece, const std::vector<int>& place) {
  PROBLEM problem;
  problem.sense = whole.sense;
  for (int j : piece.columns) {
    problem.columnType.push_back(whole.columnType[j]);
    problem.lower.push_back(whole.lower[j]);
    problem.upper.push_back(whole.upper[j]);
    problem.cost.push_back(whole.cost[j]);
    if (!whole.priority.empty()) problem.priority.push_back(whole.priority[j]);
  }
  for (int i : piece.rows) {
    for (auto [column, value] : whole.byRow.line(i)) problem.byRow.add(place[column], value);
    problem.closeRow(whole.rowType[i], whole.rhs[i]);
  }
  problem.byColumn = transposed(problem.byRow, problem.columns());
  return problem;
}

// Lays what a block's solve has found into the result for the whole.
void putIn(const PIECE& piece, const RESULT& part, RESULT& result) {
  auto scatter = [](const std::vector<int>& places, const auto& from, auto& to, size_t first = 0,
                    size_t behind = 0) {
    // A solve may leave a vector empty or short; the zeros of the whole then stay.
    for (size_t i = 0; i < places.size() && first + i < from.size(); ++i)
      to[behind + places[i]] = from[first + i];
  };
  scatter(piece.columns, part.x, result.x);
  scatter(piece.columns, part.reducedCost, result.reducedCost);
  scatter(piece.rows, part.dual, result.dual);
  scatter(piece.rows, part.basis, result.basis);
  // A basis holds the rows first and then the columns. If a block has 2 of 5 rows, its first
  // column is at 2, and when that is column 3 of the whole, it goes to 5 + 3 = 8.
  scatter(piece.columns, part.basis, result.basis, piece.rows.size(), result.dual.size());
  result.hasPoint &= part.hasPoint;
  result.hasDuals &= part.hasDuals;
  result.hasBound &= part.hasBound;
  result.bound += part.bound;
  result.infeasibility = std::max(result.infeasibility, part.infeasibility);
  result.simplexIterations += part.simplexIterations;
  result.barrierIterations += part.barrierIterations;
  result.steps += part.steps;
  result.method = part.method;
}

// The worst that any block says. One without a feasible point leaves the whole without.
int together(int a, int b) {
  for (int status :
       {STATUS_INFEASIBLE, STATUS_NUMERR, STATUS_UNKNOWN, STATUS_INFORUNB, STATUS_UNBOUNDED, STATUS_FEASIBLE})
    if (a == status || b == status) return status;
  // Neither status is in the list, as when both are optimal.
  return a;
}

} // namespace

int solveByBlocks(MODEL& model, const PROBLEM& problem, RESULT& result, const BLOCKSOLVER& solver) {
  constexpr int WANTED = 2;
  // A hurdle says something about the whole only.
  if (model.parameters.whole(PAR_DECOMPOSE) != WANTED || model.parameters.whole(PAR_USEHURDLE))
    return solver(problem, result);
  BLOCKS blocks = findIndependent(problem);
  // Fewer than two blocks: there is nothing to split.
  if (blocks.count < 3) return solver(problem, result);

  std::vector<PIECE> pieces(blocks.count - 1);
  std::vector<int> place(problem.columns());
  for (int j = 0; j < problem.columns(); ++j) {
    std::vector<int>& columns = pieces[blocks.column[j] - 1].columns;
    place[j] = int(columns.size());
    columns.push_back(j);
  }
  for (int i = 0; i < problem.rows(); ++i) pieces[blocks.row[i] - 1].rows.push_back(i);

  // These must have their full size before putIn scatters into them, and the flags below start as
  // true because each block can only take them away.
  result.x.assign(problem.columns(), 0);
  result.reducedCost = result.x;
  result.dual.assign(problem.rows(), 0);
  result.basis.assign(problem.rows() + problem.columns(), 0);
  result.hasPoint = result.hasDuals = result.hasBound = true;
  result.bound = problem.constant;
  result.status = STATUS_OPTIMAL;
  // Points of a block are none of the model's.
  constexpr std::vector<double> MODEL::*STARTS[] = {&MODEL::start, &MODEL::mipStart};
  const std::vector<double> whole[] = {model.start, model.mipStart};
  const QSnewSolution report = std::exchange(model.newMipSolution, nullptr);
  int error = 0;
  size_t solved = 0;
  bool hasBasis = true;
  for (const PIECE& piece : pieces) {
    for (int k : {0, 1}) {
      (model.*STARTS[k]).clear();
      // The block's start follows the order of its columns. A start shorter than the problem is
      // filled with NAN: with 3 values, a block of columns 1 and 4 gets the second value and NAN.
      // An empty start stays empty.
      for (int j : piece.columns)
        if (!whole[k].empty()) (model.*STARTS[k]).push_back(j < int(whole[k].size()) ? whole[k][j] : NAN);
    }
    RESULT part;
    error = solver(cutOut(problem, piece, place), part);
    putIn(piece, part, result);
    // A basis with a gap is of no use, so one block without a basis clears it for all.
    hasBasis &= !part.basis.empty();
    ++solved;
    result.status = together(result.status, part.status);
    // Further blocks can't make the whole feasible again or mend an error.
    if (error || result.status == STATUS_INFEASIBLE || result.status == STATUS_NUMERR) break;
  }
  for (int k : {0, 1}) model.*STARTS[k] = whole[k];
  model.newMipSolution = report;
  if (!hasBasis) result.basis.clear();
  // Blocks after the error were never tried, so what the others say doesn't hold for the whole.
  if (error && solved < pieces.size()) result.status = STATUS_UNKNOWN;
  result.hasPoint &= result.status == STATUS_OPTIMAL || result.status == STATUS_FEASIBLE;
  result.hasDuals &= result.status == STATUS_OPTIMAL;
  result.hasBound &= result.hasPoint;
  // Measured against the whole problem, not added up from the blocks.
  if (result.hasPoint) measurePoint(problem, result);
  // The numbers of the blocks fit the model only if the problem has as many rows and columns as
  // the model's own.
  if (problem.columns() == model.problem.columns() && problem.rows() == model.problem.rows())
    model.blocks = std::move(blocks);
  return error;
}

} // namespace persa
