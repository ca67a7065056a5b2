// Finds the formulas that depend on written cells, also through other formulas.
#include <map>
#include <optional>

#include "platform/spreadsheet/book.h"

namespace {

// Rows of a column, as runs that neither touch nor overlap.
class ROWSET {
public:
  void add(int first, int last) {
    auto run = runs_.upper_bound(last + 1);
    while (run != runs_.begin() && std::prev(run)->second >= first - 1) {
      --run;
      first = std::min(first, run->first);
      last = std::max(last, run->second);
      run = runs_.erase(run);
    }
    runs_.emplace_hint(run, first, last);
  }
  bool touches(int first, int last) const {
    auto run = runs_.upper_bound(last);
    return run != runs_.begin() && std::prev(run)->second >= first;
  }

private:
  std::map<int, int> runs_;
};

// Cells of one sheet.
class CELLSET {
public:
  void add(const AREA& area) {
    for (int column = area.column; column <= area.lastcolumn; ++column)
      columns_[column].add(area.row, area.lastrow);
  }
  bool touches(const AREA& area) const {
    for (auto column = columns_.lower_bound(area.column);
         column != columns_.end() && column->first <= area.lastcolumn; ++column)
      if (column->second.touches(area.row, area.lastrow)) return true;
    return false;
  }

private:
  std::map<int, ROWSET> columns_;
};

struct PLACE {
  int sheet;
  AREA area;
};

struct FORMULA {
  int sheet;
  AREA area; // the cells that it fills
  pugi::xml_node cell;
  size_t first, last; // of the places that it reads; 0 and 0 for one that may read any cell
};

class FORMULAS {
public:
  explicit FORMULAS(BOOK& book) : book_(book) {
    for (int sheet = 0; sheet < int(book.sheets.size()); ++sheet) collect(sheet);
  }

  bool reads(const FORMULA& formula, const std::vector<CELLSET>& cells) const {
    if (formula.last == 0) return true;
    return std::any_of(places_.begin() + formula.first, places_.begin() + formula.last,
                       [&](const PLACE& place) { return cells[place.sheet].touches(place.area); });
  }

  std::vector<FORMULA> all;

private:
  // A formula that others repeat for their own places.
  struct PATTERN {
    int row = 0, column = 0;
    bool known = false;
    std::vector<FORMULAREFERENCE> references;
  };

  void collect(int sheet) {
    SHEET& cells = book_.sheets[sheet];
    if (!book_.loadFormulas(cells)) return;
    std::map<int, PATTERN> shared;
    PATTERN own;
    cells.each(1, 1, LASTROW, LASTCOLUMN, [&](int row, int column, pugi::xml_node cell) {
      pugi::xml_node formula = CHILDNAMED(cell, "f");
      if (!formula) return;
      const std::string_view type = formula.attribute("t").value(), text = formula.text().get();
      PATTERN& pattern = type == "shared" ? shared[formula.attribute("si").as_int()] : own;
      if (type != "shared" || !text.empty()) {
        pattern.row = row;
        pattern.column = column;
        pattern.known = type != "dataTable" && FORMULAREFERENCES(text, pattern.references);
      }
      FORMULA entry = {sheet, {row, column, row, column}, cell, places_.size(), 0};
      if (AREA filled;
          (type == "array" || type == "dataTable") && PARSEAREA(formula.attribute("ref").value(), filled))
        entry.area = filled;
      if (pattern.known &&
          addPlaces(pattern.references, sheet, row, row - pattern.row, column - pattern.column))
        entry.last = places_.size();
      all.push_back(entry);
    });
  }

  // For a formula in this row, so many rows and columns away from its pattern. False: they cannot be told.
  [[nodiscard]] bool addPlaces(const std::vector<FORMULAREFERENCE>& references, int sheet, int row, int rows,
                               int columns) {
    AREA compared; // by a SUMIF
    for (const FORMULAREFERENCE& reference : references) {
      const int there = reference.sheet.empty() ? sheet : book_.findSheet(reference.sheet);
      if (there < 0) continue; // the sheet is gone, and the formula an error
      if (reference.name.empty()) {
        PLACE& place = places_.emplace_back(PLACE{there, reference.area.moved(rows, columns)});
        if (reference.upto >= 0) {
          const FORMULAREFERENCE& end = references[reference.upto];
          if (end.sheet != reference.sheet) return false;
          place.area.include(end.area.moved(rows, columns));
        }
      } else if (!addName(reference, there, row)) {
        return false;
      }
      AREA& area = places_.back().area;
      if (reference.stretched > 0 && reference.argument == 0) compared = area;
      if (reference.stretched > 0 && reference.argument == 2) area.stretch(compared);
    }
    return true;
  }

  // The places behind a name.
  [[nodiscard]] bool addName(const FORMULAREFERENCE& reference, int sheet, int row) {
    const std::string& name = reference.name;
    if (const TABLEAREA* table = book_.findTable(name)) {
      AREA area;
      if (!table->find(reference.part, row, area)) return false;
      places_.push_back({table->sheet, area});
      return true;
    }
    auto [entry, fresh] = names_.try_emplace({name, sheet});
    if (fresh && depth_ < DEEPEST) { // one that refers to itself stays unknown
      ++depth_;
      std::vector<FORMULAREFERENCE> references;
      const std::string definition = book_.definition(name, sheet);
      const size_t first = places_.size();
      const bool fixed = !definition.empty() && FORMULAREFERENCES(definition, references) &&
                         std::all_of(references.begin(), references.end(), [](const FORMULAREFERENCE& r) {
                           return !r.name.empty() || r.area.moved(1, 1) == r.area;
                         });
      if (fixed && addPlaces(references, sheet, 0, 0, 0) && hasRoom(places_.size() - first))
        entry->second.emplace(places_.begin() + first, places_.end());
      places_.resize(first);
      --depth_;
    }
    if (!entry->second || !hasRoom(entry->second->size())) return false;
    places_.insert(places_.end(), entry->second->begin(), entry->second->end());
    return true;
  }

  // Names can stand for each other so that a short file has places without end.
  bool hasRoom(size_t places) {
    constexpr size_t MOST = 10000000;
    if (places > MOST - named_) return false;
    named_ += places;
    return true;
  }

  static constexpr int DEEPEST = 100;
  BOOK& book_;
  int depth_ = 0;                         // of names behind names
  size_t named_ = 0;                      // places that names have added
  std::vector<PLACE> places_ = {PLACE{}}; // the first one is never read
  std::map<std::pair<std::string, int>, std::optional<std::vector<PLACE>>> names_;
};

} // namespace

void BOOK::forgetResults() {
  if (written.empty()) return;
  std::vector<CELLSET> touched(sheets.size());
  for (const CELLRANGE& range : written) touched[range.sheet].add(areaOf(range));
  written.clear();

  // Formulas mostly stand below or right of what they read, and so one pass finds long chains. Passes take
  // turns in direction; should they not come to an end soon, all formulas count as dependent.
  constexpr int MAXPASSES = 50;
  FORMULAS formulas(*this);
  std::vector<FORMULA> open = std::move(formulas.all);
  bool found = true;
  for (int pass = 1; found; ++pass) {
    std::vector<FORMULA> left;
    found = false;
    for (const FORMULA& formula : open) {
      if (pass < MAXPASSES && !formulas.reads(formula, touched)) {
        left.push_back(formula);
        continue;
      }
      found = true;
      touched[formula.sheet].add(formula.area);
      sheets[formula.sheet].forgetResults(formula.cell, formula.area);
    }
    open.assign(left.rbegin(), left.rend());
  }
}
