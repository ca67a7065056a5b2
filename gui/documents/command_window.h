// The window in which commands are typed and the engine's text appears.
#pragma once

#include <QString>

class TextDocument;

TextDocument* findCommandWindow(); // null: not open
TextDocument* openCommandWindow(); // opens it or brings it to the front
QString typedLine();               // that the engine gets next; "" when the window is not open
QString promptedLine();            // the same; "" when the user typed it before the prompt came
void dropQuestion();               // the command that has asked doesn't wait any more
// Opens it when needed; a prompt alone does not. Keeps at most as many lines as the option WNLINE says.
void appendToCommandWindow(const QString& text);
