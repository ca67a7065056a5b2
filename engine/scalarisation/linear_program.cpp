/*
 * Builds the library's linear model from the generated one: columns first, then the objective, a
 * placeholder row if needed, and the constraints. Each row is scalarised into one reused list, its
 * numbers are sent, then its words, and the list is emptied for the next. The first failure ends
 * the loading and its message goes up to the caller.
 */
#include "engine/scalarisation/linear_program.h"

#include <new>

#include "engine/core/numbering.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/numbers.h"
#include "engine/scalarisation/TALMOF05.h"
#include "engine/scalarisation/column_types.h"
#include "engine/scalarisation/row_scalariser.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/persa_adapters.h"
#include "platform/numerics/scalar_opcodes.h"

namespace {

// Hands the rows over one at a time, so that only one list is held.
class ROWLOADER {
public:
  ROWLOADER(ENGINESTATE& state) : state_(state), scalariser_(state) {}

  FAILURE load() {
    const ROWORDER rows(state_);
    const int columns = state_.gen.NEXPVARS + state_.gen.NDUMMY;
    const SCALARSTATE& store = state_.scalar;
    if (LIBFAILED(state_, "QSloadLPInstRowWise",
                  QSloadLPInstRowWise(state_.gen.QSMODEL, rows.end(), 1, columns, store.VARTYPECHAR.data(),
                                      nullptr, nullptr, store.COLLOWER.data(), store.COLUPPER.data())))
      return MSG_LIBRARY;
    if (state_.rows.OBJROW != 0) {
      if (int status = scalarise(state_.rows.OBJROW)) return status;
    } else {
      // Nothing has been sent yet, so base is 0 and operand 0 means this number.
      row_.numbers = {0};
      row_.words = {SC_PUSHNUM, 0};
    }
    if (int status = objective(MAXIMISES(state_) ? -1 : 1)) return status;
    if (state_.gen.NDUMMY)
      if (int status = placeholder()) return status;
    for (int i = rows.begin(); i < rows.end(); ++i) {
      // Progress and interrupts are looked at only every 256 rows; a stop leaves before the model
      // is built.
      if (i % 256 == 0) {
        QSBUPDT(i);
        SHOWGENERATION(state_);
        if (int latch = POLLINTERRUPT(state_)) return STOPMESSAGE(latch);
      }
      int row = rows.row(i);
      if (int status = scalarise(row)) return status;
      if (int status = constraint(ROWTYPELETTER(ints(state_, state_.rows.NRTYPE)[row]))) return status;
    }
    return LIBFAILED(state_, "QSbuildLRWModel", QSbuildLRWModel(state_.gen.QSMODEL)) ? MSG_LIBRARY : 0;
  }

private:
  FAILURE scalarise(int row) {
    name_ = row;
    const int status = scalariser_.LOADROWFRAME_P(row, row_);
    if (status == 0) return 0;
    NOTEROWFAILURE(state_, status, scalariser_.LINE, row, scalariser_.ARGUMENT);
    return status;
  }

  FAILURE numbers() {
    // Numbers must go before the words that refer to them.
    if (row_.numbers.empty()) return 0;
    int count = int(row_.numbers.size());
    if (LIBFAILED(state_, "QSaddLRWNumbers",
                  QSaddLRWNumbers(state_.gen.QSMODEL, count, row_.numbers.data(), nullptr)))
      return MSG_LIBRARY;
    // Operands count through the numbers of all rows: after rows with 3 and 2 numbers base is 5,
    // and the next row's first number is operand 5.
    row_.base += count;
    return 0;
  }

  FAILURE objective(int sense) {
    if (int status = numbers()) return status;
    int index, length = int(row_.words.size());
    return judge("QSaddLRWobjective",
                 QSaddLRWobjective(state_.gen.QSMODEL, sense, length, row_.words.data(), &index));
  }

  FAILURE constraint(char type) {
    if (int status = numbers()) return status;
    int index, length = int(row_.words.size());
    return judge("QSaddLRWconstraint",
                 QSaddLRWconstraint(state_.gen.QSMODEL, type, length, row_.words.data(), &index));
  }

  // The library wants a column and a constraint.
  FAILURE placeholder() {
    // Columns count from 0, so with 3 variables this is column 3, the extra one that NDUMMY adds
    // in load().
    row_.words = {SC_PUSHVAR, state_.gen.NEXPVARS};
    return constraint('E');
  }

  FAILURE judge(const char* function, int code) {
    // Emptied whatever the code says, because the scalariser appends; base stays, as the library
    // keeps counting.
    row_.words.clear();
    row_.numbers.clear();
    // Tested before LIBFAILED, so that a row that is not linear gets its own message, with the
    // name of the row scalarised last.
    if (code == persa::ERR_NOTLINEAR) {
      state_.errors.MSGBUF = ROWNAME(state_, name_, state_.io.LINEWIDTH);
      return MSG_NONLINEARROW;
    }
    return LIBFAILED(state_, function, code) ? MSG_LIBRARY : 0;
  }

  ENGINESTATE& state_;
  ROWSCALARISER scalariser_;
  SCALARLISTS row_;
  int name_ = 0;
};
} // namespace

FAILURE GENLP(ENGINESTATE& state) {
  RLSSCALAR(state);
  FREESCALARHEAP(state);
  int status;
  try {
    // Both must precede load(), which passes on the column arrays and relies on NDUMMY and the row
    // order.
    BUILDVTYPEARRAY(state);
    NUMBERROWS(state);
    QSBPOST(state, state.rows.NUMCON - state.gen.NFIXED, " Generating linear program ...");
    status = ROWLOADER(state).load();
  } catch (const std::bad_alloc&) {
    status = MSG_SYSTEMMEMORY;
  }
  QSBREMV();
  // Done after success as well, since the rows are then in the library's model.
  RLSSCALAR(state);
  return status;
}
