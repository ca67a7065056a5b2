// The window that shows how large the model is and how the solver gets on. It stands beside the others until
// it is closed.
#pragma once

#include <QString>

void showStatusWindow(bool visible);
bool isStatusWindowVisible();
void refreshStatusWindow();

QString runtimeText(double runtime); // hours, minutes and seconds
