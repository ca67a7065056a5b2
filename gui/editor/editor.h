// The text of a window.
#pragma once

#include <QPlainTextEdit>

#include "gui/editor/syntax.h"

class Colouring;

// What a text becomes when it enters an editor, however it comes: lines as files and the engine have them.
// Marks within a line, which look like its end, end it, and blanks that don't break are blanks as others.
QString plainLines(QString text);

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
  void keyPressEvent(QKeyEvent* event) override;
  void inputMethodEvent(QInputMethodEvent* event) override;
  void changeEvent(QEvent* event) override;

private:
  void showPair();

  Colouring* colouring_;
  Syntax syntax_ = Syntax::NONE;
};
