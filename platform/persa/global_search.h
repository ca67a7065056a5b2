// Branch and bound over boxes: the proof that no point is better than the best one found.
#pragma once

#include "platform/persa/cutting.h"
#include "platform/persa/local_search.h"

#include <queue>

namespace persa {

class GLOBALSEARCH {
public:
  GLOBALSEARCH(MODEL& model, LOCALSEARCH& local, SIMPLEPROBLEM problem);

  // Takes a point of the problem's own columns if it solves the problem and is better than the best one.
  void offer(const SEARCHRESULT& found);
  // Goes on for so many boxes. True: nothing is left to search.
  bool run(int boxes);

  SEARCHRESULT best;          // no point: none yet
  double bestValue = ENDLESS; // of a minimum, like the bounds
  double bound() const;
  // No point is better than the best one, but for the gap that the caller allows.
  bool isProven() const { return hasStarted && heap.empty() && leftOver >= cutoff(); }
  int steps = 0;
  int open() const { return int(heap.size()); }
  double simplexIterations() const { return relaxation.iterations; }

private:
  struct BOX {
    double bound;
    int depth;
    BOUNDS bounds;
    std::vector<double> x; // where the parent's relaxation was best
  };

  static bool isLater(const BOX& a, const BOX& b) { return a.bound > b.bound; }

  double cutoff() const;
  void start();
  void process(BOX box);
  bool relax(BOX& box);
  bool narrowByCosts(BOX& box);
  void findPoints(const BOX& box, bool mayTakeLong);
  void searchFrom(const std::vector<double>& x);
  void split(BOX box);
  int chooseColumn(const BOX& box) const;
  double splitPoint(const BOX& box, int column) const;
  void push(BOX box);
  // No search goes on there: its bound counts for the final one.
  void close(double bound) { leftOver = std::min(leftOver, bound); }
  bool mustEnd();

  MODEL& model;
  LOCALSEARCH& local;
  SIMPLEPROBLEM simple;
  RELAXATION relaxation;
  BOUNDS root;
  std::vector<BOX> heap;
  std::vector<double> bestAll; // the best point with its terms
  double leftOver = ENDLESS;   // the least bound of the closed boxes
  double localWork = 0;
  bool hasStarted = false;
};

// Solves a problem with proof, or as well as many local searches can.
int prove(MODEL& model, const PROBLEM& problem, RESULT& result);

} // namespace persa
