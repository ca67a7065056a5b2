/*
 * Moves whole text files in and out, and builds a PROBLEM from rows and columns known by name. On
 * the way in, readModel loads the text and a reader such as the MPS one takes it apart with LINES,
 * splitWords and readNumber, filling a TABLEBUILDER. Its finish() names, sorts and merges before
 * the model takes the result. A reader gives up by throwing BADLINE, which is kept in the model
 * for QSgetFileError. On the way out, text gathers in a FILEWRITER, whose draft takes the old
 * file's place only when finish() succeeds.
 */
#include "platform/persa/model/text_file.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/model/like_terms.h"
#include "platform/persa/model/registry.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <numeric>
#include <tuple>
#include <unordered_map>

namespace persa {

// Expects an empty string, as the text is appended to it. A read error shows only after the loop,
// so with ERR_OPEN the string may hold a part of the file.
int readFile(const char* name, std::string& text) {
  if (!name) return ERR_NOFILE;
  std::FILE* file = std::fopen(name, "rb");
  if (!file) return errno == ENOENT ? ERR_NOFILE : ERR_OPEN;
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> closing(file, std::fclose);
  // The size only spares regrowing; where it can't be had, the loop still reads to the end.
  std::error_code unknown;
  if (auto size = std::filesystem::file_size(name, unknown); !unknown) text.reserve(size);
  char buffer[1 << 16];
  size_t size;
  while ((size = std::fread(buffer, 1, sizeof buffer, file)) > 0) text.append(buffer, size);
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3); // the mark that some editors put in front
  return std::ferror(file) ? ERR_OPEN : ERR_NONE;
}

int writeFile(const char* name, const std::string& text) {
  FILEWRITER file(name);
  file.text = text;
  return file.finish();
}

// Without a name, or without a draft, `whole` stays false: later calls write nothing and finish()
// answers ERR_WRITE.
FILEWRITER::FILEWRITER(const char* name) {
  if (name && *name) file = OPENREPLACED(name, place);
  whole = file;
}

FILEWRITER::~FILEWRITER() {
  if (file) std::fclose(file);
  DROPREPLACED(place);
}

// After a failed write the text is still thrown away, so memory doesn't grow, and `whole` stays
// false until finish() reports it.
void FILEWRITER::pass() {
  constexpr size_t LONG = 1 << 20;
  if (text.size() < LONG) return;
  whole = whole && std::fwrite(text.data(), 1, text.size(), file) == text.size();
  text.clear();
}

// May be called twice: the second time the text is empty, and 0 bytes written of 0 count as whole.
// finish() for several files relies on that.
bool FILEWRITER::arrive() {
  whole = whole && std::fwrite(text.data(), 1, text.size(), file) == text.size() && HASARRIVED(file);
  text.clear();
  return whole;
}

int FILEWRITER::finish() {
  return arrive() && SETTLEREPLACED(file, place) ? ERR_NONE : ERR_WRITE;
}

// Two rounds: all drafts are written out before the first one replaces its file. A draft that
// fails in the first round leaves the old files in place.
int FILEWRITER::finish(std::initializer_list<FILEWRITER*> files) {
  if (!std::all_of(files.begin(), files.end(), [](FILEWRITER* one) { return one->arrive(); }))
    return ERR_WRITE;
  return std::all_of(files.begin(), files.end(), [](FILEWRITER* one) { return one->finish() == 0; })
             ? ERR_NONE
             : ERR_WRITE;
}

// Adding 0.0 turns -0 into 0. The shortest form of a double takes at most 24 characters, so the
// buffer is long enough.
void appendNumber(std::string& text, double value) {
  char digits[32];
  text.append(digits, std::to_chars(digits, digits + sizeof digits, value + 0.0).ptr);
}

std::string numberText(double value) {
  std::string text;
  appendNumber(text, value);
  return text;
}

// from_chars takes no leading plus, so it is cut off here, and "+-5" has to be turned down by
// hand. Left-over characters, as in "12x", or a NaN make the word no number.
std::optional<double> readNumber(std::string_view word) {
  bool plus = word.starts_with('+');
  if (plus) word.remove_prefix(1);
  if (word.empty() || (plus && word[0] == '-')) return std::nullopt;
  double value;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (end != word.data() + word.size() || value != value) return std::nullopt;
  // Numbers beyond the range of a double are still taken: "-1e400" becomes -INFINITE, "1e-400"
  // becomes 0.
  if (error == std::errc::result_out_of_range) {
    // The exponent tells an overflow from an underflow.
    size_t exponent = word.find_first_of("eE");
    bool tiny = exponent != std::string_view::npos && word.substr(exponent + 1).starts_with('-');
    value = tiny ? 0 : word[0] == '-' ? -INFINITE : INFINITE;
  }
  if (std::isinf(value)) value = std::copysign(INFINITE, value);
  return value;
}

// The words are views into the line and live only as long as its text. Through the cast, bytes
// from 128 on are no blanks, so UTF-8 names stay whole.
void splitWords(std::string_view line, std::vector<std::string_view>& words) {
  auto isBlank = [](char c) { return static_cast<unsigned char>(c) <= ' '; };
  words.clear();
  const char *at = line.data(), *end = at + line.size();
  while (true) {
    while (at < end && isBlank(*at)) ++at;
    if (at == end) return;
    const char* begin = at;
    while (at < end && !isBlank(*at)) ++at;
    words.emplace_back(begin, at - begin);
  }
}

bool haveNamesRoom(const std::vector<std::string_view>& words) {
  return std::all_of(words.begin(), words.end(),
                     [](std::string_view word) { return word.size() <= MAXNAME; });
}

// A last line needs no line feed, and a line feed at the very end opens no further line: "a\nb"
// and "a\nb\n" both give two.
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
    // BADLINE holds a view into `text`, so it must be caught while `text` is alive. The reader
    // runs before takeProblem, which a bad line therefore never reaches.
    return keepingBadLine(model, [&] { takeProblem(model, reader(model, text)); });
  });
}

// Gives the slot of the name, or the empty one where it belongs, going on from the hash slot by
// slot. The mask needs a power of 2, and the walk is sure to end because add() keeps half of the
// slots empty.
size_t NAMEINDEX::slotOf(std::string_view name, unsigned hash, const std::vector<std::string>& names) const {
  size_t slot = hash & (slots.size() - 1);
  while (slots[slot].place && (slots[slot].hash != hash || names[slots[slot].place - 1] != name))
    slot = (slot + 1) & (slots.size() - 1);
  return slot;
}

int NAMEINDEX::find(std::string_view name, const std::vector<std::string>& names) const {
  if (slots.empty()) return -1;
  return slots[slotOf(name, unsigned(std::hash<std::string_view>()(name)), names)].place - 1;
}

// The index keeps places, not texts: a name that was added must not move or change in its list.
// The slots double before more than half would be full: 16 hold eight names, the ninth brings 32.
bool NAMEINDEX::add(const std::vector<std::string>& names, size_t place) {
  if (2 * (full + 1) > slots.size()) {
    LARGELIST<SLOT> old(std::max<size_t>(16, 2 * slots.size()), SLOT());
    old.swap(slots);
    for (SLOT one : old) {
      if (!one.place) continue;
      // The old names all differ, so the kept hash is enough and no text is compared.
      size_t slot = one.hash & (slots.size() - 1);
      while (slots[slot].place) slot = (slot + 1) & (slots.size() - 1);
      slots[slot] = one;
    }
  }
  unsigned hash = unsigned(std::hash<std::string_view>()(names[place]));
  SLOT& slot = slots[slotOf(names[place], hash, names)];
  if (slot.place) return false;
  slot = {hash, int(place) + 1};
  ++full;
  return true;
}

// The index reads the name from the list, so it goes in first and comes out again if it is taken.
// Type and right-hand side follow only then, which keeps the lists equally long.
int TABLEBUILDER::addRow(std::string name, char type) {
  problem.names.row.push_back(std::move(name));
  if (!problem.names.row.back().empty() && !rowIndex.add(problem.names.row)) {
    problem.names.row.pop_back();
    return -1;
  }
  problem.rowType.push_back(type);
  problem.rhs.push_back(0);
  return problem.rows() - 1;
}

int TABLEBUILDER::addColumn(std::string name, bool isInteger) {
  problem.names.column.push_back(std::move(name));
  if (!columnIndex.add(problem.names.column)) {
    problem.names.column.pop_back();
    return -1;
  }
  problem.columnType.push_back(isInteger ? 'I' : 'C');
  problem.lower.push_back(0);
  problem.upper.push_back(INFINITE);
  problem.cost.push_back(0);
  return problem.columns() - 1;
}

// Rows come first: the objective is found only by a name that no row has.
int TABLEBUILDER::findRow(std::string_view name) const {
  int row = rowIndex.find(name, problem.names.row);
  return row < 0 && name == problem.names.objective ? OBJECTIVE : row;
}

int TABLEBUILDER::findColumn(std::string_view name) const {
  return columnIndex.find(name, problem.names.column);
}

// A place that is named twice gets the sum: costs at once, entries of rows when finish() merges
// them.
void TABLEBUILDER::addEntry(int row, int column, double value) {
  if (row == OBJECTIVE)
    problem.cost[column] += value;
  else
    entries.push_back({row, column, value});
}

// For 2 to 5, an L or E row becomes L with 5 and its twin G with 2; a G row keeps 2 and its twin
// is L with 5. The twin's name and coefficients follow in finish().
void TABLEBUILDER::makeRange(int row, double low, double high) {
  if (low == high) {
    problem.rowType[row] = 'E';
    problem.rhs[row] = low;
    return;
  }
  if (problem.rowType[row] != 'G') problem.rowType[row] = 'L';
  bool isUpper = problem.rowType[row] == 'L';
  problem.rhs[row] = isUpper ? high : low;
  int second = addRow("", isUpper ? 'G' : 'L');
  problem.rhs[second] = isUpper ? low : high;
  twins.push_back({row, second});
}

void TABLEBUILDER::openSet(char kind) {
  SETS& sets = problem.sets;
  sets.kind.push_back(kind);
  sets.cardinality.push_back(0);
  sets.begin.push_back(int(sets.column.size()));
}

void TABLEBUILDER::addMember(int column, double weight) {
  problem.sets.column.push_back(column);
  problem.sets.begin.back() = int(problem.sets.column.size());
  weights.push_back(weight);
}

void TABLEBUILDER::orderSets() {
  SETS& sets = problem.sets;
  for (int set = 0; set < sets.count(); ++set) {
    std::vector<std::pair<double, int>> members;
    for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
      members.push_back({weights[k], sets.column[k]});
    // Stable, so members of equal weight keep the order in which they came.
    std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::transform(members.begin(), members.end(), sets.column.begin() + sets.begin[set],
                   [](auto& member) { return member.second; });
  }
}

// Rows without a name get theirs last, so that they take none that the file gives to another one.
void TABLEBUILDER::nameRows() {
  std::vector<std::string>& names = problem.names.row;
  auto name = [&](int row, const std::string& wanted) {
    names[row] = wanted;
    // If R3 is taken, the row tries R3_2, then R3_3.
    for (int k = 2; !rowIndex.add(names, row); ++k) names[row] = wanted + "_" + std::to_string(k);
  };
  // Twins wait until their rows have names, as theirs are made from those: c1 gives c1_R. The cut
  // leaves room for that ending and a number.
  std::vector<int> first(names.size(), -1);
  for (auto [row, twin] : twins) first[twin] = row;
  for (size_t i = 0; i < names.size(); ++i)
    if (names[i].empty() && first[i] < 0) name(int(i), "R" + std::to_string(i + 1));
  for (auto [row, twin] : twins) name(twin, names[row].substr(0, MAXNAME - 15) + "_R");
}

// The entries by row, in the order in which they came.
MATRIX TABLEBUILDER::takeEntries() {
  MATRIX matrix;
  LARGELIST<int>& begin = matrix.begin;
  // Two places more than rows allow for the shift: with two entries in row 0 and one in row 1, the
  // counts 0 0 2 1 add up to 0 0 2 3, and placing turns them into 0 2 3 3. Without the last, these
  // are the row starts.
  begin.assign(problem.rows() + 2, 0);
  // While entries are placed, begin[row + 1] is where the next one of the row goes: in the end its end.
  for (const ENTRY& entry : entries) ++begin[entry.row + 2];
  int64_t count = int64_t(entries.size());
  for (auto [row, twin] : twins) count += begin[twin + 2] = begin[row + 2];
  // Places are ints, so the total is checked in 64 bits before the counts are added up.
  if (count > INT32_MAX) throw std::bad_alloc();
  std::partial_sum(begin.begin(), begin.end(), begin.begin());
  matrix.index.resize(count);
  matrix.value.resize(count);
  for (const ENTRY& entry : entries) {
    int place = begin[entry.row + 1]++;
    matrix.index[place] = entry.column;
    matrix.value[place] = entry.value;
  }
  entries = {};
  // Twins come in the order of their numbers, and each after its row. So the line before `row` is
  // filled by now, even if it is a twin, and begin[row] is the true start.
  for (auto [row, twin] : twins) {
    int from = begin[row], length = begin[row + 1] - from;
    std::copy_n(matrix.index.data() + from, length, matrix.index.data() + begin[twin + 1]);
    std::copy_n(matrix.value.data() + from, length, matrix.value.data() + begin[twin + 1]);
    begin[twin + 1] += length;
  }
  begin.pop_back();
  return matrix;
}

namespace {

// Adds up what stands at the same place of a line, whose entries ascend, and drops zeros.
void mergeEntries(MATRIX& matrix) {
  // Works in place, as `kept` never passes `at`. A zero is dropped only when its sum is complete:
  // 2 and -2 at place 3, then 1 at place 5, leave the 1 alone.
  int kept = 0;
  for (int line = 0, at = 0; line < matrix.lines(); ++line) {
    const int end = matrix.begin[line + 1], first = kept;
    for (; at < end; ++at) {
      if (kept > first && matrix.index[kept - 1] == matrix.index[at]) {
        matrix.value[kept - 1] += matrix.value[at];
        continue;
      }
      if (kept > first && matrix.value[kept - 1] == 0) --kept;
      matrix.index[kept] = matrix.index[at];
      matrix.value[kept++] = matrix.value[at];
    }
    if (kept > first && matrix.value[kept - 1] == 0) --kept;
    matrix.begin[line + 1] = kept;
  }
  matrix.index.resize(kept);
  matrix.value.resize(kept);
}

} // namespace

PROBLEM TABLEBUILDER::finish() {
  int rows = problem.rows(), columns = problem.columns();
  nameRows();
  orderSets();
  // mergeEntries needs entries of the same place side by side, hence the transposing first. byRow
  // is made from the merged columns, so both hold the same entries.
  problem.byColumn = transposed(takeEntries(), columns);
  mergeEntries(problem.byColumn);
  problem.byRow = transposed(problem.byColumn, rows);
  problem.rowKind.assign(rows, LINEAR);

  std::vector<QUADTERM>& terms = problem.quadratics;
  if (!terms.empty()) {
    std::unordered_map<int, int> twinOf(twins.begin(), twins.end());
    // The second row of a range needs the quadratic terms too. The count is taken beforehand, so
    // the copies aren't visited.
    for (size_t k = 0, count = terms.size(); k < count; ++k)
      if (auto twin = twinOf.find(terms[k].row); twin != twinOf.end()) {
        terms.push_back(terms[k]);
        terms.back().row = twin->second;
      }
  }
  // x*y and y*x need one form before like terms are added up.
  for (QUADTERM& term : terms)
    if (term.first > term.second) std::swap(term.first, term.second);
  addUpAlike(
      terms, [](const QUADTERM& term) { return std::tuple(term.row, term.first, term.second); },
      &QUADTERM::value);
  for (const QUADTERM& term : terms)
    (term.row < 0 ? problem.objectiveKind : problem.rowKind[term.row]) = QUADRATIC;

  // The bounds are final only here, so this is where an integer column from 0 to 1 becomes binary.
  for (int j = 0; j < columns; ++j)
    if (problem.columnType[j] == 'I' && problem.lower[j] == 0 && problem.upper[j] == 1)
      problem.columnType[j] = 'B';
  writeLists(problem);
  // The problem is moved out, so a builder can finish only once.
  return std::move(problem);
}

void writeLists(PROBLEM& problem) {
  // The lists are postfix code. Place 0 of `begin` and `length` belongs to the objective, place i
  // + 1 to row i; linear ones get 0 and 0. A wholly linear problem gets no lists.
  LISTS& lists = problem.lists = LISTS();
  if (problem.kind() == LINEAR) return;
  auto push = [&](std::initializer_list<int> words) { lists.code.insert(lists.code.end(), words); };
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
    // After another term, -3 x*y becomes 3, x, multiply, y, multiply, minus. A coefficient of 1 is
    // left out, and the first term keeps its sign, as there is nothing to subtract it from.
    auto addTerm = [&](double coefficient, std::initializer_list<int> columns) {
      const bool isSubtracted = coefficient < 0 && !isFirst;
      if (isSubtracted) coefficient = -coefficient;
      bool isFactor = coefficient != 1;
      if (isFactor) pushNumber(lists, coefficient);
      for (int column : columns) {
        push({SC_PUSHVAR, column});
        if (isFactor) push({SC_MULTIPLY});
        isFactor = true;
      }
      if (!isFirst) push({isSubtracted ? SC_MINUS : SC_PLUS});
      isFirst = false;
    };
    if (row < 0) {
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) addTerm(problem.cost[j], {j});
    } else {
      for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
        addTerm(problem.byRow.value[k], {problem.byRow.index[k]});
    }
    // `quadratic` runs on from row to row, so the terms must be ordered by row, the objective's -1
    // first.
    for (; quadratic < problem.quadratics.size() && problem.quadratics[quadratic].row == row; ++quadratic) {
      const QUADTERM& term = problem.quadratics[quadratic];
      // A square's value stands under a factor 1/2: 6 on x, x means 3 x*x, while 6 on x, y means 6
      // x*y.
      addTerm(term.first == term.second ? term.value / 2 : term.value, {term.first, term.second});
    }
    // The right-hand side moves over: x*x <= 4 gives the list of x*x - 4. A list without terms
    // gets its constant even if that is 0, so that it leaves a value.
    double constant = row < 0 ? problem.constant : -problem.rhs[row];
    if (isFirst || constant != 0) {
      pushNumber(lists, isFirst ? constant : std::abs(constant));
      if (!isFirst) push({constant < 0 ? SC_MINUS : SC_PLUS});
    }
    lists.begin.push_back(int(begin));
    lists.length.push_back(int(lists.code.size() - begin));
  }
}

} // namespace persa

using namespace persa;

int QSgetFileError(int handle, int* line, char* text) {
  return reading(handle, [&](MODEL& model) {
    give(line, model.fileErrorLine);
    // keepingBadLine cuts the line to MAXNAME characters, so the caller's buffer needs MAXNAME +
    // 1.
    if (text) std::memcpy(text, model.fileErrorText.c_str(), model.fileErrorText.size() + 1);
    return 0;
  });
}
