#include "platform/replaced_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

std::string behindLinks(const fs::path& name) {
  std::error_code error;
  fs::path path = fs::canonical(name, error);
  if (!error) return path;
  path = fs::read_symlink(name, error); // it may lead to a file that is still to come
  return error || fs::exists(name, error) ? name : name.parent_path() / path;
}

// Gives a draft what its target has. False: no other file can stand for the target.
bool takeRights(int draft, const std::string& target) {
  struct stat old;
  if (stat(target.c_str(), &old) != 0) {
    const mode_t mask = umask(0);
    umask(mask);
    return fchmod(draft, 0666 & ~mask) == 0;
  }
  const bool haslist = getxattr(target.c_str(), "system.posix_acl_access", nullptr, 0) > 0;
  return S_ISREG(old.st_mode) && old.st_nlink == 1 && !haslist &&
         fchown(draft, old.st_uid, old.st_gid) == 0 && fchmod(draft, old.st_mode & 07777) == 0;
}

bool copy(int from, int to) {
  char buffer[1 << 16];
  ssize_t size;
  for (off_t at = 0; (size = pread(from, buffer, sizeof buffer, at)) > 0; at += size)
    for (ssize_t done = 0, more; done < size; done += more)
      if ((more = write(to, buffer + done, size - done)) < 0) return false;
  return size == 0;
}

// A disk that has no room for a longer text is found before the old one is touched.
bool reserve(int file, off_t old, off_t size) {
  if (size <= old || posix_fallocate(file, 0, size) == 0) return true;
  return ftruncate(file, old) > 0; // never
}

// Writes a draft into its target, which also may be a pipe or a device.
bool pour(int draft, const std::string& target) {
  const int to = open(target.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
  struct stat text, old;
  const bool known = to >= 0 && fstat(draft, &text) == 0 && fstat(to, &old) == 0;
  const bool regular = known && S_ISREG(old.st_mode);
  const bool whole = known && (!regular || reserve(to, old.st_size, text.st_size)) && copy(draft, to) &&
                     (!regular || ftruncate(to, text.st_size) == 0) && fcntl(to, F_SETFL, O_APPEND) == 0 &&
                     dup2(to, draft) >= 0;
  if (to >= 0) close(to);
  return whole;
}

} // namespace

std::FILE* OPENREPLACED(const std::string& name, REPLACEDFILE& place) {
  place.target = behindLinks(name);
  if (!CANWRITEFILE(place.target)) return nullptr;
  place.draft = place.target + ".XXXXXX";
  const int draft = mkstemp(place.draft.data());
  if (draft >= 0 && takeRights(draft, place.target)) return fdopen(draft, "a");
  if (draft >= 0) {
    close(draft);
    unlink(place.draft.c_str());
  }
  place.draft.clear();
  return std::tmpfile();
}

bool SETTLEREPLACED(std::FILE* file, REPLACEDFILE& place) {
  // Closing a copy shows what some file systems only tell at the end.
  if (std::fflush(file) != 0 || std::ferror(file) || close(dup(fileno(file))) != 0) return false;
  if (place.target.empty()) return true;
  const bool settled = place.draft.empty() ? pour(fileno(file), place.target)
                                           : std::rename(place.draft.c_str(), place.target.c_str()) == 0;
  if (settled) place = {};
  return settled;
}

void DROPREPLACED(REPLACEDFILE& place) {
  if (!place.draft.empty()) unlink(place.draft.c_str());
  place = {};
}

bool CANWRITEFILE(std::string_view name) {
  std::error_code error;
  const fs::path path(name), folder = path.parent_path();
  if (fs::is_directory(path, error)) return false;
  if (fs::exists(path, error)) return access(path.c_str(), W_OK) == 0;
  return !path.filename().empty() && access(folder.empty() ? "." : folder.c_str(), W_OK) == 0;
}
