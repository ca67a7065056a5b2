// The text of a window.
#pragma once

#include <QPlainTextEdit>

class Editor : public QPlainTextEdit {
  Q_OBJECT
public:
  Editor();
  bool isEmpty() const { return document()->isEmpty(); }
  int lineOfCaret() const; // from 1, like the next
  void goToLine(int line);

protected:
  bool canInsertFromMimeData(const QMimeData* source) const override; // files are for the main window to open
};
