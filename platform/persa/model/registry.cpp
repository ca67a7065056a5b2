#include "platform/persa/model/registry.h"

#include <mutex>
#include <variant>

namespace persa {

namespace {

// A handle is the slot's number in its low bits and the slot's generation above, so that a handle kept after
// its object is gone finds nothing.
constexpr int SLOTBITS = 18;
constexpr int SLOTS = 1 << SLOTBITS;
constexpr int GENERATIONS = 1 << (31 - SLOTBITS);

struct SLOT {
  int generation = 1;
  int owner = 0; // environment's handle
  std::variant<std::monostate, std::unique_ptr<ENVIRONMENT>, std::unique_ptr<MODEL>, std::unique_ptr<SAMPLER>>
      object;
};

std::mutex mutex;
std::vector<SLOT> slots(1); // slot 0 is never used: no handle is 0
std::vector<int> emptySlots;

int handleOf(int slot) {
  return slots[slot].generation << SLOTBITS | slot;
}

SLOT* slotOf(int handle) {
  int slot = handle & (SLOTS - 1);
  if (handle <= 0 || slot >= int(slots.size()) || slots[slot].generation != handle >> SLOTBITS)
    return nullptr;
  return &slots[slot];
}

template <class OBJECT>
OBJECT* find(int handle) {
  std::lock_guard lock(mutex);
  SLOT* slot = slotOf(handle);
  auto* object = slot ? std::get_if<std::unique_ptr<OBJECT>>(&slot->object) : nullptr;
  return object ? object->get() : nullptr;
}

template <class OBJECT>
int add(int owner, std::unique_ptr<OBJECT> object) {
  std::lock_guard lock(mutex);
  int slot;
  if (emptySlots.empty()) {
    if (slots.size() == SLOTS) return 0;
    slot = int(slots.size());
    emptySlots.reserve(slots.size() + 1); // so that removing never fails
    slots.emplace_back();
  } else {
    slot = emptySlots.back();
    emptySlots.pop_back();
  }
  int handle = handleOf(slot);
  if constexpr (std::is_same_v<OBJECT, MODEL>) {
    object->handle = handle;
    object->environment = owner;
  }
  slots[slot].owner = owner;
  slots[slot].object = std::move(object);
  return handle;
}

// Takes the object out; it is destroyed outside the lock.
auto take(SLOT& slot) {
  auto object = std::move(slot.object);
  slot.object = std::monostate();
  slot.owner = 0;
  slot.generation = slot.generation % (GENERATIONS - 1) + 1;
  emptySlots.push_back(int(&slot - slots.data()));
  return object;
}

bool isBusy(const SLOT& slot) {
  auto* model = std::get_if<std::unique_ptr<MODEL>>(&slot.object);
  return model && (*model)->busy;
}

template <class OBJECT>
int remove(int handle) {
  std::unique_lock lock(mutex);
  SLOT* slot = slotOf(handle);
  if (!slot || !std::holds_alternative<std::unique_ptr<OBJECT>>(slot->object)) return ERR_HANDLE;
  if (isBusy(*slot)) return ERR_NOTNOW;
  auto object = take(*slot);
  lock.unlock();
  return 0;
}

} // namespace

int addEnvironment() {
  return add(0, std::make_unique<ENVIRONMENT>());
}
int addModel(int environment, std::unique_ptr<MODEL> model) {
  return add(environment, std::move(model));
}
int addSampler(int environment, const SAMPLER& sampler) {
  return add(environment, std::make_unique<SAMPLER>(sampler));
}

ENVIRONMENT* findEnvironment(int handle) {
  return find<ENVIRONMENT>(handle);
}
MODEL* findModel(int handle) {
  return find<MODEL>(handle);
}
SAMPLER* findSampler(int handle) {
  return find<SAMPLER>(handle);
}

int removeModel(int handle) {
  return remove<MODEL>(handle);
}
int removeSampler(int handle) {
  return remove<SAMPLER>(handle);
}

int removeEnvironment(int handle) {
  std::unique_lock lock(mutex);
  SLOT* environment = slotOf(handle);
  if (!environment || !std::holds_alternative<std::unique_ptr<ENVIRONMENT>>(environment->object))
    return ERR_HANDLE;
  for (SLOT& slot : slots)
    if (slot.owner == handle && isBusy(slot)) return ERR_NOTNOW;
  std::vector<decltype(SLOT::object)> gone;
  for (SLOT& slot : slots)
    if (slot.owner == handle) gone.push_back(take(slot));
  gone.push_back(take(*environment));
  lock.unlock();
  return 0;
}

} // namespace persa
