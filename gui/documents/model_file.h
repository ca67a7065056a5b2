// Files of text documents, read into windows and written from them.
#pragma once

#include <QString>

class QTextDocument;
class TextDocument;

// Null after a message. A file that is open already comes to the front; models of other programs (.mps, .mpi,
// .lp) are translated.
TextDocument* openFile(const QString& path);
TextDocument* importFile(const QString& path, const QString& extension); // "mps", "mpi" or "lp"

// false after message 1016, or when another window has this file; the old file is whole, and the text counts as modified. The window takes the name
// of the file, and what kind it is.
bool saveFile(TextDocument& document, const QString& path);

bool hasOwnFormats(const QTextDocument& text); // fonts or colours that the user has chosen
