#include "engine/compiler/compiler.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/commands/output.h"
#include "engine/compiler/section_actions.h"
#include "engine/compiler/statement_actions.h"
#include "engine/core/fault.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/tuple_positions.h"
#include "engine/executors/opcodes.h"
#include "engine/hostcalls/hostcalls.h"

namespace {

constexpr int MAXOPERATORS = 398;

// What runs when a state is entered; states that are missing only lead on.
const std::array<ACTION*, NCOMPILERSTATES + 1> STATEACTIONS = [] {
  std::array<ACTION*, NCOMPILERSTATES + 1> actions{};
  actions[ST_STATEMENT] = endStatement;
  actions[ST_END] = endModel;
  actions[ST_SIGN] = readSign;
  actions[ST_OPERAND] = readOperand;
  actions[ST_OPERATOR] = readOperator;
  actions[ST_OBJECTIVE] = readObjective;
  actions[ST_RELATION] = readRelation;
  actions[ST_CALL] = actions[ST_WARN] = openCall;
  actions[ST_SUBSCRIPT] = openSubscripts;
  actions[ST_COMMA] = readComma;
  actions[ST_CLOSE] = readClose;
  actions[ST_SIZE] = readSize;
  actions[ST_INSET] = openMembership;
  actions[ST_INDEXFNFIRST] = openIndexFn;
  actions[ST_INDEXFNNAME] = actions[ST_TEXT] = readIndexFnPart;
  actions[ST_SETCONDITION] = openSetCondition;
  actions[ST_POSITION] = readPosition;

  actions[ST_LOOP] = openLoop;
  actions[ST_FOR] = openFor;
  actions[ST_LOOPSET] = readLoopSet;
  actions[ST_INDEXOPEN] = openIndexList;
  actions[ST_INDEXNAME] = readIndexName;
  actions[ST_INDEXCLOSE] = closeIndexList;
  actions[ST_CONDITION] = openCondition;
  actions[ST_COLON] = readColon;
  actions[ST_IFC] = openIf;
  actions[ST_ELSE] = readElse;
  actions[ST_WHILE] = openWhile;
  actions[ST_BREAK] = readBreak;

  actions[ST_ROWOPEN] = openRowName;
  actions[ST_ROWNAME] = readRowName;
  actions[ST_ROWCLOSE] = writeLineMark;
  actions[ST_TITLETEXT] = actions[ST_MODELNAME] = readTitle;
  actions[ST_CALC] = openCalc;
  actions[ST_ENDCALC] = actions[ST_ENDPROCEDURE] = closeCalc;
  actions[ST_PROCEDURE] = openProcedure;
  actions[ST_PROCNAME] = nameProcedure;
  actions[ST_SUBMODEL] = openSubmodel;
  actions[ST_ENDSUBMODEL] = closeSubmodel;
  actions[ST_POSD] = openPosd;
  actions[ST_POSDNAME] = readPosdName;
  actions[ST_ENDPOSD] = endUnit;
  actions[ST_SPDISTTABLE] = openOutcomes;

  actions[ST_COMMAND] = openCommand;
  actions[ST_COMMANDNAME] = addSubmodel;
  actions[ST_COMMANDCLOSE] = closeCommand;
  actions[ST_SETTING] = openSetting;
  actions[ST_EXPORT] = openExport;
  actions[ST_GENSCENE] = openExport;
  actions[ST_OMITCOMMA] = actions[ST_OMITCLOSE] = omitArgument;
  actions[ST_RANK] = openRank;
  actions[ST_RANKNAME] = addRankName;
  actions[ST_RANKCLOSE] = closeRank;
  actions[ST_CALCINLINK] = openCalcInput;
  actions[ST_CALCOUTLINK] = openCalcOutput;

  actions[ST_OUTLINK] = openOutput;
  actions[ST_OUTARGUMENT] = addOutputArgument;
  actions[ST_OUTCOMMA] = commaInOutputLink;
  actions[ST_OUTCLOSE] = closeOutputLink;
  actions[ST_ITEMS] = openItems;
  actions[ST_ITEM] = addItem;
  actions[ST_TEXTITEM] = addTextItem;
  actions[ST_ITEMCOMMA] = commaInItems;
  actions[ST_MODIFIER] = openModifier;
  actions[ST_MODIFIERCLOSE] = closeModifier;
  actions[ST_STATUSITEM] = addStatusItem;
  actions[ST_TABLE] = openTable;
  actions[ST_TABLENAME] = addTableName;
  actions[ST_TABLENUMBER] = addTableNumber;
  actions[ST_ENDOUTPUT] = endOutput;

  actions[ST_SETS] = openSets;
  actions[ST_SET] = declareSet;
  actions[ST_PARENT] = addParent;
  actions[ST_ATTRIBUTES] = beginAttributes;
  actions[ST_ATTRIBUTE] = declareAttribute;
  actions[ST_ENDSET] = endSet;
  actions[ST_MEMBERS] = beginMembers;
  actions[ST_MEMBER] = addMember;
  actions[ST_TUPLES] = beginTuples;
  actions[ST_TUPLE] = addTuplePart;
  actions[ST_ENDMEMBERS] = endMembers;
  actions[ST_ENDSETS] = closeSets;
  actions[ST_MEMBERLAST] = endMemberRange;
  actions[ST_MEMBERLINK] = openMemberLink;
  actions[ST_POINTERSET] = openPointerSet;
  actions[ST_POINTERNUMBER] = numberPointerSet;
  actions[ST_POINTERCLOSE] = readPointerSet;

  actions[ST_DATA] = openData;
  actions[ST_TARGET] = addTarget;
  actions[ST_VALUES] = buildColumns;
  actions[ST_VALUE] = addValue;
  actions[ST_VALUENAME] = addValueName;
  actions[ST_VALUEASK] = askValue;
  actions[ST_VALUECOMMA] = commaInValues;
  actions[ST_VALUESIGN] = signValue;
  actions[ST_VALUELAST] = endValueRange;
  actions[ST_ENDVALUES] = endValues;
  actions[ST_ENDINPUT] = endInput;
  actions[ST_ENDDATA] = closeData;
  actions[ST_INLINK] = openInputLink;
  actions[ST_INARGUMENT] = addInputArgument;
  actions[ST_INCOMMA] = commaInInputLink;
  actions[ST_INCLOSE] = readInputLink;
  actions[ST_QRAND] = openQrand;
  actions[ST_QRANDSEED] = actions[ST_QRANDNAME] = seedQrand;
  actions[ST_QRANDCLOSE] = drawQrand;
  return actions;
}();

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
  if (rec.scanned.status > 0) return fail(rec, 35 + rec.scanned.status);

  // What is written for statements inside a DATA, INIT or SETS section is no row of the model.
  bool marked = !rec.INSETS && !rec.ININIT && (!rec.INDATA || rec.OUTLINK);
  if (marked && rec.TOKEN != TK_NONE && reader.CURLINE > state.program.LASTLINE)
    writeLineMark(work, state, rec);
  if (!rec.scanned.found) {
    if (rec.scanned.ended && rec.TOKEN == TK_NONE) return endUnit(work, state, rec);
    return fail(rec, rec.scanned.ended && rec.PARENDEPTH > 0 ? 2 : 1);
  }

  rec.LASTTOKEN = rec.TOKEN;
  rec.TOKEN = static_cast<TOKENCODE>(rec.scanned.found->token);
  const TOKEN& token = TOKENTABLE[rec.TOKEN];
  if (!token.MODELSECTIONOK && !inSection(rec) && !rec.OUTLINK && state.program.NOUTFUNCS == 0)
    return fail(rec, 73);
  rec.SAFE = rec.SAFE && token.THREADSAFE;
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
  if (ACTION* action = STATEACTIONS[rec.STATE]) action(work, state, rec);
  if (rec.OPSTACK.size() >= MAXOPERATORS) fail(rec, 4);
}

// A call that has written nothing but marks has written nothing.
void dropLooseMarks(WORKSPACE& work, ENGINESTATE& state, int start) {
  int& last = state.program.NUMINS;
  auto code = ints(work, state, state.program.INSTRLIST);
  int position = start + 1;
  while (position <= last && (code[position] == OP_LINEMARK || code[position] == OP_BEGROW))
    position += code[position] == OP_LINEMARK ? 2 : 1;
  if (position > last) last = start;
}

} // namespace

int COMPILER(WORKSPACE& work, ENGINESTATE& state, int& compilerstate, int& errpos, bool& section, int& proc,
             bool& submodel, int mode, bool& safe) {
  COMPILERREC rec;
  rec.STATE = static_cast<COMPILERSTATE>(compilerstate);
  rec.SUBMODEL = submodel;
  rec.MODE = mode;
  rec.STARTINS = state.program.NUMINS;
  state.sets.INDEXVARS.clear();
  state.sets.NINDEXVARS = 0;
  state.program.NOUTFUNCS = 0;

  while (!rec.DONE && rec.NERR == 0) step(work, state, rec);

  dropLooseMarks(work, state, rec.STARTINS);
  state.reader.NAMEMODE = 11;
  compilerstate = rec.STATE;
  errpos = rec.ERRPOS > 0 ? rec.ERRPOS : rec.scanned.start;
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
    return fail(rec, 41);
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

int newScalar(WORKSPACE& work, ENGINESTATE& state, std::string_view name) {
  VARIABLESTATE& vars = state.vars;
  if (vars.NSCALARVARS + vars.NTOPVARS >= vars.NVARCAP && GROWVARARRAYS(work, state, vars.NVARCAP)) return 0;
  if (INSERTNAME(work, state, state.sets.SCALARNAMES, vars.NSCALARVARS, name)) return 0;
  return vars.NSCALARVARS;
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
