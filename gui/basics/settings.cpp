/*
 * Keeps single values under keys of the default QSettings store, with nothing held in memory
 * between calls. That store depends on the organisation and name of the application, which must be
 * set before the first call.
 */
#include "gui/basics/settings.h"

#include <QDir>
#include <QFileInfo>
#include <QMainWindow>
#include <QSettings>

QStringList recentFiles() {
  return QSettings().value("recentFiles").toStringList();
}

void addRecentFile(const QString& path) {
  constexpr int MOST = 8;
  // The absolute path makes a file one entry, however it was given; removing it before prepending
  // moves it to the front.
  QString whole = QFileInfo(path).absoluteFilePath();
  QStringList files = recentFiles();
  files.removeAll(whole);
  files.prepend(whole);
  QSettings().setValue("recentFiles", files.mid(0, MOST));
}

void forgetRecentFile(const QString& path) {
  QStringList files = recentFiles();
  files.removeAll(path);
  QSettings().setValue("recentFiles", files);
}

QString lastFolder() {
  QString folder = QSettings().value("folder").toString();
  // The folder may have been deleted or renamed since.
  return QFileInfo(folder).isDir() ? folder : QDir::currentPath();
}

void keepFolderOf(const QString& path) {
  QSettings().setValue("folder", QFileInfo(path).absolutePath());
}

QString lastFilter() {
  return QSettings().value("filter").toString();
}

void keepFilter(const QString& filter) {
  QSettings().setValue("filter", filter);
}

void restoreWindow(QMainWindow& window) {
  QByteArray kept = QSettings().value("window").toByteArray();
  if (window.restoreGeometry(kept))
    window.show();
  else
    window.showMaximized();
}

void keepWindow(const QMainWindow& window) {
  QSettings().setValue("window", window.saveGeometry());
}
