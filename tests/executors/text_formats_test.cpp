/*
 * Checks which printf formats are let through for a number or a text, and how output formats,
 * negative zero and the word NONE are treated.
 */
#include "engine/executors/text_formats.h"

#include <gtest/gtest.h>

TEST(TextFormats, LetOneSafeConversionPass) {
  struct {
    const char* format;
    bool numeric;
    const char* fixed; // null: refused
  } cases[] = {{"%10.4F", true, "%10.4f"}, {"%-8S", false, "%-8s"}, {"%+.3E", true, "%+.3E"},
               {"%g", true, "%g"},         {"%s", true, nullptr},   {"%8.2f", false, nullptr},
               {"%100f", true, nullptr},   {"10f", true, nullptr},  {"%8.2fx", true, nullptr},
               {"%10.4", true, nullptr},   {"%n", true, nullptr},   {"%*f", true, nullptr},
               {"%5.2f%s", true, nullptr}};
  for (auto& c : cases) {
    std::string format = c.format;
    EXPECT_EQ(FIXCFORMAT(format, c.numeric), c.fixed != nullptr) << c.format;
    // A refused format must come back unchanged, while an accepted one may have its conversion
    // letter put in lower case, as %F becomes %f.
    EXPECT_EQ(format, c.fixed ? c.fixed : c.format);
  }
  EXPECT_EQ(OUTPUTFORMAT("  8.2f "), "%8.2f");
  // Negative zero loses its sign, which printf alone would print as "-0.0".
  EXPECT_EQ(SPRINTFDBL("%.1f", -0.0), "0.0");
  EXPECT_TRUE(ISNONE("None"));
  EXPECT_FALSE(ISNONE("NONE "));
}
