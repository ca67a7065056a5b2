// Puts a model aside while another one is made in its place, and brings it back with its solution: whoever
// only looks at a model, or exports it, finds afterwards what was there.
#pragma once

#include <vector>

#include "engine/core/state.h"

class MODELASIDE {
public:
  // Of a SUBMODEL, which is generated for the same variables, only what generation and solves have made goes
  // aside; of a WHOLE model also what was compiled.
  enum EXTENT { SUBMODEL, WHOLE };
  MODELASIDE(WORKSPACE& work, ENGINESTATE& state, EXTENT extent);
  ~MODELASIDE();
  MODELASIDE(const MODELASIDE&) = delete;

private:
  struct GENERATED {
    GENERATEDSTATE gen;
    SCALARSTATE scalar;
    STOCHASTICSTATE stoch;
    ROWSTATE rows;
    GENERATEDLISTS lists;
    VARIABLESTAGES stages;
    SOLVINGSTATE solving;
    SOLUTIONARRAYS solution;
    SOLVEFIGURES figures;
    WORKEDTEXTS texts;
    GENERATEDOPTIONS options;
  };
  struct COMPILED {
    SETSTATE sets;
    PROGRAMSTATE program;
    VARIABLECOUNTS counts;
    VARIABLEARRAYS variables;
    OUTPUTSTATE output;
  };
  void swap();
  void putBackVariables();
  template <class VISIT>
  void eachVariableArray(VISIT visit);

  WORKSPACE& work;
  ENGINESTATE& state;
  const EXTENT extent;
  GENERATED generated;
  COMPILED compiled;
  std::vector<std::vector<char>> variables; // of a submodel: the bytes of each array
};
