// Functions that ask for members, for the solution, and for texts.
#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/core/text_scanners.h"
#include "engine/executors/machine.h"
#include "engine/executors/member_names.h"
#include "engine/executors/model_queries.h"
#include "engine/executors/scenario_store.h"
#include "engine/executors/set_members.h"
#include "engine/executors/text_formats.h"
#include "engine/executors/tuple_positions.h"
#include "engine/executors/user_function.h"
#include "engine/messages/display_names.h"
#include "engine/session/output.h"

// @IN and @INDEX: members are given by number or by name.
void MACHINE::member(int opcode, int set) {
  if (set >= 1) resolve(set);
  const int count = set >= 1 ? std::max(1, SETPARSTART[set + 1] - SETPARSTART[set]) : 1;
  // SP stands on the last index and moves down to the first, where the result goes. Three indices
  // lower it by 2.
  SP -= count - 1;
  for (int i = 0; i < count; i++) {
    // Names become member numbers one by one, each looked up with its place i in the tuple, so
    // names and numbers may be mixed.
    if (TAG[SP + i] != TAG_TEXT) continue;
    VAL[SP + i] = NAMEDMEMBER(state, set, i, text(SP + i));
    TAG[SP + i] = TAG_NUMBER;
  }
  if (operands(SP, count) == KNOWN) VAL[SP] = MEMBERFUNCTION(state, opcode, set, VAL + SP);
}

void MACHINE::memberName(int set) {
  resolve(set);
  const int count = std::max(1, SETPARSTART[set + 1] - SETPARSTART[set]);
  SP -= count - 1;
  if (subscripts(SP, count) != KNOWN) return;
  // The indices on the stack are turned into one member number first; below 1 means that the set
  // has no such member.
  const int member = TUPLETOPOSITION(state, 0, set, VAL, SP + count - 1);
  if (member < 1) return fail(SP, MSG_SETSUBSCRIPT, set);
  newText() = BUILDMEMBERNAME(state, set, member);
  putText(SP);
}

void MACHINE::constraintRow(int name) {
  const int count = ints(state, state.sets.ROWNAMEDIM)[name];
  int members[SETLOOPS::MAXINDICES] = {};
  // Without subscripts count is 0 and this raises SP by one, which makes the place for the result.
  SP -= count - 1;
  if (count == 0) VAL[SP] = 0;
  if (count > 0 && subscripts(SP, count) != KNOWN) return;
  for (int i = 0; i < count && i < SETLOOPS::MAXINDICES; i++) members[i] = MEMBERNUMBER(VAL[SP + i]);
  if (kind_ == MODELRUN) {
    // The row may still have to be found; only declarations about it take this.
    rows_.push_back({ROWNOTE::BLOCK, name, 0, {members, members + count}, record.LINE});
    TAG[SP] = TAG_ROWNAME;
    // The index of the note just added, counted from 0.
    AUX1[SP] = static_cast<int>(rows_.size()) - 1;
    return;
  }
  const int row = FINDOBJREFENTRY(state, name, members, count);
  // The order of the two checks matters: without any solve status the missing row is blamed on the
  // model, otherwise on the name or its subscripts.
  if (row < 1 && state.solution.SOLSTATUS == QS_NONE) return failRow(SP, name); // no model came of it
  if (row < 1) return fail(SP, MSG_NOSUCHROW, name);
  double dual;
  GETVARVALUE(state, row, 1, VAL[SP], dual);
  // The row exists but has no value yet. It still becomes a TAG_ROW, as modelProperty needs only
  // the number in AUX1.
  if (!HASSOLUTION(state)) VAL[SP] = NAN;
  TAG[SP] = TAG_ROW;
  AUX1[SP] = row;
}

// @DUAL, @RANGEU, @RANGED
void MACHINE::sensitivity(int opcode) {
  refer(SP);
  const int which = opcode == OP_DUAL     ? REFERENCE_DUAL
                    : opcode == OP_RANGEU ? REFERENCE_RANGEU
                                          : REFERENCE_RANGED;
  // Duals need DUALCO of at least 1, ranges exactly 2 and no integer variables. DUALCO 1 thus
  // allows @DUAL but not @RANGEU.
  if (which == REFERENCE_DUAL && state.options.DUALCO < 1) return fail(SP, MSG_DUALSOFF);
  if (which != REFERENCE_DUAL && state.gen.NINTVARS >= 1) return fail(SP, MSG_INTEGERRANGES);
  if (which != REFERENCE_DUAL && state.options.DUALCO != 2) return fail(SP, MSG_NORANGEVALUES);
  if (TAG[SP] != TAG_ROW && TAG[SP] != TAG_VAR) return fail(SP, MSG_REFERENCEEXPECTED, which);
  if (isValueless(SP)) return failValueless(SP);
  double first, second;
  if (which == REFERENCE_DUAL)
    (TAG[SP] == TAG_ROW ? GETVARVALUE : GETVARBOUNDS)(state, AUX1[SP], 1, first, second);
  else
    (TAG[SP] == TAG_ROW ? GETROWATTRVALUE : GETVARATTRVALUE)(state, AUX1[SP], 1, first, second);
  // Both calls above fill a pair: the upper range is the first number, while the lower range and
  // the dual are the second.
  VAL[SP] = which == REFERENCE_RANGEU ? first : second;
  TAG[SP] = TAG_NUMBER;
}

// @TYPE, @CLASS, @NONZ
void MACHINE::modelProperty(int opcode) {
  refer(SP);
  // The message argument is found by distance, so the REFERENCE_ constants must follow one another
  // as the opcodes do.
  if (TAG[SP] != TAG_ROW && TAG[SP] != TAG_VAR)
    return fail(SP, MSG_REFERENCEEXPECTED, REFERENCE_NONZ + opcode - OP_NONZ);
  if (!state.gen.RBCOLSTART) check(MSG_NOTSOLVED);
  const bool row = TAG[SP] == TAG_ROW;
  const int number = AUX1[SP];
  if (opcode == OP_NONZ) {
    // The counts of all rows are fetched at the first question and kept in the machine; variables
    // are counted at each call.
    if (row && rownonzeros_.empty()) rownonzeros_ = ROWNONZEROS(state);
    VAL[SP] = row ? rownonzeros_[number] : VARIABLENONZEROS(state, number);
    TAG[SP] = TAG_NUMBER;
    return;
  }
  newText() = opcode == OP_TYPE ? (row ? ROWSENSE : VARIABLETYPE)(state, number)
                                : (row ? ROWCLASS : VARIABLECLASS)(state, number);
  putText(SP);
}

// @FORMAT: the value and the format may stand in either order.
void MACHINE::format() {
  SP--;
  const int missing = isMissing(SP) ? SP : isMissing(SP + 1) ? SP + 1 : 0;
  // AUX1 of a missing value counts the deferred errors from 1, hence the - 1.
  const int subject = missing > 0 ? record.DEFERRED[AUX1[missing] - 1].args[2] : 0;
  if (missing > 0) { // its place stays as wide as a 0
    TAG[missing] = TAG_NUMBER;
    VAL[missing] = 0;
  }
  use(SP);
  use(SP + 1);
  int value = SP, format = SP + 1;
  if (TAG[format] != TAG_TEXT) std::swap(value, format);
  // If both are texts, either may be the format: the second is tried first, then the first. With a
  // number there is only one way round.
  for (int tries = TAG[value] == TAG_TEXT ? 2 : 1; TAG[format] == TAG_TEXT && tries > 0; tries--) {
    const bool numeric = TAG[value] != TAG_TEXT;
    std::string pattern = OUTPUTFORMAT(text(format));
    if (FIXCFORMAT(pattern, numeric)) {
      std::string result = numeric ? SPRINTFDBL(pattern, VAL[value]) : SPRINTFC(pattern, text(value));
      // A missing value is formatted all the same, because the error carries the width of the text
      // that would have stood here.
      if (missing > 0)
        return fail(SP, MSG_NOSOLUTION, VALUE_UNSOLVED, subject, static_cast<double>(CHARACTERCOUNT(result)));
      newText() = std::move(result);
      return putText(SP);
    }
    std::swap(value, format);
  }
  fail(SP, MSG_FORMATARGUMENTS);
}

void MACHINE::date(int opcode) {
  // The opcode table tells how many arguments there are. With none, SP goes up by one to make room
  // for the result.
  const int count = FINDOPCODE(opcode)->pops;
  SP -= count - 1;
  if (count > 0 && operands(SP, count) != KNOWN) return;
  const double value = DATEFUNCTION(state, opcode, VAL + SP);
  if (std::isnan(value)) return fail(SP, MSG_ARITHMETIC);
  VAL[SP] = value;
  TAG[SP] = TAG_NUMBER;
}

// The scenario that an argument names.
int MACHINE::scenarioArgument(int status) {
  use(SP);
  if (TAG[SP] == TAG_TEXT) stop(MSG_TEXTARITHMETIC);
  const int scenario = SCENARIONUMBER(state, VAL[SP]);
  if (scenario == 0) {
    ERRCTX about;
    // Clamped first, because casting a double beyond the range of int is undefined; 1e300 is
    // reported as HUGECOUNT.
    about.args[1] = static_cast<int>(std::clamp(VAL[SP], -double(HUGECOUNT), double(HUGECOUNT)));
    about.zeros = true;
    stop(status, about);
  }
  return scenario;
}

void MACHINE::runFigure(int opcode) {
  tellsofrun = true;
  // The last branch stands for OP_OBJBND, as query sends just four opcodes here.
  pushNumber(opcode == OP_STATUS  ? VALUETYPECLASS(state.solution.SOLSTATUS)
             : opcode == OP_ITERS ? state.progress.ITERATIONS
             : opcode == OP_TIME  ? CLOCKGETRUNTIME(state)
                                  : state.progress.PROGBOUND);
}

namespace {
bool asksOneValue(int opcode) {
  switch (opcode) {
  case OP_DUAL:
  case OP_RANGEU:
  case OP_RANGED:
  case OP_NONZ:
  case OP_TYPE:
  case OP_CLASS:
  case OP_SPMEAN:
  case OP_SPSTDDEV:
  case OP_SPMIN:
  case OP_SPMAX:
  case OP_STRLEN:
  case OP_NAME: return true;
  default: return false;
  }
}
} // namespace

bool MACHINE::query(int opcode) {
  // Positions count from 1, so an instruction in the last word has no operand to read and gets 0.
  const int operand = opcode == OP_PUSHDEFARG || IP + 1 > CODE.size() ? 0 : CODE[IP + 1];
  const int words = INSTRWORDS(CODE, IP);
  // The missing solution passes through: the entry at SP stays as it is and only the instruction
  // is skipped.
  if (asksOneValue(opcode) && statusOf(SP) == MSG_NOSOLUTION) { // and stays without
    IP += words;
    return true;
  }
  switch (opcode) {
  case OP_PUSHSTR: {
    // The characters start in the word after the length. They are not terminated, so the operand
    // gives their number.
    const char* characters = reinterpret_cast<const char*>(&CODE[IP + 1] + 1);
    newText().assign(characters, operand);
    push(TAG_TEXT);
    putText(SP);
    break;
  }
  case OP_IN:
  case OP_INDEX: member(opcode, operand); break;
  case OP_PUSHSETN: memberName(operand); break;
  case OP_PUSHSR: constraintRow(operand); break;
  case OP_SIZE:
    resolve(operand);
    pushNumber(SETMEMBERCOUNT[operand]);
    break;
  case OP_DUPETOS: push(TAG[SP], AUX1[SP], VAL[SP]); break;
  case OP_USER:
    SP -= operand - 1;
    if (operands(SP, operand) == KNOWN) VAL[SP] = USERPROMPT(state, operand, VAL + SP);
    poll();
    break;

  case OP_DUAL:
  case OP_RANGEU:
  case OP_RANGED: sensitivity(opcode); break;
  case OP_NONZ:
  case OP_TYPE:
  case OP_CLASS: modelProperty(opcode); break;
  case OP_STATUS:
  case OP_ITERS:
  case OP_TIME:
  case OP_OBJBND: runFigure(opcode); break;

  case OP_SPNMSCEN:
    if (state.stoch.SPMODE < 1) stop(MSG_DOMAINUSE, 0, 0, IP);
    pushNumber(state.stoch.NSCENARIOS);
    break;
  case OP_SPPRSCEN: {
    const int scenario = scenarioArgument(MSG_SCENARIOINDEX);
    // Scenarios count from 1, the store from 0.
    VAL[SP] = state.stoch.SCENARIOSTORE[scenario - 1].probability;
    TAG[SP] = TAG_NUMBER;
    break;
  }

  case OP_SPMEAN:
  case OP_SPSTDDEV:
  case OP_SPMIN:
  case OP_SPMAX: {
    refer(SP);
    if (TAG[SP] != TAG_VAR) stop(MSG_REFERENCEEXPECTED, REFERENCE_SPMEAN + opcode - OP_SPMEAN);
    if (isValueless(SP)) {
      failValueless(SP);
      break;
    }
    const SCENARIOSTATISTICS found = GETVARSOLUTION(state, AUX1[SP]);
    const double values[] = {found.mean, found.deviation, found.least, found.greatest};
    // Picks by distance from OP_SPMEAN, so the four opcodes must be numbered in the order of this
    // array.
    VAL[SP] = values[opcode - OP_SPMEAN];
    TAG[SP] = TAG_NUMBER;
    break;
  }

  case OP_FORMAT: format(); break;
  case OP_STRLEN:
    if (isMissing(SP)) break;
    use(SP);
    // A text keeps its VAL, which therefore has to hold its length already; a number is measured
    // as it would be written.
    if (TAG[SP] != TAG_TEXT) VAL[SP] = static_cast<double>(FMTDBL16G(VAL[SP]).size());
    TAG[SP] = TAG_NUMBER;
    break;
  case OP_NEWLINE:
    if (TAG[SP] == TAG_TEXT) stop(MSG_NUMBEREXPECTED);
    use(SP);
    // Fractions are cut and the number is held between 0 and 256: 0.5 gives no line break, 3.7
    // gives 3, 1000 gives 256.
    newText().assign(VAL[SP] < 1 ? 0 : static_cast<size_t>(std::min(VAL[SP], 256.0)), '\n');
    putText(SP);
    break;
  case OP_NAME:
    refer(SP);
    if (TAG[SP] == TAG_VAR || TAG[SP] == TAG_ROW) {
      const int number = AUX1[SP];
      newText() = TAG[SP] == TAG_VAR ? VARNAME(state, number, 399) : ROWNAME(state, number, 399);
      putText(SP);
    } else {
      fail(SP, MSG_REFERENCEEXPECTED, REFERENCE_NAME);
    }
    break;

  case OP_YMD2STM:
  case OP_STM2YR:
  case OP_STM2MON:
  case OP_STM2DAY:
  case OP_STM2HR:
  case OP_STM2MIN:
  case OP_STM2SEC:
  case OP_STM2DWK:
  case OP_STMNOW: date(opcode); break;

  case OP_PSHATREF:
    // The set behind the attribute is resolved before the reference is pushed, so whoever takes it
    // finds the members.
    resolve(ints(state, state.sets.ATTRSET)[operand]);
    push(TAG_ATTR, operand);
    break;
  case OP_PSHSTREF:
    resolve(operand);
    push(TAG_SET, operand);
    break;
  case OP_ROWVEC: push(TAG_ROWNAME, operand); break;
  case OP_PUSHSUBM: push(TAG_SUBMODEL, operand); break;
  case OP_PROCPTR: push(TAG_PROC, operand); break;
  case OP_PUSHDEFARG: push(TAG_OMITTED); break;
  // IP has not moved here, so the caller can still handle the opcode itself.
  default: return false;
  }
  IP += words;
  return true;
}
