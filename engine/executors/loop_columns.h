// Runs a loop of the instruction code for many members at a time: each instruction works on a column of
// values before the next one runs. That makes long loops about as fast as compiled code. The results are the
// same, to the last bit, as those of the ordinary way, a member after the other. That way has to be there as
// well: not every loop can be run by columns, and where a member has an error, or needs what nobody knows
// yet, it goes on.
#pragma once

#include <array>
#include <vector>

#include "engine/core/state.h"
#include "engine/executors/loops.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/large_pages.h"

class LOOPCOLUMNS {
public:
  // What the loops are run for decides about the variables that stand in a row, not in a subscript or
  // condition.
  enum PURPOSE {
    VALUES,   // each must have a value
    UNKNOWNS, // they are told one by one, and what depends on one without a value has none either
    LISTS     // rows are written down, not computed
  };
  explicit LOOPCOLUMNS(PURPOSE purpose) : purpose_(purpose) {}

  static inline int LEASTMEMBERS = 4; // from which on columns pay; a test compares with the ordinary way

  // Gets ready for the innermost loop, which was just opened at this position. False: use the ordinary way.
  [[nodiscard]] bool begin(const ENGINESTATE& state, const VIEW<int>& code, int setup, const SETLOOPS& loops);
  // Runs the next members, some hundred at most. False: the ordinary way must go on with those that are left.
  [[nodiscard]] bool next(const ENGINESTATE& state, const VIEW<int>& code, SETLOOPS& loops);

  struct STEP {
    enum KIND {
      NUMBER,
      VARIABLE,
      INDEX,
      OWNELEMENT,
      ELEMENT,
      FUNCTION,
      IF,
      FILTER,
      PARENS,
      LOOP,
      TURN,
      GOTO
    };
    KIND kind;
    int opcode = 0;
    int place = 0; // of an index on the stack; of an attribute in its set; arguments of a function
    int set = 0;
    double number = 0;
    int plain = -1;         // place of an element's subscripts in the body, if all are indices
    int computed = 0;       // else columns that it takes
    int column = -1;        // where the variables are kept that it has found
    bool isRead = true;     // their values are wanted, too
    bool isSettled = false; // and no search may change them
    const NUMERICFUNCTION* function = nullptr;
  };
  // An assignment in the loop: elements, and the values that they get.
  struct ASSIGNMENT {
    int target, value;
    int set, place;
    bool own; // of the member that the loop is at
  };

  int line() const { return body_->line; } // of the model, that the loop ends in
  // Sets that every member needs.
  const std::vector<int>& sets() const { return body_->sets; }

  // What the last members have yielded:
  int count() const { return count_; } // those that the loop's condition has let pass
  bool isKnown() const { return known_[0] == KNOWN; }
  void addTo(double& total) const; // or whatever the loop does with its values
  const std::vector<ASSIGNMENT>& assignments() const { return body_->assignments; }
  const double* values(const ASSIGNMENT& assignment) const { return &columns_[assignment.value * ROWS]; }
  const int* variables(int column) const { return &variables_[column * ROWS]; }

  // In the order of the code: the variables of UNKNOWNS, and all that belongs in the rows of LISTS.
  const std::vector<STEP>& row() const { return body_->row; }
  double index(const STEP& step, const SETLOOPS& loops, int i) const {
    const int own = step.place - body_->first;
    return own < 0 ? loops.INDEXSTACK[step.place] : indices_[own * ROWS + i];
  }

private:
  static constexpr int ROWS = 256, DEPTH = 24;
  enum STATE : char { KNOWN, MIXED, UNKNOWN }; // have the variables of a column a value?

  struct BODY {
    int setup = 0, first = 0, dimension = 0;
    bool usable = false;
    int line = 0, elements = 0;
    int total = 0; // opcode that takes the values into the total, 0: there is none
    std::vector<STEP> steps, row;
    std::vector<ASSIGNMENT> assignments;
    std::vector<int> sets;
    std::vector<int> subscripts; // places of indices
  };
  class TRANSLATOR;

  [[nodiscard]] bool run(const ENGINESTATE& state, const VIEW<int>& code, SETLOOPS& loops);
  void takeMembers(SETLOOPS& loops);
  const int* subscript(const STEP& step, int k, const SETLOOPS& loops, const double* x, int* room) const;
  [[nodiscard]] bool findMembers(const ENGINESTATE& state, const STEP& step, const SETLOOPS& loops,
                                 const double* x, int* number);
  [[nodiscard]] bool findElements(const ENGINESTATE& state, const STEP& step, const SETLOOPS& loops,
                                  const double* x, int* variable);
  [[nodiscard]] bool read(const ENGINESTATE& state, const STEP& step, const int* variable, double* x,
                          STATE& known) const;
  [[nodiscard]] bool compute(const STEP& step, int first);
  void filter(const double* chosen);
  double* column(int i) { return &columns_[i * ROWS]; }

  const PURPOSE purpose_;
  std::array<int, 16> setups_ = {}; // positions of the last loops
  size_t oldest_ = 0;               // of them
  std::vector<BODY> bodies_;        // what they were translated to
  BODY* body_ = nullptr;
  int count_ = 0;
  int members_[ROWS]; // their numbers
  LARGELIST<double> columns_;
  LARGELIST<int> indices_, variables_, rooms_;
  STATE known_[DEPTH + 1] = {};
};
