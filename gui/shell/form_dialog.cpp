/*
 * Builds a window-modal dialog in two steps: the constructor lays out an empty form, which callers
 * fill, and ask() puts the buttons below it and waits for the answer.
 */
#include "gui/shell/form_dialog.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QPushButton>

#include "gui/shell/help.h"
#include "gui/shell/main_window.h"

FormDialog::FormDialog(const QString& title)
    : QDialog(&mainWindow()), layout_(new QVBoxLayout(this)), form_(new QFormLayout) {
  setWindowTitle(title);
  setWindowModality(Qt::WindowModal);
  layout_->addLayout(form_);
}

// The buttons come last, also for the Tab key.
bool FormDialog::ask() {
  // Each call adds another row of buttons, so a dialog is to be asked once.
  auto* buttons =
      new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel | QDialogButtonBox::Help);
  connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
  connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
  // The title is also the help topic.
  connect(buttons, &QDialogButtonBox::helpRequested, this, [this] { showHelp(windowTitle()); });
  pressWithF1(buttons->button(QDialogButtonBox::Help));
  layout_->addWidget(buttons);
  return exec() == Accepted;
}
