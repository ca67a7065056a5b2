// The deterministic equivalent of a stochastic model: one copy of a column for each node of the scenario tree
// at which it is decided, and one copy of a row for each node at which it is known. Every row's list is
// written anew and read like any other, so that linear, quadratic and nonlinear models take the same road.
#include "platform/persa/model/solvers.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace persa {

// The model's own numbers come first, then one place for each random parameter, then the spares
// that readRow fills. So firstOutcome must be taken before the resize.
OUTCOMEWRITER::OUTCOMEWRITER(const MODEL& model) : lists(wholeLists(model.problem)) {
  firstOutcome = count();
  lists.number.resize(firstOutcome + model.stochastic.parameters() + SPARES);
}

// List 0 is the objective and list i + 1 is row i. The walk steps over operands, since an operand
// may happen to have the same value as SC_PUSHRNDV. A problem without lists has nothing random.
bool isRandom(const LISTS& lists, int list) {
  if (lists.length.empty()) return false;
  const int* word = lists.code.data() + lists.begin[list];
  for (const int* end = word + lists.length[list]; word < end; word += HASOPERAND(*word) ? 2 : 1)
    if (*word == SC_PUSHRNDV) return true;
  return false;
}

// Members of sets and semicontinuous columns count as integers, as they do in ordinary models.
std::vector<int> sizeOf(const PROBLEM& problem) {
  const int quadratics = int(problem.quadratics.size()), nonlinear = int(problem.objectiveNonlinear.size());
  std::vector<bool> isUsed(problem.columns());
  for (const QUADTERM& term : problem.quadratics) isUsed[term.first] = isUsed[term.second] = true;
  // Counted before the nonlinear columns are marked, so a column that is both counts as quadratic
  // only. With the term x * y and nonlinear y and z, there are 2 quadratic columns and 3 - 2 = 1
  // other.
  const int quadraticColumns = int(std::count(isUsed.begin(), isUsed.end(), true));
  for (int j : problem.nonlinear.index) isUsed[j] = true;
  for (int j : problem.objectiveNonlinear) isUsed[j] = true;
  auto ofType = [&](char type) {
    return int(std::count(problem.columnType.begin(), problem.columnType.end(), type));
  };
  // A column with a linear cost that is also in the nonlinear objective adds to both counts, so
  // their sum can exceed the number of columns.
  const int costs = problem.columns() - int(std::count(problem.cost.begin(), problem.cost.end(), 0));
  return {problem.columns(),
          problem.rows(),
          ofType('I') + int(problem.sets.column.size() + problem.semicontinuous.size()),
          ofType('B'),
          problem.rows() - int(std::count(problem.rowKind.begin(), problem.rowKind.end(), LINEAR)),
          problem.objectiveKind != LINEAR,
          problem.byRow.nonzeros() + problem.nonlinear.nonzeros() + quadratics,
          costs + nonlinear,
          int(std::count(isUsed.begin(), isUsed.end(), true)) - quadraticColumns,
          quadraticColumns,
          problem.nonlinear.nonzeros(),
          nonlinear,
          quadratics};
}

namespace {

// One entry for each copy of a column or row, from a list with one for each.
template <class LIST>
LIST copied(const LIST& from, const COPIES& copies, const SCENARIOTREE& tree) {
  LIST to;
  // An empty list means that the model lacks this property, and it stays empty; copyRest tests for
  // that before it adds entries for helpers and extra rows.
  if (from.empty()) return to;
  to.resize(copies.count(tree));
  for (size_t i = 0; i < from.size(); ++i) {
    // Copies lie by level, then by node, then by place. With x and y on level 0 (one node) and z
    // on level 1 (three nodes), x goes to 0, y to 1 and z to 2, 3 and 4.
    const int l = copies.level[i], nodes = tree.level[l].nodes();
    for (int node = 0; node < nodes; ++node)
      to[copies.first[l] + node * copies.width[l] + copies.place[i]] = from[i];
  }
  return to;
}

class EQUIVALENTBUILDER {
public:
  EQUIVALENTBUILDER(MODEL& model, MODEL& equivalent, CHANCEROWS& chance)
      : model(model), core(model.problem), data(model.stochastic), tree(data.tree), equivalent(equivalent),
        chance(chance), writer(model) {}

  // The order matters: makeChanceRows needs the levels of the rows that layOut sets, and
  // copyColumns needs both firstHelper and the number of helpers that makeChanceRows has settled
  // on.
  [[nodiscard]] int build() {
    layOut();
    if (int error = makeChanceRows(model, writer, chance)) return error;
    firstHelper = data.columns.count(tree);
    ROWREADER reader(equivalent, copyColumns());
    // Linear costs without random parts need only be weighted by probability, column by column.
    // Any other objective has to be written out once for each scenario.
    int error = core.objectiveKind == LINEAR && !isRandom(core.lists, 0) ? copyCosts(reader.problem)
                                                                         : readObjective(reader);
    if (!error) error = readRows(reader);
    if (!error) error = readChanceRows(reader);
    if (error) return error;
    PROBLEM whole = reader.finish();
    copyRest(whole);
    // Must come before the move, which takes the contents of whole.
    data.size = sizeOf(whole);
    equivalent.problem = std::move(whole);
    return 0;
  }

private:
  int nodes(int level) const { return tree.level[level].nodes(); }

  // Gives the items of each level their places.
  void place(std::vector<int> level, COPIES& copies) {
    const size_t levels = tree.level.size();
    copies = {std::move(level), {}, std::vector<int>(levels), std::vector<int>(levels)};
    // An item's place is the number of earlier items on its level, so width ends up as the number
    // of items per node. The sums below need it complete.
    for (int l : copies.level) copies.place.push_back(copies.width[l]++);
    for (size_t l = 1; l < levels; ++l)
      copies.first[l] = copies.first[l - 1] + nodes(int(l) - 1) * copies.width[l - 1];
  }

  void layOut() {
    std::vector<int> rowLevel = data.rowStage;
    // Here rows get level 1, with one copy per scenario, if they are random or belong to a chance
    // set. The latter holds even for rows without random parts, because makeChanceRows plans a
    // copy of its members for each scenario.
    if (data.stages == 1) {
      // What depends on anything random is known behind the only stage.
      for (int i = 0; i < core.rows(); ++i) rowLevel[i] = isRandom(core.lists, i + 1);
      for (const CHANCESET& set : data.chanceSets)
        for (int i : set.row) rowLevel[i] = 1;
    }
    // Sums are kept as doubles because they may pass the range of int. The check below has to come
    // before place, which computes positions in int.
    double columns = 0, rows = 0, entries = 0;
    for (int level : data.columnStage) columns += nodes(level);
    for (int i = 0; i < core.rows(); ++i) {
      rows += nodes(rowLevel[i]);
      entries += double(nodes(rowLevel[i])) * (core.byRow.begin[i + 1] - core.byRow.begin[i]);
    }
    expectMemory(50 * (columns + rows) + 40 * entries);
    if (std::max({columns, rows, entries}) > INT_MAX / 2) throw std::bad_alloc();
    place(data.columnStage, data.columns);
    place(std::move(rowLevel), data.rows);
  }

  PROBLEM copyColumns() {
    PROBLEM copy;
    copy.sense = core.sense;
    copy.columnType = copied(core.columnType, data.columns, tree);
    copy.lower = copied(core.lower, data.columns, tree);
    copy.upper = copied(core.upper, data.columns, tree);
    // Helpers are binary columns behind all copies of the model's columns, so helper h is column
    // firstHelper + h.
    copy.columnType.resize(firstHelper + chance.helpers, 'B');
    copy.lower.resize(copy.columnType.size(), 0);
    copy.upper.resize(copy.columnType.size(), 1);
    return copy;
  }

  // Each copy costs its share of the expected value: a cost of 4 at a node of probability 0.25
  // becomes 1.
  [[nodiscard]] int copyCosts(PROBLEM& problem) {
    problem.constant = core.constant + chance.objective.constant;
    problem.cost = copied(core.cost, data.columns, tree);
    for (int j = 0; j < core.columns(); ++j) {
      const int l = data.columns.level[j];
      double* cost = &problem.cost[data.columns.first[l] + data.columns.place[j]];
      for (double probability : tree.level[l].probability) {
        *cost *= probability;
        // Copies of one column at neighbouring nodes are a whole node's width apart.
        cost += data.columns.width[l];
      }
    }
    problem.cost.resize(problem.columns(), 0);
    // Plain assignment is enough, since writeSet names each helper at most once in the objective.
    for (auto [helper, coefficient] : chance.objective.terms)
      problem.cost[firstHelper + helper] = coefficient;
    return 0;
  }

  // Begins a list of its own numbers.
  void beginList() {
    code = {SC_MARK, MARK_START};
    number.clear();
  }
  void pushNumber(double value) {
    // The operand is the index that the value is about to get, so it has to be taken before the
    // push_back.
    code.insert(code.end(), {SC_PUSHNUM, int(number.size())});
    number.push_back(value);
  }
  // Leaves a single value on the stack. A constant of -2 and two terms with coefficient 1 give -2
  // + h0 + h1; as a row of type L this says that at most two helpers are 1.
  void pushSum(const CHANCEROWS::SUM& sum) {
    pushNumber(sum.constant);
    for (auto [helper, coefficient] : sum.terms) {
      pushNumber(coefficient);
      code.insert(code.end(), {SC_PUSHVAR, firstHelper + helper, SC_MULTIPLY, SC_PLUS});
    }
  }

  // The sum of probability x objective over the scenarios, as one list.
  [[nodiscard]] int readObjective(ROWREADER& reader) {
    // The 4 words besides the objective's own are those added per scenario: two to push the
    // probability, one to multiply and one to add.
    const double words = (writer.length(0) + 4.0) * tree.scenarios();
    expectMemory(12 * words);
    if (words > INT_MAX / 2) throw std::bad_alloc();
    code.clear();
    number.clear();
    // Even with no terms this pushes a constant, so that the SC_PLUS of the first scenario has
    // something to add to.
    pushSum(chance.objective);
    for (int s = 0; s < tree.scenarios(); ++s) {
      const std::vector<int> path = tree.path(s);
      tree.readOutcomes(path, writer.outcomes());
      pushNumber(tree.level.back().probability[s]);
      size_t at = code.size();
      writer.append(
          0, code, [&](int j) { return data.columns.at(j, path); }, true);
      // The writer's numbers are overwritten by the next scenario's outcomes, so those used here
      // are copied to the list's own numbers and the operands redirected. The walk starts behind
      // the probability, whose operand already points there.
      for (; at < code.size(); at += HASOPERAND(code[at]) ? 2 : 1)
        if (code[at] == SC_PUSHNUM) {
          number.push_back(writer.numbers()[code[at + 1]]);
          code[at + 1] = int(number.size()) - 1;
        }
      code.insert(code.end(), {SC_MULTIPLY, SC_PLUS});
    }
    reader.readFrom(code.data(), number.data(), int(number.size()));
    int error = reader.addObjective(0, int(code.size()));
    if (error) model.result.errorRow = -1;
    return error;
  }

  [[nodiscard]] int readRows(ROWREADER& reader) {
    std::vector<std::vector<int>> rowsAt(tree.level.size());
    for (int i = 0; i < core.rows(); ++i) rowsAt[data.rows.level[i]].push_back(i);
    reader.expect(data.rows.count(tree), 0);
    // Runs through the planned copies in step with the loops below. Only the row is compared, so
    // the copies must come in this same order: by scenario, and by rising row within it.
    const CHANCEROWS::COPY* held = chance.copies.data();
    int known = 0; // columns whose rows are read
    for (int l = 0; l < int(tree.level.size()); ++l)
      for (int node = 0; node < nodes(l); ++node) {
        const std::vector<int> path = tree.path(l, node);
        tree.readOutcomes(path, writer.outcomes());
        for (int i : rowsAt[l]) {
          const bool isHeld = held < chance.copies.data() + chance.copies.size() && held->row == i;
          if (int error = readRow(reader, isHeld ? *held : CHANCEROWS::COPY{i, node, core.rowType[i]}, path))
            return error;
          held += isHeld;
        }
        // Columns are laid out by level and node as well, so after each node this is the number of
        // column copies up to and including that node.
        known += data.columns.width[l];
        if (int error = report(known)) return error;
      }
    return 0;
  }

  [[nodiscard]] int readRow(ROWREADER& reader, const CHANCEROWS::COPY& copy, const std::vector<int>& path) {
    code.clear();
    writer.append(
        copy.row + 1, code, [&](int j) { return data.columns.at(j, path); }, copy.helper >= 0);
    // With type L and a coefficient of -5 the row becomes "row - 5 * helper <= 0": it must hold
    // where the helper is 0 and may be missed by 5 where it is 1. The sign goes into the
    // instruction, and the number is pushed without it.
    if (copy.helper >= 0)
      code.insert(code.end(),
                  {SC_PUSHNUM, writer.spare(0, std::abs(copy.coefficient)), SC_PUSHVAR,
                   firstHelper + copy.helper, SC_MULTIPLY, copy.coefficient < 0 ? SC_MINUS : SC_PLUS});
    // Uses a second spare, because the helper's coefficient in the first is still needed when this
    // list is read.
    if (copy.constant != 0) code.insert(code.end(), {SC_PUSHNUM, writer.spare(1, copy.constant), SC_PLUS});
    reader.readFrom(code.data(), writer.numbers(), writer.count());
    int error = reader.addRow(copy.type, 0, int(code.size()));
    // The caller's row, not the number of the copy.
    if (error) model.result.errorRow = copy.row;
    return error;
  }

  // Tells the caller how many columns there are so far.
  [[nodiscard]] int report(int known) {
    constexpr int DURING = 18;
    equivalent.problem.columnType.resize(known);
    return mustStop(equivalent, DURING) ? ERR_EQSTOPPED : 0;
  }

  // These rows come behind all ordinary copies, so the places in data.rows stay valid. The sums
  // hold nothing but helpers and need no outcomes.
  [[nodiscard]] int readChanceRows(ROWREADER& reader) {
    for (const CHANCEROWS::COPY& copy : chance.others) {
      const std::vector<int> path = tree.path(copy.scenario);
      tree.readOutcomes(path, writer.outcomes());
      if (int error = readRow(reader, copy, path)) return error;
    }
    for (const CHANCEROWS::SUM& sum : chance.sums) {
      beginList();
      pushSum(sum);
      reader.readFrom(code.data(), number.data(), int(number.size()));
      if (int error = reader.addRow(sum.type, 0, int(code.size()))) return error;
    }
    return 0;
  }

  // What belongs to columns and rows besides.
  void copyRest(PROBLEM& whole) {
    whole.priority = copied(core.priority, data.columns, tree);
    if (!whole.priority.empty()) whole.priority.resize(whole.columns(), 0);
    whole.rowProperty = copied(core.rowProperty, data.rows, tree);
    if (!whole.rowProperty.empty()) whole.rowProperty.resize(whole.rows(), 0);
    auto copyPoint = [&](const std::vector<double>& from, std::vector<double>& to) {
      to = copied(from, data.columns, tree);
      // Helpers get no starting value, as the given point says nothing about them.
      if (!to.empty()) to.resize(whole.columns(), NAN);
    };
    copyPoint(model.start, equivalent.start);
    copyPoint(model.mipStart, equivalent.mipStart);
    for (const SEMICONTINUOUS& semi : core.semicontinuous) {
      const int l = data.columns.level[semi.column];
      for (int node = 0; node < nodes(l); ++node)
        whole.semicontinuous.push_back(
            {data.columns.at(semi.column, tree.path(l, node)), semi.lower, semi.upper});
    }
    const SETS& sets = core.sets;
    for (int set = 0; set < sets.count(); ++set) {
      // A set needs a copy for each node at which its last member is decided. With members on
      // levels 0 and 1 and three nodes on level 1, there are three sets that share the same copy
      // of the first member.
      int l = 0; // the latest of its members
      for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
        l = std::max(l, data.columns.level[sets.column[k]]);
      for (int node = 0; node < nodes(l); ++node) {
        const std::vector<int> path = tree.path(l, node);
        for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
          whole.sets.column.push_back(data.columns.at(sets.column[k], path));
        whole.sets.begin.push_back(int(whole.sets.column.size()));
        whole.sets.kind.push_back(sets.kind[set]);
        whole.sets.cardinality.push_back(sets.cardinality[set]);
      }
    }
  }

  MODEL& model;
  const PROBLEM& core;
  STOCHASTIC& data;
  const SCENARIOTREE& tree;
  MODEL& equivalent;
  CHANCEROWS& chance;
  OUTCOMEWRITER writer;
  int firstHelper = 0;
  std::vector<int> code;
  // Numbers of the objective and of sums, which code refers to by index; rows use the writer's
  // numbers instead.
  std::vector<double> number;
};

} // namespace

// Uses the outcomes that the writer holds, so the caller must set them first. The columns stay
// those of the model, and problem is left alone on an error.
int readScenario(MODEL& model, OUTCOMEWRITER& writer, PROBLEM& problem, bool withRows) {
  const PROBLEM& core = model.problem;
  ROWREADER reader(model, columnsOf(core));
  std::vector<int> code;
  // The objective is -1, which is also what errorRow reports for it; without rows the loop ends
  // after it.
  for (int i = -1; i < (withRows ? core.rows() : 0); ++i) {
    code.clear();
    writer.append(i + 1, code, [](int j) { return j; });
    reader.readFrom(code.data(), writer.numbers(), writer.count());
    const int length = int(code.size());
    int error = i < 0 ? reader.addObjective(0, length) : reader.addRow(core.rowType[i], 0, length);
    if (error) {
      model.result.errorRow = i;
      return error;
    }
  }
  problem = reader.finish();
  if (withRows) {
    problem.sets = core.sets;
    problem.semicontinuous = core.semicontinuous;
    problem.rowProperty = core.rowProperty;
    problem.priority = core.priority;
  }
  return 0;
}

int buildEquivalent(MODEL& model, MODEL& equivalent, CHANCEROWS& chance) {
  constexpr int BEGIN = 17, END = 19;
  auto stopped = [&](int location) {
    if (!mustStop(model, location, true)) return 0;
    return model.stopCode == ERR_STOPPED ? int(ERR_EQSTOPPED) : model.stopCode;
  };
  if (int error = stopped(BEGIN)) return error;
  // The stop is asked for even if building failed, but an error from building takes precedence
  // over it.
  const int error = EQUIVALENTBUILDER(model, equivalent, chance).build(), late = stopped(END);
  return error ? error : late;
}

} // namespace persa
