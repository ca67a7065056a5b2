// The start and the end of the program.
#pragma once

#include <QStringList>

// What the command line asks for.
struct Arguments {
  QStringList files;   // /O, and what names a file
  QString log, script; // /L and /T
};
Arguments readArguments(const QStringList& arguments); // without the program's name

// Makes the session and the main window, opens files and starts scripts. false: the program can't run, and
// the user knows why.
bool startProgram(const QStringList& arguments);
void endProgram(); // releases what startProgram made
