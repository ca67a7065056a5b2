// Open files. A unit is a place in one table of open files; 0 is none, and the terminal for output.
#pragma once

#include <string>
#include <string_view>

struct ENGINESTATE;

enum FILEMODE {
  FILE_READ = 1,
  FILE_WRITE, // emptied and written in place
  FILE_APPEND,
  FILE_REPLACE, // written beside the old file, which it replaces when it is closed whole
};

int FOPENC(ENGINESTATE& state, std::string_view name, FILEMODE mode); // 0: not opened
// Closes a unit and clears it. false: an error, also one of an earlier write; a file to replace stays as it
// was.
bool FCLOSEC(ENGINESTATE& state, int& unit);
// Puts a FILE_REPLACE into its place before it is closed; later lines go on in it. false: the old file stays.
bool SETTLEFILE(ENGINESTATE& state, int unit);
void DISCARDFILE(ENGINESTATE& state, int& unit); // closes a FILE_REPLACE without replacing

// A line without its end, of any length; false at the end of the file and after a read error.
bool FGETSC(ENGINESTATE& state, int unit, std::string& line);
// A mark that some editors put in front of a text; FGETSC has dropped it.
void DROPUTF8MARK(std::string& line);
void DROPUTF8MARK(std::string_view& text);
bool FEOFC(const ENGINESTATE& state, int unit); // after FGETSC: the file is at its end, there was no error
bool FPUTLINE(ENGINESTATE& state, int unit, std::string_view text);
void FLUSHC(ENGINESTATE& state, int unit); // what was written is in the file, whatever happens next
bool FPUTTEXT(ENGINESTATE& state, int unit, std::string_view text);

// Files that statements keep open, found again by their path: a model's includes and the text files that it
// writes. CLOSEOPENFILES closes those behind the first `count`; false: the last of a text could not be
// written.
int FINDOPENFILE(const ENGINESTATE& state, std::string_view path); // the unit, 0: none
void ADDOPENFILE(ENGINESTATE& state, int unit);
bool FLUSHOPENFILES(ENGINESTATE& state); // false: not all that was written has arrived
void INITOPENFILES(ENGINESTATE& state);
bool CLOSEOPENFILES(ENGINESTATE& state, int count);

bool FILEEXISTS(std::string_view name);
std::string FOLDEROFUNIT(const ENGINESTATE& state, int unit); // of its file, as it was asked for
// A file that a model names: where the program runs, else beside the file that the model was read from.
std::string MODELSFILE(const ENGINESTATE& state, const std::string& name);
std::string FULLPATHC(std::string_view name); // the same for all names and links of a file
void APPENDLINETOFILE(std::string_view name, std::string_view text);
