// What a text that people write is made of: keywords, comments and quoted texts.
#pragma once

#include <QString>

#include <vector>

enum class Syntax {
  NONE,   // reports
  MODEL,  // comments go from "!" to ";"
  LP,     // the plain LP syntax: they end with their line
  SCRIPT, // commands, where they do so, too, and models
};

// In what a line begins.
enum class Place { CODE, COMMENT, BEHIND /* the model's END */, COMMANDS };
Place beginningOf(Syntax syntax);

struct Span {
  enum Kind { KEYWORD, COMMENT, QUOTED };
  qsizetype start, length;
  Kind kind;
};

bool isKeyword(QStringView word); // in upper or lower case
// What stands out in a line, from left to right. `place` becomes that of the next line.
std::vector<Span> spansOf(QStringView line, Syntax syntax, Place& place);
