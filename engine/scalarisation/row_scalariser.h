// Turns one row of the generated model into its scalar instruction list: set loops are written out, whatever
// depends on data alone is computed, and references become column numbers or constants.
#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "engine/core/numbering.h"
#include "engine/executors/element_lookup.h"
#include "engine/executors/loop_columns.h"
#include "engine/executors/loops.h"
#include "engine/messages/numbers.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/large_pages.h"
#include "platform/numerics/scalar_opcodes.h"

// The words and numbers of rows, one after another. PUSHNUM words count the numbers from `base` on. Threads
// write to lists of their own all the time, so these must not stand in one cache line.
struct alignas(128) SCALARLISTS {
  LARGELIST<int> words;
  LARGELIST<double> numbers;
  int base = 0;

  void number(double value) {
    words.resize(words.size() + 2);
    writeNumber(value, &words.back() - 1);
  }
  // The answer is where the words end.
  int* writeNumber(double value, int* to) {
    *to++ = SC_PUSHNUM;
    *to++ = base + int(numbers.size());
    numbers.push_back(value);
    return to;
  }
};

// A part of a long row, for a thread of its own: some members of a sum, or what stands between two sums.
struct ROWPART {
  int begin = 0; // position in the code; 0: the row's beginning
  int end = 0;   // where the part ends; 0: with the row
  int first = 0; // members of the sum whose SETUP stands at `begin`; 0: no sum
  int last = 0;
};

// One for each thread. It looks the model's tables up once: no block may move while it is in use. Its
// functions answer 0 or the message that tells why a row can't be scalarised.
class ROWSCALARISER {
public:
  ROWSCALARISER(ENGINESTATE& state);

  // Appends the row, or a part of it, to the lists.
  FAILURE LOADROWFRAME_P(int row, SCALARLISTS& lists, const ROWPART& part = {});

  // Divides a row by its long sums; their parts have about so many members.
  std::vector<ROWPART> SPLITROW(int row, int members);

  // Every variable stays one, by its own number, also where generation has fixed it.
  bool KEEPSVARIABLES = false;

  // About the last row:
  int STAGE = -1;      // highest stage of its variables
  int PROPERTY = 0;    // 1 declared convex below, 2 above a bound
  bool RANDOM = false; // it holds random variables
  int LINE = 0;        // model line that was in work
  int ARGUMENT = 0;    // what the message needs

private:
  enum KIND : char { NUMBER, TEXT, VARIABLE };
  struct ENTRY {
    KIND kind;
    int text;
  };
  enum CHOICE : char { UNDECIDED, FIRST, SECOND };
  struct WRITTEN { // a value of the row's list
    double value;  // of a constant
    bool variable;
  };
  static constexpr int MAXFOLD = 512;
  static constexpr int MOSTWORDS = 4; // of one value or function

  FAILURE loadFrame(int row);
  FAILURE SCALARIZEROW_P(int position, int end);
  int stepOver(int position);
  int writeColumns(int setup);
  void pushWord(int word) { lists_->words.push_back(word); }
  void pushWords(const int* begin, const int* end) {
    while (begin != end) pushWord(*begin++);
  }
  FAILURE fold(double value, KIND kind = NUMBER, int text = 0);
  FAILURE number(double value); // to the list, or to the stack while a constant part is computed
  FAILURE element(int variable);
  int* writeVariable(int variable, int* to);
  int* writeFunction(const NUMERICFUNCTION& function, int opcode, int count, int* to);
  FAILURE compute(int opcode, int count);
  // Whether one of these values could not be computed: an error where it is used, but an @IF may drop it.
  bool holdsVariable(int first, int count) const {
    while (count > 0 && entry_[first + count - 1].kind != VARIABLE) --count;
    return count > 0;
  }
  bool undefined(int first, int count) const {
    while (count > 0 && !std::isnan(value_[first + count - 1])) --count;
    return count > 0;
  }
  void readWritten();
  FAILURE computeTexts(int opcode);
  FAILURE text(std::string text);
  FAILURE member(int opcode, int set);
  FAILURE date(int opcode);
  FAILURE closeTerms(int count, bool greatest);
  FAILURE missing(int message = MSG_GENERATIONARITHMETIC);
  int endOfMember(int position) const;
  bool isInnerPart(int setup) const;
  bool isExtreme(int popset) const;
  int branch(int position);
  bool isUndecided() const;
  int width(int set) const { return std::max(1, setparstart_[set + 1] - setparstart_[set]); }

  ENGINESTATE& state_;
  VIEW<int> code_, varstate_, setparstart_, setmembercount_;
  ELEMENTLOOKUP elements_;
  COLUMNORDER columns_;
  VIEW<double> varvalue_;
  VIEW<int> varstage_;
  SCALARLISTS* lists_ = nullptr;
  std::vector<ROWPART>* parts_ = nullptr; // while a row is divided
  int partmembers_ = 0;
  SETLOOPS loops_;
  LOOPCOLUMNS columnloops_{LOOPCOLUMNS::LISTS};
  int terms_[SETLOOPS::MAXLOOPS + 1];
  std::vector<CHOICE> choices_;  // of the open @IFs
  std::vector<WRITTEN> written_; // what the first words of the list stand for
  size_t writtenwords_ = 0;
  std::vector<double> arguments_; // of one of them
  int depth_ = 0, top_ = 0;
  double value_[MAXFOLD + 1]; // from 1
  ENTRY entry_[MAXFOLD + 1];
  std::vector<std::string> texts_;
};
