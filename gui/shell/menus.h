// Menus and toolbar, made from the table of commands.
#pragma once

#include <QMap>

#include "gui/basics/commands.h"

class MainWindow;
class QAction;
class QToolBar;

QMap<Command, QAction*> makeActions(MainWindow& window);
void makeMenus(MainWindow& window);
QToolBar* makeToolBar(MainWindow& window);
