// The handles that callers hold: environments, models and samplers, process-wide and safe from any thread.
#pragma once

#include "platform/numerics/parallel.h"
#include "platform/persa/model/model.h"

#include <algorithm>
#include <memory>
#include <new>
#include <utility>

namespace persa {

struct ENVIRONMENT {
  PARAMETERS parameters;
};

// A probability distribution with its parameters.
struct SAMPLER {
  int distribution;
  double parameter[3];
};

// New objects; 0 when there is no room.
int addEnvironment();
int addModel(int environment, std::unique_ptr<MODEL> model);
int addSampler(int environment, const SAMPLER& sampler);

// Null when the handle is stale or of another kind.
ENVIRONMENT* findEnvironment(int handle);
MODEL* findModel(int handle);
SAMPLER* findSampler(int handle);

// Deleting an environment deletes what was made in it. ERR_HANDLE, or ERR_NOTNOW while a model works.
int removeEnvironment(int handle);
int removeModel(int handle);
int removeSampler(int handle);

// Runs the body of a public function: no exception may leave the library.
template <class BODY>
int guarded(BODY body) {
  try {
    return body();
  } catch (const std::bad_alloc&) {
    return ERR_MEMORY;
  } catch (...) {
    return ERR_SOLVER;
  }
}

// The same for a function that reads a model ...
template <class BODY>
int reading(int handle, BODY body) {
  MODEL* model = findModel(handle);
  return model ? guarded([&] { return body(*model); }) : ERR_HANDLE;
}

// ... and for one that changes it, which a callback may not do.
template <class BODY>
int changing(int handle, BODY body) {
  return reading(handle, [&](MODEL& model) {
    if (model.busy) return int(ERR_NOTNOW);
    const int error = body(model);
    return model.thrown ? std::exchange(model.thrown, 0) : error;
  });
}

// Answers go to pointers that may be null.
template <class NUMBER>
void give(NUMBER* to, NUMBER value) {
  if (to) *to = value;
}
template <class LIST, class NUMBER>
void copyOut(const LIST& from, NUMBER* to, int threads = 1) {
  if (!to) return;
  RUNSTRETCHES(threads, int64_t(from.size()), [&](int first, int last) {
    std::copy(from.begin() + first, from.begin() + last, to + first);
  });
}

} // namespace persa
