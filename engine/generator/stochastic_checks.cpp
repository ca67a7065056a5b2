/*
 * Tests a stochastic model for contradictions before it is used, and reads the outcomes of its
 * tables. The checks run in a fixed order and stop at the first message; each leaves the name,
 * number or line that belongs to it in state.errors, which SPCHECK then raises. SPMODE 0 stands
 * for a single stage and is accepted only with chance sets, which in turn are refused with any
 * other SPMODE. Reading outcomes is open to other callers too, and changes nothing in the state.
 */
#include "engine/generator/stochastic_checks.h"

#include <algorithm>
#include <cmath>

#include "engine/core/attribute_elements.h"
#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/messages/errmsh.h"

bool READOUTCOMES(const ENGINESTATE& state, const SPDISTRIBUTION& table, OUTCOMES& outcomes) {
  outcomes = {};
  if (table.kind == DIST_TABLE) {
    // Each outcome takes width + 1 numbers, its probability first. With width 2, the numbers 0.3,
    // 5, 7, 0.7, 1, 2 become probabilities 0.3, 0.7 and values 5, 7, 1, 2.
    for (std::size_t k = 0; k < table.numbers.size(); k++)
      (k % (table.width + 1) == 0 ? outcomes.probability : outcomes.value).push_back(table.numbers[k]);
    return true;
  }
  if (table.kind != DIST_ATTRIBUTES) return true;
  auto value = reals(state, state.vars.VARPOINT);
  auto kind = ints(state, state.vars.VARSTATE);
  bool known = true;
  auto read = [&](int element, std::vector<double>& to) {
    // One element without a value settles the answer, but reading goes on, so that the later
    // numbers keep their places.
    known = known && kind[element] >= VS_FIXED && !std::isnan(value[element]);
    to.push_back(value[element]);
  };
  const ELEMENTS values(state, table.outcomeattribute);
  for (int member : table.order) read(values[member], outcomes.value);
  if (table.probabilityattribute > 0) {
    const ELEMENTS chances(state, table.probabilityattribute);
    for (int member = 0; member < chances.count; member++) read(chances[member], outcomes.probability);
  }
  // Without an attribute for the probabilities all outcomes are equally likely: 4 of them get 0.25
  // each.
  if (table.probabilityattribute == 0) outcomes.probability.assign(table.outcomes, 1.0 / table.outcomes);
  return known;
}

namespace {

// Each check answers 0 or the number of its message, with what that needs in state.errors.
class CHECKS {
public:
  CHECKS(ENGINESTATE& state) : state(state), stoch(state.stoch) {}

  FAILURE run() {
    const bool chance = !stoch.CCPSETS.empty();
    if (chance && stoch.SPMODE != 0) return MSG_CHANCESTAGES;
    FAILURE message;
    // Comes before MSG_ONESTAGE, so in a model without chance sets a random row is named first.
    if (stoch.SPMODE == 0) message = chanceRows();
    if (message == 0 && !chance && stoch.SPMODE == 0) message = MSG_ONESTAGE;
    for (auto check : {&CHECKS::tables, &CHECKS::stages, &CHECKS::instances, &CHECKS::correlations,
                       &CHECKS::randomVariables, &CHECKS::attributes})
      if (message == 0) message = (this->*check)();
    return message;
  }

private:
  FAILURE about(int message, int argument) {
    state.errors.ERRARG[1] = argument;
    return message;
  }

  FAILURE chanceRows() {
    std::vector<char> taken(state.rows.NUMCON + 1);
    for (std::size_t set = 0; set < stoch.CCPSETS.size(); set++) {
      if (stoch.CCPSETS[set].rows.empty()) return about(MSG_EMPTYCHANCESET, static_cast<int>(set) + 1);
      for (int row : stoch.CCPSETS[set].rows) {
        // The exchange marks the row and tells whether it was marked before. This catches a row
        // listed twice in one set as well as one in two sets.
        if (std::exchange(taken[row], 1)) return about(MSG_SECONDCHANCESET, row);
        if (row == state.rows.OBJROW) return MSG_CHANCEOBJECTIVE;
      }
    }
    auto random = ints(state, state.rows.HROWCHANCE);
    // It must fit both ways: a row in a set has to be random, and a random row has to be in a set.
    for (int row = 1; row <= state.rows.NUMCON; row++)
      if (taken[row] != (random[row] > 0)) return about(taken[row] ? MSG_NOTRANDOMROW : MSG_RANDOMROW, row);
    return 0;
  }

  FAILURE tables() {
    constexpr double ROUNDING = 1e-5;
    for (const SPDISTRIBUTION& table : stoch.SPDISTS) {
      if (table.kind != DIST_TABLE && table.kind != DIST_ATTRIBUTES) continue;
      state.errors.MSGBUF = table.kind == DIST_TABLE
                                ? table.name
                                : GETNAME(state, state.sets.ATTRNAMES, table.outcomeattribute);
      OUTCOMES outcomes;
      if (!READOUTCOMES(state, table, outcomes)) return about(MSG_NOTCONSTANT, notConstant(table));
      if (outcomes.probability.empty()) return MSG_NOOUTCOME;
      // Adding up in state.errors itself leaves the total there for MSG_PROBABILITYSUM. A negative
      // probability overwrites it with its own value.
      double& sum = state.errors.ERRVALUE[1];
      sum = 0;
      for (double probability : outcomes.probability) {
        if (probability < 0) return badChance(table, probability);
        sum += probability;
      }
      // The negation makes NaN fail too. Three times 0.3333 misses 1 by 1e-4 and is refused; three
      // times 0.333333 misses it by 1e-6 and passes.
      if (!(std::fabs(sum - 1) <= ROUNDING)) return MSG_PROBABILITYSUM;
    }
    return 0;
  }

  void noteLine(const SPINSTANCE& instance) {
    state.errors.ERRSEEN = true;
    state.errors.ERRLINE = instance.line;
  }

  FAILURE badChance(const SPDISTRIBUTION& table, double probability) {
    // Addresses are compared, so table has to be the element of SPDISTS itself and not a copy.
    // With several matches the line of the last one stays.
    for (const SPINSTANCE& instance : stoch.SPINSTANCES)
      if (&stoch.SPDISTS[instance.distribution - 1] == &table) noteLine(instance);
    state.errors.ERRVALUE[1] = probability;
    return MSG_DISTRIBUTIONPARAMETER;
  }

  // Which of a table's attributes has an element without a value.
  FAILURE notConstant(const SPDISTRIBUTION& table) {
    auto kind = ints(state, state.vars.VARSTATE);
    const ELEMENTS outcomes(state, table.outcomeattribute);
    for (int member = 0; member < outcomes.count; member++)
      if (kind[outcomes[member]] < VS_FIXED) return table.outcomeattribute;
    return table.probabilityattribute;
  }

  // Between the first stage and the last there must be something to decide, and from the first on something
  // must become known. With a single stage both belong to it.
  FAILURE stages() {
    // There can't be more stages than variables: one before would be empty.
    const int last = std::min(stoch.SPMODE, state.vars.NUMVAR);
    std::vector<char> random(last + 1), decided(last + 1);
    auto stage = ints(state, state.vars.VARSTAGE);
    for (int variable = 1; variable <= state.vars.NUMVAR; variable++) {
      const int code = stage[variable];
      // A random variable of stage s is stored as -s - 1, so -3 means stage 2. HUGECOUNT counts as
      // stage 0 in a single-stage model and is otherwise passed over by the next line.
      const int of = code < 0 ? -code - 1 : code < HUGECOUNT ? code : stoch.SPMODE == 0 ? 0 : HUGECOUNT;
      if (of <= last) (code < 0 ? random : decided)[of] = 1;
    }
    const bool single = stoch.SPMODE == 0;
    for (int s = single ? 0 : 1; s <= last; s++)
      if (!random[s]) return about(MSG_NORANDOM, single ? 1 : s);
    // The last stage needs no decision: with SPMODE 2, random variables must exist in stages 1 and
    // 2, but others only in stage 1.
    for (int s = single ? 0 : 1; s < std::max(last, 1); s++)
      if (!decided[s]) return about(MSG_NORECOURSE, s);
    return 0;
  }

  FAILURE instances() {
    for (const SPINSTANCE& instance : stoch.SPINSTANCES) {
      if (static_cast<int>(instance.variables.size()) == stoch.SPDISTS[instance.distribution - 1].width)
        continue;
      state.errors.ERRTEXT = instance.name;
      return MSG_RANDOMCOUNT;
    }
    return 0;
  }

  FAILURE correlations() {
    auto stage = ints(state, state.vars.VARSTAGE);
    // Only random variables have negative codes, so a correlation that names any other is refused.
    for (const SPCORRELATION& correlation : stoch.SPCORRLIST)
      for (int variable : {correlation.first, correlation.second})
        if (stage[variable] >= 0) return about(MSG_CORRELATEDFIXED, variable);
    return 0;
  }

  FAILURE randomVariables() {
    auto instance = ints(state, state.vars.SPRVDIST);
    const COLUMNORDER columns(state);
    for (int r = 0; r < state.gen.NRANDPARAMS; r++)
      if (instance[columns.random(r)] == 0) return about(MSG_NODISTRIBUTION, columns.random(r));
    return 0;
  }

  FAILURE attributes() {
    auto stage = ints(state, state.vars.VARSTAGE);
    // The variables of an instance must share the stage of its first one. An attribute table is
    // reported by its attribute, other distributions by the line of the instance.
    for (const SPINSTANCE& instance : stoch.SPINSTANCES)
      for (int variable : instance.variables)
        if (stage[variable] != stage[instance.variables[0]]) {
          const SPDISTRIBUTION& table = stoch.SPDISTS[instance.distribution - 1];
          if (table.kind == DIST_ATTRIBUTES) return about(MSG_SEVERALSTAGES, table.randomattribute);
          noteLine(instance);
          return MSG_DISTRIBUTION;
        }
    return 0;
  }

  ENGINESTATE& state;
  const STOCHASTICSTATE& stoch;
};
} // namespace

bool SPCHECK(ENGINESTATE& state) {
  const int message = CHECKS(state).run();
  if (message != 0) ERRMSH(state, message);
  return message == 0;
}
