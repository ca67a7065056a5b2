// The texts of the numbered messages, as they are printed. In braces stands what the caller supplies: {1} is
// ERRARG(1), {real1} ERRVALUE(1), {text} ERRTEXT, {name} MSGBUF, {set2} the set whose number ERRARG(2) is; a
// number behind a colon is a width. {?X} and {!X} open a line that only appears when X holds, or does not:
// {?1} asks for ERRARG(1) to be 1 or more. The message writer knows them all.
#pragma once

// What follows the text: the model line in work, with a mark if it has the name in ERRTEXT or without, the
// place in the text being read (with or without a blank line before it) or of the first LATESTATEMENT, or the
// solver library's own words for the code in ERRARG(1).
enum MESSAGEVIEW { NOVIEW, MODELLINE, NAMEPLACE, PLACE, PLACEATONCE, LATEPLACE, LIBRARYTEXT };

struct MESSAGE {
  int number;
  MESSAGEVIEW view;
  const char* text;
};

// Ascending by number; the numbers in between have the text GENERICMESSAGE.
extern const MESSAGE MESSAGES[];
extern const int NMESSAGES;
