// Pies and radars.
#include <numbers>

#include "platform/chartkit/canvas.h"

namespace chartkit {

using std::numbers::pi;

namespace {

// The radius that the chart asks for, or a smaller one where labels beside the circle would find no room.
double radiusOf(const Canvas& canvas, const std::vector<std::string>& labels, double between) {
  constexpr double LONGEST = 80, LEAST = 0.6; // share
  const double asked = canvas.plot().width() / 2;
  // Labels count for 80 pixels at most, as longer ones can be shortened, and the circle keeps at
  // least 60% of what was asked: a width of 300 with `between` 20 leaves 50, but an asked radius
  // of 100 gives 60.
  const double room = canvas.chart.width / 2.0 - between - std::min<double>(widestLabel(labels), LONGEST);
  return std::min(asked, std::max(room, LEAST * asked));
}

// Made with four values: `y` then starts as `wanted`, and paintSide goes back to that before
// another try. Members are initialised in order, so `y` must stay behind `wanted`.
struct Label {
  QString text;
  QPointF edge; // on the circle
  double wanted, share;
  double y = wanted; // where it has found room
};

// Only the greatest slices keep their labels; of equal ones every second, third …
void thinOut(std::vector<Label>& labels, std::size_t most) {
  if (labels.size() <= most) return;
  std::stable_sort(labels.begin(), labels.end(),
                   [](const Label& a, const Label& b) { return a.share > b.share; });
  constexpr double ALIKE = 1e-9;
  // The share at the cut. Labels within ALIKE of it count as equal, and this group may lie on both
  // sides of the cut, while those before it are kept.
  const double least = most > 0 ? labels[most - 1].share : 1;
  const auto first = std::find_if(labels.begin(), labels.end(),
                                  [&](const Label& label) { return label.share <= least + ALIKE; });
  const auto last =
      std::find_if(first, labels.end(), [&](const Label& label) { return label.share < least - ALIKE; });
  const std::size_t alike = last - first, kept = most - (first - labels.begin());
  // Takes the kept ones evenly from the group: 3 of 5 are those at 0, 1 and 3. The source never
  // lies before i, nor where an earlier swap has put something, so this works in place. With
  // `most` 0 nothing is kept and nothing divided.
  for (std::size_t i = 0; i < kept; ++i) std::swap(first[i], first[i * alike / kept]);
  labels.resize(most);
}

// Pushes labels of one side apart until none touch, keeping them between top and bottom.
void spread(std::vector<Label>& labels, double top, double bottom) {
  constexpr double LINE = 14;
  // The last label needs no line below it, hence the 1: from 34 to 104 there is room for 6. The
  // two passes below rely on this count.
  thinOut(labels, std::size_t(std::max(bottom - top, 0.0) / LINE) + 1);
  std::sort(labels.begin(), labels.end(), [](const Label& a, const Label& b) { return a.y < b.y; });
  double free = top;
  // Down from the top, then up from the bottom. Labels at 60 and 61 between 34 and 62 go to 60 and
  // 74, then back to 48 and 62.
  for (Label& label : labels) free = (label.y = std::max(label.y, free)) + LINE;
  free = bottom;
  for (std::size_t i = labels.size(); i-- > 0;) free = (labels[i].y = std::min(labels[i].y, free)) - LINE;
}

// How far the lines to the labels reach.
double armOf(double radius) {
  return std::min(26.0, radius / 4);
}

void paintSide(Canvas& canvas, std::vector<Label>& labels, QPointF middle, double radius, double out) {
  constexpr double FOOT = 8;
  const double arm = armOf(radius);
  auto kneeOf = [&](const Label& label) {
    // A label above the circle has its knee at half the distance, nearer to its slice, but still
    // at least FOOT pixels further out than the edge point.
    const double x = (radius + arm) * (label.y < middle.y() - radius ? 0.5 : 1);
    return QPointF(std::max(x, out * (label.edge.x() - middle.x()) + FOOT) * out + middle.x(), label.y);
  };
  auto liesOverSlices = [&](const Label& label) { // its line, more than a little
    constexpr double STEEPEST = 0.25;
    // The vector from middle to edge is `radius` long, so this compares a cosine: the line counts
    // as bad when it heads inwards by more than about 14.5° from the tangent.
    const QPointF line = kneeOf(label) - label.edge;
    return QPointF::dotProduct(line, label.edge - middle) <
           -STEEPEST * radius * std::hypot(line.x(), line.y());
  };
  // A line across the slices costs a label with the least share, and the rest start again from
  // where they want to be. It ends because a label goes each time, and an empty list leaves at the
  // break, before size() - 1 could wrap round.
  do {
    spread(labels, 34, canvas.chart.captiony > 0 ? canvas.chart.captiony - 8 : canvas.chart.height - 10);
    if (std::none_of(labels.begin(), labels.end(), liesOverSlices)) break;
    for (Label& label : labels) label.y = label.wanted;
    thinOut(labels, labels.size() - 1);
  } while (!labels.empty());
  for (const Label& label : labels) {
    const QPointF knee = kneeOf(label);
    const double begin = knee.x() + out * (FOOT + 4);
    const double room = out > 0 ? canvas.chart.width - begin - 2 : begin - 2;
    const QString text = fitted(labelFont(), label.text, room, Qt::ElideMiddle);
    // Fewer than 3 characters say too little, so label and line are both left out, unless the
    // label was that short from the start.
    if (text.size() < std::min<qsizetype>(label.text.size(), 3)) continue;
    canvas.painter.setPen(QPen(canvas.look.axis, 1));
    const QPointF line[] = {label.edge, knee, knee + QPointF(out * FOOT, 0)};
    canvas.painter.drawPolyline(line, 3);
    writeText(canvas, labelFont(), canvas.look.text, {begin, label.y},
              (out > 0 ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter, text);
  }
}

} // namespace

void paintSlices(Canvas& canvas) {
  const Layer& layer = canvas.chart.layers[0];
  constexpr double FOOT = 14; // behind the arm
  const QPointF middle = canvas.plot().center();
  const double asked = canvas.plot().width() / 2, radius = radiusOf(canvas, layer.texts, armOf(asked) + FOOT);
  const QRectF square(middle.x() - radius, middle.y() - radius, 2 * radius, 2 * radius);
  double sum = 0;
  for (double value : layer.y) sum += value > 0 ? value : 0;
  if (!(sum > 0) || !std::isfinite(sum)) return;

  constexpr double VISIBLE = 1, EDGED = 3; // pixels along the circle
  std::vector<Label> left, right;
  double angle = 0, painted = 0; // clockwise from the top
  for (std::size_t i = 0; i < layer.y.size(); ++i) {
    if (!(layer.y[i] > 0)) continue;
    // `half` is the angle in the middle of the slice, as share * pi is half of its 2 * pi * share.
    // Angles run clockwise from the top and y grows downwards, hence sin and -cos.
    const double share = layer.y[i] / sum, half = angle + share * pi;
    angle += 2 * pi * share;
    const QPointF edge = middle + radius * QPointF(std::sin(half), -std::cos(half));
    const std::string text = i < layer.texts.size() ? layer.texts[i] : "";
    // Before the check for thin slices, so these can have labels too. A label wants to stand up to
    // 12 pixels above or below its edge point, away from the middle.
    if (!text.empty())
      (half < pi ? right : left).push_back({shown(text), edge, edge.y() + 12 * -std::cos(half), share});
    // Of slices thinner than a pixel one stands for its neighbours.
    const double width = (angle - painted) * radius;
    // `painted` stays where it is, so the next painted slice covers this one as well: on a radius
    // of 100 two shares of 0.001 are 0.63 pixels each, and the second is painted 1.26 wide. A last
    // value is painted however thin, to close the circle.
    if (width < VISIBLE && i + 1 < layer.y.size()) continue;
    const QColor colour = dataColour(canvas.theme, int(i));
    if (canvas.chart.shaded && width > EDGED) {
      QRadialGradient gradient(middle, radius);
      gradient.setColorAt(0, colour.lighter(118));
      gradient.setColorAt(0.75, colour);
      gradient.setColorAt(1, colour.darker(125));
      canvas.painter.setBrush(gradient);
    } else {
      canvas.painter.setBrush(colour);
    }
    // Wide slices are parted by a line in the background's colour; on thin ones it would hide the
    // slice, so they get their own.
    canvas.painter.setPen(width > EDGED && share < 1 ? QPen(canvas.look.top, width > 20 ? 1.5 : 0.5)
                                                     : QPen(colour, 0.3));
    // Qt counts sixteenths of a degree anticlockwise from three o'clock, so the start is turned
    // round and the span is negative: a first quarter is 1440 and -1440.
    const double begin = 90 - painted * 180 / pi;
    if (share < 1)
      canvas.painter.drawPie(square, int(std::lround(begin * 16)),
                             int(std::lround((painted - angle) * 180 / pi * 16)));
    else
      canvas.painter.drawEllipse(square);
    QPolygonF shape{middle};
    for (double a = painted; a < angle; a += 0.1)
      shape << middle + radius * QPointF(std::sin(a), -std::cos(a));
    shape << middle + radius * QPointF(std::sin(angle), -std::cos(angle));
    addSpot(canvas, shape, [&](const std::string& name, int digits) {
      return name == "label" ? text : number(name == "percent" ? share * 100 : layer.y[i], digits);
    });
    painted = angle;
  }
  paintSide(canvas, right, middle, radius, 1);
  paintSide(canvas, left, middle, radius, -1);
}

namespace {

// Labels around the circle, as many as don't touch each other.
void paintSpokeLabels(Canvas& canvas, QPointF middle, double radius, std::size_t spokes) {
  const Chart& chart = canvas.chart;
  const QRectF legend = legendArea(chart).adjusted(-6, -2, 6, 2);
  constexpr double BORDER = 4;
  const QRectF window(0, 0, chart.width, chart.height);
  std::vector<QRectF> taken;
  // Tries fewer than 2 * radius labels, since more couldn't fit: 1000 spokes on a radius of 100
  // look at every 6th.
  const std::size_t every = 1 + std::size_t(double(spokes) / (2 * radius)); // pixels enough
  for (std::size_t i = 0; i < std::min(spokes, chart.x.labels.size()); i += every) {
    const double angle = 2 * pi * double(i) / double(spokes), side = std::sin(angle);
    const QPointF at = middle + (radius + 8) * QPointF(side, -std::cos(angle));
    const int flags = (side > 0.1    ? Qt::AlignLeft
                       : side < -0.1 ? Qt::AlignRight
                                     : Qt::AlignHCenter) |
                      (std::cos(angle) > 0.9    ? Qt::AlignBottom
                       : std::cos(angle) < -0.9 ? Qt::AlignTop
                                                : Qt::AlignVCenter);
    auto place = [&](const QString& text) { return textPlace(boldFont(), at, flags, text); };
    QString text = shown(chart.x.labels[i]);
    // Would run into the legend from the left, so it is shortened to end there instead of being
    // dropped.
    const bool besideLegend = place(text).intersects(legend) && at.x() < legend.left();
    const double right = (besideLegend ? legend.left() : chart.width - BORDER) - at.x(),
                 left = at.x() - BORDER;
    text = fitted(boldFont(), text,
                  side > 0.1    ? right
                  : side < -0.1 ? left
                                : 2 * std::min(left, right),
                  Qt::ElideMiddle);
    const QRectF area = place(text);
    // The first to come keeps its place. Neighbours need 2 pixels between them sideways but may
    // overlap a little in height.
    if (!window.contains(area) || area.intersects(legend) ||
        std::any_of(taken.begin(), taken.end(),
                    [&](const QRectF& other) { return other.intersects(area.adjusted(-2, 1, 2, -1)); }))
      continue;
    taken.push_back(area);
    writeText(canvas, boldFont(), canvas.look.text, at, flags, text);
  }
}

bool isNumber(double value) {
  return std::isfinite(value);
}

// The corners of a radar's line between its gaps. Of neighbours in a group the least and the greatest show.
std::vector<std::vector<QPointF>> runsOf(const std::vector<double>& values, std::size_t group,
                                         const std::function<QPointF(std::size_t, double)>& at) {
  std::vector<std::vector<QPointF>> runs;
  bool open = false;
  for (std::size_t begin = 0; begin < values.size(); begin += group) {
    std::vector<std::size_t> corners;
    for (std::size_t i = begin; i < std::min(begin + group, values.size()); ++i)
      if (isNumber(values[i])) corners.push_back(i);
    // A gap breaks the line only if a whole group is without numbers; paintSpokes checks the
    // values themselves to see whether the line is closed.
    const bool before = std::exchange(open, !corners.empty());
    if (!open) continue;
    if (!before) runs.emplace_back();
    auto [least, greatest] = std::minmax_element(
        corners.begin(), corners.end(), [&](std::size_t a, std::size_t b) { return values[a] < values[b]; });
    // In the order of the spokes, so the line doesn't run back: 5, 9, 2 gives the 9, then the 2.
    if (*least > *greatest) std::swap(least, greatest);
    runs.back().push_back(at(*least, values[*least]));
    if (least != greatest) runs.back().push_back(at(*greatest, values[*greatest]));
  }
  // The last one goes on where the first begins.
  if (runs.size() > 1 && open && isNumber(values[0])) {
    runs.back().insert(runs.back().end(), runs[0].begin(), runs[0].end());
    runs.erase(runs.begin());
  }
  return runs;
}

} // namespace

void paintSpokes(Canvas& canvas) {
  const Chart& chart = canvas.chart;
  const QPointF middle = canvas.plot().center();
  constexpr double BETWEEN = 20;
  const double radius = radiusOf(canvas, chart.x.labels, BETWEEN);
  std::size_t spokes = 0;
  Range range;
  for (const Layer& layer : chart.layers) {
    spokes = std::max(spokes, layer.y.size());
    range.add(layer.y);
  }
  if (spokes == 0) return;
  const Scale scale = chooseScale({.spacing = 28}, range, radius, ROUND, true);
  auto at = [&](std::size_t spoke, double value) {
    const double angle = 2 * pi * double(spoke) / double(spokes);
    return middle + scale.place(value, 0, radius) * QPointF(std::sin(angle), -std::cos(angle));
  };
  // More corners and spokes than that can't be told apart.
  constexpr double CORNER = 3, SPOKE = 6;
  auto every = [&](double pixels) {
    // Spokes on so many pixels of the circumference, at least 1: with 2000 spokes on a radius of
    // 100, which makes 628 pixels, 3 pixels hold 9.
    return std::max<std::size_t>(1, std::size_t(pixels * double(spokes) / (2 * pi * radius)));
  };
  auto ring = [&](double value) {
    QPolygonF polygon;
    for (std::size_t i = 0; i < spokes; i += every(CORNER)) polygon << at(i, value);
    return polygon;
  };

  canvas.painter.setBrush(canvas.look.paneltop);
  canvas.painter.setPen(Qt::NoPen);
  canvas.painter.drawPolygon(ring(scale.high));
  canvas.painter.setBrush(Qt::NoBrush);
  canvas.painter.setPen(QPen(canvas.theme == DARK ? canvas.look.grid : QColor(0xC4C7CC), 1));
  for (double tick : scale.ticks()) canvas.painter.drawPolygon(ring(tick));
  for (std::size_t i = 0; i < spokes; i += every(SPOKE)) canvas.painter.drawLine(middle, at(i, scale.high));

  for (std::size_t l = chart.layers.size(); l-- > 0;) {
    const Layer& layer = chart.layers[l];
    if (layer.y.empty()) continue;
    const QColor colour = canvas.colour(l);
    QColor inside = colour;
    inside.setAlphaF(0.28F);
    const std::vector<std::vector<QPointF>> runs = runsOf(layer.y, every(CORNER), at);
    const bool whole = runs.size() == 1 && std::all_of(layer.y.begin(), layer.y.end(), isNumber);
    canvas.painter.setBrush(inside);
    canvas.painter.setPen(Qt::NoPen);
    canvas.painter.setRenderHint(QPainter::Antialiasing, layer.y.size() < 400); // many corners are slow
    for (std::vector<QPointF> run : runs) {
      // A line with gaps is filled towards the middle, one sector for each run; a whole one closes
      // on itself. The strokes below leave the gaps open.
      run.push_back(whole ? run.front() : middle);
      canvas.painter.drawPolygon(run.data(), int(run.size()));
    }
    canvas.painter.setRenderHint(QPainter::Antialiasing);
    for (std::vector<QPointF> run : runs) {
      if (whole) run.push_back(run.front());
      strokeLine(canvas.painter, run, colour, layer.linewidth);
    }
    constexpr std::size_t MANY = 20000; // points that get a tip
    for (std::size_t i = 0; i < std::min(layer.y.size(), MANY); ++i)
      if (isNumber(layer.y[i]))
        addSpot(canvas, square(at(i, layer.y[i]), 12), [&](const std::string& name, int digits) {
          if (name == "field0") return i < layer.extra.size() ? layer.extra[i] : std::string();
          return number(layer.y[i], digits);
        });
  }
  // After the layers, so that the numbers stay readable, along the spoke at the top.
  for (double tick : scale.ticks())
    writeOver(canvas, labelFont(), canvas.look.label, at(0, tick) - QPointF(5, 0),
              Qt::AlignRight | Qt::AlignVCenter, shown(tickText({}, scale, tick)));
  paintSpokeLabels(canvas, middle, radius, spokes);
}

} // namespace chartkit
