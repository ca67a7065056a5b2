/*
 * Keeps names in blank-padded slots of one pool and finds them through a hash index that holds
 * their numbers, 0 for a free place. Insertion makes room in both, writes the slot and then enters
 * its number at the first free place from its hash onwards. A lookup walks the same way, so a free
 * place proves that the name is absent. FINDNAMEINDEX asks table after table, and the first that
 * knows the name decides its kind.
 */
#include "engine/core/name_tables.h"

#include <algorithm>
#include <cstring>

#include "engine/core/fault.h"

namespace {

// A name as the table keeps it: cut to its width, without trailing blanks.
std::string_view storedForm(std::string_view text) {
  text = text.substr(0, NAMEWIDTH);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

std::string_view nameAt(const char* pool, int number) {
  return storedForm({pool + (number - 1LL) * NAMEWIDTH, NAMEWIDTH});
}

// A name padded to the width of a slot, to be compared and stored as a whole.
struct SLOT {
  char text[NAMEWIDTH];
  // The name must be in its stored form: one longer than NAMEWIDTH would be copied past the end.
  explicit SLOT(std::string_view name) {
    std::memset(text, ' ', NAMEWIDTH);
    std::memcpy(text, name.data(), name.size());
  }
};

// The slot behind the last one is the first.
int nextSlot(int slot, int size) {
  return slot == size ? 1 : slot + 1;
}

void putIntoHash(int* hash, int size, std::string_view text, int number) {
  int slot = HASHNAME(text, size);
  for (int probe = 0; hash[slot - 1] != 0; slot = nextSlot(slot, size))
    if (++probe == size) throw ENGINEFAULT("TABLE FULL");
  hash[slot - 1] = number;
}

[[nodiscard]] bool rehash(ENGINESTATE& state, NAMES& names, int count) {
  // At least doubles the index: the first has 67 places, the next 137.
  int size = NEXTODDPRIME(std::max(2 * names.hashsize, 64));
  RLSBLK(state, names.hash);
  // Stays 0 when no memory is found, so that a lookup answers 0 instead of reading the released
  // index.
  names.hashsize = 0;
  if (!SIZEBLK(state, names.hash, size)) return false;
  names.hashsize = size;
  int* hash = ints(state, names.hash).begin();
  const char* pool = chars(state, names.pool).begin();
  std::fill_n(hash, size, 0);
  for (int number = 1; number <= count; ++number) putIntoHash(hash, size, nameAt(pool, number), number);
  return true;
}

} // namespace

int HASHNAME(std::string_view text, int size) {
  uint64_t h = 0;
  for (char c : text) {
    h = h * 256 + static_cast<uint64_t>(int64_t(static_cast<signed char>(c)));
    // Reduced from 2^55 on, so that the next multiplication by 256 stays below 2^63.
    if (h >= 1ULL << 55) h %= size;
  }
  // Places count from 1: "A" in 67 places gives 65 * 256 % 67 + 1 = 25.
  return int(h * 256 % size) + 1;
}

int NEXTODDPRIME(int n) {
  if (n <= 3) return n;
  auto isPrime = [](int i) {
    // The same as j * j <= i, without overflow. Even divisors need no test, as only odd numbers
    // come here.
    for (int j = 3; j <= i / j; j += 2)
      if (i % j == 0) return false;
    return true;
  };
  for (n |= 1; !isPrime(n); n += 2) {
  }
  return n;
}

bool INSERTNAME(ENGINESTATE& state, NAMES& names, int& count, std::string_view text) {
  if (count >= names.capacity) {
    int64_t capacity = std::max<int64_t>(2LL * names.capacity, 64);
    if (!SIZEBLK(state, names.pool, capacity * NAMEWIDTH)) return false;
    names.capacity = int(capacity);
  }
  // Keeps the index at most about half full, so probing stays short and finds a free place: 67
  // places are rebuilt before the 34th name.
  if (2LL * count + 1 >= names.hashsize && !rehash(state, names, count)) return false;

  text = storedForm(text);
  // Fetched after the allocations above, which may move the pool.
  char* pool = chars(state, names.pool).begin();
  std::memcpy(pool + int64_t(count) * NAMEWIDTH, SLOT(text).text, NAMEWIDTH);
  ++count;
  putIntoHash(ints(state, names.hash).begin(), names.hashsize, text, count);
  return true;
}

int LOOKUPNAME(const ENGINESTATE& state, const NAMES& names, std::string_view text) {
  return LOOKUPNAMEINRANGE(state, names, text, 1, HUGECOUNT);
}

int LOOKUPNAMEINRANGE(const ENGINESTATE& state, const NAMES& names, std::string_view text, int low,
                      int high) {
  int size = names.hashsize;
  if (!names.hash || size < 1) return 0;
  text = storedForm(text);
  SLOT wanted(text);
  const int* hash = ints(state, names.hash).begin();
  const char* pool = chars(state, names.pool).begin();
  int slot = HASHNAME(text, size);
  for (int probe = 0; probe < size; ++probe, slot = nextSlot(slot, size)) {
    int number = hash[slot - 1];
    // The negative place tells callers that the name is absent; they should test for below 1, as 0
    // is possible too.
    if (number == 0) return -slot;
    // A number outside the range is passed over and the search goes on, because the same text may
    // stand in the table more than once.
    if (number >= low && number <= high &&
        std::memcmp(pool + (number - 1LL) * NAMEWIDTH, wanted.text, NAMEWIDTH) == 0)
      return number;
  }
  return 0;
}

std::string_view NAMEVIEW(const ENGINESTATE& state, const NAMES& names, int number) {
  if (number < 1 || number > names.capacity) return {};
  return nameAt(chars(state, names.pool).begin(), number);
}

std::string GETNAME(const ENGINESTATE& state, const NAMES& names, int number) {
  return std::string(NAMEVIEW(state, names, number));
}

int FINDNAMEINDEX(const ENGINESTATE& state, std::string_view text, int& number) {
  // Cuts at the first blank or zero byte; the explicit length 2 makes the zero byte count.
  text = text.substr(0, std::min(text.find_first_of(std::string_view(" \0", 2)), size_t{NAMEWIDTH}));
  auto isIn = [&](const NAMES& names, int count) {
    number = count > 0 && !text.empty() ? LOOKUPNAMEINRANGE(state, names, text, 1, count) : 0;
    return number > 0;
  };
  if (isIn(state.sets.SETNAMES, state.sets.NSETS)) return NAME_SET;
  // Searched from the last entry, so the latest of two equal names is found. Coming before the
  // attributes and scalars, an index hides those of the same name.
  for (number = state.sets.NINDEXVARS; number > 0; --number)
    if (state.sets.INDEXVARS[number - 1].name == text) return NAME_INDEX;
  if (isIn(state.sets.ATTRNAMES, state.sets.NATTRS)) return NAME_ATTR;
  if (isIn(state.sets.SCALARNAMES, state.vars.NSCALARVARS)) return NAME_SCALAR;
  if (isIn(state.sets.ROWNAMES, state.sets.NROWNAMES)) return NAME_ROW;
  if (isIn(state.program.SUBMODELNAMES, state.program.SUBMODELCOUNT)) return NAME_SUBMODEL;
  if (isIn(state.vars.SOSNAMES, state.vars.NSOSSETS)) return NAME_SOSSET;
  if ((number = FINDNAMED(state.stoch.SPDISTS, text)) > 0) return NAME_DIST;
  if ((number = FINDNAMED(state.stoch.SPINSTANCES, text)) > 0) return NAME_ASSIGN;
  if ((number = FINDNAMED(state.stoch.CCPSETS, text)) > 0) return NAME_CHANCE;
  if (isIn(state.program.PROCNAMES, state.program.PROCCOUNT)) return NAME_PROC;
  number = 0;
  return NAME_NONE;
}
