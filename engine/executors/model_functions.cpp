/*
 * Evaluates the calendar and set functions of compiled code on plain numbers. A date that can't be
 * made comes back as not-a-number, a member that isn't found as 0, so callers can tell failure
 * from the value alone.
 */
#include "engine/executors/model_functions.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/executors/tuple_positions.h"
#include "engine/messages/display_names.h"
#include "platform/numerics/rounding.h"

double DATEFUNCTION(const ENGINESTATE& state, int opcode, const double* argument) {
  DATETIME date;
  if (opcode == OP_STMNOW) return TIMESTAMPNOW(state);
  if (opcode == OP_YMD2STM) {
    int* parts[] = {&date.year, &date.month, &date.day, &date.hour, &date.minute};
    for (int i = 0; i < 5; ++i) {
      const double part = COUNTED(argument[i]);
      // Written as a negation so that not-a-number is refused too; the bound keeps the conversion
      // to int in range. A minute of 30.5 is refused, while seconds may have a fraction.
      if (!(std::fabs(part) < 1e9 && part == std::trunc(part))) return NAN;
      *parts[i] = int(part);
    }
    date.second = argument[5];
    double stamp;
    return YMDHMS2STAMP(state, date, stamp) ? stamp : NAN;
  }
  if (!STAMP2YMDHMS(state, argument[0], date)) return NAN;
  switch (opcode) {
  case OP_STM2YR: return date.year;
  case OP_STM2MON: return date.month;
  case OP_STM2DAY: return date.day;
  case OP_STM2HR: return date.hour;
  case OP_STM2MIN: return date.minute;
  case OP_STM2SEC: return date.second;
  default: return date.weekday;
  }
}

int NAMEDMEMBER(const ENGINESTATE& state, int set, int index, std::string name) {
  UPCASELINE(name);
  int parent = std::max(0, set);
  // A set with parts is searched through the primitive set at that index; one of dimension 0 is
  // searched itself.
  if (set > 0 && OBJECTDIM(state, set) > 0)
    parent = ints(state, state.sets.PRIMPARENTS)[ints(state, state.sets.SETPARSTART)[set] + index];
  return FINDMEMBERNAME(state, name, parent);
}

double MEMBERFUNCTION(const ENGINESTATE& state, int opcode, int set, const double* indices) {
  if (set < 1) return indices[0]; // @INDEX of a name alone
  // The last index counts from 0: 2 for three indices, and 0 for a set of dimension 0, whose
  // members still take one.
  const int last = std::max(1, OBJECTDIM(state, set)) - 1;
  const int place = std::max(0, TUPLETOPOSITION(state, 0, set, indices, last));
  return opcode == OP_IN ? place > 0 : place;
}
