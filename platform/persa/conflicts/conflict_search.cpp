// Why a model has no solution: a smallest set of rows and bounds that cannot hold together, or of columns
// that grow without end.
#include "platform/persa/conflicts/conflict_programs.h"
#include "platform/persa/linear/survival.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/row_check.h"

#include <algorithm>
#include <cmath>

using namespace persa;

namespace {

// The model itself with some of its rows and bounds, or of its columns, handed to its solver.
class SOLVEDPROGRAM : public FAULTPROGRAM {
public:
  // Members are numbered with the rows first and the bounds behind them, so bound b is member rows
  // + b. With null members there is one member per column instead.
  SOLVEDPROGRAM(MODEL& model, const PROBLEM& whole, const MEMBERS* members)
      : FAULTPROGRAM(model, members ? members->size() : whole.columns()), whole(whole), members(members) {}

  // Rows that are out though the last point misses them, the worst ones first.
  std::vector<int> missedRows() const {
    std::vector<std::pair<double, int>> missed;
    for (int i = 0; i < members->rows; ++i) {
      // Written as a negation, the test below also takes a row whose miss is not a number. The
      // amount is stored negated so that the ascending sort puts the worst row first. This needs
      // row members and the slacks of a solve that ended with a point.
      const double by = persa::missed(whole.rowType[i], -result.slack[i]);
      if (!isIn[i] && !(by <= 0)) missed.push_back({-by, i});
    }
    std::sort(missed.begin(), missed.end());
    std::vector<int> found;
    for (auto [by, row] : missed) found.push_back(row);
    return found;
  }

  ANSWER answer() override {
    const PROBLEM problem = members ? pointless() : fixed();
    result = RESULT();
    const int error = problem.kind() != LINEAR ? solveNonlinear(model, problem, result)
                      : problem.hasIntegers()  ? solveLinearInteger(model, problem, result)
                                               : solveLinear(model, problem, 0, result);
    // A failed or stopped solve proves nothing, and callers must not read UNKNOWN as either of the
    // other answers.
    if (error || model.stopCode) return UNKNOWN;
    const bool isFaulty = members ? result.status == STATUS_INFEASIBLE || result.status == STATUS_LOCALINFEAS
                                  : result.status == STATUS_UNBOUNDED;
    // A status that shows no fault is not enough for SOUND: there must also be a point, because
    // missedRows() reads its slacks.
    if (!isFaulty) return result.hasPoint ? SOUND : UNKNOWN;
    // The solver names no smaller set, so the proof is just what was in. The search therefore
    // shrinks it only by the members it takes out itself.
    proof.clear();
    for (size_t i = 0; i < isIn.size(); ++i)
      if (isIn[i]) proof.push_back(int(i));
    return FAULTY;
  }

  double range = 100; // beyond bounds that are out: over an endless one a search for integers may never end

private:
  // Nothing to update: answer() builds its problem afresh from isIn.
  void change(int) override {}

  // Without an objective.
  PROBLEM pointless() const {
    PROBLEM part = whole;
    // A row that is out stays in its place as type 'N', so row numbers and slacks still fit the
    // whole model.
    for (int i = 0; i < members->rows; ++i)
      if (!isIn[i]) part.rowType[i] = 'N';
    for (size_t b = 0; b < members->bounds.size(); ++b) {
      auto [column, side] = members->bounds[b];
      if (isIn[members->rows + b]) continue;
      double& bound = (side < 0 ? part.lower : part.upper)[column];
      // An integer column with lower bound 3 and range 100 gets 3 - 100 = -97 once that bound is
      // out. Other columns, or a range of INFINITE, lose the bound entirely.
      bound = whole.isInteger(column) && range < INFINITE ? bound + side * range : side * INFINITE;
    }
    std::fill(part.cost.begin(), part.cost.end(), 0);
    part.objectiveKind = LINEAR;
    part.objectiveNonlinear.clear();
    std::erase_if(part.quadratics, [](const QUADTERM& term) { return term.row < 0; });
    part.squares.reset();
    return part;
  }

  // With the columns that are out at one value.
  PROBLEM fixed() const {
    PROBLEM part = whole;
    // The value nearest to zero that the bounds allow: 0 for -5..5, but 2 for 2..10. A fixed
    // column cannot grow, so an unbounded answer rests on the others.
    for (int j = 0; j < part.columns(); ++j)
      if (!isIn[j]) part.lower[j] = part.upper[j] = std::clamp(0.0, part.lower[j], part.upper[j]);
    return part;
  }

  const PROBLEM& whole;
  const MEMBERS* members; // null: the columns
  RESULT result;          // of the last solve
};

// Reduces what the program's proof names to a part from which no member can go. Once the search has cost so
// much effort, the part may be larger than need be.
std::vector<int> smallestPart(MODEL& model, FAULTPROGRAM& program, double effort) {
  // Starts from the proof, so the caller must have had a FAULTY answer or have set the proof
  // itself.
  std::vector<int> found = program.proof;
  size_t needed = 0, size = found.size() / 2, look = 8; // the first ones are needed
  bool isReduced = false;
  while (needed < found.size() && !model.stopCode) {
    const bool isTired = model.conflictEffort > effort;
    // Asks for one conflict at 8 needed members, then at 64, and so on, since look becomes 8 times
    // needed. If it is as large as what is left, nothing more can go. Once the effort is spent, a
    // conflict that isn't empty is taken as it is and the search ends.
    if (needed >= look || isTired) {
      const std::vector<int> one = program.oneConflict();
      if (!one.empty() && isTired) found = one;
      if (isTired || one.size() == found.size()) break;
      look = 8 * needed;
    }
    // The needed members have the smallest numbers, so sorting a new proof that still names them
    // puts them in front again, where `needed` counts them.
    if (!isReduced) {
      std::sort(found.begin(), found.end());
      program.keepOnly(found);
      isReduced = true;
    }
    ++model.conflictDone;
    model.conflictOpen = int(found.size() - needed);
    size = std::clamp<size_t>(size, 1, found.size() - needed);
    // A copy, because `found` may be replaced before these are put back.
    const std::vector<int> tried(found.begin() + needed, found.begin() + needed + size);
    for (int member : tried) program.takeOut(member);
    // Still faulty without the whole group, so it stays out, and the new proof may drop others as
    // well. Success doubles the next group.
    if (program.answer() == FAULTPROGRAM::FAULTY) {
      found = program.proof;
      isReduced = false;
      size *= 2;
    } else {
      // SOUND and UNKNOWN are treated alike: the group returns, so what is left stays a set known
      // to be faulty. A group of 8 that fails is followed by 4, 2 and 1, and only a single member
      // that fails counts as needed. The size of 0 after that is clamped to 1.
      for (int member : tried) program.putBack(member);
      needed += size == 1;
      size /= 2;
    }
  }
  std::sort(found.begin(), found.end());
  return found;
}

// Leaves of `sufficient` those without which alone the whole program is sound.
void keepSufficient(MODEL& model, FAULTPROGRAM& whole, std::vector<int>& sufficient, double effort) {
  // Expects the program to have its members in. The entries before i have been confirmed, and i
  // moves on only after a SOUND answer.
  for (size_t i = 0; i < sufficient.size();) {
    // Cuts off what has not been asked yet, so running out of time makes the list shorter but
    // never adds an unproven member.
    if (model.stopCode || model.conflictEffort > effort) return sufficient.resize(i);
    const int member = sufficient[i];
    whole.goBack();
    whole.takeOut(member);
    const FAULTPROGRAM::ANSWER answer = whole.answer();
    whole.putBack(member);
    if (answer == FAULTPROGRAM::SOUND) {
      ++i;
      continue;
    }
    // Nor are those that the whole without it is faulty without.
    std::vector<int> named = whole.proof;
    std::sort(named.begin(), named.end());
    // If {2, 5, 9} are left and the proof without 2 names 5 and 7, both 2 and 9 go: the same proof
    // stands without 9, too. After UNKNOWN only the member itself goes.
    auto isNot = [&](int other) {
      return other == member ||
             (answer == FAULTPROGRAM::FAULTY && !std::binary_search(named.begin(), named.end(), other));
    };
    sufficient.erase(std::remove_if(sufficient.begin() + i, sufficient.end(), isNot), sufficient.end());
  }
}

constexpr double MUCHEFFORT = 3e8; // about a second

// Whether a model is infeasible. The proof comes from adding rows that the last point misses, so that the
// solver gets small problems.
bool growConflict(SOLVEDPROGRAM& program, int rows) {
  std::vector<int> missed;
  // Only rows are taken out; the bounds stay in and so belong to any proof found here.
  for (int i = 0; i < rows; ++i) program.takeOut(i);
  // Adds at most 10 missed rows, then 20, then 40, so that a model needing many of them takes few
  // solves. A point that misses none ends the loop, as does any answer but SOUND.
  for (size_t atOnce = 10;; atOnce *= 2) {
    const FAULTPROGRAM::ANSWER answer = program.answer();
    if (answer != FAULTPROGRAM::SOUND) break;
    missed = program.missedRows();
    if (missed.empty()) break;
    missed.resize(std::min(missed.size(), atOnce));
    for (int row : missed) program.putBack(row);
  }
  // The proof from part of the rows holds for the whole as well. It is kept aside while the rows
  // return, because later steps need a program with all of them in. Without a proof the whole is
  // asked once.
  const std::vector<int> proof = std::move(program.proof);
  for (int i = 0; i < rows; ++i) program.putBack(i);
  program.proof = proof;
  return !proof.empty() || program.answer() == FAULTPROGRAM::FAULTY;
}

// What makes an answer better is only asked for so long of a solver that may take for ever.
template <class WORK>
void briefly(MODEL& model, std::chrono::seconds time, WORK work) {
  const CLOCK::time_point deadline = model.deadline;
  // Can only bring the deadline forward, never extend it.
  model.deadline = std::min(deadline, CLOCK::now() + time);
  work();
  model.deadline = deadline;
  // A time limit that came from the shorter deadline is lifted so that the search goes on. If the
  // model's own deadline has passed, or the stop has another cause, the code stays.
  if (model.stopCode == ERR_TIMELIMIT && CLOCK::now() < deadline) model.stopCode = 0;
}

void findInfeasibleSet(MODEL& model) {
  using namespace std::chrono_literals;
  const PROBLEM helped = needsExtension(model) ? extended(model) : PROBLEM();
  const PROBLEM& problem = needsExtension(model) ? helped : model.problem;
  const MEMBERS members(problem);
  if (RESULT trivial; isAnswered(problem, trivial) && trivial.status == STATUS_NUMERR) {
    model.infeasibleSet = std::make_shared<CONFLICT>();
    return;
  }
  std::vector<int> found, sufficient;
  ELASTICPROGRAM linear(model, problem, members);
  SOLVEDPROGRAM solved(model, problem, &members);
  const bool isPlain = problem.kind() == LINEAR && !problem.hasIntegers();
  bool isSettled = false;
  // A basis has one entry per row and column. One from the model itself doesn't fit once the
  // extension has added some.
  if (model.result.basis.size() == size_t(problem.rows()) + problem.columns())
    linear.startFrom(model.result.basis);
  const bool isFaulty = linear.answer() == FAULTPROGRAM::FAULTY;
  constexpr double BARELY = 1e-5; // a solver may take it for feasible
  // A plain linear model that is loaded but not solved is reported only if it misses by more than
  // 1e-5; otherwise the set stays empty.
  if (isPlain && model.result.status == STATUS_LOADED && !(isFaulty && linear.missing() > BARELY)) {
    model.infeasibleSet = std::make_shared<CONFLICT>(); // until one has been asked
    return;
  }
  if (isFaulty) {
    linear.remember();
    // The search trims a copy, since `linear` must stay whole for keepSufficient().
    ELASTICPROGRAM part(linear);
    found = smallestPart(model, part, MUCHEFFORT);
    if (problem.kind() == LINEAR && problem.hasIntegers()) { // even fewer may leave no whole numbers
      SOLVEDPROGRAM whole(solved);
      whole.proof = found;
      std::vector<int> fewer;
      briefly(model, 5s, [&] { fewer = smallestPart(model, whole, INFINITE); });
      // The search let integer columns go only 100 beyond a bound that was out. What it found is
      // therefore asked again with such bounds fully open, and unless that is FAULTY too, the
      // larger set returns.
      whole.range = INFINITE;
      whole.keepOnly(fewer);
      if (fewer.size() < found.size())
        briefly(model, 1s, [&] { fewer = whole.answer() == FAULTPROGRAM::FAULTY ? fewer : found; });
      found = std::move(fewer);
    }
    // A member without which the model is sound is part of every conflict, so none can be missing
    // from this one.
    sufficient = found;
    keepSufficient(model, linear, sufficient, 2 * MUCHEFFORT);
    // For other models the linear program has only thinned out the candidates; the solver itself
    // must confirm the rest below.
    isSettled = isPlain;
  } else if (!model.stopCode && growConflict(solved, members.rows)) {
    SOLVEDPROGRAM part(solved);
    found = sufficient = smallestPart(model, part, INFINITE);
  }
  if (!isSettled) briefly(model, 20s, [&] { keepSufficient(model, solved, sufficient, INFINITE); });

  // Helpers have no names.
  std::erase_if(found, [&](int member) {
    // The extension's rows and columns are numbered behind the model's own, so the model's counts
    // tell them apart.
    return member < members.rows ? member >= model.problem.rows()
                                 : members.bounds[member - members.rows].column >= model.problem.columns();
  });
  std::sort(found.begin(), found.end());
  std::sort(sufficient.begin(), sufficient.end());
  CONFLICT conflict;
  // Two passes put the sufficient members in front, in ascending order, so that the counts say how
  // long that front part is.
  for (bool wantsSufficient : {true, false})
    for (int member : found) {
      if (std::binary_search(sufficient.begin(), sufficient.end(), member) != wantsSufficient) continue;
      const bool isRow = member < members.rows;
      if (isRow)
        conflict.rows.push_back(member);
      else
        conflict.bounds.push_back(members.bounds[member - members.rows]);
      if (wantsSufficient) ++(isRow ? conflict.sufficientRows : conflict.sufficientBounds);
    }
  if (model.result.status == STATUS_LOADED && !found.empty()) {
    model.result.status = STATUS_INFEASIBLE;
    model.result.infeasibility = INFINITE; // nobody has measured it
  }
  model.infeasibleSet = std::make_shared<CONFLICT>(std::move(conflict));
}

void findUnboundedSet(MODEL& model) {
  const PROBLEM helped = needsExtension(model) ? extended(model) : PROBLEM();
  const PROBLEM& problem = needsExtension(model) ? helped : model.problem;
  std::unique_ptr<FAULTPROGRAM> program;
  if (problem.kind() == LINEAR)
    program = std::make_unique<RAYPROGRAM>(model, problem);
  else
    program = std::make_unique<SOLVEDPROGRAM>(model, problem, nullptr);
  CONFLICT conflict;
  if (program->answer() == FAULTPROGRAM::FAULTY) {
    std::vector<int> found = smallestPart(model, *program, INFINITE), sufficient = found;
    // The search has left columns out of this same program, and keepSufficient() needs the whole.
    for (int column = 0; column < problem.columns(); ++column) program->putBack(column);
    keepSufficient(model, *program, sufficient, 2 * MUCHEFFORT);
    auto isSufficient = [&](int column) {
      return std::find(sufficient.begin(), sufficient.end(), column) != sufficient.end();
    };
    std::erase_if(found, [&](int column) { return column >= model.problem.columns(); });
    // The partition is stable, so both parts keep their ascending order, and the length of the
    // first is the count.
    conflict.sufficientColumns =
        int(std::stable_partition(found.begin(), found.end(), isSufficient) - found.begin());
    conflict.columns = std::move(found);
  }
  model.unboundedSet = std::make_shared<CONFLICT>(std::move(conflict));
}

[[nodiscard]] int findConflict(int handle, void (*find)(MODEL&)) {
  return changing(handle, [&](MODEL& model) -> int {
    if (model.result.status == STATUS_NOTLOADED) return ERR_NORESULT;
    // Callers set this limit on the environment after the model was made.
    ENVIRONMENT* environment = findEnvironment(model.environment);
    int seconds = model.parameters.whole(PAR_IISTIMELIMIT);
    // A negative limit on the model means that it has none of its own, so the environment's is
    // used.
    if (seconds < 0 && environment) seconds = environment->parameters.whole(PAR_IISTIMELIMIT);
    WORKING working(model, seconds);
    model.conflictOpen = model.conflictDone = 0;
    model.conflictIterations = model.conflictEffort = 0;
    if (!mustStop(model, 0, true) && !survives(model, [&] { find(model); })) return ERR_SOLVER;
    // Read before the closing call of mustStop(), so that nothing this call does changes the
    // answer.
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

// The first sufficientRows entries of `row`, and the first sufficientBounds of `column` and
// `kind`, are the sufficient ones. `column` and `kind` may each be null; `kind` is negative for a
// lower bound.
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
