// Charts that CALC sections ask for: @CHARTBAR and its like hand over values of attributes, @CHARTPCURVE and
// its like the values of a PROCEDURE over a range.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

struct CHARTARGUMENT {
  int tag;      // TAG_TEXT, TAG_ATTR, TAG_NUMBER, TAG_OMITTED ...
  double value; // of a number or a variable
  int number;   // of an attribute, a variable or a procedure
  std::string text;
};

enum CHARTSTATUS { CHART_DONE, CHART_ARGUMENTS, CHART_REFUSED, CHART_NOMEMORY };
int BUILDCHART(WORKSPACE& work, ENGINESTATE& state, int opcode, const std::vector<CHARTARGUMENT>& arguments);

// A CHARTSTATUS, or the status of the run that failed and 1000.
inline constexpr int CHART_RUNFAILED = 1000;
int PLOTFUNCTION(WORKSPACE& work, ENGINESTATE& state, int opcode,
                 const std::vector<CHARTARGUMENT>& arguments);
