// The record of one model, neutral between the solvers: what was loaded, what the last solve found, and what
// the two need. Each solver builds its own object from the PROBLEM and leaves a RESULT.
#pragma once

#include "platform/numerics/large_pages.h"
#include "platform/persa/model/parameters.h"
#include "platform/persa/model/stochastic.h"
#include "platform/persa/persa9.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <memory>
#include <ranges>
#include <string>
#include <vector>

namespace persa {

// Bounds from here on are infinite; they are stored as exactly +-INFINITE.
inline constexpr double INFINITE = 1e30;
// By how much a value is beyond a column's bounds. Infinite ones are none, however large it is.
inline double beyondBounds(double lower, double upper, double x) {
  return std::max({lower > -INFINITE ? lower - x : 0, upper < INFINITE ? x - upper : 0, 0.0});
}

// Numbers by line (a row or a column): line i has the entries begin[i] to begin[i + 1] - 1.
struct MATRIX {
  LARGELIST<int> begin{0}, index;
  LARGELIST<double> value;

  int lines() const { return int(begin.size()) - 1; }
  int nonzeros() const { return int(index.size()); }
  struct ENTRY {
    int index;
    double value;
  };

  void add(int at, double number) {
    index.push_back(at);
    value.push_back(number);
  }
  template <class ENTRIES>
  void add(const ENTRIES& entries) {
    for (const auto& [at, number] : entries) add(at, number);
  }
  void closeLine() { begin.push_back(int(index.size())); } // what was added since the last one
  auto line(int i) const {
    return std::views::iota(begin[i], begin[i + 1]) | std::views::transform([this](int k) {
             return ENTRY{index[k], value[k]};
           });
  }
};

// What the matrix of a line's columns with other lines looks like from the other side; order within a line
// follows. Several threads need entries that ascend within each line.
MATRIX transposed(const MATRIX& matrix, int otherLines, int threads = 1);

// (k, k, v) is v/2 x_k^2; (k, l, v) stands once and is v x_k x_l. Row -1 is the objective.
struct QUADTERM {
  int row, first, second;
  double value;
};

enum ROWKIND : char { LINEAR = 0, QUADRATIC = 1, NONLINEAR = 2 };

// The instruction lists of the rows that are not linear or have random parameters; of the others the matrix
// tells everything, and their lists are empty. List 0 is the objective, list i + 1 row i. Where no row needs
// one there are no lists.
struct LISTS {
  std::vector<int> code;
  std::vector<double> number;
  std::vector<int> begin, length;
};

// A set over columns: begin has one entry more than kind.
struct SETS {
  std::vector<char> kind; // SET_...
  std::vector<int> cardinality, begin{0}, column;
  int count() const { return int(kind.size()); }
};

struct SEMICONTINUOUS {
  int column;
  double lower, upper; // 0, or between these
};

// The longest name; callers have room for it and its NUL.
constexpr size_t MAXNAME = 255;

struct NAMES {
  std::string title, objective, rhs, range, bound;
  std::vector<std::string> row, column; // empty: R1, R2 ..., C1, C2 ...
  std::string remark;                   // for the head of files
};

struct SQUARES;

// A mathematical program: minimise or maximise the objective, so that each row's value relates to 0.
//
// A LINEAR row is its coefficients, a QUADRATIC one has terms in `quadratics` besides: a solver needs no list
// of them. A NONLINEAR row is its list alone; its coefficients say which columns enter it linearly
// throughout, `nonlinear` names the others. Quadratic rows exist only in problems without nonlinear ones. All
// this holds for the objective alike.
struct PROBLEM {
  int sense = 1;                // 1 minimise, -1 maximise
  std::vector<char> columnType; // C I B
  LARGELIST<double> lower, upper;

  ROWKIND objectiveKind = LINEAR;
  double constant = 0; // of the objective
  LARGELIST<double> cost;
  std::vector<int> objectiveNonlinear; // columns

  std::vector<char> rowType; // L E G N
  std::vector<ROWKIND> rowKind;
  LARGELIST<double> rhs;            // 0 for a nonlinear row
  MATRIX byRow, byColumn;           // linear coefficients of the rows, both ways; no entry is 0
  MATRIX nonlinear;                 // columns of nonlinear rows, by row, if there are any; the values are 1
  std::vector<QUADTERM> quadratics; // by row, the objective first
  std::shared_ptr<const SQUARES> squares; // the objective as it was written, if it is a sum of them; or null

  LISTS lists;
  int parameters = 0; // random ones in the lists: what the matrix has of such rows are placeholders
  SETS sets;
  std::vector<SEMICONTINUOUS> semicontinuous;
  NAMES names;
  std::vector<int> rowProperty; // empty, or ROW_... for each row
  std::vector<int> priority;    // empty, or one a column, larger first

  int columns() const { return int(columnType.size()); }
  int rows() const { return int(rowType.size()); }
  bool isInteger(int column) const { return columnType[column] != 'C'; }
  bool hasIntegers() const;
  // The worst kind among rows and objective.
  ROWKIND kind() const;
  // What was added to byRow since the last row becomes a linear one.
  void closeRow(char type, double end) {
    byRow.closeLine();
    rowType.push_back(type);
    rowKind.push_back(LINEAR);
    rhs.push_back(end);
  }
};

// Appends a number to the list being written.
void pushNumber(LISTS& lists, double value);
// What has been written since the last list becomes the next one.
void closeList(LISTS& lists);

// All lists, those of the linear rows written anew.
LISTS wholeLists(const PROBLEM& problem);

// The problem without an objective, and without what the rows that aren't linear ask for.
PROBLEM linearRowsOf(const PROBLEM& problem);

// The name a column or row was given, or C1, C2 ..., R1, R2 ...
std::string columnName(const PROBLEM& problem, int column);
std::string rowName(const PROBLEM& problem, int row);

// Whether a quadratic problem is convex: a local optimum is then the global one.
bool isConvex(const PROBLEM& problem);

// What a solve found. All getters read it, whichever solver wrote it. Signs are the user's: see persa9.h.
struct RESULT {
  int status = STATUS_NOTLOADED;
  int errorRow = -2; // -1 the objective, -2 unknown
  bool hasPoint = false, hasDuals = false;
  std::vector<double> x, reducedCost, dual, slack;
  double objective = 0, infeasibility = 0, integerInfeasibility = 0;
  double bound = 0;
  bool hasBound = false; // a bound on the objective was proven
  double simplexIterations = 0, barrierIterations = 0, nonlinearIterations = 0;
  int steps = 0, open = 0; // branches or starts done; open nodes
  int bestStart = 0;
  std::vector<unsigned char> basis; // linear solves: Clp's status of each column, then of each row
  int method = 0;                   // 1 primal, 2 dual, 3 barrier
};

// The figures that callbacks may ask for while a solve runs. INFINITE, of either sign: there is none yet.
struct PROGRESS {
  double infeasibility = 0, objective = 0, best = INFINITE, bound = INFINITE;
  double iterations = 0;
  int status = STATUS_UNKNOWN, steps = 0, open = 0;
  double objectiveUnit = 1; // the solver's, in which it counts objective, best and bound

  double inOwnUnits(double value) const { return value * (std::abs(value) < INFINITE ? objectiveUnit : 1); }
};

class ROWREADER;
class EVALUATOR;

// Independent blocks of rows and columns, from 1; what links them is block 0, which counts too: 1 = no
// structure.
struct BLOCKS {
  int count = 1;
  std::vector<int> row, column; // empty, or the block of each
  int type = 0;
};

// What makes a model infeasible (rows and bounds) or unbounded (columns): a smallest set, the sufficient
// members first. Without a sufficient member alone the whole model is sound.
struct CONFLICT {
  struct BOUND {
    int column, side; // -1 lower, 1 upper
  };
  std::vector<int> rows;
  std::vector<BOUND> bounds;
  std::vector<int> columns;
  int sufficientRows = 0, sufficientBounds = 0, sufficientColumns = 0;
};

using CLOCK = std::chrono::steady_clock;

constexpr double SECOND = 1.5e7; // the effort that a usual machine makes in one, about

struct MODEL {
  int handle = 0, environment = 0;
  PARAMETERS parameters;
  PROBLEM problem;
  STOCHASTIC stochastic;
  RESULT result;
  std::shared_ptr<RESULT> fixedResult; // of the same problem with the integers fixed where result has them
  PROGRESS progress;
  std::vector<std::vector<double>>
      foundPoints; // earlier solutions that the search for the next best one excludes

  std::shared_ptr<const PROBLEM> bending; // before it was made linear; null: it never was
  bool hasAssumedBounds = false;          // that this took

  BLOCKS blocks;
  int fileErrorLine = 0; // of the last file that could not be read
  std::string fileErrorText;
  std::shared_ptr<CONFLICT> infeasibleSet, unboundedSet;
  int conflictOpen = 0, conflictDone = 0; // members to look at in the search for one, and steps done
  double conflictIterations = 0;
  double conflictEffort = 0;          // about the same on every machine
  double effort = 0;                  // of the solvers so far, the same on every machine
  std::shared_ptr<ROWREADER> rowWise; // while rows are being added one by one
  std::vector<double> rowNumbers;     // that their lists use
  std::weak_ptr<EVALUATOR> evaluator; // the last one, while it is in use

  std::vector<double> start, mipStart; // empty, or one a column; not-a-number where none was given

  QScallback callback = nullptr;
  QSnewSolution newMipSolution = nullptr, newGlobalSolution = nullptr;
  QSlog log = nullptr;
  QSusercalc userFunction = nullptr;
  void *callbackData = nullptr, *mipData = nullptr, *globalData = nullptr, *logData = nullptr,
       *userData = nullptr;

  bool busy = false;   // a load or a solve runs: nothing may change
  bool global = false; // the work that runs is the global solver's
  int stopCode = 0; // why the running work has to end: ERR_STOPPED, ERR_TIMELIMIT, ERR_ITERLIMIT, 0 = go on
  int thrown = 0;   // the error code of a callback's exception, until the work has ended
  CLOCK::time_point began, lastReport, lastLogged, deadline = CLOCK::time_point::max();
};

// Puts a new problem into the model; what belonged to the old one goes.
void takeProblem(MODEL& model, PROBLEM problem, const double* start = nullptr);

} // namespace persa
