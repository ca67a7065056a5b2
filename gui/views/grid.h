// A table of the engine's in a window: members, values, rows.
#pragma once

#include <QAbstractTableModel>

#include "engine/datalinks/list_rows.h"
#include "gui/documents/document.h"

class QTableView;

class GridTable : public QAbstractTableModel {
  Q_OBJECT
public:
  static constexpr int WHOLE = Qt::UserRole; // numbers with all their digits, for other programs
  GridTable(LISTTABLE table, std::vector<std::string> headings)
      : table_(std::move(table)), headings_(std::move(headings)) {}
  int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : table_.rows; }
  int columnCount(const QModelIndex& parent = {}) const override {
    return parent.isValid() ? 0 : table_.columns;
  }
  QVariant data(const QModelIndex& index, int role) const override;
  QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
  LISTTABLE table_;
  std::vector<std::string> headings_;
};

class GridWindow : public Document {
  Q_OBJECT
public:
  GridWindow(const QString& model, const QString& object, LISTTABLE table, std::vector<std::string> headings);
  QTableView& view() const { return *view_; }
  std::optional<CommandState> state(Command command) const override;
  bool perform(Command command) override; // copies the selected cells, with tabs between them
  void print(QPrinter& printer) override;

private:
  QTableView* view_;
};
