// Name tables: pools of names numbered from 1 in the order in which they were added, with a hash index. A
// table is one NAMES record; the number of its names stands beside it in the state.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

inline constexpr int NAMEWIDTH = 64; // longer names are cut

// Appends a name as number count + 1, without looking for an older one of the same text. false: no memory.
[[nodiscard]] bool INSERTNAME(ENGINESTATE& state, NAMES& names, int& count, std::string_view text);

// The number of a name; below 1 when the table does not hold it. Letters count as they are.
int LOOKUPNAME(const ENGINESTATE& state, const NAMES& names, std::string_view text);

// The same among the numbers low to high only: the members of a set follow one another.
int LOOKUPNAMEINRANGE(const ENGINESTATE& state, const NAMES& names, std::string_view text, int low, int high);

std::string GETNAME(const ENGINESTATE& state, const NAMES& names, int number);

// The name without a copy: valid until the next allocation.
std::string_view NAMEVIEW(const ENGINESTATE& state, const NAMES& names, int number);

// The number, from 1, of the record with a name; 0: there is none.
template <class RECORD>
int FINDNAMED(const std::vector<RECORD>& records, std::string_view name) {
  for (std::size_t i = records.size(); i > 0 && !name.empty(); --i)
    if (records[i - 1].name == name) return int(i);
  return 0;
}

// Looks a name up in all tables and answers its kind (NAME_...) and its number in that table.
[[nodiscard]] int FINDNAMEINDEX(const ENGINESTATE& state, std::string_view text, int& number);

int HASHNAME(std::string_view text, int size);
int NEXTODDPRIME(int n);

inline char UPCASECHAR(char c) {
  return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}
inline void UPCASELINE(std::string& text) {
  for (char& c : text) c = UPCASECHAR(c);
}
