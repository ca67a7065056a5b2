// A field for a whole number between two others. Any digits can be typed: the dialog refuses what doesn't
// fit, where a spin box alone would swallow a digit and take the rest for the number.
#pragma once

#include <QSpinBox>

class NumberField : public QSpinBox {
  Q_OBJECT
public:
  // `complaint` tells what is wanted; "" for the two ends.
  NumberField(int least, int greatest, int value, const QString& complaint = "");
  void setLeast(int least); // a value below it follows
  bool isValid() const { return !text().isEmpty() && value() >= least_ && value() <= greatest_; }
  QString complaint() const;

  void stepBy(int steps) override { setValue(std::clamp(value() + steps, least_, greatest_)); }

protected:
  void fixup(QString& text) const override; // of an empty field

private:
  int least_;
  const int greatest_;
  const QString complaint_;
};
