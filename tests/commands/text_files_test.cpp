// The command-line program reads text only: behind a zero byte it would lose the rest of a line.
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

namespace {

// Error output is joined to the normal output, so messages are found wherever they were written.
// pclose gives a wait status whose exit code stands in the higher byte, hence the division by 256.
std::string outputOf(const std::string& command) {
  std::FILE* program = popen((command + " 2>&1").c_str(), "r");
  std::string text;
  // An int, so that a byte of 255 isn't taken for the end.
  for (int c; (c = std::fgetc(program)) != EOF;) text += char(c);
  return text + "status " + std::to_string(pclose(program) / 256);
}

} // namespace

TEST(TextFiles, WithAZeroByteAreRefused) {
  const auto folder = std::filesystem::path(testing::TempDir()) / ("zero" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  // If the line were cut at the zero byte, its semicolon would go too and the comment would run on
  // through "X <= 60;". The model would then give 100 instead of 60 without a word.
  const std::string model = "MODEL:\nMAX = X; X <= 100;\n! from the mail of" + std::string(1, '\0') +
                            " Monday;\nX <= 60;\nEND\nGO\n";
  for (const char* name : {"a.tmt", "a.tms"}) std::ofstream(folder / name) << model;
  // Has no zero byte itself, but reads the file that does, so the refusal must also work for
  // @FILE.
  std::ofstream(folder / "b.tmt") << "MAX = X; DATA: L = @FILE( 'a.tmt'); ENDDATA X <= L;";

  const std::string program = TALMO, path = folder;
  const struct {
    std::string command, expected;
  } cases[] = {{program + ' ' + path + "/a.tmt", "no text file"},
               {program + ' ' + path + "/a.tms", "no text file"},
               {program + " < " + path + "/take", "Unable to open"},
               {program + ' ' + path + "/b.tmt", "Unable to open"}};
  std::ofstream(folder / "take") << "TAKE " << path << "/a.tmt\nGO\n";
  for (const auto& c : cases) {
    const std::string output = outputOf(c.command);
    EXPECT_NE(output.find(c.expected), output.npos) << c.command << '\n' << output;
    // A message isn't enough: no model may have been solved after it.
    EXPECT_EQ(output.find("optimal"), output.npos) << output;
  }
  std::filesystem::remove_all(folder);
}

// Other programs show a mark within a line as its end, and a blank that doesn't break as any other.
TEST(TextFiles, HaveTheLinesThatOneSees) {
  const auto folder = std::filesystem::path(testing::TempDir()) / ("lines" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  const std::string model = "MAX 20 CHAIRS\nST\nCHAIRS <= 100 ! the mill\u2028CHAIRS\u00a0<= 60\u2028END",
                    path = folder;
  std::ofstream(folder / "a.ptx") << model;
  std::ofstream(folder / "take") << "TAKE " << path << "/a.ptx\nGO\n";
  // The same file is opened once as an argument and once by TAKE from standard input.
  for (const std::string& command :
       {std::string(TALMO) + ' ' + path + "/a.ptx", std::string(TALMO) + " < " + path + "/take"}) {
    const std::string output = outputOf(command);
    EXPECT_NE(output.find(" 1200.000"), output.npos) << command << '\n' << output;
  }
  std::filesystem::remove_all(folder);
}
