// A plot area with an x and a y axis: where values stand on it.
#pragma once

#include "platform/chartkit/canvas.h"

namespace chartkit {

struct Plane {
  QRectF plot;
  Scale x, y, right;
  bool second = false;     // something is measured on the right
  bool categories = false; // x counts positions, each with room of its own
  int positions = 0;

  double across(double value) const { return x.place(value, plot.left(), plot.right()); }
  double up(double value, bool onRight = false) const {
    return (onRight ? right : y).place(value, plot.bottom(), plot.top());
  }
  QPointF at(double valuex, double valuey, bool onRight = false) const {
    return {across(valuex), up(valuey, onRight)};
  }
};

Plane planeOf(const Chart& chart);
void paintPanel(Canvas& canvas, const Plane& plane);
void paintGrid(Canvas& canvas, const Plane& plane, const QColor& colour);
void paintAxes(Canvas& canvas, const Plane& plane);

// The x value of a layer's point; its position where it has none.
inline double xOf(const Layer& layer, std::size_t i) {
  return layer.x.empty() ? double(i) : layer.x[i];
}

void paintBars(Canvas& canvas, const Plane& plane);
void paintBarValues(Canvas& canvas, const Plane& plane); // in front of all else
void paintLine(Canvas& canvas, const Plane& plane, std::size_t layer);
void paintPoints(Canvas& canvas, const Plane& plane, std::size_t layer);
void paintArrows(Canvas& canvas, const Plane& plane, std::size_t layer);
void paintPointTexts(Canvas& canvas, const Plane& plane); // of all layers, where they cover least
Scale paintContour(Canvas& canvas, const Plane& plane, const Layer& layer);

} // namespace chartkit
