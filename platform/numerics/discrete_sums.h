// Sums over discrete distributions whose successive terms have a simple ratio.
#pragma once
#include <algorithm>
#include <cmath>

struct DISCRETESUM {
  double below;    // probability of at most floor(x)
  double next;     // probability of floor(x) + 1
  double expected; // mean
};

// Sums the terms from low to high, term(k + 1) = term(k) * ratio(k), outwards from one near the greatest,
// which counts as 1: no factorial is formed, and terms that no longer count are left out.
template <typename RATIO>
DISCRETESUM SUMTERMS(double low, double high, double start, double x, RATIO ratio) {
  constexpr double CUTOFF = 1e-30;
  double point = std::floor(x), total = 0, below = 0, next = 0, weighted = 0;
  auto add = [&](double k, double term) {
    total += term;
    weighted += k * term;
    if (k <= point) below += term;
    if (k == point + 1) next = term;
  };
  start = std::clamp(std::floor(start), low, high);
  add(start, 1);
  double term = 1;
  for (double k = start; k < high && (term *= ratio(k)) > CUTOFF; ++k) add(k + 1, term);
  term = 1;
  for (double k = start; k > low && (term /= ratio(k - 1)) > CUTOFF; --k) add(k - 1, term);
  return {below / total, next / total, weighted / total};
}
