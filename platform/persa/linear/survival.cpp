#include "platform/persa/linear/survival.h"

#include <ClpSimplex.hpp>

#include <algorithm>
#include <csetjmp>
#include <cstdlib>
#include <link.h>
#include <string_view>
#include <sys/mman.h>
#include <unistd.h>

// Declared by <cassert> only where assertions are wanted.
extern "C" [[noreturn]] void __assert_fail(const char*, const char*, unsigned, const char*) noexcept;

namespace persa {

namespace {

thread_local jmp_buf* refuge = nullptr;

void escape() {
  if (refuge) longjmp(*refuge, 1);
}

// What the packages call instead of functions that would write to the program's stderr and end it. To listen
// for their signal wouldn't keep them from writing, and would be to take it from the program.
void failAssertion(const char* assertion, const char* file, unsigned line, const char* function) {
  escape();
  __assert_fail(assertion, file, line, function);
}
void giveIn() {
  escape();
  abort();
}
void end(int status) {
  escape();
  exit(status);
}
// Where numbers are far apart, Clp's dual simplex also flags what it takes for the last column to leave the
// basis when none has, and writes where it shouldn't.
void flag(ClpSimplex* clp, int column) {
  if (column >= 0 && column < clp->numberColumns() + clp->numberRows()) clp->setFlagged(column);
}

struct REPLACEMENT {
  std::string_view name;
  void* function;
};
const REPLACEMENT REPLACEMENTS[] = {
    {"__assert_fail", reinterpret_cast<void*>(failAssertion)},
    {"abort", reinterpret_cast<void*>(giveIn)},
    {"exit", reinterpret_cast<void*>(end)},
    {"_ZN10ClpSimplex10setFlaggedEi", reinterpret_cast<void*>(flag)},
};

bool isPackage(std::string_view path) {
  constexpr std::string_view NAMES[] = {"libClp.", "libCbc.",    "libCgl.",
                                        "libOsi.", "libOsiClp.", "libCoinUtils."};
  const std::string_view file = path.substr(path.rfind('/') + 1);
  return std::ranges::any_of(NAMES, [&](std::string_view name) { return file.starts_with(name); });
}

// Libraries call each other by tables of addresses, which are read-only once they are complete.
void write(void** place, void* address) {
  const uintptr_t page = sysconf(_SC_PAGESIZE), begin = uintptr_t(place) / page * page;
  if (mprotect(reinterpret_cast<void*>(begin), page, PROT_READ | PROT_WRITE) == 0) *place = address;
}

int redirect(dl_phdr_info* library, size_t, void*) {
  if (!isPackage(library->dlpi_name)) return 0;
  const auto* segment = std::find_if(library->dlpi_phdr, library->dlpi_phdr + library->dlpi_phnum,
                                     [](const ElfW(Phdr) & one) { return one.p_type == PT_DYNAMIC; });
  ElfW(Addr) names = 0, symbols = 0, calls = 0, size = 0;
  for (auto* entry = reinterpret_cast<const ElfW(Dyn)*>(library->dlpi_addr + segment->p_vaddr);
       entry->d_tag != DT_NULL; ++entry)
    switch (entry->d_tag) {
    case DT_STRTAB: names = entry->d_un.d_ptr; break;
    case DT_SYMTAB: symbols = entry->d_un.d_ptr; break;
    case DT_JMPREL: calls = entry->d_un.d_ptr; break;
    case DT_PLTRELSZ: size = entry->d_un.d_val; break;
    }
  for (auto* call = reinterpret_cast<const ElfW(Rela)*>(calls); ElfW(Addr)(call) < calls + size; ++call) {
    const auto& symbol = reinterpret_cast<const ElfW(Sym)*>(symbols)[ELF64_R_SYM(call->r_info)];
    const std::string_view name = reinterpret_cast<const char*>(names) + symbol.st_name;
    void** place = reinterpret_cast<void**>(library->dlpi_addr + call->r_offset);
    for (const REPLACEMENT& replacement : REPLACEMENTS)
      if (name == replacement.name) write(place, replacement.function);
  }
  return 0;
}

} // namespace

bool survives(const std::function<void()>& work) {
  [[maybe_unused]] static const int isRedirected = dl_iterate_phdr(redirect, nullptr);
  struct BEFORE {
    jmp_buf* refuge = persa::refuge;
    ~BEFORE() { persa::refuge = refuge; }
  } const before;
  jmp_buf here;
  if (setjmp(here) != 0) return false;
  refuge = &here;
  try {
    work();
  } catch (const CoinError&) { // what some of their assertions throw instead
    return false;
  }
  return true;
}

} // namespace persa
