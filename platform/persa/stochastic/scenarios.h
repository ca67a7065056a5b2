// From a stochastic model to its scenarios and its deterministic equivalent.
#pragma once

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/row_reader.h"

#include <utility>

namespace persa {

// Finds the stages of columns and rows that were given none (-1). ERR_STAGEEMPTY when a stage between the
// first and the last has no column.
[[nodiscard]] int findStages(MODEL& model);

// Makes the scenario tree from tables, distributions and sample sizes. ERR_FEWSAMPLES; ERR_NOSAMPLING when it
// holds every outcome; ERR_VALUE when a parameter has no distribution; ERR_NOTNOW before the stages are
// known.
[[nodiscard]] int growTree(MODEL& model);
// The same where there is none yet; 0 also when nothing was sampled.
[[nodiscard]] int needTree(MODEL& model);

// The number below which a parameter lies with a probability between 0 and 1; not-a-number where the
// distribution's arguments are out of range.
double quantile(const DISTRIBUTED& one, double probability);

// Whether samples can have these correlations: of parameters of one stage, each with an outcome of its own,
// and none contradicts the others.
bool canCorrelate(const STOCHASTIC& data, int kind, const std::vector<CORRELATION>& correlations);

// Ends work that would take more memory than the machine has.
void expectMemory(double bytes);

// Whether a list has random parameters.
bool isRandom(const LISTS& lists, int list);

// The instruction lists of a stochastic model, to be written anew with outcomes in place of its random
// parameters.
class OUTCOMEWRITER {
public:
  explicit OUTCOMEWRITER(const MODEL& model);

  // The numbers that written lists use, among them the outcomes, one a parameter. Whoever has a list written
  // and read sets them first.
  double* numbers() { return lists.number.data(); }
  int count() const { return int(lists.number.size()); }
  double* outcomes() { return numbers() + firstOutcome; }
  int spare(int which, double value) { // the place of a number of the caller's own
    lists.number[count() - SPARES + which] = value;
    return count() - SPARES + which;
  }

  int length(int list) const { return lists.length[list]; }
  // Appends a list to code, with column columnFor( j) for column j. A part of a longer list has no marks, by
  // which the list would keep the parentheses of its text and get no others.
  template <class COLUMN>
  void append(int list, std::vector<int>& code, COLUMN columnFor, bool isPart = false) const {
    const int* word = lists.code.data() + lists.begin[list];
    for (const int* end = word + lists.length[list]; word < end; ++word) {
      const int opcode = *word;
      if (isPart && opcode == SC_MARK) {
        ++word;
        continue;
      }
      code.push_back(opcode == SC_PUSHRNDV ? int(SC_PUSHNUM) : opcode);
      if (!HASOPERAND(opcode)) continue;
      ++word;
      code.push_back(opcode == SC_PUSHVAR    ? columnFor(*word)
                     : opcode == SC_PUSHRNDV ? firstOutcome + *word
                                             : *word);
    }
  }

private:
  static constexpr int SPARES = 2;
  LISTS lists;
  int firstOutcome;
};

// How the equivalent says that rows need not hold in every scenario: by helpers, binary columns behind all
// others. The first ones say that a set fails: one for each set and scenario, set by set.
struct CHANCEROWS {
  // A row in a scenario, with a multiple of a helper and a constant added.
  struct COPY {
    int row, scenario;
    char type;
    int helper = -1;
    double coefficient = 0, constant = 0;
  };
  struct SUM { // of helpers
    char type;
    double constant;
    std::vector<std::pair<int, double>> terms;
  };
  std::vector<COPY> copies; // of the rows of sets, scenario by scenario
  std::vector<COPY> others; // rows that come besides
  std::vector<SUM> sums;    // rows over helpers alone
  SUM objective{'N', 0, {}};
  int helpers = 0;
  double largest = 1;     // coefficient of a helper
  bool isGuessed = false; // some coefficient may be too small: nothing tells how far its row can go
};
[[nodiscard]] int makeChanceRows(MODEL& model, OUTCOMEWRITER& writer, CHANCEROWS& chance);

// The problem of one scenario, or of any other outcomes: columns and rows are the model's, without names. Or
// the objective alone. ERR_NOVALUE, with the row in model.result.
[[nodiscard]] int readScenario(MODEL& model, OUTCOMEWRITER& writer, PROBLEM& problem, bool withRows = true);

// Makes the deterministic equivalent the problem of another model, which has the parameters and the callback
// of this one. ERR_EQSTOPPED; ERR_NOVALUE, with the row in model.result.
[[nodiscard]] int buildEquivalent(MODEL& model, MODEL& equivalent, CHANCEROWS& chance);

// The counts that QSgetStocInfo answers about the equivalent.
std::vector<int> sizeOf(const PROBLEM& problem);

// A model beside another one, with its parameters and callbacks. It goes with this, unless it is released.
class DERIVEDMODEL {
public:
  explicit DERIVEDMODEL(const MODEL& model);
  ~DERIVEDMODEL();
  DERIVEDMODEL(const DERIVEDMODEL&) = delete;
  MODEL& operator*() const;
  int release() { return std::exchange(handle, 0); }

private:
  int handle;
};

} // namespace persa
