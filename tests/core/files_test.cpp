#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/files.h"
#include "engine/core/state.h"

namespace fs = std::filesystem;

namespace {

class Files : public testing::Test {
protected:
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
  std::size_t count() { return std::distance(fs::directory_iterator(folder), fs::directory_iterator()); }

  fs::path folder;
  ENGINESTATE state;
};

TEST_F(Files, ReadLinesOfAnyLengthAndEnd) {
  std::string huge(300000, 'x');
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
  EXPECT_FALSE(FCLOSEC(state, unit));

  unit = FOPENC(state, folder.string(), FILE_READ);
  EXPECT_FALSE(FGETSC(state, unit, line));
  EXPECT_FALSE(FEOFC(state, unit)) << "a folder has no end, it is an error";
  FCLOSEC(state, unit);
}

TEST_F(Files, ReplaceAFileOnlyWhenTheNewOneIsWhole) {
  put("old", "old text");
  chmod(path("old").c_str(), 0600);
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

TEST_F(Files, TellThatADiskIsFull) {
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
  CLOSEOPENFILES(state, 1);
  EXPECT_EQ(FINDOPENFILE(state, path("b")), 0);
  EXPECT_EQ(FINDOPENFILE(state, path("a")), a);
  INITOPENFILES(state);
  EXPECT_EQ(FINDOPENFILE(state, path("a")), 0);
}

} // namespace
