/*
 * Sizes, fills, moves and releases the parallel blocks of the model state, walking the fields of
 * each record so that a family keeps one length. Scalar variables fill the variable arrays from
 * the front and attribute elements from the back, with the free entries between them. Growth
 * therefore moves the back part and renumbers what points into it. A capacity is raised only after
 * its blocks have been sized, so a failure leaves the recorded one as it was. Stage arrays are
 * sized along only while SPMODE is 0 or more.
 */
#include "engine/core/model_arrays.h"

#include <algorithm>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/threads.h"
#include "engine/messages/errmsh.h"
#include "platform/numerics/parallel.h"

namespace {

constexpr int MINGROWTH = 256;

// Sizes every block of a record, until one has no memory.
template <class RECORD>
[[nodiscard]] bool sizeAll(ENGINESTATE& state, RECORD& arrays, int n) {
  // After the first failure no further block is sized, but those already done keep their new size.
  bool done = true;
  EACHFIELD(arrays, [&](auto& block) { done = done && SIZEBLK(state, block, n); });
  return done;
}

template <class T>
void release(ENGINESTATE& state, BLOCK<T>& block) {
  RLSBLK(state, block);
}
void release(ENGINESTATE& state, NAMES& names) {
  RLSBLK(state, names.pool);
  RLSBLK(state, names.hash);
}
// Takes the fields that are neither blocks nor name tables, so that `empty` can walk records of
// mixed content.
template <class T>
void release(ENGINESTATE&, T&) {}

// Releases every block of a record and gives its fields their first values.
template <class RECORD>
void empty(ENGINESTATE& state, RECORD& record) {
  EACHFIELD(record, [&](auto& field) { release(state, field); });
  record = RECORD{};
}

// Releases the blocks whose handles stand in entries 1 to count, not the list itself. It must run
// before the list goes, or the inner handles are lost.
void releaseListed(ENGINESTATE& state, BLOCK<BLOCK<int>> list, int count) {
  if (!list) return;
  for (int i = 1; i <= count; ++i) RLSBLK(state, handles(state, list)[i]);
}

// Blocks that were not allocated are skipped, so optional arrays need no test in the callers.
template <class RECORD, class VISIT>
void eachArray(ENGINESTATE& state, RECORD& arrays, VISIT visit) {
  EACHFIELD(arrays, [&](auto& block) {
    if (block) visit(elements(state, block));
  });
}

// The same for all arrays with one entry a variable.
template <class VISIT>
void eachVariableArray(ENGINESTATE& state, VISIT visit) {
  eachArray(state, static_cast<VARIABLEARRAYS&>(state.vars), visit);
  eachArray(state, static_cast<VARIABLESTAGES&>(state.vars), visit);
}

// Fills entries first to last, both included and counted from 1, divided among the threads. A
// missing block or an empty range is passed over, so the stage arrays can be cleared in a model
// that has none.
template <class T>
void fill(ENGINESTATE& state, BLOCK<T> block, int first, int last, T value) {
  if (block && first <= last) {
    T* start = elements(state, block).begin() + first - 1;
    RUNSTRETCHES(GETNUMTHREADS(state), int64_t{last} - first + 1,
                 [&](int begin, int end) { std::fill(start + begin, start + end, value); });
  }
}

// Prompts name variables by number and follow them.
template <class MOVE>
void movePrompts(ENGINESTATE& state, MOVE move) {
  auto moveAll = [&](BLOCK<int> prompts, int count) {
    for (int i = 1; i <= count; ++i) move(ints(state, prompts)[i]);
  };
  moveAll(state.vars.DATAPROMPTS, state.vars.NDATAPROMPTS);
  moveAll(state.vars.INITPROMPTS, state.vars.NINITPROMPTS);
}

} // namespace

bool GROWOBJECTARRAYS(ENGINESTATE& state) {
  SETSTATE& sets = state.sets;
  int old = sets.SETCAP, now = old + 32;
  if (!sizeAll(state, static_cast<SETARRAYS&>(sets), now)) return false;
  eachArray(state, static_cast<SETARRAYS&>(sets), [&](auto array) {
    std::fill(array.begin() + old, array.begin() + now, std::decay_t<decltype(array[1])>{});
  });
  // Only the first growth sets these; later ones must not touch starts already in use. The size of
  // a set's share is the difference of neighbours, as RESERVEVARIABLES takes it from SETATTRSTART,
  // so the first one needs a value before any set exists.
  if (old == 0)
    for (BLOCK<int> starts : {sets.SETPARSTART, sets.SETDIRSTART, sets.SETATTRSTART, sets.SETCONDSTART})
      ints(state, starts)[1] = 1;
  sets.SETHASH.resize(now + 1);
  sets.SETCAP = now;
  return true;
}

bool SIZEVARARRAYS(ENGINESTATE& state, int n) {
  return sizeAll(state, static_cast<VARIABLEARRAYS&>(state.vars), n) &&
         (state.stoch.SPMODE < 0 || sizeAll(state, static_cast<VARIABLESTAGES&>(state.vars), n));
}

namespace {
void clearStages(ENGINESTATE& state, int first, int last) {
  fill(state, state.vars.VARSTAGE, first, last, HUGECOUNT);
  fill(state, state.vars.SPRVDIST, first, last, 0);
  fill(state, state.vars.VARSTAGESET, first, last, 0);
}

void clearRowStages(ENGINESTATE& state, int first, int last) {
  fill(state, state.rows.ROWSTAGE, first, last, HUGECOUNT);
  fill(state, state.rows.ROWSTAGESET, first, last, 0);
  fill(state, state.rows.HROWCHANCE, first, last, 0);
}
} // namespace

void CLEARVARIABLES(ENGINESTATE& state, int first, int last) {
  VARIABLESTATE& vars = state.vars;
  double infinity = ENGINEINF;
  fill(state, vars.VARPOINT, first, last, VARUNSET);
  fill(state, vars.VARREDCOST, first, last, 0.0);
  fill(state, vars.VARLOWER, first, last, 0.0);
  fill(state, vars.VARUPPER, first, last, state.options.NONNEG == 1 ? infinity : -infinity);
  fill(state, vars.VARSTATE, first, last, VS_OPEN);
  fill(state, vars.VARLEVEL, first, last, HUGECOUNT);
  fill(state, vars.VARINTFLAG, first, last, 0);
  fill<char>(state, vars.VARANSWER, first, last, ANSWER_NONE);
  clearStages(state, first, last);
}

bool SIZEROWARRAYS(ENGINESTATE& state, int n) {
  // Row arrays have one entry more than the capacity, except that 0 stays 0.
  const int entries = n > 0 ? n + 1 : 0;
  return sizeAll(state, static_cast<ROWARRAYS&>(state.rows), entries) &&
         SIZEBLK(state, state.solution.ROWSLACKVAL, entries) &&
         SIZEBLK(state, state.solution.ROWDUAL, entries) &&
         (!state.rows.ROWBLOCK || SIZEBLK(state, state.rows.ROWBLOCK, entries)) &&
         (state.stoch.SPMODE < 0 || sizeAll(state, static_cast<ROWSTAGES&>(state.rows), entries));
}

bool GROWROWARRAYS(ENGINESTATE& state, int more) {
  int old = state.rows.ROWCAP;
  // Added in 64 bits, so that a huge request is refused by the test below instead of overflowing.
  int64_t now = int64_t{old} + std::max(more, MINGROWTH);
  if (now >= HUGECOUNT || !SIZEROWARRAYS(state, int(now))) return false;
  state.rows.ROWCAP = int(now);
  // The extra entry shifts the first new one: from capacity 256 to 512 the entries grow from 257
  // to 513, and 258 to 513 are cleared. At the first growth entry 1 is new too.
  int first = old == 0 ? 1 : old + 2, last = state.rows.ROWCAP + 1;
  fill(state, state.solution.ROWSLACKVAL, first, last, 0.0);
  fill(state, state.solution.ROWDUAL, first, last, 0.0);
  fill(state, state.rows.ROWBLOCK, first, last, 0);
  clearRowStages(state, first, last);
  return true;
}

bool GROWVARARRAYS(ENGINESTATE& state, int more) {
  // The lists of late members hold variable numbers, which the plain shift below does not adjust.
  // REPACKVARARRAYS enlarges the arrays and dissolves those lists in one go.
  if (state.sets.NPENDING > 0) return REPACKVARARRAYS(state, more);
  VARIABLESTATE& vars = state.vars;
  int old = vars.NVARCAP, top = vars.NTOPVARS, shift = std::max(more, MINGROWTH);
  if (int64_t{old} + shift >= HUGECOUNT || !SIZEVARARRAYS(state, old + shift)) return false;
  vars.NVARCAP = old + shift;

  // Copies from the back, because source and target overlap when there are more attribute elements
  // than the shift. With capacity 256, 10 elements and a shift of 256, entries 247 to 256 go to
  // 503 to 512, and 247 to 502 are then cleared.
  eachVariableArray(state, [&](auto array) {
    std::copy_backward(array.begin() + old - top, array.begin() + old, array.begin() + old + shift);
  });
  CLEARVARIABLES(state, old - top + 1, vars.NVARCAP - top);
  if (top == 0) return true;
  // A start of 0 marks a set without variables and must stay 0.
  for (int set = 1; set <= state.sets.NSETS; ++set)
    if (int& start = ints(state, state.sets.SETVARSTART)[set]; start > 0) start += shift;
  movePrompts(state, [&](int& variable) {
    // Scalar variables stay in front and keep their numbers.
    if (variable > old - top) variable += shift;
  });
  return true;
}

int ADDSCALARVARIABLE(ENGINESTATE& state, std::string_view name) {
  VARIABLESTATE& vars = state.vars;
  // The arrays are full when the front and back parts meet.
  if (vars.NSCALARVARS + vars.NTOPVARS >= vars.NVARCAP && !GROWVARARRAYS(state, vars.NVARCAP / 4)) return 0;
  // INSERTNAME raises NSCALARVARS itself, so the count is afterwards the number of the new
  // variable.
  if (!INSERTNAME(state, state.sets.SCALARNAMES, vars.NSCALARVARS, name)) return 0;
  vars.NUMVAR = vars.NSCALARVARS + vars.NTOPVARS;
  return vars.NSCALARVARS;
}

bool RESERVEVARIABLES(ENGINESTATE& state, int set) {
  VARIABLESTATE& vars = state.vars;
  auto attributes = ints(state, state.sets.SETATTRSTART);
  // One variable for each attribute of each member: 3 attributes and 4 members need 12.
  int64_t needed =
      int64_t{attributes[set + 1] - attributes[set]} * ints(state, state.sets.SETMEMBERCOUNT)[set];
  if (needed == 0 || ints(state, state.sets.SETVARSTART)[set] > 0) return true;
  int64_t missing = vars.NSCALARVARS + vars.NTOPVARS + needed - vars.NVARCAP;
  if (missing > HUGECOUNT / 2) return false;
  if (missing >= 0 && !GROWVARARRAYS(state, std::max(int(missing), vars.NVARCAP / 4))) return false;
  // Comes after the growth, which may change NVARCAP. The set is put in front of the elements
  // already there: with capacity 512, 10 elements and 12 more, NTOPVARS is 22 and the set starts
  // at 491.
  vars.NTOPVARS += int(needed);
  vars.NUMVAR = vars.NSCALARVARS + vars.NTOPVARS;
  ints(state, state.sets.SETVARSTART)[set] = vars.NVARCAP - vars.NTOPVARS + 1;
  return true;
}

bool REPACKVARARRAYS(ENGINESTATE& state, int increment) {
  // Without late members nothing happens, and `increment` is not applied either.
  if (state.sets.NPENDING < 1) return true;
  VARIABLESTATE& vars = state.vars;
  SETSTATE& sets = state.sets;
  int old = vars.NVARCAP;
  int64_t now = int64_t{old} + increment;
  if (now >= HUGECOUNT || !SIZEVARARRAYS(state, int(now))) return false;
  vars.NVARCAP = int(now);
  sets.NPENDING = 0;

  // Where each variable goes: sets in their order at the end of the arrays, late members behind the others.
  std::vector<int> target(old + 1, 0);
  // Scalar variables keep their places; a target of 0 marks an entry that was free.
  for (int v = 1; v <= vars.NSCALARVARS; ++v) target[v] = v;
  int to = vars.NVARCAP + 1;
  // Hands out places from the end downwards, so whatever comes last in the arrays has to be placed
  // first. That is why both the sets and their late members are walked backwards.
  auto place = [&](int from, int64_t count) {
    to -= int(count);
    for (int i = 0; i < count; ++i) target[from + i] = to + i;
  };
  auto attributes = ints(state, sets.SETATTRSTART), starts = ints(state, sets.SETVARSTART);
  for (int set = sets.NSETS; set >= 1; --set) {
    int width = attributes[set + 1] - attributes[set];
    // Entry 1 of the list is the number of late members; the first variable of each follows from
    // entry 2. Take one set of width 2 and capacity 256 without increment, two earlier members at
    // 253 to 256 and a late one at 251. The late one goes to 255, the earlier ones to 251 to 254,
    // and the set starts at 251.
    BLOCK<int>& late = handles(state, sets.PENDINGMEMBERS)[set];
    int nlate = late ? ints(state, late)[1] : 0;
    for (int i = nlate; i >= 1; --i) place(ints(state, late)[i + 1], width);
    RLSBLK(state, late);
    // SETMEMBERCOUNT includes the late members.
    int earlier = ints(state, sets.SETMEMBERCOUNT)[set] - nlate;
    if (starts[set] > 0) place(starts[set], int64_t{width} * earlier);
    if (starts[set] > 0 || nlate > 0) starts[set] = to;
  }

  eachVariableArray(state, [&](auto array) {
    // Works from a copy, since a target may be an entry that has not been read yet.
    std::vector<std::decay_t<decltype(array[1])>> before(array.begin(), array.begin() + old);
    for (int v = 1; v <= old; ++v)
      if (target[v] > 0) array[target[v]] = before[v - 1];
  });
  // The gap between the two parts still holds values of moved elements.
  CLEARVARIABLES(state, vars.NSCALARVARS + 1, vars.NVARCAP - vars.NTOPVARS);
  movePrompts(state, [&](int& variable) { variable = target[variable]; });
  return true;
}

void RLSGENERATED(ENGINESTATE& state) {
  // Emptying the record resets these two as well, so they are put aside and restored.
  int environment = state.gen.QSENV, model = state.gen.QSMODEL;
  empty(state, state.gen);
  state.gen.QSENV = environment;
  state.gen.QSMODEL = model;
  state.scalar = {};
  RLSSTOCHASTIC(state);
  empty(state, static_cast<ROWLISTS&>(state.rows));
  empty(state, static_cast<ROWARRAYS&>(state.rows));
  empty(state, static_cast<SOLUTIONARRAYS&>(state.solution));
  empty(state, static_cast<GENERATEDLISTS&>(state.vars));
  RLSBLK(state, state.text.GENTEXT);
  state.text.GENTEXTLEN = 0;
}

bool GROWTOINDEX(ENGINESTATE& state, int stage) {
  int& last = state.stoch.SPMODE;
  if (last < 0) {
    // Sized by capacity, not by the number in use, to match the arrays that exist already; rows
    // take their extra entry.
    const int variables = state.vars.NVARCAP, rows = state.rows.ROWCAP > 0 ? state.rows.ROWCAP + 1 : 0;
    if (!sizeAll(state, static_cast<VARIABLESTAGES&>(state.vars), variables) ||
        (rows > 0 && !sizeAll(state, static_cast<ROWSTAGES&>(state.rows), rows)))
      return false;
    clearStages(state, 1, variables);
    clearRowStages(state, 1, rows);
  }
  // Raised only once the arrays are there, so a failure leaves the model an ordinary one. It never
  // falls here: asking for stage 1 after stage 3 leaves 3.
  last = std::max(last, stage);
  return true;
}

void RLSSTOCHASTIC(ENGINESTATE& state) {
  empty(state, state.stoch);
  empty(state, static_cast<ROWSTAGES&>(state.rows));
  empty(state, static_cast<VARIABLESTAGES&>(state.vars));
}

void RLSCOMPANDGEN(ENGINESTATE& state) {
  RLSGENERATED(state);
  state.solution.SOLSTATUS = QS_NONE;
  static_cast<SOLVEFIGURES&>(state.progress) = {}; // those of another model
  state.solution.MULTISOLSTORE.clear();            // they are solutions of these variables
  // The inner blocks go first, while the lists and the counts that lead to them still exist.
  releaseListed(state, state.sets.SETMEMBERS, state.sets.NSETS);
  releaseListed(state, state.sets.PENDINGMEMBERS, state.sets.NSETS);
  releaseListed(state, state.program.SUBMODELSETS, state.program.SUBMODELCOUNT + 1);
  empty(state, static_cast<SETTABLES&>(state.sets));
  empty(state, static_cast<SETARRAYS&>(state.sets));
  empty(state, static_cast<VARIABLECOUNTS&>(state.vars));
  empty(state, static_cast<VARIABLEARRAYS&>(state.vars));
  empty(state, state.program);
  empty(state, state.output);
  RLSBLK(state, state.text.COMPTEXT);
  state.text.COMPTEXTLEN = 0;
  // The instruction list gets room again at once. As nothing is returned, a failure shows only as
  // a message.
  if (!GROWBLK(state, state.program.INSTRLIST, state.program.INSTRCAP, 1000)) ERRMSH(state, MSG_UNEXPECTED);
}
