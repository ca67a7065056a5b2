// Pairs of parentheses.
#pragma once

#include "gui/editor/syntax.h"

class QTextDocument;

// Where the other parenthesis of a pair stands; -1: the character at the position is none, or is alone. One
// in a comment or a quoted text belongs to another within it.
int partnerOf(const QTextDocument& text, int position, Syntax syntax);
