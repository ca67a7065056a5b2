// Paints charts: one struct describes a chart, one function paints it and tells where the mouse shows what.
#pragma once

#include <QPainter>
#include <QPolygonF>

#include <cmath>
#include <string>
#include <vector>

namespace chartkit {

struct Box {
  int left = 0, top = 0, width = 0, height = 0;
};

struct Axis {
  std::string title = {};
  std::vector<std::string> labels = {}; // of the positions 0, 1, 2 …; none: the axis shows numbers
  double low = NAN, high = NAN;         // its ends; NAN: chosen from the data
  double step = 0;                      // between ticks; 0: a round value
  int spacing = 40;                     // least pixels between ticks
  std::string unit = {};                // behind each number: "%"
  bool shown = true;
  bool whole = false; // labels that don't fit are left out, not shortened
};

enum { NEXTCOLOUR = -1, EXACT = 0x1000000 }; // a data colour by its number, or EXACT | 0xRRGGBB

// Values that are NAN leave a gap.
struct Layer {
  enum Kind { BARS, LINE, POINTS, ARROWS, CONTOUR, SLICES, SPOKES, SURFACE } kind = LINE;
  std::string name = {};                      // its entry in the legend; none: no entry
  std::vector<double> x = {}, y = {}, z = {}; // no x: the positions 0, 1, 2 …
  std::vector<double> endx = {}, endy = {};   // ARROWS: where they point
  std::vector<double> diameters = {};         // POINTS: in pixels, one each
  std::vector<std::string> texts = {};        // POINTS: beside them; SLICES: their labels
  std::vector<std::string> extra = {};        // what {field0} of a tip shows
  int colour = NEXTCOLOUR;                    // this one: the data colour with the layer's number
  int symbol = 0, linewidth = 3;
  double gap = 0;     // BARS: share of a position that stays free; ARROWS end so many pixels before the point
  bool right = false; // measured on the right-hand axis
  bool values = false; // BARS: values on top
};

struct Chart {
  int width = 0, height = 0, depth = 0; // depth: of a SURFACE's box
  Box plot, colourbar;                  // plot of SLICES, SPOKES: the square around the circle
  std::string title, caption;
  int captionx = 0, captiony = 0; // the middle of its upper edge
  Axis x, y, z, right, colours;
  std::vector<Layer> layers;      // the first stands in front
  int legendx = 50, legendy = 28; // left end; of a legend that runs down, the right end
  bool legenddown = false, legendreversed = false;
  bool shaded = true;
  std::string tip; // "{dataSetName} = ({x|g8},{value|g8})"
};

struct Spot {
  QPolygonF shape;
  std::string tip;
}; // of overlapping ones the last is on top

enum Theme { LIGHT, DARK };
std::vector<Spot> paint(QPainter&, const Chart&, Theme = LIGHT);

int widestLabel(const std::vector<std::string>&); // on an axis; of very many, about

} // namespace chartkit
