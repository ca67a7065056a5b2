/*
 * Lays out and paints a chart with an x and a y axis. planeOf turns the chart into a Plane, the
 * plot's rectangle and its scales, and paintPlane hands that to the painters in turn: panel, grid,
 * layers from last to first, then axes and texts in front. The layout has a strict order: the
 * height comes first because the scale of y depends on it, the numbers of that scale set the left
 * edge, and only the width that remains gives the scale of x. A contour takes a path of its own,
 * without the other layers.
 */
#include "platform/chartkit/plane.h"

namespace chartkit {

namespace {

bool has(const Chart& chart, Layer::Kind kind) {
  return std::any_of(chart.layers.begin(), chart.layers.end(),
                     [&](const Layer& l) { return l.kind == kind; });
}

// Around a place on the x axis, but inside the window. Left out where it would touch the text before, which
// ends at `end`.
void writeAlong(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, const QString& text,
                double& end) {
  constexpr double BORDER = 2, BETWEEN = 3;
  const double half = widthOf(font, text) / 2 + 1;
  // For a text with `half` 30 the middle may lie between 32 and width - 32. In a window too narrow
  // for it the left side wins, as max comes last.
  at.setX(std::max(std::min(at.x(), canvas.chart.width - half - BORDER), half + BORDER));
  // A text left out doesn't move `end`, so the next one is measured against the last that was
  // written. Callers start at -INFINITY to let the first through.
  if (at.x() - half < end + BETWEEN) return;
  end = at.x() + half;
  writeText(canvas, font, colour, at, Qt::AlignHCenter | Qt::AlignTop, text);
}

constexpr double TITLE = 18, LABEL = 20; // heights of an axis title and of labels that lie flat

// Every 5th, 10th, 20th, 50th … is easier to count than others.
double plainCount(double least) {
  constexpr double FEW = 4;
  // Up to 4 a count is easy enough as it is; above that, 7 becomes 10 and 13 becomes 20.
  if (least <= FEW) return least;
  const double power = std::pow(10, std::floor(std::log10(least)));
  for (double factor : {1.0, 2.0, 5.0})
    if (factor * power >= least) return factor * power;
  return 10 * power;
}

// Labels of positions: flat while they fit, then turned, then only every second, third …
void paintLabels(Canvas& canvas, const Plane& plane, double& depth) {
  constexpr double BETWEEN = 8, ANGLE = 45, LEASTDEPTH = 45, LONGEST = 200, BORDER = 10;
  const std::vector<std::string>& labels = canvas.chart.x.labels;
  // Pixels from one position to the next; the tiny minimum keeps the division by `slot` finite.
  const double slot = std::max(plane.across(1) - plane.across(0), 1e-6), line = 14;
  const double widest = widestLabel(labels);
  // Turned labels reach down to the title of the axis, and no further.
  const double below =
      canvas.chart.height - plane.plot.bottom() - 16 - (canvas.chart.x.title.empty() ? 0 : TITLE);
  // A text turned by 45° reaches down by its width / √2. Labels turn only if that much is free
  // below, or LEASTDEPTH where they may be shortened; with `whole` they may not, so the full depth
  // is needed.
  const double least = canvas.chart.x.whole ? INFINITY : LEASTDEPTH;
  const bool flat = widest + BETWEEN <= slot || below < std::min(widest / std::sqrt(2), least);
  const double room = flat ? LONGEST : std::max(below, LABEL) * std::sqrt(2);
  const double each = flat ? std::min(widest, room) + BETWEEN : line * std::sqrt(2);
  const std::size_t every = std::size_t(plainCount(std::max(1.0, std::ceil(each / slot))));
  double end = -INFINITY; // of the label before
  for (std::size_t i = 0; i < labels.size() && i < std::size_t(plane.positions); i += every) {
    if (labels[i].empty()) continue;
    const double x = plane.across(double(i)), y = plane.plot.bottom();
    // A turned label runs down to the left, so the window's left edge limits it too.
    const double most = flat ? room : std::min(room, (x - BORDER) * std::sqrt(2));
    if (canvas.chart.x.whole && widthOf(labelFont(), shown(labels[i])) > most) continue;
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x, y + 4));
    const QString text = fitted(labelFont(), shown(labels[i]), most, Qt::ElideMiddle);
    if (flat)
      writeAlong(canvas, labelFont(), canvas.look.label, {x, y + 6}, text, end);
    else
      writeText(canvas, labelFont(), canvas.look.label, {x + 3, y + 7}, Qt::AlignRight | Qt::AlignVCenter,
                text, -ANGLE);
  }
  // How far the labels reach down, which paintAxes needs to put the title below them.
  depth = flat ? LABEL : std::min(widest, room) / std::sqrt(2) + 14;
}

void paintNumbers(Canvas& canvas, const Plane& plane) {
  double end = -INFINITY;
  for (double tick : plane.x.ticks()) {
    const double x = plane.across(tick), y = plane.plot.bottom();
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x, y + 4));
    writeAlong(canvas, labelFont(), canvas.look.label, {x, y + 6},
               shown(tickText(canvas.chart.x, plane.x, tick)), end);
  }
}

void paintUpright(Canvas& canvas, const Axis& axis, const Scale& scale, const QRectF& plot, bool right) {
  const double x = right ? plot.right() : plot.left(), out = right ? 1 : -1;
  constexpr double LINE = 13;
  double before = INFINITY;
  for (double tick : scale.ticks()) {
    const double y = scale.place(tick, plot.bottom(), plot.top());
    // Made for ticks in rising order, for which y falls. One that is less than a line above the
    // last is skipped along with its mark.
    if (y > before - LINE) continue; // steps that the chart asks for may be small
    before = y;
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(x, y), QPointF(x + 4 * out, y));
    writeText(canvas, labelFont(), canvas.look.label, {x + 7 * out, y},
              (right ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter,
              shown(tickText(axis, scale, tick)));
  }
  canvas.painter.setPen(QPen(canvas.look.axis, 1.6));
  canvas.painter.drawLine(QPointF(x, plot.top()), QPointF(x, plot.bottom()));
}

// The area that the chart asks for. It starts below a legend of many rows, and in a low window it takes what
// the texts leave.
void placeUpright(const Chart& chart, QRectF& plot) {
  constexpr double LEAST = 100, GAP = 8;
  const double above = (chart.legenddown ? 0 : legendArea(chart).bottom()) + GAP;
  const double below = GAP + (chart.x.shown ? LABEL : 0) + (chart.x.title.empty() ? 0 : TITLE);
  const double highest = std::max(above, chart.title.empty() ? GAP : 30.0);
  plot.setTop(std::max(plot.top(), highest));
  if (plot.height() >= LEAST) return;
  // Too low: the bottom goes down as far as the texts allow, then the top goes up as far as title
  // and legend allow. In a chart 150 high with `below` 46 and `highest` 30, a plot from 80 to 110
  // becomes one from 30 to 104.
  plot.setBottom(std::max(std::min(plot.top() + LEAST, chart.height - below), plot.top()));
  plot.setTop(std::max(std::min(plot.top(), plot.bottom() - LEAST), highest));
}

// Beside the numbers, which may be long.
void placeAcross(const Chart& chart, const Plane& plane, QRectF& plot) {
  constexpr double LEAST = 200, TICK = 10, BORDER = 14, MOST = 0.4;
  // Capped at 40% of the window so that long numbers can't crowd out the plot.
  auto room = [&](const Axis& axis, const Scale& scale) {
    return std::min(widestNumber(axis, scale) + TICK + (axis.title.empty() ? 2 : TITLE), MOST * chart.width);
  };
  const double left = room(chart.y, plane.y);
  const double right = chart.colourbar.width > 0
                           ? chart.colourbar.left - BORDER
                           : chart.width - (plane.second ? room(chart.right, plane.right) : BORDER);
  // A wide plot keeps the edges it asked for and is only cut back. A narrow one takes the whole
  // room between the numbers. The max keeps the width from going negative.
  const bool narrow = plot.width() < LEAST;
  plot.setLeft(narrow ? left : std::max(plot.left(), left));
  if (narrow || plot.right() > right) plot.setRight(std::max(right, plot.left()));
}

// Bubbles stay inside: how far they reach depends on the scale, which depends on them.
void widen(Scale& scale, const Chart& chart, std::vector<double> Layer::*coordinate, double pixels) {
  constexpr int TRIES = 8;
  constexpr double MOST = 0.35, BORDER = 4;
  // Every try starts from the data again and takes from the last try only the size of a pixel, so
  // the range settles instead of growing: 0 to 10 on 100 pixels, with bubbles of diameter 22 at
  // both ends, gets 13, 13.9, 14.17 … wide, towards 14.29. MOST keeps it finite, as two reaches of
  // 35% leave 30% for the data.
  const Scale data = scale;
  for (int i = 0; i < TRIES; ++i) {
    const double unit = (scale.high - scale.low) / std::max(pixels, 1.0);
    scale.low = data.low;
    scale.high = data.high;
    for (const Layer& layer : chart.layers)
      for (std::size_t p = 0; p < std::min(layer.diameters.size(), (layer.*coordinate).size()); ++p) {
        const double at = (layer.*coordinate)[p], diameter = layer.diameters[p];
        if (!std::isfinite(at) || !(diameter > 0)) continue;
        const double reach = std::min(diameter / 2 + BORDER, MOST * pixels) * unit;
        scale.low = std::min(scale.low, at - reach);
        scale.high = std::max(scale.high, at + reach);
      }
  }
}

} // namespace

Plane planeOf(const Chart& chart) {
  Plane plane;
  plane.plot =
      QRectF(chart.plot.left, chart.plot.top, std::max(chart.plot.width, 0), std::max(chart.plot.height, 0));
  placeUpright(chart, plane.plot);
  Range x, y, right;
  bool bubbles = false;
  const bool bars = has(chart, Layer::BARS), contour = has(chart, Layer::CONTOUR);
  for (const Layer& layer : chart.layers) {
    x.add(layer.x);
    x.add(layer.endx);
    (layer.right ? right : y).add(layer.y);
    y.add(layer.endy);
    // One layer without x values is enough to make x count positions; the longest such layer sets
    // how many.
    if (layer.x.empty() && !layer.y.empty()) {
      plane.categories = true;
      plane.positions = std::max(plane.positions, int(layer.y.size()));
    }
    bubbles = bubbles || !layer.diameters.empty();
  }
  auto exact = [&](Axis axis, const Range& data) { // a contour fills its plot
    if (contour && data.high > data.low) {
      axis.low = data.low;
      axis.high = data.high;
    }
    return axis;
  };
  const double height = plane.plot.height();
  plane.y =
      chooseScale(exact(chart.y, y), y, height, (contour && y.high > y.low) || bubbles ? DATA : ROUND, bars);
  if (bubbles) widen(plane.y, chart, &Layer::y, height);
  plane.second = !right.empty();
  if (plane.second) plane.right = chooseScale(chart.right, right, height, ROUND, true);

  // Needs the scales of y and right, whose numbers it measures, and must come before x, which
  // needs the width it leaves.
  placeAcross(chart, plane, plane.plot);
  if (plane.categories) {
    // Half a position at both ends lets the outer bars fit: 4 positions span -0.5 to 3.5.
    // Otherwise 2% of the count is enough: 50 span -1 to 50.
    const double room = bars ? 0.5 : 0.02 * plane.positions;
    plane.x = {-room, std::max(plane.positions - 1, 0) + room, 1};
    if (!(plane.x.high > plane.x.low)) plane.x = {-0.5, 0.5, 1};
  } else {
    plane.x = chooseAcross(exact(chart.x, x), x, plane.plot.width());
    if (bubbles) widen(plane.x, chart, &Layer::x, plane.plot.width());
  }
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
  paintUpright(canvas, chart.y, plane.y, plot, false);
  if (plane.second) paintUpright(canvas, chart.right, plane.right, plot, true);
  double end = -INFINITY;
  if (!chart.x.title.empty())
    writeAlong(canvas, boldFont(), canvas.look.text,
               {plot.center().x(), std::min(plot.bottom() + depth + 5, chart.height - 17.0)},
               fitted(boldFont(), shown(chart.x.title), chart.width - 20.0), end);
  if (!chart.y.title.empty())
    writeText(canvas, boldFont(), canvas.look.text,
              {std::max(plot.left() - widestNumber(chart.y, plane.y) - 18, 9.0), plot.center().y()},
              Qt::AlignHCenter | Qt::AlignVCenter,
              fitted(boldFont(), shown(chart.y.title), std::max(plot.height(), 40.0)), -90);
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
    const Box& bar = canvas.chart.colourbar;
    paintColourBar(canvas, heights, !canvas.chart.shaded,
                   QRectF(bar.left, plane.plot.top(), bar.width, plane.plot.height()));
    paintGrid(canvas, plane, QColor(0, 0, 0, 50));
    return paintAxes(canvas, plane);
  }
  paintGrid(canvas, plane, canvas.look.grid);
  bool bars = false;
  for (std::size_t i = layers.size(); i-- > 0;) { // the first stands in front
    canvas.painter.save();
    // 8 pixels more than the plot, so that lines and points on its edge aren't cut in half; what
    // lies further out is clipped.
    canvas.painter.setClipRect(plane.plot.adjusted(-8, -8, 8, 8));
    switch (layers[i].kind) {
    case Layer::BARS:
      // That happens at the last layer of bars in the list, so layers after it lie behind the bars
      // and those before it in front.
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
  paintBarValues(canvas, plane);
  paintPointTexts(canvas, plane);
}

} // namespace chartkit
