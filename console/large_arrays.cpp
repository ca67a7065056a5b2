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

std::atomic<char*> heapend = nullptr; // as far as it has large pages
std::atomic<std::size_t> heaparray = 0;

void preparepages(char* end) {
  char* before = heapend.exchange(end);
  if (before && end > before) USELARGEPAGES(before, end - before);
}

// Arrays up to this size come from the heap; greater ones get memory of their own and give it back. But who
// frees an array is likely to need another one like it: a solver does so thousands of times.
void setheaparray(std::size_t size) {
  constexpr std::size_t GREATEST = 32 << 20; // that the system's malloc takes
  size = std::min(size, GREATEST);
  if (size <= heaparray) return;
  heaparray = size;
  mallopt(M_MMAP_THRESHOLD, static_cast<int>(size));
}

const bool prepared = [] {
  constexpr int STEP = 2 * LARGEPAGE, KEPT = 64 << 20;
  mallopt(M_TOP_PAD, STEP); // the heap grows by at least so much, so that large pages fit in
  mallopt(M_TRIM_THRESHOLD, KEPT);
  setheaparray(STEP);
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
  if (size > heaparray) setheaparray(size);
}

void operator delete(void* memory, std::size_t) noexcept {
  operator delete(memory);
}
