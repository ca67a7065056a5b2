/*
 * Prints documents on paper or into a PDF file, shows their preview and fits texts to the page.
 * The two dialogs only prepare a printer and pass it to the document's own print. textForPaper
 * measures the lines, chooses the printer's units, and then shrinks and colours a clone, so the
 * text in the window stays untouched.
 */
#include "gui/documents/printing.h"

#include <QDir>
#include <QFontMetricsF>
#include <QPalette>
#include <QPrintDialog>
#include <QPrintPreviewDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextDocument>

#include <algorithm>
#include <cmath>
#include <vector>

#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/document.h"
#include "gui/editor/colouring.h"

namespace {

// Qt says nothing about a file that it couldn't write to its end.
void checkFile(const QPrinter& printer) {
  // Without a file name the output went to a printer, and there is nothing to read back.
  if (printer.outputFileName().isEmpty()) return;
  // A complete PDF ends with the mark %%EOF, so its last bytes are enough to tell.
  constexpr qint64 END = 16;
  QFile file(printer.outputFileName());
  const bool whole = file.open(QFile::ReadOnly) && file.seek(std::max(file.size() - END, qint64{0})) &&
                     file.readAll().contains("%%EOF");
  if (!whole) desk().showError(ERROR_SAVING, printer.outputFileName() + "\nPerhaps the disk is full?");
}

// A model and its reports get files of their own.
QString fileOf(const Document& document) {
  static const QRegularExpression UNUSABLE("[/\\\\:*?\"<>|]+");
  // Unusable characters are dropped, not replaced: "a: b/c" becomes "a bc.pdf".
  const QString name = windowKind(document.kind()).asksToSave ? document.modelName : document.windowTitle();
  return QDir(lastFolder()).filePath(QString(name).remove(UNUSABLE) + ".pdf");
}

template <class VISIT>
void visitParts(const QTextBlock& line, VISIT visit) {
  for (auto part = line.begin(); !part.atEnd(); ++part) visit(part.fragment());
}

// In the printer's units. Words may have fonts of their own.
std::vector<double> lineWidths(const QTextDocument& text, const QPrinter& printer) {
  std::vector<double> widths;
  for (QTextBlock line = text.begin(); line.isValid(); line = line.next()) {
    double width = 0;
    visitParts(line, [&](const QTextFragment& part) {
      // What the words set themselves wins; the default font fills in the rest.
      const QFont font = part.charFormat().font().resolve(text.defaultFont());
      width += QFontMetricsF(font, &printer).horizontalAdvance(part.text().replace('\t', "        "));
    });
    // An empty line counts as 1, which keeps the later division by the widest line from dividing
    // by zero.
    widths.push_back(std::max(width, 1.0));
  }
  return widths;
}

// What lies below 2^23 units isn't printed by some versions of Qt: long texts get larger units.
void chooseUnits(QPrinter& printer, double lines, const QFont& font) {
  constexpr double HIGHEST = 1 << 22, PAGE = 1.3; // with the margins; lines may have larger words
  constexpr int COARSEST = 72;
  const double height = lines * PAGE * QFontMetricsF(font, &printer).lineSpacing();
  // At twice HIGHEST, a resolution of 1200 becomes 600, which halves the height in units.
  if (height > HIGHEST)
    printer.setResolution(std::max(int(printer.resolution() * HIGHEST / height), COARSEST));
}

void scaleOwnSizes(QTextDocument& text, double scale) {
  struct Own {
    int first, length;
    double size;
  };
  // Collected first, because changing formats while walking through the fragments could upset the
  // iteration.
  std::vector<Own> parts;
  for (QTextBlock line = text.begin(); line.isValid(); line = line.next())
    visitParts(line, [&](const QTextFragment& part) {
      // Zero means no size of its own; such words follow the default font, which the caller has
      // scaled.
      if (const double size = part.charFormat().fontPointSize(); size > 0)
        parts.push_back({part.position(), part.length(), size});
    });
  for (const Own& part : parts) {
    QTextCursor words(&text);
    words.setPosition(part.first);
    words.setPosition(part.first + part.length, QTextCursor::KeepAnchor);
    QTextCharFormat size;
    size.setFontPointSize(part.size * scale);
    words.mergeCharFormat(size);
  }
}

} // namespace

void printDocument(Document& document) {
  QPrinter printer(QPrinter::HighResolution);
  printer.setDocName(document.windowTitle());
  // Without any printer, the dialog starts with a PDF file in the folder used last.
  if (QPrinterInfo::availablePrinters().isEmpty()) printer.setOutputFileName(fileOf(document));
  QPrintDialog dialog(&printer, &desk());
  if (dialog.exec() != QDialog::Accepted) return;
  document.print(printer);
  checkFile(printer);
}

void previewDocument(Document& document) {
  QPrinter printer(QPrinter::HighResolution);
  printer.setDocName(document.windowTitle());
  QPrintPreviewDialog dialog(&printer, &desk());
  QObject::connect(&dialog, &QPrintPreviewDialog::paintRequested, &document,
                   [&document](QPrinter* pages) { document.print(*pages); });
  dialog.resize(desk().size());
  if (dialog.exec() == QDialog::Accepted) checkFile(printer);
}

std::unique_ptr<QTextDocument> textForPaper(const QTextDocument& text, QPrinter& printer, Syntax syntax) {
  constexpr double MARGINS = 2 * 2 / 2.54 * 72, SMALLEST = 6; // points; two centimetres on each side
  const std::vector<double> widths = lineWidths(text, printer);
  // In the same units as the widths, both from before chooseUnits may lower the resolution. Only
  // their ratio counts below, so measure both before that call or both after it.
  const double room = (printer.pageRect(QPrinter::Point).width() - MARGINS) * printer.resolution() / 72;
  double lines = 0; // on paper, at the most
  for (const double width : widths) lines += 1 + std::floor(width / room);
  chooseUnits(printer, lines, text.defaultFont());
  std::unique_ptr<QTextDocument> copy(text.clone());
  QFont font = text.defaultFont();
  // Shrinks until the widest line fits, but not below 6 points, and never enlarges. With 10
  // points, a room of 6000 and a widest line of 8000, the scale is 0.75; at 20000 it stops at 0.6,
  // and long lines wrap.
  const double widest = *std::max_element(widths.begin(), widths.end()),
               scale = std::min(1.0, std::max(room / widest, SMALLEST / font.pointSizeF()));
  font.setPointSizeF(font.pointSizeF() * scale);
  copy->setDefaultFont(font);
  if (scale < 1) scaleOwnSizes(*copy, scale);
  QTextOption option = copy->defaultTextOption();
  option.setTabStopDistance(option.tabStopDistance() * scale);
  option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
  copy->setDefaultTextOption(option);
  auto* colours = new Colouring(copy.get()); // goes with it
  // Colours for white paper, whatever palette the desktop has.
  colours->setColours(syntaxColours(QPalette(Qt::white)));
  colours->setSyntax(syntax);
  return copy;
}

void printText(const QTextDocument& text, QPrinter& printer, Syntax syntax) {
  textForPaper(text, printer, syntax)->print(&printer);
}
