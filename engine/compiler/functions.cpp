// Function calls: opened at "(", completed at ")".
#include "engine/compiler/actions.h"
#include "engine/executors/opcodes.h"

namespace {

// Tells a listing which group was closed.
void writeCloseMark(ENGINESTATE& state, COMPILERREC& rec, int token) {
  writeInstruction(state, rec, OP_CLOSE, {token});
}

bool isDateFunction(int token) {
  return TOKENTABLE[token].flags & DATEFUNCTION;
}

// Functions without a value are statements.
bool isStatement(int token) {
  // The instruction table decides: one that pushes nothing has no value. A token without a row
  // there is not a statement.
  const OPCODEROW* row = FINDOPCODE(TOKENTABLE[token].TOKENOPCODE);
  return row && row->pushes == 0;
}

// How many arguments a function with a free count takes, and the error of another count.
struct COUNTRULE {
  TOKENCODE token;
  int least, most, error;
};
// Both bounds are included. Only functions with a free count belong here: a fixed one leaves NARGS
// at 0, so a row with a least number of 1 would refuse every call.
constexpr COUNTRULE COUNTRULES[] = {
    {TK_SMAX, 1, HUGECOUNT, MSG_SYNTAX},    {TK_SMIN, 1, HUGECOUNT, MSG_SYNTAX},
    {TK_MULTINV, 1, HUGECOUNT, MSG_SYNTAX}, {TK_USER, 1, HUGECOUNT, MSG_SYNTAX},
    {TK_SET, 1, 2, MSG_COMMANDUSE},         {TK_DIVERT, 0, 2, MSG_COMMANDUSE},
    {TK_APISET, 1, 3, MSG_COMMANDUSE},      {TK_SOLU, 0, 3, MSG_SOLUUSE},
    {TK_SPDISTTABLE, 2, 3, MSG_SYNTAX},     {TK_SMPI, 1, HUGECOUNT, MSG_SYNTAX},
    {TK_SMPS, 1, HUGECOUNT, MSG_SYNTAX},    {TK_GENSCENE, 1, HUGECOUNT, MSG_SYNTAX},
    {TK_SPCHANCE, 2, 4, MSG_CHANCEUSE},
};

void completeReference(ENGINESTATE& state, COMPILERREC& rec, OPERATORENTRY opener) {
  // Ends what openSubscripts began. The load that follows is the same as for a name without
  // subscripts.
  writeInstruction(state, rec, OP_ENDSUBSCR);
  if (opener.kind == OPK_SET) {
    rec.SAFE = false;
    writeInstruction(state, rec, OP_PUSHSETN, {opener.code});
  } else if (opener.kind == OPK_ATTRIBUTE) {
    int set = ints(state, state.sets.ATTRSET)[opener.code];
    int place = opener.code - ints(state, state.sets.SETATTRSTART)[set] + 1;
    writeInstruction(state, rec, OP_PUSHS, {place, set});
  } else {
    writeInstruction(state, rec, OP_PUSHSR, {opener.code});
  }
}

// In CALC: targets = link( ...); or link( ...) = items;
void completeLink(ENGINESTATE& state, COMPILERREC& rec, int token) {
  int opcode = TOKENTABLE[token].TOKENOPCODE;
  // Counted targets mean input, and the instruction can be written at once, as both counts are
  // known.
  if (rec.NTARGETS > 0) {
    ++state.program.NEXTREFS;
    return writeInstruction(state, rec, opcode, {0, rec.NTARGETS, rec.NARGS});
  }
  if (!rec.OUTLINK) return fail(rec, MSG_SYNTAX);
  // For output the items are still to come, so the opcode is only noted. The number of arguments
  // is kept apart because the next ")" overwrites NARGS.
  rec.OUTPUT = {};
  rec.OUTPUT.opcode = opcode;
  rec.NLINKARGS = rec.NARGS;
  rec.STATE = ST_OUTCLOSE;
}

} // namespace

// Tells whether a new statement may begin here: outside the heads of loops, with nothing open or a
// loop or condition directly on top.
bool standsAlone(const COMPILERREC& rec) {
  if (rec.OPENHEADS > 0) return false;
  if (rec.OPSTACK.empty()) return true;
  int code = rec.OPSTACK.back().code;
  return code == TK_FOR || code == TK_WHILE || code == TK_IFC;
}

// Called when something that can't be a target is met. Two or more counted targets were clearly
// meant as a list and fail; behind a relation nothing changes.
void endTargets(COMPILERREC& rec) {
  if (rec.RELKIND != ROW_NOREL) return;
  if (rec.NTARGETS > 1) fail(rec, MSG_SYNTAX);
  rec.NTARGETS = -1;
}

void openCall(ENGINESTATE& state, COMPILERREC& rec) {
  // No model may run commands of the system, and the solver's rim has no instruction.
  if (rec.TOKEN == TK_SYSTEM || rec.TOKEN == TK_RIM) return fail(rec, MSG_SYNTAX);
  if (!standsAlone(rec) && isStatement(rec.TOKEN)) return fail(rec, MSG_SYNTAX);
  endTargets(rec);
  // A pending output link has to be written before the new call adds its own instructions.
  if (rec.OUTPUT.opcode) writeOutputLink(state, rec);
  // Count first and token on top, as for references. A plain "(" holds exactly one expression.
  rec.OPSTACK.push_back({rec.TOKEN == TK_OPEN ? 1 : TOKENTABLE[rec.TOKEN].ARGCOUNT, OPK_TOKEN});
  rec.OPSTACK.push_back({rec.TOKEN, OPK_TOKEN});
  ++rec.PARENDEPTH;
  switch (rec.TOKEN) {
  case TK_WRITE: checkResultsLink(rec); [[fallthrough]];
  case TK_STOP:
  case TK_OKBOX:
  case TK_PAUSE:
  // While this count is above 0, relations are refused and row names are allowed.
  case TK_DIVERT: ++state.program.NOUTFUNCS; break;
  case TK_WARN:
    // The text is scanned as it stands, not as an expression.
    writeText(state, rec, SCANTOKENTEXT(state));
    rec.SAFE = false;
    break;
  case TK_OLE:
    if (PEEKCHARACTER(state) != ',') break;
    // An omitted first argument becomes empty text. The state is set as after an operand, so that
    // the comma is accepted and counted.
    writeText(state, rec, "");
    rec.SAFE = false;
    rec.STATE = ST_OPERAND;
    break;
  default:
    // Matched by the OP_BEGINGEN in completeFunction.
    if (isDateFunction(rec.TOKEN)) writeInstruction(state, rec, OP_STOPGEN);
  }
}

void completeFunction(ENGINESTATE& state, COMPILERREC& rec, OPERATORENTRY opener) {
  int token = opener.code;
  if (opener.kind != OPK_TOKEN && opener.kind != OPK_WHOLE) return completeReference(state, rec, opener);
  if (token == TK_OPEN) return writeCloseMark(state, rec, token);
  for (const COUNTRULE& rule : COUNTRULES)
    if (rule.token == token && (rec.NARGS < rule.least || rec.NARGS > rule.most))
      return fail(rec, rule.error);

  if (TOKENTABLE[token].kind == TC_LINK) return completeLink(state, rec, token);

  int opcode = TOKENTABLE[token].TOKENOPCODE;
  // Close marks are written for model rows only, not for CALC or DATA.
  bool marked = !rec.INCALC && !rec.INDATA;
  switch (token) {
  case TK_IN:
  case TK_INSERT:
    if (token == TK_IN) writeInstruction(state, rec, OP_BEGINGEN);
    // The opener and its count are gone, so the set pushed by openMembership is on top.
    writeInstruction(state, rec, opcode, {rec.OPSTACK.back().code});
    rec.OPSTACK.pop_back();
    return;
  case TK_INDEX:
    if (rec.INDEXFN.nparts < rec.INDEXFN.dimension) return fail(rec, MSG_INDEXUSE);
    writeInstruction(state, rec, OP_BEGINGEN);
    return writeInstruction(state, rec, opcode, {rec.INDEXFN.set});
  case TK_BREAKCALL: return rec.RELKIND == ROW_NOREL ? readBreak(state, rec) : fail(rec, MSG_MANYRELATIONS);
  case TK_SPDISTTABLE:
  case TK_SMPI:
  case TK_SMPS:
  case TK_GENSCENE: return writeInstruction(state, rec, opcode, {rec.NARGS});
  case TK_SPMEAN:
  case TK_SPSTDDEV:
  case TK_SPMIN:
  case TK_SPMAX: writeInstruction(state, rec, opcode); return writeCloseMark(state, rec, token);
  case TK_WRITE: checkResultColumns(rec); [[fallthrough]];
  case TK_SPCHANCE: writeInstruction(state, rec, opcode, {rec.NARGS}); break;
  case TK_USER:
    ++state.program.NEXTREFS;
    writeInstruction(state, rec, opcode, {rec.NARGS});
    break;
  default:
    if (TOKENTABLE[token].kind == TC_DECLARATION || token == TK_WARN) {
      if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_MANYRELATIONS);
      // A declaration takes up the whole statement; a relation or a second declaration behind it
      // fails.
      rec.RELKIND = ROW_DECL;
      return writeInstruction(state, rec, opcode);
    }
    if (isDateFunction(token)) writeInstruction(state, rec, OP_BEGINGEN);
    // Ends the second branch, which readComma began.
    if (token == TK_IF) markBranch(state, rec);
    // Only with a free count does the instruction have to carry the number of arguments.
    if (TOKENTABLE[token].ARGCOUNT == ANY_COUNT)
      writeInstruction(state, rec, opcode, {rec.NARGS});
    else
      writeInstruction(state, rec, opcode);
  }
  if (marked) writeCloseMark(state, rec, token);
}
