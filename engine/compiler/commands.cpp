// Statements of CALC sections that are commands: solving, settings, charts, exports, @RANK and data links.
#include "engine/compiler/actions.h"
#include "engine/core/name_tables.h"
#include "engine/executors/opcodes.h"
#include "engine/hostcalls/hostcalls.h"

namespace {

bool isChart(int token) {
  return TOKENTABLE[token].kind == TC_CHART;
}

} // namespace

const DATALINK* linkOf(const ENGINESTATE& state, COMPILERREC& rec) {
  // The result is dereferenced untested, so this may be called only while TOKEN is one of a data
  // link.
  const DATALINK* link = FINDLINK(TOKENTABLE[rec.TOKEN].TOKENOPCODE);
  if (!link->offered(state.host.HOSTMODE)) fail(rec, link->notoffered);
  return link;
}

void openCommand(ENGINESTATE&, COMPILERREC& rec) {
  if (!rec.INCALC) return fail(rec, MSG_SOLVEPLACE);
  if (rec.RELKIND != ROW_NOREL || rec.NTARGETS > 0 || !standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  rec.NAMELIST.clear();
  rec.STARTED = true;
  // Kept for closeCommand, which takes the opcode from it; by then TOKEN is the closing
  // parenthesis.
  rec.COMMAND = rec.TOKEN;
}

void addSubmodel(ENGINESTATE& state, COMPILERREC& rec) {
  int submodel = LOOKUPNAME(state, state.program.SUBMODELNAMES, rec.scanned.text);
  if (submodel < 1) return fail(rec, MSG_UNDEFINEDSUBMODEL);
  // At most 397 names are taken. A submodel named twice is entered twice.
  if (rec.NAMELIST.size() >= 397) return fail(rec, MSG_OPERATORSPACE);
  rec.NAMELIST.push_back(submodel);
}

// The token is ")" or ");".
void closeCommand(ENGINESTATE& state, COMPILERREC& rec) {
  // The count goes in front of the operands: submodels 4 and 7 are written as 2 4 7, and an empty
  // list as 0.
  rec.NAMELIST.insert(rec.NAMELIST.begin(), int(rec.NAMELIST.size()));
  writeInstruction(state, rec, TOKENTABLE[rec.COMMAND].TOKENOPCODE, rec.NAMELIST);
  rec.RELKIND = ROW_STMT;
  rec.STATE = ST_CLOSE;
  // After ")" the statement is still open and waits in ST_CLOSE; ");" closes it here as well.
  if (rec.TOKEN != TK_CLOSESTMT) return;
  rec.STATE = ST_STATEMENT;
  endStatement(state, rec);
}

void openSetting(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INCALC) return fail(rec, MSG_CALCONLY);
  if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_SYNTAX);
  // While QV() is not 0, charts are refused unless LOOKING is set.
  if (isChart(rec.TOKEN) && QV() != 0 && !state.solution.LOOKING) return fail(rec, MSG_NOCHARTS);
  openCall(state, rec);
  rec.RELKIND = ROW_STMT;
  // Set after openCall, so that it replaces the state openCall has left. A chart keeps that state.
  if (!isChart(rec.TOKEN)) rec.STATE = ST_CALL; // only charts have arguments to leave out
}

void openExport(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INCALC) return fail(rec, MSG_SOLVEPLACE);
  if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_SYNTAX);
  openCall(state, rec);
  rec.RELKIND = ROW_STMT;
  rec.STATE = ST_CALL;
}

// Runs when a comma or a closing parenthesis stands where an argument should. It writes a
// placeholder, so later arguments keep their places: in (A,,B) the second comma puts one between A
// and B. The token is then handled as it would be after a written argument.
void omitArgument(ENGINESTATE& state, COMPILERREC& rec) {
  if (!isChart(openFunction(rec))) return fail(rec, MSG_SYNTAX);
  writeInstruction(state, rec, OP_PUSHDEFARG);
  rec.LASTTOKEN = TK_COMMA; // the group is not empty
  if (rec.TOKEN == TK_COMMA) {
    readComma(state, rec);
    rec.STATE = ST_COMMA;
  } else {
    rec.STATE = ST_CLOSE;
    readClose(state, rec);
  }
}

void openRank(ENGINESTATE&, COMPILERREC& rec) {
  // @RANK must be the whole right side for a single target: the statement has its equals sign, one
  // target, and OP_PSHATREF as the last word.
  if (!rec.INCALC || rec.RELKIND != ROW_EQ || rec.NTARGETS != 1 || rec.LASTWORD != OP_PSHATREF)
    return fail(rec, MSG_RANKUSE);
  rec.NAMELIST.clear();
  // closeRank takes this back; the two must stay in step.
  ++rec.PARENDEPTH;
}

void addRankName(ENGINESTATE& state, COMPILERREC& rec) {
  int attribute;
  if (FINDNAMEINDEX(state, rec.scanned.text, attribute) != NAME_ATTR) return fail(rec, MSG_RANKUSE);
  auto setof = ints(state, state.sets.ATTRSET);
  // Ranks are formed across one set, so each attribute named must belong to the same set as the
  // target.
  if (setof[attribute] != setof[rec.TARGET]) return fail(rec, MSG_OTHERPARENTSET);
  rec.NAMELIST.push_back(attribute);
}

void closeRank(ENGINESTATE& state, COMPILERREC& rec) {
  --rec.PARENDEPTH;
  // As in closeCommand, the number of names precedes them.
  rec.NAMELIST.insert(rec.NAMELIST.begin(), int(rec.NAMELIST.size()));
  writeInstruction(state, rec, OP_RANK, rec.NAMELIST);
  endBeforeClose(state, rec);
}

void openCalcInput(ENGINESTATE& state, COMPILERREC& rec) {
  linkOf(state, rec);
  if (!rec.INCALC) return fail(rec, MSG_IOPLACE);
  if (rec.RELKIND != ROW_EQ) return fail(rec, MSG_SYNTAX);
  if (rec.NTARGETS < 1) return fail(rec, MSG_CALCIO);
  openCall(state, rec);
  // If openCall has left ST_OPERAND, that state is kept; any other becomes ST_CALL.
  if (rec.STATE != ST_OPERAND) rec.STATE = ST_CALL;
}

void openCalcOutput(ENGINESTATE& state, COMPILERREC& rec) {
  const DATALINK* link = linkOf(state, rec);
  if (!rec.INCALC) return fail(rec, MSG_IOPLACE);
  // OUTLINK remembers the link that is open, so a second one within the same statement is refused.
  if (rec.OUTLINK) return fail(rec, MSG_SYNTAX);
  rec.OUTLINK = link;
  rec.NTARGETS = -1;
  openCall(state, rec);
  if (rec.STATE != ST_OPERAND) rec.STATE = ST_CALL;
}
