#include "callable/talmo.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <new>

#include "engine/commands/command_loop.h"
#include "engine/commands/startup.h"
#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/core/solution_values.h"
#include "engine/core/state.h"
#include "engine/generator/release.h"
#include "engine/interchange/model_files.h"
#include "engine/messages/display_names.h"
#include "engine/session/model_text.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/solver/SOLVER.h"

static_assert(offsetof(WORKSPACE, size) == 8 && offsetof(WORKSPACE, file) == 16 && sizeof(WORKSPACE) == 24,
              "programs in C see the work area as talmo.h declares it");

namespace {

std::string_view view(const char* text, const int* length) {
  return std::string_view(text, std::max(*length, 0));
}

void give(const std::string& name, char* text, int* length) {
  *length = std::min(*length, static_cast<int>(name.size()));
  std::memcpy(text, name.data(), *length);
}

// A program may ask for any number, and before there is a model.
bool has(WORKSPACE& work, const ENGINESTATE& state, int number, int count, BLOCK<double> values) {
  return number >= 1 && number <= count && values && number <= reals(work, state, values).size();
}

} // namespace

int SIZEOFTMQTYPE() {
  return sizeof(ENGINESTATE);
}

void INIT(ENGINESTATE* state) {
  new (state) ENGINESTATE();
  INIT(*state);
}

void ENDSTATE(ENGINESTATE* state) {
  DELETEPERSA(*state);
  state->~ENGINESTATE();
}

int TALMO(ENGINESTATE* state, void* context) {
  return TALMO(*state, context);
}

int CREATEWORKSPACE(WORKSPACE* work, const long long* words) {
  *work = WORKSPACE();
  return CREATEWORKSPACE(*work, *words);
}
void DELETEWORKSPACE(WORKSPACE* work) {
  DELETEWORKSPACE(*work);
}
void INTMEM(WORKSPACE* work, ENGINESTATE* state) {
  INTMEM(*work, *state);
}
void COMMND(WORKSPACE* work, ENGINESTATE* state, void* context) {
  COMMND(*work, *state, context);
}

void LOADMODEL(WORKSPACE* work, ENGINESTATE* state, const char* text, const int* length) {
  LOADMODEL(*work, *state, view(text, length));
}

int LOADMPFILE(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, const int* kind) {
  return LOADMPFILE(*work, *state, std::string(view(name, length)), *kind);
}

long long GETMODELSIZE(WORKSPACE* work, ENGINESTATE* state) {
  return GETMODELSIZE(*work, *state);
}
void GETMODEL(WORKSPACE* work, ENGINESTATE* state, char* text) {
  const std::string model = GETMODEL(*work, *state);
  std::memcpy(text, model.c_str(), model.size() + 1);
}

int SOLVER(WORKSPACE* work, ENGINESTATE* state, const int* mode) {
  return SOLVER(*work, *state, {.mode = *mode});
}

int SOLUTIONSTATUS(const ENGINESTATE* state, double* objective) {
  *objective = state->solution.OBJVALUE;
  return state->solution.SOLSTATUS;
}

int FINDNAMEINDEX(WORKSPACE* work, ENGINESTATE* state, const char* name, const int* length, int* number) {
  return FINDNAMEINDEX(*work, *state, view(name, length), *number);
}

void VARNAME(WORKSPACE* work, ENGINESTATE* state, const int* variable, char* text, int* length) {
  give(VARNAME(*work, *state, *variable, *length), text, length);
}
void ROWNAME(WORKSPACE* work, ENGINESTATE* state, const int* row, char* text, int* length) {
  give(ROWNAME(*work, *state, *row, *length), text, length);
}

void GETVARBOUNDS(WORKSPACE* work, ENGINESTATE* state, const int* variable, double* value, double* redcost) {
  *value = *redcost = 0;
  if (has(*work, *state, *variable, state->vars.NUMVAR, state->vars.VARVALUE))
    GETVARBOUNDS(*work, *state, *variable, 1, *value, *redcost);
}
void GETVARVALUE(WORKSPACE* work, ENGINESTATE* state, const int* row, double* slack, double* dual) {
  *slack = *dual = 0;
  if (has(*work, *state, *row, state->rows.NUMCON, state->solution.ROWSLACKVAL))
    GETVARVALUE(*work, *state, *row, 1, *slack, *dual);
}

double CLOCKGETRUNTIME(const ENGINESTATE* state) {
  return CLOCKGETRUNTIME(*state);
}

int SETOPTIONBYNAME(ENGINESTATE* state, const char* name, const int* whole, const double* real) {
  return SETOPTIONBYNAME(*state, name, *whole, *real);
}

int DVRTOUT(ENGINESTATE* state, const char* name, const int* length) {
  return !DVRTOUT(*state, view(name, length));
}
void RVRTOUT(ENGINESTATE* state) {
  RVRTOUT(*state);
}
