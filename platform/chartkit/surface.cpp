// A surface over two axes, seen from the lower left corner and from above.
#include <numbers>

#include "platform/chartkit/canvas.h"
#include "platform/chartkit/scattered.h"

namespace chartkit {

namespace {

// The box the surface stands in, and its projection to the screen. `middle` is where the box's
// centre appears, since at(0.5, 0.5, 0.5) adds nothing to it. The sides are in pixels before
// turning and tilting, so `fill` can resize the box without touching the scales.
struct Space {
  QPointF middle;
  double width, depth, height;
  Scale x, y, z;

  // Shares from 0 to 1 along each side of the box.
  QPointF at(double u, double v, double w) const {
    constexpr double TURN = 30 * std::numbers::pi / 180, TILT = 30 * std::numbers::pi / 180,
                     PERSPECTIVE = 0.12;
    const double x = (u - 0.5) * width, y = (v - 0.5) * depth, z = (w - 0.5) * height;
    // Both grow with u and v, `away` being the distance from the viewer, so the corner (0, 0) is
    // nearest and (1, 1) farthest. `paintCells` relies on this for its order.
    const double right = x * std::cos(TURN) - y * std::sin(TURN),
                 away = x * std::sin(TURN) + y * std::cos(TURN);
    // Farther points shrink towards `middle`. With width and depth of 100, the corner u = v = 1
    // has `away` 68.3, which gives 1 / 1.082 = 0.924. As `away` is set against width + depth,
    // scaling the sides scales the picture evenly. The height has no part in it, so upright edges
    // stay upright on the screen.
    const double size = 1 / (1 + PERSPECTIVE * away / std::max(width + depth, 1.0) * 2);
    // Minus, because the painter's y grows downwards.
    return middle + size * QPointF(right, -(z * std::cos(TILT) + away * std::sin(TILT)));
  }
  // These turn a value on an axis into the share that `at` takes.
  double u(double value) const { return x.place(value, 0, 1); }
  double v(double value) const { return y.place(value, 0, 1); }
  double w(double value) const { return z.place(value, 0, 1); }
};

void paintBox(Canvas& canvas, const Space& space) {
  QPainter& painter = canvas.painter;
  // The floor and the two walls at the back, v = 1 and u = 1. The surface lies in front of them,
  // so the box has to be painted first.
  const QPolygonF walls[] = {{{space.at(0, 0, 0), space.at(1, 0, 0), space.at(1, 1, 0), space.at(0, 1, 0)}},
                             {{space.at(0, 1, 0), space.at(1, 1, 0), space.at(1, 1, 1), space.at(0, 1, 1)}},
                             {{space.at(1, 0, 0), space.at(1, 1, 0), space.at(1, 1, 1), space.at(1, 0, 1)}}};
  painter.setPen(QPen(canvas.theme == DARK ? canvas.look.grid : QColor(0xD5D8DC), 1));
  painter.setBrush(canvas.look.paneltop);
  for (const QPolygonF& wall : walls) painter.drawPolygon(wall);
  // Each tick gives one line over the floor that goes on up the wall it meets.
  for (double tick : space.x.ticks()) {
    const double u = space.u(tick);
    painter.drawLine(space.at(u, 0, 0), space.at(u, 1, 0));
    painter.drawLine(space.at(u, 1, 0), space.at(u, 1, 1));
  }
  for (double tick : space.y.ticks()) {
    const double v = space.v(tick);
    painter.drawLine(space.at(0, v, 0), space.at(1, v, 0));
    painter.drawLine(space.at(1, v, 0), space.at(1, v, 1));
  }
  for (double tick : space.z.ticks()) {
    const double w = space.w(tick);
    painter.drawLine(space.at(0, 1, w), space.at(1, 1, w));
    painter.drawLine(space.at(1, 1, w), space.at(1, 0, w));
  }
}

struct Corner { // of a piece of the surface: where on the grid, and how high
  double column, row, height;
};

// What of a piece lies where `side`, which is linear, isn't negative.
template <class SIDE>
std::vector<Corner> cut(const std::vector<Corner>& piece, SIDE&& side) {
  std::vector<Corner> rest;
  for (std::size_t i = 0; i < piece.size(); ++i) {
    const Corner &a = piece[i], &b = piece[(i + 1) % piece.size()];
    const double sidea = side(a), sideb = side(b);
    // A corner exactly on the line counts as inside. If its neighbour is outside, it is added a
    // second time below with a share of 0, so a result may hold the same corner twice.
    if (sidea >= 0) rest.push_back(a);
    if ((sidea < 0) == (sideb < 0)) continue;
    // Where the edge crosses the line: values of 3 and -1 give 3 / 4, three quarters of the way to
    // b. One value is negative here and the other isn't, so the divisor can't be 0.
    const double share = sidea / (sidea - sideb);
    rest.push_back({a.column + share * (b.column - a.column), a.row + share * (b.row - a.row),
                    a.height + share * (b.height - a.height)});
  }
  return rest;
}

// The border is convex and runs counterclockwise, so cutting along each of its edges in turn and
// keeping the left side leaves just what lies within. It ends early once fewer than three corners
// are left.
std::vector<Corner> insideBorder(std::vector<Corner> piece, const std::vector<Place>& border) {
  for (std::size_t i = 0; i < border.size() && piece.size() > 2; ++i) {
    const Place &a = border[i], &b = border[(i + 1) % border.size()];
    auto side = [&](const Corner& c) {
      // Positive to the left of the edge from a to b. The small addition keeps corners that lie on
      // the border from being cut off by rounding.
      return (b.column - a.column) * (c.row - a.row) - (b.row - a.row) * (c.column - a.column) + 1e-9;
    };
    if (std::any_of(piece.begin(), piece.end(), [&](const Corner& c) { return side(c) < 0; }))
      piece = cut(piece, side);
  }
  return piece;
}

// Numbers along an edge of the box, and its title beyond them.
void paintEdge(Canvas& canvas, const Axis& axis, const Scale& scale, QPointF from, QPointF to, QPointF out,
               int flags) {
  const double length = std::hypot(to.x() - from.x(), to.y() - from.y());
  // At right angles to the edge and of length 1, then turned to the side that `out` points to. The
  // lower bound on the length prevents a division by 0 when both ends coincide.
  QPointF aside = QPointF(from.y() - to.y(), to.x() - from.x()) / std::max(length, 1.0);
  if (QPointF::dotProduct(aside, out) < 0) aside = -aside;
  double away = 0; // how far the numbers reach
  for (double tick : scale.ticks()) {
    const QPointF at = from + (to - from) * scale.place(tick, 0, 1);
    const QString text = shown(tickText(axis, scale, tick));
    const QRectF place = textPlace(labelFont(), out * 7, flags, text);
    // The tick itself is on the edge, so a corner's share in the direction of `aside` is its
    // distance from the edge. The greatest of them tells where the title can begin.
    for (const QPointF& corner : {place.topLeft(), place.topRight(), place.bottomLeft(), place.bottomRight()})
      away = std::max(away, QPointF::dotProduct(corner, aside));
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(at, at + out * 4);
    writeText(canvas, labelFont(), canvas.look.label, at + out * 7, flags, text);
  }
  canvas.painter.setPen(QPen(canvas.look.axis, 1.2));
  canvas.painter.drawLine(from, to);
  if (axis.title.empty()) return;
  double angle = std::atan2(to.y() - from.y(), to.x() - from.x()) * 180 / std::numbers::pi;
  // Keeps the title from standing on its head: the y axis runs to the left and upwards, and an
  // angle of -140 becomes 40.
  if (angle > 90) angle -= 180;
  if (angle < -90) angle += 180;
  const QString title = fitted(boldFont(), shown(axis.title), std::max(length, 80.0));
  const QPointF middle = (from + to) / 2 + aside * (away + 8),
                half = (to - from) / std::max(length, 1.0) * (widthOf(boldFont(), title) / 2);
  // The title is left out if either end of its middle line would come closer than 6 pixels to the
  // window's edge.
  const QRectF window = QRectF(0, 0, canvas.chart.width, canvas.chart.height).adjusted(6, 6, -6, -6);
  if (window.contains(middle - half) && window.contains(middle + half))
    writeText(canvas, boldFont(), canvas.look.text, middle, Qt::AlignHCenter | Qt::AlignVCenter, title,
              angle);
}

// Cells along each side of the grid. They need CELLS + 1 samples each way, and a column or row
// divided by CELLS is the share along the box.
constexpr int CELLS = 80;

// Points that have no surface between them.
void paintHeights(Canvas& canvas, const Space& space, const Layer& layer) {
  canvas.painter.setPen(Qt::NoPen);
  for (std::size_t i = 0; i < std::min({layer.x.size(), layer.y.size(), layer.z.size()}); ++i) {
    // One test for three values: a NaN or an infinity in any of them leaves the sum not finite.
    if (!std::isfinite(layer.x[i] + layer.y[i] + layer.z[i])) continue;
    canvas.painter.setBrush(heightColour(space.w(layer.z[i])));
    canvas.painter.drawEllipse(space.at(space.u(layer.x[i]), space.v(layer.y[i]), space.w(layer.z[i])), 4, 4);
  }
}

// From back to front, so that what is nearer covers what lies behind.
void paintCells(Canvas& canvas, const Space& space, const Samples& samples) {
  constexpr int MESH = 10;
  QPainter& painter = canvas.painter;
  auto onScreen = [&](const Corner& c) {
    return space.at(c.column / CELLS, c.row / CELLS, space.w(c.height));
  };
  auto paintPiece = [&](const std::vector<Corner>& piece, const QColor& colour) {
    if (piece.size() < 3) return;
    QPolygonF shape;
    for (const Corner& corner : piece) shape << onScreen(corner);
    painter.setPen(QPen(colour, 0.7)); // closes the seams
    painter.setBrush(colour);
    painter.drawConvexPolygon(shape);
  };
  // High rows and columns are the far ones, so both loops run downwards.
  for (int row = CELLS - 1; row >= 0; --row)
    for (int column = CELLS - 1; column >= 0; --column) {
      std::vector<Corner> cell;
      double sum = 0;
      // The corners go around the cell, as `cut` and the convex polygon need. Those without a
      // value are skipped, so three may remain as a triangle.
      for (auto [dx, dy] : {std::pair(0, 0), std::pair(1, 0), std::pair(1, 1), std::pair(0, 1)}) {
        const double value = samples.at(column + dx, row + dy);
        if (std::isnan(value)) continue;
        cell.push_back({double(column + dx), double(row + dy), value});
        sum += value;
      }
      // Both are taken before the border cuts the cell: afterwards the number of corners no longer
      // tells whether the samples exist, and the mean would shift with the cut.
      const bool whole = cell.size() == 4;
      const double mean = sum / double(cell.size());
      cell = insideBorder(std::move(cell), samples.border);
      if (cell.size() < 3) continue;
      if (canvas.chart.shaded) {
        QColor colour = heightColour(space.w(mean));
        if (whole) { // lit from the upper left
          // The rise per cell along both axes together, as a share of the z range, times the cells
          // per side. With a range of 10, a rise of 0.125 each way gives 0.25 / 10 * 80 = 2, hence
          // lighter(112). Both limits are reached at a slope of 3.
          const double slope = (samples.at(column + 1, row) - samples.at(column, row) +
                                samples.at(column, row + 1) - samples.at(column, row)) /
                               (space.z.high - space.z.low) * CELLS;
          colour = slope > 0 ? colour.lighter(100 + std::min(18, int(slope * 6)))
                             : colour.darker(100 + std::min(30, int(-slope * 10)));
        }
        paintPiece(cell, colour);
      } else { // each step of the heights has its colour
        const auto [low, high] = std::minmax_element(
            cell.begin(), cell.end(), [](const Corner& a, const Corner& b) { return a.height < b.height; });
        const double step = space.z.step, last = std::floor(high->height / step);
        // With a step of 5, heights from 3 to 12 touch the bands 0, 1 and 2. The cell is cut at
        // the lower and upper end of each, and the colours are those of 2.5, 7.5 and 12.5.
        for (double band = std::floor(low->height / step); band <= last; ++band) {
          const double from = band * step, to = from + step;
          paintPiece(cut(cut(cell, [&](const Corner& c) { return c.height - from; }),
                         [&](const Corner& c) { return to - c.height; }),
                     heightColour(space.w(from + step / 2)));
        }
      }
      painter.setPen(QPen(QColor(0, 0, 0, 110), 0.8));
      for (std::size_t i = 0; i < cell.size(); ++i) {
        const Corner &a = cell[i], &b = cell[(i + 1) % cell.size()];
        // Comparing exactly works because uncut corners are whole numbers, and a cut between two
        // corners of one row or column keeps that number. Edges made by the border or lying on the
        // cell's other sides draw nothing.
        if ((row % MESH == 0 && a.row == row && b.row == row) ||
            (column % MESH == 0 && a.column == column && b.column == column))
          painter.drawLine(onScreen(a), onScreen(b));
      }
    }
}

constexpr double TITLE = 36; // with its gaps, beside the numbers

// What title, colours, numbers and the titles of the axes leave of the window.
QRectF roomFor(const Chart& chart, const Space& space) {
  constexpr double ABOVE = 36, BELOW = 45, BESIDE = 30, WIDE = 400;
  // If the widest number takes 24 pixels, this is 54 and the colours take 90, so the room begins
  // at 144, or at 54 in a chart narrower than 400.
  const double numbers = widestNumber(chart.z, space.z) + BESIDE;
  const double colours = chart.width < WIDE ? 0 : numbers + TITLE;
  return QRectF(QPointF(colours + numbers, ABOVE), QPointF(chart.width - BESIDE, chart.height - BELOW));
}

QRectF boundsOf(const Space& space) {
  QPolygonF corners;
  // The bits of i are u, v and w: 5 is the corner (1, 0, 1). The projection keeps straight lines
  // straight, so the eight corners bound the whole box.
  for (int i = 0; i < 8; ++i) corners << space.at(i & 1, i >> 1 & 1, i >> 2);
  return corners.boundingRect();
}

// As large as the room allows. A box much wider than high would have to be small.
void fill(Space& space, const QRectF& room) {
  constexpr double FLATTEST = 2, LEAST = 30;
  space.width = std::min(space.width, FLATTEST * space.height);
  const QRectF before = boundsOf(space);
  // One factor for the three sides keeps the box's proportions, unless LEAST then lifts a side
  // that came out too short.
  const double scale = std::min(room.width() / before.width(), room.height() / before.height());
  for (double* side : {&space.width, &space.depth, &space.height}) *side = std::max(*side * scale, LEAST);
  // Perspective makes the near half larger, so the picture's centre isn't `middle`. It is measured
  // again after the resizing and moved to the centre of the room.
  space.middle += room.center() - boundsOf(space).center();
}

} // namespace

void paintSurface(Canvas& canvas) {
  const Chart& chart = canvas.chart;
  const Layer& layer = chart.layers[0];
  QRectF plot = canvas.plot();
  const double least = std::min(60.0, chart.height / 4.0); // of a low window the surface takes more
  // `lower` is half of what the plot lacks in height: 40 pixels where 60 are wanted give 10 above
  // and 10 below.
  const double lower = std::max(0.0, least - plot.height()) / 2, depth = std::max<double>(chart.depth, least);
  plot.adjust(0, -lower, 0, lower);
  if (plot.width() < 10 || plot.height() < 10) return;
  Range rangex, rangey, rangez;
  rangex.add(layer.x);
  rangey.add(layer.y);
  rangez.add(layer.z);
  // Lets the axis end where the data end, in place of its own limits. If all values are equal
  // there is no range to use, and the axis keeps its ends.
  auto exact = [](const Axis& axis, const Range& range, double pixels) {
    Axis ends = axis;
    ends.spacing = 34;
    if (range.high > range.low) {
      ends.low = range.low;
      ends.high = range.high;
    }
    return chooseAcross(ends, range, pixels);
  };
  Axis upright = chart.z;
  upright.spacing = 26;
  Space space{plot.center(),
              plot.width(),
              depth,
              plot.height(),
              exact(chart.x, rangex, plot.width()),
              exact(chart.y, rangey, depth),
              chooseScale(upright, rangez, plot.height(), ROUND, false)};
  // The room depends on the z numbers, so the scales must exist before this. Afterwards the sides
  // have new lengths and x and y are chosen again, while z stays as it was measured.
  fill(space, roomFor(chart, space));
  space.x = exact(chart.x, rangex, space.width);
  space.y = exact(chart.y, rangey, space.depth);
  paintBox(canvas, space);

  // Sampled between the ends of the final x and y scales, so that the grid covers the floor
  // exactly. `extended` gives values to places just outside the border, without which cells across
  // it would lack corners and leave a ragged rim.
  const Samples samples = extended(sampleSurface(layer.x, layer.y, layer.z, space.x.low, space.x.high,
                                                 space.y.low, space.y.high, CELLS + 1, CELLS + 1));
  if (samples.values.empty())
    paintHeights(canvas, space, layer);
  else
    paintCells(canvas, space, samples);
  paintEdge(canvas, chart.x, space.x, space.at(0, 0, 0), space.at(1, 0, 0), {0.35, 0.94},
            Qt::AlignHCenter | Qt::AlignTop);
  paintEdge(canvas, chart.y, space.y, space.at(0, 0, 0), space.at(0, 1, 0), {-0.8, 0.6},
            Qt::AlignRight | Qt::AlignTop);
  // The edge at u = 0, v = 1 is the leftmost on the screen, which leaves the space beside it free
  // for numbers.
  paintEdge(canvas, chart.z, space.z, space.at(0, 1, 0), space.at(0, 1, 1), {-1, 0},
            Qt::AlignRight | Qt::AlignVCenter);
  const QPointF low = space.at(0, 1, 0), high = space.at(0, 1, 1);
  // From the z edge to the left come the numbers, the title and then the bar, which is as high as
  // the edge.
  const double left = low.x() - widestNumber(chart.z, space.z) - TITLE - chart.colourbar.width;
  paintColourBar(canvas, space.z, !chart.shaded,
                 QRectF(left, high.y(), chart.colourbar.width, low.y() - high.y()).toRect());
}

} // namespace chartkit
