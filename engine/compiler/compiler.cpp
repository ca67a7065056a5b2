/*
 * Drives a table of states over the tokens of one unit and appends the resulting instruction words
 * to INSTRLIST. COMPILER fills a fresh record from the caller's state, repeats step until the
 * record is done or holds a message, and copies the outcome back to the caller. In between, the
 * scanner, the table and the actions communicate through that record, while code and line marks go
 * straight into the program tables. The write functions append whole instructions for the actions,
 * and marks with no code behind them are dropped before the caller counts the words. The last
 * functions keep the names of rows and the lists of sets in use.
 */
#include "engine/compiler/compiler.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/compiler/actions.h"
#include "engine/core/fault.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"

namespace {

constexpr int MAXOPERATORS = 398;

struct STATEROW {
  ACTION* action;
  STATEKIND kind;
};
// Filled at compile time by including the list of states with STATE defined as an assignment. The
// additional element makes NCOMPILERSTATES itself a valid index; a number absent from the list
// would keep a null action, which step calls without a test.
constexpr auto STATETABLE = [] {
  std::array<STATEROW, NCOMPILERSTATES + 1> table{};
#define STATE(number, constant, action, kind) table[number] = {action, STATEKIND::kind};
#include "engine/compiler/state_table.inc"
#undef STATE
  return table;
}();

bool inSection(const COMPILERREC& rec) {
  return rec.INCALC || rec.INDATA || rec.ININIT || rec.INSETS;
}

// The message for a token that stands in the wrong place. What only CALC takes has its own.
int misplaced(int token, int otherwise) {
  switch (TOKENTABLE[token].kind) {
  case TC_COMMAND:
  case TC_EXPORT: return MSG_SOLVEPLACE;
  case TC_SETTING:
  case TC_CHART: return MSG_CALCONLY;
  default: return otherwise;
  }
}

// Picks the message when no admitted token was found. If text is left, it tries the tokens of a
// CALC statement: a setting written in the model section is found that way and gives MSG_CALCONLY
// instead of a plain syntax error.
int unreadable(ENGINESTATE& state, const COMPILERREC& rec) {
  if (rec.scanned.ended) return rec.PARENDEPTH > 0 ? MSG_NORIGHTPAREN : MSG_SYNTAX;
  SCANNED inCalc;
  if (!rec.INCALC) SCANTOKEN(state, TOKENSOFSTATE(ST_CALC), inCalc);
  return inCalc.found ? misplaced(inCalc.found->token, MSG_SYNTAX) : MSG_SYNTAX;
}

// Reads one token, goes to the state that it leads to and runs that state's action.
void step(ENGINESTATE& state, COMPILERREC& rec) {
  READERSTATE& reader = state.reader;
  int trace = state.io.TRACELEVEL;
  // Set before the scan, because it governs how this very token is read; COMPILER switches it off
  // again at the end.
  reader.DIGITNAMES = STATETABLE[rec.STATE].kind == STATEKIND::MEMBERNEXT;
  SCANTOKEN(state, TOKENSOFSTATE(rec.STATE), rec.scanned);
  if (trace >= 4)
    WRITELINE(state, state.io.DIVERTFILE,
              RUNTOGETHER("BACK FROM GETSYM: SYM INDEX, VAL8, KWRK200B, NERR=",
                          rec.scanned.found ? rec.scanned.found->token : 0, rec.scanned.real,
                          rec.scanned.text.substr(0, 8), rec.scanned.status));
  if (rec.scanned.status > 0) return fail(rec, rec.scanned.status);

  // What is written for statements inside a DATA, INIT or SETS section is no row of the model.
  bool marked = !rec.INSETS && !rec.ININIT && (!rec.INDATA || rec.OUTLINK);
  if (marked && rec.TOKEN != TK_NONE && reader.CURLINE > state.program.LASTLINE) writeLineMark(state, rec);
  if (!rec.scanned.found) {
    // The end of the text is a proper end only between statements, outside sections and with no
    // operator pending.
    bool between = rec.STATE == ST_STATEMENT || rec.STATE == ST_BEGIN || rec.STATE == ST_MODELCOLON;
    if (rec.scanned.ended && between && !inSection(rec) && rec.OPSTACK.empty()) return endUnit(state, rec);
    return fail(rec, unreadable(state, rec));
  }

  rec.LASTTOKEN = rec.TOKEN;
  rec.TOKEN = static_cast<TOKENCODE>(rec.scanned.found->token);
  // Cut to the width of a name, two of them could become one.
  if (rec.TOKEN == TK_NAME && rec.scanned.text.size() > NAMEWIDTH) return fail(rec, MSG_LONGNAME);
  const TOKEN& token = TOKENTABLE[rec.TOKEN];
  if (!(token.flags & INMODEL) && !inSection(rec) && !rec.OUTLINK && state.program.NOUTFUNCS == 0)
    return fail(rec, misplaced(rec.TOKEN, MSG_NOTINMODEL));
  // One token without the flag makes the whole unit unsafe; later tokens cannot restore it.
  rec.SAFE = rec.SAFE && token.flags & THREADSAFE;
  rec.OLDSTATE = rec.STATE;
  // Set before the action runs, so that the action can replace it; OLDSTATE tells the action where
  // the token came from.
  rec.STATE = static_cast<COMPILERSTATE>(rec.scanned.found->next);
  if (trace >= 4) WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER("NEW STATE:", int{rec.STATE}));

  const STATEROW& entered = STATETABLE[rec.STATE];
  // STARTED keeps this to one OP_BEGROW for each statement, with the line mark directly behind it.
  if (marked && !rec.STARTED && entered.kind == STATEKIND::OPENSROW) {
    writeInstruction(state, rec, OP_BEGROW);
    writeLineMark(state, rec);
    rec.STARTED = true;
  }
  if (trace >= 2) {
    WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER("NEXT COMPILER STATE=", int{rec.STATE}));
    PRINTB();
  }
  entered.action(state, rec);
  // Tested after the action, so one action may pass the limit before the unit fails.
  if (rec.OPSTACK.size() >= MAXOPERATORS) fail(rec, MSG_OPERATORSPACE);
}

} // namespace

// Of states that only lead on.
void goOn(ENGINESTATE&, COMPILERREC&) {}

FAILURE COMPILER(ENGINESTATE& state, int& compilerstate, int& errpos, bool& section, int& proc,
                 bool& submodel, bool& safe) {
  COMPILERREC rec;
  rec.STATE = static_cast<COMPILERSTATE>(compilerstate);
  rec.SUBMODEL = submodel;

  rec.STARTINS = state.program.NUMINS;
  state.sets.INDEXVARS.clear();
  state.sets.NINDEXVARS = 0;
  state.program.NOUTFUNCS = 0;

  while (!rec.DONE && rec.NERR == 0) step(state, rec);

  // Must come before the return: compileText takes a unit for empty when NUMINS has not moved, and
  // marks alone would hide that.
  dropLooseMarks(state, rec.STARTINS);
  state.reader.DIGITNAMES = false;
  compilerstate = rec.STATE;
  errpos = state.reader.TOKENSTART;
  section = rec.INCALC;
  proc = rec.PROC;
  submodel = rec.SUBMODEL;
  safe = rec.SAFE;
  return rec.NERR;
}

void writeInstruction(ENGINESTATE& state, COMPILERREC& rec, int opcode, std::span<const int> operands) {
  PROGRAMSTATE& program = state.program;
  // Room for the opcode and all operands is made at once, so an instruction is never written in
  // part. At NUMINS 10, two operands need 13 words, which is raised to 1000 to avoid many small
  // growths.
  int64_t needed = std::max<int64_t>(int64_t{program.NUMINS} + 1 + operands.size(), 1000);
  if (needed > program.INSTRCAP && !GROWBLK(state, program.INSTRLIST, program.INSTRCAP, needed))
    return fail(rec, MSG_COMPILERMEMORY);
  auto code = ints(state, program.INSTRLIST);
  code[++program.NUMINS] = opcode;
  for (int operand : operands) code[++program.NUMINS] = operand;
  if (opcode != OP_LINEMARK && opcode != OP_CLOSE) rec.LASTWORD = opcode;
}

void writeInstruction(ENGINESTATE& state, COMPILERREC& rec, int opcode, std::initializer_list<int> operands) {
  writeInstruction(state, rec, opcode, std::span(operands.begin(), operands.size()));
}

void writeNumber(ENGINESTATE& state, COMPILERREC& rec, double value) {
  int words[2];
  PACKDBL(value, words);
  writeInstruction(state, rec, OP_PUSHN, std::span(words));
}

void writeText(ENGINESTATE& state, COMPILERREC& rec, std::string_view text) {
  // The length comes first, then the bytes, four to a word. "MILES" has 5 bytes and takes 2 words,
  // so there are 3 operands; the 3 spare bytes are zero because the vector starts out cleared.
  std::vector<int> words(1 + (text.size() + 3) / 4);
  words[0] = int(text.size());
  if (!text.empty()) std::memcpy(&words[1], text.data(), text.size());
  writeInstruction(state, rec, OP_PUSHSTR, words);
}

void writeLineMark(ENGINESTATE& state, COMPILERREC& rec) {
  writeInstruction(state, rec, OP_LINEMARK, {state.reader.CURLINE});
  // Keeps step from marking the same line twice.
  state.program.LASTLINE = state.reader.CURLINE;
}

void dropLooseMarks(ENGINESTATE& state, int start) {
  int& last = state.program.NUMINS;
  auto code = ints(state, state.program.INSTRLIST);
  // A line mark is two words long, OP_BEGROW one. With start 20 and OP_BEGROW, OP_LINEMARK, 7
  // behind it, the position goes 21, 22, 24, past the end at 23, and NUMINS returns to 20. Any
  // other opcode stops the walk and everything is kept.
  int position = start + 1;
  while (position <= last && (code[position] == OP_LINEMARK || code[position] == OP_BEGROW))
    position += code[position] == OP_LINEMARK ? 2 : 1;
  if (position > last) last = start;
}

int newRowName(ENGINESTATE& state, std::string_view name, INDEXSETS indexsets) {
  SETSTATE& sets = state.sets;
  if (!makeRoom(state, sets.ROWNAMEDIM, sets.NROWNAMES + 1)) return 0;
  if (!INSERTNAME(state, sets.ROWNAMES, sets.NROWNAMES, name)) return 0;
  ints(state, sets.ROWNAMEDIM)[sets.NROWNAMES] = int(indexsets.size());
  // The size had to be stored first, as the move empties the list.
  if (!indexsets.empty()) sets.ROWSETS[sets.NROWNAMES] = std::move(indexsets);
  return sets.NROWNAMES;
}

// The parents of a set lie between its own start and the next set's: starts 4 and 6 give entries 4
// and 5. A set without parents is primitive and is indexed by itself.
INDEXSETS indexSets(const ENGINESTATE& state, int set) {
  auto starts = ints(state, state.sets.SETPARSTART), parents = ints(state, state.sets.PRIMPARENTS);
  INDEXSETS result;
  for (int i = starts[set]; i < starts[set + 1]; ++i) result.push_back(parents[i]);
  if (result.empty()) result = {set};
  return result;
}

bool MARKSETUSED(ENGINESTATE& state, int set, bool submodel) {
  PROGRAMSTATE& program = state.program;
  // Entry 1 belongs to the main model, so submodel n has entry n + 1.
  int entry = submodel ? program.SUBMODELCOUNT + 1 : 1;
  BLOCK<int> uses = handles(state, program.SUBMODELSETS)[entry];
  int words = ints(state, program.SUBMODELSETN)[entry];
  if (words < set) {
    // With 8 words, set 9 and 10 sets this gives 16, and words 9 to 16 are cleared below. Relies
    // on `set` being no greater than NSETS.
    int more = std::max(2 * words, state.sets.NSETS);
    if (!SIZEBLK(state, uses, more)) return false;
    handles(state, program.SUBMODELSETS)[entry] = uses;
    ints(state, program.SUBMODELSETN)[entry] = more;
    for (int i = words + 1; i <= more; ++i) ints(state, uses)[i] = 0;
  }
  ints(state, uses)[set] = set;
  return true;
}
