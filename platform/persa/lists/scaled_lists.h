// Instruction lists in other units. Not only columns get them, but every value on the way: a tiny error that
// is squared would else be lost before it comes to be multiplied.
#pragma once

#include "platform/persa/lists/list_tree.h"

namespace persa {

// A power of two, which keeps all digits; 1 for nothing.
double unitOf(double size);

class SCALEDLISTS {
public:
  // `unit` has one for each column, `point` the sizes to expect. All must outlive this.
  SCALEDLISTS(const LISTS& lists, const std::vector<double>& unit, const std::vector<double>& point)
      : result{{}, lists.number, {}, {}}, lists(lists), unit(unit), point(point) {}

  // How large the terms of a list are at the point: differences count as large as what they are made of.
  double sizeOf(int list);
  // Writes the next list so that its value counts in a unit of its own, at most `most`; answers this.
  double add(double most);

  LISTS result;

private:
  double sizeOfNode(const LISTNODE& node);
  double scaleArguments(const LISTNODE& node, double wanted);
  void multiply(double factor);

  const LISTS& lists;
  const std::vector<double>&unit, &point;
  std::vector<LISTNODE> nodes;
  std::vector<double> value, size,
      factor; // by node: at the point; that of its terms; what it is multiplied by
};

} // namespace persa
