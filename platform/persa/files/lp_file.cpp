// Model files in the algebraic LP format: Minimize, Subject To, Bounds, General, Binary, End.
#include "platform/persa/model/text_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>

using namespace persa;

namespace {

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
    problem.constant = objective.constant;
    if (isWord({"subject", "such"})) {
      step();
      if (!isWord({"to", "that"})) fail();
    } else if (!isWord({"st", "s.t.", "st."})) {
      fail();
    }
    step();
    while (kind != END && !isSection()) readConstraint();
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
    size_t begin = text.rfind('\n', at ? at - 1 : 0);
    begin = begin == std::string_view::npos || at == 0 ? 0 : begin + 1;
    throw BADLINE{line, text.substr(begin, text.find('\n', begin) - begin)};
  }

  // No name begins with a slash: it stands behind products.
  static bool isNameCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) ||
           std::string_view("!\"#$%&(),.;?@_'`{}~|/").find(c) != std::string_view::npos ||
           static_cast<unsigned char>(c) >= 0x80;
  }

  // Reads the next piece of the text.
  void step() {
    at = next;
    for (; at < text.size(); ++at) {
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
      auto [stop, error] = std::from_chars(begin, end, number);
      if (error == std::errc::result_out_of_range) number = INFINITE;
      next += stop - begin;
    } else if (c != '/' && isNameCharacter(c)) {
      kind = NAME;
      while (next < text.size() && isNameCharacter(text[next])) ++next;
      if (next - at > MAXNAME) fail();
    } else {
      if (std::string_view("+-*^/[]:<>=").find(c) == std::string_view::npos) fail();
      kind = SIGN;
      ++next;
    }
    word = text.substr(at, next - at);
  }

  bool isSign(char c) const { return kind == SIGN && word[0] == c; }
  bool isRelation() const { return isSign('<') || isSign('>') || isSign('='); }

  bool isWord(std::initializer_list<std::string_view> words) const {
    if (kind != NAME) return false;
    for (std::string_view one : words)
      if (one.size() == word.size() && std::equal(one.begin(), one.end(), word.begin(), [](char a, char b) {
            return a == std::tolower(static_cast<unsigned char>(b));
          }))
        return true;
    return false;
  }

  // Section words may be names too: then a colon or an operator follows.
  bool isSection() const {
    if (!isWord({"bounds", "bound", "general", "generals", "gen", "integer", "integers", "int", "binary",
                 "binaries", "bin", "semi", "semis", "sos", "end"}))
      return false;
    size_t after = text.find_first_not_of(" \t\r", next);
    return after == std::string_view::npos || text[after] == '\n' || text[after] == '\\' || isWord({"semi"});
  }

  std::string readLabel() {
    if (kind != NAME) return "";
    size_t after = text.find_first_not_of(" \t\r", next);
    if (after == std::string_view::npos || text[after] != ':') return "";
    std::string label(word);
    step();
    step();
    return label;
  }

  int readColumn() {
    int column = builder.findColumn(word);
    if (column < 0) column = builder.addColumn(std::string(word), false);
    step();
    return column;
  }

  double readSigns() {
    double sign = 1;
    for (; isSign('+') || isSign('-'); step())
      if (word[0] == '-') sign = -sign;
    return sign;
  }

  // Stops at what cannot go on a sum: a relation, a new name, the end.
  EXPRESSION readExpression() {
    EXPRESSION sum;
    for (bool isFirst = true; isFirst || isSign('+') || isSign('-'); isFirst = false) {
      double coefficient = readSigns();
      bool hasNumber = kind == NUMBER;
      if (hasNumber) {
        coefficient *= number;
        step();
        if (isSign('*')) step();
      }
      if (isSign('[')) {
        readProducts(sum, coefficient);
      } else if (kind == NAME && !isEndOfObjective()) {
        sum.terms.push_back({readColumn(), coefficient});
      } else if (hasNumber) {
        sum.constant += coefficient;
      } else if (!isFirst || isRelation()) {
        fail();
      }
    }
    return sum;
  }

  bool isEndOfObjective() const {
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
      sum.products.push_back({0, a, b, coefficient * factor * (a == b ? 2 : 1)});
    }
    step();
    if (!isSign('/')) return;
    step();
    if (kind != NUMBER || number == 0) fail();
    for (size_t i = first; i < sum.products.size(); ++i) sum.products[i].value /= number;
    step();
  }

  // L, G or E
  char readRelation() {
    if (!isRelation()) fail();
    char type = word[0] == '<' ? 'L' : word[0] == '>' ? 'G' : 'E';
    step();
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
      product.row = std::max(row, -1);
      builder.problem.quadratics.push_back(product);
    }
  }

  void readConstraint() {
    inRows = true;
    std::string name = readLabel();
    if (name.empty()) name = "R" + std::to_string(builder.problem.rows() + 1);
    EXPRESSION sum = readExpression();
    char type = readRelation();
    double rhs, other = 0;
    bool isRange = false;
    if (!sum.terms.empty() || !sum.products.empty()) {
      rhs = readValue();
    } else {
      // The number stands in front, and there may be another one behind.
      rhs = sum.constant;
      type = type == 'L' ? 'G' : type == 'G' ? 'L' : 'E';
      sum = readExpression();
      isRange = isRelation();
      if (isRange) {
        char second = readRelation();
        if (type == 'E' || second == 'E' || second == type) fail();
        other = readValue();
      }
    }
    int row = builder.addRow(name, type);
    if (row < 0) fail();
    builder.problem.rhs[row] = rhs - sum.constant;
    addExpression(row, sum);
    if (isRange)
      builder.makeRange(row, std::min(rhs, other) - sum.constant, std::max(rhs, other) - sum.constant);
  }

  void readSection() {
    bool isBounds = isWord({"bounds", "bound"}), isBinary = isWord({"binary", "binaries", "bin"}),
         isInteger = isWord({"general", "generals", "gen", "integer", "integers", "int"}),
         isSemi = isWord({"semi", "semis"});
    if (!isBounds && !isBinary && !isInteger && !isSemi) fail(); // sets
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
      int column = kind == NAME ? builder.findColumn(word) : -1;
      if (column < 0) fail();
      step();
      if (isSemi) {
        for (const SEMICONTINUOUS& semi : problem.semicontinuous)
          if (semi.column == column) fail();
        if (problem.lower[column] <= -INFINITE || problem.lower[column] > problem.upper[column]) fail();
        problem.semicontinuous.push_back({column, problem.lower[column], problem.upper[column]});
        problem.lower[column] = std::min(problem.lower[column], 0.0);
      } else {
        problem.columnType[column] = 'I';
        if (isBinary) {
          problem.lower[column] = 0;
          problem.upper[column] = 1;
        }
      }
    }
  }

  // "x <= 4", "0 <= x <= 4", "x = 4", "x free"
  void readBound() {
    PROBLEM& problem = builder.problem;
    auto set = [&](int column, char type, double value) {
      if (type != 'G') problem.upper[column] = value;
      if (type != 'L') problem.lower[column] = value;
    };
    auto known = [&] {
      int column = kind == NAME ? builder.findColumn(word) : -1;
      if (column < 0) fail();
      step();
      return column;
    };
    if (kind == NAME && !isWord({"inf", "infinity"})) {
      int column = known();
      if (isWord({"free"})) {
        problem.lower[column] = -INFINITE;
        problem.upper[column] = INFINITE;
        step();
        return;
      }
      char type = readRelation();
      double value = readValue();
      if (type == 'L' && value < 0 && problem.lower[column] == 0) problem.lower[column] = -INFINITE;
      return set(column, type, value);
    }
    double value = readValue();
    char type = readRelation();
    int column = known();
    set(column, type == 'L' ? 'G' : type == 'G' ? 'L' : 'E', value);
    if (!isRelation()) return;
    type = readRelation();
    set(column, type, readValue());
  }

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
