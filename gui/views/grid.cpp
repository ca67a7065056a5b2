/*
 * Shows a finished table in a grid that can be copied and printed but not edited. GridTable owns
 * the cells and headings and turns them into text on request, shorter for the eye than for the
 * clipboard. GridWindow puts it into a view; copying and printing read through the same model, so
 * limits and rounding are decided in one place.
 */
#include "gui/views/grid.h"

#include <QApplication>
#include <QClipboard>
#include <QFontDatabase>
#include <QHeaderView>
#include <QTableView>
#include <QTextDocument>
#include <QVBoxLayout>

#include <algorithm>

#include "gui/documents/printing.h"

QVariant GridTable::data(const QModelIndex& index, int role) const {
  const CELL& cell = table_.at(index.row(), index.column());
  if (role == Qt::TextAlignmentRole)
    return int((cell.kind == CELL::TEXT ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter);
  if (role != Qt::DisplayRole && role != WHOLE) return {};
  // Comes before the number, so a cell for which LIMITWORD has a word shows that word instead.
  if (const char* word = LIMITWORD(cell)) return word;
  if (cell.kind == CELL::NUMBER) {
    const double number = cell.number == 0 ? 0 : cell.number; // no -0
    // 0.123456789012 is shown as 0.12345679 but copied in full: 8 significant digits for the eye,
    // 15 for WHOLE.
    return QString::asprintf(role == WHOLE ? "%.15G" : "%.8G", number);
  }
  return QString::fromStdString(cell.text);
}

QVariant GridTable::headerData(int section, Qt::Orientation orientation, int role) const {
  // A title lines up with its column, judged by the first row alone. Without rows the view's
  // default applies.
  if (role == Qt::TextAlignmentRole && orientation == Qt::Horizontal && table_.rows > 0)
    return data(index(0, section), role);
  if (role != Qt::DisplayRole) return {};
  if (orientation == Qt::Vertical) return section + 1;
  return QString::fromStdString(headings_[section]);
}

GridWindow::GridWindow(const QString& model, const QString& object, LISTTABLE table,
                       std::vector<std::string> headings)
    : Document(WINDOW_GRID), view_(new QTableView) {
  constexpr int SAMPLE = 200, WIDEST = 400;
  modelName = model;
  subject = object;
  updateTitle();
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins(0, 0, 0, 0);
  layout->addWidget(view_);
  setFocusProxy(view_);
  view_->setModel(new GridTable(std::move(table), std::move(headings)));
  // setModel doesn't take ownership; as a child the model goes with the view.
  view_->model()->setParent(view_);
  view_->setAlternatingRowColors(true);
  view_->setWordWrap(false);
  // Set before the columns are sized: 200 rows are measured, however long the table is.
  view_->horizontalHeader()->setResizeContentsPrecision(SAMPLE);
  view_->horizontalHeader()->setMaximumSectionSize(WIDEST);
  view_->resizeColumnsToContents();
  view_->verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 8);
  // The selection model comes with setModel, so this can't be connected earlier.
  connect(view_->selectionModel(), &QItemSelectionModel::selectionChanged, this, &Document::changed);
}

std::optional<CommandState> GridWindow::state(Command command) const {
  if (command == Command::Copy) return CommandState{view_->selectionModel()->hasSelection()};
  const bool always =
      command == Command::SelectAll || command == Command::Print || command == Command::PrintPreview;
  return always ? std::optional(CommandState{true}) : std::nullopt;
}

bool GridWindow::perform(Command command) {
  if (command == Command::SelectAll) view_->selectAll();
  if (command != Command::Copy) return command == Command::SelectAll;
  QModelIndexList cells = view_->selectionModel()->selectedIndexes();
  // Sorted by row, then column, on which the separators below rely. Cells (0,0), (0,2) and (1,0)
  // give two lines; the gap in the first isn't filled.
  std::sort(cells.begin(), cells.end());
  QString text;
  // Whole columns take their titles with them.
  const bool whole = view_->model()->rowCount() > 0 && !cells.isEmpty() &&
                     view_->selectionModel()->isColumnSelected(cells.first().column());
  for (int column = 0; whole && column < view_->model()->columnCount(); ++column)
    if (view_->selectionModel()->isColumnSelected(column))
      text += (text.isEmpty() ? "" : "\t") + view_->model()->headerData(column, Qt::Horizontal).toString();
  if (whole) text += '\n';
  for (qsizetype i = 0; i < cells.size(); ++i) {
    if (i > 0) text += cells[i].row() == cells[i - 1].row() ? '\t' : '\n';
    text += cells[i].data(GridTable::WHOLE).toString();
  }
  QApplication::clipboard()->setText(text);
  return true;
}

void GridWindow::print(QPrinter& printer) {
  const QAbstractItemModel& table = *view_->model();
  std::vector<qsizetype> widths(table.columnCount());
  auto text = [&](int row, int column) {
    return row < 0 ? table.headerData(column, Qt::Horizontal).toString()
                   : table.index(row, column).data().toString();
  };
  // Row -1 stands for the titles, so they widen a column too.
  for (int row = -1; row < table.rowCount(); ++row)
    for (int column = 0; column < table.columnCount(); ++column)
      widths[column] = std::max(widths[column], text(row, column).size());
  QString lines;
  for (int row = -1; row < table.rowCount(); ++row) {
    for (int column = 0; column < table.columnCount(); ++column) {
      // The title's alignment stands for the whole column; with no rows there is none, and the
      // titles go to the left.
      const bool right =
          table.headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt() & Qt::AlignRight;
      const QString cell = text(row, column);
      // In a width of 5, the number 12 gets three spaces in front, then two behind that part the
      // columns.
      lines += (right ? cell.rightJustified(widths[column]) : cell.leftJustified(widths[column])) + "  ";
    }
    lines += '\n';
  }
  QTextDocument document(lines);
  // The padding lines up only in a font with letters of one width.
  document.setDefaultFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
  printText(document, printer);
}
