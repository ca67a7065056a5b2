/*
 * Gives a block of memory back when `new` fails, so that a solve can stop in order. The handler
 * for failed allocations is one for the whole process, installed with the first reserve and
 * removed with the last, while each thread finds its own innermost reserve through current.
 * Reserves must therefore end on the thread that made them, in reverse order.
 */
#include "platform/persa/model/memory_reserve.h"

#include <mutex>
#include <new>

#include <sys/mman.h>

extern "C" void dpotrf_(const char* half, const int* size, double* matrix, const int* stride, int* failed);

namespace persa {

namespace {

thread_local MEMORYRESERVE* current = nullptr;
std::mutex countMutex;
int count = 0; // of reserves, on all threads
std::new_handler before = nullptr;

void releaseReserve() {
  // Returning makes `new` try again, now with the freed block.
  if (current && current->release()) return;
  if (!before) throw std::bad_alloc();
  before();
}

} // namespace

MEMORYRESERVE::MEMORYRESERVE(MODEL& model) : model(model), outer(current) {
  // What a few copies of the problem take; never touched, it costs nothing.
  const size_t size = (size_t(32) << 20) + 100 * size_t(model.problem.byColumn.nonzeros());
  // If this throws, current and count are still as they were.
  memory.reset(new char[size]);
  current = this;
  std::lock_guard lock(countMutex);
  if (count++ == 0) before = std::set_new_handler(releaseReserve);
}

MEMORYRESERVE::~MEMORYRESERVE() {
  current = outer;
  std::lock_guard lock(countMutex);
  if (--count == 0) std::set_new_handler(before);
}

bool MEMORYRESERVE::release() {
  if (!memory) return false;
  memory.reset();
  // An earlier reason to stop stays.
  if (!model.stopCode) model.stopCode = ERR_MEMORY;
  return true;
}

bool beginAlgebra() {
  constexpr size_t ROOM = size_t(128) << 20;
  static std::mutex mutex;
  static bool hasBegun = false;
  std::lock_guard lock(mutex);
  if (hasBegun) return true;
  void* room = mmap(nullptr, ROOM, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
  // A failure isn't remembered: the next call asks again.
  if (room == MAP_FAILED) return false;
  munmap(room, ROOM);
  const int size = 1;
  double matrix = 1;
  int failed;
  dpotrf_("L", &size, &matrix, &size, &failed); // takes the room, before others do
  return hasBegun = true;
}

} // namespace persa
