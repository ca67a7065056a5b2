// Columns that one row defines, and that stand only in the objective besides, as in MIN = S; S = ...: the
// definition goes into the objective itself. There it holds to the last digit in any units, and can be seen
// to be convex.
#pragma once

#include "platform/numerics/interval.h"
#include "platform/persa/lists/evaluator.h"

#include <optional>

namespace persa {

class DEFINITIONS {
public:
  // Both must outlive the definitions.
  DEFINITIONS(MODEL& model, const PROBLEM& problem);

  // The problem without them: their columns are 0, their rows empty. None where that would not help.
  std::optional<PROBLEM> written();

  // Gives the columns the values that the others define.
  void complete(std::vector<double>& x);
  // The same for all that a solve of the written problem has found.
  void complete(RESULT& result);

private:
  struct DEFINITION {
    int column, row;
    double factor; // of the column in the row
  };
  template <class BODY>
  void eachColumn(int row, BODY body) const;
  void find();
  bool isDefined(int column, DEFINITION& definition);
  bool canStandFor(int column, const DEFINITION& definition);
  INTERVAL rangeOf(const DEFINITION& definition);
  bool write(int list, int own, LISTS& lists, size_t most) const;

  MODEL& model;
  const PROBLEM& problem;
  std::vector<DEFINITION> definitions; // each may depend on later ones
  std::vector<int> place;              // by column: of its definition, or -1
  std::vector<int> entries;            // by column: in rows that define nothing
  std::vector<char> defines;           // by row
  std::vector<double> cost;            // by column: what the objective changes by, if it is linear in it
  std::vector<char> isBent;            // by column: it isn't
  LARGELIST<double> lower, upper;
  std::optional<EVALUATOR> evaluator;
};

} // namespace persa
