// The machine that runs instruction code. In a section run (CALC sections, procedures) statements act:
// assignments store, solves nest. In a model run they turn into rows, one for each member of their loops, and
// nothing but the run's record is written, so that expressions can run on several threads at once.
#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// A row that a model run has found. The words of all rows stand one after another in FRAMES and ROWVARS;
// a row's own reach from the end of the row before it to its ends here.
struct FOUNDROW {
  int NRTYPE;    // row kind
  int HROWCODE;  // first word to run
  int ROWNAMENO; // its constraint name, 0 = none
  int frameend;
  int varsend;
};

// What a declaration says about a row.
struct ROWNOTE {
  enum KIND { BLOCK, STAGE, CHANCE } kind; // @BLOCKROW, @SPSTGROW, @SPCHANCE
  int name;                                // constraint name
  int value;                               // block, stage or chance set
  std::vector<int> members;                // of the row's indices
  int line;                                // of the model
};

// An evaluation error that counts only when something uses the value.
struct DEFERREDERROR {
  int status;
  int args[5];      // from 1, as in ERRCTX
  double values[6]; // likewise
  int line;
};

struct RUNREC {
  int STATUS = 0;                      // 0 done, else the message for the caller to raise, or MSG_REPORTED
  double RESULT = 0;                   // value of the stretch
  bool WAITING = false;                // and it is a declaration, for one of its arguments
  bool UNFINISHED = false;             // a condition waits for a variable's value: run again in the next pass
  int LINE = 0;                        // line of the model text that ran last
  ERRCTX ERRINFO;                      // what the message needs; for an unfinished run words 2 and 3 tell the
                                       // constraint name and the position of the first such condition
  std::vector<DEFERREDERROR> DEFERRED; // numbered from 1
  std::vector<FOUNDROW> ROWS;          // the rows found
  std::vector<int> FRAMES;  // loop indices; a named row has the sets that they run over before them
  std::vector<int> ROWVARS; // variables
  int64_t REFERENCES = 0;   // how often the rows name one
  int OBJLOCAL = 0;         // the objective among them, from 1; 0 = none
  std::vector<ROWNOTE> ROWNOTES;
  std::vector<int> DECLARED;     // declarations that took effect: first word, number of loop indices, indices
  std::vector<int> DECLAREDVARS; // the variables that they are about
};

// The statements that earlier passes have finished, in expressions that must run again: each row is made
// once, and each declaration takes effect once.
class FINISHED {
public:
  void add(const RUNREC& run);
  void add(FINISHED& other) {
    if (keys_.empty()) keys_.swap(other.keys_);
    keys_.merge(other.keys_);
  }
  bool holds(int position, const int indices[], int count) const {
    return !keys_.empty() && keys_.contains(key(position, indices, count));
  }

private:
  static std::string key(int position, const int indices[], int count);
  std::unordered_set<std::string> keys_;
};

// One of several model runs that share the members of the first loop among them. What they find, one after
// the other, is what a single run finds, if all of them finish; only a row that holds the loop comes in
// parts.
struct RUNSHARE {
  int number = 1, shares = 1;
};

// Runs the words first to last of INSTRLIST, but for the statements that are finished already.
RUNREC XECUTES_P(ENGINESTATE& state, int first, int last, bool section, const FINISHED& finished = {},
                 RUNSHARE share = {});

// Runs the words first to last of INSTRLIST as a section. A status other than 0 leaves what its message needs
// in state.errors.
FAILURE XECUTEPROC(ENGINESTATE& state, int first, int last);

// Runs a procedure by its number.
FAILURE XECUTESECTION(ENGINESTATE& state, int section);
