// A chart in a window of its own.
#pragma once

#include <QImage>

#include "gui/charts/chart_data.h"
#include "gui/documents/document.h"

class ChartWindow : public Document {
  Q_OBJECT
public:
  explicit ChartWindow(ChartData data);
  const ChartData& data() const { return given_; }
  ChartMessage message() const { return message_; } // CHART_FINE when it can be shown
  QString tipAt(const QPoint& place) const;

  std::optional<CommandState> state(Command command) const override;
  bool perform(Command command) override;
  void print(QPrinter& printer) override;

protected:
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void changeEvent(QEvent* event) override;
  bool event(QEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;

private:
  void prepareData();
  QString name() const;    // in messages
  QString problem() const; // why there is no chart
  QImage picture(chartkit::Theme theme, std::vector<chartkit::Spot>& spots) const;
  chartkit::Chart describe() const;
  chartkit::Theme theme() const;

  ChartData given_, ready_;
  ChartMessage message_ = CHART_FINE;
  QImage picture_; // painted anew after a change or at a new size only
  std::vector<chartkit::Spot> spots_;
};
