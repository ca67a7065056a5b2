// Set loops, @WHILE( and @IFC(: words with relative jumps. A jump word at position p goes on at p plus its
// value.
#include <algorithm>

#include "engine/compiler/actions.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"

namespace {

// Counts the entries of SETSTACK, which set loops and @WHILE( share; a split loop takes one entry
// for each level.
constexpr int MAXLOOPS = 31;
constexpr int MAXIFS = 63;
constexpr int MAXINDEXVARS = 48;
constexpr int PENDING = -1; // a jump word until its target is known

// The word is relative to itself: at position 20 a jump to 8 is stored as -12.
void patch(ENGINESTATE& state, int position, int target) {
  ints(state, state.program.INSTRLIST)[position] = target - position;
}

// Writes a jump and answers the position of its word.
int writeJump(ENGINESTATE& state, COMPILERREC& rec, int opcode) {
  writeInstruction(state, rec, opcode, {PENDING});
  // The operand is the last word written, so NUMINS is its position.
  return state.program.NUMINS;
}
void writeJumpTo(ENGINESTATE& state, COMPILERREC& rec, int opcode, int target) {
  int position = writeJump(state, rec, opcode);
  // After a failed write the position may belong to another instruction, which a patch would
  // spoil.
  if (rec.NERR == 0) patch(state, position, target);
}

// NUMINS is the last word in use, so the next instruction begins one behind it.
int nextPosition(const ENGINESTATE& state) {
  return state.program.NUMINS + 1;
}

// Leaves two entries, the count below and the token on top. writeItemsBefore relies on this order
// to find the count.
void openBlock(COMPILERREC& rec, int count) {
  ++rec.PARENDEPTH;
  rec.OPSTACK.push_back({count, OPK_TOKEN});
  rec.OPSTACK.push_back({rec.TOKEN, OPK_TOKEN});
}

// previous is the number, counted from 1, of the index variable whose name is used again, or 0 for
// a new one. A slot of 0 is filled in later by closeIndexList or splitLoop.
[[nodiscard]] bool addIndexVariable(ENGINESTATE& state, COMPILERREC& rec, std::string name, int slot,
                                    int previous, int set) {
  if (state.sets.NINDEXVARS >= MAXINDEXVARS) return fail(rec, MSG_INDEXSPACE), false;
  state.sets.INDEXVARS.push_back({std::move(name), slot, previous, set});
  ++state.sets.NINDEXVARS;
  return true;
}

// The layout matters to others: with OP_SETUP at 10 and its set at 11, OP_GETNEXT stands at 12 and
// its jump word, loop.position, at 13. So position - 1 is where the next member is fetched, and
// position - 2 is the set that splitLoop replaces.
void writeLoopHead(ENGINESTATE& state, COMPILERREC& rec, OPENLOOP& loop) {
  writeInstruction(state, rec, OP_SETUP, {loop.set});
  loop.position = writeJump(state, rec, OP_GETNEXT);
}

bool isSplit(const OPENLOOP& loop) {
  return loop.set != loop.headset;
}

// A loop whose head names indices of outer loops runs over all members of its set and tests each for the
// outer values. One that was split runs over the sets of its new indices alone, and tests whether there is a
// member.
void writeIndexTests(ENGINESTATE& state, COMPILERREC& rec, const OPENLOOP& loop) {
  const std::vector<INDEXVAR>& variables = state.sets.INDEXVARS;
  // The indices of the innermost head are the last ones: with 5 variables and a dimension of 2
  // they are 3 and 4.
  int first = state.sets.NINDEXVARS - OBJECTRANGELEN(state, loop.headset);
  if (isSplit(loop)) {
    writeInstruction(state, rec, OP_STOPGEN);
    // The reused indices already share the slots of the outer ones, so pushing all slots in order
    // gives the whole member to look for.
    for (int i = first; i < state.sets.NINDEXVARS; ++i)
      writeInstruction(state, rec, OP_PUSHX, {variables[i].slot});
    writeInstruction(state, rec, OP_BEGINGEN);
    return writeInstruction(state, rec, OP_IN, {loop.headset});
  }
  // Joins the comparisons into one truth value: two reused indices give two OP_CMPEQ and one
  // OP_AND. At least one index must be reused, or nothing is left on the stack; the callers see to
  // that.
  bool another = false;
  for (int i = first; i < state.sets.NINDEXVARS; ++i) {
    if (variables[i].previous == 0) continue;
    writeInstruction(state, rec, OP_PUSHX, {variables[variables[i].previous - 1].slot});
    writeInstruction(state, rec, OP_PUSHX, {variables[i].slot});
    writeInstruction(state, rec, OP_CMPEQ);
    if (another) writeInstruction(state, rec, OP_AND);
    another = true;
  }
}

// Whether the set holds a list of members, not all combinations of its parents. These are found by their
// indices; a loop over all combinations would take far longer.
bool storesMembers(const ENGINESTATE& state, int set) {
  const SETSTATE& sets = state.sets;
  const auto conditions = ints(state, sets.SETCONDSTART), parents = ints(state, sets.DIRPARENTS),
             begin = ints(state, sets.SETDIRSTART);
  if (ints(state, sets.SETKIND)[set] == SET_STORED || conditions[set + 1] > conditions[set]) return true;
  // A parent that stores its members makes the combinations of the child incomplete too, so the
  // search goes up through all direct parents.
  for (int i = begin[set]; i < begin[set + 1]; ++i)
    if (storesMembers(state, parents[i])) return true;
  return false;
}

// Under LOOPOP 1 a head that names indices of outer loops among new ones becomes a loop for each new index.
void splitLoop(ENGINESTATE& state, COMPILERREC& rec, int first) {
  // The head leaves the stack and comes back as one entry per new index, outermost first. The
  // entries are copies, so each keeps the nindices and nslots from before the head.
  OPENLOOP head = std::move(rec.SETSTACK.back());
  rec.SETSTACK.pop_back();
  bool block = openFunction(rec) == TK_FOR;
  int parents = ints(state, state.sets.SETPARSTART)[head.headset];
  int levels = 0;
  for (int i = first; i < state.sets.NINDEXVARS; ++i) {
    INDEXVAR& variable = state.sets.INDEXVARS[i];
    if (variable.previous > 0) {
      // A reused index takes the slot of the outer one and needs neither a loop nor a comparison.
      variable.slot = state.sets.INDEXVARS[variable.previous - 1].slot;
      continue;
    }
    variable.slot = ++rec.NSLOTS;
    if (rec.SETSTACK.size() >= MAXLOOPS) return fail(rec, MSG_SETSPACE);
    OPENLOOP loop = head;
    loop.set = ints(state, state.sets.PRIMPARENTS)[parents + i - first];
    // The innermost entry ends up with the number of all levels, which readColon and completeLoop
    // read from the back of the stack. For S(i,j,k) with i reused, j gets 1 and k gets 2.
    loop.splitlevels = ++levels;
    if (levels == 1) {
      // readLoopSet has already written a head for the whole set. The first level keeps it and
      // changes just the operand of OP_SETUP.
      ints(state, state.program.INSTRLIST)[head.position - 2] = loop.set;
    } else {
      // closeSetLoop writes an OP_ENDFOR for every level of a @FOR(, so each further level needs
      // its own OP_BEGFOR.
      if (block) writeInstruction(state, rec, OP_BEGFOR);
      writeLoopHead(state, rec, loop);
    }
    rec.SETSTACK.push_back(std::move(loop));
  }
}

void closeSetLoop(ENGINESTATE& state, COMPILERREC& rec, int token) {
  OPENLOOP& loop = rec.SETSTACK.back();
  // Goes back to OP_GETNEXT, not to OP_SETUP, which would start the set again.
  writeJumpTo(state, rec, OP_GOTO, loop.position - 1);
  writeInstruction(state, rec, OP_POPSET);
  if (rec.NERR > 0) return;
  // OP_POPSET is a single word, so this is its position. The end of the members and each @BREAK
  // jump to it, not behind it, so that the set is taken off on every way out.
  int end = state.program.NUMINS;
  patch(state, loop.position, end);
  for (int position : loop.breaks) patch(state, position, end);
  if (token == TK_FOR) writeInstruction(state, rec, OP_ENDFOR);
}

void closeWhile(ENGINESTATE& state, COMPILERREC& rec) {
  OPENLOOP loop = std::move(rec.SETSTACK.back());
  rec.SETSTACK.pop_back();
  // loop.position is the OP_BEGCND from openWhile, so the condition is worked out anew before each
  // round.
  writeJumpTo(state, rec, OP_GOTO, loop.position);
  if (rec.NERR > 0) return;
  // There is no set to take off here, so the exit and the breaks land right behind the jump back.
  patch(state, loop.exit, nextPosition(state));
  for (int position : loop.breaks) patch(state, position, nextPosition(state));
}

// Whether a @WRITEFOR( begins among the items of @WRITE( or another one. In a table it would have no columns.
bool isItem(const COMPILERREC& rec) {
  const int around = openFunction(rec);
  return rec.OPENHEADS == 0 && (around == TK_WRITE || around == TK_WRITEFOR) &&
         (!rec.OUTLINK || rec.OUTLINK->traits & WRITESTEXTS);
}

// Before the rows of an inner @WRITEFOR( comes what stands before it; the items behind it are counted anew.
void writeItemsBefore(ENGINESTATE& state, COMPILERREC& rec) {
  // This runs before openBlock, so the top two entries still belong to the function around. The
  // count runs down from ANY_COUNT: after 3 items ANY_COUNT - count is 3.
  int& count = rec.OPSTACK[rec.OPSTACK.size() - 2].code;
  writeInstruction(state, rec, OP_WRITEFOR, {ANY_COUNT - count});
  count = ANY_COUNT;
}

void openWriteFor(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INCALC && !rec.INDATA) return fail(rec, MSG_WRITEFORPLACE);
  if (isItem(rec)) return writeItemsBefore(state, rec);
  if (!standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  checkResultsLink(rec);
  if (rec.OUTPUT.opcode) writeOutputLink(state, rec);
  ++state.program.NOUTFUNCS;
}

// Its first statement is one like any other.
void beginBlock(COMPILERREC& rec) {
  rec.STARTED = false;
  rec.NTARGETS = 0;
  if (rec.INCALC) rec.STATE = ST_STATEMENT;
}

void closeIf(ENGINESTATE& state, COMPILERREC& rec) {
  // This is the jump of the condition, or, after @ELSE, the jump that ends the first block.
  patch(state, rec.IFSTACK.back().patch, nextPosition(state));
  rec.IFSTACK.pop_back();
}

} // namespace

// Chains the branches of a conditional expression. OP_THEN opens the first one, another opcode
// closes the last branch and opens the next, and 0 closes without opening.
void markBranch(ENGINESTATE& state, COMPILERREC& rec, int opcode) {
  const int jump = opcode != 0 ? writeJump(state, rec, opcode) : 0;
  if (rec.NERR > 0) return;
  if (opcode != OP_THEN) {
    // The new jump is already written, so the branch before it lands behind that jump and not on
    // it.
    patch(state, rec.BRANCHES.back(), nextPosition(state));
    rec.BRANCHES.pop_back();
  }
  if (opcode != 0) rec.BRANCHES.push_back(jump);
}

void openLoop(ENGINESTATE& state, COMPILERREC& rec) {
  endTargets(rec);
  // A start value goes on the stack before the loop, and completeLoop writes the operator that
  // joins each member's value to it. A set without members therefore leaves the start value: 1 for
  // a product, and for the maximum the negated value of OP_PUSHINF.
  switch (rec.TOKEN) {
  case TK_SUM: writeInstruction(state, rec, OP_PUSHZ, {1}); break;
  case TK_PROD: writeNumber(state, rec, 1); break;
  case TK_MAX:
  case TK_MIN:
    writeInstruction(state, rec, OP_PUSHINF);
    if (rec.TOKEN == TK_MAX) writeInstruction(state, rec, OP_NEGATE);
    break;
  default: openWriteFor(state, rec); // TK_WRITEFOR
  }
  openBlock(rec, rec.TOKEN == TK_WRITEFOR ? ANY_COUNT : 1);
}

void openFor(ENGINESTATE& state, COMPILERREC& rec) {
  writeInstruction(state, rec, OP_BEGFOR);
  // Outside CALC a @FOR( may stand at the top or directly in another @FOR(, not inside an
  // expression.
  if (!standsAlone(rec) || (!rec.INCALC && !rec.OPSTACK.empty() && openFunction(rec) != TK_FOR))
    return fail(rec, MSG_FORUSE);
  rec.STARTED = true;
  openBlock(rec, 1);
}

void readLoopSet(ENGINESTATE& state, COMPILERREC& rec) {
  OPENLOOP loop;
  loop.set = loop.headset = LOOKUPNAME(state, state.sets.SETNAMES, rec.scanned.text);
  if (loop.set < 1) return fail(rec, MSG_INVALIDSET);
  if (!rec.INCALC && !MARKSETUSED(state, loop.set, rec.SUBMODEL)) return fail(rec, MSG_COMPILERMEMORY);
  if (rec.SETSTACK.size() >= MAXLOOPS) return fail(rec, MSG_SETSPACE);
  ++rec.OPENHEADS;
  // completeLoop goes back to nslots and nindices, so they must be noted before the head adds any
  // index.
  loop.parendepth = rec.PARENDEPTH;
  loop.nslots = rec.NSLOTS;
  loop.nindices = state.sets.NINDEXVARS;
  // The head is written before the index names are known; splitLoop changes it afterwards if it
  // must.
  writeLoopHead(state, rec, loop);
  writeLineMark(state, rec);
  rec.SETSTACK.push_back(std::move(loop));
  // With a list, the names come through readIndexName and closeIndexList. Without one, the indices
  // get empty names, and their slots at once.
  if (PEEKCHARACTER(state) == '(') return;
  for (int set : indexSets(state, rec.SETSTACK.back().set))
    if (!addIndexVariable(state, rec, "", ++rec.NSLOTS, 0, set)) return;
}

void openIndexList(ENGINESTATE&, COMPILERREC& rec) {
  ++rec.PARENDEPTH;
}

void readIndexName(ENGINESTATE& state, COMPILERREC& rec) {
  int previous = 0;
  int kind = FINDNAMEINDEX(state, rec.scanned.text, previous);
  if (kind != NAME_NONE && kind != NAME_INDEX) return fail(rec, MSG_INDEXNAMEINUSE);
  OPENLOOP& loop = rec.SETSTACK.back();
  const INDEXSETS sets = indexSets(state, loop.headset);
  // The number of indices this head has named so far, which is also the place of the new one among
  // the sets.
  const size_t place = state.sets.NINDEXVARS - loop.nindices;
  if (place >= sets.size()) return fail(rec, MSG_INDEXCOUNT);
  if (kind == NAME_INDEX) {
    // The loop stays at the outer index's member: that of another set can't be meant.
    if (state.sets.INDEXVARS[previous - 1].set != sets[place]) return fail(rec, MSG_INDEXNAMEINUSE);
    ++loop.nreused;
  }
  // What fails stands in rec.
  (void)addIndexVariable(state, rec, rec.scanned.text, 0, kind == NAME_INDEX ? previous : 0, sets[place]);
}

void closeIndexList(ENGINESTATE& state, COMPILERREC& rec) {
  --rec.PARENDEPTH;
  OPENLOOP& loop = rec.SETSTACK.back();
  // Too many names fail in readIndexName, so this finds heads with too few.
  int first = loop.nindices, dimension = OBJECTRANGELEN(state, loop.headset);
  if (state.sets.NINDEXVARS - first != dimension) return fail(rec, MSG_INDEXCOUNT);
  // @BREAK could leave only the innermost of several loops, so those of CALC stay whole.
  if (state.options.LOOPOP && !rec.INCALC && loop.nreused > 0 && loop.nreused < dimension &&
      !storesMembers(state, loop.headset))
    return splitLoop(state, rec, first);
  // In a whole loop a reused index has a slot of its own too, which writeIndexTests compares with
  // the outer one.
  for (int i = first; i < state.sets.NINDEXVARS; ++i) state.sets.INDEXVARS[i].slot = ++rec.NSLOTS;
}

void openCondition(ENGINESTATE& state, COMPILERREC& rec) {
  OPENLOOP& loop = rec.SETSTACK.back();
  writeInstruction(state, rec, OP_BEGCND);
  loop.conditioned = true;
  if (!isSplit(loop) && loop.nreused == 0) return;
  writeIndexTests(state, rec, loop);
  // OP_IFGOTO uses up the copy. The original stays for the OP_AND in readColon, or, when the jump
  // is taken, as the result of the whole condition; the user's condition is then not worked out.
  writeInstruction(state, rec, OP_DUPETOS);
  loop.skip = writeJump(state, rec, OP_IFGOTO);
}

void readColon(ENGINESTATE& state, COMPILERREC& rec) {
  reduceOperators(state, rec);
  // In the SETS section, outside any loop, the colon ends the set and its attributes follow.
  if (rec.INSETS && rec.SETSTACK.empty()) {
    if (!rec.OPSTACK.empty()) return fail(rec, MSG_NORIGHTPAREN);
    rec.STATE = ST_ATTRIBUTES;
    return beginAttributes(state, rec);
  }
  if (rec.OPENHEADS < 1) return fail(rec, MSG_SYNTAX);
  int token = rec.OPSTACK.empty() ? int{TK_NONE} : rec.OPSTACK.back().code;
  // @IFC( has no entry in SETSTACK. For the others a different depth means that a parenthesis in
  // the condition is still open.
  if (token != TK_IFC && (rec.SETSTACK.empty() || rec.SETSTACK.back().parendepth != rec.PARENDEPTH))
    return fail(rec, MSG_NORIGHTPAREN);
  --rec.OPENHEADS;
  bool block = token == TK_IFC || token == TK_WHILE || token == TK_FOR;
  if (block) beginBlock(rec);

  if (token == TK_IFC) {
    writeInstruction(state, rec, OP_ENDCND);
    rec.IFSTACK.back().phase = 2;
    rec.IFSTACK.back().patch = writeJump(state, rec, OP_IFGOTO);
    return;
  }
  OPENLOOP& loop = rec.SETSTACK.back();
  if (!loop.open) return fail(rec, MSG_SYNTAX);
  if (token == TK_WHILE) {
    loop.open = false;
    writeInstruction(state, rec, OP_ENDCND);
    loop.exit = writeJump(state, rec, OP_IFGOTO);
    return;
  }
  // One colon ends the heads of all levels that splitLoop made.
  for (int i = 1; i <= loop.splitlevels; ++i) rec.SETSTACK[rec.SETSTACK.size() - i].open = false;
  if (loop.skip > 0) {
    writeInstruction(state, rec, OP_AND);
    // The jump from openCondition lands behind OP_AND, since it leaves just one value on the
    // stack.
    if (rec.NERR == 0) patch(state, loop.skip, nextPosition(state));
  } else if (!loop.conditioned) {
    // A plain loop without a condition takes every member and needs no test.
    if (!isSplit(loop) && loop.nreused == 0) return;
    writeInstruction(state, rec, OP_BEGCND);
    writeIndexTests(state, rec, loop);
  }
  writeInstruction(state, rec, OP_ENDCND);
  // A member that fails the test goes back to OP_GETNEXT of the innermost loop, past the body.
  writeJumpTo(state, rec, OP_IFGOTO, loop.position - 1);
}

void openIf(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.IFSTACK.empty() && rec.IFSTACK.back().phase == 1) return fail(rec, MSG_IFCUSE);
  if (!rec.INCALC) return fail(rec, MSG_IFCPLACE);
  if (!standsAlone(rec)) return fail(rec, MSG_IFCUSE);
  if (rec.IFSTACK.size() >= MAXIFS) {
    state.errors.ERRARG[2] = MAXIFS;
    return fail(rec, MSG_NESTEDIFC);
  }
  writeInstruction(state, rec, OP_BEGCND);
  rec.STARTED = true;
  openBlock(rec, 1);
  ++rec.OPENHEADS;
  // The phase is 1 within the condition, 2 in the first block and 3 after @ELSE. The jump stays 0
  // until readColon writes it.
  rec.IFSTACK.push_back({1, 0, rec.PARENDEPTH});
  rec.STATE = ST_CALL;
}

void readElse(ENGINESTATE& state, COMPILERREC& rec) {
  reduceOperators(state, rec);
  if (openFunction(rec) != TK_IFC || rec.IFSTACK.back().phase != 2) return fail(rec, MSG_IFCUSE);
  completeStatement(state, rec);
  OPENIF& open = rec.IFSTACK.back();
  open.phase = 3;
  // The first block must jump over the second. This jump comes before the patch, so that a false
  // condition lands behind it, at the start of the second block.
  int jump = writeJump(state, rec, OP_GOTO);
  if (rec.NERR == 0) patch(state, open.patch, nextPosition(state));
  open.patch = jump;
  beginBlock(rec);
}

void openWhile(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INCALC) return fail(rec, MSG_WHILEPLACE);
  if (!standsAlone(rec)) return fail(rec, MSG_SYNTAX);
  if (rec.SETSTACK.size() >= MAXLOOPS) return fail(rec, MSG_SETSPACE);
  writeInstruction(state, rec, OP_BEGCND);
  rec.STARTED = true;
  openBlock(rec, 1);
  ++rec.OPENHEADS;
  OPENLOOP loop;
  // OP_BEGCND has no operand and is the last word written, so this is the position closeWhile goes
  // back to.
  loop.position = state.program.NUMINS;
  loop.parendepth = rec.PARENDEPTH;
  loop.nslots = rec.NSLOTS;
  loop.nindices = state.sets.NINDEXVARS;
  rec.SETSTACK.push_back(std::move(loop));
  rec.STATE = ST_CALL;
}

void readBreak(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INCALC || rec.SETSTACK.empty() || !standsAlone(rec)) return fail(rec, MSG_BREAKPLACE);
  int position = writeJump(state, rec, OP_GOTO);
  // The target isn't known yet; closing the loop fills it in. @IFC( isn't on this stack, so a
  // @BREAK inside one leaves the loop around it.
  rec.SETSTACK.back().breaks.push_back(position);
}

void completeLoop(ENGINESTATE& state, COMPILERREC& rec, int token) {
  if (token == TK_FOR || token == TK_WHILE || token == TK_IFC) {
    if (token == TK_IFC && rec.IFSTACK.back().phase == 1) return fail(rec, MSG_IFCUSE);
    if (token != TK_IFC && rec.SETSTACK.back().open) return fail(rec, MSG_OPENCONDITION);
    char next = PEEKCHARACTER(state);
    if (next != ')' && next != ';') return fail(rec, MSG_SYNTAX);
    completeStatement(state, rec);
    if (rec.NERR > 0) return;
    if (token == TK_IFC) return closeIf(state, rec);
    if (token == TK_WHILE) return closeWhile(state, rec);
  }
  // The operator is written before the jump back of closeSetLoop, so it runs once for each member
  // taken.
  switch (token) {
  case TK_SUM: writeInstruction(state, rec, OP_ADD); break;
  case TK_PROD: writeInstruction(state, rec, OP_MUL); break;
  case TK_MAX: writeInstruction(state, rec, OP_MAX); break;
  case TK_MIN: writeInstruction(state, rec, OP_MIN); break;
  case TK_WRITEFOR:
    writeInstruction(state, rec, OP_WRITEFOR, {rec.NARGS});
    checkResultColumns(rec);
    break;
  }
  if (rec.SETSTACK.back().open) return fail(rec, MSG_OPENCONDITION);
  // The names of the head are free again from here on and its slots can be used by the next loop.
  // This is read before the entries are popped below.
  state.sets.NINDEXVARS = rec.SETSTACK.back().nindices;
  state.sets.INDEXVARS.resize(state.sets.NINDEXVARS);
  rec.NSLOTS = rec.SETSTACK.back().nslots;
  // The innermost level is closed first, as each jump back must lie inside the loop around it.
  for (int levels = rec.SETSTACK.back().splitlevels; levels > 0 && rec.NERR == 0; --levels) {
    closeSetLoop(state, rec, token);
    rec.SETSTACK.pop_back();
  }
  if (token != TK_FOR && token != TK_WRITEFOR)
    writeInstruction(state, rec, OP_CLOSE, {token == TK_MAX || token == TK_MIN ? TK_SMAX : TK_OPEN});
  if (token == TK_WRITEFOR && !standsAlone(rec)) writeText(state, rec, ""); // its place among the items
}
