// The manual, in a window of its own.
#pragma once

#include <QString>

// Opens it at a topic: the name of a command, a dialog or a message ("message 73"); at its first page when
// the manual has nothing about it.
void showHelp(const QString& topic);
