/*
 * Checks how a range such as MON..FRI is sized and expanded into members, and how any text is made
 * into a name, both with tables of inputs and results.
 */
#include <gtest/gtest.h>

#include <string>

#include "engine/core/member_ranges.h"
#include "engine/core/name_checks.h"

namespace {

TEST(MemberRanges, ExpandDaysMonthsLettersAndNumbers) {
  struct {
    // Days and months wrap around and ignore case: fri..Mon is FRI SAT SUN MON. Numbers behind a
    // prefix lose their zeros, X01 giving X1, while plain numbers keep their width, also
    // downwards: 11 10 09. A null members means that the two ends form no range.
    const char *first, *last, *members;
  } cases[] = {{"MON", "FRI", "MON TUE WED THU FRI"},
               {"fri", "Mon", "FRI SAT SUN MON"},
               {"DEC", "JAN", "DEC JAN"},
               {"A", "D", "A B C D"},
               {"NOV2020", "FEB2021", "NOV2020 DEC2020 JAN2021 FEB2021"},
               {"JAN2021", "JAN2020", "JAN2021 JAN2020"},
               {"X01", "X03", "X1 X2 X3"},
               {"P_8", "P_11", "P_8 P_9 P_10 P_11"},
               {"007", "010", "007 008 009 010"},
               {"0", "3", "0 1 2 3"},
               {"11", "09", "11 10 09"},
               {"1", "5", "1 2 3 4 5"},
               {"DRUM", "DRUM", "DRUM"},
               {"Z", "A", nullptr},
               {"A1", "B2", nullptr},
               {"X", "Y1", nullptr},
               {"MON", "JAN", nullptr},
               {"1", "99999999999999999999", nullptr}};
  for (auto& c : cases) {
    int64_t size = RANGESIZE(c.first, c.last);
    if (!c.members) {
      EXPECT_EQ(size, -1) << c.first << ".." << c.last;
      continue;
    }
    std::string text;
    int64_t count = 0;
    const auto take = [&](std::string_view member) {
      text += (count++ ? " " : "") + std::string(member);
      return 0;
    };
    EXPECT_EQ(RANGEEXPAND(c.first, c.last, take), 0);
    EXPECT_EQ(text, c.members);
    // The size is told without expanding, so it has to agree with the number of members that
    // take() received.
    EXPECT_EQ(size, count);
  }
}

TEST(NameChecks, MakeAValidNameOfAnyText) {
  struct {
    std::string text;
    bool leaddigit;
    std::string name;
    // True only if nothing but leading blanks had to change. Each foreign character becomes one
    // underscore, however many bytes it has. The underscore before a digit counts towards the 64
    // characters: 1 and 63 X become _1 and 62 X.
    bool valid;
  } cases[] = {{"  ABC", true, "ABC", true},
               {"  abc", true, "ABC", false},
               {"3D", true, "_3D", false},
               {"3D", false, "3D", true},
               {"A-B C", true, "A_B_C", false},
               {"Stra\u00DFe 5\u20AC", true, "STRA_E_5_", false},
               {"1" + std::string(63, 'X'), true, "_1" + std::string(62, 'X'), false},
               {std::string(70, 'X'), true, std::string(64, 'X'), false},
               {"  ", true, "  ", true}};
  for (auto& c : cases) {
    // A copy, since the name is made in place and the message needs the original.
    std::string text = c.text;
    EXPECT_EQ(NORMALIZENAME(text, c.leaddigit), c.valid) << c.text;
    EXPECT_EQ(text, c.name);
  }
}

} // namespace
