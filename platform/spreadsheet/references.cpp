/*
 * Reads cell addresses, lists the areas and names that a formula refers to, rewrites a formula for
 * another cell and finds the area behind the brackets of a table reference. The helpers that take
 * something cut what they read off the front of a string_view, so their calls must follow the
 * order of the text. One corner parser serves both whole addresses and the corners inside
 * formulas. Listing references needs a stack of open calls, while moving a formula only goes from
 * word to word and copies what it does not recognise. Rows and columns count from 1, which leaves
 * 0 to say that a corner has none.
 */
#include "platform/spreadsheet/references.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace {

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
char upper(char c) {
  return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}
bool isLetter(char c) {
  return upper(c) >= 'A' && upper(c) <= 'Z';
}
// Of names and addresses; all but ASCII are letters.
bool isWord(char c) {
  // strchr also finds the zero that ends its list, so a zero character has to be ruled out first.
  return isLetter(c) || isDigit(c) || (c & 0x80) || (c != 0 && std::strchr("_.$\\?", c));
}

// One corner of an area, a column or a row alone; the other one is 0.
[[nodiscard]] bool takeCorner(std::string_view& text, int& row, bool& fixedrow, int& column,
                              bool& fixedcolumn) {
  size_t i = 0;
  // Steps over a "$" if one is next; the increment sits in the condition, so i moves only when
  // there is one.
  auto dollar = [&] { return i < text.size() && text[i] == '$' && ++i > 0; };
  row = column = 0;
  bool dollars = dollar();
  const size_t letters = i;
  // Letters are digits of base 26 without a zero: "AB" gives 1 * 26 + 2 = 28. Stopping once the
  // limit is passed keeps a long word from overflowing the int, and the last check then rejects
  // it.
  for (; i < text.size() && isLetter(text[i]) && column <= LASTCOLUMN; ++i)
    column = column * 26 + upper(text[i]) - 'A' + 1;
  // A "$" before letters belongs to the column, and the row may have its own. Without letters the
  // first "$" is the row's, as in "$5".
  if (i > letters) {
    fixedcolumn = dollars;
    dollars = dollar();
  }
  for (; i < text.size() && isDigit(text[i]) && row <= LASTROW; ++i) row = row * 10 + text[i] - '0';
  fixedrow = dollars;
  text.remove_prefix(i);
  // The text has been shortened even when this is false. A "$" behind letters needs a row after
  // it, so "A$" fails while "$A" and "A" pass as columns.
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
  for (; i < text.size(); ++i) {
    // A quote ends the text unless another follows it; of such a pair the first is skipped and the
    // second kept, so "a""b" yields a"b.
    if (text[i] == quote && (i + 1 == text.size() || text[i + 1] != quote)) break;
    if (text[i] == quote) ++i;
    content += text[i];
  }
  // A text whose closing quote never comes reaches to the end, where i + 1 would be one too many.
  text.remove_prefix(std::min(i + 1, text.size()));
  return content;
}

} // namespace

AREA AREA::moved(int rows, int columns) const {
  AREA area = *this;
  auto move = [](int& place, bool fixed, int by, int last) {
    if (!fixed) place = std::clamp(place + by, 1, last);
  };
  // Whole rows and columns are known by their span alone. They must keep it: A:C moved 5 rows down
  // would otherwise begin at row 6.
  const bool wholerows = column == 1 && lastcolumn == LASTCOLUMN,
             wholecolumns = row == 1 && lastrow == LASTROW;
  // Both ends are clamped on their own, so an area pushed over the edge of the sheet shrinks there
  // instead of wrapping round as the corners in MOVEFORMULA do.
  move(area.row, fixedrow || wholecolumns, rows, LASTROW);
  move(area.lastrow, fixedlastrow || wholecolumns, rows, LASTROW);
  move(area.column, fixedcolumn || wholerows, columns, LASTCOLUMN);
  move(area.lastcolumn, fixedlastcolumn || wholerows, columns, LASTCOLUMN);
  return area;
}

void AREA::stretch(const AREA& model) {
  // The old last row is the lower bound, so the area grows but never shrinks: C1 with the model
  // A1:A10 becomes 1 + 10 - 1 = 10 rows long.
  lastrow = std::clamp(row + model.lastrow - model.row, lastrow, LASTROW);
  lastcolumn = std::clamp(column + model.lastcolumn - model.column, lastcolumn, LASTCOLUMN);
}

void PARSECELL(std::string_view text, int& row, int& column) {
  bool fixedrow, fixedcolumn;
  // What follows the corner is ignored, and a column alone, such as "AB", leaves row at 0 and
  // column at 28.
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
    // Without a colon only a full cell counts, so that "A" can still be a name and "5" a number.
    return area.row > 0 && area.column > 0;
  }
  if (text[0] != ':') return false;
  text.remove_prefix(1);
  if (!takeCorner(text, area.lastrow, area.fixedlastrow, area.lastcolumn, area.fixedlastcolumn) ||
      !text.empty() || (area.row == 0) != (area.lastrow == 0) || (area.column == 0) != (area.lastcolumn == 0))
    return false;
  // Both ends lack a row here, as checked above, so "A:C" becomes rows 1 to LASTROW.
  if (area.row == 0) area.row = 1, area.lastrow = LASTROW;
  if (area.column == 0) area.column = 1, area.lastcolumn = LASTCOLUMN;
  // Corners may come in any order. Each "$" goes along with its own place: "$C1:A3" becomes
  // columns 1 to 3 with the last one fixed.
  if (area.lastrow < area.row) std::swap(area.row, area.lastrow), std::swap(area.fixedrow, area.fixedlastrow);
  if (area.lastcolumn < area.column)
    std::swap(area.column, area.lastcolumn), std::swap(area.fixedcolumn, area.fixedlastcolumn);
  return true;
}

std::string COLUMNLETTERS(int column) {
  std::string letters;
  // Taking 1 off first makes up for the lack of a zero digit: 28 gives B from 27 % 26 and then A
  // from 27 / 26, while 26 gives Z alone. Column 0 gives an empty text.
  for (; column > 0; column = (column - 1) / 26)
    letters.insert(letters.begin(), char('A' + (column - 1) % 26));
  return letters;
}

bool TAKESHEET(std::string_view& address, std::string& sheet) {
  // Works on a copy, so both arguments are unchanged when there is no sheet and the caller can
  // read the same text as something else.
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

bool SAMELETTERS(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return upper(x) == upper(y); });
}

std::string CAPITALS(std::string_view text) {
  std::string capitals(text);
  std::ranges::transform(capitals, capitals.begin(), upper);
  return capitals;
}

namespace {

// What stands in brackets, with all brackets inside it. "'" makes an ordinary character of the next one.
std::string_view takeBrackets(std::string_view& text) {
  // The first character is read unchecked, so the text must not be empty; callers come here when
  // it starts with "[".
  size_t end = 0;
  int depth = 0;
  do {
    if (text[end] == '\'')
      ++end;
    else if (text[end] == '[')
      ++depth;
    else if (text[end] == ']')
      --depth;
    ++end;
  } while (depth > 0 && end < text.size());
  // An apostrophe at the very end moves the place beyond the text, and brackets left open run to
  // its end.
  end = std::min(end, text.size());
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(end);
  return taken;
}

std::string_view trimmed(std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  return text;
}

// Gathers what a formula reads.
class FORMULAREADER {
public:
  // The list belongs to the caller and must outlive the reader, which only appends to it; the
  // indices it keeps count from an empty list.
  FORMULAREADER(std::string_view formula, std::vector<FORMULAREFERENCE>& references)
      : text(formula), references(references) {}

  [[nodiscard]] bool read() {
    while (!text.empty())
      if (!readNext()) return false;
    return true;
  }

private:
  // A function around the current place, or a mere parenthesis.
  struct CALL {
    // Parentheses inherit this number and the argument, while other functions start at 0: what
    // they read is not stretched.
    int stretching = 0; // number of a SUMIF or AVERAGEIF
    int argument = 0;
    bool index = false; // INDEX, whose result may be a corner of an area
    // Becomes -2 once something else, or a second item, was read directly in the first argument,
    // so that a later area there can't pass for the whole of it.
    int array = -1;     // the reference that its first argument is; -1: something else
    int corner = -1;    // where an area begins that ends with this call's result
  };

  [[nodiscard]] bool readNext() {
    const char c = text[0];
    if (c == '"') return takeQuoted(text), true;
    if (c == '#') return skipError();
    if (c == '[') return skipWorkbook();
    if (c == '\'' || isWord(c)) return readWord();
    if (c == ':') return false; // an area up to the result of some function
    if (c == ')') return closeCall();
    // A comma inside the parenthesis counts only there, as its own entry is on top of the stack.
    if (c == '(') openCall({calls.back().stretching, calls.back().argument});
    if (c == ',') calls.back().argument++;
    text.remove_prefix(1);
    return true;
  }

  [[nodiscard]] bool skipError() {
    text.remove_prefix(1);
    while (!text.empty() && (isLetter(text[0]) || std::strchr("/!?0", text[0]))) text.remove_prefix(1);
    return true;
  }

  // [1]Sheet!A1
  [[nodiscard]] bool skipWorkbook() {
    const std::string_view number = takeBrackets(text);
    // Stays set until add has dealt with the address behind it, which then is left out of the
    // list.
    elsewhere = true;
    return number.size() > 2 && std::all_of(number.begin() + 1, number.end() - 1, isDigit);
  }

  void openCall(CALL call) {
    // The pending corner moves into the call, as arguments read meanwhile must not be mistaken for
    // the end of the area.
    call.corner = std::exchange(corner, -1);
    calls.push_back(call);
  }

  [[nodiscard]] bool closeCall() {
    const CALL call = calls.back();
    // The bottom entry stays even when a formula closes more than it opened, so calls.back()
    // always exists.
    if (calls.size() > 1) calls.pop_back();
    text.remove_prefix(1);
    // In A1:INDEX(B1:B9,3), A1 is reference 0 and B1:B9 is reference 1, so reference 0 gets upto
    // 1: the end may lie anywhere in B1:B9. Other functions give no such bound.
    if (call.corner >= 0) {
      if (!call.index || call.array < 0) return false;
      references[call.corner].upto = call.array;
    }
    if (!text.starts_with(':')) return true;
    text.remove_prefix(1);
    // The reverse case, INDEX(B1:B9,3):C9, where the area begins somewhere in the first argument
    // and the next address ends it.
    corner = call.index ? call.array : -1;
    return corner >= 0;
  }

  [[nodiscard]] bool readWord() {
    // The sheet is kept for the address that the next round reads, and add or beginArea clears it.
    if (TAKESHEET(text, sheet)) {
      elsewhere = elsewhere || sheet.find('[') != sheet.npos;
      return sheet.find(':') == sheet.npos; // not several sheets
    }
    if (text[0] == '\'') return false;
    std::string word(takeWord(text));
    if (text.starts_with('(')) {
      word = CAPITALS(word);
      // Their results are addresses that exist only once the formula is computed.
      if (word == "INDIRECT" || word == "OFFSET") return false;
      const bool stretches = word == "SUMIF" || word == "AVERAGEIF";
      // Each SUMIF or AVERAGEIF gets a new number, so its arguments can be matched even when
      // several stand in one formula.
      openCall({.stretching = stretches ? ++stretching : 0, .index = word == "INDEX"});
      text.remove_prefix(1);
      return true;
    }
    FORMULAREFERENCE reference = {sheet, {}, {}, {}, calls.back().stretching, calls.back().argument};
    if (text.starts_with('[')) reference.part = takeBrackets(text);
    if (text.starts_with(':')) {
      text.remove_prefix(1);
      std::string_view rest = text;
      const std::string_view end = takeWord(rest);
      // Only the colon has been removed from text, not the function's name, so the next round
      // reads the call in the usual way.
      if (rest.starts_with('(')) return beginArea(word, reference);
      if (rest.starts_with('!')) return false;
      text = rest;
      word.append(":").append(end);
    }
    return add(word, reference);
  }

  // An area up to the result of a function.
  [[nodiscard]] bool beginArea(const std::string& word, FORMULAREFERENCE& reference) {
    if (!PARSEAREA(word, reference.area) || elsewhere || corner >= 0) return false;
    references.push_back(reference);
    corner = int(references.size()) - 1;
    sheet.clear();
    return true;
  }

  [[nodiscard]] bool add(const std::string& word, FORMULAREFERENCE& reference) {
    // The order matters: "1:3" begins with a digit but is an area, and only what fails as an area
    // can be a constant or a name.
    const bool area = reference.part.empty() && PARSEAREA(word, reference.area);
    const bool constant = !area && (isDigit(word[0]) || word[0] == '.' || word == "TRUE" || word == "FALSE" ||
                                    SAMELETTERS(word.substr(0, 6), "_xlpm.")); // what LET and LAMBDA name
    if (!area && word.find(':') != word.npos) return false;
    if (!area) reference.name = word;
    // This address ends the area begun earlier. Its index is the size of the list, as it is
    // appended below; a constant or an address elsewhere would not be, and is refused.
    if (corner >= 0) {
      if (!area || elsewhere) return false;
      references[corner].upto = int(references.size());
      corner = -1;
    }
    CALL& call = calls.back();
    if (call.argument == 0) call.array = call.array == -1 && area && !elsewhere ? int(references.size()) : -2;
    if (!constant && !elsewhere) references.push_back(reference);
    // Sheet and workbook hold for one address only; in Sheet2!A1+B1 the second one is on the
    // formula's own sheet.
    sheet.clear();
    elsewhere = false;
    return true;
  }

  std::string_view text;
  std::vector<FORMULAREFERENCE>& references;
  std::string sheet;      // named before the current place
  bool elsewhere = false; // in another workbook
  std::vector<CALL> calls = {CALL()};
  int stretching = 0;
  int corner = -1; // where an area begins whose end comes next
};

} // namespace

bool FORMULAREFERENCES(std::string_view formula, std::vector<FORMULAREFERENCE>& references) {
  references.clear();
  // After false the list may hold what was read up to that place and is not complete.
  return FORMULAREADER(formula, references).read();
}

namespace {

// A cell in a formula, or a column or row alone, which is half of an area.
struct CORNER {
  int row = 0, column = 0;
  bool fixedrow = false, fixedcolumn = false;

  [[nodiscard]] bool parse(std::string_view text) {
    return takeCorner(text, row, fixedrow, column, fixedcolumn) && text.empty();
  }
  bool isCell() const { return row > 0 && column > 0; }

  // Relative places go along, and from one edge of the sheet to the other.
  std::string moved(int rows, int columns) const {
    // The remainder of a negative number is negative, hence the added last: row 1 moved by -1
    // gives (0 - 1 + 1048576) % 1048576 + 1 = 1048576.
    auto move = [](int place, int by, int last) { return (place - 1 + by % last + last) % last + 1; };
    std::string text;
    if (column > 0)
      text += fixedcolumn ? "$" + COLUMNLETTERS(column) : COLUMNLETTERS(move(column, columns, LASTCOLUMN));
    if (row > 0) text += fixedrow ? "$" + std::to_string(row) : std::to_string(move(row, rows, LASTROW));
    return text;
  }
};

} // namespace

bool MOVEFORMULA(std::string_view formula, int rows, int columns, std::string& moved) {
  moved.clear();
  while (!formula.empty()) {
    const std::string_view before = formula;
    CORNER first, last;
    std::string text; // in place of what was taken
    // The content returned is dropped, because the text is copied from before with its quotes
    // still doubled.
    if (formula[0] == '"' || formula[0] == '\'') {
      takeQuoted(formula);
    } else if (formula[0] == '[') {
      takeBrackets(formula);
    } else if (!isWord(formula[0])) {
      formula.remove_prefix(1);
    } else {
      const bool corner = first.parse(takeWord(formula));
      std::string_view rest = formula.substr(formula.starts_with(':'));
      const std::string_view end = rest.size() < formula.size() ? takeWord(rest) : "";
      // An unquoted span of sheets, such as Jan:Mar!A1. This does not depend on the distance, so a
      // call with 0 and 0 can test a formula.
      if (!end.empty() && rest.starts_with('!')) return false;
      // LOG10( and a sheet called AB1! look like cells but are names.
      const bool named = !formula.empty() && std::strchr("(![", formula[0]);
      // Only the first cell is taken; the colon and the other corner of A1:B2 follow in later
      // rounds.
      if (corner && first.isCell() && !named) {
        text = first.moved(rows, columns);
      } else if (corner && last.parse(end) && !last.isCell() && (first.row > 0) == (last.row > 0)) {
        // Both halves are needed at once, as "5" alone is a number and "A" alone a name.
        text = first.moved(rows, columns) + ":" + last.moved(rows, columns);
        formula = rest;
      }
    }
    moved += text.empty() ? std::string(before.substr(0, before.size() - formula.size())) : text;
  }
  return true;
}

bool TABLEAREA::find(std::string_view part, int row, AREA& found) const {
  found = area;
  const int first = area.row + headings, last = area.lastrow - totals;
  found.row = first, found.lastrow = last;
  if (part.empty()) return true;

  std::string_view inside = trimmed(part.substr(1, part.size() - 2));
  bool rows = false;
  int firstcolumn = 0, lastcolumn = 0;
  auto takeRows = [&](int from, int to) {
    // The first item replaces the default of the data rows, and further ones widen it:
    // [#Headers],[#Data] in a table on rows 1 to 10 without totals gives 1 to 10.
    found.row = rows ? std::min(found.row, from) : from;
    found.lastrow = rows ? std::max(found.lastrow, to) : to;
    rows = true;
    return true;
  };
  auto takeItem = [&](std::string_view item) {
    if (SAMELETTERS(item, "#All")) return takeRows(area.row, area.lastrow);
    if (SAMELETTERS(item, "#Data")) return takeRows(first, last);
    if (SAMELETTERS(item, "#Headers")) return takeRows(area.row, first - 1);
    if (SAMELETTERS(item, "#Totals")) return takeRows(last + 1, area.lastrow);
    if (SAMELETTERS(item, "#This Row")) return row > 0 && takeRows(row, row);
    std::string name;
    // An apostrophe is dropped and the next character kept as it is, so Price'[net'] finds the
    // column Price[net].
    for (size_t i = 0; i < item.size(); ++i)
      if (item[i] != '\'' || ++i < item.size()) name += item[i];
    auto column = std::find_if(columns.begin(), columns.end(),
                               [&](const std::string& other) { return SAMELETTERS(other, name); });
    if (column == columns.end()) return false;
    lastcolumn = area.column + int(column - columns.begin());
    if (firstcolumn == 0) firstcolumn = lastcolumn;
    return true;
  };
  // "[@Price]" first chooses the row and then goes on with "Price"; "[@]" alone leaves all
  // columns.
  if (inside.starts_with('@')) { // short for [#This Row]
    if (!takeItem("#This Row")) return false;
    inside = trimmed(inside.substr(1));
  }
  if (!inside.starts_with('[')) {
    if (!inside.empty() && !takeItem(inside)) return false;
  } else {
    while (!inside.empty()) {
      if (inside[0] != '[') {
        inside.remove_prefix(1); // "," or ":" or a blank
        continue;
      }
      const std::string_view item = takeBrackets(inside);
      if (!takeItem(item.substr(1, item.size() - 2))) return false;
    }
  }
  // Only the first and the last column named count, in either order; with none named the table's
  // full width stays.
  if (firstcolumn > 0) {
    found.column = std::min(firstcolumn, lastcolumn);
    found.lastcolumn = std::max(firstcolumn, lastcolumn);
  }
  return true;
}
