/*
 * Lets C programs call the engine's C++ functions: each entry point turns pointers and counted
 * texts into values, runs the engine function of the same or a similar name, and stores results
 * where the program wants them. Questions mostly go through asked, which keeps a fallback answer
 * when the call throws; work that changes the model goes through done, which refuses while
 * host.WORKING is set. Both rest on run, which swallows exceptions and notes the session in a list
 * of its thread. INIT has to construct the state before anything else, and in ties it to a work
 * area at each use.
 */
#include "callable/talmo.h"

#include <omp.h>

#include <algorithm>
#include <cfenv>
#include <cstring>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/commands/command_loop.h"
#include "engine/commands/startup.h"
#include "engine/compiler/model_stages.h"
#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/solution_values.h"
#include "engine/core/state.h"
#include "engine/executors/model_queries.h"
#include "engine/interchange/model_files.h"
#include "engine/messages/display_names.h"
#include "engine/reports/object_view.h"
#include "engine/reports/state_access.h"
#include "engine/session/diversion.h"
#include "engine/session/model_text.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/session/release.h"
#include "engine/session/syntax_mode.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/multiple_solutions.h"

namespace {

// A null pointer stands for 0, for an empty text, or for a result that nobody wants.
template <class T>
T given(const T* place) {
  return place ? *place : T();
}
template <class T>
T& placeOf(T* place) {
  // One place for each type and thread, so two null pointers of the same type share it:
  // GETVARBOUNDS without both results writes twice to the same double. It serves for storing only;
  // nothing may be read back from it later.
  thread_local T nowhere;
  // The assignment belongs to the null branch alone, so a real place keeps its value, which
  // PACKEDNAMES and give read as the room. The null branch starts from 0 each time, whatever an
  // earlier call left there.
  return place ? *place : nowhere = T();
}

// Numbers of things begin at 1.
bool exists(int number, int count) {
  return number >= 1 && number <= count;
}

std::string_view view(const char* text, const int* length) {
  // A negative length has to become 0 here, since converted to the view's unsigned size it would
  // be enormous. The view points into the program's memory and holds no copy.
  return std::string_view(text, text ? std::max(given(length), 0) : 0);
}

// Names count in small letters, too.
std::string nameIn(const char* text, const int* length) {
  // Works on a copy, so the program's own text keeps its letters.
  std::string name(view(text, length));
  UPCASELINE(name);
  return name;
}

// The sessions that this thread is in, the innermost first: what the engine asks of a program may not end
// one.
struct CALLED {
  // The list lives on the stack: each object points to the one before it, and its destructor takes
  // it off again. This needs destruction in reverse order, which local variables have. A copy
  // would reset innermost a second time, so copying is deleted.
  explicit CALLED(const ENGINESTATE& state) : state(state), outer(innermost) { innermost = this; }
  ~CALLED() { innermost = outer; }
  CALLED(const CALLED&) = delete;

  const ENGINESTATE& state;
  const CALLED* const outer;
  static inline thread_local const CALLED* innermost = nullptr;
};
// Walks from the innermost session outwards until one fits; the pointer it stops at is null, and
// so false, when none does. It knows the sessions of its own thread only.
template <class WANTED>
bool isCalled(WANTED wanted) {
  const CALLED* call = CALLED::innermost;
  while (call && !wanted(call->state)) call = call->outer;
  return call;
}

// Programs may have asked for a signal at each division by zero, which the engine's ways of calculating
// allow.
struct QUIETMATHS {
  // feholdexcept saves the floating-point environment, clears its flags and turns traps off.
  // fesetenv then puts the old one back without raising what happened in between, which
  // feupdateenv would do.
  QUIETMATHS() { std::feholdexcept(&before); }
  ~QUIETMATHS() { std::fesetenv(&before); }
  QUIETMATHS(const QUIETMATHS&) = delete;

  std::fenv_t before;
};

// Nothing that goes wrong may leave a function that programs in C call. And they may call from a parallel
// loop of their own, of which the engine's loops know nothing: they want to begin on a thread with the number
// 0.
template <class CALL>
void run(ENGINESTATE& state, CALL&& call) noexcept {
  const QUIETMATHS quiet;
  // The exceptions have to be caught inside this lambda: none may leave an OpenMP parallel region,
  // and one that left run itself would end the program, as run is noexcept.
  auto guarded = [&] {
    const CALLED now(state);
    try {
      call();
    } catch (...) {
    }
  };
  // Counts the program's active parallel regions around this call. At 0 the call is made directly.
  // Otherwise a team of one is opened, in which the calling thread gets the number 0; it is still
  // the same thread, so CALLED::innermost and the other thread_local data stay valid. A team of
  // one is not an active region, so the stored level still holds inside it.
  state.memory.OUTERLOOPS = omp_get_active_level();
  if (state.memory.OUTERLOOPS == 0) return guarded();
#pragma omp parallel num_threads(1)
  guarded();
}

// The engine with the work area that the caller names, which may have been copied since the last call. Who
// forgot INTMEM means it.
ENGINESTATE& in(WORKSPACE* work, ENGINESTATE* state) {
  if (!state->memory.WORKBASE) INTMEM(*work, *state);
  // When the program has moved its WORKSPACE, only the address is exchanged; INTMEM is not run
  // again. Since this happens at each use, a state must not be used with the address of an area
  // that is gone.
  if (state->memory.WORKBASE != work) state->memory.WORKBASE = work;
  return *state;
}

// A question that can't be answered is answered as if there were nothing to tell.
template <class CALL, class ANSWER = std::invoke_result_t<CALL>>
ANSWER asked(ENGINESTATE* state, ANSWER answer, CALL&& call) {
  // The assignment happens only after call has returned, so an exception leaves the fallback in
  // place. Callers pick it to mean failure or nothing: 0 for counts, 1 or 2 for status codes.
  // Engine functions without a result are written as "f(), 0" to fit in.
  run(*state, [&] { answer = call(); });
  return answer;
}

// Work on the model that fails is told as a message, and leaves nothing that is half done. What the engine
// asks of a program can't be answered with other work.
template <class CALL>
[[nodiscard]] int done(WORKSPACE* work, ENGINESTATE* state, CALL&& call) {
  // Both a refusal and work that doesn't reach its end answer 0. A call handed to done must
  // therefore use another number for success.
  int answer = 0;
  if (state->host.WORKING) return answer;
  run(*state, [&] {
    state->io.INPUTENDED = false; // one question without an answer is not the last one
    RUNGUARDED(in(work, state), [&](ENGINESTATE&) { answer = call(); });
  });
  return answer;
}

// Reads the room from length and overwrites it with the number of letters stored. No NUL is added,
// and a name that is too long is cut: of 5 letters with room for 3, 3 are stored and length
// becomes 3. Without a text the length becomes 0.
void give(const std::string& name, char* text, int* length) {
  int& size = placeOf(length);
  size = std::clamp(text ? size : 0, 0, int(name.size()));
  std::copy_n(name.data(), size, text);
}

// Names behind each other in a program's memory, each with its NUL. Counts on when there is no room left.
class PACKEDNAMES {
public:
  // capacity serves both ways: room_ takes its old value before the body sets it to 0 and lets it
  // count. This relies on used_ being declared before room_, since members are initialized in the
  // order of declaration.
  PACKEDNAMES(char* text, int* capacity) : text_(text), used_(placeOf(capacity)), room_(text ? used_ : 0) {
    used_ = 0;
  }
  void add(const std::string& name) {
    const int size = int(name.size()) + 1;
    // After one name didn't fit, used_ is past the room, so no later, shorter name slips in, and
    // what is stored is an unbroken beginning of the list. "A" and "BC" need 2 + 3 = 5 bytes; with
    // room for 4, only "A" is stored, the count ends at 5, and whole answers false.
    if (used_ + size <= room_) std::memcpy(text_ + used_, name.c_str(), size);
    used_ += size;
  }
  bool whole() const { return used_ <= room_; }

private:
  char* text_;
  int& used_;
  const int room_;
};

// The variables or rows behind a name, and what is asked of each.
struct ELEMENTS {
  // Row numbers when rows is true, otherwise variable numbers. An empty list means that there is
  // no such thing, and names and values answer 1 for it.
  std::vector<int> numbers;
  bool rows = false;

  // For a row this is the first result of GETVARVALUE, the slack; the second is dropped. Only with
  // flag 1 is a small value turned into 0, so that wanted and values judge it alike.
  double value(const ENGINESTATE& state, int number, int flags) const {
    double first, second = 0;
    if (rows)
      GETVARVALUE(state, number, flags, first, second);
    else
      first = READVALUE(state, number);
    if (flags & 1) ZEROTOL(state, first);
    return first;
  }
  bool wanted(const ENGINESTATE& state, int number, int flags) const {
    // Without flag 1 no value is read at all, so names can be listed without regard to a solution.
    // A NaN from value differs from 0 and counts as wanted.
    return !(flags & 1) || value(state, number, flags) != 0;
  }

  // Counts the names in count and their room in capacity, even those that don't fit. A program can
  // call once without text, get 2 and the room needed, and call again with that room. When the
  // flag leaves out everything, the answer is still 0, with a count of 0; 1 is for an empty list
  // alone.
  [[nodiscard]] int names(const ENGINESTATE& state, char* text, int* capacity, int flags, int& count) const {
    constexpr int LONGEST = 800;
    PACKEDNAMES packed(text, capacity);
    count = 0;
    for (int number : numbers) {
      if (!wanted(state, number, flags)) continue;
      packed.add(rows ? ROWNAME(state, number, LONGEST) : VARNAME(state, number, LONGEST));
      ++count;
    }
    return numbers.empty() ? 1 : packed.whole() ? 0 : 2;
  }

  // No capacity is checked: result needs room for as many values as are wanted, at most the count
  // from the length function. Wanted values are stored without gaps, so with the same flags and an
  // unchanged model, entry i here belongs to name i from names. A null result only counts.
  [[nodiscard]] int values(const ENGINESTATE& state, int flags, int& count, double* result) const {
    count = 0;
    for (int number : numbers) {
      if (!wanted(state, number, flags)) continue;
      if (result) result[count] = value(state, number, flags);
      ++count;
    }
    return numbers.empty();
  }
};

ELEMENTS rowsOf(const ENGINESTATE& state, int constraint) {
  return {CONSTRAINTROWS(state, constraint), true};
}
ELEMENTS elementsOf(ENGINESTATE& state, int attribute) {
  // Pending sets need the variable arrays to be repacked before element numbers can be read. That
  // is not done in the middle of the engine's work; then, or when repacking fails, the attribute
  // looks as if it had no elements.
  if (state.sets.NPENDING > 0 && (state.host.WORKING || !REPACKVARARRAYS(state, 0))) return {};
  return {ATTRIBUTEELEMENTS(state, attribute), false};
}

ELEMENTS find(ENGINESTATE& state, std::string_view name, int& kind, int& number) {
  kind = FINDNAMEINDEX(state, name, number);
  // The number of a scalar is itself the variable's number, so it forms a list of one. A name of
  // another kind, such as a set, gives an empty list, but kind and number still tell what was
  // found.
  return kind == NAME_SCALAR ? ELEMENTS{{number}, false}
         : kind == NAME_ATTR ? elementsOf(state, number)
         : kind == NAME_ROW  ? rowsOf(state, number)
                             : ELEMENTS{};
}

// A name of the wrong kind counts as not found: asked for a row, the name of an attribute gives 0
// and sets number to 0, too, so that its number can't be mistaken for that of a constraint.
[[nodiscard]] int lengthOf(ENGINESTATE& state, std::string_view name, int wanted, int& number) {
  int kind;
  const ELEMENTS found = find(state, name, kind, number);
  if (kind == wanted && !found.numbers.empty()) return int(found.numbers.size());
  return number = 0;
}

// A program may ask for any number, and before there is a model.
bool has(const ENGINESTATE& state, int number, int count, BLOCK<double> values) {
  // The order matters: exists rules out 0 and negative numbers before the comparison with a size,
  // and the block is tested before reals looks it up. The last test covers a block that holds
  // fewer values than the model has variables or rows.
  return exists(number, count) && values && number <= reals(state, values).size();
}

} // namespace

int SIZEOFTMQTYPE() {
  return sizeof(ENGINESTATE);
}

void INIT(ENGINESTATE* state) {
  // Constructs the state in the program's bytes, whatever they held. They must be large enough and
  // suitably aligned, and a session that still lives there must be ended first, as its destructor
  // is not run.
  new (state) ENGINESTATE();
  asked(state, 0, [&] { return INIT(*state), 0; });
  // Set outside the guarded call, so it holds even when the engine's INIT failed. ENDSTATE takes a
  // HOSTMODE of 0 for a session that has ended, and would otherwise skip the cleanup.
  state->host.HOSTMODE = HOST_PROGRAM;
  state->reader.LPSYNTAXSEEN = true; // whose choice of reports counts for both languages
}

void SETCONTEXT(ENGINESTATE* state, void* context) {
  state->host.GUICONTEXT = context;
}

void ENDSTATE(ENGINESTATE* state) {
  if (state->host.HOSTMODE == 0) return; // it has ended already
  // Has to come before asked, which puts this very state on the list. Destroying a session that is
  // further up this thread's stack would pull the state away from under the running engine.
  if (isCalled([&](const ENGINESTATE& called) { return &called == state; })) return;
  asked(state, 0, [&] {
    CLOSEFILES(*state);
    FREELIBRARY(*state);
    return DELETEPERSA(*state), 0;
  });
  // Runs after asked has returned, because the guard still holds a reference to the state until
  // then, and also when the cleanup above broke off. The zeros that follow make HOSTMODE 0, by
  // which a second call knows that there is nothing left to do.
  state->~ENGINESTATE();
  std::memset(static_cast<void*>(state), 0, sizeof *state);
}

int TALMO(ENGINESTATE* state, void* context) {
  return asked(state, 0, [&] { return state->host.WORKING ? 0 : TALMO(*state, context); });
}

int CREATEWORKSPACE(WORKSPACE* work, const long long* words) {
  constexpr long long LEAST = 64000;
  *work = WORKSPACE();
  // The larger of the two counts, so a null pointer, a negative number or 1000 all give 64000
  // words, while 100000 stays as it is.
  return CREATEWORKSPACE(*work, std::max(given(words), LEAST));
}
void DELETEWORKSPACE(WORKSPACE* work) {
  // An area that a session in progress on this thread works in is left alone. The test compares
  // addresses, which in keeps up to date.
  if (!isCalled([&](const ENGINESTATE& called) { return called.memory.WORKBASE == work; }))
    DELETEWORKSPACE(*work);
}
void INTMEM(WORKSPACE* work, ENGINESTATE* state) {
  if (!state->host.WORKING) asked(state, 0, [&] { return INTMEM(*work, *state), 0; });
}
void COMMND(WORKSPACE* work, ENGINESTATE* state, void* context) {
  if (state->host.WORKING) return;
  state->io.INPUTENDED = false;
  asked(state, 0,
        [&] { return (void)COMMND(in(work, state), context), 0; }); // which guards each command by itself
}

int LOADMODEL(WORKSPACE* work, ENGINESTATE* state, const char* text, const int* length) {
  return done(work, state, [&] {
    std::string_view model = view(text, length);
    // Moves only the start of the view, and does so before the comparison, so the same text with
    // and without the mark counts as the same model.
    DROPUTF8MARK(model);
    // The same text again keeps the generated model and its solution, and answers as if it had
    // been loaded. Without a line in the state there is nothing to compare with.
    if (state->text.NLINES >= 1 && SAMEMODELTEXT(in(work, state), model)) return 1;
    (void)RLSGENMODEL(in(work, state)); // the next compilation tells
    const bool fits = LOADMODEL(in(work, state), model);
    // Follows the text that is now held, so it comes after loading, and it is done whether or not
    // the text did fit.
    SETSYNTAXMODE(*state, ISLPTEXT(in(work, state)));
    return int{fits};
  });
}

int LOADMPFILE(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, const int* kind) {
  // Inside, 1 stands for success, because done answers 0 for refusal and failure; the negation
  // turns this into the 0 for success that the program gets.
  return !done(work, state, [&] {
    // A file that can't be read returns here, before the generated model is released.
    if (LOADMPFILE(in(work, state), std::string(view(name, length)), given(kind)) != 0) return 0;
    (void)RLSGENMODEL(in(work, state)); // the next compilation tells
    return 1;
  });
}

long long GETMODELSIZE(WORKSPACE* work, ENGINESTATE* state) {
  return GETMODELSIZE(in(work, state));
}
void GETMODEL(WORKSPACE* work, ENGINESTATE* state, char* text) {
  const std::string model = asked(state, std::string(), [&] { return GETMODEL(in(work, state)); });
  // Copies the closing NUL as well and checks no room, so the program must have asked GETMODELSIZE
  // first. When fetching the text fails, the model is empty and only the NUL is stored.
  if (text) std::memcpy(text, model.c_str(), model.size() + 1);
}

int SOLVER(WORKSPACE* work, ENGINESTATE* state, const int* mode) {
  return done(work, state, [&] { return SOLVER(in(work, state), {.mode = given(mode), .replaces = true}); });
}

int SOLUTIONSTATUS(const ENGINESTATE* state, double* objective) {
  const int status = state->solution.SOLSTATUS;
  placeOf(objective) = ISSOLVED(status) ? OBJECTIVEVALUE(*state) : 0;
  return status;
}

int GETMULTIMIPOBJVALS(const ENGINESTATE* state, const int* capacity, double* objectives) {
  const std::vector<STOREDSOLUTION>& answers = state->solution.MULTISOLSTORE;
  const int count = int(answers.size());
  // With 5 answers and a capacity of 3, three objectives are stored and 5 is returned. A negative
  // capacity stores none, as the loop doesn't start.
  const int room = objectives ? std::min(count, given(capacity)) : 0;
  for (int i = 0; i < room; ++i) objectives[i] = answers[i].objective;
  return count;
}
int RESTOREMULTISOL(WORKSPACE* work, ENGINESTATE* state, const int* answer) {
  // A refusal during the engine's work looks like an answer that doesn't exist, and stays apart
  // from 1, which is for a call that failed.
  constexpr int NOANSWER = 2;
  if (state->host.WORKING) return NOANSWER;
  return asked(state, 1, [&] { return RESTOREMULTISOL(in(work, state), given(answer)); });
}

int FINDNAMEINDEX(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, int* number) {
  // Set to 0 before the search, so the program finds no leftover number there when the call fails.
  int& found = placeOf(number) = 0;
  return asked(state, 0, [&] { return FINDNAMEINDEX(in(work, state), nameIn(name, length), found); });
}

int GETNUMBERS(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, const int* capacity,
               int* numbers) {
  return asked(state, 0, [&] {
    int kind, number;
    const std::vector<int> found = find(in(work, state), nameIn(name, length), kind, number).numbers;
    // Copies no more than there are and no more than fit: of 4 numbers with a capacity of 10, 4
    // are copied; with a capacity of 3, 3 are. The answer is 4 both times.
    std::copy_n(found.begin(), numbers ? std::clamp<int>(given(capacity), 0, found.size()) : 0, numbers);
    return int(found.size());
  });
}

void VARNAME(WORKSPACE* work, ENGINESTATE* state, const int* variable, char* text, int* length) {
  const int which = given(variable);
  // Reads length as the room for the name; give overwrites it only afterwards. A number beyond the
  // last variable gives an empty name, and so the length 0.
  auto name = [&] {
    return which <= state->vars.NUMVAR ? VARNAME(in(work, state), which, given(length)) : "";
  };
  give(asked(state, std::string(), name), text, length);
}
void ROWNAME(WORKSPACE* work, ENGINESTATE* state, const int* row, char* text, int* length) {
  const int which = given(row);
  auto name = [&] {
    return which <= state->rows.NUMCON ? ROWNAME(in(work, state), which, given(length)) : "";
  };
  give(asked(state, std::string(), name), text, length);
}

void GETVARBOUNDS(WORKSPACE* work, ENGINESTATE* state, const int* variable, double* value, double* redcost) {
  double first = 0, second = 0;
  if (has(in(work, state), given(variable), state->vars.NUMVAR, state->vars.VARPOINT)) {
    GETVARBOUNDS(in(work, state), *variable, 0, first, second);
    // Replaces the value that GETVARBOUNDS delivered; only the reduced cost is kept from that
    // call.
    first = READVALUE(in(work, state), *variable);
  }
  placeOf(value) = first;
  placeOf(redcost) = second;
}
void GETVARVALUE(WORKSPACE* work, ENGINESTATE* state, const int* row, double* slack, double* dual) {
  double first = 0, second = 0;
  // ROWSLACKVAL stands for the solution here: while it has no entry for this row, both results are
  // 0.
  if (has(in(work, state), given(row), state->rows.NUMCON, state->solution.ROWSLACKVAL))
    GETVARVALUE(in(work, state), *row, 0, first, second);
  placeOf(slack) = first;
  placeOf(dual) = second;
}

int GETROWLENGTH(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, int* number) {
  int& found = placeOf(number) = 0;
  return asked(state, 0, [&] { return lengthOf(in(work, state), nameIn(name, length), NAME_ROW, found); });
}
int GETROWNAMES(WORKSPACE* work, ENGINESTATE* state, const int* number, char* names, int* capacity,
                const int* flags, int* count) {
  return asked(state, 1, [&] {
    // The rows are looked up again by the constraint's number at each call, and nothing is
    // remembered from GETROWLENGTH.
    return rowsOf(in(work, state), given(number))
        .names(in(work, state), names, capacity, given(flags), placeOf(count));
  });
}
int GETROWVALUES(WORKSPACE* work, ENGINESTATE* state, const int* number, const int* flags, int* count,
                 double* slacks) {
  return asked(state, 1, [&] {
    return rowsOf(in(work, state), given(number))
        .values(in(work, state), given(flags), placeOf(count), slacks);
  });
}
int GETATTRLENGTH(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, int* number) {
  int& found = placeOf(number) = 0;
  return asked(state, 0, [&] { return lengthOf(in(work, state), nameIn(name, length), NAME_ATTR, found); });
}
int GETATTRNAMES(WORKSPACE* work, ENGINESTATE* state, const int* number, char* names, int* capacity,
                 const int* flags, int* count) {
  return asked(state, 1, [&] {
    // Answers 1 also when pending sets keep elementsOf from listing the elements, not only for an
    // unknown number.
    return elementsOf(in(work, state), given(number))
        .names(in(work, state), names, capacity, given(flags), placeOf(count));
  });
}
int GETATTRVALUES(WORKSPACE* work, ENGINESTATE* state, const int* number, const int* flags, int* count,
                  double* values) {
  return asked(state, 1, [&] {
    return elementsOf(in(work, state), given(number))
        .values(in(work, state), given(flags), placeOf(count), values);
  });
}

void GETSETNAME(WORKSPACE* work, ENGINESTATE* state, const int* set, char* text, int* length) {
  const int which = given(set);
  // Checked before the lookup, since the number is used as an index as it stands; the arrays are
  // read from 1, not from 0.
  const bool known = exists(which, state->sets.NSETS);
  auto name = [&] { return known ? GETNAME(in(work, state), state->sets.SETNAMES, which) : ""; };
  give(asked(state, std::string(), name), text, length);
}
int GETSETLENGTH(WORKSPACE* work, ENGINESTATE* state, const int* set) {
  const int which = given(set);
  const bool known = exists(which, state->sets.NSETS);
  return known ? ints(in(work, state), state->sets.SETMEMBERCOUNT)[which] : 0;
}
int GETSETMEMBERS(WORKSPACE* work, ENGINESTATE* state, const int* set, char* names, int* capacity) {
  return asked(state, 1, [&] {
    PACKEDNAMES packed(names, capacity);
    const int which = given(set);
    for (const std::string& name : MEMBERNAMES(in(work, state), which)) packed.add(name);
    // An unknown set goes before a lack of room. A set without members gives 0 here, unlike an
    // empty list in ELEMENTS.
    return !exists(which, state->sets.NSETS) ? 1 : packed.whole() ? 0 : 2;
  });
}
void GTATTR(WORKSPACE* work, ENGINESTATE* state, const int* attribute, char* text, int* length) {
  const int which = given(attribute);
  const bool known = exists(which, state->sets.NATTRS);
  auto name = [&] { return known ? GETNAME(in(work, state), state->sets.ATTRNAMES, which) : ""; };
  give(asked(state, std::string(), name), text, length);
}
int GETATTRSET(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length) {
  return asked(state, 0, [&] {
    int number;
    // The search must run before number is read: it fills the variable, which has no value of its
    // own, and only the number of an attribute may index ATTRSET.
    const bool known = FINDNAMEINDEX(in(work, state), nameIn(name, length), number) == NAME_ATTR;
    return known ? ints(in(work, state), state->sets.ATTRSET)[number] : 0;
  });
}
int GETVARPRIMAL(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, double* result) {
  return asked(state, 2, [&] {
    std::vector<double> values;
    const int status = GETVARPRIMAL(in(work, state), nameIn(name, length), values);
    // Stores every value without asking for the room: one for a scalar variable, otherwise as many
    // as GETATTRLENGTH counts. Without a result the call only tells the status.
    if (result) std::copy(values.begin(), values.end(), result);
    return status;
  });
}

int GETOBJVWCOUNT(WORKSPACE* work, ENGINESTATE* state) {
  return asked(state, 0, [&] {
    // Fills the entries that GETOBJVWOBJ reads, and that function doesn't build them itself. So
    // this call comes first, and again after the model has changed.
    BUILDOUTLINE(in(work, state));
    return int(state->output.OBJVWENTRIES.size());
  });
}
void GETOBJVWOBJ(const ENGINESTATE* state, const int* entry, int* kind, int* level, char* text, int* length) {
  static const OBJVIEWENTRY none = {-1, -1, ""};
  const std::vector<OBJVIEWENTRY>& view = state->output.OBJVWENTRIES;
  const int which = given(entry);
  const bool known = exists(which, int(view.size()));
  // Entries count from 1 and the vector from 0, so entry 1 is view[0]. An unknown entry refers to
  // none, which yields -1 twice and a name of length 0.
  const OBJVIEWENTRY& found = known ? view[which - 1] : none;
  placeOf(kind) = found.kind;
  placeOf(level) = found.level;
  give(found.name, text, length);
}

int LINKTOTALM(WORKSPACE* work, ENGINESTATE* state, const int* direction, const int* code, double* real,
               int* whole) {
  return asked(state, 1, [&] {
    // Both places are handed over whichever one the code needs. Their types differ, so they stay
    // apart even when both pointers are null.
    return LINKTOTALM(in(work, state), given(direction), given(code), placeOf(real), placeOf(whole));
  });
}

double CLOCKGETRUNTIME(const ENGINESTATE* state) {
  return CLOCKGETRUNTIME(*state);
}

int SETOPTIONBYNAME(ENGINESTATE* state, const char* name, const int* whole, const double* real) {
  // The name ends with a NUL instead of having a length beside it, so the length is counted here
  // for nameIn.
  const int length = name ? int(std::strlen(name)) : 0;
  return asked(state, 1,
               [&] { return SETOPTIONBYNAME(*state, nameIn(name, &length), given(whole), given(real)); });
}

int DVRTOUT(ENGINESTATE* state, const char* name, const int* length) {
  // The engine's function answers true for success, which becomes 0. The file name goes through
  // view and not nameIn, as capital and small letters can matter in it.
  return asked(state, 1, [&] { return int{!DVRTOUT(*state, view(name, length))}; });
}
void RVRTOUT(ENGINESTATE* state) {
  asked(state, 0, [&] { return RVRTOUT(*state), 0; });
}
