/*
 * Shows an error by its code and text in a modal window, with buttons to explain it, copy it and,
 * while a solver runs, interrupt that. showErrorWindow creates the window over the one that owner
 * picks and waits until it is closed. The text is laid out for display by tidy or folded,
 * depending on the code, while text_ keeps it as it came for copying. guiErrorText supplies the
 * wording for errors of the program's own windows.
 */
#include "gui/dialogs/error_window.h"

#include <QApplication>
#include <QClipboard>
#include <QDialogButtonBox>
#include <QFontDatabase>
#include <QFormLayout>
#include <QLabel>
#include <QMessageBox>
#include <QPushButton>

#include "gui/basics/desk.h"
#include "gui/basics/help.h"
#include "gui/session/session.h"

namespace {

// Without the indentation that all lines have, and without blank lines at the ends.
QString tidy(const QString& text) {
  // With "  A", "    B" and an empty line, the common indentation is 2, and the result is "A" and
  // "  B".
  QStringList lines = text.split('\n');
  qsizetype indentation = text.size();
  for (QString& line : lines) {
    while (line.endsWith(' ')) line.chop(1);
    // Empty lines don't count, or one of them would bring the common indentation down to 0.
    if (!line.isEmpty())
      indentation = std::min(indentation, line.size() - QStringView(line).trimmed().size());
  }
  for (QString& line : lines) line.remove(0, indentation);
  while (!lines.isEmpty() && lines.first().isEmpty()) lines.removeFirst();
  while (!lines.isEmpty() && lines.last().isEmpty()) lines.removeLast();
  return lines.join('\n');
}

// Names of files can be longer than any screen is wide.
QString folded(QString text) {
  constexpr qsizetype LONGEST = 100;
  for (qsizetype start = 0; text.size() - start > LONGEST;) {
    // Looks back from the 100th place for a line break that is already there. If there is one, the
    // search goes on behind it; otherwise a break is inserted. 250 characters without a break
    // become lines of 100, 100 and 50.
    const qsizetype end = text.lastIndexOf('\n', start + LONGEST);
    if (end < start) text.insert(start + LONGEST, '\n');
    start = end < start ? start + LONGEST + 1 : end + 1;
  }
  return text;
}

} // namespace

ErrorWindow::ErrorWindow(int code, const QString& text, bool runs, QWidget* parent)
    : QDialog(parent), code_(code), text_(text) {
  // The window deletes itself when it closes, so it has to be created with new.
  setAttribute(Qt::WA_DeleteOnClose);
  setWindowTitle("TALMO Error Message");
  setWindowModality(Qt::WindowModal);  // the manual can be read beside it
  constexpr int FIRSTOFWINDOWS = 1000; // the engine's messages fit, and their lines belong together
  auto field = [](const QString& value) {
    auto* label = new QLabel(value);
    // Messages may contain signs such as < that would otherwise be read as markup.
    label->setTextFormat(Qt::PlainText);
    label->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    label->setTextInteractionFlags(Qt::TextSelectableByMouse);
    return label;
  };
  auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
  connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
  auto add = [&](const char* name, auto action) {
    auto* button = buttons->addButton(name, QDialogButtonBox::ActionRole);
    // Enter stays with OK, even when one of these buttons has the focus.
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, action);
    return button;
  };
  pressWithF1(add("&Explain", [this] { showHelp(QString::number(code_)); }));
  if (runs) add("&Interrupt", [this] { interrupt(); });
  add("&Copy", [this] { copy(); });
  auto* layout = new QFormLayout(this);
  layout->addRow("Error Code:", field(QString::number(code)));
  // Codes above 1000 have their long lines broken; 1000 and those below only lose indentation and
  // blank ends.
  layout->addRow("Error Text:", field(code > FIRSTOFWINDOWS ? folded(text) : tidy(text)));
  layout->addRow(buttons);
}

QWidget* ErrorWindow::owner() {
  // The cast gives null both when no modal window is open and when the open one is of another
  // kind. Before the main window exists, the message has no parent.
  if (auto* other = qobject_cast<ErrorWindow*>(QApplication::activeModalWidget())) return other;
  return hasDesk() ? &desk() : nullptr;
}

void ErrorWindow::copy() const {
  const QString line(80, '-');
  // The code is padded to five places, so 73 appears as "[Error Code:   73]". The text is the one
  // received, without the changes made for display.
  QString text = line + QString("\n [Error Code:%1]\n\n").arg(code_, 5) + text_;
  if (!text.endsWith('\n')) text += '\n';
  QGuiApplication::clipboard()->setText(text + line + '\n');
}

void ErrorWindow::interrupt() {
  // Any answer but Yes leaves the solver running and the message open.
  if (QMessageBox::question(this, "TALMO", "Interrupt the Solver?") != QMessageBox::Yes) return;
  session().interrupt();
  accept();
}

void showErrorWindow(int code, const QString& text, bool runs) {
  (new ErrorWindow(code, text, runs, ErrorWindow::owner()))->exec();
}

// The argument is used only for errors of opening and saving. Codes without a text of their own
// get the general sentence at the end.
QString guiErrorText(WindowError code, const QString& argument) {
  switch (code) {
  case ERROR_NOPARENTHESIS: return "No matching parenthesis was found.";
  case ERROR_BUSY:
    return "Talmo is busy and can't complete your request right now.\n\n"
           "To stop the solver, click on: Window | Status Window | Interrupt.";
  case ERROR_LOGWRITING: return "Error writing to LOG file.  Perhaps the disk is full?";
  case ERROR_LOGOPENING: return "Unable to open the LOG file.";
  case ERROR_OPENING: return "Could not open file: " + argument;
  case ERROR_NOMEMORY: return "Not enough dynamic memory to complete command.";
  case ERROR_GRAPHICS: return "Unable to complete graphics request";
  case ERROR_SAVING:
    return argument.isEmpty() ? "Could not save file." : "Could not save file.\n\n" + argument;
  case ERROR_UNKNOWN: break;
  }
  return "An error has occurred.";
}
