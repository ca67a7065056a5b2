// Names of files, asked of the user; "" when the question is cancelled. Filters are "Talmo Data (*.tmz)".
#pragma once

#include <QStringList>

QString askFileToOpen(const QString& title, const QStringList& filters);
QString askModelToOpen(); // any file that a window shows; it remembers the filter used last
// An existing file is taken only when the user agrees. The extension follows the filter.
QString askFileToSave(const QString& title, const QStringList& filters, const QString& proposal);

struct LogFile {
  QString path;
  bool append = false, echo = false;
};
LogFile askLogFile();
