// One run of Bonmin's branch and bound.
#include "platform/persa/nonlinear_program.h"

#include <BonBonminSetup.hpp>
#include <BonCbc.hpp>
#include <CbcEventHandler.hpp>
#include <CbcTree.hpp>

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// Answers what Bonmin asks beyond the continuous problem's functions and derivatives: kinds of
// columns, linearity, and single rows. An evaluation that returns false tells Bonmin that the
// point can't be evaluated.
class BONMINPROGRAM : public PROGRAMINTERFACE<Bonmin::TMINLP> {
public:
  using PROGRAMINTERFACE::PROGRAMINTERFACE;

  bool get_variables_types(int columns, VariableType* type) override {
    const PROBLEM& problem = program.problem;
    for (int j = 0; j < columns; ++j)
      type[j] = !problem.isInteger(j)                            ? CONTINUOUS
                : problem.lower[j] == 0 && problem.upper[j] == 1 ? BINARY
                                                                 : INTEGER;
    return true;
  }

  bool get_variables_linearity(int columns, Ipopt::TNLP::LinearityType* type) override {
    // Columns begin as linear, and one nonlinear row is enough to mark a column. The loop starts
    // at -1, so what the evaluator keeps in front of row 0 counts too.
    std::fill_n(type, columns, Ipopt::TNLP::LINEAR);
    for (int i = -1; i < program.problem.rows(); ++i)
      if (!program.evaluator.isLinear(i))
        for (int column : program.evaluator.columns(i)) type[column] = Ipopt::TNLP::NON_LINEAR;
    return true;
  }

  bool eval_gi(int, const double* x, bool, int row, double& value) override {
    // Bonmin's row number is a place in program.rows, which holds the number that the evaluator
    // knows.
    value = program.evaluator.value(program.rows[row], x);
    return std::isfinite(value);
  }

  // Bonmin may ask for the structure alone, with value null; then x is not read and the result is
  // true. The count is set in both cases.
  bool eval_grad_gi(int, const double* x, bool, int row, int& count, int* column, double* value) override {
    auto entries = program.evaluator.columns(program.rows[row]);
    count = int(entries.size());
    if (column) std::copy(entries.begin(), entries.end(), column);
    return !value || program.evaluator.gradient(program.rows[row], x, value);
  }

  // Empty, because searchInteger reads the outcome from the Bab object after the run.
  void finalize_solution(Bonmin::TMINLP::SolverReturn, int, const double*, double) override {}
  const BranchingInfo* branchingInfo() const override { return nullptr; }
  const SosInfo* sosConstraints() const override { return nullptr; }
};

class BRANCHWATCHER : public CbcEventHandler {
public:
  // Cbc keeps a clone of the handler it is given. As the members are pointers, each copy writes to
  // the same PROGRAM and the same point, and both must outlive the search.
  BRANCHWATCHER(PROGRAM& program, std::vector<double>& best) : program(&program), best(&best) {}
  CbcEventHandler* clone() const override { return new BRANCHWATCHER(*this); }

  CbcAction event(CbcEvent event) override {
    const CbcModel& search = *getModel();
    MODEL& model = program->model;
    PROGRESS& progress = model.progress;
    int sense = program->problem.sense;
    progress.steps = search.getNodeCount();
    progress.open = search.tree() ? search.tree()->size() : 0;
    progress.iterations = program->iterationsBefore + search.getIterationCount();
    // Bonmin minimizes, so sense turns its figures back: with sense -1, a bound of -40 is shown as
    // 40.
    progress.bound = sense * search.getBestPossibleObjValue();
    if (const double* x = search.bestSolution()) {
      progress.best = progress.objective = sense * search.getObjValue();
      progress.infeasibility = 0;
      progress.status = STATUS_FEASIBLE;
      best->assign(x, x + program->problem.columns()); // a stopped search does not hand it out
      // The best point is refreshed at each event, but only a new solution is reported, and none
      // once a stop code is set.
      if ((event == solution || event == heuristicSolution) && !model.stopCode)
        reportSolution(model, progress.best, x);
    }
    return mustStop(model, 0) ? stop : noAction;
  }

private:
  PROGRAM* program;
  std::vector<double>* best;
};

} // namespace

SEARCHRESULT searchInteger(PROGRAM& program) {
  MODEL& model = program.model;
  const PARAMETERS& parameters = model.parameters;
  const int sense = program.problem.sense;
  SEARCHRESULT result;
  try {
    Bonmin::BonminSetup setup;
    // The options can be set only after this call, and initialize reads them, so the settings
    // belong in between.
    setup.initializeOptionsAndJournalist();
    setup.readOptionsString(""); // else it reads a file in the current folder
    auto& options = *setup.options();
    options.SetStringValue("bonmin.algorithm", "B-BB");
    for (const char* level :
         {"bb_log_level", "lp_log_level", "nlp_log_level", "milp_log_level", "oa_cuts_log_level"})
      options.SetIntegerValue(std::string("bonmin.") + level, 0);
    options.SetIntegerValue("print_level", 0);
    options.SetStringValue("sb", "yes");
    double tolerance = std::clamp(parameters[PAR_NLPOPTTOL], 1e-12, 1e-2);
    options.SetNumericValue("tol", tolerance);
    options.SetNumericValue("constr_viol_tol", program.tolerance());
    options.SetNumericValue("bonmin.integer_tolerance", std::clamp(parameters[PAR_INTTOL], 1e-9, 0.1));
    options.SetNumericValue("bonmin.allowable_gap", parameters[PAR_ABSGAP]);
    // The cutoff is in Bonmin's minimizing direction: a hurdle of 50 with sense -1 becomes -50.
    if (parameters.whole(PAR_USEHURDLE))
      options.SetNumericValue("bonmin.cutoff", sense * parameters[PAR_HURDLE]);
    if (!program.evaluator.hasHessian()) options.SetStringValue("hessian_approximation", "limited-memory");
    // One node's search that fails must not end the whole one, and a local optimum is no bound.
    options.SetStringValue("bonmin.variable_selection", "most-fractional");
    options.SetStringValue("bonmin.nlp_failure_behavior", "fathom");
    // Without convexity a solve may end in a merely local optimum, so relaxations are also tried
    // from other starting points.
    if (!persa::isConvex(program.problem)) {
      options.SetIntegerValue("bonmin.num_resolve_at_root", 3);
      options.SetIntegerValue("bonmin.num_resolve_at_node", 1);
    }
    setup.initialize(Ipopt::SmartPtr<Bonmin::TMINLP>(new BONMINPROGRAM(program)));

    Bonmin::Bab search;
    // The watcher fills result.x during the search, so a point it has seen remains even if the
    // search throws or hands none out.
    BRANCHWATCHER watcher(program, result.x);
    search.model().passInEventHandler(&watcher);
    search.model().setLogLevel(0);
    search(setup);

    result.iterations = search.iterationCount();
    result.steps = search.numNodes();
    if (const double* x = search.bestSolution()) result.x.assign(x, x + program.problem.columns());
    result.bound = sense * search.bestBound();
    result.hasBound = std::abs(result.bound) < INFINITE;
    switch (search.mipStatus()) {
    case Bonmin::Bab::FeasibleOptimal: result.outcome = OUT_SOLVED; break;
    case Bonmin::Bab::ProvenInfeasible: result.outcome = OUT_INFEASIBLE; break;
    case Bonmin::Bab::UnboundedOrInfeasible: result.outcome = OUT_UNBOUNDED; break;
    default: result.outcome = OUT_FAILED;
    }
  } catch (Bonmin::TNLPSolver::UnsolvedError* error) {
    // Bonmin throws this error as a pointer, so whoever catches it has to free it.
    delete error;
  } catch (...) {
    // The outcome stays "failed".
  }
  // This comes last, so that a stop outranks both Bonmin's status and an exception. A point found
  // before stays in the result.
  if (model.stopCode) result.outcome = OUT_STOPPED;
  return result;
}

} // namespace persa
