#include "platform/persa/lists/origins.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>

namespace persa {

// Finds out how each column stands in the lists.
class ORIGINS::READER {
public:
  READER(const LISTS& lists, int columns) : places(columns), factors(columns), lists(lists) {
    for (int list = 0; list < int(lists.begin.size()); ++list) read(list);
  }

  // Numbers that stand beside a column in the same way everywhere; none if it stands somewhere else, too.
  struct DATA {
    bool isAlike = true;
    std::vector<int> numbers, signs; // their places in the lists; -1: the column lies on the other side of 0
    std::vector<double> form;        // of a factor: what is the same everywhere
    FACTOR power;
  };
  std::vector<DATA> places, factors; // by column

  // The middle of the data where that is far away, else 0.
  double middleOf(const DATA& data, double far) const {
    if (!data.isAlike || data.numbers.size() < 2) return 0;
    double least = INFINITE, greatest = -INFINITE;
    for (size_t i = 0; i < data.numbers.size(); ++i) {
      const double number = data.signs[i] * lists.number[data.numbers[i]];
      least = std::min(least, number);
      greatest = std::max(greatest, number);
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
      DATA &place = places[nodes[i].operand], &factor = factors[nodes[i].operand];
      place.isAlike = place.isAlike && isPlace(i, place);
      factor.isAlike = factor.isAlike && isFactor(i, factor);
    }
  }

  bool isPlace(int node, DATA& data) const {
    const int sum = parent[node];
    if (sum < 0 || (nodes[sum].opcode != SC_PLUS && nodes[sum].opcode != SC_MINUS)) return false;
    const LISTNODE& other = nodes[nodes[sum].arguments[nodes[sum].arguments[0] == node]];
    if (other.opcode != SC_PUSHNUM) return false;
    data.numbers.push_back(other.operand);
    data.signs.push_back(nodes[sum].opcode == SC_PLUS ? -1 : 1);
    return true;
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
    if (number < 0) return false;
    std::vector<double> form;
    for (int i = power.first; i <= node; ++i) {
      const LISTNODE& part = nodes[i];
      if (part.opcode == SC_PUSHVAR && part.operand == column) return false;
      form.push_back(part.opcode);
      form.push_back(i == number ? 0 : part.opcode == SC_PUSHNUM ? lists.number[part.operand] : part.operand);
    }
    if (data.numbers.empty()) {
      data.form = form;
      data.power = factorOf(column, node, number);
    }
    data.numbers.push_back(nodes[number].operand);
    data.signs.push_back(1);
    return form == data.form;
  }

  FACTOR factorOf(int column, int node, int data) const {
    FACTOR factor{column, {}, {}, 0};
    const int first = nodes[node].first;
    for (int i = first; i <= node; ++i) {
      LISTNODE part = nodes[i];
      for (int& argument : part.arguments) argument -= first;
      if (i == data) factor.data = int(factor.number.size());
      if (part.opcode == SC_PUSHNUM) {
        factor.number.push_back(lists.number[part.operand]);
        part.operand = int(factor.number.size()) - 1;
      }
      factor.power.push_back(std::move(part));
    }
    return factor;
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
  constexpr double FARPLACE = 100, FARPOWER = 10; // from 0, next to their spread
  if (!isTaken(SHORTCUT::ORIGINS) || whole.parameters || whole.kind() != NONLINEAR) return;
  LISTS lists = wholeLists(whole);
  PROBLEM columns = columnsOf(whole);
  READER reader(lists, whole.columns());
  std::vector<char> hasMoved(lists.number.size()); // one number may stand beside two columns
  auto move = [&](const READER::DATA& data, double middle) {
    if (std::ranges::any_of(data.numbers, [&](int number) { return hasMoved[number]; })) return false;
    for (size_t i = 0; i < data.numbers.size(); ++i) {
      lists.number[data.numbers[i]] -= data.signs[i] * middle;
      hasMoved[data.numbers[i]] = true;
    }
    return true;
  };
  for (int j = 0; j < whole.columns(); ++j) {
    double &low = columns.lower[j], &high = columns.upper[j];
    if (whole.isInteger(j) || low >= high) continue;
    if (const double middle = reader.middleOf(reader.places[j], FARPLACE);
        middle != 0 && move(reader.places[j], middle)) {
      places.push_back({j, middle});
      if (low > -INFINITE) low -= middle;
      if (high < INFINITE) high -= middle;
    }
    // An even number, or a base below 0 would turn the column's sign.
    FACTOR& factor = reader.factors[j].power;
    const double middle = 2 * std::round(reader.middleOf(reader.factors[j], FARPOWER) / 2);
    if (middle == 0 || !move(reader.factors[j], middle)) continue;
    low = low < 0 ? -INFINITE : 0; // where the data lie, other limits are different ones at each point
    high = high > 0 ? INFINITE : 0;
    factor.number[factor.data] = middle;
    factors.push_back(std::move(factor));
  }
  if (places.empty() && factors.empty()) return;
  problem = problemOf(model, std::move(columns), whole.rowType, lists);
  start = model.start;
  start.resize(start.empty() ? 0 : whole.columns(), NAN);
  if (start.empty()) return;
  for (const FACTOR& factor : factors)
    if (hasStart(model, factor.column)) start[factor.column] *= factor.at(start);
  for (const PLACE& place : places)
    if (hasStart(model, place.column)) start[place.column] -= place.middle;
}

double ORIGINS::FACTOR::at(const std::vector<double>& x) const {
  std::vector<double> values, arguments;
  for (const LISTNODE& node : power) {
    arguments.clear();
    for (int i : node.arguments) arguments.push_back(values[i]);
    values.push_back(node.opcode == SC_PUSHNUM ? number[node.operand]
                     : node.opcode == SC_PUSHVAR
                         ? x[node.operand]
                         : FUNCTIONBYSCALAR(node.opcode)->search(arguments.data(), int(arguments.size())));
  }
  return values.back();
}

void ORIGINS::restore(std::vector<double>& x, double&) {
  for (const PLACE& place : places) x[place.column] += place.middle;
  for (const FACTOR& factor : factors) x[factor.column] /= factor.at(x);
}

// Reduced costs are those of the new columns: but for the factors' units, a place costs the same.
void ORIGINS::restore(RESULT& result) {
  if (!result.x.empty()) restore(result.x, result.objective);
  if (result.reducedCost.empty()) return;
  for (const FACTOR& factor : factors) result.reducedCost[factor.column] *= factor.at(result.x);
}

} // namespace persa
