// The manual, in a window of its own. Its pages are Markdown files in the folder `manual` beside the program;
// the first one is README.md. A dialog with a Help button is to be window modal, so that the manual can be
// read beside it.
#pragma once

#include <QString>

class QAbstractButton;

// Opens it at a topic: the title of a dialog, the name of a command or option, or "73" for a message. A topic
// stands under the heading of the same name, or under the one that TOPICS gives it; what is under none opens
// the first page.
void showHelp(const QString& topic);

void pressWithF1(QAbstractButton* button); // the Help button of a dialog
