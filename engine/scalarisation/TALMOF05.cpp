#include "engine/scalarisation/TALMOF05.h"

#include <omp.h>

#include <algorithm>
#include <cstdlib>
#include <new>

#include "engine/commands/output.h"
#include "engine/commands/startup.h"
#include "engine/core/clock.h"
#include "engine/core/text_scanners.h"
#include "engine/generator/trace.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/scalarisation/column_types.h"
#include "engine/scalarisation/row_scalariser.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/solver/model_status.h"
#include "platform/numerics/large_pages.h"
#include "platform/numerics/parallel.h"
#include "platform/numerics/scalar_opcodes.h"

int GETNUMTHREADS(const ENGINESTATE& state) {
  int threads = state.options.NTHRDS;
  if (threads == 0) return omp_get_max_threads();
  if (threads == -1) {
    const char* text = std::getenv("OMP_NUM_THREADS");
    threads = text ? std::atoi(text) : 1;
  }
  return std::clamp(threads, 1, 32);
}

void PUTOBJECTIVEFIRST(WORKSPACE& work, ENGINESTATE& state) {
  int objective = state.rows.OBJROW, first = state.gen.NFIXED + 1;
  if (objective == 0) return;
  auto rowat = ints(work, state, state.rows.HROWPERM), position = ints(work, state, state.rows.HROWPOS);
  int old = position[objective];
  if (old <= first) return;
  std::swap(rowat[first], rowat[old]);
  position[rowat[first]] = first;
  position[rowat[old]] = old;
}

char ROWTYPELETTER(int type) {
  return type == ROW_GE ? 'G' : type == ROW_LE ? 'L' : 'E';
}

namespace {
// Rows that one thread scalarises at a stretch, or a part of a long one.
struct PIECE {
  int first, last; // positions among the rows to scalarise, from 0
  bool safe;       // may run on any thread
  ROWPART part;    // of row `first`
  bool begins;     // it holds that row's beginning
  int thread = 0;  // in whose lists its words and numbers stand, and where
  int64_t word = 0, words = 0, number = 0, numbers = 0;
  int64_t objective = 0;         // words of the objective
  std::vector<int> properties{}; // row, code
  int status = 0, line = 0, argument = 0;
};

// Where an expression stands that only the main thread may run.
class UNSAFECODE {
public:
  UNSAFECODE(WORKSPACE& work, ENGINESTATE& state) {
    auto safe = ints(work, state, state.program.EXPRSAFE), start = ints(work, state, state.program.EXPRSTART);
    for (int e = 1; e <= state.program.NUMEXP; e++)
      if (safe[e] == 0) ranges_.push_back({std::abs(start[e]), std::abs(start[e + 1])});
  }
  bool holds(int position) const {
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

std::vector<PIECE> makepieces(WORKSPACE& work, ENGINESTATE& state, int rows, int threads) {
  std::vector<PIECE> pieces;
  if (threads == 1 || rows == 0) {
    pieces.push_back({0, rows, true, {}, true});
    return pieces;
  }
  UNSAFECODE unsafe(work, state);
  auto rowat = ints(work, state, state.rows.HROWPERM), code = ints(work, state, state.rows.HROWCODE);
  int begin = 0, fixed = state.gen.NFIXED;
  if (int objective = state.rows.OBJROW) { // often as long as all other rows together
    constexpr int LEASTMEMBERS = 64;
    int members = std::max(LEASTMEMBERS, state.gen.NEXPVARS / (threads * 16));
    bool safe = !unsafe.holds(code[objective]);
    for (const ROWPART& part : ROWSCALARISER(work, state).SPLITROW(objective, members))
      pieces.push_back({0, 1, safe, part, part.begin == 0});
    begin = 1;
  }
  // Some rows may be a thousand times as long as others: the pieces get smaller, so that all threads end
  // together.
  for (int j = begin, size = 0; j < rows; j++) {
    bool safe = !unsafe.holds(code[rowat[fixed + 1 + j]]);
    if (j == begin || pieces.back().safe != safe || j - pieces.back().first >= size) {
      pieces.push_back({j, j, safe, {}, true});
      size = (rows - j) / (threads * 64);
    }
    pieces.back().last = j + 1;
  }
  return pieces;
}

class MODELSCALARISER {
public:
  MODELSCALARISER(WORKSPACE& work, ENGINESTATE& state)
      : work(work), state(state), store(state.scalar), threads(GETNUMTHREADS(state)) {}
  int scalarise(int entries);

private:
  void beginstore();
  void run(int number);
  int runall();
  int join(int64_t words, int64_t numbers);

  WORKSPACE& work;
  ENGINESTATE& state;
  SCALARSTATE& store;
  int threads;
  bool hasobjective = false;
  std::vector<PIECE> pieces;
  std::vector<SCALARLISTS> lists; // by thread
  std::atomic<int> done = 0, interrupt = 0, failed = 0;
};

// What stands in place of a missing objective, and the placeholder: the library wants a column and a
// constraint.
void MODELSCALARISER::beginstore() {
  LARGELIST<int>& words = lists[0].words;
  if (!hasobjective) {
    store.OBJSENSE = 1;
    store.OBJINSSTART = 0;
    store.OBJINSLEN = 2;
    lists[0].number(0);
  }
  if (state.gen.NDUMMY) {
    store.ROWINSSTART[0] = static_cast<int>(words.size());
    store.ROWINSLEN[0] = 2;
    store.ROWTYPECHAR[0] = 'E';
    words.insert(words.end(), {SC_PUSHVAR, state.gen.NEXPVARS});
  }
}

void MODELSCALARISER::run(int number) {
  PIECE& piece = pieces[number];
  if (number > failed || interrupt) return;
  auto rowat = ints(work, state, state.rows.HROWPERM), type = ints(work, state, state.rows.NRTYPE);
  ROWSCALARISER scalariser(work, state);
  piece.thread = omp_get_thread_num();
  SCALARLISTS& own = lists[piece.thread];
  piece.word = static_cast<int64_t>(own.words.size());
  piece.number = static_cast<int64_t>(own.numbers.size());
  constexpr int STRETCH = 256; // rows between two looks at what all threads share
  for (int j = piece.first; j < piece.last; j++) {
    if ((j - piece.first) % STRETCH == 0) {
      if (j > piece.first) done += STRETCH;
      if (int latch = POLLINTERRUPT(state)) interrupt = latch;
      if (interrupt) return;
      if (ONMAINTHREAD()) {
        QSBUPDT(done);
        UPDATESTATUSWINDOW(state);
      }
    }
    int row = rowat[state.gen.NFIXED + 1 + j];
    int64_t begin = static_cast<int64_t>(own.words.size());
    piece.status = scalariser.LOADROWFRAME_P(row, own, piece.part);
    int64_t length = static_cast<int64_t>(own.words.size()) - begin;
    if (piece.status != 0) {
      piece.line = scalariser.LINE;
      piece.argument = scalariser.ARGUMENT;
      for (int lowest = failed; number < lowest && !failed.compare_exchange_weak(lowest, number);) {
      }
      return;
    }
    if (hasobjective && j == 0) {
      if (piece.begins) store.OBJSENSE = type[row] == ROW_MIN ? 1 : -1;
      piece.objective = length;
    } else { // where it begins is counted from the piece's beginning for now
      int slot = j - hasobjective + state.gen.NDUMMY;
      store.ROWINSSTART[slot] = static_cast<int>(begin - piece.word);
      store.ROWINSLEN[slot] = static_cast<int>(length);
      store.ROWTYPECHAR[slot] = ROWTYPELETTER(type[row]);
    }
    if (state.stoch.SPMODE >= 0 && scalariser.RANDOM) ints(work, state, state.rows.HROWCHANCE)[row] = 1;
    if (scalariser.PROPERTY > 0) piece.properties.insert(piece.properties.end(), {row, scalariser.PROPERTY});
  }
  piece.words = static_cast<int64_t>(own.words.size()) - piece.word;
  piece.numbers = static_cast<int64_t>(own.numbers.size()) - piece.number;
}

// Runs all pieces, those that may ask the user on this thread.
int MODELSCALARISER::runall() {
  int count = static_cast<int>(pieces.size());
  done = interrupt = 0;
  failed = count;
  RUNPIECES(threads, count, [&](int number) {
    if (pieces[number].safe) run(number);
  });
  for (int number = 0; number < count; number++)
    if (!pieces[number].safe) run(number);
  if (failed < count) {
    const PIECE& piece = pieces[failed];
    state.errors.ERRLINE = piece.line;
    if (piece.status == ROW_BADCODE) state.errors.ERRARG[1] = piece.argument;
    return piece.status;
  }
  return interrupt ? 8 + interrupt : 0;
}

// Puts the pieces in order behind the first words and numbers of the first lists.
int MODELSCALARISER::join(int64_t words, int64_t numbers) {
  int count = static_cast<int>(pieces.size());
  std::vector<int64_t> word(count + 1, words), number(count + 1, numbers);
  int64_t objective = 0;
  for (int k = 0; k < count; k++) {
    objective += pieces[k].objective;
    word[k + 1] = word[k] + pieces[k].words;
    number[k + 1] = number[k] + pieces[k].numbers;
  }
  if (word[count] > HUGECOUNT || number[count] > HUGECOUNT) return ROW_NOMEMORY;
  if (hasobjective) {
    store.OBJINSSTART = static_cast<int>(words);
    store.OBJINSLEN = static_cast<int>(objective);
  }
  for (int k = 0; k < count; k++) {
    const PIECE& piece = pieces[k];
    for (int j = std::max<int>(piece.first, hasobjective); j < piece.last; j++)
      store.ROWINSSTART[j - hasobjective + state.gen.NDUMMY] += static_cast<int>(word[k]);
  }

  if (count == 1) {
    store.SCALARINS = std::move(lists[0].words);
    store.SCALARCONST = std::move(lists[0].numbers);
    return 0;
  }
  store.SCALARINS.resize(word[count]);
  store.SCALARCONST.resize(number[count]);
  std::copy_n(lists[0].words.begin(), words, store.SCALARINS.begin());
  std::copy_n(lists[0].numbers.begin(), numbers, store.SCALARCONST.begin());
  RUNPIECES(threads, count, [&](int k) {
    const PIECE& piece = pieces[k];
    const SCALARLISTS& from = lists[piece.thread];
    std::copy_n(from.numbers.begin() + piece.number, piece.numbers, store.SCALARCONST.begin() + number[k]);
    const int* next = from.words.data() + piece.word;
    int *to = store.SCALARINS.data() + word[k], *end = to + piece.words;
    int moved = static_cast<int>(number[k] - piece.number);
    while (to < end) {
      int opcode = *to++ = *next++;
      if (HASOPERAND(opcode)) *to++ = *next++ + (opcode == SC_PUSHNUM ? moved : 0);
    }
  });
  return 0;
}

int MODELSCALARISER::scalarise(int entries) {
  int rows = state.rows.NUMCON - state.gen.NFIXED;
  hasobjective = state.rows.OBJROW != 0;
  int constraints = rows - hasobjective;
  state.gen.NDUMMY = state.gen.NEXPVARS < 1 || constraints < 1;
  BUILDVTYPEARRAY(work, state);
  store.ROWINSSTART.resize(constraints + state.gen.NDUMMY);
  store.ROWINSLEN.resize(constraints + state.gen.NDUMMY);
  store.ROWTYPECHAR.resize(constraints + state.gen.NDUMMY);

  double start = CLOCKSECONDS();
  pieces = makepieces(work, state, rows, threads);
  lists.resize(pieces.size() == 1 ? 1 : threads);
  beginstore();
  // A term takes up to six words; memory that stays untouched costs nothing.
  int64_t share = lists.size() == 1 ? 1 : threads / 2;
  for (SCALARLISTS& own : lists) {
    own.words.reserve((6 * int64_t{entries} + 16 * int64_t{rows}) / share);
    own.numbers.reserve((entries + 4 * int64_t{rows}) / share);
  }
  int64_t words = static_cast<int64_t>(lists[0].words.size());
  int64_t numbers = static_cast<int64_t>(lists[0].numbers.size());
  if (int status = runall()) return status;
  if (int status = join(words, numbers)) return status;
  TRACE(state, 1, " SCALARIZATION LOOP 1 TIME: ", CLOCKSECONDS() - start);
  store.NSCALARINS = static_cast<int>(store.SCALARINS.size());
  store.NSCALARCONST = static_cast<int>(store.SCALARCONST.size());
  for (const PIECE& piece : pieces)
    for (std::size_t i = 0; i < piece.properties.size(); i += 2) {
      store.ROWPROPROW.push_back(piece.properties[i]);
      store.ROWPROPCODE.push_back(piece.properties[i + 1]);
    }
  store.NROWPROPS = static_cast<int>(store.ROWPROPROW.size());
  return 0;
}
} // namespace

int SCALARIZEMODEL_P(WORKSPACE& work, ENGINESTATE& state, int entries) {
  FREESCALARHEAP(state);
  RLSSCALAR(state);
  PUTOBJECTIVEFIRST(work, state);
  QSBPOST(state, state.rows.NUMCON - state.gen.NFIXED, " Scalarizing model ...");
  int status;
  try {
    status = MODELSCALARISER(work, state).scalarise(entries);
  } catch (const std::bad_alloc&) {
    status = ROW_NOMEMORY;
  }
  QSBREMV();
  if (status != 0) {
    RLSSCALAR(state);
    FREESCALARHEAP(state);
  }
  return status;
}
