/*
 * Rewrites a list so that each value on the way has a size near one, and the result differs from
 * the list's value by a known factor. One pass over the nodes, arguments first, finds the value
 * and the size of each at the point. A second pass from the root back hands each node the factor
 * it must come out with, and the last one writes the code with the multiplications this needs.
 */
#include "platform/persa/lists/scaled_lists.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

#include <algorithm>
#include <cmath>

namespace persa {

// Rounds the exponent, not the size: 6 has the logarithm 2.58 and gives 8, while 5 has 2.32 and
// gives 4.
double unitOf(double size) {
  return size > 0 ? std::exp2(std::round(std::log2(size))) : 1;
}

double SCALEDLISTS::sizeOf(int list) {
  nodes = readTree(lists, list);
  value.clear();
  size.clear();
  for (const LISTNODE& node : nodes) {
    const double found = sizeOfNode(node);
    // A quotient by something of size 0 is not finite, and would spoil every size above it.
    size.push_back(std::isfinite(found) ? found : 1);
  }
  return size.back();
}

double SCALEDLISTS::add(double most) {
  // The next list is the one after those already closed in the result, so lists can only be added
  // in their order.
  const double size = sizeOf(int(result.begin.size()));
  // Without columns, what rounding has left of a row that held would be much in units of its own.
  const bool isConstant =
      std::ranges::none_of(nodes, [](const LISTNODE& node) { return node.opcode == SC_PUSHVAR; });
  const double own = isConstant ? 1 : std::min(most, unitOf(size));
  factor.assign(nodes.size(), 1);
  factor.back() = 1 / own;
  std::vector<double> after(nodes.size());
  // Backwards, as a node's own factor must be settled before it sets those of its arguments.
  for (size_t i = nodes.size(); i-- > 0;) after[i] = scaleArguments(nodes[i], factor[i]);

  for (size_t i = 0; i < nodes.size(); ++i) {
    const auto& [opcode, operand, first, arguments] = nodes[i];
    if (opcode == SC_PUSHNUM) {
      // A constant takes its factor into the number itself and needs no multiplication.
      pushNumber(result, lists.number[operand] * after[i]);
      continue;
    }
    result.code.push_back(opcode);
    if (HASOPERAND(opcode)) result.code.push_back(operand);
    if (after[i] != 1) multiply(after[i]);
  }
  closeList(result);
  return own;
}

void SCALEDLISTS::multiply(double factor) {
  pushNumber(result, factor);
  result.code.push_back(SC_MULTIPLY);
}

// How large the node's value is, or its terms, where these cancel out.
double SCALEDLISTS::sizeOfNode(const LISTNODE& node) {
  std::vector<double> given;
  for (int i : node.arguments) given.push_back(value[i]);
  auto sizeAt = [&](int i) { return size[node.arguments[i]]; };
  const NUMERICFUNCTION* function = node.opcode == SC_USER ? nullptr : FUNCTIONBYSCALAR(node.opcode);
  value.push_back(node.opcode == SC_PUSHNUM   ? lists.number[node.operand]
                  : node.opcode == SC_PUSHVAR ? point[node.operand]
                  : function                  ? function->search(given.data(), int(given.size()))
                                              : NAN);
  switch (node.opcode) {
  case SC_PUSHVAR: return unit[node.operand];
  case SC_PLUS:
  // With x and y both of size 1000, x - y counts as 2000 even where its value is 0.
  case SC_MINUS: return sizeAt(0) + sizeAt(1);
  case SC_NEGATE:
  case SC_ABS: return sizeAt(0);
  case SC_MULTIPLY: return sizeAt(0) * sizeAt(1);
  case SC_DIVIDE: return sizeAt(0) / sizeAt(1);
  case SC_SQR: return sizeAt(0) * sizeAt(0);
  case SC_POWER: return std::pow(sizeAt(0), given[1]);
  }
  return std::abs(value.back());
}

// Says what the arguments are multiplied by so that the node's value, times what this answers, comes out as
// wanted.
double SCALEDLISTS::scaleArguments(const LISTNODE& node, double wanted) {
  // Brings an argument to its own unit and answers what the node must be multiplied by to make up
  // for it.
  auto own = [&](int i) {
    const int argument = node.arguments[i];
    const double unit = unitOf(size[argument]);
    factor[argument] = 1 / unit;
    return unit;
  };
  switch (node.opcode) {
  case SC_PUSHVAR: return unit[node.operand] * wanted;
  case SC_IF:
    // The condition keeps the factor 1, so its test is not changed.
    for (int i : {1, 2}) factor[node.arguments[i]] = wanted;
    return 1;
  case SC_PLUS:
  case SC_MINUS:
  case SC_NEGATE:
  case SC_ABS:
  case SC_MAX:
  case SC_MIN:
    for (int i : node.arguments) factor[i] = wanted;
    return 1;
  // With sizes 8 and 0.25 and 1/2 wanted, the arguments are multiplied by 1/8 and 4, which gives
  // 1/2 already, and 1 is left to multiply by.
  case SC_MULTIPLY: return wanted * own(0) * own(1);
  case SC_DIVIDE: return wanted * own(0) / own(1);
  case SC_SQR: return wanted * std::pow(own(0), 2);
  case SC_POWER: {
    const double exponent = value[node.arguments[1]];
    const bool isNumber = nodes[node.arguments[1]].opcode == SC_PUSHNUM;
    // A high power of a unit may leave what numbers can hold.
    if (isNumber && std::isnormal(std::pow(unitOf(size[node.arguments[0]]), exponent)))
      return wanted * std::pow(own(0), exponent);
  }
  }
  // Arguments not scaled above keep the factor 1 from add, so other functions see their true
  // values and only the outcome is multiplied.
  return wanted;
}

} // namespace persa
