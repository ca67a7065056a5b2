/*
 * Writes single rows of the generated model as statements. WRITEROWSTEXT picks the source: the
 * library's coefficients for a linear row, the instruction lists in state.scalar for a nonlinear
 * one and for every row of a stochastic model. The functions behind it build one long text with
 * blanks between the words, and WRITELABELLEDTEXT breaks it at those blanks to fit the output
 * line. An error number is returned before any of the row is written.
 */
#include "engine/interchange/row_text.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/interchange/expression_text.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"

namespace {

// The terms of a linear row: " - 2 * X + Y".
void addTerm(std::string& text, double coefficient, const std::string& name) {
  // Leaving the text untouched lets the next term still count as the first, which takes no plus
  // sign.
  if (coefficient == 0) return;
  if (coefficient < 0)
    text += " -";
  else if (!text.empty())
    text += " +";
  double magnitude = std::fabs(coefficient);
  // A factor of 1 is left out: 2 and -1 for X and Y give " 2 * X - Y".
  if (magnitude != 1) text += ' ' + FMTDBL16G(magnitude) + " *";
  text += ' ' + name;
}

// Unlike a term, a constant of 0 is written. `first` drops the plus sign, but a minus sign stays:
// -3 gives " - 3".
void addConstant(std::string& text, double value, bool first) {
  if (value < 0)
    text += " -";
  else if (!first)
    text += " +";
  text += ' ' + FMTDBL16G(std::fabs(value));
}

int linearObjective(ENGINESTATE& state, const GENERATEDNAMES& names, std::string& text) {
  std::vector<double> cost(state.gen.NVARS);
  int sense;
  double constant;
  int code = QSgetLPData(state.gen.QSMODEL, &sense, &constant, cost.data(), nullptr, nullptr, nullptr,
                         nullptr, nullptr, nullptr, nullptr, nullptr);
  if (LIBFAILED(state, "QSgetLPData", code)) return 191;
  std::string terms;
  for (int j = 0; j < state.gen.NVARS; j++)
    if (cost[j] != 0) addTerm(terms, cost[j], names.column(j));
  // An objective without terms still needs an expression, so its constant is written even when it
  // is 0, as in " MIN= 0".
  if (terms.empty() || constant != 0) addConstant(terms, constant, terms.empty());
  text = (sense < 0 ? " MAX=" : " MIN=") + terms;
  return 0;
}

int linearConstraint(ENGINESTATE& state, const GENERATEDNAMES& names, int constraint, int property,
                     std::string& text) {
  int model = state.gen.QSMODEL, count = 0;
  char type;
  double rhs;
  // Asked twice: the first call tells the number of coefficients, by which the vectors are sized,
  // and the second fills them.
  int code = QSgetLPConstraintDatai(model, constraint, &type, &rhs, &count, nullptr, nullptr);
  std::vector<int> column(count);
  std::vector<double> coefficient(count);
  if (code == 0)
    code = QSgetLPConstraintDatai(model, constraint, nullptr, nullptr, nullptr, column.data(),
                                  coefficient.data());
  if (LIBFAILED(state, "QSgetLPConstraintDataI", code)) return 191;
  for (int k = 0; k < count; k++)
    if (coefficient[k] != 0) addTerm(text, coefficient[k], names.column(column[k]));
  // A relation needs a left side even when no coefficient is left.
  if (text.empty()) text = " 0";
  // The C in the relation marks convexity where it fits the direction: a <= row with property 3
  // becomes <C=, but with property 4 it stays <=.
  bool convex = property == 3 || property == 5, concave = property == 4 || property == 6;
  text += type == 'L'   ? (convex ? " <C=" : " <=")
          : type == 'G' ? (concave ? " >C=" : " >=")
          : convex      ? " =C="
                        : " =";
  addConstant(text, rhs, true);
  return 0;
}

int nonlinearRow(ENGINESTATE& state, const GENERATEDNAMES& names, int constraint, int property,
                 std::string& text) {
  const SCALARSTATE& store = state.scalar;
  bool objective = constraint < 0;
  // The objective has fields of its own; the row arrays are indexed by constraint, and -1 must not
  // reach them.
  int start = objective ? store.OBJINSSTART : store.ROWINSSTART[constraint];
  int length = objective ? store.OBJINSLEN : store.ROWINSLEN[constraint];
  char type = objective ? 'N' : store.ROWTYPECHAR[constraint];
  TEXTRELATION relation = objective     ? TEXT_OBJECTIVE
                          : type == 'L' ? TEXT_LE
                          : type == 'G' ? TEXT_GE
                                        : TEXT_EQ;
  SCALARLIST list{store.SCALARINS.data() + start, length, store.SCALARCONST.data()};
  auto name = [&](int column) { return names.column(column); };
  int opcode;
  if (!INSTRTOTEXT(list, relation, property, name, text, opcode)) {
    // The opcode that could not be put into text goes along with message 327.
    state.errors.ERRARG[1] = opcode;
    return 327;
  }
  if (objective) text.insert(0, store.OBJSENSE < 0 ? " MAX=" : " MIN=");
  return 0;
}

} // namespace

int WRITEROWSTEXT(WORKSPACE& work, ENGINESTATE& state, const GENERATEDNAMES& names, int row) {
  if (row < 1 || row > state.gen.NROWS || (row == 1 && state.rows.OBJROW == 0)) return 0;
  // Row 1 is the objective and becomes -1. The other rows skip the NDUMMY constraints at the
  // front: row 4 is constraint 2 without dummies and 3 with one.
  int constraint = row == 1 ? -1 : row - 2 + state.gen.NDUMMY, property = 0;
  if (constraint >= 0) QSgetConstraintProperty(state.gen.QSMODEL, constraint, &property);
  bool nonlinear = state.stoch.SPMODE >= 0 || ints(work, state, state.gen.RBROWNL)[row] != 0;
  std::string text;
  int error = nonlinear        ? nonlinearRow(state, names, constraint, property, text)
              : constraint < 0 ? linearObjective(state, names, text)
                               : linearConstraint(state, names, constraint, property, text);
  if (error != 0) return error;
  // The semicolon is joined to the last word without a blank, so a line break can't part them.
  WRITELABELLEDTEXT(state, names.constraint(constraint), text + ';');
  return 0;
}

void WRITELABELLEDTEXT(ENGINESTATE& state, std::string_view label, std::string_view text) {
  size_t width = state.options.LINLEN - 2;
  std::string line = " ";
  if (!label.empty()) line += '[' + std::string(label.substr(0, width - 2)) + ']';
  // With a label, 0 makes the line count as begun, so the first word gets a blank before it or
  // moves to the next line. Without one, the first word follows the indent directly.
  size_t start = label.empty() ? line.size() : 0; // length of a line that has no words yet
  for (size_t next = text.find_first_not_of(' '); next != std::string_view::npos;) {
    size_t end = std::min(text.find(' ', next), text.size());
    std::string_view word = text.substr(next, end - next);
    next = text.find_first_not_of(' ', end);
    // With LINLEN 12 the width is 10: behind " [R1]" a word of 5 characters would make 11 and
    // starts a new line. A word longer than the width is not cut but stands on a line of its own.
    if (line.size() != start && line.size() + 1 + word.size() > width) {
      WRITELINE(state, state.io.DIVERTFILE, line);
      line = "  ";
      start = line.size();
    }
    if (line.size() != start) line += ' ';
    line += word;
  }
  // Writes the last line, which is the label alone if the text has no words.
  WRITELINE(state, state.io.DIVERTFILE, line);
}
