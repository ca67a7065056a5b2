// A problem in the form that Ipopt and Bonmin ask for, and one search by either from one starting point.
#pragma once

#include "platform/persa/evaluator.h"
#include "platform/persa/solvers.h"

#include <IpTNLP.hpp>

#include <algorithm>
#include <cmath>

namespace persa {

enum OUTCOME {
  OUT_SOLVED,     // a point that no step improves; for Bonmin, no branch either
  OUT_INFEASIBLE, // no feasible point near the end of the search
  OUT_UNBOUNDED,
  OUT_NOVALUE, // something has no value at the starting point
  OUT_FAILED,
  OUT_STOPPED // model.stopCode says why
};

// What one search left, in the user's signs.
struct SEARCHRESULT {
  OUTCOME outcome = OUT_FAILED;
  std::vector<double> x, dual;
  bool hasDuals = false;
  double objective = 0, violation = 0;
  double iterations = 0, bound = 0;
  int steps = 0;
  bool hasBound = false;
};

class PROGRAM {
public:
  PROGRAM(MODEL& model, const PROBLEM& problem);

  MODEL& model;
  const PROBLEM& problem;
  EVALUATOR evaluator;
  std::vector<int> rows; // of the problem, without those that state nothing
  std::vector<double> start;
  int jacobianSize = 0;
  double iterationsBefore = 0; // of earlier searches
  double leeway = 0;           // by which the solver may miss every row

  // The greatest violation of a row or bound; not-a-number when a row has no value.
  double violation(const double* x);
  double objective(const double* x) { return evaluator.value(-1, x); }
  // How far a row may miss its relation.
  double tolerance() const { return std::max(1e-12, model.parameters[PAR_NLPFEASTOL]); }
  // Keeps callbacks alive during long computations. False: the search has to end.
  bool goOn() { return !mustStop(model, 0); }
};

// The functions that Ipopt and Bonmin ask for in the same words.
template <class BASE>
class PROGRAMINTERFACE : public BASE {
public:
  explicit PROGRAMINTERFACE(PROGRAM& program) : program(program) {}

  bool get_nlp_info(int& columns, int& rows, int& jacobian, int& hessian,
                    Ipopt::TNLP::IndexStyleEnum& style) override {
    columns = program.problem.columns();
    rows = int(program.rows.size());
    jacobian = program.jacobianSize;
    hessian = program.evaluator.hasHessian() ? int(program.evaluator.hessianRow.size()) : 0;
    style = Ipopt::TNLP::C_STYLE;
    return true;
  }

  bool get_bounds_info(int columns, double* lower, double* upper, int rows, double* rowLower,
                       double* rowUpper) override {
    std::copy_n(program.problem.lower.begin(), columns, lower);
    std::copy_n(program.problem.upper.begin(), columns, upper);
    for (int i = 0; i < rows; ++i) {
      char type = program.problem.rowType[program.rows[i]];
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
    return program.goOn() && std::isfinite(value);
  }

  bool eval_grad_f(int columns, const double* x, bool, double* gradient) override {
    point.assign(x, x + columns);
    auto entries = program.evaluator.columns(-1);
    buffer.resize(entries.size());
    if (!program.evaluator.gradient(-1, x, buffer.data())) return false;
    std::fill_n(gradient, columns, 0.0);
    for (size_t k = 0; k < entries.size(); ++k) gradient[entries[k]] = program.problem.sense * buffer[k];
    return program.goOn();
  }

  bool eval_g(int, const double* x, bool, int rows, double* value) override {
    for (int i = 0; i < rows; ++i) {
      value[i] = program.evaluator.value(program.rows[i], x);
      if (!std::isfinite(value[i])) return false;
    }
    return program.goOn();
  }

  bool eval_jac_g(int, const double* x, bool, int rows, int, int* row, int* column, double* value) override {
    int place = 0;
    for (int i = 0; i < rows; ++i) {
      auto entries = program.evaluator.columns(program.rows[i]);
      if (!value)
        for (size_t k = 0; k < entries.size(); ++k) row[place + k] = i, column[place + k] = entries[k];
      else if (!program.evaluator.gradient(program.rows[i], x, value + place))
        return false;
      place += int(entries.size());
    }
    return program.goOn();
  }

  bool eval_h(int, const double* x, bool, double objectiveFactor, int rows, const double* lambda, bool, int,
              int* row, int* column, double* value) override {
    EVALUATOR& evaluator = program.evaluator;
    if (!evaluator.hasHessian()) return false;
    if (!value) {
      std::copy(evaluator.hessianRow.begin(), evaluator.hessianRow.end(), row);
      std::copy(evaluator.hessianColumn.begin(), evaluator.hessianColumn.end(), column);
      return true;
    }
    buffer.assign(program.problem.rows(), 0);
    for (int i = 0; i < rows; ++i) buffer[program.rows[i]] = lambda[i];
    return evaluator.hessian(x, program.problem.sense * objectiveFactor, buffer.data(), value) &&
           program.goOn();
  }

  bool get_constraints_linearity(int rows, Ipopt::TNLP::LinearityType* type) override {
    for (int i = 0; i < rows; ++i)
      type[i] = program.evaluator.isLinear(program.rows[i]) ? Ipopt::TNLP::LINEAR : Ipopt::TNLP::NON_LINEAR;
    return true;
  }

protected:
  PROGRAM& program;
  std::vector<double> buffer, point; // point: the last one that a step was taken to
};

// Ipopt from program.start; integers count as continuous.
SEARCHRESULT searchContinuous(PROGRAM& program);

// Bonmin from program.start.
SEARCHRESULT searchInteger(PROGRAM& program);

} // namespace persa
