/*
 * Computes a problem's objective and rows at a point, with their first and second derivatives,
 * from linear terms, products and parts that lie in shared arrays. A part is a small expression:
 * evaluate fills its nodes' values forwards, sweepBack turns them into slopes backwards, and
 * sweepSecond gets second derivatives by following several columns through both directions. The
 * three share work arrays that hold one part at a time, so they have to run in this order for the
 * same part, with no other part in between. Calls on one evaluator must not overlap for that
 * reason. Groups of parts that can be computed at once are tried first, and single parts fill the
 * gaps.
 */
#include "platform/persa/lists/evaluator.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/derivatives.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/model/squares.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace persa {

std::span<const int> EVALUATOR::columns(int row) const {
  return {rowColumns.data() + at(row).column, size_t(after(row).column - at(row).column)};
}

// One value, slopes and second derivatives weigh 1 + 2 + 5 = 8 passes over the objective and all
// rows. With 10 entries in length that add up to 500, that is 8 * (0.3 * 10 + 0.01 * 500) = 64.
double EVALUATOR::effortOfPoint() const {
  return (1 + SLOPES + SECONDS) * (ROWEFFORT * double(length.size()) +
                                   WORDEFFORT * std::accumulate(length.begin(), length.end(), 0.0));
}

// The next row's first places end this one's, so equal places mean that the row has no products
// and no parts. Its linear terms and constant don't matter.
bool EVALUATOR::isLinear(int row) const {
  return at(row).product == after(row).product && at(row).part == after(row).part;
}

ROWVALUE EVALUATOR::measured(int row, const double* x) {
  count(row, 1);
  if (row < 0 && squares) return squares->measured(x);
  const ROW &begin = at(row), &end = after(row);
  const int* column = rowColumns.data() + begin.column;
  ROWVALUE sum{begin.constant, std::abs(begin.constant)};
  for (int i = begin.linear; i < end.linear; ++i) sum.add(linearTerms[i].factor * x[linearTerms[i].column]);
  for (int i = begin.product; i < end.product; ++i) {
    const PRODUCT& p = products[i];
    // A product keeps its second derivative, not its coefficient, so that a square counts half: 3
    // * x * x is kept as 6, and at x = 2 gives 6 * 2 * 2 * 0.5 = 12.
    sum.add(p.value * x[column[p.first]] * x[column[p.second]] * (p.first == p.second ? 0.5 : 1));
  }
  // measureAlike adds what it can take in groups and answers with the first part that it can't.
  // That one is added singly, and groups are tried again from the next.
  for (int i = measureAlike(begin.part, end.part, x, sum); i < end.part;
       i = measureAlike(i + 1, end.part, x, sum))
    sum.add(parts[i].factor * evaluate(parts[i], x));
  return sum;
}

// The change is summed term by term instead of subtracting two totals, whose rounding could hide a
// small difference. The seed moves on with each use, so further calls shake the steps differently.
double EVALUATOR::shaken(int row, const double* x, const double* near, int& seed) {
  constexpr double BITS = 8e-16;
  constexpr int ENOUGH = 1000; // parts, which stand for the others
  if (row < 0 && squares) return squares->measured(near).value - squares->measured(x).value;
  const ROW &begin = at(row), &end = after(row);
  const int* column = rowColumns.data() + begin.column;
  double change = 0;
  for (int i = begin.linear; i < end.linear; ++i) {
    const auto& [j, place, factor] = linearTerms[i];
    change += factor * (near[j] - x[j]);
  }
  for (int i = begin.product; i < end.product; ++i) {
    const PRODUCT& p = products[i];
    const int j = column[p.first], k = column[p.second];
    change += p.value * (near[j] * near[k] - x[j] * x[k]) * (j == k ? 0.5 : 1);
  }
  std::vector<double> moved(adjoints.size());
  // Of many parts only some are computed, and each counts for stride of them. 2500 parts give a
  // stride of 1 + 2500 / 1000 = 3, so 834 are computed and their changes tripled.
  const int stride = 1 + (end.part - begin.part) / ENOUGH;
  count(row, 1.0 / stride);
  for (int i = begin.part; i < end.part; i += stride) {
    const PART& part = parts[i];
    const FORMULA& formula = formulas[part.formula];
    const std::span<const int> columns = columnsOf(sets[part.set]);
    const double value = evaluate(part, x);
    for (int k = 0; k < formula.nodes; ++k) {
      const NODE& node = nodes[formula.firstNode + k];
      const int* a = arguments.data() + formula.firstArgument + node.argument;
      if (node.opcode == SC_PUSHVAR) {
        moved[k] = near[columns[node.argument]];
      } else if (node.chooses) {
        // The choice is the one made at x, even if another argument would win at the point nearby.
        // evaluate has left the values for x in place, and chosen reads those.
        moved[k] = moved[a[chosen(part, node)]];
      } else if (node.count == 0 || HASTRAIT(node.opcode, STEPS | JUMPS)) {
        // Numbers, functions without arguments and those that step or jump keep their value at x:
        // a tiny shift across a step would otherwise look like a large change.
        moved[k] = values[k];
      } else {
        for (int l = 0; l < node.count; ++l) operands[l] = moved[a[l]];
        moved[k] = applied(node) * (1 + BITS * (2 * UNIFRAND(seed) - 1));
      }
    }
    change += stride * part.factor * (moved[formula.nodes - 1] - value);
  }
  return change;
}

// The derivatives are in the order of columns(row), not by column number. False also when one of
// them is infinite or not a number.
bool EVALUATOR::gradient(int row, const double* x, double* derivative) {
  count(row, SLOPES);
  const ROW &begin = at(row), &end = after(row);
  const int count = end.column - begin.column, *column = rowColumns.data() + begin.column;
  if (row < 0 && squares) {
    // The squares add slopes by column number over the whole problem, so the array is cleared
    // first and the row's own columns are picked out after.
    std::ranges::fill(squareSlopes, 0);
    squares->addSlopes(x, squareSlopes.data());
    for (int k = 0; k < count; ++k) derivative[k] = squareSlopes[column[k]];
    return std::all_of(derivative, derivative + count, [](double d) { return std::isfinite(d); });
  }
  std::fill_n(derivative, count, 0.0);
  for (int i = begin.linear; i < end.linear; ++i) derivative[linearTerms[i].place] += linearTerms[i].factor;
  for (int i = begin.product; i < end.product; ++i) {
    const PRODUCT& p = products[i];
    derivative[p.first] += p.value * x[column[p.second]];
    // For a square both places are the same, and the line before has given all of it: 6 * x for 3
    // * x * x. Adding here too would double it.
    if (p.first != p.second) derivative[p.second] += p.value * x[column[p.first]];
  }
  for (int i = deriveAlike(begin.part, end.part, x, derivative); i < end.part;
       i = deriveAlike(i + 1, end.part, x, derivative)) {
    const PART& part = parts[i];
    if (std::isnan(evaluate(part, x))) return false;
    sweepBack(part, false);
    // Parts may share columns, so each adds to the place that its column has in the row.
    for (int k = 0; k < formulas[part.formula].columns; ++k)
      derivative[partPlaces[sets[part.set].firstColumn + k]] += part.factor * partGradient[k];
  }
  return std::all_of(derivative, derivative + count, [](double d) { return std::isfinite(d); });
}

std::optional<std::vector<MATRIX::ENTRY>> EVALUATOR::slopesOf(int row, const std::vector<double>& x) {
  const std::span<const int> entries = columns(row);
  std::vector<double> derivative(entries.size());
  if (!gradient(row, x.data(), derivative.data())) return {};
  std::vector<MATRIX::ENTRY> found;
  for (size_t k = 0; k < entries.size(); ++k) found.push_back({entries[k], derivative[k]});
  return found;
}

// Entries are summed over the objective and all rows, since different rows may use the same pair
// of columns. A row with factor 0 is skipped, so that a missing value there doesn't spoil the
// result.
bool EVALUATOR::hessian(const double* x, double objectiveFactor, const double* factor, double* entry) {
  std::fill_n(entry, hessianRow.size(), 0.0);
  for (int row = -1; row < problem.rows(); ++row) {
    const double rowFactor = row < 0 ? objectiveFactor : factor[row];
    if (rowFactor == 0) continue;
    count(row, SECONDS);
    const ROW &begin = at(row), &end = after(row);
    for (int i = begin.product; i < end.product; ++i)
      entry[products[i].pair] += rowFactor * products[i].value;
    for (int i = bendAlike(begin.part, end.part, x, rowFactor, entry); i < end.part;
         i = bendAlike(i + 1, end.part, x, rowFactor, entry)) {
      const PART& part = parts[i];
      const int columns = formulas[part.formula].columns;
      if (std::isnan(evaluate(part, x))) return false;
      sweepBack(part, true);
      const int* place = pairPlaces.data() + sets[part.set].firstPair;
      for (int k = 0; k < columns; ++k) {
        // Second derivatives come in batches of 8 columns, or of 4 if no more are left. 11 columns
        // take a batch of 8 at k = 0 and one of 4 at k = 8; k % LANES is then the column's lane in
        // the current batch.
        if (k % LANES == 0)
          columns - k > LANES / 2 ? sweepSecond<LANES>(part, k) : sweepSecond<LANES / 2>(part, k);
        // The place runs on through the triangle row by row, (0,0), (1,0), (1,1) and so on;
        // pairPlaces has to be in this order.
        for (int j = 0; j <= k; ++j) entry[*place++] += rowFactor * part.factor * partRows[j][k % LANES];
      }
    }
  }
  return std::all_of(entry, entry + hessianRow.size(), [](double d) { return std::isfinite(d); });
}

std::optional<PROBLEM> EVALUATOR::linearised(const std::vector<double>& x) {
  constexpr double MAXSLOPE = 1e15;
  PROBLEM linear;
  linear.sense = problem.sense;
  linear.columnType.assign(problem.columns(), 'C');
  linear.lower = problem.lower;
  linear.upper = problem.upper;
  linear.rowType = problem.rowType;
  linear.rowKind.assign(problem.rows(), LINEAR);
  linear.cost.assign(problem.columns(), 0);
  auto isSteep = [](const MATRIX::ENTRY& slope) { return std::abs(slope.value) > MAXSLOPE; };
  for (int i = -1; i < problem.rows(); ++i) {
    double constant = value(i, x.data());
    const auto found = slopesOf(i, x);
    if (!found || std::ranges::any_of(*found, isSteep)) return {};
    for (auto [column, slope] : *found) {
      // Moves the tangent's base from x to 0. For a row x * x - 4 at x = 3 the value is 5 and the
      // slope 6, so the constant becomes 5 - 18 = -13, and the row reads 6 * x against 13.
      constant -= slope * x[column];
      if (i < 0)
        linear.cost[column] = slope;
      else if (slope != 0)
        linear.byRow.add(column, slope);
    }
    if (i < 0) {
      linear.constant = constant;
    } else {
      // Subtracting from 0.0 gives a plain 0 where a minus sign would give -0. The line is closed
      // even if all slopes were 0, so that rows keep their numbers.
      linear.rhs.push_back(0.0 - constant);
      linear.byRow.closeLine();
    }
  }
  linear.byColumn = transposed(linear.byRow, problem.columns());
  return linear;
}

double EVALUATOR::evaluate(const PART& part, const double* x) {
  const FORMULA& formula = formulas[part.formula];
  const NODE* node = nodes.data() + formula.firstNode;
  const int* argument = arguments.data() + formula.firstArgument;
  const std::span<const int> column = columnsOf(sets[part.set]);
  // Each part's memory holds its columns' values first, then those of its nodes. The member values
  // is set even if nothing is computed, because sweepBack and chosen read it.
  double *point = keptValues.data() + part.firstValue, *v = values = point + formula.columns;
  // Place 0 is shared by parts that keep nothing, so what it holds may be another part's. Without
  // columns there is nothing to compare, and the part is computed anew each time.
  bool isKnown = part.firstValue > 0 && formula.columns > 0;
  for (int k = 0; k < formula.columns; ++k) {
    // There is no early end at the first difference: the whole point has to be stored for the next
    // comparison.
    isKnown &= point[k] == x[column[k]];
    point[k] = x[column[k]];
  }
  if (isKnown) return v[formula.nodes - 1];
  for (int i = 0; i < formula.nodes; ++i, ++node) {
    const int* a = argument + node->argument;
    switch (node->opcode) {
    case SC_PUSHNUM: v[i] = numbers[part.firstNumber + node->argument]; break;
    case SC_PUSHVAR: v[i] = point[node->argument]; break;
    case SC_PLUS: v[i] = v[a[0]] + v[a[1]]; break;
    case SC_MINUS: v[i] = v[a[0]] - v[a[1]]; break;
    case SC_MULTIPLY: v[i] = v[a[0]] * v[a[1]]; break;
    case SC_NEGATE: v[i] = -v[a[0]]; break;
    case SC_SQR: v[i] = v[a[0]] * v[a[0]]; break;
    // Both branches have been computed by now, but only the chosen one passes its value on, so the
    // other may be not-a-number. A condition without a value gives none.
    case SC_IF: v[i] = std::isnan(v[a[0]]) ? NAN : v[a[v[a[0]] != 0 ? 1 : 2]]; break;
    default:
      for (int k = 0; k < node->count; ++k) operands[k] = v[a[k]];
      v[i] = applied(*node);
    }
  }
  return v[formula.nodes - 1];
}

// The value of a function of the operands. What lies beyond all numbers is none: else 1 / EXP( X) would be
// 0 there, and the best of all.
double EVALUATOR::applied(const NODE& node) {
  // Written as a negated comparison so that not-a-number fails it as well.
  for (int k = 0; k < node.count; ++k)
    if (!(std::abs(operands[k]) <= NUMERICINF)) return NAN;
  if (node.opcode != SC_USER) return FUNCTIONBYSCALAR(node.opcode)->search(operands.data(), node.count);
  given.assign(operands.begin(), operands.begin() + node.count);
  return userValue(model, given);
}

// The derivative of the user's function, whose value is known, by one of the given arguments.
double EVALUATOR::userSlope(int argument, double value) {
  // The step grows with the argument: at 200 it is 6e-6 * 200 = 0.0012. If one side has no value,
  // the known value at the middle stands in for it; if neither has, the slope is not-a-number.
  double middle = given[argument], step = 6e-6 * std::max(1.0, std::abs(middle));
  given[argument] = middle + step;
  double above = userValue(model, given);
  given[argument] = middle - step;
  double below = userValue(model, given);
  given[argument] = middle;
  if (std::isnan(above)) return (value - below) / step;
  return std::isnan(below) ? (above - value) / step : (above - below) / (2 * step);
}

// The argument that gave a choosing function its value.
int EVALUATOR::chosen(const PART& part, const NODE& node) const {
  const int* a = arguments.data() + formulas[part.formula].firstArgument + node.argument;
  if (node.opcode == SC_IF) return values[a[0]] != 0 ? 1 : 2;
  if (node.opcode == SC_MULTINV) {
    // The arguments are a number, then the probabilities, then as many outcomes. With 0.6 and
    // probabilities 0.2, 0.3, 0.5 the sums run 0.2, 0.5, 1.0, so j = 3 and the answer is argument
    // 3 + 3 = 6. The last outcome is taken even if the sum falls short.
    int outcomes = (node.count - 1) / 2, j = 1;
    for (double sum = values[a[1]]; sum < values[a[0]] && j < outcomes;) sum += values[a[++j]];
    return outcomes + j;
  }
  // On a tie the first argument stays the best, so the slope at a corner is that of one side.
  int best = 0;
  for (int k = 1; k < node.count; ++k)
    if (node.opcode == SC_MAX ? values[a[k]] > values[a[best]] : values[a[k]] < values[a[best]]) best = k;
  return best;
}

// From the values at the point: the part's derivatives, into partGradient.
void EVALUATOR::sweepBack(const PART& part, bool withSecond) {
  const FORMULA& formula = formulas[part.formula];
  const NODE* node = nodes.data() + formula.firstNode;
  const int* argument = arguments.data() + formula.firstArgument;
  double* const adjoint = adjoints.data();
  char* const isReached = reached.data();
  std::fill_n(partGradient.begin(), formula.columns, 0.0);
  std::fill_n(adjoint, formula.nodes, 0.0);
  std::fill_n(isReached, formula.nodes, 0);
  adjoint[formula.nodes - 1] = 1;
  isReached[formula.nodes - 1] = 1;
  // Arguments stand before the nodes that use them, so going backwards a node's adjoint is
  // complete when its turn comes.
  for (int i = formula.nodes - 1; i >= 0; --i) {
    if (!isReached[i]) continue;
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHVAR) partGradient[n.argument] += adjoint[i];
    if (!n.count) continue;
    const int* a = argument + n.argument;
    double* d = slopes.data() + n.argument;
    if (n.chooses) {
      std::fill_n(d, n.count, 0.0);
      d[chosen(part, n)] = 1;
    } else if (n.opcode == SC_USER) {
      given.clear();
      for (int k = 0; k < n.count; ++k) given.push_back(values[a[k]]);
      // Numbers are passed over because each slope costs two calls of the user's function.
      for (int k = 0; k < n.count; ++k) d[k] = node[a[k]].opcode == SC_PUSHNUM ? 0 : userSlope(k, values[i]);
    } else {
      for (int k = 0; k < n.count; ++k) {
        operands[k] = values[a[k]];
        isVariable[k] = node[a[k]].opcode != SC_PUSHNUM;
      }
      derive(n.opcode, operands.data(), n.count, isVariable.data(), values[i], d,
             withSecond && !n.isStraight ? curvatures.data() + n.second : nullptr);
    }
    for (int k = 0; k < n.count; ++k) {
      // An argument that wasn't chosen stays unreached, and its branch can't bring in bad slopes.
      // A slope of 0 elsewhere still counts as reached: that of x * x at 0 is 0, but its second
      // derivative is 2.
      if (node[a[k]].opcode == SC_PUSHNUM || (d[k] == 0 && n.chooses)) continue;
      isReached[a[k]] = 1;
      // Zeros are left out because 0 times an infinite or missing number would be not-a-number.
      if (adjoint[i] != 0 && d[k] != 0) adjoint[a[k]] += adjoint[i] * d[k];
    }
  }
}

// A steep slope doesn't matter where nothing changes.
template <int WIDTH>
inline void EVALUATOR::add(LANE& sum, double factor, const LANE& change) {
  if (std::isfinite(factor))
    for (int l = 0; l < WIDTH; ++l) sum[l] += factor * change[l];
  else
    for (int l = 0; l < WIDTH; ++l) sum[l] += change[l] != 0 ? factor * change[l] : 0;
}

// The part's second derivatives by WIDTH columns from `first` on, into partRows: how its derivatives change
// with each of these.
template <int WIDTH>
void EVALUATOR::sweepSecond(const PART& part, int first) {
  const FORMULA& formula = formulas[part.formula];
  const NODE* node = nodes.data() + formula.firstNode;
  const int* argument = arguments.data() + formula.firstArgument;
  for (int i = 0; i < formula.nodes; ++i) {
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHNUM) continue;
    LANE& tangent = tangents[i];
    // Cleared for unreached nodes too, since a reached one may have them as arguments with slope
    // 0.
    std::fill_n(tangent.begin(), WIDTH, 0.0);
    if (n.opcode == SC_PUSHVAR && n.argument >= first && n.argument < first + WIDTH)
      tangent[n.argument - first] = 1;
    for (int k = 0; reached[i] && k < n.count; ++k) {
      const int a = argument[n.argument + k];
      if (node[a].opcode != SC_PUSHNUM) add<WIDTH>(tangent, slopes[n.argument + k], tangents[a]);
    }
  }
  std::fill_n(partRows.begin(), formula.columns, LANE{});
  std::fill_n(adjointTangents.begin(), formula.nodes, LANE{});
  for (int i = formula.nodes - 1; i >= 0; --i) {
    if (!reached[i]) continue;
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHVAR) add<WIDTH>(partRows[n.argument], 1, adjointTangents[i]);
    const int* a = argument + n.argument;
    const bool bends = !n.isStraight && adjoints[i] != 0;
    const double* h = curvatures.data() + n.second;
    for (int k = 0; k < n.count; ++k) {
      if (node[a[k]].opcode == SC_PUSHNUM) continue;
      // The product rule on adjoint times slope: this line takes the change of the adjoint, the
      // loop below that of the slope, which depends on all the node's arguments.
      add<WIDTH>(adjointTangents[a[k]], slopes[n.argument + k], adjointTangents[i]);
      for (int l = 0; bends && l < n.count; ++l) {
        if (node[a[l]].opcode == SC_PUSHNUM) continue;
        // The lower triangle serves both orders of a pair: arguments 2 and 1 are at 2 * 3 / 2 + 1
        // = 4, whichever is k.
        const double second = h[std::max(k, l) * (std::max(k, l) + 1) / 2 + std::min(k, l)];
        if (second != 0) add<WIDTH>(adjointTangents[a[k]], adjoints[i] * second, tangents[a[l]]);
      }
    }
  }
}

} // namespace persa
