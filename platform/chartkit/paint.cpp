// The frame of every chart: background, title, caption, legend.
#include <QFontMetricsF>

#include "platform/chartkit/canvas.h"

namespace chartkit {

namespace {

void paintBackground(Canvas& canvas) {
  const QRectF all(0, 0, canvas.chart.width, canvas.chart.height);
  QLinearGradient gradient(0, 0, 0, canvas.chart.height);
  gradient.setColorAt(0, canvas.look.top);
  gradient.setColorAt(1, canvas.look.bottom);
  canvas.painter.fillRect(all, gradient);
}

void paintTitles(Canvas& canvas) {
  constexpr double TOP = 4, ROOM = 20;
  const Chart& chart = canvas.chart;
  auto write = [&](const std::string& text, double x, double y) {
    const QString line = fitted(titleFont(), shown(text), chart.width - ROOM);
    writeText(canvas, titleFont(), canvas.look.text, {x, y}, Qt::AlignHCenter | Qt::AlignTop, line);
  };
  if (!chart.title.empty()) write(chart.title, chart.width / 2.0, TOP);
  // In a low window the caption moves up to 26 pixels above the lower edge, so that a row of text
  // still shows.
  if (!chart.caption.empty())
    write(chart.caption, chart.captionx, std::min(chart.captiony, chart.height - 26));
}

constexpr double KEY = 14, GAP = 5, LINE = 17; // a legend's key, the room behind it, the height of a row
// Converted to the greatest std::size_t, so it can't be the index of a layer. Check for it before
// using Entry::layer as an index.
constexpr std::size_t REST = -1;               // stands for the entries that found no room

struct Entry {
  std::size_t layer;
  QString text;
  QRectF place;
};

// In one row when there is room, else in columns; what finds no room is counted in the last place.
std::vector<Entry> legendOf(const Chart& chart) {
  constexpr double BETWEEN = 14, SHORTENED = 200, SHORTEST = 100;
  std::vector<Entry> entries;
  // Layers without a name get no entry, so the position of an entry isn't the index of its layer.
  for (std::size_t i = 0; i < chart.layers.size(); ++i)
    if (!chart.layers[i].name.empty()) entries.push_back({i, shown(chart.layers[i].name), {}});
  // Before any cutting: a reversed legend loses the first layers when room runs out, not the last.
  if (chart.legendreversed) std::reverse(entries.begin(), entries.end());
  if (entries.empty()) return entries;

  // A quarter of the width, or 100 pixels if that is more, but then no more than 40%: 600 gives
  // 150, 300 gives 100, 200 gives 80.
  const double beside = std::max(chart.width * 0.25, std::min(chart.width * 0.4, 100.0));
  const double room = chart.legenddown ? beside : std::max(chart.width - chart.legendx - 10.0, SHORTEST);
  const double top = chart.title.empty() ? chart.legendy : std::max(chart.legendy, 28); // below the title
  const double height = chart.legenddown ? chart.height - top - 8.0 : chart.height * 0.25;
  // Rows that fit, at least one: a chart 400 high without legenddown has 100 pixels for them,
  // int(5.88) = 5.
  const std::size_t mostrows = std::max(1, int(height / LINE));
  double sum = 0, widest = 0;
  for (Entry& entry : entries) {
    entry.place = QRectF(0, 0, KEY + GAP + widthOf(boldFont(), entry.text) + 1, LINE);
    sum += entry.place.width() + BETWEEN;
    widest = std::max(widest, entry.place.width());
  }
  if (!chart.legenddown && sum - BETWEEN <= room) {
    double x = chart.legendx;
    for (Entry& entry : entries) {
      entry.place.moveTo(x, top);
      x += entry.place.width() + BETWEEN;
    }
    return entries;
  }
  widest = std::min(widest, room);
  // n columns need n widths and n - 1 gaps, hence the gap added to the room. It reads `widest` by
  // reference, so each call follows the shrinking below: with 500 pixels, a width of 200 gives 2
  // columns, one of 145.8 gives 3.
  auto columns = [&] {
    return chart.legenddown ? 1
                            : std::max<std::size_t>(1, std::size_t((room + BETWEEN) / (widest + BETWEEN)));
  };
  // First a cap, then steps of 10% until the entries fit or the width is down to SHORTEST. The
  // last step may go a little below it.
  if (entries.size() > mostrows * columns()) widest = std::min(widest, SHORTENED);
  while (!chart.legenddown && entries.size() > mostrows * columns() && widest > SHORTEST) widest *= 0.9;
  const std::size_t across = columns(), places = mostrows * across;
  if (entries.size() > places) {
    // The last place goes to the count, so it stands for one more entry than was cut: 13 entries
    // in 10 places show 9 and "and 4 more". A single place counts them all.
    const std::size_t more = entries.size() - places + 1;
    entries.resize(places);
    entries.back().layer = REST;
    entries.back().text = QString(places > 1 ? "and %1 more" : "%1 series").arg(more);
    widest = std::max(widest, widthOf(boldFont(), entries.back().text) + 1);
  }
  // legendx is the right edge of a legend that goes down, else the left one.
  const double left = chart.legenddown ? chart.legendx - widest : chart.legendx;
  for (std::size_t i = 0; i < entries.size(); ++i)
    entries[i].place =
        QRectF(left + double(i % across) * (widest + BETWEEN), top + double(i / across) * LINE, widest, LINE);
  return entries;
}

void paintKey(Canvas& canvas, const Layer& layer, const QColor& colour, QRectF place) {
  QPainter& painter = canvas.painter;
  const QPointF middle = place.center();
  painter.setPen(Qt::NoPen);
  painter.setBrush(colour);
  if (layer.kind == Layer::LINE) {
    painter.setPen(QPen(colour, layer.linewidth));
    painter.drawLine(QPointF(place.left(), middle.y()), QPointF(place.right(), middle.y()));
  } else if (layer.kind == Layer::POINTS) {
    painter.drawEllipse(middle, 4, 4);
  } else {
    painter.drawRoundedRect(QRectF(middle.x() - 5, middle.y() - 5, 10, 10), 1.5, 1.5);
  }
}

} // namespace

// `at` is the point that the flags refer to: with AlignRight the text ends there, with
// AlignHCenter it is halved by it, otherwise it begins there; the same goes for the height.
// writeText and writeOver both measure here, so patch and text agree.
QRectF textPlace(const QFont& font, QPointF at, int flags, const QString& text) {
  const QFontMetricsF metrics(font);
  const double width = metrics.horizontalAdvance(text) + 1, height = metrics.height();
  const double x = flags & Qt::AlignRight ? -width : flags & Qt::AlignHCenter ? -width / 2 : 0;
  const double y = flags & Qt::AlignBottom ? -height : flags & Qt::AlignVCenter ? -height / 2 : 0;
  return QRectF(at + QPointF(x, y), QSizeF(width, height));
}

void writeText(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, int flags,
               const QString& text, double angle) {
  QPainter& painter = canvas.painter;
  painter.save();
  // The origin moves to the anchor, so the text turns about that point and textPlace gets an empty
  // one. restore() undoes this along with font and pen.
  painter.translate(at);
  if (angle != 0) painter.rotate(angle);
  painter.setFont(font);
  painter.setPen(colour);
  painter.drawText(textPlace(font, {}, flags, text), Qt::AlignLeft | Qt::AlignVCenter | Qt::TextDontClip,
                   text);
  painter.restore();
}

// Puts a patch of 70% opacity behind the text to keep it readable over lines. The painter is left
// without a pen and with the patch as its brush.
void writeOver(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, int flags,
               const QString& text) {
  QColor patch = canvas.look.paneltop;
  patch.setAlphaF(0.7F);
  canvas.painter.setPen(Qt::NoPen);
  canvas.painter.setBrush(patch);
  canvas.painter.drawRoundedRect(textPlace(font, at, flags, text).adjusted(-1, 1, 1, -1), 3, 3);
  writeText(canvas, font, colour, at, flags, text);
}

// Lays the legend out just as paintLegend does, so that plots can keep clear of it. Without
// entries the result is a null rectangle with its bottom at 0.
QRectF legendArea(const Chart& chart) {
  QRectF area;
  for (const Entry& entry : legendOf(chart)) area |= entry.place;
  return area;
}

void paintLegend(Canvas& canvas) {
  for (const Entry& entry : legendOf(canvas.chart)) {
    QRectF place = entry.place;
    if (entry.layer != REST) {
      paintKey(canvas, canvas.chart.layers[entry.layer], canvas.colour(entry.layer),
               QRectF(place.topLeft(), QSizeF(KEY, LINE)));
      place.setLeft(place.left() + KEY + GAP);
    }
    writeText(canvas, boldFont(), canvas.look.text, {place.left(), place.center().y()},
              Qt::AlignLeft | Qt::AlignVCenter,
              entry.layer == REST ? entry.text
                                  : fitted(boldFont(), entry.text, place.width(), Qt::ElideMiddle));
  }
}

void paintColourBar(Canvas& canvas, const Scale& heights, bool stepped, const QRectF& box) {
  if (box.width() < 1 || box.height() < 2) return;
  const std::vector<double> ticks = heights.ticks();
  for (int y = 0; y < box.height(); ++y) {
    // The value at the middle of the pixel row, from the top down: from 0 to 10 over 100 pixels,
    // row 0 has 9.95.
    double value = heights.low + (heights.high - heights.low) * (box.height() - y - 0.5) / box.height();
    // One colour for a whole step, that of its middle: with steps of 2, 9.95 becomes 9.
    if (stepped) value = (std::floor(value / heights.step) + 0.5) * heights.step;
    canvas.painter.fillRect(QRectF(box.left(), box.top() + y, box.width(), 1),
                            heightColour((value - heights.low) / (heights.high - heights.low)));
  }
  // A surface has its own numbers to the right of the bar.
  const bool left = canvas.chart.layers[0].kind == Layer::SURFACE;
  const double side = left ? box.left() : box.right(), out = left ? -1 : 1;
  const double room = left ? side : canvas.chart.width - side;
  double widest = 0;
  for (double tick : ticks)
    widest = std::max(widest, widthOf(labelFont(), shown(tickText(canvas.chart.colours, heights, tick))));
  if (widest + 8 > room) return; // the axis has the same numbers
  for (double tick : ticks) {
    const double y = heights.place(tick, box.bottom(), box.top());
    const QString text = shown(tickText(canvas.chart.colours, heights, tick));
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(side, y), QPointF(side + 3 * out, y));
    writeText(canvas, labelFont(), canvas.look.label, {side + 6 * out, y},
              (left ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter, text);
  }
  // The title stands behind the numbers, so it needs 16 pixels more than they do.
  if (!canvas.chart.colours.title.empty() && widest + 24 < room)
    writeText(canvas, boldFont(), canvas.look.text, {side + out * (16 + widest), box.center().y()},
              Qt::AlignHCenter | Qt::AlignVCenter,
              fitted(boldFont(), shown(canvas.chart.colours.title), box.height()), 90 * out);
}

// Replaces {name} and {name|gN} by what `fields` returns; N is the number of digits, 7 if not
// given. For "y: {y|g3}!" it asks for ("y", 3). From a brace that isn't closed on, the text stays
// as it is.
std::string filled(const std::string& tip, const Fields& fields) {
  std::string text;
  std::size_t at = 0;
  while (at < tip.size()) {
    // Searching from the opening brace on keeps a stray } in front of it from ending the name.
    const std::size_t open = tip.find('{', at), close = tip.find('}', open == tip.npos ? at : open);
    if (open == tip.npos || close == tip.npos) break;
    text += tip.substr(at, open - at);
    std::string name = tip.substr(open + 1, close - open - 1);
    int digits = 7;
    if (std::size_t bar = name.find("|g"); bar != name.npos) {
      digits = std::atoi(name.c_str() + bar + 2);
      name.resize(bar);
    }
    text += fields(name, digits);
    at = close + 1;
  }
  return text + tip.substr(std::min(at, tip.size()));
}

// The text is made at once, so `fields` may refer to locals of the caller.
void addSpot(Canvas& canvas, const QPolygonF& shape, const Fields& fields) {
  if (!canvas.chart.tip.empty()) canvas.spots.push_back({shape, filled(canvas.chart.tip, fields)});
}

QPolygonF square(QPointF middle, double size) {
  return QPolygonF(QRectF(middle.x() - size / 2, middle.y() - size / 2, size, size));
}

std::vector<Spot> paint(QPainter& painter, const Chart& chart, Theme theme) {
  Canvas canvas{painter, chart, theme, lookOf(theme, chart.shaded), {}};
  painter.save();
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setRenderHint(QPainter::TextAntialiasing);
  paintBackground(canvas);
  paintTitles(canvas);
  // The first layer alone decides how the chart is painted; without layers it is treated as a line
  // chart.
  const Layer::Kind kind = chart.layers.empty() ? Layer::LINE : chart.layers[0].kind;
  if (kind == Layer::SLICES)
    paintSlices(canvas);
  else if (kind == Layer::SPOKES)
    paintSpokes(canvas);
  else if (kind == Layer::SURFACE)
    paintSurface(canvas);
  else
    paintPlane(canvas);
  if (kind != Layer::SLICES && kind != Layer::SURFACE && kind != Layer::CONTOUR) paintLegend(canvas);
  painter.restore();
  // canvas.spots is a member, so without std::move it would be copied.
  return std::move(canvas.spots);
}

} // namespace chartkit
