/*
 * Splits a text file into numbers and names. READTEXTFILEVALUES passes line after line to readLine
 * until the file ends or a status other than 0 stops it. The running count in found, not the line,
 * decides which column an entry belongs to, so a row may spread over several lines.
 */
#include "engine/datalinks/text_values.h"

#include <algorithm>
#include <charconv>

#include "engine/compiler/member_lists.h"
#include "engine/core/files.h"
#include "engine/core/state.h"

namespace {

bool readNumber(const ENGINESTATE& state, std::string_view text, double& value) {
  if (text[0] == '+') text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error == std::errc::result_out_of_range) {
    value = text[0] == '-' ? -state.options.INF : state.options.INF;
    return true;
  }
  // The whole entry must be a number, so 12x is refused, and so is nan, which fails the
  // comparison.
  return error == std::errc() && end == text.data() + text.size() && std::abs(value) <= state.options.INF;
}

// Takes the entries of one line.
int readLine(const ENGINESTATE& state, std::string_view line, const std::vector<bool>& named, int most,
             TEXTVALUES& found) {
  constexpr std::string_view SEPARATORS = " ,\t\r";
  line = line.substr(0, line.find('!'));
  for (size_t start = line.find_first_not_of(SEPARATORS); start != line.npos;) {
    size_t end = std::min(line.find_first_of(SEPARATORS, start), line.size());
    std::string_view entry = line.substr(start, end - start);
    // Checked before the entry is taken: exactly `most` entries pass, and one more gives 5.
    if (found.count == most) return 5;
    if (named[found.count % named.size()]) {
      std::string name(entry);
      if (!takeOutsideName(name)) return 3;
      found.names.push_back(std::move(name));
    } else {
      double value;
      if (!readNumber(state, entry, value)) return 3;
      found.values.push_back(value);
    }
    found.count++;
    start = line.find_first_not_of(SEPARATORS, end);
  }
  return 0;
}

} // namespace

int READTEXTFILEVALUES(ENGINESTATE& state, std::string_view file, const std::vector<bool>& named, int most,
                       TEXTVALUES& found) {
  int unit = FOPENC(state, file, FILE_READ);
  if (unit == 0) return 1;
  std::string line;
  int status = 0;
  while (status == 0 && FGETSC(state, unit, line)) status = readLine(state, line, named, most, found);
  // FGETSC ends the loop at the end of the file and on an error alike; FEOFC tells them apart.
  if (status == 0 && !FEOFC(state, unit)) status = 2;
  if (status == 3) state.errors.ERRTEXT = line;
  FCLOSEC(state, unit);
  return status;
}
