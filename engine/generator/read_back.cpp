/*
 * Reads the solver library's model into the RB blocks of state.gen as one matrix by columns.
 * GETSOLVERMODEL sizes the blocks, has readQuadratic or readNonlinear collect the nonlinear places
 * in a NONLINEARITY, and fetches the linear entries into the end of the matrix. joinColumns then
 * merges both kinds towards its beginning. Row 1 is the objective and the library's constraint 0
 * is row 2, hence the many additions of 2. A negative row number marks a nonlinear entry.
 */
#include "engine/generator/read_back.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbering.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/persa_adapters.h"

// GETSOLVERMODEL calls this first, so that a new reading does not start with the blocks of an
// earlier one.
void RLSREADBACKBLKS(ENGINESTATE& state) {
  RLSBLK(state, state.gen.RBCOEF);
  RLSBLK(state, state.gen.RBROW);
  RLSBLK(state, state.gen.RBCOLSTART);
  RLSBLK(state, state.gen.RBRHS);
  RLSBLK(state, state.gen.RBROWTYPE);
  RLSBLK(state, state.gen.RBLOWER);
  RLSBLK(state, state.gen.RBUPPER);
  RLSBLK(state, state.gen.RBROWNL);
  RLSBLK(state, state.gen.RBVARNL);
  RLSBLK(state, state.gen.RBOBJ);
}

namespace {
// Where the columns stand nonlinearly: rows[start[j]] to rows[start[j + 1] - 1] for column j from 0. Rows
// count as in the engine: 1 is the objective.
struct NONLINEARITY {
  // `start` has one entry more than there are columns and begins with 0. With 0, 2, 2, 3 the first
  // column has two rows, the second none and the third one.
  std::vector<int> start, rows;
  // One mark for each column. The objective is kept here and does not appear in `rows`.
  std::vector<char> inobjective;
  bool quadratic = false; // then a column's row is either linear or not
};

FAILURE readNonlinear(ENGINESTATE& state, int columns, int constraints, int entries, int objectiveentries,
                      VIEW<int> rownonlinear, NONLINEARITY& found) {
  // The spare place gives each list storage to point to even when its count is 0.
  std::vector<int> begin(columns + 1), length(columns + 1), row(entries + 1), column(objectiveentries + 1);
  std::vector<double> coef(entries + 1), objectivecoef(objectiveentries + 1);
  std::vector<char> mark(constraints + 1);
  int listed = 0;
  if (LIBFAILED(state, "QSgetNLPData",
                QSgetNLPData(state.gen.QSMODEL, begin.data(), length.data(), coef.data(), row.data(), &listed,
                             column.data(), objectivecoef.data(), mark.data())))
    return MSG_LIBRARY;
  for (int i = 0; i < listed; ++i) found.inobjective[column[i]] = 1;
  if (listed > 0 && state.rows.OBJROW != 0) rownonlinear[1] = 1;
  // Constraint c from 0 is row c + 2, so the mark of constraint 0 goes to place 2 and place 1 is
  // left to the objective.
  for (int c = 0; c < constraints; ++c) rownonlinear[c + 2] = mark[c];
  for (int j = 0; j < columns; ++j) {
    // Columns are taken in order, so the length of `rows` after each one is where the next begins.
    for (int i = 0; i < length[j]; ++i) found.rows.push_back(row[begin[j] + i] + 2);
    found.start[j + 1] = int(found.rows.size());
  }
  return 0;
}

FAILURE readQuadratic(ENGINESTATE& state, int columns, int terms, VIEW<int> rownonlinear,
                      NONLINEARITY& found) {
  std::vector<int> row(terms), first(terms), second(terms);
  if (LIBFAILED(state, "QSgetQCData",
                QSgetQCData(state.gen.QSMODEL, row.data(), first.data(), second.data(), nullptr)))
    return MSG_LIBRARY;
  found.quadratic = true;
  // Each column once for each row that has it in a product: count, then fill.
  for (bool fill : {false, true}) {
    // `lastRow` starts from 0, which is no engine row, and is new for each pass. `next` is a copy,
    // so that filling moves its positions and leaves `start` as it is.
    std::vector<int> lastRow(columns), next(fill ? found.start : std::vector<int>());
    for (int i = 0; i < terms; ++i) {
      int r = row[i] + 2;
      rownonlinear[r] = 1;
      for (int j : {first[i], second[i]}) {
        // Keeps a column from counting twice in a row: the products of columns 0 and 1 and of 0
        // with itself give one entry for each column. This relies on the terms of a row standing
        // together.
        if (lastRow[j] == r) continue;
        lastRow[j] = r;
        if (r == 1) {
          found.inobjective[j] = 1;
        } else if (fill) {
          found.rows[next[j]++] = r;
        } else {
          // Counted one place further on, so that the sums below turn counts into beginnings: the
          // counts 2, 0, 1 stand as 0, 2, 0, 1 and become 0, 2, 2, 3.
          ++found.start[j + 1];
        }
      }
    }
    if (fill) break;
    for (int j = 0; j < columns; ++j) found.start[j + 1] += found.start[j];
    found.rows.resize(found.start[columns]);
  }
  return 0;
}

// Puts each column's entries together from the beginning of the matrix: its objective, its linear entries,
// which begin behind `unread`, and its nonlinear rows. Answers how many there are.
int joinColumns(ENGINESTATE& state, int columns, int64_t unread, const NONLINEARITY& nonlinear) {
  const GENERATEDSTATE& gen = state.gen;
  auto coef = reals(state, gen.RBCOEF), cost = reals(state, gen.RBOBJ);
  auto row = ints(state, gen.RBROW), start = ints(state, gen.RBCOLSTART);
  auto lower = reals(state, gen.RBLOWER), upper = reals(state, gen.RBUPPER);
  auto nonlinearcolumn = ints(state, gen.RBVARNL);
  bool hasObjective = state.rows.OBJROW != 0, maximise = MAXIMISES(state);
  int written = 0;
  auto write = [&](double value, int r) {
    ++written;
    coef[written] = value;
    row[written] = r;
  };
  int64_t from = unread + 1; // the next linear entry
  // The library's beginnings are replaced while they are being read. `next` keeps the old
  // beginning of a column whose place in `start` gets the new one.
  int next = start[1];
  for (int j = 1; j <= columns; ++j) {
    int entries = start[j + 1] - next;
    next = start[j + 1];
    start[j] = written + 1;
    // A finite upper bound becomes the distance from the lower one: 2 to 5 is stored as 3. An
    // infinite one stays as it is.
    if (std::fabs(upper[j]) < LIBINF) upper[j] -= lower[j];
    bool inobjective = nonlinear.inobjective[j - 1];
    if (!hasObjective) {
      cost[j] = 0;
    } else if (inobjective) {
      // A column that is nonlinear in the objective has no fixed coefficient, so 1 stands in its
      // place, with its sign turned when maximising.
      cost[j] = 1;
      write(maximise ? -1 : 1, -1);
    } else if (cost[j] != 0) {
      // Only the matrix entry changes its sign when maximising: a cost of 3 is written as -3 in
      // row 1, while RBOBJ keeps 3.
      write(maximise ? -cost[j] : cost[j], 1);
    }
    int first = nonlinear.start[j - 1], last = nonlinear.start[j];
    nonlinearcolumn[j] = last > first || inobjective;
    auto rows = nonlinear.rows.begin();
    if (nonlinear.quadratic)
      for (int i = first; i < last; ++i) write(1, -rows[i]);
    for (int64_t end = from + entries; from < end; ++from) {
      int r = row[from] + 2;
      // Zeros are dropped, so the matrix can end up shorter than its capacity.
      if (coef[from] == 0) continue;
      // The row has been written as nonlinear already. The search needs the column's rows in
      // ascending order, which they have if the library lists its terms by ascending row.
      if (nonlinear.quadratic && std::binary_search(rows + first, rows + last, r)) continue;
      write(coef[from], r);
    }
    if (!nonlinear.quadratic)
      for (int i = first; i < last; ++i) write(1, -rows[i]);
  }
  // Closes the last column, so that the entries of each column j run from start[j] to start[j + 1]
  // - 1.
  start[columns + 1] = written + 1;
  return written;
}
} // namespace

// Answers 0 or the number of a message, which it leaves to the caller to report.
FAILURE GETSOLVERMODEL(ENGINESTATE& state) {
  GENERATEDSTATE& gen = state.gen;
  WINDOZ(state.host.GUICONTEXT);
  RLSREADBACKBLKS(state);
  int model = gen.QSMODEL;
  LIBDIMENSIONS size;
  if (LIBFAILED(state, "QSgetDimensions", QSGETDIMENSIONS_F(model, size))) return MSG_LIBRARY;
  gen.NQNZ = size.quadratic;
  int columns = size.columns, constraints = size.rows;
  // Gives the blocks by column at least one place, even in a model without columns.
  int slots = std::max(1, columns);
  if (!SIZEBLK(state, gen.RBROWNL, constraints + 1) || !SIZEBLK(state, gen.RBVARNL, slots) ||
      !SIZEBLK(state, gen.RBOBJ, slots) || !SIZEBLK(state, gen.RBROWTYPE, constraints + 2) ||
      !SIZEBLK(state, gen.RBRHS, constraints + 2) || !SIZEBLK(state, gen.RBLOWER, slots) ||
      !SIZEBLK(state, gen.RBUPPER, slots) || !SIZEBLK(state, gen.RBCOLSTART, columns + 1))
    return MSG_NOMEMORY;

  // For a linear model neither reader runs, and these zeros and the empty row list are already the
  // right answer.
  NONLINEARITY nonlinear{std::vector<int>(columns + 1), {}, std::vector<char>(columns)};
  {
    auto rownonlinear = ints(state, gen.RBROWNL);
    std::fill_n(rownonlinear.begin(), constraints + 1, 0);
    FAILURE status;
    if (gen.NQNZ > 0)
      status = readQuadratic(state, columns, gen.NQNZ, rownonlinear, nonlinear);
    else if (size.nonlinearrows + size.nonlinearobjective > 0)
      status = readNonlinear(state, columns, constraints, size.nonlinearrows, size.nonlinearobjective,
                             rownonlinear, nonlinear);
    if (status != 0) return status;
  }
  WINDOZ(state.host.GUICONTEXT);

  // The library writes the linear entries to the end of the matrix; then the columns are put together from
  // its beginning, which never overtakes them.
  int64_t extra = int64_t(nonlinear.rows.size()) + columns, capacity = size.linear + extra;
  // `extra` has room for each nonlinear row entry and one objective entry for each column. With 3
  // columns, 4 nonlinear and 10 linear entries it is 7, and the linear ones arrive in places 8 to
  // 17.
  if (capacity >= HUGECOUNT || !SIZEBLK(state, gen.RBCOEF, capacity + 1) ||
      !SIZEBLK(state, gen.RBROW, capacity + 1))
    return MSG_NOMEMORY;
  auto coef = reals(state, gen.RBCOEF), cost = reals(state, gen.RBOBJ);
  auto row = ints(state, gen.RBROW), start = ints(state, gen.RBCOLSTART);
  auto lower = reals(state, gen.RBLOWER), upper = reals(state, gen.RBUPPER);
  auto rhs = reals(state, gen.RBRHS);
  auto type = ints(state, gen.RBROWTYPE);
  std::vector<char> letters(constraints + 1);
  int sense;
  // Right-hand sides are written from the second place on, which puts that of constraint 0 in row
  // 2.
  if (LIBFAILED(state, "QSgetLPData",
                QSgetLPData(model, &sense, rhs.begin(), cost.begin(), rhs.begin() + 1, letters.data(),
                            start.begin(), nullptr, coef.begin() + extra, row.begin() + extra, lower.begin(),
                            upper.begin())))
    return MSG_LIBRARY;

  // 1 stands for minimising or at most, -1 for maximising or at least, and 0 for the other row
  // types.
  type[1] = MAXIMISES(state) ? -1 : 1;
  for (int c = 0; c < constraints; ++c) type[c + 2] = letters[c] == 'L' ? 1 : letters[c] == 'G' ? -1 : 0;

  int written = joinColumns(state, columns, extra, nonlinear);
  SHRINKBLK(state, gen.RBCOEF, written + 1);
  SHRINKBLK(state, gen.RBROW, written + 1);
  gen.NNZ = written;
  WINDOZ(state.host.GUICONTEXT);
  return 0;
}
