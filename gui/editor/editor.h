// The text of a window.
#pragma once

#include <QPlainTextEdit>

#include "gui/editor/syntax.h"

class Colouring;

class Editor : public QPlainTextEdit {
  Q_OBJECT
public:
  Editor();
  bool isEmpty() const { return document()->isEmpty(); }
  void setSyntax(Syntax syntax); // how it is coloured, and where parentheses don't count
  int lineOfCaret() const;       // from 1, like the next
  void goToLine(int line);
  bool matchParenthesis(); // moves the caret from one to the other; false: it stands at none that has one

protected:
  bool canInsertFromMimeData(const QMimeData* source) const override; // files are for the main window to open
  void insertFromMimeData(const QMimeData* source) override;
  void changeEvent(QEvent* event) override;

private:
  void showPair();

  Colouring* colouring_;
  Syntax syntax_ = Syntax::NONE;
};
