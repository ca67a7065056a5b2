/*
 * Runs the body of a set loop for up to ROWS members at a time, with a column of values for each
 * operand instead of a single number. begin() finds or makes the translation of the body into
 * steps and sizes the buffers, so it must succeed before next(), which takes a batch of members
 * and runs the steps over a stack of columns. addTo() then folds the batch into a running total.
 * Whatever can't be done this way yields false, and next() first puts the loop back where it
 * stood, so that the caller can go member by member.
 */
#include "engine/executors/loop_columns.h"

#include <algorithm>
#include <cmath>

#include "engine/executors/TALMOF02.h"
#include "engine/executors/model_functions.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/operators.h"
#include "engine/executors/set_members.h"

// Turns the body of a loop into steps. Not every loop can be run by columns: its code must consist of
// numbers, and no member may need what another one assigns.
class LOOPCOLUMNS::TRANSLATOR {
public:
  TRANSLATOR(const ENGINESTATE& state, const VIEW<int>& code, PURPOSE purpose, BODY& body)
      : code_(code), parents_(ints(state, state.sets.SETPARSTART)), purpose_(purpose), body_(body) {}

  [[nodiscard]] bool translate() {
    // The body begins behind SETUP and its GETNEXT, which stands at setup + 2. Handlers may move
    // at_ themselves, but must leave it on an instruction, whose words are then skipped here.
    for (at_ = body_.setup + 4; !done_; at_ += INSTRWORDS(code_, at_)) {
      const int opcode = code_[at_];
      // Once the operator that joins a member to the total has been met, only the way back to the
      // next member may follow.
      if (body_.total && opcode != OP_LINEMARK && opcode != OP_CLOSE && opcode != OP_GOTO) return false;
      if (!instruction(opcode)) return false;
    }
    // A body either makes a total or assigns: both at once, or neither, is refused.
    if (purpose_ != LISTS && (body_.total != 0) != body_.assignments.empty()) return false;
    // Each assignment leaves its value in one column, and a total has taken its own off, so any
    // other depth means that the code wasn't understood.
    return depth_ == body_.assignments.size() && areApart();
  }

private:
  struct READ { // of an attribute
    int set, place;
    bool own;
    // How many assignments had begun at the read, so 1 is the first and 0 means none.
    size_t assignment;
  };
  struct INNERLOOP {
    int top;     // position of its GETNEXT
    size_t turn; // and the step
  };

  bool inRow() const { return subscripts_ + conditions_ == 0; }
  // Variables that a search will change decide neither on members nor, in statements, on subscripts.
  bool mustBeSettled() const { return purpose_ == VALUES ? subscripts_ > 0 : !inRow(); }
  // The first element met in the row of an assignment is its target; until then nothing else may
  // be pushed there.
  bool wantsTarget() const { return inRow() && !body_.assignments.empty() && !hastarget_; }
  [[nodiscard]] bool push(STEP step) {
    if (wantsTarget()) return false; // a variable alone takes what each member gives it
    step.isSettled = mustBeSettled();
    if (inRow() && (purpose_ == LISTS || (purpose_ == UNKNOWNS && step.kind == STEP::VARIABLE)))
      body_.row.push_back(step);
    // For lists the terms of a row are only recorded, not computed, so they take no column.
    if (inRow() && purpose_ == LISTS) return true;
    body_.steps.push_back(step);
    // DEPTH is also the number of columns that begin() allocates, so a deeper body must be
    // refused.
    return ++depth_ <= DEPTH;
  }

  [[nodiscard]] bool instruction(int opcode) {
    switch (opcode) {
    case OP_LINEMARK: body_.line = code_[at_ + 1]; return true;
    case OP_CLOSE:
      if (purpose_ == LISTS && inRow() && code_[at_ + 1] == OP_MAX) body_.row.push_back({STEP::PARENS});
      return true;
    case OP_BEGSUBSCR: ++subscripts_; return true;
    case OP_ENDSUBSCR: --subscripts_; return true;
    case OP_BEGCND: ++conditions_; return true;
    case OP_ENDCND: --conditions_; return true;
    case OP_BEGINGEN:
    case OP_STOPGEN:
    case OP_THEN:
    // No step is needed: both branches are computed for all members, and the IF step picks between
    // them. always_ falls because the ordinary way may pass over what follows.
    case OP_ELSE: always_ = false; return purpose_ == VALUES;

    case OP_PUSHN: return push({STEP::NUMBER, opcode, 0, 0, REALCONSTANT(code_, at_ + 1)});
    case OP_PUSHZ: return code_[at_ + 1] == 1 && push({STEP::NUMBER});
    case OP_PUSHV: return push({STEP::VARIABLE, opcode, code_[at_ + 1]});
    case OP_PUSHX: return push({STEP::INDEX, opcode, code_[at_ + 1]});
    case OP_PUSHS: return element(code_[at_ + 1], code_[at_ + 2]);

    case OP_DUPETOS: // and a jump over the rest of a condition that is false already
      // The jump gets no step, so the rest of the condition is computed even for members that have
      // failed already. Moving at_ onto the IFGOTO makes translate() pass over it.
      ++at_;
      return code_[at_] == OP_IFGOTO;
    case OP_IFGOTO:
      // The jump must lead to this loop's GETNEXT, so that a false condition skips the member. The
      // condition must be alone on the stack, because the filter closes up members and indices but
      // no other columns.
      if (JUMPTARGET(code_, at_ + 1) != body_.setup + 2 || depth_ != 1 || !loops_.empty()) return false;
      body_.steps.push_back({STEP::FILTER});
      --depth_;
      always_ = false;
      return true;
    case OP_IF:
      if (purpose_ != VALUES || depth_ < 3) return false;
      body_.steps.push_back({STEP::IF});
      // Condition and two values give way to one result.
      depth_ -= 2;
      return true;

    case OP_SETUP:
      if (purpose_ != VALUES || !inRow() || !loops_.empty()) return false;
      // Noted before always_ falls: each member needs the inner set itself, while the inner body
      // isn't reached if that set is empty.
      use(code_[at_ + 1]);
      always_ = false;
      body_.steps.push_back({STEP::LOOP, opcode, at_});
      // steps.size() is now the index that the TURN step will get, since GETNEXT comes next.
      loops_.push_back({at_ + 2, body_.steps.size()});
      return true;
    case OP_GETNEXT: body_.steps.push_back({STEP::TURN}); return true;
    case OP_GOTO:
      done_ = loops_.empty();
      if (done_) return true;
      body_.steps.push_back({STEP::GOTO, opcode, int(loops_.back().turn)});
      return JUMPTARGET(code_, at_ + 1) == loops_.back().top;
    case OP_POPSET:
      // Where the inner loop leaves to is known only here, so the TURN step gets its target
      // afterwards.
      body_.steps[loops_.back().turn].place = int(body_.steps.size());
      loops_.pop_back();
      return true;

    case OP_BEGROW:
      body_.assignments.emplace_back();
      hastarget_ = false;
      return purpose_ == VALUES;
    // The order matters for OP_SUB: as the end of an assignment it must not be computed, and only
    // otherwise is it a subtraction.
    default: return endsStatement() || function(opcode);
    }
  }

  void use(int set) {
    if (always_) body_.sets.push_back(set);
  }

  [[nodiscard]] bool element(int place, int set) {
    // A set without parents still takes one subscript, its own member number.
    const int indices = std::max(1, parents_[set + 1] - parents_[set]);
    if (depth_ < size_t(indices)) return false;
    depth_ -= indices;
    STEP step{STEP::ELEMENT, OP_PUSHS, place, set};
    step.isSettled = mustBeSettled();
    std::vector<STEP>& steps = body_.steps;
    const auto subscripts = steps.end() - std::min<size_t>(steps.size(), indices);
    bool own = set == code_[body_.setup + 1];
    // Each INDEX step fills one column, so if the last steps are all of this kind they are exactly
    // the subscripts. They are dropped and their stack places kept instead, which saves the
    // columns. One computed subscript, as in X(I, J + 1), keeps all of them in columns.
    if (std::all_of(subscripts, steps.end(), [](const STEP& index) { return index.kind == STEP::INDEX; })) {
      step.plain = int(body_.subscripts.size());
      for (auto index = subscripts; index != steps.end(); ++index) {
        // Own means the loop's indices in their order on the loop's set: in a loop over I, J that
        // holds for X(I, J) but not for X(J, I).
        own &= index->place == body_.first + (index - subscripts);
        body_.subscripts.push_back(index->place);
      }
      steps.erase(subscripts, steps.end());
    } else {
      own = false;
      step.computed = indices;
    }
    if (own) step.kind = STEP::OWNELEMENT;
    use(set);
    const bool target = wantsTarget();
    if (target) {
      hastarget_ = true;
      // The target takes no column, so the value computed next will land at the present depth. The
      // row for its variables is the one that step.column is given below.
      body_.assignments.back() = {body_.elements + 1, int(depth_), set, place, own};
    } else {
      reads_.push_back({set, place, own, body_.assignments.size()});
    }
    // Row 0 of variables_ is left as scratch space for elements whose variables aren't kept.
    if (target || (inRow() && purpose_ != VALUES)) step.column = ++body_.elements;
    if (inRow() && purpose_ != VALUES) body_.row.push_back(step);
    step.isRead = !target && (!inRow() || purpose_ != LISTS);
    steps.push_back(step);
    depth_ += step.isRead;
    return depth_ <= DEPTH;
  }

  // An assignment is compiled as a difference that ends its statement.
  bool endsStatement() {
    // The closing OP_SUB and ENDROW are passed over without a step, so the right side stays in its
    // column as the value to assign. An OP_SUB followed by anything else than an equality row is
    // left to function().
    if (body_.assignments.empty() || code_[at_] != OP_SUB) return false;
    int next = at_ + 1;
    while (code_[next] == OP_LINEMARK) next += 2;
    if (code_[next] != OP_ENDROW || code_[next + 1] != ROW_EQ) return false;
    if (!hastarget_ || !inRow() || !loops_.empty() || depth_ != body_.assignments.size()) return false;
    at_ = next;
    return true;
  }

  [[nodiscard]] bool function(int opcode) {
    STEP step{STEP::FUNCTION, opcode};
    step.function = FUNCTIONBYOPCODE(opcode);
    if (!step.function) return false;
    // A negative count marks a function with a varying number of arguments, which then stands in
    // the word behind the opcode.
    const size_t takes = step.function->arguments < 0 ? code_[at_ + 1] : step.function->arguments;
    step.place = int(takes);
    if (inRow() && purpose_ == LISTS) {
      // The terms of @MAX are counted, and of constants a distribution may give a constant.
      if (opcode == OP_MAX || opcode == OP_MIN || step.function->distribution || !step.function->scalar)
        return false;
      body_.row.push_back(step);
      return true;
    }
    // With one value on the stack, a function of two must have the running total as its other
    // operand. In a sum, the OP_ADD at depth 1 becomes body_.total and gets no step; addTo() does
    // its work.
    if (takes == 2 && depth_ == 1 && body_.assignments.empty()) {
      body_.total = opcode;
      depth_ = 0;
      return opcode == OP_ADD || opcode == OP_MUL || opcode == OP_MAX || opcode == OP_MIN;
    }
    if (takes > depth_) return false;
    // takes is unsigned, and the wrap around comes out right: depth 3 with 2 arguments gives 2.
    depth_ += 1 - takes;
    body_.steps.push_back(step);
    return depth_ <= DEPTH;
  }

  // Whether no member reads what the loop assigns, but for its own element.
  bool areApart() const {
    const auto& assignments = body_.assignments;
    for (size_t a = 0; a < assignments.size(); ++a) {
      const ASSIGNMENT& one = assignments[a];
      auto isSame = [&](const auto& other) { return other.set == one.set && other.place == one.place; };
      // Two assignments to the same attribute would depend on the order of members, so they are
      // refused.
      if (std::count_if(assignments.begin(), assignments.end(), isSame) > 1) return false;
      // Values are computed for a whole batch before they can be stored. X(I) = X(I) + 1 is fine,
      // while X(I) = X(I - 1) + 1 would read old values, and so would a later statement of the
      // body that reads X(I).
      for (const READ& read : reads_)
        if (isSame(read) && !(one.own && read.own && read.assignment == a + 1)) return false;
    }
    return true;
  }

  const VIEW<int> code_, parents_;
  const PURPOSE purpose_;
  BODY& body_;
  int at_ = 0, subscripts_ = 0, conditions_ = 0;
  size_t depth_ = 0;
  bool done_ = false, hastarget_ = false;
  bool always_ = true; // every member comes here
  std::vector<INNERLOOP> loops_;
  std::vector<READ> reads_;
};

bool LOOPCOLUMNS::begin(const ENGINESTATE& state, const VIEW<int>& code, int setup, const SETLOOPS& loops) {
  constexpr int ONCE = 32; // members from which on it pays to translate a loop that may not come again
  if (state.sets.NPENDING > 0) return false;
  auto place = std::find(setups_.begin(), setups_.end(), setup);
  if (place == setups_.end()) {
    // A loop not remembered takes the oldest slot, in turn.
    place = setups_.begin() + oldest_;
    oldest_ = (oldest_ + 1) % setups_.size();
    *place = setup;
    // A short loop is only noted at first: with 10 members it is translated when it comes again,
    // with 32 at once.
    if (loops.innermost().steps < ONCE) return false;
  }
  bodies_.resize(setups_.size());
  body_ = &bodies_[place - setups_.begin()];
  // The slot may still hold the body of the loop it replaced, so the setup is compared. A failed
  // translation is kept too, with usable false, and isn't tried again.
  if (body_->setup != setup) {
    const SETLOOPS::LOOP& loop = loops.innermost();
    *body_ = {};
    body_->setup = setup;
    body_->first = loop.first;
    body_->dimension = std::max(1, loop.dimension);
    body_->usable = TRANSLATOR(state, code, purpose_, *body_).translate();
  }
  if (!body_->usable) return false;
  columns_.resize(DEPTH * ROWS);
  // The buffers serve all bodies and only grow, so a small body doesn't shrink them for a larger
  // one.
  if (const size_t size = body_->dimension * ROWS; indices_.size() < size) indices_.resize(size);
  if (const size_t size = (body_->elements + 1) * ROWS; variables_.size() < size) variables_.resize(size);
  return true;
}

bool LOOPCOLUMNS::next(const ENGINESTATE& state, const VIEW<int>& code, SETLOOPS& loops) {
  const int depth = loops.depth();
  const SETLOOPS::LOOP before = loops.innermost();
  if (before.step >= before.steps) return false;
  int indices[SETLOOPS::MAXINDICES];
  // The indices are saved along with the loop, since taking members overwrites both, and a failed
  // batch must start again from the same member.
  std::copy_n(loops.INDEXSTACK + body_->first, body_->dimension, indices);
  takeMembers(loops);
  if (run(state, code, loops)) return true;
  while (loops.depth() > depth) loops.close();
  // Inner loops that a failed run left open are closed first, because innermost() must be the
  // outer loop again.
  loops.innermost() = before;
  std::copy_n(indices, body_->dimension, loops.INDEXSTACK + body_->first);
  return false;
}

void LOOPCOLUMNS::takeMembers(SETLOOPS& loops) {
  const SETLOOPS::LOOP& loop = loops.innermost();
  // The last batch may be shorter than ROWS. Index k of member i is kept at k * ROWS + i, so that
  // each index is a column of its own.
  for (count_ = 0; count_ < ROWS && loop.step < loop.steps; ++count_) {
    loops.next();
    members_[count_] = loops.member();
    for (int k = 0; k < body_->dimension; ++k)
      indices_[k * ROWS + count_] = loops.INDEXSTACK[body_->first + k];
  }
}

// One subscript of an element for each member: that of a plain index, or what has been computed in a column.
const int* LOOPCOLUMNS::subscript(const STEP& step, int k, const SETLOOPS& loops, const double* x,
                                  int* room) const {
  if (step.plain < 0) {
    for (int i = 0; i < count_; ++i) room[i] = MEMBERNUMBER(x[k * ROWS + i]);
    return room;
  }
  // An index of this loop differs by member and has a column already. One from another loop is the
  // same for the whole batch and fills the room.
  const int place = body_->subscripts[step.plain + k], own = place - body_->first;
  if (own >= 0 && own < body_->dimension) return &indices_[own * ROWS];
  std::fill_n(room, count_, loops.INDEXSTACK[place]);
  return room;
}

// The numbers of the set's members that an element's subscripts name. False: one is no member.
bool LOOPCOLUMNS::findMembers(const ENGINESTATE& state, const STEP& step, const SETLOOPS& loops,
                              const double* x, int* number) {
  const SETSTATE& sets = state.sets;
  const int set = step.set, count = count_, start = ints(state, sets.SETPARSTART)[set],
            dimension = ints(state, sets.SETPARSTART)[set + 1] - start;
  int outside = 0;
  // Members of a set that doesn't hold all combinations can't be counted out, so each tuple is
  // looked up.
  if (dimension > 0 && ints(state, sets.SETKIND)[set] != SET_ALL) {
    const int* index[MAXSETDIM];
    rooms_.resize(dimension * ROWS);
    for (int k = 0; k < dimension; ++k) index[k] = subscript(step, k, loops, x, &rooms_[k * ROWS]);
    for (int i = 0; i < count; ++i) {
      int tuple[MAXSETDIM];
      for (int k = 0; k < dimension; ++k) tuple[k] = index[k][i];
      number[i] = SETHASHFIND(state, set, tuple);
      outside |= number[i] < 1;
    }
    return !outside;
  }
  auto members = ints(state, sets.SETMEMBERCOUNT), parents = ints(state, sets.PRIMPARENTS);
  std::fill_n(number, count, 1);
  // With parents of 3 and 4 members, subscripts 2, 3 give first 2 and then (2 - 1) * 4 + 3 = 7.
  // Each subscript is checked on its own, since one out of range could still lead to the number of
  // another member.
  for (int k = 0; k < std::max(1, dimension); ++k) { // the last index runs fastest
    int room[ROWS];
    const int* index = subscript(step, k, loops, x, room);
    const int size = members[dimension > 0 ? parents[start + k] : set];
#pragma omp simd reduction(| : outside)
    for (int i = 0; i < count; ++i) outside |= (index[i] < 1) | (index[i] > size);
    if (outside) return false;
#pragma omp simd
    for (int i = 0; i < count; ++i) number[i] = (number[i] - 1) * size + index[i];
  }
  return true;
}

// The variables of an element, likewise.
bool LOOPCOLUMNS::findElements(const ENGINESTATE& state, const STEP& step, const SETLOOPS& loops,
                               const double* x, int* variable) {
  const SETSTATE& sets = state.sets;
  const int set = step.set, count = count_;
  auto attributes = ints(state, sets.SETATTRSTART);
  // The attributes of a member stand side by side. With start 10, 2 attributes and place 2, first
  // is 11 and member 3 has variable 11 + 2 * 2 = 15.
  const int width = attributes[set + 1] - attributes[set], start = ints(state, sets.SETVARSTART)[set],
            first = start + step.place - 1;
  if (ints(state, sets.SETDEFINED)[set] < 1 || start < 1) return false;
  if (step.kind == STEP::OWNELEMENT)
    std::copy_n(members_, count, variable);
  else if (!findMembers(state, step, loops, x, variable))
    return false;
#pragma omp simd
  for (int i = 0; i < count; ++i) variable[i] = first + (variable[i] - 1) * width;
  return true;
}

// Their values, as far as they are wanted. False: the ordinary way knows what to do.
bool LOOPCOLUMNS::read(const ENGINESTATE& state, const STEP& step, const int* variable, double* x,
                       STATE& known) const {
  auto values = reals(state, state.vars.VARPOINT);
  auto states = ints(state, state.vars.VARSTATE);
  // Computing values accepts data only, while the other purposes also take fixed variables as
  // known.
  const int count = count_, least = purpose_ == VALUES ? VS_DATA : VS_FIXED;
  int fixed = 0, lacking = 0;
  for (int i = 0; i < count; ++i) fixed += states[variable[i]] >= least;
  known = fixed == count ? KNOWN : fixed == 0 ? UNKNOWN : MIXED;
  if (known != KNOWN) {
    if (step.isSettled || purpose_ == LISTS) return false;
    if (purpose_ == UNKNOWNS) {
      // In a mixed column the known and unknown values can't be told apart later, so a missing
      // value anywhere refuses the batch.
      for (int i = 0; i < count && known == MIXED; ++i) lacking += std::isnan(values[variable[i]]);
      return lacking == 0;
    }
    auto answers = chars(state, state.vars.VARANSWER);
    // A variable that isn't data may still serve if its state or its answer shows that it has a
    // value; the column then counts as known.
    for (int i = 0; i < count; ++i)
      lacking += states[variable[i]] < VS_ASK && !ISANSWER(answers[variable[i]]);
    if (lacking > 0) return false;
    known = KNOWN;
  }
  // The ends lie count - 1 apart only if there is no gap between them, given that own members come
  // in ascending order. A set with several attributes fails this test for more than one member.
  if (step.kind == STEP::OWNELEMENT && count > 0 && variable[count - 1] - variable[0] == count - 1)
    std::copy_n(&values[variable[0]], count, x); // side by side
  else
    for (int i = 0; i < count; ++i) x[i] = values[variable[i]];
#pragma omp simd reduction(+ : lacking)
  // Only a value that is not a number differs from itself.
  for (int i = 0; i < count; ++i) lacking += x[i] != x[i];
  return lacking == 0;
}

// A function of the columns from `first` on, whose value takes the place of the first one. What depends on
// unknown variables isn't computed.
bool LOOPCOLUMNS::compute(const STEP& step, int first) {
  const int arguments = step.place, count = count_;
  double* result = column(first);
  // The greatest state among the arguments decides, so the order of the values of STATE matters.
  // Without arguments the result is known.
  const STATE known = arguments > 0 ? *std::max_element(known_ + first, known_ + first + arguments) : KNOWN;
  switch (step.opcode) {
#define OPERATOR(name, expression)                                                                           \
  case name: {                                                                                               \
    if (known != KNOWN) break;                                                                               \
    const double* second = result + ROWS;                                                                    \
    _Pragma("omp simd") for (int i = 0; i < count; ++i) {                                                    \
      const double a = result[i], b = second[i];                                                             \
      result[i] = expression;                                                                                \
    }                                                                                                        \
    break;                                                                                                   \
  }
    OPERATOR(OP_SUB, a - b)
    SIMPLEOPERATORS(OPERATOR)
#undef OPERATOR
  case OP_NEGATE:
    // Subtracting from 0 keeps 0 from becoming a negative zero.
    for (int i = 0; i < count; ++i) result[i] = 0 - result[i];
    break;
  default:
    if (known == MIXED) return false; // some members' values may be errors
    for (int i = 0; i < count_ && known == KNOWN; ++i) {
      double argument[DEPTH];
      // Arguments lie a column apart, but the routine wants them in a row.
      for (int k = 0; k < arguments; ++k) argument[k] = result[k * ROWS + i];
      result[i] = step.function->routine(argument, arguments);
      if (std::isnan(result[i])) return false;
    }
  }
  known_[first] = known;
  return true;
}

// Keeps the members whose value in a column isn't 0.
void LOOPCOLUMNS::filter(const double* chosen) {
  int left = 0;
  for (int i = 0; i < count_; ++i) {
    // Each member is copied and left moves on only if it stays, so a rejected one is overwritten
    // by the next. Values 1, 0, 1 keep members 0 and 2, with count 2. As left never passes i,
    // nothing unread is lost.
    members_[left] = members_[i];
    for (int k = 0; k < body_->dimension; ++k) indices_[k * ROWS + left] = indices_[k * ROWS + i];
    left += chosen[i] != 0;
  }
  count_ = left;
}

bool LOOPCOLUMNS::run(const ENGINESTATE& state, const VIEW<int>& code, SETLOOPS& loops) {
  const std::vector<STEP>& steps = body_->steps;
  int depth = 0;
  for (size_t at = 0; at < steps.size(); ++at) {
    const STEP& step = steps[at];
    double* x = column(depth); // the next free column; operands stand before it
    switch (step.kind) {
    case STEP::NUMBER:
      std::fill_n(x, count_, step.number);
      known_[depth++] = KNOWN;
      break;
    case STEP::INDEX:
      if (const int own = step.place - body_->first; own >= 0 && own < body_->dimension)
        std::copy_n(&indices_[own * ROWS], count_, x);
      else
        std::fill_n(x, count_, loops.INDEXSTACK[step.place]);
      known_[depth++] = KNOWN;
      break;
    case STEP::VARIABLE: {
      int* variable = &variables_[0];
      std::fill_n(variable, count_, step.place);
      if (!read(state, step, variable, x, known_[depth++])) return false;
      break;
    }
    case STEP::OWNELEMENT:
    case STEP::ELEMENT: {
      // Computed subscripts are taken off first, so the value lands in the column of the first
      // one. findElements() still reads them there, before read() overwrites them.
      depth -= step.computed;
      int* variable = &variables_[std::max(0, step.column) * ROWS];
      if (!findElements(state, step, loops, column(depth), variable)) return false;
      if (step.isRead && !read(state, step, variable, column(depth), known_[depth])) return false;
      depth += step.isRead;
      break;
    }
    case STEP::FUNCTION:
      // The result takes the place of the first argument; a function without arguments gets a new
      // column.
      depth -= step.place - 1;
      if (!compute(step, depth - 1)) return false;
      break;
    case STEP::IF: {
      depth -= 2;
      double* result = column(depth - 1);
      // Both values have been computed for all members by now, so a failure in the branch not
      // taken also ends the batch.
      for (int i = 0; i < count_; ++i) result[i] = result[i] != 0 ? result[ROWS + i] : result[2 * ROWS + i];
      break;
    }
    case STEP::FILTER: filter(column(--depth)); break;

    case STEP::LOOP: {
      const int set = code[step.place + 1];
      // A refusal may leave the inner loop open; next() closes it.
      if (ints(state, state.sets.SETDEFINED)[set] < 1 || !loops.open(state, code, step.place) ||
          loops.innermost().fixed) // which members there are depends on the member outside
        return false;
      break;
    }
    case STEP::TURN:
      if (loops.next()) break;
      loops.close();
      // One less than the target, because the for statement adds 1.
      at = step.place - 1;
      break;
    case STEP::GOTO: at = step.place - 1; break;
    case STEP::PARENS: break;
    }
  }
  // A value to assign that is infinite or not a number is left to the ordinary way. A total isn't
  // tested here.
  return std::all_of(body_->assignments.begin(), body_->assignments.end(), [&](const ASSIGNMENT& assignment) {
    const double* x = values(assignment);
    return std::all_of(x, x + count_, [](double value) { return std::isfinite(value); });
  });
}

void LOOPCOLUMNS::addTo(double& total) const {
  // The one value of each member is in column 0. Starting from the total so far lets batches
  // follow one another, and an empty batch leaves it as it was.
  const double* x = columns_.data();
  double a = total;
  switch (body_->total) {
  case OP_ADD:
    for (int i = 0; i < count_; ++i) a += x[i];
    break;
  case OP_MUL:
    for (int i = 0; i < count_; ++i) a *= x[i];
    break;
  case OP_MAX:
    for (int i = 0; i < count_; ++i) a = a > x[i] ? a : x[i];
    break;
  case OP_MIN:
    for (int i = 0; i < count_; ++i) a = a < x[i] ? a : x[i];
    break;
  }
  total = a;
}
