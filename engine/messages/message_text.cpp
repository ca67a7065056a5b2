/*
 * Fills in the braces of a catalogue text and returns the finished lines. MESSAGELINES walks
 * through the text line by line; split() takes each brace apart into a name, an argument number
 * and a width, and findRow() looks the name up in CONDITIONS or PIECES. The functions found there
 * read the engine state through ARGUMENTS, which carries the number and width of the brace in
 * work. A condition that fails drops its whole line.
 */
#include "engine/messages/message_text.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstring>

#include "engine/core/fault.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/session/option_table.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {

constexpr int INTEGERWIDTH = 12; // of a number that runs into the text

// k and width belong to a single brace: split() sets both anew each time, and the functions of the
// tables depend on them.
struct ARGUMENTS {
  ENGINESTATE& state;
  int k;     // the number in {set2}
  int width; // the number behind the colon, 0: none

  // A number outside 1 to 5, or none at all, reads as 0, which the name pieces turn into an empty
  // text.
  int argument() const { return k >= 1 && k <= 5 ? state.errors.ERRARG[k] : 0; }
  double value() const { return k >= 1 && k <= 5 ? state.errors.ERRVALUE[k] : 0; }
  // For numbers the width is that of a column, 12 unless the brace gives one.
  std::string whole(int64_t number) const { return FMTFIXED(number, width > 0 ? width : INTEGERWIDTH); }
  // For texts the width is only an upper limit: shorter ones are not padded. Whatever follows a
  // TEXTTERMINATOR is left out.
  std::string cut(std::string_view text) const {
    text = text.substr(0, text.find(TEXTTERMINATOR));
    return std::string(width > 0 ? text.substr(0, width) : text);
  }
  std::string named(const NAMES& names, int number) const {
    return number < 1 ? "" : cut(GETNAME(state, names, number));
  }
  std::string variable(int number) const { return cut(VARNAME(state, number, state.io.LINEWIDTH)); }
  std::string row(int number) const { return cut(ROWNAME(state, number, state.io.LINEWIDTH)); }

  // The option that ERRARG(1) is the number of.
  const OPTION& option() const { return OPTIONTABLE[std::clamp(state.errors.ERRARG[1], 0, NOPTIONS)]; }
  // Follows the kind of the option, so that an integer limit is printed without decimals.
  std::string limit(double number) const {
    return option().kind == OPTION_INTEGER ? whole(static_cast<int64_t>(number))
                                           : FMTGENERAL(number, 24, 15, 3);
  }
  std::string element() const { // of an attribute: the set, and the attribute's place in it
    const auto& sets = state.sets;
    int set = state.errors.ERRARG[1], place = state.errors.ERRARG[2];
    if (set < 1 || set > sets.NSETS) return "";
    // Here the place counts from 1: if the set's attributes start at 7, place 2 is attribute 8.
    return named(sets.ATTRNAMES, ints(state, sets.SETATTRSTART)[set] + place - 1);
  }
};

// ERRARG(1) counts from 1 into this list, so 4 is @NAME. The order must match the REFERENCE_
// numbers.
constexpr const char* REFERENCEFUNCTIONS[] = {"@DUAL",  "@RANGEU", "@RANGED", "@NAME", "@SPMEAN", "@SPSTDDEV",
                                              "@SPMIN", "@SPMAX",  "@NONZ",   "@TYPE", "@CLASS"};
// Catches an entry added on one side only, but not two that have changed places.
static_assert(std::size(REFERENCEFUNCTIONS) == REFERENCE_CLASS);

// The piece {function} indexes the list without a test. A line that opens with {?function} stops
// before it gets there with a number out of range.
bool namesFunction(const ARGUMENTS& a) {
  int number = a.state.errors.ERRARG[1];
  return number >= 1 && number <= static_cast<int>(std::size(REFERENCEFUNCTIONS));
}

// Plain function pointers suffice because the lambdas capture nothing; all they need comes in
// ARGUMENTS.
struct PIECE {
  const char* name;
  std::string (*text)(const ARGUMENTS& a);
};

// The empty name serves braces that hold only a number, such as {1} or {2:6}.
const PIECE PIECES[] = {
    {"", [](const ARGUMENTS& a) { return a.whole(a.argument()); }},
    {"real", [](const ARGUMENTS& a) { return FMTGENERAL(a.value(), 24, 15, 3); }},
    {"exact", [](const ARGUMENTS& a) { return FMTDBL16G(a.value()); }},
    {"text", [](const ARGUMENTS& a) { return a.cut(a.state.errors.ERRTEXT); }},
    {"textpart",
     [](const ARGUMENTS& a) {
       // ERRARG gives the number of characters to keep from the front of ERRTEXT, held between 0
       // and NAMEWIDTH.
       return a.state.errors.ERRTEXT.substr(0, std::clamp(a.argument(), 0, NAMEWIDTH));
     }},
    {"name", [](const ARGUMENTS& a) { return a.cut(a.state.errors.MSGBUF); }},
    {"var", [](const ARGUMENTS& a) { return a.variable(a.argument()); }},
    {"row", [](const ARGUMENTS& a) { return a.row(a.argument()); }},
    {"set", [](const ARGUMENTS& a) { return a.named(a.state.sets.SETNAMES, a.argument()); }},
    {"member", [](const ARGUMENTS& a) { return a.named(a.state.sets.MEMBERNAMES, a.argument()); }},
    {"attribute", [](const ARGUMENTS& a) { return a.named(a.state.sets.ATTRNAMES, a.argument()); }},
    {"constraint", [](const ARGUMENTS& a) { return a.named(a.state.sets.ROWNAMES, a.argument()); }},
    {"chance",
     [](const ARGUMENTS& a) {
       const auto& sets = a.state.stoch.CCPSETS;
       const int number = a.argument();
       // Chance sets are numbered from 1 in messages but stored from 0; a number without a set
       // gives an empty text.
       return number < 1 || number > static_cast<int>(sets.size()) ? "" : a.cut(sets[number - 1].name);
     }},
    {"sos", [](const ARGUMENTS& a) { return a.named(a.state.vars.SOSNAMES, a.argument()); }},
    {"element", [](const ARGUMENTS& a) { return a.element(); }},
    {"expression",
     [](const ARGUMENTS& a) {
       const int* args = a.state.errors.ERRARG; // the number of an expression, and that of its row's name
       return args[2] < 1 ? FMTINT(args[1]) : a.named(a.state.sets.ROWNAMES, args[2]);
     }},
    {"function",
     [](const ARGUMENTS& a) { return std::string(REFERENCEFUNCTIONS[a.state.errors.ERRARG[1] - 1]) + "()"; }},
    {"lower", [](const ARGUMENTS& a) { return a.limit(a.option().lower); }},
    {"upper", [](const ARGUMENTS& a) { return a.limit(a.option().upper); }},
    {"line", [](const ARGUMENTS& a) { return a.whole(a.state.errors.ERRLINE); }},
    {"lines", [](const ARGUMENTS& a) { return a.whole(a.state.text.NLINES); }},
    {"linewidth", [](const ARGUMENTS& a) { return a.whole(a.state.io.LINEWIDTH); }},
    {"namewidth", [](const ARGUMENTS& a) { return a.whole(NAMEWIDTH); }},
    {"infinity", [](const ARGUMENTS&) { return FORMATTED("%12.4E", ENGINEINF); }},
    {"truncated",
     [](const ARGUMENTS& a) {
       return std::to_string(a.state.reader.NUMWARNCOUNT) +
              FORMATTED(" large number(s) were truncated to a value of: %.3g", ENGINEINF);
     }},
};

struct CONDITION {
  const char* name;
  bool (*holds)(const ARGUMENTS& a);
};

// Searched apart from PIECES, so a name may stand in both with different meanings: {set} prints a
// name, {?set} tests a range. Some conditions, such as {?stage}, look at ERRARG(1) whatever number
// the brace holds.
const CONDITION CONDITIONS[] = {
    {"", [](const ARGUMENTS& a) { return a.argument() >= 1; }},
    {"text",
     [](const ARGUMENTS& a) { return a.state.errors.ERRTEXT.find_first_not_of(' ') != std::string::npos; }},
    {"row", [](const ARGUMENTS& a) { return a.argument() >= 1 && a.argument() <= a.state.rows.NUMCON; }},
    {"set", [](const ARGUMENTS& a) { return a.argument() >= 1 && a.argument() <= a.state.sets.NSETS; }},
    {"function", namesFunction},
    {"integer", [](const ARGUMENTS& a) { return a.option().kind == OPTION_INTEGER; }},
    {"decimal", [](const ARGUMENTS& a) { return a.option().kind == OPTION_REAL; }},
    {"upper", [](const ARGUMENTS& a) { return a.option().upper != NO_LIMIT; }},
    {"stage", [](const ARGUMENTS& a) { return a.state.errors.ERRARG[1] >= 0; }},
    {"ranges",
     [](const ARGUMENTS& a) { return a.state.errors.ERRARG[1] >= 1 && a.state.errors.ERRARG[2] >= 1; }},
    {"place", [](const ARGUMENTS& a) { return a.state.errors.ERRPOSKNOWN; }},
    {"ungiven", [](const ARGUMENTS& a) { return a.state.errors.ERRARG[1] == VALUE_UNGIVEN; }},
    {"unsolved", [](const ARGUMENTS& a) { return a.state.errors.ERRARG[1] == VALUE_UNSOLVED; }},
    {"expression", [](const ARGUMENTS& a) { return a.state.errors.ERRARG[1] >= 0; }},
};

template <class ROW, std::size_t N>
const ROW& findRow(const ROW (&rows)[N], std::string_view name) {
  for (const ROW& row : rows)
    if (name == row.name) return row;
  // A name in the catalogue that the table lacks ends in a fault, not in a message with a gap.
  throw ENGINEFAULT("message piece " + std::string(name));
}

// Splits "set2:64" into its name and numbers.
std::string_view split(std::string_view piece, ARGUMENTS& arguments) {
  auto number = [](std::string_view digits) {
    // Stays 0 when there are no digits, which stands for no width or no argument.
    int value = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return value;
  };
  std::size_t colon = std::min(piece.find(':'), piece.size());
  arguments.width = colon < piece.size() ? number(piece.substr(colon + 1)) : 0;
  piece = piece.substr(0, colon);
  // In "set2" the last character that is no digit is at 2, so the name ends at 3 and k is 2. For
  // "1" nothing is found, npos + 1 wraps to 0, and the name is empty.
  std::size_t end = piece.find_last_not_of("0123456789") + 1;
  arguments.k = number(piece.substr(end));
  return piece.substr(0, end);
}

} // namespace

std::vector<std::string> MESSAGELINES(ENGINESTATE& state, const char* source) {
  std::vector<std::string> lines;
  ARGUMENTS arguments{state, 0, 0};
  // After the last line rest is a view without data, which ends the loop. A line that is merely
  // empty still has data, so blank lines within a text are kept.
  for (std::string_view rest = source; rest.data();) {
    std::size_t end = rest.find('\n');
    std::string_view text = rest.substr(0, end);
    rest = end == rest.npos ? std::string_view() : rest.substr(end + 1);

    std::string line;
    bool shown = true;
    while (!text.empty()) {
      std::size_t brace = std::min(text.find('{'), text.size());
      line += text.substr(0, brace);
      if (brace == text.size()) break;
      std::size_t close = text.find('}', brace);
      std::string_view piece = text.substr(brace + 1, close - brace - 1);
      // Moves on before the piece is worked on, so inserted text is never searched for braces: a {
      // in ERRTEXT is printed as it is.
      text = text.substr(close + 1);
      if (piece[0] == '?' || piece[0] == '!') {
        std::string_view name = split(piece.substr(1), arguments);
        // With '?' the condition must hold, with '!' it must not. Several in one line must all be
        // met.
        if (findRow(CONDITIONS, name).holds(arguments) != (piece[0] == '?')) shown = false;
        // Stopping here also keeps the pieces behind a failed condition from being evaluated with
        // arguments that do not suit them.
        if (!shown) break;
      } else {
        std::string_view name = split(piece, arguments);
        line += findRow(PIECES, name).text(arguments);
      }
    }
    // What stood in a file may hold control characters, which a terminal would obey.
    std::replace_if(
        line.begin(), line.end(), [](unsigned char c) { return (c < ' ' && c != '\t') || c == 127; }, '?');
    // A line not shown leaves no blank line in its place.
    if (shown) lines.push_back(line);
  }
  return lines;
}
