/*
 * Finds the name of a scalar variable, counted from 1, in SCALARNAMES.
 */
#include "engine/compiler/name_queries.h"

#include "engine/core/name_tables.h"

std::string GTSCLR(const ENGINESTATE& state, int variable) {
  if (variable < 1 || variable > state.vars.NSCALARVARS) return {};
  return GETNAME(state, state.sets.SCALARNAMES, variable);
}
