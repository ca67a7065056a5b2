/*
 * Supplies the colours and fonts of charts and measures texts in those fonts. A layer's colour
 * goes through colourOf, which uses an exact RGB value, lightened on dark, or hands a number on to
 * dataColour, where the theme chooses the palette. Heights have a scale of their own, whatever the
 * theme. Nothing is kept between calls, so they may come in any order.
 */
#include "platform/chartkit/themes.h"

#include <QFontMetricsF>

#include <algorithm>
#include <array>

namespace chartkit {

namespace {

// Chosen so that the closest pair stays apart for normal, red-, green- and blue-blind eyes; each of the later
// ones is the farthest from all before it.
constexpr std::size_t COLOURS = 24;
constexpr std::array<QRgb, COLOURS> DATALIGHT = {0x0060B8, 0xD1600A, 0x128A5E, 0xE69F00, 0x9A5FA0, 0x56B4E9,
                                                 0x454545, 0x7A3E12, 0x330066, 0xBBAAAA, 0x551122, 0x99BB77,
                                                 0x778888, 0x3300FF, 0xBB3344, 0x006666, 0x8888FF, 0xFF66BB,
                                                 0x223300, 0x881177, 0x888844, 0xAA33FF, 0xCC7777, 0x556644};
constexpr std::array<QRgb, COLOURS> DATADARK = {0x7AA6FF, 0xDB7A1A, 0x2F9E70, 0xFCE45A, 0xA982BE, 0x8AE2FB,
                                                0xC3DCC6, 0xEFC08A, 0xDD2244, 0x777777, 0xAA22FF, 0xCC9999,
                                                0xFF22AA, 0xBBBBCC, 0x88CC00, 0xAA9955, 0x558899, 0xDDFFAA,
                                                0xFFEEEE, 0x996655, 0x8877FF, 0x777700, 0xFF88BB, 0xEE1100};

// Viridis: equally bright steps for every eye.
constexpr std::array<QRgb, 9> HEIGHTS = {0x440154, 0x472D7B, 0x3B528B, 0x2C728E, 0x21918C,
                                         0x28AE80, 0x5EC962, 0xADDC30, 0xFDE725};

// Pixels, not points, keep the size independent of the screen's resolution; the hint lets Qt
// choose another sans-serif font where none has this name.
QFont font(int pixels, bool bold) {
  QFont font("sans-serif");
  font.setStyleHint(QFont::SansSerif);
  font.setPixelSize(pixels);
  font.setBold(bold);
  return font;
}

} // namespace

// The values follow the order of Look's fields. Without shading the first four are equal, so a
// gradient between them comes out flat.
Look lookOf(Theme theme, bool shaded) {
  if (theme == DARK)
    return shaded ? Look{0x2E3137, 0x1F2226, 0x363A42, 0x2A2D33, 0x4D525B, 0x8C929C, 0xAEB4BE, 0xEDEFF2}
                  : Look{0x24272B, 0x24272B, 0x24272B, 0x24272B, 0x4D525B, 0x8C929C, 0xAEB4BE, 0xEDEFF2};
  return shaded ? Look{0xFBFBFB, 0xF1F2F3, 0xF4F4F4, 0xE6E8EB, 0xFFFFFF, 0x5A6068, 0x5A6068, 0x1B1B22}
                : Look{0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xB4B4B4, 0x5A6068, 0x5A6068, 0x1B1B22};
}

QColor dataColour(Theme theme, int number) {
  // Numbers past the palette start again: 24 gives entry 0, 25 entry 1. A negative one is raised
  // to 0 first, as the unsigned conversion would make it huge.
  const std::size_t place = std::size_t(std::max(number, 0)) % COLOURS;
  return QColor((theme == DARK ? DATADARK : DATALIGHT)[place]);
}

QColor colourOf(Theme theme, const Layer& layer, int number) {
  // A negative number can have the EXACT bit set too, so the sign decides as well.
  if (layer.colour & EXACT && layer.colour > 0) {
    constexpr int LIGHTER = 125; // per cent: they are chosen for the light theme
    const QColor colour(QRgb(layer.colour & 0xFFFFFF));
    return theme == DARK ? colour.lighter(LIGHTER) : colour;
  }
  return dataColour(theme, layer.colour == NEXTCOLOUR ? number : layer.colour);
}

QColor heightColour(double share) {
  const double place = std::clamp(share, 0.0, 1.0) * (HEIGHTS.size() - 1);
  // At share 1 the place is 8, and the lower step is held at 7 so that below + 1 still exists. A
  // share of 0.3 gives place 2.4: 0.4 of the way from 0x3B528B to 0x2C728E, or red 53, green 95
  // and blue 140.
  const std::size_t below = std::min<std::size_t>(std::size_t(place), HEIGHTS.size() - 2);
  const double part = place - double(below);
  const QColor a(HEIGHTS[below]), b(HEIGHTS[below + 1]);
  auto mix = [&](int from, int to) { return int(std::lround(from + part * (to - from))); };
  return QColor(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

QFont titleFont() {
  return font(19, true);
}
QFont boldFont() {
  return font(12, true);
}
QFont labelFont() {
  return font(11, false);
}

QString shown(const std::string& text) {
  return QString::fromStdString(text);
}

double widthOf(const QFont& font, const QString& text) {
  return QFontMetricsF(font).horizontalAdvance(text);
}

QString fitted(const QFont& font, const QString& text, double width, Qt::TextElideMode mode) {
  return QFontMetricsF(font).elidedText(text, mode, width);
}

int widestLabel(const std::vector<std::string>& labels) {
  constexpr std::size_t MANY = 2000; // only a few of them will be written
  double widest = 0;
  // From 2000 labels on some are skipped: 5000 give a step of 3, and 1667 are measured, so a wider
  // one between them can be missed.
  for (std::size_t i = 0; i < labels.size(); i += 1 + labels.size() / MANY)
    widest = std::max(widest, widthOf(labelFont(), shown(labels[i])));
  return int(std::ceil(widest));
}

} // namespace chartkit
