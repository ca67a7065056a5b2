/*
 * Draws repeatable pseudo-random numbers from one integer recurrence and spreads sample points
 * evenly over strata. The sampler passes the caller's seed through each draw, so a later sample
 * continues where this one stopped. The other generator keeps its state in the fraction it
 * returns.
 */
#include "platform/numerics/random_numbers.h"
#include <cmath>
#include <cstdint>
#include <vector>

namespace {

constexpr std::int64_t MODULUS = 2147483647;

// The two factors make one multiplier, 742938285; as MODULUS is prime, a seed from 1 to 2147483646
// never becomes 0.
int ADVANCE(int seed) {
  return int(34865 * (21309 * std::int64_t{seed} % MODULUS) % MODULUS);
}

} // namespace

double UNIFRAND(int& seed) {
  seed = ADVANCE(seed);
  return seed * 4.656612875e-10;
}

double RANDNEXT(double seed) {
  double whole;
  auto start = std::int64_t(std::modf(std::fabs(seed), &whole) * 2147483648.0);
  // Both 0 and MODULUS would advance to 0.
  if (start < 1 || start == MODULUS) start = 1;
  return ADVANCE(int(start)) / 2147483648.0;
}

void STRATIFIEDSAMPLE(int points, int dimensions, std::span<double> sample, int& seed) {
  std::vector<std::int64_t> strata(dimensions);
  std::vector<double> pool(points);
  // Each pass places as many of the remaining points as a full grid of strata takes.
  for (std::int64_t remaining = points, placed = 0; remaining > 0 && dimensions > 0;) {
    std::int64_t cells = 1;
    if (dimensions == 1) {
      strata[0] = cells = remaining;
    } else {
      strata.assign(dimensions, 1);
      for (bool grown = true; grown;) {
        grown = false;
        for (auto& s : strata)
          if (std::int64_t more = cells / s * (s + 1); more <= remaining) ++s, cells = more, grown = true;
      }
      // With 10 points left, 3 by 3 strata take 9; trading them for 5 by 2 takes all 10.
      if (strata[1] > 2) {
        std::int64_t other = cells / (strata[0] * strata[1]) * (strata[0] + 2) * (strata[1] - 1);
        if (other <= remaining && other > cells) strata[0] += 2, strata[1] -= 1, cells = other;
      }
    }
    std::int64_t run = 1; // consecutive rows in the same stratum
    for (int k = 0; k < dimensions; ++k) {
      for (std::int64_t i = 0; i < cells; ++i) pool[i] = (UNIFRAND(seed) + i) / cells;
      std::int64_t owned = cells / strata[k], block = strata[k] * run;
      for (std::int64_t row = 0; row < cells; ++row) {
        std::int64_t stratum = row % block / run;
        // How many values of this stratum are not drawn yet; the last of them fills each gap, so
        // none comes twice.
        std::int64_t left = owned - row / block * run - row % run;
        double* values = &pool[stratum * owned];
        auto pick = std::int64_t(UNIFRAND(seed) * left);
        sample[(placed + row) * dimensions + k] = values[pick];
        values[pick] = values[left - 1];
      }
      run = block;
    }
    placed += cells;
    remaining -= cells;
  }
}
