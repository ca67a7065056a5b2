/*
 * Puts equations into an order in which they can be solved. BLOCKORDER gathers elements that need
 * each other in a circle into blocks and places each block behind those it needs; REORDERBLOCKS
 * then takes such a sequence and moves single elements out from between the larger blocks where it
 * can. Entry 0 of the lists is a filler, and the last block has no end entry, so its end follows
 * from the number of elements.
 */
#include "engine/generator/block_order.h"

#include <algorithm>

// Tarjan's strongly connected components, without recursion.
BLOCKSEQUENCE BLOCKORDER(const DEPENDENCIES& needs) {
  int n = needs.count();
  constexpr int UNSEEN = 0;
  // visit numbers the elements as they are met, and low is the earliest such number known to be
  // reachable within the open ones. next and parent stand in for the call stack: how far a list is
  // read, and where to go back to.
  std::vector<int> visit(n + 1, UNSEEN), low(n + 1), next(needs.start), parent(n + 1), stack;
  std::vector<char> open(n + 1);
  BLOCKSEQUENCE blocks{{0}, {0}};
  int visits = 0;
  auto enter = [&](int node, int from) {
    visit[node] = low[node] = ++visits;
    parent[node] = from;
    stack.push_back(node);
    open[node] = 1;
  };
  for (int root = 1; root <= n; root++) {
    if (visit[root] != UNSEEN) continue;
    enter(root, 0);
    for (int node = root; node != 0;) {
      if (next[node] < needs.start[node + 1]) {
        int successor = needs.list[next[node]++];
        if (visit[successor] == UNSEEN) {
          enter(successor, node);
          node = successor;
        } else if (open[successor]) {
          low[node] = std::min(low[node], low[successor]);
        }
        continue;
      }
      // Nothing earlier can be reached, so this element and all above it on the stack form a
      // block. If 1 and 2 need each other and 3 needs 1, the blocks are 2 1 and then 3.
      if (low[node] == visit[node]) {
        blocks.start.push_back(static_cast<int>(blocks.order.size()));
        for (int member = 0; member != node;) {
          member = stack.back();
          stack.pop_back();
          open[member] = 0;
          blocks.order.push_back(member);
        }
      }
      int up = parent[node];
      if (up != 0) low[up] = std::min(low[up], low[node]);
      node = up;
    }
  }
  return blocks;
}

void REORDERBLOCKS(const DEPENDENCIES& needs, BLOCKSEQUENCE& blocks) {
  int n = needs.count(), count = blocks.blocks();
  // All blocks are single, or just one is a pair, so there are no larger blocks to bring together.
  if (count >= n - 1) return;
  enum : char { NONE = 0, LEADING = -1, AFTERCORE = 1, CORE = 2 };
  std::vector<char> mark(n + 1, NONE);
  auto blockend = [&](int block) { return block < count ? blocks.start[block + 1] : n + 1; };
  auto anyneed = [&](int element, auto test) {
    auto first = needs.list.begin() + needs.start[element],
         last = needs.list.begin() + needs.start[element + 1];
    return std::any_of(first, last, test);
  };

  BLOCKSEQUENCE leading{{0}, {0}};
  int firstlarge = count + 1;
  for (int block = 1; block <= count; block++) {
    int begin = blocks.start[block], end = blockend(block);
    if (end - begin > 1) {
      firstlarge = std::min(firstlarge, block);
      for (int p = begin; p < end; p++) mark[blocks.order[p]] = CORE;
      continue;
    }
    int element = blocks.order[begin];
    mark[element] = LEADING;
    // Something before it in a larger block, or behind one, must be solved first. The mark passes
    // on along chains of single elements.
    if (block > firstlarge && anyneed(element, [&](int other) { return mark[other] >= AFTERCORE; })) {
      mark[element] = AFTERCORE;
    } else {
      leading.start.push_back(static_cast<int>(leading.order.size()));
      leading.order.push_back(element);
    }
  }
  // The only larger block already stands last. Past this point another block follows firstlarge,
  // so its start can be read below.
  if (firstlarge == count) return;

  std::vector<int> trailing; // from the last one on
  // Going backwards, an element is reached after those that need it, so one pass carries CORE
  // through whole chains. With blocks 1 2, then 3, then 4 5, where 3 needs 1, element 3 stays in
  // the middle if 4 needs it and goes to the end otherwise.
  for (int p = n; p >= blocks.start[firstlarge + 1]; p--) {
    int element = blocks.order[p];
    if (mark[element] == CORE) {
      for (int i = needs.start[element]; i < needs.start[element + 1]; i++)
        if (mark[needs.list[i]] == AFTERCORE) mark[needs.list[i]] = CORE;
    } else if (mark[element] == AFTERCORE) {
      trailing.push_back(element);
    }
  }
  for (int block = firstlarge; block <= count; block++) {
    if (mark[blocks.order[blocks.start[block]]] != CORE) continue;
    leading.start.push_back(static_cast<int>(leading.order.size()));
    for (int p = blocks.start[block]; p < blockend(block); p++) leading.order.push_back(blocks.order[p]);
  }
  // They were collected from the back, so reading them in reverse restores an order in which each
  // follows what it needs.
  for (auto element = trailing.rbegin(); element != trailing.rend(); ++element) {
    leading.start.push_back(static_cast<int>(leading.order.size()));
    leading.order.push_back(*element);
  }
  blocks = std::move(leading);
}
