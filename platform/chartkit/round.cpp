// Pies and radars.
#include <numbers>

#include "platform/chartkit/canvas.h"

namespace chartkit {

using std::numbers::pi;

namespace {

struct Label {
  QString text;
  QPointF edge; // on the circle
  double y;
};

// Pushes labels of one side apart until none touch, keeping them between top and bottom.
void spread(std::vector<Label>& labels, double top, double bottom) {
  constexpr double LINE = 14;
  std::sort(labels.begin(), labels.end(), [](const Label& a, const Label& b) { return a.y < b.y; });
  double free = top;
  for (Label& label : labels) free = (label.y = std::max(label.y, free)) + LINE;
  free = bottom;
  for (std::size_t i = labels.size(); i-- > 0;) free = (labels[i].y = std::min(labels[i].y, free)) - LINE;
}

void paintSide(Canvas& canvas, std::vector<Label>& labels, QPointF middle, double radius, double out) {
  constexpr double ARM = 26, FOOT = 8;
  spread(labels, 34, canvas.chart.captiony > 0 ? canvas.chart.captiony - 8 : canvas.chart.height - 10);
  for (const Label& label : labels) {
    const double x = middle.x() + out * (radius + ARM) * (label.y < middle.y() - radius ? 0.5 : 1);
    const QPointF knee(std::max(out * (x - middle.x()), out * (label.edge.x() - middle.x()) + FOOT) * out +
                           middle.x(),
                       label.y);
    canvas.painter.setPen(QPen(canvas.look.axis, 1));
    const QPointF line[] = {label.edge, knee, knee + QPointF(out * FOOT, 0)};
    canvas.painter.drawPolyline(line, 3);
    const double begin = knee.x() + out * (FOOT + 4);
    const double room = out > 0 ? canvas.chart.width - begin - 2 : begin - 2;
    writeText(canvas, labelFont(), canvas.look.text, {begin, label.y},
              (out > 0 ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter,
              fitted(labelFont(), label.text, room));
  }
}

} // namespace

void paintSlices(Canvas& canvas) {
  const Layer& layer = canvas.chart.layers[0];
  const QRectF square = canvas.plot();
  const QPointF middle = square.center();
  const double radius = square.width() / 2;
  double sum = 0;
  for (double value : layer.y) sum += value > 0 ? value : 0;
  if (!(sum > 0) || !std::isfinite(sum)) return;

  std::vector<Label> left, right;
  double angle = 0; // clockwise from the top
  for (std::size_t i = 0; i < layer.y.size(); i++) {
    if (!(layer.y[i] > 0)) continue;
    const double share = layer.y[i] / sum, half = angle + share * pi;
    const QColor colour = dataColour(canvas.theme, static_cast<int>(i));
    if (canvas.chart.shaded) {
      QRadialGradient gradient(middle, radius);
      gradient.setColorAt(0, colour.lighter(118));
      gradient.setColorAt(0.75, colour);
      gradient.setColorAt(1, colour.darker(125));
      canvas.painter.setBrush(gradient);
    } else {
      canvas.painter.setBrush(colour);
    }
    canvas.painter.setPen(QPen(canvas.look.top, share > 0.004 ? 1.5 : 0.3));
    const double begin = 90 - angle * 180 / pi;
    canvas.painter.drawPie(square, static_cast<int>(std::lround(begin * 16)),
                           static_cast<int>(std::lround(-share * 360 * 16)));
    QPolygonF shape{middle};
    for (double a = angle; a < angle + 2 * pi * share; a += 0.1)
      shape << middle + radius * QPointF(std::sin(a), -std::cos(a));
    shape << middle + radius * QPointF(std::sin(angle + 2 * pi * share), -std::cos(angle + 2 * pi * share));
    const std::string text = i < layer.texts.size() ? layer.texts[i] : "";
    addSpot(canvas, shape, [&](const std::string& name, int digits) {
      return name == "label" ? text : number(name == "percent" ? share * 100 : layer.y[i], digits);
    });
    const QPointF edge = middle + radius * QPointF(std::sin(half), -std::cos(half));
    if (!text.empty())
      (half < pi ? right : left).push_back({shown(text), edge, edge.y() + 12 * -std::cos(half)});
    angle += 2 * pi * share;
  }
  paintSide(canvas, right, middle, radius, 1);
  paintSide(canvas, left, middle, radius, -1);
}

void paintSpokes(Canvas& canvas) {
  const Chart& chart = canvas.chart;
  const QPointF middle = canvas.plot().center();
  const double radius = canvas.plot().width() / 2;
  std::size_t spokes = 0;
  Range range;
  for (const Layer& layer : chart.layers) {
    spokes = std::max(spokes, layer.y.size());
    range.add(layer.y);
  }
  if (spokes == 0) return;
  const Scale scale = chooseScale({.spacing = 28}, range, radius, ROUND, true);
  auto at = [&](std::size_t spoke, double value) {
    const double angle = 2 * pi * static_cast<double>(spoke) / static_cast<double>(spokes);
    return middle + scale.place(value, 0, radius) * QPointF(std::sin(angle), -std::cos(angle));
  };
  auto ring = [&](double value) {
    QPolygonF polygon;
    for (std::size_t i = 0; i < spokes; i++) polygon << at(i, value);
    return polygon;
  };

  canvas.painter.setBrush(canvas.look.paneltop);
  canvas.painter.setPen(Qt::NoPen);
  canvas.painter.drawPolygon(ring(scale.high));
  canvas.painter.setBrush(Qt::NoBrush);
  canvas.painter.setPen(QPen(canvas.theme == DARK ? canvas.look.grid : QColor(0xC4C7CC), 1));
  for (double tick : scale.ticks()) canvas.painter.drawPolygon(ring(tick));
  for (std::size_t i = 0; i < spokes; i++) canvas.painter.drawLine(middle, at(i, scale.high));

  for (std::size_t l = chart.layers.size(); l-- > 0;) {
    const Layer& layer = chart.layers[l];
    const QColor colour = canvas.colour(l);
    QColor inside = colour;
    inside.setAlphaF(0.28F);
    QPolygonF polygon;
    for (std::size_t i = 0; i < layer.y.size(); i++)
      polygon << at(i, std::isfinite(layer.y[i]) ? layer.y[i] : scale.low);
    canvas.painter.setBrush(inside);
    canvas.painter.setPen(QPen(colour, layer.linewidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    canvas.painter.drawPolygon(polygon);
    for (std::size_t i = 0; i < layer.y.size(); i++)
      addSpot(canvas, square(polygon[static_cast<int>(i)], 12), [&](const std::string& name, int digits) {
        if (name == "dataSetName") return layer.name;
        if (name == "label") return i < chart.x.labels.size() ? chart.x.labels[i] : std::string();
        return number(layer.y[i], digits);
      });
  }
  for (double tick : scale.ticks())
    writeText(canvas, labelFont(), canvas.look.label, at(0, tick) - QPointF(5, 0),
              Qt::AlignRight | Qt::AlignVCenter, shown(number(tick)));
  for (std::size_t i = 0; i < std::min(spokes, chart.x.labels.size()); i++) {
    const double angle = 2 * pi * static_cast<double>(i) / static_cast<double>(spokes),
                 side = std::sin(angle);
    const QPointF place = middle + (radius + 8) * QPointF(side, -std::cos(angle));
    const int flags = (side > 0.1    ? Qt::AlignLeft
                       : side < -0.1 ? Qt::AlignRight
                                     : Qt::AlignHCenter) |
                      (std::cos(angle) > 0.9    ? Qt::AlignBottom
                       : std::cos(angle) < -0.9 ? Qt::AlignTop
                                                : Qt::AlignVCenter);
    const double room = side > 0.1    ? chart.width - place.x() - 4
                        : side < -0.1 ? place.x() - 4
                                      : 2 * std::min(place.x(), chart.width - place.x());
    writeText(canvas, boldFont(), canvas.look.text, place, flags,
              fitted(boldFont(), shown(chart.x.labels[i]), room));
  }
}

} // namespace chartkit
