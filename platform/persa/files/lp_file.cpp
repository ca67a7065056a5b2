// Model files in the algebraic LP format: Minimize, Subject To, Bounds, General, Binary, End.
#include "platform/persa/model/text_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>

using namespace persa;

namespace {

// Reads a model in one pass with one piece of lookahead. step() keeps the current piece in `kind`,
// `word` and `number`, and the read methods expect to start on their first piece and leave the one
// behind their last. read() takes the objective, then the constraints, then the sections up to
// "end", and all of them fill the same TABLEBUILDER. Columns come into being where their names
// first occur. Whatever doesn't fit throws a BADLINE through fail().
class LPREADER {
public:
  explicit LPREADER(std::string_view text) : text(text) { step(); }

  PROBLEM read() {
    PROBLEM& problem = builder.problem;
    if (isWord({"maximize", "maximise", "maximum", "max"}))
      problem.sense = -1;
    else if (!isWord({"minimize", "minimise", "minimum", "min"}))
      fail();
    step();
    problem.names.objective = readLabel();
    EXPRESSION objective = readExpression();
    addExpression(TABLEBUILDER::OBJECTIVE, objective);
    // addExpression() leaves the constant alone, so each caller has to place it.
    problem.constant = objective.constant;
    if (isWord({"subject", "such"})) {
      step();
      if (!isWord({"to", "that"})) fail();
    } else if (!isWord({"st", "s.t.", "st."})) {
      fail();
    }
    step();
    while (kind != END && !isSection()) readConstraint();
    // "end" is required: a text that stops before it fails, and what stands behind it isn't read.
    while (!isWord({"end"})) {
      if (kind == END || !isSection()) fail();
      readSection();
    }
    return builder.finish();
  }

private:
  enum KIND { END, NUMBER, NAME, SIGN }; // a SIGN is one of + - * ^ / [ ] : < > =
  struct EXPRESSION {
    std::vector<std::pair<int, double>> terms;
    std::vector<QUADTERM> products;
    double constant = 0;
  };

  [[noreturn]] void fail() const {
    // Searching from just before the piece finds the newline in front of its own line, which is
    // the line that `line` counts.
    size_t begin = text.rfind('\n', at ? at - 1 : 0);
    begin = begin == std::string_view::npos || at == 0 ? 0 : begin + 1;
    throw BADLINE{line, text.substr(begin, text.find('\n', begin) - begin)};
  }

  // No name begins with a slash: it stands behind products.
  static bool isNameCharacter(char c) {
    // A name ends at + - * ^ : < > and =, but not at a slash: "x*y" is three pieces, "x/y" a
    // single name. Bytes from 0x80 on let UTF-8 names through.
    return std::isalnum(static_cast<unsigned char>(c)) ||
           std::string_view("!\"#$%&(),.;?@_'`{}~|/").find(c) != std::string_view::npos ||
           static_cast<unsigned char>(c) >= 0x80;
  }

  // "x[2,3]" is one name. The "]" behind products doesn't belong to their last one.
  size_t endOfName(size_t from) const {
    // Between brackets, signs belong to the name, as in "x[i+1]", but a blank still ends it: "x[2,
    // 3]" breaks off behind the comma.
    for (int open = 0; from < text.size(); ++from) {
      const char c = text[from];
      if (c == '[')
        ++open;
      else if (c == ']' && open > 0)
        --open;
      else if (!isNameCharacter(c) && (open == 0 || static_cast<unsigned char>(c) <= ' '))
        break;
    }
    return from;
  }

  // Reads the next piece of the text.
  void step() {
    at = next;
    for (; at < text.size(); ++at) {
      // Skips a comment but stops short of its newline, so that the loop still counts the line.
      if (text[at] == '\\')
        while (at + 1 < text.size() && text[at + 1] != '\n') ++at;
      else if (text[at] == '\n')
        ++line;
      else if (static_cast<unsigned char>(text[at]) > ' ')
        break;
    }
    next = at;
    if (at == text.size()) {
      kind = END;
      return;
    }
    char c = text[at];
    const char *begin = text.data() + at, *end = text.data() + text.size();
    if (std::isdigit(static_cast<unsigned char>(c)) ||
        (c == '.' && begin + 1 < end && std::isdigit(static_cast<unsigned char>(begin[1])))) {
      kind = NUMBER;
      // Takes as much as makes a number: "3x" gives 3 and leaves x, but "3e2" is 300 and not 3
      // times e2. Signs are pieces of their own.
      auto [stop, error] = std::from_chars(begin, end, number);
      if (error == std::errc::result_out_of_range) number = INFINITE;
      next += stop - begin;
    } else if (c != '/' && isNameCharacter(c)) {
      kind = NAME;
      next = endOfName(next);
      if (next - at > MAXNAME) fail();
    } else {
      if (std::string_view("+-*^/[]:<>=").find(c) == std::string_view::npos) fail();
      kind = SIGN;
      ++next;
    }
    // A view into the text, so a copy of it stays valid after further steps.
    word = text.substr(at, next - at);
  }

  bool isSign(char c) const { return kind == SIGN && word[0] == c; }
  bool isRelation() const { return isSign('<') || isSign('>') || isSign('='); }

  // The words must be given in lower case; the text may have any case.
  bool isWord(std::initializer_list<std::string_view> words) const {
    if (kind != NAME) return false;
    for (std::string_view one : words)
      if (one.size() == word.size() && std::equal(one.begin(), one.end(), word.begin(), [](char a, char b) {
            return a == std::tolower(static_cast<unsigned char>(b));
          }))
        return true;
    return false;
  }

  // A section's word stands first in its line, or last. Names may be such words, too: then a colon, a
  // relation or an operator follows.
  bool isSection() const {
    if (!isWord({"bounds", "bound", "general", "generals", "gen", "integer", "integers", "int", "binary",
                 "binaries", "bin", "semi", "semis", "sos", "sos1", "sos2", "end"}))
      return false;
    constexpr std::string_view BLANKS = " \t\r";
    const size_t after = text.find_first_not_of(BLANKS, next), before = text.find_last_not_of(BLANKS, at - 1);
    if (after == std::string_view::npos || text[after] == '\n' || text[after] == '\\') return true;
    if (text[before] != '\n') return false;
    if (std::string_view(":<>=+-*^").find(text[after]) == std::string_view::npos) return true;
    if (isWord({"semi"})) return text[after] == '-';             // "semi-continuous"
    // A sign and then a number or infinity make "bounds" a section. In "bounds <= 4" no sign
    // follows, and in "bounds - y" no number does, so there it is a name.
    const size_t value = text.find_first_not_of(" \t+-", after); // "bounds -1 <= x"
    return isWord({"bounds", "bound"}) && value != after && value != std::string_view::npos &&
           std::string_view("0123456789.iI").find(text[value]) != std::string_view::npos;
  }

  std::string readLabel() {
    if (kind != NAME) return "";
    size_t after = text.find_first_not_of(" \t\r", next);
    if (after == std::string_view::npos || text[after] != ':') return "";
    std::string label(word);
    // One step passes the name and one the colon. Without a colon nothing has been consumed, and
    // the name is still there to be read as a column.
    step();
    step();
    return label;
  }

  int findOrAdd(std::string_view name) {
    const int column = builder.findColumn(name);
    return column < 0 ? builder.addColumn(std::string(name), false) : column;
  }
  [[nodiscard]] int readColumn() {
    const int column = findOrAdd(word);
    step();
    return column;
  }

  double readSigns() {
    double sign = 1;
    for (; isSign('+') || isSign('-'); step())
      if (word[0] == '-') sign = -sign;
    return sign;
  }

  bool beginsLine() const {
    const size_t before = at == 0 ? std::string_view::npos : text.find_last_not_of(" \t\r", at - 1);
    return before == std::string_view::npos || text[before] == '\n';
  }

  // Stops at what cannot go on a sum: a relation, a new name, the end.
  EXPRESSION readExpression() {
    EXPRESSION sum;
    // Only the first term may lack a sign, so a second one without it ends the sum.
    for (bool isFirst = true; isFirst || isSign('+') || isSign('-'); isFirst = false) {
      const bool hasSign = isSign('+') || isSign('-');
      double coefficient = readSigns();
      bool hasNumber = kind == NUMBER;
      if (hasNumber) {
        coefficient *= number;
        step();
        if (isSign('*')) step();
      }
      // Where a column is due, words that end the objective are names.
      const bool mayEnd = hasNumber ? beginsLine() : !hasSign;
      if (isSign('[')) {
        readProducts(sum, coefficient);
      } else if (kind == NAME && !(mayEnd && isEndOfObjective())) {
        sum.terms.push_back({readColumn(), coefficient});
      } else if (hasNumber) {
        sum.constant += coefficient;
      } else if (!isFirst || isRelation()) {
        // The first round may find nothing, which allows an empty objective, but not a relation
        // with nothing before it. A later sign must have a term behind it.
        fail();
      }
    }
    return sum;
  }

  bool isEndOfObjective() const {
    // Once a constraint has begun, these words are ordinary names.
    return isWord({"subject", "such", "st", "s.t.", "st."}) && !builder.problem.rows() && !inRows;
  }

  // "[ 2 x ^ 2 + 3 x * y ] / 2"
  void readProducts(EXPRESSION& sum, double factor) {
    step();
    size_t first = sum.products.size();
    while (!isSign(']')) {
      double coefficient = readSigns();
      if (kind == NUMBER) {
        coefficient *= number;
        step();
        if (isSign('*')) step();
      }
      if (kind != NAME) fail();
      int a = readColumn(), b = a;
      if (isSign('^')) {
        step();
        if (kind != NUMBER || number != 2) fail();
        step();
      } else {
        if (!isSign('*')) fail();
        step();
        if (kind != NAME) fail();
        b = readColumn();
      }
      // Squares are stored doubled, products of two columns as they are. "[ 2 x ^ 2 + 3 x * y ] /
      // 2" gives 4 and 3, then 2 and 1.5 after the division. The row 0 is a placeholder that
      // addExpression() replaces.
      sum.products.push_back({0, a, b, coefficient * factor * (a == b ? 2 : 1)});
    }
    step();
    if (!isSign('/')) return;
    step();
    if (kind != NUMBER || number == 0) fail();
    // Starts at `first`, so products from an earlier bracket in the same sum aren't divided again.
    for (size_t i = first; i < sum.products.size(); ++i) sum.products[i].value /= number;
    step();
  }

  // L, G or E
  char readRelation() {
    if (!isRelation()) fail();
    char type = word[0] == '<' ? 'L' : word[0] == '>' ? 'G' : 'E';
    step();
    // "<=" arrives as two pieces. The first gives the type, unless it was "=" and the second says
    // more.
    if (isRelation()) {
      // "<=" or "=<"
      if (type == 'E') type = word[0] == '<' ? 'L' : word[0] == '>' ? 'G' : 'E';
      step();
    }
    return type;
  }

  // A number with its sign; infinity has a name.
  double readValue() {
    double value = readSigns();
    if (isWord({"inf", "infinity"}))
      value *= INFINITE;
    else if (kind == NUMBER)
      value *= std::min(number, INFINITE);
    else
      fail();
    step();
    return value;
  }

  void addExpression(int row, const EXPRESSION& sum) {
    for (auto [column, coefficient] : sum.terms) builder.addEntry(row, column, coefficient);
    for (QUADTERM product : sum.products) {
      // In the list of products, a negative row marks the objective.
      product.row = std::max(row, -1);
      builder.problem.quadratics.push_back(product);
    }
  }

  void readConstraint() {
    inRows = true;
    // The type 'E' is provisional, as the relation is read only later.
    const int row = builder.addRow(readLabel(), 'E');
    if (row < 0) fail();
    EXPRESSION sum = readExpression();
    char type = readRelation();
    double rhs, other = 0;
    bool isRange = false;
    if (!sum.terms.empty() || !sum.products.empty()) {
      rhs = readValue();
    } else {
      // The number stands in front, and there may be another one behind.
      rhs = sum.constant;
      // With the number in front the relation turns round: "1 <= x" means x >= 1, so 'L' becomes
      // 'G'.
      type = type == 'L' ? 'G' : type == 'G' ? 'L' : 'E';
      sum = readExpression();
      isRange = isRelation();
      if (isRange) {
        char second = readRelation();
        // The two relations must point the same way. As the first has been turned round, "1 <= x
        // <= 4" gives 'G' and 'L', while equal types mean something like "1 <= x >= 0".
        if (type == 'E' || second == 'E' || second == type) fail();
        other = readValue();
      }
    }
    if ((isSign('+') || isSign('-')) && !beginsLine()) fail(); // only a number may stand there
    builder.problem.rowType[row] = type;
    // Constants move to the right: "x + 3 <= 10" is stored with 7.
    builder.problem.rhs[row] = rhs - sum.constant;
    addExpression(row, sum);
    if (!isRange) return;
    // makeRange() gets the smaller end first. "4 >= x >= 1" has 4 in rhs and 1 in other, so they
    // change places.
    if (type == 'L') std::swap(rhs, other);
    builder.makeRange(row, rhs - sum.constant, other - sum.constant);
  }

  void readSection() {
    bool isBounds = isWord({"bounds", "bound"}), isBinary = isWord({"binary", "binaries", "bin"}),
         isInteger = isWord({"general", "generals", "gen", "integer", "integers", "int"}),
         isSemi = isWord({"semi", "semis"});
    if (!isBounds && !isBinary && !isInteger && !isSemi) return readSets();
    bool hasMore = isWord({"semi"});
    step();
    if (hasMore && isSign('-')) {
      step();
      if (!isWord({"continuous"})) fail();
      step();
    }
    while (kind != END && !isSection()) {
      if (isBounds) {
        readBound();
        continue;
      }
      PROBLEM& problem = builder.problem;
      if (kind != NAME) fail();
      const int column = readColumn();
      if (isSemi) {
        for (const SEMICONTINUOUS& semi : problem.semicontinuous)
          if (semi.column == column) fail();
        // A semicontinuous column keeps its present bounds as its range, so its bounds must be
        // read before this section. With 2..10, that range is stored and the column's own lower
        // bound falls to 0, which lets it be 0 as well.
        if (problem.lower[column] <= -INFINITE || problem.lower[column] > problem.upper[column]) fail();
        problem.semicontinuous.push_back({column, problem.lower[column], problem.upper[column]});
        problem.lower[column] = std::min(problem.lower[column], 0.0);
      } else {
        problem.columnType[column] = 'I';
        if (isBinary) {
          // Replaces bounds given earlier; a bounds section that follows can still change them.
          problem.lower[column] = 0;
          problem.upper[column] = 1;
        }
      }
    }
  }

  // "s1: S2:: x:1 y:2", where the label may be missing, and the kind behind the words SOS1 and SOS2.
  void readSets() {
    const char usual = isWord({"sos1"}) ? SET_SOS1 : isWord({"sos2"}) ? SET_SOS2 : 0;
    std::vector<char>& kinds = builder.problem.sets.kind;
    step();
    for (bool isLabelled = false; kind != END && !isSection();) {
      if (kind != NAME) fail();
      const std::string_view name = word;
      const char named = isWord({"s1"}) ? SET_SOS1 : isWord({"s2"}) ? SET_SOS2 : 0;
      step();
      if (!isSign(':')) fail();
      step();
      // What follows the first colon decides: another colon makes the word a kind, a name makes it
      // a label, and otherwise it is a member with its weight. In "s1: S2:: x:1" the label opens a
      // set, the kind then fills it in, and x joins it.
      if (isSign(':')) { // a kind
        if (!named) fail();
        // Without a label in front, the kind itself opens the next set.
        if (!isLabelled) builder.openSet(named);
        kinds.back() = named;
        isLabelled = false;
        step();
      } else if (kind == NAME) { // a label
        if (isLabelled) fail();
        builder.openSet(usual);
        isLabelled = true;
      } else {
        // A member needs an open set whose kind is known, from its own mark or from the section's
        // word.
        if (kinds.empty() || !kinds.back()) fail();
        const int column = findOrAdd(name);
        builder.addMember(column, readValue());
        isLabelled = false;
      }
    }
    if (!kinds.empty() && !kinds.back()) fail();
  }

  // "x <= 4", "0 <= x <= 4", "x = 4", "x free"
  void readBound() {
    PROBLEM& problem = builder.problem;
    // Only the side that the relation names changes; 'E' sets both.
    auto set = [&](int column, char type, double value) {
      if (type != 'G') problem.upper[column] = value;
      if (type != 'L') problem.lower[column] = value;
    };
    if (kind == NAME && !isWord({"inf", "infinity"})) {
      const int column = readColumn();
      if (isWord({"free"})) {
        problem.lower[column] = -INFINITE;
        problem.upper[column] = INFINITE;
        step();
        return;
      }
      const char type = readRelation();
      return set(column, type, readValue());
    }
    double value = readValue();
    // The relation is turned round for a number in front: in "0 <= x <= 4" the 0 becomes the lower
    // bound, and the second relation then sets the upper one as it stands.
    char type = readRelation();
    if (kind != NAME) fail();
    const int column = readColumn();
    set(column, type == 'L' ? 'G' : type == 'G' ? 'L' : 'E', value);
    if (!isRelation()) return;
    type = readRelation();
    set(column, type, readValue());
  }

  // Both look into the caller's text, which must outlive the reader.
  std::string_view text, word;
  size_t at = 0, next = 0;
  int line = 1;
  KIND kind = END;
  double number = 0;
  bool inRows = false;
  TABLEBUILDER builder;
};

} // namespace

int QSreadLPFile(int handle, const char* file) {
  return readModel(handle, file, [](MODEL&, std::string_view text) { return LPREADER(text).read(); });
}
