// The records that the state keeps in vectors.
#pragma once

#include <cstdint>
#include <cstdio>
#include <string>
#include <vector>

#include "engine/core/blocks.h"
#include "platform/replaced_file.h"

// A table of names numbered from 1 in the order in which they were added, with an index that finds a name's
// number. The count stands beside the table in the state, under a name of its own.
struct NAMES {
  BLOCK<char> pool; // 64 characters a name, blank-padded
  int capacity = 0; // names that fit
  BLOCK<int> hash;
  int hashsize = 0;
};

// Where the names of a set stand that was read from a workbook or a database. What belongs to its members
// stands beside them there.
struct NAMEPLACES {
  std::string where;     // the sheet or the table
  int first = 0;         // row in which they begin, or column
  int line = 0;          // the first column in which they stand, or the row
  bool across = false;   // they stand side by side in one row
  std::vector<int> rows; // of each member, from `first` on
  int height = 0;        // how many there are, with those that belong to no member
  bool plain = false;    // one after the other, without a gap
  // Of a workbook, by which they were found, and the addresses that these had then: one for all, or one for
  // each index.
  std::vector<std::string> ranges = {}, addresses = {};
};

// A file that the engine reads or writes; its place in the table is its unit number.
struct OPENFILE {
  std::FILE* file = nullptr;
  std::string path;      // as asked for
  REPLACEDFILE replaced; // for FILE_REPLACE, until it is settled
  bool failed = false;   // something could not be written
  bool told = false;     // and the user knows it
  bool ended = false;
  int reader = -1;          // of a pipe: keeps whoever reads it waiting until all is written
  std::string buffer;       // read ahead
  std::size_t position = 0; // in it; of a file that is added to: where that begins
  std::string rest;         // of the line in work when an include file was suspended
};

// A file whose text stands in the place of an @FILE( request of the model text, up to its end or a "~".
struct INCLUDEFILE {
  std::string path;
  int unit = 0;
  std::string rest; // of the line where it was suspended
};

// Tells whether somebody has written to a file since.
struct FILESTAMP {
  int64_t seconds = 0, nanoseconds = 0, size = -1; // -1: there is none
  bool operator==(const FILESTAMP&) const = default;
};

// A file that the model was read with: as it is called there, where it was found, and how it was then.
struct SOURCEFILE {
  std::string name, path;
  FILESTAMP stamp;
};

// A solver-library parameter that the model or a command has set.
struct APIPARAM {
  int id;
  int type; // 0 integer, 1 real
  double value;
  bool operator==(const APIPARAM&) const = default;
};

// Finds the number of a derived set's member by its tuple.
struct SETHASHINDEX {
  std::vector<int> slots; // 0 or a member's number
};

// The members of a stored set, grouped by the values at some of their indices.
struct MEMBERINDEX {
  int set;
  uint64_t positions;       // of the indices, a bit each
  int count;                // members of the set when it was built
  std::vector<int> slots;   // 0 or a group's number
  std::vector<int> firsts;  // first member of each group
  std::vector<int> starts;  // of each group in `members`, from 0
  std::vector<int> members; // group by group
};

// The primitive set that each of some indices runs over.
using INDEXSETS = std::vector<int>;

// An index variable in scope.
struct INDEXVAR {
  std::string name;
  int slot;
  int previous; // position of an outer variable of the same name, 0 = none
  int set = 0;  // the primitive set that it runs over
};

// A matrix declared semidefinite.
struct POSDMATRIX {
  int attribute;
  int submodel; // in which it was declared, 0: the main model
};

// What a part of the model names, in ascending order.
struct NAMEDOBJECTS {
  std::vector<int> scalars, attributes;
  int expressions = 0; // that have been looked at
};

// A place in a text, to be shown with a mark.
struct TEXTMARK {
  int line = 0; // 0: none
  std::string text;
  int column = 0; // from 0
};

// What no solve has taken up yet, though one before it would have.
struct LATESTATEMENT {
  static constexpr int WHOLE = -1;
  int kind;   // of the data: ITEM_SCALAR or ITEM_ATTR; WHOLE: it is no data
  int number; // of the variable or attribute
  TEXTMARK place;
};

struct PRIORITY {
  int variable;
  int priority;
};

// One of the K best solutions, as the solution arrays held it.
struct STOREDSOLUTION {
  int status = 0;
  bool duals = false; // with dual prices and reduced costs
  int steps = 0, iterations = 0;
  double objective = 0, bound = 0, infeasibility = 0;
  std::vector<double> value, redcost, slack, dual;
};

// What random variables may follow: a distribution with parameters, or outcomes that several variables take
// together.
struct SPDISTRIBUTION {
  int kind;                         // DIST_ATTRIBUTES, DIST_TABLE, or a distribution with parameters
  std::string name = {};            // of a table
  std::vector<double> numbers = {}; // parameters; of each outcome its probability and values
  int outcomes = 0, width = 1;      // of a table: outcomes planned, random variables
  // Attributes that hold the outcomes, the random variables, and the probabilities if they differ.
  int outcomeattribute = 0, randomattribute = 0, probabilityattribute = 0;
  std::vector<int> order = {}; // the members with the values of each outcome, from 0
};

// Random variables that follow a distribution.
struct SPINSTANCE {
  std::string name;           // of a table's
  int distribution;           // number in SPDISTS, from 1
  int line;                   // of the model
  std::vector<int> variables; // in the table's order
};

struct SPCORRELATION {
  int first, second; // random variables
  double value;
};

// Rows that need not hold in every scenario.
struct CHANCESET {
  std::string name;
  char sense;                 // L, E or G: how the probability that all rows hold relates to the target
  double probability, weight; // the target; of that probability in the objective
  std::vector<int> rows = {};
  const char* relation() const { return sense == 'L' ? "<=" : sense == 'E' ? "=" : ">="; }
};

// The solution of one scenario: of the columns with the random variables behind them, and of the rows behind
// those that fix a variable.
struct SCENARIO {
  double probability = 0; // -1: not known
  double objective = 0;
  int missing = 0; // parts that the library could not give, 0 = none
  std::vector<double> value, redcost, slack, dual;
};

// An entry of the object view that the window program shows as the model's outline.
struct OBJVIEWENTRY {
  int kind, level; // OBJVIEWKIND; 0 for the root
  std::string name;
};

// What a message says about the place and values of an error; a run hands it back with its status.
struct ERRCTX {
  int args[6] = {};      // ERRARG
  double values[6] = {}; // ERRVALUE
  std::string text;      // ERRTEXT
  std::string name;      // MSGBUF
  bool zeros = false;    // numbers and values of 0 count too
};
