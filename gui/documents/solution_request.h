// What the user, or a chart statement of a model, wants to see of a solution.
#pragma once

#include <QString>

#include <cmath>

struct SolutionRequest {
  enum Output { TEXT, CHART };
  enum Values { PRIMAL, DUAL };
  enum Labels { DEFAULT, NONE, SET, USERSPECIFIED };

  QString names; // of attributes and rows, with blanks between; ":" begins a new series; "" or "*": all
  QString header;
  QString legendNames, axisNames; // a set's name, or texts with ":" between
  int output = TEXT;
  int chart = 0; // a ChartType
  int values = PRIMAL;
  int bins = 0; // of a histogram, 0: the engine decides
  int legendMode = DEFAULT, axisMode = DEFAULT;
  bool nonzeroOnly = false, threeD = true;
  double lower = -HUGE_VAL, upper = HUGE_VAL; // what a chart shows
};
