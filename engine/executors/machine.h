// Inside of XECUTES_P: one run of instruction code, with its value stack. Statements that call other parts of
// the engine stand in sources of their own, by family.
#pragma once

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/state.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/element_lookup.h"
#include "engine/executors/loop_columns.h"
#include "engine/executors/loops.h"
#include "engine/executors/model_functions.h"
#include "engine/executors/opcodes.h"
#include "engine/messages/numbers.h"

struct RUNREQUEST;

// The variables of the statement that is running, each once. Most statements meet them in ascending order,
// and then the last one tells. Others use a small hash table, so that a run costs nothing for variables that
// it does not touch; from some thousand variables on each has its own mark.
class VARIABLEMARKS {
public:
  // A new statement, whose variables will stand in the list from this place on.
  void clear(size_t first) {
    first_ = first;
    last_ = 0;
  }
  // True when the variable is not in the list yet.
  bool add(int variable, const std::vector<int>& list) {
    if (last_ != UNORDERED) {
      if (variable > last_) {
        last_ = variable;
        return true;
      }
      if (variable == last_) return false;
      markAll(list);
    }
    return insert(variable);
  }

  size_t variables = 0; // how many there are, as far as it is known

private:
  static constexpr size_t MAXSLOTS = 1 << 14;
  static constexpr int UNORDERED = -1;
  struct SLOT {
    unsigned stamp = 0;
    int variable = 0;
  };
  void markAll(const std::vector<int>& list);
  bool insert(int variable);
  void grow();
  bool mark(size_t variable) {
    if (variable >= marks_.size()) marks_.resize(std::max(variable + 1, variables + 1));
    return std::exchange(marks_[variable], stamp_) != stamp_;
  }

  size_t first_ = 0;
  int last_ = 0; // the greatest so far while they ascend
  std::vector<SLOT> slots_;
  std::vector<unsigned> marks_; // by variable, once in use
  unsigned stamp_ = 0;
  size_t count_ = 0;
};

// What a run is for. An evaluation computes one value: every variable counts with the value that it has, and
// nothing is stored.
enum RUNKIND { MODELRUN, SECTIONRUN, EVALUATION };

struct DATALINK;
struct LINKCALL;
struct LISTITEM;

class MACHINE {
public:
  MACHINE(ENGINESTATE& state, BLOCK<int> code, RUNKIND kind);
  void run(int first, int last); // as often as you like, until it fails

  RUNREC record;
  // Of a model run.
  RUNSHARE share;
  const FINISHED* finished = nullptr;

  // Of an evaluation.
  SETLOOPS loops;             // may have the loop indices of a row before the run
  const int* tuple = nullptr; // indices of the member that a set condition looks at
  bool unknown = false;       // a variable without a fixed value was read
  bool searches = false;      // for a root: functions lead back from where they have no value
  int position = 0;           // where it ended
  std::vector<CELL> cells;    // of @WRITE and @WRITEFOR
  int columns = 0;            // cells in a row
  bool needsanswers = false;  // whoever is asked for a value that is missing has none: MSG_NOSOLUTION
  bool mayget = false;        // a name that nothing has given one is no error yet
  bool lacksanswers = false;  // and cells are empty because of that
  bool lackssolution = false; // a solve had to find one of them
  std::map<int, std::vector<bool>>
      filled;              // which items had a value at least once, by their statement's place
  bool tellsofrun = false; // it read @STATUS() or another figure of the run

private:
  static constexpr int STACKSIZE = 510;
  struct STOPPED {}; // thrown to end the run; record.STATUS tells why
  enum OPERANDS { KNOWN, UNFIXED, SPOILT };

  template <RUNKIND KIND>
  void execute(int first, int last);

  // Errors. An error in a value counts only when something uses the value: the value is tagged TAG_ERROR, and
  // AUX1 has the error's number in record.DEFERRED.
  [[noreturn]] void stop(int status, int arg1 = 0, int arg2 = 0, int arg3 = 0);
  [[noreturn]] void stop(int status, ERRCTX about);
  [[noreturn]] void raise(int entry); // the error on which an entry depends
  void fail(int entry, int status, int arg1 = 0, int arg2 = 0, double value = 0);
  int worse(int error, int other) const; // by their numbers; the first may be 0, none
  // A variable or row without a value still has a name, which some statements need alone: they refer to it.
  // Whoever uses an entry needs its value.
  void refer(int entry) {
    if (TAG[entry] == TAG_ERROR) raise(entry);
  }
  void use(int entry) {
    if (isValueless(entry)) failValueless(entry);
    refer(entry);
  }

  // What has no value. If nothing has ever given it one, that is an error like others. If a solve has found
  // no solution, what is made of it has no value either, its place stays empty, and only what would have to
  // decide by it can't go on. The status is MSG_ILLDEFINED for the one, MSG_NOSOLUTION for the other.
  double valueOf(int variable) const {
    return VARSTATE[variable] >= VS_ASK || ISANSWER(VARANSWER[variable]) ? VARPOINT[variable] : NAN;
  }
  bool isValueless(int entry) const {
    return (TAG[entry] == TAG_VAR || TAG[entry] == TAG_ROW) && std::isnan(VAL[entry]);
  }
  void failValueless(int entry);
  void failRow(int entry, int name);
  int statusOf(int entry) const { // of the error on which it depends
    return TAG[entry] == TAG_ERROR ? record.DEFERRED[AUX1[entry] - 1].status : 0;
  }
  bool isMissing(int entry) {
    if (isValueless(entry)) failValueless(entry);
    return statusOf(entry) == MSG_NOSOLUTION;
  }
  bool settles(int opcode, int entry);       // one side of #AND# or #OR#, whatever the other would be
  OPERANDS subscripts(int entry, int count); // they decide

  [[noreturn]] void unsupported(int opcode);

  // After anything that may have moved blocks.
  void refresh();
  void poll();
  void resolve(int set); // makes sure that its members are known

  // Checks the operands from an entry on, and tags the result that is to take the first one's place. SPOILT:
  // the result is an error already.
  [[nodiscard]] OPERANDS operands(int entry, int count);
  bool unfixed(int entry) const {
    return !MODE &&
           (TAG[entry] == TAG_UNFIXED || (TAG[entry] == TAG_VAR && VARSTATE[AUX1[entry]] < VS_FIXED));
  }

  void push(int tag, int aux = -1, double value = 0) {
    ++SP;
    VAL[SP] = value;
    TAG[SP] = tag;
    AUX1[SP] = aux;
  }
  void pushNumber(double value) { push(TAG_NUMBER, -1, value); }
  void noteVariable(int variable);
  void readVariable(int variable); // of an evaluation, now on top of the stack
  void beginShare();               // the first loop is open
  bool isSettled(int first, int last) const;
  bool takesEffect();
  bool isFinished() const { return finished && finished->holds(STMTPOS, loops.INDEXSTACK + 1, loops.NINDEX); }
  bool decides(int entry, bool holds) const; // the condition of an @IF
  bool noted() const {                       // a variable counts in one share only
    return share.shares == 1 || place_ == INSIDE || share.number == (place_ == BEFORE ? 1 : share.shares);
  }
  void element(int place, int set); // PUSHS
  void function(int opcode, int count);

  // Texts live until their statement ends.
  std::string& newText();
  void putText(int entry); // makes the newest text the value of an entry
  const std::string& text(int entry) const { return texts_[AUX1[entry]]; }
  void joinTexts(int opcode); // or compares them

  void runColumns();
  void noteColumns();
  void beginRow();
  void endCondition();
  void endRow(int kind);
  void assign();
  void store(int variable, double value);
  void storeMissing(int variable);
  void endStatement();

  // Statements and functions by family. Each leaves IP behind the instruction, and answers false when the
  // opcode is none of its own.
  [[nodiscard]] bool query(int opcode);
  void member(int opcode, int set);
  void memberName(int set);
  void constraintRow(int name);
  void sensitivity(int opcode);
  void modelProperty(int opcode);
  void runFigure(int opcode);
  void format();
  void date(int opcode);
  int scenarioArgument(int status);
  void loadScenario();

  [[nodiscard]] bool declaration(int opcode);
  void declare(int opcode);
  double numberArgument(int entry, int status = MSG_DOMAINUSE);
  int variableArgument(int entry, int status = MSG_DOMAINUSE);
  void noteRow(int entry, ROWNOTE::KIND kind, int value, int status);
  void bound(int variable, double lower, double upper);
  void semicontinuous(int variable, double lower, double upper);
  int variableSet(std::string label, int type);
  void setMember(int type);
  void warning();

  // Of stochastic models.
  void uncertainty(int opcode);
  void makeStages(int last);
  int stageArgument(int entry, int least, int status);
  void variableStage(bool random);
  void distributed(int opcode);
  void outcomeTable();
  void outcome();
  void tableInstance();
  void randomVariables();
  void attributeTable();
  int newInstance(std::string name, int distribution);
  void bind(int variable, int instance);
  void correlation(int method);
  void sampleSize();
  void chanceSet();
  std::string labelArgument(int entry, int status);

  [[nodiscard]] bool command(int opcode);
  std::string written(int entry);
  const std::string& textArgument(int entry);
  void write(int first);
  [[nodiscard]] bool output(int opcode); // of an evaluation: into cells
  int widthOf(int entry) const;
  CELL cellOf(int entry);
  void setOption(int count);
  void setLibraryOption(int count);
  void message(int opcode);
  void divert(int count);
  void solutionReport(int count);
  void chart(int opcode, int count);
  void solutionChart(int count);
  void solver(RUNREQUEST request);
  std::vector<int> submodelArguments(int first, int status);
  void rank(int count);
  void procedure(int number);
  [[noreturn]] void stopWith(int status);
  void insertMember(int set);
  void release(int variable);

  [[nodiscard]] bool dataLink(int opcode);
  std::string linkArgument(const DATALINK& link, int entry);
  std::vector<int> variablesOf(const LISTITEM& object);
  void readLink(const DATALINK& link, LINKCALL& call);
  FAILURE writeLink(const DATALINK& link, LINKCALL& call);
  void check(int message); // stops the run unless it is 0

  ENGINESTATE& state;
  const BLOCK<int> code_;
  const RUNKIND kind_;
  const bool MODE; // variables count as known

  int IP = 0, SP = 0;
  double VAL[STACKSIZE + 2];
  int TAG[STACKSIZE + 2], AUX1[STACKSIZE + 2];

  int STMTNO = 0, STMTPOS = 0; // constraint name and start of the statement
  int CONDDEPTH = 0;           // open conditions
  int SUBDEPTH = 0;            // open subscripts
  bool INROW = false;
  bool INCOMPLETE = false; // the statement needs a value that is not known yet
  int FORLEVEL = 0;
  bool known_[33] = {true}; // by level of nested @FOR: all its conditions so far had a value
  VARIABLEMARKS marks_;
  enum { BEFORE, INSIDE, BEHIND } place_ = BEFORE; // the shared loop
  std::vector<ROWNOTE> rows_;                      // that the statement names, by AUX1

  std::vector<std::string> texts_;
  int ntexts_ = 0;
  std::vector<int> rownonzeros_; // by row of the generated model, once @NONZ has asked
  unsigned jumps_ = 0;
  LOOPCOLUMNS columns_; // of long loops

  // Blocks that almost every instruction reads.
  VIEW<int> CODE, VARSTATE, VARLEVEL, SETPARSTART, SETATTRSTART, SETMEMBERCOUNT, SETDEFINED;
  ELEMENTLOOKUP elements_;
  VIEW<double> VARPOINT;
  VIEW<char> VARANSWER;
};
