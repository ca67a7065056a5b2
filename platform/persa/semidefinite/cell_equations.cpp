/*
 * Makes linear equations fit for an interior method and later completes its answer for what was
 * taken out. First replace() eliminates the free cells from equations and goal, then
 * dropRepeated() looks for dependent equations among those still kept, and restore() works back
 * from the solver's values. Equations are only marked as not kept, never erased, because the
 * stored replacements refer to them by index.
 */
#include "platform/persa/semidefinite/cell_equations.h"

#include "platform/persa/local/equations.h"
#include "platform/persa/model/like_terms.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace persa {

namespace {

// The equations that may follow from others: each of their cells stands in another one too.
std::vector<int> entangled(const std::vector<CELLEQUATION>& all, int cells) {
  std::vector<std::vector<int>> uses(cells);
  std::vector<int> count(cells), alone;
  std::vector<char> isOut(all.size());
  for (size_t k = 0; k < all.size(); ++k)
    for (const CELLTERM& term : all[k].terms)
      if (all[k].isKept) uses[term.cell].push_back(int(k)), ++count[term.cell];
  for (int cell = 0; cell < cells; ++cell)
    if (count[cell] == 1) alone.push_back(cell);
  // An equation with a cell that no other has cannot follow from the others. Taking it out may
  // leave another cell with one user: of {1,2} and {2,3} both go, but with {3,1} added all three
  // stay.
  while (!alone.empty()) {
    const int cell = alone.back();
    alone.pop_back();
    for (int k : uses[cell]) {
      if (isOut[k]) continue;
      isOut[k] = true;
      for (const CELLTERM& term : all[k].terms)
        if (--count[term.cell] == 1) alone.push_back(term.cell);
    }
  }
  std::vector<int> left;
  for (size_t k = 0; k < all.size(); ++k)
    if (all[k].isKept && !isOut[k]) left.push_back(int(k));
  return left;
}

} // namespace

CELLEQUATION::CELLEQUATION(std::vector<CELLTERM> from, double rhs)
    : terms(std::move(from)), rhs(rhs), size(std::max(1.0, std::abs(rhs))) {
  // at() and subtract() rely on terms sorted by cell, each once.
  addUpAlike(terms, &CELLTERM::cell, &CELLTERM::value);
}

double CELLEQUATION::at(int cell) const {
  const auto found = std::ranges::lower_bound(terms, cell, {}, &CELLTERM::cell);
  return found != terms.end() && found->cell == cell ? found->value : 0;
}

void CELLEQUATION::subtract(double factor, const CELLEQUATION& other) {
  constexpr double ROUNDING = 1e-13;
  std::vector<CELLTERM> sum;
  auto own = terms.begin();
  for (const CELLTERM& term : other.terms) {
    while (own != terms.end() && own->cell < term.cell) sum.push_back(*own++);
    const double before = own != terms.end() && own->cell == term.cell ? own++->value : 0,
                 taken = factor * term.value;
    // What cancels but for rounding must vanish, or an eliminated cell would seem to be still in
    // use: 0.3 - 3 * 0.1 leaves about 6e-17, which is dropped.
    if (std::abs(before - taken) > ROUNDING * std::abs(taken)) sum.push_back({term.cell, before - taken});
  }
  sum.insert(sum.end(), own, terms.end());
  terms = std::move(sum);
  rhs -= factor * other.rhs;
  size = std::max(size, std::abs(factor * other.rhs));
}

bool CELLEQUATIONS::replace(const std::vector<int>& freeCells) {
  constexpr double STABLE = 0.01; // next to the largest factor of a cell
  std::map<int, std::vector<int>> uses;
  for (int cell : freeCells) uses[cell];
  auto note = [&](int k, const std::vector<CELLTERM>& terms) {
    for (const CELLTERM& term : terms)
      if (auto found = uses.find(term.cell); found != uses.end()) found->second.push_back(k);
  };
  for (size_t k = 0; k < all.size(); ++k) note(int(k), all[k].terms);
  for (int cell : freeCells) {
    std::vector<int> users = std::move(uses[cell]);
    uses.erase(cell);
    std::sort(users.begin(), users.end());
    users.erase(std::unique(users.begin(), users.end()), users.end());
    // The lists are only candidates: a subtraction may have cancelled the cell, or its equation
    // may be used up.
    std::erase_if(users, [&](int k) { return !all[k].isKept || all[k].at(cell) == 0; });
    if (users.empty()) {
      if (goal.at(cell) != 0) return false;
      continue;
    }
    double most = 0;
    for (int k : users) most = std::max(most, std::abs(all[k].at(cell)));
    // The shortest equation adds the fewest new terms to others, but dividing by a tiny factor
    // would magnify errors: next to a factor of 5, one below 0.05 is passed over.
    int chosen = -1;
    for (int k : users)
      if (std::abs(all[k].at(cell)) >= STABLE * most &&
          (chosen < 0 || all[k].terms.size() < all[chosen].terms.size()))
        chosen = k;
    CELLEQUATION& by = all[chosen];
    const double factor = by.at(cell);
    by.isKept = false;
    REPLACED one{cell, chosen, goal.at(cell) / factor, {}};
    if (one.goalShare != 0) goal.subtract(one.goalShare, by);
    for (int k : users) {
      if (k == chosen) continue;
      one.shares.push_back({k, all[k].at(cell) / factor});
      all[k].subtract(one.shares.back().second, by);
      // The subtraction may have brought other free cells into this equation.
      note(k, by.terms);
    }
    replaced.push_back(std::move(one));
  }
  return true;
}

bool CELLEQUATIONS::dropRepeated(int cells) {
  constexpr double NOTHING = 1e-10, CLOSE = 1e-6;
  EQUATIONS others(cells, NOTHING);
  for (int k : entangled(all, cells)) {
    const std::optional<ROWVALUE> left = others.add(all[k].terms, {all[k].rhs, all[k].size});
    // With a size of 1000, a remainder up to 0.001 counts as rounding; more is a contradiction.
    if (left && std::abs(left->value) > CLOSE * left->size) return false;
    all[k].isKept = !left;
  }
  return true;
}

void CELLEQUATIONS::restore(std::vector<double>& value, std::vector<double>& multiplier) const {
  // Backwards, since an equation may hold cells that were replaced after its own, and its price
  // needs the multipliers of equations chosen later. With goalShare 2, a share of 3 and that
  // equation's multiplier 0.5, the price is 0.5.
  for (size_t k = replaced.size(); k-- > 0;) {
    const REPLACED& one = replaced[k];
    const CELLEQUATION& by = all[one.equation];
    double rest = by.rhs, price = one.goalShare;
    for (const CELLTERM& term : by.terms)
      if (term.cell != one.cell) rest -= term.value * value[term.cell];
    for (auto [equation, share] : one.shares) price -= share * multiplier[equation];
    value[one.cell] = rest / by.at(one.cell);
    multiplier[one.equation] = price;
  }
}

} // namespace persa
