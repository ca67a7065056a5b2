// Chance constraints, written with binary columns.
//
// A row that may fail gets a multiple of its set's helper added. It must cover the worst that the row can do;
// but with more than that the search is slow, and a helper next to 0 hides a row that fails. Where the rows
// of all scenarios differ in their constant alone, at least one of the hardest ones must hold, and the others
// need no more than the distance to it (Luedtke, Ahmed and Nemhauser 2010). Elsewhere the rows that always
// hold tell how far the row can go.
#include "platform/persa/stochastic/reach.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <numeric>
#include <optional>
#include <utility>

namespace persa {

namespace {

class CHANCEWRITER {
public:
  CHANCEWRITER(MODEL& model, OUTCOMEWRITER& writer, CHANCEROWS& plan)
      : model(model), data(model.stochastic), scenarios(data.tree.scenarios()),
        probability(data.tree.level.back().probability), bigM(model.parameters[PAR_STOCBIGM]),
        gap(10 * model.parameters[PAR_INTTOL]), writer(writer), plan(plan), cases(data.chanceSets.size()) {}

  [[nodiscard]] int write() {
    for (size_t set = 0; set < data.chanceSets.size(); ++set)
      for (int row : data.chanceSets[set].row) members.push_back({row, int(set)});
    std::sort(members.begin(), members.end());
    if (int error = readRows()) return error;
    plan.helpers = int(data.chanceSets.size()) * scenarios;
    for (size_t m = 0; m < members.size() && !model.stopCode; ++m) writeMember(int(m));
    if (model.stopCode) return model.stopCode == ERR_STOPPED ? int(ERR_EQSTOPPED) : model.stopCode;
    for (size_t set = 0; set < data.chanceSets.size(); ++set) writeSet(int(set));
    writeFailing();
    return 0;
  }

private:
  struct MEMBER {
    int row, set;
    auto operator<=>(const MEMBER&) const = default;
  };

  struct CASES {
    bool isKnown = false;
    std::list<REACH> reach;
    std::vector<double> probability;
  };

  // Adds a row over the model's columns, with the outcomes of the moment.
  [[nodiscard]] int read(ROWREADER& reader, int row, char type) {
    std::vector<int> code;
    writer.append(row + 1, code, [](int j) { return j; });
    reader.readFrom(code.data(), writer.numbers(), writer.count());
    const int error = reader.addRow(type, 0, int(code.size()));
    if (error) model.result.errorRow = row;
    return error;
  }
  [[nodiscard]] int readCertain(ROWREADER& reader) {
    const PROBLEM& core = model.problem;
    for (int i = 0; i < core.rows(); ++i)
      if (data.rows.level[i] == 0)
        if (int error = read(reader, i, core.rowType[i])) return error;
    return 0;
  }

  // The rows of the members in all scenarios, then those that always hold.
  [[nodiscard]] int readRows() {
    ROWREADER always(model, columnsOf(model.problem)), all(model, columnsOf(model.problem));
    if (int error = readCertain(always)) return error;
    for (int s = 0; s < scenarios; ++s) {
      data.tree.readOutcomes(data.tree.path(s), writer.outcomes());
      for (auto [row, set] : members) {
        const char type = model.problem.rowType[row];
        plan.copies.push_back({row, s, type});
        if (int error = read(all, row, type)) return error;
      }
    }
    if (int error = readCertain(all)) return error;
    rows = all.finish();
    reach.emplace(model, always.finish());
    return 0;
  }
  int copyOf(int member, int scenario) const { return scenario * int(members.size()) + member; }

  // How far a member's value can be from 0, above (side 1) or below (side -1), in one scenario.
  double worst(int member, int scenario, int side) {
    if (model.stopCode || mustStop(model, 0)) return bigM;
    double most = mostIn(*reach, member, scenario, side);
    if (most >= INFINITE && rows.rowKind[copyOf(member, scenario)] == LINEAR && limitObjective())
      most = mostIn(*reach, member, scenario, side);
    most = std::min(most, mostInCases(member, scenario, side));
    if (most >= INFINITE) {
      plan.isGuessed = true;
      return bigM;
    }
    return most > 0 ? most * (1 + 1e-6) + 1e-6 : 0;
  }

  // The most that side * a member's value can be within a reach; INFINITE where there is no end.
  double mostIn(REACH& within, int member, int scenario, int side) {
    const int row = copyOf(member, scenario);
    if (rows.rowKind[row] == LINEAR) {
      const double least = within.least(rows.byRow, row, -side);
      return least <= -INFINITE ? INFINITE : -least - side * rows.rhs[row];
    }
    data.tree.readOutcomes(data.tree.path(scenario), writer.outcomes());
    ROWREADER reader(model, within.columns());
    reader.problem.sense = -side;
    std::vector<int> code;
    writer.append(members[member].row + 1, code, [](int j) { return j; });
    reader.readFrom(code.data(), writer.numbers(), writer.count());
    return reader.addObjective(0, int(code.size())) ? INFINITE : -within.least(reader.finish());
  }

  // Of scenarios that are more probable together than the set may fail, it holds in one; of others it fails
  // in one. So the most may be what it is in the worst of those where it is least.
  double mostInCases(int member, int scenario, int side) {
    const int set = members[member].set;
    findCases(set);
    std::vector<std::pair<double, double>> most; // and the probability
    auto share = cases[set].probability.begin();
    for (REACH& one : cases[set].reach) most.push_back({mostIn(one, member, scenario, side), *share++});
    std::sort(most.begin(), most.end());
    double together = 0;
    for (auto [value, part] : most)
      if ((together += part) > enough(set)) return value;
    return INFINITE;
  }
  double enough(int set) const {
    const CHANCESET& whole = data.chanceSets[set];
    return (whole.sense == 'L' ? whole.probability : 1 - whole.probability) + TINY;
  }

  // The points of each scenario where the set holds, or fails if that is wanted; the most probable ones, or
  // none, where all would take too long.
  void findCases(int set) {
    constexpr double MOSTWORK = 5e6; // some seconds
    if (std::exchange(cases[set].isKnown, true)) return;
    const CHANCESET& whole = data.chanceSets[set];
    const char type = model.problem.rowType[whole.row[0]];
    const bool holds = whole.sense != 'L';
    if (!holds && (whole.row.size() > 1 || type == 'E' || type == 'N')) return;
    std::vector<int> order(scenarios);
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return probability[a] > probability[b]; });
    const double size = 10 + model.problem.rows() + model.problem.columns();
    auto isTooMuch = [&] { return double(order.size()) * scenarios * size > MOSTWORK; };
    if (isTooMuch()) {
      double together = 0;
      size_t count = 0;
      while (count < order.size() && together <= enough(set)) together += probability[order[count++]];
      order.resize(count);
      if (isTooMuch()) return;
    }
    for (int s : order) {
      ROWREADER one(model, columnsOf(model.problem));
      (void)readCertain(one); // all of them have been read before
      data.tree.readOutcomes(data.tree.path(s), writer.outcomes());
      for (int row : whole.row) {
        const char own = model.problem.rowType[row];
        (void)read(one, row, holds ? own : own == 'L' ? 'G' : 'L');
      }
      cases[set].reach.emplace_back(model, one.finish());
      cases[set].probability.push_back(probability[s]);
    }
  }

  // A point at which every row holds in all scenarios is a solution. What is worse need not be looked at.
  // True when that is news.
  bool limitObjective() {
    if (std::exchange(isLimited, true)) return false;
    const PROBLEM& core = model.problem;
    double weights = 0;
    for (const CHANCESET& set : data.chanceSets) {
      if (set.sense != 'G') return false;
      weights += std::abs(set.weight);
    }
    const size_t random = std::count(data.rows.level.begin(), data.rows.level.end(), 1);
    if (rows.kind() != LINEAR || core.objectiveKind != LINEAR || isRandom(core.lists, 0) ||
        core.sets.count() || !core.semicontinuous.empty() || random > members.size())
      return false;
    rows.cost = core.cost;
    RESULT safe;
    if (rows.hasIntegers())
      (void)solveLinearInteger(model, rows, safe);
    else
      (void)solveLinear(model, rows, 0, safe);
    if (!safe.hasPoint) return false;
    reach->limit(core.cost, core.sense,
                 core.sense * safe.objective + weights + 1e-6 * (1 + std::abs(safe.objective)));
    return true;
  }

  bool differInConstant(int member) const {
    const MATRIX& matrix = rows.byRow;
    auto isEqual = [&](const auto& list, int a, int b) {
      return std::equal(list.begin() + matrix.begin[a], list.begin() + matrix.begin[a + 1],
                        list.begin() + matrix.begin[b], list.begin() + matrix.begin[b + 1]);
    };
    const int first = copyOf(member, 0);
    for (int s = 0; s < scenarios; ++s) {
      const int row = copyOf(member, s);
      if (rows.rowKind[row] != LINEAR || !isEqual(matrix.index, row, first) ||
          !isEqual(matrix.value, row, first))
        return false;
    }
    return true;
  }

  // What a member's helper has to make up for on one side, in each scenario.
  std::vector<double> allowances(int member, int side) {
    const CHANCESET& set = data.chanceSets[members[member].set];
    std::vector<double> needed(scenarios);
    auto limit = [&](int s) { return side * rows.rhs[copyOf(member, s)]; };
    if (set.sense != 'L' && set.probability > 0 && differInConstant(member)) {
      std::vector<int> order(scenarios);
      std::iota(order.begin(), order.end(), 0);
      std::sort(order.begin(), order.end(), [&](int a, int b) { return limit(a) < limit(b); });
      double failing = 0, certain = limit(order.back());
      for (int s : order)
        if ((failing += probability[s]) > 1 - set.probability + TINY) {
          certain = limit(s);
          break;
        }
      for (int s = 0; s < scenarios; ++s) needed[s] = std::max(0.0, certain - limit(s));
    } else {
      for (int s = 0; s < scenarios; ++s) needed[s] = worst(member, s, side);
    }
    return needed;
  }

  // Whether helpers must be 0 where the rows hold: where it pays to call them failed.
  bool mustFail(const CHANCESET& set) const {
    return set.sense != 'G' || model.problem.sense * set.weight > 0;
  }

  void writeMember(int member) {
    const auto [row, set] = members[member];
    const char type = model.problem.rowType[row];
    std::vector<int> sides;
    if (type == 'L' || type == 'E') sides.push_back(1);
    if (type == 'G' || type == 'E') sides.push_back(-1);
    for (int side : sides) {
      const std::vector<double> needed = allowances(member, side);
      for (int s = 0; s < scenarios; ++s) {
        CHANCEROWS::COPY& copy = plan.copies[copyOf(member, s)];
        if (side == sides[0])
          allow(copy, set, side, needed[s]);
        else if (copy.type != 'E' || needed[s] > 0)
          addHalf(copy, set, needed[s]);
        if (mustFail(data.chanceSets[set])) addFailing(member, s, side, sides.size() == 1);
      }
    }
  }

  void allow(CHANCEROWS::COPY& copy, int set, int side, double needed) {
    if (needed == 0) return;
    copy.type = side > 0 ? 'L' : 'G';
    copy.helper = set * scenarios + copy.scenario;
    copy.coefficient = -side * needed;
    plan.largest = std::max(plan.largest, needed);
  }

  // An equation whose halves may fail by different amounts is two rows.
  void addHalf(CHANCEROWS::COPY& copy, int set, double needed) {
    CHANCEROWS::COPY half{copy.row, copy.scenario, 'G'};
    allow(half, set, -1, needed);
    copy.type = 'L';
    if (copy.helper < 0) copy.helper = half.helper; // who asks for failures looks there
    plan.others.push_back(half);
  }

  // A row by which a member really fails on one side where a helper says so: the set's, if nothing else can.
  void addFailing(int member, int s, int side, bool hasOneSide) {
    const auto [row, set] = members[member];
    const bool isAlone = hasOneSide && data.chanceSets[set].row.size() == 1;
    const int helper = isAlone ? set * scenarios + s : plan.helpers++;
    if (!isAlone) failing.push_back({set * scenarios + s, helper});
    if (mostIn(*reach, member, s, -side) < -2 * gap) return; // it does in any case
    const double most = worst(member, s, -side);
    const double room = most + std::max(gap, 1e-11 * most); // more than a helper next to 0 hides
    plan.others.push_back({row, s, side > 0 ? 'G' : 'L', helper, -side * room, side * most});
    plan.largest = std::max(plan.largest, room);
  }

  // How probable it must be that a set holds, and what that is worth.
  void writeSet(int set) {
    const CHANCESET& whole = data.chanceSets[set];
    const int first = set * scenarios;
    if (whole.weight != 0) {
      plan.objective.constant += whole.weight;
      for (int s = 0; s < scenarios; ++s)
        plan.objective.terms.push_back({first + s, -whole.weight * probability[s]});
    }
    // Scenarios as probable as each other are counted, which is exact.
    const bool isEven = std::all_of(probability.begin(), probability.end(),
                                    [&](double one) { return std::abs(one * scenarios - 1) < TINY; });
    const double share = 1 - whole.probability, count = share * scenarios;
    auto limit = [&](char type, double constant) {
      CHANCEROWS::SUM sum{type, -constant, {}};
      for (int s = 0; s < scenarios; ++s) sum.terms.push_back({first + s, isEven ? 1 : probability[s]});
      plan.sums.push_back(std::move(sum));
    };
    if (whole.sense != 'L') limit('L', isEven ? std::floor(count + COUNTED) : share + TINY);
    if (whole.sense != 'G') limit('G', isEven ? std::ceil(count - COUNTED) : share - TINY);
  }

  // A set fails where one of its rows does.
  void writeFailing() {
    std::sort(failing.begin(), failing.end());
    for (size_t k = 0; k < failing.size();) {
      CHANCEROWS::SUM sum{'L', 0, {{failing[k].first, 1}}};
      for (const int set = failing[k].first; k < failing.size() && failing[k].first == set; ++k)
        sum.terms.push_back({failing[k].second, -1});
      plan.sums.push_back(std::move(sum));
    }
  }

  static constexpr double TINY = 1e-9, COUNTED = 1e-6;
  MODEL& model;
  const STOCHASTIC& data;
  const int scenarios;
  const std::vector<double>& probability;
  const double bigM;
  const double gap; // what counts as failing where that is wanted
  OUTCOMEWRITER& writer;
  CHANCEROWS& plan;
  std::vector<MEMBER> members;
  std::optional<REACH> reach; // of the rows that always hold
  std::vector<CASES> cases;   // of each set
  bool isLimited = false;
  PROBLEM rows;                             // the members, scenario by scenario, then those that always hold
  std::vector<std::pair<int, int>> failing; // a set's helper, and that of one of its rows
};

} // namespace

int makeChanceRows(MODEL& model, OUTCOMEWRITER& writer, CHANCEROWS& chance) {
  return model.stochastic.chanceSets.empty() ? 0 : CHANCEWRITER(model, writer, chance).write();
}

} // namespace persa
