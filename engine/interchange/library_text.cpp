/*
 * Turns the model in state.gen.QSMODEL into model text, line by line in lines. open must come
 * first: it learns which rows are nonlinear and fetches the instruction lists for them. row then
 * writes one row, from the matrix if it is linear and through INSTRTOTEXT if not, and declarations
 * adds what the rows do not tell about sets, types and bounds. Arrays by row keep the objective at
 * element 0 and constraint i at i + 1. MODELTOTEXT runs these steps for a whole model, reports
 * failures and turns them into its own codes.
 */
#include "engine/interchange/library_text.h"

#include <algorithm>
#include <cmath>
#include <new>

#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/expression_text.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/title.h"
#include "engine/session/trace.h"

namespace {
constexpr int DONE = 0;

// The terms of a linear row: " - 2 * X + Y".
void addTerm(std::string& text, double coefficient, const std::string& name) {
  // A zero coefficient adds nothing, so a row of zeros leaves the text empty and the callers must
  // put a 0 there. Coefficients 3, 0 and -1 of X, Y and Z give " 3 * X - Z".
  if (coefficient == 0) return;
  if (coefficient < 0)
    text += " -";
  else if (!text.empty())
    text += " +";
  const double magnitude = std::fabs(coefficient);
  if (magnitude != 1) (text += ' ').append(FMTDBL16G(magnitude)) += " *";
  (text += ' ') += name;
}

// Unlike addTerm it writes a value of 0 too. With first set there is no plus sign, but a minus
// sign still appears.
void addConstant(std::string& text, double value, bool first) {
  if (value < 0)
    text += " -";
  else if (!first)
    text += " +";
  text += ' ' + FMTDBL16G(std::fabs(value));
}

// A variable may be called MAX or MIN, and stand alone in front of its "=".
bool beginsLikeObjective(std::string_view text) {
  // Both searches can answer npos, for a blank text or a bare MAX; the minimum turns that into the
  // end of the text, which remove_prefix and substr accept.
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  const bool named = text.starts_with("MAX") || text.starts_with("MIN");
  return named && text.substr(std::min(text.find_first_not_of(' ', 3), text.size())).starts_with('=');
}

// The closing parenthesis and semicolon belong to the result; the caller supplies the opening, as
// in "@BND( " before "0, X, 10);".
std::string bounds(double lower, const std::string& name, double upper) {
  return FMTDBL16G(lower) + ", " + name + ", " + FMTDBL16G(upper) + ");";
}
} // namespace

FAILURE LIBRARYTEXT::open() {
  const int model = state_.gen.QSMODEL;
  LIBDIMENSIONS size;
  if (LIBFAILED(state_, "QSgetDimensions", QSGETDIMENSIONS_F(model, size))) return MSG_LIBRARY;
  nonlinear_.assign(size.rows + 1, 0);
  // One element more than there are columns. hasObjective and typesAndBounds take the size of
  // their arrays from here.
  type_.resize(size.columns + 1);
  if (LIBFAILED(state_, "QSgetVarType", QSgetVarType(model, type_.data()))) return MSG_LIBRARY;
  if (size.quadratic > 0) {
    std::vector<int> row(size.quadratic);
    if (LIBFAILED(state_, "QSgetQCData", QSgetQCData(model, row.data(), nullptr, nullptr, nullptr)))
      return MSG_LIBRARY;
    // The objective is -1 among the library's row numbers, so it lands at element 0.
    for (int constraint : row) nonlinear_[constraint + 1] = 1;
  } else if (size.nonlinearrows + size.nonlinearobjective > 0) {
    // The library fills one count for each constraint, from element 1 on; element 0 has to be set
    // separately.
    if (LIBFAILED(state_, "QSgetNLPData",
                  QSgetNLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                               nonlinear_.data() + 1)))
      return MSG_LIBRARY;
    nonlinear_[0] = size.nonlinearobjective > 0;
  } else {
    // A linear model needs no instruction lists, so they are not fetched.
    return DONE;
  }
  // The library is asked for the lengths first, since the arrays must have their full size before
  // QSgetInstruct fills them.
  int words, numbers;
  if (LIBFAILED(state_, "QSgetInfo", QSgetInfo(model, persa::ITEM_WORDS, &words)) ||
      LIBFAILED(state_, "QSgetInfo", QSgetInfo(model, persa::ITEM_NUMBERS, &numbers)))
    return MSG_LIBRARY;
  words_.resize(words);
  numbers_.resize(numbers);
  begin_.resize(size.rows + 1);
  length_.resize(size.rows + 1);
  if (LIBFAILED(state_, "QSgetInstruct",
                QSgetInstruct(model, nullptr, nullptr, nullptr, words, numbers, nullptr, words_.data(),
                              numbers_.data(), begin_.data(), length_.data(), nullptr, nullptr)))
    return MSG_LIBRARY;
  constexpr int LISTS = 3; // trace level
  if (state_.io.TRACELEVEL < LISTS) return DONE;
  TRACE(state_, LISTS, " CONSTANT LIST: ");
  for (int k = 0; k < numbers; ++k) TRACE(state_, LISTS, k, numbers_[k]);
  TRACE(state_, LISTS, " BEGIN I-LIST: ");
  for (int k = 0; k < words; ++k) TRACE(state_, LISTS, k, words_[k]);
  return DONE;
}

// Needs open before it, for the size of type_ and for nonlinear_[0]. A constant alone makes an
// objective too.
bool LIBRARYTEXT::hasObjective() {
  std::vector<double> cost(type_.size());
  double constant = 0;
  LIBSURE("QSgetLPData", QSgetLPData(state_.gen.QSMODEL, nullptr, &constant, cost.data(), nullptr, nullptr,
                                     nullptr, nullptr, nullptr, nullptr, nullptr, nullptr));
  return nonlinear_[0] || constant != 0 ||
         std::any_of(cost.begin(), cost.end(), [](double c) { return c != 0; });
}

// Replaces the library's lists by copies of the engine's. nonlinear_ stays as open left it, so
// isLinear still answers from the library's model while row takes every row from the lists.
void LIBRARYTEXT::useLists(const SCALARSTATE& store) {
  lists_ = true;
  words_.assign(store.SCALARINS.begin(), store.SCALARINS.end());
  numbers_.assign(store.SCALARCONST.begin(), store.SCALARCONST.end());
  // The objective goes in front of the rows, which gives the same numbering by constraint + 1 as
  // in open.
  begin_ = {store.OBJINSSTART};
  length_ = {store.OBJINSLEN};
  begin_.insert(begin_.end(), store.ROWINSSTART.begin(), store.ROWINSSTART.end());
  length_.insert(length_.end(), store.ROWINSLEN.begin(), store.ROWINSLEN.end());
}

FAILURE LIBRARYTEXT::row(int constraint) {
  std::string text;
  const int error = lists_ || !isLinear(constraint) ? listedRow(constraint, text)
                    : constraint == OBJECTIVE       ? linearObjective(text)
                                                    : linearRow(constraint, text);
  // Without the sign a row such as " MAX = 5" would be read as an objective; it becomes " + MAX =
  // 5".
  if (error == DONE && constraint != OBJECTIVE && beginsLikeObjective(text)) text.insert(0, " +");
  if (error == DONE) write(names_.constraint(constraint), text + ';');
  return error;
}

FAILURE LIBRARYTEXT::linearObjective(std::string& text) {
  coefficient_.resize(names_.columns.size() + 1); // there may be a placeholder
  int sense;
  double constant;
  const int code = QSgetLPData(state_.gen.QSMODEL, &sense, &constant, coefficient_.data(), nullptr, nullptr,
                               nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
  if (LIBFAILED(state_, "QSgetLPData", code)) return MSG_LIBRARY;
  // The terms are built apart from the heading, because addTerm puts a plus sign before a first
  // positive term unless the text is empty.
  std::string terms;
  for (std::size_t j = 0; j < names_.columns.size(); ++j) addTerm(terms, coefficient_[j], names_.columns[j]);
  // An objective without terms still needs a value: " MIN= 0", or " MIN= 4" with a constant of 4.
  // A constant of 0 after other terms is left out.
  if (terms.empty() || constant != 0) addConstant(terms, constant, terms.empty());
  text = (sense < 0 ? " MAX=" : " MIN=") + terms;
  return DONE;
}

FAILURE LIBRARYTEXT::linearRow(int constraint, std::string& text) {
  const int model = state_.gen.QSMODEL;
  int count = 0, property = 0;
  char type;
  double rhs;
  // The first call tells only type, right side and length; the second fills the arrays once they
  // have that length.
  int code = QSgetLPConstraintDatai(model, constraint, &type, &rhs, &count, nullptr, nullptr);
  column_.resize(count);
  coefficient_.resize(count);
  if (code == 0)
    code = QSgetLPConstraintDatai(model, constraint, nullptr, nullptr, nullptr, column_.data(),
                                  coefficient_.data());
  if (LIBFAILED(state_, "QSgetLPConstraintDataI", code)) return MSG_LIBRARY;
  for (int k = 0; k < count; ++k) addTerm(text, coefficient_[k], names_.column(column_[k]));
  // Nothing on the left still needs an operand, as in " 0 <= 5".
  if (text.empty()) text = " 0";
  LIBSURE("QSgetConstraintProperty", QSgetConstraintProperty(model, constraint, &property));
  text += RELATIONTEXT(type == 'L' ? TEXT_LE : type == 'G' ? TEXT_GE : TEXT_EQ, property);
  addConstant(text, rhs, true);
  return DONE;
}

FAILURE LIBRARYTEXT::listedRow(int constraint, std::string& text) {
  const int model = state_.gen.QSMODEL;
  int property = 0, sense = 1, opcode;
  // The call for the objective does not set the type, so N remains and selects TEXT_OBJECTIVE
  // below.
  char type = 'N';
  int code = constraint == OBJECTIVE ? QSgetLPData(model, &sense, nullptr, nullptr, nullptr, nullptr, nullptr,
                                                   nullptr, nullptr, nullptr, nullptr, nullptr)
                                     : QSgetConstraintDatai(model, constraint, &type, nullptr, nullptr);
  if (LIBFAILED(state_, "QSgetConstraintDatai", code)) return MSG_LIBRARY;
  if (constraint != OBJECTIVE)
    LIBSURE("QSgetConstraintProperty", QSgetConstraintProperty(model, constraint, &property));
  const TEXTRELATION relation = type == 'N'   ? TEXT_OBJECTIVE
                                : type == 'L' ? TEXT_LE
                                : type == 'G' ? TEXT_GE
                                              : TEXT_EQ;
  const int list = constraint + 1;
  // The constants are one list shared by all rows, so only the words start at the row's own place.
  const SCALARLIST words{words_.data() + begin_[list], length_[list], numbers_.data()};
  auto name = [&](bool random, int number) { return random ? names_.random(number) : names_.column(number); };
  if (!INSTRTOTEXT(words, relation, property, name, text, opcode)) {
    // The message names the opcode that has no written form.
    state_.errors.ERRARG[1] = opcode;
    return MSG_MPIINSTRUCTION;
  }
  if (constraint == OBJECTIVE) text.insert(0, sense < 0 ? " MAX=" : " MIN=");
  return DONE;
}

// The steps run in this order and the first failure ends them; statements written before it stay
// in lines.
FAILURE LIBRARYTEXT::declarations(const std::vector<std::string>& setnames) {
  int error = semicontinuous();
  if (error == DONE) error = sets(setnames);
  if (error == DONE) error = typesAndBounds();
  return error;
}

FAILURE LIBRARYTEXT::semicontinuous() {
  const int model = state_.gen.QSMODEL;
  int count = 0;
  int code = QSgetSemiContData(model, &count, nullptr, nullptr, nullptr);
  std::vector<int> column(count);
  std::vector<double> lower(count), upper(count);
  // The second call is made only if there is something to fetch. Both codes end up in the same
  // test.
  if (code == 0 && count > 0)
    code = QSgetSemiContData(model, nullptr, column.data(), lower.data(), upper.data());
  if (LIBFAILED(state_, "QSgetSemiContData", code)) return MSG_LIBRARY;
  for (int k = 0; k < count; ++k) declare("@SEMIC( " + bounds(lower[k], names_.column(column[k]), upper[k]));
  flush();
  return DONE;
}

FAILURE LIBRARYTEXT::sets(const std::vector<std::string>& names) {
  const int model = state_.gen.QSMODEL;
  int sets = 0, members = 0;
  int code = QSgetSETSData(model, &sets, &members, nullptr, nullptr, nullptr, nullptr, nullptr);
  std::vector<char> type(sets);
  std::vector<int> cardinality(sets), length(sets), begin(sets + 1), column(members);
  if (code == 0 && sets > 0)
    code = QSgetSETSData(model, nullptr, nullptr, type.data(), cardinality.data(), length.data(),
                         begin.data(), column.data());
  if (LIBFAILED(state_, "QSgetSetsData", code)) return MSG_LIBRARY;
  for (int s = 0; s < sets; ++s) {
    const bool limited = type[s] == persa::SET_CARDINALITY;
    // Sets beyond the names given are numbered from 1: the third becomes SET3. writeModel gives no
    // names at all.
    const std::string name = s < int(names.size()) ? names[s] : "SET" + std::to_string(s + 1);
    const std::string opening =
        (limited ? std::string("@CARD( '") : "@SOS" + std::to_string(type[s]) + "( '") + name + "', ";
    for (int k = begin[s]; k < begin[s] + length[s]; ++k) declare(opening + names_.column(column[k]) + ");");
    // The last @CARD statement of a set carries the limit instead of a member: @CARD( 'S', X);
    // @CARD( 'S', Y); @CARD( 'S', 1);
    if (limited) declare(opening + std::to_string(cardinality[s]) + ");");
  }
  flush();
  return DONE;
}

FAILURE LIBRARYTEXT::typesAndBounds() {
  const int columns = int(names_.columns.size());
  std::vector<double> lower(type_.size()), upper(type_.size());
  if (LIBFAILED(state_, "QSgetLPData",
                QSgetLPData(state_.gen.QSMODEL, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                            nullptr, nullptr, lower.data(), upper.data())))
    return MSG_LIBRARY;
  const bool nonnegative = state_.options.NONNEG != 0;
  for (int j = 0; j < columns; ++j) {
    // plain and free are the two ranges a variable can have without a statement, depending on
    // NONNEG. With NONNEG set, 0 to infinity is left out and a free variable gets @FREE; otherwise
    // free is left out and 0 to infinity needs @BND.
    const bool plain = lower[j] == 0 && upper[j] >= LIBINF, free = lower[j] <= -LIBINF && upper[j] >= LIBINF;
    const bool declared = nonnegative ? plain : free;
    const std::string& name = names_.column(j);
    // @BIN stands for the range as well, so the bounds of such a column are not written.
    if (type_[j] == 'B') {
      declare("@BIN( " + name + ");");
      continue;
    }
    // An integer column goes on to its bounds: 0 to 10 gives @GIN( X); @BND( 0, X, 10);
    if (type_[j] == 'I') declare("@GIN( " + name + ");");
    if (declared) continue;
    declare(free ? "@FREE( " + name + ");" : "@BND( " + bounds(lower[j], name, upper[j]));
  }
  flush();
  return DONE;
}

void LIBRARYTEXT::declare(std::string_view statement) {
  // Several statements share a line while they fit. The margin of 4 keeps them within the width
  // that write uses: with LINLEN 80, 40 pending characters and a statement of 36 make a line of
  // 77, below its 78.
  if (!pending_.empty() && int(pending_.size() + statement.size()) + 4 > state_.options.LINLEN) flush();
  (pending_ += ' ') += statement;
}

void LIBRARYTEXT::flush() {
  // Each group of declarations ends with a flush, or its last statements would be held back and
  // come out after later text.
  if (!pending_.empty()) write("", pending_);
  pending_.clear();
}

// Lines no longer than the option LINLEN, broken between words.
void LIBRARYTEXT::write(std::string_view label, std::string_view text) {
  const std::size_t width = state_.options.LINLEN - 2;
  std::string line = " ";
  if (!label.empty()) ((line += '[') += label) += ']';
  // A label counts as content, so a blank follows it and a long first word may move to the next
  // line. Without a label the indentation is the whole line so far.
  std::size_t start = label.empty() ? line.size() : 0; // length of a line that has no words yet
  for (std::size_t next = text.find_first_not_of(' '); next != std::string_view::npos;) {
    const std::size_t end = std::min(text.find(' ', next), text.size());
    const std::string_view word = text.substr(next, end - next);
    next = text.find_first_not_of(' ', end);
    // A word longer than the width gets a line of its own and is not cut. Later lines are indented
    // by two blanks.
    if (line.size() != start && line.size() + 1 + word.size() > width) {
      lines.add(line);
      line = "  ";
      start = line.size();
    }
    if (line.size() != start) line += ' ';
    line += word;
  }
  lines.add(line);
}

namespace {
// 0 or the number of a message.
[[nodiscard]] int writeModel(ENGINESTATE& state, std::string_view title, TEXTLINES& lines,
                             MODELNAMES& names) {
  const int model = state.gen.QSMODEL;
  LIBDIMENSIONS size;
  // title may come to point into this array, so it is used only within this function.
  char held[256] = "";
  if (QSGETDIMENSIONS_F(model, size) != 0 ||
      QSgetNameData(model, held, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr) != 0)
    return MSG_NOLIBRARYDATA;
  constexpr int LINENUMBER = 12; // LOOK may put one and blanks in front of a line
  KEPT narrower(state.options.LINLEN, state.options.LINLEN - LINENUMBER);
  // names is the caller's, because MODELTOTEXT still needs its counts of changed names afterwards.
  names = LIBRARYNAMES(state, size.columns, size.rows);
  if (title.empty()) title = held;
  QSBPOST(state, size.rows, " Generating TALMO equivalent ...");
  LIBRARYTEXT text(state, names);
  text.lines.add(" MODEL:");
  if (!title.empty()) text.lines.add(" " + TITLESTATEMENT(std::string(title), state.io.LINEWIDTH));
  int error = text.open();
  // hasObjective is asked only after open has succeeded. Without an objective the loop starts at
  // constraint 0.
  for (int i = error == DONE && text.hasObjective() ? OBJECTIVE : 0; i < size.rows && error == DONE; ++i) {
    error = text.row(i);
    // Progress is shown at rows 0, 256, 512 and so on; the objective is -1, whose remainder is -1,
    // so it is passed over.
    if (i % 256 == 0) {
      QSBUPDT(i);
      WINDOZ(state.host.GUICONTEXT);
    }
  }
  if (error == DONE) error = text.declarations({});
  // END and the move happen after an error too, so the caller gets the lines made so far.
  text.lines.add(" END");
  lines = std::move(text.lines);
  QSBREMV();
  return error;
}
} // namespace

int MODELTOTEXT(ENGINESTATE& state, TEXTLINES& lines, std::string_view title, bool report) {
  constexpr int NODATA = 2, UNKNOWNFUNCTION = 3, NOMEMORY = 5, LIBRARY = 6;
  MODELNAMES names;
  try {
    const int error = writeModel(state, title, lines, names);
    if (error != DONE) {
      ERRMSH(state, error);
      return error == MSG_LIBRARY ? LIBRARY : error == MSG_MPIINSTRUCTION ? UNKNOWNFUNCTION : NODATA;
    }
  } catch (const std::bad_alloc&) {
    // Out of memory, the partial text is dropped, and the progress bar is removed here because the
    // exception passed over that step in writeModel.
    lines = {};
    QSBREMV();
    ERRMSH(state, MSG_NOMEMORY);
    return NOMEMORY;
  }
  // Reached only with a complete text. Changed names do not make the call fail: the message tells
  // how many columns and rows were renamed, and the answer is still 0.
  if (report && names.changedcolumns + names.changedrows > 0) {
    state.errors.ERRARG[1] = names.changedcolumns;
    state.errors.ERRARG[2] = names.changedrows;
    ERRMSH(state, MSG_PATCHED);
  }
  return 0;
}
