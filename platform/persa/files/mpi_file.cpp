// Model files that hold any model with its instruction lists: lines of a key and its values, the version
// first.
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <map>

using namespace persa;

namespace {

constexpr std::string_view VERSION = "PERSA-MPI 1";

// Blanks and what is used to write them stand as % and two hexadecimal digits.
std::string encoded(const std::string& name) {
  constexpr char DIGITS[] = "0123456789ABCDEF";
  std::string text;
  for (unsigned char c : name) {
    // Bytes from 128 on count as above the blank here, as `c` is unsigned, and stay as they are.
    // The percent sign must be written in digits, too, or decoded() would take it for the start of
    // a code: "50% up" becomes "50%25%20up".
    if (c > ' ' && c != '%')
      text += char(c);
    else
      text += {'%', DIGITS[c >> 4], DIGITS[c & 15]};
  }
  // An empty name still needs a word of its own, or the names after it in a list would move up by
  // one. decoded() turns a lone % back into an empty name, as no two digits follow it.
  return text.empty() ? "%" : text;
}

std::string decoded(std::string_view text) {
  std::string name;
  for (size_t i = 0; i < text.size(); ++i) {
    int code = 0;
    if (text[i] != '%') {
      name += text[i];
    } else if (i + 2 < text.size() &&
               std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr ==
                   text.data() + i + 3) {
      name += char(code);
      i += 2;
    }
  }
  return name;
}

// A value that each random parameter can have.
std::vector<double> possibleValues(const MODEL& model) {
  const STOCHASTIC& data = model.stochastic;
  std::vector<double> values(data.parameters());
  for (const OUTCOMETABLE& table : data.tables)
    for (size_t k = 0; k < table.parameter.size(); ++k) values[table.parameter[k]] = table.value[k];
  // A distribution has no outcomes to pick from, so its median is taken. Parameters named in
  // neither place keep 0.
  for (const DISTRIBUTED& one : data.distributed) values[one.parameter] = quantile(one, 0.5);
  return values;
}

// The constructor writes the whole model into the text of the FILEWRITER and leaves finish() to
// the caller. An empty array gets no line, so the reader's array keeps the state it began with.
class MPIWRITER {
public:
  MPIWRITER(const MODEL& model, FILEWRITER& file) : file(file), text(file.text) {
    const PROBLEM& problem = model.problem;
    text = VERSION;
    text += '\n';
    const NAMES& names = problem.names;
    if (!names.remark.empty()) text += "REMARK " + names.remark + '\n';
    line("TITLE", names.title);
    line("SENSE", std::vector{problem.sense});
    // The types must come before the SEMICONTINUOUS lines: the reader checks the column numbers
    // there against how many types it has read so far.
    line("COLUMNTYPES", std::string(problem.columnType.begin(), problem.columnType.end()));
    line("LOWER", problem.lower);
    line("UPPER", problem.upper);
    line("ROWTYPES", std::string(problem.rowType.begin(), problem.rowType.end()));
    const LISTS lists = wholeLists(problem);
    line("NUMBERS", lists.number);
    line("PARAMETERVALUES", possibleValues(model));
    line("CODE", lists.code);
    // Entry 0 here and in LENGTH is the list of the objective, and entry i + 1 is that of row i.
    // The reader insists on one entry more than there are rows.
    line("BEGIN", lists.begin);
    line("LENGTH", lists.length);
    line("OBJECTIVENAME", names.objective);
    line("ROWNAMES", names.row);
    line("COLUMNNAMES", names.column);
    line("ROWPROPERTIES", problem.rowProperty);
    line("PRIORITIES", problem.priority);
    // Without sets the starts are left out as well. The reader then keeps those that its SETS
    // began with, and build() accepts them if they are a single 0.
    if (const SETS& sets = problem.sets; sets.count()) {
      line("SETKINDS", std::vector<int>(sets.kind.begin(), sets.kind.end()));
      line("SETCARDINALITIES", sets.cardinality);
      line("SETBEGIN", sets.begin);
      line("SETCOLUMNS", sets.column);
    }
    for (const SEMICONTINUOUS& semi : problem.semicontinuous)
      line("SEMICONTINUOUS", std::vector{double(semi.column), semi.lower, semi.upper});
    text += "END\n";
  }

private:
  void append(int value) {
    char digits[16];
    text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
  }
  void append(double value) { appendNumber(text, value); }
  void append(const std::string& value) { text += encoded(value); }

  template <class VALUE, class MEMORY>
  void line(const char* key, const std::vector<VALUE, MEMORY>& values) {
    if (values.empty()) return;
    text += key;
    for (const VALUE& value : values) {
      text += ' ';
      append(value);
      file.pass();
    }
    text += '\n';
  }
  void line(const char* key, const std::string& value) {
    if (!value.empty()) line(key, std::vector{value});
  }

  FILEWRITER& file;
  std::string& text;
};

// Works in two steps: read() sorts the lines into arrays by their keys, then build() checks that
// the arrays fit together and feeds them to a ROWREADER, row by row. `rest` and `key` are views
// into the current line. An object serves for one file, since its lists keep growing and `problem`
// is moved away at the end.
class MPIREADER {
public:
  // A core by itself is an ordinary model, with a value in place of each random parameter.
  MPIREADER(MODEL& model, std::string_view text, bool isRandom)
      : model(model), isRandom(isRandom), lines(text) {}

  PROBLEM read() {
    if (!lines.next() || lines.line != VERSION) fail();
    while (true) {
      // A file that ends before END is an error, so one that was cut off between two lines isn't
      // taken for a whole model.
      if (!lines.next()) fail();
      rest = lines.line;
      key = nextWord();
      if (key.empty() || key == "REMARK") continue;
      if (key == "END") break;
      readLine();
    }
    return build();
  }

private:
  [[noreturn]] void fail() const { throw BADLINE{lines.number, lines.line}; }

  // Empty at the end of the line. A line may hold millions of words, so there is no list of them.
  std::string_view nextWord() {
    // With no word left the search gives npos, and std::min() turns that into the length of the
    // rest, which then becomes empty. Tabs don't separate words here.
    rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
    std::string_view word = rest.substr(0, rest.find(' '));
    rest.remove_prefix(word.size());
    return word;
  }

  template <class LIST, class CONVERT>
  void takeWords(LIST& to, CONVERT convert) {
    // At least one blank stands before each word, so the count of blanks is room enough: " 0 0 1"
    // has three of both. Words go behind what the list holds, so a key that comes twice continues
    // its list.
    to.reserve(to.size() + std::count(rest.begin(), rest.end(), ' '));
    for (std::string_view word = nextWord(); !word.empty(); word = nextWord()) to.push_back(convert(word));
  }

  void take(std::string& to) {
    to = decoded(nextWord());
    if (!nextWord().empty()) fail();
  }
  std::string name(std::string_view word) const {
    std::string one = decoded(word);
    if (one.size() > MAXNAME) fail();
    return one;
  }
  void takeName(std::string& to) {
    take(to);
    if (to.size() > MAXNAME) fail();
  }
  void take(std::vector<std::string>& to) {
    takeWords(to, [&](std::string_view word) { return name(word); });
  }
  template <class MEMORY>
  void take(std::vector<double, MEMORY>& to) {
    takeWords(to, [&](std::string_view word) {
      std::optional<double> value = readNumber(word);
      if (!value) fail();
      return *value;
    });
  }
  void take(std::vector<int>& to) {
    takeWords(to, [&](std::string_view word) {
      int value;
      // The word must be used up: "12x" and "1.5" leave characters over and fail. A number too
      // large for an int fails through `error`.
      auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
      if (error != std::errc() || end != word.data() + word.size()) fail();
      return value;
    });
  }

  void readLine() {
    if (key == "TITLE") return takeName(problem.names.title);
    if (key == "OBJECTIVENAME") return takeName(problem.names.objective);
    if (key == "COLUMNTYPES") return take(columnTypes);
    if (key == "ROWTYPES") return take(rowTypes);
    if (key == "LOWER") return take(problem.lower);
    if (key == "UPPER") return take(problem.upper);
    if (key == "NUMBERS") return take(lists.number);
    if (key == "PARAMETERVALUES") return take(parameterValues);
    if (key == "CODE") return take(lists.code);
    if (key == "BEGIN") return take(lists.begin);
    if (key == "LENGTH") return take(lists.length);
    if (key == "ROWNAMES") return take(problem.names.row);
    if (key == "COLUMNNAMES") return take(problem.names.column);
    if (key == "ROWPROPERTIES") return take(problem.rowProperty);
    if (key == "PRIORITIES") return take(problem.priority);
    if (key == "SETCARDINALITIES") return take(problem.sets.cardinality);
    if (key == "SETCOLUMNS") return take(problem.sets.column);
    std::vector<int> numbers;
    if (key == "SENSE") {
      take(numbers);
      if (numbers.size() != 1) fail();
      problem.sense = numbers[0] < 0 ? -1 : 1;
    } else if (key == "SETKINDS") {
      take(numbers);
      for (int kind : numbers) {
        // Checked before the cast to char, which could fold a large number into the valid range.
        if (kind < SET_SOS1 || kind > SET_CARDINALITY) fail();
        problem.sets.kind.push_back(char(kind));
      }
    } else if (key == "SETBEGIN") {
      // take() appends, and the starts of a model without sets already hold a 0.
      problem.sets.begin.clear();
      take(problem.sets.begin);
    } else if (key == "SEMICONTINUOUS") {
      std::vector<double> values;
      take(values);
      size_t columns = columnTypes.size();
      // The comparisons are negated so that a NaN fails, too. With 3 columns the first number may
      // go from 0 to just below 3, which also makes the cast to int below well defined.
      if (values.size() != 3 || !(values[0] >= 0 && values[0] < double(columns)) || !(values[1] <= values[2]))
        fail();
      problem.semicontinuous.push_back({int(values[0]), values[1], values[2]});
    } else {
      fail();
    }
  }

  void replaceParameters() {
    std::vector<int>& code = lists.code;
    // The values go behind the numbers that are there, so operands move up by `first`: with 10
    // numbers, parameter 2 becomes number 12.
    const int first = int(lists.number.size()), count = int(parameterValues.size());
    lists.number.insert(lists.number.end(), parameterValues.begin(), parameterValues.end());
    // Steps from instruction to instruction, by two where there is an operand, so that an operand
    // that happens to equal SC_PUSHRNDV isn't taken for an instruction. The condition keeps
    // code[at + 1] inside the array.
    for (size_t at = 0; at + 1 < code.size(); at += HASOPERAND(code[at]) ? 2 : 1) {
      if (code[at] != SC_PUSHRNDV) continue;
      if (code[at + 1] < 0 || code[at + 1] >= count) fail();
      code[at] = SC_PUSHNUM;
      code[at + 1] += first;
    }
  }

  // The line to blame is the last one: what is wrong here is that the arrays do not fit together.
  PROBLEM build() {
    size_t columns = columnTypes.size(), rows = rowTypes.size();
    problem.columnType.assign(columnTypes.begin(), columnTypes.end());
    auto isSize = [&](const auto& values, size_t size) { return values.empty() || values.size() == size; };
    const SETS sets = problem.sets;
    // The size of sets.begin must be checked before front() and back() are read. Starts that are
    // sorted, begin at 0 and end at the number of members keep the range of each set inside
    // sets.column.
    if (columnTypes.find_first_not_of("CIB") != std::string::npos ||
        rowTypes.find_first_not_of("LEGN") != std::string::npos || problem.lower.size() != columns ||
        problem.upper.size() != columns || lists.begin.size() != rows + 1 ||
        lists.length.size() != rows + 1 || !isSize(problem.names.row, rows) ||
        !isSize(problem.names.column, columns) || !isSize(problem.rowProperty, rows) ||
        !isSize(problem.priority, columns) || sets.cardinality.size() != sets.kind.size() ||
        sets.begin.size() != sets.kind.size() + 1 || sets.begin.front() != 0 ||
        sets.begin.back() != int(sets.column.size()) || !std::is_sorted(sets.begin.begin(), sets.begin.end()))
      fail();
    for (int column : sets.column)
      if (column < 0 || column >= int(columns)) fail();
    // Start plus length could overflow, so the length is subtracted from the size instead: with
    // 100 places of code and a length of 30, starts up to 70 pass.
    for (size_t i = 0; i <= rows; ++i)
      if (lists.begin[i] < 0 || lists.length[i] < 0 ||
          lists.begin[i] > int(lists.code.size()) - lists.length[i])
        fail();
    // Must come before readFrom(), which gets pointers into both arrays: numbers added later could
    // move them.
    if (!isRandom && !parameterValues.empty()) replaceParameters();
    ROWREADER reader(model, std::move(problem));
    reader.readFrom(lists.code.data(), lists.number.data(), int(lists.number.size()));
    if (lists.length[0] && reader.addObjective(lists.begin[0], lists.length[0])) fail();
    for (size_t i = 0; i < rows; ++i)
      if (reader.addRow(rowTypes[i], lists.begin[i + 1], lists.length[i + 1])) fail();
    return reader.finish();
  }

  MODEL& model;
  const bool isRandom;
  LINES lines;
  std::string_view rest, key; // of the line
  std::string columnTypes, rowTypes;
  LISTS lists;
  std::vector<double> parameterValues;
  PROBLEM problem;
};

} // namespace

// With true, the instructions for random parameters stay in the lists, and the values in
// PARAMETERVALUES are read but not put in.
int persa::readMpiCore(int handle, const char* file) {
  return readModel(handle, file,
                   [](MODEL& model, std::string_view text) { return MPIREADER(model, text, true).read(); });
}

void persa::writeMpi(const MODEL& model, FILEWRITER& file) {
  MPIWRITER(model, file);
}

int QSreadMPIFile(int handle, const char* file) {
  return readModel(handle, file,
                   [](MODEL& model, std::string_view text) { return MPIREADER(model, text, false).read(); });
}

int QSwriteMPIFile(int handle, const char* file) {
  return reading(handle, [&](MODEL& model) -> int {
    for (int list = 0; list < int(model.problem.lists.begin.size()); ++list) // the format has no matrices
      if (hasAny(model.problem.lists, list, {SC_EP_POSD})) return ERR_FORMAT;
    FILEWRITER writer(file);
    MPIWRITER(model, writer);
    return writer.finish();
  });
}
