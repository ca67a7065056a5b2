// Gives every variable back what it was when a procedure has run for a plot or an integral: it may set more
// than the result that is asked for.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/state.h"

class HELDVARIABLES {
public:
  HELDVARIABLES(ENGINESTATE& state)
      : state_(state), scalars_(state.vars.NSCALARVARS), attributes_(state.vars.NTOPVARS),
        value_(copy(reals(state, state.vars.VARPOINT))), kind_(copy(ints(state, state.vars.VARSTATE))),
        level_(copy(ints(state, state.vars.VARLEVEL))), answer_(copy(chars(state, state.vars.VARANSWER))) {}
  ~HELDVARIABLES() {
    putBack(reals(state_, state_.vars.VARPOINT), value_);
    putBack(ints(state_, state_.vars.VARSTATE), kind_);
    putBack(ints(state_, state_.vars.VARLEVEL), level_);
    putBack(chars(state_, state_.vars.VARANSWER), answer_);
  }
  HELDVARIABLES(const HELDVARIABLES&) = delete;

  // Meanwhile it counts as data.
  void put(int variable, double value) {
    reals(state_, state_.vars.VARPOINT)[variable] = value;
    ints(state_, state_.vars.VARSTATE)[variable] = VS_DATA;
    ints(state_, state_.vars.VARLEVEL)[variable] = 0;
  }

private:
  template <class T>
  std::vector<T> copy(VIEW<T> array) const {
    return {array.begin(), array.begin() + state_.vars.NVARCAP};
  }
  // Attributes stand at the end of the arrays, which can have grown between them and the scalar variables.
  template <class T>
  void putBack(VIEW<T> array, const std::vector<T>& held) const {
    std::copy_n(held.begin(), scalars_, array.begin());
    std::copy(held.end() - attributes_, held.end(), array.begin() + state_.vars.NVARCAP - attributes_);
  }

  ENGINESTATE& state_;
  const int scalars_, attributes_;
  const std::vector<double> value_;
  const std::vector<int> kind_, level_;
  const std::vector<char> answer_;
};
