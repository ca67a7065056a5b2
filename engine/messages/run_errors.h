// The statuses with which a run of instruction code ends, and their messages.
#pragma once

// 0: done. Those that several sources use; the others stand where they arise.
enum RUNSTATUS {
  RUN_REPORTED = -1, // stopped for a reason which has been reported already: raise nothing more
  RUN_BADSUBSCRIPT = 2,
  RUN_TEXTOPERAND = 4,
  RUN_DOMAIN = 5,
  RUN_BADDECLARATION = 8,
  RUN_INTERRUPTED = 10,
  RUN_SECONDOBJECTIVE = 15,
  RUN_NOTASSIGNMENT = 18,
  RUN_NOMEMORY = 19,
  RUN_NEEDSNUMBER = 23,
  RUN_NEEDSREFERENCE = 25,
  RUN_NEEDSTEXT = 27,
  RUN_TIMELIMIT = 32,
  RUN_ITERLIMIT = 33,
  RUN_UNSUPPORTED = 58,
  RUN_BADPARAMETER = 86,
  RUN_OVERFLOW = 100,
  RUN_UNKNOWNBLOCKROW = 119,
  RUN_NOSUCHROW = 122, // a constraint that the generated model does not have
  RUN_MESSAGE = 2000,  // and above: the number of a message is added
};

struct ENGINESTATE;
struct WORKSPACE;

int STOPSTATUS(int reason); // 0, or the status for a STOP_ code

// The number of the message for a status.
int RUNERRORNUMBER(int status);

// Raises it, with the model line on which the error lies.
void COMPILEERRMSG(WORKSPACE& work, ENGINESTATE& state, int status);
