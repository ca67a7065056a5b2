/*
 * Finds ranges in an opened book, reads their cells and writes patches into them, while the sheets
 * do the work on single cells. open has to succeed first, since the methods that need book_ use it
 * unchecked, and save drops it whatever the outcome. find yields the CELLRANGE that read, write
 * and address take, and loads its sheet on the way. write changes the book in memory only and
 * remembers the patches. save locks the file, replays the patches through writeAnew if the file
 * has changed meanwhile, and then stores the book.
 */
#include "platform/spreadsheet/workbook.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "platform/spreadsheet/book.h"

namespace {

// Spreadsheet programs mark a file that they have open by another one beside it.
std::string openElsewhere(const std::string& path) {
  // Without a slash rfind gives npos, and npos + 1 wraps to 0: the folder stays empty and the
  // whole path is the name.
  const size_t slash = path.rfind('/') + 1;
  const std::string folder = path.substr(0, slash), name = path.substr(slash);
  for (const std::string& mark : {".~lock." + name + "#", "~$" + name})
    if (access((folder + mark).c_str(), F_OK) == 0) return mark;
  return {};
}

// Runs that write into one workbook at the same time take turns. The file may have been replaced meanwhile.
class TURN {
public:
  // While a run waits for the lock, another may put a new file in place of the one opened here.
  // The lock then belongs to the old inode and keeps nobody out, so the loop opens and locks again
  // until the locked file is the one that the path names.
  explicit TURN(const std::string& path) {
    struct stat mine = {}, now = {};
    do {
      if (file_ >= 0) close(file_);
      file_ = ::open(path.c_str(), O_RDWR | O_CLOEXEC);
    } while (file_ >= 0 && flock(file_, LOCK_EX) == 0 && fstat(file_, &mine) == 0 &&
             stat(path.c_str(), &now) == 0 && mine.st_ino != now.st_ino);
  }
  ~TURN() {
    // Closing the descriptor also gives up the lock.
    if (file_ >= 0) close(file_);
  }
  // A copy would close the same descriptor a second time.
  TURN(const TURN&) = delete;

private:
  int file_ = -1;
};

} // namespace

// Both stand here because unique_ptr needs the complete BOOK to delete it, and the header only
// declares that type.
WORKBOOK::WORKBOOK() = default;
WORKBOOK::~WORKBOOK() = default;

bool WORKBOOK::open(const std::string& path) {
  book_ = std::make_unique<BOOK>();
  if (book_->open(path)) return true;
  book_.reset();
  return false;
}

const std::string& WORKBOOK::path() const {
  return book_->path;
}

// A book with changed sheets doesn't count as outdated: opening it again would lose them, and save
// brings both versions together.
bool WORKBOOK::outdated() const {
  return !book_->isCurrent() && std::none_of(book_->sheets.begin(), book_->sheets.end(),
                                             [](const SHEET& sheet) { return sheet.changed; });
}

// Counted from 1, a range at row 3 with 2 rows ends at 3 + 2 - 1 = 4.
bool WORKBOOK::exists(const CELLRANGE& range) {
  return range.row + range.rows - 1 <= LASTROW && range.column + range.columns - 1 <= LASTCOLUMN;
}

WORKBOOK::FINDING WORKBOOK::find(std::string_view name, CELLRANGE& range) {
  std::string definition, sheet;
  std::string_view text = name;
  AREA area;
  // The last mark counts, as a quoted sheet name may hold one itself.
  if (const size_t mark = name.rfind('!'); mark == name.npos) {
    text = definition = book_->definition(name, -1);
  } else {
    definition = name;
    if (!name.starts_with('\'')) // people leave the quotes out, also around a name with blanks
      definition = QUOTEDSHEET(name.substr(0, mark)) + std::string(name.substr(mark));
    text = definition;
    if (!TAKESHEET(text, sheet)) return UNKNOWN;
    // What follows the sheet is either an area, and then the definition stays, or a name that is
    // looked up for that sheet.
    if (!PARSEAREA(text, area)) definition = book_->definition(text, book_->findSheet(sheet));
    // text pointed into the former content of definition, which the assignment may have freed; it
    // also has to start with the sheet again for the next step.
    text = definition;
  }
  if (!TAKESHEET(text, sheet)) return findTablePart(definition, range) ? FOUND : UNKNOWN;
  if (!PARSEAREA(text, area)) {
    // Several areas, as in Plan!$A$1:$A$3,Plan!$C$1.
    std::vector<FORMULAREFERENCE> references;
    // Two plain areas are SCATTERED, but SUM(Plan!$A$1,Plan!$C$1) has two references as well: the
    // parenthesis tells that it is a formula.
    const bool areas =
        FORMULAREFERENCES(definition, references) && references.size() > 1 &&
        std::all_of(references.begin(), references.end(), [](auto& r) { return r.name.empty(); });
    return areas && definition.find('(') == definition.npos ? SCATTERED : UNKNOWN;
  }
  const int number = book_->findSheet(sheet);
  if (number < 0 || !book_->load(book_->sheets[number])) return UNKNOWN;
  const SHEET& cells = book_->sheets[number];
  // An end at the greatest row or column counts as open. If row 12 is the last in use, A:A becomes
  // A1:A12. The maximum keeps at least one row when the area starts below the last one in use or
  // the sheet is empty.
  if (area.lastrow == LASTROW) area.lastrow = std::max(cells.lastRow(), area.row);
  if (area.lastcolumn == LASTCOLUMN) area.lastcolumn = std::max(cells.lastColumn(), area.column);
  range = {number, area.row, area.column, area.lastrow - area.row + 1, area.lastcolumn - area.column + 1};
  return FOUND;
}

// A table, or columns of one.
bool WORKBOOK::findTablePart(const std::string& text, CELLRANGE& range) {
  std::vector<FORMULAREFERENCE> references;
  AREA area;
  if (!FORMULAREFERENCES(text, references) || references.size() != 1) return false;
  const FORMULAREFERENCE& only = references[0];
  const TABLEAREA* table = only.name.empty() ? nullptr : book_->findTable(only.name);
  // Name and part must make up the whole text; a reference with a calculation around it is no
  // range.
  if (!table || only.name + only.part != text || !table->find(only.part, 0, area)) return false;
  if (!book_->load(book_->sheets[table->sheet])) return false;
  range = {table->sheet, area.row, area.column, area.lastrow - area.row + 1,
           area.lastcolumn - area.column + 1};
  return true;
}

std::string WORKBOOK::address(const CELLRANGE& range) const {
  const AREA area = areaOf(range);
  std::string text = QUOTEDSHEET(book_->sheets[range.sheet].name) + "!" + COLUMNLETTERS(area.column) +
                     std::to_string(area.row);
  // A single cell is given by its corner alone; two rows and two columns from row 2, column 3 end
  // in C2:D3.
  if (range.rows > 1 || range.columns > 1)
    text += ":" + COLUMNLETTERS(area.lastcolumn) + std::to_string(area.lastrow);
  return text;
}

std::string WORKBOOK::sheet(const CELLRANGE& range) const {
  return book_->path + "!" + book_->sheets[range.sheet].name;
}

bool WORKBOOK::read(const CELLRANGE& range, std::vector<CELL>& cells) {
  book_->forgetResults();
  const AREA area = areaOf(range);
  SHEET& sheet = book_->sheets[range.sheet];
  // With 10 rows from row 5 and row 8 as the last in use, 8 - 5 + 1 = 4 rows remain. A range that
  // starts further down gets 0 instead of a negative count.
  const int rows = std::clamp(sheet.lastRow() - range.row + 1, 0, range.rows);
  cells.clear();
  // Cells that the file doesn't have keep the CELL made here, since each passes over them.
  cells.resize(size_t(rows) * range.columns);
  auto placeOf = [&](int row, int column) -> CELL& {
    return cells[size_t(row - area.row) * range.columns + column - area.column];
  };
  bool whole = true;
  auto miss = [&](int row, int column) {
    placeOf(row, column) = CELL::untouched();
    whole = false;
  };
  sheet.each(area.row, area.column, area.lastrow, area.lastcolumn,
             [&](int row, int column, pugi::xml_node cell) {
               if (!sheet.value(cell, *book_, placeOf(row, column))) miss(row, column);
             });
  // Such an area may reach below the last row in use, for which cells has no place; hence the
  // limit on the rows.
  for (const AREA& open : sheet.uncomputed(area))
    for (int row = open.row; row <= std::min(open.lastrow, area.row + rows - 1); ++row)
      for (int column = open.column; column <= open.lastcolumn; ++column) miss(row, column);
  return whole;
}

// A cell waits if it lies in the unfilled part of a formula's area, or if its own formula has an
// empty v and yields no value. A stored error has text in v and so isn't waiting.
bool WORKBOOK::isUncomputed(const CELLRANGE& range) const {
  SHEET& sheet = book_->sheets[range.sheet];
  const AREA cell = {range.row, range.column, range.row, range.column};
  bool waits = !sheet.uncomputed(cell).empty();
  sheet.each(cell.row, cell.column, cell.row, cell.column, [&](int, int, pugi::xml_node node) {
    CELL value;
    waits = waits || (CHILDNAMED(node, "f") && CHILDNAMED(node, "v").text().empty() &&
                      !sheet.value(node, *book_, value));
  });
  return waits;
}

bool WORKBOOK::write(const std::vector<CELLPATCH>& patches) {
  const std::string mark = openElsewhere(book_->path);
  refusal_ = book_->isProtected() ? "is read-only."
             : mark.empty()       ? ""
                                  : "is open in another program: " + mark + " stands beside it.";
  // All patches are checked before the first one is written, so a refusal leaves the book
  // untouched. The first reason found is kept.
  for (const CELLPATCH& patch : patches)
    if (refusal_.empty() && !book_->sheets[patch.range.sheet].mayWrite(patch))
      refusal_ = "has a formula that reaches beyond " + address(patch.range) + ".";
  if (!refusal_.empty()) return false;
  for (const CELLPATCH& patch : patches) {
    SHEET& sheet = book_->sheets[patch.range.sheet];
    if (sheet.holds(patch, *book_)) continue; // the file and the results of its formulas may stay
    sheet.write(patch);
    book_->written.push_back(patch.range);
  }
  // Patches that were skipped above are kept too: if others change the file before save, their
  // cells may no longer hold these values.
  patches_.insert(patches_.end(), patches.begin(), patches.end());
  return true;
}

// Into the file as others have left it, where the ranges may have moved.
bool WORKBOOK::writeAnew() {
  // write adds each patch to patches_ again, so the list has to be empty before the replay.
  std::vector<CELLPATCH> patches = std::exchange(patches_, {});
  // The path is copied because open destroys the book that owns it.
  if (!open(std::string(book_->path))) return false;
  for (CELLPATCH& patch : patches) {
    CELLRANGE found;
    if (find(patch.name, found) != FOUND) return false;
    // A range may have been named by its first cell only, and then the patch keeps its own size.
    // Otherwise a range that has grown from 3 rows to 4 ends the replay, as the values would no
    // longer fit it.
    const bool corner = found.rows == 1 && found.columns == 1;
    if (!corner && (found.rows != patch.range.rows || found.columns != patch.range.columns)) return false;
    patch.range = {found.sheet, found.row, found.column, patch.range.rows, patch.range.columns};
    if (!write({patch})) return false;
  }
  return true;
}

bool WORKBOOK::save() {
  bool saved = true;
  if (!patches_.empty()) {
    // The lock comes before the check: otherwise another run could replace the file between
    // isCurrent and the saving. It is held until the end of the block.
    const TURN turn(book_->path);
    saved = (book_->isCurrent() || writeAnew()) && book_->save();
  }
  book_.reset();
  return saved;
}
