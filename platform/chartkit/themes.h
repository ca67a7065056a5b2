// Colours and fonts.
#pragma once

#include <QColor>
#include <QFont>

#include "platform/chartkit/chartkit.h"

namespace chartkit {

struct Look {
  QColor top, bottom;           // background of the chart
  QColor paneltop, panelbottom; // of the plot area
  QColor grid, axis, label, text;
};
Look lookOf(Theme theme, bool shaded);

QColor dataColour(Theme theme, int number);
QColor colourOf(Theme theme, const Layer& layer, int number);
QColor heightColour(double share); // from 0, the lowest, to 1

QFont titleFont();
QFont boldFont();
QFont labelFont();

QString shown(const std::string& text); // as Qt takes it
double widthOf(const QFont& font, const QString& text);
// The text, or as much of it as fits, with "…" for the rest. Names often differ in their ends only: shorten
// them in the middle.
QString fitted(const QFont& font, const QString& text, double width, Qt::TextElideMode mode = Qt::ElideRight);

} // namespace chartkit
