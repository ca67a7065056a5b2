// What runs between a solver and its caller's callbacks: progress, stops, limits, log lines.
#include "platform/numerics/formatted.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"

#include <cmath>

using namespace persa;
using namespace std::chrono_literals;

namespace persa {

namespace {

// What a callback answers or throws ends the work. No exception passes through the solvers, which might stop
// halfway in what they do with their own memory: `changing` tells the caller.
template <class CALL>
void hear(MODEL& model, CALL call) {
  bool stops = false;
  // The 0 after the comma is the result of a call that threw nothing; its own answer goes to
  // stops.
  const int thrown = guarded([&] { return stops = call(), 0; });
  if (thrown) model.thrown = thrown;
  // The first reason to stop remains: an answer that comes after the time limit was noticed
  // doesn't replace ERR_TIMELIMIT.
  if (!model.stopCode) model.stopCode = thrown ? thrown : stops ? int(ERR_STOPPED) : 0;
}

} // namespace

WORKING::WORKING(MODEL& model, int seconds) : model(model) {
  model.busy = true;
  model.stopCode = 0;
  model.began = CLOCK::now();
  model.lastReport = {};
  model.lastLogged = model.began;
  // A negative number means no limit, while 0 ends the work at the first full check in mustStop.
  model.deadline = seconds < 0 ? CLOCK::time_point::max() : model.began + std::chrono::seconds(seconds);
}

WORKING::~WORKING() {
  model.busy = false;
}

bool mustStop(MODEL& model, int location, bool now) {
  CLOCK::time_point time = CLOCK::now();
  // Solvers may ask very often, so within 100 ms they get only what is known already. A deadline
  // can therefore be noticed that much later, unless `now` is set.
  if (!now && time - model.lastReport < 100ms) return model.stopCode != 0;
  if (!model.stopCode && time >= model.deadline) model.stopCode = ERR_TIMELIMIT;
  model.lastReport = time;
  if (time - model.lastLogged >= 1s) {
    model.lastLogged = time;
    logProgress(model);
  }
  // This runs even if a stop is already due; the callback's answer then changes nothing.
  if (model.callback) hear(model, [&] { return model.callback(model.handle, location, model.callbackData); });
  return model.stopCode != 0;
}

bool reportSolution(MODEL& model, double objective, const double* x) {
  model.progress.best = model.progress.objective = objective;
  model.progress.infeasibility = 0;
  model.progress.status = STATUS_FEASIBLE;
  // The solution is in the progress by now and counts, but the caller's callback hears of none
  // once the work is to end.
  if (model.stopCode) return true;
  QSnewSolution report = model.global ? model.newGlobalSolution : model.newMipSolution;
  void* data = model.global ? model.globalData : model.mipData;
  if (report) hear(model, [&] { return report(model.handle, data, objective, x); });
  return model.stopCode != 0;
}

bool mustStopSearch(MODEL& model) {
  const double limit = model.parameters[PAR_MIPITERLIMIT];
  // A negative limit is none. This comes before the check of the time, so that a search which has
  // reached both limits reports the iterations.
  if (limit >= 0 && model.progress.iterations >= limit && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  return mustStop(model, 0);
}

double gapAskedFor(const MODEL& model, double value) {
  const PARAMETERS& parameters = model.parameters;
  const bool isLate = CLOCK::now() - model.began > std::chrono::seconds(parameters.whole(PAR_RELGAPTIME));
  const double absolute = parameters[PAR_ABSGAP] / std::max(1.0, model.progress.objectiveUnit);
  // The absolute gap is in the user's units: 0.5 becomes 0.005 if the objective's unit is 100, and
  // stays 0.5 if the unit is below 1. The relative gap counts only after PAR_RELGAPTIME seconds;
  // at 0.01 and a value of 200 it then allows 2.
  return std::max(absolute, isLate ? parameters[PAR_RELGAP] * std::abs(value) : 0);
}

double gapOfClaim(const MODEL& model, double value) {
  constexpr double NEXTTOZERO = 1e-6; // in the user's units, or in larger ones that the solver has chosen
  // At a value of 0 both relative gaps vanish, and without this last term a claim would need an
  // exact match if no absolute gap is set.
  return std::max({gapAskedFor(model, value), model.parameters[PAR_GOPOPTTOL] * std::abs(value),
                   NEXTTOZERO / std::max(1.0, model.progress.objectiveUnit)});
}

void logProgress(MODEL& model) {
  if (!model.log) return;
  const PROGRESS& progress = model.progress;
  writeLog(model,
           FORMATTED("%9.2f s %10.0f iterations %8d steps   objective %.10g   infeasibility %.3g",
                     std::chrono::duration<double>(CLOCK::now() - model.began).count(), progress.iterations,
                     progress.steps, progress.inOwnUnits(progress.objective), progress.infeasibility));
}

void writeLog(MODEL& model, const std::string& line) {
  if (model.log) hear(model, [&] { return model.log(model.handle, line.c_str(), model.logData); });
}

double userValue(MODEL& model, const std::vector<double>& arguments) {
  double value = NAN;
  bool failed = true;
  if (model.userFunction)
    hear(model, [&] {
      failed =
          model.userFunction(model.handle, int(arguments.size()), arguments.data(), model.userData, &value);
      // A function that fails has no value at this point, which is no reason to stop. Only an
      // exception ends the work, and it leaves failed true, so that the result is NAN as well.
      return false;
    });
  return failed ? NAN : value;
}

} // namespace persa

// A null f takes the callback away, since mustStop looks before it calls. The same holds for the
// setters below.
int QSsetCallback(int handle, QScallback f, void* user) {
  return changing(handle, [&](MODEL& model) {
    model.callback = f;
    model.callbackData = user;
    return 0;
  });
}

int QSsetMIPCallback(int handle, QSnewSolution f, void* user) {
  return changing(handle, [&](MODEL& model) {
    model.newMipSolution = f;
    model.mipData = user;
    return 0;
  });
}

// reportSolution calls this one instead of the MIP callback while model.global is set.
int QSsetGOPCallback(int handle, QSnewSolution f, void* user) {
  return changing(handle, [&](MODEL& model) {
    model.newGlobalSolution = f;
    model.globalData = user;
    return 0;
  });
}

int QSsetModelLogfunc(int handle, QSlog f, void* user) {
  return changing(handle, [&](MODEL& model) {
    model.log = f;
    model.logData = user;
    return 0;
  });
}

int QSsetUsercalc(int handle, QSusercalc f, void* user) {
  return changing(handle, [&](MODEL& model) {
    model.userFunction = f;
    model.userData = user;
    return 0;
  });
}
