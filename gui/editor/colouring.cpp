/*
 * Colours a text as it is shown, in two layers for each line: first by syntax, then by the text's
 * own formats, made legible where needed. What a QSyntaxHighlighter sets affects only the display,
 * so the document keeps its formats. The syntax layer is left out for long texts and may wait for
 * a pause in typing; adjust() follows the options and the number of lines.
 */
#include "gui/editor/colouring.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <QPalette>
#include <QTextDocument>

#include <algorithm>
#include <cmath>

#include "engine/core/option_state.h"
#include "gui/session/session.h"

namespace {

// From 0 to 1, as an eye sees it.
double brightness(const QColor& colour) {
  auto linear = [](double share) { return std::pow(share, 2.2); };
  return 0.2126 * linear(colour.redF()) + 0.7152 * linear(colour.greenF()) + 0.0722 * linear(colour.blueF());
}

// 1 for the same colour, 21 for black on white.
double contrast(const QColor& a, const QColor& b) {
  const auto [darker, lighter] = std::minmax({brightness(a), brightness(b)});
  // The 0.05 keeps black from dividing by zero: black on white gives 1.05 / 0.05 = 21.
  return (lighter + 0.05) / (darker + 0.05);
}

// Letters look like ornaments in such a font.
bool hasSymbols(const QString& family) {
  const QString found = QFontInfo(QFont(family)).family(); // which may have another name
  return QFontDatabase::writingSystems(found).contains(QFontDatabase::Symbol);
}

QColor between(const QColor& a, const QColor& b) {
  return QColor((a.red() + b.red()) / 2, (a.green() + b.green()) / 2, (a.blue() + b.blue()) / 2);
}

} // namespace

SyntaxColours syntaxColours(const QPalette& palette) {
  const QColor text = palette.text().color(), paper = palette.base().color();
  // Paper darker than its text means a dark window, which needs lighter colours.
  if (paper.lightness() < text.lightness()) return {0x6cb6ff, 0x8ec07c, 0xe0a070, 0xffb000, text, paper};
  return {0x0550ae, 0x1a7f37, 0x953800, 0xb35900, text, paper};
}

Colouring::Colouring(QTextDocument* document) : QSyntaxHighlighter(document) {
  OPTIONSTATE options = session().options();
  longest_ = options.SCLRLM;
  delay_ = options.SCLRDL;
  pause_.setSingleShot(true);
  connect(&pause_, &QTimer::timeout, this, [this] {
    // While waits_ is true, colourSyntax() only restarts the timer. This pass would put itself off
    // again if it were not false here.
    waits_ = false;
    rehighlight();
    waits_ = true;
  });
  connect(document, &QTextDocument::blockCountChanged, this, &Colouring::adjust);
  connect(&session(), &Session::freeChanged, this, &Colouring::adjust);
}

void Colouring::setSyntax(Syntax syntax) {
  if (std::exchange(syntax_, syntax) != syntax) rehighlight();
}

void Colouring::setColours(const SyntaxColours& colours) {
  colours_ = colours;
  rehighlight();
}

bool Colouring::isOn() const {
  // A document has at least one block, so a limit of 0 turns the syntax colours off.
  return syntax_ != Syntax::NONE && document()->blockCount() <= longest_;
}

void Colouring::adjust() {
  OPTIONSTATE options = session().options();
  longest_ = options.SCLRLM;
  delay_ = options.SCLRDL;
  if (on_ != isOn()) rehighlight();
  on_ = isOn();
}

void Colouring::highlightBlock(const QString& line) {
  colourSyntax(line);
  for (auto part = currentBlock().begin(); !part.atEnd(); ++part) {
    const QTextFragment words = part.fragment();
    const QTextCharFormat shown = legible(words.charFormat());
    // Replaces the syntax colour in this range, so it has to come after colourSyntax().
    if (!shown.isEmpty()) setFormat(words.position() - currentBlock().position(), words.length(), shown);
  }
}

QTextCharFormat Colouring::legible(const QTextCharFormat& own) const {
  constexpr double LEASTCONTRAST = 2.5, SMALLEST = 6; // points
  QTextCharFormat shown;
  if (own.hasProperty(QTextFormat::ForegroundBrush)) {
    QColor colour = own.foreground().color();
    // Each step goes halfway to the text colour. White on white paper with black text has contrast
    // 1; one step gives 127, a contrast of about 4, and the loop ends.
    for (int i = 0; i < 4 && contrast(colour, colours_.paper) < LEASTCONTRAST; ++i)
      colour = between(colour, colours_.text);
    shown.setForeground(colour);
  }
  if (own.fontPointSize() > 0 && own.fontPointSize() < SMALLEST) shown.setFontPointSize(SMALLEST);
  if (own.hasProperty(QTextFormat::FontFamilies) && hasSymbols(own.fontFamilies().toStringList().value(0)))
    shown.setFontFamilies(document()->defaultFont().families());
  return shown;
}

void Colouring::colourSyntax(const QString& line) {
  if (!isOn()) return;
  if (delay_ > 0 && waits_) {
    setCurrentBlockState(currentBlockState()); // the lines below wait, too
    // Each call starts the time anew, so the colours come delay_ seconds after the last change.
    return pause_.start(delay_ * 1000);
  }
  const int before = previousBlockState(); // -1: there is no line above
  Place place = before < 0 ? beginningOf(syntax_) : static_cast<Place>(before);
  for (const Span& span : spansOf(line, syntax_, place)) {
    const QColor& colour = span.kind == Span::KEYWORD   ? colours_.keyword
                           : span.kind == Span::COMMENT ? colours_.comment
                                                        : colours_.quoted;
    setFormat(int(span.start), int(span.length), colour);
  }
  // The next line begins from this state. When it differs from the one before, QSyntaxHighlighter
  // goes on to that line by itself.
  setCurrentBlockState(int(place));
}
