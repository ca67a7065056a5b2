#include "engine/executors/model_queries.h"

#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"

std::vector<std::string> MEMBERNAMES(WORKSPACE& work, const ENGINESTATE& state, int set) {
  std::vector<std::string> names;
  if (set < 1 || set > state.sets.NSETS) return names;
  const int count = ints(work, state, state.sets.SETMEMBERCOUNT)[set];
  auto primitive = ints(work, state, state.sets.PRIMPARENTS);
  const int start = ints(work, state, state.sets.SETPARSTART)[set];
  int tuple[MAXSETDIM + 1];
  for (int member = 1; member <= count; member++) {
    const int dimension = MEMBERTUPLE(work, state, set, member, tuple);
    if (dimension < 1) {
      names.push_back(GETMEMBERNAME(work, state, set, member));
      continue;
    }
    std::string name;
    for (int k = 0; k < dimension; k++)
      name += (k == 0 ? "( " : ", ") + GETMEMBERNAME(work, state, primitive[start + k], tuple[k + 1]);
    names.push_back(name + ")");
  }
  return names;
}

std::vector<std::string> GETNODELABELS(WORKSPACE& work, const ENGINESTATE& state, int set) {
  const int members = ints(work, state, state.sets.SETMEMBERCOUNT)[set];
  std::vector<std::string> names(2 * static_cast<std::size_t>(members));
  if (OBJECTDIM(work, state, set) != 2) return names;
  const int start = ints(work, state, state.sets.SETPARSTART)[set];
  int tuple[3];
  for (int member = 1; member <= members; member++) {
    MEMBERTUPLE(work, state, set, member, tuple);
    for (int k = 0; k < 2; k++)
      names[k * members + member - 1] =
          GETMEMBERNAME(work, state, ints(work, state, state.sets.PRIMPARENTS)[start + k], tuple[k + 1]);
  }
  return names;
}

int ATTRINDEXOFMEMBER(WORKSPACE& work, const ENGINESTATE& state, int attribute) {
  if (attribute < 1 || attribute > state.sets.NATTRS) return 0;
  return ints(work, state, state.sets.SETMEMBERCOUNT)[ints(work, state, state.sets.ATTRSET)[attribute]];
}

std::vector<int> ATTRIBUTEELEMENTS(WORKSPACE& work, const ENGINESTATE& state, int attribute) {
  std::vector<int> elements(ATTRINDEXOFMEMBER(work, state, attribute));
  if (elements.empty()) return elements;
  // The values of a set's attributes stand member by member.
  const int set = ints(work, state, state.sets.ATTRSET)[attribute];
  auto attributes = ints(work, state, state.sets.SETATTRSTART);
  int variable = ints(work, state, state.sets.SETVARSTART)[set] + attribute - attributes[set];
  for (int& element : elements) {
    element = variable;
    variable += attributes[set + 1] - attributes[set];
  }
  return elements;
}

std::vector<double> ATTRIBUTEVALUES(WORKSPACE& work, ENGINESTATE& state, int attribute) {
  std::vector<double> values;
  if (state.sets.NPENDING > 0 && REPACKVARARRAYS(work, state, 0) != 0) return values;
  auto value = reals(work, state, state.vars.VARVALUE);
  for (int variable : ATTRIBUTEELEMENTS(work, state, attribute)) values.push_back(value[variable]);
  return values;
}

std::vector<int> CONSTRAINTROWS(WORKSPACE& work, const ENGINESTATE& state, int constraint) {
  std::vector<int> rows;
  if (constraint < 1 || constraint > state.sets.NROWNAMES || !state.rows.ROWNAMENO) return rows;
  auto names = ints(work, state, state.rows.ROWNAMENO);
  for (int row = 1; row <= state.rows.NUMCON; row++)
    if (names[row] == constraint) rows.push_back(row);
  return rows;
}

int GETVARPRIMAL(WORKSPACE& work, ENGINESTATE& state, std::string_view name, std::vector<double>& values) {
  values.clear();
  int number;
  const int kind = FINDNAMEINDEX(work, state, name, number);
  if (kind != NAME_SCALAR && kind != NAME_ATTR) return 1;
  if (!state.solution.SOLVALID) return 2;
  if (kind == NAME_ATTR)
    values = ATTRIBUTEVALUES(work, state, number);
  else
    values = {reals(work, state, state.vars.VARVALUE)[number]};
  return 0;
}

std::vector<std::string> GETINDEXSET(WORKSPACE& work, const ENGINESTATE& state, int attribute) {
  if (attribute < 1 || attribute > state.sets.NATTRS) return {};
  const int set = ints(work, state, state.sets.ATTRSET)[attribute];
  if (OBJECTDIM(work, state, set) != 2) return {};
  const int start = ints(work, state, state.sets.SETPARSTART)[set];
  return MEMBERNAMES(work, state, ints(work, state, state.sets.PRIMPARENTS)[start + 1]);
}
