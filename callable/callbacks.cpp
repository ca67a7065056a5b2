// What the engine asks of the program around it, in its plainest form. The functions are weak: those that a
// program defines take their places when it is linked, and SETCALLBACK does it for all others.
#include <cstdio>
#include <string_view>

#include "callable/talmo.h"

namespace {

using FUNCTION = void (*)();

// Links a callback's name to the function given for it. The constructor puts the object at the
// head of a list that SETCALLBACK searches. The head is set to null before any constructor runs,
// so the order of construction does not matter. The name is only a view, so its text must live as
// long as the object.
struct CALLBACK {
  explicit CALLBACK(std::string_view name) : name(name), next(first) { first = this; }
  std::string_view name;
  FUNCTION given = nullptr;
  CALLBACK* next;
  static inline CALLBACK* first = nullptr;
};

} // namespace

// Makes a callback's list entry and its weak function. The function passes its arguments on to the
// given function if there is one, and otherwise runs the statement at the end, which may be empty.
// The cast must name the very type of the given function, as nothing checks it.
#define PLAIN(RESULT, NAME, PARAMETERS, ARGUMENTS, ...)                                                      \
  static CALLBACK callback##NAME(#NAME);                                                                     \
  [[gnu::weak]] RESULT NAME PARAMETERS {                                                                     \
    using TYPE = RESULT(*) PARAMETERS;                                                                       \
    if (auto given = reinterpret_cast<TYPE>(callback##NAME.given)) return given ARGUMENTS;                   \
    __VA_ARGS__;                                                                                             \
  }

// The -1 stands for the end of input: EVENTLOOP takes a negative length as the wish to quit.
PLAIN(int, GETCALLINPUT, (void* context, char* line, int capacity), (context, line, capacity), return -1)
PLAIN(void, SIGERROR, (void* context, int error, const char* text, int length),
      (context, error, text, length))
PLAIN(void, SIGBOXF, (void* context, const char* text, int length), (context, text, length),
      std::printf("%.*s\n", length, text))
PLAIN(void, USERINTERRUPT, (void* context, int* flag), (context, flag), *flag = 0)
PLAIN(void, WINDOZ, (void* context), (context))
PLAIN(void, STATUPD, (void* context, int item, int value), (context, item, value))
PLAIN(void, NWATSUPC, (void* context, int progress[16], double values[16]), (context, progress, values))
PLAIN(int, GETPTRVALS, (void* context, int pointer, int count, double* values),
      (context, pointer, count, values), return 1)
PLAIN(int, PUTPTRVALS, (void* context, int pointer, int count, const double* values),
      (context, pointer, count, values), return 1)
PLAIN(int, GETPTRNAMES, (void* context, int pointer, int capacity, int width, char* names, int* count),
      (context, pointer, capacity, width, names, count), return 1)
PLAIN(int, PUTPTRSET, (void* context, int pointer, int count, int width, const char* names),
      (context, pointer, count, width, names), return 1)

int SETCALLBACK(const char* name, FUNCTION function) {
  // A null name matches nothing and ends in 1, as an unknown name does. A null function is
  // accepted and brings back the plain behaviour.
  for (CALLBACK* callback = CALLBACK::first; callback; callback = callback->next)
    if (name && callback->name == name) return callback->given = function, 0;
  return 1;
}
