// Values for what stands left of "=" in a DATA or INIT statement, wherever they come from: typed, from a link
// or drawn. They are taken one by one in the order of the columns and stored when the statement ends.
//
// The answers are messages, 0 for none.
#pragma once

#include <string_view>

#include "engine/compiler/compiler.h"

// The message, with the number that it tells: of a set, or of values.
inline FAILURE failFor(ENGINESTATE& state, int subject, int message) {
  state.errors.ERRARG[2] = subject;
  return message;
}

// Whether a set gets its members from the number of values for its attributes. So does a derived set that has
// a parent without members.
bool isEmptySet(const ENGINESTATE& state, int set);

// A number for a set is a member: `typed` such as 007, which keeps its form, or else the value.
FAILURE takeValue(ENGINESTATE& state, DATASTATEMENT& statement, bool indata, double value,
                  VALUEMARK mark = VALUE_GIVEN, std::string_view typed = {});
FAILURE takeMember(ENGINESTATE& state, DATASTATEMENT& statement, std::string_view name);

FAILURE storeStatement(ENGINESTATE& state, DATASTATEMENT& statement, bool indata);
