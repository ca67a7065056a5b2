// Reading and writing whole text files, and the numbers in them. The locale plays no part.
#pragma once

#include "platform/persa/model/model.h"
#include "platform/replaced_file.h"

#include <cstdio>
#include <optional>
#include <string_view>

namespace persa {

// ERR_NOFILE, ERR_OPEN; 0 and the text when it worked.
[[nodiscard]] int readFile(const char* name, std::string& text);

// Writes beside the old file and puts the new one in its place when it is whole. ERR_WRITE.
int writeFile(const char* name, const std::string& text);

// The same for a text that comes in pieces.
class FILEWRITER {
public:
  explicit FILEWRITER(const char* name);
  ~FILEWRITER(); // what was not finished is gone
  FILEWRITER(const FILEWRITER&) = delete;
  void pass(); // to be called often: what is long already goes into the file, and `text` is empty again
  [[nodiscard]] int finish();
  // Files that belong together: none is replaced unless all are whole.
  static int finish(std::initializer_list<FILEWRITER*> files);

  std::string text;

private:
  [[nodiscard]] bool arrive(); // in the draft

  REPLACEDFILE place;
  std::FILE* file = nullptr;
  bool whole = false;
};

// The shortest digits that read back as the same number.
void appendNumber(std::string& text, double value);
std::string numberText(double value);

// The number that the whole word is, infinity in its usual spellings included.
std::optional<double> readNumber(std::string_view word);

// The words of a line between blanks.
void splitWords(std::string_view line, std::vector<std::string_view>& words);

// Whether none of them is longer than names may be.
bool haveNamesRoom(const std::vector<std::string_view>& words);

// Goes through a text line by line.
class LINES {
public:
  explicit LINES(std::string_view text) : rest(text) {}
  bool next();
  std::string_view line; // the current one, without its end
  int number = 0;        // from 1

private:
  std::string_view rest;
};

// Thrown by readers: the file is not valid here.
struct BADLINE {
  int number;
  std::string_view line;
};

// Runs a reader; where a line is not valid it is kept for QSgetFileError. ERR_FILE.
template <class READ>
[[nodiscard]] int keepingBadLine(MODEL& model, READ read) {
  try {
    read();
    return 0;
  } catch (const BADLINE& bad) {
    model.fileErrorLine = bad.number;
    model.fileErrorText = bad.line.substr(0, MAXNAME);
    return ERR_FILE;
  }
}

// Runs a reader and puts its problem into the model. An error's line is kept for QSgetFileError.
[[nodiscard]] int readModel(int handle, const char* file,
                            PROBLEM (*reader)(MODEL& model, std::string_view text));

// Finds names by their text; the list that they stand in is its owner's.
class NAMEINDEX {
public:
  int find(std::string_view name, const std::vector<std::string>& names) const; // -1: none
  // Takes in the last name, or the one at a place; false: there is one like it.
  bool add(const std::vector<std::string>& names) { return add(names, names.size() - 1); }
  bool add(const std::vector<std::string>& names, size_t place);

private:
  struct SLOT {
    unsigned hash;
    int place; // in the list, from 1; 0: an empty slot
  };
  size_t slotOf(std::string_view name, unsigned hash, const std::vector<std::string>& names) const;
  LARGELIST<SLOT> slots; // a power of 2 of them, at most half of them full
  size_t full = 0;
};

// A problem in the making whose rows and columns are known by name, without instruction lists.
class TABLEBUILDER {
public:
  int addRow(std::string name, char type); // "": gets one in the end; -1: there is one of that name
  int addColumn(std::string name, bool isInteger);
  int findRow(std::string_view name) const; // -1: none; the objective is row OBJECTIVE
  int findColumn(std::string_view name) const;
  void addEntry(int row, int column, double value);

  // A row between two numbers takes a second row with the same coefficients. The row keeps its type
  // unless it is an equality. Between equal numbers it becomes one.
  void makeRange(int row, double low, double high);

  // Members of the set that was opened last; their weights give the order.
  void openSet(char kind);
  void addMember(int column, double weight);

  // Sorts the entries, writes the instruction lists and gives out the problem.
  PROBLEM finish();

  static constexpr int OBJECTIVE = -2;
  PROBLEM problem;

private:
  struct ENTRY {
    int row, column;
    double value;
  };
  void nameRows();
  void orderSets();
  MATRIX takeEntries();

  NAMEINDEX rowIndex, columnIndex;
  LARGELIST<ENTRY> entries;
  std::vector<std::pair<int, int>> twins; // a row, and the one that gets the same coefficients
  std::vector<double> weights;            // of the sets' members
};

// MPS files, also as a part of others. Writing answers ERR_FORMAT for what they can't hold.
PROBLEM readMps(std::string_view text);
[[nodiscard]] int writeMps(const PROBLEM& problem, FILEWRITER& file, bool isFixed);
// The names that columns, rows and objective get there.
NAMES mpsNames(const PROBLEM& problem, bool isFixed);

// An MPI file that has random parameters, as the core of a stochastic model.
int readMpiCore(int handle, const char* file);
void writeMpi(const MODEL& model, FILEWRITER& file);

// Writes the instruction lists of a problem's quadratic rows; the others need none.
void writeLists(PROBLEM& problem);

} // namespace persa
