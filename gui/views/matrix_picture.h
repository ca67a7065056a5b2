// The matrix of the generated model as a picture: a cell for each coefficient, coloured by sign and kind.
#pragma once

#include <QPointer>

#include "engine/generator/matrix_order.h"
#include "gui/documents/document.h"

class QScrollBar;
class TextDocument;

// A copy, so that the picture outlives the generated model. Row 0 is the objective.
struct MatrixData {
  struct Entry {
    int row;
    bool nonlinear;
    double value;
  };
  std::vector<std::vector<Entry>> columns;
  std::vector<std::string> rownames, columnnames;
  MATRIXORDER order; // empty: as the model has it
  int kind = 0;      // of matrix_order.h, 0: none

  bool hasShapeOf(const MatrixData& other) const; // on which orders depend, whatever the numbers are
  int rowat(int place) const { return place == 0 || order.rows.empty() ? place : order.rows[place - 1] + 1; }
  int placeof(int row) const { return row == 0 || order.rows.empty() ? row : order.rowPlace[row - 1] + 1; }
  int columnat(int place) const { return order.columns.empty() ? place : order.columns[place]; }
};

// Where everything stands in a window of a size, in plain numbers.
struct MatrixLayout {
  QRect matrix;
  int cellwidth = 0, cellheight = 0; // 0: several share a pixel
  int columnsperpixel = 1, rowsperpixel = 1;
  int rowfont = 0, columnfont = 0; // height of the names in pixels, 0: none
  int namewidth = 0;
};

class MatrixPicture : public Document {
  Q_OBJECT
public:
  MatrixPicture(const QString& name, MatrixData data, TextDocument* model = nullptr);

  QRect visible() const { return visible_; } // columns and rows that are shown, by their places
  MatrixLayout layoutFor(const QSize& size) const;
  void zoom(bool in, const QPoint& at);
  void viewAll();
  void permute(int kind);      // of matrix_order.h, 0: none
  void updateTitle() override; // with the order of the matrix

  std::optional<CommandState> state(Command command) const override;
  bool perform(Command command) override;
  void print(QPrinter& printer) override;

protected:
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;

private:
  int rows() const { return int(data_.rownames.size()); }
  int columns() const { return int(data_.columnnames.size()); }
  void show(QRect cells); // moved and cut to what there is
  void placeBars();
  void paint(QPainter& painter, const QSize& size, const QPalette& palette) const;
  void paintDense(QPainter& painter, const MatrixLayout& layout) const;

  MatrixData data_;
  QPointer<TextDocument> model_; // null when its window was closed
  QRect visible_;
  bool rowNames_ = true, columnNames_ = true, scrollBars_ = true;
  int blocks_ = 4; // that are wanted
  QScrollBar *vertical_, *horizontal_;
  class QRubberBand* band_;
  QPoint dragged_;
};

void showMatrixPicture(TextDocument& model); // generates it first
