/*
 * Moves text between files and editor windows. Reading turns the bytes into pieces of text with
 * formats, from which fill builds the editor's content; saving collects such pieces from the
 * document again or writes plain UTF-8. A window with a file keeps the stamp that the file had
 * when it was read or saved. Comparing it with the present one shows that another program has
 * written there, so whoever changes loading or saving must keep the stamp in step.
 */
#include "gui/documents/model_file.h"

#include <QFileInfo>
#include <QMessageBox>
#include <QSplitter>
#include <QTextBlock>

#include "engine/core/files.h"
#include "engine/interchange/model_files.h"
#include "engine/session/model_text.h"
#include "gui/basics/desk.h"
#include "gui/basics/settings.h"
#include "gui/documents/plain_text.h"
#include "gui/documents/rich_text.h"
#include "gui/documents/text_document.h"
#include "gui/editor/editor.h"
#include "gui/session/output.h"
#include "gui/session/session.h"
#include "platform/replaced_file.h"

namespace {

const QByteArray MARKER("\xec\x8b\x01\x00", 4); // files of models with fonts begin with it
constexpr int SHORTEST = 16;
constexpr qint64 LARGEST = 500'000'000;

std::optional<QList<TextPiece>> readText(const QByteArray& file, bool& isWhole) {
  if (file.startsWith(MARKER) && file.size() >= SHORTEST) {
    // When this fails, the plain reader gets the file but refuses it, because the marker contains
    // a zero byte. A damaged or too short file with the marker thus gives nothing rather than
    // garbage.
    if (auto rich = readRichText(QByteArrayView(file).sliced(MARKER.size()), &isWhole)) return rich;
  }
  std::optional<QString> plain = readPlainText(file);
  if (!plain) return {};
  return QList<TextPiece>{{*plain, {}}};
}

// What a file keeps of a format.
QTextCharFormat keptFormat(const QTextCharFormat& format) {
  // Only properties that are set get copied, so text without any of them has an empty format.
  // hasOwnFormats relies on that, and richFile can join neighbours that differ in other properties
  // alone.
  QTextCharFormat kept;
  for (int property :
       {QTextFormat::FontFamilies, QTextFormat::FontPointSize, QTextFormat::FontWeight,
        QTextFormat::FontItalic, QTextFormat::TextUnderlineStyle, QTextFormat::ForegroundBrush})
    if (format.hasProperty(property)) kept.setProperty(property, format.property(property));
  return kept;
}

template <class VISIT>
void visitPieces(const QTextDocument& text, VISIT visit) {
  for (QTextBlock block = text.begin(); block.isValid(); block = block.next()) {
    // A break comes before each block but the first: three blocks give two breaks and none at the
    // end. It has no format, so two bold lines become bold, plain, bold.
    if (block != text.begin()) visit("\n", QTextCharFormat());
    for (auto piece = block.begin(); !piece.atEnd(); ++piece)
      visit(piece.fragment().text(), keptFormat(piece.fragment().charFormat()));
  }
}

QByteArray richFile(const QTextDocument& text) {
  // The empty first piece lets last() work from the start, even for a document without text.
  QList<TextPiece> pieces = {{"", {}}};
  visitPieces(text, [&](const QString& added, const QTextCharFormat& format) {
    if (pieces.last().format != format) pieces << TextPiece{"", format};
    pieces.last().text += added;
  });
  return MARKER + writeRichText(pieces);
}

// The text takes the place of the old one, which a window that has shown it can bring back. Not if it is
// long: a file that each solve writes anew would fill the memory.
void fill(Editor& editor, const QList<TextPiece>& text, bool isNew) {
  constexpr int LONG = 1'000'000;
  if (isNew || editor.document()->characterCount() > LONG) editor.setUndoRedoEnabled(false);
  QTextCursor cursor(editor.document());
  // One edit block makes removal and insertion a single step for undo, so that one undo brings the
  // old text back whole.
  cursor.beginEditBlock();
  cursor.select(QTextCursor::Document);
  cursor.removeSelectedText();
  for (const TextPiece& piece : text) cursor.insertText(plainLines(piece.text), piece.format);
  cursor.endEditBlock();
  editor.setUndoRedoEnabled(true);
  // The insertions above have marked the document as modified, though it now equals its file.
  editor.document()->setModified(false);
  editor.moveCursor(QTextCursor::Start);
}

FILESTAMP stampOf(const QString& path) {
  return STAMPOF(QFile::encodeName(path).toStdString());
}

// "": written; else why not.
QString writeFile(const QString& path, const QByteArray& text) {
  REPLACEDFILE place;
  errno = 0;
  std::FILE* file = OPENREPLACED(QFile::encodeName(path).toStdString(), place);
  if (!file) return qt_error_string(errno);
  const std::size_t size = text.size();
  const bool written = std::fwrite(text.data(), 1, size, file) == size && SETTLEREPLACED(file, place);
  // Kept before the cleaning up below, whose calls may change errno.
  const int error = errno;
  DROPREPLACED(place);
  std::fclose(file);
  return written ? "" : qt_error_string(error);
}

// Asks when another program has written to the window's file.
bool mayReplace(const TextDocument& document, const QString& path) {
  const bool isOwn = !document.path.isEmpty() && QFileInfo(path) == QFileInfo(document.path);
  // No question for another path, for a file that is gone or for an unchanged stamp.
  if (!isOwn || !QFileInfo::exists(path) || stampOf(path) == document.fileStamp) return true;
  return QMessageBox::warning(&desk(), "TALMO",
                              "Another program has changed " + QFileInfo(path).fileName() +
                                  " since it was opened.\nReplace it by the text of this window?",
                              QMessageBox::Save | QMessageBox::Cancel,
                              QMessageBox::Cancel) == QMessageBox::Save;
}

// Whether the text that another program has written may take the place of the window's.
bool mayReadAnew(const TextDocument& document) {
  return !document.editor().document()->isModified() ||
         QMessageBox::warning(&desk(), "TALMO",
                              "Another program has changed " + QFileInfo(document.path).fileName() +
                                  " since it was opened.\nReplace the text of this window, with its changes?",
                              QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
}

std::optional<QList<TextPiece>> readFile(const QString& path, bool& isWhole) {
  QFile file(path);
  if (!QFileInfo(path).isFile() || !file.open(QFile::ReadOnly)) return {};
  auto text = readText(file.readAll(), isWhole);
  // readAll may return just a part when reading fails, so the error is checked afterwards and such
  // a part is dropped.
  return file.error() == QFile::NoError ? text : std::nullopt;
}

void remember(const QString& path) {
  addRecentFile(path);
  keepFolderOf(path);
}

// The empty model of the start gives way to the first file.
void closeUnusedModel() {
  TextDocument* only = topModel();
  // Callers run this before they show the new window: with that one on the desk, too, the count
  // would no longer be 1 and the empty model would stay.
  if (desk().documents().size() != 1 || !only || !only->path.isEmpty()) return;
  const QTextDocument& text = *only->editor().document();
  if (text.isEmpty() && !text.isModified() && only->panes().count() == 1) desk().close(only);
}

} // namespace

TextDocument* findOpen(const QString& path) {
  // QFileInfo compares places, not spellings, so a relative path finds the window that has the
  // absolute one.
  for (Document* document : desk().documents())
    if (!document->path.isEmpty() && QFileInfo(document->path) == QFileInfo(path))
      return qobject_cast<TextDocument*>(document);
  return nullptr;
}

void readChangedFiles() {
  for (Document* each : desk().documents()) {
    auto* document = qobject_cast<TextDocument*>(each);
    if (!document || document->path.isEmpty() || document->working) continue;
    // Taken before reading: if the file is written to meanwhile, the stamp kept is the older one,
    // and the next call notices the difference.
    const FILESTAMP stamp = stampOf(document->path);
    Editor& editor = document->editor();
    // A window with changes keeps its old stamp as well, so mayReplace still asks when it is
    // saved.
    if (stamp == document->fileStamp || stamp.size > LARGEST || editor.document()->isModified()) continue;
    bool isWhole = true;
    const std::optional<QList<TextPiece>> text = readFile(document->path, isWhole);
    // The stamp stays as it was, so the next call tries again.
    if (!text || !isWhole) continue; // it may still be written
    // fill puts the caret at the start; the line number brings it back to about the same place.
    const int line = editor.lineOfCaret();
    fill(editor, *text, false);
    editor.goToLine(line);
    document->fileStamp = stamp;
    desk().unlockPane(QFileInfo(document->path).fileName() + " has changed and was read anew.");
  }
}

TextDocument* openFile(const QString& path) {
  const FILESTAMP stamp = stampOf(path), gone; // before it is read
  TextDocument* open = findOpen(path);
  if (open) {
    desk().bringToFront(open);
    // A default stamp stands for a file that is gone: its window comes to the front and keeps its
    // text.
    if (stamp == open->fileStamp || stamp == gone || !mayReadAnew(*open)) return open;
  }
  QString extension = QFileInfo(path).suffix().toLower();
  if (QStringList{"mps", "mpi", "lp"}.contains(extension)) return importFile(path, extension);

  if (stamp.size > LARGEST) {
    desk().showError(ERROR_NOMEMORY);
    return nullptr;
  }
  bool isWhole = true;
  const std::optional<QList<TextPiece>> text = readFile(path, isWhole);
  if (!text) {
    desk().showError(ERROR_OPENING, path);
    return nullptr;
  }
  // A window that is open already is filled again and can undo that; a new one starts without a
  // history.
  auto* document = open ? open : new TextDocument(kindOfFile(path));
  document->path = QFileInfo(path).absoluteFilePath();
  document->fileStamp = stamp;
  document->modelName = QFileInfo(path).completeBaseName();
  desk().showDuring("Opening document...", [&] { fill(document->editor(), *text, !open); });
  if (!open) {
    closeUnusedModel();
    desk().show(document);
    remember(path);
  }
  if (!isWhole)
    QMessageBox::warning(&desk(), "TALMO",
                         "The end of " + QFileInfo(path).fileName() + " is missing, and text with it.");
  return document;
}

TextDocument* importFile(const QString& path, const QString& extension) {
  int kind = extension == "mps" ? FILE_MPS : extension == "mpi" ? FILE_MPI : FILE_LP;
  std::string text, messages;
  bool read = false;
  bool done = session().run([&](ENGINESTATE& state) {
    // The capture ends whether or not the file could be read; its messages are shown only after a
    // failure.
    output().beginCapture();
    read = LOADMPFILE(state, path.toStdString(), kind) == 0;
    if (read) text = GETMODEL(state);
    messages = output().endCapture();
  });
  if (!done) desk().showError(ERROR_BUSY);
  QString name = QFileInfo(path).completeBaseName();
  if (!read) {
    showReport(WINDOW_REPORT, name, messages);
    return nullptr;
  }
  remember(path);
  // The path stays empty because the text is a translation. findOpen therefore doesn't match this
  // window, and opening the same file again makes another one.
  auto* document = new TextDocument(WINDOW_MODEL);
  document->modelName = name;
  document->editor().setPlainText(QString::fromStdString(text));
  closeUnusedModel();
  desk().show(document);
  return document;
}

bool saveFile(TextDocument& document, const QString& path) {
  if (TextDocument* other = findOpen(path); other && other != &document) {
    QMessageBox::warning(&desk(), "TALMO",
                         QFileInfo(path).fileName() +
                             " is open in another window.\nClose that one first, or choose another name.");
    return false;
  }
  if (!mayReplace(document, path)) return false;
  QString reason;
  desk().showDuring("Saving document...", [&] {
    const QTextDocument& text = *document.editor().document();
    // The extension decides, not the window's kind: only a model's file keeps fonts and colours,
    // any other gets the bare text.
    reason = writeFile(path, kindOfFile(path) == WINDOW_MODEL ? richFile(text) : text.toPlainText().toUtf8());
  });
  if (!reason.isEmpty()) {
    desk().showError(ERROR_SAVING, reason);
    return false;
  }
  remember(path);
  document.editor().document()->setModified(false);
  if (document.kind() == WINDOW_COMMANDS) return true; // stays what it is
  document.path = QFileInfo(path).absoluteFilePath();
  // Without the new stamp, readChangedFiles would take this very saving for the work of another
  // program.
  document.fileStamp = stampOf(path);
  document.modelName = QFileInfo(path).completeBaseName();
  int kind = kindOfFile(path);
  // An extension that tells no kind turns a model into a text model, while other windows keep
  // their kind.
  if (kind == WINDOW_NONE) kind = document.kind() == WINDOW_MODEL ? WINDOW_TEXTMODEL : document.kind();
  document.setKind(kind);
  return true;
}

bool hasOwnFormats(const QTextDocument& text) {
  bool found = false;
  visitPieces(text,
              [&](const QString&, const QTextCharFormat& format) { found = found || !format.isEmpty(); });
  return found;
}
