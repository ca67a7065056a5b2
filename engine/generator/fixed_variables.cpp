/*
 * Takes out of the model the variables that equalities determine, each together with the row that
 * gives its value. FIXVARIABLES works through a queue of equalities with one open variable and
 * appends each pair to HROWPERM and HFIXVARS at the same index, counted by NFIXED; a later pass
 * goes on from there. It reads HEQNVARS from CLASSIFYROWS and the marks of MARKPOSD, so both have
 * to run first. RETURNVARIABLES can undo part of the last pass, and NUMBERMODEL completes the two
 * lists to full orders of rows and variables.
 */
#include "engine/generator/fixed_variables.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/core/option_state.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/generator/row_solving.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/interrupts.h"
#include "engine/session/trace.h"

FAILURE POLLANALYSER(ENGINESTATE& state) {
  return STOPMESSAGE(POLLINTERRUPT(state));
}

// Steps from instruction to instruction, as an operand may happen to equal the code of a line
// mark. The word after the first OP_LINEMARK is the line; a row that ends without one gives 0.
int ROWLINE(ENGINESTATE& state, int row) {
  auto code = ints(state, state.program.INSTRLIST);
  int position = ints(state, state.rows.HROWCODE)[row];
  while (code[position] != OP_LINEMARK && code[position] != OP_ENDROW) position += INSTRWORDS(code, position);
  return code[position] == OP_LINEMARK ? code[position + 1] : 0;
}

void CLASSIFYROWS(ENGINESTATE& state, int first) {
  TRACE(state, 1, "BUILDING COLUMN LISTS FOR NEWLY DEFINED ROWS...");
  auto type = ints(state, state.rows.NRTYPE), start = ints(state, state.rows.HROWVARSTART);
  auto equality = ints(state, state.rows.HEQNVARS);
  // A count above 0 says two things at once: the row is an equality, and its list is not empty.
  // With starts 5 and 8 an equality gets 3, another row 0.
  for (int row = first; row <= state.rows.NUMCON; ++row)
    equality[row] = type[row] == ROW_EQ ? start[row + 1] - start[row] : 0;
}

bool MARKPOSD(ENGINESTATE& state) {
  if (!SIZEBLK(state, state.vars.HPOSDVAR, std::max(1, state.vars.NUMVAR))) return false;
  auto marks = chars(state, state.vars.HPOSDVAR);
  std::fill_n(marks.begin(), state.vars.NUMVAR, 0);
  auto setof = ints(state, state.sets.ATTRSET);
  auto first = ints(state, state.sets.SETATTRSTART), variables = ints(state, state.sets.SETVARSTART);
  auto members = ints(state, state.sets.SETMEMBERCOUNT);
  for (int attribute : state.vars.HPOSDLIST) {
    int set = setof[attribute], width = first[set + 1] - first[set];
    for (int j = 0; j < members[set]; ++j) {
      // The variables of a set stand member by member. With first variable 11, attributes 4 and 5
      // and three members, attribute 5 gets 11 + 5 - 4 = 12, then 14 and 16.
      const int variable = variables[set] + attribute - first[set] + j * width;
      marks[variable] = 1;
      if (state.io.TRACELEVEL < 1) continue;
      TRACE(state, 1, " MARKING VARIABLE AS POSD: ", variable, VARNAME(state, variable, LONGESTTEXT));
    }
  }
  return true;
}

void MARKDISCRETE(ENGINESTATE& state) {
  const VARIABLESTATE& vars = state.vars;
  auto marks = chars(state, vars.HPOSDVAR);
  auto integer = ints(state, vars.VARINTFLAG), semicontinuous = ints(state, vars.HSEMIVARS);
  auto members = ints(state, vars.SOSMEMBERVAR);
  // Mark 1 outranks 2, so MARKPOSD has to have sized and filled the marks before.
  auto mark = [&](int variable) {
    if (marks[variable] == 0) marks[variable] = 2;
  };
  for (int v = 1; v <= vars.NUMVAR; ++v)
    if (integer[v] != 0) mark(v);
  for (int k = 1; k <= vars.NSEMICONT; ++k) mark(semicontinuous[k]);
  for (int k = 1; k <= vars.NSOSMEMBERS; ++k) mark(members[k]);
}

namespace {
// The only variable of a row that has no value yet; 0: none, -1: there are more.
int openVariable(ENGINESTATE& state, int row) {
  auto start = ints(state, state.rows.HROWVARSTART), list = ints(state, state.rows.HROWVARS);
  auto kind = ints(state, state.vars.VARSTATE);
  int found = 0;
  for (int i = start[row]; i < start[row + 1]; ++i) {
    // Whatever is not VS_FIXED counts as open, kinds above it included.
    if (kind[list[i]] == VS_FIXED) continue;
    if (found != 0) return -1;
    found = list[i];
  }
  return found;
}

// The equalities that hold a variable, and how many variables without a value each of them has.
class EQUALITIES {
public:
  // Both sweeps must see the same entries. The first counts them, and the sums make first[v] the
  // end of the block of v; the second fills each block backwards, which leaves first[v] at its
  // start. With variable 1 in two rows and variable 2 in one, the sums 2 and 3 become the starts 0
  // and 2.
  EQUALITIES(ENGINESTATE& state) : open(state.rows.NUMCON + 1), first(state.vars.NUMVAR + 2) {
    auto start = ints(state, state.rows.HROWVARSTART), list = ints(state, state.rows.HROWVARS);
    auto variables = ints(state, state.rows.HEQNVARS), kind = ints(state, state.vars.VARSTATE);
    auto each = [&](auto use) {
      for (int row = 1; row <= state.rows.NUMCON; ++row)
        for (int i = start[row]; variables[row] > 0 && i < start[row + 1]; ++i)
          if (kind[list[i]] != VS_FIXED) use(row, list[i]);
    };
    each([&](int row, int variable) { open[row]++, first[variable]++; });
    std::partial_sum(first.begin(), first.end(), first.begin());
    rows.resize(first.back());
    each([&](int row, int variable) { rows[--first[variable]] = row; });
  }

  // Adds to a list the equalities that are left with one variable.
  void fix(int variable, std::vector<int>& ready) {
    // A count only falls, so it meets 1 at most once and no row is queued twice here. A row that
    // began with 1 drops to 0 and is not queued again.
    for (int i = first[variable + 1]; i-- > first[variable];) // they stand there from the last one on
      if (--open[rows[i]] == 1) ready.push_back(rows[i]);
  }

private:
  std::vector<int> open, first, rows;
};

void takeValue(ENGINESTATE& state, int row, int variable, int pass) {
  // Row and variable share the index, and a row needs only values that were fixed before it.
  // RETURNVARIABLES relies on this order.
  const int count = ++state.gen.NFIXED;
  ints(state, state.rows.HROWPERM)[count] = row;
  ints(state, state.vars.HFIXVARS)[count] = variable;
  ints(state, state.vars.VARLEVEL)[variable] = pass;
  ints(state, state.vars.VARSTATE)[variable] = VS_FIXED;
  if (state.stoch.SPMODE < 0) return;
  ints(state, state.vars.VARSTAGE)[variable] = HUGECOUNT;
  ints(state, state.vars.VARSTAGESET)[variable] = 0;
}

void traceValues(ENGINESTATE& state) {
  if (state.io.TRACELEVEL < 1) return;
  TRACE(state, 1, " VARIABLE VALUES:");
  for (int v = 1; v <= state.vars.NUMVAR; ++v) {
    int kind = ints(state, state.vars.VARSTATE)[v];
    TRACE(state, 1, VARNAME(state, v, state.options.LINLEN),
          kind == VS_FIXED  ? " F"
          : kind > VS_FIXED ? " P"
                            : "  ",
          reals(state, state.vars.VARPOINT)[v], ints(state, state.vars.VARLEVEL)[v]);
  }
}
} // namespace

FAILURE FIXVARIABLES(ENGINESTATE& state, const std::vector<char>& awaited, int pass) {
  if (state.options.SUBOUT == 0) {
    TRACE(state, 1, "SKIPPING REDUCTION DUE TO SUBOUT OPTION...");
    return 0;
  }
  std::vector<int> ready; // equalities of one open variable
  for (int row = 1; row <= state.rows.NUMCON; ++row)
    if (ints(state, state.rows.HEQNVARS)[row] > 0 && openVariable(state, row) > 0) ready.push_back(row);
  if (ready.empty()) return POLLANALYSER(state);

  // Such a variable keeps its row in the model even if the row would determine it. Only mark 1
  // holds it back, not the 2 of MARKDISCRETE.
  auto stays = [&](int variable) {
    return awaited[variable] || (state.stoch.SPMODE >= 0 && ints(state, state.vars.VARSTAGE)[variable] < 0) ||
           chars(state, state.vars.HPOSDVAR)[variable] == 1;
  };
  EQUALITIES equalities(state);
  // The queue grows while it is read, hence an index and no iterator. With x = 2 and x + y = 5
  // only the first row is ready; fixing x leaves the second with y alone, which queues it, and y
  // becomes 3.
  for (std::size_t k = 0; k < ready.size(); ++k) {
    if (k % 256 == 0)
      if (int status = POLLANALYSER(state)) return status;
    // Looked up again, since an earlier row of the queue may have fixed the variable: of x = 2 and
    // x = 3 both are queued, and the second finds nothing open. That contradiction is left to
    // isContradicted.
    const int row = ready[k], variable = openVariable(state, row);
    if (variable <= 0 || stays(variable)) continue;
    const ROOT result = SECSLV(state, row, variable);
    switch (result) {
    case ROOT::OPEN: break;
    case ROOT::NONE:
    case ROOT::UNDEFINED:
      // GENERATION::analysed reads the third argument: 1 adds a second message about the
      // arithmetic of the row.
      state.errors.ERRARG[1] = row;
      state.errors.ERRARG[2] = variable;
      state.errors.ERRARG[3] = result == ROOT::UNDEFINED;
      state.errors.ERRLINE = ROWLINE(state, row);
      return MSG_NOROOT;
    case ROOT::FOUND: takeValue(state, row, variable, pass); equalities.fix(variable, ready);
    }
  }
  // Each fixed variable takes one row with it, so both figures fall by the same number.
  STATUPD(state.host.GUICONTEXT, -STATUS_VARIABLES, state.vars.NUMVAR - state.gen.NFIXED);
  STATUPD(state.host.GUICONTEXT, -STATUS_CONSTRAINTS, state.rows.NUMCON - state.gen.NFIXED);
  TRACE(state, 2, " NO. OF FIXED VARS FOUND:", state.gen.NFIXED);
  traceValues(state);
  return POLLANALYSER(state);
}

namespace {
std::vector<int> variablesOf(ENGINESTATE& state, int row) {
  auto start = ints(state, state.rows.HROWVARSTART), list = ints(state, state.rows.HROWVARS);
  // begin() is element 1 of these arrays, hence the - 1.
  return {list.begin() + start[row] - 1, list.begin() + start[row + 1] - 1};
}

// Whether a row without an open variable is missed.
bool isContradicted(ENGINESTATE& state, int row) {
  const int type = ints(state, state.rows.NRTYPE)[row];
  double value;
  // An equality is missed on either side, other rows on the side that their type gives. With a
  // tolerance of 0.001 a value of 0.01 misses a row of type 1 but not one of type -1. Rows of
  // other types, with open variables or without a computable value never count as missed.
  if (std::abs(type) > 1 || openVariable(state, row) != 0 || !EVALSTOREDCODE(state, row, value)) return false;
  return (type == ROW_EQ ? std::fabs(value) : type * value) > state.options.FLFTOL;
}

// Marks the variables of rows that hold but for the last digits of what they consist of. Nothing is marked
// where one is contradicted by more.
std::vector<char> doubtfulVariables(ENGINESTATE& state, int pass) {
  constexpr double MUCH = 3e6; // a long row takes long for each of its variables
  double work = 0;
  std::vector<char> marks(state.vars.NUMVAR + 1), determines(state.rows.NUMCON + 1);
  for (int k = 1; k <= state.gen.NFIXED; ++k) determines[ints(state, state.rows.HROWPERM)[k]] = 1;
  for (int row = 1; row <= state.rows.NUMCON; ++row) {
    // A row that has given a value is passed over: it was solved for that value.
    if (determines[row] || !isContradicted(state, row)) continue;
    const std::vector<int> variables = variablesOf(state, row);
    auto isUnsure = [&](int variable) {
      // Each test is charged the length of the row. A first row with 2000 variables of this pass
      // gets at most 1501 tests; after that the answer is no, as if the row were contradicted by
      // more.
      if (ints(state, state.vars.VARLEVEL)[variable] != pass || work > MUCH) return false;
      work += double(variables.size());
      return HOLDSNEARBY(state, row, variable);
    };
    // The empty answer drops the marks of earlier rows, too, and RETURNVARIABLES then changes
    // nothing.
    if (std::ranges::none_of(variables, isUnsure)) return {};
    for (int variable : variables) marks[variable] = 1;
  }
  return marks;
}
} // namespace

void RETURNVARIABLES(ENGINESTATE& state, int pass) {
  if (state.gen.NFIXED == 0 || state.stoch.SPMODE >= 0) return;
  std::vector<char> marks = doubtfulVariables(state, pass);
  if (std::ranges::find(marks, 1) == marks.end()) return;
  auto rowat = ints(state, state.rows.HROWPERM), at = ints(state, state.vars.HFIXVARS);
  auto level = ints(state, state.vars.VARLEVEL), kind = ints(state, state.vars.VARSTATE);
  // What has determined them, from the last one back to the first.
  for (int k = state.gen.NFIXED; k > 0; --k)
    if (marks[at[k]])
      for (int variable : variablesOf(state, rowat[k])) marks[variable] = 1;
  // This sweep goes forwards, to what depends on a returned variable: if x is opened again, a
  // later row that gave y from x has an open variable, and y follows. `kept` never passes k, so
  // the lists are packed in place. Values from earlier passes stay.
  int kept = 0;
  for (int k = 1; k <= state.gen.NFIXED; ++k) {
    const int row = rowat[k], variable = at[k];
    auto isOpen = [&](int other) { return kind[other] != VS_FIXED; };
    const bool isReturned = marks[variable] || std::ranges::any_of(variablesOf(state, row), isOpen);
    if (isReturned && level[variable] == pass) {
      kind[variable] = VS_OPEN;
      level[variable] = HUGECOUNT;
    } else {
      rowat[++kept] = row;
      at[kept] = variable;
    }
  }
  state.gen.NFIXED = kept;
}

void NUMBERMODEL(ENGINESTATE& state, const std::vector<char>& own) {
  GENERATEDSTATE& gen = state.gen;
  auto rowat = ints(state, state.rows.HROWPERM), rowposition = ints(state, state.rows.HROWPOS);
  // Position 0 means not placed yet, so old numbers must go first. With four rows, of which row 3
  // gave a value, the order becomes 3, 1, 2, 4.
  std::fill_n(rowposition.begin(), state.rows.NUMCON, 0);
  for (int k = 1; k <= gen.NFIXED; ++k) rowposition[rowat[k]] = k;
  for (int row = 1, next = gen.NFIXED; row <= state.rows.NUMCON; ++row) {
    if (rowposition[row] != 0) continue;
    rowposition[row] = ++next;
    rowat[next] = row;
  }

  TRACE(state, 2, "PERMUTING PARAMS TO END OF VAR LISTS...");
  auto at = ints(state, state.vars.HFIXVARS), position = ints(state, state.vars.HVARPOS);
  auto kind = ints(state, state.vars.VARSTATE);
  for (int k = 1; k <= gen.NFIXED; ++k) position[at[k]] = k;
  // Open variables of the model fill the places from the front, the others from the back, until
  // the two meet. Of five variables with 2 fixed and 4 a parameter, the order becomes 2, 1, 3, 5,
  // 4, and NPARAMS is 1.
  int next = gen.NFIXED, end = state.vars.NUMVAR;
  for (int variable = 1; variable <= state.vars.NUMVAR; ++variable) {
    if (kind[variable] == VS_FIXED) continue;
    const int place = kind[variable] < VS_FIXED && own[variable] ? ++next : end--;
    position[variable] = place;
    at[place] = variable;
  }
  gen.NPARAMS = state.vars.NUMVAR - next;
  if (state.stoch.SPMODE >= 0) {
    auto stage = ints(state, state.vars.VARSTAGE);
    // Moves the variables with a negative stage behind the other open ones, each group in its old
    // order. Their positions have changed, so they are written again.
    auto random = std::stable_partition(at.begin() + gen.NFIXED, at.begin() + next,
                                        [&](int variable) { return stage[variable] >= 0; });
    gen.NRANDPARAMS = int(at.begin() + next - random);
    for (int k = gen.NFIXED + 1; k <= next; ++k) position[at[k]] = k;
  }
  gen.NEXPVARS = next - gen.NFIXED - gen.NRANDPARAMS;
}
