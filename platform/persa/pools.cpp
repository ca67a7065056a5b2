// What flows into a pool leaves it mixed: each flow out has the same share of each flow in. A model says so
// by the pool's quality,
//   quality * sum of flows = sum of factor * flow in
// which leaves a relaxation far too much freedom. With a column for each share, the parts of each flow out
// are products that add up to the flow out, to the flow in, and to quality * flow out.
#include "platform/persa/pools.h"

#include <map>
#include <numeric>
#include <set>

namespace persa {

namespace {

constexpr int MOSTPARTS = 2000; // more new products than this would make each box too slow

using COLUMNS = std::vector<int>; // in order
struct ENTRY {
  int column;
  double value;
};

class WRITER {
public:
  explicit WRITER(SIMPLEPROBLEM& simple) : simple(simple) {
    for (const TERM& term : simple.terms)
      if (term.kind == TERM_PRODUCT && term.a != term.b) {
        product[{term.a, term.b}] = product[{term.b, term.a}] = term.result;
        partners[term.a].insert(term.b);
        partners[term.b].insert(term.a);
        factors[term.result] = {term.a, term.b};
      }
  }

  void run() {
    if (factors.empty()) return;
    const int rows = simple.rows.lines();
    for (int i = 0; i < rows; ++i) findBalance(i);
    for (int i = 0; i < rows; ++i) multiply(i);
    for (int i = 0; i < rows; ++i) findPool(i);
    for (const auto& [flows, qualities] : pools) addPool(flows.first, flows.second, qualities);
    simple.cost.resize(simple.columns());
  }

private:
  // quality * sum of flows = sum of factor * flow in, a factor for each flow in
  struct QUALITY {
    int column;
    std::vector<double> factor;
  };

  bool isEquation(int row) const { return simple.rowLower[row] == simple.rowUpper[row]; }
  std::vector<ENTRY> entries(int row) const {
    std::vector<ENTRY> found;
    for (int k = simple.rows.begin[row]; k < simple.rows.begin[row + 1]; ++k)
      found.push_back({simple.rows.index[k], simple.rows.value[k]});
    return found;
  }

  // Two sets of flows with the same sum.
  void findBalance(int row) {
    if (!isEquation(row) || simple.rowLower[row] != 0) return;
    COLUMNS sides[2];
    const std::vector<ENTRY> all = entries(row);
    for (auto [column, value] : all) {
      if (std::abs(value) != std::abs(all[0].value) || !(simple.lower[column] >= 0)) return;
      sides[value > 0].push_back(column);
    }
    if (sides[0].empty() || sides[1].empty()) return;
    for (COLUMNS& side : sides) std::sort(side.begin(), side.end());
    const int first = sumOf(sides[0]), second = sumOf(sides[1]);
    for (auto& [flows, sum] : sums)
      if (sum == second) sum = first;
  }
  int sumOf(const COLUMNS& flows) { return sums.try_emplace(flows, int(sums.size())).first->second; }

  // An equation times a column, if there are columns for all products.
  void multiply(int row) {
    const std::vector<ENTRY> all = entries(row);
    if (!isEquation(row) || all.size() < 2 || !partners.contains(all[0].column)) return;
    for (int by : partners[all[0].column]) {
      std::vector<ENTRY> products;
      for (auto [column, value] : all) {
        const auto found = product.find({column, by});
        if (found == product.end()) break;
        products.push_back({found->second, value});
      }
      if (products.size() < all.size()) continue;
      if (simple.rowLower[row] != 0) products.push_back({by, -simple.rowLower[row]});
      addRow(products, 0);
    }
  }

  void findPool(int row) {
    if (!isEquation(row) || simple.rowLower[row] != 0) return;
    std::vector<ENTRY> mixed, plain;
    for (const ENTRY& entry : entries(row)) (factors.contains(entry.column) ? mixed : plain).push_back(entry);
    if (mixed.empty() || plain.empty()) return;
    const auto [a, b] = factors[mixed[0].column];
    if (!findPool(a, mixed, plain)) findPool(b, mixed, plain);
  }

  bool findPool(int quality, const std::vector<ENTRY>& mixed, const std::vector<ENTRY>& plain) {
    COLUMNS flows;
    for (auto [column, value] : mixed) {
      const auto [a, b] = factors[column];
      if ((a != quality && b != quality) || value != mixed[0].value) return false;
      flows.push_back(a == quality ? b : a);
    }
    std::sort(flows.begin(), flows.end());
    const auto sum = sums.find(flows);
    if (sum == sums.end()) return false;
    // The least set that has all flows in, and the one whose flows are multiplied by the quality most often.
    const COLUMNS *in = nullptr, *out = nullptr;
    int most = 0;
    for (const auto& [set, number] : sums) {
      if (number != sum->second) continue;
      auto has = [&set = set](const ENTRY& entry) {
        return std::binary_search(set.begin(), set.end(), entry.column);
      };
      if (std::all_of(plain.begin(), plain.end(), has) && (!in || set.size() < in->size())) in = &set;
    }
    for (const auto& [set, number] : sums) {
      if (number != sum->second || &set == in) continue;
      const int count =
          int(std::count_if(set.begin(), set.end(), [&](int j) { return partners[quality].contains(j); }));
      if (count > most) most = count, out = &set;
    }
    if (!in || !out) return false;
    QUALITY found{quality, std::vector<double>(in->size())};
    for (auto [column, value] : plain)
      found.factor[std::lower_bound(in->begin(), in->end(), column) - in->begin()] = -value / mixed[0].value;
    pools[{*in, *out}].push_back(std::move(found));
    return true;
  }

  void addPool(const COLUMNS& in, const COLUMNS& out, const std::vector<QUALITY>& qualities) {
    parts += int(in.size() * out.size());
    if (parts > MOSTPARTS) return;
    const std::vector<int> share = addShares(in);
    std::vector<std::vector<int>> part(in.size()); // of each flow out that comes from this flow in
    for (size_t i = 0; i < in.size(); ++i) {
      std::vector<ENTRY> row{{in[i], -1}};
      for (int flow : out) {
        part[i].push_back(addTerm(TERM_PRODUCT, share[i], flow, {0, simple.upper[flow]}));
        row.push_back({part[i].back(), 1});
      }
      addRow(row, 0);
    }
    for (size_t k = 0; k < out.size(); ++k) {
      std::vector<ENTRY> row{{out[k], -1}};
      for (size_t i = 0; i < in.size(); ++i) row.push_back({part[i][k], 1});
      addRow(row, 0);
      for (const QUALITY& quality : qualities) {
        const auto mixed = product.find({quality.column, out[k]});
        if (mixed == product.end()) continue;
        row = {{mixed->second, -1}};
        for (size_t i = 0; i < in.size(); ++i)
          if (quality.factor[i] != 0) row.push_back({part[i][k], quality.factor[i]});
        addRow(row, 0);
      }
    }
  }

  // The last one is what the others leave, so that they add up to 1 where nothing flows, too.
  std::vector<int> addShares(const COLUMNS& in) {
    std::vector<ENTRY> row;
    double most = 0;
    for (int flow : in) {
      row.push_back({flow, 1});
      most += simple.upper[flow];
    }
    const int all = addSum(row, 0, {0, most});
    std::vector<int> share;
    row.clear();
    for (size_t i = 0; i + 1 < in.size(); ++i) {
      share.push_back(addTerm(TERM_SHARE, in[i], all, {0, 1}));
      row.push_back({share.back(), -1});
    }
    share.push_back(addSum(row, 1, {0, 1}));
    return share;
  }

  int addTerm(TERMKIND kind, int a, int b, INTERVAL range) {
    const int result = simple.columns();
    simple.lower.push_back(range.low);
    simple.upper.push_back(range.high);
    simple.isInteger.push_back(false);
    simple.terms.push_back({kind, result, a, b, {}});
    return result;
  }

  int addSum(std::vector<ENTRY> row, double constant, INTERVAL range) {
    const int result = addTerm(TERM_SUM, simple.rows.lines(), -1, range);
    row.push_back({result, -1});
    addRow(row, -constant);
    simple.isSum.back() = true;
    return result;
  }

  void addRow(const std::vector<ENTRY>& row, double value) {
    for (const ENTRY& entry : row) {
      simple.rows.index.push_back(entry.column);
      simple.rows.value.push_back(entry.value);
    }
    simple.rows.closeLine();
    simple.isSum.push_back(false);
    simple.rowLower.push_back(value);
    simple.rowUpper.push_back(value);
  }

  SIMPLEPROBLEM& simple;
  std::map<std::pair<int, int>, int> product; // the column for it
  std::map<int, std::pair<int, int>> factors; // of such a column
  std::map<int, std::set<int>> partners;      // what each column is multiplied by
  std::map<COLUMNS, int> sums;                // sets with the same number have the same sum
  std::map<std::pair<COLUMNS, COLUMNS>, std::vector<QUALITY>> pools; // by flows in and out
  int parts = 0;
};

} // namespace

void addImpliedRows(SIMPLEPROBLEM& simple) {
  if (!simple.isEmpty && !simple.markNeeds()) WRITER(simple).run();
}

} // namespace persa
