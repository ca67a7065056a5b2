// Workbooks in .xlsx files. Ranges of cells are read and written row by row; whatever else a file holds stays
// as it is: formats, charts, comments, all other cells. Formulas are not computed here: those that depend on
// written cells lose their stored results, so that a spreadsheet program computes them when it opens the
// file.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/cell.h"

// Cells of a sheet; rows and columns count from 1.
struct CELLRANGE {
  int sheet = 0;
  int row = 0, column = 0;
  int rows = 0, columns = 0;
};

// Values for the first cells of a range; an empty one empties its cell, an untouched one leaves it.
struct CELLPATCH {
  std::string name; // by which the range was found, perhaps as its first cell
  CELLRANGE range;
  std::vector<CELL> cells;
};

struct BOOK;

class WORKBOOK {
public:
  WORKBOOK();
  ~WORKBOOK();

  // False: there is no such file, or no workbook in it.
  [[nodiscard]] bool open(const std::string& path);
  const std::string& path() const;
  bool outdated() const; // the file has been changed since, and nothing was written here

  // Finds a range by its name, in any letter case, or by an address such as 'My plan'!A1:C3. Whole columns
  // and rows end with the last cell in use.
  enum FINDING { FOUND, UNKNOWN, SCATTERED }; // SCATTERED: several areas
  [[nodiscard]] FINDING find(std::string_view name, CELLRANGE& range);
  std::string address(const CELLRANGE& range) const;
  std::string sheet(const CELLRANGE& range) const; // names its sheet among those of all workbooks
  static bool exists(const CELLRANGE& range);      // it lies within the greatest sheet

  // Leaves out the rows behind the last one in use. False: a cell has no value to read, but an error or a
  // formula that has not been computed; all such cells are UNTOUCHED.
  [[nodiscard]] bool read(const CELLRANGE& range, std::vector<CELL>& cells);

  // Whether the first cell of a range waits for the result of its formula.
  bool isUncomputed(const CELLRANGE& range) const;

  // Writes all or nothing. False: the file is write-protected or open in a spreadsheet program, or cells
  // outside the ranges share a formula with cells inside; `refusal` tells which.
  [[nodiscard]] bool write(const std::vector<CELLPATCH>& patches);
  const std::string& refusal() const { return refusal_; }

  // Writes the file and closes the workbook. What others have written since it was opened stays. False: the
  // file stayed as it was.
  [[nodiscard]] bool save();

private:
  [[nodiscard]] bool findTablePart(const std::string& text, CELLRANGE& range);
  [[nodiscard]] bool writeAnew();

  std::unique_ptr<BOOK> book_;
  std::vector<CELLPATCH> patches_; // written so far
  std::string refusal_;
};
