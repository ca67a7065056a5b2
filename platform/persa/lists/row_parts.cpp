// How EVALUATOR takes rows apart: into linear terms, products, and parts that it knows a formula for.
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/model/like_terms.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/model/squares.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

// Takes the objective as row -1 and then all others, so that entry i + 1 of rows and of length
// belongs to row i. Each ROW says where its terms, products, parts and columns begin, and they end
// where the next one begins. Linear and quadratic rows are copied from the problem, with minus the
// right-hand side as their constant. Nonlinear ones are read from their lists, which hold their
// constants too, and so they start from 0.
EVALUATOR::EVALUATOR(MODEL& model, const PROBLEM& problem) : model(model), problem(problem) {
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
      addUpLinear(row);
    } else {
      if (i < 0) {
        for (int j = 0; j < problem.columns(); ++j)
          if (problem.cost[j] != 0) linearTerms.push_back({j, 0, problem.cost[j]});
      } else {
        for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1]; ++k)
          linearTerms.push_back({problem.byRow.index[k], 0, problem.byRow.value[k]});
      }
      // The iterator only moves forward, so the quadratics have to be sorted by row, with those of
      // the objective, row -1, in front.
      for (; quadratic != problem.quadratics.end() && quadratic->row == i; ++quadratic)
        products.push_back({quadratic->first, quadratic->second, 0, quadratic->value});
    }
    closeRow(row);
  }
  // A last entry without a row of its own, so that the last row has an end as well.
  rows.push_back(
      {0, int(linearTerms.size()), int(products.size()), int(parts.size()), int(rowColumns.size())});
  // The order counts: makeRoom decides which parts are computed together, and findPairs steps over
  // these groups when it adds up the work. useSquares needs the objective's length, which closeRow
  // has put first.
  useSquares();
  makeRoom();
  findPairs();
  partGradient.resize(problem.columns());
  partRows.resize(problem.columns());
  listNodes = std::vector<NODE>(); // the next evaluator can use the memory
  for (auto* list : {&listArguments, &listBegin, &stack, &placeInRow}) *list = std::vector<int>();
  known.clear();
}

// Beside quadratic rows a search is far quicker with the same digits in all of them.
void EVALUATOR::useSquares() {
  // One row that isn't linear is enough to leave the squares unused. Otherwise their coefficients
  // are added to the length of the objective, which stands at 0.
  if (!problem.squares || std::ranges::count(problem.rowKind, LINEAR) < problem.rows()) return;
  squares = problem.squares.get();
  squareSlopes.resize(problem.columns());
  length[0] += squares->terms.nonzeros();
}

// Gives out the same evaluator as long as somebody still holds it, since the model itself doesn't
// keep it alive. Model and problem are compared by address and not by content, so a caller with
// another PROBLEM object gets a new evaluator, even if both say the same.
std::shared_ptr<EVALUATOR> EVALUATOR::shared(MODEL& model, const PROBLEM& problem) {
  std::shared_ptr<EVALUATOR> last = model.evaluator.lock();
  if (!last || &last->problem != &problem || &last->model != &model)
    model.evaluator = last = std::make_shared<EVALUATOR>(model, problem);
  return last;
}

// Whether the function's slopes change little by little. Others may bend or jump, as a distance does at its
// end.
static bool isSmooth(int opcode) {
  // What isn't in this list counts as bending, so a new function is treated with caution until it
  // is added here.
  constexpr int SMOOTH[] = {SC_PLUS, SC_MINUS, SC_NEGATE, SC_MULTIPLY, SC_DIVIDE, SC_SQR,  SC_POWER,
                            SC_EXP,  SC_LN,    SC_LOG10,  SC_LOGB,     SC_SIN,    SC_COS,  SC_TAN,
                            SC_ATAN, SC_SINH,  SC_COSH,   SC_TANH,     SC_PSN,    SC_ASINH};
  return std::ranges::find(SMOOTH, opcode) != std::end(SMOOTH);
}

// Reads a list as nodes, each behind its arguments. What has no variables in it becomes a number.
void EVALUATOR::readList(int list) {
  // Runs the list as a stack machine, where stack holds the nodes whose values are still waiting
  // for a function. listBegin has the first node that belongs to each node, so everything from
  // listBegin[n] to n is the whole expression under n, without gaps. addPart and formulaOf rely on
  // that, and so each step that drops nodes may only drop them from the end.
  const int* code = problem.lists.code.data() + problem.lists.begin[list];
  const int length = problem.lists.length[list];
  listNodes.clear();
  listNodes.reserve(length);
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
    // Functions with a fixed number of arguments have it in their description; for the others, and
    // for the user's, it is the word behind the opcode.
    int count = function && function->arguments >= 0 ? function->arguments : code[at++];
    const int* argument = stack.data() + stack.size() - count;
    const int begin = count ? listBegin[argument[0]] : next;
    // Each argument that is a number is a single node, so cutting back to begin removes just
    // these: 2, 3, PLUS leaves one node with 5 in the place where the 2 was. As numbers have no
    // arguments, nothing has to be taken out of listArguments. The test also holds for a function
    // without arguments, which becomes a number here.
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
      // With the exponent gone the base is the last node again and the nodes stay without gaps.
      // argument still points to the base, because taking from the end of stack doesn't move it.
      --count;
      stack.pop_back();
      listNodes.pop_back();
      listBegin.pop_back();
    }
    opaque |= opcode == SC_USER || opcode == SC_RAND;
    branches |= HASTRAIT(opcode, STEPS | JUMPS);
    const bool chooses = HASTRAIT(opcode, CHOOSES);
    auto isNumber = [&](int i) { return listNodes[argument[i]].opcode == SC_PUSHNUM; };
    auto isRoot = [&](double power) { return power != std::round(power); };
    // A power bends when its fixed exponent isn't whole: X ^ 0.5 does and X ^ 3 doesn't.
    bends |=
        !isSmooth(opcode) || (opcode == SC_POWER && isNumber(1) && isRoot(listNodes[argument[1]].number));
    // A straight node has no second derivatives by its arguments, and formulaOf makes no room for
    // any. A product is straight only if one of its factors is a number.
    const bool isStraight = chooses || opcode == SC_PLUS || opcode == SC_MINUS || opcode == SC_NEGATE ||
                            (opcode == SC_MULTIPLY && (isNumber(0) || isNumber(1)));
    // For a function, argument is the place in listArguments where its arguments begin; for a
    // variable it is the column.
    const NODE node{short(opcode), chooses, isStraight, count, int(listArguments.size()), 0, 0};
    listArguments.insert(listArguments.end(), argument, argument + count);
    stack.resize(stack.size() - count);
    push(node, begin);
  }
}

// Takes sums and constant factors apart from the root down.
void EVALUATOR::splitList(ROW& row) {
  // Keeps its own stack instead of calling itself, so a sum of many thousand terms can't exhaust
  // the call stack. Each entry is a node with the factor that the row multiplies it by. In 3 * (X
  // - 2) the difference gets factor 3, then X becomes a term with 3 and the number adds -6 to the
  // constant. What can't be taken apart any further becomes a part.
  std::vector<std::pair<int, double>> open{{stack.back(), 1.0}};
  while (!open.empty()) {
    auto [place, factor] = open.back();
    open.pop_back();
    const NODE& node = listNodes[place];
    const int* argument = listArguments.data() + node.argument;
    auto isNumber = [&](int i) { return listNodes[argument[i]].opcode == SC_PUSHNUM; };
    auto number = [&](int i) { return listNodes[argument[i]].number; };
    // Only a bare column is dropped for a factor of 0. Numbers still go through the product below,
    // where 0 times NAN leaves NAN in the constant.
    if (factor == 0 && node.opcode == SC_PUSHVAR) {
      continue; // a column that doesn't matter
    } else if (node.opcode == SC_PUSHNUM) {
      row.constant += factor * node.number;
    } else if (node.opcode == SC_PUSHVAR) {
      linearTerms.push_back({node.argument, 0, factor});
    } else if (node.opcode == SC_PLUS || node.opcode == SC_MINUS) {
      // The second argument goes in first, so that the first comes out first and the terms keep
      // the order in which they were written.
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

// Adds the expression under root as a part: a factor, a formula shared with parts of the same
// shape, its own numbers and the set of its columns. The place of its first number has to be noted
// before formulaOf appends them.
void EVALUATOR::addPart(int root, double factor) {
  const int begin = listBegin[root], firstNumber = int(numbers.size()), firstColumn = int(partColumns.size());
  for (int i = begin; i <= root; ++i)
    if (listNodes[i].opcode == SC_PUSHVAR) partColumns.push_back(listNodes[i].argument);
  const auto first = partColumns.begin() + firstColumn, end = partColumns.end();
  std::sort(first, end);
  const std::span<int> columns(first, std::unique(first, end));
  const int formula = formulaOf(begin, root, columns);
  int& set = formulas[formula].lastSet;
  // partPlaces only grows when a row is closed, so its size is where the columns of the current
  // row begin. A set from an earlier row can't be shared, since its places count within that row's
  // columns.
  const bool isInRow = set >= 0 && sets[set].firstColumn >= int(partPlaces.size());
  const bool isShared = isInRow && std::ranges::equal(columns, columnsOf(sets[set]));
  // Cuts off the columns that std::unique left over, or all of them if the set is already there.
  partColumns.resize(firstColumn + (isShared ? 0 : columns.size()));
  if (!isShared) {
    set = int(sets.size());
    sets.push_back({firstColumn, int(columns.size()), 0});
  }
  parts.push_back({factor, formula, set, firstNumber, 0, -1});
}

// The formula that these nodes of the list are, with their numbers apart.
int EVALUATOR::formulaOf(int begin, int root, std::span<const int> columns) {
  // Writes the nodes in a form that depends on neither columns nor numbers: columns become their
  // rank in the part, numbers their order, and arguments count from the first node. So EXP(3 * A)
  // and EXP(5 * B) are one formula, with 3 and 5 kept by their parts.
  constexpr size_t MOSTCOLUMNS = 8 * sizeof(COLUMNBITS); // for several parts at once
  const int firstNumber = int(numbers.size()), firstNode = int(nodes.size()),
            firstArgument = int(arguments.size());
  FORMULA formula{firstNode,           root + 1 - begin,         firstArgument,
                  int(columns.size()), isTaken(SHORTCUT::ALIKE), -1};
  formula.isFit &= !columns.empty() && columns.size() <= MOSTCOLUMNS;
  int seconds = 0;
  size_t key = 0;
  for (int i = begin; i <= root; ++i) {
    NODE& node = nodes.emplace_back(listNodes[i]);
    if (node.opcode == SC_PUSHVAR) {
      node.argument = int(std::ranges::lower_bound(columns, node.argument) - columns.begin());
    } else if (node.opcode == SC_PUSHNUM) {
      node.argument = int(numbers.size()) - firstNumber;
      // The number is taken out of the node, or the comparison with older formulas would fail for
      // every other number. It stays in numbers even if the formula turns out to be known.
      numbers.push_back(std::exchange(node.number, 0));
    } else {
      const int* argument = listArguments.data() + node.argument;
      node.argument = int(arguments.size()) - firstArgument;
      for (int k = 0; k < node.count; ++k) arguments.push_back(argument[k] - begin);
      node.second = seconds;
      if (operands.size() < size_t(node.count)) operands.resize(node.count), isVariable.resize(node.count);
      if (node.opcode == SC_USER)
        secondOrder = false;
      else if (!node.isStraight)
        seconds += node.count * (node.count + 1) / 2;
      formula.isFit &= !node.chooses && node.opcode != SC_USER && node.opcode != SC_RAND;
    }
    key = 31 * key + 1000 * node.argument + node.opcode;
  }
  // The key only narrows the search. Different formulas may share one, so nodes and arguments are
  // compared in full before the new copy is thrown away.
  for (auto [found, end] = known.equal_range(key); found != end; ++found) {
    const FORMULA& old = formulas[found->second];
    if (old.nodes != formula.nodes || old.columns != formula.columns ||
        !std::equal(nodes.begin() + firstNode, nodes.end(), nodes.begin() + old.firstNode) ||
        !std::equal(arguments.begin() + firstArgument, arguments.end(),
                    arguments.begin() + old.firstArgument))
      continue;
    nodes.erase(nodes.begin() + firstNode, nodes.end());
    arguments.resize(firstArgument);
    return found->second;
  }
  known.insert({key, int(formulas.size())});
  formulas.push_back(formula);
  const size_t size = formula.nodes, slots = arguments.size() - firstArgument;
  // These arrays are working space for one formula at a time and grow to the largest. makeRoom
  // takes its sizes from them.
  if (adjoints.size() < size) {
    adjoints.resize(size);
    for (auto* array : {&tangents, &adjointTangents}) array->resize(size);
    reached.resize(size);
    uses.resize(size);
  }
  if (slopes.size() < slots) slopes.resize(slots);
  if (curvatures.size() < size_t(seconds)) curvatures.resize(seconds);
  return int(formulas.size()) - 1;
}

// Of price * X - cost * X nothing is left where both are the same, and that is no size.
void EVALUATOR::addUpLinear(const ROW& row) {
  const std::span<LINEARTERM> terms(linearTerms.begin() + row.linear, linearTerms.end());
  bool isRepeated = false;
  // The first term of a column finds -1 and leaves 0, a second one finds that 0. All marks are set
  // back at once, because closeRow also takes -1 to mean a column not yet seen.
  for (const LINEARTERM& term : terms) isRepeated |= std::exchange(placeInRow[term.column], 0) == 0;
  for (const LINEARTERM& term : terms) placeInRow[term.column] = -1;
  if (!isRepeated) return;
  std::vector<LINEARTERM> sum(terms.begin(), terms.end());
  addUpAlike(sum, &LINEARTERM::column, &LINEARTERM::factor);
  linearTerms.resize(row.linear);
  linearTerms.insert(linearTerms.end(), sum.begin(), sum.end());
}

// Finds the columns of the row whose terms were added last, and where each term's derivatives go.
void EVALUATOR::closeRow(const ROW& row) {
  // Collects each column once, with 0 as a mark until the columns are sorted and their real places
  // are known. From then on terms, products and parts hold places within the row, so that its
  // derivatives can be kept in a short array.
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
  for (size_t i = row.product; i < products.size(); ++i)
    for (int* column : {&products[i].first, &products[i].second}) *column = placeInRow[*column];
  for (size_t i = firstPartColumn; i < partColumns.size(); ++i)
    partPlaces.push_back(placeInRow[partColumns[i]]);
  // The next row expects -1 everywhere. Only the columns of this row are reset, which keeps the
  // work in proportion to the row and not to the model.
  for (int column : columns) placeInRow[column] = -1;
  // Several terms for each member of a set come in turn.
  std::stable_sort(parts.begin() + row.part, parts.end(),
                   [](const PART& a, const PART& b) { return a.formula < b.formula; });
  rows.push_back(row);
  // A rough measure of what computing the row costs: one for each linear term, product and node of
  // its parts.
  double size = double(linearTerms.size() - row.linear + products.size() - row.product);
  for (size_t i = row.part; i < parts.size(); ++i) size += formulas[parts[i].formula].nodes;
  length.push_back(size);
}

// Gives each pair of columns that may have a second derivative one place in the Hessian, and notes
// for products and sets of columns which place theirs is. First all pairs are collected, sorted
// and made unique, then each is looked up.
void EVALUATOR::findPairs() {
  // Beyond these the second derivatives cost more than they are worth.
  constexpr double MAXPAIRS = 5e6, MAXWORK = 1e8;
  auto pairsOf = [](int columns) { return 0.5 * columns * (columns + 1.0); };
  double count = products.size(), pairs = 0, work = 0;
  for (const COLUMNSET& set : sets) count += pairsOf(set.columns);
  // A group computed together counts once, and only its first part is marked, hence the step of
  // LANES.
  for (size_t i = 0; i < parts.size(); i += parts[i].together < 0 ? 1 : LANES) {
    const FORMULA& formula = formulas[parts[i].formula];
    pairs += pairsOf(formula.columns);
    work += double(formula.columns) * formula.nodes;
  }
  secondOrder = secondOrder && std::max(count, pairs) <= MAXPAIRS && work <= MAXWORK;
  if (!secondOrder) return;

  using KEY = unsigned long long;
  std::vector<KEY> keys;
  keys.reserve(size_t(count));
  // Calls body(key, place) for each pair of columns, with the place where its own place is kept.
  auto eachPair = [&](auto body) {
    // The larger column stands in the upper half, so columns 3 and 5 give the same key in either
    // order. Sorted keys run through the lower triangle row by row.
    auto key = [](int a, int b) { return KEY(std::max(a, b)) << 32 | unsigned(std::min(a, b)); };
    for (size_t row = 1; row < rows.size(); ++row) {
      const int* column = rowColumns.data() + rows[row - 1].column;
      for (int i = rows[row - 1].product; i < rows[row].product; ++i)
        body(key(column[products[i].first], column[products[i].second]), products[i].pair);
    }
    int next = 0;
    for (COLUMNSET& set : sets) {
      set.firstPair = next;
      const std::span<const int> column = columnsOf(set);
      // The pairs of a set lie as (0, 0), (1, 0), (1, 1), (2, 0) and so on: the pair i, j is at
      // firstPair + i * (i + 1) / 2 + j.
      for (int i = 0; i < set.columns; ++i)
        for (int j = 0; j <= i; ++j) body(key(column[i], column[j]), pairPlaces[next++]);
    }
  };
  // Has to come before the first pass, which already refers to these places though it doesn't
  // write them.
  pairPlaces.resize(size_t(count) - products.size());
  eachPair([&](KEY pair, int&) { keys.push_back(pair); });
  if (!std::is_sorted(keys.begin(), keys.end())) std::sort(keys.begin(), keys.end());
  keys.erase(std::unique(keys.begin(), keys.end()), keys.end());
  // Products come in the order of their keys, so the next one is mostly the one behind the last.
  size_t next = 0;
  eachPair([&](KEY pair, int& place) {
    if (next == keys.size() || keys[next] != pair)
      next = std::lower_bound(keys.begin(), keys.end(), pair) - keys.begin();
    place = int(next++);
  });
  for (KEY pair : keys) {
    hessianRow.push_back(int(pair >> 32));
    hessianColumn.push_back(int(pair & 0xffffffff));
  }
}

// Finds parts that are computed at once, and room for their values and those of all others.
void EVALUATOR::makeRoom() {
  constexpr size_t MANYVALUES = 300'000; // memory would be slower than computing them again
  // The values of parts with room of their own begin behind this. A part has no more columns than
  // nodes, so twice the nodes of the largest formula hold the columns and values of any single
  // part. Those without room keep 0 as their first value.
  size_t values = 2 * adjoints.size(), mostTangents = 0;
  for (size_t row = 1; row < rows.size(); ++row)
    for (int i = rows[row - 1].part, next; i < rows[row].part; i = next) {
      PART& part = parts[i];
      const FORMULA& formula = formulas[part.formula];
      next = i + LANES;
      // closeRow has sorted the parts by formula, so if the first and the last of a group share
      // it, those between do as well. A group may not reach into the next row.
      if (!formula.isFit || next > rows[row].part || parts[next - 1].formula != part.formula) {
        next = i + 1;
        if (opaque || values > MANYVALUES) continue;
        part.firstValue = int(values);
        values += formula.columns + formula.nodes;
        continue;
      }
      // A group takes one entry for the factors, then the columns and the nodes, each entry with
      // one number per part. The factors and the numbers in the formula don't change, so they are
      // filled in once here.
      part.together = int(allValues.size());
      allValues.resize(allValues.size() + 1 + formula.columns + formula.nodes, TOGETHER{} + NAN);
      // Fetched only after the resize, which may have moved the array.
      TOGETHER* value = valuesAlike(part);
      for (int l = 0; l < LANES; ++l) {
        allValues[part.together][l] = parts[i + l].factor;
        for (int k = 0; k < formula.nodes; ++k)
          if (const NODE& node = nodes[formula.firstNode + k]; node.opcode == SC_PUSHNUM)
            value[k][l] = numbers[parts[i + l].firstNumber + node.argument];
      }
      mostTangents = std::max(mostTangents, size_t(formula.nodes) * formula.columns);
      const size_t columns = formula.columns;
      if (allFirst.size() < columns) allFirst.resize(columns), allSecond.resize(columns * (columns + 1) / 2);
    }
  // NAN equals nothing, not even itself, so an entry that hasn't been filled can't pass for a
  // value found earlier.
  keptValues.assign(values, NAN);
  if (allValues.empty()) return;
  allAdjoints.resize(adjoints.size());
  allSlopes.resize(slopes.size());
  allCurvatures.resize(curvatures.size());
  allTangents.resize(mostTangents);
}

} // namespace persa
