// Linear equations over cells, the numbers that an interior method works on, and what makes them fit for it:
// no cell may be free of any limit, and no equation may follow from others.
#pragma once

#include <utility>
#include <vector>

namespace persa {

struct CELLTERM {
  int cell;
  double value;
};

struct CELLEQUATION {
  std::vector<CELLTERM> terms; // by cell, each once
  double rhs, size;            // its largest part counts for rounding errors
  bool isKept = true;

  CELLEQUATION(std::vector<CELLTERM> terms, double rhs);
  double at(int cell) const;
  void subtract(double factor, const CELLEQUATION& other);
};

class CELLEQUATIONS {
public:
  std::vector<CELLEQUATION> all;
  CELLEQUATION goal{{}, 0}; // its terms less its rhs are to be greatest

  // Expresses each free cell by others, which takes an equation each. False: one that is in none has no
  // limit.
  [[nodiscard]] bool replace(const std::vector<int>& freeCells);
  // Drops equations that follow from others; false: they contradict each other.
  [[nodiscard]] bool dropRepeated(int cells);

  // Completes the values of the cells, and the equations' multipliers, by those of what was taken out.
  void restore(std::vector<double>& value, std::vector<double>& multiplier) const;

private:
  struct REPLACED {
    int cell, equation;
    double goalShare;
    std::vector<std::pair<int, double>> shares; // how often the equation was taken from others
  };
  std::vector<REPLACED> replaced;
};

} // namespace persa
