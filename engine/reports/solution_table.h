// Tables of variables and rows, as the reports of a solution print them.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// Headings of the columns. The gaps are the blanks beyond PRECIS in front of them.
struct TABLEHEADING {
  const char* name;
  int gap;
  const char* value;
  int dualgap;
  const char* dual; // null: there is no such column
};

// Whether solutions are shown with reduced costs and dual prices.
bool SHOWSDUALS(const ENGINESTATE& state);

// The width of the names in front of them; below 1 nothing fits.
int NAMECOLUMN(const ENGINESTATE& state, bool duals);

class SOLUTIONTABLE {
public:
  // `duals`: leaves room for them, also where the heading has none. A name may be too long for its column.
  SOLUTIONTABLE(ENGINESTATE& state, std::string_view pattern, bool duals, int scenario = 0)
      : state_(state), pattern_(pattern), width_(NAMECOLUMN(state, duals)), scenario_(scenario) {}

  int width() const { return width_; }

  // The title of the tables to come, which stands before their first line.
  void section(std::string title) { section_ = std::move(title); }
  void writeSection(); // unless that has been done
  // Begins a new table, whose heading comes before its first line.
  void begin(const TABLEHEADING& heading) {
    heading_ = heading;
    headed_ = false;
  }
  // A line, if the pattern selects the name; not printed, it only goes to the host. False: the user wants no
  // more.
  bool line(const std::string& name, double value, double dual, bool printed = true);

private:
  void writeHeading();
  void write(const std::string& text);

  ENGINESTATE& state_;
  const std::string_view pattern_;
  const int width_, scenario_;
  std::string section_;
  TABLEHEADING heading_{};
  bool headed_ = false;
  int count_ = 0;
};
