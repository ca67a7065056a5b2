// References to cells, as addresses and in the text of formulas.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

inline constexpr int LASTROW = 1048576, LASTCOLUMN = 16384;

// Corners of an area; whole columns reach to LASTROW, whole rows to LASTCOLUMN.
struct AREA {
  int row = 0, column = 0, lastrow = 0, lastcolumn = 0;
  bool fixedrow = false, fixedcolumn = false, fixedlastrow = false, fixedlastcolumn = false; // with "$"

  AREA moved(int rows, int columns) const; // as a copy of the formula sees it, which stands so far away
  void stretch(const AREA& model);         // until it is as large
  bool operator==(const AREA&) const = default;
  bool contains(int r, int c) const { return r >= row && r <= lastrow && c >= column && c <= lastcolumn; }
  bool contains(const AREA& area) const {
    return contains(area.row, area.column) && contains(area.lastrow, area.lastcolumn);
  }
  void include(const AREA& area) {
    row = std::min(row, area.row), lastrow = std::max(lastrow, area.lastrow);
    column = std::min(column, area.column), lastcolumn = std::max(lastcolumn, area.lastcolumn);
  }
  bool touches(const AREA& area) const {
    return area.row <= lastrow && area.lastrow >= row && area.column <= lastcolumn &&
           area.lastcolumn >= column;
  }
};

// "A1", "$A$1:$C$3", "A:C", "1:3".
[[nodiscard]] bool PARSEAREA(std::string_view text, AREA& area);
// The column and row of a cell such as "AB12"; 0 when there is none.
void PARSECELL(std::string_view text, int& row, int& column);
std::string COLUMNLETTERS(int column);

// Takes the sheet and its "!" off the front of an address; false when it has none. Quotes are removed.
[[nodiscard]] bool TAKESHEET(std::string_view& address, std::string& sheet);
std::string QUOTEDSHEET(std::string_view sheet);

// What a formula reads: areas, and names to be looked up.
struct FORMULAREFERENCE {
  std::string sheet; // empty: the formula's own
  std::string name;  // of a range or a table; empty: an area
  AREA area;
  std::string part; // of a table: the brackets behind its name
  // The number of the SUMIF or AVERAGEIF around it, which reads as much of its third argument as of its first
  // one; 0: there is none.
  int stretched = 0;
  int argument = 0; // its place there
  int upto = -1;    // place of another one in the list, where the area ends that begins here
};
// False when it cannot be told, as with INDIRECT.
[[nodiscard]] bool FORMULAREFERENCES(std::string_view formula, std::vector<FORMULAREFERENCE>& references);

// The text that a formula has in a cell so many rows and columns away, to which it is copied. False: it can't
// be told, as for a reference to several sheets.
[[nodiscard]] bool MOVEFORMULA(std::string_view formula, int rows, int columns, std::string& moved);

// A table of a sheet: an area with a name, whose columns have names, too.
struct TABLEAREA {
  std::string name;
  int sheet = 0;
  AREA area;
  int headings = 1, totals = 0; // rows above and below its data
  std::vector<std::string> columns;

  // The area that a part stands for, such as [[#This Row],[Price]], in a formula of this row; the row is 0
  // when none is meant. False: there is no such part.
  [[nodiscard]] bool find(std::string_view part, int row, AREA& found) const;
};
bool SAMELETTERS(std::string_view a, std::string_view b); // in any letter case
std::string CAPITALS(std::string_view text);
