// The scenario tree. Tables give each of their outcomes, if that are not too many; then the stages share the
// scenarios that are allowed. All else is sampled, anew for each node, so that the tree depends on the seed
// alone.
#include "platform/numerics/distributions.h"
#include "platform/numerics/random_numbers.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <unistd.h>

namespace persa {

// Walks from a node of level last up to the root, filling the list from its end, so that nodes[l]
// is the ancestor in level l. The parent of the root is read too before the loop ends, hence the
// entry that grow() gives it.
std::vector<int> SCENARIOTREE::path(int last, int node) const {
  std::vector<int> nodes(last + 1);
  for (int l = last; l >= 0; node = level[l--].parent[node]) nodes[l] = node;
  return nodes;
}

// Each level keeps its outcomes node by node, with as many values as it has parameters and in
// their order. A path that ends early leaves the parameters of later levels as they were.
void SCENARIOTREE::readOutcomes(const std::vector<int>& path, double* outcome) const {
  for (size_t l = 0; l < path.size(); ++l) {
    const LEVEL& here = level[l];
    const double* value = here.outcome.data() + here.parameter.size() * path[l];
    for (int parameter : here.parameter) outcome[parameter] = *value++;
  }
}

// Compares with all physical memory, not with what is free, so that a hopeless size fails before
// anything is reserved.
void expectMemory(double bytes) {
  if (bytes > double(sysconf(_SC_PHYS_PAGES)) * double(sysconf(_SC_PAGESIZE))) throw std::bad_alloc();
}

// A normal distribution without spread is a single point, so it gives its mean at any probability
// and needs no inverse.
double quantile(const DISTRIBUTED& one, double probability) {
  if (one.distribution == DIST_NORMAL && one.argument[1] == 0) return one.argument[0];
  return DISTRIBUTION(one.distribution, DIST_INVERSE, one.argument, probability);
}

namespace {

// Symmetric, row by row.
struct SQUARE {
  // Starts as the identity: parameters without a declared correlation count as uncorrelated.
  explicit SQUARE(int size) : size(size), entry(size_t(size) * size) {
    for (int i = 0; i < size; ++i) at(i, i) = 1;
  }
  double& at(int i, int j) { return entry[size_t(i) * size + j]; }

  // Replaces a correlation matrix by the lower triangle whose product with its transpose it is. False: there
  // is none.
  [[nodiscard]] bool factorise() {
    // Pivots this close to zero count as zero, so that perfectly correlated parameters still have
    // a factor.
    constexpr double NOTHING = 1e-9;
    for (int j = 0; j < size; ++j)
      for (int i = j; i < size; ++i) {
        // Works in place, column by column with the diagonal first, and reads only columns already
        // finished. For a correlation of 0.6 the second row becomes 0.6 and sqrt(1 - 0.36) = 0.8.
        // Entries above the diagonal keep their old values, so callers must read the lower
        // triangle alone.
        double rest = at(i, j);
        for (int k = 0; k < j; ++k) rest -= at(i, k) * at(j, k);
        if (i == j && rest < -NOTHING) return false;
        if (i == j) {
          at(j, j) = rest > NOTHING ? std::sqrt(rest) : 0;
        } else if (at(j, j) > 0) {
          at(i, j) = rest / at(j, j);
        } else {
          // With a zero pivot nothing can be divided; the rest must then vanish as well, or the
          // matrix is no correlation matrix.
          if (std::abs(rest) > std::sqrt(NOTHING)) return false;
          at(i, j) = 0;
        }
      }
    return true;
  }

  int size;
  std::vector<double> entry;
};

// The correlation that normally distributed numbers need, so that their ranks have the wanted one.
double ofNormalScores(int kind, double correlation) {
  using std::numbers::pi;
  // All three keep -1, 0 and 1. A rank correlation of 0.5 becomes about 0.518 for Spearman and
  // 0.707 for Kendall.
  return kind == CORRELATION_SPEARMAN  ? 2 * std::sin(pi * correlation / 6)
         : kind == CORRELATION_KENDALL ? std::sin(pi * correlation / 2)
                                       : correlation;
}

// The factor of the correlations between some parameters; empty when there is none.
std::vector<double> correlationFactor(int kind, const std::vector<CORRELATION>& correlations,
                                      const std::vector<int>& parameters) {
  SQUARE matrix(int(parameters.size()));
  std::map<int, int> place;
  for (int i = 0; i < matrix.size; ++i) place[parameters[i]] = i;
  // Pairs with a parameter outside the list are passed over, so a level can hand in all declared
  // correlations and gets the factor of its own. Where a pair occurs twice, the later value holds.
  for (const CORRELATION& one : correlations) {
    const auto i = place.find(one.first), j = place.find(one.second);
    if (i != j && i != place.end() && j != place.end())
      matrix.at(i->second, j->second) = matrix.at(j->second, i->second) = ofNormalScores(kind, one.value);
  }
  return matrix.factorise() ? std::move(matrix.entry) : std::vector<double>();
}

// The parameters that depend on each other, ascending.
std::vector<int> correlated(const std::vector<CORRELATION>& correlations) {
  std::vector<int> parameters;
  for (const CORRELATION& one : correlations)
    if (one.first != one.second) parameters.insert(parameters.end(), {one.first, one.second});
  // Sorted and without duplicates, because the result is searched with binary_search.
  std::sort(parameters.begin(), parameters.end());
  parameters.erase(std::unique(parameters.begin(), parameters.end()), parameters.end());
  return parameters;
}

// Grows the tree in a member of its own and moves it into the model at the end, so that an error
// on the way leaves the tree of the model as it was. First planLevels() decides for each level
// which tables are enumerated and what is sampled; then growLevel() makes the nodes level by
// level, as each needs the nodes and probabilities of the one before.
class TREEGROWER {
public:
  explicit TREEGROWER(MODEL& model)
      : model(model), data(model.stochastic), parameters(model.parameters),
        related(correlated(data.correlations)) {
    // The seeds of the generator are 1 to 2^31 - 2.
    seed = int(1 + std::abs(int64_t{parameters.whole(PAR_SAMPLESEED)} - 1) % (INT_MAX - 1));
  }

  [[nodiscard]] int grow() {
    auto isOpen = [](const std::vector<int>& stages) {
      return std::find(stages.begin(), stages.end(), -1) != stages.end();
    };
    if (isOpen(data.columnStage) || isOpen(data.rowStage) || data.parameters() < model.problem.parameters)
      return ERR_NOTNOW;
    if (std::find(data.isDistributed.begin(), data.isDistributed.end(), false) != data.isDistributed.end())
      return ERR_VALUE;
    if (int error = findStages(model)) return error; // rows may have been put before their columns since
    // Changes the tables of the model itself, and must precede the planning, which counts their
    // outcomes.
    for (OUTCOMETABLE& table : data.tables) table.leaveOutImpossible();
    // A model with one stage still gets a level below the root, which then holds all its
    // parameters.
    const int levels = std::max(2, data.stages);
    tree.level.resize(levels);
    tree.level[0].parent = {0};
    tree.level[0].probability = {1};
    planLevels();
    bool samples = false;
    for (int l = 1; l < levels; ++l) {
      if (int error = growLevel(l)) return error;
      samples |= !plans[l].sampled.empty();
    }
    data.tree = std::move(tree);
    // ERR_NOSAMPLING comes with a complete tree: it only tells that every outcome was enumerated.
    // needTree() takes it for success.
    return samples ? ERR_NONE : ERR_NOSAMPLING;
  }

private:
  // What is sampled: a parameter, or the outcomes of a table.
  struct SAMPLED {
    const DISTRIBUTED* distributed = nullptr;
    const OUTCOMETABLE* table = nullptr;
    int parameter() const { return table ? table->parameter[0] : distributed->parameter; }
  };
  struct PLAN {
    std::vector<const OUTCOMETABLE*> whole; // tables that give each outcome
    std::vector<SAMPLED> sampled;
    int size = 1;            // of the sample
    bool hasOwnSize = false; // not the standard one
    bool isReduced = false;  // sampled because there are too many scenarios
    // A double, since the product may be far beyond an int before the plan is reduced. Without
    // tables it is 1.
    double combinations() const {
      double product = 1;
      for (const OUTCOMETABLE* table : whole) product *= table->outcomes();
      return product;
    }
    // Every combination of the enumerated tables meets every point of the sample: 6 combinations
    // and 10 points make 60 children.
    double children() const { return combinations() * (sampled.empty() ? 1 : size); }
    // Moves the enumerated tables into the sample, behind what is there already, after which the
    // children number just the points.
    void sampleTables(int points) {
      for (const OUTCOMETABLE* table : whole) sampled.push_back({nullptr, table});
      whole.clear();
      size = points;
    }
  };

  int levelOf(int parameter) const { return data.stages == 1 ? 1 : data.parameterStage[parameter]; }

  void planLevels() {
    plans.resize(tree.level.size());
    for (size_t l = 1; l < plans.size(); ++l) {
      const size_t stage = data.stages == 1 ? 0 : l;
      // Sizes are given by stage. With a single stage its size is at index 0, though its
      // parameters are in level 1.
      const int given = stage < data.sampleSize.size() ? data.sampleSize[stage] : 0;
      plans[l].hasOwnSize = given > 0;
      plans[l].size = given > 0 ? given : parameters.whole(PAR_SAMPLESIZE);
    }
    for (const DISTRIBUTED& one : data.distributed) plans[levelOf(one.parameter)].sampled.push_back({&one});
    for (const OUTCOMETABLE& table : data.tables) {
      PLAN& plan = plans[levelOf(table.parameter[0])];
      // Correlation is brought about by reordering sample points, so a correlated table has to be
      // sampled, however few outcomes it has.
      if (std::binary_search(related.begin(), related.end(), table.parameter[0]))
        plan.sampled.push_back({nullptr, &table});
      else
        plan.whole.push_back(&table);
    }
    // Tables are enumerated only while this takes no more nodes than the sample would: with a size
    // of 50, two tables of 10 outcomes are sampled, as 100 > 50. Without a size of its own, and
    // with PAR_SAMPLECONTINUOUS set, a level keeps its tables whole here.
    for (PLAN& plan : plans)
      if ((plan.hasOwnSize || !parameters.whole(PAR_SAMPLECONTINUOUS)) && plan.combinations() > plan.size)
        plan.sampleTables(plan.size);
    // A negative limit means none.
    const int most = parameters.whole(PAR_MAXSCENARIOS);
    if (most >= 0 && scenarios() > most) shareScenarios(most);
  }

  double scenarios() const {
    double product = 1;
    for (const PLAN& plan : plans) product *= plan.children();
    return product;
  }

  // Stages with tables get about as many outcomes as each other, as far as they have them. What a stage does
  // not need is left to the next, and the first ones, which matter most, come last.
  void shareScenarios(double left) {
    std::vector<PLAN*> sharing;
    for (PLAN& plan : plans) {
      if (plan.hasOwnSize && plan.children() > plan.size) plan.sampleTables(plan.size);
      // Levels without enumerated tables cannot give way, so their children are taken off the
      // total before the others share it.
      if (plan.whole.empty())
        left /= plan.children();
      else
        sharing.push_back(&plan);
    }
    // The level with the fewest children is at the back and is served first. Being stable, the
    // sort keeps equal levels in the order of their stages, so the earlier one is served later and
    // gains from what rounding down left over.
    std::stable_sort(sharing.begin(), sharing.end(),
                     [](const PLAN* a, const PLAN* b) { return a->children() > b->children(); });
    for (; !sharing.empty(); sharing.pop_back()) {
      constexpr double ROUNDING = 1e-9;
      PLAN& plan = *sharing.back();
      // With 1000 left for levels of 100, 100 and 4 children, the 4 stay whole as the share is 10;
      // 250 remain, so the second level gets 15 points and the first floor(250 / 15) = 16.
      // ROUNDING keeps a root such as 9.9999999999 from becoming 9. A level never gets fewer
      // points than the sample it already has, nor fewer than one, so the total may exceed the
      // limit.
      const double share = std::floor(std::pow(left, 1.0 / double(sharing.size())) + ROUNDING),
                   points = std::max<double>(share, plan.sampled.empty() ? 1 : plan.size);
      if (plan.children() > points) {
        plan.sampleTables(int(points));
        plan.isReduced = true;
      }
      left /= plan.children();
    }
  }

  // Keeps one of the points that are equal, and tells how many there were of each.
  static std::vector<int> joinEqual(std::vector<double>& sample, size_t width) {
    // The map orders the points by value. With a width of 1, the points 1, 2, 1, 1 become 1, 2
    // with the counts 3, 1. The width must not be 0, or the loop would not advance; reduced plans
    // always sample a table.
    std::map<std::vector<double>, int> points;
    for (auto point = sample.begin(); point != sample.end(); point += width) ++points[{point, point + width}];
    std::vector<int> times;
    sample.clear();
    for (const auto& [point, count] : points) {
      sample.insert(sample.end(), point.begin(), point.end());
      times.push_back(count);
    }
    return times;
  }

  [[nodiscard]] int growLevel(int l) {
    const PLAN& plan = plans[l];
    const SCENARIOTREE::LEVEL& before = tree.level[l - 1];
    SCENARIOTREE::LEVEL& level = tree.level[l];
    for (const OUTCOMETABLE* table : plan.whole)
      level.parameter.insert(level.parameter.end(), table->parameter.begin(), table->parameter.end());
    // The values of a node are those of the enumerated tables, then the sampled ones. This order
    // of parameters must match the order in which values are appended below.
    const size_t known = level.parameter.size();
    for (const SAMPLED& one : plan.sampled) {
      if (one.table)
        level.parameter.insert(level.parameter.end(), one.table->parameter.begin(),
                               one.table->parameter.end());
      else
        level.parameter.push_back(one.distributed->parameter);
    }
    const int points = plan.sampled.empty() ? 1 : plan.size;
    if (points < 1) return ERR_FEWSAMPLES;
    const double nodes = before.nodes() * plan.children();
    expectMemory(nodes * (20 + 8.0 * double(level.parameter.size())));
    // Nodes are numbered by int. The check also makes the conversion of combinations() below
    // sound, as there are at least as many nodes as combinations.
    if (nodes > INT_MAX / 2) throw std::bad_alloc();

    // Outcomes of the tables, the first one slowest.
    const int combinations = int(plan.combinations());
    std::vector<double> probability(combinations, 1), value;
    value.reserve(combinations * known);
    for (int one = 0; one < combinations; ++one)
      for (int run = combinations, left = one; const OUTCOMETABLE* table : plan.whole) {
        // Splits the number of the combination into digits, one per table. With 2 and 3 outcomes,
        // combination 4 has run 3, hence outcome 1 and 1 left; then run 1 and outcome 1 of the
        // second table.
        run /= table->outcomes();
        const int outcome = left / run;
        left %= run;
        probability[one] *= table->probability[outcome];
        const size_t width = table->parameter.size();
        value.insert(value.end(), table->value.begin() + outcome * width,
                     table->value.begin() + (outcome + 1) * width);
      }

    level.parent.reserve(size_t(nodes));
    level.probability.reserve(size_t(nodes));
    level.outcome.reserve(size_t(nodes) * level.parameter.size());
    const size_t drawn = level.parameter.size() - known;
    std::vector<double> sample;
    std::vector<int> times(points, 1);
    for (int node = 0; node < before.nodes(); ++node) {
      if (int error = draw(plan, sample)) return error;
      // Nodes may keep different numbers of distinct points, so the loop below goes by
      // times.size(), and the sizes reserved above are upper limits.
      if (plan.isReduced) times = joinEqual(sample, drawn);
      for (int one = 0; one < combinations; ++one)
        for (size_t point = 0; point < times.size(); ++point) {
          level.parent.push_back(node);
          // Divided by the points drawn, not by those kept: below a node of 0.5, a table outcome
          // of 0.4 and a point drawn 3 times out of 10 give 0.06.
          level.probability.push_back(before.probability[node] * probability[one] * times[point] / points);
          level.outcome.insert(level.outcome.end(), value.begin() + one * known,
                               value.begin() + (one + 1) * known);
          level.outcome.insert(level.outcome.end(), sample.begin() + point * drawn,
                               sample.begin() + (point + 1) * drawn);
        }
    }
    return 0;
  }

  // Draws the outcomes of one node's children.
  [[nodiscard]] int draw(const PLAN& plan, std::vector<double>& outcomes) {
    outcomes.clear();
    const int points = plan.size, dimensions = int(plan.sampled.size());
    // Nothing to sample: the outcomes stay empty, and the caller counts this as one point without
    // values.
    if (dimensions == 0) return 0;
    std::vector<int> places, members; // of the correlated ones, in the order of their declarations
    for (int k = 0; k < dimensions; ++k)
      if (std::binary_search(related.begin(), related.end(), plan.sampled[k].parameter())) {
        places.push_back(k);
        members.push_back(plan.sampled[k].parameter());
      }
    // The scores of each column sum to zero, so n points allow at most n - 1 independent columns.
    // With no more points than correlated parameters the matrix in correlate() would be singular
    // in every attempt.
    if (!members.empty() && points <= int(members.size())) return ERR_FEWSAMPLES;

    std::vector<double> sample(size_t(points) * dimensions);
    // A small sample may have ranks that no order of the points makes right: then another one is drawn.
    constexpr int TRIES = 100;
    bool done = false;
    for (int attempt = 0; attempt < TRIES && !done; ++attempt) {
      STRATIFIEDSAMPLE(points, dimensions, sample, seed);
      done = members.empty() || correlate(sample, points, dimensions, places, members);
    }
    if (!done) return ERR_FEWSAMPLES;
    for (int point = 0; point < points; ++point)
      for (int k = 0; k < dimensions; ++k) {
        const double share = sample[size_t(point) * dimensions + k];
        if (const OUTCOMETABLE* table = plan.sampled[k].table) {
          int outcome = 0;
          // Takes the first outcome whose cumulated probability exceeds the share: with 0.2, 0.5
          // and 0.3, a share of 0.6 passes 0.2 and stops at 0.7, the second outcome. The last one
          // is taken even if rounding keeps the sum below the share.
          for (double sum = table->probability[0]; sum <= share && outcome + 1 < table->outcomes();)
            sum += table->probability[++outcome];
          // One share picks a whole row of the table, so its parameters keep their joint
          // distribution.
          const size_t width = table->parameter.size();
          outcomes.insert(outcomes.end(), table->value.begin() + outcome * width,
                          table->value.begin() + (outcome + 1) * width);
        } else {
          outcomes.push_back(quantile(*plan.sampled[k].distributed, share));
        }
      }
    return 0;
  }

  // Reorders the columns of a sample so that their ranks are correlated as declared (Iman and Conover 1982).
  [[nodiscard]] bool correlate(std::vector<double>& sample, int points, int dimensions,
                               const std::vector<int>& places, const std::vector<int>& members) {
    // Gives each column normal scores by rank, removes the correlation these have by chance, puts
    // in the wanted one, and then arranges the sampled values in the order of the new scores.
    // False asks draw() for another sample.
    const int count = int(places.size());
    const double standard[] = {0, 1};
    std::vector<double> score(points);
    for (int i = 0; i < points; ++i)
      score[i] = DISTRIBUTION(DIST_NORMAL, DIST_INVERSE, standard, (i + 1.0) / (points + 1));
    // Each column holds the same scores in another order, with mean zero, so this one sum of
    // squares turns products of columns into correlations.
    const double square = std::inner_product(score.begin(), score.end(), score.begin(), 0.0);

    std::vector<int> order(points);
    auto sort = [&](auto value) {
      std::iota(order.begin(), order.end(), 0);
      std::sort(order.begin(), order.end(), [&](int a, int b) { return value(a) < value(b); });
    };
    std::vector<double> scores(size_t(points) * count);
    for (int c = 0; c < count; ++c) {
      sort([&](int i) { return sample[size_t(i) * dimensions + places[c]]; });
      // order[i] is the point with the i-th smallest value, so it gets the i-th smallest score.
      for (int i = 0; i < points; ++i) scores[size_t(order[i]) * count + c] = score[i];
    }
    SQUARE found(count);
    for (int a = 0; a < count; ++a)
      for (int b = 0; b < a; ++b) {
        double sum = 0;
        for (int i = 0; i < points; ++i) sum += scores[size_t(i) * count + a] * scores[size_t(i) * count + b];
        found.at(a, b) = found.at(b, a) = sum / square;
      }
    constexpr double LEAST = 1e-3;
    if (!found.factorise()) return false;
    // These are divisors below; columns that nearly depend on each other would blow up rounding
    // errors.
    for (int c = 0; c < count; ++c)
      if (found.at(c, c) < LEAST) return false;

    const std::vector<double> wanted = correlationFactor(data.correlationKind, data.correlations, members);
    std::vector<double> independent(count);
    for (int i = 0; i < points; ++i) {
      double* row = &scores[size_t(i) * count];
      for (int c = 0; c < count; ++c) {
        double rest = row[c];
        // Solves for independent scores by forward substitution with the factor found; multiplying
        // by the wanted factor then correlates them. The row is overwritten only after all of it
        // has been read.
        for (int k = 0; k < c; ++k) rest -= found.at(c, k) * independent[k];
        independent[c] = rest / found.at(c, c);
      }
      for (int c = 0; c < count; ++c)
        row[c] = std::inner_product(independent.begin(), independent.begin() + c + 1,
                                    &wanted[size_t(c) * count], 0.0);
    }
    std::vector<double> column(points);
    for (int c = 0; c < count; ++c) {
      // Values only change places within their column, so each parameter keeps exactly the values
      // drawn for it, and their even spread.
      for (int i = 0; i < points; ++i) column[i] = sample[size_t(i) * dimensions + places[c]];
      std::sort(column.begin(), column.end());
      sort([&](int i) { return scores[size_t(i) * count + c]; });
      for (int i = 0; i < points; ++i) sample[size_t(order[i]) * dimensions + places[c]] = column[i];
    }
    return true;
  }

  MODEL& model;
  STOCHASTIC& data;
  const PARAMETERS& parameters;
  // Initialised from data, so it must stay declared after it.
  const std::vector<int> related;
  int seed;
  SCENARIOTREE tree;
  std::vector<PLAN> plans; // by level
};

} // namespace

// Tables with several parameters are drawn by a single share and cannot be reordered one parameter
// at a time. Correlated parameters must also share a stage, as correlate() sees the sample of one
// level only. An empty list is tested apart, because its factor is empty just like that of an
// impossible matrix.
bool canCorrelate(const STOCHASTIC& data, int kind, const std::vector<CORRELATION>& correlations) {
  const std::vector<int> parameters = correlated(correlations);
  auto isMember = [&](int parameter) {
    return std::binary_search(parameters.begin(), parameters.end(), parameter);
  };
  for (const OUTCOMETABLE& table : data.tables)
    if (table.parameter.size() > 1 && std::any_of(table.parameter.begin(), table.parameter.end(), isMember))
      return false;
  for (const CORRELATION& one : correlations)
    if (data.parameterStage[one.first] != data.parameterStage[one.second]) return false;
  return parameters.empty() || !correlationFactor(kind, correlations, parameters).empty();
}

int growTree(MODEL& model) {
  return TREEGROWER(model).grow();
}

// Keeps a tree that is there already; growTree() always makes a new one.
int needTree(MODEL& model) {
  const int error = model.stochastic.hasTree() ? 0 : growTree(model);
  return error == ERR_NOSAMPLING ? 0 : error;
}

} // namespace persa
