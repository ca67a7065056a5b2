/*
 * Two holders exchange parts of the engine's state with members of their own when they are made,
 * and exchange them back when they die. WHOLE gives the engine a second workspace and an empty
 * model state with the same text, while SUBMODEL stays in the same workspace and exchanges only
 * what generation and solves have filled. Both destructors first drop the solver model made
 * meanwhile, because after the exchange the engine's state refers to the old one again.
 */
#include "engine/solver/model_aside.h"

#include <cstring>
#include <utility>
#include <vector>

#include "engine/compiler/reader.h"
#include "engine/core/MEM.h"
#include "engine/core/fields.h"
#include "engine/core/model_arrays.h"
#include "engine/core/option_state.h"
#include "engine/session/model_text.h"
#include "engine/session/release.h"

namespace {

// What the last solve and the generation before it have left outside of blocks.
struct TRACES {
  SOLVEFIGURES figures;
  USEROPTIONS options;

  // An exchange undoes itself, so the same call serves to put away and to bring back.
  void swap(ENGINESTATE& state) {
    std::swap(static_cast<SOLVEFIGURES&>(state.progress), figures);
    std::swap(state.options.GENERATED, options);
  }
};

class WHOLE : public MODELASIDE {
public:
  // The text and the run state are copied before the exchange takes them out of the engine's
  // state, and are put into the new one after INTMEM has set it up.
  WHOLE(ENGINESTATE& state, WORKSPACE space) : state(state), work(*state.memory.WORKBASE), space(space) {
    const TEXTLINES lines = MODELLINES(state);
    const RUNSTATE run = state.solution;
    model.memory.MEMTOTAL = state.memory.MEMTOTAL;
    swap();
    INTMEM(work, state);
    static_cast<RUNSTATE&>(state.solution) = run;
    state.text.MODELHIDDEN = model.text.MODELHIDDEN;
    state.text.FOLDER = model.text.FOLDER;
    (void)SETMODELLINES(state, lines); // an empty area of the same size has room
    // The destructor compares with this to see whether a derived model has replaced the text.
    hash = modelTextHash(state);
  }
  // Outline and derived text are taken out before the exchange, which would carry them off with
  // the temporary model, and stored after it, so that they reach the restored one. By then the
  // temporary memory is in space and can be deleted.
  ~WHOLE() override {
    std::vector<OBJVIEWENTRY> outline = std::move(state.output.OBJVWENTRIES);
    TEXTLINES derived; // that has taken the place of the text
    if (modelTextHash(state) != hash) derived = MODELLINES(state);
    DELETEPERSA(state);
    swap();
    DELETEWORKSPACE(space);
    if (!outline.empty()) state.output.OBJVWENTRIES = std::move(outline);
    if (derived.count() > 0) (void)STOREMODELTEXT(state, derived); // it tells by itself
  }

private:
  void swap() {
    std::swap(work, space);
    std::swap(static_cast<MODELSTATE&>(state), model);
    traces.swap(state);
  }

  ENGINESTATE& state;
  // The engine's own workspace object: its contents are exchanged, the object stays where it is.
  WORKSPACE& work;
  WORKSPACE space;
  size_t hash = 0;
  MODELSTATE model;
  TRACES traces;
};

class SUBMODEL : public MODELASIDE {
public:
  SUBMODEL(ENGINESTATE& state) : state(state), counts(state.vars) {
    // These arrays are not exchanged but go on being used by the submodel, so their bytes are
    // saved.
    eachVariableArray([&](char* first, size_t size) { variables.emplace_back(first, first + size); });
    swap();
  }
  ~SUBMODEL() override {
    RLSGENERATED(state);
    DELETEPERSA(state);
    swap();
    // If sets have got their members meanwhile, variables have other numbers, and the solution is lost.
    if (counts.NVARCAP != state.vars.NVARCAP || counts.NTOPVARS != state.vars.NTOPVARS)
      RLSGENERATED(state);
    else
      eachVariableArray([&, next = 0](char* first, size_t size) mutable {
        // Relies on the blocks being visited in the order in which they were saved, with the same
        // ones present.
        std::memcpy(first, variables[next++].data(), size);
      });
  }

private:
  template <class VISIT>
  void eachVariableArray(VISIT visit) {
    EACHFIELD(static_cast<VARIABLEARRAYS&>(state.vars), [&](auto& block) {
      if (!block) return;
      auto array = elements(state, block);
      // The size covers the capacity, not only the variables in use: 100 places of double are 800
      // bytes.
      visit(reinterpret_cast<char*>(array.begin()), state.vars.NVARCAP * sizeof array[1]);
    });
  }
  void swap() {
    std::swap(state.gen, gen);
    std::swap(state.scalar, scalar);
    std::swap(state.stoch, stoch);
    std::swap(state.rows, rows);
    std::swap(static_cast<GENERATEDLISTS&>(state.vars), lists);
    std::swap(static_cast<VARIABLESTAGES&>(state.vars), stages);
    std::swap(static_cast<SOLVINGSTATE&>(state.solution), solving);
    std::swap(static_cast<SOLUTIONARRAYS&>(state.solution), solution);
    std::swap(static_cast<WORKEDTEXTS&>(state.text), texts);
    traces.swap(state);
  }

  ENGINESTATE& state;
  const VARIABLECOUNTS counts;
  std::vector<std::vector<char>> variables; // the bytes of each array
  GENERATEDSTATE gen;
  SCALARSTATE scalar;
  STOCHASTICSTATE stoch;
  ROWSTATE rows;
  GENERATEDLISTS lists;
  VARIABLESTAGES stages;
  SOLVINGSTATE solving;
  SOLUTIONARRAYS solution;
  WORKEDTEXTS texts;
  TRACES traces;
};

} // namespace

std::unique_ptr<MODELASIDE> PUTMODELASIDE(ENGINESTATE& state) {
  WORKSPACE space;
  // Memory is obtained before anything is moved, so a failure leaves the model as it was.
  if (!CREATEWORKSPACE(space, state.memory.WORKBASE->size)) return nullptr;
  return std::make_unique<WHOLE>(state, space);
}

std::unique_ptr<MODELASIDE> PUTSUBMODELASIDE(ENGINESTATE& state) {
  // The old blocks stay in the workspace beside the new ones. With MEMTOTAL 1000, 499 free is
  // refused and 500 is enough.
  if (state.memory.MEMFREE < state.memory.MEMTOTAL / 2) return nullptr;
  return std::make_unique<SUBMODEL>(state);
}
