#include "gui/documents/file_dialogs.h"

#include <QCheckBox>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QGridLayout>
#include <QHeaderView>
#include <QMessageBox>
#include <QTreeView>

#include <algorithm>

#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/text_document.h"

namespace {

class Question : public QFileDialog {
public:
  Question(const QString& title, const QStringList& filters) : QFileDialog(&desk(), title, lastFolder()) {
    setNameFilters(filters);
    setFileMode(ExistingFile);
    if (auto* list = findChild<QTreeView*>("treeView")) { // none when the desktop has its own dialog
      list->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
      resize(desk().size() * 3 / 4);
    }
  }

  void offerToSave(const QString& proposal) {
    setAcceptMode(AcceptSave);
    setFileMode(AnyFile);
    connect(this, &QFileDialog::filterSelected, this, [this] { takeExtension(selectedFiles().value(0)); });
    takeExtension(proposal);
  }

  QString ask() {
    while (exec() == Accepted) {
      const QString chosen = selectedFiles().value(0), file = named(chosen);
      if (file == chosen || mayReplace(file)) return file;
    }
    return "";
  }

private:
  // The dialog itself adds an extension only to names without a dot, not to "dot.v2".
  QString named(const QString& file) const {
    const QString extension = filterExtension(selectedNameFilter());
    return acceptMode() == AcceptOpen || extension.isEmpty() || hasKnownExtension(file)
               ? file
               : file + '.' + extension;
  }

  bool mayReplace(const QString& file) {
    return !QFileInfo::exists(file) || testOption(DontConfirmOverwrite) ||
           QMessageBox::warning(this, windowTitle(),
                                QFileInfo(file).fileName() + " already exists.\nDo you want to replace it?",
                                QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
  }

  // The name gets the extension of the file type, in place of the one that another type gave it.
  void takeExtension(const QString& file) {
    QString extension = filterExtension(selectedNameFilter());
    setDefaultSuffix(extension);
    if (extension.isEmpty() || QFileInfo(file).isDir()) return selectFile(file);
    bool hasOther = kindOfFile(file) != WINDOW_NONE;
    selectFile((hasOther ? file.left(file.lastIndexOf('.')) : file) + '.' + extension);
  }
};

} // namespace

QString askFileToOpen(const QString& title, const QStringList& filters) {
  return Question(title, filters).ask();
}

QString askFileToSave(const QString& title, const QStringList& filters, const QString& proposal) {
  Question question(title, filters);
  question.offerToSave(proposal);
  return question.ask();
}

// The type of the file that was opened or saved last, unless the user has asked for all of them. If it would
// hide all files of the folder, the first one that shows some.
static QString usefulFilter(const QStringList& filters) {
  if (lastFilter() == filters.last()) return filters.last();
  const QDir folder(lastFolder());
  auto shows = [&folder](const QString& filter) {
    return !folder.entryList({"*." + filterExtension(filter)}, QDir::Files).isEmpty();
  };
  const QString type = "*." + QFileInfo(recentFiles().value(0)).suffix() + ')';
  const QString last = filters.filter(type, Qt::CaseInsensitive).value(0, filters.first());
  const auto found = std::find_if(filters.begin(), filters.end(), shows);
  return shows(last) || found == filters.end() ? last : *found;
}

QString askModelToOpen() {
  QStringList filters = openFilters(modelKind());
  Question question("Open", filters);
  question.selectNameFilter(usefulFilter(filters));
  QString file = question.ask();
  if (!file.isEmpty()) keepFilter(question.selectedNameFilter());
  return file;
}

LogFile askLogFile() {
  Question question("Log Output", {"Log Files (*.log)", "All Files (*)"});
  question.setOption(QFileDialog::DontUseNativeDialog); // which takes no boxes
  question.offerToSave("talmo");
  auto* append = new QCheckBox("&Append to the file");
  auto* echo = new QCheckBox("&Echo to the command window");
  auto* layout = qobject_cast<QGridLayout*>(question.layout());
  layout->addWidget(append, layout->rowCount(), 1);
  layout->addWidget(echo, layout->rowCount(), 1);
  QObject::connect(append, &QCheckBox::toggled, &question, [&question](bool keeps) {
    question.setOption(QFileDialog::DontConfirmOverwrite, keeps); // nothing gets lost
  });
  QString path = question.ask();
  return {path, append->isChecked(), echo->isChecked()};
}
