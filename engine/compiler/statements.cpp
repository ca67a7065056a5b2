// Statements as wholes: their ends, names, titles, and the brackets of sections, procedures and submodels.
#include <algorithm>

#include "engine/compiler/actions.h"
#include "engine/core/name_tables.h"
#include "engine/datalinks/link.h"
#include "engine/executors/charts.h"
#include "engine/executors/opcodes.h"
#include "engine/messages/display_names.h"
#include "engine/session/title.h"

namespace {

// Instructions that complete their statement: it needs no relation and no ENDROW.
bool isWhole(int opcode) {
  // GOTO or SOLVE, for example, stand in CALC without a relation; completeStatement then writes
  // nothing behind them.
  static constexpr int WHOLE[] = {OP_ENDROW,   OP_ENDFOR, OP_GOTO,     OP_WRITEFOR, OP_SOLVE,  OP_WRITE,
                                  OP_STOP,     OP_OKBOX,  OP_PAUSE,    OP_RELEASE,  OP_APISET, OP_SOLU,
                                  OP_SPLDSCEN, OP_RANK,   OP_SPCHANCE, OP_EXECPROC, OP_INSERT};
  // Links are looked up by opcode instead of being listed, so what FINDLINK knows counts as whole
  // too.
  return std::find(std::begin(WHOLE), std::end(WHOLE), opcode) != std::end(WHOLE) || FINDLINK(opcode);
}

// Instructions that may end a statement function of CALC, which is recorded with kind ROW_STMT.
bool isCommand(int opcode) {
  static constexpr int COMMANDS[] = {OP_SET,     OP_DIVERT, OP_PICTURE,    OP_SMPI,   OP_GEN,
                                     OP_SMPS,    OP_CHART,  OP_DEBUG,      OP_GENXDE, OP_GENDUAL,
                                     OP_GENSCEN, OP_STATS,  OP_SPDISTTABLE};
  return std::find(std::begin(COMMANDS), std::end(COMMANDS), opcode) != std::end(COMMANDS) || ISCHART(opcode);
}

// As in END >= 4, where people have called a variable so.
bool isUsedAsName(ENGINESTATE& state) {
  // The scan runs on a copy of BUFFPTR, because the compiler still has to read these characters if
  // END turns out to be a real end.
  int position = state.reader.BUFFPTR;
  // Starting with a blank makes the loop run at least once; it then skips the blanks behind the
  // word.
  char next = ' ';
  while (next == ' ') next = GETINPUTCHAR(state, state.reader.INPUTBUF, position, state.reader.BUFFEND, -1);
  // In END >= 4 the next character is '>', so the answer is true; a letter or ";" gives false.
  return std::string_view("<>=+-*/^").find(next) != std::string_view::npos;
}

// The ":" behind the name of a section.
[[nodiscard]] bool readSectionColon(ENGINESTATE& state, COMPILERREC& rec) {
  // The colon is consumed here. The answer comes from the error count, so an error recorded
  // earlier gives false as well.
  if (NEXTCHARACTER(state) != ':') fail(rec, MSG_SYNTAX);
  return rec.NERR == 0;
}

// Common entry of CALC sections and procedures. The caller sets PROC first, since closeCalc uses
// it to tell which closing word fits.
void enterCalc(COMPILERREC& rec) {
  // An open parenthesis would also fail the next test; asking for it first gives the more exact
  // message.
  if (rec.PARENDEPTH > 0) return fail(rec, MSG_NORIGHTPAREN);
  if (!rec.OPSTACK.empty() || rec.SUBMODEL || rec.INDATA || rec.ININIT || rec.INCALC)
    return fail(rec, MSG_SYNTAX);
  rec.INCALC = true;
  rec.STATE = ST_STATEMENT;
}

// The name of a new submodel or procedure.
bool isNewName(ENGINESTATE& state, COMPILERREC& rec) {
  int number;
  if (FINDNAMEINDEX(state, rec.scanned.text, number) == NAME_NONE) return true;
  fail(rec, MSG_SUBMODELTWICE);
  return false;
}

} // namespace

// Writes what is still owed at the end of a statement, then clears the fields that describe it. On
// an error it returns early and the fields keep their values.
void completeStatement(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.OUTPUT.modifier) return fail(rec, MSG_NORIGHTPAREN);
  // The link of a pending output goes out before the ENDROW decision, as it can change what was
  // written last.
  if (rec.OUTPUT.opcode) writeOutputLink(state, rec);
  int& noutfuncs = state.program.NOUTFUNCS;
  // A statement made of output functions alone has no relation, and that is no error. This must be
  // asked before NOUTFUNCS is cleared through the reference below.
  bool output = noutfuncs > 0 && rec.RELKIND == ROW_NOREL;
  if (rec.STARTED && !output && !isWhole(rec.LASTWORD)) {
    if (rec.RELKIND == ROW_NOREL) return fail(rec, MSG_NORELATION);
    if (rec.NTARGETS > 1) return fail(rec, MSG_SYNTAX); // only links fill several
    if (rec.RELKIND == ROW_STMT && !isCommand(rec.LASTWORD)) return fail(rec, MSG_COMMANDUSE);
    // Both sides lie on the stack, and a row keeps one value: x >= 4 becomes x, 4, SUB, and ENDROW
    // carries the kind. The range test relies on the relations being numbered without a gap from
    // ROW_GE to ROW_LE.
    if (rec.RELKIND >= ROW_GE && rec.RELKIND <= ROW_LE) writeInstruction(state, rec, OP_SUB);
    writeInstruction(state, rec, OP_ENDROW, {rec.RELKIND});
  }
  rec.RELKIND = ROW_NOREL;
  rec.NTARGETS = 0;
  rec.STARTED = false;
  rec.OUTLINK = nullptr;
  rec.NLINKARGS = 0;
  noutfuncs = 0;
}

// The last statement of a block needs no ";". Most are completed with the block; this is for those whose
// grammar knows no other ")" at their end.
bool endBeforeClose(ENGINESTATE& state, COMPILERREC& rec) {
  // The ")" is only peeked at, so the caller still finds it and can close the block.
  if (!rec.INCALC || PEEKCHARACTER(state) != ')') return false;
  completeStatement(state, rec);
  rec.STATE = ST_STATEMENT;
  return true;
}

void endStatement(ENGINESTATE& state, COMPILERREC& rec) {
  // A title has no operators or row to complete, so its unit ends at once.
  if (rec.OLDSTATE == ST_TITLETEXT) return endUnit(state, rec);
  // Pending operators must be reduced first, or openFunction would not see the function or loop
  // that is really open.
  reduceOperators(state, rec);
  // An empty stack counts as a FOR loop, which lets a plain statement pass the next test. Anything
  // else open, such as a function call, still lacks its parenthesis.
  int open = rec.OPSTACK.empty() ? int{TK_FOR} : openFunction(rec);
  if (open != TK_FOR && open != TK_WHILE && open != TK_IFC) return fail(rec, MSG_NORIGHTPAREN);
  if (rec.INSETS) {
    rec.STATE = ST_ENDSET;
    return endSet(state, rec);
  }
  if (rec.INDATA) {
    rec.STATE = ST_ENDOUTPUT;
    return endOutput(state, rec);
  }
  if (rec.OPENHEADS > 0) return fail(rec, MSG_SYNTAX);
  completeStatement(state, rec);
  // Inside CALC or an open loop more statements belong to the same unit, so only a free-standing
  // one ends it.
  if (rec.OPSTACK.empty() && !rec.INCALC) endUnit(state, rec);
}

void endUnit(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.PARENDEPTH > 0) return fail(rec, MSG_NORIGHTPAREN);
  if (!rec.OPSTACK.empty() || !rec.SETSTACK.empty() || !rec.IFSTACK.empty()) return fail(rec, MSG_SYNTAX);
  rec.DONE = true;
  // ST_END has to survive, as it tells that the model text is finished.
  if (rec.STATE != ST_END) rec.STATE = ST_STATEMENT;
}

void endModel(ENGINESTATE& state, COMPILERREC& rec) {
  // Tested before the brackets, so that a variable called END gets a syntax error and not one
  // about parentheses.
  if (isUsedAsName(state)) return fail(rec, MSG_SYNTAX);
  if (rec.PARENDEPTH > 0) return fail(rec, MSG_NORIGHTPAREN);
  if (rec.INDATA || rec.INCALC || rec.SUBMODEL) return fail(rec, MSG_SYNTAX);
  endUnit(state, rec);
}

// A row's name comes first, so the line mark behind BEGROW moves behind the name.
void openRowName(ENGINESTATE& state, COMPILERREC& rec) {
  // Without this test the subtraction below would cut off some other instruction. The two entries
  // taken back are the line mark; readRowName writes ROWNAME in their place.
  if (rec.LASTWORD != OP_BEGROW) return fail(rec, MSG_ROWNAMEUSE);
  state.program.NUMINS -= 2;
}

void readRowName(ENGINESTATE& state, COMPILERREC& rec) {
  int number;
  if (FINDNAMEINDEX(state, rec.scanned.text, number) != NAME_NONE) {
    state.errors.ERRTEXT = rec.scanned.text;
    return fail(rec, MSG_NAMEINUSE);
  }
  INDEXSETS indexsets(rec.NSLOTS);
  // Slots count from 1 and the vector from 0. A slot that no current index variable uses keeps its
  // default.
  for (const INDEXVAR& index : state.sets.INDEXVARS) indexsets[index.slot - 1] = index.set;
  int row = newRowName(state, rec.scanned.text, std::move(indexsets));
  if (row == 0) return fail(rec, MSG_COMPILERMEMORY);
  // Only a row under exactly one loop has its loop set recorded; rows without a loop or under
  // nested ones get no entry.
  if (rec.SETSTACK.size() == 1) state.sets.ROWLOOPS[row] = rec.SETSTACK[0].headset;
  writeInstruction(state, rec, OP_ROWNAME, {row});
}

void readTitle(ENGINESTATE& state, COMPILERREC& rec) {
  READERSTATE& reader = state.reader;
  std::string& title = rec.scanned.text;
  // TITLE >= 4; means a variable, which can't have that name.
  const char last = reader.INPUTBUF[reader.BUFFPTR - 1];
  // The scanner has dropped the quotes, so the character before BUFFPTR tells whether there were
  // some: TITLE '>= 4' passes, TITLE >= 4 does not.
  const bool relation = std::string_view("<=>").find(title[0]) != std::string_view::npos;
  if (rec.INCALC || (relation && last != '\'' && last != '"')) return fail(rec, MSG_SYNTAX);
  // A text ends at a comma or parenthesis; a title without quotes goes on to the semicolon.
  const size_t end = reader.INPUTBUF.find_first_of(std::string{';', LINEMARK}, reader.BUFFPTR);
  const char next = reader.INPUTBUF[reader.BUFFPTR];
  // Searching for the line mark too keeps an unquoted title on its line: if the mark comes before
  // the semicolon, nothing is added.
  if ((next == ',' || next == ')') && end != std::string::npos && reader.INPUTBUF[end] == ';') {
    // For TITLE Plan A, part 2 ; the scanned text is "Plan A". The rest up to the semicolon is
    // added, the blank at the end goes, and BUFFPTR stops on the ";" so that it still ends the
    // statement.
    title += reader.INPUTBUF.substr(reader.BUFFPTR, end - reader.BUFFPTR);
    title.resize(title.find_last_not_of(' ') + 1);
    reader.BUFFPTR = int(end);
  }
  if (!STORETITLE(state, title)) fail(rec, MSG_COMPILERMEMORY);
}

void openCalc(ENGINESTATE& state, COMPILERREC& rec) {
  // Zero marks a plain CALC section for closeCalc.
  rec.PROC = 0;
  if (rec.INCALC) return fail(rec, MSG_NESTEDCALC);
  if (rec.TOKEN == TK_CALCNAMED) {
    SCANNAMETOKEN(state);
    if (!readSectionColon(state, rec)) return;
  }
  enterCalc(rec);
}

void openProcedure(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.INCALC) fail(rec, MSG_NESTEDCALC);
}

void nameProcedure(ENGINESTATE& state, COMPILERREC& rec) {
  // The name is entered before the colon is read, and PROC takes the count afterwards, so it is
  // above 0 in a procedure.
  if (!isNewName(state, rec)) return;
  PROGRAMSTATE& program = state.program;
  if (!INSERTNAME(state, program.PROCNAMES, program.PROCCOUNT, rec.scanned.text))
    return fail(rec, MSG_COMPILERMEMORY);
  if (!readSectionColon(state, rec)) return;
  rec.PROC = program.PROCCOUNT;
  enterCalc(rec);
}

void closeCalc(ENGINESTATE& state, COMPILERREC& rec) {
  // ENDPROCEDURE needs PROC above 0, and the other closing word needs 0; a mix of the two is an
  // error.
  if (!rec.INCALC || (rec.TOKEN == TK_ENDPROCEDURE) != (rec.PROC > 0)) return fail(rec, MSG_SYNTAX);
  if (!rec.IFSTACK.empty()) return fail(rec, MSG_OPENIFC);
  if (!rec.SETSTACK.empty() || rec.PARENDEPTH > 0) return fail(rec, MSG_NORIGHTPAREN);
  endUnit(state, rec);
}

void openSubmodel(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.SUBMODEL || rec.INDATA || rec.ININIT || rec.INCALC) return fail(rec, MSG_SUBMODELPLACE);
  if (rec.PARENDEPTH > 0) return fail(rec, MSG_NORIGHTPAREN);
  if (!rec.OPSTACK.empty()) return fail(rec, MSG_SYNTAX);
  rec.SUBMODEL = true;
}

void nameSubmodel(ENGINESTATE& state, COMPILERREC& rec) {
  if (!isNewName(state, rec)) return;
  PROGRAMSTATE& program = state.program;
  // Number the submodel will have once its name is entered. Its range stands at 2k - 1 and 2k, so
  // submodel 2 uses 3 and 4; its set entries stand at k + 1.
  int k = program.SUBMODELCOUNT + 1;
  std::string name = rec.scanned.text;
  if (!readSectionColon(state, rec)) return;
  // All room is made before any view is taken, because growing one block can move the others.
  if (!makeRoom(state, program.SUBMODELRANGES, 2 * k) || !makeRoom(state, program.SUBMODELSETS, k + 1) ||
      !makeRoom(state, program.SUBMODELSETN, k + 1))
    return fail(rec, MSG_COMPILERMEMORY);
  // closeSubmodel writes the other end. With 5 expressions before and 8 at the close, the range is
  // 6 to 8; an empty submodel ends one below its start.
  ints(state, program.SUBMODELRANGES)[2 * k - 1] = program.NUMEXP + 1;
  handles(state, program.SUBMODELSETS)[k + 1] = {};
  ints(state, program.SUBMODELSETN)[k + 1] = 0;
  // The name goes in last, so a failure above leaves the count of submodels as it was.
  if (!INSERTNAME(state, program.SUBMODELNAMES, program.SUBMODELCOUNT, name))
    return fail(rec, MSG_COMPILERMEMORY);
  rec.STATE = ST_STATEMENT;
}

void closeSubmodel(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.SUBMODEL) return fail(rec, MSG_SYNTAX);
  rec.SUBMODEL = false;
  ints(state, state.program.SUBMODELRANGES)[2 * state.program.SUBMODELCOUNT] = state.program.NUMEXP;
  rec.STATE = ST_STATEMENT;
}

void openPosd(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.INCALC || !rec.OPSTACK.empty() || rec.RELKIND != ROW_NOREL) fail(rec, MSG_POSDUSE);
}

void readPosdName(ENGINESTATE& state, COMPILERREC& rec) {
  int attribute;
  if (FINDNAMEINDEX(state, rec.scanned.text, attribute) != NAME_ATTR) return fail(rec, MSG_POSDUSE);
  // The matrix must be square over pairs, so the attribute has to belong to a set of two
  // dimensions.
  int set = ints(state, state.sets.ATTRSET)[attribute];
  if (OBJECTDIM(state, set) != 2) return fail(rec, MSG_POSDUSE);
  if (!MARKSETUSED(state, set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  // The owner is kept with the attribute: the number of the open submodel, or 0 outside one.
  state.program.POSDMATRICES.push_back({attribute, rec.SUBMODEL ? state.program.SUBMODELCOUNT : 0});
}

void openOutcomes(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.INCALC || rec.RELKIND != ROW_NOREL || !standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  // Two entries go on the stack, the argument counter below and the function above it, as if a
  // call had just been opened. PARENDEPTH rises with them, and ST_CALL goes on with the arguments.
  rec.OPSTACK.push_back({ANY_COUNT, OPK_WHOLE});
  rec.OPSTACK.push_back({TK_SPDISTTABLE, OPK_WHOLE});
  ++rec.PARENDEPTH;
  rec.NTARGETS = -1;
  rec.RELKIND = ROW_DECL;
  rec.STATE = ST_CALL;
}
