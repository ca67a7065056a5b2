/*
 * Brings the generated model's storage into its final shape and counts its sizes. SLIDEVECTORS
 * closes the gap in the variable arrays and renumbers what refers to moved elements, PREPSOSSETS
 * groups set members by set with their columns, and GETSOLVERDIMS derives the reported sizes from
 * the generator's counts.
 */
#include "engine/generator/storage.h"

#include <algorithm>

#include "engine/core/fields.h"
#include "engine/core/model_arrays.h"
#include "engine/core/numbering.h"
#include "engine/session/trace.h"

void SLIDEVECTORS(ENGINESTATE& state) {
  VARIABLESTATE& vars = state.vars;
  // Scalar variables fill the arrays from 1 up, attribute elements fill them up to NVARCAP. With
  // capacity 100, 20 scalars and 10 elements, 91 to 100 move to 21 to 30 and gap is 70.
  int from = vars.NVARCAP - vars.NTOPVARS + 1, to = vars.NSCALARVARS + 1, gap = from - to;
  vars.NUMVAR = vars.NSCALARVARS + vars.NTOPVARS;
  if (gap > 0) {
    TRACE(state, 2, "SLIDE VECTORS DOWN IN MEM, FROM, TO:", from, to);
    auto slide = [&](auto& block) {
      if (!block) return;
      auto array = elements(state, block);
      // The ranges may overlap; copying forwards is right because the target lies before the
      // source.
      std::copy(array.begin() + from - 1, array.begin() + vars.NVARCAP, array.begin() + to - 1);
    };
    EACHFIELD(static_cast<VARIABLEARRAYS&>(vars), slide);
    EACHFIELD(static_cast<VARIABLESTAGES&>(vars), slide);
    if (state.sets.NSETS > 0) {
      auto start = ints(state, state.sets.SETVARSTART);
      // A start of 0 means that the set has no elements here, so it must stay 0.
      for (int set = 1; set <= state.sets.NSETS; ++set)
        if (start[set] > 0) start[set] -= gap;
    }
    auto moveprompts = [&](BLOCK<int> list, int count) {
      // Numbers of scalar variables don't change; those above them are attribute elements and move
      // by the same gap.
      for (int i = 1; i <= count; ++i)
        if (int& variable = ints(state, list)[i]; variable > vars.NSCALARVARS) variable -= gap;
    };
    moveprompts(vars.DATAPROMPTS, vars.NDATAPROMPTS);
    moveprompts(vars.INITPROMPTS, vars.NINITPROMPTS);
  }
  if (vars.NVARCAP == vars.NUMVAR) return;
  vars.NVARCAP = vars.NUMVAR;
  (void)SIZEVARARRAYS(state, vars.NVARCAP); // they only shrink, which can't fail
}

FAILURE PREPSOSSETS(ENGINESTATE& state) {
  constexpr int EXACTLYONE = 3, CARDINALITY = 4;
  VARIABLESTATE& vars = state.vars;
  int sets = vars.NSOSSETS, members = vars.NSOSMEMBERS;
  // Tested before any storage is sized: a cardinality set still at -1 has not been given its
  // number.
  for (int set = 1; set <= sets; ++set) {
    if (ints(state, vars.SOSTYPE)[set] != CARDINALITY || ints(state, vars.SOSCARD)[set] != -1) continue;
    state.errors.ERRARG[1] = set;
    return MSG_NOCARDINALITY;
  }
  if (!SIZEBLK(state, vars.SOSTYPECHAR, sets) || !SIZEBLK(state, vars.SOSBEGIN, sets + 1) ||
      !SIZEBLK(state, vars.SOSMEMBERCOL, std::max(1, members)))
    return MSG_NOMEMORY;
  auto type = ints(state, vars.SOSTYPE), begin = ints(state, vars.SOSBEGIN);
  auto variable = ints(state, vars.SOSMEMBERVAR), setof = ints(state, vars.SOSMEMBERSET);
  auto memberAt = ints(state, vars.SOSMEMBERCOL);
  const COLUMNORDER columns(state);
  auto lower = reals(state, vars.VARLOWER), upper = reals(state, vars.VARUPPER);

  // A counting sort. For members of sets 1, 2, 1 the counts and sums give begin 0, 2, 3: set 1
  // fills places 1 and 2, set 2 place 3. The last begin equals the number of members.
  std::vector<int> next(sets + 2); // where each set's next member goes
  for (int k = 1; k <= members; ++k) ++next[setof[k] + 1];
  for (int set = 1; set <= sets; ++set) next[set + 1] += next[set];
  for (int set = 1; set <= sets + 1; ++set) begin[set] = next[set];
  for (int k = 1; k <= members; ++k) {
    int v = variable[k], set = setof[k], column = columns.column(v);
    // Set before the tests, so that either message can name the set and the variable.
    state.errors.ERRARG[1] = set;
    state.errors.ERRARG[2] = v;
    // A fixed variable has no column, so it can't be a member.
    if (!columns.holds(column)) return MSG_FIXEDINSOSSET;
    // Members must be able to be 0, so bounds of 2 to 5 are refused. In a set where exactly one is
    // 1, an upper bound of 0.5 is refused too.
    if (lower[v] > 0 || upper[v] < 0 || lower[v] > upper[v] || (type[set] == EXACTLYONE && upper[v] < 1))
      return MSG_SOSBOUNDS;
    memberAt[++next[set]] = column;
  }
  auto letter = chars(state, vars.SOSTYPECHAR);
  for (int set = 1; set <= sets; ++set) letter[set] = char(type[set]);
  return 0;
}

SOLVERDIMS GETSOLVERDIMS(const ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  // NROWS counts one row besides the constraints. With NROWS 4 and an objective this gives 4,
  // without one 3. Each dummy takes away a variable, a constraint and a nonzero, and the results
  // are kept from going below 0.
  int added = gen.NDUMMY, constraints = gen.NROWS - 1 + (state.rows.OBJROW != 0) - added;
  return {std::max(0, gen.NVARS - added), gen.NNLVARS, gen.NINTVARS,
          std::max(0, constraints),       gen.NNONLIN, state.vars.NPOSD,
          std::max(0, gen.NNZ - added),   gen.NNLNZ};
}
