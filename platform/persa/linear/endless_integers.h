// Whole numbers that have no end: 1 <= 5 X - 10 Y <= 4 holds for none, but a search would always find more to
// try.
//
// Where some can go on for ever together, the rows that they leave ever farther behind rule nothing out. Of
// the others only those combinations matter that stay where they are; they have an end, and are whole as
// well.
#pragma once

#include "platform/persa/model/model.h"

#include <vector>

namespace persa {

class ENDLESSINTEGERS {
public:
  // Looks for integers that can go on for ever without a loss.
  ENDLESSINTEGERS(MODEL& model, const PROBLEM& problem);

  // The problem in combinations that have an end; null: there was nothing to combine.
  const PROBLEM* combined() const { return isCombined ? &rest : nullptr; }

  // A point of the whole problem that belongs to one of that problem, as far as its integers go. They have
  // gone on until they are about `room` behind the rows that rule nothing out.
  std::vector<double> restored(const std::vector<double>& found, double room) const;

private:
  // Whole numbers: of each column, or of each integer.
  using NUMBERS = std::vector<long>;
  // A row or a bound, in the largest unit of which its coefficients are multiples.
  struct LINE {
    char type;
    double rhs;
    NUMBERS value;
    bool isBehind = false;
  };

  bool isHard(const LINE& line) const;
  void add(char type, double rhs, const std::vector<double>& value);
  void readLines();
  void leaveBehind();
  void combine();
  // One column for each combination, and then the continuous ones. Where the integers begin somewhere, lines
  // that can be left behind count, too.
  PROBLEM inCombinations(const std::vector<NUMBERS>& combinations, const std::vector<double>& from = {},
                         double room = 0) const;

  MODEL& model;
  const PROBLEM& problem;
  std::vector<LINE> lines;
  std::vector<int> integers, others; // columns
  std::vector<NUMBERS> ended, free;  // combinations of the integers
  bool isCombined = false;
  PROBLEM rest;
};

} // namespace persa
