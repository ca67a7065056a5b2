/*
 * Builds a window's title from its kind, names and number, and settles whether a close request
 * goes through: a run that goes on refuses it with a message, otherwise mayClose decides.
 */
#include "gui/documents/document.h"

#include <QCloseEvent>

#include "gui/basics/desk.h"

Document::Document(int kind) : kind_(kind) {
  setAttribute(Qt::WA_DeleteOnClose);
}

void Document::setKind(int kind) {
  kind_ = kind;
  updateTitle();
}

void Document::updateTitle() {
  QString title = windowKind(kind_).title;
  bool named = kind_ != WINDOW_COMMANDS && kind_ != WINDOW_GRAPH;
  if (title.isEmpty())
    title = modelName;
  else if (named && !modelName.isEmpty())
    title += " - " + modelName;
  if (!folder.isEmpty()) title += " in " + folder;
  if (!subject.isEmpty()) title += ": " + subject;
  // The first of several stays plain: 1 adds nothing, 2 adds " (2)".
  if (number > 1) title += " (" + QString::number(number) + ')';
  setWindowTitle(title);
  Q_EMIT titleChanged();
}

bool Document::mayClose() {
  return true;
}

void Document::closeEvent(QCloseEvent* event) {
  if (working) {
    desk().showError(ERROR_BUSY);
    event->ignore();
  } else {
    event->setAccepted(mayClose());
  }
}
