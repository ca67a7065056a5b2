// The program's own `new`: most of the time that it takes to fill new memory goes into getting its pages from
// the system, one after the other, so the heap and large arrays get large pages.
#include "platform/numerics/large_pages.h"

#include <malloc.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <new>

namespace {

std::atomic<char*> heapend = nullptr; // as far as it has large pages

void preparepages(char* end) {
  char* before = heapend.exchange(end);
  if (before && end > before) USELARGEPAGES(before, end - before);
}

// The heap grows and shrinks by steps that large pages fit in; greater arrays get memory of their own.
const bool stepsset = [] {
  constexpr int STEP = 2 * LARGEPAGE;
  mallopt(M_TOP_PAD, STEP);
  mallopt(M_TRIM_THRESHOLD, STEP + STEP / 32);
  mallopt(M_MMAP_THRESHOLD, STEP);
  preparepages(static_cast<char*>(sbrk(0)));
  return true;
}();

} // namespace

void* operator new(std::size_t size) {
  void* memory;
  while (!(memory = size < LARGEPAGE ? std::malloc(size ? size : 1) : LARGEBLOCK(size))) {
    std::new_handler handler = std::get_new_handler();
    if (!handler) throw std::bad_alloc();
    handler();
  }
  if (char* end = static_cast<char*>(sbrk(0)); end != heapend) preparepages(end);
  return memory;
}

void operator delete(void* memory) noexcept {
  std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}
