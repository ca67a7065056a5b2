#include "engine/solver/model_aside.h"

#include <cstring>
#include <utility>

#include "engine/compiler/reader.h"
#include "engine/core/MEM.h"
#include "engine/core/fields.h"
#include "engine/core/model_arrays.h"
#include "engine/session/release.h"

template <class VISIT>
void MODELASIDE::eachVariableArray(VISIT visit) {
  EACHFIELD(static_cast<VARIABLEARRAYS&>(state.vars), [&](auto& block) {
    if (!block) return;
    auto array = elements(work, state, block);
    visit(reinterpret_cast<char*>(array.begin()), state.vars.NVARCAP * sizeof array[1]);
  });
}

MODELASIDE::MODELASIDE(WORKSPACE& work, ENGINESTATE& state, EXTENT extent)
    : work(work), state(state), extent(extent) {
  if (extent == SUBMODEL) {
    compiled.counts = state.vars;
    eachVariableArray([&](char* first, size_t size) { variables.emplace_back(first, first + size); });
  }
  swap();
}

MODELASIDE::~MODELASIDE() {
  if (extent == SUBMODEL) {
    RLSGENERATED(work, state);
    DELETEPERSA(state);
    swap();
    putBackVariables();
    return;
  }
  std::vector<OBJVIEWENTRY> outline = std::move(state.output.OBJVWENTRIES);
  RLSGENBLOCKS(work, state);
  RLSCOMPANDGEN(work, state);
  RLSBLK(state, state.program.INSTRLIST);
  DELETEPERSA(state);
  swap();
  if (!outline.empty()) state.output.OBJVWENTRIES = std::move(outline);
  // A derived model can have taken the place of the text.
  if (modelTextHash(work, state) != state.text.SAVEDTEXT) RLSCOMPANDGEN(work, state);
}

// If sets have got their members meanwhile, variables have other numbers, and the solution is lost.
void MODELASIDE::putBackVariables() {
  const VARIABLECOUNTS& then = compiled.counts;
  if (then.NVARCAP != state.vars.NVARCAP || then.NTOPVARS != state.vars.NTOPVARS)
    return RLSGENERATED(work, state);
  size_t next = 0;
  eachVariableArray([&](char* first, size_t size) { std::memcpy(first, variables[next++].data(), size); });
}

void MODELASIDE::swap() {
  std::swap(state.gen, generated.gen);
  std::swap(state.scalar, generated.scalar);
  std::swap(state.stoch, generated.stoch);
  std::swap(state.rows, generated.rows);
  std::swap(static_cast<GENERATEDLISTS&>(state.vars), generated.lists);
  std::swap(static_cast<VARIABLESTAGES&>(state.vars), generated.stages);
  std::swap(static_cast<SOLVINGSTATE&>(state.solution), generated.solving);
  std::swap(static_cast<SOLUTIONARRAYS&>(state.solution), generated.solution);
  std::swap(static_cast<SOLVEFIGURES&>(state.progress), generated.figures);
  std::swap(static_cast<WORKEDTEXTS&>(state.text), generated.texts);
  std::swap(static_cast<GENERATEDOPTIONS&>(state.options), generated.options);
  if (extent == SUBMODEL) return;
  std::swap(state.sets, compiled.sets);
  std::swap(state.program, compiled.program);
  std::swap(static_cast<VARIABLECOUNTS&>(state.vars), compiled.counts);
  std::swap(static_cast<VARIABLEARRAYS&>(state.vars), compiled.variables);
  std::swap(state.output, compiled.output);
}
