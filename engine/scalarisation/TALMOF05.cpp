#include "engine/scalarisation/TALMOF05.h"

#include <omp.h>

#include <algorithm>
#include <cstdlib>
#include <new>

#include "engine/commands/output.h"
#include "engine/commands/startup.h"
#include "engine/core/clock.h"
#include "engine/core/parallel.h"
#include "engine/core/text_scanners.h"
#include "engine/generator/trace.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/scalarisation/column_types.h"
#include "engine/scalarisation/row_scalariser.h"
#include "engine/scalarisation/scalar_store.h"
#include "engine/solver/model_status.h"
#include "platform/numerics/large_pages.h"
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
// Rows that one thread scalarises at a stretch.
struct PIECE {
  int first, last; // positions among the rows to scalarise, from 0
  bool safe;       // may run on any thread
  SCALARLISTS lists;
  std::vector<int> properties; // row, code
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
    pieces.push_back({0, rows, true, {}, {}});
    return pieces;
  }
  UNSAFECODE unsafe(work, state);
  auto rowat = ints(work, state, state.rows.HROWPERM), code = ints(work, state, state.rows.HROWCODE);
  int size = std::max(1, rows / (threads * 16));
  for (int j = 0; j < rows; j++) {
    bool safe = !unsafe.holds(code[rowat[state.gen.NFIXED + 1 + j]]);
    // the objective is often as long as all other rows together
    if (pieces.empty() || j == 1 || pieces.back().safe != safe || j - pieces.back().first >= size)
      pieces.push_back({j, j, safe, {}, {}});
    pieces.back().last = j + 1;
  }
  return pieces;
}

// The numbers of a list move behind those of the lists before it.
void copywords(const std::vector<int>& from, int* to, int numbers) {
  for (std::size_t i = 0; i < from.size(); i++) {
    int word = to[i] = from[i];
    if (!HASOPERAND(word)) continue;
    i++;
    to[i] = from[i] + (word == SC_PUSHNUM ? numbers : 0);
  }
}

int scalarise(WORKSPACE& work, ENGINESTATE& state, int threads, int entries) {
  SCALARSTATE& store = state.scalar;
  int fixed = state.gen.NFIXED, rows = state.rows.NUMCON - fixed;
  bool hasobjective = state.rows.OBJROW != 0;
  int constraints = rows - hasobjective;
  state.gen.NDUMMY = state.gen.NEXPVARS < 1 || constraints < 1;

  BUILDVTYPEARRAY(work, state);
  store.ROWINSSTART.resize(constraints + state.gen.NDUMMY);
  store.ROWINSLEN.resize(constraints + state.gen.NDUMMY);
  store.ROWTYPECHAR.resize(constraints + state.gen.NDUMMY);

  std::vector<PIECE> pieces = makepieces(work, state, rows, threads);
  SCALARLISTS& first = pieces[0].lists;
  if (pieces.size() == 1) { // a term takes up to six words; memory that stays untouched costs nothing
    RESERVELARGE(first.words, 6 * int64_t{entries} + 16 * int64_t{rows});
    RESERVELARGE(first.numbers, entries + 4 * int64_t{rows});
  }
  if (!hasobjective) {
    store.OBJSENSE = 1;
    store.OBJINSSTART = 0;
    store.OBJINSLEN = 2;
    first.words = {SC_PUSHNUM, 0};
    first.numbers = {0};
  }
  if (state.gen.NDUMMY) { // the library wants a column and a constraint
    store.ROWINSSTART[0] = static_cast<int>(first.words.size());
    store.ROWINSLEN[0] = 2;
    store.ROWTYPECHAR[0] = 'E';
    first.words.insert(first.words.end(), {SC_PUSHVAR, state.gen.NEXPVARS});
  }

  auto rowat = ints(work, state, state.rows.HROWPERM), type = ints(work, state, state.rows.NRTYPE);
  VIEW<int> chance(nullptr, 0);
  if (state.stoch.SPMODE >= 0) chance = ints(work, state, state.rows.HROWCHANCE);
  std::atomic<int> done = 0, interrupt = 0, failed = static_cast<int>(pieces.size());
  auto runpiece = [&](int number) {
    PIECE& piece = pieces[number];
    if (number > failed || interrupt) return;
    ROWSCALARISER scalariser(work, state);
    for (int j = piece.first; j < piece.last; j++) {
      if ((j - piece.first) % 256 == 0) {
        if (int latch = POLLINTERRUPT(state)) interrupt = latch;
        if (interrupt) return;
        if (ONMAINTHREAD()) {
          QSBUPDT(done);
          UPDATESTATUSWINDOW(state);
        }
      }
      int row = rowat[fixed + 1 + j], begin = static_cast<int>(piece.lists.words.size());
      piece.status = scalariser.LOADROWFRAME_P(row, piece.lists);
      if (piece.status != 0) {
        piece.line = scalariser.LINE;
        piece.argument = scalariser.ARGUMENT;
        for (int lowest = failed; number < lowest && !failed.compare_exchange_weak(lowest, number);) {
        }
        return;
      }
      int length = static_cast<int>(piece.lists.words.size()) - begin;
      if (hasobjective && j == 0) {
        store.OBJSENSE = type[row] == ROW_MIN ? 1 : -1;
        store.OBJINSSTART = begin;
        store.OBJINSLEN = length;
      } else {
        int slot = j - hasobjective + state.gen.NDUMMY;
        store.ROWINSSTART[slot] = begin;
        store.ROWINSLEN[slot] = length;
        store.ROWTYPECHAR[slot] = ROWTYPELETTER(type[row]);
      }
      if (chance.size() > 0) chance[row] = scalariser.RANDOM;
      if (scalariser.PROPERTY > 0)
        piece.properties.insert(piece.properties.end(), {row, scalariser.PROPERTY});
      done++;
    }
  };
  double start = CLOCKSECONDS();
  RUNPIECES(threads, static_cast<int>(pieces.size()), [&](int number) {
    if (pieces[number].safe) runpiece(number);
  });
  for (int number = 0; number < static_cast<int>(pieces.size()); number++)
    if (!pieces[number].safe) runpiece(number);
  if (failed < static_cast<int>(pieces.size())) {
    const PIECE& piece = pieces[failed];
    state.errors.ERRLINE = piece.line;
    if (piece.status == ROW_BADCODE) state.errors.ERRARG[1] = piece.argument;
    return piece.status;
  }
  if (interrupt) return 8 + interrupt;
  TRACE(state, 1, " SCALARIZATION LOOP 1 TIME: ", CLOCKSECONDS() - start);

  // Where each piece begins in the store.
  std::vector<int64_t> words(pieces.size() + 1), numbers(pieces.size() + 1);
  for (std::size_t k = 0; k < pieces.size(); k++) {
    words[k + 1] = words[k] + static_cast<int64_t>(pieces[k].lists.words.size());
    numbers[k + 1] = numbers[k] + static_cast<int64_t>(pieces[k].lists.numbers.size());
    const std::vector<int>& list = pieces[k].properties;
    for (std::size_t i = 0; i < list.size(); i += 2) {
      store.ROWPROPROW.push_back(list[i]);
      store.ROWPROPCODE.push_back(list[i + 1]);
    }
  }
  store.NROWPROPS = static_cast<int>(store.ROWPROPROW.size());
  if (words.back() > HUGECOUNT || numbers.back() > HUGECOUNT) return ROW_NOMEMORY;
  store.NSCALARINS = static_cast<int>(words.back());
  store.NSCALARCONST = static_cast<int>(numbers.back());
  start = CLOCKSECONDS();
  store.SCALARINS = std::move(first.words);
  store.SCALARCONST = std::move(first.numbers);
  if (pieces.size() > 1) {
    store.SCALARINS.resize(store.NSCALARINS);
    store.SCALARCONST.resize(store.NSCALARCONST);
    RUNPIECES(threads, static_cast<int>(pieces.size()) - 1, [&](int previous) {
      int k = previous + 1;
      PIECE& piece = pieces[k];
      copywords(piece.lists.words, store.SCALARINS.data() + words[k], static_cast<int>(numbers[k]));
      std::copy(piece.lists.numbers.begin(), piece.lists.numbers.end(),
                store.SCALARCONST.data() + numbers[k]);
      for (int j = piece.first; j < piece.last; j++)
        store.ROWINSSTART[j - hasobjective + state.gen.NDUMMY] += static_cast<int>(words[k]);
      piece.lists = {};
    });
  }
  TRACE(state, 1, " SCALARIZATION LOOP 2 TIME: ", CLOCKSECONDS() - start);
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
    status = scalarise(work, state, GETNUMTHREADS(state), entries);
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
