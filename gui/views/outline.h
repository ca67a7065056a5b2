// The outline of a model beside its text: sets with their attributes, rows, variables, and reports on each.
#pragma once

#include <QAbstractItemModel>
#include <QTreeView>

#include "engine/core/records.h"

class TextDocument;

class OutlineModel : public QAbstractItemModel {
  Q_OBJECT
public:
  void setEntries(std::vector<OBJVIEWENTRY> entries); // each after the one that it belongs to
  const OBJVIEWENTRY* entry(const QModelIndex& index) const;

  QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
  QModelIndex parent(const QModelIndex& index) const override;
  int rowCount(const QModelIndex& parent = {}) const override;
  int columnCount(const QModelIndex& = {}) const override { return 1; }
  QVariant data(const QModelIndex& index, int role) const override;

private:
  int place(const QModelIndex& index) const { return index.isValid() ? int(index.internalId()) : -1; }

  std::vector<OBJVIEWENTRY> entries_;
  std::vector<int> parents_, rows_;        // of each entry; -1: the tree's root
  std::vector<std::vector<int>> children_; // of each entry, the root's last
};

class OutlineView : public QTreeView {
  Q_OBJECT
public:
  explicit OutlineView(TextDocument& model);
  void refresh(); // generates the model if its text has changed
  void fill(std::vector<OBJVIEWENTRY> entries, std::string text); // of the model that they outline
  void report(int code, bool grid); // on the entry that is selected, a LISTREPORT
  void showSolution();

protected:
  void focusInEvent(QFocusEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;

private:
  bool isOpen() const { return parentWidget() != nullptr; } // somebody may close it while the engine works
  void engineChanged();
  void refreshIfDue();
  std::vector<OBJVIEWENTRY> readEntries();

  TextDocument& model_;
  OutlineModel* entries_;
  std::string shown_;  // the text whose entries stand here
  bool isDue_ = false; // it has got the focus and has to be refreshed
  bool refreshing_ = false;
};

void toggleOutline(TextDocument& model); // shows or hides it
