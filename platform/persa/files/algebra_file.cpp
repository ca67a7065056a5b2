// Linear models as plain algebra: an objective, constraints, and declarations behind END.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"

#include <cmath>
#include <unordered_set>

using namespace persa;

namespace {

// Writes a linear model as one text, built up in memory. The constructor first settles the names
// of columns and rows, since objective, constraints and declarations must all use the same ones.
// write() then appends these parts in that order, and bounds and integer types follow behind END.
// It appends to the shared text and claims a further name for a constant, so a writer serves for
// one call.
class ALGEBRAWRITER {
public:
  explicit ALGEBRAWRITER(const PROBLEM& problem) : problem(problem) {
    // Rows and columns share one space of names, with the language's own words in it.
    used = {"MAX", "MIN",   "MAXIMIZE", "MINIMIZE", "ST",   "SUBJECT", "SUBJECTTO",
            "END", "TITLE", "INT",      "GIN",      "FREE", "SUB",     "SLB"};
    // Columns come first, so where a row and a column would have the same name, the row gets the
    // underscore.
    for (int j = 0; j < problem.columns(); ++j) columns.push_back(plain(columnName(problem, j)));
    for (int i = 0; i < problem.rows(); ++i) rows.push_back(plain(rowName(problem, i)));
  }

  std::string write() {
    if (!problem.names.title.empty()) text = "TITLE " + problem.names.title + "\n";
    text += problem.sense < 0 ? "MAX" : "MIN";
    std::vector<bool> named(problem.columns()); // only such columns can be declared
    // Rows of type 'N' are not written, so a column that occurs only in them still counts as
    // unnamed and enters the objective with a 0.
    for (int i = 0; i < problem.rows(); ++i)
      for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1] && problem.rowType[i] != 'N'; ++k)
        named[problem.byRow.index[k]] = true;
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.cost[j] != 0 || !named[j]) addTerm(problem.cost[j], columns[j]);
    // The language has no constants in sums: a column that is always 1 carries it.
    std::string constant = problem.constant != 0 ? plain("CONSTANT") : "";
    // A constant of 5 becomes "+ 5 CONSTANT", and the bounds behind END hold that column at 1.
    if (problem.constant != 0) addTerm(problem.constant, constant);
    text += "\nSUBJECT TO\n";
    for (int i = 0; i < problem.rows(); ++i) {
      if (problem.rowType[i] == 'N') continue;
      text += rows[i] + ")";
      int begin = problem.byRow.begin[i], end = problem.byRow.begin[i + 1];
      for (int k = begin; k < end; ++k) addTerm(problem.byRow.value[k], columns[problem.byRow.index[k]]);
      // A constraint needs a term on its left, so an empty row borrows the first column with a 0.
      if (begin == end && !columns.empty()) text += " 0 " + columns[0];
      text += problem.rowType[i] == 'L' ? " <= " : problem.rowType[i] == 'G' ? " >= " : " = ";
      appendNumber(text, problem.rhs[i]);
      text += '\n';
    }
    text += "END\n";
    if (problem.constant != 0) declareBounds(constant, 1, 1);
    for (int j = 0; j < problem.columns(); ++j) {
      bool isBinary = problem.columnType[j] == 'B';
      if (problem.isInteger(j)) text += (isBinary ? "INT " : "GIN ") + columns[j] + "\n";
      // INT already implies an upper bound of 1, so none is written for it; a binary column held
      // at 0 still gets its SUB.
      declareBounds(columns[j], problem.lower[j],
                    isBinary && problem.upper[j] == 1 ? INFINITE : problem.upper[j]);
    }
    return text;
  }

private:
  // "x[2,3]" becomes "X_2_3" and "2a" becomes "_2A". If "a b" and "a_b" both occur, the second
  // becomes "A_B_", as underscores are added until the name is unused.
  std::string plain(std::string name) {
    std::string result;
    for (unsigned char c : name) {
      if (std::isalnum(c))
        result += char(std::toupper(c));
      else if (!result.empty() && result.back() != '_')
        result += '_';
    }
    if (result.ends_with('_')) result.pop_back();
    if (result.empty() || std::isdigit(static_cast<unsigned char>(result[0]))) result.insert(0, "_");
    while (!used.insert(result).second) result += "_";
    return result;
  }

  void addTerm(double coefficient, const std::string& name) {
    text += coefficient < 0 ? " - " : " + ";
    if (std::abs(coefficient) != 1) text += numberText(std::abs(coefficient)) + " ";
    text += name;
  }

  void declareBounds(const std::string& name, double lower, double upper) {
    // A lower bound of 0 is the language's default and needs no line.
    if (lower <= -INFINITE)
      text += "FREE " + name + "\n";
    else if (lower != 0)
      text += "SLB " + name + " " + numberText(lower) + "\n";
    if (upper < INFINITE) text += "SUB " + name + " " + numberText(upper) + "\n";
  }

  const PROBLEM& problem;
  std::unordered_set<std::string> used;
  std::vector<std::string> rows, columns;
  std::string text;
};

} // namespace

int QSwritePERSAFile(int handle, const char* file) {
  return reading(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    // The language has no way to say any of these, so such a model is refused rather than written
    // in part.
    if (problem.kind() != LINEAR || problem.parameters || problem.sets.count() ||
        !problem.semicontinuous.empty())
      return ERR_FORMAT;
    return writeFile(file, ALGEBRAWRITER(problem).write());
  });
}
