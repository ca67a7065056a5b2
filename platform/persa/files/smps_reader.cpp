// Reads stochastic models in the SMPS format: a core model, the stage of its columns and rows, and what is
// random in it: independent elements, blocks of elements that depend on each other, or whole scenarios.
//
// Each random element becomes a parameter, which stands for the element or is added to it or multiplied by
// it.
#include "platform/numerics/distributions.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/text_file.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>

using namespace persa;

namespace {

using WORD = std::string_view;

// What the three files have in common.
class SECTIONS {
public:
  explicit SECTIONS(std::string_view text) : lines(text) {}

  // The next line; false at the end. Lines that begin with a word open a section.
  bool next() {
    // Running out of lines is an error, so false comes from ENDATA alone.
    while (lines.next()) {
      splitWords(lines.line, words);
      // Empty lines are sorted out first, so that a first character exists for the tests that
      // follow.
      if (words.empty() || lines.line[0] == '*') continue;
      isHeader = lines.line[0] != ' ' && lines.line[0] != '\t';
      if (isHeader && words[0] == "ENDATA") return false;
      need(isHeader || haveNamesRoom(words));
      return true;
    }
    fail();
  }
  [[noreturn]] void fail() const { throw BADLINE{lines.number, lines.line}; }
  void need(bool isRight) const {
    if (!isRight) fail();
  }
  double number(WORD word) const {
    std::optional<double> value = readNumber(word);
    need(value.has_value());
    return *value;
  }

  std::vector<WORD> words;
  bool isHeader = false;

private:
  LINES lines;
};

// Keeps the core as it was read and collects random elements beside it, numbered in the order in
// which they turn up. readTime has to run before readRandom, which looks up periods and the stages
// of columns and rows. The model is changed at the end of readRandom, after the tables or the tree
// have been made and checked.
class SMPSREADER {
public:
  SMPSREADER(MODEL& model, std::string_view core) : model(model), problem(readMps(core)) {
    for (int j = 0; j < problem.columns(); ++j) columns[problem.names.column[j]] = j;
    for (int i = 0; i < problem.rows(); ++i) rows[problem.names.row[i]] = i;
  }

  void readTime(std::string_view text) {
    SECTIONS file(text);
    // -1 stands for a stage that the file doesn't give; elementOf lets any real stage win over it.
    columnStage.assign(problem.columns(), -1);
    rowStage.assign(problem.rows(), -1);
    WORD section;
    bool isExplicit = false;
    while (file.next()) {
      const std::vector<WORD>& words = file.words;
      if (file.isHeader) {
        section = words[0];
        if (section == "PERIODS") isExplicit = words.size() > 1 && words[1] == "EXPLICIT";
      } else if (section == "PERIODS") {
        file.need(words.size() == (isExplicit ? 1 : 3));
        const int stage = int(periods.size());
        // The number is taken before the name goes in, so periods count from 0 in file order. A
        // name that comes twice is an error.
        file.need(periods.try_emplace(std::string(words.back()), stage).second);
        if (isExplicit) continue;
        // A stage goes on to where the next one begins.
        const int row = words[1] == problem.names.objective ? 0 : find(rows, words[1], file);
        // Filling to the end lets later periods overwrite the tail of earlier ones. Periods that
        // begin at columns 0, 2 and 3 of 5 give the stages 0 0 1 2 2.
        std::fill(columnStage.begin() + find(columns, words[0], file), columnStage.end(), stage);
        std::fill(rowStage.begin() + row, rowStage.end(), stage);
      } else {
        // Stages of single columns and rows are accepted only after a PERIODS header that says
        // EXPLICIT.
        file.need(isExplicit && words.size() == 2 && (section == "COLUMNS" || section == "ROWS"));
        const int stage = find(periods, words[1], file);
        if (section == "COLUMNS")
          columnStage[find(columns, words[0], file)] = stage;
        else if (words[0] != problem.names.objective)
          rowStage[find(rows, words[0], file)] = stage;
      }
    }
    // Random elements get stage 1 or later, so there must be a second period to hold them.
    file.need(periods.size() > 1);
  }

  void readRandom(std::string_view text) {
    SECTIONS file(text);
    while (file.next()) {
      if (file.isHeader)
        openSection(file);
      else if (section == "INDEP")
        readIndependent(file);
      else if (file.words[0] == (section == "BLOCKS" ? "BL" : "SC"))
        section == "BLOCKS" ? openOutcome(file) : openScenario(file);
      else
        readElements(file);
    }
    // Either all comes in whole scenarios, or nothing does.
    file.need(scenarios.empty() || (blocks.empty() && distributed.empty()));
    // Making the tables can raise the stages of elements, so it comes before parameterStage is
    // filled from them.
    std::vector<OUTCOMETABLE> tables = makeTables(file);
    SCENARIOTREE tree;
    if (!scenarios.empty()) tree = makeTree(file);
    // The rows refer to parameters by their position in elements, and the arrays filled below go
    // by the same positions.
    takeProblem(model, makeProblem(file));

    STOCHASTIC& data = model.stochastic;
    data.stages = int(periods.size());
    data.columnStage = columnStage;
    data.rowStage = rowStage;
    for (const ELEMENT& element : elements) data.parameterStage.push_back(element.stage);
    data.parameterValue.assign(elements.size(), 0);
    // Values that come from whole scenarios have no distribution behind them; QSwriteSMPIFile
    // refuses models with such parameters.
    data.isDistributed.assign(elements.size(), scenarios.empty());
    data.tables = std::move(tables);
    data.distributed = distributed;
    (void)findStages(model); // a stage without columns is told when the tree is built
    data.tree = std::move(tree);
  }

private:
  using INDEX = std::map<std::string, int, std::less<>>;
  // With 10 in the core and a parameter of 3, these give 3, 13 and 30.
  enum MODE { REPLACE, ADD, MULTIPLY };
  struct ELEMENT {
    int row, column; // row -1: the objective; column -1: the right-hand side
    MODE mode;
    int stage;
  };
  using VALUES = std::map<int, double>; // by element
  // Holds just the values that the file names for this outcome; makeTables fills the gaps.
  struct OUTCOME {
    double probability;
    VALUES value;
  };
  struct BLOCK {
    int stage;
    std::vector<OUTCOME> outcomes;
  };
  // The values include those taken over from the parent, so a scenario can be read without going
  // back through its ancestors.
  struct SCENARIO {
    int parent, from; // another one, -1: none; the stage from which it differs
    double probability;
    VALUES value;
  };

  static int find(const INDEX& index, WORD name, const SECTIONS& file) {
    auto found = index.find(name);
    file.need(found != index.end());
    return found->second;
  }

  // Sets what the data lines below the header mean. The kind is DISCRETE and the mode REPLACE
  // where the header doesn't say, and distributions are possible for independent elements alone.
  void openSection(const SECTIONS& file) {
    const std::vector<WORD>& words = file.words;
    if (words[0] == "STOCH") return;
    section = words[0];
    file.need(section == "INDEP" || section == "BLOCKS" || section == "SCENARIOS");
    kind = words.size() > 1 ? words[1] : "DISCRETE";
    file.need(kind == "DISCRETE" || section == "INDEP");
    const WORD how = words.size() > 2 ? words[2] : "REPLACE";
    file.need(how == "REPLACE" || how == "ADD" || how == "MULTIPLY");
    mode = how == "ADD" ? ADD : how == "MULTIPLY" ? MULTIPLY : REPLACE;
    // Elements that come before the first BL or SC line of the new section then fail in
    // readElements instead of going to the outcome opened last.
    values = nullptr;
  }

  // The parameter for an element. Without a stage it belongs to the later one of its column and row.
  int elementOf(WORD columnName, WORD rowName, int stage, const SECTIONS& file) {
    // Columns are looked up first, so a column whose name begins with RHS is still a column. Other
    // unknown names are errors.
    auto column = columns.find(columnName);
    file.need(column != columns.end() || columnName == problem.names.rhs || columnName.starts_with("RHS"));
    const int j = column != columns.end() ? column->second : -1;
    const int i = rowName == problem.names.objective ? -1 : find(rows, rowName, file);
    // A place that was named before keeps its parameter, and a stage passed for it now is ignored.
    auto [found, isNew] = places.try_emplace({i, j}, int(elements.size()));
    if (isNew) {
      // A column of stage 0 in a row of stage 1 gives stage 1. The result is never below 1,
      // because the first stage is one node that all scenarios share.
      if (stage < 0) stage = std::max(i < 0 ? -1 : rowStage[i], j < 0 ? -1 : columnStage[j]);
      elements.push_back({i, j, mode, std::max(stage, 1)});
    }
    // One parameter can't both replace a value and be added to it, so sections with different
    // modes may not name the same place.
    file.need(elements[found->second].mode == mode);
    return found->second;
  }

  // " column row value [period] probability", or two arguments of a distribution.
  void readIndependent(const SECTIONS& file) {
    const std::vector<WORD>& words = file.words;
    file.need(words.size() == 4 || words.size() == 5);
    const int stage = words.size() == 5 ? find(periods, words[3], file) : -1;
    const int element = elementOf(words[0], words[1], stage, file);
    const double first = file.number(words[2]), second = file.number(words.back());
    if (kind == "DISCRETE") {
      // All lines of one element meet in this block, wherever they stand, and each adds an outcome
      // with a single value.
      BLOCK& block = blocks["\n" + std::to_string(element)]; // no block has such a name
      block.stage = elements[element].stage;
      block.outcomes.push_back({second, {{element, first}}});
      return;
    }
    // Deviations are given squared.
    DISTRIBUTED one{element, 0, {first, second, 0}};
    if (kind == "NORMAL" || kind == "LOGNORM") {
      one.distribution = kind == "NORMAL" ? DIST_NORMAL : DIST_LOGNORMAL;
      // A 4 in the file becomes a deviation of 2.
      one.argument[1] = std::sqrt(second);
    } else {
      one.distribution = kind == "UNIFORM" ? DIST_UNIFORM
                         : kind == "BETA"  ? DIST_BETA
                         : kind == "GAMMA" ? DIST_GAMMA
                                           : 0;
    }
    // A kind that isn't known has left 0 here. Asking for the median shows whether the
    // distribution can work with its arguments.
    file.need(one.distribution && !std::isnan(quantile(one, 0.5)));
    distributed.push_back(one);
  }

  // " BL block [period] probability" opens a further outcome of the block. What it doesn't name is as in the
  // first.
  void openOutcome(const SECTIONS& file) {
    const std::vector<WORD>& words = file.words;
    file.need(words.size() == 3 || words.size() == 4);
    BLOCK& block = blocks[std::string(words[1])];
    block.stage = words.size() == 4 ? find(periods, words[2], file) : -1;
    block.outcomes.push_back({file.number(words.back()), {}});
    blockStage = block.stage;
    // The pointer holds until the list of outcomes grows, and the BL line that makes it grow sets
    // the pointer anew.
    values = &block.outcomes.back().value;
  }

  // " SC scenario parent probability period"
  void openScenario(const SECTIONS& file) {
    const std::vector<WORD>& words = file.words;
    file.need(words.size() == 5);
    const bool isRoot = words[2] == "ROOT" || words[2] == "'ROOT'";
    // The parent is looked up before the new name is entered, so a scenario can only follow an
    // earlier one and never itself. makeTree relies on that order.
    const int parent = isRoot ? -1 : find(scenarioNames, words[2], file),
              from = find(periods, words[4], file);
    file.need(scenarioNames.try_emplace(std::string(words[1]), int(scenarios.size())).second);
    file.need(!isRoot || scenarios.empty() || from < 2); // else it is open what it shares with the others
    scenarios.push_back({parent, std::max(from, 1), file.number(words[3]), {}});
    // Starting from the parent's values, the lines that follow need to give only what differs.
    if (parent >= 0) scenarios.back().value = scenarios[parent].value;
    blockStage = -1;
    values = &scenarios.back().value;
  }

  // " column row value [row value]" of the outcome or scenario that was opened last
  void readElements(const SECTIONS& file) {
    const std::vector<WORD>& words = file.words;
    file.need(values && (words.size() == 3 || words.size() == 5));
    // The column counts for both pairs: words 1 and 2 are the first row and value, words 3 and 4
    // the second.
    for (size_t k = 1; k < words.size(); k += 2) {
      const int element = elementOf(words[0], words[k], blockStage, file);
      // What a scenario has for itself becomes known where it leaves its parent, though it may be a cost of
      // what was decided long before.
      if (section == "SCENARIOS") {
        int& stage = elements[element].stage;
        // Several scenarios may name the element, and the latest stage among them stays. A
        // first-stage cost that changes in a scenario from stage 2 becomes known in stage 2.
        stage = std::max(stage, scenarios.back().from);
      }
      (*values)[element] = file.number(words[k + 1]);
    }
  }

  // What an element's parameter is where nothing is said.
  double unchanged(int element) const {
    const auto [row, column, how, stage] = elements[element];
    // Each of the three leaves the core's value as it is: the value itself, plus 0 or times 1.
    return how == REPLACE ? coreValue(row, column) : how == ADD ? 0 : 1;
  }
  double coreValue(int row, int column) const {
    // The constant of the objective counts as its right-hand side and so has the other sign;
    // writeList negates it again.
    if (row < 0) return column < 0 ? -problem.constant : problem.cost[column];
    if (column < 0) return problem.rhs[row];
    for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
      if (problem.byRow.index[k] == column) return problem.byRow.value[k];
    return 0;
  }

  std::vector<OUTCOMETABLE> makeTables(const SECTIONS& file) {
    std::vector<OUTCOMETABLE> tables;
    for (auto& [name, block] : blocks) {
      OUTCOMETABLE table{block.stage, {}, {}, {}};
      // Collects the elements that any outcome names, in the order of their first appearance. This
      // order is that of the values in each outcome's part of the table.
      for (const OUTCOME& outcome : block.outcomes)
        for (auto [element, value] : outcome.value)
          if (std::find(table.parameter.begin(), table.parameter.end(), element) == table.parameter.end())
            table.parameter.push_back(element);
      for (int element : table.parameter) table.stage = std::max(table.stage, elements[element].stage);
      double sum = 0;
      for (const OUTCOME& outcome : block.outcomes) {
        table.probability.push_back(outcome.probability);
        sum += outcome.probability;
        for (int element : table.parameter) {
          const VALUES& first = block.outcomes[0].value;
          auto found = outcome.value.find(element), other = first.find(element);
          // The outcome's own value comes first, then that of the first outcome, then the one
          // without effect. If the first outcome sets an element to 7 and the second doesn't name
          // it, both have 7.
          table.value.push_back(found != outcome.value.end() ? found->second
                                : other != first.end()       ? other->second
                                                             : unchanged(element));
        }
      }
      file.need(std::abs(sum - 1) <= 1e-5 && !table.parameter.empty());
      for (int element : table.parameter) {
        // A block becomes known all at once, so its elements move to the latest stage among them.
        elements[element].stage = table.stage;
        // The old mark comes back from the exchange, so an element that is in two tables, or in a
        // table and a distribution, is refused.
        file.need(!std::exchange(isTaken[element], true));
      }
      tables.push_back(std::move(table));
    }
    for (const DISTRIBUTED& one : distributed) file.need(!std::exchange(isTaken[one.parameter], true));
    return tables;
  }

  SCENARIOTREE makeTree(const SECTIONS& file) const {
    SCENARIOTREE tree;
    tree.level.resize(periods.size());
    // The first level is a single node that is its own parent. Its probability starts at 0 because
    // the scenarios add theirs below.
    tree.level[0].parent = {0};
    tree.level[0].probability = {0};
    // Stages are final by now. The order of the parameters in a level is also the order of the
    // outcomes stored for each of its nodes.
    for (size_t k = 0; k < elements.size(); ++k) tree.level[elements[k].stage].parameter.push_back(int(k));
    std::vector<std::vector<int>> paths;
    for (const SCENARIO& scenario : scenarios) {
      std::vector<int> path(periods.size());
      for (size_t l = 1; l < path.size(); ++l) {
        SCENARIOTREE::LEVEL& level = tree.level[l];
        if (scenario.parent >= 0 && int(l) < scenario.from) {
          // Before the stage where it leaves its parent, a scenario goes through the parent's
          // nodes and adds no outcomes.
          path[l] = paths[scenario.parent][l];
          continue;
        }
        // The new node gets the next number, taken before it is added. With 3 periods, a root
        // scenario goes 0 0 0, and one that leaves it at stage 2 goes 0 0 1.
        path[l] = level.nodes();
        level.parent.push_back(path[l - 1]);
        level.probability.push_back(0);
        for (int element : level.parameter) {
          auto found = scenario.value.find(element);
          level.outcome.push_back(found != scenario.value.end() ? found->second : unchanged(element));
        }
      }
      // A node's probability is the sum over the scenarios through it. With 0.4 and 0.6 for those
      // two, the shared node of stage 1 gets 1.
      for (size_t l = 0; l < path.size(); ++l) tree.level[l].probability[path[l]] += scenario.probability;
      paths.push_back(std::move(path));
    }
    file.need(std::abs(tree.level[0].probability[0] - 1) <= 1e-5);
    return tree;
  }

  // The core with parameters in place of its random elements.
  PROBLEM makeProblem(const SECTIONS& file) {
    // The lists have the objective in front, so row i is at i + 1 and the loop can start with -1
    // for the objective.
    const LISTS lists = wholeLists(problem);
    ROWREADER reader(model, columnsOf(problem));
    for (int i = -1; i < problem.rows(); ++i) {
      // Places are sorted by row and then column, with the right-hand side at -1 in front, so
      // these bounds enclose exactly the random elements of row i.
      const auto first = places.lower_bound({i, -1}), end = places.lower_bound({i + 1, -1});
      int begin = lists.begin[i + 1], length = lists.length[i + 1];
      if (first == end) {
        reader.readFrom(lists.code.data(), lists.number.data(), int(lists.number.size()));
      } else {
        // writeList knows nothing but coefficients times columns, so another kind of row would
        // lose its terms.
        file.need((i < 0 ? problem.objectiveKind : problem.rowKind[i]) == LINEAR && !hasTwin(i));
        writeList(i);
        reader.readFrom(code.data(), number.data(), int(number.size()));
        begin = 0;
        length = int(code.size());
      }
      file.need((i < 0 ? reader.addObjective(begin, length)
                       : reader.addRow(problem.rowType[i], begin, length)) == 0);
    }
    // The reader has built the objective and the rows; names, sets and semicontinuous columns have
    // to be carried over from the core.
    PROBLEM whole = reader.finish();
    whole.names = problem.names;
    whole.sets = problem.sets;
    whole.semicontinuous = problem.semicontinuous;
    return whole;
  }

  // Whether a row is the half of a range: then it would have to change with the other one.
  bool hasTwin(int row) const {
    if (row < 0) return false;
    const MATRIX& matrix = problem.byRow;
    auto twin = rows.find(problem.names.row[row] + "_R");
    if (twin == rows.end()) return false;
    auto isSame = [&](const auto& list) {
      return std::equal(list.begin() + matrix.begin[row], list.begin() + matrix.begin[row + 1],
                        list.begin() + matrix.begin[twin->second],
                        list.begin() + matrix.begin[twin->second + 1]);
    };
    return isSame(matrix.index) && isSame(matrix.value);
  }

  // Writes the row in postfix order with its right-hand side moved to the left. For 2x + 3y with 5
  // on the right that is 5, negate, 2 x times plus, 3 y times plus.
  void writeList(int row) {
    code = {SC_MARK, MARK_START};
    number.clear();
    auto push = [&](double value) {
      code.insert(code.end(), {SC_PUSHNUM, int(number.size())});
      number.push_back(value);
    };
    // Pushes one coefficient: the number if it is fixed, the parameter if it replaces the number,
    // or both and the operation that joins them.
    auto pushElement = [&](int column) {
      auto found = places.find({row, column});
      const double value = coreValue(row, column);
      if (found == places.end()) return push(value);
      const MODE how = elements[found->second].mode;
      if (how != REPLACE) push(value);
      code.insert(code.end(), {SC_PUSHRNDV, found->second});
      if (how != REPLACE) code.push_back(how == ADD ? SC_PLUS : SC_MULTIPLY);
    };
    pushElement(-1);
    code.push_back(SC_NEGATE);
    std::vector<int> used;
    if (row < 0) {
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) used.push_back(j);
    } else {
      const LARGELIST<int>& index = problem.byRow.index;
      used.assign(index.begin() + problem.byRow.begin[row], index.begin() + problem.byRow.begin[row + 1]);
    }
    // Random elements whose core value is 0 need a term as well, or their parameters would have no
    // effect. Starting at column 0 leaves out the right-hand side, which is already written.
    for (auto at = places.lower_bound({row, 0}); at != places.end() && at->first.first == row; ++at)
      if (coreValue(row, at->first.second) == 0) used.push_back(at->first.second);
    for (int j : used) {
      pushElement(j);
      code.insert(code.end(), {SC_PUSHVAR, j, SC_MULTIPLY, SC_PLUS});
    }
  }

  MODEL& model;
  PROBLEM problem;
  INDEX columns, rows, periods, scenarioNames;
  std::vector<int> columnStage, rowStage;

  WORD section, kind;
  MODE mode = REPLACE;
  VALUES* values = nullptr; // of the outcome or scenario being read
  int blockStage = -1;
  std::vector<ELEMENT> elements;             // by parameter
  std::map<std::pair<int, int>, int> places; // row, column
  // Sorted by name, so the tables come in the order of the names and not of the file.
  std::map<std::string, BLOCK> blocks;
  std::vector<SCENARIO> scenarios;
  std::vector<DISTRIBUTED> distributed;
  std::map<int, bool> isTaken; // elements with outcomes

  // The list of the row written last; makeProblem hands it to the row reader before writeList
  // starts the next one.
  std::vector<int> code;
  std::vector<double> number;
};

} // namespace

int QSreadSMPSFile(int handle, const char* core, const char* time, const char* stoc, int) {
  return changing(handle, [&](MODEL& model) -> int {
    // Words and section names are views into these texts, so they must outlive the reader.
    std::string texts[3];
    for (int k = 0; const char* file : {core, time, stoc})
      if (int error = readFile(file, texts[k++])) return error;
    return keepingBadLine(model, [&] {
      SMPSREADER reader(model, texts[0]);
      reader.readTime(texts[1]);
      reader.readRandom(texts[2]);
    });
  });
}
