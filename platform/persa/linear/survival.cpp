#include "platform/persa/linear/survival.h"
#include "platform/persa/model/redirection.h"

#include <ClpSimplex.hpp>

#include <csetjmp>
#include <cstdlib>
#include <tuple>

// Declared by <cassert> only where assertions are wanted.
extern "C" [[noreturn]] void __assert_fail(const char*, const char*, unsigned, const char*) noexcept;

namespace persa {

namespace {

thread_local jmp_buf* refuge = nullptr;

void escape() {
  if (refuge) longjmp(*refuge, 1);
}

// What the packages call instead of functions that would write to the program's stderr and end it. To listen
// for their signal wouldn't keep them from writing, and would be to take it from the program.
void failAssertion(const char* assertion, const char* file, unsigned line, const char* function) {
  escape();
  __assert_fail(assertion, file, line, function);
}
void giveIn() {
  escape();
  abort();
}
void end(int status) {
  escape();
  exit(status);
}
// Where numbers are far apart, Clp's dual simplex also flags what it takes for the last column to leave the
// basis when none has, and writes where it shouldn't.
void flag(ClpSimplex* clp, int column) {
  if (column >= 0 && column < clp->numberColumns() + clp->numberRows()) clp->setFlagged(column);
}

const REDIRECTION REDIRECTIONS[] = {
    {"__assert_fail", reinterpret_cast<void*>(failAssertion)},
    {"abort", reinterpret_cast<void*>(giveIn)},
    {"exit", reinterpret_cast<void*>(end)},
    {"_ZN10ClpSimplex10setFlaggedEi", reinterpret_cast<void*>(flag)},
};
constexpr std::string_view PACKAGES[] = {"libClp.", "libCbc.",    "libCgl.",
                                         "libOsi.", "libOsiClp.", "libCoinUtils."};

} // namespace

bool survives(const std::function<void()>& work) {
  [[maybe_unused]] static const bool isRedirected = (redirect(PACKAGES, REDIRECTIONS), true);
  struct BEFORE {
    jmp_buf* refuge = persa::refuge;
    ~BEFORE() { persa::refuge = refuge; }
  } const before;
  jmp_buf here;
  if (setjmp(here) != 0) return false;
  refuge = &here;
  try {
    work();
  } catch (const CoinError&) { // what some of their assertions throw instead
    return false;
  }
  return true;
}

bool survives(MODEL& model, const std::function<void()>& solve) {
  const auto given = [](MODEL& from) {
    return std::tie(from.parameters, from.start, from.mipStart, from.newMipSolution, from.newGlobalSolution,
                    from.mipData, from.globalData, from.progress.objectiveUnit);
  };
  const auto before =
      std::tuple(PARAMETERS(model.parameters), model.start, model.mipStart, model.newMipSolution,
                 model.newGlobalSolution, model.mipData, model.globalData, model.progress.objectiveUnit);
  if (survives(solve)) return true;
  given(model) = before;
  return false;
}

} // namespace persa
