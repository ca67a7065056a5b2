/*
 * Turns the state of a stochastic model into declarations of the modelling language, written
 * through the caller's LIBRARYTEXT. WRITEUNCERTAINTY builds one short-lived UNCERTAINTYWRITER,
 * whose write() emits stages, outcome tables, instances, sample sizes, correlations and chance
 * sets in that order. Tables come before instances because an instance refers to its table by
 * label. Variables and rows get the names of the generated form, found through COLUMNORDER and
 * ROWORDER.
 */
#include "engine/interchange/uncertainty_text.h"

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/executors/distribution_kinds.h"
#include "engine/generator/stochastic_checks.h"
#include "engine/session/output.h"

namespace {
class UNCERTAINTYWRITER {
public:
  UNCERTAINTYWRITER(ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text)
      : state(state), stoch(state.stoch), names(names), text(text), columns(state), rows(state),
        single(stoch.SPMODE == 0) {}

  void write() {
    stages();
    // Kinds that FINDDISTRIBUTION knows are written as function calls by instance(); only the
    // others need a table. The label takes a number counted from 1, like the one in SPINSTANCE.
    for (std::size_t d = 0; d < stoch.SPDISTS.size(); ++d)
      if (!FINDDISTRIBUTION(stoch.SPDISTS[d].kind))
        table(label(stoch.SPDISTS[d], int(d) + 1), stoch.SPDISTS[d]);
    for (const SPINSTANCE& one : stoch.SPINSTANCES) instance(one);
    text.flush();
    // With SPMODE 0 the stages shift by one: stage 0 is written as 1.
    for (auto [stage, size] : stoch.SPSAMPSIZES)
      text.declare("@SPSAMPSIZE( " + std::to_string(stage + single) + ", " + std::to_string(size) + ");");
    text.flush();
    // SPCORRMETHOD is an index into this list and must be 0 to 3; 2 gives @SPCORRKENDALL.
    constexpr const char* METHODS[] = {"", "PEARSON", "KENDALL", "SPEARMAN"};
    for (const SPCORRELATION& one : stoch.SPCORRLIST)
      text.declare(std::string("@SPCORR") + METHODS[stoch.SPCORRMETHOD] + "( " + random(one.first) + ", " +
                   random(one.second) + ", " + FMTDBL16G(one.value) + ");");
    text.flush();
    for (const CHANCESET& set : stoch.CCPSETS) chanceSet(set);
  }

private:
  // Random parameters come behind the ordinary columns, so taking off the count of those leaves
  // the index from 0 that names.random() wants.
  const std::string& random(int variable) { return names.random(columns.column(variable) - columns.count()); }

  // Random variables of a single stage are declared for stage 1: nothing random is known in stage 0.
  void stages() {
    auto stage = ints(state, state.vars.VARSTAGE), given = ints(state, state.vars.VARSTAGESET);
    // The stage of a random variable is stored negative. A stored -2 is written as 1 when SPMODE
    // is above 0; with SPMODE 0 a stored -1 gives 1.
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r)
      text.declare("@SPSTGRNDV( " + std::to_string(-stage[columns.random(r)] - !single) + ", " +
                   names.random(r) + ");");
    text.flush();
    for (int j = 0; j < columns.count(); ++j)
      if (const int variable = columns.variable(j); given[variable] != 0)
        text.declare("@SPSTGVAR( " + std::to_string(stage[variable]) + ", " + names.column(j) + ");");
    text.flush();
    auto rowstage = ints(state, state.rows.ROWSTAGE), rowgiven = ints(state, state.rows.ROWSTAGESET);
    for (int i = rows.begin(); i < rows.end(); ++i)
      if (const int row = rows.row(i); rowgiven[row] != 0)
        text.declare("@SPSTGROW( " + std::to_string(rowstage[row]) + ", " + names.constraint(i) + ");");
    text.flush();
  }

  // The label of a table; one in attributes has the name of that with the outcomes.
  std::string label(const SPDISTRIBUTION& table, int number) {
    if (!table.name.empty()) return table.name;
    // Only earlier tables count: the first on an attribute keeps the bare name, while a third
    // table on it gets the suffix _3. table() and instance() thus arrive at the same label.
    const bool again = std::any_of(stoch.SPDISTS.begin(), stoch.SPDISTS.begin() + number - 1,
                                   [&](auto& one) { return one.outcomeattribute == table.outcomeattribute; });
    return '@' + GETNAME(state, state.sets.ATTRNAMES, table.outcomeattribute) +
           (again ? '_' + std::to_string(number) : "");
  }

  void instance(const SPINSTANCE& instance) {
    const SPDISTRIBUTION& one = stoch.SPDISTS[instance.distribution - 1];
    std::string statement;
    // A known distribution has its parameters and variables in one argument list; a table first
    // needs a named instance.
    if (const DISTRIBUTIONROW* row = FINDDISTRIBUTION(one.kind)) {
      statement = row->function() + ' ';
      for (double parameter : one.numbers) statement += FMTDBL16G(parameter) + ", ";
    } else {
      const std::string table = label(one, instance.distribution);
      const std::string name = instance.name.empty() ? table : instance.name;
      text.declare("@SPTABLEINST( '" + table + "', '" + name + "');");
      statement = "@SPTABLERNDV( '" + name + "', ";
    }
    for (int variable : instance.variables)
      statement += random(variable) + (variable == instance.variables.back() ? ");" : ", ");
    text.declare(statement);
  }

  void table(const std::string& name, const SPDISTRIBUTION& one) {
    OUTCOMES outcomes;
    (void)READOUTCOMES(state, one, outcomes); // it was loaded, so it is whole
    text.flush();
    text.declare("@SPTABLESHAPE( '" + name + "', " + std::to_string(outcomes.probability.size()) + ", " +
                 std::to_string(one.width) + ");");
    text.flush();
    // Outcomes lie one behind the other, width values each: with width 2, outcome k = 1 takes
    // values 2 and 3.
    for (std::size_t k = 0; k < outcomes.probability.size(); ++k) {
      std::string statement = "@SPTABLEOUTC( '" + name + "', " + FMTDBL16G(outcomes.probability[k]);
      for (int i = 0; i < one.width; ++i) statement += ", " + FMTDBL16G(outcomes.value[k * one.width + i]);
      text.declare(statement + ");");
    }
    text.flush();
  }

  void chanceSet(const CHANCESET& set) {
    const std::string opening = "@SPCHANCE( '" + set.name + "', ";
    text.declare(opening + "'" + set.relation() + "', " + FMTDBL16G(set.probability) +
                 (set.weight != 0 ? ", " + FMTDBL16G(set.weight) : "") + ");");
    text.flush();
    for (int row : set.rows) text.declare(opening + names.constraint(rows.constraint(row)) + ");");
    text.flush();
  }

  // Members are initialised in this order: stoch needs state, and single needs stoch.
  ENGINESTATE& state;
  const STOCHASTICSTATE& stoch;
  const MODELNAMES& names;
  LIBRARYTEXT& text;
  const COLUMNORDER columns;
  const ROWORDER rows;
  const bool single;
};
} // namespace

void WRITEUNCERTAINTY(ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text) {
  if (state.stoch.SPMODE >= 0) UNCERTAINTYWRITER(state, names, text).write();
}
