/*
 * Lists models derived from the generated one: the dual, the deterministic equivalent, one
 * scenario, or the matrix rewritten as sets with data. The first three get a new model from the
 * solver library and pass it to SHOWDERIVEDMODEL, which turns it into text, stores that as the
 * model text if asked to, and prints it with line numbers. VECTORIZEDMODEL makes no second model:
 * it reads the library's arrays into LINEARDATA, writeData lists them as a DATA section, and fixed
 * statements over the sets follow. All text goes to the unit state.io.DIVERTFILE, and PRINTB shows
 * it at the end.
 */
#include "engine/interchange/derived_models.h"

#include <cmath>
#include <utility>

#include "engine/core/kept.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/library_text.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/solver_model.h"
#include "engine/session/look.h"
#include "engine/session/model_status.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/title.h"

void SHOWDERIVEDMODEL(ENGINESTATE& state, int model, std::string_view title, bool keep) {
  TEXTLINES lines;
  {
    // MODELTOTEXT takes the model from state.gen.QSMODEL, so derived has to stand around the call;
    // the block limits its life to the conversion.
    OTHERMODEL derived(state, model);
    // MODELTOTEXT has shown its own message by now, so a failure ends here in silence.
    if (MODELTOTEXT(state, lines, title) != 0) return;
  }
  if (keep && !STOREMODELTEXT(state, lines)) return;
  const int unit = state.io.DIVERTFILE, last = lines.count();
  constexpr int INDENT = 4;
  WRITEBLANKLINES(state, unit, 1);
  for (int k = 1; k <= last; ++k)
    WRITELINE(state, unit, LINENUMBER(k, last, INDENT) + std::string(lines.line(k)));
  WRITEBLANKLINES(state, unit, 1);
  PRINTB();
}

void DUALMODEL(ENGINESTATE& state, bool keep) {
  if (state.stoch.SPMODE >= 0) return ERRMSH(state, MSG_DUALNOTLINEAR);
  if (state.gen.NROWS <= 0 && state.gen.NVARS <= 0) return ERRMSH(state, EMPTYMESSAGE(state));
  if (const FAILURE failure = LOADNAMES(state, state.options.RCMPSN)) return ERRMSH(state, failure);
  // The new model belongs to this function until SHOWDERIVEDMODEL takes it over. If QSgetDualModel
  // fails, it is deleted here.
  int error = 0, dual = QScreateModel(state.gen.QSENV, &error);
  if (LIBFAILED(state, "QScreateModel", error)) return ERRMSH(state, MSG_LIBRARY);
  error = QSgetDualModel(state.gen.QSMODEL, dual);
  if (error == 0) return SHOWDERIVEDMODEL(state, dual, GETTITLE(state), keep);
  (void)QSdeleteModel(&dual);
  // error still holds the code of QSgetDualModel, because the result of the deletion is thrown
  // away.
  if (error == persa::ERR_NOTLINEAR) return ERRMSH(state, MSG_DUALNOTLINEAR);
  NOTELIBFAILURE(state, "QSgetDualModel", error);
  ERRMSH(state, MSG_LIBRARY);
}

namespace {
// Lists what the library makes of a stochastic model.
template <class MAKE>
void showStochastic(ENGINESTATE& state, const char* action, int message, const std::string& title, bool keep,
                    MAKE make) {
  if (state.stoch.SPMODE < 0) return ERRMSH(state, MSG_NOTSTOCHASTIC);
  SETPANE0LOCK2(state, action);
  int error = 0;
  // make returns the number of the derived model and leaves the library's code in error.
  const int derived = make(error);
  SETPANE0LOCK2(state, "");
  LIBDIMENSIONS size;
  // If the dimensions cannot be read, the status is merely not updated and the listing goes on.
  // The library's rows leave out the objective, so 10 rows are passed on as 11 constraints.
  if (error == 0 && QSGETDIMENSIONS_F(derived, size) == 0) {
    STATUPD(state.host.GUICONTEXT, -STATUS_VARIABLES, size.columns);
    STATUPD(state.host.GUICONTEXT, -STATUS_CONSTRAINTS, size.rows + 1);
  }
  if (error == 0) return SHOWDERIVEDMODEL(state, derived, title, keep);
  state.errors.ERRARG[1] = error;
  ERRMSH(state, message);
}
} // namespace

void DETEQMODEL(ENGINESTATE& state, bool keep) {
  showStochastic(state, "Generating deterministic equivalent...", MSG_NOEQUIVALENT, GETTITLE(state), keep,
                 [&](int& error) { return QSgetDeteqModel(state.gen.QSMODEL, 0, &error); });
}

void SCENARIOMODEL(ENGINESTATE& state, int scenario, bool keep) {
  // If the call leaves this at 0, the range test below refuses every scenario.
  double scenarios = 0;
  if (state.stoch.SPMODE >= 0) // 0 where there are none
    (void)QSgetStocInfo(state.gen.QSMODEL, persa::ITEM_SCENARIOS, 0, &scenarios);
  // A model that is not stochastic passes this test, so that showStochastic can answer with the
  // message meant for it.
  if (state.stoch.SPMODE >= 0 && (scenario < 1 || scenario > scenarios)) {
    state.errors.ERRARG[1] = scenario;
    return ERRMSH(state, MSG_SCENARIOINDEX);
  }
  std::string title = GETTITLE(state);
  // With the title "Farm" scenario 3 is headed "Farm - Scenario 3", without a title just "Scenario
  // 3".
  if (!title.empty()) title += " - ";
  title += "Scenario " + std::to_string(scenario);
  // The library counts scenarios from 0: scenario 3 is asked for as 2.
  showStochastic(state, "Generating scenario...", MSG_NOSCENARIO, title, keep,
                 [&](int& error) { return QSgetScenarioModel(state.gen.QSMODEL, scenario - 1, &error); });
}

namespace {
// The library's linear data, all of it.
struct LINEARDATA {
  // begin has one element more than there are columns, because the entries of column j run from
  // begin[j] to begin[j + 1] - 1, for the last column too.
  explicit LINEARDATA(const LIBDIMENSIONS& size)
      : begin(size.columns + 1), row(size.linear), cost(size.columns), lower(size.columns),
        upper(size.columns), rhs(size.rows), coefficient(size.linear), rowtype(size.rows),
        columntype(size.columns) {}
  int sense = 1;
  double constant = 0;
  std::vector<int> begin, row;
  std::vector<double> cost, lower, upper, rhs, coefficient;
  std::vector<char> rowtype, columntype;
};

// Sets, ranges of semicontinuous columns and what is random have no place in three sets of numbers either.
bool isPlain(const ENGINESTATE& state, const LIBDIMENSIONS& size) {
  const int model = state.gen.QSMODEL;
  int sets = 0, semicontinuous = 0;
  LIBSURE("QSgetSETSData", QSgetSETSData(model, &sets, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr));
  LIBSURE("QSgetSemiContData", QSgetSemiContData(model, &semicontinuous, nullptr, nullptr, nullptr));
  return state.stoch.SPMODE < 0 &&
         size.quadratic + size.nonlinearrows + size.nonlinearobjective + sets + semicontinuous == 0;
}

void writeData(ENGINESTATE& state, const LINEARDATA& data, const MODELNAMES& names) {
  const int unit = state.io.DIVERTFILE, columns = int(data.cost.size());
  auto line = [&](const std::string& text) { WRITELINE(state, unit, text); };
  auto entry = [&](std::string text, std::initializer_list<double> values) {
    for (double value : values) text += ", " + FMTDBL16G(value);
    line("       " + text);
  };
  line(" DATA:");
  line("    COL, OBJ, SLB, SUB, TYPEC =");
  for (int j = 0; j < columns; ++j) {
    const char type = data.columntype[j];
    entry(names.column(j), {data.cost[j], data.lower[j], data.upper[j],
                            type == 'B'   ? 1.0
                            : type == 'I' ? 2.0
                                          : 3.0});
  }
  line("    ;");
  line("");
  line("    ROW, RHS, TYPER =");
  for (std::size_t i = 0; i < data.rhs.size(); ++i) {
    // The statements over ROW compare these codes with 0: 1 selects <=, -1 selects >=, and 0, for
    // any other type, selects =.
    const char type = data.rowtype[i];
    entry(names.constraint(int(i)), {data.rhs[i], type == 'L' ? 1.0 : type == 'G' ? -1.0 : 0.0});
  }
  line("    ;");
  line("");
  line("    NONZ, COEF =");
  // The library stores the matrix by columns, but a line names the row first, as NONZ( ROW, COL)
  // is declared: -2 for X in row R1 gives "R1, X, -2".
  for (int j = 0; j < columns; ++j)
    for (int k = data.begin[j]; k < data.begin[j + 1]; ++k)
      entry(names.constraint(data.row[k]) + ", " + names.column(j), {data.coefficient[k]});
  line("    ;");
  line(" ENDDATA");
}
} // namespace

bool VECTORIZEDMODEL(ENGINESTATE& state) {
  const int model = state.gen.QSMODEL, unit = state.io.DIVERTFILE;
  auto fail = [&](int message) {
    ERRMSH(state, message);
    return false;
  };
  LIBDIMENSIONS size;
  // No model gives false without a message, as does a model that is not plain; failures of the
  // library or of the names are reported first.
  if (model == 0) return false;
  if (LIBFAILED(state, "QSgetDimensions", QSGETDIMENSIONS_F(model, size))) return fail(MSG_LIBRARY);
  if (!isPlain(state, size)) return false;
  // Without columns nothing is written, and that counts as success.
  if (size.columns == 0) return true;
  if (const FAILURE failure = LOADNAMES(state, 0)) return fail(failure);
  LINEARDATA data(size);
  if (LIBFAILED(state, "QSgetLPData",
                QSgetLPData(model, &data.sense, &data.constant, data.cost.data(), data.rhs.data(),
                            data.rowtype.data(), data.begin.data(), nullptr, data.coefficient.data(),
                            data.row.data(), data.lower.data(), data.upper.data())) ||
      LIBFAILED(state, "QSgetVarType", QSgetVarType(model, data.columntype.data())))
    return fail(MSG_LIBRARY);

  KEPT whole(state.options.LINLEN, HUGECOUNT); // a line that was cut would be another model
  auto lines = [&](std::initializer_list<std::string_view> texts) {
    for (std::string_view text : texts) WRITELINE(state, unit, text);
  };
  lines({"", "MODEL:"});
  PRINTTITLE(state, unit, TITLE_STATEMENT);
  lines({"", " SETS:", "    COL: OBJ, SLB, SUB, TYPEC, X;", "    ROW: RHS, TYPER;",
         "    NONZ( ROW, COL): COEF;", " ENDSETS", ""});
  writeData(state, data, LIBRARYNAMES(state, size.columns, size.rows));
  std::string objective = data.sense < 0 ? " MAX" : " MIN";
  objective += " = @SUM( COL( J): OBJ( J) * X( J))";
  // The sign is written apart from the magnitude: a constant of -5 adds " - 5", and 0 adds
  // nothing.
  if (data.constant != 0)
    objective += (data.constant < 0 ? " - " : " + ") + FMTDBL16G(std::fabs(data.constant));
  lines({"", objective + ";", ""});
  // The three conditions exclude each other and cover every value of TYPER, so each row falls
  // under exactly one relation.
  for (auto [relation, type] : {std::pair("<=", "#GT#"), {"=", "#EQ#"}, {">=", "#LT#"}})
    lines({std::string(" @FOR( ROW( I) | TYPER( I) ") + type + " 0:",
           std::string("    @SUM( NONZ( I, J): COEF( I, J) * X( J)) ") + relation + " RHS( I)", " );", ""});
  // Types 1 and 2 both become @GIN. What holds a column of type 1 to its range is @BND with SLB
  // and SUB, which is written for every column.
  lines({" @FOR( COL( J) | TYPEC( J) #LT# 3:", "    @GIN( X( J))", " );", "",
         " @FOR( COL( J):", "    @BND( SLB( J), X( J), SUB( J))", " );", "", "END"});
  PRINTB();
  return true;
}
