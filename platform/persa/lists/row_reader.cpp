/*
 * Reads the lists of rows and objective, written as operands before operators, and finds out what
 * is linear, quadratic or nonlinear in each. A stack of values is worked through whose terms,
 * products, columns and squares lie in common arrays; each value only knows where its own begin,
 * and they end where those of the next begin. The result is tidied and then copied into the
 * problem, the objective before the rows. Stretches of rows can be read by separate readers that
 * are joined in order. At the end the matrices by row and column are completed and handed over,
 * which leaves the reader empty.
 */
#include "platform/persa/lists/row_reader.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/parallel.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace persa {

namespace {

// Multiplying out two sums may not take more terms than this; beyond, the product counts as nonlinear.
constexpr size_t MAXPRODUCTS = 1 << 22;
// Keeps the highest number of a parameter plus one within an int.
constexpr int MAXPARAMETERS = 1 << 30;

// Between 1 and 2, and far from simple relations between the parameters.
double oddNumber(int parameter) {
  // The first parameter gets about 1.618, the second about 1.236. With simple numbers, terms could
  // cancel out by chance and a column would be missing from the row.
  constexpr double GOLDEN = 0.6180339887498949;
  return 1 + std::fmod((parameter + 1) * GOLDEN, 1);
}

bool contains(const std::vector<int>& sorted, int column) {
  return !sorted.empty() && std::binary_search(sorted.begin(), sorted.end(), column);
}

} // namespace

ROWREADER::ROWREADER(MODEL& model, PROBLEM start) : ROWREADER(model, start.columns()) {
  problem = std::move(start);
  threads = model.parameters.whole(PAR_THREADS);
  callsUser = true;
}

ROWREADER::ROWREADER(MODEL& model, int columns)
    : model(model), variables(columns), wantsQuadratics(model.parameters.whole(PAR_QUADRATICS)) {}

// Reads a stretch of the rows of another reader. Types, right-hand sides and linear terms go
// straight into the arrays of that one from the given row and entry on, so these must have their
// size before. Products, lists and nonlinear columns are kept here until takeParts fetches them.
ROWREADER::ROWREADER(MODEL& model, ROWREADER& whole, int row, int entry)
    : ROWREADER(model, int(whole.variables)) {
  this->whole = &whole.problem;
  nextRow = row;
  nextEntry = firstEntry = entry;
}

void ROWREADER::expect(int rows, int64_t words) {
  problem.rowType.reserve(rows);
  problem.rowKind.reserve(rows);
  problem.rhs.reserve(rows);
  problem.byRow.begin.reserve(rows + 1);
  problem.byRow.index.reserve(words / 3); // the shortest term: PUSHVAR, column, PLUS
  problem.byRow.value.reserve(words / 3);
}

// Sets the exact sizes, larger or smaller. begin has one entry more than there are rows, for the
// end of the last.
void ROWREADER::makeRoom(int rows, int entries) {
  problem.rowType.resize(rows);
  problem.rowKind.resize(rows);
  problem.rhs.resize(rows);
  problem.byRow.begin.resize(rows + 1);
  problem.byRow.index.resize(entries);
  problem.byRow.value.resize(entries);
}

// A constant may still be NAN, which stands for a value that is not defined.
bool ROWREADER::isConstant(size_t value) const {
  const VALUE& v = values[value];
  const size_t end = value + 1 == values.size() ? terms.size() : values[value + 1].terms;
  return v.terms == end && isLinear(value);
}

bool ROWREADER::isLinear(size_t value) const {
  const VALUE& v = values[value];
  if (value + 1 == values.size())
    return v.products == products.size() && v.columns == columns.size() && v.squares == squares.count();
  const VALUE& next = values[value + 1];
  return v.products == next.products && v.columns == next.columns && v.squares == next.squares;
}

// The last value or, when the last is a constant, the one before it.
void ROWREADER::scale(size_t value, double factor, bool divide) {
  VALUE& v = values[value];
  // Dividing directly rounds once; multiplying by the reciprocal would round twice. The columns of
  // nonlinear parts are left alone, as a factor doesn't change what a value depends on.
  auto apply = [&](auto& number) { divide ? number /= factor : number *= factor; };
  apply(v.constant);
  for (size_t i = v.terms; i < terms.size(); ++i) apply(terms[i].coefficient);
  for (size_t i = v.products; i < products.size(); ++i) apply(products[i].value);
  for (int i = v.squares; i < squares.count(); ++i) apply(squares.factor[i]);
}

// Drops everything from the beginning of this value on, in all four arrays. The stack of values is
// left to the caller.
void ROWREADER::cutTo(const VALUE& value) {
  terms.resize(value.terms);
  products.resize(value.products);
  columns.resize(value.columns);
  squares.erase(value.squares, squares.count());
}

// Replaces the last `count` values by one that depends on their columns in some way.
void ROWREADER::makeNonlinear(size_t count) {
  // NAN in any of the values has to survive, or an undefined row would pass as a nonlinear one.
  bool undefined = std::any_of(values.end() - count, values.end(),
                               [](const VALUE& value) { return std::isnan(value.constant); });
  values.resize(values.size() - count + 1);
  // This is the first of the values, whose beginnings now cover what all of them had. Terms,
  // products and squares turn into columns, where repeated ones do no harm: tidy sorts them out.
  VALUE& value = values.back();
  for (size_t i = value.terms; i < terms.size(); ++i) columns.push_back(terms[i].column);
  for (size_t i = value.products; i < products.size(); ++i) {
    columns.push_back(products[i].first);
    columns.push_back(products[i].second);
  }
  for (int i = value.squares; i < squares.count(); ++i)
    for (auto [column, _] : squares.terms.line(i)) columns.push_back(column);
  terms.resize(value.terms);
  products.resize(value.products);
  squares.erase(value.squares, squares.count());
  value.constant = undefined ? NAN : 0;
}

// Whether the last two values, both linear, are the same.
bool ROWREADER::isRepeated() const {
  // Compares terms in the order they were written: (X + Y) * (X + Y) is found, while (X + Y) * (Y
  // + X) is multiplied out like any other product.
  const VALUE &a = values[values.size() - 2], &b = values.back();
  return double(a.constant) == double(b.constant) && terms.size() - b.terms == b.terms - a.terms &&
         std::equal(terms.begin() + b.terms, terms.end(), terms.begin() + a.terms);
}

// Squares the last value, which is linear.
void ROWREADER::keepSquare() {
  // The square takes the constant with it, as in (X + 3) ^ 2, so 0 is left in the value; otherwise
  // the 3 would count again beside the square.
  VALUE& value = values.back();
  mergeTerms(value.terms);
  for (size_t i = value.terms; i < terms.size(); ++i)
    squares.terms.add(terms[i].column, terms[i].coefficient);
  terms.resize(value.terms);
  squares.close(1, value.constant);
  value.constant = std::isnan(value.constant) ? NAN : 0;
}

// Replaces the last two values by their product. A constant factor only scales the other. Two
// linear values become products of columns where quadratics are wanted, and anything else becomes
// nonlinear.
void ROWREADER::multiply() {
  size_t second = values.size() - 1, first = second - 1;
  if (isConstant(second)) {
    scale(first, values[second].constant);
  } else if (isConstant(first)) {
    double factor = values[first].constant;
    scale(second, factor);
    // The constant in front has no terms, so its beginnings are the same as those of the second
    // value, and it takes them over once that one is popped.
    values[first].constant = values[second].constant;
  } else {
    const VALUE a = values[first], b = values[second];
    size_t firstTerms = b.terms - a.terms, secondTerms = terms.size() - b.terms;
    const bool isQuadratic = wantsQuadratics && isLinear(first) && isLinear(second);
    if (isQuadratic && isObjective && isRepeated()) {
      terms.resize(b.terms);
      values.pop_back();
      keepSquare();
      return;
    }
    // Two sums of 2048 terms are still multiplied out, as that makes 1 << 22 products exactly.
    if (!isQuadratic || firstTerms * secondTerms > MAXPRODUCTS) {
      makeNonlinear(2);
      return;
    }
    // The smaller column comes first, so that X * Y and Y * X meet when the products are merged.
    for (size_t i = a.terms; i < b.terms; ++i)
      for (size_t j = b.terms; j < terms.size(); ++j)
        products.push_back({0, std::min(terms[i].column, terms[j].column),
                            std::max(terms[i].column, terms[j].column),
                            terms[i].coefficient * terms[j].coefficient});
    size_t kept = a.terms; // most have no coefficient left
    for (size_t i = a.terms; i < terms.size(); ++i) {
      // The terms of each sum are multiplied by the constant of the other: (X + 2) * (Y + 3) has X
      // * Y, 3 * X, 2 * Y and 6. Both constants come from copies, and the first value's own is
      // changed only afterwards.
      terms[i].coefficient *= i < b.terms ? b.constant : a.constant;
      if (terms[i].coefficient != 0) terms[kept++] = terms[i];
    }
    terms.resize(kept);
    values[first].constant *= b.constant;
  }
  values.pop_back();
}

// A function of the last `count` values.
int ROWREADER::callFunction(int opcode, int count) {
  // Replaces the arguments by the result and answers 0 or an error. With constants only, the
  // function is computed at once. Otherwise a fixed condition, powers of 1 and 2 and squares are
  // dealt with first, and what remains is nonlinear in all columns of its arguments.
  size_t first = values.size() - count;
  auto constant = [&](int argument) { return isConstant(first + argument); };

  if (opcode == SC_IF && constant(0)) {
    // The branch that is taken stays what it is.
    const VALUE condition = values[first], yes = values[first + 1], no = values[first + 2];
    if (condition.constant != 0) {
      // The condition is a constant and owns nothing, so the first branch begins where it begins,
      // and cutting off the second is enough. In the other case the first branch is cut out from
      // between.
      cutTo(no);
      values[first].constant = yes.constant;
    } else {
      terms.erase(terms.begin() + yes.terms, terms.begin() + no.terms);
      products.erase(products.begin() + yes.products, products.begin() + no.products);
      columns.erase(columns.begin() + yes.columns, columns.begin() + no.columns);
      squares.erase(yes.squares, no.squares);
      values[first].constant = no.constant;
    }
    // NAN counts as not 0 above and takes the first branch, but the result must stay undefined.
    if (std::isnan(condition.constant)) values[first].constant = NAN;
    values.resize(first + 1);
    return 0;
  }
  if (opcode == SC_POWER && constant(1) && !constant(0)) {
    // A constant exponent owns no terms, so popping it leaves the base as the last value.
    double exponent = values[first + 1].constant;
    if (exponent == 1) {
      values.pop_back();
      return 0;
    }
    if (exponent == 2) {
      values.pop_back();
      opcode = SC_SQR;
      count = 1;
    }
  }
  if (opcode == SC_SQR && !constant(0)) {
    if (!wantsQuadratics || !isLinear(values.size() - 1)) {
      makeNonlinear(1);
      return 0;
    }
    if (isObjective) {
      keepSquare();
      return 0;
    }
    // Outside the objective the value is put on the stack a second time and multiplied by itself.
    // The end has to be noted before, because the loop appends to the list it reads from.
    const VALUE value = values.back();
    size_t end = terms.size();
    push(value.constant);
    for (size_t i = value.terms; i < end; ++i) terms.push_back(TERM(terms[i]));
    multiply();
    return 0;
  }

  for (int i = 0; i < count; ++i)
    if (!constant(i)) {
      // A branch without a value mustn't spoil the whole row if its condition may rule it out, so
      // NAN is taken out of both before makeNonlinear looks for it.
      if (opcode == SC_IF) values[first + 1].constant = values[first + 2].constant = 0; // they may not matter
      makeNonlinear(count);
      return 0;
    }
  arguments.clear();
  for (int i = 0; i < count; ++i) arguments.push_back(values[first + i].constant);
  double result = NAN;
  if (opcode == SC_USER) {
    // Only the reader that was given a whole problem may call the user's functions; the others
    // give up with this error.
    if (!callsUser) return ERR_NOTNOW;
    result = userValue(model, arguments);
    // Built-in functions aren't even called with NAN, so none can turn it into a number again. The
    // user's function is called regardless, and its NAN is an error unless random parameters are
    // in the list.
    if (std::isnan(result) && !isRandom) return ERR_NOVALUE;
  } else if (std::none_of(arguments.begin(), arguments.end(), [](double x) { return std::isnan(x); })) {
    result = FUNCTIONBYSCALAR(opcode)->search(arguments.data(), count);
  }
  values.resize(first);
  push(result);
  return 0;
}

// Adds terms to the last value as long as they are written like most: number, column, multiply, add. Answers
// how many words they take. A long run of them is shared out among the threads.
int ROWREADER::takeTerms(const int* code, int length) {
  // Six words are PUSHNUM, number, PUSHVAR, column, MULTIPLY and PLUS. The comparisons as unsigned
  // also refuse negative places.
  constexpr int WORDS = 6, LONG = 1 << 12;
  auto take = [&](int i, TERM& term) {
    const int* word = code + int64_t(WORDS) * i;
    if (word[0] != SC_PUSHNUM || word[2] != SC_PUSHVAR || word[4] != SC_MULTIPLY || word[5] != SC_PLUS ||
        unsigned(word[1]) >= numbers || unsigned(word[3]) >= variables)
      return false;
    term = {word[3], number[word[1]]};
    return true;
  };
  const int most = length / WORDS;
  int taken = 0;
  for (TERM term; taken < std::min(most, LONG) && take(taken, term); ++taken) terms.push_back(term);
  if (taken < LONG || threads == 1) return WORDS * taken;

  const size_t before = terms.size() - taken;
  // All places exist before the threads start, so each can write its terms without moving the
  // list.
  terms.resize(before + most);
  std::atomic<int> end = most;
  RUNSTRETCHES(threads, most - taken, [&](int first, int last) {
    for (int i = taken + first; i < taken + last; ++i)
      if (!take(i, terms[before + i])) {
        // Lowers end to the first term that doesn't fit. If another thread has changed it
        // meanwhile, known takes the new value and the loop stops when that is lower already.
        // Everything from end on is cut off below, even if a later stretch fitted.
        for (int known = end; i < known && !end.compare_exchange_weak(known, i);) {
        }
        return;
      }
  });
  terms.resize(before + end);
  return WORDS * end;
}

// Leaves the result in the first value and the common arrays, from which addObjective and addRow
// copy it. Places and stack heights are checked before use, so a damaged list ends in ERR_LIST.
int ROWREADER::read(int begin, int length, bool isObjective) {
  this->isObjective = isObjective;
  const int* code = this->code + begin;
  values.clear();
  terms.clear();
  terms.reserve(length / 4); // a term takes four to six words
  products.clear();
  columns.clear();
  if (squares.count() > 0) squares = {}; // after an error
  isRandom = false;

  for (int at = 0; at < length;) {
    int opcode = code[at++];
    size_t height = values.size();
    switch (opcode) {
    case SC_PUSHNUM:
      if (at == length || unsigned(code[at]) >= numbers) return ERR_LIST;
      // Needs a value to add to, hence the height. The run starts at the opcode that has been read
      // already, so it is handed over from one word earlier and that word is subtracted again.
      if (int words = height > 0 ? takeTerms(code + at - 1, length - at + 1) : 0) {
        at += words - 1;
        break;
      }
      // A column with its coefficient goes in as one value, which saves a push and a
      // multiplication.
      if (at + 4 <= length && code[at + 1] == SC_PUSHVAR && code[at + 3] == SC_MULTIPLY &&
          unsigned(code[at + 2]) < variables) {
        push(0);
        terms.push_back({code[at + 2], number[code[at]]});
        at += 4;
        break;
      }
      push(number[code[at++]]);
      break;
    case SC_PUSHVAR:
      if (at == length || unsigned(code[at]) >= variables) return ERR_LIST;
      push(0);
      terms.push_back({code[at++], 1});
      break;
    case SC_MARK:
      if (at == length) return ERR_LIST;
      ++at;
      break;
    case SC_PUSHRNDV:
      if (at == length || code[at] < 0 || code[at] >= MAXPARAMETERS) return ERR_LIST;
      parameters = std::max(parameters, code[at] + 1);
      isRandom = true;
      push(oddNumber(code[at++]));
      break;
    case SC_PLUS:
      if (height < 2) return ERR_LIST;
      // Only the constants have to be added. The terms of both values are neighbours, so they
      // belong to the lower one as soon as the upper is popped.
      values[height - 2].constant += values[height - 1].constant;
      values.pop_back();
      break;
    case SC_MINUS:
      if (height < 2) return ERR_LIST;
      scale(height - 1, -1);
      values[height - 2].constant += values[height - 1].constant;
      values.pop_back();
      break;
    case SC_NEGATE:
      if (height < 1) return ERR_LIST;
      scale(height - 1, -1);
      break;
    case SC_MULTIPLY:
      if (height < 2) return ERR_LIST;
      multiply();
      break;
    case SC_DIVIDE:
      if (height < 2) return ERR_LIST;
      // A divisor without a reciprocal becomes NAN, which spreads to all coefficients and is
      // noticed when the row is stored. Two constants go to the function instead.
      if (isConstant(height - 1) && !isConstant(height - 2)) {
        double divisor = values[height - 1].constant;
        if (std::isnan(DIVIDE(1, divisor))) divisor = NAN;
        scale(height - 2, divisor, true);
        values.pop_back();
        break;
      }
      [[fallthrough]];
    default: {
      int count;
      if (opcode == SC_USER) {
        count = -1;
      } else {
        const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
        if (!function) return ERR_LIST;
        count = function->arguments;
      }
      if (count < 0) {
        if (at == length) return ERR_LIST;
        count = code[at++];
        if (count < (opcode == SC_USER ? 0 : 1)) return ERR_LIST;
      }
      if (height < size_t(count)) return ERR_LIST;
      if (int error = callFunction(opcode, count)) return error;
    }
    }
  }
  // More than one value means that an operator is missing, none that the list was empty.
  if (values.size() != 1) return ERR_LIST;
  tidy();
  if (isRandom) forgiveRandom();
  if (!std::isfinite(values[0].constant)) return ERR_NOVALUE;
  return 0;
}

void ROWREADER::forgiveRandom() {
  auto forgive = [](auto& number, double instead) {
    if (!std::isfinite(number)) number = instead;
  };
  forgive(values[0].constant, 0);
  for (TERM& term : terms) forgive(term.coefficient, 1);
  for (QUADTERM& product : products) forgive(product.value, 1);
}

// Adds the squares as products, and keeps them as they were written where nothing but linear terms is beside
// them.
void ROWREADER::multiplyOut() {
  if (squares.count() == 0) return;
  const bool isKept = products.empty() && columns.empty() && !isRandom && squares.haveOneSign();
  // The linear terms are copied here because addProducts appends those of the squares to the same
  // list.
  if (isKept) {
    mergeTerms(0);
    for (const TERM& term : terms) squares.linear.push_back({term.column, term.coefficient});
    squares.rest = values[0].constant;
  }
  addProducts();
  // addProducts can still end in nonlinear columns, if a square has too many terms, and then the
  // squares aren't passed on.
  if (isKept && columns.empty()) problem.squares = std::make_shared<const SQUARES>(std::move(squares));
  squares = {};
}

void ROWREADER::addProducts() {
  constexpr int MOST = 8000;              // columns
  constexpr double MANY = 1e6, OFTEN = 2; // products, and of each pair of columns: then all come at once
  const SQUARECOLUMNS used(squares, int(variables));
  const int count = used.count();
  double written = 0;
  for (int i = 0; i < squares.count(); ++i) {
    const double length = squares.terms.begin[i + 1] - squares.terms.begin[i];
    written += length * length;
  }
  // Written one by one, a square of n terms gives n * n products. 30,000 squares of 10 terms over
  // 1000 columns make 3 million, more than twice the million pairs, so they are added up in a full
  // matrix. With fewer products, or more than 8000 columns, each square is multiplied out alone.
  if (count > MOST || written <= std::max(MANY, OFTEN * count * count)) {
    isObjective = false; // or they would be kept again
    for (int i = 0; i < squares.count(); ++i) {
      for (int twice = 0; twice < 2; ++twice) {
        push(squares.constant[i]);
        for (auto [column, value] : squares.terms.line(i)) terms.push_back({column, value});
      }
      // The two copies lie above the row's own value at 0, so their product ends up at 1, gets the
      // square's factor and is added to it.
      multiply();
      scale(1, squares.factor[i]);
      values[0].constant += values[1].constant;
      values.pop_back();
    }
    return;
  }
  const std::vector<double> matrix = multipliedOut(squares, used);
  // The matrix has one more row and column, for the constants. For (X + Y + 3) ^ 2 it holds 1 for
  // X and Y, 3 for X and the constant and 9 in the corner. Each pair counts twice, which gives 2 *
  // X * Y and 6 * X.
  auto at = [&](int i, int j) { return matrix[size_t(count + 1) * j + i]; };
  auto isThere = [&](int i, int j) { // more than rounding has left
    return std::abs(at(i, j)) > std::numeric_limits<double>::epsilon() * std::sqrt(at(i, i) * at(j, j));
  };
  for (int j = 0; j < count; ++j) {
    for (int i = 0; i < j; ++i)
      if (isThere(i, j)) products.push_back({0, used.column[i], used.column[j], 2 * at(i, j)});
    products.push_back({0, used.column[j], used.column[j], at(j, j)});
    if (isThere(j, count)) terms.push_back({used.column[j], 2 * at(j, count)});
  }
  values[0].constant += at(count, count);
}

// Brings each column's terms together, in the order of the columns; what cancels out is gone, and a column
// that enters in another way too is no longer linear.
void ROWREADER::tidy() {
  multiplyOut();
  // Has to come before the products are turned into columns, or X * Y - X * Y would still make X
  // and Y nonlinear.
  mergeProducts();
  if (!columns.empty()) {
    for (const QUADTERM& product : products) {
      columns.push_back(product.first);
      columns.push_back(product.second);
    }
    products.clear();
    std::sort(columns.begin(), columns.end());
    columns.erase(std::unique(columns.begin(), columns.end()), columns.end());
  }
  // Most of the work is saved if the terms are already in order, without repeats and zeros. Each
  // thread also compares with the term before its stretch, so the seams are checked too. With
  // nonlinear columns the terms are gone through in any case.
  std::atomic<bool> done = columns.empty();
  RUNSTRETCHES(threads, int64_t(terms.size()), [&](int first, int last) {
    for (int i = first; i < last && done; ++i)
      if (terms[i].coefficient == 0 || (i > 0 && terms[i - 1].column >= terms[i].column)) done = false;
  });
  if (done) return;
  mergeTerms(0);
  if (!columns.empty())
    std::erase_if(terms, [&](const TERM& term) { return contains(columns, term.column); });
}

// Of the last terms, from there on.
void ROWREADER::mergeTerms(size_t begin) {
  auto before = [](const TERM& a, const TERM& b) { return a.column < b.column; };
  if (!std::is_sorted(terms.begin() + begin, terms.end(), before))
    std::stable_sort(terms.begin() + begin, terms.end(), before);
  // Writes into the list that it reads. That works because kept can't overtake i.
  size_t kept = begin;
  for (size_t i = begin; i < terms.size();) {
    const int column = terms[i].column;
    ROUNDED sum = terms[i++].coefficient;
    for (; i < terms.size() && terms[i].column == column; ++i) sum += terms[i].coefficient;
    if (sum != 0) terms[kept++] = {column, sum};
  }
  terms.resize(kept);
}

// By the second column, and then by the first. Where there are many they are dealt out.
void ROWREADER::sortProducts() {
  auto before = [](const QUADTERM& a, const QUADTERM& b) {
    return a.second != b.second ? a.second < b.second : a.first < b.first;
  };
  if (std::is_sorted(products.begin(), products.end(), before)) return;
  // Dealing out needs a counter for each column in both passes, which doesn't pay for a few
  // products.
  if (products.size() < variables) {
    std::stable_sort(products.begin(), products.end(), before);
    return;
  }
  std::vector<QUADTERM> dealt(products.size());
  // The less important column goes first. The second pass keeps the order of the first among
  // equals, so products with the same second column stay sorted by their first.
  for (int QUADTERM::*column : {&QUADTERM::first, &QUADTERM::second}) {
    std::vector<size_t> place(variables + 1);
    // Counted one place further up, so that the sums give where each column's products begin.
    for (const QUADTERM& product : products) ++place[product.*column + 1];
    std::partial_sum(place.begin(), place.end(), place.begin());
    for (const QUADTERM& product : products) dealt[place[product.*column]++] = product;
    products.swap(dealt);
  }
}

void ROWREADER::mergeProducts() {
  if (products.empty()) return;
  sortProducts();
  size_t kept = 0;
  for (size_t i = 0; i < products.size();) {
    QUADTERM product = products[i++];
    ROUNDED sum = product.value;
    for (; i < products.size() && products[i].first == product.first && products[i].second == product.second;
         ++i)
      sum += products[i].value;
    product.value = sum;
    if (sum != 0) products[kept++] = product;
  }
  products.resize(kept);
}

ROWKIND ROWREADER::kind() const {
  return !columns.empty() ? NONLINEAR : !products.empty() ? QUADRATIC : LINEAR;
}

// Keeps the list of a row, or of the objective, -1, with its numbers.
void ROWREADER::keepList(int row, int begin, int length) {
  LISTS& lists = problem.lists;
  kept.push_back({row, int(lists.code.size()), length});
  lists.code.insert(lists.code.end(), code + begin, code + begin + length);
  int* const end = lists.code.data() + lists.code.size();
  // Has to step over operands, since a column or a place could look like an opcode. Each number
  // gets a new place in the problem's own list, even if it was used before.
  for (int* word = end - length; word < end; word += HASOPERAND(*word) ? 2 : 1)
    if (*word == SC_PUSHNUM) {
      lists.number.push_back(number[word[1]]);
      word[1] = int(lists.number.size()) - 1;
    }
}

// What the row that was read last has besides its linear terms.
void ROWREADER::keepOthers(int row, int begin, int length) {
  if (kind() == LINEAR && !isRandom) return;
  for (QUADTERM& product : products) {
    product.row = row;
    // From here on each value is a second derivative: 3 * X * X is kept as 6, and 3 * X * Y stays
    // 3.
    if (product.first == product.second) product.value *= 2;
  }
  // Appended in the order of reading. The later steps expect the objective's first and then row by
  // row, so addObjective has to be called before addRow.
  problem.quadratics.insert(problem.quadratics.end(), products.begin(), products.end());
  keepList(row, begin, length);
}

int ROWREADER::addObjective(int begin, int length, bool onlyLinear) {
  if (int error = read(begin, length, true)) return error;
  if (onlyLinear && kind() != LINEAR) return ERR_NOTLINEAR;
  problem.objectiveKind = kind();
  if (kind() != QUADRATIC) problem.squares.reset(); // they count for nothing
  // A nonlinear objective is computed from its whole list, which has the constant in it.
  problem.constant = kind() == NONLINEAR ? 0 : double(values[0].constant);
  problem.cost.resize(variables);
  RUNSTRETCHES(threads, variables, [&](int first, int last) {
    std::fill(problem.cost.begin() + first, problem.cost.begin() + last, 0);
  });
  std::atomic<bool> finite = true;
  RUNSTRETCHES(threads, int64_t(terms.size()), [&](int first, int last) {
    for (int i = first; i < last; ++i) {
      if (!std::isfinite(terms[i].coefficient)) finite = false;
      // tidy has left one term for each column, so no two threads write to the same cost.
      problem.cost[terms[i].column] = terms[i].coefficient;
    }
  });
  if (!finite) return ERR_NOVALUE;
  problem.objectiveNonlinear = columns;
  keepOthers(-1, begin, length);
  return 0;
}

int ROWREADER::addRow(char type, int begin, int length, bool onlyLinear) {
  if (int error = read(begin, length)) return error;
  if (onlyLinear && kind() != LINEAR) return ERR_NOTLINEAR;
  for (const TERM& term : terms)
    if (!std::isfinite(term.coefficient)) return ERR_NOVALUE;
  // Comes after the last check, so a row that is refused takes no number and no entries.
  const int row = nextRow++;
  if (!whole) makeRoom(nextRow, nextEntry + int(terms.size()));
  PROBLEM& rows = whole ? *whole : problem;
  rows.rowType[row] = type;
  rows.rowKind[row] = kind();
  // The constant moves to the right-hand side: X + 3 becomes X with -3 there.
  rows.rhs[row] = kind() == NONLINEAR ? 0 : 0 - values[0].constant;
  for (const TERM& term : terms) {
    rows.byRow.index[nextEntry] = term.column;
    rows.byRow.value[nextEntry++] = term.coefficient;
  }
  rows.byRow.begin[row + 1] = nextEntry;
  for (int column : columns) nonlinear.push_back({row, column});
  keepOthers(row, begin, length);
  return 0;
}

// Joins the readers of stretches, which must come in the order of their rows. A reader that was
// given 10 entries and filled 8 leaves a gap of 2, so the next one's entries move down by 2 and
// the beginnings of its rows with them.
void ROWREADER::takeParts(std::vector<ROWREADER>& parts) {
  MATRIX& byRow = problem.byRow;
  for (ROWREADER& part : parts) {
    if (int gap = part.firstEntry - nextEntry) { // some terms of earlier parts have cancelled out
      auto close = [&](auto& list) {
        std::copy(list.begin() + part.firstEntry, list.begin() + part.nextEntry, list.begin() + nextEntry);
      };
      close(byRow.index);
      close(byRow.value);
      for (int row = nextRow; row < part.nextRow; ++row) byRow.begin[row + 1] -= gap;
    }
    nextEntry += part.nextEntry - part.firstEntry;
    nextRow = part.nextRow;
    nonlinear.insert(nonlinear.end(), part.nonlinear.begin(), part.nonlinear.end());
    const PROBLEM& others = part.problem;
    problem.quadratics.insert(problem.quadratics.end(), others.quadratics.begin(), others.quadratics.end());
    parameters = std::max(parameters, part.parameters);
    // The lists of this part are read from now on, as keepList copies from the current source.
    // Before other lists are read, readFrom has to be called again.
    readFrom(others.lists.code.data(), others.lists.number.data(), int(others.lists.number.size()));
    for (const KEPTLIST& list : part.kept) keepList(list.row, list.begin, list.length);
  }
  // Cuts off what is left over at the end once all gaps are closed.
  makeRoom(nextRow, nextEntry);
}

// Quadratic rows beside nonlinear ones count as nonlinear: the solvers then read the lists of both.
void ROWREADER::makeQuadraticsNonlinear() {
  MATRIX linear, nonlinear;
  size_t at = 0;
  // Goes through the quadratics once, so it has to be asked for the objective first and then for
  // each row in turn.
  auto takeColumns = [&](int row) {
    std::vector<int> found;
    for (; at < problem.quadratics.size() && problem.quadratics[at].row == row; ++at) {
      found.push_back(problem.quadratics[at].first);
      found.push_back(problem.quadratics[at].second);
    }
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
  };
  if (problem.objectiveKind == QUADRATIC) {
    problem.objectiveNonlinear = takeColumns(-1);
    // The list already contains the linear terms of these columns, and they would count twice.
    // Columns that are only linear keep their costs.
    for (int column : problem.objectiveNonlinear) problem.cost[column] = 0;
    problem.constant = 0;
    problem.objectiveKind = NONLINEAR;
  }
  for (int row = 0; row < problem.rows(); ++row) {
    std::vector<int> found = takeColumns(row);
    for (auto [column, value] : problem.byRow.line(row))
      if (!contains(found, column)) linear.add(column, value);
    linear.closeLine();
    const MATRIX& old = problem.nonlinear;
    // One of the two is empty: tidy leaves a row either products or nonlinear columns, not both.
    found.insert(found.end(), old.index.begin() + old.begin[row], old.index.begin() + old.begin[row + 1]);
    nonlinear.index.insert(nonlinear.index.end(), found.begin(), found.end());
    nonlinear.value.resize(nonlinear.index.size(), 1);
    nonlinear.closeLine();
    if (problem.rowKind[row] == QUADRATIC) {
      problem.rowKind[row] = NONLINEAR;
      problem.rhs[row] = 0;
    }
  }
  problem.byRow = std::move(linear);
  problem.nonlinear = std::move(nonlinear);
  problem.quadratics.clear();
  problem.squares.reset();
}

PROBLEM ROWREADER::finish() {
  const int rows = problem.rows();
  if (problem.kind() != LINEAR) {
    LARGELIST<int>& begin = problem.nonlinear.begin;
    begin.assign(rows + 1, 0);
    // The columns are appended as they come, so the pairs must be in the order of the rows. The
    // counts then become beginnings.
    for (auto [row, column] : nonlinear) {
      problem.nonlinear.index.push_back(column);
      problem.nonlinear.value.push_back(1);
      ++begin[row + 1];
    }
    std::partial_sum(begin.begin(), begin.end(), begin.begin());
  }
  if (!kept.empty()) {
    problem.lists.begin.assign(rows + 1, 0);
    problem.lists.length.assign(rows + 1, 0);
    for (const KEPTLIST& list : kept) {
      // The objective, row -1, is list 0. A row without a list keeps length 0.
      problem.lists.begin[list.row + 1] = list.begin;
      problem.lists.length[list.row + 1] = list.length;
    }
  }
  // Works on the matrix of nonlinear columns, so it must follow the step that builds it.
  if (problem.kind() == NONLINEAR && !problem.quadratics.empty()) makeQuadraticsNonlinear();
  problem.parameters = parameters;
  terms = {}; // large models: make room for the matrix
  columns = {};
  products = {};
  squares = {};
  problem.cost.resize(problem.columns(), 0); // there may be no objective
  problem.byColumn = transposed(problem.byRow, problem.columns(), model.parameters.whole(PAR_THREADS));
  return std::move(problem);
}

// Copies the columns and the sense without any rows, as problemOf needs them to start from.
PROBLEM columnsOf(const PROBLEM& problem) {
  PROBLEM columns;
  columns.sense = problem.sense;
  columns.columnType = problem.columnType;
  columns.lower = problem.lower;
  columns.upper = problem.upper;
  columns.priority = problem.priority;
  return columns;
}

int addColumn(PROBLEM& columns, char type, double lower, double upper) {
  columns.columnType.push_back(type);
  columns.lower.push_back(lower);
  columns.upper.push_back(upper);
  // An empty list means that no column has a priority, and it stays empty.
  if (!columns.priority.empty()) columns.priority.push_back(0);
  return columns.columns() - 1;
}

// Builds a problem from lists, of which the first is the objective and the list at i + 1 belongs
// to row i. Any error gives none, without saying which list it came from.
std::optional<PROBLEM> problemOf(MODEL& model, PROBLEM columns, const std::vector<char>& rowType,
                                 const LISTS& lists) {
  ROWREADER reader(model, std::move(columns));
  reader.readFrom(lists.code.data(), lists.number.data(), int(lists.number.size()));
  if (reader.addObjective(lists.begin[0], lists.length[0])) return {};
  for (size_t i = 0; i < rowType.size(); ++i)
    if (reader.addRow(rowType[i], lists.begin[i + 1], lists.length[i + 1])) return {};
  return reader.finish();
}

} // namespace persa
