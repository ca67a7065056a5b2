// Open files. A unit is a place in one table of open files; 0 is none, and the terminal for output.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/records.h"

struct ENGINESTATE;

enum FILEMODE {
  FILE_READ = 1,
  FILE_WRITE, // emptied and written in place
  FILE_APPEND,
  FILE_REPLACE, // written beside the old file, which it replaces when it is closed whole
};

// 0: not opened. What is to be read has to be text: behind a zero byte the rest of a line would be lost.
[[nodiscard]] int FOPENC(ENGINESTATE& state, std::string_view name, FILEMODE mode);
bool HOLDSZERO(const std::string& name); // false also for what can't be read twice, as a pipe
// Closes a unit and clears it. false: an error, also one of an earlier write; a file to replace stays as it
// was.
[[nodiscard]] bool FCLOSEC(ENGINESTATE& state, int& unit);
void CLOSEINPUT(ENGINESTATE& state, int& unit); // one that was read, where nothing can be lost
// Puts a FILE_REPLACE into its place before it is closed; later lines go on in it. false: the old file stays.
[[nodiscard]] bool SETTLEFILE(ENGINESTATE& state, int unit);
void DISCARDFILE(ENGINESTATE& state, int& unit); // closes a FILE_REPLACE without replacing

// A line without its end, of any length; false at the end of the file and after a read error.
[[nodiscard]] bool FGETSC(ENGINESTATE& state, int unit, std::string& line);
// A mark that some editors put in front of a text; FGETSC has dropped it.
void DROPUTF8MARK(std::string& line);
void DROPUTF8MARK(std::string_view& text);
bool FEOFC(const ENGINESTATE& state, int unit); // after FGETSC: the file is at its end, there was no error
// false: not written. Whoever doesn't ask learns it when the file is flushed, settled or closed.
bool FPUTLINE(ENGINESTATE& state, int unit, std::string_view text);
bool FPUTTEXT(ENGINESTATE& state, int unit, std::string_view text);
// The same, and all of it is in the file, or nothing: nobody adds lines behind half a one.
[[nodiscard]] bool FPUTWHOLE(ENGINESTATE& state, int unit, std::string_view text);
// What was written is in the file; false: not all of it.
[[nodiscard]] bool FLUSHC(ENGINESTATE& state, int unit);

// Files that statements keep open, found again by their path: a model's includes and the text files that it
// writes. CLOSEOPENFILES closes those behind the first `count`; false: the last of a text could not be
// written.
int FINDOPENFILE(const ENGINESTATE& state, std::string_view path); // the unit, 0: none
void ADDOPENFILE(ENGINESTATE& state, int unit);
[[nodiscard]] bool FLUSHOPENFILES(ENGINESTATE& state); // false: not all that was written has arrived
[[nodiscard]] bool CLOSEOPENFILES(ENGINESTATE& state, int count);

bool FILEEXISTS(std::string_view name);
std::string FOLDEROFUNIT(const ENGINESTATE& state, int unit); // of its file, as it was asked for
// A file that a model names: where the program runs, else beside the file that the model was read from.
std::string MODELSFILE(const ENGINESTATE& state, const std::string& name);
// The same for a file that is about to be read: the model is another one when it finds another file by this
// name, or when somebody has written to it.
std::string SOURCEOFMODEL(ENGINESTATE& state, const std::string& name);
bool SOURCESMOVED(const ENGINESTATE& state);   // other files would be found now
bool SOURCESWRITTEN(const ENGINESTATE& state); // or the same ones with other contents
// The model itself has written to a file, which makes it no other one; `before`: how the file was until then.
void WRITTENBYMODEL(ENGINESTATE& state, std::string_view path, const FILESTAMP& before);
std::string FULLPATHC(std::string_view name); // the same for all names and links of a file
FILESTAMP STAMPOF(const std::string& name);
void APPENDLINETOFILE(std::string_view name, std::string_view text);
