// The parameters of a model or an environment: numbers with a default and a range, stored by their number.
#pragma once

#include <vector>

namespace persa {

class PARAMETERS {
public:
  PARAMETERS();
  // The value of a parameter that is known to exist.
  double operator[](int id) const;
  int whole(int id) const { return int((*this)[id]); }

  // ERR_PARAMETER when unknown or of the other type, ERR_VALUE when out of range.
  [[nodiscard]] int set(int id, double value, bool isDouble);
  // One that the solvers choose by themselves, within its range.
  void put(int id, double value);
  [[nodiscard]] int get(int id, double& value, bool isDouble) const;

  // All numbers in ascending order, and whether each is a double.
  static const std::vector<int>& numbers();
  static bool isKnown(double id);
  static bool isDouble(int id);

private:
  std::vector<double> values; // in the order of numbers()
};

} // namespace persa
