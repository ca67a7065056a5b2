/*
 * Lets a stop reach into Clp's presolve. Calls from libClp to six of its steps are redirected to
 * unlessStopped, which asks mustStop about the model that the living STOPPABLEPRESOLVE has left in
 * a thread-local pointer. Without such an object on the thread, the steps run as usual.
 */
#include "platform/persa/linear/stoppable_presolve.h"
#include "platform/persa/model/redirection.h"
#include "platform/persa/model/solvers.h"

#include <CoinPresolveMatrix.hpp> // which the others need

#include <CoinPresolveDoubleton.hpp>
#include <CoinPresolveDual.hpp>
#include <CoinPresolveDupcol.hpp>
#include <CoinPresolveForcing.hpp>
#include <CoinPresolveTripleton.hpp>

namespace persa {

namespace {

thread_local MODEL* presolved = nullptr;

using STEP = const CoinPresolveAction*(CoinPresolveMatrix*, const CoinPresolveAction*);

// To return `done` as it came means that the step has added nothing for postsolve to undo.
template <STEP* step>
const CoinPresolveAction* unlessStopped(CoinPresolveMatrix* problem, const CoinPresolveAction* done) {
  return presolved && mustStop(*presolved, 0) ? done : step(problem, done);
}

// CLASS needs its length in front, as in mangled names: dupcol_action has 13 characters.
#define PRESOLVE(CLASS) "_ZN" CLASS "8presolveEP18CoinPresolveMatrixPK18CoinPresolveAction"
const REDIRECTION STEPS[] = {
    {PRESOLVE("13dupcol_action"), reinterpret_cast<void*>(unlessStopped<dupcol_action::presolve>)},
    {PRESOLVE("13duprow_action"), reinterpret_cast<void*>(unlessStopped<duprow_action::presolve>)},
    {PRESOLVE("16doubleton_action"), reinterpret_cast<void*>(unlessStopped<doubleton_action::presolve>)},
    {PRESOLVE("16tripleton_action"), reinterpret_cast<void*>(unlessStopped<tripleton_action::presolve>)},
    {PRESOLVE("18remove_dual_action"), reinterpret_cast<void*>(unlessStopped<remove_dual_action::presolve>)},
    {PRESOLVE("25forcing_constraint_action"),
     reinterpret_cast<void*>(unlessStopped<forcing_constraint_action::presolve>)},
};
constexpr std::string_view CLP[] = {"libClp."};

} // namespace

STOPPABLEPRESOLVE::STOPPABLEPRESOLVE(MODEL& model) : before(presolved) {
  [[maybe_unused]] static const bool isRedirected = (redirect(CLP, STEPS), true);
  presolved = &model;
}

// Objects on one thread must end in reverse order, or `presolved` is left pointing to the wrong
// model.
STOPPABLEPRESOLVE::~STOPPABLEPRESOLVE() {
  presolved = before;
}

} // namespace persa
