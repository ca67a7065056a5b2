// The window that shows how large the model is and how the solver gets on.
#pragma once

#include <QString>

void showStatusWindow(bool visible); // stands beside the others until it is closed
// Opens it when the run still goes on after a moment, and closes it with the run: it would hide the report.
void showStatusOfLongRun();
bool isStatusWindowVisible();

QString runtimeText(double runtime); // hours, minutes and seconds
