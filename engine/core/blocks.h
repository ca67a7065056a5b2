// Typed access to the blocks of the work area. A block is named by its handle, because it moves whenever
// another one is created or grown: take a view afresh after every call that can allocate.
//
//   auto lower = reals(state, state.vars.VARLOWER);
//   for (int i = 1; i <= state.vars.NUMVAR; ++i) lower[i] = 0;
#pragma once

#include <cstdint>

#include "engine/core/talmo_numbers.h" // WORKSPACE

struct ENGINESTATE;

// The handle of a block with elements of one type; 0 is no block.
template <class T>
struct BLOCK {
  int handle = 0;
  explicit operator bool() const { return handle > 0; }
};

// The type numbers that size a block's elements.
template <class T>
inline constexpr int BLOCKTYPE = 2;
template <>
inline constexpr int BLOCKTYPE<char> = 1;
template <>
inline constexpr int BLOCKTYPE<double> = 6;

// Elements of a block, numbered from 1. Valid until the next allocation.
template <class T>
class VIEW {
public:
  VIEW(T* first, int64_t count) : first_(first), count_(count) {}
  T& operator[](int64_t i) const {
#ifdef TALMO_MOVE_BLOCKS
    if (i < 1 || i > count_) outside(i);
#endif
    return first_[i - 1];
  }
  T* begin() const {
    return first_;
  }
  T* end() const {
    return first_ + count_;
  }
  int64_t size() const {
    return count_;
  } // elements that fit, at least as many as asked for

private:
  [[noreturn]] void outside(int64_t i) const;
  T* first_;
  int64_t count_;
};

[[noreturn]] void BLOCKINDEXFAULT(int64_t i, int64_t count);
template <class T>
void VIEW<T>::outside(int64_t i) const {
  BLOCKINDEXFAULT(i, count_);
}

// Where a block stands and how many words it has; no block: null and 0.
struct BLOCKPLACE {
  int32_t* first;
  int64_t words;
};
BLOCKPLACE GETBLKADDR(const ENGINESTATE& state, int handle);

template <class T>
VIEW<T> elements(const ENGINESTATE& state, BLOCK<T> block) {
  BLOCKPLACE place = GETBLKADDR(state, block.handle);
  return VIEW<T>(reinterpret_cast<T*>(place.first), place.words * 4 / int64_t(sizeof(T)));
}
inline VIEW<double> reals(const ENGINESTATE& state, BLOCK<double> block) {
  return elements(state, block);
}
inline VIEW<int> ints(const ENGINESTATE& state, BLOCK<int> block) {
  return elements(state, block);
}
inline VIEW<char> chars(const ENGINESTATE& state, BLOCK<char> block) {
  return elements(state, block);
}
// A block whose elements are the handles of further blocks.
inline VIEW<BLOCK<int>> handles(const ENGINESTATE& state, BLOCK<BLOCK<int>> block) {
  return elements(state, block);
}
