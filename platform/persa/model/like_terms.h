// Terms that are alike, as 2 * X and 3 * X.
#pragma once

#include "platform/numerics/rounded.h"

#include <algorithm>
#include <functional>

namespace persa {

// Puts terms in order of what they count, and adds up the numbers of those that count the same. What cancels
// out is gone, and so is what rounding has left of it.
template <class TERMS, class WHAT, class NUMBER>
void addUpAlike(TERMS& terms, WHAT what, NUMBER number) {
  if (!std::ranges::is_sorted(terms, {}, what)) std::ranges::stable_sort(terms, {}, what);
  size_t kept = 0;
  for (size_t i = 0; i < terms.size(); ++kept) {
    if (i != kept) terms[kept] = std::move(terms[i]);
    ROUNDED sum = terms[kept].*number;
    for (++i; i < terms.size() && std::invoke(what, terms[kept]) == std::invoke(what, terms[i]); ++i)
      sum += terms[i].*number;
    terms[kept].*number = sum;
  }
  terms.resize(kept);
  std::erase_if(terms, [&](const auto& term) { return term.*number == 0; });
}

} // namespace persa
