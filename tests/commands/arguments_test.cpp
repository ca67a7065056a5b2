/*
 * Puts a line into the engine's input fields as if it had been typed, then takes a quoted heading
 * and the remaining names off it. Both calls work on the same state, the heading first, and the
 * second must give what the first left over.
 */
#include "engine/session/arguments.h"

#include <gtest/gtest.h>

#include "engine/core/name_tables.h"
#include "engine/core/state.h"
#include "engine/session/input.h"

namespace {

// Keeps the line twice, as typed and in capitals: the expected headings keep their case, while the
// names come out in capitals.
void type(ENGINESTATE& state, std::string line) {
  state.io.ORIGLINE = state.io.CMDLINE = line;
  UPCASELINE(state.io.CMDLINE);
  state.io.CMDLEN = int(line.size());
  state.io.CMDPOS = 1;
}

TEST(Arguments, HeadingAndNamePattern) {
  const struct {
    std::string line, heading, names;
  } cases[] = {
      {"SOLU", "", ""},
      {"SOLU x( a, b)  Y ! all", "", "X(A,B) Y "},
      {"SOLU 'My \"Costs\"' x", "My \"Costs\"", "X"},
      {"SOLU \"open", "", "\"OPEN"},
      {"SOLU '' x", "", "X"},
      {"SOLU 'Fees'f*", "Fees", "F*"},
  };
  for (const auto& c : cases) {
    ENGINESTATE state;
    type(state, c.line);
    EXPECT_EQ(GETCMDQUOTED(state), c.heading) << c.line;
    EXPECT_EQ(GETCMDREST(state), c.names) << c.line;
  }
}

} // namespace
