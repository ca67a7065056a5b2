// One sheet of a workbook: its cells in the XML of the file.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "platform/spreadsheet/references.h"
#include "platform/spreadsheet/workbook.h"
#include "platform/spreadsheet/xml.h"

AREA areaOf(const CELLRANGE& range);

class SHEET {
public:
  SHEET(std::string name, std::string part) : name(std::move(name)), part(std::move(part)) {}
  [[nodiscard]] bool load(std::string content, size_t& room); // as PARSEXML
  std::string takeText();                                     // as it is to be written; ends the sheet

  const std::string name, part; // part: its file in the workbook
  bool loaded = false, changed = false;
  bool plain = false;       // it has no formulas
  bool lostformula = false; // a formula was overwritten

  int lastRow() const { return rows_.empty() ? 0 : rows_.back().number; }
  int lastColumn() const;

  // Calls visit( row, column, cell) for the cells that the file has, in their order.
  template <class VISIT>
  void each(int firstrow, int firstcolumn, int lastrow, int lastcolumn, VISIT visit) const;

  // False: an error or no result.
  [[nodiscard]] bool value(pugi::xml_node cell, BOOK& book, CELL& value) const;
  bool mayWrite(const CELLPATCH& patch) const;          // no other cell loses its formula
  bool holds(const CELLPATCH& patch, BOOK& book) const; // its values, and no formulas
  void write(const CELLPATCH& patch);
  void forgetResults(pugi::xml_node cell, const AREA& area); // of a formula in a cell that fills an area
  // The parts that formulas of several cells have not filled.
  std::vector<AREA> uncomputed(const AREA& area) const;

private:
  struct ROW {
    int number;
    pugi::xml_node node;
  };
  size_t rowFrom(int number) const; // the place in rows_ of the first one from there on
  int position(pugi::xml_node cell, int before) const;
  pugi::xml_node writtenRow(int number, size_t& place, std::vector<ROW>& added);
  void writeCell(pugi::xml_node cell, const CELL& value);
  int styleOfNew(pugi::xml_node row, int column) const;
  void extendDimension(const AREA& range);

  std::string content_;
  pugi::xml_document document_;
  pugi::xml_node root_, data_;
  std::vector<ROW> rows_;

  // Cells with one formula: it stands in one of them, and fills all or serves as their pattern (shared).
  struct GROUP {
    int row, column;
    bool shared;
    AREA area;
    pugi::xml_node cell;
  };
  bool findGroups();
  // The other cells with a shared formula that a patch leaves to them.
  std::vector<GROUP> heirs(const GROUP& group, const CELLPATCH& patch) const;
  bool handOn(GROUP& group, const CELLPATCH& patch); // its formula; false: nobody needs it
  std::vector<GROUP> groups_;
};

template <class VISIT>
void SHEET::each(int firstrow, int firstcolumn, int lastrow, int lastcolumn, VISIT visit) const {
  for (auto row = rows_.begin() + rowFrom(firstrow); row != rows_.end() && row->number <= lastrow; ++row) {
    int column = 0;
    for (pugi::xml_node cell : row->node.children()) {
      if (!ISNAMED(cell, "c")) continue;
      column = position(cell, column);
      if (column > lastcolumn) break;
      if (column >= firstcolumn) visit(row->number, column, cell);
    }
  }
}
