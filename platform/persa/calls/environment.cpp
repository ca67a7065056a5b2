// Environments, models, their parameters, and the texts of error codes.
#include "platform/persa/model/registry.h"

#include <cstring>

using namespace persa;

namespace {

constexpr const char* VERSION = "9.0";

const char* errorText(int code) {
  switch (code) {
  case ERR_MEMORY: return "Not enough memory.";
  case ERR_OPEN: return "The file cannot be opened.";
  case ERR_INDEX: return "An index is outside its range.";
  case ERR_NOFILE: return "The file was not found.";
  case ERR_ITERLIMIT: return "The iteration limit was reached.";
  case ERR_TIMELIMIT: return "The time limit was reached.";
  case ERR_NOTCONVEX: return "The quadratic model is not convex.";
  case ERR_NOVALUE: return "A row cannot be computed, whatever values its variables take.";
  case ERR_STOPPED: return "The work was stopped by the caller.";
  case ERR_EQSTOPPED: return "The work was stopped while the deterministic equivalent was built.";
  case ERR_FORMAT: return "The file format cannot hold this model.";
  case ERR_NOTGLOBAL: return "The model uses a function that the global solver does not support.";
  case ERR_NOTLINEAR: return "The row is not linear.";
  case ERR_FEWSAMPLES: return "The sample sizes are too small.";
  case ERR_STAGEEMPTY: return "A stage has no decision variable.";
  case ERR_NOSAMPLING: return "There is nothing to sample.";
  case ERR_HANDLE: return "The handle is not known.";
  case ERR_NOTNOW: return "The model is at work, or this call comes out of turn.";
  case ERR_NORESULT: return "There is no such result.";
  case ERR_PARAMETER: return "The parameter is not known, or has another type.";
  case ERR_VALUE: return "A value is outside its range.";
  case ERR_ITEM: return "The item of information is not known.";
  case ERR_FILE: return "The file is not valid.";
  case ERR_WRITE: return "The file could not be written.";
  case ERR_CORRELATION: return "The correlation matrix is not positive semidefinite.";
  case ERR_SEMITWICE: return "A variable was declared semicontinuous twice.";
  case ERR_SEMIBOUNDS: return "The bounds of a semicontinuous variable are not valid.";
  case ERR_LIST: return "An instruction list is malformed.";
  case ERR_NOBLOCKS: return "No block structure was found.";
  case ERR_SOLVER: return "The solver failed.";
  }
  return nullptr;
}

int giveHandle(int handle, int* error) {
  if (error) *error = handle ? 0 : int(ERR_MEMORY);
  return handle;
}

int setEnvironment(int handle, int id, double value, bool isDouble) {
  ENVIRONMENT* environment = findEnvironment(handle);
  return environment ? environment->parameters.set(id, value, isDouble) : int(ERR_HANDLE);
}

int setModel(int handle, int id, double value, bool isDouble) {
  return changing(handle, [&](MODEL& model) { return model.parameters.set(id, value, isDouble); });
}

} // namespace

int QScreateEnvProdCode(int, int* error) {
  int handle = 0;
  int failed = guarded([&] {
    handle = addEnvironment();
    return 0;
  });
  if (failed) handle = 0;
  return giveHandle(handle, error);
}

int QSdeleteEnv(int* env) {
  if (!env) return ERR_HANDLE;
  int error = guarded([&] { return removeEnvironment(*env); });
  if (!error) *env = 0;
  return error;
}

int QScreateModel(int env, int* error) {
  ENVIRONMENT* environment = findEnvironment(env);
  if (!environment) {
    if (error) *error = ERR_HANDLE;
    return 0;
  }
  int handle = 0;
  guarded([&] {
    auto model = std::make_unique<MODEL>();
    model->parameters = environment->parameters;
    handle = addModel(env, std::move(model));
    return 0;
  });
  return giveHandle(handle, error);
}

int QScopyModel(int handle, int* error) {
  int copy = 0;
  int failed = changing(handle, [&](MODEL& model) {
    auto twin = std::make_unique<MODEL>(model);
    twin->rowWise.reset();
    copy = addModel(model.environment, std::move(twin));
    return copy ? 0 : int(ERR_MEMORY);
  });
  if (error) *error = failed;
  return copy;
}

int QSdeleteModel(int* model) {
  if (!model) return ERR_HANDLE;
  int error = guarded([&] { return removeModel(*model); });
  if (!error) *model = 0;
  return error;
}

int QSgetVersionInfo(char* version, char* buildDate) {
  if (version) std::strcpy(version, VERSION);
  if (buildDate) std::strcpy(buildDate, __DATE__);
  return 0;
}

int QSgetErrorMessage(int, int code, char* text) {
  const char* found = errorText(code);
  if (!found) return ERR_INDEX;
  if (text) std::strcpy(text, found);
  return 0;
}

int QSsetEnvIntParameter(int env, int id, int value) {
  return setEnvironment(env, id, value, false);
}
int QSsetEnvDouParameter(int env, int id, double value) {
  return setEnvironment(env, id, value, true);
}
int QSsetModelIntParameter(int model, int id, int value) {
  return setModel(model, id, value, false);
}
int QSsetModelDouParameter(int model, int id, double value) {
  return setModel(model, id, value, true);
}
int QSsetModelStocIntParameter(int model, int id, int value) {
  return setModel(model, id, value, false);
}
int QSsetModelStocDouParameter(int model, int id, double value) {
  return setModel(model, id, value, true);
}

int QSgetModelIntParameter(int handle, int id, int* value) {
  return reading(handle, [&](MODEL& model) {
    double found;
    int error = model.parameters.get(id, found, false);
    if (!error && value) *value = int(found);
    return error;
  });
}
