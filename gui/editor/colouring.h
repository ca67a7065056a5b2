// Colours keywords, comments and quoted texts while somebody writes. The colours are no part of the text, so
// no file holds them; colours that the user has chosen for a word win. But no text can hide: what is tiny,
// has nearly the colour of the paper or stands in a font of ornaments is shown so that it can be read.
#pragma once

#include <QSyntaxHighlighter>
#include <QTimer>

#include "gui/editor/syntax.h"

class QPalette;

struct SyntaxColours {
  QColor keyword, comment, quoted, parenthesis, text, paper;
};
SyntaxColours syntaxColours(const QPalette& palette); // for light and for dark windows

class Colouring : public QSyntaxHighlighter {
  Q_OBJECT
public:
  explicit Colouring(QTextDocument* document);
  void setSyntax(Syntax syntax);
  void setColours(const SyntaxColours& colours);
  bool isOn() const; // not for long texts, as the options say

protected:
  void highlightBlock(const QString& line) override;

private:
  void adjust(); // to the options and the length of the text
  void colourSyntax(const QString& line);
  QTextCharFormat legible(const QTextCharFormat& own) const;

  Syntax syntax_ = Syntax::NONE;
  SyntaxColours colours_;
  int longest_, delay_; // lines, seconds
  bool on_ = false;     // as the text was coloured last
  QTimer pause_;        // since the last key
  bool waits_ = true;   // for that pause, before it colours what has changed
};
