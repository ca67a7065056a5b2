/*
 * Reads names, values, types and matrix counts out of the engine's state and hands them out as new
 * lists. The state's arrays count from 1 while most of the lists count from 0, so the methods
 * shift between the two. Queries on attributes build on each other: the size gives the variables,
 * and these give the values. Those on the matrix first translate a variable or row into its place
 * there, which it may not have.
 */
#include "engine/executors/model_queries.h"

#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/core/solution_values.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"

std::vector<std::string> MEMBERNAMES(const ENGINESTATE& state, int set) {
  std::vector<std::string> names;
  // A number that is no set's gives an empty list, before it is used to read the arrays.
  if (set < 1 || set > state.sets.NSETS) return names;
  const int count = ints(state, state.sets.SETMEMBERCOUNT)[set];
  auto primitive = ints(state, state.sets.PRIMPARENTS);
  const int start = ints(state, state.sets.SETPARSTART)[set];
  int tuple[MAXSETDIM + 1];
  for (int member = 1; member <= count; ++member) {
    const int dimension = MEMBERTUPLE(state, set, member, tuple);
    if (dimension < 1) {
      names.push_back(GETMEMBERNAME(state, set, member));
      continue;
    }
    std::string name;
    for (int k = 0; k < dimension; ++k)
      name += (k == 0 ? "( " : ", ") + GETMEMBERNAME(state, primitive[start + k], tuple[k + 1]);
    names.push_back(name + ")");
  }
  return names;
}

std::vector<std::string> GETNODELABELS(const ENGINESTATE& state, int set) {
  const int members = ints(state, state.sets.SETMEMBERCOUNT)[set];
  std::vector<std::string> names(2 * std::size_t(members));
  // Has to come before the loop, as `tuple` has room for two indices only. The names returned are
  // there but empty.
  if (OBJECTDIM(state, set) != 2) return names;
  const int start = ints(state, state.sets.SETPARSTART)[set];
  int tuple[3];
  for (int member = 1; member <= members; ++member) {
    MEMBERTUPLE(state, set, member, tuple);
    // Of 3 arcs, the second has its beginning at names[1] and its end at names[4].
    for (int k = 0; k < 2; ++k)
      names[k * members + member - 1] =
          GETMEMBERNAME(state, ints(state, state.sets.PRIMPARENTS)[start + k], tuple[k + 1]);
  }
  return names;
}

int ATTRINDEXOFMEMBER(const ENGINESTATE& state, int attribute) {
  if (attribute < 1 || attribute > state.sets.NATTRS) return 0;
  return ints(state, state.sets.SETMEMBERCOUNT)[ints(state, state.sets.ATTRSET)[attribute]];
}

std::vector<int> ATTRIBUTEELEMENTS(const ENGINESTATE& state, int attribute) {
  std::vector<int> elements(ATTRINDEXOFMEMBER(state, attribute));
  // Also taken for a number that is no attribute's, which must not reach ATTRSET.
  if (elements.empty()) return elements;
  const int set = ints(state, state.sets.ATTRSET)[attribute];
  // The attribute's place within its set, from 1: if the set's attributes start at 7, attribute 9
  // has place 3.
  const int place = attribute - ints(state, state.sets.SETATTRSTART)[set] + 1;
  for (int member = 1; int& element : elements) element = MEMBERVARIABLE(state, set, member++, place);
  return elements;
}

std::vector<double> ATTRIBUTEVALUES(ENGINESTATE& state, int attribute) {
  std::vector<double> values;
  for (int variable : ATTRIBUTEELEMENTS(state, attribute)) values.push_back(READVALUE(state, variable));
  return values;
}

int SUBMODELOF(const ENGINESTATE& state, int expression) {
  for (int m = 1; m <= state.program.SUBMODELCOUNT; ++m) {
    // Submodel m keeps its first and last expression at 2m - 1 and 2m, both included: submodel 2
    // at 3 and 4.
    auto range = ints(state, state.program.SUBMODELRANGES);
    if (expression >= range[2 * m - 1] && expression <= range[2 * m]) return m;
  }
  return 0;
}

std::vector<int> CONSTRAINTROWS(const ENGINESTATE& state, int constraint) {
  std::vector<int> rows;
  if (constraint < 1 || constraint > state.sets.NROWNAMES || !state.rows.ROWNAMENO) return rows;
  auto names = ints(state, state.rows.ROWNAMENO);
  // A constraint can have several rows; they come out in rising order.
  for (int row = 1; row <= state.rows.NUMCON; ++row)
    if (names[row] == constraint) rows.push_back(row);
  return rows;
}

const char* VARIABLETYPE(const ENGINESTATE& state, int variable) {
  return ints(state, state.vars.VARINTFLAG)[variable] ? "I" : "C";
}

const char* ROWSENSE(const ENGINESTATE& state, int row) {
  switch (ints(state, state.rows.NRTYPE)[row]) {
  case ROW_LE: return "<";
  case ROW_GE: return ">";
  case ROW_MAX: return "MAX";
  case ROW_MIN: return "MIN";
  default: return "=";
  }
}

namespace {
// By a row's or column's place in the matrix, from 1.
const char* classAt(const ENGINESTATE& state, BLOCK<int> nonlinear, int place) {
  if (place < 1) return "F";
  return nonlinear && place <= ints(state, nonlinear).size() && ints(state, nonlinear)[place] != 0 ? "N"
                                                                                                   : "L";
}
// Constraint 0 has place 2 and -1 has place 1; anything lower is outside of the matrix.
int rowPlace(const ROWORDER& order, int row) {
  return order.constraint(row) + 2;
}
} // namespace

const char* VARIABLECLASS(const ENGINESTATE& state, int variable) {
  // The variable's state decides first; its column matters only when it isn't fixed.
  if (ints(state, state.vars.VARSTATE)[variable] >= VS_FIXED) return "F";
  return classAt(state, state.gen.RBVARNL, COLUMNORDER(state).column(variable) + 1);
}

const char* ROWCLASS(const ENGINESTATE& state, int row) {
  return classAt(state, state.gen.RBROWNL, rowPlace(ROWORDER(state), row));
}

int VARIABLENONZEROS(const ENGINESTATE& state, int variable) {
  const COLUMNORDER order(state);
  const int column = order.column(variable);
  if (!state.gen.RBCOLSTART || !order.holds(column)) return 0;
  auto start = ints(state, state.gen.RBCOLSTART);
  // Columns count from 0 here but from 1 in the array, so column 0 spans start[1] up to start[2].
  return start[column + 2] - start[column + 1];
}

// Goes through the matrix once, counting by place, and then hands the counts to the rows. The
// result is indexed by row number, so entry 0 is unused; rows without a place keep 0.
std::vector<int> ROWNONZEROS(const ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  std::vector<int> places(gen.NROWS + 1), counts(state.rows.NUMCON + 1);
  if (!gen.RBCOLSTART) return counts;
  auto start = ints(state, gen.RBCOLSTART), row = ints(state, gen.RBROW);
  for (int k = 1; k < start[gen.NVARS + 1]; ++k)
    if (const int place = std::abs(row[k]); place <= gen.NROWS) ++places[place];
  const ROWORDER order(state);
  for (int i = 1; i <= state.rows.NUMCON; ++i)
    if (const int place = rowPlace(order, i); place >= 1 && place <= gen.NROWS) counts[i] = places[place];
  return counts;
}

int GETVARPRIMAL(ENGINESTATE& state, std::string_view name, std::vector<double>& values) {
  values.clear();
  int number;
  const int kind = FINDNAMEINDEX(state, name, number);
  const bool compiled = state.vars.NUMVAR > 0; // else no name is known yet
  // An unknown name is reported before a missing solution. Before anything is compiled the answer
  // is 2, as the name can't be judged yet.
  if (compiled && kind != NAME_SCALAR && kind != NAME_ATTR) return 1;
  if (!compiled || !state.solution.SOLVALID) return 2;
  if (kind == NAME_ATTR)
    values = ATTRIBUTEVALUES(state, number);
  else
    values = {READVALUE(state, number)};
  return 0;
}

std::vector<std::string> GETINDEXSET(const ENGINESTATE& state, int attribute) {
  if (attribute < 1 || attribute > state.sets.NATTRS) return {};
  const int set = ints(state, state.sets.ATTRSET)[attribute];
  if (OBJECTDIM(state, set) != 2) return {};
  const int start = ints(state, state.sets.SETPARSTART)[set];
  // start is the first index's primitive set, so start + 1 is the second's.
  return MEMBERNAMES(state, ints(state, state.sets.PRIMPARENTS)[start + 1]);
}
