/*
 * Puts a problem into the forms that its users need: the matrix from the other side, the linear
 * rows alone, or instruction lists for everything. Lists are written in postfix order into one
 * common code array, and what was written becomes a list only when it is closed. A new problem
 * enters the model together with a reset of what was derived from the old one.
 */
#include "platform/persa/model/model.h"
#include "platform/numerics/parallel.h"
#include "platform/numerics/scalar_opcodes.h"

#include <algorithm>
#include <climits>

namespace persa {

// A counting sort: one pass counts the entries of each result line, the sums of the counts tell
// where lines begin, and a second pass places the entries. Lines are visited in ascending order,
// so the indices within each result line ascend.
MATRIX transposed(const MATRIX& matrix, int otherLines, int threads) {
  MATRIX result;
  LARGELIST<int>& begin = result.begin;
  begin.resize(otherLines + 2);
  result.index.resize(matrix.nonzeros());
  result.value.resize(matrix.nonzeros());
  // Each piece is a range of the result's lines, and so of the entries in every line here. As most lines have
  // few entries, it is looked up for a group of them whether there are any.
  const int pieces = matrix.nonzeros() < 1 << 16 ? 1 : std::max(1, threads);
  constexpr int GROUP = 64;
  struct SPAN {
    int least = INT_MAX, greatest = -1;
  };
  // A group without entries keeps -1 as its greatest, below the first line of every piece, and so
  // is skipped.
  std::vector<SPAN> spans(matrix.lines() / GROUP + 1);
  RUNSTRETCHES(pieces, int64_t(spans.size()), [&](int first, int last) {
    for (int line = first * GROUP; line < std::min(last * GROUP, matrix.lines()); ++line) {
      if (matrix.begin[line] == matrix.begin[line + 1]) continue;
      SPAN& span = spans[line / GROUP];
      span.least = std::min(span.least, matrix.index[matrix.begin[line]]);
      span.greatest = std::max(span.greatest, matrix.index[matrix.begin[line + 1] - 1]);
    }
  });
  auto border = [&](int piece) { return int(int64_t(otherLines) * piece / pieces); };
  auto eachEntry = [&](int piece, auto visit) {
    const int first = border(piece), end = border(piece + 1);
    for (int line = 0; line < matrix.lines(); ++line) {
      if (pieces > 1 && line % GROUP == 0) {
        const SPAN& span = spans[line / GROUP];
        if (span.greatest < first || span.least >= end) {
          line += GROUP - 1;
          continue;
        }
      }
      const int *entry = matrix.index.data() + matrix.begin[line],
                *last = matrix.index.data() + matrix.begin[line + 1];
      if (piece > 0) entry = std::lower_bound(entry, last, first);
      for (; entry < last && (pieces == 1 || *entry < end); ++entry)
        visit(line, *entry, matrix.value[entry - matrix.index.data()]);
    }
  };
  // While entries are placed, begin[line + 1] is where the next one of the line goes: in the end its end.
  RUNPIECES(threads, pieces, [&](int piece) {
    // Shifted by two like the counts, the ranges of the pieces don't overlap, so threads need no
    // lock.
    std::fill(begin.begin() + border(piece) + 2, begin.begin() + border(piece + 1) + 2, 0);
    eachEntry(piece, [&](int, int to, double) { ++begin[to + 2]; });
  });
  begin[0] = begin[1] = 0;
  // Counts 2, 0, 3 stand as 0 0 2 0 3 and become 0 0 2 2 5; placing the entries turns this into 0
  // 2 2 5 5, of which the last is dropped.
  for (int line = 0; line < otherLines; ++line) begin[line + 2] += begin[line + 1];
  RUNPIECES(threads, pieces, [&](int piece) {
    eachEntry(piece, [&](int line, int to, double value) {
      int place = begin[to + 1]++;
      result.index[place] = line;
      result.value[place] = value;
    });
  });
  begin.pop_back();
  return result;
}

// The other rows become free instead of being removed, so that row numbers stay the same. Bounds
// and column types are kept.
PROBLEM linearRowsOf(const PROBLEM& problem) {
  PROBLEM linear = problem;
  linear.quadratics.clear();
  linear.squares.reset();
  linear.objectiveKind = LINEAR;
  std::fill(linear.cost.begin(), linear.cost.end(), 0);
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowKind[i] != LINEAR) linear.rowType[i] = 'N', linear.rowKind[i] = LINEAR;
  return linear;
}

void pushNumber(LISTS& lists, double value) {
  // The code refers to the number by its place, which is the size before it is appended.
  lists.code.insert(lists.code.end(), {SC_PUSHNUM, int(lists.number.size())});
  lists.number.push_back(value);
}

void closeList(LISTS& lists) {
  // A list begins where the last one ended: after a first one of 5 codes, a total of 12 gives
  // begin 5 and length 7.
  lists.begin.push_back(lists.begin.empty() ? 0 : lists.begin.back() + lists.length.back());
  lists.length.push_back(int(lists.code.size()) - lists.begin.back());
}

LISTS wholeLists(const PROBLEM& problem) {
  LISTS whole;
  auto writeLinear = [&](double constant, int terms, auto column, auto coefficient) {
    // A constant of 0 is left out if terms follow, and the first term then needs no SC_PLUS.
    // Coefficients 2 and 3 with a right-hand side of 6 give: -6, 2, column, multiply, plus, 3,
    // column, multiply, plus.
    bool first = constant == 0 && terms > 0;
    whole.code.insert(whole.code.end(), {SC_MARK, MARK_START});
    if (!first) pushNumber(whole, constant);
    for (int i = 0; i < terms; ++i) {
      pushNumber(whole, coefficient(i));
      whole.code.insert(whole.code.end(), {SC_PUSHVAR, column(i), SC_MULTIPLY});
      if (!first) whole.code.push_back(SC_PLUS);
      first = false;
    }
  };
  for (int list = 0; list <= problem.rows(); ++list) {
    const int length = problem.lists.length.empty() ? 0 : problem.lists.length[list];
    if (length > 0) {
      const int begin = problem.lists.begin[list];
      for (int at = begin; at < begin + length; ++at) {
        int opcode = problem.lists.code[at];
        if (opcode == SC_PUSHNUM) {
          // The new lists have numbers of their own, so the old index would point to the wrong
          // one.
          pushNumber(whole, problem.lists.number[problem.lists.code[++at]]);
          continue;
        }
        whole.code.push_back(opcode);
        // The operand goes along, or the next turn would read it as an opcode.
        if (HASOPERAND(opcode)) whole.code.push_back(problem.lists.code[++at]);
      }
    } else if (list == 0) {
      std::vector<int> columns;
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) columns.push_back(j);
      writeLinear(
          problem.constant, int(columns.size()), [&](int i) { return columns[i]; },
          [&](int i) { return problem.cost[columns[i]]; });
    } else {
      int first = problem.byRow.begin[list - 1];
      writeLinear(
          0 - problem.rhs[list - 1], problem.byRow.begin[list] - first,
          [&](int i) { return problem.byRow.index[first + i]; },
          [&](int i) { return problem.byRow.value[first + i]; });
    }
    closeList(whole);
  }
  return whole;
}

bool PROBLEM::hasIntegers() const {
  return std::any_of(columnType.begin(), columnType.end(), [](char type) { return type != 'C'; });
}

ROWKIND PROBLEM::kind() const {
  ROWKIND worst = objectiveKind;
  for (ROWKIND kind : rowKind) worst = std::max(worst, kind);
  return worst;
}

// start has one value for each column of the new problem. It must not point into what the model
// holds, which is replaced before start is read. Parameters and callbacks stay.
void takeProblem(MODEL& model, PROBLEM problem, const double* start) {
  model.problem = std::move(problem);
  model.stochastic = STOCHASTIC();
  model.bending.reset();
  model.hasAssumedBounds = false;
  model.result = RESULT();
  model.result.status = STATUS_LOADED;
  model.progress = PROGRESS();
  model.blocks = BLOCKS();
  model.start.clear();
  model.mipStart.clear();
  if (start && model.problem.kind() != LINEAR) // only nonlinear solvers begin there
    model.start.assign(start, start + model.problem.columns());
}

} // namespace persa
