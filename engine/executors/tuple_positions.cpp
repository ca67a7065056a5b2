/*
 * Leads from index tuples to members, variables and rows, and from a row back to its indices and
 * its value. Row frames in HROWFRAMES tie the row routines together: a named row holds the sets of
 * its indices and then as many member numbers, any other row the indices alone. EVALSTOREDCODE
 * gets the indices from ROWINDICES and runs the row's code with them.
 */
#include "engine/executors/tuple_positions.h"

#include <algorithm>
#include <atomic>

#include "engine/core/evaluator.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"

int TUPLETOPOSITION(const ENGINESTATE& state, int k, int set, const double value[], int last) {
  if (set < 1 || set > state.sets.NSETS) return 0;
  auto starts = ints(state, state.sets.SETPARSTART);
  int n = starts[set + 1] - starts[set], member;
  if (n < 1) {
    member = MEMBERNUMBER(value[last]);
    if (!ISMEMBERINDEXVALID(state, set, member)) return 0;
  } else {
    int tuple[MAXSETDIM];
    // The tuple is the top n values: with n = 2 and last = 5 it is value[4] and value[5].
    for (int i = 0; i < n; ++i) tuple[i] = MEMBERNUMBER(value[last - n + 1 + i]);
    member = SETHASHFIND(state, set, tuple);
    if (member < 1) return 0;
  }
  return k < 1 ? member : MEMBERVARIABLE(state, set, member, k);
}

int FINDOBJREFENTRY(ENGINESTATE& state, int name, const int members[], int count) {
  ROWSTATE& rows = state.rows;
  if (rows.NUMCON < 1) return 0;
  auto names = ints(state, rows.ROWNAMENO), starts = ints(state, rows.HROWFRAMESTART);
  auto frames = ints(state, rows.HROWFRAMES);
  // Rows are mostly asked for in their order, so the search goes on behind the last one found. Several
  // threads may search at once; whatever place they leave is a good one.
  std::atomic_ref<int> cursor(rows.ENTRYCURSOR);
  int row = cursor.load(std::memory_order_relaxed);
  for (int i = 0; i < rows.NUMCON; ++i) {
    // Goes round from the last row to row 1, so each row is tried once: from 4 of 5 the order is
    // 5, 1, 2, 3, 4.
    row = row < 1 || row >= rows.NUMCON ? 1 : row + 1;
    if (names[row] != name || starts[row + 1] - starts[row] != 2 * count) continue;
    // Only the second half of the frame, the member numbers, is compared.
    if (count > 0 && !std::equal(members, members + count, &frames[starts[row] + count])) continue;
    cursor.store(row, std::memory_order_relaxed);
    return row;
  }
  return 0;
}

int ROWINDICES(const ENGINESTATE& state, int row, int indices[]) {
  auto starts = ints(state, state.rows.HROWFRAMESTART);
  int first = starts[row], count = starts[row + 1] - first;
  if (ints(state, state.rows.ROWNAMENO)[row] > 0) { // the indices' sets stand before them
    // A named row with a frame of six entries has three indices, which begin at the fourth.
    count /= 2;
    first += count;
  }
  if (count > 0) std::copy_n(&ints(state, state.rows.HROWFRAMES)[first], count, indices);
  return count;
}

bool EVALSTOREDCODE(ENGINESTATE& state, int row, double& value) {
  int indices[MAXROWINDICES], count = ROWINDICES(state, row, indices);
  EVALRESULT result = EVALINSTR(state, state.program.INSTRLIST, ints(state, state.rows.HROWCODE)[row],
                                HUGECOUNT, indices, count);
  value = result.VALUE;
  return result.STATUS == 0;
}
