// The structure of a model's matrix: independent blocks, and the lower triangular order.
#include "platform/persa/model/groups.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <map>
#include <numeric>

using namespace persa;

namespace {

// The columns that each row uses, in whatever way.
MATRIX pattern(const PROBLEM& problem) {
  MATRIX result;
  size_t term = 0;
  const std::vector<QUADTERM>& terms = problem.quadratics;
  while (term < terms.size() && terms[term].row < 0) ++term;
  for (int i = 0; i < problem.rows(); ++i) {
    size_t begin = result.index.size();
    for (const MATRIX* part : {&problem.byRow, &problem.nonlinear})
      if (part->nonzeros() > 0)
        result.index.insert(result.index.end(), part->index.begin() + part->begin[i],
                            part->index.begin() + part->begin[i + 1]);
    for (; term < terms.size() && terms[term].row == i; ++term) {
      result.index.push_back(terms[term].first);
      result.index.push_back(terms[term].second);
    }
    std::sort(result.index.begin() + begin, result.index.end());
    result.index.erase(std::unique(result.index.begin() + begin, result.index.end()), result.index.end());
    result.closeLine();
  }
  result.value.resize(result.index.size(), 1);
  return result;
}

// A column belongs to the block of its rows; between several blocks it links them.
void placeColumns(const MATRIX& rows, BLOCKS& blocks, int columns) {
  blocks.column.assign(columns, -1);
  for (int i = 0; i < rows.lines(); ++i) {
    if (!blocks.row[i]) continue;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      int& block = blocks.column[rows.index[k]];
      block = block < 0 || block == blocks.row[i] ? blocks.row[i] : 0;
    }
  }
  for (int& block : blocks.column) block = std::max(block, 0);
}

// The blocks that lines in this order fall into before the last ones join all: of each line from 1, 0 for
// those left out, or nothing.
std::vector<int> splitInOrder(const MATRIX& lines, int others, int wanted, const std::vector<int>& order) {
  const int count = lines.lines();
  GROUPS groups(count + others);
  // The last moment with enough parts is kept, if most lines are in by then.
  int parts = 0, kept = 0;
  for (int at = 0; at < count; ++at) {
    int line = order[at];
    ++parts;
    for (int k = lines.begin[line]; k < lines.begin[line + 1]; ++k) {
      int a = groups.of(line), b = groups.of(count + lines.index[k]);
      if (a == b) continue;
      parts -= b < count; // a group of lines with another; groups without lines do not count
      groups.join(a, b);
    }
    if (parts >= wanted) kept = at + 1;
  }
  if (kept < (count + 1) / 2) return {};

  groups = GROUPS(count + others);
  for (int at = 0; at < kept; ++at)
    for (int k = lines.begin[order[at]]; k < lines.begin[order[at] + 1]; ++k)
      groups.join(order[at], count + lines.index[k]);
  std::map<int, std::vector<int>> members;
  for (int at = 0; at < kept; ++at) members[groups.of(order[at])].push_back(order[at]);
  // More parts than wanted are put together, the largest first into the emptiest block.
  std::vector<std::vector<int>*> bySize;
  for (auto& [first, part] : members) bySize.push_back(&part);
  std::stable_sort(bySize.begin(), bySize.end(), [](auto* a, auto* b) { return a->size() > b->size(); });
  std::vector<size_t> fill(wanted);
  std::vector<int> result(count);
  for (auto* part : bySize) {
    size_t block = std::min_element(fill.begin(), fill.end()) - fill.begin();
    fill[block] += part->size();
    for (int line : *part) result[line] = int(block) + 1;
  }
  return result;
}

// Puts back what was left out though it links nothing.
void takeBack(const MATRIX& lines, int others, std::vector<int>& block) {
  std::vector<int> blockOf(others); // 0: of none yet
  auto take = [&](int line) {
    for (int k = lines.begin[line]; k < lines.begin[line + 1]; ++k) blockOf[lines.index[k]] = block[line];
  };
  for (int line = 0; line < lines.lines(); ++line)
    if (block[line]) take(line);
  for (int line = 0; line < lines.lines(); ++line) {
    if (block[line]) continue;
    int only = 0;
    bool links = false;
    for (int k = lines.begin[line]; k < lines.begin[line + 1]; ++k) {
      const int here = blockOf[lines.index[k]];
      links |= here && only && here != only;
      if (here) only = here;
    }
    if (links || !only) continue;
    block[line] = only;
    take(line);
  }
}

// Takes out as few lines (rows or columns) as it can for the others to fall into `wanted` parts: those with
// the most entries, or the shortest ones where they are what the others share. Returns the part of each line
// from 1, 0 for those taken out, or nothing.
std::vector<int> splitLines(const MATRIX& lines, int others, int wanted) {
  std::vector<int> order(lines.lines()), best;
  std::iota(order.begin(), order.end(), 0);
  auto length = [&](int i) { return lines.begin[i + 1] - lines.begin[i]; };
  for (int sign : {1, -1}) {
    std::ranges::stable_sort(order, {}, [&](int i) { return sign * length(i); });
    std::vector<int> found = splitInOrder(lines, others, wanted, order);
    if (found.empty()) continue;
    takeBack(lines, others, found);
    if (best.empty() || std::ranges::count(found, 0) < std::ranges::count(best, 0)) best = std::move(found);
  }
  return best;
}

// Rows whose names have the same first index in parentheses belong together.
BLOCKS blocksByName(const PROBLEM& problem) {
  BLOCKS blocks;
  std::map<std::string, int> found;
  for (int i = 0; i < problem.rows(); ++i) {
    std::string name = rowName(problem, i);
    size_t open = name.find('('), end = name.find_first_of(",)", open);
    if (open == std::string::npos || end == std::string::npos) {
      blocks.row.push_back(0);
      continue;
    }
    std::string index = name.substr(open + 1, end - open - 1);
    std::erase(index, ' ');
    blocks.row.push_back(found.try_emplace(index, int(found.size()) + 1).first->second);
  }
  blocks.count = int(found.size()) + 1;
  return blocks;
}

[[nodiscard]] int findBlocks(MODEL& model, int wanted) {
  const PROBLEM& problem = model.problem;
  int method = model.parameters.whole(PAR_BLOCKMETHOD);
  if (method == 5) return model.blocks.count > 1 ? 0 : int(ERR_NOBLOCKS);
  MATRIX rows = pattern(problem);
  BLOCKS blocks;
  if (method == 4) {
    blocks = blocksByName(problem);
  } else {
    wanted = std::clamp(wanted, 2, std::max(problem.rows(), 2));
    if (method == 2) {
      MATRIX columns = transposed(rows, problem.columns());
      blocks.column = splitLines(columns, problem.rows(), wanted);
      if (blocks.column.empty()) return ERR_NOBLOCKS;
      BLOCKS turned{wanted + 1, blocks.column, {}, 0};
      placeColumns(columns, turned, problem.rows());
      blocks.row = turned.column;
    } else {
      blocks.row = splitLines(rows, problem.columns(), wanted);
      if (blocks.row.empty()) return ERR_NOBLOCKS;
    }
    blocks.count = wanted + 1;
  }
  if (blocks.count < 3) return ERR_NOBLOCKS;
  if (blocks.column.empty()) placeColumns(rows, blocks, problem.columns());
  model.blocks = std::move(blocks);
  return 0;
}

// Block after block, what links them last.
std::vector<int> orderByBlock(const std::vector<int>& block) {
  std::vector<int> order(block.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(),
                   [&](int a, int b) { return unsigned(block[a] - 1) < unsigned(block[b] - 1); });
  return order;
}

void giveOrder(const std::vector<int>& order, int* to, int* place) {
  copyOut(order, to);
  for (size_t i = 0; place && i < order.size(); ++i) place[order[i]] = int(i);
}

// For each row the column that it is paired with, -1 for none: as many pairs as can be.
std::vector<int> matchRows(const MATRIX& rows, int columns) {
  std::vector<int> columnOf(rows.lines(), -1), rowOf(columns, -1), next(rows.lines()), seen(rows.lines(), -1);
  for (int i = 0; i < rows.lines(); ++i)
    for (int k = rows.begin[i]; k < rows.begin[i + 1] && columnOf[i] < 0; ++k)
      if (rowOf[rows.index[k]] < 0) {
        rowOf[rows.index[k]] = i;
        columnOf[i] = rows.index[k];
      }
  std::vector<int> path;
  for (int start = 0; start < rows.lines(); ++start) {
    if (columnOf[start] >= 0) continue;
    path = {start};
    seen[start] = start;
    next[start] = rows.begin[start];
    while (!path.empty()) {
      int row = path.back();
      if (next[row] == rows.begin[row + 1]) {
        path.pop_back();
        continue;
      }
      int other = rowOf[rows.index[next[row]]];
      if (other < 0) {
        // A free column: each row of the path takes the one where it stands.
        for (int taker : path) {
          columnOf[taker] = rows.index[next[taker]];
          rowOf[columnOf[taker]] = taker;
        }
        break;
      }
      if (seen[other] == start) {
        ++next[row];
        continue;
      }
      seen[other] = start;
      next[other] = rows.begin[other];
      path.push_back(other);
    }
  }
  return columnOf;
}

// Rows in an order in which each comes after those whose columns it needs, as far as there is one.
std::vector<int> orderByNeed(const MATRIX& rows, const std::vector<int>& columnOf, int columns) {
  std::vector<int> rowOf(columns, -1), order, number(rows.lines(), 0), low(rows.lines()), next(rows.lines());
  std::vector<int> path, open;
  std::vector<bool> done(rows.lines());
  for (int i = 0; i < rows.lines(); ++i)
    if (columnOf[i] >= 0) rowOf[columnOf[i]] = i;
  int count = 0;
  auto enter = [&](int row) {
    number[row] = low[row] = ++count;
    next[row] = rows.begin[row];
    path.push_back(row);
    open.push_back(row);
  };
  for (int start = 0; start < rows.lines(); ++start) {
    if (number[start] || columnOf[start] < 0) continue;
    enter(start);
    while (!path.empty()) {
      int row = path.back();
      if (next[row] < rows.begin[row + 1]) {
        int needed = rowOf[rows.index[next[row]++]];
        if (needed < 0 || done[needed]) continue;
        if (!number[needed])
          enter(needed);
        else
          low[row] = std::min(low[row], number[needed]);
        continue;
      }
      path.pop_back();
      if (!path.empty()) low[path.back()] = std::min(low[path.back()], low[row]);
      if (low[row] < number[row]) continue;
      // A set of rows that need each other is complete.
      auto first = std::find(open.begin(), open.end(), row);
      for (auto member = first; member != open.end(); ++member) {
        done[*member] = true;
        order.push_back(*member);
      }
      open.erase(first, open.end());
    }
  }
  return order;
}

} // namespace

int QSloadBlockStructure(int handle, int blocks, const int* rowBlock, const int* colBlock, int type) {
  return changing(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    if (blocks < 1 || (problem.rows() && !rowBlock)) return ERR_VALUE;
    BLOCKS loaded{blocks, {rowBlock, rowBlock + problem.rows()}, {}, type};
    if (colBlock) loaded.column.assign(colBlock, colBlock + problem.columns());
    for (const std::vector<int>* part : {&loaded.row, &loaded.column})
      for (int block : *part)
        if (block < 0 || block >= blocks) return ERR_INDEX;
    // Callers that know the rows' blocks only leave the columns at 0.
    if (std::count(loaded.column.begin(), loaded.column.end(), 0) == int(loaded.column.size()))
      placeColumns(pattern(problem), loaded, problem.columns());
    model.blocks = std::move(loaded);
    return 0;
  });
}

int QSgetBlockStructure(int handle, int* blocks, int* rowBlock, int* colBlock, int* type) {
  return reading(handle, [&](MODEL& model) {
    const BLOCKS& found = model.blocks;
    give(blocks, found.count);
    give(type, found.type);
    if (rowBlock) std::fill_n(rowBlock, model.problem.rows(), 0);
    if (colBlock) std::fill_n(colBlock, model.problem.columns(), 0);
    copyOut(found.row, rowBlock);
    copyOut(found.column, colBlock);
    return 0;
  });
}

int QSdisplayBlockStructure(int handle, int blocks, int* colOrder, int* rowOrder, int* colPlace,
                            int* rowPlace) {
  return changing(handle, [&](MODEL& model) -> int {
    if (int error = findBlocks(model, blocks)) return error;
    giveOrder(orderByBlock(model.blocks.column), colOrder, colPlace);
    giveOrder(orderByBlock(model.blocks.row), rowOrder, rowPlace);
    return 0;
  });
}

int QSsolveMipBnp(int handle, int blocks, const char*, int* status) {
  int error = changing(handle, [&](MODEL& model) {
    (void)findBlocks(model, blocks); // the solve needs none
    return 0;
  });
  return error ? error : QSsolveMIP(handle, status);
}

int QSfindLtf(int handle, int* colOrder, int* rowOrder, int* colPlace, int* rowPlace) {
  return reading(handle, [&](MODEL& model) {
    const PROBLEM& problem = model.problem;
    MATRIX rows = pattern(problem);
    std::vector<int> columnOf = matchRows(rows, problem.columns());
    std::vector<int> rowsInOrder = orderByNeed(rows, columnOf, problem.columns()), columnsInOrder;
    // Columns without a row come first: the rows that use them may then stand anywhere. Rows without a column
    // come last.
    std::vector<bool> used(problem.columns());
    for (int column : columnOf)
      if (column >= 0) used[column] = true;
    for (int j = 0; j < problem.columns(); ++j)
      if (!used[j]) columnsInOrder.push_back(j);
    for (int row : rowsInOrder) columnsInOrder.push_back(columnOf[row]);
    for (int i = 0; i < problem.rows(); ++i)
      if (columnOf[i] < 0) rowsInOrder.push_back(i);
    giveOrder(columnsInOrder, colOrder, colPlace);
    giveOrder(rowsInOrder, rowOrder, rowPlace);
    return 0;
  });
}
