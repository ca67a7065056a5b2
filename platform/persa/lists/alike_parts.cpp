// Values and derivatives of several terms at once: those of a sum over a set share one formula, and reading
// it takes longer than computing it.
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/derivatives.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <cmath>

namespace persa {

bool EVALUATOR::areAlike(const PART& a, const PART& b) const {
  const NODE *first = nodes.data() + a.firstNode, *second = nodes.data() + b.firstNode;
  const int *argument = arguments.data() + a.firstArgument, *other = arguments.data() + b.firstArgument;
  return a.nodes == b.nodes && a.columns == b.columns &&
         std::equal(first, first + a.nodes, second, [&](const NODE& m, const NODE& n) {
           return m.opcode == n.opcode && m.count == n.count && m.argument == n.argument &&
                  m.isStraight == n.isStraight &&
                  (!m.count ||
                   std::equal(argument + m.argument, argument + m.argument + m.count, other + n.argument));
         });
}

void EVALUATOR::findAlike(const ROW& begin, const ROW& end) {
  if (!isTaken(SHORTCUT::ALIKE)) return;
  constexpr int MANYCOLUMNS = 16; // these are quick by themselves
  auto isFit = [](const NODE& n) { return !n.chooses && n.opcode != SC_USER && n.opcode != SC_RAND; };
  // Several terms for each member come in turn.
  std::stable_sort(parts.begin() + begin.part, parts.begin() + end.part,
                   [](const PART& a, const PART& b) { return a.nodes < b.nodes; });
  for (int i = begin.part, next; i + LANES <= end.part; i = next) {
    PART& part = parts[i];
    for (next = i + 1; next < i + LANES && areAlike(part, parts[next]);) ++next;
    const NODE* node = nodes.data() + part.firstNode;
    if (next < i + LANES || !part.columns || part.columns > MANYCOLUMNS ||
        !std::all_of(node, node + part.nodes, isFit))
      continue;
    part.together = int(allValues.size());
    for (int k = 0; k < part.nodes; ++k) {
      TOGETHER& value = allValues.emplace_back();
      for (int l = 0; l < LANES; ++l)
        value[l] = node[k].opcode == SC_PUSHNUM ? nodes[parts[i + l].firstNode + k].number : NAN;
    }
  }
  if (allValues.empty() || !allSecond.empty()) return;
  for (auto* array : {&allAdjoints, &allTangents, &allAdjointTangents}) array->resize(adjoints.size());
  allSlopes.resize(slopes.size());
  allCurvatures.resize(curvatures.size());
  allFirst.resize(MANYCOLUMNS);
  allSecond.resize(MANYCOLUMNS * (MANYCOLUMNS + 1) / 2);
}

const EVALUATOR::TOGETHER& EVALUATOR::evaluateAlike(const PART* part, const double* x) {
  const NODE* node = nodes.data() + part->firstNode;
  const int* argument = arguments.data() + part->firstArgument;
  TOGETHER* v = allValues.data() + part->together;
  bool isKnown = true;
  for (int i = 0; i < part->nodes; ++i) {
    if (node[i].opcode != SC_PUSHVAR) continue;
    for (int l = 0; l < LANES; ++l) {
      const double value = x[partColumns[part[l].firstColumn + node[i].argument]];
      isKnown &= v[i][l] == value;
      v[i][l] = value;
    }
  }
  for (int i = 0; i < part->nodes && !isKnown; ++i) {
    const int* a = argument + node[i].argument;
    switch (node[i].opcode) {
    case SC_PUSHNUM:
    case SC_PUSHVAR: break;
    case SC_PLUS: v[i] = v[a[0]] + v[a[1]]; break;
    case SC_MINUS: v[i] = v[a[0]] - v[a[1]]; break;
    case SC_MULTIPLY: v[i] = v[a[0]] * v[a[1]]; break;
    case SC_NEGATE: v[i] = -v[a[0]]; break;
    case SC_SQR: v[i] = v[a[0]] * v[a[0]]; break;
    default:
      for (int l = 0; l < LANES; ++l) {
        for (int k = 0; k < node[i].count; ++k) operands[k] = v[a[k]][l];
        v[i][l] = applied(node[i]);
      }
    }
  }
  return v[part->nodes - 1];
}

// The derivatives of one node by its arguments.
void EVALUATOR::deriveAlike(const PART& part, int place, bool withSecond) {
  const NODE *node = nodes.data() + part.firstNode, &n = node[place];
  const int* a = arguments.data() + part.firstArgument + n.argument;
  const TOGETHER* v = allValues.data() + part.together;
  TOGETHER *slope = allSlopes.data() + n.argument, *curvature = allCurvatures.data() + n.second;
  constexpr TOGETHER NONE{};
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
    for (int l = 0; l < LANES; ++l) slope[0][l] = std::abs(v[a[0]][l]) < NUMERICLOGINF ? v[place][l] : 0;
    if (withSecond) curvature[0] = slope[0];
    return;
  case SC_MULTIPLY:
    slope[0] = v[a[1]];
    slope[1] = v[a[0]];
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

namespace {

template <class TOGETHER>
bool areFinite(const TOGETHER* value, int count) {
  TOGETHER sum{}; // of zeros, or not a number
  for (int i = 0; i < count; ++i) sum += 0 * value[i];
  for (size_t l = 0; l < sizeof sum / sizeof sum[0]; ++l)
    if (sum[l] != 0) return false;
  return true;
}

} // namespace

// From the values to the derivatives by the parts' columns, in allFirst.
bool EVALUATOR::sweepBackAlike(const PART& part, bool withSecond) {
  const NODE* node = nodes.data() + part.firstNode;
  TOGETHER zero{};
  std::fill_n(allFirst.begin(), part.columns, TOGETHER{});
  std::fill_n(allAdjoints.begin(), part.nodes, TOGETHER{});
  allAdjoints[part.nodes - 1] += 1;
  for (int i = part.nodes - 1; i >= 0; --i) {
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHVAR) allFirst[n.argument] += allAdjoints[i];
    if (!n.count) continue;
    zero += 0 * allValues[part.together + i]; // stays 0 unless that is infinite
    deriveAlike(part, i, withSecond);
    const int* a = arguments.data() + part.firstArgument + n.argument;
    for (int k = 0; k < n.count; ++k)
      if (node[a[k]].opcode != SC_PUSHNUM) allAdjoints[a[k]] += allAdjoints[i] * allSlopes[n.argument + k];
  }
  return areFinite(&zero, 1) && areFinite(allFirst.data(), part.columns);
}

// The second derivatives, into allSecond: for one column after another, how the first ones change with it.
bool EVALUATOR::sweepSecondAlike(const PART& part) {
  const NODE* node = nodes.data() + part.firstNode;
  const int* argument = arguments.data() + part.firstArgument;
  char* const moves = reached.data();
  TOGETHER* row = allSecond.data();
  for (int column = 0; column < part.columns; row += ++column) {
    for (int i = 0; i < part.nodes; ++i) {
      const NODE& n = node[i];
      moves[i] = n.opcode == SC_PUSHVAR && n.argument == column;
      allTangents[i] = TOGETHER{} + double(moves[i]);
      for (int k = 0; k < n.count; ++k) {
        const int a = argument[n.argument + k];
        if (!moves[a]) continue;
        moves[i] = true;
        allTangents[i] += allSlopes[n.argument + k] * allTangents[a];
      }
    }
    std::fill_n(allFirst.begin(), part.columns, TOGETHER{});
    std::fill_n(allAdjointTangents.begin(), part.nodes, TOGETHER{});
    for (int i = part.nodes - 1; i >= 0; --i) {
      const NODE& n = node[i];
      if (n.opcode == SC_PUSHVAR) allFirst[n.argument] += allAdjointTangents[i];
      const int* a = argument + n.argument;
      for (int k = 0; k < n.count; ++k) {
        if (node[a[k]].opcode == SC_PUSHNUM) continue;
        TOGETHER& change = allAdjointTangents[a[k]];
        change += allSlopes[n.argument + k] * allAdjointTangents[i];
        for (int m = 0; !n.isStraight && m < n.count; ++m) {
          const int high = std::max(k, m), second = n.second + high * (high + 1) / 2 + std::min(k, m);
          if (moves[a[m]]) change += allAdjoints[i] * allCurvatures[second] * allTangents[a[m]];
        }
      }
    }
    std::copy_n(allFirst.begin(), column + 1, row);
  }
  return areFinite(allSecond.data(), part.columns * (part.columns + 1) / 2);
}

} // namespace persa
