// What the program remembers from one start to the next. The engine's options are not among it: they are kept
// in TALMO.CNF.
#pragma once

#include <QStringList>

class QMainWindow;

QStringList recentFiles(); // the latest first, eight at most
void addRecentFile(const QString& path);
void forgetRecentFile(const QString& path);

QString lastFolder(); // of the file dialogs, like the next
void keepFolderOf(const QString& path);
QString lastFilter();
void keepFilter(const QString& filter);

void restoreWindow(QMainWindow& window); // shows it, as large as it was; maximised at the first start
void keepWindow(const QMainWindow& window);
