// What flows into a pool leaves it mixed: each flow out has the same share of each flow in. A model says so
// by the pool's quality,
//   quality * sum of flows = sum of factor * flow in
// which leaves a relaxation far too much freedom. With a column for each share, the parts of each flow out
// are products that add up to the flow out, to the flow in, and to quality * flow out.
#include "platform/persa/global/pools.h"

#include <map>
#include <numeric>
#include <set>

namespace persa {

namespace {

// More new products than this, or more entries in new rows of old ones, would make each box too slow.
constexpr int MOSTPARTS = 2000, MOSTENTRIES = 20'000;

using COLUMNS = std::vector<int>; // in order
using ENTRY = MATRIX::ENTRY;

class POOLWRITER {
public:
  explicit POOLWRITER(SIMPLEPROBLEM& simple) : simple(simple), isElsewhere(simple.columns()) {
    auto note = [&](int column) { isElsewhere[column] = true; };
    for (const TERM& term : simple.terms)
      if (term.kind == TERM_PRODUCT && term.a != term.b) {
        products[term.a][term.b] = products[term.b][term.a] = term.result;
        factors[term.result] = {term.a, term.b};
      } else {
        term.eachColumn(note);
      }
    for (const CONVEXPART& part : simple.parts) part.eachColumn(note);
    const MATRIX& rows = simple.rows;
    for (int i = 0; i < rows.lines(); ++i)
      for (int k = rows.begin[i]; k < rows.begin[i + 1] && rows.begin[i + 1] - rows.begin[i] > 1; ++k)
        isElsewhere[rows.index[k]] = true;
  }

  // Equations times columns, where there are columns for all products.
  void multiplyRows() {
    for (int i = 0, rows = simple.rows.lines(); i < rows && !factors.empty(); ++i) multiply(i);
  }

  void addPools() {
    if (factors.empty()) return;
    const int rows = simple.rows.lines();
    for (int i = 0; i < rows; ++i) findBalance(i);
    std::vector<char> isDone(rows);
    do {
      pools.clear();
      for (int i = 0; i < rows; ++i) isDone[i] = isDone[i] || findPool(i);
      for (const auto& [flows, qualities] : pools) addPool(flows.first, flows.second, qualities);
    } while (!pools.empty());
    simple.cost.resize(simple.columns());
  }

  std::vector<std::pair<int, INTERVAL>> ranges; // of qualities that only matter while something flows

private:
  // quality * sum of flows = sum of factor * flow in
  struct QUALITY {
    int column;
    std::vector<double> factor; // by flow in
  };
  // What a flow out of a pool, or its quality times that flow, consists of.
  struct MIXTURE {
    int flow;
    std::vector<ENTRY> sum; // of the flow's parts, by the flow in that they come from
  };

  bool isEquation(int row) const { return simple.rowLower[row] == simple.rowUpper[row]; }
  std::vector<ENTRY> entries(int row) const {
    const auto line = simple.rows.line(row);
    return {line.begin(), line.end()};
  }

  // Two sets of flows with the same sum.
  void findBalance(int row) {
    if (!isEquation(row) || simple.rowLower[row] != 0) return;
    COLUMNS sides[2];
    const std::vector<ENTRY> all = entries(row);
    for (auto [column, value] : all) {
      if (std::abs(value) != std::abs(all[0].value) || !(simple.bounds.lower[column] >= 0)) return;
      sides[value > 0].push_back(column);
    }
    if (sides[0].empty() || sides[1].empty()) return;
    for (COLUMNS& side : sides) std::sort(side.begin(), side.end());
    int more = groupOf(sides[0]), fewer = groupOf(sides[1]);
    if (more == fewer) return;
    if (groups[more].size() < groups[fewer].size()) std::swap(more, fewer);
    for (const COLUMNS& flows : groups[fewer]) {
      group[flows] = more;
      groups[more].push_back(flows);
    }
    groups[fewer].clear();
  }

  int groupOf(const COLUMNS& flows) {
    const auto [place, isNew] = group.try_emplace(flows, int(groups.size()));
    if (isNew) groups.push_back({flows});
    return place->second;
  }

  void multiply(int row) {
    const std::vector<ENTRY> all = entries(row);
    if (!isEquation(row) || all.size() < 2) return;
    for (auto [by, first] : products[all[0].index]) {
      std::vector<ENTRY> sum;
      for (auto [column, value] : all) {
        const auto found = products[column].find(by);
        if (found == products[column].end()) break;
        sum.push_back({found->second, value});
      }
      multiplied += int(sum.size());
      if (sum.size() < all.size() || multiplied > MOSTENTRIES) continue;
      if (simple.rowLower[row] != 0) sum.push_back({by, -simple.rowLower[row]});
      addRow(sum, 0);
    }
  }

  // What a row says of a pool. Flows from other pools must have been taken apart before.
  bool findPool(int row) {
    if (!isEquation(row) || simple.rowLower[row] != 0) return false;
    std::vector<ENTRY> mixed;
    COLUMNS from;
    std::map<int, double> factor;
    for (auto [column, value] : entries(row)) {
      if (factors.contains(column) && !mixtures.contains(column)) {
        mixed.push_back({column, value});
        continue;
      }
      const MIXTURE mixture = mixtureOf(column);
      from.push_back(mixture.flow);
      for (auto [part, share] : mixture.sum) factor[part] += value * share;
    }
    if (mixed.empty() || from.empty()) return false;
    for (auto& [column, value] : factor) value /= -mixed[0].value;
    const auto [a, b] = factors[mixed[0].index];
    return findPool(a, mixed, from, factor) || findPool(b, mixed, from, factor);
  }

  bool findPool(int quality, const std::vector<ENTRY>& mixed, const COLUMNS& from,
                std::map<int, double>& factor) {
    COLUMNS flows;
    for (auto [column, value] : mixed) {
      const auto [a, b] = factors[column];
      if ((a != quality && b != quality) || value != mixed[0].value) return false;
      flows.push_back(a == quality ? b : a);
    }
    std::sort(flows.begin(), flows.end());
    const auto known = group.find(flows);
    if (known == group.end()) return false;
    const std::vector<COLUMNS>& alike = groups[known->second];
    // The least set that has all flows in, and the one whose flows are multiplied by the quality most often.
    const COLUMNS *in = nullptr, *out = nullptr;
    for (const COLUMNS& set : alike) {
      auto has = [&](int flow) { return std::ranges::binary_search(set, flow); };
      if (std::ranges::all_of(from, has) && (!in || set.size() < in->size())) in = &set;
    }
    long most = 0;
    for (const COLUMNS& set : alike) {
      const long count = std::ranges::count_if(set, [&](int j) { return products[quality].contains(j); });
      if (&set != in && count > most) most = count, out = &set;
    }
    if (!in || !out) return false;
    COLUMNS allIn;
    QUALITY found{quality, {}};
    for (int flow : *in)
      for (auto [part, share] : mixtureOf(flow).sum) {
        allIn.push_back(part);
        found.factor.push_back(factor[part]);
      }
    const auto [least, greatest] = std::ranges::minmax(found.factor);
    if (mayBeAnything(quality, alike)) ranges.push_back({quality, {least, greatest}});
    pools[{std::move(allIn), *out}].push_back(std::move(found));
    return true;
  }

  // Whether it is all the same what a quality is when nothing flows: not when other columns follow from it.
  bool mayBeAnything(int quality, const std::vector<COLUMNS>& pool) const {
    if (quality >= simple.originals || simple.isInteger[quality] || simple.cost[quality] != 0 ||
        isElsewhere[quality])
      return false;
    std::set<int> flows;
    for (const COLUMNS& set : pool) flows.insert(set.begin(), set.end());
    return std::ranges::all_of(products.at(quality), [&](auto own) { return flows.contains(own.first); });
  }

  // A flow that comes from no pool consists of itself.
  MIXTURE mixtureOf(int column) const {
    const auto found = mixtures.find(column);
    return found == mixtures.end() ? MIXTURE{column, {{column, 1}}} : found->second;
  }

  void addPool(const COLUMNS& in, const COLUMNS& out, const std::vector<QUALITY>& qualities) {
    size += int(in.size() * out.size());
    if (size > MOSTPARTS) return;
    const int all = addTotal(in);
    const std::vector<int> share = addShares(in, all);
    std::vector<std::vector<ENTRY>> rows;
    for (int flow : in) rows.push_back({{flow, -1}});
    for (int flow : out) {
      const bool isNew = !mixtures.contains(flow);
      auto addMixture = [&](int column, std::vector<ENTRY> sum) {
        if (isNew) mixtures[column] = {flow, sum};
        sum.push_back({column, -1});
        addRow(sum, 0);
      };
      std::vector<ENTRY> parts;
      for (size_t i = 0; i < in.size(); ++i) {
        parts.push_back({addTerm(TERM_PRODUCT, share[i], flow, {0, simple.bounds.upper[flow]}), 1});
        rows[i].push_back(parts.back());
      }
      addMixture(flow, parts);
      for (const QUALITY& quality : qualities) {
        const auto mixed = products[quality.column].find(flow);
        if (mixed == products[quality.column].end()) continue;
        std::vector<ENTRY> sum;
        for (size_t i = 0; i < in.size(); ++i)
          if (quality.factor[i] != 0) sum.push_back({parts[i].index, quality.factor[i]});
        addMixture(mixed->second, std::move(sum));
      }
    }
    for (const std::vector<ENTRY>& row : rows) addRow(row, 0);
  }

  int addTotal(const std::vector<int>& in) {
    std::vector<ENTRY> row;
    double most = 0;
    for (int flow : in) {
      row.push_back({flow, 1});
      most += simple.bounds.upper[flow];
    }
    return addSum(row, 0, {0, most});
  }

  // The last one is what the others leave, so that they add up to 1 where nothing flows, too.
  std::vector<int> addShares(const std::vector<int>& in, int all) {
    std::vector<ENTRY> row;
    std::vector<int> share;
    for (size_t i = 0; i + 1 < in.size(); ++i) {
      share.push_back(addTerm(TERM_SHARE, in[i], all, {0, 1}));
      row.push_back({share.back(), -1});
    }
    share.push_back(addSum(row, 1, {0, 1}));
    return share;
  }

  int addTerm(TERMKIND kind, int a, int b, INTERVAL range) {
    return simple.addTerm(kind, a, b, {}, range, false);
  }

  int addSum(std::vector<ENTRY> row, double constant, INTERVAL range) {
    const int result = addTerm(TERM_SUM, simple.rows.lines(), -1, range);
    row.push_back({result, -1});
    simple.addRow(row, -constant, -constant, true);
    return result;
  }

  void addRow(const std::vector<ENTRY>& row, double value) { simple.addRow(row, value, value, false); }

  SIMPLEPROBLEM& simple;
  std::vector<char> isElsewhere;              // by column: not only in products of two
  std::map<int, std::map<int, int>> products; // their columns, by both factors
  std::map<int, std::pair<int, int>> factors; // of such a column
  std::vector<std::vector<COLUMNS>> groups;   // of sets that are known to have the same sum
  std::map<COLUMNS, int> group;               // of each set
  std::map<std::pair<COLUMNS, COLUMNS>, std::vector<QUALITY>> pools; // by flows in and out
  std::map<int, MIXTURE> mixtures;                                   // by column
  int size = 0;                                                      // of all pools
  int multiplied = 0;                                                // entries in rows times columns
};

} // namespace

void addImpliedRows(SIMPLEPROBLEM& simple) {
  if (simple.isEmpty || simple.markNeeds()) return; // what is convex has all it needs
  POOLWRITER writer(simple);
  writer.multiplyRows();
  writer.addPools();
}

std::vector<int> limitQualities(SIMPLEPROBLEM& simple) {
  if (simple.isEmpty) return {};
  SIMPLEPROBLEM copy = simple;
  POOLWRITER writer(copy);
  writer.addPools();
  std::vector<int> limited;
  for (const auto& [column, range] : writer.ranges)
    if (simple.bounds.cut(column, range, false)) limited.push_back(column);
  return limited;
}

} // namespace persa
