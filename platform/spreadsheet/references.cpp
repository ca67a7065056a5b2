#include "platform/spreadsheet/references.h"

#include <algorithm>
#include <cstring>

namespace {

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
char upper(char c) {
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}
bool isLetter(char c) {
  return upper(c) >= 'A' && upper(c) <= 'Z';
}
// Of names and addresses; all but ASCII are letters.
bool isWord(char c) {
  return isLetter(c) || isDigit(c) || (c & 0x80) || (c != 0 && std::strchr("_.$\\?", c));
}

// One corner of an area, a column or a row alone; the other one is 0.
bool takeCorner(std::string_view& text, int& row, bool& fixedrow, int& column, bool& fixedcolumn) {
  size_t i = 0;
  auto dollar = [&] { return i < text.size() && text[i] == '$' && ++i > 0; };
  row = column = 0;
  bool dollars = dollar();
  const size_t letters = i;
  for (; i < text.size() && isLetter(text[i]) && column <= LASTCOLUMN; i++)
    column = column * 26 + upper(text[i]) - 'A' + 1;
  if (i > letters) {
    fixedcolumn = dollars;
    dollars = dollar();
  }
  for (; i < text.size() && isDigit(text[i]) && row <= LASTROW; i++) row = row * 10 + text[i] - '0';
  fixedrow = dollars;
  text.remove_prefix(i);
  return row <= LASTROW && column <= LASTCOLUMN && row + column > 0 && (row > 0 || !dollars || i == letters);
}

std::string_view takeWord(std::string_view& text) {
  const size_t length = std::find_if_not(text.begin(), text.end(), isWord) - text.begin();
  std::string_view word = text.substr(0, length);
  text.remove_prefix(length);
  return word;
}

// A text in quotes, where two of them stand for one.
std::string takeQuoted(std::string_view& text) {
  const char quote = text[0];
  std::string content;
  size_t i = 1;
  for (; i < text.size(); i++) {
    if (text[i] == quote && (i + 1 == text.size() || text[i + 1] != quote)) break;
    if (text[i] == quote) i++;
    content += text[i];
  }
  text.remove_prefix(std::min(i + 1, text.size()));
  return content;
}

} // namespace

AREA AREA::moved(int rows, int columns) const {
  AREA area = *this;
  auto move = [](int& place, bool fixed, int by, int last) {
    if (!fixed) place = std::clamp(place + by, 1, last);
  };
  const bool wholerows = column == 1 && lastcolumn == LASTCOLUMN,
             wholecolumns = row == 1 && lastrow == LASTROW;
  move(area.row, fixedrow || wholecolumns, rows, LASTROW);
  move(area.lastrow, fixedlastrow || wholecolumns, rows, LASTROW);
  move(area.column, fixedcolumn || wholerows, columns, LASTCOLUMN);
  move(area.lastcolumn, fixedlastcolumn || wholerows, columns, LASTCOLUMN);
  return area;
}

void AREA::stretch(const AREA& model) {
  lastrow = std::clamp(row + model.lastrow - model.row, lastrow, LASTROW);
  lastcolumn = std::clamp(column + model.lastcolumn - model.column, lastcolumn, LASTCOLUMN);
}

void PARSECELL(std::string_view text, int& row, int& column) {
  bool fixedrow, fixedcolumn;
  if (!takeCorner(text, row, fixedrow, column, fixedcolumn)) row = column = 0;
}

bool PARSEAREA(std::string_view text, AREA& area) {
  area = {};
  if (!takeCorner(text, area.row, area.fixedrow, area.column, area.fixedcolumn)) return false;
  if (text.empty()) {
    area.lastrow = area.row;
    area.lastcolumn = area.column;
    area.fixedlastrow = area.fixedrow;
    area.fixedlastcolumn = area.fixedcolumn;
    return area.row > 0 && area.column > 0;
  }
  if (text[0] != ':') return false;
  text.remove_prefix(1);
  if (!takeCorner(text, area.lastrow, area.fixedlastrow, area.lastcolumn, area.fixedlastcolumn) ||
      !text.empty() || (area.row == 0) != (area.lastrow == 0) || (area.column == 0) != (area.lastcolumn == 0))
    return false;
  if (area.row == 0) area.row = 1, area.lastrow = LASTROW;
  if (area.column == 0) area.column = 1, area.lastcolumn = LASTCOLUMN;
  if (area.lastrow < area.row) std::swap(area.row, area.lastrow), std::swap(area.fixedrow, area.fixedlastrow);
  if (area.lastcolumn < area.column)
    std::swap(area.column, area.lastcolumn), std::swap(area.fixedcolumn, area.fixedlastcolumn);
  return true;
}

std::string COLUMNLETTERS(int column) {
  std::string letters;
  for (; column > 0; column = (column - 1) / 26)
    letters.insert(letters.begin(), static_cast<char>('A' + (column - 1) % 26));
  return letters;
}

bool TAKESHEET(std::string_view& address, std::string& sheet) {
  std::string_view text = address;
  std::string name = text.starts_with('\'') ? takeQuoted(text) : std::string(takeWord(text));
  if (name.empty() || !text.starts_with('!')) return false;
  sheet = std::move(name);
  address = text.substr(1);
  return true;
}

std::string QUOTEDSHEET(std::string_view sheet) {
  std::string text = "'";
  for (char c : sheet) text += c == '\'' ? "''" : std::string(1, c);
  return text + "'";
}

bool FORMULAREFERENCES(std::string_view text, std::vector<FORMULAREFERENCE>& references) {
  references.clear();
  std::string sheet;
  bool elsewhere = false; // in another workbook
  struct CALL {
    int stretching, argument;
  };
  std::vector<CALL> calls = {{0, 0}}; // around the current place
  int stretching = 0;
  while (!text.empty()) {
    if (text[0] == '"') {
      takeQuoted(text);
    } else if (text[0] == '#') { // an error value
      text.remove_prefix(1);
      while (!text.empty() && (isLetter(text[0]) || std::strchr("/!?0", text[0]))) text.remove_prefix(1);
    } else if (text[0] == '[') { // [1]Sheet!A1 or a column of a table
      const size_t end = text.find(']');
      if (end == text.npos || !std::all_of(text.begin() + 1, text.begin() + end, isDigit)) return false;
      text.remove_prefix(end + 1);
      elsewhere = true;
    } else if (text[0] == '\'' || isWord(text[0])) {
      if (TAKESHEET(text, sheet)) {
        elsewhere = elsewhere || sheet.find('[') != sheet.npos;
        if (sheet.find(':') != sheet.npos) return false; // several sheets
        continue;
      }
      if (text[0] == '\'') return false;
      std::string word(takeWord(text));
      if (text.starts_with('(')) {
        for (char& c : word) c = upper(c);
        if (word == "INDIRECT" || word == "OFFSET") return false;
        calls.push_back({word == "SUMIF" || word == "AVERAGEIF" ? ++stretching : 0, 0});
        text.remove_prefix(1);
        continue;
      }
      if (text.starts_with('[')) return false;
      if (text.starts_with(':')) {
        text.remove_prefix(1);
        word += ':';
        word += takeWord(text);
        if (text.starts_with('!') || text.starts_with('(')) return false;
      }
      FORMULAREFERENCE reference = {sheet, {}, {}, calls.back().stretching, calls.back().argument};
      const bool area = PARSEAREA(word, reference.area);
      const bool constant =
          !area && (isDigit(word[0]) || word[0] == '.' || word == "TRUE" || word == "FALSE");
      if (!area && word.find(':') != word.npos) return false;
      if (!area) reference.name = word;
      if (!constant && !elsewhere) references.push_back(reference);
      sheet.clear();
      elsewhere = false;
    } else if (text[0] == ':') {
      return false; // an area up to the result of a function
    } else {
      if (text[0] == '(') calls.push_back(calls.back());
      if (text[0] == ')' && calls.size() > 1) calls.pop_back();
      if (text[0] == ',') calls.back().argument++;
      text.remove_prefix(1);
    }
  }
  return true;
}
