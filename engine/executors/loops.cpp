#include "engine/executors/loops.h"

#include "engine/core/state.h"

bool SETLOOPS::open(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code, int position) {
  const int set = code[position + 1];
  auto start = ints(work, state, state.sets.SETPARSTART);
  const int dimension = start[set + 1] - start[set], slots = dimension ? dimension : 1;
  if (depth_ == MAXLOOPS || NINDEX + slots > MAXINDICES) return false;

  LOOP& loop = loops_[++depth_];
  loop = {set, dimension, NINDEX + 1, 0, ints(work, state, state.sets.SETMEMBERCOUNT)[set], nullptr};
  for (int i = 0; i < slots; i++) INDEXSTACK[++NINDEX] = -HUGECOUNT;
  if (dimension && ints(work, state, state.sets.SETKIND)[set] < 0) {
    auto parents = ints(work, state, state.sets.PRIMPARENTS);
    auto count = ints(work, state, state.sets.SETMEMBERCOUNT);
    for (int i = 0; i < dimension; i++) sizes_[loop.first + i] = count[parents[start[set] + i]];
  }
  refresh(work, state);
  return true;
}

// The last index runs fastest.
bool SETLOOPS::step(LOOP& loop) {
  int* index = INDEXSTACK + loop.first;
  if (loop.tuples) {
    const int* tuple = loop.tuples + int64_t(loop.member - 1) * loop.dimension;
    for (int i = 0; i < loop.dimension; i++) index[i] = tuple[i];
  } else if (loop.member == 1) {
    for (int i = 0; i < loop.dimension; i++) index[i] = 1;
  } else {
    const int* size = sizes_ + loop.first;
    for (int i = loop.dimension - 1; ++index[i] > size[i]; i--) index[i] = 1;
  }
  return true;
}

void SETLOOPS::close() {
  const LOOP& loop = loops_[depth_--];
  NINDEX = loop.first - 1;
}

void SETLOOPS::refresh(WORKSPACE& work, const ENGINESTATE& state) {
  for (int level = 1; level <= depth_; level++) {
    LOOP& loop = loops_[level];
    if (loop.dimension && ints(work, state, state.sets.SETKIND)[loop.set] >= 0)
      loop.tuples = ints(work, state, handles(work, state, state.sets.SETMEMBERS)[loop.set]).begin();
  }
}
