// The dialogs of commands that belong to no document.
#pragma once

void askDatabaseUser(); // user and password for databases
void askTile();         // how windows are placed side by side
void showAbout();
