/*
 * Scans unsigned numbers out of text, counts and cuts UTF-8 by characters, packs an int into four
 * bytes and replaces special blanks. The number scanners share one convention: positions count
 * from 1, scanning starts at pos + 1, and pos stays put when the status is 1. TXT2NM chooses from
 * the syntax mode whether exponents count and leaves the rest to SCANREAL, which finds the
 * number's extent first and converts it afterwards.
 */
#include "engine/core/text_scanners.h"

#include <algorithm>
#include <charconv>

#include "engine/core/state.h"

namespace {

constexpr int MAXDIGITS = 128;

// The character at a position from 1; a blank outside the text.
struct SCANNEDTEXT {
  std::string_view text;
  int end;
  char at(int i) const { return i >= 1 && i <= end ? text[i - 1] : ' '; }
  bool exponentAt(int i) const {
    // An E needs a digit behind it or behind its sign: 2E+3 has an exponent, while in 2E+X the
    // number ends at 2.
    if (at(i) != 'E' && at(i) != 'e') return false;
    bool sign = at(i + 1) == '+' || at(i + 1) == '-';
    return isDigit(at(sign ? i + 2 : i + 1));
  }
};

} // namespace

std::size_t CHARACTERCOUNT(std::string_view text) {
  return std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; });
}

std::string_view FIRSTCHARACTERS(std::string_view text, std::size_t count) {
  if (count >= text.size()) return text;
  std::size_t end = 0;
  // Stops at the first lead byte past the count, so the continuation bytes of the last character
  // kept are not cut off.
  for (; end < text.size(); ++end)
    if ((text[end] & 0xC0) != 0x80 && count-- == 0) break;
  return text.substr(0, end);
}

int TXT2NM(const ENGINESTATE& state, std::string_view text, int& pos, int end, double& value) {
  const bool exponents = !state.reader.SYNTAXMODE || state.reader.ENDSROW;
  return SCANREAL(text, pos, end, exponents, ENGINEINF, value);
}

int SCANREAL(std::string_view source, int& pos, int end, bool exponents, double infinity, double& value) {
  value = 0;
  if (pos < 0) return 1;
  SCANNEDTEXT text{source, std::min(end, int(source.size()))};
  int i = pos + 1;
  while (i <= text.end && text.at(i) == ' ') ++i;

  int first = i, digits = 0;
  bool point = false;
  for (;; ++i) {
    char c = text.at(i);
    if (isDigit(c)) {
      if (++digits > MAXDIGITS) return 1;
    } else if (c == '.') {
      // A second point, or two in a row as in 1..5, rejects the number instead of ending it at 1.
      if (point || text.at(i + 1) == '.') return 1;
      point = true;
    } else {
      break;
    }
  }
  if (digits == 0) return 1;
  if (exponents && text.exponentAt(i)) {
    // Skips the E and either the sign or the first digit; exponentAt has made sure that a digit is
    // there.
    i += 2;
    while (isDigit(text.at(i))) ++i;
  }
  pos = i - 1;

  // The nearest double, where a sum of digits would round at each of them.
  const char* from = source.data() + first - 1;
  const char* to = source.data() + i - 1;
  auto result = std::from_chars(from, to, value);
  // from_chars reports overflow and underflow alike and leaves value unset, so the exponent's sign
  // decides: 1E-400 becomes 0 with status 0, 1E400 becomes infinity with status 2.
  bool huge = result.ec == std::errc::result_out_of_range;
  if (huge) {
    std::string_view exponent(from, to - from);
    std::size_t mark = exponent.find_first_of("eE");
    bool small = mark != exponent.npos && exponent[mark + 1] == '-';
    value = 0;
    if (small) return 0;
  }
  if (!huge && value <= infinity) return 0;
  value = infinity;
  return 2;
}

int TXT2INT(std::string_view source, int& pos, int end, int& value) {
  value = 0;
  if (pos < 0) return 1;
  SCANNEDTEXT text{source, std::min(end, int(source.size()))};
  int i = pos + 1;
  while (i <= text.end && text.at(i) == ' ') ++i;
  int first = i;
  for (; isDigit(text.at(i)); ++i) {
    int digit = text.at(i) - '0';
    // Tests before multiplying, so value cannot pass HUGECOUNT; the digit that would do so stays
    // unread.
    if ((HUGECOUNT - digit) / 10 < value) break;
    value = value * 10 + digit;
  }
  if (i == first) return 1;
  pos = i - 1;
  return 0;
}

std::string INTTOCHR4(int value) {
  unsigned bits = unsigned(value);
  std::string bytes(4, '\0');
  // Low byte first on any machine: 258 gives the bytes 2, 1, 0, 0.
  for (int i = 0; i < 4; ++i) bytes[i] = char(bits >> 8 * i);
  return bytes;
}

int CHR4TOINT(std::string_view bytes) {
  unsigned bits = 0;
  // Without the unsigned cast a byte of 128 or more could be sign-extended over the higher ones.
  // At least four bytes must be there.
  for (int i = 0; i < 4; ++i) bits |= unsigned(static_cast<unsigned char>(bytes[i])) << 8 * i;
  return int(bits);
}

bool MENDBLANKS(std::string& text) {
  constexpr std::pair<std::string_view, char> MARKS[] = {
      {"\xE2\x80\xA8", '\n'}, {"\xE2\x80\xA9", '\n'}, {"\xC2\xA0", ' '}};
  if (std::none_of(std::begin(MARKS), std::end(MARKS),
                   [&](const auto& mark) { return text.find(mark.first) != text.npos; }))
    return false;
  std::size_t size = 0;
  for (std::size_t place = 0; place < text.size(); ++size) {
    const auto mark = std::find_if(std::begin(MARKS), std::end(MARKS), [&](const auto& each) {
      return std::string_view(text).substr(place).starts_with(each.first);
    });
    const bool found = mark != std::end(MARKS);
    // Each replacement is shorter than its mark, so size never passes place and no unread byte is
    // overwritten.
    text[size] = found ? mark->second : text[place];
    place += found ? mark->first.size() : 1;
  }
  text.resize(size);
  return true;
}
