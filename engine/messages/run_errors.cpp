/*
 * Turns the status with which a run of instruction code ended into a message number, and raises
 * that message. Statuses from 1 on are looked up in a table, while those from RUN_MESSAGE on carry
 * their number in themselves.
 */
#include "engine/messages/run_errors.h"

#include <iterator>

#include "engine/core/state.h"
#include "engine/messages/errmsh.h"

namespace {
constexpr int UNKNOWNSTATUS = 172;

// Message numbers by status, from 1.
constexpr int COMPILEERRTABLE[] = {
    65,  70,  269, 67,  69,  172, 353, 71,  279, 73,  74,  75,  64,  172, 68,  87,  121, 225, 175, 140, 221,
    0,   217, 184, 222, 236, 216, 212, 257, 258, 261, 90,  109, 262, 267, 268, 33,  143, 226, 149, 30,  48,
    53,  227, 54,  164, 34,  36,  27,  163, 177, 154, 40,  159, 102, 133, 141, 142, 167, 162, 166, 126, 38,
    45,  124, 16,  55,  56,  57,  29,  156, 59,  138, 139, 7,   144, 107, 283, 286, 287, 288, 289, 290, 291,
    292, 293, 294, 295, 296, 297, 298, 299, 300, 301, 302, 312, 313, 314, 320, 85,  255, 306, 183, 224, 105,
    149, 47,  329, 330, 331, 335, 338, 339, 100, 247, 315, 355, 356, 358, 361, 191, 219,
};
} // namespace

int STOPSTATUS(int reason) {
  switch (reason) {
  case 0: return 0;
  case STOP_TIME: return RUN_TIMELIMIT;
  case STOP_ITER: return RUN_ITERLIMIT;
  default: return RUN_INTERRUPTED;
  }
}

// Status 2 takes entry 1 of the table, 70, and 2070 gives 70 as well. A status of 0 or below, or
// one between the table's end and RUN_MESSAGE, gives UNKNOWNSTATUS.
int RUNERRORNUMBER(int status) {
  if (status >= RUN_MESSAGE) return status - RUN_MESSAGE;
  return status >= 1 && status <= static_cast<int>(std::size(COMPILEERRTABLE)) ? COMPILEERRTABLE[status - 1]
                                                                               : UNKNOWNSTATUS;
}

void COMPILEERRMSG(WORKSPACE& work, ENGINESTATE& state, int status) {
  // ERRSEEN is set just for the call of ERRMSH and is false afterwards, whatever it was before.
  state.errors.ERRSEEN = true;
  ERRMSH(work, state, RUNERRORNUMBER(status));
  state.errors.ERRSEEN = false;
}
