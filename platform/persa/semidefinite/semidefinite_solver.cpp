// Models with matrices of columns that must be positive semidefinite.
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/local/turn.h"
#include "platform/persa/model/convexity.h"
#include "platform/persa/model/redirection.h"
#include "platform/persa/semidefinite/cell_equations.h"
#include "platform/persa/semidefinite/own_process.h"
#include "platform/persa/semidefinite/semidefinite.h"

#include <csdp/declarations.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <unistd.h>

namespace {
thread_local persa::MODEL* solved = nullptr;        // the functions below get no pointer of ours
thread_local persa::HANDEDPOINTS* handed = nullptr; // only in a process of CSDP's own
thread_local double constant = 0;                   // of the objective, which CSDP knows nothing of
thread_local double perturbation = 0;               // how much CSDP changes the objective on its way
thread_local double costUnit = 1;                   // what CSDP's objective counts in

// All that CSDP has of a point, in one order.
struct POINT {
  double &primalValue, &dualValue;
  blockmatrix point, slack;
  double* dual;
  int rows;

  template <class VISIT>
  void eachPart(VISIT visit) const {
    visit(&primalValue, 1);
    visit(&dualValue, 1);
    visit(dual + 1, rows);
    for (const blockmatrix& matrix : {point, slack})
      for (int b = 1; b <= matrix.nblocks; ++b) {
        const blockrec& block = matrix.blocks[b];
        const size_t size = block.blocksize;
        if (block.blockcategory == DIAG)
          visit(block.data.vec + 1, size);
        else
          visit(block.data.mat, size * size);
      }
  }
  size_t length() const {
    size_t sum = 0;
    eachPart([&](double*, size_t count) { sum += count; });
    return sum;
  }
  void hand(persa::HANDEDPOINTS& points) const {
    double* to = points.next();
    eachPart([&](double* from, size_t count) { to = std::copy_n(from, count, to); });
    points.hand();
  }
  void take(const persa::HANDEDPOINTS& points) const {
    const double* from = points.last();
    eachPart([&](double* to, size_t count) {
      std::copy_n(from, count, to);
      from += count;
    });
  }
};

void showProgress(persa::MODEL& model, double iterations, double primal, double dual) {
  model.progress.iterations = iterations;
  model.progress.objective = constant - model.problem.sense * costUnit * primal;
  model.progress.bound = constant - model.problem.sense * costUnit * dual;
}

// CSDP asks these two of the program that it is linked to, where they may have another meaning, or a program
// that uses CSDP itself may have its own. CSDP's would read a file of the current folder.
void setParameters(paramstruc* parameters, int* printLevel) {
  if (!solved) {
    static const auto others = reinterpret_cast<decltype(&initparams)>(dlsym(RTLD_DEFAULT, "initparams"));
    return others(parameters, printLevel);
  }
  *parameters = {1e-8, 1e-8, 1e-8, 1e8, 1e8, 100, 0.90, 0.97, 1e-8, 1e-8, 1, 0, 0, perturbation, 0};
  *printLevel = 0;
}

int showPoint(int size, int rows, blockmatrix objective, double* rhs, double dual, double primal,
              double constant, constraintmatrix* constraints, blockmatrix point, double* duals,
              blockmatrix slack, paramstruc parameters) {
  if (!solved) {
    static const auto others = reinterpret_cast<decltype(&user_exit)>(dlsym(RTLD_DEFAULT, "user_exit"));
    return others(size, rows, objective, rhs, dual, primal, constant, constraints, point, duals, slack,
                  parameters);
  }
  if (handed) {
    POINT{primal, dual, point, slack, duals, rows}.hand(*handed);
    return 0;
  }
  showProgress(*solved, solved->progress.iterations + 1, primal, dual);
  return persa::mustStop(*solved, 0);
}

constexpr std::string_view CSDP[] = {"libsdp."};
const persa::REDIRECTION REDIRECTIONS[] = {{"initparams", reinterpret_cast<void*>(setParameters)},
                                           {"user_exit", reinterpret_cast<void*>(showPoint)}};
} // namespace

namespace persa {

namespace {

// A row that wants a matrix to be semidefinite: its lower triangle, row by row.
struct MATRIXROW {
  struct ELEMENT {
    int column; // -1: a constant
    double value;
  };
  int row, size;
  std::vector<ELEMENT> elements;

  template <class VISIT>
  void eachElement(VISIT visit) const {
    for (int i = 0, at = 0; i < size; ++i)
      for (int j = 0; j <= i; ++j) visit(elements[at++], i, j);
  }
};

// The row's list holds nothing but the elements and the function.
[[nodiscard]] bool readMatrix(const PROBLEM& problem, int row, MATRIXROW& matrix) {
  if (problem.rowKind[row] != NONLINEAR || problem.rowType[row] != 'G') return false;
  const int* code = problem.lists.code.data() + problem.lists.begin[row + 1];
  const int length = problem.lists.length[row + 1];
  matrix = {row, 0, {}};
  for (int at = 0; at + 1 < length; at += 2) {
    const int operand = code[at + 1];
    switch (code[at]) {
    case SC_MARK: break;
    case SC_PUSHVAR: matrix.elements.push_back({operand, 0}); break;
    case SC_PUSHNUM: matrix.elements.push_back({-1, problem.lists.number[operand]}); break;
    case SC_EP_POSD:
      while (matrix.size * (matrix.size + 1) / 2 < operand) ++matrix.size;
      return at + 2 == length && operand == int(matrix.elements.size()) &&
             matrix.size * (matrix.size + 1) / 2 == operand;
    default: return false;
    }
  }
  return false;
}

std::vector<MATRIXROW> readMatrices(const PROBLEM& problem) {
  std::vector<MATRIXROW> found;
  MATRIXROW matrix;
  if (problem.kind() == NONLINEAR)
    for (int i = 0; i < problem.rows(); ++i)
      if (readMatrix(problem, i, matrix)) found.push_back(matrix);
  return found;
}

bool isLinearBeside(const PROBLEM& problem, size_t matrices) {
  size_t others = std::count_if(problem.rowKind.begin(), problem.rowKind.end(),
                                [](ROWKIND kind) { return kind != LINEAR; });
  return problem.objectiveKind == LINEAR && others == matrices;
}

double leastEigenvalue(const MATRIXROW& matrix, const std::vector<double>& x) {
  std::vector<double> values;
  for (auto [column, value] : matrix.elements) values.push_back(column < 0 ? value : x[column]);
  return FUNCTIONBYSCALAR(SC_EP_POSD)->search(values.data(), int(values.size()));
}

// Whether a point's matrices are semidefinite, but for rounding next to their largest elements.
bool holdsMatrices(const std::vector<MATRIXROW>& matrices, const std::vector<double>& x, double rounding) {
  constexpr double NOTHING = 1e-9; // where all elements should be 0, the largest is a rounding error itself
  return std::all_of(matrices.begin(), matrices.end(), [&](const MATRIXROW& matrix) {
    std::vector<double> whole(size_t(matrix.size) * matrix.size);
    matrix.eachElement([&](const MATRIXROW::ELEMENT& element, int i, int j) {
      const double value = element.column < 0 ? element.value : x[element.column];
      whole[size_t(i) * matrix.size + j] = whole[size_t(j) * matrix.size + i] = value;
    });
    return std::ranges::all_of(whole, [](double value) { return std::abs(value) < NOTHING; }) ||
           isSemidefinite(whole, matrix.size, rounding);
  });
}

// The linear problem in CSDP's form: maximise a sum over the elements of semidefinite blocks so that other
// such sums have given values. Each matrix is a block; all other columns are elements of one diagonal block,
// counted from a bound. Inequalities get a slack there. What is free is expressed by the rest.
class CSDPPROGRAM {
public:
  CSDPPROGRAM(const PROBLEM& problem, const std::vector<MATRIXROW>& matrices)
      : problem(problem), matrices(matrices), lower(problem.lower), upper(problem.upper),
        columns(problem.columns()), equationOf(problem.rows(), -1) {
    joinMirrored();
    placeMatrices();
    placeOthers();
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rowKind[i] == LINEAR && problem.rowType[i] != 'N') addRow(i);
    addGoal();
    hasEnd = equations.replace(freeCells);
    if (!equations.dropRepeated(int(places.size()))) isImpossible = true;
    for (size_t k = 0; k < equations.all.size(); ++k)
      if (equations.all[k].isKept) kept.push_back(int(k));
    if (kept.empty()) {
      kept.push_back(int(equations.all.size()));
      addEquation({{newDiagonal(), 1}}, 1);
    }
    countDiagonal();
  }

  bool isImpossible = false; // bounds that cross, or rows that contradict each other

  double bytes() const {
    double size = diagonals, rows = double(kept.size());
    double squares = 0;
    for (const MATRIXROW& matrix : matrices) squares += double(matrix.size) * matrix.size;
    return 8 * (rows * rows + 15 * (squares + size));
  }

  // Whether an iteration may take more than some tenths of a second.
  bool isLong() const {
    constexpr double MANY = 1e9;
    double operations = std::pow(double(kept.size()), 3) / 3;
    for (const MATRIXROW& matrix : matrices) operations += 40 * std::pow(double(matrix.size), 3);
    return operations > MANY;
  }

  // CSDP's answer; point and duals are in the user's signs.
  [[nodiscard]] int solve(MODEL& model, RESULT& result);

private:
  [[nodiscard]] int attempt(MODEL& model, RESULT& result);

  struct PLACE {
    int block, i, j; // i >= j
  };
  // x = origin + sign * the cell
  struct COLUMN {
    double origin = 0;
    int cell = -1;
    double sign = 1;
  };

  int diagonal() const { return int(matrices.size()); }
  int newCell(PLACE place) {
    places.push_back(place);
    return int(places.size()) - 1;
  }
  int newDiagonal() { return newCell({diagonal(), -1, -1}); }
  int newFree() {
    freeCells.push_back(newCell({-1, -1, -1}));
    return freeCells.back();
  }
  void addEquation(std::vector<CELLTERM> terms, double rhs) {
    equations.all.emplace_back(std::move(terms), rhs);
  }

  // A column that a row makes the same as an element, like its mirror image, hands its bounds to the element.
  void joinMirrored() {
    std::vector<char> isElement(problem.columns());
    for (const MATRIXROW& matrix : matrices)
      for (const MATRIXROW::ELEMENT& element : matrix.elements)
        if (element.column >= 0) isElement[element.column] = true;
    const auto& rows = problem.byRow;
    for (int i = 0; i < problem.rows(); ++i) {
      const int at = rows.begin[i];
      if (problem.rowKind[i] != LINEAR || problem.rowType[i] != 'E' || problem.rhs[i] != 0 ||
          rows.begin[i + 1] != at + 2 || rows.value[at] != -rows.value[at + 1])
        continue;
      int element = rows.index[at], other = rows.index[at + 1];
      if (isElement[other]) std::swap(element, other);
      if (!isElement[element] || isElement[other]) continue;
      lower[element] = std::max(lower[element], lower[other]);
      upper[element] = std::min(upper[element], upper[other]);
      lower[other] = -INFINITE;
      upper[other] = INFINITE;
    }
  }

  // A column's first place in a matrix is where it lives; the other places equal it.
  void placeMatrices() {
    for (int block = 0; block < int(matrices.size()); ++block)
      matrices[block].eachElement([&](const MATRIXROW::ELEMENT& element, int i, int j) {
        const int cell = newCell({block, i, j});
        if (element.column < 0) return addEquation({{cell, 1}}, element.value);
        COLUMN& column = columns[element.column];
        if (column.cell >= 0) return addEquation({{cell, 1}, {column.cell, -1}}, 0);
        column.cell = cell;
        addBounds(element.column, i == j);
      });
  }

  void addBounds(int j, bool isOnDiagonal) {
    const int cell = columns[j].cell;
    if (lower[j] > upper[j]) isImpossible = true;
    if (lower[j] == upper[j]) return addEquation({{cell, 1}}, lower[j]);
    if (lower[j] > -INFINITE && !(isOnDiagonal && lower[j] <= 0))
      addEquation({{cell, 1}, {newDiagonal(), -1}}, lower[j]);
    if (upper[j] < INFINITE) addEquation({{cell, 1}, {newDiagonal(), 1}}, upper[j]);
  }

  void placeOthers() {
    for (int j = 0; j < problem.columns(); ++j) {
      COLUMN& column = columns[j];
      if (column.cell >= 0) continue;
      const bool hasLower = lower[j] > -INFINITE, hasUpper = upper[j] < INFINITE;
      if (lower[j] > upper[j]) isImpossible = true;
      column.origin = hasLower ? lower[j] : hasUpper ? upper[j] : 0;
      if (lower[j] == upper[j]) continue;
      column.cell = hasLower || hasUpper ? newDiagonal() : newFree();
      if (!hasLower && hasUpper) column.sign = -1;
      if (hasLower && hasUpper) addEquation({{column.cell, 1}, {newDiagonal(), 1}}, upper[j] - lower[j]);
    }
  }

  void addRow(int i) {
    const char type = problem.rowType[i];
    std::vector<CELLTERM> terms;
    double rhs = problem.rhs[i];
    for (auto [j, value] : problem.byRow.line(i)) {
      const COLUMN& column = columns[j];
      rhs -= value * column.origin;
      if (column.cell >= 0) terms.push_back({column.cell, value * column.sign});
    }
    if (terms.empty()) {
      constexpr double ROUNDING = 1e-9;
      const double leeway = ROUNDING * std::max(1.0, std::abs(problem.rhs[i]));
      if ((type != 'G' && rhs < -leeway) || (type != 'L' && rhs > leeway)) isImpossible = true;
      return;
    }
    if (type != 'E') terms.push_back({newDiagonal(), type == 'L' ? 1.0 : -1.0});
    equationOf[i] = int(equations.all.size());
    addEquation(std::move(terms), rhs);
  }

  void addGoal() {
    std::vector<CELLTERM> terms;
    for (int j = 0; j < problem.columns(); ++j)
      if (const COLUMN& column = columns[j]; column.cell >= 0)
        terms.push_back({column.cell, -problem.sense * problem.cost[j] * column.sign});
    equations.goal = CELLEQUATION(std::move(terms), 0);
  }

  // A cell that no equation needs any more would leave CSDP without an inner point.
  void countDiagonal() {
    std::vector<char> isNeeded(places.size());
    auto note = [&](const CELLEQUATION& equation) {
      for (const CELLTERM& term : equation.terms) isNeeded[term.cell] = true;
    };
    note(equations.goal);
    for (int k : kept) note(equations.all[k]);
    for (size_t cell = 0; cell < places.size(); ++cell)
      if (PLACE& place = places[cell]; isNeeded[cell] && place.block == diagonal())
        place.i = place.j = diagonals++;
  }

  sparseblock* newBlocks(const std::vector<CELLTERM>& terms, int equation) const;
  blockmatrix newObjective() const;
  double& elementAt(const blockmatrix& point, const PLACE& place) const;
  void readPoint(const blockmatrix& point, const double* dual, RESULT& result) const;

  const PROBLEM& problem;
  const std::vector<MATRIXROW>& matrices;
  LARGELIST<double> lower, upper; // of the columns
  std::vector<COLUMN> columns;
  std::vector<PLACE> places; // of the cells; -1: none, it is free or needed nowhere
  std::vector<int> freeCells;
  CELLEQUATIONS equations;
  std::vector<int> equationOf; // of each row, -1: none
  std::vector<int> kept;       // the equations that CSDP gets
  bool hasEnd = true;          // false: a free cell improves the objective for ever
  int diagonals = 0;
};

// CSDP frees what it gets.
template <class T>
T* allocate(size_t count) {
  void* memory = std::calloc(std::max<size_t>(count, 1), sizeof(T));
  if (!memory) throw std::bad_alloc();
  return static_cast<T*>(memory);
}

// Everything in CSDP counts from 1. An element off the diagonal counts twice.
sparseblock* CSDPPROGRAM::newBlocks(const std::vector<CELLTERM>& terms, int equation) const {
  sparseblock* first = nullptr;
  for (size_t end = terms.size(), begin; end > 0; end = begin) {
    const int number = places[terms[end - 1].cell].block;
    for (begin = end; begin > 0 && places[terms[begin - 1].cell].block == number;) --begin;
    sparseblock* block = allocate<sparseblock>(1);
    block->next = first;
    first = block;
    block->blocknum = number + 1;
    block->blocksize = number == diagonal() ? diagonals : matrices[number].size;
    block->constraintnum = equation;
    block->numentries = int(end - begin);
    block->entries = allocate<double>(end - begin + 1);
    block->iindices = allocate<int>(end - begin + 1);
    block->jindices = allocate<int>(end - begin + 1);
    for (size_t k = begin; k < end; ++k) {
      const PLACE& place = places[terms[k].cell];
      block->entries[k - begin + 1] = terms[k].value * (place.i == place.j ? 1 : 0.5);
      block->iindices[k - begin + 1] = place.j + 1; // the upper triangle
      block->jindices[k - begin + 1] = place.i + 1;
    }
  }
  return first;
}

blockmatrix CSDPPROGRAM::newObjective() const {
  blockmatrix objective;
  objective.nblocks = int(matrices.size()) + (diagonals > 0);
  objective.blocks = allocate<blockrec>(objective.nblocks + 1);
  for (int b = 0; b < objective.nblocks; ++b) {
    blockrec& block = objective.blocks[b + 1];
    if (b == diagonal()) {
      block.blockcategory = DIAG;
      block.blocksize = diagonals;
      block.data.vec = allocate<double>(diagonals + 1);
    } else {
      block.blockcategory = ::MATRIX;
      block.blocksize = matrices[b].size;
      block.data.mat = allocate<double>(size_t(matrices[b].size) * matrices[b].size);
    }
  }
  for (const CELLTERM& term : equations.goal.terms) {
    const auto [block, i, j] = places[term.cell];
    elementAt(objective, {block, i, j}) = elementAt(objective, {block, j, i}) =
        term.value / (i == j ? 1 : 2) / costUnit;
  }
  return objective;
}

double& CSDPPROGRAM::elementAt(const blockmatrix& point, const PLACE& place) const {
  const blockrec& block = point.blocks[place.block + 1];
  return place.block == diagonal() ? block.data.vec[place.i + 1]
                                   : block.data.mat[size_t(place.i) * block.blocksize + place.j];
}

// How CSDP ends, and what else may end it.
enum { SOLVED = 0, NOPOINT = 1, NODUALPOINT = 2, STOPPED = 10, NOMEMORY = -1 };

// CSDP asks only between its iterations whether to go on. Long ones run in a process that can be ended.
template <class RUN>
[[nodiscard]] int runApart(MODEL& model, const POINT& found, RUN run) {
  HANDEDPOINTS points(found.length());
  const double before = model.progress.iterations;
  int answer = 0;
  auto work = [&] {
    handed = &points;
    const int ended = run();
    found.hand(points);
    return ended;
  };
  auto goesOn = [&] {
    const double* point = points.last();
    if (points.count()) showProgress(model, before + points.count(), point[0], point[1]);
    return !mustStop(model, 0);
  };
  const OWNPROCESS how = runInOwnProcess(work, goesOn, answer);
  if (how == OWNPROCESS::NEVERBEGAN) return run();
  if (points.count()) found.take(points);
  const bool hasAnswer = how == OWNPROCESS::ENDED; // the last point, after those of the iterations
  model.progress.iterations = before + points.count() - hasAnswer;
  return hasAnswer ? answer : how == OWNPROCESS::STOPPED ? STOPPED : NOMEMORY;
}

void CSDPPROGRAM::readPoint(const blockmatrix& point, const double* dual, RESULT& result) const {
  std::vector<double> value(places.size()), multiplier(equations.all.size());
  for (size_t cell = 0; cell < places.size(); ++cell)
    if (places[cell].i >= 0) value[cell] = elementAt(point, places[cell]);
  for (size_t k = 0; k < kept.size(); ++k) multiplier[kept[k]] = costUnit * dual[k + 1];
  equations.restore(value, multiplier);
  for (int j = 0; j < problem.columns(); ++j)
    if (columns[j].cell >= 0) result.x[j] += columns[j].sign * value[columns[j].cell];
  for (int i = 0; i < problem.rows(); ++i)
    if (equationOf[i] >= 0) result.dual[i] = 0.0 - problem.sense * multiplier[equationOf[i]];
}

// CSDP may stop short of the optimum, mostly where it is 0 or a matrix of low rank. The same costs in another
// unit take it another way. A changed objective helps where the best prices have no limit, and spoils the end
// of small problems.
int CSDPPROGRAM::solve(MODEL& model, RESULT& result) {
  perturbation = costUnit = 1;
  const int first = attempt(model, result);
  if (first <= NODUALPOINT || first == STOPPED) return first;
  perturbation = 0;
  for (double unit : {1.0, 0.5, 2.0, 10.0, 0.1, 5.0, 0.2}) {
    costUnit = unit;
    RESULT next;
    const int answer = attempt(model, next);
    if (answer == SOLVED) result = std::move(next);
    if (answer == SOLVED || answer == STOPPED) return answer;
    if (isLong()) break;
  }
  return first;
}

int CSDPPROGRAM::attempt(MODEL& model, RESULT& result) {
  [[maybe_unused]] static const bool isRedirected = (redirect(CSDP, REDIRECTIONS), true);
  constant = problem.constant + problem.sense * equations.goal.rhs;
  result.x.resize(problem.columns());
  for (int j = 0; j < problem.columns(); ++j) {
    result.x[j] = columns[j].origin;
    constant += problem.cost[j] * columns[j].origin;
  }
  result.dual.assign(problem.rows(), 0);
  if (!hasEnd) return NODUALPOINT;

  const int count = int(kept.size());
  int size = diagonals;
  for (const MATRIXROW& matrix : matrices) size += matrix.size;
  blockmatrix objective = newObjective(), point, slack;
  double* rhs = allocate<double>(count + 1);
  constraintmatrix* constraints = allocate<constraintmatrix>(count + 1);
  for (int k = 0; k < count; ++k) {
    rhs[k + 1] = equations.all[kept[k]].rhs;
    constraints[k + 1].blocks = newBlocks(equations.all[kept[k]].terms, k + 1);
  }
  double *dual, primalValue = 0, dualValue = 0;
  initsoln(size, count, objective, rhs, constraints, &point, &dual, &slack);
  auto run = [&] {
    return easy_sdp(size, count, objective, rhs, constraints, 0, &point, &dual, &slack, &primalValue,
                    &dualValue);
  };
  solved = &model;
  const int answer =
      isLong() ? runApart(model, {primalValue, dualValue, point, slack, dual, count}, run) : run();
  solved = nullptr;

  result.bound = constant - problem.sense * costUnit * dualValue;
  readPoint(point, dual, result);
  // Each unit more that the least eigenvalue must have costs the trace of the matrix's prices.
  for (int b = 0; b < int(matrices.size()); ++b)
    for (int i = 0; i < matrices[b].size; ++i)
      result.dual[matrices[b].row] += problem.sense * costUnit * elementAt(slack, {b, i, i});
  result.reducedCost.assign(problem.cost.begin(), problem.cost.end());
  for (int j = 0; j < problem.columns(); ++j)
    for (auto [row, value] : problem.byColumn.line(j)) result.reducedCost[j] -= result.dual[row] * value;
  free_prob(size, count, objective, rhs, constraints, point, dual, slack);
  return answer;
}

void measureMatrices(const PROBLEM& problem, const std::vector<MATRIXROW>& matrices, RESULT& result) {
  measurePoint(problem, result);
  for (const MATRIXROW& matrix : matrices) {
    const double least = leastEigenvalue(matrix, result.x);
    result.slack[matrix.row] = 0.0 - least;
    result.infeasibility += std::max(0.0, -least);
  }
}

// Whether there is a way along which the objective gets better for ever, from any point that solves the
// problem: the best way within a box tells. It has to gain much while it misses hardly anything, for a miss
// of d may bring a gain of the square root of d. Integers may go such a way in steps.
bool improvesForever(MODEL& model, PROBLEM problem, std::vector<MATRIXROW> matrices) {
  constexpr double MUCH = 1e-3, NOTHING = 1e-7;
  problem.constant = 0;
  std::fill(problem.rhs.begin(), problem.rhs.end(), 0);
  for (int j = 0; j < problem.columns(); ++j) {
    problem.lower[j] = problem.lower[j] <= -INFINITE ? -1 : 0;
    problem.upper[j] = problem.upper[j] >= INFINITE ? 1 : 0;
  }
  for (MATRIXROW& matrix : matrices)
    for (MATRIXROW::ELEMENT& element : matrix.elements) element.value = 0;
  double dearest = 0;
  for (double cost : problem.cost) dearest = std::max(dearest, std::abs(cost));
  RESULT way;
  (void)CSDPPROGRAM(problem, matrices).solve(model, way);
  measureMatrices(problem, matrices, way);
  return problem.sense * way.objective < -MUCH * dearest && way.infeasibility < NOTHING;
}

// Whether the linear rows have to be missed by much in all, whatever the columns are. CSDP may not see it by
// itself where columns are free.
bool missesRows(MODEL& model, const PROBLEM& problem, const std::vector<MATRIXROW>& matrices) {
  constexpr double MUCH = 1e-3;
  PROBLEM elastic = problem;
  elastic.sense = 1;
  elastic.constant = 0;
  std::fill(elastic.cost.begin(), elastic.cost.end(), 0);
  elastic.byRow = {};
  double size = 1;
  for (int i = 0; i < problem.rows(); ++i) {
    elastic.byRow.add(problem.byRow.line(i));
    const char type = problem.rowKind[i] == LINEAR ? problem.rowType[i] : 'N';
    for (char side : {'L', 'G'}) {
      if (type != side && type != 'E') continue;
      elastic.byRow.add(elastic.columns(), side == 'L' ? -1 : 1);
      elastic.columnType.push_back('C');
      elastic.lower.push_back(0);
      elastic.upper.push_back(INFINITE);
      elastic.cost.push_back(1);
      size = std::max(size, std::abs(problem.rhs[i]));
    }
    elastic.byRow.closeLine();
  }
  elastic.byColumn = transposed(elastic.byRow, elastic.columns());
  RESULT found;
  return CSDPPROGRAM(elastic, matrices).solve(model, found) == SOLVED && found.bound > MUCH * size;
}

[[nodiscard]] int solveExactly(MODEL& model, const PROBLEM& problem, const std::vector<MATRIXROW>& matrices,
                               RESULT& result) {
  CSDPPROGRAM program(problem, matrices);
  if (program.isImpossible) {
    result.status = STATUS_INFEASIBLE;
    return 0;
  }
  // It ends the process when it gets no memory.
  if (program.bytes() > 0.8 * double(sysconf(_SC_PHYS_PAGES)) * double(sysconf(_SC_PAGESIZE)))
    return ERR_MEMORY;
  TURN turn(model);
  if (model.stopCode) return model.stopCode;
  const int answer = program.solve(model, result);
  result.nonlinearIterations = model.progress.iterations;
  if (answer == NOMEMORY) return ERR_MEMORY;
  if (answer == NOPOINT) {
    result.status = STATUS_INFEASIBLE;
    return 0;
  }
  if (answer != SOLVED && answer != STOPPED && improvesForever(model, problem, matrices)) {
    PROBLEM costless = problem;
    std::fill(costless.cost.begin(), costless.cost.end(), 0);
    RESULT any;
    const int found = CSDPPROGRAM(costless, matrices).solve(model, any);
    result.status = found == NOPOINT  ? STATUS_INFEASIBLE
                    : found == SOLVED ? STATUS_UNBOUNDED
                                      : STATUS_UNKNOWN;
    return model.stopCode;
  }

  measureMatrices(problem, matrices, result);
  constexpr double ROUNDING = 1e-7, CLOSE = 1e-6;
  double far = 1;
  for (double value : result.x) far = std::max(far, std::abs(value));
  const bool isFeasible = result.infeasibility <= CLOSE * far * (1 + problem.rows()) &&
                          holdsMatrices(matrices, result.x, ROUNDING);
  double size = 1 + std::abs(problem.constant); // of the objective's terms, which may cancel out
  for (int j = 0; j < problem.columns(); ++j) size += std::abs(problem.cost[j] * result.x[j]);
  const bool isProven = std::abs(result.objective - result.bound) <= CLOSE * size;
  result.hasPoint = isFeasible;
  result.hasBound = result.hasDuals = isFeasible && isProven;
  result.status = !isFeasible ? STATUS_UNKNOWN : isProven ? STATUS_OPTIMAL : STATUS_FEASIBLE;
  if (!isFeasible && answer != STOPPED && missesRows(model, problem, matrices))
    result.status = STATUS_INFEASIBLE;
  return answer == STOPPED ? model.stopCode : 0;
}

// A matrix is semidefinite when it is a triangle times its transpose: so any solver can take it.
PROBLEM factorised(MODEL& model, const PROBLEM& problem, const std::vector<MATRIXROW>& matrices,
                   std::vector<double>& start) {
  LISTS lists = wholeLists(problem);
  PROBLEM triangles = columnsOf(problem);
  start.resize(problem.columns(), NAN);
  std::vector<char> types = problem.rowType;
  auto push = [&](std::initializer_list<int> words) { lists.code.insert(lists.code.end(), words); };
  for (const MATRIXROW& matrix : matrices) {
    const int first = triangles.columns();
    auto place = [&](int i, int k) { return first + i * (i + 1) / 2 + k; };
    matrix.eachElement([&](const MATRIXROW::ELEMENT&, int i, int j) {
      addColumn(triangles, 'C', i == j ? 0 : -INFINITE, INFINITE);
      start.push_back(i == j); // at 0 no direction leads away
    });
    types[matrix.row] = 'N';
    matrix.eachElement([&](const MATRIXROW::ELEMENT& element, int i, int j) {
      lists.begin.push_back(int(lists.code.size()));
      push({SC_MARK, MARK_START});
      if (element.column >= 0)
        push({SC_PUSHVAR, element.column});
      else
        pushNumber(lists, element.value);
      for (int k = 0; k <= j; ++k)
        push({SC_PUSHVAR, place(i, k), SC_PUSHVAR, place(j, k), SC_MULTIPLY, SC_MINUS});
      lists.length.push_back(int(lists.code.size()) - lists.begin.back());
      types.push_back('E');
    });
    // The row itself asks for nothing any more.
    lists.begin[matrix.row + 1] = int(lists.code.size());
    lists.length[matrix.row + 1] = 4;
    push({SC_MARK, MARK_START});
    pushNumber(lists, 0);
  }
  std::optional<PROBLEM> result = problemOf(model, std::move(triangles), types, lists);
  if (!result) throw std::bad_alloc();
  return std::move(*result);
}

} // namespace

int countMatrices(const PROBLEM& problem, bool& isLinearElse) {
  const size_t count = readMatrices(problem).size();
  isLinearElse = isLinearBeside(problem, count);
  return int(count);
}

bool solveSemidefinite(MODEL& model, const PROBLEM& problem, RESULT& result, int& error) {
  const std::vector<MATRIXROW> matrices = readMatrices(problem);
  if (matrices.empty()) return false;
  const bool isLinearElse = isLinearBeside(problem, matrices.size());
  if (isLinearElse && !problem.hasIntegers()) {
    error = solveExactly(model, problem, matrices, result);
    if (result.status == STATUS_INFEASIBLE) result.infeasibility = INFINITE; // nobody knows by how much
    if (result.status != STATUS_UNKNOWN || error) return true;
    result = RESULT(); // CSDP fails where rows depend on each other
    result.status = STATUS_UNKNOWN;
  }
  std::vector<double> start = model.start;
  const PROBLEM triangles = factorised(model, problem, matrices, start);
  std::swap(model.start, start);
  error = solveNonlinear(model, triangles, result);
  std::swap(model.start, start);
  forgetHelpers(problem, result);
  result.hasDuals = false; // of rows that the model does not have
  if (!result.hasPoint) return true;
  for (const MATRIXROW& matrix : matrices) result.slack[matrix.row] = 0.0 - leastEigenvalue(matrix, result.x);
  constexpr double ROUNDING = 1e-5;
  if (!holdsMatrices(matrices, result.x, ROUNDING)) {
    result.status = STATUS_UNKNOWN;
    result.hasPoint = false;
  }
  if (isLinearElse && result.status == STATUS_LOCALOPT) {
    TURN turn(model);
    if (!model.stopCode && improvesForever(model, problem, matrices)) result.status = STATUS_UNBOUNDED;
  }
  return true;
}

} // namespace persa
