/*
 * Computes the members of derived sets on demand. RESOLVEOBJECT walks up the parents with a stack
 * of its own, so a set is computed only once its parents are known; compute and computeMembers
 * then either record a bare member count or let enumerate list the tuples. SETDEFINED carries the
 * state between calls: above 0 is done, -1 is being computed, 0 is open. The validity checks
 * compute nothing, so their sets must have been resolved before.
 */
#include "engine/executors/object_resolution.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/core/model_arrays.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/error_context.h"
#include "engine/executors/machine.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/data_prompts.h"
#include "engine/session/interrupts.h"

namespace {

// Direct parents of a set.
struct PARENTS {
  int count = 0;
  int set[MAXSETDIM] = {};
};

PARENTS parentsOf(const ENGINESTATE& state, int set) {
  PARENTS parents;
  auto starts = ints(state, state.sets.SETDIRSTART);
  auto list = ints(state, state.sets.DIRPARENTS);
  for (int i = starts[set]; i < starts[set + 1]; ++i) parents.set[parents.count++] = list[i];
  return parents;
}

// With a second message, ERRARG[2] stays as it was while the first one is raised, and names the
// set only for the second.
FAILURE fail(ENGINESTATE& state, int set, int message, int second = 0) {
  if (second == 0) state.errors.ERRARG[2] = set;
  ERRMSH(state, message);
  if (second == 0) return MSG_REPORTED;
  state.errors.ERRARG[2] = set;
  ERRMSH(state, second);
  return MSG_REPORTED;
}

FAILURE failCondition(ENGINESTATE& state, int set, const RUNREC& run) {
  if (run.STATUS == MSG_REPORTED) return MSG_REPORTED;
  PUTERRORCONTEXT(state, run.ERRINFO);
  bool stopped = state.progress.INTLATCH != 0; // no fault of the condition
  return stopped ? fail(state, set, run.STATUS) : fail(state, set, run.STATUS, MSG_SETCONDITION);
}

// The condition of a set.
class CONDITION {
public:
  CONDITION(ENGINESTATE& state, int set)
      : state_(state), set_(set), machine_(state, state.sets.SETCONDCODE, EVALUATION) {}

  // Sets `error` once an error is reported.
  bool admits(const int tuple[], FAILURE& error) {
    auto starts = ints(state_, state_.sets.SETCONDSTART);
    machine_.tuple = tuple;
    // The last position is inclusive: starts of 10 and 25 run the words 10 to 24.
    machine_.run(starts[set_], starts[set_ + 1] - 1);
    if (machine_.record.STATUS != 0) {
      error = failCondition(state_, set_, machine_.record);
    } else if (machine_.unknown) {
      error = fail(state_, set_, MSG_VARIABLEINCONDITION);
    } else if (++asked_ % 256 == 0) {
      if (int reason = POLLINTERRUPT(state_)) error = fail(state_, set_, STOPMESSAGE(reason));
    }
    // Once `error` is set this result counts for nothing: enumerate looks at `error` before it
    // goes on and drops its list.
    return machine_.record.RESULT != 0;
  }

private:
  ENGINESTATE& state_;
  const int set_;
  MACHINE machine_;
  unsigned asked_ = 0;
};

// Lists the combinations of the parents' members that the condition admits, the last parent running fastest.
FAILURE enumerate(ENGINESTATE& state, int set, const PARENTS& parents, bool conditioned) {
  // offset[i] tells where parent i's part of the tuple begins: parents of 2 and 1 indices give 0,
  // 2, 3, and the last entry is the tuple's length. Each parent needs at least one member, as
  // counting starts at member 1; computeMembers sees to that.
  int offset[MAXSETDIM + 1] = {}, members[MAXSETDIM], counter[MAXSETDIM], indices[MAXSETDIM + 1];
  const int* tuple = indices + 1; // MEMBERTUPLE counts from 1
  auto take = [&](int i, int member) {
    counter[i] = member;
    // A primitive parent has no tuple, so its member number is the index itself.
    if (MEMBERTUPLE(state, parents.set[i], member, indices + offset[i]) < 1) indices[offset[i] + 1] = member;
  };
  for (int i = 0; i < parents.count; ++i) {
    offset[i + 1] = offset[i] + std::max(OBJECTDIM(state, parents.set[i]), 1);
    members[i] = ints(state, state.sets.SETMEMBERCOUNT)[parents.set[i]];
    take(i, 1);
  }
  int n = offset[parents.count];

  std::vector<int> tuples;
  std::optional<CONDITION> condition;
  if (conditioned) condition.emplace(state, set);
  for (FAILURE error;;) {
    if (!condition || condition->admits(tuple, error)) tuples.insert(tuples.end(), tuple, tuple + n);
    if (error) return error;
    // Counts like an odometer: parents at their last member go back to 1 and the next one to the
    // left moves on. Member counts 2 and 3 give (1,1), (1,2), (1,3), (2,1) and so on; i falls
    // below 0 after the sixth.
    int i = parents.count - 1;
    while (i >= 0 && counter[i] == members[i]) take(i--, 1);
    if (i < 0) break;
    take(i, counter[i] + 1);
  }

  BLOCK<int> list = handles(state, state.sets.SETMEMBERS)[set];
  if (!tuples.empty() && !SIZEBLK(state, list, tuples.size())) return fail(state, set, 0, MSG_SETMEMORY);
  handles(state, state.sets.SETMEMBERS)[set] = list;
  std::copy(tuples.begin(), tuples.end(), ints(state, list).begin());
  // Twelve numbers in tuples of 3 make 4 members. If the condition admitted none, nothing was
  // sized and the count is 0.
  ints(state, state.sets.SETMEMBERCOUNT)[set] = int(tuples.size() / n);
  if (!SETHASHREBUILD(state, set)) return fail(state, set, 0, MSG_SETMEMORY);
  return 0;
}

FAILURE computeMembers(ENGINESTATE& state, int set) {
  SETSTATE& sets = state.sets;
  PARENTS parents = parentsOf(state, set);
  auto conditions = ints(state, sets.SETCONDSTART);
  // Without a condition and without a stored parent the set is the full product, and its count is
  // enough. One stored parent forces the tuples to be listed.
  bool conditioned = conditions[set + 1] > conditions[set], stored = conditioned;
  if (conditioned && !PROMPTVALUES(state, PROMPT_DATA)) return MSG_REPORTED;
  int64_t combinations = 1;
  for (int i = 0; i < parents.count; ++i) {
    stored = stored || ints(state, sets.SETKIND)[parents.set[i]] == SET_STORED;
    combinations *= ints(state, sets.SETMEMBERCOUNT)[parents.set[i]];
    // Checked after each factor, so that the product stays small enough for the next one and for
    // the cast to int below.
    if (combinations > HUGECOUNT) return fail(state, set, 0, MSG_SETMEMORY);
  }
  ints(state, sets.SETKIND)[set] = stored ? SET_STORED : SET_ALL;
  if (stored && combinations > 0) return enumerate(state, set, parents, conditioned);
  ints(state, sets.SETMEMBERCOUNT)[set] = int(combinations);
  return 0;
}

// Computes a set whose parents are known.
FAILURE compute(ENGINESTATE& state, int set) {
  SETSTATE& sets = state.sets;
  WINDOZ(state.host.GUICONTEXT);
  bool derived = OBJECTDIM(state, set) > 0;
  // A derived set that has members already keeps them; only an empty one is computed.
  if (derived && ints(state, sets.SETMEMBERCOUNT)[set] == 0) {
    // RESOLVEOBJECT recognizes by the -1 that the set's own condition asks for it. The mark is
    // taken back on failure too, so the set is open again.
    ints(state, sets.SETDEFINED)[set] = -1;
    const FAILURE failure = computeMembers(state, set);
    ints(state, sets.SETDEFINED)[set] = 0;
    if (failure) return failure;
  }
  if (!RESERVEVARIABLES(state, set)) return fail(state, set, 0, MSG_SETMEMORY);
  ints(state, sets.SETDEFINED)[set] = 1;
  return 0;
}

} // namespace

FAILURE RESOLVEOBJECT(ENGINESTATE& state, int set) {
  // A primitive set without members stays open: data may still give it some.
  auto isKnown = [&](int s) {
    return ints(state, state.sets.SETDEFINED)[s] > 0 ||
           (ints(state, state.sets.SETMEMBERCOUNT)[s] == 0 && OBJECTDIM(state, s) == 0);
  };
  if (isKnown(set)) return 0;
  if (ints(state, state.sets.SETDEFINED)[set] < 0) { // its condition asks for itself
    state.errors.ERRARG[1] = set;
    return fail(state, set, MSG_UNALLOCATEDSET);
  }
  std::vector<int> waiting{set}; // a set stands below the parents that it waits for
  while (!waiting.empty()) {
    int top = waiting.back();
    if (!isKnown(top)) {
      // For C with the parents A and B the stack grows to C, A, B; B and A are computed and
      // popped, then C. A set pushed twice is known the second time and just popped.
      size_t before = waiting.size();
      PARENTS parents = parentsOf(state, top);
      for (int i = 0; i < parents.count; ++i)
        if (!isKnown(parents.set[i])) waiting.push_back(parents.set[i]);
      if (waiting.size() > before) continue;
      if (const FAILURE failure = compute(state, top)) return failure;
    }
    waiting.pop_back();
  }
  return 0;
}

FAILURE RESOLVEOBJECTDEPS(ENGINESTATE& state, int set) {
  PARENTS parents = parentsOf(state, set);
  for (int i = 0; i < parents.count; ++i)
    if (const FAILURE failure = RESOLVEOBJECT(state, parents.set[i])) {
      // Names the direct parent, even if the failure arose in a set further up.
      state.errors.ERRARG[2] = parents.set[i];
      return failure;
    }
  return 0;
}

bool ISMEMBERINDEXVALID(const ENGINESTATE& state, int set, int member) {
  return member >= 1 && member <= ints(state, state.sets.SETMEMBERCOUNT)[set];
}

bool ISTUPLEVALID(const ENGINESTATE& state, int set, const int tuple[]) {
  PARENTS parents = parentsOf(state, set);
  if (parents.count == 0) return ISMEMBERINDEXVALID(state, set, tuple[0]);
  for (int i = 0; i < parents.count; ++i) {
    int parent = parents.set[i], n = OBJECTDIM(state, parent);
    // With parents of 2 and 0 dimensions, the tuple 4, 1, 7 has (4, 1) looked up in the first, and
    // 7 checked against the second's member count.
    if (n < 1 ? !ISMEMBERINDEXVALID(state, parent, *tuple) : SETHASHFIND(state, parent, tuple) < 1)
      return false;
    tuple += std::max(n, 1);
  }
  return true;
}
