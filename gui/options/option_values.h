// The values of all options, apart from the engine.
#pragma once

#include <vector>

#include "engine/core/state.h"

class OptionValues {
public:
  OptionValues() = default; // the defaults
  explicit OptionValues(const OPTIONSTATE& options);

  double get(int option) const { return values_[option]; }
  void set(int option, double value) { values_[option] = value; }
  bool hurdle = false; // the option HURDLE counts

  void store(ENGINESTATE& state) const; // into force, on the thread that has the engine

  static int find(const char* name); // its number
  static bool isWhole(int option);
  static bool differ(int option, double a, double b); // by more than the last digits

private:
  std::vector<double> values_ = defaults();
  static std::vector<double> defaults();
};
