// Charts that CALC sections ask for: @CHARTBAR and its like hand over values of attributes, @CHARTPCURVE and
// its like the values of a PROCEDURE over a range.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

struct CHARTARGUMENT {
  int tag;      // TAG_TEXT, TAG_ATTR, TAG_NUMBER, TAG_OMITTED ...
  double value; // of a number or a variable
  int number;   // of an attribute, a variable or a procedure
  std::string text;
};

bool ISCHART(int opcode); // of either kind
bool ISPLOT(int opcode);  // of a PROCEDURE's values
// Whether an argument of a plot, from 0, ends a variable's range: of the others only the names count.
bool ISPLOTLIMIT(int opcode, int argument);

// Both answer 0 or a message, as a run's status.
FAILURE BUILDCHART(ENGINESTATE& state, int opcode, const std::vector<CHARTARGUMENT>& arguments);
FAILURE PLOTFUNCTION(ENGINESTATE& state, int opcode, const std::vector<CHARTARGUMENT>& arguments);
