// Branch and bound over boxes: the proof that no point is better than the best one found.
#pragma once

#include "platform/persa/global/splitting.h"
#include "platform/persa/local/local_search.h"

#include <functional>
#include <set>

namespace persa {

class GLOBALSEARCH {
public:
  // The local search finds points; it must outlive this one.
  GLOBALSEARCH(MODEL& model, LOCALSEARCH& local, SIMPLEPROBLEM problem);

  // Takes a point of the problem's own columns if it solves the problem and is better than the best one.
  void offer(SEARCHRESULT found);
  // A local search from the point, with its whole numbers.
  std::vector<double> searchFrom(const std::vector<double>& x, const BOUNDS* box = nullptr);
  std::function<bool(const SEARCHRESULT&)> isTrue; // has the last word about points, if there is one
  // Goes on for so many boxes. True: nothing is left to search.
  bool run(int boxes);

  SEARCHRESULT best;          // no point: none yet
  double bestValue = ENDLESS; // of a minimum, like the bounds
  double bound() const;
  // No point is better than the best one, but for the gap that the caller allows.
  bool isProven() const;
  // Where all but the whole numbers is convex: the linear problem around this one, again and again with lines
  // and planes that touch where its points lead. True: that is the proof.
  bool solveLinearly();
  // Another search has proven that no point is better than that, and ended this one.
  void endAt(double bound);
  // Whether bounds hold for the whole problem: not once the best point lies where no box is.
  bool isWithinLimits() const;
  // Whether ranges and relaxations say that there is nothing better beyond the limits of the search, where
  // columns have none of their own. The relaxation is another one afterwards.
  bool isNothingBeyond();
  // Where better points can be at all, once a step has been taken.
  const BOUNDS& firstBox() const { return root; }
  int steps = 0;
  int open() const { return int(boxes.size()); }
  double simplexIterations() const { return relaxation.iterations; }
  double mostEffort = ENDLESS; // of the model: the search ends there, too
  bool isTired() const { return model.effort >= mostEffort; }
  double work() const {                          // in simplex iterations that take as long
    constexpr double BOXWORK = 10, SEARCH = 300; // to begin a box or a local search, be it over at once
    return relaxation.iterations + linearWork + localWork + BOXWORK * steps + SEARCH * localSearches;
  }

private:
  struct BOX {
    double bound = -ENDLESS;
    int depth = 0;
    BOUNDS bounds;
    std::vector<double> x; // where the last relaxation was best
    std::shared_ptr<const WARMSTART> start;
    SPLIT split;          // that it comes from
    bool isAbove = false; // it is the upper part
  };

  double cutoff() const;
  double allowedGap() const;
  double noiseAt(const std::vector<double>& x) const;
  double blurAt(const std::vector<double>& all) const;
  void start();
  void limit();
  bool canReturn(int column, int side) const;
  bool mustEnd();
  bool isLater(const BOX& a, const BOX& b) const;
  double sizeOf(const BOX& box) const;
  void push(BOX box);
  BOX pop();
  // No search goes on there: its bound counts for the final one.
  void close(double bound) { leastClosed = std::min(leastClosed, bound); }

  void process(BOX box);
  double gapOf(const BOX& box) const;
  bool relax(BOX& box, const std::vector<double>& known = {});
  bool narrowByCosts(BOX& box);
  bool shrink(BOX& box);
  bool shrinkColumn(BOX& box, int column);
  void findPoints(const BOX& box, bool mayTakeLong);
  bool solveConvex(BOX& box);
  void split(BOX box);
  bool isDue(const BOX& box) const;
  void dive(BOX box);

  MODEL& model;
  LOCALSEARCH& local;
  SIMPLEPROBLEM simple;
  RELAXATION relaxation;
  BOUNDS root;
  BOUNDS unlimited;
  std::vector<int> limited; // columns that only a limit of the search holds back
  SPLITTER splitter;
  std::vector<BOX> boxes; // a heap
  std::multiset<double> openBounds;
  double openSize = 0; // of the boxes
  bool isDeepestFirst;
  double hurdle = ENDLESS;     // only points better than this count
  double bestCost = ENDLESS;   // of the best point, for certain
  double bestTerms = 0;        // the size of the objective's terms there
  double bestNoise = 0;        // by which two values near the best one may differ without meaning
  bool isBestBlurred = false;  // nobody knows the best value as closely as would be claimed
  std::vector<double> bestAll; // the best point with its terms
  double leastClosed = ENDLESS;
  double diveWork = 0;
  double localWork = 0; // in simplex iterations that take as long
  int localSearches = 0;
  double linearWork = 0;   // of solveLinearly
  std::vector<CUT> planes; // that it has found
  bool isConvex = false;   // but for the whole numbers
  bool hasStarted = false;
};

struct CONDITIONS;

// Solves a problem with proof, or comes as far as so much effort leads.
// `conditions`: what stands for the problem's own, if it has any; the result has their columns, too. False:
// it has functions about which nothing can be proven.
bool prove(MODEL& model, const PROBLEM& problem, const CONDITIONS* conditions, double effort, RESULT& result);

} // namespace persa
