/*
 * Works out what kind of range two names span and derives its members by arithmetic, without
 * building a list. Both public functions first reduce the two texts to a RANGE of kind, first
 * place, count and step; memberOf then turns an index into a name. The kinds are tried in a fixed
 * order and the first fit wins. No state is kept between calls, so RANGESIZE and RANGEEXPAND agree
 * on the same pair.
 */
#include "engine/core/member_ranges.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "platform/numerics/formatted.h"

namespace {

constexpr std::string_view MONTHS[] = {"JAN", "FEB", "MAR", "APR", "MAY", "JUN",
                                       "JUL", "AUG", "SEP", "OCT", "NOV", "DEC"};
constexpr std::string_view DAYS[] = {"SUN", "MON", "TUE", "WED", "THU", "FRI", "SAT"};

template <size_t N>
int placeOf(std::string_view text, const std::string_view (&names)[N]) {
  for (size_t i = 0; i < N; ++i)
    if (names[i] == text) return int(i);
  return -1;
}

size_t prefixLength(std::string_view text) {
  size_t n = text.size();
  while (n > 0 && isDigit(text[n - 1])) --n;
  return n;
}

// The year behind a month name, -1 when the text is no month and year.
int yearOf(std::string_view text) {
  // Seven characters, a month in front and at most three before the trailing digits leave exactly
  // four digits, so atoi cannot overflow.
  if (text.size() != 7 || prefixLength(text) > 3 || placeOf(text.substr(0, 3), MONTHS) < 0) return -1;
  return std::atoi(std::string(text.substr(3)).c_str());
}

enum KIND { NONE, DAY, MONTH, LETTER, MONTHYEAR, NUMBERED, SAME };
struct RANGE {
  KIND kind = NONE;
  int64_t first = 0, count = 0; // place, month, letter or number of the first member
  int step = 1;
  std::string prefix;
  size_t digits = 1; // at least
};

std::string upper(std::string_view text) {
  std::string result(text);
  UPCASELINE(result);
  return result;
}

// Wraps past the end of the cycle: FRI..MON is (1 - 5 + 7) % 7 + 1 = 4 members, and equal ends
// give 1.
RANGE cyclic(KIND kind, int from, int to, int length) {
  return {kind, from, (to - from + length) % length + 1, 1, ""};
}

RANGE rangeOf(std::string_view firsttext, std::string_view lasttext) {
  std::string a = upper(firsttext), b = upper(lasttext);
  if (int from = placeOf(a, DAYS), to = placeOf(b, DAYS); from >= 0 && to >= 0)
    return cyclic(DAY, from, to, 7);
  if (int from = placeOf(a, MONTHS), to = placeOf(b, MONTHS); from >= 0 && to >= 0)
    return cyclic(MONTH, from, to, 12);
  if (a.size() == 1 && b.size() == 1 && a[0] >= 'A' && b[0] <= 'Z' && a[0] <= b[0])
    return {LETTER, a[0], b[0] - a[0] + 1, 1, ""};
  if (int from = yearOf(a), to = yearOf(b); from >= 0 && to >= 0) {
    int start = from * 12 + placeOf(a.substr(0, 3), MONTHS), end = to * 12 + placeOf(b.substr(0, 3), MONTHS);
    // A backward pair is not wrapped but falls through to the numbers, where the prefixes must
    // match: MAR2021..MAR2020 counts down as two names.
    if (end >= start) return {MONTHYEAR, start, end - start + 1, 1, ""};
  }
  size_t n = prefixLength(a);
  if (n < a.size() && prefixLength(b) < b.size()) {
    // Numbers beyond 18 digits name nobody's members.
    if (a.compare(0, n, b, 0, prefixLength(b)) != 0 || std::max(a.size(), b.size()) - n > 18) return {};
    int64_t from = std::atoll(a.c_str() + n), to = std::atoll(b.c_str() + n);
    // 007 is another name than 7. Behind letters zeros don't count.
    size_t digits = 1;
    // The longest end with a leading zero sets the width: 7..010 starts at 007.
    for (const std::string& end : {a, b})
      if (n == 0 && end[0] == '0') digits = std::max(digits, end.size());
    return {NUMBERED, from, std::abs(to - from) + 1, from <= to ? 1 : -1, a.substr(0, n), digits};
  }
  if (a == b && !a.empty()) return {SAME, 0, 1, 1, a};
  return {};
}

std::string memberOf(const RANGE& range, int64_t i) {
  // May run past the last day or month; the remainder below brings it back: FRI plus 3 is 8, and 8
  // % 7 is 1, MON.
  int64_t place = range.first + i * range.step;
  switch (range.kind) {
  case DAY: return std::string(DAYS[place % 7]);
  case MONTH: return std::string(MONTHS[place % 12]);
  case LETTER: return std::string(1, char(place));
  case MONTHYEAR: {
    return std::string(MONTHS[place % 12]) + FORMATTED("%04d", int(place / 12));
  }
  case NUMBERED: {
    const std::string number = std::to_string(place);
    return range.prefix + std::string(std::max(range.digits, number.size()) - number.size(), '0') + number;
  }
  default: return range.prefix;
  }
}

} // namespace

int64_t RANGESIZE(std::string_view first, std::string_view last) {
  RANGE range = rangeOf(first, last);
  return range.kind == NONE ? -1 : range.count;
}

int RANGEEXPAND(std::string_view first, std::string_view last,
                const std::function<int(std::string_view)>& take) {
  // Without a range the count is 0, so `take` is not called and the result is 0, as after a full
  // run. Only RANGESIZE tells the two apart.
  RANGE range = rangeOf(first, last);
  for (int64_t i = 0; i < range.count; ++i)
    if (int result = take(memberOf(range, i))) return result;
  return 0;
}
