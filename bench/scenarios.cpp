// Times stochastic models beside Clp alone on their deterministic equivalent: capacities of plants are
// decided before the demand of their customers is known, for as many scenarios as the argument says (4000).
#include <ClpSimplex.hpp>
#include <ClpSolve.hpp>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "bench/seconds.h"
#include "platform/numerics/distributions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/persa9.h"

namespace {

// This comes to 5 + 40 + 8 = 53 columns.
constexpr int PLANTS = 5, CUSTOMERS = 8, COLUMNS = PLANTS + PLANTS * CUSTOMERS + CUSTOMERS;

// Columns: the capacity of each plant, what it sends to each customer, what each customer lacks.
void load(int model) {
  // All instruction lists lie one after another in code, with their starts in begin and their
  // sizes in length. The objective is list 0 and the rows follow it, which is why the loading call
  // passes the addresses of elements 0 and 1 separately.
  std::vector<int> code, begin, length;
  std::vector<double> number;
  std::string rowType;
  // Instructions hold whole numbers only, so a constant goes into its own table and the code
  // refers to it by position.
  auto push = [&](double value) {
    code.insert(code.end(), {SC_PUSHNUM, int(number.size())});
    number.push_back(value);
  };
  // Multiplies the coefficient by the column and adds the product to the sum that already lies on
  // the stack.
  auto term = [&](double coefficient, int column) {
    push(coefficient);
    code.insert(code.end(), {SC_PUSHVAR, column, SC_MULTIPLY, SC_PLUS});
  };
  // Starts a list with a zero, so that even the first term has something to be added to.
  auto open = [&] {
    begin.push_back(int(code.size()));
    push(0);
  };
  // The objective passes an empty type, so rowType gets one letter for each real row and its size
  // is the number of rows.
  auto close = [&](const char* type) {
    length.push_back(int(code.size()) - begin.back());
    rowType += type;
  };
  // Numbers a shipment by plant first: plant 1 to customer 2 is column 5 + 8 + 2 = 15. The columns
  // for lacking goods begin at 45.
  auto sent = [](int plant, int customer) { return PLANTS + plant * CUSTOMERS + customer; };
  auto lacking = [](int customer) { return PLANTS + PLANTS * CUSTOMERS + customer; };
  open();
  // The remainder applies to 3 * p, so the costs of capacity are 10, 13, 16, 12 and 15.
  for (int p = 0; p < PLANTS; ++p) term(10 + 3 * p % 7, p);
  for (int p = 0; p < PLANTS; ++p)
    for (int c = 0; c < CUSTOMERS; ++c) term(2 + (5 * p + 3 * c) % 11, sent(p, c));
  // Lacking a unit costs at least 60, while building and sending one costs at most 16 + 12, so
  // capacity is worth building for likely demand.
  for (int c = 0; c < CUSTOMERS; ++c) term(60 + 5 * c, lacking(c));
  close("");
  // What a plant sends, less its capacity, is at most 0.
  for (int p = 0; p < PLANTS; ++p) {
    open();
    for (int c = 0; c < CUSTOMERS; ++c) term(1, sent(p, c));
    term(-1, p);
    close("L");
  }
  // What arrives plus what is lacking, less the random demand, is at least 0. The lacking column
  // keeps each scenario solvable, however small the capacities are.
  for (int c = 0; c < CUSTOMERS; ++c) {
    open();
    for (int p = 0; p < PLANTS; ++p) term(1, sent(p, c));
    term(1, lacking(c));
    code.insert(code.end(), {SC_PUSHRNDV, c, SC_MINUS});
    close("G");
  }
  const int sense = 1;
  const std::vector<double> lower(COLUMNS, 0), upper(COLUMNS, 1e30);
  int error =
      QSloadNLPCode(model, int(rowType.size()), 1, COLUMNS, int(number.size()), &sense, rowType.data(),
                    std::string(COLUMNS, 'C').data(), code.data(), int(code.size()), nullptr, number.data(),
                    nullptr, &begin[0], &length[0], &begin[1], &length[1], lower.data(), upper.data());
  if (error) std::printf("loading failed: %d\n", error);
}

void makeRandom(int model, int scenarios) {
  QSsetNumStages(model, 2);
  std::vector<int> stage(CUSTOMERS, 1), columnStage(COLUMNS, 1);
  stage.push_back(-1);
  // Capacities belong to stage 0, before the demand is known; all other columns keep stage 1 and
  // may differ between scenarios.
  std::fill_n(columnStage.begin(), PLANTS, 0);
  QSloadVariableStages(model, columnStage.data());
  QSloadStocParData(model, stage.data(), nullptr);
  for (int c = 0; c < CUSTOMERS; ++c) {
    // Demand is uniform between these two limits, from 20 to 100 for customer 0 and from 90 to 205
    // for customer 7.
    const double range[] = {20.0 + 10 * c, 100.0 + 15 * c};
    QSaddParamDistIndep(model, -1, -1, c, DIST_UNIFORM, 2, range, 0);
  }
  const int size[] = {2, scenarios, -1};
  if (int error = QSloadSampleSizes(model, size)) std::printf("sampling failed: %d\n", error);
}

// The callback is a plain function that gets a null user pointer from main, so its times travel
// through these variables.
double began, built;
int watch(int, int location, void*) {
  if (location == 17) began = seconds();
  if (location == 19) built = seconds() - began;
  return 0;
}

} // namespace

int main(int count, char** arguments) {
  const int scenarios = count > 1 ? std::atoi(arguments[1]) : 4000;
  int environment = QScreateEnvProdCode(0, nullptr), model = QScreateModel(environment, nullptr), status;
  load(model);
  makeRandom(model, scenarios);
  QSsetCallback(model, watch, nullptr);

  double least[2] = {1e9, 1e9}, building = 1e9, objective;
  for (int run = 0; run < 3; ++run)
    for (int measures : {0, 1}) {
      // Runs alternate between solving without and with expected values, and the same 0 or 1 picks
      // the element of least. The time for building is the least over all six solves.
      QSsetModelIntParameter(model, persa::PAR_EXPECTEDVALUES, measures);
      const double start = seconds();
      QSsolveSP(model, &status);
      least[measures] = std::min(least[measures], seconds() - start);
      building = std::min(building, built);
    }
  QSgetInfo(model, persa::ITEM_EV, &objective);

  const std::string file = std::filesystem::temp_directory_path() / "scenarios_bench.mps";
  // Clp gets the same scenarios through a file of the deterministic equivalent, so that the two
  // objectives printed below can be compared.
  const int equivalent = QSgetDeteqModel(model, 0, nullptr);
  QSwriteMPSFile(equivalent, file.c_str(), 0);
  ClpSimplex clp;
  clp.setLogLevel(0);
  clp.readMps(file.c_str(), true);
  double alone = 1e9;
  for (int run = 0; run < 3; ++run) {
    // A fresh copy keeps a run from starting at the optimum of the run before; the copying itself
    // is not timed.
    ClpSimplex copy(clp);
    const double start = seconds();
    ClpSolve options;
    copy.initialSolve(options);
    alone = std::min(alone, seconds() - start);
    if (run == 2) std::printf("objective %.8g, Clp alone %.8g\n", objective, copy.objectiveValue());
  }
  std::printf("%d scenarios, %d rows: built in %.3f s, solved in %.2f s, with expected values %.2f s; Clp "
              "alone %.2f s\n",
              scenarios, clp.numberRows(), building, least[0], least[1], alone);
  std::filesystem::remove(file);
  QSdeleteEnv(&environment);
}
