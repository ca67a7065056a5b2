#include "platform/chartkit/plane.h"

namespace chartkit {

namespace {

bool has(const Chart& chart, Layer::Kind kind) {
  return std::any_of(chart.layers.begin(), chart.layers.end(),
                     [&](const Layer& l) { return l.kind == kind; });
}

// Labels of positions: flat while they fit, then turned, then only every second, third …
void paintLabels(Canvas& canvas, const Plane& plane, double& depth) {
  constexpr double BETWEEN = 8, ANGLE = 45;
  const std::vector<std::string>& labels = canvas.chart.x.labels;
  const double slot = plane.across(1) - plane.across(0), line = 14;
  double widest = 0;
  for (const std::string& label : labels) widest = std::max(widest, widthOf(labelFont(), shown(label)));
  const bool flat = widest + BETWEEN <= slot;
  const int every =
      flat ? 1 : std::max(1, static_cast<int>(std::ceil(line * std::sqrt(2) / std::max(slot, 0.1))));
  // Turned labels reach down to the title of the axis, and no further.
  const double room = std::max(canvas.chart.height - plane.plot.bottom() - 34, 20.0) * std::sqrt(2);
  for (std::size_t i = 0; i < labels.size() && i < static_cast<std::size_t>(plane.positions); i += every) {
    if (labels[i].empty()) continue;
    const double x = plane.across(static_cast<double>(i)), y = plane.plot.bottom();
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x, y + 4));
    if (flat)
      writeText(canvas, labelFont(), canvas.look.label, {x, y + 6}, Qt::AlignHCenter | Qt::AlignTop,
                shown(labels[i]));
    else
      writeText(canvas, labelFont(), canvas.look.label, {x + 3, y + 7}, Qt::AlignRight | Qt::AlignVCenter,
                fitted(labelFont(), shown(labels[i]), room), -ANGLE);
  }
  depth = flat ? 20 : std::min(widest, room) / std::sqrt(2) + 14;
}

void paintNumbers(Canvas& canvas, const Plane& plane) {
  for (double tick : plane.x.ticks()) {
    const double x = plane.across(tick), y = plane.plot.bottom();
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x, y + 4));
    writeText(canvas, labelFont(), canvas.look.label, {x, y + 6}, Qt::AlignHCenter | Qt::AlignTop,
              shown(tickText(canvas.chart.x, plane.x, tick)));
  }
}

// An upright axis; the answer is the width of its numbers.
double paintUpright(Canvas& canvas, const Axis& axis, const Scale& scale, const QRectF& plot, bool right) {
  const double x = right ? plot.right() : plot.left(), out = right ? 1 : -1;
  double widest = 0;
  for (double tick : scale.ticks()) {
    const double y = scale.place(tick, plot.bottom(), plot.top());
    const QString text = shown(tickText(axis, scale, tick));
    widest = std::max(widest, widthOf(labelFont(), text));
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x + 4 * out, y));
    writeText(canvas, labelFont(), canvas.look.label, {x + 7 * out, y},
              (right ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter, text);
  }
  canvas.painter.setPen(QPen(canvas.look.axis, 1.6));
  canvas.painter.drawLine(QPointF(x, plot.top()), QPointF(x, plot.bottom()));
  return widest;
}

} // namespace

Plane planeOf(const Chart& chart) {
  Plane plane;
  plane.plot =
      QRectF(chart.plot.left, chart.plot.top, std::max(chart.plot.width, 0), std::max(chart.plot.height, 0));
  Range x, y, right;
  double largest = 0; // diameter of a bubble
  const bool bars = has(chart, Layer::BARS), contour = has(chart, Layer::CONTOUR);
  for (const Layer& layer : chart.layers) {
    x.add(layer.x);
    x.add(layer.endx);
    (layer.right ? right : y).add(layer.y);
    y.add(layer.endy);
    if (layer.x.empty() && !layer.y.empty()) {
      plane.categories = true;
      plane.positions = std::max(plane.positions, static_cast<int>(layer.y.size()));
    }
    for (double diameter : layer.diameters)
      if (std::isfinite(diameter)) largest = std::max(largest, diameter);
  }
  const double width = std::max(plane.plot.width(), 1.0), height = std::max(plane.plot.height(), 1.0);
  if (plane.categories) {
    const double room = bars ? 0.5 : 0.02 * plane.positions;
    plane.x = {-room, std::max(plane.positions - 1, 0) + room, 1};
    if (!(plane.x.high > plane.x.low)) plane.x = {-0.5, 0.5, 1};
  } else if (contour) {
    Axis exact = chart.x;
    exact.low = x.low;
    exact.high = x.high;
    if (x.high > x.low)
      plane.x = chooseScale(exact, x, width, DATA, false);
    else
      plane.x = chooseScale(chart.x, x, width, DATA, false);
  } else {
    plane.x = chooseScale(chart.x, x, width, DATA, false);
  }
  if (contour && y.high > y.low) {
    Axis exact = chart.y;
    exact.low = y.low;
    exact.high = y.high;
    plane.y = chooseScale(exact, y, height, DATA, false);
  } else {
    plane.y = chooseScale(chart.y, y, height, ROUND, bars);
  }
  if (largest > 0) { // bubbles stay inside
    auto widen = [&](Scale& scale, double pixels, bool keep) {
      const double room = std::min(0.25, largest / 2 / pixels) * (scale.high - scale.low);
      if (!keep) scale.low -= room;
      if (!keep) scale.high += room;
    };
    widen(plane.x, width, !std::isnan(chart.x.low));
    widen(plane.y, height, !std::isnan(chart.y.low));
  }
  if (!right.empty()) plane.right = chooseScale(chart.right, right, height, ROUND, true);
  return plane;
}

void paintPanel(Canvas& canvas, const Plane& plane) {
  QLinearGradient gradient(0, plane.plot.top(), 0, plane.plot.bottom());
  gradient.setColorAt(0, canvas.look.paneltop);
  gradient.setColorAt(1, canvas.look.panelbottom);
  canvas.painter.fillRect(plane.plot, gradient);
}

void paintGrid(Canvas& canvas, const Plane& plane, const QColor& colour) {
  canvas.painter.setPen(QPen(colour, 1));
  for (double tick : plane.y.ticks()) {
    const double y = plane.up(tick);
    canvas.painter.drawLine(QPointF(plane.plot.left(), y), QPointF(plane.plot.right(), y));
  }
  if (plane.categories) return;
  for (double tick : plane.x.ticks()) {
    const double x = plane.across(tick);
    canvas.painter.drawLine(QPointF(x, plane.plot.top()), QPointF(x, plane.plot.bottom()));
  }
}

void paintAxes(Canvas& canvas, const Plane& plane) {
  const Chart& chart = canvas.chart;
  const QRectF& plot = plane.plot;
  double depth = 20;
  if (chart.x.shown && plane.categories)
    paintLabels(canvas, plane, depth);
  else if (chart.x.shown)
    paintNumbers(canvas, plane);
  canvas.painter.setPen(QPen(canvas.look.axis, 1.6));
  canvas.painter.drawLine(plot.bottomLeft(), plot.bottomRight());
  const double width = paintUpright(canvas, chart.y, plane.y, plot, false);
  if (has(chart, Layer::LINE) && plane.right.high != 1) {
    const bool used =
        std::any_of(chart.layers.begin(), chart.layers.end(), [](const Layer& l) { return l.right; });
    if (used) paintUpright(canvas, chart.right, plane.right, plot, true);
  }
  if (!chart.x.title.empty())
    writeText(canvas, boldFont(), canvas.look.text,
              {plot.center().x(), std::min(plot.bottom() + depth + 5, chart.height - 17.0)},
              Qt::AlignHCenter | Qt::AlignTop, fitted(boldFont(), shown(chart.x.title), chart.width - 20.0));
  if (!chart.y.title.empty())
    writeText(canvas, boldFont(), canvas.look.text,
              {std::max(plot.left() - width - 22, 9.0), plot.center().y()},
              Qt::AlignHCenter | Qt::AlignVCenter,
              fitted(boldFont(), shown(chart.y.title), chart.height - 20.0), -90);
}

void paintPlane(Canvas& canvas) {
  const Plane plane = planeOf(canvas.chart);
  if (plane.plot.width() < 1 || plane.plot.height() < 1) return;
  const std::vector<Layer>& layers = canvas.chart.layers;
  const Layer* contour = nullptr;
  for (const Layer& layer : layers)
    if (layer.kind == Layer::CONTOUR) contour = &layer;

  paintPanel(canvas, plane);
  if (contour) {
    const Scale heights = paintContour(canvas, plane, *contour);
    paintColourBar(canvas, heights, !canvas.chart.shaded);
    paintGrid(canvas, plane, QColor(0, 0, 0, 50));
    return paintAxes(canvas, plane);
  }
  paintGrid(canvas, plane, canvas.look.grid);
  bool bars = false;
  for (std::size_t i = layers.size(); i-- > 0;) { // the first stands in front
    canvas.painter.save();
    canvas.painter.setClipRect(plane.plot.adjusted(-8, -8, 8, 8));
    switch (layers[i].kind) {
    case Layer::BARS:
      if (!std::exchange(bars, true)) paintBars(canvas, plane); // all at once: they share the positions
      break;
    case Layer::LINE: paintLine(canvas, plane, i); break;
    case Layer::POINTS: paintPoints(canvas, plane, i); break;
    case Layer::ARROWS: paintArrows(canvas, plane, i); break;
    default: break;
    }
    canvas.painter.restore();
  }
  paintAxes(canvas, plane);
  paintPointTexts(canvas, plane);
}

} // namespace chartkit
