#include "platform/replaced_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>

namespace fs = std::filesystem;

namespace {

std::string behindLinks(const fs::path& name) {
  std::error_code error;
  fs::path path = fs::canonical(name, error);
  if (!error) return path;
  path = fs::read_symlink(name, error); // it may lead to a file that is still to come
  return error || fs::exists(name, error) ? name : name.parent_path() / path;
}

// What new files may not have. umask() would tell it by changing it, also for the program's other threads.
mode_t maskOfThread() {
  std::ifstream status("/proc/thread-self/status");
  constexpr std::string_view NAME = "Umask:";
  for (std::string line; std::getline(status, line);)
    if (line.starts_with(NAME)) return std::strtoul(line.c_str() + NAME.size(), nullptr, 8);
  return 077;
}

// Gives a draft what its target has. False: no other file can stand for the target.
bool takeRights(int draft, const std::string& target) {
  struct stat old;
  if (stat(target.c_str(), &old) != 0) return fchmod(draft, 0666 & ~maskOfThread()) == 0;
  const bool haslist = getxattr(target.c_str(), "system.posix_acl_access", nullptr, 0) > 0;
  return S_ISREG(old.st_mode) && old.st_nlink == 1 && !haslist &&
         fchown(draft, old.st_uid, old.st_gid) == 0 && fchmod(draft, old.st_mode & 07777) == 0;
}

// The descriptor of standard output or standard error that leads to a file; -1: none does.
int printedInto(const struct stat& file) {
  struct stat standard;
  for (int descriptor : {STDOUT_FILENO, STDERR_FILENO})
    if (fstat(descriptor, &standard) == 0 && standard.st_dev == file.st_dev && standard.st_ino == file.st_ino)
      return descriptor;
  return -1;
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
  FLUSHPRINTED(target);
  const int standard = STANDARDOUTPUT(target);
  const int to = standard >= 0 ? dup(standard) : open(target.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
  struct stat text, old;
  const bool known = to >= 0 && fstat(draft, &text) == 0 && fstat(to, &old) == 0;
  const bool regular = known && S_ISREG(old.st_mode) && standard < 0;
  const bool whole = known && (!regular || reserve(to, old.st_size, text.st_size)) && copy(draft, to) &&
                     (!regular || ftruncate(to, text.st_size) == 0) &&
                     (standard >= 0 || fcntl(to, F_SETFL, O_APPEND) == 0) && dup2(to, draft) >= 0;
  if (to >= 0) close(to);
  return whole;
}

bool isPlainFile(const std::string& name) {
  struct stat file;
  return lstat(name.c_str(), &file) == 0 && S_ISREG(file.st_mode) && file.st_nlink == 1;
}

// Puts a whole draft without a name into its place, which takes two steps. All programs go by the same name:
// what one of them left there when it was killed in between, or is just about to move, is moved on by the
// next. So nothing is left for good, and nobody has to guess which drafts are dead.
bool moveIntoPlace(int draft, const REPLACEDFILE& place) {
  const std::string file = "/proc/self/fd/" + std::to_string(draft);
  for (int number = 0;; ++number) {
    const std::string name = place.draft + "talmo-draft" + std::to_string(number);
    auto link = [&] {
      return linkat(AT_FDCWD, file.c_str(), AT_FDCWD, name.c_str(), AT_SYMLINK_FOLLOW) == 0;
    };
    auto move = [&] { return std::rename(name.c_str(), place.target.c_str()) == 0 || errno == ENOENT; };
    bool linked = link();
    if (!linked && errno != EEXIST) return false;
    if (!linked) linked = isPlainFile(name) && move() && link();
    if (linked) return move() || unlink(name.c_str()) > 0; // never
  }
}

// Not every file system has files without a name.
[[nodiscard]] int openDraft(REPLACEDFILE& place) {
  constexpr size_t LONGEST = 200; // there has to be room for more behind it
  const fs::path target = place.target, folder = target.parent_path();
  std::string name = target.filename();
  if (name.size() > LONGEST) name = name.substr(0, LONGEST) + std::to_string(std::hash<std::string>()(name));
  place.draft = (folder / name).string() + ".";
  const int draft = open(folder.empty() ? "." : folder.c_str(), O_TMPFILE | O_RDWR | O_CLOEXEC, 0600);
  if (draft >= 0) return draft;
  place.draft += "XXXXXX";
  const int named = mkstemp(place.draft.data());
  place.named = named >= 0;
  return named;
}

} // namespace

std::FILE* OPENREPLACED(const std::string& name, REPLACEDFILE& place) {
  place.target = behindLinks(name);
  if (!CANWRITEFILE(place.target)) return nullptr;
  if (STANDARDOUTPUT(place.target) < 0) {
    const int draft = openDraft(place);
    if (draft >= 0 && takeRights(draft, place.target)) return fdopen(draft, "a");
    if (draft >= 0) close(draft);
    if (place.named) unlink(place.draft.c_str());
  }
  place.draft.clear();
  place.named = false;
  return std::tmpfile();
}

bool HASARRIVED(std::FILE* file) {
  // Closing a copy shows what some file systems only tell at the end.
  return std::fflush(file) == 0 && !std::ferror(file) && close(dup(fileno(file))) == 0;
}

bool SETTLEREPLACED(std::FILE* file, REPLACEDFILE& place) {
  if (!HASARRIVED(file)) return false;
  if (place.target.empty()) return true;
  const int draft = fileno(file);
  const bool settled = place.draft.empty() ? pour(draft, place.target)
                       : place.named       ? std::rename(place.draft.c_str(), place.target.c_str()) == 0
                                           : moveIntoPlace(draft, place);
  if (settled) place = {};
  return settled;
}

void DROPREPLACED(REPLACEDFILE& place) {
  if (place.named) unlink(place.draft.c_str());
  place = {};
}

int STANDARDOUTPUT(const std::string& name) {
  struct stat file;
  return stat(name.c_str(), &file) == 0 && S_ISREG(file.st_mode) ? printedInto(file) : -1;
}

void FLUSHPRINTED(const std::string& name) {
  struct stat file;
  if (stat(name.c_str(), &file) == 0 && printedInto(file) >= 0)
    for (std::FILE* stream : {stdout, stderr}) std::fflush(stream);
}

bool CANWRITEFILE(std::string_view name) {
  std::error_code error;
  const fs::path path(name), folder = path.parent_path();
  if (fs::is_directory(path, error)) return false;
  if (fs::exists(path, error)) return access(path.c_str(), W_OK) == 0;
  return !path.filename().empty() && access(folder.empty() ? "." : folder.c_str(), W_OK) == 0;
}
