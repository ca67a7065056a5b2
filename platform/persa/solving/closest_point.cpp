// The dual method of Goldfarb and Idnani: from the point where no condition is kept, each step takes in the
// one that is missed by most, and lets go those that it makes needless.
#include "platform/persa/solving/closest_point.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace persa {

namespace {

constexpr double NOTHING = 1e-12; // of a direction of length 1

double product(const std::vector<double>& a, const std::vector<double>& b) {
  return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
}

void add(std::vector<double>& sum, double factor, const std::vector<double>& more) {
  for (size_t i = 0; i < sum.size(); ++i) sum[i] += factor * more[i];
}

} // namespace

double CLOSESTPOINT::missing(int condition) const {
  const double reached = product(conditions[condition].direction, point);
  const double miss = conditions[condition].least - reached;
  return std::abs(miss) <= NOTHING * (std::abs(reached) + std::sqrt(product(point, point))) ? 0 : miss;
}

bool CLOSESTPOINT::find() {
  const int count = int(conditions.size());
  for (int i = 0; i < count; ++i)
    if (conditions[i].isEquation && !take(i)) return false;
  const int most = 10 * (count + int(point.size()));
  for (int step = 0; step < most; ++step) {
    int worst = -1;
    double most = 0;
    for (int i = 0; i < count; ++i)
      if (const double miss = missing(i); !conditions[i].isEquation && miss > most) most = miss, worst = i;
    if (worst < 0) return true;
    if (!take(worst)) return false;
  }
  return false;
}

CLOSESTPOINT::PARTS CLOSESTPOINT::partsOf(int condition) const {
  PARTS parts{std::vector<double>(axes.size()), conditions[condition].direction, 0};
  for (int twice = 0; twice < 2; ++twice) // rounding leaves something the first time
    for (size_t k = 0; k < axes.size(); ++k) {
      const double part = product(axes[k], parts.rest);
      parts.along[k] += part;
      add(parts.rest, -part, axes[k]);
    }
  parts.length = std::sqrt(product(parts.rest, parts.rest));
  return parts;
}

// What each held direction has to do with it.
std::vector<double> CLOSESTPOINT::sharesOf(const std::vector<double>& along) const {
  std::vector<double> shares = along;
  for (size_t k = shares.size(); k-- > 0;) {
    shares[k] /= corners[k][k];
    for (size_t i = 0; i < k; ++i) shares[i] -= corners[k][i] * shares[k];
  }
  return shares;
}

void CLOSESTPOINT::hold(int condition, const PARTS& parts) {
  held.push_back(condition);
  corners.push_back(parts.along);
  corners.back().push_back(parts.length);
  axes.push_back(parts.rest);
  for (double& value : axes.back()) value /= parts.length;
}

// The axes behind it turn, so that each direction needs no later one again.
void CLOSESTPOINT::release(size_t place) {
  force[held[place]] = 0;
  held.erase(held.begin() + place);
  corners.erase(corners.begin() + place);
  for (size_t k = place; k < held.size(); ++k) {
    const double length = std::hypot(corners[k][k], corners[k][k + 1]);
    const double own = corners[k][k] / length, next = corners[k][k + 1] / length;
    auto turn = [&](double& a, double& b) {
      const double turned = own * a + next * b;
      b = own * b - next * a;
      a = turned;
    };
    for (size_t i = k; i < held.size(); ++i) turn(corners[i][k], corners[i][k + 1]);
    for (size_t i = 0; i < point.size(); ++i) turn(axes[k][i], axes[k + 1][i]);
    corners[k].pop_back();
  }
  axes.pop_back();
}

// Moves the point to where the condition holds, and those that are held still do or push no longer.
bool CLOSESTPOINT::take(int condition) {
  constexpr double PARALLEL = 1e-9;
  const double side = missing(condition) < 0 ? -1 : 1; // of an equation
  while (true) {
    const double miss = side * missing(condition);
    if (miss <= 0 && force[condition] == 0) return true;
    const PARTS parts = partsOf(condition);
    const std::vector<double> shares = sharesOf(parts.along);
    double step = parts.length > PARALLEL ? miss / (parts.length * parts.length) : HUGE_VAL;
    int first = -1;
    for (size_t k = 0; k < held.size(); ++k) {
      const double share = side * shares[k];
      if (conditions[held[k]].isEquation || share <= NOTHING || force[held[k]] / share >= step) continue;
      step = force[held[k]] / share;
      first = int(k);
    }
    if (step == HUGE_VAL) return false;
    if (parts.length > PARALLEL) add(point, side * step, parts.rest);
    for (size_t k = 0; k < held.size(); ++k) force[held[k]] -= side * step * shares[k];
    force[condition] += side * step;
    if (first < 0) {
      hold(condition, parts);
      return true;
    }
    release(first);
  }
}

std::vector<double> CLOSESTPOINT::wayFor(const std::vector<double>& changes) const {
  std::vector<double> way(point.size());
  std::vector<double> length(held.size());
  for (size_t k = 0; k < held.size(); ++k) {
    length[k] = changes[k];
    for (size_t i = 0; i < k; ++i) length[k] -= corners[k][i] * length[i];
    length[k] /= corners[k][k];
    add(way, length[k], axes[k]);
  }
  return way;
}

} // namespace persa
