/*
 * Grows random texts token by token and checks the code of every unit that compiles on the way.
 * TOKENSOFSTATE tells which tokens may follow, randomText spells one of them, and compile() takes
 * the longer text from its beginning, with fault() looking at each finished unit. A refused text
 * is dropped; an accepted one becomes the base for the next token, together with the state it
 * ended in.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/compiler/compiler.h"
#include "engine/core/option_state.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/session/model_text.h"
#include "engine/session/release.h"
#include "tests/support/engine.h"

namespace {

// Tells what is wrong with the code of one unit: every instruction is known, jumps stay in the code, and each
// row leaves one value on the stack, each other statement none.
std::string fault(Engine& engine, int start) {
  ENGINESTATE& state = engine.state;
  auto code = ints(state, state.program.INSTRLIST);
  int end = state.program.NUMINS, depth = 0;
  // Words are counted from 1, so NUMINS is itself the last word of the unit.
  for (int i = start; i <= end; i += INSTRWORDS(code, i)) {
    const OPCODEROW* row = FINDOPCODE(code[i]);
    std::string where = " at word " + std::to_string(i);
    if (!row) return "no opcode" + where;
    // A target of end + 1 is allowed: it is the place right behind the unit, where the next one
    // begins.
    if (row->operands[0] == 'j' && (JUMPTARGET(code, i + 1) < start || JUMPTARGET(code, i + 1) > end + 1))
      return "jump outside" + where;
    if (code[i] == OP_ENDROW && depth != (code[i + 1] <= ROW_MAX ? 1 : 0)) return "stack not empty" + where;
    // For an instruction of one word this is the opcode itself, so it means something only where
    // the table row asks for an operand.
    int operand = code[i + INSTRWORDS(code, i) - 1], pops = row->pops;
    if (pops == BYCOUNT) pops = operand;
    if (row->operands[0] == 'L') pops = code[i + 1] ? code[i + 2] : code[i + 2] + code[i + 3];
    // Has to come before the general BYTUPLE case, which would look the same operand up with
    // OBJECTRANGELEN instead of taking the dimension from ROWNAMEDIM.
    if (pops == BYTUPLE && code[i] == OP_PUSHSR) pops = ints(state, state.sets.ROWNAMEDIM)[operand];
    if (pops == BYTUPLE) pops = operand == 0 ? 1 : OBJECTRANGELEN(state, operand);
    if (pops == WHOLESTACK) pops = depth;
    // Tested before depth changes, so depth can't fall below 0. WHOLESTACK has become depth by now
    // and passes.
    if (depth < pops) return "stack empty" + where;
    depth += (row->pushes == BYCOUNT ? operand : row->pushes) - pops;
  }
  return "";
}

// Compiles a text and answers the state in which it goes on, 0 when it was refused.
int compile(Engine& engine, const std::string& text) {
  const std::string unknown =
      "\x01"; // refused everywhere, so the error lies there when all before it is right
  ENGINESTATE& state = engine.state;
  need(RLSGENMODEL(state));
  need(LOADMODEL(state, text + unknown));
  RESETREADER(state);
  bool section, submodel = false, safe;
  for (int next = ST_BEGIN;;) {
    // Taken before the call, so that fault() walks only over the words this unit adds.
    int start = state.program.NUMINS + 1, errpos, proc;
    int code = COMPILER(state, next, errpos, section, proc, submodel, safe);
    // A syntax error exactly at the added character means that all text before it was accepted,
    // and next is the state reached there. An error at another place, or of another kind, refuses
    // the text. errpos counts from 1.
    if (code != 0) return code == MSG_SYNTAX && state.reader.INPUTBUF[errpos - 1] == unknown[0] ? next : 0;
    if (next == ST_END) return 0;
    std::string wrong = fault(engine, start);
    if (!wrong.empty()) ADD_FAILURE() << wrong << " in " << text;
  }
}

std::string randomText(int token, std::mt19937& random) {
  // Some of these are declared by the sets and the submodel that each text opens with, others,
  // such as NEW, are not, so both known and unknown names are tried.
  const char* names[] = {"PROD", "STEP", "X", "Z", "N", "U", "I", "J", "NEW", "A"};
  switch (token) {
  case TK_NUMBER:
  case TK_INTEGER: return std::to_string(random() % 5) + " ";
  case TK_NAME: return names[random() % std::size(names)] + std::string(" ");
  case TK_TEXT:
  case TK_QUOTED: return "'A B' ";
  case TK_SIZE: return "@SIZE( PROD) ";
  case TK_IN:
  case TK_INSERT: return TOKENTABLE[token].text + std::string(" STEP ");
  case TK_WARN: return "@WARN( 'A B' ";
  default: return TOKENTABLE[token].text + std::string(" ");
  }
}

TEST(RandomTexts, LeaveTheStackBalanced) {
  const char* beginnings[] = {"", "CALC: ", "DATA: ", "CALC: @FOR( PROD( I): "};
  // The seed fixes the whole run, so a failure comes back with the same seed; the loop stops at
  // the first seed that fails.
  for (unsigned seed = 1; seed <= 200 && !HasFailure(); ++seed) {
    std::mt19937 random(seed);
    Engine engine(1 << 18);
    engine.state.options.LOOPOP = random() % 2;
    std::string text = "SETS: PROD/ A, B/: X; STEP( PROD, PROD): Z; ENDSETS SUBMODEL U: N = 1; ENDSUBMODEL ";
    text += beginnings[random() % std::size(beginnings)];
    int state = compile(engine, text);
    for (int tries = 0; tries < 150 && state > 0; ++tries) {
      // Any state that may follow, then any token that leads there; ends of groups come more often.
      std::vector<CANDIDATE> candidates = TOKENSOFSTATE(state).classes;
      for (const auto& row : TOKENSOFSTATE(state).literals)
        candidates.insert(candidates.end(), row.begin(), row.end());
      if (candidates.empty()) break;
      int next = candidates[random() % candidates.size()].next;
      // The drawn state stays in half of the tries. Otherwise it becomes ST_CLOSE (1 in 4),
      // ST_STATEMENT or ST_COLON (1 in 8 each); when no candidate leads there, the try is spent
      // without a change.
      if (random() % 2) next = random() % 2 ? ST_CLOSE : random() % 2 ? ST_STATEMENT : ST_COLON;
      std::erase_if(candidates, [&](const CANDIDATE& c) { return c.next != next; });
      if (candidates.empty()) continue;
      std::string longer = text + randomText(candidates[random() % candidates.size()].token, random);
      if (int after = compile(engine, longer)) {
        text = longer;
        state = after;
      }
    }
  }
}

} // namespace
