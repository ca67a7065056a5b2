#include "gui/editor/colouring.h"

#include <QPalette>
#include <QTextDocument>

#include "gui/session/session.h"

const SyntaxColours& syntaxColours(const QPalette& palette) {
  static const SyntaxColours LIGHT = {0x0550ae, 0x1a7f37, 0x953800, 0xb35900},
                             DARK = {0x6cb6ff, 0x8ec07c, 0xe0a070, 0xffb000};
  return palette.base().color().lightness() < palette.text().color().lightness() ? DARK : LIGHT;
}

Colouring::Colouring(QTextDocument* document) : QSyntaxHighlighter(document) {
  OPTIONSTATE options = session().facts().options;
  longest_ = options.SCLRLM;
  delay_ = options.SCLRDL;
  pause_.setSingleShot(true);
  connect(&pause_, &QTimer::timeout, this, [this] {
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
  if (isOn()) rehighlight();
}

bool Colouring::isOn() const {
  return syntax_ != Syntax::NONE && document()->blockCount() <= longest_;
}

void Colouring::adjust() {
  OPTIONSTATE options = session().facts().options;
  longest_ = options.SCLRLM;
  delay_ = options.SCLRDL;
  if (on_ != isOn()) rehighlight();
  on_ = isOn();
}

void Colouring::highlightBlock(const QString& line) {
  if (!isOn()) return;
  if (delay_ > 0 && waits_) {
    setCurrentBlockState(currentBlockState()); // the lines below wait, too
    return pause_.start(delay_ * 1000);
  }
  enum { CODE, COMMENT }; // states at the end of a line
  bool inComment = previousBlockState() == COMMENT;
  for (const Span& span : spansOf(line, syntax_, inComment)) {
    const QColor& colour = span.kind == Span::KEYWORD   ? colours_.keyword
                           : span.kind == Span::COMMENT ? colours_.comment
                                                        : colours_.quoted;
    setFormat(static_cast<int>(span.start), static_cast<int>(span.length), colour);
  }
  setCurrentBlockState(inComment ? COMMENT : CODE);
  for (auto part = currentBlock().begin(); !part.atEnd(); ++part) {
    QTextFragment words = part.fragment();
    if (words.charFormat().hasProperty(QTextFormat::ForegroundBrush))
      setFormat(words.position() - currentBlock().position(), words.length(), QTextCharFormat());
  }
}
