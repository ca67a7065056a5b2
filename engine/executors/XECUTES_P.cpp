/*
 * Runs compiled instructions on a stack machine, for the rows of a model, for calculating sections
 * and for evaluations. A stack entry has its value in VAL, its kind in TAG and in AUX1 the number
 * of its variable, text or error. Errors of operands are put off in record.DEFERRED and travel
 * with the entry until its value is needed, while stop() throws at once and run() catches.
 * Conditions and subscripts that aren't fixed yet leave a row incomplete for a later pass.
 * Complete rows go into the record with their frames and variables.
 */
#include "engine/executors/XECUTES_P.h"

#include <omp.h>

#include <algorithm>
#include <cmath>

#include "engine/core/kept.h"
#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "engine/executors/error_context.h"
#include "engine/executors/machine.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/operators.h"
#include "engine/executors/tuple_positions.h"
#include "engine/messages/display_names.h"
#include "engine/session/interrupts.h"
#include "engine/session/output.h"
#include "platform/numerics/distributions.h"
#include "platform/numerics/functions.h"

// A new stamp empties the table without touching it. When the stamp wraps round to 0, everything
// is cleared once, or else marks from long ago would count again.
void VARIABLEMARKS::markAll(const std::vector<int>& list) {
  last_ = UNORDERED;
  count_ = 0;
  if (++stamp_ == 0) {
    slots_.assign(slots_.size(), {});
    marks_.assign(marks_.size(), 0);
    stamp_ = 1;
  }
  for (size_t i = first_; i < list.size(); ++i) insert(list[i]);
}

bool VARIABLEMARKS::insert(int variable) {
  // Keeps the hash at most half full: 64 slots take 32 variables, and the 33rd makes them 256.
  // Once marks_ is in use, the hash is no longer asked.
  if (slots_.size() < 2 * (count_ + 1) && slots_.size() < MAXSLOTS) grow();
  if (!marks_.empty()) return mark(variable);
  const size_t mask = slots_.size() - 1;
  // The lowest bits of the product depend on the lowest bits of the number alone, so they are
  // shifted out.
  size_t i = (variable * 2654435769u >> 7) & mask;
  for (; slots_[i].stamp == stamp_; i = (i + 1) & mask)
    if (slots_[i].variable == variable) return false;
  slots_[i] = {stamp_, variable};
  ++count_;
  return true;
}

// After the swap, old has the former slots. Those with the current stamp move over, into the new
// hash or, from MAXSLOTS on, into the marks; the others are leftovers of earlier stamps.
void VARIABLEMARKS::grow() {
  std::vector<SLOT> old(std::max<size_t>(64, 4 * slots_.size()));
  old.swap(slots_);
  count_ = 0;
  const bool hash = slots_.size() < MAXSLOTS;
  for (const SLOT& slot : old)
    if (slot.stamp == stamp_) hash ? insert(slot.variable) : mark(slot.variable);
}

std::string FINISHED::key(int position, const int indices[], int count) {
  std::string key(reinterpret_cast<const char*>(&position), sizeof(int));
  return key.append(reinterpret_cast<const char*>(indices), count * sizeof(int));
}

// A key is the row's position in the code and its indices. A named row with two indices has a
// frame of four numbers, set, set, index, index, and the last two enter the key. DECLARED is a
// chain of position, count and that many indices, so each count leads to the next entry.
void FINISHED::add(const RUNREC& run) {
  keys_.reserve(keys_.size() + run.ROWS.size());
  for (int begin = 0; const FOUNDROW& row : run.ROWS) {
    int count = row.frameend - begin;
    if (row.ROWNAMENO > 0) count /= 2; // the sets of its indices come first
    keys_.insert(key(row.HROWCODE, run.FRAMES.data() + row.frameend - count, count));
    begin = row.frameend;
  }
  for (size_t i = 0; i < run.DECLARED.size(); i += 2 + run.DECLARED[i + 1])
    keys_.insert(key(run.DECLARED[i], run.DECLARED.data() + i + 2, run.DECLARED[i + 1]));
}

MACHINE::MACHINE(ENGINESTATE& state, BLOCK<int> code, RUNKIND kind)
    : state(state), code_(code), kind_(kind), MODE(kind != MODELRUN),
      columns_(kind == MODELRUN ? LOOPCOLUMNS::UNKNOWNS : LOOPCOLUMNS::VALUES), CODE(nullptr, 0),
      VARSTATE(nullptr, 0), VARLEVEL(nullptr, 0), SETPARSTART(nullptr, 0), SETATTRSTART(nullptr, 0),
      SETMEMBERCOUNT(nullptr, 0), SETDEFINED(nullptr, 0), VARPOINT(nullptr, 0), VARANSWER(nullptr, 0) {
  if (kind == SECTIONRUN) loops.indexer = &state;
  marks_.variables = state.vars.NUMVAR;
  refresh();
}

// These are views into storage of the state, so they must be taken anew after whatever may move
// it, such as resolving a set. The constructor starts with empty ones and relies on this call.
void MACHINE::refresh() {
  CODE = ints(state, code_);
  VARSTATE = ints(state, state.vars.VARSTATE);
  VARLEVEL = ints(state, state.vars.VARLEVEL);
  VARPOINT = reals(state, state.vars.VARPOINT);
  VARANSWER = chars(state, state.vars.VARANSWER);
  SETPARSTART = ints(state, state.sets.SETPARSTART);
  SETATTRSTART = ints(state, state.sets.SETATTRSTART);
  SETMEMBERCOUNT = ints(state, state.sets.SETMEMBERCOUNT);
  elements_.refresh(state);
  SETDEFINED = ints(state, state.sets.SETDEFINED);
  loops.refresh(state);
}

// A stopped run hands out no rows and no objective, but STATUS and ERRINFO remain. VAL[1] can
// still be read at the end because endStatement() resets SP and leaves the values. Variables noted
// for a row that wasn't kept are cut off.
void MACHINE::run(int first, int last) {
  endStatement();
  record.DEFERRED.clear();
  try {
    switch (kind_) {
    case MODELRUN: execute<MODELRUN>(first, last); break;
    case SECTIONRUN: execute<SECTIONRUN>(first, last); break;
    case EVALUATION: execute<EVALUATION>(first, last); break;
    }
  } catch (const STOPPED&) {
    record.ROWS.clear();
    record.OBJLOCAL = 0;
  }
  record.RESULT = VAL[1];
  record.ROWVARS.resize(record.ROWS.empty() ? 0 : record.ROWS.back().varsend);
}

void MACHINE::stop(int status, int arg1, int arg2, int arg3) {
  record.STATUS = status;
  record.ERRINFO = {};
  record.ERRINFO.args[1] = arg1;
  record.ERRINFO.args[2] = arg2;
  record.ERRINFO.args[3] = arg3;
  throw STOPPED{};
}

void MACHINE::stop(int status, ERRCTX about) {
  record.STATUS = status;
  record.ERRINFO = std::move(about);
  throw STOPPED{};
}

// AUX1 counts the deferred errors from 1. The subject of an undefined value is a variable if
// positive and a row name if negative, which is how failRow() passes it.
void MACHINE::raise(int entry) {
  const DEFERREDERROR& error = record.DEFERRED[AUX1[entry] - 1];
  record.LINE = error.line;
  record.STATUS = error.status == MSG_NOSOLUTION && !needsanswers ? int{MSG_ILLDEFINED} : error.status;
  record.ERRINFO = {};
  std::copy(std::begin(error.args), std::end(error.args), record.ERRINFO.args);
  std::copy(std::begin(error.values), std::end(error.values), record.ERRINFO.values);
  record.ERRINFO.zeros = true;
  if (record.STATUS == MSG_ILLDEFINED) {
    const int subject = error.args[2];
    record.ERRINFO.text =
        subject > 0 ? VARNAME(state, subject) : GETNAME(state, state.sets.ROWNAMES, -subject);
  }
  throw STOPPED{};
}

// An error comes before a value that is merely missing.
int MACHINE::worse(int error, int other) const {
  // Of two errors that are equally grave, the first stays.
  auto missing = [&](int number) { return record.DEFERRED[number - 1].status == MSG_NOSOLUTION; };
  return error == 0 || (missing(error) && !missing(other)) ? other : error;
}

// Turns an entry without a value into a deferred error. AUX1 is a row under TAG_ROW and a variable
// otherwise. A MSG_NOSOLUTION set here still becomes MSG_ILLDEFINED in raise() when needsanswers
// is off.
void MACHINE::failValueless(int entry) {
  const int subject = AUX1[entry];
  lackssolution = lackssolution || TAG[entry] == TAG_ROW || VARSTATE[subject] < VS_ASK;
  if (TAG[entry] == TAG_ROW) return failRow(entry, ints(state, state.rows.ROWNAMENO)[subject]);
  if (VARSTATE[subject] < VS_ASK && VARANSWER[subject] == ANSWER_NONE && !mayget)
    fail(entry, MSG_ILLDEFINED, VALUE_UNGIVEN, subject);
  else
    fail(entry, MSG_NOSOLUTION, VALUE_UNSOLVED, subject);
}

void MACHINE::failRow(int entry, int name) {
  if (needsanswers || state.solution.OWNSOLVES > 0)
    fail(entry, MSG_NOSOLUTION, VALUE_UNSOLVED, -name);
  else
    fail(entry, MSG_ILLDEFINED, VALUE_UNGIVEN, -name);
}

// 0 AND anything is 0, and 1 OR anything is 1, so a side that lacks its value doesn't matter when
// the other one decides. If both sides lack it, or neither, the operator goes on through
// operands(). An error deferred for the lacking side stays in the list, but the result no longer
// points to it.
bool MACHINE::settles(int opcode, int entry) {
  auto lacks = [&](int side) { return isMissing(side) || statusOf(side) == MSG_ILLDEFINED; };
  const bool first = lacks(entry), second = lacks(entry + 1);
  const int other = first ? entry + 1 : entry;
  if (first == second || !decides(other, opcode == OP_OR)) return false;
  TAG[entry] = TAG_NUMBER;
  return true;
}

// As operands(), except that with needsanswers off a missing value in a subscript counts as
// undefined, with the same subject.
MACHINE::OPERANDS MACHINE::subscripts(int entry, int count) {
  const OPERANDS found = operands(entry, count);
  if (statusOf(entry) == MSG_NOSOLUTION && !needsanswers)
    fail(entry, MSG_ILLDEFINED, VALUE_UNSOLVED, record.DEFERRED[AUX1[entry] - 1].args[2]);
  return found;
}

// What stands in the wrong kind of section, or is no instruction at all.
void MACHINE::unsupported(int opcode) {
  const OPCODEROW* row = FINDOPCODE(opcode);
  if (row && MODE) stop(MSG_CALCASSIGNMENT);
  // Within a parallel region no line is written, because the output belongs to the state that the
  // threads share.
  if (omp_in_parallel()) stop(MSG_UNEXPECTED);
  WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER("Unsupported function code: ", opcode));
  stop(MSG_UNEXPECTED);
}

// A loop may fail in the same way for every member: that is one error.
void MACHINE::fail(int entry, int status, int arg1, int arg2, double value) {
  DEFERREDERROR error = {status, {0, arg1, arg2}, {0, value}, record.LINE};
  auto same = [&](const DEFERREDERROR& other) {
    return other.status == status && other.args[1] == arg1 && other.args[2] == arg2 &&
           other.values[1] == value && other.line == error.line;
  };
  // Only the last error is compared, so a repeated one must follow directly to be left out. Either
  // way the list's size is then the error's number, counted from 1.
  if (record.DEFERRED.empty() || !same(record.DEFERRED.back())) record.DEFERRED.push_back(error);
  TAG[entry] = TAG_ERROR;
  AUX1[entry] = int(record.DEFERRED.size());
  VAL[entry] = 0;
}

void MACHINE::poll() {
  if (int reason = POLLINTERRUPT(state)) stop(STOPMESSAGE(reason));
}

// Resolving may move the storage behind the views, hence the refresh. Whoever calls this must read
// sizes and starts of the set afterwards, not before.
void MACHINE::resolve(int set) {
  if (SETDEFINED[set] >= 1) return;
  if (RESOLVEOBJECT(state, set) != 0) stop(MSG_REPORTED);
  refresh();
}

// Merges the tags of the entries into the first one. Text and attributes stop the run, a missing
// value becomes an error, and an error outweighs a variable that isn't fixed. A 3 and an unfixed
// variable give UNFIXED.
MACHINE::OPERANDS MACHINE::operands(int entry, int count) {
  int numbers = 0; // as almost always
  while (numbers < count && TAG[entry + numbers] == TAG_NUMBER) ++numbers;
  if (numbers == count) {
    TAG[entry] = TAG_NUMBER; // without operands, too
    AUX1[entry] = -1;
    return KNOWN;
  }
  bool open = false;
  int error = 0;
  for (int i = entry; i < entry + count; ++i) {
    if (isValueless(i)) failValueless(i);
    if (TAG[i] == TAG_ERROR) {
      error = worse(error, AUX1[i]);
    } else if (TAG[i] == TAG_TEXT || TAG[i] < TAG_UNFIXED) {
      stop(TAG[i] == TAG_ATTR ? MSG_ATTRIBUTEUSE : MSG_TEXTARITHMETIC);
    } else if (unfixed(i)) {
      open = true;
    }
  }
  TAG[entry] = error ? TAG_ERROR : open ? TAG_UNFIXED : TAG_NUMBER;
  AUX1[entry] = error ? error : -1;
  return error ? SPOILT : open ? UNFIXED : KNOWN;
}

// Which variables a row has.
void MACHINE::noteVariable(int variable) {
  // Uses in conditions and subscripts don't count, nor do variables in state VS_ASK or VS_DATA.
  // REFERENCES goes up with each use that passes, whereas ROWVARS takes a variable once per row.
  if (!INROW || CONDDEPTH > 0 || SUBDEPTH > 0 || VARSTATE[variable] == VS_ASK ||
      VARSTATE[variable] == VS_DATA || !noted())
    return;
  ++record.REFERENCES;
  if (marks_.add(variable, record.ROWVARS)) record.ROWVARS.push_back(variable);
}

void MACHINE::readVariable(int variable) {
  if (VARSTATE[variable] < VS_FIXED) unknown = true;
  if (needsanswers) VAL[SP] = valueOf(variable);
}

// Cuts the loop's steps into adjoining ranges: 10 steps in 3 shares give 1 to 3, 4 to 6 and 7 to
// 10. The product is taken in 64 bits, as steps times number can exceed an int. Setting place_
// keeps later loops from being cut as well.
void MACHINE::beginShare() {
  const int64_t steps = loops.innermost().steps;
  loops.visit(int(steps * (share.number - 1) / share.shares) + 1, int(steps * share.number / share.shares));
  place_ = INSIDE;
}

void MACHINE::element(int place, int set) {
  resolve(set);
  // A primitive set lists no parents but still takes one subscript.
  const int indices = SETPARSTART[set + 1] - SETPARSTART[set], count = std::max(1, indices);
  int variable = 0;
  SP -= count - 1;
  switch (subscripts(SP, count)) {
  case SPOILT: return;
  // The variable can't be chosen before its subscripts are fixed, so the row waits for a later
  // pass.
  case UNFIXED:
    INCOMPLETE = true;
    record.UNFINISHED = true;
    return;
  case KNOWN: variable = elements_.find(place, set, VAL + SP, loops);
  }
  if (variable < 1) return fail(SP, MSG_ATTRIBUTESUBSCRIPT, set, place);
  TAG[SP] = TAG_VAR;
  AUX1[SP] = variable;
  VAL[SP] = kind_ == SECTIONRUN ? valueOf(variable) : VARPOINT[variable];
  if (kind_ == MODELRUN) noteVariable(variable);
  if (kind_ == EVALUATION) readVariable(variable);
}

// The result replaces the first argument; without arguments SP moves up to a fresh entry, which
// then needs its tag. NaN from a routine means that the arguments were bad, and for a distribution
// the offending one is reported with its value.
void MACHINE::function(int opcode, int count) {
  const NUMERICFUNCTION* row = FUNCTIONBYOPCODE(opcode);
  SP -= count - 1;
  if (count > 0 && operands(SP, count) != KNOWN) return;
  const double value = (searches ? row->search : row->routine)(VAL + SP, count);
  if (!std::isnan(value)) {
    VAL[SP] = value;
    if (count == 0) TAG[SP] = TAG_NUMBER;
    return;
  }
  const int bad = row->distribution ? BADDISTARGUMENT(row->distribution, row->kind, VAL + SP) : -1;
  if (bad >= 0)
    fail(SP, MSG_DISTRIBUTIONPARAMETER, 0, 0, VAL[SP + bad]);
  else
    fail(SP, MSG_ARITHMETIC);
}

// Strings are reused from statement to statement: endStatement() sets ntexts_ back to 0 and leaves
// them in place. putText() refers to the newest one, so it must come right after the text is made.
std::string& MACHINE::newText() {
  if (ntexts_ == int(texts_.size())) texts_.emplace_back();
  std::string& text = texts_[ntexts_++];
  text.clear();
  return text;
}

void MACHINE::putText(int entry) {
  TAG[entry] = TAG_TEXT;
  AUX1[entry] = ntexts_ - 1;
  VAL[entry] = double(CHARACTERCOUNT(texts_[ntexts_ - 1]));
}

void MACHINE::joinTexts(int opcode) {
  if (opcode == OP_ADD) {
    // The sum is complete before newText() is called, since that can grow the pool in which the
    // operands lie.
    std::string joined = text(SP) + text(SP + 1);
    newText() = std::move(joined);
    return putText(SP);
  }
  const int holds = TEXTRELATION(opcode, text(SP), text(SP + 1));
  if (holds < 0) stop(MSG_TEXTARITHMETIC);
  TAG[SP] = TAG_NUMBER;
  AUX1[SP] = -1;
  VAL[SP] = holds;
}

// First drops the variables that an unkept row left behind, so that the marks start where this
// row's own variables do. STMTPOS is provisional, because OP_ROWNAME moves it behind the name.
void MACHINE::beginRow() {
  record.ROWVARS.resize(record.ROWS.empty() ? 0 : record.ROWS.back().varsend);
  marks_.clear(record.ROWVARS.size());
  rows_.clear();
  STMTPOS = IP;
  STMTNO = 0;
  record.DEFERRED.clear();
  INROW = true;
  INCOMPLETE = false;
}

// A condition over a variable without a value yet is taken as false, and the run comes back in a later pass.
void MACHINE::endCondition() {
  --CONDDEPTH;
  if (isValueless(SP)) failValueless(SP);
  // With the condition set to 0 this member is passed over and the loop goes on. At SP 1 there is
  // no entry below that could carry the error.
  if (TAG[SP] == TAG_ERROR && SP > 1) { // of a loop in an expression, whose value has the error then
    AUX1[SP - 1] = worse(TAG[SP - 1] == TAG_ERROR ? AUX1[SP - 1] : 0, AUX1[SP]);
    TAG[SP - 1] = TAG_ERROR;
    TAG[SP] = TAG_NUMBER;
    VAL[SP] = 0;
  }
  use(SP);
  if (!unfixed(SP)) return;
  // Only the first open condition of a run leaves its row name and place.
  if (!record.UNFINISHED) {
    record.ERRINFO.args[2] = STMTNO;
    record.ERRINFO.args[3] = IP;
  }
  record.UNFINISHED = true;
  TAG[SP] = TAG_NUMBER;
  VAL[SP] = 0;
  // Within a row just that row is put off; outside, whatever the current @FOR level would generate
  // is in doubt.
  if (INROW)
    INCOMPLETE = true;
  else
    known_[FORLEVEL] = false;
}

// Whether it is known already that an @IF's condition holds, or that it doesn't.
bool MACHINE::decides(int entry, bool holds) const {
  return (TAG[entry] == TAG_NUMBER || TAG[entry] == TAG_VAR) && !unfixed(entry) && !isValueless(entry) &&
         (VAL[entry] != 0) == holds;
}

void MACHINE::endStatement() {
  SP = 0;
  ntexts_ = 0;
  INROW = false;
}

// In a model, a row is kept if it is complete and not finished before. OBJLOCAL counts rows from
// 1, so 0 means that there is no objective yet, and a second one stops the run. In other runs
// assignments have been dealt with at OP_SUB, so a row below ROW_DECL is an error here.
void MACHINE::endRow(int kind) {
  if (MODE) {
    if (kind < ROW_DECL) stop(MSG_CALCASSIGNMENT);
  } else if (kind < ROW_DECL && !INCOMPLETE && !isFinished()) {
    if (SP >= 1) use(SP);
    if (kind == ROW_MAX || kind == ROW_MIN) {
      if (record.OBJLOCAL) stop(MSG_SECONDOBJECTIVE);
      record.OBJLOCAL = int(record.ROWS.size()) + 1;
    }
    // A named row gets one set for each index: a loop over a set with parents A and B adds A and
    // B, one over a primitive set adds the set itself. FINISHED::add() halves the frame on the
    // strength of this.
    if (STMTNO > 0) {
      auto parents = ints(state, state.sets.PRIMPARENTS);
      for (int level = 1; level <= loops.depth(); ++level) {
        const int set = loops.set(level), first = SETPARSTART[set], end = SETPARSTART[set + 1];
        if (first == end) record.FRAMES.push_back(set);
        for (int i = first; i < end; ++i) record.FRAMES.push_back(parents[i]);
      }
    }
    record.FRAMES.insert(record.FRAMES.end(), loops.INDEXSTACK + 1, loops.INDEXSTACK + 1 + loops.NINDEX);
    record.ROWS.push_back({kind, STMTPOS, STMTNO, int(record.FRAMES.size()), int(record.ROWVARS.size())});
  }
  endStatement();
}

void MACHINE::store(int variable, double value) {
  if (!std::isfinite(value)) stop(MSG_ARITHMETIC);
  VARPOINT[variable] = value;
  VARSTATE[variable] = VS_DATA;
  VARLEVEL[variable] = 0;
}

// store() refuses NaN, so it gets a 0 to set state and level, and the NaN follows.
void MACHINE::storeMissing(int variable) {
  store(variable, 0);
  VARPOINT[variable] = NAN;
}

// Target and value stand on the stack.
void MACHINE::assign() {
  // A missing value may be assigned, unlike a text or an attribute. The value also goes to VAL[1],
  // from which run() takes its RESULT once the stack is empty.
  const bool missing = isMissing(SP);
  if (!missing) {
    use(SP);
    if (TAG[SP] == TAG_TEXT || TAG[SP] < TAG_UNFIXED) stop(MSG_TEXTARITHMETIC);
  }
  refer(SP - 1);
  if (TAG[SP - 1] != TAG_VAR) stop(MSG_CALCASSIGNMENT);
  missing ? storeMissing(AUX1[SP - 1]) : store(AUX1[SP - 1], VAL[SP]);
  VAL[1] = VAL[SP];
  endStatement();
}

// Runs as much of a long loop as can be run by columns; the ordinary way does the rest.
void MACHINE::runColumns() {
  if (INCOMPLETE || !columns_.begin(state, CODE, IP, loops)) return;
  // A section may still have to resolve the sets that the columns use, and this must happen before
  // their variables are looked up.
  if (kind_ == SECTIONRUN)
    for (int set : columns_.sets()) resolve(set);
  while (columns_.next(state, CODE, loops)) {
    if (kind_ == MODELRUN) noteColumns();
    for (const auto& assignment : columns_.assignments()) {
      const int* variable = columns_.variables(assignment.target);
      const double* value = columns_.values(assignment);
      for (int i = 0; i < columns_.count(); ++i) store(variable[i], value[i]);
    }
    if (columns_.isKnown())
      columns_.addTo(VAL[SP]);
    else
      TAG[SP] = TAG_UNFIXED;
    // One block covers many members, so the poll comes after 64 blocks instead of 1024 jumps.
    if ((++jumps_ & 63) == 0) poll();
  }
  if (columns_.line()) record.LINE = columns_.line();
}

// The variables in the order in which the members have them.
void MACHINE::noteColumns() {
  // For a loop over X(I) + Y(I) this notes X(1), Y(1), X(2), Y(2), as the ordinary way would, and
  // not column by column.
  for (int i = 0; i < columns_.count(); ++i)
    for (const LOOPCOLUMNS::STEP& step : columns_.row())
      noteVariable(step.kind == LOOPCOLUMNS::STEP::VARIABLE ? step.place
                                                            : columns_.variables(step.column)[i]);
}

// The common instructions work on copies of IP and SP that the compiler can keep in registers; whatever is
// called for the others works on the members.
template <RUNKIND KIND>
void MACHINE::execute(int first, int last) {
  constexpr bool SECTION = KIND != MODELRUN;
  int ip = first, sp = 0;
  // Hands ip and sp to the members and takes them back afterwards. A routine that moves IP or SP
  // must go through here, or its change would be lost.
  auto call = [&](auto routine) __attribute__((always_inline)) {
    IP = ip;
    SP = sp;
    routine();
    ip = IP;
    sp = SP;
  };
  // The operands of an operator, whose result takes the first one's place. True: compute.
  auto two = [&]() __attribute__((always_inline)) {
    --sp;
    const int a = TAG[sp], b = TAG[sp + 1];
    if (a == TAG_NUMBER && b == TAG_NUMBER) return true;
    // Outside a model run a variable that has a value is as good as a number. NaN stands for a
    // missing one and takes the slow way below.
    if (SECTION && (a == TAG_NUMBER || a == TAG_VAR) && (b == TAG_NUMBER || b == TAG_VAR) &&
        !std::isnan(VAL[sp]) && !std::isnan(VAL[sp + 1])) {
      TAG[sp] = TAG_NUMBER;
      return true;
    }
    if (KIND != SECTIONRUN && a == TAG_TEXT && b == TAG_TEXT) {
      call([&] { joinTexts(CODE[ip]); });
      return false;
    }
    const int opcode = CODE[ip];
    // Settling is tried first, as operands() would turn the missing side into an error. An UNFIXED
    // pair is computed too, and its tag tells that the number isn't final.
    return ((opcode == OP_AND || opcode == OP_OR) && settles(opcode, sp)) || operands(sp, 2) != SPOILT;
  };
  auto jump = [&]() __attribute__((always_inline)) {
    // Code without jumps ends by itself, so it is enough to poll here, and every 1024th time keeps
    // it cheap.
    if ((++jumps_ & 1023) == 0) call([&] { poll(); });
    ip = JUMPTARGET(CODE, ip + 1);
  };
#define OPERATOR(name, expression)                                                                           \
  case name:                                                                                                 \
    if (two()) {                                                                                             \
      const double a = VAL[sp], b = VAL[sp + 1];                                                             \
      VAL[sp] = expression;                                                                                  \
    }                                                                                                        \
    ++ip;                                                                                                    \
    break;

  while (ip <= last) {
    // Enough for instructions that push a single entry; OP_PUSHZ pushes several and tests for
    // itself.
    if (sp >= STACKSIZE) stop(MSG_STACKOVERFLOW);
    const int opcode = CODE[ip];
    switch (opcode) {
    case OP_LINEMARK:
      record.LINE = CODE[ip + 1];
      ip += 2;
      break;
    case OP_CLOSE:
    case OP_SCALARMARK: ip += 2; break;
    case OP_BEGSUBSCR:
      ++SUBDEPTH;
      ++ip;
      break;
    case OP_ENDSUBSCR:
      --SUBDEPTH;
      ++ip;
      break;
    case OP_NOP:
    case OP_BEGINGEN:
    case OP_STOPGEN:
    case OP_CONVEXROW:
    case OP_QCONVEXROW:
    case OP_CONCAVEROW: ++ip; break;

    case OP_PUSHN:
      ++sp;
      VAL[sp] = UNPACKDBL(&CODE[ip + 1]);
      TAG[sp] = TAG_NUMBER;
      ip += 3;
      break;
    case OP_PUSHV: {
      const int variable = CODE[ip + 1];
      ++sp;
      VAL[sp] = KIND == SECTIONRUN ? valueOf(variable) : VARPOINT[variable];
      TAG[sp] = TAG_VAR;
      AUX1[sp] = variable;
      if (KIND == MODELRUN) noteVariable(variable);
      if (KIND == EVALUATION) call([&] { readVariable(variable); });
      ip += 2;
      break;
    }
    case OP_PUSHX:
      ++sp;
      VAL[sp] = loops.INDEXSTACK[CODE[ip + 1]];
      TAG[sp] = TAG_NUMBER;
      ip += 2;
      break;
    case OP_PUSHATX:
      if (!tuple) unsupported(opcode);
      ++sp;
      VAL[sp] = tuple[CODE[ip + 1] - 1];
      TAG[sp] = TAG_NUMBER;
      ip += 2;
      break;
    case OP_PUSHS: {
      const int place = CODE[ip + 1], set = CODE[ip + 2];
      call([&] { element(place, set); });
      ip += 3;
      break;
    }
    case OP_PUSHZ:
      if (sp + CODE[ip + 1] >= STACKSIZE + 1) stop(MSG_STACKOVERFLOW);
      for (int i = CODE[ip + 1]; i > 0; --i) {
        ++sp;
        VAL[sp] = 0;
        TAG[sp] = TAG_NUMBER;
      }
      ip += 2;
      break;
    case OP_PUSHINF:
      ++sp;
      VAL[sp] = ENGINEINF;
      TAG[sp] = TAG_NUMBER;
      ++ip;
      break;

    case OP_SETUP:
      // The members must be known before the loop opens, and resolve() renews the views that the
      // loop reads.
      call([&] { resolve(CODE[ip + 1]); });
      if (!loops.open(state, CODE, ip)) stop(MSG_STACKOVERFLOW);
      if (KIND == MODELRUN && share.shares > 1 && place_ == BEFORE) beginShare();
      // Columns need a long loop and, below it on the stack, a total that is still a plain number.
      // With an empty stack only a section qualifies, where the loop consists of assignments.
      if (KIND != EVALUATION && loops.innermost().steps >= LOOPCOLUMNS::LEASTMEMBERS &&
          (sp > 0 ? TAG[sp] == TAG_NUMBER : KIND == SECTIONRUN))
        call([&] { runColumns(); });
      ip += 2;
      break;
    case OP_GETNEXT: ip = loops.next() ? ip + 2 : JUMPTARGET(CODE, ip + 1); break;
    case OP_POPSET:
      loops.close();
      if (KIND == MODELRUN && loops.depth() == 0 && place_ == INSIDE) place_ = BEHIND;
      ++ip;
      break;
    case OP_GOTO: jump(); break;
    case OP_IFGOTO: {
      if (TAG[sp] != TAG_NUMBER && operands(sp, 1) == SPOILT) raise(sp);
      // In a model the condition counts only if nothing before it was left open, in the row or at
      // this @FOR level. Otherwise the member is skipped for now and the total becomes unfixed.
      const bool known = SECTION || (INROW ? !INCOMPLETE : known_[FORLEVEL]);
      const bool holds = VAL[sp--] != 0 && known;
      if (!known && sp > 0) TAG[sp] = TAG_UNFIXED; // nor is what the loop has computed so far
      if (holds)
        ip += 2;
      else
        jump();
      break;
    }
    case OP_BEGCND:
      // With an empty stack no entry points to a deferred error any more, so the list can start
      // anew.
      if (sp == 0) record.DEFERRED.clear();
      ++CONDDEPTH;
      ++ip;
      break;
    case OP_ENDCND:
      call([&] { endCondition(); });
      ++ip;
      break;

    case OP_BEGROW:
      call([&] { beginRow(); });
      ++ip;
      break;
    case OP_ROWNAME:
      STMTNO = CODE[ip + 1];
      ip += 2;
      STMTPOS = ip;
      break;
    case OP_ENDROW:
      if (KIND == EVALUATION) {
        // An evaluation ends with its row, and position is then behind both numbers of this
        // instruction.
        position = ip + 2;
        if (sp > 0) use(1);
        return;
      }
      call([&] { endRow(CODE[ip + 1]); });
      ip += 2;
      break;
    case OP_BEGFOR:
      if (FORLEVEL == 32) stop(MSG_NESTEDFOR, 0, 0, ip);
      // An inner @FOR inherits the doubt of the outer one; a doubt of its own ends with its level.
      known_[FORLEVEL + 1] = known_[FORLEVEL];
      ++FORLEVEL;
      INROW = false;
      ++ip;
      break;
    case OP_ENDFOR:
      --FORLEVEL;
      INCOMPLETE = false;
      ++ip;
      break;

    case OP_SUB:
      // An assignment is compiled as a difference that ends its statement.
      if (KIND == SECTIONRUN) {
        // X = 5 in a section pushes X and 5, subtracts, and ends a row of kind ROW_EQ. Line marks
        // in between are skipped, two numbers each. After the assignment ip goes past OP_ENDROW,
        // which would otherwise stop the run with MSG_CALCASSIGNMENT.
        int next = ip + 1;
        while (next < last && CODE[next] == OP_LINEMARK) next += 2;
        if (next < last && CODE[next] == OP_ENDROW && CODE[next + 1] == ROW_EQ) {
          call([&] { assign(); });
          ip = next + 2;
          break;
        }
      }
      if (two()) VAL[sp] -= VAL[sp + 1];
      ++ip;
      break;
      SIMPLEOPERATORS(OPERATOR)
    case OP_NEGATE:
      // Subtracted from 0, because a plain minus would turn 0 into a negative zero.
      if (operands(sp, 1) != SPOILT) VAL[sp] = 0 - VAL[sp];
      ++ip;
      break;
    case OP_NOT:
      if (operands(sp, 1) != SPOILT) VAL[sp] = VAL[sp] == 0;
      ++ip;
      break;
    case OP_THEN: // what the condition rules out is passed over, with a 0 in its place
    case OP_ELSE:
      // At OP_THEN the condition is on top, at OP_ELSE the first branch lies above it. If it is 0,
      // OP_THEN jumps and only the second branch is computed; if it is open, both are.
      if (!decides(opcode == OP_THEN ? sp : sp - 1, opcode == OP_ELSE)) {
        ip += 2;
        break;
      }
      ++sp;
      VAL[sp] = 0;
      TAG[sp] = TAG_NUMBER;
      ip = JUMPTARGET(CODE, ip + 1);
      break;
    case OP_IF: {
      sp -= 2;
      // The chosen branch is copied with its tag, so an error in the other one is dropped. A
      // condition that isn't KNOWN passes its own tag on as the result.
      if (operands(sp, 1) == KNOWN) {
        const int branch = VAL[sp] != 0 ? sp + 1 : sp + 2;
        VAL[sp] = VAL[branch];
        TAG[sp] = TAG[branch];
        AUX1[sp] = AUX1[branch];
      }
      ++ip;
      break;
    }

    default:
      if (const NUMERICFUNCTION* row = FUNCTIONBYOPCODE(opcode)) {
        // A negative number of arguments means that the count follows the opcode in the code,
        // which makes the instruction two numbers long.
        const int count = row->arguments < 0 ? CODE[ip + 1] : row->arguments;
        call([&] { function(opcode, count); });
        ip += row->arguments < 0 ? 2 : 1;
        break;
      }
      call([&] {
        if (query(opcode)) return;
        if (KIND == EVALUATION   ? !output(opcode)
            : KIND == SECTIONRUN ? !command(opcode)
                                 : !declaration(opcode))
          unsupported(opcode);
      });
    }
  }
  position = ip;
  if (KIND == EVALUATION && sp > 0) use(1);
#undef OPERATOR
}

RUNREC XECUTES_P(ENGINESTATE& state, int first, int last, bool section, const FINISHED& finished,
                 RUNSHARE share) {
  MACHINE machine(state, state.program.INSTRLIST, section ? SECTIONRUN : MODELRUN);
  machine.share = share;
  machine.finished = &finished;
  machine.run(first, last);
  return std::move(machine.record);
}

namespace {
FAILURE runSection(ENGINESTATE& state, BLOCK<int> code, int first, int last) {
  MACHINE machine(state, code, SECTIONRUN);
  machine.run(first, last);
  const RUNREC& run = machine.record;
  // The error is kept in the machine's record, so it goes to the state before the machine is gone.
  // The line is passed on after a success, too.
  if (run.STATUS != 0) PUTERRORCONTEXT(state, run.ERRINFO);
  if (run.LINE != 0) state.errors.ERRLINE = run.LINE;
  return run.STATUS;
}
} // namespace

FAILURE XECUTEPROC(ENGINESTATE& state, int first, int last) {
  return runSection(state, state.program.INSTRLIST, first, last);
}

FAILURE XECUTESECTION(ENGINESTATE& state, int section) {
  constexpr int DEEPEST = 100;
  // SECTDEPTH counts the sections that run within one another. With 100 under way the next one is
  // refused before its code starts.
  if (state.program.SECTDEPTH >= DEEPEST) {
    state.errors.ERRARG[1] = DEEPEST;
    return MSG_RECURSION;
  }
  const KEPT depth(state.program.SECTDEPTH, state.program.SECTDEPTH + 1);
  auto start = ints(state, state.program.SECTSTART);
  // The last position is included in the run, hence the 1 less: starts of 10 and 25 give 10 to 24.
  return runSection(state, state.program.HSECTIONCODE, start[section], start[section + 1] - 1);
}
