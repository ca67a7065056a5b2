/*
 * Finds rows under which at most one of several 0/1 columns can be 1, lengthens them greedily by
 * columns that conflict with each member, and blanks the rows that a longer one implies. The
 * constructor indexes the conflicts by row and by column, run extends and covers row after row,
 * and written builds the new problem if one grew. From a + b <= 1, a + c <= 1 and b + c <= 1 the
 * first becomes a + b + c <= 1, and the others stay as empty rows, so row numbers hold.
 */
#include "platform/persa/linear/joined_conflicts.h"

#include <algorithm>

namespace persa {

namespace {

class JOINER {
public:
  explicit JOINER(const PROBLEM& problem)
      : problem(problem), members(problem.rows()), rowsOf(problem.columns()), isLonger(problem.rows()),
        isCovered(problem.rows()), hits(problem.rows()), mark(problem.columns()) {
    for (int i = 0; i < problem.rows(); ++i) {
      if (!isConflict(i)) continue;
      for (auto [j, value] : problem.byRow.line(i)) {
        members[i].push_back(j);
        rowsOf[j].push_back(i);
      }
    }
  }

  std::optional<PROBLEM> run(double& effort) {
    constexpr double MUCH = 1e8, EFFORT = 0.05; // for each of them
    constexpr size_t LONG = 10;                 // hardly ever part of a longer one
    bool isChanged = false;
    for (int i = 0; i < problem.rows() && work < MUCH; ++i) {
      // Equalities also demand a 1, so they aren't lengthened, but their conflicts help to
      // lengthen others. Skipping covered rows keeps two equal ones from covering each other,
      // which would lose both.
      if (!isLimit(i) || isCovered[i] || members[i].size() < 2 || members[i].size() > LONG) continue;
      if (!extend(members[i], i)) continue;
      cover(i);
      isLonger[i] = isChanged = true;
    }
    effort += EFFORT * work;
    if (!isChanged) return {};
    return written();
  }

private:
  bool isLimit(int i) const { return problem.rowType[i] != 'E'; }

  // Whether any of its columns can be 1, and only one.
  bool isConflict(int i) const {
    if (problem.rowType[i] == 'N') return false;
    const double sign = problem.rowType[i] == 'G' ? -1 : 1, limit = sign * problem.rhs[i];
    double least = INFINITE, most = 0;
    for (auto [j, value] : problem.byRow.line(i)) {
      if (!problem.isInteger(j) || problem.lower[j] != 0 || problem.upper[j] != 1) return false;
      least = std::min(least, sign * value);
      most = std::max(most, sign * value);
    }
    // Each column fits alone, no two fit together: 3x + 4y <= 5 passes, as 5 >= 4 and 5 < 5.997,
    // while 2x + 2y <= 4 fails.
    return least > 0 && limit >= most && limit < 1.999 * least;
  }

  // Marks all that can't be 1 beside this column.
  void markRivals(int column) {
    // A new stamp outdates all earlier marks, so nothing needs clearing; 0 never equals a stamp.
    ++latest;
    for (int i : rowsOf[column]) {
      work += double(members[i].size());
      for (int j : members[i]) mark[j] = latest;
    }
    // No column is its own rival. This also drops each chosen column from the rivals, without
    // which extend wouldn't end.
    mark[column] = 0;
  }

  // False: nothing is a rival of all its members.
  bool extend(std::vector<int>& row, int place) {
    const size_t before = row.size();
    markRivals(row[0]);
    std::vector<int> rivals;
    for (int i : rowsOf[row[0]])
      for (int j : members[i])
        if (mark[j] == latest) {
          rivals.push_back(j);
          // Lists a column once, even if several rows hold it.
          mark[j] = 0;
        }
    auto keepRivalsOf = [&](int column) {
      markRivals(column);
      std::erase_if(rivals, [&](int j) { return mark[j] != latest; });
    };
    // The other members start among the rivals of the first; each drops out at its own turn, which
    // leaves only outsiders.
    for (size_t k = 1; k < before && !rivals.empty(); ++k) keepRivalsOf(row[k]);
    while (!rivals.empty()) {
      const int next = rivals.front();
      keepRivalsOf(next);
      row.push_back(next);
      // Later rows may build on this one, since every pair in it was already in conflict.
      rowsOf[next].push_back(place);
    }
    std::ranges::sort(row);
    return row.size() > before;
  }

  // Finds the rows that say no more than this one.
  void cover(int row) {
    std::vector<int> met;
    for (int j : members[row])
      for (int i : rowsOf[j])
        if (hits[i]++ == 0) met.push_back(i);
    work += double(met.size());
    for (int i : met) {
      // As many hits as members means that all its columns lie in the longer row.
      if (i != row && isLimit(i) && hits[i] == int(members[i].size())) isCovered[i] = true;
      hits[i] = 0;
    }
  }

  PROBLEM written() const {
    PROBLEM result = problem;
    result.byRow = MATRIX();
    for (int i = 0; i < problem.rows(); ++i) {
      if (isCovered[i]) {
        result.rowType[i] = 'N';
        result.rhs[i] = 0;
      } else if (isLonger[i]) {
        for (int j : members[i]) result.byRow.add(j, 1);
        result.rowType[i] = 'L';
        result.rhs[i] = 1;
      } else {
        result.byRow.add(problem.byRow.line(i));
      }
      // Covered rows are closed too: their empty line keeps the matrix in step with rowType and
      // rhs.
      result.byRow.closeLine();
    }
    result.byColumn = transposed(result.byRow, result.columns());
    return result;
  }

  const PROBLEM& problem;
  std::vector<std::vector<int>> members, rowsOf; // columns of each conflict, and conflicts of each column
  std::vector<bool> isLonger, isCovered;
  std::vector<int> hits, mark;
  int latest = 0;
  double work = 0;
};

} // namespace

std::optional<PROBLEM> withJoinedConflicts(const PROBLEM& problem, double& effort) {
  return JOINER(problem).run(effort);
}

} // namespace persa
