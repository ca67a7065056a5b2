// Where windows beside the main one stand.
#pragma once

class QRect;
class QWidget;

// Moves a window aside where it covers a place on the screen, or covers least of it.
void uncover(QWidget& window, const QRect& place);
