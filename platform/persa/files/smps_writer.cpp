// Writes stochastic models in the SMPS format: a core model whose columns and rows stand stage by stage,
// where each stage begins, and all scenarios, each as what it has different from an earlier one.
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/model/text_file.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <numeric>

using namespace persa;

namespace {

// The deterministic equivalent knows every element in each scenario.
class SMPSWRITER {
public:
  SMPSWRITER(MODEL& model, const PROBLEM& equivalent, bool isFixed)
      : model(model), core(model.problem), data(model.stochastic), tree(data.tree), equivalent(equivalent),
        columns(inOrder(data.columns)), rows(inOrder(data.rows)), outcomes(model) {
    makeOrdered();
    ordered.names = mpsNames(ordered, isFixed);
    const std::vector<std::string>& names = ordered.names.column;
    while (std::find(names.begin(), names.end(), rhs) != names.end()) rhs += '_';
  }

  [[nodiscard]] int write(const char* coreFile, const char* timeFile, const char* stocFile, bool isFixed) {
    FILEWRITER files[] = {FILEWRITER(coreFile), FILEWRITER(timeFile), FILEWRITER(stocFile)};
    if (int error = writeMps(ordered, files[0], isFixed)) return error;
    files[1].text = timeText();
    writeScenarios(files[2]);
    return FILEWRITER::finish({&files[0], &files[1], &files[2]});
  }

private:
  // What differs between scenarios; column -1 is the right-hand side.
  struct ELEMENT {
    int row, column, level;
    double value; // in the core
  };
  struct ORDER {
    std::vector<int> item;  // in the core file
    std::vector<int> place; // the other way round
  };

  static ORDER inOrder(const COPIES& copies) {
    ORDER order{std::vector<int>(copies.level.size()), std::vector<int>(copies.level.size())};
    std::iota(order.item.begin(), order.item.end(), 0);
    std::stable_sort(order.item.begin(), order.item.end(),
                     [&](int a, int b) { return copies.level[a] < copies.level[b]; });
    for (size_t k = 0; k < order.item.size(); ++k) order.place[order.item[k]] = int(k);
    return order;
  }

  double valueOf(int row, int column, const std::vector<int>& path) const {
    const int copy = data.rows.at(row, path);
    if (column < 0) return equivalent.rhs[copy];
    const int *begin = equivalent.byRow.index.data() + equivalent.byRow.begin[copy],
              *end = equivalent.byRow.index.data() + equivalent.byRow.begin[copy + 1];
    const int wanted = data.columns.at(column, path);
    const int* found = std::lower_bound(begin, end, wanted);
    return found < end && *found == wanted ? equivalent.byRow.value[found - equivalent.byRow.index.data()]
                                           : 0;
  }

  // The costs of a scenario, by column, and the constant behind them. They may become known long after the
  // columns are decided, so that the equivalent has nothing but their means.
  std::vector<double> costsOf(int scenario) {
    PROBLEM objective;
    tree.readOutcomes(tree.path(scenario), outcomes.outcomes());
    if (readScenario(model, outcomes, objective, false)) return {};
    std::vector<double> costs(objective.cost.begin(), objective.cost.end());
    costs.push_back(objective.constant);
    return costs;
  }

  // Finds the costs that differ, and what the core gets for them.
  std::vector<double> takeCosts() {
    std::vector<double> first = costsOf(0), value = first;
    if (!isRandom(core.lists, 0)) return value;
    std::vector<bool> differs(first.size());
    for (int s = 1; s < tree.scenarios(); ++s) {
      const std::vector<double> here = costsOf(s);
      for (size_t j = 0; j < here.size(); ++j) {
        if (here[j] != first[j]) differs[j] = true;
        if (value[j] == 0) value[j] = here[j];
      }
    }
    for (size_t j = 0; j < differs.size(); ++j)
      if (differs[j]) randomCosts.push_back(int(j));
    return value;
  }

  // The value that the core gets for an element: the first that is not 0, so that the core has it.
  double takeElement(int row, int column, int level) {
    double value = 0, first = 0;
    bool differs = false;
    for (int node = 0; node < tree.level[level].nodes(); ++node) {
      const double here = valueOf(row, column, tree.path(level, node));
      if (node == 0) first = here;
      differs |= here != first;
      if (value == 0) value = here;
    }
    if (differs) elements.push_back({row, column, level, value});
    return value;
  }

  // The columns that a row has in any scenario.
  std::vector<int> columnsIn(int row) {
    std::vector<int> all;
    const int level = data.rows.level[row];
    for (int node = 0; node < tree.level[level].nodes(); ++node) {
      const int copy = data.rows.at(row, tree.path(level, node));
      for (int k = equivalent.byRow.begin[copy]; k < equivalent.byRow.begin[copy + 1]; ++k)
        if (int j = coreColumn[equivalent.byRow.index[k]]; !isSeen[j]) {
          isSeen[j] = true;
          all.push_back(j);
        }
    }
    for (int j : all) isSeen[j] = false;
    std::sort(all.begin(), all.end(), [&](int a, int b) { return columns.place[a] < columns.place[b]; });
    return all;
  }

  void makeOrdered() {
    coreColumn.resize(equivalent.columns());
    isSeen.resize(core.columns());
    for (int j = 0; j < core.columns(); ++j)
      for (int l = data.columns.level[j], node = 0; node < tree.level[l].nodes(); ++node)
        coreColumn[data.columns.first[l] + node * data.columns.width[l] + data.columns.place[j]] = j;

    coreCosts = takeCosts();
    ordered.sense = core.sense;
    ordered.constant = coreCosts.back();
    for (int j : columns.item) {
      ordered.columnType.push_back(core.columnType[j]);
      ordered.lower.push_back(core.lower[j]);
      ordered.upper.push_back(core.upper[j]);
      ordered.cost.push_back(coreCosts[j]);
      ordered.names.column.push_back(columnName(core, j));
    }
    for (int i : rows.item) {
      const int level = data.rows.level[i];
      for (int j : columnsIn(i)) ordered.byRow.add(columns.place[j], takeElement(i, j, level));
      ordered.closeRow(core.rowType[i], takeElement(i, -1, level));
      ordered.names.row.push_back(rowName(core, i));
    }
    ordered.byColumn = transposed(ordered.byRow, ordered.columns());
    ordered.names.title = core.names.title;
    ordered.names.objective = core.names.objective;
    ordered.names.remark = core.names.remark;
    ordered.sets = core.sets;
    for (int& column : ordered.sets.column) column = columns.place[column];
    ordered.semicontinuous = core.semicontinuous;
    for (SEMICONTINUOUS& semi : ordered.semicontinuous) semi.column = columns.place[semi.column];
  }

  static std::string period(int level) { return "PERIOD" + std::to_string(level + 1); }

  // Words in the places that they have in model files.
  static void addLine(std::string& text, const char* kind, std::initializer_list<std::string> words) {
    constexpr size_t PLACES[] = {4, 14, 24, 39};
    std::string line = " ";
    line += kind;
    for (const size_t* place = PLACES; const std::string& word : words) {
      line.resize(std::max(line.size() + 1, *place++), ' ');
      line += word;
    }
    text += line + '\n';
  }

  std::string timeText() const {
    std::string text = "TIME          " + ordered.names.title + '\n';
    // Where a stage begins is enough, if it has columns and rows; the objective belongs to the first.
    const int levels = int(tree.level.size());
    std::vector<int> column(levels, -1), row(levels, -1);
    for (int k = ordered.columns(); k-- > 0;) column[data.columns.level[columns.item[k]]] = k;
    for (int k = ordered.rows(); k-- > 0;) row[data.rows.level[rows.item[k]]] = k;
    const std::vector<std::string>&columnNames = ordered.names.column, &rowNames = ordered.names.row;
    if (std::count(column.begin(), column.end(), -1) == 0 &&
        std::count(row.begin() + 1, row.end(), -1) == 0) {
      text += "PERIODS       IMPLICIT\n";
      for (int l = 0; l < levels; ++l)
        addLine(text, "",
                {columnNames[column[l]], l ? rowNames[row[l]] : ordered.names.objective, period(l)});
    } else {
      text += "PERIODS       EXPLICIT\n";
      for (int l = 0; l < levels; ++l) addLine(text, "", {period(l)});
      text += "COLUMNS\n";
      for (int k = 0; k < ordered.columns(); ++k)
        addLine(text, "", {columnNames[k], period(data.columns.level[columns.item[k]])});
      text += "ROWS\n";
      for (int k = 0; k < ordered.rows(); ++k)
        addLine(text, "", {rowNames[k], period(data.rows.level[rows.item[k]])});
    }
    return text + "ENDATA\n";
  }

  // Column -1 is the right-hand side, row -1 the objective.
  void addElement(std::string& text, int column, int row, double value) const {
    addLine(text, "",
            {column < 0 ? rhs : ordered.names.column[columns.place[column]],
             row < 0 ? ordered.names.objective : ordered.names.row[rows.place[row]], numberText(value)});
  }

  void writeScenarios(FILEWRITER& file) {
    file.text = "STOCH         " + ordered.names.title + "\nSCENARIOS     DISCRETE                REPLACE\n";
    std::vector<std::vector<int>> visited; // by node: the first scenario that went through it
    for (const SCENARIOTREE::LEVEL& level : tree.level) visited.emplace_back(level.nodes(), -1);
    for (int s = 0; s < tree.scenarios(); ++s) {
      const std::vector<int> path = tree.path(s);
      int from = 0, parent = -1; // the scenario that it shares most with, up to this level
      for (; visited[from][path[from]] >= 0; ++from) parent = visited[from][path[from]];
      for (size_t l = from; l < path.size(); ++l) visited[l][path[l]] = s;
      const std::vector<int> before = parent < 0 ? path : tree.path(parent);
      addLine(file.text, "SC",
              {"SCEN" + std::to_string(s + 1), parent < 0 ? "ROOT" : "SCEN" + std::to_string(parent + 1),
               numberText(tree.level.back().probability[s]), period(from)});
      if (!randomCosts.empty()) {
        const std::vector<double> here = costsOf(s), other = parent < 0 ? coreCosts : costsOf(parent);
        for (int j : randomCosts) // the constant stands on the right, with the other sign
          if (here[j] != other[j])
            addElement(file.text, j < core.columns() ? j : -1, -1, j < core.columns() ? here[j] : -here[j]);
      }
      for (const ELEMENT& element : elements) {
        if (element.level < from) continue;
        const double value = valueOf(element.row, element.column, path);
        if (value != (parent < 0 ? element.value : valueOf(element.row, element.column, before)))
          addElement(file.text, element.column, element.row, value);
      }
      file.pass();
    }
    file.text += "ENDATA\n";
  }

  MODEL& model;
  const PROBLEM& core;
  const STOCHASTIC& data;
  const SCENARIOTREE& tree;
  const PROBLEM& equivalent;
  const ORDER columns, rows;
  OUTCOMEWRITER outcomes;
  std::vector<double> coreCosts; // by column, and the constant
  std::vector<int> randomCosts;  // places there
  std::vector<int> coreColumn;   // of each column of the equivalent
  std::vector<bool> isSeen;
  PROBLEM ordered;
  std::string rhs = "RHS"; // no column is called so
  std::vector<ELEMENT> elements;
};

} // namespace

int QSwriteSMPSFile(int handle, const char* core, const char* time, const char* stoc, int format) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.stochastic.stages) return ERR_NOTNOW;
    if (model.problem.kind() != LINEAR || model.stochastic.stages == 1) return ERR_FORMAT;
    if (int error = needTree(model)) return error;
    DERIVEDMODEL derived(model);
    WORKING working(model, -1), too(*derived, -1);
    CHANCEROWS chance;
    if (int error = buildEquivalent(model, *derived, chance)) return error;
    const PROBLEM& equivalent = (*derived).problem;
    if (equivalent.kind() != LINEAR) return ERR_FORMAT;
    return SMPSWRITER(model, equivalent, format == 1).write(core, time, stoc, format == 1);
  });
}
