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
  if (!chart.caption.empty()) write(chart.caption, chart.captionx, chart.captiony);
}

struct Entry {
  std::size_t layer;
  QString name;
  double width;
};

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

void writeText(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, int flags,
               const QString& text, double angle) {
  const QFontMetricsF metrics(font);
  const double width = metrics.horizontalAdvance(text) + 1, height = metrics.height();
  const double x = flags & Qt::AlignRight ? -width : flags & Qt::AlignHCenter ? -width / 2 : 0;
  const double y = flags & Qt::AlignBottom ? -height : flags & Qt::AlignVCenter ? -height / 2 : 0;
  QPainter& painter = canvas.painter;
  painter.save();
  painter.translate(at);
  if (angle != 0) painter.rotate(angle);
  painter.setFont(font);
  painter.setPen(colour);
  painter.drawText(QRectF(x, y, width, height), Qt::AlignLeft | Qt::AlignVCenter | Qt::TextDontClip, text);
  painter.restore();
}

void paintLegend(Canvas& canvas) {
  constexpr double KEY = 14, GAP = 5, BETWEEN = 14, LINE = 17;
  constexpr int ROWS = 2;
  const Chart& chart = canvas.chart;
  const QFont font = boldFont();
  std::vector<Entry> entries;
  for (std::size_t i = 0; i < chart.layers.size(); i++)
    if (!chart.layers[i].name.empty()) entries.push_back({i, shown(chart.layers[i].name), 0});
  if (chart.legendreversed) std::reverse(entries.begin(), entries.end());
  if (entries.empty()) return;

  const double room = chart.legenddown ? chart.width * 0.25 : chart.width - chart.legendx - 10.0;
  // Names that are too long for two rows are cut, all at the same length.
  auto measure = [&](double longest) {
    int rows = 1;
    double x = 0;
    for (Entry& entry : entries) {
      entry.width = KEY + GAP + std::min(widthOf(font, entry.name) + 1, longest);
      if (x > 0 && x + entry.width > room) {
        rows++;
        x = 0;
      }
      x += entry.width + BETWEEN;
    }
    return rows;
  };
  double longest = room - KEY - GAP;
  if (measure(longest) > ROWS && !chart.legenddown)
    for (longest = std::min(longest, 200.0); longest > 60 && measure(longest) > ROWS;) longest *= 0.9;
  measure(std::max(longest, 10.0));

  double x = chart.legendx, y = chart.legendy;
  if (chart.legenddown) {
    double widest = 0;
    for (const Entry& entry : entries) widest = std::max(widest, entry.width);
    x -= widest;
  }
  const double begin = x;
  int row = 1;
  for (const Entry& entry : entries) {
    const double end = chart.height - LINE;
    if (!chart.legenddown && x > begin && x - begin + entry.width > room) {
      if (++row > ROWS) { // more than a legend can tell apart
        writeText(canvas, font, canvas.look.text, {x, y + LINE / 2}, Qt::AlignLeft | Qt::AlignVCenter, "…");
        break;
      }
      x = begin;
      y += LINE;
    }
    if (chart.legenddown && y > end) break;
    paintKey(canvas, chart.layers[entry.layer], canvas.colour(entry.layer), QRectF(x, y, KEY, LINE));
    writeText(canvas, font, canvas.look.text, {x + KEY + GAP, y + LINE / 2}, Qt::AlignLeft | Qt::AlignVCenter,
              fitted(font, entry.name, entry.width - KEY - GAP));
    chart.legenddown ? y += LINE : x += entry.width + BETWEEN;
  }
}

void paintColourBar(Canvas& canvas, const Scale& heights, bool stepped) {
  const Box& box = canvas.chart.colourbar;
  if (box.width < 1 || box.height < 2) return;
  const std::vector<double> ticks = heights.ticks();
  for (int y = 0; y < box.height; y++) {
    double value = heights.low + (heights.high - heights.low) * (box.height - y - 0.5) / box.height;
    if (stepped) value = (std::floor(value / heights.step) + 0.5) * heights.step;
    canvas.painter.fillRect(QRectF(box.left, box.top + y, box.width, 1),
                            heightColour((value - heights.low) / (heights.high - heights.low)));
  }
  // A surface has its own numbers to the right of the bar.
  const bool left = canvas.chart.layers[0].kind == Layer::SURFACE;
  const double side = left ? box.left : box.left + box.width, out = left ? -1 : 1;
  double widest = 0;
  canvas.painter.setPen(canvas.look.axis);
  for (double tick : ticks) {
    const double y = heights.place(tick, box.top + box.height, box.top);
    const QString text = shown(tickText(canvas.chart.colours, heights, tick));
    widest = std::max(widest, widthOf(labelFont(), text));
    canvas.painter.setPen(canvas.look.axis);
    canvas.painter.drawLine(QPointF(side, y), QPointF(side + 3 * out, y));
    writeText(canvas, labelFont(), canvas.look.label, {side + 6 * out, y},
              (left ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter, text);
  }
  if (!canvas.chart.colours.title.empty())
    writeText(canvas, boldFont(), canvas.look.text, {side + out * (16 + widest), box.top + box.height / 2.0},
              Qt::AlignHCenter | Qt::AlignVCenter,
              fitted(boldFont(), shown(canvas.chart.colours.title), box.height), 90 * out);
}

std::string filled(const std::string& tip, const Fields& fields) {
  std::string text;
  std::size_t at = 0;
  while (at < tip.size()) {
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
  return std::move(canvas.spots);
}

} // namespace chartkit
