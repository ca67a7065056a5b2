// Sets a value for as long as it lives: KEPT whole(state.options.LINLEN, HUGECOUNT);
#pragma once

template <class T>
class KEPT {
public:
  KEPT(T& field, T value) : field_(field), before_(field) { field = value; }
  ~KEPT() { field_ = before_; }
  KEPT(const KEPT&) = delete;

private:
  T& field_;
  T before_;
};
