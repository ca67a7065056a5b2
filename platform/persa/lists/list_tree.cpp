#include "platform/persa/lists/list_tree.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

namespace persa {

std::vector<LISTNODE> readTree(const LISTS& lists, int list) {
  std::vector<LISTNODE> nodes;
  std::vector<int> stack;
  const int* word = lists.code.data() + lists.begin[list];
  const int* end = word + lists.length[list];
  while (word < end) {
    LISTNODE node{*word++, 0, int(nodes.size()), {}};
    if (HASOPERAND(node.opcode)) node.operand = *word++;
    if (node.opcode == SC_MARK) continue;
    if (node.opcode != SC_PUSHNUM && node.opcode != SC_PUSHVAR) {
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

std::vector<INTERVAL> rangesOf(const std::vector<LISTNODE>& nodes, const std::vector<double>& number,
                               const LARGELIST<double>& lower, const LARGELIST<double>& upper) {
  std::vector<INTERVAL> ranges;
  auto rangeOf = [&](const LISTNODE& node) -> INTERVAL {
    auto argument = [&](int i) { return ranges[node.arguments[i]]; };
    auto size = [](INTERVAL a) {
      const double most = std::max(-a.low, a.high);
      return INTERVAL{std::max({0.0, a.low, -a.high}), most};
    };
    switch (node.opcode) {
    case SC_PUSHNUM: return {number[node.operand], number[node.operand]};
    case SC_PUSHVAR: {
      const double low = lower[node.operand], high = upper[node.operand];
      return {low <= -INFINITE ? -ENDLESS : low, high >= INFINITE ? ENDLESS : high};
    }
    case SC_PLUS: return {argument(0).low + argument(1).low, argument(0).high + argument(1).high};
    case SC_MINUS: return {argument(0).low - argument(1).high, argument(0).high - argument(1).low};
    case SC_NEGATE: return {-argument(0).high, -argument(0).low};
    case SC_MULTIPLY: return argument(0) * argument(1);
    case SC_DIVIDE: return argument(0) / argument(1);
    case SC_ABS: return size(argument(0));
    case SC_SQR: return size(argument(0)) * size(argument(0));
    case SC_POWER: {
      const INTERVAL exponent = argument(1);
      const bool isEven = exponent.low == exponent.high && std::fmod(exponent.low, 2) == 0;
      return {isEven || argument(0).low >= 0 ? 0 : -ENDLESS, ENDLESS};
    }
    case SC_EXP:
    case SC_SQRT: return {0, ENDLESS};
    case SC_SIN:
    case SC_COS: return {-1, 1};
    case SC_MAX:
    case SC_MIN: {
      INTERVAL all = argument(0);
      for (int i : node.arguments) {
        const INTERVAL one = ranges[i];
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
    ranges.push_back(std::isnan(range.low) || std::isnan(range.high) ? INTERVAL{} : range);
  }
  return ranges;
}

} // namespace persa
