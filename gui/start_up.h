// The start and the end of the program.
#pragma once

#include <QStringList>

// What the command line asks for: "/O model.tmt /L log.txt /T script.tms", also with a minus sign, or just
// the names of files.
struct Arguments {
  QStringList files;
  QString log, script;
};
Arguments readArguments(const QStringList& arguments); // without the program's name

// Makes the session and the main window, opens files and starts scripts. false: the program can't run, and
// the user knows why.
bool startProgram(const QStringList& arguments);
void endProgram(); // releases what startProgram made
