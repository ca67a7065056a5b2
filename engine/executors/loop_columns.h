// Runs a sum, product, least or greatest value over a set for many members at a time: each instruction of the
// loop works on a column of values before the next one runs. That makes long loops in CALC sections about as
// fast as compiled code. The results are the same, to the last bit, as those of the machine's ordinary way.
#pragma once

#include <vector>

#include "engine/core/state.h"
#include "engine/executors/loops.h"
#include "platform/numerics/functions.h"

class LOOPCOLUMNS {
public:
  // Translates the loop whose SETUP stands at a position. Not every loop can be run in this way: see
  // usable().
  LOOPCOLUMNS(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code, int setup, int firstindex);

  bool usable() const { return usable_; }
  int position() const { return setup_; }
  int line() const { return line_; } // of the model, that the loop ends in

  // Runs the next members of the innermost loop, some thousands at the most, and takes their values into
  // `total`. False: the ordinary way must go on from here, because a value has an error or
  // nobody has given it yet.
  bool run(WORKSPACE& work, const ENGINESTATE& state, SETLOOPS& loops, double& total);

private:
  static constexpr int ROWS = 256, DEPTH = 12;
  struct STEP {
    enum { NUMBER, VARIABLE, INDEX, OWNELEMENT, ELEMENT, FUNCTION, CHOOSE, FILTER, REDUCE } kind;
    int opcode = 0;
    int place = 0; // of an index on the stack; of an attribute in its set; arguments of a function
    int set = 0;
    double number = 0;
    const NUMERICFUNCTION* function = nullptr;
  };
  void translate(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code);
  bool chunk(WORKSPACE& work, const ENGINESTATE& state, const SETLOOPS& loops, int count, double& total);
  void indexColumn(const SETLOOPS& loops, int indexplace, int count, double* x) const;
  bool elementColumn(WORKSPACE& work, const ENGINESTATE& state, const STEP& step, int indices, int count,
                     double* x) const;
  double* column(int i) { return columns_.data() + i * ROWS; }

  int setup_, first_;
  int line_ = 0;
  bool usable_ = false;
  std::vector<STEP> steps_;
  std::vector<double> columns_;
  int members_[ROWS]; // numbers of the members in the columns
};
