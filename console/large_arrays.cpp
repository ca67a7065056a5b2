// The program's own `new`: most of the time that it takes to fill new memory goes into getting its pages from
// the system, one after the other, so the heap and large arrays get large pages.
#include "platform/numerics/large_pages.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <new>

namespace {

constexpr int STEP = 2 * LARGEPAGE;   // by which the heap grows at least, so that large pages fit in
std::atomic<char*> heapend = nullptr; // as far as it has large pages
std::atomic<int> heaparray = STEP;    // the greatest array that comes from the heap

void preparepages(char* end) {
  char* before = heapend.exchange(end);
  if (before && end > before) USELARGEPAGES(before, end - before);
}

// A greater array gets memory of its own and gives it back. But who frees one is likely to need another like
// it: a solver does so thousands of times.
void keeparrays(std::size_t size) {
  constexpr std::size_t GREATEST = 32 << 20; // that the system's malloc takes
  heaparray = int(std::min(size, GREATEST));
  mallopt(M_MMAP_THRESHOLD, heaparray);
}

const bool prepared = [] {
  constexpr int KEPT = 64 << 20; // of the heap, when it is free
  mallopt(M_TOP_PAD, STEP);
  mallopt(M_TRIM_THRESHOLD, KEPT);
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
  std::size_t size = malloc_usable_size(memory);
  std::free(memory);
  if (size > std::size_t(heaparray)) keeparrays(size);
}

void operator delete(void* memory, std::size_t) noexcept {
  operator delete(memory);
}
