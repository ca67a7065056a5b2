/*
 * Prints the scalar model to DIVERTFILE in two passes. The first shows the words of the objective
 * and the constraints raw, as stored; after the tables of columns and constants, the second takes
 * the same starts and lengths again and decodes the words into opcode names, values and variable
 * names. The store is only read, and an empty one prints nothing.
 */
#include "engine/scalarisation/scalar_dump.h"

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/session/output.h"
#include "engine/session/trace.h"
#include "platform/numerics/scalar_opcodes.h"

namespace {
constexpr const char* RULE = "--------------------------------------------------------------------------";

class DUMP {
public:
  DUMP(ENGINESTATE& state) : state_(state) {}

  void run() {
    const SCALARSTATE& store = state_.scalar;
    blank(2);
    line(" OBJECTIVE ROW:");
    words(store.OBJINSSTART, store.OBJINSLEN);
    for (std::size_t row = 0; row < store.ROWINSSTART.size(); ++row) {
      line(" CONSTRAINT:", number(row));
      words(store.ROWINSSTART[row], store.ROWINSLEN[row]);
      blank(2);
    }

    line(" VARIABLES IN SCALAR MODEL:");
    line(" INDEX TYPE LOWER, UPPER BOUND, NAME");
    line(RULE);
    for (int column = 0; column < state_.gen.NEXPVARS; ++column)
      line(number(column), " ", std::string(1, store.VARTYPECHAR[column]), store.COLLOWER[column],
           store.COLUPPER[column], " ", name(column));
    blank(2);
    line(" CONSTANTS IN SCALAR MODEL:");
    line("  INDEX    VALUE");
    line(RULE);
    // The table counts from 1 but operands from 0: the constant listed as index 3 is the one with
    // operand 2.
    for (std::size_t k = 0; k < store.SCALARCONST.size(); ++k) line(number(k), store.SCALARCONST[k]);
    blank(1);

    line(" *** OBJECTIVE FUNCTION SCALAR LIST ***");
    instructions(store.OBJINSSTART, store.OBJINSLEN);
    const ROWORDER rows(state_);
    for (std::size_t slot = 0; slot < store.ROWINSSTART.size(); ++slot) {
      line(" CONSTRAINT SCALAR INS LIST   : ", number(slot));
      // With a dummy in the model, slot 0 is its constraint and has no model row to look up.
      if (slot == 0 && state_.gen.NDUMMY) {
        line("  TALMO INTERNAL ROW: <Dummy Constraint>");
      } else {
        int row = rows.row(int(slot));
        line(" TALMO INTERNAL ROW: ", row);
        line(" TALMO ROW NAME    : ", ROWNAME(state_, row, state_.options.LINLEN));
      }
      line(" ROW TYPE          : ", std::string(1, store.ROWTYPECHAR[slot]));
      line(RULE);
      instructions(store.ROWINSSTART[slot], store.ROWINSLEN[slot]);
    }
  }

private:
  template <class... PIECES>
  void line(const PIECES&... pieces) {
    WRITELINE(state_, state_.io.DIVERTFILE, RUNTOGETHER(pieces...));
  }
  void blank(int count) { WRITEBLANKLINES(state_, state_.io.DIVERTFILE, count); }
  static int number(std::size_t index) { return int(index) + 1; }

  std::string name(int column) {
    // Column NEXPVARS, one past the last in the table of variables, is let through as the dummy;
    // outside 0 to NEXPVARS a text replaces the lookup.
    if (column < 0 || column > state_.gen.NEXPVARS)
      return " **** BAD VARIABLE INDEX = " + std::to_string(column);
    if (column == state_.gen.NEXPVARS) return "<Dummy_Variable>";
    return VARNAME(state_, COLUMNORDER(state_).variable(column), state_.options.LINLEN);
  }

  void words(int start, int length) {
    for (int i = 0; i < length; ++i) line("   ", i + 1, ")   ", state_.scalar.SCALARINS[start + i]);
  }

  void instructions(int start, int length) {
    const SCALARSTATE& store = state_.scalar;
    for (int i = start; i < start + length; ++i) {
      int word = store.SCALARINS[i];
      std::string text = SCALARNAME(word);
      if (!HASOPERAND(word)) {
        line(text);
        continue;
      }
      // The operand is a word of its own, so i moves on, or the loop would take it for an opcode.
      // PUSHVAR 0, PUSHNUM 2 and an opcode without operand count five in `length` but print three
      // lines.
      int operand = store.SCALARINS[++i];
      if (word == SC_PUSHNUM)
        line(text, store.SCALARCONST[operand]);
      else if (word == SC_PUSHVAR)
        line(text, " ", name(operand));
      else
        line(text, operand);
    }
  }

  ENGINESTATE& state_;
};
} // namespace

void DUMPSCALARMODEL(ENGINESTATE& state) {
  if (state.scalar.SCALARINS.empty()) return;
  // The name functions are given LINLEN at each call, so 100 holds for the dump alone.
  int length = state.options.LINLEN;
  state.options.LINLEN = 100;
  DUMP(state).run();
  state.options.LINLEN = length;
  PRINTB();
}
