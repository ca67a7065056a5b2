#include "engine/scalarisation/TALMOF05.h"

#include <omp.h>

#include <algorithm>
#include <mutex>
#include <new>
#include <optional>

#include "engine/core/clock.h"
#include "engine/core/fault.h"
#include "engine/core/numbering.h"
#include "engine/core/text_scanners.h"
#include "engine/core/threads.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/numbers.h"
#include "engine/scalarisation/column_types.h"
#include "engine/scalarisation/row_scalariser.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/output.h"
#include "engine/session/trace.h"
#include "platform/numerics/large_pages.h"
#include "platform/numerics/parallel.h"
#include "platform/numerics/scalar_opcodes.h"

void NUMBERROWS(ENGINESTATE& state) {
  int objective = state.rows.OBJROW, first = state.gen.NFIXED + 1;
  state.gen.NDUMMY = state.gen.NEXPVARS < 1 || OWNCONSTRAINTS(state) < 1;
  if (objective == 0) return;
  auto rowat = ints(state, state.rows.HROWPERM), position = ints(state, state.rows.HROWPOS);
  int old = position[objective];
  if (old <= first) return;
  std::swap(rowat[first], rowat[old]);
  position[rowat[first]] = first;
  position[rowat[old]] = old;
}

char ROWTYPELETTER(int type) {
  return type == ROW_GE ? 'G' : type == ROW_LE ? 'L' : 'E';
}

void NOTEROWFAILURE(ENGINESTATE& state, int message, int line, int row, int argument) {
  state.errors.ERRLINE = line;
  if (message == MSG_ILLDEFINED) {
    state.errors.ERRARG[1] = row;
    state.errors.ERRARG[2] = ints(state, state.rows.ROWNAMENO)[row];
  } else if (message == MSG_SETREFERENCE) {
    state.errors.ERRARG[2] = argument;
  } else if (message == MSG_ATTRIBUTESUBSCRIPT) {
    const int set = ints(state, state.sets.ATTRSET)[argument];
    state.errors.ERRARG[1] = set;
    state.errors.ERRARG[2] = argument - ints(state, state.sets.SETATTRSTART)[set] + 1;
  }
}

namespace {
// Rows that one thread scalarises at a stretch, or a part of a long one.
struct PIECE {
  int first, last; // constraints, or the objective
  ROWPART part;    // of row `first`
  bool safe;       // may run on any thread
  bool done = false;
  int objective = 0;                                // words of the objective
  int word = 0, words = 0, number = 0, numbers = 0; // where they stand in the lists of its thread
  int64_t firstword = 0, firstnumber = 0;           // and in the store
};

struct ROWPROPERTY {
  int piece, row, code;
};

// What a thread has written, and the pieces of it that are not in the store yet.
struct OWNPIECES {
  SCALARLISTS lists;
  std::vector<int> waiting;
  std::vector<ROWPROPERTY> properties;
  std::optional<ROWSCALARISER> scalariser;
};

// The first piece that could not be scalarised, and why.
struct FAILEDPIECE {
  std::atomic<int> piece;
  int status, line, row, argument;
};

// Where an expression stands that only the main thread may run.
class UNSAFECODE {
public:
  UNSAFECODE(ENGINESTATE& state) {
    auto safe = ints(state, state.program.EXPRSAFE), start = ints(state, state.program.EXPRSTART);
    for (int e = 1; e <= state.program.NUMEXP; ++e)
      if (safe[e] == 0) ranges_.push_back({std::abs(start[e]), std::abs(start[e + 1])});
  }
  bool holds(int position) const {
    if (ranges_.empty()) return false;
    auto next = std::upper_bound(ranges_.begin(), ranges_.end(), position,
                                 [](int p, const RANGE& range) { return p < range.first; });
    return next != ranges_.begin() && position < (next - 1)->end;
  }

private:
  struct RANGE {
    int first, end;
  };
  std::vector<RANGE> ranges_;
};

std::vector<PIECE> makePieces(ENGINESTATE& state, int references, int threads) {
  std::vector<PIECE> pieces;
  UNSAFECODE unsafe(state);
  const ROWORDER order(state);
  auto code = ints(state, state.rows.HROWCODE);
  if (int objective = state.rows.OBJROW) { // often as long as all other rows together
    constexpr int LEASTMEMBERS = 64;
    int members = std::max(LEASTMEMBERS, state.gen.NEXPVARS / (threads * 16));
    bool safe = !unsafe.holds(code[objective]);
    for (const ROWPART& part : ROWSCALARISER(state).SPLITROW(objective, members))
      pieces.push_back({OBJECTIVE, OBJECTIVE + 1, part, safe});
  }
  // Some rows may be a thousand times as long as others: the pieces get smaller, so that all threads end
  // together, down to some that are worth the trouble on average.
  constexpr int64_t FEWREFERENCES = 64;
  int least = references > 0 ? int(FEWREFERENCES * order.end() / references) : 1;
  for (int i = order.begin(), size = 0; i < order.end(); ++i) {
    bool safe = !unsafe.holds(code[order.row(i)]);
    if (i == order.begin() || pieces.back().safe != safe || i - pieces.back().first >= size) {
      pieces.push_back({i, i, {}, safe});
      size = std::max(least, (order.end() - i) / (threads * 64));
    }
    pieces.back().last = i + 1;
  }
  return pieces;
}

class MODELSCALARISER {
public:
  MODELSCALARISER(ENGINESTATE& state) : state(state), store(state.scalar), threads(GETNUMTHREADS(state)) {}
  FAILURE scalarise(int references);

private:
  SCALARLISTS beginning();
  FAILURE runAll();
  void run(int number);
  void lineUp(int number);
  void placePieces();
  [[nodiscard]] bool copy(const SCALARLISTS& from, const PIECE& piece);

  ENGINESTATE& state;
  SCALARSTATE& store;
  int threads;
  std::vector<PIECE> pieces;
  std::vector<OWNPIECES> own; // by thread
  std::atomic<int> done = 0, interrupt = 0;

  std::mutex line;
  FAILEDPIECE failure{};
  std::atomic<int> placed = 0;    // pieces that have a place in the store
  int64_t words = 0, numbers = 0; // that they take, and what the store begins with
};

// What stands in place of a missing objective, and the placeholder: the library wants a column and a
// constraint.
SCALARLISTS MODELSCALARISER::beginning() {
  SCALARLISTS lists;
  store.OBJSENSE = MAXIMISES(state) ? -1 : 1;
  if (state.rows.OBJROW == 0) {
    store.OBJINSSTART = 0;
    store.OBJINSLEN = 2;
    lists.number(0);
  }
  if (state.gen.NDUMMY) {
    store.ROWINSSTART[0] = int(lists.words.size());
    store.ROWINSLEN[0] = 2;
    store.ROWTYPECHAR[0] = 'E';
    lists.words.push_back(SC_PUSHVAR);
    lists.words.push_back(state.gen.NEXPVARS);
  }
  return lists;
}

void MODELSCALARISER::run(int number) {
  PIECE& piece = pieces[number];
  if (number > failure.piece || interrupt) return;
  const ROWORDER order(state);
  auto type = ints(state, state.rows.NRTYPE);
  auto& [lists, waiting, properties, scalariser] = own[omp_get_thread_num()];
  if (!scalariser || !piece.safe) scalariser.emplace(state);
  if (waiting.empty()) {
    lists.words.clear();
    lists.numbers.clear();
  }
  piece.word = int(lists.words.size());
  piece.number = int(lists.numbers.size());
  constexpr int STRETCH = 256; // rows between two looks at what all threads share
  for (int i = piece.first; i < piece.last; ++i) {
    if ((i - piece.first) % STRETCH == 0) {
      if (i > piece.first) done += STRETCH;
      if (int latch = POLLINTERRUPT(state)) interrupt = latch;
      if (interrupt) return;
      if (ONMAINTHREAD()) {
        QSBUPDT(done);
        SHOWGENERATION(state);
      }
    }
    int row = order.row(i);
    int begin = int(lists.words.size());
    int status = scalariser->LOADROWFRAME_P(row, lists, piece.part);
    if (status == 0 && lists.words.size() > HUGECOUNT) status = MSG_SYSTEMMEMORY;
    if (status != 0) {
      std::lock_guard lock(line);
      if (number > failure.piece) return;
      failure.piece = number;
      failure.status = status;
      failure.line = scalariser->LINE;
      failure.row = row;
      failure.argument = scalariser->ARGUMENT;
      return;
    }
    int length = int(lists.words.size()) - begin;
    if (i == OBJECTIVE) {
      piece.objective = length;
    } else { // where it begins is counted from the piece's beginning for now
      store.ROWINSSTART[i] = begin - piece.word;
      store.ROWINSLEN[i] = length;
      store.ROWTYPECHAR[i] = ROWTYPELETTER(type[row]);
    }
    if (state.stoch.SPMODE >= 0 && scalariser->RANDOM) ints(state, state.rows.HROWCHANCE)[row] = 1;
    if (scalariser->PROPERTY > 0) properties.push_back({number, row, scalariser->PROPERTY});
  }
  piece.words = int(lists.words.size()) - piece.word;
  piece.numbers = int(lists.numbers.size()) - piece.number;
  lineUp(number);
}

// The pieces stand in the store in order. Each gets its place when all before it are done, as a rule at once,
// and is copied while it is still in the cache. Nobody waits for it: who comes later does what is left.
void MODELSCALARISER::lineUp(int number) {
  std::atomic_ref(pieces[number].done) = true;
  if (std::unique_lock lock(line, std::try_to_lock); lock) placePieces();
  OWNPIECES& mine = own[omp_get_thread_num()];
  mine.waiting.push_back(number);
  std::erase_if(mine.waiting, [&](int k) { return k < placed && copy(mine.lists, pieces[k]); });
}

void MODELSCALARISER::placePieces() {
  for (; placed < int(pieces.size()) && std::atomic_ref(pieces[placed].done); ++placed) {
    PIECE& piece = pieces[placed];
    piece.firstword = words;
    piece.firstnumber = numbers;
    words += piece.words;
    numbers += piece.numbers;
    store.OBJINSLEN += piece.objective;
  }
}

// False when the store is too short.
bool MODELSCALARISER::copy(const SCALARLISTS& from, const PIECE& piece) {
  if (piece.firstword + piece.words > int64_t(store.SCALARINS.size()) ||
      piece.firstnumber + piece.numbers > int64_t(store.SCALARCONST.size()))
    return false;
  for (int i = std::max(piece.first, 0); i < piece.last; ++i) store.ROWINSSTART[i] += int(piece.firstword);
  std::copy_n(from.numbers.begin() + piece.number, piece.numbers,
              store.SCALARCONST.begin() + piece.firstnumber);
  const int* next = from.words.data() + piece.word;
  int *to = store.SCALARINS.data() + piece.firstword, *end = to + piece.words;
  int moved = int(piece.firstnumber - piece.number);
  while (to < end) {
    int opcode = *to++ = *next++;
    if (HASOPERAND(opcode)) *to++ = *next++ + (opcode == SC_PUSHNUM ? moved : 0);
  }
  return true;
}

// Runs all pieces, those that may ask the user on this thread.
FAILURE MODELSCALARISER::runAll() {
  int count = int(pieces.size());
  failure.piece = count;
  RUNPIECES(threads, count, [&](int number) {
    if (pieces[number].safe) run(number);
  });
  for (int number = 0; number < count; ++number)
    if (!pieces[number].safe) run(number);
  if (failure.piece < count) {
    NOTEROWFAILURE(state, failure.status, failure.line, failure.row, failure.argument);
    return failure.status;
  }
  return STOPMESSAGE(interrupt);
}

FAILURE MODELSCALARISER::scalarise(int references) {
  const int constraints = ROWORDER(state).end(), rows = constraints + 1;
  BUILDVTYPEARRAY(state);
  store.ROWINSSTART.resize(constraints);
  store.ROWINSLEN.resize(constraints);
  store.ROWTYPECHAR.resize(constraints);

  double start = CLOCKSECONDS();
  constexpr int FEW = 30000;
  if (references >= 0 && references < FEW && rows < FEW) threads = 1;
  references = std::max(0, references);
  pieces = makePieces(state, references, threads);
  own.resize(threads);
  SCALARLISTS first = beginning();
  words = int64_t(first.words.size());
  numbers = int64_t(first.numbers.size());
  if (state.rows.OBJROW != 0) {
    store.OBJINSSTART = int(words);
    store.OBJINSLEN = 0;
  }
  store.SCALARINS = std::move(first.words);
  store.SCALARCONST = std::move(first.numbers);
  // A term takes up to six words; memory that stays untouched costs nothing.
  store.SCALARINS.resize(words + 6 * int64_t{references} + 16 * int64_t{rows});
  store.SCALARCONST.resize(numbers + references + 4 * int64_t{rows});
  if (int status = runAll()) return status;
  placePieces();
  if (words > HUGECOUNT || numbers > HUGECOUNT) return MSG_SYSTEMMEMORY;
  store.SCALARINS.resize(words);
  store.SCALARCONST.resize(numbers);
  std::vector<ROWPROPERTY> properties;
  for (const OWNPIECES& rest : own) {
    for (int number : rest.waiting)
      if (!copy(rest.lists, pieces[number])) throw ENGINEFAULT("SCALARIZEMODEL_P: room");
    properties.insert(properties.end(), rest.properties.begin(), rest.properties.end());
  }
  TRACE(state, 1, " SCALARIZATION LOOP 1 TIME: ", CLOCKSECONDS() - start);
  store.NSCALARINS = int(words);
  store.NSCALARCONST = int(numbers);
  std::stable_sort(properties.begin(), properties.end(),
                   [](const ROWPROPERTY& a, const ROWPROPERTY& b) { return a.piece < b.piece; });
  for (const ROWPROPERTY& property : properties) {
    store.ROWPROPROW.push_back(property.row);
    store.ROWPROPCODE.push_back(property.code);
  }
  store.NROWPROPS = int(store.ROWPROPROW.size());
  return 0;
}
} // namespace

FAILURE SCALARIZEMODEL_P(ENGINESTATE& state, int references) {
  FREESCALARHEAP(state);
  RLSSCALAR(state);
  NUMBERROWS(state);
  QSBPOST(state, state.rows.NUMCON - state.gen.NFIXED, " Scalarizing model ...");
  int status;
  try {
    status = MODELSCALARISER(state).scalarise(references);
  } catch (const std::bad_alloc&) {
    status = MSG_SYSTEMMEMORY;
  }
  QSBREMV();
  if (status != 0) {
    RLSSCALAR(state);
    FREESCALARHEAP(state);
  }
  return status;
}
