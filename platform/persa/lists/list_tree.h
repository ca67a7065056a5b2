// An instruction list as the tree that it stands for.
#pragma once

#include "platform/numerics/interval.h"
#include "platform/persa/model/model.h"

#include <initializer_list>

namespace persa {

// A value of a list and the values it is computed from, which stand right before it from `first` on.
struct LISTNODE {
  int opcode, operand, first;
  std::vector<int> arguments;
  bool operator==(const LISTNODE&) const = default;
};

// Whether one of these functions stands in a list.
bool hasAny(const LISTS& lists, int list, std::initializer_list<int> opcodes);
// Or in any list.
bool hasAny(const LISTS& lists, std::initializer_list<int> opcodes);
// Whether one with such traits does.
bool hasAny(const LISTS& lists, int list, unsigned traits);

// The whole list's value comes last.
std::vector<LISTNODE> readTree(const LISTS& lists, int list);

// The values that each node can have while columns keep their bounds, as far as it is simple.
std::vector<INTERVAL> rangesOf(const std::vector<LISTNODE>& nodes, const std::vector<double>& number,
                               const LARGELIST<double>& lower, const LARGELIST<double>& upper);

// How a node moves with one of its arguments: 1 with it, -1 against it, 0 either way, or nobody knows.
int directionOf(const std::vector<INTERVAL>& ranges, const LISTNODE& node, int argument);

} // namespace persa
