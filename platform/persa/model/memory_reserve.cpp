#include "platform/persa/model/memory_reserve.h"

#include <mutex>
#include <new>

namespace persa {

namespace {

thread_local MEMORYRESERVE* current = nullptr;
std::mutex countMutex;
int count = 0; // of reserves, on all threads
std::new_handler before = nullptr;

void releaseReserve() {
  if (current && current->release()) return;
  if (!before) throw std::bad_alloc();
  before();
}

} // namespace

MEMORYRESERVE::MEMORYRESERVE(MODEL& model) : model(model), outer(current) {
  // What a few copies of the problem take; never touched, it costs nothing.
  const size_t size = (size_t(32) << 20) + 100 * size_t(model.problem.byColumn.nonzeros());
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
  if (!model.stopCode) model.stopCode = ERR_MEMORY;
  return true;
}

} // namespace persa
