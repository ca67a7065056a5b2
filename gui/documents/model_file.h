// Files of text documents, read into windows and written from them.
#pragma once

#include <QString>

class QTextDocument;
class TextDocument;

// Null after a message. A file that is open already comes to the front; models of other programs (.mps, .mpi,
// .lp) are translated.
TextDocument* openFile(const QString& path);
TextDocument* importFile(const QString& path, const QString& extension); // "mps", "mpi" or "lp"

TextDocument* findOpen(const QString& path); // the window that has this file, or null

// Takes over what other programs, models and commands have written to files that are open, unless their text
// was changed here, too.
void readChangedFiles();

// false after ERROR_SAVING, when another window has this file, or when another program has written to it and
// the user wants to keep that. The old file is whole then, and the text counts as modified. Else the window
// takes the name of the file, and what kind it is.
[[nodiscard]] bool saveFile(TextDocument& document, const QString& path);

bool hasOwnFormats(const QTextDocument& text); // fonts or colours that the user has chosen
