#include "gui/shell/document_area.h"

#include <QEvent>
#include <QMdiSubWindow>
#include <QMenu>

#include <cmath>

#include "gui/documents/document.h"

static constexpr int PLACES = 8; // for new windows

DocumentArea::DocumentArea() {
  setOption(DontMaximizeSubWindowOnActivation); // a report leaves its model in sight
  setActivationOrder(ActivationHistoryOrder);   // a closed one gives way to the one used before
  setColours();
}

void DocumentArea::setColours() {
  setBackground(palette().window().color().darker(130));
}

void DocumentArea::changeEvent(QEvent* event) {
  if (event->type() == QEvent::PaletteChange) setColours();
  QMdiArea::changeEvent(event);
}

// New windows keep their part of the area, which may still be small when the program starts.
void DocumentArea::resizeEvent(QResizeEvent* event) {
  QMdiArea::resizeEvent(event);
  placed_.removeIf([](const Placed& each) { return !each.window || each.window->geometry() != each.place; });
  for (Placed& each : placed_) {
    each.place = placeOf(each.number);
    each.window->setGeometry(each.place);
  }
}

QList<Document*> DocumentArea::documents() const {
  QList<Document*> open, minimised;
  for (const QMdiSubWindow* window : subWindowList(StackingOrder)) {
    auto* document = qobject_cast<Document*>(window->widget());
    if (!document || window->isHidden()) continue; // a closed one is hidden until it is deleted
    (window->isMinimized() ? minimised : open).prepend(document);
  }
  return open + minimised;
}

Document* DocumentArea::top() const {
  Document* first = documents().value(0);
  return first && !windowOf(first)->isMinimized() ? first : nullptr;
}

QMdiSubWindow* DocumentArea::windowOf(const Document* document) const {
  for (QMdiSubWindow* window : subWindowList())
    if (window->widget() == document) return window;
  return nullptr;
}

// Two thirds of the area, from its ends inwards in turn, so that a model and its report both stay in sight.
QRect DocumentArea::placeOf(int number) const {
  QSize size = viewport()->size() * 2 / 3;
  const int place = number % PLACES, steps = place % 2 == 0 ? place / 2 : PLACES - 1 - place / 2;
  QSize step = (viewport()->size() - size) * steps / (PLACES - 1);
  return {QPoint(step.width(), step.height()), size};
}

// Windows that can be seen: those behind one that fills the area need no place.
int DocumentArea::inSight() const {
  int count = 0;
  for (const Document* document : documents()) {
    ++count;
    if (windowOf(document)->isMaximized()) break;
  }
  return count;
}

// One where no other window lies exactly.
int DocumentArea::freePlace() const {
  const QList<Document*> all = documents();
  auto taken = [&](const QRect& place) {
    return std::any_of(all.begin(), all.end(), [&](const Document* document) {
      const QMdiSubWindow* window = windowOf(document);
      return !window->isMinimized() && window->pos() == place.topLeft();
    });
  };
  const int first = inSight();
  for (int number = first; number < first + PLACES; ++number)
    if (!taken(placeOf(number))) return number;
  return first;
}

// Qt leaves a minimised window active, so that keys would go where nobody sees it.
void DocumentArea::noteState(QMdiSubWindow* window) {
  Document* next = top();
  if (window->isMinimized() && next) bringToFront(next);
  auto* document = qobject_cast<Document*>(window->widget());
  if (!document) return;
  // Only the beginning of a minimised window's title is seen, which is the same for all models.
  const bool isShort = window->isMinimized() && !document->modelName.isEmpty();
  window->setWindowTitle(isShort ? document->modelName + ": " + document->windowTitle()
                                 : document->windowTitle());
  Q_EMIT document->changed();
}

void DocumentArea::add(Document* document) {
  const int number = inSight();
  const int free = freePlace();
  const QRect place = placeOf(free);
  QMdiSubWindow* window = addSubWindow(document);
  for (QAction* action : window->systemMenu()->actions()) {
    action->setShortcut({}); // the main menu has them
    // "Stay on Top": commands would go to that window, and keys to another one.
    if (action->isCheckable()) window->systemMenu()->removeAction(action);
  }
  connect(
      window, &QMdiSubWindow::windowStateChanged, window, [this, window] { noteState(window); },
      Qt::QueuedConnection);
  window->setGeometry(place);
  if (number > 0) {
    placed_ << Placed{window, free, place};
    return window->show();
  }
  // The first one fills the area, which is still small when the program starts: its own place comes later.
  window->showMaximized();
  connect(
      window, &QMdiSubWindow::windowStateChanged, window,
      [this, window, early = placeOf(0)] {
        if (window->geometry() == early) window->setGeometry(placeOf(0));
      },
      Qt::QueuedConnection);
}

void DocumentArea::bringToFront(Document* document) {
  QMdiSubWindow* window = windowOf(document);
  if (!window) return; // closed while somebody was at work with it
  if (window->isMinimized()) window->showNormal();
  setActiveSubWindow(window);
  document->setFocus();
}

void DocumentArea::sendToBack() {
  QList<Document*> list = documents();
  if (list.size() < 2) return;
  bringToFront(list[1]);
  windowOf(list.first())->lower();
}

void DocumentArea::tile(Qt::Orientation direction) {
  Document* front = top();
  QList<QMdiSubWindow*> windows;
  for (const Document* document : documents())
    if (QMdiSubWindow* window = windowOf(document); !window->isMinimized()) windows << window;
  QSize room = direction == Qt::Horizontal ? viewport()->size() : viewport()->size().transposed();
  int lanes = int(std::sqrt(windows.size())), next = 0;
  for (int lane = 0; lane < lanes; ++lane) {
    int count = int(windows.size() - next) / (lanes - lane);
    for (int i = 0; i < count; ++i) {
      QRect place(room.width() * lane / lanes, room.height() * i / count, room.width() / lanes,
                  room.height() / count);
      if (direction == Qt::Vertical) place.setRect(place.y(), place.x(), place.height(), place.width());
      windows[next]->showNormal();
      windows[next++]->setGeometry(place);
    }
  }
  if (front) bringToFront(front);
}

bool DocumentArea::close(Document* document) {
  return windowOf(document)->close();
}
