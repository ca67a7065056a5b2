// Prints documents: on paper, into a file, or into a window that shows the pages.
#pragma once

class Document;
class QPrinter;
class QTextDocument;

void printDocument(Document& document); // asks for the printer
void previewDocument(Document& document);

// Black on white. The widest line decides how large the letters are.
void printText(const QTextDocument& text, QPrinter& printer);
