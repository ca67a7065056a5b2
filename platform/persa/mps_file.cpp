// Model files in the MPS format: linear models, quadratic terms, sets and semicontinuous columns.
#include "platform/persa/registry.h"
#include "platform/persa/text_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <unordered_set>

using namespace persa;

namespace {

using WORDS = std::vector<std::string_view>;

// Reads one text, once, into a TABLEBUILDER. A line that begins at the left edge opens a section,
// an indented one is data of the open section. Words are split at blanks, and by fixed places only
// where their count doesn't fit. What is not valid leaves through fail() with the current line.
class MPSREADER {
public:
  explicit MPSREADER(std::string_view text) : lines(text) {}

  PROBLEM read() {
    bool ended = false;
    while (!ended && lines.next()) {
      if (lines.line.starts_with('*')) continue;
      splitWords(lines.line, words);
      if (words.empty()) continue;
      if (lines.line[0] != ' ' && lines.line[0] != '\t')
        ended = openSection();
      else
        readLine();
    }
    // A text that stops before ENDATA is not valid, so a file that was cut off doesn't pass for a
    // smaller model.
    if (!ended) fail();
    for (SEMICONTINUOUS& semi : builder.problem.semicontinuous) {
      // The lower bound given for such a column is that of its range.
      double& lower = builder.problem.lower[semi.column];
      // This waits for the end because a column's LO line may come before or after its SC line.
      // The column's own lower bound becomes 0, so that it can be 0 besides its range: LO 2 and SC
      // 10 give 0, or 2 to 10.
      semi.lower = lower > -INFINITE ? lower : 0;
      lower = 0;
      if (semi.lower > semi.upper) fail();
    }
    return builder.finish();
  }

private:
  [[noreturn]] void fail() const { throw BADLINE{lines.number, lines.line}; }

  double number(std::string_view word) const {
    std::optional<double> value = readNumber(word);
    if (!value) fail();
    return *value;
  }
  int column(std::string_view name) const {
    int found = builder.findColumn(name);
    if (found < 0) fail();
    return found;
  }
  // The objective is a valid answer here, as a number below 0, so callers that need a real row
  // must check for it.
  int row(std::string_view name) const {
    int found = builder.findRow(name);
    if (found == -1) fail();
    return found;
  }

  // True at the end of the file.
  bool openSection() {
    // A view into the text, not into `words`, so it stays good while later lines are split.
    section = words[0];
    NAMES& names = builder.problem.names;
    if (section == "NAME") {
      // The title may hold blanks, so it is cut from the line itself, after the four letters of
      // NAME, and at most 255 characters are kept.
      size_t begin = lines.line.find_first_not_of(" \t", 4);
      if (begin != std::string_view::npos) names.title = lines.line.substr(begin, 255);
    } else if (section == "OBJSENSE" && words.size() > 1) {
      readSense(words[1]);
    } else if (section == "QCMATRIX" && words.size() > 1) {
      quadraticRow = row(words[1]);
      if (quadraticRow < 0) fail();
    }
    static const std::unordered_set<std::string_view> KNOWN = {
        "NAME", "OBJSENSE", "OBJSENSEMAX", "ROWS",    "COLUMNS",  "RHS",     "RANGES",   "BOUNDS", "SOS",
        "SOS1", "SOS2",     "SETS",        "QUADOBJ", "QSECTION", "QMATRIX", "QCMATRIX", "ENDATA"};
    // Passing over an unknown section would load a different model, so it is an error.
    if (!KNOWN.contains(section)) fail();
    return section == "ENDATA";
  }

  void readSense(std::string_view word) {
    if (!word.starts_with("MAX") && !word.starts_with("MIN") && !word.starts_with("max") &&
        !word.starts_with("min"))
      fail();
    builder.problem.sense = word.starts_with("MAX") || word.starts_with("max") ? -1 : 1;
  }

  // The fields of a fixed line stand in fixed places: its names may hold blanks.
  void splitFixed() {
    // Places count from 0: {4, 8} is the fifth to the twelfth character. An empty field leaves no
    // word, so callers have to count the words again.
    constexpr struct {
      size_t begin, length;
    } FIELDS[] = {{1, 2}, {4, 8}, {14, 8}, {24, 12}, {39, 8}, {49, 12}};
    words.clear();
    for (auto [begin, length] : FIELDS) {
      if (begin >= lines.line.size()) break;
      std::string_view field = lines.line.substr(begin, length);
      while (field.ends_with(' ')) field.remove_suffix(1);
      while (field.starts_with(' ')) field.remove_prefix(1);
      if (!field.empty()) words.push_back(field);
    }
  }

  void readLine() {
    if (section == "OBJSENSE") return readSense(words[0]);
    if (section == "ROWS") return readRow();
    if (section == "COLUMNS") return readColumn();
    if (section == "RHS" || section == "RANGES") return readRightSide();
    if (section == "BOUNDS") return readBound();
    if (section.starts_with("SOS") || section == "SETS") return readSet();
    if (section.starts_with("Q")) return readQuadratic();
    // Reached, for example, by data lines before the first section or after NAME.
    fail();
  }

  void readRow() {
    // More than two words mean that the name holds blanks.
    if (words.size() > 2) splitFixed();
    if (words.size() != 2 || words[0].size() != 1) fail();
    char type = char(std::toupper(words[0][0]));
    std::string name(words[1]);
    if (std::string_view("NLGE").find(type) == std::string_view::npos) fail();
    if (type != 'N') {
      // The lookup also catches a row with the objective's name, which addRow alone would let in.
      if (builder.findRow(name) != -1 || builder.addRow(name, type) < 0) fail();
    } else if (!hasObjective) {
      hasObjective = true;
      builder.problem.names.objective = name;
    } else {
      // Only the first N row is the objective. The names of the others are kept so that their
      // numbers in later sections are passed over and not taken for those of unknown rows.
      dropped.insert(name);
    }
  }

  void readColumn() {
    // Columns between the INTORG and INTEND markers are integer; the marker's own name plays no
    // part.
    if (words.size() >= 3 && words[1] == "'MARKER'") {
      if (words[2] != "'INTORG'" && words[2] != "'INTEND'") fail();
      inIntegers = words[2] == "'INTORG'";
      return;
    }
    if (words.size() != 3 && words.size() != 5) splitFixed();
    if (words.size() != 3 && words.size() != 5) fail();
    // The lines of a column must stand together. A name that comes back after another column is
    // new here but already in the index, so addColumn answers -1.
    if (lastColumn < 0 || builder.problem.names.column[lastColumn] != words[0]) {
      lastColumn = builder.addColumn(std::string(words[0]), inIntegers);
      if (lastColumn < 0) fail();
    }
    for (size_t k = 1; k < words.size(); k += 2) {
      // Read before the row is looked at, so that a bad number is an error even for a dropped row.
      double value = number(words[k + 1]);
      if (!dropped.contains(std::string(words[k]))) builder.addEntry(row(words[k]), lastColumn, value);
    }
  }

  // Right-hand sides and ranges; the name of their set may be missing.
  void readRightSide() {
    if (words.size() > 5) splitFixed();
    if (words.size() < 2 || words.size() > 5) fail();
    PROBLEM& problem = builder.problem;
    bool isRange = section == "RANGES";
    // Rows and numbers come in pairs, so an odd count means that the set's name stands in front:
    // "RHS c1 4" has three words, "c1 4" has two.
    if (words.size() % 2) {
      (isRange ? problem.names.range : problem.names.rhs) = words[0];
      words.erase(words.begin());
    }
    for (size_t k = 0; k < words.size(); k += 2) {
      double value = number(words[k + 1]);
      if (dropped.contains(std::string(words[k]))) continue;
      // For the objective the number counts with the opposite sign: 5 gives the constant -5.
      int i = row(words[k]);
      if (isRange)
        addRange(i, value);
      else if (i == TABLEBUILDER::OBJECTIVE)
        problem.constant = -value;
      else
        problem.rhs[i] = value;
    }
  }

  void addRange(int i, double range) {
    if (i < 0) fail();
    char type = builder.problem.rowType[i];
    // The range is laid from the right-hand side read so far, so RHS has to come before RANGES.
    // With 10 and a range of 3, an L row gets 7 to 10 and a G row 10 to 13. An E row goes by the
    // sign: 3 gives 10 to 13, -3 gives 7 to 10.
    double rhs = builder.problem.rhs[i], length = std::abs(range);
    bool isBelow = type == 'L' || (type == 'E' && range < 0);
    builder.makeRange(i, isBelow ? rhs - length : rhs, isBelow ? rhs : rhs + length);
  }

  void readBound() {
    std::string_view kind = words[0];
    bool hasValue =
        kind == "UP" || kind == "LO" || kind == "FX" || kind == "LI" || kind == "UI" || kind == "SC";
    if (words.size() > 4) splitFixed();
    size_t name = 1;
    PROBLEM& problem = builder.problem;
    if (words.size() < 2) fail();
    // The name of the bound set may be missing, which the count of words tells. SC may lack its
    // number as well, so three words can be "SC x 5" or "SC BND x"; whether the second word is a
    // column decides.
    if (words.size() > size_t(hasValue ? 3 : 2) || (kind == "SC" && builder.findColumn(words[1]) < 0)) {
      problem.names.bound = words[1];
      name = 2;
    }
    if (words.size() <= name) fail();
    int j = column(words[name]);
    double value = words.size() > name + 1 ? number(words[name + 1]) : INFINITE;
    if (hasValue && kind != "SC" && words.size() <= name + 1) fail();
    // Numbers beyond INFINITE are brought back to it, as bounds are compared with that value
    // elsewhere.
    value = std::min(std::max(value, -INFINITE), INFINITE);
    double &lower = problem.lower[j], &upper = problem.upper[j];
    if (kind == "UP" || kind == "UI") {
      upper = value;
      // UP -5 above a lower bound of 0 would leave the column no value, so it is opened below.
      if (value < 0 && lower == 0) lower = -INFINITE;
    } else if (kind == "LO" || kind == "LI") {
      lower = value;
    } else if (kind == "FX") {
      lower = upper = value;
    } else if (kind == "FR") {
      lower = -INFINITE;
      upper = INFINITE;
    } else if (kind == "MI") {
      lower = -INFINITE;
    } else if (kind == "PL") {
      upper = INFINITE;
    } else if (kind == "BV") {
      lower = 0;
      upper = 1;
    } else if (kind == "SC") {
      // A column has one range, so a second SC line for it is an error.
      for (const SEMICONTINUOUS& semi : problem.semicontinuous)
        if (semi.column == j) fail();
      // The lower end is only a start, which read() replaces. A missing number or 0 means no upper
      // end.
      problem.semicontinuous.push_back({j, 0, value == 0 ? INFINITE : value});
    } else {
      fail();
    }
    // Integer even outside the markers. With bounds 0 and 1, as BV sets them, finish() makes the
    // column binary.
    if (kind == "BV" || kind == "LI" || kind == "UI") problem.columnType[j] = 'I';
  }

  // " S1 name" opens a set, " column weight" adds a member.
  void readSet() {
    SETS& sets = builder.problem.sets;
    if (words[0] == "S1" || words[0] == "S2") {
      sets.kind.push_back(words[0] == "S1" ? SET_SOS1 : SET_SOS2);
      sets.cardinality.push_back(0);
      sets.begin.push_back(int(sets.column.size()));
      return;
    }
    size_t name = words.size() == 3 ? 1 : 0; // some writers name the set in each line
    if (sets.kind.empty() || words.size() > 3) fail();
    sets.column.push_back(column(words[name]));
    sets.begin.back() = int(sets.column.size());
  }

  void readQuadratic() {
    if (words.size() != 3) fail();
    int first = column(words[0]), second = column(words[1]);
    double value = number(words[2]);
    // QUADTERM holds squares under a factor 1/2 and products with their plain coefficient. So 3 on
    // x, x in QCMATRIX becomes 6, while 4 on x, y and 4 on y, x in QMATRIX become 2 each, which
    // finish() adds up to 4 x*y. QUADOBJ and QSECTION name a product once, and their values stay
    // as they are.
    bool isRow = section == "QCMATRIX", isWhole = section == "QMATRIX" || isRow;
    if (isRow && quadraticRow < 0) fail();
    // Whole matrices name each product twice; those of rows come without the factor 1/2.
    if (isRow && first == second) value *= 2;
    if (isWhole && !isRow && first != second) value /= 2;
    builder.problem.quadratics.push_back({isRow ? quadraticRow : -1, first, second, value});
  }

  LINES lines;
  WORDS words;
  std::string_view section;
  TABLEBUILDER builder;
  bool hasObjective = false, inIntegers = false;
  int lastColumn = -1, quadraticRow = -1;
  std::unordered_set<std::string> dropped; // rows of kind N behind the objective
};

// Names without blanks, all different.
std::vector<std::string> plainNames(int count, std::unordered_set<std::string>& used, auto name,
                                    char letter) {
  std::vector<std::string> names;
  for (int i = 0; i < count; ++i) {
    std::string plain = name(i);
    // Names can become equal here: after "ab", a name "a b" is written as "ab_". One that held
    // only blanks gets the letter and its number, counted from 1.
    std::erase_if(plain, [](unsigned char c) { return c <= ' '; });
    if (plain.empty()) plain = letter + std::to_string(i + 1);
    while (!used.insert(plain).second) plain += '_';
    names.push_back(std::move(plain));
  }
  return names;
}

// Lines of up to a kind, two names and a number. Each has its place, which readers of fixed files need; for
// them names must have at most 8 characters and numbers 12.
class MPSWRITER {
public:
  // The objective shares its used names with the rows, since both stand in the same field of a
  // line. Columns have a field, and so a set, of their own.
  MPSWRITER(const PROBLEM& problem, bool isFixed) : problem(problem), isFixed(isFixed) {
    std::unordered_set<std::string> usedRows, usedColumns;
    objective = plainNames(
        1, usedRows, [&](int) { return problem.names.objective; }, 'O')[0];
    rows = plainNames(
        problem.rows(), usedRows, [&](int i) { return rowName(problem, i); }, 'R');
    columns = plainNames(
        problem.columns(), usedColumns, [&](int j) { return columnName(problem, j); }, 'C');
    if (isFixed) {
      if (objective.size() > FIXEDNAME) objective = "OBJ";
      shorten(rows, 'R');
      shorten(columns, 'C');
    }
  }

  std::string write() {
    std::string title = problem.names.title;
    // A line break in the title would begin a new line of the file, so control characters become
    // blanks.
    for (char& c : title)
      if (static_cast<unsigned char>(c) < ' ') c = ' ';
    text = "NAME          " + title + (problem.sense < 0 ? "\nOBJSENSE\n    MAX" : "") + "\nROWS\n";
    line("N", objective);
    // Each row has one limit, so there is no RANGES section: a range that makeRange split stays
    // two rows.
    for (int i = 0; i < problem.rows(); ++i) line({&problem.rowType[i], 1}, rows[i]);
    writeColumns();
    text += "RHS\n";
    // The sign is turned, as readRightSide turns it back.
    if (problem.constant != 0) line("", "RHS", objective, -problem.constant);
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rhs[i] != 0) line("", "RHS", rows[i], problem.rhs[i]);
    writeBounds();
    writeSets();
    writeQuadratics();
    return text + "ENDATA\n";
  }

private:
  static constexpr size_t FIXEDNAME = 8;

  // All names of a kind are replaced when one is too long, so that they stay different.
  static void shorten(std::vector<std::string>& names, char letter) {
    // One row name of 9 characters is enough to make all rows R1, R2 and so on.
    bool fits = std::all_of(names.begin(), names.end(), [](auto& name) { return name.size() <= FIXEDNAME; });
    for (size_t i = 0; !fits && i < names.size(); ++i) names[i] = letter + std::to_string(i + 1);
  }

  // The place counts from 0 within the current line. Text that already reaches it gets one blank,
  // so long names in free files still split into words.
  void pad(size_t place) {
    size_t length = text.size() - (text.rfind('\n') + 1);
    text.append(length < place ? place - length : 1, ' ');
  }

  // Kind, names and number begin at 1, 4, 14 and 24, the places where splitFixed looks for them.
  void line(std::string_view kind, std::string_view first, std::string_view second = {},
            std::optional<double> number = {}) {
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
      std::string digits = numberText(*number);
      char shorter[40];
      // A fixed field holds 12 characters, so precision is given up step by step: a third takes 18
      // characters and ends as 0.3333333333, with 10 digits. Free files keep the digits that read
      // back exactly.
      for (int precision = 12; isFixed && digits.size() > 12; --precision)
        digits.assign(
            shorter,
            std::to_chars(shorter, std::end(shorter), *number, std::chars_format::general, precision).ptr);
      text += digits;
    }
    text += '\n';
  }

  void writeColumns() {
    text += "COLUMNS\n";
    bool inIntegers = false;
    // Writes a marker only where integer columns and others meet, so neighbours of a kind share
    // one pair.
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
      // A column without cost and entries still gets a line, with 0. Otherwise it would be unknown
      // when its bounds are read.
      if (problem.cost[j] != 0 || begin == end) line("", columns[j], objective, problem.cost[j]);
      for (int k = begin; k < end; ++k)
        line("", columns[j], rows[problem.byColumn.index[k]], problem.byColumn.value[k]);
    }
    // Closes the last run of integer columns, if one is open.
    mark(false);
  }

  void writeBounds() {
    text += "BOUNDS\n";
    // For each column its range, or null where it has none.
    std::vector<const SEMICONTINUOUS*> semi(problem.columns());
    for (const SEMICONTINUOUS& one : problem.semicontinuous) semi[one.column] = &one;
    for (int j = 0; j < problem.columns(); ++j) {
      double lower = problem.lower[j], upper = problem.upper[j];
      auto bound = [&](const char* kind, std::optional<double> value = {}) {
        line(kind, "BND", columns[j], value);
      };
      if (semi[j]) {
        // The column's own lower bound isn't written for these: LO carries the lower end of the
        // range, and read() takes it from there.
        if (semi[j]->lower != 0) bound("LO", semi[j]->lower);
        bound("SC", semi[j]->upper);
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
      line(sets.kind[set] == SET_SOS1 ? "S1" : "S2", "SET" + std::to_string(set + 1));
      // The members already stand in their order, so their places 1, 2, 3 serve as weights.
      for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
        line("", columns[sets.column[k]], {}, k - sets.begin[set] + 1);
    }
  }

  void writeQuadratics() {
    // The terms are ordered by row, so each change of row opens a section. The start value is
    // neither a row nor the objective's -1, so the first term opens one too.
    int section = -2;
    for (const QUADTERM& term : problem.quadratics) {
      if (term.row != section) {
        section = term.row;
        text += section < 0 ? "QUADOBJ\n" : "QCMATRIX   " + rows[section] + "\n";
      }
      // A row's matrix is whole and has no factor 1/2.
      const std::string &first = columns[term.first], &second = columns[term.second];
      // Undoes what readQuadratic does: in a row, 6 on x, x goes out as 3, and 4 on x, y as 2 on
      // either side of the diagonal.
      double value = section < 0 ? term.value : term.value / 2;
      line("", first, second, value);
      if (section >= 0 && term.first != term.second) line("", second, first, value);
    }
  }

  // Only a reference: the problem must outlive the writer.
  const PROBLEM& problem;
  bool isFixed;
  std::string text, objective;
  std::vector<std::string> rows, columns;
};

} // namespace

// The last argument isn't looked at, as the reader goes over to fixed places by itself, line by
// line.
int QSreadMPSFile(int handle, const char* file, int) {
  return readModel(handle, file, [](MODEL&, std::string_view text) { return MPSREADER(text).read(); });
}

int QSwriteMPSFile(int handle, const char* file, int format) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    // What the format can't hold is refused before writeFile is called, so an old file stays as it
    // was.
    if (problem.kind() == NONLINEAR) return ERR_FORMAT;
    for (char kind : problem.sets.kind)
      if (kind != SET_SOS1 && kind != SET_SOS2) return ERR_FORMAT;
    return writeFile(file, MPSWRITER(problem, format == 1).write());
  });
}
