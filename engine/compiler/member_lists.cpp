/*
 * Reads the names of set members and stores them, one at a time or as ranges. The first name of a
 * range waits in SETDECL.rangestart until its last name is read; expandRange then passes the names
 * to a callback. appendMember puts names of primitive sets into the shared name table, while
 * appendTuplePart gathers member numbers until a derived set's tuple is full.
 */
#include "engine/compiler/member_lists.h"

#include "engine/core/member_ranges.h"
#include "engine/core/name_tables.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/set_members.h"

bool readSectionName(ENGINESTATE& state, COMPILERREC& rec, bool named) {
  if (named && (SCANNAMETOKEN(state).empty() || NEXTCHARACTER(state) != ':')) fail(rec, MSG_SYNTAX);
  if (rec.PARENDEPTH > 0) fail(rec, MSG_NORIGHTPAREN);
  if (!rec.OPSTACK.empty()) fail(rec, MSG_SYNTAX);
  return rec.NERR == 0;
}

bool holdRangeStart(ENGINESTATE& state, COMPILERREC& rec) {
  if (PEEKCHARACTER(state) != '.') return false;
  READERSTATE& reader = state.reader;
  int position = reader.BUFFPTR;
  // The look ahead moves a copy of BUFFPTR, and the -1 leaves CURLINE as it is, so the dots are
  // still unread afterwards.
  GETKX2(state, ' ', reader.INPUTBUF, position, reader.BUFFEND, -1);
  if (reader.INPUTBUF[position] != '.') return false; // a number such as .5
  rec.SETDECL.rangestart = rec.scanned.text;
  return true;
}

void expandRange(COMPILERREC& rec, const std::function<int(std::string_view)>& take) {
  int64_t size = RANGESIZE(rec.SETDECL.rangestart, rec.scanned.text);
  if (size < 0) return fail(rec, MSG_IMPLICITSET);
  // Tested before the first name is handed over, so nothing of an oversized range is added.
  if (size > HUGECOUNT / NAMEWIDTH) return fail(rec, MSG_COMPILERMEMORY);
  fail(rec, RANGEEXPAND(rec.SETDECL.rangestart, rec.scanned.text, take));
}

// A set may hold each member once.
static FAILURE failTwice(ENGINESTATE& state, int set, std::string member) {
  state.errors.ERRARG[2] = set;
  state.errors.ERRARG[3] = int(member.size());
  state.errors.ERRTEXT = std::move(member);
  return MSG_MEMBERTWICE;
}

FAILURE appendMember(ENGINESTATE& state, int set, std::string_view name) {
  SETSTATE& sets = state.sets;
  // The set's names have consecutive numbers: with low 5 and count 3 the search covers 5 to 7.
  const int count = ints(state, sets.SETMEMBERCOUNT)[set], low = ints(state, sets.SETFIRSTMEMBER)[set];
  if (count > 0 && LOOKUPNAMEINRANGE(state, sets.MEMBERNAMES, name, low, low + count - 1) > 0)
    return failTwice(state, set, std::string(name));
  if (!INSERTNAME(state, sets.MEMBERNAMES, sets.NMEMBERNAMES, name)) return MSG_COMPILERMEMORY;
  int& first = ints(state, sets.SETFIRSTMEMBER)[set];
  if (first == 0) first = sets.NMEMBERNAMES;
  ints(state, sets.SETMEMBERCOUNT)[set]++;
  return 0;
}

FAILURE appendTuplePart(ENGINESTATE& state, int set, std::string_view name, std::vector<int>& tuple) {
  SETSTATE& sets = state.sets;
  auto starts = ints(state, sets.SETPARSTART);
  // The tuple's size tells which part comes next. With starts[set] 4 and starts[set + 1] 6, the
  // first name is looked up in the set PRIMPARENTS[4], the second in PRIMPARENTS[5].
  int parent = ints(state, sets.PRIMPARENTS)[starts[set] + int(tuple.size())];
  int member = FINDMEMBERNAME(state, name, parent);
  if (member < 1) {
    state.errors.ERRTEXT = name;
    return MSG_NOTDERIVED;
  }
  tuple.push_back(member);
  if (int(tuple.size()) < starts[set + 1] - starts[set]) return 0;

  const MEMBERADDITION answer = SET_HASH_ADD_MEMBER(state, set, tuple.data());
  if (answer == MEMBER_KNOWN)
    return failTwice(state, set, SETMEMBERNAME(state, set, SETHASHFIND(state, set, tuple.data())));
  tuple.clear();
  // Indexed by the answer, so the order must follow the values of MEMBERADDITION.
  static constexpr int MESSAGES[] = {
      0, MSG_COMPILERMEMORY, MSG_MEMBERTWICE, MSG_REPORTED, MSG_NOTINPARENT, MSG_SETMEMORY};
  state.errors.ERRARG[2] = set;
  return MESSAGES[answer];
}
