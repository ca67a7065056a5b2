/*
 * Collects from the compiled instructions which scalars and attributes each submodel names, and
 * uses the lists for two ends. NAMEDVARIABLES visits the variables of the submodels being solved.
 * NOTESOLVE and NOTELATE keep the list of statements that come after a solve they belong to:
 * NOTELATE adds only what a submodel solved earlier names, and NOTESOLVE takes away what the new
 * solve covers. NOTEASSIGNED feeds the set of attributes with given values, which NAMEDVARIABLES
 * consults for the whole model.
 */
#include "engine/executors/named_objects.h"

#include <algorithm>
#include <utility>

#include "engine/core/attribute_elements.h"
#include "engine/executors/model_queries.h"
#include "engine/executors/opcodes.h"

namespace {

// Needs rising numbers, which sortOnce provides at the end of NAMEDBY.
bool holds(const std::vector<int>& numbers, int number) {
  return std::binary_search(numbers.begin(), numbers.end(), number);
}

void sortOnce(std::vector<int>& numbers) {
  std::sort(numbers.begin(), numbers.end());
  numbers.erase(std::unique(numbers.begin(), numbers.end()), numbers.end());
}

[[nodiscard]] bool names(ENGINESTATE& state, int submodel, const LATESTATEMENT& late) {
  // Statements outside of submodels belong to 0 alone, whatever they name.
  if (late.kind == LATESTATEMENT::WHOLE) return submodel == 0;
  const NAMEDOBJECTS& named = NAMEDBY(state, submodel);
  return holds(late.kind == ITEM_SCALAR ? named.scalars : named.attributes, late.number);
}

std::vector<int> solving(const ENGINESTATE& state) {
  return state.solution.SUBMODELS.empty() ? std::vector<int>{0} : state.solution.SUBMODELS;
}

int attributeOf(const ENGINESTATE& state, const VIEW<int>& code, int at) {
  // The instruction holds the attribute's place in its set, from 1, and then the set: place 3 of a
  // set whose attributes start at 7 is attribute 9.
  return ints(state, state.sets.SETATTRSTART)[code[at + 2]] + code[at + 1] - 1;
}

// While CALC goes on, an attribute that got values in DATA or gets them there isn't the solver's.
bool isGiven(const ENGINESTATE& state, int attribute) {
  if (state.solution.SOLVEDEPTH <= 1) return false;
  if (state.program.ASSIGNED.contains(attribute)) return true;
  auto kind = ints(state, state.vars.VARSTATE);
  const ELEMENTS elements(state, attribute);
  // One element with such a state is enough to count the whole attribute as given.
  for (int member = 0; member < elements.count; ++member)
    if (kind[elements[member]] >= VS_ASK) return true;
  return false;
}

} // namespace

// Works as a cache: named.expressions tells how far the code has been read, so a later call reads
// only the expressions added since.
const NAMEDOBJECTS& NAMEDBY(ENGINESTATE& state, int submodel) {
  NAMEDOBJECTS& named = state.program.NAMED[submodel];
  if (named.expressions == state.program.NUMEXP) return named;
  auto code = ints(state, state.program.INSTRLIST), start = ints(state, state.program.EXPRSTART);
  std::vector<char> seen(state.vars.NSCALARVARS + 1);
  while (named.expressions < state.program.NUMEXP) {
    const int e = ++named.expressions;
    if (SUBMODELOF(state, e) != submodel) continue;
    // The starts can be negative; only their size is the place in the code.
    for (int at = std::abs(start[e]), end = std::abs(start[e + 1]); at < end; at += INSTRWORDS(code, at)) {
      // `seen` keeps repeats within this call out of the list. It starts empty in each call, so
      // sortOnce still has to remove those from earlier ones.
      if (code[at] == OP_PUSHV && !std::exchange(seen[code[at + 1]], 1))
        named.scalars.push_back(code[at + 1]);
      if (code[at] == OP_PUSHS) named.attributes.push_back(attributeOf(state, code, at));
    }
  }
  sortOnce(named.scalars);
  sortOnce(named.attributes);
  return named;
}

void NAMEDVARIABLES(ENGINESTATE& state, const std::function<void(int)>& visit) {
  auto visitAll = [&](int attribute) {
    // The set has no variables to visit.
    if (ints(state, state.sets.SETVARSTART)[ints(state, state.sets.ATTRSET)[attribute]] < 1) return;
    const ELEMENTS elements(state, attribute);
    for (int member = 0; member < elements.count; ++member) visit(elements[member]);
  };
  for (int submodel : solving(state)) {
    const NAMEDOBJECTS& named = NAMEDBY(state, submodel);
    for (int variable : named.scalars) visit(variable);
    for (int attribute : named.attributes) visitAll(attribute);
    // Runs for the whole model only. Attributes that are named were visited above even if they are
    // given; isGiven holds back just the unnamed ones. A variable that several submodels name is
    // visited once for each.
    for (int attribute = 1; submodel == 0 && attribute <= state.sets.NATTRS; ++attribute)
      if (!holds(named.attributes, attribute) && !isGiven(state, attribute)) visitAll(attribute);
  }
}

// Lists a statement's objects in the order of the code, then notes as many from the front as the
// closing instruction gives values. In A = B + X the list is A, B, 0 and the count 1, so only A is
// noted.
void NOTEASSIGNED(ENGINESTATE& state, int first) {
  auto code = ints(state, state.program.INSTRLIST);
  std::vector<int> objects; // that the statement names outside of subscripts: an attribute, or 0
  int subscripts = 0;
  for (int at = first; at <= state.program.NUMINS; at += INSTRWORDS(code, at)) {
    std::size_t targets = 0;
    switch (code[at]) {
    case OP_BEGROW: objects.clear(); break;
    case OP_BEGSUBSCR: ++subscripts; break;
    case OP_ENDSUBSCR: --subscripts; break;
    case OP_PUSHV:
      // A scalar is never noted itself, but its 0 keeps the count right: X = B takes the 0 and
      // leaves B alone.
      if (subscripts == 0) objects.push_back(0);
      break;
    case OP_PUSHS:
      if (subscripts == 0) objects.push_back(attributeOf(state, code, at));
      break;
    case OP_PSHATREF: objects.push_back(code[at + 1]); break;
    case OP_RANK: targets = 1; break;
    case OP_ENDROW: targets = code[at + 1] == ROW_EQ; break;
    default:
      if (FINDOPCODE(code[at])->operands[0] == 'L' && code[at + 1] == 0)
        targets = code[at + 2]; // a data link
    }
    // Cut to the list's length, as the count may come from the code. A 0 that gets in matches no
    // attribute, since these count from 1.
    state.program.ASSIGNED.insert(objects.begin(), objects.begin() + std::min(targets, objects.size()));
  }
}

void NOTESOLVE(ENGINESTATE& state) {
  // Each submodel is marked as solved, and the late statements that it names are dropped, as this
  // solve takes them up.
  for (int submodel : solving(state)) {
    state.program.SOLVED.insert(submodel);
    std::erase_if(state.program.LATE,
                  [&](const LATESTATEMENT& late) { return names(state, submodel, late); });
  }
}

void NOTELATE(ENGINESTATE& state, int kind, int number) {
  LATESTATEMENT late = {kind, number, state.program.STATEMENT};
  // Before the first solve SOLVED is empty and nothing is noted. Returning at the first match
  // enters a statement once, even if several solved submodels name it.
  for (int submodel : state.program.SOLVED)
    if (names(state, submodel, late)) return state.program.LATE.push_back(std::move(late));
}
