// Tables of variables and rows, as the reports of a solution print them.
#pragma once

#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/state.h"

struct TABLECOLUMN {
  const char* heading; // stands over the last digit
  int further;         // a long one reaches over the exponent, too
  double (*number)(const ENGINESTATE& state, int item);
  bool price = false; // shown if there are dual prices
};
// What a table lists.
struct TABLEKIND {
  const char* heading; // of the names
  std::string (*name)(const ENGINESTATE& state, int item, int max);
  enum { ALL, NONZERO, BINDING } nonz; // what the command NONZ shows, by the first column
  std::vector<TABLECOLUMN> columns;
};
extern const TABLEKIND VARIABLETABLE, ROWTABLE, RANDOMTABLE, SCENARIOROWTABLE;

// Whether solutions are shown with reduced costs and dual prices.
bool SHOWSDUALS(const ENGINESTATE& state);

// The width of the names in front of them; below 1 nothing fits.
int NAMECOLUMN(const ENGINESTATE& state, bool duals);

class SOLUTIONTABLE {
public:
  // `all`: not only what NONZ shows. `duals`: leaves room for them, also in a table that has none.
  SOLUTIONTABLE(ENGINESTATE& state, bool all, std::string_view pattern, bool duals, int scenario = 0)
      : state_(state), all_(all), duals_(duals), pattern_(pattern), width_(NAMECOLUMN(state, duals)),
        scenario_(scenario) {
    std::istringstream words{std::string(pattern)};
    for (std::string word; words >> word;) unfound_.push_back(word);
  }

  int width() const { return width_; } // of the names
  // Words of the pattern that no name has had yet.
  const std::vector<std::string>& unfound() const { return unfound_; }
  void found(const std::string& name);

  // The title of the tables to come, which stands before their first line.
  void section(std::string title) { section_ = std::move(title); }
  void writeSection(); // unless that has been done
  // Begins a new table, whose heading comes before its first line.
  void begin(const TABLEKIND& kind, bool withduals = true) {
    kind_ = &kind;
    showsprices_ = duals_ && withduals;
    headed_ = false;
  }
  // A variable or row, if the pattern selects its name; not printed, it only goes to the host. False: the
  // user wants no more.
  bool line(int item, bool printed = true);

private:
  bool shows(const TABLECOLUMN& column) const { return !column.price || showsprices_; }
  void writeHeading();
  void write(const std::string& text);

  ENGINESTATE& state_;
  const bool all_, duals_;
  const std::string_view pattern_;
  const int width_, scenario_;
  std::string section_;
  std::vector<std::string> unfound_;
  const TABLEKIND* kind_ = nullptr;
  bool showsprices_ = false, headed_ = false;
  int count_ = 0;
};
