// What the painters of all kinds of charts share.
#pragma once

#include <functional>
#include <optional>

#include "platform/chartkit/axes.h"
#include "platform/chartkit/themes.h"

namespace chartkit {

struct Canvas {
  QPainter& painter;
  const Chart& chart;
  Theme theme;
  Look look;
  std::vector<Spot> spots;

  QRectF plot() const {
    return QRectF(chart.plot.left, chart.plot.top, std::max(chart.plot.width, 0),
                  std::max(chart.plot.height, 0));
  }
  QColor colour(std::size_t layer) const { return colourOf(theme, chart.layers[layer], int(layer)); }
};

// Fields of a tip by their names, as in "{value|g8}".
using Fields = std::function<std::string(const std::string& name, int digits)>;
std::string filled(const std::string& tip, const Fields& fields);
void addSpot(Canvas& canvas, const QPolygonF& shape, const Fields& fields);
QPolygonF square(QPointF middle, double size);

// Text around a point: aligned as the flags say, turned clockwise around it.
void writeText(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, int flags,
               const QString& text, double angle = 0);
// Where such a text stands, when it isn't turned.
QRectF textPlace(const QFont& font, QPointF at, int flags, const QString& text);
// The same on a patch of the background, so that it can be read on top of lines and areas.
void writeOver(Canvas& canvas, const QFont& font, const QColor& colour, QPointF at, int flags,
               const QString& text);

// Where a legend's keys come from: BARS and SLICES are squares, lines dashes, points dots.
void paintLegend(Canvas& canvas);
QRectF legendArea(const Chart& chart);
void paintColourBar(Canvas& canvas, const Scale& heights, bool stepped, const QRectF& place);

// A line through all points, however jagged; a dot when all are at one place.
void strokeLine(QPainter& painter, const std::vector<QPointF>& points, const QColor& colour, double width);

void paintPlane(Canvas& canvas);   // everything over an x and a y axis
void paintSlices(Canvas& canvas);  // a pie
void paintSpokes(Canvas& canvas);  // a radar
void paintSurface(Canvas& canvas); // three axes

} // namespace chartkit
