/*
 * Holds one worksheet as an XML tree and reads, compares and changes its cells in place. Loading
 * builds an ascending index of rows and a list of formula groups, meaning formulas with a ref
 * area, either shared or filling the area as one. Before a patch is written, one check tells
 * whether it would split such a group, and another whether the sheet already has its contents.
 * Writing settles the groups first, then walks the patch's cells and the row's nodes side by side,
 * and finally merges new rows into the index. The tree and its nodes are usable only until the
 * text is taken.
 */
#include "platform/spreadsheet/book.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

AREA areaOf(const CELLRANGE& range) {
  // A range of 0 rows ends one row before it begins, so it contains no cell.
  return {range.row, range.column, range.row + range.rows - 1, range.column + range.columns - 1};
}

namespace {

bool changes(const CELLPATCH& patch, int row, int column) {
  if (!areaOf(patch.range).contains(row, column)) return false;
  // Cells lie row by row: with 4 columns from row 3, column 2, the cell at row 5, column 3 is
  // number 2 * 4 + 1 = 9. The list may be shorter than the range, and what lies beyond it is
  // unchanged.
  const size_t place = size_t(row - patch.range.row) * patch.range.columns + column - patch.range.column;
  return place < patch.cells.size() && patch.cells[place].kind != CELL::UNTOUCHED;
}

} // namespace

bool SHEET::load(std::string content, size_t& room) {
  content_ = std::move(content);
  if (!PARSEXML(document_, content_, room)) return false;
  root_ = document_.document_element();
  data_ = CHILDNAMED(root_, "sheetData");
  int number = 0;
  for (pugi::xml_node row : data_.children()) {
    if (!ISNAMED(row, "row")) continue;
    pugi::xml_attribute r = row.attribute("r");
    number = r ? r.as_int() : number + 1;
    // Rows must strictly ascend, as rowFrom searches by halves. One without a number follows its
    // predecessor: 3, none, 7 is read as 3, 4, 7.
    if (number < 1 || number > LASTROW || (!rows_.empty() && number <= rows_.back().number)) return false;
    rows_.push_back({number, row});
  }
  return loaded = data_ && findGroups();
}

// False: the formulas fill more cells than anybody could compute, which takes many that lie above each other.
bool SHEET::findGroups() {
  constexpr double MOST = 1e8;
  double filled = 0;
  each(1, 1, LASTROW, LASTCOLUMN, [&](int row, int column, pugi::xml_node cell) {
    pugi::xml_node formula = CHILDNAMED(cell, "f");
    GROUP group = {row, column, std::strcmp(formula.attribute("t").value(), "shared") == 0, {}, cell};
    // Only a formula that names its area leads a group; cells that merely share one have no ref
    // and are passed over.
    if (!PARSEAREA(formula.attribute("ref").value(), group.area)) return;
    groups_.push_back(group);
    const AREA& area = group.area;
    // The decimals make the product a double, as a whole sheet has 1048576 * 16384 cells, far more
    // than an int holds. Shared formulas do not count.
    if (!group.shared) filled += (area.lastrow - area.row + 1.0) * (area.lastcolumn - area.column + 1);
  });
  return filled <= MOST;
}

std::string SHEET::takeText() {
  std::string text = XMLTEXT(document_);
  // Destroys the tree, so the nodes kept in rows_ and groups_ must not be used any more.
  document_.reset();
  content_ = {};
  return text;
}

int SHEET::lastColumn() const {
  int last = 0;
  for (const ROW& row : rows_) {
    int column = 0;
    for (pugi::xml_node cell : row.node.children())
      if (ISNAMED(cell, "c")) column = position(cell, column);
    last = std::max(last, column);
  }
  return last;
}

size_t SHEET::rowFrom(int number) const {
  // The index of the first row with at least this number, or the size of rows_ when there is none:
  // for 5 among 3, 4 and 7 it is 2.
  return std::lower_bound(rows_.begin(), rows_.end(), number,
                          [](const ROW& row, int wanted) { return row.number < wanted; }) -
         rows_.begin();
}

// The column of a cell; one that does not tell it follows the cell before.
int SHEET::position(pugi::xml_node cell, int before) const {
  int row, column = 0;
  if (pugi::xml_attribute r = cell.attribute("r")) PARSECELL(r.value(), row, column);
  return column > 0 ? column : before + 1;
}

bool SHEET::value(pugi::xml_node cell, BOOK& book, CELL& value) const {
  value = {};
  const std::string_view type = cell.attribute("t").value();
  // False means that the value can't be told, unlike an empty cell, which is true. A formula
  // without a result also gives false below, unless its type is "str".
  if (type == "e") return false;
  if (type == "inlineStr") return value = RICHTEXT(CHILDNAMED(cell, "is")), true;
  const std::string_view content = CHILDNAMED(cell, "v").text().get();
  if (content.empty()) {
    if (type == "str" && CHILDNAMED(cell, "v")) value = std::string();
    return type == "str" || !CHILDNAMED(cell, "f");
  }
  if (type == "str" || type == "d") return value = std::string(content), true;
  double number;
  auto [end, error] = std::from_chars(content.data(), content.data() + content.size(), number);
  if (error != std::errc()) return false;
  if (type != "s") return value = number, true;
  const std::vector<std::string>& texts = book.sharedTexts();
  // Compared as a double before the cast, since an index too large for size_t would have no
  // defined result there.
  if (number < 0 || number >= double(texts.size())) return false;
  return value = texts[size_t(number)], true;
}

std::vector<AREA> SHEET::uncomputed(const AREA& area) const {
  std::vector<AREA> parts;
  // The leading cell stands for its whole group: without a "v" there, the group's area, cut down
  // to the one asked for, counts as not computed.
  for (const GROUP& group : groups_)
    if (!group.shared && group.area.touches(area) && !CHILDNAMED(group.cell, "v"))
      parts.push_back({std::max(group.area.row, area.row), std::max(group.area.column, area.column),
                       std::min(group.area.lastrow, area.lastrow),
                       std::min(group.area.lastcolumn, area.lastcolumn)});
  return parts;
}

std::vector<SHEET::GROUP> SHEET::heirs(const GROUP& group, const CELLPATCH& patch) const {
  std::vector<GROUP> left;
  const std::string_view number = CHILDNAMED(group.cell, "f").attribute("si").value();
  bool ended = false; // by another formula with the same number
  const AREA& area = group.area;
  each(area.row, area.column, area.lastrow, area.lastcolumn, [&](int row, int column, pugi::xml_node cell) {
    const pugi::xml_node formula = CHILDNAMED(cell, "f");
    if (ended || cell == group.cell || number != formula.attribute("si").value() ||
        std::strcmp(formula.attribute("t").value(), "shared") != 0)
      return;
    // A formula with text of its own takes over the number, so the cells visited after it depend
    // on that one and are not gathered.
    ended = !formula.text().empty();
    if (!ended && !changes(patch, row, column)) left.push_back({row, column, true, group.area, cell});
  });
  return left;
}

bool SHEET::mayWrite(const CELLPATCH& patch) const {
  const AREA inside = areaOf(patch.range);
  return std::all_of(groups_.begin(), groups_.end(), [&](const GROUP& group) {
    std::string text;
    // Overwriting the leading cell is allowed when no cell depends on it afterwards, or when its
    // formula can be moved to one that does. The distance of 0 only tests this.
    if (group.shared)
      return !changes(patch, group.row, group.column) || heirs(group, patch).empty() ||
             MOVEFORMULA(CHILDNAMED(group.cell, "f").text().get(), 0, 0, text);
    const AREA& area = group.area;
    int64_t changed = 0;
    for (int row = std::max(area.row, inside.row); row <= std::min(area.lastrow, inside.lastrow); ++row)
      for (int c = std::max(area.column, inside.column); c <= std::min(area.lastcolumn, inside.lastcolumn);
           ++c)
        changed += changes(patch, row, c);
    // An array formula is replaced as a whole or not at all: writing just B3 of B2:B4 changes 1 of
    // 3 cells and is refused.
    return changed == 0 ||
           changed == int64_t{area.lastrow - area.row + 1} * (area.lastcolumn - area.column + 1);
  });
}

bool SHEET::handOn(GROUP& group, const CELLPATCH& patch) {
  // Must run before the cells are written, because the formula is still read from the old leading
  // cell. False means that the group ends, which is also so for an array formula.
  const std::vector<GROUP> left = group.shared ? heirs(group, patch) : std::vector<GROUP>();
  std::string text;
  if (left.empty() || !MOVEFORMULA(CHILDNAMED(group.cell, "f").text().get(), left[0].row - group.row,
                                   left[0].column - group.column, text))
    return false;
  // From here on the first heir leads. If B2 held A2*2 for B3 and B4, B3 now gets A3*2 and the ref
  // B3:B4.
  group = left[0];
  group.area = {group.row, group.column, group.row, group.column};
  for (const GROUP& heir : left) group.area.include({heir.row, heir.column, heir.row, heir.column});
  pugi::xml_node formula = CHILDNAMED(group.cell, "f");
  formula.text().set(text.c_str());
  formula.remove_attribute("ref");
  formula.append_attribute("ref") =
      (COLUMNLETTERS(group.area.column) + std::to_string(group.area.row) + ":" +
       COLUMNLETTERS(group.area.lastcolumn) + std::to_string(group.area.lastrow))
          .c_str();
  return true;
}

bool SHEET::holds(const CELLPATCH& patch, BOOK& book) const {
  const AREA area = areaOf(patch.range);
  // Counts the contents that the sheet must have; each filled cell found takes one off. What is
  // left over has no cell in the sheet, which the walk over existing cells alone would not notice.
  auto missing = std::count_if(patch.cells.begin(), patch.cells.end(), [](const CELL& cell) {
    return cell.kind == CELL::NUMBER || cell.kind == CELL::TEXT;
  });
  bool same = true;
  each(area.row, area.column, area.lastrow, area.lastcolumn, [&](int row, int column, pugi::xml_node cell) {
    const size_t place = size_t(row - area.row) * patch.range.columns + column - area.column;
    if (!same || place >= patch.cells.size() || patch.cells[place].kind == CELL::UNTOUCHED) return;
    CELL old;
    // A formula is never the same as a plain value, even if its result is equal, since writing
    // would replace it.
    same = !CHILDNAMED(cell, "f") && value(cell, book, old) && old == patch.cells[place];
    missing -= old.kind != CELL::EMPTY;
  });
  return same && missing == 0;
}

// The node of a row, which is made where there is none.
pugi::xml_node SHEET::writtenRow(int number, size_t& place, std::vector<ROW>& added) {
  while (place < rows_.size() && rows_[place].number < number) ++place;
  // The place only moves forward, so rows must be asked for in ascending order.
  if (place < rows_.size() && rows_[place].number == number) return rows_[place].node;
  const std::string name = PREFIXED(data_, "row");
  pugi::xml_node row = place < rows_.size() ? data_.insert_child_before(name.c_str(), rows_[place].node)
                                            : data_.append_child(name.c_str());
  row.append_attribute("r") = number;
  added.push_back({number, row});
  return row;
}

void SHEET::write(const CELLPATCH& patch) {
  const CELLRANGE& range = patch.range;
  const AREA inside = areaOf(range);
  // Groups come first, as writing removes the formulas they are led by. A group that nobody
  // inherits loses its cell and is erased.
  for (GROUP& group : groups_)
    if (changes(patch, group.row, group.column) && !handOn(group, patch)) group.cell = {};
  std::erase_if(groups_, [](const GROUP& group) { return !group.cell; });
  changed = true;

  const std::string name = PREFIXED(data_, "c");
  // New rows are kept apart until the end: put into rows_ at once, they would shift the entries
  // that place points to.
  std::vector<ROW> added;
  size_t next = 0, place = rowFrom(range.row);
  auto after = [&](pugi::xml_node cell) {
    while (cell && !ISNAMED(cell, "c")) cell = cell.next_sibling();
    return cell;
  };
  for (int number = range.row; next < patch.cells.size() && number <= inside.lastrow; ++number) {
    pugi::xml_node row = writtenRow(number, place, added), before, cell = after(row.first_child());
    int column = cell ? position(cell, 0) : 0;
    for (int c = range.column; next < patch.cells.size() && c <= inside.lastcolumn; ++c, ++next) {
      // Stops at the first cell not left of c and remembers the one before it. With A and D in the
      // row, B goes behind A, and then C behind the new B.
      while (cell && column < c) {
        before = cell;
        cell = after(cell.next_sibling());
        column = position(cell, column);
      }
      const CELL& value = patch.cells[next];
      if (value.kind == CELL::UNTOUCHED) continue;
      if (cell && column == c) {
        writeCell(cell, value);
      } else if (value.kind != CELL::EMPTY) {
        before = before ? row.insert_child_after(name.c_str(), before) : row.prepend_child(name.c_str());
        before.append_attribute("r") = (COLUMNLETTERS(c) + std::to_string(number)).c_str();
        if (int style = styleOfNew(row, c)) before.append_attribute("s") = style;
        // It states which columns the row's cells cover and may be left out; the new cell can lie
        // outside it.
        row.remove_attribute("spans");
        writeCell(before, value);
      }
    }
  }
  const size_t old = rows_.size();
  rows_.insert(rows_.end(), added.begin(), added.end());
  // Both halves ascend already, so one merge restores the order that rowFrom relies on.
  std::inplace_merge(rows_.begin(), rows_.begin() + old, rows_.end(),
                     [](const ROW& a, const ROW& b) { return a.number < b.number; });
  extendDimension(inside);
}

void SHEET::writeCell(pugi::xml_node cell, const CELL& value) {
  if (CHILDNAMED(cell, "f")) lostformula = true;
  while (pugi::xml_node old = cell.first_child()) REMOVENODE(old);
  // These describe the old content. The style stays, so a cell that is emptied keeps its format.
  for (const char* attribute : {"t", "cm", "vm"}) cell.remove_attribute(attribute);
  if (value.kind == CELL::NUMBER) {
    char digits[32] = "#NUM!";
    // Adding 0.0 turns a negative zero into a plain one. A cell can't hold infinity or NaN as a
    // number, so these are stored as an error.
    if (std::isfinite(value.number))
      *std::to_chars(digits, digits + sizeof digits - 1, value.number + 0.0).ptr = 0;
    else
      cell.append_attribute("t") = "e";
    cell.append_child(PREFIXED(cell, "v").c_str()).text().set(digits);
  } else if (value.kind == CELL::TEXT) {
    // The text goes into the cell itself, which leaves the book's list of shared texts as it is.
    cell.append_attribute("t") = "inlineStr";
    pugi::xml_node text =
        cell.append_child(PREFIXED(cell, "is").c_str()).append_child(PREFIXED(cell, "t").c_str());
    // Without this, blanks at the beginning and end of the text could be lost on reading.
    text.append_attribute("xml:space") = "preserve";
    text.text().set(STORABLETEXT(value.text).c_str());
  }
}

// The formula stays and only its result goes, so that uncomputed then reports the area of an array
// formula. The type goes too, as it described that result.
void SHEET::forgetResults(pugi::xml_node cell, const AREA& area) {
  changed = true;
  auto forget = [](int, int, pugi::xml_node one) {
    REMOVENODE(CHILDNAMED(one, "v"));
    one.remove_attribute("t");
  };
  forget(0, 0, cell);
  // An area of one cell is the cell already dealt with.
  if (area.row < area.lastrow || area.column < area.lastcolumn)
    each(area.row, area.column, area.lastrow, area.lastcolumn, forget);
}

// The format that a spreadsheet program gives to a cell that it makes: the row's, else the column's.
int SHEET::styleOfNew(pugi::xml_node row, int column) const {
  // A column's style applies to a span: with min 2, max 4 and style 5, a new cell in column 3 gets
  // 5. Without any, 0 makes the caller write no style.
  if (row.attribute("customFormat").as_bool()) return row.attribute("s").as_int();
  for (pugi::xml_node columns : CHILDNAMED(root_, "cols").children())
    if (column >= columns.attribute("min").as_int() && column <= columns.attribute("max").as_int())
      return columns.attribute("style").as_int();
  return 0;
}

void SHEET::extendDimension(const AREA& range) {
  AREA area;
  pugi::xml_attribute dimension = CHILDNAMED(root_, "dimension").attribute("ref");
  // A sheet that states no readable dimension is left without one. Otherwise it only grows: A1:B2
  // with a patch at D5 becomes A1:D5.
  if (!PARSEAREA(dimension.value(), area) || area.contains(range)) return;
  dimension =
      (COLUMNLETTERS(std::min(area.column, range.column)) + std::to_string(std::min(area.row, range.row)) +
       ":" + COLUMNLETTERS(std::max(area.lastcolumn, range.lastcolumn)) +
       std::to_string(std::max(area.lastrow, range.lastrow)))
          .c_str();
}
