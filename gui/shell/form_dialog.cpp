#include "gui/shell/form_dialog.h"

#include <QDialogButtonBox>
#include <QFormLayout>

#include "gui/shell/help.h"
#include "gui/shell/main_window.h"

FormDialog::FormDialog(const QString& title) : QDialog(&mainWindow()), form_(new QFormLayout) {
  setWindowTitle(title);
  setWindowModality(Qt::WindowModal);
  auto* buttons =
      new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel | QDialogButtonBox::Help);
  connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
  connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
  connect(buttons, &QDialogButtonBox::helpRequested, this, [title] { showHelp(title); });
  auto* layout = new QVBoxLayout(this);
  layout->addLayout(form_);
  layout->addWidget(buttons);
  layout->setSizeConstraint(QLayout::SetMinimumSize);
}
