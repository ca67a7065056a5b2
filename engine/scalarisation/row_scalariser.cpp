#include "engine/scalarisation/row_scalariser.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/fault.h"
#include "engine/executors/model_functions.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/operators.h"
#include "engine/executors/user_function.h"
#include "engine/messages/numbers.h"
#include "engine/session/interrupts.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

namespace {
constexpr int MAXTERMS = 128; // arguments of one MAX or MIN
constexpr int MAXTEXTS = 256;
} // namespace

ROWSCALARISER::ROWSCALARISER(ENGINESTATE& state)
    : state_(state), code_(ints(state, state.program.INSTRLIST)), varstate_(ints(state, state.vars.VARSTATE)),
      setparstart_(ints(state, state.sets.SETPARSTART)),
      setmembercount_(ints(state, state.sets.SETMEMBERCOUNT)), columns_(state),
      varvalue_(reals(state, state.vars.VARPOINT)), varstage_(ints(state, state.vars.VARSTAGE)) {
  elements_.refresh(state);
}

// Puts the row's loop indices in place.
FAILURE ROWSCALARISER::loadFrame(int row) {
  STAGE = -1;
  PROPERTY = 0;
  RANDOM = false;
  ARGUMENT = 0;
  auto starts = ints(state_, state_.rows.HROWFRAMESTART);
  auto frames = ints(state_, state_.rows.HROWFRAMES);
  int start = starts[row], length = starts[row + 1] - start;
  if (ints(state_, state_.rows.ROWNAMENO)[row] > 0) { // the sets of its indices come first
    length /= 2;
    start += length;
  }
  if (length > SETLOOPS::MAXINDICES) return MSG_STACKOVERFLOW;
  while (loops_.depth() > 0) loops_.close(); // left open by a row that failed
  loops_.NINDEX = length;
  for (int i = 1; i <= length; ++i) loops_.INDEXSTACK[i] = frames[start + i - 1];
  depth_ = top_ = 0;
  choices_.clear();
  texts_.clear();
  return 0;
}

FAILURE ROWSCALARISER::LOADROWFRAME_P(int row, SCALARLISTS& lists, const ROWPART& part) {
  if (int status = loadFrame(row)) return status;
  lists_ = &lists;
  written_.clear();
  writtenwords_ = lists.words.size();
  if (part.begin == 0) {
    pushWord(SC_MARK);
    pushWord(MARK_START);
    return SCALARIZEROW_P(ints(state_, state_.rows.HROWCODE)[row], part.end);
  }
  if (part.first == 0) return SCALARIZEROW_P(part.begin, part.end);
  if (!loops_.open(state_, code_, part.begin)) return MSG_STACKOVERFLOW;
  terms_[loops_.depth()] = 0;
  loops_.visit(part.first, part.last);
  if (int status = writeColumns(part.begin)) return status;
  return SCALARIZEROW_P(part.begin + 2, part.end);
}

std::vector<ROWPART> ROWSCALARISER::SPLITROW(int row, int members) {
  std::vector<ROWPART> parts(1);
  SCALARLISTS unused;
  parts_ = &parts;
  partmembers_ = members;
  int status = LOADROWFRAME_P(row, unused);
  parts_ = nullptr;
  if (status != 0) parts.assign(1, {}); // it will be reported when the row is scalarised
  return parts;
}

// While a row is divided: makes parts of a sum that nothing around it depends on, and answers the position
// behind it. 0: it stays in one piece.
int ROWSCALARISER::stepOver(int position) {
  int end = JUMPTARGET(code_, position + 3), members = loops_.innermost().steps; // end: at the POPSET
  bool sum = code_[end - 2] == OP_GOTO && code_[end - 3] == OP_ADD;
  if (depth_ > 0 || top_ > 0 || !choices_.empty() || loops_.depth() > 1 || !sum || members < 2 * partmembers_)
    return 0;
  loops_.close();
  parts_->back().end = position;
  for (int first = 1; first <= members; first += partmembers_)
    parts_->push_back({position, end, first, std::min(first + partmembers_ - 1, members)});
  parts_->push_back({end + 1, 0, 0, 0});
  return end + 1;
}

// Writes as much of a long sum as can be run by columns; the ordinary way does the rest.
int ROWSCALARISER::writeColumns(int setup) {
  using STEP = LOOPCOLUMNS::STEP;
  if (depth_ > 0 || loops_.innermost().steps < LOOPCOLUMNS::LEASTMEMBERS ||
      !columnloops_.begin(state_, code_, setup, loops_))
    return 0;
  LARGELIST<int>& words = lists_->words;
  const std::vector<STEP>& row = columnloops_.row();
  while (columnloops_.next(state_, code_, loops_)) {
    const size_t before = words.size();
    words.resize(before + columnloops_.count() * row.size() * MOSTWORDS);
    int* to = words.data() + before;
    for (int i = 0; i < columnloops_.count(); ++i)
      for (const STEP& step : row) switch (step.kind) {
        case STEP::NUMBER: to = lists_->writeNumber(step.number, to); break;
        case STEP::INDEX: to = lists_->writeNumber(columnloops_.index(step, loops_, i), to); break;
        case STEP::VARIABLE: to = writeVariable(step.place, to); break;
        case STEP::FUNCTION: to = writeFunction(*step.function, step.opcode, step.place, to); break;
        case STEP::PARENS:
          *to++ = SC_MARK;
          *to++ = MARK_PARENS;
          break;
        default: to = writeVariable(columnloops_.variables(step.column)[i], to);
        }
    words.resize(to - words.data());
  }
  if (columnloops_.line()) LINE = columnloops_.line();
  return 0;
}

FAILURE ROWSCALARISER::fold(double value, KIND kind, int text) {
  if (top_ >= MAXFOLD) return MSG_STACKOVERFLOW;
  ++top_;
  value_[top_] = value;
  entry_[top_] = {kind, text};
  return 0;
}

FAILURE ROWSCALARISER::number(double value) {
  if (depth_ > 0) return fold(value);
  lists_->number(value);
  return 0;
}

FAILURE ROWSCALARISER::element(int variable) {
  if (depth_ > 0) return varstate_[variable] >= VS_FIXED ? fold(varvalue_[variable]) : fold(0, VARIABLE);
  int words[MOSTWORDS];
  pushWords(words, writeVariable(variable, words));
  return 0;
}

// What stands for a variable in a list, or for what is known of it. The answer is where the words end.
int* ROWSCALARISER::writeVariable(int variable, int* to) {
  const bool known = varstate_[variable] >= VS_FIXED;
  if (known && !KEEPSVARIABLES) return lists_->writeNumber(varvalue_[variable], to);
  int opcode = SC_PUSHVAR, column = KEEPSVARIABLES ? variable : columns_.column(variable);
  if (state_.stoch.SPMODE >= 0 && !KEEPSVARIABLES) {
    const int stage = varstage_[variable];
    if (stage != HUGECOUNT) STAGE = std::max(STAGE, stage < 0 ? -stage - 1 : stage);
    if (!columns_.holds(column)) {
      opcode = SC_PUSHRNDV;
      column -= columns_.count();
      RANDOM = true;
    }
  }
  *to++ = opcode;
  *to++ = column;
  return to;
}

// A function of the last `count` values, likewise.
int* ROWSCALARISER::writeFunction(const NUMERICFUNCTION& function, int opcode, int count, int* to) {
  *to++ = function.scalar;
  if (opcode == OP_POWFN) {
    *to++ = SC_MARK;
    *to++ = MARK_POWFN;
  }
  if (function.arguments < 0) *to++ = count;
  return to;
}

// An operator or function of the last `count` values.
FAILURE ROWSCALARISER::compute(int opcode, int count) {
  if (count == 2 && top_ >= 2 && entry_[top_ - 1].kind == TEXT && entry_[top_].kind == TEXT)
    return computeTexts(opcode); // texts are never part of a row's code
  const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode);
  if (depth_ == 0) {
    if (opcode == OP_USER) {
      pushWord(SC_USER);
    } else {
      if (!function || function->scalar == 0) return MSG_FUNCTIONCODE;
      int words[MOSTWORDS];
      pushWords(words, writeFunction(*function, opcode, count, words));
      return 0;
    }
    pushWord(count);
    return 0;
  }
  if (!function && opcode != OP_USER) return MSG_FUNCTIONCODE;
  if (count > top_) throw ENGINEFAULT("SCALARIZEROW_P: stack");
  top_ -= count;
  if (holdsVariable(top_ + 1, count)) return MSG_ILLDEFINED;
  double* arguments = value_ + top_ + 1;
  if (opcode == OP_IF) { // the value chosen may be a text
    int chosen = top_ + (value_[top_ + 1] != 0 ? 2 : 3);
    if (entry_[top_ + 1].kind == TEXT) return MSG_TEXTARITHMETIC;
    if (std::isnan(value_[top_ + 1])) return fold(NAN);
    return fold(value_[chosen], entry_[chosen].kind, entry_[chosen].text);
  }
  for (int i = 1; i <= count; ++i)
    if (entry_[top_ + i].kind == TEXT) return MSG_TEXTARITHMETIC;
  if (undefined(top_ + 1, count)) return fold(NAN);
  double value;
  switch (opcode) {
  case OP_ADD: value = arguments[0] + arguments[1]; break;
  case OP_SUB: value = arguments[0] - arguments[1]; break;
  case OP_MUL: value = arguments[0] * arguments[1]; break;
  case OP_USER:
    value = USERPROMPT(state_, count, arguments);
    if (const int latch = POLLINTERRUPT(state_)) return STOPMESSAGE(latch);
    break;
  default: value = function->routine(arguments, count);
  }
  return fold(value);
}

// Follows the list to its end, as the solver will.
void ROWSCALARISER::readWritten() {
  const auto& words = lists_->words;
  while (writtenwords_ < words.size()) {
    const int opcode = words[writtenwords_++], operand = HASOPERAND(opcode) ? words[writtenwords_++] : 0;
    if (opcode == SC_MARK) continue;
    if (opcode == SC_PUSHNUM) {
      written_.push_back({lists_->numbers[operand - lists_->base], false});
      continue;
    }
    const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
    const bool variable = opcode == SC_PUSHVAR || opcode == SC_PUSHRNDV;
    const size_t count = variable ? 0 : function && function->arguments >= 0 ? function->arguments : operand;
    WRITTEN result{0, variable || !function || count > written_.size()};
    arguments_.clear();
    for (size_t i = written_.size() - std::min(count, written_.size()); i < written_.size(); ++i) {
      arguments_.push_back(written_[i].value);
      result.variable = result.variable || written_[i].variable;
    }
    if (!result.variable) result.value = function->routine(arguments_.data(), int(count));
    written_.resize(written_.size() - arguments_.size());
    written_.push_back(result);
  }
}

FAILURE ROWSCALARISER::computeTexts(int opcode) {
  top_ -= 2;
  const std::string &a = texts_[entry_[top_ + 1].text], &b = texts_[entry_[top_ + 2].text];
  if (opcode != OP_ADD) {
    const int holds = TEXTRELATION(opcode, a, b);
    return holds < 0 ? MSG_TEXTARITHMETIC : number(holds);
  }
  return text(a + b);
}

FAILURE ROWSCALARISER::text(std::string text) {
  size_t used = 0; // those that are on the stack
  for (int i = 1; i <= top_; ++i)
    if (entry_[i].kind == TEXT) used = std::max(used, entry_[i].text + size_t{1});
  if (used >= MAXTEXTS) return MSG_SYSTEMMEMORY;
  texts_.resize(used);
  texts_.push_back(std::move(text));
  return fold(double(texts_.back().size()), TEXT, int(used));
}

// @IN and @INDEX: members are given by number or by name.
FAILURE ROWSCALARISER::member(int opcode, int set) {
  const int count = set > 0 ? width(set) : 1;
  if (count > top_) throw ENGINEFAULT("SCALARIZEROW_P: stack");
  top_ -= count;
  const int first = top_ + 1;
  if (holdsVariable(first, count)) return MSG_ILLDEFINED;
  if (undefined(first, count)) return missing();
  for (int i = 0; i < count; ++i)
    if (entry_[first + i].kind == TEXT)
      value_[first + i] = NAMEDMEMBER(state_, set, i, texts_[entry_[first + i].text]);
  return number(MEMBERFUNCTION(state_, opcode, set, value_ + first));
}

FAILURE ROWSCALARISER::date(int opcode) {
  const int count = FINDOPCODE(opcode)->pops;
  if (count > top_) return MSG_NUMBEREXPECTED;
  top_ -= count;
  for (int i = 1; i <= count; ++i)
    if (entry_[top_ + i].kind != NUMBER) return MSG_NUMBEREXPECTED;
  if (undefined(top_ + 1, count)) return missing();
  const double value = DATEFUNCTION(state_, opcode, value_ + top_ + 1);
  return std::isnan(value) ? missing() : number(value);
}

// A value that can't be computed is an error where the row uses it. Where the solver may still drop it, it
// stands as 1 / 0.
FAILURE ROWSCALARISER::missing(int message) {
  if (depth_ > 0) return fold(NAN);
  if (!isUndecided()) return message;
  lists_->number(1);
  lists_->number(0);
  return compute(OP_DIV, 2);
}

// Joins the last terms of a @MAX or @MIN into one value.
FAILURE ROWSCALARISER::closeTerms(int count, bool greatest) {
  if (depth_ > 0) return compute(greatest ? OP_SMAX : OP_SMIN, count);
  pushWord(greatest ? SC_MAX : SC_MIN);
  pushWord(count);
  return 0;
}

// What an @IF doesn't choose is passed over, with a 0 in its place. Only the solver can decide where the
// condition depends on variables.
int ROWSCALARISER::branch(int position) {
  const bool second = code_[position] == OP_ELSE;
  if (!second) {
    double condition = NAN;
    if (depth_ > 0 && entry_[top_].kind == NUMBER) condition = value_[top_];
    if (depth_ == 0) readWritten();
    if (depth_ == 0 && !written_.back().variable) condition = written_.back().value;
    choices_.push_back(std::isnan(condition) ? UNDECIDED : condition != 0 ? FIRST : SECOND);
  }
  if (choices_.back() != (second ? FIRST : SECOND) || top_ >= MAXFOLD) return position + 2;
  (void)number(0); // there is room
  return JUMPTARGET(code_, position + 1);
}

bool ROWSCALARISER::isUndecided() const {
  return std::find(choices_.begin(), choices_.end(), UNDECIDED) != choices_.end();
}

// Where the loop takes up a member's value whose condition ends with the jump at `position`.
int ROWSCALARISER::endOfMember(int position) const {
  const int head = JUMPTARGET(code_, position + 1), end = JUMPTARGET(code_, head + 1);
  return end - 3; // an operator, GOTO and its word stand there
}

// A loop over several new indices may have been split into one for each. The inner ones end directly before
// the jump of those around them, and all count the terms of a @MAX together.
bool ROWSCALARISER::isInnerPart(int setup) const {
  return loops_.depth() > 1 && code_[JUMPTARGET(code_, setup + 3) + 1] == OP_GOTO;
}

// Whether the loop that ends at a position is one of @MAX or @MIN.
bool ROWSCALARISER::isExtreme(int popset) const {
  while (code_[popset - 3] == OP_POPSET) popset -= 3;
  return code_[popset - 3] == OP_MAX || code_[popset - 3] == OP_MIN;
}

FAILURE ROWSCALARISER::SCALARIZEROW_P(int position, int end) {
  int status = 0;
  while (status == 0 && position != end) {
    int opcode = code_[position];
    switch (opcode) {
    case OP_ENDROW: return 0;
    case OP_SCALARMARK: position += 2; break;

    case OP_STOPGEN:
    case OP_BEGSUBSCR:
    case OP_BEGCND:
      ++depth_;
      ++position;
      break;
    case OP_BEGINGEN:
    case OP_ENDSUBSCR:
    case OP_ENDCND:
      --depth_;
      ++position;
      break;
    case OP_CLOSE:
      if (depth_ == 0 && code_[position + 1] == OP_MAX) { // a sum in parentheses of its own
        pushWord(SC_MARK);
        pushWord(MARK_PARENS);
      }
      position += 2;
      break;
    case OP_ROWNAME: position += 2; break;
    case OP_LINEMARK:
      LINE = code_[position + 1];
      position += 2;
      break;

    case OP_PUSHN:
      status = number(REALCONSTANT(code_, position + 1));
      position += 3;
      break;
    case OP_PUSHV:
      status = element(code_[position + 1]);
      position += 2;
      break;
    case OP_PUSHS: {
      int place = code_[position + 1], set = code_[position + 2], count = width(set);
      if (count > top_) throw ENGINEFAULT("SCALARIZEROW_P: stack");
      top_ -= count;
      if (holdsVariable(top_ + 1, count)) return MSG_ILLDEFINED;
      position += 3;
      if (undefined(top_ + 1, count)) {
        status = missing();
        break;
      }
      int variable = elements_.find(place, set, value_ + top_ + 1, loops_);
      if (variable > 0) {
        status = element(variable);
      } else if (depth_ == 0 && isUndecided()) {
        status = number(0); // a guard such as B #AND# I #GT# 1 is enough, and the search has no hole
      } else {
        ARGUMENT = ints(state_, state_.sets.SETATTRSTART)[set] + place - 1;
        status = missing(MSG_ATTRIBUTESUBSCRIPT);
      }
      break;
    }
    case OP_PUSHX:
      status = number(loops_.INDEXSTACK[code_[position + 1]]);
      position += 2;
      break;
    case OP_PUSHZ:
      if (code_[position + 1] != 1) throw ENGINEFAULT("MULTIPLE 0 PUSH");
      status = number(0);
      position += 2;
      break;
    case OP_PUSHSTR: {
      int length = code_[position + 1];
      status = text(std::string(reinterpret_cast<const char*>(&code_[position + 2]), length));
      position += INSTRWORDS(code_, position);
      break;
    }
    case OP_SIZE:
      status = number(setmembercount_[code_[position + 1]]);
      position += 2;
      break;
    case OP_DUPETOS:
      if (top_ < 1) throw ENGINEFAULT("SCALARIZEROW_P: stack");
      status = fold(value_[top_], entry_[top_].kind, entry_[top_].text);
      ++position;
      break;

    case OP_SETUP:
      if (!loops_.open(state_, code_, position)) return MSG_STACKOVERFLOW;
      terms_[loops_.depth()] = isInnerPart(position) ? terms_[loops_.depth() - 1] : 0;
      if (int behind = parts_ ? stepOver(position) : 0) {
        position = behind;
        break;
      }
      status = writeColumns(position);
      position += 2;
      break;
    case OP_GETNEXT: position = loops_.next() ? position + 2 : JUMPTARGET(code_, position + 1); break;
    case OP_GOTO: position = JUMPTARGET(code_, position + 1); break;
    case OP_IFGOTO:
      if (top_ < 1) throw ENGINEFAULT("SCALARIZEROW_P: stack");
      if (entry_[top_].kind == TEXT) return MSG_TEXTARITHMETIC;
      if (entry_[top_].kind == VARIABLE) return MSG_ILLDEFINED;
      if (std::isnan(value_[top_])) {
        --top_;
        status = missing(); // and so is the member's value
        position = endOfMember(position);
        break;
      }
      position = value_[top_--] != 0 ? position + 2 : JUMPTARGET(code_, position + 1);
      break;
    case OP_THEN:
    case OP_ELSE: position = branch(position); break;
    case OP_PUSHINF: // stands before the terms of a @MAX or, with a minus, of a @MIN
      position += code_[position + 1] == OP_NEGATE ? 2 : 1;
      break;
    case OP_MAX:
    case OP_MIN: { // one more term; MAX counts up, MIN down
      int& terms = terms_[loops_.depth()];
      terms += opcode == OP_MAX ? 1 : -1;
      if (std::abs(terms) == MAXTERMS) {
        status = closeTerms(MAXTERMS, terms > 0);
        terms = terms > 0 ? 1 : -1;
      }
      ++position;
      break;
    }
    case OP_POPSET: {
      const int terms = terms_[loops_.depth()];
      loops_.close();
      if (code_[position + 1] == OP_GOTO)
        terms_[loops_.depth()] = terms;
      else if (std::abs(terms) >= 2)
        status = closeTerms(std::abs(terms), terms > 0);
      else if (terms == 0 && isExtreme(position))
        status = missing(MSG_VACUOUSMAX);
      ++position;
      break;
    }

    case OP_IN:
    case OP_INDEX:
      status = member(opcode, code_[position + 1]);
      position += 2;
      break;
    case OP_PUSHSETN: ARGUMENT = code_[position + 1]; return MSG_SETREFERENCE;
    case OP_CONVEXROW:
    case OP_QCONVEXROW:
      PROPERTY = 1;
      ++position;
      break;
    case OP_CONCAVEROW:
      PROPERTY = 2;
      ++position;
      break;

    case OP_USER:
      status = compute(opcode, code_[position + 1]);
      position += 2;
      break;

    default:
      if (opcode == OP_IF) choices_.pop_back();
      if (opcode >= OP_YMD2STM && opcode <= OP_STMNOW) {
        status = date(opcode);
      } else if (opcode > 0) {
        const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode);
        if (!function) return MSG_FUNCTIONCODE;
        status = compute(opcode, function->arguments < 0 ? code_[++position] : function->arguments);
      } else if (opcode < OP_NOP || opcode == OP_PRIORITY) {
        return MSG_FUNCTIONCODE; // a declaration
      }
      ++position;
    }
  }
  return status;
}
