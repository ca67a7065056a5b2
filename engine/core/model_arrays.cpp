#include "engine/core/model_arrays.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/TALMOF02.h"
#include "engine/core/fields.h"
#include "engine/messages/messages.h"

namespace {

template <class T>
void release(ENGINESTATE& state, BLOCK<T>& block) {
  RLSBLK(state, block);
}
void release(ENGINESTATE& state, NAMES& names) {
  RLSBLK(state, names.pool);
  RLSBLK(state, names.hash);
}
template <class T>
void release(ENGINESTATE&, T&) {}

// Releases the blocks of a record and gives every field of it its first value.
template <class RECORD>
void empty(ENGINESTATE& state, RECORD& record) {
  EACHFIELD(record, [&](auto& field) { release(state, field); });
  record = {};
}

// The blocks whose handles stand in a block.
void releaseList(WORKSPACE& work, ENGINESTATE& state, BLOCK<BLOCK<int>> list, int count) {
  if (!list) return;
  for (int i = 1; i <= count; i++) RLSBLK(state, handles(work, state, list)[i]);
}

} // namespace
