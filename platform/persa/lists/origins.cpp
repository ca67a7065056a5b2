#include "platform/persa/lists/origins.h"

#include "platform/numerics/distributions.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace persa {

// Finds out how each column stands in the lists.
class ORIGINS::READER {
public:
  READER(const LISTS& lists, int columns) : sums(columns), factors(columns), lists(lists) {
    for (int list = 0; list < int(lists.begin.size()); ++list) read(list);
  }

  // Numbers that stand beside a column in the same way everywhere.
  struct DATA {
    std::vector<int> numbers; // their places in the lists
    int sign = 1;             // of the numbers beside the column's own
    VALUE value;  // that they are multiplied by; of a factor: the power, with a number of the data
    int data = 0; // which of the value's numbers that is
  };
  struct ADDED {
    bool isRead = false;
    std::vector<DATA> data; // none: the column stands somewhere else, too
  };
  struct MULTIPLIED {
    bool isAlike = true;
    DATA data;
  };
  std::vector<ADDED> sums; // by column
  std::vector<MULTIPLIED> factors;

  // The middle of the data where that is far away, else 0.
  double middleOf(const DATA& data, double far) const {
    if (data.numbers.size() < 2) return 0;
    double least = INFINITE, greatest = -INFINITE;
    for (int place : data.numbers) {
      least = std::min(least, lists.number[place]);
      greatest = std::max(greatest, lists.number[place]);
    }
    const double middle = least + (greatest - least) / 2;
    return std::abs(middle) > far * (greatest - least) ? middle : 0;
  }

private:
  void read(int list) {
    nodes = readTree(lists, list);
    parent.assign(nodes.size(), -1);
    for (int i = 0; i < int(nodes.size()); ++i)
      for (int argument : nodes[i].arguments) parent[argument] = i;
    for (int i = 0; i < int(nodes.size()); ++i) {
      if (nodes[i].opcode != SC_PUSHVAR) continue;
      readSum(i, sums[nodes[i].operand]);
      MULTIPLIED& factor = factors[nodes[i].operand];
      factor.isAlike = factor.isAlike && isFactor(i, factor.data);
    }
  }

  bool isSum(int node) const {
    const int opcode = nodes[node].opcode;
    return opcode == SC_PLUS || opcode == SC_MINUS || opcode == SC_NEGATE;
  }
  int signOf(int sum, int argument) const {
    return nodes[sum].opcode == SC_NEGATE ||
                   (nodes[sum].opcode == SC_MINUS && nodes[sum].arguments[1] == argument)
               ? -1
               : 1;
  }

  // Keeps the data that stand in this sum, too, as they do in the others.
  void readSum(int node, ADDED& added) {
    if (added.isRead && added.data.empty()) return;
    std::vector<DATA> found = dataBeside(node);
    if (!std::exchange(added.isRead, true)) {
      added.data = std::move(found);
      return;
    }
    std::erase_if(added.data, [&](DATA& data) {
      auto isSame = [&](const DATA& one) { return one.sign == data.sign && one.value == data.value; };
      const auto same = std::ranges::find_if(found, isSame);
      if (same != found.end()) data.numbers.push_back(same->numbers[0]);
      return same == found.end();
    });
  }

  // The number that a distribution compares with the column, or -1.
  int comparedWith(int node) const {
    if (parent[node] < 0) return -1;
    const LISTNODE& call = nodes[parent[node]];
    const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(call.opcode);
    if (!function || !HASPLACE(function->distribution) || function->kind == DIST_INVERSE) return -1;
    const int place = call.arguments[0], scale = call.arguments[1], point = call.arguments[2];
    const int other = node == place ? point : place;
    const bool isCompared = node != scale && nodes[other].opcode == SC_PUSHNUM;
    return isCompared && !has(scale, nodes[node].operand) ? other : -1;
  }

  std::vector<DATA> dataBeside(int node) const {
    constexpr size_t MANY = 10; // terms of a sum
    const int column = nodes[node].operand;
    if (const int point = comparedWith(node); point >= 0) return {{{nodes[point].operand}, -1, {}}};
    int all = node, own = 1;
    size_t depth = 0;
    for (int sum = parent[node]; sum >= 0 && isSum(sum); sum = parent[sum]) {
      if (++depth > MANY) return {};
      own *= signOf(sum, all);
      all = sum;
    }
    std::vector<DATA> found;
    std::vector<std::pair<int, int>> open{{all, own}}; // terms, and their signs beside the column's
    for (size_t i = 0; i < open.size(); ++i) {
      const auto [term, sign] = open[i];
      if (open.size() > 2 * MANY) return {};
      if (isSum(term)) {
        for (int argument : nodes[term].arguments) open.push_back({argument, sign * signOf(term, argument)});
        continue;
      }
      if (term == node) continue;
      if (has(term, column)) return {};
      const auto& [opcode, operand, first, arguments] = nodes[term];
      DATA data;
      data.sign = sign;
      if (opcode == SC_PUSHNUM) {
        data.numbers = {operand};
      } else if (opcode == SC_MULTIPLY) {
        const int number = nodes[arguments[0]].opcode == SC_PUSHNUM ? 0 : 1, value = arguments[1 - number];
        if (nodes[arguments[number]].opcode != SC_PUSHNUM) continue;
        data.numbers = {nodes[arguments[number]].operand};
        data.value = valueOf(value);
      }
      if (!data.numbers.empty()) found.push_back(std::move(data));
    }
    return found;
  }

  bool has(int node, int column) const {
    return std::any_of(
        nodes.begin() + nodes[node].first, nodes.begin() + node + 1,
        [&](const LISTNODE& part) { return part.opcode == SC_PUSHVAR && part.operand == column; });
  }

  VALUE valueOf(int node) const {
    VALUE value;
    const int first = nodes[node].first;
    for (int i = first; i <= node; ++i) {
      LISTNODE part = nodes[i];
      part.first -= first;
      for (int& argument : part.arguments) argument -= first;
      if (part.opcode == SC_PUSHNUM) {
        value.number.push_back(lists.number[part.operand]);
        part.operand = int(value.number.size()) - 1;
      }
      value.nodes.push_back(std::move(part));
    }
    return value;
  }

  bool isFactor(int node, DATA& data) const {
    const int column = nodes[node].operand;
    for (int product = parent[node]; product >= 0; node = std::exchange(product, parent[product])) {
      const auto& [opcode, operand, first, arguments] = nodes[product];
      if (opcode == SC_MULTIPLY && isPower(arguments[arguments[0] == node], column, data)) return true;
      const bool isAbove = opcode == SC_DIVIDE && arguments[0] == node;
      if (opcode != SC_MULTIPLY && opcode != SC_NEGATE && !isAbove) return false;
    }
    return false;
  }

  // Whether the node is a power like the others beside the column, but for its data.
  bool isPower(int node, int column, DATA& data) const {
    const LISTNODE& power = nodes[node];
    if (power.opcode != SC_EXP && power.opcode != SC_POWER) return false;
    const int number = multiplierOf(power.arguments.back());
    if (number < 0 || has(node, column)) return false;
    VALUE value = valueOf(node);
    const int place = int(std::count_if(nodes.begin() + power.first, nodes.begin() + number,
                                        [](const LISTNODE& part) { return part.opcode == SC_PUSHNUM; }));
    value.number[place] = 0; // which differs
    if (data.numbers.empty()) {
      data.value = value;
      data.data = place;
    }
    data.numbers.push_back(nodes[number].operand);
    return value == data.value && place == data.data;
  }

  // The largest number that the node's value is a multiple of, or -1.
  int multiplierOf(int node) const {
    const LISTNODE& value = nodes[node];
    switch (value.opcode) {
    case SC_PUSHNUM: return node;
    case SC_NEGATE:
    case SC_DIVIDE: return multiplierOf(value.arguments[0]);
    case SC_MULTIPLY: {
      const int a = multiplierOf(value.arguments[0]), b = multiplierOf(value.arguments[1]);
      if (a < 0 || b < 0) return std::max(a, b);
      return sizeOf(a) > sizeOf(b) ? a : b;
    }
    }
    return -1;
  }
  double sizeOf(int number) const { return std::abs(lists.number[nodes[number].operand]); }

  const LISTS& lists;
  std::vector<LISTNODE> nodes; // of the current list
  std::vector<int> parent;     // by node
};

ORIGINS::ORIGINS(MODEL& model, const PROBLEM& whole) {
  constexpr double FARPLACE = 2, FARPOWER = 10; // from 0, next to their spread
  constexpr size_t MANY = 1'000'000;            // words of products, as a portfolio of 400 shares has
  if (!isTaken(SHORTCUT::ORIGINS) || whole.parameters || whole.kind() == LINEAR) return;
  if (whole.kind() == QUADRATIC && whole.lists.code.size() > MANY) return;
  LISTS lists = wholeLists(whole);
  PROBLEM columns = columnsOf(whole);
  READER reader(lists, whole.columns());
  std::vector<char> hasMoved(lists.number.size()); // one number may stand beside two columns
  // Columns that have taken in what depends on others, and these others.
  std::vector<char> isMoved(whole.columns()), isTied(whole.columns());
  auto move = [&](const READER::DATA& data, double middle) {
    if (std::ranges::any_of(data.numbers, [&](int number) { return hasMoved[number]; })) return false;
    for (int number : data.numbers) {
      lists.number[number] -= middle;
      hasMoved[number] = true;
    }
    return true;
  };
  auto eachColumn = [](const VALUE& value, auto body) {
    for (const LISTNODE& node : value.nodes)
      if (node.opcode == SC_PUSHVAR) body(node.operand);
  };
  for (int j = 0; j < whole.columns(); ++j) {
    double &low = columns.lower[j], &high = columns.upper[j];
    if (whole.isInteger(j) || low >= high) continue;
    for (READER::DATA& data : reader.sums[j].data) {
      const bool isNumber = data.value.nodes.empty();
      const double middle = reader.middleOf(data, isNumber ? FARPLACE : FARPOWER);
      bool isFree = isNumber || !isTied[j];
      eachColumn(data.value, [&](int other) { isFree &= !isMoved[other]; });
      if (middle == 0 || !isFree || !move(data, middle)) continue;
      eachColumn(data.value, [&](int other) { isTied[other] = true; });
      isMoved[j] |= !isNumber;
      const double shift = data.sign * middle;
      if (low > -INFINITE) low = isNumber ? low + shift : -INFINITE; // other limits are different ones
      if (high < INFINITE) high = isNumber ? high + shift : INFINITE;
      sums.push_back({j, shift, std::move(data.value)});
    }
    // An even number, or a base below 0 would turn the column's sign.
    READER::MULTIPLIED& factor = reader.factors[j];
    const double middle = factor.isAlike ? 2 * std::round(reader.middleOf(factor.data, FARPOWER) / 2) : 0;
    if (middle == 0 || isTied[j] || !move(factor.data, middle)) continue;
    isMoved[j] = true;
    low = low < 0 ? -INFINITE : 0; // where the data lie, other limits are different ones at each point
    high = high > 0 ? INFINITE : 0;
    factor.data.value.number[factor.data.data] = middle;
    factors.push_back({j, std::move(factor.data.value)});
  }
  if (sums.empty() && factors.empty()) return;
  // Others may depend on where a column really lies.
  std::ranges::stable_partition(sums, [](const SUM& sum) { return sum.value.nodes.empty(); });
  problem = problemOf(model, std::move(columns), whole.rowType, lists);
  start = model.start;
  start.resize(start.empty() ? 0 : whole.columns(), NAN);
  if (start.empty()) return;
  for (const FACTOR& factor : factors)
    if (hasStart(model, factor.column)) start[factor.column] *= factor.power.at(start);
  for (const SUM& sum : sums | std::views::reverse)
    if (hasStart(model, sum.column)) start[sum.column] += sum.middle * sum.value.at(start);
}

double ORIGINS::VALUE::at(const std::vector<double>& x) const {
  std::vector<double> values{1}, arguments; // of no nodes: 1
  for (const LISTNODE& node : nodes) {
    arguments.clear();
    for (int i : node.arguments) arguments.push_back(values[i + 1]);
    values.push_back(node.opcode == SC_PUSHNUM ? number[node.operand]
                     : node.opcode == SC_PUSHVAR
                         ? x[node.operand]
                         : FUNCTIONBYSCALAR(node.opcode)->search(arguments.data(), int(arguments.size())));
  }
  return values.back();
}

void ORIGINS::restore(std::vector<double>& x, double&) {
  for (const SUM& sum : sums) x[sum.column] -= sum.middle * sum.value.at(x);
  for (const FACTOR& factor : factors) x[factor.column] /= factor.power.at(x);
}

// Reduced costs are those of the new columns: but for the factors' units, a place costs the same.
void ORIGINS::restore(RESULT& result) {
  if (!result.x.empty()) restore(result.x, result.objective);
  if (result.reducedCost.empty()) return;
  for (const FACTOR& factor : factors) result.reducedCost[factor.column] *= factor.power.at(result.x);
}

} // namespace persa
