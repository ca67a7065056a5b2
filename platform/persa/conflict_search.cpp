// Why a model has no solution: a smallest set of rows and bounds that cannot hold together, or of columns
// that grow without end.
#include "platform/persa/clp_model.h"
#include "platform/persa/registry.h"

#include <algorithm>
#include <cmath>
#include <functional>

using namespace persa;

namespace {

// A search for a smallest faulty part of a model: no member of it can be left out.
class SEARCH {
public:
  // Whether the model is faulty with the members that `isIn` marks, out of `size`.
  using TEST = std::function<bool(const std::vector<bool>& isIn)>;
  SEARCH(MODEL& model, int size, TEST test) : model(model), test(std::move(test)), isIn(size) {}

  // The smallest part among the candidates, then how many of its members come first: those without which
  // alone the whole model is sound. A stop leaves more members than there need be.
  std::vector<int> find(const std::vector<int>& candidates, int& sufficient) {
    model.conflictOpen = int(candidates.size());
    model.conflictDone = 0;
    std::vector<int> found = candidates.empty() ? candidates : reduce(false, candidates);
    std::fill(isIn.begin(), isIn.end(), true);
    auto isSufficient = [&](int member) {
      isIn[member] = false;
      bool sound = !isFaulty();
      isIn[member] = true;
      return sound && !model.stopCode;
    };
    sufficient = int(std::stable_partition(found.begin(), found.end(), isSufficient) - found.begin());
    return found;
  }

private:
  bool isFaulty() {
    ++model.conflictDone;
    return test(isIn);
  }

  // The smallest part of the candidates that is faulty together with what is in already.
  std::vector<int> reduce(bool grown, const std::vector<int>& candidates) {
    if (mustStop(model, 0)) return candidates;
    if (grown && isFaulty()) return {};
    if (model.stopCode || candidates.size() == 1) return candidates;
    std::vector<int> first(candidates.begin(), candidates.begin() + candidates.size() / 2),
        second(candidates.begin() + first.size(), candidates.end());
    mark(first, true);
    second = reduce(true, second);
    mark(first, false);
    mark(second, true);
    first = reduce(!second.empty(), first);
    mark(second, false);
    first.insert(first.end(), second.begin(), second.end());
    return first;
  }

  void mark(const std::vector<int>& members, bool in) {
    for (int member : members) isIn[member] = in;
  }

  MODEL& model;
  TEST test;
  std::vector<bool> isIn;
};

// Members 0 on are the rows, then come the finite bounds.
struct MEMBERS {
  explicit MEMBERS(const PROBLEM& problem) : rows(problem.rows()) {
    for (int j = 0; j < problem.columns(); ++j) {
      if (problem.lower[j] > -INFINITE) bounds.push_back({j, -1});
      if (problem.upper[j] < INFINITE) bounds.push_back({j, 1});
    }
  }
  int size() const { return rows + int(bounds.size()); }

  int rows;
  std::vector<CONFLICT::BOUND> bounds;
};

// Whether the linear relaxation is infeasible, and which rows and bounds the proof uses.
class RELAXATION {
public:
  RELAXATION(const PROBLEM& problem, const MEMBERS& members) : problem(problem), members(members) {
    PROBLEM goalless = problem;
    std::fill(goalless.cost.begin(), goalless.cost.end(), 0);
    loadClp(clp, goalless, true);
    clp.setLogLevel(0);
  }

  bool isInfeasible(const std::vector<bool>& isIn) {
    for (int i = 0; i < members.rows; ++i) {
      char type = isIn[i] ? problem.rowType[i] : 'N';
      double rhs = problem.rhs[i];
      if ((rhs >= INFINITE && (type == 'G' || type == 'E')) ||
          (rhs <= -INFINITE && (type == 'L' || type == 'E')))
        return true;
      clp.setRowBounds(i, type == 'G' || type == 'E' ? rhs : -COIN_DBL_MAX,
                       type == 'L' || type == 'E' ? rhs : COIN_DBL_MAX);
    }
    std::vector<double> lower(problem.columns(), -COIN_DBL_MAX), upper(problem.columns(), COIN_DBL_MAX);
    for (size_t b = 0; b < members.bounds.size(); ++b) {
      if (!isIn[members.rows + b]) continue;
      auto [column, side] = members.bounds[b];
      (side < 0 ? lower : upper)[column] = (side < 0 ? problem.lower : problem.upper)[column];
    }
    for (int j = 0; j < problem.columns(); ++j) {
      if (lower[j] > upper[j] || lower[j] >= INFINITE || upper[j] <= -INFINITE) return true;
      clp.setColumnBounds(j, lower[j], upper[j]);
    }
    clp.dual();
    if (clp.status() != 0 && clp.status() != 1) clp.primal();
    return clp.status() == 1;
  }

private:
  const PROBLEM& problem;
  const MEMBERS& members;
  ClpSimplex clp;
};

// The problem with only some of its rows and bounds, and no objective. An integer column keeps its bounds:
// without them a search that finds no point may never end.
PROBLEM partOf(const PROBLEM& whole, const MEMBERS& members, const std::vector<bool>& isIn) {
  PROBLEM part = whole;
  for (int i = 0; i < members.rows; ++i)
    if (!isIn[i]) part.rowType[i] = 'N';
  for (size_t b = 0; b < members.bounds.size(); ++b) {
    auto [column, side] = members.bounds[b];
    if (isIn[members.rows + b] || whole.isInteger(column)) continue;
    (side < 0 ? part.lower : part.upper)[column] = side * INFINITE;
  }
  std::fill(part.cost.begin(), part.cost.end(), 0);
  part.objectiveKind = LINEAR;
  part.objectiveNonlinear.clear();
  std::erase_if(part.quadratics, [](const QUADTERM& term) { return term.row < 0; });
  return part;
}

int solve(MODEL& model, const PROBLEM& problem, RESULT& result) {
  if (problem.kind() != LINEAR) return solveNonlinear(model, problem, result);
  return problem.hasIntegers() ? solveLinearInteger(model, problem, result)
                               : solveLinear(model, problem, 0, result);
}

bool isInfeasible(MODEL& model, const PROBLEM& problem) {
  RESULT result;
  solve(model, problem, result);
  return result.status == STATUS_INFEASIBLE || result.status == STATUS_LOCALINFEAS;
}

std::vector<int> countFrom0(int size) {
  std::vector<int> all(size);
  for (int i = 0; i < size; ++i) all[i] = i;
  return all;
}

void findInfeasibleSet(MODEL& model) {
  const PROBLEM& problem = model.problem;
  MEMBERS members(problem);
  std::vector<bool> all(members.size(), true);
  CONFLICT conflict;
  std::vector<int> found;
  int sufficient = 0;
  RESULT answer;
  bool isSteep = isAnswered(problem, answer) && answer.status == STATUS_NUMERR;
  if (RELAXATION relaxation(problem, members);
      !isSteep && problem.kind() == LINEAR && relaxation.isInfeasible(all)) {
    SEARCH search(model, members.size(), [&](auto& isIn) { return relaxation.isInfeasible(isIn); });
    found = search.find(countFrom0(members.size()), sufficient);
  } else if (isInfeasible(model, problem)) {
    SEARCH search(model, members.size(),
                  [&](auto& isIn) { return isInfeasible(model, partOf(problem, members, isIn)); });
    std::vector<int> candidates = countFrom0(members.size());
    std::erase_if(candidates, [&](int member) {
      return member >= members.rows && problem.isInteger(members.bounds[member - members.rows].column);
    });
    found = search.find(candidates, sufficient);
  }
  for (size_t k = 0; k < found.size(); ++k) {
    bool isRow = found[k] < members.rows;
    if (isRow)
      conflict.rows.push_back(found[k]);
    else
      conflict.bounds.push_back(members.bounds[found[k] - members.rows]);
    if (int(k) < sufficient) ++(isRow ? conflict.sufficientRows : conflict.sufficientBounds);
  }
  model.infeasibleSet = std::make_shared<CONFLICT>(std::move(conflict));
}

// The directions in which a linear problem's points may go for ever, cut off at length 1.
PROBLEM directions(PROBLEM problem) {
  std::fill(problem.rhs.begin(), problem.rhs.end(), 0);
  std::fill(problem.columnType.begin(), problem.columnType.end(), 'C');
  problem.constant = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    problem.lower[j] = problem.lower[j] > -INFINITE ? 0 : -1;
    problem.upper[j] = problem.upper[j] < INFINITE ? 0 : 1;
  }
  return problem;
}

void findUnboundedSet(MODEL& model) {
  constexpr double GAIN = 1e-7; // per unit of length
  const PROBLEM& problem = model.problem;
  bool isLinear = problem.kind() == LINEAR;
  const PROBLEM tested = isLinear ? directions(problem) : problem;
  auto isUnbounded = [&](const std::vector<bool>& isIn) {
    PROBLEM part = tested;
    for (int j = 0; j < part.columns(); ++j)
      if (!isIn[j]) part.lower[j] = part.upper[j] = std::clamp(0.0, part.lower[j], part.upper[j]);
    RESULT result;
    solve(model, part, result);
    return isLinear ? problem.sense * result.objective < -GAIN : result.status == STATUS_UNBOUNDED;
  };
  CONFLICT conflict;
  if (isUnbounded(std::vector<bool>(problem.columns(), true))) {
    SEARCH search(model, problem.columns(), isUnbounded);
    conflict.columns = search.find(countFrom0(problem.columns()), conflict.sufficientColumns);
  }
  model.unboundedSet = std::make_shared<CONFLICT>(std::move(conflict));
}

int findConflict(int handle, void (*find)(MODEL&)) {
  return changing(handle, [&](MODEL& model) -> int {
    if (model.result.status == STATUS_NOTLOADED) return ERR_NORESULT;
    // Callers set this limit on the environment after the model was made.
    ENVIRONMENT* environment = findEnvironment(model.environment);
    int seconds = model.parameters.whole(PAR_IISTIMELIMIT);
    if (seconds < 0 && environment) seconds = environment->parameters.whole(PAR_IISTIMELIMIT);
    WORKING working(model, seconds);
    if (!mustStop(model, 0, true)) find(model);
    int stop = model.stopCode;
    mustStop(model, 0, true);
    return stop;
  });
}

} // namespace

int QSfindIIS(int handle, int) {
  return findConflict(handle, findInfeasibleSet);
}

int QSfindIUS(int handle, int) {
  return findConflict(handle, findUnboundedSet);
}

int QSgetIIS(int handle, int* sufficientRows, int* rows, int* row, int* sufficientBounds, int* bounds,
             int* column, int* kind) {
  return reading(handle, [&](MODEL& model) -> int {
    if (!model.infeasibleSet) return ERR_NORESULT;
    const CONFLICT& found = *model.infeasibleSet;
    give(sufficientRows, found.sufficientRows);
    give(rows, int(found.rows.size()));
    copyOut(found.rows, row);
    give(sufficientBounds, found.sufficientBounds);
    give(bounds, int(found.bounds.size()));
    for (size_t i = 0; i < found.bounds.size(); ++i) {
      if (column) column[i] = found.bounds[i].column;
      if (kind) kind[i] = found.bounds[i].side;
    }
    return 0;
  });
}

int QSgetIUS(int handle, int* sufficient, int* count, int* column) {
  return reading(handle, [&](MODEL& model) -> int {
    if (!model.unboundedSet) return ERR_NORESULT;
    const CONFLICT& found = *model.unboundedSet;
    give(sufficient, found.sufficientColumns);
    give(count, int(found.columns.size()));
    copyOut(found.columns, column);
    return 0;
  });
}
