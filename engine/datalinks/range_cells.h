// Which cells of a workbook's range belong to the elements of an object. Mostly these are the first ones, one
// after the other. Beside names with gaps, and in a range that is wider than a table, they are not.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"
#include "platform/spreadsheet/workbook.h"

// Elements along the rows of a range, or along its columns; places count from 0.
struct RANGELINE {
  std::vector<int> places;
  int end = 0;                  // what lies from here on is beside no name
  std::vector<int> others = {}; // places beside names of no element

  explicit operator bool() const { return end > 0; }
  int last() const;     // the last place of an element
  int lastName() const; // of any name
};

struct RANGECELLS {
  RANGELINE rows, columns;    // none: the cells are the first ones
  std::vector<int> some = {}; // of a table's cells, row by row from 1, those that have an element; none: all

  explicit operator bool() const { return rows && columns; }
  size_t elements() const { return some.empty() ? rows.places.size() * columns.places.size() : some.size(); }
  // The elements' cells, counted row by row, then those that no name keeps out, as far as so many rows go.
  std::vector<int> order(int width, int height) const;
};

// `sheet` says where the range lies; an element of a set takes `width` cells.
RANGECELLS FINDRANGECELLS(const ENGINESTATE& state, const LISTITEM& object,
                          const std::vector<LISTITEM>& objects, const std::string& sheet,
                          const CELLRANGE& range, int width, bool written);
