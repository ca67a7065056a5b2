// What hangs together, directly or through others.
#pragma once

#include <algorithm>
#include <numeric>
#include <vector>

namespace persa {

class GROUPS {
public:
  explicit GROUPS(int members) : next(members) { std::iota(next.begin(), next.end(), 0); }

  // The first member of the group that this one belongs to.
  int of(int member) {
    while (next[member] != member) member = next[member] = next[next[member]];
    return member;
  }
  void join(int a, int b) {
    a = of(a);
    b = of(b);
    next[std::max(a, b)] = std::min(a, b);
  }

private:
  std::vector<int> next; // in the same group, itself for the first
};

} // namespace persa
