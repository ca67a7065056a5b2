#include "platform/persa/lists/kinks.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace persa {

namespace {

class REWRITER {
public:
  REWRITER(const PROBLEM& problem, bool hopeful)
      : columns(columnsOf(problem)), rowType(problem.rowType), hopeful(hopeful), problem(problem),
        old(wholeLists(problem)), lower(problem.lower), upper(problem.upper) {
    impliedBounds(problem, lower, upper);
  }

  void run() {
    lists.number = old.number;
    addRow(0, problem.objectiveKind, problem.sense);
    for (int i = 0; i < problem.rows(); ++i)
      addRow(i + 1, problem.rowKind[i], rowType[i] == 'L' ? 1 : rowType[i] == 'G' ? -1 : 0);
    // Rows that say what the new columns are may bring more of them.
    for (size_t i = 0; i < waiting.size(); ++i) {
      const BOUND bound = waiting[i];
      rowType.push_back(bound.type);
      read(bound.list);
      write(bound.first, bound.last, bound.type == 'L' ? 1 : -1, bound.negated);
      lists.code.insert(lists.code.end(), {SC_PUSHVAR, bound.column, SC_MINUS});
      closeList(lists);
    }
  }

  PROBLEM columns; // the new ones behind the problem's own
  std::vector<char> rowType;
  LISTS lists;
  std::vector<int> absolute; // columns that stand for absolute values

private:
  // The new column is above (L) or below (G) this part of a list, or of what it is when negated.
  struct BOUND {
    char type;
    int column, list, first, last;
    bool negated;
  };

  void addRow(int list, ROWKIND kind, int sign) {
    if (kind == NONLINEAR) {
      read(list);
      write(0, int(nodes.size()) - 1, sign, false);
    } else {
      const auto begin = old.code.begin() + old.begin[list];
      lists.code.insert(lists.code.end(), begin, begin + old.length[list]);
    }
    closeList(lists);
  }

  void read(int list) {
    if (list == readList) return;
    readList = list;
    nodes = readTree(old, list);
    ranges = rangesOf(nodes, old.number, lower, upper);
  }

  // Writes nodes first to last as a value that is pressed down (1), up (-1) or neither (0). What stands in a
  // branch of IF stays there: it need not have a value where the branch isn't taken, but a row of its own
  // does.
  void write(int first, int last, int sign, bool negated) {
    std::vector<int> pressed(last - first + 1);
    std::vector<char> stays(last - first + 1);
    std::vector<std::pair<int, int>> replaced; // node, column
    pressed[last - first] = negated ? -sign : sign;
    for (int i = last; i >= first; --i) {
      const LISTNODE& node = nodes[i];
      int press = pressed[i - first];
      if (press == 0 && hopeful) press = node.opcode == SC_MIN ? -1 : 1;
      const bool canGo =
          node.opcode == SC_MIN ? press < 0 : (node.opcode == SC_MAX || node.opcode == SC_ABS) && press > 0;
      if (canGo && !stays[i - first]) {
        replaced.push_back({i, columnFor(i, press > 0 ? 'L' : 'G')});
        i = node.first;
        continue;
      }
      for (size_t k = 0; k < node.arguments.size(); ++k) {
        pressed[node.arguments[k] - first] = pressed[i - first] * directionOf(ranges, node, int(k));
        stays[node.arguments[k] - first] = stays[i - first] || (node.opcode == SC_IF && k > 0);
      }
    }
    std::vector<int>& code = lists.code;
    for (int i = first; i <= last; ++i) {
      if (!replaced.empty() && nodes[replaced.back().first].first == i) {
        code.insert(code.end(), {SC_PUSHVAR, replaced.back().second});
        i = replaced.back().first;
        replaced.pop_back();
        continue;
      }
      code.push_back(nodes[i].opcode);
      if (HASOPERAND(nodes[i].opcode)) code.push_back(nodes[i].operand);
    }
    if (negated) code.push_back(SC_NEGATE);
  }

  // The column above (L) or below (G) a node. An absolute value's rows have what it is of twice, and so the
  // nodes in it: without one column for all places of a node there would be twice as many for each level.
  int columnFor(int i, char type) {
    const auto [known, isNew] = standing.insert({{readList, i, type}, columns.columns()});
    if (!isNew) return known->second;
    const LISTNODE& node = nodes[i];
    // Nothing is gained far beyond the values that it can have, but searches want room.
    const double least = ranges[i].low, most = ranges[i].high;
    const int column =
        addColumn(columns, 'C', type == 'L' ? -INFINITE : std::max(least - 1 - std::abs(least), -INFINITE),
                  type == 'G' ? INFINITE : std::min(most + 1 + std::abs(most), INFINITE));
    for (int argument : node.arguments) {
      waiting.push_back({type, column, readList, nodes[argument].first, argument, false});
      if (node.opcode == SC_ABS)
        waiting.push_back({type, column, readList, nodes[argument].first, argument, true});
    }
    if (node.opcode == SC_ABS) absolute.push_back(column);
    return column;
  }

  const bool hopeful;
  const PROBLEM& problem;
  const LISTS old;
  LARGELIST<double> lower, upper; // with what the rows imply
  std::vector<LISTNODE> nodes;
  std::vector<INTERVAL> ranges; // of the nodes
  int readList = -1;
  std::vector<BOUND> waiting;
  std::map<std::tuple<int, int, char>, int> standing; // columns, by list, node and type
};

} // namespace

std::optional<PROBLEM> withoutKinks(MODEL& model, const PROBLEM& problem, bool hopeful) {
  bool bends = false;
  if (!isTaken(SHORTCUT::KINKS)) return {};
  for (int i = -1; i < problem.rows() && !bends; ++i)
    bends = (i < 0 ? problem.objectiveKind : problem.rowKind[i]) == NONLINEAR &&
            hasAny(problem.lists, i + 1, {SC_ABS, SC_MAX, SC_MIN});
  if (!bends) return {};
  REWRITER rewriter(problem, hopeful);
  rewriter.run();
  if (rewriter.columns.columns() == problem.columns()) return {};
  std::optional<PROBLEM> smooth =
      problemOf(model, std::move(rewriter.columns), rewriter.rowType, rewriter.lists);
  // Their rows say so, too, but the simplex method is much faster when it knows. Interior ones want room.
  if (smooth && smooth->kind() == LINEAR)
    for (int j : rewriter.absolute) smooth->lower[j] = std::max(smooth->lower[j], 0.0);
  return smooth;
}

} // namespace persa
