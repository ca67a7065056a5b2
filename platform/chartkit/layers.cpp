// Bars, lines, points, arrows and contours.
#include <QImage>
#include <QPainterPath>

#include <map>

#include "platform/chartkit/plane.h"
#include "platform/chartkit/scattered.h"

namespace chartkit {

namespace {

// Turns each layer of a chart into painted shapes and, where the numbers allow it, into spots with
// tips for the mouse. Data values pass through the Plane, which gives pixels, and end at the
// canvas: its painter gets the shapes, its list of spots the tips. The bar painters share one
// layout, Bars, so that bars, their numbers and their tips agree on the place. Where data
// outnumber pixels, the code changes its way of painting: lines lose points within a column, bars
// merge into columns, points become an image. Values that aren't finite are skipped and leave
// gaps.
constexpr std::size_t MANY = 20000; // points that get a tip

// The returned function holds canvas and layer by reference, so the chart must outlive it. A name
// that none of the tests knows, "value" among them, gives the y value, so y must have an entry for
// i.
Fields fieldsOf(const Canvas& canvas, const Layer& layer, std::size_t i) {
  return [&canvas, &layer, i](const std::string& name, int digits) -> std::string {
    const std::vector<std::string>& labels = canvas.chart.x.labels;
    if (name == "dataSetName") return layer.name;
    // Positions beyond the last label fall back to the number, so a tip still tells where it
    // stands.
    if (name == "xLabel" || name == "label")
      return i < labels.size() ? labels[i] : number(xOf(layer, i), digits);
    if (name == "x") return number(xOf(layer, i), digits);
    if (name == "field0") return i < layer.extra.size() ? layer.extra[i] : "";
    return number(layer.y[i], digits) + (layer.right ? canvas.chart.right.unit : "");
  };
}

// The gradient runs from left to right across the given bar and is brightest at 30% of its width,
// which makes a flat bar look rounded.
QBrush shading(const QColor& colour, const QRectF& place, bool shaded) {
  if (!shaded) return colour;
  QLinearGradient gradient(place.topLeft(), place.topRight());
  gradient.setColorAt(0, colour);
  gradient.setColorAt(0.3, colour.lighter(122));
  gradient.setColorAt(1, colour.darker(122));
  return gradient;
}

// Changes pen and brush of the painter and leaves them so; whoever paints next must set its own.
void paintDot(const Canvas& canvas, QPainter& painter, QPointF middle, double diameter, const QColor& colour,
              bool clear) {
  QColor fill = colour;
  if (clear) fill.setAlphaF(0.78F);
  if (canvas.chart.shaded) {
    // The bright spot sits up and to the left of the middle. A diameter of 20 moves it by 3.4
    // pixels each way, and the colour is back to full 12 pixels from there.
    QRadialGradient glass(middle - QPointF(diameter, diameter) * 0.17, diameter * 0.6);
    QColor light = fill.lighter(165);
    glass.setColorAt(0, light);
    glass.setColorAt(1, fill);
    painter.setBrush(glass);
  } else {
    painter.setBrush(fill);
  }
  painter.setPen(QPen(canvas.look.paneltop, diameter > 12 ? 1.2 : 0.8));
  painter.drawEllipse(middle, diameter / 2, diameter / 2);
}

// Paints dots. Of many, each size is painted once and copied.
class Dots {
public:
  // Keeps a reference to the canvas, so it must not outlive it. The count decides once, for all
  // dots of this object, between painting and copying.
  Dots(Canvas& canvas, const QColor& colour, bool clear, std::size_t count)
      : canvas_(canvas), colour_(colour), clear_(clear), copied_(count > FEW) {}

  void paint(QPointF middle, double diameter) {
    if (!copied_) return paintDot(canvas_, canvas_.painter, middle, diameter, colour_, clear_);
    // Copies are kept by whole diameters: 7.6 and 8.2 share the image of 8. Without the rounding
    // nearly every bubble could need an image of its own.
    const int size = std::max(1, int(std::lround(diameter)));
    QImage& image = images_[size];
    // One pixel more than the radius on each side leaves room for the outline and its soft edge.
    const double half = size / 2.0 + 1;
    if (image.isNull()) {
      // The image gets as many pixels as the device shows, so that copies stay sharp on a dense
      // screen or an enlarged painter. At a scale of 2 a dot of 8 has half = 5 and an image of 20
      // by 20 pixels that is drawn 10 wide. The upper limit bounds the memory.
      const double scale = std::clamp(canvas_.painter.deviceTransform().m11(), 1.0, 8.0);
      image = QImage((QSizeF(half, half) * 2 * scale).toSize(), QImage::Format_ARGB32_Premultiplied);
      image.setDevicePixelRatio(scale);
      image.fill(Qt::transparent);
      QPainter painter(&image);
      painter.setRenderHint(QPainter::Antialiasing);
      paintDot(canvas_, painter, {half, half}, size, colour_, clear_);
    }
    // The copy goes to whole coordinates, so a copied dot can stand up to half a pixel beside its
    // exact place.
    canvas_.painter.drawImage((middle - QPointF(half, half)).toPoint(), image);
  }

private:
  static constexpr std::size_t FEW = 300;
  Canvas& canvas_;
  QColor colour_;
  bool clear_, copied_;
  std::map<int, QImage> images_;
};

bool finite(double a, double b) {
  return std::isfinite(a) && std::isfinite(b);
}

// Of a line with several points a pixel column only the first, least, greatest and last show.
std::vector<std::size_t> thinned(const std::vector<QPointF>& points) {
  std::vector<std::size_t> kept;
  for (std::size_t begin = 0, end; begin < points.size(); begin = end) {
    // Points must come without NaN: the inner loop moves on because the point at begin lies in its
    // own column, and NaN equals nothing, not even itself. paintLine hands over only points with
    // finite values.
    const double column = std::floor(points[begin].x());
    std::size_t least = begin, greatest = begin;
    for (end = begin; end < points.size() && std::floor(points[end].x()) == column; ++end) {
      if (points[end].y() < points[least].y()) least = end;
      if (points[end].y() > points[greatest].y()) greatest = end;
    }
    // The indices go in rising order, so the line still runs as the data do. If a column holds the
    // points 4 to 9, with the least at 7 and the greatest at 5, then 4, 5, 7 and 9 stay. The test
    // against the last kept index drops doubles, as when the first point is also the least.
    std::size_t group[] = {begin, std::min(least, greatest), std::max(least, greatest), end - 1};
    for (std::size_t i : group)
      if (kept.empty() || kept.back() < i) kept.push_back(i);
  }
  return kept;
}

// Where bars stand: those of one position side by side. Where they would be thinner than pixels can show,
// each takes the whole position.
struct Bars {
  const Chart& chart;
  const Plane& plane;
  std::vector<std::size_t> series;
  double slot = 0, free = 0, width = 0, base = 0;
  bool narrow = false, layered = false;

  // Without bars all sizes stay zero and series is empty, so the loops over the series do nothing.
  Bars(const Chart& chart, const Plane& plane) : chart(chart), plane(plane) {
    for (std::size_t i = 0; i < chart.layers.size(); ++i)
      if (chart.layers[i].kind == Layer::BARS) series.push_back(i);
    if (series.empty()) return;
    constexpr double NARROW = 3, ROOMY = 8;
    // The distance between two neighbouring positions in pixels. With a slot of 40, a gap of 0.2
    // and two series, free is 8 and each bar 16 wide. The gap of the first bar layer counts for
    // all of them.
    slot = plane.across(1) - plane.across(0);
    free = chart.layers[series[0]].gap * slot;
    width = (slot - free) / double(series.size());
    // Bars grow from zero. Where the axis doesn't show zero, they start at the nearer edge of the
    // plot instead of outside it.
    base = std::clamp(plane.up(0), plane.plot.top(), plane.plot.bottom());
    narrow = width < NARROW;
    // Three ways follow from the width: normal bars, narrow ones on whole pixels, and layered ones
    // that share the whole slot. A slot of 20 with a gap of 0.1 and seven series gives 18 / 7 =
    // 2.57: narrow, but not layered. The width becomes 2, and the 6 pixels left over become the
    // free space.
    layered = narrow && (slot < ROOMY || width < 1);
    if (!narrow) return;
    width = layered ? slot : std::floor(width); // full colours need whole pixels
    free = layered ? 0 : slot - width * double(series.size());
  }
  QRectF place(std::size_t s, std::size_t i) const {
    const Layer& layer = chart.layers[series[s]];
    double left = plane.across(xOf(layer, i)) - slot / 2 + free / 2;
    // Rounded before the offset of the series is added: the width is whole here, so all bars of
    // the position begin on whole pixels and stay side by side without seams.
    if (narrow && !layered) left = std::round(left);
    if (!layered) left += width * double(s);
    // Pixels grow downwards, so a positive value ends above the base and gives a negative height.
    // normalized() turns it round, and the callers can rely on top() being the upper edge for both
    // signs.
    return QRectF(QPointF(left, base), QPointF(left + width, plane.up(layer.y[i]))).normalized();
  }
};

// In each column of pixels a series reaches as far as its longest bars. Of several one sees through all, as
// none may hide another, and a line runs along the ends of their bars: below it they have only a breath of
// colour, or they would seem to stand on each other.
void paintLayeredBars(Canvas& canvas, const Plane& plane, const Bars& bars) {
  struct Reach {
    // Top below bottom marks a column without bars: fill() then paints nothing, and the outline
    // skips it by its infinite top.
    double top = INFINITY, bottom = -INFINITY;
  };
  struct Series {
    QColor colour;
    std::vector<Reach> reaches;
    double area = 0;
  };
  const int columns = int(plane.plot.width()) + 1;
  std::vector<Series> all;
  for (std::size_t s = 0; s < bars.series.size(); ++s) {
    const std::vector<double>& values = canvas.chart.layers[bars.series[s]].y;
    Series series{canvas.colour(bars.series[s]), std::vector<Reach>(columns)};
    for (std::size_t i = 0; i < values.size(); ++i) {
      if (!std::isfinite(values[i])) continue;
      const QRectF bar = bars.place(s, i).translated(-plane.plot.left(), 0);
      // Where one position ends, the next begins, whatever rounding does.
      const int first = std::clamp(int(std::lround(bar.left())), 0, columns - 1),
                last = std::clamp(int(std::lround(bar.right() + 1e-6)), first + 1, columns);
      for (int c = first; c < last; ++c) {
        series.reaches[c].top = std::min(series.reaches[c].top, bar.top());
        series.reaches[c].bottom = std::max(series.reaches[c].bottom, bar.bottom());
      }
      series.area += bar.height();
    }
    all.push_back(std::move(series));
  }
  // The series with the greatest area is painted first, so the smaller ones come on top of it.
  // Equal areas keep the order of the layers.
  std::stable_sort(all.begin(), all.end(), [](const Series& a, const Series& b) { return a.area > b.area; });

  // The columns are exactly one pixel wide and touch; smoothed edges would show as stripes between
  // them.
  canvas.painter.setRenderHint(QPainter::Antialiasing, false);
  auto fill = [&](int column, double top, double bottom, const QColor& colour) {
    if (bottom > top)
      canvas.painter.fillRect(QRectF(std::floor(plane.plot.left()) + column, top, 1, bottom - top), colour);
  };
  const bool lined =
      all.size() > 1 && bars.slot >= 1; // lines of more positions than pixels would hide the rest
  // With outlines the areas can be faint, as the outline carries the colour. Without them the area
  // has to show the series alone. A single series stays opaque, since nothing lies behind it.
  const float clear = lined ? 0.12F : 0.75F;
  for (const Series& series : all) {
    QColor colour = series.colour;
    if (all.size() > 1) colour.setAlphaF(clear);
    for (int c = 0; c < columns; ++c) fill(c, series.reaches[c].top, series.reaches[c].bottom, colour);
  }
  constexpr double END = 2;
  for (const Series& series : all)
    for (int c = 1; c < columns && lined; ++c) {
      const Reach& here = series.reaches[c];
      if (!std::isfinite(here.top)) continue;
      // After an empty column the outline has no neighbour to join, so it takes its own height and
      // begins with a short mark.
      const Reach& before = std::isfinite(series.reaches[c - 1].top) ? series.reaches[c - 1] : here;
      // The outline also covers the step from the column before, or steep places would tear it.
      // With the base at 100, a top of 40 here and 70 before, it fills from 40 to 72. The base
      // limits it, so that the upper outline doesn't run into bars below zero; the next two ends
      // do the same for those.
      const auto [top, turn] = std::minmax(here.top, before.top);
      const auto [back, bottom] = std::minmax(here.bottom, before.bottom);
      fill(c, top, std::min(turn + END, bars.base), series.colour);
      fill(c, std::max(back - END, bars.base), bottom, series.colour);
    }
  canvas.painter.setRenderHint(QPainter::Antialiasing);
}

// The tips of bars that stand in front of each other: the short ones on top. Of very many each second, third
// … has one.
void addLayeredSpots(Canvas& canvas, const Plane& plane, const Bars& bars) {
  struct Bar {
    QRectF place;
    std::size_t layer;
  };
  // Keeps the number of positions with tips within MANY: 19999 positions give a stride of 1, 50000
  // one of 3.
  const std::size_t positions = std::size_t(plane.positions), every = positions / MANY + 1;
  for (std::size_t i = 0; i < positions; i += every) {
    std::vector<Bar> position;
    for (std::size_t s = 0; s < bars.series.size(); ++s) {
      const std::vector<double>& values = canvas.chart.layers[bars.series[s]].y;
      if (i < values.size() && std::isfinite(values[i]))
        position.push_back({bars.place(s, i), bars.series[s]});
    }
    // Spots added later lie on top, so the tallest bar goes first and a short one in front of it
    // can still be reached.
    std::stable_sort(position.begin(), position.end(),
                     [](const Bar& a, const Bar& b) { return a.place.height() > b.place.height(); });
    for (const Bar& bar : position)
      addSpot(canvas, QPolygonF(bar.place.adjusted(0, -1, 0, 1)),
              fieldsOf(canvas, canvas.chart.layers[bar.layer], i));
  }
}

} // namespace

// One path with many turns takes the painter ages: its parts one by one do not.
void strokeLine(QPainter& painter, const std::vector<QPointF>& points, const QColor& colour, double width) {
  constexpr int FEW = 8, MANY = 300;
  constexpr double FINE = 1.3; // shows more of many turns
  constexpr std::size_t TANGLED = 5000;
  if (points.empty()) return;
  // A single point between two gaps comes here too. It has no length to stroke and shows as a dot
  // with the line width as its radius.
  if (std::all_of(points.begin(), points.end(), [&](QPointF p) { return p == points[0]; })) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    return painter.drawEllipse(points[0], width, width);
  }
  int turns = 0;
  for (std::size_t i = 2; i < points.size(); ++i) {
    const QPointF before = points[i - 1] - points[i - 2], after = points[i] - points[i - 1];
    // A turn is a change of direction in x or y. The heights 0, 5, 2 give the steps 5 and -3,
    // whose product is below zero. A level stretch gives zero and doesn't count.
    turns += before.y() * after.y() < 0 || before.x() * after.x() < 0;
  }
  painter.save();
  painter.setBrush(Qt::NoBrush);
  painter.setPen(QPen(colour, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  if (turns <= FEW) {
    painter.drawPolyline(points.data(), int(points.size()));
  } else {
    const bool tangled = points.size() > TANGLED;
    painter.setRenderHint(QPainter::Antialiasing, !tangled);
    // With more than 300 turns broad strokes would run together into one area, so the line gets
    // thinner.
    if (turns > MANY) width = std::min(width, FINE);
    // A pen of width 0 is one device pixel wide at any scale and quick to draw. Square caps make
    // the single pieces overlap where they meet, as no join connects them.
    painter.setPen(QPen(colour, tangled ? 0 : width, Qt::SolidLine, Qt::SquareCap));
    for (std::size_t i = 1; i < points.size(); ++i) painter.drawLine(points[i - 1], points[i]);
  }
  painter.restore();
}

void paintBars(Canvas& canvas, const Plane& plane) {
  const Bars bars(canvas.chart, plane);
  if (bars.layered) {
    paintLayeredBars(canvas, plane, bars);
    return addLayeredSpots(canvas, plane, bars);
  }
  for (std::size_t s = 0; s < bars.series.size(); ++s) {
    const Layer& layer = canvas.chart.layers[bars.series[s]];
    const QColor colour = canvas.colour(bars.series[s]);
    for (std::size_t i = 0; i < layer.y.size(); ++i) {
      if (!std::isfinite(layer.y[i])) continue;
      const QRectF bar = bars.place(s, i);
      // The tip comes before the test of the height, so that a bar of zero, which isn't painted,
      // still has one. The extra pixel above and below gives the mouse something to hit.
      addSpot(canvas, QPolygonF(bar.adjusted(0, -1, 0, 1)), fieldsOf(canvas, layer, i));
      if (bar.height() <= 0.3) continue;
      // An outline would cover most of so thin a bar, so it has only its colour.
      if (bars.narrow) {
        canvas.painter.fillRect(bar, colour);
        continue;
      }
      canvas.painter.setPen(QPen(colour.darker(170), 0.8));
      canvas.painter.setBrush(shading(colour, bar, canvas.chart.shaded && bars.width > 6));
      canvas.painter.drawRect(bar);
    }
  }
}

// Whether a line or one of its dots runs through a place.
bool isCrossed(const Chart& chart, const Plane& plane, const QRectF& place) {
  constexpr double APART = 2;
  for (const Layer& layer : chart.layers) {
    if (layer.kind != Layer::LINE) continue;
    const double away = APART + layer.linewidth / 2.0;
    for (std::size_t i = 0; i < layer.y.size(); ++i) {
      const QPointF at = plane.at(xOf(layer, i), layer.y[i], layer.right);
      if (square(at, layer.symbol + APART).boundingRect().intersects(place)) return true;
      if (i == 0) continue;
      const QPointF before = plane.at(xOf(layer, i - 1), layer.y[i - 1], layer.right);
      // Only the stretch that lies above or below the place counts. A segment that runs straight
      // up or to the left leaves none and is passed over; for it only the squares around its
      // points are tested.
      const double left = std::max(place.left(), before.x()), right = std::min(place.right(), at.x());
      if (left >= right) continue;
      auto up = [&](double x) {
        return before.y() + (at.y() - before.y()) * (x - before.x()) / (at.x() - before.x());
      };
      const auto [top, bottom] = std::minmax({up(left), up(right)});
      if (top - away < place.bottom() && bottom + away > place.top()) return true;
    }
  }
  return false;
}

// On top of the bar, or higher up where a line would run through the number.
void paintBarValues(Canvas& canvas, const Plane& plane) {
  constexpr double STEP = 2, HIGHEST = 60;
  constexpr int ABOVE = Qt::AlignHCenter | Qt::AlignBottom;
  const Bars bars(canvas.chart, plane);
  for (std::size_t s = 0; s < bars.series.size(); ++s) {
    const Layer& layer = canvas.chart.layers[bars.series[s]];
    for (std::size_t i = 0; i < layer.y.size() && layer.values; ++i) {
      const QRectF bar = bars.place(s, i);
      const QString text = shown(number(layer.y[i]));
      if (!std::isfinite(layer.y[i]) || widthOf(boldFont(), text) > bars.width) continue;
      const QPointF usual(bar.center().x(), bar.top() - 1);
      QPointF at = usual;
      auto place = [&] { return textPlace(boldFont(), at, ABOVE, text); };
      while (isCrossed(canvas.chart, plane, place()) && usual.y() - at.y() < HIGHEST) at.ry() -= STEP;
      if (usual.y() - at.y() >= HIGHEST || place().top() < plane.plot.top()) at = usual;
      writeOver(canvas, boldFont(), canvas.look.text, at, ABOVE, text);
    }
  }
}

void paintLine(Canvas& canvas, const Plane& plane, std::size_t index) {
  const Layer& layer = canvas.chart.layers[index];
  const QColor colour = canvas.colour(index);
  const std::size_t count = layer.x.empty() ? layer.y.size() : std::min(layer.x.size(), layer.y.size());
  const bool crowded = double(count) > 2 * plane.plot.width();
  std::vector<QPointF> points;
  // Ends one unbroken stretch: thins it if needed, strokes it and empties the list for the next.
  // An empty list, as between two gaps in a row, paints nothing.
  auto draw = [&] {
    if (crowded) {
      std::vector<QPointF> few;
      for (std::size_t i : thinned(points)) few.push_back(points[i]);
      points = std::move(few);
    }
    strokeLine(canvas.painter, points, colour, layer.linewidth);
    points.clear();
  };
  for (std::size_t i = 0; i < count; ++i) {
    if (finite(xOf(layer, i), layer.y[i]))
      points.push_back(plane.at(xOf(layer, i), layer.y[i], layer.right));
    else
      draw();
  }
  // The last stretch has no gap behind it to end it.
  draw();
  // Dots need more than four pixels of width each: a plot of 600 pixels shows them for fewer than
  // 150 points.
  const bool symbols = layer.symbol > 0 && plane.plot.width() > 4.0 * double(count);
  Dots dots(canvas, colour, false, count);
  for (std::size_t i = 0; i < count && (symbols || count <= MANY); ++i) {
    if (!finite(xOf(layer, i), layer.y[i])) continue;
    const QPointF at = plane.at(xOf(layer, i), layer.y[i], layer.right);
    if (symbols) dots.paint(at, layer.symbol);
    if (count <= MANY) addSpot(canvas, square(at, 10), fieldsOf(canvas, layer, i));
  }
}

void paintPoints(Canvas& canvas, const Plane& plane, std::size_t index) {
  const Layer& layer = canvas.chart.layers[index];
  const QColor colour = canvas.colour(index);
  const std::size_t count = std::min(layer.x.size(), layer.y.size());
  // Here all points have the same size, a block of 3 by 3 pixels, and none has a tip. The image is
  // as large as the plot, and valid() cuts off what lies beyond its edge.
  if (count > MANY) { // a cloud: colour the pixels
    QImage cloud(plane.plot.size().toSize(), QImage::Format_ARGB32_Premultiplied);
    cloud.fill(Qt::transparent);
    for (std::size_t i = 0; i < count; ++i) {
      if (!finite(layer.x[i], layer.y[i])) continue;
      const QPoint at = (plane.at(layer.x[i], layer.y[i]) - plane.plot.topLeft()).toPoint();
      for (int dy = -1; dy <= 1; ++dy)
        for (int dx = -1; dx <= 1; ++dx)
          if (cloud.valid(at.x() + dx, at.y() + dy)) cloud.setPixel(at.x() + dx, at.y() + dy, colour.rgb());
    }
    return canvas.painter.drawImage(plane.plot.topLeft(), cloud);
  }
  std::vector<std::size_t> order(count); // small bubbles in front of great ones
  for (std::size_t i = 0; i < count; ++i) order[i] = i;
  if (layer.diameters.size() >= count)
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return layer.diameters[a] > layer.diameters[b]; });
  Dots dots(canvas, colour, !layer.diameters.empty(), count);
  for (std::size_t i : order) {
    const double diameter = i < layer.diameters.size() ? layer.diameters[i] : layer.symbol;
    // Written as !(diameter > 0) so that NaN is skipped as well as zero and less.
    if (!finite(layer.x[i], layer.y[i]) || !(diameter > 0) || !std::isfinite(diameter)) continue;
    const QPointF at = plane.at(layer.x[i], layer.y[i]);
    dots.paint(at, diameter);
    // Tips follow the painting order, so where bubbles overlap the one in front answers. Tiny dots
    // get a larger area for the mouse.
    addSpot(canvas, square(at, std::max(diameter, 8.0)), fieldsOf(canvas, layer, i));
  }
}

void paintArrows(Canvas& canvas, const Plane& plane, std::size_t index) {
  constexpr double HEAD = 9;
  const Layer& layer = canvas.chart.layers[index];
  const QColor colour = canvas.colour(index);
  constexpr std::size_t FEW = 2000;
  const std::size_t count = std::min({layer.x.size(), layer.y.size(), layer.endx.size(), layer.endy.size()});
  canvas.painter.setRenderHint(QPainter::Antialiasing, count < FEW);
  for (std::size_t i = 0; i < count; ++i) {
    if (!finite(layer.x[i], layer.y[i]) || !finite(layer.endx[i], layer.endy[i])) continue;
    const QPointF from = plane.at(layer.x[i], layer.y[i]), to = plane.at(layer.endx[i], layer.endy[i]);
    const QPointF way = to - from;
    // From (0,0) to (30,40) whole is 50, and a gap of 10 leaves a length of 40. Then ahead is
    // (0.6,0.8) and the tip stands at (24,32).
    const double whole = std::hypot(way.x(), way.y()), length = whole - layer.gap;
    // Must come before the division by whole: an arrow to its own start has no direction.
    if (!(length > 0)) continue;
    const QPointF ahead = way / whole, aside(-ahead.y(), ahead.x()), tip = from + ahead * length;
    const double head = std::min(HEAD, length);
    canvas.painter.setPen(QPen(colour, layer.linewidth));
    // The shaft ends inside the head, so that its blunt end doesn't show at the tip and no gap
    // opens between the two.
    canvas.painter.drawLine(from, tip - ahead * head * 0.8);
    canvas.painter.setPen(Qt::NoPen);
    canvas.painter.setBrush(colour);
    const QPointF corners[] = {tip, tip - ahead * head + aside * head * 0.42,
                               tip - ahead * head - aside * head * 0.42};
    canvas.painter.drawConvexPolygon(corners, 3);
  }
  canvas.painter.setRenderHint(QPainter::Antialiasing);
}

// Places texts one after another in the order of the nodes: each takes the free place where the
// fewest arrows cross it, and then blocks that place for those that follow. A text without a free
// place is left out.
void paintPointTexts(Canvas& canvas, const Plane& plane) {
  struct Node {
    QPointF at;
    double size;
    QString text;
  };
  constexpr std::size_t MOST = 2000;
  std::vector<Node> nodes;
  std::vector<QLineF> arrows;
  for (const Layer& layer : canvas.chart.layers) {
    if (layer.kind == Layer::ARROWS)
      for (std::size_t i = 0; i < std::min(layer.x.size(), layer.endx.size()); ++i)
        if (finite(layer.x[i], layer.y[i]) && finite(layer.endx[i], layer.endy[i]))
          arrows.emplace_back(plane.at(layer.x[i], layer.y[i]), plane.at(layer.endx[i], layer.endy[i]));
    if (layer.kind == Layer::POINTS)
      for (std::size_t i = 0; i < std::min(layer.texts.size(), layer.x.size()); ++i)
        if (!layer.texts[i].empty() && finite(layer.x[i], layer.y[i]))
          nodes.push_back({plane.at(layer.x[i], layer.y[i]), double(layer.symbol), shown(layer.texts[i])});
  }
  if (nodes.size() > MOST) return;

  const QFont font = boldFont();
  const QRectF free(plane.plot.left() + 2, plane.plot.top() - 8, canvas.chart.width - plane.plot.left() - 4,
                    plane.plot.height() + 6); // not on the numbers of the axes
  std::vector<QRectF> taken;
  // All dots block their places before the first text is set, so a text can't cover a node that
  // comes later.
  for (const Node& node : nodes) taken.push_back(square(node.at, node.size).boundingRect());
  std::vector<std::pair<QPointF, QString>> written;
  for (const Node& node : nodes) {
    // Nodes at the same place with the same text get it once.
    if (std::find(written.begin(), written.end(), std::pair(node.at, node.text)) != written.end()) continue;
    const double width = widthOf(font, node.text), height = 13, away = node.size / 2 + 4;
    // The order is the preference, as a later place wins only with fewer crossings: right, left,
    // above, below, then the corners. With a symbol of 12 and a text 40 wide, away is 10 and the
    // middle lies 30 to the right, so the text begins 4 pixels beside the dot.
    const QPointF places[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}, {1, -1}, {-1, -1}, {1, 1}, {-1, 1}};
    QRectF best;
    int fewest = INT_MAX;
    for (const QPointF& side : places) {
      const double slant = side.x() != 0 && side.y() != 0 ? 0.75 : 1;
      const QPointF middle =
          node.at + QPointF(side.x() * (away * slant + width / 2), side.y() * (away * slant + height / 2));
      const QRectF place(middle.x() - width / 2, middle.y() - height / 2, width, height);
      if (!free.contains(place) || std::any_of(taken.begin(), taken.end(),
                                               [&](const QRectF& other) { return other.intersects(place); }))
        continue;
      const QLineF edges[] = {{place.topLeft(), place.topRight()},
                              {place.bottomLeft(), place.bottomRight()},
                              {place.topLeft(), place.bottomLeft()},
                              {place.topRight(), place.bottomRight()}};
      int crossed = 0;
      for (const QLineF& arrow : arrows)
        crossed += std::any_of(std::begin(edges), std::end(edges), [&](const QLineF& edge) {
          return arrow.intersects(edge, nullptr) == QLineF::BoundedIntersection;
        });
      if (crossed < fewest) {
        fewest = crossed;
        best = place;
      }
    }
    if (fewest == INT_MAX) continue; // no place is free
    taken.push_back(best);
    written.emplace_back(node.at, node.text);
    writeOver(canvas, font, canvas.look.text, best.center(), Qt::AlignHCenter | Qt::AlignVCenter, node.text);
  }
}

// Returns the scale that the colours were chosen with, so that a colour bar can show the same one.
Scale paintContour(Canvas& canvas, const Plane& plane, const Layer& layer) {
  Range range;
  range.add(layer.z);
  const Scale heights =
      chooseScale(canvas.chart.colours, range, std::max(canvas.chart.colourbar.height, 100), ROUND, false);
  const int width = std::max(2, int(plane.plot.width())), height = std::max(2, int(plane.plot.height()));
  const Samples samples = extended(sampleSurface(layer.x, layer.y, layer.z, plane.x.low, plane.x.high,
                                                 plane.y.low, plane.y.high, width, height));
  auto share = [&](double value) { return (value - heights.low) / (heights.high - heights.low); };
  if (samples.values.empty()) { // no surface: the points alone
    for (std::size_t i = 0; i < std::min({layer.x.size(), layer.y.size(), layer.z.size()}); ++i)
      if (finite(layer.x[i], layer.y[i]) && std::isfinite(layer.z[i]))
        paintDot(canvas, canvas.painter, plane.at(layer.x[i], layer.y[i]), 8, heightColour(share(layer.z[i])),
                 false);
    return heights;
  }
  const bool stepped = !canvas.chart.shaded;
  QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
  for (int row = 0; row < height; ++row) {
    auto* line = reinterpret_cast<QRgb*>(image.scanLine(height - 1 - row));
    for (int column = 0; column < width; ++column) {
      double value = samples.at(column, row);
      // The whole band takes the colour of its middle: with a step of 5 the value 7 becomes 7.5,
      // like all others from 5 up to 10.
      if (stepped) value = (std::floor(value / heights.step) + 0.5) * heights.step;
      // NaN marks places without a surface; they stay transparent.
      line[column] = std::isnan(value) ? 0 : heightColour(share(value)).rgb();
    }
  }
  // The samples go a little beyond the points: the area between them has a smooth border.
  auto onPlot = [&](double column, double row) {
    return QPointF(plane.plot.left() + column + 0.5, plane.plot.bottom() - row - 0.5);
  };
  QPainterPath border;
  QPolygonF area;
  for (const Place& place : samples.border) area << onPlot(place.column, place.row);
  border.addPolygon(area);
  QBrush colours(image);
  // A brush starts its image at the painter's origin, not at the shape. The shift puts it on the
  // plot, with its lower edge on the plot's lower edge.
  colours.setTransform(QTransform::fromTranslate(plane.plot.left(), plane.plot.bottom() - height));
  canvas.painter.setPen(Qt::NoPen);
  canvas.painter.setBrush(colours);
  canvas.painter.drawPath(border);
  if (!stepped) return heights;

  // Lines of equal height, cell by cell: where the level crosses two of its edges.
  constexpr int CELL = 3;
  canvas.painter.setPen(QPen(QColor(0, 0, 0, 190), 1));
  std::vector<QLineF> lines;
  for (double level : heights.ticks())
    for (int row = 0; row + CELL < height; row += CELL)
      for (int column = 0; column + CELL < width; column += CELL) {
        const QPoint corners[] = {
            {column, row}, {column + CELL, row}, {column + CELL, row + CELL}, {column, row + CELL}};
        QPointF crossings[4];
        int found = 0;
        for (int i = 0; i < 4; ++i) {
          const QPoint a = corners[i], b = corners[(i + 1) % 4];
          const double za = samples.at(a.x(), a.y()) - level, zb = samples.at(b.x(), b.y()) - level;
          // An edge is crossed when its ends lie on different sides of the level; a corner exactly
          // on it counts as above. So za and zb differ, and the division below can't be by zero.
          if (std::isnan(za) || std::isnan(zb) || (za < 0) == (zb < 0)) continue;
          // Straight interpolation along the edge: with -2 at a and 6 at b the share is 0.25, so
          // the crossing lies 0.75 pixels from a.
          crossings[found++] = QPointF(a) + QPointF(b - a) * (za / (za - zb));
        }
        // The crossings are joined in pairs in the order around the cell. Four of them give two
        // lines; one that is left over because a corner was NaN gives none.
        for (int i = 0; i + 1 < found; i += 2) {
          lines.emplace_back(onPlot(crossings[i].x(), crossings[i].y()),
                             onPlot(crossings[i + 1].x(), crossings[i + 1].y()));
        }
      }
  canvas.painter.save();
  // The samples reach beyond the border, so without the clip the lines would run out of the
  // coloured area.
  canvas.painter.setClipPath(border);
  canvas.painter.drawLines(lines.data(), int(lines.size()));
  canvas.painter.restore();
  return heights;
}

} // namespace chartkit
