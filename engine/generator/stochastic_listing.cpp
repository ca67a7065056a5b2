/*
 * Writes what the model says about uncertainty as text tables to the diversion file: either the
 * stages of variables and constraints alone, or these along with distributions, their bindings,
 * correlations and chance sets. Nothing is printed when SPMODE is negative or the trace level is
 * below 1. The tables read the state directly and change nothing in it, and what is incomplete is
 * shown as such and not refused. Each line goes through one helper, which puts a blank in front.
 */
#include "engine/generator/stochastic_listing.h"

#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/executors/distribution_kinds.h"
#include "engine/generator/stochastic_checks.h"
#include "engine/messages/display_names.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {
constexpr int NAMECOLUMNS = 32;

class LISTING {
public:
  LISTING(ENGINESTATE& state) : state(state), stoch(state.stoch) {}

  void stages() {
    variables();
    constraints();
  }

  void everything() {
    heading("   STOCHASTIC PROGRAMMING DATA:");
    line("   NUMBER OF STAGES: " + FMTFIXED(stoch.SPMODE + 1, 12));
    variables();
    // The table before this goes by variable number, the next one by HFIXVARS. Positions count
    // from 1 in both.
    auto order = ints(state, state.vars.HFIXVARS);
    variables([&](int position) { return order[position]; });
    constraints();
    distributions();
    randomVariables();
    instances();
    correlations();
    chanceSets();
  }

private:
  void line(const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, ' ' + text); }
  void heading(const char* text) {
    WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
    line(text);
    rule();
  }
  void rule() { line("   " + std::string(64, '-')); }
  static std::string wide(std::string text, int width) {
    // Cuts longer text as well as padding shorter text, so that the columns stay in line.
    text.resize(width, ' ');
    return text;
  }
  std::string name(int variable, int width) { return wide(VARNAME(state, variable, width), width); }
  static std::string number(double value, int width, int decimals) {
    return FORMATTED("%*.*f", width, decimals, value);
  }

  void variables() {
    variables([](int position) { return position; });
  }
  // The argument turns a position from 1 to NUMVAR into a variable number, which lets one loop
  // serve both orders.
  template <class AT>
  void variables(AT at) {
    heading("   VARIABLE  TYPE  STAGE   NAME");
    auto stage = ints(state, state.vars.VARSTAGE);
    for (int position = 1; position <= state.vars.NUMVAR; ++position) {
      const int variable = at(position), code = stage[variable];
      // HUGECOUNT has to be tested first, since it isn't negative and would pass for SP; its stage
      // column shows that number itself. A code of -3 is listed as RV in stage 2.
      line(FMTFIXED(position, 10) + ")   " +
           (code == HUGECOUNT ? "??"
            : code < 0        ? "RV"
                              : "SP") +
           "   " + FMTFIXED(code < 0 ? -code - 1 : code, 6) + "   " + VARNAME(state, variable, 40));
    }
  }

  void constraints() {
    heading("   CONSTRAINT STAGE   NAME");
    const ROWORDER rows(state);
    // The listing numbers the rows from 1, wherever begin() lies.
    for (int i = rows.begin(); i < rows.end(); ++i)
      line(FMTFIXED(i - rows.begin() + 1, 10) + ")   " +
           FMTFIXED(ints(state, state.rows.ROWSTAGE)[rows.row(i)], 6) + "   " +
           ROWNAME(state, rows.row(i), 40));
  }

  std::string attribute(int number) {
    return number > 0 ? GETNAME(state, state.sets.ATTRNAMES, number) : "EQUI-PROBABLE";
  }

  void distributions() {
    heading("   DISTRIBUTIONS DEFINED:");
    for (std::size_t d = 0; d < stoch.SPDISTS.size(); ++d) {
      const SPDISTRIBUTION& one = stoch.SPDISTS[d];
      const std::string opening = "    DIST:" + FMTFIXED(int(d) + 1, 3);
      // A kind that is found here is described by its parameters alone. The others are listed as
      // tables, with their outcomes below.
      if (const DISTRIBUTIONROW* row = FINDDISTRIBUTION(one.kind)) {
        std::string text = opening + "   TYPE: " + wide(row->name, 16) + "   PARAMS: ";
        for (double parameter : one.numbers) text += number(parameter, 10, 3);
        line(text);
        continue;
      }
      if (one.kind == DIST_ATTRIBUTES) {
        line(opening + "   TYPE: ATTRIBUTE-BASED TABLE   OUTCOME ATTR: " + attribute(one.outcomeattribute));
        line("   PROB ATTR: " + attribute(one.probabilityattribute));
      } else {
        // Each outcome takes a probability and width values, so 6 numbers with width 2 make 2
        // outcomes. SCENES beside it is the stored count, and the two can be compared.
        const int declared = int(one.numbers.size()) / (one.width + 1);
        line(opening + "   TYPE:" + FMTFIXED(one.kind, 3) + "   DIM:" + FMTFIXED(one.width, 3) +
             "   SCENES:" + FMTFIXED(one.outcomes, 3) + "   DECLARED:" + FMTFIXED(declared, 3) +
             "    NAME: " + one.name);
      }
      outcomes(one);
    }
  }

  void outcomes(const SPDISTRIBUTION& table) {
    line("   SCENARIOS:");
    line("   PROB, X(1),...,X(N):");
    OUTCOMES all;
    (void)READOUTCOMES(state, table, all); // shows what there is
    for (std::size_t outcome = 0; outcome < all.probability.size(); ++outcome) {
      std::string text = number(all.probability[outcome], 10, 3);
      // Values lie outcome after outcome: with width 2, those of the second outcome are elements 2
      // and 3.
      for (int k = 0; k < table.width; ++k) text += number(all.value[outcome * table.width + k], 10, 3);
      line(text);
    }
  }

  void randomVariables() {
    WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
    line("   RANDOM VARIABLES");
    line("          BOUND TO LIVE DISTRIBUTION");
    rule();
    auto instance = ints(state, state.vars.SPRVDIST);
    const COLUMNORDER columns(state);
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r) {
      const int variable = columns.random(r), bound = instance[variable];
      // A random variable that no distribution is bound to has 0 here. SPCHECK refuses such a
      // model, but the listing marks the variable and goes on.
      line(FMTFIXED(r + 1, 10) + ")   " + name(variable, NAMECOLUMNS) +
           (bound > 0 ? FMTFIXED(bound, 10) : "   *** UNMAPPED ***"));
    }
  }

  void instances() {
    heading("   LIVE DISTRIBUTIONS (I.E., DIST & RV BINDINGS):");
    for (std::size_t i = 0; i < stoch.SPINSTANCES.size(); ++i) {
      const SPINSTANCE& one = stoch.SPINSTANCES[i];
      // Distributions are numbered from 1, so each instance must hold a number from 1 to the size
      // of SPDISTS.
      const std::string& table = stoch.SPDISTS[one.distribution - 1].name;
      const std::string number = std::to_string(i + 1), distribution = std::to_string(one.distribution);
      // What has no name is shown by numbers: an unnamed distribution 3 as 3, and an unnamed
      // second instance bound to it as 3_2.
      line(FMTFIXED(int(i) + 1, 10) + ")   " + wide(table.empty() ? distribution : table, NAMECOLUMNS) +
           "      " + wide(one.name.empty() ? distribution + "_" + number : one.name, NAMECOLUMNS));
    }
  }

  void correlations() {
    if (stoch.SPCORRLIST.empty()) return;
    constexpr const char* METHODS[] = {"PEARSON", "PEARSON", "KENDALL", "SPEARMAN"};
    // SPCORRMETHOD is used as an index without a test and must be from 0 to 3. Both 0 and 1 read
    // PEARSON.
    line(std::string("   CORRELATION TYPE: ") + METHODS[stoch.SPCORRMETHOD]);
    line("   CORRELATION MATRIX:");
    heading("   VAR1                   VAR2                   CORRELATION");
    for (const SPCORRELATION& one : stoch.SPCORRLIST)
      line("   " + name(one.first, 20) + "   " + name(one.second, 20) + number(one.value, 12, 4));
  }

  void chanceSets() {
    // Without chance sets this prints nothing, not even a heading. Each set is followed by its
    // rows, one to a line.
    for (const CHANCESET& set : stoch.CCPSETS) {
      line("   CCP SET NAME: " + set.name + "   DIR: " + set.sense +
           "   PROB: " + FMTDBL16G(set.probability) + "   OBJWGT: " + FMTDBL16G(set.weight));
      for (int row : set.rows) line("      " + ROWNAME(state, row, 40));
    }
  }

  ENGINESTATE& state;
  const STOCHASTICSTATE& stoch;
};
} // namespace

void PRINTSPSTAGES(ENGINESTATE& state) {
  if (state.stoch.SPMODE >= 0 && state.io.TRACELEVEL >= 1) LISTING(state).stages();
}

void PRINTSPDATA(ENGINESTATE& state) {
  if (state.stoch.SPMODE >= 0 && state.io.TRACELEVEL >= 1) LISTING(state).everything();
}
