// Reads instruction lists and finds out what each row is: linear, quadratic or nonlinear.
//
// Random parameters have no value yet. Each is read as some odd number of its own, so that no term cancels
// out, and what has no value with these numbers may have one for the outcomes.
#pragma once

#include "platform/numerics/rounded.h"
#include "platform/persa/model/squares.h"

#include <optional>

namespace persa {

// Builds a problem from lists, one row after the other.
class alignas(128) ROWREADER {
public:
  // `problem` has its columns already.
  ROWREADER(MODEL& model, PROBLEM problem);
  // For some of the rows of `whole`, on a thread of their own: they go there, from this row and this entry of
  // the matrix on, where there must be room. The user's function is not called, ERR_NOTNOW.
  ROWREADER(MODEL& model, ROWREADER& whole, int row, int entry);

  // Where the lists stand that are added next, and the numbers that they use.
  void readFrom(const int* words, const double* constants, int count) {
    code = words;
    number = constants;
    numbers = unsigned(count);
  }

  // Takes the memory for so many rows at once: `words` are those of all their lists.
  void expect(int rows, int64_t words);
  // Makes the rows and the entries of the matrix so many.
  void makeRoom(int rows, int entries);

  // Adds the list of `length` words from `begin` in the code as the objective or as the next row. ERR_LIST,
  // ERR_NOVALUE; ERR_NOTLINEAR when only linear rows are wanted.
  [[nodiscard]] int addObjective(int begin, int length, bool onlyLinear = false);
  [[nodiscard]] int addRow(char type, int begin, int length, bool onlyLinear = false);

  // Once all rows have been read in parts: what these have kept, in the order of the rows.
  void takeParts(std::vector<ROWREADER>& parts);

  // Gives out the whole problem.
  PROBLEM finish();

  PROBLEM problem;

private:
  // A value while a list is read: a constant, and the first of its entries in each of the four stores below.
  // A value's entries lie between those of the values under and above it, so adding two values moves nothing.
  // What cannot be computed has the constant NAN: an error, unless an SC_IF drops it.
  struct VALUE {
    ROUNDED constant;
    size_t terms, products, columns;
    int squares;
  };
  struct TERM {
    int column;
    double coefficient;
    bool operator==(const TERM&) const = default;
  };

  struct KEPTLIST {
    int row, begin, length;
  };

  ROWREADER(MODEL& model, int columns);
  [[nodiscard]] int read(int begin, int length, bool isObjective = false);
  [[nodiscard]] int takeTerms(const int* code, int length);
  void keepList(int row, int begin, int length);
  void keepOthers(int row, int begin, int length);
  [[nodiscard]] int callFunction(int opcode, int count);
  void multiply();
  bool isLinear(size_t value) const;
  bool isRepeated() const;
  void keepSquare();
  void multiplyOut();
  void addProducts();
  bool isConstant(size_t value) const;
  void push(double constant) {
    values.push_back({constant, terms.size(), products.size(), columns.size(), squares.count()});
  }
  void scale(size_t value, double factor, bool divide = false);
  void cutTo(const VALUE& value);
  void makeNonlinear(size_t count);
  void sortProducts();
  void mergeProducts();
  void tidy();
  void mergeTerms(size_t begin);
  void forgiveRandom();
  ROWKIND kind() const;
  void makeQuadraticsNonlinear();

  MODEL& model;
  const int* code = nullptr;
  const double* number = nullptr;
  unsigned numbers = 0, variables;
  bool wantsQuadratics, callsUser = false;
  int threads = 1;
  PROBLEM* whole = nullptr; // of a part
  int nextRow = 0, firstEntry = 0, nextEntry = 0;
  std::vector<std::pair<int, int>> nonlinear; // row, column
  std::vector<KEPTLIST> kept;
  int parameters = 0; // random ones

  // While a list is read:
  std::vector<VALUE> values;
  LARGELIST<TERM> terms;          // coefficient x column
  std::vector<QUADTERM> products; // value x first x second
  std::vector<int> columns;       // that enter in another way
  SQUARES squares;                // of linear values, in the objective: multiplied out at the end
  bool isObjective = false;
  std::vector<double> arguments;
  bool isRandom = false;
};

// A problem's columns alone, for a reader.
PROBLEM columnsOf(const PROBLEM& problem);
// Adds one more, and tells its place.
int addColumn(PROBLEM& columns, char type, double lower, double upper);

// The problem that lists stand for, the objective first. None where something has no value.
std::optional<PROBLEM> problemOf(MODEL& model, PROBLEM columns, const std::vector<char>& rowType,
                                 const LISTS& lists);

} // namespace persa
