/*
 * Keeps the table of open files behind the unit numbers and does all reading and writing through
 * it. FOPENC fills a place in state.io.OPENFILELIST, the other calls find it again through fileOf,
 * and FCLOSEC empties it for reuse. A write error marks the entry as failed until it is closed, so
 * a caller may ignore single writes and ask at the end. KEPTFILES lists the units that statements
 * leave open, in the order they were added. The last functions record where a model's source files
 * were found and their stamps, to tell later whether they have changed.
 */
#include "engine/core/files.h"

#include <fcntl.h>
#include <poll.h>
#include <stdio_ext.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/state.h"
#include "engine/core/stops.h"
#include "engine/core/text_scanners.h"

namespace fs = std::filesystem;

namespace {

constexpr int MAXOPENFILES = 256;
constexpr std::size_t READAHEAD = 65536;
constexpr int TICK = 100; // milliseconds

// A unit is the place plus one. The pointer leads into a vector that FOPENC may enlarge, so it
// must not be kept across an opening.
OPENFILE* fileOf(ENGINESTATE& state, int unit) {
  auto& files = state.io.OPENFILELIST;
  if (unit < 1 || unit > int(files.size()) || !files[unit - 1].file) return nullptr;
  return &files[unit - 1];
}

// What is still being written is read, or added to, in its place. Streams of the program are its own: to
// flush one waits for whoever reads from it.
void settleFor(ENGINESTATE& state, const std::string& name) {
  FLUSHPRINTED(name);
  // Full paths are compared, so that another name or link of the same file is recognized. All
  // other open files are merely flushed.
  for (OPENFILE& entry : state.io.OPENFILELIST)
    if (!entry.replaced.target.empty() && FULLPATHC(entry.path) == FULLPATHC(name))
      (void)SETTLEREPLACED(entry.file, entry.replaced); // closing it tells
    else if (entry.file)
      std::fflush(entry.file);
}

// A pipe may have nobody at its other end, who then is waited for: as long as the work in hand may go on.
bool isReadable(ENGINESTATE& state, int file) {
  pollfd place = {file, POLLIN, 0};
  int ready;
  // Waits in short ticks, so that an interrupt is noticed between them. Without the wait, a pipe
  // that nobody has opened for writing yet would read as an ended file.
  while ((ready = poll(&place, 1, TICK)) <= 0)
    if ((ready < 0 && errno != EINTR) || POLLINTERRUPT(state) > 0) return false;
  return true;
}
[[nodiscard]] bool awaitReader(ENGINESTATE& state, OPENFILE& entry) {
  std::error_code error;
  if (!fs::is_fifo(entry.path, error)) return true;
  const double begun = MONOTONICSECONDS();
  const int limit = state.progress.WRITELIMIT;
  // Opening a pipe for writing without blocking fails with ENXIO as long as nobody reads it; a
  // plain fopen would hang there, deaf to interrupts. The descriptor stays in the entry until
  // closeEntry.
  while ((entry.reader = open(entry.path.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC)) < 0) {
    if (errno != ENXIO || POLLINTERRUPT(state) > 0) return false;
    // A WRITELIMIT of 0 or less sets no limit of time.
    if (limit > 0 && MONOTONICSECONDS() - begun >= limit) return false;
    poll(nullptr, 0, TICK);
  }
  return true;
}

std::FILE* openFile(OPENFILE& entry, FILEMODE mode) {
  if (mode == FILE_READ) {
    // Doesn't block on a pipe without a writer; isReadable does the waiting later.
    const int file = open(entry.path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    return file < 0 ? nullptr : fdopen(file, "r");
  }
  if (mode == FILE_REPLACE) return OPENREPLACED(entry.path, entry.replaced);
  // The stream gets a duplicate, so closing the unit leaves the program's own output open.
  if (const int standard = STANDARDOUTPUT(entry.path); standard >= 0)
    return fdopen(dup(standard), "w"); // goes on behind what was printed
  std::FILE* file = std::fopen(entry.path.c_str(), mode == FILE_WRITE ? "w" : "a");
  // When adding to a file, position holds its size at opening, below which dropHalfLine doesn't
  // cut. When reading, it is the place in the buffer.
  if (struct stat before; mode == FILE_APPEND && file && fstat(fileno(file), &before) == 0)
    entry.position = before.st_size;
  return file;
}

// A full disk leaves no half line at the end of a file that is added to.
void dropHalfLine(const OPENFILE& entry) {
  struct stat now;
  // Only a regular file opened for appending is cut.
  if (!(fcntl(fileno(entry.file), F_GETFL) & O_APPEND) || STANDARDOUTPUT(entry.path) >= 0 ||
      fstat(fileno(entry.file), &now) != 0 || !S_ISREG(now.st_mode))
    return;
  __fpurge(entry.file); // or closing it would write the rest
  const int file = open(entry.path.c_str(), O_RDWR | O_CLOEXEC);
  if (file < 0) return;
  off_t end = now.st_size;
  char last;
  // Goes back to just behind the last line end. If 10 bytes were there at opening and "ab", a line
  // end and "cd" were added, the end moves from 15 to 13.
  while (end > static_cast<off_t>(entry.position) && pread(file, &last, 1, end - 1) == 1 && last != '\n')
    --end;
  if (end < now.st_size && ftruncate(file, end) != 0) end = now.st_size; // it stays
  close(file);
}

void fail(OPENFILE& entry) {
  entry.failed = true;
  dropHalfLine(entry);
}

// Leaves the stream alone: callers have closed it already, or never had one.
void closeEntry(OPENFILE& entry) {
  DROPREPLACED(entry.replaced);
  if (entry.reader >= 0) close(entry.reader);
  entry = OPENFILE();
}

} // namespace

int FOPENC(ENGINESTATE& state, std::string_view name, FILEMODE mode) {
  OPENFILE entry;
  entry.path = name;
  if (name.empty() || name.find('\0') != name.npos) return 0;
  // Comes before the check and the opening, so that both see what this program has written so far.
  settleFor(state, entry.path);
  if (mode == FILE_READ && HOLDSZERO(entry.path)) return 0;
  if (mode == FILE_READ || awaitReader(state, entry)) entry.file = openFile(entry, mode);
  if (!entry.file) {
    closeEntry(entry);
    return 0;
  }

  auto& files = state.io.OPENFILELIST;
  std::size_t place = 0;
  while (place < files.size() && files[place].file) ++place;
  if (place >= MAXOPENFILES) {
    std::fclose(entry.file);
    closeEntry(entry);
    return 0;
  }
  // Closed places are used again first; the table grows only when none is free.
  if (place == files.size()) files.emplace_back();
  files[place] = std::move(entry);
  return int(place) + 1;
}

bool HOLDSZERO(const std::string& name) {
  std::error_code error;
  if (!fs::is_regular_file(name, error)) return false;
  std::FILE* file = std::fopen(name.c_str(), "r");
  if (!file) return false;
  char part[READAHEAD];
  bool found = false;
  // Reads piece by piece and stops at the first zero byte, so the size of the file doesn't matter.
  for (std::size_t got; !found && (got = std::fread(part, 1, sizeof part, file)) > 0;)
    found = std::memchr(part, '\0', got) != nullptr;
  std::fclose(file);
  return found;
}

bool FCLOSEC(ENGINESTATE& state, int& unit) {
  OPENFILE* entry = fileOf(state, unit);
  if (!entry) return false;
  // Flushed while still open, because fail needs the stream to take back half a line. A failed
  // entry then skips SETTLEREPLACED, which leaves the old file in place.
  if (entry->replaced.target.empty() && std::fflush(entry->file) != 0) fail(*entry);
  bool whole = !entry->failed && SETTLEREPLACED(entry->file, entry->replaced);
  // The close stands first in the condition, so that it happens even after a failure.
  whole = std::fclose(entry->file) == 0 && whole;
  closeEntry(*entry);
  // The number may soon belong to another file, so it must leave the list here.
  std::erase(state.io.KEPTFILES, unit);
  unit = 0;
  return whole;
}

bool SETTLEFILE(ENGINESTATE& state, int unit) {
  OPENFILE* entry = fileOf(state, unit);
  if (!entry) return false;
  if (!entry->replaced.target.empty() && !SETTLEREPLACED(entry->file, entry->replaced)) entry->failed = true;
  return !entry->failed;
}

void CLOSEINPUT(ENGINESTATE& state, int& unit) {
  (void)FCLOSEC(state, unit);
}

void DISCARDFILE(ENGINESTATE& state, int& unit) {
  // Marking it as failed is what keeps FCLOSEC from putting the new file into place.
  if (OPENFILE* entry = fileOf(state, unit)) entry->failed = true;
  (void)FCLOSEC(state, unit); // it has failed, as was meant
}

bool FGETSC(ENGINESTATE& state, int unit, std::string& line) {
  line.clear();
  OPENFILE* entry = fileOf(state, unit);
  if (!entry) return false;
  bool found = false;
  // Collects the line across buffers: "ab" at the end of one and "c" at the start of the next give
  // "abc". The stream's own buffer is bypassed, since read works on the descriptor.
  while (true) {
    std::size_t end = entry->buffer.find('\n', entry->position);
    std::size_t stop = end == std::string::npos ? entry->buffer.size() : end;
    line.append(entry->buffer, entry->position, stop - entry->position);
    // Tells a last line without a line end, which is still returned, from the bare end of the
    // file.
    found = found || entry->position < entry->buffer.size();
    if (end != std::string::npos) {
      entry->position = end + 1;
      break;
    }
    entry->buffer.resize(READAHEAD);
    const int file = fileno(entry->file);
    const ssize_t got = isReadable(state, file) ? read(file, entry->buffer.data(), READAHEAD) : -1;
    entry->buffer.resize(std::max<ssize_t>(got, 0));
    entry->position = 0;
    if (entry->buffer.find('\0') != std::string::npos) return false; // no text, and perhaps without an end
    if (got <= 0) {
      // Only a clean end sets this, so FEOFC can tell it from an error or an interrupt.
      entry->ended = got == 0;
      if (!entry->ended || !found) return false;
      break;
    }
  }
  if (!line.empty() && line.back() == '\r') line.pop_back();
  DROPUTF8MARK(line);
  if (MENDBLANKS(line))
    if (const std::size_t end = line.find('\n'); end != line.npos) { // the rest comes again
      // If mending leaves "a", a line end and "b", this call returns "a" and "b" goes back in
      // front of the unread text. The line end already consumed is put back too, unless the file
      // ended without one.
      entry->buffer =
          line.substr(end + 1) + (entry->ended ? "" : "\n") + entry->buffer.substr(entry->position);
      entry->position = 0;
      // There is text to deliver again; the next empty read sets it once more.
      entry->ended = false;
      line.resize(end);
    }
  return true;
}

void DROPUTF8MARK(std::string& line) {
  std::string_view rest = line;
  DROPUTF8MARK(rest);
  line.erase(0, line.size() - rest.size());
}

void DROPUTF8MARK(std::string_view& text) {
  constexpr std::string_view MARK = "\xEF\xBB\xBF";
  if (text.starts_with(MARK)) text.remove_prefix(MARK.size());
}

bool FEOFC(const ENGINESTATE& state, int unit) {
  const OPENFILE* entry = fileOf(const_cast<ENGINESTATE&>(state), unit);
  return entry && entry->ended;
}

bool FPUTTEXT(ENGINESTATE& state, int unit, std::string_view text) {
  OPENFILE* entry = fileOf(state, unit);
  if (!entry) return false;
  // Success may only mean that the text is buffered; a full disk can show up as late as the flush.
  if (std::fwrite(text.data(), 1, text.size(), entry->file) == text.size()) return true;
  fail(*entry);
  return false;
}

bool FLUSHC(ENGINESTATE& state, int unit) {
  OPENFILE* entry = fileOf(state, unit);
  if (entry && !HASARRIVED(entry->file)) fail(*entry);
  // An earlier failure still counts, even if this flush went well.
  return entry && !entry->failed;
}

bool FPUTWHOLE(ENGINESTATE& state, int unit, std::string_view text) {
  // Empties the buffer first, so that the size taken below is where the new text begins.
  if (!FLUSHC(state, unit)) return false;
  std::FILE* file = fileOf(state, unit)->file;
  struct stat before, now;
  const bool cuts = (fcntl(fileno(file), F_GETFL) & O_APPEND) && fstat(fileno(file), &before) == 0 &&
                    S_ISREG(before.st_mode);
  if (FPUTTEXT(state, unit, text) && FLUSHC(state, unit)) return true;
  __fpurge(file); // or closing it would write the rest
  // Cuts the file back to its earlier size. ftruncate returns 0 or -1, so the result is false
  // either way. The size is compared because fail may already have cut further, and truncating to
  // a larger size would pad with zero bytes.
  return cuts && fstat(fileno(file), &now) == 0 && now.st_size > before.st_size &&
         ftruncate(fileno(file), before.st_size) > 0; // never
}

bool FPUTLINE(ENGINESTATE& state, int unit, std::string_view text) {
  return FPUTTEXT(state, unit, text) && FPUTTEXT(state, unit, "\n");
}

int FINDOPENFILE(const ENGINESTATE& state, std::string_view path) {
  const auto& kept = state.io.KEPTFILES;
  std::string wanted = FULLPATHC(path);
  // Goes backwards, so the file added last wins if several have this path.
  for (std::size_t i = kept.size(); i > 0; --i) {
    const OPENFILE& entry = state.io.OPENFILELIST[kept[i - 1] - 1];
    if (FULLPATHC(entry.path) == wanted) return kept[i - 1];
  }
  return 0;
}

// The unit has to be open: the functions that go through the list use its entry without checking.
void ADDOPENFILE(ENGINESTATE& state, int unit) {
  state.io.KEPTFILES.push_back(unit);
}

bool FLUSHOPENFILES(ENGINESTATE& state) {
  bool whole = true;
  for (int unit : state.io.KEPTFILES) {
    OPENFILE* entry = fileOf(state, unit);
    // Files that failed earlier are passed over, so an error is reported here only when it is new.
    if (entry->failed || std::fflush(entry->file) == 0) continue;
    fail(*entry);
    whole = false;
  }
  return whole;
}

bool CLOSEOPENFILES(ENGINESTATE& state, int count) {
  auto& kept = state.io.KEPTFILES;
  bool whole = true;
  while (int(kept.size()) > count) {
    // A copy, since FCLOSEC removes the list's element and sets its argument to 0.
    int unit = kept.back();
    // Has to be read before FCLOSEC clears the entry; a failure known before doesn't count again.
    const bool known = fileOf(state, unit)->failed;
    whole = (FCLOSEC(state, unit) || known) && whole; // takes it off the list
  }
  return whole;
}

bool FILEEXISTS(std::string_view name) {
  return access(std::string(name).c_str(), F_OK) == 0;
}

std::string FOLDEROFUNIT(const ENGINESTATE& state, int unit) {
  const OPENFILE* entry = fileOf(const_cast<ENGINESTATE&>(state), unit);
  // Empty for a bare file name: "a/b.txt" gives "a", "b.txt" nothing.
  return entry ? fs::path(entry->path).parent_path().string() : std::string();
}

std::string MODELSFILE(const ENGINESTATE& state, const std::string& name) {
  const std::string beside = (fs::path(state.text.FOLDER) / name).string();
  // If neither file exists, the name comes back unchanged.
  return !FILEEXISTS(name) && FILEEXISTS(beside) ? beside : name;
}

std::string SOURCEOFMODEL(ENGINESTATE& state, const std::string& name) {
  std::vector<SOURCEFILE>& sources = state.text.SOURCES;
  const std::string found = MODELSFILE(state, name);
  // Only the first mention of a name is recorded, so a later one doesn't replace the stamp that
  // SOURCESWRITTEN compares with.
  if (std::none_of(sources.begin(), sources.end(), [&](const SOURCEFILE& s) { return s.name == name; }))
    sources.push_back({name, FULLPATHC(found), STAMPOF(found)});
  return found;
}

bool SOURCESMOVED(const ENGINESTATE& state) {
  return std::any_of(state.text.SOURCES.begin(), state.text.SOURCES.end(), [&](const SOURCEFILE& source) {
    // Looks the name up afresh: a file that has since appeared where the program runs takes
    // precedence over the one beside the model.
    return FULLPATHC(MODELSFILE(state, source.name)) != source.path;
  });
}

bool SOURCESWRITTEN(const ENGINESTATE& state) {
  return std::any_of(state.text.SOURCES.begin(), state.text.SOURCES.end(),
                     [](const SOURCEFILE& source) { return STAMPOF(source.path) != source.stamp; });
}

void WRITTENBYMODEL(ENGINESTATE& state, std::string_view path, const FILESTAMP& before) {
  // If the stamp differs from before, somebody else has written as well, and the old stamp stays
  // so that this is still noticed.
  for (SOURCEFILE& source : state.text.SOURCES)
    if (source.path == path && source.stamp == before) source.stamp = STAMPOF(source.path);
}

FILESTAMP STAMPOF(const std::string& name) {
  struct stat file;
  if (stat(name.c_str(), &file) != 0) return {};
  return {file.st_mtim.tv_sec, file.st_mtim.tv_nsec, file.st_size};
}

std::string FULLPATHC(std::string_view name) {
  std::error_code error;
  // Also works for a file that doesn't exist yet: links are resolved in the part of the path that
  // does.
  fs::path path = fs::weakly_canonical(fs::absolute(name, error), error);
  return error ? std::string(name) : path.string();
}

void APPENDLINETOFILE(std::string_view name, std::string_view text) {
  std::FILE* file = std::fopen(std::string(name).c_str(), "a");
  if (!file) return;
  std::fwrite(text.data(), 1, text.size(), file);
  if (!text.ends_with('\n')) std::fputc('\n', file);
  std::fclose(file);
}
