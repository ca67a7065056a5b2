/*
 * Differentiates one row at the current point by carrying derivatives backward through its
 * computation. The row arrives as a postfix list of words; compute runs it forward once and
 * records each step as a VALUE that knows the numbers of its arguments. find then walks these
 * records from last to first and multiplies by slope at each step until it reaches the variables.
 * The vectors are members that the next call of find overwrites, so terms has to be used before
 * that.
 */
#include "engine/solver/row_derivatives.h"

#include <algorithm>
#include <cmath>

#include "engine/executors/user_function.h"
#include "platform/numerics/functions.h"

double ROWDERIVATIVES::call(int opcode, const double* x, int count) {
  if (opcode == SC_USER) return USERPROMPT(state, count, x);
  const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
  return function ? function->routine(x, count) : NAN;
}

// Arguments come before their operator, so a value's number is higher than those of its arguments,
// and find relies on that. For x * 3 the values are 0: x, 1: 3, 2: the product, whose two
// arguments start at `first`.
bool ROWDERIVATIVES::compute() {
  auto known = reals(state, state.vars.VARPOINT);
  values.clear();
  arguments.clear();
  stack.clear();
  for (std::size_t i = 0; i < lists.words.size(); ++i) {
    const int opcode = lists.words[i], operand = HASOPERAND(opcode) ? lists.words[++i] : 0;
    if (opcode == SC_MARK) continue;
    VALUE next{opcode, 0, int(arguments.size()), 0, 0, 0};
    if (opcode == SC_PUSHNUM) {
      next.value = lists.numbers[operand];
    } else if (opcode == SC_PUSHVAR) {
      next.variable = operand;
      next.value = known[operand];
    } else {
      const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
      // A negative count in the table means that the word's operand carries the number of
      // arguments.
      next.count = function && function->arguments >= 0 ? function->arguments : operand;
      if (next.count > int(stack.size())) return false;
      arguments.insert(arguments.end(), stack.end() - next.count, stack.end());
      stack.resize(stack.size() - next.count);
      x.clear();
      for (int k = 0; k < next.count; ++k) x.push_back(values[arguments[next.first + k]].value);
      next.value = call(opcode, x.data(), next.count);
    }
    stack.push_back(int(values.size()));
    values.push_back(next);
  }
  // An empty list fails on the first test, before values.back() could be touched.
  return stack.size() == 1 && std::isfinite(values.back().value);
}

// Of a value, in one of its arguments.
double ROWDERIVATIVES::slope(const VALUE& value, int argument) {
  x.clear();
  for (int k = 0; k < value.count; ++k) x.push_back(values[arguments[value.first + k]].value);
  switch (value.opcode) {
  case SC_PLUS: return 1;
  case SC_MINUS: return argument == 0 ? 1 : -1;
  case SC_NEGATE: return -1;
  case SC_MULTIPLY: return x[1 - argument];
  // For 6 / 3 the slopes are 1/3 in the numerator and -2/3 in the denominator.
  case SC_DIVIDE: return argument == 0 ? 1 / x[1] : -value.value / x[1];
  // Only the chosen branch counts; the condition itself gets 0.
  case SC_IF: return argument == (x[0] != 0 ? 1 : 2);
  }
  const double here = x[argument];
  auto beside = [&](double step) {
    x[argument] = here + step;
    return call(value.opcode, x.data(), value.count);
  };
  // Where the function doesn't bend, both sides together are much more exact.
  auto difference = [&](double step) {
    constexpr double BEND = 0.01;
    const double after = (beside(step) - value.value) / step, before = (value.value - beside(-step)) / step;
    // At a kink the forward side wins: |x| at 0 gives 1 after and -1 before, a gap of 2 against
    // 0.01.
    return std::fabs(after - before) <= BEND * std::max({1.0, std::fabs(after), std::fabs(before)})
               ? (after + before) / 2
               : after;
  };
  // Shorter and shorter steps, until two agree: the argument may be tiny.
  constexpr double LONGEST = 1.0 / 4096, SHORTER = 1.0 / 8, ALIKE = 1e-7;
  double last = difference(LONGEST), best = last, least = HUGE_VAL;
  // Ends at the latest when the step is lost in rounding.
  for (double step = LONGEST * SHORTER; here + step != here && least > ALIKE; step *= SHORTER) {
    const double next = difference(step), gap = std::fabs(next - last) / std::max(std::fabs(next), ALIKE);
    if (gap < least) least = gap, best = next;
    last = next;
  }
  return best;
}

// Each value hands its derivative on to those that it was computed from, the row's own first.
bool ROWDERIVATIVES::find(int row) {
  terms.clear();
  lists.words.clear();
  lists.numbers.clear();
  if (scalariser.LOADROWFRAME_P(row, lists) != 0 || !compute()) return false;
  values.back().derivative = 1;
  for (auto value = values.rbegin(); value != values.rend(); ++value) {
    // This also keeps the branch that SC_IF didn't take from being differentiated.
    if (value->derivative == 0) continue;
    if (!std::isfinite(value->derivative)) return false;
    if (value->opcode == SC_PUSHVAR) terms.push_back({value->variable, value->derivative});
    for (int k = 0; k < value->count; ++k) {
      VALUE& argument = values[arguments[value->first + k]];
      // Assigned, not added: each value leaves the stack once, so it has a single user. A variable
      // named twice has two values.
      if (argument.opcode != SC_PUSHNUM) argument.derivative = value->derivative * slope(*value, k);
    }
  }
  return true;
}
