#include "platform/chartkit/scattered.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace chartkit {

namespace {

using Real = long double; // points in rows and columns are the rule: their circles coincide

struct Point {
  Real x, y;
};

Real turn(Point a, Point b, Point c) { // above 0: counterclockwise
  return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

bool insideCircle(Point a, Point b, Point c, Point p) {
  const Real ax = a.x - p.x, ay = a.y - p.y, bx = b.x - p.x, by = b.y - p.y, cx = c.x - p.x, cy = c.y - p.y;
  const Real aa = ax * ax + ay * ay, bb = bx * bx + by * by, cc = cx * cx + cy * cy;
  return ax * (by * cc - bb * cy) - ay * (bx * cc - bb * cx) + aa * (bx * cy - by * cx) > 0;
}

// Points are added from left to right, so each lies outside of what is there: it is joined to the edges of
// the hull that it sees. Then edges are flipped until no point lies in the circle of a triangle.
class Triangulation {
public:
  explicit Triangulation(std::vector<Point> points)
      : points_(std::move(points)), next_(points_.size()), previous_(points_.size()), edge_(points_.size()) {}

  std::vector<int> run() {
    std::vector<int> order(points_.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](int i, int j) {
      return points_[i].x != points_[j].x ? points_[i].x < points_[j].x : points_[i].y < points_[j].y;
    });
    std::size_t begun = begin(order);
    for (; begun < order.size(); ++begun) insert(order[begun]);
    return std::move(corners_);
  }

private:
  // The first points up to one that is not on a line with the others. Answers how many are in.
  std::size_t begin(const std::vector<int>& order) {
    std::size_t end = 2;
    while (end < order.size() && turn(points_[order[0]], points_[order[1]], points_[order[end]]) == 0) ++end;
    if (end >= order.size()) return order.size();
    const int apex = order[end];
    const bool above = turn(points_[order[0]], points_[order[1]], points_[apex]) > 0;
    int before = -1;
    for (std::size_t i = 0; i + 1 < end; ++i) {
      const int a = above ? order[i] : order[i + 1], b = above ? order[i + 1] : order[i];
      const int first = addTriangle(a, b, apex); // a to b, b to the apex, the apex to a
      link(a, b, first);
      if (before >= 0) above ? join(first + 2, before + 1) : join(first + 1, before + 2);
      if (i == 0) above ? link(apex, a, first + 2) : link(b, apex, first + 1);
      if (i + 2 == end) above ? link(b, apex, first + 1) : link(apex, a, first + 2);
      before = first;
    }
    last_ = apex;
    return end + 1;
  }

  void insert(int p) {
    auto seen = [&](int from) { return turn(points_[from], points_[next_[from]], points_[p]) < 0; };
    int first = last_, end = last_; // the hull from `first` to `end` is seen
    while (seen(end) && next_[end] != last_) end = next_[end];
    while (seen(previous_[first]) && previous_[first] != end) first = previous_[first];
    if (first == end) return; // so near to a line that nothing can be told
    int before = -1, begin = 0;
    fresh_.clear();
    for (int a = first; a != end; a = next_[a]) {
      const int triangle = addTriangle(a, p, next_[a]);
      join(triangle + 2, edge_[a]);
      if (before >= 0)
        join(triangle, before + 1);
      else
        begin = triangle;
      before = triangle;
      fresh_.push_back(triangle + 2);
    }
    link(first, p, begin);
    link(p, end, before + 1);
    last_ = p;
    while (!fresh_.empty()) {
      const int edge = fresh_.back();
      fresh_.pop_back();
      flip(edge);
    }
  }

  // The edge's triangle has the new point opposite to it. Where the point beyond lies in its circle, the two
  // points are joined instead, and the two edges behind are looked at next.
  void flip(int edge) {
    const int twin = twins_[edge];
    if (twin < 0) return;
    const int one = edge - edge % 3, other = twin - twin % 3;
    const int toapex = one + (edge + 1) % 3, fromapex = one + (edge + 2) % 3;
    const int tofar = other + (twin + 1) % 3, fromfar = other + (twin + 2) % 3;
    const int a = corners_[edge], b = corners_[toapex], apex = corners_[fromapex], far = corners_[fromfar];
    if (!insideCircle(points_[a], points_[b], points_[apex], points_[far])) return;
    if (turn(points_[a], points_[far], points_[apex]) <= 0 ||
        turn(points_[far], points_[b], points_[apex]) <= 0)
      return; // rounding
    const int outer[] = {twins_[tofar], twins_[fromapex], twins_[fromfar], twins_[toapex]};
    const int sides[] = {one, one + 2, other, other + 1}, starts[] = {a, apex, far, b};
    const int corners[] = {a, far, apex, far, b, apex};
    std::copy_n(corners, 3, corners_.begin() + one);
    std::copy_n(corners + 3, 3, corners_.begin() + other);
    for (int i = 0; i < 4; ++i) {
      join(sides[i], outer[i]);
      if (outer[i] < 0) edge_[starts[i]] = sides[i];
    }
    join(one + 1, other + 2);
    fresh_.push_back(one);
    fresh_.push_back(other);
  }

  int addTriangle(int a, int b, int c) {
    const int first = int(corners_.size());
    corners_.insert(corners_.end(), {a, b, c});
    twins_.insert(twins_.end(), 3, -1);
    return first;
  }
  void join(int edge, int twin) {
    twins_[edge] = twin;
    if (twin >= 0) twins_[twin] = edge;
  }
  void link(int from, int to, int edge) { // on the hull
    next_[from] = to;
    previous_[to] = from;
    edge_[from] = edge;
  }

  std::vector<Point> points_;
  std::vector<int> corners_, twins_; // of each triangle's three edges: where it begins, the same from behind
  std::vector<int> next_, previous_, edge_; // the hull, counterclockwise, by its points
  std::vector<int> fresh_;                  // edges to look at
  int last_ = 0;
};

// Points at one place count as their mean.
void joinDoubles(std::vector<double>& x, std::vector<double>& y, std::vector<double>& z) {
  std::vector<std::size_t> order;
  for (std::size_t i = 0; i < x.size(); ++i)
    if (std::isfinite(x[i]) && std::isfinite(y[i]) && std::isfinite(z[i])) order.push_back(i);
  std::sort(order.begin(), order.end(),
            [&](std::size_t a, std::size_t b) { return x[a] != x[b] ? x[a] < x[b] : y[a] < y[b]; });
  std::vector<double> newx, newy, newz;
  for (std::size_t i = 0, end; i < order.size(); i = end) {
    double sum = 0;
    for (end = i; end < order.size() && x[order[end]] == x[order[i]] && y[order[end]] == y[order[i]]; ++end)
      sum += z[order[end]];
    newx.push_back(x[order[i]]);
    newy.push_back(y[order[i]]);
    newz.push_back(sum / double(end - i));
  }
  x = std::move(newx);
  y = std::move(newy);
  z = std::move(newz);
}

struct Slopes {
  std::vector<double> x, y;
};

// At each point the mean slope of the triangles around it, greater ones counting more.
Slopes slopesOf(const std::vector<int>& corners, const std::vector<double>& x, const std::vector<double>& y,
                const std::vector<double>& z) {
  Slopes slopes{std::vector<double>(x.size()), std::vector<double>(x.size())};
  std::vector<double> weight(x.size());
  for (std::size_t t = 0; t < corners.size(); t += 3) {
    const int a = corners[t], b = corners[t + 1], c = corners[t + 2];
    const double bx = x[b] - x[a], by = y[b] - y[a], bz = z[b] - z[a], cx = x[c] - x[a], cy = y[c] - y[a],
                 cz = z[c] - z[a];
    const double area = bx * cy - by * cx; // twice
    if (!(area > 1e-14)) continue;
    for (int i : {a, b, c}) {
      slopes.x[i] += bz * cy - cz * by;
      slopes.y[i] += bx * cz - cx * bz;
      weight[i] += area;
    }
  }
  for (std::size_t i = 0; i < x.size(); ++i)
    if (weight[i] > 0) {
      slopes.x[i] /= weight[i];
      slopes.y[i] /= weight[i];
    }
  return slopes;
}

// The convex hull.
std::vector<Place> borderOf(const std::vector<double>& x, const std::vector<double>& y) { // in order of x
  std::vector<Place> border;
  auto add = [&](std::size_t i, std::size_t begin) {
    const Place place{x[i], y[i]};
    while (border.size() > begin + 1) {
      const Place &a = border[border.size() - 2], &b = border.back();
      if ((b.column - a.column) * (place.row - a.row) - (b.row - a.row) * (place.column - a.column) > 0)
        break;
      border.pop_back();
    }
    border.push_back(place);
  };
  for (std::size_t i = 0; i < x.size(); ++i) add(i, 0);
  const std::size_t upper = border.size() - 1;
  for (std::size_t i = x.size() - 1; i-- > 0;) add(i, upper);
  border.pop_back();
  return border;
}

// How wide it is across its length.
double widthOf(const std::vector<Place>& border) {
  double area = 0, length = 0; // twice the area
  for (std::size_t i = 0; i < border.size(); ++i) {
    const Place &a = border[i], &b = border[(i + 1) % border.size()];
    area += a.column * b.row - b.column * a.row;
    length += std::hypot(b.column - a.column, b.row - a.row);
  }
  return length > 0 ? area / length : 0;
}

} // namespace

std::vector<int> triangulate(const std::vector<double>& x, const std::vector<double>& y) {
  if (x.size() < 3) return {};
  const auto [left, right] = std::minmax_element(x.begin(), x.end());
  const auto [bottom, top] = std::minmax_element(y.begin(), y.end());
  const double width = *right - *left, height = *top - *bottom;
  if (!(width > 0) || !(height > 0)) return {};
  std::vector<Point> points(x.size());
  for (std::size_t i = 0; i < x.size(); ++i)
    points[i] = {(Real(x[i]) - *left) / width, (Real(y[i]) - *bottom) / height};
  return Triangulation(std::move(points)).run();
}

Samples sampleSurface(std::vector<double> x, std::vector<double> y, std::vector<double> z, double left,
                      double right, double bottom, double top, int columns, int rows) {
  if (columns < 2 || rows < 2 || !(right > left) || !(top > bottom)) return {};
  joinDoubles(x, y, z);
  if (x.size() < 3) return {};
  // In units of the grid, so that slopes in both directions weigh the same.
  for (double& value : x) value = (value - left) / (right - left) * (columns - 1);
  for (double& value : y) value = (value - bottom) / (top - bottom) * (rows - 1);
  const std::vector<int> corners = triangulate(x, y);
  const std::vector<Place> border = borderOf(x, y);
  constexpr double THINNEST = 1; // else there is nothing to be seen between points that are nearly on a line
  if (corners.empty() || widthOf(border) < THINNEST) return {};
  const Slopes slope = slopesOf(corners, x, y, z);
  const auto [least, greatest] = std::minmax_element(z.begin(), z.end());

  Samples samples{columns, rows, std::vector<double>(std::size_t(columns) * rows, NAN), border};
  for (std::size_t t = 0; t < corners.size(); t += 3) {
    const int a = corners[t], b = corners[t + 1], c = corners[t + 2];
    const double area = (x[b] - x[a]) * (y[c] - y[a]) - (y[b] - y[a]) * (x[c] - x[a]);
    if (!(area > 1e-12)) continue;
    // A cubic patch: a third of the way along each edge it follows the slope of the corner.
    auto control = [&](int from, int to) {
      return z[from] + (slope.x[from] * (x[to] - x[from]) + slope.y[from] * (y[to] - y[from])) / 3;
    };
    const double ab = control(a, b), ba = control(b, a), bc = control(b, c), cb = control(c, b),
                 ca = control(c, a), ac = control(a, c);
    const double edges = (ab + ba + bc + cb + ca + ac) / 6,
                 middle = edges + (edges - (z[a] + z[b] + z[c]) / 3) / 2;

    const int firstcolumn = std::max(0, int(std::ceil(std::min({x[a], x[b], x[c]}) - 1e-9)));
    const int lastcolumn = std::min(columns - 1, int(std::floor(std::max({x[a], x[b], x[c]}) + 1e-9)));
    const int firstrow = std::max(0, int(std::ceil(std::min({y[a], y[b], y[c]}) - 1e-9)));
    const int lastrow = std::min(rows - 1, int(std::floor(std::max({y[a], y[b], y[c]}) + 1e-9)));
    for (int row = firstrow; row <= lastrow; ++row)
      for (int column = firstcolumn; column <= lastcolumn; ++column) {
        const double v = ((column - x[a]) * (y[c] - y[a]) - (row - y[a]) * (x[c] - x[a])) / area;
        const double w = ((x[b] - x[a]) * (row - y[a]) - (y[b] - y[a]) * (column - x[a])) / area;
        const double u = 1 - v - w;
        constexpr double BORDER = -1e-9;
        if (u < BORDER || v < BORDER || w < BORDER) continue;
        const double value =
            u * u * u * z[a] + v * v * v * z[b] + w * w * w * z[c] +
            3 * (u * u * (v * ab + w * ac) + v * v * (u * ba + w * bc) + w * w * (u * ca + v * cb)) +
            6 * u * v * w * middle;
        samples.values[std::size_t(row) * columns + column] = std::clamp(value, *least, *greatest);
      }
  }
  return samples;
}

Samples extended(Samples samples) {
  const std::vector<double> inside = samples.values;
  double least = INFINITY, greatest = -INFINITY;
  for (const double value : inside) {
    least = std::fmin(least, value);
    greatest = std::fmax(greatest, value);
  }
  auto at = [&](int column, int row) {
    const bool exists = column >= 0 && column < samples.columns && row >= 0 && row < samples.rows;
    return exists ? inside[std::size_t(row) * samples.columns + column] : NAN;
  };
  for (int row = 0; row < samples.rows; ++row)
    for (int column = 0; column < samples.columns; ++column) {
      if (!std::isnan(at(column, row))) continue;
      double sum = 0, slope = 0; // of the neighbours; from those behind them, if these are known, too
      int count = 0, slopes = 0;
      for (int down : {-1, 0, 1})
        for (int across : {-1, 0, 1}) {
          const double near = at(column + across, row + down),
                       rise = near - at(column + 2 * across, row + 2 * down);
          if (std::isnan(near)) continue;
          sum += near;
          ++count;
          if (std::isnan(rise)) continue;
          slope += rise;
          ++slopes;
        }
      if (count > 0)
        samples.values[std::size_t(row) * samples.columns + column] =
            std::clamp(sum / count + (slopes > 0 ? slope / slopes : 0), least, greatest);
    }
  return samples;
}

} // namespace chartkit
