#include "platform/persa/lists/kinks.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>

namespace persa {

namespace {

class REWRITER {
public:
  explicit REWRITER(const PROBLEM& problem, bool hopeful)
      : number(problem.lists.number), columns(problem.columns()), hopeful(hopeful), problem(problem),
        lower(problem.lower), upper(problem.upper) {
    impliedBounds(problem, lower, upper);
  }

  void run() {
    addRow('N', -1, problem.sense);
    for (int i = 0; i < problem.rows(); ++i)
      addRow(problem.rowType[i], i, problem.rowType[i] == 'L' ? 1 : problem.rowType[i] == 'G' ? -1 : 0);
    // Rows that say what the new columns are may bring more of them.
    for (size_t i = 0; i < waiting.size(); ++i) {
      const BOUND bound = waiting[i];
      begin.push_back(int(code.size()));
      rowType.push_back(bound.type);
      read(bound.list);
      write(bound.first, bound.last, bound.type == 'L' ? 1 : -1, bound.negated);
      code.insert(code.end(), {SC_PUSHVAR, bound.column, SC_MINUS});
    }
    begin.push_back(int(code.size()));
  }

  // The objective first.
  std::vector<char> rowType;
  std::vector<int> code, begin;
  std::vector<double> number;
  int columns;
  std::vector<double> newLower, newUpper; // of those behind the problem's own
  std::vector<int> absolute;              // columns that stand for absolute values

private:
  // The new column is above (L) or below (G) this part of a list, or of what it is when negated.
  struct BOUND {
    char type;
    int column, list, first, last;
    bool negated;
  };

  void addRow(char type, int row, int sign) {
    begin.push_back(int(code.size()));
    rowType.push_back(type);
    if ((row < 0 ? problem.objectiveKind : problem.rowKind[row]) == NONLINEAR) {
      read(row + 1);
      write(0, int(nodes.size()) - 1, sign, false);
      return;
    }
    writeNumber(row < 0 ? problem.constant : -problem.rhs[row]);
    auto addTerm = [&](double factor, int first, int second) {
      writeNumber(factor);
      code.insert(code.end(), {SC_PUSHVAR, first, SC_MULTIPLY});
      if (second >= 0) code.insert(code.end(), {SC_PUSHVAR, second, SC_MULTIPLY});
      code.push_back(SC_PLUS);
    };
    if (row < 0) {
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) addTerm(problem.cost[j], j, -1);
    } else {
      for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
        addTerm(problem.byRow.value[k], problem.byRow.index[k], -1);
    }
    for (const QUADTERM& term : problem.quadratics)
      if (term.row == row)
        addTerm(term.value * (term.first == term.second ? 0.5 : 1), term.first, term.second);
  }

  void writeNumber(double value) {
    code.insert(code.end(), {SC_PUSHNUM, int(number.size())});
    number.push_back(value);
  }

  void read(int list) {
    if (list == readList) return;
    readList = list;
    nodes = readTree(problem.lists, list);
    ranges = rangesOf(nodes, problem.lists.number, lower, upper);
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
        char type = press > 0 ? 'L' : 'G';
        // Nothing is gained far beyond the values that it can have, but searches want room.
        const double least = ranges[i].low, most = ranges[i].high;
        newLower.push_back(type == 'L' ? -INFINITE : std::max(least - 1 - std::abs(least), -INFINITE));
        newUpper.push_back(type == 'G' ? INFINITE : std::min(most + 1 + std::abs(most), INFINITE));
        for (int argument : node.arguments) {
          waiting.push_back({type, columns, readList, nodes[argument].first, argument, false});
          if (node.opcode == SC_ABS)
            waiting.push_back({type, columns, readList, nodes[argument].first, argument, true});
        }
        if (node.opcode == SC_ABS) absolute.push_back(columns);
        replaced.push_back({i, columns++});
        i = node.first;
        continue;
      }
      for (size_t k = 0; k < node.arguments.size(); ++k) {
        pressed[node.arguments[k] - first] = pressed[i - first] * directionOf(ranges, node, int(k));
        stays[node.arguments[k] - first] = stays[i - first] || (node.opcode == SC_IF && k > 0);
      }
    }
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

  const bool hopeful;
  const PROBLEM& problem;
  LARGELIST<double> lower, upper; // with what the rows imply
  std::vector<LISTNODE> nodes;
  std::vector<INTERVAL> ranges; // of the nodes
  int readList = -1;
  std::vector<BOUND> waiting;
};

} // namespace

bool replaceKinks(MODEL& model, const PROBLEM& problem, bool hopeful, PROBLEM& smooth) {
  bool bends = false;
  if (!isTaken(SHORTCUT::KINKS)) return false;
  for (int i = -1; i < problem.rows() && !bends; ++i)
    bends = (i < 0 ? problem.objectiveKind : problem.rowKind[i]) == NONLINEAR &&
            hasAny(problem.lists, i + 1, {SC_ABS, SC_MAX, SC_MIN});
  if (!bends) return false;
  REWRITER rewriter(problem, hopeful);
  rewriter.run();
  if (rewriter.columns == problem.columns()) return false;

  PROBLEM columns;
  columns.sense = problem.sense;
  columns.columnType = problem.columnType;
  columns.lower = problem.lower;
  columns.upper = problem.upper;
  columns.columnType.resize(rewriter.columns, 'C');
  columns.lower.insert(columns.lower.end(), rewriter.newLower.begin(), rewriter.newLower.end());
  columns.upper.insert(columns.upper.end(), rewriter.newUpper.begin(), rewriter.newUpper.end());
  ROWREADER reader(model, std::move(columns));
  reader.readFrom(rewriter.code.data(), rewriter.number.data(), int(rewriter.number.size()));
  for (size_t i = 0; i < rewriter.rowType.size(); ++i) {
    int begin = rewriter.begin[i], length = rewriter.begin[i + 1] - begin;
    if (i == 0 ? reader.addObjective(begin, length) : reader.addRow(rewriter.rowType[i], begin, length))
      return false;
  }
  smooth = reader.finish();
  // Their rows say so, too, but the simplex method is much faster when it knows. Interior ones want room.
  if (smooth.kind() == LINEAR)
    for (int j : rewriter.absolute) smooth.lower[j] = std::max(smooth.lower[j], 0.0);
  return true;
}

} // namespace persa
