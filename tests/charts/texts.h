// What a chart writes, and where: to find texts that lie over each other or leave the window.
#pragma once

#include <QPaintDevice>
#include <QPaintEngine>

#include "platform/chartkit/chartkit.h"

// Serves as paint device and paint engine in one, so a QPainter opened on it sends its drawing
// calls back to the same object. Text items are kept with their places; shapes and images are
// dropped.
class TextRecorder : public QPaintDevice, QPaintEngine {
public:
  struct Written {
    QString text;
    QPolygonF place;
  };
  std::vector<Written> texts;

  // AllFeatures makes QPainter hand its calls over without emulating them first, so a rotated text
  // still arrives as a text.
  TextRecorder(int width, int height) : QPaintEngine(AllFeatures), size_(width, height) {}

  QPaintEngine* paintEngine() const override { return const_cast<TextRecorder*>(this); }
  // A fixed 96 dpi at ratio 1 keeps fonts sized in points from depending on a screen.
  int metric(PaintDeviceMetric metric) const override {
    switch (metric) {
    case PdmWidth: return size_.width();
    case PdmHeight: return size_.height();
    case PdmDpiX:
    case PdmDpiY:
    case PdmPhysicalDpiX:
    case PdmPhysicalDpiY: return 96;
    case PdmDevicePixelRatio: return 1;
    default: return QPaintDevice::metric(metric);
    }
  }
  bool begin(QPaintDevice*) override { return true; }
  bool end() override { return true; }
  Type type() const override { return User; }
  void updateState(const QPaintEngineState&) override {}
  void drawPixmap(const QRectF&, const QPixmap&, const QRectF&) override {}
  void drawImage(const QRectF&, const QImage&, const QRectF&, Qt::ImageConversionFlags) override {}
  void drawPath(const QPainterPath&) override {}
  void drawPolygon(const QPointF*, int, PolygonDrawMode) override {}
  // The point is the left end of the baseline: with an ascent of 10 at y = 50 the place reaches
  // from 43 to 50, and what hangs below the line isn't counted.
  void drawTextItem(const QPointF& at, const QTextItem& item) override {
    // The letters themselves: without the room that a font keeps above and below.
    const QRectF place(at.x(), at.y() - 0.7 * item.ascent(), item.width(), 0.7 * item.ascent());
    // Mapped here, since the item comes in the painter's own coordinates. A turned text keeps a
    // turned outline instead of a larger upright box.
    texts.push_back({item.text(), painter()->transform().map(QPolygonF(place))});
  }

private:
  QSize size_;
};

// The texts that can't be read; empty when all is well.
inline QString unreadable(const chartkit::Chart& chart) {
  TextRecorder recorder(chart.width, chart.height);
  QPainter painter(&recorder);
  chartkit::paint(painter, chart);
  painter.end();
  QString found;
  // Half a pixel of slack on each side: a width of 400 admits -0.5 to 400.5.
  const QRectF window(-0.5, -0.5, chart.width + 1, chart.height + 1);
  for (std::size_t i = 0; i < recorder.texts.size(); ++i) {
    const auto& [text, place] = recorder.texts[i];
    if (!window.contains(place.boundingRect())) found += text + " is cut; ";
    for (std::size_t j = 0; j < i; ++j)
      if (const QRectF common = place.intersected(recorder.texts[j].place).boundingRect();
          common.width() > 0.5 && common.height() > 0.5)
        found += text + " lies over " + recorder.texts[j].text + "; ";
  }
  return found;
}
