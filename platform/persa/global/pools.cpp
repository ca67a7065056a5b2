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
        product[{term.a, term.b}] = product[{term.b, term.a}] = term.result;
        partners[term.a].insert(term.b);
        partners[term.b].insert(term.a);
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
    std::map<int, double> factor; // by flow in
  };
  // quality * flow = sum of factor * part of the flow
  struct BLEND {
    int flow;
    std::vector<double> factor;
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
    const int first = sumOf(sides[0]), second = sumOf(sides[1]);
    same[second] = first;
  }

  // The same number for sets whose sums are known to be the same.
  int sumOf(const COLUMNS& flows) {
    const auto [place, isNew] = sums.try_emplace(flows, int(same.size()));
    if (isNew) same.push_back(place->second);
    return numberOf(place->second);
  }
  int numberOf(int sum) const {
    while (same[sum] != sum) sum = same[sum];
    return sum;
  }

  void multiply(int row) {
    const std::vector<ENTRY> all = entries(row);
    if (!isEquation(row) || all.size() < 2 || !partners.contains(all[0].index)) return;
    for (int by : partners[all[0].index]) {
      std::vector<ENTRY> products;
      for (auto [column, value] : all) {
        const auto found = product.find({column, by});
        if (found == product.end()) break;
        products.push_back({found->second, value});
      }
      multiplied += int(products.size());
      if (products.size() < all.size() || multiplied > MOSTENTRIES) continue;
      if (simple.rowLower[row] != 0) products.push_back({by, -simple.rowLower[row]});
      addRow(products, 0);
    }
  }

  // What a row says of a pool. Flows from other pools must have been taken apart before.
  bool findPool(int row) {
    if (!isEquation(row) || simple.rowLower[row] != 0) return false;
    std::vector<ENTRY> mixed;
    COLUMNS from;
    std::map<int, double> factor;
    for (auto [column, value] : entries(row)) {
      const auto blend = blends.find(column);
      if (blend != blends.end()) {
        from.push_back(blend->second.flow);
        const std::vector<int>& part = parts[from.back()];
        for (size_t i = 0; i < part.size(); ++i) factor[part[i]] += value * blend->second.factor[i];
      } else if (factors.contains(column)) {
        mixed.push_back({column, value});
      } else {
        from.push_back(column);
        for (int part : partsOf(column)) factor[part] += value;
      }
    }
    if (mixed.empty() || from.empty()) return false;
    for (auto& [column, value] : factor) value /= -mixed[0].value;
    const auto [a, b] = factors[mixed[0].index];
    return findPool(a, mixed, from, factor) || findPool(b, mixed, from, factor);
  }

  bool findPool(int quality, const std::vector<ENTRY>& mixed, const COLUMNS& from,
                const std::map<int, double>& factor) {
    COLUMNS flows;
    for (auto [column, value] : mixed) {
      const auto [a, b] = factors[column];
      if ((a != quality && b != quality) || value != mixed[0].value) return false;
      flows.push_back(a == quality ? b : a);
    }
    std::sort(flows.begin(), flows.end());
    const auto known = sums.find(flows);
    if (known == sums.end()) return false;
    const int sum = numberOf(known->second);
    // The least set that has all flows in, and the one whose flows are multiplied by the quality most often.
    const COLUMNS *in = nullptr, *out = nullptr;
    for (const auto& [set, number] : sums) {
      auto has = [&set = set](int flow) { return std::binary_search(set.begin(), set.end(), flow); };
      if (numberOf(number) == sum && std::all_of(from.begin(), from.end(), has) &&
          (!in || set.size() < in->size()))
        in = &set;
    }
    long most = 0;
    for (const auto& [set, number] : sums) {
      if (numberOf(number) != sum || &set == in) continue;
      const long count =
          std::count_if(set.begin(), set.end(), [&](int j) { return partners[quality].contains(j); });
      if (count > most) most = count, out = &set;
    }
    if (!in || !out) return false;
    COLUMNS allIn;
    INTERVAL range{ENDLESS, -ENDLESS};
    for (int flow : *in)
      for (int part : partsOf(flow)) {
        allIn.push_back(part);
        const auto found = factor.find(part);
        const double value = found == factor.end() ? 0 : found->second;
        range = {std::min(range.low, value), std::max(range.high, value)};
      }
    if (mayBeAnything(quality, sum)) ranges.push_back({quality, range});
    pools[{std::move(allIn), *out}].push_back({quality, factor});
    return true;
  }

  // Whether it is all the same what a quality is when nothing flows: not when other columns follow from it.
  bool mayBeAnything(int quality, int pool) const {
    if (quality >= simple.originals || simple.isInteger[quality] || simple.cost[quality] != 0 ||
        isElsewhere[quality])
      return false;
    std::set<int> flows;
    for (const auto& [set, number] : sums)
      if (numberOf(number) == pool) flows.insert(set.begin(), set.end());
    const std::set<int>& own = partners.at(quality);
    return std::includes(flows.begin(), flows.end(), own.begin(), own.end());
  }

  // The flows from other pools that a flow consists of, or itself.
  std::vector<int> partsOf(int flow) const {
    const auto found = parts.find(flow);
    return found == parts.end() ? std::vector<int>{flow} : found->second;
  }

  void addPool(const COLUMNS& in, const COLUMNS& out, const std::vector<QUALITY>& qualities) {
    size += int(in.size() * out.size());
    if (size > MOSTPARTS) return;
    const int all = addTotal(in);
    const std::vector<int> share = addShares(in, all);
    std::vector<std::vector<ENTRY>> rows;
    for (int flow : in) rows.push_back({{flow, -1}});
    for (int flow : out) {
      std::vector<int> part;
      std::vector<ENTRY> sum{{flow, -1}};
      for (size_t i = 0; i < in.size(); ++i) {
        part.push_back(addTerm(TERM_PRODUCT, share[i], flow, {0, simple.bounds.upper[flow]}));
        sum.push_back({part.back(), 1});
        rows[i].push_back({part.back(), 1});
      }
      addRow(sum, 0);
      for (const QUALITY& quality : qualities) addBlend(quality, flow, in, part);
      parts.try_emplace(flow, std::move(part));
    }
    for (const std::vector<ENTRY>& row : rows) addRow(row, 0);
  }

  // quality * flow = sum of factor * part
  void addBlend(const QUALITY& quality, int flow, const std::vector<int>& in, const std::vector<int>& part) {
    const auto mixed = product.find({quality.column, flow});
    if (mixed == product.end()) return;
    std::vector<ENTRY> row{{mixed->second, -1}};
    std::vector<double> factor;
    for (size_t i = 0; i < in.size(); ++i) {
      const auto found = quality.factor.find(in[i]);
      factor.push_back(found == quality.factor.end() ? 0 : found->second);
      if (factor.back() != 0) row.push_back({part[i], factor.back()});
    }
    addRow(row, 0);
    if (!parts.contains(flow)) blends[mixed->second] = {flow, std::move(factor)};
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
  std::map<std::pair<int, int>, int> product; // the column for it
  std::map<int, std::pair<int, int>> factors; // of such a column
  std::map<int, std::set<int>> partners;      // what each column is multiplied by
  std::map<COLUMNS, int> sums;                // the number of each set's sum
  std::vector<int> same;                      // by such a number: one that stands for the same, or itself
  std::map<std::pair<COLUMNS, COLUMNS>, std::vector<QUALITY>> pools; // by flows in and out
  std::map<int, std::vector<int>> parts; // of flows out of pools, by the flow in that they come from
  std::map<int, BLEND> blends;           // by the column of quality * flow
  int size = 0;                          // of all pools
  int multiplied = 0;                    // entries in rows times columns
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
