// What is uncertain in a model and when it becomes known, the scenarios that follow, and what a solve found
// for them: plain data.
//
// Stage 0 is decided before anything is known; the random parameters of a later stage are known when its
// columns are decided. With a single stage, for chance constraints, they become known after everything is
// decided.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace persa {

// Outcomes that some random parameters take together.
struct OUTCOMETABLE {
  int stage;
  std::vector<int> parameter;
  std::vector<double> probability; // of each outcome
  std::vector<double> value;       // outcome after outcome, a number for each parameter

  int outcomes() const { return int(probability.size()); }
  // What can't happen has no place in a plan, however dear it would be.
  void leaveOutImpossible() {
    size_t kept = 0;
    for (size_t k = 0; k < probability.size(); ++k) {
      if (probability[k] == 0) continue;
      std::copy_n(value.begin() + k * parameter.size(), parameter.size(),
                  value.begin() + kept * parameter.size());
      probability[kept++] = probability[k];
    }
    probability.resize(kept);
    value.resize(kept * parameter.size());
  }
};

struct DISTRIBUTED {
  int parameter, distribution;
  double argument[3];
};

struct CORRELATION {
  int first, second; // parameters
  double value;
};

// Rows that need not hold in every scenario. The set holds where all its rows do.
struct CHANCESET {
  char sense; // how the probability that it holds relates to the target: L E G
  std::vector<int> row;
  double probability; // the target
  double weight;      // of that probability in the objective
};

// The scenarios as a tree. A node of a level is one outcome of the parameters that become known there. Level
// 0 is the root, the nodes of the last level are the scenarios.
struct SCENARIOTREE {
  struct LEVEL {
    std::vector<int> parameter;
    std::vector<int> parent;         // of each node
    std::vector<double> probability; // of each node
    std::vector<double> outcome;     // node after node, a number for each parameter
    int nodes() const { return int(parent.size()); }
  };
  std::vector<LEVEL> level;

  int scenarios() const { return level.empty() ? 0 : level.back().nodes(); }
  // The node of each level that leads to a node of a level, that one included.
  std::vector<int> path(int level, int node) const;
  std::vector<int> path(int scenario) const { return path(int(level.size()) - 1, scenario); }
  // Puts the outcomes along a path in the places of their parameters.
  void readOutcomes(const std::vector<int>& path, double* outcome) const;
};

// Where the copies of the columns, or of the rows, stand in the deterministic equivalent: one for each node
// of their level, node after node.
struct COPIES {
  std::vector<int> level, place; // of each column: its level, and its place among those of that level
  std::vector<int> first, width; // of each level: the first copy, and how many each node has

  int at(int column, const std::vector<int>& path) const {
    int l = level[column];
    return first[l] + path[l] * width[l] + place[column];
  }
  int count(const SCENARIOTREE& tree) const { return first.back() + width.back() * tree.scenarios(); }
};

struct RESULT;

// What a solve found out about the scenarios.
struct SCENARIOSOLUTIONS {
  std::shared_ptr<const RESULT> solution; // of the deterministic equivalent
  std::vector<double> objective;          // of each scenario
  std::vector<double> violation;          // of each chance set in each scenario, set by set

  static constexpr double NONE = 1e30;
  double waitAndSee = NONE,
         meanPolicy = NONE; // expected objectives: outcomes known before; decisions for the means

  static constexpr int UNKNOWN = -2;
  int infeasible = UNKNOWN; // a scenario that is so by itself, -1: none is
};

struct STOCHASTIC {
  int stages = 0;                         // 0: an ordinary model
  std::vector<int> columnStage, rowStage; // -1: to be found
  std::vector<int> parameterStage;
  std::vector<double> parameterValue; // as loaded; without effect
  std::vector<bool> isDistributed;    // whether a parameter has its outcomes
  std::vector<OUTCOMETABLE> tables;
  std::vector<DISTRIBUTED> distributed;
  int correlationKind = 0; // CORRELATION_...
  std::vector<CORRELATION> correlations;
  std::vector<CHANCESET> chanceSets;
  std::vector<int> sampleSize; // of each stage

  SCENARIOTREE tree;
  bool hasTree() const { return !tree.level.empty(); }

  // Of the deterministic equivalent that was built last
  COPIES columns, rows;
  std::vector<int> size; // the counts that are asked for

  SCENARIOSOLUTIONS found; // by the last solve

  int parameters() const { return int(parameterStage.size()); }
};

} // namespace persa
