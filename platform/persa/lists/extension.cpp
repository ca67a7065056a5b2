/*
 * Expresses semicontinuous columns, sets and forbidden points as linear rows with binary columns,
 * and cuts results back to the model's size afterwards. EXTENDER does all its work in the
 * constructor, on a copy of the model's problem. It first settles the bounds of the columns
 * concerned, then lets impliedBounds tighten separate copies of them, and last adds the helpers,
 * whose coefficients come from those copies. Helpers are appended, so the model's own indices stay
 * valid and forgetHelpers can simply shorten the vectors.
 */
#include "platform/persa/lists/extension.h"

#include "platform/numerics/interval.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>

namespace persa {

SEMICONTINUOUS withinBounds(const PROBLEM& problem, SEMICONTINUOUS range) {
  const double lower = problem.lower[range.column], upper = problem.upper[range.column];
  // A range of -5 to 10 would lose its negative part if a lower bound of 0 counted here. Other
  // bounds do cut: 0 to 40 turns a range of 5 to 100 into 5 to 40.
  if (lower == 0 && upper >= INFINITE) return range;
  return {range.column, std::max(range.lower, lower), std::min(range.upper, upper)};
}

void impliedBounds(const PROBLEM& problem, LARGELIST<double>& lower, LARGELIST<double>& upper) {
  constexpr int PASSES = 5;
  const MATRIX& rows = problem.byRow;
  // A bound found in one row may let another row imply one, so passes repeat until nothing changes
  // or the limit is reached. With the shortcut off, the bounds stay as they came.
  bool changed = isTaken(SHORTCUT::IMPLIEDBOUNDS);
  for (int pass = 0; pass < PASSES && changed; ++pass) {
    changed = false;
    for (int i = 0; i < problem.rows(); ++i) {
      if (problem.rowKind[i] != LINEAR || problem.rowType[i] == 'N') continue;
      // The sum lies below (sign 1) or above (sign -1) the right-hand side.
      for (int sign : {1, -1}) {
        // An equation goes through both signs, an inequality through one.
        if (problem.rowType[i] == (sign == 1 ? 'G' : 'L')) continue;
        double least = 0; // of sign x the sum, but for columns without a bound
        // Terms may cancel in the sum, so the tolerance for rounding grows with their magnitudes
        // instead.
        double size = std::abs(problem.rhs[i]);
        int unbounded = 0;
        for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
          double a = sign * rows.value[k], end = a > 0 ? lower[rows.index[k]] : upper[rows.index[k]];
          if (std::abs(end) >= INFINITE)
            ++unbounded;
          else
            least += a * end, size += std::abs(a * end);
        }
        // With two open ends no column gets a bound. With one, only that column can, since the
        // rest of the sum is known. In 2x + 3y <= 12 with both columns from 0, least is 0, which
        // gives x <= 6 and y <= 4.
        if (unbounded > 1) continue;
        for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
          int j = rows.index[k];
          double a = sign * rows.value[k], end = a > 0 ? lower[j] : upper[j];
          bool isOpen = std::abs(end) >= INFINITE;
          double& bound = a > 0 ? upper[j] : lower[j];
          const bool isAlone = rows.begin[i + 1] == rows.begin[i] + 1;
          if ((unbounded && !isOpen) || (std::abs(bound) < INFINITE && !isAlone)) continue;
          double implied = (sign * problem.rhs[i] - (isOpen ? least : least - a * end)) / a;
          // An equal bound must not count as a change, or the passes would go on for nothing.
          if (std::abs(implied) >= INFINITE || (a > 0 ? implied >= bound : implied <= bound)) continue;
          // Rounding errors may seem to leave a column no value.
          if (const double beyond = a * (end - implied); beyond > 0 && beyond <= ROUNDINGERROR * size) implied = end;
          bound = implied;
          changed = true;
        }
      }
    }
  }
}

namespace {

class EXTENDER {
public:
  EXTENDER(const MODEL& model, double room)
      : problem(model.problem), bigM(room * model.parameters[PAR_BIGM]), lower(problem.lower),
        upper(problem.upper) {
    problem.sets = SETS();
    problem.semicontinuous.clear();
    for (const SEMICONTINUOUS& semi : model.problem.semicontinuous) {
      int j = semi.column;
      // The bounds have to admit 0 besides the range, so 5 to 40 becomes 0 to 40. The gap between
      // is left to the rows of addSemicontinuous.
      const SEMICONTINUOUS range =
          withinBounds(problem, {j, std::min(0.0, semi.lower), std::max(0.0, semi.upper)});
      lower[j] = problem.lower[j] = range.lower;
      upper[j] = problem.upper[j] = range.upper;
    }
    const SETS& sets = model.problem.sets;
    for (int set = 0; set < sets.count(); ++set)
      for (int k = sets.begin[set]; sets.kind[set] == SET_ONE && k < sets.begin[set + 1]; ++k) {
        int j = sets.column[k];
        problem.columnType[j] = 'B';
        lower[j] = problem.lower[j] = std::max(problem.lower[j], 0.0);
        upper[j] = problem.upper[j] = std::min(problem.upper[j], 1.0);
      }
    // This has to follow the changes of bounds above, which it starts from. What it finds goes
    // into coefficients, while the problem keeps its own bounds.
    impliedBounds(problem, lower, upper);

    for (const SEMICONTINUOUS& semi : model.problem.semicontinuous) addSemicontinuous(semi);
    for (int set = 0; set < sets.count(); ++set)
      addSet(sets.kind[set], sets.cardinality.empty() ? 0 : sets.cardinality[set],
             {sets.column.begin() + sets.begin[set], sets.column.begin() + sets.begin[set + 1]});
    for (const std::vector<double>& point : model.foundPoints) forbid(point);
    // The helpers were added by row, so the view by column is rebuilt once they are all there.
    problem.byColumn = transposed(problem.byRow, problem.columns());
  }

  PROBLEM problem;

private:
  int addBinary() {
    problem.cost.push_back(0);
    return addColumn(problem, 'B', 0, 1);
  }

  void addRow(char type, const std::vector<std::pair<int, double>>& terms, double rhs) {
    problem.byRow.add(terms);
    problem.closeRow(type, rhs);
    // The other structures that are kept by row get an empty entry too, or their indices would
    // fall behind the rows.
    if (problem.nonlinear.nonzeros() > 0) problem.nonlinear.closeLine();
    if (!problem.lists.length.empty()) {
      problem.lists.begin.push_back(0);
      problem.lists.length.push_back(0);
    }
  }

  // Only where nothing limits a column does the large number stand for its end.
  double highEnd(double end) const { return end < INFINITE ? end : std::max(bigM, 1.0); }

  // Rows by which a column is 0 unless one of the indicators is 1.
  void bindTo(int column, const std::vector<int>& indicators) {
    // For a column from -3 to 8 and indicator y the rows are x - 8y <= 0 and x + 3y >= 0: y = 0
    // leaves x only 0, y = 1 leaves it the whole range.
    const double high = highEnd(upper[column]), low = -highEnd(-lower[column]);
    std::vector<std::pair<int, double>> terms{{column, 1}};
    if (high != 0)
      for (int indicator : indicators) terms.push_back({indicator, -high});
    addRow('L', terms, 0);
    // The problem's own lower bound already says this. The implied one in `lower` would not do for
    // the test, as the problem doesn't contain it.
    if (problem.lower[column] >= 0 && low <= 0) return;
    terms.resize(1);
    if (low != 0)
      for (int indicator : indicators) terms.push_back({indicator, -low});
    addRow('G', terms, 0);
  }

  void addSemicontinuous(const SEMICONTINUOUS& semi) {
    const int indicator = addBinary();
    // With a range of 5 to 40 the rows are x <= 40y and x >= 5y, so x is 0 or within the range.
    // Where the large number stands in for a missing end, it may be less than semi.lower, and y =
    // 1 would then be impossible without the outer maximum.
    const double high = std::max(highEnd(std::min(semi.upper, upper[semi.column])), semi.lower);
    addRow('L', {{semi.column, 1}, {indicator, -high}}, 0);
    addRow('G', {{semi.column, 1}, {indicator, -semi.lower}}, 0);
  }

  // 1 when the column is not 0. A binary column says so itself.
  int indicatorOf(int column) {
    if (problem.isInteger(column) && problem.lower[column] >= 0 && problem.upper[column] <= 1) return column;
    int indicator = addBinary();
    bindTo(column, {indicator});
    return indicator;
  }

  void addSet(int kind, int cardinality, const std::vector<int>& members) {
    std::vector<std::pair<int, double>> sum;
    // Members a, b, c get the pairs ab and bc: a is bound to ab, b to both, c to bc. A single
    // member has no pair and would be held at 0, so it takes the general way below.
    if (kind == SET_SOS2 && members.size() > 1) {
      // One indicator for each pair of neighbours, one pair at most.
      std::vector<int> pairs;
      for (size_t k = 0; k + 1 < members.size(); ++k) {
        pairs.push_back(addBinary());
        sum.push_back({pairs.back(), 1});
      }
      for (size_t k = 0; k < members.size(); ++k) {
        std::vector<int> around;
        if (k > 0) around.push_back(pairs[k - 1]);
        if (k < pairs.size()) around.push_back(pairs[k]);
        bindTo(members[k], around);
      }
    } else if (kind == SET_ONE) {
      for (int column : members) sum.push_back({column, 1});
    } else {
      for (int column : members) sum.push_back({indicatorOf(column), 1});
    }
    addRow(kind == SET_ONE ? 'E' : 'L', sum, kind == SET_CARDINALITY ? cardinality : 1);
  }

  // At least one binary column has to differ from the point.
  void forbid(const std::vector<double>& point) {
    // For the point (1, 0, 1) the row is -x + y - z >= -1. The point itself gives -2 and fails,
    // while changing any one of the three gives -1 and passes.
    std::vector<std::pair<int, double>> terms;
    double ones = 0;
    for (size_t j = 0; j < point.size(); ++j) {
      if (!problem.isInteger(int(j))) continue;
      bool isOne = point[j] > 0.5;
      terms.push_back({int(j), isOne ? -1 : 1});
      ones += isOne;
    }
    addRow('G', terms, 1 - ones);
  }

  double bigM;
  LARGELIST<double> lower, upper; // with what the rows imply
};

} // namespace

bool needsExtension(const MODEL& model) {
  return model.problem.sets.count() || !model.problem.semicontinuous.empty() || !model.foundPoints.empty();
}

PROBLEM extended(const MODEL& model, double room) {
  return EXTENDER(model, room).problem;
}

void forgetHelpers(const PROBLEM& problem, RESULT& result) {
  auto cut = [](std::vector<double>& values, int size) {
    if (int(values.size()) > size) values.resize(size);
  };
  cut(result.x, problem.columns());
  cut(result.reducedCost, problem.columns());
  cut(result.slack, problem.rows());
  cut(result.dual, problem.rows());
  // Unlike the vectors above, a basis can't be cut: without the helper rows and columns it need
  // not be a basis any more.
  result.basis.clear();
}

} // namespace persa
