// What the engine tells of the model and the solver, as it was told last. It tells often, so nothing waits
// for the status window: that reads the figures now and then.
#pragma once

#include <QString>

#include <functional>

struct SolverFigures {
  static constexpr double NOVALUE = 1e200;
  static constexpr int ITEMS = 9;

  struct Progress {
    int status = -1, solver = 0, iterations = 0, steps = -1, active = -1;
    double infeasibility = 0, objective = 0, best = NOVALUE, bound = NOVALUE;
  };

  QString model;          // "" when its text comes from no window
  bool solving = false;   // and can be interrupted
  int counts[ITEMS] = {}; // by STATUS_VARIABLES ...
  bool semidefinite = false;
  Progress progress;
  qint64 memory = 0;  // thousand bytes that the generator uses
  double runtime = 0; // in seconds
};

SolverFigures solverFigures();
// On the thread that has the engine. `atOnce`: the status window shows it now.
void tellFigures(bool atOnce, const std::function<void(SolverFigures&)>& change);
void holdRuntime(bool waits); // it stands still while the engine waits for an answer of the user
