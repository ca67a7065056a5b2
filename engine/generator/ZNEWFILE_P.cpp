/*
 * Runs the marked expressions in passes until none is left unfinished, and gathers their rows in
 * state.rows. A pass cuts the expressions into stretches, runs these, on several threads where
 * allowed, merges their results in model order and then fixes variables, so that conditions which
 * had to wait can be decided in the next pass. The sign of EXPRSTART is the shared list of work:
 * negative means still to run, and it turns positive when the expression is done. Once all are
 * done, the notes about rows are applied and the model is numbered.
 */
#include "engine/generator/ZNEWFILE_P.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <new>
#include <utility>

#include "engine/core/attribute_elements.h"
#include "engine/core/model_arrays.h"
#include "engine/core/threads.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/declaration.h"
#include "engine/executors/error_context.h"
#include "engine/executors/loops.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/generator/fixed_variables.h"
#include "engine/messages/numbers.h"
#include "engine/session/interrupts.h"
#include "engine/session/trace.h"
#include "platform/numerics/parallel.h"

namespace {
// Expressions that follow one another and are run at a stretch, or a share of a single long one. What they
// yield is merged in their order.
struct STRETCH {
  // Both ends belong to the stretch; expressions between them that need no run are skipped. For a
  // share, both are the same expression.
  int first, last;
  RUNSHARE share;
  bool safe; // may run on any thread
  std::vector<FOUNDROW> rows;
  // The words of all rows, one row behind the other. A row's frameend and varsend tell where its
  // part ends, counted within this stretch.
  std::vector<int> frames, variables;
  int64_t references = 0;
  std::vector<ROWNOTE> notes;
  std::vector<int> declared;   // variables that declarations are about
  std::vector<int> objectives; // places among the rows, from 1
  FINISHED finished;
  bool waiting = false;       // it is a declaration, one of whose arguments is not known yet
  // 0 if there is none; the fields for the message describe this expression.
  int unfinished = 0;         // the last expression that needs another pass
  int name = 0, position = 0; // of the condition that waits
  int status = 0, line = 0;
  ERRCTX error;
};

// Serves one analysis: analyse prepares it and repeats onePass. The stretches live for one pass,
// while notes, declared and finished grow over all of them.
class ANALYSER {
public:
  ANALYSER(ENGINESTATE& state) : state(state) {}
  FAILURE analyse(int nsub, const int list[]);

private:
  void choose(int nsub, const int list[]);
  std::vector<STRETCH> stretches();
  bool isLong();
  int sharesOf(int expression);
  void joinShares(std::vector<STRETCH>& stretches);
  bool joinRow(STRETCH* first);
  void run(STRETCH& stretch);
  FAILURE runAll(std::vector<STRETCH>& stretches);
  FAILURE merge(std::vector<STRETCH>& stretches);
  FAILURE applyNotes();
  FAILURE applyNote(const ROWNOTE& note, int row);
  FAILURE onePass(bool& again);
  std::vector<char> awaitedVariables();
  std::vector<char> ownVariables(int nsub);

  ENGINESTATE& state;
  std::vector<ROWNOTE> notes; // about rows, some of which may still have to be found
  std::vector<int> declared;  // variables that declarations are about
  // Handed to the running stretches and extended only by merge, when none of them runs, so the
  // threads need no lock for it.
  FINISHED finished;
  int threads = 1, IPASS = 0;
  // Serves only the status display; it is atomic because the threads share it. onePass reports
  // NUMCON when the pass is over.
  std::atomic<int> found = 0;
};

// Marks the expressions to run by a negative start.
void ANALYSER::choose(int nsub, const int list[]) {
  int expressions = state.program.NUMEXP;
  auto start = ints(state, state.program.EXPRSTART);
  VIEW<int> ranges(nullptr, 0);
  if (state.program.SUBMODELCOUNT > 0) ranges = ints(state, state.program.SUBMODELRANGES);
  // The absolute value remains the place of the code. It is taken first, so signs left by an
  // earlier analysis don't matter.
  auto mark = [&](int first, int last, int sign) {
    for (int e = first; e <= last; ++e) start[e] = sign * std::abs(start[e]);
  };
  // Without a list everything is marked and the submodels are then taken out; with a list only the
  // submodels named in it are marked. The first and last expression of submodel s stand at 2s - 1
  // and 2s of the ranges.
  mark(1, expressions, nsub > 0 ? 1 : -1);
  for (int s = 1; s <= state.program.SUBMODELCOUNT && nsub <= 0; ++s)
    mark(ranges[2 * s - 1], ranges[2 * s], 1);
  for (int k = 0; k < nsub; ++k) mark(ranges[2 * list[k] - 1], ranges[2 * list[k]], -1);
}

// Whether the expressions run so many instructions that it pays to start other threads.
bool ANALYSER::isLong() {
  constexpr int64_t LONG = 1000000;
  auto code = ints(state, state.program.INSTRLIST), start = ints(state, state.program.EXPRSTART);
  auto members = ints(state, state.sets.SETMEMBERCOUNT);
  int64_t instructions = 0;
  std::vector<int64_t> times{1}; // that the innermost loop's instructions run, from the outermost on
  // Inside another loop, a set with an index counts with its average share: a count of 1000 with
  // 50 firsts gives 20 steps. The outermost loop takes the full member count, as times then holds
  // just one entry.
  auto steps = [&](int set) -> int64_t {
    for (const MEMBERINDEX& index : state.sets.MEMBERINDEXES)
      if (index.set == set && times.size() > 1)
        return index.count / std::max<int64_t>(1, index.firsts.size());
    return members[set];
  };
  for (int e = 1; e <= state.program.NUMEXP; ++e) {
    if (start[e] > 0) continue;
    // The scan ends as soon as the limit is reached. The step is at least 1, so that an
    // instruction without a length can't hold the loop in place.
    for (int position = -start[e], end = std::abs(start[e + 1]); position < end && instructions < LONG;
         position += std::max(1, INSTRWORDS(code, position))) {
      // Loops of 300 and 200 members make the instructions of the inner one count 60000 times. The
      // cap at LONG keeps the next product within 64 bits, however deep the loops go.
      if (code[position] == OP_SETUP)
        times.push_back(std::min(LONG, times.back() * std::max<int64_t>(1, steps(code[position + 1]))));
      if (code[position] == OP_POPSET) times.pop_back();
      instructions += times.back();
    }
  }
  return instructions >= LONG;
}

// In how many shares an expression is run: by the members of its first loop. Only in the first pass, when no
// condition depends on what another member's has found.
int ANALYSER::sharesOf(int expression) {
  constexpr int LEASTMEMBERS = 16;
  if (threads == 1 || IPASS > 1) return 1;
  auto code = ints(state, state.program.INSTRLIST), start = ints(state, state.program.EXPRSTART);
  int position = std::abs(start[expression]), end = std::abs(start[expression + 1]);
  while (position < end && code[position] != OP_SETUP) position += std::max(1, INSTRWORDS(code, position));
  // Without a loop there are no members to divide.
  if (position >= end) return 1;
  int members = ints(state, state.sets.SETMEMBERCOUNT)[code[position + 1]];
  // With 4 threads, 10 members give 1 share, 100 give 6, and 1000 give 16, since 62 is cut to 4 *
  // 4.
  return std::clamp(members / LEASTMEMBERS, 1, 4 * threads);
}

// Cuts the marked expressions into stretches in ascending order, which merge needs to number the
// rows as the model has them. A stretch ends where the thread rule changes, beside an expression
// run in shares, or at its greatest length: 6400 expressions on 4 threads allow 100 each, so that
// one slow stretch doesn't hold up the rest.
std::vector<STRETCH> ANALYSER::stretches() {
  std::vector<STRETCH> result;
  auto start = ints(state, state.program.EXPRSTART), safe = ints(state, state.program.EXPRSAFE);
  int expressions = state.program.NUMEXP, longest = std::max(1, expressions / (threads * 16));
  for (int e = 1; e <= expressions; ++e) {
    if (start[e] > 0) continue;
    bool anythread = safe[e] != 0;
    int shares = anythread ? sharesOf(e) : 1;
    bool alone = shares > 1 || result.empty() || result.back().share.shares > 1;
    if (alone || result.back().safe != anythread || e - result.back().first >= longest)
      for (int number = 1; number <= shares; ++number) {
        result.emplace_back();
        result.back().first = e;
        result.back().safe = anythread;
        result.back().share = {number, shares};
      }
    result.back().last = e;
    // The line before has set the end of the last share only; the other shares of the same
    // expression get theirs here.
    for (int number = 1; number < shares; ++number) result[result.size() - 1 - number].last = e;
  }
  return result;
}

// Runs the marked expressions of one stretch and collects the results in it rather than in
// state.rows, so that stretches can run side by side. An error ends the stretch, but a condition
// that must wait does not: the expressions behind it may find what it waits for.
void ANALYSER::run(STRETCH& stretch) {
  auto start = ints(state, state.program.EXPRSTART);
  for (int e = stretch.first; e <= stretch.last; ++e) {
    if (start[e] > 0) continue;
    // The status stays 0; runAll polls once more when the stretches are through.
    if (POLLINTERRUPT(state) != 0) return;
    // The next expression may be another thread's, which marks it as done.
    int next = std::abs(std::atomic_ref(start[e + 1]).load(std::memory_order_relaxed));
    RUNREC run = XECUTES_P(state, -start[e], next - 1, false, finished, stretch.share);
    if (!stretch.safe) start = ints(state, state.program.EXPRSTART); // declarations move blocks
    if (run.STATUS != 0 && run.STATUS != MSG_REFERENCEEXPECTED) {
      stretch.status = run.STATUS;
      stretch.line = run.LINE;
      stretch.error = std::move(run.ERRINFO);
      return;
    }
    // The rows that an unfinished expression has found are merged as well, so what it has done
    // must be known when it runs again, or they would come twice.
    if (run.UNFINISHED) stretch.finished.add(run);
    int rows = int(stretch.rows.size());
    int frames = int(stretch.frames.size()), variables = int(stretch.variables.size());
    // OBJLOCAL counts from 1 within this run: 3 behind 10 earlier rows becomes place 13.
    if (run.OBJLOCAL != 0) stretch.objectives.push_back(rows + run.OBJLOCAL);
    if (rows == 0) {
      stretch.rows = std::move(run.ROWS);
      stretch.frames = std::move(run.FRAMES);
      stretch.variables = std::move(run.ROWVARS);
    } else {
      // The ends were counted within the run: behind 40 frame words already here, an end of 7
      // becomes 47.
      for (FOUNDROW& row : run.ROWS) {
        row.frameend += frames;
        row.varsend += variables;
      }
      stretch.rows.insert(stretch.rows.end(), run.ROWS.begin(), run.ROWS.end());
      stretch.frames.insert(stretch.frames.end(), run.FRAMES.begin(), run.FRAMES.end());
      stretch.variables.insert(stretch.variables.end(), run.ROWVARS.begin(), run.ROWVARS.end());
    }
    std::move(run.ROWNOTES.begin(), run.ROWNOTES.end(), std::back_inserter(stretch.notes));
    stretch.declared.insert(stretch.declared.end(), run.DECLAREDVARS.begin(), run.DECLAREDVARS.end());
    stretch.references += run.REFERENCES;
    found += int(run.ROWS.size());
    if (run.UNFINISHED) {
      // The start stays negative, which brings the expression into the next pass. A later
      // unfinished one overwrites these fields.
      stretch.unfinished = e;
      stretch.waiting = run.WAITING;
      stretch.name = run.ERRINFO.args[2];
      stretch.position = run.ERRINFO.args[3];
      stretch.line = run.LINE;
    } else if (stretch.share.shares == 1) {
      // A share must not do this: the other shares would take the expression as done and skip it,
      // and joinShares still has to decide about the whole.
      std::atomic_ref(start[e]).store(-start[e], std::memory_order_relaxed);
    }
    if (ONMAINTHREAD()) {
      QSBUPDT(e);
      STATUPD(state.host.GUICONTEXT, STATUS_CONSTRAINTS, found);
    }
  }
}

// Makes one row of the parts that the shares of a long one have found; false when they don't fit together.
bool ANALYSER::joinRow(STRETCH* first) {
  // The checks come before the first change, so after false the parts are as they were and the
  // caller can run the expression again.
  STRETCH* end = first + first->share.shares;
  if (std::any_of(first, end, [&](const STRETCH& s) { return s.rows.size() != first->rows.size(); }))
    return false;
  if (first->rows.empty()) return true;
  // As a rule each share has variables of its own, in ascending order.
  int last = 0;
  // One value of last goes through all shares, so the test also covers the step from one share to
  // the next. When it holds, no variable can occur twice and the marks aren't needed.
  bool ascending = std::all_of(first, end, [&](const STRETCH& share) {
    return std::all_of(share.variables.begin(), share.variables.end(),
                       [&](int variable) { return variable > std::exchange(last, variable); });
  });
  std::vector<char> seen(ascending ? 0 : state.vars.NUMVAR + 1);
  std::size_t variables = 0;
  for (STRETCH* share = first; share < end; ++share) {
    // The first place keeps the variable: shares with 3 7 and 5 7 9 become 3 7 and 5 9.
    if (!ascending) // a variable may stand in several shares
      std::erase_if(share->variables, [&](int variable) { return std::exchange(seen[variable], 1); });
    variables += share->variables.size();
    if (share == first) continue;
    // The row, its frames and its objective remain with the first share alone. The others keep
    // their variables, which merge copies right behind those of the first.
    share->rows.clear();
    share->frames.clear();
    share->objectives.clear();
  }
  // The end must cover the variables of all shares: 30, 20 and 25 give 75. Otherwise the next row
  // would begin inside this one.
  first->rows[0].varsend = int(variables);
  return true;
}

// Decides for each expression that was run in shares whether the parts can stand or the whole must
// be run again on this thread. It must come after the threads are done and before runAll looks for
// errors, since a second run can change the outcome.
void ANALYSER::joinShares(std::vector<STRETCH>& stretches) {
  for (std::size_t k = 0; k < stretches.size(); k += stretches[k].share.shares) {
    int shares = stretches[k].share.shares, expression = stretches[k].first;
    if (shares == 1) continue;
    STRETCH *first = &stretches[k], *end = first + shares;
    auto start = ints(state, state.program.EXPRSTART);
    bool whole = std::all_of(first, end, [](const STRETCH& s) { return s.status == 0 && s.unfinished == 0; });
    // A loop around the whole expression gives rows for each member, and those of the shares
    // simply follow one another. Otherwise the loop lies within the expression and the shares hold
    // parts of the same row, which joinRow must put together.
    bool loop = ints(state, state.program.INSTRLIST)[-start[expression]] == OP_BEGFOR;
    bool oneobjective =
        std::count_if(first, end, [](const STRETCH& s) { return !s.objectives.empty(); }) <= 1;
    if (whole && (loop ? oneobjective : joinRow(first))) {
      // No share has marked the expression as done, so that is made up for here.
      start[expression] = -start[expression];
      continue;
    }
    // An error, or a condition that must wait: what comes of it depends on the order of the members.
    for (STRETCH* share = first; share < end; ++share) {
      *share = {};
      // Emptied shares remain in the list but add nothing to the merge; only the first one is run
      // again, now as a whole.
      share->share.shares = 1;
      share->first = share->last = expression;
      // The reset has cleared this flag, and without it runAll would run the expression once more
      // among the declarations.
      share->safe = true;
    }
    run(*first);
    // The first share now counts as a whole, so the loop's own step is 1: of 6 shares, 5 are
    // passed here and the last by the loop.
    k += shares - 1;
  }
}

// Declarations may create and grow blocks, so their expressions run on this thread alone, after the others.
FAILURE ANALYSER::runAll(std::vector<STRETCH>& stretches) {
  RUNPIECES(threads, int(stretches.size()), [&](int k) {
    if (stretches[k].safe) run(stretches[k]);
  });
  joinShares(stretches);
  for (STRETCH& stretch : stretches)
    if (!stretch.safe) run(stretch);
  // The first failed stretch in model order is reported, not the one whose thread failed first.
  for (STRETCH& stretch : stretches) {
    if (stretch.status == 0) continue;
    PUTERRORCONTEXT(state, stretch.error);
    state.errors.ERRLINE = stretch.line;
    return stretch.status;
  }
  return POLLANALYSER(state);
}

// Appends the rows of a pass to those of earlier passes. All space is made before the first row is
// written, and the views are taken only after that, because growing a block may move it.
FAILURE ANALYSER::merge(std::vector<STRETCH>& stretches) {
  ROWSTATE& rows = state.rows;
  int64_t newrows = 0, newframes = 0, newvariables = 0, references = rows.NREFERENCES;
  for (const STRETCH& stretch : stretches) {
    newrows += int64_t(stretch.rows.size());
    newframes += int64_t(stretch.frames.size());
    newvariables += int64_t(stretch.variables.size());
    references += stretch.references;
  }
  // The sums are 64 bits wide, so they can be compared before anything is cut down to int.
  if (rows.NUMCON + newrows >= HUGECOUNT || rows.NFRAMEWORDS + newframes >= HUGECOUNT ||
      rows.NROWVARWORDS + newvariables >= HUGECOUNT)
    return MSG_GENERATIONSPACE;
  rows.NREFERENCES = int(std::min<int64_t>(references, HUGECOUNT));
  // The first pass finds almost everything, so it gets exactly what it needs.
  auto grow = [&](BLOCK<int>& block, int& capacity, int64_t needed) {
    if (block && needed <= capacity) return true;
    // Later growth is by at least half: a capacity of 100 becomes 150 when 120 are needed, and 200
    // when 200 are needed.
    int64_t size = capacity == 0 ? needed : std::max(needed, int64_t{capacity} * 3 / 2);
    if (!SIZEBLK(state, block, size)) return false;
    capacity = int(size);
    return true;
  };
  // ROWCAP must be greater than the number of rows, since each row also writes the start of the
  // one behind it.
  if (rows.NUMCON + newrows >= rows.ROWCAP &&
      !GROWROWARRAYS(state,
                     int(rows.NUMCON + newrows + 1 - rows.ROWCAP) + (rows.ROWCAP == 0 ? 0 : rows.ROWCAP / 2)))
    return MSG_GENERATIONSPACE;
  if (!grow(rows.HROWFRAMES, rows.FRAMECAP, rows.NFRAMEWORDS + newframes + 1) ||
      !grow(rows.HROWVARS, rows.ROWVARCAP, rows.NROWVARWORDS + newvariables + 1))
    return MSG_GENERATIONSPACE;

  auto type = ints(state, rows.NRTYPE), code = ints(state, rows.HROWCODE);
  auto name = ints(state, rows.ROWNAMENO), frames = ints(state, rows.HROWFRAMES);
  auto framestart = ints(state, rows.HROWFRAMESTART), variables = ints(state, rows.HROWVARS);
  auto variablestart = ints(state, rows.HROWVARSTART);
  // Row r takes the words from start[r] to start[r + 1] - 1. The loop below writes only the second
  // of these, so the very first start is set here.
  framestart[1] = variablestart[1] = 1;
  int second = 0; // objective
  for (STRETCH& stretch : stretches) {
    // Places count from the rows before this stretch, so this must precede the loop that raises
    // NUMCON. OBJROW outlasts a pass, so an objective found in a later pass is noticed as a second
    // one too.
    for (int objective : stretch.objectives) {
      if (rows.OBJROW == 0) {
        rows.OBJROW = rows.NUMCON + objective;
      } else if (second == 0) {
        second = rows.NUMCON + objective;
      }
    }
    for (const FOUNDROW& row : stretch.rows) {
      int r = ++rows.NUMCON;
      type[r] = row.NRTYPE;
      code[r] = row.HROWCODE;
      name[r] = row.ROWNAMENO;
      // The word counts still exclude this stretch: with 100 frame words in place, a row that ends
      // at 7 lets the next one start at 108.
      framestart[r + 1] = rows.NFRAMEWORDS + row.frameend + 1;
      variablestart[r + 1] = rows.NROWVARWORDS + row.varsend + 1;
    }
    std::copy(stretch.frames.begin(), stretch.frames.end(), frames.begin() + rows.NFRAMEWORDS);
    std::copy(stretch.variables.begin(), stretch.variables.end(), variables.begin() + rows.NROWVARWORDS);
    rows.NFRAMEWORDS += int(stretch.frames.size());
    rows.NROWVARWORDS += int(stretch.variables.size());
    finished.add(stretch.finished);
    std::move(stretch.notes.begin(), stretch.notes.end(), std::back_inserter(notes));
    declared.insert(declared.end(), stretch.declared.begin(), stretch.declared.end());
    stretch.rows = {};
    stretch.frames = {};
    stretch.variables = {};
  }
  // Checked last, when the second objective has its place among the rows and ROWLINE can be asked
  // for its line.
  if (second == 0) return 0;
  state.errors.ERRLINE = ROWLINE(state, second);
  return MSG_SECONDOBJECTIVE;
}

// What declarations say about rows, and whether what follows a distribution is random.
FAILURE ANALYSER::applyNotes() {
  constexpr int UNKNOWNROW[] = {MSG_BLOCKROWUSE, MSG_STAGEUSE, MSG_CHANCEUSE}; // by the note's kind
  for (const ROWNOTE& note : notes) {
    // Set before the row is looked up, so that each failure below points to the declaration.
    state.errors.ERRLINE = note.line;
    const int row = FINDOBJREFENTRY(state, note.name, note.members.data(), int(note.members.size()));
    if (row == 0) return UNKNOWNROW[note.kind];
    if (int status = applyNote(note, row)) return status;
  }
  for (const SPINSTANCE& instance : state.stoch.SPINSTANCES)
    for (int variable : instance.variables) {
      // A negative stage marks a variable as random; any other value here is an error at the line
      // of the instance.
      if (ints(state, state.vars.VARSTAGE)[variable] < 0) continue;
      state.errors.ERRLINE = instance.line;
      return MSG_NOTRANDOM;
    }
  return 0;
}

FAILURE ANALYSER::applyNote(const ROWNOTE& note, int row) {
  ROWSTATE& rows = state.rows;
  switch (note.kind) {
  case ROWNOTE::BLOCK:
    // Made for the first note of this kind. Rows without one keep 0, and as all passes are over,
    // the present capacity covers every row.
    if (!rows.ROWBLOCK) {
      if (!SIZEBLK(state, rows.ROWBLOCK, rows.ROWCAP + 1)) return MSG_GENERATIONSPACE;
      std::fill_n(ints(state, rows.ROWBLOCK).begin(), rows.ROWCAP + 1, 0);
    }
    ints(state, rows.ROWBLOCK)[row] = note.value;
    ++rows.NROWVALUE;
    return 0;
  case ROWNOTE::STAGE: {
    if (!GROWTOINDEX(state, note.value)) return MSG_GENERATIONSPACE;
    // The reference is taken after the growth above, which might move what it refers to.
    int& stage = ints(state, rows.ROWSTAGE)[row];
    // HUGECOUNT means that no stage was given yet. A second note for the same row fails even if it
    // names the same stage.
    if (stage != HUGECOUNT) return MSG_STAGETWICE;
    stage = note.value;
    ints(state, rows.ROWSTAGESET)[row] = 1;
    return 0;
  }
  // The note counts the sets from 1, the vector from 0.
  case ROWNOTE::CHANCE: state.stoch.CCPSETS[note.value - 1].rows.push_back(row);
  }
  return 0;
}

// Runs one pass and sets again when an expression is still unfinished. A status other than 0 ends
// the analysis, whatever again says.
FAILURE ANALYSER::onePass(bool& again) {
  ++IPASS;
  int before = state.rows.NUMCON;
  QSBREMV();
  QSBPOST(state, state.program.NUMEXP, " Structural analysis, pass " + std::to_string(IPASS) + " ...");
  TRACE(state, 1, "BEGIN S.A. PASS:", IPASS);
  std::vector<STRETCH> parts = stretches();
  int status = runAll(parts);
  if (status == 0) status = merge(parts);
  if (status != 0) return status;
  STATUPD(state.host.GUICONTEXT, -STATUS_CONSTRAINTS, state.rows.NUMCON);
  TRACE(state, 1, "NUMBER OF NEW ROWS DEFINED:", state.rows.NUMCON - before);
  TRACE(state, 1, "TOTAL ROWS DEFINED:", state.rows.NUMCON);
  TRACE(state, 1, " INDEX OF OBJECTIVE (0 IF NONE) =", state.rows.OBJROW);

  if (state.rows.NUMCON > before) CLASSIFYROWS(state, before + 1);
  // Searched from the back, so a stuck analysis names the last expression that waits.
  auto waiting =
      std::find_if(parts.rbegin(), parts.rend(), [](const STRETCH& s) { return s.unfinished != 0; });
  again = waiting != parts.rend();
  const int fixed = state.gen.NFIXED;
  // The first try passes the variables about which waiting expressions may still declare
  // something. Only if it fixes nothing new does the second try go without these marks.
  status = FIXVARIABLES(state, awaitedVariables(), IPASS);
  // A declaration may wait for the variable that it is about.
  if (status == 0 && again && state.gen.NFIXED == fixed)
    status = FIXVARIABLES(state, std::vector<char>(state.vars.NUMVAR + 1), IPASS);
  if (status != 0 || !again) return status;
  // With no new row and no newly fixed variable, the next pass would meet the same conditions
  // again and the loop in analyse would never end.
  if (state.rows.NUMCON == before && state.gen.NFIXED == fixed) {
    TRACE(state, 1, "MODEL IS ILL-DEFINED.  EXITING...");
    state.errors.ERRLINE = waiting->line;
    state.errors.ERRARG[1] = waiting->unfinished;
    state.errors.ERRARG[2] = waiting->name;
    state.errors.ERRARG[3] = waiting->position;
    return waiting->waiting ? MSG_DOMAINUSE : MSG_ILLDEFINED;
  }
  TRACE(state, 1, "UNDEFINED EXPRESSIONS REMAIN.  TRY AGAIN...");
  return 0;
}

// Those that expressions which must run again will say something about.
std::vector<char> ANALYSER::awaitedVariables() {
  std::vector<char> marks(state.vars.NUMVAR + 1);
  auto start = ints(state, state.program.EXPRSTART);
  for (int e = 1; e <= state.program.NUMEXP; ++e)
    if (start[e] < 0) MARKDECLARED(state, -start[e], std::abs(start[e + 1]) - 1, marks);
  return marks;
}

// The whole model has all variables. Submodels and what CALC solves have those that their rows, declarations
// and matrices name.
std::vector<char> ANALYSER::ownVariables(int nsub) {
  // Only a call without a list, and not from a nested solve, counts as the whole model.
  const bool whole = nsub == 0 && state.solution.SOLVEDEPTH <= 1;
  std::vector<char> marks(state.vars.NUMVAR + 1, whole);
  if (whole) return marks;
  auto named = ints(state, state.rows.HROWVARS);
  for (int k = 1; k <= state.rows.NROWVARWORDS; ++k) marks[named[k]] = 1;
  for (int variable : declared) marks[variable] = 1;
  for (int attribute : state.vars.HPOSDLIST) {
    const ELEMENTS elements(state, attribute);
    for (int member = 0; member < elements.count; ++member) marks[elements[member]] = 1;
  }
  return marks;
}

FAILURE ANALYSER::analyse(int nsub, const int list[]) {
  ROWSTATE& rows = state.rows;
  // The counts start over, but the capacities stay, so a repeated analysis can use the arrays it
  // has.
  rows.NUMCON = rows.OBJROW = rows.NFRAMEWORDS = rows.NROWVARWORDS = rows.NREFERENCES = rows.NROWVALUE = 0;
  state.gen.NFIXED = 0;
  // Comes before isLong and stretches, which both go by these marks.
  choose(nsub, list);
  INDEXLOOPS(state);
  threads = isLong() ? GETNUMTHREADS(state) : 1;
  for (bool again = true; again;)
    if (int status = onePass(again)) return status;
  RETURNVARIABLES(state, IPASS);
  // Waits until the last pass is over, since a note may name a row that only that pass has found.
  if (int status = applyNotes()) return status;
  TRACE(state, 1, "ALL EXPRESSIONS NOW DEFINED...RE-PERMUTING...");
  NUMBERMODEL(state, ownVariables(nsub));
  return 0;
}
} // namespace

FAILURE STRUCK_P(ENGINESTATE& state, int nsub, const int list[]) {
  TRACE(state, 1, "ENTER STRUCTURAL ANALYZER...");
  int status;
  // Vectors throw when memory runs out, whereas growing a block reports it by its result; here
  // both become a message.
  try {
    status = ANALYSER(state).analyse(nsub, list);
  } catch (const std::bad_alloc&) {
    status = MSG_SYSTEMMEMORY;
  }
  // Needed after a failure too, as onePass leaves its progress line standing.
  QSBREMV();
  TRACE(state, 1, "EXIT SYMBOLIC EXECUTOR");
  return status;
}
