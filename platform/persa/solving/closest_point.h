// The point closest to 0 at which linear conditions hold. It is found by taking one after the other in, so
// that the time it takes depends on how many there are in the way, and not on their numbers.
#pragma once

#include <cstddef>
#include <vector>

namespace persa {

class CLOSESTPOINT {
public:
  // direction * point >= least, or = least for an equation. Directions have the length 1.
  struct CONDITION {
    std::vector<double> direction;
    double least;
    bool isEquation;
  };
  CLOSESTPOINT(int size, const std::vector<CONDITION>& conditions)
      : point(size), force(conditions.size()), conditions(conditions) {}

  // False: there is none, as far as digits tell.
  [[nodiscard]] bool find();

  std::vector<double> point;
  std::vector<double> force; // by condition: the point is the sum of force * direction
  std::vector<int> held;     // the conditions that hold exactly
  // The shortest way on which these change by so much each.
  std::vector<double> wayFor(const std::vector<double>& changes) const;

private:
  struct PARTS {
    std::vector<double> along; // by held condition: of its axis
    std::vector<double> rest;  // at right angles to all of them
    double length;             // of the rest
  };

  double missing(int condition) const;
  PARTS partsOf(int condition) const;
  std::vector<double> sharesOf(const std::vector<double>& along) const;
  void hold(int condition, const PARTS& parts);
  void release(size_t place);
  bool take(int condition);

  const std::vector<CONDITION>& conditions;
  std::vector<std::vector<double>> axes;    // at right angles to each other, one for each that is held
  std::vector<std::vector<double>> corners; // a held direction is the sum of these * the axes up to its own
};

} // namespace persa
