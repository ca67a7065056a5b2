// A smooth surface through scattered points, sampled on a grid.
#pragma once

#include <vector>

namespace chartkit {

struct Place {
  double column, row;
};

struct Samples {
  int columns = 0, rows = 0;
  std::vector<double> values; // row by row, the lowest y first; NAN outside of the points
  std::vector<Place> border;  // around the points, counterclockwise
  double at(int column, int row) const { return values[std::size_t(row) * columns + column]; }
};

// The three corners of each triangle, counterclockwise; none when all points lie on one line. No two points
// may be the same.
std::vector<int> triangulate(const std::vector<double>& x, const std::vector<double>& y);

// At the grid's corners and between; the values never leave the range of the data. Empty: no surface.
Samples sampleSurface(std::vector<double> x, std::vector<double> y, std::vector<double> z, double left,
                      double right, double bottom, double top, int columns, int rows);

// The same with values at the places next to the border, so that it can be cut there.
Samples extended(Samples samples);

} // namespace chartkit
