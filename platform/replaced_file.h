// Files that take the place of older ones when they are whole. Links, owners, groups and rights stay: where a
// new file can't have them, its text goes into the old one. What the program prints into is never replaced:
// the text goes on there.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

struct REPLACEDFILE {
  std::string target; // the file behind all links; empty: the text is in its place
  std::string draft;  // the new file beside it; empty: it can't take the target's place
  bool named = false; // the draft has its name already; else an ended program leaves nothing behind
};

// Opens an empty draft. Null: the file can't be written.
std::FILE* OPENREPLACED(const std::string& name, REPLACEDFILE& place);
// Puts what was written into its place; later text goes on there, behind what others have added. False: the
// old file stays as it was.
[[nodiscard]] bool SETTLEREPLACED(std::FILE* file, REPLACEDFILE& place);
void DROPREPLACED(REPLACEDFILE& place); // the old file stays

// All that was written has arrived, and only has to be settled.
[[nodiscard]] bool HASARRIVED(std::FILE* file);

// The descriptor of standard output or standard error, if the file is what they are written to; -1: it isn't.
int STANDARDOUTPUT(const std::string& name);
void FLUSHPRINTED(const std::string& name); // if they are: what was printed stands before what comes now

[[nodiscard]] bool CANWRITEFILE(std::string_view name); // without emptying it or leaving it behind
