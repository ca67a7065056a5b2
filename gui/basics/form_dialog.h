// A dialog with labelled fields above OK, Cancel and Help. The manual opens at the heading of its title and
// can be read beside it.
#pragma once

#include <QDialog>

class QFormLayout;
class QVBoxLayout;

class FormDialog : public QDialog {
  Q_OBJECT
public:
  explicit FormDialog(const QString& title);
  QFormLayout& form() { return *form_; }
  bool ask();             // once; false: cancelled
  void accept() override; // unless a number is out of range, which it tells

private:
  QVBoxLayout* layout_;
  QFormLayout* form_;
};
