// The commands of the menu File that ask for a file.
#pragma once

void openModel();
void importModel();
void takeCommands(); // runs a script
void toggleLog();    // begins a log file, or ends the one that is written
