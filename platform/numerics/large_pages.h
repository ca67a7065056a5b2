// Memory for the arrays of large models. In pages of the usual size most of the time that it takes to fill
// such an array goes into getting them from the system, one after the other.
#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>
#include <vector>

// Asks for large pages as far as the memory fills them.
inline void USELARGEPAGES(void* memory, std::size_t bytes) {
  constexpr std::uintptr_t PAGE = 2 << 20;
  std::uintptr_t begin = reinterpret_cast<std::uintptr_t>(memory);
  std::uintptr_t first = (begin + PAGE - 1) / PAGE * PAGE, end = (begin + bytes) / PAGE * PAGE;
  if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}

// Makes room for so many elements.
template <class T>
void RESERVELARGE(std::vector<T>& list, std::size_t count) {
  if (count <= list.capacity()) return;
  list.reserve(count);
  USELARGEPAGES(list.data(), list.capacity() * sizeof(T));
}
