// The program's own `new`: most of the time that it takes to fill a large array goes into getting its pages
// from the system, one after the other, so such arrays get large pages.
#include "platform/numerics/large_pages.h"

#include <cstdlib>
#include <new>

void* operator new(std::size_t size) {
  constexpr std::size_t LARGE = 2 << 20;
  void* memory;
  while (!(memory = std::malloc(size ? size : 1))) {
    std::new_handler handler = std::get_new_handler();
    if (!handler) throw std::bad_alloc();
    handler();
  }
  if (size >= LARGE) USELARGEPAGES(memory, size);
  return memory;
}

void operator delete(void* memory) noexcept {
  std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
