// Host functions that hand over solutions and values.
#include "engine/hostcalls/hostcalls.h"
#include "engine/solver/multiple_solutions.h"
#include "gui/basics/desk.h"
#include "gui/runs/next_best.h"
#include "gui/session/recorded_values.h"
#include "gui/session/session.h"

void RECVAR(std::string_view name, double value, double dual) {
  if (auto* recorder = ValueRecorder::current) recorder->values.push_back({std::string(name), value, dual});
}

void SELECTMULTIMIPSOLUTION(ENGINESTATE& state) {
  Session::postToWindows([objectives = GETMULTIMIPOBJVALS(state)] {
    if (hasDesk()) offerSolutions(objectives);
  });
}

int STORENEWSOLUTION(int, void*, double, const double*) {
  return 0; // the windows show the solution when the run has ended
}

// Models that run here have no program around them whose memory @POINTER could reach.
int GETPTRVALS(void*, int, int, double*) {
  return 1;
}
int PUTPTRVALS(void*, int, int, const double*) {
  return 1;
}
int GETPTRNAMES(void*, int, std::vector<std::string>&) {
  return 1;
}
int PUTPTRSET(void*, int, const std::vector<std::string>&) {
  return 1;
}
