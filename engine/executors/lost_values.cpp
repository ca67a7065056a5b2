// What CALC makes of an answer that no solve has found is none either. That holds for what is computed from
// it, and for what a statement assigns, or would have assigned, that runs or doesn't because of it. The next
// solve that finds an answer ends the second: what it decides counts.
#include "engine/core/kept.h"
#include "engine/core/solution_values.h"
#include "engine/executors/machine.h"
#include "engine/executors/model_queries.h"

void MACHINE::noteLoss(int variable) {
  // In a subscript its number would be some member's all the same. What has been released keeps its value.
  if (isOpenSubscript(variable)) {
    const char answer = chars(state, state.vars.VARANSWER)[variable];
    if (VARVALUE[variable] == VARUNSET || answer == ANSWER_LOST || answer == ANSWER_UNUSED)
      stop(MSG_ILLDEFINED, {{0, -variable}, {}, {}, {}, true});
  }
  if (!lost_ && !isTarget() && ANSWEROF(state, variable) < ANSWER_UNUSED) lost_ = SOMEVALUES;
}

bool MACHINE::isLost(int entry) const {
  return lost_ == ANYTHING ||
         (lost_ && (TAG[entry] == TAG_UNFIXED || (TAG[entry] == TAG_ROW && !HASSOLUTION(state)) ||
                    (TAG[entry] == TAG_VAR && ANSWEROF(state, AUX1[entry]) < ANSWER_UNUSED)));
}

bool MACHINE::settles(int opcode, int entry) {
  if (opcode != OP_AND && opcode != OP_OR) return false;
  auto lacks = [&](int side) { return TAG[side] == TAG_ERROR ? lacksAnswer(side) : isLost(side); };
  const bool first = lacks(entry), second = lacks(entry + 1);
  if (first == second || (VAL[first ? entry + 1 : entry] != 0) != (opcode == OP_OR)) return false;
  TAG[entry] = TAG_NUMBER;
  return true;
}

void MACHINE::noteLostSet(int set) {
  if (!state.sets.LOSTSETS.contains(set)) return;
  if (needsanswers) stop(MSG_NOSOLUTION);
  lost_ = ANYTHING;
}

void MACHINE::noteStored(int variable) {
  const bool lost = lost_ || isAstray();
  chars(state, state.vars.VARANSWER)[variable] = lost ? ANSWER_LOST : ANSWER_FOUND;
  state.solution.LOSSES |= lost;
  if (!lost) lostattributes_.clear();
}

// Within a formula, a lost condition decides on members of a sum or the like; else on statements.
void MACHINE::noteWay() {
  const bool lost = isLost(SP + 1);
  if (SP > 0) {
    if (lost && TAG[SP] != TAG_ERROR) TAG[SP] = TAG_UNFIXED;
  } else if (lost) {
    loseWay();
  } else {
    lost_ = NOTHING;
  }
}

// A lost value decides where the run goes on. What depends on that is the smallest stretch of code that no
// jump leaves: both branches of an @IFC, one turn of a loop whose condition it is, or a whole loop.
void MACHINE::loseWay() {
  STRETCH stretch = {IP, IP + 1, state.solution.ANSWERS};
  int at = IP;
  if (const int top = CODE[IP] == OP_IFGOTO ? JUMPTARGET(CODE, IP + 1) : IP;
      CODE[top] == OP_GETNEXT && top < IP) {
    at += INSTRWORDS(CODE, at);
    stretch.end = JUMPTARGET(CODE, top + 1) - 2; // the jump back to the top
  }
  while (at < stretch.end) {
    const int target = FINDOPCODE(CODE[at])->operands[0] == 'j' ? JUMPTARGET(CODE, at + 1) : at;
    at += INSTRWORDS(CODE, at);
    stretch.end = std::max(stretch.end, target);
    if (target < stretch.first) at = stretch.first = target;
  }
  lostprocedures_.clear();
  loseTargets(CODE, stretch.first, stretch.end, CODE[IP] == OP_IFGOTO && stretch.first == IP);
  if (!isAstray()) astray_ = stretch;
  lost_ = NOTHING;
}

// `here`: only the elements for the members that the open loops are at.
void MACHINE::loseTargets(const VIEW<int>& code, int first, int end, bool here) {
  int depth = 0, subscripts = 0, statement = first;
  std::vector<int> objects; // that the statement names, by their places in the code
  for (int at = first; at < end; at += INSTRWORDS(code, at)) {
    size_t targets = 0;
    switch (code[at]) {
    case OP_BEGROW:
      statement = at;
      objects.clear();
      break;
    case OP_BEGFOR: // SETUP and GETNEXT follow
      if (!here || SETDEFINED[code[at + 2]] < 1 || !loops.open(state, code, at + 1)) break;
      while (loops.next()) loseTargets(code, at + 5, JUMPTARGET(code, at + 4), true);
      loops.close();
      at = JUMPTARGET(code, at + 4);
      break;
    case OP_SETUP: depth++; break;
    case OP_POPSET: depth--; break;
    case OP_BEGSUBSCR: subscripts++; break;
    case OP_ENDSUBSCR: subscripts--; break;
    case OP_PUSHV:
    case OP_PUSHS:
    case OP_PSHATREF:
      if (subscripts == 0) objects.push_back(at);
      break;
    case OP_RANK: targets = 1; break;
    case OP_ENDROW: targets = code[at + 1] == ROW_EQ; break;
    case OP_INSERT: state.sets.LOSTSETS.insert(code[at + 1]); break;
    case OP_EXECPROC: loseProcedure(code[at + 1]); break;
    default:
      if (FINDOPCODE(code[at])->operands[0] == 'L' && code[at + 1] == 0)
        targets = code[at + 2]; // of a data link
    }
    for (size_t i = 0; i < std::min(targets, objects.size()); i++)
      loseTarget(code, statement, objects[i], here && depth == 0);
  }
}

void MACHINE::loseTarget(const VIEW<int>& code, int statement, int position, bool here) {
  std::vector<int> variables;
  if (code[position] == OP_PUSHV) {
    variables = {code[position + 1]};
  } else if (code[position] == OP_PUSHS && here) {
    const KEPT place(IP, IP), depth(SP, 0), line(record.LINE, record.LINE), status(record.STATUS, 0);
    lost_ = NOTHING;
    run(statement + 1, position); // computes its subscripts
    if (TAG[1] == TAG_VAR && !lost_) variables = {AUX1[1]};
  }
  if (variables.empty()) {
    const int set = code[position] == OP_PUSHS ? code[position + 2] : 0;
    const int attribute = code[position + 1] + (set > 0 ? SETATTRSTART[set] - 1 : 0);
    if (lostattributes_.insert(attribute).second) variables = ATTRIBUTEELEMENTS(state, attribute);
  }
  auto answer = chars(state, state.vars.VARANSWER);
  for (int variable : variables) answer[variable] = ANSWER_LOST;
  state.solution.LOSSES = true;
}

// What a procedure assigns, and those that it calls.
void MACHINE::loseProcedure(int number) {
  if (!lostprocedures_.insert(number).second) return;
  auto start = ints(state, state.program.SECTSTART);
  loseTargets(ints(state, state.program.HSECTIONCODE), start[number], start[number + 1], false);
}
