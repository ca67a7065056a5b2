/*
 * Shows one chart in a document window. The constructor prepares the data and tries a build, and
 * the resulting message_ decides from then on whether a chart is drawn or the reason why there is
 * none. The screen is painted from a cached image; a new size or palette empties it, and the next
 * paint event renews it together with the spots that tooltips search. Copying and printing build
 * the chart again from ready_ in light colours and leave that cache alone.
 */
#include "gui/charts/chart_window.h"

#include <QApplication>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QHelpEvent>
#include <QMenu>
#include <QMessageBox>
#include <QPrinter>
#include <QTimer>
#include <QToolTip>

#include <new>

#include "gui/basics/desk.h"

namespace {

// "Production plan (bar)". Charts of a solution all have the model's title: these go by what they show.
QString subjectOf(const ChartData& data) {
  QStringList legends;
  for (const std::string& legend : data.legends)
    if (!legend.empty()) legends << QString::fromStdString(legend);
  // A builder chart with the legends "", "A" and "B" becomes "A, B (bar)"; without title and
  // legends only the type is left.
  const QString title = QString::fromStdString(data.title),
                name = data.fromBuilder || title.isEmpty() ? legends.join(", ") : title,
                type = QString(CHARTKINDS[data.type].word).toLower();
  return name.isEmpty() ? type : name + " (" + type + ')';
}

} // namespace

ChartWindow::ChartWindow(ChartData data) : Document(WINDOW_CHART), given_(std::move(data)) {
  setMinimumSize(120, 90);
  setFocusPolicy(Qt::StrongFocus);
  modelName = QString::fromStdString(given_.source);
  subject = subjectOf(given_);
  updateTitle();
  prepareData();
}

// Once, and not while painting: what is wrong is told once, too.
void ChartWindow::prepareData() {
  // build() can still refuse what prepare() accepted, so a chart is built at a nominal size and
  // thrown away. describe() relies on this when it ignores the message.
  try {
    message_ = prepare(given_, ready_);
    chartkit::Chart chart;
    if (message_ == CHART_FINE) message_ = build(ready_, 800, 560, logicalDpiX(), chart);
  } catch (const std::bad_alloc&) {
    message_ = CHART_NOMEMORY;
  }
  if (message_ == CHART_FINE) return;
  // Waits for the event loop, so the constructor has finished before a box opens. With this as the
  // context, the call is dropped if the window is deleted first.
  QTimer::singleShot(0, this, [this] {
    // Shared by all chart windows. The box deletes itself on closing, which sets the QPointer to
    // null, so no dangling pointer is asked for its text.
    static QPointer<QMessageBox> last; // a run may draw many, and each window shows its message, too
    if (last && last->isVisible() && last->text() == problem()) return;
    auto* box = new QMessageBox(QMessageBox::Warning, "TALMO", problem(), QMessageBox::Ok, this);
    last = box;
    box->setInformativeText(name());
    box->setAttribute(Qt::WA_DeleteOnClose);
    box->open();
  });
}

QString ChartWindow::problem() const {
  // The sender's own sentence goes before the text of message_.
  if (!given_.missing.empty()) return QString::fromStdString(given_.missing);
  const bool noSlices = given_.type == PIE && (message_ == CHART_UNFORMATTED || message_ == CHART_BADVALUE);
  return chartMessageText(message_) + QString(noSlices ? " A pie needs values above 0, and none below." : "");
}

QString ChartWindow::name() const {
  const QString title = QString::fromStdString(given_.title), type = CHARTKINDS[given_.type].word;
  return title.isEmpty() ? type + " chart" : QString("%1 chart \"%2\"").arg(type, title);
}

chartkit::Theme ChartWindow::theme() const {
  return palette().window().color().lightness() < palette().windowText().color().lightness()
             ? chartkit::DARK
             : chartkit::LIGHT;
}

chartkit::Chart ChartWindow::describe() const {
  chartkit::Chart chart;
  (void)build(ready_, width(), height(), logicalDpiX(), chart); // it could be built before
  return chart;
}

QImage ChartWindow::picture(chartkit::Theme theme, std::vector<chartkit::Spot>& spots) const {
  const double scale = devicePixelRatioF();
  // The image has device pixels, but the painter works in window coordinates: 400 by 300 at a
  // ratio of 2 gives 800 by 600 pixels. The spots therefore fit the mouse positions in tipAt().
  QImage picture(size() * scale, QImage::Format_RGB32);
  picture.setDevicePixelRatio(scale);
  QPainter painter(&picture);
  spots = chartkit::paint(painter, describe(), theme);
  return picture;
}

void ChartWindow::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  if (message_ != CHART_FINE) {
    painter.fillRect(rect(), palette().window());
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(rect().adjusted(20, 20, -20, -20), Qt::AlignCenter | Qt::TextWordWrap,
                     name() + ":\n" + problem());
    return;
  }
  if (picture_.isNull()) picture_ = picture(theme(), spots_);
  painter.drawImage(0, 0, picture_);
}

void ChartWindow::resizeEvent(QResizeEvent*) {
  picture_ = {};
}

void ChartWindow::changeEvent(QEvent* event) {
  if (event->type() == QEvent::PaletteChange) picture_ = {};
  Document::changeEvent(event);
}

QString ChartWindow::tipAt(const QPoint& place) const {
  // Backwards, so that where shapes overlap the spot listed last wins.
  for (std::size_t i = spots_.size(); i-- > 0;)
    if (spots_[i].shape.containsPoint(place, Qt::OddEvenFill)) return QString::fromStdString(spots_[i].tip);
  return {};
}

bool ChartWindow::event(QEvent* event) {
  if (event->type() != QEvent::ToolTip) return Document::event(event);
  auto* help = static_cast<QHelpEvent*>(event);
  const QString tip = tipAt(help->pos());
  tip.isEmpty() ? QToolTip::hideText() : QToolTip::showText(help->globalPos(), tip, this);
  return true;
}

std::optional<CommandState> ChartWindow::state(Command command) const {
  switch (command) {
  case Command::Copy:
  case Command::Print:
  case Command::PrintPreview: return CommandState{message_ == CHART_FINE};
  default: return {};
  }
}

bool ChartWindow::perform(Command command) {
  if (command != Command::Copy) return false;
  // A list of its own: spots_ has to go on matching the picture on the screen.
  std::vector<chartkit::Spot> spots;
  QApplication::clipboard()->setImage(picture(chartkit::LIGHT, spots)); // for papers, like printing
  return true;
}

// Nine tenths of the page at the most, in the middle, with the light colours.
void ChartWindow::print(QPrinter& printer) {
  if (message_ != CHART_FINE) return;
  constexpr double SHARE = 0.9;
  QPainter painter(&printer);
  const QRectF page = printer.pageRect(QPrinter::DevicePixel);
  // The smaller ratio keeps the proportions. A window of 800 by 560 on a page of 1000 by 1400 gets
  // 0.9 * 1.25 = 1.125, so the chart takes 900 by 630 and starts at (50, 385). The shift is in
  // page pixels and must come before the scaling.
  const double scale = SHARE * std::min(page.width() / width(), page.height() / height());
  painter.translate((page.width() - width() * scale) / 2, (page.height() - height() * scale) / 2);
  painter.scale(scale, scale);
  chartkit::paint(painter, describe(), chartkit::LIGHT);
}

void ChartWindow::contextMenuEvent(QContextMenuEvent* event) {
  QMenu menu;
  menu.addAction(desk().action(Command::Copy));
  menu.addSeparator();
  menu.addAction(desk().action(Command::PrintPreview));
  menu.addAction(desk().action(Command::Print));
  menu.addSeparator();
  menu.addAction("C&lose", desk().action(Command::Close), &QAction::trigger); // the usual C is that of Copy
  menu.addAction(desk().action(Command::CloseAllExceptThis));
  menu.exec(event->globalPos());
}
