// Tables of databases, through ODBC. Names are looked up among those that the database lists, and quoted;
// values travel beside the statements. So no text can change what SQL does.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/cell.h"

// What fails answers false, and error() tells why.
class DATABASE {
public:
  DATABASE();
  ~DATABASE();

  // The source bears the name that the computer's ODBC settings give it. They have the user and the password,
  // too, if these are left empty here.
  [[nodiscard]] bool open(const std::string& source, const std::string& user, const std::string& password);

  // Reads columns row by row. Those that are read one after the other belong together; it fails when others
  // have added, removed or moved rows in between.
  [[nodiscard]] bool read(const std::string& table, const std::vector<std::string>& columns,
                          std::vector<CELL>& cells);

  // Writes into the first rows, but not into untouched ones, all or nothing, and counts those of the table;
  // with too few nothing is written. With `clear` the columns are emptied in the other rows.
  [[nodiscard]] bool write(const std::string& table, const std::vector<std::string>& columns,
                           const std::vector<CELL>& cells, bool clear, int64_t& rows);

  const std::string& error() const { return error_; }

private:
  struct CONTENT;
  [[nodiscard]] bool attempt(const std::function<void()>& work);

  std::unique_ptr<CONTENT> content_;
  std::string error_;
};
