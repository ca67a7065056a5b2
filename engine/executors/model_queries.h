// What charts, windows and embedding programs ask of the model and its solution, as plain lists.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

std::vector<std::string> MEMBERNAMES(const ENGINESTATE& state, int set); // "A", "( A, B)"

// The nodes of arcs, which are the members of a set over two others: where each begins, then where each ends.
// Members of other sets name none: their nodes have empty names.
std::vector<std::string> GETNODELABELS(const ENGINESTATE& state, int set);

int ATTRINDEXOFMEMBER(const ENGINESTATE& state, int attribute); // elements of the attribute
std::vector<int> ATTRIBUTEELEMENTS(const ENGINESTATE& state,
                                   int attribute); // their variables
// Not a number where there is none.
std::vector<double> ATTRIBUTEVALUES(ENGINESTATE& state, int attribute);

int SUBMODELOF(const ENGINESTATE& state, int expression); // 0: it belongs to none

// The rows that a named constraint was generated into.
std::vector<int> CONSTRAINTROWS(const ENGINESTATE& state, int constraint);

// What the generated model makes of a variable or row.
const char* VARIABLETYPE(const ENGINESTATE& state, int variable); // "I" integer, else "C"
const char* ROWSENSE(const ENGINESTATE& state, int row);          // "<", "=", ">", "MAX" or "MIN"
// "L" linear, "N" nonlinear, "F" fixed before solving.
const char* VARIABLECLASS(const ENGINESTATE& state, int variable);
const char* ROWCLASS(const ENGINESTATE& state, int row);
// How many coefficients the matrix has, the objective's among them: of a variable, and for all rows of each.
int VARIABLENONZEROS(const ENGINESTATE& state, int variable);
std::vector<int> ROWNONZEROS(const ENGINESTATE& state);

// The values of a scalar variable or an attribute. 0 done, 1 there is no such variable, 2 there is no
// solution.
[[nodiscard]] int GETVARPRIMAL(ENGINESTATE& state, std::string_view name, std::vector<double>& values);

// The members of the second index of an attribute over two sets, as names for the series of a chart; none for
// any other attribute.
std::vector<std::string> GETINDEXSET(const ENGINESTATE& state, int attribute);
