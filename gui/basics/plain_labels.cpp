#include "gui/basics/plain_labels.h"

#include <QApplication>
#include <QEvent>
#include <QLabel>

namespace {

// A label is polished before it is measured or shown for the first time, a tip before it has its text.
class PlainLabels : public QObject {
public:
  using QObject::QObject;
  bool eventFilter(QObject* object, QEvent* event) override {
    if (event->type() == QEvent::Polish)
      if (auto* label = qobject_cast<QLabel*>(object); label && label->textFormat() == Qt::AutoText)
        label->setTextFormat(Qt::PlainText);
    return false;
  }
};

} // namespace

void showPlainLabels() {
  qApp->installEventFilter(new PlainLabels(qApp));
}
