/*
 * Runs the instruction list of a row on a stack of texts instead of numbers. An instruction pushes
 * a PIECE or combines the top ones, and each piece carries the strength of its outermost operator,
 * by which the next operator decides about parentheses. For a row that is not an objective, the
 * relation takes the place of a final subtraction or is added at the end with 0 on its right.
 * INSTRTOTEXT makes one EXPRESSIONWRITER per list, calls run once, and takes the text with result
 * only if run answered 0.
 */
#include "engine/interchange/expression_text.h"

#include <vector>

#include "engine/executors/opcodes.h"
#include "engine/session/output.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

const char* RELATIONTEXT(TEXTRELATION relation, int property) {
  constexpr const char* PLAIN[] = {" <=", " =", " >="};
  constexpr const char* CONVEX[] = {" <C=", " =C=", " >="};
  // Neither table has an entry for TEXT_OBJECTIVE, so callers must not come here with it.
  if (property == 3 || property == 5) return CONVEX[relation];
  if (property == 4 || property == 6) return " >C=";
  return PLAIN[relation];
}

namespace {

// How tightly a text holds together; what binds looser than the operator around it needs parentheses.
enum STRENGTH { LOGICAL, RELATION, SUM, PRODUCT, RAISED, WHOLE };

struct PIECE {
  std::string text; // with a blank in front
  STRENGTH strength = WHOLE;
  bool isSigned() const { return text.starts_with(" -"); }
};

// Binary operators by opcode, from SC_PLUS to SC_OR.
struct OPERATOR {
  const char* text;
  STRENGTH strength;
};
constexpr OPERATOR OPERATORS[] = {
    {" +", SUM},         {" -", SUM},         {" *", PRODUCT},     {" /", PRODUCT},     {" ^", RAISED},
    {" #EQ#", RELATION}, {" #NE#", RELATION}, {" #LE#", RELATION}, {" #GE#", RELATION}, {" #LT#", RELATION},
    {" #GT#", RELATION}, {" #AND#", LOGICAL}, {" #OR#", LOGICAL}};

class EXPRESSIONWRITER {
public:
  EXPRESSIONWRITER(const SCALARLIST& list, TEXTRELATION relation, int property, const NAMEOF& name)
      : list(list), relation(relation), property(property), name(name) {}

  // 0, or the opcode that cannot be written.
  [[nodiscard]] int run() {
    // With TEXT_LE the list X, 2, SC_MULTIPLY, Y, SC_PLUS leaves " X * 2", then " X * 2 + Y", and
    // the end of run makes it " X * 2 + Y <= 0".
    while (next < list.count) {
      int opcode = list.words[next++];
      if (!instruction(opcode)) return opcode;
    }
    while (pieces.size() > 1) join("");
    if (pieces.empty()) pieces.push_back({" 0"});
    if (!related && relation != TEXT_OBJECTIVE)
      top().text += std::string(RELATIONTEXT(relation, property)) + " 0";
    return 0;
  }

  std::string result() { return std::move(top().text); }

private:
  PIECE& top(size_t below = 0) { return pieces[pieces.size() - 1 - below]; }
  // Past the end it gives 0, so a list that breaks off is not read beyond its count.
  int operand() { return next < list.count ? list.words[next++] : 0; }
  bool has(size_t count) const { return pieces.size() >= count; }

  // The new piece has the default strength WHOLE, so no operator puts a second pair around it.
  static void parenthesise(PIECE& piece) { piece = {" (" + piece.text + ")"}; }

  // Joins the two top pieces with a text between them.
  void join(const char* between) {
    // The joined piece keeps the strength of its left part until the caller sets another.
    const PIECE right = std::move(top());
    pieces.pop_back();
    top().text += between + right.text;
  }

  [[nodiscard]] bool instruction(int opcode) {
    switch (opcode) {
    case SC_PUSHNUM: pieces.push_back({' ' + FMTDBL16G(list.constants[operand()])}); return true;
    case SC_PUSHVAR:
    case SC_PUSHRNDV: pieces.push_back({' ' + name(opcode == SC_PUSHRNDV, operand())}); return true;
    case SC_MARK: mark(operand()); return true;
    case SC_NEGATE: // binds tighter than a power or not, as an option says
      if (!has(1)) return false;
      // A power is put in parentheses, " - ( X ^ 2)", so the text means the same under either
      // setting; a product can do without.
      if (!(top().strength == WHOLE || top().strength == PRODUCT) || top().isSigned()) parenthesise(top());
      top().text.insert(0, " -");
      return true;
    case SC_NOT:
      if (!has(1)) return false;
      if (top().strength != WHOLE || top().isSigned()) parenthesise(top());
      top().text.insert(0, " #NOT#");
      return true;
    default: return opcode >= SC_PLUS && opcode <= SC_OR ? binary(opcode) : function(opcode);
    }
  }

  void mark(int tag) {
    if (tag == MARK_START) sourceForm = true;
    // A piece that the mark puts in parentheses is WHOLE, so binary finds nothing to add to it.
    if (tag == MARK_PARENS && sourceForm && has(1)) parenthesise(top());
  }

  [[nodiscard]] bool binary(int opcode) {
    if (!has(2)) return false;
    // In this form the last subtraction separates the two sides of the row: 2 * X, 7, SC_MINUS
    // with TEXT_LE becomes " 2 * X <= 7" and not " 2 * X - 7 <= 0".
    if (sourceForm && opcode == SC_MINUS && next == list.count && relation != TEXT_OBJECTIVE) {
      join(RELATIONTEXT(relation, property));
      related = true;
      return true;
    }
    // A mark after the power tells that the model text called the function. Both words of the mark
    // must lie within the list, and they are skipped once used.
    bool call = opcode == SC_POWER && next + 1 < list.count && list.words[next] == SC_MARK &&
                list.words[next + 1] == MARK_POWFN;
    if (sourceForm && call) {
      next += 2;
      join(",");
      top() = {" @POW(" + top().text + ")"};
      return true;
    }
    const auto [text, strength] = OPERATORS[opcode - SC_PLUS];
    PIECE &left = top(1), &right = top();
    // Adding to 0 or multiplying 1 changes nothing, so only the right piece stays, with its own
    // strength.
    if ((opcode == SC_PLUS && left.text == " 0") || (opcode == SC_MULTIPLY && left.text == " 1")) {
      left = std::move(right); // the beginning of a loop
      pieces.pop_back();
      return true;
    }
    // Without parentheses a signed base would read as the negative of a power: -X squared becomes
    // " ( - X) ^ 2".
    if (left.strength < strength || (opcode == SC_POWER && left.isSigned())) parenthesise(left);
    const bool joins = opcode == SC_PLUS || opcode == SC_MULTIPLY;
    // At equal strength the right side needs parentheses unless the operator is + or *: X - ( Y -
    // Z) keeps them, X + ( Y - Z) becomes X + Y - Z.
    if (right.strength < strength || (right.strength == strength && !joins)) parenthesise(right);
    join(text);
    top().strength = strength;
    return true;
  }

  [[nodiscard]] bool function(int opcode) {
    const NUMERICFUNCTION* known = FUNCTIONBYSCALAR(opcode);
    const OPCODEROW* row = opcode == SC_USER ? FINDOPCODE(OP_USER)
                           : known           ? OPCODEBYNAME(known->name)
                                             : nullptr;
    if (!row || !row->token[0]) return false;
    // Where the table gives no fixed number of arguments, and for SC_USER, the word after the
    // opcode holds it.
    int count = known && known->arguments >= 0 ? known->arguments : operand();
    if (!has(count)) return false;
    // A function without arguments gets an empty piece to be written into.
    if (count == 0) pieces.push_back({});
    for (int i = 1; i < count; ++i) join(",");
    // Only the closing parenthesis is added, so the token has to bring the opening one.
    top() = {' ' + std::string(row->token) + top().text + ")"};
    return true;
  }

  // The list and the name function are held by reference and must outlive the writer.
  const SCALARLIST& list;
  const TEXTRELATION relation;
  const int property;
  const NAMEOF& name;
  std::vector<PIECE> pieces;
  int next = 0;
  bool related = false;    // the relation has been written
  bool sourceForm = false; // the list keeps the parentheses of the model text, so none are added
};

} // namespace

bool INSTRTOTEXT(const SCALARLIST& list, TEXTRELATION relation, int property, const NAMEOF& name,
                 std::string& text, int& opcode) {
  EXPRESSIONWRITER writer(list, relation, property, name);
  opcode = writer.run();
  // On failure text keeps what it held before.
  if (opcode != 0) return false;
  text = writer.result();
  return true;
}
