#include "platform/persa/model/redirection.h"

#include <algorithm>
#include <link.h>
#include <sys/mman.h>
#include <unistd.h>

namespace persa {

namespace {

struct REQUEST {
  std::span<const std::string_view> libraries;
  std::span<const REDIRECTION> redirections;

  bool concerns(std::string_view path) const {
    const std::string_view file = path.substr(path.rfind('/') + 1);
    return std::ranges::any_of(libraries, [&](std::string_view name) { return file.starts_with(name); });
  }
};

const ElfW(Phdr) * segmentOf(const dl_phdr_info& library, unsigned type) {
  const auto* end = library.dlpi_phdr + library.dlpi_phnum;
  const auto* found = std::find_if(library.dlpi_phdr, end, [&](auto& one) { return one.p_type == type; });
  return found == end ? nullptr : found;
}

// Libraries call each other by tables of addresses, which are read-only once they are complete. These can be
// written to for as long as one of these lives.
class OPENTABLES {
public:
  explicit OPENTABLES(const dl_phdr_info& library) {
    const auto* segment = segmentOf(library, PT_GNU_RELRO);
    if (!segment) return;
    const uintptr_t page = sysconf(_SC_PAGESIZE), from = library.dlpi_addr + segment->p_vaddr;
    begin = from / page * page;
    size = (from + segment->p_memsz) / page * page - begin;
    isOpen = mprotect(reinterpret_cast<void*>(begin), size, PROT_READ | PROT_WRITE) == 0;
  }
  ~OPENTABLES() {
    if (size > 0) mprotect(reinterpret_cast<void*>(begin), size, PROT_READ);
  }
  OPENTABLES(const OPENTABLES&) = delete;

  bool isOpen = true;

private:
  uintptr_t begin = 0, size = 0;
};

int redirectLibrary(dl_phdr_info* library, size_t, void* data) {
  const REQUEST& request = *static_cast<const REQUEST*>(data);
  if (!request.concerns(library->dlpi_name)) return 0;
  const auto* segment = segmentOf(*library, PT_DYNAMIC);
  const OPENTABLES tables(*library);
  if (!segment || !tables.isOpen) return 0;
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
    for (const REDIRECTION& redirection : request.redirections)
      if (name == redirection.name) *place = redirection.function;
  }
  return 0;
}

} // namespace

void redirect(std::span<const std::string_view> libraries, std::span<const REDIRECTION> redirections) {
  // One thread at a time goes through the libraries.
  REQUEST request = {libraries, redirections};
  dl_iterate_phdr(redirectLibrary, &request);
}

} // namespace persa
