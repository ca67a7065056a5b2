#include "engine/compiler/compiler.h"

#include <algorithm>
#include <cstring>

#include "engine/compiler/section_actions.h"
#include "engine/compiler/statement_actions.h"
#include "engine/core/fault.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"

namespace {

constexpr int MAXOPERATORS = 398;

// What happens when a state is entered; the others only lead on.
void runAction(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  switch (rec.STATE) {
  case ST_STATEMENT: return endStatement(work, state, rec);
  case ST_END: return endModel(work, state, rec);
  case ST_SIGN: return readSign(work, state, rec);
  case ST_OPERAND: return readOperand(work, state, rec);
  case ST_OPERATOR: return readOperator(work, state, rec);
  case ST_OBJECTIVE: return readObjective(work, state, rec);
  case ST_RELATION: return readRelation(work, state, rec);
  case ST_CALL:
  case ST_WARN: return openCall(work, state, rec);
  case ST_SUBSCRIPT: return openSubscripts(work, state, rec);
  case ST_COMMA: return readComma(work, state, rec);
  case ST_CLOSE: return readClose(work, state, rec);
  case ST_SIZE: return readSize(work, state, rec);
  case ST_INSET: return openMembership(work, state, rec);
  case ST_INDEXFNFIRST: return openIndexFn(work, state, rec);
  case ST_INDEXFNNAME:
  case ST_TEXT: return readIndexFnPart(work, state, rec);
  case ST_SETCONDITION: return openSetCondition(work, state, rec);
  case ST_POSITION: return readPosition(work, state, rec);

  case ST_LOOP: return openLoop(work, state, rec);
  case ST_FOR: return openFor(work, state, rec);
  case ST_LOOPSET: return readLoopSet(work, state, rec);
  case ST_INDEXOPEN: return openIndexList(work, state, rec);
  case ST_INDEXNAME: return readIndexName(work, state, rec);
  case ST_INDEXCLOSE: return closeIndexList(work, state, rec);
  case ST_CONDITION: return openCondition(work, state, rec);
  case ST_COLON: return readColon(work, state, rec);
  case ST_IFC: return openIf(work, state, rec);
  case ST_ELSE: return readElse(work, state, rec);
  case ST_WHILE: return openWhile(work, state, rec);
  case ST_BREAK: return readBreak(work, state, rec);

  case ST_ROWOPEN: return openRowName(work, state, rec);
  case ST_ROWNAME: return readRowName(work, state, rec);
  case ST_ROWCLOSE: return writeLineMark(work, state, rec);
  case ST_TITLETEXT:
  case ST_MODELNAME: return readTitle(work, state, rec);
  case ST_CALC: return openCalc(work, state, rec);
  case ST_ENDCALC:
  case ST_ENDPROCEDURE: return closeCalc(work, state, rec);
  case ST_PROCEDURE: return openProcedure(work, state, rec);
  case ST_PROCNAME: return nameProcedure(work, state, rec);
  case ST_SUBMODEL: return openSubmodel(work, state, rec);
  case ST_SUBMODELNAME: return nameSubmodel(work, state, rec);
  case ST_ENDSUBMODEL: return closeSubmodel(work, state, rec);
  case ST_POSD: return openPosd(work, state, rec);
  case ST_POSDNAME: return readPosdName(work, state, rec);
  case ST_ENDPOSD: return endUnit(work, state, rec);
  case ST_SPDISTTABLE: return openOutcomes(work, state, rec);

  case ST_COMMAND: return openCommand(work, state, rec);
  case ST_COMMANDNAME: return addSubmodel(work, state, rec);
  case ST_COMMANDCLOSE: return closeCommand(work, state, rec);
  case ST_SETTING: return openSetting(work, state, rec);
  case ST_EXPORT: return openExport(work, state, rec);
  case ST_GENSCENE: return openExport(work, state, rec);
  case ST_OMITCOMMA:
  case ST_OMITCLOSE: return omitArgument(work, state, rec);
  case ST_RANK: return openRank(work, state, rec);
  case ST_RANKNAME: return addRankName(work, state, rec);
  case ST_RANKCLOSE: return closeRank(work, state, rec);
  case ST_CALCINLINK: return openCalcInput(work, state, rec);
  case ST_CALCOUTLINK: return openCalcOutput(work, state, rec);

  case ST_OUTLINK: return openOutput(work, state, rec);
  case ST_OUTARGUMENT: return addOutputArgument(work, state, rec);
  case ST_OUTCOMMA: return commaInOutputLink(work, state, rec);
  case ST_OUTCLOSE: return closeOutputLink(work, state, rec);
  case ST_ITEM: return addItem(work, state, rec);
  case ST_TEXTITEM: return addTextItem(work, state, rec);
  case ST_ITEMCOMMA: return commaInItems(work, state, rec);
  case ST_MODIFIER: return openModifier(work, state, rec);
  case ST_MODIFIERCLOSE: return closeModifier(work, state, rec);
  case ST_STATUSITEM: return addStatusItem(work, state, rec);
  case ST_TABLE: return openTable(work, state, rec);
  case ST_TABLENAME: return addTableName(work, state, rec);
  case ST_TABLENUMBER: return addTableNumber(work, state, rec);
  case ST_ENDOUTPUT: return endOutput(work, state, rec);

  case ST_SETS: return openSets(work, state, rec);
  case ST_SET: return declareSet(work, state, rec);
  case ST_PARENT: return addParent(work, state, rec);
  case ST_ATTRIBUTES: return beginAttributes(work, state, rec);
  case ST_ATTRIBUTE: return declareAttribute(work, state, rec);
  case ST_ENDSET: return endSet(work, state, rec);
  case ST_MEMBER: return addMember(work, state, rec);
  case ST_TUPLES: return beginTuples(work, state, rec);
  case ST_TUPLE: return addTuplePart(work, state, rec);
  case ST_ENDMEMBERS: return endMembers(work, state, rec);
  case ST_ENDSETS: return closeSets(work, state, rec);
  case ST_MEMBERLAST: return endMemberRange(work, state, rec);
  case ST_MEMBERLINK:
  case ST_POINTERSET: return openMemberLink(work, state, rec);
  case ST_POINTERNUMBER: return numberPointerSet(work, state, rec);
  case ST_POINTERCLOSE: return readInputLink(work, state, rec);

  case ST_DATA: return openData(work, state, rec);
  case ST_TARGET: return addTarget(work, state, rec);
  case ST_VALUES: return buildColumns(work, state, rec);
  case ST_VALUE: return addValue(work, state, rec);
  case ST_VALUENAME: return addValueName(work, state, rec);
  case ST_VALUEASK: return askValue(work, state, rec);
  case ST_VALUECOMMA: return commaInValues(work, state, rec);
  case ST_VALUESIGN: return signValue(work, state, rec);
  case ST_VALUELAST: return endValueRange(work, state, rec);
  case ST_ENDVALUES: return endValues(work, state, rec);
  case ST_ENDINPUT: return endInput(work, state, rec);
  case ST_ENDDATA: return closeData(work, state, rec);
  case ST_INLINK: return openInputLink(work, state, rec);
  case ST_INARGUMENT: return addInputArgument(work, state, rec);
  case ST_INCOMMA: return commaInInputLink(work, state, rec);
  case ST_INCLOSE: return readInputLink(work, state, rec);
  case ST_QRAND: return openQrand(work, state, rec);
  case ST_QRANDSEED:
  case ST_QRANDNAME: return seedQrand(work, state, rec);
  case ST_QRANDCLOSE: return drawQrand(work, state, rec);
  default: return;
  }
}

// Members of sets may begin with a digit, so names may where members are named.
bool namesMembers(COMPILERSTATE state) {
  return (state >= ST_MEMBERS && state <= ST_TUPLECOMMA) || (state >= ST_VALUES && state <= ST_VALUECOMMA) ||
         state == ST_VALUENAME || state == ST_VALUESIGN || state == ST_MEMBERRANGE ||
         state == ST_VALUERANGE || state == ST_INDEXFN || state == ST_INDEXFNCOMMA;
}

// States whose token opens a row or a statement of CALC, and so is preceded by BEGROW.
bool opensRow(COMPILERSTATE state) {
  switch (state) {
  case ST_SIGN:
  case ST_OPERAND:
  case ST_OBJECTIVE:
  case ST_CALL:
  case ST_LOOP:
  case ST_ROWOPEN:
  case ST_SIZE:
  case ST_INSET:
  case ST_WARN:
  case ST_INDEXFNFIRST:
  case ST_SETTING:
  case ST_EXPORT:
  case ST_BREAK:
  case ST_CALCOUTLINK:
  case ST_GENSCENE:
  case ST_SPDISTTABLE: return true;
  default: return false;
  }
}

bool inSection(const COMPILERREC& rec) {
  return rec.INCALC || rec.INDATA || rec.ININIT || rec.INSETS;
}

// Reads one token, goes to the state that it leads to and runs that state's action.
void step(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  READERSTATE& reader = state.reader;
  int trace = state.io.TRACELEVEL;
  reader.NAMEMODE = namesMembers(rec.STATE) ? 1 : 11;
  SCANTOKEN(work, state, TOKENSOFSTATE(rec.STATE), rec.scanned);
  if (trace >= 4)
    WRITELINE(state, state.io.DIVERTFILE,
              RUNTOGETHER("BACK FROM GETSYM: SYM INDEX, VAL8, KWRK200B, NERR=",
                          rec.scanned.found ? rec.scanned.found->token : 0, rec.scanned.real,
                          rec.scanned.text.substr(0, 8), rec.scanned.status));
  if (rec.scanned.status > 0) return fail(rec, MSG_FILENAME - 1 + rec.scanned.status);

  // What is written for statements inside a DATA, INIT or SETS section is no row of the model.
  bool marked = !rec.INSETS && !rec.ININIT && (!rec.INDATA || rec.OUTLINK);
  if (marked && rec.TOKEN != TK_NONE && reader.CURLINE > state.program.LASTLINE)
    writeLineMark(work, state, rec);
  if (!rec.scanned.found) {
    bool between = rec.STATE == ST_STATEMENT || rec.STATE == ST_BEGIN || rec.STATE == ST_MODELCOLON;
    if (rec.scanned.ended && between && !inSection(rec) && rec.OPSTACK.empty())
      return endUnit(work, state, rec);
    return fail(rec, rec.scanned.ended && rec.PARENDEPTH > 0 ? MSG_NORIGHTPAREN : MSG_SYNTAX);
  }

  rec.LASTTOKEN = rec.TOKEN;
  rec.TOKEN = static_cast<TOKENCODE>(rec.scanned.found->token);
  // Cut to the width of a name, two of them could become one.
  if (rec.TOKEN == TK_NAME && rec.scanned.text.size() > NAMEWIDTH) return fail(rec, MSG_LONGNAME);
  const TOKEN& token = TOKENTABLE[rec.TOKEN];
  if (!(token.flags & INMODEL) && !inSection(rec) && !rec.OUTLINK && state.program.NOUTFUNCS == 0)
    return fail(rec, MSG_NOTINMODEL);
  rec.SAFE = rec.SAFE && token.flags & THREADSAFE;
  rec.OLDSTATE = rec.STATE;
  rec.STATE = static_cast<COMPILERSTATE>(rec.scanned.found->next);
  if (trace >= 4) WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER("NEW STATE:", int{rec.STATE}));

  if (marked && !rec.STARTED && opensRow(rec.STATE)) {
    writeInstruction(work, state, rec, OP_BEGROW);
    writeLineMark(work, state, rec);
    rec.STARTED = true;
  }
  if (trace >= 2) {
    WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER("NEXT COMPILER STATE=", int{rec.STATE}));
    PRINTB();
  }
  runAction(work, state, rec);
  if (rec.OPSTACK.size() >= MAXOPERATORS) fail(rec, MSG_OPERATORSPACE);
}

} // namespace

int COMPILER(WORKSPACE& work, ENGINESTATE& state, int& compilerstate, int& errpos, bool& section, int& proc,
             bool& submodel, bool& safe) {
  COMPILERREC rec;
  rec.STATE = static_cast<COMPILERSTATE>(compilerstate);
  rec.SUBMODEL = submodel;

  rec.STARTINS = state.program.NUMINS;
  state.sets.INDEXVARS.clear();
  state.sets.NINDEXVARS = 0;
  state.program.NOUTFUNCS = 0;

  while (!rec.DONE && rec.NERR == 0) step(work, state, rec);

  dropLooseMarks(work, state, rec.STARTINS);
  state.reader.NAMEMODE = 11;
  compilerstate = rec.STATE;
  errpos = state.reader.TOKENSTART;
  section = rec.INCALC;
  proc = rec.PROC;
  submodel = rec.SUBMODEL;
  safe = rec.SAFE;
  return rec.NERR;
}

void writeInstruction(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, int opcode,
                      std::span<const int> operands) {
  PROGRAMSTATE& program = state.program;
  int64_t needed = std::max<int64_t>(int64_t{program.NUMINS} + 1 + operands.size(), 1000);
  if (needed > program.INSTRCAP && !GROWBLK(work, state, program.INSTRLIST, program.INSTRCAP, needed))
    return fail(rec, MSG_COMPILERMEMORY);
  auto code = ints(work, state, program.INSTRLIST);
  code[++program.NUMINS] = opcode;
  for (int operand : operands) code[++program.NUMINS] = operand;
  if (opcode != OP_LINEMARK && opcode != OP_CLOSE) rec.LASTWORD = opcode;
}

void writeInstruction(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, int opcode,
                      std::initializer_list<int> operands) {
  writeInstruction(work, state, rec, opcode, std::span(operands.begin(), operands.size()));
}

void writeNumber(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, double value) {
  int words[2];
  PACKDBL(value, words);
  writeInstruction(work, state, rec, OP_PUSHN, std::span(words));
}

void writeText(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, std::string_view text) {
  std::vector<int> words(1 + (text.size() + 3) / 4);
  words[0] = static_cast<int>(text.size());
  if (!text.empty()) std::memcpy(&words[1], text.data(), text.size());
  writeInstruction(work, state, rec, OP_PUSHSTR, words);
}

void writeLineMark(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  writeInstruction(work, state, rec, OP_LINEMARK, {state.reader.CURLINE});
  state.program.LASTLINE = state.reader.CURLINE;
}

void dropLooseMarks(WORKSPACE& work, ENGINESTATE& state, int start) {
  int& last = state.program.NUMINS;
  auto code = ints(work, state, state.program.INSTRLIST);
  int position = start + 1;
  while (position <= last && (code[position] == OP_LINEMARK || code[position] == OP_BEGROW))
    position += code[position] == OP_LINEMARK ? 2 : 1;
  if (position > last) last = start;
}

int newRowName(WORKSPACE& work, ENGINESTATE& state, std::string_view name, int nindices) {
  SETSTATE& sets = state.sets;
  if (!makeRoom(work, state, sets.ROWNAMEDIM, sets.NROWNAMES + 1)) return 0;
  if (INSERTNAME(work, state, sets.ROWNAMES, sets.NROWNAMES, name)) return 0;
  ints(work, state, sets.ROWNAMEDIM)[sets.NROWNAMES] = nindices;
  return sets.NROWNAMES;
}

bool MARKSETUSED(WORKSPACE& work, ENGINESTATE& state, int set, bool submodel) {
  PROGRAMSTATE& program = state.program;
  int entry = submodel ? program.SUBMODELCOUNT + 1 : 1;
  BLOCK<int> uses = handles(work, state, program.SUBMODELSETS)[entry];
  int words = ints(work, state, program.SUBMODELSETN)[entry];
  if (words < set) {
    int more = std::max(2 * words, state.sets.NSETS);
    if (!SIZEBLK(work, state, uses, more)) return false;
    handles(work, state, program.SUBMODELSETS)[entry] = uses;
    ints(work, state, program.SUBMODELSETN)[entry] = more;
    for (int i = words + 1; i <= more; i++) ints(work, state, uses)[i] = 0;
  }
  ints(work, state, uses)[set] = set;
  return true;
}
