/*
 * Passes starting values, row blocks and branching priorities to the solver model, and records why
 * a solve ended. The loaders build arrays in the order of the model's columns or rows, going from
 * the engine's numbers to positions there by COLUMNORDER and ROWORDER, so the model in state.gen
 * must be built before they are called. A refused block structure or priority list is answered as
 * MSG_LIBRARY, while a refused starting point only raises that message here. The stop reason goes
 * into a latch in state.progress.
 */
#include "engine/generator/solver_hints.h"

#include <algorithm>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/trace.h"

namespace {
[[nodiscard]] bool getDimensions(ENGINESTATE& state, int& columns, int& constraints) {
  LIBDIMENSIONS size;
  if (LIBFAILED(state, "QSgetDimensions", QSGETDIMENSIONS_F(state.gen.QSMODEL, size))) return false;
  columns = size.columns;
  constraints = size.rows;
  return true;
}
} // namespace

void LOADSTARTPOINT(ENGINESTATE& state) {
  enum { WHOLE = 1, WHOLEINTEGER, PART, PARTINTEGER, GIVEN, GIVENINTEGER }; // IPSTRT
  const GENERATEDSTATE& gen = state.gen;
  int how = state.options.IPSTRT;
  if ((gen.NNLVARS == 0 && gen.NINTVARS == 0) || how < WHOLE) return;
  const COLUMNORDER order(state);
  auto current = reals(state, state.vars.VARPOINT);
  std::vector<double> value;
  std::vector<int> column;
  for (int j = 0; j < gen.NVARS; ++j) {
    bool known = j < gen.NEXPVARS;
    int variable = known ? order.variable(j) : 0;
    // From GIVEN on, columns without a variable or a value are left out, which is why the list of
    // indices is needed. Below that each column gets an entry, 0 for those past NEXPVARS, so the
    // full calls find NVARS numbers.
    if (how >= GIVEN && (!known || current[variable] == VARUNSET)) continue;
    value.push_back(known ? current[variable] : 0);
    column.push_back(j);
    if (known && state.io.TRACELEVEL >= 1)
      TRACE(state, 1, " PASSING POINT: ", VARNAME(state, variable, state.options.LINLEN), "   ",
            current[variable]);
  }
  int count = int(value.size()), model = gen.QSMODEL, code;
  switch (how) {
  case WHOLE: code = QSloadVarStartPoint(model, value.data()); break;
  case WHOLEINTEGER: code = QSloadMIPVarStartPoint(model, value.data()); break;
  case PART:
  case GIVEN: code = QSloadVarStartPointPartial(model, count, column.data(), value.data()); break;
  default: code = QSloadMIPVarStartPointPartial(model, count, column.data(), value.data());
  }
  if (LIBFAILED(state, "QSloadVarStartPoint", code))
    ERRMSH(state, MSG_LIBRARY); // it can be solved all the same
}

FAILURE LOADBLOCKSTRUCTURE(ENGINESTATE& state) {
  int columns, constraints;
  if (!getDimensions(state, columns, constraints)) return MSG_LIBRARY;
  std::vector<int> rowBlock(constraints + 1), columnblock(columns + 1);
  int blocks = 0;
  if (state.rows.NROWVALUE > 0) {
    auto given = ints(state, state.rows.ROWBLOCK);
    const ROWORDER rows(state);
    for (int i = rows.begin(); i < rows.end(); ++i) {
      int row = rows.row(i);
      rowBlock[i] = given[row];
      // With blocks 0, 2 and 1 given, this ends at 2 and the library is told of 3 blocks. The
      // column blocks all stay 0.
      blocks = std::max(blocks, given[row]);
      if (state.io.TRACELEVEL >= 2)
        TRACE(state, 2, " ASSIGN ROW: ", ROWNAME(state, row, state.options.LINLEN), " TO BLOCK: ", given[row],
              " API ROW INDEX: ", i);
    }
  }
  // Block 0 holds the rows that no block claims.
  return LIBFAILED(
             state, "QSloadBlockStructure",
             QSloadBlockStructure(state.gen.QSMODEL, blocks + 1, rowBlock.data(), columnblock.data(), 0))
             ? MSG_LIBRARY
             : 0;
}

FAILURE LOADPRIORITIES(ENGINESTATE& state) {
  if (state.vars.PRIORITYLIST.empty()) return 0;
  int columns, constraints;
  if (!getDimensions(state, columns, constraints)) return MSG_LIBRARY;
  std::vector<int> priority(columns + 1);
  const COLUMNORDER order(state);
  for (const PRIORITY& given : state.vars.PRIORITYLIST) {
    int column = order.column(given.variable);
    // A variable without a column is passed over. Columns that aren't listed keep 0, and of two
    // entries for one variable the later one counts.
    if (order.holds(column)) priority[column] = given.priority;
  }
  return LIBFAILED(state, "QSloadVarPriorities", QSloadVarPriorities(state.gen.QSMODEL, priority.data()))
             ? MSG_LIBRARY
             : 0;
}

int SETSTATUSCLASS(ENGINESTATE& state, int code) {
  int reason = code == persa::ERR_ITERLIMIT                                 ? STOP_ITER
               : code == persa::ERR_TIMELIMIT                               ? STOP_TIME
               : code == persa::ERR_STOPPED || code == persa::ERR_EQSTOPPED ? STOP_USER
                                                                            : 0;
  int none = 0; // the first reason wins
  // The exchange succeeds only while the latch is 0. If it holds STOP_USER and a time limit is
  // reported next, STOP_USER stays and is the answer.
  if (reason != 0) state.progress.INTLATCH.compare_exchange_strong(none, reason);
  return state.progress.INTLATCH;
}
