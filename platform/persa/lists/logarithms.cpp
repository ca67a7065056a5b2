/*
 * Rewrites the lists of a nonlinear problem so that the logarithm of an exponential, root, power,
 * product or quotient is taken of its parts instead. Each list is read as a tree, its nodes get
 * ranges, and it is written out again in postfix order. A stack of open parts does this without
 * recursion: a part is either written or replaced by smaller ones. The result is a new problem, or
 * none if no logarithm could be split.
 */
#include "platform/persa/lists/logarithms.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>

namespace persa {

namespace {

// All the work is done in the constructor; afterwards `written` holds one list for each old one,
// in the same order.
class LOGARITHMS {
public:
  explicit LOGARITHMS(const PROBLEM& problem)
      : old(wholeLists(problem)), lower(problem.lower), upper(problem.upper) {
    // Has to come before the lists are written, as the ranges that permit a split rest on these
    // bounds.
    impliedBounds(problem, lower, upper);
    for (int list = 0; list < int(old.begin.size()); ++list) write(list);
  }

  LISTS written;
  bool hasChanged = false;

private:
  // What is still to be written: a node, its logarithm, a number or a word of code.
  struct PART {
    enum KIND : char { NODE, LOGARITHM, NUMBER, CODE } kind;
    int word;
    double number = 0;
  };

  void write(int list) {
    nodes = readTree(old, list);
    ranges = rangesOf(nodes, old.number, lower, upper);
    open = {{PART::NODE, int(nodes.size()) - 1}};
    while (!open.empty()) {
      const PART part = open.back();
      open.pop_back();
      if (part.kind == PART::NUMBER)
        pushNumber(written, part.number);
      else if (part.kind == PART::CODE)
        written.code.push_back(part.word);
      else if (part.kind == PART::LOGARITHM)
        writeLogarithm(part.word);
      else
        writeNode(part.word);
    }
    closeList(written);
  }

  // The parts come in this order.
  void add(std::initializer_list<PART> parts) {
    // Put in backwards, because the last one is taken first.
    open.insert(open.end(), std::rbegin(parts), std::rend(parts));
  }

  void writeNode(int place) {
    const LISTNODE& node = nodes[place];
    if (node.opcode == SC_LN) return add({{PART::LOGARITHM, node.arguments[0]}});
    // The new lists have their own numbers, so the old operand would point to the wrong one.
    if (node.opcode == SC_PUSHNUM) return pushNumber(written, old.number[node.operand]);
    // Laid down in reverse: what comes out is the arguments from first to last, then the opcode,
    // then its operand.
    if (HASOPERAND(node.opcode)) open.push_back({PART::CODE, node.operand});
    open.push_back({PART::CODE, node.opcode});
    for (size_t i = node.arguments.size(); i-- > 0;) open.push_back({PART::NODE, node.arguments[i]});
  }

  // With x not below 0, the logarithm of x * exp(y) becomes the parts LOGARITHM x, LOGARITHM
  // exp(y), SC_PLUS, and is written as x, SC_LN, y, SC_PLUS.
  void writeLogarithm(int place) {
    const LISTNODE& node = nodes[place];
    // Without this a value could be lost: for -2 * -3 the logarithm of 6 exists, but those of the
    // factors don't. Likewise -2 squared.
    const auto isPositive = [&](int i) { return ranges[node.arguments[i]].low >= 0; };
    const bool isSplit =
        node.opcode == SC_EXP || node.opcode == SC_SQRT ||
        ((node.opcode == SC_SQR || node.opcode == SC_POWER) && isPositive(0)) ||
        ((node.opcode == SC_MULTIPLY || node.opcode == SC_DIVIDE) && isPositive(0) && isPositive(1));
    // The argument is still written node by node, so logarithms deeper inside it can be split.
    if (!isSplit) return add({{PART::NODE, place}, {PART::CODE, SC_LN}});
    hasChanged = true;
    // No exponential is left to overflow: at 800 it is beyond a double, while its logarithm is
    // just 800.
    if (node.opcode == SC_EXP) return add({{PART::NODE, node.arguments[0]}});
    const PART first{PART::LOGARITHM, node.arguments[0]};
    switch (node.opcode) {
    case SC_SQRT: return add({first, {PART::NUMBER, 0, 0.5}, {PART::CODE, SC_MULTIPLY}});
    case SC_SQR: return add({first, {PART::NUMBER, 0, 2}, {PART::CODE, SC_MULTIPLY}});
    // The exponent is written as it is, so it may vary, too.
    case SC_POWER: return add({first, {PART::NODE, node.arguments[1]}, {PART::CODE, SC_MULTIPLY}});
    case SC_MULTIPLY: return add({first, {PART::LOGARITHM, node.arguments[1]}, {PART::CODE, SC_PLUS}});
    default: return add({first, {PART::LOGARITHM, node.arguments[1]}, {PART::CODE, SC_MINUS}});
    }
  }

  const LISTS old;
  LARGELIST<double> lower, upper;
  std::vector<LISTNODE> nodes; // of the current list
  std::vector<INTERVAL> ranges;
  std::vector<PART> open; // the next one last
};

} // namespace

std::optional<PROBLEM> withSumsOfLogarithms(MODEL& model, const PROBLEM& problem) {
  if (!isTaken(SHORTCUT::LOGARITHMS) || problem.kind() != NONLINEAR || problem.parameters ||
      !hasAny(problem.lists, {SC_LN}))
    return {};
  LOGARITHMS logarithms(problem);
  // Spares the caller a new problem that would only repeat the old one.
  if (!logarithms.hasChanged) return {};
  return problemOf(model, columnsOf(problem), problem.rowType, logarithms.written);
}

} // namespace persa
