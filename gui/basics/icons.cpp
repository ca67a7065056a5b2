/*
 * Wraps an SVG from the resources in an icon engine that keeps the drawing as text rather than as
 * pixels. Each painting renders that text anew, with currentColor replaced by the palette's colour
 * for the mode.
 */
#include "gui/basics/icons.h"

#include <QApplication>
#include <QFile>
#include <QIconEngine>
#include <QPainter>
#include <QPalette>
#include <QSvgRenderer>

namespace {

class LineDrawing : public QIconEngine {
public:
  explicit LineDrawing(QByteArray drawing) : drawing_(std::move(drawing)) {}

  QIconEngine* clone() const override { return new LineDrawing(drawing_); }

  // The colour is looked up at each painting, as the desktop may change from light to dark.
  void paint(QPainter* painter, const QRect& place, QIcon::Mode mode, QIcon::State) override {
    auto group = mode == QIcon::Disabled ? QPalette::Disabled : QPalette::Active;
    QByteArray colour = QApplication::palette().color(group, QPalette::WindowText).name().toUtf8();
    // Replaces in a copy, as drawing_ has to keep currentColor for the next painting.
    QSvgRenderer(QByteArray(drawing_).replace("currentColor", colour)).render(painter, place);
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    QPixmap picture(size);
    // A new QPixmap starts with undefined pixels, and the drawing need not cover them all.
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    paint(&painter, picture.rect(), mode, state);
    return picture;
  }

private:
  QByteArray drawing_;
};

} // namespace

QIcon commandIcon(const QString& name) {
  QFile file(":/icons/" + name + ".svg");
  return file.open(QFile::ReadOnly) ? QIcon(new LineDrawing(file.readAll())) : QIcon();
}
