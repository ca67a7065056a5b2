// Memory for the arrays of large models. In pages of the usual size most of the time that it takes to fill
// such an array goes into getting them from the system, one after the other.
#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>
#include <new>
#include <utility>
#include <vector>

inline constexpr std::size_t LARGEPAGE = 2 << 20;

// Asks for large pages as far as the memory fills them.
inline void USELARGEPAGES(void* memory, std::size_t bytes) {
  std::uintptr_t begin = reinterpret_cast<std::uintptr_t>(memory);
  std::uintptr_t first = (begin + LARGEPAGE - 1) / LARGEPAGE * LARGEPAGE,
                 end = (begin + bytes) / LARGEPAGE * LARGEPAGE;
  if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}

// Makes room for so many elements.
template <class T>
void RESERVELARGE(std::vector<T>& list, std::size_t count) {
  if (count <= list.capacity()) return;
  list.reserve(count);
  USELARGEPAGES(list.data(), list.capacity() * sizeof(T));
}

template <class T>
struct LARGEMEMORY {
  using value_type = T;
  LARGEMEMORY() = default;
  template <class U>
  LARGEMEMORY(const LARGEMEMORY<U>&) {}

  T* allocate(std::size_t count) {
    std::size_t bytes = count * sizeof(T);
    if (bytes < LARGEPAGE) return static_cast<T*>(::operator new(bytes));
    void* memory = ::operator new(bytes, std::align_val_t(LARGEPAGE));
    USELARGEPAGES(memory, bytes);
    return static_cast<T*>(memory);
  }
  void deallocate(T* memory, std::size_t count) {
    if (count * sizeof(T) < LARGEPAGE)
      ::operator delete(memory);
    else
      ::operator delete(memory, std::align_val_t(LARGEPAGE));
  }
  template <class U>
  void construct(U* element) {
    ::new (element) U;
  }
  template <class U, class... VALUES>
  void construct(U* element, VALUES&&... values) {
    ::new (element) U(std::forward<VALUES>(values)...);
  }
  bool operator==(const LARGEMEMORY&) const { return true; }
};

// A list that may become long. resize( n) leaves new numbers as they are, so that several threads can write
// them first, and the system clears the pages for each of them at the same time.
template <class T>
using LARGELIST = std::vector<T, LARGEMEMORY<T>>;
