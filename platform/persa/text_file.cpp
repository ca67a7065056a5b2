/*
 * Moves whole files between disk and memory, turns numbers and words to and from text, and builds
 * a PROBLEM from rows, columns and entries that arrive one by one. readModel hands a file's text
 * to a reader and gives the model the resulting problem once the reader has returned. TABLEBUILDER
 * only gathers while reading goes on; finish sorts and merges what came, fills the matrices and
 * ends with writeLists, which needs the sorted quadratic terms and the kinds of the rows.
 */
#include "platform/persa/text_file.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/registry.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <tuple>
#include <unistd.h>

namespace persa {

// Appends to text and does not clear it; after a failed read the part that was read stays there.
int readFile(const char* name, std::string& text) {
  if (!name) return ERR_NOFILE;
  std::FILE* file = std::fopen(name, "rb");
  if (!file) return errno == ENOENT ? ERR_NOFILE : ERR_OPEN;
  char buffer[1 << 16];
  size_t size;
  while ((size = std::fread(buffer, 1, sizeof buffer, file)) > 0) text.append(buffer, size);
  // fread returns 0 at the end and on an error alike, so the stream must be asked, and before it
  // is closed.
  bool failed = std::ferror(file);
  std::fclose(file);
  return failed ? ERR_OPEN : ERR_NONE;
}

// Writes a new file beside the old one and renames it over that, so a failure halfway leaves the
// old content as it was. The process number keeps two processes from writing the same new file.
int writeFile(const char* name, const std::string& text) {
  if (!name || !*name) return ERR_WRITE;
  std::string beside = std::string(name) + "." + std::to_string(getpid()) + ".new";
  std::FILE* file = std::fopen(beside.c_str(), "wb");
  if (!file) return ERR_WRITE;
  bool whole = std::fwrite(text.data(), 1, text.size(), file) == text.size();
  // Closing flushes the buffer, so a full disk may show only here. The call stands first in the
  // condition to close the file after a short write too.
  whole = std::fclose(file) == 0 && whole;
  if (whole && std::rename(beside.c_str(), name) == 0) return 0;
  std::remove(beside.c_str());
  return ERR_WRITE;
}

// to_chars without a precision gives the shortest digits that read back as the same value. Adding
// 0.0 turns -0 into 0.
void appendNumber(std::string& text, double value) {
  char digits[32];
  text.append(digits, std::to_chars(digits, digits + sizeof digits, value + 0.0).ptr);
}

std::string numberText(double value) {
  std::string text;
  appendNumber(text, value);
  return text;
}

// Takes a word only if all of it is a number. from_chars knows no leading plus, hence its removal,
// after which "+-5" must be refused separately.
std::optional<double> readNumber(std::string_view word) {
  bool plus = word.starts_with('+');
  if (plus) word.remove_prefix(1);
  if (word.empty() || (plus && word[0] == '-')) return std::nullopt;
  double value;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (end != word.data() + word.size() || value != value) return std::nullopt;
  if (error == std::errc::result_out_of_range) {
    // The exponent tells an overflow from an underflow.
    size_t exponent = word.find_first_of("eE");
    // For example, 1e-400 becomes 0 and -1e400 becomes -INFINITE.
    bool tiny = exponent != std::string_view::npos && word.substr(exponent + 1).starts_with('-');
    value = tiny ? 0 : word[0] == '-' ? -INFINITE : INFINITE;
  }
  return value;
}

void splitWords(std::string_view line, std::vector<std::string_view>& words) {
  constexpr std::string_view BLANKS = " \t\r\f\v";
  words.clear();
  for (size_t begin = line.find_first_not_of(BLANKS); begin != std::string_view::npos;) {
    size_t end = std::min(line.find_first_of(BLANKS, begin), line.size());
    words.push_back(line.substr(begin, end - begin));
    begin = line.find_first_not_of(BLANKS, end);
  }
}

// A last line without a line feed still counts, while a line feed at the very end brings no
// further empty line.
bool LINES::next() {
  if (rest.empty()) return false;
  size_t end = std::min(rest.find('\n'), rest.size());
  line = rest.substr(0, end);
  if (line.ends_with('\r')) line.remove_suffix(1);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  ++number;
  return true;
}

int readModel(int handle, const char* file, PROBLEM (*reader)(MODEL& model, std::string_view text)) {
  return changing(handle, [&](MODEL& model) -> int {
    std::string text;
    if (int error = readFile(file, text)) return error;
    try {
      takeProblem(model, reader(model, text));
    } catch (const BADLINE& bad) {
      model.fileErrorLine = bad.number;
      model.fileErrorText = bad.line.substr(0, 255);
      return ERR_FILE;
    }
    return 0;
  });
}

// Answers -1 for a name that is taken, and then changes nothing.
int TABLEBUILDER::addRow(std::string name, char type) {
  int row = problem.rows();
  if (!rowIndex.try_emplace(name, row).second) return -1;
  problem.rowType.push_back(type);
  problem.rhs.push_back(0);
  problem.names.row.push_back(std::move(name));
  return row;
}

int TABLEBUILDER::addColumn(std::string name, bool isInteger) {
  int column = problem.columns();
  if (!columnIndex.try_emplace(name, column).second) return -1;
  problem.columnType.push_back(isInteger ? 'I' : 'C');
  problem.lower.push_back(0);
  problem.upper.push_back(INFINITE);
  problem.cost.push_back(0);
  problem.names.column.push_back(std::move(name));
  return column;
}

// Rows come first: one that bears the objective's name hides it.
int TABLEBUILDER::findRow(std::string_view name) const {
  auto found = rowIndex.find(name);
  return found != rowIndex.end() ? found->second : name == problem.names.objective ? OBJECTIVE : -1;
}

int TABLEBUILDER::findColumn(std::string_view name) const {
  auto found = columnIndex.find(name);
  return found != columnIndex.end() ? found->second : -1;
}

void TABLEBUILDER::addEntry(int row, int column, double value) {
  if (row == OBJECTIVE)
    problem.cost[column] += value;
  else
    entries.push_back({row, column, value});
}

// Splits a range into two rows. An 'L' row c1 from 2 to 8 becomes c1 with right side 8 and a 'G'
// row c1_R with 2. The twin gets its entries in finish, so they may come before or after this
// call.
void TABLEBUILDER::makeRange(int row, double low, double high) {
  if (problem.rowType[row] != 'G') problem.rowType[row] = 'L';
  bool isUpper = problem.rowType[row] == 'L';
  problem.rhs[row] = isUpper ? high : low;
  std::string name = problem.names.row[row].substr(0, 240);
  int second;
  // A name that is taken grows by another suffix, as in c1_R_R, until it is new.
  do second = addRow(name += "_R", isUpper ? 'G' : 'L');
  while (second < 0);
  problem.rhs[second] = isUpper ? low : high;
  twins.push_back({row, second});
}

PROBLEM TABLEBUILDER::finish() {
  int rows = problem.rows(), columns = problem.columns();
  std::unordered_multimap<int, int> twinsOf(twins.begin(), twins.end());
  auto copyToTwins = [&](auto& all) {
    // The size is read anew each time, so copies are visited too and reach the twin of a twin.
    for (size_t k = 0; k < all.size(); ++k) {
      auto [begin, end] = twinsOf.equal_range(all[k].row);
      for (auto twin = begin; twin != end; ++twin) {
        auto copy = all[k];
        copy.row = twin->second;
        all.push_back(copy);
      }
    }
  };
  copyToTwins(entries);
  copyToTwins(problem.quadratics);
  // Puts entries of the same place side by side, to be summed below in the order they came.
  std::stable_sort(entries.begin(), entries.end(), [](const ENTRY& a, const ENTRY& b) {
    return a.column != b.column ? a.column < b.column : a.row < b.row;
  });
  MATRIX& matrix = problem.byColumn;
  size_t at = 0;
  for (int j = 0; j < columns; ++j) {
    while (at < entries.size() && entries[at].column == j) {
      int row = entries[at].row;
      double sum = 0;
      for (; at < entries.size() && entries[at].column == j && entries[at].row == row; ++at)
        sum += entries[at].value;
      if (sum == 0) continue;
      matrix.index.push_back(row);
      matrix.value.push_back(sum);
    }
    matrix.closeLine();
  }
  problem.byRow = transposed(matrix, rows);
  problem.rowKind.assign(rows, LINEAR);

  std::vector<QUADTERM>& terms = problem.quadratics;
  for (QUADTERM& term : terms)
    if (term.first > term.second) std::swap(term.first, term.second);
  auto key = [](const QUADTERM& term) { return std::tuple(term.row, term.first, term.second); };
  std::stable_sort(terms.begin(), terms.end(), [&](auto& a, auto& b) { return key(a) < key(b); });
  size_t kept = 0;
  for (const QUADTERM& term : terms) {
    // Merges in place: kept never gets ahead of the term being read.
    if (kept && key(terms[kept - 1]) == key(term))
      terms[kept - 1].value += term.value;
    else
      terms[kept++] = term;
  }
  terms.resize(kept);
  // Must come before the kinds are set, or a row whose terms cancel out would count as quadratic.
  std::erase_if(terms, [](const QUADTERM& term) { return term.value == 0; });
  for (const QUADTERM& term : terms)
    (term.row < 0 ? problem.objectiveKind : problem.rowKind[term.row]) = QUADRATIC;

  for (int j = 0; j < columns; ++j)
    if (problem.columnType[j] == 'I' && problem.lower[j] == 0 && problem.upper[j] == 1)
      problem.columnType[j] = 'B';
  writeLists(problem);
  return std::move(problem);
}

// Writes postfix lists, the objective's at 0 and row i's at i + 1; linear ones stay empty.
// Quadratic terms must be sorted by row, the objective's at -1, as one position moves through them
// only forwards.
void writeLists(PROBLEM& problem) {
  LISTS& lists = problem.lists = LISTS();
  auto push = [&](std::initializer_list<int> words) { lists.code.insert(lists.code.end(), words); };
  auto pushNumber = [&](double value) {
    push({SC_PUSHNUM, int(lists.number.size())});
    lists.number.push_back(value);
  };
  size_t quadratic = 0;
  for (int row = -1; row < problem.rows(); ++row) {
    size_t begin = lists.code.size();
    if ((row < 0 ? problem.objectiveKind : problem.rowKind[row]) == LINEAR) {
      lists.begin.push_back(0);
      lists.length.push_back(0);
      continue;
    }
    push({SC_MARK, MARK_START});
    bool isFirst = true;
    auto addTerm = [&](double coefficient, std::initializer_list<int> columns) {
      if (coefficient != 1) pushNumber(coefficient);
      bool isFactor = coefficient != 1;
      for (int column : columns) {
        push({SC_PUSHVAR, column});
        if (isFactor) push({SC_MULTIPLY});
        isFactor = true;
      }
      if (!isFirst) push({SC_PLUS});
      isFirst = false;
    };
    if (row < 0) {
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) addTerm(problem.cost[j], {j});
    } else {
      for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
        addTerm(problem.byRow.value[k], {problem.byRow.index[k]});
    }
    for (; quadratic < problem.quadratics.size() && problem.quadratics[quadratic].row == row; ++quadratic) {
      const QUADTERM& term = problem.quadratics[quadratic];
      // A square counts half: value 6 gives 3*x*x, but 6*x*y for two different columns.
      addTerm(term.first == term.second ? term.value / 2 : term.value, {term.first, term.second});
    }
    // The right side moves to the left: x*y against 4 becomes x*y - 4, written as 4 and SC_MINUS.
    double constant = row < 0 ? problem.constant : -problem.rhs[row];
    if (isFirst || constant != 0) {
      pushNumber(isFirst ? constant : std::abs(constant));
      if (!isFirst) push({constant < 0 ? SC_MINUS : SC_PLUS});
    }
    lists.begin.push_back(int(begin));
    lists.length.push_back(int(lists.code.size() - begin));
  }
}

} // namespace persa

using namespace persa;

// text may be null; otherwise 256 bytes are enough for what readModel keeps, 255 characters and
// the final zero.
int QSgetFileError(int handle, int* line, char* text) {
  return reading(handle, [&](MODEL& model) {
    give(line, model.fileErrorLine);
    if (text) std::memcpy(text, model.fileErrorText.c_str(), model.fileErrorText.size() + 1);
    return 0;
  });
}
