// The model's title, and the store of texts that output operations refer to.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// The status is the memory manager's; the old title stays when it is not 0.
int STORETITLE(WORKSPACE& work, ENGINESTATE& state, std::string_view text);
std::string GETTITLE(WORKSPACE& work, const ENGINESTATE& state);

enum { TITLE_REPORT = 1, TITLE_STATEMENT = 3 };
// Writes " Model Title: " and the title, or a TITLE statement; nothing for a model without a title.
void PRINTTITLE(WORKSPACE& work, ENGINESTATE& state, int unit, int mode);

// Appends the characters behind `position`, up to and including a NUL, to a block that grows as needed.
template <class T>
int APPENDTEXTBLK(WORKSPACE& work, ENGINESTATE& state, BLOCK<char> source, int& position, BLOCK<T>& target,
                  int& length, int& capacity) {
  for (;;) {
    char c = chars(work, state, source)[++position];
    if (length + 1 >= capacity) {
      int more = capacity + 256;
      if (!SIZEBLK(work, state, target, more)) return MEM_FULL;
      capacity = more;
    }
    elements(work, state, target)[++length] = static_cast<unsigned char>(c);
    if (c == '\0') return MEM_DONE;
  }
}
