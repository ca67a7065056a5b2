// Linear equations: whether one says nothing new, and what solves them.
#pragma once

#include "platform/persa/model/row_check.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <utility>
#include <vector>

namespace persa {

class EQUATIONS {
public:
  // Next to an equation's largest coefficient, `nothing` may be left by rounding.
  EQUATIONS(int columns, double nothing) : rest(columns), nothing(nothing) {}

  // Gauss's elimination, one equation after another. If the terms, pairs of a column and its factor, follow
  // from earlier ones: what these leave of the right side. It has to be 0, or they contradict each other.
  template <class TERMS>
  std::optional<ROWVALUE> add(const TERMS& terms, ROWVALUE end = {}) {
    double most = 0;
    for (auto [column, factor] : terms) {
      rest[column] += factor;
      most = std::max(most, std::abs(factor));
    }
    for (const EQUATION& other : all) {
      const auto [pivot, value] = other.terms[0];
      const double share = rest[pivot] / value;
      if (share == 0) continue;
      for (auto [column, factor] : other.terms) rest[column] -= share * factor;
      rest[pivot] = 0;
      end.add(-share * other.end);
    }
    EQUATION left{{}, end.value};
    for (size_t j = 0; j < rest.size(); ++j) {
      const double factor = std::exchange(rest[j], 0);
      if (std::abs(factor) <= nothing * most) continue;
      left.terms.push_back({int(j), factor});
      if (std::abs(factor) > std::abs(left.terms[0].second)) std::swap(left.terms[0], left.terms.back());
    }
    if (left.terms.empty()) return end;
    all.push_back(std::move(left));
    return {};
  }

  // What solves all. Columns that they leave open are 0.
  std::vector<double> solution() const {
    std::vector<double> x(rest.size());
    for (const EQUATION& one : std::views::reverse(all)) {
      double left = one.end;
      for (auto [column, factor] : one.terms) left -= factor * x[column];
      x[one.terms[0].first] = left / one.terms[0].second;
    }
    return x;
  }

private:
  struct EQUATION {
    std::vector<std::pair<int, double>> terms; // the largest first
    double end;
  };
  std::vector<EQUATION> all;
  std::vector<double> rest; // of the terms, by column
  const double nothing;
};

} // namespace persa
