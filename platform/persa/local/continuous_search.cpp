// One run of Ipopt.
#include "platform/persa/local/nonlinear_program.h"
#include "platform/persa/local/turn.h"

#include <IpIpoptApplication.hpp>

#include <algorithm>
#include <cmath>
#include <malloc.h>

namespace persa {

PROGRAM::PROGRAM(MODEL& model, const PROBLEM& problem)
    : model(model), problem(problem), evaluator(model, problem),
      lower(problem.lower.begin(), problem.lower.end()), upper(problem.upper.begin(), problem.upper.end()) {
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowType[i] != 'N') {
      rows.push_back(i);
      jacobianSize += int(evaluator.columns(i).size());
    }
}

bool PROGRAM::gradient(int row, const double* x, double* derivative) {
  if (!evaluator.gradient(row, x, derivative)) return false;
  if (!usesDifferences() || evaluator.isLinear(row)) return true;
  constexpr int CENTRAL = 3;
  const bool isCentral = model.parameters.whole(PAR_DERIVATIVES) == CENTRAL;
  const double here = evaluator.value(row, x);
  std::vector<double> near(x, x + problem.columns());
  for (int j : evaluator.columns(row)) {
    const double step = (isCentral ? 6e-6 : 1.5e-8) * std::max(1.0, std::abs(x[j]));
    near[j] = x[j] + step;
    const double above = evaluator.value(row, near.data());
    near[j] = x[j] - step;
    const double slope =
        isCentral ? (above - evaluator.value(row, near.data())) / (2 * step) : (above - here) / step;
    near[j] = x[j];
    if (std::isfinite(slope)) *derivative = slope; // not at the edge of where the row has values
    ++derivative;
  }
  return true;
}

double PROGRAM::violation(const double* x) {
  double worst = 0;
  for (int j = 0; j < problem.columns(); ++j) worst = std::max({worst, lower[j] - x[j], x[j] - upper[j]});
  for (int i : rows) {
    const double miss = missed(problem.rowType[i], evaluator.measured(i, x));
    if (std::isnan(miss)) return miss;
    worst = std::max(worst, miss);
  }
  return worst;
}

bool PROGRAM::improvesForever(std::vector<double> x) {
  constexpr double FAR = 1e5, FARTHEST = 1e15, DEEP = 1e20;
  // The little by which the search oversteps a bound can look like a gain far out.
  double size = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    x[j] = std::clamp(x[j], lower[j], std::max(lower[j], upper[j]));
    size = std::max(size, std::abs(x[j]));
  }
  if (size < FAR || !(violation(x.data()) <= allowed())) return false;
  const double value = problem.sense * objective(x.data());
  if (size > FARTHEST && value < -DEEP) return true;
  // All columns may have to go on together, or only those that have come far.
  auto goesOn = [&](double least) {
    std::vector<double> farther = x;
    double last = value;
    for (int i = 0; i < 3; ++i) {
      for (int j = 0; j < problem.columns(); ++j) // a gain near zero says nothing about the distance
        if (std::abs(farther[j]) >= least) farther[j] = std::clamp(10 * farther[j], lower[j], upper[j]);
      const double next = problem.sense * objective(farther.data());
      if (!(violation(farther.data()) <= allowed()) || !(last - next > 1e-4 * std::max(1.0, std::abs(last))))
        return false;
      last = next;
    }
    return true;
  };
  return goesOn(1) || goesOn(1e-3 * size);
}

bool PROGRAM::fallsIntoPole(const std::vector<double>& x) {
  constexpr double STEEP = 1e6, SHARE = 0.99, LEAST = 0.5;
  constexpr int HALVINGS = 60, STEPS = 3;
  std::vector<double> slope(problem.columns());
  const double before = problem.sense * objective(x.data());
  if (!std::isfinite(before) || !evaluator.gradient(-1, x.data(), slope.data())) return false;
  auto columns = evaluator.columns(-1);
  for (size_t k = 0; k < columns.size(); ++k) {
    if (!(std::abs(slope[k]) > STEEP * std::max(1.0, std::abs(before)))) continue;
    const int j = columns[k];
    std::vector<double> moved = x;
    auto valueAt = [&](double distance) {
      moved[j] = x[j] - problem.sense * std::copysign(distance, slope[k]);
      return violation(moved.data()) <= allowed() ? problem.sense * objective(moved.data()) : NAN;
    };
    // The function has no value from some distance on, and falls faster and faster, or by the same for each
    // power of ten that is left of the way.
    double near = 0, far = std::max(1.0, std::abs(x[j]));
    for (int i = 0; i < HALVINGS; ++i) {
      const double middle = (near + far) / 2;
      (valueAt(middle) < before ? near : far) = middle;
    }
    double last = before, lastGain = 0, left = far;
    int step = 0;
    for (; step < STEPS; ++step) {
      const double value = valueAt(far - (left *= 1 - SHARE)), gain = last - value;
      if (!(gain > LEAST * std::max(1.0, lastGain))) break;
      last = value;
      lastGain = gain;
    }
    if (step == STEPS) return true;
  }
  return false;
}

namespace {

// The rows but for linear equations that follow from others. With these, duals may grow without end, and
// points that are not optimal pass for it. Where there are as many equations as open columns, Ipopt even
// leaves the objective alone.
std::vector<int> withoutRepeats(const PROGRAM& program) {
  constexpr double MUCH = 2e7, ROUNDING = 1e-9;
  const PROBLEM& problem = program.problem;
  std::vector<int> place(problem.columns(), -1);
  int open = 0;
  for (int j = 0; j < problem.columns(); ++j)
    if (program.lower[j] < program.upper[j]) place[j] = open++;
  const auto equations = std::count_if(program.rows.begin(), program.rows.end(),
                                       [&](int row) { return problem.rowType[row] == 'E'; });
  if (equations == 0 || double(equations) * equations * open > MUCH) return program.rows;

  struct LINE {
    std::vector<double> values; // the right-hand side is the last
    int pivot;
  };
  std::vector<LINE> lines;
  std::vector<int> kept;
  for (int row : program.rows) {
    if (problem.rowType[row] == 'E' && problem.rowKind[row] == LINEAR) {
      LINE line{std::vector<double>(open + 1), 0};
      line.values[open] = problem.rhs[row];
      double size = std::max(1.0, std::abs(problem.rhs[row]));
      for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k) {
        const int j = problem.byRow.index[k];
        const double value = problem.byRow.value[k];
        size = std::max(size, std::abs(value));
        if (place[j] >= 0)
          line.values[place[j]] += value;
        else
          line.values[open] -= value * program.lower[j];
      }
      for (const LINE& other : lines) {
        const double factor = line.values[other.pivot];
        for (int k = 0; factor != 0 && k <= open; ++k) line.values[k] -= factor * other.values[k];
      }
      auto isSmaller = [](double a, double b) { return std::abs(a) < std::abs(b); };
      line.pivot =
          int(std::max_element(line.values.begin(), line.values.end() - 1, isSmaller) - line.values.begin());
      const double pivot = open ? line.values[line.pivot] : 0;
      if (std::abs(pivot) > ROUNDING * size) {
        for (double& value : line.values) value /= pivot;
        lines.push_back(std::move(line));
      } else if (std::abs(line.values[open]) <= std::max(2 * program.tolerance(), ROUNDING * size)) {
        continue;
      }
    }
    kept.push_back(row);
  }
  return kept;
}

class IPOPTPROGRAM : public Ipopt::TNLP {
public:
  IPOPTPROGRAM(PROGRAM& program, SEARCHRESULT& result)
      : program(program), result(result), solved(withoutRepeats(program)) {}

  bool get_nlp_info(int& columns, int& rows, int& jacobian, int& hessian,
                    Ipopt::TNLP::IndexStyleEnum& style) override {
    columns = program.problem.columns();
    rows = int(solved.size());
    jacobian = 0;
    for (int row : solved) jacobian += int(program.evaluator.columns(row).size());
    hessian = program.hasHessian() ? int(program.evaluator.hessianRow.size()) : 0;
    style = Ipopt::TNLP::C_STYLE;
    return true;
  }

  bool get_bounds_info(int columns, double* lower, double* upper, int rows, double* rowLower,
                       double* rowUpper) override {
    std::copy_n(program.lower.begin(), columns, lower);
    std::copy_n(program.upper.begin(), columns, upper);
    for (int i = 0; i < rows; ++i) {
      char type = program.problem.rowType[solved[i]];
      rowLower[i] = type == 'L' ? -INFINITE : -program.leeway;
      rowUpper[i] = type == 'G' ? INFINITE : program.leeway;
    }
    return true;
  }

  bool get_starting_point(int, bool wantsX, double* x, bool wantsZ, double* lowerZ, double* upperZ, int rows,
                          bool wantsLambda, double* lambda) override {
    const size_t columns = program.start.size();
    if (wantsX) std::copy_n(program.start.begin(), columns, x);
    if (wantsZ) std::fill_n(lowerZ, columns, 0.0), std::fill_n(upperZ, columns, 0.0);
    if (wantsLambda) std::fill_n(lambda, rows, 0.0);
    return true;
  }

  bool eval_f(int, const double* x, bool, double& value) override {
    value = program.problem.sense * program.objective(x);
    return goOn() && std::isfinite(value);
  }

  bool eval_grad_f(int columns, const double* x, bool, double* gradient) override {
    point.assign(x, x + columns);
    auto entries = program.evaluator.columns(-1);
    buffer.resize(entries.size());
    if (!program.gradient(-1, x, buffer.data())) return false;
    std::fill_n(gradient, columns, 0.0);
    for (size_t k = 0; k < entries.size(); ++k) gradient[entries[k]] = program.problem.sense * buffer[k];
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
    return evaluator.hessian(x, program.problem.sense * objectiveFactor, buffer.data(), value) && goOn();
  }

  void finalize_solution(Ipopt::SolverReturn, int columns, const double* x, const double*, const double*,
                         int rows, const double*, const double* lambda, double, const Ipopt::IpoptData*,
                         Ipopt::IpoptCalculatedQuantities*) override {
    result.x.resize(columns);
    for (int j = 0; j < columns; ++j) // the search may overstep bounds a little
      result.x[j] = std::clamp(x[j], program.lower[j], std::max(program.lower[j], program.upper[j]));
    result.hasDuals = true;
    result.dual.assign(program.problem.rows(), 0);
    for (int i = 0; i < rows; ++i) result.dual[solved[i]] = -program.problem.sense * lambda[i];
  }

  bool intermediate_callback(Ipopt::AlgorithmMode mode, int iterations, double objective,
                             double infeasibility, double, double, double, double, double, double, int,
                             const Ipopt::IpoptData*, Ipopt::IpoptCalculatedQuantities*) override {
    result.iterations = iterations;
    PROGRESS& progress = program.model.progress;
    progress.iterations = program.iterationsBefore + iterations;
    if (mode == Ipopt::RegularMode) {
      progress.objective = program.problem.sense * objective;
      progress.infeasibility = infeasibility;
    }
    const bool feasible = infeasibility <= program.tolerance();
    if (!feasible && infeasibility < 0.999 * leastInfeasibility) {
      leastInfeasibility = infeasibility;
      lastGain = iterations;
    }
    if (feasible && mode == Ipopt::RegularMode &&
        objective < bestObjective - 1e-7 * std::max(1.0, std::abs(bestObjective))) {
      bestObjective = objective;
      bestPoint = point;
      lastGain = iterations;
    }
    isStuck = iterations - lastGain >= PATIENCE;
    isUnbounded = feasible && iterations % 25 == 24 && program.improvesForever(point);
    return goOn() && !isStuck && !isUnbounded;
  }

  // For long the search has come no closer to a feasible point, nor found a better one. It might go on like
  // that for thousands of iterations, above all where a function bends or jumps.
  bool isStuck = false, isUnbounded = false;
  std::vector<double> bestPoint; // empty: no feasible one

private:
  // Keeps callbacks alive during long computations. False: the search has to end.
  bool goOn() { return !mustStop(program.model, 0); }

  static constexpr int PATIENCE = 100;
  PROGRAM& program;
  SEARCHRESULT& result;
  const std::vector<int> solved;     // rows
  std::vector<double> buffer, point; // point: the last one that a step was taken to
  double leastInfeasibility = INFINITE, bestObjective = INFINITE;
  int lastGain = 0;
};

// The linear algebra under Ipopt takes and frees megabytes in every iteration. Left alone, the heap goes back
// to the system each time, which costs more than the computation.
void keepHeap() {
  static const bool once = [] {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 128 << 20);
    mallopt(M_TOP_PAD, 16 << 20);
    return true;
  }();
  (void)once;
}

OUTCOME outcomeOf(Ipopt::ApplicationReturnStatus status) {
  switch (status) {
  case Ipopt::Solve_Succeeded:
  case Ipopt::Solved_To_Acceptable_Level:
  case Ipopt::Feasible_Point_Found: return OUT_SOLVED;
  case Ipopt::Infeasible_Problem_Detected: return OUT_INFEASIBLE;
  case Ipopt::Diverging_Iterates: return OUT_UNBOUNDED;
  case Ipopt::User_Requested_Stop: return OUT_STOPPED;
  case Ipopt::Invalid_Number_Detected: return OUT_NOVALUE;
  default: return OUT_FAILED;
  }
}

} // namespace

SEARCHRESULT searchContinuous(PROGRAM& program) {
  const PARAMETERS& parameters = program.model.parameters;
  SEARCHRESULT result;
  keepHeap();
  TURN turn(program.model);
  if (program.model.stopCode) {
    result.outcome = OUT_STOPPED;
    return result;
  }
  Ipopt::SmartPtr<IPOPTPROGRAM> adapter = new IPOPTPROGRAM(program, result);
  Ipopt::ApplicationReturnStatus status;
  // Ipopt refuses more equations than variables: the second try lets each miss by next to nothing.
  for (bool relaxed : {false, true}) {
    Ipopt::SmartPtr<Ipopt::IpoptApplication> ipopt = new Ipopt::IpoptApplication(false);
    auto& options = *ipopt->Options();
    options.SetIntegerValue("print_level", 0);
    options.SetStringValue("sb", "yes");
    // Tighter than asked for, so that the printed digits are right; what was asked for is acceptable.
    double tolerance = std::clamp(parameters[PAR_NLPOPTTOL], 1e-12, 1e-2);
    options.SetNumericValue("tol", std::max(1e-12, tolerance / 100));
    options.SetNumericValue("acceptable_tol", tolerance);
    options.SetNumericValue("constr_viol_tol", program.tolerance());
    options.SetNumericValue("acceptable_constr_viol_tol", program.tolerance());
    options.SetNumericValue("bound_relax_factor", program.isExact ? 0 : 1e-10);
    options.SetNumericValue("nlp_lower_bound_inf", -INFINITE);
    options.SetNumericValue("nlp_upper_bound_inf", INFINITE);
    int limit = parameters.whole(PAR_NLPITERLIMIT);
    options.SetIntegerValue(
        "max_iter", limit < 0 ? program.mostIterations
                              : std::clamp(limit - int(program.iterationsBefore), 0, program.mostIterations));
    if (!program.hasHessian()) options.SetStringValue("hessian_approximation", "limited-memory");
    program.leeway = relaxed ? program.tolerance() / 100 : 0;
    if (ipopt->Initialize("") != Ipopt::Solve_Succeeded) return result;
    status = ipopt->OptimizeTNLP(Ipopt::GetRawPtr(adapter));
    if (status == Ipopt::Maximum_Iterations_Exceeded && limit >= 0 && !program.model.stopCode &&
        program.iterationsBefore + result.iterations >= limit)
      program.model.stopCode = ERR_ITERLIMIT;
    if (status != Ipopt::Not_Enough_Degrees_Of_Freedom) break;
  }
  program.leeway = 0;
  if (program.model.stopCode) {
    result.outcome = OUT_STOPPED;
  } else if (adapter->isUnbounded) {
    result.outcome = OUT_UNBOUNDED;
  } else if (adapter->isStuck) {
    result.outcome = adapter->bestPoint.empty() ? OUT_INFEASIBLE : OUT_FAILED;
    if (!adapter->bestPoint.empty()) result.x = adapter->bestPoint;
  } else {
    result.outcome = outcomeOf(status);
    // A column that hardly matters may run away while the objective stays where it is, or all of them through
    // points that solve nothing.
    if (result.outcome == OUT_UNBOUNDED &&
        !(program.problem.sense * program.objective(result.x.data()) < -1e10 &&
          program.violation(result.x.data()) <= program.allowed()))
      result.outcome = OUT_FAILED;
  }
  return result;
}

} // namespace persa
