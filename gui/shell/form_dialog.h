// A dialog with labelled fields above OK, Cancel and Help. The manual opens at the heading of its title and
// can be read beside it.
#pragma once

#include <QDialog>

class QFormLayout;

class FormDialog : public QDialog {
  Q_OBJECT
public:
  explicit FormDialog(const QString& title);
  QFormLayout& form() { return *form_; }
  bool ask() { return exec() == Accepted; }

private:
  QFormLayout* form_;
};
