/*
 * Turns IF choices in a nonlinear problem's lists into MIN or MAX where the arithmetic shows them
 * equal. The lists are copied, and each is read as a tree with a range for every node. The
 * compared and the chosen values of an IF are then expanded into weighted sums. If one sum is a
 * multiple of the other, the condition is dropped and the two values stay. A new problem is built
 * only if some list changed.
 */
#include "platform/persa/lists/choices.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace persa {

namespace {

class EXTREMES {
public:
  explicit EXTREMES(const PROBLEM& problem) : problem(problem), old(wholeLists(problem)) {
    // Operands of SC_PUSHNUM are places in this table, so it is taken over whole.
    written.number = old.number;
    for (int list = 0; list < int(old.begin.size()); ++list) write(list);
  }

  LISTS written;
  bool hasChanged = false;

private:
  struct COEFFICIENT {
    double value = 0, size = 0; // of all that was added up
    // Relative to the size, so that 0.1 + 0.2 - 0.3, which leaves about 6e-17 of a size of 0.6,
    // can count as cancelled.
    bool isNothing() const { return std::abs(value) <= ROUNDINGERROR * size; }
  };
  // By the code of what is multiplied; that of a constant is empty.
  using SUM = std::map<std::vector<double>, COEFFICIENT>;

  void write(int list) {
    nodes = readTree(old, list);
    ranges = rangesOf(nodes, old.number, problem.lower, problem.upper);
    // Kept apart from the nodes: an outer choice is still compared by the original tree after an
    // inner one has changed.
    std::vector<int> opcode(nodes.size());
    std::vector<char> isLeftOut(nodes.size());
    for (size_t i = 0; i < nodes.size(); ++i) {
      opcode[i] = nodes[i].opcode == SC_IF ? extremeOf(nodes[i]) : nodes[i].opcode;
      if (opcode[i] == nodes[i].opcode) continue;
      hasChanged = true;
      const int condition = nodes[i].arguments[0];
      // A subtree's nodes lie together and end with its root, so this drops the whole condition,
      // with any choice inside it.
      std::fill(isLeftOut.begin() + nodes[condition].first, isLeftOut.begin() + condition + 1, true);
    }
    for (size_t i = 0; i < nodes.size(); ++i) {
      if (isLeftOut[i]) continue;
      written.code.push_back(opcode[i]);
      if (HASOPERAND(opcode[i])) written.code.push_back(opcode[i] == nodes[i].opcode ? nodes[i].operand : 2);
    }
    closeList(written);
  }

  // The function that a choice stands for: where the values differ by a multiple of what is compared, the
  // sign of one difference tells that of the other.
  int extremeOf(const LISTNODE& choice) const {
    const LISTNODE& condition = nodes[choice.arguments[0]];
    const bool isLess = condition.opcode == SC_LTHAN || condition.opcode == SC_LTOREQ;
    if (!isLess && condition.opcode != SC_GTHAN && condition.opcode != SC_GTOREQ) return SC_IF;
    const SUM compared = difference(condition.arguments[0], condition.arguments[1]);
    SUM chosen = difference(choice.arguments[1], choice.arguments[2]);
    // The constant can't give the factor: what is compared must vary.
    const auto first = std::ranges::find_if(
        compared, [](const auto& term) { return !term.first.empty() && !term.second.isNothing(); });
    if (first == compared.end() || chosen[first->first].isNothing()) return SC_IF;
    // For IF(x > 40, 3x, 120), x - 40 is compared and 3x - 120 chosen: the factor is 3, nothing
    // remains, and the result is MAX. At equality both values agree, so strict and weak
    // comparisons are treated alike.
    const double factor = chosen[first->first].value / first->second.value;
    for (const auto& [code, coefficient] : compared) {
      chosen[code].value -= factor * coefficient.value;
      chosen[code].size += std::abs(factor) * coefficient.size;
    }
    if (!std::ranges::all_of(chosen, [](const auto& term) { return term.second.isNothing(); })) return SC_IF;
    return isLess == (factor > 0) ? SC_MIN : SC_MAX;
  }

  SUM difference(int a, int b) const {
    SUM sum;
    std::vector<std::pair<int, double>> open{{a, 1}, {b, -1}}; // nodes and their factors
    auto add = [&](std::vector<double> code, double value) {
      COEFFICIENT& coefficient = sum[std::move(code)];
      coefficient.value += value;
      coefficient.size += std::abs(value);
    };
    while (!open.empty()) {
      // A copy, since the entry is popped before its factor is used.
      const auto [at, factor] = open.back();
      open.pop_back();
      const LISTNODE& node = nodes[at];
      auto constant = [&](int i) {
        const INTERVAL range = ranges[node.arguments[i]];
        // NAN fails the tests below, so a product or quotient without a constant, or a division by
        // 0, stays one term.
        return range.low == range.high ? range.low : NAN;
      };
      // Comes first, so whatever the bounds fix to one number joins the constant.
      if (ranges[at].low == ranges[at].high)
        add({}, factor * ranges[at].low);
      else if (node.opcode == SC_PLUS || node.opcode == SC_MINUS)
        open.insert(open.end(), {{node.arguments[0], factor},
                                 {node.arguments[1], node.opcode == SC_PLUS ? factor : -factor}});
      else if (node.opcode == SC_NEGATE)
        open.push_back({node.arguments[0], -factor});
      else if (node.opcode == SC_MULTIPLY && !std::isnan(constant(0)))
        open.push_back({node.arguments[1], factor * constant(0)});
      else if (node.opcode == SC_MULTIPLY && !std::isnan(constant(1)))
        open.push_back({node.arguments[0], factor * constant(1)});
      else if (node.opcode == SC_DIVIDE && std::abs(constant(1)) > 0)
        open.push_back({node.arguments[0], factor / constant(1)});
      else
        add(codeOf(at), factor);
    }
    return sum;
  }

  std::vector<double> codeOf(int at) const {
    std::vector<double> code;
    for (int i = nodes[at].first; i <= at; ++i) {
      const auto& [opcode, operand, first, arguments] = nodes[i];
      code.push_back(opcode);
      // The number itself, not its place, so that equal constants stored twice match. The order of
      // arguments still counts: x * y and y * x are different terms.
      if (HASOPERAND(opcode)) code.push_back(opcode == SC_PUSHNUM ? old.number[operand] : operand);
    }
    return code;
  }

  const PROBLEM& problem;
  const LISTS old;
  // Refilled with the ranges before any choice is judged, as node indices hold for one list only.
  std::vector<LISTNODE> nodes; // of the current list
  std::vector<INTERVAL> ranges;
};

} // namespace

std::optional<PROBLEM> withExtremes(MODEL& model, const PROBLEM& problem) {
  if (!isTaken(SHORTCUT::CHOICES) || problem.kind() != NONLINEAR || problem.parameters ||
      !hasAny(problem.lists, {SC_IF}))
    return {};
  EXTREMES extremes(problem);
  if (!extremes.hasChanged) return {};
  return problemOf(model, columnsOf(problem), problem.rowType, extremes.written);
}

} // namespace persa
