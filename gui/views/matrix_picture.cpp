/*
 * Draws the coefficients of a model as coloured cells and lets the user zoom, scroll, reorder,
 * copy and print them. showMatrixPicture generates the model, has readMatrix copy names and
 * coefficients out of the engine and opens a window, which then draws from its own copy. Changes
 * of the view go through show(), which keeps visible_ in bounds. layoutFor turns visible_ and a
 * size into cells, fonts and margins for painting and mouse alike, so that they agree. permute
 * goes back to the engine for a new order.
 */
#include "gui/views/matrix_picture.h"

#include <QApplication>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QFormLayout>
#include <QMenu>
#include <QPainter>
#include <QPrinter>
#include <QRubberBand>
#include <QScrollBar>

#include <cmath>
#include <limits>

#include "engine/core/numbering.h"
#include "engine/generator/read_back.h"
#include "engine/interchange/matrix_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/model_status.h"
#include "gui/basics/desk.h"
#include "gui/basics/form_dialog.h"
#include "gui/basics/number_field.h"
#include "gui/runs/model_run.h"
#include "gui/session/output.h"
#include "gui/session/session.h"

namespace {

constexpr int BAR = 12, SMALLESTNAME = 6, LARGESTNAME = 14;
// The index is the kind of order, used by titles, the context menu and permute. The sequence must
// match the ORDER_ constants, with a text for each kind up to ORDER_DECLAREDBLOCKS.
constexpr const char* ORDERS[] = {"Unpermuted",
                                  "Lower Triangular",
                                  "Block Triangular - GP1",
                                  "Block Triangular - GP2",
                                  "Block Triangular - Row Names",
                                  "Block Triangular - User Specified"};

// Sized in pixels, as it has to fit into cells. paint asks for cellheight - 4, which is -2 for
// cells 2 high; Qt refuses sizes below 1, hence the bound.
QFont nameFont(int height) {
  QFont font("monospace");
  font.setStyleHint(QFont::Monospace);
  font.setPixelSize(std::max(height, 1));
  return font;
}

// Nonlinear comes first and hides the sign. paintDense compares pixels with these very values, so
// its BLACK must stay equal to the first one here.
QRgb colourOf(const MatrixData::Entry& entry) {
  return entry.nonlinear ? 0xFF000000 : entry.value < 0 ? 0xFFD02020 : 0xFF2040D0;
}

// The last place is included. at turns a place in the picture into an index of names, since the
// order may be permuted.
int longest(const std::vector<std::string>& names, int first, int last, auto&& at) {
  std::size_t length = 0;
  for (int place = first; place <= last; ++place) length = std::max(length, names[at(place)].size());
  return int(length);
}

// On the thread that has the engine. False: the error is printed.
[[nodiscard]] bool readMatrix(ENGINESTATE& state, int kind, int blocks, MatrixData& data) {
  const GENERATEDSTATE& gen = state.gen;
  if (!gen.RBCOEF)
    if (const FAILURE failure = GETSOLVERMODEL(state)) return ERRMSH(state, failure), false;
  data.columnnames = GETNOPT(state, true);
  data.rownames = GETNOPT(state, false);
  data.columns.assign(data.columnnames.size(), {});
  auto coef = reals(state, gen.RBCOEF);
  auto row = ints(state, gen.RBROW), start = ints(state, gen.RBCOLSTART);
  const bool maximise = MAXIMISES(state);
  // The starts are used from index 1: column j runs from start[j + 1] up to, but not including,
  // start[j + 2].
  for (std::size_t j = 0; j < data.columns.size(); ++j)
    for (int k = start[j + 1]; k < start[j + 2]; ++k) {
      // The sign marks a nonlinear coefficient, the amount is the row counted from 1. With NDUMMY
      // 1, -4 gives place 3, own row 2 and nonlinear.
      const int place = std::abs(row[k]) - 1;
      const int own = place == 0 ? 0 : place - gen.NDUMMY; // without the placeholder
      // Rows beyond the names are left out. In row 0 the sign is turned round when the model
      // maximises; the other rows keep theirs.
      if (own >= 0 && own < int(data.rownames.size()))
        data.columns[j].push_back({own, row[k] < 0, own == 0 && maximise ? -coef[k] : coef[k]});
    }
  data.kind = kind;
  data.order = {};
  if (kind == 0) return true;
  // On failure the coefficients are in data all the same, but the result is false, and permute
  // then leaves the picture without an order.
  const FAILURE failure = GETPERM(state, kind, blocks, data.order);
  if (failure != 0) ERRMSH(state, failure);
  return failure == 0;
}

} // namespace

// Names, rows of entries and their nonlinearity must agree, in the same sequence. Values don't
// count, so permute accepts a model in which just numbers have changed.
bool MatrixData::hasShapeOf(const MatrixData& other) const {
  auto alike = [](const Entry& a, const Entry& b) { return a.row == b.row && a.nonlinear == b.nonlinear; };
  return columnnames == other.columnnames && rownames == other.rownames &&
         std::equal(columns.begin(), columns.end(), other.columns.begin(), other.columns.end(),
                    [&](const std::vector<Entry>& a, const std::vector<Entry>& b) {
                      return std::equal(a.begin(), a.end(), b.begin(), b.end(), alike);
                    });
}

MatrixPicture::MatrixPicture(const QString& name, MatrixData data, TextDocument* model)
    : Document(WINDOW_PICTURE), data_(std::move(data)), model_(model),
      vertical_(new QScrollBar(Qt::Vertical, this)), horizontal_(new QScrollBar(Qt::Horizontal, this)),
      band_(new QRubberBand(QRubberBand::Rectangle, this)) {
  modelName = name;
  source = model;
  // Counts places in the current order, not indices into data_; the whole matrix is in view at
  // first.
  visible_ = QRect(0, 0, columns(), rows());
  setFocusPolicy(Qt::StrongFocus);
  // A bar moves the view and keeps its size. show() sets the bars again, but with their signals
  // blocked, so this doesn't run in a circle.
  connect(vertical_, &QScrollBar::valueChanged, this,
          [this](int row) { show(QRect(QPoint(visible_.left(), row), visible_.size())); });
  connect(horizontal_, &QScrollBar::valueChanged, this,
          [this](int column) { show(QRect(QPoint(column, visible_.top()), visible_.size())); });
  MatrixPicture::updateTitle();
}

// The base class goes first, as the order is put behind the title it leaves.
void MatrixPicture::updateTitle() {
  Document::updateTitle();
  QString order = ORDERS[data_.kind];
  if (data_.kind >= ORDER_BLOCKS) order += QString(" - %1 Blocks").arg(data_.order.blocks);
  setWindowTitle(windowTitle() + " (" + order + ")");
  Q_EMIT titleChanged();
}

// Makes a wish fit: first the size, then the position, whose limit depends on the size. Of 100
// columns, 40 from place 80 become 40 from place 60. The inner bounds of 1 and 0 serve an empty
// matrix, as the upper limit of std::clamp must not be below its lower one.
void MatrixPicture::show(QRect cells) {
  cells.setWidth(std::clamp(cells.width(), 1, std::max(columns(), 1)));
  cells.setHeight(std::clamp(cells.height(), 1, std::max(rows(), 1)));
  cells.moveLeft(std::clamp(cells.left(), 0, std::max(columns() - cells.width(), 0)));
  cells.moveTop(std::clamp(cells.top(), 0, std::max(rows() - cells.height(), 0)));
  visible_ = cells;
  placeBars();
  update();
}

// Measures without drawing or changing anything. The sequence matters: the height of a cell
// decides on row names, their width takes from the room for columns, and the width of a cell
// decides on column names.
MatrixLayout MatrixPicture::layoutFor(const QSize& size) const {
  MatrixLayout layout;
  const int shownrows = visible_.height(), showncolumns = visible_.width();
  const bool vertical = scrollBars_ && shownrows < rows(),
             horizontal = scrollBars_ && showncolumns < columns();
  const int height = size.height() - (horizontal ? BAR : 0) - 28;
  // Whole pixels per row: 500 for 60 rows give 8, and the 20 left over are split above and below.
  // For 1200 rows the result is 0, and rowsperpixel becomes 1200 / 500 + 1 = 3, so 400 pixels are
  // enough.
  layout.cellheight = std::max(height, 1) / std::max(shownrows, 1);
  if (layout.cellheight == 0) layout.rowsperpixel = shownrows / std::max(height, 1) + 1;
  if (rowNames_ && layout.cellheight >= 8) {
    const int length =
        longest(data_.rownames, visible_.top(), visible_.bottom(), [&](int p) { return data_.rowat(p); });
    // The largest font that leaves the names less than half of the width wins, measured with as
    // many M as the longest visible name has letters. If none fits, rowfont stays 0 and the names
    // are left out.
    for (int font = std::min(layout.cellheight - 2, LARGESTNAME); font >= SMALLESTNAME && layout.rowfont == 0;
         --font) {
      const int width = QFontMetrics(nameFont(font)).horizontalAdvance(QString(length, 'M'));
      if (width >= size.width() / 2 - 3) continue;
      layout.rowfont = font;
      layout.namewidth = width + 6;
    }
  }
  const int width = size.width() - layout.namewidth - (vertical ? BAR : 0) - 12;
  layout.cellwidth = std::max(width, 1) / std::max(showncolumns, 1);
  if (layout.cellwidth == 0) layout.columnsperpixel = showncolumns / std::max(width, 1) + 1;
  int band = 0;
  if (columnNames_ && layout.cellwidth >= 6) {
    const int length = longest(data_.columnnames, visible_.left(), visible_.right(),
                               [&](int p) { return data_.columnat(p); });
    // Names must fit within a cell, so a single long one in view can drop those of all columns.
    for (int font = LARGESTNAME; font >= SMALLESTNAME && layout.columnfont == 0; --font)
      if (QFontMetrics(nameFont(font)).horizontalAdvance(QString(length, 'M')) < layout.cellwidth - 2)
        layout.columnfont = font;
    if (layout.columnfont > 0) band = QFontMetrics(nameFont(layout.columnfont)).height();
  }
  // Rounded up, so that a last, partly filled pixel counts: 1201 columns at 3 per pixel need 401.
  const int matrixwidth = layout.cellwidth > 0
                              ? showncolumns * layout.cellwidth
                              : (showncolumns + layout.columnsperpixel - 1) / layout.columnsperpixel;
  const int matrixheight = layout.cellheight > 0
                               ? shownrows * layout.cellheight
                               : (shownrows + layout.rowsperpixel - 1) / layout.rowsperpixel;
  layout.matrix =
      QRect(layout.namewidth + 6 + std::max(width - matrixwidth, 0) / 2,
            std::max(band, 6) + 2 + std::max(height - matrixheight, 0) / 2, matrixwidth, matrixheight);
  return layout;
}

void MatrixPicture::placeBars() {
  const MatrixLayout layout = layoutFor(size());
  auto place = [&](QScrollBar& bar, bool needed, int all, int shown, int first, const QRect& where) {
    // Otherwise setRange and setValue could call show() through valueChanged while the bars are
    // half set. The range goes before the value, which is cut to it: 100 rows with 40 in view give
    // 0 to 60.
    const QSignalBlocker quiet(bar);
    bar.setVisible(needed);
    bar.setGeometry(where);
    bar.setRange(0, std::max(all - shown, 0));
    bar.setPageStep(shown);
    bar.setValue(first);
  };
  const QRect& matrix = layout.matrix;
  place(*vertical_, scrollBars_ && visible_.height() < rows(), rows(), visible_.height(), visible_.top(),
        QRect(matrix.right() + 5, matrix.top(), BAR, matrix.height()));
  place(*horizontal_, scrollBars_ && visible_.width() < columns(), columns(), visible_.width(),
        visible_.left(), QRect(matrix.left(), matrix.bottom() + 5, matrix.width(), BAR));
}

// The bars sit at computed positions, not in a layout, so they must be moved by hand.
void MatrixPicture::resizeEvent(QResizeEvent*) {
  placeBars();
}

void MatrixPicture::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  paint(painter, size(), palette());
}

// A pixel for several coefficients: nonlinear ones win, both signs give magenta.
void MatrixPicture::paintDense(QPainter& painter, const MatrixLayout& layout) const {
  constexpr QRgb EMPTY = 0xFFFFFFFF, BLACK = 0xFF000000, BOTH = 0xFFFF00FF;
  const int width = std::max(layout.cellwidth, 1), height = std::max(layout.cellheight, 1);
  QImage image(layout.matrix.size(), QImage::Format_RGB32);
  image.fill(EMPTY);
  for (int column = visible_.left(); column <= visible_.right(); ++column) {
    // At 3 columns per pixel, the column 7 places from the left edge falls on pixel 2.
    const int x = layout.cellwidth > 0 ? (column - visible_.left()) * width
                                       : (column - visible_.left()) / layout.columnsperpixel;
    for (const MatrixData::Entry& entry : data_.columns[data_.columnat(column)]) {
      const int row = data_.placeof(entry.row);
      if (row < visible_.top() || row > visible_.bottom()) continue;
      const int y = layout.cellheight > 0 ? (row - visible_.top()) * height
                                          : (row - visible_.top()) / layout.rowsperpixel;
      const QRgb colour = colourOf(entry);
      for (int dy = 0; dy < height; ++dy) {
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y + dy));
        for (int dx = 0; dx < width; ++dx) {
          QRgb& pixel = line[x + dx];
          // The result doesn't depend on the sequence of entries: black covers the others and
          // stays, and magenta gives way to black alone.
          if (pixel == EMPTY || colour == BLACK)
            pixel = colour;
          else if (pixel != BLACK && pixel != colour)
            pixel = BOTH;
        }
      }
    }
  }
  painter.drawImage(layout.matrix.topLeft(), image);
}

// Serves the screen, the clipboard and the printer, so size and palette come from the caller;
// visible_ still decides what is drawn.
void MatrixPicture::paint(QPainter& painter, const QSize& size, const QPalette& palette) const {
  painter.fillRect(QRect(QPoint(), size), palette.base());
  painter.setPen(palette.text().color());
  if (size.width() < 200 || size.height() < 100)
    return painter.drawText(QRect(QPoint(), size), Qt::AlignCenter, "Window too small!");
  // This is how a failed permute shows: it keeps the kind but leaves the order empty. Kind 0 has
  // no order either, hence the first test.
  if (data_.kind > 0 && data_.order.columns.empty())
    return painter.drawText(QRect(QPoint(), size), Qt::AlignCenter, "Unable to find a block partitioning.");
  const MatrixLayout layout = layoutFor(size);
  const QRect& matrix = layout.matrix;
  painter.fillRect(matrix, Qt::white);
  // One thin direction is enough: columns 30 wide go to paintDense, too, if the rows are 1 high.
  if (layout.cellwidth < 2 || layout.cellheight < 2) {
    paintDense(painter, layout);
  } else {
    const int font = std::min(layout.cellheight - 4, 16);
    const QFontMetrics metrics(nameFont(font));
    for (int column = visible_.left(); column <= visible_.right(); ++column)
      for (const MatrixData::Entry& entry : data_.columns[data_.columnat(column)]) {
        const int row = data_.placeof(entry.row);
        if (row < visible_.top() || row > visible_.bottom()) continue;
        const QRect cell(matrix.left() + (column - visible_.left()) * layout.cellwidth,
                         matrix.top() + (row - visible_.top()) * layout.cellheight, layout.cellwidth,
                         layout.cellheight);
        const bool room = std::min(layout.cellwidth, layout.cellheight) >= 7;
        painter.fillRect(room ? cell.adjusted(1, 1, -1, -1) : cell, QColor(colourOf(entry)));
        const QString text = entry.nonlinear ? "?" : QString::number(entry.value, 'g', 6);
        // A number that doesn't fit is left out, not cut; the colour still tells its sign.
        if (layout.cellheight < 12 || metrics.horizontalAdvance(text) >= layout.cellwidth - 6) continue;
        painter.setFont(nameFont(font));
        painter.setPen(Qt::white);
        painter.drawText(cell, Qt::AlignCenter, text);
      }
  }
  painter.setPen(palette.color(QPalette::Disabled, QPalette::Text));
  // drawRect puts its right and lower lines one pixel beyond the rectangle, so 1 there and 2 on
  // the other sides leave the same gap of one pixel.
  painter.drawRect(matrix.adjusted(-2, -2, 1, 1));

  painter.setPen(palette.text().color());
  if (layout.rowfont > 0) {
    painter.setFont(nameFont(layout.rowfont));
    for (int row = visible_.top(); row <= visible_.bottom(); ++row)
      painter.drawText(QRect(matrix.left() - layout.namewidth - 4,
                             matrix.top() + (row - visible_.top()) * layout.cellheight, layout.namewidth,
                             layout.cellheight),
                       Qt::AlignRight | Qt::AlignVCenter,
                       QString::fromStdString(data_.rownames[data_.rowat(row)]));
  }
  if (layout.columnfont > 0) {
    painter.setFont(nameFont(layout.columnfont));
    // The same height as in layoutFor, which has kept this band free above the matrix.
    const int band = QFontMetrics(nameFont(layout.columnfont)).height();
    for (int column = visible_.left(); column <= visible_.right(); ++column)
      painter.drawText(QRect(matrix.left() + (column - visible_.left()) * layout.cellwidth,
                             matrix.top() - band - 2, layout.cellwidth, band),
                       Qt::AlignCenter, QString::fromStdString(data_.columnnames[data_.columnat(column)]));
  }
}

void MatrixPicture::zoom(bool in, const QPoint& at) {
  const QRect matrix = layoutFor(size()).matrix;
  if (!matrix.contains(at)) return;
  // Halves the count or adds half, to an even number: in, 100 gives 50 and 7 gives 2; out, 10
  // gives 16 and 1 gives 2. The ends are 1 and the whole matrix.
  auto next = [&](int count, int all) {
    if (in) return std::max(std::min(count / 2, count - 1) / 2 * 2, 1);
    return std::min((std::max(count + 1, 3 * count / 2) + 1) / 2 * 2, all);
  };
  const QSize wanted(next(visible_.width(), columns()), next(visible_.height(), rows()));
  const int column =
      visible_.left() + (at.x() - matrix.left()) * visible_.width() / std::max(matrix.width(), 1);
  const int row = visible_.top() + (at.y() - matrix.top()) * visible_.height() / std::max(matrix.height(), 1);
  // The cell under the mouse goes to the middle, as far as show() allows near the edges.
  show(QRect(QPoint(column - wanted.width() / 2, row - wanted.height() / 2), wanted));
}

void MatrixPicture::viewAll() {
  show(QRect(0, 0, columns(), rows()));
}

void MatrixPicture::mousePressEvent(QMouseEvent* event) {
  // The visible band is also the mark of a drag in progress: move and release do nothing without
  // it.
  if (event->button() != Qt::LeftButton || !layoutFor(size()).matrix.contains(event->pos())) return;
  dragged_ = event->pos();
  band_->setGeometry(QRect(dragged_, QSize()));
  band_->show();
}

void MatrixPicture::mouseMoveEvent(QMouseEvent* event) {
  if (band_->isVisible())
    band_->setGeometry(QRect(dragged_, event->pos()).normalized() & layoutFor(size()).matrix);
}

void MatrixPicture::mouseReleaseEvent(QMouseEvent*) {
  if (!band_->isVisible()) return;
  band_->hide();
  const QRect chosen = band_->geometry(), matrix = layoutFor(size()).matrix;
  // Under 4 pixels it counts as a click and changes nothing.
  if (chosen.width() < 4 || chosen.height() < 4) return;
  // With 100 columns on 400 pixels, the last pixel, 399, gives place 99. Both corners belong to
  // the choice, so cells touched in part are included.
  auto column = [&](int x) {
    return visible_.left() + (x - matrix.left()) * visible_.width() / matrix.width();
  };
  auto row = [&](int y) { return visible_.top() + (y - matrix.top()) * visible_.height() / matrix.height(); };
  show(QRect(QPoint(column(chosen.left()), row(chosen.top())),
             QPoint(column(chosen.right()), row(chosen.bottom()))));
}

void MatrixPicture::permute(int kind) {
  if (kind == ORDER_BLOCKS || kind == ORDER_COLUMNBLOCKS) {
    FormDialog dialog("Number of Blocks");
    NumberField number(1, std::numeric_limits<int>::max(), blocks_,
                       "Invalid block value (must be greater than 0).");
    dialog.form().addRow("&Number of blocks:", &number);
    if (!dialog.ask()) return;
    blocks_ = number.value();
  }
  MatrixData next;
  std::string errors;
  bool same = true, read = false;
  const bool anew = model_; // the engine may hold another one by now
  bool generated = true;
  // The engine fills next, not data_, so a model that has changed its shape leaves the picture as
  // it was.
  const bool done = runOn(model_, [&](ENGINESTATE& state) {
    if (anew) generated = generate(state);
    if (!generated) return;
    output().beginCapture();
    read = readMatrix(state, kind, blocks_, next);
    same = !read || next.hasShapeOf(data_); // else `errors` says why
    errors = output().endCapture();
  });
  // Comes before members are used again: a window no longer on the desk may be gone, and searching
  // for its address doesn't touch it.
  if (!done || !generated || !desk().documents().contains(this)) return; // or closed meanwhile
  if (!same) return desk().showError(ERROR_GRAPHICS);                    // its text has changed
  // Names and coefficients stay those read first; the order alone is taken over. After a failed
  // read it is empty, which paint answers with its message for kinds above 0.
  data_.kind = kind;
  data_.order = read ? std::move(next.order) : MATRIXORDER();
  viewAll();
  updateTitle();
  showReport(WINDOW_REPORT, modelName, errors);
}

void MatrixPicture::contextMenuEvent(QContextMenuEvent* event) {
  QMenu menu;
  const QPoint at = event->pos();
  for (int kind = 0; kind <= ORDER_DECLAREDBLOCKS; ++kind) {
    QAction* order = menu.addAction(ORDERS[kind], this, [this, kind] { permute(kind); });
    order->setCheckable(true);
    order->setChecked(data_.kind == kind);
  }
  menu.addSeparator();
  // Zooming needs a cell under the mouse, and zooming out something that is still out of view.
  const bool inside = layoutFor(size()).matrix.contains(at),
             whole = visible_ == QRect(0, 0, columns(), rows());
  menu.addAction("Zoom &In", this, [this, at] { zoom(true, at); })
      ->setEnabled(inside && (visible_.width() > 1 || visible_.height() > 1));
  menu.addAction("Zoom &Out", this, [this, at] { zoom(false, at); })->setEnabled(inside && !whole);
  menu.addAction("&View All", this, &MatrixPicture::viewAll)->setEnabled(!whole);
  menu.addSeparator();
  // value refers to the member itself, so the switch lasts beyond the menu. Names and bars take
  // room from the matrix, so the bars are placed anew.
  auto option = [&](const char* text, bool& value) {
    QAction* action = menu.addAction(text, this, [this, &value] {
      value = !value;
      placeBars();
      update();
    });
    action->setCheckable(true);
    action->setChecked(value);
  };
  option("&Row Names", rowNames_);
  option("V&ar Names", columnNames_);
  option("&Scroll Bars", scrollBars_);
  menu.addSeparator();
  menu.addAction(desk().action(Command::Print));
  menu.addAction(desk().action(Command::Close));
  menu.addAction(desk().action(Command::CloseAllExceptThis));
  menu.exec(event->globalPos());
}

std::optional<CommandState> MatrixPicture::state(Command command) const {
  if (command == Command::Copy || command == Command::Print) return CommandState{true};
  return {};
}

bool MatrixPicture::perform(Command command) {
  // Print has a yes in state() but isn't done here; the drawing for it is in print().
  if (command != Command::Copy) return false;
  // As many pixels as on the screen; the ratio lets paint() go on in the widget's units. The white
  // palette gives dark text on white, whatever colours the desktop has.
  QImage picture(size() * devicePixelRatioF(), QImage::Format_RGB32);
  picture.setDevicePixelRatio(devicePixelRatioF());
  QPainter painter(&picture);
  paint(painter, size(), QPalette(Qt::white));
  painter.end();
  QApplication::clipboard()->setImage(picture);
  return true;
}

void MatrixPicture::print(QPrinter& printer) {
  QPainter painter(&printer);
  const QRectF page = printer.pageRect(QPrinter::DevicePixel);
  // The window's layout is enlarged, not calculated anew. A page of 4800 by 7000 for a window of
  // 800 by 600 gives 0.9 * 6 = 5.4, so 4320 across with 240 on either side.
  const double scale = 0.9 * std::min(page.width() / width(), page.height() / height());
  painter.translate((page.width() - width() * scale) / 2, (page.height() - height() * scale) / 2);
  painter.scale(scale, scale);
  paint(painter, size(), QPalette(Qt::white));
}

void showMatrixPicture(TextDocument& model) {
  MatrixData data;
  std::string errors;
  bool read = false;
  const bool done = runOn(model, [&](ENGINESTATE& state) {
    if (!generate(state)) return;
    // Messages up to endCapture go into errors, for the report after the run. An empty model
    // counts as read, but gets a message in place of a picture.
    output().beginCapture();
    read = readMatrix(state, 0, 0, data);
    if (read && data.columnnames.empty()) ERRMSH(state, EMPTYMESSAGE(state));
    errors = output().endCapture();
  });
  if (!done) return;
  if (read && !data.columnnames.empty())
    desk().show(new MatrixPicture(model.modelName, std::move(data), &model));
  showReport(WINDOW_REPORT, model.modelName, errors);
}
