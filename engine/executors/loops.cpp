/*
 * Finds out from the instruction code which indices a loop's condition ties down, and narrows the
 * loop to the members that can pass. For that, open() follows the condition on a stack of terms,
 * sets the tied indices and leaves the loop ready to count, to read stored tuples or to run
 * through combinations. Combinations go on from the indices of the step before, so visit() has to
 * restore those when it starts in the middle. Open loops hold raw pointers into blocks, which
 * refresh() fetches again. INDEXLOOPS() reads the same conditions beforehand to make member
 * indexes.
 */
#include "engine/executors/loops.h"

#include <algorithm>
#include <cmath>

#include "engine/core/state.h"
#include "engine/executors/member_index.h"
#include "engine/executors/opcodes.h"
#include "engine/messages/display_names.h"

int STACKPOPS(const ENGINESTATE& state, const VIEW<int>& code, int position) {
  const OPCODEROW* row = FINDOPCODE(code[position]);
  if (!row || row->pops == WHOLESTACK) return -1;
  if (row->pops == BYCOUNT) return code[position + 1];
  if (row->pops != BYTUPLE) return row->pops;
  if (code[position] == OP_PUSHSR) return ints(state, state.sets.ROWNAMEDIM)[code[position + 1]];
  const int set = code[position + (code[position] == OP_PUSHS ? 2 : 1)];
  // A primitive set has dimension 0 but still takes one entry, and so does a set number below 1.
  return set < 1 ? 1 : std::max(1, OBJECTDIM(state, set));
}

namespace {

// A value on the stack of a loop's condition, as far as it matters for the members to visit.
struct TERM {
  enum { OTHER, INDEX, NUMBER } kind = OTHER;
  double value = 0;                   // place of the index, or the number
  std::vector<SETLOOPS::FIXED> fixed; // the value is 0 unless all of these hold
};

// Index = other index or number, where one side is an index of the loop and the other is not.
TERM equality(const TERM& a, const TERM& b, int first, int dimension) {
  // Either side may be the loop's own index. With first 3 and dimension 2, comparing places 4 and
  // 1 of the stack ties place 1 to outer 1.
  const TERM* sides[] = {&a, &b};
  for (int i = 0; i < 2; ++i) {
    const TERM &own = *sides[i], &other = *sides[1 - i];
    const int place = own.kind == TERM::INDEX ? int(own.value) - first : -1;
    if (place < 0 || place >= dimension) continue;
    // An index of this loop, or of one nested in its condition, changes while the loop runs, so it
    // ties nothing.
    if (other.kind == TERM::INDEX && other.value < first)
      return {TERM::OTHER, 0, {{place, int(other.value), 0}}};
    if (other.kind == TERM::NUMBER && std::fabs(other.value) < HUGECOUNT &&
        other.value == std::trunc(other.value))
      return {TERM::OTHER, 0, {{place, 0, int(other.value)}}};
  }
  return {};
}

// Reads the condition at a loop's head without running it: which of the loop's indices does it tie down?
// `first` is the place of the loop's first index.
std::vector<SETLOOPS::FIXED> readHead(const ENGINESTATE& state, const VIEW<int>& code, int setup, int first) {
  const int dimension = std::max(1, OBJECTDIM(state, code[setup + 1]));
  // SETUP with its set and GETNEXT with its jump target take four words.
  int position = setup + 4;
  while (code[position] == OP_LINEMARK) position += 2;
  if (code[position] != OP_BEGCND) return {};

  std::vector<TERM> stack;
  int depth = 1;
  for (position++;; position += INSTRWORDS(code, position)) {
    const int opcode = code[position];
    if (opcode == OP_BEGCND) ++depth;
    if (opcode == OP_ENDCND && --depth == 0) break;
    const int pops = STACKPOPS(state, code, position), size = int(stack.size());
    if (pops < 0 || pops > size) return {};

    // Instructions without a case leave a term that ties nothing, so an or drops the ties of both
    // sides. An and is 0 as soon as one side is, so it keeps them all.
    TERM result;
    switch (opcode) {
    case OP_PUSHX: result = {TERM::INDEX, double(code[position + 1]), {}}; break;
    case OP_PUSHN: result = {TERM::NUMBER, REALCONSTANT(code, position + 1), {}}; break;
    case OP_DUPETOS: result = stack.back(); break;
    case OP_CMPEQ: result = equality(stack[size - 2], stack[size - 1], first, dimension); break;
    case OP_AND:
      result.fixed = stack[size - 2].fixed;
      result.fixed.insert(result.fixed.end(), stack[size - 1].fixed.begin(), stack[size - 1].fixed.end());
      break;
    }
    stack.resize(size - pops);
    const int pushes = FINDOPCODE(opcode)->pushes;
    stack.resize(stack.size() + (pushes == BYCOUNT ? code[position + 1] : pushes), result);
  }
  // A condition that fails goes back to the head; one that goes elsewhere belongs to an @IFC in the loop.
  if (code[position + 1] != OP_IFGOTO || JUMPTARGET(code, position + 2) != setup + 2) return {};
  return stack.empty() ? std::vector<SETLOOPS::FIXED>() : stack.back().fixed;
}

} // namespace

bool SETLOOPS::open(const ENGINESTATE& state, const VIEW<int>& code, int position) {
  const int set = code[position + 1], dimension = OBJECTDIM(state, set), slots = std::max(1, dimension);
  if (depth_ == MAXLOOPS || NINDEX + slots > MAXINDICES) return false;

  auto members = ints(state, state.sets.SETMEMBERCOUNT);
  LOOP& loop = loops_[++depth_];
  // The loop starts with all members of the set; fix() can only lower that number.
  loop = {set, dimension, NINDEX + 1, 0, members[set], dimension == 0, 0, nullptr, nullptr};
  for (int i = 0; i < slots; ++i) INDEXSTACK[++NINDEX] = -HUGECOUNT;
  if (dimension && ints(state, state.sets.SETKIND)[set] < 0) {
    auto parents = ints(state, state.sets.PRIMPARENTS);
    const int start = ints(state, state.sets.SETPARSTART)[set];
    for (int i = 0; i < dimension; ++i) sizes_[loop.first + i] = members[parents[start + i]];
  }

  // Sixteen slots are shared by the low bits of the position: 5 and 21 displace each other, and
  // the head is then read again with its visits counted from 1. The ties hold places on the stack,
  // so a position must be opened with the same number of indices below it each time.
  HEAD& head = heads_[position & 15];
  if (head.position != position) head = {position, 0, readHead(state, code, position, loop.first)};
  ++head.visits;
  if (!head.fixed.empty()) fix(state, loop, head);
  findTuples(state, loop);
  return true;
}

void SETLOOPS::fix(const ENGINESTATE& state, LOOP& loop, const HEAD& head) {
  int* index = INDEXSTACK + loop.first;
  for (const FIXED& fixed : head.fixed) {
    // The first tie of an index wins. With i = 2 and i = 3 the loop goes to 2, and the condition,
    // which still runs, rejects it.
    if (loop.fixed >> fixed.place & 1) continue;
    loop.fixed |= uint64_t(1) << fixed.place;
    index[fixed.place] = fixed.outer ? INDEXSTACK[fixed.outer] : fixed.number;
  }
  if (loop.dimension == 0) {
    loop.steps = index[0] >= 1 && index[0] <= loop.steps;
    // A plain loop would write its step number, 1, over the tied index.
    loop.plain = false;
  } else if (ints(state, state.sets.SETKIND)[loop.set] < 0) {
    const int* size = sizes(loop);
    for (int i = 0; i < loop.dimension; ++i) {
      if (!(loop.fixed >> i & 1)) continue;
      // All combinations are there, so each tied index divides their number: sizes 3 and 4 give
      // 12, and tying the first leaves 4. A value out of range leaves none, and an empty set is
      // never divided by.
      loop.steps = index[i] >= 1 && index[i] <= size[i] ? loop.steps / size[i] : 0;
    }
  } else {
    bool indexed;
    auto matching = MATCHINGMEMBERS(state, loop.set, loop.fixed, index, indexed);
    // An index is made only from the second visit of a head on. Making it may move blocks, hence
    // the refresh of the loops around this one.
    if (!indexed && indexer && head.visits > 1 && INDEXMEMBERS(*indexer, loop.set, loop.fixed)) {
      matching = MATCHINGMEMBERS(state, loop.set, loop.fixed, index, indexed);
      refresh(state);
    }
    if (!indexed) {
      // Without an index the loop visits all members, and step() overwrites the indices set above.
      loop.fixed = 0;
      return;
    }
    loop.members = matching.data();
    loop.steps = int(matching.size());
  }
}

void SETLOOPS::visit(int first, int last) {
  LOOP& loop = innermost();
  loop.step = first - 1;
  loop.steps = std::min(loop.steps, last);
  if (loop.plain || loop.tuples || loop.step < 1) return;
  // step() counts on from the combination before the first.
  const int* size = sizes(loop);
  // Counted from 0. With sizes 3 and 4 and first 7, step is 6 and before is 5, which gives the
  // indices 2, 2; the next step makes them 2, 3.
  int before = loop.step - 1;
  for (int i = loop.dimension - 1; i >= 0; --i) {
    if (loop.fixed >> i & 1) continue;
    INDEXSTACK[loop.first + i] = before % size[i] + 1;
    before /= size[i];
  }
}

// The last index runs fastest.
void SETLOOPS::step(LOOP& loop) {
  int* index = INDEXSTACK + loop.first;
  if (loop.tuples) {
    const int member = loop.members ? loop.members[loop.step - 1] : loop.step;
    const int* tuple = loop.tuples + int64_t(member - 1) * loop.dimension;
    for (int i = 0; i < loop.dimension; ++i) index[i] = tuple[i];
  } else if (loop.step == 1) {
    for (int i = 0; i < loop.dimension; ++i)
      if (!(loop.fixed >> i & 1)) index[i] = 1;
  } else {
    const int* size = sizes(loop);
    for (int i = loop.dimension - 1; i >= 0; --i) {
      if (loop.fixed >> i & 1) continue;
      // Without a carry the indices further left stay as they are. With sizes 3 and 4, 1, 4
      // becomes 2, 1; tied indices are passed over.
      if (++index[i] <= size[i]) break;
      index[i] = 1;
    }
  }
}

void SETLOOPS::findTuples(const ENGINESTATE& state, LOOP& loop) {
  if (loop.dimension == 0 || ints(state, state.sets.SETKIND)[loop.set] < 0) return;
  loop.tuples = ints(state, handles(state, state.sets.SETMEMBERS)[loop.set]).begin();
}

void SETLOOPS::refresh(const ENGINESTATE& state) {
  for (int level = 1; level <= depth_; ++level) {
    // The step and the number of steps stay, so members added meanwhile are not visited by a loop
    // already open.
    LOOP& loop = loops_[level];
    findTuples(state, loop);
    if (!loop.members) continue;
    // The index may have been made afresh, after members were added: the old ones still come first.
    bool indexed;
    auto matching = MATCHINGMEMBERS(state, loop.set, loop.fixed, INDEXSTACK + loop.first, indexed);
    if (indexed) loop.members = matching.data();
  }
}

void INDEXLOOPS(ENGINESTATE& state) {
  auto code = ints(state, state.program.INSTRLIST);
  std::vector<int> open; // dimensions of the open loops
  // Follows NINDEX as open() and close() would change it, so that readHead() gets the right first
  // place.
  int indices = 0;
  for (int position = 1; position <= state.program.NUMINS;
       position += std::max(1, INSTRWORDS(code, position))) {
    if (code[position] == OP_POPSET) {
      indices -= open.back();
      open.pop_back();
    }
    if (code[position] != OP_SETUP) continue;
    const int set = code[position + 1];
    uint64_t positions = 0;
    for (const SETLOOPS::FIXED& fixed : readHead(state, code, position, indices + 1))
      positions |= uint64_t(1) << fixed.place;
    // An outermost loop can be tied to numbers only and gets no index here; a primitive set needs
    // none, as its index is the member's number.
    if (positions && indices > 0 && OBJECTDIM(state, set) > 0)
      (void)INDEXMEMBERS(state, set, positions); // else the loop looks through all members
    open.push_back(std::max(1, OBJECTDIM(state, set)));
    indices += open.back();
  }
}
