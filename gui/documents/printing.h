// Prints documents: on paper, into a file, or into a window that shows the pages.
#pragma once

#include <memory>

#include "gui/editor/syntax.h"

class Document;
class QPrinter;
class QTextDocument;

void printDocument(Document& document); // asks for the printer
void previewDocument(Document& document);

// The text as it goes on paper, in the colours of a light window: it becomes smaller until its longest line
// fits, and wraps where that would make it too small.
std::unique_ptr<QTextDocument> textForPaper(const QTextDocument& text, QPrinter& printer, Syntax syntax);
void printText(const QTextDocument& text, QPrinter& printer, Syntax syntax = Syntax::NONE);
