// Files of text documents.
#pragma once

#include <QString>

class TextDocument;

TextDocument* openFile(const QString& path);                // null after message 1006
bool saveFile(TextDocument& document, const QString& path); // false after message 1016; the old file is whole
