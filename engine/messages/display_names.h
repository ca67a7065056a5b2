// What variables and rows are called in messages and reports: COST( B), or FLOW( B, X).
#pragma once

#include <string>

struct ENGINESTATE;

// The name, cut to at most `max` characters.
inline constexpr int WHOLENAME = 100000;
std::string VARNAME(const ENGINESTATE& state, int variable, int max = WHOLENAME);
std::string ROWNAME(const ENGINESTATE& state, int row, int max = WHOLENAME);
// The name for a column of a report. Where it is too long, its longest words lack their middles: the names of
// members mostly differ at the end.
std::string FITNAME(const std::string& name, int width);

// A prefix and a number with zeros between them, `width` characters in all.
std::string COPYNAMETEXT(std::string_view prefix, int width, int number);

// The member's position in each index's parent set; -1: the set has no index or more than 48.
int MEMBERTUPLE(const ENGINESTATE& state, int set, int member, int tuple[]);
int OBJECTDIM(const ENGINESTATE& state, int set); // -1: no such set
