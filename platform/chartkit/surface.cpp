// A surface over two axes, seen from the lower left corner and from above.
#include <numbers>

#include "platform/chartkit/canvas.h"
#include "platform/chartkit/scattered.h"

namespace chartkit {

namespace {

struct Space {
  QPointF middle;
  double width, depth, height;
  Scale x, y, z;

  // Shares from 0 to 1 along each side of the box.
  QPointF at(double u, double v, double w) const {
    constexpr double TURN = 30 * std::numbers::pi / 180, TILT = 30 * std::numbers::pi / 180,
                     PERSPECTIVE = 0.12;
    const double x = (u - 0.5) * width, y = (v - 0.5) * depth, z = (w - 0.5) * height;
    const double right = x * std::cos(TURN) - y * std::sin(TURN),
                 away = x * std::sin(TURN) + y * std::cos(TURN);
    const double size = 1 / (1 + PERSPECTIVE * away / std::max(width + depth, 1.0) * 2);
    return middle + size * QPointF(right, -(z * std::cos(TILT) + away * std::sin(TILT)));
  }
  double u(double value) const { return x.place(value, 0, 1); }
  double v(double value) const { return y.place(value, 0, 1); }
  double w(double value) const { return z.place(value, 0, 1); }
};

void paintBox(Canvas& canvas, const Space& space) {
  QPainter& painter = canvas.painter;
  const QPolygonF walls[] = {{{space.at(0, 0, 0), space.at(1, 0, 0), space.at(1, 1, 0), space.at(0, 1, 0)}},
                             {{space.at(0, 1, 0), space.at(1, 1, 0), space.at(1, 1, 1), space.at(0, 1, 1)}},
                             {{space.at(1, 0, 0), space.at(1, 1, 0), space.at(1, 1, 1), space.at(1, 0, 1)}}};
  painter.setPen(QPen(canvas.theme == DARK ? canvas.look.grid : QColor(0xD5D8DC), 1));
  painter.setBrush(canvas.look.paneltop);
  for (const QPolygonF& wall : walls) painter.drawPolygon(wall);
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

// Numbers along an edge of the box, and its title beyond them.
void paintEdge(Canvas& canvas, const Axis& axis, const Scale& scale, QPointF from, QPointF to, QPointF out,
               int flags) {
  double widest = 0;
  for (double tick : scale.ticks()) {
    const QPointF at = from + (to - from) * scale.place(tick, 0, 1);
    const QString text = shown(tickText(axis, scale, tick));
    widest = std::max(widest, widthOf(labelFont(), text));
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(at, at + out * 4);
    writeText(canvas, labelFont(), canvas.look.label, at + out * 7, flags, text);
  }
  canvas.painter.setPen(QPen(canvas.look.axis, 1.2));
  canvas.painter.drawLine(from, to);
  if (axis.title.empty()) return;
  double angle = std::atan2(to.y() - from.y(), to.x() - from.x()) * 180 / std::numbers::pi;
  if (angle > 90) angle -= 180;
  if (angle < -90) angle += 180;
  const double away = flags & Qt::AlignVCenter ? widest + 20 : 30;
  const double length = std::hypot(to.x() - from.x(), to.y() - from.y());
  writeText(canvas, boldFont(), canvas.look.text, (from + to) / 2 + out * away,
            Qt::AlignHCenter | Qt::AlignVCenter,
            fitted(boldFont(), shown(axis.title), std::max(length, 80.0)), angle);
}

} // namespace

void paintSurface(Canvas& canvas) {
  constexpr int CELLS = 80;
  const Chart& chart = canvas.chart;
  const Layer& layer = chart.layers[0];
  const QRectF plot = canvas.plot();
  if (plot.width() < 10 || plot.height() < 10) return;
  Range rangex, rangey, rangez;
  rangex.add(layer.x);
  rangey.add(layer.y);
  rangez.add(layer.z);
  auto exact = [](const Axis& axis, const Range& range, double pixels) {
    Axis ends = axis;
    ends.spacing = 34;
    if (range.high > range.low) {
      ends.low = range.low;
      ends.high = range.high;
    }
    return chooseScale(ends, range, pixels, DATA, false);
  };
  Axis upright = chart.z;
  upright.spacing = 26;
  const Space space{plot.center(),
                    plot.width(),
                    static_cast<double>(chart.depth),
                    plot.height(),
                    exact(chart.x, rangex, plot.width()),
                    exact(chart.y, rangey, chart.depth),
                    chooseScale(upright, rangez, plot.height(), ROUND, false)};
  paintBox(canvas, space);

  const Samples samples = sampleSurface(layer.x, layer.y, layer.z, space.x.low, space.x.high, space.y.low,
                                        space.y.high, CELLS + 1, CELLS + 1);
  QPainter& painter = canvas.painter;
  auto corner = [&](int column, int row) {
    return space.at(double(column) / CELLS, double(row) / CELLS, space.w(samples.at(column, row)));
  };
  if (samples.values.empty()) {
    for (std::size_t i = 0; i < std::min({layer.x.size(), layer.y.size(), layer.z.size()}); i++) {
      if (!std::isfinite(layer.x[i] + layer.y[i] + layer.z[i])) continue;
      painter.setPen(Qt::NoPen);
      painter.setBrush(heightColour(space.w(layer.z[i])));
      painter.drawEllipse(space.at(space.u(layer.x[i]), space.v(layer.y[i]), space.w(layer.z[i])), 4, 4);
    }
  } else {
    // From back to front, so that what is nearer covers what lies behind.
    for (int row = CELLS - 1; row >= 0; row--)
      for (int column = CELLS - 1; column >= 0; column--) {
        QPolygonF cell;
        double sum = 0;
        for (auto [dx, dy] : {std::pair(0, 0), std::pair(1, 0), std::pair(1, 1), std::pair(0, 1)}) {
          const double value = samples.at(column + dx, row + dy);
          if (std::isnan(value)) continue;
          cell << corner(column + dx, row + dy);
          sum += value;
        }
        if (cell.size() < 3) continue;
        const double mean = sum / static_cast<double>(cell.size());
        QColor colour = heightColour(
            chart.shaded ? space.w(mean) : space.w((std::floor(mean / space.z.step) + 0.5) * space.z.step));
        if (chart.shaded && cell.size() == 4) { // lit from the upper left
          const double slope = (samples.at(column + 1, row) - samples.at(column, row) +
                                samples.at(column, row + 1) - samples.at(column, row)) /
                               (space.z.high - space.z.low) * CELLS;
          colour = slope > 0 ? colour.lighter(100 + std::min(18, static_cast<int>(slope * 6)))
                             : colour.darker(100 + std::min(30, static_cast<int>(-slope * 10)));
        }
        painter.setPen(QPen(colour, 0.7)); // closes the seams
        painter.setBrush(colour);
        painter.drawConvexPolygon(cell);
        constexpr int MESH = 10;
        painter.setPen(QPen(QColor(0, 0, 0, 110), 0.8));
        if (cell.size() == 4 && row % MESH == 0) painter.drawLine(cell[0], cell[1]);
        if (cell.size() == 4 && column % MESH == 0) painter.drawLine(cell[0], cell[3]);
      }
  }
  paintEdge(canvas, chart.x, space.x, space.at(0, 0, 0), space.at(1, 0, 0), {0.35, 0.94},
            Qt::AlignHCenter | Qt::AlignTop);
  paintEdge(canvas, chart.y, space.y, space.at(0, 0, 0), space.at(0, 1, 0), {-0.8, 0.6},
            Qt::AlignRight | Qt::AlignTop);
  paintEdge(canvas, chart.z, space.z, space.at(0, 1, 0), space.at(0, 1, 1), {-1, 0},
            Qt::AlignRight | Qt::AlignVCenter);
  paintColourBar(canvas, space.z, !chart.shaded);
}

} // namespace chartkit
