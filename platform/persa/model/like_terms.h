// Terms that are alike, as 2 * X and 3 * X.
#pragma once

#include <algorithm>
#include <functional>

namespace persa {

// Puts terms in order of what they count, and adds up the numbers of those that count the same. What cancels
// out is gone.
template <class TERMS, class WHAT, class NUMBER>
void addUpAlike(TERMS& terms, WHAT what, NUMBER number) {
  if (!std::ranges::is_sorted(terms, {}, what)) std::ranges::stable_sort(terms, {}, what);
  size_t kept = 0;
  for (auto& term : terms) {
    if (kept && std::invoke(what, terms[kept - 1]) == std::invoke(what, term))
      terms[kept - 1].*number += term.*number;
    else if (&terms[kept++] != &term)
      terms[kept - 1] = std::move(term);
  }
  terms.resize(kept);
  std::erase_if(terms, [&](const auto& term) { return term.*number == 0; });
}

} // namespace persa
