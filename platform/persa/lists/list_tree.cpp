/*
 * Reads a list of instruction words as a vector of nodes and draws conclusions from it. A node
 * stands behind its arguments, so rangesOf needs only one pass forward, and entry i of its result
 * belongs to node i. directionOf needs those ranges for the same nodes, to see which factors and
 * divisors are constant. Where a range can't be told, a default interval stands in, so the two
 * vectors stay equally long.
 */
#include "platform/persa/lists/list_tree.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

#include <algorithm>

namespace persa {

template <class CONDITION>
static bool hasAnyThat(const LISTS& lists, int list, CONDITION condition) {
  // Steps over operands, since an operand may have the same value as an opcode that is looked for.
  const int* word = lists.code.data() + lists.begin[list];
  for (const int* end = word + lists.length[list]; word < end; word += HASOPERAND(*word) ? 2 : 1)
    if (condition(*word)) return true;
  return false;
}

bool hasAny(const LISTS& lists, int list, std::initializer_list<int> opcodes) {
  return hasAnyThat(lists, list,
                    [&](int opcode) { return std::ranges::find(opcodes, opcode) != opcodes.end(); });
}

bool hasAny(const LISTS& lists, std::initializer_list<int> opcodes) {
  for (int list = 0; list < int(lists.begin.size()); ++list)
    if (hasAny(lists, list, opcodes)) return true;
  return false;
}

bool hasAny(const LISTS& lists, int list, unsigned traits) {
  return hasAnyThat(lists, list, [&](int opcode) { return HASTRAIT(opcode, traits); });
}

// Runs the list on a stack that holds places of nodes instead of values. For x 2 * 3 + the nodes
// are x, 2, *, 3, +: the product has arguments 0 and 1, the sum has arguments 2 and 3, and both
// have `first` 0.
std::vector<LISTNODE> readTree(const LISTS& lists, int list) {
  std::vector<LISTNODE> nodes;
  std::vector<int> stack;
  const int* word = lists.code.data() + lists.begin[list];
  const int* end = word + lists.length[list];
  while (word < end) {
    LISTNODE node{*word++, 0, int(nodes.size()), {}};
    if (HASOPERAND(node.opcode)) node.operand = *word++;
    // A mark yields no value. It gets no node, so a node's place is not its place among the words.
    if (node.opcode == SC_MARK) continue;
    if (node.opcode != SC_PUSHNUM && node.opcode != SC_PUSHVAR && node.opcode != SC_PUSHRNDV) {
      // A function with an operand has its number of arguments there, any other has it in the
      // function table.
      const int count = HASOPERAND(node.opcode) ? node.operand : FUNCTIONBYSCALAR(node.opcode)->arguments;
      node.arguments.assign(stack.end() - count, stack.end());
      stack.resize(stack.size() - count);
      if (count) node.first = nodes[node.arguments[0]].first;
    }
    stack.push_back(int(nodes.size()));
    nodes.push_back(std::move(node));
  }
  return nodes;
}

namespace {

// Functions that never fall, from their least argument on.
constexpr struct {
  int opcode;
  double (*value)(double);
  double least;
} RISING[] = {{SC_EXP, std::exp, -ENDLESS},  {SC_SQRT, std::sqrt, 0},        {SC_LN, std::log, 0},
              {SC_LOG10, std::log10, 0},     {SC_TANH, std::tanh, -ENDLESS}, {SC_ATAN, std::atan, -ENDLESS},
              {SC_SINH, std::sinh, -ENDLESS}};

// The range of the absolute value: [-3, 2] gives [0, 3], and [-5, -2] gives [2, 5].
INTERVAL sizeOf(INTERVAL a) {
  return {std::max({0.0, a.low, -a.high}), std::max(-a.low, a.high)};
}

INTERVAL powerOf(INTERVAL base, double exponent) {
  const bool isWhole = exponent == std::round(exponent), isEven = std::fmod(exponent, 2) == 0;
  // Without this the ends would mislead: [-3, 2] squared would give [4, 9], but 0 is reached. As
  // [0, 3] it gives [0, 9].
  if (isEven) base = sizeOf(base);
  if (!isWhole) base.low = std::max(base.low, 0.0); // it has no value elsewhere
  // An odd negative power jumps at 0, so its ends may not enclose the values between them.
  if (base.low < 0 && exponent < 0) return {};
  const double first = std::pow(base.low, exponent), last = std::pow(base.high, exponent);
  // A negative exponent swaps the ends: [2, 4] to the power -1 gives 0.5 and 0.25.
  return {std::min(first, last), std::max(first, last)};
}

} // namespace

std::vector<INTERVAL> rangesOf(const std::vector<LISTNODE>& nodes, const std::vector<double>& number,
                               const LARGELIST<double>& lower, const LARGELIST<double>& upper) {
  std::vector<INTERVAL> ranges;
  auto rangeOf = [&](const LISTNODE& node) -> INTERVAL {
    auto argument = [&](int i) { return ranges[node.arguments[i]]; };
    for (const auto& [opcode, value, least] : RISING)
      if (node.opcode == opcode) return {value(std::max(argument(0).low, least)), value(argument(0).high)};
    switch (node.opcode) {
    case SC_PUSHNUM: return number[node.operand];
    case SC_PUSHVAR: {
      const double low = lower[node.operand], high = upper[node.operand];
      // Bounds from INFINITE on mean that there is none, and must not be reckoned with as numbers.
      return {low <= -INFINITE ? -ENDLESS : low, high >= INFINITE ? ENDLESS : high};
    }
    case SC_PLUS: return argument(0) + argument(1);
    case SC_MINUS: return {argument(0).low - argument(1).high, argument(0).high - argument(1).low};
    case SC_NEGATE: return {-argument(0).high, -argument(0).low};
    case SC_MULTIPLY: return argument(0) * argument(1);
    case SC_DIVIDE: return argument(0) / argument(1);
    case SC_ABS: return sizeOf(argument(0));
    case SC_SQR: return powerOf(argument(0), 2);
    case SC_POWER:
      // Only a constant exponent is followed. Otherwise all that is known is that a base not below
      // 0 gives no negative power.
      if (argument(1).low == argument(1).high) return powerOf(argument(0), argument(1).low);
      return {argument(0).low >= 0 ? 0 : -ENDLESS, ENDLESS};
    case SC_SIN:
    case SC_COS: return {-1, 1};
    case SC_MAX:
    case SC_MIN: {
      INTERVAL all = argument(0);
      for (int i : node.arguments) {
        const INTERVAL one = ranges[i];
        // Both ends are compared separately: the greatest of [1, 4] and [2, 3] lies in [2, 4].
        all = node.opcode == SC_MAX ? INTERVAL{std::max(all.low, one.low), std::max(all.high, one.high)}
                                    : INTERVAL{std::min(all.low, one.low), std::min(all.high, one.high)};
      }
      return all;
    }
    }
    return {};
  };
  for (const LISTNODE& node : nodes) {
    const INTERVAL range = rangeOf(node);
    // The logarithm of a range wholly below 0 is one way to get here with NaN, which would spoil
    // later comparisons.
    ranges.push_back(std::isnan(range.low) || std::isnan(range.high) ? INTERVAL{} : range);
  }
  return ranges;
}

int directionOf(const std::vector<INTERVAL>& ranges, const LISTNODE& node, int argument) {
  auto signOf = [&](int other) { // of a constant
    const auto [low, high] = ranges[node.arguments[other]];
    // A factor that varies counts as 0, even if its range lies on one side of 0.
    return low == high ? (low > 0) - (low < 0) : 0;
  };
  switch (node.opcode) {
  case SC_PLUS:
  case SC_EXP:
  case SC_LN:
  case SC_LOG10:
  case SC_SQRT:
  case SC_MAX:
  case SC_MIN: return 1;
  case SC_MINUS: return argument == 0 ? 1 : -1;
  case SC_NEGATE: return -1;
  // The other factor decides: x * -3 moves against x, and x * 0 gives 0.
  case SC_MULTIPLY: return signOf(1 - argument);
  case SC_DIVIDE: return argument == 0 ? signOf(1) : 0;
  case SC_IF: return argument == 0 ? 0 : 1;
  }
  return 0;
}

} // namespace persa
