/*
 * Finds the order in which the values have to be read so that each outcome's values stand
 * together. INDICES breaks members down to primitive sets; OUTCOMEORDER compares the sets of the
 * values with those of the random variables, splits each member into an outcome and a variable,
 * and fills a grid with a row for each outcome.
 */
#include "engine/executors/outcome_order.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/core/attribute_elements.h"
#include "engine/executors/object_resolution.h"
#include "engine/messages/display_names.h"

namespace {

using TUPLE = std::vector<int>;

// The members of an attribute's set, by the primitive sets that they come from.
struct INDICES {
  std::vector<int> sets;
  std::vector<TUPLE> members;

  INDICES(const ENGINESTATE& state, int attribute) {
    const int set = ints(state, state.sets.ATTRSET)[attribute];
    auto starts = ints(state, state.sets.SETPARSTART);
    auto parents = ints(state, state.sets.PRIMPARENTS);
    for (int i = starts[set]; i < starts[set + 1]; ++i) sets.push_back(parents[i]);
    const bool primitive = sets.empty();
    if (primitive) sets = {set};
    int tuple[MAXSETDIM + 1];
    for (int member = 1; member <= ELEMENTS(state, attribute).count; ++member) {
      const int dimension = primitive ? 1 : MEMBERTUPLE(state, set, member, tuple);
      // Written at 1, since MEMBERTUPLE also counts from there and the copy below skips place 0.
      if (primitive) tuple[1] = member;
      members.emplace_back(tuple + 1, tuple + 1 + dimension);
    }
  }

  std::map<TUPLE, int> places() const {
    std::map<TUPLE, int> places;
    for (size_t i = 0; i < members.size(); ++i) places[members[i]] = int(i);
    return places;
  }
};

} // namespace

std::vector<int> OUTCOMEORDER(const ENGINESTATE& state, int values, int random, int probability) {
  const INDICES all(state, values), variables(state, random);
  std::vector<int> order(all.members.size());
  std::iota(order.begin(), order.end(), 0);
  const size_t width = variables.sets.size();
  if (all.sets.size() <= width) return order;
  const bool first = std::equal(variables.sets.begin(), variables.sets.end(), all.sets.begin()),
             last = std::equal(variables.sets.rbegin(), variables.sets.rend(), all.sets.rbegin());
  // The variable's sets must match at exactly one end. If they match at neither or at both, the
  // split would be undecided and the written order stands.
  if (first == last) return order;

  auto split = [&](const TUPLE& member) { // the outcome's part and the variable's
    const auto cut = first ? member.begin() + width : member.end() - width;
    const TUPLE front(member.begin(), cut), back(cut, member.end());
    return first ? std::pair(back, front) : std::pair(front, back);
  };
  const std::map<TUPLE, int> columns = variables.places();
  std::map<TUPLE, int> rows; // as the probabilities stand, if these belong to the outcomes' sets
  if (probability > 0)
    if (const INDICES chances(state, probability); chances.sets == split(all.sets).first)
      rows = chances.places();
  if (rows.empty()) {
    // Collects the distinct outcomes first; the map sorts them, so the numbers below follow rising
    // member numbers and not the order of the values.
    for (const TUPLE& member : all.members) rows[split(member).first];
    int number = 0;
    for (auto& [outcome, row] : rows) row = number++;
  }

  std::fill(order.begin(), order.end(), -1);
  for (size_t i = 0; i < all.members.size(); ++i) {
    const auto [outcome, variable] = split(all.members[i]);
    const auto column = columns.find(variable);
    const auto row = rows.find(outcome);
    if (row == rows.end() || column == columns.end()) return {};
    // With 3 variables, the second outcome (row 1) and the first variable (column 0) give place 3.
    const size_t place = row->second * columns.size() + column->second;
    if (place < order.size()) order[place] = int(i);
  }
  // A place still at -1 is an outcome without a value for some variable.
  return std::count(order.begin(), order.end(), -1) == 0 ? order : std::vector<int>();
}
