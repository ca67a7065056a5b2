// Whatever stands in a window of its own: texts, charts, grids, pictures.
#pragma once

#include <QPointer>
#include <QTime>
#include <QWidget>

#include <optional>

#include "gui/basics/commands.h"
#include "gui/documents/window_kinds.h"

class QPrinter;

class Document : public QWidget {
  Q_OBJECT
public:
  explicit Document(int kind);
  int kind() const { return kind_; }
  virtual void setKind(int kind); // title and what follows from the kind

  QString modelName;         // call updateTitle after a change
  QString subject;           // what of the model it shows; "": all
  QString path;              // "" as long as it has no file
  QString folder;            // that of the model; "" while no other one of its name is open
  QPointer<Document> source; // the model that a report or a chart tells of, while its window is open
  int number = 1;            // among those of the same kind and names
  virtual void updateTitle();
  const QTime opened = QTime::currentTime(); // tells windows of one title apart
  bool working = false;                      // its run goes on; the window refuses to close

  // Commands come to the window in front first.
  virtual std::optional<CommandState> state(Command) const { return {}; } // nothing: as the main window says
  virtual bool perform(Command) { return false; }                         // false: not mine
  virtual void print(QPrinter&) {}
  virtual bool mayClose(); // asks to save; false: the window stays

Q_SIGNALS:
  void titleChanged();
  void changed(); // text, selection or anything else that menus depend on

protected:
  void closeEvent(QCloseEvent* event) override;

private:
  int kind_;
};
