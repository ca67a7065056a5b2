// Operands, operators and relations.
#include <algorithm>
#include <cmath>

#include "engine/compiler/actions.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/text_scanners.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"

namespace {

// The unary minus stands on the operator stack under the code of a token that never gets there.
constexpr int UNARYMINUS = TK_TEXT;

// A higher number binds more tightly. With 7 the unary minus comes behind "*" and "^", so -2^2 is
// -(2^2) = -4; with 12 it comes first and gives 4.
int priority(const ENGINESTATE& state, int code) {
  switch (code) {
  case UNARYMINUS: return state.options.UNARYM ? 12 : 7;
  case TK_NOT: return 12;
  case TK_PLUS:
  case TK_MINUS: return 6;
  case TK_TIMES:
  case TK_DIVIDE: return 8;
  case TK_POWER: return 10;
  case TK_AND:
  case TK_OR: return 2;
  default: return 4;
  }
}

// Ask this from the top of the stack down and stop at the first entry that is no operator. Beneath
// an opener lies a bare count, which could be mistaken for a token.
bool isOperator(const OPERATORENTRY& entry) {
  return entry.kind == OPK_TOKEN &&
         (entry.code == UNARYMINUS || entry.code == TK_NOT || TOKENTABLE[entry.code].kind == TC_OPERATOR);
}

// Of the last operator. A minus behind another one binds at least as tightly: 10 / -2 * 5 is -25.
int lastPriority(const ENGINESTATE& state, const COMPILERREC& rec) {
  // In 10 / -2 * 5 the minus has 7 and the "/" behind it 8, so the result is 8. That is enough for
  // "*" to write both before it is pushed. An empty stack gives 0, which is below every priority.
  int result = 0;
  for (auto entry = rec.OPSTACK.rbegin(); entry != rec.OPSTACK.rend() && isOperator(*entry); ++entry) {
    result = std::max(result, priority(state, entry->code));
    if (entry->code != UNARYMINUS) break;
  }
  return result;
}

void popOperator(ENGINESTATE& state, COMPILERREC& rec) {
  // Writes the instruction of the topmost operator, whose operands have been written before it.
  const auto [code, kind, line] = rec.OPSTACK.back();
  rec.OPSTACK.pop_back();
  if (line < state.program.LASTLINE && !rec.INSETS) { // its second operand ends in front of the next line
    writeInstruction(state, rec, OP_LINEMARK, {line});
    // Setting the line back keeps further operators of the same line from writing the mark again.
    state.program.LASTLINE = line;
  }
  // The minus borrows the code of another token, so its instruction can't come from the table.
  writeInstruction(state, rec, code == UNARYMINUS ? int{OP_NEGATE} : TOKENTABLE[code].TOKENOPCODE);
}

// The place where a name of CALC would get a value.
bool atTarget(const COMPILERREC& rec) {
  // NTARGETS counts the targets so far; -1 says that the left side can no longer be a list of
  // them.
  return rec.INCALC && rec.RELKIND == ROW_NOREL && rec.NTARGETS >= 0;
}

// Whether the text goes on with a list of targets, or with "=" and something that fills whole attributes.
bool beforeListInput(ENGINESTATE& state) {
  static const CANDIDATES equal = [] {
    CANDIDATES list;
    list.add({"=", TK_EQ, 0});
    return list;
  }();
  static const CANDIDATES inputs = [] {
    CANDIDATES list;
    for (int token = 1; token <= NTOKENS; ++token)
      if (token == TK_RANK || TOKENTABLE[token].kind == TC_LINK) list.add({TOKENTABLE[token].text, token, 0});
    return list;
  }();
  char next = PEEKCHARACTER(state);
  // A comma is enough to show a list. Only "=" needs a look at what follows.
  if (next != '=') return next == ',';
  readAhead(state);
  // The look ahead must leave no trace, as the same text is read again in the normal way.
  // Position, line and token start are therefore put back.
  int position = state.reader.BUFFPTR, line = state.reader.CURLINE, start = state.reader.TOKENSTART;
  SCANNED token;
  SCANTOKEN(state, equal, token);
  // The first scan only gets past the "="; the answer rests on what this second one finds.
  SCANTOKEN(state, inputs, token);
  state.reader.BUFFPTR = position;
  state.reader.CURLINE = line;
  state.reader.TOKENSTART = start;
  return token.found != nullptr;
}

// A name with indices but without subscripts takes the innermost index variables in scope. Where one of them
// runs over another set, though there is an index over the right one, that can't be meant.
[[nodiscard]] bool writeImplicitSubscripts(ENGINESTATE& state, COMPILERREC& rec, const INDEXSETS& sets) {
  // With i, j and k in scope and two sets to serve, `first` is 1, so j and k are taken in that
  // order.
  const std::vector<INDEXVAR>& indices = state.sets.INDEXVARS;
  const int dimension = int(sets.size()), first = state.sets.NINDEXVARS - dimension;
  if (first < 0) return fail(rec, MSG_INDEXCOUNT), false;
  for (int i = 0; i < dimension; ++i) {
    auto fits = [&](const INDEXVAR& index) { return index.set == sets[i]; };
    // A mismatch alone is let through. It is an error only if some index does run over the wanted
    // set, since the user then most likely meant that one.
    if (!fits(indices[first + i]) && std::any_of(indices.begin(), indices.end(), fits))
      return fail(rec, MSG_INDEXCOUNT), false;
  }
  writeInstruction(state, rec, OP_BEGSUBSCR);
  for (int i = 0; i < dimension; ++i) writeInstruction(state, rec, OP_PUSHX, {indices[first + i].slot});
  writeInstruction(state, rec, OP_ENDSUBSCR);
  return true;
}

// Puts the count of subscripts under the opener, the pair that readComma and readClose expect. For
// two subscripts the count starts at 2, one comma makes it 1, and a second comma is refused.
// PARENDEPTH is left to openSubscripts, which handles the "(" itself.
void openReference(COMPILERREC& rec, int dimension, int number, OPERATORKIND kind) {
  rec.OPSTACK.push_back({dimension, OPK_TOKEN});
  rec.OPSTACK.push_back({number, kind});
}

// In CALC a scalar counts as a target only if "," or "=" comes next, so the name must be followed
// by a look at the text.
void readScalar(ENGINESTATE& state, COMPILERREC& rec, int number) {
  writeInstruction(state, rec, OP_PUSHV, {number});
  if (!atTarget(rec)) return;
  char next = PEEKCHARACTER(state);
  if (next == ',' || next == '=') ++rec.NTARGETS;
}

// With USEPNM an unknown name is first sought among the members of sets and then stands for the
// member's number. Only when that fails does it become a new scalar variable.
void readNewName(ENGINESTATE& state, COMPILERREC& rec) {
  int set = 0;
  if (state.options.USEPNM)
    if (int member = FINDMEMBERNAME(state, rec.scanned.text, set); member > 0)
      return writeNumber(state, rec, member);
  int number = ADDSCALARVARIABLE(state, rec.scanned.text);
  if (number == 0) return fail(rec, MSG_COMPILERMEMORY);
  readScalar(state, rec, number);
}

// An index can be read but not assigned. Left of a relation it rules out a list of targets, and
// behind targets already counted it is an error.
void readIndex(ENGINESTATE& state, COMPILERREC& rec, int number) {
  writeInstruction(state, rec, OP_PUSHX, {state.sets.INDEXVARS[number - 1].slot});
  if (rec.RELKIND != ROW_NOREL) return;
  if (rec.NTARGETS > 0) return fail(rec, MSG_SYNTAX);
  rec.NTARGETS = -1;
}

void readSet(ENGINESTATE& state, COMPILERREC& rec, int set) {
  // At the start of a CALC statement, outside the head of a loop, a set would be the thing
  // assigned to, which is refused.
  if (atTarget(rec) && rec.OPENHEADS == 0) return fail(rec, MSG_SETINITPLACE);
  if (!rec.INCALC && !MARKSETUSED(state, set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  rec.CANSUBSCR = true;
  endTargets(rec);
  int dimension = OBJECTRANGELEN(state, set);
  // The three uses differ in what is written: subscripts follow and the rest waits for ")", a
  // chart takes the whole set by number, and otherwise the indices in scope choose the member.
  if (PEEKCHARACTER(state) == '(') return openReference(rec, dimension, set, OPK_SET);
  if (openFunction(rec) == TK_CHART) return writeInstruction(state, rec, OP_PSHSTREF, {set});
  if (!writeImplicitSubscripts(state, rec, indexSets(state, set))) return;
  writeInstruction(state, rec, OP_PUSHSETN, {set});
  rec.SAFE = false;
}

void readAttribute(ENGINESTATE& state, COMPILERREC& rec, int attribute) {
  int set = ints(state, state.sets.ATTRSET)[attribute];
  if (!rec.INCALC && !MARKSETUSED(state, set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  rec.CANSUBSCR = true;
  int dimension = OBJECTRANGELEN(state, set);
  if (PEEKCHARACTER(state) == '(') {
    // One element is no whole attribute, so it ends any list of targets.
    rec.NTARGETS = -1;
    return openReference(rec, dimension, attribute, OPK_ATTRIBUTE);
  }
  // Within such a statement or function the name means all elements, and no index is needed.
  bool whole = rec.RELKIND == ROW_STMT || (!rec.OPSTACK.empty() && rec.OPSTACK.back().kind == OPK_WHOLE);
  // In CALC a bare name is whole if it belongs to a list or is filled by a link or @RANK.
  // Otherwise it is a single element, picked by the loop's indices. The text is looked at only for
  // the first target, as later ones follow from the count.
  if (!whole && atTarget(rec) && state.program.NOUTFUNCS == 0 &&
      (rec.NTARGETS > 0 || beforeListInput(state))) {
    whole = true;
    ++rec.NTARGETS;
    rec.TARGET = attribute;
  }
  if (whole) return writeInstruction(state, rec, OP_PSHATREF, {attribute});
  // Outside a loop there is no index to fill in the missing subscripts.
  if (rec.SETSTACK.empty()) return fail(rec, MSG_ATTRIBUTEUSE);
  if (!writeImplicitSubscripts(state, rec, indexSets(state, set))) return;
  // Instructions name an attribute by its place in the set, counted from 1: number 12 in a set
  // that starts at 10 has place 3.
  int place = attribute - ints(state, state.sets.SETATTRSTART)[set] + 1;
  writeInstruction(state, rec, OP_PUSHS, {place, set});
}

void readRow(ENGINESTATE& state, COMPILERREC& rec, int row) {
  auto takesRow = [](const OPERATORENTRY& entry) {
    return entry.kind == OPK_TOKEN &&
           (entry.code == TK_SPSTGROW || entry.code == TK_SPCHANCE || entry.code == TK_BLOCKROW);
  };
  // The whole stack is searched, because the function that takes a row name may lie several levels
  // out.
  if (!rec.INCALC && !rec.OUTLINK && state.program.NOUTFUNCS == 0 &&
      std::none_of(rec.OPSTACK.begin(), rec.OPSTACK.end(), takesRow))
    return fail(rec, MSG_ROWNAMEUSE);
  rec.NTARGETS = -1;
  rec.CANSUBSCR = true;
  int dimension = ints(state, state.sets.ROWNAMEDIM)[row];
  bool subscripts = PEEKCHARACTER(state) == '(';
  if (subscripts && dimension > 0) return openReference(rec, dimension, row, OPK_ROW);
  if (rec.RELKIND == ROW_STMT) return writeInstruction(state, rec, OP_ROWVEC, {row});
  // A row name without dimension needs no subscripts. As CANSUBSCR is cleared below, a "(" behind
  // it is then refused by openSubscripts.
  if (dimension > 0 && !writeImplicitSubscripts(state, rec, state.sets.ROWSETS[row])) return;
  rec.CANSUBSCR = false;
  writeInstruction(state, rec, OP_PUSHSR, {row});
}

// A procedure is called by a statement of its name alone; @INTEGRAL( and what follows a "," take it as
// argument.
void readProcedure(ENGINESTATE& state, COMPILERREC& rec, int procedure) {
  if (!rec.INCALC) return fail(rec, MSG_PROCEDUREREFERENCE);
  if (rec.OLDSTATE == ST_COMMA || openFunction(rec) == TK_INTEGRAL)
    return writeInstruction(state, rec, OP_PROCPTR, {procedure});
  char next = PEEKCHARACTER(state);
  // Nothing but the start of the row may have been written yet, and the statement or the loop must
  // end right behind the name.
  if (rec.LASTWORD != OP_BEGROW || (next != ';' && next != ')')) return fail(rec, MSG_PROCEDUREREFERENCE);
  writeInstruction(state, rec, OP_EXECPROC, {procedure});
}

} // namespace

// Operators above the opener are skipped. The opener of a set, attribute or row gives TK_NONE,
// since its code is the number of that item and might equal a token.
int openFunction(const COMPILERREC& rec) {
  for (auto entry = rec.OPSTACK.rbegin(); entry != rec.OPSTACK.rend(); ++entry)
    if (!isOperator(*entry))
      return entry->kind == OPK_TOKEN || entry->kind == OPK_WHOLE ? entry->code : int{TK_NONE};
  return TK_NONE;
}

// Completes the operand in front of a comma, a relation or a ")". It stops at the opener, so
// operators outside the parentheses stay.
void reduceOperators(ENGINESTATE& state, COMPILERREC& rec) {
  while (!rec.OPSTACK.empty() && isOperator(rec.OPSTACK.back())) popOperator(state, rec);
}

// A sign is pushed without writing anything first, since its operand is still to come. Any other
// token pushes nothing.
void readSign(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.TOKEN == TK_MINUS) rec.OPSTACK.push_back({UNARYMINUS, OPK_TOKEN, state.reader.CURLINE});
  if (rec.TOKEN == TK_NOT) rec.OPSTACK.push_back({TK_NOT, OPK_TOKEN, state.reader.CURLINE});
}

// Equal priority writes the earlier operator first, so 8 - 3 - 2 is 3 and 2^3^2 is 64. In 2 + 3 *
// 4 the "+" with 6 stays below the "*" with 8 and is written last.
void readOperator(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.LASTWORD != OP_POPSET && FINDOPCODE(rec.LASTWORD)->pushes == 0)
    return fail(rec, MSG_SYNTAX); // behind a statement
  while (lastPriority(state, rec) >= priority(state, rec.TOKEN)) popOperator(state, rec);
  rec.OPSTACK.push_back({rec.TOKEN, OPK_TOKEN, state.reader.CURLINE});
}

void readOperand(ENGINESTATE& state, COMPILERREC& rec) {
  // Cleared for each operand; only sets, attributes and rows allow a "(" behind them again.
  rec.CANSUBSCR = false;
  if (rec.TOKEN == TK_NUMBER) return writeNumber(state, rec, rec.scanned.real);
  if (rec.TOKEN == TK_QUOTED) return writeText(state, rec, rec.scanned.text);
  int number;
  switch (FINDNAMEINDEX(state, rec.scanned.text, number)) {
  case NAME_NONE: return readNewName(state, rec);
  case NAME_SCALAR: return readScalar(state, rec, number);
  case NAME_INDEX: return readIndex(state, rec, number);
  case NAME_SET: return readSet(state, rec, number);
  case NAME_ATTR: return readAttribute(state, rec, number);
  case NAME_ROW: return readRow(state, rec, number);
  case NAME_PROC: return readProcedure(state, rec, number);
  case NAME_SUBMODEL:
    if (!rec.INCALC) return fail(rec, MSG_SUBMODELNAMEUSE);
    return writeInstruction(state, rec, OP_PUSHSUBM, {number});
  default: return fail(rec, MSG_SYNTAX);
  }
}

void openSubscripts(ENGINESTATE& state, COMPILERREC& rec) {
  // The opener is already on the stack when this runs, put there by openReference.
  if (!rec.CANSUBSCR) return fail(rec, MSG_SYNTAX);
  ++rec.PARENDEPTH;
  writeInstruction(state, rec, OP_BEGSUBSCR);
}

void readObjective(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.INCALC) return fail(rec, MSG_CALCASSIGNMENT);
  if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_MANYRELATIONS);
  if (!standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  // Taking RELKIND here makes a later relation in the same statement fail as one too many.
  rec.RELKIND = rec.TOKEN == TK_MAXIMIZE ? ROW_MAX : ROW_MIN;
}

void readRelation(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.INCALC && rec.TOKEN != TK_EQ) return fail(rec, MSG_CALCASSIGNMENT);
  if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_MANYRELATIONS);
  if (state.program.NOUTFUNCS > 0) return fail(rec, MSG_WRITEFORRELATION);
  // This must come before the checks: only then does LASTWORD show the end of the left side. For X
  // + 1 = it is the addition, which is no place for a value.
  reduceOperators(state, rec);
  // A relation splits a whole statement: it cannot stand in a condition, in parentheses or in a function.
  int open = openFunction(rec);
  if (rec.INSETS || rec.OPENHEADS > 0) return fail(rec, MSG_SYNTAX);
  // Only loops and conditions that hold whole statements may be open around a relation.
  if (!rec.OPSTACK.empty() && open != TK_FOR && open != TK_WHILE && open != TK_IFC)
    return fail(rec, MSG_NORIGHTPAREN);
  if (rec.INCALC && rec.LASTWORD != OP_PUSHV && rec.LASTWORD != OP_PUSHS && rec.LASTWORD != OP_PSHATREF)
    return fail(rec, MSG_CALCASSIGNMENT);
  // The first character of the sign decides, and whatever is neither "<" nor "=" counts as ROW_GE.
  char sign = TOKENTABLE[rec.TOKEN].text[0];
  rec.RELKIND = sign == '<' ? ROW_LE : sign == '=' ? ROW_EQ : ROW_GE;
  // Cone relations share the three row kinds and are told apart by an extra instruction.
  if (rec.TOKEN == TK_CONELE) writeInstruction(state, rec, OP_CONVEXROW);
  if (rec.TOKEN == TK_CONEEQ) writeInstruction(state, rec, OP_QCONVEXROW);
  if (rec.TOKEN == TK_CONEGE) writeInstruction(state, rec, OP_CONCAVEROW);
}

void readComma(ENGINESTATE& state, COMPILERREC& rec) {
  reduceOperators(state, rec);
  if (rec.NTARGETS > 0 && rec.RELKIND == ROW_NOREL) return; // between targets
  if (rec.OPSTACK.size() < 2) return fail(rec, MSG_SYNTAX);
  // A reference, because the count is lowered in place under the opener.
  int& count = rec.OPSTACK[rec.OPSTACK.size() - 2].code;
  // At 1 the last argument has been reached, at 0 there was none to give. A free count lies below
  // zero and passes.
  if (count == 0 || count == 1) return fail(rec, MSG_ARGUMENTCOUNT);
  --count;
  // @IF starts at 3: the first comma leaves 2 and begins the part for true, the second leaves 1
  // and begins the other.
  if (openFunction(rec) == TK_IF) markBranch(state, rec, count == 2 ? OP_THEN : OP_ELSE);
}

void readClose(ENGINESTATE& state, COMPILERREC& rec) {
  if (--rec.PARENDEPTH < 0) return fail(rec, MSG_NOLEFTPAREN);
  reduceOperators(state, rec);
  if (rec.OPSTACK.size() < 2) return fail(rec, MSG_SYNTAX);
  OPERATORENTRY opener = rec.OPSTACK.back();
  int count = rec.OPSTACK[rec.OPSTACK.size() - 2].code;
  // Both entries go before the call is completed, as completeFunction may need what lies beneath
  // them, such as the set of @IN.
  rec.OPSTACK.resize(rec.OPSTACK.size() - 2);

  // The count began at the number of arguments, or at ANY_COUNT, and fell by one at each comma.
  bool empty = rec.LASTTOKEN == opener.code && opener.kind != OPK_SET && opener.kind != OPK_ATTRIBUTE &&
               opener.kind != OPK_ROW;
  // A call without arguments needs a count of 0 or a free one. Otherwise exactly 1 must be left,
  // or a free count: two arguments expected and one given leaves 2 and fails.
  if (empty ? count > 0 : count == 0 || count > 1) return fail(rec, MSG_ARGUMENTCOUNT);
  // A free count that starts at -1 stands at -3 after two commas, which makes 3 arguments. Fixed
  // counts give 0.
  rec.NARGS = empty || count > 0 ? 0 : -count;

  if (opener.kind == OPK_TOKEN && TOKENTABLE[opener.code].flags & HASCOLON)
    completeLoop(state, rec, opener.code);
  else
    completeFunction(state, rec, opener);
  rec.CANSUBSCR = false;
}

// Reads up to and including the ")" itself. Nothing goes on the operator stack, and the state is
// set as if a call had just been closed.
void readSize(ENGINESTATE& state, COMPILERREC& rec) {
  std::string name = SCANNAMETOKEN(state);
  if (name.empty()) return fail(rec, MSG_SYNTAX);
  int set = LOOKUPNAME(state, state.sets.SETNAMES, name);
  if (set < 1) return fail(rec, MSG_INVALIDSET);
  if (!rec.INCALC && !MARKSETUSED(state, set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  if (NEXTCHARACTER(state) != ')') return fail(rec, MSG_SYNTAX);
  writeInstruction(state, rec, OP_SIZE, {set});
  rec.CANSUBSCR = false;
  rec.STATE = ST_CLOSE;
}

void openMembership(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.TOKEN == TK_INSERT && !standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  endTargets(rec);
  std::string name = SCANNAMETOKEN(state);
  int set = name.empty() ? 0 : LOOKUPNAME(state, state.sets.SETNAMES, name);
  if (set < 1) return fail(rec, MSG_INUSE);
  if (!rec.INCALC && !MARKSETUSED(state, set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  // The set lies lowest, where completeFunction finds it once the other two are gone. The count is
  // one more than the dimension because the comma behind the set's name takes one: for two parts
  // it runs 3, 2, 1.
  rec.OPSTACK.push_back({set, OPK_TOKEN});
  rec.OPSTACK.push_back({OBJECTRANGELEN(state, set) + 1, OPK_TOKEN});
  rec.OPSTACK.push_back({rec.TOKEN, OPK_TOKEN});
  ++rec.PARENDEPTH;
  // Matched by the OP_BEGINGEN that completeFunction writes for @IN.
  if (rec.TOKEN == TK_IN) writeInstruction(state, rec, OP_STOPGEN);
}

// @INDEX( names a set and the parts of one of its members, or a member of any primitive set alone.
void openIndexFn(ENGINESTATE& state, COMPILERREC& rec) {
  // Matched by the OP_BEGINGEN that completeFunction writes for @INDEX.
  writeInstruction(state, rec, OP_STOPGEN);
  std::string name = rec.scanned.text;
  UPCASELINE(name);
  int number = 0;
  bool isset = rec.TOKEN == TK_NAME && FINDNAMEINDEX(state, name, number) == NAME_SET;
  if (isset) {
    rec.INDEXFN = {number, OBJECTRANGELEN(state, number), 0};
  } else {
    if (PEEKCHARACTER(state) != ')') return fail(rec, MSG_INDEXUSE);
    // The member has been read already, so one part of one is noted and completeFunction finds the
    // number right.
    rec.INDEXFN = {0, 1, 1};
    // A member known now is written as its number, any other as its name.
    int set = 0, member = FINDMEMBERNAME(state, name, set);
    if (member > 0)
      writeNumber(state, rec, member);
    else
      writeText(state, rec, name);
  }
  rec.OPSTACK.push_back({ANY_COUNT, OPK_TOKEN});
  rec.OPSTACK.push_back({TK_INDEX, OPK_TOKEN});
  ++rec.PARENDEPTH;
}

void readIndexFnPart(ENGINESTATE& state, COMPILERREC& rec) {
  // Too many parts fail here, too few when the call is completed.
  if (++rec.INDEXFN.nparts > rec.INDEXFN.dimension) return fail(rec, MSG_INDEXUSE);
  writeText(state, rec, rec.scanned.text);
}

void openSetCondition(ENGINESTATE& state, COMPILERREC& rec) {
  rec.SETDECL.condition = true;
  // Remembers where the instructions of the condition begin.
  rec.SETDECL.start = state.program.NUMINS;
}

// "&n" stands for the n-th part of the tuple that a set condition tests.
void readPosition(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INSETS || !rec.SETDECL.condition) return fail(rec, MSG_SYNTAX);
  int part = 0;
  READERSTATE& reader = state.reader;
  // No blank may stand between "&" and the number. For tuples of two parts &1 and &2 pass, while
  // &0 and &3 are refused.
  if (PEEKCHARACTER(state) == ' ' || TXT2INT(reader.INPUTBUF, reader.BUFFPTR, reader.BUFFEND, part) != 0 ||
      part < 1 || part > OBJECTRANGELEN(state, state.sets.NSETS))
    return fail(rec, MSG_SYNTAX);
  rec.CANSUBSCR = false;
  writeInstruction(state, rec, OP_PUSHATX, {part});
}
