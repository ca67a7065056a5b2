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

#include <memory>

#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/document.h"
#include "gui/editor/colouring.h"

namespace {

// Qt says nothing about a file that it couldn't write to its end.
void checkFile(const QPrinter& printer) {
  if (printer.outputFileName().isEmpty()) return;
  constexpr qint64 END = 16;
  QFile file(printer.outputFileName());
  const bool whole = file.open(QFile::ReadOnly) && file.seek(std::max(file.size() - END, qint64{0})) &&
                     file.readAll().contains("%%EOF");
  if (!whole) desk().showError(ERROR_SAVING, printer.outputFileName() + "\nPerhaps the disk is full?");
}

// A model and its reports get files of their own.
QString fileOf(const Document& document) {
  static const QRegularExpression UNUSABLE("[/\\\\:*?\"<>|]+");
  const QString name = windowKind(document.kind()).asksToSave ? document.modelName : document.windowTitle();
  return QDir(lastFolder()).filePath(QString(name).remove(UNUSABLE) + ".pdf");
}

} // namespace

void printDocument(Document& document) {
  QPrinter printer(QPrinter::HighResolution);
  printer.setDocName(document.windowTitle());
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

void printText(const QTextDocument& text, QPrinter& printer, Syntax syntax) {
  constexpr double MARGINS = 2 * 2 / 2.54 * 72, SMALLEST = 6; // points; two centimetres on each side
  std::unique_ptr<QTextDocument> copy(text.clone());
  QFont font = text.defaultFont();
  QFontMetricsF metrics(font, &printer);
  double widest = 0;
  for (QTextBlock line = text.begin(); line.isValid(); line = line.next())
    widest = std::max(widest, metrics.horizontalAdvance(line.text().replace('\t', "        ")));
  double room = (printer.pageRect(QPrinter::Point).width() - MARGINS) * printer.resolution() / 72;
  if (widest > room) font.setPointSizeF(std::max(font.pointSizeF() * room / widest, SMALLEST));
  copy->setDefaultFont(font);
  QTextOption option = copy->defaultTextOption();
  option.setTabStopDistance(option.tabStopDistance() * font.pointSizeF() / text.defaultFont().pointSizeF());
  copy->setDefaultTextOption(option);
  Colouring colours(copy.get());
  colours.setColours(syntaxColours(QPalette(Qt::white)));
  colours.setSyntax(syntax);
  copy->print(&printer);
}
