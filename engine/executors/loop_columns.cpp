#include "engine/executors/loop_columns.h"

#include <algorithm>
#include <cmath>

#include "engine/executors/model_functions.h"
#include "engine/executors/operators.h"
#include "engine/executors/tuple_positions.h"

LOOPCOLUMNS::LOOPCOLUMNS(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code, int setup,
                         int firstindex)
    : setup_(setup), first_(firstindex) {
  translate(work, state, code);
  if (usable_) columns_.resize(ROWS * DEPTH);
}

// The loop must consist of numbers only, with no loop inside it, and end by taking one value into its total.
void LOOPCOLUMNS::translate(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code) {
  const int set = code[setup_ + 1], top = setup_ + 2;
  auto start = ints(work, state, state.sets.SETPARSTART);
  const int own = std::max(1, start[set + 1] - start[set]);
  int depth = 0;
  for (int position = top + 2;; position += INSTRWORDS(code, position)) {
    const int opcode = code[position];
    STEP step{STEP::FUNCTION, opcode};
    int takes = 0;
    switch (opcode) {
    case OP_LINEMARK: line_ = code[position + 1]; continue;
    case OP_CLOSE:
    case OP_BEGSUBSCR:
    case OP_ENDSUBSCR:
    case OP_BEGCND:
    case OP_ENDCND:
    case OP_BEGINGEN:
    case OP_STOPGEN:
    case OP_THEN:
    case OP_ELSE: continue;
    case OP_PUSHN:
      step.kind = STEP::NUMBER;
      step.number = REALCONSTANT(code, position + 1);
      break;
    case OP_PUSHV:
      step.kind = STEP::VARIABLE;
      step.place = code[position + 1];
      break;
    case OP_PUSHX:
      step.kind = STEP::INDEX;
      step.place = code[position + 1];
      break;
    case OP_PUSHS: {
      step = {STEP::ELEMENT, opcode, code[position + 1], code[position + 2]};
      takes = std::max(1, start[step.set + 1] - start[step.set]);
      // An element of the loop's own set, at its own indices?
      bool same = step.set == set && takes == own && static_cast<int>(steps_.size()) >= own;
      for (int i = 0; same && i < own; i++) {
        const STEP& index = steps_[steps_.size() - own + i];
        same = index.kind == STEP::INDEX && index.place == first_ + i;
      }
      if (same) {
        step.kind = STEP::OWNELEMENT;
        steps_.resize(steps_.size() - own);
        depth -= own;
        takes = 0;
      }
      break;
    }
    case OP_DUPETOS:
      // "9" behind it passes over the rest of a condition that is false already.
      if (code[position + 1] != OP_IFGOTO) return;
      position += 2;
      continue;
    case OP_IFGOTO:
      if (JUMPTARGET(code, position + 1) != top || depth != 1) return;
      step.kind = STEP::FILTER;
      takes = 1;
      break;
    case OP_IF:
      step.kind = STEP::CHOOSE;
      takes = 3;
      break;
    case OP_GOTO: usable_ = depth == 0 && !steps_.empty() && steps_.back().kind == STEP::REDUCE; return;
    default:
      step.function = FUNCTIONBYOPCODE(opcode);
      if (!step.function) return;
      takes = step.place = step.function->arguments < 0 ? code[position + 1] : step.function->arguments;
      if (takes == 2 && depth == 1) {
        if (opcode != OP_ADD && opcode != OP_MUL && opcode != OP_MAX && opcode != OP_MIN) return;
        step.kind = STEP::REDUCE;
        takes = 1;
      }
    }
    if (takes > depth) return;
    depth -= takes;
    if (step.kind != STEP::FILTER && step.kind != STEP::REDUCE) depth++;
    if (depth > DEPTH) return;
    steps_.push_back(step);
  }
}

bool LOOPCOLUMNS::run(WORKSPACE& work, const ENGINESTATE& state, SETLOOPS& loops, double& total) {
  SETLOOPS::LOOP& loop = loops.innermost();
  if (state.sets.NPENDING > 0 || (loop.fixed && !loop.members)) return false;
  for (int chunks = 0; chunks < 64 && loop.step < loop.steps; chunks++) {
    const int count = std::min(ROWS, loop.steps - loop.step);
    for (int i = 0; i < count; i++)
      members_[i] = loop.members ? loop.members[loop.step + i] : loop.step + i + 1;
    if (!chunk(work, state, loops, count, total)) return false;
    loop.step += count;
  }
  return true;
}

// The index at a place of the stack, for each member.
void LOOPCOLUMNS::indexColumn(const SETLOOPS& loops, int indexplace, int count, double* x) const {
  const SETLOOPS::LOOP& loop = loops.innermost();
  const int place = indexplace - loop.first;
  if (place < 0) {
    std::fill_n(x, ROWS, loops.INDEXSTACK[indexplace]);
  } else if (loop.dimension == 0) {
    for (int i = 0; i < count; i++) x[i] = members_[i];
  } else if (loop.tuples) {
    for (int i = 0; i < count; i++) x[i] = loop.tuples[int64_t(members_[i] - 1) * loop.dimension + place];
  } else {
    const int* size = loops.sizes(loop);
    int behind = 1;
    for (int i = place + 1; i < loop.dimension; i++) behind *= size[i];
    for (int i = 0; i < count; i++) x[i] = (members_[i] - 1) / behind % size[place] + 1;
  }
}

// Replaces the columns of an element's indices, the first of which is x, by its values.
bool LOOPCOLUMNS::elementColumn(WORKSPACE& work, const ENGINESTATE& state, const STEP& step, int indices,
                                int count, double* x) const {
  if (ints(work, state, state.sets.SETDEFINED)[step.set] < 1) return false;
  auto values = reals(work, state, state.vars.VARVALUE);
  double tuple[SETLOOPS::MAXINDICES + 1];
  for (int i = 0; i < count; i++) {
    for (int k = 0; k < indices; k++) tuple[k + 1] = x[k * ROWS + i];
    const int variable = TUPLETOPOSITION(work, state, step.place, step.set, tuple, indices);
    if (variable < 1 || ISNOVALUE(values[variable])) return false;
    x[i] = values[variable];
  }
  return true;
}

bool LOOPCOLUMNS::chunk(WORKSPACE& work, const ENGINESTATE& state, const SETLOOPS& loops, int count,
                        double& total) {
  auto values = reals(work, state, state.vars.VARVALUE);
  int depth = 0;
  for (const STEP& step : steps_) {
    double* x = column(depth); // the next free column; operands stand before it
    switch (step.kind) {
    case STEP::NUMBER:
      std::fill_n(x, ROWS, step.number);
      depth++;
      break;

    case STEP::VARIABLE:
      if (ISNOVALUE(values[step.place])) return false;
      std::fill_n(x, ROWS, values[step.place]);
      depth++;
      break;

    case STEP::INDEX:
      indexColumn(loops, step.place, count, x);
      depth++;
      break;

    case STEP::OWNELEMENT: {
      auto attributes = ints(work, state, state.sets.SETATTRSTART);
      const int width = attributes[step.set + 1] - attributes[step.set];
      const double* first = &values[ints(work, state, state.sets.SETVARSTART)[step.set] + step.place - 1];
      if (count > 0 && width == 1 && members_[count - 1] - members_[0] == count - 1) // side by side
        std::copy_n(first + members_[0] - 1, count, x);
      else
        for (int i = 0; i < count; i++) x[i] = first[int64_t(members_[i] - 1) * width];
      if (COUNTNOVALUES(x, count) > 0) return false;
      depth++;
      break;
    }

    case STEP::ELEMENT: {
      auto start = ints(work, state, state.sets.SETPARSTART);
      const int indices = std::max(1, start[step.set + 1] - start[step.set]);
      depth -= indices - 1;
      if (!elementColumn(work, state, step, indices, count, column(depth - 1))) return false;
      break;
    }

    case STEP::FUNCTION: {
      const int arguments = step.place;
      depth -= arguments - 1;
      double* result = column(depth - 1);
      switch (step.opcode) {
#define OPERATOR(name, expression)                                                                           \
  case name: {                                                                                               \
    const double* second = result + ROWS;                                                                    \
    _Pragma("omp simd") for (int i = 0; i < ROWS; i++) {                                                     \
      const double a = result[i], b = second[i];                                                             \
      result[i] = expression;                                                                                \
    }                                                                                                        \
    break;                                                                                                   \
  }
        OPERATOR(OP_SUB, a - b)
        SIMPLEOPERATORS(OPERATOR)
#undef OPERATOR
      case OP_NEGATE:
        for (int i = 0; i < count; i++) result[i] = 0 - result[i];
        break;
      default:
        for (int i = 0; i < count; i++) {
          double argument[DEPTH];
          for (int k = 0; k < arguments; k++) argument[k] = result[k * ROWS + i];
          result[i] = step.function->routine(argument, arguments);
          if (std::isnan(result[i])) return false;
        }
      }
      break;
    }

    case STEP::CHOOSE: {
      depth -= 2;
      double* result = column(depth - 1);
      for (int i = 0; i < count; i++) result[i] = result[i] != 0 ? result[ROWS + i] : result[2 * ROWS + i];
      break;
    }

    case STEP::FILTER: {
      depth--;
      const double* chosen = column(depth);
      int left = 0;
      for (int i = 0; i < count; i++) {
        members_[left] = members_[i];
        left += chosen[i] != 0;
      }
      count = left;
      break;
    }

    case STEP::REDUCE: {
      depth--;
      const double* x = column(depth);
      double a = total;
      switch (step.opcode) {
      case OP_ADD:
        for (int i = 0; i < count; i++) a += x[i];
        break;
      case OP_MUL:
        for (int i = 0; i < count; i++) a *= x[i];
        break;
      case OP_MAX:
        for (int i = 0; i < count; i++) a = a > x[i] ? a : x[i];
        break;
      case OP_MIN:
        for (int i = 0; i < count; i++) a = a < x[i] ? a : x[i];
        break;
      }
      total = a;
    }
    }
  }
  return true;
}
