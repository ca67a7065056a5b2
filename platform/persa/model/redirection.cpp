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

// Libraries call each other by tables of addresses, which are read-only once they are complete.
void write(void** place, void* address) {
  const uintptr_t page = sysconf(_SC_PAGESIZE), begin = uintptr_t(place) / page * page;
  if (mprotect(reinterpret_cast<void*>(begin), page, PROT_READ | PROT_WRITE) == 0) *place = address;
}

int redirectLibrary(dl_phdr_info* library, size_t, void* data) {
  const REQUEST& request = *static_cast<const REQUEST*>(data);
  if (!request.concerns(library->dlpi_name)) return 0;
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
    for (const REDIRECTION& redirection : request.redirections)
      if (name == redirection.name) write(place, redirection.function);
  }
  return 0;
}

} // namespace

void redirect(std::span<const std::string_view> libraries, std::span<const REDIRECTION> redirections) {
  REQUEST request = {libraries, redirections};
  dl_iterate_phdr(redirectLibrary, &request);
}

} // namespace persa
