// The report that follows an export into a workbook or a database, unless output is terse.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ENGINESTATE;

class EXPORTSUMMARY {
public:
  explicit EXPORTSUMMARY(std::string_view method); // such as OLE
  void text(std::string_view label, std::string_view value);
  void count(std::string_view label, int64_t value);
  void name(std::string_view name); // of one of the things just counted
  void write(ENGINESTATE& state) const;

private:
  std::vector<std::string> lines_;
};
