// Sums of squares as they were written, as a fit's objective is one. Multiplied out, ( Y - A - B * T) ^ 2
// loses its digits where T is large beside the differences that matter, as years and dates are.
#pragma once

#include "platform/persa/model/model.h"
#include "platform/persa/model/row_check.h"

#include <optional>

namespace persa {

// The sum of factor * (constant + terms)^2, and what is linear besides.
struct SQUARES {
  std::vector<double> factor, constant;
  MATRIX terms; // a line for each square
  std::vector<MATRIX::ENTRY> linear;
  double rest = 0; // the constant besides

  int count() const { return int(factor.size()); }
  // Ends the square whose terms were added last.
  void close(double squareFactor, double squareConstant);
  void erase(int first, int end);

  // Whether sense * the squares can only grow. If not, they may still be of both signs.
  bool bendUpward(int sense) const;
  // Whether that holds for one sense or the other.
  bool haveOneSign() const { return bendUpward(1) || bendUpward(-1); }

  // What is squared. Only a little may be left of its terms, so it is added up with more digits.
  long double squared(int square, const double* x) const;
  ROWVALUE measured(const double* x) const;
  // Adds the derivative by each column.
  void addSlopes(const double* x, double* slope) const;
};

// Which columns squares have, and the place of each among them; -1: none.
struct SQUARECOLUMNS {
  SQUARECOLUMNS(const SQUARES& squares, int columns);
  int count() const { return int(column.size()); }

  std::vector<int> column, place;
};

// The squares multiplied out, for long ones: a symmetric matrix, stored whole, whose last line belongs to the
// constants.
std::vector<double> multipliedOut(const SQUARES& squares, const SQUARECOLUMNS& columns);

// The same sum as squares that are no more than its columns and one: those of R * x + end, where R is an
// upper triangle, and one number.
struct TRIANGLE {
  std::vector<int> columns;
  std::vector<double> values; // by column, the end being the last; each has as many as there are squares
  int size() const { return int(columns.size()); }
  double at(int line, int column) const { return values[size_t(column) * (size() + 1) + line]; }
  // The length of a column.
  double length(int column) const;
};

// None where the squares are short and many, so that it would take long, or when the work has to stop. All
// factors have one sign.
std::optional<TRIANGLE> triangleOf(MODEL& model, const SQUARES& squares, int columns);

// The directions in which no square changes: those at which each of these lines is 0.
MATRIX levelDirections(MODEL& model, const SQUARES& squares, int columns);

} // namespace persa
