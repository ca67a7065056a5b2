// Memory for the arrays of large models. In pages of the usual size most of the time that it takes to fill
// such an array goes into getting them from the system, one after the other.
#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>
#include <vector>

// Makes room for so many elements, in large pages as far as they fill them.
template <class T>
void RESERVELARGE(std::vector<T>& list, std::size_t count) {
  constexpr std::uintptr_t PAGE = 2 << 20;
  if (count <= list.capacity()) return;
  list.reserve(count);
  std::uintptr_t first = (reinterpret_cast<std::uintptr_t>(list.data()) + PAGE - 1) / PAGE * PAGE;
  std::uintptr_t end = reinterpret_cast<std::uintptr_t>(list.data() + list.capacity()) / PAGE * PAGE;
  if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}
