// SETS sections: declares sets, their members and their attributes.
#include <algorithm>

#include "engine/compiler/actions.h"
#include "engine/compiler/member_lists.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"

namespace {

int currentSet(const ENGINESTATE& state) {
  return state.sets.NSETS;
}

// A new name must not be in use for anything else.
bool isFree(ENGINESTATE& state, COMPILERREC& rec) {
  int number;
  if (FINDNAMEINDEX(state, rec.scanned.text, number) == NAME_NONE) return true;
  state.errors.ERRTEXT = rec.scanned.text;
  fail(rec, MSG_NAMEINUSE);
  return false;
}

// Lists count from 1 and `count` is the last place in use. It moves only once there is room, so a
// failure leaves list and count in step.
[[nodiscard]] bool append(ENGINESTATE& state, BLOCK<int>& list, int& count, int value) {
  if (!makeRoom(state, list, count + 1)) return false;
  ints(state, list)[++count] = value;
  return true;
}

// Moves the condition's code from the instruction list to the store of the sets' conditions.
[[nodiscard]] bool storeCondition(ENGINESTATE& state, int set, int start) {
  // With start 40, NUMINS 52 and first 7, the 12 words 41 to 52 go to places 7 to 18, and the next
  // set's code starts at 19. NUMINS then falls back to 40, which drops them from the instruction
  // list.
  SETSTATE& sets = state.sets;
  int first = ints(state, sets.SETCONDSTART)[set], words = state.program.NUMINS - start;
  if (!makeRoom(state, sets.SETCONDCODE, first + words - 1)) return false;
  const int* code = ints(state, state.program.INSTRLIST).begin() + start;
  std::copy_n(code, words, ints(state, sets.SETCONDCODE).begin() + first - 1);
  ints(state, sets.SETCONDSTART)[set + 1] = first + words;
  state.program.NUMINS = start;
  return true;
}

} // namespace

void openSets(ENGINESTATE& state, COMPILERREC& rec) {
  if (!readSectionName(state, rec, rec.TOKEN == TK_SETSNAMED)) return;
  if (rec.SUBMODEL) return fail(rec, MSG_SETSINSUBMODEL);
  if (rec.INCALC) return fail(rec, MSG_SYNTAX);
  rec.INSETS = true;
}

void declareSet(ENGINESTATE& state, COMPILERREC& rec) {
  SETSTATE& sets = state.sets;
  if (!isFree(state, rec)) return;
  // The start arrays are written at set + 1, so growth comes one set early: with SETCAP 10, set 9
  // still fits, as its end stands at 10.
  if (sets.NSETS >= sets.SETCAP - 1 && !GROWOBJECTARRAYS(state)) return fail(rec, MSG_COMPILERMEMORY);
  if (!INSERTNAME(state, sets.SETNAMES, sets.NSETS, rec.scanned.text)) return fail(rec, MSG_COMPILERMEMORY);
  int set = sets.NSETS;
  ints(state, sets.SETKIND)[set] = SET_OPEN;
  // A set's entries run from its own start to just before the next set's. Setting the end to the
  // count plus one leaves the new set's lists empty, which holds only while it is the last set.
  ints(state, sets.SETPARSTART)[set + 1] = sets.NPRIMPARENTS + 1;
  ints(state, sets.SETDIRSTART)[set + 1] = sets.NDIRPARENTS + 1;
  ints(state, sets.SETATTRSTART)[set + 1] = sets.NATTRS + 1;
  auto conditions = ints(state, sets.SETCONDSTART);
  conditions[set + 1] = conditions[set];
  rec.SETDECL = {};
}

void addParent(ENGINESTATE& state, COMPILERREC& rec) {
  SETSTATE& sets = state.sets;
  int set = currentSet(state);
  // Only earlier sets are searched, so a set cannot be its own parent and parents have lower
  // numbers than their children.
  int parent = LOOKUPNAMEINRANGE(state, sets.SETNAMES, rec.scanned.text, 1, set - 1);
  if (parent < 1) return fail(rec, MSG_INVALIDSET);
  auto starts = ints(state, sets.SETPARSTART);
  int first = starts[parent], dimension = starts[parent + 1] - first;
  // A parent without parents of its own counts as one dimension. Two dimensions so far and a
  // parent of three make five, which must not exceed MAXSETDIM.
  if (sets.NPRIMPARENTS + 1 - starts[set] + std::max(dimension, 1) > MAXSETDIM)
    return fail(rec, MSG_ATTRIBUTEINDEXSPACE);

  bool done = append(state, sets.DIRPARENTS, sets.NDIRPARENTS, parent);
  if (dimension == 0) done = done && append(state, sets.PRIMPARENTS, sets.NPRIMPARENTS, parent);
  // A derived parent is replaced by its primitive sets: a parent over A and B, followed by C,
  // gives A, B, C. The list is fetched anew each time, since append may have moved it.
  for (int i = first; i < first + dimension && done; ++i)
    done = append(state, sets.PRIMPARENTS, sets.NPRIMPARENTS, ints(state, sets.PRIMPARENTS)[i]);
  if (!done) return fail(rec, MSG_COMPILERMEMORY);
  ints(state, sets.SETDIRSTART)[set + 1] = sets.NDIRPARENTS + 1;
  ints(state, sets.SETPARSTART)[set + 1] = sets.NPRIMPARENTS + 1;
}

void beginAttributes(ENGINESTATE&, COMPILERREC& rec) {
  rec.OPENHEADS = 0;
}

void declareAttribute(ENGINESTATE& state, COMPILERREC& rec) {
  SETSTATE& sets = state.sets;
  if (!isFree(state, rec)) return;
  // Room in ATTRSET comes first, so that no attribute is named without a place for its set.
  if (!makeRoom(state, sets.ATTRSET, sets.NATTRS + 1) ||
      !INSERTNAME(state, sets.ATTRNAMES, sets.NATTRS, rec.scanned.text))
    return fail(rec, MSG_COMPILERMEMORY);
  int set = currentSet(state);
  ints(state, sets.ATTRSET)[sets.NATTRS] = set;
  ints(state, sets.SETATTRSTART)[set + 1] = sets.NATTRS + 1;
}

void endSet(ENGINESTATE& state, COMPILERREC& rec) {
  int set = currentSet(state);
  if (rec.SETDECL.condition) {
    if (!storeCondition(state, set, rec.SETDECL.start)) return fail(rec, MSG_COMPILERMEMORY);
    rec.SETDECL.condition = false;
  }
  rec.OPENHEADS = 0;
  // Only a set with listed members is resolved here, after its condition has been stored.
  // RESOLVEOBJECT returns true on failure.
  if (ints(state, state.sets.SETMEMBERCOUNT)[set] > 0 && RESOLVEOBJECT(state, set)) fail(rec, MSG_REPORTED);
}

void closeSets(ENGINESTATE& state, COMPILERREC& rec) {
  rec.INSETS = false;
  endUnit(state, rec);
}

void addMember(ENGINESTATE& state, COMPILERREC& rec) {
  if (holdRangeStart(state, rec)) return;
  fail(rec, appendMember(state, currentSet(state), rec.scanned.text));
}

void endMemberRange(ENGINESTATE& state, COMPILERREC& rec) {
  expandRange(rec, [&](std::string_view name) { return appendMember(state, currentSet(state), name); });
}

void beginTuples(ENGINESTATE& state, COMPILERREC& rec) {
  int set = currentSet(state);
  // The parents must be resolved before the tuples, whose parts are members of them.
  if (RESOLVEOBJECTDEPS(state, set)) return fail(rec, MSG_REPORTED);
  ints(state, state.sets.SETKIND)[set] = SET_STORED;
}

void addTuplePart(ENGINESTATE& state, COMPILERREC& rec) {
  fail(rec, appendTuplePart(state, currentSet(state), rec.scanned.text, rec.SETDECL.tuple));
}

void endMembers(ENGINESTATE& state, COMPILERREC& rec) {
  int set = currentSet(state);
  // Parts left over mean that the list broke off inside a member: five names for a set of two
  // dimensions leave one.
  if (!rec.SETDECL.tuple.empty()) return fail(rec, MSG_TUPLELENGTH);
  // An empty list says that a derived set has no members, where a primitive one may still get them.
  if (ints(state, state.sets.SETKIND)[set] == SET_STORED && ints(state, state.sets.SETMEMBERCOUNT)[set] == 0)
    ints(state, state.sets.SETDEFINED)[set] = 1;
}
