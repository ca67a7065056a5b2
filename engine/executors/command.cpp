// Statements of CALC sections: they solve, report, write, ask and set options.
#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/evaluator.h"
#include "engine/core/kept.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/text_scanners.h"
#include "engine/executors/charts.h"
#include "engine/executors/error_context.h"
#include "engine/executors/integrals.h"
#include "engine/executors/machine.h"
#include "engine/executors/scenario_store.h"
#include "engine/executors/set_members.h"
#include "engine/executors/uncertainty.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/reports/solution_report.h"
#include "engine/session/api_parameters.h"
#include "engine/session/diversion.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/result_summary.h"
#include "platform/numerics/ranking.h"

// The text that an entry is written as.
std::string MACHINE::written(int entry) {
  // Must come before use, which would raise the error that the missing value stands for. A width
  // of 8 gives eight blanks, a width of 0 an empty text.
  if (isMissing(entry)) return std::string(widthOf(entry), ' ');
  use(entry);
  if (TAG[entry] == TAG_TEXT) return text(entry);
  return FMTDBL16G(VAL[entry]);
}

const std::string& MACHINE::textArgument(int entry) {
  use(entry);
  if (TAG[entry] != TAG_TEXT) stop(MSG_TEXTEXPECTED);
  return text(entry);
}

// @WRITE and a row of @WRITEFOR.
void MACHINE::write(int first) {
  std::string& line = newText();
  for (int k = first; k <= SP; k++) line += written(k);
  // Raises the line length for this write, so that the text goes out as one line.
  KEPT whole(state.options.LINLEN, HUGECOUNT);
  WRITELINEMODE(state, state.io.DIVERTFILE, line, false);
  SP = first - 1;
}

// Of the place that a missing value leaves empty; 0 without @FORMAT.
int MACHINE::widthOf(int entry) const {
  // Only for an entry that isMissing: its AUX1 is then the number, from 1, of its deferred error,
  // which carries the width.
  return static_cast<int>(record.DEFERRED[AUX1[entry] - 1].values[1]);
}

CELL MACHINE::cellOf(int entry) {
  if (isMissing(entry)) {
    lacksanswers = true;
    const int width = widthOf(entry);
    return width > 0 ? CELL(std::string(width, ' ')) : CELL();
  }
  use(entry);
  return TAG[entry] == TAG_TEXT ? CELL(text(entry)) : CELL(VAL[entry]);
}

// The counterpart of write that gathers cells rather than writing a line. For an opcode that it
// does not know it answers false and leaves stack and IP as they were.
bool MACHINE::output(int opcode) {
  if (opcode == OP_INTEGRAL) stop(MSG_INTEGRALUSE); // procedures run in CALC sections only
  if (opcode != OP_WRITE && opcode != OP_WRITEFOR) return false;
  const int first = opcode == OP_WRITE ? 1 : SP - CODE[IP + 1] + 1;
  columns = SP - first + 1;
  // Kept for each instruction, not each row: a column counts as filled once a row has had a value
  // there. If the first row fills only column 2 and the second only column 1, both end up true.
  std::vector<bool>& items = filled[IP];
  items.resize(columns);
  for (int k = first; k <= SP; k++) {
    cells.push_back(cellOf(k));
    if (!isMissing(k)) items[k - first] = true;
  }
  SP = first - 1;
  // Entries on the stack may still refer to texts, so these are given up only when it is empty.
  if (SP == 0) ntexts_ = 0;
  IP += INSTRWORDS(CODE, IP);
  return true;
}

void MACHINE::setOption(int count) {
  const int first = SP - count + 1;
  if (TAG[first] != TAG_TEXT) stop(MSG_SETVALUE);
  std::string name = text(first);
  UPCASELINE(name);
  while (!name.empty() && name.back() == ' ') name.pop_back();
  if (count == 1 && name == "DEFAULT") {
    DEFAULTOPTIONS(state);
  } else {
    // Only names of 6 or 7 characters are looked up. One argument puts that option back to its
    // default, while a second one is its new value.
    const int option = name.size() == 6 || name.size() == 7 ? FINDOPTION(state, name) : 0;
    if (option < 1) stop(MSG_SETVALUE);
    if (count == 1) {
      RESETOPTION(state, option);
    } else {
      use(SP);
      // The limit keeps the conversion to int below within range.
      if (TAG[SP] == TAG_TEXT || std::fabs(VAL[SP]) > HUGECOUNT) stop(MSG_SETVALUE);
      if (SETOPTIONBYNAME(state, name, static_cast<int>(VAL[SP]), VAL[SP]) != OPTION_DONE) stop(MSG_REPORTED);
    }
  }
  SP -= count;
}

// @APISET( number, 'INT' or 'DOUBLE', value), or @APISET( 'DEFAULT').
void MACHINE::setLibraryOption(int count) {
  const int first = SP - count + 1;
  // Gives an empty word for an entry that is no text, so a number where a word belongs fails the
  // comparisons below instead of being read as text.
  auto word = [&](int entry) {
    std::string text = TAG[entry] == TAG_TEXT ? this->text(entry) : "";
    UPCASELINE(text);
    return text;
  };
  for (int k = first; k <= SP; k++) use(k);
  if (word(first) == "DEFAULT" && count == 1) {
    CLEARAPIPARAMS(state);
  } else {
    const std::string type = count == 3 ? word(first + 1) : "";
    const double id = VAL[first];
    // Any count but 3 has left type empty and ends here as well. The number may be off a whole one
    // by 1e-5 at most: 7.000001 is taken as 7, while 7.5 is refused.
    if ((type != "INT" && type != "DOUBLE") || TAG[first] == TAG_TEXT || TAG[SP] == TAG_TEXT ||
        std::fabs(id) > HUGECOUNT || std::fabs(id - std::round(id)) > 1e-5)
      stop(MSG_APISETARGUMENT);
    SETAPIPARAM(state, static_cast<int>(std::lround(id)), type == "DOUBLE", VAL[SP]);
  }
  SP -= count;
}

// @STOP, @OKBOX and @PAUSE show their arguments run together.
void MACHINE::message(int opcode) {
  PRINTB();
  std::string message;
  for (int k = 1; k <= SP; k++) message += written(k);
  message.resize(std::min<size_t>(message.size(), LONGESTTEXT - 1));
  // Ends the run by an exception, with the text in the record for the message; an empty text
  // becomes a blank. The other two go on with the next statement.
  if (opcode == OP_STOP) {
    record.ERRINFO = {};
    record.ERRINFO.text = message.empty() ? " " : message;
    record.STATUS = MSG_STOPPED;
    throw STOPPED{};
  }
  const CLOCKHELD held(state);
  if (opcode == OP_OKBOX) SIGBOXF(state.host.GUICONTEXT, message);
  if (opcode == OP_PAUSE && (PAWS(state, message) & 1)) stop(MSG_INTERRUPT);
  SP = 0;
}

void MACHINE::divert(int count) {
  // Without arguments the diversion is taken back, and there is nothing to pop.
  if (count == 0) return DORVRT(state);
  const std::string name = textArgument(SP - count + 1), mode = count == 2 ? textArgument(SP) : "";
  if (trimmed(name).empty()) { // a command would ask for it
    state.errors.MSGBUF.clear();
    stop(MSG_DIVERTFAILED);
  }
  if (const FAILURE failure = DODIVE(state, name, mode)) stop(failure);
  SP -= count;
}

// Arguments are one number, one text and an object, in any order.
void MACHINE::solutionReport(int count) {
  bool all = true, number = false, header = false;
  std::string heading, name;
  for (int k = SP - count + 1; k <= SP; k++) {
    // Refers to the entry instead of using it, because an object is wanted here for its name and
    // not for its value.
    refer(k);
    switch (TAG[k]) {
    case TAG_NUMBER:
      if (number) stop(MSG_SOLUUSE);
      number = true;
      // Cut to a whole number first, so 0.7 counts as 0. Without a number the report covers all.
      all = std::trunc(VAL[k]) != 0;
      break;
    case TAG_TEXT:
      if (header) stop(MSG_SOLUUSE);
      header = true;
      heading = text(k);
      break;
    case TAG_ATTR: name = GETNAME(state, state.sets.ATTRNAMES, AUX1[k]); break;
    case TAG_ROWNAME: name = GETNAME(state, state.sets.ROWNAMES, AUX1[k]); break;
    case TAG_VAR: name = GETNAME(state, state.sets.SCALARNAMES, AUX1[k]); break;
    default: stop(MSG_SOLUUSE);
    }
  }
  KEPT whole(state.options.TERSEO, 0);
  RESULTSUMMARY(state);
  OUTSOL(state, all, heading, name,
         state.solution.SOLVALID ? OFRUN : QUIET); // the summary tells why there is none
  PRINTB();
  SP -= count;
}

void MACHINE::solver(RUNREQUEST request) {
  PRINTB();
  request.clock = false; // the time of the run around it goes on
  // Set to true by command when it skips a statement that only tells. An ordinary solve sets it
  // back to false, one while LOOKING leaves it true.
  if (request.mode == RUN_SUBSOLVE) state.program.RANQUIETLY = state.solution.LOOKING;
  (void)SOLVER(state, request); // has told what went wrong, and the statements go on
  // The run may have changed what the machine keeps of the state, so both must come before the
  // next statement.
  rownonzeros_.clear();
  refresh();
  poll();
  PRINTB();
}

// Submodels that stand on the stack from an entry on.
std::vector<int> MACHINE::submodelArguments(int first, int status) {
  // The status is the caller's choice of message. With no entries from first on the list is empty,
  // and the entries stay on the stack for the caller to pop.
  for (int k = first; k <= SP; k++)
    if (TAG[k] != TAG_SUBMODEL) stop(status);
  return std::vector<int>(AUX1 + first, AUX1 + SP + 1);
}

// Ranks the members of the target's set by the attribute in the third word of the instruction; the
// attributes behind it, count - 1 of them, break ties. All are read as attributes of the target's
// set, as their column is counted from the first attribute of that set: if that is 7, attribute 8
// is column 2.
void MACHINE::rank(int count) {
  const int target = AUX1[SP], set = ints(state, state.sets.ATTRSET)[target];
  const int members = SETMEMBERCOUNT[set];
  auto variable = [&](int attribute, int member) {
    return MEMBERVARIABLE(state, set, member, attribute - SETATTRSTART[set] + 1);
  };
  bool missing = false; // then every rank is
  // Goes through the stack so that isMissing and use can judge the value like any other, then pops
  // it. After the first missing value nothing is used any more, so no error is raised for it.
  auto value = [&](int attribute, int member) {
    const int read = variable(attribute, member);
    push(TAG_VAR, read, valueOf(read));
    missing = missing || isMissing(SP);
    if (!missing) use(SP);
    return VAL[SP--];
  };
  // The ties lie member by member: with three members and a count of 3 there are six, and those of
  // member 2 are at 2 and 3.
  std::vector<double> keys(members), ranks(members), ties(size_t(members) * (count - 1));
  for (int i = 0; i < members; i++) {
    keys[i] = value(CODE[IP + 2], i + 1);
    for (int j = 1; j < count; j++) ties[size_t(i) * (count - 1) + j - 1] = value(CODE[IP + 2 + j], i + 1);
  }
  if (!missing) RANKVALUES(keys, count - 1, ties, ranks);
  // Stores only after every key has been read, so that the target may itself be among the
  // attributes ranked.
  for (int i = 0; i < members; i++)
    missing ? storeMissing(variable(target, i + 1)) : store(variable(target, i + 1), ranks[i]);
  endStatement();
}

// Something has failed and left in the state what the message needs.
void MACHINE::stopWith(int status) {
  // Never returns, so callers need no else after it. The context is copied into the record because
  // that is where the run's message is made from.
  record.STATUS = status;
  ERRCONTEXTCOPY(state, record.ERRINFO);
  throw STOPPED{};
}

void MACHINE::procedure(int number) {
  const int status = XECUTESECTION(state, number);
  if (status != 0) {
    // The line inside the procedure where it failed, not that of the call. It must be set before
    // stopWith, which throws.
    record.LINE = state.errors.ERRLINE;
    stopWith(status);
  }
  refresh();
}

void MACHINE::insertMember(int set) {
  // The new member takes one entry for each parent of the set: with two parents and SP at 5 these
  // are the entries 4 and 5. A set without parents has no such tuple and is refused.
  const int dimension = SETPARSTART[set + 1] - SETPARSTART[set], first = SP - dimension + 1;
  if (dimension == 0) stop(MSG_PRIMITIVEINSERT, 0, set);
  resolve(set);
  int tuple[SETLOOPS::MAXINDICES];
  for (int i = 0; i < dimension; i++) {
    use(first + i);
    if (TAG[first + i] == TAG_TEXT) stop(MSG_INSERTEDMEMBER, 0, set);
    // Rounds instead of cutting, so an index computed as 2.9999999 means 3.
    tuple[i] = static_cast<int>(std::lround(VAL[first + i]));
  }
  // A member that is there already is no error, so inserting it twice does no harm.
  // MEMBER_NOPARENTS ends with MSG_REPORTED, so no second message is raised.
  switch (ADDLATEMEMBER(state, set, tuple)) {
  case MEMBER_ADDED:
  case MEMBER_KNOWN: break;
  case MEMBER_NOMEMORY: stop(MSG_SYSTEMMEMORY);
  case MEMBER_NOPARENTS: stop(MSG_REPORTED);
  case MEMBER_OUTSIDE:
  case MEMBER_PRIMITIVE: stop(MSG_INSERTEDMEMBER, 0, set);
  }
  refresh();
  SP = first - 1;
}

// It keeps its value, until a solve finds another one.
void MACHINE::release(int variable) {
  // The value and the answer are settled while the old state stands, since VARSTATE is overwritten
  // below. From VS_ASK on, a NaN is noted as a lost answer and anything else as a found one.
  const double value = valueOf(variable);
  if (VARSTATE[variable] >= VS_ASK) VARANSWER[variable] = std::isnan(value) ? ANSWER_LOST : ANSWER_FOUND;
  if (std::isnan(VARPOINT[variable])) VARPOINT[variable] = VARUNSET;
  VARSTATE[variable] = VS_OPEN;
  VARLEVEL[variable] = HUGECOUNT;
}

// @SPLOADSCENE
void MACHINE::loadScenario() {
  use(SP);
  if (state.stoch.SPMODE < 1 || state.stoch.SCENARIOSTORE.empty() || !ISWHOLE(VAL[SP]))
    stop(MSG_SCENARIOINDICES);
  const int scenario = scenarioArgument(MSG_SCENARIOINDEX);
  // Scenarios count from 1, the store from 0. One with missing outcomes is refused before anything
  // is loaded.
  if (state.stoch.SCENARIOSTORE[scenario - 1].missing > 0) stop(MSG_SCENARIONOTLOADED, scenario);
  if (!GETSCENARIOOUTCOMES(state, scenario)) stop(MSG_ARITHMETIC);
  SP--;
}

namespace {
// What shows, writes or asks and changes nothing in the model.
bool onlyTells(int opcode) {
  // While LOOKING, command skips what is listed here. Solves, options, releases and @STOP are not
  // listed, as they change the model or the course of the run. A new opcode that only tells must
  // be added, or it will run then, too.
  switch (opcode) {
  case OP_WRITE:
  case OP_WRITEFOR:
  case OP_OKBOX:
  case OP_PAUSE:
  case OP_DIVERT:
  case OP_PICTURE:
  case OP_DEBUG:
  case OP_GEN:
  case OP_GENXDE:
  case OP_GENDUAL:
  case OP_STATS:
  case OP_SMPI:
  case OP_SMPS:
  case OP_GENSCEN:
  case OP_SOLU:
  case OP_CHART: return true;
  default: return ISCHART(opcode);
  }
}
} // namespace

// Runs one statement and moves IP behind it. False means that the opcode is none of these, and
// then this function has moved neither SP nor IP.
bool MACHINE::command(int opcode) {
  if (dataLink(opcode)) return true;
  // The word behind the opcode: a count of arguments for most, but the procedure's number for
  // OP_EXECPROC and the set for OP_INSERT. For listed it is the length of the list behind it: 2,
  // 4, 7 means submodels 4 and 7.
  const int words = INSTRWORDS(CODE, IP), operand = words > 1 ? CODE[IP + 1] : 0;
  auto listed = [&] { return std::vector<int>(&CODE[IP + 1] + 1, &CODE[IP + 1] + 1 + operand); };
  // IP itself moves only at the end, because handlers such as rank still read the words of the
  // instruction through it.
  const int next = IP + words;
  if (state.solution.LOOKING && onlyTells(opcode)) {
    state.program.RANQUIETLY = true;
    const int pops = FINDOPCODE(opcode)->pops;
    // A skipped statement must still take its arguments off the stack: one that pops by count,
    // with operand 3 and SP at 5, leaves SP at 2.
    SP -= pops == WHOLESTACK ? SP : pops == BYCOUNT ? operand : 0;
    if (SP == 0) ntexts_ = 0;
    IP = next;
    return true;
  }
  switch (opcode) {
  case OP_WRITE: write(1); break;
  case OP_WRITEFOR: write(SP - operand + 1); break;
  case OP_SET: setOption(operand); break;
  case OP_APISET: setLibraryOption(operand); break;
  case OP_STOP:
  case OP_OKBOX:
  case OP_PAUSE: message(opcode); break;
  case OP_DIVERT: divert(operand); break;
  case OP_RELEASE:
    if (TAG[SP] != TAG_VAR) stop(MSG_RELEASEARGUMENT);
    release(AUX1[SP--]);
    break;

  case OP_SOLVE: solver({.mode = RUN_SUBSOLVE, .submodels = listed()}); break;
  case OP_PICTURE: solver({.mode = RUN_SUBPICTURE, .submodels = listed()}); break;
  case OP_DEBUG: solver({.mode = RUN_SUBDEBUG, .submodels = listed()}); break;
  case OP_GEN: solver({.mode = RUN_SUBDISPLAY, .submodels = listed()}); break;
  case OP_GENXDE: solver({.mode = RUN_SUBDETEQ, .submodels = listed()}); break;
  case OP_GENDUAL: solver({.mode = RUN_SUBDUAL, .submodels = listed()}); break;
  case OP_STATS: solver({.mode = RUN_SUBSTATISTICS, .submodels = listed()}); break;
  case OP_SMPI:
  case OP_SMPS: {
    const int first = SP - operand + 1;
    const std::string name = textArgument(first);
    solver({.mode = opcode == OP_SMPS ? RUN_SUBEXPORTMPS : RUN_SUBEXPORTMPI,
            .submodels = submodelArguments(first + 1, MSG_NOTSUBMODEL),
            .file = name});
    SP = first - 1;
    break;
  }
  case OP_GENSCEN: {
    const int first = SP - operand + 1;
    use(first);
    if (TAG[first] != TAG_NUMBER && TAG[first] != TAG_VAR) stop(MSG_COMMANDUSE);
    // Rounds halves upwards, 2.5 to 3 and -2.5 to -2, and clamps before the conversion to int.
    const double scenario = std::clamp(std::floor(VAL[first] + 0.5), -double(HUGECOUNT), double(HUGECOUNT));
    solver({.mode = RUN_SUBSCENARIO,
            .submodels = submodelArguments(first + 1, MSG_COMMANDUSE),
            .scenario = static_cast<int>(scenario)});
    SP = first - 1;
    break;
  }
  case OP_SPLDSCEN: loadScenario(); break;
  case OP_SOLU: solutionReport(operand); break;

  case OP_RANK: rank(operand); break;
  case OP_EXECPROC: procedure(operand); break;
  case OP_INSERT: insertMember(operand); break;
  case OP_CHART: solutionChart(operand); break;
  case OP_INTEGRAL: {
    int status;
    // Five entries shrink to one, and the result takes the place of the first. With SP at 5 it
    // drops to 1, the limits are at 3 and 4, and the result's object is at 5. Only the limits are
    // used as values.
    SP -= 4;
    for (int limit : {2, 3}) use(SP + limit);
    const double value = INTEGRALVALUE(state, VAL + SP, AUX1 + SP, TAG + SP, status);
    if (status != 0) stopWith(status);
    refresh();
    const int result = AUX1[SP + 4];
    TAG[SP] = TAG_NUMBER;
    VAL[SP] = value;
    if (std::isnan(value)) fail(SP, MSG_NOSOLUTION, VALUE_UNSOLVED, result);
    break;
  }
  default:
    if (!ISCHART(opcode)) return false;
    chart(opcode, operand);
  }
  if (SP == 0) ntexts_ = 0;
  IP = next;
  return true;
}
