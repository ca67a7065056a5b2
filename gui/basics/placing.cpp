/*
 * Tries the window above, below, left and right of the place, pushes each position back into the
 * screen and takes the cheapest.
 */
#include "gui/basics/placing.h"

#include <QScreen>
#include <QWidget>

#include <algorithm>
#include <array>

void uncover(QWidget& window, const QRect& place) {
  const QRect now = window.frameGeometry(), room = window.screen()->availableGeometry();
  if (!now.intersects(place)) return;
  std::array<QRect, 4> places;
  places.fill(now);
  places[0].moveBottom(place.top() - 1);
  places[1].moveTop(place.bottom() + 1);
  places[2].moveRight(place.left() - 1);
  places[3].moveLeft(place.right() + 1);
  // Pairs compare the covered area first; the distance from the present position decides only
  // between equal areas.
  auto cost = [&](const QRect& there) {
    const QSize covered = there.intersected(place).size();
    return std::pair(covered.isEmpty() ? 0 : covered.width() * covered.height(),
                     (there.topLeft() - now.topLeft()).manhattanLength());
  };
  for (QRect& there : places) {
    there.moveRight(std::min(there.right(), room.right()));
    there.moveBottom(std::min(there.bottom(), room.bottom()));
    // Left and top come last: a window larger than the screen keeps its upper left corner in view.
    there.moveTopLeft({std::max(there.left(), room.left()), std::max(there.top(), room.top())});
  }
  window.move(std::min_element(places.begin(), places.end(), [&](const QRect& a, const QRect& b) {
                return cost(a) < cost(b);
              })->topLeft());
}
