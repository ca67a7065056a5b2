/*
 * Builds a dialog in steps: the constructor puts an empty form into a scrolling area, the caller
 * fills it through form(), and ask() adds the buttons, fits the size and waits. A second ask()
 * would add a second row of buttons.
 */
#include "gui/basics/form_dialog.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QMessageBox>
#include <QPushButton>

#include "gui/basics/desk.h"
#include "gui/basics/fitting_area.h"
#include "gui/basics/help.h"
#include "gui/basics/number_field.h"

FormDialog::FormDialog(const QString& title)
    : QDialog(&desk()), layout_(new QVBoxLayout(this)), form_(new QFormLayout) {
  setWindowTitle(title);
  setWindowModality(Qt::WindowModal);
  auto* content = new QWidget;
  content->setLayout(form_);
  form_->setContentsMargins(0, 0, 0, 0);
  layout_->addWidget(new FittingArea(content));
}

void FormDialog::accept() {
  // Stops at the first field with a bad number and keeps the dialog open; disabled fields don't
  // count.
  for (auto* field : findChildren<NumberField*>()) {
    if (!field->isEnabled() || field->isValid()) continue;
    QMessageBox::warning(this, "TALMO", field->complaint());
    field->setFocus();
    field->selectAll();
    return;
  }
  QDialog::accept();
}

// The buttons come last, also for the Tab key.
bool FormDialog::ask() {
  auto* buttons =
      new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel | QDialogButtonBox::Help);
  // accept is virtual, so OK runs the check of the fields above.
  connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
  connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
  connect(buttons, &QDialogButtonBox::helpRequested, this, [this] { showHelp(windowTitle()); });
  pressWithF1(buttons->button(QDialogButtonBox::Help));
  layout_->addWidget(buttons);
  fitToScreen(*this);
  return exec() == Accepted;
}
