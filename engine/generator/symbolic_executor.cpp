/*
 * Runs a row's instructions with dependences in place of numbers, to tell whether the row can be
 * solved for one variable, the target. SYMXEC builds a SYMBOLIC for the row and classify steps
 * through the code, where each operation replaces its operands on the stack by an entry that says
 * how the result depends on the target. Values and slopes are carried along while they are known,
 * so that terms that cancel are noticed. The one entry left at the end decides the class; code
 * that can't be followed gives UNCLASSIFIED.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/executors/loops.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/generator/row_solving.h"
#include "platform/numerics/functions.h"

namespace {

// How a value depends on the variable in question, the target. The order counts: a combination is at least as
// involved as its parts.
enum DEPENDENCE {
  TEXTVALUE,
  CONSTANT,
  OTHERS, // on other variables only
  LINEAR, // value + slope * target
  MIXED,  // linear, but other variables determine the slope or the rest
  NONLINEAR,
  // For a value that can't be computed or an element that can't be named. As the highest kind it
  // prevails in joined and combine, and it is not counted as depending on the target.
  UNDECIDED,
};

constexpr double TINY = 1e-30;

// The numbers mean something for CONSTANT, where the slope is 0, and for LINEAR; for the other
// kinds they are not to be used.
struct ENTRY {
  DEPENDENCE kind;
  double value = 0, slope = 0;
};

bool onTarget(const ENTRY& entry) {
  return entry.kind >= LINEAR && entry.kind <= NONLINEAR;
}

class SYMBOLIC {
public:
  SYMBOLIC(WORKSPACE& work, ENGINESTATE& state, int row, int variable)
      : work(work), state(state), target(variable), code(ints(work, state, state.program.INSTRLIST)),
        position(ints(work, state, state.rows.HROWCODE)[row]) {
    // The row's own indices go onto the index stack from place 1, so OP_PUSHX can read them before
    // any loop is opened.
    loops.NINDEX = ROWINDICES(work, state, row, loops.INDEXSTACK + 1);
  }

  int classify() {
    while (code[position] != OP_ENDROW) {
      int words = INSTRWORDS(code, position);
      if (words == 0) return UNCLASSIFIED;
      // Set before the step, because jumps overwrite it with their target.
      next = position + words;
      int result = step(code[position]);
      if (result != GOON) return result;
      position = next;
    }
    if (stack.size() != 1) return UNCLASSIFIED;
    switch (stack[0].kind) {
    // A slope of exactly 0 has mostly become CONSTANT in pushKnown. This catches one such as
    // 1e-31, which is too small to divide by when solving.
    case LINEAR: return std::fabs(stack[0].slope) >= TINY ? SOLVABLE : INDEPENDENT;
    case MIXED: return SOLVABLEMIXED;
    case NONLINEAR: return NOTLINEAR;
    case UNDECIDED: return UNCLEAR;
    default: return INDEPENDENT;
    }
  }

private:
  // Must differ from every class that step can return.
  static constexpr int GOON = -1;

  void push(DEPENDENCE kind, double value = 0, double slope = 0) { stack.push_back({kind, value, slope}); }
  ENTRY pop() {
    ENTRY entry = stack.back();
    stack.pop_back();
    return entry;
  }

  // The target comes first, so it counts as unknown even if it is fixed. Any other fixed variable
  // is a number: with y fixed at 3, x * y is LINEAR with slope 3, otherwise MIXED.
  void pushVariable(int variable) {
    if (variable == target)
      push(LINEAR, 0, 1);
    else if (ints(work, state, state.vars.VARSTATE)[variable] >= VS_FIXED)
      push(CONSTANT, reals(work, state, state.vars.VARVALUE)[variable]);
    else
      push(OTHERS);
  }

  // The indices on the stack as one entry: the element or member that they name, 0 for none. False when they
  // are not all known.
  bool popPosition(int place, int set, int& found) {
    auto starts = ints(work, state, state.sets.SETPARSTART);
    size_t count = std::max(1, starts[set + 1] - starts[set]);
    if (stack.size() < count) return false;
    // Element 0 is a filler, since the indices are passed from place 1 on.
    std::vector<double> indices(1);
    bool known = true;
    for (size_t i = stack.size() - count; i < stack.size(); i++) {
      known = known && stack[i].kind == CONSTANT;
      indices.push_back(stack[i].value);
    }
    // The indices are taken off even when they aren't known, so that the caller can push its
    // result in their place.
    stack.resize(stack.size() - count);
    if (known) found = TUPLETOPOSITION(work, state, place, set, indices.data(), static_cast<int>(count));
    return known;
  }

  // What becomes of operands that are combined in some other way than linearly.
  void combine(int count) {
    DEPENDENCE kind = CONSTANT;
    for (int i = 0; i < count; i++) {
      ENTRY entry = pop();
      kind = std::max(kind, onTarget(entry) ? NONLINEAR : entry.kind);
    }
    // Nothing has been computed, so a result from constants alone must not pass as CONSTANT with
    // value 0.
    push(kind == CONSTANT ? OTHERS : kind);
  }

  void compute(const NUMERICFUNCTION& function, int count) {
    std::vector<double> arguments;
    for (size_t i = stack.size() - count; i < stack.size(); i++) {
      // Nothing has been removed yet, so combine finds all of the operands still on the stack.
      if (stack[i].kind != CONSTANT) return combine(count);
      arguments.push_back(stack[i].value);
    }
    stack.resize(stack.size() - count);
    double value = function.routine(arguments.data(), count);
    // A result that is not a number must not go on as a constant.
    if (std::isnan(value))
      push(UNDECIDED);
    else
      push(CONSTANT, value);
  }

  static DEPENDENCE joined(const ENTRY& a, const ENTRY& b) {
    DEPENDENCE most = std::max(a.kind, b.kind);
    // LINEAR with OTHERS is still linear in the target, but its slope or rest is no longer a
    // number.
    return most == LINEAR && std::min(a.kind, b.kind) == OTHERS ? MIXED : most;
  }
  static bool known(const ENTRY& entry) { return entry.kind == CONSTANT || entry.kind == LINEAR; }

  // Without a slope the target has dropped out: 2 * x - 2 * x becomes the constant 0.
  void pushKnown(double value, double slope) { push(slope == 0 ? CONSTANT : LINEAR, value, slope); }

  void add(double sign) {
    // The right operand is on top. For 5 - 2 * x this gives value 5 and slope -2.
    ENTRY b = pop(), a = pop();
    if (known(a) && known(b))
      pushKnown(a.value + sign * b.value, a.slope + sign * b.slope);
    else
      push(joined(a, b));
  }

  void multiply(const ENTRY& a, const ENTRY& b) {
    if (onTarget(a) && onTarget(b))
      push(NONLINEAR);
    else if (known(a) && known(b))
      pushKnown(a.value * b.value, a.kind == LINEAR ? a.slope * b.value : b.slope * a.value);
    else
      push(joined(a, b));
  }

  void divide() {
    ENTRY b = pop(), a = pop();
    // A target in the divisor can't be linear, whatever is above it.
    if (onTarget(b)) return push(NONLINEAR);
    if (!known(a) || b.kind != CONSTANT) return push(joined(a, b));
    // Value and slope are divided alike: (4 * x + 6) / 2 gives value 3 and slope 2.
    double value = DIVIDE(a.value, b.value), slope = DIVIDE(a.slope, b.value);
    if (std::isnan(value) || std::isnan(slope))
      push(UNDECIDED);
    else
      pushKnown(value, slope);
  }

  void power() {
    ENTRY b = pop(), a = pop();
    // Keeps x ^ 1 linear; combine would call it NONLINEAR.
    if (b.kind == CONSTANT && b.value == 1) {
      stack.push_back(a);
    } else if (a.kind == CONSTANT && b.kind == CONSTANT) {
      double value = POWER(a.value, b.value);
      push(std::isnan(value) ? UNDECIDED : CONSTANT, value);
    } else {
      stack.insert(stack.end(), {a, b});
      combine(2);
    }
  }

  void choose() {
    ENTRY no = pop(), yes = pop(), condition = pop();
    // With a known condition the other branch doesn't count, even if it is nonlinear in the
    // target.
    if (condition.kind == CONSTANT)
      stack.push_back(condition.value != 0 ? yes : no);
    else if (onTarget(condition) || onTarget(yes) || onTarget(no))
      push(NONLINEAR);
    else
      push(std::max({condition.kind, yes.kind, no.kind, OTHERS}));
  }

  int step(int opcode) {
    const OPCODEROW* row = FINDOPCODE(opcode);
    // pop doesn't test for an empty stack, so too few operands must be caught before the operation
    // starts.
    if (row && row->pops > static_cast<int>(stack.size())) return UNCLASSIFIED;
    const int operand = position + 1;
    int found = 0;
    switch (opcode) {
    case OP_LINEMARK: state.errors.ERRLINE = code[operand]; break;
    case OP_PUSHN: push(CONSTANT, REALCONSTANT(code, operand)); break;
    case OP_PUSHV: pushVariable(code[operand]); break;
    case OP_PUSHX: push(CONSTANT, loops.INDEXSTACK[code[operand]]); break;
    case OP_PUSHZ: stack.insert(stack.end(), code[operand], {CONSTANT}); break;
    case OP_PUSHINF: push(CONSTANT, state.options.INF); break;
    case OP_PUSHSTR: push(TEXTVALUE); break;
    case OP_DUPETOS: stack.push_back(stack.back()); break;
    case OP_PUSHS:
      // Without a known element it can't be told whether this is the target.
      if (!popPosition(code[operand], code[operand + 1], found) || found < 1)
        push(UNDECIDED);
      else
        pushVariable(found);
      break;
    case OP_IN:
      if (popPosition(0, code[operand], found))
        push(CONSTANT, found > 0);
      else
        push(OTHERS);
      break;
    case OP_SIZE:
      if (RESOLVEOBJECT(work, state, code[operand]) != 0) return UNCLASSIFIED;
      // Resolving the set may have moved the storage, so the view of the code and those of the
      // open loops are taken again.
      code = ints(work, state, state.program.INSTRLIST);
      loops.refresh(work, state);
      push(CONSTANT, ints(work, state, state.sets.SETMEMBERCOUNT)[code[operand]]);
      break;

    case OP_SETUP:
      if (!loops.open(work, state, code, position)) return UNCLASSIFIED;
      break;
    case OP_GETNEXT:
      // When the set has no further member, control leaves the loop; otherwise it goes on with the
      // body.
      if (!loops.next()) next = JUMPTARGET(code, operand);
      break;
    case OP_POPSET: loops.close(); break;
    case OP_GOTO: next = JUMPTARGET(code, operand); break;
    case OP_IFGOTO: {
      ENTRY condition = pop();
      // Which way the code goes must be known to follow it. A condition on the target makes the
      // row nonlinear.
      if (condition.kind != CONSTANT) return onTarget(condition) ? NOTLINEAR : UNCLASSIFIED;
      if (condition.value == 0) next = JUMPTARGET(code, operand);
      break;
    }

    case OP_NEGATE: stack.back() = {stack.back().kind, -stack.back().value, -stack.back().slope}; break;
    case OP_ADD: add(1); break;
    case OP_SUB: add(-1); break;
    case OP_MUL: {
      ENTRY b = pop(), a = pop();
      multiply(a, b);
      break;
    }
    case OP_SQR: {
      // The same entry serves as both factors: 3 gives 9, while the target gives NONLINEAR.
      ENTRY a = pop();
      multiply(a, a);
      break;
    }
    case OP_DIV: divide(); break;
    case OP_POW:
    case OP_POWFN: power(); break;
    case OP_IF: choose(); break;

    default: {
      if (opcode < 0) break;
      int count = row->pops == BYCOUNT ? code[operand] : row->pops;
      // The count may come from the code itself, so it is tested against the stack again here.
      if (count < 0 || row->pushes != 1 || count > static_cast<int>(stack.size())) return UNCLASSIFIED;
      if (const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode))
        compute(*function, count);
      else
        combine(count);
    }
    }
    return GOON;
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  const int target;
  VIEW<int> code;
  int position, next = 0;
  SETLOOPS loops;
  std::vector<ENTRY> stack;
};

} // namespace

// Each call starts with a fresh stack and loops. TRNREC accepts classes up to SOLVABLEMIXED, so
// the order of the class numbers matters.
int SYMXEC(WORKSPACE& work, ENGINESTATE& state, int row, int variable) {
  return SYMBOLIC(work, state, row, variable).classify();
}
