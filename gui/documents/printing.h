// Prints documents: on paper, into a file, or into a window that shows the pages.
#pragma once

#include "gui/editor/syntax.h"

class Document;
class QPrinter;
class QTextDocument;

void printDocument(Document& document); // asks for the printer
void previewDocument(Document& document);

// In the colours of a light window. The widest line decides how large the letters are.
void printText(const QTextDocument& text, QPrinter& printer, Syntax syntax = Syntax::NONE);
