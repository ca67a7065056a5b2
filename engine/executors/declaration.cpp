// Statements of the model that say something about its variables: bounds, kinds, sets of variables,
// priorities.
#include <algorithm>
#include <cmath>

#include "engine/core/MEM.h"
#include "engine/core/name_tables.h"
#include "engine/executors/declaration.h"
#include "engine/executors/machine.h"
#include "engine/executors/uncertainty.h"
#include "engine/executors/variable_bounds.h"
#include "engine/session/interrupts.h"

namespace {
constexpr int CARDINALITY = 4; // SOSTYPE of @CARD

// Gatekeeper for both MARKDECLARED and MACHINE::declaration. A new kind of declaration has to be
// listed here and handled in declare, and needs a case in declaredPlaces when its variable isn't
// the first argument.
bool isDeclaration(int opcode) {
  switch (opcode) {
  case OP_BND:
  case OP_SEMIC:
  case OP_SLBND:
  case OP_SUBND:
  case OP_FREE:
  case OP_BIN:
  case OP_GIN:
  case OP_SOS1:
  case OP_SOS2:
  case OP_SOS3:
  case OP_CARD:
  case OP_PRIORITY:
  case OP_BLOCKROW:
  case OP_WARN: return true;
  default: return ISUNCERTAINTY(opcode);
  }
}

// The arguments that are the variables which a declaration is about; from 1 to 0: none.
std::pair<int, int> declaredPlaces(int opcode, int arguments) {
  switch (opcode) {
  case OP_BLOCKROW:
  case OP_BND:
  case OP_SEMIC:
  case OP_SOS1:
  case OP_SOS2:
  case OP_SOS3:
  case OP_CARD: return {2, 2};
  default: return ISUNCERTAINTY(opcode) ? UNCERTAINPLACES(opcode, arguments) : std::pair{1, 1};
  }
}

// PUSHV carries the number of its variable. PUSHS carries only an attribute's place and set, as
// the index is known no sooner than at run time, so the variables of all members are marked. The
// vector must already reach up to the highest variable number.
void markPushed(const ENGINESTATE& state, const int* instruction, std::vector<char>& marks) {
  if (instruction[0] == OP_PUSHV) marks[instruction[1]] = 1;
  if (instruction[0] != OP_PUSHS) return;
  const int place = instruction[1], set = instruction[2];
  auto attributes = ints(state, state.sets.SETATTRSTART);
  const int width = attributes[set + 1] - attributes[set];
  const int first = ints(state, state.sets.SETVARSTART)[set] + place - 1;
  // The attributes of one member lie side by side, so the next member's variable is a full width
  // further. With a start of 10, three attributes and place 2, the marks go to 11, 14, 17 and so
  // on.
  for (int j = 0; j < ints(state, state.sets.SETMEMBERCOUNT)[set]; ++j) marks[first + j * width] = 1;
}
} // namespace

// Walks the code in a straight line without running it and follows no jumps. A model of the stack
// holds, for each value, the position of the instruction that pushed it, which leads from a
// declaration's argument back to its variable.
void MARKDECLARED(const ENGINESTATE& state, int first, int last, std::vector<char>& marks) {
  auto code = ints(state, state.program.INSTRLIST);
  std::vector<int> stack; // the instructions that have pushed the values
  // A length below 1 still moves on by one word, so the walk ends.
  for (int position = first; position <= last; position += std::max(1, INSTRWORDS(code, position))) {
    const int opcode = code[position], size = int(stack.size());
    if (isDeclaration(opcode)) {
      const auto [from, to] = declaredPlaces(opcode, size);
      // Places count from 1 and the vector from 0. Capping at the size keeps code with too few
      // arguments from reading past the stack.
      for (int k = from; k <= std::min(to, size); ++k) markPushed(state, &code[stack[k - 1]], marks);
    }
    // A negative count empties the model. Otherwise three values and two pops leave one.
    const int pops = STACKPOPS(state, code, position);
    stack.resize(pops < 0 ? 0 : std::max(0, size - pops));
    const OPCODEROW* row = FINDOPCODE(opcode);
    // All values that one instruction pushes get its position; for BYCOUNT their number is in the
    // word after the opcode. An opcode without a row pushes nothing.
    if (row)
      stack.resize(stack.size() + (row->pushes == BYCOUNT ? code[position + 1] : row->pushes), position);
  }
}

// The number that an argument stands for; a variable with a known value counts as its value.
double MACHINE::numberArgument(int entry, int status) {
  use(entry);
  if (TAG[entry] != TAG_NUMBER && (TAG[entry] != TAG_VAR || unfixed(entry))) stop(status, 0, 0, IP);
  return VAL[entry];
}

// More than a check: the variable is also entered in DECLAREDVARS, so call this only for arguments
// that are really being declared.
int MACHINE::variableArgument(int entry, int status) {
  use(entry);
  if (TAG[entry] != TAG_VAR) stop(status, 0, 0, IP);
  record.DECLAREDVARS.push_back(AUX1[entry]);
  return AUX1[entry];
}

// What is said about a row is kept until the row is found.
void MACHINE::noteRow(int entry, ROWNOTE::KIND kind, int value, int status) {
  if (TAG[entry] != TAG_ROWNAME) stop(status);
  // The note is a copy of the row's entry; kind and value are set in the copy alone.
  record.ROWNOTES.push_back(rows_[AUX1[entry]]);
  record.ROWNOTES.back().kind = kind;
  record.ROWNOTES.back().value = value;
}

void MACHINE::bound(int variable, double lower, double upper) {
  if (const FAILURE failure = SETVARBOUNDS(state, variable, lower, upper)) stop(failure, variable);
}

// Appends to three parallel blocks that share one index from 1. The count is raised last, so when
// a block can't grow, the entries counted so far stay as they were.
void MACHINE::semicontinuous(int variable, double lower, double upper) {
  VARIABLESTATE& vars = state.vars;
  const int place = vars.NSEMICONT + 1;
  int size = vars.HSEMIVARS ? int(ints(state, vars.HSEMIVARS).size()) : 0, sizes[3];
  std::fill(std::begin(sizes), std::end(sizes), size);
  if (!GROWBLK(state, vars.HSEMIVARS, sizes[0], place) || !GROWBLK(state, vars.HSEMILB, sizes[1], place) ||
      !GROWBLK(state, vars.HSEMIUB, sizes[2], place))
    stop(MSG_SYSTEMMEMORY);
  ints(state, vars.HSEMIVARS)[place] = variable;
  reals(state, vars.HSEMILB)[place] = lower;
  reals(state, vars.HSEMIUB)[place] = upper;
  vars.NSEMICONT = place;
}

// The number of an SOS or cardinality set, which its first use declares.
int MACHINE::variableSet(std::string label, int type) {
  VARIABLESTATE& vars = state.vars;
  UPCASELINE(label);
  // Runs of blanks shrink to one and the blanks left turn into commas, so "A  B" and "A B" both
  // become "A,B" and name the same set. The length is tested afterwards.
  label.erase(std::unique(label.begin(), label.end(), [](char a, char b) { return a == ' ' && b == ' '; }),
              label.end());
  std::replace(label.begin(), label.end(), ' ', ',');
  if (label.size() > NAMEWIDTH) stop(MSG_LONGLABEL);
  int set = LOOKUPNAME(state, vars.SOSNAMES, label);
  if (set >= 1) {
    if (ints(state, vars.SOSTYPE)[set] != type) stop(MSG_MIXEDLABEL);
    return set;
  }
  // The number is fixed before INSERTNAME receives NSOSSETS; nothing here raises that count.
  set = vars.NSOSSETS + 1;
  int sizes[] = {vars.SOSCAP, vars.SOSCAP};
  if (!GROWBLK(state, vars.SOSTYPE, sizes[0], set) || !GROWBLK(state, vars.SOSCARD, sizes[1], set) ||
      !INSERTNAME(state, vars.SOSNAMES, vars.NSOSSETS, label))
    stop(MSG_SYSTEMMEMORY);
  // One capacity serves both blocks, so it has to be the smaller: 20 and 16 give 16.
  vars.SOSCAP = std::min(sizes[0], sizes[1]);
  ints(state, vars.SOSTYPE)[set] = type;
  // -1 means that no limit has been given yet, since 0 is a valid limit.
  ints(state, vars.SOSCARD)[set] = -1;
  return set;
}

// @SOS1, @SOS2, @SOS3, @CARD: a label, and a variable or, for @CARD, the limit.
void MACHINE::setMember(int type) {
  if (SP != 2) stop(MSG_DOMAINUSE, 0, 0, IP);
  if (TAG[1] != TAG_TEXT) stop(MSG_LABELEXPECTED, 0, 0, IP);
  // For @CARD, a number or a variable with a known value is the limit, and a variable still open
  // is a member. The SOS types take open variables only.
  const bool limit = type == CARDINALITY && (TAG[2] != TAG_VAR || !unfixed(2));
  const double count = limit ? numberArgument(2) : 0;
  const int variable = limit ? 0 : variableArgument(2);
  if (!limit && !unfixed(2)) stop(MSG_DOMAINUSE, 0, 0, IP);

  VARIABLESTATE& vars = state.vars;
  // Limit and members may come in either order, as whichever is first creates the set.
  const int set = variableSet(text(1), type);
  if (limit) {
    int& card = ints(state, vars.SOSCARD)[set];
    // A second limit for the same set is refused too, even if it equals the first.
    if (!ISWHOLE(count) || count < 0 || count > HUGECOUNT || card != -1) stop(MSG_DOMAINUSE, 0, 0, IP);
    card = int(std::lround(count));
    return;
  }
  const int place = vars.NSOSMEMBERS + 1;
  int sizes[] = {vars.SOSMEMBERCAP, vars.SOSMEMBERCAP};
  if (!GROWBLK(state, vars.SOSMEMBERVAR, sizes[0], place) ||
      !GROWBLK(state, vars.SOSMEMBERSET, sizes[1], place))
    stop(MSG_SYSTEMMEMORY);
  vars.SOSMEMBERCAP = std::min(sizes[0], sizes[1]);
  ints(state, vars.SOSMEMBERVAR)[place] = variable;
  ints(state, vars.SOSMEMBERSET)[place] = set;
  vars.NSOSMEMBERS = place;
}

// Whether all variables that the statement names are known, but for those that it declares: the arguments
// from first to last.
bool MACHINE::isSettled(int first, int last) const {
  auto isdeclared = [&](int variable) {
    for (int entry = first; entry <= last; ++entry)
      if (TAG[entry] == TAG_VAR && AUX1[entry] == variable) return true;
    return false;
  };
  // Starts where the variables of the last stored row end, so only those collected since then
  // count. A level of HUGECOUNT marks a variable that isn't known yet.
  for (size_t i = record.ROWS.empty() ? 0 : record.ROWS.back().varsend; i < record.ROWVARS.size(); ++i)
    if (VARLEVEL[record.ROWVARS[i]] == HUGECOUNT && !isdeclared(record.ROWVARS[i])) return false;
  return true;
}

// A declaration applies once, in the pass in which its arguments and the conditions around it are settled.
bool MACHINE::takesEffect() {
  // Asking has an effect: a yes also records the statement as done. Callers therefore ask only
  // once the arguments are settled.
  if (INCOMPLETE || isFinished()) return false;
  // The key is the statement, the number of open indices and the indices themselves: statement 40
  // with indices 2 and 5 adds 40, 2, 2, 5. The count tells where an entry ends.
  record.DECLARED.insert(record.DECLARED.end(), {STMTPOS, loops.NINDEX});
  record.DECLARED.insert(record.DECLARED.end(), loops.INDEXSTACK + 1, loops.INDEXSTACK + 1 + loops.NINDEX);
  return true;
}

// @WARN: a text and a condition, which may have to wait for the variables that it names.
void MACHINE::warning() {
  if (SP != 2 || TAG[1] != TAG_TEXT) stop(MSG_WARNUSE, 0, 0, IP);
  use(2);
  // The range 1 to 0 is empty, so no variable is exempt. In the next branch takesEffect comes
  // before the condition, so the statement is recorded even if the condition is 0 and no box
  // appears.
  if (!isSettled(1, 0)) {
    record.UNFINISHED = true;
  } else if (takesEffect() && VAL[2] != 0 && ATWARNBOX(state, text(1))) {
    stop(MSG_INTERRUPT);
  }
}

// False leaves IP alone, so the caller can try the opcode elsewhere. Otherwise IP has moved past
// the instruction, whether the declaration applied or has to wait.
bool MACHINE::declaration(int opcode) {
  if (!isDeclaration(opcode)) return false;
  IP += INSTRWORDS(CODE, IP);
  if (opcode == OP_WARN) {
    warning();
    return true;
  }
  // A negative pops means a varying number of arguments, which isn't tested here; setMember, for
  // one, tests SP itself. Each declaration opcode needs a row in the opcode table, as the result
  // is used without a test for null.
  if (const int count = FINDOPCODE(opcode)->pops; count >= 0 && SP != count)
    stop(MSG_DOMAINUSE, 0, 0, IP - 1);
  const auto [first, last] = declaredPlaces(opcode, SP);
  if (!isSettled(first, last)) {
    if (!INCOMPLETE) record.UNFINISHED = record.WAITING = true;
  } else if (takesEffect()) {
    declare(opcode);
  }
  if (opcode == OP_SPCHANCE) endStatement(); // it has no end of its own
  return true;
}

void MACHINE::declare(int opcode) {
  if (ISUNCERTAINTY(opcode)) uncertainty(opcode);
  switch (opcode) {
  case OP_BND:
  case OP_SEMIC: {
    // The variable stands between its bounds. Equal bounds pass the test below.
    const double lower = numberArgument(1), upper = numberArgument(3);
    const int variable = variableArgument(2);
    if (lower > upper) stop(MSG_CONFLICTINGBOUNDS, variable);
    if (opcode == OP_BND)
      bound(variable, lower, upper);
    else
      semicontinuous(variable, lower, upper);
    break;
  }
  case OP_SLBND: {
    const int variable = variableArgument(1);
    // The side that isn't named keeps its present value: bounds 0 and 10 with a new lower bound of
    // 3 become 3 and 10.
    bound(variable, numberArgument(2), VARBOUNDS(state, variable).upper);
    break;
  }
  case OP_SUBND: {
    const int variable = variableArgument(1);
    bound(variable, VARBOUNDS(state, variable).lower, numberArgument(2));
    break;
  }
  case OP_FREE: bound(variableArgument(1), 0, -ENGINEINF); break;
  case OP_BIN:
  case OP_GIN: {
    const int variable = variableArgument(1);
    ints(state, state.vars.VARINTFLAG)[variable] = 1;
    if (opcode == OP_BIN) bound(variable, 0, 1);
    break;
  }
  case OP_SOS1:
  case OP_SOS2:
  // Yields types 1 to 3 only while the three opcodes are neighbours in falling order: if OP_SOS2
  // is OP_SOS1 - 1, it gives 2.
  case OP_SOS3: setMember(OP_SOS1 - opcode + 1); break;
  case OP_CARD: setMember(CARDINALITY); break;
  case OP_PRIORITY: {
    const int variable = variableArgument(1);
    // Clamped before the cast, because a double outside the range of int has no defined
    // conversion. The fraction is dropped: 2.7 becomes 2, and -5 becomes 0.
    const double priority = std::clamp(numberArgument(2), 0.0, double(HUGECOUNT));
    state.vars.PRIORITYLIST.push_back({variable, int(priority)});
    break;
  }
  case OP_BLOCKROW: {
    const double block = numberArgument(1);
    if (!ISWHOLE(block) || block < 0 || block > HUGECOUNT) stop(MSG_BLOCKROWUSE);
    noteRow(2, ROWNOTE::BLOCK, int(std::lround(block)), MSG_BLOCKROWUSE);
    break;
  }
  }
  // Declaring may have made blocks grow and so move, hence the refresh before the next
  // instruction.
  refresh();
}
