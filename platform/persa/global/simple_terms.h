// A problem taken apart into linear rows and simple terms: each a new column that is a function of one
// column, or the product or quotient of two. About such terms everything is known that a proof needs.
#pragma once

#include "platform/persa/global/curve.h"
#include "platform/persa/model/convexity.h"
#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

class PROGRAM;

enum TERMKIND : char {
  TERM_SUM,      // result = the rest of row a
  TERM_PRODUCT,  // result = a * b
  TERM_QUOTIENT, // result = a / b
  TERM_CURVE,    // result = curve( a)
  TERM_FORM,     // result = the form of part a
  TERM_SHARE     // a = result * b; where b is 0 any result will do
};

struct TERM {
  TERMKIND kind;
  int result, a, b;
  CURVE curve;
  // a and b are columns, b only of a product or a quotient.
  bool isSimple() const { return kind != TERM_SUM && kind != TERM_FORM && kind != TERM_SHARE; }
  template <class BODY>
  void eachColumn(BODY body) const {
    for (int j : {a, b})
      if (isSimple() && j >= 0) body(j);
  }
};

// Terms that are convex together though they may not be alone. They say
//   side * (sum of factor * column over `sum`) >= the tangent plane, at any point, of
// PART_QUADRATIC: side * sum of factor * first * second over `form`
// PART_POWERS: side * product of first ^ factor over `form`
// or, of a = factor * first + shift and so on, over `form` and `shift`, of
// PART_ENTROPY: a ln( a / b)
// PART_LOGSUM: ln( e^a + e^b ...)
// PART_NORM: the root of a^2 + b^2 ...
struct CONVEXPART {
  enum KIND : char { PART_QUADRATIC, PART_POWERS, PART_ENTROPY, PART_LOGSUM, PART_NORM } kind;
  int side; // 1: holds the sum up from below, -1: down from above
  std::vector<FORMENTRY> form = {};
  std::vector<std::pair<int, double>> sum = {};
  std::vector<double> shift = {};
  int row = -2;          // that the sum stands in; -1 the cost, -2 none
  bool isNeeded = false; // on this side
  int added = 0; // squares at the end of the sum that only make it convex: the others need their own terms
  template <class BODY>
  void eachColumn(BODY body) const {
    for (const FORMENTRY& entry : form)
      for (int j : {entry.first, entry.second})
        if (j >= 0) body(j);
  }
};

// An equation that says what a column of the problem's own is, as the costs that the objective consists of.
// Where only lower costs are better, it need not be held back from being greater. `held`: the sides on which
// its own bounds hold it back.
struct GIVEN {
  int column, row;
  char held;
};

enum SIDES : char { FROMBELOW = 1, FROMABOVE = 2 };

// A range for every column.
struct BOUNDS {
  std::vector<double> lower, upper;
  INTERVAL of(int column) const { return {lower[column], upper[column]}; }
  bool isFixed(int column) const { return lower[column] == upper[column]; }
  // Leaves what is within another range. False: nothing is, by more than rounding errors.
  bool cut(int column, INTERVAL to, bool isInteger);
};

// The whole numbers next to a bound, and room for rounding errors.
double roundedUp(double bound);
double roundedDown(double bound);

// The problem's own columns come first. It is a minimum: cost and constant are those of sense * objective.
struct SIMPLEPROBLEM {
  int originals = 0;
  std::vector<double> unit; // of the problem's own, in the user's: columns near 1 are proven soonest
  BOUNDS bounds;            // without end: +-ENDLESS
  std::vector<char> isInteger;
  std::vector<double> cost;
  double constant = 0;
  MATRIX rows; // the problem's, and one for each TERM_SUM
  std::vector<double> rowLower, rowUpper;
  std::vector<char> isSum; // by row: it only says what a TERM_SUM is
  std::vector<TERM> terms; // each after those that it depends on
  std::vector<GIVEN> given;
  std::vector<CONVEXPART> parts;
  std::vector<char> needs; // by column: on which sides it has to be held back from leaving its term (SIDES)

  std::vector<int> switches; // by column: a 0/1 column without which it is 0, or -1

  bool isEmpty = false; // somewhere a column can have no value

  int columns() const { return int(isInteger.size()); }
  // The entries are pairs of a column and its factor.
  template <class ENTRIES>
  void addRow(const ENTRIES& entries, double low, double high, bool saysWhatSumIs) {
    rows.add(entries);
    rows.closeLine();
    isSum.push_back(saysWhatSumIs);
    rowLower.push_back(low);
    rowUpper.push_back(high);
  }
  // Its entries, as those of a row.
  auto objective() const {
    return std::views::iota(0, columns()) | std::views::transform([this](int j) {
             return MATRIX::ENTRY{j, cost[j]};
           });
  }
  // A new column that is the result of a term.
  int addTerm(TERMKIND kind, int a, int b, const CURVE& curve, INTERVAL range, bool isInteger);
  bool isBinary(int column) const {
    return isInteger[column] && bounds.lower[column] >= 0 && bounds.upper[column] <= 1;
  }
  // The least that the objective can be there, as far as its columns alone tell.
  double leastIn(const BOUNDS& box) const;
  // The value of every column, from those of the problem's own in the user's units; and the way back.
  std::vector<double> evaluated(const std::vector<double>& x) const;
  std::vector<double> inUsersUnits(const std::vector<double>& x) const;
  bool isNeeded(int column, int side) const { return needs[column] & (side > 0 ? FROMBELOW : FROMABOVE); }
  // Finds out the needs, with the bounds of the moment. True: the problem is convex, but for its integers.
  bool markNeeds();
};

// What an entry of a form can be while its columns are in these ranges.
inline INTERVAL rangeOfEntry(const FORMENTRY& entry, INTERVAL first, INTERVAL second) {
  return entry.factor * (entry.first == entry.second ? CURVE{CURVE_POWER, 2}.range(first) : first * second);
}

// How much is done to find convex parts: PAR_BOXTERMS's values.
enum REFORMULATION { TERMSONLY = 0, SHAREDPOWERS = 2, QUADRATICPARTS = 6, ALLPARTS = 18 };

// More terms than this would keep a search from ever finishing its first box.
inline constexpr size_t MOSTTERMS = 200'000;

// None when the problem has functions that no term stands for, or too many terms. Without `units` they are
// all 1.
std::optional<SIMPLEPROBLEM> withSimpleTerms(const PROBLEM& problem, int reformulation,
                                             std::vector<double> units = {}, size_t mostTerms = MOSTTERMS);

// Units in which the columns are near 1, from where solutions can be and, if there is one, a point that is
// about as large as they are.
std::vector<double> unitsFor(const SIMPLEPROBLEM& simple, const BOUNDS& box, const std::vector<double>& x,
                             double farthest);

// Whether a nonlinear problem is convex where it is feasible, but for its integers.
bool isConvexWhereFeasible(PROGRAM& program);

// The problem with the edges of functions as bounds, as X >= 2 of a root of X - 2; none if it has them
// already. Searches would creep along such an edge, or look for points beyond it.
std::optional<PROBLEM> withinDomains(const PROBLEM& problem);

} // namespace persa
