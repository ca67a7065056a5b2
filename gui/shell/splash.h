// The picture that greets the user for a moment.
#pragma once

class QWidget;

void showSplash(
    QWidget& window); // in the middle of its screen; gone at the first key or click, or after a second
