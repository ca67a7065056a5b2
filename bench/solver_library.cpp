// Times the solver library beside the solvers that it stands on: loading a linear model of a million nonzeros
// as instruction lists against Clp reading the same model from an MPS file, and a linear and an integer solve
// against Clp and Cbc alone.
#include <CbcModel.hpp>
#include <CbcStrategy.hpp>
#include <ClpSimplex.hpp>
#include <ClpSolve.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <random>
#include <string>
#include <vector>

#include "bench/seconds.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/persa9.h"

namespace {

// The best of three runs.
template <class WORK>
double timeOf(WORK work) {
  // Larger than any real run, so the first measurement replaces it.
  double best = 1e9;
  for (int run = 0; run < 3; ++run) {
    double start = seconds();
    work();
    best = std::min(best, seconds() - start);
  }
  return best;
}

// A covering problem: random rows of small whole coefficients.
struct COVER {
  int columns, rows;
  std::string columnType, rowType;
  std::vector<int> code, begin, length;
  std::vector<double> number, lower, upper;

  // Builds the objective and the rows as instruction lists in one pass. With coefficients of at
  // least 1 and columns that have no practical upper limit, the rows can always be met.
  COVER(int columns, int rows, int perRow, char type)
      : columns(columns), rows(rows), columnType(columns, type), rowType(rows, 'G'), lower(columns, 0),
        upper(columns, 1e30) {
    // The fixed seed gives the same model on each start, so that times can be compared.
    std::mt19937 random(1);
    auto number = [&](double value) {
      code.insert(code.end(), {SC_PUSHNUM, int(this->number.size())});
      this->number.push_back(value);
    };
    // Round -1 is the objective, which names each column once. A row draws its columns at random
    // and may draw one twice, in which case the two coefficients add up.
    for (int i = -1; i < rows; ++i) {
      begin.push_back(int(code.size()));
      code.insert(code.end(), {SC_MARK, MARK_START});
      // The right side, 100 to 999, opens the row as a negative constant: a row of type G then
      // says that the constant plus the terms is at least 0.
      number(i < 0 ? 0 : -double(100 + random() % 900));
      for (int k = 0, terms = i < 0 ? columns : perRow; k < terms; ++k) {
        number(1 + random() % 20);
        code.insert(code.end(), {SC_PUSHVAR, i < 0 ? k : int(random() % columns), SC_MULTIPLY, SC_PLUS});
      }
      length.push_back(int(code.size()) - begin.back());
    }
  }

  // List 0 is the objective and the rows start at list 1, so rows must be at least 1 for these
  // addresses to exist.
  void load(int model) const {
    int sense = 1;
    int error =
        QSloadNLPCode(model, rows, 1, columns, int(number.size()), &sense, rowType.data(), columnType.data(),
                      code.data(), int(code.size()), nullptr, number.data(), nullptr, &begin[0], &length[0],
                      &begin[1], &length[1], lower.data(), upper.data());
    if (error) std::printf("loading failed: %d\n", error);
  }
};

} // namespace

int main() {
  std::string file = std::filesystem::temp_directory_path() / "persa_bench.mps";
  int environment = QScreateEnvProdCode(0, nullptr), model = QScreateModel(environment, nullptr), status;
  double mine, theirs, objective;

  // 20,000 rows of 50 terms make the million; the 100,000 terms of the objective come on top.
  COVER large(100000, 20000, 50, 'C');
  mine = timeOf([&] { large.load(model); });
  // Clp reads what the library has written, so the file must be written after loading and before
  // the measurement of Clp. Each later model overwrites it.
  QSwriteMPSFile(model, file.c_str(), 0);
  theirs = timeOf([&] {
    ClpSimplex clp;
    clp.setLogLevel(0);
    clp.messageHandler()->setLogLevel(0);
    clp.readMps(file.c_str(), true);
  });
  std::printf("load 1,000,000 nonzeros: lists %.3f s, Clp from MPS %.3f s\n", mine, theirs);

  COVER linear(3000, 2000, 30, 'C');
  linear.load(model);
  QSwriteMPSFile(model, file.c_str(), 0);
  mine = timeOf([&] { QSoptimize(model, 0, &status); });
  QSgetInfo(model, persa::ITEM_OBJECTIVE, &objective);
  double found = 0;
  // Each run builds its Clp model from the file, so that no run profits from the solution of an
  // earlier one. This puts reading into the time.
  theirs = timeOf([&] {
    ClpSimplex clp;
    clp.setLogLevel(0);
    clp.readMps(file.c_str(), true);
    ClpSolve options;
    clp.initialSolve(options);
    found = clp.objectiveValue();
  });
  // Measures reading by itself, to be subtracted from the time above when the line is printed.
  double reading = timeOf([&] {
    ClpSimplex clp;
    clp.setLogLevel(0);
    clp.readMps(file.c_str(), true);
  });
  std::printf("linear solve: %.3f s (%.6g), Clp alone %.3f s (%.6g)\n", mine, objective, theirs - reading,
              found);

  COVER integer(60, 30, 8, 'I');
  integer.load(model);
  QSwriteMPSFile(model, file.c_str(), 0);
  mine = timeOf([&] { QSsolveMIP(model, &status); });
  QSgetInfo(model, persa::ITEM_OBJECTIVE, &objective);
  // Here the time of Cbc includes reading the file, which is small for 30 rows of 8 terms.
  theirs = timeOf([&] {
    OsiClpSolverInterface solver;
    solver.messageHandler()->setLogLevel(0);
    solver.readMps(file.c_str(), "");
    solver.initialSolve();
    // The search works on its own copy of the solver, whose linear relaxation has been solved just
    // before.
    CbcModel search(solver);
    search.setLogLevel(0);
    CbcStrategyDefault strategy(1, 5, 0, 0);
    search.setStrategy(strategy);
    search.branchAndBound();
    found = search.getObjValue();
  });
  std::printf("integer solve: %.3f s (%g), Cbc alone %.3f s (%g)\n", mine, objective, theirs, found);
  std::filesystem::remove(file);
  QSdeleteEnv(&environment);
}
