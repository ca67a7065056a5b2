// Numbers read out of text.
#pragma once

#include <string>
#include <string_view>

struct ENGINESTATE;

inline bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
// The text without the blanks at its ends.
inline std::string_view trimmed(std::string_view text) {
  const std::size_t first = text.find_first_not_of(' ');
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

// The characters of a text in UTF-8, which may have several bytes each.
std::size_t CHARACTERCOUNT(std::string_view text);
std::string_view FIRSTCHARACTERS(std::string_view text, std::size_t count);

// An unsigned number behind position `pos` (the last character consumed), up to `end`. 0: read, pos moves to
// its last character; 1: none; 2 (TXT2NM only): beyond infinity, which is the value. Plain LP syntax has no
// exponents in front of a name: 2E3 is twice E3 there.
[[nodiscard]] int TXT2NM(const ENGINESTATE& state, std::string_view text, int& pos, int end, double& value);
[[nodiscard]] int SCANREAL(std::string_view text, int& pos, int end, bool exponents, double infinity,
                           double& value);
[[nodiscard]] int TXT2INT(std::string_view text, int& pos, int end, int& value);

// The number in a line marker of INPUTBUF.
std::string INTTOCHR4(int value);
int CHR4TOINT(std::string_view bytes);

// Letters and web pages have other marks between lines and other blanks, which look the same: they become
// line feeds and blanks. false: there are none. FGETSC has done it, too.
bool MENDBLANKS(std::string& text);
