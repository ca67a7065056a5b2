// Host functions that ask or tell the user something, and wait for the answer.
#include <QInputDialog>
#include <QMessageBox>
#include <QPushButton>

#include "engine/hostcalls/hostcalls.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/host/output.h"
#include "gui/host/session.h"
#include "gui/shell/main_window.h"

namespace {

// Without a main window the boxes get no parent and stand alone.
QWidget* owner() {
  return hasMainWindow() ? &mainWindow() : nullptr;
}

QString shown(std::string_view text) {
  // The size is passed because a string_view need not end with a null character.
  return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

} // namespace

void MORE(void*) {
  // While output is captured nobody is asked, and the caller goes on at once.
  if (output().isCapturing()) return;
  Session::onWindows(
      [] { QMessageBox(QMessageBox::NoIcon, "Talmo", "...More...", QMessageBox::Ok, owner()).exec(); });
}

std::string GETRSPC(void*, std::string_view prompt, bool secret) {
  QString answer;
  Session::onWindows([&] {
    answer = QInputDialog::getText(owner(), "Talmo", shown(prompt),
                                   secret ? QLineEdit::Password : QLineEdit::Normal);
  });
  // Cancelling gives an empty answer, the same as typing nothing. The limit counts UTF-16 units
  // before the conversion, so the result can have more than 199 bytes.
  return answer.left(199).toStdString();
}

void GETRTIC(std::string_view name, int mode, double& value, bool& cancelled) {
  value = 0;
  cancelled = true;
  Session::onWindows([&] {
    QString prompt = mode == 2 ? "Please input an initial value for:" : "Please input a value for:";
    bool ok = false;
    QString typed = QInputDialog::getText(owner(), "Talmo Runtime Input", prompt + '\n' + shown(name),
                                          QLineEdit::Normal, "0", &ok);
    // `cancelled` briefly means "is a number", and the next line turns it round. "3.5" with OK
    // sets it to true, then false, and the value is taken; "abc" ends as cancelled with the value
    // still 0. The decimal sign is a point in every locale, so "3,5" is no number.
    double number = typed.toDouble(&cancelled); // true when it is one
    cancelled = !ok || !cancelled;
    if (!cancelled) value = number;
  });
}

bool WARN(std::string_view text) {
  PRINTB();
  // Only OK lets the caller go on; Cancel or closing the box leaves this true.
  bool stop = true;
  Session::onWindows([&] {
    stop = QMessageBox::warning(owner(), "Talmo Warning", shown(text),
                                QMessageBox::Ok | QMessageBox::Cancel) != QMessageBox::Ok;
  });
  return stop;
}

int PAWS(ENGINESTATE&, std::string_view text) {
  PRINTB();
  bool interrupted = true;
  Session::onWindows([&] {
    QMessageBox box(QMessageBox::NoIcon, "Talmo Pause", shown(text), QMessageBox::NoButton, owner());
    const QAbstractButton* resume = box.addButton("&Resume", QMessageBox::AcceptRole);
    box.addButton("&Interrupt", QMessageBox::RejectRole);
    box.exec();
    // Compared with Resume rather than Interrupt, so that whatever else ends the box interrupts
    // too. The button belongs to the box, so this must be done before the box goes.
    interrupted = box.clickedButton() != resume;
  });
  return interrupted;
}

bool MARKASPERSAMODEL(ENGINESTATE&) {
  bool yes = false;
  Session::onWindows([&] {
    yes = QMessageBox::question(
              owner(), "Talmo",
              "The model appears to be using Persa syntax (as opposed to default Talmo syntax).\n"
              "Do you wish to process it using the PERSA compiler?") == QMessageBox::Yes;
    // Looked up on the thread of the windows, which own the model. The kind changes only after
    // Yes; without a model the answer is still returned.
    TextDocument* model = hasMainWindow() ? mainWindow().topModel() : nullptr;
    if (yes && model) model->setKind(WINDOW_PERSAMODEL);
  });
  return yes;
}

void SIGBOXF(std::string_view text) {
  Session::onWindows([&] { QMessageBox::information(owner(), "Talmo", shown(text)); });
}

int QV() {
  return 0;
}

void GOTOLF(int line) {
  // Posted, not waited for: the line is copied, and the model is the one on top when this runs.
  Session::postToWindows([line] {
    TextDocument* model = hasMainWindow() ? mainWindow().topModel() : nullptr;
    if (model) model->editor().goToLine(line);
  });
}
