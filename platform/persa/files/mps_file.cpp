// Model files in the MPS format: linear models, quadratic terms, sets and semicontinuous columns.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <unordered_map>

using namespace persa;

namespace {

using WORDS = std::vector<std::string_view>;

// openSection() points `take` at the reader of the new section, and readLine() gives it the data
// lines that follow. The readers fill `builder` directly, except for what later lines can still
// change: ranges, the upper bounds of integers and the lower limits of semicontinuous columns are
// settled in read(), after ENDATA.
class MPSREADER {
public:
  explicit MPSREADER(std::string_view text) : lines(text) {}

  PROBLEM read() {
    while (!ended) {
      if (!lines.next()) fail();
      if (lines.line.starts_with('*')) continue;
      splitWords(lines.line, words);
      if (words.empty()) continue;
      if (lines.line[0] != ' ' && lines.line[0] != '\t')
        openSection();
      else
        readLine();
    }
    for (auto [row, range] : ranges) setRange(row, range);
    // Integers between 'INTORG' and 'INTEND' that no bound names are 0 or 1.
    boundGiven.resize(builder.problem.columns());
    // Entries that resize() added are 0, which is UNNAMED: no line of BOUNDS reached those
    // columns.
    for (int j = 0; j < builder.problem.columns(); ++j)
      if (builder.problem.isInteger(j) && !boundGiven[j]) builder.problem.upper[j] = 1;
    for (SEMICONTINUOUS& semi : builder.problem.semicontinuous) {
      // The lower bound given for such a column is that of its range.
      double& lower = builder.problem.lower[semi.column];
      // With LO 2 and SC 10 the range becomes 2 to 10, and the column's own lower bound goes to 0
      // so that 0 stays possible. If there is no bound below, the range starts at 0.
      semi.lower = lower > -INFINITE ? lower : 0;
      lower = 0;
      if (semi.lower > semi.upper) fail();
    }
    return builder.finish();
  }

private:
  // What stands in a line of a section. These readers take the line as words, say whether it made sense, and
  // change nothing if it didn't.
  using TAKE = bool (MPSREADER::*)();

  [[noreturn]] void fail() const { throw BADLINE{lines.number, lines.line}; }

  void openSection() {
    // Sections with nullptr have no data lines, and readLine() fails if one follows them.
    static const std::unordered_map<std::string_view, TAKE> SECTIONS = {
        {"NAME", nullptr},
        {"OBJSENSE", &MPSREADER::takeSense},
        {"OBJSENSEMAX", nullptr},
        {"OBJNAME", &MPSREADER::takeObjective},
        {"ROWS", &MPSREADER::takeRow},
        {"COLUMNS", &MPSREADER::takeColumn},
        {"RHS", &MPSREADER::takeRightSides},
        {"RANGES", &MPSREADER::takeRanges},
        {"BOUNDS", &MPSREADER::takeBound},
        {"SOS", &MPSREADER::takeSet},
        {"SOS1", &MPSREADER::takeSet},
        {"SOS2", &MPSREADER::takeSet},
        {"SETS", &MPSREADER::takeSet},
        {"QUADOBJ", &MPSREADER::takeQuadratic},
        {"QSECTION", &MPSREADER::takeQuadratic},
        {"QMATRIX", &MPSREADER::takeQuadratic},
        {"QCMATRIX", &MPSREADER::takeQuadratic},
        {"ENDATA", nullptr},
    };
    auto found = SECTIONS.find(words[0]);
    if (found == SECTIONS.end()) fail();
    // On leaving ROWS, a name given by OBJNAME must have turned up as a row of kind N; otherwise
    // the objective asked for doesn't exist.
    if (section == "ROWS" && !hasObjective && !builder.problem.names.objective.empty()) fail();
    section = words[0];
    take = found->second;
    ended = section == "ENDATA";
    if (section == "NAME") {
      // Taken from the line and not from its words, so that blanks inside the title stay. The 4
      // passes the word NAME.
      size_t begin = lines.line.find_first_not_of(" \t", 4);
      if (begin != std::string_view::npos) builder.problem.names.title = lines.line.substr(begin, MAXNAME);
    } else if ((section == "OBJSENSE" || section == "OBJNAME") && words.size() > 1) {
      // "OBJSENSE MAX" on one line: without its first word it reads like a data line of that
      // section.
      words.erase(words.begin());
      if (!(this->*take)()) fail();
    } else if (section == "OBJSENSEMAX") {
      builder.problem.sense = -1;
    } else if (section == "QCMATRIX") {
      quadraticRow = words.size() > 1 ? builder.findRow(words[1]) : -1;
      if (quadraticRow < 0) fail();
    }
  }

  // Fields have fixed places in many files, and then names may hold blanks.
  void readLine() {
    // " L  MY ROW" shows why both are needed: as words it gives three and takeRow() refuses it, as
    // fields it gives L and "MY ROW". takeRow() then sets hasBlanks, and from the next line on
    // fields are tried first.
    auto takeWords = [&] { return takeParts([&](std::string_view line) { splitWords(line, words); }); };
    auto takeFields = [&] { return takeParts([&](std::string_view line) { splitFields(line); }); };
    if (!take || !(hasBlanks ? takeFields() || takeWords() : takeWords() || takeFields())) fail();
  }

  // What stands behind a "$" is a comment, unless a name begins with it.
  template <class SPLIT>
  [[nodiscard]] bool takeParts(SPLIT split) {
    const std::string_view line = lines.line;
    // The whole line comes first, so that a name such as $X is kept. In " x r1 5 $ note" the pair
    // "$ note" has no number, so the first attempt fails and the second sees just x, r1 and 5.
    for (std::string_view part : {line, line.substr(0, line.find(" $"))}) {
      split(part);
      if (!words.empty() && haveNamesRoom(words) && (this->*take)()) return true;
    }
    return false;
  }

  // No words where something stands between the fields.
  void splitFields(std::string_view line) {
    constexpr struct {
      size_t begin, length;
      bool isNumber;
    } FIELDS[] = {{1, 2, false}, {4, 8, false}, {14, 8, false}, {24, 0, true}, {39, 8, false}, {49, 0, true}};
    size_t reached = 0;
    words.clear();
    for (auto [begin, length, isNumber] : FIELDS) {
      const size_t next = line.find_first_not_of(' ', reached);
      if (next == std::string_view::npos) return;
      // Text before `begin` doesn't keep to the places, and a `begin` before `reached` means that
      // the last number ran into this field. Past this check the line is also long enough for
      // substr() not to throw.
      if (next < begin || begin < reached) return words.clear();
      std::string_view field = line.substr(begin, isNumber ? std::string_view::npos : length);
      reached = begin + length;
      field.remove_prefix(std::min(field.find_first_not_of(' '), field.size()));
      if (isNumber) { // it may be longer than its field
        field = field.substr(0, field.find(' '));
        // A number of 20 characters from place 24 on ends at 44, beyond the next field's start at
        // 39. That does no harm if nothing follows it, since the end of the line is looked for
        // first.
        reached = field.data() + field.size() - line.data();
      }
      while (field.ends_with(' ')) field.remove_suffix(1);
      if (!field.empty()) words.push_back(field);
    }
  }

  [[nodiscard]] bool takeSense() {
    if (words.empty()) return false;
    bool isMaximum = words[0].starts_with("MAX") || words[0].starts_with("max");
    if (!isMaximum && !words[0].starts_with("MIN") && !words[0].starts_with("min")) return false;
    builder.problem.sense = isMaximum ? -1 : 1;
    return true;
  }

  // Names the row of kind N that is meant; else it is the first.
  [[nodiscard]] bool takeObjective() {
    if (words.size() != 1 || words[0].size() > MAXNAME || hasObjective) return false;
    builder.problem.names.objective = words[0];
    return true;
  }

  [[nodiscard]] bool takeRow() {
    if (words.size() != 2 || words[0].size() != 1) return false;
    char type = char(std::toupper(static_cast<unsigned char>(words[0][0])));
    if (std::string_view("NLGE").find(type) == std::string_view::npos) return false;
    std::string name(words[1]);
    if (name.find(' ') != std::string::npos) hasBlanks = true;
    if (type != 'N') return builder.findRow(name) == -1 && builder.addRow(name, type) >= 0;
    const std::string& wanted = builder.problem.names.objective;
    // Without OBJNAME the first row of kind N becomes the objective. The others are remembered by
    // name, so that readPairs() can pass over their numbers instead of failing on an unknown row.
    if (hasObjective || (!wanted.empty() && name != wanted)) {
      dropped.push_back(name);
      droppedIndex.add(dropped);
    } else {
      builder.problem.names.objective = name;
      hasObjective = true;
    }
    return true;
  }

  // Rows and their numbers, from this word on: into `pairs`, without those for rows that were dropped.
  [[nodiscard]] bool readPairs(size_t word) {
    // From word 1 on, "x r1 5 r2 7" gives the pairs (r1, 5) and (r2, 7). No words at all or an odd
    // number of them is refused.
    pairs.clear();
    if (word == words.size() || (words.size() - word) % 2) return false;
    for (; word < words.size(); word += 2) {
      std::optional<double> value = readNumber(words[word + 1]);
      if (!value) return false;
      int row = builder.findRow(words[word]);
      // The number for a dropped row must still be readable, but it goes nowhere. A row that ROWS
      // didn't name fails.
      if (row != -1)
        pairs.push_back({row, *value});
      else if (droppedIndex.find(words[word], dropped) < 0)
        return false;
    }
    return true;
  }

  [[nodiscard]] bool takeColumn() {
    if (words.size() >= 3 && words[1] == "'MARKER'") {
      if (words[2] != "'INTORG'" && words[2] != "'INTEND'") return false;
      inIntegers = words[2] == "'INTORG'";
      return true;
    }
    // Done before a column is added, so that a line with a bad number leaves no empty column
    // behind.
    if (!readPairs(1)) return false;
    if (lastColumn < 0 || builder.problem.names.column[lastColumn] != words[0]) {
      int column = builder.addColumn(std::string(words[0]), inIntegers);
      if (column < 0) return false;
      lastColumn = column;
    }
    for (auto [row, value] : pairs) builder.addEntry(row, lastColumn, value);
    return true;
  }

  // There may be several sets of right-hand sides, ranges and bounds: the first counts.
  static bool isFirstSet(std::string& first, std::string_view name) {
    if (first.empty()) first = name;
    return first == name;
  }

  // The name of the set may be missing.
  [[nodiscard]] bool readSet(std::string& first) {
    // Pairs make an even number of words, so an odd one means that a set name leads: "RHS r1 5" is
    // read from word 1, "r1 5" from word 0.
    if (!readPairs(words.size() % 2)) return false;
    // The line of another set must be well formed, too; its pairs are then thrown away and it
    // counts as read.
    if (words.size() % 2 && !isFirstSet(first, words[0])) pairs.clear();
    return true;
  }

  [[nodiscard]] bool takeRightSides() {
    PROBLEM& problem = builder.problem;
    if (!readSet(problem.names.rhs)) return false;
    for (auto [row, value] : pairs) {
      // The constant is on the other side of the equation, so its sign turns: -3 for the objective
      // is a constant of 3.
      if (row == TABLEBUILDER::OBJECTIVE)
        problem.constant = 0 - value; // no negative zero
      else
        problem.rhs[row] = value;
    }
    return true;
  }

  // They count from the right-hand sides, which may come later. One of the objective says nothing.
  [[nodiscard]] bool takeRanges() {
    if (!readSet(builder.problem.names.range)) return false;
    std::erase_if(pairs, [](const auto& pair) { return pair.first == TABLEBUILDER::OBJECTIVE; });
    ranges.insert(ranges.end(), pairs.begin(), pairs.end());
    return true;
  }

  void setRange(int row, double range) {
    char type = builder.problem.rowType[row];
    double rhs = builder.problem.rhs[row], length = std::abs(range);
    // The sign of the range matters for rows of type E alone. With a right-hand side of 10 and a
    // range of 4, L gives 6 to 10, G and E give 10 to 14; -4 makes it 6 to 10 for E.
    bool isBelow = type == 'L' || (type == 'E' && range < 0);
    builder.makeRange(row, isBelow ? rhs - length : rhs, isBelow ? rhs : rhs + length);
  }

  [[nodiscard]] bool takeBound() {
    enum KIND { UPPER, LOWER, FIXED, FREE, NOLOWER, NOUPPER, BINARY, SEMI };
    static const std::unordered_map<std::string_view, KIND> KINDS = {
        {"UP", UPPER}, {"UI", UPPER},   {"LO", LOWER},   {"LI", LOWER},  {"FX", FIXED},
        {"FR", FREE},  {"MI", NOLOWER}, {"PL", NOUPPER}, {"BV", BINARY}, {"SC", SEMI}};
    PROBLEM& problem = builder.problem;
    auto found = KINDS.find(words[0]);
    if (found == KINDS.end() || words.size() < 2 || words.size() > 4) return false;
    const KIND kind = found->second;
    const bool needsNumber = kind == UPPER || kind == LOWER || kind == FIXED;
    // The name of the set may be missing, and some kinds may have a number or none.
    size_t name = needsNumber ? words.size() - 2 : std::min<size_t>(words.size() - 1, 2);
    // The column is word 2 in "UP BND x 5" and word 1 in "UP x 5" or "FR x". "UP x" lacks its
    // number and comes to 0, the place of the kind itself.
    if (name < 1) return false;
    int j = builder.findColumn(words[name]);
    // Three words can be set and column, or column and number. "BV x 1" finds no column named 1
    // and goes back to x.
    if (j < 0 && !needsNumber && words.size() == 3) j = builder.findColumn(words[name = 1]);
    if (j < 0) return false;
    double value = INFINITE;
    if (words.size() > name + 1) {
      std::optional<double> given = readNumber(words[name + 1]);
      if (!given) return false;
      // Larger numbers become INFINITE itself, so that comparisons with it see that there is no
      // bound.
      value = std::clamp(*given, -INFINITE, INFINITE);
    }
    if (name == 2 && !isFirstSet(problem.names.bound, words[1])) return true;
    boundGiven.resize(problem.columns());
    // Looked up before the entry is changed, because it asks about earlier lines. Kinds other than
    // UP, UI and PL count as giving a lower bound, even MI and FR.
    const bool hasLower = boundGiven[j] == LOWERTOO;
    if (kind != UPPER && kind != NOUPPER)
      boundGiven[j] = LOWERTOO;
    else if (!hasLower)
      boundGiven[j] = UPPERONLY;
    double &lower = problem.lower[j], &upper = problem.upper[j];
    switch (kind) {
    case UPPER:
      upper = value;
      // "UP x -5" alone would leave nothing between a lower bound of 0 and -5, so the lower one
      // goes. After "LO x -10" the -10 stays.
      if (value < 0 && !hasLower) lower = -INFINITE;
      break;
    case LOWER: lower = value; break;
    case FIXED: lower = upper = value; break;
    case FREE:
      lower = -INFINITE;
      upper = INFINITE;
      break;
    case NOLOWER: lower = -INFINITE; break;
    case NOUPPER: upper = INFINITE; break;
    case BINARY:
      lower = 0;
      upper = 1;
      break;
    case SEMI:
      for (const SEMICONTINUOUS& semi : problem.semicontinuous)
        if (semi.column == j) return false;
      // The lower limit of 0 is provisional: read() replaces it once the whole of BOUNDS is known.
      // An upper limit of 0 means that there is none.
      problem.semicontinuous.push_back({j, 0, value == 0 ? INFINITE : value});
      break;
    }
    if (words[0] == "BV" || words[0] == "LI" || words[0] == "UI") problem.columnType[j] = 'I';
    return true;
  }

  // " S1 name" opens a set, " column weight" adds a member.
  [[nodiscard]] bool takeSet() {
    // Columns may have such names, too.
    const bool isMember = words.size() == 2 && builder.findColumn(words[0]) >= 0 && readNumber(words[1]);
    // "S1 3" adds a member if there is a column named S1; otherwise it opens a set.
    if (!isMember && (words[0] == "S1" || words[0] == "S2")) {
      builder.openSet(words[0] == "S1" ? SET_SOS1 : SET_SOS2);
      return true;
    }
    // The index is 1 for three words and 0 for one or two: "x 3" starts with the column, "SET1 x
    // 3" has it second.
    int column =
        words.size() > 3 ? -1 : builder.findColumn(words[words.size() == 3]); // some name the set here
    if (!builder.problem.sets.count() || column < 0) return false;
    builder.addMember(column, words.size() > 1 ? readNumber(words.back()).value_or(0) : 0);
    return true;
  }

  [[nodiscard]] bool takeQuadratic() {
    if (words.size() != 3) return false;
    int first = builder.findColumn(words[0]), second = builder.findColumn(words[1]);
    std::optional<double> value = readNumber(words[2]);
    if (first < 0 || second < 0 || !value) return false;
    // Whole matrices name each product twice; those of rows come without the factor 1/2.
    bool isRow = section == "QCMATRIX";
    // Terms are stored with the factor 1/2 for squares and without it for mixed products. So 3 for
    // x, x in a row is stored as 6, while 4 for x, y and 4 for y, x in QMATRIX become 2 and 2,
    // together 4.
    if (isRow && first == second) *value *= 2;
    if (section == "QMATRIX" && first != second) *value /= 2;
    builder.problem.quadratics.push_back({isRow ? quadraticRow : -1, first, second, *value});
    return true;
  }

  LINES lines;
  WORDS words;
  std::string_view section;
  TAKE take = nullptr;
  TABLEBUILDER builder;
  std::vector<std::pair<int, double>> pairs, ranges;
  bool ended = false, hasObjective = false, inIntegers = false;
  bool hasBlanks = false; // names do: fields first, words if they make no sense
  int lastColumn = -1, quadraticRow = -1;
  // UNNAMED must stay 0, the value that resize() gives to new entries of boundGiven.
  enum : char { UNNAMED, UPPERONLY, LOWERTOO };
  std::vector<char> boundGiven;     // by column, from BOUNDS
  std::vector<std::string> dropped; // rows of kind N behind the objective
  NAMEINDEX droppedIndex;
};

constexpr size_t FIXEDNAME = 8;

// Names that a file can hold, all different: without blanks, unless the file is fixed and they fit its
// fields.
std::vector<std::string> plainNames(std::vector<std::string> names, char letter, bool isFixed) {
  auto fits = [](const std::string& name) { return name.size() <= FIXEDNAME; };
  if (isFixed) {
    // One name that is too long is enough: rows then become R1, R2 and so on, even those that
    // would fit.
    for (size_t i = 0; i < names.size(); ++i)
      if (!fits(names[i])) {
        // All of a kind are replaced, so that they stay different.
        for (size_t k = 0; k < names.size(); ++k) names[k] = letter + std::to_string(k + 1);
        return names;
      }
  }
  std::vector<std::string> plain;
  NAMEINDEX index;
  plain.reserve(names.size());
  for (std::string& name : names) {
    // Taking characters out can make names equal: in a free file "a b" and "ab" both become "ab",
    // and the second is then written as "ab_".
    std::erase_if(name, [&](unsigned char c) { return c < ' ' || (c == ' ' && !isFixed); });
    if (name.empty()) name = letter + std::to_string(plain.size() + 1);
    plain.push_back(std::move(name));
    while (!index.add(plain)) plain.back() += '_';
  }
  return plain;
}

// Lines of up to a kind, two names and a number. Each has its place, which readers of fixed files need; for
// them names must have at most 8 characters and numbers 12.
class MPSWRITER {
public:
  MPSWRITER(const PROBLEM& problem, FILEWRITER& file, bool isFixed)
      : problem(problem), isFixed(isFixed), file(file), text(file.text) {
    NAMES names = mpsNames(problem, isFixed);
    objective = std::move(names.objective);
    rows = std::move(names.row);
    columns = std::move(names.column);
  }

  void write() {
    std::string title = problem.names.title;
    for (char& c : title)
      if (static_cast<unsigned char>(c) < ' ') c = ' ';
    if (!problem.names.remark.empty()) text += "* " + problem.names.remark + '\n';
    text += "NAME          " + title + (problem.sense < 0 ? "\nOBJSENSE\n    MAX" : "") + "\nROWS\n";
    line("N", objective);
    for (int i = 0; i < problem.rows(); ++i) line({&problem.rowType[i], 1}, rows[i]);
    writeColumns();
    text += "RHS\n";
    // The sign is turned as in takeRightSides(), which turns it back: a constant of 3 is written
    // as -3.
    if (problem.constant != 0) line("", "RHS", objective, -problem.constant);
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rhs[i] != 0) line("", "RHS", rows[i], problem.rhs[i]);
    writeBounds();
    writeSets();
    writeQuadratics();
    text += "ENDATA\n";
  }

private:
  void line(std::string_view kind, std::string_view first, std::string_view second = {},
            std::optional<double> number = {}) {
    const size_t begin = text.size();
    auto pad = [&](size_t place) {
      const size_t length = text.size() - begin;
      // A name that runs past the next place is followed by one blank, so the line can still be
      // read as words.
      text.append(length < place ? place - length : 1, ' ');
    };
    text += ' ';
    text += kind;
    pad(4);
    text += first;
    if (!second.empty()) {
      pad(14);
      text += second;
    }
    if (number) {
      pad(24);
      const size_t digits = text.size();
      appendNumber(text, *number);
      char shorter[40];
      // Gives up one digit after another until the number fits: 1/3 takes 14 characters with
      // precision 12 and ends as 0.3333333333 with precision 10. Free files keep the number as
      // appendNumber() wrote it.
      for (int precision = 12; isFixed && text.size() > digits + 12; --precision)
        text.replace(
            digits, std::string::npos, shorter,
            std::to_chars(shorter, std::end(shorter), *number, std::chars_format::general, precision).ptr -
                shorter);
    }
    text += '\n';
    file.pass();
  }

  void writeColumns() {
    text += "COLUMNS\n";
    bool inIntegers = false;
    // Writes a marker where the kind changes, so that integer columns in a row share one pair.
    auto mark = [&](bool open) {
      if (open != inIntegers) {
        text += "    MARKER    'MARKER'                 ";
        text += open ? "'INTORG'\n" : "'INTEND'\n";
      }
      inIntegers = open;
    };
    for (int j = 0; j < problem.columns(); ++j) {
      mark(problem.isInteger(j));
      int begin = problem.byColumn.begin[j], end = problem.byColumn.begin[j + 1];
      // A column without entries gets a line even if its cost is 0, or it would be missing from
      // COLUMNS and BOUNDS would name an unknown one.
      if (problem.cost[j] != 0 || begin == end) line("", columns[j], objective, problem.cost[j]);
      for (int k = begin; k < end; ++k)
        line("", columns[j], rows[problem.byColumn.index[k]], problem.byColumn.value[k]);
    }
    mark(false);
  }

  void writeBounds() {
    text += "BOUNDS\n";
    std::vector<const SEMICONTINUOUS*> semi(problem.columns());
    for (const SEMICONTINUOUS& one : problem.semicontinuous) semi[one.column] = &one;
    for (int j = 0; j < problem.columns(); ++j) {
      double lower = problem.lower[j], upper = problem.upper[j];
      auto bound = [&](const char* kind, std::optional<double> value = {}) {
        line(kind, "BND", columns[j], value);
      };
      bool mayBeLeftOut = false;
      // If the column's own bounds rule out 0, it is written as an ordinary one: own bounds 1 to 5
      // with limits 3 to 8 give 3 to 5. Own bounds 0 to 5 with limits 2 to 8 give LO 2 and SC 5,
      // which read() turns back into such a range.
      if (semi[j]) { // 0 or between its limits, where the column's own allow it
        mayBeLeftOut = lower <= 0 && upper >= 0;
        lower = mayBeLeftOut ? semi[j]->lower : std::max(lower, semi[j]->lower);
        upper = std::min(upper, semi[j]->upper);
        // Own bounds 0 to 1 with limits 2 to 8 leave nothing but 0, so the column is written as
        // fixed there.
        if (mayBeLeftOut && lower > upper) lower = upper = 0, mayBeLeftOut = false;
      }
      if (mayBeLeftOut) {
        if (lower != 0) bound("LO", lower);
        bound("SC", upper);
      } else if (problem.columnType[j] == 'B' && lower == 0 && upper == 1) {
        bound("BV");
      } else if (lower <= -INFINITE && upper >= INFINITE) {
        bound("FR");
      } else if (lower == upper) {
        bound("FX", lower);
      } else {
        // The lower one first: readers take a negative upper bound alone to mean that there is none below.
        if (lower <= -INFINITE)
          bound("MI");
        else if (lower != 0 || upper < 0)
          bound("LO", lower);
        if (upper < INFINITE)
          bound("UP", upper);
        else if (problem.isInteger(j))
          bound("PL"); // some readers take integers without one to be 0 or 1
      }
    }
  }

  void writeSets() {
    const SETS& sets = problem.sets;
    if (sets.count()) text += "SOS\n";
    for (int set = 0; set < sets.count(); ++set) {
      // S2 is right for the rest because writeMps() refuses other kinds of sets beforehand.
      line(sets.kind[set] == SET_SOS1 ? "S1" : "S2", "SET" + std::to_string(set + 1));
      // The weights are 1, 2, 3 within the set and so keep the order of its members.
      for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
        line("", columns[sets.column[k]], {}, k - sets.begin[set] + 1);
    }
  }

  void writeQuadratics() {
    // Neither the -1 of the objective nor a row, so the first term writes a header.
    int section = -2;
    for (const QUADTERM& term : problem.quadratics) {
      if (term.row != section) {
        section = term.row;
        text += section < 0 ? "QUADOBJ\n" : "QCMATRIX   " + rows[section] + "\n";
      }
      // A row's matrix is whole and has no factor 1/2.
      const std::string &first = columns[term.first], &second = columns[term.second];
      // Undoes what takeQuadratic() does: a stored 2 for x, y in a row is written as 1 for x, y
      // and 1 for y, x, and 6 for x, x as 3. Terms of the objective go out once and unchanged.
      double value = section < 0 ? term.value : term.value / 2;
      line("", first, second, value);
      if (section >= 0 && term.first != term.second) line("", second, first, value);
    }
  }

  const PROBLEM& problem;
  const bool isFixed;
  FILEWRITER& file;
  std::string& text;
  std::string objective;
  std::vector<std::string> rows, columns;
};

} // namespace

namespace persa {

NAMES mpsNames(const PROBLEM& problem, bool isFixed) {
  const NAMES& given = problem.names;
  NAMES names{given.title, given.objective, given.rhs, given.range, given.bound, {}, {}, given.remark};
  for (int i = 0; i < problem.rows(); ++i) names.row.push_back(rowName(problem, i));
  for (int j = 0; j < problem.columns(); ++j) names.column.push_back(columnName(problem, j));
  names.row = plainNames(std::move(names.row), 'R', isFixed);
  names.column = plainNames(std::move(names.column), 'C', isFixed);
  std::string& objective = names.objective;
  std::erase_if(objective, [](unsigned char c) { return c <= ' '; });
  // COLUMNS and RHS name the objective in the same place as rows, so underscores are added below
  // until no row has its name: with a row OBJ it becomes OBJ_.
  if (objective.empty() || (isFixed && objective.size() > FIXEDNAME)) objective = "OBJ";
  while (std::find(names.row.begin(), names.row.end(), objective) != names.row.end()) objective += '_';
  return names;
}

PROBLEM readMps(std::string_view text) {
  return MPSREADER(text).read();
}

int writeMps(const PROBLEM& problem, FILEWRITER& file, bool isFixed) {
  // What the format can't hold is refused before a line is written, so on an error the text of the
  // writer is unchanged.
  if (problem.kind() == NONLINEAR || problem.parameters) return ERR_FORMAT;
  for (char kind : problem.sets.kind)
    if (kind != SET_SOS1 && kind != SET_SOS2) return ERR_FORMAT;
  MPSWRITER(problem, file, isFixed).write();
  return ERR_NONE;
}

} // namespace persa

// The last argument is ignored, since readLine() tries both words and fixed fields on its own.
int QSreadMPSFile(int handle, const char* file, int) {
  return readModel(handle, file, [](MODEL&, std::string_view text) { return readMps(text); });
}

int QSwriteMPSFile(int handle, const char* file, int format) {
  return reading(handle, [&](MODEL& model) -> int {
    FILEWRITER writer(file);
    // 1 asks for fixed places, other numbers for a free file. After an error finish() isn't
    // called.
    if (int error = writeMps(model.problem, writer, format == 1)) return error;
    return writer.finish();
  });
}
