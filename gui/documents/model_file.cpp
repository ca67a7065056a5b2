#include "gui/documents/model_file.h"

#include <QFileInfo>
#include <QSaveFile>

#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/shell/main_window.h"

TextDocument* openFile(const QString& path) {
  QFile file(path);
  if (!file.open(QFile::ReadOnly)) {
    mainWindow().showError(1006, path);
    return nullptr;
  }
  auto* document = new TextDocument(kindOfFile(path));
  document->path = path;
  document->modelName = QFileInfo(path).completeBaseName();
  document->editor().setPlainText(QString::fromUtf8(file.readAll()));
  mainWindow().show(document);
  return document;
}

bool saveFile(TextDocument& document, const QString& path) {
  QSaveFile file(path);
  QByteArray text = document.editor().toPlainText().toUtf8();
  bool written = file.open(QFile::WriteOnly) && file.write(text) == text.size(); // a short write is no error
  if (!written) file.cancelWriting();
  if (!written || !file.commit()) {
    mainWindow().showError(1016, file.errorString());
    return false;
  }
  document.editor().document()->setModified(false);
  return true;
}
