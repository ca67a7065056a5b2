// Probability distributions as objects that a caller fills with parameters and evaluates.
#include "platform/numerics/distributions.h"
#include "platform/persa/model/registry.h"

#include <cmath>

using namespace persa;

// Returns the new handle, or 0 on failure; the reason goes to error, if the caller passed one.
int QSsampCreate(int env, int distribution, int* error) {
  int sampler = 0;
  int code = guarded([&]() -> int {
    if (!findEnvironment(env)) return ERR_HANDLE;
    if (DISTPARAMCOUNT(distribution) < 0) return ERR_VALUE;
    // NAN marks the three parameters as not given yet, which no real value could do.
    sampler = addSampler(env, {distribution, {NAN, NAN, NAN}});
    return sampler ? ERR_NONE : ERR_MEMORY;
  });
  if (error) *error = code;
  return sampler;
}

int QSsampSetDistrParam(int handle, int index, double value) {
  SAMPLER* sampler = findSampler(handle);
  if (!sampler) return ERR_HANDLE;
  if (index < 0) return ERR_INDEX;
  // An index past those of this distribution changes nothing but still returns 0; it is a negative
  // one that gives an error.
  if (index < DISTPARAMCOUNT(sampler->distribution)) sampler->parameter[index] = value;
  return 0;
}

int QSsampEvalDistr(int handle, int kind, double x, double* value) {
  SAMPLER* sampler = findSampler(handle);
  if (!sampler) return ERR_HANDLE;
  double result = DISTRIBUTION(sampler->distribution, kind, sampler->parameter, x);
  // NAN is how DISTRIBUTION reports failure, and value then keeps what it had.
  if (std::isnan(result)) return ERR_VALUE;
  if (value) *value = result;
  return 0;
}

int QSsampDelete(int* handle) {
  if (!handle) return ERR_HANDLE;
  int error = removeSampler(*handle);
  // The caller's handle is cleared after a successful removal and kept if that failed.
  if (!error) *handle = 0;
  return error;
}
