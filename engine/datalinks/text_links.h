// Text files that statements of CALC sections read and write (@TEXT). A file that has been written stays open
// until the run ends, so that later statements go on in it.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"

// The answers are 0 or the number of a failure, which the machine turns into a status of its own. `arguments`
// are the file's name and, for output, A to append to an older file; no name is the screen.
int TEXTOUTPUT(WORKSPACE& work, ENGINESTATE& state, const std::vector<std::string>& arguments,
               const std::vector<LISTITEM>& items);
int TEXTOUTPUT(WORKSPACE& work, ENGINESTATE& state, const std::vector<std::string>& arguments,
               const std::string& text);

// Reads the values of whole attributes (TAG_ATTR) of one set, member by member, or of variables (TAG_VAR).
struct LINKTARGET {
  int tag, number;
};
int TEXTINPUT(WORKSPACE& work, ENGINESTATE& state, const std::vector<std::string>& arguments,
              const std::vector<LINKTARGET>& targets);
