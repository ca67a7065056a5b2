/*
 * Tests the file functions on a real file system, each test in a fresh folder that is removed
 * afterwards. FOPENC turns a path into a unit number, and the other calls work on that unit. Much
 * of it is about FILE_REPLACE: the old text stays until the new one is complete, and links, owner,
 * group and rights survive. The rest covers shared standard output, pipes, full disks, other
 * threads and the list of files that are kept open.
 */
#include <fcntl.h>
#include <grp.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <sstream>
#include <thread>

#include "engine/core/files.h"
#include "engine/core/state.h"

namespace fs = std::filesystem;

// In place of the system's, so that nobody calls it: it changes the rights of what all threads create.
static int masksChanged = 0;
extern "C" mode_t umask(mode_t mask) {
  ++masksChanged;
  // The direct system call still changes the mask, without coming back to this function.
  return static_cast<mode_t>(syscall(SYS_umask, mask));
}

namespace {

class Files : public testing::Test {
protected:
  // The process number keeps test programs that run at the same time out of each other's folder.
  Files() : folder(fs::temp_directory_path() / ("talmo_files_" + std::to_string(getpid()))) {
    fs::create_directory(folder);
  }
  ~Files() override { fs::remove_all(folder); }

  std::string path(const char* name) { return (folder / name).string(); }
  void put(const char* name, const std::string& text) { std::ofstream(path(name), std::ios::binary) << text; }
  std::string get(const char* name) {
    std::stringstream text;
    text << std::ifstream(path(name)).rdbuf();
    return text.str();
  }
  // Counts entries of every kind, links and leftover drafts included.
  std::size_t count() { return std::distance(fs::directory_iterator(folder), fs::directory_iterator()); }

  fs::path folder;
  ENGINESTATE state;
};

TEST_F(Files, ReadLinesOfAnyLengthAndEnd) {
  std::string huge(300000, 'x');
  // The byte order mark and the carriage return must not show up in the lines, the empty line
  // counts, and the last line is read although no line end follows it.
  put("text", "\xEF\xBB\xBFone\r\n\n" + huge + "\nlast");
  int unit = FOPENC(state, path("text"), FILE_READ);
  std::string line;
  for (const std::string& expected : {std::string("one"), std::string(), huge, std::string("last")}) {
    ASSERT_TRUE(FGETSC(state, unit, line));
    EXPECT_EQ(line, expected);
  }
  EXPECT_FALSE(FGETSC(state, unit, line));
  EXPECT_TRUE(FEOFC(state, unit));
  EXPECT_TRUE(FCLOSEC(state, unit));
  // The unit is gone after the first close.
  EXPECT_FALSE(FCLOSEC(state, unit));

  unit = FOPENC(state, folder.string(), FILE_READ);
  EXPECT_FALSE(FGETSC(state, unit, line));
  EXPECT_FALSE(FEOFC(state, unit)) << "a folder has no end, it is an error";
  CLOSEINPUT(state, unit);
}

TEST_F(Files, ReplaceAFileOnlyWhenTheNewOneIsWhole) {
  put("old", "old text");
  chmod(path("old").c_str(), 0600);
  // The target is relative to the link's folder, not to the folder the program runs in.
  fs::create_symlink("old", path("link"));
  int unit = FOPENC(state, path("link"), FILE_REPLACE);
  FPUTLINE(state, unit, "new text");
  EXPECT_EQ(get("old"), "old text");
  DISCARDFILE(state, unit);
  EXPECT_EQ(get("old"), "old text");

  unit = FOPENC(state, path("link"), FILE_REPLACE);
  FPUTLINE(state, unit, "new text");
  EXPECT_TRUE(FCLOSEC(state, unit));
  EXPECT_EQ(get("old"), "new text\n");
  EXPECT_TRUE(fs::is_symlink(path("link")));
  EXPECT_EQ(fs::status(path("old")).permissions(), fs::perms::owner_read | fs::perms::owner_write);
  EXPECT_EQ(count(), 2u) << "nothing is left behind";
  EXPECT_EQ(FOPENC(state, folder.string(), FILE_REPLACE), 0);
}

// Writes as another user, who is in the group 100.
void writeAsMember(const std::string& path, const std::string& text) {
  // A process of its own, because root rights once given up with setuid don't come back.
  const pid_t child = fork();
  if (child == 0) {
    const gid_t group = 100;
    ENGINESTATE state;
    // The user goes last: without root the process could no longer change its groups.
    if (setgroups(1, &group) != 0 || setgid(4321) != 0 || setuid(4321) != 0) _exit(2);
    int unit = FOPENC(state, path, FILE_REPLACE);
    FPUTTEXT(state, unit, text);
    // Leaves without the exit work of the test program, which belongs to the parent. A successful
    // close gives 0.
    _exit(!FCLOSEC(state, unit));
  }
  int status;
  ASSERT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0) << path;
}

TEST_F(Files, KeepWhoAndWhatAFileBelongsTo) {
  put("old", "a long old text");
  // Both names share one file. Renaming a new file over "old" would leave "twin" with the old
  // text, which is checked below.
  fs::create_hard_link(path("old"), path("twin"));
  // The link's target doesn't exist yet and has to be created through the link.
  fs::create_symlink("new", path("link"));
  // Common Linux file systems allow 255 bytes for a name, so this one has no room for a suffix
  // like .talmo-draft0.
  const std::string longest(250, 'x');
  put(longest.c_str(), "old");
  ASSERT_EQ(mkfifo(path("pipe").c_str(), 0600), 0);
  // A reader has to be there first, or opening the pipe for writing would wait for one. O_NONBLOCK
  // lets this open return at once.
  const int reader = open(path("pipe").c_str(), O_RDONLY | O_NONBLOCK);
  for (const char* name : {"old", "link", longest.c_str(), "pipe"}) {
    int unit = FOPENC(state, path(name), FILE_REPLACE);
    FPUTTEXT(state, unit, "text");
    EXPECT_TRUE(SETTLEFILE(state, unit));
    FPUTTEXT(state, unit, " and more");
    EXPECT_TRUE(FCLOSEC(state, unit)) << name;
  }
  char piped[20] = "";
  EXPECT_EQ(read(reader, piped, sizeof piped), 13);
  EXPECT_TRUE(fs::is_symlink(path("link")));
  for (const char* name : {"twin", "new", longest.c_str()}) EXPECT_EQ(get(name), "text and more") << name;
  // old, twin, link, new, the long name and pipe; no draft is left.
  EXPECT_EQ(count(), 6u);

  // Only root can give files away and become another user.
  if (getuid() != 0) return;
  chmod(folder.c_str(), 0777);
  // The writer is user 4321 with the extra group 100. He owns the first file, reaches the second
  // through its group, and the third only through the rights of all others.
  const struct {
    uid_t owner;
    gid_t group;
    mode_t mode;
  } CASES[] = {{4321, 100, 0660}, {65534, 100, 0660}, {65534, 65534, 0606}};
  for (const auto& [owner, group, mode] : CASES) {
    ASSERT_EQ(chown(path("new").c_str(), owner, group) + chmod(path("new").c_str(), mode), 0);
    writeAsMember(path("link"), "theirs");
    EXPECT_EQ(get("new"), "theirs");
    struct stat now;
    stat(path("new").c_str(), &now);
    EXPECT_EQ(now.st_uid, owner);
    EXPECT_EQ(now.st_gid, group);
    EXPECT_EQ(now.st_mode & 07777, mode);
  }
}

// As after `talmo > log`, where a model writes to /dev/stdout, or to log.
TEST_F(Files, GoOnBehindWhatWasPrinted) {
  // Sends out what is buffered so far, before the descriptor points to the log.
  std::fflush(stdout);
  const int terminal = dup(STDOUT_FILENO);
  put("log", "");
  // Opened without O_APPEND, as the shell does for ">". A second, separate opening of the log
  // would start at offset 0 and write over the printed text.
  const int log = open(path("log").c_str(), O_WRONLY);
  dup2(log, STDOUT_FILENO);
  for (FILEMODE mode : {FILE_REPLACE, FILE_WRITE, FILE_APPEND}) {
    // This may still lie in the buffer of stdout when the unit is opened, yet it has to come first
    // in the log.
    std::fputs("printed ", stdout);
    int unit = FOPENC(state, "/dev/stdout", mode);
    FPUTTEXT(state, unit, "written ");
    EXPECT_TRUE(FCLOSEC(state, unit));
  }
  std::fputs("end", stdout);
  std::fflush(stdout);
  dup2(terminal, STDOUT_FILENO);
  close(terminal);
  close(log);
  EXPECT_EQ(get("log"), "printed written printed written printed written end");
}

TEST_F(Files, LeaveTheProgramsStreamsAndRightsAlone) {
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  std::FILE* commands = fdopen(ends[0], "r");
  // fgetc holds the stream's lock while it waits at the empty pipe. If opening or closing a unit
  // touched all streams, as fflush(nullptr) does, the writer would hang here, and the 20 seconds
  // below would run out.
  std::thread listener([&] { std::fgetc(commands); });
  while (ftrylockfile(commands) == 0) funlockfile(commands); // until the listener waits
  const mode_t old = umask(027);
  // Forgets the call made by the test itself.
  masksChanged = 0;
  std::future<bool> writer = std::async(std::launch::async, [&] {
    int unit = FOPENC(state, path("new"), FILE_REPLACE);
    return FCLOSEC(state, unit);
  });
  EXPECT_EQ(writer.wait_for(std::chrono::seconds(20)), std::future_status::ready);
  // Gives the listener its end of file; joining it before this would wait forever.
  close(ends[1]);
  listener.join();
  std::fclose(commands);
  EXPECT_TRUE(writer.get());
  // 0666 without the bits of the mask 027.
  EXPECT_EQ(int(fs::status(path("new")).permissions()), 0640);
  EXPECT_EQ(masksChanged, 0);
  umask(old);
}

TEST_F(Files, WaitForTheOtherEndOfAPipeUntilTheWorkMustStop) {
  ASSERT_EQ(mkfifo(path("pipe").c_str(), 0600), 0);
  std::string line;
  // Opening a pipe for writing waits for a reader, so it needs a thread of its own.
  std::thread writer([&] { put("pipe", "text\n"); });
  int unit = FOPENC(state, path("pipe"), FILE_READ);
  EXPECT_TRUE(FGETSC(state, unit, line));
  EXPECT_EQ(line, "text");
  EXPECT_FALSE(FGETSC(state, unit, line));
  EXPECT_TRUE(FEOFC(state, unit));
  writer.join();
  CLOSEINPUT(state, unit);

  // From here on nobody is at the other end, and the pending stop must keep the calls from waiting
  // for one.
  state.progress.INTLATCH = STOP_USER;
  EXPECT_EQ(FOPENC(state, path("pipe"), FILE_REPLACE), 0);
  unit = FOPENC(state, path("pipe"), FILE_READ);
  EXPECT_FALSE(FGETSC(state, unit, line));
  EXPECT_FALSE(FEOFC(state, unit));
}

TEST_F(Files, LeaveNothingBehindWhenTheProgramIsEnded) {
  put("old", "whole");
  const int nameless = open(folder.c_str(), O_TMPFILE | O_RDWR, 0600);
  if (nameless < 0) GTEST_SKIP() << "this file system has no files without a name";
  close(nameless);
  int unit = FOPENC(state, path("old"), FILE_REPLACE);
  FPUTTEXT(state, unit, "half");
  // Only "old" is listed: the draft has no name yet, so the system drops it if the program dies.
  EXPECT_EQ(count(), 1u);
  DISCARDFILE(state, unit);
  EXPECT_EQ(get("old"), "whole");

  // Killed between the two last steps: the next one tidies up.
  put("old.talmo-draft0", "left");
  fs::create_directory(folder / "new.talmo-draft0"); // somebody's own
  for (const char* name : {"old", "new"}) {
    unit = FOPENC(state, path(name), FILE_REPLACE);
    FPUTTEXT(state, unit, "next");
    EXPECT_TRUE(FCLOSEC(state, unit));
    EXPECT_EQ(get(name), "next");
  }
  // old, new and the foreign folder; the draft that was left over is gone.
  EXPECT_EQ(count(), 3u);
}

TEST_F(Files, AddAWholeTextOrNothing) {
  put("log", "before\n");
  int unit = FOPENC(state, path("log"), FILE_APPEND);
  EXPECT_TRUE(FPUTWHOLE(state, unit, "added\n"));
  rlimit all;
  getrlimit(RLIMIT_FSIZE, &all);
  const rlimit full = {20000, all.rlim_max}; // as a disk that has room for a part
  // By default this signal ends the process when a write goes beyond the limit; ignored, the write
  // just fails.
  signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  // 19987 bytes would still fit behind the 13 that are there, so the unchanged log below shows
  // that no part stays.
  EXPECT_FALSE(FPUTWHOLE(state, unit, std::string(50000, 'x')));
  EXPECT_FALSE(FCLOSEC(state, unit));
  EXPECT_EQ(get("log"), "before\nadded\n");

  // Lines that come one by one arrive until there is no more room.
  put("lines", "before");
  unit = FOPENC(state, path("lines"), FILE_APPEND);
  // 38000 bytes in all, beyond the limit of 20000. The single answers are ignored, because FCLOSEC
  // must report the loss.
  for (int i = 0; i < 2000; ++i) (void)FPUTTEXT(state, unit, "a line like others\n");
  EXPECT_FALSE(FCLOSEC(state, unit));
  setrlimit(RLIMIT_FSIZE, &all);
  EXPECT_TRUE(get("lines").starts_with("beforea line"));
  EXPECT_TRUE(get("lines").ends_with("a line like others\n"));
}

TEST_F(Files, TellThatADiskIsFull) {
  // This device can be opened, but each write to it fails for lack of space.
  int unit = FOPENC(state, "/dev/full", FILE_REPLACE);
  ASSERT_GT(unit, 0);
  FPUTLINE(state, unit, "text");
  EXPECT_FALSE(FCLOSEC(state, unit));
}

TEST_F(Files, AreFoundAgainByTheirPathWhileTheyAreKept) {
  put("a", "");
  put("b", "");
  int a = FOPENC(state, path("a"), FILE_READ), b = FOPENC(state, path("b"), FILE_READ);
  ADDOPENFILE(state, a);
  ADDOPENFILE(state, b);
  EXPECT_EQ(FINDOPENFILE(state, (folder / "." / "a").string()), a);
  // Closes down to one file; the one added first stays.
  EXPECT_TRUE(CLOSEOPENFILES(state, 1));
  EXPECT_EQ(FINDOPENFILE(state, path("b")), 0);
  EXPECT_EQ(FINDOPENFILE(state, path("a")), a);
  EXPECT_TRUE(CLOSEOPENFILES(state, 0));
  EXPECT_EQ(FINDOPENFILE(state, path("a")), 0);
}

} // namespace
