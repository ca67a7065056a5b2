#include "engine/generator/fixed_variables.h"

#include <algorithm>

#include "engine/executors/opcodes.h"
#include "engine/generator/block_order.h"
#include "engine/generator/row_solving.h"
#include "engine/generator/variable_assignment.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/interrupts.h"
#include "engine/session/trace.h"

int POLLANALYSER(ENGINESTATE& state) {
  return STOPMESSAGE(POLLINTERRUPT(state));
}

int ROWLINE(WORKSPACE& work, ENGINESTATE& state, int row) {
  auto code = ints(work, state, state.program.INSTRLIST);
  int position = ints(work, state, state.rows.HROWCODE)[row];
  while (code[position] != OP_LINEMARK && code[position] != OP_ENDROW) position += INSTRWORDS(code, position);
  return code[position] == OP_LINEMARK ? code[position + 1] : 0;
}

void CLASSIFYROWS(WORKSPACE& work, ENGINESTATE& state, int first, ROWCOUNTS& counts) {
  TRACE(state, 1, "BUILDING COLUMN LISTS FOR NEWLY DEFINED ROWS...");
  auto type = ints(work, state, state.rows.NRTYPE), start = ints(work, state, state.rows.HROWVARSTART);
  auto equality = ints(work, state, state.rows.HEQNVARS);
  for (int row = first; row <= state.rows.NUMCON; row++) {
    int variables = type[row] == ROW_EQ ? start[row + 1] - start[row] : 0;
    equality[row] = variables;
    (variables == 0 ? counts.inequalities : variables == 1 ? counts.singletons : counts.equalities)++;
  }
  TRACE(state, 1, "EQUALITIES, SNF EQ, INEQUALITIES:", counts.singletons + counts.equalities,
        counts.singletons, counts.inequalities);
}

bool MARKPOSD(WORKSPACE& work, ENGINESTATE& state) {
  if (state.vars.NPOSD < 1) return true;
  if (!SIZEBLK(work, state, state.vars.HPOSDVAR, std::max(1, state.vars.NUMVAR))) return false;
  auto marks = chars(work, state, state.vars.HPOSDVAR);
  std::fill_n(marks.begin(), state.vars.NUMVAR, 0);
  auto setof = ints(work, state, state.sets.ATTRSET);
  auto first = ints(work, state, state.sets.SETATTRSTART),
       variables = ints(work, state, state.sets.SETVARSTART);
  auto members = ints(work, state, state.sets.SETMEMBERCOUNT);
  for (int attribute : state.vars.HPOSDLIST) {
    int set = setof[attribute], width = first[set + 1] - first[set];
    for (int j = 0; j < members[set]; j++) {
      const int variable = variables[set] + attribute - first[set] + j * width;
      marks[variable] = 1;
      if (state.io.TRACELEVEL < 1) continue;
      constexpr int LONGEST = 800;
      TRACE(state, 1, " MARKING VARIABLE AS POSD: ", variable, VARNAME(work, state, variable, LONGEST));
    }
  }
  return true;
}

namespace {
// The equalities that fix no variable yet, from 1: those of one variable first.
std::vector<int> candidates(WORKSPACE& work, ENGINESTATE& state) {
  auto variables = ints(work, state, state.rows.HEQNVARS), rowat = ints(work, state, state.rows.HROWPERM);
  std::vector<char> used(state.rows.NUMCON + 1);
  for (int k = 1; k <= state.gen.NFIXED; k++) used[rowat[k]] = 1;
  std::vector<int> rows{0};
  for (int row = 1; row <= state.rows.NUMCON; row++)
    if (variables[row] == 1 && !used[row]) rows.push_back(row);
  for (int row = 1; row <= state.rows.NUMCON; row++)
    if (variables[row] > 1 && !used[row]) rows.push_back(row);
  return rows;
}

// Whether there is an equality to begin with: one whose variables but one are fixed. Others only follow from
// it.
bool anySolvable(WORKSPACE& work, ENGINESTATE& state) {
  auto start = ints(work, state, state.rows.HROWVARSTART), list = ints(work, state, state.rows.HROWVARS);
  auto variables = ints(work, state, state.rows.HEQNVARS), kind = ints(work, state, state.vars.VARSTATE);
  for (int row = 1; row <= state.rows.NUMCON; row++) {
    if (variables[row] == 0) continue;
    int open = 0;
    for (int i = start[row]; i < start[row + 1] && open < 2; i++) open += kind[list[i]] != VS_FIXED;
    if (open == 1) return true;
  }
  return false;
}

// The pairs of an equality and its variable, from 1.
struct PAIRS {
  std::vector<int> row{0}, variable{0};
  int count() const { return static_cast<int>(row.size()) - 1; }
};

int assign(WORKSPACE& work, ENGINESTATE& state, PAIRS& pairs, bool& refused) {
  std::vector<int> rows = candidates(work, state), assigned;
  TRACE(state, 1, "CALL TRNREC TO ASSIGN VARS TO ROWS...");
  int found = TRNREC(work, state, rows, assigned, refused);
  if (int status = POLLANALYSER(state)) return status;
  TRACE(state, 1, "NO. OF VARS ASSIGNED IN TRNREC:", found);
  for (int variable = 1; variable <= state.vars.NUMVAR; variable++) {
    if (assigned[variable] == 0) continue;
    pairs.row.push_back(rows[assigned[variable]]);
    pairs.variable.push_back(variable);
    if (state.io.TRACELEVEL >= 1)
      TRACE(state, 1, "    VARIABLE: ", VARNAME(work, state, variable, 20), " ASSIGNED TO ROW: ",
            ROWNAME(work, state, pairs.row.back(), std::max(1, state.options.LINLEN - 20)));
  }
  return 0;
}

DEPENDENCIES dependencies(WORKSPACE& work, ENGINESTATE& state, const PAIRS& pairs) {
  auto start = ints(work, state, state.rows.HROWVARSTART), list = ints(work, state, state.rows.HROWVARS);
  std::vector<int> pairOf(state.vars.NUMVAR + 1);
  for (int k = 1; k <= pairs.count(); k++) pairOf[pairs.variable[k]] = k;
  DEPENDENCIES needs{{0}, {}};
  for (int k = 1; k <= pairs.count(); k++) {
    needs.start.push_back(static_cast<int>(needs.list.size()));
    for (int i = start[pairs.row[k]]; i < start[pairs.row[k] + 1]; i++)
      if (pairOf[list[i]] != 0) needs.list.push_back(pairOf[list[i]]);
  }
  needs.start.push_back(static_cast<int>(needs.list.size()));
  return needs;
}

// Adds the pairs whose equality holds no other variable than fixed ones, in the order in which they can be
// solved, to those that take the first positions.
void keepSolvable(WORKSPACE& work, ENGINESTATE& state, const PAIRS& pairs, const std::vector<int>& order) {
  auto start = ints(work, state, state.rows.HROWVARSTART), list = ints(work, state, state.rows.HROWVARS);
  auto rowat = ints(work, state, state.rows.HROWPERM), variableat = ints(work, state, state.vars.HFIXVARS);
  std::vector<char> fixed(state.vars.NUMVAR + 1);
  int& count = state.gen.NFIXED;
  for (int k = 1; k <= count; k++) fixed[variableat[k]] = 1;
  for (int p = 1; p <= pairs.count(); p++) {
    int row = pairs.row[order[p]], variable = pairs.variable[order[p]];
    bool solvable = std::all_of(&list[start[row]], &list[start[row]] + (start[row + 1] - start[row]),
                                [&](int other) { return other == variable || fixed[other]; });
    if (!solvable) continue;
    fixed[variable] = 1;
    count++;
    rowat[count] = row;
    variableat[count] = variable;
  }
}

int solve(WORKSPACE& work, ENGINESTATE& state, int before, int pass) {
  int fixed = state.gen.NFIXED;
  if (fixed == before) return 0;
  if (!SIZEBLK(work, state, state.rows.HNONUNIQUE, 2 * int64_t{fixed})) return MSG_GENERATIONSPACE;
  for (int k = before + 1; k <= fixed; k++) {
    if (k % 256 == 0)
      if (int status = POLLANALYSER(state)) return status;
    int row = ints(work, state, state.rows.HROWPERM)[k], variable = ints(work, state, state.vars.HFIXVARS)[k];
    const double start = reals(work, state, state.vars.VARVALUE)[variable];
    int domainerrors = 0, result = SECSLV(work, state, row, variable, domainerrors);
    if (result > 0) {
      // With another root of an earlier row all begins again, and not where this search got lost.
      if (state.rows.NNONUNIQUE > 0) {
        reals(work, state, state.vars.VARVALUE)[variable] = start;
        return MSG_MANYROOTS;
      }
      state.errors.ERRARG[1] = row;
      state.errors.ERRARG[2] = variable;
      state.errors.ERRARG[3] = domainerrors;
      state.errors.ERRLINE = ROWLINE(work, state, row);
      return MSG_NOROOT;
    }
    if (result < 0) {
      auto pairs = ints(work, state, state.rows.HNONUNIQUE);
      int last = 2 * ++state.rows.NNONUNIQUE;
      pairs[last - 1] = row;
      pairs[last] = variable;
    }
    ints(work, state, state.vars.VARLEVEL)[variable] = pass;
    ints(work, state, state.vars.VARSTATE)[variable] = VS_FIXED;
    if (state.stoch.SPMODE >= 0) {
      ints(work, state, state.vars.VARSTAGE)[variable] = HUGECOUNT;
      ints(work, state, state.vars.VARSTAGESET)[variable] = 0;
    }
  }
  return 0;
}

void traceValues(WORKSPACE& work, ENGINESTATE& state) {
  if (state.io.TRACELEVEL < 1) return;
  TRACE(state, 1, " VARIABLE VALUES:");
  for (int v = 1; v <= state.vars.NUMVAR; v++) {
    int kind = ints(work, state, state.vars.VARSTATE)[v];
    TRACE(state, 1, VARNAME(work, state, v, state.options.LINLEN),
          kind == VS_FIXED  ? " F"
          : kind > VS_FIXED ? " P"
                            : "  ",
          reals(work, state, state.vars.VARVALUE)[v], ints(work, state, state.vars.VARLEVEL)[v]);
  }
}
} // namespace

int FIXVARIABLES(WORKSPACE& work, ENGINESTATE& state, const ROWCOUNTS& counts, int pass, bool& again) {
  again = false;
  int equalities = counts.singletons + counts.equalities, before = state.gen.NFIXED;
  if (equalities < 1) return 0;
  if (state.options.SUBOUT == 0) {
    TRACE(state, 1, "SKIPPING REDUCTION DUE TO SUBOUT OPTION...");
    return 0;
  }
  TRACE(state, 1, "MODEL HAS EQUALITIES, SOLVE FOR FIXED VARS...");
  if (!MARKPOSD(work, state)) return MSG_SYSTEMMEMORY;
  // A trace lists which variables are assigned to rows, also when none can be solved.
  if (state.io.TRACELEVEL < 1 && !anySolvable(work, state)) return POLLANALYSER(state);
  PAIRS pairs;
  bool refused;
  if (int status = assign(work, state, pairs, refused)) return status;
  if (pairs.count() == 0) return 0;

  TRACE(state, 1, "CALLING TRIANGULARIZATION ROUTINES...");
  {
    DEPENDENCIES needs = dependencies(work, state, pairs);
    BLOCKSEQUENCE blocks = BLOCKORDER(needs);
    REORDERBLOCKS(needs, blocks);
    keepSolvable(work, state, pairs, blocks.order);
  }
  STATUPD(state.host.GUICONTEXT, -STATUS_VARIABLES, state.vars.NUMVAR - state.gen.NFIXED);
  STATUPD(state.host.GUICONTEXT, -STATUS_CONSTRAINTS, state.rows.NUMCON - state.gen.NFIXED);
  TRACE(state, 2, " NO. OF FIXED VARS FOUND:", state.gen.NFIXED);
  if (int status = POLLANALYSER(state)) return status;
  if (int status = solve(work, state, before, pass)) return status;
  traceValues(work, state);
  again = refused && state.gen.NFIXED > before;
  return POLLANALYSER(state);
}

void NUMBERMODEL(WORKSPACE& work, ENGINESTATE& state) {
  auto rowat = ints(work, state, state.rows.HROWPERM), rowposition = ints(work, state, state.rows.HROWPOS);
  auto variableat = ints(work, state, state.vars.HFIXVARS), position = ints(work, state, state.vars.HVARPOS);
  int fixed = state.gen.NFIXED, rows = state.rows.NUMCON, variables = state.vars.NUMVAR;
  auto complete = [fixed](VIEW<int> at, VIEW<int> place, int count) {
    std::fill_n(place.begin(), count, 0);
    for (int k = 1; k <= fixed; k++) place[at[k]] = k;
    int next = fixed;
    for (int i = 1; i <= count; i++) {
      if (place[i] != 0) continue;
      place[i] = ++next;
      at[next] = i;
    }
  };
  complete(rowat, rowposition, rows);
  complete(variableat, position, variables);
  if (state.stoch.SPMODE < 0) return;
  // Random variables go behind all others.
  auto stage = ints(work, state, state.vars.VARSTAGE);
  auto random = std::stable_partition(variableat.begin() + fixed, variableat.begin() + variables,
                                      [&](int variable) { return stage[variable] >= 0; });
  state.gen.NRANDPARAMS = static_cast<int>(variableat.begin() + variables - random);
  for (int k = fixed + 1; k <= variables; k++) position[variableat[k]] = k;
}
