#include "platform/persa/lists/evaluator.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/derivatives.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// Beyond these the second derivatives cost more than they are worth.
constexpr size_t MAXPAIRS = 5'000'000;
constexpr double MAXWORK = 1e8;

constexpr double MAXSLOPE = 1e15;

} // namespace

EVALUATOR::EVALUATOR(MODEL& model, const PROBLEM& problem) : model(model), problem(problem) {
  nodes.reserve(problem.lists.code.size());
  products.reserve(problem.quadratics.size());
  placeInRow.assign(problem.columns(), -1);
  auto quadratic = problem.quadratics.begin();
  for (int i = -1; i < problem.rows(); ++i) {
    ROWKIND kind = i < 0 ? problem.objectiveKind : problem.rowKind[i];
    ROW row{i < 0 ? problem.constant : -problem.rhs[i], int(linearTerms.size()), int(products.size()),
            int(parts.size()), int(rowColumns.size())};
    if (kind == NONLINEAR) {
      row.constant = 0;
      readList(i + 1);
      splitList(row);
    } else {
      if (i < 0) {
        for (int j = 0; j < problem.columns(); ++j)
          if (problem.cost[j] != 0) linearTerms.push_back({j, 0, problem.cost[j]});
      } else {
        for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1]; ++k)
          linearTerms.push_back({problem.byRow.index[k], 0, problem.byRow.value[k]});
      }
      for (; quadratic != problem.quadratics.end() && quadratic->row == i; ++quadratic)
        products.push_back({quadratic->first, quadratic->second, 0, 0, 0, quadratic->value});
    }
    closeRow(row);
  }
  rows.push_back(
      {0, int(linearTerms.size()), int(products.size()), int(parts.size()), int(rowColumns.size())});
  findPairs();
  for (size_t i = 1; i < rows.size(); ++i) findAlike(rows[i - 1], rows[i]);
  constexpr size_t MANYNODES = 300'000; // memory would be slower than computing them again
  keepsValues = !opaque && nodes.size() <= MANYNODES;
  if (keepsValues) lastPoint.resize(partColumns.size(), NAN);
  nodeValues.resize(keepsValues ? nodes.size() : adjoints.size());
  partGradient.resize(problem.columns());
  partRows.resize(problem.columns());
}

// Reads a list as nodes, each behind its arguments. What has no variables in it becomes a number.
void EVALUATOR::readList(int list) {
  const int* code = problem.lists.code.data() + problem.lists.begin[list];
  const int length = problem.lists.length[list];
  listNodes.clear();
  listNodes.reserve(length / 2);
  listArguments.clear();
  listBegin.clear();
  stack.clear();
  auto leaf = [](int opcode, int column, double number) {
    return NODE{short(opcode), false, true, 0, column, 0, number};
  };
  auto push = [&](const NODE& node, int begin) {
    stack.push_back(int(listNodes.size()));
    listNodes.push_back(node);
    listBegin.push_back(begin);
  };
  for (int at = 0; at < length;) {
    const int next = int(listNodes.size());
    int opcode = code[at++];
    if (opcode == SC_MARK) {
      ++at;
      continue;
    }
    if (opcode == SC_PUSHNUM) {
      push(leaf(opcode, 0, problem.lists.number[code[at++]]), next);
      continue;
    }
    if (opcode == SC_PUSHVAR) {
      push(leaf(opcode, code[at++], 0), next);
      continue;
    }
    const NUMERICFUNCTION* function = opcode == SC_USER ? nullptr : FUNCTIONBYSCALAR(opcode);
    int count = function && function->arguments >= 0 ? function->arguments : code[at++];
    const int* argument = stack.data() + stack.size() - count;
    const int begin = count ? listBegin[argument[0]] : next;
    if (std::all_of(argument, argument + count, [&](int a) { return listNodes[a].opcode == SC_PUSHNUM; })) {
      given.clear();
      for (int i = 0; i < count; ++i) given.push_back(listNodes[argument[i]].number);
      double value = function ? function->search(given.data(), count) : userValue(model, given);
      stack.resize(stack.size() - count);
      listNodes.resize(begin);
      listBegin.resize(begin);
      push(leaf(SC_PUSHNUM, 0, value), begin);
      continue;
    }
    if (opcode == SC_POWER && listNodes[argument[1]].opcode == SC_PUSHNUM &&
        listNodes[argument[1]].number == 2) {
      // The exponent was read last.
      opcode = SC_SQR;
      --count;
      stack.pop_back();
      listNodes.pop_back();
      listBegin.pop_back();
    }
    opaque |= opcode == SC_USER || opcode == SC_RAND;
    branches |= HASTRAIT(opcode, STEPS | JUMPS);
    const bool chooses = HASTRAIT(opcode, CHOOSES);
    auto isNumber = [&](int i) { return listNodes[argument[i]].opcode == SC_PUSHNUM; };
    const bool isStraight = chooses || opcode == SC_PLUS || opcode == SC_MINUS || opcode == SC_NEGATE ||
                            (opcode == SC_MULTIPLY && (isNumber(0) || isNumber(1)));
    const NODE node{short(opcode), chooses, isStraight, count, int(listArguments.size()), 0, 0};
    listArguments.insert(listArguments.end(), argument, argument + count);
    stack.resize(stack.size() - count);
    push(node, begin);
  }
}

// Takes sums and constant factors apart from the root down.
void EVALUATOR::splitList(ROW& row) {
  std::vector<std::pair<int, double>> open{{stack.back(), 1.0}};
  while (!open.empty()) {
    auto [place, factor] = open.back();
    open.pop_back();
    const NODE& node = listNodes[place];
    const int* argument = listArguments.data() + node.argument;
    auto isNumber = [&](int i) { return listNodes[argument[i]].opcode == SC_PUSHNUM; };
    auto number = [&](int i) { return listNodes[argument[i]].number; };
    if (factor == 0 && node.opcode == SC_PUSHVAR) {
      continue; // a column that doesn't matter
    } else if (node.opcode == SC_PUSHNUM) {
      row.constant += factor * node.number;
    } else if (node.opcode == SC_PUSHVAR) {
      linearTerms.push_back({node.argument, 0, factor});
    } else if (node.opcode == SC_PLUS || node.opcode == SC_MINUS) {
      open.push_back({argument[1], node.opcode == SC_PLUS ? factor : -factor});
      open.push_back({argument[0], factor});
    } else if (node.opcode == SC_NEGATE) {
      open.push_back({argument[0], -factor});
    } else if (node.opcode == SC_MULTIPLY && isNumber(0)) {
      open.push_back({argument[1], factor * number(0)});
    } else if (node.opcode == SC_MULTIPLY && isNumber(1)) {
      open.push_back({argument[0], factor * number(1)});
    } else if (node.opcode == SC_DIVIDE && isNumber(1)) {
      open.push_back({argument[0], factor / number(1)});
    } else {
      addPart(place, factor);
    }
  }
}

void EVALUATOR::addPart(int root, double factor) {
  const int begin = listBegin[root];
  PART part{factor, int(nodes.size()), root + 1 - begin, int(arguments.size()), int(partColumns.size()), 0, 0,
            -1};
  for (int i = begin; i <= root; ++i)
    if (listNodes[i].opcode == SC_PUSHVAR) partColumns.push_back(listNodes[i].argument);
  auto first = partColumns.begin() + part.firstColumn;
  std::sort(first, partColumns.end());
  partColumns.erase(std::unique(first, partColumns.end()), partColumns.end());
  part.columns = int(partColumns.size()) - part.firstColumn;

  int seconds = 0;
  for (int i = begin; i <= root; ++i) {
    NODE node = listNodes[i];
    if (node.opcode == SC_PUSHVAR) {
      node.argument = int(std::lower_bound(first, partColumns.end(), node.argument) - first);
    } else if (node.count) {
      const int* argument = listArguments.data() + node.argument;
      node.argument = int(arguments.size()) - part.firstArgument;
      for (int k = 0; k < node.count; ++k) arguments.push_back(argument[k] - begin);
      node.second = seconds;
      if (operands.size() < size_t(node.count)) operands.resize(node.count), isVariable.resize(node.count);
      if (node.opcode == SC_USER)
        secondOrder = false;
      else if (!node.isStraight)
        seconds += node.count * (node.count + 1) / 2;
    }
    nodes.push_back(node);
  }
  parts.push_back(part);
  size_t size = part.nodes, slots = arguments.size() - part.firstArgument;
  if (adjoints.size() < size) {
    adjoints.resize(size);
    for (auto* array : {&tangents, &adjointTangents}) array->resize(size);
    reached.resize(size);
  }
  if (slopes.size() < slots) slopes.resize(slots);
  if (curvatures.size() < size_t(seconds)) curvatures.resize(seconds);
}

// Finds the columns of the row whose terms were added last, and where each term's derivatives go.
void EVALUATOR::closeRow(const ROW& row) {
  auto take = [&](int column) {
    if (placeInRow[column] >= 0) return;
    placeInRow[column] = 0;
    rowColumns.push_back(column);
  };
  const size_t firstPartColumn = partPlaces.size();
  for (size_t i = row.linear; i < linearTerms.size(); ++i) take(linearTerms[i].column);
  for (size_t i = row.product; i < products.size(); ++i) take(products[i].first), take(products[i].second);
  for (size_t i = firstPartColumn; i < partColumns.size(); ++i) take(partColumns[i]);
  const std::span<int> columns(rowColumns.begin() + row.column, rowColumns.end());
  std::sort(columns.begin(), columns.end());
  for (size_t k = 0; k < columns.size(); ++k) placeInRow[columns[k]] = int(k);

  for (size_t i = row.linear; i < linearTerms.size(); ++i)
    linearTerms[i].place = placeInRow[linearTerms[i].column];
  for (size_t i = row.product; i < products.size(); ++i) {
    products[i].firstPlace = placeInRow[products[i].first];
    products[i].secondPlace = placeInRow[products[i].second];
  }
  for (size_t i = firstPartColumn; i < partColumns.size(); ++i)
    partPlaces.push_back(placeInRow[partColumns[i]]);
  for (int column : columns) placeInRow[column] = -1;
  rows.push_back(row);
}

void EVALUATOR::findPairs() {
  double count = products.size(), work = 0;
  for (const PART& part : parts) {
    count += 0.5 * part.columns * (part.columns + 1.0);
    work += double(part.columns) * part.nodes;
  }
  secondOrder = secondOrder && count <= MAXPAIRS && work <= MAXWORK;
  if (!secondOrder) return;

  using KEY = unsigned long long;
  std::vector<KEY> keys;
  keys.reserve(size_t(count));
  auto key = [](int a, int b) { return KEY(std::min(a, b)) << 32 | unsigned(std::max(a, b)); };
  auto ofPart = [&](const PART& part, auto body) {
    const int* column = partColumns.data() + part.firstColumn;
    for (int i = 0; i < part.columns; ++i)
      for (int j = 0; j <= i; ++j) body(key(column[i], column[j]));
  };
  for (const PRODUCT& product : products) keys.push_back(key(product.first, product.second));
  for (const PART& part : parts) ofPart(part, [&](KEY pair) { keys.push_back(pair); });
  if (!std::is_sorted(keys.begin(), keys.end())) std::sort(keys.begin(), keys.end());
  keys.erase(std::unique(keys.begin(), keys.end()), keys.end());
  // Products come in the order of their keys, so the next one is mostly the one behind the last.
  size_t next = 0;
  auto place = [&](KEY pair) {
    if (next == keys.size() || keys[next] != pair)
      next = std::lower_bound(keys.begin(), keys.end(), pair) - keys.begin();
    return next++;
  };
  for (PRODUCT& product : products) product.pair = place(key(product.first, product.second));
  for (PART& part : parts) {
    part.firstPair = pairPlaces.size();
    ofPart(part, [&](KEY pair) { pairPlaces.push_back(place(pair)); });
  }
  for (KEY pair : keys) {
    hessianRow.push_back(int(pair & 0xffffffff));
    hessianColumn.push_back(int(pair >> 32));
  }
}

std::span<const int> EVALUATOR::columns(int row) const {
  return {rowColumns.data() + at(row).column, size_t(after(row).column - at(row).column)};
}

bool EVALUATOR::isLinear(int row) const {
  return at(row).product == after(row).product && at(row).part == after(row).part;
}

ROWVALUE EVALUATOR::measured(int row, const double* x) {
  const ROW &begin = at(row), &end = after(row);
  ROWVALUE sum{begin.constant, std::abs(begin.constant)};
  for (int i = begin.linear; i < end.linear; ++i) sum.add(linearTerms[i].factor * x[linearTerms[i].column]);
  for (int i = begin.product; i < end.product; ++i) {
    const PRODUCT& p = products[i];
    sum.add(p.value * x[p.first] * x[p.second] * (p.first == p.second ? 0.5 : 1));
  }
  for (int i = begin.part; i < end.part; ++i) {
    if (parts[i].together < 0) {
      sum.add(parts[i].factor * evaluate(parts[i], x));
      continue;
    }
    const TOGETHER& value = evaluateAlike(&parts[i], x);
    for (int l = 0; l < LANES; ++l) sum.add(parts[i + l].factor * value[l]);
    i += LANES - 1;
  }
  return sum;
}

bool EVALUATOR::gradient(int row, const double* x, double* derivative) {
  const ROW &begin = at(row), &end = after(row);
  const int count = end.column - begin.column;
  std::fill_n(derivative, count, 0.0);
  for (int i = begin.linear; i < end.linear; ++i) derivative[linearTerms[i].place] += linearTerms[i].factor;
  for (int i = begin.product; i < end.product; ++i) {
    const PRODUCT& p = products[i];
    derivative[p.firstPlace] += p.value * x[p.second];
    if (p.first != p.second) derivative[p.secondPlace] += p.value * x[p.first];
  }
  for (int i = begin.part; i < end.part; ++i) {
    const PART& part = parts[i];
    if (part.together >= 0) {
      evaluateAlike(&part, x);
      if (sweepBackAlike(part, false)) {
        for (int l = 0; l < LANES; ++l)
          for (int k = 0; k < part.columns; ++k)
            derivative[partPlaces[parts[i + l].firstColumn + k]] += parts[i + l].factor * allFirst[k][l];
        i += LANES - 1;
        continue;
      }
    }
    if (std::isnan(evaluate(part, x))) return false;
    sweepBack(part, false);
    for (int k = 0; k < part.columns; ++k)
      derivative[partPlaces[part.firstColumn + k]] += part.factor * partGradient[k];
  }
  return std::all_of(derivative, derivative + count, [](double d) { return std::isfinite(d); });
}

bool EVALUATOR::hessian(const double* x, double objectiveFactor, const double* factor, double* entry) {
  std::fill_n(entry, hessianRow.size(), 0.0);
  for (int row = -1; row < problem.rows(); ++row) {
    const double rowFactor = row < 0 ? objectiveFactor : factor[row];
    if (rowFactor == 0) continue;
    const ROW &begin = at(row), &end = after(row);
    for (int i = begin.product; i < end.product; ++i)
      entry[products[i].pair] += rowFactor * products[i].value;
    for (int i = begin.part; i < end.part; ++i) {
      const PART& part = parts[i];
      if (part.together >= 0) {
        evaluateAlike(&part, x);
        if (sweepBackAlike(part, true) && sweepSecondAlike(part)) {
          const int pairs = part.columns * (part.columns + 1) / 2;
          for (int l = 0; l < LANES; ++l)
            for (int k = 0; k < pairs; ++k)
              entry[pairPlaces[parts[i + l].firstPair + k]] +=
                  rowFactor * parts[i + l].factor * allSecond[k][l];
          i += LANES - 1;
          continue;
        }
      }
      if (std::isnan(evaluate(part, x))) return false;
      sweepBack(part, true);
      const size_t* place = pairPlaces.data() + part.firstPair;
      for (int k = 0; k < part.columns; ++k) {
        if (k % LANES == 0)
          part.columns - k > LANES / 2 ? sweepSecond<LANES>(part, k) : sweepSecond<LANES / 2>(part, k);
        for (int j = 0; j <= k; ++j) entry[*place++] += rowFactor * part.factor * partRows[j][k % LANES];
      }
    }
  }
  return std::all_of(entry, entry + hessianRow.size(), [](double d) { return std::isfinite(d); });
}

std::optional<PROBLEM> EVALUATOR::linearised(const std::vector<double>& x) {
  PROBLEM linear;
  linear.sense = problem.sense;
  linear.columnType.assign(problem.columns(), 'C');
  linear.lower = problem.lower;
  linear.upper = problem.upper;
  linear.rowType = problem.rowType;
  linear.rowKind.assign(problem.rows(), LINEAR);
  linear.cost.assign(problem.columns(), 0);
  std::vector<double> slope(problem.columns());
  for (int i = -1; i < problem.rows(); ++i) {
    double constant = value(i, x.data());
    auto entries = columns(i);
    if (!gradient(i, x.data(), slope.data())) return {};
    for (size_t k = 0; k < entries.size(); ++k)
      if (std::abs(slope[k]) > MAXSLOPE) return {};
    for (size_t k = 0; k < entries.size(); ++k) {
      constant -= slope[k] * x[entries[k]];
      if (i < 0) {
        linear.cost[entries[k]] = slope[k];
      } else if (slope[k] != 0) {
        linear.byRow.index.push_back(entries[k]);
        linear.byRow.value.push_back(slope[k]);
      }
    }
    if (i < 0) {
      linear.constant = constant;
    } else {
      linear.rhs.push_back(0.0 - constant);
      linear.byRow.closeLine();
    }
  }
  linear.byColumn = transposed(linear.byRow, problem.columns());
  return linear;
}

double EVALUATOR::evaluate(const PART& part, const double* x) {
  const NODE* node = nodes.data() + part.firstNode;
  const int *argument = arguments.data() + part.firstArgument,
            *column = partColumns.data() + part.firstColumn;
  double* v = values = nodeValues.data() + (keepsValues ? part.firstNode : 0);
  if (keepsValues) {
    double* last = lastPoint.data() + part.firstColumn;
    bool isKnown = part.columns > 0;
    for (int k = 0; k < part.columns; ++k) {
      isKnown &= last[k] == x[column[k]];
      last[k] = x[column[k]];
    }
    if (isKnown) return v[part.nodes - 1];
  }
  for (int i = 0; i < part.nodes; ++i, ++node) {
    const int* a = argument + node->argument;
    switch (node->opcode) {
    case SC_PUSHNUM: v[i] = node->number; break;
    case SC_PUSHVAR: v[i] = x[column[node->argument]]; break;
    case SC_PLUS: v[i] = v[a[0]] + v[a[1]]; break;
    case SC_MINUS: v[i] = v[a[0]] - v[a[1]]; break;
    case SC_MULTIPLY: v[i] = v[a[0]] * v[a[1]]; break;
    case SC_NEGATE: v[i] = -v[a[0]]; break;
    case SC_SQR: v[i] = v[a[0]] * v[a[0]]; break;
    case SC_IF: v[i] = std::isnan(v[a[0]]) ? NAN : v[a[v[a[0]] != 0 ? 1 : 2]]; break;
    default:
      for (int k = 0; k < node->count; ++k) operands[k] = v[a[k]];
      v[i] = applied(*node);
    }
  }
  return v[part.nodes - 1];
}

// The value of a function of the operands.
double EVALUATOR::applied(const NODE& node) {
  for (int k = 0; k < node.count; ++k)
    if (std::isnan(operands[k])) return NAN;
  if (node.opcode != SC_USER) return FUNCTIONBYSCALAR(node.opcode)->search(operands.data(), node.count);
  given.assign(operands.begin(), operands.begin() + node.count);
  return userValue(model, given);
}

// The derivative of the user's function, whose value is known, by one of the given arguments.
double EVALUATOR::userSlope(int argument, double value) {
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
  const int* a = arguments.data() + part.firstArgument + node.argument;
  if (node.opcode == SC_IF) return values[a[0]] != 0 ? 1 : 2;
  if (node.opcode == SC_MULTINV) {
    int outcomes = (node.count - 1) / 2, j = 1;
    for (double sum = values[a[1]]; sum < values[a[0]] && j < outcomes;) sum += values[a[++j]];
    return outcomes + j;
  }
  int best = 0;
  for (int k = 1; k < node.count; ++k)
    if (node.opcode == SC_MAX ? values[a[k]] > values[a[best]] : values[a[k]] < values[a[best]]) best = k;
  return best;
}

// From the values at the point: the part's derivatives, into partGradient.
void EVALUATOR::sweepBack(const PART& part, bool withSecond) {
  const NODE* node = nodes.data() + part.firstNode;
  const int* argument = arguments.data() + part.firstArgument;
  double* const adjoint = adjoints.data();
  char* const isReached = reached.data();
  std::fill_n(partGradient.begin(), part.columns, 0.0);
  std::fill_n(adjoint, part.nodes, 0.0);
  std::fill_n(isReached, part.nodes, 0);
  adjoint[part.nodes - 1] = 1;
  isReached[part.nodes - 1] = 1;
  for (int i = part.nodes - 1; i >= 0; --i) {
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
      if (node[a[k]].opcode == SC_PUSHNUM || (d[k] == 0 && n.chooses)) continue;
      isReached[a[k]] = 1;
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
  const NODE* node = nodes.data() + part.firstNode;
  const int* argument = arguments.data() + part.firstArgument;
  for (int i = 0; i < part.nodes; ++i) {
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHNUM) continue;
    LANE& tangent = tangents[i];
    std::fill_n(tangent.begin(), WIDTH, 0.0);
    if (n.opcode == SC_PUSHVAR && n.argument >= first && n.argument < first + WIDTH)
      tangent[n.argument - first] = 1;
    for (int k = 0; reached[i] && k < n.count; ++k) {
      const int a = argument[n.argument + k];
      if (node[a].opcode != SC_PUSHNUM) add<WIDTH>(tangent, slopes[n.argument + k], tangents[a]);
    }
  }
  std::fill_n(partRows.begin(), part.columns, LANE{});
  std::fill_n(adjointTangents.begin(), part.nodes, LANE{});
  for (int i = part.nodes - 1; i >= 0; --i) {
    if (!reached[i]) continue;
    const NODE& n = node[i];
    if (n.opcode == SC_PUSHVAR) add<WIDTH>(partRows[n.argument], 1, adjointTangents[i]);
    const int* a = argument + n.argument;
    const bool bends = !n.isStraight && adjoints[i] != 0;
    const double* h = curvatures.data() + n.second;
    for (int k = 0; k < n.count; ++k) {
      if (node[a[k]].opcode == SC_PUSHNUM) continue;
      add<WIDTH>(adjointTangents[a[k]], slopes[n.argument + k], adjointTangents[i]);
      for (int l = 0; bends && l < n.count; ++l) {
        if (node[a[l]].opcode == SC_PUSHNUM) continue;
        const double second = h[std::max(k, l) * (std::max(k, l) + 1) / 2 + std::min(k, l)];
        if (second != 0) add<WIDTH>(adjointTangents[a[k]], adjoints[i] * second, tangents[a[l]]);
      }
    }
  }
}

} // namespace persa
