// One run of Ipopt.
#include "platform/persa/local/equations.h"
#include "platform/persa/local/nonlinear_program.h"
#include "platform/persa/local/turn.h"

#include <IpIpoptApplication.hpp>

#include <algorithm>
#include <cmath>
#include <malloc.h>

namespace persa {

namespace {

// The rows but for linear equations that follow from others. With these, duals may grow without end, and
// points that are not optimal pass for it.
std::vector<int> withoutRepeats(const PROGRAM& program) {
  constexpr double MUCH = 2e7, ROUNDING = 1e-9;
  const PROBLEM& problem = program.problem;
  auto isOpen = [&](int j) { return program.lower[j] < program.upper[j]; };
  auto isEquation = [&](int row) { return problem.rowType[row] == 'E'; };
  const double count = std::ranges::count_if(program.rows, isEquation);
  double open = 0;
  for (int j = 0; j < problem.columns(); ++j) open += isOpen(j);
  if (count == 0 || count * count * open > MUCH) return program.rows;
  std::vector<int> linear = program.rows, repeated;
  std::erase_if(linear, [&](int row) { return !isEquation(row) || problem.rowKind[row] != LINEAR; });
  // False: one of them is missed where the others hold, if only by rounding errors.
  auto findRepeated = [&] {
    EQUATIONS equations(problem.columns(), ROUNDING);
    bool isSolved = true;
    repeated.clear();
    for (int row : linear) {
      std::vector<MATRIX::ENTRY> terms;
      ROWVALUE end;
      end.add(problem.rhs[row]);
      for (auto [j, value] : problem.byRow.line(row))
        isOpen(j) ? terms.push_back({j, value}) : end.add(-value * program.lower[j]);
      const std::optional<ROWVALUE> left = equations.add(terms, end);
      const double miss = left ? std::abs(left->value) : INFINITE, most = 2 * program.tolerance();
      if (!left || miss > std::max(most, ROUNDING * left->size)) continue;
      repeated.push_back(row);
      isSolved &= miss <= most;
    }
    return isSolved;
  };
  if (!findRepeated()) { // those with the largest numbers mind the last digits most
    auto sizeOf = [&](int row) {
      double most = 0;
      for (auto [j, value] : problem.byRow.line(row)) most = std::max(most, std::abs(value));
      return most;
    };
    std::ranges::stable_sort(linear, std::greater(), sizeOf);
    (void)findRepeated();
    std::ranges::sort(repeated);
  }
  std::vector<int> kept;
  std::ranges::set_difference(program.rows, repeated, std::back_inserter(kept));
  return kept;
}

// With `from` the search goes on from that point, in units of the numbers there.
class IPOPTPROGRAM : public Ipopt::TNLP {
public:
  IPOPTPROGRAM(PROGRAM& program, SEARCHRESULT& result, const SEARCHRESULT* from, bool hasSpare)
      : hasSpare(hasSpare), program(program), result(result), from(from), solved(withoutRepeats(program)) {}

  bool get_nlp_info(int& columns, int& rows, int& jacobian, int& hessian,
                    Ipopt::TNLP::IndexStyleEnum& style) override {
    columns = program.problem.columns() + hasSpare;
    rows = int(solved.size());
    jacobian = 0;
    for (int row : solved) jacobian += int(program.evaluator.columns(row).size());
    hessian = program.hasHessian() ? int(program.evaluator.hessianRow.size()) : 0;
    style = Ipopt::TNLP::C_STYLE;
    return true;
  }

  bool get_bounds_info(int columns, double* lower, double* upper, int rows, double* rowLower,
                       double* rowUpper) override {
    lower[columns - 1] = -1, upper[columns - 1] = 1; // of the spare column, if there is one
    std::ranges::copy(program.lower, lower);
    std::ranges::copy(program.upper, upper);
    for (int i = 0; i < rows; ++i) {
      char type = program.problem.rowType[solved[i]];
      rowLower[i] = type == 'L' ? -INFINITE : -program.leeway;
      rowUpper[i] = type == 'G' ? INFINITE : program.leeway;
    }
    return true;
  }

  bool get_starting_point(int columns, bool wantsX, double* x, bool wantsZ, double* lowerZ, double* upperZ,
                          int rows, bool wantsLambda, double* lambda) override {
    const SEARCHRESULT nothing;
    const SEARCHRESULT& known = from ? *from : nothing;
    auto copy = [columns](const std::vector<double>& values, double* to) {
      std::fill_n(to, columns, 0.0);
      std::ranges::copy(values, to);
    };
    if (wantsX) copy(from ? from->x : program.start, x);
    if (wantsZ) copy(known.lowerDual, lowerZ), copy(known.upperDual, upperZ);
    for (int i = 0; wantsLambda && i < rows; ++i)
      lambda[i] = known.dual.empty() ? 0 : -program.problem.sense * known.dual[solved[i]];
    return true;
  }

  bool get_scaling_parameters(double& objective, bool& scalesColumns, int columns, double* column,
                              bool& scalesRows, int rows, double* row) override {
    const std::vector<double>& x = from->x;
    std::vector<double> unit(columns, 1), derivative(columns);
    for (int j = 0; j < int(x.size()); ++j) unit[j] = std::clamp(std::abs(x[j]), 1e-9, 1e12);
    auto sizeOf = [&](int i) {
      double size = program.evaluator.measured(i, x.data()).size;
      const auto entries = program.evaluator.columns(i);
      if (program.gradient(i, x.data(), derivative.data()))
        for (size_t k = 0; k < entries.size(); ++k)
          size = std::max(size, std::abs(derivative[k]) * unit[entries[k]]);
      return size;
    };
    for (int j = 0; j < columns; ++j) column[j] = 1 / unit[j];
    for (int i = 0; i < rows; ++i) row[i] = 1 / std::clamp(sizeOf(solved[i]), 1e-8, 1e12);
    objective = 1 / std::clamp(std::max(sizeOf(-1), bendOf(x, unit)), 1e-20, 1e30);
    scalesColumns = scalesRows = true;
    return true;
  }

  bool eval_f(int, const double* x, bool, double& value) override {
    value = factor == 0 ? 0 : factor * program.objective(x);
    return goOn() && std::isfinite(value);
  }

  bool eval_grad_f(int columns, const double* x, bool, double* gradient) override {
    point.assign(x, x + program.problem.columns());
    std::fill_n(gradient, columns, 0.0);
    if (factor == 0) return goOn();
    auto entries = program.evaluator.columns(-1);
    buffer.resize(entries.size());
    if (!program.gradient(-1, x, buffer.data())) return false;
    for (size_t k = 0; k < entries.size(); ++k) gradient[entries[k]] = factor * buffer[k];
    return goOn();
  }

  bool eval_g(int, const double* x, bool, int rows, double* value) override {
    for (int i = 0; i < rows; ++i) {
      value[i] = program.evaluator.value(solved[i], x);
      if (!std::isfinite(value[i])) return false;
    }
    return goOn();
  }

  bool eval_jac_g(int, const double* x, bool, int rows, int, int* row, int* column, double* value) override {
    int place = 0;
    for (int i = 0; i < rows; ++i) {
      auto entries = program.evaluator.columns(solved[i]);
      if (!value)
        for (size_t k = 0; k < entries.size(); ++k) row[place + k] = i, column[place + k] = entries[k];
      else if (!program.gradient(solved[i], x, value + place))
        return false;
      place += int(entries.size());
    }
    return goOn();
  }

  bool eval_h(int, const double* x, bool, double objectiveFactor, int rows, const double* lambda, bool, int,
              int* row, int* column, double* value) override {
    EVALUATOR& evaluator = program.evaluator;
    if (!program.hasHessian()) return false;
    if (!value) {
      std::copy(evaluator.hessianRow.begin(), evaluator.hessianRow.end(), row);
      std::copy(evaluator.hessianColumn.begin(), evaluator.hessianColumn.end(), column);
      return true;
    }
    buffer.assign(program.problem.rows(), 0);
    for (int i = 0; i < rows; ++i) buffer[solved[i]] = lambda[i];
    return evaluator.hessian(x, factor * objectiveFactor, buffer.data(), value) && goOn();
  }

  void finalize_solution(Ipopt::SolverReturn, int, const double* x, const double* lowerZ,
                         const double* upperZ, int rows, const double*, const double* lambda, double,
                         const Ipopt::IpoptData*, Ipopt::IpoptCalculatedQuantities*) override {
    const int columns = program.problem.columns();
    result.lowerDual.assign(lowerZ, lowerZ + columns);
    result.upperDual.assign(upperZ, upperZ + columns);
    result.x.resize(columns);
    for (int j = 0; j < columns; ++j) // the search may overstep bounds a little
      result.x[j] = program.within(j, x[j]);
    result.hasDuals = true;
    result.dual.assign(program.problem.rows(), 0);
    for (int i = 0; i < rows; ++i) result.dual[solved[i]] = -program.problem.sense * lambda[i];
    leavesObjective = isSquare() && !isStationary(x, lowerZ, upperZ, lambda);
  }

  bool intermediate_callback(Ipopt::AlgorithmMode mode, int iterations, double objective,
                             double infeasibility, double, double, double, double, double, double, int,
                             const Ipopt::IpoptData*, Ipopt::IpoptCalculatedQuantities*) override {
    result.iterations = iterations;
    program.model.effort += program.effortOfAlgebra();
    PROGRESS& progress = program.model.progress;
    progress.iterations = program.iterationsBefore + iterations;
    if (mode == Ipopt::RegularMode) {
      progress.objective = program.problem.sense * objective;
      progress.infeasibility = infeasibility;
    }
    const bool feasible = infeasibility <= program.tolerance();
    if (!feasible && infeasibility < 0.999 * leastInfeasibility) {
      leastInfeasibility = infeasibility;
      waited = 0;
    }
    if (feasible && mode == Ipopt::RegularMode &&
        objective < bestObjective - LASTDIGITS * std::max(1.0, std::abs(bestObjective))) {
      bestObjective = objective;
      bestPoint = point;
      waited = 0;
    }
    // On its usual way a search may gain feasibility late.
    constexpr double SLOWLY = 0.3;
    waited += !feasible && mode == Ipopt::RegularMode ? SLOWLY : 1;
    isStuck = waited > (program.evaluator.hasBranches() ? PATIENCEATJUMPS : PATIENCE);
    isUnbounded = factor != 0 && feasible && iterations % 25 == 24 && program.improvesForever(point);
    isTired = program.model.effort > program.mostEffort;
    return goOn() && !isStuck && !isTired && !isUnbounded;
  }

  // For long the search has come no closer to a feasible point, nor found a better one. It might go on like
  // that for thousands of iterations, above all where a function bends or jumps.
  bool isStuck = false, isTired = false, isUnbounded = false;
  // Where there are as many equations as open columns, Ipopt looks for any point that solves them. But they
  // may repeat each other, or say nothing. With a spare column, which stands in no row, it minds the
  // objective.
  const bool hasSpare;
  bool leavesObjective = false;
  std::vector<double> bestPoint; // empty: no feasible one

private:
  bool isSquare() const {
    const PROBLEM& problem = program.problem;
    auto isOpen = [&](int j) { return program.lower[j] < program.upper[j]; };
    auto isEquation = [&](int row) { return problem.rowType[row] == 'E'; };
    return !hasSpare && factor != 0 && std::ranges::any_of(program.evaluator.columns(-1), isOpen) &&
           std::ranges::count_if(solved, isEquation) ==
               std::ranges::count_if(std::views::iota(0, problem.columns()), isOpen);
  }

  // Whether the prices of rows and bounds hold the objective where it is.
  bool isStationary(const double* x, const double* lowerZ, const double* upperZ, const double* lambda) {
    constexpr double SETTLED = 1e-7;
    std::vector<double> pull(program.problem.columns()), slope(pull.size());
    for (int i = -1; i < int(solved.size()); ++i) {
      const int row = i < 0 ? -1 : solved[i];
      if (!program.gradient(row, x, slope.data())) return false;
      const auto entries = program.evaluator.columns(row);
      for (size_t k = 0; k < entries.size(); ++k)
        pull[entries[k]] += (i < 0 ? program.problem.sense : lambda[i]) * slope[k];
    }
    for (size_t j = 0; j < pull.size(); ++j) {
      const double low = program.lower[j], high = program.upper[j];
      if (low < high && !(std::abs(pull[j] - lowerZ[j] + upperZ[j]) <= SETTLED &&
                          lowerZ[j] * (x[j] - low) <= SETTLED && upperZ[j] * (high - x[j]) <= SETTLED))
        return false;
    }
    return true;
  }

  // The most that the objective's second derivatives add when columns move by their units.
  double bendOf(const std::vector<double>& x, const std::vector<double>& unit) const {
    EVALUATOR& evaluator = program.evaluator;
    if (!program.hasHessian()) return 0;
    std::vector<double> second(evaluator.hessianRow.size()), none(program.problem.rows());
    if (!evaluator.hessian(x.data(), 1, none.data(), second.data())) return 0;
    double most = 0;
    for (size_t k = 0; k < second.size(); ++k)
      most = std::max(most,
                      std::abs(second[k]) * unit[evaluator.hessianRow[k]] * unit[evaluator.hessianColumn[k]]);
    return most;
  }

  // Keeps callbacks alive during long computations. False: the search has to end.
  bool goOn() { return !mustStop(program.model, 0); }

  static constexpr int PATIENCE = 100, PATIENCEATJUMPS = 25; // in iterations; there others go on better
  PROGRAM& program;
  SEARCHRESULT& result;
  const SEARCHRESULT* const from;
  const std::vector<int> solved;                                     // rows
  const double factor = program.hasGoal ? program.problem.sense : 0; // of the objective
  std::vector<double> buffer, point; // point: the last one that a step was taken to
  double leastInfeasibility = INFINITE, bestObjective = INFINITE;
  double waited = 0; // for a gain
};

// The linear algebra under Ipopt takes and frees megabytes in every iteration. Left alone, the system gets
// them back each time, which costs more than the computation.
class KEPTHEAP {
public:
  KEPTHEAP() {
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 128 << 20);
    mallopt(M_TOP_PAD, 16 << 20);
  }
  ~KEPTHEAP() { mallopt(M_MMAP_MAX, USUAL); }
  KEPTHEAP(const KEPTHEAP&) = delete;

private:
  static constexpr int USUAL = 1 << 16;
};

OUTCOME outcomeOf(Ipopt::ApplicationReturnStatus status) {
  switch (status) {
  case Ipopt::Solve_Succeeded:
  case Ipopt::Solved_To_Acceptable_Level:
  case Ipopt::Feasible_Point_Found: return OUT_SOLVED;
  case Ipopt::Infeasible_Problem_Detected: return OUT_INFEASIBLE;
  case Ipopt::User_Requested_Stop: return OUT_STOPPED;
  case Ipopt::Invalid_Number_Detected: return OUT_NOVALUE;
  default: return OUT_FAILED;
  }
}

// How a run differs from the usual one.
struct WAY {
  bool isRelaxed = false;  // every row may be missed by next to nothing
  bool isWatched = true;   // full steps are tried when the search is slow; some lead to nowhere
  bool mayOverstep = true; // bounds by next to nothing
  bool isHasty = false;    // for convex forms: towards the optimum in fewer steps, to more digits
  bool staysClose = false; // to bounds that the start is next to
  bool isCareful = false;  // goes down all the way, whatever bounds are near
  bool hasSpare = false;   // there is a column that stands in no row
};

void setOptions(Ipopt::OptionsList& options, PROGRAM& program, bool goesOn, WAY way) {
  constexpr double LONG = 1000; // more numbers than this are worth a look at how they hang together
  options.SetIntegerValue("print_level", 0);
  options.SetStringValue("sb", "yes");
  // Tighter than asked for, so that the printed digits are right; what was asked for is acceptable.
  const double tolerance = std::clamp(program.model.parameters[PAR_NLPOPTTOL], 1e-12, 1e-2);
  options.SetNumericValue("tol", std::max(1e-12, tolerance / (way.isHasty ? 1e4 : 100)));
  if (way.isHasty) options.SetStringValue("mu_strategy", "adaptive");
  options.SetNumericValue("acceptable_tol", tolerance);
  options.SetNumericValue("constr_viol_tol", program.tolerance());
  options.SetNumericValue("acceptable_constr_viol_tol", program.tolerance());
  options.SetNumericValue("bound_relax_factor", program.isExact || !way.mayOverstep ? 0 : 1e-10);
  // Without rows Ipopt halves a step in vain a thousand times.
  constexpr int HALVINGS = 60; // what is left of a step is less than the last digit
  options.SetIntegerValue("accept_after_max_steps", HALVINGS);
  options.SetNumericValue("nlp_lower_bound_inf", -INFINITE);
  options.SetNumericValue("nlp_upper_bound_inf", INFINITE);
  if (!program.hasHessian()) options.SetStringValue("hessian_approximation", "limited-memory");
  // Of very long ones, a column that stands in every row, as the length of a step, would fill the rest.
  constexpr double VERYLONG = 50'000;
  constexpr int BYROWS = 0, BYPARTS = 5; // the linear solver's ways to order them
  const double size = program.problem.columns() + program.jacobianSize;
  if (size > LONG) options.SetIntegerValue("mumps_pivot_order", size > VERYLONG ? BYPARTS : BYROWS);
  if (way.staysClose)
    for (const char* distance : {"bound_push", "bound_frac", "slack_bound_push", "slack_bound_frac"})
      options.SetNumericValue(distance, 1e-9);
  if (way.isCareful) options.SetNumericValue("mu_init", 1e-6);
  if (!goesOn) return;
  options.SetStringValue("nlp_scaling_method", "user-scaling");
  for (const char* unscaled : {"dual_inf_tol", "compl_inf_tol", "constr_viol_tol"})
    options.SetNumericValue(unscaled, INFINITE);
  options.SetStringValue("warm_start_init_point", "yes");
  options.SetNumericValue("mu_init", 1e-6);
  for (const char* distance :
       {"warm_start_bound_push", "warm_start_bound_frac", "warm_start_slack_bound_push",
        "warm_start_slack_bound_frac", "warm_start_mult_bound_push"})
    options.SetNumericValue(distance, 1e-9);
}

// Ipopt's verdict of the point that it left in the result.
OUTCOME judge(PROGRAM& program, const IPOPTPROGRAM& adapter, Ipopt::ApplicationReturnStatus status,
              SEARCHRESULT& result) {
  if (program.model.stopCode) return OUT_STOPPED;
  if (adapter.isUnbounded) return OUT_UNBOUNDED;
  OUTCOME outcome = outcomeOf(status);
  if (adapter.isStuck || adapter.isTired) {
    outcome = adapter.bestPoint.empty() && !adapter.isTired ? OUT_INFEASIBLE : OUT_FAILED;
    if (!adapter.bestPoint.empty()) result.x = adapter.bestPoint;
  }
  if (outcome == OUT_INFEASIBLE || result.x.empty() || !program.hasGoal) return outcome;
  return program.hasNoEnd(result.x) ? OUT_UNBOUNDED : outcome;
}

// Ipopt makes large slopes smaller, but not small ones larger: those of an average of many parts would soon
// count as none.
double objectiveScale(PROGRAM& program) {
  constexpr double FEW = 10;
  const double most = std::max(1.0, double(program.evaluator.columns(-1).size()) / FEW);
  double steepest = 0;
  if (const auto slopes = program.evaluator.slopesOf(-1, program.start))
    for (auto [column, slope] : *slopes) steepest = std::max(steepest, std::abs(slope));
  return steepest > 0 ? std::clamp(1 / steepest, 1.0, most) : 1;
}

Ipopt::ApplicationReturnStatus run(PROGRAM& program, const SEARCHRESULT* from, WAY way,
                                   SEARCHRESULT& result) {
  const double before = result.iterations;
  Ipopt::SmartPtr<IPOPTPROGRAM> adapter = new IPOPTPROGRAM(program, result, from, way.hasSpare);
  Ipopt::SmartPtr<Ipopt::IpoptApplication> ipopt = new Ipopt::IpoptApplication(false);
  setOptions(*ipopt->Options(), program, from, way);
  if (!from) ipopt->Options()->SetNumericValue("obj_scaling_factor", objectiveScale(program));
  if (!way.isWatched || way.isCareful)
    ipopt->Options()->SetIntegerValue("watchdog_shortened_iter_trigger", 0);
  const int limit = program.model.parameters.whole(PAR_NLPITERLIMIT);
  const int most = from ? std::min(200, program.mostIterations) : program.mostIterations;
  ipopt->Options()->SetIntegerValue(
      "max_iter", limit < 0 ? most : std::clamp(limit - int(program.iterationsBefore + before), 0, most));
  if (ipopt->Initialize("") != Ipopt::Solve_Succeeded) return Ipopt::Internal_Error;
  program.leeway = way.isRelaxed ? program.tolerance() / 100 : 0;
  program.model.effort += program.effortOfAlgebra(); // to begin takes about as long as a step
  const Ipopt::ApplicationReturnStatus status = ipopt->OptimizeTNLP(Ipopt::GetRawPtr(adapter));
  program.leeway = 0;
  result.iterations += before;
  if (status == Ipopt::Maximum_Iterations_Exceeded && limit >= 0 && !program.model.stopCode &&
      program.iterationsBefore + result.iterations >= limit)
    program.model.stopCode = ERR_ITERLIMIT;
  result.outcome = judge(program, *adapter, status, result);
  if (!adapter->leavesObjective || result.outcome != OUT_SOLVED) return status;
  way.hasSpare = true;
  return run(program, from, way, result);
}

// Where no column can move, there is but one point.
SEARCHRESULT onlyPoint(PROGRAM& program) {
  SEARCHRESULT only;
  only.x = program.lower;
  only.dual.assign(program.problem.rows(), 0);
  only.hasDuals = true;
  const double violation = program.violation(only.x.data());
  only.outcome = !std::isfinite(violation + program.objective(only.x.data())) ? OUT_NOVALUE
                 : violation <= program.allowed()                             ? OUT_SOLVED
                                                                              : OUT_INFEASIBLE;
  return only;
}

bool isWorseThanStart(PROGRAM& program, const SEARCHRESULT& result) {
  if (!program.hasGoal || program.isConvexForm || result.outcome != OUT_SOLVED) return false;
  const double before = program.problem.sense * program.objective(program.start.data());
  const double after = program.problem.sense * program.objective(result.x.data());
  return after > before + LASTDIGITS * std::max(1.0, std::abs(before)) &&
         program.violation(program.start.data()) <= program.allowed();
}

} // namespace

SEARCHRESULT searchContinuous(PROGRAM& program, const SEARCHRESULT* from) {
  if (std::ranges::equal(program.lower, program.upper, std::greater_equal())) return onlyPoint(program);
  SEARCHRESULT result;
  TURN turn(program.model);
  KEPTHEAP heap;
  if (program.model.stopCode) {
    result.outcome = OUT_STOPPED;
    return result;
  }
  WAY way;
  way.isHasty = program.isConvexForm;
  Ipopt::ApplicationReturnStatus status = run(program, from, way, result);
  // Next to a bound small numbers would be moved to a hundredth, where functions may have no value, or be
  // flat. And a search goes to any length to leave bounds, or to try a full step.
  way.isCareful = !from && isWorseThanStart(program, result);
  way.staysClose =
      way.isCareful || (!from && status == Ipopt::Invalid_Number_Detected && result.iterations == 0);
  if (way.staysClose) status = run(program, from, way, result);
  way.isHasty &= result.outcome != OUT_INFEASIBLE && result.outcome != OUT_FAILED;
  if (program.isConvexForm && !way.isHasty) status = run(program, from, way, result);
  // Ipopt refuses more equations than variables.
  way.isRelaxed = status == Ipopt::Not_Enough_Degrees_Of_Freedom;
  if (way.isRelaxed) status = run(program, from, way, result);
  way.isWatched = !(status == Ipopt::Diverging_Iterates && result.outcome == OUT_FAILED);
  if (!way.isWatched) run(program, from, way, result);
  // Where a coefficient is large, next to nothing is much.
  way.mayOverstep = !(result.outcome == OUT_SOLVED && program.violation(result.x.data()) > program.allowed());
  if (!way.mayOverstep) run(program, from, way, result);
  return result;
}

} // namespace persa
