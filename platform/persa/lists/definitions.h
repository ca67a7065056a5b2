// Columns that one row defines, and that stand only in the objective besides, as in MIN = S; S = ...: the
// definition goes into the objective itself. There it holds to the last digit in any units, and can be seen
// to be convex. The column is 0 then, and its row empty.
#pragma once

#include "platform/numerics/interval.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/lists/rewritten.h"

namespace persa {

class DEFINITIONS : public REWRITTEN {
public:
  // Both must outlive the definitions. For a fit, deviations go into the squares, too, however many columns
  // they consist of.
  DEFINITIONS(MODEL& model, const PROBLEM& problem, bool isFit = false);

  void restore(std::vector<double>& x, double& objective) override;
  void restore(RESULT& result) override;

private:
  struct DEFINITION {
    int column, row;
    double factor;      // of the column in the row
    char rest = 'N';    // the type of what is left of the row
    double fixedAt = 0; // the column's bound that it then holds
  };

  template <class BODY>
  void eachColumn(int row, BODY body) const;
  bool hasKinks(int row) const;
  [[nodiscard]] bool find();
  void takeIn(const DEFINITION& definition, std::vector<int>& open);
  [[nodiscard]] bool isDefined(int column, DEFINITION& definition);
  [[nodiscard]] bool canStandFor(int column, DEFINITION& definition);
  INTERVAL rangeOf(const DEFINITION& definition);
  std::optional<PROBLEM> written(MODEL& model) const;
  [[nodiscard]] bool write(const LISTS& old, int list, int own, LISTS& lists, size_t most, bool isRest) const;

  const PROBLEM& whole;
  const bool isFit;
  std::vector<DEFINITION> definitions; // each may depend on later ones
  std::vector<int> place;              // by column: of its definition, or -1
  std::vector<int> entries;            // by column: in rows that define nothing
  std::vector<char> defines;           // by row
  std::vector<double> cost;            // by column: what the objective changes by, if it is linear in it
  std::vector<char> isBent, isKinked;  // by column: it isn't; there may be a corner
  LARGELIST<double> lower, upper;
  std::optional<EVALUATOR> evaluator;
};

} // namespace persa
