/*
 * Tests whether a chosen part of a linear problem is still faulty, and reads from Clp's solution
 * which members are to blame. Taking a member out or putting it back edits prices or bounds of the
 * loaded program in place, so the next answer can usually go on from the last basis. One program
 * lets rows be missed at a price and turns the row prices into a proof of infeasibility; the other
 * looks for a direction that betters the objective without end. Use `proof` only after a FAULTY
 * answer. Both charge their iterations to the shared model, and its stop code makes a run fail.
 */
#include "platform/persa/conflicts/conflict_programs.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <numeric>
#include <utility>

namespace persa {

namespace {

constexpr double NOTHING = 1e-12; // next to prices of at most 1
constexpr double MISSED = 1e-8;   // by all rows together: they can't hold

} // namespace

// One pass over both sequences, hence the ascending order: with {1, 3} of five members, 0, 2 and 4
// go out, but with {3, 1} member 1 would be lost as well. A listed member that is out already
// stays out.
void FAULTPROGRAM::keepOnly(const std::vector<int>& members) {
  auto next = members.begin();
  for (int member = 0; member < int(isIn.size()); ++member) {
    if (next != members.end() && *next == member)
      ++next;
    else if (isIn[member])
      takeOut(member);
  }
  narrow();
}

bool FAULTPROGRAM::run(ClpSimplex& clp, START start) {
  const double limit = model.parameters[PAR_IISITERLIMIT], elements = clp.getNumElements();
  const double effort = 4.0 * clp.numberRows() + elements; // of an iteration
  // A negative limit means none. Otherwise runs on this model share it: with a limit of 1000 and
  // 940 used, this run gets 60.
  const double allowed = limit < 0 ? INFINITE : std::max(0.0, limit - model.conflictIterations);
  // The cut to INT_MAX comes before the conversion, since a double too large for an int has no
  // defined result.
  clp.setMaximumIterations(int(std::min(allowed, double(INT_MAX))));
  const int iterations = start == FROMNOTHING ? runPresolved(clp) : runPrimal(clp, start == FROMPOINT);
  // Clp reports status 3 for a time limit too, so the count tells whether the iterations ran out.
  // A stop code set earlier is kept.
  if (clp.status() == 3 && !model.stopCode && iterations >= allowed) model.stopCode = ERR_ITERLIMIT;
  model.conflictIterations += iterations;
  constexpr double START = 50; // iterations that a run costs without any
  // With 10 rows and 100 elements an iteration counts 140, so 20 of them add 2800 + 5000 = 7800.
  model.conflictEffort += iterations * effort + START * elements;
  return clp.status() == 0 && !model.stopCode;
}

MEMBERS::MEMBERS(const PROBLEM& problem)
    : rows(problem.rows()), lower(problem.columns(), -1), upper(problem.columns(), -1) {
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.lower[j] > -INFINITE) {
      // Read before the push, size() is the number the new bound is about to get. With 3 rows, a
      // first column bounded on both sides and a second only above, `lower` becomes {3, -1} and
      // `upper` {4, 5}.
      lower[j] = size();
      bounds.push_back({j, -1});
    }
    if (problem.upper[j] < INFINITE) {
      upper[j] = size();
      bounds.push_back({j, 1});
    }
  }
}

ELASTICPROGRAM::ELASTICPROGRAM(MODEL& model, const PROBLEM& problem, const MEMBERS& members)
    : FAULTPROGRAM(model, members.size()), problem(problem), members(members) {
  // Set directly, as there is no program yet that change() could edit.
  for (int i = 0; i < members.rows; ++i) isIn[i] = problem.rowKind[i] == LINEAR && problem.rowType[i] != 'N';
  build();
}

// Loads only the members that are in now. Columns get places in the order they are met, and one
// with neither a row nor a bound in gets none. The old basis no longer fits afterwards, so the
// next answer starts from nothing.
void ELASTICPROGRAM::build() {
  rowPlace.assign(members.rows, -1);
  columnPlace.assign(problem.columns(), -1);
  rowMember.clear();
  column.clear();
  matrix = MATRIX();
  auto takeColumn = [&](int j) {
    if (columnPlace[j] >= 0) return;
    columnPlace[j] = int(column.size());
    column.push_back(j);
  };
  std::vector<double> length;
  for (int member = 0; member < members.size(); ++member) {
    if (!isIn[member]) continue;
    if (member >= members.rows) {
      takeColumn(members.bounds[member - members.rows].column);
      continue;
    }
    rowPlace[member] = int(rowMember.size());
    rowMember.push_back(member);
    double longest = 0;
    for (auto [column, value] : problem.byRow.line(member)) {
      takeColumn(column);
      longest = std::max(longest, std::abs(value));
    }
    // A row without coefficients gets 1, which avoids a division by zero.
    length.push_back(longest > 0 ? longest : 1);
    // Scaling makes misses of different rows comparable: 4x - 8y <= 16 is loaded as 0.5x - y <= 2.
    for (auto [column, value] : problem.byRow.line(member))
      matrix.add(columnPlace[column], value / length.back());
    matrix.closeLine();
  }

  const int rows = int(rowMember.size()), own = int(column.size());
  std::vector<double> lower(own), upper(own), cost(own), rowLower(rows), rowUpper(rows);
  for (int place = 0; place < own; ++place) {
    const int j = column[place], low = members.lower[j], high = members.upper[j];
    lower[place] = low >= 0 && isIn[low] ? clpLower(problem.lower[j]) : -COIN_DBL_MAX;
    upper[place] = high >= 0 && isIn[high] ? clpUpper(problem.upper[j]) : COIN_DBL_MAX;
  }
  for (int i = 0; i < rows; ++i) {
    const char type = problem.rowType[rowMember[i]];
    const double limit = problem.rhs[rowMember[i]];
    const double rhs = std::abs(limit) < INFINITE ? limit / length[i] : INFINITE;
    rowLower[i] = type == 'G' || type == 'E' ? clpLower(rhs) : -COIN_DBL_MAX;
    rowUpper[i] = type == 'L' || type == 'E' ? clpUpper(rhs) : COIN_DBL_MAX;
  }

  const MATRIX byColumn = transposed(matrix, own);
  clp = ClpSimplex();
  prepareClp(clp, model);
  clp.setDualTolerance(1e-11); // or what is missing of a price is a way out, far from everything
  clp.loadProblem(own, rows, byColumn.begin.data(), byColumn.index.data(), byColumn.value.data(),
                  lower.data(), upper.data(), cost.data(), rowLower.data(), rowUpper.data());
  firstWay = letRowsMiss(clp, 1);
  isNew = true;
}

void ELASTICPROGRAM::narrow() {
  // Rebuilding costs the basis, so it waits until fewer than a third of the loaded rows are in: of
  // 300, 99 lead to a rebuild and 100 do not. Rows dropped here have no place any more, and
  // putting them back would not reach Clp.
  if (3 * std::count(isIn.begin(), isIn.begin() + members.rows, true) < int64_t(rowMember.size())) build();
}

// Members that are impossible by themselves, and bounds that cross: Clp must not see them.
bool ELASTICPROGRAM::isImpossible() {
  for (int member : rowMember) {
    const char type = problem.rowType[member];
    const double rhs = problem.rhs[member];
    if (!isIn[member] || type == 'N') continue;
    if ((rhs >= INFINITE && type != 'L') || (rhs <= -INFINITE && type != 'G')) {
      proof = {member};
      return true;
    }
  }
  for (int j : column) {
    const int low = members.lower[j], high = members.upper[j];
    const bool hasLower = low >= 0 && isIn[low], hasUpper = high >= 0 && isIn[high];
    if (hasLower && problem.lower[j] >= INFINITE)
      proof = {low};
    else if (hasUpper && problem.upper[j] <= -INFINITE)
      proof = {high};
    else if (hasLower && hasUpper && problem.lower[j] > problem.upper[j])
      proof = {low, high};
    else
      continue;
    return true;
  }
  return false;
}

FAULTPROGRAM::ANSWER ELASTICPROGRAM::answer() {
  // `isSolved` stays false on this way out, so missing() gives INFINITE and not the value of an
  // older solve.
  if (isImpossible()) return FAULTY;
  if (std::exchange(isNew, false) && !run(clp, FROMNOTHING)) return UNKNOWN;
  // A later start is tried only if the proof from the one before was not good enough. A sound
  // answer needs no proof and returns at once.
  for (START start : {FROMBASIS, FROMPOINT, FROMSLACKS}) {
    if (start == FROMSLACKS) clp.allSlackBasis(true);
    if (!run(clp, start)) return UNKNOWN;
    if (clp.objectiveValue() <= MISSED) return SOUND;
    constexpr double EXACT = 1e-9, NEARLY = 1e-5;
    const double error = readProof();
    isSolved = error <= EXACT || (error <= NEARLY && isConfirmed());
    if (isSolved) return FAULTY;
  }
  return UNKNOWN;
}

// Whether what the proof names is faulty by itself.
bool ELASTICPROGRAM::isConfirmed() const {
  ELASTICPROGRAM part(*this);
  std::vector<int> named = proof;
  std::sort(named.begin(), named.end());
  // The proof lists bounds in the order of the program's columns, so it had to be sorted for this.
  // Working on a copy keeps this program's members and solution.
  part.keepOnly(named);
  return part.run(part.clp) && part.clp.objectiveValue() > MISSED;
}

// The rows that have a price, and the bounds against which their weighted sum runs. Answers the largest price
// that should not be there: Clp may have taken a point for optimal that is not.
double ELASTICPROGRAM::readProof() {
  // Adds up the rows weighted by their prices and sets the demand against what the bounds allow.
  // For x + y >= 4 with x <= 1 and y <= 1 the price is 1 and the gap 4 - 1 - 1 = 2, which is also
  // the least miss.
  double error = 0;
  const double* price = clp.dualRowSolution();
  std::vector<double> sum(column.size()), size(column.size());
  double gap = 0;
  proof.clear();
  for (size_t i = 0; i < rowMember.size(); ++i) {
    if (std::abs(price[i]) <= NOTHING) continue;
    const double rhs = (price[i] > 0 ? clp.rowLower() : clp.rowUpper())[i];
    if (isIn[rowMember[i]] && std::abs(rhs) < INFINITE) {
      proof.push_back(rowMember[i]);
      gap += price[i] * rhs;
    } else {
      error = std::max(error, std::abs(price[i]));
    }
    for (int k = matrix.begin[i]; k < matrix.begin[i + 1]; ++k) {
      sum[matrix.index[k]] += price[i] * matrix.value[k];
      size[matrix.index[k]] += std::abs(price[i] * matrix.value[k]);
    }
  }
  for (size_t place = 0; place < column.size(); ++place) {
    // Measured against the size of the terms, since what is left after they cancel may be mere
    // rounding.
    if (std::abs(sum[place]) <= NOTHING * size[place]) continue;
    const int member = (sum[place] > 0 ? members.upper : members.lower)[column[place]];
    if (member >= 0 && isIn[member]) {
      proof.push_back(member);
      gap -= sum[place] * (sum[place] > 0 ? clp.columnUpper() : clp.columnLower())[place];
    } else {
      error = std::max(error, std::abs(sum[place]) / std::max(1.0, size[place]));
    }
  }
  // At an optimum the gap equals the objective by duality. If it reaches no more than half, the
  // prices prove nothing, however small the error.
  return gap > clp.objectiveValue() / 2 ? error : INFINITE;
}

void ELASTICPROGRAM::setPrice(int row, double price) {
  for (int way = firstWay[row]; way < firstWay[row + 1]; ++way) clp.setObjectiveCoefficient(way, price);
}

void ELASTICPROGRAM::change(int member) {
  isSolved = false;
  if (member < members.rows) {
    // A row that is out stays loaded but may be missed for free, so it no longer restricts
    // anything.
    if (rowPlace[member] >= 0) setPrice(rowPlace[member], isIn[member]);
    return;
  }
  auto [j, side] = members.bounds[member - members.rows];
  const int place = columnPlace[j];
  if (place < 0) return;
  if (side < 0)
    clp.setColumnLower(place, isIn[member] ? clpLower(problem.lower[j]) : -COIN_DBL_MAX);
  else
    clp.setColumnUpper(place, isIn[member] ? clpUpper(problem.upper[j]) : COIN_DBL_MAX);
}

// The rows that the last solve has missed, the worst one first.
std::vector<int> ELASTICPROGRAM::missedRows() const {
  constexpr double MISSED = 1e-9;
  const double* x = clp.primalColumnSolution();
  std::vector<std::pair<double, int>> missed;
  for (size_t i = 0; i < rowMember.size(); ++i) {
    // A row's ways are added up to its whole miss. The list can be empty for a faulty program: 20
    // rows missed by 6e-10 each make 1.2e-8 together, but none passes alone.
    const double most = std::accumulate(x + firstWay[i], x + firstWay[i + 1], 0.0);
    if (isIn[rowMember[i]] && most > MISSED) missed.push_back({-most, rowMember[i]});
  }
  std::sort(missed.begin(), missed.end());
  std::vector<int> found;
  for (auto [most, row] : missed) found.push_back(row);
  return found;
}

// All others must hold.
void ELASTICPROGRAM::missOnly(int row) {
  // Nothing undoes these zero limits, as putBack() resets only the price. So call it on a copy
  // that is thrown away.
  for (size_t i = 0; i < rowMember.size(); ++i) {
    if (rowMember[i] == row || !isIn[rowMember[i]]) continue;
    setPrice(int(i), 0);
    for (int way = firstWay[i]; way < firstWay[i + 1]; ++way) clp.setColumnUpper(way, 0);
  }
}

// Where only one row is missed, the prices come from a corner of the program: the rows and bounds that meet
// there depend on each other in one way only. So the conflict ends with each of them.
std::vector<int> ELASTICPROGRAM::oneConflict() {
  ELASTICPROGRAM copy(*this);
  auto isFaulty = [&] { return copy.answer() == FAULTY; };
  if (!isSolved && !isFaulty()) return {};
  while (true) {
    // Comes first because a FAULTY answer may have been given without a solve, and the misses
    // would then be old ones. Each further round has at least one row fewer, so the loop ends.
    if (copy.isImpossible()) return copy.proof;
    const std::vector<int> missed = copy.missedRows();
    if (missed.empty()) return {};
    // The first one has a conflict that the others have no part in, or ...
    for (size_t i = 1; i < missed.size(); ++i) copy.takeOut(missed[i]);
    if (missed.size() > 1) {
      if (isFaulty()) continue;
      for (size_t i = 1; i < missed.size(); ++i) copy.putBack(missed[i]);
    }
    // ... the others have one without it, or it is in all of them.
    copy.takeOut(missed[0]);
    if (isFaulty()) continue;
    copy.putBack(missed[0]);
    copy.missOnly(missed[0]);
    return isFaulty() ? copy.proof : std::vector<int>();
  }
}

void ELASTICPROGRAM::startFrom(const std::vector<unsigned char>& basis) {
  isNew = false;
  // Must come before statusArray() is read, as it sets the array up. The columns by which rows are
  // missed keep the status they get here.
  clp.createStatus();
  unsigned char* status = clp.statusArray();
  for (size_t place = 0; place < column.size(); ++place) status[place] = basis[column[place]];
  for (size_t i = 0; i < rowMember.size(); ++i)
    status[clp.numberColumns() + i] = basis[problem.columns() + rowMember[i]];
}

void ELASTICPROGRAM::remember() {
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  kept.basis.assign(clp.statusArray(), clp.statusArray() + rows + columns);
  kept.column.assign(clp.primalColumnSolution(), clp.primalColumnSolution() + columns);
  kept.row.assign(clp.primalRowSolution(), clp.primalRowSolution() + rows);
}

// Restores basis and point, but not prices or bounds: members must be put back separately. The
// program must not have been rebuilt since remember(), or the sizes differ.
void ELASTICPROGRAM::goBack() {
  std::copy(kept.basis.begin(), kept.basis.end(), clp.statusArray());
  std::copy(kept.column.begin(), kept.column.end(), clp.primalColumnSolution());
  std::copy(kept.row.begin(), kept.row.end(), clp.primalRowSolution());
}

RAYPROGRAM::RAYPROGRAM(MODEL& model, const PROBLEM& problem)
    : FAULTPROGRAM(model, problem.columns()), lower(problem.lower), upper(problem.upper) {
  PROBLEM directions = problem;
  std::fill(directions.rhs.begin(), directions.rhs.end(), 0);
  directions.constant = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    // A column bounded only below may move from 0 to 1, a free one from -1 to 1, and one bounded
    // on both sides not at all.
    lower[j] = problem.lower[j] > -INFINITE ? 0 : -1;
    upper[j] = problem.upper[j] < INFINITE ? 0 : 1;
  }
  directions.lower = lower;
  directions.upper = upper;
  loadClp(clp, directions, true);
  prepareClp(clp, model);
  clp.setPrimalTolerance(1e-10); // or a small coefficient that is in the way is overlooked
}

void RAYPROGRAM::change(int column) {
  // Zero lies within the limits of each column, so standing still remains possible whatever is
  // taken out.
  clp.setColumnBounds(column, isIn[column] ? lower[column] : 0, isIn[column] ? upper[column] : 0);
}

FAULTPROGRAM::ANSWER RAYPROGRAM::answer() {
  constexpr double GAIN = 1e-7, STANDSTILL = 1e-9; // per unit of length
  if (!run(clp)) return UNKNOWN;
  if (clp.objectiveValue() >= -GAIN) return SOUND;
  proof.clear();
  // Columns that stand still have no part in the direction, so those named are enough for it.
  for (int j = 0; j < clp.numberColumns(); ++j)
    if (std::abs(clp.primalColumnSolution()[j]) > STANDSTILL) proof.push_back(j);
  return FAULTY;
}

} // namespace persa
