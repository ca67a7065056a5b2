#include "engine/interchange/formulation_report.h"

#include <string>
#include <vector>

#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/generator/read_back.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/row_text.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/title.h"

namespace {

constexpr const char* SUBSTITUTIONNOTE[] = {
    " !                       *** WARNING ***                        ;",
    " ! Fixed variables have been substituted out of the formulation.;",
    " ! To include fixed variables in the formulation you must go to ;",
    " ! the TALMO|Options|Model Generator tab and set the \"Fixed Var ;",
    " ! Reduction\" option to \"None\" and regenerate the model. Be sure;",
    " ! to return this option to its default setting before solving. ;",
};

// Declarations behind the rows, several to a line.
class DECLARATIONS {
public:
  explicit DECLARATIONS(ENGINESTATE& state) : state(state) {}

  void add(const std::string& statement) {
    if (!pending.empty() && static_cast<int>(pending.size() + statement.size()) + 4 > state.options.LINLEN)
      flush();
    pending += ' ' + statement;
  }
  // Each kind of declaration begins a new line.
  void flush() {
    if (!pending.empty()) WRITELABELLEDTEXT(state, "", pending);
    pending.clear();
  }

private:
  ENGINESTATE& state;
  std::string pending;
};

std::string bounds(double lower, const std::string& name, double upper) {
  return FMTDBL16G(lower) + ", " + name + ", " + FMTDBL16G(upper) + ");";
}

bool writeSemicontinuous(ENGINESTATE& state, const GENERATEDNAMES& names, DECLARATIONS& out) {
  int model = state.gen.QSMODEL, count = 0;
  int code = QSgetSemiContData(model, &count, nullptr, nullptr, nullptr);
  std::vector<int> column(count);
  std::vector<double> lower(count), upper(count);
  if (code == 0 && count > 0)
    code = QSgetSemiContData(model, nullptr, column.data(), lower.data(), upper.data());
  if (LIBFAILED(state, "QSgetSemiContData", code)) return false;
  for (int k = 0; k < count; k++) out.add("@SEMIC( " + bounds(lower[k], names.column(column[k]), upper[k]));
  out.flush();
  return true;
}

bool writeSets(WORKSPACE& work, ENGINESTATE& state, const GENERATEDNAMES& names, DECLARATIONS& out) {
  int model = state.gen.QSMODEL, sets = 0, members = 0;
  int code = QSgetSETSData(model, &sets, &members, nullptr, nullptr, nullptr, nullptr, nullptr);
  std::vector<char> type(sets);
  std::vector<int> cardinality(sets), length(sets), begin(sets + 1), column(members);
  if (code == 0 && sets > 0)
    code = QSgetSETSData(model, nullptr, nullptr, type.data(), cardinality.data(), length.data(),
                         begin.data(), column.data());
  if (LIBFAILED(state, "QSgetSetsData", code)) return false;
  for (int s = 0; s < sets; s++) {
    bool limited = type[s] == persa::SET_CARDINALITY;
    std::string name = "'" + GETNAME(work, state, state.vars.SOSNAMES, s + 1) + "', ";
    std::string opening = (limited ? std::string("@CARD( ") : "@SOS" + std::to_string(type[s]) + "( ") + name;
    for (int k = begin[s]; k < begin[s] + length[s]; k++) out.add(opening + names.column(column[k]) + ");");
    if (limited) out.add(opening + std::to_string(cardinality[s]) + ");");
  }
  out.flush();
  return true;
}

bool writeTypesAndBounds(ENGINESTATE& state, const GENERATEDNAMES& names, DECLARATIONS& out) {
  int model = state.gen.QSMODEL, columns = state.gen.NVARS;
  std::vector<double> lower(columns), upper(columns);
  std::vector<char> type(columns + 1);
  int code = QSgetLPData(model, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                         nullptr, lower.data(), upper.data());
  if (LIBFAILED(state, "QSgetLPData", code)) return false;
  if (LIBFAILED(state, "QSgetVarType", QSgetVarType(model, type.data()))) return false;
  bool nonnegative = state.options.NONNEG != 0;
  for (int j = 0; j < columns - state.gen.NDUMMY; j++) {
    bool plain = lower[j] == 0 && upper[j] >= LIBINF, free = lower[j] <= -LIBINF && upper[j] >= LIBINF;
    if (type[j] == 'C' && (nonnegative ? plain : free)) continue;
    std::string name = names.column(j);
    if (type[j] == 'B') {
      out.add("@BIN( " + name + ");");
      continue;
    }
    if (type[j] == 'I') out.add("@GIN( " + name + ");");
    if (free && nonnegative)
      out.add("@FREE( " + name + ");");
    else if (!free && !(plain && nonnegative))
      out.add("@BND( " + bounds(lower[j], name, upper[j]));
  }
  out.flush();
  return true;
}

void writePriorities(WORKSPACE& work, ENGINESTATE& state, const GENERATEDNAMES& names, DECLARATIONS& out) {
  for (const PRIORITY& entry : state.vars.PRIORITYLIST) {
    const COLUMNORDER columns(work, state);
    int column = columns.column(entry.variable);
    if (entry.priority == 0 || !columns.holds(column)) continue;
    out.add("@PRIORITY( " + names.column(column) + ", " + std::to_string(entry.priority) + ");");
  }
  out.flush();
}

void writeBlocks(WORKSPACE& work, ENGINESTATE& state, const GENERATEDNAMES& names, DECLARATIONS& out) {
  if (state.rows.NROWVALUE == 0) return;
  auto block = ints(work, state, state.rows.ROWBLOCK);
  const ROWORDER rows(work, state);
  for (int i = rows.begin(); i < rows.end(); i++)
    out.add("@BLOCKROW( " + std::to_string(block[rows.row(i)]) + ", " + names.constraint(i) + ");");
  out.flush();
}

constexpr int DONE = -1;

// DONE, or the number of the message that tells why the report ends early.
int write(WORKSPACE& work, ENGINESTATE& state, bool nonlinear) {
  int unit = state.io.DIVERTFILE;
  if (!state.gen.RBROWNL)
    if (int status = GETSOLVERMODEL(work, state); status != 0) return status == 1 ? 0 : 191;
  if (!nonlinear) {
    WRITELINE(state, unit, "MODEL:");
    if (state.gen.NFIXED > 0)
      for (const char* line : SUBSTITUTIONNOTE) WRITELINE(state, unit, line);
  }
  PRINTTITLE(work, state, unit, TITLE_STATEMENT);
  const GENERATEDNAMES names(work, state);
  int last = state.gen.NROWS - state.gen.NDUMMY - state.vars.NPOSD - state.gen.NPOSDROWS;
  for (int row = 1; row <= last; row++) {
    if (nonlinear && ints(work, state, state.gen.RBROWNL)[row + (row > 1) * state.gen.NDUMMY] == 0) continue;
    if (int error = WRITEROWSTEXT(work, state, names, row); error != 0) return error;
    QSBUPDT(row);
  }
  if (nonlinear) return DONE;

  DECLARATIONS out(state);
  if (!writeSemicontinuous(state, names, out) || !writeSets(work, state, names, out) ||
      !writeTypesAndBounds(state, names, out))
    return 191;
  writePriorities(work, state, names, out);
  writeBlocks(work, state, names, out);
  WRITELINE(state, unit, "END");
  WRITEBLANKLINES(state, unit, 1);
  return DONE;
}

} // namespace

void FORMULATIONREPORT(WORKSPACE& work, ENGINESTATE& state, bool nonlinear) {
  bool progress = showsProgress(state.host.HOSTMODE);
  if (progress) QSBPOST(state, state.gen.NROWS, " Building formulation report ...");
  int error = write(work, state, nonlinear);
  if (error != DONE) ERRMSH(work, state, error);
  if (progress) QSBREMV();
  PRINTB();
}
