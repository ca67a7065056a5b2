/*
 * Translates model text in LP form into stack instructions, a row or a declaration at a time. A
 * table gives the words allowed in each state; compile scans for just these, moves to the state
 * the word leads to and lets act write the instructions, which may correct that state. The state
 * belongs to the caller and lasts from call to call, so the next row goes on where the last one
 * ended. Sign, coefficient and number of terms start afresh with each call. Errors collect in a
 * COMPILERREC of the call's own, and the first one ends its loop.
 */
#include "engine/compiler/lp_syntax.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/compiler/compiler.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/opcodes.h"
#include "engine/session/title.h"

namespace {

enum LPWORD {
  LP_NUMBER = 1,
  LP_NAME,
  LP_PLUS,
  LP_MINUS,
  LP_MAX,
  LP_MIN,
  LP_SUBJECTTO,
  LP_END,
  LP_LE,
  LP_EQ,
  LP_GE,
  LP_TITLE,
  LP_INT, // binary
  LP_GIN, // integer
  LP_FREE,
  LP_SUB, // upper bound
  LP_SLB, // lower bound
};

// A "*" at the end: the word may go on, as in INTEGER.
constexpr struct {
  // The entries "!1" and "!2" aren't words of the text but stand for a number and a name.
  const char* text;
  LPWORD word;
} LPKEYWORDS[] = {
    {"!1", LP_NUMBER},
    {"!2", LP_NAME},
    {"+", LP_PLUS},
    {"-", LP_MINUS},
    {"MAX", LP_MAX},
    {"MIN", LP_MIN},
    {"MAXIMIZE", LP_MAX},
    {"MINIMIZE", LP_MIN},
    {"S.T.", LP_SUBJECTTO},
    {"ST", LP_SUBJECTTO},
    {"SUBJECTTO", LP_SUBJECTTO},
    {"END", LP_END},
    {"<=", LP_LE},
    {"<", LP_LE},
    {"=", LP_EQ},
    {">=", LP_GE},
    {">", LP_GE},
    {"TITLE", LP_TITLE},
    {"INT*", LP_INT},
    {"GIN*", LP_GIN},
    {"FREE*", LP_FREE},
    {"SUB*", LP_SUB},
    {"SLB*", LP_SLB},
};

// What has been read last.
enum LPSTATE {
  // The states are indices into LPSTATETABLE, whose entry 0 is empty. A new state needs its row at
  // the same place there.
  LPS_START = 1, // nothing, or a row's label
  LPS_OBJECTIVE,
  LPS_VARIABLE, // a complete term
  LPS_SUBJECTTO,
  LPS_END,
  LPS_RELATION,
  LPS_ROWEND,
  LPS_TERMSIGN, // sign between two terms
  LPS_COEFFICIENT,
  LPS_SIGN,
  LPS_TITLE,
  LPS_DECLARATION,
  LPS_DECLAREDNAME,
  LPS_DECLAREDNUMBER,
  LPS_DECLAREDSIGN,
};

struct LPTRANSITION {
  std::vector<LPWORD> words;
  LPSTATE next;
};

// What may follow, by state.
const std::vector<LPTRANSITION> TERM = {
    {{LP_NUMBER}, LPS_COEFFICIENT}, {{LP_NAME}, LPS_VARIABLE}, {{LP_PLUS, LP_MINUS}, LPS_SIGN}};
const std::vector<LPTRANSITION> DECLARATION = {{{LP_INT, LP_GIN, LP_FREE, LP_SUB, LP_SLB}, LPS_DECLARATION}};

// The first list is taken by value, so TERM and DECLARATION stay as they are. Both must be defined
// above LPSTATETABLE, which is built from them at the start of the program.
std::vector<LPTRANSITION> operator+(std::vector<LPTRANSITION> a, const std::vector<LPTRANSITION>& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}

const std::vector<LPTRANSITION> LPSTATETABLE[] = {
    {},
    /* LPS_START */ TERM + std::vector<LPTRANSITION>{{{LP_MAX, LP_MIN}, LPS_OBJECTIVE},
                                                     {{LP_TITLE}, LPS_TITLE},
                                                     {{LP_END}, LPS_END}},
    /* LPS_OBJECTIVE */ TERM +
        std::vector<LPTRANSITION>{{{LP_END}, LPS_END}, {{LP_SUBJECTTO}, LPS_SUBJECTTO}},
    /* LPS_VARIABLE */
    {{{LP_PLUS, LP_MINUS}, LPS_TERMSIGN},
     {{LP_LE, LP_EQ, LP_GE}, LPS_RELATION},
     {{LP_SUBJECTTO}, LPS_SUBJECTTO}},
    /* LPS_SUBJECTTO */ TERM + std::vector<LPTRANSITION>{{{LP_END}, LPS_END}},
    /* LPS_END */ DECLARATION + std::vector<LPTRANSITION>{{{LP_END}, LPS_END}},
    /* LPS_RELATION */ {{{LP_NUMBER}, LPS_ROWEND}, {{LP_PLUS, LP_MINUS}, LPS_SIGN}},
    /* LPS_ROWEND */ TERM + std::vector<LPTRANSITION>{{{LP_END}, LPS_END}},
    /* LPS_TERMSIGN */ TERM,
    /* LPS_COEFFICIENT */ {{{LP_NAME}, LPS_VARIABLE}},
    /* LPS_SIGN */ TERM,
    /* LPS_TITLE */ TERM + std::vector<LPTRANSITION>{{{LP_MAX, LP_MIN}, LPS_OBJECTIVE}},
    /* LPS_DECLARATION */ {{{LP_NAME}, LPS_DECLAREDNAME}, {{LP_NUMBER}, LPS_DECLAREDNUMBER}},
    /* LPS_DECLAREDNAME */
    DECLARATION +
        std::vector<LPTRANSITION>{{{LP_NUMBER}, LPS_DECLAREDNUMBER}, {{LP_PLUS, LP_MINUS}, LPS_DECLAREDSIGN}},
    /* LPS_DECLAREDNUMBER */ DECLARATION,
    /* LPS_DECLAREDSIGN */ {{{LP_NUMBER}, LPS_DECLAREDNUMBER}},
};

// Turns the table into lists for the scanner, once, at the first call. Each spelling of a word
// gets its own entry, so "<" and "<=" lead to the same state.
const CANDIDATES& wordsOfState(int lpstate) {
  static const auto states = [] {
    std::array<CANDIDATES, std::size(LPSTATETABLE)> all;
    for (size_t s = 1; s < all.size(); s++)
      for (const LPTRANSITION& transition : LPSTATETABLE[s])
        for (auto [text, word] : LPKEYWORDS)
          if (std::find(transition.words.begin(), transition.words.end(), word) != transition.words.end())
            all[s].add({text, word, transition.next});
    return all;
  }();
  return states[lpstate];
}

// One call of COMPILELP.
class LPEXPRESSION {
public:
  LPEXPRESSION(ENGINESTATE& s, int& c) : state(s), lpstate(c) {}
  FAILURE compile(int& errpos);

private:
  void act(int before);
  void addTerm();
  void addLabel();
  void addRightSide();
  void addTitle();
  // The end of a row and the OP_SUB of a right side need a value on the stack, so an empty sum
  // becomes 0.
  void closeSum() {
    if (nterms == 0) writeNumber(state, rec, 0); // every coefficient was 0
  }
  void declare();
  void declareMany();
  void end(int kind) {
    write(OP_ENDROW, {kind});
    done = true;
  }
  void write(int opcode, std::initializer_list<int> operands = {}) {
    writeInstruction(state, rec, opcode, operands);
  }
  // Takes the state before the current word, as lpstate has already moved on. Only in these places
  // can a name or number before ")" be a label.
  bool opensRow(int before) const {
    return before == LPS_START || before == LPS_OBJECTIVE || before == LPS_SUBJECTTO || before == LPS_ROWEND;
  }

  ENGINESTATE& state;
  int& lpstate;
  COMPILERREC rec; // for the writers of instructions
  SCANNED token;
  int word = 0;
  double coefficient = 1; // its sign first, then the signed number
  int nterms = 0;
  bool rightside = false;
  int declaration = 0;
  bool done = false;
};

FAILURE LPEXPRESSION::compile(int& errpos) {
  int start = state.program.NUMINS;
  bool marked = false;
  write(OP_BEGROW);
  while (!done && rec.NERR == 0) {
    state.reader.ENDSROW = rightside || declaration != 0;
    SCANTOKEN(state, wordsOfState(lpstate), token);
    errpos = state.reader.TOKENSTART;
    if (token.status > 0) return token.status;
    // The first word gets a line mark, and after it the first word of each further line.
    if (!marked || state.program.LASTLINE < state.reader.CURLINE) writeLineMark(state, rec);
    marked = true;
    if (!token.found) {
      // At the end of the text nothing may be left but what dropLooseMarks removes; any other
      // instruction belongs to an unfinished row.
      if (!token.ended) return MSG_SYNTAX;
      dropLooseMarks(state, start);
      return state.program.NUMINS > start ? int{MSG_SYNTAX} : 0;
    }
    int before = lpstate;
    word = token.found->token;
    lpstate = token.found->next;
    act(before);
  }
  dropLooseMarks(state, start);
  return rec.NERR;
}

void LPEXPRESSION::act(int before) {
  switch (lpstate) {
  case LPS_OBJECTIVE: rec.RELKIND = word == LP_MAX ? ROW_MAX : ROW_MIN; break;
  // In LP form the objective has no right side, so the words for "subject to" end its row.
  case LPS_SUBJECTTO: closeSum(); return end(rec.RELKIND);
  case LPS_RELATION:
    // The objective has set RELKIND to ROW_MAX or ROW_MIN, so a relation in it fails here as well.
    if (rec.RELKIND != ROW_NOREL) return fail(rec, MSG_MANYRELATIONS);
    rec.RELKIND = word == LP_LE ? ROW_LE : word == LP_EQ ? ROW_EQ : ROW_GE;
    coefficient = 1;
    rightside = true;
    break;
  // The first sign after a term sets the factor, and further signs turn it: "- - 3" gives -1, then
  // 1, then 3.
  case LPS_TERMSIGN: coefficient = word == LP_MINUS ? -1 : 1; break;
  case LPS_SIGN:
  case LPS_DECLAREDSIGN:
    if (word == LP_MINUS) coefficient = -coefficient;
    break;
  case LPS_COEFFICIENT:
    // A signed right side such as "<= -5" comes here by way of LPS_SIGN, while "<= 5" leads
    // straight to LPS_ROWEND.
    if (rightside) return addRightSide();
    // In "3) x + y" the 3 is a label. It is skipped without being stored, and the row starts over
    // with its coefficient unchanged.
    if (opensRow(before) && PEEKCHARACTER(state) == ')' && token.real == std::floor(token.real)) {
      NEXTCHARACTER(state); // a number as the row's label
      lpstate = LPS_START;
    } else {
      coefficient *= token.real;
    }
    break;
  case LPS_VARIABLE:
    if (rightside) return fail(rec, MSG_SYNTAX);
    if (opensRow(before) && PEEKCHARACTER(state) == ')') return addLabel();
    return addTerm();
  case LPS_ROWEND: return addRightSide();
  case LPS_TITLE: return addTitle();
  case LPS_DECLARATION:
    declaration = word;
    coefficient = 1;
    break;
  case LPS_DECLAREDNAME: return declare();
  case LPS_DECLAREDNUMBER: return declareMany();
  }
}

void LPEXPRESSION::addLabel() {
  NEXTCHARACTER(state);
  int number;
  if (FINDNAMEINDEX(state, token.text, number) != NAME_NONE) {
    state.errors.ERRTEXT = token.text;
    return fail(rec, MSG_NAMEINUSE);
  }
  // The name was just found to be unused, so the row can take it; a row number of 0 means that
  // there was no room.
  int row = newRowName(state, token.text, {});
  if (row == 0) return fail(rec, MSG_COMPILERMEMORY);
  write(OP_ROWNAME, {row});
  lpstate = LPS_START;
}

void LPEXPRESSION::addTerm() {
  // Takes the factor and puts 1 back at once, so that every way out leaves the next term a fresh
  // start.
  double factor = std::exchange(coefficient, 1);
  int variable;
  int kind = FINDNAMEINDEX(state, token.text, variable);
  if (kind == NAME_NONE)
    variable = ADDSCALARVARIABLE(state, token.text);
  else if (kind != NAME_SCALAR)
    return fail(rec, MSG_SYNTAX);
  if (variable == 0) return fail(rec, MSG_COMPILERMEMORY);
  if (factor == 0) return; // but the variable may be declared
  // The sign goes into the operator, not the number. "- 2 x" pushes 2 and x and multiplies, then
  // negates as the first term or subtracts as a later one. A factor of 1 or -1 needs no number.
  bool scaled = std::fabs(factor) != 1;
  if (scaled) writeNumber(state, rec, std::fabs(factor));
  write(OP_PUSHV, {variable});
  if (scaled) write(OP_MUL);
  if (nterms++ > 0)
    write(factor > 0 ? OP_ADD : OP_SUB);
  else if (factor < 0)
    write(OP_NEGATE);
}

// Brings the right side over to the left: "x + y >= 4" becomes x + y - 4, and the relation goes
// into OP_ENDROW.
void LPEXPRESSION::addRightSide() {
  closeSum();
  writeNumber(state, rec, token.real);
  if (coefficient < 0) write(OP_NEGATE);
  write(OP_SUB);
  lpstate = LPS_ROWEND;
  end(rec.RELKIND);
}

void LPEXPRESSION::addTitle() {
  std::string title;
  READERSTATE& reader = state.reader;
  PEEKCHARACTER(state); // the whole line is in the buffer now
  while (title.size() < LONGESTTEXT) {
    char c = GETINPUTCHAR(state, reader.INPUTBUF, reader.BUFFPTR, reader.BUFFEND);
    if (c == LINEMARK) break;
    // Leading blanks are dropped here and trailing ones below. If nothing but blanks were read the
    // title is empty and isn't stored.
    if (c != ' ' || !title.empty()) title += c;
  }
  // When no character is found, npos + 1 wraps to 0, which suits the empty title.
  title.resize(title.find_last_not_of(' ') + 1);
  if (!title.empty() && !STORETITLE(state, title)) fail(rec, MSG_COMPILERMEMORY);
}

void LPEXPRESSION::declare() {
  int variable;
  // Unlike in addTerm, an unknown name isn't added: a declaration needs a variable the model
  // already has.
  if (FINDNAMEINDEX(state, token.text, variable) != NAME_SCALAR) return fail(rec, MSG_SYNTAX);
  write(OP_PUSHV, {variable});
  nterms++;
  // The call goes on to the number, and nterms then tells declareMany that a variable is on the
  // stack.
  if (declaration == LP_SUB || declaration == LP_SLB) return; // its bound follows
  write(declaration == LP_INT ? OP_BIN : declaration == LP_GIN ? OP_GIN : OP_FREE);
  // The row is complete, so the next call may begin only with another declaration word or find the
  // end of the text.
  lpstate = LPS_DECLAREDNUMBER;
  end(ROW_DECL);
}

// The bound of a variable, or the first n variables of the model.
void LPEXPRESSION::declareMany() {
  if (declaration == LP_SUB || declaration == LP_SLB) {
    if (nterms == 0) return fail(rec, MSG_SYNTAX);
    // The coefficient holds the sign, so "SLB x -5" gives a bound of -5.
    writeNumber(state, rec, coefficient * token.real);
    write(declaration == LP_SUB ? OP_SUBND : OP_SLBND);
    return end(ROW_DECL);
  }
  done = true;
  if (declaration == LP_FREE) return;
  double n = token.real;
  // n must be a whole number from 1 to the number of scalar variables, as the loop uses 1 to n as
  // variable numbers.
  if (n != std::floor(n) || n < 1 || n > state.vars.NSCALARVARS) return fail(rec, MSG_SYNTAX);
  for (int i = 1; i <= n; i++) {
    // For "GIN 3" three rows are written, each from OP_BEGROW to OP_ENDROW; the first OP_BEGROW
    // comes from compile.
    if (i > 1) write(OP_BEGROW); // the first has it already
    write(OP_PUSHV, {i});
    write(declaration == LP_INT ? OP_BIN : OP_GIN);
    write(OP_ENDROW, {ROW_DECL});
  }
}

} // namespace

// compilerstate must hold a valid state on entry, LPS_START for a new model, and should be handed
// back unchanged for the next row.
FAILURE COMPILELP(ENGINESTATE& state, int& compilerstate, int& errpos) {
  return LPEXPRESSION(state, compilerstate).compile(errpos);
}
