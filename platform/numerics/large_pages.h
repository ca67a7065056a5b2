// Memory for the arrays of large models. In pages of the usual size most of the time that it takes to fill
// such an array goes into getting them from the system, one after the other.
#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>
#include <cstdlib>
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

// Memory for an array of at least one large page, to be freed like any other; null when there is none. A last
// page that is used by half becomes a large one too.
inline void* LARGEBLOCK(std::size_t bytes) {
  std::size_t rest = bytes % LARGEPAGE;
  if (rest > LARGEPAGE / 2) bytes += LARGEPAGE - rest;
  void* memory;
  if (posix_memalign(&memory, LARGEPAGE, bytes) != 0) return nullptr;
  USELARGEPAGES(memory, bytes);
  return memory;
}

template <class T>
struct LARGEMEMORY {
  using value_type = T;
  LARGEMEMORY() = default;
  template <class U>
  LARGEMEMORY(const LARGEMEMORY<U>&) {}

  T* allocate(std::size_t count) {
    std::size_t bytes = count * sizeof(T);
    void* memory = bytes < LARGEPAGE ? std::malloc(bytes) : LARGEBLOCK(bytes);
    if (!memory) throw std::bad_alloc();
    return static_cast<T*>(memory);
  }
  void deallocate(T* memory, std::size_t) { std::free(memory); }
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
