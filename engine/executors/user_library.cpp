// The user's own function library, whose function MYUSER computes @USER in models.
#include <dlfcn.h>

#include <filesystem>

#include "engine/executors/user_library.h"
#include "engine/hostcalls/hostcalls.h"

// The two pointers are set together at the very end. A missing library passes silently and one
// without the function is reported; both leave the pointers null, and USERPROMPT goes on to its
// other sources.
void LOADMYUSERDLL(ENGINESTATE& state) {
  state.host.MYUSERLIB = nullptr;
  state.host.MYUSERFN = nullptr;
  std::error_code error;
  std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
  if (error) return;
  void* library = dlopen((program.parent_path() / "MYUSER.so").c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!library) return;
  void* function = dlsym(library, "MYUSER");
  if (!function) {
    SIGBOXF(state.host.GUICONTEXT, "TALMO was unable to locate exported function MYUSER in MYUSER.so.");
    dlclose(library);
    return;
  }
  state.host.MYUSERLIB = library;
  state.host.MYUSERFN = reinterpret_cast<MYUSERFUNCTION>(function);
}

// MYUSERFN must not be null here; USERPROMPT checks it before the call.
void CALLMYUSER(ENGINESTATE& state, int count, double* args, double& result) {
  state.host.MYUSERFN(&count, args, &result);
}

// Clearing both pointers makes a second call harmless and keeps USERPROMPT from calling into an
// unloaded library.
void FREEMYUSERDLL(ENGINESTATE& state) {
  if (state.host.MYUSERLIB) dlclose(state.host.MYUSERLIB);
  state.host.MYUSERLIB = nullptr;
  state.host.MYUSERFN = nullptr;
}
