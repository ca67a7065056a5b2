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
  int words = 0, numbers = 0;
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
  int begin = 0, fixed = state.gen.NFIXED, size = std::max(1, rows / (threads * 16));
  if (int objective = state.rows.OBJROW) { // often as long as all other rows together
    constexpr int LEASTMEMBERS = 64;
    int members = std::max(LEASTMEMBERS, state.gen.NEXPVARS / (threads * 16));
    bool safe = !unsafe.holds(code[objective]);
    for (const ROWPART& part : ROWSCALARISER(work, state).SPLITROW(objective, members))
      pieces.push_back({0, 1, safe, part, part.begin == 0});
    begin = 1;
  }
  for (int j = begin; j < rows; j++) {
    bool safe = !unsafe.holds(code[rowat[fixed + 1 + j]]);
    if (j == begin || pieces.back().safe != safe || j - pieces.back().first >= size)
      pieces.push_back({j, j, safe, {}, true});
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
  void beginstore(SCALARLISTS& lists);
  void run(int number, SCALARSINK& sink);
  template <class SINK>
  int runall(SINK sink);
  int runone(int entries);
  int runmany();

  WORKSPACE& work;
  ENGINESTATE& state;
  SCALARSTATE& store;
  int threads;
  bool hasobjective = false;
  std::vector<PIECE> pieces;
  std::atomic<int> done = 0, interrupt = 0, failed = 0;
};

// What stands in place of a missing objective, and the placeholder: the library wants a column and a
// constraint.
void MODELSCALARISER::beginstore(SCALARLISTS& lists) {
  if (!hasobjective) {
    store.OBJSENSE = 1;
    store.OBJINSSTART = 0;
    store.OBJINSLEN = 2;
    lists.words = {SC_PUSHNUM, 0};
    lists.numbers = {0};
  }
  if (state.gen.NDUMMY) {
    store.ROWINSSTART[0] = static_cast<int>(lists.words.size());
    store.ROWINSLEN[0] = 2;
    store.ROWTYPECHAR[0] = 'E';
    lists.words.insert(lists.words.end(), {SC_PUSHVAR, state.gen.NEXPVARS});
  }
}

void MODELSCALARISER::run(int number, SCALARSINK& sink) {
  PIECE& piece = pieces[number];
  if (number > failed || interrupt) return;
  auto rowat = ints(work, state, state.rows.HROWPERM), type = ints(work, state, state.rows.NRTYPE);
  ROWSCALARISER scalariser(work, state);
  piece.properties.clear();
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
    int row = rowat[state.gen.NFIXED + 1 + j], begin = sink.words();
    piece.status = scalariser.LOADROWFRAME_P(row, sink, piece.part);
    if (piece.status != 0) {
      piece.line = scalariser.LINE;
      piece.argument = scalariser.ARGUMENT;
      for (int lowest = failed; number < lowest && !failed.compare_exchange_weak(lowest, number);) {
      }
      return;
    }
    if (hasobjective && j == 0) {
      if (piece.begins) store.OBJSENSE = type[row] == ROW_MIN ? 1 : -1;
    } else { // where it begins is counted from the piece's beginning for now
      int slot = j - hasobjective + state.gen.NDUMMY;
      store.ROWINSSTART[slot] = begin;
      store.ROWINSLEN[slot] = sink.words() - begin;
      store.ROWTYPECHAR[slot] = ROWTYPELETTER(type[row]);
    }
    if (state.stoch.SPMODE >= 0 && scalariser.RANDOM) ints(work, state, state.rows.HROWCHANCE)[row] = 1;
    if (scalariser.PROPERTY > 0) piece.properties.insert(piece.properties.end(), {row, scalariser.PROPERTY});
  }
}

// Runs all pieces, those that may ask the user on this thread; sink( number) gives the place for a piece.
template <class SINK>
int MODELSCALARISER::runall(SINK sink) {
  int count = static_cast<int>(pieces.size());
  done = interrupt = 0;
  failed = count;
  auto runpiece = [&](int number) {
    SCALARSINK place = sink(number);
    run(number, place);
    pieces[number].words = place.words();
    pieces[number].numbers = place.numbers();
  };
  RUNPIECES(threads, count, [&](int number) {
    if (pieces[number].safe) runpiece(number);
  });
  for (int number = 0; number < count; number++)
    if (!pieces[number].safe) runpiece(number);
  if (failed < count) {
    const PIECE& piece = pieces[failed];
    state.errors.ERRLINE = piece.line;
    if (piece.status == ROW_BADCODE) state.errors.ERRARG[1] = piece.argument;
    return piece.status;
  }
  return interrupt ? 8 + interrupt : 0;
}

// One thread appends one row after the other.
int MODELSCALARISER::runone(int entries) {
  SCALARLISTS lists;
  // A term takes up to six words; memory that stays untouched costs nothing.
  int64_t rows = state.rows.NUMCON - state.gen.NFIXED;
  RESERVELARGE(lists.words, 6 * int64_t{entries} + 16 * rows);
  RESERVELARGE(lists.numbers, entries + 4 * rows);
  beginstore(lists);
  int objective = static_cast<int>(lists.words.size());
  if (int status = runall([&](int) { return SCALARSINK(lists); })) return status;
  if (hasobjective) {
    int next = store.ROWINSSTART.size() > static_cast<std::size_t>(state.gen.NDUMMY)
                   ? store.ROWINSSTART[state.gen.NDUMMY]
                   : static_cast<int>(lists.words.size());
    store.OBJINSSTART = objective;
    store.OBJINSLEN = next - objective;
  }
  store.SCALARINS = std::move(lists.words);
  store.SCALARCONST = std::move(lists.numbers);
  return 0;
}

// Several threads first count what each piece takes, and then write it where it belongs.
int MODELSCALARISER::runmany() {
  SCALARLISTS lists;
  beginstore(lists);
  int64_t objective = static_cast<int64_t>(lists.words.size());
  if (int status = runall([](int) { return SCALARSINK(); })) return status;
  int count = static_cast<int>(pieces.size());
  std::vector<int64_t> word(count + 1, objective),
      number(count + 1, static_cast<int64_t>(lists.numbers.size()));
  for (int k = 0; k < count; k++) {
    word[k + 1] = word[k] + pieces[k].words;
    number[k + 1] = number[k] + pieces[k].numbers;
    if (hasobjective && pieces[k].first == 0) store.OBJINSLEN = static_cast<int>(word[k + 1] - objective);
  }
  if (word[count] > HUGECOUNT || number[count] > HUGECOUNT) return ROW_NOMEMORY;
  if (hasobjective) store.OBJINSSTART = static_cast<int>(objective);

  store.SCALARINS = std::move(lists.words);
  store.SCALARCONST = std::move(lists.numbers);
  RESERVELARGE(store.SCALARINS, word[count]);
  RESERVELARGE(store.SCALARCONST, number[count]);
  store.SCALARINS.resize(word[count]);
  store.SCALARCONST.resize(number[count]);
  int status = runall([&](int k) {
    return SCALARSINK(store.SCALARINS.data() + word[k], store.SCALARCONST.data() + number[k],
                      static_cast<int>(number[k]));
  });
  for (int k = 0; k < count; k++)
    for (int j = std::max<int>(pieces[k].first, hasobjective); j < pieces[k].last; j++)
      store.ROWINSSTART[j - hasobjective + state.gen.NDUMMY] += static_cast<int>(word[k]);
  return status;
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
  if (int status = pieces.size() == 1 ? runone(entries) : runmany()) return status;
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
