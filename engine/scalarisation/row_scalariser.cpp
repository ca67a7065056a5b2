#include "engine/scalarisation/row_scalariser.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/fault.h"
#include "engine/core/name_tables.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/operators.h"
#include "engine/executors/set_members.h"
#include "engine/executors/tuple_positions.h"
#include "engine/executors/user_function.h"
#include "engine/messages/numbers.h"
#include "engine/session/interrupts.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"

namespace {
constexpr int MAXTERMS = 128; // arguments of one MAX or MIN
constexpr int MAXTEXTS = 256;
} // namespace

ROWSCALARISER::ROWSCALARISER(WORKSPACE& work, ENGINESTATE& state)
    : work_(work), state_(state), code_(ints(work, state, state.program.INSTRLIST)),
      varstate_(ints(work, state, state.vars.VARSTATE)),
      setparstart_(ints(work, state, state.sets.SETPARSTART)),
      setmembercount_(ints(work, state, state.sets.SETMEMBERCOUNT)), columns_(work, state),
      varvalue_(reals(work, state, state.vars.VARVALUE)), varstage_(ints(work, state, state.vars.VARSTAGE)) {
  elements_.refresh(work, state);
}

// Puts the row's loop indices in place.
int ROWSCALARISER::loadFrame(int row) {
  STAGE = -1;
  PROPERTY = 0;
  RANDOM = false;
  ARGUMENT = 0;
  auto starts = ints(work_, state_, state_.rows.HROWFRAMESTART);
  auto frames = ints(work_, state_, state_.rows.HROWFRAMES);
  int start = starts[row], length = starts[row + 1] - start;
  if (ints(work_, state_, state_.rows.ROWNAMENO)[row] > 0) { // the sets of its indices come first
    length /= 2;
    start += length;
  }
  if (length > SETLOOPS::MAXINDICES) return MSG_STACKOVERFLOW;
  while (loops_.depth() > 0) loops_.close(); // left open by a row that failed
  loops_.NINDEX = length;
  for (int i = 1; i <= length; i++) loops_.INDEXSTACK[i] = frames[start + i - 1];
  depth_ = top_ = branches_ = 0;
  texts_.clear();
  return 0;
}

int ROWSCALARISER::LOADROWFRAME_P(int row, SCALARLISTS& lists, const ROWPART& part) {
  if (int status = loadFrame(row)) return status;
  lists_ = &lists;
  if (part.begin == 0) {
    pushWord(SC_MARK);
    pushWord(MARK_START);
    return SCALARIZEROW_P(ints(work_, state_, state_.rows.HROWCODE)[row], part.end);
  }
  if (part.first == 0) return SCALARIZEROW_P(part.begin, part.end);
  if (!loops_.open(work_, state_, code_, part.begin)) return MSG_STACKOVERFLOW;
  terms_[loops_.depth()] = 0;
  loops_.visit(part.first, part.last);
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
  if (depth_ > 0 || top_ > 0 || loops_.depth() > 1 || !sum || members < 2 * partmembers_) return 0;
  loops_.close();
  parts_->back().end = position;
  for (int first = 1; first <= members; first += partmembers_)
    parts_->push_back({position, end, first, std::min(first + partmembers_ - 1, members)});
  parts_->push_back({end + 1, 0, 0, 0});
  return end + 1;
}

int ROWSCALARISER::fold(double value, KIND kind, int text) {
  if (top_ >= MAXFOLD) return MSG_STACKOVERFLOW;
  top_++;
  value_[top_] = value;
  entry_[top_] = {kind, text};
  return 0;
}

int ROWSCALARISER::number(double value) {
  if (depth_ > 0) return fold(value);
  lists_->number(value);
  return 0;
}

int ROWSCALARISER::width(int set) const {
  return std::max(1, setparstart_[set + 1] - setparstart_[set]);
}

int ROWSCALARISER::element(int variable) {
  if (varstate_[variable] >= VS_FIXED) return number(varvalue_[variable]);
  if (depth_ > 0) return fold(0, VARIABLE);
  int column = columns_.column(variable);
  if (state_.stoch.SPMODE >= 0) {
    int stage = varstage_[variable];
    if (stage != HUGECOUNT) STAGE = std::max(STAGE, stage < 0 ? -stage - 1 : stage);
    if (!columns_.holds(column)) {
      pushWord(SC_PUSHRNDV);
      pushWord(column - columns_.count());
      RANDOM = true;
      return 0;
    }
  }
  pushWord(SC_PUSHVAR);
  pushWord(column);
  return 0;
}

// An operator or function of the last `count` values.
int ROWSCALARISER::compute(int opcode, int count) {
  if (count == 2 && top_ >= 2 && entry_[top_ - 1].kind == TEXT && entry_[top_].kind == TEXT)
    return computeTexts(opcode); // texts are never part of a row's code
  const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode);
  if (depth_ == 0) {
    if (opcode == OP_USER) {
      pushWord(SC_USER);
    } else {
      if (!function || function->scalar == 0) return MSG_FUNCTIONCODE;
      pushWord(function->scalar);
      if (opcode == OP_POWFN) {
        pushWord(SC_MARK);
        pushWord(MARK_POWFN);
      }
      if (function->arguments >= 0) return 0;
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
  for (int i = 1; i <= count; i++)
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

int ROWSCALARISER::computeTexts(int opcode) {
  top_ -= 2;
  const std::string &a = texts_[entry_[top_ + 1].text], &b = texts_[entry_[top_ + 2].text];
  if (opcode != OP_ADD) {
    const int holds = TEXTRELATION(opcode, a, b);
    return holds < 0 ? MSG_TEXTARITHMETIC : number(holds);
  }
  if (texts_.size() >= MAXTEXTS) return MSG_SYSTEMMEMORY;
  texts_.push_back(a + b);
  return fold(static_cast<double>(texts_.back().size()), TEXT, static_cast<int>(texts_.size()) - 1);
}

// The place of a member that is named by texts or given by its indices; for @IN whether there is one.
int ROWSCALARISER::member(int opcode, int set) {
  int count = set > 0 ? width(set) : 1;
  if (count > top_) throw ENGINEFAULT("SCALARIZEROW_P: stack");
  double place = 0;
  int first = top_ - count + 1;
  if (holdsVariable(first, count)) return MSG_ILLDEFINED;
  if (undefined(first, count)) return MSG_GENERATIONARITHMETIC;
  if (entry_[first].kind == TEXT) {
    int tuple[SETLOOPS::MAXINDICES] = {};
    auto parents = ints(work_, state_, state_.sets.PRIMPARENTS);
    bool known = count <= SETLOOPS::MAXINDICES;
    for (int i = 1; i <= count && known; i++) {
      if (entry_[top_ - count + i].kind != TEXT) return MSG_TEXTARITHMETIC;
      std::string name = texts_[entry_[top_ - count + i].text];
      UPCASELINE(name);
      int parent =
          set > 0 && setparstart_[set + 1] > setparstart_[set] ? parents[setparstart_[set] + i - 1] : set;
      tuple[i - 1] = FINDMEMBERNAME(work_, state_, name, parent);
      known = tuple[i - 1] > 0;
    }
    if (known)
      place = set > 0 && setparstart_[set + 1] > setparstart_[set] ? SETHASHFIND(work_, state_, set, tuple)
                                                                   : tuple[0];
  } else {
    place = set > 0 ? TUPLETOPOSITION(work_, state_, 0, set, value_, top_) : value_[top_];
  }
  top_ -= count;
  return number(opcode == OP_IN ? place > 0 : place);
}

int ROWSCALARISER::date(int opcode) {
  if (opcode == OP_STMNOW) return number(TIMESTAMPNOW(state_));
  int count = opcode == OP_YMD2STM ? 6 : 1;
  if (count > top_) return MSG_NUMBEREXPECTED;
  top_ -= count;
  for (int i = 1; i <= count; i++)
    if (entry_[top_ + i].kind != NUMBER) return MSG_NUMBEREXPECTED;
  if (undefined(top_ + 1, count)) return MSG_GENERATIONARITHMETIC;
  const double* x = value_ + top_;
  DATETIME date;
  if (opcode == OP_YMD2STM) {
    date = {static_cast<int>(x[1]),
            static_cast<int>(x[2]),
            static_cast<int>(x[3]),
            static_cast<int>(x[4]),
            static_cast<int>(x[5]),
            x[6],
            1};
    double stamp;
    return YMDHMS2STAMP(state_, date, stamp) ? number(stamp) : MSG_GENERATIONARITHMETIC;
  }
  if (!STAMP2YMDHMS(state_, x[1], date)) return MSG_GENERATIONARITHMETIC;
  switch (opcode) {
  case OP_STM2YR: return number(date.year);
  case OP_STM2MON: return number(date.month);
  case OP_STM2DAY: return number(date.day);
  case OP_STM2HR: return number(date.hour);
  case OP_STM2MIN: return number(date.minute);
  case OP_STM2SEC: return number(date.second);
  default: return number(date.weekday);
  }
}

// Joins the last terms of a @MAX or @MIN into one value.
int ROWSCALARISER::closeTerms(int count, bool greatest) {
  if (depth_ > 0) return compute(greatest ? OP_SMAX : OP_SMIN, count);
  pushWord(greatest ? SC_MAX : SC_MIN);
  pushWord(count);
  return 0;
}

// Of an @IF that is computed here only the value chosen is: the other one is passed over, with a 0 in its
// place.
int ROWSCALARISER::branch(int position) {
  const bool second = code_[position] == OP_ELSE;
  const int condition = top_ - second;
  if (depth_ == 0) branches_ += !second;
  if (depth_ == 0 || top_ >= MAXFOLD || entry_[condition].kind != NUMBER || std::isnan(value_[condition]) ||
      (value_[condition] != 0) != second)
    return position + 2;
  fold(0);
  return JUMPTARGET(code_, position + 1);
}

// A member of a loop whose condition can't be computed counts as 1 / 0, which an @IF may drop. `position` is
// that of the jump behind the condition; the answer is where the loop takes up the member's value.
int ROWSCALARISER::leaveMember(int position) {
  top_--;
  number(1);
  number(0);
  compute(OP_DIV, 2);
  const int head = JUMPTARGET(code_, position + 1), end = JUMPTARGET(code_, head + 1);
  return end - 3; // an operator, GOTO and its word stand there
}

int ROWSCALARISER::SCALARIZEROW_P(int position, int end) {
  int status = 0;
  while (status == 0 && position != end) {
    int opcode = code_[position];
    switch (opcode) {
    case OP_ENDROW: return 0;
    case OP_SCALARMARK: position += 2; break;

    case OP_STOPGEN:
    case OP_BEGSUBSCR:
    case OP_BEGCND:
      depth_++;
      position++;
      break;
    case OP_BEGINGEN:
    case OP_ENDSUBSCR:
    case OP_ENDCND:
      depth_--;
      position++;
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
      if (undefined(top_ + 1, count)) return MSG_GENERATIONARITHMETIC;
      int variable = elements_.find(place, set, value_ + top_ + 1, loops_);
      status = variable > 0 ? element(variable) : number(0);
      position += 3;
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
      if (texts_.size() >= MAXTEXTS) return MSG_SYSTEMMEMORY;
      texts_.emplace_back(reinterpret_cast<const char*>(&code_[position + 2]), length);
      status = fold(length, TEXT, static_cast<int>(texts_.size()) - 1);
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
      position++;
      break;

    case OP_SETUP:
      if (!loops_.open(work_, state_, code_, position)) return MSG_STACKOVERFLOW;
      terms_[loops_.depth()] = 0;
      if (int behind = parts_ ? stepOver(position) : 0) {
        position = behind;
        break;
      }
      position += 2;
      break;
    case OP_GETNEXT: position = loops_.next() ? position + 2 : JUMPTARGET(code_, position + 1); break;
    case OP_GOTO: position = JUMPTARGET(code_, position + 1); break;
    case OP_IFGOTO:
      if (top_ < 1) throw ENGINEFAULT("SCALARIZEROW_P: stack");
      if (entry_[top_].kind == TEXT) return MSG_TEXTARITHMETIC;
      if (entry_[top_].kind == VARIABLE) return MSG_ILLDEFINED;
      if (std::isnan(value_[top_])) {
        if (depth_ > 0 || branches_ == 0) return MSG_GENERATIONARITHMETIC;
        position = leaveMember(position);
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
      position++;
      break;
    }
    case OP_POPSET: {
      int terms = terms_[loops_.depth()];
      if (std::abs(terms) >= 2) {
        status = closeTerms(std::abs(terms), terms > 0);
      } else if (terms == 0 && position > 4 && code_[position - 2] == OP_GOTO &&
                 (code_[position - 3] == OP_MAX || code_[position - 3] == OP_MIN) &&
                 code_[position - 4] != OP_CLOSE) {
        return MSG_VACUOUSMAX;
      }
      loops_.close();
      position++;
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
      position++;
      break;
    case OP_CONCAVEROW:
      PROPERTY = 2;
      position++;
      break;

    case OP_USER:
      status = compute(opcode, code_[position + 1]);
      position += 2;
      break;

    default:
      branches_ -= opcode == OP_IF && depth_ == 0;
      if (opcode >= OP_YMD2STM && opcode <= OP_STMNOW) {
        status = date(opcode);
      } else if (opcode > 0) {
        const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode);
        if (!function) return MSG_FUNCTIONCODE;
        status = compute(opcode, function->arguments < 0 ? code_[++position] : function->arguments);
      } else if (opcode < OP_NOP || opcode == OP_PRIORITY) {
        return MSG_FUNCTIONCODE; // a declaration
      }
      position++;
    }
  }
  return status;
}
