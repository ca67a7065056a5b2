// Values and derivatives of several terms at once: those of a sum over a set share one formula, and reading
// it takes longer than computing it.
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/derivatives.h"
#include "platform/persa/lists/evaluator.h"

#include <algorithm>
#include <bit>
#include <cmath>

// Machines with wider vectors get code of their own, which gives the same numbers.
#define FORALLMACHINES __attribute__((target_clones("avx512f", "avx2", "default")))
// The cloned functions below are built once for each kind of machine, and only what is inlined
// into them is built along with them for its vectors.
#define PARTOFTHESE inline __attribute__((always_inline))

namespace persa {

namespace {

template <class TOGETHER>
PARTOFTHESE bool areFinite(const TOGETHER* value, int count) {
  // 0 times an infinite value or not-a-number is not a number, and stays so in the sum. This saves
  // a branch for each value, but needs strict floating-point arithmetic: with -ffast-math the
  // compiler may take the products for 0.
  TOGETHER sum{}; // of zeros, or not a number
  for (int i = 0; i < count; ++i) sum += 0 * value[i];
  for (size_t l = 0; l < sizeof sum / sizeof sum[0]; ++l)
    if (sum[l] != 0) return false;
  return true;
}

} // namespace

PARTOFTHESE const EVALUATOR::TOGETHER& EVALUATOR::evaluateAlike(const PART* part, const double* x) {
  // Takes LANES parts in a row that share the first one's formula, a lane for each. The values
  // stay in place for the sweeps, which therefore must come after this.
  const FORMULA& formula = formulas[part->formula];
  const NODE* node = nodes.data() + formula.firstNode;
  const int* argument = arguments.data() + formula.firstArgument;
  // The columns' values lie right before those of the nodes and are still there from the last
  // call. If x has the same ones, no node is computed again.
  TOGETHER *v = valuesAlike(*part), *point = v - formula.columns;
  bool isKnown = true;
  for (int l = 0; l < LANES; ++l) {
    const int* column = partColumns.data() + sets[part[l].set].firstColumn;
    for (int k = 0; k < formula.columns; ++k) {
      isKnown &= point[k][l] == x[column[k]];
      point[k][l] = x[column[k]];
    }
  }
  // Arguments have to come before the nodes that use them, and the last node is the result.
  for (int i = 0; i < formula.nodes && !isKnown; ++i) {
    const int* a = argument + node[i].argument;
    switch (node[i].opcode) {
    // Nothing is written, so the number must be in place already.
    case SC_PUSHNUM: break;
    case SC_PUSHVAR: v[i] = point[node[i].argument]; break;
    case SC_PLUS: v[i] = v[a[0]] + v[a[1]]; break;
    case SC_MINUS: v[i] = v[a[0]] - v[a[1]]; break;
    case SC_MULTIPLY: v[i] = v[a[0]] * v[a[1]]; break;
    case SC_NEGATE: v[i] = -v[a[0]]; break;
    case SC_SQR: v[i] = v[a[0]] * v[a[0]]; break;
    default:
      // What has no vector form here is computed lane by lane.
      for (int l = 0; l < LANES; ++l) {
        for (int k = 0; k < node[i].count; ++k) operands[k] = v[a[k]][l];
        v[i][l] = applied(node[i]);
      }
    }
  }
  return v[formula.nodes - 1];
}

// The derivatives of one node by its arguments.
PARTOFTHESE void EVALUATOR::deriveNode(const PART& part, int place, bool withSecond) {
  const FORMULA& formula = formulas[part.formula];
  const NODE *node = nodes.data() + formula.firstNode, &n = node[place];
  const int* a = arguments.data() + formula.firstArgument + n.argument;
  const TOGETHER* v = valuesAlike(part);
  TOGETHER *slope = allSlopes.data() + n.argument, *curvature = allCurvatures.data() + n.second;
  constexpr TOGETHER NONE{};
  // A straight node gets no curvatures, and sweepSecondAlike doesn't read them.
  withSecond &= !n.isStraight;
  switch (n.opcode) {
  case SC_PLUS:
  case SC_MINUS:
    slope[0] = NONE + 1;
    slope[1] = NONE + (n.opcode == SC_PLUS ? 1 : -1);
    return;
  case SC_NEGATE: slope[0] = NONE - 1; return;
  case SC_SQR:
    slope[0] = 2 * v[a[0]];
    if (withSecond) curvature[0] = NONE + 2;
    return;
  case SC_EXP:
    slope[0] = v[place];
    if (withSecond) curvature[0] = slope[0];
    return;
  case SC_MULTIPLY:
    slope[0] = v[a[1]];
    slope[1] = v[a[0]];
    // Pairs of arguments are packed as (0,0), (1,0), (1,1). A product bends only by the mixed one.
    if (withSecond) curvature[0] = curvature[2] = NONE, curvature[1] = NONE + 1;
    return;
  }
  for (int k = 0; k < n.count; ++k) isVariable[k] = node[a[k]].opcode != SC_PUSHNUM;
  for (int l = 0; l < LANES; ++l) {
    for (int k = 0; k < n.count; ++k) operands[k] = v[a[k]][l];
    derive(n.opcode, operands.data(), n.count, isVariable.data(), v[place][l], slopes.data(),
           withSecond ? curvatures.data() : nullptr);
    for (int k = 0; k < n.count; ++k) slope[k][l] = slopes[k];
    for (int k = 0; withSecond && k < n.count * (n.count + 1) / 2; ++k) curvature[k][l] = curvatures[k];
  }
}

// From the values to the derivatives by the parts' columns, in allFirst.
PARTOFTHESE bool EVALUATOR::sweepBackAlike(const PART& part, bool withSecond) {
  const FORMULA& formula = formulas[part.formula];
  const NODE* node = nodes.data() + formula.firstNode;
  const TOGETHER* v = valuesAlike(part);
  TOGETHER zero{};
  std::fill_n(allFirst.begin(), formula.columns, TOGETHER{});
  // The result changes with itself by 1; from there each node passes its share down to its
  // arguments, so users come before what they use.
  allAdjoints[formula.nodes - 1] = TOGETHER{} + 1;
  for (int i = formula.nodes - 1; i >= 0; --i) {
    const NODE& n = node[i];
    // A column can occur in several nodes, whose shares add up.
    if (n.opcode == SC_PUSHVAR) allFirst[n.argument] += allAdjoints[i];
    if (!n.count) continue;
    zero += 0 * v[i]; // stays 0 unless that is infinite
    deriveNode(part, i, withSecond);
    const int* a = arguments.data() + formula.firstArgument + n.argument;
    // Assigned, not added: this needs a formula in which no node is the argument of two others.
    for (int k = 0; k < n.count; ++k) allAdjoints[a[k]] = allAdjoints[i] * allSlopes[n.argument + k];
  }
  return areFinite(&zero, 1) && areFinite(allFirst.data(), formula.columns);
}

// The second derivatives, into allSecond. Columns only have to do with each other where a node bends: there
// it counts how its arguments change with each of them.
PARTOFTHESE bool EVALUATOR::sweepSecondAlike(const PART& part) {
  // Needs the slopes, curvatures and adjoints that sweepBackAlike leaves when called with
  // withSecond. A formula can't have more columns than COLUMNBITS has bits.
  const FORMULA& formula = formulas[part.formula];
  const int columns = formula.columns, pairs = columns * (columns + 1) / 2;
  TOGETHER* const second = allSecond.data();
  std::fill_n(second, pairs, TOGETHER{});
  for (int i = 0; i < formula.nodes; ++i) {
    const NODE& n = nodes[formula.firstNode + i];
    const int* a = arguments.data() + formula.firstArgument + n.argument;
    // How node i changes with each column. Only entries whose bit is set in uses[i] count; the
    // others are left from earlier formulas.
    TOGETHER* const tangent = allTangents.data() + i * columns;
    uses[i] = 0;
    if (n.opcode == SC_PUSHVAR) {
      uses[i] = COLUMNBITS(1) << n.argument;
      tangent[n.argument] = TOGETHER{} + 1;
    }
    for (int k = 0; k < n.count; uses[i] |= uses[a[k++]])
      for (COLUMNBITS left = uses[a[k]]; left; left &= left - 1) {
        const int c = std::countr_zero(left);
        const TOGETHER change = allSlopes[n.argument + k] * allTangents[a[k] * columns + c];
        // uses[i] takes in an argument's columns only after this loop over them, so a set bit
        // means that an earlier argument has written the entry, and a clear one that it is stale.
        tangent[c] = uses[i] >> c & 1 ? tangent[c] + change : change;
      }
    if (n.isStraight) continue;
    for (int k = 0, place = n.second; k < n.count; ++k)
      for (int m = 0; m <= k; ++m, ++place) {
        if (n.opcode == SC_MULTIPLY && m == k) continue;
        const TOGETHER bend = allAdjoints[i] * allCurvatures[place];
        for (COLUMNBITS left = uses[a[k]]; left; left &= left - 1) {
          const int c = std::countr_zero(left);
          const TOGETHER change = bend * allTangents[a[k] * columns + c];
          for (COLUMNBITS others = uses[a[m]]; others; others &= others - 1) {
            const int d = std::countr_zero(others), high = std::max(c, d);
            // Within one argument, (c, d) and (d, c) are the same pair and must count once. Bits
            // come in rising order, so the rest can be skipped.
            if (m == k && d > c) break;
            // Two different arguments are visited in one order only, so a column that is in both
            // counts twice: x * x gets 2, while x * y gets 1 for its mixed pair.
            const double times = m != k && d == c ? 2 : 1;
            // The lower triangle, row by row: columns 2 and 1 are at 2 * 3 / 2 + 1 = 4.
            second[high * (high + 1) / 2 + std::min(c, d)] +=
                times * change * allTangents[a[m] * columns + d];
          }
        }
      }
  }
  return areFinite(second, pairs);
}

// Adds up the values of each part, times its factor, where they belong: `places` has them from `first` on.
PARTOFTHESE void EVALUATOR::addUp(const PART* part, const VECTORS& value, int count, double factor,
                                  const std::vector<int>& places, int COLUMNSET::*first, double* sum) const {
  const TOGETHER factors = factor * allValues[part->together];
  // Only the first and the last part are compared, so parts with the same set must lie side by
  // side.
  const bool isOneSet = part->set == part[LANES - 1].set;
  for (int k = 0; k < count; ++k) {
    const TOGETHER term = factors * value[k];
    if (isOneSet) {
      double all = 0;
      for (int l = 0; l < LANES; ++l) all += term[l];
      sum[places[sets[part->set].*first + k]] += all;
    } else {
      // One after the other, since lanes may share a place and each must see what the one before
      // has added.
      for (int l = 0; l < LANES; ++l) sum[places[sets[part[l].set].*first + k]] += term[l];
    }
  }
}

// Adds to `sum` from part i on and returns the first part it hasn't dealt with, where the caller
// has to go on. Parts with `together` below 0 end the run; the others must come in full groups of
// LANES.
FORALLMACHINES int EVALUATOR::measureAlike(int i, int end, const double* x, ROWVALUE& sum) {
  if (i >= end || parts[i].together < 0) return i;
  TOGETHER value{}, size{};
  for (; i < end && parts[i].together >= 0; i += LANES) {
    const TOGETHER term = allValues[parts[i].together] * evaluateAlike(&parts[i], x);
    value += term;
    // Sizes can't cancel: terms 5 and -3 give the value 2 but the size 8.
    size += term < 0 ? -term : term;
  }
  for (int l = 0; l < LANES; ++l) sum.value += value[l], sum.size += size[l];
  return i;
}

FORALLMACHINES int EVALUATOR::deriveAlike(int i, int end, const double* x, double* derivative) {
  for (; i < end && parts[i].together >= 0; i += LANES) {
    evaluateAlike(&parts[i], x);
    // Checked before anything is added: the returned index is that of a group of which
    // `derivative` has nothing yet.
    if (!sweepBackAlike(parts[i], false)) break;
    addUp(&parts[i], allFirst, formulas[parts[i].formula].columns, 1, partPlaces, &COLUMNSET::firstColumn,
          derivative);
  }
  return i;
}

FORALLMACHINES int EVALUATOR::bendAlike(int i, int end, const double* x, double factor, double* entry) {
  for (; i < end && parts[i].together >= 0; i += LANES) {
    evaluateAlike(&parts[i], x);
    // The order matters, as the second sweep reads what the first one leaves. If either isn't
    // finite, `entry` has nothing of this group, and its index is returned.
    if (!sweepBackAlike(parts[i], true) || !sweepSecondAlike(parts[i])) break;
    const int columns = formulas[parts[i].formula].columns;
    addUp(&parts[i], allSecond, columns * (columns + 1) / 2, factor, pairPlaces, &COLUMNSET::firstPair,
          entry);
  }
  return i;
}

} // namespace persa
