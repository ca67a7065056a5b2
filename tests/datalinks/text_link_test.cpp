#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "tests/sets/model.h"

namespace {

// No entry may take the place of one that is missing; 57 shows the line where it is.
TEST(TextLinks, KeepEachValueInItsPlace) {
  const struct {
    const char *file, *statement, *values; // values: of X; null: refused
  } CASES[] = {
      {"a,1,5\nb,2,6\n", "S, X, Y", "1 2"},
      {"a,1,5\n,,\nb,2,6\n,,\n", "S, X, Y", "1 2"}, // empty rows
      {"a,1,5\nb,,6\nc,7,\n", "S, X, Y", nullptr},
      {"a,1,\nb,2,6\n", "S, X, Y", nullptr},
      {"a\t1\t\nb\t2\t6\n", "S, X, Y", nullptr},
      {"a,1,5\n,2,6\n", "S, X, Y", nullptr},
      {"a\t\t1\tb\t2", "S, X", "1 2"}, // lined up
      {"a 1, b 2,\n c 3", "S, X", "1 2 3"},
      {"1, 2,\n3", "X", "1 2 3"},
      {"1, , 3", "X", nullptr},
      {"1, 4\n2, 5\n,\n", "X, Y", "1 2"},
      {"1, 4\n,\n2, 5\n", "X, Y", nullptr},
      {"1 ! , ,\n2", "X", "1 2"},
      {"a 1\n5\nb 2\n6", "S, X, Y", "1 2"}, // each row in two lines
      {"1,5,6\n2,7\n3,8\n", "S, X, Y", nullptr},
      {"1,5\n2,7,6\n3,8,9\n4\n", "S, X, Y", nullptr},
      {"1,5,6\n2,7,8,9\n3,4\n", "S, X, Y", nullptr},
      {"1 2,5\n2 3,5\n", "S, X", nullptr}, // commas as decimal points
      {"1,5,6\n2,7\n", "S, X, Y", nullptr},
      {"K\u00F6ln,1\nBonn,2", "S, X", "1 2"},
      {"Bad Ems,1\nBonn,2", "S, X", nullptr},
      {"Bonn;1\nUlm;2", "S", nullptr}, // divided in another way
  };
  const std::string file =
      std::filesystem::temp_directory_path() / ("talmo_text_" + std::to_string(getpid()));
  for (const auto& [text, targets, values] : CASES) {
    std::ofstream(file) << text;
    Model m("SETS: S: X, Y; ENDSETS DATA: " + std::string(targets) + " = @TEXT( '" + file + "'); ENDDATA");
    EXPECT_EQ(m.message, values ? 0 : 57) << text;
    if (values && m.message == 0) {
      EXPECT_EQ(m.values("X"), values) << text;
    }
  }
  std::filesystem::remove(file);
}

} // namespace
