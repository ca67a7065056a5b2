// Finds out in which stage columns and rows belong that the caller has given none.
//
// A row with random parameters has their latest stage, and a column the earliest stage of such rows that it
// stands in. What follows goes on from column to row to column. What nothing random leads to is stage 0.
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>

namespace persa {

namespace {

class STAGEFINDER {
public:
  explicit STAGEFINDER(MODEL& model)
      : problem(model.problem), parameterStage(model.stochastic.parameterStage),
        columns(model.stochastic.columnStage), rows(model.stochastic.rowStage), isOpen(problem.rows()) {}

  void find() {
    std::vector<int> reached;
    for (int i = 0; i < problem.rows(); ++i)
      if (readRow(i)) reached.push_back(i);
    columnsOf = transposed(columnsIn, problem.columns());
    setColumns(reached);

    // Now the rows without random parameters. One that was given a stage leads on too.
    std::vector<bool> isRandom(problem.rows());
    for (int i : reached) isRandom[i] = true;
    reached.clear();
    for (int i = 0; i < problem.rows(); ++i) {
      if (isOpen[i]) rows[i] = latestColumn(i);
      if (!isRandom[i] && rows[i] > 0) reached.push_back(i);
    }
    while (!reached.empty()) {
      std::vector<int> next;
      for (int j : setColumns(reached))
        for (int k = columnsOf.begin[j]; k < columnsOf.begin[j + 1]; ++k) {
          int i = columnsOf.index[k];
          if (!isOpen[i] || rows[i] > 0) continue;
          rows[i] = latestColumn(i);
          next.push_back(i);
        }
      reached = std::move(next);
    }
    for (int& stage : columns) stage = std::max(stage, 0);
    for (int i = 0; i < problem.rows(); ++i) rows[i] = std::max({rows[i], latestColumn(i), 0});
  }

private:
  // Notes a row's columns, and the stage that its random parameters give it: true if it has any.
  bool readRow(int row) {
    const LISTS& lists = problem.lists;
    auto add = [&](int column) { columnsIn.index.push_back(column); };
    isOpen[row] = rows[row] < 0;
    bool isRandom = false;
    if (const int length = lists.length.empty() ? 0 : lists.length[row + 1]; length > 0) {
      const int* word = lists.code.data() + lists.begin[row + 1];
      for (const int* end = word + length; word < end; word += HASOPERAND(*word) ? 2 : 1) {
        if (*word == SC_PUSHVAR) add(word[1]);
        if (*word != SC_PUSHRNDV) continue;
        isRandom = true;
        rows[row] = std::max(rows[row], parameterStage[word[1]]);
      }
    } else {
      const MATRIX& matrix = problem.byRow;
      std::for_each(matrix.index.begin() + matrix.begin[row], matrix.index.begin() + matrix.begin[row + 1],
                    add);
    }
    if (isRandom) isOpen[row] = false;
    columnsIn.value.resize(columnsIn.index.size(), 1);
    columnsIn.closeLine();
    return isRandom;
  }

  int latestColumn(int row) const {
    int latest = -1;
    for (int k = columnsIn.begin[row]; k < columnsIn.begin[row + 1]; ++k)
      latest = std::max(latest, columns[columnsIn.index[k]]);
    return latest;
  }

  // Gives the columns of some rows that have no stage yet that of the earliest of these rows; answers which.
  std::vector<int> setColumns(std::vector<int>& some) {
    std::stable_sort(some.begin(), some.end(), [&](int a, int b) { return rows[a] < rows[b]; });
    std::vector<int> found;
    for (int i : some)
      for (int k = columnsIn.begin[i]; k < columnsIn.begin[i + 1]; ++k) {
        int j = columnsIn.index[k];
        if (columns[j] >= 0) continue;
        columns[j] = rows[i];
        found.push_back(j);
      }
    return found;
  }

  const PROBLEM& problem;
  const std::vector<int>& parameterStage;
  std::vector<int>&columns, &rows;
  std::vector<bool> isOpen; // takes its stage from its columns
  MATRIX columnsIn, columnsOf;
};

} // namespace

int findStages(MODEL& model) {
  STAGEFINDER(model).find();
  // The last stage needs no decision, nor does the first.
  const STOCHASTIC& data = model.stochastic;
  std::vector<bool> hasColumn(data.stages);
  for (int stage : data.columnStage) hasColumn[stage] = true;
  for (int stage = 1; stage + 1 < data.stages; ++stage)
    if (!hasColumn[stage]) return ERR_STAGEEMPTY;
  return 0;
}

} // namespace persa
